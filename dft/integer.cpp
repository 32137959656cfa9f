// Transforms of 16-bit data. They run in single precision, in place at the start of the work buffer.
#include <new>

#include "dft/plan.h"
#include "dft/transform.h"
#include "frame/forms.h"
#include "simd/scale.h"
#include "zelsp/convert.h"

namespace zel {
namespace {

using namespace dft;

// Gives 16-bit signals a discrete Fourier transform by borrowing the single-precision one. An init
// function builds a spec that owns an inner float record, and a transform call then checks the
// spec, widens the input to floats, transforms them and rounds them back with the caller's scale
// factor. Interleaved, split and real data share this one record and differ in their kind id and
// in how they lay out the floats. A spec has to be made before its buffer size is asked for or a
// transform is run, and it is released last.
struct IntRecord {
    Zel32s kindId;
    Zel32s len;
    // Only kept here: the inner record is built with zelHintFast whatever the caller asks for.
    Zel32s hint;
    // Covers the float data, its slack and the scratch space of the inner plan; stays 0 for a
    // length of 1.
    Zel32s workBytes;
    DftRecord<Zel32f>* innerSpec; // null for a single value, which is its own transform

    int bufSize() const { return workBytes; }
};

// The argument is used for its type alone, so a null pointer will do. Since all three spec types
// are the same struct underneath, this number is what tells them apart.
constexpr Zel32s idOf(const ZelsDFTSpec_C_16sc*) { return 10; }
constexpr Zel32s idOf(const ZelsDFTSpec_C_16s*) { return 11; }
constexpr Zel32s idOf(const ZelsDFTSpec_R_16s*) { return 12; }

template <int V, class Spec>
ZelStatus initAlloc(Spec** ppSpec, int len, int flag, ZelHint hint)
{
    if (const ZelStatus status = check(len, ppSpec)) return status;
    constexpr bool isReal = std::is_same_v<Spec, ZelsDFTSpec_R_16s>;
    IntRecord record = {idOf(static_cast<Spec*>(nullptr)), len, hint, 0, nullptr};
    if (len > 1) {
        const Plan plan(rulesOf<Zel32f, V>, isReal ? Data::real : Data::complex, len, flag);
        // Four bytes for each float, counted in 64 bits so that a large length can't wrap. With
        // len = 8, complex data takes 4 * 16 = 64 bytes before slack, and real data 4 * 10 = 40,
        // as its scratch space starts n + 2 floats in.
        const int64_t n = len, workBytes = plan.workBytes + withSlack(4 * (isReal ? n + 2 : 2 * n));
        if (plan.status == zelOk && !fitsInt(workBytes)) return zelErrSize;
        if (const ZelStatus status = buildAllocated(&record.innerSpec, innerKind, plan, zelHintFast)) return status;
        record.workBytes = Zel32s(workBytes);
    }
    Zel8u* block = allocateBytes(sizeof record);
    if (!block) {
        // Nothing else refers to the inner record yet, so it would leak if it weren't released
        // here.
        if (record.innerSpec) releaseRecord(record.innerSpec);
        return zelErrMemAlloc;
    }
    // The caller's pointer is written only once everything has succeeded; an error return leaves
    // it as it was.
    store(ppSpec, reinterpret_cast<Spec*>(new (block) IntRecord(record)));
    return zelOk;
}

template <class Spec>
ZelStatus release(Spec* pSpec)
{
    auto* record = reinterpret_cast<IntRecord*>(pSpec);
    if (const ZelStatus status = checkRecord(record, idOf(pSpec))) return status;
    if (record->innerSpec) releaseRecord(record->innerSpec);
    // Zero is none of the ids from idOf, so the block no longer carries a valid kind when it is
    // given back.
    record->kindId = 0;
    zelsFree(record);
    return zelOk;
}

template <class Spec>
ZelStatus getBufSize(const Spec* pSpec, int* pBufSize)
{
    return specBufSize(reinterpret_cast<const IntRecord*>(pSpec), idOf(pSpec), pBufSize);
}

// What all layouts share. One call widens its sources, has the inner record transform them, and narrows the results.
class Call {
public:
    // The members are initialised in the order of their declaration, and work depends on it: it
    // reads status, and looks into the record only if that is zelOk. Moving work above status
    // would break this.
    template <class Spec, class... P>
    Call(const Spec* pSpec, int scaleFactor, Zel8u* pBuffer, const P*... arrays)
        : record(reinterpret_cast<const IntRecord*>(pSpec)), status(checkRecord(record, idOf(pSpec), arrays...)),
          work(pBuffer, status == zelOk ? record->workBytes : 0), scaleFactor(scaleFactor)
    {
        if (work.failed) status = zelErrMemAlloc;
    }

    Zel32f* data() const { return reinterpret_cast<Zel32f*>(work.data); }
    // The cast to int can't overflow: the largest count is 2 * len, and initAlloc has refused
    // lengths whose 4 * 2 * len bytes don't fit an int.
    static void widen(const Zel16s* src, Zel32f* dst, size_t count) { zelsConvert_16s32f(src, dst, int(count)); }
    void narrow(const Zel32f* src, Zel16s* dst, size_t count) const
    {
        zelsConvert_32f16s_Sfs(src, dst, int(count), zelRoundModeNear, scaleFactor);
    }
    // The transform of a single value.
    Zel16s alone(const Zel16s* src) const { return scaled<Zel16s, Round::halfUp>(load(src), scaleFactor); }

    const IntRecord* record;
    // Each layout function returns this before it touches the record or the data.
    ZelStatus status;

private:
    // Pointers from data() lead into this, so they are good only while the Call lives. One that is
    // built in an argument list lasts until the layout function has returned.
    WorkBuffer work;
    int scaleFactor;
};

ZelStatus interleaved(FftDirection dir, const Call& call, const Zel16s* src, Zel16s* dst)
{
    if (call.status != zelOk) return call.status;
    const size_t count = 2 * size_t(call.record->len);
    if (const auto* inner = call.record->innerSpec) {
        Zel32f* data = call.data();
        call.widen(src, data, count);
        // The scratch space begins at the first aligned address after the data, which is what the
        // slack in workBytes pays for.
        transformComplex<0>(*inner, dir, alignUp(data + count), asSource(data), data);
        // The whole source has been read by now, so dst may be the same array as src.
        call.narrow(data, dst, count);
    } else {
        store(dst, call.alone(src));
        store(dst + 1, call.alone(src + 1));
    }
    return zelOk;
}

ZelStatus split(FftDirection dir, const Call& call, const Zel16s* srcRe, const Zel16s* srcIm, Zel16s* dstRe,
                Zel16s* dstIm)
{
    if (call.status != zelOk) return call.status;
    const size_t n = size_t(call.record->len);
    if (const auto* inner = call.record->innerSpec) {
        // The imaginary parts follow the real ones directly, so both arrays together take the same
        // 2 * n floats as interleaved data.
        Zel32f *re = call.data(), *im = re + n;
        call.widen(srcRe, re, n);
        call.widen(srcIm, im, n);
        transformComplex<0>(*inner, dir, alignUp(im + n), asSource(re), asSource(im), re, im);
        call.narrow(re, dstRe, n);
        call.narrow(im, dstIm, n);
    } else {
        // Both parts are read before either is stored, so a destination may be the source of the
        // other part.
        const Zel16s re = call.alone(srcRe), im = call.alone(srcIm);
        store(dstRe, re);
        store(dstIm, im);
    }
    return zelOk;
}

ZelStatus real(FftDirection dir, Spectrum format, const Call& call, const Zel16s* src, Zel16s* dst)
{
    if (call.status != zelOk) return call.status;
    const size_t n = size_t(call.record->len), spectrum = spectrumLen(format, n);
    if (const auto* inner = call.record->innerSpec) {
        Zel32f* data = call.data();
        // A signal has n numbers but its spectrum may have a different count, depending on the
        // format. The forward transform reads n and writes the spectrum's count; the inverse does
        // the opposite.
        call.widen(src, data, dir == fftForward ? n : spectrum);
        transformReal<0>(*inner, dir, format, alignUp(data + n + 2), data, data);
        call.narrow(data, dst, dir == fftForward ? spectrum : n);
    } else {
        store(dst, call.alone(src));
        // A forward result still has to be brought from perm order into the requested format, in
        // place. The inverse needs no such step, as it takes just the first number of the
        // spectrum.
        if (dir == fftForward) fromPerm(format, dst, n);
    }
    return zelOk;
}

} // namespace

// The two complex spec types get equal plans and sizes for the same arguments and differ in their
// id; only the real type sets isReal in initAlloc.
LIFE_CYCLE(zelsDFTInitAlloc_C_16sc, zelsDFTGetBufSize_C_16sc, zelsDFTFree_C_16sc, ZelsDFTSpec_C_16sc)
LIFE_CYCLE(zelsDFTInitAlloc_C_16s, zelsDFTGetBufSize_C_16s, zelsDFTFree_C_16s, ZelsDFTSpec_C_16s)
LIFE_CYCLE(zelsDFTInitAlloc_R_16s, zelsDFTGetBufSize_R_16s, zelsDFTFree_R_16s, ZelsDFTSpec_R_16s)

#define INTERLEAVED(name, dir)                                                                                         \
    ZelStatus name(const Zel16sc* pSrc, Zel16sc* pDst, const ZelsDFTSpec_C_16sc* pSpec, int scaleFactor,               \
                   Zel8u* pBuffer)                                                                                     \
    {                                                                                                                  \
        return interleaved(dir, {pSpec, scaleFactor, pBuffer, pSrc, pDst}, realParts(pSrc), realParts(pDst));          \
    }
#define SPLIT(name, dir)                                                                                               \
    ZelStatus name(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel16s* pDstRe, Zel16s* pDstIm,                         \
                   const ZelsDFTSpec_C_16s* pSpec, int scaleFactor, Zel8u* pBuffer)                                    \
    {                                                                                                                  \
        return split(dir, {pSpec, scaleFactor, pBuffer, pSrcRe, pSrcIm, pDstRe, pDstIm}, pSrcRe, pSrcIm, pDstRe,       \
                     pDstIm);                                                                                          \
    }
#define REAL(name, dir, format)                                                                                        \
    ZelStatus name(const Zel16s* pSrc, Zel16s* pDst, const ZelsDFTSpec_R_16s* pSpec, int scaleFactor, Zel8u* pBuffer)  \
    {                                                                                                                  \
        return real(dir, format, {pSpec, scaleFactor, pBuffer, pSrc, pDst}, pSrc, pDst);                               \
    }

INTERLEAVED(zelsDFTFwd_CToC_16sc_Sfs, fftForward)
INTERLEAVED(zelsDFTInv_CToC_16sc_Sfs, fftInverse)
SPLIT(zelsDFTFwd_CToC_16s_Sfs, fftForward)
SPLIT(zelsDFTInv_CToC_16s_Sfs, fftInverse)
REAL(zelsDFTFwd_RToCCS_16s_Sfs, fftForward, Spectrum::ccs)
REAL(zelsDFTFwd_RToPack_16s_Sfs, fftForward, Spectrum::pack)
REAL(zelsDFTFwd_RToPerm_16s_Sfs, fftForward, Spectrum::perm)
REAL(zelsDFTInv_CCSToR_16s_Sfs, fftInverse, Spectrum::ccs)
REAL(zelsDFTInv_PackToR_16s_Sfs, fftInverse, Spectrum::pack)
REAL(zelsDFTInv_PermToR_16s_Sfs, fftInverse, Spectrum::perm)

} // namespace zel
