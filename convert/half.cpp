// Conversions to half precision.
#include "zelsp.h"

#include "convert/loops.h"
#include "frame/forms.h"

namespace zel {

// Rounds to the nearest or toward zero, which the caller also sets as the direction of rounding.
template <ZelRoundMode mode>
static Int4 toHalf(Float4 x)
{
    constexpr int least = 113 << 23; // the bits of 2^-14, below which halves are subnormal
    const Int4 magnitude = Int4(x) & 0x7FFFFFFF, sign = (Int4(x) >> 16) & 0x8000;
    const Int4 nan = magnitude > 0x7F800000, finite = magnitude < 0x7F800000;
    // Up to 2^16, but only infinity gives that itself: cutting makes the largest half of what is finite.
    const Float4 capped = _mm_min_ps(Float4(0x47800000 + finite), Float4(magnitude));
    // Adding 2^-14 to smaller numbers leaves their bits in place, first rounded to 2^-37.
    const Int4 small = Int4(capped) < least;
    Int4 bits = Int4(capped + Float4(small & least)) - (112 << 23) - (small & (1 << 23));
    if (mode == zelRoundModeNear) bits += 0xFFF + ((bits >> 13) & 1);
    const Int4 quiet = nan & (mode == zelRoundModeNear ? 0x7FFF : 0x7C00);
    return (((bits >> 13) | quiet) & 0x7FFF) | sign;
}

template <class S, class Op>
static ZelStatus convertToHalf(const S* src, Zel16f* dst, int len, int rndMode, Op asFloats)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    if (rndMode == zelRoundModeHalfAway) return zelErrRoundMode;
    const bool near = rndMode == zelRoundModeNear;
    const UsualScope usual(near ? roundNear : roundZero);
    return near ? convert(src, dst, len, [=](auto v) { return toHalf<zelRoundModeNear>(asFloats(v)); })
                : convert(src, dst, len, [=](auto v) { return toHalf<zelRoundModeZero>(asFloats(v)); });
}

ZelStatus zelsConvert_32f16f(const Zel32f* pSrc, Zel16f* pDst, int len, int rndMode)
{
    return convertToHalf(pSrc, pDst, len, rndMode, [](Float4 v) { return v; });
}
ZelStatus zelsConvert_16s16f(const Zel16s* pSrc, Zel16f* pDst, int len, int rndMode)
{
    return convertToHalf(pSrc, pDst, len, rndMode, [](Int4 x) { return toFloats(x); });
}

} // namespace zel
