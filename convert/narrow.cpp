// Integers to narrower ones, with a scale factor.
#include "zelsp.h"

#include "convert/loops.h"

namespace zel {
namespace {

// All bits set where the highest one is.
inline Int4 signs(Int4 x) { return x >> 31; }
inline UInt4 signs(UInt4 x) { return UInt4(Int4(x) >> 31); }
inline Zel64s signs(Zel64s x) { return x >> 63; }

// For negative numbers too.
template <class V>
inline V shiftedUp(V x, int s)
{
    return x << s;
}
inline Zel64s shiftedUp(Zel64s x, int s) { return x * (Zel64s(1) << s); }

// Limits x to the range of D. For 8 and 16 bits that is left to the writing of quads.
template <class D, class X>
inline X saturated(X x)
{
    if constexpr (std::is_same_v<D, Zel8s> || std::is_same_v<D, Zel16s>) return x;
    const X low = X{} + Range<D>::min, high = X{} + Range<D>::max;
    x = x < low ? low : x;
    return x > high ? high : x;
}

// x / 2^s, rounded. T is the type of x, alone or in a quad; s is less than its width.
template <class T, class D, ZelRoundMode mode>
struct ShiftDown {
    int s;
    template <class X>
    X operator()(X x) const
    {
        const T half = T(1) << (s - 1), mask = half | (half - 1);
        if constexpr (mode == zelRoundModeZero) return saturated<D>(X((x + (signs(x) & mask)) >> s));
        // One more where the rest exceeds a half, and at the half where the result would be odd or x isn't negative.
        const X whole = x >> s, tie = mode == zelRoundModeNear ? whole & 1 : signs(x) + 1;
        return saturated<D>(X(whole - signs(half - (x & mask) - tie)));
    }
};

// x * 2^s, where s is at most the number of D's digits. What leaves the range is limited to just outside it first.
template <class T, class D>
struct ShiftUp {
    int s;
    template <class X>
    X operator()(X x) const
    {
        const X low = X{} + T(Range<D>::min >> s), high = X{} + T((Range<D>::max >> s) + T(1));
        x = x < low ? low : x;
        x = x > high ? high : x;
        return saturated<D>(shiftedUp(x, s));
    }
};

} // namespace

template <class S, class D>
static ZelStatus scale(const S* src, D* dst, int len, int rndMode, int scaleFactor)
{
    using T = std::conditional_t<sizeof(S) == 2, Zel32s, S>;
    constexpr int most = sizeof(T) * 8 - 1, digits = 32 - __builtin_clz(Range<D>::max);
    const auto run = [=](auto op) {
        if constexpr (std::is_unsigned_v<S>)
            return convert(src, dst, len, [=](Int4 x) { return Int4(op(UInt4(x))); });
        else if constexpr (sizeof(S) < 8)
            return convert(src, dst, len, op);
        else
            return convertPlain(src, dst, len, op);
    };
    if (scaleFactor == 0) return run([](auto x) { return saturated<D>(x); });
    if (scaleFactor < 0) return run(ShiftUp<T, D>{-std::max(scaleFactor, -digits)});
    const int s = std::min(scaleFactor, most);
    switch (rndMode) {
    case zelRoundModeZero:
        return run(ShiftDown<T, D, zelRoundModeZero>{s});
    case zelRoundModeNear:
        return run(ShiftDown<T, D, zelRoundModeNear>{s});
    default:
        return run(ShiftDown<T, D, zelRoundModeHalfAway>{s});
    }
}

ZelStatus zelsConvert_16s8s_Sfs(const Zel16s* pSrc, Zel8s* pDst, int len, int rndMode, int scaleFactor)
{
    return scale(pSrc, pDst, len, rndMode, scaleFactor);
}
ZelStatus zelsConvert_64s32s_Sfs(const Zel64s* pSrc, Zel32s* pDst, int len, int rndMode, int scaleFactor)
{
    return scale(pSrc, pDst, len, rndMode, scaleFactor);
}
ZelStatus zelsConvert_32s16s_Sfs(const Zel32s* pSrc, Zel16s* pDst, int len, int scaleFactor)
{
    return scale(pSrc, pDst, len, zelRoundModeNear, scaleFactor);
}
ZelStatus zelsConvert_32s24s_Sfs(const Zel32s* pSrc, Zel24s* pDst, int len, int scaleFactor)
{
    return scale(pSrc, pDst, len, zelRoundModeNear, scaleFactor);
}
ZelStatus zelsConvert_32u24u_Sfs(const Zel32u* pSrc, Zel24u* pDst, int len, int scaleFactor)
{
    return scale(pSrc, pDst, len, zelRoundModeNear, scaleFactor);
}
ZelStatus zelsConvert_32s16s(const Zel32s* pSrc, Zel16s* pDst, int len)
{
    return scale(pSrc, pDst, len, zelRoundModeNear, 0);
}

} // namespace zel
