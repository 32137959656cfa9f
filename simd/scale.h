// Scaled integer results: the exact result times 2^-scaleFactor, rounded to the nearest integer, halves to
// the even one, then limited to the range of the type.
#pragma once

#include <algorithm>
#include <limits>

#include "simd/complex.h"
#include "simd/fpenv.h"
#include "simd/quads.h"

namespace zel {

// What becomes of a number between two integers. The first three take the nearer one and differ only for halves.
enum class Round { halfEven, halfAway, halfUp, towardZero, down };

// x * 2^-scaleFactor, rounded and limited to the range of D, an integer type within that of x. Exact for every x and
// every scale factor.
template <class D, Round mode = Round::halfEven>
inline D scaled(int64_t x, int64_t scaleFactor)
{
    constexpr int64_t lo = std::numeric_limits<D>::min(), hi = std::numeric_limits<D>::max();
    static_assert(hi > 0);
    if (scaleFactor > 64) {
        x = mode == Round::down ? x >> 63 : 0;
    } else if (scaleFactor > 0) {
        constexpr uint64_t half = uint64_t(1) << 63;
        const uint64_t fraction = uint64_t(x) << (64 - scaleFactor);
        x >>= std::min<int64_t>(scaleFactor, 63);
        if (mode == Round::halfEven) x += fraction > half - (x & 1);
        if (mode == Round::halfAway) x += fraction > half - (x >= 0);
        if (mode == Round::halfUp) x += fraction >= half;
        if (mode == Round::towardZero) x += x < 0 && fraction != 0;
    } else {
        const int up = int(-std::max<int64_t>(scaleFactor, -63));
        x = x > hi >> up ? hi : x < lo >> up ? lo : int64_t(uint64_t(x) << up);
    }
    return D(std::clamp(x, lo, hi));
}

// The same factor for floating-point numbers that are about to become integers. It is exact as far as an integer can
// show it, and takes two steps by normal numbers.
template <class T>
struct Scale {
    Vec<T> first, second;

    explicit Scale(int scaleFactor)
    {
        using Limits = std::numeric_limits<T>;
        // Beyond these even the smallest number is too large, or the largest one gives 0.
        const int factor =
            std::clamp(scaleFactor, Limits::min_exponent - Limits::digits - 64, Limits::max_exponent + 2);
        first = Vec<T>{} + T(powerOfTwo(-(factor / 2))), second = Vec<T>{} + T(powerOfTwo(-(factor - factor / 2)));
    }
    Vec<T> operator()(Vec<T> x) const { return x * first * second; }
};

// The product of numbers of 16 bits with a sign, or of 15 bits without.
inline Int4 product(Int4 a, Int4 b) { return Int4(_mm_madd_epi16(__m128i(a), __m128i(b & 0xFFFF))); }
inline UInt4 product(UInt4 a, UInt4 b) // of 16 bits
{
    const __m128i x = __m128i(a), y = __m128i(b);
    return UInt4(_mm_mullo_epi16(x, y)) + (UInt4(_mm_mulhi_epu16(x, y)) << 16);
}
inline Double4 product(Double4 a, Double4 b) { return a * b; }
inline int64_t product(int64_t a, int64_t b) { return a * b; }

// x * factor, limited to the range of D, as integers.
template <class D>
inline Int4 multiplied(Int4 x, float factor)
{
    // What isn't exact as a float is out of range anyway.
    return toInts(limited<D>(toFloats(x) * factor));
}
template <class D>
inline Int4 multiplied(Double4 x, double factor)
{
    return toInts(limited<D>(x * factor));
}

// x * 2^-s for s from 0 down. What is out of the range of D is so in the result too, for pack<D> to limit.
template <class D>
inline Int4 shiftedUp(Int4 x, int s)
{
    const int up = -std::max(s, -16);
    if constexpr (std::is_same_v<D, Zel16u>)
        return (x << up | (x > (0xFFFF >> up))) & ~(x >> 31) & 0xFFFF;
    else // limited to 16 bits, x has room for as many more
        return Int4(_mm_unpacklo_epi16(__m128i{}, _mm_packs_epi32(__m128i(x), __m128i(x)))) >> (16 - up);
}

// x * 2^-s for s from 1 to 31.
template <Round mode>
inline Int4 shiftedDown(Int4 x, int s)
{
    static_assert(mode == Round::halfEven || mode == Round::halfAway);
    const int32_t half = 1 << (s - 1), rest = half | (half - 1);
    const Int4 floor = x >> s;
    const Int4 mostThatStays = mode == Round::halfEven ? half - (floor & 1) : half - 1 - (x >> 31);
    return floor - ((x & rest) > mostThatStays); // a true lane is -1
}

template <class T>
inline auto toLong(T x)
{
    if constexpr (parts<T> == 2)
        return Zel64sc{x.re, x.im};
    else
        return int64_t(x);
}

// Exact results of 64 bits, one by one. op takes and gives int64_t or, for complex elements, Zel64sc.
template <class D, class Op, class... S>
inline void mapLong(D* dst, size_t n, int scaleFactor, Op op, S... src)
{
    const auto run = [=](auto scale) {
        if constexpr (std::is_base_of_v<OnComplex, Op>)
            for (size_t i = 0; i < n; ++i) {
                const Zel64sc y = op(toLong(at(src, i))...);
                store(dst + i, D{Part<D>(scale(y.re)), Part<D>(scale(y.im))});
            }
        else
            for (size_t i = 0; i < n * parts<D>; ++i)
                store(realParts(dst) + i, Part<D>(scale(op(toLong(at(realParts(src), i))...))));
    };
    // For the usual factors it saves a fifth of the time to limit first, which leaves room to round by a sum.
    if (scaleFactor > 0 && scaleFactor <= 32) {
        using Limits = std::numeric_limits<Part<D>>;
        const int64_t unit = int64_t(1) << scaleFactor, lo = Limits::min() * unit, hi = Limits::max() * unit;
        run([=](int64_t x) {
            x = x < lo ? lo : x > hi ? hi : x;
            return (x + unit / 2 - 1 + ((x >> scaleFactor) & 1)) >> scaleFactor;
        });
    } else {
        run([=](int64_t x) { return scaled<Part<D>>(x, scaleFactor); });
    }
}

// dst[i] = op(src[i]...) * 2^-scaleFactor, rounded and limited. op is a generic function object that takes and gives W,
// which holds the exact results: quads of int or unsigned, for results of 8 and 16 bits, quads of double, or int64_t,
// one by one and slower (see mapLong). The quads have the parts of complex elements in turn. Where the scale factor
// alone makes all results 0, op isn't called.
template <class W, class D, class Op, class... S>
inline void mapScaled(D* dst, size_t n, int scaleFactor, Op op, S... src)
{
    if (scaleFactor > (std::is_same_v<W, int> ? 31 : 63)) {
        memset(dst, 0, n * sizeof(D)); // all are at most one half
        return;
    }
    if constexpr (std::is_same_v<W, int64_t>) {
        mapLong(dst, n, scaleFactor, op, src...);
        return;
    }
    using R = Part<D>;
    const int s = std::max(scaleFactor, -64);
    const auto run = [=](auto quadOp) {
        constexpr int pair = std::is_base_of_v<OnComplex, Op> ? 2 : 1;
        mapQuads<pair>(realParts(dst), n * parts<D>, quadOp, realParts(src)...);
    };
    if constexpr (std::is_same_v<W, double>) {
        const UsualScope usual;
        run([=, factor = powerOfTwo(-s)](auto... x) { return multiplied<R>(op(toDoubles(x)...), factor); });
    } else if constexpr (std::is_same_v<W, int>) {
        static_assert(sizeof(R) <= 2);
        if (s == 0)
            run(op);
        else if (s < 0)
            run([=](auto... x) { return shiftedUp<R>(op(x...), s); });
        else
            run([=](auto... x) { return shiftedDown<Round::halfEven>(op(x...), s); });
    } else if constexpr (std::is_same_v<W, unsigned>) {
        static_assert(sizeof(R) <= 2);
        // From 2^31 on they are out of range, whatever they are.
        const auto asSigned = [=](auto... x) {
            const Int4 y = Int4(op(UInt4(x)...));
            return (y | (y >> 31)) & INT32_MAX;
        };
        if (s == 0)
            run(asSigned);
        else if (s < 0)
            run([=](auto... x) { return shiftedUp<R>(asSigned(x...), s); });
        else if (s <= 17)
            run([=, below = (1u << (s - 1)) - 1](auto... x) {
                const UInt4 y = op(UInt4(x)...);
                return Int4((y + below + ((y >> s) & 1)) >> s);
            });
        else // the sum could be beyond 32 bits
            mapScaled<double>(dst, n, s, op, src...);
    }
}

} // namespace zel
