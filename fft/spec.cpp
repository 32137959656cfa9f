// Sizes, construction and release of the FFT records of all kinds.
#include "fft/spec.h"

#include <math.h>

#include <new>

#include "fft/engine.h"
#include "zelsp/fft.h"

namespace zel {
namespace {

// Computes the memory needs of FFT records, builds them in memory from the caller or the heap, and
// exports this for each kind in two variants. The generic functions check arguments and leave the
// rest to a kind class: getSize reports its sizes, init zeroes a record and has build fill it, and
// initAlloc joins the two. An integer kind builds its own header and then calls init again for a
// floating-point record behind it. What sizes grants and what build and the transforms use must
// agree, so they have to be changed together.
template <class K, int V>
ZelStatus init(typename K::Spec** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);

// A kind says what its record is and how large everything gets, and fills a record that holds order and hint.
template <class SpecT, FftKind Id, class T, bool IsReal>
struct FloatKind {
    using Spec = SpecT;
    using Record = FftRecord<T>;
    static constexpr FftKind id = Id;
    static constexpr bool isReal = IsReal;
    using Data = T;
    // A real signal of n values is transformed as n/2 complex ones, so its limit is one order
    // higher. In Zel32f that is 28 for complex and 29 for real data; in Zel64f it is 27 and 28, or
    // 26 and 27 for variant 1.
    template <int V>
    static constexpr int maxOrder = fftMaxComplexOrder<T, V> + IsReal;
    template <int V>
    static constexpr int maxInitOrder = maxOrder<V>; // beyond it, Init refuses before it looks at the memory

    // Both sizes and build ask this, so a record that was promised no tables gets none.
    static constexpr bool isCodelet(int order)
    {
        return order <= (IsReal ? fftMaxRealCodeletOrder<T> : fftMaxCodeletOrder);
    }

    // The hint has no name because it changes nothing here.
    template <int V>
    static SpecSizes sizes(int order, ZelHint)
    {
        // Just the header, with room to align it in the caller's memory. Neither an init nor a
        // work buffer is needed.
        if (isCodelet(order)) return {sizeof(Record) + blockAlign, 0, 0};
        // The order of the complex transform inside: one less for a real signal.
        const int c = order - IsReal;
        FftBytes bytes{};
        // The inner transform can be a codelet although the real one isn't. A real Zel32f signal
        // of order 5 has c = 4, so it gets the tables of the real step but no complex ones, and
        // its work size stays 0.
        if (c > fftMaxCodeletOrder) bytes = fftComplexBytes<T, V>(c);
        if (IsReal) bytes.tables += fftRealBytes<T, V>(order);
        // The sine table of a quarter wave; up to order 10 it is constant data.
        const int64_t sine = sizeof(T) * ((int64_t(1) << order) / 4 + 1);
        // The init buffer is asked for only where build insists on one. At order 11 the sine table
        // has 2048 / 4 + 1 = 513 values, 2052 bytes in Zel32f, before alignment and slack.
        return {bytes.tables + 192, order > 10 ? withSlack(alignedSize(sine)) : 0, bytes.work};
    }

    // Relies on init having zeroed the record and set its order: whatever isn't assigned here
    // stays 0.
    template <int V>
    static ZelStatus build(Record* rec, int flag, Zel8u* pBufInit)
    {
        if (!isFftFlag(flag)) return zelErrFftFlag;
        const double n = double(1 << rec->order);
        // DivSqrt divides in both directions, the other two flags in one, so a forward and an
        // inverse transform together always divide by n, unless the flag is NoDiv.
        rec->divFwd = flag == zelFftFlagDivFwd || flag == zelFftFlagDivSqrt;
        rec->divInv = flag == zelFftFlagDivInv || flag == zelFftFlagDivSqrt;
        // For 16 points this is 1/16, or 1/4 with DivSqrt. With NoDiv it stays 0, which does no
        // harm as divFwd and divInv are 0 too and keep it from being applied.
        if (flag != zelFftFlagNoDiv) rec->scale = T(1 / (flag == zelFftFlagDivSqrt ? sqrt(n) : n));
        // Has to come before the buffer is checked, because callers were told that codelets need
        // none.
        if (isCodelet(rec->order)) return zelOk;
        // The same bound as in sizes. Up to order 10 a null buffer is accepted, since the sine
        // table is then constant data.
        if (rec->order > 10 && !pBufInit) return zelErrNullPtr;
        fftFillTables<T, V>(rec, IsReal, alignUp(pBufInit));
        return zelOk;
    }
};

// FixedBytes: work bytes a point of the fixed-point form of 16-bit kinds; 0: this kind has no such form.
template <class SpecT, FftKind Id, class Nested, int FixedBytes>
struct IntKind {
    using Spec = SpecT;
    using Record = FftIntRecord;
    static constexpr FftKind id = Id;
    // Tells the 16-bit kinds by their fixed-point form. The 16s32s kind has none and counts as
    // 32-bit here, though its signal has 16 bits.
    static constexpr bool is16 = FixedBytes != 0;
    // The data in floating point has to fit a work buffer, whose size is an int.
    template <int V>
    static constexpr int maxOrder = (sizeof(typename Nested::Data) == 4 ? 27 : 26) + Nested::isReal;
    // Looser than maxOrder, so an order in between passes init's first check and is refused by
    // build. A null memory pointer is therefore reported before such an order.
    template <int V>
    static constexpr int maxInitOrder = 30;

    // Up to 8 points, and only if the hint doesn't ask for more than speed; with another hint even
    // these run in floating point. sizes and build must both decide by this, or the memory
    // wouldn't fit the record.
    static constexpr bool isFixed(int order, int hint)
    {
        return is16 && order <= 3 && (hint == zelHintNone || hint == zelHintFast);
    }

    template <int V>
    static SpecSizes sizes(int order, ZelHint hint)
    {
        const int64_t n = int64_t(1) << order;
        // A single point needs no more than the header, whatever the hint.
        if (is16 && order == 0) return {sizeof(Record) + blockAlign, 0, 0};
        // For 8 points the work size is 8 * 8 = 64 bytes for 16sc, 12 * 8 = 96 for 16s and 4 * 8 +
        // 8 = 40 for a real signal.
        if (isFixed(order, hint)) return {Nested::isReal ? 320 : 256, 128, FixedBytes * n + (Nested::isReal ? 8 : 0)};
        // Starts from what the floating-point record needs, with the same hint that build hands to
        // it, and adds the parts of the integer form.
        SpecSizes s = Nested::template sizes<V>(order, zelHintNone);
        s.spec += 128;
        // 16-bit kinds always ask for an init buffer here, even when the nested record needs none,
        // because their build refuses a null one. At order 4, 16sc asks for 64 bytes and 32sc for
        // none.
        if (is16 || s.init) s.init += 64;
        // The copy of the data in floating point. At order 4 a complex transform has 32 values and
        // a real one 18, two of them for the longer CCS spectrum.
        const int64_t data = sizeof(typename Nested::Data) * (Nested::isReal ? n + 2 : 2 * n);
        // The copy lies first and the nested transform's scratch space behind it, at an aligned
        // address; the slack pays for that gap.
        s.work = withSlack(s.work) + data;
        return s;
    }

    // Fills either the fixed-point fields or a nested record, never both. The 16-bit kinds check
    // flag and buffer before the order limit; the others leave the flag to the nested build.
    template <int V>
    static ZelStatus build(Record* rec, int flag, Zel8u* pBufInit)
    {
        const int n = rec->order;
        if (is16) {
            if (!isFftFlag(flag)) return zelErrFftFlag;
            // One point is its own transform and dividing by 1 changes nothing, so the zeroed
            // record is complete: usesFloat 0 sends it to the fixed-point code.
            if (n == 0) return zelOk;
            if (!pBufInit) return zelErrNullPtr;
        }
        // At the highest order the data alone takes about 2^30 bytes, for example 2 * 2^27 values
        // of 4 bytes. One order more would make it 2^31, too large for the Zel32s below, so this
        // must come first.
        if (n > maxOrder<V>) return zelErrFftOrder;
        rec->workSize = Zel32s(sizes<V>(n, ZelHint(rec->hint)).work);
        if (isFixed(n, rec->hint)) {
            // Dividing by 2^n is n halvings: order 3 gives 3, a division by 8.
            if (flag == zelFftFlagDivFwd) rec->fwdShift = n;
            if (flag == zelFftFlagDivInv) rec->invShift = n;
            if (flag == zelFftFlagDivSqrt) {
                // The square root of 2^n is n/2 halvings, plus a factor 1/sqrt(2) when n is odd.
                // Order 3 gives one halving and the extra step: 0.5 * 0.7071 = 0.3536, which is
                // 1/sqrt(8).
                rec->fwdShift = rec->invShift = n / 2;
                rec->sqrt2Step = n % 2;
            }
            return zelOk;
        }
        typename Nested::Spec* nested;
        // The nested record goes behind this header, and init aligns it. It gets the flag as well,
        // so the division by n happens in floating point and the shifts here stay 0.
        const ZelStatus status =
            init<Nested, V>(&nested, n, flag, zelHintNone, reinterpret_cast<Zel8u*>(rec + 1), pBufInit);
        if (status != zelOk) return status;
        // Set together with the offset and only once the nested record is complete, since the
        // transforms follow the offset whenever this is 1.
        rec->usesFloat = 1;
        rec->nestedSpec = offsetOf(rec, nested);
        return zelOk;
    }
};

using Kind_C_32fc = FloatKind<ZelsFFTSpec_C_32fc, fftKind_C_32fc, Zel32f, false>;
using Kind_C_32f = FloatKind<ZelsFFTSpec_C_32f, fftKind_C_32f, Zel32f, false>;
using Kind_R_32f = FloatKind<ZelsFFTSpec_R_32f, fftKind_R_32f, Zel32f, true>;
using Kind_C_64fc = FloatKind<ZelsFFTSpec_C_64fc, fftKind_C_64fc, Zel64f, false>;
using Kind_C_64f = FloatKind<ZelsFFTSpec_C_64f, fftKind_C_64f, Zel64f, false>;
using Kind_R_64f = FloatKind<ZelsFFTSpec_R_64f, fftKind_R_64f, Zel64f, true>;
using Kind_C_16sc = IntKind<ZelsFFTSpec_C_16sc, fftKind_C_16sc, Kind_C_32fc, 8>;
using Kind_C_16s = IntKind<ZelsFFTSpec_C_16s, fftKind_C_16s, Kind_C_32f, 12>;
using Kind_R_16s = IntKind<ZelsFFTSpec_R_16s, fftKind_R_16s, Kind_R_32f, 4>;
using Kind_C_32sc = IntKind<ZelsFFTSpec_C_32sc, fftKind_C_32sc, Kind_C_64fc, 0>;
using Kind_C_32s = IntKind<ZelsFFTSpec_C_32s, fftKind_C_32s, Kind_C_64f, 0>;
using Kind_R_32s = IntKind<ZelsFFTSpec_R_32s, fftKind_R_32s, Kind_R_64f, 0>;
using Kind_R_16s32s = IntKind<ZelsFFTSpec_R_16s32s, fftKind_R_16s32s, Kind_R_32f, 0>;

// Reports sizes without building anything. initAlloc also relies on it for its argument checks.
template <class K, int V>
ZelStatus getSize(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize)
{
    // The wide range is checked first and the kind's own limit last, so which error a call gets
    // depends on this order: with null pointers, order 31 gives an order error but order 30 a null
    // pointer error.
    if (order < 0 || order > 30) return zelErrFftOrder;
    if (!pSpecSize || !pInitSize || !pBufSize) return zelErrNullPtr;
    if (!isFftFlag(flag)) return zelErrFftFlag;
    if (order > K::template maxOrder<V>) return zelErrFftOrder;
    return K::template sizes<V>(order, hint).report(pSpecSize, pInitSize, pBufSize);
}

// Also called by the integer kinds for their nested records, so it must work on memory inside
// another record.
template <class K, int V>
ZelStatus init(typename K::Spec** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit)
{
    if (!ppSpec) return zelErrNullPtr;
    if (order < 0 || order > K::template maxInitOrder<V>) return zelErrFftOrder;
    if (!pMemSpec) return zelErrNullPtr;
    // The braces zero all fields, which marks the record as unfinished and gives build its
    // defaults. It starts at the next aligned address, so the pointer that callers get can differ
    // from pMemSpec.
    auto* rec = new (alignUp(pMemSpec)) typename K::Record{};
    // Order and hint must be in place before build, which takes them from the record.
    rec->order = order;
    rec->hint = hint;
    const ZelStatus status = K::template build<V>(rec, flag, pBufInit);
    if (status != zelOk) return status; // and the record stays of no kind
    // Written last, so a transform refuses a record whose construction failed halfway. Both
    // variants write the same kind.
    rec->kindId = K::id;
    store(ppSpec, reinterpret_cast<typename K::Spec*>(rec));
    return zelOk;
}

template <class K, int V>
ZelStatus initAlloc(typename K::Spec** ppSpec, int order, int flag, ZelHint hint)
{
    if (!ppSpec) return zelErrNullPtr;
    int specSize, initSize, bufSize;
    // Rejects a bad order or flag before memory is requested. bufSize is only there because
    // getSize demands all three pointers.
    if (const ZelStatus status = getSize<K, V>(order, flag, hint, &specSize, &initSize, &bufSize)) return status;
    return allocateRecord<typename K::Record>(ppSpec, specSize, initSize, [=](auto** pp, Zel8u* block, Zel8u* buffer) {
        return init<K, V>(pp, order, flag, hint, block, buffer);
    });
}

// Wraps one kind and variant as a pair of plain functions, for code that picks the precision at
// run time. As a constant at namespace scope it outlives every reference to it.
template <class K, int V>
constexpr FftMaker makerOf = {[](int order) {
                                  FftMaker::Sizes s{};
                                  // Flag and hint can be fixed here because the sizes of
                                  // floating-point kinds, the only ones used with this, depend on
                                  // neither.
                                  s.status =
                                      getSize<K, V>(order, zelFftFlagNoDiv, zelHintNone, &s.record, &s.init, &s.work);
                                  return s;
                              },
                              [](int order, int flag, ZelHint hint, Zel8u* memory, Zel8u* initBuffer) {
                                  // Only there because init needs somewhere to put the pointer.
                                  // The value is dropped; the record lies at the aligned start of
                                  // memory.
                                  typename K::Spec* spec;
                                  return init<K, V>(&spec, order, flag, hint, memory, initBuffer);
                              }};

// Turns a run-time variant into the template argument; anything but 0 means variant 1.
template <class K>
const FftMaker& makerIn(int variant)
{
    return variant == 0 ? makerOf<K, 0> : makerOf<K, 1>;
}

} // namespace

// partBytes is the size of one real number, not of a complex point. Any size but that of Zel32f
// selects Zel64f. Complex records come out with the interleaved kind, which matters to code that
// checks kindId.
const FftMaker& fftMaker(size_t partBytes, bool real, int variant)
{
    if (partBytes == sizeof(Zel32f)) return real ? makerIn<Kind_R_32f>(variant) : makerIn<Kind_C_32fc>(variant);
    return real ? makerIn<Kind_R_64f>(variant) : makerIn<Kind_C_64fc>(variant);
}

// Gives one kind and variant its three exported functions, each a bare call of the template, so
// all argument checks stay in one place.
#define BODIES(sizeName, initName, allocName, K, V)                                                                    \
    ZelStatus sizeName(int order, int flag, ZelHint hint, int* pSpecSize, int* pInitSize, int* pBufSize)               \
    {                                                                                                                  \
        return getSize<K, V>(order, flag, hint, pSpecSize, pInitSize, pBufSize);                                       \
    }                                                                                                                  \
    ZelStatus initName(K::Spec** ppSpec, int order, int flag, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit)          \
    {                                                                                                                  \
        return init<K, V>(ppSpec, order, flag, hint, pMemSpec, pBufInit);                                              \
    }                                                                                                                  \
    ZelStatus allocName(K::Spec** ppSpec, int order, int flag, ZelHint hint)                                           \
    {                                                                                                                  \
        return initAlloc<K, V>(ppSpec, order, flag, hint);                                                             \
    }
// Variant 1 gets the same names with _v1 attached. The functions for buffer size and release exist
// once per kind, as both variants share header and kind.
#define MAKE(sizeName, initName, allocName, K)                                                                         \
    BODIES(sizeName, initName, allocName, K, 0)                                                                        \
    BODIES(sizeName##_v1, initName##_v1, allocName##_v1, K, 1)
// A new kind needs a line here and one in the USE list below, besides its alias above.
MAKE(zelsFFTGetSize_C_32fc, zelsFFTInit_C_32fc, zelsFFTInitAlloc_C_32fc, Kind_C_32fc)
MAKE(zelsFFTGetSize_C_32f, zelsFFTInit_C_32f, zelsFFTInitAlloc_C_32f, Kind_C_32f)
MAKE(zelsFFTGetSize_R_32f, zelsFFTInit_R_32f, zelsFFTInitAlloc_R_32f, Kind_R_32f)
MAKE(zelsFFTGetSize_C_64fc, zelsFFTInit_C_64fc, zelsFFTInitAlloc_C_64fc, Kind_C_64fc)
MAKE(zelsFFTGetSize_C_64f, zelsFFTInit_C_64f, zelsFFTInitAlloc_C_64f, Kind_C_64f)
MAKE(zelsFFTGetSize_R_64f, zelsFFTInit_R_64f, zelsFFTInitAlloc_R_64f, Kind_R_64f)
MAKE(zelsFFTGetSize_C_16sc, zelsFFTInit_C_16sc, zelsFFTInitAlloc_C_16sc, Kind_C_16sc)
MAKE(zelsFFTGetSize_C_16s, zelsFFTInit_C_16s, zelsFFTInitAlloc_C_16s, Kind_C_16s)
MAKE(zelsFFTGetSize_R_16s, zelsFFTInit_R_16s, zelsFFTInitAlloc_R_16s, Kind_R_16s)
MAKE(zelsFFTGetSize_C_32sc, zelsFFTInit_C_32sc, zelsFFTInitAlloc_C_32sc, Kind_C_32sc)
MAKE(zelsFFTGetSize_C_32s, zelsFFTInit_C_32s, zelsFFTInitAlloc_C_32s, Kind_C_32s)
MAKE(zelsFFTGetSize_R_32s, zelsFFTInit_R_32s, zelsFFTInitAlloc_R_32s, Kind_R_32s)
MAKE(zelsFFTGetSize_R_16s32s, zelsFFTInit_R_16s32s, zelsFFTInitAlloc_R_16s32s, Kind_R_16s32s)

#define USE(bufSizeName, freeName, K)                                                                                  \
    ZelStatus bufSizeName(const K::Spec* pSpec, int* pBufSize)                                                         \
    {                                                                                                                  \
        return specBufSize(reinterpret_cast<const K::Record*>(pSpec), K::id, pBufSize);                                \
    }                                                                                                                  \
    ZelStatus freeName(K::Spec* pSpec) { return freeSpec(reinterpret_cast<K::Record*>(pSpec), K::id); }
USE(zelsFFTGetBufSize_C_32fc, zelsFFTFree_C_32fc, Kind_C_32fc)
USE(zelsFFTGetBufSize_C_32f, zelsFFTFree_C_32f, Kind_C_32f)
USE(zelsFFTGetBufSize_R_32f, zelsFFTFree_R_32f, Kind_R_32f)
USE(zelsFFTGetBufSize_C_64fc, zelsFFTFree_C_64fc, Kind_C_64fc)
USE(zelsFFTGetBufSize_C_64f, zelsFFTFree_C_64f, Kind_C_64f)
USE(zelsFFTGetBufSize_R_64f, zelsFFTFree_R_64f, Kind_R_64f)
USE(zelsFFTGetBufSize_C_16sc, zelsFFTFree_C_16sc, Kind_C_16sc)
USE(zelsFFTGetBufSize_C_16s, zelsFFTFree_C_16s, Kind_C_16s)
USE(zelsFFTGetBufSize_R_16s, zelsFFTFree_R_16s, Kind_R_16s)
USE(zelsFFTGetBufSize_C_32sc, zelsFFTFree_C_32sc, Kind_C_32sc)
USE(zelsFFTGetBufSize_C_32s, zelsFFTFree_C_32s, Kind_C_32s)
USE(zelsFFTGetBufSize_R_32s, zelsFFTFree_R_32s, Kind_R_32s)
USE(zelsFFTGetBufSize_R_16s32s, zelsFFTFree_R_16s32s, Kind_R_16s32s)

} // namespace zel
