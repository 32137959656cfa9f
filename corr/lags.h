// What cross-correlation and autocorrelation share: single lags summed with more precision, and the normalisations.
#pragma once

#include "corr/routes.h"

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
