// The floating-point transforms behind the exports, once their arguments are checked. V is the code variant,
// which tells some codelets in double precision apart; `work` is as in fft/engine.h.
#pragma once

#include <type_traits>

#include "codelets/codelets.h"
#include "fft/engine.h"
#include "fft/formats.h"

namespace zel {

template <class T>
T fftScale(const FftRecord<T>& rec, FftDirection dir)
{
    return (dir == fftInverse ? rec.divInv : rec.divFwd) ? rec.scale : T(1);
}

template <int V, class Data, class T, class... P>
void fftCodelet(const FftRecord<T>& rec, int order, FftDirection dir, P*... arrays)
{
    using Tables = Codelets<Data, V>;
    const bool inverse = dir == fftInverse;
    if (inverse ? rec.divInv : rec.divFwd)
        (inverse ? Tables::fftInvScaled : Tables::fftFwdScaled)[order](arrays..., rec.scale);
    else
        (inverse ? Tables::fftInv : Tables::fftFwd)[order](arrays...);
}

// Complex data of 2^order points, interleaved or in two arrays. For a real signal that is half of the record's length.
template <int V, class T>
void fftPoints(const FftRecord<T>& rec, int order, FftDirection dir, const T* src, T* dst, void* work)
{
    using C = ComplexOf<T>;
    if (order <= fftMaxCodeletOrder)
        fftCodelet<V, Interleaved<C, T>>(rec, order, dir, reinterpret_cast<const C*>(src), reinterpret_cast<C*>(dst));
    else
        fftComplex(rec, order, dir, src, dst, fftScale(rec, dir), work);
}
template <int V, class T>
void fftPoints(const FftRecord<T>& rec, int order, FftDirection dir, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm,
               void* work)
{
    if (order <= fftMaxCodeletOrder)
        fftCodelet<V, Split<T>>(rec, order, dir, srcRe, srcIm, dstRe, dstIm);
    else
        fftComplex(rec, order, dir, srcRe, srcIm, dstRe, dstIm, fftScale(rec, dir), work);
}

// A longer real signal is taken as half as many complex values, the even elements their real parts. Their
// spectrum and the signal's turn into each other in one pass.
template <int V, class T>
void fftSignalToSpectrum(const FftRecord<T>& rec, Spectrum format, const T* src, T* dst, void* work)
{
    if (rec.order <= fftMaxRealCodeletOrder<T>) {
        fftCodelet<V, Real<T>>(rec, rec.order, fftForward, src, dst);
    } else {
        fftPoints<V>(rec, rec.order - 1, fftForward, src, dst, work);
        fftSplitReal(rec, dst);
    }
    fromPerm(format, dst, size_t(1) << rec.order);
}

template <int V, class T>
void fftSpectrumToSignal(const FftRecord<T>& rec, Spectrum format, const T* src, T* dst, void* work)
{
    const size_t n = size_t(1) << rec.order;
    const bool codelet = rec.order <= fftMaxRealCodeletOrder<T>;
    if (format == Spectrum::pack || (format == Spectrum::ccs && codelet)) {
        toPerm(format, src, dst, n);
        src = dst;
        format = Spectrum::perm;
    }
    if (codelet) {
        fftCodelet<V, Real<T>>(rec, rec.order, fftInverse, src, dst);
    } else {
        fftJoinReal(rec, load(src), load(src + middleValue(format, n)), src, dst);
        fftPoints<V>(rec, rec.order - 1, fftInverse, dst, dst, work);
    }
}

} // namespace zel
