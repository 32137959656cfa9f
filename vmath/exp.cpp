// Exponentials.
#include <algorithm>
#include <limits>
#include <math.h>

#include "frame/forms.h"
#include "simd/fpenv.h"
#include "vmath/exact.h"
#include "vmath/lift.h"
#include "vmath/vmath.h"
#include "zelsp.h"

namespace zel {
namespace {

using D2 = Vec<double>;
using L2 = Vec<int64_t>;

// x = k ln 2 + r: e^x = 2^k e^r
struct ExpKernel {
    using T = double;
    static constexpr double perLn2 = 1.4426950408889634;
    double overflow = 709.7822265625; // where results become infinite

    // By the upper halves: above 708, or not a number
    static L2 odd(D2 x) { return L2((Vec<int32_t>(x) & INT32_MAX) > 0x40862000); }

    // Serves |x| up to about 708, which keeps k between -1021 and 1021, so that the 2^k put
    // together from bits is a normal number.
    static D2 main(D2 x)
    {
        const double shifter = 6755399441055744; // its last bits receive the integer
        const D2 s = x * perLn2 + shifter;
        // The shift moves the low bits of k into the exponent, and the bits of 1.0 add the bias: k
        // = 3 gives an exponent field of 1026, which is 2^3.
        return reduced(x, s - shifter) * D2((Words<double>(s) << 52) + bitCast<uint64_t>(1.0));
    }

    static D2 reduced(D2 x, D2 k) // e^r
    {
        // The first part of ln 2 ends in zero bits, so its product with k is exact; low brings in
        // the rest.
        const D2 high = x - k * 0.6931471803691238, low = k * 1.9082149292705877e-10, r = high - low, z = r * r;
        const D2 c = r - z * horner(z, 4.1381367970572385e-08, -1.6533902205465252e-06, 6.613756321437934e-05,
                                    -0.0027777777777015593, 0.16666666666666602);
        return 1 - ((low - (r * c) / (2 - c)) - high);
    }

    double one(double x, size_t) const
    {
        if (x != x) return copysign(NAN, x);
        if (x >= overflow) return INFINITY;
        const double k = nearbyint(x * perLn2);
        // No power below 2^-1022 is formed: for x = -709, k is -1023 and the result 0. Negative
        // infinity ends here too.
        if (k < -1022) return 0;
        const int big = k > 0; // 2^1024 isn't a number
        // For x = 709.5, k is 1024: 2^1023 is multiplied in first and the missing 2 last, while
        // e^r below 1 keeps the result finite.
        return reduced(splat(x), splat(k))[0] * powerOfTwo(int(k) - big) * (1 + big);
    }
};

ZelStatus exp(const Zel32f* src, Zel32f* dst, int len)
{
    vmExp_32f(src, dst, len);
    return zelOk;
}

ZelStatus exp(const Zel64f* src, Zel64f* dst, int len)
{
    vmExp_64f(src, dst, len);
    return zelOk;
}

ZelStatus exp(const Zel32f* src, Zel64f* dst, int len)
{
    // ln(2^1024) is about 709.782713, and this limit is the first single above it, so that singles
    // just below still get finite results. The default limit lies 0.0005 lower.
    ExpKernel kernel{709.78271484375};
    const UsualScope usual;
    for (int i = 0, n; i < len; i += n) {
        n = std::min(len - i, piece);
        convert(src + i, dst + i, n);
        run(kernel, dst + i, dst + i, n);
    }
    return zelOk;
}

// ---- integers ----

// e^x for every integer x that has a result; 0 and infinity at the ends.
struct Powers {
    static constexpr int first = -746, last = 710;
    double power[last - first + 1];
    double operator[](int64_t x) const { return power[std::clamp<int64_t>(x, first, last) - first]; }
};

constexpr Powers makePowers()
{
    Powers p{};
    const Quad e = quadExp(1);
    Quad up = 1, down = 1;
    for (int x = 0; x < p.last; ++x, up *= e) p.power[x - p.first] = double(up);
    // Stops at -745. The entry for -746 stays 0 from the initialisation, as e^-746 is less than
    // half the smallest denormal number.
    for (int x = 0; x > p.first; --x, down /= e) p.power[x - p.first] = double(down);
    p.power[p.last - p.first] = std::numeric_limits<double>::infinity();
    return p;
}

constexpr Powers powers = makePowers();

// The same as integers, to the nearest
struct WholePowers {
    // Up to e^44, about 1.29e19, the last below 2^64. It exceeds the signed range, but its half
    // fits, which scale factor 1 needs.
    uint64_t power[45];
};

constexpr WholePowers makeWholePowers()
{
    WholePowers p{};
    Quad power = 1;
    for (int x = 0; x < 45; ++x, power *= quadExp(1)) p.power[x] = uint64_t(power + 0.5);
    return p;
}

constexpr WholePowers wholePowers = makeWholePowers();

template <class T>
ZelStatus exp(const T* src, T* dst, int len, int scaleFactor)
{
    constexpr T most = std::numeric_limits<T>::max();
    const UsualScope usual;
    if (sizeof(T) < 8 || scaleFactor < -1 || scaleFactor > 1) {
        // Clamped before the sign changes, as INT_MIN has no opposite.
        const double factor = ldexp(1, -std::clamp(scaleFactor, -2000, 2000));
        const auto scaled = [=](T x) {
            const double y = powers[x] * factor;
            // Shorter elements are rounded, halves up, but 64-bit ones are cut: 4e = 10.87 gives
            // 10.
            return y < double(most) ? T(sizeof(T) < 8 ? y + 0.5 : y) : most; // also for 0 times infinity
        };
        map(dst, size_t(len), scaled, src);
    } else {
        // From the rounded power, which is rounded again when it is halved.
        const auto scaled = [=](T x) {
            if (x < 0) return T(x == -1 && scaleFactor == -1);
            if (x > 44) return most;
            const uint64_t p = wholePowers.power[x], limit = uint64_t(most);
            // The inner min keeps the doubling within 64 bits. For x = 1, p is 3, and y is 3, 2 or
            // 6 for scale factors 0, 1 and -1.
            const uint64_t y = scaleFactor == 0 ? p : scaleFactor > 0 ? (p + 1) / 2 : 2 * std::min(p, limit);
            return T(std::min(y, limit));
        };
        map(dst, size_t(len), scaled, src);
    }
    return zelOk;
}

} // namespace

void vmExp_64f(const Zel64f* src, Zel64f* dst, int32_t len)
{
    ExpKernel kernel;
    const UsualScope usual;
    run(kernel, src, dst, len);
}

UNARY(zelsExp_32f, zelsExp_32f_I, Zel32f, exp)
UNARY(zelsExp_64f, zelsExp_64f_I, Zel64f, exp)
INTO(zelsExp_32f64f, Zel32f, Zel64f, exp)
UNARY_SCALED(zelsExp_16s_Sfs, zelsExp_16s_ISfs, Zel16s, exp)
UNARY_SCALED(zelsExp_32s_Sfs, zelsExp_32s_ISfs, Zel32s, exp)
UNARY_SCALED(zelsExp_64s_Sfs, zelsExp_64s_ISfs, Zel64s, exp)

} // namespace zel
