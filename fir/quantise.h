// How the taps that a caller gives become those that a state keeps. Integer filters multiply in 16 bits, so their taps
// are scaled by a power of two, which goes into the taps factor.
#pragma once

#include <math.h>

#include <algorithm>

#include "fir/pairs.h"
#include "simd/round.h"

namespace zel::fir {

// Given is the type of one part of a tap.
template <class Given>
class Quantiser {
public:
    Quantiser(const Given* taps, size_t count, bool multiRate)
    {
        if constexpr (std::is_same_v<Given, Zel32f>) {
            float largest = 0;
            for (size_t i = 0; i < count; ++i) largest = std::max(largest, fabsf(load(taps + i)));
            const int limit = multiRate ? 32 : 33;
            for (; largest > 32767 && exponent < limit; ++exponent) largest /= 2;
            for (; 2 * largest < 32767 && exponent > -limit; --exponent) largest *= 2;
            multiplier = float(powerOfTwo(-exponent));
            // A multi-rate state goes on to treat the rounded taps like 32-bit ones.
            shift = multiRate && largest >= 32766.5f;
        } else {
            int64_t largest = 0;
            for (size_t i = 0; i < count; ++i) largest = std::max(largest, std::abs(int64_t(load(taps + i))));
            while (largest >> shift > (sizeof(Given) == 2 ? 32767 : 32766)) ++shift;
        }
    }

    Zel16s operator()(Given tap) const
    {
        if constexpr (std::is_same_v<Given, Zel32f>) {
            const double x = tap * multiplier;
            return Zel16s(x != x ? 0 : int(std::clamp(plusHalf(x), -32767.0, 32767.0)) >> shift);
        } else {
            return Zel16s(tap >> shift);
        }
    }

    Zel32s factor(int givenFactor) const
    {
        return Zel32s(std::clamp<int64_t>(int64_t(givenFactor) + exponent + shift, INT32_MIN, INT32_MAX));
    }

private:
    int exponent = 0, shift = 0;
    float multiplier = 1;
};

} // namespace zel::fir
