// Sums and means.
#include "stats/exact.h"
#include "zelsp/stats.h"

namespace zel {
using namespace stats;

namespace {

// ---- single precision, totalled in extended precision ----

// Two sums, of the values at even and at odd places: the parts of a complex sum.
using TwoSums = Both<long double>;

// So many values are added in single precision before their sums go to the total.
constexpr size_t fastBlock = 32768;

// The sums of the values at even and at odd places from `begin` on, in the first two lanes.
ZEL_INLINE Float4 blockSums(const float* x, size_t begin, size_t n)
{
    Float4 a{}, b{}, c{}, d{};
    auto w = walk<4>(elements(x), begin + std::min(n - begin, fastBlock), begin);
    w.blocks(a, b, c, d);
    a = (a + c) + (b + d);
    w.finish(a);
    return sumOfPairs(a);
}

long double fastSum(const Zel32f* x, size_t n)
{
    long double sum = 0;
    size_t i = 0;
    for (const size_t head = std::min(headOf(x), n); i < head; ++i) sum += load(x + i);
    for (; i < n; i += fastBlock) {
        const Float4 two = blockSums(x, i, n);
        sum = (sum + two[0]) + two[1];
    }
    return sum;
}

TwoSums fastSum(const Zel32fc* elements, size_t len)
{
    const float* x = realParts(elements);
    const size_t n = 2 * len, head = std::min(headOf(x), n);
    TwoSums sums{}; // first: that of the next value's part
    for (size_t i = 0; i < head; ++i) sums = {sums.second, sums.first + load(x + i)};
    for (size_t i = head; i < n; i += fastBlock) {
        const Float4 two = blockSums(x, i, n);
        sums = sums + Both<float>{two[0], two[1]};
    }
    return head % 2 ? TwoSums{sums.second, sums.first} : sums;
}

// The accurate sums have eight partial sums. Of row k, eight values, sum m takes value (m + turn * k) % 8. Eight don't
// fit the x87 registers beside what is added, so a pass over the rows takes four: `first` and every second one after
// it.
template <size_t turn, size_t first>
struct FourSums {
    long double a = 0, b = 0, c = 0, d = 0;

    ZEL_INLINE void addRow(const float* row, size_t k)
    {
        const size_t place = first + turn * k;
        a += load(row + place % 8);
        b += load(row + (place + 2) % 8);
        c += load(row + (place + 4) % 8);
        d += load(row + (place + 6) % 8);
    }
    ZEL_INLINE void addRows(const float* x, size_t rows)
    {
        for (; rows >= 8; rows -= 8, x += 64)
#pragma GCC unroll 8
            for (size_t k = 0; k < 8; ++k) addRow(x + 8 * k, k);
        for (size_t k = 0; k < rows; ++k) addRow(x + 8 * k, k);
    }
    // With the last n values. Those of an incomplete row all go to the sum that its first one belongs to.
    ZEL_INLINE long double finish(const float* x, size_t n)
    {
        addRows(x, n / 8);
        const size_t m = -(turn * (n / 8)) % 8;
        if (m % 2 == first) {
            // The total doesn't mind these exchanges, which make a that sum.
            if (m & 2) std::swap(a, b), std::swap(c, d);
            if (m & 4) std::swap(a, c);
            for (size_t i = n - n % 8; i < n; ++i) a += load(x + i);
        }
        return (a + c) + (b + d);
    }
};

// The totals of the even and of the odd partial sums.
template <size_t turn>
ZEL_INLINE TwoSums eightSums(const float* x, size_t n)
{
    constexpr size_t cached = 4096; // values that the second pass still finds in the first cache
    FourSums<turn, 0> even;
    FourSums<turn, 1> odd;
    // Setting sums aside takes as long as adding a hundred values, so there is a way without.
    if (n <= cached) return {even.finish(x, n), odd.finish(x, n)};
    for (; n > cached; n -= cached, x += cached) even.addRows(x, cached / 8), odd.addRows(x, cached / 8);
    return {even.finish(x, n), odd.finish(x, n)};
}

long double accurateSum(const Zel32f* x, size_t n)
{
    const TwoSums sums = eightSums<1>(x, n);
    return sums.first + sums.second;
}

TwoSums accurateSum(const Zel32fc* x, size_t n)
{
    TwoSums sums = eightSums<0>(realParts(x), n / 4 * 8);
    for (size_t i = n - n % 4; i < n; ++i) sums = sums + Both<float>{load(x + i).re, load(x + i).im};
    return sums;
}

long double sumOf(const Zel32f* x, size_t n, ZelHint hint)
{
    return hint == zelHintFast ? fastSum(x, n) : accurateSum(x, n);
}
Zel64fc sumOf(const Zel32fc* x, size_t n, ZelHint hint)
{
    const TwoSums sums = hint == zelHintFast ? fastSum(x, n) : accurateSum(x, n);
    return {double(sums.first), double(sums.second)};
}

// ---- double precision ----

double sumOf(const Zel64f* x, size_t n)
{
    Double2 a{}, b{}, c{}, d{};
    auto w = walk<2>(elements(x), n);
    w.singles(a, headOf(x));
    w.blocks(a, b, c, d);
    a = (a + b) + (c + d);
    w.finish(a);
    return sumOfLanes(a);
}

Zel64fc sumOf(const Zel64fc* values, size_t len)
{
    // Halfway between two boundaries, the vectors pair each imaginary part with the next real one.
    const double* x = realParts(values);
    const size_t shift = headOf(x);
    Double2 a{0, shift ? load(x) : 0}, b{}, c{}, d{};
    auto w = walk<2>(elements(x), 2 * len, shift);
    if (isMultiple(x, 8)) {
        w.blocks(a, b, c, d);
        a = (a + c) + (b + d);
    }
    w.blocks(a);
    return shift ? Zel64fc{a[1], a[0] + load(x + 2 * len - 1)} : Zel64fc{a[0], a[1]};
}

// ---- integers ----

int64_t sumOf(const Zel16s* x, size_t n) { return kernSum_16s(x, n); }

Zel64sc sumOf(const Zel16sc* x, size_t n)
{
    return smallSums<4>([=](auto read) { return pairSums(partsInPairs(read(x))); }, n);
}

int64_t sumOf(const Zel32s* x, size_t n) { return wideSums<SignedSums, 4>(elements(x), n).total(); }

// The sum of 16-bit elements is exact as a double.
template <class T, class R>
ZelStatus scaledSum(const T* x, int len, R* result, int scaleFactor, int divisor)
{
    if (ZelStatus status = check(len, x, result)) return status;
    const auto scale = [=](int64_t sum) { return roundedAsSet<Part<R>>(double(sum) * scaleOf(scaleFactor) / divisor); };
    return deliver(result, byParts<R>(sumOf(x, size_t(len)), scale));
}

// x / n, halves rounded to the even integer.
int64_t roundedQuotient(int64_t x, int n)
{
    const int64_t size = std::abs(x), whole = size / n;
    const int64_t nearest = whole + (2 * (size % n) + (whole & 1) > n);
    return x < 0 ? -nearest : nearest;
}

Zel32s scaledMean(int64_t sum, int n, int scaleFactor)
{
    // Only where the scaled sum is sure to fit 64 bits does the fraction of the mean count.
    if (scaleFactor < 0 && scaleFactor > -32 && sum == Zel32s(sum))
        return scaled<Zel32s>(roundedQuotient(sum * (int64_t(1) << -scaleFactor), n), 0);
    return scaled<Zel32s, Round::halfAway>(roundedQuotient(sum, n), scaleFactor);
}

} // namespace

int64_t stats::kernSum_16s(const Zel16s* x, size_t n)
{
    return smallSum<8>([=](auto read) { return pairSums(read(x)); }, n);
}

ZelStatus zelsSum_32f(const Zel32f* pSrc, int len, Zel32f* pSum, ZelHint hint)
{
    if (ZelStatus status = check(len, pSrc, pSum)) return status;
    return deliver(pSum, float(sumOf(pSrc, size_t(len), hint)));
}
ZelStatus zelsMean_32f(const Zel32f* pSrc, int len, Zel32f* pMean, ZelHint hint)
{
    if (ZelStatus status = check(len, pSrc, pMean)) return status;
    return deliver(pMean, float(double(sumOf(pSrc, size_t(len), hint)) / len));
}
ZelStatus zelsSum_32fc(const Zel32fc* pSrc, int len, Zel32fc* pSum, ZelHint hint)
{
    if (ZelStatus status = check(len, pSrc, pSum)) return status;
    return deliver(pSum, castTo<Zel32fc>(sumOf(pSrc, size_t(len), hint)));
}
ZelStatus zelsMean_32fc(const Zel32fc* pSrc, int len, Zel32fc* pMean, ZelHint hint)
{
    if (ZelStatus status = check(len, pSrc, pMean)) return status;
    return deliver(pMean, byParts<Zel32fc>(sumOf(pSrc, size_t(len), hint), [=](double sum) { return sum / len; }));
}

ZelStatus zelsSum_64f(const Zel64f* pSrc, int len, Zel64f* pSum)
{
    if (ZelStatus status = check(len, pSrc, pSum)) return status;
    return deliver(pSum, sumOf(pSrc, size_t(len)));
}
ZelStatus zelsMean_64f(const Zel64f* pSrc, int len, Zel64f* pMean)
{
    if (ZelStatus status = check(len, pSrc, pMean)) return status;
    return deliver(pMean, sumOf(pSrc, size_t(len)) / len);
}
ZelStatus zelsSum_64fc(const Zel64fc* pSrc, int len, Zel64fc* pSum)
{
    if (ZelStatus status = check(len, pSrc, pSum)) return status;
    return deliver(pSum, sumOf(pSrc, size_t(len)));
}
ZelStatus zelsMean_64fc(const Zel64fc* pSrc, int len, Zel64fc* pMean)
{
    if (ZelStatus status = check(len, pSrc, pMean)) return status;
    return deliver(pMean, byParts<Zel64fc>(sumOf(pSrc, size_t(len)), [=](double sum) { return sum * (1.0 / len); }));
}

#define SCALED_SUM(name, T, R, divisor)                                                                                \
    ZelStatus name(const T* pSrc, int len, R* pResult, int scaleFactor)                                                \
    {                                                                                                                  \
        return scaledSum(pSrc, len, pResult, scaleFactor, divisor);                                                    \
    }
SCALED_SUM(zelsSum_16s_Sfs, Zel16s, Zel16s, 1)
SCALED_SUM(zelsSum_16s32s_Sfs, Zel16s, Zel32s, 1)
SCALED_SUM(zelsSum_16sc_Sfs, Zel16sc, Zel16sc, 1)
SCALED_SUM(zelsSum_16sc32sc_Sfs, Zel16sc, Zel32sc, 1)
SCALED_SUM(zelsMean_16s_Sfs, Zel16s, Zel16s, len)
SCALED_SUM(zelsMean_16sc_Sfs, Zel16sc, Zel16sc, len)

ZelStatus zelsSum_32s_Sfs(const Zel32s* pSrc, int len, Zel32s* pSum, int scaleFactor)
{
    if (ZelStatus status = check(len, pSrc, pSum)) return status;
    return deliver(pSum, scaled<Zel32s>(sumOf(pSrc, size_t(len)), scaleFactor));
}
ZelStatus zelsMean_32s_Sfs(const Zel32s* pSrc, int len, Zel32s* pMean, int scaleFactor)
{
    if (ZelStatus status = check(len, pSrc, pMean)) return status;
    return deliver(pMean, scaledMean(sumOf(pSrc, size_t(len)), len, scaleFactor));
}

} // namespace zel
