// Measures the library beside what a user would do without it. Both run in turn, in one run, so that only their
// ratio counts.
#pragma once

#include <complex>
#include <cstddef>
#include <functional>
#include <limits>
#include <type_traits>
#include <vector>

#include "zelsp.h"

namespace zb {

// Runs both in turn for a while and prints the time of each and how many times faster `ours` is.
void compare(const char* name, size_t n, const std::function<void()>& ours, const std::function<void()>& plain);

// Whether the command line asks for this name: for those that take long to prepare.
bool isWanted(const char* name);

// A family's benchmarks register themselves: static zb::Suite suite("arith", [] { ... });
struct Suite {
    Suite(const char* name, void (*run)());
};

// Lengths that fit the first cache, the second one, and none.
constexpr int lengths[] = {64, 4096, 4000000};

template <class C>
decltype(C::re) realPartOf(C);
template <class T>
T realPartOf(std::complex<T>);

// n elements whose parts lie between lo and hi.
template <class T>
std::vector<T> ramp(size_t n, double lo, double hi)
{
    std::vector<T> v(n);
    if constexpr (std::is_arithmetic_v<T>) {
        for (size_t i = 0; i < n; ++i) v[i] = T(lo + (hi - lo) * double(i * 7919 % 10007) / 10007);
    } else {
        using Part = decltype(realPartOf(T()));
        const auto re = ramp<Part>(n, lo, hi), im = ramp<Part>(n, hi, lo);
        for (size_t i = 0; i < n; ++i) v[i] = {re[i], im[n - 1 - i]};
    }
    return v;
}

// ours(sources..., dst, n) beside a loop over dst[i] = plain(sources[i]...).
template <class D, class Ours, class Plain, class... S>
void compareElements(const char* name, int n, Ours ours, Plain plain, const S*... sources)
{
    std::vector<D> results(static_cast<size_t>(n));
    D* dst = results.data();
    compare(
        name, size_t(n), [=] { ours(sources..., dst, n); },
        [=] {
            for (int i = 0; i < n; ++i) dst[i] = plain(sources[i]...);
        });
}

// What a user would write for integer results: exact in 64 bits, then scaled, rounded and limited.
template <class T>
T limited(int64_t x)
{
    const int64_t lo = std::numeric_limits<T>::min(), hi = std::numeric_limits<T>::max();
    return T(x < lo ? lo : x > hi ? hi : x);
}
template <class T>
T scaled(int64_t x, int sf)
{
    return limited<T>((x + (int64_t(1) << (sf - 1)) - 1 + ((x >> sf) & 1)) >> sf);
}

} // namespace zb
