// The life of a state: its size, its making and release, its taps and its delay line.
#include "frame/memory.h"
#include "frame/variants.h"
#include "iir/balanced.h"
#include "simd/complex.h"

namespace zel {
namespace iir {

// Works out how many bytes a filter state needs, lays the state out in one block, and fills, reads
// and releases it. A caller asks for the size, then either hands init a buffer of that size or
// lets initAlloc get one. Both check the arguments, place a Record with layOut, store the delay
// line and then the normalised taps. Areas are found by offsets kept in the Record, and its order
// or numBq tells which form it has. Later calls take the state pointer and test its kind before
// they touch the record.
template <class T>
int64_t stateSize(Shape shape)
{
    // All arithmetic here is in 64 bits, so a count that is too large gives a large size that
    // getSize can refuse, not a wrapped one.
    const int64_t n = shape.count, buffers = shape.mixed ? 2 : 1, buffered = buffers * blockLen;
    const bool arbitrary = shape.form == Form::arbitrary;
    // The taps and the delay line come first in every formula, each padded; then tables, buffers, header and slack.
    const auto padded = [](int64_t count) {
        // Complex floats are padded to 32 bytes, the other types to 16. Five floats take 20 bytes
        // and so count as 32.
        return alignedSize(count * int64_t(sizeof(T)), std::is_same_v<T, Zel32fc> ? 32 : 16);
    };
    // An arbitrary filter keeps 2n + 1 taps because a0 is divided out, and a section keeps five of
    // its six for the same reason. With floats, order 2 gives 32 + 16 = 48 bytes, and two sections
    // give 48 + 16 = 64.
    const int64_t size = arbitrary ? padded(2 * n + 1) + padded(n + 1) : padded(5 * n) + padded(2 * n);
    if constexpr (std::is_same_v<T, Zel32f>) {
        if (arbitrary) return size + 4 * (8 * n + 16 + buffered) + 120;
        // Direct form 1 doesn't build on size: only its taps are padded, and all the rest is
        // counted per section. One section gives 32 + 144 + 80 = 256 bytes.
        if (shape.form == Form::df1) return padded(5 * n) + 144 * n + 80;
        return size + (shape.mixed ? 160 * n + 8312 : 288 * n + 4240);
    } else if constexpr (std::is_same_v<T, Zel32fc>) {
        return size + (arbitrary ? 8 * (16 * n + 36 + buffered) + 176 : 8 * (148 * n + buffered) + 128);
    } else if constexpr (std::is_same_v<T, Zel64f>) {
        if (arbitrary) return size + 8 * (6 * n + 14 + buffered) + 80;
        return size + 8 * ((shape.form == Form::df1 ? 36 : 32) * n + buffered) + 80;
    } else {
        return size + 16 * (arbitrary ? (14 + buffers) * n + 10 + buffered : 64 * n + buffered) + 80;
    }
}

template <class T>
Record& layOut(Shape shape, Zel8u* buffer)
{
    const int n = shape.count;
    Layout layout(sizeof(Record), 16);
    Record record = {};
    record.kindId = shape.kindId;
    // Just one of order and numBq becomes nonzero, as the count is at least 1. The other functions
    // tell the forms apart by testing order, so both must never be set.
    if (shape.form == Form::arbitrary) {
        record.order = n;
        // The zeros after the taps belong to this area and are written below, since storeTaps
        // writes only the first 2n + 1 values.
        record.taps = layout.add<T>(2 * n + 1 + zerosAfterTaps);
        record.sums = layout.add<T>(blockLen + n);
        // A float filter of order 2 gets one set of weights, as a single section would. For other
        // orders and types the offset stays 0.
        if (std::is_same_v<T, float> && n == 2) record.weights = layout.add<Weights>(1);
    } else {
        record.numBq = n;
        record.taps = layout.add<Section<T>>(n);
        if (std::is_same_v<T, float>) record.weights = layout.add<Weights>(n);
    }
    if (shape.mixed) record.samples = layout.add<T>(blockLen);
    // An arbitrary filter gets one value more than its order. delayLen doesn't count that value,
    // so callers neither see nor set it; it starts as zero.
    record.delay = layout.add<T>(record.order ? n + 1 : 2 * n);
    // This offset is nonzero only for direct form 1, and delayOffset and delayLen use it as the
    // mark of that form.
    if (shape.form == Form::df1) record.history = layout.add<History<T>>(n);

    Record& placed = recordOf(alignUp(buffer, recordAlign)) = record;
    // Clears everything from the delay line to the end in one go, the history included. This works
    // because these areas are added last; an area that needs clearing must be added after the
    // delay line, and one added before it keeps whatever the buffer held.
    zeroBytes(placed.at<T>(record.delay), size_t(layout.size - record.delay));
    if (record.order) zeroBytes(placed.at<T>(record.taps) + 2 * n + 1, zerosAfterTaps * sizeof(T));
    return placed;
}

// for the direct forms
template int64_t stateSize<Zel32f>(Shape);
// The templates are defined in this source file, so other source files can link only to the
// versions instantiated here.
template Record& layOut<Zel32f>(Shape, Zel8u*);

} // namespace iir

using namespace iir;
namespace {

// ---- taps ----

template <class T>
bool isZero(T x)
{
    // Negative zero counts as zero too. A NaN doesn't, so a NaN as a0 is accepted and makes the
    // taps NaN.
    if constexpr (parts<T> == 2)
        return x.re == 0 && x.im == 0;
    else
        return x == 0;
}

// Gives a function that divides a tap by a0, which it does by multiplying with the reciprocal.
template <class T>
auto normaliser(T a0)
{
    if constexpr (parts<T> == 2) {
        // The squares are added in double and only the sum is rounded to the part type.
        const auto norm = Part<T>(double(a0.re) * a0.re + double(a0.im) * a0.im);
        // The reciprocal is the conjugate over the squared magnitude: for a0 = 3 + 4i, norm is 25
        // and r is 0.12 - 0.16i, so that a0 * r is 1. Subtracting from 0 gives +0 for a zero
        // imaginary part, where a plain minus would give -0.
        return [r = T{a0.re / norm, (0 - a0.im) / norm}](T tap) { return ComplexTimes()(tap, r); };
    } else {
        // The reciprocal is rounded once and then shared by all taps, so a result can differ in
        // its last place from a true division.
        return [r = 1 / a0](T tap) { return tap * r; };
    }
}

// A filter of high order is more sensitive to its taps: complex floats are rounded only once.
template <class T>
auto arbitraryNormaliser(T a0)
{
    if constexpr (std::is_same_v<T, Zel32fc>) {
        // Squares of floats neither overflow nor vanish in double, so each finite nonzero a0 gets
        // a finite scale.
        const double re = a0.re, im = a0.im, scale = 1 / (re * re + im * im);
        return [r = Zel64fc{re * scale, (0 - im) * scale}](T tap) {
            const Zel64fc product = ComplexTimes()(Zel64fc{tap.re, tap.im}, r);
            return T{float(product.re), float(product.im)};
        };
    } else {
        // The other types use the same arithmetic as the sections do.
        return normaliser(a0);
    }
}

// Refused taps change nothing.
template <class T>
ZelStatus storeTaps(Record& record, const T* given)
{
    // A nonzero order means the arbitrary form, whose 2 * order + 2 given taps have a0 at index
    // order + 1. Only a0 is checked for zero here, while sections are also refused for a zero
    // first tap.
    if (const int order = record.order) {
        const T a0 = load(given + order + 1);
        if (isZero(a0)) return zelErrDivByZero;
        const auto normalised = arbitraryNormaliser(a0);
        T* taps = record.at<T>(record.taps);
        // The index skips a0, which would always become 1. For order 2, k = 0..4 reads the given
        // taps 0, 1, 2, 4 and 5, and a0 is number 3.
        for (int k = 0; k <= 2 * order; ++k) taps[k] = normalised(load(given + k + (k > order)));
        prepareWeights(record);
        return zelOk;
    }
    // All sections are checked before the first is written. With both steps in one loop, a zero in
    // the last section would leave a mixture of new and old taps.
    for (int k = 0; k < record.numBq; ++k)
        if (isZero(load(given + 6 * k)) || isZero(load(given + 6 * k + 3))) return zelErrDivByZero;
    for (int k = 0; k < record.numBq; ++k, given += 6) {
        // Both given and the normaliser are captured by value for this section, before the loop
        // moves given on by six.
        const auto tap = [=, normalised = normaliser(load(given + 3))](int i) { return normalised(load(given + i)); };
        // The fourth tap, a0, is left out as it would be 1. The six taps 2, 4, 6, 2, 1, 0 have the
        // reciprocal 0.5 and are stored as 1, 2, 3, 0.5, 0.
        record.at<Section<T>>(record.taps)[k] = makeSection(tap(0), tap(1), tap(2), tap(4), tap(5));
    }
    // This must come after the loop, as prepareWeights gets nothing but the record and so can only
    // work from taps already stored.
    prepareWeights(record);
    return zelOk;
}

// Gives use(taps). Integer taps become floats for that, times 2^-tapsFactor.
template <class T, class Given, class Use>
ZelStatus withTaps(const Given* given, Form form, int count, int tapsFactor, Use use)
{
    if constexpr (std::is_same_v<T, Given>) {
        return use(given);
    } else {
        // Counts real numbers, a complex tap being two, and includes a0, which is still among the
        // given taps. Two complex sections make 6 * 2 * 2 = 24.
        const int values = (form == Form::arbitrary ? 2 * count + 2 : 6 * count) * parts<T>;
        // The converted taps live only until this function returns, so use must copy what it needs
        // and not keep the pointer.
        const WorkBuffer converted(values * int64_t(sizeof(float)));
        if (converted.failed) return zelErrMemAlloc;
        // A tap of 3 with tapsFactor 1 becomes 1.5. As a0 is scaled like the others, the later
        // division cancels the factor again, apart from rounding. Integers of more than 24
        // significant bits are rounded to fit a float.
        zelsConvert_32s32f_Sfs(realParts(given), reinterpret_cast<float*>(converted.data), values, tapsFactor);
        // The buffer holds floats, so this path is right only for states whose taps are floats or
        // complex floats.
        return use(reinterpret_cast<const T*>(converted.data));
    }
}

// Replaces the taps of an existing state and stores no new delay line, so a running filter can go
// on with its past values.
template <class State, class Given>
ZelStatus setTaps(const Given* given, State* state, int tapsFactor = 0)
{
    if (!state || !given) return zelErrNullPtr;
    // Any form of this state type will do, since the form and the count are then read from the
    // record and not from the caller. The given array must therefore have as many taps as the
    // state was made for.
    if (!Type<State>::any(kindOf(state))) return zelErrKindMismatch;
    Record& record = recordOf(state);
    return withTaps<TapOf<State>>(given, record.form(), record.count(), tapsFactor,
                                  [&](const TapOf<State>* taps) { return storeTaps(record, taps); });
}

// ---- the delay line ----
//
// Callers see values of the taps' type V, but integers for direct form 1 in double precision.

template <class V>
constexpr bool integers = std::is_same_v<V, Zel32s>;

// An offset of 0 means that there is no such area: real offsets start behind the Record and can't
// be 0. In direct form 1 the caller's values go to the history, and the area at delay isn't
// touched.
Offset delayOffset(const Record& record) { return record.history ? record.history : record.delay; }
// One of the two terms is 0. Order 5 gives 5 values; three sections give 6, or 12 in direct form
// 1.
int delayLen(const Record& record) { return record.order + record.numBq * (record.history ? 4 : 2); }

template <class V>
void storeDelay(Record& record, const V* values)
{
    using T = std::conditional_t<integers<V>, double, V>;
    // Integer values are kept as doubles, so a record that takes them must have been laid out for
    // double. The history is written as a plain run of values, four for each section.
    T* delay = record.at<T>(delayOffset(record));
    const size_t size = size_t(delayLen(record)) * sizeof(T);
    // Null means a filter at rest. layOut has already cleared a new state, but setDelay relies on
    // this to reset one that has been used.
    if (!values)
        zeroBytes(delay, size);
    else if constexpr (integers<V>)
        zelsConvert_32s64f(values, delay, delayLen(record));
    else
        copyBytes(values, delay, size);
}

// Decides whether values of type V are the ones that callers may exchange with this state.
template <class V, class State>
bool hasDelayOf(const State* state)
{
    const Zel32s id = kindOf(state);
    // The integer functions accept direct form 1 alone, the one form whose delay line callers see
    // as integers.
    if (integers<V>) return Type<State>::direct(id);
    // A mixed type refuses direct form 1 here, since that goes through the integer functions. If
    // the type isn't mixed, one pair of functions serves all forms.
    return Type<State>::mixed ? Type<State>::transposed(id) : Type<State>::any(id);
}

template <class State, class V>
ZelStatus setDelay(State* state, const V* values)
{
    // Only the state must not be null; null values are passed on and clear the delay line.
    if (!state) return zelErrNullPtr;
    if (!hasDelayOf<V>(state)) return zelErrKindMismatch;
    storeDelay(recordOf(state), values);
    return zelOk;
}

template <class State, class V>
ZelStatus getDelay(const State* state, V* values)
{
    // Unlike in setDelay, values is where the result goes, so null is an error. It must have room
    // for delayLen values, which in direct form 1 is four for each section.
    if (!state || !values) return zelErrNullPtr;
    if (!hasDelayOf<V>(state)) return zelErrKindMismatch;
    const Record& record = recordOf(state);
    const Offset offset = delayOffset(record);
    // The stored doubles are rounded to the nearest integer, with scale factor 0. A delay line
    // that was set from integers comes back unchanged if no filtering came between.
    if constexpr (integers<V>)
        zelsConvert_64f32s_Sfs_v1(areaAt<double>(&record, offset), values, delayLen(record), zelRoundModeNear, 0);
    else
        copyBytes(areaAt<V>(&record, offset), values, size_t(delayLen(record)) * sizeof(V));
    return zelOk;
}

// ---- making and releasing; T is the type of the stored taps ----

template <class T>
ZelStatus getSize(Shape shape, int* pSize)
{
    if (!pSize) return zelErrNullPtr;
    // The count is tested first, so the formulas never see zero or a negative number. Too large a
    // count gives the same error: 20,000,000 float sections in direct form 1 would need
    // 3,280,000,080 bytes, more than an int can hold.
    if (shape.count < 1 || !fitsInt(stateSize<T>(shape))) return zelErrIirOrder;
    store(pSize, int(stateSize<T>(shape)));
    return zelOk;
}

// Builds a state in the caller's buffer, whose length can't be checked here: it must have at least
// the bytes that getSize reports for the same shape. The given taps and delay values are read
// after the buffer has been written, so they must not lie in it.
template <class T, class Given, class V>
ZelStatus init(Shape shape, void** ppState, const Given* given, int tapsFactor, const V* delay, Zel8u* buffer)
{
    int size;
    if (!given || !ppState || !buffer) return zelErrNullPtr;
    // The size itself isn't used; the call refuses a bad count before anything is written.
    if (ZelStatus status = getSize<T>(shape, &size)) return status;
    // Integer taps are converted before the lambda runs, so when the work buffer can't be had,
    // neither the caller's buffer nor *ppState has changed.
    return withTaps<T>(given, shape.form, shape.count, tapsFactor, [=](const T* taps) {
        Record& record = layOut<T>(shape, buffer);
        // The handle points to the aligned record, which may lie some bytes behind the start of
        // buffer.
        store<void*>(ppState, &record);
        storeDelay(record, delay);
        // The taps come last, and their status is the result. If a zero tap is refused, the handle
        // and the delay line have been written already, but the taps have not.
        return storeTaps(record, taps);
    });
}

// Checks the arguments before it allocates, so a null pointer or a bad count costs no memory. init
// then repeats these checks on the new block.
template <class T, class Given, class V>
ZelStatus initAlloc(Shape shape, void** ppState, const Given* given, int tapsFactor, const V* delay)
{
    int size;
    if (!given || !ppState) return zelErrNullPtr;
    if (ZelStatus status = getSize<T>(shape, &size)) return status;
    // The lambda hands the status of init back to allocateRecord, so a refused tap or a failed
    // conversion is reported there after the block was obtained.
    return allocateRecord<Record>(ppState, size, 0, [=](void** handle, Zel8u* block, Zel8u*) {
        return init<T>(shape, handle, given, tapsFactor, delay, block);
    });
}

template <class State>
void** untyped(State** ppState)
{
    return reinterpret_cast<void**>(ppState);
}

// Null is an error here, not a request to do nothing. The kind is tested before the release, so a
// state of another type is refused and left as it is.
template <class State>
ZelStatus release(State* state)
{
    if (!state) return zelErrNullPtr;
    if (!Type<State>::any(kindOf(state))) return zelErrKindMismatch;
    releaseRecord(&recordOf(state));
    return zelOk;
}

// What a caller's delay line holds.
template <class State, Form form>
using DelayOf = std::conditional_t<form == Form::df1, DataOf<State>, TapOf<State>>;

} // namespace

// The last argument is the bare name of a form, which the macro puts behind Form::. The type of
// the stored taps comes from the state, not from the function's name.
#define SIZE(name, State, form)                                                                                        \
    ZelStatus name(int count, int* pSize) { return getSize<TapOf<State>>(shapeOf<State>(Form::form, count), pSize); }
// Where two names differ only in the type of the given taps, such as 32s_16s and 32s_16s32f, both
// make the same call: integer taps are stored as floats, so the sizes are equal.
SIZE(zelsIIRGetStateSize_32f, ZelsIIRState_32f, arbitrary)
SIZE(zelsIIRGetStateSize_BiQuad_32f, ZelsIIRState_32f, sections)
SIZE(zelsIIRGetStateSize_BiQuad_DF1_32f, ZelsIIRState_32f, df1)
SIZE(zelsIIRGetStateSize_32fc, ZelsIIRState_32fc, arbitrary)
SIZE(zelsIIRGetStateSize_BiQuad_32fc, ZelsIIRState_32fc, sections)
SIZE(zelsIIRGetStateSize_64f, ZelsIIRState_64f, arbitrary)
SIZE(zelsIIRGetStateSize_BiQuad_64f, ZelsIIRState_64f, sections)
SIZE(zelsIIRGetStateSize_64fc, ZelsIIRState_64fc, arbitrary)
SIZE(zelsIIRGetStateSize_BiQuad_64fc, ZelsIIRState_64fc, sections)
SIZE(zelsIIRGetStateSize64f_32f, ZelsIIRState64f_32f, arbitrary)
SIZE(zelsIIRGetStateSize64f_BiQuad_32f, ZelsIIRState64f_32f, sections)
SIZE(zelsIIRGetStateSize64fc_32fc, ZelsIIRState64fc_32fc, arbitrary)
SIZE(zelsIIRGetStateSize64fc_BiQuad_32fc, ZelsIIRState64fc_32fc, sections)
SIZE(zelsIIRGetStateSize32f_16s, ZelsIIRState32f_16s, arbitrary)
SIZE(zelsIIRGetStateSize32f_BiQuad_16s, ZelsIIRState32f_16s, sections)
SIZE(zelsIIRGetStateSize32fc_16sc, ZelsIIRState32fc_16sc, arbitrary)
SIZE(zelsIIRGetStateSize32fc_BiQuad_16sc, ZelsIIRState32fc_16sc, sections)
SIZE(zelsIIRGetStateSize32s_16s, ZelsIIRState32s_16s, arbitrary)
SIZE(zelsIIRGetStateSize32s_16s32f, ZelsIIRState32s_16s, arbitrary)
SIZE(zelsIIRGetStateSize32s_BiQuad_16s, ZelsIIRState32s_16s, sections)
SIZE(zelsIIRGetStateSize32s_BiQuad_16s32f, ZelsIIRState32s_16s, sections)
SIZE(zelsIIRGetStateSize32sc_16sc, ZelsIIRState32sc_16sc, arbitrary)
SIZE(zelsIIRGetStateSize32sc_16sc32fc, ZelsIIRState32sc_16sc, arbitrary)
SIZE(zelsIIRGetStateSize32sc_BiQuad_16sc, ZelsIIRState32sc_16sc, sections)
SIZE(zelsIIRGetStateSize32sc_BiQuad_16sc32fc, ZelsIIRState32sc_16sc, sections)
SIZE(zelsIIRGetStateSize64f_16s, ZelsIIRState64f_16s, arbitrary)
SIZE(zelsIIRGetStateSize64f_BiQuad_16s, ZelsIIRState64f_16s, sections)
SIZE(zelsIIRGetStateSize64fc_16sc, ZelsIIRState64fc_16sc, arbitrary)
SIZE(zelsIIRGetStateSize64fc_BiQuad_16sc, ZelsIIRState64fc_16sc, sections)
SIZE(zelsIIRGetStateSize64f_32s, ZelsIIRState64f_32s, arbitrary)
SIZE(zelsIIRGetStateSize64f_BiQuad_32s, ZelsIIRState64f_32s, sections)
SIZE(zelsIIRGetStateSize64f_BiQuad_DF1_32s, ZelsIIRState64f_32s, df1)
SIZE(zelsIIRGetStateSize64fc_32sc, ZelsIIRState64fc_32sc, arbitrary)
SIZE(zelsIIRGetStateSize64fc_BiQuad_32sc, ZelsIIRState64fc_32sc, sections)

#define INIT(name, allocating, State, form)                                                                            \
    ZelStatus name(State** ppState, const TapOf<State>* pTaps, int count, const DelayOf<State, Form::form>* pDlyLine,  \
                   Zel8u* pBuf)                                                                                        \
    {                                                                                                                  \
        return init<TapOf<State>>(shapeOf<State>(Form::form, count), untyped(ppState), pTaps, 0, pDlyLine, pBuf);      \
    }                                                                                                                  \
    ZelStatus allocating(State** ppState, const TapOf<State>* pTaps, int count,                                        \
                         const DelayOf<State, Form::form>* pDlyLine)                                                   \
    {                                                                                                                  \
        return initAlloc<TapOf<State>>(shapeOf<State>(Form::form, count), untyped(ppState), pTaps, 0, pDlyLine);       \
    }
INIT(zelsIIRInit_32f, zelsIIRInitAlloc_32f, ZelsIIRState_32f, arbitrary)
INIT(zelsIIRInit_BiQuad_32f, zelsIIRInitAlloc_BiQuad_32f, ZelsIIRState_32f, sections)
INIT(zelsIIRInit_BiQuad_DF1_32f, zelsIIRInitAlloc_BiQuad_DF1_32f, ZelsIIRState_32f, df1)
INIT(zelsIIRInit_32fc, zelsIIRInitAlloc_32fc, ZelsIIRState_32fc, arbitrary)
INIT(zelsIIRInit_BiQuad_32fc, zelsIIRInitAlloc_BiQuad_32fc, ZelsIIRState_32fc, sections)
INIT(zelsIIRInit_64f, zelsIIRInitAlloc_64f, ZelsIIRState_64f, arbitrary)
INIT(zelsIIRInit_BiQuad_64f, zelsIIRInitAlloc_BiQuad_64f, ZelsIIRState_64f, sections)
INIT(zelsIIRInit_64fc, zelsIIRInitAlloc_64fc, ZelsIIRState_64fc, arbitrary)
INIT(zelsIIRInit_BiQuad_64fc, zelsIIRInitAlloc_BiQuad_64fc, ZelsIIRState_64fc, sections)
INIT(zelsIIRInit64f_32f, zelsIIRInitAlloc64f_32f, ZelsIIRState64f_32f, arbitrary)
INIT(zelsIIRInit64f_BiQuad_32f, zelsIIRInitAlloc64f_BiQuad_32f, ZelsIIRState64f_32f, sections)
INIT(zelsIIRInit64fc_32fc, zelsIIRInitAlloc64fc_32fc, ZelsIIRState64fc_32fc, arbitrary)
INIT(zelsIIRInit64fc_BiQuad_32fc, zelsIIRInitAlloc64fc_BiQuad_32fc, ZelsIIRState64fc_32fc, sections)
INIT(zelsIIRInit32f_16s, zelsIIRInitAlloc32f_16s, ZelsIIRState32f_16s, arbitrary)
INIT(zelsIIRInit32f_BiQuad_16s, zelsIIRInitAlloc32f_BiQuad_16s, ZelsIIRState32f_16s, sections)
INIT(zelsIIRInit32fc_16sc, zelsIIRInitAlloc32fc_16sc, ZelsIIRState32fc_16sc, arbitrary)
INIT(zelsIIRInit32fc_BiQuad_16sc, zelsIIRInitAlloc32fc_BiQuad_16sc, ZelsIIRState32fc_16sc, sections)
INIT(zelsIIRInit32s_16s32f, zelsIIRInitAlloc32s_16s32f, ZelsIIRState32s_16s, arbitrary)
INIT(zelsIIRInit32s_BiQuad_16s32f, zelsIIRInitAlloc32s_BiQuad_16s32f, ZelsIIRState32s_16s, sections)
INIT(zelsIIRInit32sc_16sc32fc, zelsIIRInitAlloc32sc_16sc32fc, ZelsIIRState32sc_16sc, arbitrary)
INIT(zelsIIRInit32sc_BiQuad_16sc32fc, zelsIIRInitAlloc32sc_BiQuad_16sc32fc, ZelsIIRState32sc_16sc, sections)
INIT(zelsIIRInit64f_16s, zelsIIRInitAlloc64f_16s, ZelsIIRState64f_16s, arbitrary)
INIT(zelsIIRInit64f_BiQuad_16s, zelsIIRInitAlloc64f_BiQuad_16s, ZelsIIRState64f_16s, sections)
INIT(zelsIIRInit64fc_16sc, zelsIIRInitAlloc64fc_16sc, ZelsIIRState64fc_16sc, arbitrary)
INIT(zelsIIRInit64fc_BiQuad_16sc, zelsIIRInitAlloc64fc_BiQuad_16sc, ZelsIIRState64fc_16sc, sections)
INIT(zelsIIRInit64f_32s, zelsIIRInitAlloc64f_32s, ZelsIIRState64f_32s, arbitrary)
INIT(zelsIIRInit64f_BiQuad_32s, zelsIIRInitAlloc64f_BiQuad_32s, ZelsIIRState64f_32s, sections)
INIT(zelsIIRInit64f_BiQuad_DF1_32s, zelsIIRInitAlloc64f_BiQuad_DF1_32s, ZelsIIRState64f_32s, df1)
INIT(zelsIIRInit64fc_32sc, zelsIIRInitAlloc64fc_32sc, ZelsIIRState64fc_32sc, arbitrary)
INIT(zelsIIRInit64fc_BiQuad_32sc, zelsIIRInitAlloc64fc_BiQuad_32sc, ZelsIIRState64fc_32sc, sections)

#define INIT_INT(name, allocating, State, form, Given)                                                                 \
    ZelStatus name(State** ppState, const Given* pTaps, int count, int tapsFactor, const TapOf<State>* pDlyLine,       \
                   Zel8u* pBuf)                                                                                        \
    {                                                                                                                  \
        return init<TapOf<State>>(shapeOf<State>(Form::form, count), untyped(ppState), pTaps, tapsFactor, pDlyLine,    \
                                  pBuf);                                                                               \
    }                                                                                                                  \
    ZelStatus allocating(State** ppState, const Given* pTaps, int count, int tapsFactor, const TapOf<State>* pDlyLine) \
    {                                                                                                                  \
        return initAlloc<TapOf<State>>(shapeOf<State>(Form::form, count), untyped(ppState), pTaps, tapsFactor,         \
                                       pDlyLine);                                                                      \
    }
INIT_INT(zelsIIRInit32s_16s, zelsIIRInitAlloc32s_16s, ZelsIIRState32s_16s, arbitrary, Zel32s)
INIT_INT(zelsIIRInit32s_BiQuad_16s, zelsIIRInitAlloc32s_BiQuad_16s, ZelsIIRState32s_16s, sections, Zel32s)
INIT_INT(zelsIIRInit32sc_16sc, zelsIIRInitAlloc32sc_16sc, ZelsIIRState32sc_16sc, arbitrary, Zel32sc)
INIT_INT(zelsIIRInit32sc_BiQuad_16sc, zelsIIRInitAlloc32sc_BiQuad_16sc, ZelsIIRState32sc_16sc, sections, Zel32sc)

#define FREE(name, State)                                                                                              \
    ZelStatus name(State* pState) { return release(pState); }
FREE(zelsIIRFree_32f, ZelsIIRState_32f)
FREE(zelsIIRFree_32fc, ZelsIIRState_32fc)
FREE(zelsIIRFree_64f, ZelsIIRState_64f)
FREE(zelsIIRFree_64fc, ZelsIIRState_64fc)
FREE(zelsIIRFree64f_32f, ZelsIIRState64f_32f)
FREE(zelsIIRFree64fc_32fc, ZelsIIRState64fc_32fc)
FREE(zelsIIRFree32f_16s, ZelsIIRState32f_16s)
FREE(zelsIIRFree32fc_16sc, ZelsIIRState32fc_16sc)
FREE(zelsIIRFree32s_16s, ZelsIIRState32s_16s)
FREE(zelsIIRFree32sc_16sc, ZelsIIRState32sc_16sc)
FREE(zelsIIRFree64f_16s, ZelsIIRState64f_16s)
FREE(zelsIIRFree64fc_16sc, ZelsIIRState64fc_16sc)
FREE(zelsIIRFree64f_32s, ZelsIIRState64f_32s)
FREE(zelsIIRFree64fc_32sc, ZelsIIRState64fc_32sc)

#define SET_TAPS(name, State)                                                                                          \
    ZelStatus name(const TapOf<State>* pTaps, State* pState) { return setTaps(pTaps, pState); }
SET_TAPS(zelsIIRSetTaps_32f, ZelsIIRState_32f)
SET_TAPS(zelsIIRSetTaps_32fc, ZelsIIRState_32fc)
SET_TAPS(zelsIIRSetTaps_64f, ZelsIIRState_64f)
SET_TAPS(zelsIIRSetTaps_64fc, ZelsIIRState_64fc)
SET_TAPS(zelsIIRSetTaps64f_32f, ZelsIIRState64f_32f)
SET_TAPS(zelsIIRSetTaps64fc_32fc, ZelsIIRState64fc_32fc)
SET_TAPS(zelsIIRSetTaps32f_16s, ZelsIIRState32f_16s)
SET_TAPS(zelsIIRSetTaps32fc_16sc, ZelsIIRState32fc_16sc)
SET_TAPS(zelsIIRSetTaps32s_16s32f, ZelsIIRState32s_16s)
SET_TAPS(zelsIIRSetTaps32sc_16sc32fc, ZelsIIRState32sc_16sc)
SET_TAPS(zelsIIRSetTaps64f_16s, ZelsIIRState64f_16s)
SET_TAPS(zelsIIRSetTaps64fc_16sc, ZelsIIRState64fc_16sc)
SET_TAPS(zelsIIRSetTaps64f_32s, ZelsIIRState64f_32s)
SET_TAPS(zelsIIRSetTaps64fc_32sc, ZelsIIRState64fc_32sc)

ZelStatus zelsIIRSetTaps32s_16s(const Zel32s* pTaps, ZelsIIRState32s_16s* pState, int tapsFactor)
{
    // The given type differs from that of the stored taps, so this goes through the conversion and
    // can return zelErrMemAlloc; the old taps then stay in place.
    return setTaps(pTaps, pState, tapsFactor);
}
ZelStatus zelsIIRSetTaps32sc_16sc(const Zel32sc* pTaps, ZelsIIRState32sc_16sc* pState, int tapsFactor)
{
    // Both parts of each tap are scaled by the same factor. For order 2, the six complex taps are
    // converted as 12 integers.
    return setTaps(pTaps, pState, tapsFactor);
}

// V is the type the caller sees, and hasDelayOf checks it against the form of the state at each
// call.
#define DELAY_LINE(getter, setter, State, V)                                                                           \
    ZelStatus getter(const State* pState, V* pDlyLine) { return getDelay(pState, pDlyLine); }                          \
    ZelStatus setter(State* pState, const V* pDlyLine) { return setDelay(pState, pDlyLine); }
// This pair also serves direct form 1 in single precision, where the caller's array holds four
// values for each section, not two. For 32-bit integer data in double precision, direct form 1 has
// a pair of its own, and each pair refuses the other's states with zelErrKindMismatch.
DELAY_LINE(zelsIIRGetDlyLine_32f, zelsIIRSetDlyLine_32f, ZelsIIRState_32f, Zel32f)
DELAY_LINE(zelsIIRGetDlyLine_32fc, zelsIIRSetDlyLine_32fc, ZelsIIRState_32fc, Zel32fc)
DELAY_LINE(zelsIIRGetDlyLine_64f, zelsIIRSetDlyLine_64f, ZelsIIRState_64f, Zel64f)
DELAY_LINE(zelsIIRGetDlyLine_64fc, zelsIIRSetDlyLine_64fc, ZelsIIRState_64fc, Zel64fc)
DELAY_LINE(zelsIIRGetDlyLine64f_32f, zelsIIRSetDlyLine64f_32f, ZelsIIRState64f_32f, Zel64f)
DELAY_LINE(zelsIIRGetDlyLine64fc_32fc, zelsIIRSetDlyLine64fc_32fc, ZelsIIRState64fc_32fc, Zel64fc)
DELAY_LINE(zelsIIRGetDlyLine32f_16s, zelsIIRSetDlyLine32f_16s, ZelsIIRState32f_16s, Zel32f)
DELAY_LINE(zelsIIRGetDlyLine32fc_16sc, zelsIIRSetDlyLine32fc_16sc, ZelsIIRState32fc_16sc, Zel32fc)
DELAY_LINE(zelsIIRGetDlyLine32s_16s, zelsIIRSetDlyLine32s_16s, ZelsIIRState32s_16s, Zel32f)
DELAY_LINE(zelsIIRGetDlyLine32sc_16sc, zelsIIRSetDlyLine32sc_16sc, ZelsIIRState32sc_16sc, Zel32fc)
DELAY_LINE(zelsIIRGetDlyLine64f_16s, zelsIIRSetDlyLine64f_16s, ZelsIIRState64f_16s, Zel64f)
DELAY_LINE(zelsIIRGetDlyLine64fc_16sc, zelsIIRSetDlyLine64fc_16sc, ZelsIIRState64fc_16sc, Zel64fc)
DELAY_LINE(zelsIIRGetDlyLine64f_32s, zelsIIRSetDlyLine64f_32s, ZelsIIRState64f_32s, Zel64f)
DELAY_LINE(zelsIIRGetDlyLine64f_DF1_32s, zelsIIRSetDlyLine64f_DF1_32s, ZelsIIRState64f_32s, Zel32s)
DELAY_LINE(zelsIIRGetDlyLine64fc_32sc, zelsIIRSetDlyLine64fc_32sc, ZelsIIRState64fc_32sc, Zel64fc)

} // namespace zel
