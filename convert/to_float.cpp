// Wider integers, integers to floating point, and between the floating-point types.
#include "convert/convert.h"

#include "convert/blocks.h"

namespace zel {

// What the compiler vectorises well as it stands.
template <class S, class D, class Op>
static ZelStatus convertPlain(const S* src, D* dst, int len, const Op& op)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    map(dst, size_t(len), op, src);
    return zelOk;
}

#define CONVERT(name, S, D)                                                                                  \
    ZelStatus name(const Zel##S* pSrc, Zel##D* pDst, int len)                                                \
    {                                                                                                        \
        return convertPlain(pSrc, pDst, len, [](Zel##S x) { return Zel##D(x); });                            \
    }
CONVERT(zelsConvert_8s16s, 8s, 16s)
CONVERT(zelsConvert_8s32f, 8s, 32f)
CONVERT(zelsConvert_8u32f, 8u, 32f)
CONVERT(zelsConvert_16s32s, 16s, 32s)
CONVERT(zelsConvert_16s32f, 16s, 32f)
CONVERT(zelsConvert_16u32f, 16u, 32f)
CONVERT(zelsConvert_32s32f, 32s, 32f)
CONVERT(zelsConvert_32s64f, 32s, 64f)
CONVERT(zelsConvert_64s64f, 64s, 64f)
CONVERT(zelsConvert_32f64f, 32f, 64f)

// The scale factor is limited so that the multiplier is a normal number and no product overflows: all are
// exact.
template <class S, class D>
static ZelStatus convertScaled(const S* src, D* dst, int len, int scaleFactor)
{
    using Limits = std::numeric_limits<D>;
    constexpr int least = std::numeric_limits<S>::digits + 1 - Limits::max_exponent,
                  most = 1 - Limits::min_exponent;
    const D m = power<D>(-std::clamp(scaleFactor, least, most));
    return convertPlain(src, dst, len, [=](S x) { return D(x) * m; });
}

#define CONVERT_SCALED(name, S, D)                                                                           \
    ZelStatus name(const Zel##S* pSrc, Zel##D* pDst, int len, int scaleFactor)                               \
    {                                                                                                        \
        return convertScaled(pSrc, pDst, len, scaleFactor);                                                  \
    }
CONVERT_SCALED(zelsConvert_16s32f_Sfs, 16s, 32f)
CONVERT_SCALED(zelsConvert_16s64f_Sfs, 16s, 64f)
CONVERT_SCALED(zelsConvert_32s32f_Sfs, 32s, 32f)
CONVERT_SCALED(zelsConvert_32s64f_Sfs, 32s, 64f)

ZelStatus zelsConvert_24s32s(const Zel24s* pSrc, Zel32s* pDst, int len)
{
    return convert(pSrc, pDst, len, [](Int4 v) { return v; });
}
ZelStatus zelsConvert_24u32u(const Zel24u* pSrc, Zel32u* pDst, int len)
{
    return convert(pSrc, pDst, len, [](Int4 v) { return Vec<Zel32u>(v); });
}
ZelStatus zelsConvert_24s32f(const Zel24s* pSrc, Zel32f* pDst, int len)
{
    return convert(pSrc, pDst, len, [](Int4 v) { return Float4(_mm_cvtepi32_ps(__m128i(v))); });
}
ZelStatus zelsConvert_24u32f(const Zel24u* pSrc, Zel32f* pDst, int len)
{
    return convert(pSrc, pDst, len, [](Int4 v) { return Float4(_mm_cvtepi32_ps(__m128i(v))); });
}
ZelStatus zelsConvert_16f32f(const Zel16f* pSrc, Zel32f* pDst, int len)
{
    return convert(pSrc, pDst, len, [](Int4 v) { return fromHalf(v); });
}

ZelStatus zelsConvert_64f32f(const Zel64f* pSrc, Zel32f* pDst, int len)
{
    // Lies between the two largest floats, so that no direction of rounding makes it infinite.
    const Double2 most = Double2{} + 3.402823466e38;
    const auto narrow = [=](Double2 x) { return _mm_cvtpd_ps(_mm_max_pd(_mm_min_pd(x, most), -most)); };
    return convert(pSrc, pDst, len,
                   [=](Double4 v) { return Float4(_mm_movelh_ps(narrow(v.low), narrow(v.high))); });
}

} // namespace zel
