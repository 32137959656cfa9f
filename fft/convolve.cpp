// The transforms and the product of spectra behind FftConvolver, by element type.
#include "fft/convolve.h"

#include "fft/transform.h"
#include "frame/variants.h"
#include "simd/map.h"

namespace zel {
namespace {

// The functions of one element type; where there are two, one for each code variant.
template <class T, class SpecT>
struct Functions {
    using Spec = SpecT;
    ZelStatus (*getSize[2])(int, int, ZelHint, int*, int*, int*);
    ZelStatus (*init[2])(Spec**, int, int, ZelHint, Zel8u*, Zel8u*);
    ZelStatus (*multiply)(const T*, T*, int);
};

constexpr Functions<Zel32f, ZelsFFTSpec_R_32f> functions(Zel32f)
{
    return {
        {zelsFFTGetSize_R_32f, zelsFFTGetSize_R_32f_v1}, {zelsFFTInit_R_32f, zelsFFTInit_R_32f_v1}, zelsMulPerm_32f_I};
}
constexpr Functions<Zel64f, ZelsFFTSpec_R_64f> functions(Zel64f)
{
    return {
        {zelsFFTGetSize_R_64f, zelsFFTGetSize_R_64f_v1}, {zelsFFTInit_R_64f, zelsFFTInit_R_64f_v1}, zelsMulPerm_64f_I};
}
constexpr Functions<Zel32fc, ZelsFFTSpec_C_32fc> functions(Zel32fc)
{
    return {
        {zelsFFTGetSize_C_32fc, zelsFFTGetSize_C_32fc_v1}, {zelsFFTInit_C_32fc, zelsFFTInit_C_32fc_v1}, zelsMul_32fc_I};
}
constexpr Functions<Zel64fc, ZelsFFTSpec_C_64fc> functions(Zel64fc)
{
    return {
        {zelsFFTGetSize_C_64fc, zelsFFTGetSize_C_64fc_v1}, {zelsFFTInit_C_64fc, zelsFFTInit_C_64fc_v1}, zelsMul_64fc_I};
}

// The variants' transforms differ only in the last bits of the shortest ones, so one serves the records of both.
constexpr int transformVariant = 0;

} // namespace

template <class T>
auto FftConvolver<T>::sizes(int variant, int order) -> Sizes
{
    Sizes s{};
    s.status = functions(T{}).getSize[variant](order, zelFftFlagDivInv, zelHintNone, &s.record, &s.init, &s.work);
    return s;
}

template <class T>
auto FftConvolver<T>::init(int variant, int order, Zel8u* memory, Zel8u* initBuffer) -> const Record*
{
    typename decltype(functions(T{}))::Spec* spec = nullptr;
    functions(T{}).init[variant](&spec, order, zelFftFlagDivInv, zelHintNone, memory, initBuffer);
    return reinterpret_cast<const Record*>(spec);
}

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
    functions(T{}).multiply(spectrum, block, int(length()));
    inverse(block, block);
}

template struct FftConvolver<Zel32f>;
template struct FftConvolver<Zel64f>;
template struct FftConvolver<Zel32fc>;
template struct FftConvolver<Zel64fc>;

} // namespace zel
