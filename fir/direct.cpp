// Single-rate blocks without a state: the caller has the taps and the history.
#include "fir/line.h"
#include "fir/orders.h"
#include "frame/forms.h"
#include "zelsp/fir.h"

namespace zel {
namespace {

using namespace fir;

// The line's history is as long as the taps.
template <class Order, class Tap, class Data>
void filterLine(Line<Data> line, const Data* src, Data* dst, size_t n, const Tap* taps, Output out)
{
    using Sum = SumIn<Order, Tap>;
    // Tap `last - k` meets sample k of a window counted from its oldest sample. The terms
    // therefore run from the oldest sample to the newest, and taps[0] weighs the newest.
    const size_t tapsLen = line.history;
    const auto tap = [last = taps + tapsLen - 1](size_t k) { return load(last - k); };
    feed(line, src, src == dst, n, 1, slideGranule, [&](const Data* x, size_t first, size_t count) {
        // `first` is where this piece of the block starts in the output, and `at` counts within
        // the piece. The history is one sample longer than a window needs, hence the 1 in x + 1 +
        // at: with 3 taps, output 0 of a piece reads x[1], x[2] and x[3].
        produce<Sum>(dst + first, 1, count, out, [&](size_t at, Sum* sums, size_t m) {
            // Float sums round, so the kernel is told the order of the terms. Integer sums wrap,
            // and those come out the same in any order.
            if constexpr (isFloat<Tap>)
                manySums<Order, true>(
                    tapsLen, tap, [](size_t k) { return k; }, x + 1 + at, 1, sums, m);
            else
                wrappingSums(tapsLen, tap, x + 1 + at, 1, sums, m);
        });
    });
}

// The roads that a call can take. All give the formula's results and leave a whole ring, but callers can tell them
// apart by the index, so which call takes which is fixed.
enum class Road {
    bySamples, // as if sample by sample: the index moves on by the length of the block
    shortTaps, // the index ends at tapsLen - 1
    likeState, // the index stays; long filters go through the FFT, and floats stop at the largest one
};

// Decides from the types first and from the lengths last. `inPlaceForm` says which function was
// called, not whether the pointers are equal, so the two-pointer function given the same array
// twice may still take another road than the in-place one. With mixed precision the limit on n is
// 256 divided by the parts of a tap, thus 128 for a tap of two parts.
template <class Tap, class Data>
Road roadOf(int n, int tapsLen, bool inPlaceForm)
{
    // Integer data, and _32f.
    if (!isFloat<Data> || std::is_same_v<Tap, Zel32f>) return Road::bySamples;
    // 64f_32f and 64fc_32fc: the length of the block decides.
    if (!std::is_same_v<Tap, Data>) return n >= 256 / parts<Tap> ? Road::likeState : Road::bySamples;
    // _32fc, _64f and _64fc.
    if (inPlaceForm) return Road::likeState;
    const bool fewTaps = tapsLen < (std::is_same_v<Tap, Zel64fc> ? 16 : 32);
    // A short filter needs n >= tapsLen to leave the road by samples: 10 taps and a block of 10
    // end with the index at 9, while a block of 9 moves it on by 9.
    if (fewTaps) return n >= tapsLen ? Road::shortTaps : Road::bySamples;
    // Here the comparison is strict. With 40 taps of _64f a block of 40 goes by samples and one of
    // 41 goes like a state, whereas _32fc goes like a state for every n.
    return std::is_same_v<Tap, Zel32fc> || n > tapsLen ? Road::likeState : Road::bySamples;
}

// Through a state made for the call. `history` is oldest first, and gets the newest samples.
template <class Tap, class Data, class State>
ZelStatus throughState(ZelStatus (*initAlloc)(State**, const Tap*, int, const Data*),
                       ZelStatus (*filter)(const Data*, Data*, int, State*), const Data* src, Data* dst, int n,
                       const Tap* taps, int tapsLen, Data* history)
{
    State* state;
    // A failure returns before the output or the caller's history has been touched.
    if (ZelStatus status = initAlloc(&state, taps, tapsLen, nullptr)) return status;
    auto* rec = reinterpret_cast<FloatRecord*>(state);
    // The state was made without a history, so the caller's is written straight into the record's
    // line. That line has the type of the taps: with 64f taps and 32f data the samples are widened
    // here and narrowed on the way back.
    Tap* line = areaAt<Tap>(rec, rec->dlyLine);
    for (int i = 0; i < tapsLen; ++i) line[i] = castTo<Tap>(load(history + i));
    filter(src, dst, n, state);
    // The filter has moved the line on by now. It lies inside the record, so it must be read
    // before the record is released.
    for (int i = 0; i < tapsLen; ++i) store(history + i, castTo<Data>(line[i]));
    releaseRecord(rec);
    return zelOk;
}

// Picks the pair of state functions for the types. `direct` instantiates this for float data with
// taps other than Zel32f, so testing Data is enough after the first branch: Zel32f data implies
// Zel64f taps, and the last branch is left with Zel64fc taps on Zel32fc data.
template <class Tap, class Data, class... Arguments>
ZelStatus byFft(Arguments... arguments)
{
    constexpr bool same = std::is_same_v<Tap, Data>;
    if constexpr (std::is_same_v<Tap, Zel32fc> && same)
        return throughState(zelsFIRInitAlloc_32fc, zelsFIR_32fc, arguments...);
    else if constexpr (std::is_same_v<Data, Zel64f>)
        return throughState(zelsFIRInitAlloc_64f, zelsFIR_64f, arguments...);
    else if constexpr (std::is_same_v<Data, Zel64fc>)
        return throughState(zelsFIRInitAlloc_64fc, zelsFIR_64fc, arguments...);
    else if constexpr (std::is_same_v<Data, Zel32f>)
        return throughState(zelsFIRInitAlloc64f_32f, zelsFIR64f_32f, arguments...);
    else
        return throughState(zelsFIRInitAlloc64fc_32fc, zelsFIR64fc_32fc, arguments...);
}

// Makes both halves of a ring hold the history so that it starts at `index`. The history may lie in the ring.
template <class Data>
void fillRing(Data* ring, size_t length, size_t index, const Data* history)
{
    // The upper half serves as scratch space, which is why the history goes there first, by
    // memmove as it may overlap. For length 4, index 1 and history a b c d, the upper half becomes
    // a b c d, then ring[1..3] gets a b c and ring[0] gets d. Copying d a b c up again makes the
    // four samples from ring + 1 read a b c d.
    Data* upper = ring + length;
    memmove(upper, history, length * sizeof(Data));
    memcpy(ring + index, upper, (length - index) * sizeof(Data));
    memcpy(ring, upper + (length - index), index * sizeof(Data));
    memcpy(upper, ring, length * sizeof(Data));
}

// Shared body of the functions with a ring. The ring holds 2 * tapsLen samples, its halves alike,
// so the tapsLen samples from pDlyLine + index are the history, oldest first, without wrapping
// round. Each road must leave it in that shape for the next call.
template <class Order, class Tap, class Data>
ZelStatus direct(const Data* pSrc, Data* pDst, int n, const Tap* pTaps, int tapsLen, Data* pDlyLine, int* pIndex,
                 int scaleFactor, bool inPlaceForm = false)
{
    if (ZelStatus status = check(n, pSrc, pDst)) return status;
    if (ZelStatus status = checkRing(pTaps, tapsLen, pDlyLine, pIndex)) return status;
    const Road road = roadOf<Tap, Data>(n, tapsLen, inPlaceForm);
    const size_t length = tapsLen, index = load(pIndex);
    // For 5 taps, index 3 and a block of 4, the road by samples gives (3 + 4) % 5 = 2. The
    // remainder keeps the index below tapsLen, as the next call requires.
    const size_t next = road == Road::bySamples ? (index + n) % length : road == Road::likeState ? index : length - 1;

    if constexpr (isFloat<Data> && !std::is_same_v<Tap, Zel32f>) {
        if (road == Road::likeState && tapsLen >= fftMinTaps<Tap> && n >= fftMinBlock<Tap>) {
            // The newest samples come back at pDlyLine + index, which breaks the likeness of the
            // halves until fillRing restores it. The index isn't stored, because on this road it
            // stays as it was.
            if (ZelStatus status = byFft<Tap, Data>(pSrc, pDst, n, pTaps, tapsLen, pDlyLine + index)) return status;
            fillRing(pDlyLine, length, index, pDlyLine + index);
            return zelOk;
        }
    }
    // The ring of a long filter is a line good enough.
    alignas(16) Data onStack[stackSamples<Data>];
    // A line needs room for the history and for new samples. A short filter gets at least `length`
    // places for new samples on the stack; a long one uses the ring's second half for them.
    const bool isShort = 2 * length <= stackSamples<Data>;
    const Line<Data> line{isShort ? onStack : pDlyLine, length, isShort ? stackSamples<Data> - length : length};
    // For a long filter the line is the ring itself, so source and target may overlap. This also
    // overwrites the ring's old layout, and fillRing has to lay it out anew below.
    memmove(line.samples, pDlyLine + index, length * sizeof(Data));
    const Finish finish = road == Road::likeState ? singleRateFinish<Tap, Data> : statelessFinish<Tap, Data>;
    filterLine<Order>(line, pSrc, pDst, n, pTaps, {finish, scaleFactor});
    // After the filtering the line starts with the newest `length` samples, oldest first. They are
    // laid out for `next`, so the index stored afterwards must be that same value.
    fillRing(pDlyLine, length, next, line.samples);
    store(pIndex, int(next));
    return zelOk;
}

} // namespace

// This one has no ring: its history is newest first, and the array may end with it.
ZelStatus zelsFIR_Direct_16s_Sfs(const Zel16s* pSrc, Zel16s* pDst, int numIters, const Zel16s* pTaps, int tapsLen,
                                 Zel16s* pDlyLine, int* pDlyLineIndex, int scaleFactor)
{
    if (ZelStatus status = check(numIters, pSrc, pTaps, pDlyLine, pDlyLineIndex, pDst)) return status;
    if (ZelStatus status = checkRing(pTaps, tapsLen, pDlyLine, pDlyLineIndex)) return status;
    alignas(16) Zel16s onStack[stackSamples<Zel16s>];
    // The caller's array may end with its history, so it can't serve as a line the way a ring
    // does. The line is on the stack if two histories fit there, and otherwise on the heap.
    const size_t length = tapsLen, samples = std::max(2 * length, std::size(onStack));
    // Two histories of 2-byte samples take 4 bytes per tap. The product is formed in 64 bits,
    // since 600 million taps would already exceed an int.
    const WorkBuffer onHeap(samples > std::size(onStack) ? 4 * int64_t(tapsLen) : 0);
    if (onHeap.failed) return zelErrMemAlloc;
    const Line<Zel16s> line{onHeap.data ? reinterpret_cast<Zel16s*>(onHeap.data) : onStack, length, samples - length};
    // The caller's history is newest first and the line is oldest first, so it is reversed on the
    // way in and again on the way out.
    copyReversed(pDlyLine + load(pDlyLineIndex), line.samples, length);
    filterLine<Wrapping>(line, pSrc, pDst, numIters, pTaps, {Finish::callersMode, statelessScale<Zel16s>(scaleFactor)});
    // The history goes back to the start of the array whatever the index was, and the index
    // becomes 0 to match. With 3 taps and index 2, entries 2 to 4 are read but entries 0 to 2 are
    // written.
    copyReversed(line.samples, pDlyLine, length);
    store(pDlyLineIndex, 0);
    return zelOk;
}
ZelStatus zelsFIR_Direct_16s_ISfs(Zel16s* pSrcDst, int numIters, const Zel16s* pTaps, int tapsLen, Zel16s* pDlyLine,
                                  int* pDlyLineIndex, int scaleFactor)
{
    // Passing one pointer twice is enough: filterLine compares the two and tells `feed` that input
    // and output are the same.
    return zelsFIR_Direct_16s_Sfs(pSrcDst, pSrcDst, numIters, pTaps, tapsLen, pDlyLine, pDlyLineIndex, scaleFactor);
}

// clang-format off
#define DIRECT(name, inPlace, Tap, Data, Order)                                                                        \
    ZelStatus name(const Data* pSrc, Data* pDst, int n, const Tap* pTaps, int tapsLen, Data* pDlyLine, int* pIndex)    \
    { return direct<Order>(pSrc, pDst, n, pTaps, tapsLen, pDlyLine, pIndex, 0); }                                      \
    ZelStatus inPlace(Data* pSrcDst, int n, const Tap* pTaps, int tapsLen, Data* pDlyLine, int* pIndex)                \
    { return direct<Order>(pSrcDst, pSrcDst, n, pTaps, tapsLen, pDlyLine, pIndex, 0, true); }
// The in-place form needn't pass the flag on, because the data here are integers and roadOf sends
// those by samples before it looks at the flag.
#define DIRECT_SCALED(name, inPlace, Tap, Data, Order)                                                                 \
    ZelStatus name(const Data* pSrc, Data* pDst, int n, const Tap* pTaps, int tapsLen, Data* pDlyLine, int* pIndex,    \
                   int scaleFactor)                                                                                    \
    { return direct<Order>(pSrc, pDst, n, pTaps, tapsLen, pDlyLine, pIndex, scaleFactor); }                            \
    ZelStatus inPlace(Data* pSrcDst, int n, const Tap* pTaps, int tapsLen, Data* pDlyLine, int* pIndex,                \
                      int scaleFactor)                                                                                 \
    { return name(pSrcDst, pSrcDst, n, pTaps, tapsLen, pDlyLine, pIndex, scaleFactor); }
// The taps are integers with a scale factor of their own, which is merged with that of the output,
// so one scaling at the end serves for both.
#define DIRECT_FACTOR(name, inPlace, Tap, Data)                                                                        \
    ZelStatus name(const Data* pSrc, Data* pDst, int n, const Tap* pTaps, int tapsLen, int tapsFactor, Data* pDlyLine, \
                   int* pIndex, int scaleFactor)                                                                       \
    {                                                                                                                  \
        const int net = netScaleFactor(scaleFactor, tapsFactor);                                                       \
        return direct<Wrapping>(pSrc, pDst, n, pTaps, tapsLen, pDlyLine, pIndex, net);                                 \
    }                                                                                                                  \
    ZelStatus inPlace(Data* pSrcDst, int n, const Tap* pTaps, int tapsLen, int tapsFactor, Data* pDlyLine,             \
                      int* pIndex, int scaleFactor)                                                                    \
    { return name(pSrcDst, pSrcDst, n, pTaps, tapsLen, tapsFactor, pDlyLine, pIndex, scaleFactor); }
// The order of the additions decides how a float sum is rounded, so the last argument is part of a
// function's results and not just a matter of speed.
DIRECT(zelsFIR_Direct_32f, zelsFIR_Direct_32f_I, Zel32f, Zel32f, TwoSums<true>)
DIRECT(zelsFIR_Direct_32fc, zelsFIR_Direct_32fc_I, Zel32fc, Zel32fc, JoinedLast<true>)
DIRECT(zelsFIR_Direct_64f, zelsFIR_Direct_64f_I, Zel64f, Zel64f, InTurn<>)
DIRECT(zelsFIR_Direct_64fc, zelsFIR_Direct_64fc_I, Zel64fc, Zel64fc, JoinedLast<false>)
DIRECT_SCALED(zelsFIR32f_Direct_16s_Sfs, zelsFIR32f_Direct_16s_ISfs, Zel32f, Zel16s, TwoSums<>)
DIRECT_SCALED(zelsFIR32fc_Direct_16sc_Sfs, zelsFIR32fc_Direct_16sc_ISfs, Zel32fc, Zel16sc, InTurn<>)
DIRECT_SCALED(zelsFIR64f_Direct_16s_Sfs, zelsFIR64f_Direct_16s_ISfs, Zel64f, Zel16s, TwoSums<>)
DIRECT_SCALED(zelsFIR64fc_Direct_16sc_Sfs, zelsFIR64fc_Direct_16sc_ISfs, Zel64fc, Zel16sc, InTurn<>)
DIRECT_SCALED(zelsFIR64f_Direct_32s_Sfs, zelsFIR64f_Direct_32s_ISfs, Zel64f, Zel32s, TwoSums<>)
DIRECT_SCALED(zelsFIR64fc_Direct_32sc_Sfs, zelsFIR64fc_Direct_32sc_ISfs, Zel64fc, Zel32sc, InTurn<>)
DIRECT(zelsFIR64f_Direct_32f, zelsFIR64f_Direct_32f_I, Zel64f, Zel32f, TwoSums<>)
DIRECT(zelsFIR64fc_Direct_32fc, zelsFIR64fc_Direct_32fc_I, Zel64fc, Zel32fc, InTurn<>)
DIRECT_FACTOR(zelsFIR32s_Direct_16s_Sfs, zelsFIR32s_Direct_16s_ISfs, Zel32s, Zel16s)
DIRECT_FACTOR(zelsFIR32sc_Direct_16sc_Sfs, zelsFIR32sc_Direct_16sc_ISfs, Zel32sc, Zel16sc)
// clang-format on

} // namespace zel
