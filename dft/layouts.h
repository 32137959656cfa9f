// How the transforms read and write complex values. A vector holds neighbours as (re, im) pairs: two in single
// precision, one in double precision.
#pragma once

#include "codelets/lanes.h"
#include "fft/engine.h"
#include "simd/complex.h"
#include "simd/lanes.h"

namespace zel::dft {

template <class T>
constexpr size_t width = lanes<T> / 2;

// How many values a step takes, as a type.
template <size_t N>
using Count = std::integral_constant<size_t, N>;
constexpr Count<1> one;
template <class T>
constexpr Count<width<T>> full;

// f(i, count) for the values from `first` to before `end`: whole vectors, and a last value alone.
template <class T, class F>
ZEL_INLINE void inSteps(size_t first, size_t end, F f)
{
    size_t i = first;
    for (; i + width<T> <= end; i += width<T>) f(i, full<T>);
    if constexpr (width<T> == 2)
        if (i < end) f(i, one);
}

template <class T, size_t N>
ZEL_INLINE Vec<T> loadValues(const T* p, Count<N>)
{
    return Packed<T, N, false>::load(p).v;
}
template <class T, size_t N>
ZEL_INLINE void storeValues(T* p, Count<N>, Vec<T> v)
{
    Packed<T, N, false>{v}.store(p);
}

// N real numbers in the first lanes.
template <class T, size_t N>
ZEL_INLINE Vec<T> loadReals(const T* p, Count<N>)
{
    if constexpr (N == 2)
        return loadValues(p, one);
    else
        return Vec<T>{load(p)};
}
template <class T, size_t N>
ZEL_INLINE void storeReals(T* p, Count<N>, Vec<T> v)
{
    if constexpr (N == 2)
        storeValues(p, one, v);
    else
        store(p, T(v[0]));
}

// The second value of a vector in the first place; and N values in the opposite order.
ZEL_INLINE Vec<float> second(Vec<float> v) { return _mm_movehl_ps(v, v); }
template <class V, size_t N>
ZEL_INLINE V reversed(V v, Count<N>)
{
    if constexpr (N == 2)
        return _mm_shuffle_ps(v, v, _MM_SHUFFLE(1, 0, 3, 2));
    else
        return v;
}

template <class T>
ZEL_INLINE Vec<T> conjugated(Vec<T> v)
{
    return flipSign(v, Bits<T>(Packed<T, 1, false>::signs() * T(0)));
}

// ---- the callers' arrays: at(i) is the same array from its value i on ----

// Interleaved. To exchange real and imaginary parts on the way in and out makes a forward transform the inverse one.
template <class T, bool Swap = false>
struct Pairs {
    T* p;
    Pairs at(size_t i) const { return {p + 2 * i}; }
    template <class N>
    ZEL_INLINE Vec<T> load(N n) const
    {
        return Swap ? swapParts(loadValues(p, n)) : loadValues(p, n);
    }
    template <class N>
    ZEL_INLINE void store(N n, Vec<T> v) const
    {
        storeValues(p, n, Swap ? swapParts(v) : v);
    }
};

template <class T>
struct Arrays {
    T *re, *im;
    Arrays at(size_t i) const { return {re + i, im + i}; }
    template <class N>
    ZEL_INLINE Vec<T> load(N n) const
    {
        return firstPairs(loadReals(re, n), loadReals(im, n));
    }
    template <size_t N>
    ZEL_INLINE void store(Count<N> n, Vec<T> v) const
    {
        storeReals(re, n, N == 2 ? everySecond<0>(v, v) : v);
        storeReals(im, n, everySecond<1>(v, v));
    }
};

// A real signal: imaginary parts are read as 0, and not stored.
template <class T>
struct Reals {
    T* p;
    Reals at(size_t i) const { return {p + i}; }
    template <size_t N>
    ZEL_INLINE Vec<T> load(Count<N> n) const
    {
        return N == 2 ? firstPairs(loadReals(p, n), Vec<T>{}) : loadReals(p, n);
    }
    template <size_t N>
    ZEL_INLINE void store(Count<N> n, Vec<T> v) const
    {
        storeReals(p, n, N == 2 ? everySecond<0>(v, v) : v);
    }
};

// Calls forward(src, dst) with the layout that makes a forward transform one in the given direction. It only reads src.
template <class T, class F>
ZEL_INLINE void asForward(FftDirection dir, const T* src, T* dst, F forward)
{
    if (dir == fftForward)
        forward(Pairs<T>{const_cast<T*>(src)}, Pairs<T>{dst});
    else
        forward(Pairs<T, true>{const_cast<T*>(src)}, Pairs<T, true>{dst});
}
template <class T, class F>
ZEL_INLINE void asForward(FftDirection dir, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, F forward)
{
    if (dir == fftInverse) std::swap(srcRe, srcIm), std::swap(dstRe, dstIm);
    forward(Arrays<T>{const_cast<T*>(srcRe), const_cast<T*>(srcIm)}, Arrays<T>{dstRe, dstIm});
}

} // namespace zel::dft
