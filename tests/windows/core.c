/* A core library that calls the functions which the test program exports. */
#include <windows.h>

#include "zelcore.h"

#define PROGRAMS(name) ((__typeof__(&name))(void (*)(void))GetProcAddress(GetModuleHandleA(NULL), #name))

void* zelMalloc(int32_t size) { return PROGRAMS(zelMalloc)(size); }
void zelFree(void* ptr) { PROGRAMS(zelFree)(ptr); }
void* zelAlignPtr(void* ptr, int32_t align) { return PROGRAMS(zelAlignPtr)(ptr, align); }
uint64_t zelGetEnabledCpuFeatures(void) { return PROGRAMS(zelGetEnabledCpuFeatures)(); }
