/* The taps of linear-phase FIR filters, designed by the window method.
 *
 * Each function writes tapsLen taps: the ideal response of its band, centred in the array, times the window winType
 * (see window.h; zelWinBlackman is the optimal Blackman window, and a value that names none means no window). If
 * normalize isn't 0, the taps are then scaled so that the response has the magnitude 1 at the band's reference
 * frequency, unless it is 0 there. The taps are symmetric, pTaps[i] = pTaps[tapsLen - 1 - i], with one exception below.
 *
 * Frequencies are in cycles a sample. zelErrSize means that tapsLen is below 5, that a frequency isn't between 0 and
 * 0.5 (both excluded), or that rLowFreq isn't below rHighFreq. zelErrNullPtr means that pTaps is null, or that there
 * was no memory for the work of the call. */
#ifndef ZELSP_FIR_DESIGN_H
#define ZELSP_FIR_DESIGN_H

#include "zelsp/types.h"

ZELS_BEGIN

/* Passes what is below rFreq. The reference frequency is 0. */
ZelStatus zelsFIRGenLowpass_64f(Zel64f rFreq, Zel64f* pTaps, int tapsLen, ZelWinType winType, int normalize);

/* Passes what is above rFreq. The reference frequency is 0.5. Where tapsLen is even, the taps are antisymmetric:
 * pTaps[i] = -pTaps[tapsLen - 1 - i]. */
ZelStatus zelsFIRGenHighpass_64f(Zel64f rFreq, Zel64f* pTaps, int tapsLen, ZelWinType winType, int normalize);

/* Passes what is between the two frequencies. The reference frequency is in their middle. */
ZelStatus zelsFIRGenBandpass_64f(Zel64f rLowFreq, Zel64f rHighFreq, Zel64f* pTaps, int tapsLen, ZelWinType winType,
                                 int normalize);

/* Passes what isn't between them. The reference frequency is 0. Prefer an odd tapsLen: with an even one, the response
 * falls to 0 at the frequency 0.5. */
ZelStatus zelsFIRGenBandstop_64f(Zel64f rLowFreq, Zel64f rHighFreq, Zel64f* pTaps, int tapsLen, ZelWinType winType,
                                 int normalize);

ZELS_END

#endif
