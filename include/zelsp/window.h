/* Windows: pDst[n] = pSrc[n] * w(n) for n = 0 ... len - 1. To get the weights themselves, apply one to a vector of
 * ones.
 *
 * All windows are symmetric, w(n) = w(len - 1 - n), and the centre of an odd length passes unchanged. Both parts of a
 * complex element get the same weight. The two vectors are the same one or don't overlap. 16-bit results are rounded as
 * the processor is set to (to the nearest integer, unless the caller has changed that) and saturated.
 *
 * A null pointer gives zelErrNullPtr; then a len below 3 gives zelErrSize, unless a window says otherwise.
 * Below, t stands for 2 pi n / (len - 1). A Q15 argument is the number times 2^15. */
#ifndef ZELSP_WINDOW_H
#define ZELSP_WINDOW_H

#include "zelsp/types.h"

ZELS_BEGIN

/* The triangle w(n) = 1 - |2 n / (len - 1) - 1|. The weights are running sums. For 16-bit elements these are in single
 * precision at every length, and drift: full-scale results may be off by 2 units at 10000 elements, by 10 at 100000 and
 * by over 100 at a million. */
ZelStatus zelsWinBartlett_16s(const Zel16s* pSrc, Zel16s* pDst, int len);
ZelStatus zelsWinBartlett_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsWinBartlett_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsWinBartlett_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsWinBartlett_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsWinBartlett_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsWinBartlett_16s_I(Zel16s* pSrcDst, int len);
ZelStatus zelsWinBartlett_16sc_I(Zel16sc* pSrcDst, int len);
ZelStatus zelsWinBartlett_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsWinBartlett_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsWinBartlett_64f_I(Zel64f* pSrcDst, int len);
ZelStatus zelsWinBartlett_64fc_I(Zel64fc* pSrcDst, int len);

/* w(n) = 0.54 - 0.46 cos t. In this window and the following ones of cosines, a 16-bit result of a long vector may be
 * off by a unit or two. The weights of 64f and 64fc are good to about 1e-13 at 1000 elements, and 2e-8 at a million. */
ZelStatus zelsWinHamming_16s(const Zel16s* pSrc, Zel16s* pDst, int len);
ZelStatus zelsWinHamming_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsWinHamming_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsWinHamming_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsWinHamming_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsWinHamming_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsWinHamming_16s_I(Zel16s* pSrcDst, int len);
ZelStatus zelsWinHamming_16sc_I(Zel16sc* pSrcDst, int len);
ZelStatus zelsWinHamming_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsWinHamming_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsWinHamming_64f_I(Zel64f* pSrcDst, int len);
ZelStatus zelsWinHamming_64fc_I(Zel64fc* pSrcDst, int len);

/* w(n) = 0.5 - 0.5 cos t. */
ZelStatus zelsWinHann_16s(const Zel16s* pSrc, Zel16s* pDst, int len);
ZelStatus zelsWinHann_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsWinHann_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsWinHann_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsWinHann_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsWinHann_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsWinHann_16s_I(Zel16s* pSrcDst, int len);
ZelStatus zelsWinHann_16sc_I(Zel16sc* pSrcDst, int len);
ZelStatus zelsWinHann_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsWinHann_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsWinHann_64f_I(Zel64f* pSrcDst, int len);
ZelStatus zelsWinHann_64fc_I(Zel64fc* pSrcDst, int len);

/* w(n) = (alpha + 1) / 2 - 0.5 cos t - (alpha / 2) cos 2t, for any alpha. For 32f and 32fc, both ends become exactly 0,
 * whatever they were. */
ZelStatus zelsWinBlackman_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel32f alpha);
ZelStatus zelsWinBlackman_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len, Zel32f alpha);
ZelStatus zelsWinBlackman_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f alpha);
ZelStatus zelsWinBlackman_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len, Zel32f alpha);
ZelStatus zelsWinBlackman_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f alpha);
ZelStatus zelsWinBlackman_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len, Zel64f alpha);
ZelStatus zelsWinBlackman_16s_I(Zel16s* pSrcDst, int len, Zel32f alpha);
ZelStatus zelsWinBlackman_16sc_I(Zel16sc* pSrcDst, int len, Zel32f alpha);
ZelStatus zelsWinBlackman_32f_I(Zel32f* pSrcDst, int len, Zel32f alpha);
ZelStatus zelsWinBlackman_32fc_I(Zel32fc* pSrcDst, int len, Zel32f alpha);
ZelStatus zelsWinBlackman_64f_I(Zel64f* pSrcDst, int len, Zel64f alpha);
ZelStatus zelsWinBlackman_64fc_I(Zel64fc* pSrcDst, int len, Zel64f alpha);
ZelStatus zelsWinBlackmanQ15_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel32s alphaQ15);
ZelStatus zelsWinBlackmanQ15_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len, Zel32s alphaQ15);
ZelStatus zelsWinBlackmanQ15_16s_I(Zel16s* pSrcDst, int len, Zel32s alphaQ15);
ZelStatus zelsWinBlackmanQ15_16sc_I(Zel16sc* pSrcDst, int len, Zel32s alphaQ15);

/* The same times 2^-scaleFactor, the centre too. At len 3, halves are rounded away from zero. */
ZelStatus zelsWinBlackmanQ15_16s_ISfs(Zel16s* pSrcDst, int len, Zel32s alphaQ15, int scaleFactor);

/* The standard Blackman window, with alpha = -0.16: w(n) = 0.42 - 0.5 cos t + 0.08 cos 2t. */
ZelStatus zelsWinBlackmanStd_16s(const Zel16s* pSrc, Zel16s* pDst, int len);
ZelStatus zelsWinBlackmanStd_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsWinBlackmanStd_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsWinBlackmanStd_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsWinBlackmanStd_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsWinBlackmanStd_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsWinBlackmanStd_16s_I(Zel16s* pSrcDst, int len);
ZelStatus zelsWinBlackmanStd_16sc_I(Zel16sc* pSrcDst, int len);
ZelStatus zelsWinBlackmanStd_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsWinBlackmanStd_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsWinBlackmanStd_64f_I(Zel64f* pSrcDst, int len);
ZelStatus zelsWinBlackmanStd_64fc_I(Zel64fc* pSrcDst, int len);

/* The optimal Blackman window, with alpha = -0.5 / (1 + cos(2 pi / (len - 1))). A len below 4 gives zelErrSize, and is
 * tested before the pointers. */
ZelStatus zelsWinBlackmanOpt_16s(const Zel16s* pSrc, Zel16s* pDst, int len);
ZelStatus zelsWinBlackmanOpt_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsWinBlackmanOpt_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsWinBlackmanOpt_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsWinBlackmanOpt_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsWinBlackmanOpt_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);
ZelStatus zelsWinBlackmanOpt_16s_I(Zel16s* pSrcDst, int len);
ZelStatus zelsWinBlackmanOpt_16sc_I(Zel16sc* pSrcDst, int len);
ZelStatus zelsWinBlackmanOpt_32f_I(Zel32f* pSrcDst, int len);
ZelStatus zelsWinBlackmanOpt_32fc_I(Zel32fc* pSrcDst, int len);
ZelStatus zelsWinBlackmanOpt_64f_I(Zel64f* pSrcDst, int len);
ZelStatus zelsWinBlackmanOpt_64fc_I(Zel64fc* pSrcDst, int len);

/* w(n) = I0(alpha sqrt(n (len - 1 - n))) / I0(beta), I0 being the modified Bessel function of order 0. Note that alpha
 * is not the customary parameter of the window; that is beta = |alpha| (len - 1) / 2. I0 is approximated: to about 5
 * digits, in double precision too.
 * Every len from 1 on is taken. A beta above 308, for 32f and 32fc above 38, gives zelErrKaiserAlpha. */
ZelStatus zelsWinKaiser_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel32f alpha);
ZelStatus zelsWinKaiser_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len, Zel32f alpha);
ZelStatus zelsWinKaiser_32f(const Zel32f* pSrc, Zel32f* pDst, int len, Zel32f alpha);
ZelStatus zelsWinKaiser_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len, Zel32f alpha);
ZelStatus zelsWinKaiser_64f(const Zel64f* pSrc, Zel64f* pDst, int len, Zel64f alpha);
ZelStatus zelsWinKaiser_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len, Zel64f alpha);
ZelStatus zelsWinKaiser_16s_I(Zel16s* pSrcDst, int len, Zel32f alpha);
ZelStatus zelsWinKaiser_16sc_I(Zel16sc* pSrcDst, int len, Zel32f alpha);
ZelStatus zelsWinKaiser_32f_I(Zel32f* pSrcDst, int len, Zel32f alpha);
ZelStatus zelsWinKaiser_32fc_I(Zel32fc* pSrcDst, int len, Zel32f alpha);
ZelStatus zelsWinKaiser_64f_I(Zel64f* pSrcDst, int len, Zel64f alpha);
ZelStatus zelsWinKaiser_64fc_I(Zel64fc* pSrcDst, int len, Zel64f alpha);
ZelStatus zelsWinKaiserQ15_16s(const Zel16s* pSrc, Zel16s* pDst, int len, Zel32s alphaQ15);
ZelStatus zelsWinKaiserQ15_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len, Zel32s alphaQ15);
ZelStatus zelsWinKaiserQ15_16s_I(Zel16s* pSrcDst, int len, Zel32s alphaQ15);
ZelStatus zelsWinKaiserQ15_16sc_I(Zel16sc* pSrcDst, int len, Zel32s alphaQ15);

ZELS_END

#endif
