// Copies of bit strings.
#include "zelsp.h"

#include "frame/forms.h"
#include "frame/memory.h"
#include "simd/map.h"

namespace zel {

// A window of bits [offset, offset + 64) as a number whose first bit is its lowest (lowFirst) or its highest one.
// Bytes hold their bits in the same order. `bytes` of them, at most 9, may be read.
template <bool lowFirst>
static uint64_t window(const Zel8u* p, int offset, size_t bytes)
{
    uint64_t first = 0;
    memcpy(&first, p, bytes < 8 ? bytes : 8);
    const uint64_t ninth = bytes > 8 ? p[8] : 0;
    if (offset == 0) return lowFirst ? first : __builtin_bswap64(first);
    return lowFirst ? first >> offset | ninth << (64 - offset)
                    : __builtin_bswap64(first) << offset | ninth >> (8 - offset);
}

template <bool lowFirst>
static ZelStatus copyBits(const Zel8u* src, int srcBit, Zel8u* dst, int dstBit, int len)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    if (srcBit < 0 || dstBit < 0) return zelErrSize;
    srcBit &= 7, dstBit &= 7;

    size_t left = size_t(len);
    // Up to 8 bits into one byte that keeps its others.
    const auto partial = [&](size_t count) {
        const unsigned bits =
            unsigned(lowFirst ? window<true>(src, srcBit, (srcBit + count + 7) / 8) << dstBit
                              : window<false>(src, srcBit, (srcBit + count + 7) / 8) >> (56 + dstBit));
        const unsigned all = (1u << count) - 1;
        const unsigned mask = lowFirst ? all << dstBit : all << (8 - dstBit - count);
        *dst = Zel8u((*dst & ~mask) | (bits & mask));
        src += (srcBit + count) / 8, srcBit = int(srcBit + count) & 7;
        left -= count;
    };
    if (dstBit != 0) {
        partial(left < size_t(8 - dstBit) ? left : 8 - dstBit);
        ++dst, dstBit = 0;
    }
    if (srcBit == 0) {
        copyBytes(src, dst, left / 8);
        src += left / 8, dst += left / 8, left %= 8;
    }
    for (; left >= 64; left -= 64, src += 8, dst += 8) {
        const uint64_t bits = window<lowFirst>(src, srcBit, 9);
        store(reinterpret_cast<uint64_t*>(dst), lowFirst ? bits : __builtin_bswap64(bits));
    }
    while (left > 0) partial(left < 8 ? left : 8), ++dst;
    return zelOk;
}

#define COPY_BITS(name, lowFirst)                                                                                      \
    ZelStatus name(const Zel8u* pSrc, int srcBitOffset, Zel8u* pDst, int dstBitOffset, int len)                        \
    {                                                                                                                  \
        return copyBits<lowFirst>(pSrc, srcBitOffset, pDst, dstBitOffset, len);                                        \
    }
COPY_BITS(zelsCopy_1u, false)
COPY_BITS(zelsCopyLE_1u, false)
COPY_BITS(zelsCopyBE_1u, true)

} // namespace zel
