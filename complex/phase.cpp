// Phases, and the change to polar form.
#include "zelsp.h"

#include "complex/angle.h"
#include "complex/parts.h"
#include "frame/memory.h"
#include "frame/scale.h"

namespace zel {

struct Phase32 {
    Float4 operator()(Float4 x, Float4 y) const { return angle(x, y); }
    float operator()(float x, float y) const { return angle(Float4{x}, Float4{y})[0]; }
};

template <class Re, class Im>
static void phase32(Zel32f* dst, size_t n, Re re, Im im)
{
    map(dst, n, Phase32(), re, im);
}
BOTH_FORMS(Phase, 32f, , 32f, phase32)

static Float4 angle16(Int4 x, Int4 y) { return angle(_mm_cvtepi32_ps(__m128i(x)), _mm_cvtepi32_ps(__m128i(y))); }

template <class Re, class Im>
static void phase16(Zel32f* dst, size_t n, Re re, Im im)
{
    const auto op = [](Int4 x, Int4 y) { return Int4(angle16(x, y)); };
    mapQuads(reinterpret_cast<Zel32s*>(dst), n, op, re, im);
}
BOTH_FORMS(Phase, 16s, 32f, 32f, phase16)

// Zeros come out positive, and NaNs too.
static double specialPhase(double x, double y)
{
    const double a = atan2(y, x);
    return a == 0 ? 0 : a != a ? NAN : a;
}

struct Phase64 {
    Double2 operator()(Double2 x, Double2 y) const
    {
        Double2 a = angle(x, y);
        const Double2 finite = x - x + (y - y); // 0, or NaN
        const int special = laneMask(Bits<double>((x == 0) | (finite != 0)));
        if (__builtin_expect(special != 0, 0))
            for (int i = 0; i < 2; ++i)
                if (special >> i & 1) a[i] = specialPhase(x[i], y[i]);
        return a;
    }
    double operator()(double x, double y) const { return (*this)(splat(x), splat(y))[0]; }
};

// Some forms compute groups of four elements by approximations, and what is left exactly: callers see it.
static size_t wholeGroups(size_t n) { return n & ~size_t(3); }

template <class Re, class Im>
static void phase64(Zel64f* dst, size_t n, Re re, Im im)
{
    const size_t most = wholeGroups(n);
    map(dst, most, Phase64(), re, im);
    const auto exact = [](double x, double y) { return x == 0 ? specialPhase(x, y) : atan2(y, x); };
    map(dst + most, n - most, exact, re + most, im + most);
}
BOTH_FORMS(Phase, 64f, , 64f, phase64)

// ---- scaled integers ----

// For strongly negative scale factors, with halves rounded away from zero.
template <class W, class D, class Re, class Im>
static void hugePhase(D* dst, size_t n, int scaleFactor, Re re, Im im)
{
    const W scale = W(powerOfTwo(-std::max(scaleFactor, -64)));
    const auto phase = [=](double x, double y) { return halfAway<D>(W(atan2(y, x)) * scale); };
    map(dst, n, phase, re, im);
}

// op gives the phases of a group, times the scale.
template <class D, class Op, class Re, class Im>
static void phaseGroups(D* dst, size_t n, double scale, Op op, Re re, Im im)
{
    const size_t most = wholeGroups(n);
    mapQuads(dst, most, op, re, im);
    const auto exact = [=](double x, double y) {
        return D(std::clamp(nearbyint(atan2(y, x) * scale), double(std::numeric_limits<D>::min()),
                            double(std::numeric_limits<D>::max())));
    };
    map(dst + most, n - most, exact, re + most, im + most);
}

// With a unit of one radian, the angle is taken to grow evenly from axis to axis.
static Int4 coarsePhase(Int4 re, Int4 im)
{
    const Float4 x = _mm_cvtepi32_ps(__m128i(re)), y = _mm_cvtepi32_ps(__m128i(im));
    const Float4 ax = x < 0 ? -x : x, ay = y < 0 ? -y : y;
    Float4 sum = ax + ay;
    sum = sum == 0 ? splat(1.f) : sum;
    Float4 a = ay / sum * (pi<float> / 2);
    a = x < 0 ? pi<float> - a : a;
    return Int4(_mm_cvtps_epi32(y < 0 ? -a : a));
}

template <class Re, class Im>
static void scaledPhase(Zel16s* dst, size_t n, int scaleFactor, Re re, Im im)
{
    if (scaleFactor > 1) return zeroBytes(dst, n * sizeof *dst);
    if (scaleFactor == 0) return phaseGroups(dst, n, 1, coarsePhase, re, im);
    if (scaleFactor < -28) return hugePhase<float>(dst, n, scaleFactor, re, im);
    const float scale = float(powerOfTwo(-scaleFactor));
    const auto op = [=](Int4 x, Int4 y) { return Int4(_mm_cvtps_epi32(angle16(x, y) * scale)); };
    mapQuads(dst, n, op, re, im);
}
template <class Re, class Im>
static void scaledPhase(Zel32s* dst, size_t n, int scaleFactor, Re re, Im im)
{
    if (scaleFactor > 1) return zeroBytes(dst, n * sizeof *dst);
    if (scaleFactor == 0) return phaseGroups(dst, n, 1, coarsePhase, re, im);
    if (scaleFactor < -20) return hugePhase<double>(dst, n, scaleFactor, re, im);
    const double scale = powerOfTwo(-scaleFactor);
    const auto op = [=](Int4 re, Int4 im) {
        const Double4 x = toDoubles(re), y = toDoubles(im);
        return multiplied<Zel32s>(Double4{angle(x.low, y.low), angle(x.high, y.high)}, scale);
    };
    phaseGroups(dst, n, scale, op, re, im);
}
BOTH_FORMS_SCALED(Phase, 16s, scaledPhase)
COMPLEX_SCALED(Phase, 32s, , 32s, scaledPhase)

// ---- polar form ----

// Both steps run in any case, each with its own checks.
#define CART_TO_POLAR(type)                                                                                            \
    ZelStatus zelsCartToPolar_##type##c(const Zel##type##c* pSrc, Zel##type* pDstMagn, Zel##type* pDstPhase, int len)  \
    {                                                                                                                  \
        const ZelStatus magnitude = zelsMagnitude_##type##c(pSrc, pDstMagn, len);                                      \
        const ZelStatus phase = zelsPhase_##type##c(pSrc, pDstPhase, len);                                             \
        return magnitude ? magnitude : phase;                                                                          \
    }                                                                                                                  \
    ZelStatus zelsCartToPolar_##type(const Zel##type* pSrcRe, const Zel##type* pSrcIm, Zel##type* pDstMagn,            \
                                     Zel##type* pDstPhase, int len)                                                    \
    {                                                                                                                  \
        const ZelStatus magnitude = zelsMagnitude_##type(pSrcRe, pSrcIm, pDstMagn, len);                               \
        const ZelStatus phase = zelsPhase_##type(pSrcRe, pSrcIm, pDstPhase, len);                                      \
        return magnitude ? magnitude : phase;                                                                          \
    }
CART_TO_POLAR(32f)
CART_TO_POLAR(64f)

ZelStatus zelsCartToPolar_16sc_Sfs(const Zel16sc* pSrc, Zel16s* pDstMagn, Zel16s* pDstPhase, int len,
                                   int magnScaleFactor, int phaseScaleFactor)
{
    if (ZelStatus status = zelsMagnitude_16sc_Sfs(pSrc, pDstMagn, len, magnScaleFactor)) return status;
    return zelsPhase_16sc_Sfs(pSrc, pDstPhase, len, phaseScaleFactor);
}

} // namespace zel
