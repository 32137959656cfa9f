// Norms, of a vector and of the difference of two.
#include <cmath>

#include "simd/fpenv.h"
#include "stats/exact.h"
#include "stats/search.h"
#include "zelsp/stats.h"

namespace zel {
using namespace stats;

namespace {

// The two sources of terms. Layouts go by the address x.
template <class T>
struct OfVector {
    // Callers also read x directly, to lay out the walk by its alignment.
    const T* x;
    template <class Read>
    ZEL_INLINE auto operator()(Read read) const
    {
        return read(x);
    }
};
template <class T>
struct OfDifference {
    const T *x, *y;
    template <class Read>
    ZEL_INLINE auto operator()(Read read) const
    {
        // The difference is formed in the type that was read. For 16-bit integers it could wrap,
        // so their norms go through sizes(), which reads x and y itself.
        return read(x) - read(y);
    }
};

// ---- real floating-point numbers ----

template <class Step, class Terms>
float reduced(Terms terms, const Zel32f* x, size_t n)
{
    // Starting from zeros is right for sums and for maxima alike, because the terms passed in are
    // absolute values or squares and never negative.
    const Step step;
    Float4 a{}, b{};
    auto w = walk<4, Step>(terms, n);
    // A head of 3 elements is taken as 2 and then 1. If the vector ends before the aligned
    // address, no head is split off and the calls below take everything.
    if (const size_t head = untilAligned(x); head < n) {
        if (head & 2) w.template few<2>(a);
        if (head & 1) w.template few<1>(a);
    }
    w.blocks(a, b, a, b);
    w.once(a, b);
    w.finish(a);
    // The folding order is part of the result: for sums it decides the rounding, and for maxima
    // the second operand is the one that survives a comparison with NaN.
    a = step(a, b);
    a = step(a, upperPair(a));
    return step(secondLane(a), a)[0];
}

template <class Step, class Terms>
double reduced(Terms terms, const Zel64f* x, size_t n)
{
    const Step step;
    Double2 a{}, b{};
    auto w = walk<2, Step>(terms, n);
    // Two doubles fill a vector, so the head can only be a single element.
    if (untilAligned(x) == 1) w.template few<1>(a);
    w.blocks(a, b, a, b);
    w.once(a, b);
    w.finish(a);
    a = step(a, b);
    // The operands stand the other way round than in the version for Zel32f, which matters when
    // one lane is a NaN.
    return step(a, secondLane(a))[0];
}

template <class Source>
auto realInf(Source source, size_t n)
{
    return reduced<Larger>([=](auto read) { return absolute(source(read)); }, source.x, n);
}
template <class Source>
auto realL1(Source source, size_t n)
{
    return reduced<Plus>([=](auto read) { return absolute(source(read)); }, source.x, n);
}
template <class Source>
auto realL2(Source source, size_t n)
{
    // The squares are summed and the root is taken in the element's own type, without widening
    // Zel32f to double.
    return std::sqrt(reduced<Plus>(squares(source), source.x, n));
}

// ---- complex numbers ----

// re * re + im * im, a lane for each element
template <class Source>
auto squaredMagnitudes(Source source)
{
    // For 3 + 4i the squares 9 and 16 lie side by side, and everySecond picks them into separate
    // vectors whose sum has 25 in one lane. A single element is paired with zeros, so the spare
    // lanes are 0 and disturb neither a sum nor a maximum.
    return [parts = squares(source)](auto read) {
        if constexpr (decltype(read)::count == 1) {
            const auto a = parts(read);
            return everySecond<0>(a, decltype(a){}) + everySecond<1>(a, decltype(a){});
        } else {
            const auto a = parts(read.firstHalf()), b = parts(read.secondHalf());
            return everySecond<0>(a, b) + everySecond<1>(a, b);
        }
    };
}
template <class Source>
auto magnitudes(Source source)
{
    // The root is taken for each element, as the L1 norm needs; the maximum and the L2 norm work
    // on the squares and take one root at the end.
    return [=](auto read) { return squareRoot(squaredMagnitudes(source)(read)); };
}

// Whole vectors and then single terms to one accumulator.
template <class Step, class Terms>
auto inOneVector(Terms terms, size_t n)
{
    // The type of a term decides the accumulator and, through its number of lanes, the width of
    // the walk: 4 for floats, 2 for doubles. Reader<1> serves only to name that type and is not
    // run.
    decltype(terms(Reader<1>{})) a{};
    auto w = walk<sizeof a / sizeof a[0], Step>(terms, n);
    w.blocks(a);
    w.singles(a);
    return a;
}

template <template <class> class Source>
float complexInf(Source<Zel32fc> source, size_t n)
{
    // The root grows with its argument, so the greatest squared magnitude belongs to the greatest
    // magnitude and one root is enough.
    Float4 a = inOneVector<Larger>(squaredMagnitudes(source), n);
    a = Larger()(upperPair(a), a);
    return std::sqrt(Larger()(secondLane(a), a)[0]);
}
double complexInf(OfDifference<Zel64fc> source, size_t n)
{
    const Double2 a = inOneVector<Larger>(squaredMagnitudes(source), n);
    return std::sqrt(Larger()(secondLane(a), a)[0]);
}
// This overload treats NaN differently from the one for differences, so the two cannot be merged.
double complexInf(OfVector<Zel64fc> source, size_t n)
{
    // Larger yields its second operand when either is a NaN. With the operands swapped that is the
    // running maximum a, so a NaN among the terms is passed over; as a starts at zero, it never
    // becomes one.
    struct LargerButNoNan {
        Double2 operator()(Double2 a, Double2 x) const { return Larger()(x, a); }
    };
    const Double2 a = inOneVector<LargerButNoNan>(squaredMagnitudes(source), n);
    return std::sqrt(std::max(a[0], a[1]));
}

template <template <class> class Source>
double complexL1(Source<Zel32fc> source, size_t n)
{
    // The magnitudes add up in four float lanes; only these four partial sums are widened and
    // added in double precision.
    return sumOfLanes(toDoubles(inOneVector<Plus>(magnitudes(source), n)));
}
template <template <class> class Source>
double complexL1(Source<Zel64fc> source, size_t n)
{
    return sumOfLanes(inOneVector<Plus>(magnitudes(source), n));
}

double complexL2(OfVector<Zel32fc> source, size_t n)
{
    Float4 a{}, b{};
    // The n complex numbers are read as 2 * n floats, since a sum of squares need not know which
    // part is which. Whole blocks leave an even number over, so the closing loop can always take
    // two: for n = 7, a block of 8 of the 14 floats leaves 6, or three rounds.
    auto w = walk<4>(squares(elements(realParts(source.x))), 2 * n);
    w.blocks(a, b);
    while (w.left()) w.few<1>(a), w.few<1>(b);
    return std::sqrt(sumOfLanes(toDoubles(a + b)));
}
double complexL2(OfDifference<Zel32fc> source, size_t n)
{
    // In whole vectors a lane mixes two elements, for example re0 * re0 + re2 * re2. That is
    // enough for a total, but these terms would be wrong for a maximum or for single magnitudes.
    const auto terms = [=](auto read) {
        if constexpr (decltype(read)::count == 1)
            return squaredMagnitudes(source)(read);
        else
            return squares(source)(read.firstHalf()) + squares(source)(read.secondHalf());
    };
    return std::sqrt(sumOfLanes(toDoubles(inOneVector<Plus>(terms, n))));
}
template <template <class> class Source>
double complexL2(Source<Zel64fc> source, size_t n)
{
    return std::sqrt(sumOfLanes(inOneVector<Plus>(squaredMagnitudes(source), n)));
}

// ---- 16-bit integers, exactly ----

// Without a sign, 16 bits hold them all.
auto sizes(OfVector<Zel16s> source)
{
    // _mm_abs_epi16 leaves -32768 as 0x8000, which reads as 32768 once the lanes are unsigned.
    return [=](auto read) { return UShort8(_mm_abs_epi16(__m128i(source(read)))); };
}
auto sizes(OfDifference<Zel16s> source)
{
    // Subtracting the smaller from the larger never goes below zero, and the result fits 16
    // unsigned bits: 32767 and -32768 give 65535, where a signed difference would wrap to -1.
    return [=](auto read) {
        const Short8 x = read(source.x), y = read(source.y);
        return UShort8(Larger()(x, y)) - UShort8(Smaller()(x, y));
    };
}

// The exclusive or maps 0..65535 to -32768..32767 and keeps the order. A size of 65535 becomes
// 32767, and adding 0x8000 at the end restores it.
template <class Source>
int64_t integerInf(Source source, size_t n)
{
    // Moved down, since only signed numbers have a maximum in one step.
    return boundsOf<8>([=](auto read) { return Short8(sizes(source)(read) ^ 0x8000); }, n).second + 0x8000;
}

template <class Source>
int64_t integerL1(Source source, size_t n)
{
    // Neighbouring sizes are added as 32-bit numbers, giving at most 2 * 65535 = 131070. This
    // stays below the 2^17 that smallSum requires.
    const auto terms = [=](auto read) {
        const UInt4 pairs = UInt4(sizes(source)(read));
        return Int4((pairs & 0xFFFF) + (pairs >> 16));
    };
    return smallSum<8>(terms, n);
}

int64_t integerL2Sqr(OfVector<Zel16s> source, size_t n) { return kernNorm_L2Sqr_16s(source.x, n); }
int64_t integerL2Sqr(OfDifference<Zel16s> source, size_t n)
{
    // One square may need all 32 bits.
    const auto terms = [=](auto read) {
        // The low and high halves of each product are interleaved into full 32-bit squares. The
        // greatest, 65535 * 65535 = 0xFFFE0001, needs the top bit, so the lanes are unsigned and
        // go to UnsignedSums, which adds no bias.
        const __m128i size = __m128i(sizes(source)(read));
        const __m128i low = _mm_mullo_epi16(size, size), high = _mm_mulhi_epu16(size, size);
        return Both{UInt4(_mm_unpacklo_epi16(low, high)), UInt4(_mm_unpackhi_epi16(low, high))};
    };
    const auto sums = wideSums<Both<UnsignedSums>, 8>(terms, n);
    return sums.first.total() + sums.second.total();
}

template <class Source>
long double integerL2(Source source, size_t n)
{
    // Volatile, so that the root is taken within the scope.
    volatile long double value = static_cast<long double>(integerL2Sqr(source, n));
    // The sum is exact and already stored when the scope opens; only the root, read from and
    // written back to memory, depends on it.
    const FullPrecisionScope full;
    value = std::sqrt(value);
    return value;
}

// norm * 2^-scaleFactor, cut to an integer and limited to the range of R
template <class R>
R truncated(int64_t norm, int scaleFactor)
{
    // The integer norms come here without passing through a double, so no digits of a large sum
    // are lost before scaling.
    return scaled<R, Round::towardZero>(norm, scaleFactor);
}
template <class R>
R truncated(long double norm, int scaleFactor)
{
    // The limits apply before the cast, because casting a double outside the range of R is
    // undefined. This overload serves Zel32s, whose limits a double holds exactly. A norm of 2.9
    // gives 2 with a factor of 0, and 5 with a factor of -1.
    return R(withinRange<R>(double(norm) * scaleOf(scaleFactor)));
}

} // namespace

int64_t stats::kernNorm_L2Sqr_16s(const Zel16s* x, size_t n)
{
    // A sum of two squares is never negative and at most 2^31, which fits an unsigned lane, so no
    // bias is needed.
    return wideSums<UnsignedSums, 8>([=](auto read) { return pairProducts(read(x), read(x)); }, n).total();
}

// The type of the source picks the overload of norm, and R converts only the finished value.
#define NORM(ofVector, ofDifference, T, R, norm)                                                                       \
    ZelStatus ofVector(const T* pSrc, int len, R* pNorm)                                                               \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pNorm)) return status;                                                 \
        return deliver(pNorm, R(norm(OfVector<T>{pSrc}, size_t(len))));                                                \
    }                                                                                                                  \
    ZelStatus ofDifference(const T* pSrc1, const T* pSrc2, int len, R* pNorm)                                          \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc1, pSrc2, pNorm)) return status;                                         \
        return deliver(pNorm, R(norm(OfDifference<T>{pSrc1, pSrc2}, size_t(len))));                                    \
    }
NORM(zelsNorm_Inf_32f, zelsNormDiff_Inf_32f, Zel32f, Zel32f, realInf)
NORM(zelsNorm_Inf_64f, zelsNormDiff_Inf_64f, Zel64f, Zel64f, realInf)
NORM(zelsNorm_Inf_32fc32f, zelsNormDiff_Inf_32fc32f, Zel32fc, Zel32f, complexInf)
NORM(zelsNorm_Inf_64fc64f, zelsNormDiff_Inf_64fc64f, Zel64fc, Zel64f, complexInf)
NORM(zelsNorm_Inf_16s32f, zelsNormDiff_Inf_16s32f, Zel16s, Zel32f, integerInf)
NORM(zelsNorm_L1_32f, zelsNormDiff_L1_32f, Zel32f, Zel32f, realL1)
NORM(zelsNorm_L1_64f, zelsNormDiff_L1_64f, Zel64f, Zel64f, realL1)
NORM(zelsNorm_L1_32fc64f, zelsNormDiff_L1_32fc64f, Zel32fc, Zel64f, complexL1)
NORM(zelsNorm_L1_64fc64f, zelsNormDiff_L1_64fc64f, Zel64fc, Zel64f, complexL1)
NORM(zelsNorm_L1_16s32f, zelsNormDiff_L1_16s32f, Zel16s, Zel32f, integerL1)
NORM(zelsNorm_L2_32f, zelsNormDiff_L2_32f, Zel32f, Zel32f, realL2)
NORM(zelsNorm_L2_64f, zelsNormDiff_L2_64f, Zel64f, Zel64f, realL2)
NORM(zelsNorm_L2_32fc64f, zelsNormDiff_L2_32fc64f, Zel32fc, Zel64f, complexL2)
NORM(zelsNorm_L2_64fc64f, zelsNormDiff_L2_64fc64f, Zel64fc, Zel64f, complexL2)
NORM(zelsNorm_L2_16s32f, zelsNormDiff_L2_16s32f, Zel16s, Zel32f, integerL2)

#define SCALED_NORM(ofVector, ofDifference, R, norm)                                                                   \
    ZelStatus ofVector(const Zel16s* pSrc, int len, R* pNorm, int scaleFactor)                                         \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pNorm)) return status;                                                 \
        return deliver(pNorm, truncated<R>(norm(OfVector<Zel16s>{pSrc}, size_t(len)), scaleFactor));                   \
    }                                                                                                                  \
    ZelStatus ofDifference(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, R* pNorm, int scaleFactor)               \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc1, pSrc2, pNorm)) return status;                                         \
        return deliver(pNorm, truncated<R>(norm(OfDifference<Zel16s>{pSrc1, pSrc2}, size_t(len)), scaleFactor));       \
    }
SCALED_NORM(zelsNorm_Inf_16s32s_Sfs, zelsNormDiff_Inf_16s32s_Sfs, Zel32s, integerInf)
SCALED_NORM(zelsNorm_L1_16s32s_Sfs, zelsNormDiff_L1_16s32s_Sfs, Zel32s, integerL1)
SCALED_NORM(zelsNorm_L1_16s64s_Sfs, zelsNormDiff_L1_16s64s_Sfs, Zel64s, integerL1)
SCALED_NORM(zelsNorm_L2_16s32s_Sfs, zelsNormDiff_L2_16s32s_Sfs, Zel32s, integerL2)
SCALED_NORM(zelsNorm_L2Sqr_16s64s_Sfs, zelsNormDiff_L2Sqr_16s64s_Sfs, Zel64s, integerL2Sqr)

} // namespace zel
