// Half-precision numbers, by their bits, as floats.
#pragma once

#include "convert/loops.h"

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

} // namespace zel
