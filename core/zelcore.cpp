// The core library that programs get unless they bring their own.
#include "zelcore.h"

#include <stdlib.h>

void* zelMalloc(int32_t size)
{
    void* ptr;
    return size > 0 && posix_memalign(&ptr, 64, size_t(size)) == 0 ? ptr : nullptr;
}

void zelFree(void* ptr) { free(ptr); }

void* zelAlignPtr(void* ptr, int32_t align)
{
    const uintptr_t mask = uintptr_t(align) - 1;
    return reinterpret_cast<void*>((reinterpret_cast<uintptr_t>(ptr) + mask) & ~mask);
}

// No processor of today needs the low-power variant.
uint64_t zelGetEnabledCpuFeatures(void) { return 0; }
