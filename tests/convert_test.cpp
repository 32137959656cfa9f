// Conversions between the element types.
#include "tests/support/convert.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <limits>

using namespace zt;

namespace {

constexpr ZelRoundMode modes[] = {zelRoundModeZero, zelRoundModeNear, zelRoundModeHalfAway};

TEST(Convert, Vectors)
{
#define PLAIN(S, D) vectors<Zel##S, Zel##D>(#S #D, zelsConvert_##S##D);
// The wrapper appends the scale factor 3, so that vectors can call the conversion with just the
// arguments of a plain one.
#define SCALED(S, D) vectors<Zel##S, Zel##D>(#S #D "_Sfs", [](auto... a) { return zelsConvert_##S##D##_Sfs(a..., 3); });
#define ROUNDED(S, D)                                                                                                  \
    for (int mode : modes)                                                                                             \
        vectors<Zel##S, Zel##D>(#S #D "_Sfs", [=](auto... a) { return zelsConvert_##S##D##_Sfs(a..., mode, -8); });
    // clang-format off
    PLAIN(8s, 16s) PLAIN(8s, 32f) PLAIN(8u, 32f) PLAIN(16s, 32s) PLAIN(16s, 32f) PLAIN(16u, 32f)
    PLAIN(24s, 32s) PLAIN(24u, 32u) PLAIN(24s, 32f) PLAIN(24u, 32f) PLAIN(32s, 64f) PLAIN(32f, 64f)
    PLAIN(16f, 32f) PLAIN(32s, 32f) PLAIN(64s, 64f) PLAIN(64f, 32f) PLAIN(32s, 16s)
    SCALED(16s, 32f) SCALED(16s, 64f) SCALED(32s, 32f) SCALED(32s, 64f)
    SCALED(32f, 24s) SCALED(32f, 24u) SCALED(32s, 16s) SCALED(32s, 24s) SCALED(32u, 24u)
    ROUNDED(32f, 8s) ROUNDED(32f, 8u) ROUNDED(32f, 16s) ROUNDED(32f, 16u) ROUNDED(32f, 32s)
    ROUNDED(64f, 16s) ROUNDED(64f, 32s) ROUNDED(64f, 64s) ROUNDED(16s, 8s) ROUNDED(64s, 32s);
    // clang-format on
    for (int mode : {zelRoundModeZero, zelRoundModeNear}) {
        // The conversions to and from half precision refuse zelRoundModeHalfAway, so they stay out
        // of the loops over all modes.
        vectors<Zel16s, Zel16f>("16s16f", [=](auto... a) { return zelsConvert_16s16f(a..., mode); });
        vectors<Zel32f, Zel16f>("32f16f", [=](auto... a) { return zelsConvert_32f16f(a..., mode); });
        vectors<Zel16f, Zel16s>("16f16s", [=](auto... a) { return zelsConvert_16f16s_Sfs(a..., mode, -1); });
    }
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
        // Binds the scale factor as the last argument, which leaves a function that one can call
        // like an unscaled conversion.
        return [=](auto... a) { return function(a..., scaleFactor); };
    };
    // With beyond = 0 the factor is the limit itself. For 32s32f the lower limit is -96, so
    // INT_MIN further down gives 3 * 2^96 as well.
    for (int beyond : {0, 1, 1000}) {
        EXPECT_EQ(one<Zel32f>(Zel16s(1), scaled(zelsConvert_16s32f_Sfs, 126 + beyond)), std::ldexp(1.0f, -126));
        EXPECT_EQ(one<Zel32f>(Zel16s(-32768), scaled(zelsConvert_16s32f_Sfs, -112 - beyond)), -std::ldexp(1.0f, 127));
        EXPECT_EQ(one<Zel64f>(Zel16s(1), scaled(zelsConvert_16s64f_Sfs, 1022 + beyond)), std::ldexp(1.0, -1022));
        EXPECT_EQ(one<Zel64f>(Zel16s(-32768), scaled(zelsConvert_16s64f_Sfs, -1008 - beyond)), -std::ldexp(1.0, 1023));
        EXPECT_EQ(one<Zel32f>(Zel32s(1), scaled(zelsConvert_32s32f_Sfs, -96 - beyond)), std::ldexp(1.0f, 96));
        EXPECT_EQ(one<Zel64f>(Zel32s(1), scaled(zelsConvert_32s64f_Sfs, -992 - beyond)), std::ldexp(1.0, 992));
    }
    EXPECT_EQ(one<Zel32f>(Zel32s(3), scaled(zelsConvert_32s32f_Sfs, 1)), 1.5f);
    EXPECT_EQ(one<Zel32f>(Zel32s(3), scaled(zelsConvert_32s32f_Sfs, INT_MIN)), std::ldexp(3.0f, 96));

    // In place, where the elements have the same size.
    std::vector<Zel32s> values = random<Zel32s>(50);
    std::vector<Zel32f> results(50);
    // The separate result has to come first, since the next call overwrites the source.
    zelsConvert_32s32f_Sfs(values.data(), results.data(), 50, 2);
    zelsConvert_32s32f_Sfs(values.data(), reinterpret_cast<Zel32f*>(values.data()), 50, 2);
    EXPECT_EQ(std::memcmp(values.data(), results.data(), sizeof(Zel32f) * 50), 0);
}

TEST(Convert, RoundsToFloatAsTheCallerDoes)
{
    const float largest = std::numeric_limits<float>::max(), next = std::nextafter(largest, 0.0f);
    const struct {
        uint32_t direction;
        // 16777217 is 2^24 + 1, which no float holds, so odd is one of its neighbours. most and
        // least are the results for numbers out of range, and where the direction points toward
        // zero they are one float short of the largest.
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
            // Inexact and overflowing conversions raise flags in MXCSR. Putting the old value back
            // drops them and keeps the rounding direction that was set before the call.
            _mm_setcsr(before);
            return status;
        };
    };
    for (const auto& c : cases) {
        // This has to be a named object: it lives until the end of the iteration, so that the
        // conversions below all run under the direction.
        const Settings direction(c.direction);
        const auto toFloat = flagsCleared(zelsConvert_32s32f);
        EXPECT_EQ(one<Zel32f>(16777217, toFloat), c.odd);
        EXPECT_EQ(one<Zel32f>(INT_MAX, toFloat), c.large);
        const auto narrow = flagsCleared(zelsConvert_64f32f);
        // A NaN of either sign ends at the upper limit, and even the largest float itself becomes
        // next when the direction is down or toward zero.
        for (double x : {1e39, double(inf), double(NAN), -double(NAN), double(largest)})
            EXPECT_EQ(one<Zel32f>(x, narrow), c.most) << x;
        for (double x : {-1e39, -double(inf)}) EXPECT_EQ(one<Zel32f>(x, narrow), c.least) << x;
        EXPECT_TRUE(same(one<Zel32f>(-0.0, narrow), -0.0f));
    }
    EXPECT_EQ(one<Zel64f>((Zel64s(1) << 53) + 1, flagsCleared(zelsConvert_64s64f)), std::ldexp(1.0, 53));
}

// ---- half precision ----

std::vector<Zel16f> allHalves()
{
    // The index is the bit pattern, which lets the tests below derive the expected value from the
    // index alone.
    std::vector<Zel16f> halves(65536);
    for (int i = 0; i < 65536; ++i) halves[i] = Zel16f(i);
    return halves;
}

TEST(Convert, HalfToFloatIsExact)
{
    const std::vector<Zel16f> halves = allHalves();
    for (uint32_t settings : {0x0000, 0x2000, 0x4000, 0x6000, 0x8040 /* subnormal numbers as 0 */}) {
        const Settings direction(settings);
        std::vector<Zel32f> floats(65536);
        ASSERT_EQ(zelsConvert_16f32f(halves.data(), floats.data(), 65536), zelOk);
        for (int i = 0; i < 65536; ++i) {
            const int exponent = i >> 10 & 31, fraction = i & 1023;
            const uint32_t sign = uint32_t(i >> 15) << 31;
            // This is the result for exponent 31. The fraction moves up by 23 - 10 = 13 bits and a
            // NaN becomes quiet: 0x7C01 gives 0x7FC02000.
            uint32_t bits = sign | 0x7F800000 | uint32_t(fraction) << 13 | (fraction ? 0x400000 : 0);
            if (exponent < 31) {
                // Built from its bits: arithmetic here would follow the settings.
                int shift = 0;
                // Moves the highest set bit to the place of the hidden one. The smallest subnormal
                // number, 0x0001, needs shift = 10 and gets the exponent 113 - 10 = 103, that is
                // 2^-24. For normal numbers the bias changes from 15 to 127, hence the 112.
                if (exponent == 0 && fraction)
                    while (!((fraction << shift) & 1024)) ++shift;
                const int scaled = exponent == 0 ? 113 - shift : exponent + 112;
                bits = sign | (exponent == 0 && !fraction
                                   ? 0
                                   : uint32_t(scaled) << 23 | uint32_t((fraction << shift) & 1023) << 13);
            }
            // Compared as bits, because a NaN equals nothing and the two zeros equal each other.
            uint32_t found;
            std::memcpy(&found, &floats[i], 4);
            ASSERT_EQ(found, bits) << i << " under " << settings;
        }
    }
}

// Each half and the floats around it and in the middle between it and the next one.
TEST(Convert, FloatToHalf)
{
    const std::vector<Zel16f> halves = allHalves();
    std::vector<Zel32f> floats(65536);
    zelsConvert_16f32f(halves.data(), floats.data(), 65536);
    for (uint32_t settings : {0x0000, 0x4000, 0x8040}) {
        const Settings direction(settings);
        for (int mode : {0, 1, 3, -1}) {
            const auto convert = [=](auto... a) { return zelsConvert_32f16f(a..., mode); };
            // All subnormal halves and the last normal ones are tested, the rest in steps of 37.
            // From 0x420 these steps land exactly on 0x7BF1, so that 0x7BFF, the largest half, is
            // reached too. Other bounds or steps may jump over it.
            for (unsigned h = 0; h < 0x7C00; h += h < 0x420 || h > 0x7BF0 ? 1 : 37) {
                // The pattern after 0x7BFF is infinity. 65536 takes its place, the value it would
                // have if exponent 31 were an ordinary one, which makes the middle 65520.
                const double x = floats[h], next = h == 0x7BFF ? 65536 : floats[h + 1];
                const float middle = float((x + next) / 2);
                // Any mode but zelRoundModeNear is expected to cut off, including 3 and -1.
                const bool near = mode == zelRoundModeNear;
                const Zel16f up = Zel16f(h + 1);
                for (float sign : {1.0f, -1.0f}) {
                    const unsigned bit = sign < 0 ? 0x8000 : 0;
                    ASSERT_EQ(one<Zel16f>(float(x) * sign, convert), h | bit);
                    // In the middle the even half wins: an odd h goes up, an even one stays.
                    // 0x7BFF is odd, so 65520 becomes infinity, 0x7C00.
                    ASSERT_EQ(one<Zel16f>(middle * sign, convert), (near && h % 2 ? up : h) | bit) << x;
                    // Further from the middle than the results below 2^-14 are rounded first.
                    const float above = float(middle + (next - x) / 2048), below = float(middle - (next - x) / 2048);
                    ASSERT_EQ(one<Zel16f>(above * sign, convert), (near ? up : h) | bit) << x;
                    ASSERT_EQ(one<Zel16f>(below * sign, convert), h | bit) << x;
                }
            }
        }
    }
    const struct {
        uint32_t x;
        // The modes differ at overflow, where 1e10 gives infinity or the largest half, and for a
        // NaN: near sets all fraction bits, while zero keeps the upper ten and sets the quiet bit,
        // so that 0x7F802000 becomes 0x7E01.
        Zel16f near, zero;
    } cases[] = {
        {0x7F800000, 0x7C00, 0x7C00}, {0xFF800000, 0xFC00, 0xFC00}, // infinities
        {0x501502F9, 0x7C00, 0x7BFF},                               // 1e10
        {0x7FC00000, 0x7FFF, 0x7E00}, {0xFF800001, 0xFFFF, 0xFE00}, // NaNs
        {0x7F802000, 0x7FFF, 0x7E01},                               //
        {0x33000001, 0x0000, 0x0000},                               // just above 2^-25: rounded twice
        {0x00000001, 0x0000, 0x0000},                               //
    };
    for (const auto& c : cases) {
        const float x = fromBits<float>(c.x);
        EXPECT_EQ(one<Zel16f>(x, [](auto... a) { return zelsConvert_32f16f(a..., zelRoundModeNear); }), c.near) << x;
        EXPECT_EQ(one<Zel16f>(x, [](auto... a) { return zelsConvert_32f16f(a..., zelRoundModeZero); }), c.zero) << x;
    }
    // A 16-bit integer is exact as a float, so both ways start from the same number and must
    // agree. 32767 becomes 32768 if rounded to nearest and 32752 if cut off, as halves are 16
    // apart there.
    for (int i = -32768; i < 32768; ++i)
        for (int mode : {0, 1}) {
            const Zel16s integer = Zel16s(i);
            const Zel32f number = Zel32f(i);
            Zel16f found, wanted;
            zelsConvert_16s16f(&integer, &found, 1, mode);
            zelsConvert_32f16f(&number, &wanted, 1, mode);
            ASSERT_EQ(found, wanted) << i;
        }
    Zel32f x = 1;
    Zel16s integer = 1;
    Zel16f h = 7;
    EXPECT_EQ(zelsConvert_32f16f(&x, &h, 1, zelRoundModeHalfAway), zelErrRoundMode);
    EXPECT_EQ(zelsConvert_16s16f(&integer, &h, 1, zelRoundModeHalfAway), zelErrRoundMode);
    // With both a wrong length and a wrong mode, the length is reported. After all four failures h
    // and integer must still have their old values.
    EXPECT_EQ(zelsConvert_16f16s_Sfs(&h, &integer, 0, zelRoundModeHalfAway, 0), zelErrSize);
    EXPECT_EQ(zelsConvert_16f16s_Sfs(&h, &integer, 1, zelRoundModeHalfAway, 0), zelErrRoundMode);
    EXPECT_TRUE(h == 7 && integer == 1);
}

// ---- to integers ----

// The exact result for a number that isn't NaN.
int64_t rounded(long double x, int mode, int scaleFactor, int64_t min, int64_t max)
{
    // Whatever is neither zero nor near counts as half away here. If a conversion treats unknown
    // modes otherwise, its test has to translate them before the call.
    const auto round = mode == zelRoundModeZero   ? rounding::towardZero
                       : mode == zelRoundModeNear ? rounding::current
                                                  : rounding::halfAway;
    // Clamped after rounding, so that 127.5 to nearest, which is 128, ends as 127 for 8 signed
    // bits.
    return std::clamp(scaledTo<int64_t>(x, scaleFactor, round), min, max);
}

TEST(Convert, HalfToInteger)
{
    const std::vector<Zel16f> halves = allHalves();
    std::vector<Zel32f> floats(65536);
    std::vector<Zel16s> found(65536);
    zelsConvert_16f32f(halves.data(), floats.data(), 65536);
    // Mode 3 is expected to act as 0, hence mode % 3 below. The smallest half is 2^-24, so from a
    // scale factor of -39 down every number but 0 reaches a limit. The largest, 65504, still
    // rounds to 1 with 16 and to 0 with 17.
    for (int mode : {0, 1, 3})
        for (int scaleFactor : {0, 1, 2, 16, 17, 100, INT_MAX, -1, -13, -14, -15, -23, -24, -25, -38, -39, INT_MIN}) {
            zelsConvert_16f16s_Sfs(halves.data(), found.data(), 65536, mode, scaleFactor);
            for (int i = 0; i < 65536; ++i) {
                const int64_t wanted =
                    std::isnan(floats[i]) ? 0 : rounded(floats[i], mode % 3, scaleFactor, -32768, 32767);
                ASSERT_EQ(found[i], wanted) << floats[i] << " mode " << mode << " scale " << scaleFactor;
            }
        }
}

TEST(Convert, IntegerToInteger)
{
    const auto check = [](const char* name, auto source, auto destination, int64_t min, int64_t max, auto function) {
        using S = decltype(source);
        using D = decltype(destination);
        // Larger scale factors act as width - 1. With 32u24u this shows: for 4294967295 a factor
        // of 32 counts as 31, which gives 2 instead of 1.
        const int width = sizeof(S) == 2 ? 32 : 8 * int(sizeof(S));
        std::vector<S> values = elements<S>(64, 3);
        // The values are 1, 3, 6, 12 and so on with their neighbours. Where two adjacent bits are
        // set, some scale factor makes a tie: 6 / 4 = 1.5, with 5 and 7 on either side of it.
        for (int bit = 0; bit < int(sizeof(S)) * 8; ++bit)
            for (int offset : {-1, 0, 1}) values.push_back(S((uint64_t(3) << bit >> 1) + uint64_t(offset)));
        // Taken before the loop, which makes the vector longer while it runs. Negating as unsigned
        // also covers the smallest value, whose negative doesn't fit the type.
        const size_t positive = values.size();
        for (size_t i = 0; i < positive; ++i) values.push_back(S(0 - uint64_t(values[i])));
        std::vector<D> found(values.size());
        for (int mode : {0, 1, 2, 7})
            for (int scaleFactor :
                 {0,  1,  2,  7,  8,   9,   16,  17,  18,  30,  31,  32,  33,  62,  63,  64,     INT_MAX,
                  -1, -6, -7, -8, -14, -15, -16, -22, -23, -24, -25, -30, -31, -32, -64, INT_MIN}) {
                // function returns the mode that was in effect, not a status: near ignores the
                // mode and reports zelRoundModeNear, any passes it on.
                const int used = function(values.data(), found.data(), int(values.size()), mode, scaleFactor);
                for (size_t i = 0; i < values.size(); ++i) {
                    int64_t result = 0;
                    std::memcpy(&result, &found[i], sizeof(D));
                    const int unused = 64 - 8 * int(sizeof(D));
                    // An element may have 3 bytes, copied to the low end of result. For a signed
                    // type the shifts spread its top bit: 0xFFFFFF becomes -1 as 24s, while 24u
                    // keeps 16777215.
                    if (min < 0) result = int64_t(uint64_t(result) << unused) >> unused;
                    const int64_t wanted = rounded(values[i], used, std::min(scaleFactor, width - 1), min, max);
                    ASSERT_EQ(result, wanted)
                        << name << " " << values[i] << " mode " << mode << " scale " << scaleFactor;
                }
            }
    };
    const auto near = [](auto function) {
        return [=](auto s, auto d, int n, int, int sf) { return function(s, d, n, sf), int(zelRoundModeNear); };
    };
    const auto any = [](auto function) {
        return [=](auto s, auto d, int n, int mode, int sf) { return function(s, d, n, mode, sf), mode; };
    };
    check("16s8s", Zel16s(), Zel8s(), -128, 127, any(zelsConvert_16s8s_Sfs));
    check("64s32s", Zel64s(), Zel32s(), INT_MIN, INT_MAX, any(zelsConvert_64s32s_Sfs));
    check("32s16s", Zel32s(), Zel16s(), -32768, 32767, near(zelsConvert_32s16s_Sfs));
    check("32s24s", Zel32s(), Zel24s(), -0x800000, 0x7FFFFF, near(zelsConvert_32s24s_Sfs));
    check("32u24u", Zel32u(), Zel24u(), 0, 0xFFFFFF, near(zelsConvert_32u24u_Sfs));
    EXPECT_EQ(one<Zel16s>(40000, zelsConvert_32s16s), 32767);
    EXPECT_EQ(one<Zel16s>(-40000, zelsConvert_32s16s), -32768);
}

template <class S, class D, class F>
void toInteger(const char* name, F function)
{
    SCOPED_TRACE(name);
    using Limits = std::numeric_limits<S>;
    const int64_t min = std::numeric_limits<D>::min(), max = std::numeric_limits<D>::max();
    // clang-format off
    const S values[] = {
        0, S(0.3), S(0.49999997f), 0.5, 0.75, 1, 1.5, std::nextafter(S(1.5), S(0)), std::nextafter(S(1.5), S(2)), 2.5, 3.5,
        5, 7, 126.5, 127.5, 128.5, 254.5, 255.5, 32767.5, 32768.5, 65534.5, 65535.5, 8388607.5, 8388609, S(2147483520),
        S(2147483647.5), S(2147483648), S(4503599627370497), S(9007199254740991), S(1e30), Limits::max(), Limits::min(),
        Limits::denorm_min(), Limits::infinity(),
    };
    // clang-format on
    for (uint32_t direction : {0x0000, 0x2000, 0x4000, 0x6000, 0x8040})
        for (int mode : {0, 1, 2, 3, -1})
            for (int scaleFactor :
                 {0, 1, -1, 9, -9, 126, 127, 150, -127, -128, -149, -170, 1023, -1023, -1080, INT_MAX, INT_MIN})
                for (S value : values)
                    for (S x : {value, -value}) {
                        // Only this one takes unknown modes for zelRoundModeZero.
                        const int used = sizeof(D) == 8 && (mode < 0 || mode > 2) ? 0 : mode;
                        // From double to 16 bits the scale factor stops at -1008 and 1022. The
                        // largest double with INT_MAX is thus divided by 2^1022 and gives 4 to
                        // nearest, not 0.
                        const bool limited = sizeof(S) == 8 && sizeof(D) == 2;
                        const int64_t wanted =
                            rounded(x, used, limited ? std::clamp(scaleFactor, -1008, 1022) : scaleFactor, min, max);
                        // Set only after wanted has been computed, so that the caller's direction
                        // can't change the reference. The conversion must give the same result
                        // under each direction.
                        const Settings callers(direction);
                        const D found = one<D>(x, [=](auto... a) { return function(a..., mode, scaleFactor); });
                        ASSERT_EQ(int64_t(found), wanted)
                            << x << " mode " << mode << " scale " << scaleFactor << " direction " << direction;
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
    toInteger<Zel64f, Zel64s>("64f64s", zelsConvert_64f64s_Sfs);

    // The one double that goes up although it is below a half.
    const auto away = [](auto function) { return [=](auto... a) { return function(a..., zelRoundModeHalfAway, 0); }; };
    // This is 0.5 - 2^-54. Adding 0.5 leads halfway between 1 - 2^-53 and 1, which rounds to 1 in
    // double. The exact reference in toInteger would say 0, so the case stands apart.
    const double x = std::nextafter(0.5, 0.0);
    EXPECT_EQ(one<Zel16s>(x, away(zelsConvert_64f16s_Sfs)), 1);
    EXPECT_EQ(one<Zel32s>(-x, away(zelsConvert_64f32s_Sfs)), -1);
    EXPECT_EQ(one<Zel64s>(x, away(zelsConvert_64f64s_Sfs)), 1);
}

TEST(Convert, FloatTo24Bits)
{
    const struct {
        float x;
        int scaleFactor, wanted24s;
        // The columns differ by their limits: 8388607.5 is a tie that goes to the even 8388608,
        // which fits 24u but is clamped to 8388607 in 24s. A NaN gives the lowest value of either
        // type.
        unsigned wanted24u;
    } cases[] = {
        {2.5, 0, 2, 2},
        {3.5, 0, 4, 4},
        {-2.5, 0, -2, 0},
        {8388607.5, 0, 8388607, 8388608},
        {-0.0f, 0, 0, 0},
        {NAN, 0, -8388608, 0},
        {-inf, 0, -8388608, 0},
        {inf, 0, 8388607, 16777215},
        {inf, 1000, 8388607, 16777215},
        {1, -23, 8388607, 8388608},
        {-1, -23, -8388608, 0},
        {16777216, 0, 8388607, 16777215},
        {0, -1000, 0, 0},
        {1e-45f, -149, 1, 1},
        {1e30f, 1000, 0, 0},
        {3, 1, 2, 2},
    };
    for (uint32_t settings : directions)
        for (const auto& c : cases) {
            const Settings direction(settings);
            const Zel24s s = one<Zel24s>(c.x, [&](auto... a) { return zelsConvert_32f24s_Sfs(a..., c.scaleFactor); });
            const Zel24u u = one<Zel24u>(c.x, [&](auto... a) { return zelsConvert_32f24u_Sfs(a..., c.scaleFactor); });
            // The 24-bit results are read back through the widening conversions, so a failure may
            // come from either side. Every 24-bit integer is exact as a float, which allows the
            // exact comparisons below.
            EXPECT_EQ(one<Zel32s>(s, zelsConvert_24s32s), c.wanted24s) << c.x;
            EXPECT_EQ(one<Zel32u>(u, zelsConvert_24u32u), c.wanted24u) << c.x;
            EXPECT_EQ(one<Zel32f>(s, zelsConvert_24s32f), float(c.wanted24s)) << c.x;
            EXPECT_EQ(one<Zel32f>(u, zelsConvert_24u32f), float(c.wanted24u)) << c.x;
        }
}

TEST(Convert, NanToInteger)
{
    const auto check = [](const char* name, auto function, auto nan, auto destination, int64_t plus, int64_t minus,
                          int64_t plusAway, int64_t minusAway) {
        using D = decltype(destination);
        // Zero and near share plus and minus, half away has its own pair. The scale factor must
        // not matter for a NaN.
        for (int mode : modes)
            for (int scaleFactor : {0, 5, -500}) {
                const auto call = [=](auto... a) { return function(a..., mode, scaleFactor); };
                const bool away = mode == zelRoundModeHalfAway;
                EXPECT_EQ(int64_t(one<D>(nan, call)), away ? plusAway : plus) << name << " mode " << mode;
                EXPECT_EQ(int64_t(one<D>(-nan, call)), away ? minusAway : minus) << name << " mode " << mode;
            }
    };
    const float nan = fromBits<float>(0x7FC00000);
    // The quiet bit is clear in this one, so it is a signalling NaN, unlike the float above.
    const double nan64 = fromBits<double>(0x7FF0000000000001);
    check("32f8s", zelsConvert_32f8s_Sfs, nan, Zel8s(), 0, -128, 127, 127);
    check("32f8u", zelsConvert_32f8u_Sfs, nan, Zel8u(), 0, 0, 255, 255);
    check("32f16s", zelsConvert_32f16s_Sfs, nan, Zel16s(), 0, -32768, 32767, 32767);
    check("32f16u", zelsConvert_32f16u_Sfs, nan, Zel16u(), 0, 0, 0, 0);
    check("32f32s", zelsConvert_32f32s_Sfs, nan, Zel32s(), 0, INT_MIN, INT_MAX, INT_MIN);
    check("64f16s", zelsConvert_64f16s_Sfs, nan64, Zel16s(), 32767, 32767, 32767, 32767);
    // With zero and near, a negative NaN gives 0 in variant 0 and INT_MIN in the others.
    check("64f32s", zelsConvert_64f32s_Sfs, nan64, Zel32s(), 0, variant() == 0 ? 0 : INT_MIN, INT_MAX, INT_MAX);
    check("64f64s", zelsConvert_64f64s_Sfs, nan64, Zel64s(), INT64_MAX, INT64_MIN, INT64_MIN, INT64_MIN);
}

} // namespace
