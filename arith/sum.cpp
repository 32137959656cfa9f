// Sums, differences and absolute values.
#include "zelsp.h"

#include "arith/sum.h"

namespace zel {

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

ZelStatus zelsAdd_32u(const Zel32u* pSrc1, const Zel32u* pSrc2, Zel32u* pDst, int len)
{
    if (ZelStatus status = check(len, pSrc1, pSrc2, pDst)) return status;
    map(
        pDst, size_t(len), [](Zel32u a, Zel32u b) { return a + b < a ? UINT32_MAX : a + b; }, pSrc1, pSrc2);
    return zelOk;
}

// ---- sums of another type than their operands ----

// The sums of neighbours in a vector, each times its factor.
static void storeSums(Zel16u* dst, __m128i pairs, __m128i factors)
{
    storeVec(dst, Vec<Zel16u>(_mm_maddubs_epi16(pairs, factors)));
}
static void storeSums(Zel32f* dst, __m128i pairs, __m128i factors)
{
    storeVec(dst, _mm_cvtepi32_ps(_mm_madd_epi16(pairs, factors)));
}
template <int first, class T, class D>
static ZelStatus applyMixed(Sum<first, 1> op, const T* src1, const T* src2, D* dst, int len)
{
    if (ZelStatus status = check(len, src1, src2, dst)) return status;
    constexpr size_t step = lanes<T>;
    const size_t n = size_t(len);
    if (n < step) {
        map(
            dst, n, [=](int a, int b) { return op(a, b); }, src1, src2);
        return zelOk;
    }
    const __m128i factors = vecAt<__m128i>(Constant<T>{T(first), 1}, 0);
    inSteps<step>(dst, n, [=](D* to, size_t i) {
        const __m128i a = loadAs<__m128i>(src1 + i), b = loadAs<__m128i>(src2 + i);
        storeSums(to, sizeof(T) == 1 ? _mm_unpacklo_epi8(a, b) : _mm_unpacklo_epi16(a, b), factors);
        storeSums(to + step / 2, sizeof(T) == 1 ? _mm_unpackhi_epi8(a, b) : _mm_unpackhi_epi16(a, b), factors);
    });
    return zelOk;
}
ZelStatus zelsAdd_8u16u(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel16u* pDst, int len)
{
    return applyMixed(plus, pSrc1, pSrc2, pDst, len);
}
ZelStatus zelsAdd_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32f* pDst, int len)
{
    return applyMixed(plus, pSrc1, pSrc2, pDst, len);
}
ZelStatus zelsSub_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32f* pDst, int len)
{
    return applyMixed(minus, pSrc1, pSrc2, pDst, len);
}
ZelStatus zelsAdd_16s32s_I(const Zel16s* pSrc, Zel32s* pSrcDst, int len)
{
    if (ZelStatus status = check(len, pSrc, pSrcDst)) return status;
    const auto op = [](Int4 a, Int4 b) { return LimitedSum<1, 1>()(a, b); };
    mapQuads(pSrcDst, size_t(len), op, pSrc, pSrcDst);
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
