// Single-rate LMS filters: blocks on a state, and single steps on the caller's arrays.
#include "zelsp.h"

#include <algorithm>

#include "fir/lms.h"
#include "frame/forms.h"
#include "simd/fold.h"
#include "simd/round.h"

namespace zel {
namespace {

using namespace lms;

// ---- the step ----

Float4 floatsAt(const Zel32f* p) { return loadVec(p); }
Float4 floatsAt(const Zel16s* p) { return toFloats(loadQuad(p)); }

void storeOutput(Zel32f* p, float y) { store(p, y); }
// Limited before the conversion, so 40000 is stored as 32767 and doesn't wrap in the cast to 16
// bits.
void storeOutput(Zel16s* p, float y) { store(p, Zel16s(toInts(limited<Zel16s>(Float4{y}))[0])); }

// The values are bits, so `work & adapt` holds for adapt and for adaptThenFilter.
enum Work { filter = 1, adapt = 2, adaptThenFilter = 3 };

// One pass over n taps. adapt: taps += window * error. filter: gives the sum of taps * window. Where it does both, the
// sum is that of the next sample, whose window starts one later; so each tap is loaded and stored once a sample.
// The order of the additions depends on n alone.
template <Work work, class T>
inline float pass(float* taps, const T* window, size_t n, float error = 0)
{
    // In the combined mode the pass reads window[n], one sample past the current window, so the
    // next sample must already be in place.
    const T* next = window + (work == adaptThenFilter);
    const auto four = [=](size_t k) {
        Float4 t = loadVec(taps + k);
        // The product below uses the tap after its update, so the sum is the one the adapted taps
        // give.
        if (work & adapt) storeVec(taps + k, t += floatsAt(window + k) * error);
        return t * floatsAt(next + k);
    };
    size_t k = 0;
    Float4 sum = {};
    // 23 taps take one round here, one round of four below, and three single steps after the lanes
    // are added up.
    for (; k + 16 <= n; k += 16) {
        const Float4 a = four(k), b = four(k + 4), c = four(k + 8), d = four(k + 12);
        sum += (a + b) + (c + d);
    }
    for (; k + 4 <= n; k += 4) sum += four(k);
    float y = sumOfLanes(sum);
    for (; k < n; ++k) {
        float t = load(taps + k);
        if (work & adapt) store(taps + k, t += load(window + k) * error);
        y += t * load(next + k);
    }
    return y;
}

// `count` steps, the first with the window that starts at `samples`.
template <class W, class T>
void steps(float* taps, size_t n, const W* samples, const T* ref, T* dst, size_t count, float mu)
{
    // count must be at least 1, as the end is tested only after an output is stored. Three steps
    // make four passes over the taps: filter, adaptThenFilter twice, and adapt for the last error.
    float y = pass<filter>(taps, samples, n);
    for (size_t i = 0;; ++i) {
        // The reference is read before the output is stored, so dst may be the same array as ref.
        // A reference of 1, an output of 0.75 and mu = 0.1 give 0.05, by which pass() multiplies
        // each sample.
        const float error = (load(ref + i) - y) * (mu + mu);
        storeOutput(dst + i, y);
        if (i + 1 == count) return void(pass<adapt>(taps, samples + i, n, error));
        y = pass<adaptThenFilter>(taps, samples + i, n, error);
    }
}

// The normalised step on integers. Its sums are of whole numbers, and so exact in any order.
void steps(Zel32s* taps, size_t n, const Zel16s* window, const Zel16s* ref, Zel16s* dst, size_t, Zel32s mu)
{
    const size_t whole = n & ~size_t(3);
    Double4 sums = {}, squares = {};
    for (size_t k = 0; k < whole; k += 4) {
        const Double4 x = toDoubles(loadQuad(window + k));
        sums = sums + toDoubles(loadQuad(taps + k)) * x;
        squares = squares + x * x;
    }
    double sum = sumOfLanes(sums), energy = sumOfLanes(squares);
    for (size_t k = whole; k < n; ++k) {
        const double x = load(window + k);
        sum += load(taps + k) * x;
        energy += x * x;
    }
    // Taps have 15 fractional bits: a tap of 16384 and a sample of 1000 give 500.
    const double y = sum / 32768;
    // The error below comes from y before rounding. The output is written before the reference is
    // read; that works because oneDirect() passes the address of its own copy of the reference.
    store(dst, roundedAsSet<Zel16s>(y));
    // All samples are zero. The reciprocal would be infinite, and its product with a zero sample
    // would put NaN into the update.
    if (energy == 0) return;
    // Dividing by the energy makes mu the share of the error that one step removes, with 32768 for
    // all of it. One tap of 0, a sample of 100, a reference of 200 and mu = 16384: the gain is
    // 327.68, the tap becomes 32768, and the same sample would now give 100.
    const double gain = (mu * (load(ref) - y)) * (1 / energy);
    // Added up in double and then limited, so a tap stops at the end of the 32-bit range and
    // doesn't wrap.
    const auto adapted = [=](Int4 t, Int4 x) { return toInts(limited<Zel32s>(toDoubles(t) + toDoubles(x) * gain)); };
    mapQuads(taps, n, adapted, static_cast<const Zel32s*>(taps), window);
}

// The type of the taps picks the step: float taps take the template, Zel32s taps the normalised
// one. The caller's taps are used as they lie, so taps[0] meets the oldest sample. The ring needs
// 2 * tapsLen places, since pushed() writes each sample twice.
template <class T, class Tap>
ZelStatus oneDirect(T src, T ref, T* dst, Tap* taps, int tapsLen, Tap mu, T* ring, int* pIndex)
{
    if (ZelStatus status = check(tapsLen, taps, ring, pIndex, dst)) return status;
    if (!inRing(load(pIndex), tapsLen)) return zelErrDlyIndex;
    steps(taps, size_t(tapsLen), fir::pushed(src, ring, tapsLen, pIndex), &ref, dst, 1, mu);
    return zelOk;
}

// ---- states ----

constexpr int chunkLen = 512;

// From so many taps on, the index that callers see runs with the samples.
constexpr int runningIndexFrom = 80;

template <class T, Zel32s id>
struct State {
    using Sample = T;
    static constexpr Zel32s kind = id;

    Zel32s kindId;
    int tapsLen;
    int index;   // where the oldest sample stands in the ring that callers get; the line itself isn't rotated
    float* taps; // reversed
    float* line; // the last tapsLen samples, oldest first, and room for a chunk of new ones
};

// A plain cast, without limits. It loses nothing on the way back to 16 bits, because the floats in
// such a line came from 16-bit samples.
template <class S, class D>
void convert(const S* src, D* dst, int n)
{
    map(
        dst, size_t(n), [](S x) { return D(x); }, src);
}

// Straightens the caller's ring. With 4 taps and index 1, ring[1] to ring[3] become line[0] to
// line[2], and ring[0], the newest, becomes line[3]. A null ring clears the history but the index
// is still kept.
template <class S>
ZelStatus setLine(S* state, const typename S::Sample* ring, int index)
{
    if (ZelStatus status = checkState(state)) return status;
    const int n = state->tapsLen;
    if (!inRing(index, n)) return zelErrDlyIndex;
    state->index = index;
    if (!ring) return zelsZero_32f(state->line, n);
    convert(ring + index, state->line, n - index);
    convert(ring, state->line + (n - index), index);
    return zelOk;
}

// The inverse of setLine(): the line is cut at n - index and its parts change places, so a ring
// that was just set comes back unchanged.
template <class S>
ZelStatus getLine(const S* state, typename S::Sample* ring, int* pIndex)
{
    if (ZelStatus status = checkState(state, ring, pIndex)) return status;
    const int n = state->tapsLen, index = state->index;
    convert(state->line, ring + index, n - index);
    convert(state->line + (n - index), ring, index);
    store(pIndex, index);
    return zelOk;
}

template <class S>
ZelStatus create(S** ppState, const float* taps, int tapsLen, const typename S::Sample* ring, int index)
{
    if (ZelStatus status = check(tapsLen, ppState)) return status;
    if (!inRing(index, tapsLen)) return zelErrDlyIndex;
    Layout layout(sizeof(S));
    // Added in 64 bits, as tapsLen + chunkLen can exceed an int. State, taps and line share one
    // allocation, which is why release() frees only the state.
    const Offset tapsAt = layout.add<float>(tapsLen), lineAt = layout.add<float>(int64_t(tapsLen) + chunkLen);
    S* state = reinterpret_cast<S*>(allocateBytes(layout.size));
    if (!state) return zelErrMemAlloc;
    *state = {{S::kind, tapsLen, index, areaAt<float>(state, tapsAt), areaAt<float>(state, lineAt)}};
    // Null taps start the filter from zeros.
    fir::copyReversed(taps, state->taps, size_t(tapsLen));
    store(ppState, state);
    return setLine(state, ring, index);
}

template <class S, class T>
ZelStatus filterBlock(const T* src, const T* ref, T* dst, int len, float mu, S* state)
{
    if (ZelStatus status = check(len, state, src, ref, dst)) return status;
    if (ZelStatus status = checkState(state)) return status;
    const int n = state->tapsLen;
    for (int done = 0, count; done < len; done += count) {
        count = std::min(len - done, chunkLen);
        // The whole chunk is copied before any of its outputs is written, so dst may be the same
        // array as src.
        convert(src + done, state->line + n, count);
        // The line holds n old samples and then the new ones, so the window that ends with the
        // first new sample starts at line + 1.
        steps(state->taps, size_t(n), state->line + 1, ref + done, dst + done, size_t(count), mu);
        // Keeps the newest n samples as the history. The two ranges overlap whenever count < n.
        zelsMove_32f(state->line + count, state->line, n);
    }
    // This changes only where getLine() cuts the line, not the filter. With 100 taps, index 30 and
    // 250 samples it becomes 280 % 100 = 80. Unsigned, since the sum of two ints may not fit an
    // int.
    state->index = n < runningIndexFrom ? 0 : int((unsigned(state->index) + unsigned(len)) % unsigned(n));
    return zelOk;
}

} // namespace
} // namespace zel

// The types add no members, so create() can fill one as an aggregate whose only element is its
// base; hence the double braces there.
struct ZelsFIRLMSState_32f : zel::State<Zel32f, 0x4C4D5331> {};    // "LMS1"
struct ZelsFIRLMSState32f_16s : zel::State<Zel16s, 0x4C4D5300> {}; // "LMS"

namespace zel {

#define BLOCKS(initAlloc, free, block, getTapsOf, getDlyLine, setDlyLine, S)                                           \
    ZelStatus initAlloc(S** ppState, const Zel32f* pTaps, int tapsLen, const S::Sample* pDlyLine, int dlyLineIndex)    \
    {                                                                                                                  \
        return create(ppState, pTaps, tapsLen, pDlyLine, dlyLineIndex);                                                \
    }                                                                                                                  \
    ZelStatus free(S* pState) { return release(pState); }                                                              \
    ZelStatus block(const S::Sample* pSrc, const S::Sample* pRef, S::Sample* pDst, int len, Zel32f mu, S* pState)      \
    {                                                                                                                  \
        return filterBlock(pSrc, pRef, pDst, len, mu, pState);                                                         \
    }                                                                                                                  \
    ZelStatus getTapsOf(const S* pState, Zel32f* pTaps) { return getTaps(pState, pTaps); }                             \
    ZelStatus getDlyLine(const S* pState, S::Sample* pDlyLine, int* pDlyLineIndex)                                     \
    {                                                                                                                  \
        return getLine(pState, pDlyLine, pDlyLineIndex);                                                               \
    }                                                                                                                  \
    ZelStatus setDlyLine(S* pState, const S::Sample* pDlyLine, int dlyLineIndex)                                       \
    {                                                                                                                  \
        return setLine(pState, pDlyLine, dlyLineIndex);                                                                \
    }
// T is the type of the samples, Tap that of taps and mu, and through them the choice of steps().
#define ONE_DIRECT(name, T, Tap)                                                                                       \
    ZelStatus name(T srcVal, T refVal, T* pDstVal, Tap* pTaps, int tapsLen, Tap mu, T* pDlyLine, int* pDlyLineIndex)   \
    {                                                                                                                  \
        return oneDirect(srcVal, refVal, pDstVal, pTaps, tapsLen, mu, pDlyLine, pDlyLineIndex);                        \
    }

BLOCKS(zelsFIRLMSInitAlloc_32f, zelsFIRLMSFree_32f, zelsFIRLMS_32f, zelsFIRLMSGetTaps_32f, zelsFIRLMSGetDlyLine_32f,
       zelsFIRLMSSetDlyLine_32f, ZelsFIRLMSState_32f)
BLOCKS(zelsFIRLMSInitAlloc32f_16s, zelsFIRLMSFree32f_16s, zelsFIRLMS32f_16s, zelsFIRLMSGetTaps32f_16s,
       zelsFIRLMSGetDlyLine32f_16s, zelsFIRLMSSetDlyLine32f_16s, ZelsFIRLMSState32f_16s)

ONE_DIRECT(zelsFIRLMSOne_Direct_32f, Zel32f, Zel32f)
ONE_DIRECT(zelsFIRLMSOne_Direct32f_16s, Zel16s, Zel32f)
ONE_DIRECT(zelsFIRLMSOne_DirectQ15_16s, Zel16s, Zel32s)

} // namespace zel
