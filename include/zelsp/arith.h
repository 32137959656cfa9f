/* Arithmetic on vectors, element by element.
 *
 * A destination may be a source of its type, but doesn't overlap one otherwise. Integer results are limited to the
 * range of their type. Functions whose names end in Sfs or ISfs take a scale factor: the exact result is first
 * multiplied by 2^-scaleFactor and rounded to the nearest integer, halves to the even one. */
#ifndef ZELSP_ARITH_H
#define ZELSP_ARITH_H

#include "zelsp/types.h"

ZELS_BEGIN

/* pDst[i] = pSrc1[i] + pSrc2[i], in place pSrcDst[i] += pSrc[i] */
ZelStatus zelsAdd_16s(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len);
ZelStatus zelsAdd_16u(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, int len);
ZelStatus zelsAdd_32u(const Zel32u* pSrc1, const Zel32u* pSrc2, Zel32u* pDst, int len);
ZelStatus zelsAdd_8u16u(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel16u* pDst, int len);
ZelStatus zelsAdd_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32f* pDst, int len);
ZelStatus zelsAdd_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, Zel32f* pDst, int len);
ZelStatus zelsAdd_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, Zel64f* pDst, int len);
ZelStatus zelsAdd_32fc(const Zel32fc* pSrc1, const Zel32fc* pSrc2, Zel32fc* pDst, int len);
ZelStatus zelsAdd_64fc(const Zel64fc* pSrc1, const Zel64fc* pSrc2, Zel64fc* pDst, int len);
ZelStatus zelsAdd_16s_I(const Zel16s* pSrc, Zel16s* pSrcDst, int len);
ZelStatus zelsAdd_16s32s_I(const Zel16s* pSrc, Zel32s* pSrcDst, int len);
ZelStatus zelsAdd_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len);
ZelStatus zelsAdd_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, int len);
ZelStatus zelsAdd_32fc_I(const Zel32fc* pSrc, Zel32fc* pSrcDst, int len);
ZelStatus zelsAdd_64fc_I(const Zel64fc* pSrc, Zel64fc* pSrcDst, int len);
ZelStatus zelsAdd_8u_Sfs(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel8u* pDst, int len, int scaleFactor);
ZelStatus zelsAdd_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsAdd_16u_Sfs(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, int len, int scaleFactor);
ZelStatus zelsAdd_32s_Sfs(const Zel32s* pSrc1, const Zel32s* pSrc2, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsAdd_16sc_Sfs(const Zel16sc* pSrc1, const Zel16sc* pSrc2, Zel16sc* pDst, int len, int scaleFactor);
ZelStatus zelsAdd_32sc_Sfs(const Zel32sc* pSrc1, const Zel32sc* pSrc2, Zel32sc* pDst, int len, int scaleFactor);
ZelStatus zelsAdd_8u_ISfs(const Zel8u* pSrc, Zel8u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsAdd_16s_ISfs(const Zel16s* pSrc, Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsAdd_16u_ISfs(const Zel16u* pSrc, Zel16u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsAdd_32s_ISfs(const Zel32s* pSrc, Zel32s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsAdd_16sc_ISfs(const Zel16sc* pSrc, Zel16sc* pSrcDst, int len, int scaleFactor);
ZelStatus zelsAdd_32sc_ISfs(const Zel32sc* pSrc, Zel32sc* pSrcDst, int len, int scaleFactor);
/* From scale factor 64 on all results are 0. */
ZelStatus zelsAdd_64s_Sfs(const Zel64s* pSrc1, const Zel64s* pSrc2, Zel64s* pDst, int len, int scaleFactor);

/* pDst[i] = pSrc[i] + val, in place pSrcDst[i] += val. A real val of 0 copies floating-point numbers bit for bit. */
ZelStatus zelsAddC_32f(const Zel32f* pSrc, Zel32f val, Zel32f* pDst, int len);
ZelStatus zelsAddC_64f(const Zel64f* pSrc, Zel64f val, Zel64f* pDst, int len);
ZelStatus zelsAddC_32fc(const Zel32fc* pSrc, Zel32fc val, Zel32fc* pDst, int len);
ZelStatus zelsAddC_64fc(const Zel64fc* pSrc, Zel64fc val, Zel64fc* pDst, int len);
ZelStatus zelsAddC_16s_I(Zel16s val, Zel16s* pSrcDst, int len);
ZelStatus zelsAddC_32f_I(Zel32f val, Zel32f* pSrcDst, int len);
ZelStatus zelsAddC_64f_I(Zel64f val, Zel64f* pSrcDst, int len);
ZelStatus zelsAddC_32fc_I(Zel32fc val, Zel32fc* pSrcDst, int len);
ZelStatus zelsAddC_64fc_I(Zel64fc val, Zel64fc* pSrcDst, int len);
ZelStatus zelsAddC_8u_Sfs(const Zel8u* pSrc, Zel8u val, Zel8u* pDst, int len, int scaleFactor);
ZelStatus zelsAddC_16s_Sfs(const Zel16s* pSrc, Zel16s val, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsAddC_16u_Sfs(const Zel16u* pSrc, Zel16u val, Zel16u* pDst, int len, int scaleFactor);
ZelStatus zelsAddC_32s_Sfs(const Zel32s* pSrc, Zel32s val, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsAddC_16sc_Sfs(const Zel16sc* pSrc, Zel16sc val, Zel16sc* pDst, int len, int scaleFactor);
ZelStatus zelsAddC_32sc_Sfs(const Zel32sc* pSrc, Zel32sc val, Zel32sc* pDst, int len, int scaleFactor);
ZelStatus zelsAddC_8u_ISfs(Zel8u val, Zel8u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsAddC_16s_ISfs(Zel16s val, Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsAddC_16u_ISfs(Zel16u val, Zel16u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsAddC_32s_ISfs(Zel32s val, Zel32s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsAddC_16sc_ISfs(Zel16sc val, Zel16sc* pSrcDst, int len, int scaleFactor);
ZelStatus zelsAddC_32sc_ISfs(Zel32sc val, Zel32sc* pSrcDst, int len, int scaleFactor);
/* Rounded as rndMode says, a ZelRoundMode; any other value means zelRoundModeHalfAway. len must fit an int. */
ZelStatus zelsAddC_64s_Sfs(const Zel64s* pSrc, Zel64s val, Zel64s* pDst, Zel32u len, int scaleFactor, int rndMode);
ZelStatus zelsAddC_64u_Sfs(const Zel64u* pSrc, Zel64u val, Zel64u* pDst, Zel32u len, int scaleFactor, int rndMode);

/* pDst[i] = pSrc2[i] - pSrc1[i], in place pSrcDst[i] -= pSrc[i] */
ZelStatus zelsSub_16s(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len);
ZelStatus zelsSub_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32f* pDst, int len);
ZelStatus zelsSub_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, Zel32f* pDst, int len);
ZelStatus zelsSub_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, Zel64f* pDst, int len);
ZelStatus zelsSub_32fc(const Zel32fc* pSrc1, const Zel32fc* pSrc2, Zel32fc* pDst, int len);
ZelStatus zelsSub_64fc(const Zel64fc* pSrc1, const Zel64fc* pSrc2, Zel64fc* pDst, int len);
ZelStatus zelsSub_16s_I(const Zel16s* pSrc, Zel16s* pSrcDst, int len);
ZelStatus zelsSub_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len);
ZelStatus zelsSub_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, int len);
ZelStatus zelsSub_32fc_I(const Zel32fc* pSrc, Zel32fc* pSrcDst, int len);
ZelStatus zelsSub_64fc_I(const Zel64fc* pSrc, Zel64fc* pSrcDst, int len);
ZelStatus zelsSub_8u_Sfs(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel8u* pDst, int len, int scaleFactor);
ZelStatus zelsSub_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsSub_16u_Sfs(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, int len, int scaleFactor);
ZelStatus zelsSub_32s_Sfs(const Zel32s* pSrc1, const Zel32s* pSrc2, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsSub_16sc_Sfs(const Zel16sc* pSrc1, const Zel16sc* pSrc2, Zel16sc* pDst, int len, int scaleFactor);
ZelStatus zelsSub_32sc_Sfs(const Zel32sc* pSrc1, const Zel32sc* pSrc2, Zel32sc* pDst, int len, int scaleFactor);
ZelStatus zelsSub_8u_ISfs(const Zel8u* pSrc, Zel8u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSub_16s_ISfs(const Zel16s* pSrc, Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSub_16u_ISfs(const Zel16u* pSrc, Zel16u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSub_32s_ISfs(const Zel32s* pSrc, Zel32s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSub_16sc_ISfs(const Zel16sc* pSrc, Zel16sc* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSub_32sc_ISfs(const Zel32sc* pSrc, Zel32sc* pSrcDst, int len, int scaleFactor);

/* pDst[i] = pSrc[i] - val, in place pSrcDst[i] -= val. A real val of 0 copies floating-point numbers bit for bit. */
ZelStatus zelsSubC_32f(const Zel32f* pSrc, Zel32f val, Zel32f* pDst, int len);
ZelStatus zelsSubC_64f(const Zel64f* pSrc, Zel64f val, Zel64f* pDst, int len);
ZelStatus zelsSubC_32fc(const Zel32fc* pSrc, Zel32fc val, Zel32fc* pDst, int len);
ZelStatus zelsSubC_64fc(const Zel64fc* pSrc, Zel64fc val, Zel64fc* pDst, int len);
ZelStatus zelsSubC_16s_I(Zel16s val, Zel16s* pSrcDst, int len);
ZelStatus zelsSubC_32f_I(Zel32f val, Zel32f* pSrcDst, int len);
ZelStatus zelsSubC_64f_I(Zel64f val, Zel64f* pSrcDst, int len);
ZelStatus zelsSubC_32fc_I(Zel32fc val, Zel32fc* pSrcDst, int len);
ZelStatus zelsSubC_64fc_I(Zel64fc val, Zel64fc* pSrcDst, int len);
ZelStatus zelsSubC_8u_Sfs(const Zel8u* pSrc, Zel8u val, Zel8u* pDst, int len, int scaleFactor);
ZelStatus zelsSubC_16s_Sfs(const Zel16s* pSrc, Zel16s val, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsSubC_16u_Sfs(const Zel16u* pSrc, Zel16u val, Zel16u* pDst, int len, int scaleFactor);
ZelStatus zelsSubC_32s_Sfs(const Zel32s* pSrc, Zel32s val, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsSubC_16sc_Sfs(const Zel16sc* pSrc, Zel16sc val, Zel16sc* pDst, int len, int scaleFactor);
ZelStatus zelsSubC_32sc_Sfs(const Zel32sc* pSrc, Zel32sc val, Zel32sc* pDst, int len, int scaleFactor);
ZelStatus zelsSubC_8u_ISfs(Zel8u val, Zel8u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSubC_16s_ISfs(Zel16s val, Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSubC_16u_ISfs(Zel16u val, Zel16u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSubC_32s_ISfs(Zel32s val, Zel32s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSubC_16sc_ISfs(Zel16sc val, Zel16sc* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSubC_32sc_ISfs(Zel32sc val, Zel32sc* pSrcDst, int len, int scaleFactor);

/* pDst[i] = val - pSrc[i], in place pSrcDst[i] = val - pSrcDst[i] */
ZelStatus zelsSubCRev_32f(const Zel32f* pSrc, Zel32f val, Zel32f* pDst, int len);
ZelStatus zelsSubCRev_64f(const Zel64f* pSrc, Zel64f val, Zel64f* pDst, int len);
ZelStatus zelsSubCRev_32fc(const Zel32fc* pSrc, Zel32fc val, Zel32fc* pDst, int len);
ZelStatus zelsSubCRev_64fc(const Zel64fc* pSrc, Zel64fc val, Zel64fc* pDst, int len);
ZelStatus zelsSubCRev_32f_I(Zel32f val, Zel32f* pSrcDst, int len);
ZelStatus zelsSubCRev_64f_I(Zel64f val, Zel64f* pSrcDst, int len);
ZelStatus zelsSubCRev_32fc_I(Zel32fc val, Zel32fc* pSrcDst, int len);
ZelStatus zelsSubCRev_64fc_I(Zel64fc val, Zel64fc* pSrcDst, int len);
ZelStatus zelsSubCRev_8u_Sfs(const Zel8u* pSrc, Zel8u val, Zel8u* pDst, int len, int scaleFactor);
ZelStatus zelsSubCRev_16s_Sfs(const Zel16s* pSrc, Zel16s val, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsSubCRev_16u_Sfs(const Zel16u* pSrc, Zel16u val, Zel16u* pDst, int len, int scaleFactor);
ZelStatus zelsSubCRev_32s_Sfs(const Zel32s* pSrc, Zel32s val, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsSubCRev_16sc_Sfs(const Zel16sc* pSrc, Zel16sc val, Zel16sc* pDst, int len, int scaleFactor);
ZelStatus zelsSubCRev_32sc_Sfs(const Zel32sc* pSrc, Zel32sc val, Zel32sc* pDst, int len, int scaleFactor);
ZelStatus zelsSubCRev_8u_ISfs(Zel8u val, Zel8u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSubCRev_16s_ISfs(Zel16s val, Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSubCRev_16u_ISfs(Zel16u val, Zel16u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSubCRev_32s_ISfs(Zel32s val, Zel32s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSubCRev_16sc_ISfs(Zel16sc val, Zel16sc* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSubCRev_32sc_ISfs(Zel32sc val, Zel32sc* pSrcDst, int len, int scaleFactor);

/* pSrcDst[i] += pSrc1[i] * pSrc2[i], or += pSrc[i] * val. The product and the sum are rounded one after the other. */
ZelStatus zelsAddProduct_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, Zel32f* pSrcDst, int len);
ZelStatus zelsAddProduct_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, Zel64f* pSrcDst, int len);
ZelStatus zelsAddProduct_32fc(const Zel32fc* pSrc1, const Zel32fc* pSrc2, Zel32fc* pSrcDst, int len);
ZelStatus zelsAddProduct_64fc(const Zel64fc* pSrc1, const Zel64fc* pSrc2, Zel64fc* pSrcDst, int len);
ZelStatus zelsAddProductC_32f(const Zel32f* pSrc, Zel32f val, Zel32f* pSrcDst, int len);
/* pSrcDst[i] = (pSrcDst[i] + pSrc1[i] * pSrc2[i]) * 2^-scaleFactor. Of 32-bit integers, product and sum are rounded to
 * 53 bits before, and from scale factor 63 on all results are 0. */
ZelStatus zelsAddProduct_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsAddProduct_16s32s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32s* pSrcDst, int len,
                                    int scaleFactor);
ZelStatus zelsAddProduct_32s_Sfs(const Zel32s* pSrc1, const Zel32s* pSrc2, Zel32s* pSrcDst, int len, int scaleFactor);

/* pDst[i] = |pSrc[i]|. The smallest integer gives the largest one; a NaN only loses its sign. */
ZelStatus zelsAbs_16s(const Zel16s* pSrc, Zel16s* pDst, int len);
ZelStatus zelsAbs_32s(const Zel32s* pSrc, Zel32s* pDst, int len);
ZelStatus zelsAbs_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsAbs_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsAbs_16s_I(Zel16s* pSrcDst, int len);
ZelStatus zelsAbs_32s_I(Zel32s* pSrcDst, int len);
ZelStatus zelsAbs_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsAbs_64f_I(Zel64f* pSrcDst, int len);

/* pDst[i] = pSrc1[i] * pSrc2[i], in place pSrcDst[i] *= pSrc[i]. Complex products round every product and sum by
 * itself and don't recover infinities: (infinity, 0) * (1, 0) gives (infinity, NaN). */
ZelStatus zelsMul_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, Zel32f* pDst, int len);
ZelStatus zelsMul_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, Zel64f* pDst, int len);
ZelStatus zelsMul_32fc(const Zel32fc* pSrc1, const Zel32fc* pSrc2, Zel32fc* pDst, int len);
ZelStatus zelsMul_64fc(const Zel64fc* pSrc1, const Zel64fc* pSrc2, Zel64fc* pDst, int len);
ZelStatus zelsMul_32f32fc(const Zel32f* pSrc1, const Zel32fc* pSrc2, Zel32fc* pDst, int len);
ZelStatus zelsMul_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len);
ZelStatus zelsMul_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, int len);
ZelStatus zelsMul_32fc_I(const Zel32fc* pSrc, Zel32fc* pSrcDst, int len);
ZelStatus zelsMul_64fc_I(const Zel64fc* pSrc, Zel64fc* pSrcDst, int len);
ZelStatus zelsMul_32f32fc_I(const Zel32f* pSrc, Zel32fc* pSrcDst, int len);

/* pDst[i] = pSrc[i] * val, in place pSrcDst[i] *= val. A real val of 1 copies bit for bit, one of 0 gives +0 for
 * infinities and NaNs too. */
ZelStatus zelsMulC_32f(const Zel32f* pSrc, Zel32f val, Zel32f* pDst, int len);
ZelStatus zelsMulC_64f(const Zel64f* pSrc, Zel64f val, Zel64f* pDst, int len);
ZelStatus zelsMulC_32fc(const Zel32fc* pSrc, Zel32fc val, Zel32fc* pDst, int len);
ZelStatus zelsMulC_64fc(const Zel64fc* pSrc, Zel64fc val, Zel64fc* pDst, int len);
ZelStatus zelsMulC_32f_I(Zel32f val, Zel32f* pSrcDst, int len);
ZelStatus zelsMulC_64f_I(Zel64f val, Zel64f* pSrcDst, int len);
ZelStatus zelsMulC_32fc_I(Zel32fc val, Zel32fc* pSrcDst, int len);
ZelStatus zelsMulC_64fc_I(Zel64fc val, Zel64fc* pSrcDst, int len);

/* pDst[i] = pSrc1[i] * pSrc2[i], in place pSrcDst[i] *= pSrc[i], with integers, scaled. Mul_32s first rounds the exact
 * product to 53 bits. Mul_Low rounds down and keeps the low 32 bits of the result; below a scale factor of -31 it
 * limits instead, above 62 it gives 0. */
ZelStatus zelsMul_8u_Sfs(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel8u* pDst, int len, int scaleFactor);
ZelStatus zelsMul_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsMul_16u_Sfs(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, int len, int scaleFactor);
ZelStatus zelsMul_32s_Sfs(const Zel32s* pSrc1, const Zel32s* pSrc2, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsMul_16sc_Sfs(const Zel16sc* pSrc1, const Zel16sc* pSrc2, Zel16sc* pDst, int len, int scaleFactor);
ZelStatus zelsMul_32sc_Sfs(const Zel32sc* pSrc1, const Zel32sc* pSrc2, Zel32sc* pDst, int len, int scaleFactor);
ZelStatus zelsMul_16u16s_Sfs(const Zel16u* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsMul_16s32s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsMul_32s32sc_Sfs(const Zel32s* pSrc1, const Zel32sc* pSrc2, Zel32sc* pDst, int len, int scaleFactor);
ZelStatus zelsMul_Low_32s_Sfs(const Zel32s* pSrc1, const Zel32s* pSrc2, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsMul_8u_ISfs(const Zel8u* pSrc, Zel8u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMul_16s_ISfs(const Zel16s* pSrc, Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMul_16u_ISfs(const Zel16u* pSrc, Zel16u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMul_32s_ISfs(const Zel32s* pSrc, Zel32s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMul_16sc_ISfs(const Zel16sc* pSrc, Zel16sc* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMul_32sc_ISfs(const Zel32sc* pSrc, Zel32sc* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMul_32s32sc_ISfs(const Zel32s* pSrc, Zel32sc* pSrcDst, int len, int scaleFactor);

/* Products of integers without a scale factor: limited (16s), exact (8u16u), or as floats (16s32f) */
ZelStatus zelsMul_16s(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len);
ZelStatus zelsMul_8u16u(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel16u* pDst, int len);
ZelStatus zelsMul_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32f* pDst, int len);
ZelStatus zelsMul_16s_I(const Zel16s* pSrc, Zel16s* pSrcDst, int len);
ZelStatus zelsMulC_16s_I(Zel16s val, Zel16s* pSrcDst, int len);

/* pDst[i] = pSrc[i] * val, in place pSrcDst[i] *= val, with integers, scaled */
ZelStatus zelsMulC_8u_Sfs(const Zel8u* pSrc, Zel8u val, Zel8u* pDst, int len, int scaleFactor);
ZelStatus zelsMulC_16s_Sfs(const Zel16s* pSrc, Zel16s val, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsMulC_16u_Sfs(const Zel16u* pSrc, Zel16u val, Zel16u* pDst, int len, int scaleFactor);
ZelStatus zelsMulC_32s_Sfs(const Zel32s* pSrc, Zel32s val, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsMulC_16sc_Sfs(const Zel16sc* pSrc, Zel16sc val, Zel16sc* pDst, int len, int scaleFactor);
ZelStatus zelsMulC_32sc_Sfs(const Zel32sc* pSrc, Zel32sc val, Zel32sc* pDst, int len, int scaleFactor);
ZelStatus zelsMulC_8u_ISfs(Zel8u val, Zel8u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMulC_16s_ISfs(Zel16s val, Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMulC_16u_ISfs(Zel16u val, Zel16u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMulC_32s_ISfs(Zel32s val, Zel32s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMulC_16sc_ISfs(Zel16sc val, Zel16sc* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMulC_32sc_ISfs(Zel32sc val, Zel32sc* pSrcDst, int len, int scaleFactor);

/* pDst[i] = pSrc[i] * val, from floats to 16-bit integers. In MulC_32f16s a NaN gives the upper limit; MulC_Low
 * rounds as the caller has set and gives -32768 for NaN and from 2^31 on. */
ZelStatus zelsMulC_32f16s_Sfs(const Zel32f* pSrc, Zel32f val, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsMulC_Low_32f16s(const Zel32f* pSrc, Zel32f val, Zel16s* pDst, int len);

/* pSrcDst[i] *= val or /= val, scaled, each product or reciprocal rounded to 64 bits first. DivC by 0 returns
 * zelWarnDivByZero and limits the elements by their sign; its len must fit an int. */
ZelStatus zelsMulC_64f64s_ISfs(Zel64f val, Zel64s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMulC_64s_ISfs(Zel64s val, Zel64s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsDivC_64s_ISfs(Zel64s val, Zel64s* pSrcDst, Zel32u len, int scaleFactor);

/* pDst[i] = pSrc[i] * pSrc[i], exactly as by Mul. But in 32fc, and in 64fc in code variant 1, the real part is formed
 * as (re + im) * (re - im). */
ZelStatus zelsSqr_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsSqr_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsSqr_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsSqr_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsSqr_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsSqr_64f_I(Zel64f* pSrcDst, int len);
ZelStatus zelsSqr_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsSqr_64fc_I(Zel64fc* pSrcDst, int len);
ZelStatus zelsSqr_8u_Sfs(const Zel8u* pSrc, Zel8u* pDst, int len, int scaleFactor);
ZelStatus zelsSqr_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsSqr_16u_Sfs(const Zel16u* pSrc, Zel16u* pDst, int len, int scaleFactor);
ZelStatus zelsSqr_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int len, int scaleFactor);
ZelStatus zelsSqr_8u_ISfs(Zel8u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSqr_16s_ISfs(Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSqr_16u_ISfs(Zel16u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSqr_16sc_ISfs(Zel16sc* pSrcDst, int len, int scaleFactor);

/* Products of two half spectra of real signals, len real values long, in the Pack or the Perm format (see dft.h):
 * pDst = pSrc1 * pSrc2, in place pSrcDst *= pSrc. MulPackConj: pSrcDst = pSrc * conj(pSrcDst). */
ZelStatus zelsMulPack_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, Zel32f* pDst, int len);
ZelStatus zelsMulPack_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, Zel64f* pDst, int len);
ZelStatus zelsMulPerm_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, Zel32f* pDst, int len);
ZelStatus zelsMulPerm_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, Zel64f* pDst, int len);
ZelStatus zelsMulPack_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len);
ZelStatus zelsMulPack_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, int len);
ZelStatus zelsMulPerm_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len);
ZelStatus zelsMulPerm_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, int len);
ZelStatus zelsMulPackConj_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len);
ZelStatus zelsMulPackConj_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, int len);

/* The same with 16-bit results, which are rounded down when they are scaled */
ZelStatus zelsMulPack_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsMulPerm_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsMulPack_16s_ISfs(const Zel16s* pSrc, Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsMulPerm_16s_ISfs(const Zel16s* pSrc, Zel16s* pSrcDst, int len, int scaleFactor);

/* pDst[i] = pSrc2[i] / pSrc1[i], in place pSrcDst[i] /= pSrc[i]: the divisors come first. Every quotient is written;
 * zelWarnDivByZero tells that a divisor was zero. Then the result is infinite with the sign of the dividend or, of
 * 0 / 0 and of complex numbers, NaN. A complex divisor counts as zero when its squared magnitude is 0. Quotients of 64f
 * share their divisions and may be off by a few units in the last place. */
ZelStatus zelsDiv_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, Zel32f* pDst, int len);
ZelStatus zelsDiv_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, Zel64f* pDst, int len);
ZelStatus zelsDiv_32fc(const Zel32fc* pSrc1, const Zel32fc* pSrc2, Zel32fc* pDst, int len);
ZelStatus zelsDiv_64fc(const Zel64fc* pSrc1, const Zel64fc* pSrc2, Zel64fc* pDst, int len);
ZelStatus zelsDiv_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len);
ZelStatus zelsDiv_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, int len);
ZelStatus zelsDiv_32fc_I(const Zel32fc* pSrc, Zel32fc* pSrcDst, int len);
ZelStatus zelsDiv_64fc_I(const Zel64fc* pSrc, Zel64fc* pSrcDst, int len);

/* The same with integers, scaled. Divisors of zero give the limit of the type by the sign of the dividend, and 0 for
 * 0 / 0 and for complex numbers. */
ZelStatus zelsDiv_8u_Sfs(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel8u* pDst, int len, int scaleFactor);
ZelStatus zelsDiv_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsDiv_16u_Sfs(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, int len, int scaleFactor);
ZelStatus zelsDiv_32s_Sfs(const Zel32s* pSrc1, const Zel32s* pSrc2, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsDiv_16sc_Sfs(const Zel16sc* pSrc1, const Zel16sc* pSrc2, Zel16sc* pDst, int len, int scaleFactor);
ZelStatus zelsDiv_32s16s_Sfs(const Zel16s* pSrc1, const Zel32s* pSrc2, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsDiv_8u_ISfs(const Zel8u* pSrc, Zel8u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsDiv_16s_ISfs(const Zel16s* pSrc, Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsDiv_16u_ISfs(const Zel16u* pSrc, Zel16u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsDiv_32s_ISfs(const Zel32s* pSrc, Zel32s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsDiv_16sc_ISfs(const Zel16sc* pSrc, Zel16sc* pSrcDst, int len, int scaleFactor);

/* The same, rounded as rndMode says, a ZelRoundMode; any other value gives zelErrRoundMode. */
ZelStatus zelsDiv_Round_8u_Sfs(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel8u* pDst, int len, int rndMode,
                               int scaleFactor);
ZelStatus zelsDiv_Round_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len, int rndMode,
                                int scaleFactor);
ZelStatus zelsDiv_Round_16u_Sfs(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, int len, int rndMode,
                                int scaleFactor);
ZelStatus zelsDiv_Round_8u_ISfs(const Zel8u* pSrc, Zel8u* pSrcDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsDiv_Round_16s_ISfs(const Zel16s* pSrc, Zel16s* pSrcDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsDiv_Round_16u_ISfs(const Zel16u* pSrc, Zel16u* pSrcDst, int len, int rndMode, int scaleFactor);

/* pDst[i] = pSrc[i] / val, in place pSrcDst[i] /= val, computed as products with the rounded reciprocal of val, but for
 * 8u and 16sc. A val of 0 gives zelErrDivByZero, and so does a complex one whose squared magnitude is 0. */
ZelStatus zelsDivC_32f(const Zel32f* pSrc, Zel32f val, Zel32f* pDst, int len);
ZelStatus zelsDivC_64f(const Zel64f* pSrc, Zel64f val, Zel64f* pDst, int len);
ZelStatus zelsDivC_32fc(const Zel32fc* pSrc, Zel32fc val, Zel32fc* pDst, int len);
ZelStatus zelsDivC_64fc(const Zel64fc* pSrc, Zel64fc val, Zel64fc* pDst, int len);
ZelStatus zelsDivC_32f_I(Zel32f val, Zel32f* pSrcDst, int len);
ZelStatus zelsDivC_64f_I(Zel64f val, Zel64f* pSrcDst, int len);
ZelStatus zelsDivC_32fc_I(Zel32fc val, Zel32fc* pSrcDst, int len);
ZelStatus zelsDivC_64fc_I(Zel64fc val, Zel64fc* pSrcDst, int len);
ZelStatus zelsDivC_8u_Sfs(const Zel8u* pSrc, Zel8u val, Zel8u* pDst, int len, int scaleFactor);
ZelStatus zelsDivC_16s_Sfs(const Zel16s* pSrc, Zel16s val, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsDivC_16u_Sfs(const Zel16u* pSrc, Zel16u val, Zel16u* pDst, int len, int scaleFactor);
ZelStatus zelsDivC_16sc_Sfs(const Zel16sc* pSrc, Zel16sc val, Zel16sc* pDst, int len, int scaleFactor);
ZelStatus zelsDivC_8u_ISfs(Zel8u val, Zel8u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsDivC_16s_ISfs(Zel16s val, Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsDivC_16u_ISfs(Zel16u val, Zel16u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsDivC_16sc_ISfs(Zel16sc val, Zel16sc* pSrcDst, int len, int scaleFactor);

/* pDst[i] = val / pSrc[i], in place pSrcDst[i] = val / pSrcDst[i], with elements of zero treated as by Div */
ZelStatus zelsDivCRev_32f(const Zel32f* pSrc, Zel32f val, Zel32f* pDst, int len);
ZelStatus zelsDivCRev_16u(const Zel16u* pSrc, Zel16u val, Zel16u* pDst, int len);
ZelStatus zelsDivCRev_32f_I(Zel32f val, Zel32f* pSrcDst, int len);
ZelStatus zelsDivCRev_16u_I(Zel16u val, Zel16u* pSrcDst, int len);

/* pDst[i] = (pSrc[i] - vSub) / vDiv, as products with the rounded reciprocal of vDiv, for integers in single
 * precision. A vDiv that is 0 or denormal gives zelErrDivByZero. */
ZelStatus zelsNormalize_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f vSub, Zel32f vDiv);
ZelStatus zelsNormalize_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f vSub, Zel64f vDiv);
ZelStatus zelsNormalize_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len, Zel32fc vSub, Zel32f vDiv);
ZelStatus zelsNormalize_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len, Zel64fc vSub, Zel64f vDiv);
ZelStatus zelsNormalize_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int len, Zel16s vSub, int vDiv, int scaleFactor);
ZelStatus zelsNormalize_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int len, Zel16sc vSub, int vDiv, int scaleFactor);

ZELS_END

#endif
