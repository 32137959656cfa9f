// Multi-rate blocks without a state: the caller has the taps and the history, newest first.
#include "fir/line.h"
#include "fir/orders.h"
#include "fir/polyphase.h"
#include "frame/forms.h"
#include "zelsp/fir.h"

namespace zel {
namespace {

using namespace fir;

// The taps that the outputs of one phase meet, from that of the newest sample back.
template <class Tap>
struct Row {
    const Tap* taps;
    // `step` is the upsampling factor. filterRow uses it as the distance between outputs too,
    // since the outputs of one phase lie as far apart as its taps.
    size_t first, step, length;

    Tap operator()(size_t k) const { return load(taps + (first + k * step)); }
};

// n outputs of one phase. x is the oldest sample of the first one.
template <class Order, class Tap, class Data>
__attribute__((noinline)) void filterRow(Row<Tap> row, const Data* x, size_t down, Data* dst, size_t n, Output out)
{
    using Sum = SumIn<Order, Tap>;
    // Term k pairs tap k of the row, counted from the newest sample, with sample last - k, counted
    // from the oldest. The integer kernel takes its samples oldest first, so there the taps are
    // turned round instead.
    const auto backward = [last = row.length - 1](size_t k) { return last - k; };
    produce<Sum>(dst, row.step, n, out, [&](size_t at, Sum* sums, size_t m) {
        if constexpr (isFloat<Tap>)
            manySums<Order, false>(row.length, row, backward, x + at * down, down, sums, m);
        else
            wrappingSums(
                row.length, [=](size_t k) { return row(backward(k)); }, x + at * down, down, sums, m);
    });
}

// The terms are added from the newest sample back: in the order Early for the outputs that lie so near the start of
// the call that they may reach the history, in the order Late for the others.
template <class Early, class Late, class Tap, class Data>
void filter(const Data* src, Data* dst, size_t n, const Tap* taps, int tapsLen, Rates r, const Data* history,
            Output out)
{
    // An output meets one tap in `up`, so ceil(tapsLen / up) samples of history are enough: 16 for
    // 32 taps and up = 2.
    const size_t up = r.up, down = r.down, historyLen = ceilDiv(tapsLen, r.up);
    const int64_t earlyEnd = std::max(r.up, tapsLen), iterationLen = int64_t(r.up) * r.down; // on the fine grid
    // For 32 taps, up = 2 and down = 3, early outputs lie before place 32 and an iteration covers
    // 6 places, so the head is ceil(32 / 6) = 6 iterations. No later iteration has an early
    // output.
    const size_t head = std::min(n, size_t(ceilDiv(earlyEnd, iterationLen))); // iterations with early outputs

    // Early outputs meet no more new samples than there are old ones. With both in one line they can go through the
    // kernels. Where there are too few terms for that to pay, or too many for the stack, the head goes term by term.
    alignas(16) Data line[stackSamples<Data>];
    // In that example 6 * 16 = 96 terms are enough for the kernels, provided that 32 samples fit
    // the line. With 20 taps the head has 4 iterations of 10 terms, and 40 is too few.
    const bool inLine = head >= 4 && 2 * historyLen <= std::size(line) && head * historyLen >= 64;
    if (inLine) {
        // The history is turned to oldest first, so that the new samples can follow it directly. A
        // short call may have fewer new samples than the line has room for, hence the minimum.
        copyReversed(history, line, historyLen);
        copyBytes(src, line + historyLen, std::min(historyLen, n * down) * sizeof(Data));
    }
    const Polyphase phases = Polyphase::withHistory(tapsLen, r);
    const auto rowOf = [=](Window w) {
        // `phase` counts back from the last tap, while a row starts at the tap of the newest
        // sample. For 7 taps, up = 3, phase 1 and length 2, the row starts at 7 - 1 - 1 - 3 = 2
        // and consists of taps 2 and 5.
        return Row<Tap>{taps, tapsLen - 1 - w.phase - (w.length - 1) * up, up, w.length};
    };
    const auto isEarly = [=](Window w, size_t i) {
        // The place of an output on the fine grid. The 64-bit product matters for long blocks,
        // where it may pass the range of an int.
        return int64_t(i * up + w.output) * r.down + r.downPhase < earlyEnd;
    };

    // Iterations before `singly` go term by term and the rest through the kernels. If the head is
    // in the line, the first loop gets 0 iterations and the second does them all.
    const size_t singly = inLine ? 0 : head;
    phases.forEach(singly, [&](Window w, size_t first, size_t count) {
        for (size_t i = first; i < first + count; ++i) {
            // Window starts count in an imagined line of the history, oldest first, followed by
            // the input. With a history of 4, place 3 is history[0], the newest old sample, and
            // place 4 is src[0].
            const auto sample = [=, newest = w.start + i * down + w.length - 1](size_t k) {
                const size_t at = newest - k;
                return load(at < historyLen ? history + (historyLen - 1 - at) : src + (at - historyLen));
            };
            // Not every output of the head is early, so each is tested. Where both orders are the
            // same type the test is skipped, as its answer would make no difference.
            const auto sum = std::is_same_v<Early, Late> || isEarly(w, i) ? oneSum<Early>(w.length, rowOf(w), sample)
                                                                          : oneSum<Late>(w.length, rowOf(w), sample);
            store(dst + i * up + w.output, narrowed<Data>(sum, out));
        }
    });
    // This loop counts from 0 again, so `singly` is added to get the true iteration.
    phases.forEach(n - singly, [&](Window w, size_t at, size_t count) {
        const size_t first = singly + at, end = first + count;
        // Iterations before head - 1 have early outputs in every phase, so the last one of the
        // head alone needs a test. With 32 taps, up = 2, down = 3 and downPhase 0, iteration 5 has
        // outputs at places 30 and 33: the first phase turns late at iteration 6, the second at 5.
        // Where the head went term by term, the clamp gives `first` and the whole range is late.
        const size_t late = std::clamp(head - !isEarly(w, head - 1), first, end);
        if (first < late)
            filterRow<Early>(rowOf(w), line + (w.start + first * down), down, dst + first * up + w.output, late - first,
                             out);
        // A late window lies wholly in the new samples, so its start is at least historyLen and
        // the unsigned difference can't wrap. It is read from the input itself, without a copy.
        if (late < end)
            filterRow<Late>(rowOf(w), src + (w.start + late * down - historyLen), down, dst + late * up + w.output,
                            end - late, out);
    });
}

// Checks the arguments, filters, and only then updates the history, since the filter still reads
// the old one. The shape is checked before the history pointer, so a bad shape is reported even if
// that pointer is null.
template <class Early, class Late, class Tap, class Data>
ZelStatus direct(const Data* pSrc, Data* pDst, int numIters, const Tap* pTaps, int tapsLen, Rates r, Data* pDlyLine,
                 int scaleFactor = 0)
{
    if (ZelStatus status = check(numIters, pSrc, pDst)) return status;
    if (!pTaps) return zelErrNullPtr;
    if (ZelStatus status = checkShape(tapsLen, r)) return status;
    if (!pDlyLine) return zelErrNullPtr;

    // The history has no room for new samples, so in place the input needs some of its own.
    const int64_t inputs = int64_t(numIters) * r.down;
    if (pSrc == pDst && !fitsInt(inputs)) return zelErrMemAlloc;
    // In place, an output could overwrite input that a later window still needs, the more so when
    // up exceeds down and the outputs outnumber the inputs. With separate arrays the size is 0 and
    // the input is read where it lies.
    const WorkBuffer copy(pSrc == pDst ? inputs * int64_t(sizeof(Data)) : 0);
    if (copy.failed) return zelErrMemAlloc;
    if (copy.data) {
        copyBytes(pSrc, copy.data, size_t(inputs) * sizeof(Data));
        // From here on pSrc means the copy. The history update at the end relies on this too,
        // because the caller's array holds outputs by then.
        pSrc = reinterpret_cast<const Data*>(copy.data);
    }
    filter<Early, Late>(pSrc, pDst, numIters, pTaps, tapsLen, r, pDlyLine, {statelessFinish<Tap, Data>, scaleFactor});

    const size_t historyLen = ceilDiv(tapsLen, r.up), fresh = size_t(std::min<int64_t>(inputs, historyLen));
    // The old samples move towards the end before the new ones take the front. With a history of 5
    // and 3 inputs, entries 0 and 1 move to 3 and 4, and the inputs fill 0 to 2 with the last one
    // first. If there are at least 5 inputs, nothing old is kept.
    memmove(pDlyLine + fresh, pDlyLine, (historyLen - fresh) * sizeof(Data));
    copyReversed(pSrc + (size_t(inputs) - fresh), pDlyLine, fresh);
    return zelOk;
}

} // namespace

// clang-format off
#define DIRECT(name, inPlace, Tap, Data, Early, Late)                                                                  \
    ZelStatus name(const Data* pSrc, Data* pDst, int n, const Tap* pTaps, int tapsLen, int up, int upPhase, int down,  \
                   int downPhase, Data* pDlyLine)                                                                      \
    { return direct<Early, Late>(pSrc, pDst, n, pTaps, tapsLen, {up, upPhase, down, downPhase}, pDlyLine); }           \
    ZelStatus inPlace(Data* pSrcDst, int n, const Tap* pTaps, int tapsLen, int up, int upPhase, int down,              \
                      int downPhase, Data* pDlyLine)                                                                   \
    { return name(pSrcDst, pSrcDst, n, pTaps, tapsLen, up, upPhase, down, downPhase, pDlyLine); }
// One order serves for early and late outputs alike here, so `filter` never has to tell them apart
// for a single sum.
#define DIRECT_SCALED(name, inPlace, Tap, Data, Order)                                                                 \
    ZelStatus name(const Data* pSrc, Data* pDst, int n, const Tap* pTaps, int tapsLen, int up, int upPhase, int down,  \
                   int downPhase, Data* pDlyLine, int scaleFactor)                                                     \
    {                                                                                                                  \
        const Rates rates{up, upPhase, down, downPhase};                                                               \
        return direct<Order, Order>(pSrc, pDst, n, pTaps, tapsLen, rates, pDlyLine, scaleFactor);                      \
    }                                                                                                                  \
    ZelStatus inPlace(Data* pSrcDst, int n, const Tap* pTaps, int tapsLen, int up, int upPhase, int down,              \
                      int downPhase, Data* pDlyLine, int scaleFactor)                                                  \
    { return name(pSrcDst, pSrcDst, n, pTaps, tapsLen, up, upPhase, down, downPhase, pDlyLine, scaleFactor); }
// Integer sums wrap and don't depend on the order of their terms. The factor of the taps is merged
// with that of the output before the call.
#define DIRECT_FACTOR(name, inPlace, Tap, Data)                                                                        \
    ZelStatus name(const Data* pSrc, Data* pDst, int n, const Tap* pTaps, int tapsLen, int tapsFactor, int up,         \
                   int upPhase, int down, int downPhase, Data* pDlyLine, int scaleFactor)                              \
    {                                                                                                                  \
        return direct<Wrapping, Wrapping>(pSrc, pDst, n, pTaps, tapsLen, {up, upPhase, down, downPhase}, pDlyLine,     \
                                          netScaleFactor(scaleFactor, tapsFactor));                                    \
    }                                                                                                                  \
    ZelStatus inPlace(Data* pSrcDst, int n, const Tap* pTaps, int tapsLen, int tapsFactor, int up, int upPhase,        \
                      int down, int downPhase, Data* pDlyLine, int scaleFactor)                                        \
    {                                                                                                                  \
        return name(pSrcDst, pSrcDst, n, pTaps, tapsLen, tapsFactor, up, upPhase, down, downPhase, pDlyLine,           \
                    scaleFactor);                                                                                      \
    }
// Where the last two arguments differ, as for _64f, the rounding of an output depends on how near
// the start of the call it lies. Cutting a signal into other blocks may then change its last bits.
DIRECT(zelsFIRMR_Direct_32f, zelsFIRMR_Direct_32f_I, Zel32f, Zel32f, TwoSums<true>, TwoSums<true>)
DIRECT(zelsFIRMR_Direct_32fc, zelsFIRMR_Direct_32fc_I, Zel32fc, Zel32fc, InTurn<true>, InTurn<true>)
DIRECT(zelsFIRMR_Direct_64f, zelsFIRMR_Direct_64f_I, Zel64f, Zel64f, InEights<3>, InEights<8>)
DIRECT(zelsFIRMR_Direct_64fc, zelsFIRMR_Direct_64fc_I, Zel64fc, Zel64fc, PartByPart<>, PartByPart<true>)
DIRECT_SCALED(zelsFIRMR32f_Direct_16s_Sfs, zelsFIRMR32f_Direct_16s_ISfs, Zel32f, Zel16s, TwoSums<>)
DIRECT_SCALED(zelsFIRMR32fc_Direct_16sc_Sfs, zelsFIRMR32fc_Direct_16sc_ISfs, Zel32fc, Zel16sc, PartByPart<>)
DIRECT_SCALED(zelsFIRMR64f_Direct_16s_Sfs, zelsFIRMR64f_Direct_16s_ISfs, Zel64f, Zel16s, TwoSums<>)
DIRECT_SCALED(zelsFIRMR64fc_Direct_16sc_Sfs, zelsFIRMR64fc_Direct_16sc_ISfs, Zel64fc, Zel16sc, PartByPart<>)
DIRECT_SCALED(zelsFIRMR64f_Direct_32s_Sfs, zelsFIRMR64f_Direct_32s_ISfs, Zel64f, Zel32s, TwoSums<>)
DIRECT_SCALED(zelsFIRMR64fc_Direct_32sc_Sfs, zelsFIRMR64fc_Direct_32sc_ISfs, Zel64fc, Zel32sc, PartByPart<>)
DIRECT(zelsFIRMR64f_Direct_32f, zelsFIRMR64f_Direct_32f_I, Zel64f, Zel32f, TwoSums<>, TwoSums<>)
DIRECT(zelsFIRMR64fc_Direct_32fc, zelsFIRMR64fc_Direct_32fc_I, Zel64fc, Zel32fc, PartByPart<>, PartByPart<true>)
DIRECT_FACTOR(zelsFIRMR32s_Direct_16s_Sfs, zelsFIRMR32s_Direct_16s_ISfs, Zel32s, Zel16s)
DIRECT_FACTOR(zelsFIRMR32sc_Direct_16sc_Sfs, zelsFIRMR32sc_Direct_16sc_ISfs, Zel32sc, Zel16sc)
// clang-format on

} // namespace zel
