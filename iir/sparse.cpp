// IIR filters with a few taps at far positions.
#include <algorithm>

#include "frame/forms.h"
#include "frame/record.h"
#include "zelsp.h"

namespace zel {
namespace {

constexpr size_t sparseAlign = 16;

// The numerator or the feedback: a weighted sum of past inputs or outputs.
struct Side {
    Offset taps;  // the one with the largest position first
    Offset lags;  // for each tap: `order` less its position
    Offset line;  // room for 2 * order values
    Zel32s count; // of taps
    Zel32s order; // the largest position
    Zel32s start; // the last `order` values stand in the line from here on, so that few short calls have to move them
};

struct SparseRecord {
    Side numerator, feedback;
};
static_assert(sizeof(SparseRecord) == 48, "the reported size counts on this header");

int64_t sparseSize(int64_t numTaps, int64_t numFeedback, int64_t order, int64_t feedbackOrder)
{
    const auto padded = [](int64_t bytes) { return alignedSize(bytes, sparseAlign); };
    return 2 * padded(4 * numTaps) + 2 * padded(4 * numFeedback) + padded(8 * (order + feedbackOrder) + 8) + 64;
}

bool increasing(const Zel32s* positions, int count, int least)
{
    for (int k = 1; k < count; ++k)
        if (load(positions + k) <= load(positions + k - 1)) return false;
    return load(positions) >= least;
}

// `past` has the newest value first, or is null.
Side makeSide(SparseRecord* record, Layout& layout, const float* taps, const Zel32s* positions, int count,
              const float* past)
{
    const int order = load(positions + count - 1);
    const Side side = {
        layout.add<float>(count), layout.add<Zel32s>(count), layout.add<float>(2 * order), count, order, 0};
    for (int k = 0; k < count; ++k) {
        areaAt<float>(record, side.taps)[k] = load(taps + count - 1 - k);
        areaAt<Zel32s>(record, side.lags)[k] = order - load(positions + count - 1 - k);
    }
    for (int i = 0; i < order; ++i) areaAt<float>(record, side.line)[i] = past ? load(past + order - 1 - i) : 0;
    return side;
}

// sums[i] = the terms taps[k] * values[i + lags[k]], added in turn to 0 or, for the feedback, to what is there. Does
// `width` pieces of type V at a time, from `i` on, and tells how far it came.
template <bool feedback, int width, class V>
int addTerms(const float* taps, const Zel32s* lags, int count, const float* values, float* sums, int i, int n)
{
    constexpr int step = sizeof(V) / sizeof(float);
    for (; n - i >= width * step; i += width * step) {
        V sum[width];
        for (int j = 0; j < width; ++j) sum[j] = feedback ? loadAs<V>(sums + i + j * step) : V{};
        for (int k = 0; k < count; ++k)
            for (int j = 0; j < width; ++j) sum[j] += loadAs<V>(values + i + lags[k] + j * step) * taps[k];
        for (int j = 0; j < width; ++j) memcpy(sums + i + j * step, &sum[j], sizeof(V));
    }
    return i;
}

// Adds one side's terms to dst. `signal` holds the inputs, or is dst for the feedback.
template <bool feedback>
void filterSide(SparseRecord* record, Side& side, const float* signal, float* dst, int len)
{
    const float* taps = areaAt<float>(record, side.taps);
    const Zel32s* lags = areaAt<Zel32s>(record, side.lags);
    const int count = side.count, order = side.order;
    // Outputs that are computed together mustn't depend on each other.
    const int independent = feedback ? order - lags[count - 1] : INT32_MAX;
    const auto add = [=](const float* values, float* sums, int n) {
        int i = 0;
        if (independent >= 16) i = addTerms<feedback, 4, Float4>(taps, lags, count, values, sums, i, n);
        if (independent >= 4) i = addTerms<feedback, 1, Float4>(taps, lags, count, values, sums, i, n);
        addTerms<feedback, 1, float>(taps, lags, count, values, sums, i, n);
    };
    const auto bytes = [](int n) { return size_t(n) * sizeof(float); };

    // The first outputs need values from before the call: the signal is appended to those.
    const int head = std::min(len, order);
    float* line = areaAt<float>(record, side.line);
    if (side.start + head > order) {
        moveBytes(line + side.start, line, bytes(order));
        side.start = 0;
    }
    float *past = line + side.start, *appended = past + order;
    copyBytes(signal, appended, bytes(head));
    add(past, feedback ? appended : dst, head);
    if (feedback) copyBytes(appended, dst, bytes(head));
    side.start += head;
    if (len == head) return;

    add(signal, dst + head, len - head);
    copyBytes(signal + len - order, line, bytes(order));
    side.start = 0;
}

} // namespace

ZelStatus zelsIIRSparseGetStateSize_32f(int numTaps, int numFeedback, int order, int feedbackOrder, int* pSize)
{
    if (!pSize) return zelErrNullPtr;
    if (numTaps < 1 || numFeedback < 0) return zelErrIirOrder;
    const int64_t size = sparseSize(numTaps, numFeedback, order, feedbackOrder);
    if (order < 0 || feedbackOrder < 0 || !fitsInt(size)) return zelErrSparsePos;
    store(pSize, int(size));
    return zelOk;
}

ZelStatus zelsIIRSparseInit_32f(ZelsIIRSparseState_32f** ppState, const Zel32f* pTaps, const Zel32s* pPositions,
                                int numTaps, int numFeedback, const Zel32f* pDlyLine, Zel8u* pBuf)
{
    if (!ppState || !pTaps || !pPositions || !pBuf) return zelErrNullPtr;
    if (numTaps < 1 || numFeedback < 1) return zelErrIirOrder;
    if (!fitsInt(sparseSize(numTaps, numFeedback, 0, 0))) return zelErrSparsePos;
    const Zel32s* feedbackPositions = pPositions + numTaps;
    if (!increasing(pPositions, numTaps, 0) || !increasing(feedbackPositions, numFeedback, 1)) return zelErrSparsePos;
    const int order = load(feedbackPositions - 1), feedbackOrder = load(feedbackPositions + numFeedback - 1);
    if (!fitsInt(sparseSize(numTaps, numFeedback, order, feedbackOrder))) return zelErrSparsePos;

    auto* record = reinterpret_cast<SparseRecord*>(alignUp(pBuf, sparseAlign));
    Layout layout(sizeof(SparseRecord), sizeof(float));
    record->numerator = makeSide(record, layout, pTaps, pPositions, numTaps, pDlyLine);
    record->feedback = makeSide(record, layout, pTaps + numTaps, feedbackPositions, numFeedback,
                                pDlyLine ? pDlyLine + order : nullptr);
    store(ppState, reinterpret_cast<ZelsIIRSparseState_32f*>(record));
    return zelOk;
}

ZelStatus zelsIIRSparse_32f(const Zel32f* pSrc, Zel32f* pDst, int len, ZelsIIRSparseState_32f* pState)
{
    if (ZelStatus status = check(len, pState, pSrc, pDst)) return status;
    auto* record = reinterpret_cast<SparseRecord*>(pState);
    filterSide<false>(record, record->numerator, pSrc, pDst, len);
    filterSide<true>(record, record->feedback, pDst, pDst, len);
    return zelOk;
}

} // namespace zel
