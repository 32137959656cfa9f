// The life cycle of a generator's state. A state stands at any address that the caller likes, so a call copies the
// generator out of it, and back when it is done.
#pragma once

#include "frame/forms.h"
#include "frame/record.h"

namespace zel::gen {

// A Generator has a function fill(dst, n) that goes on where it stopped. `size` is what callers are told.
template <class Generator, Zel32s kindId, int size>
class State {
public:
    static ZelStatus getSize(int* pSize)
    {
        if (!pSize) return zelErrNullPtr;
        store(pSize, size);
        return zelOk;
    }

    static ZelStatus init(void* pState, const Generator& generator, bool owned = false)
    {
        if (!pState) return zelErrNullPtr;
        const Record record = {kindId, owned, generator};
        memcpy(pState, &record, sizeof record);
        return zelOk;
    }

    template <class Handle>
    static ZelStatus initAlloc(Handle** ppState, const Generator& generator)
    {
        if (!ppState) return zelErrNullPtr;
        void* block = allocateBytes(size);
        if (!block) return zelErrMemAlloc;
        store(ppState, static_cast<Handle*>(block));
        return init(block, generator, true);
    }

    static ZelStatus release(void* pState)
    {
        if (!pState) return zelErrNullPtr;
        if (kindOf(pState) != kindId) return zelErrKindMismatch;
        if (loadAs<Record>(pState).owned) zelsFree(pState);
        return zelOk;
    }

    template <class T>
    static ZelStatus generate(T* pDst, int len, void* pState)
    {
        if (ZelStatus status = check(len, pDst, pState)) return status;
        if (kindOf(pState) != kindId) return zelErrKindMismatch;
        Record record = loadAs<Record>(pState);
        record.generator.fill(pDst, size_t(len));
        memcpy(pState, &record, sizeof record);
        return zelOk;
    }

private:
    struct Record {
        Zel32s kind;
        Zel32u owned;
        Generator generator;
    };
    static_assert(sizeof(Record) <= size);
};

} // namespace zel::gen
