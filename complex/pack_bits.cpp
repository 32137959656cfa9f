// Bit fields of any width, packed into a string of bits.
#include "zelsp.h"

#include <algorithm>

#include "frame/forms.h"
#include "simd/map.h"

namespace zel {

ZelStatus zelsPackBits_32u8u(const Zel32u* pSrc, const int* pSrcBitLen, int len, Zel8u* pDst, int dstBitOffset,
                             int* pDstLenBit)
{
    if (ZelStatus status = check(len, pSrc, pSrcBitLen, pDst, pDstLenBit)) return status;
    if (dstBitOffset < 0) return zelErrSize;
    if (len > INT32_MAX / 32) { // may be too many
        int64_t total = 0;
        for (int i = 0; i < len; ++i) total += std::clamp(load(pSrcBitLen + i), 0, 32);
        if (total > INT32_MAX) return zelErrSize;
    }

    // Bits wait here, the last one lowest, until they fill a word. The first ones of their byte stay.
    const int before = dstBitOffset % 8;
    int held = before;
    uint64_t bits = held ? load(pDst) >> (8 - held) : 0;
    const Zel8u* const start = pDst;
    ZelStatus status = zelOk;
    for (int i = 0; i < len; ++i) {
        int width = load(pSrcBitLen + i);
        if (width < 0 || width > 32) {
            width = width < 0 ? 0 : 32;
            status = zelWarnBitWidth;
        }
        bits = bits << width | (load(pSrc + i) & ((uint64_t(1) << width) - 1));
        held += width;
        if (held >= 32) {
            held -= 32;
            store(reinterpret_cast<Zel32u*>(pDst), __builtin_bswap32(uint32_t(bits >> held)));
            pDst += 4;
        }
    }
    store(pDstLenBit, int(int64_t(pDst - start) * 8 + held - before));
    for (; held >= 8; ++pDst) {
        held -= 8;
        store(pDst, Zel8u(bits >> held));
    }
    if (held) store(pDst, Zel8u(bits << (8 - held) | (load(pDst) & (0xFF >> held))));
    return status;
}

} // namespace zel
