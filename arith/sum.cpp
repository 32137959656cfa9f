// Sums, differences and absolute values.
#include "zelsp.h"

#include "arith/forms.h"
#include "frame/memory.h"

namespace zel {

static constexpr auto plus = [](auto a, auto b) { return a + b; };
static constexpr auto minus = [](auto a, auto b) { return b - a; }; // pSrc1 is taken from pSrc2, val from pSrc
static constexpr auto minusReversed = [](auto val, auto x) { return val - x; };

// Without a real constant every bit stays, in a zero's sign and in a signalling NaN too.
template <class Op, class T>
static std::enable_if_t<std::is_floating_point_v<T> && !std::is_same_v<const Op, decltype(minusReversed)>, ZelStatus>
apply(Op op, Constant<T> val, const T* src, T* dst, int len)
{
    if (val.even != 0)
        map(dst, size_t(len), op, val, src);
    else if (src != dst)
        copyBytes(src, dst, size_t(len) * sizeof(T));
    return zelOk;
}

// Sums and differences of complex vectors are those of real ones of twice the length, which is an int as well. The
// length comes first here.
#define COMPLEX(name, type, real)                                                                                      \
    ZelStatus zels##name##_##type(const Zel##type* pSrc1, const Zel##type* pSrc2, Zel##type* pDst, int len)            \
    {                                                                                                                  \
        if (len < 1) return zelErrSize;                                                                                \
        return zels##name##_##real(realParts(pSrc1), realParts(pSrc2), realParts(pDst), int(2u * unsigned(len)));      \
    }                                                                                                                  \
    ZelStatus zels##name##_##type##_I(const Zel##type* pSrc, Zel##type* pSrcDst, int len)                              \
    {                                                                                                                  \
        return zels##name##_##type(pSrc, pSrcDst, pSrcDst, len);                                                       \
    }
#define COMPLEX_SCALED(name, type, real)                                                                               \
    ZelStatus zels##name##_##type##_Sfs(const Zel##type* pSrc1, const Zel##type* pSrc2, Zel##type* pDst, int len,      \
                                        int scaleFactor)                                                               \
    {                                                                                                                  \
        if (len < 1) return zelErrSize;                                                                                \
        return zels##name##_##real##_Sfs(realParts(pSrc1), realParts(pSrc2), realParts(pDst), int(2u * unsigned(len)), \
                                         scaleFactor);                                                                 \
    }                                                                                                                  \
    ZelStatus zels##name##_##type##_ISfs(const Zel##type* pSrc, Zel##type* pSrcDst, int len, int scaleFactor)          \
    {                                                                                                                  \
        return zels##name##_##type##_Sfs(pSrc, pSrcDst, pSrcDst, len, scaleFactor);                                    \
    }

// The parts of a vector of 32-bit complex zeros are counted in an int.
template <class Op>
static ZelStatus applyScaled(Op op, Constant<Zel32sc> val, const Zel32sc* src, Zel32sc* dst, int len, int scaleFactor)
{
    if (scaleFactor > 32 && len >= 1 << 30) return zelErrSize;
    mapScaled<double>(realParts(dst), size_t(len) * 2, scaleFactor, op, realParts(val), realParts(src));
    return zelOk;
}

// clang-format off
#define FOR_VECTORS(name, op)            \
    VECTORS(name, 32f, op)               \
    VECTORS(name, 64f, op)               \
    COMPLEX(name, 32fc, 32f)             \
    COMPLEX(name, 64fc, 64f)             \
    VECTORS_SCALED(name, 8u, op)         \
    VECTORS_SCALED(name, 16s, op)        \
    VECTORS_SCALED(name, 16u, op)        \
    VECTORS_SCALED(name, 32s, op)        \
    COMPLEX_SCALED(name, 16sc, 16s)      \
    COMPLEX_SCALED(name, 32sc, 32s)
#define FOR_CONSTANTS(name, op)          \
    CONSTANT(name, 32f, op)              \
    CONSTANT(name, 64f, op)              \
    CONSTANT(name, 32fc, op)             \
    CONSTANT(name, 64fc, op)             \
    CONSTANT_SCALED(name, 8u, op)        \
    CONSTANT_SCALED(name, 16s, op)       \
    CONSTANT_SCALED(name, 16u, op)       \
    CONSTANT_SCALED(name, 32s, op)       \
    CONSTANT_SCALED(name, 16sc, op)      \
    CONSTANT_SCALED(name, 32sc, op)

FOR_VECTORS(Add, plus)
FOR_VECTORS(Sub, minus)
FOR_CONSTANTS(AddC, plus)
FOR_CONSTANTS(SubC, minus)
FOR_CONSTANTS(SubCRev, minusReversed)
// clang-format on

// Results of the sources' own type are limited to its range.
ZelStatus zelsAdd_16s(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len)
{
    return zelsAdd_16s_Sfs(pSrc1, pSrc2, pDst, len, 0);
}
ZelStatus zelsAdd_16s_I(const Zel16s* pSrc, Zel16s* pSrcDst, int len)
{
    return zelsAdd_16s_ISfs(pSrc, pSrcDst, len, 0);
}
ZelStatus zelsAdd_16u(const Zel16u* pSrc1, const Zel16u* pSrc2, Zel16u* pDst, int len)
{
    return zelsAdd_16u_Sfs(pSrc1, pSrc2, pDst, len, 0);
}
ZelStatus zelsAddC_16s_I(Zel16s val, Zel16s* pSrcDst, int len) { return zelsAddC_16s_ISfs(val, pSrcDst, len, 0); }
ZelStatus zelsSub_16s(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len)
{
    return zelsSub_16s_Sfs(pSrc1, pSrc2, pDst, len, 0);
}
ZelStatus zelsSub_16s_I(const Zel16s* pSrc, Zel16s* pSrcDst, int len)
{
    return zelsSub_16s_ISfs(pSrc, pSrcDst, len, 0);
}
ZelStatus zelsSubC_16s_I(Zel16s val, Zel16s* pSrcDst, int len) { return zelsSubC_16s_ISfs(val, pSrcDst, len, 0); }

// Sums of other types than their operands.
template <class T, class D, class Op>
static ZelStatus applyMixed(Op op, const T* src1, const T* src2, D* dst, int len)
{
    if (ZelStatus status = check(len, src1, src2, dst)) return status;
    map(dst, size_t(len), op, src1, src2);
    return zelOk;
}
ZelStatus zelsAdd_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32f* pDst, int len)
{
    return applyMixed([](int a, int b) { return a + b; }, pSrc1, pSrc2, pDst, len);
}
ZelStatus zelsSub_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32f* pDst, int len)
{
    return applyMixed([](int a, int b) { return b - a; }, pSrc1, pSrc2, pDst, len);
}
ZelStatus zelsAdd_8u16u(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel16u* pDst, int len)
{
    return applyMixed([](int a, int b) { return a + b; }, pSrc1, pSrc2, pDst, len);
}
ZelStatus zelsAdd_32u(const Zel32u* pSrc1, const Zel32u* pSrc2, Zel32u* pDst, int len)
{
    return applyMixed([](Zel32u a, Zel32u b) { return a + b < a ? UINT32_MAX : a + b; }, pSrc1, pSrc2, pDst, len);
}
ZelStatus zelsAdd_16s32s_I(const Zel16s* pSrc, Zel32s* pSrcDst, int len)
{
    if (ZelStatus status = check(len, pSrc, pSrcDst)) return status;
    mapScaled<double>(pSrcDst, size_t(len), 0, plus, pSrc, pSrcDst);
    return zelOk;
}

// The smallest integer has no counterpart and gives the largest one. Of a floating-point number nothing but the sign
// changes, in a NaN too.
template <class T>
static ZelStatus applyAbs(const T* src, T* dst, int len)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    if constexpr (std::is_floating_point_v<T>) {
        using Bits = std::conditional_t<sizeof(T) == 4, uint32_t, uint64_t>;
        const auto signOff = [](auto x) { return x << 1 >> 1; };
        map(reinterpret_cast<Bits*>(dst), size_t(len), signOff, reinterpret_cast<const Bits*>(src));
    } else {
        constexpr T most = std::numeric_limits<T>::max();
        map(
            dst, size_t(len), [](T x) { return x < -most ? most : T(x < 0 ? -x : x); }, src);
    }
    return zelOk;
}
#define ABS(type)                                                                                                      \
    ZelStatus zelsAbs_##type(const Zel##type* pSrc, Zel##type* pDst, int len) { return applyAbs(pSrc, pDst, len); }    \
    ZelStatus zelsAbs_##type##_I(Zel##type* pSrcDst, int len) { return applyAbs(pSrcDst, pSrcDst, len); }
ABS(16s)
ABS(32s)
ABS(32f)
ABS(64f)

} // namespace zel
