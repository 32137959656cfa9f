/* Convolutions and correlations.
 *
 * Elements beyond the ends of a vector don't exist: nothing wraps around, but in the cyclic forms, and an output
 * without a term is 0. A destination overlaps no source and no buffer, again but for the cyclic forms.
 *
 * Short jobs are summed directly, long ones go through the FFT. Both agree within rounding; by FFT the error of an
 * output goes with the size of the largest ones, and an infinity or a NaN spoils outputs that don't hold it.
 * zelErrFftOrder: the vectors are too long for the FFT or its buffer.
 *
 * Functions without pBuffer choose by the lengths and allocate what they need (zelErrMemAlloc). Those with it never
 * allocate. Their algType is a method, zelAlgTypeAuto, zelAlgTypeDirect or zelAlgTypeFft, to which correlations may add
 * a normalisation; zelErrAlgType for anything else in its lower 16 bits. pBuffer, at any address, has the bytes that
 * GetBufferSize reports for the same arguments, and keeps nothing between calls. After zelErrDataType and
 * zelErrFftOrder the reported size is 0.
 *
 * The forms 16s_Sfs, but for the cyclic one, compute in single precision; the result is multiplied by 2^-scaleFactor,
 * rounded to the nearest integer, halves to the even one, and saturated.
 */
#ifndef ZELSP_CORR_H
#define ZELSP_CORR_H

#include "zelsp/types.h"

ZELS_BEGIN

/* clang-format off */

/* Convolution: pDst[n] = sum of pSrc1[k] * pSrc2[n - k], for all src1Len + src2Len - 1 values of n. By FFT from 512
 * outputs on, if both vectors have 64 elements or more. */
ZelStatus zelsConv_32f(const Zel32f* pSrc1, int src1Len, const Zel32f* pSrc2, int src2Len, Zel32f* pDst);
ZelStatus zelsConv_64f(const Zel64f* pSrc1, int src1Len, const Zel64f* pSrc2, int src2Len, Zel64f* pDst);
ZelStatus zelsConv_16s_Sfs(const Zel16s* pSrc1, int src1Len, const Zel16s* pSrc2, int src2Len, Zel16s* pDst, int scaleFactor);

/* The same with a method and a buffer, which must not be null even where it isn't used. dataType is one of the two real
 * types; of algType only the lower 8 bits count. */
ZelStatus zelsConvolveGetBufferSize(int src1Len, int src2Len, ZelDataType dataType, int algType, int* pBufferSize);
ZelStatus zelsConvolve_32f(const Zel32f* pSrc1, int src1Len, const Zel32f* pSrc2, int src2Len, Zel32f* pDst, int algType, Zel8u* pBuffer);
ZelStatus zelsConvolve_64f(const Zel64f* pSrc1, int src1Len, const Zel64f* pSrc2, int src2Len, Zel64f* pDst, int algType, Zel8u* pBuffer);

/* dstLen outputs of a convolution, from the one at `bias` on, summed directly. pSrc2 points at element `bias` of a vector
 * of src2Len elements, which so reaches from pSrc2[-bias] to pSrc2[src2Len - bias - 1]; bias may be any number.
 * pDst[n] = sum of pSrc1[k] * pSrc2[n - k]. Only elements that enter an output are read. With three equal lengths and no
 * bias, a pSrc1[k] that isn't finite may also spoil the three outputs before pDst[k]. */
ZelStatus zelsConvBiased_32f(const Zel32f* pSrc1, int src1Len, const Zel32f* pSrc2, int src2Len, Zel32f* pDst, int dstLen, int bias);

/* Cyclic convolution of N = 4 or 8 elements: pDst[n] = sum of pSrc1[k] * pSrc2[(n - k) mod N]. pDst may be a source. The
 * 16-bit sums wrap around in 32 bits; they are multiplied by 2^-scaleFactor, rounded down and saturated. */
ZelStatus zelsConvCyclic4x4_32f32fc(const Zel32f* pSrc1, const Zel32fc* pSrc2, Zel32fc* pDst);
ZelStatus zelsConvCyclic8x8_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, Zel32f* pDst);
ZelStatus zelsConvCyclic8x8_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int scaleFactor);

/* Cross-correlation: pDst[n] = sum of conj(pSrc1[k]) * pSrc2[k + lag] with lag = lowLag + n, for n below dstLen. So where
 * pSrc2 is pSrc1 delayed by d, the peak lies at lag d. The lags from 1 - src1Len to src2Len - 1 have terms; lowLag may be
 * any number. By FFT where the number of such lags in the window, times the shorter length and divided by the longer one,
 * reaches 384 (32f, 16s_Sfs), 256 (32fc) or 512 (64f, 64fc). 16s64s is always direct, and exact. */
ZelStatus zelsCrossCorr_32f(const Zel32f* pSrc1, int src1Len, const Zel32f* pSrc2, int src2Len, Zel32f* pDst, int dstLen, int lowLag);
ZelStatus zelsCrossCorr_64f(const Zel64f* pSrc1, int src1Len, const Zel64f* pSrc2, int src2Len, Zel64f* pDst, int dstLen, int lowLag);
ZelStatus zelsCrossCorr_32fc(const Zel32fc* pSrc1, int src1Len, const Zel32fc* pSrc2, int src2Len, Zel32fc* pDst, int dstLen, int lowLag);
ZelStatus zelsCrossCorr_64fc(const Zel64fc* pSrc1, int src1Len, const Zel64fc* pSrc2, int src2Len, Zel64fc* pDst, int dstLen, int lowLag);
ZelStatus zelsCrossCorr_16s_Sfs(const Zel16s* pSrc1, int src1Len, const Zel16s* pSrc2, int src2Len, Zel16s* pDst, int dstLen, int lowLag, int scaleFactor);
ZelStatus zelsCrossCorr_16s64s(const Zel16s* pSrc1, int src1Len, const Zel16s* pSrc2, int src2Len, Zel64s* pDst, int dstLen, int lowLag);

/* The same with a method, a normalisation and a buffer, which may be null where its size is 0. zelAlgTypeNormBiased divides
 * by the shorter length, zelAlgTypeNormUnbiased each lag by the number of its terms. An unknown normalisation is reported
 * after the plain result is written, and only if a lag of the window has terms. */
ZelStatus zelsCrossCorrNormGetBufferSize(int src1Len, int src2Len, int dstLen, int lowLag, ZelDataType dataType, int algType, int* pBufferSize);
ZelStatus zelsCrossCorrNorm_32f(const Zel32f* pSrc1, int src1Len, const Zel32f* pSrc2, int src2Len, Zel32f* pDst, int dstLen, int lowLag, int algType, Zel8u* pBuffer);
ZelStatus zelsCrossCorrNorm_64f(const Zel64f* pSrc1, int src1Len, const Zel64f* pSrc2, int src2Len, Zel64f* pDst, int dstLen, int lowLag, int algType, Zel8u* pBuffer);
ZelStatus zelsCrossCorrNorm_32fc(const Zel32fc* pSrc1, int src1Len, const Zel32fc* pSrc2, int src2Len, Zel32fc* pDst, int dstLen, int lowLag, int algType, Zel8u* pBuffer);
ZelStatus zelsCrossCorrNorm_64fc(const Zel64fc* pSrc1, int src1Len, const Zel64fc* pSrc2, int src2Len, Zel64fc* pDst, int dstLen, int lowLag, int algType, Zel8u* pBuffer);

/* Autocorrelation: pDst[n] = sum of conj(pSrc[k]) * pSrc[k + n], for the lags n below dstLen; from srcLen on they are 0.
 * NormA multiplies by 1 / srcLen, a factor of single precision for all types; NormB divides lag n by srcLen - n. By FFT
 * where both lengths reach 856 (real types), 152 (32fc) or 368 (64fc). A call for no more than 5 lags of 32f or 2 of 32fc,
 * such as for the energy alone, sums in double precision. */
ZelStatus zelsAutoCorr_32f(const Zel32f* pSrc, int srcLen, Zel32f* pDst, int dstLen);
ZelStatus zelsAutoCorr_64f(const Zel64f* pSrc, int srcLen, Zel64f* pDst, int dstLen);
ZelStatus zelsAutoCorr_32fc(const Zel32fc* pSrc, int srcLen, Zel32fc* pDst, int dstLen);
ZelStatus zelsAutoCorr_64fc(const Zel64fc* pSrc, int srcLen, Zel64fc* pDst, int dstLen);
ZelStatus zelsAutoCorr_16s_Sfs(const Zel16s* pSrc, int srcLen, Zel16s* pDst, int dstLen, int scaleFactor);
ZelStatus zelsAutoCorr_NormA_32f(const Zel32f* pSrc, int srcLen, Zel32f* pDst, int dstLen);
ZelStatus zelsAutoCorr_NormA_64f(const Zel64f* pSrc, int srcLen, Zel64f* pDst, int dstLen);
ZelStatus zelsAutoCorr_NormA_32fc(const Zel32fc* pSrc, int srcLen, Zel32fc* pDst, int dstLen);
ZelStatus zelsAutoCorr_NormA_64fc(const Zel64fc* pSrc, int srcLen, Zel64fc* pDst, int dstLen);
ZelStatus zelsAutoCorr_NormA_16s_Sfs(const Zel16s* pSrc, int srcLen, Zel16s* pDst, int dstLen, int scaleFactor);
ZelStatus zelsAutoCorr_NormB_32f(const Zel32f* pSrc, int srcLen, Zel32f* pDst, int dstLen);
ZelStatus zelsAutoCorr_NormB_64f(const Zel64f* pSrc, int srcLen, Zel64f* pDst, int dstLen);
ZelStatus zelsAutoCorr_NormB_32fc(const Zel32fc* pSrc, int srcLen, Zel32fc* pDst, int dstLen);
ZelStatus zelsAutoCorr_NormB_64fc(const Zel64fc* pSrc, int srcLen, Zel64fc* pDst, int dstLen);
ZelStatus zelsAutoCorr_NormB_16s_Sfs(const Zel16s* pSrc, int srcLen, Zel16s* pDst, int dstLen, int scaleFactor);

/* The same with a method, a normalisation and a buffer, which must not be null even where it isn't used.
 * zelAlgTypeNormBiased is NormA, but with a factor of double precision for 64fc; zelAlgTypeNormUnbiased is NormB. An
 * unknown normalisation is reported after the plain result is written. */
ZelStatus zelsAutoCorrNormGetBufferSize(int srcLen, int dstLen, ZelDataType dataType, int algType, int* pBufferSize);
ZelStatus zelsAutoCorrNorm_32f(const Zel32f* pSrc, int srcLen, Zel32f* pDst, int dstLen, int algType, Zel8u* pBuffer);
ZelStatus zelsAutoCorrNorm_64f(const Zel64f* pSrc, int srcLen, Zel64f* pDst, int dstLen, int algType, Zel8u* pBuffer);
ZelStatus zelsAutoCorrNorm_32fc(const Zel32fc* pSrc, int srcLen, Zel32fc* pDst, int dstLen, int algType, Zel8u* pBuffer);
ZelStatus zelsAutoCorrNorm_64fc(const Zel64fc* pSrc, int srcLen, Zel64fc* pDst, int dstLen, int algType, Zel8u* pBuffer);

/* clang-format on */

ZELS_END

#endif
