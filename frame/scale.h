// Scaled integer results: the exact result times 2^-scaleFactor, rounded to the nearest integer, halves to the even
// one, then limited to the range of the type.
#pragma once

#include <limits>

#include <tmmintrin.h>

#include "frame/map.h"

namespace zel {

template <class R, class W>
inline R saturate(W x)
{
    constexpr W lo = std::numeric_limits<R>::min(), hi = std::numeric_limits<R>::max();
    return R(x < lo ? lo : x > hi ? hi : x);
}

// 4 N integers of 32 bits: the vector form of an int in the operations on 8- and 16-bit elements.
template <int N>
struct Ints {
    Vec<int32_t> v[N];
};

#define INTS_OPERATOR(op)                                                                                              \
    template <int N>                                                                                                   \
    inline Ints<N> operator op(Ints<N> a, const Ints<N>& b)                                                            \
    {                                                                                                                  \
        for (int k = 0; k < N; ++k) a.v[k] = a.v[k] op b.v[k];                                                         \
        return a;                                                                                                      \
    }                                                                                                                  \
    template <int N>                                                                                                   \
    inline Ints<N> operator op(Ints<N> a, int b)                                                                       \
    {                                                                                                                  \
        for (int k = 0; k < N; ++k) a.v[k] = a.v[k] op b;                                                              \
        return a;                                                                                                      \
    }
INTS_OPERATOR(+)
INTS_OPERATOR(-)
INTS_OPERATOR(*)
INTS_OPERATOR(&)
INTS_OPERATOR(<<)
INTS_OPERATOR(>>)
#undef INTS_OPERATOR

// x * 2^s, for negative numbers too.
template <class W>
inline W shiftUp(W x, int s)
{
    return x * (W(1) << s);
}
template <int N>
inline Ints<N> shiftUp(Ints<N> x, int s)
{
    return x << s;
}

template <class W>
inline W clamp(W x, W lo, W hi)
{
    return x < lo ? lo : x > hi ? hi : x;
}
template <int N>
inline Ints<N> clamp(Ints<N> x, int lo, int hi)
{
    const Vec<int32_t> least = Vec<int32_t>{} + lo, most = Vec<int32_t>{} + hi;
    for (auto& v : x.v) {
        v = v < least ? least : v;
        v = v > most ? most : v;
    }
    return x;
}

// 4 N elements of a source as Ints.
template <int N, class S>
inline Ints<N> widen(S src, size_t i)
{
    using T = Element<S>;
    Ints<N> x;
    if constexpr (sizeof(T) == 4) {
        for (int k = 0; k < N; ++k) x.v[k] = vecAt<Vec<int32_t>>(src, i + size_t(k) * 4);
    } else if constexpr (sizeof(T) == 2) {
        for (int k = 0; k < N; k += 2) {
            const __m128i h = __m128i(vecAt<Vec<T>>(src, i + size_t(k) * 4)), zero = {};
            const __m128i lo = std::is_signed_v<T> ? _mm_srai_epi32(_mm_unpacklo_epi16(h, h), 16) : _mm_unpacklo_epi16(h, zero);
            const __m128i hi = std::is_signed_v<T> ? _mm_srai_epi32(_mm_unpackhi_epi16(h, h), 16) : _mm_unpackhi_epi16(h, zero);
            x.v[k] = Vec<int32_t>(lo), x.v[k + 1] = Vec<int32_t>(hi);
        }
    } else {
        static_assert(N == 4 && std::is_same_v<T, Zel8u>);
        const __m128i b = __m128i(vecAt<Vec<T>>(src, i)), zero = {};
        const __m128i lo = _mm_unpacklo_epi8(b, zero), hi = _mm_unpackhi_epi8(b, zero);
        x.v[0] = Vec<int32_t>(_mm_unpacklo_epi16(lo, zero)), x.v[1] = Vec<int32_t>(_mm_unpackhi_epi16(lo, zero));
        x.v[2] = Vec<int32_t>(_mm_unpacklo_epi16(hi, zero)), x.v[3] = Vec<int32_t>(_mm_unpackhi_epi16(hi, zero));
    }
    return x;
}

// Limits the numbers to the range of D and writes them.
template <class D, int N>
inline void narrow(D* dst, Ints<N> x)
{
    if constexpr (sizeof(D) == 4) {
        memcpy(dst, &x, sizeof x);
    } else if constexpr (sizeof(D) == 2) {
        // There is only a signed pack: unsigned numbers go through it moved down by half their range.
        constexpr int down = std::is_signed_v<D> ? 0 : 0x8000;
        if constexpr (down != 0) x = clamp(x, 0, 0xFFFF) - down;
        for (int k = 0; k < N; k += 2) {
            const __m128i h = _mm_packs_epi32(__m128i(x.v[k]), __m128i(x.v[k + 1]));
            storeVec(dst + k * 4, Vec<D>(_mm_xor_si128(h, _mm_set1_epi16(short(down)))));
        }
    } else {
        static_assert(N == 4 && std::is_same_v<D, Zel8u>);
        const __m128i lo = _mm_packs_epi32(__m128i(x.v[0]), __m128i(x.v[1]));
        const __m128i hi = _mm_packs_epi32(__m128i(x.v[2]), __m128i(x.v[3]));
        storeVec(dst, Vec<D>(_mm_packus_epi16(lo, hi)));
    }
}

// The rule for one scale factor, on an exact result of type W or on Ints; the caller limits what comes out.
template <class W>
struct ScaleDown {
    int s; // from 1 to the width of W less 2
    template <class X>
    X operator()(X x) const
    {
        return (x + ((W(1) << (s - 1)) - 1) + ((x >> s) & 1)) >> s;
    }
};
template <class W>
struct ScaleUp {
    int s;
    W lo, hi; // just outside what stays within range
    template <class R>
    static ScaleUp to(int s)
    {
        // Further up, 1 is out of range already.
        if (s > std::numeric_limits<R>::digits) s = std::numeric_limits<R>::digits;
        return {s, (W(std::numeric_limits<R>::min()) >> s) - 1, (W(std::numeric_limits<R>::max()) >> s) + 1};
    }
    template <class X>
    X operator()(X x) const
    {
        return shiftUp(clamp(x, lo, hi), s);
    }
};
struct Unscaled {
    template <class X>
    X operator()(X x) const
    {
        return x;
    }
};

// dst[i] = saturate(rule(op(src[i]...))). op gives the exact result from elements widened to W; where W is int, it is
// a generic function object that takes Ints as well.
template <class W, class D, class Rule, class Op, class... S>
inline void mapWide(D* dst, size_t n, Rule rule, Op op, S... src)
{
    size_t i = 0;
    if constexpr (std::is_same_v<W, int>) {
        constexpr bool bytes = ((sizeof(D) == 1) || ... || (sizeof(Element<S>) == 1));
        constexpr int N = bytes ? 4 : 2;
        if ((keepsPace(dst, src, 4 * N * sizeof(D)) && ...))
            for (; i + 4 * N <= n; i += 4 * N) narrow(dst + i, rule(op(widen<N>(src, i)...)));
    }
    for (; i < n; ++i) {
        store(dst + i, saturate<D>(W(rule(op(W(at(src, i))...)))));
        if (std::is_same_v<W, int>) asm(""); // a rest, not worth vectorising
    }
}

// The same with the rule for a scale factor. Exact results lie within a quarter of W's range.
template <class W, class D, class Op, class... S>
inline void mapScaled(D* dst, size_t n, int scaleFactor, Op op, S... src)
{
    constexpr int most = int(sizeof(W)) * 8 - 2;
    if (scaleFactor == 0)
        mapWide<W>(dst, n, Unscaled(), op, src...);
    else if (scaleFactor < 0)
        mapWide<W>(dst, n, ScaleUp<W>::template to<D>(scaleFactor < -most ? most : -scaleFactor), op, src...);
    else if (scaleFactor <= most)
        mapWide<W>(dst, n, ScaleDown<W>{scaleFactor}, op, src...);
    else
        mapWide<W>(dst, n, Unscaled(), [](auto x, auto...) { return x - x; }, src...); // all are below one half
}

} // namespace zel
