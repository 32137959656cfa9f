/* Changing the sample rate: polyphase resamplers, and plain up- and down-sampling.
 *
 * A resampler gives the values of a signal between its samples, through a low-pass filter (a sinc under a Kaiser
 * window) that is designed once, into a state in your memory: ask GetSize, provide that many bytes at any address, and
 * call Init with the same arguments. There is nothing to release. Resampling only reads the state, so streams and
 * threads may share one. The filter's shape:
 *
 *   cutoff   the middle of its slope, as a part of half the lower rate; above 0 and up to 1, such as 0.95
 *   alpha    the window's parameter, from 1 to 713: more gives a deeper stop band and a wider slope; 9 gives 90 dB,
 *            but 16-bit taps stop at 70 to 80 dB (see the hints below)
 *
 * Init answers other values with zelErrBadArg, and so do GetSize and Init if the state's size would not fit an int.
 *
 * Time is counted in input samples, pSrc[0] standing at 0, and the filter adds no delay. A call writes the outputs for
 * the times *pTime, *pTime + step, ... that lie below end = (int)*pTime + len, where step = input rate / output rate.
 * It stores their number at pOutlen, and at pTime the time of the next output. Outputs are multiplied by norm. With 1
 * the signal keeps its size if the filter is long enough, which at an alpha of 9 is six samples of the lower rate: from
 * 48000 to 8000 Hz a len of 36 has the gain 1, but one of 8 only 0.51. 16-bit outputs are rounded, halves away from
 * zero, and saturated.
 *
 * Source: the filter reaches `reach` samples to both sides (see below), so a call may read
 *
 *     pSrc[floor(*pTime) - reach]  to  pSrc[end - 1 + reach]
 *
 * which is before pSrc[0] if the time is small, and always behind the len samples. Destination: room for
 * ceil((end - *pTime) / step) + 1 outputs is enough (for huge times see zelsResamplePolyphase). The two must not
 * overlap.
 *
 * A stream in blocks of B samples, B being at least step + 1 (examples/resample.c does this):
 *   1. Keep a buffer of reach + 1 + B + reach samples; pSrc points reach + 1 samples into it. Start with zeros before
 *      pSrc, the first B + reach samples of the stream from there on, and the time 0.
 *   2. Call with len = B - (int)time, so that the outputs end at B.
 *   3. Subtract B from the time, which may leave it a little below 0. Move the buffer's contents down by B samples, put
 *      the next B behind them, and go on with 2.
 *
 * zelErrSize: len is below 1, or there would be more outputs than an int counts. zelErrBadArg: the time is a NaN or
 * beyond int.
 */
#ifndef ZELSP_RESAMPLE_H
#define ZELSP_RESAMPLE_H

#include "zelsp/types.h"

typedef struct ZelsResamplePolyphaseFixedState_16s ZelsResamplePolyphaseFixedState_16s;
typedef struct ZelsResamplePolyphaseFixedState_32f ZelsResamplePolyphaseFixedState_32f;
typedef struct ZelsResamplePolyphaseState_16s ZelsResamplePolyphaseState_16s;
typedef struct ZelsResamplePolyphaseState_32f ZelsResamplePolyphaseState_32f;

ZELS_BEGIN

/* clang-format off */

/* ---- between two fixed rates ----
 *
 * The faster kind. Its filter spans filterLen input samples, which is len rounded up to a multiple of 4, and
 * reach = filterLen / 2. For the same quality, len must grow with step when the rate goes down. Outputs fall on
 * numPhases = outRate / gcd(inRate, outRate) places between two samples, each with a row of taps; a time between two
 * places counts as the nearest one.
 *
 * zelHintAccurate: 32f sums in double precision, 16s has floating-point taps. Any other hint: 32f sums in single
 * precision, 16s has 16-bit taps. */

/* The bytes of a state, filterLen and numPhases. zelErrSize, also from Init: a rate or len is below 1. */
ZelStatus zelsResamplePolyphaseFixedGetSize_16s(int inRate, int outRate, int len, int* pSize, int* pFilterLen, int* pNumPhases, ZelHint hint);
ZelStatus zelsResamplePolyphaseFixedGetSize_32f(int inRate, int outRate, int len, int* pSize, int* pFilterLen, int* pNumPhases, ZelHint hint);
ZelStatus zelsResamplePolyphaseFixedInit_16s(int inRate, int outRate, int len, Zel32f cutoff, Zel32f alpha, ZelsResamplePolyphaseFixedState_16s* pState, ZelHint hint);
ZelStatus zelsResamplePolyphaseFixedInit_32f(int inRate, int outRate, int len, Zel32f cutoff, Zel32f alpha, ZelsResamplePolyphaseFixedState_32f* pState, ZelHint hint);

/* Resamples. From a time of 0 or more there are at most ceil(len / step) outputs. */
ZelStatus zelsResamplePolyphaseFixed_16s(const Zel16s* pSrc, int len, Zel16s* pDst, Zel32f norm, Zel64f* pTime, int* pOutlen, const ZelsResamplePolyphaseFixedState_16s* pState);
ZelStatus zelsResamplePolyphaseFixed_32f(const Zel32f* pSrc, int len, Zel32f* pDst, Zel32f norm, Zel64f* pTime, int* pOutlen, const ZelsResamplePolyphaseFixedState_32f* pState);

/* Read and replace the first numRows rows of taps. Row p stands at pFilter + p * rowStep, and the first
 * min(rowStep, filterLen + 4) elements of each are copied. It makes the outputs at the times n + p / numPhases: its
 * filterLen taps meet the samples from n - reach + 1 on. Row 0 has one tap more and starts at n - reach. Elements behind
 * the taps have no effect. When the rate goes down, the sums are divided by step. Set changes the state: no other call
 * may use it meanwhile.
 * 16-bit taps count in units of 2^-14, also where the state holds floating-point ones: Get rounds and saturates those.
 * zelErrSize: rowStep is below 1, or numRows isn't from 1 to numPhases. */
ZelStatus zelsResamplePolyphaseGetFixedFilter_16s(Zel16s* pFilter, int rowStep, int numRows, const ZelsResamplePolyphaseFixedState_16s* pState);
ZelStatus zelsResamplePolyphaseGetFixedFilter_32f(Zel32f* pFilter, int rowStep, int numRows, const ZelsResamplePolyphaseFixedState_32f* pState);
ZelStatus zelsResamplePolyphaseSetFixedFilter_16s(const Zel16s* pFilter, int rowStep, int numRows, ZelsResamplePolyphaseFixedState_16s* pState);
ZelStatus zelsResamplePolyphaseSetFixedFilter_32f(const Zel32f* pFilter, int rowStep, int numRows, ZelsResamplePolyphaseFixedState_32f* pState);

/* ---- by any factor, which may change from call to call ----
 *
 * factor = output rate / input rate = 1 / step. The filter spans `window` samples of the lower rate. It is kept as a
 * table of pointsPerSample points a sample, with straight lines between them; sums are in double precision.
 *
 *     reach = ceil(1.000001 * (window / 2 + 1.0 / pointsPerSample) / min(factor, 1))
 *
 * where the first number allows for the table's length, which is rounded in single precision.
 *
 * The hint counts only for 16s: with zelHintAccurate the points have single precision, else 15 bits. */

/* The bytes of a state. Also from Init: zelErrSize if pointsPerSample is below 1, zelErrBadArg unless window is at least
 * 2 / pointsPerSample. */
ZelStatus zelsResamplePolyphaseGetSize_16s(Zel32f window, int pointsPerSample, int* pSize, ZelHint hint);
ZelStatus zelsResamplePolyphaseGetSize_32f(Zel32f window, int pointsPerSample, int* pSize, ZelHint hint);
ZelStatus zelsResamplePolyphaseInit_16s(Zel32f window, int pointsPerSample, Zel32f cutoff, Zel32f alpha, ZelsResamplePolyphaseState_16s* pState, ZelHint hint);
ZelStatus zelsResamplePolyphaseInit_32f(Zel32f window, int pointsPerSample, Zel32f cutoff, Zel32f alpha, ZelsResamplePolyphaseState_32f* pState, ZelHint hint);

/* Resamples. The step is added to the time for each output, so keep the time small: its roundings add up. Once
 * len * factor^2 * (|*pTime| + len) passes 1e15, they can make more outputs than the room named above holds.
 * zelErrSize also: factor isn't above 0, is so large that a step is lost in those roundings, or so small that reach is
 * beyond int. */
ZelStatus zelsResamplePolyphase_16s(const Zel16s* pSrc, int len, Zel16s* pDst, Zel64f factor, Zel32f norm, Zel64f* pTime, int* pOutlen, const ZelsResamplePolyphaseState_16s* pState);
ZelStatus zelsResamplePolyphase_32f(const Zel32f* pSrc, int len, Zel32f* pDst, Zel64f factor, Zel32f norm, Zel64f* pTime, int* pOutlen, const ZelsResamplePolyphaseState_32f* pState);

/* ---- by a whole factor, without a filter ----
 *
 * Elements keep their bits. The number of outputs is stored at pDstLen. zelErrSampleFactor: factor is below 1.
 * zelErrSamplePhase: *pPhase isn't from 0 to factor - 1. */

/* pDst[k] = pSrc[*pPhase + k * factor], as far as the source goes: at most ceil(srcLen / factor) outputs. *pPhase
 * becomes the phase that continues the pattern in the next block. pDst may be pSrc. */
ZelStatus zelsSampleDown_16s(const Zel16s* pSrc, int srcLen, Zel16s* pDst, int* pDstLen, int factor, int* pPhase);
ZelStatus zelsSampleDown_16sc(const Zel16sc* pSrc, int srcLen, Zel16sc* pDst, int* pDstLen, int factor, int* pPhase);
ZelStatus zelsSampleDown_32f(const Zel32f* pSrc, int srcLen, Zel32f* pDst, int* pDstLen, int factor, int* pPhase);
ZelStatus zelsSampleDown_32fc(const Zel32fc* pSrc, int srcLen, Zel32fc* pDst, int* pDstLen, int factor, int* pPhase);
ZelStatus zelsSampleDown_64f(const Zel64f* pSrc, int srcLen, Zel64f* pDst, int* pDstLen, int factor, int* pPhase);
ZelStatus zelsSampleDown_64fc(const Zel64fc* pSrc, int srcLen, Zel64fc* pDst, int* pDstLen, int factor, int* pPhase);

/* pDst[*pPhase + k * factor] = pSrc[k], and zeros in the rest of srcLen * factor outputs (zelErrSize if that is beyond
 * int). *pPhase stays. The arrays must not overlap. */
ZelStatus zelsSampleUp_16s(const Zel16s* pSrc, int srcLen, Zel16s* pDst, int* pDstLen, int factor, int* pPhase);
ZelStatus zelsSampleUp_16sc(const Zel16sc* pSrc, int srcLen, Zel16sc* pDst, int* pDstLen, int factor, int* pPhase);
ZelStatus zelsSampleUp_32f(const Zel32f* pSrc, int srcLen, Zel32f* pDst, int* pDstLen, int factor, int* pPhase);
ZelStatus zelsSampleUp_32fc(const Zel32fc* pSrc, int srcLen, Zel32fc* pDst, int* pDstLen, int factor, int* pPhase);
ZelStatus zelsSampleUp_64f(const Zel64f* pSrc, int srcLen, Zel64f* pDst, int* pDstLen, int factor, int* pPhase);
ZelStatus zelsSampleUp_64fc(const Zel64fc* pSrc, int srcLen, Zel64fc* pDst, int* pDstLen, int factor, int* pPhase);

/* clang-format on */

ZELS_END

#endif
