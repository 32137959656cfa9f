// Magnitudes and power.
#include "zelsp.h"

#include <math.h>

#include "complex/parts.h"
#include "frame/forms.h"
#include "simd/scale.h"

namespace zel {

// Squares and adds the two parts of complex numbers, and for magnitudes takes the root. Overloads
// of root() let one generic operation serve single numbers and vectors. The layout macros check
// the arguments and pass the parts as two sources, whether they lie in one array or in two. Parts
// of 16 bits are joined to pairs again for power16(), while scaled results of wider parts are
// computed in double precision.
static float root(float x) { return sqrtf(x); }
static double root(double x) { return sqrt(x); }
static Float4 root(Float4 x) { return _mm_sqrt_ps(x); }
static Double2 root(Double2 x) { return _mm_sqrt_pd(x); }
static Double4 root(Double4 x) { return {root(x.low), root(x.high)}; }

static constexpr auto power = [](auto re, auto im) { return re * re + im * im; };

// 16-bit parts are squared and added in one step, both in one lane. The largest result is 2^31, which a signed lane
// can't hold: it looks like -2^31.
static Int4 power16(Int4 both) { return Int4(_mm_madd_epi16(__m128i(both), __m128i(both))); }
// Only two parts of -32768 give the sum 2^31, which arrives here as -2^31. Clearing the sign after
// the conversion makes it 2147483648, and no other sum is negative.
static Float4 floatPower16(Int4 both) { return _mm_andnot_ps(_mm_set1_ps(-0.f), toFloats(power16(both))); }

template <class D, class Re, class Im>
static void magnitude(D* dst, size_t n, Re re, Im im)
{
    const auto op = [](auto x, auto y) { return root(power(x, y)); };
    map(dst, n, op, re, im);
}
template <class Re, class Im>
static void magnitude16(Zel32f* dst, size_t n, Re re, Im im)
{
    // The results are floats, but mapQuads() is given integers here: the casts keep the bits and
    // convert nothing.
    const auto op = [](Int4 both) { return Int4(root(floatPower16(both))); };
    mapQuads(reinterpret_cast<Zel32s*>(dst), n, op, join(re, im));
}
template <class D, class Re, class Im>
static void scaledMagnitude(D* dst, size_t n, int scaleFactor, Re re, Im im)
{
    const auto op = [](Double4 x, Double4 y) { return root(power(x, y)); };
    mapScaled<double>(dst, n, scaleFactor, op, re, im);
}
BOTH_LAYOUTS(zelsMagnitude_32fc, zelsMagnitude_32f, Zel32fc, Zel32f, magnitude)
BOTH_LAYOUTS(zelsMagnitude_64fc, zelsMagnitude_64f, Zel64fc, Zel64f, magnitude)
BOTH_LAYOUTS(zelsMagnitude_16sc32f, zelsMagnitude_16s32f, Zel16sc, Zel32f, magnitude16)
BOTH_LAYOUTS_SCALED(zelsMagnitude_16sc_Sfs, zelsMagnitude_16s_Sfs, Zel16sc, scaledMagnitude)
INTERLEAVED_SCALED(zelsMagnitude_32sc_Sfs, Zel32sc, scaledMagnitude)

template <class D, class Re, class Im>
static void powerSpectrum(D* dst, size_t n, Re re, Im im)
{
    map(dst, n, power, re, im);
}
template <class Re, class Im>
static void powerSpectrum16(Zel32f* dst, size_t n, Re re, Im im)
{
    const auto op = [](Int4 both) { return Int4(floatPower16(both)); };
    mapQuads(reinterpret_cast<Zel32s*>(dst), n, op, join(re, im));
}
BOTH_LAYOUTS(zelsPowerSpectr_32fc, zelsPowerSpectr_32f, Zel32fc, Zel32f, powerSpectrum)
BOTH_LAYOUTS(zelsPowerSpectr_64fc, zelsPowerSpectr_64f, Zel64fc, Zel64f, powerSpectrum)
BOTH_LAYOUTS(zelsPowerSpectr_16sc32f, zelsPowerSpectr_16s32f, Zel16sc, Zel32f, powerSpectrum16)

ZelStatus zelsMagSquared_32fc64f(const Zel32fc* pSrc, Zel64f* pDst, int len)
{
    if (ZelStatus status = check(len, pSrc, pDst)) return status;
    // Widened before squaring: the square of a 24-bit significand fits the 53 bits of a double,
    // and the largest float squared, about 1.2e77, is far from overflow.
    const auto op = [](Zel32fc z) { return power(double(z.re), double(z.im)); };
    map(pDst, size_t(len), op, pSrc);
    return zelOk;
}

// Unlike other scaled results, those of the next two are rounded down.
template <class Re, class Im>
static void scaledPower16(Zel16s* dst, size_t n, int scaleFactor, Re re, Im im)
{
    const __m128i down = _mm_cvtsi32_si128(std::max(scaleFactor, 0)); // 32 and more give 0
    const auto shifted = [=](Int4 both) {
        // A logical shift, so the pattern of 2^31 counts as positive: shifted by 1 it gives 2^30.
        // The bits shifted out are dropped, so 7 becomes 3.
        const Int4 p = Int4(_mm_srl_epi32(__m128i(power16(both)), down));
        // Only an unshifted 2^31 still has its top bit set here. Then p >> 31 is -1 and the
        // exclusive or flips all bits; for other values it is 0 and changes nothing.
        return p ^ p >> 31; // 2^31 becomes 2^31 - 1
    };
    if (scaleFactor >= 0)
        mapQuads(dst, n, shifted, join(re, im));
    else
        mapQuads(
            dst, n, [=](Int4 both) { return shiftedUp<Zel16s>(shifted(both), scaleFactor); }, join(re, im));
}
BOTH_LAYOUTS_SCALED(zelsPowerSpectr_16sc_Sfs, zelsPowerSpectr_16s_Sfs, Zel16sc, scaledPower16)

template <class Re, class Im>
static void scaledSquare(Zel32s* dst, size_t n, int scaleFactor, Re re, Im im)
{
    // The limits change no result. The largest sum is 2^63, which 2^-64 turns into 0.5, cut to 0;
    // at the other end, a sum of 1 becomes 2^64, far above the range.
    const double factor = powerOfTwo(-std::clamp(scaleFactor, -64, 64));
    const auto op = [=](Int4 x, Int4 y) {
        return cutToInts(limited<Zel32s>(power(toDoubles(x), toDoubles(y)) * factor));
    };
    mapQuads(dst, n, op, re, im);
}
INTERLEAVED_SCALED(zelsMagSquared_32sc32s_Sfs, Zel32sc, scaledSquare)

} // namespace zel
