#include "tests/support/zt.h"

#include <xmmintrin.h>

#include <cfenv>
#include <climits>
#include <cmath>
#include <limits>

namespace {

const float inf = std::numeric_limits<float>::infinity();
constexpr ZelRoundMode modes[] = {zelRoundModeZero, zelRoundModeNear, zelRoundModeHalfAway};

template <class T>
T fromBits(decltype(sizeof(T) == 4 ? uint32_t() : uint64_t()) bits)
{
    T x;
    std::memcpy(&x, &bits, sizeof x);
    return x;
}

// Checks of the arguments; and vectors of every length at every address give what their elements give one by
// one.
template <class S, class D, class F>
void vectors(const char* name, F call)
{
    SCOPED_TRACE(name);
    const std::vector<S> source = zt::random<S>(100);
    std::vector<D> wanted(source.size());
    for (size_t i = 0; i < source.size(); ++i) ASSERT_EQ(call(&source[i], &wanted[i], 1), zelOk);

    S* const noSource = nullptr;
    D* const noDestination = nullptr;
    EXPECT_EQ(call(noSource, wanted.data(), 0), zelErrNullPtr);
    EXPECT_EQ(call(source.data(), noDestination, 0), zelErrNullPtr);
    EXPECT_EQ(call(source.data(), wanted.data(), 0), zelErrSize);
    EXPECT_EQ(call(source.data(), wanted.data(), -1), zelErrSize);

    for (size_t n : {1, 2, 3, 5, 8, 15, 16, 17, 31, 33, 64, 100})
        for (size_t gap = 0; gap < 16; gap += n % 2 + 1) {
            const zt::Vector<S> src(std::vector<S>(source.begin(), source.begin() + n), gap);
            const zt::Vector<D> dst(n, gap * 5 % 16);
            ASSERT_EQ(call(static_cast<S*>(src), static_cast<D*>(dst), int(n)), zelOk);
            for (size_t i = 0; i < n; ++i)
                ASSERT_TRUE(zt::same(dst.at(i), wanted[i])) << i << " of " << n << ", " << gap;
        }
}

// The result for one number, which must be the same in a vector and alone, and leave no trace in MXCSR.
template <class D, class S, class F>
D one(S x, F call)
{
    const uint32_t before = _mm_getcsr();
    const std::vector<S> src(17, x);
    std::vector<D> dst(17);
    EXPECT_EQ(call(src.data(), dst.data(), 17), zelOk);
    EXPECT_EQ(_mm_getcsr(), before);
    EXPECT_TRUE(zt::same(dst[0], dst[16])) << x;
    return dst[0];
}

// Sets the direction in which the caller rounds.
struct Direction {
    explicit Direction(uint32_t direction) { _mm_setcsr((before & ~0x6000u) | direction); }
    ~Direction() { _mm_setcsr(before); }
    const uint32_t before = _mm_getcsr();
};

TEST(Convert, Vectors)
{
#define PLAIN(S, D) vectors<Zel##S, Zel##D>(#S #D, zelsConvert_##S##D);
#define SCALED(S, D)                                                                                         \
    vectors<Zel##S, Zel##D>(#S #D "_Sfs", [](auto... a) { return zelsConvert_##S##D##_Sfs(a..., 3); });
#define ROUNDED(S, D)                                                                                        \
    for (int mode : modes)                                                                                   \
        vectors<Zel##S, Zel##D>(#S #D "_Sfs",                                                                \
                                [=](auto... a) { return zelsConvert_##S##D##_Sfs(a..., mode, -8); });
    PLAIN(8s, 16s)
    PLAIN(8s, 32f) PLAIN(8u, 32f) PLAIN(16s, 32s) PLAIN(16s, 32f) PLAIN(16u, 32f) PLAIN(24s, 32s)
        PLAIN(24u, 32u) PLAIN(24s, 32f) PLAIN(24u, 32f) PLAIN(32s, 64f) PLAIN(32f, 64f) PLAIN(16f, 32f)
            PLAIN(32s, 32f) PLAIN(64s, 64f) PLAIN(64f, 32f) SCALED(16s, 32f) SCALED(16s, 64f) SCALED(32s, 32f)
                SCALED(32s, 64f) SCALED(32f, 24s) SCALED(32f, 24u) ROUNDED(32f, 8s) ROUNDED(32f, 8u)
                    ROUNDED(32f, 16s) ROUNDED(32f, 16u) ROUNDED(32f, 32s) ROUNDED(64f, 16s) ROUNDED(64f, 32s)
}

// ---- to floating point ----

TEST(Convert, ToFloatingPoint)
{
    EXPECT_EQ(one<Zel16s>(Zel8s(-128), zelsConvert_8s16s), -128);
    EXPECT_EQ(one<Zel32f>(Zel8s(-128), zelsConvert_8s32f), -128);
    EXPECT_EQ(one<Zel32f>(Zel8u(255), zelsConvert_8u32f), 255);
    EXPECT_EQ(one<Zel32s>(Zel16s(-32768), zelsConvert_16s32s), -32768);
    EXPECT_EQ(one<Zel32f>(Zel16s(-32768), zelsConvert_16s32f), -32768);
    EXPECT_EQ(one<Zel32f>(Zel16u(65535), zelsConvert_16u32f), 65535);
    EXPECT_EQ(one<Zel64f>(INT_MAX, zelsConvert_32s64f), INT_MAX);

    // Limits of the scale factor, beyond which it acts as the limit.
    const auto scaled = [](auto function, int scaleFactor) {
        return [=](auto... a) { return function(a..., scaleFactor); };
    };
    for (int beyond : {0, 1, 1000}) {
        EXPECT_EQ(one<Zel32f>(Zel16s(1), scaled(zelsConvert_16s32f_Sfs, 126 + beyond)),
                  std::ldexp(1.0f, -126));
        EXPECT_EQ(one<Zel32f>(Zel16s(-32768), scaled(zelsConvert_16s32f_Sfs, -112 - beyond)),
                  -std::ldexp(1.0f, 127));
        EXPECT_EQ(one<Zel64f>(Zel16s(1), scaled(zelsConvert_16s64f_Sfs, 1022 + beyond)),
                  std::ldexp(1.0, -1022));
        EXPECT_EQ(one<Zel64f>(Zel16s(-32768), scaled(zelsConvert_16s64f_Sfs, -1008 - beyond)),
                  -std::ldexp(1.0, 1023));
        EXPECT_EQ(one<Zel32f>(Zel32s(1), scaled(zelsConvert_32s32f_Sfs, -96 - beyond)), std::ldexp(1.0f, 96));
        EXPECT_EQ(one<Zel64f>(Zel32s(1), scaled(zelsConvert_32s64f_Sfs, -992 - beyond)),
                  std::ldexp(1.0, 992));
    }
    EXPECT_EQ(one<Zel32f>(Zel32s(3), scaled(zelsConvert_32s32f_Sfs, 1)), 1.5f);
    EXPECT_EQ(one<Zel32f>(Zel32s(3), scaled(zelsConvert_32s32f_Sfs, INT_MIN)), std::ldexp(3.0f, 96));

    // In place, where the elements have the same size.
    std::vector<Zel32s> values = zt::random<Zel32s>(50);
    std::vector<Zel32f> results(50);
    zelsConvert_32s32f_Sfs(values.data(), results.data(), 50, 2);
    zelsConvert_32s32f_Sfs(values.data(), reinterpret_cast<Zel32f*>(values.data()), 50, 2);
    EXPECT_EQ(std::memcmp(values.data(), results.data(), sizeof(Zel32f) * 50), 0);
}

TEST(Convert, RoundsToFloatAsTheCallerDoes)
{
    const float largest = std::numeric_limits<float>::max(), next = std::nextafter(largest, 0.0f);
    const struct {
        uint32_t direction;
        float odd, large, most, least;
    } cases[] = {
        {0x0000, 16777216, 2147483648, largest, -largest},
        {0x2000, 16777216, 2147483520, next, -largest},
        {0x4000, 16777218, 2147483648, largest, -next},
        {0x6000, 16777216, 2147483520, next, -next},
    };
    const auto flagsCleared = [](auto function) {
        return [=](auto... a) {
            const uint32_t before = _mm_getcsr();
            const ZelStatus status = function(a...);
            _mm_setcsr(before);
            return status;
        };
    };
    for (const auto& c : cases) {
        const Direction direction(c.direction);
        const auto toFloat = flagsCleared(zelsConvert_32s32f);
        EXPECT_EQ(one<Zel32f>(16777217, toFloat), c.odd);
        EXPECT_EQ(one<Zel32f>(INT_MAX, toFloat), c.large);
        const auto narrow = flagsCleared(zelsConvert_64f32f);
        for (double x : {1e39, double(inf), double(NAN), -double(NAN), double(largest)})
            EXPECT_EQ(one<Zel32f>(x, narrow), c.most) << x;
        for (double x : {-1e39, -double(inf)}) EXPECT_EQ(one<Zel32f>(x, narrow), c.least) << x;
        EXPECT_TRUE(zt::same(one<Zel32f>(-0.0, narrow), -0.0f));
    }
    EXPECT_EQ(one<Zel64f>((Zel64s(1) << 53) + 1, flagsCleared(zelsConvert_64s64f)), std::ldexp(1.0, 53));
}

TEST(Convert, HalfPrecisionIsExact)
{
    std::vector<Zel16f> halves(65536);
    for (int i = 0; i < 65536; ++i) halves[i] = Zel16f(i);
    for (uint32_t settings : {0x0000, 0x2000, 0x4000, 0x6000, 0x8040 /* subnormal numbers as 0 */}) {
        const Direction direction(settings);
        std::vector<Zel32f> floats(65536);
        ASSERT_EQ(zelsConvert_16f32f(halves.data(), floats.data(), 65536), zelOk);
        for (int i = 0; i < 65536; ++i) {
            const int exponent = i >> 10 & 31, fraction = i & 1023;
            const uint32_t sign = uint32_t(i >> 15) << 31;
            uint32_t bits = sign | 0x7F800000 | uint32_t(fraction) << 13 | (fraction ? 0x400000 : 0);
            if (exponent < 31) {
                // Built from its bits: arithmetic here would follow the settings.
                int shift = 0;
                if (exponent == 0 && fraction)
                    while (!((fraction << shift) & 1024)) ++shift;
                const int scaled = exponent == 0 ? 113 - shift : exponent + 112;
                bits = sign | (exponent == 0 && !fraction
                                   ? 0
                                   : uint32_t(scaled) << 23 | uint32_t((fraction << shift) & 1023) << 13);
            }
            uint32_t found;
            std::memcpy(&found, &floats[i], 4);
            ASSERT_EQ(found, bits) << i << " under " << settings;
        }
    }
}

// ---- floating point to integer ----

// The exact result for a number that isn't NaN.
template <class S>
int64_t rounded(S x, int mode, int scaleFactor, int64_t min, int64_t max)
{
    const long double y = std::ldexp((long double)x, -std::max(-3000, std::min(scaleFactor, 3000)));
    if (y >= max) return max;
    if (y <= min) return min;
    const long double whole = std::trunc(y), rest = std::fabs(y - whole);
    const bool up = mode == zelRoundModeZero   ? false
                    : mode == zelRoundModeNear ? rest > 0.5L || (rest == 0.5L && std::fmod(whole, 2.0L) != 0)
                                               : rest >= 0.5L;
    return int64_t(whole) + (up ? (y < 0 ? -1 : 1) : 0);
}

template <class S, class D, class F>
void toInteger(const char* name, F function)
{
    SCOPED_TRACE(name);
    using Limits = std::numeric_limits<S>;
    const int64_t min = std::numeric_limits<D>::min(), max = std::numeric_limits<D>::max();
    std::vector<S> values = {0,
                             S(0.3),
                             0.5,
                             0.75,
                             1,
                             1.5,
                             2.5,
                             3.5,
                             5,
                             7,
                             S(126.5),
                             127.5,
                             128.5,
                             254.5,
                             255.5,
                             32767.5,
                             32768.5,
                             65534.5,
                             65535.5,
                             8388607.5,
                             8388609,
                             1e10,
                             S(1e30),
                             Limits::max(),
                             Limits::min(),
                             Limits::denorm_min(),
                             Limits::infinity(),
                             S(2147483520),
                             S(2147483648.0),
                             S(2147483647.5),
                             std::nextafter(S(1.5), S(0)),
                             std::nextafter(S(1.5), S(2)),
                             S(0.49999997f)};
    for (uint32_t direction : {0x0000, 0x2000, 0x4000, 0x6000, 0x8040})
        for (int mode : {0, 1, 2, 3, -1})
            for (int scaleFactor : {0, 1, -1, 9, -9, 126, 127, 150, -127, -128, -149, -170, 1023, -1023,
                                    -1080, INT_MAX, INT_MIN})
                for (S value : values)
                    for (S x : {value, -value}) {
                        const int64_t wanted = rounded(x, mode, scaleFactor, min, max);
                        const Direction callers(direction);
                        const D found =
                            one<D>(x, [=](auto... a) { return function(a..., mode, scaleFactor); });
                        ASSERT_EQ(int64_t(found), wanted) << x << " mode " << mode << " scale " << scaleFactor
                                                          << " direction " << direction;
                    }
}

TEST(Convert, FloatToInteger)
{
    toInteger<Zel32f, Zel8s>("32f8s", zelsConvert_32f8s_Sfs);
    toInteger<Zel32f, Zel8u>("32f8u", zelsConvert_32f8u_Sfs);
    toInteger<Zel32f, Zel16s>("32f16s", zelsConvert_32f16s_Sfs);
    toInteger<Zel32f, Zel16u>("32f16u", zelsConvert_32f16u_Sfs);
    toInteger<Zel32f, Zel32s>("32f32s", zelsConvert_32f32s_Sfs);
    toInteger<Zel64f, Zel16s>("64f16s", zelsConvert_64f16s_Sfs);
    toInteger<Zel64f, Zel32s>("64f32s", zelsConvert_64f32s_Sfs);
}

TEST(Convert, NanToInteger)
{
    const auto check = [](const char* name, auto function, auto nan, auto destination, int64_t plus,
                          int64_t minus, int64_t plusAway, int64_t minusAway) {
        using D = decltype(destination);
        for (int mode : modes)
            for (int scaleFactor : {0, 5, -500}) {
                const auto call = [=](auto... a) { return function(a..., mode, scaleFactor); };
                const bool away = mode == zelRoundModeHalfAway;
                EXPECT_EQ(int64_t(one<D>(nan, call)), away ? plusAway : plus) << name << " mode " << mode;
                EXPECT_EQ(int64_t(one<D>(-nan, call)), away ? minusAway : minus) << name << " mode " << mode;
            }
    };
    const float nan = fromBits<float>(0x7FC00000);
    const double nan64 = fromBits<double>(0x7FF0000000000001);
    check("32f8s", zelsConvert_32f8s_Sfs, nan, Zel8s(), 0, -128, 127, 127);
    check("32f8u", zelsConvert_32f8u_Sfs, nan, Zel8u(), 0, 0, 255, 255);
    check("32f16s", zelsConvert_32f16s_Sfs, nan, Zel16s(), 0, -32768, 32767, 32767);
    check("32f16u", zelsConvert_32f16u_Sfs, nan, Zel16u(), 0, 0, 0, 0);
    check("32f32s", zelsConvert_32f32s_Sfs, nan, Zel32s(), 0, INT_MIN, INT_MAX, INT_MIN);
    check("64f16s", zelsConvert_64f16s_Sfs, nan64, Zel16s(), 32767, 32767, 32767, 32767);
    check("64f32s", zelsConvert_64f32s_Sfs, nan64, Zel32s(), 0, zt::variant() == 0 ? 0 : INT_MIN, INT_MAX,
          INT_MAX);
}

} // namespace
