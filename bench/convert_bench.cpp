// Conversions and bitwise operations beside plain loops.
#include "bench/bench.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace {

// One element of the library's vectors beside the expression that a user would write for it.
template <class S, class D, class Ours, class Plain>
void element(const char* name, double lo, double hi, Ours ours, Plain plain)
{
    // The temporary vector from ramp lives until the end of the whole statement, so its pointer
    // stays good through all the rounds.
    for (int n : zb::lengths) zb::compareElements<D>(name, n, ours, plain, zb::ramp<S>(size_t(n), lo, hi).data());
}

template <class T>
T limit(T x, T lo, T hi)
{
    // All three arguments share one type, so callers must write bounds that match: lrintf gives a
    // long and needs -32768L.
    return std::min(std::max(x, lo), hi);
}

// Lowest byte first: -2 becomes FE, FF, FF.
Zel24s to24(int x) { return {{Zel8u(x), Zel8u(x >> 8), Zel8u(x >> 16)}}; }

Zel8u plainMuLaw(int sample)
{
    // ~sample is -sample - 1, which also fits for -32768. Adding 132 puts the leading one at bit 7
    // or above, so segment runs from 0 for x = 132 to 7 for the limit of 32767.
    const int x = std::min((sample < 0 ? ~sample : sample) + 132, 32767), segment = 24 - __builtin_clz(unsigned(x));
    // Sign, segment and the four bits below the leading one, all inverted. For 1000, x is 1132,
    // the segment 3 and the four bits 1, so 0x31 becomes 0xCE.
    return Zel8u(~((sample < 0 ? 0x80 : 0) | segment << 4 | (x >> (segment + 3) & 15)));
}

volatile int down = 1, three = 3; // unknown to the compiler

int number(Zel16s x) { return x; }
// The top byte carries the sign and is multiplied, not shifted, since it may be negative. FE, FF,
// FF gives 65534 | -65536 = -2.
int number(Zel24s x) { return x.bytes[0] | x.bytes[1] << 8 | Zel8s(x.bytes[2]) * 65536; }
void set(Zel16s& x, int value) { x = Zel16s(value); }
void set(Zel24s& x, int value) { x = to24(value); }

// These overloads let channels choose the library's function by the type of the sample.
ZelStatus split(const Zel16s* s, Zel32f** d, int c, int n) { return zelsSplitScaled_16s32f_D2L(s, d, c, n); }
ZelStatus split(const Zel24s* s, Zel32f** d, int c, int n) { return zelsSplitScaled_24s32f_D2L(s, d, c, n); }
ZelStatus join(Zel32f** s, int c, int n, Zel16s* d) { return zelsJoinScaled_32f16s_D2L(s, c, n, d); }
ZelStatus join(Zel32f** s, int c, int n, Zel24s* d) { return zelsJoinScaled_32f24s_D2L(s, c, n, d); }

template <class T, int fixed>
void channels(const char* name)
{
    // A fixed count is known at compile time, so the plain loops can be built for it; 0 stands for
    // the volatile count of 3.
    const int count = fixed ? fixed : three;
    // Half the width of the integer range. With the offset of 0.5, -32768 becomes -1 and 32767
    // becomes 1, and joining takes 1 back to 32767.5 - 0.5 = 32767.
    const float most = sizeof(T) == 2 ? 32767.5f : 8388607.5f;
    for (int n : zb::lengths) {
        // Room for three channels; stereo uses only the first two thirds.
        std::vector<T> frames(size_t(n) * 3);
        std::vector<Zel32f> data[3] = {std::vector<Zel32f>(n), std::vector<Zel32f>(n), std::vector<Zel32f>(n)};
        Zel32f* channel[] = {data[0].data(), data[1].data(), data[2].data()};
        zb::compare((std::string("Split") + name).c_str(), size_t(n), [&] { split(frames.data(), channel, count, n); },
                    [&] {
                        for (int c = 0; c < count; ++c)
                            for (int i = 0; i < n; ++i)
                                channel[c][i] = (float(number(frames[size_t(i * count + c)])) + 0.5f) * (1 / most);
                    });
        zb::compare((std::string("Join") + name).c_str(), size_t(n), [&] { join(channel, count, n, frames.data()); },
                    [&] {
                        for (int c = 0; c < count; ++c)
                            for (int i = 0; i < n; ++i)
                                set(frames[size_t(i * count + c)],
                                    int(lrintf(limit(channel[c][i], -1.0f, 1.0f) * most - 0.5f)));
                    });
    }
}

const zb::Suite suite("convert", [] {
    const int s = down;
    const float f = std::ldexp(1.0f, -s);
    // compareElements passes source, destination and length. The pack forwards them, and the
    // rounding mode and the shift follow.
    element<Zel32f, Zel16s>(
        "32f16s near / lrintf", -40000, 40000, [=](auto... a) { zelsConvert_32f16s_Sfs(a..., zelRoundModeNear, s); },
        [=](float x) { return Zel16s(limit(lrintf(x * f), -32768L, 32767L)); });
    element<Zel32f, Zel16s>(
        "32f16s half away / lrintf", -40000, 40000,
        [=](auto... a) { zelsConvert_32f16s_Sfs(a..., zelRoundModeHalfAway, s); },
        [=](float x) { return Zel16s(limit(lrintf(x * f), -32768L, 32767L)); });
    // The limits come before the cast, because casting a float that the integer can't hold is
    // undefined.
    element<Zel32f, Zel16s>(
        "32f16s zero / cast", -40000, 40000, [=](auto... a) { zelsConvert_32f16s_Sfs(a..., zelRoundModeZero, s); },
        [=](float x) { return Zel16s(limit(x * f, -32768.0f, 32767.0f)); });
    element<Zel64f, Zel32s>(
        "64f32s zero / cast", -1e10, 1e10, [=](auto... a) { zelsConvert_64f32s_Sfs(a..., zelRoundModeZero, s); },
        [=](double x) { return Zel32s(limit(x * f, -2147483648.0, 2147483647.0)); });
    // The upper limit is the largest double below 2^63, as 2^63 itself no longer fits in 64 bits.
    element<Zel64f, Zel64s>(
        "64f64s near / llrint", -1e10, 1e10, [=](auto... a) { zelsConvert_64f64s_Sfs(a..., zelRoundModeNear, s); },
        [=](double x) { return Zel64s(llrint(limit(x * f, -0x1p63, 0x1.fffffffffffffp62))); });
    element<Zel16s, Zel32f>("16s32f", -32768, 32767, zelsConvert_16s32f, [](Zel16s x) { return Zel32f(x); });
    element<Zel64f, Zel32f>("64f32f", -1, 1, zelsConvert_64f32f,
                            [](double x) { return Zel32f(limit(x, -3.4028234e38, 3.4028234e38)); });
    // Rounds halves to even with integers alone; s must be at least 1. With s = 1, 5 stays 5 and
    // gives 2, while 7 gets one more for its odd quotient 3 and gives 4.
    element<Zel32s, Zel16s>(
        "32s16s", -1e6, 1e6, [=](auto... a) { zelsConvert_32s16s_Sfs(a..., s); },
        [=](int x) { return Zel16s(limit((x + (1 << (s - 1)) - 1 + (x >> s & 1)) >> s, -32768, 32767)); });
    // 1LL keeps the sum in 64 bits, and limit is told its type because the bounds are ints.
    element<Zel64s, Zel32s>(
        "64s32s", -1e10, 1e10, [=](auto... a) { zelsConvert_64s32s_Sfs(a..., zelRoundModeNear, s); },
        [=](Zel64s x) {
            return Zel32s(limit<Zel64s>((x + (1LL << (s - 1)) - 1 + (x >> s & 1)) >> s, INT32_MIN, INT32_MAX));
        });
    element<Zel32f, Zel24s>(
        "32f24s / lrintf", -1e7, 1e7, [=](auto... a) { zelsConvert_32f24s_Sfs(a..., s); },
        [=](float x) { return to24(int(lrintf(limit(x * f, -8388608.0f, 8388607.0f)))); });
    element<Zel16s, Zel8u>("LinToMuLaw", -32768, 32767, zelsLinToMuLaw_16s8u, plainMuLaw);
    element<Zel8u, Zel8u>("ALawToMuLaw / copy", 0, 255, zelsALawToMuLaw_8u, [](Zel8u x) { return x; });
    element<Zel32u, Zel32u>("SwapBytes_32u", 0, 4e9, zelsSwapBytes_32u, [](Zel32u x) { return __builtin_bswap32(x); });
    // Here the constant stands between source and destination, so the arguments are named instead
    // of forwarded as a pack.
    element<Zel8u, Zel8u>(
        "LShiftC_8u", 0, 255, [=](auto* src, auto* dst, int n) { zelsLShiftC_8u(src, s, dst, n); },
        [=](Zel8u x) { return Zel8u(x << s); });
    element<Zel16u, Zel16u>(
        "AndC_16u", 0, 65535, [=](auto* src, auto* dst, int n) { zelsAndC_16u(src, 0xFF0, dst, n); },
        [](Zel16u x) { return Zel16u(x & 0xFF0); });

    channels<Zel16s, 2>(" 16s, stereo");
    channels<Zel16s, 0>(" 16s, 3 channels");
    channels<Zel24s, 0>(" 24s, 3 channels");
});

} // namespace
