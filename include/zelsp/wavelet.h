/* Wavelet transforms: one step of a two-band filter bank with taps of your choice, and the Haar transform.
 *
 * The forward bank splits a signal into a low and a high band of half its rate; the inverse bank joins them. For more
 * levels, give the low band to a further bank. A state holds the taps and the samples that the next call still needs,
 * so a stream may be cut into calls of any lengths; only last bits depend on the cuts. One thread uses a state at a
 * time.
 *
 * Each band has its taps h[0 .. len - 1] and an offset of -1 or more, which delays it by so many samples of the signal.
 * Indices count from the start of the stream; what lies before it is 0, or what SetDlyLine loaded.
 *
 * forward: band[m] = sum of h[k] * x[2m - offset - k]
 * inverse: y[n]    = sum of h[n - offset - 2m] * band[m] over all m and both bands; here the offset -1 acts as +1
 *
 * Reconstruction: where two banks with all offsets 0 give the signal back D samples late, they do so D + f + i samples
 * late with the forward offset f and the inverse offset i in both bands. An orthogonal wavelet of L taps, whose inverse
 * taps are the forward ones reversed, has D = L - 1; f = -1 and i = 0 give the least delay. The bands may have
 * different offsets, which lines up filters of different lengths: for symmetric ones, (forward len + inverse len) / 2 -
 * 1 + f + i is the delay and must be the same in both bands, and the centres of the forward filters, (len - 1) / 2 + f,
 * must lie an odd number of samples apart if the lengths are odd, an even number if they are even. Example: the forward
 * taps (0.5, 0.5) and (0.5, -0.5) with offsets -1, and the inverse taps (1, 1) and (-1, 1) with offsets 0, give the
 * signal back without delay.
 *
 * The types in a name are those of source and destination. Taps, bands and delay lines are always Zel32f. No
 * destination may overlap a source. A state of another type or direction gives zelErrKindMismatch.
 */
#ifndef ZELSP_WAVELET_H
#define ZELSP_WAVELET_H

#include "zelsp/types.h"

typedef struct ZelsWTFwdState_32f ZelsWTFwdState_32f;
typedef struct ZelsWTFwdState_8u32f ZelsWTFwdState_8u32f;
typedef struct ZelsWTFwdState_8s32f ZelsWTFwdState_8s32f;
typedef struct ZelsWTFwdState_16u32f ZelsWTFwdState_16u32f;
typedef struct ZelsWTFwdState_16s32f ZelsWTFwdState_16s32f;
typedef struct ZelsWTInvState_32f ZelsWTInvState_32f;
typedef struct ZelsWTInvState_32f8u ZelsWTInvState_32f8u;
typedef struct ZelsWTInvState_32f8s ZelsWTInvState_32f8s;
typedef struct ZelsWTInvState_32f16u ZelsWTInvState_32f16u;
typedef struct ZelsWTInvState_32f16s ZelsWTInvState_32f16s;

ZELS_BEGIN

/* clang-format off */

/* Makes a state in memory of the library, with a copy of the taps and delay lines of zeros. Free gives it back.
 * zelErrWtOffset: an offset is below -1. With zelErrMemAlloc, *ppState becomes null. */
ZelStatus zelsWTFwdInitAlloc_32f(ZelsWTFwdState_32f** ppState, const Zel32f* pTapsLow, int lenLow, int offsLow, const Zel32f* pTapsHigh, int lenHigh, int offsHigh);
ZelStatus zelsWTFwdInitAlloc_8u32f(ZelsWTFwdState_8u32f** ppState, const Zel32f* pTapsLow, int lenLow, int offsLow, const Zel32f* pTapsHigh, int lenHigh, int offsHigh);
ZelStatus zelsWTFwdInitAlloc_8s32f(ZelsWTFwdState_8s32f** ppState, const Zel32f* pTapsLow, int lenLow, int offsLow, const Zel32f* pTapsHigh, int lenHigh, int offsHigh);
ZelStatus zelsWTFwdInitAlloc_16u32f(ZelsWTFwdState_16u32f** ppState, const Zel32f* pTapsLow, int lenLow, int offsLow, const Zel32f* pTapsHigh, int lenHigh, int offsHigh);
ZelStatus zelsWTFwdInitAlloc_16s32f(ZelsWTFwdState_16s32f** ppState, const Zel32f* pTapsLow, int lenLow, int offsLow, const Zel32f* pTapsHigh, int lenHigh, int offsHigh);
ZelStatus zelsWTInvInitAlloc_32f(ZelsWTInvState_32f** ppState, const Zel32f* pTapsLow, int lenLow, int offsLow, const Zel32f* pTapsHigh, int lenHigh, int offsHigh);
ZelStatus zelsWTInvInitAlloc_32f8u(ZelsWTInvState_32f8u** ppState, const Zel32f* pTapsLow, int lenLow, int offsLow, const Zel32f* pTapsHigh, int lenHigh, int offsHigh);
ZelStatus zelsWTInvInitAlloc_32f8s(ZelsWTInvState_32f8s** ppState, const Zel32f* pTapsLow, int lenLow, int offsLow, const Zel32f* pTapsHigh, int lenHigh, int offsHigh);
ZelStatus zelsWTInvInitAlloc_32f16u(ZelsWTInvState_32f16u** ppState, const Zel32f* pTapsLow, int lenLow, int offsLow, const Zel32f* pTapsHigh, int lenHigh, int offsHigh);
ZelStatus zelsWTInvInitAlloc_32f16s(ZelsWTInvState_32f16s** ppState, const Zel32f* pTapsLow, int lenLow, int offsLow, const Zel32f* pTapsHigh, int lenHigh, int offsHigh);

/* Releases a state. */
ZelStatus zelsWTFwdFree_32f(ZelsWTFwdState_32f* pState);
ZelStatus zelsWTFwdFree_8u32f(ZelsWTFwdState_8u32f* pState);
ZelStatus zelsWTFwdFree_8s32f(ZelsWTFwdState_8s32f* pState);
ZelStatus zelsWTFwdFree_16u32f(ZelsWTFwdState_16u32f* pState);
ZelStatus zelsWTFwdFree_16s32f(ZelsWTFwdState_16s32f* pState);
ZelStatus zelsWTInvFree_32f(ZelsWTInvState_32f* pState);
ZelStatus zelsWTInvFree_32f8u(ZelsWTInvState_32f8u* pState);
ZelStatus zelsWTInvFree_32f8s(ZelsWTInvState_32f8s* pState);
ZelStatus zelsWTInvFree_32f16u(ZelsWTInvState_32f16u* pState);
ZelStatus zelsWTInvFree_32f16s(ZelsWTInvState_32f16s* pState);

/* Reads the delay lines: for each band the last samples that went into it, oldest first. Forward these are
 * len + offset - 1 samples of the signal, inverse (len + |offset| - 1) / 2 of the band, rounded down. A line may be
 * empty; its pointer must not be null even then. */
ZelStatus zelsWTFwdGetDlyLine_32f(const ZelsWTFwdState_32f* pState, Zel32f* pDlyLow, Zel32f* pDlyHigh);
ZelStatus zelsWTFwdGetDlyLine_8u32f(const ZelsWTFwdState_8u32f* pState, Zel32f* pDlyLow, Zel32f* pDlyHigh);
ZelStatus zelsWTFwdGetDlyLine_8s32f(const ZelsWTFwdState_8s32f* pState, Zel32f* pDlyLow, Zel32f* pDlyHigh);
ZelStatus zelsWTFwdGetDlyLine_16u32f(const ZelsWTFwdState_16u32f* pState, Zel32f* pDlyLow, Zel32f* pDlyHigh);
ZelStatus zelsWTFwdGetDlyLine_16s32f(const ZelsWTFwdState_16s32f* pState, Zel32f* pDlyLow, Zel32f* pDlyHigh);
ZelStatus zelsWTInvGetDlyLine_32f(const ZelsWTInvState_32f* pState, Zel32f* pDlyLow, Zel32f* pDlyHigh);
ZelStatus zelsWTInvGetDlyLine_32f8u(const ZelsWTInvState_32f8u* pState, Zel32f* pDlyLow, Zel32f* pDlyHigh);
ZelStatus zelsWTInvGetDlyLine_32f8s(const ZelsWTInvState_32f8s* pState, Zel32f* pDlyLow, Zel32f* pDlyHigh);
ZelStatus zelsWTInvGetDlyLine_32f16u(const ZelsWTInvState_32f16u* pState, Zel32f* pDlyLow, Zel32f* pDlyHigh);
ZelStatus zelsWTInvGetDlyLine_32f16s(const ZelsWTInvState_32f16s* pState, Zel32f* pDlyLow, Zel32f* pDlyHigh);

/* Loads the delay lines, in the same form. They are all that a state carries from call to call. */
ZelStatus zelsWTFwdSetDlyLine_32f(ZelsWTFwdState_32f* pState, const Zel32f* pDlyLow, const Zel32f* pDlyHigh);
ZelStatus zelsWTFwdSetDlyLine_8u32f(ZelsWTFwdState_8u32f* pState, const Zel32f* pDlyLow, const Zel32f* pDlyHigh);
ZelStatus zelsWTFwdSetDlyLine_8s32f(ZelsWTFwdState_8s32f* pState, const Zel32f* pDlyLow, const Zel32f* pDlyHigh);
ZelStatus zelsWTFwdSetDlyLine_16u32f(ZelsWTFwdState_16u32f* pState, const Zel32f* pDlyLow, const Zel32f* pDlyHigh);
ZelStatus zelsWTFwdSetDlyLine_16s32f(ZelsWTFwdState_16s32f* pState, const Zel32f* pDlyLow, const Zel32f* pDlyHigh);
ZelStatus zelsWTInvSetDlyLine_32f(ZelsWTInvState_32f* pState, const Zel32f* pDlyLow, const Zel32f* pDlyHigh);
ZelStatus zelsWTInvSetDlyLine_32f8u(ZelsWTInvState_32f8u* pState, const Zel32f* pDlyLow, const Zel32f* pDlyHigh);
ZelStatus zelsWTInvSetDlyLine_32f8s(ZelsWTInvState_32f8s* pState, const Zel32f* pDlyLow, const Zel32f* pDlyHigh);
ZelStatus zelsWTInvSetDlyLine_32f16u(ZelsWTInvState_32f16u* pState, const Zel32f* pDlyLow, const Zel32f* pDlyHigh);
ZelStatus zelsWTInvSetDlyLine_32f16s(ZelsWTInvState_32f16s* pState, const Zel32f* pDlyLow, const Zel32f* pDlyHigh);

/* 2 * dstLen samples of the signal give dstLen of each band. */
ZelStatus zelsWTFwd_32f(const Zel32f* pSrc, Zel32f* pDstLow, Zel32f* pDstHigh, int dstLen, ZelsWTFwdState_32f* pState);
ZelStatus zelsWTFwd_8u32f(const Zel8u* pSrc, Zel32f* pDstLow, Zel32f* pDstHigh, int dstLen, ZelsWTFwdState_8u32f* pState);
ZelStatus zelsWTFwd_8s32f(const Zel8s* pSrc, Zel32f* pDstLow, Zel32f* pDstHigh, int dstLen, ZelsWTFwdState_8s32f* pState);
ZelStatus zelsWTFwd_16u32f(const Zel16u* pSrc, Zel32f* pDstLow, Zel32f* pDstHigh, int dstLen, ZelsWTFwdState_16u32f* pState);
ZelStatus zelsWTFwd_16s32f(const Zel16s* pSrc, Zel32f* pDstLow, Zel32f* pDstHigh, int dstLen, ZelsWTFwdState_16s32f* pState);

/* srcLen samples of each band give 2 * srcLen of the signal. Integers are rounded to the nearest, halves to the even
 * one, and limited to the range of their type. */
ZelStatus zelsWTInv_32f(const Zel32f* pSrcLow, const Zel32f* pSrcHigh, int srcLen, Zel32f* pDst, ZelsWTInvState_32f* pState);
ZelStatus zelsWTInv_32f8u(const Zel32f* pSrcLow, const Zel32f* pSrcHigh, int srcLen, Zel8u* pDst, ZelsWTInvState_32f8u* pState);
ZelStatus zelsWTInv_32f8s(const Zel32f* pSrcLow, const Zel32f* pSrcHigh, int srcLen, Zel8s* pDst, ZelsWTInvState_32f8s* pState);
ZelStatus zelsWTInv_32f16u(const Zel32f* pSrcLow, const Zel32f* pSrcHigh, int srcLen, Zel16u* pDst, ZelsWTInvState_32f16u* pState);
ZelStatus zelsWTInv_32f16s(const Zel32f* pSrcLow, const Zel32f* pSrcHigh, int srcLen, Zel16s* pDst, ZelsWTInvState_32f16s* pState);

/* The Haar transform of len samples, without a state. With a = pSrc[2k] and b = pSrc[2k + 1]:
 *     pDstLow[k] = (a + b) / 2     (len + 1) / 2 elements; of an odd length the last is the last sample itself
 *     pDstHigh[k] = (b - a) / 2    len / 2 elements
 * The factor is 1/2, not 1/sqrt(2). Integers are exact until they are multiplied by 2^-scaleFactor, rounded to the
 * nearest, halves to the even one, and limited. In floating point the low band is a + pDstHigh[k]. */
ZelStatus zelsWTHaarFwd_8s(const Zel8s* pSrc, int len, Zel8s* pDstLow, Zel8s* pDstHigh);
ZelStatus zelsWTHaarFwd_16s(const Zel16s* pSrc, int len, Zel16s* pDstLow, Zel16s* pDstHigh);
ZelStatus zelsWTHaarFwd_32s(const Zel32s* pSrc, int len, Zel32s* pDstLow, Zel32s* pDstHigh);
ZelStatus zelsWTHaarFwd_64s(const Zel64s* pSrc, int len, Zel64s* pDstLow, Zel64s* pDstHigh);
ZelStatus zelsWTHaarFwd_32f(const Zel32f* pSrc, int len, Zel32f* pDstLow, Zel32f* pDstHigh);
ZelStatus zelsWTHaarFwd_64f(const Zel64f* pSrc, int len, Zel64f* pDstLow, Zel64f* pDstHigh);
ZelStatus zelsWTHaarFwd_8s_Sfs(const Zel8s* pSrc, int len, Zel8s* pDstLow, Zel8s* pDstHigh, int scaleFactor);
ZelStatus zelsWTHaarFwd_16s_Sfs(const Zel16s* pSrc, int len, Zel16s* pDstLow, Zel16s* pDstHigh, int scaleFactor);
ZelStatus zelsWTHaarFwd_32s_Sfs(const Zel32s* pSrc, int len, Zel32s* pDstLow, Zel32s* pDstHigh, int scaleFactor);
ZelStatus zelsWTHaarFwd_64s_Sfs(const Zel64s* pSrc, int len, Zel64s* pDstLow, Zel64s* pDstHigh, int scaleFactor);

/* The way back to len samples: pDst[2k] = pSrcLow[k] - pSrcHigh[k], pDst[2k + 1] = pSrcLow[k] + pSrcHigh[k], and the
 * last of an odd length is the last of pSrcLow; scaled, rounded and limited as above. Integers come back exactly with
 * the scale factors -1 forward and 1 here, unless the forward results were limited. */
ZelStatus zelsWTHaarInv_8s(const Zel8s* pSrcLow, const Zel8s* pSrcHigh, Zel8s* pDst, int len);
ZelStatus zelsWTHaarInv_16s(const Zel16s* pSrcLow, const Zel16s* pSrcHigh, Zel16s* pDst, int len);
ZelStatus zelsWTHaarInv_32s(const Zel32s* pSrcLow, const Zel32s* pSrcHigh, Zel32s* pDst, int len);
ZelStatus zelsWTHaarInv_64s(const Zel64s* pSrcLow, const Zel64s* pSrcHigh, Zel64s* pDst, int len);
ZelStatus zelsWTHaarInv_32f(const Zel32f* pSrcLow, const Zel32f* pSrcHigh, Zel32f* pDst, int len);
ZelStatus zelsWTHaarInv_64f(const Zel64f* pSrcLow, const Zel64f* pSrcHigh, Zel64f* pDst, int len);
ZelStatus zelsWTHaarInv_8s_Sfs(const Zel8s* pSrcLow, const Zel8s* pSrcHigh, Zel8s* pDst, int len, int scaleFactor);
ZelStatus zelsWTHaarInv_16s_Sfs(const Zel16s* pSrcLow, const Zel16s* pSrcHigh, Zel16s* pDst, int len, int scaleFactor);
ZelStatus zelsWTHaarInv_32s_Sfs(const Zel32s* pSrcLow, const Zel32s* pSrcHigh, Zel32s* pDst, int len, int scaleFactor);
ZelStatus zelsWTHaarInv_64s_Sfs(const Zel64s* pSrcLow, const Zel64s* pSrcHigh, Zel64s* pDst, int len, int scaleFactor);

/* clang-format on */

ZELS_END

#endif
