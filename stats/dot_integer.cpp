// Dot products of integer vectors: exact for 16 bits, in double precision where an operand has 32.
#include "simd/fpenv.h"
#include "stats/exact.h"
#include "stats/products.h"
#include "zelsp/stats.h"

namespace zel {
using namespace stats;

namespace {

// ---- 16 bits ----

// Each serves four exports, which need no copy of their own.
__attribute__((noinline)) int64_t exactDot(const Zel16s* x, const Zel16s* y, size_t n)
{
    // Four factors of -32768 make a pair of products 2^31, one more than a signed lane holds.
    // ProductSums lifts each lane by its bias before widening it, so that bit pattern still counts
    // as positive.
    return wideSums<ProductSums, 8>([=](auto read) { return pairProducts(read(x), read(y)); }, n).total();
}

__attribute__((noinline)) Zel64sc exactDot(const Zel16s* x, const Zel16sc* y, size_t n)
{
    // Each pair of x has to meet both the real and the imaginary parts of the same two elements of
    // y, so it stands twice: (x0, x1, x0, x1, ...) against (re0, re1, im0, im1, ...). The even
    // lanes then hold sums like x0 * re0 + x1 * re1 and the odd ones the imaginary counterparts,
    // which evenAndOdd() keeps apart.
    const auto terms = [=](auto read) {
        const Int4 pairs = Int4(read(x));
        return pairProducts(Short8(firstPairs(pairs, pairs)), partsInPairs(read(y)));
    };
    return wideSums<ProductSums, 4>(terms, n).evenAndOdd();
}

__attribute__((noinline)) Zel64sc exactDot(const Zel16sc* x, const Zel16sc* y, size_t n)
{
    const auto terms = [=](auto read) {
        // With b = 3 and d = -32768, ~d is 32767, and 3 * 32767 + 3 = 98304 = -b * d. Before b is
        // added the lane may reach 2^31, so the addition is unsigned; the shift by 16 fetches b
        // with its sign.
        const Short8 ab = read(x), cd = read(y);
        const Short8 dc = shuffle<1, 0, 3, 2, 5, 4, 7, 6>(cd);
        // -d may not fit 16 bits, so ac - bd is formed as ac + b * ~d + b.
        const UInt4 re = UInt4(pairProducts(ab, cd ^ Short8{0, -1, 0, -1, 0, -1, 0, -1})) + UInt4(Int4(ab) >> 16);
        return Both{re, UInt4(pairProducts(ab, dc))};
    };
    const auto sums = wideSums<Both<ProductSums>, 4>(terms, n);
    return {sums.first.total(), sums.second.total()};
}

// ---- 32 bits ----

Double2 doubleDot(const Zel16s* x, const Zel32s* y, size_t n)
{
    // A product here is at most 2^46 in magnitude, so a double holds it exactly; rounding can
    // begin only once a lane's sum passes 2^53.
    Double2 a{}, b{};
    auto w = walk<2>(doubleProducts(x, y), n);
    w.singles(a, untilAligned(x));
    w.blocks(a, b, a, b);
    w.singles(a);
    return Double2{sumOfLanes(a + b)};
}

Double2 doubleDot(const Zel32s* x, const Zel32s* y, size_t n)
{
    // Products of two 32-bit numbers reach 2^62 and may be rounded themselves, so how the terms
    // are dealt to a and b can show in the last bits of the result.
    Double2 a{}, b{};
    auto w = walk<2>(doubleProducts(x, y), n);
    while (w.left() >= 12) w.deal(a, b, a);
    w.singles(a);
    return Double2{sumOfLanes(a + b)};
}

Double2 doubleDot(const Zel32s* x, const Zel32sc* y, size_t n)
{
    // Each term fills a whole vector, real part in lane 0 and imaginary part in lane 1. The lanes
    // must therefore not be added together at the end, unlike in the real versions.
    Double2 a{}, b{};
    auto w = walk<1>(doubleProducts(x, y), n);
    while (w.left() >= 8) w.deal(a, b, a, b);
    w.blocks(a);
    return a + b;
}

Double2 doubleDot(const Zel32sc* x, const Zel32sc* y, size_t n) { return dotOfFourSums(x, y, n); }

} // namespace

// The types of the sources pick the overload of exactDot; R only decides how the finished sum is
// converted.
#define DOT(name, X, Y, R)                                                                                             \
    ZelStatus name(const X* pSrc1, const Y* pSrc2, int len, R* pDp)                                                    \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc1, pSrc2, pDp)) return status;                                           \
        return deliver(pDp, castTo<R>(exactDot(pSrc1, pSrc2, size_t(len))));                                           \
    }
DOT(zelsDotProd_16s64s, Zel16s, Zel16s, Zel64s)
DOT(zelsDotProd_16s32f, Zel16s, Zel16s, Zel32f)
DOT(zelsDotProd_16s16sc64sc, Zel16s, Zel16sc, Zel64sc)
DOT(zelsDotProd_16s16sc32fc, Zel16s, Zel16sc, Zel32fc)
DOT(zelsDotProd_16sc64sc, Zel16sc, Zel16sc, Zel64sc)
DOT(zelsDotProd_16sc32fc, Zel16sc, Zel16sc, Zel32fc)

template <class X, class Y, class R>
static ZelStatus scaledDot(const X* x, const Y* y, int len, R* result, int scaleFactor)
{
    if (ZelStatus status = check(len, x, y, result)) return status;
    // The type of y alone decides: Zel16s with Zel32s takes the branch in doubles.
    if constexpr (sizeof(Part<Y>) == 2) {
        // Factors above 31 act as 31, while negative ones pass unchanged. byParts applies this to
        // the real and the imaginary sum separately.
        const auto scale = [=](int64_t sum) { return scaled<Part<R>>(sum, std::min(scaleFactor, 31)); };
        return deliver(result, byParts<R>(exactDot(x, y, size_t(len)), scale));
    } else {
        // This must precede the sum, since additions, scaling and the final rounding all follow
        // the mode set in MXCSR.
        const MxcsrScope nearest(roundNear);
        // At a factor of -31 a dot product of 1 already becomes 2^31, beyond Zel32s, so lower
        // factors need no distinction.
        const Double2 dot = doubleDot(x, y, size_t(len)) * powerOfTwo(-std::clamp(scaleFactor, -31, 93));
        // For a real R the second lane is 0 and firstOf leaves it out.
        return deliver(result, firstOf<R>(Int4{roundedAsSet<Zel32s>(dot[0]), roundedAsSet<Zel32s>(dot[1])}));
    }
}
#define SCALED_DOT(name, X, Y, R)                                                                                      \
    ZelStatus name(const X* pSrc1, const Y* pSrc2, int len, R* pDp, int scaleFactor)                                   \
    {                                                                                                                  \
        return scaledDot(pSrc1, pSrc2, len, pDp, scaleFactor);                                                         \
    }
SCALED_DOT(zelsDotProd_16s_Sfs, Zel16s, Zel16s, Zel16s)
SCALED_DOT(zelsDotProd_16s32s_Sfs, Zel16s, Zel16s, Zel32s)
SCALED_DOT(zelsDotProd_16s16sc_Sfs, Zel16s, Zel16sc, Zel16sc)
SCALED_DOT(zelsDotProd_16s16sc32sc_Sfs, Zel16s, Zel16sc, Zel32sc)
SCALED_DOT(zelsDotProd_16sc_Sfs, Zel16sc, Zel16sc, Zel16sc)
SCALED_DOT(zelsDotProd_16sc32sc_Sfs, Zel16sc, Zel16sc, Zel32sc)
SCALED_DOT(zelsDotProd_16s32s32s_Sfs, Zel16s, Zel32s, Zel32s)
SCALED_DOT(zelsDotProd_32s_Sfs, Zel32s, Zel32s, Zel32s)
SCALED_DOT(zelsDotProd_32s32sc_Sfs, Zel32s, Zel32sc, Zel32sc)
SCALED_DOT(zelsDotProd_32sc_Sfs, Zel32sc, Zel32sc, Zel32sc)

} // namespace zel
