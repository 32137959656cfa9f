/* Complex vectors: their parts, magnitudes, phases and power; and some operations on signals.
 *
 * A complex vector stands in one vector of complex elements, or in two vectors of real and imaginary parts. Sources and
 * destinations don't overlap, but those of the same type may be the same vector. Functions whose names end in Sfs take
 * scale factors: a result is multiplied by 2^-scaleFactor and limited to the range of its type. */
#ifndef ZELSP_COMPLEX_H
#define ZELSP_COMPLEX_H

#include "zelsp/types.h"

ZELS_BEGIN

/* Conjugate: the imaginary parts change sign (and -32768 becomes 32767). */
ZelStatus zelsConj_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsConj_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsConj_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsConj_16sc_I(Zel16sc* pSrcDst, int len);
ZelStatus zelsConj_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsConj_64fc_I(Zel64fc* pSrcDst, int len);

/* Reverse: pDst[i] = pSrc[len - 1 - i]. ConjFlip gives the conjugates; its vectors must not overlap. */
ZelStatus zelsFlip_8u(const Zel8u* pSrc, Zel8u* pDst, int len);
ZelStatus zelsFlip_16u(const Zel16u* pSrc, Zel16u* pDst, int len);
ZelStatus zelsFlip_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsFlip_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsFlip_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsFlip_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsFlip_8u_I(Zel8u* pSrcDst, int len);
ZelStatus zelsFlip_16u_I(Zel16u* pSrcDst, int len);
ZelStatus zelsFlip_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsFlip_64f_I(Zel64f* pSrcDst, int len);
ZelStatus zelsFlip_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsFlip_64fc_I(Zel64fc* pSrcDst, int len);
ZelStatus zelsConjFlip_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsConjFlip_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsConjFlip_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);

/* The whole spectrum, len complex elements, from the half that the transform of a real signal of len elements gives,
 * in the format CCS, Pack or Perm (see dft.h): len / 2 + 1 complex elements for CCS, len real ones for the others. In
 * place, the half spectrum stands at the start of pSrcDst. */
ZelStatus zelsConjCcs_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsConjCcs_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsConjCcs_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsConjPack_16sc(const Zel16s* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsConjPack_32fc(const Zel32f* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsConjPack_64fc(const Zel64f* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsConjPerm_16sc(const Zel16s* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsConjPerm_32fc(const Zel32f* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsConjPerm_64fc(const Zel64f* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsConjCcs_16sc_I(Zel16sc* pSrcDst, int len);
ZelStatus zelsConjCcs_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsConjCcs_64fc_I(Zel64fc* pSrcDst, int len);
ZelStatus zelsConjPack_16sc_I(Zel16sc* pSrcDst, int len);
ZelStatus zelsConjPack_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsConjPack_64fc_I(Zel64fc* pSrcDst, int len);
ZelStatus zelsConjPerm_16sc_I(Zel16sc* pSrcDst, int len);
ZelStatus zelsConjPerm_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsConjPerm_64fc_I(Zel64fc* pSrcDst, int len);

/* Real and imaginary parts, taken out and put together. One of RealToCplx's sources may be null: that part is 0. */
ZelStatus zelsReal_16sc(const Zel16sc* pSrc, Zel16s* pDst, int len);
ZelStatus zelsReal_32fc(const Zel32fc* pSrc, Zel32f* pDst, int len);
ZelStatus zelsReal_64fc(const Zel64fc* pSrc, Zel64f* pDst, int len);
ZelStatus zelsImag_16sc(const Zel16sc* pSrc, Zel16s* pDst, int len);
ZelStatus zelsImag_32fc(const Zel32fc* pSrc, Zel32f* pDst, int len);
ZelStatus zelsImag_64fc(const Zel64fc* pSrc, Zel64f* pDst, int len);
ZelStatus zelsCplxToReal_16sc(const Zel16sc* pSrc, Zel16s* pDstRe, Zel16s* pDstIm, int len);
ZelStatus zelsCplxToReal_32fc(const Zel32fc* pSrc, Zel32f* pDstRe, Zel32f* pDstIm, int len);
ZelStatus zelsCplxToReal_64fc(const Zel64fc* pSrc, Zel64f* pDstRe, Zel64f* pDstIm, int len);
ZelStatus zelsRealToCplx_16s(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel16sc* pDst, int len);
ZelStatus zelsRealToCplx_32f(const Zel32f* pSrcRe, const Zel32f* pSrcIm, Zel32fc* pDst, int len);
ZelStatus zelsRealToCplx_64f(const Zel64f* pSrcRe, const Zel64f* pSrcIm, Zel64fc* pDst, int len);

/* Magnitude: sqrt(re^2 + im^2). The squares aren't scaled: they may overflow to infinity or vanish. Scaled results are
 * rounded to the nearest integer, halves to the even one. */
ZelStatus zelsMagnitude_32fc(const Zel32fc* pSrc, Zel32f* pDst, int len);
ZelStatus zelsMagnitude_64fc(const Zel64fc* pSrc, Zel64f* pDst, int len);
ZelStatus zelsMagnitude_16sc32f(const Zel16sc* pSrc, Zel32f* pDst, int len);
ZelStatus zelsMagnitude_16sc_Sfs(const Zel16sc* pSrc, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsMagnitude_32sc_Sfs(const Zel32sc* pSrc, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsMagnitude_32f(const Zel32f* pSrcRe, const Zel32f* pSrcIm, Zel32f* pDst, int len);
ZelStatus zelsMagnitude_64f(const Zel64f* pSrcRe, const Zel64f* pSrcIm, Zel64f* pDst, int len);
ZelStatus zelsMagnitude_16s32f(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel32f* pDst, int len);
ZelStatus zelsMagnitude_16s_Sfs(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel16s* pDst, int len, int scaleFactor);

/* Power: re^2 + im^2. Scaled results are rounded down. */
ZelStatus zelsPowerSpectr_32fc(const Zel32fc* pSrc, Zel32f* pDst, int len);
ZelStatus zelsPowerSpectr_64fc(const Zel64fc* pSrc, Zel64f* pDst, int len);
ZelStatus zelsPowerSpectr_16sc32f(const Zel16sc* pSrc, Zel32f* pDst, int len);
ZelStatus zelsPowerSpectr_16sc_Sfs(const Zel16sc* pSrc, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsPowerSpectr_32f(const Zel32f* pSrcRe, const Zel32f* pSrcIm, Zel32f* pDst, int len);
ZelStatus zelsPowerSpectr_64f(const Zel64f* pSrcRe, const Zel64f* pSrcIm, Zel64f* pDst, int len);
ZelStatus zelsPowerSpectr_16s32f(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel32f* pDst, int len);
ZelStatus zelsPowerSpectr_16s_Sfs(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsMagSquared_32fc64f(const Zel32fc* pSrc, Zel64f* pDst, int len);
ZelStatus zelsMagSquared_32sc32s_Sfs(const Zel32sc* pSrc, Zel32s* pDst, int len, int scaleFactor);

/* Phase: the angle of (re, im) in radians, from -pi to pi, to within 5e-7 in single and 1e-14 in double precision. In
 * single precision an infinite part gives a NaN. Scaled results are rounded to the nearest integer; with scale factor
 * 0, whose unit is a radian, they may be off by one, and from 2 on they are 0. */
ZelStatus zelsPhase_32fc(const Zel32fc* pSrc, Zel32f* pDst, int len);
ZelStatus zelsPhase_64fc(const Zel64fc* pSrc, Zel64f* pDst, int len);
ZelStatus zelsPhase_16sc32f(const Zel16sc* pSrc, Zel32f* pDst, int len);
ZelStatus zelsPhase_16sc_Sfs(const Zel16sc* pSrc, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsPhase_32sc_Sfs(const Zel32sc* pSrc, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsPhase_32f(const Zel32f* pSrcRe, const Zel32f* pSrcIm, Zel32f* pDst, int len);
ZelStatus zelsPhase_64f(const Zel64f* pSrcRe, const Zel64f* pSrcIm, Zel64f* pDst, int len);
ZelStatus zelsPhase_16s32f(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel32f* pDst, int len);
ZelStatus zelsPhase_16s_Sfs(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel16s* pDst, int len, int scaleFactor);

/* Magnitude and phase at once. pDstMagn must not be a source: the phases are computed after it is written. A null
 * pDstMagn or pDstPhase is an error, but the other one is written all the same (by the 16-bit form only if it is
 * pDstMagn). */
ZelStatus zelsCartToPolar_32fc(const Zel32fc* pSrc, Zel32f* pDstMagn, Zel32f* pDstPhase, int len);
ZelStatus zelsCartToPolar_64fc(const Zel64fc* pSrc, Zel64f* pDstMagn, Zel64f* pDstPhase, int len);
ZelStatus zelsCartToPolar_32f(const Zel32f* pSrcRe, const Zel32f* pSrcIm, Zel32f* pDstMagn, Zel32f* pDstPhase, int len);
ZelStatus zelsCartToPolar_64f(const Zel64f* pSrcRe, const Zel64f* pSrcIm, Zel64f* pDstMagn, Zel64f* pDstPhase, int len);
ZelStatus zelsCartToPolar_16sc_Sfs(const Zel16sc* pSrc, Zel16s* pDstMagn, Zel16s* pDstPhase, int len,
                                   int magnScaleFactor, int phaseScaleFactor);

/* From magnitude and phase: re = magn * cos(phase), im = magn * sin(phase). Phases are in radians; keep them small.
 * Sines and cosines are off by about 2e-7 in single and 3e-13 in double precision, or by what the last two bits of the
 * phase are worth where that is more. Fixed-point phases have phaseFracBits fraction bits, from 0 to 15 for 16sc and to
 * 31 for 32sc, else zelErrSize. The Sfs form scales its sources: magn = pSrcMagn[i] * 2^-magnScaleFactor and
 * phase = pSrcPhase[i] * 2^-phaseScaleFactor, the factors acting as the nearest ones from -31 to 31. Integer results
 * are rounded to the nearest and limited. */
ZelStatus zelsPolarToCart_32fc(const Zel32f* pSrcMagn, const Zel32f* pSrcPhase, Zel32fc* pDst, int len);
ZelStatus zelsPolarToCart_64fc(const Zel64f* pSrcMagn, const Zel64f* pSrcPhase, Zel64fc* pDst, int len);
ZelStatus zelsPolarToCart_32f(const Zel32f* pSrcMagn, const Zel32f* pSrcPhase, Zel32f* pDstRe, Zel32f* pDstIm, int len);
ZelStatus zelsPolarToCart_64f(const Zel64f* pSrcMagn, const Zel64f* pSrcPhase, Zel64f* pDstRe, Zel64f* pDstIm, int len);
ZelStatus zelsPolarToCart_16sc(const Zel16s* pSrcMagn, const Zel16s* pSrcPhase, int phaseFracBits, Zel16sc* pDst,
                               int len);
ZelStatus zelsPolarToCart_32sc(const Zel32s* pSrcMagn, const Zel32s* pSrcPhase, int phaseFracBits, Zel32sc* pDst,
                               int len);
ZelStatus zelsPolarToCart_16sc_Sfs(const Zel16s* pSrcMagn, const Zel16s* pSrcPhase, Zel16sc* pDst, int len,
                                   int magnScaleFactor, int phaseScaleFactor);

/* Demodulates frequency modulation: the phase step from each sample to the next, pi being 32768. pDlyPoint holds the
 * sample before the first one, and the last one after the call. pDst may be one of the sources. */
ZelStatus zelsDemodulateFM_CToR_16s(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel16s* pDst, int len,
                                    Zel16sc* pDlyPoint);

/* Pre-emphasis in place: x[i] - coef * x[i - 1] of the samples as they came, with 0 before the first one of each call.
 * Integer results are rounded to the nearest and limited. */
ZelStatus zelsPreemphasize_32f(Zel32f* pSrcDst, int len, Zel32f coef);
ZelStatus zelsPreemphasize_16s(Zel16s* pSrcDst, int len, Zel32f coef);

/* The entry of an ascending table of tableLen elements that is nearest to val, and its index; of two equally near ones
 * the smaller. FindNearest does so for each of len values, and writes len entries and indices. */
ZelStatus zelsFindNearestOne_16u(Zel16u val, Zel16u* pDstVal, Zel32s* pDstIndex, const Zel16u* pTable, int tableLen);
ZelStatus zelsFindNearest_16u(const Zel16u* pSrc, Zel16u* pDstVal, Zel32s* pDstIndex, int len, const Zel16u* pTable,
                              int tableLen);

/* Writes the low pSrcBitLen[i] bits of each value to a bit string that starts at bit dstBitOffset % 8 of pDst[0], the
 * most significant bit being the first; *pDstLenBit gets their number. pDst needs room for just these bits; the others
 * of its first and last byte stay. A width outside 0 to 32 counts as the nearest of these, and zelWarnBitWidth comes
 * back. A negative offset and more bits than an int can count are refused with zelErrSize. */
ZelStatus zelsPackBits_32u8u(const Zel32u* pSrc, const int* pSrcBitLen, int len, Zel8u* pDst, int dstBitOffset,
                             int* pDstLenBit);

ZELS_END

#endif
