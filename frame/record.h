// What the records of transforms, filters and generators share. A record is a header, whose first word `kindId` tells
// its kind, and areas behind it in the same memory. Distances stand in place of pointers, so a record takes the same
// bytes on every target, and the sizes that callers are told hold exactly.
#pragma once

#include <type_traits>

#include "simd/access.h"
#include "zelsp/memory.h"

namespace zel {

// ---- sizes and places ----

// What the allocator promises, and where the records of transforms, their tables and work buffers start.
constexpr size_t blockAlign = 64;

// The next multiple of `align`, a power of two.
template <class I>
constexpr I alignedSize(I bytes, size_t align = blockAlign)
{
    return (bytes + I(align - 1)) & ~I(align - 1);
}
template <class P>
inline P* alignUp(P* p, size_t align = blockAlign)
{
    return reinterpret_cast<P*>(alignedSize(reinterpret_cast<uintptr_t>(p), align));
}

// What a caller must provide so that `bytes` fit behind the next boundary, wherever the memory starts.
constexpr int64_t withSlack(int64_t bytes) { return bytes > 0 ? bytes + int64_t(blockAlign) : 0; }

// Sizes are counted in 64 bits; callers and the allocator take them as int.
template <class... I>
constexpr bool fitsInt(I... sizes)
{
    return ((int64_t(sizes) <= INT32_MAX) && ...);
}

// Distance in bytes from a record's first byte.
using Offset = uint32_t;

// The area at that distance; constant if the record is.
template <class U, class Record>
inline auto areaAt(Record* record, Offset offset)
{
    using Area = std::conditional_t<std::is_const_v<Record>, const U, U>;
    using Byte = std::conditional_t<std::is_const_v<Record>, const char, char>;
    return reinterpret_cast<Area*>(reinterpret_cast<Byte*>(record) + offset);
}
inline Offset offsetOf(const void* record, const void* area)
{
    return Offset(static_cast<const char*>(area) - static_cast<const char*>(record));
}

// Areas one behind the other, each taking a multiple of `align`. The offsets are good if the size fits an int.
struct Layout {
    int64_t size;
    size_t align;

    explicit constexpr Layout(int64_t header, size_t align = blockAlign)
        : size(alignedSize(header, align)), align(align)
    {
    }

    template <class U>
    constexpr Offset add(int64_t count)
    {
        const Offset offset = Offset(size);
        size += alignedSize(count * int64_t(sizeof(U)), align);
        return offset;
    }
};

// ---- calls ----

// What a caller hands in as a record may be anything, at any address, until this word is known.
inline Zel32s kindOf(const void* record) { return loadAs<Zel32s>(record); }

// The kind that spells two letters and a number of two digits, such as "FI01", from its highest byte down.
constexpr Zel32s spelledKind(const char (&letters)[3], int number)
{
    return letters[0] << 24 | letters[1] << 16 | ('0' + number / 10) << 8 | ('0' + number % 10);
}

// What most calls on a record ask first, in this order.
template <class Record, class... P>
inline ZelStatus checkRecord(const Record* record, Zel32s kindId, const P*... arrays)
{
    if (!record) return zelErrNullPtr;
    if (load(&record->kindId) != kindId) return zelErrKindMismatch;
    return (!arrays || ...) ? zelErrNullPtr : zelOk;
}

// A block of at least one byte; null also for a size that no block has.
inline Zel8u* allocateBytes(int64_t size) { return fitsInt(size) ? zelsMalloc_8u(int(size)) : nullptr; }

// The work buffer of one call, aligned: the caller's, or one of its own where the caller gave none.
class WorkBuffer {
public:
    Zel8u* data = nullptr; // null also where none is needed
    bool failed = false;

    explicit WorkBuffer(int64_t size) : WorkBuffer(nullptr, size) {}
    WorkBuffer(Zel8u* pBuffer, int64_t size)
    {
        if (size <= 0) return;
        data = pBuffer ? alignUp(pBuffer) : (own = allocateBytes(size));
        failed = !data;
    }
    ~WorkBuffer()
    {
        if (own) zelsFree(own);
    }
    WorkBuffer(const WorkBuffer&) = delete;
    WorkBuffer& operator=(const WorkBuffer&) = delete;

private:
    Zel8u* own = nullptr;
};

// ---- records in the library's memory ----
//
// Their header has a word `owned`: 0 in the caller's memory, else 1 more than the distance back to the block.

// InitAlloc, behind its checks and the size query: one block, and init(&handle, block, initBuffer), which makes a
// Record in it and gives a status. The init buffer lives for that call. A failure leaves *ppHandle as it was.
template <class Record, class Handle, class Init>
ZelStatus allocateRecord(Handle** ppHandle, int64_t size, int64_t initSize, Init init)
{
    Zel8u* block = allocateBytes(size);
    if (!block) return zelErrMemAlloc;
    const WorkBuffer initBuffer(initSize);
    Handle* handle = nullptr;
    if (const ZelStatus status = initBuffer.failed ? zelErrMemAlloc : init(&handle, block, initBuffer.data)) {
        zelsFree(block);
        return status;
    }
    reinterpret_cast<Record*>(handle)->owned = 1 + offsetOf(block, handle);
    store(ppHandle, handle);
    return zelOk;
}

// Free, behind its checks.
template <class Record>
void releaseRecord(Record* record)
{
    if (const auto owned = load(&record->owned)) zelsFree(reinterpret_cast<Zel8u*>(record) - (owned - 1));
}

} // namespace zel
