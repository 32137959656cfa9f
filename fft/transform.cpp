// The exported transforms of floating-point data.
#include "fft/transform.h"
#include "simd/map.h"
#include "zelsp/fft.h"

namespace zel {
namespace {

template <int V, class T, class... P>
ZelStatus complexData(FftKind kind, FftDirection dir, const void* pSpec, Zel8u* pBuffer, P*... arrays)
{
    auto* rec = static_cast<const FftRecord<T>*>(pSpec);
    if (const ZelStatus status = checkRecord(rec, kind, arrays...)) return status;
    WorkBuffer work(pBuffer, rec->workSize);
    if (work.failed) return zelErrMemAlloc;
    fftPoints<V>(*rec, rec->order, dir, realParts(arrays)..., work.data);
    return zelOk;
}

template <int V, class T>
ZelStatus realData(FftKind kind, FftDirection dir, Spectrum format, const T* pSrc, T* pDst, const void* pSpec,
                   Zel8u* pBuffer)
{
    auto* rec = static_cast<const FftRecord<T>*>(pSpec);
    if (const ZelStatus status = checkRecord(rec, kind, pSrc, pDst)) return status;
    WorkBuffer work(pBuffer, rec->workSize);
    if (work.failed) return zelErrMemAlloc;
    if (dir == fftForward)
        fftSignalToSpectrum<V>(*rec, format, pSrc, pDst, work.data);
    else
        fftSpectrumToSignal<V>(*rec, format, pSrc, pDst, work.data);
    return zelOk;
}

} // namespace

// clang-format off
#define INTERLEAVED(NAME, DIR, C, T, V, _v)                                                                         \
    ZelStatus NAME##_##C##_v(const Zel##C* pSrc, Zel##C* pDst, const ZelsFFTSpec_C_##C* pSpec, Zel8u* pBuffer)      \
    { return complexData<V, Zel##T>(fftKind_C_##C, DIR, pSpec, pBuffer, pSrc, pDst); }                              \
    ZelStatus NAME##_##C##_I##_v(Zel##C* pSrcDst, const ZelsFFTSpec_C_##C* pSpec, Zel8u* pBuffer)                   \
    { return NAME##_##C##_v(pSrcDst, pSrcDst, pSpec, pBuffer); }

#define SPLIT(NAME, DIR, T, V, _v)                                                                                  \
    ZelStatus NAME##_##T##_v(const Zel##T* pSrcRe, const Zel##T* pSrcIm, Zel##T* pDstRe, Zel##T* pDstIm,            \
                             const ZelsFFTSpec_C_##T* pSpec, Zel8u* pBuffer)                                        \
    { return complexData<V, Zel##T>(fftKind_C_##T, DIR, pSpec, pBuffer, pSrcRe, pSrcIm, pDstRe, pDstIm); }          \
    ZelStatus NAME##_##T##_I##_v(Zel##T* pSrcDstRe, Zel##T* pSrcDstIm, const ZelsFFTSpec_C_##T* pSpec,              \
                                 Zel8u* pBuffer)                                                                    \
    { return NAME##_##T##_v(pSrcDstRe, pSrcDstIm, pSrcDstRe, pSrcDstIm, pSpec, pBuffer); }

#define REAL(NAME, DIR, FORMAT, T, V, _v)                                                                           \
    ZelStatus NAME##_##T##_v(const Zel##T* pSrc, Zel##T* pDst, const ZelsFFTSpec_R_##T* pSpec, Zel8u* pBuffer)      \
    { return realData<V>(fftKind_R_##T, DIR, Spectrum::FORMAT, pSrc, pDst, pSpec, pBuffer); }                       \
    ZelStatus NAME##_##T##_I##_v(Zel##T* pSrcDst, const ZelsFFTSpec_R_##T* pSpec, Zel8u* pBuffer)                   \
    { return NAME##_##T##_v(pSrcDst, pSrcDst, pSpec, pBuffer); }

#define ALL(C, T, V, _v)                                                                                            \
    INTERLEAVED(zelsFFTFwd_CToC, fftForward, C, T, V, _v)                                                           \
    INTERLEAVED(zelsFFTInv_CToC, fftInverse, C, T, V, _v)                                                           \
    SPLIT(zelsFFTFwd_CToC, fftForward, T, V, _v)                                                                    \
    SPLIT(zelsFFTInv_CToC, fftInverse, T, V, _v)                                                                    \
    REAL(zelsFFTFwd_RToCCS, fftForward, ccs, T, V, _v)                                                              \
    REAL(zelsFFTFwd_RToPack, fftForward, pack, T, V, _v)                                                            \
    REAL(zelsFFTFwd_RToPerm, fftForward, perm, T, V, _v)                                                            \
    REAL(zelsFFTInv_CCSToR, fftInverse, ccs, T, V, _v)                                                              \
    REAL(zelsFFTInv_PackToR, fftInverse, pack, T, V, _v)                                                            \
    REAL(zelsFFTInv_PermToR, fftInverse, perm, T, V, _v)

ALL(32fc, 32f, 0, )
ALL(64fc, 64f, 0, )
ALL(64fc, 64f, 1, _v1)
// clang-format on

} // namespace zel
