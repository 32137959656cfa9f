/* Other representations of the same numbers: element types, companded and byte-swapped samples, interleaved channels;
   and the bits themselves: logic and shifts.

   A destination may be a source whose elements have the same size, but doesn't overlap one otherwise. */
#ifndef ZELSP_CONVERT_H
#define ZELSP_CONVERT_H

#include "zelsp/types.h"

ZELS_BEGIN

/* pDst[i] = pSrc[i] in another type, exactly. */
ZelStatus zelsConvert_8s16s(const Zel8s* pSrc, Zel16s* pDst, int len);
ZelStatus zelsConvert_8s32f(const Zel8s* pSrc, Zel32f* pDst, int len);
ZelStatus zelsConvert_8u32f(const Zel8u* pSrc, Zel32f* pDst, int len);
ZelStatus zelsConvert_16s32s(const Zel16s* pSrc, Zel32s* pDst, int len);
ZelStatus zelsConvert_16s32f(const Zel16s* pSrc, Zel32f* pDst, int len);
ZelStatus zelsConvert_16u32f(const Zel16u* pSrc, Zel32f* pDst, int len);
ZelStatus zelsConvert_24s32s(const Zel24s* pSrc, Zel32s* pDst, int len);
ZelStatus zelsConvert_24u32u(const Zel24u* pSrc, Zel32u* pDst, int len);
ZelStatus zelsConvert_24s32f(const Zel24s* pSrc, Zel32f* pDst, int len);
ZelStatus zelsConvert_24u32f(const Zel24u* pSrc, Zel32f* pDst, int len);
ZelStatus zelsConvert_32s64f(const Zel32s* pSrc, Zel64f* pDst, int len);
ZelStatus zelsConvert_32f64f(const Zel32f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsConvert_16f32f(const Zel16f* pSrc, Zel32f* pDst, int len);

/* The same, rounded as the thread's floating-point settings say. 64f32f limits its results to the largest finite
   number; a NaN gives that too. */
ZelStatus zelsConvert_32s32f(const Zel32s* pSrc, Zel32f* pDst, int len);
ZelStatus zelsConvert_64s64f(const Zel64s* pSrc, Zel64f* pDst, int len);
ZelStatus zelsConvert_64f32f(const Zel64f* pSrc, Zel32f* pDst, int len);

/* pDst[i] = pSrc[i] * 2^-scaleFactor. A scale factor that would leave the range of the type acts as the last one that
   doesn't. */
ZelStatus zelsConvert_16s32f_Sfs(const Zel16s* pSrc, Zel32f* pDst, int len, int scaleFactor);
ZelStatus zelsConvert_16s64f_Sfs(const Zel16s* pSrc, Zel64f* pDst, int len, int scaleFactor);
ZelStatus zelsConvert_32s32f_Sfs(const Zel32s* pSrc, Zel32f* pDst, int len, int scaleFactor);
ZelStatus zelsConvert_32s64f_Sfs(const Zel32s* pSrc, Zel64f* pDst, int len, int scaleFactor);

/* pDst[i] = pSrc[i] * 2^-scaleFactor, rounded as rndMode says, a ZelRoundMode, and limited to the range of the type.
   Any other mode means zelRoundModeHalfAway, but zelRoundModeZero in 64f64s. In 64f16s, scale factors act as the
   nearest one from -1008 to 1022.

   What a NaN gives:
   - modes Zero and Near: 0, but the minimum if its sign is set (64f32s: in code variant 1 only);
   - mode HalfAway: the maximum, but 0 in 32f16u, and the minimum in 32f32s if its sign is set;
   - 64f64s: in modes Zero and Near the maximum, or the minimum if its sign is set, in mode HalfAway the minimum;
   - 64f16s: the maximum in every mode. */
ZelStatus zelsConvert_32f8s_Sfs(const Zel32f* pSrc, Zel8s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_32f8u_Sfs(const Zel32f* pSrc, Zel8u* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_32f16s_Sfs(const Zel32f* pSrc, Zel16s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_32f16u_Sfs(const Zel32f* pSrc, Zel16u* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_32f32s_Sfs(const Zel32f* pSrc, Zel32s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_64f16s_Sfs(const Zel64f* pSrc, Zel16s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_64f32s_Sfs(const Zel64f* pSrc, Zel32s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_64f64s_Sfs(const Zel64f* pSrc, Zel64s* pDst, int len, int rndMode, int scaleFactor);

/* The same between integers. In 64s32s, scale factors above 63 act as 63. */
ZelStatus zelsConvert_16s8s_Sfs(const Zel16s* pSrc, Zel8s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_64s32s_Sfs(const Zel64s* pSrc, Zel32s* pDst, int len, int rndMode, int scaleFactor);

/* The same to the nearest integer, halves to the even one. A NaN gives the lowest one. For integer sources, scale
   factors above 31 act as 31. */
ZelStatus zelsConvert_32s16s(const Zel32s* pSrc, Zel16s* pDst, int len);
ZelStatus zelsConvert_32s16s_Sfs(const Zel32s* pSrc, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsConvert_32s24s_Sfs(const Zel32s* pSrc, Zel24s* pDst, int len, int scaleFactor);
ZelStatus zelsConvert_32u24u_Sfs(const Zel32u* pSrc, Zel24u* pDst, int len, int scaleFactor);
ZelStatus zelsConvert_32f24s_Sfs(const Zel32f* pSrc, Zel24s* pDst, int len, int scaleFactor);
ZelStatus zelsConvert_32f24u_Sfs(const Zel32f* pSrc, Zel24u* pDst, int len, int scaleFactor);

/* To and from half precision, to the nearest or toward zero: zelRoundModeHalfAway gives zelErrRoundMode, any other
   value means zelRoundModeZero. 16f16s multiplies by 2^-scaleFactor and limits its results; a NaN gives 0. */
ZelStatus zelsConvert_16s16f(const Zel16s* pSrc, Zel16f* pDst, int len, int rndMode);
ZelStatus zelsConvert_32f16f(const Zel32f* pSrc, Zel16f* pDst, int len, int rndMode);
ZelStatus zelsConvert_16f16s_Sfs(const Zel16f* pSrc, Zel16s* pDst, int len, int rndMode, int scaleFactor);

/* ITU-T G.711 samples. Linear samples of 16 bits; floats from -1 to 1, others are limited to that. A NaN gives the code
   of the smallest magnitude. */
ZelStatus zelsALawToLin_8u16s(const Zel8u* pSrc, Zel16s* pDst, int len);
ZelStatus zelsALawToLin_8u32f(const Zel8u* pSrc, Zel32f* pDst, int len);
ZelStatus zelsMuLawToLin_8u16s(const Zel8u* pSrc, Zel16s* pDst, int len);
ZelStatus zelsMuLawToLin_8u32f(const Zel8u* pSrc, Zel32f* pDst, int len);
ZelStatus zelsLinToALaw_16s8u(const Zel16s* pSrc, Zel8u* pDst, int len);
ZelStatus zelsLinToALaw_32f8u(const Zel32f* pSrc, Zel8u* pDst, int len);
ZelStatus zelsLinToMuLaw_16s8u(const Zel16s* pSrc, Zel8u* pDst, int len);
ZelStatus zelsLinToMuLaw_32f8u(const Zel32f* pSrc, Zel8u* pDst, int len);
ZelStatus zelsALawToMuLaw_8u(const Zel8u* pSrc, Zel8u* pDst, int len);
ZelStatus zelsMuLawToALaw_8u(const Zel8u* pSrc, Zel8u* pDst, int len);

/* Interleaved samples to channels of floats and back: channel c is the vector ppDst[c] or ppSrc[c] of chanLen elements,
   and its i-th one is element i * numChannels + c of the interleaved vector. Fewer than 1 channel gives zelErrSize.
   The smallest integer is -1, the largest one 1. Back, floats beyond that are limited, a NaN gives the largest integer,
   and results go to the nearest one, halves to the even one. */
ZelStatus zelsSplitScaled_16s32f_D2L(const Zel16s* pSrc, Zel32f* const* ppDst, int numChannels, int chanLen);
ZelStatus zelsSplitScaled_24s32f_D2L(const Zel24s* pSrc, Zel32f* const* ppDst, int numChannels, int chanLen);
ZelStatus zelsJoinScaled_32f16s_D2L(const Zel32f* const* ppSrc, int numChannels, int chanLen, Zel16s* pDst);
ZelStatus zelsJoinScaled_32f24s_D2L(const Zel32f* const* ppSrc, int numChannels, int chanLen, Zel24s* pDst);

/* The bytes of each element in reverse order. */
ZelStatus zelsSwapBytes_16u(const Zel16u* pSrc, Zel16u* pDst, int len);
ZelStatus zelsSwapBytes_24u(const Zel24u* pSrc, Zel24u* pDst, int len);
ZelStatus zelsSwapBytes_32u(const Zel32u* pSrc, Zel32u* pDst, int len);
ZelStatus zelsSwapBytes_64u(const Zel64u* pSrc, Zel64u* pDst, int len);
ZelStatus zelsSwapBytes_16u_I(Zel16u* pSrcDst, int len);
ZelStatus zelsSwapBytes_24u_I(Zel24u* pSrcDst, int len);
ZelStatus zelsSwapBytes_32u_I(Zel32u* pSrcDst, int len);
ZelStatus zelsSwapBytes_64u_I(Zel64u* pSrcDst, int len);

/* Bitwise: pDst[i] = pSrc1[i] op pSrc2[i], in place pSrcDst[i] op= pSrc[i] */
ZelStatus zelsAnd_8u(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel8u* pDst, int len);
ZelStatus zelsAnd_16u(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, int len);
ZelStatus zelsAnd_32u(const Zel32u* pSrc1, const Zel32u* pSrc2, Zel32u* pDst, int len);
ZelStatus zelsOr_8u(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel8u* pDst, int len);
ZelStatus zelsOr_16u(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, int len);
ZelStatus zelsOr_32u(const Zel32u* pSrc1, const Zel32u* pSrc2, Zel32u* pDst, int len);
ZelStatus zelsXor_8u(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel8u* pDst, int len);
ZelStatus zelsXor_16u(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, int len);
ZelStatus zelsXor_32u(const Zel32u* pSrc1, const Zel32u* pSrc2, Zel32u* pDst, int len);
ZelStatus zelsAnd_8u_I(const Zel8u* pSrc, Zel8u* pSrcDst, int len);
ZelStatus zelsAnd_16u_I(const Zel16u* pSrc, Zel16u* pSrcDst, int len);
ZelStatus zelsAnd_32u_I(const Zel32u* pSrc, Zel32u* pSrcDst, int len);
ZelStatus zelsOr_8u_I(const Zel8u* pSrc, Zel8u* pSrcDst, int len);
ZelStatus zelsOr_16u_I(const Zel16u* pSrc, Zel16u* pSrcDst, int len);
ZelStatus zelsOr_32u_I(const Zel32u* pSrc, Zel32u* pSrcDst, int len);
ZelStatus zelsXor_8u_I(const Zel8u* pSrc, Zel8u* pSrcDst, int len);
ZelStatus zelsXor_16u_I(const Zel16u* pSrc, Zel16u* pSrcDst, int len);
ZelStatus zelsXor_32u_I(const Zel32u* pSrc, Zel32u* pSrcDst, int len);

/* pDst[i] = pSrc[i] op val, in place pSrcDst[i] op= val */
ZelStatus zelsAndC_8u(const Zel8u* pSrc, Zel8u val, Zel8u* pDst, int len);
ZelStatus zelsAndC_16u(const Zel16u* pSrc, Zel16u val, Zel16u* pDst, int len);
ZelStatus zelsAndC_32u(const Zel32u* pSrc, Zel32u val, Zel32u* pDst, int len);
ZelStatus zelsOrC_8u(const Zel8u* pSrc, Zel8u val, Zel8u* pDst, int len);
ZelStatus zelsOrC_16u(const Zel16u* pSrc, Zel16u val, Zel16u* pDst, int len);
ZelStatus zelsOrC_32u(const Zel32u* pSrc, Zel32u val, Zel32u* pDst, int len);
ZelStatus zelsXorC_8u(const Zel8u* pSrc, Zel8u val, Zel8u* pDst, int len);
ZelStatus zelsXorC_16u(const Zel16u* pSrc, Zel16u val, Zel16u* pDst, int len);
ZelStatus zelsXorC_32u(const Zel32u* pSrc, Zel32u val, Zel32u* pDst, int len);
ZelStatus zelsAndC_8u_I(Zel8u val, Zel8u* pSrcDst, int len);
ZelStatus zelsAndC_16u_I(Zel16u val, Zel16u* pSrcDst, int len);
ZelStatus zelsAndC_32u_I(Zel32u val, Zel32u* pSrcDst, int len);
ZelStatus zelsOrC_8u_I(Zel8u val, Zel8u* pSrcDst, int len);
ZelStatus zelsOrC_16u_I(Zel16u val, Zel16u* pSrcDst, int len);
ZelStatus zelsOrC_32u_I(Zel32u val, Zel32u* pSrcDst, int len);
ZelStatus zelsXorC_8u_I(Zel8u val, Zel8u* pSrcDst, int len);
ZelStatus zelsXorC_16u_I(Zel16u val, Zel16u* pSrcDst, int len);
ZelStatus zelsXorC_32u_I(Zel32u val, Zel32u* pSrcDst, int len);

/* pDst[i] = ~pSrc[i] */
ZelStatus zelsNot_8u(const Zel8u* pSrc, Zel8u* pDst, int len);
ZelStatus zelsNot_16u(const Zel16u* pSrc, Zel16u* pDst, int len);
ZelStatus zelsNot_32u(const Zel32u* pSrc, Zel32u* pDst, int len);
ZelStatus zelsNot_8u_I(Zel8u* pSrcDst, int len);
ZelStatus zelsNot_16u_I(Zel16u* pSrcDst, int len);
ZelStatus zelsNot_32u_I(Zel32u* pSrcDst, int len);

/* Shifts by val bits, to the left (up) or to the right. Signed elements keep their sign to the right; to the left
   nothing is limited. Counts beyond the width shift all bits out; a negative one gives zelErrShift. */
ZelStatus zelsLShiftC_8u(const Zel8u* pSrc, int val, Zel8u* pDst, int len);
ZelStatus zelsLShiftC_16u(const Zel16u* pSrc, int val, Zel16u* pDst, int len);
ZelStatus zelsLShiftC_16s(const Zel16s* pSrc, int val, Zel16s* pDst, int len);
ZelStatus zelsLShiftC_32s(const Zel32s* pSrc, int val, Zel32s* pDst, int len);
ZelStatus zelsRShiftC_8u(const Zel8u* pSrc, int val, Zel8u* pDst, int len);
ZelStatus zelsRShiftC_16u(const Zel16u* pSrc, int val, Zel16u* pDst, int len);
ZelStatus zelsRShiftC_16s(const Zel16s* pSrc, int val, Zel16s* pDst, int len);
ZelStatus zelsRShiftC_32s(const Zel32s* pSrc, int val, Zel32s* pDst, int len);
ZelStatus zelsLShiftC_8u_I(int val, Zel8u* pSrcDst, int len);
ZelStatus zelsLShiftC_16u_I(int val, Zel16u* pSrcDst, int len);
ZelStatus zelsLShiftC_16s_I(int val, Zel16s* pSrcDst, int len);
ZelStatus zelsLShiftC_32s_I(int val, Zel32s* pSrcDst, int len);
ZelStatus zelsRShiftC_8u_I(int val, Zel8u* pSrcDst, int len);
ZelStatus zelsRShiftC_16u_I(int val, Zel16u* pSrcDst, int len);
ZelStatus zelsRShiftC_16s_I(int val, Zel16s* pSrcDst, int len);
ZelStatus zelsRShiftC_32s_I(int val, Zel32s* pSrcDst, int len);

ZELS_END

#endif
