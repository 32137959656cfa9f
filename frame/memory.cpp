// Copies and fills of bytes, past the caches where a block is too large for them.
#include "frame/memory.h"

#include <cpuid.h>
#include <emmintrin.h>

namespace zel {

uint32_t cacheSize(const CpuidWords& leaf0, const CpuidWords& leaf2)
{
    // Sizes in KiB, largest first, each before the descriptors that stand for it.
    static const struct {
        uint16_t kib;
        uint8_t descriptors[9];
    } table[] = {
        {24576, {0xEC}},
        {18432, {0xEB}},
        {16384, {0x4D}},
        {12288, {0xEA, 0x4C}},
        {8192, {0xE4, 0xDE, 0x4B, 0x47}},
        {6144, {0x4E, 0x4A}},
        {4096, {0xE3, 0xDD, 0xD8, 0x49, 0x29, 0x46}},
        {3072, {0x48}},
        {2048, {0xE2, 0xDC, 0xD7, 0xD2, 0x25, 0x7D, 0x85, 0x45}},
        {1024, {0xD6, 0xD1, 0x23, 0x87, 0x7C, 0x78, 0x84, 0x44}},
        {512, {0xD0, 0x22, 0x7B, 0x80, 0x86, 0x3E, 0x7F, 0x83, 0x43}},
    };
    const uint32_t vendor[] = {leaf0.ebx, leaf0.edx, leaf0.ecx};
    if (memcmp(vendor, "GenuineZorna", 12) != 0 || (leaf2.eax & 0xFF) != 1) return unknownCache;

    // A word whose highest bit is set holds no descriptors, and the lowest byte of eax never is one.
    uint32_t words[] = {leaf2.eax & ~0xFFu, leaf2.ebx, leaf2.ecx, leaf2.edx};
    for (uint32_t& w : words)
        if (w >> 31) w = 0;
    uint8_t named[16];
    memcpy(named, words, sizeof named);
    for (const auto& row : table)
        for (uint8_t d : row.descriptors)
            if (d != 0 && memchr(named, d, sizeof named)) return row.kib * 1024u;
    return unknownCache;
}

size_t cacheInUse = SIZE_MAX;

// Once, while the library is loaded: a virtual machine takes longer to answer than to copy 100 KB.
__attribute__((constructor)) static void askCacheSize()
{
    CpuidWords leaf0, leaf2;
    __cpuid(0, leaf0.eax, leaf0.ebx, leaf0.ecx, leaf0.edx);
    __cpuid(2, leaf2.eax, leaf2.ebx, leaf2.ecx, leaf2.edx);
    const uint32_t size = cacheSize(leaf0, leaf2);
    if (size != unknownCache) cacheInUse = size;
}

static size_t toAligned(const void* p) { return -reinterpret_cast<uintptr_t>(p) & 15; }

using Sixteen = Vec<Zel8u>;

void copyBytes(const void* src, void* dst, size_t size)
{
    const char* s = static_cast<const char*>(src);
    char* d = static_cast<char*>(dst);
    if (size - 16 <= 16) { // two blocks that overlap
        const Sixteen first = loadAs<Sixteen>(s), last = loadAs<Sixteen>(s + size - 16);
        memcpy(d, &first, 16);
        memcpy(d + size - 16, &last, 16);
        return;
    }
    if (size > cacheInUse / 2) {
        const size_t head = toAligned(d);
        memcpy(d, s, head);
        s += head, d += head, size -= head;
        for (; size >= 16; s += 16, d += 16, size -= 16)
            _mm_stream_si128(reinterpret_cast<__m128i*>(d), loadAs<__m128i>(s));
        _mm_sfence();
    }
    memcpy(d, s, size);
}

void moveBytes(const void* src, void* dst, size_t size)
{
    if (src != dst) memmove(dst, src, size); // a vector that stays where it is may lie in read-only memory
}

// 32 bytes or more, a whole number of elements.
static void fillLong(Sixteen pattern, bool streams, char* d, size_t size)
{
    // From the first aligned address on, the pattern starts at another of its bytes.
    const size_t head = toAligned(d);
    const Sixteen twice[] = {pattern, pattern};
    const __m128i turned = loadAs<__m128i>(reinterpret_cast<const char*>(twice) + head);
    __m128i* at = reinterpret_cast<__m128i*>(d + head);
    size_t blocks = (size - head) / 16;
    memcpy(d, &pattern, 16);
    memcpy(d + size - 16, &pattern, 16);
    if (streams) {
        for (; blocks != 0; --blocks) _mm_stream_si128(at++, turned);
        _mm_sfence();
        return;
    }
#ifdef __x86_64__
    if (turned[0] == turned[1]) {
        blocks *= 2; // the processor's own fill writes whole cache lines
        asm volatile("rep stosq" : "+D"(at), "+c"(blocks) : "a"(turned[0]) : "memory");
        return;
    }
#endif
    for (; blocks != 0; --blocks) *at++ = turned;
}

void fillBytes(Zel8u value, void* dst, size_t size)
{
    if (size > cacheInUse)
        fillLong(Sixteen{} + value, true, static_cast<char*>(dst), size);
    else
        memset(dst, value, size);
}

void fillElements(Sixteen pattern, void* dst, size_t size)
{
    char* d = static_cast<char*>(dst);
    if (size < 16) {
        memcpy(d, &pattern, size);
        return;
    }
    if (size >= 4096) return fillLong(pattern, size > cacheInUse && size > 1 << 20, d, size);
    size_t i = 0;
    for (; i + 64 <= size; i += 64)
        for (size_t k = 0; k < 64; k += 16) memcpy(d + i + k, &pattern, 16);
    for (; i + 16 <= size; i += 16) memcpy(d + i, &pattern, 16);
    memcpy(d + size - 16, &pattern, 16); // a whole number of elements lies before
}

} // namespace zel
