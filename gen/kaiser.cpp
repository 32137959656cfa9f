// The Kaiser window: I0(alpha * sqrt(n * (len - 1 - n))) / I0(beta), with beta = |alpha| * (len - 1) / 2.
#include "gen/weigh.h"
#include "zelsp/window.h"

namespace zel {
namespace {

using namespace gen;

// Two approximations of the Bessel function I0. Below `split` each is the polynomial small(), from there on
// e^x / sqrt(x) * large(split / x). x is a vector of precision R.

// Abramowitz and Stegun, 9.8.1 and 9.8.2
struct CoarseBessel {
    static constexpr double split = 3.75;

    template <class R>
    static Vec<R> small(Vec<R> x)
    {
        const Vec<R> t = x * R(1 / split);
        return horner(t * t, R(0.0045813), R(0.0360768), 0.2659732, 1.2067492, 3.0899424, 3.5156229, 1);
    }
    template <class R>
    static Vec<R> large(Vec<R> u)
    {
        return horner(u, R(0.00392377), R(-0.01647633), 0.02635537, -0.02057706, 0.00916281, -0.00157565, 0.00225319,
                      0.01328592, 0.39894228);
    }
};

struct FineBessel {
    static constexpr double split = 4;

    template <class R>
    static Vec<R> small(Vec<R> x)
    {
        const Vec<R> t = x * 0.25;
        return horner(t * t, 0.0008267816, 0.0075942968, 0.0713758187, 0.4443189384, 1.777809969, 3.9999959541,
                      4.0000001935, 0.9999999985);
    }
    template <class R>
    static Vec<R> large(Vec<R> u)
    {
        return horner(u, 0.0051246015, -0.0366694767, 0.1113315511, -0.1867783276, 0.1895476618, -0.1209940805,
                      0.0495811118, -0.0128314822, 0.0022585672, 0.00026, 0.0017623668, 0.0124667783, 0.3989422809);
    }
};

// e^x / sqrt(x) for positive x, as long as e^x is finite. x = k ln 2 + r, and e^r is Pade's quotient
// (even + odd) / (even - odd), whose division serves the root as well. The library's exponentials take whole arrays,
// which would cost a buffer, a further pass and a further division.
Float4 growth(Float4 x)
{
    const Int4 k = cutToInts(x * 1.442695f + 0.5f);
    const Float4 r = (x - toFloats(k) * 0.693359375f) + toFloats(k) * 2.1219444e-4f;
    const Float4 even = horner(r * r, 12.0f, 120.0f), odd = (r * r + 60) * r;
    return (even + odd) / ((even - odd) * squareRoot(x)) * Float4((UInt4(k) + 127) << 23);
}
Double2 growth(Double2 x)
{
    const Int4 k = cutToInts(x * 1.4426950408889634 + 0.5);
    const Double2 r = (x - toDoubles(k).low * 0.693145751953125) - toDoubles(k).low * 1.4286068203094173e-6;
    const Double2 even = horner(r * r, 1.0, 840.0, 75600, 665280), odd = horner(r * r, 42.0, 10080.0, 332640) * r;
    const Double2 power = Double2(firstPairs(UInt4{}, (UInt4(k) + 1023) << 20));
    return (even + odd) / ((even - odd) * squareRoot(x)) * power;
}

template <class Bessel, class R>
inline Vec<R> besselI0(Vec<R> x)
{
    const Vec<R> split = splat(R(Bessel::split));
    const auto large = [=](Vec<R> x) { return growth(x) * Bessel::template large<R>(split / x); };
    const Bits<R> isSmall = Bits<R>(x < split);
    if (laneMask(isSmall) == 0) return large(x);
    if (laneMask(~isSmall) == 0) return Bessel::template small<R>(x);
    return isSmall ? Bessel::template small<R>(x) : large(isSmall ? split : x);
}

template <class R>
class KaiserWeights {
public:
    KaiserWeights(int len, double alpha, double beta)
        : last(len - 1), alpha(R(fabs(alpha))), scale(R(1 / besselI0<Bessel, double>(splat(beta))[0]))
    {
    }

    Four<R> next()
    {
        const Int4 front = index, back = last - index;
        index += 4;
        if constexpr (std::is_same_v<R, float>) {
            // Next to the centre of a steep window, rounding errors could lift a weight above 1.
            return smaller(splat(1.0f), weights(toFloats(front) * toFloats(back)));
        } else {
            const Double4 product = toDoubles(front) * toDoubles(back);
            return {weights(product.low), weights(product.high)};
        }
    }

    Rest rest(int count)
    {
        index &= Int4{0, 1, 2, 3} < count; // the other lanes might lie behind the end of a short vector
        return restOf(next());
    }

private:
    using Bessel = std::conditional_t<std::is_same_v<R, float>, CoarseBessel, FineBessel>;

    // One copy serves all types of elements; beside its work, the call costs little.
    __attribute__((noinline)) Vec<R> weights(Vec<R> product) const
    {
        return besselI0<Bessel, R>(alpha * squareRoot(product)) * scale;
    }

    Int4 index = {0, 1, 2, 3};
    int last;
    R alpha, scale;
};

// Alpha is a float or a double. The window's beta is formed in that precision, but the limit holds for the exact one.
template <class T, class Alpha>
ZelStatus kaiser(const T* src, T* dst, int len, Alpha alpha)
{
    constexpr double limit = std::is_same_v<Part<T>, Zel32f> ? 38 : 308;
    if (fabs(double(alpha)) * (len - 1) * 0.5 > limit) return zelErrKaiserAlpha;
    if (len == 1) return keep(src, dst, 1);
    const double beta = fabs(double(Alpha(len - 1) * alpha)) * 0.5;
    if constexpr (std::is_integral_v<Part<T>>) {
        constexpr double largestForFloats = 88; // e^beta overflows soon after
        if (beta > largestForFloats) return weigh(src, dst, len, KaiserWeights<double>(len, alpha, beta));
    }
    return weigh(src, dst, len, KaiserWeights<Precision<T>>(len, alpha, beta));
}

template <class T>
ZelStatus kaiserQ15(const T* src, T* dst, int len, Zel32s alphaQ15)
{
    return kaiser(src, dst, len, fromQ15(alphaQ15));
}

} // namespace

UNARY_WITH(zelsWinKaiser_16s, zelsWinKaiser_16s_I, Zel16s, Zel32f, kaiser)
UNARY_WITH(zelsWinKaiser_16sc, zelsWinKaiser_16sc_I, Zel16sc, Zel32f, kaiser)
UNARY_WITH(zelsWinKaiser_32f, zelsWinKaiser_32f_I, Zel32f, Zel32f, kaiser)
UNARY_WITH(zelsWinKaiser_32fc, zelsWinKaiser_32fc_I, Zel32fc, Zel32f, kaiser)
UNARY_WITH(zelsWinKaiser_64f, zelsWinKaiser_64f_I, Zel64f, Zel64f, kaiser)
UNARY_WITH(zelsWinKaiser_64fc, zelsWinKaiser_64fc_I, Zel64fc, Zel64f, kaiser)
UNARY_WITH(zelsWinKaiserQ15_16s, zelsWinKaiserQ15_16s_I, Zel16s, Zel32s, kaiserQ15)
UNARY_WITH(zelsWinKaiserQ15_16sc, zelsWinKaiserQ15_16sc_I, Zel16sc, Zel32s, kaiserQ15)

} // namespace zel
