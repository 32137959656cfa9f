/* Thresholds: LT acts on the elements below a level, GT on those above it; the others pass unchanged.
 *
 * All vectors have len elements. pDst may be pSrc, but not overlap it otherwise. A level that is a magnitude (Abs, Inv
 * and all complex forms) is refused with zelErrNegLevel if it is negative. */
#ifndef ZELSP_THRESHOLD_H
#define ZELSP_THRESHOLD_H

#include "zelsp/types.h"

ZELS_BEGIN

/* max(x, level) and min(x, level). A NaN element, and a zero beside a zero level, become the level; a NaN level
 * replaces every element. */
ZelStatus zelsThreshold_LT_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel16s level);
ZelStatus zelsThreshold_LT_16s_I(Zel16s* pSrcDst, int len, Zel16s level);
ZelStatus zelsThreshold_LT_32s(const Zel32s* pSrc, Zel32s* pDst, int len, Zel32s level);
ZelStatus zelsThreshold_LT_32s_I(Zel32s* pSrcDst, int len, Zel32s level);
ZelStatus zelsThreshold_LT_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f level);
ZelStatus zelsThreshold_LT_32f_I(Zel32f* pSrcDst, int len, Zel32f level);
ZelStatus zelsThreshold_LT_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f level);
ZelStatus zelsThreshold_LT_64f_I(Zel64f* pSrcDst, int len, Zel64f level);
ZelStatus zelsThreshold_GT_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel16s level);
ZelStatus zelsThreshold_GT_16s_I(Zel16s* pSrcDst, int len, Zel16s level);
ZelStatus zelsThreshold_GT_32s(const Zel32s* pSrc, Zel32s* pDst, int len, Zel32s level);
ZelStatus zelsThreshold_GT_32s_I(Zel32s* pSrcDst, int len, Zel32s level);
ZelStatus zelsThreshold_GT_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f level);
ZelStatus zelsThreshold_GT_32f_I(Zel32f* pSrcDst, int len, Zel32f level);
ZelStatus zelsThreshold_GT_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f level);
ZelStatus zelsThreshold_GT_64f_I(Zel64f* pSrcDst, int len, Zel64f level);

/* The magnitude is raised or lowered to the level, and the phase kept; 0 is raised to (level, 0). 16-bit parts are
 * rounded so that the result doesn't stay beyond the level. An element with a NaN passes GT and is all NaN after LT.
 * Level 0 is plain: LT changes nothing, and GT writes zeros. A floating-point element so small that its squared
 * magnitude underflows to 0 is raised to (level, its imaginary part). */
ZelStatus zelsThreshold_LT_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len, Zel16s level);
ZelStatus zelsThreshold_LT_16sc_I(Zel16sc* pSrcDst, int len, Zel16s level);
ZelStatus zelsThreshold_LT_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len, Zel32f level);
ZelStatus zelsThreshold_LT_32fc_I(Zel32fc* pSrcDst, int len, Zel32f level);
ZelStatus zelsThreshold_LT_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len, Zel64f level);
ZelStatus zelsThreshold_LT_64fc_I(Zel64fc* pSrcDst, int len, Zel64f level);
ZelStatus zelsThreshold_GT_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len, Zel16s level);
ZelStatus zelsThreshold_GT_16sc_I(Zel16sc* pSrcDst, int len, Zel16s level);
ZelStatus zelsThreshold_GT_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len, Zel32f level);
ZelStatus zelsThreshold_GT_32fc_I(Zel32fc* pSrcDst, int len, Zel32f level);
ZelStatus zelsThreshold_GT_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len, Zel64f level);
ZelStatus zelsThreshold_GT_64fc_I(Zel64fc* pSrcDst, int len, Zel64f level);

/* The LT form for relOp zelCmpOpLess, the GT form for zelCmpOpGreater; else zelErrBadArg. */
ZelStatus zelsThreshold_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel16s level, int relOp);
ZelStatus zelsThreshold_16s_I(Zel16s* pSrcDst, int len, Zel16s level, int relOp);
ZelStatus zelsThreshold_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f level, int relOp);
ZelStatus zelsThreshold_32f_I(Zel32f* pSrcDst, int len, Zel32f level, int relOp);
ZelStatus zelsThreshold_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f level, int relOp);
ZelStatus zelsThreshold_64f_I(Zel64f* pSrcDst, int len, Zel64f level, int relOp);
ZelStatus zelsThreshold_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len, Zel16s level, int relOp);
ZelStatus zelsThreshold_16sc_I(Zel16sc* pSrcDst, int len, Zel16s level, int relOp);
ZelStatus zelsThreshold_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len, Zel32f level, int relOp);
ZelStatus zelsThreshold_32fc_I(Zel32fc* pSrcDst, int len, Zel32f level, int relOp);
ZelStatus zelsThreshold_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len, Zel64f level, int relOp);
ZelStatus zelsThreshold_64fc_I(Zel64fc* pSrcDst, int len, Zel64f level, int relOp);

/* Elements beyond the level become `value`; those equal to it pass. A NaN counts as below. */
ZelStatus zelsThreshold_LTVal_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel16s level, Zel16s value);
ZelStatus zelsThreshold_LTVal_16s_I(Zel16s* pSrcDst, int len, Zel16s level, Zel16s value);
ZelStatus zelsThreshold_LTVal_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f level, Zel32f value);
ZelStatus zelsThreshold_LTVal_32f_I(Zel32f* pSrcDst, int len, Zel32f level, Zel32f value);
ZelStatus zelsThreshold_LTVal_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f level, Zel64f value);
ZelStatus zelsThreshold_LTVal_64f_I(Zel64f* pSrcDst, int len, Zel64f level, Zel64f value);
ZelStatus zelsThreshold_GTVal_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel16s level, Zel16s value);
ZelStatus zelsThreshold_GTVal_16s_I(Zel16s* pSrcDst, int len, Zel16s level, Zel16s value);
ZelStatus zelsThreshold_GTVal_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f level, Zel32f value);
ZelStatus zelsThreshold_GTVal_32f_I(Zel32f* pSrcDst, int len, Zel32f level, Zel32f value);
ZelStatus zelsThreshold_GTVal_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f level, Zel64f value);
ZelStatus zelsThreshold_GTVal_64f_I(Zel64f* pSrcDst, int len, Zel64f level, Zel64f value);

/* Elements whose magnitude is beyond the level become `value`. Here a NaN counts as above. The squares are compared,
 * floating-point ones in the precision of the elements, where they can overflow or vanish. */
ZelStatus zelsThreshold_LTVal_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len, Zel16s level, Zel16sc value);
ZelStatus zelsThreshold_LTVal_16sc_I(Zel16sc* pSrcDst, int len, Zel16s level, Zel16sc value);
ZelStatus zelsThreshold_LTVal_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len, Zel32f level, Zel32fc value);
ZelStatus zelsThreshold_LTVal_32fc_I(Zel32fc* pSrcDst, int len, Zel32f level, Zel32fc value);
ZelStatus zelsThreshold_LTVal_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len, Zel64f level, Zel64fc value);
ZelStatus zelsThreshold_LTVal_64fc_I(Zel64fc* pSrcDst, int len, Zel64f level, Zel64fc value);
ZelStatus zelsThreshold_GTVal_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len, Zel16s level, Zel16sc value);
ZelStatus zelsThreshold_GTVal_16sc_I(Zel16sc* pSrcDst, int len, Zel16s level, Zel16sc value);
ZelStatus zelsThreshold_GTVal_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len, Zel32f level, Zel32fc value);
ZelStatus zelsThreshold_GTVal_32fc_I(Zel32fc* pSrcDst, int len, Zel32f level, Zel32fc value);
ZelStatus zelsThreshold_GTVal_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len, Zel64f level, Zel64fc value);
ZelStatus zelsThreshold_GTVal_64fc_I(Zel64fc* pSrcDst, int len, Zel64f level, Zel64fc value);

/* Elements below levelLT, and NaNs, become valueLT, those above levelGT valueGT. zelErrLevelOrder: levelLT > levelGT.
 */
ZelStatus zelsThreshold_LTValGTVal_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel16s levelLT, Zel16s valueLT,
                                       Zel16s levelGT, Zel16s valueGT);
ZelStatus zelsThreshold_LTValGTVal_16s_I(Zel16s* pSrcDst, int len, Zel16s levelLT, Zel16s valueLT, Zel16s levelGT,
                                         Zel16s valueGT);
ZelStatus zelsThreshold_LTValGTVal_32s(const Zel32s* pSrc, Zel32s* pDst, int len, Zel32s levelLT, Zel32s valueLT,
                                       Zel32s levelGT, Zel32s valueGT);
ZelStatus zelsThreshold_LTValGTVal_32s_I(Zel32s* pSrcDst, int len, Zel32s levelLT, Zel32s valueLT, Zel32s levelGT,
                                         Zel32s valueGT);
ZelStatus zelsThreshold_LTValGTVal_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f levelLT, Zel32f valueLT,
                                       Zel32f levelGT, Zel32f valueGT);
ZelStatus zelsThreshold_LTValGTVal_32f_I(Zel32f* pSrcDst, int len, Zel32f levelLT, Zel32f valueLT, Zel32f levelGT,
                                         Zel32f valueGT);
ZelStatus zelsThreshold_LTValGTVal_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f levelLT, Zel64f valueLT,
                                       Zel64f levelGT, Zel64f valueGT);
ZelStatus zelsThreshold_LTValGTVal_64f_I(Zel64f* pSrcDst, int len, Zel64f levelLT, Zel64f valueLT, Zel64f levelGT,
                                         Zel64f valueGT);

/* The magnitude is raised or lowered to the level, and the sign kept; an integer 0 counts as positive. A NaN becomes
 * the level, in LTAbs with the NaN's sign. */
ZelStatus zelsThreshold_LTAbs_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel16s level);
ZelStatus zelsThreshold_LTAbs_16s_I(Zel16s* pSrcDst, int len, Zel16s level);
ZelStatus zelsThreshold_LTAbs_32s(const Zel32s* pSrc, Zel32s* pDst, int len, Zel32s level);
ZelStatus zelsThreshold_LTAbs_32s_I(Zel32s* pSrcDst, int len, Zel32s level);
ZelStatus zelsThreshold_LTAbs_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f level);
ZelStatus zelsThreshold_LTAbs_32f_I(Zel32f* pSrcDst, int len, Zel32f level);
ZelStatus zelsThreshold_LTAbs_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f level);
ZelStatus zelsThreshold_LTAbs_64f_I(Zel64f* pSrcDst, int len, Zel64f level);
ZelStatus zelsThreshold_GTAbs_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel16s level);
ZelStatus zelsThreshold_GTAbs_16s_I(Zel16s* pSrcDst, int len, Zel16s level);
ZelStatus zelsThreshold_GTAbs_32s(const Zel32s* pSrc, Zel32s* pDst, int len, Zel32s level);
ZelStatus zelsThreshold_GTAbs_32s_I(Zel32s* pSrcDst, int len, Zel32s level);
ZelStatus zelsThreshold_GTAbs_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f level);
ZelStatus zelsThreshold_GTAbs_32f_I(Zel32f* pSrcDst, int len, Zel32f level);
ZelStatus zelsThreshold_GTAbs_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f level);
ZelStatus zelsThreshold_GTAbs_64f_I(Zel64f* pSrcDst, int len, Zel64f level);

/* 1 / x, after a magnitude below the level has been raised to it, so that no result exceeds 1 / level. With level 0 a
 * zero gives an infinity and zelWarnInvZero. A real NaN counts as below a level above 0; a complex one stays.
 * Complex elements keep their phase when raised, and 0 gives 1 / level. In 64fc a level below 2^-1042 counts as
 * 0. No floating-point exception traps or leaves its flag. */
ZelStatus zelsThreshold_LTInv_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f level);
ZelStatus zelsThreshold_LTInv_32f_I(Zel32f* pSrcDst, int len, Zel32f level);
ZelStatus zelsThreshold_LTInv_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f level);
ZelStatus zelsThreshold_LTInv_64f_I(Zel64f* pSrcDst, int len, Zel64f level);
ZelStatus zelsThreshold_LTInv_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len, Zel32f level);
ZelStatus zelsThreshold_LTInv_32fc_I(Zel32fc* pSrcDst, int len, Zel32f level);
ZelStatus zelsThreshold_LTInv_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len, Zel64f level);
ZelStatus zelsThreshold_LTInv_64fc_I(Zel64fc* pSrcDst, int len, Zel64f level);

ZELS_END

#endif
