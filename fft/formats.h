// The orders in which the half spectrum of n real values is stored, and the moves between them. Transforms
// compute in Perm order. An odd n has no X[n/2]: there Pack and Perm are the same.
#pragma once

#include "frame/memory.h"

namespace zel {

enum class Spectrum { ccs, pack, perm };

constexpr size_t spectrumLen(Spectrum format, size_t n) { return format == Spectrum::ccs ? n / 2 * 2 + 2 : n; }

// In place, after a forward transform.
template <class T>
void fromPerm(Spectrum format, T* a, size_t n)
{
    if (format == Spectrum::ccs) {
        if (n % 2) {
            moveBytes(a + 1, a + 2, (n - 1) * sizeof(T));
        } else {
            store(a + n, load(a + 1));
            store(a + n + 1, T(0));
        }
        store(a + 1, T(0));
    } else if (format == Spectrum::pack && n % 2 == 0) {
        const T half = load(a + 1);
        moveBytes(a + 2, a + 1, (n - 2) * sizeof(T));
        store(a + n - 1, half);
    }
}

// Before an inverse transform; src and dst may be the same. The zeros of a CCS spectrum are never read.
template <class T>
void toPerm(Spectrum format, const T* src, T* dst, size_t n)
{
    if (n % 2) {
        const T first = load(src);
        moveBytes(src + (format == Spectrum::ccs ? 2 : 1), dst + 1, (n - 1) * sizeof(T));
        store(dst, first);
        return;
    }
    const T first = load(src);
    const T half = load(src + (format == Spectrum::ccs ? n : format == Spectrum::pack ? n - 1 : 1));
    moveBytes(src + (format == Spectrum::pack ? 1 : 2), dst + 2, (n - 2) * sizeof(T));
    store(dst, first);
    store(dst + 1, half);
}

} // namespace zel
