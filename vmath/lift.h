// From a formula for whole vectors to an operation for map().
#pragma once

#include <algorithm>

#include "frame/memory.h"
#include "simd/lanes.h"
#include "simd/map.h"

namespace zel {

template <class S, class D>
inline void convert(const S* src, D* dst, int n)
{
    const auto op = [](S x) { return D(x); };
    map(dst, size_t(n), op, src);
}

// A kernel K is made of
//   T                   the element type,
//   main(Vec<T> x)      the formula, which serves ordinary elements (1 is one),
//   odd(Vec<T> x)       the lanes that it doesn't serve, by their highest bit,
//   one(T x, size_t i)  the result of such an element, the i-th of the array.
template <class K>
struct Lift {
    using T = typename K::T;
    K& k;
    Bits<T>& odd;

    // A vector at a time: formulas of this length gain nothing from an unrolled loop.
    static constexpr size_t step = lanes<T>;
    void block(T* dst, const T* src) const
    {
        const Vec<T> x = loadVec(src);
        odd |= k.odd(x);
        storeVec(dst, k.main(x));
    }
    T operator()(T x) const
    {
        T v[step];
        storeVec(v, splat(T(1)));
        v[0] = x;
        block(v, v);
        return v[0];
    }
};

template <class K, class T>
__attribute__((noinline, cold)) void mend(K& k, const T* src, T* y, int n, int at)
{
    for (int j = 0; j < n; ++j) {
        const T x = load(src + j);
        if (laneMask(k.odd(splat(x))) != 0) store(y + j, k.one(x, size_t(at + j)));
    }
}

// Elements at a time where they go through a buffer
constexpr int piece = 256;

// dst[i] = the kernel's result for src[i]; both may be the same array. Odd elements are rare: the loop only notices
// that there are some, and they are done when a piece is finished.
template <class K, class T>
__attribute__((flatten)) inline void run(K& k, const T* src, T* dst, int len)
{
    T buffer[piece];
    for (int i = 0, n; i < len; i += n) {
        n = std::min(len - i, piece);
        T* y = src == dst ? buffer : dst + i; // the sources are still needed
        Bits<T> odd = {};
        map(y, size_t(n), Lift<K>{k, odd}, src + i);
        if (__builtin_expect(laneMask(odd) != 0, 0)) mend(k, src + i, y, n, i);
        if (src == dst) copyBytes(y, dst + i, size_t(n) * sizeof(T));
    }
}

} // namespace zel
