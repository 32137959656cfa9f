// Transforms of up to 8 points in fixed point, and the scaling of 16-bit results.
#pragma once

#include <algorithm>
#include <limits>

#include "fft/engine.h"
#include "frame/map.h"

namespace zel {

// x / 2^shift, halves rounded up, saturated to 16 bits. A negative shift multiplies.
template <class I>
inline Zel16s fftNarrow(I x, Zel64s shift)
{
    constexpr I low = -32768, high = 32767;
    if (shift > 0) {
        constexpr Zel64s all = std::numeric_limits<I>::digits; // leaves 0 or -1
        x = (x >> std::min(shift, all)) + ((x >> std::min(shift - 1, all)) & 1);
    } else {
        x = std::clamp(x, low, high) * (I(1) << std::min<Zel64s>(-shift, 16));
    }
    return Zel16s(std::clamp(x, low, high));
}

// Also behind the 16-bit transforms of other lengths.
inline void fftNarrowScaled_32s16s_Sfs(const Zel32s* src, Zel16s* dst, int len, Zel64s shift)
{
    const auto narrow = [=](Zel32s x) { return fftNarrow(x, shift); };
    map(dst, size_t(len), narrow, src);
}

// Interleaved complex data; a record of one point or of the fixed-point form.
void fftFixedComplex(const FftIntRecord& rec, FftDirection dir, const Zel16s* src, Zel16s* dst, int scaleFactor);
// A real signal and its spectrum in Perm order.
void fftFixedReal(const FftIntRecord& rec, FftDirection dir, const Zel16s* src, Zel16s* dst, int scaleFactor);

} // namespace zel
