/* Discrete cosine transforms of N real values, for every N from 1 on, scaled so that they keep a signal's energy.
 *
 * forward (DCT-II):  y[k] = c(k) * sum over n of x[n] * cos(pi * (2n + 1) * k / (2N))
 * inverse (DCT-III): x[n] = sum over k of c(k) * y[k] * cos(pi * (2n + 1) * k / (2N))
 * with c(0) = sqrt(1 / N) and c(k) = sqrt(2 / N) for the other k. Each undoes the other.
 *
 * A transform reads a specification (spec), made once for its direction, type and length. To make one in your own
 * memory, ask GetSize, provide the memory, and call Init; InitAlloc and Free do the same with memory of the library.
 * Any number of threads may use one spec at the same time, each with a work buffer of its own. A spec of another
 * direction or type gives zelErrKindMismatch. The hint has no effect.
 *
 * Powers of two are fastest, and go up to 2^27 (64f: 2^26). Other lengths lie below 2^25 (64f: 2^24). From about a
 * hundred on, an even one without a prime factor above 13, such as 480 or 1152, takes up to 1.5 times as long for each
 * value, and one with a large prime factor about 5 times. Odd lengths take twice as long as even ones.
 */
#ifndef ZELSP_DCT_H
#define ZELSP_DCT_H

#include "zelsp/types.h"

typedef struct ZelsDCTFwdSpec_16s ZelsDCTFwdSpec_16s;
typedef struct ZelsDCTFwdSpec_32f ZelsDCTFwdSpec_32f;
typedef struct ZelsDCTFwdSpec_64f ZelsDCTFwdSpec_64f;
typedef struct ZelsDCTInvSpec_16s ZelsDCTInvSpec_16s;
typedef struct ZelsDCTInvSpec_32f ZelsDCTInvSpec_32f;
typedef struct ZelsDCTInvSpec_64f ZelsDCTInvSpec_64f;

ZELS_BEGIN

/* clang-format off */

/* Bytes for the spec, for the buffer that Init needs while it runs, and for the work buffer of a transform (0: none
 * needed). The sizes hold for memory at any address. zelErrSize: this type has no transform of that length. */
ZelStatus zelsDCTFwdGetSize_16s(int len, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsDCTFwdGetSize_32f(int len, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsDCTFwdGetSize_64f(int len, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsDCTInvGetSize_16s(int len, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsDCTInvGetSize_32f(int len, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsDCTInvGetSize_64f(int len, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);

/* Makes a spec in pMemSpec and stores its address, which lies inside that memory, at ppSpec. pBufInit may be null where
 * GetSize reported 0 bytes for it, and is free again afterwards. */
ZelStatus zelsDCTFwdInit_16s(ZelsDCTFwdSpec_16s** ppSpec, int len, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsDCTFwdInit_32f(ZelsDCTFwdSpec_32f** ppSpec, int len, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsDCTFwdInit_64f(ZelsDCTFwdSpec_64f** ppSpec, int len, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsDCTInvInit_16s(ZelsDCTInvSpec_16s** ppSpec, int len, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsDCTInvInit_32f(ZelsDCTInvSpec_32f** ppSpec, int len, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);
ZelStatus zelsDCTInvInit_64f(ZelsDCTInvSpec_64f** ppSpec, int len, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);

/* Makes a spec in memory of the library. Free gives it back. */
ZelStatus zelsDCTFwdInitAlloc_16s(ZelsDCTFwdSpec_16s** ppSpec, int len, ZelHint hint);
ZelStatus zelsDCTFwdInitAlloc_32f(ZelsDCTFwdSpec_32f** ppSpec, int len, ZelHint hint);
ZelStatus zelsDCTFwdInitAlloc_64f(ZelsDCTFwdSpec_64f** ppSpec, int len, ZelHint hint);
ZelStatus zelsDCTInvInitAlloc_16s(ZelsDCTInvSpec_16s** ppSpec, int len, ZelHint hint);
ZelStatus zelsDCTInvInitAlloc_32f(ZelsDCTInvSpec_32f** ppSpec, int len, ZelHint hint);
ZelStatus zelsDCTInvInitAlloc_64f(ZelsDCTInvSpec_64f** ppSpec, int len, ZelHint hint);

/* Ends a spec. Memory given to Init stays yours; a later use of the spec in it is answered with zelErrKindMismatch. */
ZelStatus zelsDCTFwdFree_16s(ZelsDCTFwdSpec_16s* pSpec);
ZelStatus zelsDCTFwdFree_32f(ZelsDCTFwdSpec_32f* pSpec);
ZelStatus zelsDCTFwdFree_64f(ZelsDCTFwdSpec_64f* pSpec);
ZelStatus zelsDCTInvFree_16s(ZelsDCTInvSpec_16s* pSpec);
ZelStatus zelsDCTInvFree_32f(ZelsDCTInvSpec_32f* pSpec);
ZelStatus zelsDCTInvFree_64f(ZelsDCTInvSpec_64f* pSpec);

/* Bytes for the work buffer of a transform with this spec. */
ZelStatus zelsDCTFwdGetBufSize_16s(const ZelsDCTFwdSpec_16s* pSpec, int* pBufSize);
ZelStatus zelsDCTFwdGetBufSize_32f(const ZelsDCTFwdSpec_32f* pSpec, int* pBufSize);
ZelStatus zelsDCTFwdGetBufSize_64f(const ZelsDCTFwdSpec_64f* pSpec, int* pBufSize);
ZelStatus zelsDCTInvGetBufSize_16s(const ZelsDCTInvSpec_16s* pSpec, int* pBufSize);
ZelStatus zelsDCTInvGetBufSize_32f(const ZelsDCTInvSpec_32f* pSpec, int* pBufSize);
ZelStatus zelsDCTInvGetBufSize_64f(const ZelsDCTInvSpec_64f* pSpec, int* pBufSize);

/* The transforms. Source and destination hold N elements each, and are the same array or don't overlap. pBuffer is the
 * work buffer; with a null pointer the call allocates one where it needs one. */
ZelStatus zelsDCTFwd_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsDCTFwdSpec_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDCTFwd_32f_I(Zel32f* pSrcDst, const ZelsDCTFwdSpec_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDCTFwd_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsDCTFwdSpec_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDCTFwd_64f_I(Zel64f* pSrcDst, const ZelsDCTFwdSpec_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDCTInv_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsDCTInvSpec_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDCTInv_32f_I(Zel32f* pSrcDst, const ZelsDCTInvSpec_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDCTInv_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsDCTInvSpec_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDCTInv_64f_I(Zel64f* pSrcDst, const ZelsDCTInvSpec_64f* pSpec, Zel8u* pBuffer);

/* The same for 16-bit data, computed in single precision. The results are multiplied by 2^-scaleFactor, rounded to the
 * nearest integer, halves to the even one (for N = 1 upward), and limited to the range of the type. */
ZelStatus zelsDCTFwd_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsDCTFwdSpec_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDCTFwd_16s_ISfs(Zel16s* pSrcDst, const ZelsDCTFwdSpec_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDCTInv_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsDCTInvSpec_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDCTInv_16s_ISfs(Zel16s* pSrcDst, const ZelsDCTInvSpec_16s* pSpec, int scaleFactor, Zel8u* pBuffer);

/* clang-format on */

ZELS_END

#endif
