// Multi-rate LMS filters on integers, real and complex. All arithmetic wraps around in 32 bits.
#include "zelsp.h"

#include <initializer_list>

#include "fir/lms.h"
#include "frame/memory.h"
#include "simd/quads.h"

namespace zel {
namespace {

using namespace lms;

template <class SampleType, class TapType, Zel32s id>
struct State {
    using Sample = SampleType;
    using Tap = TapType;
    static constexpr Zel32s kind = id;

    Zel32s kindId;
    // ringLen is tapsLen * tapSpacing + updateDelay: enough for the taps to meet both the current
    // samples and those of updateDelay samples ago.
    int tapsLen, tapSpacing, updateDelay, ringLen;
    int index; // of the oldest sample
    // Has 15 fractional bits, as stepFor() shifts them out again.
    Zel32s mu;
    // In a tap of 32 bits the filter uses only the upper 16; the lower ones collect small updates
    // until they carry. GetTapsPointer gives out this very address, so what is written through it
    // must be in reversed order.
    Tap* taps;    // reversed, and padded to whole vectors; callers may write them at any time
    // Since index < ringLen, the ringLen samples from ring + index on lie in one piece. With 3
    // taps, spacing 2 and updateDelay 1 there are 7 of them: window(0) starts at number 2 and the
    // taps meet 2, 4 and 6, the newest; window(1) starts at 1, and they meet 1, 3 and 5.
    Sample* ring; // stored twice

    // Where the samples start that the taps meet, now or `delay` samples ago.
    const Sample* window(int delay) const { return ring + index + (updateDelay - delay + tapSpacing - 1); }
};

// ---- kernels ----
//
// A vector of taps has four 32-bit lanes. Beside it stands a vector of samples with two 16-bit halves in each lane: for
// a real tap anything and the sample, for both parts of a complex tap the sample's re and im.

// In each lane, the sum of the products of the halves.
UInt4 multiplyHalves(UInt4 a, UInt4 b) { return UInt4(_mm_madd_epi16(__m128i(a), __m128i(b))); }

// The samples for `count` taps; lanes without a tap get 0.
inline UInt4 gather(const Zel16s* x, size_t spacing, size_t count)
{
    Vec<Zel16s> v = {};
    // A real sample goes into the odd places, the second half of each lane. The tests on count
    // keep the rest of the taps from reading samples past the ring's newest.
    v[1] = x[0];
    if (count > 1) v[3] = x[spacing];
    if (count > 2) v[5] = x[2 * spacing];
    if (count > 3) v[7] = x[3 * spacing];
    return UInt4(v);
}
inline UInt4 gather(const Zel16sc* x, size_t spacing, size_t count)
{
    // A complex tap fills two lanes, re and im, and both need the whole sample, so each sample
    // appears twice.
    const Zel32u first = loadAs<Zel32u>(x), second = count > 1 ? loadAs<Zel32u>(x + spacing) : 0;
    return UInt4{first, first, second, second};
}

// The same for a whole vector of taps and the spacing 1.
UInt4 neighbours(const Zel16s* x) { return UInt4(_mm_unpacklo_epi16(__m128i{}, loadBytes<8>(x))); }
// 0x50 selects the lanes 0, 0, 1, 1, the same layout as from gather().
UInt4 neighbours(const Zel16sc* x) { return UInt4(_mm_shuffle_epi32(loadBytes<8>(x), 0x50)); }

// Calls visit(address of a vector of taps, its samples) for all taps.
template <class S, class Visit>
inline void forAllTaps(const S& state, int delay, Visit visit)
{
    constexpr size_t step = lanes<typename S::Tap>;
    // Seven real taps make one whole vector and a rest of three; complex taps go two to a vector.
    const size_t n = size_t(state.tapsLen), whole = n - n % step, spacing = size_t(state.tapSpacing);
    const auto* x = state.window(delay);
    auto* taps = state.taps;
    const auto wholeVectors = [&](auto samplesFor) {
#pragma GCC unroll 2
        for (size_t k = 0; k < whole; k += step) visit(taps + k, samplesFor(k));
    };
    // The three ways differ only in how they load. For spacing 2, a lane takes x[2k - 1] and x[2k]
    // in one load. The extra sample does no harm, because with real taps output() ignores products
    // with first halves and update() passes a zero factor for them. At k = 0 it is still in the
    // ring, as the window starts at least tapSpacing - 1 = 1 behind the oldest sample.
    if (spacing == 1)
        wholeVectors([=](size_t k) { return neighbours(x + k); });
    else if (spacing == 2 && step == 4) // each real sample with the one before, which is always in the ring
        wholeVectors([=](size_t k) { return loadAs<UInt4>(x + 2 * k - 1); });
    else
        wholeVectors([=](size_t k) { return gather(x + k * spacing, spacing, step); });
    // The visitor loads, and in an update also stores, a whole vector here, which reaches into the
    // padding. Lanes without a tap have zero samples, so the padding adds nothing to an output and
    // isn't changed by an update.
    if (whole < n) visit(taps + whole, gather(x + whole * spacing, spacing, n - whole));
}

template <class S>
typename S::Tap output(const S& state)
{
    // The upper halves of the taps times the samples' second halves, and times their first.
    UInt4 second = {}, first = {};
    // Only the upper 16 bits of a tap, as a signed number, meet the sample, so 65536 stands for 1:
    // a tap of 3 * 65536 + 5 and a sample of 100 add 300.
    forAllTaps(state, 0, [&](const void* taps, UInt4 x) {
        const UInt4 t = loadAs<UInt4>(taps);
        second += multiplyHalves(t & 0xFFFF0000, x);
        first += multiplyHalves(t >> 16, x);
    });
    // For complex taps, lanes 0 and 2 hold products with the tap's re and lanes 1 and 3 those with
    // its im. A tap of 1 + 2i, in units of 65536, and a sample of 3 + 4i give first = 3, 6 and
    // second = 4, 8, so the result is 3 - 8 = -5 and 6 + 4 = 10.
    if constexpr (parts<typename S::Tap> == 1)
        return Zel32s(second[0] + second[1] + second[2] + second[3]);
    else
        return {Zel32s(first[0] + first[2] - second[1] - second[3]),
                Zel32s(first[1] + first[3] + second[0] + second[2])};
}

// taps += first * (the samples' first halves) + second * (their second halves)
template <class S>
void addToTaps(S& state, UInt4 first, UInt4 second)
{
    // A factor needs up to 18 bits: it is taken as high * 2^16 + low, both with a sign.
    const auto asHalves = [](UInt4 a, UInt4 b) { return (a & 0xFFFF) | b << 16; };
    // The low half is read back as a signed number, so the high half is rounded to make up for it.
    // 40000 becomes low = -25536 and high = (40000 + 32768) >> 16 = 1, and 65536 - 25536 is 40000
    // again.
    const UInt4 low = asHalves(first, second), high = asHalves((first + 0x8000) >> 16, (second + 0x8000) >> 16);
    // Uses the window of updateDelay samples ago, so an error that arrives that many samples after
    // its output still meets the samples that produced it.
    forAllTaps(state, state.updateDelay, [=](void* taps, UInt4 x) {
        // The products with the high halves are shifted into place after the multiplication;
        // whatever leaves the 32 bits is lost, as in any wrapping sum.
        const UInt4 t = loadAs<UInt4>(taps) + multiplyHalves(low, x) + (multiplyHalves(high, x) << 16);
        storeBytes<16>(taps, __m128i(t));
    });
}

// Multiplies modulo 2^32, then rounds to the nearest whole number, with halves going up. For mu =
// 16384, an error of 3 gives 65536 >> 15 = 2, and an error of -3 gives -32768 >> 15 = -1.
Zel32u stepFor(Zel32s error, Zel32s mu) { return Zel32u(Zel32s(Zel32u(error) * Zel32u(mu) + 16384) >> 15); }

// ---- calls ----

template <class S>
ZelStatus update(typename S::Tap error, S* state)
{
    if (ZelStatus status = checkState(state)) return status;
    if constexpr (parts<typename S::Tap> == 1) {
        // Real samples stand in the second halves, so the step goes into the second factor, the
        // same for all lanes.
        addToTaps(*state, UInt4{}, UInt4{} + stepFor(error, state->mu));
    } else { // the step times the conjugate of the sample
        const Zel32u re = stepFor(error.re, state->mu), im = stepFor(error.im, state->mu);
        // For a step of 2 + 3i and a sample of 1 + 4i, the re lane adds 2 * 1 + 3 * 4 = 14 and the
        // im lane 3 * 1 - 2 * 4 = -5, which is (2 + 3i)(1 - 4i).
        addToTaps(*state, UInt4{re, im, re, im}, UInt4{im, -re, im, -re});
    }
    return zelOk;
}

// Only enters the sample; no output is computed. So callers can put several samples for each
// output they ask for.
template <class S>
ZelStatus put(typename S::Sample value, S* state)
{
    if (ZelStatus status = checkState(state)) return status;
    fir::pushed(value, state->ring, state->ringLen, &state->index);
    return zelOk;
}

// Null taps clear the filter. The padding behind the taps isn't written.
template <class S>
ZelStatus replaceTaps(S* state, const typename S::Tap* taps)
{
    if (ZelStatus status = checkState(state)) return status;
    fir::copyReversed(taps, state->taps, size_t(state->tapsLen));
    return zelOk;
}

// Unlike the single-rate states, this one keeps the caller's ring as it is, with no rotation. Both
// copies must be written, since windows run from the first into the second.
template <class S>
ZelStatus setRing(S* state, const typename S::Sample* ring, int index)
{
    if (ZelStatus status = checkState(state)) return status;
    if (!inRing(index, state->ringLen)) return zelErrDlyIndex;
    state->index = index;
    const size_t size = size_t(state->ringLen) * sizeof *ring;
    for (auto* copy : {state->ring, state->ring + state->ringLen})
        ring ? copyBytes(ring, copy, size) : zeroBytes(copy, size);
    return zelOk;
}

template <class S>
ZelStatus getRing(const S* state, typename S::Sample* ring, int* pIndex)
{
    if (ZelStatus status = checkState(state, ring, pIndex)) return status;
    // The first copy is enough, because put() and setRing() write the same samples to both.
    copyBytes(state->ring, ring, size_t(state->ringLen) * sizeof *ring);
    store(pIndex, state->index);
    return zelOk;
}

template <class S>
ZelStatus getSample(const S* state, typename S::Sample* value, int index)
{
    if (ZelStatus status = checkState(state, value)) return status;
    if (!inRing(index, state->ringLen)) return zelErrBadArg;
    // Number 0 is the sample that the first stored tap meets now, and higher numbers are newer
    // until they wrap around to the oldest. With 3 taps, spacing 2, updateDelay 1 and the ring's
    // index at 0, number 4 is ring[6], the newest, and number 5 is ring[(5 + 2) % 7] = ring[0],
    // the oldest.
    store(value, state->ring[(int64_t(index) + (state->window(0) - state->ring)) % state->ringLen]);
    return zelOk;
}

template <class S, class Tap, class Sample>
ZelStatus create(S** ppState, const Tap* taps, int tapsLen, const Sample* ring, int index, int tapSpacing,
                 int updateDelay, Zel32s mu)
{
    if (!ppState) return zelErrNullPtr;
    // Computed in 64 bits, where no three ints can overflow it; the test below then makes sure
    // that the length fits the int in the state.
    const int64_t ringLen = int64_t(tapsLen) * tapSpacing + updateDelay;
    if (tapsLen < 1 || tapSpacing < 1 || updateDelay < 0 || !fitsInt(ringLen) || !inRing(index, ringLen))
        return zelErrSize;
    Layout layout(sizeof(S));
    // The taps come before the ring, and the clearing below relies on it: it runs from the start
    // of the state up to the ring, and so covers the taps and their padding. setRing() fills the
    // ring itself.
    const Offset tapsAt = layout.add<Tap>(tapsLen), ringAt = layout.add<Sample>(2 * ringLen);
    S* state = reinterpret_cast<S*>(allocateBytes(layout.size));
    if (!state) return zelErrMemAlloc;
    zeroBytes(state, ringAt); // for the padding of the taps
    *state = {{S::kind, tapsLen, tapSpacing, updateDelay, int(ringLen), index, mu, areaAt<Tap>(state, tapsAt),
               areaAt<Sample>(state, ringAt)}};
    // Copies the taps alone, and so leaves the zeros behind them in place; null taps become zeros
    // as well.
    fir::copyReversed(taps, state->taps, size_t(tapsLen));
    store(ppState, state);
    // The index was checked against the same ringLen above, so setRing() doesn't turn it down
    // after the state has been handed out.
    return setRing(state, ring, index);
}

} // namespace
} // namespace zel

struct ZelsFIRLMSMRState32s_16s : zel::State<Zel16s, Zel32s, 0x4C4D5352> {};     // "LMSR"
struct ZelsFIRLMSMRState32sc_16sc : zel::State<Zel16sc, Zel32sc, 0x4C4D5343> {}; // "LMSC"

namespace zel {

// Sample and Tap come from the state type, so one body serves the real and the complex functions.
#define LIFE(initAlloc, free, S)                                                                                       \
    ZelStatus initAlloc(S** ppState, const S::Tap* pTaps, int tapsLen, const S::Sample* pDlyLine, int dlyLineIndex,    \
                        int tapSpacing, int updateDelay, Zel32s mu)                                                    \
    {                                                                                                                  \
        return create(ppState, pTaps, tapsLen, pDlyLine, dlyLineIndex, tapSpacing, updateDelay, mu);                   \
    }                                                                                                                  \
    ZelStatus free(S* pState) { return release(pState); }

// Each state type also goes through FILTER, TAPS and DELAY_LINE below. In FILTER, oneVal tests
// pDstVal before put(), so a call without a place for its output leaves the ring unchanged.
LIFE(zelsFIRLMSMRInitAlloc32s_16s, zelsFIRLMSMRFree32s_16s, ZelsFIRLMSMRState32s_16s)
LIFE(zelsFIRLMSMRInitAlloc32sc_16sc, zelsFIRLMSMRFree32sc_16sc, ZelsFIRLMSMRState32sc_16sc)

#define FILTER(putVal, one, oneVal, updateTaps, setMu, S)                                                              \
    ZelStatus putVal(S::Sample val, S* pState) { return put(val, pState); }                                            \
    ZelStatus one(S::Tap* pDstVal, const S* pState)                                                                    \
    {                                                                                                                  \
        if (ZelStatus status = checkState(pState, pDstVal)) return status;                                             \
        store(pDstVal, output(*pState));                                                                               \
        return zelOk;                                                                                                  \
    }                                                                                                                  \
    ZelStatus oneVal(S::Sample val, S::Tap* pDstVal, S* pState)                                                        \
    {                                                                                                                  \
        if (ZelStatus status = pDstVal ? put(val, pState) : zelErrNullPtr) return status;                              \
        return one(pDstVal, pState);                                                                                   \
    }                                                                                                                  \
    ZelStatus updateTaps(S::Tap errVal, S* pState) { return update(errVal, pState); }                                  \
    ZelStatus setMu(S* pState, Zel32s mu)                                                                              \
    {                                                                                                                  \
        if (ZelStatus status = checkState(pState)) return status;                                                      \
        pState->mu = mu;                                                                                               \
        return zelOk;                                                                                                  \
    }

FILTER(zelsFIRLMSMRPutVal32s_16s, zelsFIRLMSMROne32s_16s, zelsFIRLMSMROneVal32s_16s, zelsFIRLMSMRUpdateTaps32s_16s,
       zelsFIRLMSMRSetMu32s_16s, ZelsFIRLMSMRState32s_16s)
FILTER(zelsFIRLMSMRPutVal32sc_16sc, zelsFIRLMSMROne32sc_16sc, zelsFIRLMSMROneVal32sc_16sc,
       zelsFIRLMSMRUpdateTaps32sc_16sc, zelsFIRLMSMRSetMu32sc_16sc, ZelsFIRLMSMRState32sc_16sc)

#define TAPS(get, set, getPointer, S)                                                                                  \
    ZelStatus get(const S* pState, S::Tap* pTaps) { return getTaps(pState, pTaps); }                                   \
    ZelStatus set(S* pState, const S::Tap* pTaps) { return replaceTaps(pState, pTaps); }                               \
    ZelStatus getPointer(S* pState, S::Tap** ppTaps)                                                                   \
    {                                                                                                                  \
        if (ZelStatus status = checkState(pState, ppTaps)) return status;                                              \
        store(ppTaps, pState->taps);                                                                                   \
        return zelOk;                                                                                                  \
    }

TAPS(zelsFIRLMSMRGetTaps32s_16s, zelsFIRLMSMRSetTaps32s_16s, zelsFIRLMSMRGetTapsPointer32s_16s,
     ZelsFIRLMSMRState32s_16s)
TAPS(zelsFIRLMSMRGetTaps32sc_16sc, zelsFIRLMSMRSetTaps32sc_16sc, zelsFIRLMSMRGetTapsPointer32sc_16sc,
     ZelsFIRLMSMRState32sc_16sc)

#define DELAY_LINE(get, set, getVal, S)                                                                                \
    ZelStatus get(const S* pState, S::Sample* pDlyLine, int* pDlyLineIndex)                                            \
    {                                                                                                                  \
        return getRing(pState, pDlyLine, pDlyLineIndex);                                                               \
    }                                                                                                                  \
    ZelStatus set(S* pState, const S::Sample* pDlyLine, int dlyLineIndex)                                              \
    {                                                                                                                  \
        return setRing(pState, pDlyLine, dlyLineIndex);                                                                \
    }                                                                                                                  \
    ZelStatus getVal(const S* pState, S::Sample* pVal, int index) { return getSample(pState, pVal, index); }

DELAY_LINE(zelsFIRLMSMRGetDlyLine32s_16s, zelsFIRLMSMRSetDlyLine32s_16s, zelsFIRLMSMRGetDlyVal32s_16s,
           ZelsFIRLMSMRState32s_16s)
DELAY_LINE(zelsFIRLMSMRGetDlyLine32sc_16sc, zelsFIRLMSMRSetDlyLine32sc_16sc, zelsFIRLMSMRGetDlyVal32sc_16sc,
           ZelsFIRLMSMRState32sc_16sc)

} // namespace zel
