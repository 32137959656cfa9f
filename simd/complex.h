// Operations on complex elements, single ones and vectors, whose parts stand in turn, the real one first.
#pragma once

#include <tmmintrin.h>

#include "simd/map.h"

namespace zel {

// The base of operations that take whole complex elements; the others work on each part by itself.
struct OnComplex {};

// A vector of reals as one of half as many complex elements.
inline const Zel16sc* complexPairs(const Zel16s* p) { return reinterpret_cast<const Zel16sc*>(p); }
inline const Zel32fc* complexPairs(const Zel32f* p) { return reinterpret_cast<const Zel32fc*>(p); }
inline const Zel64fc* complexPairs(const Zel64f* p) { return reinterpret_cast<const Zel64fc*>(p); }
inline Zel16sc* complexPairs(Zel16s* p) { return reinterpret_cast<Zel16sc*>(p); }
inline Zel32fc* complexPairs(Zel32f* p) { return reinterpret_cast<Zel32fc*>(p); }
inline Zel64fc* complexPairs(Zel64f* p) { return reinterpret_cast<Zel64fc*>(p); }

// (re, re), (im, im) and (im, re) of each element, and (a.re - b.re, a.im + b.im)
inline Vec<float> bothRe(Vec<float> a) { return _mm_moveldup_ps(a); }
inline Vec<double> bothRe(Vec<double> a) { return _mm_unpacklo_pd(a, a); }
inline Vec<float> bothIm(Vec<float> a) { return _mm_movehdup_ps(a); }
inline Vec<double> bothIm(Vec<double> a) { return _mm_unpackhi_pd(a, a); }
inline Vec<float> turned(Vec<float> a) { return _mm_shuffle_ps(a, a, 0xB1); }
inline Vec<double> turned(Vec<double> a) { return _mm_shuffle_pd(a, a, 1); }
inline Vec<float> subAdd(Vec<float> a, Vec<float> b) { return _mm_addsub_ps(a, b); }
inline Vec<double> subAdd(Vec<double> a, Vec<double> b) { return _mm_addsub_pd(a, b); }

// a * b, every product and every sum rounded by itself. Infinities aren't recovered from infinity * 0.
struct ComplexTimes : OnComplex {
    template <class T>
    T operator()(T a, T b) const
    {
        if constexpr (parts<T> == 2)
            return {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
        else
            return subAdd(bothRe(a) * b, bothIm(a) * turned(b));
    }
};

// a * conj(b)
struct ComplexTimesConj : OnComplex {
    template <class T>
    T operator()(T a, T b) const
    {
        if constexpr (parts<T> == 2)
            return {a.re * b.re + a.im * b.im, a.im * b.re - a.re * b.im};
        else
            return subAdd(a * bothRe(b), turned(a) * -bothIm(b));
    }
};

// The product of 16-bit numbers in 32-bit lanes. 2^31, all four parts being -2^15, becomes one less.
inline Vec<int32_t> complexProduct(Vec<int32_t> a, Vec<int32_t> b)
{
    // re = a.re * b.re + a.im * ~b.im + a.im, im = a.re * b.im + a.im * b.re
    const __m128i pairs = _mm_setr_epi8(0, 1, 4, 5, 0, 1, 4, 5, 8, 9, 12, 13, 8, 9, 12, 13);
    const __m128i turns = _mm_setr_epi8(0, 1, 4, 5, 4, 5, 0, 1, 8, 9, 12, 13, 12, 13, 8, 9);
    const __m128i inverse = _mm_setr_epi16(0, -1, 0, 0, 0, -1, 0, 0);
    const __m128i x = _mm_shuffle_epi8(__m128i(a), pairs);
    const __m128i y = _mm_xor_si128(_mm_shuffle_epi8(__m128i(b), turns), inverse);
    const auto sum = Vec<int32_t>(_mm_add_epi32(_mm_madd_epi16(x, y), _mm_srli_epi64(__m128i(a), 32)));
    return sum ^ (sum == INT32_MIN);
}

inline int64_t sumUpTo63Bits(int64_t a, int64_t b)
{
    int64_t sum;
    return __builtin_add_overflow(a, b, &sum) ? INT64_MAX : sum;
}
// The product of 32-bit numbers. Here too 2^63 becomes one less.
inline Zel64sc complexProduct(Zel64sc a, Zel64sc b)
{
    return {a.re * b.re - a.im * b.im, sumUpTo63Bits(a.re * b.im, a.im * b.re)};
}

} // namespace zel
