// Transforms of a length n with a large prime factor, as a convolution (Bluestein's chirp-z method).
//
// Since j k = (j^2 + k^2 - (k - j)^2) / 2, the spectrum is the signal times the chirp exp(-pi i j^2 / n), convolved
// with the chirp's conjugate, times the chirp again. Two transforms of a longer and smoother length do the convolution.
#include "dft/butterflies.h"
#include "dft/transform.h"

namespace zel::dft {
namespace {

// put(i, count, x[i] * factors[i]) for i from `first` to before `end`.
template <class T, class Src, class Put>
ZEL_INLINE void multiply(Src x, const T* factors, size_t first, size_t end, Put put)
{
    inSteps<T>(first, end, [&](size_t i, auto n) {
        put(i, n, Twiddle<T>{loadValues(factors + 2 * i, n)}.times(held(x.at(i).load(n))));
    });
}
template <class T, class Src, class Dst>
void multiply(Src x, const T* factors, size_t count, Dst dst)
{
    multiply(x, factors, 0, count, [=](size_t i, auto n, Vec<T> y) { dst.at(i).store(n, y); });
}

// Leaves the spectrum in `work`, but for the last product with the chirp, which it returns.
template <class T, class Src>
const T* convolve(const DftRecord<T>& record, size_t n, Src src, T* work)
{
    const auto& inner = *areaAt<DftRecord<T>>(&record, record.innerSpec);
    const T* chirp = areaAt<T>(&record, record.chirp);
    const size_t len = size_t(record.chirpLen);
    multiply(src, chirp, n, Pairs<T>{work});
    zeroBytes(work + 2 * n, 2 * (len - n) * sizeof(T));
    transformComplex<0>(inner, fftForward, work + 2 * len, asSource(work), work);
    multiply(Pairs<T>{work}, areaAt<T>(&record, record.chirpSpectrum), len, Pairs<T>{work});
    transformComplex<0>(inner, fftInverse, work + 2 * len, asSource(work), work);
    return chirp;
}

} // namespace

// The inverse transform at k is the forward one at n - k.
template <class T, class... P>
void chirp(const DftRecord<T>& record, size_t n, FftDirection dir, T* work, P*... arrays)
{
    asForward<T>(fftForward, arrays..., [&](auto src, auto dst) {
        const T* factors = convolve(record, n, src, work);
        multiply(Pairs<T>{work}, factors, dir == fftForward ? n : 1, dst);
        if (dir == fftInverse)
            multiply(Pairs<T>{work}, factors, 1, n, [=](size_t k, auto count, Vec<T> y) {
                dst.at(n - k - (count - 1)).store(count, reversed(y, count));
            });
    });
}

template <class T>
void chirpReal(const DftRecord<T>& record, FftDirection dir, T* work, const T* src, T* dst)
{
    const size_t n = size_t(record.len);
    const Pairs<T> values{work};
    if (dir == fftForward) {
        const T* factors = convolve(record, n, Reals<T>{const_cast<T*>(src)}, work);
        multiply(values, factors, 1, Reals<T>{dst});
        multiply(values.at(1), factors + 2, n / 2, Pairs<T>{dst + 1});
    } else {
        // The whole spectrum backwards: its forward transform is the signal.
        values.store(one, loadReals(src, one));
        inSteps<T>(1, n / 2 + 1, [&](size_t k, auto count) {
            const Vec<T> x = loadValues(src + 2 * k - 1, count);
            values.at(k).store(count, conjugated<T>(x));
            values.at(n - k - (count - 1)).store(count, reversed(x, count));
        });
        multiply(values, convolve(record, n, values, work), n, Reals<T>{dst});
    }
}

template void chirp(const DftRecord<Zel32f>&, size_t, FftDirection, Zel32f*, const Zel32f*, Zel32f*);
template void chirp(const DftRecord<Zel64f>&, size_t, FftDirection, Zel64f*, const Zel64f*, Zel64f*);
template void chirp(const DftRecord<Zel32f>&, size_t, FftDirection, Zel32f*, const Zel32f*, const Zel32f*, Zel32f*,
                    Zel32f*);
template void chirp(const DftRecord<Zel64f>&, size_t, FftDirection, Zel64f*, const Zel64f*, const Zel64f*, Zel64f*,
                    Zel64f*);
template void chirpReal(const DftRecord<Zel32f>&, FftDirection, Zel32f*, const Zel32f*, Zel32f*);
template void chirpReal(const DftRecord<Zel64f>&, FftDirection, Zel64f*, const Zel64f*, Zel64f*);

} // namespace zel::dft
