// The exported transforms of integer data. All but the shortest run in floating point.
#include "fft/fixed.h"
#include "fft/transform.h"
#include "simd/map.h"
#include "zelsp/convert.h"
#include "zelsp/fft.h"

namespace zel {
namespace {

// Runs Fourier transforms of 16- and 32-bit integer data by converting it to floating point in the
// work buffer, transforming it there in place and rounding it back with the caller's scale factor.
// Three templates do this for interleaved complex, split complex and real data; a 16-bit record
// whose usesFloat is 0 branches off to the fixed-point transforms instead. Each template checks
// the record first, then gets the work area, and only then touches the data. The floating-point
// path reads its source in full before it writes a result, so one array can serve as both. Macros
// turn the templates into the exported functions.
void toFloat(const Zel16s* src, Zel32f* dst, size_t len) { zelsConvert_16s32f(src, dst, int(len)); }
// Only the inverse from 32-bit CCS to a 16-bit signal takes this overload. Zel32f has 24
// significant bits, so larger values are rounded on the way in: 16777217 becomes 16777216.
void toFloat(const Zel32s* src, Zel32f* dst, size_t len) { zelsConvert_32s32f(src, dst, int(len)); }
// Zel64f has 53 significant bits and holds every 32-bit integer exactly, so this step loses
// nothing.
void toFloat(const Zel32s* src, Zel64f* dst, size_t len) { zelsConvert_32s64f(src, dst, int(len)); }

// The types of the two pointers choose the overload. The caller's scale factor enters the
// floating-point path only in this last step; a division asked for by the record's flag has been
// done by then, inside the transform.
void toInt(const Zel32f* src, Zel16s* dst, size_t len, int scaleFactor)
{
    zelsConvert_32f16s_Sfs(src, dst, int(len), zelRoundModeNear, scaleFactor);
}
// Serves the forward transform from a 16-bit signal to a 32-bit spectrum.
void toInt(const Zel32f* src, Zel32s* dst, size_t len, int scaleFactor)
{
    zelsConvert_32f32s_Sfs(src, dst, int(len), zelRoundModeNear, scaleFactor);
}
void toInt(const Zel64f* src, Zel32s* dst, size_t len, int scaleFactor)
{
    zelsConvert_64f32s_Sfs(src, dst, int(len), zelRoundModeNear, scaleFactor);
}

// Finds the floating-point record by its offset from the integer one. The offset is set only in
// records with usesFloat 1, so callers must have dealt with the fixed-point case before. T has to
// be the precision the record was built with: Zel32f for the 16-bit and 16s32s kinds, Zel64f for
// the other 32-bit ones.
template <class T>
const FftRecord<T>& nested(const FftIntRecord& rec)
{
    return *areaAt<FftRecord<T>>(&rec, rec.nestedSpec);
}

// V is the code variant, T the precision of the work and C the complex integer type. The result
// may replace the source.
template <int V, class T, class C>
ZelStatus interleaved(FftKind kind, FftDirection dir, const C* pSrc, C* pDst, const void* pSpec, int scaleFactor,
                      Zel8u* pBuffer)
{
    auto* rec = static_cast<const FftIntRecord*>(pSpec);
    // This has to come before workSize, order or usesFloat is read, since pSpec is an untyped
    // pointer and only the kind shows that a record of the right sort lies there.
    if (const ZelStatus status = checkRecord(rec, kind, pSrc, pDst)) return status;
    WorkBuffer work(pBuffer, rec->workSize);
    if (work.failed) return zelErrMemAlloc;
    auto* src = realParts(pSrc);
    auto* dst = realParts(pDst);
    // Only 16-bit kinds have a fixed-point form, so for 32-bit data the branch isn't even
    // compiled. The work buffer goes unused here.
    if constexpr (sizeof *src == 2)
        if (!rec->usesFloat) {
            fftFixedComplex(*rec, dir, src, dst, scaleFactor);
            return zelOk;
        }
    // Counts real numbers, two for each point: order 4 has 16 points and gives 32.
    const size_t len = size_t(2) << rec->order;
    T* data = reinterpret_cast<T*>(work.data);
    toFloat(src, data, len);
    // The transform runs in place on data, and its own scratch space begins at the first aligned
    // address behind the 2n values. The record's workSize was computed for this layout: the data,
    // plus the nested work size with slack for the alignment.
    fftPoints<V>(nested<T>(*rec), rec->order, dir, data, data, alignUp(data + len));
    toInt(data, dst, len, scaleFactor);
    return zelOk;
}

// Same path as interleaved, but the real and imaginary parts come and go in separate arrays. Both
// sources are read completely before either destination is written, in the fixed-point branch as
// well.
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
            // Room for 8 points of two values each, the most there can be: records above order 3
            // are built with usesFloat 1 and don't get here.
            S pairs[16];
            for (size_t i = 0; i < n; ++i) {
                // The fixed-point transform takes only interleaved data, so the parts are woven
                // together, transformed in place and taken apart again.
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
    // The imaginary parts follow the real ones directly, without alignment between them. With 16
    // points, re takes values 0 to 15, im 16 to 31, and the scratch space starts at or just behind
    // value 32. That is the same total of 2n values as for interleaved data, so one size formula
    // covers both.
    T* im = re + n;
    toFloat(pSrcRe, re, n);
    toFloat(pSrcIm, im, n);
    fftPoints<V>(nested<T>(*rec), rec->order, dir, re, im, re, im, alignUp(im + n));
    toInt(re, pDstRe, n, scaleFactor);
    toInt(im, pDstIm, n, scaleFactor);
    return zelOk;
}

// S and D are the types of source and destination, which differ for the 16s32s kind. format is the
// order of the spectrum: of the destination in a forward transform, of the source in an inverse
// one.
template <int V, class T, class S, class D>
ZelStatus real(FftKind kind, FftDirection dir, Spectrum format, const S* pSrc, D* pDst, const void* pSpec,
               int scaleFactor, Zel8u* pBuffer)
{
    auto* rec = static_cast<const FftIntRecord*>(pSpec);
    if (const ZelStatus status = checkRecord(rec, kind, pSrc, pDst)) return status;
    WorkBuffer work(pBuffer, rec->workSize);
    if (work.failed) return zelErrMemAlloc;
    const size_t n = size_t(1) << rec->order;
    // Both sides must be 16-bit. The 16s32s kind has no fixed-point form, and its records have
    // usesFloat 1 at every order.
    if constexpr (sizeof(S) == 2 && sizeof(D) == 2)
        if (!rec->usesFloat) {
            // At most 8 values: Perm order packs the spectrum of n real values into n numbers,
            // while CCS adds zeros that toPerm leaves behind.
            S perm[8];
            // The spectrum is reordered into a copy because pSrc is const and must stay as it is
            // when the destination is another array.
            if (dir == fftInverse) toPerm(format, pSrc, perm, n);
            fftFixedReal(*rec, dir, dir == fftInverse ? perm : pSrc, pDst, scaleFactor);
            // The forward result is in Perm order and is rearranged where it lies. For CCS this
            // writes past the n values of the signal, so the destination, also of an in-place
            // call, needs room for the longer spectrum.
            if (dir == fftForward) fromPerm(format, pDst, n);
            return zelOk;
        }
    T* data = reinterpret_cast<T*>(work.data);
    // Two values more than the signal are set aside in both directions, as a CCS spectrum of even
    // n has n + 2: for n = 16 the scratch space starts behind value 18. The size computed for the
    // record counts the same n + 2.
    void* rest = alignUp(data + n + 2);
    if (dir == fftForward) {
        toFloat(pSrc, data, n);
        fftSignalToSpectrum<V>(nested<T>(*rec), format, data, data, rest);
        // The length depends on the format, since CCS is longer than Pack and Perm.
        toInt(data, pDst, spectrumLen(format, n), scaleFactor);
    } else {
        // A CCS spectrum keeps its middle value at index n, so n + 1 values are needed: 17 for n =
        // 16. The zero behind it is never used and isn't converted, so callers may leave anything
        // there.
        toFloat(pSrc, data, format == Spectrum::ccs ? n + 1 : n);
        fftSpectrumToSignal<V>(nested<T>(*rec), format, data, data, rest);
        toInt(data, pDst, n, scaleFactor);
    }
    return zelOk;
}

} // namespace

// T is the precision of the work.
#define INTERLEAVED(name, inPlace, type, T, V, dir)                                                                    \
    ZelStatus name(const Zel##type* pSrc, Zel##type* pDst, const ZelsFFTSpec_C_##type* pSpec, int scaleFactor,         \
                   Zel8u* pBuffer)                                                                                     \
    {                                                                                                                  \
        return interleaved<V, T>(fftKind_C_##type, dir, pSrc, pDst, pSpec, scaleFactor, pBuffer);                      \
    }                                                                                                                  \
    ZelStatus inPlace(Zel##type* pSrcDst, const ZelsFFTSpec_C_##type* pSpec, int scaleFactor, Zel8u* pBuffer)          \
    {                                                                                                                  \
        return name(pSrcDst, pSrcDst, pSpec, scaleFactor, pBuffer);                                                    \
    }
// The in-place form passes each array as its own source and destination. The type picks both the
// record's kind and the Spec type in the signature.
#define SPLIT(name, inPlace, type, T, V, dir)                                                                          \
    ZelStatus name(const Zel##type* pSrcRe, const Zel##type* pSrcIm, Zel##type* pDstRe, Zel##type* pDstIm,             \
                   const ZelsFFTSpec_C_##type* pSpec, int scaleFactor, Zel8u* pBuffer)                                 \
    {                                                                                                                  \
        return split<V, T>(fftKind_C_##type, dir, pSrcRe, pSrcIm, pDstRe, pDstIm, pSpec, scaleFactor, pBuffer);        \
    }                                                                                                                  \
    ZelStatus inPlace(Zel##type* pSrcDstRe, Zel##type* pSrcDstIm, const ZelsFFTSpec_C_##type* pSpec, int scaleFactor,  \
                      Zel8u* pBuffer)                                                                                  \
    {                                                                                                                  \
        return name(pSrcDstRe, pSrcDstIm, pSrcDstRe, pSrcDstIm, pSpec, scaleFactor, pBuffer);                          \
    }
// The format is fixed by the exported name, so callers don't choose it at run time. In place, the
// array has to hold the longer of signal and spectrum.
#define REAL(name, inPlace, type, T, V, dir, format)                                                                   \
    ZelStatus name(const Zel##type* pSrc, Zel##type* pDst, const ZelsFFTSpec_R_##type* pSpec, int scaleFactor,         \
                   Zel8u* pBuffer)                                                                                     \
    {                                                                                                                  \
        return real<V, T>(fftKind_R_##type, dir, format, pSrc, pDst, pSpec, scaleFactor, pBuffer);                     \
    }                                                                                                                  \
    ZelStatus inPlace(Zel##type* pSrcDst, const ZelsFFTSpec_R_##type* pSpec, int scaleFactor, Zel8u* pBuffer)          \
    {                                                                                                                  \
        return name(pSrcDst, pSrcDst, pSpec, scaleFactor, pBuffer);                                                    \
    }

// 16-bit data is worked on in Zel32f and 32-bit data in Zel64f; each holds its input exactly. T
// must agree with the nested kind that the integer kind was defined with, because nested casts to
// it without a check. The _v1 set differs only in V.
INTERLEAVED(zelsFFTFwd_CToC_16sc_Sfs, zelsFFTFwd_CToC_16sc_ISfs, 16sc, Zel32f, 0, fftForward)
INTERLEAVED(zelsFFTInv_CToC_16sc_Sfs, zelsFFTInv_CToC_16sc_ISfs, 16sc, Zel32f, 0, fftInverse)
SPLIT(zelsFFTFwd_CToC_16s_Sfs, zelsFFTFwd_CToC_16s_ISfs, 16s, Zel32f, 0, fftForward)
SPLIT(zelsFFTInv_CToC_16s_Sfs, zelsFFTInv_CToC_16s_ISfs, 16s, Zel32f, 0, fftInverse)
REAL(zelsFFTFwd_RToCCS_16s_Sfs, zelsFFTFwd_RToCCS_16s_ISfs, 16s, Zel32f, 0, fftForward, Spectrum::ccs)
REAL(zelsFFTFwd_RToPack_16s_Sfs, zelsFFTFwd_RToPack_16s_ISfs, 16s, Zel32f, 0, fftForward, Spectrum::pack)
REAL(zelsFFTFwd_RToPerm_16s_Sfs, zelsFFTFwd_RToPerm_16s_ISfs, 16s, Zel32f, 0, fftForward, Spectrum::perm)
REAL(zelsFFTInv_CCSToR_16s_Sfs, zelsFFTInv_CCSToR_16s_ISfs, 16s, Zel32f, 0, fftInverse, Spectrum::ccs)
REAL(zelsFFTInv_PackToR_16s_Sfs, zelsFFTInv_PackToR_16s_ISfs, 16s, Zel32f, 0, fftInverse, Spectrum::pack)
REAL(zelsFFTInv_PermToR_16s_Sfs, zelsFFTInv_PermToR_16s_ISfs, 16s, Zel32f, 0, fftInverse, Spectrum::perm)

INTERLEAVED(zelsFFTFwd_CToC_32sc_Sfs, zelsFFTFwd_CToC_32sc_ISfs, 32sc, Zel64f, 0, fftForward)
INTERLEAVED(zelsFFTInv_CToC_32sc_Sfs, zelsFFTInv_CToC_32sc_ISfs, 32sc, Zel64f, 0, fftInverse)
SPLIT(zelsFFTFwd_CToC_32s_Sfs, zelsFFTFwd_CToC_32s_ISfs, 32s, Zel64f, 0, fftForward)
SPLIT(zelsFFTInv_CToC_32s_Sfs, zelsFFTInv_CToC_32s_ISfs, 32s, Zel64f, 0, fftInverse)
REAL(zelsFFTFwd_RToCCS_32s_Sfs, zelsFFTFwd_RToCCS_32s_ISfs, 32s, Zel64f, 0, fftForward, Spectrum::ccs)
REAL(zelsFFTFwd_RToPack_32s_Sfs, zelsFFTFwd_RToPack_32s_ISfs, 32s, Zel64f, 0, fftForward, Spectrum::pack)
REAL(zelsFFTFwd_RToPerm_32s_Sfs, zelsFFTFwd_RToPerm_32s_ISfs, 32s, Zel64f, 0, fftForward, Spectrum::perm)
REAL(zelsFFTInv_CCSToR_32s_Sfs, zelsFFTInv_CCSToR_32s_ISfs, 32s, Zel64f, 0, fftInverse, Spectrum::ccs)
REAL(zelsFFTInv_PackToR_32s_Sfs, zelsFFTInv_PackToR_32s_ISfs, 32s, Zel64f, 0, fftInverse, Spectrum::pack)
REAL(zelsFFTInv_PermToR_32s_Sfs, zelsFFTInv_PermToR_32s_ISfs, 32s, Zel64f, 0, fftInverse, Spectrum::perm)

INTERLEAVED(zelsFFTFwd_CToC_32sc_Sfs_v1, zelsFFTFwd_CToC_32sc_ISfs_v1, 32sc, Zel64f, 1, fftForward)
INTERLEAVED(zelsFFTInv_CToC_32sc_Sfs_v1, zelsFFTInv_CToC_32sc_ISfs_v1, 32sc, Zel64f, 1, fftInverse)
SPLIT(zelsFFTFwd_CToC_32s_Sfs_v1, zelsFFTFwd_CToC_32s_ISfs_v1, 32s, Zel64f, 1, fftForward)
SPLIT(zelsFFTInv_CToC_32s_Sfs_v1, zelsFFTInv_CToC_32s_ISfs_v1, 32s, Zel64f, 1, fftInverse)
REAL(zelsFFTFwd_RToCCS_32s_Sfs_v1, zelsFFTFwd_RToCCS_32s_ISfs_v1, 32s, Zel64f, 1, fftForward, Spectrum::ccs)
REAL(zelsFFTFwd_RToPack_32s_Sfs_v1, zelsFFTFwd_RToPack_32s_ISfs_v1, 32s, Zel64f, 1, fftForward, Spectrum::pack)
REAL(zelsFFTFwd_RToPerm_32s_Sfs_v1, zelsFFTFwd_RToPerm_32s_ISfs_v1, 32s, Zel64f, 1, fftForward, Spectrum::perm)
REAL(zelsFFTInv_CCSToR_32s_Sfs_v1, zelsFFTInv_CCSToR_32s_ISfs_v1, 32s, Zel64f, 1, fftInverse, Spectrum::ccs)
REAL(zelsFFTInv_PackToR_32s_Sfs_v1, zelsFFTInv_PackToR_32s_ISfs_v1, 32s, Zel64f, 1, fftInverse, Spectrum::pack)
REAL(zelsFFTInv_PermToR_32s_Sfs_v1, zelsFFTInv_PermToR_32s_ISfs_v1, 32s, Zel64f, 1, fftInverse, Spectrum::perm)

ZelStatus zelsFFTFwd_RToCCS_16s32s_Sfs(const Zel16s* pSrc, Zel32s* pDst, const ZelsFFTSpec_R_16s32s* pSpec,
                                       int scaleFactor, Zel8u* pBuffer)
{
    // The sum of many 16-bit values can outgrow 16 bits, and the 32-bit spectrum leaves room for
    // it. The work is in Zel32f, matching this kind's nested record.
    return real<0, Zel32f>(fftKind_R_16s32s, fftForward, Spectrum::ccs, pSrc, pDst, pSpec, scaleFactor, pBuffer);
}

ZelStatus zelsFFTInv_CCSToR_32s16s_Sfs(const Zel32s* pSrc, Zel16s* pDst, const ZelsFFTSpec_R_16s32s* pSpec,
                                       int scaleFactor, Zel8u* pBuffer)
{
    // Uses the same kind as the forward function above, so one record serves both directions.
    return real<0, Zel32f>(fftKind_R_16s32s, fftInverse, Spectrum::ccs, pSrc, pDst, pSpec, scaleFactor, pBuffer);
}

} // namespace zel
