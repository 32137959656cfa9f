// Windows that follow each other sample by sample lie side by side in the lanes. Those further apart, and a few that
// are left over, have their neighbouring samples in the lanes, and a sum across them at the end.
#include "fir/kernels.h"

#include <algorithm>

#include "frame/memory.h"
#include "simd/slide.h"

namespace zel::fir {
namespace {

// All bits in the last `size` bytes.
inline Vec<Zel8s> lastBytes(size_t size)
{
    // Byte i is compared as 15 - i: with a size of 4, bytes 12 to 15 hold 3, 2, 1 and 0, and only
    // those are below 4.
    return Vec<Zel8s>{15, 14, 13, 12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0} < Zel8s(size);
}

// Windows that fill a vector at least.
template <int windows, class T>
ZEL_INLINE void dotBlock(const T* x, size_t stride, const T* taps, size_t count, SumOf<T>* y)
{
    using V = Vec<Part<T>>;
    using Sums = decltype(times(V(), V()));
    constexpr int used = windows * parts<T>, perVector = sizeof(Sums) / sizeof(Part<SumOf<T>>);
    // totals() takes at least two vectors even for a single real window, so there are never fewer
    // than perVector sums. The spare ones stay zero.
    Sums sums[std::max(used, perVector)] = {};
    const auto add = [&](size_t j, V mask, bool masked) {
        // The mask clears both factors. With the taps alone cleared, an infinite sample in a lane
        // that is left out would still turn the sum into NaN.
        const auto fetch = [=](const T* p) { return masked ? V(loadAs<Int4>(p + j) & Int4(mask)) : loadAs<V>(p + j); };
        const V row = fetch(taps);
#pragma GCC unroll 8
        for (int w = 0; w < windows; ++w) {
            const V samples = fetch(x + w * stride);
            if constexpr (parts<T> == 1) {
                sums[w] += times(samples, row);
            } else {
                sums[2 * w] += times(samples, forRealPart(row));
                sums[2 * w + 1] += times(samples, forImagPart(row));
            }
        }
    };
    // Needs count >= lanes<T>, or the last vector would start before the window. Ten 16-bit
    // samples in eight lanes: this loop takes 0 to 7, the remainder is 2, and the last vector
    // holds 2 to 9, of which the mask keeps the final 4 bytes, samples 8 and 9.
    for (size_t j = 0; j + lanes<T> <= count; j += lanes<T>) add(j, V{}, false);
    // The last vector ends with the window, and leaves out what the one before has had.
    if (const size_t left = count % lanes<T>) add(count - lanes<T>, V(lastBytes(left * sizeof(T))), true);

#pragma GCC unroll 4
    for (int i = 0; i < used; i += perVector) {
        Sums results;
        if constexpr (perVector == 4 && used > 2)
            results = totals(sums[i], sums[i + 1], sums[i + 2], sums[i + 3]);
        else
            results = totals(sums[i], sums[i + 1]);
        // Copies no more than the windows asked for: one float window writes 4 of the 16 bytes,
        // and y behind it stays as it was.
        memcpy(realParts(y) + i, &results, std::min(used, perVector) * sizeof(Part<SumOf<T>>));
    }
}

template <class T>
inline SumOf<T> shortDot(const T* x, const T* taps, size_t count)
{
    SumOf<T> sum{};
    // The remainder equals count only because callers come here with count < lanes<T>; a full
    // vector of taps would give an empty sum.
    for (size_t j = 0; j < count % lanes<T>; ++j) sum = plusProduct(sum, load(x + j), load(taps + j));
    return sum;
}

template <class T>
ZEL_INLINE SumOf<T> dot(const T* x, const T* taps, size_t count)
{
    if (count < lanes<T>) return shortDot(x, taps, count);
    SumOf<T> sum;
    dotBlock<1>(x, 0, taps, count, &sum);
    return sum;
}

template <class T>
__attribute__((noinline)) void dots(const T* x, size_t stride, const T* taps, size_t count, SumOf<T>* y, size_t n)
{
    // A complex window takes two sums, so four windows keep eight vectors busy. 32-bit x86 has
    // only eight vector registers in all.
    constexpr int windows = sizeof(void*) == 8 ? 4 : 4 / parts<T>;
    size_t i = 0;
    // This loop leaves i at n, so no block below runs with a count too small for dotBlock().
    if (count < lanes<T>)
        for (; i < n; ++i) store(y + i, shortDot(x + i * stride, taps, count));
    for (; i + windows <= n; i += windows) dotBlock<windows>(x + i * stride, stride, taps, count, y + i);
    if (windows > 2 && i + 2 <= n) dotBlock<2>(x + i * stride, stride, taps, count, y + i), i += 2;
    if (i < n) dotBlock<1>(x + i * stride, stride, taps, count, y + i);
}

// Adding the scalar to a zero vector puts the two shorts into all four lanes: t0, t1, t0, t1 and
// so on.
inline Short8 repeated(const void* twoShorts) { return Short8(Int4{} + loadAs<Zel32s>(twoShorts)); }

// The outputs of `width` vectors of samples. Each multiplication adds two products, so there are two sums to a vector:
// of the even and the odd outputs, or of the real and the imaginary parts.
template <int width, class T>
inline void slideBlock(const T* x, const T* taps, size_t count, SumOf<T>* y)
{
    UInt4 sums[width][2] = {};
    const auto add = [&](const T* first, Short8 firstTaps, const T* second, Short8 secondTaps) {
#pragma GCC unroll 4
        for (int k = 0; k < width; ++k) {
            sums[k][0] += times(loadAs<Short8>(first + k * lanes<T>), firstTaps);
            sums[k][1] += times(loadAs<Short8>(second + k * lanes<T>), secondTaps);
        }
    };
    if constexpr (parts<T> == 2) {
        for (size_t j = 0; j < count; ++j)
            add(x + j, forRealPart(repeated(taps + j)), x + j, forImagPart(repeated(taps + j)));
    } else {
        size_t j = 0;
        // With taps t0 and t1, the load at x + j gives x0 * t0 + x1 * t1, x2 * t0 + x3 * t1 and so
        // on, for outputs 0, 2, 4 and 6. The load one sample later gives outputs 1, 3, 5 and 7.
        for (; j + 2 <= count; j += 2) add(x + j, repeated(taps + j), x + j + 1, repeated(taps + j));
        if (j < count) {
            // Widened without a sign, so the upper half is 0 even for a negative tap and the
            // neighbouring sample adds nothing.
            const UInt4 last = UInt4{} + Zel16u(load(taps + j));
            // Both loads start at x + j. With the tap in the upper half, the second picks x1, x3
            // and so on for the odd outputs; a load from x + j + 1 would read one sample past the
            // last window.
            add(x + j, Short8(last), x + j, Short8(last << 16));
        }
    }
    for (int k = 0; k < width; ++k) {
        storeVec(realParts(y) + 8 * k, Int4(firstPairs(sums[k][0], sums[k][1])));
        storeVec(realParts(y) + 8 * k + 4, Int4(lastPairs(sums[k][0], sums[k][1])));
    }
}

template <class T>
void slideIntegers(const T* x, const T* taps, size_t count, SumOf<T>* y, size_t n)
{
    constexpr int width = sizeof(void*) == 8 ? 4 : 2;
    size_t i = 0;
    // slideBlock() writes whole vectors of outputs, so a rest goes to dots(). In a 64-bit build 45
    // real outputs split into 32 + 8 + 5.
    for (; i + width * lanes<T> <= n; i += width * lanes<T>) slideBlock<width>(x + i, taps, count, y + i);
    for (; i + lanes<T> <= n; i += lanes<T>) slideBlock<1>(x + i, taps, count, y + i);
    if (i < n) dots(x + i, 1, taps, count, y + i, n - i);
}

// A narrow block of sums waits for its own additions, so the last windows of a long filter go faster as dot products.
template <class T>
void slideFloats(const T* x, const T* taps, size_t count, T* y, size_t n)
{
    // With four floats to a vector, 37 outputs of 64 taps split into 32 from slide() and 5 from
    // dots(); with 20 taps slide() computes all 37.
    const size_t last = n % (4 * lanes<T>), first = n - last;
    if (lanes<T> == 1 || count < 8 * lanes<T> || last == 0) return slide(x, taps, 1, count, y, n);
    if (first > 0) slide(x, taps, 1, count, y, first);
    dots(x + first, 1, taps, count, y + first, last);
}

} // namespace

template <class T>
void windowSums(const T* x, size_t stride, const T* taps, size_t count, SumOf<T>* y, size_t n)
{
    if (count == 0)
        zeroBytes(y, n * sizeof *y);
    else if (stride > 1)
        dots(x, stride, taps, count, y, n);
    else if constexpr (isFloat<T>)
        slideFloats(x, taps, count, y, n);
    else
        slideIntegers(x, taps, count, y, n);
}
template void windowSums(const Zel16s*, size_t, const Zel16s*, size_t, Zel32s*, size_t);
template void windowSums(const Zel16sc*, size_t, const Zel16sc*, size_t, Zel32sc*, size_t);
template void windowSums(const Zel32f*, size_t, const Zel32f*, size_t, Zel32f*, size_t);
template void windowSums(const Zel32fc*, size_t, const Zel32fc*, size_t, Zel32fc*, size_t);
template void windowSums(const Zel64f*, size_t, const Zel64f*, size_t, Zel64f*, size_t);
template void windowSums(const Zel64fc*, size_t, const Zel64fc*, size_t, Zel64fc*, size_t);

template <class T>
SumOf<T> windowSum(const T* x, const T* taps, size_t count)
{
    return dot(x, taps, count);
}
template Zel32s windowSum(const Zel16s*, const Zel16s*, size_t);
template Zel32sc windowSum(const Zel16sc*, const Zel16sc*, size_t);

template <class T>
Window phaseSums(const T* x, const T* rows, Polyphase phases, Window w, SumOf<T>* y, size_t n)
{
    // Each output has its own row of taps, so windows can't share a block here. The window
    // returned belongs to output n, where a later call can go on.
    for (size_t i = 0; i < n; ++i, w = phases.after(w)) store(y + i, dot(x + w.start, rows + w.row, w.length));
    return w;
}
template Window phaseSums(const Zel16s*, const Zel16s*, Polyphase, Window, Zel32s*, size_t);
template Window phaseSums(const Zel16sc*, const Zel16sc*, Polyphase, Window, Zel32sc*, size_t);
template Window phaseSums(const Zel32f*, const Zel32f*, Polyphase, Window, Zel32f*, size_t);
template Window phaseSums(const Zel32fc*, const Zel32fc*, Polyphase, Window, Zel32fc*, size_t);
template Window phaseSums(const Zel64f*, const Zel64f*, Polyphase, Window, Zel64f*, size_t);
template Window phaseSums(const Zel64fc*, const Zel64fc*, Polyphase, Window, Zel64fc*, size_t);

} // namespace zel::fir
