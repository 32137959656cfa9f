// The Haar transforms against their definition, in integers of any width and in floating point.
#include "tests/support/zt.h"

#include <climits>
#include <cmath>
#include <limits>

using namespace zt;

namespace {

// (a + sign * b) * 2^-shift, rounded and limited. The sum of two 64-bit numbers is kept as two parts.
template <class T>
T exact(T a, int sign, T b, int64_t shift)
{
    constexpr T lo = std::numeric_limits<T>::min(), hi = std::numeric_limits<T>::max();
    const int64_t ones = (a & 15) + sign * (b & 15);
    int64_t upper = (int64_t(a) >> 4) + sign * (int64_t(b) >> 4) + (ones >> 4), lower = ones & 15;
    bool half = false, more = false;
    for (int64_t i = 0; i < std::min<int64_t>(shift, 80); ++i) {
        more |= half;
        half = lower & 1;
        lower = lower >> 1 | (upper & 1) << 3;
        upper >>= 1;
    }
    lower += half && (more || lower & 1);
    for (int64_t i = 0;; ++i, upper *= 2, lower *= 2) {
        upper += lower >> 4, lower &= 15;
        if (upper > hi >> 4) return hi;
        if (upper < lo >> 4) return lo;
        if (i >= std::min<int64_t>(-shift, 80)) return T(upper * 16 + lower);
    }
}

// Every pair of the values at which rounding and limits decide, then random ones of all magnitudes.
template <class T>
std::vector<T> samples()
{
    std::vector<T> x = random<T>(601);
    if constexpr (std::is_integral_v<T>) {
        constexpr T lo = std::numeric_limits<T>::min(), hi = std::numeric_limits<T>::max();
        for (size_t i = 0; i < x.size(); ++i) x[i] = T(x[i] >> (i / 2 % (8 * sizeof(T))));
        const T edges[] = {lo, lo + 1, lo + 2, lo / 2, lo / 2 - 1, -3,         -2,     -1,
                           0,  1,      2,      3,      hi / 2,     hi / 2 + 1, hi - 1, hi};
        for (T a : edges)
            for (T b : edges) x.insert(x.begin(), {a, b});
    }
    return x;
}

// `scaleFactor` is empty for the functions that take none.
template <class T, class... S>
void expectDefinition(ZelStatus (*forward)(const T*, int, T*, T*, S...),
                      ZelStatus (*inverse)(const T*, const T*, T*, int, S...), size_t len, S... scaleFactor)
{
    const int64_t s = (int64_t(0) + ... + scaleFactor);
    SCOPED_TRACE(testing::Message() << sizeof(T) << " bytes, length " << len << ", scale factor " << s);
    static const std::vector<T> all = samples<T>();
    const std::vector<T> x(all.end() - ptrdiff_t(std::min(len, all.size())), all.end());
    len = x.size();
    // The inverse takes the even and the odd samples as its bands.
    std::vector<T> even, odd, low, high, joined;
    for (size_t i = 0; i < len; ++i) (i % 2 ? odd : even).push_back(x[i]);
    for (size_t i = 0; i < len / 2; ++i) {
        const T a = even[i], b = odd[i];
        if constexpr (std::is_integral_v<T>) {
            low.push_back(exact(b, 1, a, s + 1)), high.push_back(exact(b, -1, a, s + 1));
            joined.insert(joined.end(), {exact(a, -1, b, s), exact(a, 1, b, s)});
        } else {
            high.push_back((b - a) / 2), low.push_back(a + high.back());
            joined.insert(joined.end(), {a - b, a + b});
        }
    }
    if (len % 2) {
        T last = x.back();
        if constexpr (std::is_integral_v<T>) last = exact(last, 1, T(0), s);
        low.push_back(last), joined.push_back(last);
    }
    const size_t gap = len % 3;
    Vector<T> dstLow(low.size(), gap), dstHigh(high.size(), gap), dst(len, gap);
    ASSERT_EQ(forward(Vector<T>(x, gap), int(len), dstLow, dstHigh, scaleFactor...), zelOk);
    EXPECT_EQ(dstLow.values(), low);
    EXPECT_EQ(dstHigh.values(), high);
    ASSERT_EQ(inverse(Vector<T>(even, gap), Vector<T>(odd, gap), dst, int(len), scaleFactor...), zelOk);
    EXPECT_EQ(dst.values(), joined);
}

constexpr size_t everything = SIZE_MAX;

template <class T, class... S>
void expectEveryLength(ZelStatus (*forward)(const T*, int, T*, T*, S...),
                       ZelStatus (*inverse)(const T*, const T*, T*, int, S...), S... scaleFactor)
{
    for (size_t len : {1, 2, 3, 4, 5, 8, 15, 16, 31, 32, 33, 66, 99})
        expectDefinition(forward, inverse, len, scaleFactor...);
    expectDefinition(forward, inverse, everything, scaleFactor...);

    T x[2] = {};
    for (int missing = 0; missing < 3; ++missing) {
        const auto p = [&](int i) { return i == missing ? nullptr : x; };
        EXPECT_EQ(forward(p(0), 0, p(1), p(2), scaleFactor...), zelErrNullPtr);
        EXPECT_EQ(inverse(p(0), p(1), p(2), 0, scaleFactor...), zelErrNullPtr);
    }
    EXPECT_EQ(forward(x, 0, x, x, scaleFactor...), zelErrSize);
    EXPECT_EQ(inverse(x, x, x, -1, scaleFactor...), zelErrSize);
}

template <class T>
void expectEveryScale(ZelStatus (*forward)(const T*, int, T*, T*, int),
                      ZelStatus (*inverse)(const T*, const T*, T*, int, int))
{
    expectEveryLength(forward, inverse, 2);
    constexpr int beyond = 8 * sizeof(T) + 3;
    for (int s = -beyond; s <= beyond; ++s) expectDefinition(forward, inverse, everything, s);
    for (int s : {INT_MIN, -100, 31, 32, 63, 64, INT_MAX}) expectDefinition(forward, inverse, everything, s);
}

} // namespace

TEST(Haar, Plain)
{
    expectEveryLength(zelsWTHaarFwd_8s, zelsWTHaarInv_8s);
    expectEveryLength(zelsWTHaarFwd_16s, zelsWTHaarInv_16s);
    expectEveryLength(zelsWTHaarFwd_32s, zelsWTHaarInv_32s);
    expectEveryLength(zelsWTHaarFwd_64s, zelsWTHaarInv_64s);
    expectEveryLength(zelsWTHaarFwd_32f, zelsWTHaarInv_32f);
    expectEveryLength(zelsWTHaarFwd_64f, zelsWTHaarInv_64f);
}

TEST(Haar, Scaled)
{
    expectEveryScale(zelsWTHaarFwd_8s_Sfs, zelsWTHaarInv_8s_Sfs);
    expectEveryScale(zelsWTHaarFwd_16s_Sfs, zelsWTHaarInv_16s_Sfs);
    expectEveryScale(zelsWTHaarFwd_32s_Sfs, zelsWTHaarInv_32s_Sfs);
    expectEveryScale(zelsWTHaarFwd_64s_Sfs, zelsWTHaarInv_64s_Sfs);
}

TEST(Haar, HalvesGoToTheEvenNumberAndOnlyOneDifferenceIsLimited)
{
    const std::vector<Zel8s> x = {1, 2, 2, 3, -1, -2, 3, 0, -128, 127, 9};
    std::vector<Zel8s> low(6), high(5);
    ASSERT_EQ(zelsWTHaarFwd_8s(x.data(), 11, low.data(), high.data()), zelOk);
    EXPECT_EQ(low, (std::vector<Zel8s>{2, 2, -2, 2, 0, 9}));
    EXPECT_EQ(high, (std::vector<Zel8s>{0, 0, 0, -2, 127}));
}
