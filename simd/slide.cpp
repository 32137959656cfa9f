// The sliding dot product: neighbouring outputs in the lanes, and as many vectors of them as the registers hold.
#include "simd/slide.h"

#include "simd/complex.h"

namespace zel {
namespace {

// The outputs in `width` pieces of type V, each a vector or a single part.
template <int width, class V, class T>
inline void slideBlock(const T* x, const T* taps, ptrdiff_t tapStep, size_t count, T* y)
{
    constexpr size_t step = sizeof(V) / sizeof(Part<T>);
    const auto tap = [=](size_t j, int part) { return load(realParts(taps + ptrdiff_t(j) * tapStep) + part); };
    const auto sample = [=](size_t j, int k) { return loadAs<V>(realParts(x + j) + k * step); };
    V sums[parts<T>][width];
    for (int k = 0; k < width; ++k)
        for (int part = 0; part < parts<T>; ++part) sums[part][k] = sample(0, k) * tap(0, part);
    for (size_t j = 1; j < count; ++j)
#pragma GCC unroll 8
        for (int k = 0; k < width; ++k)
            for (int part = 0; part < parts<T>; ++part) sums[part][k] += sample(j, k) * tap(j, part);

    if constexpr (parts<T> == 1)
        for (int k = 0; k < width; ++k) memcpy(y + k * step, &sums[0][k], sizeof(V));
    else if constexpr (step == 1)
        store(y, T{sums[0][0] - sums[1][1], sums[0][1] + sums[1][0]});
    else
        for (int k = 0; k < width; ++k) storeVec(realParts(y) + k * step, subAdd(sums[0][k], turned(sums[1][k])));
}

// Blocks of `width` vectors, then what is left in narrower ones.
template <int width, class T>
inline void slideAll(const T* x, const T* taps, ptrdiff_t tapStep, size_t count, T* y, size_t n)
{
    if constexpr (width == 0) {
        for (size_t i = 0; i < n; ++i) slideBlock<parts<T>, Part<T>>(x + i, taps, tapStep, count, y + i);
    } else {
        constexpr size_t block = width * lanes<T>;
        for (; n >= block; n -= block, x += block, y += block)
            slideBlock<width, Vec<Part<T>>>(x, taps, tapStep, count, y);
        slideAll<width / 2>(x, taps, tapStep, count, y, n);
    }
}

} // namespace

template <class T>
void slide(const T* x, const T* taps, ptrdiff_t tapStep, size_t count, T* y, size_t n)
{
    constexpr int sums = sizeof(void*) == 8 ? 8 : 4; // half of the registers
    slideAll<sums / parts<T>>(x, taps, tapStep, count, y, n);
}

template void slide(const Zel32f*, const Zel32f*, ptrdiff_t, size_t, Zel32f*, size_t);
template void slide(const Zel64f*, const Zel64f*, ptrdiff_t, size_t, Zel64f*, size_t);
template void slide(const Zel32fc*, const Zel32fc*, ptrdiff_t, size_t, Zel32fc*, size_t);
template void slide(const Zel64fc*, const Zel64fc*, ptrdiff_t, size_t, Zel64fc*, size_t);

} // namespace zel
