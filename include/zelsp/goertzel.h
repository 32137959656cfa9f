/* Goertzel filters: the spectrum of len samples at one or two frequencies, without a whole transform.
 *
 * X = sum of pSrc[n] * exp(-2 pi i rFreq n). The frequency is a fraction of the sampling rate, from 0 to below 1 (else
 * zelErrRelFreq); k / len gives bin k of the DFT. The double-precision forms give X * exp(2 pi i rFreq len), which is
 * the same at these bins. The others compute in single precision, where real samples get the imaginary part 1e-7, so
 * that silence doesn't decay into slow denormal numbers; a few at the start may go without. */
#ifndef ZELSP_GOERTZEL_H
#define ZELSP_GOERTZEL_H

#include "zelsp/types.h"

ZELS_BEGIN

/* One frequency, one result. */
ZelStatus zelsGoertz_32f(const Zel32f* pSrc, int len, Zel32fc* pVal, Zel32f rFreq);
ZelStatus zelsGoertz_32fc(const Zel32fc* pSrc, int len, Zel32fc* pVal, Zel32f rFreq);
ZelStatus zelsGoertz_64f(const Zel64f* pSrc, int len, Zel64fc* pVal, Zel64f rFreq);
ZelStatus zelsGoertz_64fc(const Zel64fc* pSrc, int len, Zel64fc* pVal, Zel64f rFreq);

/* Two frequencies and two results in one pass. */
ZelStatus zelsGoertzTwo_32f(const Zel32f* pSrc, int len, Zel32fc pVal[2], const Zel32f rFreq[2]);
ZelStatus zelsGoertzTwo_32fc(const Zel32fc* pSrc, int len, Zel32fc pVal[2], const Zel32f rFreq[2]);
ZelStatus zelsGoertzTwo_64f(const Zel64f* pSrc, int len, Zel64fc pVal[2], const Zel64f rFreq[2]);
ZelStatus zelsGoertzTwo_64fc(const Zel64fc* pSrc, int len, Zel64fc pVal[2], const Zel64f rFreq[2]);

/* X * 2^-scaleFactor, rounded to the nearest integers, halves to the even ones, and limited to 16 bits. */
ZelStatus zelsGoertz_16s_Sfs(const Zel16s* pSrc, int len, Zel16sc* pVal, Zel32f rFreq, int scaleFactor);
ZelStatus zelsGoertz_16sc_Sfs(const Zel16sc* pSrc, int len, Zel16sc* pVal, Zel32f rFreq, int scaleFactor);
ZelStatus zelsGoertzTwo_16sc_Sfs(const Zel16sc* pSrc, int len, Zel16sc pVal[2], const Zel32f rFreq[2], int scaleFactor);

/* The same at the frequency rFreqQ15 / 32768. */
ZelStatus zelsGoertzQ15_16sc_Sfs(const Zel16sc* pSrc, int len, Zel16sc* pVal, Zel16s rFreqQ15, int scaleFactor);
ZelStatus zelsGoertzTwoQ15_16sc_Sfs(const Zel16sc* pSrc, int len, Zel16sc pVal[2], const Zel16s rFreqQ15[2],
                                    int scaleFactor);

ZELS_END

#endif
