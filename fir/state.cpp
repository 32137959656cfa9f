// Sizes, construction and release of FIR states, and access to their taps and their history.
#include <cassert>
#include <new>

#include "fir/line.h"
#include "fir/polyphase.h"
#include "fir/quantise.h"
#include "fir/sizes.h"
#include "zelsp/fir.h"

namespace zel {
namespace {

using namespace fir;

// ---- taps and history ----

// Given is the type in which the caller has the taps.
template <class P, class Given>
__attribute__((noinline)) void storeTaps(Record<P>* rec, const Given* taps, [[maybe_unused]] int tapsFactor)
{
    using Work = typename P::Work;
    // The count comes from the record, not from the caller, so a later setTaps() must hand over as
    // many taps as the state was built with.
    const size_t n = rec->tapsLen;
    // This reversed copy is the one getTaps() reads back; the spectrum and the rows below are
    // derived from it and have to be renewed whenever it changes.
    Work* reversed = areaAt<Work>(rec, rec->taps);
    if constexpr (isFloat<Work>) {
        copyReversed(taps, reversed, n);
        // build() sets fftLen to -1 and raises it only for single-rate states that have a
        // transform planned, so other floating-point states stop at the reversed copy.
        if (rec->fftLen > 0) {
            const FftConvolver<Work> fft = convolverOf<Work>(rec);
            // Reversing the reversed copy gives the caller's order again, now in the working type.
            // The spectrum area itself holds these taps as the input of setTaps(), so no further
            // buffer is needed.
            copyReversed(reversed, fft.spectrum, n);
            fft.setTaps(fft.spectrum, n);
        }
    } else {
        // One quantiser looks at all the numbers before any is converted, so all taps share a
        // single factor. Complex taps count as two numbers each: 5 of them give 10, and real and
        // imaginary parts are scaled alike.
        const Quantiser<Part<Given>> quantiser(realParts(taps), n * parts<Given>, P::isMulti(rec->kindId));
        for (size_t i = 0; i < n; ++i) reversed[i] = byParts<Work>(load(taps + (n - 1 - i)), quantiser);
        // The factor belongs to the taps just written and has to be stored with them: getTaps()
        // multiplies by its power of two, and getTapsAndFactor() reports it.
        rec->tapsFactor = quantiser.factor(tapsFactor);
    }
    // With an up factor of 1, rows and taps are the same area, so there is nothing to sort.
    // Otherwise the rows are a second copy, which would keep the old taps if this step were left
    // out.
    if (rec->upFactor > 1) sortIntoRows(reversed, n, rec->upFactor, areaAt<Work>(rec, rec->rows));
}

// Replaces the taps of a finished state and leaves its history and position as they are. Families
// whose export has no factor argument get the default of 0.
template <class P, class Given>
ZelStatus setTaps(const Given* pTaps, void* pState, int tapsFactor = 0)
{
    // The pointers come first because kindOf() has to read the state.
    if (!pState || !pTaps) return zelErrNullPtr;
    // The kind is checked before the record is used as a Record<P>, since the caller's typed
    // pointer says nothing about which form was built behind it.
    if (!P::hasHistory(kindOf(pState))) return zelErrKindMismatch;
    storeTaps<P>(recordOf<P>(pState), pTaps, tapsFactor);
    return zelOk;
}

// Copies the taps out in the caller's order and type. Integer taps that were given as floats come
// back as quantised, so they may differ a little from what was set.
template <class P, class Given>
ZelStatus getTaps(const void* pState, Given* pTaps)
{
    using Work = typename P::Work;
    if (!pState || !pTaps) return zelErrNullPtr;
    // Kinds without a history are turned away, with one exception: streams with integer taps may
    // have them read. Streams with floating-point taps get the mismatch error.
    if (!P::hasHistory(kindOf(pState)) && (isFloat<Work> || !P::isStream(kindOf(pState)))) return zelErrKindMismatch;
    const auto* rec = recordOf<P>(pState);
    // Converts one part of a tap from the working type to the type the caller wants. The first
    // case needs no scaling, because both types are integers or both are floating-point.
    const auto asGiven = [=](auto tap) {
        // In the second case the stored integer is scaled by its factor: a tap of 3 with a factor
        // of -2 gives 3 / 4 = 0.75. In the third, NaN becomes 0 and the rest is held within 32
        // bits, as C++ doesn't define the conversion of a double that an integer can't hold.
        if constexpr (isFloat<Work> == isFloat<Given>)
            return tap;
        else if constexpr (isFloat<Given>)
            return ldexpf(tap, rec->tapsFactor);
        else
            return tap != tap ? 0 : std::clamp<double>(tap, INT32_MIN, INT32_MAX);
    };
    // The index runs backwards to undo the order of storeTaps(): of three taps, the caller's first
    // is reversed[2] and the last is reversed[0].
    const Work* reversed = areaAt<Work>(rec, rec->taps);
    for (int i = 0; i < rec->tapsLen; ++i) store(pTaps + i, byParts<Given>(reversed[rec->tapsLen - 1 - i], asGiven));
    return zelOk;
}

// Reads the taps as they are stored, without scaling, and the factor that goes with them; a caller
// needs both to know the real values.
template <class P>
ZelStatus getTapsAndFactor(const void* pState, typename P::Tap* pTaps, int* pTapsFactor)
{
    if (!pTapsFactor) return zelErrNullPtr;
    // getTaps() also checks the state and its kind, so the record may be read for its factor only
    // after it succeeds. On an error *pTapsFactor keeps its value.
    if (ZelStatus status = getTaps<P>(pState, pTaps)) return status;
    store(pTapsFactor, recordOf<P>(pState)->tapsFactor);
    return zelOk;
}

// Replaces the history. build() uses it too, for the first filling of the line, so a new state and
// a reset one start out alike.
template <class P>
ZelStatus setDlyLine(void* pState, const typename P::Data* pDlyLine)
{
    // Only the state is checked for null. pDlyLine goes to copyReversed() as it is, because the
    // history is an optional argument of the Init functions as well.
    if (!pState) return zelErrNullPtr;
    if (!P::hasHistory(kindOf(pState))) return zelErrKindMismatch;
    auto* rec = recordOf<P>(pState);
    copyReversed(pDlyLine, areaAt<typename P::Work>(rec, rec->dlyLine), rec->dlyLen);
    // The new history lies at the very start of the line, so the position has to go back there.
    // With the old index, the next reader would start somewhere in the middle of it.
    rec->dlyIndex = 0;
    return zelOk;
}

// Gives back the current history in the order setDlyLine() takes it, so that the result can be put
// into another state of the same shape.
template <class P>
ZelStatus getDlyLine(const void* pState, typename P::Data* pDlyLine)
{
    if (!pState || !pDlyLine) return zelErrNullPtr;
    if (!P::hasHistory(kindOf(pState))) return zelErrKindMismatch;
    const auto* rec = recordOf<P>(pState);
    // The history moves along the line as samples are filtered, and dlyIndex tells where its
    // dlyLen samples begin now. The second reversal undoes the one made on storing.
    copyReversed(areaAt<typename P::Work>(rec, rec->dlyLine) + rec->dlyIndex, pDlyLine, rec->dlyLen);
    return zelOk;
}

// ---- sizes and construction ----

// What a caller asks for, beside the arrays.
struct Request {
    // The form the caller asked for. The one that is built may differ, see formToBuild(), and both
    // matter for the size.
    Form form;
    int tapsLen;
    // Single-rate requests leave the rates at their defaults, while size queries fill in the
    // factors but pass phases of 0.
    Rates rates = {};
    // Meaningful only for integer taps; storeTaps() ignores it for floating-point ones.
    int tapsFactor = 0;
    // Only the 16-bit streams let the caller choose this. The others keep the default, which
    // always passes the range check in create().
    int roundMode = zelRoundModeNear;
};

// Where the rate doesn't change, some pairs make a single-rate state when they are asked for a multi-rate one.
template <class P>
Form formToBuild(const Request& r)
{
    // The first test holds for real float or double taps only, as a complex type isn't a
    // floating-point type to the standard library. Fir64fc_32sc is the one complex pair added by
    // name; the other complex and all integer pairs stay multi-rate even at 1:1.
    constexpr bool fallsBack = std::is_floating_point_v<typename P::Tap> || std::is_same_v<P, Fir64fc_32sc>;
    return fallsBack && r.form == Form::multi && r.rates.up == 1 && r.rates.down == 1 ? Form::single : r.form;
}

// The plan for filtering by transform. For Fir_32s it depends on `allocated`, so stateSize() and
// build() must be called with the same flag, or the areas laid out wouldn't match the bytes
// reserved.
template <class P>
FftPlan<typename P::Tap> fftPlan(int tapsLen, bool allocated)
{
    if constexpr (std::is_same_v<P, Fir_32s>)
        return {tapsLen, allocated ? 32 : INT32_MAX};
    else
        return {tapsLen};
}

// The number of bytes build() may use, counted in 64 bits so that a huge request gives a large
// number and not a wrapped one. The callers test it with fitsInt().
template <class P, class Given>
__attribute__((noinline)) int64_t stateSize(const Request& r, bool allocated)
{
    using Tap = typename P::Tap;
    // A lambda, so that the multi-rate measures are worked out only for the forms that need them.
    const auto multiRateSize = [&] { return MultiRate<Tap>(r.tapsLen, r.rates).size(r.form); };
    if constexpr (isFloat<Tap>) {
        // The built form decides here, not the requested one: a real float filter asked for at 1:1
        // is sized as single-rate. Streams of floats go the same way, whatever their rates.
        if (formToBuild<P>(r) == Form::multi) return multiRateSize();
        const int64_t size = singleRateSize<P>(r.tapsLen) + fftPlan<P>(r.tapsLen, allocated).bytes();
        // Complex taps with a multi-rate request get here only through the 1:1 fallback of
        // Fir64fc_32sc. The larger of the two sizes is taken, and since the line gets what is left
        // over, a surplus just makes the line longer.
        return parts<Tap> == 2 && r.form == Form::multi ? std::max(size, multiRateSize()) : size;
    } else {
        // Integer taps have no transform, so each form has its own plain formula.
        if (r.form == Form::single) return singleRateSize<P>(r.tapsLen);
        if (r.form == Form::stream) return streamSize_16s(r.tapsLen);
        // Serves both multi-rate forms. Float taps that become integers add their own size and 16
        // bytes: 10 taps of 4 bytes add 56. No area is laid out for this part, so it ends up in
        // the line.
        return multiRateSize() + (isFloat<Given> ? int64_t(sizeof(Given)) * r.tapsLen + 16 : 0);
    }
}

// Answers for a buffer the caller provides, hence `allocated` is false, as it is in init(). *pSize
// is written only on success.
template <class P, class Given>
ZelStatus getStateSize(Request r, int* pSize)
{
    if (!pSize) return zelErrNullPtr;
    if (ZelStatus status = checkShape(r.tapsLen, r.rates)) return status;
    const int64_t size = stateSize<P, Given>(r, false);
    // The result is an int, so a state whose 64-bit size doesn't fit is reported as an error and
    // not cut off.
    if (!fitsInt(size)) return zelErrSize;
    store(pSize, int(size));
    return zelOk;
}

// Makes a state in `size` bytes.
template <class P, class Given>
void* build(const Request& r, const Given* taps, const typename P::Data* history, Zel8u* memory, int64_t size,
            [[maybe_unused]] bool allocated)
{
    using Work = typename P::Work;
    // From here on the built form counts. A 1:1 request that fell back gets the kind of a
    // single-rate state, and later calls treat it as one.
    const Form form = formToBuild<P>(r);
    // Only single-rate states with 8-byte parts, Fir_32s excepted, start on a 32-byte boundary;
    // the rest start on 16.
    const bool wide = sizeof(Part<Work>) == 8 && form == Form::single && !std::is_same_v<P, Fir_32s>;
    // The record may begin some bytes into the memory, and lineLen below makes up for that. The
    // braces clear the fields that have no initialiser of their own, so those that don't apply to
    // this form are zero.
    auto* rec = new (alignUp(memory, wide ? 32 : 16)) Record<P>{};
    rec->kindId = P::id(form);
    rec->tapsLen = r.tapsLen;
    rec->upFactor = r.rates.up;
    rec->upPhase = r.rates.upPhase;
    rec->downFactor = r.rates.down;
    rec->downPhase = r.rates.downPhase;
    // Raising the rate puts zeros between the samples, so only every up-th tap meets a real one.
    // With 7 taps and an up factor of 3, the history is 3 samples and not 7.
    rec->dlyLen = ceilDiv(r.tapsLen, r.rates.up);

    // Areas follow the record and are kept as offsets from it, not as pointers. The order of the
    // add() calls fixes where each area lies.
    Layout layout(sizeof *rec, 16);
    rec->taps = layout.add<Work>(r.tapsLen);
    // Without a raised rate the rows are the taps themselves, which saves an area and lets readers
    // use `rows` in both cases.
    rec->rows = r.rates.up > 1 ? layout.add<Work>(r.tapsLen) : rec->taps;
    if constexpr (isFloat<Work>) {
        // Anything not above 0 means no transform. This has to be set before storeTaps() runs,
        // which looks at it.
        rec->fftLen = -1;
        if (form == Form::multi) {
            const MultiRate<Work> measures(r.tapsLen, r.rates);
            rec->bridgeLen = Zel32s(measures.bridgeLen());
            // The product is formed in 64 bits and capped, so that the narrowing to 32 bits can't
            // turn a large count into a negative one.
            rec->headCount = Zel32s(std::min<int64_t>(measures.headIterations() * r.rates.up, INT32_MAX));
            rec->mrMode = measures.mode();
        } else if (const auto fft = fftPlan<P>(r.tapsLen, allocated); form == Form::single && fft.order) {
            // The order is a power of two: 10 gives 1024 points. An order of 0 means the plan has
            // no transform, and then this branch isn't taken.
            rec->fftLen = 1 << fft.order;
            // The transforms are fastest on whole cache lines.
            layout.size = offsetOf(rec, alignUp(areaAt<Zel8u>(rec, Offset(layout.size))));
            // The padding just added depends on the address of the record and not only on its
            // offsets, so two states of the same shape can have their areas at different
            // distances.
            rec->tapsSpectrum = layout.add<Work>(rec->fftLen);
            rec->fftBlock = layout.add<Work>(rec->fftLen);
            rec->fftWork = layout.add<Zel8u>(fft.sizes.work);
            // Room for the transform's own tables, which storeTaps() needs for the spectrum; they
            // must therefore be ready before it is called.
            Zel8u* spec = areaAt<Zel8u>(rec, layout.add<Zel8u>(fft.sizes.record));
            // Scratch for init() only. It isn't added to the layout, so the delay line will lie
            // over it, and init() has to be finished before the history is written.
            Zel8u* unusedYet = areaAt<Zel8u>(rec, Offset(layout.size));
            // The address init() returns is kept, and not `spec`, as the two need not be equal.
            rec->fftSpec = offsetOf(rec, FftConvolver<Work>::init(fft.variant, fft.order, spec, unusedYet));
        }
    } else {
        // Only states with integer taps record a rounding mode.
        rec->roundMode = r.roundMode;
    }
    // The line is what the size leaves over, and every size leaves room for an iteration, or feed() would never end.
    rec->dlyLine = Offset(layout.size);
    // Both the bytes skipped for alignment and the areas before the line are taken off. With a
    // size of 1000, 12 bytes skipped, 400 used and 4-byte samples, the line holds 588 / 4 = 147.
    rec->lineLen = Zel32s((size - offsetOf(memory, rec) - layout.size) / int64_t(sizeof(Work)));
    // One iteration takes downFactor samples, so at least that many must fit behind the history.
    // This is tested only where assertions are compiled in.
    assert(!P::hasHistory(rec->kindId) || rec->lineLen - rec->dlyLen >= r.rates.down);

    // Must come after all the offsets, fftLen and upFactor are set, since storeTaps() finds its
    // areas and its branches through them.
    storeTaps<P>(rec, taps, r.tapsFactor);
    // Streams pass a null history and keep none, so their line isn't filled here.
    if (P::hasHistory(rec->kindId)) setDlyLine<P>(rec, history);
    return rec;
}

// Init, and with `allocated` InitAlloc.
template <class P, class State, class Given>
__attribute__((noinline)) ZelStatus create(State** ppState, const Given* pTaps, Request r,
                                           const typename P::Data* pDlyLine, bool allocated, Zel8u* pBuffer)
{
    using Tap = typename P::Tap;
    // True only for a multi-rate state that is really built as one; streams and requests that fell
    // back to single-rate don't count.
    const bool multi = formToBuild<P>(r) == Form::multi;
    // The multi-rate InitAlloc that make integers of float taps look at lengths and factors before the pointers.
    const bool lengthsFirst = multi && allocated && isFloat<Given> && !isFloat<Tap>;
    // The phases are passed as 0, so a bad phase isn't noticed yet. With null taps, a bad length
    // is reported as such, but a bad phase alone gives the null pointer error.
    if (lengthsFirst)
        if (ZelStatus status = checkShape(r.tapsLen, {r.rates.up, 0, r.rates.down, 0})) return status;
    // pBuffer is required only for Init, because initAlloc() always passes null for it.
    if (!ppState || !pTaps || (!allocated && !pBuffer)) return zelErrNullPtr;
    if (ZelStatus status = checkShape(r.tapsLen, r.rates)) return status;
    // All the returns up to this one leave *ppState untouched, whatever the family.
    if (r.roundMode < zelRoundModeZero || r.roundMode > zelRoundModeHalfAway) return zelErrRoundMode;

    // The same flag goes to build() below, so that both work from one transform plan.
    const int64_t size = stateSize<P, Given>(r, allocated);
    // Four iterations may not be longer than an int can count on the fine grid, but for streams of floats.
    const uint64_t periodEnd = 4 * uint64_t(r.rates.up) * uint64_t(r.rates.down) + r.rates.downPhase;
    // The period is 4 * up * down + downPhase. Factors of 1000 and 1000 give about 4 million,
    // which is fine; 30000 and 30000 give 3.6 billion, which is beyond an int. Even the largest
    // int factors stay below 2^64, so the sum itself doesn't wrap.
    const bool isFloatStream = isFloat<Tap> && r.form == Form::multiStream;
    const bool tooFine = periodEnd >= INT32_MAX && !isFloatStream;
    // Shared by both ways of construction; the unnamed third argument is there for the signature
    // allocateRecord() expects. The pointer is stored only once the state is complete, and
    // building has no failure of its own.
    const auto init = [&](State** ppNew, Zel8u* memory, Zel8u*) {
        store(ppNew, static_cast<State*>(build<P>(r, pTaps, pDlyLine, memory, size, allocated)));
        return zelOk;
    };
    // A grid too fine or a size beyond an int is reported as a lack of memory before anything is
    // built, even by Init, which allocates nothing.
    const ZelStatus status = tooFine || !fitsInt(size) ? zelErrMemAlloc
                             : allocated               ? allocateRecord<Record<P>>(ppState, size, 0, init)
                                                       : init(ppState, pBuffer, nullptr);
    // A failure leaves *ppState as it was, but with multi-rate states of floating-point taps: real ones always store a
    // null, complex ones where the grid is too fine.
    const bool failsToNull = multi && isFloat<Tap> && (parts<Tap> == 1 || tooFine);
    // ppState is known not to be null by now. The early returns above don't pass here, so a bad
    // argument never clears the caller's pointer.
    if (status && failsToNull) store<State*>(ppState, nullptr);
    return status;
}

// Builds in the caller's buffer, which must be at least as large as the matching size query says
// and has to outlive the state.
template <class P, class State, class Given>
ZelStatus init(State** ppState, const Given* pTaps, Request r, const typename P::Data* pDlyLine, Zel8u* pBuffer)
{
    return create<P>(ppState, pTaps, r, pDlyLine, false, pBuffer);
}

// Builds in memory of its own, which the caller gives back through the Free function of the same
// family.
template <class P, class State, class Given>
ZelStatus initAlloc(State** ppState, const Given* pTaps, Request r, const typename P::Data* pDlyLine)
{
    return create<P>(ppState, pTaps, r, pDlyLine, true, nullptr);
}

// Frees a state made by InitAlloc. Unlike setTaps() it accepts streams, so the stream exports
// below need no Free functions of their own.
template <class P>
ZelStatus release(void* pState)
{
    if (!pState) return zelErrNullPtr;
    // Read before the record is touched, so a state of another type gives an error and isn't
    // released.
    if (!P::hasHistory(kindOf(pState)) && !P::isStream(kindOf(pState))) return zelErrKindMismatch;
    // The counterpart of allocateRecord() in create(). Init never calls that one; its buffer stays
    // with the caller.
    releaseRecord(recordOf<P>(pState));
    return zelOk;
}

} // namespace

// ---- the exports ----

// clang-format off
#define SINGLE_RATE(getSizeName, initName, allocName, P, State, Given)                                                 \
    ZelStatus getSizeName(int tapsLen, int* pSize) { return getStateSize<P, Given>({Form::single, tapsLen}, pSize); }  \
    ZelStatus initName(State** ppState, const Given* pTaps, int tapsLen, const P::Data* pDlyLine, Zel8u* pBuffer)      \
    { return init<P>(ppState, pTaps, {Form::single, tapsLen}, pDlyLine, pBuffer); }                                    \
    ZelStatus allocName(State** ppState, const Given* pTaps, int tapsLen, const P::Data* pDlyLine)                     \
    { return initAlloc<P>(ppState, pTaps, {Form::single, tapsLen}, pDlyLine); }
// The variant for integer taps that come with a factor. The empty braces keep the default rates
// and are needed to reach tapsFactor, which follows them in Request.
#define SINGLE_RATE_FACTOR(getSizeName, initName, allocName, P, State)                                                 \
    ZelStatus getSizeName(int tapsLen, int* pSize) { return getStateSize<P, P::Tap>({Form::single, tapsLen}, pSize); } \
    ZelStatus initName(State** ppState, const P::Tap* pTaps, int tapsLen, int tapsFactor, const P::Data* pDlyLine,     \
                       Zel8u* pBuffer)                                                                                 \
    { return init<P>(ppState, pTaps, {Form::single, tapsLen, {}, tapsFactor}, pDlyLine, pBuffer); }                    \
    ZelStatus allocName(State** ppState, const P::Tap* pTaps, int tapsLen, int tapsFactor, const P::Data* pDlyLine)    \
    { return initAlloc<P>(ppState, pTaps, {Form::single, tapsLen, {}, tapsFactor}, pDlyLine); }
// Given differs from the tap type of the pair where float taps become integers, as in the names
// ending in 16s32f and 16sc32fc. Those share a state type with the variants that take a factor, so
// the taps of one state can be read either way. Fir_32s has no multi-rate or history exports, only
// its own Free further down.
SINGLE_RATE(zelsFIRGetStateSize_32f, zelsFIRInit_32f, zelsFIRInitAlloc_32f, Fir_32f, ZelsFIRState_32f, Zel32f)
SINGLE_RATE(zelsFIRGetStateSize_32fc, zelsFIRInit_32fc, zelsFIRInitAlloc_32fc, Fir_32fc, ZelsFIRState_32fc, Zel32fc)
SINGLE_RATE(zelsFIRGetStateSize_64f, zelsFIRInit_64f, zelsFIRInitAlloc_64f, Fir_64f, ZelsFIRState_64f, Zel64f)
SINGLE_RATE(zelsFIRGetStateSize_64fc, zelsFIRInit_64fc, zelsFIRInitAlloc_64fc, Fir_64fc, ZelsFIRState_64fc, Zel64fc)
SINGLE_RATE(zelsFIRGetStateSize32f_16s, zelsFIRInit32f_16s,
            zelsFIRInitAlloc32f_16s, Fir32f_16s, ZelsFIRState32f_16s, Zel32f)
SINGLE_RATE(zelsFIRGetStateSize32fc_16sc, zelsFIRInit32fc_16sc,
            zelsFIRInitAlloc32fc_16sc, Fir32fc_16sc, ZelsFIRState32fc_16sc, Zel32fc)
SINGLE_RATE(zelsFIRGetStateSize64f_16s, zelsFIRInit64f_16s,
            zelsFIRInitAlloc64f_16s, Fir64f_16s, ZelsFIRState64f_16s, Zel64f)
SINGLE_RATE(zelsFIRGetStateSize64fc_16sc, zelsFIRInit64fc_16sc,
            zelsFIRInitAlloc64fc_16sc, Fir64fc_16sc, ZelsFIRState64fc_16sc, Zel64fc)
SINGLE_RATE(zelsFIRGetStateSize64f_32s, zelsFIRInit64f_32s,
            zelsFIRInitAlloc64f_32s, Fir64f_32s, ZelsFIRState64f_32s, Zel64f)
SINGLE_RATE(zelsFIRGetStateSize64fc_32sc, zelsFIRInit64fc_32sc,
            zelsFIRInitAlloc64fc_32sc, Fir64fc_32sc, ZelsFIRState64fc_32sc, Zel64fc)
SINGLE_RATE(zelsFIRGetStateSize64f_32f, zelsFIRInit64f_32f,
            zelsFIRInitAlloc64f_32f, Fir64f_32f, ZelsFIRState64f_32f, Zel64f)
SINGLE_RATE(zelsFIRGetStateSize64fc_32fc, zelsFIRInit64fc_32fc,
            zelsFIRInitAlloc64fc_32fc, Fir64fc_32fc, ZelsFIRState64fc_32fc, Zel64fc)
SINGLE_RATE(zelsFIRGetStateSize_32s, zelsFIRInit_32s, zelsFIRInitAlloc_32s, Fir_32s, ZelsFIRState_32s, Zel32s)
SINGLE_RATE(zelsFIRGetStateSize32s_16s32f, zelsFIRInit32s_16s32f,
            zelsFIRInitAlloc32s_16s32f, Fir32s_16s, ZelsFIRState32s_16s, Zel32f)
SINGLE_RATE(zelsFIRGetStateSize32sc_16sc32fc, zelsFIRInit32sc_16sc32fc,
            zelsFIRInitAlloc32sc_16sc32fc, Fir32sc_16sc, ZelsFIRState32sc_16sc, Zel32fc)
SINGLE_RATE_FACTOR(zelsFIRGetStateSize_16s, zelsFIRInit_16s, zelsFIRInitAlloc_16s, Fir_16s, ZelsFIRState_16s)
SINGLE_RATE_FACTOR(zelsFIRGetStateSize32s_16s, zelsFIRInit32s_16s,
                   zelsFIRInitAlloc32s_16s, Fir32s_16s, ZelsFIRState32s_16s)
SINGLE_RATE_FACTOR(zelsFIRGetStateSize32sc_16sc, zelsFIRInit32sc_16sc,
                   zelsFIRInitAlloc32sc_16sc, Fir32sc_16sc, ZelsFIRState32sc_16sc)

#define MULTI_RATE(getSizeName, initName, allocName, P, State, Given)                                                  \
    ZelStatus getSizeName(int tapsLen, int up, int down, int* pSize)                                                   \
    { return getStateSize<P, Given>({Form::multi, tapsLen, {up, 0, down, 0}}, pSize); }                                \
    ZelStatus initName(State** ppState, const Given* pTaps, int tapsLen, int up, int upPhase, int down, int downPhase, \
                       const P::Data* pDlyLine, Zel8u* pBuffer)                                                        \
    { return init<P>(ppState, pTaps, {Form::multi, tapsLen, {up, upPhase, down, downPhase}}, pDlyLine, pBuffer); }     \
    ZelStatus allocName(State** ppState, const Given* pTaps, int tapsLen, int up, int upPhase, int down,               \
                        int downPhase, const P::Data* pDlyLine)                                                        \
    { return initAlloc<P>(ppState, pTaps, {Form::multi, tapsLen, {up, upPhase, down, downPhase}}, pDlyLine); }
#define MULTI_RATE_FACTOR(getSizeName, initName, allocName, P, State)                                                  \
    ZelStatus getSizeName(int tapsLen, int up, int down, int* pSize)                                                   \
    { return getStateSize<P, P::Tap>({Form::multi, tapsLen, {up, 0, down, 0}}, pSize); }                               \
    ZelStatus initName(State** ppState, const P::Tap* pTaps, int tapsLen, int tapsFactor, int up, int upPhase,         \
                       int down, int downPhase, const P::Data* pDlyLine, Zel8u* pBuffer)                               \
    {                                                                                                                  \
        const Request request{Form::multi, tapsLen, {up, upPhase, down, downPhase}, tapsFactor};                       \
        return init<P>(ppState, pTaps, request, pDlyLine, pBuffer);                                                    \
    }                                                                                                                  \
    ZelStatus allocName(State** ppState, const P::Tap* pTaps, int tapsLen, int tapsFactor, int up, int upPhase,        \
                        int down, int downPhase, const P::Data* pDlyLine)                                              \
    {                                                                                                                  \
        const Request request{Form::multi, tapsLen, {up, upPhase, down, downPhase}, tapsFactor};                       \
        return initAlloc<P>(ppState, pTaps, request, pDlyLine);                                                        \
    }
MULTI_RATE(zelsFIRMRGetStateSize_32f, zelsFIRMRInit_32f, zelsFIRMRInitAlloc_32f, Fir_32f, ZelsFIRState_32f, Zel32f)
MULTI_RATE(zelsFIRMRGetStateSize_32fc, zelsFIRMRInit_32fc,
           zelsFIRMRInitAlloc_32fc, Fir_32fc, ZelsFIRState_32fc, Zel32fc)
MULTI_RATE(zelsFIRMRGetStateSize_64f, zelsFIRMRInit_64f, zelsFIRMRInitAlloc_64f, Fir_64f, ZelsFIRState_64f, Zel64f)
MULTI_RATE(zelsFIRMRGetStateSize_64fc, zelsFIRMRInit_64fc,
           zelsFIRMRInitAlloc_64fc, Fir_64fc, ZelsFIRState_64fc, Zel64fc)
MULTI_RATE(zelsFIRMRGetStateSize32f_16s, zelsFIRMRInit32f_16s,
           zelsFIRMRInitAlloc32f_16s, Fir32f_16s, ZelsFIRState32f_16s, Zel32f)
MULTI_RATE(zelsFIRMRGetStateSize32fc_16sc, zelsFIRMRInit32fc_16sc,
           zelsFIRMRInitAlloc32fc_16sc, Fir32fc_16sc, ZelsFIRState32fc_16sc, Zel32fc)
MULTI_RATE(zelsFIRMRGetStateSize64f_16s, zelsFIRMRInit64f_16s,
           zelsFIRMRInitAlloc64f_16s, Fir64f_16s, ZelsFIRState64f_16s, Zel64f)
MULTI_RATE(zelsFIRMRGetStateSize64fc_16sc, zelsFIRMRInit64fc_16sc,
           zelsFIRMRInitAlloc64fc_16sc, Fir64fc_16sc, ZelsFIRState64fc_16sc, Zel64fc)
MULTI_RATE(zelsFIRMRGetStateSize64f_32s, zelsFIRMRInit64f_32s,
           zelsFIRMRInitAlloc64f_32s, Fir64f_32s, ZelsFIRState64f_32s, Zel64f)
MULTI_RATE(zelsFIRMRGetStateSize64fc_32sc, zelsFIRMRInit64fc_32sc,
           zelsFIRMRInitAlloc64fc_32sc, Fir64fc_32sc, ZelsFIRState64fc_32sc, Zel64fc)
MULTI_RATE(zelsFIRMRGetStateSize64f_32f, zelsFIRMRInit64f_32f,
           zelsFIRMRInitAlloc64f_32f, Fir64f_32f, ZelsFIRState64f_32f, Zel64f)
MULTI_RATE(zelsFIRMRGetStateSize64fc_32fc, zelsFIRMRInit64fc_32fc,
           zelsFIRMRInitAlloc64fc_32fc, Fir64fc_32fc, ZelsFIRState64fc_32fc, Zel64fc)
MULTI_RATE(zelsFIRMRGetStateSize32s_16s32f, zelsFIRMRInit32s_16s32f,
           zelsFIRMRInitAlloc32s_16s32f, Fir32s_16s, ZelsFIRState32s_16s, Zel32f)
MULTI_RATE(zelsFIRMRGetStateSize32sc_16sc32fc, zelsFIRMRInit32sc_16sc32fc,
           zelsFIRMRInitAlloc32sc_16sc32fc, Fir32sc_16sc, ZelsFIRState32sc_16sc, Zel32fc)
MULTI_RATE_FACTOR(zelsFIRMRGetStateSize_16s, zelsFIRMRInit_16s, zelsFIRMRInitAlloc_16s, Fir_16s, ZelsFIRState_16s)
MULTI_RATE_FACTOR(zelsFIRMRGetStateSize32s_16s, zelsFIRMRInit32s_16s,
                  zelsFIRMRInitAlloc32s_16s, Fir32s_16s, ZelsFIRState32s_16s)
MULTI_RATE_FACTOR(zelsFIRMRGetStateSize32sc_16sc, zelsFIRMRInit32sc_16sc,
                  zelsFIRMRInitAlloc32sc_16sc, Fir32sc_16sc, ZelsFIRState32sc_16sc)

#define TAPS(getName, setName, P, State, Given)                                                                        \
    ZelStatus getName(const State* pState, Given* pTaps) { return getTaps<P>(pState, pTaps); }                         \
    ZelStatus setName(const Given* pTaps, State* pState) { return setTaps<P>(pTaps, pState); }
#define TAPS_FACTOR(getName, setName, P, State)                                                                        \
    ZelStatus getName(const State* pState, P::Tap* pTaps, int* pTapsFactor)                                            \
    { return getTapsAndFactor<P>(pState, pTaps, pTapsFactor); }                                                        \
    ZelStatus setName(const P::Tap* pTaps, State* pState, int tapsFactor)                                              \
    { return setTaps<P>(pTaps, pState, tapsFactor); }
TAPS(zelsFIRGetTaps_32f, zelsFIRSetTaps_32f, Fir_32f, ZelsFIRState_32f, Zel32f)
TAPS(zelsFIRGetTaps_32fc, zelsFIRSetTaps_32fc, Fir_32fc, ZelsFIRState_32fc, Zel32fc)
TAPS(zelsFIRGetTaps_64f, zelsFIRSetTaps_64f, Fir_64f, ZelsFIRState_64f, Zel64f)
TAPS(zelsFIRGetTaps_64fc, zelsFIRSetTaps_64fc, Fir_64fc, ZelsFIRState_64fc, Zel64fc)
TAPS(zelsFIRGetTaps32f_16s, zelsFIRSetTaps32f_16s, Fir32f_16s, ZelsFIRState32f_16s, Zel32f)
TAPS(zelsFIRGetTaps32fc_16sc, zelsFIRSetTaps32fc_16sc, Fir32fc_16sc, ZelsFIRState32fc_16sc, Zel32fc)
TAPS(zelsFIRGetTaps64f_16s, zelsFIRSetTaps64f_16s, Fir64f_16s, ZelsFIRState64f_16s, Zel64f)
TAPS(zelsFIRGetTaps64fc_16sc, zelsFIRSetTaps64fc_16sc, Fir64fc_16sc, ZelsFIRState64fc_16sc, Zel64fc)
TAPS(zelsFIRGetTaps64f_32s, zelsFIRSetTaps64f_32s, Fir64f_32s, ZelsFIRState64f_32s, Zel64f)
TAPS(zelsFIRGetTaps64fc_32sc, zelsFIRSetTaps64fc_32sc, Fir64fc_32sc, ZelsFIRState64fc_32sc, Zel64fc)
TAPS(zelsFIRGetTaps64f_32f, zelsFIRSetTaps64f_32f, Fir64f_32f, ZelsFIRState64f_32f, Zel64f)
TAPS(zelsFIRGetTaps64fc_32fc, zelsFIRSetTaps64fc_32fc, Fir64fc_32fc, ZelsFIRState64fc_32fc, Zel64fc)
TAPS(zelsFIRGetTaps_32s, zelsFIRSetTaps_32s, Fir_32s, ZelsFIRState_32s, Zel32s)
TAPS(zelsFIRGetTaps32s_16s32f, zelsFIRSetTaps32s_16s32f, Fir32s_16s, ZelsFIRState32s_16s, Zel32f)
TAPS(zelsFIRGetTaps32sc_16sc32fc, zelsFIRSetTaps32sc_16sc32fc, Fir32sc_16sc, ZelsFIRState32sc_16sc, Zel32fc)
TAPS_FACTOR(zelsFIRGetTaps_16s, zelsFIRSetTaps_16s, Fir_16s, ZelsFIRState_16s)
TAPS_FACTOR(zelsFIRGetTaps32s_16s, zelsFIRSetTaps32s_16s, Fir32s_16s, ZelsFIRState32s_16s)
TAPS_FACTOR(zelsFIRGetTaps32sc_16sc, zelsFIRSetTaps32sc_16sc, Fir32sc_16sc, ZelsFIRState32sc_16sc)

#define HISTORY_AND_FREE(getName, setName, freeName, P, State)                                                         \
    ZelStatus getName(const State* pState, P::Data* pDlyLine) { return getDlyLine<P>(pState, pDlyLine); }              \
    ZelStatus setName(State* pState, const P::Data* pDlyLine) { return setDlyLine<P>(pState, pDlyLine); }              \
    ZelStatus freeName(State* pState) { return release<P>(pState); }
HISTORY_AND_FREE(zelsFIRGetDlyLine_32f, zelsFIRSetDlyLine_32f, zelsFIRFree_32f, Fir_32f, ZelsFIRState_32f)
HISTORY_AND_FREE(zelsFIRGetDlyLine_32fc, zelsFIRSetDlyLine_32fc, zelsFIRFree_32fc, Fir_32fc, ZelsFIRState_32fc)
HISTORY_AND_FREE(zelsFIRGetDlyLine_64f, zelsFIRSetDlyLine_64f, zelsFIRFree_64f, Fir_64f, ZelsFIRState_64f)
HISTORY_AND_FREE(zelsFIRGetDlyLine_64fc, zelsFIRSetDlyLine_64fc, zelsFIRFree_64fc, Fir_64fc, ZelsFIRState_64fc)
HISTORY_AND_FREE(zelsFIRGetDlyLine32f_16s, zelsFIRSetDlyLine32f_16s,
                 zelsFIRFree32f_16s, Fir32f_16s, ZelsFIRState32f_16s)
HISTORY_AND_FREE(zelsFIRGetDlyLine32fc_16sc, zelsFIRSetDlyLine32fc_16sc,
                 zelsFIRFree32fc_16sc, Fir32fc_16sc, ZelsFIRState32fc_16sc)
HISTORY_AND_FREE(zelsFIRGetDlyLine64f_16s, zelsFIRSetDlyLine64f_16s,
                 zelsFIRFree64f_16s, Fir64f_16s, ZelsFIRState64f_16s)
HISTORY_AND_FREE(zelsFIRGetDlyLine64fc_16sc, zelsFIRSetDlyLine64fc_16sc,
                 zelsFIRFree64fc_16sc, Fir64fc_16sc, ZelsFIRState64fc_16sc)
HISTORY_AND_FREE(zelsFIRGetDlyLine64f_32s, zelsFIRSetDlyLine64f_32s,
                 zelsFIRFree64f_32s, Fir64f_32s, ZelsFIRState64f_32s)
HISTORY_AND_FREE(zelsFIRGetDlyLine64fc_32sc, zelsFIRSetDlyLine64fc_32sc,
                 zelsFIRFree64fc_32sc, Fir64fc_32sc, ZelsFIRState64fc_32sc)
HISTORY_AND_FREE(zelsFIRGetDlyLine64f_32f, zelsFIRSetDlyLine64f_32f,
                 zelsFIRFree64f_32f, Fir64f_32f, ZelsFIRState64f_32f)
HISTORY_AND_FREE(zelsFIRGetDlyLine64fc_32fc, zelsFIRSetDlyLine64fc_32fc,
                 zelsFIRFree64fc_32fc, Fir64fc_32fc, ZelsFIRState64fc_32fc)
HISTORY_AND_FREE(zelsFIRGetDlyLine_16s, zelsFIRSetDlyLine_16s, zelsFIRFree_16s, Fir_16s, ZelsFIRState_16s)
HISTORY_AND_FREE(zelsFIRGetDlyLine32s_16s, zelsFIRSetDlyLine32s_16s,
                 zelsFIRFree32s_16s, Fir32s_16s, ZelsFIRState32s_16s)
HISTORY_AND_FREE(zelsFIRGetDlyLine32sc_16sc, zelsFIRSetDlyLine32sc_16sc,
                 zelsFIRFree32sc_16sc, Fir32sc_16sc, ZelsFIRState32sc_16sc)
ZelStatus zelsFIRFree_32s(ZelsFIRState_32s* pState) { return release<Fir_32s>(pState); }
// clang-format on

ZelStatus zelsFIRStreamGetStateSize_32f(int tapsLen, int* pSize)
{
    // For floats the size includes the room of a transform plan, though build() sets up a
    // transform only for the single-rate form.
    return getStateSize<Fir_32f, Zel32f>({Form::stream, tapsLen}, pSize);
}
ZelStatus zelsFIRStreamInit_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen, Zel8u* pBuffer)
{
    // A stream takes no history from the caller, so null is passed and build() doesn't look at it.
    return init<Fir_32f>(ppState, pTaps, {Form::stream, tapsLen}, nullptr, pBuffer);
}
ZelStatus zelsFIRStreamInitAlloc_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen)
{
    // The result is released with zelsFIRFree_32f, as it has the same state type.
    return initAlloc<Fir_32f>(ppState, pTaps, {Form::stream, tapsLen}, nullptr);
}

ZelStatus zelsFIRMRStreamGetStateSize_32f(int tapsLen, int up, int down, int* pSize)
{
    // Phases are left at 0 because the caller isn't asked for them here; Init checks the real
    // ones.
    return getStateSize<Fir_32f, Zel32f>({Form::multiStream, tapsLen, {up, 0, down, 0}}, pSize);
}
ZelStatus zelsFIRMRStreamInit_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen, int up, int upPhase,
                                  int down, int downPhase, Zel8u* pBuffer)
{
    // This form never falls back to single-rate, not even at 1:1, since formToBuild() changes only
    // Form::multi.
    const Request request{Form::multiStream, tapsLen, {up, upPhase, down, downPhase}};
    return init<Fir_32f>(ppState, pTaps, request, nullptr, pBuffer);
}
ZelStatus zelsFIRMRStreamInitAlloc_32f(ZelsFIRState_32f** ppState, const Zel32f* pTaps, int tapsLen, int up,
                                       int upPhase, int down, int downPhase)
{
    // The limit on the fineness of the grid doesn't apply to this form with float taps, so large
    // factors can fail only on the size or the allocation.
    return initAlloc<Fir_32f>(ppState, pTaps, {Form::multiStream, tapsLen, {up, upPhase, down, downPhase}}, nullptr);
}

ZelStatus zelsFIRStreamGetStateSize_16s(int tapsLen, int* pSize)
{
    // Sized by streamSize_16s(), from the number of taps alone.
    return getStateSize<Fir_16s, Zel16s>({Form::stream, tapsLen}, pSize);
}
ZelStatus zelsFIRStreamInit_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor,
                                int rndMode, Zel8u* pBuffer)
{
    // tapsFactor ends up in the quantiser and rndMode in the record. A mode outside the known
    // range is refused before the buffer is written.
    return init<Fir_16s>(ppState, pTaps, {Form::stream, tapsLen, {}, tapsFactor, rndMode}, nullptr, pBuffer);
}
ZelStatus zelsFIRStreamInitAlloc_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor,
                                     int rndMode)
{
    // Taps of such a stream can be read back with zelsFIRGetTaps_16s but not replaced, because
    // setTaps() insists on a history.
    return initAlloc<Fir_16s>(ppState, pTaps, {Form::stream, tapsLen, {}, tapsFactor, rndMode}, nullptr);
}

ZelStatus zelsFIRMRStreamGetStateSize_16s(int tapsLen, int up, int down, int* pSize)
{
    // Unlike the float version, this size depends on both factors.
    return getStateSize<Fir_16s, Zel16s>({Form::multiStream, tapsLen, {up, 0, down, 0}}, pSize);
}
ZelStatus zelsFIRMRStreamInit_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor, int up,
                                  int upPhase, int down, int downPhase, int rndMode, Zel8u* pBuffer)
{
    // The fields follow the order of Request: form, length, rates, factor, rounding mode. The last
    // two are both plain ints, so swapping them would compile without a word.
    const Request request{Form::multiStream, tapsLen, {up, upPhase, down, downPhase}, tapsFactor, rndMode};
    return init<Fir_16s>(ppState, pTaps, request, nullptr, pBuffer);
}
ZelStatus zelsFIRMRStreamInitAlloc_16s(ZelsFIRState_16s** ppState, const Zel16s* pTaps, int tapsLen, int tapsFactor,
                                       int up, int upPhase, int down, int downPhase, int rndMode)
{
    const Request request{Form::multiStream, tapsLen, {up, upPhase, down, downPhase}, tapsFactor, rndMode};
    // The limit on the grid does apply here. With factors of 30000 and 30000 the call returns
    // zelErrMemAlloc and leaves *ppState as it was.
    return initAlloc<Fir_16s>(ppState, pTaps, request, nullptr);
}

} // namespace zel
