// What phases and polar forms have in common.
#pragma once

#include "simd/round.h"
#include "vmath/arctangent.h"

namespace zel {

template <class T>
constexpr T pi = T(3.14159265358979323846);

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

} // namespace zel
