// Scaled integer results: the exact result times 2^-scaleFactor, rounded to the nearest integer, halves to
// the even one, then limited to the range of the type.
#pragma once

#include <algorithm>
#include <limits>

#include "frame/fpenv.h"
#include "frame/memory.h"
#include "frame/quads.h"

namespace zel {

// The product of numbers of 16 bits with a sign, or of 15 bits without.
inline Int4 product(Int4 a, Int4 b) { return Int4(_mm_madd_epi16(__m128i(a), __m128i(b & 0xFFFF))); }
inline Double4 product(Double4 a, Double4 b) { return a * b; }

// x * factor, limited to the range of D, as integers.
template <class D>
inline Int4 multiplied(Int4 x, float factor)
{
    // What isn't exact as a float is out of range anyway.
    const Float4 lo = Float4{} + float(std::numeric_limits<D>::min()),
                 hi = Float4{} + float(std::numeric_limits<D>::max());
    const Float4 y = _mm_cvtepi32_ps(__m128i(x)) * factor;
    return Int4(_mm_cvttps_epi32(_mm_min_ps(_mm_max_ps(y, lo), hi)));
}
template <class D>
inline Int4 multiplied(Double4 x, double factor)
{
    const auto half = [=](Double2 x) {
        const Double2 lo = Double2{} + std::numeric_limits<D>::min(),
                      hi = Double2{} + std::numeric_limits<D>::max();
        return _mm_cvtpd_epi32(_mm_min_pd(_mm_max_pd(x * factor, lo), hi));
    };
    return Int4(_mm_unpacklo_epi64(half(x.low), half(x.high)));
}

// dst[i] = op(src[i]...) * 2^-scaleFactor, rounded and limited. op is a generic function object that takes
// and gives quads of W: int, for 8- and 16-bit results that lie within 2^30 before they are scaled; or
// double.
template <class W, class D, class Op, class... S>
inline void mapScaled(D* dst, size_t n, int scaleFactor, Op op, S... src)
{
    const int s = std::clamp(scaleFactor, -64, 64);
    const double factor = powerOfTwo(-s);
    const auto run = [=](auto quadOp) { mapQuads(dst, n, quadOp, src...); };
    if constexpr (std::is_same_v<W, double>) {
        const MxcsrScope usual(roundNear | mxcsrMasks, UINT32_MAX);
        run([=](auto... x) { return multiplied<D>(op(toDoubles(x)...), factor); });
    } else {
        static_assert(std::is_same_v<W, int> && sizeof(D) <= 2);
        if (s == 0)
            run(op);
        else if (s < 0)
            run([=](auto... x) { return multiplied<D>(op(x...), float(factor)); });
        else if (s <= 30)
            run([=, below = (1 << (s - 1)) - 1](auto... x) {
                const Int4 y = op(x...);
                return (y + below + ((y >> s) & 1)) >> s;
            });
        else
            zeroBytes(dst, n * sizeof(D)); // all are below one half
    }
}

} // namespace zel
