// The loops for blocks. They keep the filter's memory in registers, and never look ahead: the weights for that are so
// large in a narrow filter that their rounding would ruin it.
#include "iir/kernels.h"

#include <algorithm>
#include <iterator>

#include "simd/slide.h"

namespace zel::iir {
namespace {

// The feedback of a filter of arbitrary order. An output starts as a numerator sum, and each output before it takes
// its share off, the oldest first. So only a product and a difference lie between two outputs. There are n + order
// sums; the last ones become the delay line.
template <int order, class T>
void feedBackInRegisters(const T* taps, T* sums, T* dst, int n)
{
    Number<T> a[order], pending[order];
    for (int k = 0; k < order; ++k) a[k] = get(taps + k), pending[k] = get(sums + k);
    for (int i = 0; i < n; ++i) {
        const Number<T> y = pending[0];
        put(dst + i, y);
        for (int k = 1; k < order; ++k) pending[k - 1] = pending[k] - a[k - 1] * y;
        pending[order - 1] = get(sums + i + order) - a[order - 1] * y;
    }
    for (int k = 0; k < order; ++k) put(sums + n + k, pending[k]);
}

// The same for higher orders. `group` outputs take their shares off in one pass over the sums, which for floats then
// also finds whole vectors where the last pass left them. n is a multiple of the group.
template <int group, class T>
void feedBackInMemory(int order, const T* __restrict a, T* __restrict sums, T* dst, int n)
{
    static_assert(group - 1 <= zerosAfterTaps);
    for (int i = 0; i < n; i += group) {
        Number<T> y[group];
        for (int j = 0; j < group; ++j) {
            y[j] = get(sums + i + j);
            for (int m = 0; m < j; ++m) y[j] = y[j] - get(a + j - 1 - m) * y[m];
            put(dst + i + j, y[j]);
        }
        ptrdiff_t k = group;
        if constexpr (std::is_same_v<T, Zel32fc>) // two in a vector; the compiler sees to that for real numbers
            for (; k + 1 < order + group; k += 2) {
                Float4 two = loadVec(realParts(sums + i + k));
                for (int m = 0; m < group; ++m)
                    two -= ComplexTimes()(Float4(_mm_movelh_ps(y[m].v, y[m].v)), loadVec(realParts(a + k - 1 - m)));
                storeVec(realParts(sums + i + k), two);
            }
        for (; k < order + group; ++k) {
            Number<T> sum = get(sums + i + k);
            for (int m = 0; m < group; ++m) sum = sum - get(a + k - 1 - m) * y[m];
            put(sums + i + k, sum);
        }
    }
}

// `count` sections, from the section `first` on.
template <int count, class T>
void sectionsInRegisters(Record& record, int first, const T* src, T* dst, int n)
{
    T* delay = record.at<T>(record.delay) + 2 * first;
    Section<Number<T>> sections[count];
    Number<T> d[2 * count];
    for (int k = 0; k < count; ++k) sections[k] = getSection(record.section<T>(first + k));
    for (int k = 0; k < 2 * count; ++k) d[k] = get(delay + k);
    for (int i = 0; i < n; ++i) {
        Number<T> x = get(src + i);
        for (int k = 0; k < count; ++k) x = sectionStep(sections[k], d[2 * k], d[2 * k + 1], x);
        put(dst + i, x);
    }
    for (int k = 0; k < 2 * count; ++k) put(delay + k, d[k]);
}

// The same for four channels.
template <int count>
void channelsInLanes(Record* const* records, int first, const float* const* src, float* const* dst, int n)
{
    Section<Float4> sections[count];
    Float4 d[2 * count];
    const auto delayOf = [=](int c) { return records[c]->at<float>(records[c]->delay) + 2 * first; };
    for (int k = 0; k < count; ++k) {
        const auto tapOf = [=](int c) { return records[c]->at<Section<float>>(records[c]->taps)[first + k]; };
        const Section<float> t[] = {tapOf(0), tapOf(1), tapOf(2), tapOf(3)};
        const auto all = [&](float Section<float>::*tap) { return Float4{t[0].*tap, t[1].*tap, t[2].*tap, t[3].*tap}; };
        using S = Section<float>;
        sections[k] = {all(&S::b0), all(&S::b1), all(&S::b2), all(&S::c1), all(&S::c2)};
    }
    for (int k = 0; k < 2 * count; ++k) d[k] = Float4{delayOf(0)[k], delayOf(1)[k], delayOf(2)[k], delayOf(3)[k]};

    for (int i = 0; i < n; i += 4) {
        Float4 x[4];
        for (int c = 0; c < 4; ++c) x[c] = loadVec(src[c] + i);
        _MM_TRANSPOSE4_PS(x[0], x[1], x[2], x[3]);
        for (Float4& sample : x)
            for (int k = 0; k < count; ++k) sample = sectionStep(sections[k], d[2 * k], d[2 * k + 1], sample);
        _MM_TRANSPOSE4_PS(x[0], x[1], x[2], x[3]);
        for (int c = 0; c < 4; ++c) storeVec(dst[c] + i, x[c]);
    }
    for (int k = 0; k < 2 * count; ++k)
        for (int c = 0; c < 4; ++c) delayOf(c)[k] = d[k][c];
}

} // namespace

template <class T>
void filterArbitrary(Record& record, const T* src, T* dst, int n)
{
    const int order = record.order;
    const T *b = record.at<T>(record.taps), *a = b + order + 1;
    T *delay = record.at<T>(record.delay), *sums = record.at<T>(record.sums);

    // What the inputs of this block add to the outputs 0 .. n + order - 1. The delay line has the share of all before.
    slide(src, b + order, -1, size_t(order) + 1, sums + order, size_t(n - order));
    for (int k = 0; k < order; ++k) {
        Number<T> first = get(delay + k), last = {};
        for (int j = k; j >= 0; --j) first = first + get(b + j) * get(src + k - j);
        for (int j = order; j > k; --j) last = last + get(b + j) * get(src + n + k - j);
        put(sums + k, first), put(sums + n + k, last);
    }

    static constexpr decltype(&feedBackInRegisters<1, T>) loops[] = {
        feedBackInRegisters<1, T>, feedBackInRegisters<2, T>,  feedBackInRegisters<3, T>,  feedBackInRegisters<4, T>,
        feedBackInRegisters<5, T>, feedBackInRegisters<6, T>,  feedBackInRegisters<7, T>,  feedBackInRegisters<8, T>,
        feedBackInRegisters<9, T>, feedBackInRegisters<10, T>, feedBackInRegisters<11, T>, feedBackInRegisters<12, T>};
    if (order <= int(std::size(loops))) {
        loops[order - 1](a, sums, dst, n);
    } else {
        const int grouped = n & ~3;
        feedBackInMemory<4>(order, a, sums, dst, grouped);
        feedBackInMemory<1>(order, a, sums + grouped, dst + grouped, n - grouped);
    }
    std::copy_n(sums + n, order, delay);
}

// The sections of a pass fill each other's waits.
template <class T>
void filterSections(Record& record, const T* src, T* dst, int n)
{
    static constexpr decltype(&sectionsInRegisters<1, T>) loops[] = {
        sectionsInRegisters<1, T>, sectionsInRegisters<2, T>, sectionsInRegisters<3, T>, sectionsInRegisters<4, T>};
    constexpr int most = int(std::size(loops));
    for (int k = 0, count = record.sectionCount(); k < count; k += most, src = dst)
        loops[std::min(count - k, most) - 1](record, k, src, dst, n);
}

void filterInLanes(Record* const* records, const float* const* src, float* const* dst, int n)
{
    const int count = records[0]->numBq;
    for (int k = 0; k < count; k += 2, src = dst)
        (k + 1 < count ? channelsInLanes<2> : channelsInLanes<1>)(records, k, src, dst, n);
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
