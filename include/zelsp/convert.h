/* Other representations of the same numbers: element types, companded and byte-swapped samples, interleaved channels;
   and the bits themselves: logic and shifts. */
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

/* pDst[i] = pSrc[i] * 2^-scaleFactor, rounded and saturated. Of the rounding modes any value is taken: one that is
   none of the three means zelRoundModeHalfAway, in 64f64s zelRoundModeZero. Every scale factor is taken. Infinities
   saturate. What a NaN gives:
     modes Zero and Near: 0, but the minimum if its sign is set (64f32s: in code variant 1 only); in 64f64s the
     maximum, or the minimum if its sign is set;
     mode HalfAway: the maximum, but 0 in 32f16u, the minimum in 64f64s, and in 32f32s if its sign is set;
     64f16s: the maximum in every mode. */
ZelStatus zelsConvert_32f8s_Sfs(const Zel32f* pSrc, Zel8s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_32f8u_Sfs(const Zel32f* pSrc, Zel8u* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_32f16s_Sfs(const Zel32f* pSrc, Zel16s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_32f16u_Sfs(const Zel32f* pSrc, Zel16u* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_32f32s_Sfs(const Zel32f* pSrc, Zel32s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_64f16s_Sfs(const Zel64f* pSrc, Zel16s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_64f32s_Sfs(const Zel64f* pSrc, Zel32s* pDst, int len, int rndMode, int scaleFactor);
ZelStatus zelsConvert_64f64s_Sfs(const Zel64f* pSrc, Zel64s* pDst, int len, int rndMode, int scaleFactor);

/* The same to the nearest integer, halves to the even one. A NaN gives the minimum. */
ZelStatus zelsConvert_32f24s_Sfs(const Zel32f* pSrc, Zel24s* pDst, int len, int scaleFactor);
ZelStatus zelsConvert_32f24u_Sfs(const Zel32f* pSrc, Zel24u* pDst, int len, int scaleFactor);

ZELS_END

#endif
