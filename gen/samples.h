// How the generators and the windows turn numbers into elements.
#pragma once

#include <math.h>

#include "frame/forms.h"
#include "simd/lanes.h"

namespace zel::gen {

constexpr double pi = 3.141592653589793, twoPi = 2 * pi;

// What an integer with 15 fraction bits stands for.
constexpr double fromQ15(Zel32s x) { return x * 0x1p-15; }

// The precision of the parameters that go with elements of type T, and four numbers of a precision.
template <class T>
using Precision = std::conditional_t<std::is_same_v<Part<T>, Zel64f>, double, float>;
template <class R>
using Four = std::conditional_t<std::is_same_v<R, float>, Float4, Double4>;

template <class R>
inline Four<R> four(const R* x)
{
    return loadAs<Four<R>>(x);
}

// x within the range of the integer type T. No number counts as the lowest one.
template <class T, class R>
inline R saturated(R x)
{
    static_assert(sizeof(T) < sizeof(R), "the limits must be exact");
    constexpr R lowest = std::numeric_limits<T>::min(), highest = std::numeric_limits<T>::max();
    x = x > lowest ? x : lowest;
    return x < highest ? x : highest;
}

// x as an element. An integer is saturated, and cut toward zero...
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
    if constexpr (std::is_integral_v<T>) x += R(copysign(0.5, x));
    return truncated<T>(x);
}

// ...or rounded as the processor is set to.
template <class T>
inline T rounded(double x)
{
    if constexpr (std::is_integral_v<T>) return T(_mm_cvtsd_si32(splat(saturated<T>(x))));
    return T(x);
}

// Writes two elements, as truncated() makes them.
inline void storeTwo(Zel64f* p, Double2 x) { storeVec(p, x); }
inline void storeTwo(Zel32f* p, Double2 x) { storeBytes<8>(p, __m128i(_mm_cvtpd_ps(x))); }
inline void storeTwo(Zel16s* p, Double2 x)
{
    const Int4 cut = cutToInts(x); // all waves stay far inside 32 bits
    storeBytes<4>(p, pack<Zel16s>(cut, cut));
}

// Writes four elements, as rounded() makes them.
template <class T>
inline void storeFour(T* p, Float4 x)
{
    if constexpr (std::is_integral_v<T>)
        storeQuad(p, toInts(limited<T>(x)));
    else
        storeVec(p, x);
}
template <class T>
inline void storeFour(T* p, Double4 x)
{
    if constexpr (std::is_integral_v<T>)
        storeQuad(p, toInts(limited<T>(x)));
    else if constexpr (std::is_same_v<T, Zel32f>)
        storeVec(p, toFloats(x));
    else
        storeQuad(p, x);
}

} // namespace zel::gen
