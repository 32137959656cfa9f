/* Element types, status values and enumerations; and what holds for all functions unless their header says otherwise.
 *
 * A name ends in the types of its data, as a rule the source's before the destination's: the bits, then u for unsigned,
 * s for signed or f for floating point, and c for complex. Behind them, _I works in place, and _Sfs multiplies the
 * result by 2^-scaleFactor; _ISfs does both.
 *
 * Each vector has len elements, a complex number being one, and may start at any address. A null pointer gives
 * zelErrNullPtr, a len below 1 zelErrSize.
 *
 * The calling convention is C's own: on 32-bit Windows cdecl, not stdcall. The DLL's names are undecorated, so nothing
 * tells a program that declares them otherwise.
 *
 * Results are described for the usual floating-point settings. Where a thread has set another direction of rounding,
 * many follow that, also integer ones.
 *
 * The library has two code variants, which differ in the last bits of some results and in some sizes and limits.
 * Variant 0 runs unless the program asks for the other one: see zelcore.h. */
#ifndef ZELSP_TYPES_H
#define ZELSP_TYPES_H

#include <stdint.h>

/* Between these two, prototypes are plain C for callers; while the library itself is built they declare the
   bodies behind the exports. */
#if defined(ZELS_BUILD)
#define ZELS_BEGIN namespace zel {
#define ZELS_END }
#elif defined(__cplusplus)
#define ZELS_BEGIN extern "C" {
#define ZELS_END }
#else
#define ZELS_BEGIN
#define ZELS_END
#endif

typedef uint8_t Zel8u;
typedef int8_t Zel8s;
typedef uint16_t Zel16u;
typedef int16_t Zel16s;
typedef uint32_t Zel32u;
typedef int32_t Zel32s;
typedef uint64_t Zel64u;
typedef int64_t Zel64s;
typedef float Zel32f;
typedef double Zel64f;
typedef uint16_t Zel16f; /* the bits of an IEEE half-precision number */

/* clang-format off */
/* 24-bit integers, least significant byte first, packed without padding. */
typedef struct { Zel8u bytes[3]; } Zel24u;
typedef struct { Zel8u bytes[3]; } Zel24s;

/* Complex numbers. */
typedef struct { Zel8s re, im; } Zel8sc;
typedef struct { Zel16s re, im; } Zel16sc;
typedef struct { Zel32s re, im; } Zel32sc;
typedef struct { Zel64s re, im; } Zel64sc;
typedef struct { Zel32f re, im; } Zel32fc;
typedef struct { Zel64f re, im; } Zel64fc;
/* clang-format on */

/* What nearly every function returns: 0, an error (negative) or a warning (positive: all was done, and a special input
   met on the way). After an error there is no result, and as a rule nothing was written. But a failed Init may have
   written to the memory given to it, and the few functions that stop halfway (CartToPolar, IIR filters of several
   channels, correlations with an unknown normalisation) say so. */
typedef int32_t ZelStatus;
enum {
    zelOk = 0,

    zelErrBadArg = -5,        /* an argument outside its range */
    zelErrSize = -6,          /* a length, size or number of bits outside its range */
    zelErrZcType = -7,        /* unknown ZelZcType */
    zelErrNullPtr = -8,       /* a required pointer is null */
    zelErrMemAlloc = -9,      /* out of memory */
    zelErrDivByZero = -10,    /* a constant divisor or an IIR filter's leading tap is zero */
    zelErrCauchyParam = -11,  /* the parameter of a Cauchy function isn't positive */
    zelErrDataType = -12,     /* a ZelDataType that the function doesn't take */
    zelErrTapsFactor = -13,   /* negative scale factor among the taps */
    zelErrFftOrder = -15,     /* FFT order out of range, or too long a vector for the FFT */
    zelErrFftFlag = -16,      /* unknown ZelFftFlag */
    zelErrKindMismatch = -17, /* the record is of a kind not taken here, or not initialised */
    zelErrLevelOrder = -18,   /* the lower threshold is above the upper one */
    zelErrNegLevel = -19,     /* a threshold for magnitudes is negative */
    zelErrDlyIndex = -24,     /* index outside the delay line */
    zelErrIirOrder = -25,     /* IIR order or number of sections below 1 or too large */
    zelErrTapsLen = -26,      /* fewer than 1 tap, or a sparse FIR order below 1 */
    zelErrRelFreq = -27,      /* relative frequency outside [0, 1) */
    zelErrMrPhase = -28,      /* multi-rate phase outside [0, factor) */
    zelErrMrFactor = -29,     /* multi-rate factor below 1 */
    zelErrSamplePhase = -30,  /* sampling phase outside [0, factor) */
    zelErrSampleFactor = -31, /* sampling factor below 1 */
    zelErrShift = -32,        /* negative shift count */
    zelErrSumWindowLen = -33, /* summation window below 1 */
    zelErrWtOffset = -35,     /* wavelet filter offset below -1 */
    zelErrJaehneMagn = -38,   /* negative magnitude of a Jaehne vector */
    zelErrKaiserAlpha = -39,  /* Kaiser parameter too large for the length */
    zelErrTriAsym = -40,      /* triangle asymmetry out of range */
    zelErrTriPhase = -41,     /* triangle phase out of range */
    zelErrTriFreq = -42,      /* triangle frequency out of range */
    zelErrTriMagn = -43,      /* triangle magnitude not positive */
    zelErrTonePhase = -44,    /* tone phase out of range */
    zelErrToneFreq = -45,     /* tone frequency out of range */
    zelErrToneMagn = -46,     /* tone magnitude not positive */
    zelErrNumChannels = -47,  /* fewer than 1 channel (IIR filters of integers) */
    zelErrChannelCount = -53, /* fewer than 1 channel (IIR filters of floats) */
    zelErrSparsePos = -194,   /* positions of a sparse filter not increasing or out of range */
    zelErrIirGenOrder = -206, /* designed order outside 1 to 12 */
    zelErrIirGenFreq = -208,  /* cut-off frequency not between 0 and 0.5 */
    zelErrIirGenParam = -209, /* ripple outside (0, 29] */
    zelErrIirGenRipple = zelErrIirGenParam,
    zelErrRoundMode = -213, /* a ZelRoundMode that the function doesn't take */
    zelErrAlgType = -228,   /* a ZelAlgType that the function doesn't take */

    zelWarnSqrtNegArg = 3, /* square root of a negative element */
    zelWarnInvZero = 4,    /* inverse of a zero element */
    zelWarnEvenMask = 5,   /* the median mask was even; one less was used */
    zelWarnDivByZero = 6,  /* a divisor was zero */
    zelWarnLnZeroArg = 7,  /* logarithm of zero */
    zelWarnLnNegArg = 8,   /* logarithm of a negative element */
    zelWarnNotFinite = 9,  /* infinite or not-a-number elements */
    zelWarnBitWidth = 27   /* a bit width was out of range */
};

/* Speed or accuracy, where a function has the choice. Any value is accepted. */
typedef enum { zelHintNone = 0, zelHintFast = 1, zelHintAccurate = 2 } ZelHint;

/* Which direction of a transform is scaled, N being its length. */
typedef enum {
    zelFftFlagDivFwd = 1,  /* forward by 1/N */
    zelFftFlagDivInv = 2,  /* inverse by 1/N */
    zelFftFlagDivSqrt = 4, /* both by 1/sqrt(N) */
    zelFftFlagNoDiv = 8    /* neither */
} ZelFftFlag;

/* How a number between two integers becomes an integer. */
typedef enum {
    zelRoundModeZero = 0,    /* toward zero */
    zelRoundModeNear = 1,    /* to the nearest, halves to the even one */
    zelRoundModeHalfAway = 2 /* to the nearest, halves away from zero */
} ZelRoundMode;

/* Which side of a threshold is limited. */
typedef enum { zelCmpOpLess = 0, zelCmpOpGreater = 4 } ZelCmpOp;

/* The element type, for size queries that serve several. */
typedef enum { zelDataType32f = 13, zelDataType32fc = 14, zelDataType64f = 19, zelDataType64fc = 20 } ZelDataType;

/* The method of a convolution or correlation; for a correlation, one normalisation may be added to it. */
typedef enum {
    zelAlgTypeAuto = 0,
    zelAlgTypeDirect = 1,
    zelAlgTypeFft = 2,
    zelAlgTypeNormBiased = 0x100,  /* times 1/N */
    zelAlgTypeNormUnbiased = 0x200 /* lag k divided by N - k */
} ZelAlgType;

/* Measure of zero crossings over neighbouring pairs. */
typedef enum {
    zelZcTypeProduct = 0, /* pairs with a negative product */
    zelZcTypeSignBit = 1, /* pairs with different sign bits */
    zelZcTypeSignDiff = 2 /* half the sum of the differences of the signs */
} ZelZcType;

/* The window of a designed FIR filter. */
typedef enum { zelWinBartlett = 0, zelWinBlackman = 1, zelWinHamming = 2, zelWinHann = 3 } ZelWinType;

/* The pass band of a designed IIR filter: flat, or with a ripple. */
typedef enum { zelIirFilterTypeButterworth = 0, zelIirFilterTypeChebyshev1 = 1 } ZelIirFilterType;

#endif
