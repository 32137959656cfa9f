/* Signal generators: tones, triangle waves, random numbers, straight lines and a chirp. Each writes pDst[n] for
 * n = 0 ... len - 1.
 *
 * A frequency rFreq is in cycles a sample, a phase in radians, and a Q15 argument is the number times 2^15. Where
 * nothing else is said, integers are saturated, and "rounded" means as the processor is set to: to the nearest integer,
 * halves to the even one, unless the caller has changed that. A null pointer gives zelErrNullPtr, a len
 * below 1 zelErrSize, and a call that fails writes nothing.
 *
 * A generator with a state goes on where its last call stopped: its values don't depend on how they are cut into calls.
 * Init makes a state at pState, in the caller's memory of as many bytes as the size query tells, at any address.
 * InitAlloc makes one in the library's memory (or gives zelErrMemAlloc), which Free releases; for a state from Init,
 * Free does nothing. A state of another kind gives zelErrKindMismatch. A state serves one call at a time. */
#ifndef ZELSP_GEN_H
#define ZELSP_GEN_H

#include "zelsp/types.h"

typedef struct ZelsToneState_16s ZelsToneState_16s;
typedef struct ZelsTriangleState_16s ZelsTriangleState_16s;
typedef struct ZelsRandUniState_8u ZelsRandUniState_8u;
typedef struct ZelsRandUniState_16s ZelsRandUniState_16s;
typedef struct ZelsRandUniState_32f ZelsRandUniState_32f;
typedef struct ZelsRandGaussState_8u ZelsRandGaussState_8u;
typedef struct ZelsRandGaussState_16s ZelsRandGaussState_16s;
typedef struct ZelsRandGaussState_32f ZelsRandGaussState_32f;

ZELS_BEGIN

/* ---- tones ----
 *
 * magn * cos(2 pi rFreq n + phase); the imaginary parts have the sine. It must hold that magn > 0 (else
 * zelErrToneMagn), 0 <= rFreq < 0.5, for complex tones < 1 (zelErrToneFreq), and 0 <= phase < 2 pi (zelErrTonePhase).
 */

/* Starts at *pPhase, and leaves there the phase at which the next call goes on. The parameters are tested before pDst
 * and len.
 * With zelHintFast, the tone is computed in single precision (64f and 64fc: double) and starts afresh every 1024 (2048)
 * samples. In single precision it is off by a few millionths of magn at most frequencies, but by up to 0.3 % close to
 * a multiple of 1/16, 0 included. 16-bit values are rounded, but for the first 16 of each such block, which are cut
 * toward zero.
 * With any other hint it is one recurrence in double precision, and all 16-bit values are cut toward zero. */
ZelStatus zelsTone_Direct_16s(Zel16s* pDst, int len, Zel16s magn, Zel32f rFreq, Zel32f* pPhase, ZelHint hint);
ZelStatus zelsTone_Direct_16sc(Zel16sc* pDst, int len, Zel16s magn, Zel32f rFreq, Zel32f* pPhase, ZelHint hint);
ZelStatus zelsTone_Direct_32f(Zel32f* pDst, int len, Zel32f magn, Zel32f rFreq, Zel32f* pPhase, ZelHint hint);
ZelStatus zelsTone_Direct_32fc(Zel32fc* pDst, int len, Zel32f magn, Zel32f rFreq, Zel32f* pPhase, ZelHint hint);
ZelStatus zelsTone_Direct_64f(Zel64f* pDst, int len, Zel64f magn, Zel64f rFreq, Zel64f* pPhase, ZelHint hint);
ZelStatus zelsTone_Direct_64fc(Zel64fc* pDst, int len, Zel64f magn, Zel64f rFreq, Zel64f* pPhase, ZelHint hint);

/* Each sample from its own cosine, rounded with halves away from zero: slower, but without any drift. rFreqQ15 goes up
 * to 16383, phaseQ15 up to 205886. */
ZelStatus zelsToneQ15_Direct_16s(Zel16s* pDst, int len, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15);

/* The same with a state. */
ZelStatus zelsToneGetStateSizeQ15_16s(int* pSize);
ZelStatus zelsToneInitQ15_16s(ZelsToneState_16s* pState, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15);
ZelStatus zelsToneInitAllocQ15_16s(ZelsToneState_16s** ppState, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15);
ZelStatus zelsToneQ15_16s(Zel16s* pDst, int len, ZelsToneState_16s* pState);
ZelStatus zelsToneFree(ZelsToneState_16s* pState);

/* ---- triangle waves ----
 *
 * Sample n lies at the phase 2 pi rFreq n + phase. The wave falls from magn at phase 0 to -magn at pi + asym, and rises
 * to magn again at 2 pi. The imaginary parts are the same wave, (3 pi + asym) / 2 further on. It must hold that
 * magn > 0 (else zelErrTriMagn), 0 <= rFreq < 0.5 (zelErrTriFreq), -pi <= asym < pi (zelErrTriAsym) and
 * 0 <= phase < 2 pi (zelErrTriPhase). */

/* Starts at *pPhase, and leaves there the phase at which the next call goes on. 16-bit values are cut toward zero. The
 * parameters are tested before pDst and len. */
ZelStatus zelsTriangle_Direct_16s(Zel16s* pDst, int len, Zel16s magn, Zel32f rFreq, Zel32f asym, Zel32f* pPhase);
ZelStatus zelsTriangle_Direct_16sc(Zel16sc* pDst, int len, Zel16s magn, Zel32f rFreq, Zel32f asym, Zel32f* pPhase);
ZelStatus zelsTriangle_Direct_32f(Zel32f* pDst, int len, Zel32f magn, Zel32f rFreq, Zel32f asym, Zel32f* pPhase);
ZelStatus zelsTriangle_Direct_32fc(Zel32fc* pDst, int len, Zel32f magn, Zel32f rFreq, Zel32f asym, Zel32f* pPhase);
ZelStatus zelsTriangle_Direct_64f(Zel64f* pDst, int len, Zel64f magn, Zel64f rFreq, Zel64f asym, Zel64f* pPhase);
ZelStatus zelsTriangle_Direct_64fc(Zel64fc* pDst, int len, Zel64f magn, Zel64f rFreq, Zel64f asym, Zel64f* pPhase);

/* The values of zelsTriangle_Direct_16s. rFreqQ15 goes up to 16383, phaseQ15 up to 205886, and asymQ15 from -102943 to
 * 102943. */
ZelStatus zelsTriangleQ15_Direct_16s(Zel16s* pDst, int len, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15,
                                     Zel32s asymQ15);

/* The same with a state, but rounded with halves away from zero. */
ZelStatus zelsTriangleGetStateSizeQ15_16s(int* pSize);
ZelStatus zelsTriangleInitQ15_16s(ZelsTriangleState_16s* pState, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15,
                                  Zel32s asymQ15);
ZelStatus zelsTriangleInitAllocQ15_16s(ZelsTriangleState_16s** ppState, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15,
                                       Zel32s asymQ15);
ZelStatus zelsTriangleQ15_16s(Zel16s* pDst, int len, ZelsTriangleState_16s* pState);
ZelStatus zelsTriangleFree(ZelsTriangleState_16s* pState);

/* ---- random numbers ----
 *
 * The same seed gives the same values. They are good for signals, not for secrets. No parameter is refused.
 *
 * Small or neighbouring seeds give biased first values: over the seeds 0 to 999, the first Gaussian value has the mean
 * -0.68 and the deviation 0.38, in place of 0 and 1. Scatter your seeds over all 32 bits, or drop the first few dozen
 * values of each stream.
 *
 * A Direct function starts from *pSeed, and leaves a new seed there. That one doesn't continue the stream, and from
 * call to call such seeds soon fall into a short cycle: of some ten thousand calls as a rule, and of a few hundred to a
 * few thousand at len 4. Use a state for a long stream. */

/* Uniform between low and high. Integers are cut toward zero: the bounds 10 and 20 give 10 to 19, and -5 and 5 give -4
 * to 4, with 0 twice as often as the others. One draw in 2^32 lies a hair below low, and gives 9 in the first case. A
 * float may be rounded to high itself. */
ZelStatus zelsRandUniformGetSize_8u(int* pSize);
ZelStatus zelsRandUniformGetSize_16s(int* pSize);
ZelStatus zelsRandUniformGetSize_32f(int* pSize);
ZelStatus zelsRandUniformInit_8u(ZelsRandUniState_8u* pState, Zel8u low, Zel8u high, Zel32u seed);
ZelStatus zelsRandUniformInit_16s(ZelsRandUniState_16s* pState, Zel16s low, Zel16s high, Zel32u seed);
ZelStatus zelsRandUniformInit_32f(ZelsRandUniState_32f* pState, Zel32f low, Zel32f high, Zel32u seed);
ZelStatus zelsRandUniformInitAlloc_8u(ZelsRandUniState_8u** ppState, Zel8u low, Zel8u high, Zel32u seed);
ZelStatus zelsRandUniformInitAlloc_16s(ZelsRandUniState_16s** ppState, Zel16s low, Zel16s high, Zel32u seed);
ZelStatus zelsRandUniformInitAlloc_32f(ZelsRandUniState_32f** ppState, Zel32f low, Zel32f high, Zel32u seed);
ZelStatus zelsRandUniform_8u(Zel8u* pDst, int len, ZelsRandUniState_8u* pState);
ZelStatus zelsRandUniform_16s(Zel16s* pDst, int len, ZelsRandUniState_16s* pState);
ZelStatus zelsRandUniform_32f(Zel32f* pDst, int len, ZelsRandUniState_32f* pState);
ZelStatus zelsRandUniformFree_8u(ZelsRandUniState_8u* pState);
ZelStatus zelsRandUniformFree_16s(ZelsRandUniState_16s* pState);
ZelStatus zelsRandUniformFree_32f(ZelsRandUniState_32f* pState);

/* The values of a state with this seed; but 16-bit ones are rounded, except for the last one of an odd len. */
ZelStatus zelsRandUniform_Direct_16s(Zel16s* pDst, int len, Zel16s low, Zel16s high, Zel32u* pSeed);
ZelStatus zelsRandUniform_Direct_32f(Zel32f* pDst, int len, Zel32f low, Zel32f high, Zel32u* pSeed);
ZelStatus zelsRandUniform_Direct_64f(Zel64f* pDst, int len, Zel64f low, Zel64f high, Zel32u* pSeed);

/* Gaussian, with this mean and standard deviation. Integers are cut toward zero. */
ZelStatus zelsRandGaussGetSize_8u(int* pSize);
ZelStatus zelsRandGaussGetSize_16s(int* pSize);
ZelStatus zelsRandGaussGetSize_32f(int* pSize);
ZelStatus zelsRandGaussInit_8u(ZelsRandGaussState_8u* pState, Zel8u mean, Zel8u stdDev, Zel32u seed);
ZelStatus zelsRandGaussInit_16s(ZelsRandGaussState_16s* pState, Zel16s mean, Zel16s stdDev, Zel32u seed);
ZelStatus zelsRandGaussInit_32f(ZelsRandGaussState_32f* pState, Zel32f mean, Zel32f stdDev, Zel32u seed);
ZelStatus zelsRandGaussInitAlloc_8u(ZelsRandGaussState_8u** ppState, Zel8u mean, Zel8u stdDev, Zel32u seed);
ZelStatus zelsRandGaussInitAlloc_16s(ZelsRandGaussState_16s** ppState, Zel16s mean, Zel16s stdDev, Zel32u seed);
ZelStatus zelsRandGaussInitAlloc_32f(ZelsRandGaussState_32f** ppState, Zel32f mean, Zel32f stdDev, Zel32u seed);
ZelStatus zelsRandGauss_8u(Zel8u* pDst, int len, ZelsRandGaussState_8u* pState);
ZelStatus zelsRandGauss_16s(Zel16s* pDst, int len, ZelsRandGaussState_16s* pState);
ZelStatus zelsRandGauss_32f(Zel32f* pDst, int len, ZelsRandGaussState_32f* pState);
ZelStatus zelsRandGaussFree_8u(ZelsRandGaussState_8u* pState);
ZelStatus zelsRandGaussFree_16s(ZelsRandGaussState_16s* pState);
ZelStatus zelsRandGaussFree_32f(ZelsRandGaussState_32f* pState);

/* The values of a state with this seed, but for their last bits. */
ZelStatus zelsRandGauss_Direct_16s(Zel16s* pDst, int len, Zel16s mean, Zel16s stdDev, Zel32u* pSeed);
ZelStatus zelsRandGauss_Direct_32f(Zel32f* pDst, int len, Zel32f mean, Zel32f stdDev, Zel32u* pSeed);
ZelStatus zelsRandGauss_Direct_64f(Zel64f* pDst, int len, Zel64f mean, Zel64f stdDev, Zel32u* pSeed);

/* ---- straight lines: offset + slope * n ---- */

/* Each element from its index, in single precision for every type. Integers are rounded with halves away from zero. */
ZelStatus zelsVectorRamp_8u(Zel8u* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorRamp_8s(Zel8s* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorRamp_16u(Zel16u* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorRamp_16s(Zel16s* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorRamp_32u(Zel32u* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorRamp_32s(Zel32s* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorRamp_32f(Zel32f* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorRamp_64f(Zel64f* pDst, int len, Zel32f offset, Zel32f slope);

/* By running sums in the precision of the arguments, which is faster. Integers are rounded (with halves away from zero
 * where slope is 0). Sums in single precision drift, in a way that depends on the address of pDst, and most where the
 * slope is tiny beside the values: a long, flat line may be off by many units, or not rise at all. Use a ramp for it.
 * In 32u and 32s, a value within a few hundred of the type's limit may become that limit (one further away too,
 * where offset lies far outside the type's range). */
ZelStatus zelsVectorSlope_8u(Zel8u* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorSlope_8s(Zel8s* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorSlope_16u(Zel16u* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorSlope_16s(Zel16s* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorSlope_32u(Zel32u* pDst, int len, Zel64f offset, Zel64f slope);
ZelStatus zelsVectorSlope_32s(Zel32s* pDst, int len, Zel64f offset, Zel64f slope);
ZelStatus zelsVectorSlope_32f(Zel32f* pDst, int len, Zel32f offset, Zel32f slope);
ZelStatus zelsVectorSlope_64f(Zel64f* pDst, int len, Zel64f offset, Zel64f slope);

/* ---- the Jaehne signal ---- */

/* magn * sin(pi n^2 / (2 len)): a chirp from frequency 0 to half the sampling rate. Integers are rounded with halves
 * away from zero. A negative magn gives zelErrJaehneMagn. The unsigned types get the signal of magn / 2, lifted until
 * its lowest element is 0. */
ZelStatus zelsVectorJaehne_8u(Zel8u* pDst, int len, Zel8u magn);
ZelStatus zelsVectorJaehne_8s(Zel8s* pDst, int len, Zel8s magn);
ZelStatus zelsVectorJaehne_16u(Zel16u* pDst, int len, Zel16u magn);
ZelStatus zelsVectorJaehne_16s(Zel16s* pDst, int len, Zel16s magn);
ZelStatus zelsVectorJaehne_32u(Zel32u* pDst, int len, Zel32u magn);
ZelStatus zelsVectorJaehne_32s(Zel32s* pDst, int len, Zel32s magn);
ZelStatus zelsVectorJaehne_32f(Zel32f* pDst, int len, Zel32f magn);
ZelStatus zelsVectorJaehne_64f(Zel64f* pDst, int len, Zel64f magn);

ZELS_END

#endif
