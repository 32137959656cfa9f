// Transforms of a small prime length n by their defining sums.
//
// The points k and n - k enter only as their sum, times a cosine, and their difference, times a sine; and the results m
// and n - m share both sums. The angle of a term is k * m mod n. With a generator g, k = g^t and m = g^j, that is
// g^(t + j): so where the lanes of a vector hold the results in the order of j, their factors are neighbours in a table
// in the order of the powers of g. The terms are still added in the order of k, which the last bits depend on.
#include <algorithm>

#include "dft/layouts.h"
#include "dft/paths.h"

namespace zel::dft {
namespace {

// What is multiplied by a cosine and what by a sine, or the sums of those products. Parts: 2 for complex values.
template <class T, int Parts>
struct Terms {
    Vec<T> cosines[Parts], sines[Parts];
};
constexpr size_t maxTerms = sizeof(GeneratorOrder::power);

// Calls put(frequencies, sums) for each vector of results. terms[k - 1] holds the same numbers in all lanes; the sums
// of the cosines begin with those of `centre`.
template <bool OddAndEven, class T, int Parts, class Put>
ZEL_INLINE void sumUp(const DftRecord<T>& record, size_t n, const Terms<T, Parts>* terms, Terms<T, Parts> centre,
                      Put put)
{
    constexpr int vectors = 4 / lanes<T>; // four results a step
    using Sums = Terms<T, Parts>[vectors];
    const size_t half = n / 2;
    const T *cosines = areaAt<T>(&record, record.directTable), *sines = cosines + n - 1;
    for (size_t next = 0; next < half; next += 4) {
        const size_t j = std::min(next, half - 4); // the last step may repeat results
        const auto forAll = [](auto f) { unroll<vectors * Parts>([&](int i) { f(i / Parts, i % Parts); }); };
        const auto add = [&](Sums& sums, size_t k) {
            const size_t at = record.order.exponent[k] + j;
            forAll([&](int v, int part) {
                sums[v].cosines[part] += loadVec(cosines + at + v * lanes<T>) * terms[k - 1].cosines[part];
                sums[v].sines[part] += loadVec(sines + at + v * lanes<T>) * terms[k - 1].sines[part];
            });
        };
        Sums sums;
        unroll<vectors>([&](int v) { sums[v] = centre; });
        size_t k = 1;
        if constexpr (OddAndEven) {
            Sums even = {};
            for (; k < half; k += 2) add(sums, k), add(even, k + 1);
            forAll([&](int v, int part) {
                sums[v].cosines[part] += even[v].cosines[part];
                sums[v].sines[part] += even[v].sines[part];
            });
        }
        for (; k <= half; ++k) add(sums, k);
        unroll<vectors>([&](int v) { put(record.order.power + j + v * lanes<T>, sums[v]); });
    }
}

// The one of k and n - k that is a power of g below the n/2-th. Taking it first gives the difference the sign that the
// table needs.
template <class T>
size_t leading(const DftRecord<T>& record, size_t k)
{
    return record.order.power[record.order.exponent[k]];
}

template <class T, class Src, class Dst>
__attribute__((noinline, flatten)) void complexSums(const DftRecord<T>& record, size_t n, Src src, Dst dst)
{
    Terms<T, 2> terms[maxTerms];
    const auto inAllLanes = [](Vec<T> c, Vec<T> s) {
        return Terms<T, 2>{{splat(c[0]), splat(c[1])}, {splat(s[0]), splat(s[1])}};
    };
    const Vec<T> centre = src.load(one);
    Vec<T> total = centre;
    for (size_t k = 1; k <= n / 2; ++k) {
        const size_t i = leading(record, k);
        const Vec<T> a = src.at(i).load(one), b = src.at(n - i).load(one);
        terms[k - 1] = inAllLanes(a + b, a - b);
        total += a + b;
    }
    dst.store(one, total);
    sumUp<sizeof(T) == 4>(record, n, terms, inAllLanes(centre, Vec<T>{}), [&](const Zel8u* m, const Terms<T, 2>& sums) {
        const auto scatter = [&](auto place, Vec<T> re, Vec<T> im) {
            const Vec<T> pairs[] = {firstPairs(re, im), lastPairs(re, im)};
            unroll<2>([&](size_t i) {
                dst.at(place(m[i * width<T>])).store(one, pairs[i]);
                if constexpr (width<T> == 2) dst.at(place(m[2 * i + 1])).store(one, second(pairs[i]));
            });
        };
        scatter([](size_t k) { return k; }, sums.cosines[0] - sums.sines[1], sums.cosines[1] + sums.sines[0]);
        scatter([=](size_t k) { return n - k; }, sums.cosines[0] + sums.sines[1], sums.cosines[1] - sums.sines[0]);
    });
}

} // namespace

template <class T, class... P>
void direct(const DftRecord<T>& record, size_t n, FftDirection dir, P*... arrays)
{
    asForward<T>(dir, arrays..., [&](auto src, auto dst) { complexSums(record, n, src, dst); });
}

template <bool OddAndEven, class T>
__attribute__((flatten)) void directReal(const DftRecord<T>& record, FftDirection dir, const T* src, T* dst)
{
    const size_t n = size_t(record.len);
    Terms<T, 1> terms[maxTerms];
    const T centre = load(src);
    T total = centre;
    for (size_t k = 1; k <= n / 2; ++k) {
        const size_t i = leading(record, k);
        T even, odd;
        if (dir == fftForward) {
            even = load(src + i) + load(src + n - i);
            odd = load(src + i) - load(src + n - i);
        } else {
            even = load(src + 2 * k - 1) * 2;
            odd = load(src + 2 * k) * T(i == k ? 2 : -2);
        }
        terms[k - 1] = {{splat(even)}, {splat(odd)}};
        total += even;
    }
    store(dst, total);
    sumUp<OddAndEven>(record, n, terms, {{splat(centre)}, {}}, [&](const Zel8u* m, const Terms<T, 1>& sums) {
        const Vec<T> c = sums.cosines[0], s = sums.sines[0];
        if (dir == fftForward)
            unroll<lanes<T>>([&](int i) {
                const bool lower = m[i] <= n / 2;
                T* to = dst + 2 * (lower ? m[i] : n - m[i]);
                store(to - 1, T(c[i]));
                store(to, T(lower ? s[i] : 0 - s[i]));
            });
        else
            unroll<lanes<T>>([&](int i) {
                store(dst + m[i], T((c + s)[i]));
                store(dst + n - m[i], T((c - s)[i]));
            });
    });
}

template void direct(const DftRecord<Zel32f>&, size_t, FftDirection, const Zel32f*, Zel32f*);
template void direct(const DftRecord<Zel64f>&, size_t, FftDirection, const Zel64f*, Zel64f*);
template void direct(const DftRecord<Zel32f>&, size_t, FftDirection, const Zel32f*, const Zel32f*, Zel32f*, Zel32f*);
template void direct(const DftRecord<Zel64f>&, size_t, FftDirection, const Zel64f*, const Zel64f*, Zel64f*, Zel64f*);
template void directReal<true>(const DftRecord<Zel32f>&, FftDirection, const Zel32f*, Zel32f*);
template void directReal<true>(const DftRecord<Zel64f>&, FftDirection, const Zel64f*, Zel64f*);
template void directReal<false>(const DftRecord<Zel64f>&, FftDirection, const Zel64f*, Zel64f*);

} // namespace zel::dft
