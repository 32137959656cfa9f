// Filtering samples that have the type of the taps: Zel32f, Zel64f, Zel32fc or Zel64fc.
#pragma once

#include "iir/record.h"
#include "simd/complex.h"
#include "simd/quads.h"

namespace zel::iir {

// ---- numbers in registers ----

// A complex number in the first two lanes of a vector. Other lanes are 0.
template <class P>
struct Complex {
    Vec<P> v;

    friend Complex operator+(Complex a, Complex b) { return {a.v + b.v}; }
    friend Complex operator-(Complex a, Complex b) { return {a.v - b.v}; }
    friend Complex operator*(Complex tap, Complex x) { return {ComplexTimes()(x.v, tap.v)}; }
};

template <class T>
using Number = std::conditional_t<parts<T> == 2, Complex<Part<T>>, T>;

template <class T>
inline Number<T> get(const T* p)
{
    if constexpr (parts<T> == 2)
        return {Vec<Part<T>>(loadBytes<sizeof(T)>(p))};
    else
        return load(p);
}
template <class T>
inline void put(T* p, Number<T> x)
{
    if constexpr (parts<T> == 2)
        storeBytes<sizeof(T)>(p, __m128i(x.v));
    else
        store(p, x);
}
template <class T>
inline Section<Number<T>> getSection(const Section<T>& t)
{
    return {get(&t.b0), get(&t.b1), get(&t.b2), get(&t.c1), get(&t.c2)};
}

// ---- one sample ----

// Callers can rely on the bits of a step, and the state types differ in the order of a section's sums.
enum class Sums {
    usual,
    feedbackFirst, // d0 = b1 x + (c1 y + d1)
    delayBetween,  // y = (b0 x.re + d0) + b0 i x.im
};

template <Sums sums = Sums::usual, class V>
inline V sectionStep(const Section<V>& t, V& d0, V& d1, V x)
{
    V y = t.b0 * x + d0;
    if constexpr (sums == Sums::delayBetween) y.v = subAdd(t.b0.v * bothRe(x.v) + d0.v, turned(t.b0.v) * bothIm(x.v));
    d0 = sums == Sums::feedbackFirst ? t.b1 * x + (t.c1 * y + d1) : (t.b1 * x + d1) + t.c1 * y;
    d1 = t.b2 * x + t.c2 * y;
    return y;
}

// The step of section k of a record.
template <class T, Sums sums = Sums::usual>
inline Number<T> sectionStep(Record& record, int k, Number<T> x)
{
    T* delay = record.at<T>(record.delay) + 2 * k;
    Number<T> d0 = get(delay), d1 = get(delay + 1);
    x = sectionStep<sums>(getSection(record.at<Section<T>>(record.taps)[k]), d0, d1, x);
    put(delay, d0), put(delay + 1, d1);
    return x;
}

template <class T, Sums sums = Sums::usual>
inline Number<T> step(Record& record, Number<T> x)
{
    if (const int order = record.order) {
        const T *b = record.at<T>(record.taps), *a = b + order;
        T* d = record.at<T>(record.delay);
        const Number<T> y = get(b) * x + get(d);
        for (int k = 1; k <= order; ++k) put(d + k - 1, (get(b + k) * x - get(a + k) * y) + get(d + k));
        return y;
    }
    for (int k = 0, count = record.numBq; k < count; ++k) x = sectionStep<T, sums>(record, k, x);
    return x;
}

// ---- blocks of up to blockLen samples; dst may be src ----

// Arbitrary order; n is at least the order.
template <class T>
void filterArbitrary(Record& record, const T* src, T* dst, int n);

// Sections, or order 2 as one, with the bits of their usual step.
template <class T>
void filterSections(Record& record, const T* src, T* dst, int n);

// The same for four channels of floats that have as many sections each. n is any multiple of 4.
void filterInLanes(Record* const* records, const float* const* src, float* const* dst, int n);

} // namespace zel::iir
