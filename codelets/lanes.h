// Vectors of complex values for code that is written once for all of them. They have sums, products with a
// real constant, turn(v), which is v times -i (times i in an inverse transform), and twiddle(v, c, s), which
// is v times c - i s (times c + i s) with a constant of its own for every value.
#pragma once

#include <emmintrin.h>
#include <type_traits>
#include <utility>

#include "simd/access.h"

namespace zel {

// f(0), f(1), ... f(N - 1), each index a compile-time constant.
template <class F, int... I>
ZEL_INLINE void unrollOver(std::integer_sequence<int, I...>, const F& f)
{
    (f(std::integral_constant<int, I>()), ...);
}
template <int N, class F>
ZEL_INLINE void unroll(const F& f)
{
    unrollOver(std::make_integer_sequence<int, N>(), f);
}

// Makes x[i] mean f(i), and x[i] = v mean f(i)(v) where f(i) is `assigned`.
template <class F>
struct Indexed {
    F f;
    ZEL_INLINE decltype(auto) operator[](int i) const { return f(i); }
};
template <class F>
ZEL_INLINE Indexed<F> indexed(F f)
{
    return {f};
}
template <class F>
struct Assigned {
    F f;
    template <class V>
    ZEL_INLINE void operator=(V v) const
    {
        f(v);
    }
};
template <class F>
ZEL_INLINE Assigned<F> assigned(F f)
{
    return {f};
}

ZEL_INLINE Vec<float> swapParts(Vec<float> v) { return _mm_shuffle_ps(v, v, _MM_SHUFFLE(2, 3, 0, 1)); }
// This shuffle needs no copy of v.
ZEL_INLINE Vec<double> swapParts(Vec<double> v) { return Vec<double>(_mm_shuffle_epi32(__m128i(v), 0x4E)); }

ZEL_INLINE Vec<float> perValue(const float (&a)[1]) { return Vec<float>{a[0], a[0], a[0], a[0]}; }
ZEL_INLINE Vec<float> perValue(const float (&a)[2]) { return Vec<float>{a[0], a[0], a[1], a[1]}; }
ZEL_INLINE Vec<double> perValue(const double (&a)[1]) { return Vec<double>{a[0], a[0]}; }

// Width complex values with the parts side by side; the rest of the vector goes through the same operations.
template <class T, int Width, bool Inverse>
struct Packed {
    using Part = T;
    static constexpr int width = Width;
    static constexpr Vec<T> signs()
    {
        constexpr T even = Inverse ? -1 : 1;
        if constexpr (sizeof(T) == 4)
            return Vec<T>{even, -even, even, -even};
        else
            return Vec<T>{even, -even};
    }
    Vec<T> v;

    static ZEL_INLINE Packed load(const T* p)
    {
        if constexpr (Width * sizeof(T) == 8)
            return {loadVec(p)};
        else
            return {Vec<T>(_mm_set_sd(zel::load(reinterpret_cast<const double*>(p))))};
    }
    ZEL_INLINE void store(T* p) const { memcpy(p, &v, 2 * Width * sizeof(T)); }
    static ZEL_INLINE Packed load(const T* re, const T* im) { return {Vec<T>{zel::load(re), zel::load(im)}}; }
    ZEL_INLINE void store(T* re, T* im) const
    {
        zel::store(re, T(v[0]));
        zel::store(im, T(v[1]));
    }

    friend ZEL_INLINE Packed operator+(Packed a, Packed b) { return {a.v + b.v}; }
    friend ZEL_INLINE Packed operator-(Packed a, Packed b) { return {a.v - b.v}; }
    friend ZEL_INLINE Packed operator*(Packed a, T c) { return {a.v * c}; }
    friend ZEL_INLINE Packed turn(Packed a)
    {
        using Bits = Vec<std::conditional_t<sizeof(T) == 4, int, long long>>;
        const Vec<T> minus = signs() * T(0);
        return {Vec<T>(Bits(swapParts(a.v)) ^ Bits(minus))};
    }
    friend ZEL_INLINE Packed twiddle(Packed a, const T (&c)[Width], const T (&s)[Width])
    {
        return {a.v * perValue(c) + swapParts(a.v) * (perValue(s) * signs())};
    }
};

// Four complex floats, real and imaginary parts apart, for forward transforms.
struct Planes {
    using Part = float;
    static constexpr int width = 4;
    Vec<float> re, im;

    static ZEL_INLINE Planes load(const float* re, const float* im) { return {loadVec(re), loadVec(im)}; }
    ZEL_INLINE void store(float* toRe, float* toIm) const
    {
        storeVec(toRe, re);
        storeVec(toIm, im);
    }

    friend ZEL_INLINE Planes operator+(Planes a, Planes b) { return {a.re + b.re, a.im + b.im}; }
    friend ZEL_INLINE Planes operator-(Planes a, Planes b) { return {a.re - b.re, a.im - b.im}; }
    friend ZEL_INLINE Planes operator*(Planes a, float c) { return {a.re * c, a.im * c}; }
    friend ZEL_INLINE Planes turn(Planes a) { return {a.im, -a.re}; }
    friend ZEL_INLINE Planes twiddle(Planes a, const float (&c)[4], const float (&s)[4])
    {
        const Vec<float> C{c[0], c[1], c[2], c[3]}, S{s[0], s[1], s[2], s[3]};
        return a * C + turn(a) * S;
    }
    friend ZEL_INLINE Planes operator*(Planes a, Vec<float> c) { return {a.re * c, a.im * c}; }
};

// r[0] to r[3] hold four rows of as many columns as fit a vector. Afterwards they hold those columns, one after
// the other.
template <class T, bool Inverse>
ZEL_INLINE void transpose(Packed<T, 1, Inverse>*)
{
}
template <bool Inverse>
ZEL_INLINE void transpose(Packed<float, 2, Inverse>* r)
{
    const Vec<float> a = r[0].v, b = r[1].v, c = r[2].v, d = r[3].v;
    r[0].v = _mm_movelh_ps(a, b);
    r[1].v = _mm_movelh_ps(c, d);
    r[2].v = _mm_movehl_ps(b, a);
    r[3].v = _mm_movehl_ps(d, c);
}
ZEL_INLINE void transpose(Planes* r)
{
    _MM_TRANSPOSE4_PS(r[0].re, r[1].re, r[2].re, r[3].re);
    _MM_TRANSPOSE4_PS(r[0].im, r[1].im, r[2].im, r[3].im);
}

// The lower values of two vectors, their upper ones, and the lower of one beside the upper of the other.
template <bool I>
ZEL_INLINE Packed<float, 2, I> lows(Packed<float, 2, I> a, Packed<float, 2, I> b)
{
    return {_mm_movelh_ps(a.v, b.v)};
}
template <bool I>
ZEL_INLINE Packed<float, 2, I> highs(Packed<float, 2, I> a, Packed<float, 2, I> b)
{
    return {_mm_movehl_ps(b.v, a.v)};
}
template <bool I>
ZEL_INLINE Packed<float, 2, I> lowHigh(Packed<float, 2, I> a, Packed<float, 2, I> b)
{
    return {_mm_shuffle_ps(a.v, b.v, _MM_SHUFFLE(3, 2, 1, 0))};
}

// Four values in two vectors, from and to arrays of real and of imaginary parts.
ZEL_INLINE void zip(Packed<float, 2, false>* x, const float* re, const float* im)
{
    x[0].v = _mm_unpacklo_ps(loadVec(re), loadVec(im));
    x[1].v = _mm_unpackhi_ps(loadVec(re), loadVec(im));
}
ZEL_INLINE void unzip(const Packed<float, 2, false>* x, float* re, float* im)
{
    storeVec<float>(re, _mm_shuffle_ps(x[0].v, x[1].v, _MM_SHUFFLE(2, 0, 2, 0)));
    storeVec<float>(im, _mm_shuffle_ps(x[0].v, x[1].v, _MM_SHUFFLE(3, 1, 3, 1)));
}

} // namespace zel
