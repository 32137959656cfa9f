/* Fast Fourier transforms of N = 2^order values.
 *
 * A transform reads a specification (spec), made once for its type and order. To make one in your own memory, ask
 * GetSize, provide the memory, and call Init; InitAlloc and Free do the same with memory of the library. Any number of
 * threads may use one spec at the same time, each with a work buffer of its own.
 *
 * forward: X[k] = sum of x[n] * exp(-2 pi i k n / N)     inverse: x[n] = sum of X[k] * exp(+2 pi i k n / N)
 *
 * The spec's flag chooses what is divided: with zelFftFlagDivFwd the forward result by N, with zelFftFlagDivInv the
 * inverse one, with zelFftFlagDivSqrt both by sqrt(N), with zelFftFlagNoDiv neither; any other flag gives
 * zelErrFftFlag. The hint counts only for C_16sc, C_16s and R_16s of up to 8 values: they are transformed in fixed
 * point, and with zelHintAccurate in floating point.
 *
 * Every type has the orders from 0 to 26, some up to 29; others give zelErrFftOrder. A spec of another type than the
 * function's gives zelErrKindMismatch.
 *
 * Types: C_32fc, C_64fc, C_16sc and C_32sc are arrays of complex values; C_32f, C_64f, C_16s and C_32s are two arrays,
 * real and imaginary parts; R_ is a real signal and its spectrum. Each array has N elements, but for a CCS spectrum.
 * Source and destination are the same array or don't overlap.
 */
#ifndef ZELSP_FFT_H
#define ZELSP_FFT_H

#include "zelsp/types.h"

typedef struct ZelsFFTSpec_C_32fc ZelsFFTSpec_C_32fc;
typedef struct ZelsFFTSpec_C_32f ZelsFFTSpec_C_32f;
typedef struct ZelsFFTSpec_R_32f ZelsFFTSpec_R_32f;
typedef struct ZelsFFTSpec_C_64fc ZelsFFTSpec_C_64fc;
typedef struct ZelsFFTSpec_C_64f ZelsFFTSpec_C_64f;
typedef struct ZelsFFTSpec_R_64f ZelsFFTSpec_R_64f;
typedef struct ZelsFFTSpec_C_16sc ZelsFFTSpec_C_16sc;
typedef struct ZelsFFTSpec_C_16s ZelsFFTSpec_C_16s;
typedef struct ZelsFFTSpec_R_16s ZelsFFTSpec_R_16s;
typedef struct ZelsFFTSpec_C_32sc ZelsFFTSpec_C_32sc;
typedef struct ZelsFFTSpec_C_32s ZelsFFTSpec_C_32s;
typedef struct ZelsFFTSpec_R_32s ZelsFFTSpec_R_32s;
typedef struct ZelsFFTSpec_R_16s32s ZelsFFTSpec_R_16s32s;

ZELS_BEGIN

/* clang-format off */

/* Bytes for the spec, for the buffer that Init needs while it runs, and for the work buffer of a transform (0: none
 * needed). The sizes hold for memory at any address. zelErrFftOrder: this type has no transform so long. */
ZelStatus zelsFFTGetSize_C_32fc(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_C_32f(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_R_32f(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_C_64fc(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_C_64f(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_R_64f(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_C_16sc(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_C_16s(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_R_16s(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_C_32sc(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_C_32s(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_R_32s(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsFFTGetSize_R_16s32s(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);

/* Makes a spec in pMemSpec and stores its address, which lies inside that memory, at ppSpec. pBufInit may be null where
 * GetSize reported 0 bytes for it, and is free again afterwards. pMemSpec is in use as long as the spec is; such a
 * spec needs no Free. */
ZelStatus zelsFFTInit_C_32fc(ZelsFFTSpec_C_32fc** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_C_32f(ZelsFFTSpec_C_32f** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_R_32f(ZelsFFTSpec_R_32f** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_C_64fc(ZelsFFTSpec_C_64fc** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_C_64f(ZelsFFTSpec_C_64f** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_R_64f(ZelsFFTSpec_R_64f** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_C_16sc(ZelsFFTSpec_C_16sc** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_C_16s(ZelsFFTSpec_C_16s** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_R_16s(ZelsFFTSpec_R_16s** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_C_32sc(ZelsFFTSpec_C_32sc** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_C_32s(ZelsFFTSpec_C_32s** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_R_32s(ZelsFFTSpec_R_32s** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsFFTInit_R_16s32s(ZelsFFTSpec_R_16s32s** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);

/* Makes a spec in memory of the library. Free gives it back. */
ZelStatus zelsFFTInitAlloc_C_32fc(ZelsFFTSpec_C_32fc** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_C_32f(ZelsFFTSpec_C_32f** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_R_32f(ZelsFFTSpec_R_32f** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_C_64fc(ZelsFFTSpec_C_64fc** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_C_64f(ZelsFFTSpec_C_64f** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_R_64f(ZelsFFTSpec_R_64f** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_C_16sc(ZelsFFTSpec_C_16sc** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_C_16s(ZelsFFTSpec_C_16s** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_R_16s(ZelsFFTSpec_R_16s** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_C_32sc(ZelsFFTSpec_C_32sc** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_C_32s(ZelsFFTSpec_C_32s** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_R_32s(ZelsFFTSpec_R_32s** ppSpec, int order, int flag, ZelHint hint);
ZelStatus zelsFFTInitAlloc_R_16s32s(ZelsFFTSpec_R_16s32s** ppSpec, int order, int flag, ZelHint hint);

/* Ends a spec. That of InitAlloc is released with its memory and must not be used again, not even for another Free.
 * Memory given to Init stays yours, and while you leave it as it is, a later use is answered with zelErrKindMismatch. */
ZelStatus zelsFFTFree_C_32fc(ZelsFFTSpec_C_32fc* pSpec);
ZelStatus zelsFFTFree_C_32f(ZelsFFTSpec_C_32f* pSpec);
ZelStatus zelsFFTFree_R_32f(ZelsFFTSpec_R_32f* pSpec);
ZelStatus zelsFFTFree_C_64fc(ZelsFFTSpec_C_64fc* pSpec);
ZelStatus zelsFFTFree_C_64f(ZelsFFTSpec_C_64f* pSpec);
ZelStatus zelsFFTFree_R_64f(ZelsFFTSpec_R_64f* pSpec);
ZelStatus zelsFFTFree_C_16sc(ZelsFFTSpec_C_16sc* pSpec);
ZelStatus zelsFFTFree_C_16s(ZelsFFTSpec_C_16s* pSpec);
ZelStatus zelsFFTFree_R_16s(ZelsFFTSpec_R_16s* pSpec);
ZelStatus zelsFFTFree_C_32sc(ZelsFFTSpec_C_32sc* pSpec);
ZelStatus zelsFFTFree_C_32s(ZelsFFTSpec_C_32s* pSpec);
ZelStatus zelsFFTFree_R_32s(ZelsFFTSpec_R_32s* pSpec);
ZelStatus zelsFFTFree_R_16s32s(ZelsFFTSpec_R_16s32s* pSpec);

/* Bytes for the work buffer of a transform with this spec. */
ZelStatus zelsFFTGetBufSize_C_32fc(const ZelsFFTSpec_C_32fc* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_C_32f(const ZelsFFTSpec_C_32f* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_R_32f(const ZelsFFTSpec_R_32f* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_C_64fc(const ZelsFFTSpec_C_64fc* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_C_64f(const ZelsFFTSpec_C_64f* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_R_64f(const ZelsFFTSpec_R_64f* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_C_16sc(const ZelsFFTSpec_C_16sc* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_C_16s(const ZelsFFTSpec_C_16s* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_R_16s(const ZelsFFTSpec_R_16s* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_C_32sc(const ZelsFFTSpec_C_32sc* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_C_32s(const ZelsFFTSpec_C_32s* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_R_32s(const ZelsFFTSpec_R_32s* pSpec, int* pBufSize);
ZelStatus zelsFFTGetBufSize_R_16s32s(const ZelsFFTSpec_R_16s32s* pSpec, int* pBufSize);

/* Complex transforms. Here and below, pBuffer is the work buffer; with a null pointer the call allocates one where it
 * needs one (zelErrMemAlloc). */
ZelStatus zelsFFTFwd_CToC_32fc(const Zel32fc* pSrc, Zel32fc* pDst, const ZelsFFTSpec_C_32fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_32fc_I(Zel32fc* pSrcDst, const ZelsFFTSpec_C_32fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_32fc(const Zel32fc* pSrc, Zel32fc* pDst, const ZelsFFTSpec_C_32fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_32fc_I(Zel32fc* pSrcDst, const ZelsFFTSpec_C_32fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_32f(const Zel32f* pSrcRe, const Zel32f* pSrcIm, Zel32f* pDstRe, Zel32f* pDstIm, const ZelsFFTSpec_C_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_32f_I(Zel32f* pSrcDstRe, Zel32f* pSrcDstIm, const ZelsFFTSpec_C_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_32f(const Zel32f* pSrcRe, const Zel32f* pSrcIm, Zel32f* pDstRe, Zel32f* pDstIm, const ZelsFFTSpec_C_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_32f_I(Zel32f* pSrcDstRe, Zel32f* pSrcDstIm, const ZelsFFTSpec_C_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_64fc(const Zel64fc* pSrc, Zel64fc* pDst, const ZelsFFTSpec_C_64fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_64fc_I(Zel64fc* pSrcDst, const ZelsFFTSpec_C_64fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_64fc(const Zel64fc* pSrc, Zel64fc* pDst, const ZelsFFTSpec_C_64fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_64fc_I(Zel64fc* pSrcDst, const ZelsFFTSpec_C_64fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_64f(const Zel64f* pSrcRe, const Zel64f* pSrcIm, Zel64f* pDstRe, Zel64f* pDstIm, const ZelsFFTSpec_C_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_64f_I(Zel64f* pSrcDstRe, Zel64f* pSrcDstIm, const ZelsFFTSpec_C_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_64f(const Zel64f* pSrcRe, const Zel64f* pSrcIm, Zel64f* pDstRe, Zel64f* pDstIm, const ZelsFFTSpec_C_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_64f_I(Zel64f* pSrcDstRe, Zel64f* pSrcDstIm, const ZelsFFTSpec_C_64f* pSpec, Zel8u* pBuffer);

/* Transforms of real signals. The lower half of the spectrum tells all of it. X[0] to X[N/2] stand in one of three
 * formats; a complex value takes two elements, and X[0] and X[N/2] are real:
 *   CCS   N + 2 elements: X[0], 0, X[1], ..., X[N/2], 0     (2 elements for N = 1)
 *   Pack  N elements: X[0], X[1], ..., X[N/2 - 1], X[N/2]
 *   Perm  N elements: X[0], X[N/2], X[1], ..., X[N/2 - 1]   (the fastest)
 * The inverse ignores what stands in place of the zeros. In place, the array has room for the longer side. */
ZelStatus zelsFFTFwd_RToCCS_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToCCS_32f_I(Zel32f* pSrcDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPack_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPack_32f_I(Zel32f* pSrcDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPerm_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPerm_32f_I(Zel32f* pSrcDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CCSToR_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CCSToR_32f_I(Zel32f* pSrcDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PackToR_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PackToR_32f_I(Zel32f* pSrcDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PermToR_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PermToR_32f_I(Zel32f* pSrcDst, const ZelsFFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToCCS_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToCCS_64f_I(Zel64f* pSrcDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPack_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPack_64f_I(Zel64f* pSrcDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPerm_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPerm_64f_I(Zel64f* pSrcDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CCSToR_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CCSToR_64f_I(Zel64f* pSrcDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PackToR_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PackToR_64f_I(Zel64f* pSrcDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PermToR_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PermToR_64f_I(Zel64f* pSrcDst, const ZelsFFTSpec_R_64f* pSpec, Zel8u* pBuffer);

/* Integer data: the result is multiplied by 2^-scaleFactor, rounded and saturated. It is computed in single
 * precision for 16-bit signals, in double precision for 32-bit ones. Formats and lengths are those above. */
ZelStatus zelsFFTFwd_CToC_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, const ZelsFFTSpec_C_16sc* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_16sc_ISfs(Zel16sc* pSrcDst, const ZelsFFTSpec_C_16sc* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, const ZelsFFTSpec_C_16sc* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_16sc_ISfs(Zel16sc* pSrcDst, const ZelsFFTSpec_C_16sc* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_16s_Sfs(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel16s* pDstRe, Zel16s* pDstIm, const ZelsFFTSpec_C_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_16s_ISfs(Zel16s* pSrcDstRe, Zel16s* pSrcDstIm, const ZelsFFTSpec_C_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_16s_Sfs(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel16s* pDstRe, Zel16s* pDstIm, const ZelsFFTSpec_C_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_16s_ISfs(Zel16s* pSrcDstRe, Zel16s* pSrcDstIm, const ZelsFFTSpec_C_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_32sc_Sfs(const Zel32sc* pSrc, Zel32sc* pDst, const ZelsFFTSpec_C_32sc* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_32sc_ISfs(Zel32sc* pSrcDst, const ZelsFFTSpec_C_32sc* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_32sc_Sfs(const Zel32sc* pSrc, Zel32sc* pDst, const ZelsFFTSpec_C_32sc* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_32sc_ISfs(Zel32sc* pSrcDst, const ZelsFFTSpec_C_32sc* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_32s_Sfs(const Zel32s* pSrcRe, const Zel32s* pSrcIm, Zel32s* pDstRe, Zel32s* pDstIm, const ZelsFFTSpec_C_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_CToC_32s_ISfs(Zel32s* pSrcDstRe, Zel32s* pSrcDstIm, const ZelsFFTSpec_C_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_32s_Sfs(const Zel32s* pSrcRe, const Zel32s* pSrcIm, Zel32s* pDstRe, Zel32s* pDstIm, const ZelsFFTSpec_C_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CToC_32s_ISfs(Zel32s* pSrcDstRe, Zel32s* pSrcDstIm, const ZelsFFTSpec_C_32s* pSpec, int scaleFactor, Zel8u* pBuffer);

ZelStatus zelsFFTFwd_RToCCS_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToCCS_16s_ISfs(Zel16s* pSrcDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPack_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPack_16s_ISfs(Zel16s* pSrcDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPerm_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPerm_16s_ISfs(Zel16s* pSrcDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CCSToR_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CCSToR_16s_ISfs(Zel16s* pSrcDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PackToR_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PackToR_16s_ISfs(Zel16s* pSrcDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PermToR_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PermToR_16s_ISfs(Zel16s* pSrcDst, const ZelsFFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToCCS_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToCCS_32s_ISfs(Zel32s* pSrcDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPack_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPack_32s_ISfs(Zel32s* pSrcDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPerm_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTFwd_RToPerm_32s_ISfs(Zel32s* pSrcDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CCSToR_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CCSToR_32s_ISfs(Zel32s* pSrcDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PackToR_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PackToR_32s_ISfs(Zel32s* pSrcDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PermToR_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_PermToR_32s_ISfs(Zel32s* pSrcDst, const ZelsFFTSpec_R_32s* pSpec, int scaleFactor, Zel8u* pBuffer);

/* A signal of 16 bits and its CCS spectrum of 32 bits. */
ZelStatus zelsFFTFwd_RToCCS_16s32s_Sfs(const Zel16s* pSrc, Zel32s* pDst, const ZelsFFTSpec_R_16s32s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsFFTInv_CCSToR_32s16s_Sfs(const Zel32s* pSrc, Zel16s* pDst, const ZelsFFTSpec_R_16s32s* pSpec, int scaleFactor, Zel8u* pBuffer);

/* clang-format on */

ZELS_END

#endif
