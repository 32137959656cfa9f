// From polar form to real and imaginary parts.
#include "zelsp.h"

#include "complex/angle.h"
#include "complex/parts.h"
#include "frame/forms.h"

namespace zel {

namespace {
// Pi in parts with few bits, so that the products with small integers are exact, and an odd polynomial for the sine.
template <class T>
struct Circle;
template <>
struct Circle<float> {
    // Adding integers, 1.5 * 2^23, to a number below 2^22 rounds it to a whole one, since floats
    // from 2^23 to 2^24 are 1 apart. The whole number then stands in the lowest bits of the sum,
    // and subtracting integers gives it back as a float.
    static constexpr float perPi = 0.31830987f, integers = 0x1.8p23f;
    static constexpr float piParts[] = {3.140625f, 0.0009675026f, 1.5099067e-07f, 5.1159077e-12f, 1.0780605e-14f};
    // Below this, the quotient by pi is at most about 3.18 million, less than 2^22 = 4194304, so
    // the sum with integers stays where floats are 1 apart.
    static constexpr float limit = 1e7f;
    // r plus r^3 times a polynomial in r^2, for r from about -pi/2 to pi/2. The coefficients run
    // from the highest power down to about -1/6, and r is added last, so that a small r keeps its
    // precision.
    static Float4 sine(Float4 r)
    {
        const Float4 s = r * r;
        return horner(s, 2.6300338e-06f, -0.00019820665f, 0.0083332155f, -0.16666666f) * (s * r) + r;
    }
};
template <>
struct Circle<double> {
    static constexpr double perPi = 0.3183098861837907, integers = 0x1.8p52;
    static constexpr double piParts[] = {3.1416015625, -8.908910103855305e-06, -1.0290623181466755e-13,
                                         -1.906325417717564e-22};
    // Here the quotient by pi is below 2^31, so the product of k and the first part of pi, 3217 /
    // 1024, fits the 53 bits of a double exactly.
    static constexpr double limit = 6.7e9;
    static Double2 sine(Double2 r)
    {
        const Double2 s = r * r;
        return horner(s, 1.5480440752568836e-10, -2.5035221562081587e-08, 2.7557084648883274e-06,
                      -0.00019841268277096034, 0.00833333332890696, -0.166666666666295) *
                   (s * r) +
               r;
    }
};
} // namespace

// x - k pi
template <class T, class V>
static V reduced(V x, V k)
{
    // The largest part goes first: it cancels most of x, and the smaller ones correct the little
    // that is left. With pi as a single number, its rounding error times k would stay in the
    // result.
    for (T part : Circle<T>::piParts) x -= k * part;
    return x;
}

// Both are sines: that of x less k pi, and that of its distance from m pi, a zero of the cosine. Where k is odd, both
// change their sign.
template <class T, class V = Vec<T>>
static void rotate(V& magnToRe, V& phaseToIm)
{
    using C = Circle<T>;
    const V x = phaseToIm;
    const Bits<T> minus = Bits<T>(splat(T(-0.))), sign = Bits<T>(x) & minus;
    // k is the whole number nearest to |x| / pi. For x = 2, q is 0.64 and k is 1, so the sine
    // comes from 2 - pi = -1.14: its sine is -0.909, and the odd k turns that into 0.909.
    const V size = flipSign(x, sign), q = size * C::perPi, shifted = q + C::integers, k = shifted - C::integers;
    // m lies halfway between the whole numbers around q, so 1 comes off where k was rounded up.
    // For x = 2, m is 0.5 and the distance is 2 - pi/2 = 0.43, whose sine 0.416 becomes the cosine
    // -0.416, as k is odd.
    const V m = (k > q ? k - 1 : k) + T(0.5);
    // As integers is even, the lowest bit of the sum is that of k. Moved to the top, it is a mask
    // for the sign.
    const Bits<T> odd = Bits<T>(shifted) << (8 * sizeof(T) - 1);
    // The distance loses its sign because the cosine has the same sign on both sides of k pi, up
    // to the next zeros; the parity of k alone decides it.
    const V distance = V(Bits<T>(reduced<T>(x, flipSign(m, sign))) & ~minus);
    V cosine = flipSign(C::sine(distance), odd), sine = flipSign(C::sine(reduced<T>(x, flipSign(k, sign))), odd);

    // Written as "not less" so that a NaN counts as far too. Such lanes are computed again by the
    // library's functions in doubles, from x, which still holds the original phase.
    const int far = laneMask(Bits<T>(!(size < C::limit)));
    if (__builtin_expect(far != 0, 0))
        for (size_t i = 0; i < lanes<T>; ++i)
            if (far >> i & 1) cosine[i] = T(cos(double(x[i]))), sine[i] = T(sin(double(x[i])));
    // The imaginary part comes first: the next line overwrites the magnitudes that both products
    // need.
    phaseToIm = sine * magnToRe;
    magnToRe = cosine * magnToRe;
}

// As many elements as a vector has lanes, as floating-point numbers, and results back to their type.
static Float4 loadReals(const Zel32f* p) { return loadVec(p); }
static Double2 loadReals(const Zel64f* p) { return loadVec(p); }
static Float4 loadReals(const Zel16s* p) { return toFloats(loadQuad(p)); }
static Double2 loadReals(const Zel32s* p) { return _mm_cvtepi32_pd(loadBytes<8>(p)); }

static void storeComplex(Zel32fc* p, Float4 re, Float4 im)
{
    storeVec(realParts(p), firstPairs(re, im));
    storeVec(realParts(p + 2), lastPairs(re, im));
}
static void storeComplex(Zel64fc* p, Double2 re, Double2 im)
{
    storeVec(realParts(p), firstPairs(re, im));
    storeVec(realParts(p + 1), lastPairs(re, im));
}
static void storeComplex(Zel16sc* p, Float4 re, Float4 im)
{
    storeQuads(realParts(p), toInts(firstPairs(re, im)), toInts(lastPairs(re, im)));
}
static void storeComplex(Zel32sc* p, Double2 re, Double2 im)
{
    // -2^31 times a cosine of -1 is out of range.
    const Double2 most = splat(double(INT32_MAX));
    // -2^31 itself fits, so only the upper end is limited.
    storeVec(realParts(p), firstPairs(toInts(smaller(re, most)), toInts(smaller(im, most))));
}

namespace {
template <class T, class C, class S>
struct PolarToCart {
    T unit; // of the phases, a power of two

    static constexpr size_t step = lanes<T>;
    void block(C* dst, const S* magn, const S* phase) const
    {
        Vec<T> x = loadReals(magn), y = loadReals(phase) * unit;
        rotate<T>(x, y);
        storeComplex(dst, x, y);
    }
    C operator()(S magn, S phase) const
    {
        // A single element takes the same path as a whole block, with zeros in the other lanes, so
        // both ways compute it by the same steps.
        const S magns[step] = {magn}, phases[step] = {phase};
        C z[step];
        block(z, magns, phases);
        return z[0];
    }
};
} // namespace

template <class T, class C, class S>
static ZelStatus polarToCart(const S* magn, const S* phase, int phaseFracBits, C* dst, int len)
{
    if (ZelStatus status = check(len, magn, phase, dst)) return status;
    // At most 15 fractional bits for 16-bit phases and 31 for 32-bit ones. With 13 of them, a
    // phase of 8192 is 1 radian.
    if (phaseFracBits < 0 || phaseFracBits >= int(8 * sizeof(S))) return zelErrSize;
    map(dst, size_t(len), PolarToCart<T, C, S>{T(powerOfTwo(-phaseFracBits))}, magn, phase);
    return zelOk;
}

// With separate parts, a piece of complex elements at a time is taken apart.
template <class C, class T>
static ZelStatus polarToCart(const T* magn, const T* phase, T* re, T* im, int len,
                             ZelStatus (*cplxToReal)(const C*, T*, T*, int))
{
    if (ZelStatus status = check(len, magn, phase, re, im)) return status;
    C z[256];
    for (int i = 0, n; i < len; i += n) {
        // 600 elements go as 256, 256 and 88. Each piece is complete in z before its parts are
        // written, so re and im may be the arrays of magnitudes and phases themselves.
        n = std::min(256, len - i);
        polarToCart<T>(magn + i, phase + i, 0, z, n);
        cplxToReal(z, re + i, im + i, n);
    }
    return zelOk;
}

#define FROM_POLAR(interleaved, split, C, apart)                                                                       \
    ZelStatus interleaved(const Part<C>* pSrcMagn, const Part<C>* pSrcPhase, C* pDst, int len)                         \
    {                                                                                                                  \
        return polarToCart<Part<C>>(pSrcMagn, pSrcPhase, 0, pDst, len);                                                \
    }                                                                                                                  \
    ZelStatus split(const Part<C>* pSrcMagn, const Part<C>* pSrcPhase, Part<C>* pDstRe, Part<C>* pDstIm, int len)      \
    {                                                                                                                  \
        return polarToCart(pSrcMagn, pSrcPhase, pDstRe, pDstIm, len, apart);                                           \
    }
FROM_POLAR(zelsPolarToCart_32fc, zelsPolarToCart_32f, Zel32fc, zelsCplxToReal_32fc)
FROM_POLAR(zelsPolarToCart_64fc, zelsPolarToCart_64f, Zel64fc, zelsCplxToReal_64fc)

ZelStatus zelsPolarToCart_16sc(const Zel16s* pSrcMagn, const Zel16s* pSrcPhase, int phaseFracBits, Zel16sc* pDst,
                               int len)
{
    return polarToCart<float>(pSrcMagn, pSrcPhase, phaseFracBits, pDst, len);
}
ZelStatus zelsPolarToCart_32sc(const Zel32s* pSrcMagn, const Zel32s* pSrcPhase, int phaseFracBits, Zel32sc* pDst,
                               int len)
{
    // Doubles hold every 32-bit integer exactly, which floats with their 24 bits can't; for 16
    // bits floats are enough.
    return polarToCart<double>(pSrcMagn, pSrcPhase, phaseFracBits, pDst, len);
}

ZelStatus zelsPolarToCart_16sc_Sfs(const Zel16s* pSrcMagn, const Zel16s* pSrcPhase, Zel16sc* pDst, int len,
                                   int magnScaleFactor, int phaseScaleFactor)
{
    if (ZelStatus status = check(len, pSrcMagn, pSrcPhase, pDst)) return status;
    // A positive factor divides: 3 gives 1/8, and -2 gives 4. With 31, a 16-bit magnitude is
    // already at most 2^-16, far below half a unit.
    const auto unit = [](int scaleFactor) { return powerOfTwo(-std::clamp(scaleFactor, -31, 31)); };
    const double magnUnit = unit(magnScaleFactor), phaseUnit = unit(phaseScaleFactor);
    const auto rotated = [=](Zel16s magn, Zel16s phase) {
        const double m = magn * magnUnit, x = phase * phaseUnit;
        return Zel16sc{roundedAway<Zel16s>(m * cos(x)), roundedAway<Zel16s>(m * sin(x))};
    };
    map(pDst, size_t(len), rotated, pSrcMagn, pSrcPhase);
    return zelOk;
}

} // namespace zel
