// The loops of the conversions.
#pragma once

#include <algorithm>
#include <limits>

#include "frame/forms.h"
#include "simd/fpenv.h"
#include "simd/quads.h"

namespace zel {

template <class T>
struct Range {
    static constexpr T min = std::numeric_limits<T>::min(), max = std::numeric_limits<T>::max();
};
template <>
struct Range<Zel24s> {
    static constexpr Zel32s min = -0x800000, max = 0x7FFFFF;
};
template <>
struct Range<Zel24u> {
    static constexpr Zel32s min = 0, max = 0xFFFFFF;
};

// mapQuads() handles floats by their bits.
template <class Quad>
inline Quad bits(Quad x)
{
    return x;
}
inline Int4 bits(Float4 x) { return Int4(x); }

// dst[i] = op(src[i]), where op takes a quad of S and gives a quad of D.
template <class S, class D, class Op>
ZelStatus convert(const S* src, D* dst, int len, const Op& op)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    const auto onBits = [&op](auto x) {
        if constexpr (std::is_same_v<S, Zel32f>)
            return bits(op(Float4(x)));
        else
            return bits(op(x));
    };
    mapQuads(dst, size_t(len), onBits, src);
    return zelOk;
}

// The same with an op on single elements that the compiler vectorises well, or not at all.
template <class S, class D, class Op>
ZelStatus convertPlain(const S* src, D* dst, int len, const Op& op)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    map(dst, size_t(len), op, src);
    return zelOk;
}

} // namespace zel
