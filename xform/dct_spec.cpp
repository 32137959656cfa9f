// Sizes, construction and release of the records of the cosine transforms.
#include <math.h>

#include <new>

#include "dft/plan.h"
#include "fft/spec.h"
#include "fft/transform.h"
#include "simd/complex.h"
#include "xform/dct.h"
#include "zelsp/dct.h"

namespace zel {
namespace {

using namespace dct;

// ---- floating point ----

constexpr size_t tablesStart = 128;

// How a length is transformed.
template <class T>
struct Plan {
    enum Method { straight, fft, direct, chirp }; // chirp: or a faster DFT in its place, see buildDft

    int variant;
    size_t len;
    Method method;
    int order = 0; // of the FFT

    Plan(int variant, int length) : variant(variant), len(size_t(length))
    {
        if ((len & (len - 1)) == 0)
            method = len <= 8 ? straight : fft;
        else
            method = length <= longestDirect<T>(variant) ? direct : chirp;
        const uint64_t points = method == chirp ? 2 * uint64_t(dftPoints(len)) - 1 : len;
        while (uint64_t(1) << order < points) ++order;
    }

    // Sizes are reported as int. Init takes chirps twice as long, whose records are too large for that.
    bool isTooLong(bool forInit) const
    {
        return len >= (size_t(1) << (method == fft ? 30 : forInit ? 28 : 27)) / sizeof(T);
    }

    // The limits of the lengths keep the order within its range.
    const FftMaker& maker() const { return fftMaker(sizeof(T), method == fft, variant); }

    ZelStatus addFft(Record<T>* rec, T* room, Zel8u* pBufInit) const
    {
        rec->inner = offsetOf(rec, alignUp(room));
        return maker().init(order, zelFftFlagNoDiv, zelHintNone, reinterpret_cast<Zel8u*>(room), pBufInit);
    }

    SpecSizes sizes() const
    {
        constexpr int64_t real = sizeof(T), header = tablesStart + blockAlign;
        const int64_t n = int64_t(len), fftLen = int64_t(1) << order;
        if (method == straight) return {sizeof(Record<T>) + blockAlign, 0, 0};
        if (method == direct) return {header + 4 * n * real, 0, n * real};
        const FftMaker::Sizes inner = maker().sizes(order);
        if (method == fft) return {header + n * real + inner.record, withSlack(inner.init), n * real + inner.work};
        // The init buffer also serves the transform of the chirp.
        return {header + (3 * int64_t(dftPoints(len)) + fftLen) * 2 * real + inner.record,
                withSlack(std::max(inner.init, inner.work)), fftLen * 2 * real + inner.work};
    }
};

// Fills a table at `room` with the angles k * step and the given radius, and moves `room` behind it.
template <class T>
Offset addTurns(Record<T>* rec, T*& room, size_t count, double step, double radius)
{
    const Turns<T> turns{room, count};
    for (size_t k = 0; k < count; ++k) {
        turns.cos()[k] = T(cos(double(k) * step) * radius);
        turns.sin()[k] = T(sin(double(k) * step) * radius);
    }
    room += 2 * count;
    return offsetOf(rec, turns.table);
}

template <class T>
ZelStatus buildChirp(Record<T>* rec, const Plan<T>& plan, T* room, Zel8u* pBufInit)
{
    const size_t m = dftPoints(plan.len), fftLen = size_t(1) << plan.order;
    const auto spectrum = complexPairs(room), chirp = spectrum + fftLen;
    rec->chirpSpectrum = offsetOf(rec, spectrum);
    rec->chirp = offsetOf(rec, chirp);
    if (const ZelStatus status = plan.addFft(rec, realParts(chirp + m), pBufInit)) return status;

    zeroBytes(spectrum, fftLen * sizeof *spectrum);
    const T share = T(1) / T(fftLen);
    for (size_t k = 0; k < m; ++k) {
        // Whole turns are taken off in integers, which leaves an angle between -pi and pi.
        const int64_t square = int64_t((uint64_t(k) * k + m) % (2 * m)) - int64_t(m);
        const double angle = double(square) * M_PI / double(m);
        chirp[k] = {T(cos(angle)), T(-sin(angle))};
        spectrum[k] = spectrum[(fftLen - k) & (fftLen - 1)] = {chirp[k].re * share, -chirp[k].im * share};
    }
    const auto& fft = *areaAt<FftRecord<T>>(rec, rec->inner);
    const WorkBuffer work(pBufInit, fft.workSize);
    if (work.failed) return zelErrMemAlloc;
    fftPoints<0>(fft, fft.order, fftForward, realParts(spectrum), realParts(spectrum), work.data);
    return zelOk;
}

// A radix without a butterfly of its own costs each point in proportion to its size. The limit is a measured one.
bool beatsChirp(const dft::Plan& plan, int chirpLen)
{
    int64_t cost = 0;
    for (const dft::DftFactor& factor : plan.factors)
        if (factor.radix > dft::maxFixedRadix) cost += int64_t(factor.radix) * plan.len;
    return plan.status == zelOk && plan.path != dft::Path::chirp && cost <= 32 * int64_t(chirpLen);
}

// The reported sizes are those of the chirp. A DFT that does without it has its record in that room, and behind it its
// init buffer.
template <class T>
ZelStatus buildDft(Record<T>* rec, const Plan<T>& plan, FftDirection dir, T* room, Zel8u* pBufInit)
{
    const size_t m = dftPoints(plan.len);
    rec->chirpLen = 1 << plan.order;
    rec->splitTwiddles = addTurns(rec, room, m / 2 + 1, M_PI / double(m), dir == fftForward ? 0.5 : 1);
    room = alignUp(room, 16);

    const dft::Plan inner(dft::rulesOf<T, 0>, dft::Data::complex, int(m), zelFftFlagNoDiv);
    const bool fits = withSlack(offsetOf(rec, room) + inner.specSize + inner.initSize) <= plan.sizes().spec;
    if (!fits || !beatsChirp(inner, rec->chirpLen)) return buildChirp(rec, plan, room, pBufInit);
    // Whether Init takes a null buffer doesn't depend on the factors of the length.
    if (!pBufInit && plan.maker().sizes(plan.order).init > 0) return zelErrNullPtr;
    rec->inner = offsetOf(rec, alignUp(room));
    return dft::build(areaAt<dft::DftRecord<T>>(rec, rec->inner), dft::innerKind, inner, zelHintNone,
                      reinterpret_cast<Zel8u*>(room) + inner.specSize);
}

// Each type says how large everything gets, and fills a record that holds the length. Inlined, these two would be
// repeated for every export.
template <class T>
[[gnu::noinline]] ZelStatus sizesOf(int variant, int len, SpecSizes& sizes)
{
    const Plan<T> plan(variant, len);
    if (plan.isTooLong(false)) return zelErrSize;
    sizes = plan.sizes();
    return zelOk;
}

template <class T>
[[gnu::noinline]] ZelStatus build(Record<T>* rec, int variant, FftDirection dir, Zel8u* pBufInit)
{
    const Plan<T> plan(variant, rec->len);
    if (plan.isTooLong(true)) return zelErrSize;
    rec->shortPow2 = plan.method == plan.straight;
    rec->viaFft = plan.method == plan.fft;
    rec->viaDft = plan.method == plan.chirp;
    if (rec->shortPow2) return zelOk;

    const double root = sqrt(rec->len), step = M_PI / (2.0 * rec->len);
    rec->workSize = Zel32s(plan.sizes().work);
    rec->normDc = T(1 / root);
    rec->normAc = T(sizeof(T) == 4 ? M_SQRT2 / root : M_SQRT2 * (1 / root));
    T* room = areaAt<T>(rec, tablesStart);
    if (plan.method == plan.direct) {
        rec->cosTable = tablesStart;
        for (int i = 0; i < 4 * rec->len; ++i) room[i] = T(cos(i * step));
        return zelOk;
    }
    // An inverse FFT counts each value of the half spectrum twice.
    const double radius = (dir == fftForward ? M_SQRT2 : M_SQRT2 / 2) / root;
    rec->twiddles = addTurns(rec, room, dftPoints(plan.len), step, radius);
    if (rec->viaFft) return plan.addFft(rec, room, pBufInit);
    return buildDft(rec, plan, dir, room, pBufInit);
}

// ---- 16 bits ----

template <class T, class Spec>
ZelStatus init(int variant, FftDirection dir, Spec** ppSpec, int len, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit);

// The work buffer of 16-bit data: the data as floats, then the buffer of their transform.
constexpr int64_t workOf16s(int len, int64_t floatWork) { return int64_t(sizeof(Zel32f)) * len + withSlack(floatWork); }

template <>
ZelStatus sizesOf<Zel16s>(int variant, int len, SpecSizes& sizes)
{
    sizes = {};
    if (len > 1) {
        if (const ZelStatus status = sizesOf<Zel32f>(variant, len, sizes)) return status;
        sizes.work = workOf16s(len, sizes.work);
    }
    sizes.spec += sizeof(Record<Zel16s>) + blockAlign;
    return zelOk;
}

ZelStatus build(Record<Zel16s>* rec, int variant, FftDirection dir, Zel8u* pBufInit)
{
    if (rec->len == 1) return zelOk;
    Record<Zel32f>* nested;
    const ZelStatus status =
        init<Zel32f>(variant, dir, &nested, rec->len, zelHintFast, reinterpret_cast<Zel8u*>(rec + 1), pBufInit);
    if (status != zelOk) return status;
    rec->spec32f = offsetOf(rec, nested);
    rec->workSize = Zel32s(workOf16s(rec->len, nested->workSize));
    return zelOk;
}

// ---- the life of a record ----

template <class T>
ZelStatus getSize(int variant, int len, int* pSpecSize, int* pInitSize, int* pBufSize)
{
    if (len < 1) return zelErrSize;
    if (!pSpecSize || !pInitSize || !pBufSize) return zelErrNullPtr;
    SpecSizes sizes;
    if (const ZelStatus status = sizesOf<T>(variant, len, sizes)) return status;
    return sizes.report(pSpecSize, pInitSize, pBufSize);
}

template <class T, class Spec>
ZelStatus init(int variant, FftDirection dir, Spec** ppSpec, int len, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit)
{
    if (std::is_integral_v<T> && !ppSpec) return zelErrNullPtr;
    if (len < 1) return zelErrSize;
    if (!ppSpec || !pMemSpec) return zelErrNullPtr;
    auto* rec = new (alignUp(pMemSpec)) Record<T>{};
    rec->len = len;
    rec->hint = hint;
    if (const ZelStatus status = build(rec, variant, dir, pBufInit)) return status; // and the record stays of no kind
    rec->kindId = dctKind<T>(dir);
    store(ppSpec, reinterpret_cast<Spec*>(rec));
    return zelOk;
}

template <class T, class Spec>
ZelStatus initAlloc(int variant, FftDirection dir, Spec** ppSpec, int len, ZelHint hint)
{
    if (!ppSpec) return zelErrNullPtr;
    int specSize, initSize, bufSize;
    if (const ZelStatus status = getSize<T>(variant, len, &specSize, &initSize, &bufSize)) return status;
    return allocateRecord<Record<T>>(ppSpec, specSize, initSize, [=](Spec** pp, Zel8u* block, Zel8u* buffer) {
        return init<T>(variant, dir, pp, len, hint, block, buffer);
    });
}

} // namespace

#define IN_VARIANT(variant, GetSize, Init, InitAlloc, Spec, T, dir)                                                    \
    ZelStatus GetSize(int len, ZelHint, int* pSpecSize, int* pInitSize, int* pBufSize)                                 \
    {                                                                                                                  \
        return getSize<T>(variant, len, pSpecSize, pInitSize, pBufSize);                                               \
    }                                                                                                                  \
    ZelStatus Init(Spec** ppSpec, int len, ZelHint hint, Zel8u* pMemSpec, Zel8u* pBufInit)                             \
    {                                                                                                                  \
        return init<T>(variant, dir, ppSpec, len, hint, pMemSpec, pBufInit);                                           \
    }                                                                                                                  \
    ZelStatus InitAlloc(Spec** ppSpec, int len, ZelHint hint) { return initAlloc<T>(variant, dir, ppSpec, len, hint); }
#define SPEC(GetSize, Init, InitAlloc, Free, GetBufSize, Spec, T, dir)                                                 \
    IN_VARIANT(0, GetSize, Init, InitAlloc, Spec, T, dir)                                                              \
    IN_VARIANT(1, GetSize##_v1, Init##_v1, InitAlloc##_v1, Spec, T, dir)                                               \
    ZelStatus Free(Spec* pSpec) { return freeSpec(reinterpret_cast<Record<T>*>(pSpec), dctKind<T>(dir)); }             \
    ZelStatus GetBufSize(const Spec* pSpec, int* pBufSize)                                                             \
    {                                                                                                                  \
        return specBufSize(reinterpret_cast<const Record<T>*>(pSpec), dctKind<T>(dir), pBufSize);                      \
    }

SPEC(zelsDCTFwdGetSize_16s, zelsDCTFwdInit_16s, zelsDCTFwdInitAlloc_16s, zelsDCTFwdFree_16s, zelsDCTFwdGetBufSize_16s,
     ZelsDCTFwdSpec_16s, Zel16s, fftForward)
SPEC(zelsDCTFwdGetSize_32f, zelsDCTFwdInit_32f, zelsDCTFwdInitAlloc_32f, zelsDCTFwdFree_32f, zelsDCTFwdGetBufSize_32f,
     ZelsDCTFwdSpec_32f, Zel32f, fftForward)
SPEC(zelsDCTFwdGetSize_64f, zelsDCTFwdInit_64f, zelsDCTFwdInitAlloc_64f, zelsDCTFwdFree_64f, zelsDCTFwdGetBufSize_64f,
     ZelsDCTFwdSpec_64f, Zel64f, fftForward)
SPEC(zelsDCTInvGetSize_16s, zelsDCTInvInit_16s, zelsDCTInvInitAlloc_16s, zelsDCTInvFree_16s, zelsDCTInvGetBufSize_16s,
     ZelsDCTInvSpec_16s, Zel16s, fftInverse)
SPEC(zelsDCTInvGetSize_32f, zelsDCTInvInit_32f, zelsDCTInvInitAlloc_32f, zelsDCTInvFree_32f, zelsDCTInvGetBufSize_32f,
     ZelsDCTInvSpec_32f, Zel32f, fftInverse)
SPEC(zelsDCTInvGetSize_64f, zelsDCTInvInit_64f, zelsDCTInvInitAlloc_64f, zelsDCTInvFree_64f, zelsDCTInvGetBufSize_64f,
     ZelsDCTInvSpec_64f, Zel64f, fftInverse)

} // namespace zel
