// Sums, differences and absolute values.
#include "zelsp.h"

#include "arith/sum.h"
#include "frame/forms.h"

namespace zel {

// Sums and differences of complex vectors are those of real ones of twice the length, which is an int as well. The
// length comes first here.
#define AS_REALS(name, inPlace, T, real)                                                                               \
    ZelStatus name(const T* pSrc1, const T* pSrc2, T* pDst, int len)                                                   \
    {                                                                                                                  \
        if (len < 1) return zelErrSize;                                                                                \
        return real(realParts(pSrc1), realParts(pSrc2), realParts(pDst), int(2u * unsigned(len)));                     \
    }                                                                                                                  \
    ZelStatus inPlace(const T* pSrc, T* pSrcDst, int len) { return name(pSrc, pSrcDst, pSrcDst, len); }
// The length is tested before it is doubled, because doubling wraps: -2147483647 would become 2
// and pass for a valid length. The doubling is unsigned since a signed overflow would be
// undefined. One scale factor serves both parts of a complex number, as they are scaled
// independently.
#define AS_REALS_SCALED(name, inPlace, T, real)                                                                        \
    ZelStatus name(const T* pSrc1, const T* pSrc2, T* pDst, int len, int scaleFactor)                                  \
    {                                                                                                                  \
        if (len < 1) return zelErrSize;                                                                                \
        return real(realParts(pSrc1), realParts(pSrc2), realParts(pDst), int(2u * unsigned(len)), scaleFactor);        \
    }                                                                                                                  \
    ZelStatus inPlace(const T* pSrc, T* pSrcDst, int len, int scaleFactor)                                             \
    {                                                                                                                  \
        return name(pSrc, pSrcDst, pSrcDst, len, scaleFactor);                                                         \
    }

// The signs are part of the types of plus, minus and minusReversed, so they are settled at compile
// time. A constant is the first operand: for val 3 and an element 10, minus gives 7 and
// minusReversed -7. Complex constants don't go through the real functions, as their two parts may
// differ and have to alternate.
VECTORS(zelsAdd_32f, zelsAdd_32f_I, Zel32f, plus)
VECTORS(zelsAdd_64f, zelsAdd_64f_I, Zel64f, plus)
AS_REALS(zelsAdd_32fc, zelsAdd_32fc_I, Zel32fc, zelsAdd_32f)
AS_REALS(zelsAdd_64fc, zelsAdd_64fc_I, Zel64fc, zelsAdd_64f)
VECTORS_SCALED(zelsAdd_8u_Sfs, zelsAdd_8u_ISfs, Zel8u, plus)
VECTORS_SCALED(zelsAdd_16s_Sfs, zelsAdd_16s_ISfs, Zel16s, plus)
VECTORS_SCALED(zelsAdd_16u_Sfs, zelsAdd_16u_ISfs, Zel16u, plus)
VECTORS_SCALED(zelsAdd_32s_Sfs, zelsAdd_32s_ISfs, Zel32s, plus)
AS_REALS_SCALED(zelsAdd_16sc_Sfs, zelsAdd_16sc_ISfs, Zel16sc, zelsAdd_16s_Sfs)
AS_REALS_SCALED(zelsAdd_32sc_Sfs, zelsAdd_32sc_ISfs, Zel32sc, zelsAdd_32s_Sfs)

VECTORS(zelsSub_32f, zelsSub_32f_I, Zel32f, minus)
VECTORS(zelsSub_64f, zelsSub_64f_I, Zel64f, minus)
AS_REALS(zelsSub_32fc, zelsSub_32fc_I, Zel32fc, zelsSub_32f)
AS_REALS(zelsSub_64fc, zelsSub_64fc_I, Zel64fc, zelsSub_64f)
VECTORS_SCALED(zelsSub_8u_Sfs, zelsSub_8u_ISfs, Zel8u, minus)
VECTORS_SCALED(zelsSub_16s_Sfs, zelsSub_16s_ISfs, Zel16s, minus)
VECTORS_SCALED(zelsSub_16u_Sfs, zelsSub_16u_ISfs, Zel16u, minus)
VECTORS_SCALED(zelsSub_32s_Sfs, zelsSub_32s_ISfs, Zel32s, minus)
AS_REALS_SCALED(zelsSub_16sc_Sfs, zelsSub_16sc_ISfs, Zel16sc, zelsSub_16s_Sfs)
AS_REALS_SCALED(zelsSub_32sc_Sfs, zelsSub_32sc_ISfs, Zel32sc, zelsSub_32s_Sfs)

CONSTANT(zelsAddC_32f, zelsAddC_32f_I, Zel32f, plus)
CONSTANT(zelsAddC_64f, zelsAddC_64f_I, Zel64f, plus)
CONSTANT(zelsAddC_32fc, zelsAddC_32fc_I, Zel32fc, plus)
CONSTANT(zelsAddC_64fc, zelsAddC_64fc_I, Zel64fc, plus)
CONSTANT_SCALED(zelsAddC_8u_Sfs, zelsAddC_8u_ISfs, Zel8u, plus)
CONSTANT_SCALED(zelsAddC_16s_Sfs, zelsAddC_16s_ISfs, Zel16s, plus)
CONSTANT_SCALED(zelsAddC_16u_Sfs, zelsAddC_16u_ISfs, Zel16u, plus)
CONSTANT_SCALED(zelsAddC_32s_Sfs, zelsAddC_32s_ISfs, Zel32s, plus)
CONSTANT_SCALED(zelsAddC_16sc_Sfs, zelsAddC_16sc_ISfs, Zel16sc, plus)
CONSTANT_SCALED(zelsAddC_32sc_Sfs, zelsAddC_32sc_ISfs, Zel32sc, plus)

CONSTANT(zelsSubC_32f, zelsSubC_32f_I, Zel32f, minus)
CONSTANT(zelsSubC_64f, zelsSubC_64f_I, Zel64f, minus)
CONSTANT(zelsSubC_32fc, zelsSubC_32fc_I, Zel32fc, minus)
CONSTANT(zelsSubC_64fc, zelsSubC_64fc_I, Zel64fc, minus)
CONSTANT_SCALED(zelsSubC_8u_Sfs, zelsSubC_8u_ISfs, Zel8u, minus)
CONSTANT_SCALED(zelsSubC_16s_Sfs, zelsSubC_16s_ISfs, Zel16s, minus)
CONSTANT_SCALED(zelsSubC_16u_Sfs, zelsSubC_16u_ISfs, Zel16u, minus)
CONSTANT_SCALED(zelsSubC_32s_Sfs, zelsSubC_32s_ISfs, Zel32s, minus)
CONSTANT_SCALED(zelsSubC_16sc_Sfs, zelsSubC_16sc_ISfs, Zel16sc, minus)
CONSTANT_SCALED(zelsSubC_32sc_Sfs, zelsSubC_32sc_ISfs, Zel32sc, minus)

CONSTANT(zelsSubCRev_32f, zelsSubCRev_32f_I, Zel32f, minusReversed)
CONSTANT(zelsSubCRev_64f, zelsSubCRev_64f_I, Zel64f, minusReversed)
CONSTANT(zelsSubCRev_32fc, zelsSubCRev_32fc_I, Zel32fc, minusReversed)
CONSTANT(zelsSubCRev_64fc, zelsSubCRev_64fc_I, Zel64fc, minusReversed)
CONSTANT_SCALED(zelsSubCRev_8u_Sfs, zelsSubCRev_8u_ISfs, Zel8u, minusReversed)
CONSTANT_SCALED(zelsSubCRev_16s_Sfs, zelsSubCRev_16s_ISfs, Zel16s, minusReversed)
CONSTANT_SCALED(zelsSubCRev_16u_Sfs, zelsSubCRev_16u_ISfs, Zel16u, minusReversed)
CONSTANT_SCALED(zelsSubCRev_32s_Sfs, zelsSubCRev_32s_ISfs, Zel32s, minusReversed)
CONSTANT_SCALED(zelsSubCRev_16sc_Sfs, zelsSubCRev_16sc_ISfs, Zel16sc, minusReversed)
CONSTANT_SCALED(zelsSubCRev_32sc_Sfs, zelsSubCRev_32sc_ISfs, Zel32sc, minusReversed)

// Results of the sources' own type are limited to its range.
ZelStatus zelsAdd_16s(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len)
{
    // With a scale factor of 0 nothing but the limiting is left: 30000 + 10000 gives 32767.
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
    // The first source is subtracted from the second, so -32768 and 0 give 32767, the nearest
    // value to 32768.
    return zelsSub_16s_Sfs(pSrc1, pSrc2, pDst, len, 0);
}
ZelStatus zelsSub_16s_I(const Zel16s* pSrc, Zel16s* pSrcDst, int len)
{
    return zelsSub_16s_ISfs(pSrc, pSrcDst, len, 0);
}
// val is what is subtracted: 5 taken from -32766 gives -32768.
ZelStatus zelsSubC_16s_I(Zel16s val, Zel16s* pSrcDst, int len) { return zelsSubC_16s_ISfs(val, pSrcDst, len, 0); }

ZelStatus zelsAdd_32u(const Zel32u* pSrc1, const Zel32u* pSrc2, Zel32u* pDst, int len)
{
    if (ZelStatus status = check(len, pSrc1, pSrc2, pDst)) return status;
    // An unsigned sum wraps modulo 2^32 and is less than its operand just when it has wrapped:
    // 4294967295 + 2 gives 1, so the limit is stored. No wider type is needed.
    map(
        pDst, size_t(len), [](Zel32u a, Zel32u b) { return a + b < a ? UINT32_MAX : a + b; }, pSrc1, pSrc2);
    return zelOk;
}

// ---- sums of another type than their operands ----

// The sums of neighbours in a vector, each times its factor.
static void storeSums(Zel16u* dst, __m128i pairs, __m128i factors)
{
    // The order of the arguments matters: this instruction takes the first as unsigned bytes and
    // the second as signed ones. Exchanged, an element of 200 would count as -56. Its limit of
    // 32767 is never met, since with factors of 1 a sum is at most 510.
    storeVec(dst, Vec<Zel16u>(_mm_maddubs_epi16(pairs, factors)));
}
static void storeSums(Zel32f* dst, __m128i pairs, __m128i factors)
{
    // The 32-bit sums lie between -65536 and 65535, which a float holds exactly, so the conversion
    // doesn't round.
    storeVec(dst, _mm_cvtepi32_ps(_mm_madd_epi16(pairs, factors)));
}
// The elements of both sources are interleaved as a0 b0 a1 b1, and one multiply-add instruction
// then widens them, applies the sign and adds neighbours. The second sign is fixed at 1, so first
// alone tells a sum from a difference.
template <int first, class T, class D>
static ZelStatus applyMixed(Sum<first, 1> op, const T* src1, const T* src2, D* dst, int len)
{
    if (ZelStatus status = check(len, src1, src2, dst)) return status;
    // A step reads one vector from each source and writes two of the wider type, each with step /
    // 2 results.
    constexpr size_t step = lanes<T>;
    const size_t n = size_t(len);
    // Each load below takes a whole vector and would read past the end of a shorter source. The
    // operands are ints here, so 200 + 100 is 300 before it is stored in the wider type.
    if (n < step) {
        map(
            dst, n, [=](int a, int b) { return op(a, b); }, src1, src2);
        return zelOk;
    }
    // The factors alternate in the order of the interleaved elements: first for src1, 1 for src2.
    // With minus, 3 and 10 give 3 * -1 + 10 * 1 = 7.
    const __m128i factors = vecAt<__m128i>(Constant<T>{T(first), 1}, 0);
    inSteps<step>(dst, n, [=](D* to, size_t i) {
        // Both sources are loaded before the first of the two stores.
        const __m128i a = loadAs<__m128i>(src1 + i), b = loadAs<__m128i>(src2 + i);
        storeSums(to, sizeof(T) == 1 ? _mm_unpacklo_epi8(a, b) : _mm_unpacklo_epi16(a, b), factors);
        // The upper halves go behind the results of the lower ones, which keeps the order: for
        // 16-bit elements the first store has results 0 to 3, this one 4 to 7.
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
    // The plain sum of two Int4 would wrap. This one stays at the limit: 1 added to 2147483647
    // changes nothing.
    const auto op = [](Int4 a, Int4 b) { return LimitedSum<1, 1>()(a, b); };
    // The destination is the second source as well, so each result replaces the number it was
    // added to.
    mapQuads(pSrcDst, size_t(len), op, pSrc, pSrcDst);
    return zelOk;
}

// The smallest integer has no counterpart and gives the largest one. Of a floating-point number nothing but the sign
// changes, in a NaN too.
template <class T>
static ZelStatus applyAbs(const T* src, T* dst, int len)
{
    // The length must have been checked by the caller, as a negative one would become a huge count
    // here.
    if constexpr (std::is_floating_point_v<T>) {
        using Bits = Word<T>;
        // The shift to the left pushes the sign out and the one back brings in a 0: 0xBF800000,
        // which is -1, becomes 0x3F800000, which is 1. This needs an unsigned word; a signed one
        // would copy its top bit on the way back.
        const auto signOff = [](auto x) { return x << 1 >> 1; };
        map(reinterpret_cast<Bits*>(dst), size_t(len), signOff, reinterpret_cast<const Bits*>(src));
    } else {
        constexpr T most = std::numeric_limits<T>::max();
        // Only the smallest integer is below -most: for 16 bits, -32768 is less than -32767. It
        // must be caught before the negation, which would overflow for 32-bit elements.
        map(
            dst, size_t(len), [](T x) { return x < -most ? most : T(x < 0 ? -x : x); }, src);
    }
    return zelOk;
}
UNARY(zelsAbs_16s, zelsAbs_16s_I, Zel16s, applyAbs)
UNARY(zelsAbs_32s, zelsAbs_32s_I, Zel32s, applyAbs)
UNARY(zelsAbs_32f, zelsAbs_32f_I, Zel32f, applyAbs)
UNARY(zelsAbs_64f, zelsAbs_64f_I, Zel64f, applyAbs)

} // namespace zel
