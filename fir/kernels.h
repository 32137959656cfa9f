// Dot products of one row of taps with many windows of samples.
#pragma once

#include "fir/polyphase.h"
#include "simd/complex.h"
#include "simd/lanes.h"
#include "simd/quads.h"

namespace zel::fir {

// y[i] = x[i * stride] * taps[0] + x[i * stride + 1] * taps[1] + ... for i below n, with `count` terms. No other sample
// is read. The last bits of a floating-point result depend on its place. y must not overlap x.
//
// T is a floating-point type, Zel16s or Zel16sc. Integer sums wrap around; no imaginary part of a tap may be -32768.
template <class T>
void windowSums(const T* x, size_t stride, const T* taps, size_t count, SumOf<T>* y, size_t n);

// The same for one window of 16-bit samples.
template <class T>
SumOf<T> windowSum(const T* x, const T* taps, size_t count);

// The same for n outputs of a multi-rate filter in their order, from that of window w on. Gives the next window.
template <class T>
Window phaseSums(const T* x, const T* rows, Polyphase phases, Window w, SumOf<T>* y, size_t n);

// ---- what the kernels that put neighbouring taps in the lanes are made of ----

// Products lane by lane; of 16-bit numbers, the sums of two.
inline Float4 times(Float4 a, Float4 b) { return a * b; }
inline Double2 times(Double2 a, Double2 b) { return a * b; }
inline UInt4 times(Vec<Zel16s> a, Vec<Zel16s> b) { return UInt4(pairProducts(a, b)); }

// The products of complex samples with the first of these add up to the real part of theirs with the taps, those with
// the second to the imaginary part.
inline Float4 forRealPart(Float4 taps) { return flipSign(taps, Int4{0, INT32_MIN, 0, INT32_MIN}); }
inline Double2 forRealPart(Double2 taps) { return flipSign(taps, Bits<double>{0, INT64_MIN}); }
inline Vec<Zel16s> forRealPart(Vec<Zel16s> taps)
{
    return Vec<Zel16s>(_mm_sign_epi16(__m128i(taps), _mm_setr_epi16(1, -1, 1, -1, 1, -1, 1, -1)));
}
template <class V>
inline V forImagPart(V taps)
{
    if constexpr (sizeof(taps[0]) == 2)
        return V(_mm_shuffle_epi8(__m128i(taps), _mm_setr_epi8(2, 3, 0, 1, 6, 7, 4, 5, 10, 11, 8, 9, 14, 15, 12, 13)));
    else
        return turned(taps);
}

// The sums over the lanes of a, b, c and d, each as (lane 0 + lane 2) + (lane 1 + lane 3).
template <class V>
inline V totals(V a, V b, V c, V d)
{
    const __m128 ab = __m128(firstPairs(a, b) + lastPairs(a, b)), cd = __m128(firstPairs(c, d) + lastPairs(c, d));
    return V(_mm_movelh_ps(ab, cd)) + V(_mm_movehl_ps(cd, ab));
}
// Those of a and b, in the first two lanes.
template <class V>
inline V totals(V a, V b)
{
    if constexpr (sizeof(a[0]) == 8)
        return firstPairs(a, b) + lastPairs(a, b);
    else
        return totals(a, b, a, b);
}

// sum + x * tap for single elements; integers wrap around.
template <class Sum, class Data, class Tap>
inline Sum plusProduct(Sum sum, Data x, Tap tap)
{
    using R = std::conditional_t<isFloat<Sum>, Part<Sum>, Zel32u>;
    if constexpr (parts<Sum> == 2)
        return {Part<Sum>(R(sum.re) + (R(x.re) * R(tap.re) - R(x.im) * R(tap.im))),
                Part<Sum>(R(sum.im) + (R(x.re) * R(tap.im) + R(x.im) * R(tap.re)))};
    else
        return Sum(R(sum) + R(x) * R(tap));
}

} // namespace zel::fir
