// The floating-point transforms behind the exports, once their arguments are checked. V is the code variant,
// which tells some codelets in double precision apart.
#pragma once

#include <type_traits>

#include "codelets/codelets.h"
#include "fft/engine.h"
#include "fft/formats.h"
#include "zelsp/memory.h"

namespace zel {

// The work buffer of one call: the caller's, or one of its own where the caller gave none.
struct FftWork {
    Zel8u* data = nullptr; // null also where none is needed
    Zel8u* own = nullptr;
    bool failed = false;

    FftWork(Zel8u* pBuffer, int size)
    {
        if (size <= 0) return;
        data = pBuffer ? fftAlignPtr(pBuffer) : own = zelsMalloc_8u(size);
        failed = !data;
    }
    ~FftWork()
    {
        if (own) zelsFree(own);
    }
    FftWork(const FftWork&) = delete;
};

template <class T>
using FftComplexOf = std::conditional_t<sizeof(T) == 4, Zel32fc, Zel64fc>;

template <class T, class C>
auto fftParts(C* complex)
{
    return reinterpret_cast<std::conditional_t<std::is_const_v<C>, const T, T>*>(complex);
}

// The arrays of a transform: source and destination, or for split data the two parts of each.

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

// Complex data of 2^c points, which for a real signal is half of the record's length.
template <int V, class T, class... P>
void fftPoints(const FftRecord<T>& rec, int c, FftDirection dir, void* work, P*... arrays)
{
    constexpr bool split = sizeof...(P) == 4;
    if (c <= fftMaxCodeletOrder) {
        using Data = std::conditional_t<split, Split<T>, Interleaved<FftComplexOf<T>, T>>;
        fftCodelet<V, Data>(rec, c, dir, arrays...);
        return;
    }
    const T scale = (dir == fftInverse ? rec.divInv : rec.divFwd) ? rec.scale : T(1);
    fftComplex<T>(rec, c, dir, fftParts<T>(arrays)..., scale, work);
}

template <int V, class T, class... P>
ZelStatus fftComplexData(const FftRecord<T>& rec, FftDirection dir, Zel8u* pBuffer, P*... arrays)
{
    FftWork work(pBuffer, rec.workSize);
    if (work.failed) return zelErrMemAlloc;
    fftPoints<V>(rec, rec.order, dir, work.data, arrays...);
    return zelOk;
}

// A longer real signal is taken as half as many complex values, the even elements their real parts. Their
// spectrum and the signal's turn into each other in one pass.
template <int V, class T>
ZelStatus fftSignalToSpectrum(const FftRecord<T>& rec, Spectrum format, Zel8u* pBuffer, const T* src, T* dst)
{
    const int order = rec.order;
    FftWork work(pBuffer, rec.workSize);
    if (work.failed) return zelErrMemAlloc;
    if (order <= fftMaxRealCodeletOrder<T>) {
        fftCodelet<V, Real<T>>(rec, order, fftForward, src, dst);
    } else {
        using C = FftComplexOf<T>;
        fftPoints<V>(rec, order - 1, fftForward, work.data, reinterpret_cast<const C*>(src), reinterpret_cast<C*>(dst));
        fftSplitReal(rec, dst);
    }
    fromPerm(format, dst, size_t(1) << order);
    return zelOk;
}

template <int V, class T>
ZelStatus fftSpectrumToSignal(const FftRecord<T>& rec, Spectrum format, Zel8u* pBuffer, const T* src, T* dst)
{
    const int order = rec.order;
    const size_t n = size_t(1) << order;
    const bool codelet = order <= fftMaxRealCodeletOrder<T>;
    FftWork work(pBuffer, rec.workSize);
    if (work.failed) return zelErrMemAlloc;
    if (format == Spectrum::pack || (format == Spectrum::ccs && codelet)) {
        toPerm(format, src, dst, n);
        src = dst;
        format = Spectrum::perm;
    }
    if (codelet) {
        fftCodelet<V, Real<T>>(rec, order, fftInverse, src, dst);
        return zelOk;
    }
    fftJoinReal(rec, load(src), load(src + (format == Spectrum::ccs ? n : 1)), src, dst);
    using C = FftComplexOf<T>;
    fftPoints<V>(rec, order - 1, fftInverse, work.data, reinterpret_cast<const C*>(dst), reinterpret_cast<C*>(dst));
    return zelOk;
}

} // namespace zel
