// Real float sections, four samples at a time.
//
// A section needs each output for the next one, which leaves the processor waiting. But four outputs and the memory
// after them are also weighted sums of four inputs and the memory before them. What that memory is decides the
// accuracy: past outputs, or the delay values (d0, d1), are nearly equal in a narrow filter, so that their weights are
// large and cancel. Here it is (d0, s) with s = d1 + k d0, and a k for which they don't.
#pragma once

#include "iir/record.h"
#include "simd/quads.h"

namespace zel::iir {

// The memory is held twice in a vector, (d0, s, d0, s). Of two weights, the first is for a vector as it is, the second
// for the same with neighbouring lanes exchanged.
struct Weights {
    Float4 response;       // the first four outputs after an impulse
    Float4 memoryToOut[2]; //
    Float4 inToMemory[2];  // the halves of the result are still to be added
    Float4 change;         // the memory's own change in four samples: two lanes of each weight
    float k;
};

// Computes the weights from the taps of the record, if it has an area for them.
void prepareWeights(Record& record);

// Filters n samples, a multiple of 4. dst may be src.
void filterBalanced(Record& record, const float* src, float* dst, int n);

} // namespace zel::iir
