// Elements of any integer type, four at a time: quads of 32-bit integers or of doubles.
#pragma once

#include <limits>

#include <tmmintrin.h>

#include "simd/map.h"

namespace zel {

using Int4 = Vec<Zel32s>;
using UInt4 = Vec<Zel32u>;
using Short8 = Vec<Zel16s>;
using Float4 = Vec<Zel32f>;
using Double2 = Vec<Zel64f>;
struct Double4 {
    Double2 low, high;
};
inline Double4 operator+(Double4 a, Double4 b) { return {a.low + b.low, a.high + b.high}; }
inline Double4 operator-(Double4 a, Double4 b) { return {a.low - b.low, a.high - b.high}; }
inline Double4 operator*(Double4 a, Double4 b) { return {a.low * b.low, a.high * b.high}; }
inline Double4 operator/(Double4 a, Double4 b) { return {a.low / b.low, a.high / b.high}; }
inline Double4 operator+(Double4 a, double b) { return {a.low + b, a.high + b}; }
inline Double4 operator*(Double4 a, double b) { return {a.low * b, a.high * b}; }

inline Float4 toFloats(Int4 x) { return _mm_cvtepi32_ps(__m128i(x)); }
inline Float4 toFloats(Double4 x) { return _mm_movelh_ps(_mm_cvtpd_ps(x.low), _mm_cvtpd_ps(x.high)); }
inline Double4 toDoubles(Int4 x)
{
    const __m128i v = __m128i(x);
    return {_mm_cvtepi32_pd(v), _mm_cvtepi32_pd(_mm_unpackhi_epi64(v, v))};
}
inline Double4 toDoubles(Float4 x) { return {_mm_cvtps_pd(x), _mm_cvtps_pd(_mm_movehl_ps(x, x))}; }

// a0 * b0 + a1 * b1, a2 * b2 + a3 * b3, ... Four times -2^15 gives 2^31, which looks like -2^31.
inline Int4 pairProducts(Short8 a, Short8 b) { return Int4(_mm_madd_epi16(__m128i(a), __m128i(b))); }

// The first two of each.
inline Int4 firstTwo(Int4 a, Int4 b) { return Int4(_mm_unpacklo_epi64(__m128i(a), __m128i(b))); }

// To the nearest integers, unless the caller has set another rounding, and toward zero. Numbers beyond 32 bits become
// INT32_MIN.
inline Int4 toInts(Float4 x) { return Int4(_mm_cvtps_epi32(x)); }
inline Int4 toInts(Double2 x) { return Int4(_mm_cvtpd_epi32(x)); } // the first two
inline Int4 toInts(Double4 x) { return firstTwo(toInts(x.low), toInts(x.high)); }
inline Int4 cutToInts(Float4 x) { return Int4(_mm_cvttps_epi32(x)); }
inline Int4 cutToInts(Double2 x) { return Int4(_mm_cvttpd_epi32(x)); }
inline Int4 cutToInts(Double4 x) { return firstTwo(cutToInts(x.low), cutToInts(x.high)); }

// Limits numbers to the range of T. One that is no number becomes the lowest, of doubles in the conversion to integers.
template <class T>
inline Float4 limited(Float4 x)
{
    const Float4 lo = Float4{} + float(std::numeric_limits<T>::min()),
                 hi = Float4{} + float(std::numeric_limits<T>::max());
    return _mm_min_ps(_mm_max_ps(x, lo), hi); // never an invalid conversion, which could trap
}
template <class T>
inline Double4 limited(Double4 x)
{
    const Double2 lo = Double2{} + std::numeric_limits<T>::min(), hi = Double2{} + std::numeric_limits<T>::max();
    if (!std::is_signed_v<T>) x = {_mm_max_pd(x.low, lo), _mm_max_pd(x.high, lo)};
    return {_mm_min_pd(hi, x.low), _mm_min_pd(hi, x.high)};
}

// The first bytes of a vector, 4, 8, 12 or all 16. The other ones are 0.
template <size_t size>
inline __m128i loadBytes(const void* p)
{
    if (size == 12) return _mm_unpacklo_epi64(loadBytes<8>(p), loadBytes<4>(static_cast<const char*>(p) + 8));
    if (size == 4) return _mm_cvtsi32_si128(loadAs<int32_t>(p));
    if (size == 8) return _mm_loadl_epi64(static_cast<const __m128i*>(p));
    return loadAs<__m128i>(p);
}
template <size_t size>
inline void storeBytes(void* p, __m128i v)
{
    if (size == 12) {
        storeBytes<8>(p, v);
        return storeBytes<4>(static_cast<char*>(p) + 8, _mm_srli_si128(v, 8));
    }
    const int32_t first = _mm_cvtsi128_si32(v);
    memcpy(p, size == 4 ? static_cast<const void*>(&first) : &v, size);
}

template <class T>
inline Int4 loadQuad(const T* p)
{
    __m128i v = loadBytes<4 * sizeof(T)>(p);
    // A signed element comes to stand in the high bytes of its lane, from where it is shifted down.
    const auto low = [](__m128i v) { return std::is_signed_v<T> ? v : __m128i{}; };
    if (sizeof(T) == 1) v = _mm_unpacklo_epi8(v, low(v));
    if (sizeof(T) <= 2) v = _mm_unpacklo_epi16(v, low(v));
    return std::is_signed_v<T> ? Int4(v) >> (32 - 8 * int(sizeof(T))) : Int4(v);
}

// Limits eight numbers to the range of T, of up to 16 bits. For Zel16u they must not lie below -2^31 + 2^15.
template <class T>
inline __m128i pack(Int4 a, Int4 b)
{
    // There is only a signed pack to 16 bits: unsigned numbers go through it moved down by half their range.
    constexpr int down = std::is_same_v<T, Zel16u> ? 0x8000 : 0;
    const __m128i v = _mm_packs_epi32(__m128i(a - down), __m128i(b - down));
    if (sizeof(T) == 2) return _mm_xor_si128(v, _mm_set1_epi16(short(down)));
    return std::is_signed_v<T> ? _mm_packs_epi16(v, v) : _mm_packus_epi16(v, v);
}
template <class T>
inline void storeQuad(T* p, Int4 x)
{
    storeBytes<4 * sizeof(T)>(p, sizeof(T) == 4 ? __m128i(x) : pack<T>(x, x));
}

// Of integers of 24 bits only the low bits are written.
inline Int4 loadPacked24(const void* p) // into the high bytes of the lanes
{
    const __m128i lanes = _mm_setr_epi8(-1, 0, 1, 2, -1, 3, 4, 5, -1, 6, 7, 8, -1, 9, 10, 11);
    return Int4(_mm_shuffle_epi8(loadBytes<12>(p), lanes));
}
inline void storePacked24(void* p, Int4 x)
{
    const __m128i packed = _mm_setr_epi8(0, 1, 2, 4, 5, 6, 8, 9, 10, 12, 13, 14, -1, -1, -1, -1);
    storeBytes<12>(p, _mm_shuffle_epi8(__m128i(x), packed));
}
inline Int4 loadQuad(const Zel24s* p) { return loadPacked24(p) >> 8; }
inline Int4 loadQuad(const Zel24u* p) { return Int4(Vec<Zel32u>(loadPacked24(p)) >> 8); }
inline void storeQuad(Zel24s* p, Int4 x) { storePacked24(p, x); }
inline void storeQuad(Zel24u* p, Int4 x) { storePacked24(p, x); }

// Floats are widened straight from memory, which saves a shuffle.
inline Double2 loadTwoDoubles(const Zel32f* p) { return _mm_cvtps_pd(__m128(loadBytes<8>(p))); }
inline Double2 loadTwoDoubles(const Zel64f* p) { return loadVec(p); }

inline Double4 loadQuad(const Zel64f* p) { return {loadVec(p), loadVec(p + 2)}; }
inline void storeQuad(Zel64f* p, Double4 x) { storeVec(p, x.low), storeVec(p + 2, x.high); }

template <class T, class Quad>
inline void storeQuads(T* p, Quad a, Quad b)
{
    if constexpr (std::is_integral_v<T> && sizeof(T) <= 2)
        storeBytes<8 * sizeof(T)>(p, pack<T>(a, b));
    else
        storeQuad(p, a), storeQuad(p + 4, b);
}

template <class T>
inline auto quadAt(const T* src, size_t i)
{
    return loadQuad(src + i);
}
template <class T>
inline auto quadAt(Constant<T> src, size_t)
{
    if constexpr (sizeof(T) == 4) {
        const int even = bitCast<int>(src.even), odd = bitCast<int>(src.odd);
        return Int4{even, odd, even, odd};
    } else if constexpr (std::is_integral_v<T>) {
        return Int4{src.even, src.odd, src.even, src.odd};
    } else {
        const T four[] = {src.even, src.odd, src.even, src.odd};
        return loadQuad(four);
    }
}

// Calls block(to, i), which writes `step` elements, those from i on, until all n are in dst; n isn't below `step`.
template <size_t step, class D, class Block>
inline void inSteps(D* dst, size_t n, Block block)
{
    // The last step may overlap the one before. It comes first, while its sources are still there.
    D last[step];
    block(last, n - step);
    for (size_t i = 0; i + step < n; i += step) block(dst + i, i);
    memcpy(dst + n - step, last, sizeof last);
}

// dst[i] = op(src[i]...) for all i below n, limited to the range of D. op takes quads of integers, of doubles or of the
// bits of floats, and gives one. Where it looks across pairs of elements, pair is 2. Lanes without an element repeat
// those before.
template <int pair = 1, class D, class Op, class... S>
inline void mapQuads(D* dst, size_t n, Op op, S... src)
{
    const auto quad = [=](size_t i) { return op(quadAt(src, i)...); };
    const bool apart = (keepsPace(dst, src, n * sizeof(Element<S>)) && ...);
    if (n >= 8 && apart) return inSteps<8>(dst, n, [=](D* to, size_t i) { storeQuads(to, quad(i), quad(i + 4)); });
    if (n >= 4 && apart) return inSteps<4>(dst, n, [=](D* to, size_t i) { storeQuad(to, quad(i)); });
    for (size_t i = 0; i < n; i += pair) {
        D four[4];
        storeQuad(four, op(quadAt(Constant<Element<S>>{at(src, i), at(src, i + pair - 1)}, i)...));
        memcpy(dst + i, four, pair * sizeof(D));
    }
}

// n integers or floats to a floating-point type that holds them exactly.
template <class S, class D>
inline void widen(const S* src, D* dst, size_t n)
{
    const auto op = [](Int4 x) {
        if constexpr (std::is_same_v<D, Zel32f>)
            return Int4(toFloats(x));
        else
            return toDoubles(std::conditional_t<std::is_same_v<S, Zel32f>, Float4, Int4>(x));
    };
    mapQuads(dst, n, op, src);
}

} // namespace zel
