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

} // namespace zel
