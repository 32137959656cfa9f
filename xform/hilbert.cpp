// The analytic signal: a real DFT, the negative frequencies moved over to the positive ones, and a complex DFT back.
#include "zelsp.h"

#include <new>

#include "frame/memory.h"
#include "frame/record.h"
#include "frame/variants.h"
#include "simd/scale.h"

namespace zel {
namespace {

// Makes a complex signal from a real one by editing its spectrum. initAlloc builds a Record with
// two DFTs of the signal's length, transform uses it without changing it, and release frees it.
// transform turns 16-bit input into floats, lets analytic do the work, and rounds and scales at
// the end if the output is 16-bit. Each combination of input and output types has its own kind,
// which is stored in the record and handed to checkRecord before the record is used.
enum Kind : Zel32s { kind32f32fc = 0x434D4145, kind16s32fc = 0x434D4146, kind16s16sc = 0x434D4147 };

// Owns both DFTs, so they have to be freed before it.
struct Record {
    Zel32s kindId;
    Zel32s len;
    Zel32s workSize; // the larger buffer of the two DFTs
    Zel32s hint;
    ZelsDFTSpec_C_32fc* complexDft;
    ZelsDFTSpec_R_32f* realDft;
};

// The DFTs are those of code variant 1 on every processor, so the results don't depend on it.
ZelStatus build(Record* rec, ZelHint hint)
{
    int complexWork, realWork;
    ZelStatus status = zelsDFTInitAlloc_C_32fc_v1(&rec->complexDft, rec->len, zelFftFlagDivInv, hint);
    if (status == zelOk) status = zelsDFTInitAlloc_R_32f_v1(&rec->realDft, rec->len, zelFftFlagDivInv, hint);
    if (status != zelOk) return status;
    zelsDFTGetBufSize_C_32fc(rec->complexDft, &complexWork);
    zelsDFTGetBufSize_R_32f(rec->realDft, &realWork);
    // analytic runs the DFTs one after the other, so they can share one buffer.
    rec->workSize = std::max(complexWork, realWork);
    return zelOk;
}

template <class Spec>
ZelStatus initAlloc(Spec** ppSpec, Kind kind, int len, ZelHint hint)
{
    if (!ppSpec) return zelErrNullPtr;
    if (len < 1) return zelErrSize;
    Zel8u* block = allocateBytes(sizeof(Record));
    if (!block) return zelErrMemAlloc;
    // The DFT pointers start as null so that the clean-up after a failed build can tell whether
    // the first DFT exists.
    auto* rec = new (block) Record{kind, len, 0, hint, nullptr, nullptr};
    if (const ZelStatus status = build(rec, hint)) {
        // The real DFT is built last and nothing after it can fail, so only the complex one may be
        // left over.
        if (rec->complexDft) zelsDFTFree_C_32fc(rec->complexDft);
        zelsFree(rec);
        return status;
    }
    // Written only on success; after an error the caller's pointer keeps its old value.
    store(ppSpec, reinterpret_cast<Spec*>(rec));
    return zelOk;
}

ZelStatus release(void* pSpec, Kind kind)
{
    auto* rec = static_cast<Record*>(pSpec);
    ZelStatus status = checkRecord(rec, kind);
    // Each step waits for the one before. If a DFT can't be freed, the record stays allocated and
    // the caller gets the status.
    if (status == zelOk) status = zelsDFTFree_C_32fc(rec->complexDft);
    if (status == zelOk) status = zelsDFTFree_R_32f(rec->realDft);
    if (status == zelOk) zelsFree(rec);
    return status;
}

// z needs room for rec.len values, as it holds first the spectrum and then the result. The length
// must be at least 3, or positive would be 0.
ZelStatus analytic(const Record& rec, const Zel32f* x, Zel32fc* z, Zel8u* work)
{
    if (const ZelStatus status = zelsDFTFwd_RToCCS_32f(x, realParts(z), rec.realDft, work)) return status;
    // Counts the bins with a mirror image at a negative frequency. Bin 0 and, for an even length,
    // bin len / 2 have none and keep their values. For len = 8 it is 3: bins 1 to 3 are doubled, 4
    // stays and 5 to 7 are cleared. For len = 7 it is 3 too, and 4 to 6 are cleared.
    const int positive = (rec.len - 1) / 2;
    zelsAdd_32fc_I(z + 1, z + 1, positive);
    // The forward DFT gives only the bins up to len / 2, but the inverse reads all of them.
    zeroBytes(z + rec.len - positive, size_t(positive) * sizeof *z);
    return zelsDFTInv_CToC_32fc(z, z, rec.complexDft, work);
}

template <class S, class D>
ZelStatus transform(const S* src, D* dst, const void* pSpec, Kind kind, int scaleFactor)
{
    constexpr bool fromIntegers = std::is_same_v<S, Zel16s>, toIntegers = std::is_same_v<D, Zel16sc>;
    auto* rec = static_cast<const Record*>(pSpec);
    if (!src || !dst) return zelErrNullPtr;
    if (const ZelStatus status = checkRecord(rec, kind)) return status;
    const int n = rec->len;
    if (n <= 2) { // they have no frequency with a sign
        // The signal is its own result, with 0 as imaginary part. Integers are rounded towards
        // zero here, but to nearest at greater lengths.
        for (int i = 0; i < n; ++i)
            if constexpr (toIntegers)
                store(dst + i, D{scaled<Zel16s, Round::towardZero>(load(src + i), scaleFactor), 0});
            else
                store(dst + i, D{Zel32f(load(src + i)), 0});
        return zelOk;
    }

    // One block: the DFTs' buffer, then floats for the side that has integers.
    Layout layout(rec->workSize);
    // The DFTs' buffer comes first, so work.data is its address. A side that has floats already
    // adds 0 elements.
    [[maybe_unused]] const Offset signal = layout.add<Zel32f>(fromIntegers ? n : 0);
    [[maybe_unused]] const Offset result = layout.add<Zel32fc>(toIntegers ? n : 0);
    const WorkBuffer work(layout.size);
    if (work.failed) return zelErrMemAlloc;
    const Zel32f* x;
    if constexpr (fromIntegers) {
        x = areaAt<Zel32f>(work.data, signal);
        // This loses nothing, as a float holds every 16-bit integer exactly.
        zelsConvert_16s32f(src, areaAt<Zel32f>(work.data, signal), n);
    } else {
        x = src;
    }
    if constexpr (toIntegers) {
        // dst is too small for floats here, so the spectrum needs an area of its own.
        Zel32fc* z = areaAt<Zel32fc>(work.data, result);
        if (const ZelStatus status = analytic(*rec, x, z, work.data)) return status;
        // Real and imaginary parts are converted as 2 * n separate numbers.
        return zelsConvert_32f16s_Sfs(realParts(z), realParts(dst), 2 * n, zelRoundModeNear, scaleFactor);
    } else {
        // dst itself holds the spectrum on the way, so after a failed inverse DFT it has
        // intermediate values.
        return analytic(*rec, x, dst, work.data);
    }
}

} // namespace

// All handle types stand for the same Record; the kind given here is what tells them apart at run
// time.
#define SPEC(InitAlloc, Free, Spec, kind)                                                                              \
    ZelStatus InitAlloc(Spec** ppSpec, int len, ZelHint hint) { return initAlloc(ppSpec, kind, len, hint); }           \
    ZelStatus Free(Spec* pSpec) { return release(pSpec, kind); }

SPEC(zelsHilbertInitAlloc_32f32fc, zelsHilbertFree_32f32fc, ZelsHilbertSpec_32f32fc, kind32f32fc)
SPEC(zelsHilbertInitAlloc_16s32fc, zelsHilbertFree_16s32fc, ZelsHilbertSpec_16s32fc, kind16s32fc)
SPEC(zelsHilbertInitAlloc_16s16sc, zelsHilbertFree_16s16sc, ZelsHilbertSpec_16s16sc, kind16s16sc)

ZelStatus zelsHilbert_32f32fc(const Zel32f* pSrc, Zel32fc* pDst, const ZelsHilbertSpec_32f32fc* pSpec)
{
    // The 0 has no effect, as float results aren't scaled.
    return transform(pSrc, pDst, pSpec, kind32f32fc, 0);
}
ZelStatus zelsHilbert_16s32fc(const Zel16s* pSrc, Zel32fc* pDst, const ZelsHilbertSpec_16s32fc* pSpec)
{
    return transform(pSrc, pDst, pSpec, kind16s32fc, 0);
}
ZelStatus zelsHilbert_16s16sc_Sfs(const Zel16s* pSrc, Zel16sc* pDst, const ZelsHilbertSpec_16s16sc* pSpec,
                                  int scaleFactor)
{
    return transform(pSrc, pDst, pSpec, kind16s16sc, scaleFactor);
}

} // namespace zel
