/* Sorting. All vectors have len elements and don't overlap. Nothing is allocated. */
#ifndef ZELSP_SORT_H
#define ZELSP_SORT_H

#include "zelsp/types.h"

ZELS_BEGIN

/* In place, by comparison, in a time of the order of len * log(len) for any input. -0 and +0 count as equal. NaNs go to
 * the end, in both orders. */
ZelStatus zelsSortAscend_8u_I(Zel8u* pSrcDst, int len);
ZelStatus zelsSortAscend_16u_I(Zel16u* pSrcDst, int len);
ZelStatus zelsSortAscend_16s_I(Zel16s* pSrcDst, int len);
ZelStatus zelsSortAscend_32s_I(Zel32s* pSrcDst, int len);
ZelStatus zelsSortAscend_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsSortAscend_64f_I(Zel64f* pSrcDst, int len);
ZelStatus zelsSortDescend_8u_I(Zel8u* pSrcDst, int len);
ZelStatus zelsSortDescend_16u_I(Zel16u* pSrcDst, int len);
ZelStatus zelsSortDescend_16s_I(Zel16s* pSrcDst, int len);
ZelStatus zelsSortDescend_32s_I(Zel32s* pSrcDst, int len);
ZelStatus zelsSortDescend_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsSortDescend_64f_I(Zel64f* pSrcDst, int len);

/* The same; pDstIndx[k] tells where the element that is now at k stood before. Equal elements come out in the same
 * order in every run, but not in the one that they had: for that there are the radix index sorts. */
ZelStatus zelsSortIndexAscend_8u_I(Zel8u* pSrcDst, Zel32s* pDstIndx, int len);
ZelStatus zelsSortIndexAscend_16u_I(Zel16u* pSrcDst, Zel32s* pDstIndx, int len);
ZelStatus zelsSortIndexAscend_16s_I(Zel16s* pSrcDst, Zel32s* pDstIndx, int len);
ZelStatus zelsSortIndexAscend_32s_I(Zel32s* pSrcDst, Zel32s* pDstIndx, int len);
ZelStatus zelsSortIndexAscend_32f_I(Zel32f* pSrcDst, Zel32s* pDstIndx, int len);
ZelStatus zelsSortIndexAscend_64f_I(Zel64f* pSrcDst, Zel32s* pDstIndx, int len);
ZelStatus zelsSortIndexDescend_8u_I(Zel8u* pSrcDst, Zel32s* pDstIndx, int len);
ZelStatus zelsSortIndexDescend_16u_I(Zel16u* pSrcDst, Zel32s* pDstIndx, int len);
ZelStatus zelsSortIndexDescend_16s_I(Zel16s* pSrcDst, Zel32s* pDstIndx, int len);
ZelStatus zelsSortIndexDescend_32s_I(Zel32s* pSrcDst, Zel32s* pDstIndx, int len);
ZelStatus zelsSortIndexDescend_32f_I(Zel32f* pSrcDst, Zel32s* pDstIndx, int len);
ZelStatus zelsSortIndexDescend_64f_I(Zel64f* pSrcDst, Zel32s* pDstIndx, int len);

/* In place, by digits: several times as fast from a few hundred elements on, but with a work vector pTmp and up to 40
 * KB of stack. The ascending order of floating-point numbers is -NaN, -infinity, ..., -0, +0, ..., +infinity, +NaN. */
ZelStatus zelsSortRadixAscend_8u_I(Zel8u* pSrcDst, Zel8u* pTmp, int len);
ZelStatus zelsSortRadixAscend_16u_I(Zel16u* pSrcDst, Zel16u* pTmp, int len);
ZelStatus zelsSortRadixAscend_16s_I(Zel16s* pSrcDst, Zel16s* pTmp, int len);
ZelStatus zelsSortRadixAscend_32u_I(Zel32u* pSrcDst, Zel32u* pTmp, int len);
ZelStatus zelsSortRadixAscend_32s_I(Zel32s* pSrcDst, Zel32s* pTmp, int len);
ZelStatus zelsSortRadixAscend_32f_I(Zel32f* pSrcDst, Zel32f* pTmp, int len);
ZelStatus zelsSortRadixAscend_64f_I(Zel64f* pSrcDst, Zel64f* pTmp, int len);
ZelStatus zelsSortRadixDescend_8u_I(Zel8u* pSrcDst, Zel8u* pTmp, int len);
ZelStatus zelsSortRadixDescend_16u_I(Zel16u* pSrcDst, Zel16u* pTmp, int len);
ZelStatus zelsSortRadixDescend_16s_I(Zel16s* pSrcDst, Zel16s* pTmp, int len);
ZelStatus zelsSortRadixDescend_32u_I(Zel32u* pSrcDst, Zel32u* pTmp, int len);
ZelStatus zelsSortRadixDescend_32s_I(Zel32s* pSrcDst, Zel32s* pTmp, int len);
ZelStatus zelsSortRadixDescend_32f_I(Zel32f* pSrcDst, Zel32f* pTmp, int len);
ZelStatus zelsSortRadixDescend_64f_I(Zel64f* pSrcDst, Zel64f* pTmp, int len);

/* In that order, but nothing moves: pDstIndx[k] is the index of the key that would come to stand at k, equal keys by
 * rising index. Key i begins i * srcStrideBytes bytes behind pSrc, so it may be a member of a struct; a stride below
 * its size is zelErrSize. pTmpIndx is a work vector. */
ZelStatus zelsSortRadixIndexAscend_8u(const Zel8u* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                      int len);
ZelStatus zelsSortRadixIndexAscend_16u(const Zel16u* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                       int len);
ZelStatus zelsSortRadixIndexAscend_16s(const Zel16s* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                       int len);
ZelStatus zelsSortRadixIndexAscend_32u(const Zel32u* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                       int len);
ZelStatus zelsSortRadixIndexAscend_32s(const Zel32s* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                       int len);
ZelStatus zelsSortRadixIndexAscend_32f(const Zel32f* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                       int len);
ZelStatus zelsSortRadixIndexDescend_8u(const Zel8u* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                       int len);
ZelStatus zelsSortRadixIndexDescend_16u(const Zel16u* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                        int len);
ZelStatus zelsSortRadixIndexDescend_16s(const Zel16s* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                        int len);
ZelStatus zelsSortRadixIndexDescend_32u(const Zel32u* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                        int len);
ZelStatus zelsSortRadixIndexDescend_32s(const Zel32s* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                        int len);
ZelStatus zelsSortRadixIndexDescend_32f(const Zel32f* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx,
                                        int len);

ZELS_END

#endif
