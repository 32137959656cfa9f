// The loops for blocks. They keep the filter's memory in registers, and never look ahead: the weights for that are so
// large in a narrow filter that their rounding would ruin it.
#include "iir/kernels.h"

#include <algorithm>
#include <iterator>

#include "simd/slide.h"

namespace zel::iir {
namespace {

// The feedback of a filter of arbitrary order. pending[k] collects the output k samples ahead: it starts as a numerator
// sum, and each output before it takes its share off. So only a product and a difference lie between two outputs.
template <class T>
inline void feedBack(int order, const Number<T>* a, Number<T>* pending, const T* sums, T* dst, int n)
{
    for (int i = 0; i < n; ++i) {
        const Number<T> y = pending[0];
        put(dst + i, y);
        for (int k = 1; k < order; ++k) pending[k - 1] = pending[k] - a[k - 1] * y;
        pending[order - 1] = get(sums + i) - a[order - 1] * y;
    }
}

template <int order, class T>
void feedBackInRegisters(const T* taps, T* delay, const T* sums, T* dst, int n)
{
    Number<T> a[order], pending[order];
    for (int k = 0; k < order; ++k) a[k] = get(taps + k), pending[k] = get(delay + k);
    feedBack(order, a, pending, sums, dst, n);
    for (int k = 0; k < order; ++k) put(delay + k, pending[k]);
}

template <class T>
void feedBackInMemory(int order, const T* __restrict a, T* __restrict pending, const T* sums, T* dst, int n)
{
    for (int i = 0; i < n; ++i) {
        const Number<T> y = get(pending);
        put(dst + i, y);
        for (int k = 1; k < order; ++k) put(pending + k - 1, get(pending + k) - get(a + k - 1) * y);
        put(pending + order - 1, get(sums + i) - get(a + order - 1) * y);
    }
}

template <int count, class T>
void sectionsInRegisters(const Section<T>* taps, T* delay, const T* src, T* dst, int n)
{
    Section<Number<T>> sections[count];
    Number<T> d[2 * count];
    for (int k = 0; k < count; ++k) sections[k] = getSection(taps[k]);
    for (int k = 0; k < 2 * count; ++k) d[k] = get(delay + k);
    for (int i = 0; i < n; ++i) {
        Number<T> x = get(src + i);
        for (int k = 0; k < count; ++k) x = sectionStep(sections[k], d[2 * k], d[2 * k + 1], x);
        put(dst + i, x);
    }
    for (int k = 0; k < 2 * count; ++k) put(delay + k, d[k]);
}

} // namespace

template <class T>
void filterArbitrary(Record& record, const T* src, T* dst, int n)
{
    const int order = record.order;
    const T *b = record.at<T>(record.taps), *a = b + order + 1;
    T *delay = record.at<T>(record.delay), *sums = record.at<T>(record.sums);

    // What the inputs of this block add to the outputs 0 .. n + order - 1: the first `order` sums join the delay line,
    // and the last ones will stay in it.
    slide(src, b + order, -1, size_t(order) + 1, sums, size_t(n - order));
    for (int k = 0; k < order; ++k) {
        Number<T> first = get(delay + k), last = {};
        for (int j = k; j >= 0; --j) first = first + get(b + j) * get(src + k - j);
        for (int j = order; j > k; --j) last = last + get(b + j) * get(src + n + k - j);
        put(delay + k, first), put(sums + n - order + k, last);
    }

    static constexpr decltype(&feedBackInRegisters<1, T>) loops[] = {
        feedBackInRegisters<1, T>, feedBackInRegisters<2, T>,  feedBackInRegisters<3, T>,  feedBackInRegisters<4, T>,
        feedBackInRegisters<5, T>, feedBackInRegisters<6, T>,  feedBackInRegisters<7, T>,  feedBackInRegisters<8, T>,
        feedBackInRegisters<9, T>, feedBackInRegisters<10, T>, feedBackInRegisters<11, T>, feedBackInRegisters<12, T>};
    if (order <= int(std::size(loops)))
        loops[order - 1](a, delay, sums, dst, n);
    else
        feedBackInMemory(order, a, delay, sums, dst, n);
}

template <class T>
void filterSections(Record& record, const T* src, T* dst, int n)
{
    // The sections of a pass fill each other's waits.
    static constexpr decltype(&sectionsInRegisters<1, T>) loops[] = {
        sectionsInRegisters<1, T>, sectionsInRegisters<2, T>, sectionsInRegisters<3, T>, sectionsInRegisters<4, T>};
    constexpr int most = int(std::size(loops));
    const auto* taps = record.at<Section<T>>(record.taps);
    T* delay = record.at<T>(record.delay);
    for (int k = 0; k < record.numBq; k += most, src = dst)
        loops[std::min(record.numBq - k, most) - 1](taps + k, delay + 2 * k, src, dst, n);
}

template void filterArbitrary(Record&, const Zel32f*, Zel32f*, int);
template void filterArbitrary(Record&, const Zel64f*, Zel64f*, int);
template void filterArbitrary(Record&, const Zel32fc*, Zel32fc*, int);
template void filterArbitrary(Record&, const Zel64fc*, Zel64fc*, int);
template void filterSections(Record&, const Zel32f*, Zel32f*, int);
template void filterSections(Record&, const Zel64f*, Zel64f*, int);
template void filterSections(Record&, const Zel32fc*, Zel32fc*, int);
template void filterSections(Record&, const Zel64fc*, Zel64fc*, int);

} // namespace zel::iir
