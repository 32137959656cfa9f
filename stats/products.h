// The terms of dot products in floating-point arithmetic, and the layout that several complex ones share.
#pragma once

#include "simd/complex.h"
#include "stats/reduce.h"

namespace zel::stats {

// The first two lanes as doubles.
inline Double2 twoDoubles(Double2 a) { return a; }
inline Double2 twoDoubles(Float4 a) { return _mm_cvtps_pd(a); }
inline Double2 twoDoubles(Int4 a) { return _mm_cvtepi32_pd(__m128i(a)); }
inline Double2 twoDoubles(Vec<Zel16s> a) { return twoDoubles(Int4(_mm_unpacklo_epi16(__m128i(a), __m128i(a))) >> 16); }

// x * y in double precision: of two real elements at once, or of one real and one complex element.
template <class X, class Y>
inline auto doubleProducts(const X* x, const Y* y)
{
    return [=](auto read) {
        const Double2 factor = twoDoubles(read(x));
        return (parts<Y> == 2 ? bothRe(factor) : factor) * twoDoubles(read(y));
    };
}

// Of a + ib and c + id: (ac, ad) and (bc, bd). And what they, or sums of them, come to: (ac - bd, ad + bc).
template <class V>
inline Both<V> fourProducts(V x, V y)
{
    return {bothRe(x) * y, bothIm(x) * y};
}
template <class V>
inline V asComplex(Both<V> four)
{
    return subAdd(four.first, turned(four.second));
}

template <class T>
inline auto fourDoubleProducts(const T* x, const T* y)
{
    return [=](auto read) { return fourProducts(twoDoubles(read(x)), twoDoubles(read(y))); };
}

// Each of the four products has a sum of its own.
template <class T>
inline Double2 dotOfFourSums(const T* x, const T* y, size_t n)
{
    Both<Double2> sums{};
    auto w = walk<1>(fourDoubleProducts(x, y), n);
    w.blocks(sums, sums);
    w.once(sums);
    return asComplex(sums);
}

} // namespace zel::stats
