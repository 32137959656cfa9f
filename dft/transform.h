// The floating-point transforms behind the exports, once their arguments are checked: the choice of a path, the scaling
// and the formats of a half spectrum. V is the code variant, which tells some last bits in double precision apart.
// `work` and `arrays` are as in dft/paths.h.
#pragma once

#include "dft/paths.h"
#include "fft/recombine.h"
#include "fft/transform.h"
#include "simd/complex.h"
#include "zelsp/arith.h"

namespace zel::dft {

// Sources are told from destinations by their type, also where a transform runs in place.
template <class T>
const T* asSource(T* p)
{
    return p;
}

template <class T>
bool isScaled(const DftRecord<T>& record, FftDirection dir)
{
    return dir == fftForward ? record.normFwd : record.normInv;
}

template <class T>
void scale(const DftRecord<T>& record, T* data, size_t count)
{
    if constexpr (sizeof(T) == 4)
        zelsMulC_32f_I(record.normFactor, data, int(count));
    else
        zelsMulC_64f_I(record.normFactor, data, int(count));
}
template <class T>
void scaleResult(const DftRecord<T>& record, const T*, T* dst)
{
    scale(record, dst, 2 * size_t(record.len));
}
template <class T>
void scaleResult(const DftRecord<T>& record, const T*, const T*, T* dstRe, T* dstIm)
{
    scale(record, dstRe, size_t(record.len));
    scale(record, dstIm, size_t(record.len));
}

template <int V, class Data, class T, class... P>
void codelet(const DftRecord<T>& record, size_t n, FftDirection dir, bool scaled, P*... arrays)
{
    using Tables = Codelets<Data, V>;
    if (scaled)
        (dir == fftForward ? Tables::dftFwdScaled : Tables::dftInvScaled)[n - 1](arrays..., record.normFactor);
    else
        (dir == fftForward ? Tables::dftFwd : Tables::dftInv)[n - 1](arrays...);
}
template <int V, class T, class... P>
void complexCodelet(const DftRecord<T>& record, size_t n, FftDirection dir, bool scaled, P*... arrays)
{
    using C = ComplexOf<T>;
    if constexpr (sizeof...(P) == 4)
        codelet<V, Split<T>>(record, n, dir, scaled, arrays...);
    else
        codelet<V, Interleaved<C, T>>(record, n, dir, scaled, complexPairs(arrays)...);
}

// n complex values, more than a codelet takes and no power of two, without scaling.
template <class T, class... P>
void runPath(const DftRecord<T>& record, size_t n, FftDirection dir, T* work, P*... arrays)
{
    if constexpr (sizeof...(P) == 2)
        if (record.outOrd) return outOfOrder(record, dir, arrays...);
    if (record.isMixedRadix)
        mixedRadix(record, dir, work, arrays...);
    else if (record.directTable)
        direct(record, n, dir, arrays...);
    else
        chirp(record, n, dir, work, arrays...);
}

template <int V, class T, class... P>
void transformComplex(const DftRecord<T>& record, FftDirection dir, T* work, P*... arrays)
{
    const size_t n = size_t(record.len);
    if (n <= maxCodeletLen) {
        complexCodelet<V>(record, n, dir, isScaled(record, dir), arrays...);
    } else if (record.isPow2) {
        const auto& fft = *areaAt<FftRecord<T>>(&record, record.fftSpec);
        fftPoints<V>(fft, fft.order, dir, arrays..., work);
    } else {
        runPath(record, n, dir, work, arrays...);
        if (isScaled(record, dir)) scaleResult(record, arrays...);
    }
}

// The step of fft/recombine.h for the frequencies 1 to half / 2, in place or not. The table has a vector for every
// lanes<T> of them, and its last one reaches back so that it ends in the middle. So that one is read first.
template <bool Join, class T>
void recombine(const DftRecord<T>& record, const T* src, T* dst, T first, T second)
{
    const size_t half = size_t(record.len / 2), steps = (half / 2 - 1) / lanes<T>;
    const auto* table = areaAt<fft::Points<T>>(&record, Join ? record.realTwiddlesInv : record.realTwiddles);
    const auto middle = fft::recombined<Join>(src, half, half / 2 + 1 - lanes<T>, table[steps]);
    for (size_t i = 0; i < steps; ++i) fft::recombined<Join>(src, half, 1 + i * lanes<T>, table[i]).store(dst);
    middle.store(dst);
    store(dst, first + second);
    store(dst + 1, first - second);
}

// A real signal of even length as half as many complex values, the even elements their real parts.
template <int V, class T>
void runHalved(const DftRecord<T>& record, FftDirection dir, T* work, const T* src, T* dst)
{
    const size_t half = size_t(record.len / 2);
    if (half <= maxCodeletLen)
        complexCodelet<V>(record, half, dir, false, src, dst);
    else
        runPath(record, half, dir, work, src, dst);
}

// A real signal that is transformed as it is, from or to Perm order; with scaling.
template <int V, class T>
void runReal(const DftRecord<T>& record, FftDirection dir, T* work, const T* src, T* dst)
{
    const size_t n = size_t(record.len);
    if (n <= maxCodeletLen) return codelet<V, Real<T>>(record, n, dir, isScaled(record, dir), src, dst);
    if (record.realOdd)
        mixedRadixReal(record, dir, work, src, dst);
    else if (record.directTable)
        directReal<sizeof(T) == 4 || V == 0>(record, dir, src, dst);
    else
        chirpReal(record, dir, work, src, dst);
    if (isScaled(record, dir)) scale(record, dst, n);
}

template <int V, class T>
void signalToSpectrum(const DftRecord<T>& record, Spectrum format, T* work, const T* src, T* dst)
{
    const size_t n = size_t(record.len);
    if (record.isPow2)
        return fftSignalToSpectrum<V>(*areaAt<FftRecord<T>>(&record, record.fftSpec), format, src, dst, work);
    if (record.realTwiddles) {
        runHalved<V>(record, fftForward, work, src, dst);
        recombine<false>(record, dst, dst, load(dst), load(dst + 1));
        if (record.normFwd) scale(record, dst, n);
    } else {
        runReal<V>(record, fftForward, work, src, dst);
    }
    fromPerm(format, dst, n);
}

template <int V, class T>
void spectrumToSignal(const DftRecord<T>& record, Spectrum format, T* work, const T* src, T* dst)
{
    const size_t n = size_t(record.len);
    if (record.isPow2)
        return fftSpectrumToSignal<V>(*areaAt<FftRecord<T>>(&record, record.fftSpec), format, src, dst, work);
    // Pack is Perm where the length is odd, and the recombination reads CCS as it is.
    if (format == Spectrum::pack ? n % 2 == 0 : format == Spectrum::ccs && !record.realTwiddles) {
        toPerm(format, src, dst, n);
        src = dst;
        format = Spectrum::perm;
    }
    if (record.realTwiddles) {
        recombine<true>(record, src, dst, load(src), load(src + middleValue(format, n)));
        runHalved<V>(record, fftInverse, work, dst, dst);
        if (record.normInv) scale(record, dst, n);
    } else {
        runReal<V>(record, fftInverse, work, src, dst);
    }
}

template <int V, class T>
void transformReal(const DftRecord<T>& record, FftDirection dir, Spectrum format, T* work, const T* src, T* dst)
{
    (dir == fftForward ? signalToSpectrum<V, T> : spectrumToSignal<V, T>)(record, format, work, src, dst);
}

} // namespace zel::dft
