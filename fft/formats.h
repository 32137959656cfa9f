// Moves between the orders of a half spectrum. Transforms compute in Perm order.
#pragma once

#include "frame/memory.h"
#include "frame/spectrum.h"

namespace zel {

template <class T>
void movePairs(Spectrum from, const T* src, Spectrum to, T* dst, size_t n)
{
    moveBytes(src + firstPair(from, n), dst + firstPair(to, n), (n - 1) / 2 * 2 * sizeof(T));
}

// In place, after a forward transform.
template <class T>
void fromPerm(Spectrum format, T* a, size_t n)
{
    if (format == Spectrum::perm) return;
    const T half = load(a + (n > 1));
    movePairs(Spectrum::perm, a, format, a, n);
    if (n % 2 == 0) store(a + middleValue(format, n), half);
    if (format == Spectrum::ccs) {
        store(a + 1, T(0));
        if (n % 2 == 0) store(a + n + 1, T(0));
    }
}

// Before an inverse transform; src and dst may be the same. The zeros of a CCS spectrum are never read.
template <class T>
void toPerm(Spectrum format, const T* src, T* dst, size_t n)
{
    const bool even = n % 2 == 0;
    const T first = load(src), half = load(src + (even ? middleValue(format, n) : 0));
    movePairs(format, src, Spectrum::perm, dst, n);
    store(dst, first);
    if (even) store(dst + 1, half);
}

} // namespace zel
