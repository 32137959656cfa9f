/* Filters with an infinite impulse response, and the design of low-pass and high-pass filters.
 *
 * A filter lives in a state, which holds its taps and its delay line: its memory of the signal so far. To make one in
 * your own memory, ask GetStateSize, provide the memory, and call Init; InitAlloc and Free do the same with memory of
 * the library. Each call goes on where the last one ended, so a signal may come in pieces of any lengths; how it is cut
 * changes only the rounding (see below). A state serves one call at a time. Filtering through a state never allocates.
 *
 * A state has one of three forms. In each, the taps are divided by a0 when they are set.
 *
 * Arbitrary order N   y[n] = b0 x[n] + ... + bN x[n-N] - a1 y[n-1] - ... - aN y[n-N]
 *                     2N + 2 taps: b0 .. bN, a0 .. aN.
 *                     N delay values (transposed direct form II): a sample x gives y = b0 x + d[0], and then
 *                     d[k] = b(k+1) x - a(k+1) y + d[k+1], where d[N] is 0.
 * BiQuad              numBq such filters of order 2, the sections; each filters the output of the one before.
 *                     6 taps for each section: b0, b1, b2, a0, a1, a2.
 *                     2 delay values for each section: d[0], d[1].
 * BiQuad_DF1          The same filter and taps, with its memory in direct form 1, which doesn't depend on the taps and
 *                     so suits taps that change on the way.
 *                     4 delay values for each section, its last inputs and outputs: x[n-2], x[n-1], y[n-2], y[n-1].
 *
 * Prefer sections to one filter of high order, above all for narrow filters and in single precision. The higher the
 * order and the closer together the poles, the further the rounding of the taps moves them: in floats, a Butterworth
 * low-pass of order 8 at a twentieth of the sampling frequency is 4 % off on noise, and at a thirtieth it is
 * unstable. The same filter as four sections is good to five digits. Float sections are also the fastest form.
 *
 * Take double taps for cut-offs below a thousandth of the sampling frequency. In floats the errors are large there, and
 * depend on the calls: in real sections, or at order 2, long calls are often a hundred times more accurate than single
 * samples, short calls or four channels together. A Butterworth high-pass of order 2 at 0.05 Hz of 1000 Hz, on a
 * constant 0.7, is off by 1.5e-4 in calls of 4096 and by 0.19 sample by sample. With other filters and signals it is
 * the other way round: the largest error of blocks can be several times that of single samples, in rare cases 20 times.
 *
 * A filter that starts at rest, and whose numerator is its denominator with a0 = 1, like an equaliser at 0 dB, gives
 * back its input exactly.
 *
 * Types: in zelsIIR64f_16s_Sfs, 64f is the type of the taps, of the delay line and of all arithmetic, and 16s that of
 * the samples; zelsIIR_32f has one type for all. The 32s and 32sc states take integer taps, but keep them and compute
 * in floats.
 *
 * Statuses, in the order of their checks: zelErrNullPtr; zelErrSize for len below 1, zelErrIirOrder for an order or
 * numBq below 1 or so large that the state's size is no int; zelErrKindMismatch for a state of another type or form.
 */
#ifndef ZELSP_IIR_H
#define ZELSP_IIR_H

#include "zelsp/types.h"

typedef struct ZelsIIRState_32f ZelsIIRState_32f;
typedef struct ZelsIIRState_32fc ZelsIIRState_32fc;
typedef struct ZelsIIRState_64f ZelsIIRState_64f;
typedef struct ZelsIIRState_64fc ZelsIIRState_64fc;
typedef struct ZelsIIRState64f_32f ZelsIIRState64f_32f;
typedef struct ZelsIIRState64fc_32fc ZelsIIRState64fc_32fc;
typedef struct ZelsIIRState32f_16s ZelsIIRState32f_16s;
typedef struct ZelsIIRState32fc_16sc ZelsIIRState32fc_16sc;
typedef struct ZelsIIRState32s_16s ZelsIIRState32s_16s;
typedef struct ZelsIIRState32sc_16sc ZelsIIRState32sc_16sc;
typedef struct ZelsIIRState64f_16s ZelsIIRState64f_16s;
typedef struct ZelsIIRState64fc_16sc ZelsIIRState64fc_16sc;
typedef struct ZelsIIRState64f_32s ZelsIIRState64f_32s;
typedef struct ZelsIIRState64fc_32sc ZelsIIRState64fc_32sc;
typedef struct ZelsIIRSparseState_32f ZelsIIRSparseState_32f;

ZELS_BEGIN

/* clang-format off */

/* ---- making a state ---- */

/* Bytes for a state. The size holds for memory at any address. */
ZelStatus zelsIIRGetStateSize_32f(int order, int* pSize);
ZelStatus zelsIIRGetStateSize_BiQuad_32f(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize_BiQuad_DF1_32f(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize_32fc(int order, int* pSize);
ZelStatus zelsIIRGetStateSize_BiQuad_32fc(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize_64f(int order, int* pSize);
ZelStatus zelsIIRGetStateSize_BiQuad_64f(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize_64fc(int order, int* pSize);
ZelStatus zelsIIRGetStateSize_BiQuad_64fc(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize64f_32f(int order, int* pSize);
ZelStatus zelsIIRGetStateSize64f_BiQuad_32f(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize64fc_32fc(int order, int* pSize);
ZelStatus zelsIIRGetStateSize64fc_BiQuad_32fc(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize32f_16s(int order, int* pSize);
ZelStatus zelsIIRGetStateSize32f_BiQuad_16s(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize32fc_16sc(int order, int* pSize);
ZelStatus zelsIIRGetStateSize32fc_BiQuad_16sc(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize32s_16s(int order, int* pSize);
ZelStatus zelsIIRGetStateSize32s_16s32f(int order, int* pSize);
ZelStatus zelsIIRGetStateSize32s_BiQuad_16s(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize32s_BiQuad_16s32f(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize32sc_16sc(int order, int* pSize);
ZelStatus zelsIIRGetStateSize32sc_16sc32fc(int order, int* pSize);
ZelStatus zelsIIRGetStateSize32sc_BiQuad_16sc(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize32sc_BiQuad_16sc32fc(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize64f_16s(int order, int* pSize);
ZelStatus zelsIIRGetStateSize64f_BiQuad_16s(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize64fc_16sc(int order, int* pSize);
ZelStatus zelsIIRGetStateSize64fc_BiQuad_16sc(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize64f_32s(int order, int* pSize);
ZelStatus zelsIIRGetStateSize64f_BiQuad_32s(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize64f_BiQuad_DF1_32s(int numBq, int* pSize);
ZelStatus zelsIIRGetStateSize64fc_32sc(int order, int* pSize);
ZelStatus zelsIIRGetStateSize64fc_BiQuad_32sc(int numBq, int* pSize);

/* Makes a state in pBuf and stores its address, which lies inside that memory, at ppState. The taps and the delay line
 * are copied; a null pDlyLine stands for zeros. zelErrDivByZero: an a0 is 0, or the b0 of a section; the state must
 * not be used then. */
ZelStatus zelsIIRInit_32f(ZelsIIRState_32f** ppState, const Zel32f* pTaps, int order, const Zel32f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit_BiQuad_32f(ZelsIIRState_32f** ppState, const Zel32f* pTaps, int numBq, const Zel32f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit_BiQuad_DF1_32f(ZelsIIRState_32f** ppState, const Zel32f* pTaps, int numBq, const Zel32f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit_32fc(ZelsIIRState_32fc** ppState, const Zel32fc* pTaps, int order, const Zel32fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit_BiQuad_32fc(ZelsIIRState_32fc** ppState, const Zel32fc* pTaps, int numBq, const Zel32fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit_64f(ZelsIIRState_64f** ppState, const Zel64f* pTaps, int order, const Zel64f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit_BiQuad_64f(ZelsIIRState_64f** ppState, const Zel64f* pTaps, int numBq, const Zel64f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit_64fc(ZelsIIRState_64fc** ppState, const Zel64fc* pTaps, int order, const Zel64fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit_BiQuad_64fc(ZelsIIRState_64fc** ppState, const Zel64fc* pTaps, int numBq, const Zel64fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64f_32f(ZelsIIRState64f_32f** ppState, const Zel64f* pTaps, int order, const Zel64f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64f_BiQuad_32f(ZelsIIRState64f_32f** ppState, const Zel64f* pTaps, int numBq, const Zel64f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64fc_32fc(ZelsIIRState64fc_32fc** ppState, const Zel64fc* pTaps, int order, const Zel64fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64fc_BiQuad_32fc(ZelsIIRState64fc_32fc** ppState, const Zel64fc* pTaps, int numBq, const Zel64fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit32f_16s(ZelsIIRState32f_16s** ppState, const Zel32f* pTaps, int order, const Zel32f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit32f_BiQuad_16s(ZelsIIRState32f_16s** ppState, const Zel32f* pTaps, int numBq, const Zel32f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit32fc_16sc(ZelsIIRState32fc_16sc** ppState, const Zel32fc* pTaps, int order, const Zel32fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit32fc_BiQuad_16sc(ZelsIIRState32fc_16sc** ppState, const Zel32fc* pTaps, int numBq, const Zel32fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit32s_16s32f(ZelsIIRState32s_16s** ppState, const Zel32f* pTaps, int order, const Zel32f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit32s_BiQuad_16s32f(ZelsIIRState32s_16s** ppState, const Zel32f* pTaps, int numBq, const Zel32f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit32sc_16sc32fc(ZelsIIRState32sc_16sc** ppState, const Zel32fc* pTaps, int order, const Zel32fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit32sc_BiQuad_16sc32fc(ZelsIIRState32sc_16sc** ppState, const Zel32fc* pTaps, int numBq, const Zel32fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64f_16s(ZelsIIRState64f_16s** ppState, const Zel64f* pTaps, int order, const Zel64f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64f_BiQuad_16s(ZelsIIRState64f_16s** ppState, const Zel64f* pTaps, int numBq, const Zel64f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64fc_16sc(ZelsIIRState64fc_16sc** ppState, const Zel64fc* pTaps, int order, const Zel64fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64fc_BiQuad_16sc(ZelsIIRState64fc_16sc** ppState, const Zel64fc* pTaps, int numBq, const Zel64fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64f_32s(ZelsIIRState64f_32s** ppState, const Zel64f* pTaps, int order, const Zel64f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64f_BiQuad_32s(ZelsIIRState64f_32s** ppState, const Zel64f* pTaps, int numBq, const Zel64f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64f_BiQuad_DF1_32s(ZelsIIRState64f_32s** ppState, const Zel64f* pTaps, int numBq, const Zel32s* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64fc_32sc(ZelsIIRState64fc_32sc** ppState, const Zel64fc* pTaps, int order, const Zel64fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit64fc_BiQuad_32sc(ZelsIIRState64fc_32sc** ppState, const Zel64fc* pTaps, int numBq, const Zel64fc* pDlyLine, Zel8u* pBuf);

/* The same with integer taps, which become floats times 2^-tapsFactor. The factor applies to a0 as well, so it
 * cancels: a0 is 32768 for taps in units of 2^-15, not 1. The floats take a temporary block (zelErrMemAlloc). */
ZelStatus zelsIIRInit32s_16s(ZelsIIRState32s_16s** ppState, const Zel32s* pTaps, int order, int tapsFactor, const Zel32f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit32s_BiQuad_16s(ZelsIIRState32s_16s** ppState, const Zel32s* pTaps, int numBq, int tapsFactor, const Zel32f* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit32sc_16sc(ZelsIIRState32sc_16sc** ppState, const Zel32sc* pTaps, int order, int tapsFactor, const Zel32fc* pDlyLine, Zel8u* pBuf);
ZelStatus zelsIIRInit32sc_BiQuad_16sc(ZelsIIRState32sc_16sc** ppState, const Zel32sc* pTaps, int numBq, int tapsFactor, const Zel32fc* pDlyLine, Zel8u* pBuf);

/* Like Init, in memory of the library (zelErrMemAlloc). Free gives it back. After an error *ppState is as it was. */
ZelStatus zelsIIRInitAlloc_32f(ZelsIIRState_32f** ppState, const Zel32f* pTaps, int order, const Zel32f* pDlyLine);
ZelStatus zelsIIRInitAlloc_BiQuad_32f(ZelsIIRState_32f** ppState, const Zel32f* pTaps, int numBq, const Zel32f* pDlyLine);
ZelStatus zelsIIRInitAlloc_BiQuad_DF1_32f(ZelsIIRState_32f** ppState, const Zel32f* pTaps, int numBq, const Zel32f* pDlyLine);
ZelStatus zelsIIRInitAlloc_32fc(ZelsIIRState_32fc** ppState, const Zel32fc* pTaps, int order, const Zel32fc* pDlyLine);
ZelStatus zelsIIRInitAlloc_BiQuad_32fc(ZelsIIRState_32fc** ppState, const Zel32fc* pTaps, int numBq, const Zel32fc* pDlyLine);
ZelStatus zelsIIRInitAlloc_64f(ZelsIIRState_64f** ppState, const Zel64f* pTaps, int order, const Zel64f* pDlyLine);
ZelStatus zelsIIRInitAlloc_BiQuad_64f(ZelsIIRState_64f** ppState, const Zel64f* pTaps, int numBq, const Zel64f* pDlyLine);
ZelStatus zelsIIRInitAlloc_64fc(ZelsIIRState_64fc** ppState, const Zel64fc* pTaps, int order, const Zel64fc* pDlyLine);
ZelStatus zelsIIRInitAlloc_BiQuad_64fc(ZelsIIRState_64fc** ppState, const Zel64fc* pTaps, int numBq, const Zel64fc* pDlyLine);
ZelStatus zelsIIRInitAlloc64f_32f(ZelsIIRState64f_32f** ppState, const Zel64f* pTaps, int order, const Zel64f* pDlyLine);
ZelStatus zelsIIRInitAlloc64f_BiQuad_32f(ZelsIIRState64f_32f** ppState, const Zel64f* pTaps, int numBq, const Zel64f* pDlyLine);
ZelStatus zelsIIRInitAlloc64fc_32fc(ZelsIIRState64fc_32fc** ppState, const Zel64fc* pTaps, int order, const Zel64fc* pDlyLine);
ZelStatus zelsIIRInitAlloc64fc_BiQuad_32fc(ZelsIIRState64fc_32fc** ppState, const Zel64fc* pTaps, int numBq, const Zel64fc* pDlyLine);
ZelStatus zelsIIRInitAlloc32f_16s(ZelsIIRState32f_16s** ppState, const Zel32f* pTaps, int order, const Zel32f* pDlyLine);
ZelStatus zelsIIRInitAlloc32f_BiQuad_16s(ZelsIIRState32f_16s** ppState, const Zel32f* pTaps, int numBq, const Zel32f* pDlyLine);
ZelStatus zelsIIRInitAlloc32fc_16sc(ZelsIIRState32fc_16sc** ppState, const Zel32fc* pTaps, int order, const Zel32fc* pDlyLine);
ZelStatus zelsIIRInitAlloc32fc_BiQuad_16sc(ZelsIIRState32fc_16sc** ppState, const Zel32fc* pTaps, int numBq, const Zel32fc* pDlyLine);
ZelStatus zelsIIRInitAlloc32s_16s32f(ZelsIIRState32s_16s** ppState, const Zel32f* pTaps, int order, const Zel32f* pDlyLine);
ZelStatus zelsIIRInitAlloc32s_16s(ZelsIIRState32s_16s** ppState, const Zel32s* pTaps, int order, int tapsFactor, const Zel32f* pDlyLine);
ZelStatus zelsIIRInitAlloc32s_BiQuad_16s32f(ZelsIIRState32s_16s** ppState, const Zel32f* pTaps, int numBq, const Zel32f* pDlyLine);
ZelStatus zelsIIRInitAlloc32s_BiQuad_16s(ZelsIIRState32s_16s** ppState, const Zel32s* pTaps, int numBq, int tapsFactor, const Zel32f* pDlyLine);
ZelStatus zelsIIRInitAlloc32sc_16sc32fc(ZelsIIRState32sc_16sc** ppState, const Zel32fc* pTaps, int order, const Zel32fc* pDlyLine);
ZelStatus zelsIIRInitAlloc32sc_16sc(ZelsIIRState32sc_16sc** ppState, const Zel32sc* pTaps, int order, int tapsFactor, const Zel32fc* pDlyLine);
ZelStatus zelsIIRInitAlloc32sc_BiQuad_16sc32fc(ZelsIIRState32sc_16sc** ppState, const Zel32fc* pTaps, int numBq, const Zel32fc* pDlyLine);
ZelStatus zelsIIRInitAlloc32sc_BiQuad_16sc(ZelsIIRState32sc_16sc** ppState, const Zel32sc* pTaps, int numBq, int tapsFactor, const Zel32fc* pDlyLine);
ZelStatus zelsIIRInitAlloc64f_16s(ZelsIIRState64f_16s** ppState, const Zel64f* pTaps, int order, const Zel64f* pDlyLine);
ZelStatus zelsIIRInitAlloc64f_BiQuad_16s(ZelsIIRState64f_16s** ppState, const Zel64f* pTaps, int numBq, const Zel64f* pDlyLine);
ZelStatus zelsIIRInitAlloc64fc_16sc(ZelsIIRState64fc_16sc** ppState, const Zel64fc* pTaps, int order, const Zel64fc* pDlyLine);
ZelStatus zelsIIRInitAlloc64fc_BiQuad_16sc(ZelsIIRState64fc_16sc** ppState, const Zel64fc* pTaps, int numBq, const Zel64fc* pDlyLine);
ZelStatus zelsIIRInitAlloc64f_32s(ZelsIIRState64f_32s** ppState, const Zel64f* pTaps, int order, const Zel64f* pDlyLine);
ZelStatus zelsIIRInitAlloc64f_BiQuad_32s(ZelsIIRState64f_32s** ppState, const Zel64f* pTaps, int numBq, const Zel64f* pDlyLine);
ZelStatus zelsIIRInitAlloc64f_BiQuad_DF1_32s(ZelsIIRState64f_32s** ppState, const Zel64f* pTaps, int numBq, const Zel32s* pDlyLine);
ZelStatus zelsIIRInitAlloc64fc_32sc(ZelsIIRState64fc_32sc** ppState, const Zel64fc* pTaps, int order, const Zel64fc* pDlyLine);
ZelStatus zelsIIRInitAlloc64fc_BiQuad_32sc(ZelsIIRState64fc_32sc** ppState, const Zel64fc* pTaps, int numBq, const Zel64fc* pDlyLine);

/* Releases a state of any form that InitAlloc made. One that Init made is left as it is. */
ZelStatus zelsIIRFree_32f(ZelsIIRState_32f* pState);
ZelStatus zelsIIRFree_32fc(ZelsIIRState_32fc* pState);
ZelStatus zelsIIRFree_64f(ZelsIIRState_64f* pState);
ZelStatus zelsIIRFree_64fc(ZelsIIRState_64fc* pState);
ZelStatus zelsIIRFree64f_32f(ZelsIIRState64f_32f* pState);
ZelStatus zelsIIRFree64fc_32fc(ZelsIIRState64fc_32fc* pState);
ZelStatus zelsIIRFree32f_16s(ZelsIIRState32f_16s* pState);
ZelStatus zelsIIRFree32fc_16sc(ZelsIIRState32fc_16sc* pState);
ZelStatus zelsIIRFree32s_16s(ZelsIIRState32s_16s* pState);
ZelStatus zelsIIRFree32sc_16sc(ZelsIIRState32sc_16sc* pState);
ZelStatus zelsIIRFree64f_16s(ZelsIIRState64f_16s* pState);
ZelStatus zelsIIRFree64fc_16sc(ZelsIIRState64fc_16sc* pState);
ZelStatus zelsIIRFree64f_32s(ZelsIIRState64f_32s* pState);
ZelStatus zelsIIRFree64fc_32sc(ZelsIIRState64fc_32sc* pState);

/* ---- changing a state ---- */

/* Replaces the taps by as many new ones, in the order that Init takes. The delay line stays. After an error, such as
 * Init's zelErrDivByZero or zelErrMemAlloc, the old taps still hold. */
ZelStatus zelsIIRSetTaps_32f(const Zel32f* pTaps, ZelsIIRState_32f* pState);
ZelStatus zelsIIRSetTaps_32fc(const Zel32fc* pTaps, ZelsIIRState_32fc* pState);
ZelStatus zelsIIRSetTaps_64f(const Zel64f* pTaps, ZelsIIRState_64f* pState);
ZelStatus zelsIIRSetTaps_64fc(const Zel64fc* pTaps, ZelsIIRState_64fc* pState);
ZelStatus zelsIIRSetTaps64f_32f(const Zel64f* pTaps, ZelsIIRState64f_32f* pState);
ZelStatus zelsIIRSetTaps64fc_32fc(const Zel64fc* pTaps, ZelsIIRState64fc_32fc* pState);
ZelStatus zelsIIRSetTaps32f_16s(const Zel32f* pTaps, ZelsIIRState32f_16s* pState);
ZelStatus zelsIIRSetTaps32fc_16sc(const Zel32fc* pTaps, ZelsIIRState32fc_16sc* pState);
ZelStatus zelsIIRSetTaps32s_16s32f(const Zel32f* pTaps, ZelsIIRState32s_16s* pState);
ZelStatus zelsIIRSetTaps32s_16s(const Zel32s* pTaps, ZelsIIRState32s_16s* pState, int tapsFactor);
ZelStatus zelsIIRSetTaps32sc_16sc32fc(const Zel32fc* pTaps, ZelsIIRState32sc_16sc* pState);
ZelStatus zelsIIRSetTaps32sc_16sc(const Zel32sc* pTaps, ZelsIIRState32sc_16sc* pState, int tapsFactor);
ZelStatus zelsIIRSetTaps64f_16s(const Zel64f* pTaps, ZelsIIRState64f_16s* pState);
ZelStatus zelsIIRSetTaps64fc_16sc(const Zel64fc* pTaps, ZelsIIRState64fc_16sc* pState);
ZelStatus zelsIIRSetTaps64f_32s(const Zel64f* pTaps, ZelsIIRState64f_32s* pState);
ZelStatus zelsIIRSetTaps64fc_32sc(const Zel64fc* pTaps, ZelsIIRState64fc_32sc* pState);

/* Copies the delay line out: `order` values, 2 * numBq, or 4 * numBq for direct form 1. A 64f_32s state in direct form
 * 1 has functions of its own, with integers: its memory is kept in doubles and read out rounded and saturated. */
ZelStatus zelsIIRGetDlyLine_32f(const ZelsIIRState_32f* pState, Zel32f* pDlyLine);
ZelStatus zelsIIRGetDlyLine_32fc(const ZelsIIRState_32fc* pState, Zel32fc* pDlyLine);
ZelStatus zelsIIRGetDlyLine_64f(const ZelsIIRState_64f* pState, Zel64f* pDlyLine);
ZelStatus zelsIIRGetDlyLine_64fc(const ZelsIIRState_64fc* pState, Zel64fc* pDlyLine);
ZelStatus zelsIIRGetDlyLine64f_32f(const ZelsIIRState64f_32f* pState, Zel64f* pDlyLine);
ZelStatus zelsIIRGetDlyLine64fc_32fc(const ZelsIIRState64fc_32fc* pState, Zel64fc* pDlyLine);
ZelStatus zelsIIRGetDlyLine32f_16s(const ZelsIIRState32f_16s* pState, Zel32f* pDlyLine);
ZelStatus zelsIIRGetDlyLine32fc_16sc(const ZelsIIRState32fc_16sc* pState, Zel32fc* pDlyLine);
ZelStatus zelsIIRGetDlyLine32s_16s(const ZelsIIRState32s_16s* pState, Zel32f* pDlyLine);
ZelStatus zelsIIRGetDlyLine32sc_16sc(const ZelsIIRState32sc_16sc* pState, Zel32fc* pDlyLine);
ZelStatus zelsIIRGetDlyLine64f_16s(const ZelsIIRState64f_16s* pState, Zel64f* pDlyLine);
ZelStatus zelsIIRGetDlyLine64fc_16sc(const ZelsIIRState64fc_16sc* pState, Zel64fc* pDlyLine);
ZelStatus zelsIIRGetDlyLine64f_32s(const ZelsIIRState64f_32s* pState, Zel64f* pDlyLine);
ZelStatus zelsIIRGetDlyLine64f_DF1_32s(const ZelsIIRState64f_32s* pState, Zel32s* pDlyLine);
ZelStatus zelsIIRGetDlyLine64fc_32sc(const ZelsIIRState64fc_32sc* pState, Zel64fc* pDlyLine);

/* Replaces the delay line. A null pDlyLine brings the filter to rest. */
ZelStatus zelsIIRSetDlyLine_32f(ZelsIIRState_32f* pState, const Zel32f* pDlyLine);
ZelStatus zelsIIRSetDlyLine_32fc(ZelsIIRState_32fc* pState, const Zel32fc* pDlyLine);
ZelStatus zelsIIRSetDlyLine_64f(ZelsIIRState_64f* pState, const Zel64f* pDlyLine);
ZelStatus zelsIIRSetDlyLine_64fc(ZelsIIRState_64fc* pState, const Zel64fc* pDlyLine);
ZelStatus zelsIIRSetDlyLine64f_32f(ZelsIIRState64f_32f* pState, const Zel64f* pDlyLine);
ZelStatus zelsIIRSetDlyLine64fc_32fc(ZelsIIRState64fc_32fc* pState, const Zel64fc* pDlyLine);
ZelStatus zelsIIRSetDlyLine32f_16s(ZelsIIRState32f_16s* pState, const Zel32f* pDlyLine);
ZelStatus zelsIIRSetDlyLine32fc_16sc(ZelsIIRState32fc_16sc* pState, const Zel32fc* pDlyLine);
ZelStatus zelsIIRSetDlyLine32s_16s(ZelsIIRState32s_16s* pState, const Zel32f* pDlyLine);
ZelStatus zelsIIRSetDlyLine32sc_16sc(ZelsIIRState32sc_16sc* pState, const Zel32fc* pDlyLine);
ZelStatus zelsIIRSetDlyLine64f_16s(ZelsIIRState64f_16s* pState, const Zel64f* pDlyLine);
ZelStatus zelsIIRSetDlyLine64fc_16sc(ZelsIIRState64fc_16sc* pState, const Zel64fc* pDlyLine);
ZelStatus zelsIIRSetDlyLine64f_32s(ZelsIIRState64f_32s* pState, const Zel64f* pDlyLine);
ZelStatus zelsIIRSetDlyLine64f_DF1_32s(ZelsIIRState64f_32s* pState, const Zel32s* pDlyLine);
ZelStatus zelsIIRSetDlyLine64fc_32sc(ZelsIIRState64fc_32sc* pState, const Zel64fc* pDlyLine);

/* ---- filtering ---- */

/* Filters len samples. pSrc and pDst are the same array or don't overlap.
 *
 * _Sfs: an output is y * 2^-scaleFactor, rounded and saturated, each part of a complex one by itself; one that is no
 * number becomes the lowest integer. The filter itself goes on from the unscaled y with all its digits, as it does
 * where doubles are written as floats. Outputs round in the thread's current direction, by default to the nearest,
 * halves to the even one. */
ZelStatus zelsIIR_32f(const Zel32f* pSrc, Zel32f* pDst, int len, ZelsIIRState_32f* pState);
ZelStatus zelsIIR_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len, ZelsIIRState_32fc* pState);
ZelStatus zelsIIR_64f(const Zel64f* pSrc, Zel64f* pDst, int len, ZelsIIRState_64f* pState);
ZelStatus zelsIIR_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len, ZelsIIRState_64fc* pState);
ZelStatus zelsIIR64f_32f(const Zel32f* pSrc, Zel32f* pDst, int len, ZelsIIRState64f_32f* pState);
ZelStatus zelsIIR64fc_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len, ZelsIIRState64fc_32fc* pState);
ZelStatus zelsIIR32f_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int len, ZelsIIRState32f_16s* pState, int scaleFactor);
ZelStatus zelsIIR32fc_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int len, ZelsIIRState32fc_16sc* pState, int scaleFactor);
ZelStatus zelsIIR32s_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int len, ZelsIIRState32s_16s* pState, int scaleFactor);
ZelStatus zelsIIR32sc_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int len, ZelsIIRState32sc_16sc* pState, int scaleFactor);
ZelStatus zelsIIR64f_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int len, ZelsIIRState64f_16s* pState, int scaleFactor);
ZelStatus zelsIIR64fc_16sc_Sfs(const Zel16sc* pSrc, Zel16sc* pDst, int len, ZelsIIRState64fc_16sc* pState, int scaleFactor);
ZelStatus zelsIIR64f_32s_Sfs(const Zel32s* pSrc, Zel32s* pDst, int len, ZelsIIRState64f_32s* pState, int scaleFactor);
ZelStatus zelsIIR64fc_32sc_Sfs(const Zel32sc* pSrc, Zel32sc* pDst, int len, ZelsIIRState64fc_32sc* pState, int scaleFactor);

/* The same in place. */
ZelStatus zelsIIR_32f_I(Zel32f* pSrcDst, int len, ZelsIIRState_32f* pState);
ZelStatus zelsIIR_32fc_I(Zel32fc* pSrcDst, int len, ZelsIIRState_32fc* pState);
ZelStatus zelsIIR_64f_I(Zel64f* pSrcDst, int len, ZelsIIRState_64f* pState);
ZelStatus zelsIIR_64fc_I(Zel64fc* pSrcDst, int len, ZelsIIRState_64fc* pState);
ZelStatus zelsIIR64f_32f_I(Zel32f* pSrcDst, int len, ZelsIIRState64f_32f* pState);
ZelStatus zelsIIR64fc_32fc_I(Zel32fc* pSrcDst, int len, ZelsIIRState64fc_32fc* pState);
ZelStatus zelsIIR32f_16s_ISfs(Zel16s* pSrcDst, int len, ZelsIIRState32f_16s* pState, int scaleFactor);
ZelStatus zelsIIR32fc_16sc_ISfs(Zel16sc* pSrcDst, int len, ZelsIIRState32fc_16sc* pState, int scaleFactor);
ZelStatus zelsIIR32s_16s_ISfs(Zel16s* pSrcDst, int len, ZelsIIRState32s_16s* pState, int scaleFactor);
ZelStatus zelsIIR32sc_16sc_ISfs(Zel16sc* pSrcDst, int len, ZelsIIRState32sc_16sc* pState, int scaleFactor);
ZelStatus zelsIIR64f_16s_ISfs(Zel16s* pSrcDst, int len, ZelsIIRState64f_16s* pState, int scaleFactor);
ZelStatus zelsIIR64fc_16sc_ISfs(Zel16sc* pSrcDst, int len, ZelsIIRState64fc_16sc* pState, int scaleFactor);
ZelStatus zelsIIR64f_32s_ISfs(Zel32s* pSrcDst, int len, ZelsIIRState64f_32s* pState, int scaleFactor);
ZelStatus zelsIIR64fc_32sc_ISfs(Zel32sc* pSrcDst, int len, ZelsIIRState64fc_32sc* pState, int scaleFactor);

/* The same for one sample. Not for direct form 1 (zelErrKindMismatch): filter a block of length 1 there. */
ZelStatus zelsIIROne_32f(Zel32f src, Zel32f* pDstVal, ZelsIIRState_32f* pState);
ZelStatus zelsIIROne_32fc(Zel32fc src, Zel32fc* pDstVal, ZelsIIRState_32fc* pState);
ZelStatus zelsIIROne_64f(Zel64f src, Zel64f* pDstVal, ZelsIIRState_64f* pState);
ZelStatus zelsIIROne_64fc(Zel64fc src, Zel64fc* pDstVal, ZelsIIRState_64fc* pState);
ZelStatus zelsIIROne64f_32f(Zel32f src, Zel32f* pDstVal, ZelsIIRState64f_32f* pState);
ZelStatus zelsIIROne64fc_32fc(Zel32fc src, Zel32fc* pDstVal, ZelsIIRState64fc_32fc* pState);
ZelStatus zelsIIROne32f_16s_Sfs(Zel16s src, Zel16s* pDstVal, ZelsIIRState32f_16s* pState, int scaleFactor);
ZelStatus zelsIIROne32fc_16sc_Sfs(Zel16sc src, Zel16sc* pDstVal, ZelsIIRState32fc_16sc* pState, int scaleFactor);
ZelStatus zelsIIROne32s_16s_Sfs(Zel16s src, Zel16s* pDstVal, ZelsIIRState32s_16s* pState, int scaleFactor);
ZelStatus zelsIIROne32sc_16sc_Sfs(Zel16sc src, Zel16sc* pDstVal, ZelsIIRState32sc_16sc* pState, int scaleFactor);
ZelStatus zelsIIROne64f_16s_Sfs(Zel16s src, Zel16s* pDstVal, ZelsIIRState64f_16s* pState, int scaleFactor);
ZelStatus zelsIIROne64fc_16sc_Sfs(Zel16sc src, Zel16sc* pDstVal, ZelsIIRState64fc_16sc* pState, int scaleFactor);
ZelStatus zelsIIROne64f_32s_Sfs(Zel32s src, Zel32s* pDstVal, ZelsIIRState64f_32s* pState, int scaleFactor);
ZelStatus zelsIIROne64fc_32sc_Sfs(Zel32sc src, Zel32sc* pDstVal, ZelsIIRState64fc_32sc* pState, int scaleFactor);

/* Filters len samples of each of numChannels channels. Every array has an entry for each channel, and no two channels
 * share a state or a destination. The states have one form, but may differ in taps and in order or number of sections;
 * floats must be in sections (BiQuad or BiQuad_DF1). Four neighbouring channels of floats with as many sections each
 * are filtered together, which is faster and may round differently than each by itself.
 *
 * Fewer than 1 channel: zelErrChannelCount for floats, zelErrNumChannels for integers. Channels are checked as their
 * turn comes, in the pairs (0, 1), (2, 3), ...: after a null pointer or a state of another form, the pairs before it
 * are filtered and the rest is untouched. Integers of arbitrary order, and a single sample of them in direct form 1,
 * go channel by channel instead. */
ZelStatus zelsIIR_32f_P(const Zel32f* const* ppSrc, Zel32f* const* ppDst, int len, int numChannels, ZelsIIRState_32f* const* ppState);
ZelStatus zelsIIR_32f_IP(Zel32f* const* ppSrcDst, int len, int numChannels, ZelsIIRState_32f* const* ppState);
ZelStatus zelsIIR64f_32s_PSfs(const Zel32s* const* ppSrc, Zel32s* const* ppDst, int len, int numChannels, ZelsIIRState64f_32s* const* ppState, const int* pScaleFactor);
ZelStatus zelsIIR64f_32s_IPSfs(Zel32s* const* ppSrcDst, int len, int numChannels, ZelsIIRState64f_32s* const* ppState, const int* pScaleFactor);

/* ---- 16-bit filters without a state ----
 *
 * Taps and delay line have the order and the lengths given at the top, but in the place of each a0 stands a scale word
 * s, for a0 = 2^s: the other taps and the delay values of that filter or section are in units of 2^-s. Every call reads
 * and updates the delay line, and calls for blocks and for single samples may take turns on it. Outputs saturate.
 *
 * zelErrIirOrder comes before zelErrNullPtr here. zelErrTapsFactor: a scale word is negative. */

/* Blocks are computed in floats, in a temporary state (zelErrMemAlloc). The delay line is written back saturated:
 * rounded for arbitrary order, cut toward zero for sections. A scale word counts as 126 at most. pSrc and pDst are the
 * same array or don't overlap. */
ZelStatus zelsIIR_Direct_16s(const Zel16s* pSrc, Zel16s* pDst, int len, const Zel16s* pTaps, int order, Zel32s* pDlyLine);
ZelStatus zelsIIR_Direct_16s_I(Zel16s* pSrcDst, int len, const Zel16s* pTaps, int order, Zel32s* pDlyLine);
ZelStatus zelsIIR_BiQuadDirect_16s(const Zel16s* pSrc, Zel16s* pDst, int len, const Zel16s* pTaps, int numBq, Zel32s* pDlyLine);
ZelStatus zelsIIR_BiQuadDirect_16s_I(Zel16s* pSrcDst, int len, const Zel16s* pTaps, int numBq, Zel32s* pDlyLine);

/* Single samples are computed in 32-bit integers, which wrap around: y = (b0 x + d[0]) * 2^-s, rounded to the nearest,
 * halves to the even one (0 from s = 32 on). The delay line and the next section see y before it is saturated. When a
 * section's scale word is refused, the delay values of those before it have moved on. */
ZelStatus zelsIIROne_Direct_16s(Zel16s src, Zel16s* pDstVal, const Zel16s* pTaps, int order, Zel32s* pDlyLine);
ZelStatus zelsIIROne_Direct_16s_I(Zel16s* pSrcDstVal, const Zel16s* pTaps, int order, Zel32s* pDlyLine);
ZelStatus zelsIIROne_BiQuadDirect_16s(Zel16s src, Zel16s* pDstVal, const Zel16s* pTaps, int numBq, Zel32s* pDlyLine);
ZelStatus zelsIIROne_BiQuadDirect_16s_I(Zel16s* pSrcDstVal, const Zel16s* pTaps, int numBq, Zel32s* pDlyLine);

/* ---- sparse filters: a few taps at far positions, as in echoes and reverberation ----
 *
 * y[n] = sum of B[j] x[n - p[j]] + sum of A[k] y[n - q[k]]        Note the sign: the feedback is added.
 *
 * There are numTaps values B and numFeedback values A, at least one of each (zelErrIirOrder). The positions of each
 * sum increase strictly, p from 0 or more up to `order`, q from 1 or more up to feedbackOrder. zelErrSparsePos: they
 * don't, or the state's size is no int. */

/* Bytes for a state, at any address. */
ZelStatus zelsIIRSparseGetStateSize_32f(int numTaps, int numFeedback, int order, int feedbackOrder, int* pSize);

/* Makes a state in pBuf, which stays yours; there is nothing to free. pTaps holds B and then A, pPositions p and then
 * q. pDlyLine holds x[-1], x[-2] .. x[-order], y[-1], y[-2] .. y[-feedbackOrder], or is null for zeros. All are
 * copied. */
ZelStatus zelsIIRSparseInit_32f(ZelsIIRSparseState_32f** ppState, const Zel32f* pTaps, const Zel32s* pPositions, int numTaps, int numFeedback, const Zel32f* pDlyLine, Zel8u* pBuf);

/* Filters len samples; how a signal is cut into calls changes no bit. pSrc and pDst must not overlap. */
ZelStatus zelsIIRSparse_32f(const Zel32f* pSrc, Zel32f* pDst, int len, ZelsIIRSparseState_32f* pState);

/* ---- design ----
 *
 * Writes the 2 * order + 2 taps of a filter of arbitrary order, with a0 = 1. filterType is a ZelIirFilterType
 * (zelErrBadArg):
 *
 * Butterworth   The gain falls steadily from 1, to 1 / sqrt(2) at the cut-off. `ripple` isn't looked at.
 * Chebyshev1    Steeper: up to the cut-off the gain swings between 1 and `ripple` decibels less, above 0 and at most 29
 *               (zelErrIirGenRipple).
 *
 * rFreq is the cut-off divided by the sampling frequency, between 0 and 0.5 (zelErrIirGenFreq). The order is 1 to 12
 * (zelErrIirGenOrder).
 *
 * Even doubles can't hold the taps of a very narrow filter of high order: the result is unstable, and its numerator has
 * any sign. For Butterworth that begins at an rFreq, or a distance from 0.5, of 0.00002 for order 4, 0.0006 for 6,
 * 0.0025 for 8 and 0.014 for 12; for Chebyshev at up to twice that. */
ZelStatus zelsIIRGenLowpass_64f(Zel64f rFreq, Zel64f ripple, int order, Zel64f* pTaps, int filterType);
ZelStatus zelsIIRGenHighpass_64f(Zel64f rFreq, Zel64f ripple, int order, Zel64f* pTaps, int filterType);

/* clang-format on */

ZELS_END

#endif
