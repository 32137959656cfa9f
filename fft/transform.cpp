// The exported transforms of floating-point data.
#include "fft/transform.h"
#include "simd/map.h"
#include "zelsp/fft.h"

namespace zel {
namespace {

// Serves both layouts: two arrays when interleaved, four when split. T is the type of the real and
// imaginary parts, not of the points, and cannot be deduced from the arguments, so the macros name
// it.
template <int V, class T, class... P>
ZelStatus complexData(FftKind kind, FftDirection dir, const void* pSpec, Zel8u* pBuffer, P*... arrays)
{
    // The cast alone proves nothing about the memory. No field may be read through rec until
    // checkRecord has accepted it.
    auto* rec = static_cast<const FftRecord<T>*>(pSpec);
    // The record and the data pointers are checked in one call, and its status goes back to the
    // caller unchanged, before any output is written.
    if (const ZelStatus status = checkRecord(rec, kind, arrays...)) return status;
    // The size comes from the record, as fftFillTables stored it, so this has to follow the check.
    // The object must live until the transform returns, since work.data is used throughout it.
    WorkBuffer work(pBuffer, rec->workSize);
    if (work.failed) return zelErrMemAlloc;
    // The number of pointers that the pack expands to, two or four, selects the overload of
    // fftPoints. Scaling is decided in there from dir and the record's flags.
    fftPoints<V>(*rec, rec->order, dir, realParts(arrays)..., work.data);
    return zelOk;
}

// The format describes whichever side is the spectrum: pDst going forward, pSrc going back. Equal
// pointers mean an in-place transform and take the same path.
template <int V, class T>
ZelStatus realData(FftKind kind, FftDirection dir, Spectrum format, const T* pSrc, T* pDst, const void* pSpec,
                   Zel8u* pBuffer)
{
    auto* rec = static_cast<const FftRecord<T>*>(pSpec);
    if (const ZelStatus status = checkRecord(rec, kind, pSrc, pDst)) return status;
    // For a real record, workSize was computed for the complex transform of half the length, the
    // only step that is handed this buffer.
    WorkBuffer work(pBuffer, rec->workSize);
    if (work.failed) return zelErrMemAlloc;
    // The order of the steps differs: forward, the values are brought into the wanted format after
    // the transform; inverse, the format is resolved before it. Any direction other than
    // fftForward counts as inverse.
    if (dir == fftForward)
        fftSignalToSpectrum<V>(*rec, format, pSrc, pDst, work.data);
    else
        fftSpectrumToSignal<V>(*rec, format, pSrc, pDst, work.data);
    return zelOk;
}

} // namespace

// Defines an export and its in-place twin, which passes the one array as both source and
// destination. The type is pasted into the names of the data, the spec and the kind, so 32fc
// yields Zel32fc, ZelsFFTSpec_C_32fc and fftKind_C_32fc and they cannot drift apart.
#define INTERLEAVED(name, inPlace, type, V, dir)                                                                       \
    ZelStatus name(const Zel##type* pSrc, Zel##type* pDst, const ZelsFFTSpec_C_##type* pSpec, Zel8u* pBuffer)          \
    {                                                                                                                  \
        return complexData<V, Part<Zel##type>>(fftKind_C_##type, dir, pSpec, pBuffer, pSrc, pDst);                     \
    }                                                                                                                  \
    ZelStatus inPlace(Zel##type* pSrcDst, const ZelsFFTSpec_C_##type* pSpec, Zel8u* pBuffer)                           \
    {                                                                                                                  \
        return name(pSrcDst, pSrcDst, pSpec, pBuffer);                                                                 \
    }
// Here the type is that of a single part, so 32f asks for fftKind_C_32f where the interleaved form
// asks for fftKind_C_32fc. The pointers go in the order source re, source im, destination re,
// destination im, as fftPoints expects them.
#define SPLIT(name, inPlace, type, V, dir)                                                                             \
    ZelStatus name(const Zel##type* pSrcRe, const Zel##type* pSrcIm, Zel##type* pDstRe, Zel##type* pDstIm,             \
                   const ZelsFFTSpec_C_##type* pSpec, Zel8u* pBuffer)                                                  \
    {                                                                                                                  \
        return complexData<V, Zel##type>(fftKind_C_##type, dir, pSpec, pBuffer, pSrcRe, pSrcIm, pDstRe, pDstIm);       \
    }                                                                                                                  \
    ZelStatus inPlace(Zel##type* pSrcDstRe, Zel##type* pSrcDstIm, const ZelsFFTSpec_C_##type* pSpec, Zel8u* pBuffer)   \
    {                                                                                                                  \
        return name(pSrcDstRe, pSrcDstIm, pSrcDstRe, pSrcDstIm, pSpec, pBuffer);                                       \
    }
// T is deduced from pSrc and pDst, so only V is named. The format is fixed for each export and
// never comes from the caller.
#define REAL(name, inPlace, type, V, dir, format)                                                                      \
    ZelStatus name(const Zel##type* pSrc, Zel##type* pDst, const ZelsFFTSpec_R_##type* pSpec, Zel8u* pBuffer)          \
    {                                                                                                                  \
        return realData<V>(fftKind_R_##type, dir, format, pSrc, pDst, pSpec, pBuffer);                                 \
    }                                                                                                                  \
    ZelStatus inPlace(Zel##type* pSrcDst, const ZelsFFTSpec_R_##type* pSpec, Zel8u* pBuffer)                           \
    {                                                                                                                  \
        return name(pSrcDst, pSrcDst, pSpec, pBuffer);                                                                 \
    }

// Direction and format have to agree with the name by hand, as nothing checks them. V is 0 for the
// plain names and 1 for those in _v1, which exist for double precision only. It selects codelets;
// fftComplex, fftSplitReal and fftJoinReal are called without it, so long transforms run the same
// code under both names.
INTERLEAVED(zelsFFTFwd_CToC_32fc, zelsFFTFwd_CToC_32fc_I, 32fc, 0, fftForward)
INTERLEAVED(zelsFFTInv_CToC_32fc, zelsFFTInv_CToC_32fc_I, 32fc, 0, fftInverse)
SPLIT(zelsFFTFwd_CToC_32f, zelsFFTFwd_CToC_32f_I, 32f, 0, fftForward)
SPLIT(zelsFFTInv_CToC_32f, zelsFFTInv_CToC_32f_I, 32f, 0, fftInverse)
REAL(zelsFFTFwd_RToCCS_32f, zelsFFTFwd_RToCCS_32f_I, 32f, 0, fftForward, Spectrum::ccs)
REAL(zelsFFTFwd_RToPack_32f, zelsFFTFwd_RToPack_32f_I, 32f, 0, fftForward, Spectrum::pack)
REAL(zelsFFTFwd_RToPerm_32f, zelsFFTFwd_RToPerm_32f_I, 32f, 0, fftForward, Spectrum::perm)
REAL(zelsFFTInv_CCSToR_32f, zelsFFTInv_CCSToR_32f_I, 32f, 0, fftInverse, Spectrum::ccs)
REAL(zelsFFTInv_PackToR_32f, zelsFFTInv_PackToR_32f_I, 32f, 0, fftInverse, Spectrum::pack)
REAL(zelsFFTInv_PermToR_32f, zelsFFTInv_PermToR_32f_I, 32f, 0, fftInverse, Spectrum::perm)

INTERLEAVED(zelsFFTFwd_CToC_64fc, zelsFFTFwd_CToC_64fc_I, 64fc, 0, fftForward)
INTERLEAVED(zelsFFTInv_CToC_64fc, zelsFFTInv_CToC_64fc_I, 64fc, 0, fftInverse)
SPLIT(zelsFFTFwd_CToC_64f, zelsFFTFwd_CToC_64f_I, 64f, 0, fftForward)
SPLIT(zelsFFTInv_CToC_64f, zelsFFTInv_CToC_64f_I, 64f, 0, fftInverse)
REAL(zelsFFTFwd_RToCCS_64f, zelsFFTFwd_RToCCS_64f_I, 64f, 0, fftForward, Spectrum::ccs)
REAL(zelsFFTFwd_RToPack_64f, zelsFFTFwd_RToPack_64f_I, 64f, 0, fftForward, Spectrum::pack)
REAL(zelsFFTFwd_RToPerm_64f, zelsFFTFwd_RToPerm_64f_I, 64f, 0, fftForward, Spectrum::perm)
REAL(zelsFFTInv_CCSToR_64f, zelsFFTInv_CCSToR_64f_I, 64f, 0, fftInverse, Spectrum::ccs)
REAL(zelsFFTInv_PackToR_64f, zelsFFTInv_PackToR_64f_I, 64f, 0, fftInverse, Spectrum::pack)
REAL(zelsFFTInv_PermToR_64f, zelsFFTInv_PermToR_64f_I, 64f, 0, fftInverse, Spectrum::perm)

INTERLEAVED(zelsFFTFwd_CToC_64fc_v1, zelsFFTFwd_CToC_64fc_I_v1, 64fc, 1, fftForward)
INTERLEAVED(zelsFFTInv_CToC_64fc_v1, zelsFFTInv_CToC_64fc_I_v1, 64fc, 1, fftInverse)
SPLIT(zelsFFTFwd_CToC_64f_v1, zelsFFTFwd_CToC_64f_I_v1, 64f, 1, fftForward)
SPLIT(zelsFFTInv_CToC_64f_v1, zelsFFTInv_CToC_64f_I_v1, 64f, 1, fftInverse)
REAL(zelsFFTFwd_RToCCS_64f_v1, zelsFFTFwd_RToCCS_64f_I_v1, 64f, 1, fftForward, Spectrum::ccs)
REAL(zelsFFTFwd_RToPack_64f_v1, zelsFFTFwd_RToPack_64f_I_v1, 64f, 1, fftForward, Spectrum::pack)
REAL(zelsFFTFwd_RToPerm_64f_v1, zelsFFTFwd_RToPerm_64f_I_v1, 64f, 1, fftForward, Spectrum::perm)
REAL(zelsFFTInv_CCSToR_64f_v1, zelsFFTInv_CCSToR_64f_I_v1, 64f, 1, fftInverse, Spectrum::ccs)
REAL(zelsFFTInv_PackToR_64f_v1, zelsFFTInv_PackToR_64f_I_v1, 64f, 1, fftInverse, Spectrum::pack)
REAL(zelsFFTInv_PermToR_64f_v1, zelsFFTInv_PermToR_64f_I_v1, 64f, 1, fftInverse, Spectrum::perm)

} // namespace zel
