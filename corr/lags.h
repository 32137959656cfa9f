// What cross-correlation and autocorrelation share: single lags summed with more precision, and the normalisations.
#pragma once

#include "corr/routes.h"
#include "simd/quads.h"

namespace zel::corr {

// The one of four values that belongs to the element type.
template <class T>
constexpr int byType(int for32f, int for64f, int for32fc, int for64fc)
{
    if (parts<T> == 1) return sizeof(Working<T>) == 4 ? for32f : for64f;
    return sizeof(T) == 8 ? for32fc : for64fc;
}

// The sum of conj(a[m]) * b[m] for m below n: in this order, in double precision and rounded once. Of the two products
// in an imaginary part, the one that is taken off comes last unless `minusFirst`.
template <class T>
T preciseSum(const T* a, const T* b, size_t n, bool minusFirst = false)
{
    double re = 0, im = 0;
    for (size_t m = 0; m < n; ++m) {
        const T x = load(a + m), y = load(b + m);
        if constexpr (parts<T> == 1) {
            re += double(x) * y;
        } else {
            re = re + double(x.re) * y.re + double(x.im) * y.im;
            const double plus = double(x.re) * y.im, minus = double(x.im) * y.re;
            im = minusFirst ? im - minus + plus : im + plus - minus;
        }
    }
    if constexpr (parts<T> == 1)
        return T(re);
    else
        return {Part<T>(re), Part<T>(im)};
}

// sums[i] += a[m] * b[m + i] for m below n and i below count. Each sum waits for its own additions, so all go at once,
// two in a vector. For an odd count the last two vectors overlap.
template <int vectors, class T>
void addSideBySide(const T* a, const T* b, int n, int count, double* sums)
{
    const auto at = [=](int k) { return k + 1 < vectors ? 2 * k : count - 2; };
    Double2 pairs[vectors];
    for (int k = 0; k < vectors; ++k) pairs[k] = loadVec(sums + at(k));
    for (int m = 0; m < n; ++m)
        for (int k = 0; k < vectors; ++k) pairs[k] += double(load(a + m)) * loadTwoDoubles(b + m + at(k));
    for (int k = 0; k < vectors; ++k) storeVec(sums + at(k), pairs[k]);
}

// y[i] = the preciseSum of the lag first + i, for i below count. Each of these lags has terms.
template <class T>
ZEL_INLINE void preciseLags(const T* a, int aLen, const T* b, int bLen, int first, int count, T* y,
                            bool minusFirst = false)
{
    // The elements of a that have a term in y[i], and the one of b that goes with a[m] there.
    const auto begin = [=](int i) { return std::max(-(first + i), 0); };
    const auto end = [=](int i) { return int(std::min<int64_t>(aLen, int64_t(bLen) - first - i)); };
    const auto partner = [=](int i, int m) { return b + (first + i + m); };
    // All lags have the terms from `from` to before `to`. Short sums overlap in the processor by themselves.
    if constexpr (parts<T> == 1)
        if (const int from = begin(0), to = end(count - 1); count >= 2 && count <= 6 && to - from >= 32) {
            double sums[6] = {};
            const auto add = [&](int i, int m, int stop) {
                for (; m < stop; ++m) sums[i] += double(load(a + m)) * load(partner(i, m));
            };
            const auto addAll = count > 4 ? addSideBySide<3, T> : count > 2 ? addSideBySide<2, T> : addSideBySide<1, T>;
            for (int i = 0; i < count; ++i) add(i, begin(i), from);
            addAll(a + from, partner(0, from), to - from, count, sums);
            for (int i = 0; i < count; ++i) add(i, to, end(i)), store(y + i, T(sums[i]));
            return;
        }
    for (int i = 0; i < count; ++i)
        store(y + i, preciseSum(a + begin(i), partner(i, begin(i)), size_t(end(i) - begin(i)), minusFirst));
}

inline Zel64s exactSum(const Zel16s* a, const Zel16s* b, size_t n)
{
    Zel64s sum;
    zelsDotProd_16s64s(a, b, int(n), &sum);
    return sum;
}

template <class T>
void multiplyBy(Part<T> factor, T* y, size_t n)
{
    map(
        realParts(y), n * parts<T>, [=](auto x) { return x * factor; }, realParts(y));
}

// Divides y[i] by the number of its terms, firstCount + i * step.
template <class T>
void divideByCounts(int firstCount, int step, T* y, int n)
{
    for (int i = 0; i < n; ++i)
        for (int part = 0; part < parts<T>; ++part) {
            Part<T>* p = realParts(y + i) + part;
            store(p, load(p) / Part<T>(firstCount + i * step));
        }
}

} // namespace zel::corr
