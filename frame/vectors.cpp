// Allocate, copy, move, fill and clear vectors of every element type.
#include "zelsp.h"

#include "core/zelcore.h"
#include "frame/forms.h"
#include "frame/memory.h"
#include "simd/map.h"

namespace zel {

template <class T>
static T* allocate(int len)
{
    const bool fits = len >= 1 && len <= INT32_MAX / int(sizeof(T));
    return fits ? static_cast<T*>(zelMalloc(len * int(sizeof(T)))) : nullptr;
}

template <class T>
static ZelStatus copy(const T* pSrc, T* pDst, int len)
{
    if (ZelStatus status = check(len, pSrc, pDst)) return status;
    copyBytes(pSrc, pDst, size_t(len) * sizeof(T));
    return zelOk;
}

template <class T>
static ZelStatus move(const T* pSrc, T* pDst, int len)
{
    if (ZelStatus status = check(len, pSrc, pDst)) return status;
    moveBytes(pSrc, pDst, size_t(len) * sizeof(T));
    return zelOk;
}

template <class T>
static ZelStatus zero(T* pDst, int len)
{
    if (ZelStatus status = check(len, pDst)) return status;
    zeroBytes(pDst, size_t(len) * sizeof(T));
    return zelOk;
}

template <class T>
static ZelStatus set(const T& val, T* pDst, int len)
{
    if (ZelStatus status = check(len, pDst)) return status;
    if constexpr (sizeof(T) == 1) {
        fillBytes(val, pDst, size_t(len));
    } else {
        T pattern[16 / sizeof(T)];
        for (T& element : pattern) element = val;
        fillElements(loadAs<Vec<Zel8u>>(pattern), pDst, size_t(len) * sizeof(T));
    }
    return zelOk;
}

// clang-format off
#define ALLOCATE(type) Zel##type* zelsMalloc_##type(int len) { return allocate<Zel##type>(len); }
ALLOCATE(8u) ALLOCATE(8s) ALLOCATE(16u) ALLOCATE(16s) ALLOCATE(32u) ALLOCATE(32s) ALLOCATE(64s) ALLOCATE(32f)
ALLOCATE(64f) ALLOCATE(8sc) ALLOCATE(16sc) ALLOCATE(32sc) ALLOCATE(64sc) ALLOCATE(32fc) ALLOCATE(64fc)

void zelsFree(void* ptr) { zelFree(ptr); }

#define VECTOR(type)                                                                                                   \
    ZelStatus zelsCopy_##type(const Zel##type* pSrc, Zel##type* pDst, int len) { return copy(pSrc, pDst, len); }       \
    ZelStatus zelsMove_##type(const Zel##type* pSrc, Zel##type* pDst, int len) { return move(pSrc, pDst, len); }       \
    ZelStatus zelsSet_##type(Zel##type val, Zel##type* pDst, int len) { return set(val, pDst, len); }                  \
    ZelStatus zelsZero_##type(Zel##type* pDst, int len) { return zero(pDst, len); }
VECTOR(8u) VECTOR(16s) VECTOR(16sc) VECTOR(32s) VECTOR(32f) VECTOR(32sc) VECTOR(32fc) VECTOR(64s) VECTOR(64f)
VECTOR(64sc) VECTOR(64fc)
// clang-format on

} // namespace zel
