// The exported transforms of integer data. All but the shortest run in floating point.
#include "fft/fixed.h"
#include "fft/transform.h"
#include "simd/map.h"
#include "zelsp/convert.h"
#include "zelsp/fft.h"

namespace zel {
namespace {

void toFloat(const Zel16s* src, Zel32f* dst, size_t len) { zelsConvert_16s32f(src, dst, int(len)); }
void toFloat(const Zel32s* src, Zel32f* dst, size_t len) { zelsConvert_32s32f(src, dst, int(len)); }
void toFloat(const Zel32s* src, Zel64f* dst, size_t len) { zelsConvert_32s64f(src, dst, int(len)); }

void toInt(const Zel32f* src, Zel16s* dst, size_t len, int scaleFactor)
{
    zelsConvert_32f16s_Sfs(src, dst, int(len), zelRoundModeNear, scaleFactor);
}
void toInt(const Zel32f* src, Zel32s* dst, size_t len, int scaleFactor)
{
    zelsConvert_32f32s_Sfs(src, dst, int(len), zelRoundModeNear, scaleFactor);
}
void toInt(const Zel64f* src, Zel32s* dst, size_t len, int scaleFactor)
{
    zelsConvert_64f32s_Sfs(src, dst, int(len), zelRoundModeNear, scaleFactor);
}

template <class T>
const FftRecord<T>& nested(const FftIntRecord& rec)
{
    return *areaAt<FftRecord<T>>(&rec, rec.nestedSpec);
}

template <int V, class T, class C>
ZelStatus interleaved(FftKind kind, FftDirection dir, const C* pSrc, C* pDst, const void* pSpec, int scaleFactor,
                      Zel8u* pBuffer)
{
    auto* rec = static_cast<const FftIntRecord*>(pSpec);
    if (const ZelStatus status = checkRecord(rec, kind, pSrc, pDst)) return status;
    WorkBuffer work(pBuffer, rec->workSize);
    if (work.failed) return zelErrMemAlloc;
    auto* src = realParts(pSrc);
    auto* dst = realParts(pDst);
    if constexpr (sizeof *src == 2)
        if (!rec->usesFloat) {
            fftFixedComplex(*rec, dir, src, dst, scaleFactor);
            return zelOk;
        }
    const size_t len = size_t(2) << rec->order;
    T* data = reinterpret_cast<T*>(work.data);
    toFloat(src, data, len);
    fftPoints<V>(nested<T>(*rec), rec->order, dir, data, data, alignUp(data + len));
    toInt(data, dst, len, scaleFactor);
    return zelOk;
}

template <int V, class T, class S>
ZelStatus split(FftKind kind, FftDirection dir, const S* pSrcRe, const S* pSrcIm, S* pDstRe, S* pDstIm,
                const void* pSpec, int scaleFactor, Zel8u* pBuffer)
{
    auto* rec = static_cast<const FftIntRecord*>(pSpec);
    if (const ZelStatus status = checkRecord(rec, kind, pSrcRe, pSrcIm, pDstRe, pDstIm)) return status;
    WorkBuffer work(pBuffer, rec->workSize);
    if (work.failed) return zelErrMemAlloc;
    const size_t n = size_t(1) << rec->order;
    if constexpr (sizeof(S) == 2)
        if (!rec->usesFloat) {
            S pairs[16];
            for (size_t i = 0; i < n; ++i) {
                pairs[2 * i] = load(pSrcRe + i);
                pairs[2 * i + 1] = load(pSrcIm + i);
            }
            fftFixedComplex(*rec, dir, pairs, pairs, scaleFactor);
            for (size_t i = 0; i < n; ++i) {
                store(pDstRe + i, pairs[2 * i]);
                store(pDstIm + i, pairs[2 * i + 1]);
            }
            return zelOk;
        }
    T* re = reinterpret_cast<T*>(work.data);
    T* im = re + n;
    toFloat(pSrcRe, re, n);
    toFloat(pSrcIm, im, n);
    fftPoints<V>(nested<T>(*rec), rec->order, dir, re, im, re, im, alignUp(im + n));
    toInt(re, pDstRe, n, scaleFactor);
    toInt(im, pDstIm, n, scaleFactor);
    return zelOk;
}

template <int V, class T, class S, class D>
ZelStatus real(FftKind kind, FftDirection dir, Spectrum format, const S* pSrc, D* pDst, const void* pSpec,
               int scaleFactor, Zel8u* pBuffer)
{
    auto* rec = static_cast<const FftIntRecord*>(pSpec);
    if (const ZelStatus status = checkRecord(rec, kind, pSrc, pDst)) return status;
    WorkBuffer work(pBuffer, rec->workSize);
    if (work.failed) return zelErrMemAlloc;
    const size_t n = size_t(1) << rec->order;
    if constexpr (sizeof(S) == 2 && sizeof(D) == 2)
        if (!rec->usesFloat) {
            S perm[8];
            if (dir == fftInverse) toPerm(format, pSrc, perm, n);
            fftFixedReal(*rec, dir, dir == fftInverse ? perm : pSrc, pDst, scaleFactor);
            if (dir == fftForward) fromPerm(format, pDst, n);
            return zelOk;
        }
    T* data = reinterpret_cast<T*>(work.data);
    void* rest = alignUp(data + n + 2);
    if (dir == fftForward) {
        toFloat(pSrc, data, n);
        fftSignalToSpectrum<V>(nested<T>(*rec), format, data, data, rest);
        toInt(data, pDst, spectrumLen(format, n), scaleFactor);
    } else {
        toFloat(pSrc, data, format == Spectrum::ccs ? n + 1 : n);
        fftSpectrumToSignal<V>(nested<T>(*rec), format, data, data, rest);
        toInt(data, pDst, n, scaleFactor);
    }
    return zelOk;
}

} // namespace

// clang-format off
#define INTERLEAVED(NAME, DIR, C, T, V, _v)                                                                         \
    ZelStatus NAME##_##C##_Sfs##_v(const Zel##C* pSrc, Zel##C* pDst, const ZelsFFTSpec_C_##C* pSpec,                \
                                   int scaleFactor, Zel8u* pBuffer)                                                 \
    { return interleaved<V, T>(fftKind_C_##C, DIR, pSrc, pDst, pSpec, scaleFactor, pBuffer); }                      \
    ZelStatus NAME##_##C##_ISfs##_v(Zel##C* pSrcDst, const ZelsFFTSpec_C_##C* pSpec, int scaleFactor,               \
                                    Zel8u* pBuffer)                                                                 \
    { return NAME##_##C##_Sfs##_v(pSrcDst, pSrcDst, pSpec, scaleFactor, pBuffer); }

#define SPLIT(NAME, DIR, S, T, V, _v)                                                                               \
    ZelStatus NAME##_##S##_Sfs##_v(const Zel##S* pSrcRe, const Zel##S* pSrcIm, Zel##S* pDstRe, Zel##S* pDstIm,      \
                                   const ZelsFFTSpec_C_##S* pSpec, int scaleFactor, Zel8u* pBuffer)                 \
    { return split<V, T>(fftKind_C_##S, DIR, pSrcRe, pSrcIm, pDstRe, pDstIm, pSpec, scaleFactor, pBuffer); }        \
    ZelStatus NAME##_##S##_ISfs##_v(Zel##S* pSrcDstRe, Zel##S* pSrcDstIm, const ZelsFFTSpec_C_##S* pSpec,           \
                                    int scaleFactor, Zel8u* pBuffer)                                                \
    { return NAME##_##S##_Sfs##_v(pSrcDstRe, pSrcDstIm, pSrcDstRe, pSrcDstIm, pSpec, scaleFactor, pBuffer); }

#define REAL(NAME, DIR, FORMAT, S, T, V, _v)                                                                        \
    ZelStatus NAME##_##S##_Sfs##_v(const Zel##S* pSrc, Zel##S* pDst, const ZelsFFTSpec_R_##S* pSpec,                \
                                   int scaleFactor, Zel8u* pBuffer)                                                 \
    { return real<V, T>(fftKind_R_##S, DIR, Spectrum::FORMAT, pSrc, pDst, pSpec, scaleFactor, pBuffer); }           \
    ZelStatus NAME##_##S##_ISfs##_v(Zel##S* pSrcDst, const ZelsFFTSpec_R_##S* pSpec, int scaleFactor,               \
                                    Zel8u* pBuffer)                                                                 \
    { return NAME##_##S##_Sfs##_v(pSrcDst, pSrcDst, pSpec, scaleFactor, pBuffer); }

#define ALL(C, S, T, V, _v)                                                                                         \
    INTERLEAVED(zelsFFTFwd_CToC, fftForward, C, T, V, _v)                                                           \
    INTERLEAVED(zelsFFTInv_CToC, fftInverse, C, T, V, _v)                                                           \
    SPLIT(zelsFFTFwd_CToC, fftForward, S, T, V, _v)                                                                 \
    SPLIT(zelsFFTInv_CToC, fftInverse, S, T, V, _v)                                                                 \
    REAL(zelsFFTFwd_RToCCS, fftForward, ccs, S, T, V, _v)                                                           \
    REAL(zelsFFTFwd_RToPack, fftForward, pack, S, T, V, _v)                                                         \
    REAL(zelsFFTFwd_RToPerm, fftForward, perm, S, T, V, _v)                                                         \
    REAL(zelsFFTInv_CCSToR, fftInverse, ccs, S, T, V, _v)                                                           \
    REAL(zelsFFTInv_PackToR, fftInverse, pack, S, T, V, _v)                                                         \
    REAL(zelsFFTInv_PermToR, fftInverse, perm, S, T, V, _v)

ALL(16sc, 16s, Zel32f, 0, )
ALL(32sc, 32s, Zel64f, 0, )
ALL(32sc, 32s, Zel64f, 1, _v1)
// clang-format on

ZelStatus zelsFFTFwd_RToCCS_16s32s_Sfs(const Zel16s* pSrc, Zel32s* pDst, const ZelsFFTSpec_R_16s32s* pSpec,
                                       int scaleFactor, Zel8u* pBuffer)
{
    return real<0, Zel32f>(fftKind_R_16s32s, fftForward, Spectrum::ccs, pSrc, pDst, pSpec, scaleFactor, pBuffer);
}

ZelStatus zelsFFTInv_CCSToR_32s16s_Sfs(const Zel32s* pSrc, Zel16s* pDst, const ZelsFFTSpec_R_16s32s* pSpec,
                                       int scaleFactor, Zel8u* pBuffer)
{
    return real<0, Zel32f>(fftKind_R_16s32s, fftInverse, Spectrum::ccs, pSrc, pDst, pSpec, scaleFactor, pBuffer);
}

} // namespace zel
