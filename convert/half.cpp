// Conversions to half precision.
#include "convert/half.h"

#include "convert/convert.h"

namespace zel {

template <class S, class Op>
static ZelStatus convertToHalf(const S* src, Zel16f* dst, int len, int rndMode, Op asFloats)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    if (rndMode == zelRoundModeHalfAway) return zelErrRoundMode;
    const RoundingScope rounding(rndMode == zelRoundModeNear ? roundNear : roundZero);
    if (rndMode == zelRoundModeNear)
        return convert(src, dst, len, [=](auto v) { return toHalf<zelRoundModeNear>(asFloats(v)); });
    return convert(src, dst, len, [=](auto v) { return toHalf<zelRoundModeZero>(asFloats(v)); });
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
