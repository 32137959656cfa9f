/* The library's version, and memory: allocate, copy, move, fill and clear vectors. */
#ifndef ZELSP_MEMORY_H
#define ZELSP_MEMORY_H

#include "zelsp/types.h"

typedef struct {
    int32_t major, minor, update, build;
    char targetCode[4]; /* "q4" in code variant 0, "d4" in variant 1 */
    const char* name;
    const char* version;
    const char* buildDate;
} ZelLibVersion;

ZELS_BEGIN

/* The constant record of the library in use; never null. */
const ZelLibVersion* zelsGetLibVersion(void);

/* A vector of len elements, aligned to 64 bytes, contents undefined; null when len is below 1, the vector would
   take 2^31 bytes or more, or memory is out. zelsFree releases it, whatever its type, and ignores null. */
Zel8u* zelsMalloc_8u(int len);
Zel8s* zelsMalloc_8s(int len);
Zel16u* zelsMalloc_16u(int len);
Zel16s* zelsMalloc_16s(int len);
Zel32u* zelsMalloc_32u(int len);
Zel32s* zelsMalloc_32s(int len);
Zel64s* zelsMalloc_64s(int len);
Zel32f* zelsMalloc_32f(int len);
Zel64f* zelsMalloc_64f(int len);
Zel8sc* zelsMalloc_8sc(int len);
Zel16sc* zelsMalloc_16sc(int len);
Zel32sc* zelsMalloc_32sc(int len);
Zel64sc* zelsMalloc_64sc(int len);
Zel32fc* zelsMalloc_32fc(int len);
Zel64fc* zelsMalloc_64fc(int len);
void zelsFree(void* ptr);

/* pDst[i] = pSrc[i]. The vectors are the same one or don't overlap. */
ZelStatus zelsCopy_8u(const Zel8u* pSrc, Zel8u* pDst, int len);
ZelStatus zelsCopy_16s(const Zel16s* pSrc, Zel16s* pDst, int len);
ZelStatus zelsCopy_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsCopy_32s(const Zel32s* pSrc, Zel32s* pDst, int len);
ZelStatus zelsCopy_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsCopy_32sc(const Zel32sc* pSrc, Zel32sc* pDst, int len);
ZelStatus zelsCopy_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsCopy_64s(const Zel64s* pSrc, Zel64s* pDst, int len);
ZelStatus zelsCopy_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsCopy_64sc(const Zel64sc* pSrc, Zel64sc* pDst, int len);
ZelStatus zelsCopy_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);

/* pDst[i] = pSrc[i], however the vectors overlap. */
ZelStatus zelsMove_8u(const Zel8u* pSrc, Zel8u* pDst, int len);
ZelStatus zelsMove_16s(const Zel16s* pSrc, Zel16s* pDst, int len);
ZelStatus zelsMove_16sc(const Zel16sc* pSrc, Zel16sc* pDst, int len);
ZelStatus zelsMove_32s(const Zel32s* pSrc, Zel32s* pDst, int len);
ZelStatus zelsMove_32f(const Zel32f* pSrc, Zel32f* pDst, int len);
ZelStatus zelsMove_32sc(const Zel32sc* pSrc, Zel32sc* pDst, int len);
ZelStatus zelsMove_32fc(const Zel32fc* pSrc, Zel32fc* pDst, int len);
ZelStatus zelsMove_64s(const Zel64s* pSrc, Zel64s* pDst, int len);
ZelStatus zelsMove_64f(const Zel64f* pSrc, Zel64f* pDst, int len);
ZelStatus zelsMove_64sc(const Zel64sc* pSrc, Zel64sc* pDst, int len);
ZelStatus zelsMove_64fc(const Zel64fc* pSrc, Zel64fc* pDst, int len);

/* pDst[i] = val */
ZelStatus zelsSet_8u(Zel8u val, Zel8u* pDst, int len);
ZelStatus zelsSet_16s(Zel16s val, Zel16s* pDst, int len);
ZelStatus zelsSet_16sc(Zel16sc val, Zel16sc* pDst, int len);
ZelStatus zelsSet_32s(Zel32s val, Zel32s* pDst, int len);
ZelStatus zelsSet_32f(Zel32f val, Zel32f* pDst, int len);
ZelStatus zelsSet_32sc(Zel32sc val, Zel32sc* pDst, int len);
ZelStatus zelsSet_32fc(Zel32fc val, Zel32fc* pDst, int len);
ZelStatus zelsSet_64s(Zel64s val, Zel64s* pDst, int len);
ZelStatus zelsSet_64f(Zel64f val, Zel64f* pDst, int len);
ZelStatus zelsSet_64sc(Zel64sc val, Zel64sc* pDst, int len);
ZelStatus zelsSet_64fc(Zel64fc val, Zel64fc* pDst, int len);

/* pDst[i] = 0 */
ZelStatus zelsZero_8u(Zel8u* pDst, int len);
ZelStatus zelsZero_16s(Zel16s* pDst, int len);
ZelStatus zelsZero_16sc(Zel16sc* pDst, int len);
ZelStatus zelsZero_32s(Zel32s* pDst, int len);
ZelStatus zelsZero_32f(Zel32f* pDst, int len);
ZelStatus zelsZero_32sc(Zel32sc* pDst, int len);
ZelStatus zelsZero_32fc(Zel32fc* pDst, int len);
ZelStatus zelsZero_64s(Zel64s* pDst, int len);
ZelStatus zelsZero_64f(Zel64f* pDst, int len);
ZelStatus zelsZero_64sc(Zel64sc* pDst, int len);
ZelStatus zelsZero_64fc(Zel64fc* pDst, int len);

/* Copy len bits, from bit srcBitOffset % 8 of pSrc[0] on to bit dstBitOffset % 8 of pDst[0] and those behind it; a
   negative offset gives zelErrSize. The strings don't overlap, and other bits of the destination keep their values. The
   first bit of a byte is its highest one, also for zelsCopyLE_1u; for zelsCopyBE_1u it is its lowest one. */
ZelStatus zelsCopy_1u(const Zel8u* pSrc, int srcBitOffset, Zel8u* pDst, int dstBitOffset, int len);
ZelStatus zelsCopyLE_1u(const Zel8u* pSrc, int srcBitOffset, Zel8u* pDst, int dstBitOffset, int len);
ZelStatus zelsCopyBE_1u(const Zel8u* pSrc, int srcBitOffset, Zel8u* pDst, int dstBitOffset, int len);

ZELS_END

#endif
