/* What the library needs of its surroundings. libzelcore.so provides it; a program that defines these functions
   itself replaces them: any of them, but zelMalloc and zelFree together. They are called in the program's threads.
   Windows binds them to zelcore.dll: there a program brings a DLL of that name with all four, in place of ours. */
#ifndef ZELCORE_H
#define ZELCORE_H

#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

/* So that the library sees a program's own functions also where the program hides its symbols. */
#ifdef __GNUC__
#pragma GCC visibility push(default)
#endif

/* A block of at least size bytes, aligned to 64; null when there is none. */
void* zelMalloc(int32_t size);

/* Releases a block of zelMalloc; null is no block. */
void zelFree(void* ptr);

/* ptr moved up to a multiple of align, a power of two. */
void* zelAlignPtr(void* ptr, int32_t align);

/* The processor's enabled features, asked once when the library is loaded. Bits 0x10 and 0x20 together mark the
   low-power processors that get code variant 1. Our core library gives 0 on every processor. */
uint64_t zelGetEnabledCpuFeatures(void);

#ifdef __GNUC__
#pragma GCC visibility pop
#endif

#ifdef __cplusplus
}
#endif

#endif
