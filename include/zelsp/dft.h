/* Discrete Fourier transforms of any length N.
 *
 * forward: X[k] = sum of x[n] * exp(-2 pi i k n / N)     inverse: x[n] = sum of X[k] * exp(+2 pi i k n / N)
 *
 * A transform reads a specification (spec), made once for its type and length. To make one in your own memory, ask
 * GetSize, provide the memory, and call Init; InitAlloc and Free do the same with memory of the library. Any number of
 * threads may use one spec at the same time, each with a work buffer of its own.
 *
 * The spec's flag chooses what is divided: with zelFftFlagDivFwd the forward result by N, with zelFftFlagDivInv the
 * inverse one, with zelFftFlagDivSqrt both by sqrt(N), with zelFftFlagNoDiv neither. The hint changes nothing.
 *
 * Types: C_32fc, C_64fc and C_16sc are arrays of complex values; C_32f, C_64f and C_16s are two arrays, real and
 * imaginary parts; R_ is a real signal and its spectrum. Source and destination are the same array or don't overlap.
 *
 * Powers of two are fastest, then products of the primes up to 13. A length with a prime factor above 47 (in double
 * precision 73) may take several times as long as those, and as much more memory; the time still grows as N log N.
 */
#ifndef ZELSP_DFT_H
#define ZELSP_DFT_H

#include "zelsp/types.h"

typedef struct ZelsDFTSpec_C_32fc ZelsDFTSpec_C_32fc;
typedef struct ZelsDFTSpec_C_32f ZelsDFTSpec_C_32f;
typedef struct ZelsDFTSpec_R_32f ZelsDFTSpec_R_32f;
typedef struct ZelsDFTSpec_C_64fc ZelsDFTSpec_C_64fc;
typedef struct ZelsDFTSpec_C_64f ZelsDFTSpec_C_64f;
typedef struct ZelsDFTSpec_R_64f ZelsDFTSpec_R_64f;
typedef struct ZelsDFTSpec_C_16sc ZelsDFTSpec_C_16sc;
typedef struct ZelsDFTSpec_C_16s ZelsDFTSpec_C_16s;
typedef struct ZelsDFTSpec_R_16s ZelsDFTSpec_R_16s;
typedef struct ZelsDFTOutOrdSpec_C_32fc ZelsDFTOutOrdSpec_C_32fc;
typedef struct ZelsDFTOutOrdSpec_C_64fc ZelsDFTOutOrdSpec_C_64fc;

ZELS_BEGIN

/* clang-format off */

/* Bytes for the spec, for the buffer that Init needs while it runs, and for the work buffer of a transform (0: none
 * needed). The sizes hold for memory at any address.
 * Every length up to 2^24 is served. Of the longer ones zelErrFftOrder refuses the powers of two that the FFT of the type
 * refuses, and zelErrSize the others from 2^27 on (in double precision 2^26), and those with a large prime factor whose
 * sizes would not fit an int. zelErrFftFlag: none of the four flags. */
ZelStatus zelsDFTGetSize_C_32fc(int len, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsDFTGetSize_C_32f(int len, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsDFTGetSize_R_32f(int len, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsDFTGetSize_C_64fc(int len, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsDFTGetSize_C_64f(int len, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);
ZelStatus zelsDFTGetSize_R_64f(int len, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize);

/* Makes a spec in the memory at pSpec, which is from then on the pointer to pass; it needs no Free, and can't be moved.
 * pBufInit may be null where GetSize reported 0 bytes for it, and is free again afterwards. */
ZelStatus zelsDFTInit_C_32fc(int len, int flag, ZelHint hint, ZelsDFTSpec_C_32fc* pSpec, Zel8u* pBufInit);
ZelStatus zelsDFTInit_C_32f(int len, int flag, ZelHint hint, ZelsDFTSpec_C_32f* pSpec, Zel8u* pBufInit);
ZelStatus zelsDFTInit_R_32f(int len, int flag, ZelHint hint, ZelsDFTSpec_R_32f* pSpec, Zel8u* pBufInit);
ZelStatus zelsDFTInit_C_64fc(int len, int flag, ZelHint hint, ZelsDFTSpec_C_64fc* pSpec, Zel8u* pBufInit);
ZelStatus zelsDFTInit_C_64f(int len, int flag, ZelHint hint, ZelsDFTSpec_C_64f* pSpec, Zel8u* pBufInit);
ZelStatus zelsDFTInit_R_64f(int len, int flag, ZelHint hint, ZelsDFTSpec_R_64f* pSpec, Zel8u* pBufInit);

/* Makes a spec in memory of the library; for 16-bit data this is the only way. A failure leaves *ppSpec as it was.
 * Lengths and flags are refused as by GetSize. For 16-bit data the limits are those of single precision, but the longest
 * power of two gives zelErrSize; and for N = 1 any flag will do. */
ZelStatus zelsDFTInitAlloc_C_32fc(ZelsDFTSpec_C_32fc** ppSpec, int len, int flag, ZelHint hint);
ZelStatus zelsDFTInitAlloc_C_32f(ZelsDFTSpec_C_32f** ppSpec, int len, int flag, ZelHint hint);
ZelStatus zelsDFTInitAlloc_R_32f(ZelsDFTSpec_R_32f** ppSpec, int len, int flag, ZelHint hint);
ZelStatus zelsDFTInitAlloc_C_64fc(ZelsDFTSpec_C_64fc** ppSpec, int len, int flag, ZelHint hint);
ZelStatus zelsDFTInitAlloc_C_64f(ZelsDFTSpec_C_64f** ppSpec, int len, int flag, ZelHint hint);
ZelStatus zelsDFTInitAlloc_R_64f(ZelsDFTSpec_R_64f** ppSpec, int len, int flag, ZelHint hint);
ZelStatus zelsDFTInitAlloc_C_16sc(ZelsDFTSpec_C_16sc** ppSpec, int len, int flag, ZelHint hint);
ZelStatus zelsDFTInitAlloc_C_16s(ZelsDFTSpec_C_16s** ppSpec, int len, int flag, ZelHint hint);
ZelStatus zelsDFTInitAlloc_R_16s(ZelsDFTSpec_R_16s** ppSpec, int len, int flag, ZelHint hint);

/* Gives back a spec that InitAlloc made. */
ZelStatus zelsDFTFree_C_32fc(ZelsDFTSpec_C_32fc* pSpec);
ZelStatus zelsDFTFree_C_32f(ZelsDFTSpec_C_32f* pSpec);
ZelStatus zelsDFTFree_R_32f(ZelsDFTSpec_R_32f* pSpec);
ZelStatus zelsDFTFree_C_64fc(ZelsDFTSpec_C_64fc* pSpec);
ZelStatus zelsDFTFree_C_64f(ZelsDFTSpec_C_64f* pSpec);
ZelStatus zelsDFTFree_R_64f(ZelsDFTSpec_R_64f* pSpec);
ZelStatus zelsDFTFree_C_16sc(ZelsDFTSpec_C_16sc* pSpec);
ZelStatus zelsDFTFree_C_16s(ZelsDFTSpec_C_16s* pSpec);
ZelStatus zelsDFTFree_R_16s(ZelsDFTSpec_R_16s* pSpec);

/* Bytes for the work buffer of a transform with this spec, at any address. They are at most what GetSize tells. */
ZelStatus zelsDFTGetBufSize_C_32fc(const ZelsDFTSpec_C_32fc* pSpec, int* pBufSize);
ZelStatus zelsDFTGetBufSize_C_32f(const ZelsDFTSpec_C_32f* pSpec, int* pBufSize);
ZelStatus zelsDFTGetBufSize_R_32f(const ZelsDFTSpec_R_32f* pSpec, int* pBufSize);
ZelStatus zelsDFTGetBufSize_C_64fc(const ZelsDFTSpec_C_64fc* pSpec, int* pBufSize);
ZelStatus zelsDFTGetBufSize_C_64f(const ZelsDFTSpec_C_64f* pSpec, int* pBufSize);
ZelStatus zelsDFTGetBufSize_R_64f(const ZelsDFTSpec_R_64f* pSpec, int* pBufSize);
ZelStatus zelsDFTGetBufSize_C_16sc(const ZelsDFTSpec_C_16sc* pSpec, int* pBufSize);
ZelStatus zelsDFTGetBufSize_C_16s(const ZelsDFTSpec_C_16s* pSpec, int* pBufSize);
ZelStatus zelsDFTGetBufSize_R_16s(const ZelsDFTSpec_R_16s* pSpec, int* pBufSize);

/* Complex transforms; each array has N elements. pBuffer is the work buffer; with a null pointer the call allocates one
 * where it needs one, and may fail with zelErrMemAlloc. zelErrKindMismatch: the spec is of another type. A call that
 * fails has written nothing. */
ZelStatus zelsDFTFwd_CToC_32fc(const Zel32fc* pSrc, Zel32fc* pDst, const ZelsDFTSpec_C_32fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTInv_CToC_32fc(const Zel32fc* pSrc, Zel32fc* pDst, const ZelsDFTSpec_C_32fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_CToC_64fc(const Zel64fc* pSrc, Zel64fc* pDst, const ZelsDFTSpec_C_64fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTInv_CToC_64fc(const Zel64fc* pSrc, Zel64fc* pDst, const ZelsDFTSpec_C_64fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_CToC_32f(const Zel32f* pSrcRe, const Zel32f* pSrcIm, Zel32f* pDstRe, Zel32f* pDstIm, const ZelsDFTSpec_C_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTInv_CToC_32f(const Zel32f* pSrcRe, const Zel32f* pSrcIm, Zel32f* pDstRe, Zel32f* pDstIm, const ZelsDFTSpec_C_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_CToC_64f(const Zel64f* pSrcRe, const Zel64f* pSrcIm, Zel64f* pDstRe, Zel64f* pDstIm, const ZelsDFTSpec_C_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTInv_CToC_64f(const Zel64f* pSrcRe, const Zel64f* pSrcIm, Zel64f* pDstRe, Zel64f* pDstIm, const ZelsDFTSpec_C_64f* pSpec, Zel8u* pBuffer);

/* Transforms of N real values. The lower half of the spectrum tells all of it. It stands in one of three formats; a
 * complex value takes two elements, and X[0] is real, as is X[N/2] for an even N:
 *         even N                                                 odd N = 2 h + 1
 *   CCS   N + 2 elements: X[0], 0, X[1], ..., X[N/2], 0          N + 1 elements: X[0], 0, X[1], ..., X[h]
 *   Pack  N elements: X[0], X[1], ..., X[N/2 - 1], X[N/2]        N elements: X[0], X[1], ..., X[h]
 *   Perm  N elements: X[0], X[N/2], X[1], ..., X[N/2 - 1]        the same as Pack
 * The inverse ignores what stands in place of the zeros. In place, the array has room for the longer side. */
ZelStatus zelsDFTFwd_RToCCS_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsDFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_RToPack_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsDFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_RToPerm_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsDFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTInv_CCSToR_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsDFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTInv_PackToR_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsDFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTInv_PermToR_32f(const Zel32f* pSrc, Zel32f* pDst, const ZelsDFTSpec_R_32f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_RToCCS_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsDFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_RToPack_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsDFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_RToPerm_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsDFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTInv_CCSToR_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsDFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTInv_PackToR_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsDFTSpec_R_64f* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTInv_PermToR_64f(const Zel64f* pSrc, Zel64f* pDst, const ZelsDFTSpec_R_64f* pSpec, Zel8u* pBuffer);

/* 16-bit data, transformed in single precision. The result is multiplied by 2^-scaleFactor, rounded to the nearest
 * integer, halves to the even one (for N = 1: up), and saturated. */
ZelStatus zelsDFTFwd_CToC_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, const ZelsDFTSpec_C_16sc* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDFTInv_CToC_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, const ZelsDFTSpec_C_16sc* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_CToC_16s_Sfs(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel16s* pDstRe, Zel16s* pDstIm, const ZelsDFTSpec_C_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDFTInv_CToC_16s_Sfs(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel16s* pDstRe, Zel16s* pDstIm, const ZelsDFTSpec_C_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_RToCCS_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsDFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_RToPack_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsDFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDFTFwd_RToPerm_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsDFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDFTInv_CCSToR_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsDFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDFTInv_PackToR_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsDFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);
ZelStatus zelsDFTInv_PermToR_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, const ZelsDFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer);

/* Out-of-order transforms of complex values: the forward one may leave the spectrum in another order, and the inverse one
 * takes it in that order. They serve where the order doesn't matter, as in a convolution, which multiplies two spectra
 * value by value. Out of order they work in the destination alone, which saves memory, and time for long signals.
 *
 * The order is the natural one unless N is no power of two and
 *   for 32fc is 2000 or more and has no prime factor above 47;
 *   for 64fc is 5000 or more and has no prime factor above 89; or above 73 on low-power processors, where the
 *   targetCode of zelsGetLibVersion is "d4".
 * Then list the radices R0, R1, ...: the odd prime factors of N from the largest down, each as often as it divides N; a 4
 * for each factor 4; and a 2 if one is left. Write k = d0 + R0 * (d1 + R1 * (d2 + ...)), each digit below its radix. X[k]
 * stands at d0 * N / R0 + d1 * N / (R0 * R1) + ... For N = 2000 = 5 * 5 * 5 * 4 * 4, X[1] stands at 400 and X[5] at 80.
 *
 * Everything else is as for the functions above. */
ZelStatus zelsDFTOutOrdInitAlloc_C_32fc(ZelsDFTOutOrdSpec_C_32fc** ppSpec, int len, int flag, ZelHint hint);
ZelStatus zelsDFTOutOrdInitAlloc_C_64fc(ZelsDFTOutOrdSpec_C_64fc** ppSpec, int len, int flag, ZelHint hint);
ZelStatus zelsDFTOutOrdFree_C_32fc(ZelsDFTOutOrdSpec_C_32fc* pSpec);
ZelStatus zelsDFTOutOrdFree_C_64fc(ZelsDFTOutOrdSpec_C_64fc* pSpec);
ZelStatus zelsDFTOutOrdGetBufSize_C_32fc(const ZelsDFTOutOrdSpec_C_32fc* pSpec, int* pBufSize);
ZelStatus zelsDFTOutOrdGetBufSize_C_64fc(const ZelsDFTOutOrdSpec_C_64fc* pSpec, int* pBufSize);
ZelStatus zelsDFTOutOrdFwd_CToC_32fc(const Zel32fc* pSrc, Zel32fc* pDst, const ZelsDFTOutOrdSpec_C_32fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTOutOrdInv_CToC_32fc(const Zel32fc* pSrc, Zel32fc* pDst, const ZelsDFTOutOrdSpec_C_32fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTOutOrdFwd_CToC_64fc(const Zel64fc* pSrc, Zel64fc* pDst, const ZelsDFTOutOrdSpec_C_64fc* pSpec, Zel8u* pBuffer);
ZelStatus zelsDFTOutOrdInv_CToC_64fc(const Zel64fc* pSrc, Zel64fc* pDst, const ZelsDFTOutOrdSpec_C_64fc* pSpec, Zel8u* pBuffer);

/* clang-format on */

ZELS_END

#endif
