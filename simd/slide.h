// The sliding dot product under FIR filters, convolutions, correlations and wavelet banks.
#pragma once

#include "simd/access.h"

namespace zel {

// y[i] = x[i] * taps[0] + x[i + 1] * taps[tapStep] + ... for i below n, with `count` terms, at least one, added from
// left to right. So a result depends neither on its place nor on an address. tapStep -1 reads the taps backward.
//
// T is Zel32f, Zel64f, Zel32fc or Zel64fc. For complex data the products with the real and with the imaginary parts of
// the taps are two such sums, joined at the end. Exactly n + count - 1 elements of x are read; y may be x, or lie
// before it.
template <class T>
void slide(const T* x, const T* taps, ptrdiff_t tapStep, size_t count, T* y, size_t n);

// The term that slideOver() adds for tap j to the output at position p.
enum class SlideTerm {
    convolution,         // x[p - j] * taps[j]
    correlation,         // x[p + j] * conj(taps[j])
    conjugateCorrelation // conj(x[p + j]) * taps[j]
};

// The same kernel for taps that also hang over the ends of x. y[i], for i below n, is the output at position first + i:
// +0 and the terms of j = 0, 1, ... count - 1 in this order, but for those whose element of x doesn't exist. They are
// left out, not taken as zero, which an infinite tap would turn into a NaN. y overlaps neither source.
template <class T>
void slideOver(SlideTerm term, const T* x, size_t xLen, const T* taps, size_t count, ptrdiff_t first, T* y, size_t n);

} // namespace zel
