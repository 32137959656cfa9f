// The exported transforms of floating-point data.
#include "dft/transform.h"

namespace zel {
namespace {

using namespace dft;

// Runs a transform of complex data for two arrays, interleaved source and destination, or for
// four, split into real and imaginary parts. The pack stays last so that it can be deduced and
// handed on whole; its size later selects the split or the interleaved code. V comes first because
// no argument can supply it.
template <int V, class Spec, class... P>
ZelStatus complexData(FftDirection dir, const Spec* pSpec, Zel8u* pBuffer, P*... arrays)
{
    const auto* record = recordOf(pSpec);
    // Has to precede the use of workBytes and of the tables: the kind's id ties the record to the
    // spec type of the export. Any status other than 0 goes back to the caller unchanged.
    if (const ZelStatus status = checkRecord(record, KindOf<Spec>::id, arrays...)) return status;
    // A named object, so that the work memory lasts until the transform has returned.
    const WorkBuffer work(pBuffer, record->workBytes);
    if (work.failed) return zelErrMemAlloc;
    // The work pointer needs the record's own element type, since both deduce the same T.
    // realParts keeps sources const, which is how scaleResult tells them from destinations even in
    // place. With a length of 100 it scales 200 values of one interleaved destination, or 100 in
    // each of two split ones.
    transformComplex<V>(*record, dir, reinterpret_cast<typename KindOf<Spec>::Part*>(work.data), realParts(arrays)...);
    return zelOk;
}

// The counterpart for real signals, with one source and one destination of plain T. `format`
// describes the half spectrum, so it is the layout of pDst going forward and of pSrc going back.
template <int V, class Spec, class T>
ZelStatus realData(FftDirection dir, Spectrum format, const Spec* pSpec, Zel8u* pBuffer, const T* pSrc, T* pDst)
{
    const auto* record = recordOf(pSpec);
    // As for complex data, the record's fields are used only after this check.
    if (const ZelStatus status = checkRecord(record, KindOf<Spec>::id, pSrc, pDst)) return status;
    const WorkBuffer work(pBuffer, record->workBytes);
    if (work.failed) return zelErrMemAlloc;
    // The direction decides which side is the spectrum. An inverse from Pack of length 12 is first
    // rearranged to Perm in pDst and read from there; at length 15 Pack already equals Perm and
    // pSrc is read directly.
    transformReal<V>(*record, dir, format, reinterpret_cast<T*>(work.data), pSrc, pDst);
    return zelOk;
}

} // namespace

// T is a complex type here. The out-of-order exports share this body, because the order of the
// result comes from the record and not from the wrapper.
#define INTERLEAVED(name, T, Spec, V, dir)                                                                             \
    ZelStatus name(const T* pSrc, T* pDst, const Spec* pSpec, Zel8u* pBuffer)                                          \
    {                                                                                                                  \
        return complexData<V>(dir, pSpec, pBuffer, pSrc, pDst);                                                        \
    }
// The order of the arrays matters: both real and imaginary pointers have the same type, so a swap
// would compile and exchange the parts.
#define SPLIT(name, T, Spec, V, dir)                                                                                   \
    ZelStatus name(const T* pSrcRe, const T* pSrcIm, T* pDstRe, T* pDstIm, const Spec* pSpec, Zel8u* pBuffer)          \
    {                                                                                                                  \
        return complexData<V>(dir, pSpec, pBuffer, pSrcRe, pSrcIm, pDstRe, pDstIm);                                    \
    }
// T is the real type on both sides, for the spectrum as well.
#define REAL(name, T, Spec, V, dir, format)                                                                            \
    ZelStatus name(const T* pSrc, T* pDst, const Spec* pSpec, Zel8u* pBuffer)                                          \
    {                                                                                                                  \
        return realData<V>(dir, format, pSpec, pBuffer, pSrc, pDst);                                                   \
    }

// Rows without a suffix pass V = 0; the _v1 rows repeat the double-precision ones with V = 1.
// Direction and format are plain values, so one that contradicts the name in its row would still
// compile.
INTERLEAVED(zelsDFTFwd_CToC_32fc, Zel32fc, ZelsDFTSpec_C_32fc, 0, fftForward)
INTERLEAVED(zelsDFTInv_CToC_32fc, Zel32fc, ZelsDFTSpec_C_32fc, 0, fftInverse)
INTERLEAVED(zelsDFTOutOrdFwd_CToC_32fc, Zel32fc, ZelsDFTOutOrdSpec_C_32fc, 0, fftForward)
INTERLEAVED(zelsDFTOutOrdInv_CToC_32fc, Zel32fc, ZelsDFTOutOrdSpec_C_32fc, 0, fftInverse)
SPLIT(zelsDFTFwd_CToC_32f, Zel32f, ZelsDFTSpec_C_32f, 0, fftForward)
SPLIT(zelsDFTInv_CToC_32f, Zel32f, ZelsDFTSpec_C_32f, 0, fftInverse)
REAL(zelsDFTFwd_RToCCS_32f, Zel32f, ZelsDFTSpec_R_32f, 0, fftForward, Spectrum::ccs)
REAL(zelsDFTFwd_RToPack_32f, Zel32f, ZelsDFTSpec_R_32f, 0, fftForward, Spectrum::pack)
REAL(zelsDFTFwd_RToPerm_32f, Zel32f, ZelsDFTSpec_R_32f, 0, fftForward, Spectrum::perm)
REAL(zelsDFTInv_CCSToR_32f, Zel32f, ZelsDFTSpec_R_32f, 0, fftInverse, Spectrum::ccs)
REAL(zelsDFTInv_PackToR_32f, Zel32f, ZelsDFTSpec_R_32f, 0, fftInverse, Spectrum::pack)
REAL(zelsDFTInv_PermToR_32f, Zel32f, ZelsDFTSpec_R_32f, 0, fftInverse, Spectrum::perm)

INTERLEAVED(zelsDFTFwd_CToC_64fc, Zel64fc, ZelsDFTSpec_C_64fc, 0, fftForward)
INTERLEAVED(zelsDFTInv_CToC_64fc, Zel64fc, ZelsDFTSpec_C_64fc, 0, fftInverse)
INTERLEAVED(zelsDFTOutOrdFwd_CToC_64fc, Zel64fc, ZelsDFTOutOrdSpec_C_64fc, 0, fftForward)
INTERLEAVED(zelsDFTOutOrdInv_CToC_64fc, Zel64fc, ZelsDFTOutOrdSpec_C_64fc, 0, fftInverse)
SPLIT(zelsDFTFwd_CToC_64f, Zel64f, ZelsDFTSpec_C_64f, 0, fftForward)
SPLIT(zelsDFTInv_CToC_64f, Zel64f, ZelsDFTSpec_C_64f, 0, fftInverse)
REAL(zelsDFTFwd_RToCCS_64f, Zel64f, ZelsDFTSpec_R_64f, 0, fftForward, Spectrum::ccs)
REAL(zelsDFTFwd_RToPack_64f, Zel64f, ZelsDFTSpec_R_64f, 0, fftForward, Spectrum::pack)
REAL(zelsDFTFwd_RToPerm_64f, Zel64f, ZelsDFTSpec_R_64f, 0, fftForward, Spectrum::perm)
REAL(zelsDFTInv_CCSToR_64f, Zel64f, ZelsDFTSpec_R_64f, 0, fftInverse, Spectrum::ccs)
REAL(zelsDFTInv_PackToR_64f, Zel64f, ZelsDFTSpec_R_64f, 0, fftInverse, Spectrum::pack)
REAL(zelsDFTInv_PermToR_64f, Zel64f, ZelsDFTSpec_R_64f, 0, fftInverse, Spectrum::perm)

INTERLEAVED(zelsDFTFwd_CToC_64fc_v1, Zel64fc, ZelsDFTSpec_C_64fc, 1, fftForward)
INTERLEAVED(zelsDFTInv_CToC_64fc_v1, Zel64fc, ZelsDFTSpec_C_64fc, 1, fftInverse)
INTERLEAVED(zelsDFTOutOrdFwd_CToC_64fc_v1, Zel64fc, ZelsDFTOutOrdSpec_C_64fc, 1, fftForward)
INTERLEAVED(zelsDFTOutOrdInv_CToC_64fc_v1, Zel64fc, ZelsDFTOutOrdSpec_C_64fc, 1, fftInverse)
SPLIT(zelsDFTFwd_CToC_64f_v1, Zel64f, ZelsDFTSpec_C_64f, 1, fftForward)
SPLIT(zelsDFTInv_CToC_64f_v1, Zel64f, ZelsDFTSpec_C_64f, 1, fftInverse)
REAL(zelsDFTFwd_RToCCS_64f_v1, Zel64f, ZelsDFTSpec_R_64f, 1, fftForward, Spectrum::ccs)
REAL(zelsDFTFwd_RToPack_64f_v1, Zel64f, ZelsDFTSpec_R_64f, 1, fftForward, Spectrum::pack)
REAL(zelsDFTFwd_RToPerm_64f_v1, Zel64f, ZelsDFTSpec_R_64f, 1, fftForward, Spectrum::perm)
REAL(zelsDFTInv_CCSToR_64f_v1, Zel64f, ZelsDFTSpec_R_64f, 1, fftInverse, Spectrum::ccs)
REAL(zelsDFTInv_PackToR_64f_v1, Zel64f, ZelsDFTSpec_R_64f, 1, fftInverse, Spectrum::pack)
REAL(zelsDFTInv_PermToR_64f_v1, Zel64f, ZelsDFTSpec_R_64f, 1, fftInverse, Spectrum::perm)

} // namespace zel
