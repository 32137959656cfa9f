// Conversions that other families call beside the exported ones.
#pragma once

#include "zelsp.h"

namespace zel {

// As the exports of the same types, but every NaN gives 0 when the mode is zelRoundModeZero or
// zelRoundModeNear.
ZelStatus svcConvert_32f16s_Sfs(const Zel32f* pSrc, Zel16s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus svcConvert_32f32s_Sfs(const Zel32f* pSrc, Zel32s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus wtConvert_32f8s_Sfs(const Zel32f* pSrc, Zel8s* pDst, int len, int rndMode, int scaleFactor);

// Other names of exports.
inline ZelStatus wtConvert_32f8u_Sfs(const Zel32f* pSrc, Zel8u* pDst, int len, int rndMode, int scaleFactor)
{
    return zelsConvert_32f8u_Sfs(pSrc, pDst, len, rndMode, scaleFactor);
}
inline ZelStatus wtConvert_8u32f(const Zel8u* pSrc, Zel32f* pDst, int len)
{
    return zelsConvert_8u32f(pSrc, pDst, len);
}
inline ZelStatus wtConvert_16u32f(const Zel16u* pSrc, Zel32f* pDst, int len)
{
    return zelsConvert_16u32f(pSrc, pDst, len);
}
inline ZelStatus svcConvert_16s32f(const Zel16s* pSrc, Zel32f* pDst, int len)
{
    return zelsConvert_16s32f(pSrc, pDst, len);
}
inline ZelStatus svcConvert_32s64f(const Zel32s* pSrc, Zel64f* pDst, int len)
{
    return zelsConvert_32s64f(pSrc, pDst, len);
}
inline ZelStatus svcConvert_64f32f(const Zel64f* pSrc, Zel32f* pDst, int len)
{
    return zelsConvert_64f32f(pSrc, pDst, len);
}

} // namespace zel
