// The arc tangent on vectors, behind that of numbers and the phase of complex ones.
#pragma once

#include "simd/lanes.h"

namespace zel {

// The arc tangents of numbers from 0 to 1, off by 2e-9 before they are rounded, or by 3e-15.
inline Vec<float> arcTangent(Vec<float> x)
{
    const Vec<float> s = x * x;
    return x * horner(s, 0.008561189f, 0.28050455f, 1.120234f, 1.f) /
           horner(s, 0.04901759f, 0.565031f, 1.4535671f, 1.f);
}
inline Vec<double> arcTangent(Vec<double> x)
{
    const Vec<double> s = x * x;
    return x - horner(s, 0.0009414835173563631, 0.020223169232592816, 0.10477690485043023, 0.18615749847026156,
                      0.10446061975454465, 8.623069998289055e-16) /
                   horner(s, 0.001063583575029237, 0.030253417424014557, 0.22195595522024278, 0.62792517112745,
                          0.7465016109179713, 0.3133818592645407) *
                   x;
}

} // namespace zel
