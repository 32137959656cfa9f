// Blocks of samples through a state: single-rate, multi-rate, and the streams without a history.
#include "fir/kernels.h"
#include "fir/line.h"
#include "fir/polyphase.h"
#include "frame/forms.h"
#include "zelsp/fir.h"

namespace zel {
namespace {

using namespace fir;

template <class Rec>
Rates ratesOf(const Rec* rec)
{
    return {rec->upFactor, rec->upPhase, rec->downFactor, rec->downPhase};
}

// The line of a state, with the history at its start, wherever one-sample calls have left it.
template <class Work, class Rec>
Line<Work> lineOf(Rec* rec)
{
    Work* samples = areaAt<Work>(rec, rec->dlyLine);
    if (rec->dlyIndex != 0) memmove(samples, samples + rec->dlyIndex, rec->dlyLen * sizeof(Work));
    rec->dlyIndex = 0;
    return {samples, size_t(rec->dlyLen), size_t(rec->lineLen - rec->dlyLen)};
}

// The history is as long as the taps, so its oldest sample meets none of them.
template <class Work, class Rec, class Data>
void singleRate(Rec* rec, const Data* src, Data* dst, size_t n, Output out)
{
    const Line<Work> line = lineOf<Work>(rec);
    const size_t tapsLen = rec->tapsLen;
    if constexpr (isFloat<Work>) {
        if (rec->fftLen > 0 && n >= fftMinBlock<Work>) {
            const FftConvolver<Work> fft = convolverOf<Work>(rec);
            const size_t perTransform = rec->fftLen - tapsLen + 1;
            return feed(line, src, src == dst, n, 1, perTransform, [&](const Work* x, size_t first, size_t count) {
                fft.overlapSave(
                    tapsLen, count, [&](size_t at, size_t, Work*) { return x + 1 + at; },
                    [&](size_t at, const Work* sums, size_t m) { deliver(sums, dst + first + at, 1, m, out); });
            });
        }
    }
    const Work* taps = areaAt<Work>(rec, rec->taps);
    feed(line, src, src == dst, n, 1, slideGranule, [&](const Work* x, size_t first, size_t count) {
        produce<SumOf<Work>>(dst + first, 1, count, out, [&](size_t at, SumOf<Work>* sums, size_t m) {
            windowSums(x + 1 + at, 1, taps, tapsLen, sums, m);
        });
    });
}

template <class Work, class Rec, class Data>
__attribute__((noinline)) void filterPhases(const Rec* rec, const Polyphase& phases, const Work* x, Data* dst,
                                            size_t iterations, Output out)
{
    const size_t up = rec->upFactor, down = rec->downFactor;
    const Work* rows = areaAt<Work>(rec, rec->rows);
    // The calls for a phase don't pay for so few outputs: those go in their own order, and are delivered together.
    if (up > 1 && iterations < 4) {
        Window w = phases.front();
        return produce<SumOf<Work>>(dst, 1, iterations * up, out, [&](size_t, SumOf<Work>* sums, size_t m) {
            w = phaseSums(x, rows, phases, w, sums, m);
        });
    }
    phases.forEach(iterations, [&](Window w, size_t first, size_t count) {
        produce<SumOf<Work>>(dst + first * up + w.output, up, count, out, [&](size_t at, SumOf<Work>* sums, size_t m) {
            windowSums(x + w.start + (first + at) * down, down, rows + w.row, w.length, sums, m);
        });
    });
}

// Floating-point sums of the last few iterations of a call become integers by rounding halves away from zero. Callers
// who compare bits rely on which ones those are: the iterations that fill no period of four, and in a long call also
// the last whole period, unless it belongs to the head. MultiRate in fir/sizes.h explains these words.
size_t lastIterations(const FloatRecord* rec, size_t n)
{
    const size_t inputs = n * rec->downFactor, bridge = rec->bridgeLen, head = rec->headCount / rec->upFactor;
    const bool isLong = rec->mrMode == oneRow ? inputs >= bridge : inputs > bridge;
    return n % 4 + (isLong && n >= head + 4 ? 4 : 0);
}

template <class Work, class Rec, class Data>
void multiRate(Rec* rec, const Data* src, Data* dst, size_t n, int scaleFactor)
{
    const size_t up = rec->upFactor, down = rec->downFactor;
    const bool inPlace = src == dst;
    if (inPlace && up > down) { // from the end of the array, the input stays ahead of the output
        src = dst + n * (up - down);
        moveBytes(dst, dst + n * (up - down), n * down * sizeof(Data));
    }
    const Line<Work> line = lineOf<Work>(rec);
    const Polyphase phases = Polyphase::withHistory(rec->tapsLen, ratesOf(rec));
    // Every piece is a round through all phases, which outweighs copying more input unless the rate goes far down.
    const size_t granule = down <= 4 * up ? slideGranule : 4;
    const auto run = [&](size_t iterations, Finish finish) {
        feed(line, src, inPlace, iterations, down, granule, [&](const Work* x, size_t first, size_t count) {
            filterPhases(rec, phases, x, dst + first * up, count, {finish, scaleFactor});
        });
        src += iterations * down, dst += iterations * up;
    };
    if constexpr (isFloat<Work> && !isFloat<Data>) {
        // In place, unless the rate goes up, every 4096 outputs count as a call.
        const size_t longest = inPlace && up <= down ? std::max<size_t>(4096 / up, 1) : n;
        for (size_t done = 0; done < n; done += longest) {
            const size_t count = std::min(longest, n - done), last = lastIterations(rec, count);
            run(count - last, Finish::callersMode);
            run(last, Finish::halfAway);
        }
    } else {
        run(n, Finish::callersMode);
    }
}

template <class P, class Data = typename P::Data>
ZelStatus filter(const Data* pSrc, Data* pDst, int numIters, void* pState, int scaleFactor = 0)
{
    using Work = typename P::Work;
    if (ZelStatus status = check(numIters, pState, pSrc, pDst)) return status;
    const Zel32s kind = kindOf(pState);
    if (!P::hasHistory(kind) && (!P::isStream(kind) || pSrc == pDst)) return zelErrKindMismatch;
    auto* rec = recordOf<P>(pState);
    Finish finish = singleRateFinish<Work, Data>;
    if constexpr (!isFloat<Work>) {
        constexpr Finish byMode[] = {Finish::down, Finish::converted, Finish::halfAway};
        finish = byMode[rec->roundMode];
        scaleFactor = netScaleFactor(scaleFactor, rec->tapsFactor);
    }
    if (P::isSingle(kind))
        singleRate<Work>(rec, pSrc, pDst, numIters, {finish, scaleFactor});
    else if (P::isMulti(kind))
        multiRate<Work>(rec, pSrc, pDst, numIters, scaleFactor);
    else if constexpr (P::id(Form::stream) != 0)
        filterPhases(rec, Polyphase::ofStream(rec->tapsLen, ratesOf(rec)), pSrc, pDst, numIters, {finish, scaleFactor});
    return zelOk;
}

} // namespace

// clang-format off
#define BLOCK(name, inPlace, P, State)                                                                                 \
    ZelStatus name(const P::Data* pSrc, P::Data* pDst, int numIters, State* pState)                                    \
    { return filter<P>(pSrc, pDst, numIters, pState); }                                                                \
    ZelStatus inPlace(P::Data* pSrcDst, int numIters, State* pState)                                                   \
    { return name(pSrcDst, pSrcDst, numIters, pState); }
#define BLOCK_SCALED(name, inPlace, P, State)                                                                          \
    ZelStatus name(const P::Data* pSrc, P::Data* pDst, int numIters, State* pState, int scaleFactor)                   \
    { return filter<P>(pSrc, pDst, numIters, pState, scaleFactor); }                                                   \
    ZelStatus inPlace(P::Data* pSrcDst, int numIters, State* pState, int scaleFactor)                                  \
    { return name(pSrcDst, pSrcDst, numIters, pState, scaleFactor); }
BLOCK(zelsFIR_32f, zelsFIR_32f_I, Fir_32f, ZelsFIRState_32f)
BLOCK(zelsFIR_32fc, zelsFIR_32fc_I, Fir_32fc, ZelsFIRState_32fc)
BLOCK(zelsFIR_64f, zelsFIR_64f_I, Fir_64f, ZelsFIRState_64f)
BLOCK(zelsFIR_64fc, zelsFIR_64fc_I, Fir_64fc, ZelsFIRState_64fc)
BLOCK_SCALED(zelsFIR32f_16s_Sfs, zelsFIR32f_16s_ISfs, Fir32f_16s, ZelsFIRState32f_16s)
BLOCK_SCALED(zelsFIR32fc_16sc_Sfs, zelsFIR32fc_16sc_ISfs, Fir32fc_16sc, ZelsFIRState32fc_16sc)
BLOCK_SCALED(zelsFIR64f_16s_Sfs, zelsFIR64f_16s_ISfs, Fir64f_16s, ZelsFIRState64f_16s)
BLOCK_SCALED(zelsFIR64fc_16sc_Sfs, zelsFIR64fc_16sc_ISfs, Fir64fc_16sc, ZelsFIRState64fc_16sc)
BLOCK_SCALED(zelsFIR64f_32s_Sfs, zelsFIR64f_32s_ISfs, Fir64f_32s, ZelsFIRState64f_32s)
BLOCK_SCALED(zelsFIR64fc_32sc_Sfs, zelsFIR64fc_32sc_ISfs, Fir64fc_32sc, ZelsFIRState64fc_32sc)
BLOCK(zelsFIR64f_32f, zelsFIR64f_32f_I, Fir64f_32f, ZelsFIRState64f_32f)
BLOCK(zelsFIR64fc_32fc, zelsFIR64fc_32fc_I, Fir64fc_32fc, ZelsFIRState64fc_32fc)
BLOCK_SCALED(zelsFIR_32s_Sfs, zelsFIR_32s_ISfs, Fir_32s, ZelsFIRState_32s)
BLOCK_SCALED(zelsFIR_16s_Sfs, zelsFIR_16s_ISfs, Fir_16s, ZelsFIRState_16s)
BLOCK_SCALED(zelsFIR32s_16s_Sfs, zelsFIR32s_16s_ISfs, Fir32s_16s, ZelsFIRState32s_16s)
BLOCK_SCALED(zelsFIR32sc_16sc_Sfs, zelsFIR32sc_16sc_ISfs, Fir32sc_16sc, ZelsFIRState32sc_16sc)
// clang-format on

} // namespace zel
