// Floating-point numbers to integers: toward zero, with halves away from zero, and as the thread is set to. Quads
// have cutToInts and toInts in simd/quads.h; integers that are scaled down are rounded in simd/scale.h.
#pragma once

#include <math.h>

#include "simd/lanes.h"
#include "simd/quads.h"

namespace zel {

// x moved half a unit away from zero, so that cutting it rounds it with halves away. The sum is itself rounded: to
// nearest, it makes the last number below 1/2 come out as 1.
inline float plusHalf(float x) { return x + copysignf(0.5f, x); }
inline double plusHalf(double x) { return x + copysign(0.5, x); }
inline Float4 plusHalf(Float4 x) { return x + flipSign(splat(0.5f), Bits<float>(x) & INT32_MIN); }
inline Double2 plusHalf(Double2 x) { return x + flipSign(splat(0.5), Bits<double>(x) & INT64_MIN); }
inline Double4 plusHalf(Double4 x) { return {plusHalf(x.low), plusHalf(x.high)}; }

// x within the range of the integer type T. A NaN counts as the lowest number: a caller with another rule for it asks
// first.
template <class T, class R>
inline R saturated(R x)
{
    static_assert(sizeof(T) < sizeof(R), "the limits must be exact");
    constexpr R lowest = std::numeric_limits<T>::min(), highest = std::numeric_limits<T>::max();
    x = x > lowest ? x : lowest;
    return x < highest ? x : highest;
}

// x as a T. An integer is saturated, and cut toward zero...
template <class T, class R>
inline T truncated(R x)
{
    if constexpr (std::is_integral_v<T>) x = saturated<T>(x);
    return T(x);
}

// ...or rounded to the nearest one, halves away from zero...
template <class T, class R>
inline T roundedAway(R x)
{
    return truncated<T>(std::is_integral_v<T> ? plusHalf(x) : x);
}

// ...or rounded in the thread's mode.
template <class T>
inline T roundedAsSet(double x)
{
    if constexpr (std::is_integral_v<T>) return T(_mm_cvtsd_si32(splat(saturated<T>(x))));
    return T(x);
}

} // namespace zel
