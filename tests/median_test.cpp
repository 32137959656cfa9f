// Median filters against sorted windows, and sliding sums against the running sum.
#include <algorithm>
#include <climits>
#include <cmath>
#include <limits>

#include "tests/support/numbers.h"

namespace {

// The elements under a mask centred on i, with the first or last one repeated beyond the ends. An
// even mask counts as the odd one below it: 4 gives one neighbour on each side. With 3 elements, i
// = 0 and a mask of 5, the indices are 0, 0, 0, 1, 2.
template <class T>
std::vector<T> windowAt(const std::vector<T>& x, int i, int mask)
{
    std::vector<T> window;
    for (int k = i - (mask - 1) / 2; k <= i + (mask - 1) / 2; ++k)
        window.push_back(x[std::clamp(k, 0, int(x.size()) - 1)]);
    return window;
}

// Takes a copy, as nth_element reorders it. The windows have an odd size and thus one middle
// element. A NaN would break the ordering, so the callers keep it out.
template <class T>
T median(std::vector<T> window)
{
    std::nth_element(window.begin(), window.begin() + window.size() / 2, window.end());
    return window[window.size() / 2];
}

// A window with a NaN gives one of its elements.
template <class T>
void expectMedians(const std::vector<T>& x, const std::vector<T>& y, int mask)
{
    for (int i = 0; i < int(x.size()); ++i) {
        const std::vector<T> window = windowAt(x, i, mask);
        ASSERT_TRUE(std::any_of(window.begin(), window.end(), [&](T v) { return zt::same(v, y[i]); })) << i;
        if (std::any_of(window.begin(), window.end(), [](T v) { return v != v; })) continue;
        ASSERT_EQ(y[i], median(window)) << i;
    }
}

template <class T>
void expectFilter(ZelStatus (*filter)(const T*, T*, int, int), ZelStatus (*inPlace)(T*, int, int))
{
    using Limits = std::numeric_limits<T>;
    std::vector<T> special = {Limits::lowest(), Limits::max(), T(0), T(1)};
    if constexpr (Limits::has_quiet_NaN)
        special.insert(special.end(), {-T(0), Limits::infinity(), -Limits::infinity()});
    for (int mask : {1, 2, 3, 4, 5, 7, 9, 10, 11, 12, 15, 17, 33, 101, 321})
        for (int len : {1, 2, 3, 4, 5, 6, 7, 18, 19, 200, 2051}) {
            if (len > 200 && mask > 11) continue; // the long one crosses the pieces of the short masks
            for (bool ties : {false, true}) {
                SCOPED_TRACE(testing::Message() << "mask " << mask << " on " << len << (ties ? " with ties" : ""));
                std::vector<T> x = zt::random<T>(len, mask);
                const auto choices = zt::random<Zel8u>(len);
                for (int i = 0; ties && i < len; ++i) x[i] = special[choices[i] % special.size()];
                if (ties && len >= 200 && Limits::has_quiet_NaN) x[1] = Limits::quiet_NaN(), x[20] = T(-x[1]);

                const ZelStatus status = mask % 2 ? zelOk : zelWarnEvenMask;
                zt::Vector<T> source(x), y(len, 1);
                // Masks up to 10 must do without the heap, so the count may not move over both
                // calls.
                const int allocations = zt::heap::calls();
                ASSERT_EQ(filter(source, y, len, mask), status);
                expectMedians(x, y.values(), mask);
                ASSERT_EQ(inPlace(source, len, mask), status);
                // Compared as bytes, because a NaN is unequal to itself and the two zeros are
                // equal.
                ASSERT_EQ(std::memcmp(source, y, len * sizeof(T)), 0);
                ASSERT_TRUE(mask > 10 || zt::heap::calls() == allocations);
            }
        }
    EXPECT_EQ(zt::heap::held(), 0);

    const std::vector<T> x = zt::random<T>(30);
    std::vector<T> y(30);
    // Each wider mask adds one more copy of x[0] and of x[29]. Once these dominate the window, the
    // median lies between the two ends and no longer moves, so a window of 1001 gives what one of
    // INT_MAX would.
    EXPECT_EQ(filter(x.data(), y.data(), 30, INT_MAX), zelOk);
    expectMedians(x, y, 1001);
    // Mask 12 needs memory. When there is none, the call reports that rather than the even mask,
    // and the destination holds a copy of the source.
    zt::heap::failAt(1);
    EXPECT_EQ(filter(x.data(), y.data(), 30, 12), zelErrMemAlloc);
    EXPECT_EQ(y, x);
    EXPECT_EQ(filter(x.data(), nullptr, 0, 3), zelErrNullPtr);
    EXPECT_EQ(inPlace(nullptr, 0, 3), zelErrNullPtr);
    EXPECT_EQ(inPlace(y.data(), 0, 3), zelErrSize);
    EXPECT_EQ(inPlace(y.data(), 30, 0), zelErrSize);
}

TEST(FilterMedian, IsExactForEveryMaskAndType)
{
    expectFilter(zelsFilterMedian_8u, zelsFilterMedian_8u_I);
    expectFilter(zelsFilterMedian_16s, zelsFilterMedian_16s_I);
    expectFilter(zelsFilterMedian_32s, zelsFilterMedian_32s_I);
    expectFilter(zelsFilterMedian_32f, zelsFilterMedian_32f_I);
    expectFilter(zelsFilterMedian_64f, zelsFilterMedian_64f_I);
}

// A network that is right for all windows of zeros and ones is right for all values.
TEST(FilterMedian, TakesEveryWindowOfTwoValues)
{
    std::vector<Zel8u> x;
    // The patterns stand one after the other, lowest bit first, so each of the 512 windows of nine
    // occurs, with the shorter ones inside them.
    for (int pattern = 0; pattern < 512; ++pattern)
        for (int bit = 0; bit < 9; ++bit) x.push_back(pattern >> bit & 1);
    for (int mask : {3, 5, 7, 9}) {
        std::vector<Zel8u> y = x;
        zelsFilterMedian_8u_I(y.data(), int(y.size()), mask);
        expectMedians(x, y, mask);
    }
}

// Variant 0 gives what the order of its comparisons leaves; variant 1 takes the NaN as the largest value.
TEST(FilterMedian, PicksAFixedElementOfAShortWindowWithANan)
{
    const std::vector<Zel32f> values = {4, 9, 2, 7, 5, 1, 8, 3, 6};
    const std::vector<Zel32f> byPlaceOfNan[] = {
        {NAN, 4, 4}, {7, 4, 5, 5, NAN}, {8, 4, 5, 5, 7, 7, NAN}, {6, 1, 6, 5, 4, NAN, 3, 6, 3}};
    for (const auto& picks : byPlaceOfNan)
        for (int mask = int(picks.size()), at = 0; at < mask; ++at) {
            // The length equals the mask, so only the middle result sees each element once. For
            // {NAN, 9, 2} variant 0 gives the NaN, while variant 1 ranks it like infinity and
            // gives 9.
            std::vector<Zel32f> x(values.begin(), values.begin() + mask), ranked = x;
            x[at] = NAN, ranked[at] = INFINITY;
            zelsFilterMedian_32f_I(x.data(), mask, mask);
            EXPECT_TRUE(zt::same(x[mask / 2], zt::variant() ? median(ranked) : picks[at])) << at << " of " << mask;
        }
}

TEST(FilterMedian, RanksANanByItsSignInVariant1)
{
    // Variant 1 ranks the first as 1, 2, NaN and gives 2, the second as NaN, 1, 2 and gives 1.
    Zel32f positive[] = {1, NAN, 2}, negative[] = {1, -NAN, 2};
    zelsFilterMedian_32f_I(positive, 3, 3);
    zelsFilterMedian_32f_I(negative, 3, 3);
    EXPECT_EQ(positive[1], zt::variant() ? 2 : 1);
    EXPECT_EQ(negative[1], 1);
}

// Through memory, so that the compiler leaves it to the rounding mode of the moment.
float plus(float a, float b)
{
    volatile float x = a, sum = x + b;
    return sum;
}

template <class T>
std::vector<float> runningSums(const std::vector<T>& x, int window)
{
    // Float addition depends on the order, so the first sum has a fixed one: 16 lanes, folded by
    // fours, then the rest one by one. For a window of 37, 32 elements go to the lanes and 5
    // follow.
    float lane[16] = {}, u[4];
    const int whole = window / 16 * 16;
    for (int i = 0; i < whole; ++i) lane[i % 16] = plus(lane[i % 16], x[i]);
    for (int l = 0; l < 4; ++l) u[l] = plus(plus(lane[l], lane[l + 4]), plus(lane[l + 8], lane[l + 12]));
    std::vector<float> y = {plus(plus(u[0], u[2]), plus(u[1], u[3]))};
    for (int i = whole; i < window; ++i) y[0] = plus(y[0], x[i]);
    // Each sum builds on the rounded one before it, so rounding errors are carried along. The
    // difference is taken in integers and is exact.
    for (size_t i = window; i < x.size(); ++i) y.push_back(plus(y.back(), float(x[i] - x[i - window])));
    return y;
}

template <class T>
void expectSums(ZelStatus (*sumWindow)(const T*, Zel32f*, int, int), int lastExact)
{
    for (int window : {1, 2, 15, 16, 37, lastExact, lastExact + 40})
        for (int len : {1, 8, 9, 70})
            for (int mode : {FE_TONEAREST, FE_DOWNWARD}) {
                // Short windows get sums that cancel, long ones sums around 2^24.
                std::vector<T> x = zt::random<T>(len + window - 1);
                // Zeros and ones in a window of 2 let a sum fall from 1 to 0, which gives -0 when
                // rounding down; the comparison of bytes sees that.
                for (T& v : x)
                    v = window == 2          ? T(v & 1)
                        : window < lastExact ? v
                                             : T(std::numeric_limits<T>::max() - (v % 16 == 0));
                const zt::Vector<T> source(x);
                zt::Vector<Zel32f> y(len, 1);
                // Stays in force for the expected sums too, so both sides round the same way.
                const zt::RoundingScope direction(mode);
                ASSERT_EQ(sumWindow(source, y, len, window), zelOk);
                const std::vector<float> expected = runningSums(x, window);
                ASSERT_EQ(std::memcmp(y, expected.data(), len * sizeof(float)), 0)
                    << window << ", " << len << ", " << mode;
            }
    const T x = 0;
    Zel32f y;
    EXPECT_EQ(sumWindow(nullptr, &y, 0, 0), zelErrNullPtr);
    EXPECT_EQ(sumWindow(&x, &y, 0, 0), zelErrSize);
    EXPECT_EQ(sumWindow(&x, &y, 1, 0), zelErrSumWindowLen);
}

TEST(SumWindow, IsTheRunningSumToTheBit)
{
    // The longest windows whose sums a float is sure to hold exactly: 65793 * 255 = 2^24 - 1 and
    // 512 * 32768 = 2^24.
    expectSums(zelsSumWindow_8u32f, 65793);
    expectSums(zelsSumWindow_16s32f, 512);
}

} // namespace
