// Half-precision numbers and floats, by their bits.
#pragma once

#include "convert/quads.h"

namespace zel {

// Exact, and without subnormal floats on the way: those are slow, and the caller may have them taken for 0.
inline Float4 fromHalf(Int4 h)
{
    const Int4 magnitude = (h & 0x7FFF) << 13, sign = (h & 0x8000) << 16;
    const Int4 subnormal = magnitude < (1 << 23), special = magnitude >= (31 << 23);
    // The exponent's bias grows by 112, for infinities and NaNs by as much again. Subnormal numbers are read as
    // 2^-14 * (1 + m), and 2^-14 is taken off.
    const Int4 biased = magnitude + (112 << 23) + (special & (112 << 23)) + (subnormal & (1 << 23));
    const Float4 value = Float4(biased) - Float4(subnormal & Int4(Float4{} + 0x1p-14f));
    return Float4((Int4(value) & 0x7FFFFFFF) | sign);
}

// Rounds to the nearest or toward zero, which the caller also sets as the direction of rounding.
template <ZelRoundMode mode>
inline Int4 toHalf(Float4 x)
{
    constexpr int least = 113 << 23; // the bits of 2^-14, below which halves are subnormal
    const Int4 magnitude = Int4(x) & 0x7FFFFFFF, sign = (Int4(x) >> 16) & 0x8000;
    const Int4 nan = magnitude > 0x7F800000, finite = magnitude < 0x7F800000;
    // Up to 2^16, but only infinity gives that itself: cutting makes the largest half of what is finite.
    const Float4 limited = _mm_min_ps(Float4(0x47800000 + finite), Float4(magnitude));
    // Adding 2^-14 to smaller numbers leaves their bits in place, first rounded to 2^-37.
    const Int4 small = Int4(limited) < least;
    Int4 bits = Int4(limited + Float4(small & least)) - (112 << 23) - (small & (1 << 23));
    if (mode == zelRoundModeNear) bits += 0xFFF + ((bits >> 13) & 1);
    const Int4 quiet = nan & (mode == zelRoundModeNear ? 0x7FFF : 0x7C00);
    return (((bits >> 13) | quiet) & 0x7FFF) | sign;
}

} // namespace zel
