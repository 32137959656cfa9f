/* Adaptive FIR filters (least mean squares), and the Cauchy error functions for robust adaptation.
 *
 * With the input x, the reference r and tapsLen taps h, each sample i takes one step:
 *
 *     y[i] = sum of h[j] * x[i - j]        then        h[j] += 2 * mu * (r[i] - y[i]) * x[i - j]
 *
 * So the taps move until the output follows the reference. They settle if mu lies well below 1 / (tapsLen * P), P being
 * the mean square of the input. With 16-bit data the step is the same, in single precision; only the stored output is
 * rounded (in the thread's rounding mode) and saturated, a NaN becoming -32768.
 *
 * A delay line here is a ring: the oldest sample stands at the index, the newer ones follow, and the next sample
 * replaces the oldest. A state is made by InitAlloc and released by Free; calls that change it must not overlap.
 * zelErrSize: tapsLen or len is below 1. zelErrDlyIndex: the index lies outside the ring. zelErrKindMismatch: the state
 * is of another type.
 */
#ifndef ZELSP_LMS_H
#define ZELSP_LMS_H

#include "zelsp/types.h"

typedef struct ZelsFIRLMSState_32f ZelsFIRLMSState_32f;
typedef struct ZelsFIRLMSState32f_16s ZelsFIRLMSState32f_16s;
typedef struct ZelsFIRLMSMRState32s_16s ZelsFIRLMSMRState32s_16s;
typedef struct ZelsFIRLMSMRState32sc_16sc ZelsFIRLMSMRState32sc_16sc;

ZELS_BEGIN

/* clang-format off */

/* ---- blocks of samples ---- */

/* Makes a state from copies of tapsLen taps, h[0] first, and a ring of tapsLen samples. Null stands for zeros. */
ZelStatus zelsFIRLMSInitAlloc_32f(ZelsFIRLMSState_32f** ppState, const Zel32f* pTaps, int tapsLen, const Zel32f* pDlyLine, int dlyLineIndex);
ZelStatus zelsFIRLMSInitAlloc32f_16s(ZelsFIRLMSState32f_16s** ppState, const Zel32f* pTaps, int tapsLen, const Zel16s* pDlyLine, int dlyLineIndex);
ZelStatus zelsFIRLMSFree_32f(ZelsFIRLMSState_32f* pState);
ZelStatus zelsFIRLMSFree32f_16s(ZelsFIRLMSState32f_16s* pState);

/* One step for each of len samples. pDst may be pSrc or pRef. How a stream is cut into blocks changes no output. */
ZelStatus zelsFIRLMS_32f(const Zel32f* pSrc, const Zel32f* pRef, Zel32f* pDst, int len, Zel32f mu, ZelsFIRLMSState_32f* pState);
ZelStatus zelsFIRLMS32f_16s(const Zel16s* pSrc, const Zel16s* pRef, Zel16s* pDst, int len, Zel32f mu, ZelsFIRLMSState32f_16s* pState);

/* The tapsLen taps as adapted so far, h[0] first. */
ZelStatus zelsFIRLMSGetTaps_32f(const ZelsFIRLMSState_32f* pState, Zel32f* pTaps);
ZelStatus zelsFIRLMSGetTaps32f_16s(const ZelsFIRLMSState32f_16s* pState, Zel32f* pTaps);

/* The ring of tapsLen samples and its index; Set takes null for zeros. Filtering leaves the index at 0 if there are
 * fewer than 80 taps, and else advances it by one for each sample. */
ZelStatus zelsFIRLMSGetDlyLine_32f(const ZelsFIRLMSState_32f* pState, Zel32f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIRLMSGetDlyLine32f_16s(const ZelsFIRLMSState32f_16s* pState, Zel16s* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIRLMSSetDlyLine_32f(ZelsFIRLMSState_32f* pState, const Zel32f* pDlyLine, int dlyLineIndex);
ZelStatus zelsFIRLMSSetDlyLine32f_16s(ZelsFIRLMSState32f_16s* pState, const Zel16s* pDlyLine, int dlyLineIndex);

/* ---- single samples, without a state ---- */

/* One step on the caller's arrays. pTaps has tapsLen taps in REVERSED order, h[0] last. pDlyLine has 2 * tapsLen
 * samples: the ring, and the same once more. Both are updated, and so is the index. */
ZelStatus zelsFIRLMSOne_Direct_32f(Zel32f srcVal, Zel32f refVal, Zel32f* pDstVal, Zel32f* pTaps, int tapsLen, Zel32f mu, Zel32f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIRLMSOne_Direct32f_16s(Zel16s srcVal, Zel16s refVal, Zel16s* pDstVal, Zel32f* pTaps, int tapsLen, Zel32f mu, Zel16s* pDlyLine, int* pDlyLineIndex);

/* The same arrays, with a normalised step and with taps and mu in units of 1/32768:
 *     h[j] += mu * (r[i] - y[i]) * x[i - j] / (sum of the squares of the last tapsLen samples)
 * rounded and saturated. The taps settle for any mu between 0 and 65536. In silence they stay, and the output is 0. */
ZelStatus zelsFIRLMSOne_DirectQ15_16s(Zel16s srcVal, Zel16s refVal, Zel16s* pDstVal, Zel32s* pTaps, int tapsLen, Zel32s mu, Zel16s* pDlyLine, int* pDlyLineIndex);

/* ---- multi-rate: input, output and adaptation as separate calls ----
 *
 * With x[t] the newest sample:
 *
 *     One:         y = sum of (h[j] >> 16) * x[t - j * tapSpacing]
 *     UpdateTaps:  h[j] += ((errVal * mu + 16384) >> 15) * conj(x[t - updateDelay - j * tapSpacing])
 *
 * The lower 16 bits of a tap only collect small changes. Shifts work on each part of a complex number. All products and
 * sums wrap around in 32 bits, errVal * mu too. The ring has dlyLen = tapsLen * tapSpacing + updateDelay samples. */

/* Makes a state from copies of tapsLen taps, h[0] first, and a ring of dlyLen samples. Null stands for zeros.
 * zelErrSize also: tapSpacing is below 1, updateDelay negative, dlyLen beyond int, or the index outside the ring. */
ZelStatus zelsFIRLMSMRInitAlloc32s_16s(ZelsFIRLMSMRState32s_16s** ppState, const Zel32s* pTaps, int tapsLen, const Zel16s* pDlyLine, int dlyLineIndex, int tapSpacing, int updateDelay, Zel32s mu);
ZelStatus zelsFIRLMSMRInitAlloc32sc_16sc(ZelsFIRLMSMRState32sc_16sc** ppState, const Zel32sc* pTaps, int tapsLen, const Zel16sc* pDlyLine, int dlyLineIndex, int tapSpacing, int updateDelay, Zel32s mu);
ZelStatus zelsFIRLMSMRFree32s_16s(ZelsFIRLMSMRState32s_16s* pState);
ZelStatus zelsFIRLMSMRFree32sc_16sc(ZelsFIRLMSMRState32sc_16sc* pState);

/* PutVal takes a new sample, One gives y and changes nothing, OneVal does the one and then the other. */
ZelStatus zelsFIRLMSMRPutVal32s_16s(Zel16s val, ZelsFIRLMSMRState32s_16s* pState);
ZelStatus zelsFIRLMSMRPutVal32sc_16sc(Zel16sc val, ZelsFIRLMSMRState32sc_16sc* pState);
ZelStatus zelsFIRLMSMROne32s_16s(Zel32s* pDstVal, const ZelsFIRLMSMRState32s_16s* pState);
ZelStatus zelsFIRLMSMROne32sc_16sc(Zel32sc* pDstVal, const ZelsFIRLMSMRState32sc_16sc* pState);
ZelStatus zelsFIRLMSMROneVal32s_16s(Zel16s val, Zel32s* pDstVal, ZelsFIRLMSMRState32s_16s* pState);
ZelStatus zelsFIRLMSMROneVal32sc_16sc(Zel16sc val, Zel32sc* pDstVal, ZelsFIRLMSMRState32sc_16sc* pState);

/* Adapts the taps. errVal is the reference minus the output of updateDelay samples ago. */
ZelStatus zelsFIRLMSMRUpdateTaps32s_16s(Zel32s errVal, ZelsFIRLMSMRState32s_16s* pState);
ZelStatus zelsFIRLMSMRUpdateTaps32sc_16sc(Zel32sc errVal, ZelsFIRLMSMRState32sc_16sc* pState);
ZelStatus zelsFIRLMSMRSetMu32s_16s(ZelsFIRLMSMRState32s_16s* pState, Zel32s mu);
ZelStatus zelsFIRLMSMRSetMu32sc_16sc(ZelsFIRLMSMRState32sc_16sc* pState, Zel32s mu);

/* Copies of the tapsLen taps, h[0] first; Set takes null for zeros. */
ZelStatus zelsFIRLMSMRGetTaps32s_16s(const ZelsFIRLMSMRState32s_16s* pState, Zel32s* pTaps);
ZelStatus zelsFIRLMSMRGetTaps32sc_16sc(const ZelsFIRLMSMRState32sc_16sc* pState, Zel32sc* pTaps);
ZelStatus zelsFIRLMSMRSetTaps32s_16s(ZelsFIRLMSMRState32s_16s* pState, const Zel32s* pTaps);
ZelStatus zelsFIRLMSMRSetTaps32sc_16sc(ZelsFIRLMSMRState32sc_16sc* pState, const Zel32sc* pTaps);

/* The state's own taps, in REVERSED order, h[0] last. They may be read and written until Free. */
ZelStatus zelsFIRLMSMRGetTapsPointer32s_16s(ZelsFIRLMSMRState32s_16s* pState, Zel32s** ppTaps);
ZelStatus zelsFIRLMSMRGetTapsPointer32sc_16sc(ZelsFIRLMSMRState32sc_16sc* pState, Zel32sc** ppTaps);

/* The ring of dlyLen samples and its index; Set takes null for zeros. */
ZelStatus zelsFIRLMSMRGetDlyLine32s_16s(const ZelsFIRLMSMRState32s_16s* pState, Zel16s* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIRLMSMRGetDlyLine32sc_16sc(const ZelsFIRLMSMRState32sc_16sc* pState, Zel16sc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIRLMSMRSetDlyLine32s_16s(ZelsFIRLMSMRState32s_16s* pState, const Zel16s* pDlyLine, int dlyLineIndex);
ZelStatus zelsFIRLMSMRSetDlyLine32sc_16sc(ZelsFIRLMSMRState32sc_16sc* pState, const Zel16sc* pDlyLine, int dlyLineIndex);

/* One sample of the ring. Index 0 is the oldest one that y uses, (tapsLen - 1) * tapSpacing the newest; larger indices
 * go on with the oldest of the ring. zelErrBadArg: the index isn't from 0 to dlyLen - 1. */
ZelStatus zelsFIRLMSMRGetDlyVal32s_16s(const ZelsFIRLMSMRState32s_16s* pState, Zel16s* pVal, int index);
ZelStatus zelsFIRLMSMRGetDlyVal32sc_16sc(const ZelsFIRLMSMRState32sc_16sc* pState, Zel16sc* pVal, int index);

/* ---- Cauchy functions ----
 *
 * A measure of an error x that grows like its square up to about C = param, and only slowly beyond, so that outliers
 * count little. Each of len elements is replaced, in single precision, which suffices for a C from 1e-9 to 1e9. Where
 * the square of a finite number overflows, Cauchy gives infinity and the derivatives are 0. zelErrCauchyParam: param is
 * 0 or less. */

/* ln(1 + (x / C)^2) / 2 */
ZelStatus zelsCauchy_32f_I(Zel32f* pSrcDst, int len, Zel32f param);
/* Its derivative, x / (x^2 + C^2). */
ZelStatus zelsCauchyD_32f_I(Zel32f* pSrcDst, int len, Zel32f param);
/* The derivative, and in another array of len elements the second one, (C^2 - x^2) / (x^2 + C^2)^2. */
ZelStatus zelsCauchyDD2_32f_I(Zel32f* pSrcDst, Zel32f* pDeriv2, int len, Zel32f param);

/* clang-format on */

ZELS_END

#endif
