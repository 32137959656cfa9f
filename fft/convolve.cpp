// The transforms and the product of spectra behind FftConvolver, by element type.
#include "fft/convolve.h"

#include "fft/transform.h"
#include "simd/map.h"
#include "zelsp.h"

namespace zel {
namespace {

constexpr auto productOfSpectra(Zel32f) { return zelsMulPerm_32f_I; }
constexpr auto productOfSpectra(Zel64f) { return zelsMulPerm_64f_I; }
constexpr auto productOfSpectra(Zel32fc) { return zelsMul_32fc_I; }
constexpr auto productOfSpectra(Zel64fc) { return zelsMul_64fc_I; }

// The variants' transforms differ only in the last bits of the shortest ones, so one serves the records of both.
constexpr int transformVariant = 0;

} // namespace

template <class T>
void FftConvolver<T>::forward(const T* src, T* dst) const
{
    if constexpr (parts<T> == 2)
        fftPoints<transformVariant>(*record, record->order, fftForward, realParts(src), realParts(dst), alignUp(work));
    else
        fftSignalToSpectrum<transformVariant>(*record, Spectrum::perm, src, dst, alignUp(work));
}

template <class T>
void FftConvolver<T>::inverse(const T* src, T* dst) const
{
    if constexpr (parts<T> == 2)
        fftPoints<transformVariant>(*record, record->order, fftInverse, realParts(src), realParts(dst), alignUp(work));
    else
        fftSpectrumToSignal<transformVariant>(*record, Spectrum::perm, src, dst, alignUp(work));
}

template <class T>
void FftConvolver<T>::cyclic(const T* x, size_t count) const
{
    forward(padded(x, count, block), block);
    productOfSpectra(T{})(spectrum, block, int(length()));
    inverse(block, block);
}

template struct FftConvolver<Zel32f>;
template struct FftConvolver<Zel64f>;
template struct FftConvolver<Zel32fc>;
template struct FftConvolver<Zel64fc>;

} // namespace zel
