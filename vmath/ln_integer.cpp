// Logarithms of integers.
#include <limits>

#include "frame/forms.h"
#include "simd/quads.h"
#include "vmath/ln.h"
#include "zelsp.h"

namespace zel {
namespace {

// By the first element that isn't positive
template <class T>
ZelStatus warning(const T* src, int len)
{
    int any = 0;
    for (int i = 0; i < len; ++i) any |= load(src + i) <= 0;
    if (!any) return zelOk;
    while (load(src) > 0) ++src;
    return load(src) == 0 ? zelWarnLnZeroArg : zelWarnLnNegArg;
}

// ln x * scale for positive x, off by about a unit in the last place. Other x give numbers below 0.
Float4 singleLn(Int4 x, float scale)
{
    // x = 2^e * m with m next to 1: ln m = 2 atanh s
    const auto bits = Words<float>(toFloats(x)), e = (bits - 0x3F3504F2) & 0xFF800000; // times 2^23
    const Float4 m = Float4(bits - e), s = (m - 1) / (m + 1);
    const Float4 p = horner(s * s, 0.23762456f, 0.28525382f, 0.40000597f, 0.66666663f, 2.0f);
    return toFloats(Int4(e)) * (scale * 0.69314718f * 0x1p-23f) + (s * scale) * p;
}

enum Function { Natural, TenDecimal };

template <Function f, class S, class D>
ZelStatus scaledLn(const S* src, D* dst, int len, int scaleFactor)
{
    const ZelStatus status = warning(src, len);
    const auto forPositive = [](Int4 x, Int4 y) { return x > 0 ? y : Int4{} + INT32_MIN; };
    if (scaleFactor < 0) {
        const float power = float(powerOfTwo(-std::max(scaleFactor, -40)));
        const float scale = f == Natural ? power : power * 4.3429446f;
        const auto op = [=](Int4 x) {
            const Float4 y = _mm_max_ps(singleLn(x, scale), Float4{});
            return forPositive(x, toInts(_mm_min_ps(y, splat(2147483520.0f))));
        };
        mapQuads(dst, size_t(len), op, src);
        return status;
    }
    // Small results, always the nearest integers. Those of 16-bit elements are rounded once, others before they are
    // shifted.
    const int s = std::min(scaleFactor, 16), shift = sizeof(S) == 2 ? 0 : s;
    const double scale = powerOfTwo(shift - s) * (f == Natural ? 1 : 4.342944819032518);
    const auto op = [=](Int4 x) {
        const Float4 y = singleLn(x, float(scale)) + 0.5f;
        Int4 whole = cutToInts(y);
        const Float4 rest = y - toFloats(whole) - 0.5f;
        if (__builtin_expect(laneMask(Bits<float>(rest * rest > 0.2499f)), 0)) { // too close for single precision
            const Double4 d = toDoubles(x);
            whole = cutToInts(Double4{ln(d.low), ln(d.high)} * scale + 0.5);
        }
        return forPositive(x, whole >> shift);
    };
    mapQuads(dst, size_t(len), op, src);
    return status;
}

} // namespace

// clang-format off
UNARY_SCALED(zelsLn_16s_Sfs, zelsLn_16s_ISfs, Zel16s, scaledLn<Natural>)
UNARY_SCALED(zelsLn_32s_Sfs, zelsLn_32s_ISfs, Zel32s, scaledLn<Natural>)
INTO_SCALED(zelsLn_32s16s_Sfs, Zel32s, Zel16s, scaledLn<Natural>)
UNARY_SCALED(zels10Log10_32s_Sfs, zels10Log10_32s_ISfs, Zel32s, scaledLn<TenDecimal>)
// clang-format on

} // namespace zel
