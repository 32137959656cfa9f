// Two-band wavelet filter banks, which carry a stream from call to call.
//
// Both directions are made of the same filter: output i is the dot product of the reversed taps with a window that
// moves along a band's samples, those of its delay line first and then those of the call. The forward bank has one for
// each band, whose window moves by two. The inverse bank has two for each band, for the even and for the odd outputs,
// so that the zeros between the up-sampled values are never multiplied.
#include "zelsp.h"

#include <new>

#include "convert/convert.h"
#include "frame/forms.h"
#include "frame/record.h"
#include "simd/lanes.h"
#include "simd/slide.h"

namespace zel {
namespace {

// ---- dot products ----

// Products in single precision, summed in double precision, eight at a time as far as that goes.
float wideSum(const float* x, const float* taps, size_t len)
{
    double sum = -0.0;
    size_t j = 0;
    if (len >= 8) {
        const auto products = [=](size_t at) { return toDoubles(loadVec(x + at) * loadVec(taps + at)); };
        Double4 a = products(0), b = products(4);
        for (j = 8; j + 8 <= len; j += 8) a = a + products(j), b = b + products(j + 4);
        const Double2 both = (a.low + a.high) + (b.low + b.high);
        sum = both[0] + both[1];
    }
    for (size_t rest = len % 8; rest > 0; --rest, ++j) sum += double(x[j] * taps[j]);
    return float(sum);
}

// 4 * quads outputs whose windows lie two samples apart. Four samples times a pair of taps, twice, are two terms of
// each of two outputs. So the even and the odd places of a window have a sum each.
template <int quads>
inline void decimateBlock(const float* x, const float* taps, size_t len, float* y)
{
    Float4 sums[2 * quads];
    for (int k = 0; k < 2 * quads; ++k) sums[k] = len > 1 ? loadVec(x + 4 * k) * loadTwice(taps) : splat(-0.0f);
    for (size_t j = 2; j + 1 < len; j += 2)
#pragma GCC unroll 8
        for (int k = 0; k < 2 * quads; ++k) sums[k] += loadVec(x + j + 4 * k) * loadTwice(taps + j);
#pragma GCC unroll 4
    for (int q = 0; q < quads; ++q) {
        Float4 even = everySecond<0>(sums[2 * q], sums[2 * q + 1]);
        if (len % 2) { // without a look at the sample behind the last window
            const float* last = x + 8 * q + len - 1;
            even += shuffle<0, 2, 5, 7>(loadVec(last), loadVec(last + 3)) * taps[len - 1];
        }
        storeVec(y + 4 * q, even + everySecond<1>(sums[2 * q], sums[2 * q + 1]));
    }
}

// y[i] = x[2 * i] * taps[0] + ... + x[2 * i + len - 1] * taps[len - 1], with the same bits at every place.
void decimate(const float* x, const float* taps, size_t len, float* y, size_t n)
{
    constexpr int quads = sizeof(void*) == 8 ? 4 : 2; // half of the registers hold sums
    size_t i = 0;
    for (; i + 4 * quads <= n; i += 4 * quads) decimateBlock<quads>(x + 2 * i, taps, len, y + i);
    for (; n >= 4 && i < n; i += 4) {
        i = std::min(i, n - 4);
        decimateBlock<1>(x + 2 * i, taps, len, y + i);
    }
    for (; i < n; ++i) {
        float sums[2] = {-0.0f, -0.0f};
        for (size_t j = 0; j < len; ++j) sums[j % 2] += load(x + 2 * i + j) * taps[j];
        store(y + i, sums[0] + sums[1]);
    }
}

// ---- the state ----

// The last `len` samples of a band, oldest first. They slide through room for twice as many, so that a short call
// doesn't have to move a long line.
struct Line {
    size_t len, start;
    float* room;

    static int64_t roomFor(int64_t len) { return 2 * len + 1; }
    float* samples() const { return room + start; }

    // Puts the first of the n samples of a call behind the line: enough for every window that starts in it.
    void join(const float* x, size_t n)
    {
        const size_t count = std::min(n, len + 1);
        if (start + count > len + 1) {
            memmove(room, samples(), len * sizeof(float));
            start = 0;
        }
        memcpy(samples() + len, x, count * sizeof(float));
    }

    // Ends the call that join began.
    void advance(const float* x, size_t n)
    {
        start = n > len ? 0 : start + n;
        if (n > len) memcpy(room, x + (n - len), len * sizeof(float));
    }
};

// An offset delays a band: the first outputs of a call come from the line alone. They and the others are two runs, each
// of which starts with outputs that reach back before its own samples. Those are summed in double precision.
struct Filter {
    const float* taps;             // for the oldest sample first
    size_t len;                    // 0 where the only tap of an inverse band belongs to the other filter
    size_t window;                 // where that of output 0 starts in the line
    size_t delayed;                // the outputs of the first run
    size_t wideEnd, secondWideEnd; // the first output of each run that isn't summed in double precision
    float emptySum = 0;            // the outputs without a tap, but for the wide ones

    // Outputs `from` up to `to` of a call with the samples x, to which the line is joined. The window moves by `step`.
    template <size_t step>
    void run(const Line& line, const float* x, size_t from, size_t to, float* y) const
    {
        size_t i = from;
        const auto wideUpTo = [&](size_t end) {
            for (end = std::min(end, to); i < end; ++i)
                store(y + (i - from), len ? wideSum(line.samples() + window + step * i, taps, len) : 0);
        };
        const auto plainUpTo = [&](size_t end, const float* samples, size_t first) {
            if (end = std::min(end, to); i >= end) return;
            const size_t start = window + step * i - first;
            if (step == 2)
                decimate(samples + start, taps, len, y + (i - from), end - i);
            else if (len > 0)
                slide(samples + start, taps, 1, len, y + (i - from), end - i);
            else
                std::fill_n(y + (i - from), end - i, emptySum);
            i = end;
        };
        wideUpTo(wideEnd);
        plainUpTo(delayed, line.samples(), 0);
        wideUpTo(secondWideEnd);
        plainUpTo(to, x, line.len);
    }
};

struct Band {
    Line line;
    Filter filters[2]; // forward only the first; inverse for the even and for the odd outputs
};

// One block: behind the header lie the taps and the line of each band.
struct State {
    Zel32s kindId;
    Band bands[2]; // low, high
};

enum Kind : Zel32s {
    fwd32f = 41,
    fwd8u = 42,
    fwd8s = 43,
    fwd16u = 44,
    fwd16s = 45,
    inv32f = 50,
    inv8u = 51,
    inv8s = 52,
    inv16u = 53,
    inv16s = 54,
};

// A band as the caller gives it.
struct Design {
    const float* taps;
    int len, offset;

    int64_t lineLen(bool inverse) const
    {
        return inverse ? (int64_t(len) + abs(offset) - 1) / 2 : std::max<int64_t>(int64_t(len) + offset - 1, 0);
    }

    // Gives a filter every `step`-th tap from `first` on, in reverse order.
    void giveTaps(Filter& filter, size_t first, size_t step, float* room) const
    {
        filter.taps = room;
        filter.len = (size_t(len) - first + step - 1) / step;
        for (size_t j = 0; j < filter.len; ++j) room[filter.len - 1 - j] = load(taps + first + step * j);
    }

    void makeForward(Band& band, float* tapRoom) const
    {
        Filter& filter = band.filters[0];
        giveTaps(filter, 0, 1, tapRoom);
        filter.window = len == 1 && offset == -1; // a single tap that looks ahead leaves out the first sample
        filter.delayed = size_t(offset + 1) / 2;
        filter.wideEnd = std::min(filter.len / 2, filter.delayed);
        filter.secondWideEnd = (band.line.len + 1) / 2;
    }

    void makeInverse(Band& band, float* tapRoom) const
    {
        // An odd offset gives the even outputs to the odd taps. skew is 1 where the windows of the odd outputs start a
        // sample later than those of the even ones.
        const size_t phase = offset & 1, skew = phase ^ (len & 1);
        for (size_t parity = 0; parity < 2; ++parity) {
            Filter& filter = band.filters[parity];
            giveTaps(filter, parity ^ phase, 2, tapRoom);
            tapRoom += filter.len;
            const size_t wide = (size_t(len) - skew + 1 - parity) / 2; // outputs at the start of a run
            filter.window = parity * skew;
            filter.delayed = size_t(offset / 2);
            filter.wideEnd = std::min(wide, filter.delayed);
            filter.secondWideEnd = filter.delayed + wide;
        }
    }
};

ZelStatus makeState(State** ppState, Kind kind, Design low, Design high)
{
    if (ZelStatus status = check(low.len, ppState, low.taps)) return status;
    if (ZelStatus status = check(high.len, high.taps)) return status;
    if (low.offset < -1 || high.offset < -1) return zelErrWtOffset;

    const bool inverse = kind >= inv32f;
    const Design designs[] = {low, high};
    Layout layout(sizeof(State), 16);
    Offset taps[2], lines[2];
    for (int b = 0; b < 2; ++b) {
        taps[b] = layout.add<float>(designs[b].len);
        lines[b] = layout.add<float>(Line::roomFor(designs[b].lineLen(inverse)));
    }
    Zel8u* block = allocateBytes(layout.size);
    State* state = block ? new (block) State{} : nullptr;
    memcpy(ppState, &state, sizeof state);
    if (!state) return zelErrMemAlloc;

    for (int b = 0; b < 2; ++b) {
        Band& band = state->bands[b];
        band.line = {size_t(designs[b].lineLen(inverse)), 0, areaAt<float>(state, lines[b])};
        zeroBytes(band.line.room, band.line.len * sizeof(float));
        if (inverse)
            designs[b].makeInverse(band, areaAt<float>(state, taps[b]));
        else
            designs[b].makeForward(band, areaAt<float>(state, taps[b]));
    }
    // Where the high band has no tap to add, the low band's output stays as it is, also a -0.
    for (Filter& filter : state->bands[1].filters) filter.emptySum = -0.0f;
    state->kindId = kind;
    return zelOk;
}

ZelStatus freeState(State* state, Kind kind)
{
    if (ZelStatus status = checkRecord(state, kind)) return status;
    zelsFree(state);
    return zelOk;
}

ZelStatus getLines(const State* state, Kind kind, float* low, float* high)
{
    if (ZelStatus status = checkRecord(state, kind, low, high)) return status;
    for (int b = 0; b < 2; ++b) {
        const Line& line = state->bands[b].line;
        copyBytes(line.samples(), b ? high : low, line.len * sizeof(float));
    }
    return zelOk;
}

ZelStatus setLines(State* state, Kind kind, const float* low, const float* high)
{
    if (ZelStatus status = checkRecord(state, kind, low, high)) return status;
    for (int b = 0; b < 2; ++b) {
        const Line& line = state->bands[b].line;
        copyBytes(b ? high : low, line.samples(), line.len * sizeof(float));
    }
    return zelOk;
}

// ---- the banks; n counts pairs of samples ----

void analyse(State& state, const float* src, float* low, float* high, size_t n)
{
    for (int b = 0; b < 2; ++b) {
        Band& band = state.bands[b];
        band.line.join(src, 2 * n);
        band.filters[0].run<2>(band.line, src, 0, n, b ? high : low);
        band.line.advance(src, 2 * n);
    }
}

void synthesise(State& state, const float* low, const float* high, float* dst, size_t n)
{
    const float* const sources[] = {low, high};
    for (int b = 0; b < 2; ++b) state.bands[b].line.join(sources[b], n);
    constexpr size_t step = 256;
    for (size_t from = 0; from < n; from += step, dst += 2 * step) {
        const size_t count = std::min(step, n - from);
        alignas(16) float outputs[2][2][step]; // by band and parity
        for (int b = 0; b < 2; ++b)
            for (int parity = 0; parity < 2; ++parity) {
                const Band& band = state.bands[b];
                band.filters[parity].run<1>(band.line, sources[b], from, from + count, outputs[b][parity]);
            }
        for (size_t i = 0; i < count; ++i)
            for (int parity = 0; parity < 2; ++parity)
                store(dst + 2 * i + parity, outputs[1][parity][i] + outputs[0][parity][i]);
    }
    for (int b = 0; b < 2; ++b) state.bands[b].line.advance(sources[b], n);
}

// Integers pass through the banks as floats, so many pairs at a time.
constexpr size_t block = 512;

template <class T>
using ToFloats = ZelStatus (*)(const T*, float*, int);
template <class T>
using FromFloats = ZelStatus (*)(const float*, T*, int, int, int);

template <class T>
ZelStatus forward(State* state, Kind kind, const T* src, float* low, float* high, int len, ToFloats<T> convert)
{
    if (ZelStatus status = checkRecord(state, kind, src, low, high)) return status;
    if (len < 1) return zelErrSize;
    const size_t n = size_t(len);
    if constexpr (std::is_same_v<T, float>)
        analyse(*state, src, low, high, n);
    else
        for (size_t i = 0; i < n; i += block) {
            const size_t count = std::min(block, n - i);
            alignas(16) float samples[2 * block];
            convert(src + 2 * i, samples, int(2 * count));
            analyse(*state, samples, low + i, high + i, count);
        }
    return zelOk;
}

template <class T>
ZelStatus inverse(State* state, Kind kind, const float* low, const float* high, int len, T* dst, FromFloats<T> convert)
{
    if (ZelStatus status = checkRecord(state, kind, low, high)) return status;
    if (len < 1) return zelErrSize;
    if (!dst) return zelErrNullPtr;
    const size_t n = size_t(len);
    if constexpr (std::is_same_v<T, float>)
        synthesise(*state, low, high, dst, n);
    else
        for (size_t i = 0; i < n; i += block) {
            const size_t count = std::min(block, n - i);
            alignas(16) float samples[2 * block];
            synthesise(*state, low + i, high + i, samples, count);
            convert(samples, dst + 2 * i, int(2 * count), zelRoundModeNear, 0);
        }
    return zelOk;
}

} // namespace

#define STATE(initAlloc, release, getDlyLine, setDlyLine, Handle, kind)                                                \
    ZelStatus initAlloc(Handle** ppState, const Zel32f* pTapsLow, int lenLow, int offsLow, const Zel32f* pTapsHigh,    \
                        int lenHigh, int offsHigh)                                                                     \
    {                                                                                                                  \
        return makeState(reinterpret_cast<State**>(ppState), kind, {pTapsLow, lenLow, offsLow},                        \
                         {pTapsHigh, lenHigh, offsHigh});                                                              \
    }                                                                                                                  \
    ZelStatus release(Handle* pState) { return freeState(reinterpret_cast<State*>(pState), kind); }                    \
    ZelStatus getDlyLine(const Handle* pState, Zel32f* pDlyLow, Zel32f* pDlyHigh)                                      \
    {                                                                                                                  \
        return getLines(reinterpret_cast<const State*>(pState), kind, pDlyLow, pDlyHigh);                              \
    }                                                                                                                  \
    ZelStatus setDlyLine(Handle* pState, const Zel32f* pDlyLow, const Zel32f* pDlyHigh)                                \
    {                                                                                                                  \
        return setLines(reinterpret_cast<State*>(pState), kind, pDlyLow, pDlyHigh);                                    \
    }
#define FORWARD(name, initAlloc, release, getDlyLine, setDlyLine, Handle, kind, T, convert)                            \
    STATE(initAlloc, release, getDlyLine, setDlyLine, Handle, kind)                                                    \
    ZelStatus name(const T* pSrc, Zel32f* pDstLow, Zel32f* pDstHigh, int dstLen, Handle* pState)                       \
    {                                                                                                                  \
        return forward<T>(reinterpret_cast<State*>(pState), kind, pSrc, pDstLow, pDstHigh, dstLen, convert);           \
    }
#define INVERSE(name, initAlloc, release, getDlyLine, setDlyLine, Handle, kind, T, convert)                            \
    STATE(initAlloc, release, getDlyLine, setDlyLine, Handle, kind)                                                    \
    ZelStatus name(const Zel32f* pSrcLow, const Zel32f* pSrcHigh, int srcLen, T* pDst, Handle* pState)                 \
    {                                                                                                                  \
        return inverse<T>(reinterpret_cast<State*>(pState), kind, pSrcLow, pSrcHigh, srcLen, pDst, convert);           \
    }

FORWARD(zelsWTFwd_32f, zelsWTFwdInitAlloc_32f, zelsWTFwdFree_32f, zelsWTFwdGetDlyLine_32f, zelsWTFwdSetDlyLine_32f,
        ZelsWTFwdState_32f, fwd32f, Zel32f, nullptr)
FORWARD(zelsWTFwd_8u32f, zelsWTFwdInitAlloc_8u32f, zelsWTFwdFree_8u32f, zelsWTFwdGetDlyLine_8u32f,
        zelsWTFwdSetDlyLine_8u32f, ZelsWTFwdState_8u32f, fwd8u, Zel8u, zelsConvert_8u32f)
FORWARD(zelsWTFwd_8s32f, zelsWTFwdInitAlloc_8s32f, zelsWTFwdFree_8s32f, zelsWTFwdGetDlyLine_8s32f,
        zelsWTFwdSetDlyLine_8s32f, ZelsWTFwdState_8s32f, fwd8s, Zel8s, zelsConvert_8s32f)
FORWARD(zelsWTFwd_16u32f, zelsWTFwdInitAlloc_16u32f, zelsWTFwdFree_16u32f, zelsWTFwdGetDlyLine_16u32f,
        zelsWTFwdSetDlyLine_16u32f, ZelsWTFwdState_16u32f, fwd16u, Zel16u, zelsConvert_16u32f)
FORWARD(zelsWTFwd_16s32f, zelsWTFwdInitAlloc_16s32f, zelsWTFwdFree_16s32f, zelsWTFwdGetDlyLine_16s32f,
        zelsWTFwdSetDlyLine_16s32f, ZelsWTFwdState_16s32f, fwd16s, Zel16s, zelsConvert_16s32f)

INVERSE(zelsWTInv_32f, zelsWTInvInitAlloc_32f, zelsWTInvFree_32f, zelsWTInvGetDlyLine_32f, zelsWTInvSetDlyLine_32f,
        ZelsWTInvState_32f, inv32f, Zel32f, nullptr)
INVERSE(zelsWTInv_32f8u, zelsWTInvInitAlloc_32f8u, zelsWTInvFree_32f8u, zelsWTInvGetDlyLine_32f8u,
        zelsWTInvSetDlyLine_32f8u, ZelsWTInvState_32f8u, inv8u, Zel8u, zelsConvert_32f8u_Sfs)
INVERSE(zelsWTInv_32f8s, zelsWTInvInitAlloc_32f8s, zelsWTInvFree_32f8s, zelsWTInvGetDlyLine_32f8s,
        zelsWTInvSetDlyLine_32f8s, ZelsWTInvState_32f8s, inv8s, Zel8s, wtConvert_32f8s_Sfs)
INVERSE(zelsWTInv_32f16u, zelsWTInvInitAlloc_32f16u, zelsWTInvFree_32f16u, zelsWTInvGetDlyLine_32f16u,
        zelsWTInvSetDlyLine_32f16u, ZelsWTInvState_32f16u, inv16u, Zel16u, zelsConvert_32f16u_Sfs)
INVERSE(zelsWTInv_32f16s, zelsWTInvInitAlloc_32f16s, zelsWTInvFree_32f16s, zelsWTInvGetDlyLine_32f16s,
        zelsWTInvSetDlyLine_32f16s, ZelsWTInvState_32f16s, inv16s, Zel16s, svcConvert_32f16s_Sfs)

} // namespace zel
