// Wider integers, integers to floating point, and between the floating-point types.
#include "zelsp.h"

#include "convert/half.h"

namespace zel {
namespace {

// One quad as another, or as it is.
template <class D>
struct To {
    Int4 operator()(Int4 x) const { return x; }
};
template <>
struct To<Zel32f> {
    // A float has 24 significant bits, so larger integers may be rounded: 2^24 + 1 has to become
    // 2^24 or 2^24 + 2.
    Float4 operator()(Int4 x) const { return toFloats(x); }
    Float4 operator()(Double4 x) const
    {
        // Lies between the two largest floats, so that no direction of rounding makes it infinite.
        const Double2 most = Double2{} + 3.402823466e38;
        // The order of the operands matters: with a NaN, both instructions return the second one.
        // So a NaN of either sign becomes most here, while with x second in the minimum it would
        // end as -most. Infinities become most or -most.
        const auto limit = [=](Double2 x) { return Double2(_mm_max_pd(_mm_min_pd(x, most), -most)); };
        return toFloats(Double4{limit(x.low), limit(x.high)});
    }
};
template <>
struct To<Zel64f> {
    template <class Quad>
    Double4 operator()(Quad x) const
    {
        return toDoubles(x);
    }
};

} // namespace

#define CONVERT(name, S, D)                                                                                            \
    ZelStatus name(const Zel##S* pSrc, Zel##D* pDst, int len) { return convert(pSrc, pDst, len, To<Zel##D>()); }
CONVERT(zelsConvert_8s32f, 8s, 32f)
CONVERT(zelsConvert_8u32f, 8u, 32f)
CONVERT(zelsConvert_16s32s, 16s, 32s)
CONVERT(zelsConvert_16s32f, 16s, 32f)
CONVERT(zelsConvert_16u32f, 16u, 32f)
CONVERT(zelsConvert_24s32s, 24s, 32s)
CONVERT(zelsConvert_24u32u, 24u, 32u)
CONVERT(zelsConvert_24s32f, 24s, 32f)
CONVERT(zelsConvert_24u32f, 24u, 32f)
CONVERT(zelsConvert_32s32f, 32s, 32f)
CONVERT(zelsConvert_32s64f, 32s, 64f)
CONVERT(zelsConvert_32f64f, 32f, 64f)
CONVERT(zelsConvert_64f32f, 64f, 32f)

ZelStatus zelsConvert_16f32f(const Zel16f* pSrc, Zel32f* pDst, int len)
{
    // The quad holds the bits of the halves, and fromHalf() masks out the 16 it needs. 0x3C00
    // shifted by 13 is 0x07800000, and 112 << 23 more makes it 0x3F800000, which is 1.
    return convert(pSrc, pDst, len, [](Int4 h) { return fromHalf(h); });
}

ZelStatus zelsConvert_8s16s(const Zel8s* pSrc, Zel16s* pDst, int len)
{
    return convertPlain(pSrc, pDst, len, [](Zel8s x) { return Zel16s(x); });
}
ZelStatus zelsConvert_64s64f(const Zel64s* pSrc, Zel64f* pDst, int len)
{
    // Integers beyond 2^53 in magnitude may be rounded, as a double has 53 significant bits.
    return convertPlain(pSrc, pDst, len, [](Zel64s x) { return Zel64f(x); });
}

// The scale factor is limited so that the multiplier is a normal number and no product overflows: all are exact.
template <class S, class D>
static ZelStatus convertScaled(const S* src, D* dst, int len, int scaleFactor)
{
    using Limits = std::numeric_limits<D>;
    // For 16s to 32f these are 15 + 1 - 128 = -112 and 1 + 125 = 126. The largest magnitude, 2^15,
    // times 2^112 is 2^127, still a float, and 2^-126 is the smallest normal one. Factors outside
    // act like the nearer limit.
    constexpr int least = std::numeric_limits<S>::digits + 1 - Limits::max_exponent, most = 1 - Limits::min_exponent;
    const D m = D(powerOfTwo(-std::clamp(scaleFactor, least, most)));
    // The integer is converted before it is scaled, so a 32s source for 32f can lose digits in To,
    // but not in the product.
    return convert(src, dst, len, [=](Int4 x) { return To<D>()(x) * m; });
}

#define CONVERT_SCALED(name, S, D)                                                                                     \
    ZelStatus name(const Zel##S* pSrc, Zel##D* pDst, int len, int scaleFactor)                                         \
    {                                                                                                                  \
        return convertScaled(pSrc, pDst, len, scaleFactor);                                                            \
    }
CONVERT_SCALED(zelsConvert_16s32f_Sfs, 16s, 32f)
CONVERT_SCALED(zelsConvert_16s64f_Sfs, 16s, 64f)
CONVERT_SCALED(zelsConvert_32s32f_Sfs, 32s, 32f)
CONVERT_SCALED(zelsConvert_32s64f_Sfs, 32s, 64f)

} // namespace zel
