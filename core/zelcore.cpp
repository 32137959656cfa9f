// The core library that programs get unless they bring their own.
#include "zelcore.h"

#include <mm_malloc.h>

void* zelMalloc(int32_t size) { return size > 0 ? _mm_malloc(size_t(size), 64) : nullptr; }

void zelFree(void* ptr) { _mm_free(ptr); }

void* zelAlignPtr(void* ptr, int32_t align)
{
    const uintptr_t mask = uintptr_t(align) - 1;
    return reinterpret_cast<void*>((reinterpret_cast<uintptr_t>(ptr) + mask) & ~mask);
}

// No processor of today needs the low-power variant.
uint64_t zelGetEnabledCpuFeatures(void) { return 0; }
