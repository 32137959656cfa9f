// Standard deviations, from the sum of the elements and the sum of their squares.
#include <cmath>

#include "stats/exact.h"
#include "zelsp/stats.h"

namespace zel {
using namespace stats;

namespace {

// Reduces an array to the sum of its elements and the sum of their squares, then derives the mean
// and the deviation from those two numbers. The entry points check their arguments, gather the
// moments and store results only once the source has been read. Integer and single-precision input
// is totalled in extended precision, double-precision input in double. The order in which elements
// reach the accumulators decides the rounding, so regrouping a loop can change results.
template <class F>
struct Moments {
    F sum = 0, squares = 0;

    void add(F x) { sum += x, squares += x * x; }
    F mean(int n) const { return sum / n; }
    // Takes the root of (n * squares - sum * sum) / (n * (n - 1)), with no rounded mean in
    // between. For 1, 2, 3, 4 the sums are 10 and 30, the spread is 120 - 100 = 20, and the root
    // of 20 / 12 is about 1.29. n must be at least 2, or the divisor is 0.
    F deviation(int n) const
    {
        // Rounding can make the spread negative. In extended precision a NaN counts by its sign bit too.
        const F spread = n * squares - sum * sum;
        // In double a NaN fails the comparison and gives 0; in extended precision a NaN with a
        // clear sign bit goes on into the root.
        if (std::is_same_v<F, double> ? !(spread > 0) : std::signbit(spread)) return 0;
        // n is converted before multiplying, since n * (n - 1) overflows an int from n = 46342 on.
        return std::sqrt(spread / (F(n) * (n - 1)));
    }
};
using Extended = Moments<long double>;

Extended momentsOf(const Zel16s* x, size_t n)
{
    return {static_cast<long double>(kernSum_16s(x, n)), static_cast<long double>(kernNorm_L2Sqr_16s(x, n))};
}

Extended momentsOf(const Zel32f* x, size_t n)
{
    Extended even, odd;
    size_t i = 0;
    // The bound is a multiple of 4 although the step is 2, so up to three last elements skip even
    // and odd and join the combined sums. With n = 6, elements 4 and 5 go there.
    for (; i < n - n % 4; i += 2) {
        even.add(load(x + i));
        odd.add(load(x + i + 1));
    }
    Extended all{even.sum + odd.sum, even.squares + odd.squares};
    for (; i < n; ++i) all.add(load(x + i));
    return all;
}

// Blocks are added in single precision.
Extended fastMomentsOf(const Zel32f* x, size_t n)
{
    // Each block starts from fresh zeros and ends in the extended totals, so single-precision
    // rounding errors build up over at most 1024 elements.
    constexpr size_t block = 1024;
    Extended all;
    size_t i = 0;
    for (const size_t head = n <= 8 ? n : headOf(x); i < head; ++i) all.add(load(x + i));
    for (; i < n; i += block) {
        const size_t end = std::min(i + block, n);
        Float4 s{}, q{};
        auto w = walk<4>(elements(x), end, i);
        // Exactly 16 remaining elements skip this loop and go to the finishing steps, whereas 32
        // take two rounds of it.
        if (w.left() > 16)
            while (w.left() >= 16) {
                const Float4 a = w.next(), b = w.next(), c = w.next(), d = w.next();
                s = s + a + b + c + d;
                q = q + (a * a + b * b) + (c * c + d * d);
            }
        // The squares of the rest come first, while w still stands where the loop stopped;
        // w.finish then uses up the same elements for the plain sum.
        walk<4>(squares(elements(x)), end, w.position()).finish(q);
        w.finish(s);
        all.sum += sumOfLanes(s);
        all.squares += sumOfLanes(q);
    }
    return all;
}

Moments<double> momentsOf(const Zel64f* x, size_t n)
{
    Double2 s0{}, s1{}, q0{}, q1{};
    auto w = walk<2>(elements(x), n);
    w.singles(s0, headOf(x));
    // s0 holds only the head here, so its square is the head's sum of squares, as long as no lane
    // has gathered more than one element. It must therefore precede the loop.
    q0 = s0 * s0;
    while (w.left() >= 8) {
        const Double2 a = w.next(), b = w.next(), c = w.next(), d = w.next();
        // The plain sums alternate between a, c and b, d, but the squares pair a with b and c with
        // d. Both groupings affect the rounding.
        s0 = s0 + a + c;
        s1 = s1 + b + d;
        q0 += a * a + b * b;
        q1 += c * c + d * d;
    }
    auto rest = walk<2>(squares(elements(x)), n, w.position());
    rest.once(q0, q1);
    rest.finish(q0);
    w.once(s0, s1);
    w.finish(s0);
    return {sumOfLanes(s0 + s1), sumOfLanes(q0 + q1)};
}

// A length of 1 is passed on as 0, so that check answers it like an empty array; the deviation
// divides by n - 1.
template <class... T>
ZelStatus checkTwoOrMore(int len, const T*... p)
{
    return check(len < 2 ? 0 : len, p...);
}

// Rounded in the direction of the x87 unit.
template <class R>
R scaledExtended(long double x, int scaleFactor)
{
    // Limiting to the range of R happens before rounding, while the value is still extended, so
    // that the cast has a number that fits.
    return R(std::lrint(withinRange<R>(x * scaleOf(scaleFactor))));
}

} // namespace

// Defines a pair of functions for one output type R. Mean and deviation are scaled by the same
// factor, but each is rounded on its own from the unrounded moments.
#define SCALED_DEVIATION(alone, withMean, R)                                                                           \
    ZelStatus withMean(const Zel16s* pSrc, int len, R* pMean, R* pStdDev, int scaleFactor)                             \
    {                                                                                                                  \
        if (ZelStatus status = checkTwoOrMore(len, pSrc, pMean, pStdDev)) return status;                               \
        const Extended moments = momentsOf(pSrc, size_t(len));                                                         \
        store(pMean, scaledExtended<R>(moments.mean(len), scaleFactor));                                               \
        return deliver(pStdDev, scaledExtended<R>(moments.deviation(len), scaleFactor));                               \
    }                                                                                                                  \
    ZelStatus alone(const Zel16s* pSrc, int len, R* pStdDev, int scaleFactor)                                          \
    {                                                                                                                  \
        if (ZelStatus status = checkTwoOrMore(len, pSrc, pStdDev)) return status;                                      \
        return deliver(pStdDev, scaledExtended<R>(momentsOf(pSrc, size_t(len)).deviation(len), scaleFactor));          \
    }
SCALED_DEVIATION(zelsStdDev_16s_Sfs, zelsMeanStdDev_16s_Sfs, Zel16s)
SCALED_DEVIATION(zelsStdDev_16s32s_Sfs, zelsMeanStdDev_16s32s_Sfs, Zel32s)

ZelStatus zelsStdDev_32f(const Zel32f* pSrc, int len, Zel32f* pStdDev, ZelHint hint)
{
    if (ZelStatus status = checkTwoOrMore(len, pSrc, pStdDev)) return status;
    const Extended moments = hint == zelHintFast ? fastMomentsOf(pSrc, size_t(len)) : momentsOf(pSrc, size_t(len));
    return deliver(pStdDev, float(moments.deviation(len)));
}
// The hint has no effect here: the moments are always the extended ones, so the deviation can
// differ slightly from that of zelsStdDev_32f under zelHintFast.
ZelStatus zelsMeanStdDev_32f(const Zel32f* pSrc, int len, Zel32f* pMean, Zel32f* pStdDev, ZelHint)
{
    if (ZelStatus status = checkTwoOrMore(len, pSrc, pMean, pStdDev)) return status;
    const Extended moments = momentsOf(pSrc, size_t(len));
    store(pMean, float(moments.mean(len)));
    return deliver(pStdDev, float(moments.deviation(len)));
}

ZelStatus zelsStdDev_64f(const Zel64f* pSrc, int len, Zel64f* pStdDev)
{
    if (ZelStatus status = checkTwoOrMore(len, pSrc, pStdDev)) return status;
    return deliver(pStdDev, momentsOf(pSrc, size_t(len)).deviation(len));
}
ZelStatus zelsMeanStdDev_64f(const Zel64f* pSrc, int len, Zel64f* pMean, Zel64f* pStdDev)
{
    if (ZelStatus status = checkTwoOrMore(len, pSrc, pMean, pStdDev)) return status;
    const Moments<double> moments = momentsOf(pSrc, size_t(len));
    store(pMean, moments.mean(len));
    return deliver(pStdDev, moments.deviation(len));
}

} // namespace zel
