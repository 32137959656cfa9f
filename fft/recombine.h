// The step between the spectrum of N real values and that of the N/2 complex ones that they make in pairs. The values
// k and N/2 - k of one depend on the same two of the other.
#pragma once

#include "fft/factors.h"

namespace zel::fft {

// A vector of points from and to the pairs at p, in their order and in the opposite one.
template <class T>
inline Points<T> loadPoints(const T* p)
{
    return unzip<T>(loadVec(p), loadVec(p + lanes<T>));
}
template <class T>
inline void storePoints(T* p, Points<T> x)
{
    const Points<T> pairs = zip<T>(x.re, x.im);
    storeVec(p, pairs.re);
    storeVec(p + lanes<T>, pairs.im);
}
template <class T>
inline Points<T> loadReversed(const T* p)
{
    const Vec<T> a = loadVec(p), b = loadVec(p + lanes<T>);
    if constexpr (lanes<T> == 4)
        return {shuffle<2, 0, 6, 4>(b, a), shuffle<3, 1, 7, 5>(b, a)};
    else
        return unzip<T>(b, a);
}
template <class T>
inline void storeReversed(T* p, Points<T> x)
{
    if constexpr (lanes<T> == 4) {
        storeVec(p, shuffle<3, 7, 2, 6>(x.re, x.im));
        storeVec(p + 4, shuffle<1, 5, 0, 4>(x.re, x.im));
    } else {
        const Points<T> y = zip<T>(x.re, x.im);
        storeVec(p, y.im);
        storeVec(p + 2, y.re);
    }
}

// The values from k up, a vector of them, and those from N/2 - k down.
template <class T>
struct Mirrored {
    Points<T> up, down;
    size_t upAt, downAt;

    // In the middle the two are one value, and the second is the one that stays.
    void store(T* dst) const
    {
        storePoints(dst + upAt, up);
        storeReversed(dst + downAt, down);
    }
};

// Join: from the real signal's spectrum to the other, and w is exp(-2 pi i k / N). Otherwise w is half of that, plus
// i/2.
template <bool Join, class T>
inline Mirrored<T> recombined(Points<T> a, Points<T> b, size_t half, size_t k, Points<T> w)
{
    const size_t up = 2 * k, down = 2 * (half - k - lanes<T> + 1);
    const Vec<T> re = a.re - b.re, im = a.im + b.im;
    if (Join) {
        const Vec<T> sumRe = a.re + b.re, sumIm = a.im - b.im;
        const Vec<T> turnedRe = w.im * re - w.re * im, turnedIm = w.im * im + w.re * re;
        return {{sumRe + turnedRe, sumIm + turnedIm}, {sumRe - turnedRe, turnedIm - sumIm}, up, down};
    }
    const Vec<T> turnedRe = w.im * re + w.re * im, turnedIm = w.im * im - w.re * re;
    return {{b.re + turnedRe, turnedIm - b.im}, {a.re - turnedRe, turnedIm - a.im}, up, down};
}
template <bool Join, class T>
inline Mirrored<T> recombined(const T* src, size_t half, size_t k, Points<T> w)
{
    return recombined<Join>(loadPoints(src + 2 * k), loadReversed(src + 2 * (half - k - lanes<T> + 1)), half, k, w);
}

} // namespace zel::fft
