/* Statistics: sums, means, deviations, extrema, norms, dot products, counts and running averages.
 *
 * A source has len elements, at any address, and is only read; a result is one element. A null pointer gives
 * zelErrNullPtr, then a len below 1 zelErrSize (an unsigned one also from 2^31 on), and nothing is written. Nothing is
 * allocated. Positions count from 0. Functions whose names end in Sfs multiply their result by 2^-scaleFactor, round it
 * as said below and limit it to the range of its type. A hint other than zelHintFast asks for accuracy. Arithmetic
 * follows the thread's floating-point settings.
 *
 * What may surprise:
 * - The same call always gives the same bits. But the order in which floating-point numbers are added depends on len
 *   and on the addresses of the sources modulo 16, so the same data elsewhere can give other last bits.
 * - A NaN doesn't reliably come out of an extremum or an infinity norm, nor is it reliably ignored: it can hide the
 *   true extremum. That, and which of +0 and -0 wins, depends on len and on the address modulo 32. zelsMaxOrder_32f and
 *   zelsMaxOrder_64f tell whether all elements are finite.
 * - Extended precision, in the sums, means and deviations of floats and the deviations of integers, is what the thread
 *   has set the x87 unit to: 64 bits as a rule, but 53 (16 digits, not 19) in most Windows programs.
 * - The deviation of data far from 0 is inexact: see there. */
#ifndef ZELSP_STATS_H
#define ZELSP_STATS_H

#include "zelsp/types.h"

ZELS_BEGIN

/* The sum of the elements. Floats are added in extended precision, at any address in the same order; with zelHintFast
 * in single precision, many times faster. Sums of integers are exact before they are scaled; they are rounded in the
 * thread's direction, those of 32-bit elements always to the nearest integer, halves to the even one. */
ZelStatus zelsSum_32f(const Zel32f* pSrc, int len, Zel32f* pSum, ZelHint hint);
ZelStatus zelsSum_32fc(const Zel32fc* pSrc, int len, Zel32fc* pSum, ZelHint hint);
ZelStatus zelsSum_64f(const Zel64f* pSrc, int len, Zel64f* pSum);
ZelStatus zelsSum_64fc(const Zel64fc* pSrc, int len, Zel64fc* pSum);
ZelStatus zelsSum_16s_Sfs(const Zel16s* pSrc, int len, Zel16s* pSum, int scaleFactor);
ZelStatus zelsSum_16s32s_Sfs(const Zel16s* pSrc, int len, Zel32s* pSum, int scaleFactor);
ZelStatus zelsSum_16sc_Sfs(const Zel16sc* pSrc, int len, Zel16sc* pSum, int scaleFactor);
ZelStatus zelsSum_16sc32sc_Sfs(const Zel16sc* pSrc, int len, Zel32sc* pSum, int scaleFactor);
ZelStatus zelsSum_32s_Sfs(const Zel32s* pSrc, int len, Zel32s* pSum, int scaleFactor);

/* That sum divided by len; zelsMean_64fc multiplies by 1 / len. Means of 16-bit elements are scaled and then rounded in
 * the thread's direction. zelsMean_32s_Sfs rounds the mean to the nearest integer, halves to the even one, and scales
 * that, halves away from zero. Only with a scaleFactor from -31 to -1 and a sum that fits 32 bits does it scale first.
 */
ZelStatus zelsMean_32f(const Zel32f* pSrc, int len, Zel32f* pMean, ZelHint hint);
ZelStatus zelsMean_32fc(const Zel32fc* pSrc, int len, Zel32fc* pMean, ZelHint hint);
ZelStatus zelsMean_64f(const Zel64f* pSrc, int len, Zel64f* pMean);
ZelStatus zelsMean_64fc(const Zel64fc* pSrc, int len, Zel64fc* pMean);
ZelStatus zelsMean_16s_Sfs(const Zel16s* pSrc, int len, Zel16s* pMean, int scaleFactor);
ZelStatus zelsMean_16sc_Sfs(const Zel16sc* pSrc, int len, Zel16sc* pMean, int scaleFactor);
ZelStatus zelsMean_32s_Sfs(const Zel32s* pSrc, int len, Zel32s* pMean, int scaleFactor);

/* The standard deviation sqrt((len * Q - S * S) / (len * (len - 1))), S being the sum of the elements and Q that of
 * their squares; alone or with the mean S / len. A len below 2 gives zelErrSize.
 *
 * The difference cancels where the mean is much larger than the deviation: for a ratio of 10^k, 2k digits are lost, of
 * 19 for floats, 7 for floats with zelHintFast and 16 for doubles. Subtract an estimate of the mean from such data
 * first. A difference below 0 gives the deviation 0. So do an infinite element and a NaN, though among floats a NaN
 * without its sign bit comes out; only the mean is sure to show them. With zelHintFast the squares are floats and
 * overflow for elements beyond 1.8e19; zelsMeanStdDev_32f is accurate whatever the hint. Integer results are rounded in
 * the thread's direction. */
ZelStatus zelsStdDev_32f(const Zel32f* pSrc, int len, Zel32f* pStdDev, ZelHint hint);
ZelStatus zelsStdDev_64f(const Zel64f* pSrc, int len, Zel64f* pStdDev);
ZelStatus zelsStdDev_16s_Sfs(const Zel16s* pSrc, int len, Zel16s* pStdDev, int scaleFactor);
ZelStatus zelsStdDev_16s32s_Sfs(const Zel16s* pSrc, int len, Zel32s* pStdDev, int scaleFactor);
ZelStatus zelsMeanStdDev_32f(const Zel32f* pSrc, int len, Zel32f* pMean, Zel32f* pStdDev, ZelHint hint);
ZelStatus zelsMeanStdDev_64f(const Zel64f* pSrc, int len, Zel64f* pMean, Zel64f* pStdDev);
ZelStatus zelsMeanStdDev_16s_Sfs(const Zel16s* pSrc, int len, Zel16s* pMean, Zel16s* pStdDev, int scaleFactor);
ZelStatus zelsMeanStdDev_16s32s_Sfs(const Zel16s* pSrc, int len, Zel32s* pMean, Zel32s* pStdDev, int scaleFactor);

/* The greatest or the least element; with Indx also the first position that holds it, unless pIndx is null. */
ZelStatus zelsMax_16s(const Zel16s* pSrc, int len, Zel16s* pMax);
ZelStatus zelsMax_32s(const Zel32s* pSrc, int len, Zel32s* pMax);
ZelStatus zelsMax_32f(const Zel32f* pSrc, int len, Zel32f* pMax);
ZelStatus zelsMax_64f(const Zel64f* pSrc, int len, Zel64f* pMax);
ZelStatus zelsMin_16s(const Zel16s* pSrc, int len, Zel16s* pMin);
ZelStatus zelsMin_32s(const Zel32s* pSrc, int len, Zel32s* pMin);
ZelStatus zelsMin_32f(const Zel32f* pSrc, int len, Zel32f* pMin);
ZelStatus zelsMin_64f(const Zel64f* pSrc, int len, Zel64f* pMin);
ZelStatus zelsMaxIndx_16s(const Zel16s* pSrc, int len, Zel16s* pMax, int* pIndx);
ZelStatus zelsMaxIndx_32s(const Zel32s* pSrc, int len, Zel32s* pMax, int* pIndx);
ZelStatus zelsMaxIndx_32f(const Zel32f* pSrc, int len, Zel32f* pMax, int* pIndx);
ZelStatus zelsMaxIndx_64f(const Zel64f* pSrc, int len, Zel64f* pMax, int* pIndx);
ZelStatus zelsMinIndx_16s(const Zel16s* pSrc, int len, Zel16s* pMin, int* pIndx);
ZelStatus zelsMinIndx_32s(const Zel32s* pSrc, int len, Zel32s* pMin, int* pIndx);
ZelStatus zelsMinIndx_32f(const Zel32f* pSrc, int len, Zel32f* pMin, int* pIndx);
ZelStatus zelsMinIndx_64f(const Zel64f* pSrc, int len, Zel64f* pMin, int* pIndx);

/* The same of the magnitudes. The least integer of a type has the magnitude of the greatest. */
ZelStatus zelsMaxAbs_16s(const Zel16s* pSrc, int len, Zel16s* pMaxAbs);
ZelStatus zelsMaxAbs_32s(const Zel32s* pSrc, int len, Zel32s* pMaxAbs);
ZelStatus zelsMinAbs_16s(const Zel16s* pSrc, int len, Zel16s* pMinAbs);
ZelStatus zelsMinAbs_32s(const Zel32s* pSrc, int len, Zel32s* pMinAbs);
ZelStatus zelsMaxAbsIndx_16s(const Zel16s* pSrc, int len, Zel16s* pMaxAbs, int* pIndx);
ZelStatus zelsMaxAbsIndx_32s(const Zel32s* pSrc, int len, Zel32s* pMaxAbs, int* pIndx);
ZelStatus zelsMinAbsIndx_16s(const Zel16s* pSrc, int len, Zel16s* pMinAbs, int* pIndx);
ZelStatus zelsMinAbsIndx_32s(const Zel32s* pSrc, int len, Zel32s* pMinAbs, int* pIndx);

/* Both extrema; with Indx also the first positions that hold them, 0 for a NaN. No pointer may be null. */
ZelStatus zelsMinMax_8u(const Zel8u* pSrc, int len, Zel8u* pMin, Zel8u* pMax);
ZelStatus zelsMinMax_16u(const Zel16u* pSrc, int len, Zel16u* pMin, Zel16u* pMax);
ZelStatus zelsMinMax_16s(const Zel16s* pSrc, int len, Zel16s* pMin, Zel16s* pMax);
ZelStatus zelsMinMax_32u(const Zel32u* pSrc, int len, Zel32u* pMin, Zel32u* pMax);
ZelStatus zelsMinMax_32s(const Zel32s* pSrc, int len, Zel32s* pMin, Zel32s* pMax);
ZelStatus zelsMinMax_32f(const Zel32f* pSrc, int len, Zel32f* pMin, Zel32f* pMax);
ZelStatus zelsMinMax_64f(const Zel64f* pSrc, int len, Zel64f* pMin, Zel64f* pMax);
ZelStatus zelsMinMaxIndx_8u(const Zel8u* pSrc, int len, Zel8u* pMin, int* pMinIndx, Zel8u* pMax, int* pMaxIndx);
ZelStatus zelsMinMaxIndx_16u(const Zel16u* pSrc, int len, Zel16u* pMin, int* pMinIndx, Zel16u* pMax, int* pMaxIndx);
ZelStatus zelsMinMaxIndx_16s(const Zel16s* pSrc, int len, Zel16s* pMin, int* pMinIndx, Zel16s* pMax, int* pMaxIndx);
ZelStatus zelsMinMaxIndx_32u(const Zel32u* pSrc, int len, Zel32u* pMin, int* pMinIndx, Zel32u* pMax, int* pMaxIndx);
ZelStatus zelsMinMaxIndx_32s(const Zel32s* pSrc, int len, Zel32s* pMin, int* pMinIndx, Zel32s* pMax, int* pMaxIndx);
ZelStatus zelsMinMaxIndx_32f(const Zel32f* pSrc, int len, Zel32f* pMin, int* pMinIndx, Zel32f* pMax, int* pMaxIndx);
ZelStatus zelsMinMaxIndx_64f(const Zel64f* pSrc, int len, Zel64f* pMin, int* pMinIndx, Zel64f* pMax, int* pMaxIndx);

/* pDst[i] = the greater or the lesser of pSrc1[i] and pSrc2[i]; where they are equal or one is a NaN, pSrc2[i]. pDst
 * has len elements, and is one of the sources or doesn't overlap them. */
ZelStatus zelsMaxEvery_8u(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel8u* pDst, Zel32u len);
ZelStatus zelsMaxEvery_16u(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, Zel32u len);
ZelStatus zelsMaxEvery_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, Zel32f* pDst, Zel32u len);
ZelStatus zelsMaxEvery_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, Zel64f* pDst, Zel32u len);
ZelStatus zelsMinEvery_8u(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel8u* pDst, Zel32u len);
ZelStatus zelsMinEvery_16u(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, Zel32u len);
ZelStatus zelsMinEvery_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, Zel32f* pDst, Zel32u len);
ZelStatus zelsMinEvery_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, Zel64f* pDst, Zel32u len);

/* pSrcDst[i] = the greater or the lesser of pSrc[i] and pSrcDst[i]. Where they are equal or one is a NaN, pSrcDst[i]
 * stays; only zelsMinEvery_64f_I takes pSrc[i] then. */
ZelStatus zelsMaxEvery_8u_I(const Zel8u* pSrc, Zel8u* pSrcDst, int len);
ZelStatus zelsMaxEvery_16u_I(const Zel16u* pSrc, Zel16u* pSrcDst, int len);
ZelStatus zelsMaxEvery_16s_I(const Zel16s* pSrc, Zel16s* pSrcDst, int len);
ZelStatus zelsMaxEvery_32s_I(const Zel32s* pSrc, Zel32s* pSrcDst, int len);
ZelStatus zelsMaxEvery_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len);
ZelStatus zelsMaxEvery_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, Zel32u len);
ZelStatus zelsMinEvery_8u_I(const Zel8u* pSrc, Zel8u* pSrcDst, int len);
ZelStatus zelsMinEvery_16u_I(const Zel16u* pSrc, Zel16u* pSrcDst, int len);
ZelStatus zelsMinEvery_16s_I(const Zel16s* pSrc, Zel16s* pSrcDst, int len);
ZelStatus zelsMinEvery_32s_I(const Zel32s* pSrc, Zel32s* pSrcDst, int len);
ZelStatus zelsMinEvery_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len);
ZelStatus zelsMinEvery_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, Zel32u len);

/* floor(log2(M)) + 1 for the largest magnitude M, and 0 for M = 0: of an integer, the number of its bits. A subnormal M
 * gives -126 or -1022. Infinities and NaNs are left out and give zelWarnNotFinite. The floating-point forms clear the
 * thread's SSE flag for invalid operations. Here len is checked before the pointers. */
ZelStatus zelsMaxOrder_16s(const Zel16s* pSrc, int len, int* pOrder);
ZelStatus zelsMaxOrder_32s(const Zel32s* pSrc, int len, int* pOrder);
ZelStatus zelsMaxOrder_32f(const Zel32f* pSrc, int len, int* pOrder);
ZelStatus zelsMaxOrder_64f(const Zel64f* pSrc, int len, int* pOrder);

/* Norms. Inf: the largest magnitude of an element; L1: the sum of the magnitudes; L2Sqr: the sum of their squares; L2:
 * the root of that. Squares and sums have the precision and the range of the elements, also where the result is a
 * double: a float beyond 1.8e19 makes L2, and every norm of a complex vector, infinite. Sums of integers are exact, and
 * scaled results are cut toward zero. */
ZelStatus zelsNorm_Inf_32f(const Zel32f* pSrc, int len, Zel32f* pNorm);
ZelStatus zelsNorm_Inf_64f(const Zel64f* pSrc, int len, Zel64f* pNorm);
ZelStatus zelsNorm_Inf_32fc32f(const Zel32fc* pSrc, int len, Zel32f* pNorm);
ZelStatus zelsNorm_Inf_64fc64f(const Zel64fc* pSrc, int len, Zel64f* pNorm);
ZelStatus zelsNorm_Inf_16s32f(const Zel16s* pSrc, int len, Zel32f* pNorm);
ZelStatus zelsNorm_Inf_16s32s_Sfs(const Zel16s* pSrc, int len, Zel32s* pNorm, int scaleFactor);
ZelStatus zelsNorm_L1_32f(const Zel32f* pSrc, int len, Zel32f* pNorm);
ZelStatus zelsNorm_L1_64f(const Zel64f* pSrc, int len, Zel64f* pNorm);
ZelStatus zelsNorm_L1_32fc64f(const Zel32fc* pSrc, int len, Zel64f* pNorm);
ZelStatus zelsNorm_L1_64fc64f(const Zel64fc* pSrc, int len, Zel64f* pNorm);
ZelStatus zelsNorm_L1_16s32f(const Zel16s* pSrc, int len, Zel32f* pNorm);
ZelStatus zelsNorm_L1_16s32s_Sfs(const Zel16s* pSrc, int len, Zel32s* pNorm, int scaleFactor);
ZelStatus zelsNorm_L1_16s64s_Sfs(const Zel16s* pSrc, int len, Zel64s* pNorm, int scaleFactor);
ZelStatus zelsNorm_L2_32f(const Zel32f* pSrc, int len, Zel32f* pNorm);
ZelStatus zelsNorm_L2_64f(const Zel64f* pSrc, int len, Zel64f* pNorm);
ZelStatus zelsNorm_L2_32fc64f(const Zel32fc* pSrc, int len, Zel64f* pNorm);
ZelStatus zelsNorm_L2_64fc64f(const Zel64fc* pSrc, int len, Zel64f* pNorm);
ZelStatus zelsNorm_L2_16s32f(const Zel16s* pSrc, int len, Zel32f* pNorm);
ZelStatus zelsNorm_L2_16s32s_Sfs(const Zel16s* pSrc, int len, Zel32s* pNorm, int scaleFactor);
ZelStatus zelsNorm_L2Sqr_16s64s_Sfs(const Zel16s* pSrc, int len, Zel64s* pNorm, int scaleFactor);

/* The same norms of pSrc1[i] - pSrc2[i]. Differences of integers are exact. The sources may overlap. */
ZelStatus zelsNormDiff_Inf_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, int len, Zel32f* pNorm);
ZelStatus zelsNormDiff_Inf_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, int len, Zel64f* pNorm);
ZelStatus zelsNormDiff_Inf_32fc32f(const Zel32fc* pSrc1, const Zel32fc* pSrc2, int len, Zel32f* pNorm);
ZelStatus zelsNormDiff_Inf_64fc64f(const Zel64fc* pSrc1, const Zel64fc* pSrc2, int len, Zel64f* pNorm);
ZelStatus zelsNormDiff_Inf_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel32f* pNorm);
ZelStatus zelsNormDiff_Inf_16s32s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel32s* pNorm,
                                      int scaleFactor);
ZelStatus zelsNormDiff_L1_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, int len, Zel32f* pNorm);
ZelStatus zelsNormDiff_L1_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, int len, Zel64f* pNorm);
ZelStatus zelsNormDiff_L1_32fc64f(const Zel32fc* pSrc1, const Zel32fc* pSrc2, int len, Zel64f* pNorm);
ZelStatus zelsNormDiff_L1_64fc64f(const Zel64fc* pSrc1, const Zel64fc* pSrc2, int len, Zel64f* pNorm);
ZelStatus zelsNormDiff_L1_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel32f* pNorm);
ZelStatus zelsNormDiff_L1_16s32s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel32s* pNorm, int scaleFactor);
ZelStatus zelsNormDiff_L1_16s64s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel64s* pNorm, int scaleFactor);
ZelStatus zelsNormDiff_L2_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, int len, Zel32f* pNorm);
ZelStatus zelsNormDiff_L2_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, int len, Zel64f* pNorm);
ZelStatus zelsNormDiff_L2_32fc64f(const Zel32fc* pSrc1, const Zel32fc* pSrc2, int len, Zel64f* pNorm);
ZelStatus zelsNormDiff_L2_64fc64f(const Zel64fc* pSrc1, const Zel64fc* pSrc2, int len, Zel64f* pNorm);
ZelStatus zelsNormDiff_L2_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel32f* pNorm);
ZelStatus zelsNormDiff_L2_16s32s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel32s* pNorm, int scaleFactor);
ZelStatus zelsNormDiff_L2Sqr_16s64s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel64s* pNorm,
                                        int scaleFactor);

/* The sum of pSrc1[i] * pSrc2[i]; nothing is conjugated, and the sources may overlap. Products and sums have the
 * precision of the result. The last bits of a double depend on the code variant too. */
ZelStatus zelsDotProd_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, int len, Zel32f* pDp);
ZelStatus zelsDotProd_32fc(const Zel32fc* pSrc1, const Zel32fc* pSrc2, int len, Zel32fc* pDp);
ZelStatus zelsDotProd_32f32fc(const Zel32f* pSrc1, const Zel32fc* pSrc2, int len, Zel32fc* pDp);
ZelStatus zelsDotProd_32f64f(const Zel32f* pSrc1, const Zel32f* pSrc2, int len, Zel64f* pDp);
ZelStatus zelsDotProd_32fc64fc(const Zel32fc* pSrc1, const Zel32fc* pSrc2, int len, Zel64fc* pDp);
ZelStatus zelsDotProd_32f32fc64fc(const Zel32f* pSrc1, const Zel32fc* pSrc2, int len, Zel64fc* pDp);
ZelStatus zelsDotProd_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, int len, Zel64f* pDp);
ZelStatus zelsDotProd_64fc(const Zel64fc* pSrc1, const Zel64fc* pSrc2, int len, Zel64fc* pDp);
ZelStatus zelsDotProd_64f64fc(const Zel64f* pSrc1, const Zel64fc* pSrc2, int len, Zel64fc* pDp);

/* The same of 16-bit integers. The exact sum is rounded once: to a float, or scaled to the nearest integer, halves to
 * the even one. A scaleFactor above 31 acts as 31. */
ZelStatus zelsDotProd_16s64s(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel64s* pDp);
ZelStatus zelsDotProd_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel32f* pDp);
ZelStatus zelsDotProd_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel16s* pDp, int scaleFactor);
ZelStatus zelsDotProd_16s32s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, int len, Zel32s* pDp, int scaleFactor);
ZelStatus zelsDotProd_16sc64sc(const Zel16sc* pSrc1, const Zel16sc* pSrc2, int len, Zel64sc* pDp);
ZelStatus zelsDotProd_16sc32fc(const Zel16sc* pSrc1, const Zel16sc* pSrc2, int len, Zel32fc* pDp);
ZelStatus zelsDotProd_16sc_Sfs(const Zel16sc* pSrc1, const Zel16sc* pSrc2, int len, Zel16sc* pDp, int scaleFactor);
ZelStatus zelsDotProd_16sc32sc_Sfs(const Zel16sc* pSrc1, const Zel16sc* pSrc2, int len, Zel32sc* pDp, int scaleFactor);
ZelStatus zelsDotProd_16s16sc64sc(const Zel16s* pSrc1, const Zel16sc* pSrc2, int len, Zel64sc* pDp);
ZelStatus zelsDotProd_16s16sc32fc(const Zel16s* pSrc1, const Zel16sc* pSrc2, int len, Zel32fc* pDp);
ZelStatus zelsDotProd_16s16sc_Sfs(const Zel16s* pSrc1, const Zel16sc* pSrc2, int len, Zel16sc* pDp, int scaleFactor);
ZelStatus zelsDotProd_16s16sc32sc_Sfs(const Zel16s* pSrc1, const Zel16sc* pSrc2, int len, Zel32sc* pDp,
                                      int scaleFactor);

/* The same with 32-bit integers. Products and sums are doubles, so exact up to 2^53. They and the scaled result are
 * rounded to the nearest, halves to even, whatever the thread's direction. */
ZelStatus zelsDotProd_16s32s32s_Sfs(const Zel16s* pSrc1, const Zel32s* pSrc2, int len, Zel32s* pDp, int scaleFactor);
ZelStatus zelsDotProd_32s_Sfs(const Zel32s* pSrc1, const Zel32s* pSrc2, int len, Zel32s* pDp, int scaleFactor);
ZelStatus zelsDotProd_32sc_Sfs(const Zel32sc* pSrc1, const Zel32sc* pSrc2, int len, Zel32sc* pDp, int scaleFactor);
ZelStatus zelsDotProd_32s32sc_Sfs(const Zel32s* pSrc1, const Zel32sc* pSrc2, int len, Zel32sc* pDp, int scaleFactor);

/* How often the sign changes within the len - 1 pairs of neighbours, by one of the measures of ZelZcType; another type
 * gives zelErrZcType. A product of floats that underflows to 0 doesn't count. For zelZcTypeSignDiff zeros and NaNs have
 * the sign 0, and the measure of integers is rounded down. */
ZelStatus zelsZeroCrossing_16s32f(const Zel16s* pSrc, Zel32u len, Zel32f* pMeasure, ZelZcType type);
ZelStatus zelsZeroCrossing_32f(const Zel32f* pSrc, Zel32u len, Zel32f* pMeasure, ZelZcType type);

/* The number of elements with lower < pSrc[i] < upper. */
ZelStatus zelsCountInRange_32s(const Zel32s* pSrc, int len, int* pCount, Zel32s lower, Zel32s upper);

/* Running averages: for each element in turn, acc = weight * acc + (1 - weight) * u, where u is pSrc[i] >> shift
 * (Linear, shift limited to 0 ... 15) or (pSrc[i] * pSrc[i]) >> shift (Power, 0 ... 31). The weight is a plain integer,
 * not a fraction. acc starts as *pSrcDst, one number, and is stored there at the end, limited to 32 bits.
 *
 * The arithmetic is that of doubles, exact up to 2^53. With zelHintFast (Linear: only for weights from -6 to 8) it is
 * that of floats, exact up to 2^24; the upper limit is then 2147483520, which overflows of both signs give too. */
ZelStatus zelsUpdateLinear_16s32s_I(const Zel16s* pSrc, int len, Zel32s* pSrcDst, int shift, Zel16s weight,
                                    ZelHint hint);
ZelStatus zelsUpdatePower_16s32s_I(const Zel16s* pSrc, int len, Zel32s* pSrcDst, int shift, Zel16s weight,
                                   ZelHint hint);

ZELS_END

#endif
