// Transforms of up to 8 points in fixed point.
#pragma once

#include "fft/engine.h"

namespace zel {

// Interleaved complex data; a record of one point or of the fixed-point form.
void fftFixedComplex(const FftIntRecord& rec, FftDirection dir, const Zel16s* src, Zel16s* dst, int scaleFactor);
// A real signal and its spectrum in Perm order.
void fftFixedReal(const FftIntRecord& rec, FftDirection dir, const Zel16s* src, Zel16s* dst, int scaleFactor);

} // namespace zel
