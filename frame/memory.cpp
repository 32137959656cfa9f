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

// Asked once, while the library is loaded: a virtual machine takes longer to answer than to copy 100 KB.
static uint32_t cache = unknownCache;

__attribute__((constructor)) static void askCacheSize()
{
    CpuidWords leaf0, leaf2;
    __cpuid(0, leaf0.eax, leaf0.ebx, leaf0.ecx, leaf0.edx);
    __cpuid(2, leaf2.eax, leaf2.ebx, leaf2.ecx, leaf2.edx);
    cache = cacheSize(leaf0, leaf2);
}

// Stores past the caches, 16 bytes a time; gives the bytes done.
template <class Next>
static size_t stream(char* dst, size_t size, Next next)
{
    size_t i = 0;
    for (; i + 16 <= size; i += 16) _mm_stream_si128(reinterpret_cast<__m128i*>(dst + i), next(i));
    _mm_sfence();
    return i;
}

static size_t toAligned(const void* p) { return -reinterpret_cast<uintptr_t>(p) & 15; }

void copyBytes(const void* src, void* dst, size_t size)
{
    const char* s = static_cast<const char*>(src);
    char* d = static_cast<char*>(dst);
    if (cache != unknownCache && size > cache / 2 + 15) {
        const size_t head = toAligned(d);
        memmove(d, s, head);
        const char* from = s + head;
        const size_t done = head + stream(d + head, size - head, [=](size_t i) {
            return _mm_loadu_si128(reinterpret_cast<const __m128i*>(from + i));
        });
        s += done, d += done, size -= done;
    }
    memmove(d, s, size);
}

void moveBytes(const void* src, void* dst, size_t size) { memmove(dst, src, size); }

void zeroBytes(void* dst, size_t size) { fillBytes(Vec<Zel8u>{}, 1, dst, size); }

void fillBytes(Vec<Zel8u> pattern, size_t period, void* dst, size_t size)
{
    char* d = static_cast<char*>(dst);
    char twice[32]; // the pattern from any byte on
    const size_t limit = period == 1 ? 512 << 10 : 1 << 20;
    const bool streams = cache != unknownCache && size > limit && size > cache;
    if (period == 1 && !streams) {
        memset(d, pattern[0], size);
        return;
    }
    for (size_t i = 0; i < 16; ++i) twice[i] = twice[i + 16] = char(pattern[i % period]);
    if (size < 16) {
        for (size_t i = 0; i < size; ++i) d[i] = twice[i];
        return;
    }
    const __m128i whole = _mm_loadu_si128(reinterpret_cast<const __m128i*>(twice));
    const size_t head = toAligned(d);
    const __m128i turned = _mm_loadu_si128(reinterpret_cast<const __m128i*>(twice + head));
    _mm_storeu_si128(reinterpret_cast<__m128i*>(d), whole);
    size_t i = head;
    if (streams)
        i += stream(d + head, size - head, [=](size_t) { return turned; });
    else
        for (; i + 16 <= size; i += 16) _mm_store_si128(reinterpret_cast<__m128i*>(d + i), turned);
    // A whole number of elements lies before the last 16 bytes.
    _mm_storeu_si128(reinterpret_cast<__m128i*>(d + size - 16), whole);
}

} // namespace zel
