// The exponential of whole arrays, single precision.
#include <float.h>
#include <math.h>

#include "vmath/exact.h"
#include "vmath/vm.h"

namespace zel {
namespace {

using F4 = Vec<float>;
using I4 = Vec<int32_t>;
using U4 = Vec<uint32_t>;

constexpr float expOverflow = 88.72283935546875f;  // the smallest x whose result is infinite
constexpr float expUnderflow = -87.3365478515625f; // the largest one whose result isn't a normal number

// ---- e^x = 2^m * 2^(j/128) * e^r, with the middle factor from a table ----

struct Exp2Table {
    // The bits of 2^(j/128 - 1), less j << 16: the integer 128 m + j, shifted by 16 and added to entry j (or
    // j + 128, so that its last byte is the index), gives 2^(m - 1) * 2^(j/128).
    float factor[256];
    // 2^(j/128) = high * (1 + rest)
    struct {
        float high, rest;
    } parts[128];
};

constexpr Exp2Table makeExp2Table()
{
    Exp2Table t{};
    for (int j = 0; j < 128; ++j) {
        const Quad exact = quadExp(quadLn2 * j / 128);
        const float below = float(int32_t(exact * 0x800000)) / 0x800000;
        t.parts[j].high = below;
        t.parts[j].rest = float((exact - below) / below);
        t.factor[j] = t.factor[j + 128] =
            __builtin_bit_cast(float, __builtin_bit_cast(int32_t, float(exact / 2)) - (j << 16));
    }
    return t;
}

constexpr Exp2Table exp2Table = makeExp2Table();

// Accurate: with a correction for the rounding of the table.
template <bool Accurate>
struct ExpByTable {
    using T = float;

    // 2^scale * e^x
    static F4 scaled(F4 x, int scale)
    {
        const float shifter = 11534336; // its last fraction bits receive the integer
        const F4 t = x * 184.6649627685547f + shifter, n = t - shifter;
        const F4 r = (x - n * 0.0054168701171875f) - n * -1.6577690757912933e-06f;
        if constexpr (Accurate) {
            const U4 j = U4(t) & 127, power = ((U4(t) >> 7) + 127 + scale) << 23;
            const auto *p = exp2Table.parts, a = p[j[0]], b = p[j[1]], c = p[j[2]], d = p[j[3]];
            const F4 high = {a.high, b.high, c.high, d.high}, rest = {a.rest, b.rest, c.rest, d.rest};
            return (high * (0.5f * (r * r) + (rest + r)) + high) * F4(power);
        } else {
            const InMemory<uint8_t> j{Vec<uint8_t>(t)};
            const float* f = exp2Table.factor;
            const F4 factor = {f[j[0]], f[j[4]], f[j[8]], f[j[12]]};
            // Twice the sum 1 + r + r^2/2, which takes a multiplication less.
            return ((r + 2) * r + 2) * F4((U4(t) << 16) + U4(factor) + (uint32_t(scale) << 23));
        }
    }

    static F4 main(F4 x) { return scaled(x, 0); }
    static I4 odd(F4 x) { return (I4(x) & 0x7FFFFFFF) > 0x42AD4000; } // beyond 86.625, or not a number

    static float one(float x, int32_t& error)
    {
        if (x != x || x > FLT_MAX) return x + x;
        if (x < -FLT_MAX) return 0;
        if (x > expUnderflow && x < expOverflow) return scaled(splat(x), x < 0 ? 1 : -1)[0] * (x < 0 ? 0.5f : 2);
        error = x > 0 ? vmErrOverflow : vmErrUnderflow;
        return x > 0 ? INFINITY : x > -103.27893829345703f ? tiny(x) : 0;
    }

    // In double precision, so that the result is rounded once.
    static float tiny(double x)
    {
        const double shifter = 6755399441055744, t = x * 1.4426950408889634, s = t + shifter;
        const double f = t - (s - shifter), z = f * f;
        const double odd = horner(z, 0.0013399931218481776, 0.05550328776967639, 0.6931472057372665) * f;
        const double even = horner(z, 0.00015345812020122585, 0.009618488957047724, 0.24022646890634758) * z;
        const uint64_t power = (bitCast<uint64_t>(s) + 1023) << 52;
        return float((even + (odd + 1.0000000005541663)) * bitCast<double>(power));
    }
};

// ---- e^x = 2^n * 2^f with a short polynomial for the second factor ----

struct ExpCoarse {
    using T = float;
    static constexpr float perLn2 = 1.4426950216293335f, shifter = 12582912;

    static I4 odd(F4 x) { return (I4(x) & 0x7FFFFFFF) > 0x42AEAC4F; } // expUnderflow or beyond, or not a number

    static F4 main(F4 x)
    {
        const F4 k = perLn2 * x, t = shifter + k, f = k - (t - shifter);
        const F4 q = horner(f, 0.055504005402326584f, 0.2420288622379303f, 0.6931782960891724f, 1);
        return F4(U4(q) + (U4(t) << 23));
    }

    static float one(float x, int32_t& error)
    {
        if (x != x || x > FLT_MAX) return x * x;
        if (x < -FLT_MAX) return 0;
        if (x < 0 || x >= expOverflow) error = x < 0 ? vmErrUnderflow : vmErrOverflow;
        if (x < -103.97207641601562f || x >= expOverflow) return x < 0 ? 0 : INFINITY;
        const float t = x * perLn2 + shifter, n = t - shifter;
        const float r = (x - n * 0.693145751953125f) - n * 1.428606765330187e-06f;
        const float p = horner(r, 0.008381112478673458f, 0.041917525231838226f, 0.166663259267807f,
                               0.49998870491981506f, 1.0000001192092896f, 1.0000001192092896f);
        // 2^n in two steps: it may lie on either side of the normal range.
        const int step = x < 0 ? -60 : 1;
        return p * bitCast<float>((int32_t(n) - step + 127) << 23) * (x < 0 ? 0x1p-60f : 2);
    }
};

} // namespace

extern const VmFuncRecord<Zel32f> vmRecExp_32f = {{vmRun<ExpByTable<false>>, vmRun<ExpByTable<true>>, vmRun<ExpCoarse>},
                                                  {6.46f, 7.16f, 5.03f}};

int32_t vmExp_32f(const Zel32f* src, Zel32f* dst, int32_t len) { return vmRecExp_32f.implementation[0](src, dst, len); }

} // namespace zel
