// Filtering through a state: samples on their way in and out, the choice of a loop, and the exports.
#include <algorithm>

#include "frame/forms.h"
#include "iir/balanced.h"
#include "iir/kernels.h"
#include "simd/lanes.h"

namespace zel {
using namespace iir;
namespace {

// ---- samples of another type than the taps ----

// n real numbers, or parts of complex ones. Rounds in the caller's direction.
template <class T, class D>
inline void narrow(const T* src, D* dst, size_t n, int scaleFactor)
{
    const auto convert = [scale = Scale<T>(scaleFactor)](auto quad) {
        if constexpr (std::is_same_v<D, float>) {
            return Int4(toFloats(quad));
        } else if constexpr (std::is_same_v<T, float>) {
            return toInts(limited<D>(scale(Float4(quad))));
        } else {
            // With a lower limit too, the conversion is never an invalid operation.
            const Double2 least = Double2{} + std::numeric_limits<D>::min();
            return toInts(limited<D>(Double4{larger(scale(quad.low), least), larger(scale(quad.high), least)}));
        }
    };
    mapQuads(dst, n, convert, src);
}

// Gives filter(x) of one sample, in the type of the taps T.
template <class T, class D, class Filter>
inline void oneSample(const D* src, D* dst, int scaleFactor, Filter filter)
{
    if constexpr (std::is_same_v<T, D>) {
        put(dst, filter(get(src)));
    } else {
        T value = castTo<T>(load(src));
        put(&value, filter(get(&value)));
        narrow(realParts(&value), realParts(dst), parts<T>, scaleFactor);
    }
}

// ---- blocks ----

// Arbitrary order: whether b1 .. bN are a1 .. aN, as in an equaliser at 0 dB. A step cancels these terms in pairs, but
// the loop for blocks sums numerator and feedback apart, and the poles would amplify what its roundings leave.
template <class T>
bool isFlat(Record& record)
{
    const Part<T>*b1 = realParts(record.at<T>(record.taps) + 1), *a1 = b1 + record.order * parts<T>;
    return std::equal(b1, a1, a1);
}

// Filters what a faster loop can take of a block, and tells how many samples that was.
template <class T>
int filterFast(Record& record, const T* src, T* dst, int n)
{
    // Callers can count on the bits of single steps in short blocks, but for float samples in sections.
    const bool floatSections = std::is_same_v<T, float> && record.numBq && !record.samples;
    if (n <= 4 * (floatSections ? 1 : record.count())) return 0;

    if constexpr (std::is_same_v<T, float>)
        if (record.useWeights) {
            filterBalanced(record, src, dst, n & ~3);
            return n & ~3;
        }
    // In a narrow filter of floats, a numerator sum can be smaller than the last bit of the feedback that it joins.
    const bool asSections = std::is_same_v<Part<T>, float> ? record.sectionCount() : record.numBq;
    if (!asSections && isFlat<T>(record)) return 0;
    (asSections ? filterSections<T> : filterArbitrary<T>)(record, src, dst, n);
    return n;
}

template <class T, Sums sums>
void filterBlock(Record& record, const T* src, T* dst, int n)
{
    for (int i = filterFast(record, src, dst, n); i < n; ++i) put(dst + i, step<T, sums>(record, get(src + i)));
}

template <class T, Sums sums, class D>
void filterTransposed(Record& record, const D* src, D* dst, int len, int scaleFactor)
{
    for (int n; len > 0; src += n, dst += n, len -= n) {
        n = std::min(len, blockLen);
        if constexpr (std::is_same_v<T, D>) {
            filterBlock<T, sums>(record, src, dst, n);
        } else {
            T* samples = record.at<T>(record.samples);
            widen(realParts(src), realParts(samples), size_t(n) * parts<T>);
            filterBlock<T, sums>(record, samples, samples, n);
            narrow(realParts(samples), realParts(dst), size_t(n) * parts<T>, scaleFactor);
        }
    }
}

// Direct form 1 only keeps its memory in another way. A call begins by making a transposed delay line of it, and sends
// its last two samples through the sections one by one, to see their inputs and outputs.
constexpr int historyLen = 2;

template <class T>
void beginDf1(Record& record)
{
    T* delay = record.at<T>(record.delay);
    for (int k = 0; k < record.numBq; ++k) {
        const Section<T>& t = record.at<Section<T>>(record.taps)[k];
        const History<T>& h = record.at<History<T>>(record.history)[k];
        // Summed as two steps would, so that the border of a call adds no rounding of its own.
        delay[2 * k] = (t.b1 * h.x1 + (t.b2 * h.x2 + t.c2 * h.y2)) + t.c1 * h.y1;
        delay[2 * k + 1] = t.b2 * h.x1 + t.c2 * h.y1;
    }
}

template <class T, class D>
void continueDf1(Record& record, const D* src, D* dst, int len, int scaleFactor)
{
    auto* history = record.at<History<T>>(record.history);
    const int unseen = std::max(len - historyLen, 0);
    filterTransposed<T, Sums::usual>(record, src, dst, unseen, scaleFactor);
    for (int i = unseen; i < len; ++i)
        oneSample<T>(src + i, dst + i, scaleFactor, [&](T x) {
            for (int k = 0; k < record.numBq; ++k) {
                const T y = sectionStep<T>(record, k, x);
                history[k] = {history[k].x1, x, history[k].y1, y};
                x = y;
            }
            return x;
        });
}

// ---- calls ----

// The order of sums in the calls for one sample, and in short blocks.
template <class State>
constexpr Sums oneSampleSums = Sums::usual;
template <>
constexpr Sums oneSampleSums<ZelsIIRState_64f> = Sums::feedbackFirst;
template <>
constexpr Sums oneSampleSums<ZelsIIRState64f_32f> = Sums::feedbackFirst;
template <>
constexpr Sums oneSampleSums<ZelsIIRState64f_32s> = Sums::feedbackFirst;
template <>
constexpr Sums oneSampleSums<ZelsIIRState_64fc> = Sums::delayBetween;
template <class State>
constexpr Sums blockSums = std::is_same_v<State, ZelsIIRState64f_32s> ? Sums::usual : oneSampleSums<State>;

template <class State, class D>
ZelStatus filter(const D* src, D* dst, int len, State* state, int scaleFactor = 0)
{
    if (ZelStatus status = check(len, state, src, dst)) return status;
    const Zel32s id = kindOf(state);
    if (!Type<State>::any(id)) return zelErrKindMismatch;
    Record& record = recordOf(state);
    if (Type<State>::transposed(id)) {
        filterTransposed<TapOf<State>, blockSums<State>>(record, src, dst, len, scaleFactor);
    } else if constexpr (Type<State>::hasDf1) {
        beginDf1<TapOf<State>>(record);
        continueDf1<TapOf<State>>(record, src, dst, len, scaleFactor);
    }
    return zelOk;
}

template <class State, class D>
ZelStatus filterOne(D src, D* dst, State* state, int scaleFactor = 0)
{
    using T = TapOf<State>;
    if (!state || !dst) return zelErrNullPtr;
    if (!Type<State>::transposed(kindOf(state))) return zelErrKindMismatch;
    oneSample<T>(&src, dst, scaleFactor,
                 [=](Number<T> x) { return step<T, oneSampleSums<State>>(recordOf(state), x); });
    return zelOk;
}

// ---- several channels ----

// How many channels come before the first bad group, and why that is bad.
struct GoodChannels {
    int count;
    ZelStatus status;
};

template <class State, class D>
GoodChannels checkChannels(const D* const* sources, D* const* destinations, int channels, State* const* states,
                           int group)
{
    const auto hasNull = [=](int c) { return !load(states + c) || !load(sources + c) || !load(destinations + c); };
    for (int first = 0, end; first < channels; first = end) {
        end = first + std::min(group, channels - first);
        // Floats have all pointers of a pair tested before its kinds, integers one channel after the other.
        if (std::is_same_v<D, float> && hasNull(end - 1)) return {first, zelErrNullPtr};
        for (int c = first; c < end; ++c) {
            if (hasNull(c)) return {first, zelErrNullPtr};
            if (kindOf(load(states + c)) != kindOf(load(states))) return {first, zelErrKindMismatch};
        }
    }
    return {channels, zelOk};
}

// Four float channels with as many sections each go into the lanes of a vector. Tells whether these were such.
bool filterFourChannels(const float* const* sources, float* const* destinations, int len,
                        ZelsIIRState_32f* const* states)
{
    Record* records[4];
    const float* src[4];
    float* dst[4];
    for (int c = 0; c < 4; ++c) {
        records[c] = &recordOf(load(states + c));
        src[c] = load(sources + c), dst[c] = load(destinations + c);
        if (records[c]->numBq != records[0]->numBq) return false;
    }
    const bool df1 = records[0]->history;
    const int done = (df1 ? len - historyLen : len) & ~3;
    if (done < 32) return false; // not worth gathering the taps

    if (df1)
        for (Record* record : records) beginDf1<float>(*record);
    filterInLanes(records, src, dst, done);
    for (int c = 0; c < 4; ++c)
        (df1 ? continueDf1<float, float> : filterTransposed<float, Sums::usual, float>)(*records[c], src[c] + done,
                                                                                        dst[c] + done, len - done, 0);
    return true;
}

} // namespace

ZelStatus zelsIIR_32f_P(const Zel32f* const* ppSrc, Zel32f* const* ppDst, int len, int numChannels,
                        ZelsIIRState_32f* const* ppState)
{
    using Kinds = Type<ZelsIIRState_32f>;
    if (ZelStatus status = check(len, ppState, ppSrc, ppDst)) return status;
    if (numChannels < 1) return zelErrChannelCount;
    if (!load(ppState)) return zelErrNullPtr;
    const Zel32s id = kindOf(load(ppState));
    if (id != Kinds::id(Form::sections) && id != Kinds::id(Form::df1)) return zelErrKindMismatch;
    const GoodChannels good = checkChannels(ppSrc, ppDst, numChannels, ppState, 2);
    for (int c = 0; c < good.count; ++c)
        if (good.count - c >= 4 && filterFourChannels(ppSrc + c, ppDst + c, len, ppState + c))
            c += 3;
        else
            zelsIIR_32f(load(ppSrc + c), load(ppDst + c), len, load(ppState + c));
    return good.status;
}
ZelStatus zelsIIR_32f_IP(Zel32f* const* ppSrcDst, int len, int numChannels, ZelsIIRState_32f* const* ppState)
{
    return zelsIIR_32f_P(ppSrcDst, ppSrcDst, len, numChannels, ppState);
}

ZelStatus zelsIIR64f_32s_PSfs(const Zel32s* const* ppSrc, Zel32s* const* ppDst, int len, int numChannels,
                              ZelsIIRState64f_32s* const* ppState, const int* pScaleFactor)
{
    using Kinds = Type<ZelsIIRState64f_32s>;
    if (ZelStatus status = check(len, ppState, ppSrc, ppDst, pScaleFactor)) return status;
    if (numChannels < 1) return zelErrNumChannels;
    if (!load(ppState)) return zelErrNullPtr;
    const Zel32s id = kindOf(load(ppState));
    if (!Kinds::any(id)) return zelErrKindMismatch;
    const bool inPairs = id == Kinds::id(Form::sections) || (id == Kinds::id(Form::df1) && len > 1);
    const GoodChannels good = checkChannels(ppSrc, ppDst, numChannels, ppState, inPairs ? 2 : 1);
    for (int c = 0; c < good.count; ++c)
        zelsIIR64f_32s_Sfs(load(ppSrc + c), load(ppDst + c), len, load(ppState + c), load(pScaleFactor + c));
    return good.status;
}
ZelStatus zelsIIR64f_32s_IPSfs(Zel32s* const* ppSrcDst, int len, int numChannels, ZelsIIRState64f_32s* const* ppState,
                               const int* pScaleFactor)
{
    return zelsIIR64f_32s_PSfs(ppSrcDst, ppSrcDst, len, numChannels, ppState, pScaleFactor);
}

#define FILTER(name, inPlace, one, State)                                                                              \
    ZelStatus name(const DataOf<State>* pSrc, DataOf<State>* pDst, int len, State* pState)                             \
    {                                                                                                                  \
        return filter(pSrc, pDst, len, pState);                                                                        \
    }                                                                                                                  \
    ZelStatus inPlace(DataOf<State>* pSrcDst, int len, State* pState) { return name(pSrcDst, pSrcDst, len, pState); }  \
    ZelStatus one(DataOf<State> src, DataOf<State>* pDstVal, State* pState) { return filterOne(src, pDstVal, pState); }
#define FILTER_SCALED(name, inPlace, one, State)                                                                       \
    ZelStatus name(const DataOf<State>* pSrc, DataOf<State>* pDst, int len, State* pState, int scaleFactor)            \
    {                                                                                                                  \
        return filter(pSrc, pDst, len, pState, scaleFactor);                                                           \
    }                                                                                                                  \
    ZelStatus inPlace(DataOf<State>* pSrcDst, int len, State* pState, int scaleFactor)                                 \
    {                                                                                                                  \
        return name(pSrcDst, pSrcDst, len, pState, scaleFactor);                                                       \
    }                                                                                                                  \
    ZelStatus one(DataOf<State> src, DataOf<State>* pDstVal, State* pState, int scaleFactor)                           \
    {                                                                                                                  \
        return filterOne(src, pDstVal, pState, scaleFactor);                                                           \
    }
FILTER(zelsIIR_32f, zelsIIR_32f_I, zelsIIROne_32f, ZelsIIRState_32f)
FILTER(zelsIIR_32fc, zelsIIR_32fc_I, zelsIIROne_32fc, ZelsIIRState_32fc)
FILTER(zelsIIR_64f, zelsIIR_64f_I, zelsIIROne_64f, ZelsIIRState_64f)
FILTER(zelsIIR_64fc, zelsIIR_64fc_I, zelsIIROne_64fc, ZelsIIRState_64fc)
FILTER(zelsIIR64f_32f, zelsIIR64f_32f_I, zelsIIROne64f_32f, ZelsIIRState64f_32f)
FILTER(zelsIIR64fc_32fc, zelsIIR64fc_32fc_I, zelsIIROne64fc_32fc, ZelsIIRState64fc_32fc)
FILTER_SCALED(zelsIIR32f_16s_Sfs, zelsIIR32f_16s_ISfs, zelsIIROne32f_16s_Sfs, ZelsIIRState32f_16s)
FILTER_SCALED(zelsIIR32fc_16sc_Sfs, zelsIIR32fc_16sc_ISfs, zelsIIROne32fc_16sc_Sfs, ZelsIIRState32fc_16sc)
FILTER_SCALED(zelsIIR32s_16s_Sfs, zelsIIR32s_16s_ISfs, zelsIIROne32s_16s_Sfs, ZelsIIRState32s_16s)
FILTER_SCALED(zelsIIR32sc_16sc_Sfs, zelsIIR32sc_16sc_ISfs, zelsIIROne32sc_16sc_Sfs, ZelsIIRState32sc_16sc)
FILTER_SCALED(zelsIIR64f_16s_Sfs, zelsIIR64f_16s_ISfs, zelsIIROne64f_16s_Sfs, ZelsIIRState64f_16s)
FILTER_SCALED(zelsIIR64fc_16sc_Sfs, zelsIIR64fc_16sc_ISfs, zelsIIROne64fc_16sc_Sfs, ZelsIIRState64fc_16sc)
FILTER_SCALED(zelsIIR64f_32s_Sfs, zelsIIR64f_32s_ISfs, zelsIIROne64f_32s_Sfs, ZelsIIRState64f_32s)
FILTER_SCALED(zelsIIR64fc_32sc_Sfs, zelsIIR64fc_32sc_ISfs, zelsIIROne64fc_32sc_Sfs, ZelsIIRState64fc_32sc)

} // namespace zel
