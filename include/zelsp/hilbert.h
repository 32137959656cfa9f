/* The analytic signal of N real values, for every N that the DFT takes.
 *
 * Its real part is the signal and its imaginary part the signal's Hilbert transform: cos(w n) becomes
 * cos(w n) + i sin(w n). So its magnitude is the signal's envelope. The N values are taken as one period: of their DFT
 * the positive frequencies are doubled and the negative ones removed; X[0] and, for an even N, X[N/2] stay.
 *
 * A transform reads a specification (spec), made once for its types and length. Any number of threads may use one spec
 * at the same time. A spec of other types gives zelErrKindMismatch.
 */
#ifndef ZELSP_HILBERT_H
#define ZELSP_HILBERT_H

#include "zelsp/types.h"

typedef struct ZelsHilbertSpec_32f32fc ZelsHilbertSpec_32f32fc;
typedef struct ZelsHilbertSpec_16s32fc ZelsHilbertSpec_16s32fc;
typedef struct ZelsHilbertSpec_16s16sc ZelsHilbertSpec_16s16sc;

ZELS_BEGIN

/* Makes a spec in memory of the library. The hint is handed to the DFT. */
ZelStatus zelsHilbertInitAlloc_32f32fc(ZelsHilbertSpec_32f32fc** ppSpec, int len, ZelHint hint);
ZelStatus zelsHilbertInitAlloc_16s32fc(ZelsHilbertSpec_16s32fc** ppSpec, int len, ZelHint hint);
ZelStatus zelsHilbertInitAlloc_16s16sc(ZelsHilbertSpec_16s16sc** ppSpec, int len, ZelHint hint);

/* Releases a spec. */
ZelStatus zelsHilbertFree_32f32fc(ZelsHilbertSpec_32f32fc* pSpec);
ZelStatus zelsHilbertFree_16s32fc(ZelsHilbertSpec_16s32fc* pSpec);
ZelStatus zelsHilbertFree_16s16sc(ZelsHilbertSpec_16s16sc* pSpec);

/* Source and destination hold N elements each and don't overlap. A call allocates the work memory that it needs, and so
 * may fail with zelErrMemAlloc. Integer results are multiplied by 2^-scaleFactor, rounded to the nearest, halves to the
 * even one (for N of 1 and 2: toward zero), and limited to the range of the type. */
ZelStatus zelsHilbert_32f32fc(const Zel32f* pSrc, Zel32fc* pDst, const ZelsHilbertSpec_32f32fc* pSpec);
ZelStatus zelsHilbert_16s32fc(const Zel16s* pSrc, Zel32fc* pDst, const ZelsHilbertSpec_16s32fc* pSpec);
ZelStatus zelsHilbert_16s16sc_Sfs(const Zel16s* pSrc, Zel16sc* pDst, const ZelsHilbertSpec_16s16sc* pSpec,
                                  int scaleFactor);

ZELS_END

#endif
