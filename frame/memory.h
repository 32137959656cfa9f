// Blocks of bytes: copy, move, fill. They check nothing; sizes may be 0.
#pragma once

#include "simd/access.h"

namespace zel {

void copyBytes(const void* src, void* dst, size_t size);
void moveBytes(const void* src, void* dst, size_t size);

void fillBytes(Zel8u value, void* dst, size_t size);
inline void zeroBytes(void* dst, size_t size) { fillBytes(0, dst, size); }

// Repeats a pattern of one element or more; size is a whole number of elements.
void fillElements(Vec<Zel8u> pattern, void* dst, size_t size);

struct CpuidWords {
    uint32_t eax, ebx, ecx, edx;
};

// The size of the largest cache that a processor names in its descriptor bytes (leaf 2); unknownCache when it is
// of another vendor or names none.
constexpr uint32_t unknownCache = UINT32_MAX;
uint32_t cacheSize(const CpuidWords& leaf0, const CpuidWords& leaf2);

// Larger blocks are written past the caches, copies from half this size on. Set when the library is loaded; only tests
// set it to something else.
extern size_t cacheInUse;

} // namespace zel
