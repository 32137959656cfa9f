// Floating point to integer, with a scale factor.
#include "convert/convert.h"
#include "frame/forms.h"

#include "convert/half.h"
#include "simd/round.h"
#include "simd/scale.h"

namespace zel {
namespace {

// What a NaN gives: whatever the conversion makes of it; 0; 0, or the minimum if its sign is set; the maximum.
enum class Nan { any, zero, bySign, maximum };

// All bits set where v is a NaN without a sign or infinite.
inline Int4 positiveNan(Float4 v) { return Int4(v) > 0x7F7FFFFF; }
inline Int4 positiveNan(Double2 v)
{
    return Int4(_mm_shuffle_epi32(__m128i(Int4(v) > 0x7FEFFFFF), _MM_SHUFFLE(3, 3, 1, 1)));
}

// Numbers of type T to integers that fit D once they are written as such.
template <class T, class D, ZelRoundMode mode, Nan nan>
struct ToInteger {
    Scale<T> scale;

    // Halves go away from zero by adding 1/2 and cutting. A float's sum must not be rounded up for that; for
    // a double only 0.5 - 2^-54 would differ, and it gives 1.
    static constexpr Rounding direction = mode == zelRoundModeHalfAway && sizeof(T) == 4 ? roundZero : roundNear;

    Int4 operator()(Int4 half) const { return lanes(fromHalf(half)); }
    Int4 operator()(Float4 x) const { return lanes(x); }
    Int4 operator()(Double4 x) const { return firstTwo(lanes(x.low), lanes(x.high)); }

private:
    Int4 lanes(Vec<T> x) const
    {
        using V = Vec<T>;
        constexpr bool is32s = std::is_same_v<D, Zel32s>;
        constexpr bool saturates = std::is_arithmetic_v<D> && !std::is_same_v<D, Zel16u>;
        const V most = V{} + T(Range<D>::max), least = V{} + T(Range<D>::min);

        V y = scale(x);
        y = nan == Nan::maximum ? smaller(y, most) : smaller(most, y);
        if (nan == Nan::zero) y = V(Int4(y) & Int4(y == y));
        if (nan == Nan::bySign) y = V(Int4(y) & ~positiveNan(y));
        // What is too small gives the minimum of 32 bits, which most types saturate when they are written.
        if (!saturates) y = larger(y, least);

        if (mode == zelRoundModeHalfAway) y = plusHalf(y);
        const Int4 i = mode == zelRoundModeNear ? toInts(y) : cutToInts(y);
        // 2^31 - 1 isn't a float: what reaches 2^31 has become the minimum.
        return is32s && sizeof(T) == 4 ? i ^ (Int4(y) > 0x4EFFFFFF) : i;
    }
};

} // namespace

template <class T, ZelRoundMode mode, Nan nan, class S, class D>
static ZelStatus toInteger(const S* src, D* dst, int len, int scaleFactor)
{
    const ToInteger<T, D, mode, nan> op{Scale<T>(scaleFactor)};
    const UsualScope usual(op.direction);
    return convert(src, dst, len, op);
}

template <Nan nan, class T, class D>
static ZelStatus toIntegerByMode(const T* src, D* dst, int len, int rndMode, int scaleFactor)
{
    constexpr bool any = std::is_same_v<D, Zel16u> || (std::is_same_v<T, Zel32f> && std::is_same_v<D, Zel32s>);
    constexpr Nan away = any ? Nan::any : Nan::maximum;
    switch (rndMode) {
    case zelRoundModeZero:
        return toInteger<T, zelRoundModeZero, nan>(src, dst, len, scaleFactor);
    case zelRoundModeNear:
        return toInteger<T, zelRoundModeNear, nan>(src, dst, len, scaleFactor);
    default:
        return toInteger<T, zelRoundModeHalfAway, away>(src, dst, len, scaleFactor);
    }
}

#define TO_INTEGER(name, S, D, nan)                                                                                    \
    ZelStatus name(const Zel##S* pSrc, Zel##D* pDst, int len, int rndMode, int scaleFactor)                            \
    {                                                                                                                  \
        return toIntegerByMode<nan>(pSrc, pDst, len, rndMode, scaleFactor);                                            \
    }
TO_INTEGER(zelsConvert_32f8s_Sfs, 32f, 8s, Nan::bySign)
TO_INTEGER(zelsConvert_32f8u_Sfs, 32f, 8u, Nan::bySign)
TO_INTEGER(zelsConvert_32f16s_Sfs, 32f, 16s, Nan::bySign)
TO_INTEGER(zelsConvert_32f16u_Sfs, 32f, 16u, Nan::any)
TO_INTEGER(zelsConvert_32f32s_Sfs, 32f, 32s, Nan::bySign)
TO_INTEGER(zelsConvert_64f32s_Sfs, 64f, 32s, Nan::zero)
TO_INTEGER(zelsConvert_64f32s_Sfs_v1, 64f, 32s, Nan::bySign)
TO_INTEGER(wtConvert_32f8s_Sfs, 32f, 8s, Nan::zero)
TO_INTEGER(svcConvert_32f16s_Sfs, 32f, 16s, Nan::zero)
TO_INTEGER(svcConvert_32f32s_Sfs, 32f, 32s, Nan::zero)

ZelStatus zelsConvert_64f16s_Sfs(const Zel64f* pSrc, Zel16s* pDst, int len, int rndMode, int scaleFactor)
{
    return toIntegerByMode<Nan::maximum>(pSrc, pDst, len, rndMode, std::clamp(scaleFactor, -1008, 1022));
}

ZelStatus zelsConvert_32f24s_Sfs(const Zel32f* pSrc, Zel24s* pDst, int len, int scaleFactor)
{
    return toInteger<Zel32f, zelRoundModeNear, Nan::any>(pSrc, pDst, len, scaleFactor);
}
ZelStatus zelsConvert_32f24u_Sfs(const Zel32f* pSrc, Zel24u* pDst, int len, int scaleFactor)
{
    return toInteger<Zel32f, zelRoundModeNear, Nan::any>(pSrc, pDst, len, scaleFactor);
}

ZelStatus zelsConvert_16f16s_Sfs(const Zel16f* pSrc, Zel16s* pDst, int len, int rndMode, int scaleFactor)
{
    if (ZelStatus status = check(len, pSrc, pDst)) return status;
    if (rndMode == zelRoundModeHalfAway) return zelErrRoundMode;
    return rndMode == zelRoundModeNear ? toInteger<Zel32f, zelRoundModeNear, Nan::zero>(pSrc, pDst, len, scaleFactor)
                                       : toInteger<Zel32f, zelRoundModeZero, Nan::zero>(pSrc, pDst, len, scaleFactor);
}

// There is no instruction for several 64-bit integers at once.
template <ZelRoundMode mode>
static ZelStatus to64s(const Zel64f* src, Zel64s* dst, int len, int scaleFactor)
{
    const Scale<Zel64f> scale(scaleFactor);
    const Zel64f first = scale.first[0], second = scale.second[0];
    const UsualScope usual;
    return convertPlain(src, dst, len, [=](Zel64f x) {
        Zel64f y = x * first * second;
        const Zel64f magnitude = __builtin_fabs(y);
        if (magnitude < 0x1p52) { // else it is whole already
            const Zel64f unit = __builtin_copysign(mode == zelRoundModeNear ? 0x1p52 : 0.5, y);
            if (mode != zelRoundModeZero) y += unit;
            if (mode == zelRoundModeNear) y -= unit;
        }
        if (magnitude < 0x1p63) return Zel64s(y);
        const bool negative = __builtin_signbit(x) || (mode == zelRoundModeHalfAway && x != x);
        return negative ? INT64_MIN : INT64_MAX;
    });
}
ZelStatus zelsConvert_64f64s_Sfs(const Zel64f* pSrc, Zel64s* pDst, int len, int rndMode, int scaleFactor)
{
    switch (rndMode) {
    case zelRoundModeNear:
        return to64s<zelRoundModeNear>(pSrc, pDst, len, scaleFactor);
    case zelRoundModeHalfAway:
        return to64s<zelRoundModeHalfAway>(pSrc, pDst, len, scaleFactor);
    default:
        return to64s<zelRoundModeZero>(pSrc, pDst, len, scaleFactor);
    }
}

} // namespace zel
