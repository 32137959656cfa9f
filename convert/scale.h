// The scale factor of floating-point numbers that are about to become integers.
#pragma once

#include <algorithm>
#include <limits>

#include "simd/access.h"

namespace zel {

// x * 2^-scaleFactor, exact for every factor as far as an integer can show it: two steps by normal numbers.
template <class T>
struct Scale {
    Vec<T> first, second;

    explicit Scale(int scaleFactor)
    {
        using Limits = std::numeric_limits<T>;
        // Beyond these even the smallest number is too large, or the largest one gives 0.
        const int factor =
            std::clamp(scaleFactor, Limits::min_exponent - Limits::digits - 64, Limits::max_exponent + 2);
        first = Vec<T>{} + T(powerOfTwo(-(factor / 2))), second = Vec<T>{} + T(powerOfTwo(-(factor - factor / 2)));
    }
    Vec<T> operator()(Vec<T> x) const { return x * first * second; }
};

} // namespace zel
