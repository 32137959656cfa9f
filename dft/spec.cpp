// Sizes, construction and release of the floating-point records.
#include <math.h>

#include <new>

#include "dft/plan.h"
#include "frame/forms.h"

namespace zel {
namespace dft {

// The header is cleared before anything can fail, and kindId is set after the last step that can.
// Memory that held an earlier record is therefore of no kind after any error from here, and a
// table offset that no path sets stays 0.
template <class T>
ZelStatus build(DftRecord<T>* record, Zel32s kindId, const Plan& plan, ZelHint hint, Zel8u* pBufInit)
{
    new (record) DftRecord<T>{};
    // This test precedes the plan's status: a length that choose() finds too long after setting
    // needsInitBuffer gives zelErrNullPtr without a buffer, and zelErrSize with one. A wrong flag
    // keeps choose() from running, so it is reported either way.
    if (plan.needsInitBuffer && !pBufInit) return zelErrNullPtr;
    if (plan.status != zelOk) return plan.status;

    const int flag = plan.flag;
    record->len = plan.len;
    // DivSqrt sets both fields, so each direction scales by 1/sqrt(len): for 100 points 0.1 each
    // way, 0.01 over the round trip. With NoDiv both fields and normFactor stay 0.
    record->normFwd = flag == zelFftFlagDivFwd || flag == zelFftFlagDivSqrt;
    record->normInv = flag == zelFftFlagDivInv || flag == zelFftFlagDivSqrt;
    if (flag != zelFftFlagNoDiv)
        record->normFactor = flag == zelFftFlagDivSqrt ? T(1 / sqrt(plan.len)) : 1 / T(plan.len);
    record->hint = hint;
    // The cast loses nothing: each path's workBytes is at most its bufSize, which the plan has
    // found to fit an int.
    record->workBytes = Zel32s(plan.workBytes);
    if (plan.path == Path::powerOfTwo) {
        record->isPow2 = 1;
        record->fftSpec = alignedSize(sizeof *record);
        // The FFT's own record stands right behind the header. Its init gets the buffer as the
        // caller passed it, neither aligned nor tested above, because needsInitBuffer is false for
        // powers of two.
        if (const ZelStatus status =
                plan.fft().init(plan.order(), flag, hint, areaAt<Zel8u>(record, record->fftSpec), pBufInit))
            return status;
    } else if (plan.needsInitBuffer) {
        fillTables(record, plan, alignUp(pBufInit));
    }
    record->kindId = kindId; // last, so that a failure leaves a record of no kind
    return zelOk;
}
template ZelStatus build(DftRecord<Zel32f>*, Zel32s, const Plan&, ZelHint, Zel8u*);
template ZelStatus build(DftRecord<Zel64f>*, Zel32s, const Plan&, ZelHint, Zel8u*);

template <class T>
ZelStatus buildAllocated(DftRecord<T>** ppRecord, Zel32s kindId, const Plan& plan, ZelHint hint)
{
    // A failed plan has its sizes reset to header and slack, so it must not get as far as an
    // allocation.
    if (plan.status != zelOk) return plan.status;
    return allocateRecord<DftRecord<T>>(ppRecord, plan.specSize, plan.initSize,
                                        [&](auto** pp, Zel8u* block, Zel8u* buffer) {
                                            *pp = reinterpret_cast<DftRecord<T>*>(alignUp(block));
                                            return build(*pp, kindId, plan, hint, buffer);
                                        });
}
// Double precision is instantiated only implicitly, through initAlloc below. Another file that
// calls it needs a line of its own here.
template ZelStatus buildAllocated(DftRecord<Zel32f>**, Zel32s, const Plan&, ZelHint);

} // namespace dft

namespace {

using namespace dft;

// Plan takes the trailing zeros of len, which are undefined for 0, so callers check len first.
template <class Spec, int V>
Plan planFor(int len, int flag)
{
    return {rulesOf<typename KindOf<Spec>::Part, V>, KindOf<Spec>::data, len, flag};
}

template <class Spec, int V>
ZelStatus getSize(int len, int flag, int* pSpecSize, int* pInitSize, int* pBufSize)
{
    if (const ZelStatus status = check(len, pSpecSize, pInitSize, pBufSize)) return status;
    const Plan plan = planFor<Spec, V>(len, flag);
    // The sizes are stored on failure too; they then cover no more than a header and slack.
    store(pSpecSize, int(plan.specSize));
    store(pInitSize, int(plan.initSize));
    store(pBufSize, int(plan.bufSize));
    return plan.status;
}

template <int V, class Spec, class K = KindOf<Spec>>
ZelStatus init(int len, int flag, ZelHint hint, Spec* pSpec, Zel8u* pBufInit)
{
    if (const ZelStatus status = check(len, pSpec)) return status;
    // Init aligns pSpec just as recordOf does later, so callers must keep passing the same
    // address. Moving the bytes to one with another remainder would misplace the record.
    return build(reinterpret_cast<typename K::Record*>(alignUp(pSpec)), K::id, planFor<Spec, V>(len, flag), hint,
                 pBufInit);
}

template <int V, class Spec, class K = KindOf<Spec>>
ZelStatus initAlloc(Spec** ppSpec, int len, int flag, ZelHint hint)
{
    if (const ZelStatus status = check(len, ppSpec)) return status;
    typename K::Record* record;
    if (const ZelStatus status = buildAllocated(&record, K::id, planFor<Spec, V>(len, flag), hint)) return status;
    // Reached only on success, so a failure leaves the caller's pointer as it was. The address is
    // already aligned, which lets recordOf use it with or without alignUp.
    store(ppSpec, reinterpret_cast<Spec*>(record));
    return zelOk;
}

template <class Spec, class K = KindOf<Spec>>
ZelStatus release(Spec* pSpec)
{
    return freeSpec(const_cast<typename K::Record*>(recordOf(pSpec)), K::id);
}

// The record reports workBytes, which can be less than GetSize's figure. For 100 complex values in
// single precision, the radices 5, 5 and 4 need no scratch, so it is 100 * 8 + 128 = 928; GetSize
// rounds that up and adds slack.
template <class Spec>
ZelStatus getBufSize(const Spec* pSpec, int* pBufSize)
{
    return specBufSize(recordOf(pSpec), KindOf<Spec>::id, pBufSize);
}

} // namespace

// The hint has no name in the size function because it doesn't affect the sizes.
#define IN_VARIANT(sizeName, initName, Spec, V)                                                                        \
    ZelStatus sizeName(int len, int flag, ZelHint, int* pSpecSize, int* pInitSize, int* pBufSize)                      \
    {                                                                                                                  \
        return getSize<Spec, V>(len, flag, pSpecSize, pInitSize, pBufSize);                                            \
    }                                                                                                                  \
    ZelStatus initName(int len, int flag, ZelHint hint, Spec* pSpec, Zel8u* pBufInit)                                  \
    {                                                                                                                  \
        return init<V>(len, flag, hint, pSpec, pBufInit);                                                              \
    }
// Sizes and Init must come from the same variant: 83 complex values in double precision take the
// direct sum in variant 0, where maxPrime is 90, but the chirp in variant 1, where it is 75.
#define PLACED(sizeName, initName, Spec)                                                                               \
    IN_VARIANT(sizeName, initName, Spec, 0)                                                                            \
    IN_VARIANT(sizeName##_v1, initName##_v1, Spec, 1)
PLACED(zelsDFTGetSize_C_32fc, zelsDFTInit_C_32fc, ZelsDFTSpec_C_32fc)
PLACED(zelsDFTGetSize_C_32f, zelsDFTInit_C_32f, ZelsDFTSpec_C_32f)
PLACED(zelsDFTGetSize_R_32f, zelsDFTInit_R_32f, ZelsDFTSpec_R_32f)
PLACED(zelsDFTGetSize_C_64fc, zelsDFTInit_C_64fc, ZelsDFTSpec_C_64fc)
PLACED(zelsDFTGetSize_C_64f, zelsDFTInit_C_64f, ZelsDFTSpec_C_64f)
PLACED(zelsDFTGetSize_R_64f, zelsDFTInit_R_64f, ZelsDFTSpec_R_64f)

LIFE_CYCLE(zelsDFTInitAlloc_C_32fc, zelsDFTGetBufSize_C_32fc, zelsDFTFree_C_32fc, ZelsDFTSpec_C_32fc)
LIFE_CYCLE(zelsDFTInitAlloc_C_32f, zelsDFTGetBufSize_C_32f, zelsDFTFree_C_32f, ZelsDFTSpec_C_32f)
LIFE_CYCLE(zelsDFTInitAlloc_R_32f, zelsDFTGetBufSize_R_32f, zelsDFTFree_R_32f, ZelsDFTSpec_R_32f)
LIFE_CYCLE(zelsDFTInitAlloc_C_64fc, zelsDFTGetBufSize_C_64fc, zelsDFTFree_C_64fc, ZelsDFTSpec_C_64fc)
LIFE_CYCLE(zelsDFTInitAlloc_C_64f, zelsDFTGetBufSize_C_64f, zelsDFTFree_C_64f, ZelsDFTSpec_C_64f)
LIFE_CYCLE(zelsDFTInitAlloc_R_64f, zelsDFTGetBufSize_R_64f, zelsDFTFree_R_64f, ZelsDFTSpec_R_64f)
LIFE_CYCLE(zelsDFTOutOrdInitAlloc_C_32fc, zelsDFTOutOrdGetBufSize_C_32fc, zelsDFTOutOrdFree_C_32fc,
           ZelsDFTOutOrdSpec_C_32fc)
LIFE_CYCLE(zelsDFTOutOrdInitAlloc_C_64fc, zelsDFTOutOrdGetBufSize_C_64fc, zelsDFTOutOrdFree_C_64fc,
           ZelsDFTOutOrdSpec_C_64fc)

} // namespace zel
