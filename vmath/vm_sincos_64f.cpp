// Sine and cosine of whole arrays, double precision.
#include "vmath/turns.h"
#include "vmath/vm.h"

namespace zel {
namespace {

using D2 = Vec<double>;
using L2 = Vec<int64_t>;

enum Function { Sine, Cosine };

constexpr auto angles = makeAngleTable<double, 512>(0.75);
constexpr double shifter = 6755399441055744; // rounds to an integer

// The sine or cosine of j/512 turns + r + rest, for small r, correctly rounded but for a few arguments in a thousand.
template <Function f>
D2 nearTable(L2 j, D2 r, D2 rest)
{
    const auto entry = [](int64_t j) { return &angles.angle[(j + (f == Cosine ? 128 : 0)) & 511]; };
    const InMemory<int64_t> i(j);
    const TurnEntry<double>*a = entry(i[0]), *b = entry(i[1]);
    const D2 cos0 = loadVec(&a->cosRest), cos1 = loadVec(&b->cosRest);
    const D2 sin0 = loadVec(&a->sin), sin1 = loadVec(&b->sin);
    const D2 cosRest = _mm_unpacklo_pd(cos0, cos1), cosPower = _mm_unpackhi_pd(cos0, cos1);
    const D2 sin = _mm_unpacklo_pd(sin0, sin1), sinRest = _mm_unpackhi_pd(sin0, sin1);

    // The leading terms with their rounding errors, then all the small ones.
    const D2 t1 = cosPower * r, t2 = cosRest * r, sum1 = sin + t1, sum2 = t2 + sum1;
    const D2 errors = ((sum1 - sum2) + t2) + ((sin - sum1) + t1);
    const D2 z = r * r, cos = cosRest + cosPower;
    const D2 sine = (horner(z, 0.008333322932609515, -0.1666666666665455) * z) * r * cos + errors;
    const D2 cosine = (horner(z, -0.0013888875887985619, 0.041666666666651524, -0.5) * z) * sin;
    return sum2 + ((cosine + sine) + (rest * (cos - r * sin) + sinRest));
}

// For any finite x: its fraction of a turn to 128 bits, from which the nearest angle of the table is taken off.
template <Function f>
double fromFraction(double x)
{
    const int64_t bits = bitCast<int64_t>(x), sign = bits & INT64_MIN, hidden = int64_t(1) << 52;
    uint32_t F[6];
    turnFraction<6>((bits & (hidden - 1)) | hidden, int(bits >> 52 & 0x7FF) - 1075, F);
    const uint64_t F1 = uint64_t(F[5]) << 32 | F[4], F2 = uint64_t(F[3]) << 32 | F[2];

    // The fraction as a sum of doubles with the sign of x, its digits set into the fractions of powers of two.
    const auto digits = [=](double power, uint64_t d) {
        const int64_t base = sign | bitCast<int64_t>(power);
        return bitCast<double>(base | int64_t(d)) - bitCast<double>(base);
    };
    const double top = bitCast<double>(sign | bitCast<int64_t>(1.0) | int64_t(F1 >> 12)); // 1 too large: a whole turn
    const double mid = digits(0x1p-52, (F1 & 0xFFF) << 40 | F2 >> 24), low = digits(0x1p-104, F2 & 0xFFFFFF);
    const double nearest = top + 13194139533312; // a multiple of 1/512

    // The rest in radians
    const double turn = top - (nearest - 13194139533312), sum = turn + mid, c = ((turn - sum) + mid) + low;
    const double high = bitCast<double>(bitCast<int64_t>(sum) & -0x8000000), tail = sum - high;
    const double a = 6.283185303211212 * high;
    const double b = (6.283185307179586 * c + 3.968374318722162e-09 * tail) +
                     (6.283185303211212 * tail + 3.968374318722162e-09 * high);
    const double r = a + b;
    return nearTable<f>(splat(bitCast<int64_t>(nearest)), splat(r), splat((a - r) + b))[0];
}

struct ByTable {
    template <Function f>
    static L2 odd(D2 x)
    {
        return L2((Vec<int32_t>(x) & INT32_MAX) > 0x40EFFFFF); // from 65536 on, by the upper halves
    }

    template <Function f>
    static D2 apply(D2 x)
    {
        const D2 t = x * 81.48733086305042 + shifter, n = t - shifter, second = n * 4.747734770549973e-13;
        const D2 u = x - n * 0.012271846302610356, r = u - second;
        return nearTable<f>(L2(t), r, ((u - r) - second) - n * 1.5798955068718364e-23);
    }
};

// x = n pi + r for the sine and (n - 1/2) pi + r for the cosine: the result is sin r, negated for odd n.
template <bool Coarse>
struct ByPolynomial {
    template <Function f>
    static D2 shifted(D2 x)
    {
        return f == Sine ? x : x + 1.5707963267948966;
    }

    template <Function f>
    static L2 odd(D2 x)
    {
        return ~L2(absolute(shifted<f>(x)) <= (f == Sine ? 16777216 : 8388608));
    }

    template <Function f>
    static D2 apply(D2 x)
    {
        const D2 t = shifted<f>(x) * 0.3183098861837907 + shifter, n = f == Sine ? t - shifter : (t - shifter) - 0.5;
        D2 r = (x - n * 3.141592502593994) - n * 1.5099578831723193e-07;
        r = Coarse ? r - n * 1.0780605716316238e-14 : (r - n * 1.078060505991553e-14) - n * 6.564007085747001e-22;
        const D2 z = r * r;
        D2 p;
        if (Coarse)
            p = horner(z, 2.605780638722852e-06, -0.00019809602902257352, 0.00833306624608569, -0.1666665955042783);
        else if (f == Sine)
            p = horner(z, -7.373344533110665e-13, 1.6048095404959637e-10, -2.505188027386288e-08,
                       2.7557316600552628e-06, -0.00019841269825056256, 0.008333333333285542, -0.16666666666666186);
        else
            p = horner(z, -7.37280909726507e-13, 1.6048055576979365e-10, -2.505187912674299e-08, 2.755731658449074e-06,
                       -0.00019841269824944237, 0.00833333333328519, -0.16666666666666183);
        return flipSign((p * z) * r + r, L2(Words<double>(t) << 63));
    }
};

template <Function f, class Formula>
struct SinCos {
    using T = double;

    static L2 odd(D2 x) { return Formula::template odd<f>(x); }

    // The sine takes |x| and gets the sign of x at the end, which keeps that of zero.
    static D2 main(D2 x)
    {
        const L2 sign = f == Sine ? L2(x) & INT64_MIN : L2{};
        return flipSign(Formula::template apply<f>(flipSign(x, sign)), sign);
    }

    static double one(double x, int32_t& error)
    {
        if (x - x == 0) return fromFraction<f>(x);
        if (x != x) return x * x;
        error = vmErrDomain;
        return x * 0;
    }
};

} // namespace

extern const VmFuncRecord<Zel64f> vmRecSin_64f = {
    {vmRun<SinCos<Sine, ByPolynomial<false>>>, vmRun<SinCos<Sine, ByTable>>, vmRun<SinCos<Sine, ByPolynomial<true>>>},
    {15.71f, 22.62f, 12.21f}};
extern const VmFuncRecord<Zel64f> vmRecCos_64f = {{vmRun<SinCos<Cosine, ByPolynomial<false>>>,
                                                   vmRun<SinCos<Cosine, ByTable>>,
                                                   vmRun<SinCos<Cosine, ByPolynomial<true>>>},
                                                  {16.29f, 23.92f, 12.65f}};

int32_t vmSin_64f(const Zel64f* src, Zel64f* dst, int32_t len) { return vmRecSin_64f.implementation[1](src, dst, len); }
int32_t vmCos_64f(const Zel64f* src, Zel64f* dst, int32_t len) { return vmRecCos_64f.implementation[1](src, dst, len); }

} // namespace zel
