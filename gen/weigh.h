// The pass of all windows. A window is symmetric, so it goes over the vector from both ends at once, and each weight
// serves a pair of elements. The centre of an odd length has the weight 1 and is only copied.
//
// The weights come from an object with two functions:
//   next()       those of the next four pairs, as Float4 or Double4; the products are formed in the same precision
//   rest(count)  those of the last one to three pairs, as a Rest
#pragma once

#include <initializer_list>

#include "gen/samples.h"

namespace zel::gen {

struct Rest {
    double weight[3];
    int inSingle; // so many of the first pairs have their products rounded to single precision
};
inline Rest restOf(Float4 w) { return {{w[0], w[1], w[2]}, 3}; }
inline Rest restOf(Double4 w) { return {{w.low[0], w.low[1], w.high[0]}, 0}; }

using zel::reversed;
inline Double4 reversed(Double4 w) { return {reversed(w.high), reversed(w.low)}; }

// Weights k and k + 1, each for both parts of a complex element.
template <int k>
inline Float4 doubled(Float4 w)
{
    return k == 0 ? firstPairs(w, w) : lastPairs(w, w);
}
template <int k>
inline Double4 doubled(Double4 w)
{
    const Double2 two = k == 0 ? w.low : w.high;
    return {bothRe(two), bothIm(two)};
}

// Four elements times their weights.
template <class T, class W>
inline void weighFour(const T* src, T* dst, W w)
{
    if constexpr (parts<T> == 2) {
        weighFour(realParts(src), realParts(dst), doubled<0>(w));
        weighFour(realParts(src + 2), realParts(dst + 2), doubled<2>(w));
    } else if constexpr (std::is_same_v<T, Zel64f>) {
        storeFour(dst, loadQuad(src) * w);
    } else if constexpr (std::is_same_v<T, Zel32f>) {
        if constexpr (std::is_same_v<W, Float4>)
            storeFour(dst, loadVec(src) * w);
        else
            storeFour(dst, toDoubles(loadVec(src)) * w);
    } else if constexpr (std::is_same_v<W, Float4>) {
        storeFour(dst, toFloats(loadQuad(src)) * w);
    } else {
        storeFour(dst, toDoubles(loadQuad(src)) * w);
    }
}

template <class T>
inline void weighOne(const T* src, T* dst, double w, bool inSingle)
{
    for (int k = 0; k < parts<T>; ++k) {
        const double product = load(realParts(src) + k) * w;
        store(realParts(dst) + k, roundedAsSet<Part<T>>(inSingle ? float(product) : product));
    }
}

template <class T, class Weights>
__attribute__((noinline)) ZelStatus weigh(const T* src, T* dst, int len, Weights weights)
{
    const size_t n = size_t(len), pairs = n / 2;
    size_t i = 0;
    for (; i < (pairs & ~size_t(3)); i += 4) {
        const auto w = weights.next();
        weighFour(src + i, dst + i, w);
        weighFour(src + (n - 4 - i), dst + (n - 4 - i), reversed(w));
    }
    if (i < pairs) {
        const Rest rest = weights.rest(int(pairs - i));
        for (int j = 0; j < int(pairs % 4); ++j, ++i)
            for (size_t k : {i, n - 1 - i}) weighOne(src + k, dst + k, rest.weight[j], j < rest.inSingle);
    }
    if (n % 2) memmove(static_cast<void*>(dst + pairs), static_cast<const void*>(src + pairs), sizeof(T));
    return zelOk;
}

} // namespace zel::gen
