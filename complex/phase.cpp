// Phases, and the change to polar form.
#include "zelsp.h"

#include "complex/angle.h"
#include "complex/parts.h"
#include "frame/memory.h"
#include "simd/scale.h"

namespace zel {

namespace {
// Computes the angle of complex numbers as floats, doubles or scaled integers, and combines it
// with the magnitude for polar form. Vectors go through the approximation angle(), while atan2()
// serves remainders and special cases. In most forms wholeGroups() sets the border between the
// two: the groups are done first, then rest() goes on from there. Phase32 differs, as it puts even
// a single number into a vector, so all its results come from the same approximation.
struct Phase32 {
    Float4 operator()(Float4 x, Float4 y) const { return angle(x, y); }
    float operator()(float x, float y) const { return angle(Float4{x}, Float4{y})[0]; }
};
} // namespace

template <class Re, class Im>
static void phase32(Zel32f* dst, size_t n, Re re, Im im)
{
    map(dst, n, Phase32(), re, im);
}
BOTH_LAYOUTS(zelsPhase_32fc, zelsPhase_32f, Zel32fc, Zel32f, phase32)

// The other forms compute groups of four elements by approximations, and what is left exactly: callers see it.
static size_t wholeGroups(size_t n) { return n & ~size_t(3); }
// Starts where the groups ended: with 10 elements, the groups cover 8 and this does the last 2.
// Here re and im may be pointers or OnePart, both of which can be advanced by adding.
template <class D, class Exact, class Re, class Im>
static void rest(D* dst, size_t n, Exact exact, Re re, Im im)
{
    const size_t done = wholeGroups(n);
    map(dst + done, n - done, exact, re + done, im + done);
}

static Float4 angle16(Int4 x, Int4 y) { return angle(toFloats(x), toFloats(y)); }

template <class Re, class Im>
static void phase16(Zel32f* dst, size_t n, Re re, Im im)
{
    const auto op = [](Int4 x, Int4 y) { return Int4(angle16(x, y)); };
    mapQuads(reinterpret_cast<Zel32s*>(dst), wholeGroups(n), op, re, im);
    // Computed in double precision and rounded to float once, at the end.
    const auto exact = [](double x, double y) { return float(atan2(y, x)); };
    rest(dst, n, exact, re, im);
}
BOTH_LAYOUTS(zelsPhase_16sc32f, zelsPhase_16s32f, Zel16sc, Zel32f, phase16)

// Zeros come out positive, and NaNs too.
static double specialPhase(double x, double y)
{
    // The sign of a zero is dropped: atan2(-1, infinity) is -0 and comes back as 0. A NaN is the
    // one value that differs from itself.
    const double a = atan2(y, x);
    return a == 0 ? 0 : a != a ? NAN : a;
}

namespace {
// Takes the approximation for both lanes, then replaces those it doesn't cover. With x = -0 and y
// = 0, angle() gives 0 because -0 isn't below 0, whereas atan2() gives pi.
struct Phase64 {
    Double2 operator()(Double2 x, Double2 y) const
    {
        Double2 a = angle(x, y);
        // x - x is 0 for a finite number and NaN for an infinity or a NaN, and the sum carries a
        // NaN from either part. NaN != 0 holds, so the comparison below catches it.
        const Double2 finite = x - x + (y - y); // 0, or NaN
        const int special = laneMask(Bits<double>((x == 0) | (finite != 0)));
        if (__builtin_expect(special != 0, 0))
            for (int i = 0; i < 2; ++i)
                if (special >> i & 1) a[i] = specialPhase(x[i], y[i]);
        return a;
    }
    double operator()(double x, double y) const { return (*this)(splat(x), splat(y))[0]; }
};
} // namespace

template <class Re, class Im>
static void phase64(Zel64f* dst, size_t n, Re re, Im im)
{
    map(dst, wholeGroups(n), Phase64(), re, im);
    // x == 0 goes through specialPhase() here as well, so that zeros on this axis come out as they
    // do in the groups.
    const auto exact = [](double x, double y) { return x == 0 ? specialPhase(x, y) : atan2(y, x); };
    rest(dst, n, exact, re, im);
}
BOTH_LAYOUTS(zelsPhase_64fc, zelsPhase_64f, Zel64fc, Zel64f, phase64)

// ---- scaled integers: rounded to the nearest, halves away from zero where scale factors are strongly negative ----

// op gives the phases of a group, times the scale.
template <class D, class Op, class Re, class Im>
static void phaseGroups(D* dst, size_t n, double scale, Op op, Re re, Im im)
{
    // op already has the scale in it; the parameter scale reaches only the remainder, so both have
    // to stand for the same factor.
    mapQuads(dst, wholeGroups(n), op, re, im);
    // Limited before the conversion, which is undefined for a double outside the range of D. For
    // 16 bits, pi * 2^13 is 25736 and fits, while pi * 2^14 is 51472 and becomes 32767.
    const auto exact = [=](double x, double y) {
        return D(std::clamp(nearbyint(atan2(y, x) * scale), double(std::numeric_limits<D>::min()),
                            double(std::numeric_limits<D>::max())));
    };
    rest(dst, n, exact, re, im);
}

// With a unit of one radian, the angle is taken to grow evenly from axis to axis.
static Int4 coarsePhase(Int4 re, Int4 im)
{
    // Takes the share of |y| in |x| + |y| as the share of a right angle, then mirrors it into the
    // other quadrants. For (2, 1) this is 1/3 of pi / 2, or 0.52, which rounds to 1, though the
    // true angle is 0.46.
    const Float4 x = toFloats(re), y = toFloats(im);
    const Float4 ax = x < 0 ? -x : x, ay = y < 0 ? -y : y;
    Float4 sum = ax + ay;
    // Only (0, 0) has the sum 0; dividing by 1 instead gives it the phase 0 rather than NaN.
    sum = sum == 0 ? splat(1.f) : sum;
    Float4 a = ay / sum * (pi<float> / 2);
    a = x < 0 ? pi<float> - a : a;
    return toInts(y < 0 ? -a : a);
}

template <class Re, class Im>
static void scaledPhase(Zel16s* dst, size_t n, int scaleFactor, Re re, Im im)
{
    if (scaleFactor > 1) return zeroBytes(dst, n * sizeof *dst);
    if (scaleFactor == 0) return phaseGroups(dst, n, 1, coarsePhase, re, im);
    // Below -30 nothing would change: the smallest phase other than 0 is about 1 / 32767, which
    // 2^30 already takes to 32769, past the range of the result.
    const float scale = float(powerOfTwo(-std::max(scaleFactor, -30)));
    const auto nearest = [=](Int4 x, Int4 y) { return toInts(angle16(x, y) * scale); };
    // Limited while still a float, because pi * 2^30 is about 3.4e9 and doesn't fit a lane of 32
    // bits. Up to pi * 2^28, about 8.4e8, it does, and nearest converts directly.
    const auto halvesAway = [=](Int4 x, Int4 y) { return cutToInts(limited<Zel16s>(plusHalf(angle16(x, y) * scale))); };
    scaleFactor < -28 ? mapQuads(dst, n, halvesAway, re, im) : mapQuads(dst, n, nearest, re, im);
}
template <class Re, class Im>
static void scaledPhase(Zel32s* dst, size_t n, int scaleFactor, Re re, Im im)
{
    if (scaleFactor > 1) return zeroBytes(dst, n * sizeof *dst);
    if (scaleFactor == 0) return phaseGroups(dst, n, 1, coarsePhase, re, im);
    // The same reasoning with 32-bit parts: the smallest phase is about 2^-31, and 2^64 takes it
    // to 2^33, beyond the range.
    const double scale = powerOfTwo(-std::max(scaleFactor, -64));
    const auto halvesAway = [=](double x, double y) { return roundedAway<Zel32s>(atan2(y, x) * scale); };
    // Here each element goes through atan2(), with no border between groups and remainder.
    if (scaleFactor < -20) return map(dst, n, halvesAway, re, im);
    // angle() gets two doubles at a time, so the halves of the four lanes are computed separately
    // and scaled together.
    const auto op = [=](Int4 re, Int4 im) {
        const Double4 x = toDoubles(re), y = toDoubles(im);
        return multiplied<Zel32s>(Double4{angle(x.low, y.low), angle(x.high, y.high)}, scale);
    };
    phaseGroups(dst, n, scale, op, re, im);
}
BOTH_LAYOUTS_SCALED(zelsPhase_16sc_Sfs, zelsPhase_16s_Sfs, Zel16sc, scaledPhase)
INTERLEAVED_SCALED(zelsPhase_32sc_Sfs, Zel32sc, scaledPhase)

// ---- polar form ----

// Both steps run in any case, each with its own checks.
#define TO_POLAR(name, C, magnitudeOf, phaseOf)                                                                        \
    ZelStatus name(const C* pSrc, Part<C>* pDstMagn, Part<C>* pDstPhase, int len)                                      \
    {                                                                                                                  \
        const ZelStatus magnitude = magnitudeOf(pSrc, pDstMagn, len), phase = phaseOf(pSrc, pDstPhase, len);           \
        return magnitude ? magnitude : phase;                                                                          \
    }
#define SPLIT_TO_POLAR(name, T, magnitudeOf, phaseOf)                                                                  \
    ZelStatus name(const T* pSrcRe, const T* pSrcIm, T* pDstMagn, T* pDstPhase, int len)                               \
    {                                                                                                                  \
        const ZelStatus magnitude = magnitudeOf(pSrcRe, pSrcIm, pDstMagn, len);                                        \
        const ZelStatus phase = phaseOf(pSrcRe, pSrcIm, pDstPhase, len);                                               \
        return magnitude ? magnitude : phase;                                                                          \
    }
TO_POLAR(zelsCartToPolar_32fc, Zel32fc, zelsMagnitude_32fc, zelsPhase_32fc)
TO_POLAR(zelsCartToPolar_64fc, Zel64fc, zelsMagnitude_64fc, zelsPhase_64fc)
SPLIT_TO_POLAR(zelsCartToPolar_32f, Zel32f, zelsMagnitude_32f, zelsPhase_32f)
SPLIT_TO_POLAR(zelsCartToPolar_64f, Zel64f, zelsMagnitude_64f, zelsPhase_64f)

ZelStatus zelsCartToPolar_16sc_Sfs(const Zel16sc* pSrc, Zel16s* pDstMagn, Zel16s* pDstPhase, int len,
                                   int magnScaleFactor, int phaseScaleFactor)
{
    // A failure here ends the call before any phase is written. The phases are read from pSrc
    // after the magnitudes are stored, so pDstMagn must not overlap it.
    if (ZelStatus status = zelsMagnitude_16sc_Sfs(pSrc, pDstMagn, len, magnScaleFactor)) return status;
    return zelsPhase_16sc_Sfs(pSrc, pDstPhase, len, phaseScaleFactor);
}

} // namespace zel
