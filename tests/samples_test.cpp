// Companded and interleaved samples.
#include "tests/support/convert.h"

#include <algorithm>
#include <cmath>

using namespace zt;

namespace {

// ---- companding ----

// The encoders as searches for the segment.
Zel8u aLaw(int sample)
{
    // The complement maps -1 to 0 and -32768 to 32767, so both signs share one range and the
    // lowest sample does not overflow. After the shift x is at most 4095, which ends the search at
    // segment 7.
    const int x = (sample < 0 ? ~sample : sample) >> 3;
    int segment = 0;
    while (x > (32 << segment) - 1) ++segment;
    // Segments 0 and 1 have equally wide steps, hence the same shift.
    const int step = x >> (segment > 1 ? segment : 1) & 15;
    // The mask flips every other bit, and its top bit marks samples from 0 up. 32767 gives segment
    // 7 and step 15, so 0x7F ^ 0xD5 = 0xAA.
    return Zel8u((segment << 4 | step) ^ (sample < 0 ? 0x55 : 0xD5));
}
Zel8u muLaw(int sample)
{
    // Adding 33 puts the leading bit at 32 or above, so the segments are plain powers of two. The
    // cap is needed at the top: 8191 + 33 would otherwise land in a segment 8.
    const int x = std::min(((sample < 0 ? ~sample : sample) >> 2) + 33, 8191);
    int segment = 0;
    while (x >= 64 << segment) ++segment;
    // Segment and step are stored inverted. For 0, x is 33, which gives segment 0 and step 0, and
    // so the code 0xFF.
    return Zel8u((7 - segment) << 4 | (15 - (x >> (segment + 1) & 15)) | (sample < 0 ? 0 : 0x80));
}

TEST(Compand, Vectors)
{
    vectors<Zel8u, Zel16s>("ALawToLin_8u16s", zelsALawToLin_8u16s);
    vectors<Zel8u, Zel32f>("ALawToLin_8u32f", zelsALawToLin_8u32f);
    vectors<Zel8u, Zel16s>("MuLawToLin_8u16s", zelsMuLawToLin_8u16s);
    vectors<Zel8u, Zel32f>("MuLawToLin_8u32f", zelsMuLawToLin_8u32f);
    vectors<Zel16s, Zel8u>("LinToALaw_16s8u", zelsLinToALaw_16s8u);
    vectors<Zel32f, Zel8u>("LinToALaw_32f8u", zelsLinToALaw_32f8u);
    vectors<Zel16s, Zel8u>("LinToMuLaw_16s8u", zelsLinToMuLaw_16s8u);
    vectors<Zel32f, Zel8u>("LinToMuLaw_32f8u", zelsLinToMuLaw_32f8u);
    vectors<Zel8u, Zel8u>("ALawToMuLaw_8u", zelsALawToMuLaw_8u);
    vectors<Zel8u, Zel8u>("MuLawToALaw_8u", zelsMuLawToALaw_8u);
}

TEST(Compand, Encodes)
{
    std::vector<Zel16s> samples(65536);
    std::vector<Zel32f> floats(65536);
    // The cast wraps the upper half to the negative samples. Dividing by 32768 is exact in float,
    // so both kinds of encoder must agree on all 65536 values.
    for (int i = 0; i < 65536; ++i) samples[i] = Zel16s(i), floats[i] = Zel32f(samples[i]) / 32768;
    std::vector<Zel8u> a(65536), mu(65536), aFloat(65536), muFloat(65536);
    zelsLinToALaw_16s8u(samples.data(), a.data(), 65536);
    zelsLinToMuLaw_16s8u(samples.data(), mu.data(), 65536);
    zelsLinToALaw_32f8u(floats.data(), aFloat.data(), 65536);
    zelsLinToMuLaw_32f8u(floats.data(), muFloat.data(), 65536);
    for (int i = 0; i < 65536; ++i) {
        ASSERT_EQ(a[i], aLaw(samples[i])) << samples[i];
        ASSERT_EQ(mu[i], muLaw(samples[i])) << samples[i];
    }
    EXPECT_EQ(aFloat, a);
    EXPECT_EQ(muFloat, mu);

    // Halves round away from zero: 15.5 is coded as 16, which is 0xD4 where 15 is 0xD5, and -16.5
    // as -17. NaN and -1e-6 take A-law's code for 0, but mu-law's second one, 0x7F; -0.0 takes
    // 0xFF.
    const struct {
        float x;
        int a, mu;
    } cases[] = {
        {1, 0xAA, 0x80},
        {inf, 0xAA, 0x80},
        {-1, 0x2A, 0x00},
        {-inf, 0x2A, 0x00},
        {NAN, 0xD5, 0x7F},
        {-1e-6f, 0xD5, 0x7F},
        {-0.0f, 0xD5, 0xFF},
        {15.5f / 32768, 0xD4, 0xFD},
        {-16.5f / 32768, 0x54, 0x7D},
        {-15.5f / 32768, 0x55, 0x7D},
    };
    for (uint32_t direction : directions)
        for (const auto& c : cases) {
            // The expected codes are the same for every entry of `directions`, so the result may
            // not depend on what the caller has set.
            const Settings callers(direction);
            EXPECT_EQ(one<Zel8u>(c.x, zelsLinToALaw_32f8u), c.a) << c.x;
            EXPECT_EQ(one<Zel8u>(c.x, zelsLinToMuLaw_32f8u), c.mu) << c.x;
        }
}

TEST(Compand, Decodes)
{
    std::vector<Zel8u> codes(256), again(256);
    for (int i = 0; i < 256; ++i) codes[i] = Zel8u(i);
    std::vector<Zel16s> samples(256);
    std::vector<Zel32f> floats(256);
    // Fills `samples` and `again` for one law. The checks on them must come before the next call,
    // which overwrites both.
    const auto check = [&](auto decode, auto decodeFloat, auto encode) {
        decode(codes.data(), samples.data(), 256);
        decodeFloat(codes.data(), floats.data(), 256);
        encode(samples.data(), again.data(), 256);
        for (int i = 0; i < 256; ++i) EXPECT_EQ(floats[i] * 32768, samples[i]);
    };
    check(zelsALawToLin_8u16s, zelsALawToLin_8u32f, zelsLinToALaw_16s8u);
    EXPECT_EQ(again, codes);
    // Codes decode to the middle of their interval: 0xD5 covers 0 to 15 and gives 8, 0xAA covers
    // 31744 to 32767 and gives 32256.
    EXPECT_TRUE(samples[0xAA] == 32256 && samples[0x2A] == -32256 && samples[0xD5] == 8 && samples[0x55] == -8);
    check(zelsMuLawToLin_8u16s, zelsMuLawToLin_8u32f, zelsLinToMuLaw_16s8u);
    // It decodes to 0, which encodes as 0xFF, so this one code cannot come back.
    again[0x7F] = 0x7F; // there are two codes for 0
    EXPECT_EQ(again, codes);
    EXPECT_TRUE(samples[0x80] == 32124 && samples[0x00] == -32124 && samples[0xFE] == 8 && samples[0x7E] == -8);
}

// From code to code it is at most one step beside decoding and encoding again.
TEST(Compand, BetweenTheLaws)
{
    int differences[2] = {};
    for (int i = 0; i < 256; ++i) {
        const Zel8u code = Zel8u(i);
        const int mu = one<Zel8u>(code, zelsALawToMuLaw_8u);
        const int muAgain = one<Zel8u>(one<Zel16s>(code, zelsALawToLin_8u16s), zelsLinToMuLaw_16s8u);
        EXPECT_LE(std::abs(mu - muAgain), 1) << i;
        differences[0] += mu != muAgain;
        const int a = one<Zel8u>(code, zelsMuLawToALaw_8u);
        const int aAgain = one<Zel8u>(one<Zel16s>(code, zelsMuLawToLin_8u16s), zelsLinToALaw_16s8u);
        // Undoing the flipped bits first makes neighbouring steps differ by 1. Code 0x7F is left
        // out because the direct way keeps its sign and gives 0x55, while going through the sample
        // 0 gives 0xD5.
        EXPECT_LE(i == 0x7F ? 0 : std::abs((a ^ 0x55) - (aAgain ^ 0x55)), 1) << i; // the second code for 0
        differences[1] += a != aAgain;
    }
    EXPECT_EQ(differences[0], 32);
    EXPECT_EQ(differences[1], 44);
    EXPECT_EQ(one<Zel8u>(Zel8u(0xAA), zelsALawToMuLaw_8u), 0x80);
    EXPECT_EQ(one<Zel8u>(Zel8u(0x55), zelsALawToMuLaw_8u), 0x7E);
    EXPECT_EQ(one<Zel8u>(Zel8u(0x00), zelsMuLawToALaw_8u), 0x2A);
    EXPECT_EQ(one<Zel8u>(Zel8u(0x7F), zelsMuLawToALaw_8u), 0x55);
}

// ---- channels ----

template <class T, class Split, class Join>
void channels(Split split, Join join, float zero, double (*wanted)(T))
{
    for (int numChannels : {1, 2, 3, 7}) {
        const int chanLen = 2000 / numChannels;
        const std::vector<T> source = random<T>(size_t(numChannels * chanLen), 5);
        const Vector<T> frames(source, size_t(numChannels)), back(source.size(), 3);
        std::vector<std::vector<Zel32f>> data(numChannels, std::vector<Zel32f>(chanLen));
        std::vector<Zel32f*> pointers;
        for (auto& channel : data) pointers.push_back(channel.data());
        ASSERT_EQ(split(frames, pointers.data(), numChannels, chanLen), zelOk);
        for (int i = 0; i < chanLen; ++i)
            for (int c = 0; c < numChannels; ++c)
                ASSERT_NEAR(data[c][i], wanted(source[size_t(i * numChannels + c)]), 1e-7);
        ASSERT_EQ(join(pointers.data(), numChannels, chanLen, back), zelOk);
        // Splitting and joining again must restore every sample exactly, although the floats were
        // only compared within a tolerance.
        for (size_t i = 0; i < source.size(); ++i) ASSERT_TRUE(same(back.at(i), source[i]));
    }
    T frame[2] = {};
    Zel32f x = 7, y = 7;
    Zel32f *both[] = {&x, &y}, *half[] = {&x, nullptr};
    // The interleaved buffer is checked for null first, then the counts, then the list of channels
    // and its entries.
    EXPECT_EQ(split(nullptr, both, 0, 1), zelErrNullPtr);
    EXPECT_EQ(split(frame, nullptr, 0, 1), zelErrSize);
    EXPECT_EQ(split(frame, nullptr, 1, 0), zelErrSize);
    EXPECT_EQ(split(frame, nullptr, 1, 1), zelErrNullPtr);
    EXPECT_EQ(split(frame, half, 2, 1), zelErrNullPtr);
    EXPECT_EQ(join(both, 0, 1, nullptr), zelErrNullPtr);
    EXPECT_EQ(join(nullptr, 0, 1, frame), zelErrSize);
    EXPECT_EQ(join(half, 2, 1, frame), zelErrNullPtr);
    // The null second channel is noticed before anything is written to the first.
    EXPECT_EQ(x, 7);
    EXPECT_EQ(split(frame, both, 2, 1), zelOk);
    EXPECT_TRUE(x == zero && y == zero);
}

TEST(Channels, SplitAndJoin)
{
    // The scale maps -32768 to -1 and 32767 to 1 by (2n + 1) / 65535. Sample 0 thus becomes 1 /
    // 65535, the value passed as `zero`.
    channels<Zel16s>(zelsSplitScaled_16s32f_D2L, zelsJoinScaled_32f16s_D2L, 1.5259021893143654e-05f,
                     [](Zel16s n) { return (2.0 * n + 1) / 65535; });
    channels<Zel24s>(zelsSplitScaled_24s32f_D2L, zelsJoinScaled_32f24s_D2L, 5.960465188081798e-08f,
                     [](Zel24s n) { return (2.0 * one<Zel32s>(n, zelsConvert_24s32s) + 1) / 16777215; });

    // Joining inverts this as (65535x - 1) / 2 and rounds: 0.5 gives 16383.25, so 16383, and
    // -0.0001 gives about -3.78, so -4. Values beyond the range saturate, and NaN gives the
    // largest sample.
    const struct {
        float x;
        int to16s, to24s;
    } cases[] = {
        {1, 32767, 8388607},      {-1, -32768, -8388608}, {1.5, 32767, 8388607},
        {-inf, -32768, -8388608}, {NAN, 32767, 8388607},  {-0.0f, 0, 0},
        {0.5, 16383, 4194303},    {0.0001f, 3, 838},      {-0.0001f, -4, -839},
    };
    for (uint32_t direction : directions)
        for (const auto& c : cases) {
            const Settings callers(direction);
            // Gives a join function the source, destination and length form that `one` calls, by
            // passing the source as the only channel.
            const auto join = [](auto function) {
                return [=](const float* s, auto* d, int n) { return function(&s, 1, n, d); };
            };
            EXPECT_EQ(one<Zel16s>(c.x, join(zelsJoinScaled_32f16s_D2L)), c.to16s) << c.x;
            EXPECT_EQ(one<Zel32s>(one<Zel24s>(c.x, join(zelsJoinScaled_32f24s_D2L)), zelsConvert_24s32s), c.to24s)
                << c.x;
        }
}

} // namespace
