// How the generators and the windows turn numbers into elements.
#pragma once

#include <math.h>

#include "frame/forms.h"
#include "simd/round.h"

namespace zel::gen {

constexpr double pi = 3.141592653589793, twoPi = 2 * pi;

// What an integer with 15 fraction bits stands for.
constexpr double fromQ15(Zel32s x) { return x * 0x1p-15; }

// The precision of the parameters that go with elements of type T, and four numbers of a precision.
template <class T>
using Precision = std::conditional_t<std::is_same_v<Part<T>, Zel64f>, double, float>;
template <class R>
using Four = std::conditional_t<std::is_same_v<R, float>, Float4, Double4>;

// One by one: a vector that is loaded from numbers just stored waits for them.
inline Float4 four(const float* x) { return Float4{x[0], x[1], x[2], x[3]}; }
inline Double4 four(const double* x) { return {Double2{x[0], x[1]}, Double2{x[2], x[3]}}; }

// Writes two elements, as truncated() makes them.
inline void storeTwo(Zel64f* p, Double2 x) { storeVec(p, x); }
inline void storeTwo(Zel32f* p, Double2 x) { storeBytes<8>(p, __m128i(_mm_cvtpd_ps(x))); }
inline void storeTwo(Zel16s* p, Double2 x)
{
    const Int4 cut = cutToInts(x); // all waves stay far inside 32 bits
    storeBytes<4>(p, pack<Zel16s>(cut, cut));
}

// Writes four elements, as roundedAsSet() makes them.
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
