// Measures the library beside what a user would do without it. Both run in turn, in one run, so that only their
// ratio counts.
#pragma once

#include <cstddef>
#include <functional>
#include <limits>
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

// n elements between lo and hi.
template <class T>
std::vector<T> ramp(size_t n, double lo, double hi)
{
    std::vector<T> v(n);
    for (size_t i = 0; i < n; ++i) v[i] = T(lo + (hi - lo) * double(i * 7919 % 10007) / 10007);
    return v;
}

} // namespace zb
