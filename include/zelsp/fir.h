/* FIR filters: y[n] = h[0] * x[n] + h[1] * x[n - 1] + ... + h[T - 1] * x[n - T + 1], with T = tapsLen taps h.
 *
 * Which form to take:
 *   a state            keeps the taps and the history; the fastest, and the usual choice. Make it with InitAlloc,
 *                      or with GetStateSize and Init, and hand it blocks (zelsFIR) or single samples (zelsFIROne).
 *   a multi-rate state (MR) changes the sample rate as well.
 *   a stream state     keeps no history, which the source brings along; threads may share it.
 *   Direct             takes the taps and the history as arguments.
 *   SR                 has a spec that threads may share, and takes the history as an argument.
 *   Sparse             is for a few taps spread over a long span.
 * A state that has a history serves one call at a time.
 *
 *     ZelsFIRState_32f* state;
 *     zelsFIRInitAlloc_32f(&state, taps, tapsLen, NULL);
 *     while (more) zelsFIR_32f(in, out, len, state);
 *     zelsFIRFree_32f(state);
 *
 * A type before the underscore is that of the taps, where it isn't the data's: zelsFIR32f_16s_Sfs runs 16-bit samples
 * through float taps. Taps are always given h[0] first. Source and destination are the same array or don't overlap.
 * A signal may be cut into calls anywhere: with integer taps the results are the same to the bit, else within rounding.
 *
 * Floating-point taps: products and sums have the precision of the taps. Integer results are the sums times
 * 2^-scaleFactor, rounded to nearest and limited to the range of their type. Halves go
 *   to even, in single-rate blocks on a state; with 64f and 64fc taps on 16-bit data, by the thread's rounding mode;
 *   by the thread's rounding mode (normally to even), in zelsFIROne on a state and in multi-rate blocks on a state;
 *   away from zero, in the Direct forms and in up to 7 iterations at the end of a multi-rate block (in place,
 *   unless the rate goes up: at the end of every 4096 / upFactor iterations).
 *
 * Integer taps (_16s, 32s_16s, 32sc_16sc): the taps stand for h * 2^tapsFactor. The products are summed in 32 bits, and
 * THE SUM WRAPS AROUND: leave headroom, so that the sum of |stored tap| * |sample| stays below 2^31. The sum is then
 * multiplied by 2^(tapsFactor - scaleFactor), an exponent that is limited to -31 ... 31, rounded to nearest with halves
 * to even, and limited to 16 bits. A state stores its taps in 16 bits, and raises tapsFactor by what it takes off them:
 *   16s taps are halved, rounding down, if one of them is -32768;
 *   32s and 32sc taps are halved until no magnitude is above 32766;
 *   float taps (32s_16s32f, 32sc_16sc32fc) are scaled until the largest has 15 bits, and rounded. So they use the whole
 *   range, and a long filter needs headroom in the data.
 * The pair _32s is different: it keeps its 32-bit taps as doubles, and is a single-rate 64f_32s state from then on.
 *
 * Statuses: zelErrNullPtr; zelErrSize for fewer than 1 sample or iteration; zelErrTapsLen for fewer than 1 tap;
 * zelErrMrFactor for a factor below 1; zelErrMrPhase for a phase outside [0, factor); zelErrKindMismatch for a state of
 * another pair or form. A size beyond an int is zelErrSize in the size queries and zelErrMemAlloc in Init and
 * InitAlloc.
 */
#ifndef ZELSP_FIR_H
#define ZELSP_FIR_H

#include "zelsp/types.h"

typedef struct ZelsFIRState_32f ZelsFIRState_32f;
typedef struct ZelsFIRState_32fc ZelsFIRState_32fc;
typedef struct ZelsFIRState_64f ZelsFIRState_64f;
typedef struct ZelsFIRState_64fc ZelsFIRState_64fc;
typedef struct ZelsFIRState32f_16s ZelsFIRState32f_16s;
typedef struct ZelsFIRState32fc_16sc ZelsFIRState32fc_16sc;
typedef struct ZelsFIRState64f_16s ZelsFIRState64f_16s;
typedef struct ZelsFIRState64fc_16sc ZelsFIRState64fc_16sc;
typedef struct ZelsFIRState64f_32s ZelsFIRState64f_32s;
typedef struct ZelsFIRState64fc_32sc ZelsFIRState64fc_32sc;
typedef struct ZelsFIRState64f_32f ZelsFIRState64f_32f;
typedef struct ZelsFIRState64fc_32fc ZelsFIRState64fc_32fc;
typedef struct ZelsFIRState_16s ZelsFIRState_16s;
typedef struct ZelsFIRState32s_16s ZelsFIRState32s_16s;
typedef struct ZelsFIRState32sc_16sc ZelsFIRState32sc_16sc;
typedef struct ZelsFIRState64f_32s ZelsFIRState_32s;
typedef struct ZelsFIRSRSpec_32f ZelsFIRSRSpec_32f;
typedef struct ZelsFIRSRSpec_64f ZelsFIRSRSpec_64f;
typedef struct ZelsFIRSparseState_32f ZelsFIRSparseState_32f;

ZELS_BEGIN

/* clang-format off */

/* ---- single-rate states ---- */

/* The bytes that Init needs, in memory at any address. */
ZelStatus zelsFIRGetStateSize_32f(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize_32fc(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize_64f(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize_64fc(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize32f_16s(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize32fc_16sc(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize64f_16s(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize64fc_16sc(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize64f_32s(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize64fc_32sc(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize64f_32f(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize64fc_32fc(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize_32s(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize32s_16s32f(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize32sc_16sc32fc(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize_16s(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize32s_16s(int tapsLen, int* pSize);
ZelStatus zelsFIRGetStateSize32sc_16sc(int tapsLen, int* pSize);

/* Makes a state in pBuffer and stores its address, which lies inside that memory, at ppState. pDlyLine has the tapsLen
 * samples before the first one, NEWEST FIRST, or is null for zeros. Taps and history are copied. */
ZelStatus zelsFIRInit_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen, const Zel32f* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit_32fc(ZelsFIRState_32fc** ppState, const Zel32fc* pTaps, int tapsLen, const Zel32fc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit_64f(ZelsFIRState_64f** ppState, const Zel64f* pTaps, int tapsLen, const Zel64f* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit_64fc(ZelsFIRState_64fc** ppState, const Zel64fc* pTaps, int tapsLen, const Zel64fc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit32f_16s(ZelsFIRState32f_16s** ppState, const Zel32f* pTaps, int tapsLen, const Zel16s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit32fc_16sc(ZelsFIRState32fc_16sc** ppState, const Zel32fc* pTaps, int tapsLen, const Zel16sc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit64f_16s(ZelsFIRState64f_16s** ppState, const Zel64f* pTaps, int tapsLen, const Zel16s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit64fc_16sc(ZelsFIRState64fc_16sc** ppState, const Zel64fc* pTaps, int tapsLen, const Zel16sc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit64f_32s(ZelsFIRState64f_32s** ppState, const Zel64f* pTaps, int tapsLen, const Zel32s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit64fc_32sc(ZelsFIRState64fc_32sc** ppState, const Zel64fc* pTaps, int tapsLen, const Zel32sc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit64f_32f(ZelsFIRState64f_32f** ppState, const Zel64f* pTaps, int tapsLen, const Zel32f* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit64fc_32fc(ZelsFIRState64fc_32fc** ppState, const Zel64fc* pTaps, int tapsLen, const Zel32fc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit_32s(ZelsFIRState_32s** ppState, const Zel32s* pTaps, int tapsLen, const Zel32s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit32s_16s32f(ZelsFIRState32s_16s** ppState, const Zel32f* pTaps, int tapsLen, const Zel16s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit32sc_16sc32fc(ZelsFIRState32sc_16sc** ppState, const Zel32fc* pTaps, int tapsLen, const Zel16sc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor, const Zel16s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit32s_16s(ZelsFIRState32s_16s** ppState, const Zel32s* pTaps, int tapsLen, int tapsFactor, const Zel16s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRInit32sc_16sc(ZelsFIRState32sc_16sc** ppState, const Zel32sc* pTaps, int tapsLen, int tapsFactor, const Zel16sc* pDlyLine, Zel8u* pBuffer);

/* The same in memory of the library, until Free. */
ZelStatus zelsFIRInitAlloc_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen, const Zel32f* pDlyLine);
ZelStatus zelsFIRInitAlloc_32fc(ZelsFIRState_32fc** ppState, const Zel32fc* pTaps, int tapsLen, const Zel32fc* pDlyLine);
ZelStatus zelsFIRInitAlloc_64f(ZelsFIRState_64f** ppState, const Zel64f* pTaps, int tapsLen, const Zel64f* pDlyLine);
ZelStatus zelsFIRInitAlloc_64fc(ZelsFIRState_64fc** ppState, const Zel64fc* pTaps, int tapsLen, const Zel64fc* pDlyLine);
ZelStatus zelsFIRInitAlloc32f_16s(ZelsFIRState32f_16s** ppState, const Zel32f* pTaps, int tapsLen, const Zel16s* pDlyLine);
ZelStatus zelsFIRInitAlloc32fc_16sc(ZelsFIRState32fc_16sc** ppState, const Zel32fc* pTaps, int tapsLen, const Zel16sc* pDlyLine);
ZelStatus zelsFIRInitAlloc64f_16s(ZelsFIRState64f_16s** ppState, const Zel64f* pTaps, int tapsLen, const Zel16s* pDlyLine);
ZelStatus zelsFIRInitAlloc64fc_16sc(ZelsFIRState64fc_16sc** ppState, const Zel64fc* pTaps, int tapsLen, const Zel16sc* pDlyLine);
ZelStatus zelsFIRInitAlloc64f_32s(ZelsFIRState64f_32s** ppState, const Zel64f* pTaps, int tapsLen, const Zel32s* pDlyLine);
ZelStatus zelsFIRInitAlloc64fc_32sc(ZelsFIRState64fc_32sc** ppState, const Zel64fc* pTaps, int tapsLen, const Zel32sc* pDlyLine);
ZelStatus zelsFIRInitAlloc64f_32f(ZelsFIRState64f_32f** ppState, const Zel64f* pTaps, int tapsLen, const Zel32f* pDlyLine);
ZelStatus zelsFIRInitAlloc64fc_32fc(ZelsFIRState64fc_32fc** ppState, const Zel64fc* pTaps, int tapsLen, const Zel32fc* pDlyLine);
ZelStatus zelsFIRInitAlloc_32s(ZelsFIRState_32s** ppState, const Zel32s* pTaps, int tapsLen, const Zel32s* pDlyLine);
ZelStatus zelsFIRInitAlloc32s_16s32f(ZelsFIRState32s_16s** ppState, const Zel32f* pTaps, int tapsLen, const Zel16s* pDlyLine);
ZelStatus zelsFIRInitAlloc32sc_16sc32fc(ZelsFIRState32sc_16sc** ppState, const Zel32fc* pTaps, int tapsLen, const Zel16sc* pDlyLine);
ZelStatus zelsFIRInitAlloc_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor, const Zel16s* pDlyLine);
ZelStatus zelsFIRInitAlloc32s_16s(ZelsFIRState32s_16s** ppState, const Zel32s* pTaps, int tapsLen, int tapsFactor, const Zel16s* pDlyLine);
ZelStatus zelsFIRInitAlloc32sc_16sc(ZelsFIRState32sc_16sc** ppState, const Zel32sc* pTaps, int tapsLen, int tapsFactor, const Zel16sc* pDlyLine);

/* Releases a state of any form that an InitAlloc has made, once. Does nothing to one in the caller's memory. */
ZelStatus zelsFIRFree_32f(ZelsFIRState_32f* pState);
ZelStatus zelsFIRFree_32fc(ZelsFIRState_32fc* pState);
ZelStatus zelsFIRFree_64f(ZelsFIRState_64f* pState);
ZelStatus zelsFIRFree_64fc(ZelsFIRState_64fc* pState);
ZelStatus zelsFIRFree32f_16s(ZelsFIRState32f_16s* pState);
ZelStatus zelsFIRFree32fc_16sc(ZelsFIRState32fc_16sc* pState);
ZelStatus zelsFIRFree64f_16s(ZelsFIRState64f_16s* pState);
ZelStatus zelsFIRFree64fc_16sc(ZelsFIRState64fc_16sc* pState);
ZelStatus zelsFIRFree64f_32s(ZelsFIRState64f_32s* pState);
ZelStatus zelsFIRFree64fc_32sc(ZelsFIRState64fc_32sc* pState);
ZelStatus zelsFIRFree64f_32f(ZelsFIRState64f_32f* pState);
ZelStatus zelsFIRFree64fc_32fc(ZelsFIRState64fc_32fc* pState);
ZelStatus zelsFIRFree_32s(ZelsFIRState_32s* pState);
ZelStatus zelsFIRFree_16s(ZelsFIRState_16s* pState);
ZelStatus zelsFIRFree32s_16s(ZelsFIRState32s_16s* pState);
ZelStatus zelsFIRFree32sc_16sc(ZelsFIRState32sc_16sc* pState);

/* ---- multi-rate states ----
 *
 * Sample i stands at position i * upFactor + upPhase of a finer grid, with zeros between the samples. That signal is
 * filtered, and output m is the result at position m * downFactor + downPhase. An iteration takes downFactor samples and
 * gives upFactor outputs. The history has ceil(tapsLen / upFactor) samples, newest first; all else is as above.
 * zelErrMemAlloc also where 4 * upFactor * downFactor + downPhase reaches 2^31 - 1. With both factors 1, real
 * floating-point taps and 64fc_32sc give a single-rate state. */
ZelStatus zelsFIRMRGetStateSize_32f(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize_32fc(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize_64f(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize_64fc(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize32f_16s(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize32fc_16sc(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize64f_16s(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize64fc_16sc(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize64f_32s(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize64fc_32sc(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize64f_32f(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize64fc_32fc(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize32s_16s32f(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize32sc_16sc32fc(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize_16s(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize32s_16s(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRGetStateSize32sc_16sc(int tapsLen, int upFactor, int downFactor, int* pSize);

ZelStatus zelsFIRMRInit_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32f* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit_32fc(ZelsFIRState_32fc** ppState, const Zel32fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32fc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit_64f(ZelsFIRState_64f** ppState, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel64f* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit_64fc(ZelsFIRState_64fc** ppState, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel64fc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit32f_16s(ZelsFIRState32f_16s** ppState, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit32fc_16sc(ZelsFIRState32fc_16sc** ppState, const Zel32fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16sc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit64f_16s(ZelsFIRState64f_16s** ppState, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit64fc_16sc(ZelsFIRState64fc_16sc** ppState, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16sc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit64f_32s(ZelsFIRState64f_32s** ppState, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit64fc_32sc(ZelsFIRState64fc_32sc** ppState, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32sc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit64f_32f(ZelsFIRState64f_32f** ppState, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32f* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit64fc_32fc(ZelsFIRState64fc_32fc** ppState, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32fc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit32s_16s32f(ZelsFIRState32s_16s** ppState, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit32sc_16sc32fc(ZelsFIRState32sc_16sc** ppState, const Zel32fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16sc* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit32s_16s(ZelsFIRState32s_16s** ppState, const Zel32s* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16s* pDlyLine, Zel8u* pBuffer);
ZelStatus zelsFIRMRInit32sc_16sc(ZelsFIRState32sc_16sc** ppState, const Zel32sc* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16sc* pDlyLine, Zel8u* pBuffer);

ZelStatus zelsFIRMRInitAlloc_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32f* pDlyLine);
ZelStatus zelsFIRMRInitAlloc_32fc(ZelsFIRState_32fc** ppState, const Zel32fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32fc* pDlyLine);
ZelStatus zelsFIRMRInitAlloc_64f(ZelsFIRState_64f** ppState, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel64f* pDlyLine);
ZelStatus zelsFIRMRInitAlloc_64fc(ZelsFIRState_64fc** ppState, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel64fc* pDlyLine);
ZelStatus zelsFIRMRInitAlloc32f_16s(ZelsFIRState32f_16s** ppState, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16s* pDlyLine);
ZelStatus zelsFIRMRInitAlloc32fc_16sc(ZelsFIRState32fc_16sc** ppState, const Zel32fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16sc* pDlyLine);
ZelStatus zelsFIRMRInitAlloc64f_16s(ZelsFIRState64f_16s** ppState, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16s* pDlyLine);
ZelStatus zelsFIRMRInitAlloc64fc_16sc(ZelsFIRState64fc_16sc** ppState, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16sc* pDlyLine);
ZelStatus zelsFIRMRInitAlloc64f_32s(ZelsFIRState64f_32s** ppState, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32s* pDlyLine);
ZelStatus zelsFIRMRInitAlloc64fc_32sc(ZelsFIRState64fc_32sc** ppState, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32sc* pDlyLine);
ZelStatus zelsFIRMRInitAlloc64f_32f(ZelsFIRState64f_32f** ppState, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32f* pDlyLine);
ZelStatus zelsFIRMRInitAlloc64fc_32fc(ZelsFIRState64fc_32fc** ppState, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel32fc* pDlyLine);
ZelStatus zelsFIRMRInitAlloc32s_16s32f(ZelsFIRState32s_16s** ppState, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16s* pDlyLine);
ZelStatus zelsFIRMRInitAlloc32sc_16sc32fc(ZelsFIRState32sc_16sc** ppState, const Zel32fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16sc* pDlyLine);
ZelStatus zelsFIRMRInitAlloc_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16s* pDlyLine);
ZelStatus zelsFIRMRInitAlloc32s_16s(ZelsFIRState32s_16s** ppState, const Zel32s* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16s* pDlyLine);
ZelStatus zelsFIRMRInitAlloc32sc_16sc(ZelsFIRState32sc_16sc** ppState, const Zel32sc* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, const Zel16sc* pDlyLine);

/* ---- stream states ----
 *
 * They have no history, and filtering only reads them. The source of zelsFIR_32f or zelsFIR_16s_Sfs starts with the
 * oldest sample of the first output: y[n] = h[T - 1] * x[n] + ... + h[0] * x[n + T - 1], from numIters + T - 1 samples.
 * The next call goes on numIters samples further. They don't work in place, on single samples, or with the functions
 * that get and set, but for zelsFIRGetTaps_16s. rndMode is a ZelRoundMode; zelRoundModeZero rounds DOWN here. */
ZelStatus zelsFIRStreamGetStateSize_32f(int tapsLen, int* pSize);
ZelStatus zelsFIRStreamGetStateSize_16s(int tapsLen, int* pSize);
ZelStatus zelsFIRStreamInit_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen, Zel8u* pBuffer);
ZelStatus zelsFIRStreamInit_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor, int rndMode, Zel8u* pBuffer);
ZelStatus zelsFIRStreamInitAlloc_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen);
ZelStatus zelsFIRStreamInitAlloc_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor, int rndMode);

/* Multi-rate: output m is the result at position m * downFactor + downPhase + T - 1 of the finer grid. The source has
 * ((numIters * upFactor - 1) * downFactor + downPhase + T - 1 - upPhase) / upFactor + 1 samples, and the next call goes
 * on numIters * downFactor samples further. */
ZelStatus zelsFIRMRStreamGetStateSize_32f(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRStreamGetStateSize_16s(int tapsLen, int upFactor, int downFactor, int* pSize);
ZelStatus zelsFIRMRStreamInit_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel8u* pBuffer);
ZelStatus zelsFIRMRStreamInit_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, int rndMode, Zel8u* pBuffer);
ZelStatus zelsFIRMRStreamInitAlloc_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase);
ZelStatus zelsFIRMRStreamInitAlloc_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, int rndMode);

/* ---- filtering with a state; none of these allocates ---- */

/* numIters samples to as many, or with a multi-rate state numIters * downFactor samples to numIters * upFactor; in place
 * the array holds the larger number. Long single-rate filters (from 64 real taps on, 16 of 32fc, 32 of 64fc or from
 * zelsFIRInitAlloc_32s) take long blocks (from 512 real or 256 complex samples on) through the FFT, where an infinite
 * sample spoils the outputs up to 4 * tapsLen around it. Single-rate results of 64f_32f stop at the largest float, and
 * a NaN gives that too.
 *
 * Which blocks are cheap for such a long filter: its transforms have N points, 4 times the largest power of two up to
 * tapsLen. Each gives up to N - tapsLen + 1 outputs, and a call runs whole ones. So that length, its multiples and those
 * just below are the best (3073 for 1024 taps), and a block for the FFT of 3 * tapsLen or more costs at most twice as
 * much a sample. Shorter ones cost more: with 1024 real taps, 6 times as much at 512 samples, and over 20 times below
 * that, where every output takes tapsLen products. */
ZelStatus zelsFIR_32f(const Zel32f* pSrc, Zel32f* pDst, int numIters, ZelsFIRState_32f* pState);
ZelStatus zelsFIR_32f_I(Zel32f* pSrcDst, int numIters, ZelsFIRState_32f* pState);
ZelStatus zelsFIR_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int numIters, ZelsFIRState_32fc* pState);
ZelStatus zelsFIR_32fc_I(Zel32fc* pSrcDst, int numIters, ZelsFIRState_32fc* pState);
ZelStatus zelsFIR_64f(const Zel64f* pSrc, Zel64f* pDst, int numIters, ZelsFIRState_64f* pState);
ZelStatus zelsFIR_64f_I(Zel64f* pSrcDst, int numIters, ZelsFIRState_64f* pState);
ZelStatus zelsFIR_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int numIters, ZelsFIRState_64fc* pState);
ZelStatus zelsFIR_64fc_I(Zel64fc* pSrcDst, int numIters, ZelsFIRState_64fc* pState);
ZelStatus zelsFIR32f_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, ZelsFIRState32f_16s* pState, int scaleFactor);
ZelStatus zelsFIR32f_16s_ISfs(Zel16s* pSrcDst, int numIters, ZelsFIRState32f_16s* pState, int scaleFactor);
ZelStatus zelsFIR32fc_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int numIters, ZelsFIRState32fc_16sc* pState, int scaleFactor);
ZelStatus zelsFIR32fc_16sc_ISfs(Zel16sc* pSrcDst, int numIters, ZelsFIRState32fc_16sc* pState, int scaleFactor);
ZelStatus zelsFIR64f_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, ZelsFIRState64f_16s* pState, int scaleFactor);
ZelStatus zelsFIR64f_16s_ISfs(Zel16s* pSrcDst, int numIters, ZelsFIRState64f_16s* pState, int scaleFactor);
ZelStatus zelsFIR64fc_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int numIters, ZelsFIRState64fc_16sc* pState, int scaleFactor);
ZelStatus zelsFIR64fc_16sc_ISfs(Zel16sc* pSrcDst, int numIters, ZelsFIRState64fc_16sc* pState, int scaleFactor);
ZelStatus zelsFIR64f_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, int numIters, ZelsFIRState64f_32s* pState, int scaleFactor);
ZelStatus zelsFIR64f_32s_ISfs(Zel32s* pSrcDst, int numIters, ZelsFIRState64f_32s* pState, int scaleFactor);
ZelStatus zelsFIR64fc_32sc_Sfs(const Zel32sc* pSrc, Zel32sc* pDst, int numIters, ZelsFIRState64fc_32sc* pState, int scaleFactor);
ZelStatus zelsFIR64fc_32sc_ISfs(Zel32sc* pSrcDst, int numIters, ZelsFIRState64fc_32sc* pState, int scaleFactor);
ZelStatus zelsFIR64f_32f(const Zel32f* pSrc, Zel32f* pDst, int numIters, ZelsFIRState64f_32f* pState);
ZelStatus zelsFIR64f_32f_I(Zel32f* pSrcDst, int numIters, ZelsFIRState64f_32f* pState);
ZelStatus zelsFIR64fc_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int numIters, ZelsFIRState64fc_32fc* pState);
ZelStatus zelsFIR64fc_32fc_I(Zel32fc* pSrcDst, int numIters, ZelsFIRState64fc_32fc* pState);
ZelStatus zelsFIR_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, int numIters, ZelsFIRState_32s* pState, int scaleFactor);
ZelStatus zelsFIR_32s_ISfs(Zel32s* pSrcDst, int numIters, ZelsFIRState_32s* pState, int scaleFactor);
ZelStatus zelsFIR_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, ZelsFIRState_16s* pState, int scaleFactor);
ZelStatus zelsFIR_16s_ISfs(Zel16s* pSrcDst, int numIters, ZelsFIRState_16s* pState, int scaleFactor);
ZelStatus zelsFIR32s_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, ZelsFIRState32s_16s* pState, int scaleFactor);
ZelStatus zelsFIR32s_16s_ISfs(Zel16s* pSrcDst, int numIters, ZelsFIRState32s_16s* pState, int scaleFactor);
ZelStatus zelsFIR32sc_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int numIters, ZelsFIRState32sc_16sc* pState, int scaleFactor);
ZelStatus zelsFIR32sc_16sc_ISfs(Zel16sc* pSrcDst, int numIters, ZelsFIRState32sc_16sc* pState, int scaleFactor);

/* One sample through a single-rate state. Such calls and blocks may follow each other in any order. */
ZelStatus zelsFIROne_32f(Zel32f src, Zel32f* pDst, ZelsFIRState_32f* pState);
ZelStatus zelsFIROne_32fc(Zel32fc src, Zel32fc* pDst, ZelsFIRState_32fc* pState);
ZelStatus zelsFIROne_64f(Zel64f src, Zel64f* pDst, ZelsFIRState_64f* pState);
ZelStatus zelsFIROne_64fc(Zel64fc src, Zel64fc* pDst, ZelsFIRState_64fc* pState);
ZelStatus zelsFIROne32f_16s_Sfs(Zel16s src, Zel16s* pDst, ZelsFIRState32f_16s* pState, int scaleFactor);
ZelStatus zelsFIROne32fc_16sc_Sfs(Zel16sc src, Zel16sc* pDst, ZelsFIRState32fc_16sc* pState, int scaleFactor);
ZelStatus zelsFIROne64f_16s_Sfs(Zel16s src, Zel16s* pDst, ZelsFIRState64f_16s* pState, int scaleFactor);
ZelStatus zelsFIROne64fc_16sc_Sfs(Zel16sc src, Zel16sc* pDst, ZelsFIRState64fc_16sc* pState, int scaleFactor);
ZelStatus zelsFIROne64f_32s_Sfs(Zel32s src, Zel32s* pDst, ZelsFIRState64f_32s* pState, int scaleFactor);
ZelStatus zelsFIROne64fc_32sc_Sfs(Zel32sc src, Zel32sc* pDst, ZelsFIRState64fc_32sc* pState, int scaleFactor);
ZelStatus zelsFIROne64f_32f(Zel32f src, Zel32f* pDst, ZelsFIRState64f_32f* pState);
ZelStatus zelsFIROne64fc_32fc(Zel32fc src, Zel32fc* pDst, ZelsFIRState64fc_32fc* pState);
ZelStatus zelsFIROne_32s_Sfs(Zel32s src, Zel32s* pDst, ZelsFIRState_32s* pState, int scaleFactor);
ZelStatus zelsFIROne_16s_Sfs(Zel16s src, Zel16s* pDst, ZelsFIRState_16s* pState, int scaleFactor);
ZelStatus zelsFIROne32s_16s_Sfs(Zel16s src, Zel16s* pDst, ZelsFIRState32s_16s* pState, int scaleFactor);
ZelStatus zelsFIROne32sc_16sc_Sfs(Zel16sc src, Zel16sc* pDst, ZelsFIRState32sc_16sc* pState, int scaleFactor);

/* ---- what a state holds ---- */

/* The tapsLen taps. Integer ones come as they are stored, with their factor, or as floats that have it multiplied in;
 * those of _32s are cut toward zero. */
ZelStatus zelsFIRGetTaps_32f(const ZelsFIRState_32f* pState, Zel32f* pTaps);
ZelStatus zelsFIRGetTaps_32fc(const ZelsFIRState_32fc* pState, Zel32fc* pTaps);
ZelStatus zelsFIRGetTaps_64f(const ZelsFIRState_64f* pState, Zel64f* pTaps);
ZelStatus zelsFIRGetTaps_64fc(const ZelsFIRState_64fc* pState, Zel64fc* pTaps);
ZelStatus zelsFIRGetTaps32f_16s(const ZelsFIRState32f_16s* pState, Zel32f* pTaps);
ZelStatus zelsFIRGetTaps32fc_16sc(const ZelsFIRState32fc_16sc* pState, Zel32fc* pTaps);
ZelStatus zelsFIRGetTaps64f_16s(const ZelsFIRState64f_16s* pState, Zel64f* pTaps);
ZelStatus zelsFIRGetTaps64fc_16sc(const ZelsFIRState64fc_16sc* pState, Zel64fc* pTaps);
ZelStatus zelsFIRGetTaps64f_32s(const ZelsFIRState64f_32s* pState, Zel64f* pTaps);
ZelStatus zelsFIRGetTaps64fc_32sc(const ZelsFIRState64fc_32sc* pState, Zel64fc* pTaps);
ZelStatus zelsFIRGetTaps64f_32f(const ZelsFIRState64f_32f* pState, Zel64f* pTaps);
ZelStatus zelsFIRGetTaps64fc_32fc(const ZelsFIRState64fc_32fc* pState, Zel64fc* pTaps);
ZelStatus zelsFIRGetTaps_32s(const ZelsFIRState_32s* pState, Zel32s* pTaps);
ZelStatus zelsFIRGetTaps32s_16s32f(const ZelsFIRState32s_16s* pState, Zel32f* pTaps);
ZelStatus zelsFIRGetTaps32sc_16sc32fc(const ZelsFIRState32sc_16sc* pState, Zel32fc* pTaps);
ZelStatus zelsFIRGetTaps_16s(const ZelsFIRState_16s* pState, Zel16s* pTaps, int* pTapsFactor);
ZelStatus zelsFIRGetTaps32s_16s(const ZelsFIRState32s_16s* pState, Zel32s* pTaps, int* pTapsFactor);
ZelStatus zelsFIRGetTaps32sc_16sc(const ZelsFIRState32sc_16sc* pState, Zel32sc* pTaps, int* pTapsFactor);

/* As many other taps. The history stays. */
ZelStatus zelsFIRSetTaps_32f(const Zel32f* pTaps, ZelsFIRState_32f* pState);
ZelStatus zelsFIRSetTaps_32fc(const Zel32fc* pTaps, ZelsFIRState_32fc* pState);
ZelStatus zelsFIRSetTaps_64f(const Zel64f* pTaps, ZelsFIRState_64f* pState);
ZelStatus zelsFIRSetTaps_64fc(const Zel64fc* pTaps, ZelsFIRState_64fc* pState);
ZelStatus zelsFIRSetTaps32f_16s(const Zel32f* pTaps, ZelsFIRState32f_16s* pState);
ZelStatus zelsFIRSetTaps32fc_16sc(const Zel32fc* pTaps, ZelsFIRState32fc_16sc* pState);
ZelStatus zelsFIRSetTaps64f_16s(const Zel64f* pTaps, ZelsFIRState64f_16s* pState);
ZelStatus zelsFIRSetTaps64fc_16sc(const Zel64fc* pTaps, ZelsFIRState64fc_16sc* pState);
ZelStatus zelsFIRSetTaps64f_32s(const Zel64f* pTaps, ZelsFIRState64f_32s* pState);
ZelStatus zelsFIRSetTaps64fc_32sc(const Zel64fc* pTaps, ZelsFIRState64fc_32sc* pState);
ZelStatus zelsFIRSetTaps64f_32f(const Zel64f* pTaps, ZelsFIRState64f_32f* pState);
ZelStatus zelsFIRSetTaps64fc_32fc(const Zel64fc* pTaps, ZelsFIRState64fc_32fc* pState);
ZelStatus zelsFIRSetTaps_32s(const Zel32s* pTaps, ZelsFIRState_32s* pState);
ZelStatus zelsFIRSetTaps32s_16s32f(const Zel32f* pTaps, ZelsFIRState32s_16s* pState);
ZelStatus zelsFIRSetTaps32sc_16sc32fc(const Zel32fc* pTaps, ZelsFIRState32sc_16sc* pState);
ZelStatus zelsFIRSetTaps_16s(const Zel16s* pTaps, ZelsFIRState_16s* pState, int tapsFactor);
ZelStatus zelsFIRSetTaps32s_16s(const Zel32s* pTaps, ZelsFIRState32s_16s* pState, int tapsFactor);
ZelStatus zelsFIRSetTaps32sc_16sc(const Zel32sc* pTaps, ZelsFIRState32sc_16sc* pState, int tapsFactor);

/* The history, newest first: tapsLen samples, or ceil(tapsLen / upFactor). Those of 64f_32s serve _32s too. */
ZelStatus zelsFIRGetDlyLine_32f(const ZelsFIRState_32f* pState, Zel32f* pDlyLine);
ZelStatus zelsFIRGetDlyLine_32fc(const ZelsFIRState_32fc* pState, Zel32fc* pDlyLine);
ZelStatus zelsFIRGetDlyLine_64f(const ZelsFIRState_64f* pState, Zel64f* pDlyLine);
ZelStatus zelsFIRGetDlyLine_64fc(const ZelsFIRState_64fc* pState, Zel64fc* pDlyLine);
ZelStatus zelsFIRGetDlyLine32f_16s(const ZelsFIRState32f_16s* pState, Zel16s* pDlyLine);
ZelStatus zelsFIRGetDlyLine32fc_16sc(const ZelsFIRState32fc_16sc* pState, Zel16sc* pDlyLine);
ZelStatus zelsFIRGetDlyLine64f_16s(const ZelsFIRState64f_16s* pState, Zel16s* pDlyLine);
ZelStatus zelsFIRGetDlyLine64fc_16sc(const ZelsFIRState64fc_16sc* pState, Zel16sc* pDlyLine);
ZelStatus zelsFIRGetDlyLine64f_32s(const ZelsFIRState64f_32s* pState, Zel32s* pDlyLine);
ZelStatus zelsFIRGetDlyLine64fc_32sc(const ZelsFIRState64fc_32sc* pState, Zel32sc* pDlyLine);
ZelStatus zelsFIRGetDlyLine64f_32f(const ZelsFIRState64f_32f* pState, Zel32f* pDlyLine);
ZelStatus zelsFIRGetDlyLine64fc_32fc(const ZelsFIRState64fc_32fc* pState, Zel32fc* pDlyLine);
ZelStatus zelsFIRGetDlyLine_16s(const ZelsFIRState_16s* pState, Zel16s* pDlyLine);
ZelStatus zelsFIRGetDlyLine32s_16s(const ZelsFIRState32s_16s* pState, Zel16s* pDlyLine);
ZelStatus zelsFIRGetDlyLine32sc_16sc(const ZelsFIRState32sc_16sc* pState, Zel16sc* pDlyLine);

/* Another history; null for zeros. */
ZelStatus zelsFIRSetDlyLine_32f(ZelsFIRState_32f* pState, const Zel32f* pDlyLine);
ZelStatus zelsFIRSetDlyLine_32fc(ZelsFIRState_32fc* pState, const Zel32fc* pDlyLine);
ZelStatus zelsFIRSetDlyLine_64f(ZelsFIRState_64f* pState, const Zel64f* pDlyLine);
ZelStatus zelsFIRSetDlyLine_64fc(ZelsFIRState_64fc* pState, const Zel64fc* pDlyLine);
ZelStatus zelsFIRSetDlyLine32f_16s(ZelsFIRState32f_16s* pState, const Zel16s* pDlyLine);
ZelStatus zelsFIRSetDlyLine32fc_16sc(ZelsFIRState32fc_16sc* pState, const Zel16sc* pDlyLine);
ZelStatus zelsFIRSetDlyLine64f_16s(ZelsFIRState64f_16s* pState, const Zel16s* pDlyLine);
ZelStatus zelsFIRSetDlyLine64fc_16sc(ZelsFIRState64fc_16sc* pState, const Zel16sc* pDlyLine);
ZelStatus zelsFIRSetDlyLine64f_32s(ZelsFIRState64f_32s* pState, const Zel32s* pDlyLine);
ZelStatus zelsFIRSetDlyLine64fc_32sc(ZelsFIRState64fc_32sc* pState, const Zel32sc* pDlyLine);
ZelStatus zelsFIRSetDlyLine64f_32f(ZelsFIRState64f_32f* pState, const Zel32f* pDlyLine);
ZelStatus zelsFIRSetDlyLine64fc_32fc(ZelsFIRState64fc_32fc* pState, const Zel32fc* pDlyLine);
ZelStatus zelsFIRSetDlyLine_16s(ZelsFIRState_16s* pState, const Zel16s* pDlyLine);
ZelStatus zelsFIRSetDlyLine32s_16s(ZelsFIRState32s_16s* pState, const Zel16s* pDlyLine);
ZelStatus zelsFIRSetDlyLine32sc_16sc(ZelsFIRState32sc_16sc* pState, const Zel16sc* pDlyLine);

/* ---- without a state ---- */

/* pDlyLine is a ring of 2 * tapsLen samples whose second half repeats the first. The last tapsLen samples start at
 * *pDlyLineIndex, OLDEST FIRST; each call updates both. Start with zeros and the index 0. zelErrDlyIndex: the index is
 * outside [0, tapsLen). Integer taps count with all their bits; those of _16s have the tapsFactor -15. */
ZelStatus zelsFIROne_Direct_32f(Zel32f src, Zel32f* pDst, const Zel32f* pTaps, int tapsLen, Zel32f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne_Direct_32f_I(Zel32f* pSrcDst, const Zel32f* pTaps, int tapsLen, Zel32f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne_Direct_32fc(Zel32fc src, Zel32fc* pDst, const Zel32fc* pTaps, int tapsLen, Zel32fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne_Direct_32fc_I(Zel32fc* pSrcDst, const Zel32fc* pTaps, int tapsLen, Zel32fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne_Direct_64f(Zel64f src, Zel64f* pDst, const Zel64f* pTaps, int tapsLen, Zel64f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne_Direct_64f_I(Zel64f* pSrcDst, const Zel64f* pTaps, int tapsLen, Zel64f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne_Direct_64fc(Zel64fc src, Zel64fc* pDst, const Zel64fc* pTaps, int tapsLen, Zel64fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne_Direct_64fc_I(Zel64fc* pSrcDst, const Zel64fc* pTaps, int tapsLen, Zel64fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne32f_Direct_16s_Sfs(Zel16s src, Zel16s* pDst, const Zel32f* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne32f_Direct_16s_ISfs(Zel16s* pSrcDst, const Zel32f* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne32fc_Direct_16sc_Sfs(Zel16sc src, Zel16sc* pDst, const Zel32fc* pTaps, int tapsLen, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne32fc_Direct_16sc_ISfs(Zel16sc* pSrcDst, const Zel32fc* pTaps, int tapsLen, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne64f_Direct_16s_Sfs(Zel16s src, Zel16s* pDst, const Zel64f* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne64f_Direct_16s_ISfs(Zel16s* pSrcDst, const Zel64f* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne64fc_Direct_16sc_Sfs(Zel16sc src, Zel16sc* pDst, const Zel64fc* pTaps, int tapsLen, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne64fc_Direct_16sc_ISfs(Zel16sc* pSrcDst, const Zel64fc* pTaps, int tapsLen, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne64f_Direct_32s_Sfs(Zel32s src, Zel32s* pDst, const Zel64f* pTaps, int tapsLen, Zel32s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne64f_Direct_32s_ISfs(Zel32s* pSrcDst, const Zel64f* pTaps, int tapsLen, Zel32s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne64fc_Direct_32sc_Sfs(Zel32sc src, Zel32sc* pDst, const Zel64fc* pTaps, int tapsLen, Zel32sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne64fc_Direct_32sc_ISfs(Zel32sc* pSrcDst, const Zel64fc* pTaps, int tapsLen, Zel32sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne64f_Direct_32f(Zel32f src, Zel32f* pDst, const Zel64f* pTaps, int tapsLen, Zel32f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne64f_Direct_32f_I(Zel32f* pSrcDst, const Zel64f* pTaps, int tapsLen, Zel32f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne64fc_Direct_32fc(Zel32fc src, Zel32fc* pDst, const Zel64fc* pTaps, int tapsLen, Zel32fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne64fc_Direct_32fc_I(Zel32fc* pSrcDst, const Zel64fc* pTaps, int tapsLen, Zel32fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIROne_Direct_16s_Sfs(Zel16s src, Zel16s* pDst, const Zel16s* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne_Direct_16s_ISfs(Zel16s* pSrcDst, const Zel16s* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne32s_Direct_16s_Sfs(Zel16s src, Zel16s* pDst, const Zel32s* pTaps, int tapsLen, int tapsFactor, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne32s_Direct_16s_ISfs(Zel16s* pSrcDst, const Zel32s* pTaps, int tapsLen, int tapsFactor, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne32sc_Direct_16sc_Sfs(Zel16sc src, Zel16sc* pDst, const Zel32sc* pTaps, int tapsLen, int tapsFactor, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIROne32sc_Direct_16sc_ISfs(Zel16sc* pSrcDst, const Zel32sc* pTaps, int tapsLen, int tapsFactor, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);

/* numIters samples, with the same ring, so that these calls and those above may follow each other. Where the history
 * starts in the ring afterwards is up to the function. With floating-point data, all but zelsFIR_Direct_32f may make a
 * state for a long filter and a long block, and report zelErrMemAlloc. zelsFIR_Direct_32f sums in double precision.
 * From 256 samples on, the results of 64f_Direct_32f stop at the largest float, like those of a state. */
ZelStatus zelsFIR_Direct_32f(const Zel32f* pSrc, Zel32f* pDst, int numIters, const Zel32f* pTaps, int tapsLen, Zel32f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR_Direct_32f_I(Zel32f* pSrcDst, int numIters, const Zel32f* pTaps, int tapsLen, Zel32f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR_Direct_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int numIters, const Zel32fc* pTaps, int tapsLen, Zel32fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR_Direct_32fc_I(Zel32fc* pSrcDst, int numIters, const Zel32fc* pTaps, int tapsLen, Zel32fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR_Direct_64f(const Zel64f* pSrc, Zel64f* pDst, int numIters, const Zel64f* pTaps, int tapsLen, Zel64f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR_Direct_64f_I(Zel64f* pSrcDst, int numIters, const Zel64f* pTaps, int tapsLen, Zel64f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR_Direct_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int numIters, const Zel64fc* pTaps, int tapsLen, Zel64fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR_Direct_64fc_I(Zel64fc* pSrcDst, int numIters, const Zel64fc* pTaps, int tapsLen, Zel64fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR32f_Direct_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, const Zel32f* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR32f_Direct_16s_ISfs(Zel16s* pSrcDst, int numIters, const Zel32f* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR32fc_Direct_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int numIters, const Zel32fc* pTaps, int tapsLen, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR32fc_Direct_16sc_ISfs(Zel16sc* pSrcDst, int numIters, const Zel32fc* pTaps, int tapsLen, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR64f_Direct_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, const Zel64f* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR64f_Direct_16s_ISfs(Zel16s* pSrcDst, int numIters, const Zel64f* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR64fc_Direct_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int numIters, const Zel64fc* pTaps, int tapsLen, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR64fc_Direct_16sc_ISfs(Zel16sc* pSrcDst, int numIters, const Zel64fc* pTaps, int tapsLen, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR64f_Direct_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, int numIters, const Zel64f* pTaps, int tapsLen, Zel32s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR64f_Direct_32s_ISfs(Zel32s* pSrcDst, int numIters, const Zel64f* pTaps, int tapsLen, Zel32s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR64fc_Direct_32sc_Sfs(const Zel32sc* pSrc, Zel32sc* pDst, int numIters, const Zel64fc* pTaps, int tapsLen, Zel32sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR64fc_Direct_32sc_ISfs(Zel32sc* pSrcDst, int numIters, const Zel64fc* pTaps, int tapsLen, Zel32sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR64f_Direct_32f(const Zel32f* pSrc, Zel32f* pDst, int numIters, const Zel64f* pTaps, int tapsLen, Zel32f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR64f_Direct_32f_I(Zel32f* pSrcDst, int numIters, const Zel64f* pTaps, int tapsLen, Zel32f* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR64fc_Direct_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int numIters, const Zel64fc* pTaps, int tapsLen, Zel32fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR64fc_Direct_32fc_I(Zel32fc* pSrcDst, int numIters, const Zel64fc* pTaps, int tapsLen, Zel32fc* pDlyLine, int* pDlyLineIndex);
ZelStatus zelsFIR32s_Direct_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, const Zel32s* pTaps, int tapsLen, int tapsFactor, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR32s_Direct_16s_ISfs(Zel16s* pSrcDst, int numIters, const Zel32s* pTaps, int tapsLen, int tapsFactor, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR32sc_Direct_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int numIters, const Zel32sc* pTaps, int tapsLen, int tapsFactor, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR32sc_Direct_16sc_ISfs(Zel16sc* pSrcDst, int numIters, const Zel32sc* pTaps, int tapsLen, int tapsFactor, Zel16sc* pDlyLine, int* pDlyLineIndex, int scaleFactor);

/* These two have no ring, and can't share a history with zelsFIROne_Direct_16s_Sfs. They find the last tapsLen samples
 * at pDlyLine + *pDlyLineIndex, NEWEST FIRST, and leave them at the index 0; started at 0, the array needs no more than
 * those. The taps have the tapsFactor -15. More than 2048 need memory for the call (zelErrMemAlloc). */
ZelStatus zelsFIR_Direct_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, const Zel16s* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);
ZelStatus zelsFIR_Direct_16s_ISfs(Zel16s* pSrcDst, int numIters, const Zel16s* pTaps, int tapsLen, Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor);

/* Multi-rate, as with a state: numIters * downFactor samples to numIters * upFactor. pDlyLine has the last
 * ceil(tapsLen / upFactor) samples, NEWEST FIRST, and is updated. In place the array holds the larger number, and the
 * input is copied to memory of the library (zelErrMemAlloc). Floating-point data is summed in double precision. */
ZelStatus zelsFIRMR_Direct_32f(const Zel32f* pSrc, Zel32f* pDst, int numIters, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32f* pDlyLine);
ZelStatus zelsFIRMR_Direct_32f_I(Zel32f* pSrcDst, int numIters, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32f* pDlyLine);
ZelStatus zelsFIRMR_Direct_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int numIters, const Zel32fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32fc* pDlyLine);
ZelStatus zelsFIRMR_Direct_32fc_I(Zel32fc* pSrcDst, int numIters, const Zel32fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32fc* pDlyLine);
ZelStatus zelsFIRMR_Direct_64f(const Zel64f* pSrc, Zel64f* pDst, int numIters, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel64f* pDlyLine);
ZelStatus zelsFIRMR_Direct_64f_I(Zel64f* pSrcDst, int numIters, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel64f* pDlyLine);
ZelStatus zelsFIRMR_Direct_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int numIters, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel64fc* pDlyLine);
ZelStatus zelsFIRMR_Direct_64fc_I(Zel64fc* pSrcDst, int numIters, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel64fc* pDlyLine);
ZelStatus zelsFIRMR32f_Direct_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel16s* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR32f_Direct_16s_ISfs(Zel16s* pSrcDst, int numIters, const Zel32f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel16s* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR32fc_Direct_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int numIters, const Zel32fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel16sc* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR32fc_Direct_16sc_ISfs(Zel16sc* pSrcDst, int numIters, const Zel32fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel16sc* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR64f_Direct_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel16s* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR64f_Direct_16s_ISfs(Zel16s* pSrcDst, int numIters, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel16s* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR64fc_Direct_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int numIters, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel16sc* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR64fc_Direct_16sc_ISfs(Zel16sc* pSrcDst, int numIters, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel16sc* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR64f_Direct_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, int numIters, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32s* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR64f_Direct_32s_ISfs(Zel32s* pSrcDst, int numIters, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32s* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR64fc_Direct_32sc_Sfs(const Zel32sc* pSrc, Zel32sc* pDst, int numIters, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32sc* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR64fc_Direct_32sc_ISfs(Zel32sc* pSrcDst, int numIters, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32sc* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR64f_Direct_32f(const Zel32f* pSrc, Zel32f* pDst, int numIters, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32f* pDlyLine);
ZelStatus zelsFIRMR64f_Direct_32f_I(Zel32f* pSrcDst, int numIters, const Zel64f* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32f* pDlyLine);
ZelStatus zelsFIRMR64fc_Direct_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int numIters, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32fc* pDlyLine);
ZelStatus zelsFIRMR64fc_Direct_32fc_I(Zel32fc* pSrcDst, int numIters, const Zel64fc* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, int downPhase, Zel32fc* pDlyLine);
ZelStatus zelsFIRMR32s_Direct_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, const Zel32s* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, Zel16s* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR32s_Direct_16s_ISfs(Zel16s* pSrcDst, int numIters, const Zel32s* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, Zel16s* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR32sc_Direct_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int numIters, const Zel32sc* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, Zel16sc* pDlyLine, int scaleFactor);
ZelStatus zelsFIRMR32sc_Direct_16sc_ISfs(Zel16sc* pSrcDst, int numIters, const Zel32sc* pTaps, int tapsLen, int tapsFactor, int upFactor, int upPhase, int downFactor, int downPhase, Zel16sc* pDlyLine, int scaleFactor);

/* ---- with a spec that holds only the taps ---- */

/* Bytes for the spec and for the work buffer of a call, both at any address. dataType is zelDataType32f or
 * zelDataType64f, else zelErrDataType. Fewer than 1 tap is zelErrSize here. */
ZelStatus zelsFIRSRGetSize(int tapsLen, int dataType, int* pSpecSize, int* pBufSize);

/* Makes the spec in the caller's memory at pSpec. algType is zelAlgTypeAuto, zelAlgTypeDirect or zelAlgTypeFft, else
 * zelErrAlgType; the filter is computed directly with all of them. */
ZelStatus zelsFIRSRInit_32f(const Zel32f* pTaps, int tapsLen, int algType, ZelsFIRSRSpec_32f* pSpec);
ZelStatus zelsFIRSRInit_64f(const Zel64f* pTaps, int tapsLen, int algType, ZelsFIRSRSpec_64f* pSpec);

/* len samples to as many. pDlySrc has the tapsLen - 1 samples before them, OLDEST FIRST, or is null for zeros; pDlyDst,
 * unless it is null, gets those for the next call. The two may be one array, or pDst may be pDlySrc. Each thread needs
 * its own work buffer. */
ZelStatus zelsFIRSR_32f(const Zel32f* pSrc, Zel32f* pDst, int len, const ZelsFIRSRSpec_32f* pSpec, const Zel32f* pDlySrc, Zel32f* pDlyDst, Zel8u* pBuffer);
ZelStatus zelsFIRSR_64f(const Zel64f* pSrc, Zel64f* pDst, int len, const ZelsFIRSRSpec_64f* pSpec, const Zel64f* pDlySrc, Zel64f* pDlyDst, Zel8u* pBuffer);

/* ---- sparse filters: y[n] = sum of pNZTaps[k] * x[n - pNZTapPos[k]] ---- */

/* The bytes that Init needs, at any address. `order` is the last position, but at least 1, else zelErrTapsLen. */
ZelStatus zelsFIRSparseGetStateSize_32f(int nzTapsLen, int order, int* pSize);

/* Makes a state in pBuffer, which needs no release. The positions rise from 0 or above, else zelErrSparsePos. pDlyLine has
 * as many samples as the last position says, NEWEST FIRST, or is null for zeros. */
ZelStatus zelsFIRSparseInit_32f(ZelsFIRSparseState_32f** ppState, const Zel32f* pNZTaps, const Zel32s* pNZTapPos, int nzTapsLen, const Zel32f* pDlyLine, Zel8u* pBuffer);

/* len samples to as many. */
ZelStatus zelsFIRSparse_32f(const Zel32f* pSrc, Zel32f* pDst, int len, ZelsFIRSparseState_32f* pState);

/* clang-format on */

ZELS_END

#endif
