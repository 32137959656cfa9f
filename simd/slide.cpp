// The sliding dot product: neighbouring outputs in the lanes, and as many vectors of them as the registers hold.
#include "simd/slide.h"

#include <algorithm>

#include "simd/complex.h"
#include "simd/lanes.h"

namespace zel {
namespace {

// Vectors of outputs in a block. Their sums take half of the registers.
template <class T>
constexpr int widest = (sizeof(void*) == 8 ? 8 : 4) / parts<T>;

// The sums of neighbouring outputs in `width` pieces of type V, each a vector or a single part.
template <class T, int width, class V = Vec<Part<T>>>
struct Sums {
    static constexpr size_t step = sizeof(V) / sizeof(Part<T>), outputs = width * step / parts<T>;

    V sums[parts<T>][width];

    void clear()
    {
#pragma GCC unroll 8
        for (int k = 0; k < width; ++k)
            for (int part = 0; part < parts<T>; ++part) sums[part][k] = V{};
    }

    // Calls take(sum, product, k) for each piece k of the samples from x on, and each part of the tap.
    template <class Take>
    void multiply(const T* x, const T* tap, Take take)
    {
#pragma GCC unroll 8
        for (int k = 0; k < width; ++k)
            for (int part = 0; part < parts<T>; ++part)
                take(sums[part][k], loadAs<V>(realParts(x) + k * step) * load(realParts(tap) + part), k);
    }
    void start(const T* x, const T* tap)
    {
        multiply(x, tap, [](V& sum, V product, int) { sum = product; });
    }
    void add(const T* x, const T* tap)
    {
        multiply(x, tap, [](V& sum, V product, int) { sum += product; });
    }
    // Only where `exists` has all bits set.
    void add(const T* x, const T* exists, const T* tap)
    {
        using Mask = Bits<Part<T>>;
        multiply(x, tap, [=](V& sum, V product, int k) {
            sum += V(Mask(product) & loadAs<Mask>(realParts(exists) + k * step));
        });
    }

    void write(T* y, SlideTerm term = SlideTerm::convolution) const
    {
        if constexpr (parts<T> == 1) {
#pragma GCC unroll 8 // as a loop this becomes one copy, for which the sums are kept in memory all the time
            for (int k = 0; k < width; ++k) store(reinterpret_cast<V*>(y + k * step), sums[0][k]);
        } else if constexpr (step == 1) {
            store(y, T{sums[0][0] - sums[1][1], sums[0][1] + sums[1][0]});
        } else {
            for (int k = 0; k < width; ++k) {
                const V byRe = sums[0][k], byIm = turned(sums[1][k]);
                const V joined = term == SlideTerm::convolution   ? subAdd(byRe, byIm)
                                 : term == SlideTerm::correlation ? subAdd(byRe, -byIm)
                                                                  : subAdd(byIm, -byRe);
                storeVec(realParts(y) + k * step, joined);
            }
        }
    }
};

template <class Block, class T>
inline void slideBlock(const T* x, const T* taps, ptrdiff_t tapStep, size_t count, T* y)
{
    Block block;
    block.start(x, taps);
    for (size_t j = 1; j < count; ++j) block.add(x + j, taps + ptrdiff_t(j) * tapStep);
    block.write(y);
}

// Blocks of `width` vectors, then what is left in narrower ones.
template <int width, class T>
inline void slideAll(const T* x, const T* taps, ptrdiff_t tapStep, size_t count, T* y, size_t n)
{
    if constexpr (width == 0) {
        for (size_t i = 0; i < n; ++i) slideBlock<Sums<T, parts<T>, Part<T>>>(x + i, taps, tapStep, count, y + i);
    } else {
        using Block = Sums<T, width>;
        for (; n >= Block::outputs; n -= Block::outputs, x += Block::outputs, y += Block::outputs)
            slideBlock<Block>(x, taps, tapStep, count, y);
        slideAll<width / 2>(x, taps, tapStep, count, y, n);
    }
}

// A copy of the elements of x within `reach` of one of its ends, for a block that hangs over it.
template <class T, ptrdiff_t reach>
struct Border {
    ptrdiff_t start; // the index in x of the first one
    T samples[2 * reach], exists[2 * reach];

    Border(const T* x, ptrdiff_t xLen, ptrdiff_t end) : start(end - reach)
    {
        const ptrdiff_t from = std::max<ptrdiff_t>(start, 0), to = std::min(end + reach, xLen);
#pragma GCC unroll 16 // one by one: a string instruction takes longer to start than a short convolution to finish
        for (ptrdiff_t i = 0; i < 2 * reach; i += ptrdiff_t(lanes<T>))
            storeVec(realParts(samples + i), Vec<Part<T>>{}), storeVec(realParts(exists + i), Vec<Part<T>>{});
        memcpy(samples + (from - start), x + from, size_t(to - from) * sizeof(T));
        memset(exists + (from - start), 0xFF, size_t(to - from) * sizeof(T));
    }
};

// `direction` is the way that the samples go from one tap to the next.
template <int width, int direction, class T>
void slideOverAll(SlideTerm term, const T* x, ptrdiff_t xLen, const T* taps, ptrdiff_t count, ptrdiff_t first, T* y,
                  ptrdiff_t n)
{
    using Block = Sums<T, width>;
    constexpr ptrdiff_t outputs = Block::outputs;
    const Border<T, outputs> entry(x, xLen, direction > 0 ? 0 : xLen), exit(x, xLen, direction > 0 ? xLen : 0);
    T last[outputs]; // for a block that y has no room for
    for (ptrdiff_t i = 0; i < n; i += outputs) {
        // The block's samples for tap j start at x[p + direction * j]. From tap `inside` on none of them lies before
        // the end at which they enter x; from `beyond` on all lie behind the other end.
        const ptrdiff_t p = first + i, inside = direction > 0 ? -p : p + outputs - xLen, beyond = inside + xLen;
        Block block;
        block.clear();
        ptrdiff_t j = std::max<ptrdiff_t>(inside - outputs + 1, 0);
        const auto overBorder = [&](const auto& border, ptrdiff_t end) {
            for (end = std::min(end, count); j < end; ++j) {
                const ptrdiff_t at = p + direction * j - border.start;
                block.add(border.samples + at, border.exists + at, taps + j);
            }
        };
        overBorder(entry, inside);
        for (const ptrdiff_t end = std::min(beyond - outputs + 1, count); j < end; ++j)
            block.add(x + (p + direction * j), taps + j);
        overBorder(exit, beyond);

        block.write(i + outputs <= n ? y + i : last, term);
    }
    for (ptrdiff_t i = n - n % outputs; i < n; ++i) store(y + i, last[i % outputs]);
}

} // namespace

template <class T>
void slide(const T* x, const T* taps, ptrdiff_t tapStep, size_t count, T* y, size_t n)
{
    slideAll<widest<T>>(x, taps, tapStep, count, y, n);
}

template <class T>
void slideOver(SlideTerm term, const T* x, size_t xLen, const T* taps, size_t count, ptrdiff_t first, T* y, size_t n)
{
    constexpr int wide = widest<T>, narrow = wide / 2;
    const bool few = n <= Sums<T, narrow>::outputs;
    const auto forward = few ? slideOverAll<narrow, 1, T> : slideOverAll<wide, 1, T>;
    const auto backward = few ? slideOverAll<narrow, -1, T> : slideOverAll<wide, -1, T>;
    const auto run = term == SlideTerm::convolution ? backward : forward;
    run(term, x, ptrdiff_t(xLen), taps, ptrdiff_t(count), first, y, ptrdiff_t(n));
}

template void slide(const Zel32f*, const Zel32f*, ptrdiff_t, size_t, Zel32f*, size_t);
template void slide(const Zel64f*, const Zel64f*, ptrdiff_t, size_t, Zel64f*, size_t);
template void slide(const Zel32fc*, const Zel32fc*, ptrdiff_t, size_t, Zel32fc*, size_t);
template void slide(const Zel64fc*, const Zel64fc*, ptrdiff_t, size_t, Zel64fc*, size_t);
template void slideOver(SlideTerm, const Zel32f*, size_t, const Zel32f*, size_t, ptrdiff_t, Zel32f*, size_t);
template void slideOver(SlideTerm, const Zel64f*, size_t, const Zel64f*, size_t, ptrdiff_t, Zel64f*, size_t);
template void slideOver(SlideTerm, const Zel32fc*, size_t, const Zel32fc*, size_t, ptrdiff_t, Zel32fc*, size_t);
template void slideOver(SlideTerm, const Zel64fc*, size_t, const Zel64fc*, size_t, ptrdiff_t, Zel64fc*, size_t);

} // namespace zel
