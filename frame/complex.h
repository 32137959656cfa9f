// Operations on complex elements, single ones and vectors, whose parts stand in turn, the real one first.
#pragma once

#include <tmmintrin.h>

#include "frame/access.h"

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
inline Vec<float> bothIm(Vec<float> a) { return _mm_movehdup_ps(a); }
inline Vec<float> turned(Vec<float> a) { return _mm_shuffle_ps(a, a, 0xB1); }
inline Vec<float> subAdd(Vec<float> a, Vec<float> b) { return _mm_addsub_ps(a, b); }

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

} // namespace zel
