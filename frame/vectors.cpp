// Allocate, copy, move, fill and clear vectors of every element type.
#include "zelsp.h"

#include "frame/forms.h"
#include "frame/memory.h"
#include "simd/map.h"
#include "zelcore.h"

namespace zel {

// Each operation is written once as a template, and the macros below turn it into the exported
// functions, one per element type. Except for allocation, a function first passes its pointers and
// length to check(), returns any nonzero status untouched, and only then converts the element
// count into bytes for the memory routines. Allocation has no status to return, so it reports a
// bad length as a null pointer.
template <class T>
static T* allocate(int len)
{
    // Dividing the limit, rather than multiplying the length, keeps the test itself from
    // overflowing. For a 16-byte element the longest vector has 134217727 elements, whose
    // 2147483632 bytes still fit the int product in the next line.
    const bool fits = len >= 1 && len <= INT32_MAX / int(sizeof(T));
    return fits ? static_cast<T*>(zelMalloc(len * int(sizeof(T)))) : nullptr;
}

template <class T>
static ZelStatus copy(const T* pSrc, T* pDst, int len)
{
    if (ZelStatus status = check(len, pSrc, pDst)) return status;
    // The length is widened before the multiplication, since the byte count may exceed an int:
    // 2^29 elements of 4 bytes make 2^31 bytes.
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
        // The element sizes that get here, 2, 4, 8 and 16 bytes, all divide 16, so whole copies
        // fill the pattern and it repeats without a seam. An 8-byte element stands in it twice, a
        // 16-byte one once.
        T pattern[16 / sizeof(T)];
        for (T& element : pattern) element = val;
        // The pattern is passed as plain bytes, whatever T is, and the length is in bytes too, not
        // in elements.
        fillElements(loadAs<Vec<Zel8u>>(pattern), pDst, size_t(len) * sizeof(T));
    }
    return zelOk;
}

#define ALLOCATE(name, T)                                                                                              \
    T* name(int len) { return allocate<T>(len); }
ALLOCATE(zelsMalloc_8u, Zel8u)
ALLOCATE(zelsMalloc_8s, Zel8s)
ALLOCATE(zelsMalloc_16u, Zel16u)
ALLOCATE(zelsMalloc_16s, Zel16s)
ALLOCATE(zelsMalloc_32u, Zel32u)
ALLOCATE(zelsMalloc_32s, Zel32s)
ALLOCATE(zelsMalloc_64s, Zel64s)
ALLOCATE(zelsMalloc_32f, Zel32f)
ALLOCATE(zelsMalloc_64f, Zel64f)
ALLOCATE(zelsMalloc_8sc, Zel8sc)
ALLOCATE(zelsMalloc_16sc, Zel16sc)
ALLOCATE(zelsMalloc_32sc, Zel32sc)
ALLOCATE(zelsMalloc_64sc, Zel64sc)
ALLOCATE(zelsMalloc_32fc, Zel32fc)
ALLOCATE(zelsMalloc_64fc, Zel64fc)

void zelsFree(void* ptr) { zelFree(ptr); }

// Zel8s, Zel16u, Zel32u and Zel8sc, which can be allocated above, have no line in this list.
#define VECTOR(copyName, moveName, setName, zeroName, T)                                                               \
    ZelStatus copyName(const T* pSrc, T* pDst, int len) { return copy(pSrc, pDst, len); }                              \
    ZelStatus moveName(const T* pSrc, T* pDst, int len) { return move(pSrc, pDst, len); }                              \
    ZelStatus setName(T val, T* pDst, int len) { return set(val, pDst, len); }                                         \
    ZelStatus zeroName(T* pDst, int len) { return zero(pDst, len); }
VECTOR(zelsCopy_8u, zelsMove_8u, zelsSet_8u, zelsZero_8u, Zel8u)
VECTOR(zelsCopy_16s, zelsMove_16s, zelsSet_16s, zelsZero_16s, Zel16s)
VECTOR(zelsCopy_16sc, zelsMove_16sc, zelsSet_16sc, zelsZero_16sc, Zel16sc)
VECTOR(zelsCopy_32s, zelsMove_32s, zelsSet_32s, zelsZero_32s, Zel32s)
VECTOR(zelsCopy_32f, zelsMove_32f, zelsSet_32f, zelsZero_32f, Zel32f)
VECTOR(zelsCopy_32sc, zelsMove_32sc, zelsSet_32sc, zelsZero_32sc, Zel32sc)
VECTOR(zelsCopy_32fc, zelsMove_32fc, zelsSet_32fc, zelsZero_32fc, Zel32fc)
VECTOR(zelsCopy_64s, zelsMove_64s, zelsSet_64s, zelsZero_64s, Zel64s)
VECTOR(zelsCopy_64f, zelsMove_64f, zelsSet_64f, zelsZero_64f, Zel64f)
VECTOR(zelsCopy_64sc, zelsMove_64sc, zelsSet_64sc, zelsZero_64sc, Zel64sc)
VECTOR(zelsCopy_64fc, zelsMove_64fc, zelsSet_64fc, zelsZero_64fc, Zel64fc)

} // namespace zel
