/* Medians and sums under a sliding window. */
#ifndef ZELSP_MEDIAN_H
#define ZELSP_MEDIAN_H

#include "zelsp/types.h"

ZELS_BEGIN

/* Median filter: pDst[i] is the median of the maskSize elements around pSrc[i], the first and the last element standing
 * in for those beyond the ends. Both vectors have len elements and don't overlap. An even maskSize counts as one less
 * and gives zelWarnEvenMask; one below 1 gives zelErrSize. A window with a NaN gives one of its elements, and no other
 * window is affected. Masks from 11 on allocate; after zelErrMemAlloc the destination holds the source. */
ZelStatus zelsFilterMedian_8u(const Zel8u* pSrc, Zel8u* pDst, int len, int maskSize);
ZelStatus zelsFilterMedian_16s(const Zel16s* pSrc, Zel16s* pDst, int len, int maskSize);
ZelStatus zelsFilterMedian_32s(const Zel32s* pSrc, Zel32s* pDst, int len, int maskSize);
ZelStatus zelsFilterMedian_32f(const Zel32f* pSrc, Zel32f* pDst, int len, int maskSize);
ZelStatus zelsFilterMedian_64f(const Zel64f* pSrc, Zel64f* pDst, int len, int maskSize);
ZelStatus zelsFilterMedian_8u_I(Zel8u* pSrcDst, int len, int maskSize);
ZelStatus zelsFilterMedian_16s_I(Zel16s* pSrcDst, int len, int maskSize);
ZelStatus zelsFilterMedian_32s_I(Zel32s* pSrcDst, int len, int maskSize);
ZelStatus zelsFilterMedian_32f_I(Zel32f* pSrcDst, int len, int maskSize);
ZelStatus zelsFilterMedian_64f_I(Zel64f* pSrcDst, int len, int maskSize);

/* Sliding sums: pDst[i] = pSrc[i] + ... + pSrc[i + windowLen - 1] for i below len. So the source has
 * len + windowLen - 1 elements; the vectors don't overlap. zelErrSumWindowLen: windowLen is below 1. The outputs are
 * one running sum in single precision: exact until it passes 2^24, which takes a window above 512 (16s) or 65793 (8u).
 * From then on it carries its rounding errors along. */
ZelStatus zelsSumWindow_8u32f(const Zel8u* pSrc, Zel32f* pDst, int len, int windowLen);
ZelStatus zelsSumWindow_16s32f(const Zel16s* pSrc, Zel32f* pDst, int len, int windowLen);

ZELS_END

#endif
