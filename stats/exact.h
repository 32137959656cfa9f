// Exact sums of integers, whose order nobody sees, and their way through doubles to a scaled result.
#pragma once

#include <limits>

#include "simd/round.h"
#include "stats/reduce.h"

namespace zel::stats {

using UShort8 = Vec<Zel16u>;

inline Int4 pairSums(Short8 a) { return pairProducts(a, splat<Zel16s>(1)); }

// (re0, re1, im0, im1, re2, re3, im2, im3): pairs of them give real parts in the even lanes, imaginary ones in the odd.
inline Short8 partsInPairs(Short8 a)
{
    return Short8(_mm_shuffle_epi8(__m128i(a), _mm_setr_epi8(0, 1, 4, 5, 2, 3, 6, 7, 8, 9, 12, 13, 10, 11, 14, 15)));
}

// An accumulator for terms of 32 bits that never overflows. `bias` is what lifts the least possible term to 0.
template <uint32_t bias>
struct WideSums {
    Vec<uint64_t> whole, odd; // of two lanes read as one number, which may wrap, and of the upper one alone
    size_t vectors;

    template <class V>
    ZEL_INLINE WideSums operator+(V terms) const
    {
        const auto lifted = Vec<uint64_t>(UInt4(terms) + bias);
        return {whole + lifted, odd + (lifted >> 32), vectors + 1};
    }
    // The sums of the even and of the odd lanes.
    Zel64sc evenAndOdd() const
    {
        const uint64_t upper = odd[0] + odd[1], lower = whole[0] + whole[1] - (upper << 32);
        const uint64_t lift = uint64_t(vectors) * bias * 2;
        return {int64_t(lower - lift), int64_t(upper - lift)};
    }
    int64_t total() const { return evenAndOdd().re + evenAndOdd().im; }
};
using UnsignedSums = WideSums<0>;
using SignedSums = WideSums<0x80000000>;
using ProductSums = WideSums<0x7FFFFFFF>; // for pairProducts, which reach 2^31 but not -2^31

template <class Sums, size_t width, class Terms>
ZEL_INLINE Sums wideSums(Terms terms, size_t n)
{
    Sums sums{};
    auto w = walk<width>(terms, n);
    w.blocks(sums, sums, sums, sums);
    w.finish(sums);
    return sums;
}

// The sums of the even and of the odd lanes of terms below 2^17 in magnitude. These add up in their own lanes for a
// while, which is faster.
template <size_t width, class Terms>
ZEL_INLINE Zel64sc smallSums(Terms terms, size_t n)
{
    constexpr size_t block = 4096 * width;
    Zel64sc sums{};
    for (size_t i = 0; i < n; i += block) {
        Int4 a{}, b{};
        auto w = walk<width>(terms, std::min(i + block, n), i);
        w.blocks(a, b, a, b);
        w.finish(a);
        a += b;
        sums = {sums.re + (a[0] + a[2]), sums.im + (a[1] + a[3])};
    }
    return sums;
}
template <size_t width, class Terms>
ZEL_INLINE int64_t smallSum(Terms terms, size_t n)
{
    const Zel64sc sums = smallSums<width>(terms, n);
    return sums.re + sums.im;
}

// The sum of the elements, and that of their squares.
int64_t kernSum_16s(const Zel16s* x, size_t n);
int64_t kernNorm_L2Sqr_16s(const Zel16s* x, size_t n);

// ---- scaling ----

// x, an integer or not, limited to the range of the integer type R.
template <class R, class X>
inline X withinRange(X x)
{
    return std::clamp(x, X(std::numeric_limits<R>::min()), X(std::numeric_limits<R>::max()));
}

// 2^-scaleFactor. Beyond the limits every sum has long since saturated or vanished.
inline double scaleOf(int scaleFactor) { return powerOfTwo(-std::clamp(scaleFactor, -200, 200)); }

} // namespace zel::stats
