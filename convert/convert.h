// Conversions that other families call beside the exported ones.
#pragma once

#include "zelsp.h"

namespace zel {

// As the exports of the same types, but every NaN gives 0 when the mode is zelRoundModeZero or
// zelRoundModeNear.
ZelStatus svcConvert_32f16s_Sfs(const Zel32f* pSrc, Zel16s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus svcConvert_32f32s_Sfs(const Zel32f* pSrc, Zel32s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus wtConvert_32f8s_Sfs(const Zel32f* pSrc, Zel8s* pDst, int len, int rndMode, int scaleFactor);

} // namespace zel
