// Sine and cosine of whole arrays, single precision.
#include "vmath/turns.h"
#include "vmath/vm.h"

namespace zel {
namespace {

using F4 = Vec<float>;
using I4 = Vec<int32_t>;
using D2 = Vec<double>;

enum Function { Sine, Cosine };

constexpr auto angles = makeAngleTable<float, 256>(0.7071);

// For any finite x: its fraction of a turn to 64 bits, from which the nearest angle of the table is taken off.
template <Function f>
float fromTable(float x)
{
    const int32_t bits = bitCast<int32_t>(x), sign = bits & INT32_MIN;
    uint32_t F[3];
    turnFraction<3>((bits & 0x7FFFFF) | 0x800000, (bits >> 23 & 0xFF) - 150, F);

    // The fraction as a sum of floats with the sign of x, its digits set into the fractions of powers of two.
    const auto digits = [=](float power, uint32_t d) {
        return bitCast<float>(sign | bitCast<int32_t>(power) | int32_t(d)) -
               bitCast<float>(sign | bitCast<int32_t>(power));
    };
    const float top = bitCast<float>(sign | 0x3F800000 | int32_t(F[2] >> 9)); // 1 too large: a whole turn
    const float mid = digits(0x1p-23f, (F[2] & 0x1FF) << 14 | F[1] >> 18), low = digits(0x1p-46f, F[1] & 0x3FFFF);
    const float nearest = top + 49152; // a multiple of 1/256
    const TurnEntry<float> a = angles.angle[(bitCast<int32_t>(nearest) + (f == Cosine ? 64 : 0)) & 255];

    // The rest in radians: r + rest
    const float turn = top - (nearest - 49152), sum = turn + mid;
    const float high = bitCast<float>(bitCast<int32_t>(sum) & ~0xFFF), tail = sum - high;
    const float u = 6.28320312f * high;
    const float v = (6.28320312f * tail + -1.78178198e-05f * high) +
                    (6.28318548f * ((mid + (turn - sum)) + low) + -1.78178198e-05f * tail);
    const float r = u + v, rest = (u - r) + v;

    // sin(angle + r + rest), the leading terms with their rounding errors
    const float z = r * r, t1 = r * a.cosPower, t2 = a.cosRest * r, sum1 = a.sin + t1, sum2 = t2 + sum1;
    const float errors = ((sum1 - sum2) + t2) + ((a.sin - sum1) + t1);
    const float slope = (a.cosRest + a.cosPower) - r * a.sin;
    const float sine = ((0.00833329186f * z + -0.166666672f) * z) * r * slope + errors;
    const float cosine = ((0.0416664928f * z + -0.5f) * z) * a.sin;
    return sum2 + ((cosine + (rest * slope + a.sinRest)) + sine);
}

// The formulas for ordinary angles. x = n pi + r for the sine and (n - 1/2) pi + r for the cosine: the result is sin r,
// negated for odd n. The sine takes |x| and gets the sign of x at the end, which keeps that of zero.
template <Function f>
struct Reduction {
    F4 x, n;
    I4 negate; // sign bits

    explicit Reduction(F4 signedX)
    {
        const F4 shifter = splat(12582912.0f);
        const I4 sign = I4(signedX) & INT32_MIN;
        x = f == Sine ? flipSign(signedX, sign) : signedX;
        const F4 t = (f == Sine ? x : x + 1.57079637f) * 0.318309873f + shifter;
        n = f == Sine ? t - shifter : (t - shifter) - 0.5f;
        negate = I4(Words<float>(t) << 31);
        if (f == Sine) negate ^= sign;
    }
};

struct Single {
    template <Function f>
    static F4 apply(F4 x)
    {
        const Reduction<f> a(x);
        const F4 r =
            (((a.x - a.n * 3.140625f) - a.n * 0.000967502594f) - a.n * 1.50990672e-07f) - a.n * 5.12668814e-12f;
        const F4 z = r * r;
        const F4 p = horner(z, 2.60578054e-06f, -0.000198096022f, 0.00833306648f, -0.166666597f) * z;
        return flipSign(p * r + r, a.negate);
    }
};

struct Coarse {
    template <Function f>
    static F4 apply(F4 x)
    {
        const Reduction<f> a(x);
        const F4 r = ((a.x - a.n * 3.140625f) - a.n * 0.000967502594f) - a.n * 1.50995803e-07f, z = r * r;
        return flipSign((horner(z, 0.00757660158f, -0.165920496f) * z) * r + r * 0.999885321f, a.negate);
    }
};

// Up to pi/4, the angles that transforms ask for, single precision is enough to be off by less than one unit in the
// last place. Beyond, the reduction and what follows take double precision.
struct Accurate {
    template <Function f>
    static F4 apply(F4 x)
    {
        const I4 beyond = (I4(x) & 0x7FFFFFFF) > 0x3F490FDB;
        if (__builtin_expect(laneMask(beyond) == 0, 1)) return direct<f>(x);
        return beyond ? reduced<f>(x) : direct<f>(x);
    }

    template <Function f>
    static F4 direct(F4 x)
    {
        const F4 z = x * x;
        if (f == Sine) {
            const F4 p = horner(z, -0.00019515218142175314f, 0.008332160292141363f, -0.16666654602281153f);
            return F4(I4((x * z) * p + x) | (I4(x) & INT32_MIN)); // -0 stays -0
        }
        // Twice the cosine, so that 1 - z/2 takes no multiplication; its rounding error is made good.
        const F4 twice = 2 - z, error = (2 - twice) - z;
        const F4 p = horner(z, 4.886616576248075e-05f, -0.0027774631236692536f, 0.08333329134038979f);
        return 0.5f * (twice + (error + (z * z) * p));
    }

    template <Function f>
    static F4 reduced(F4 x)
    {
        const Reduction<f> a(x);
        const auto half = [](__m128 x, __m128 n) {
            const D2 k = _mm_cvtps_pd(n),
                     r = (D2(_mm_cvtps_pd(x)) - k * 3.1415926535846666) - k * 5.1266883031890378e-12;
            const D2 z = r * r;
            const D2 p =
                horner(z, 2.605780638722852e-06, -0.00019809602902257352, 0.0083330662460856901, -0.16666659550427829);
            return _mm_cvtpd_ps((p * z) * r + r);
        };
        const F4 low = half(a.x, a.n), high = half(_mm_movehl_ps(a.x, a.x), _mm_movehl_ps(a.n, a.n));
        return flipSign(F4(_mm_movelh_ps(low, high)), a.negate);
    }
};

template <Function f, class Formula>
struct SinCos {
    using T = float;

    static I4 odd(F4 x) { return (I4(x) & 0x7FFFFFFF) > 0x461C4000; } // beyond 10000, or not a number
    static F4 main(F4 x) { return Formula::template apply<f>(x); }

    static float one(float x, int32_t& error)
    {
        if (x - x == 0) return fromTable<f>(x);
        if (x != x) return x * x;
        error = vmErrDomain;
        return x * 0;
    }
};

} // namespace

extern const VmFuncRecord<Zel32f> vmRecSin_32f = {
    {vmRun<SinCos<Sine, Single>>, vmRun<SinCos<Sine, Accurate>>, vmRun<SinCos<Sine, Coarse>>}, {6.35f, 11.33f, 5.46f}};
extern const VmFuncRecord<Zel32f> vmRecCos_32f = {
    {vmRun<SinCos<Cosine, Single>>, vmRun<SinCos<Cosine, Accurate>>, vmRun<SinCos<Cosine, Coarse>>},
    {7.42f, 11.85f, 6.38f}};

int32_t vmSin_32f(const Zel32f* src, Zel32f* dst, int32_t len) { return vmRecSin_32f.implementation[1](src, dst, len); }
int32_t vmCos_32f(const Zel32f* src, Zel32f* dst, int32_t len) { return vmRecCos_32f.implementation[1](src, dst, len); }

} // namespace zel
