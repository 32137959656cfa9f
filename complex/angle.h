// What phases and polar forms have in common.
#pragma once

#include <math.h>

#include <algorithm>
#include <limits>

#include "frame/quads.h"
#include "vmath/lift.h"

namespace zel {

template <class T>
constexpr T pi = T(3.14159265358979323846);

// Arc tangents of t from 0 to 1. The first one is off by 2e-9 before it is rounded, the second one by 3e-15.
inline Float4 arcTangent(Float4 t)
{
    const Float4 s = t * t;
    return horner(s, 0.008561189f, 0.28050455f, 1.120234f, 1.f) * t /
           horner(s, 0.04901759f, 0.565031f, 1.4535671f, 1.f);
}
inline Double2 arcTangent(Double2 t)
{
    const Double2 s = t * t;
    const Double2 n = horner(s, 0.00094148351735636306, 0.020223169232592816, 0.10477690485043023, 0.18615749847026156,
                             0.10446061975454465, 8.6230699982890549e-16);
    const Double2 d = horner(s, 0.001063583575029237, 0.030253417424014557, 0.22195595522024278, 0.62792517112745005,
                             0.74650161091797129, 0.31338185926454071);
    return t - n * t / d;
}

// Of (x, y). An infinite part gives a NaN.
template <class V, class T = std::decay_t<decltype(V()[0])>>
inline V angle(V x, V y)
{
    const Bits<T> sign = Bits<T>(splat(T(-0.)));
    const V ax = V(Bits<T>(x) & ~sign), ay = V(Bits<T>(y) & ~sign);
    const Bits<T> steep = ay > ax;
    const V less = steep ? ax : ay;
    V more = steep ? ay : ax;
    more = more == 0 ? splat(T(1)) : more;
    V a = arcTangent(less / more + (more - more));
    a = steep ? pi<T> / 2 - a : a;
    const auto left = [](V x) {
        if constexpr (sizeof(T) == 4) return Bits<T>(x) < 0; // -0 too
        return x < 0;
    };
    a = left(x) ? pi<T> - a : a;
    return V(Bits<T>(a) | (Bits<T>(y) & sign));
}

// To the nearest integer, halves away from zero, limited to the range of D.
template <class D, class T>
inline D halfAway(T x)
{
    using Limits = std::numeric_limits<D>;
    return D(std::clamp(x + copysign(T(0.5), x), T(Limits::min()), T(Limits::max())));
}

} // namespace zel
