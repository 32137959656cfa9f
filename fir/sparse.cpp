// The filter that has a few taps spread over a long span, and spends work only on those.
#include <new>

#include "fir/line.h"
#include "fir/orders.h"
#include "frame/forms.h"
#include "zelsp/fir.h"

namespace zel {
namespace {

using namespace fir;

// The taps run from the oldest sample to the newest; a lag is the distance of a tap from the oldest one.
struct SparseRecord {
    Offset taps, lags, dlyLine;
    Zel32s unused0;
    Zel32s tapsLen;
    Zel32s order; // the last position, and the length of the history
    Zel32s unused1[2];
};

// The room behind the history: as much again, and a little more.
constexpr int64_t roomOf(int64_t tapsLen, int64_t order) { return order + 4 * tapsLen; }

Layout layOut(SparseRecord& rec)
{
    Layout layout(sizeof rec, 16);
    rec.taps = layout.add<Zel32f>(rec.tapsLen);
    rec.lags = layout.add<Zel32s>(rec.tapsLen);
    rec.dlyLine = layout.add<Zel32f>(rec.order + roomOf(rec.tapsLen, rec.order));
    return layout;
}

constexpr int alignSlack = 16;

} // namespace

ZelStatus zelsFIRSparseGetStateSize_32f(int nzTapsLen, int order, int* pSize)
{
    if (!pSize) return zelErrNullPtr;
    if (nzTapsLen < 1 || order < 1) return zelErrTapsLen;
    SparseRecord rec{};
    rec.tapsLen = nzTapsLen, rec.order = order;
    const int64_t size = layOut(rec).size + alignSlack;
    if (!fitsInt(size)) return zelErrSize;
    store(pSize, int(size));
    return zelOk;
}

ZelStatus zelsFIRSparseInit_32f(ZelsFIRSparseState_32f** ppState, const Zel32f* pNZTaps, const Zel32s* pNZTapPos,
                                int nzTapsLen, const Zel32f* pDlyLine, Zel8u* pBuffer)
{
    if (!ppState || !pNZTaps || !pNZTapPos || !pBuffer) return zelErrNullPtr;
    if (nzTapsLen < 1) return zelErrTapsLen;
    SparseRecord header{};
    header.tapsLen = nzTapsLen, header.order = -1;
    for (int i = 0; i < nzTapsLen; ++i) {
        if (load(pNZTapPos + i) <= header.order) return zelErrSparsePos;
        header.order = load(pNZTapPos + i);
    }
    if (!fitsInt(layOut(header).size + alignSlack)) return zelErrMemAlloc;

    auto* rec = new (alignUp(pBuffer, 16)) SparseRecord(header);
    copyReversed(pNZTaps, areaAt<Zel32f>(rec, rec->taps), nzTapsLen);
    Zel32s* lags = areaAt<Zel32s>(rec, rec->lags);
    for (int i = 0; i < nzTapsLen; ++i) lags[i] = rec->order - load(pNZTapPos + (nzTapsLen - 1 - i));
    copyReversed(pDlyLine, areaAt<Zel32f>(rec, rec->dlyLine), rec->order);
    store(ppState, reinterpret_cast<ZelsFIRSparseState_32f*>(rec));
    return zelOk;
}

ZelStatus zelsFIRSparse_32f(const Zel32f* pSrc, Zel32f* pDst, int len, ZelsFIRSparseState_32f* pState)
{
    if (ZelStatus status = check(len, pState, pSrc, pDst)) return status;
    auto* rec = reinterpret_cast<SparseRecord*>(pState);
    const auto tap = [taps = areaAt<Zel32f>(rec, rec->taps)](size_t k) { return taps[k]; };
    const auto lag = [lags = areaAt<Zel32s>(rec, rec->lags)](size_t k) { return lags[k]; };
    const Line<Zel32f> line{areaAt<Zel32f>(rec, rec->dlyLine), size_t(rec->order),
                            size_t(roomOf(rec->tapsLen, rec->order))};
    feed(line, pSrc, pSrc == pDst, len, 1, slideGranule, [&](const Zel32f* x, size_t first, size_t count) {
        manySums<InTurn<>, true>(rec->tapsLen, tap, lag, x, 1, pDst + first, count);
    });
    return zelOk;
}

} // namespace zel
