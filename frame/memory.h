// Blocks of bytes: copy, move, fill. They check nothing; sizes may be 0.
#pragma once

#include "frame/access.h"

namespace zel {

void copyBytes(const void* src, void* dst, size_t size);
void moveBytes(const void* src, void* dst, size_t size);
void zeroBytes(void* dst, size_t size);

// Repeats the first `period` bytes (1, 2, 4, 8 or 16) of the pattern.
void fillBytes(Vec<Zel8u> pattern, size_t period, void* dst, size_t size);

struct CpuidWords {
    uint32_t eax, ebx, ecx, edx;
};

// The size of the largest cache that a processor names in its descriptor bytes (leaf 2); unknownCache when it is
// of another vendor or names none.
constexpr uint32_t unknownCache = UINT32_MAX;
uint32_t cacheSize(const CpuidWords& leaf0, const CpuidWords& leaf2);

} // namespace zel
