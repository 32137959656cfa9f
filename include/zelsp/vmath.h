/* Exponentials, logarithms, roots and the arc tangent, element by element.
 *
 * The destination may be the source if it has its type, but doesn't overlap it otherwise. Functions whose names end in
 * Sfs or ISfs take a scale factor: the exact result is multiplied by 2^-scaleFactor, rounded to the nearest integer and
 * limited to the range of the type. Warnings come after all elements are written.
 *
 * Real square roots in floating point are correctly rounded. The other functions are approximations, with relative
 * errors of about 4e-7 in single precision; in double precision 2e-16 for Exp, 5e-15 for Arctan and 1e-13 for Ln. */
#ifndef ZELSP_VMATH_H
#define ZELSP_VMATH_H

#include "zelsp/types.h"

ZELS_BEGIN

/* e^pSrc[i]. Too large results are infinite, and too small ones 0. zelsExp_64s_Sfs rounds down where scaleFactor is
 * below -1 or above 1. */
ZelStatus zelsExp_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsExp_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsExp_32f64f(const Zel32f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsExp_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsExp_64f_I(Zel64f* pSrcDst, int len);
ZelStatus zelsExp_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsExp_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsExp_64s_Sfs(const Zel64s* pSrc, Zel64s* pDst, int len, int scaleFactor);
ZelStatus zelsExp_16s_ISfs(Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsExp_32s_ISfs(Zel32s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsExp_64s_ISfs(Zel64s* pSrcDst, int len, int scaleFactor);

/* The natural logarithm of pSrc[i]. 0 gives -infinity and zelWarnLnZeroArg, a negative element NaN and zelWarnLnNegArg;
 * among integers, both give the least value of the type. With a scaleFactor above 0, logarithms of 32-bit integers are
 * rounded to the nearest integer before they are shifted down; with one below 0, all have single precision. Where there
 * are several such elements, the first one decides about the warning; in zelsLn_32f and zelsLn_32f_I the last one. -0
 * is a 0 in these two, and negative elsewhere. Denormal doubles have no true logarithm here: they give about -709, and
 * below 2^-1042 count as 0. */
ZelStatus zelsLn_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsLn_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsLn_64f32f(const Zel64f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsLn_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsLn_64f_I(Zel64f* pSrcDst, int len);
ZelStatus zelsLn_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsLn_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsLn_32s16s_Sfs(const Zel32s* pSrc, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsLn_16s_ISfs(Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsLn_32s_ISfs(Zel32s* pSrcDst, int len, int scaleFactor);

/* Ten times the decimal logarithm, with results and warnings like those of zelsLn_32s_Sfs. */
ZelStatus zels10Log10_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zels10Log10_32s_ISfs(Zel32s* pSrcDst, int len, int scaleFactor);

/* The sum of the natural logarithms of all elements. The first element that is 0, negative or NaN ends it: -infinity
 * and zelWarnLnZeroArg, NaN and zelWarnLnNegArg, or NaN. */
ZelStatus zelsSumLn_32f(const Zel32f* pSrc, int len, Zel32f* pSum);
ZelStatus zelsSumLn_64f(const Zel64f* pSrc, int len, Zel64f* pSum);
ZelStatus zelsSumLn_32f64f(const Zel32f* pSrc, int len, Zel64f* pSum);
ZelStatus zelsSumLn_16s32f(const Zel16s* pSrc, int len, Zel32f* pSum);

/* The square root of pSrc[i]. A negative element gives NaN, or 0 among integers, and zelWarnSqrtNegArg. A complex
 * element has the root whose real part isn't negative, and no warning. */
ZelStatus zelsSqrt_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsSqrt_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsSqrt_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsSqrt_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsSqrt_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsSqrt_64f_I(Zel64f* pSrcDst, int len);
ZelStatus zelsSqrt_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsSqrt_64fc_I(Zel64fc* pSrcDst, int len);
ZelStatus zelsSqrt_8u_Sfs(const Zel8u* pSrc, Zel8u* pDst, int len, int scaleFactor);
ZelStatus zelsSqrt_16u_Sfs(const Zel16u* pSrc, Zel16u* pDst, int len, int scaleFactor);
ZelStatus zelsSqrt_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsSqrt_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int len, int scaleFactor);
ZelStatus zelsSqrt_64s_Sfs(const Zel64s* pSrc, Zel64s* pDst, int len, int scaleFactor);
ZelStatus zelsSqrt_32s16s_Sfs(const Zel32s* pSrc, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsSqrt_64s16s_Sfs(const Zel64s* pSrc, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsSqrt_8u_ISfs(Zel8u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSqrt_16u_ISfs(Zel16u* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSqrt_16s_ISfs(Zel16s* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSqrt_16sc_ISfs(Zel16sc* pSrcDst, int len, int scaleFactor);
ZelStatus zelsSqrt_64s_ISfs(Zel64s* pSrcDst, int len, int scaleFactor);

/* The cube root of pSrc[i], with its sign. A denormal number may give 0. */
ZelStatus zelsCubrt_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsCubrt_32s16s_Sfs(const Zel32s* pSrc, Zel16s* pDst, int len, int scaleFactor);

/* The arc tangent of pSrc[i], between -pi/2 and pi/2. */
ZelStatus zelsArctan_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsArctan_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsArctan_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsArctan_64f_I(Zel64f* pSrcDst, int len);

ZELS_END

#endif
