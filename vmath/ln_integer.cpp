// Logarithms of integers.
#include <limits>

#include "frame/quads.h"
#include "vmath/forms.h"
#include "vmath/ln.h"
#include "zelsp.h"

namespace zel {
namespace {

// By the first element that isn't positive
template <class T>
ZelStatus warning(const T* src, int len)
{
    T least = 1;
    for (int i = 0; i < len; ++i) least = std::min(least, load(src + i));
    if (least == 1) return zelOk;
    while (load(src) > 0) ++src;
    return load(src) == 0 ? zelWarnLnZeroArg : zelWarnLnNegArg;
}

// ln x * scale, in single precision
struct Fractions {
    float scale;

    Int4 operator()(Int4 x) const
    {
        // f = 2^e * m with m next to 1: ln m = 2 atanh s
        const Int4 fromRoot = Int4(Words<float>(_mm_cvtepi32_ps(__m128i(x))) - 0x3F3504F2);
        const Float4 e = _mm_cvtepi32_ps(__m128i(fromRoot >> 23)), m = Float4((fromRoot & 0x7FFFFF) + 0x3F3504F2);
        const Float4 s = (m - 1) / (m + 1);
        const Float4 p = horner(s * s, 0.23762456f, 0.28525382f, 0.40000597f, 0.66666663f, 2.0f);
        const Float4 y = e * (scale * 0.69314718f) + (s * scale) * p;
        const Int4 whole = Int4(_mm_cvtps_epi32(_mm_min_ps(y, splat(2147483520.0f))));
        return x > 0 ? whole : Int4{} + INT32_MIN;
    }
};

struct LnTimes {
    double scale;
    Double2 operator()(Double2 x) const { return ln(x) * scale; }
    double operator()(double x) const { return (*this)(splat(x))[0]; }
};

enum Function { Natural, TenDecimal };

template <Function f, class S, class D>
ZelStatus scaledLn(const S* src, D* dst, int len, int scaleFactor)
{
    const ZelStatus status = warning(src, len);
    if (scaleFactor < 0) {
        const float scale = float(powerOfTwo(std::min(-std::max(scaleFactor, -40), 40)));
        mapQuads(dst, size_t(len), Fractions{f == Natural ? scale : scale * 4.3429446f}, src);
        return status;
    }
    // Small results, which double precision rounds right. Those of 16-bit elements are rounded once, others to an
    // integer before they are shifted.
    const int s = std::min(scaleFactor, 16), shift = sizeof(S) == 2 ? 0 : s;
    const LnTimes op = {powerOfTwo(shift - s) * (f == Natural ? 1 : 4.342944819032518)};
    double x[piece];
    for (int i = 0; i < len; i += piece) {
        const int n = std::min(len - i, piece);
        convert(src + i, x, n);
        map(x, size_t(n), op, x);
        const auto rounded = [=](double y, S x) {
            return x < 1 ? std::numeric_limits<D>::min() : D(int(y + 0.5) >> shift);
        };
        map(dst + i, size_t(n), rounded, x, src + i);
    }
    return status;
}

} // namespace

// clang-format off
UNARY_SCALED(Ln, 16s, scaledLn<Natural>)
UNARY_SCALED(Ln, 32s, scaledLn<Natural>)
INTO_SCALED(Ln_32s16s, 32s, 16s, scaledLn<Natural>)
UNARY_SCALED(10Log10, 32s, scaledLn<TenDecimal>)
// clang-format on

} // namespace zel
