// What the specs of the transforms (FFT, DFT, DCT) share.
#pragma once

#include "frame/record.h"

namespace zel {

// Bytes for the record, for the buffer that Init needs, and without slack for a transform's work. Callers may have
// these numbers built in: they stay, also where less would do.
struct SpecSizes {
    int64_t spec, init, work;

    ZelStatus report(int* pSpecSize, int* pInitSize, int* pBufSize) const
    {
        store(pSpecSize, int(spec));
        store(pInitSize, int(init));
        store(pBufSize, int(withSlack(work)));
        return zelOk;
    }
};

// GetBufSize. The record tells the size, with slack, by bufSize().
template <class Record>
ZelStatus specBufSize(const Record* record, Zel32s kindId, int* pBufSize)
{
    if (!pBufSize) return zelErrNullPtr;
    if (const ZelStatus status = checkRecord(record, kindId)) return status;
    store(pBufSize, record->bufSize());
    return zelOk;
}

// Free. A record in the caller's memory is of no kind afterwards.
template <class Record>
ZelStatus freeSpec(Record* record, Zel32s kindId)
{
    if (const ZelStatus status = checkRecord(record, kindId)) return status;
    record->kindId = 0;
    releaseRecord(record);
    return zelOk;
}

// How a floating-point FFT is sized and made inside another record or a buffer.
struct FftMaker {
    // Bytes as zelsFFTGetSize reports them, for memory at any address.
    struct Sizes {
        ZelStatus status; // zelErrFftOrder where there is no transform so long; the sizes are 0 then
        int record, init, work;
    };
    Sizes (*sizes)(int order);

    // As zelsFFTInit. The FftRecord stands at alignUp(memory).
    ZelStatus (*init)(int order, int flag, ZelHint hint, Zel8u* memory, Zel8u* initBuffer);
};

// For real or complex data with parts of 4 or 8 bytes, in a code variant. A complex record serves both layouts.
const FftMaker& fftMaker(size_t partBytes, bool real, int variant);

} // namespace zel
