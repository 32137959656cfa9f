// Products and squares.
#include <cmath>

#include "zelsp.h"

#include "frame/forms.h"

namespace zel {
namespace {

// Multiplies vectors by vectors or by constants, and squares them. Floating-point products go
// through apply(), scaled integer products through applyScaled(); the type of the operation and of
// its operands picks either the general versions or the overloads below, which have shortcuts for
// constants and for 16 bits. The exported functions check their arguments before that, and the
// squares of integers are products of a vector with itself.
struct Times {
    template <class T>
    T operator()(T a, T b) const
    {
        return a * b;
    }
};

// 0 clears infinities and NaNs too, and doesn't read them.
template <class T>
ZelStatus timesOneOrZero(T val, const T* src, T* dst, int len)
{
    // Callers must have made sure that val is 0 or 1: any other value would clear dst as 0 does.
    if (val == 1) return keep(src, dst, len);
    zeroBytes(dst, size_t(len) * sizeof(T));
    return zelOk;
}

// Chosen over the general apply() for real constants. A constant of -0 equals 0 here, so it clears
// dst too. A NaN equals neither 0 nor 1 and is multiplied as usual.
template <class T>
ZelStatus apply(Times times, Constant<T> val, const T* src, T* dst, int len)
{
    if (val.even == 0 || val.even == 1) return timesOneOrZero(val.even, src, dst, len);
    map(dst, size_t(len), times, val, src);
    return zelOk;
}

// Exact products of integers: W holds them. Those in doubles are exact up to 2^53; beyond it, callers know them rounded
// twice.
template <class W>
struct Product {
    using Wide = W;
    // W must suit the elements: 65535 * 65535 = 4294836225 needs unsigned, while -32768 * -32768 =
    // 2^30 still fits int.
    template <class T>
    T operator()(T a, T b) const
    {
        return product(a, b);
    }
};
// OnComplex marks the operation as one on whole elements, since either part of the result depends
// on both parts of a and b.
template <class W>
struct ComplexProduct : OnComplex {
    using Wide = W;
    template <class T>
    T operator()(T a, T b) const
    {
        return complexProduct(a, b);
    }
    // A real factor times a complex one, for zelsMul_32s32sc_Sfs. The real operand must come
    // first. Products of 32-bit values reach 2^62 at most, which int64_t holds.
    Zel64sc operator()(int64_t a, Zel64sc b) const { return {a * b.re, a * b.im}; }
};

// Unscaled products of 16 bits are limited eight at a time.
struct LimitedTimes {
    Zel16u operator()(unsigned a, unsigned b) const { return Zel16u(std::min(a * b, 0xFFFFu)); }
    Vec<Zel16u> operator()(Vec<Zel16u> a, Vec<Zel16u> b) const
    {
        // The high half of a 32-bit product is nonzero just when the product exceeds 65535. The
        // comparison then gives all ones, which the OR turns into 65535. So 300 * 300 = 90000 has
        // a high half of 1 and is limited, while 200 * 300 = 60000 has 0 and keeps its low half.
        return a * b | (Vec<Zel16u>(_mm_mulhi_epu16(__m128i(a), __m128i(b))) != 0);
    }
};
template <class A, class B>
ZelStatus applyScaled(Product<unsigned> op, A a, B b, Zel16u* dst, int len, int scaleFactor)
{
    if (scaleFactor == 0)
        map(dst, size_t(len), LimitedTimes(), a, b);
    else
        mapScaled<unsigned>(dst, size_t(len), scaleFactor, op, a, b);
    return zelOk;
}

// The product with a real constant
template <class W>
struct Factor {
    // Wrapping the product gives constants an overload of their own. That one unwraps it again, so
    // the call that follows reaches the version for Product instead of itself.
    Product<W> product;
};
template <class W, class T>
ZelStatus applyScaled(Factor<W> op, Constant<T> val, const T* src, T* dst, int len, int scaleFactor)
{
    // A constant of 1 can be copied only without scaling, but 0 gives 0 at any scale factor. In
    // the test below, 2^22 * 2^31 = 2^53 is the largest product, and widening to int64_t first
    // keeps std::abs defined for the lowest int.
    if (val.even == 0 || (val.even == 1 && scaleFactor == 0)) return timesOneOrZero(val.even, src, dst, len);
    // A constant of 22 bits leaves 32-bit products exact in doubles, which are faster.
    if (sizeof(T) == 4 && std::abs(int64_t(val.even)) <= 1 << 22)
        return applyScaled(Product<double>(), val, src, dst, len, scaleFactor);
    return applyScaled(op.product, val, src, dst, len, scaleFactor);
}

} // namespace

VECTORS(zelsMul_32f, zelsMul_32f_I, Zel32f, Times())
VECTORS(zelsMul_64f, zelsMul_64f_I, Zel64f, Times())
VECTORS(zelsMul_32fc, zelsMul_32fc_I, Zel32fc, ComplexTimes())
VECTORS(zelsMul_64fc, zelsMul_64fc_I, Zel64fc, ComplexTimes())
CONSTANT(zelsMulC_32f, zelsMulC_32f_I, Zel32f, Times())
CONSTANT(zelsMulC_64f, zelsMulC_64f_I, Zel64f, Times())
CONSTANT(zelsMulC_32fc, zelsMulC_32fc_I, Zel32fc, ComplexTimes())
CONSTANT(zelsMulC_64fc, zelsMulC_64fc_I, Zel64fc, ComplexTimes())

VECTORS_SCALED(zelsMul_8u_Sfs, zelsMul_8u_ISfs, Zel8u, Product<int>())
VECTORS_SCALED(zelsMul_16s_Sfs, zelsMul_16s_ISfs, Zel16s, Product<int>())
VECTORS_SCALED(zelsMul_16u_Sfs, zelsMul_16u_ISfs, Zel16u, Product<unsigned>())
VECTORS_SCALED(zelsMul_32s_Sfs, zelsMul_32s_ISfs, Zel32s, Product<double>())
VECTORS_SCALED(zelsMul_16sc_Sfs, zelsMul_16sc_ISfs, Zel16sc, ComplexProduct<int>())
VECTORS_SCALED(zelsMul_32sc_Sfs, zelsMul_32sc_ISfs, Zel32sc, ComplexProduct<int64_t>())
CONSTANT_SCALED(zelsMulC_8u_Sfs, zelsMulC_8u_ISfs, Zel8u, Factor<int>())
CONSTANT_SCALED(zelsMulC_16s_Sfs, zelsMulC_16s_ISfs, Zel16s, Factor<int>())
CONSTANT_SCALED(zelsMulC_16u_Sfs, zelsMulC_16u_ISfs, Zel16u, Factor<unsigned>())
CONSTANT_SCALED(zelsMulC_32s_Sfs, zelsMulC_32s_ISfs, Zel32s, Factor<int64_t>())
CONSTANT_SCALED(zelsMulC_16sc_Sfs, zelsMulC_16sc_ISfs, Zel16sc, ComplexProduct<int>())
CONSTANT_SCALED(zelsMulC_32sc_Sfs, zelsMulC_32sc_ISfs, Zel32sc, ComplexProduct<int64_t>())

ZelStatus zelsMul_32f32fc(const Zel32f* pSrc1, const Zel32fc* pSrc2, Zel32fc* pDst, int len)
{
    if (ZelStatus status = check(len, pSrc1, pSrc2, pDst)) return status;
    // Works on 2 * len reals, with each real factor used for both parts of its element: 2 times
    // {3, 4} gives {6, 8}.
    map(realParts(pDst), size_t(len) * 2, Times(), ForBothParts<Zel32f>{pSrc1}, realParts(pSrc2));
    return zelOk;
}
ZelStatus zelsMul_32f32fc_I(const Zel32f* pSrc, Zel32fc* pSrcDst, int len)
{
    return zelsMul_32f32fc(pSrc, pSrcDst, pSrcDst, len);
}

ZelStatus zelsMul_16s(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len)
{
    return zelsMul_16s_Sfs(pSrc1, pSrc2, pDst, len, 0);
}
ZelStatus zelsMul_16s_I(const Zel16s* pSrc, Zel16s* pSrcDst, int len)
{
    return zelsMul_16s_Sfs(pSrc, pSrcDst, pSrcDst, len, 0);
}
ZelStatus zelsMulC_16s_I(Zel16s val, Zel16s* pSrcDst, int len)
{
    // Goes through the constant's shortcuts: a val of 1 writes nothing in place, and 0 clears the
    // vector.
    return zelsMulC_16s_Sfs(pSrcDst, val, pSrcDst, len, 0);
}

// ---- products of another type than their factors ----

// The products of two vectors, which take twice their space.
static void storeProducts(Zel32f* dst, Vec<Zel16s> a, Vec<Zel16s> b)
{
    // Interleaving the low and high halves of the products rebuilds them as 32-bit integers: 300 *
    // 300 = 90000 has the halves 24464 and 1. Products above 2^24 may be rounded on their way to
    // float.
    const __m128i x = __m128i(a), y = __m128i(b), low = _mm_mullo_epi16(x, y), high = _mm_mulhi_epi16(x, y);
    storeVec(dst, toFloats(Int4(_mm_unpacklo_epi16(low, high))));
    storeVec(dst + 4, toFloats(Int4(_mm_unpackhi_epi16(low, high))));
}
static void storeProducts(Zel16u* dst, Vec<Zel8u> a, Vec<Zel8u> b)
{
    // Bytes are widened with zeros first. The low 16 bits are then the whole product, as 255 * 255
    // = 65025.
    const __m128i x = __m128i(a), y = __m128i(b), zero = {};
    storeVec(dst, Vec<Zel16u>(_mm_mullo_epi16(_mm_unpacklo_epi8(x, zero), _mm_unpacklo_epi8(y, zero))));
    storeVec(dst + 8, Vec<Zel16u>(_mm_mullo_epi16(_mm_unpackhi_epi8(x, zero), _mm_unpackhi_epi8(y, zero))));
}
template <class T, class D>
static ZelStatus wideProducts(const T* src1, const T* src2, D* dst, int len)
{
    if (ZelStatus status = check(len, src1, src2, dst)) return status;
    const size_t n = size_t(len), step = lanes<T>;
    // A vector shorter than one step can't use the last step below, where n - step would wrap
    // around.
    if (n < step) return apply([](int a, int b) { return D(a * b); }, src1, src2, dst, len);
    const auto productsFrom = [=](size_t i) { storeProducts(dst + i, loadVec(src1 + i), loadVec(src2 + i)); };
#pragma GCC unroll 2
    // The strict comparison leaves the last full step to the call after the loop, which ends
    // exactly at n. With n = 20 and steps of 8, the starts are 0, 8 and 12, so elements 12 to 15
    // are computed twice. That relies on dst not overlapping the sources.
    for (size_t i = 0; i + step < n; i += step) productsFrom(i);
    productsFrom(n - step);
    return zelOk;
}
ZelStatus zelsMul_16s32f(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32f* pDst, int len)
{
    return wideProducts(pSrc1, pSrc2, pDst, len);
}
ZelStatus zelsMul_8u16u(const Zel8u* pSrc1, const Zel8u* pSrc2, Zel16u* pDst, int len)
{
    return wideProducts(pSrc1, pSrc2, pDst, len);
}

template <class Op, class A, class B, class D>
static ZelStatus mixed(Op op, const A* src1, const B* src2, D* dst, int len, int scaleFactor)
{
    if (ZelStatus status = check(len, src1, src2, dst)) return status;
    return applyScaled(op, src1, src2, dst, len, scaleFactor);
}
ZelStatus zelsMul_16u16s_Sfs(const Zel16u* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len, int scaleFactor)
{
    return mixed(Product<double>(), pSrc1, pSrc2, pDst, len, scaleFactor);
}
ZelStatus zelsMul_16s32s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32s* pDst, int len, int scaleFactor)
{
    return mixed(Product<double>(), pSrc1, pSrc2, pDst, len, scaleFactor);
}
ZelStatus zelsMul_32s32sc_Sfs(const Zel32s* pSrc1, const Zel32sc* pSrc2, Zel32sc* pDst, int len, int scaleFactor)
{
    return mixed(ComplexProduct<int64_t>(), pSrc1, pSrc2, pDst, len, scaleFactor);
}
ZelStatus zelsMul_32s32sc_ISfs(const Zel32s* pSrc, Zel32sc* pSrcDst, int len, int scaleFactor)
{
    return zelsMul_32s32sc_Sfs(pSrc, pSrcDst, pSrcDst, len, scaleFactor);
}

ZelStatus zelsMulC_32f16s_Sfs(const Zel32f* pSrc, Zel32f val, Zel16s* pDst, int len, int scaleFactor)
{
    if (ZelStatus status = check(len, pSrc, pDst)) return status;
    // The results don't depend on the caller's rounding mode, which holds again after the scope.
    const MxcsrScope nearest(roundNear);
    // The clamp keeps scale between 2^-126 and 2^127, a normal float.
    const float scale = float(powerOfTwo(-std::clamp(scaleFactor, -127, 126))), scaled = val * scale;
    // Where the constant can't take the scale, the elements do: 0 stays 0.
    const bool fits = std::isfinite(scaled) || !std::isfinite(val);
    const auto run = [=](auto product) {
        // _mm_min_ps returns its second operand when the first is NaN, so a NaN becomes 32767.
        // With the operands swapped, it would get through to the conversion.
        const Float4 least = Float4{} - 32768, most = Float4{} + 32767; // for NaN too
        const auto op = [=](Int4 x) { return toInts(Float4(_mm_max_ps(_mm_min_ps(product(Float4(x)), most), least))); };
        mapQuads(pDst, size_t(len), op, pSrc);
    };
    // With val = 2^100 and scaleFactor = -40, scaled would be infinite and 0 * scaled NaN. Scaling
    // the element first avoids that.
    if (fits)
        run([=](Float4 x) { return x * scaled; });
    else
        run([=](Float4 x) { return x * scale * val; });
    return zelOk;
}

// Products of 2^31 and more give the lowest result here.
ZelStatus zelsMulC_Low_32f16s(const Zel32f* pSrc, Zel32f val, Zel16s* pDst, int len)
{
    if (ZelStatus status = check(len, pSrc, pDst)) return status;
    // The cast to Float4 reinterprets the bits that mapQuads loaded. Unlike in
    // zelsMulC_32f16s_Sfs, nothing limits the product before toInts, and the caller's rounding
    // mode applies.
    const auto op = [=](Int4 x) { return toInts(Float4(x) * val); };
    mapQuads(pDst, size_t(len), op, pSrc);
    return zelOk;
}

// Rounds down and keeps the low 32 bits, but for scale factors so low that callers expect the limits by the sign.
ZelStatus zelsMul_Low_32s_Sfs(const Zel32s* pSrc1, const Zel32s* pSrc2, Zel32s* pDst, int len, int scaleFactor)
{
    // Within this range both shifts are defined: at most 62 places on 64 bits, and at most 31 on
    // 32 bits.
    if (scaleFactor < -31 || scaleFactor > 62) return zelsMul_32s_Sfs(pSrc1, pSrc2, pDst, len, scaleFactor);
    if (ZelStatus status = check(len, pSrc1, pSrc2, pDst)) return status;
    // The shift of a negative product rounds down: -3 * 1 >> 1 is -2.
    const auto down = [=](int64_t a, int64_t b) { return Zel32s(a * b >> scaleFactor); };
    // Unsigned, so that overflow wraps around instead of being undefined; the low 32 bits are the
    // same as for signed factors. A scale factor of 0 comes here too.
    const auto up = [=](uint32_t a, uint32_t b) { return Zel32s(a * b << -scaleFactor); };
    return scaleFactor > 0 ? apply(down, pSrc1, pSrc2, pDst, len) : apply(up, pSrc1, pSrc2, pDst, len);
}

// ---- squares ----

template <class T>
static ZelStatus squares(const T* src, T* dst, int len)
{
    const auto op = [](auto a) { return a * a; };
    map(dst, size_t(len), op, src);
    return zelOk;
}
// A complex square needs cross products, so this overload takes Zel64fc away from the template.
static ZelStatus squares(const Zel64fc* src, Zel64fc* dst, int len) { return zelsMul_64fc(src, src, dst, len); }

// The real part as (re + im)(re - im): it loses less where both are near each other.
template <class C>
static ZelStatus squaresBySums(const C* src, C* dst, int len)
{
#pragma GCC unroll 2
    for (size_t i = 0; i < size_t(len); ++i) {
        const C a = load(src + i);
        // For 3 + 4i, the real part is 7 * -1 = -7, and half = 12 is doubled to 24. The element
        // was loaded whole before the store, so src may equal dst.
        const auto half = a.re * a.im;
        store(dst + i, C{(a.re + a.im) * (a.re - a.im), half + half});
    }
    return zelOk;
}

// Squares thus share the checks, rounding and limits of the products they are made from.
template <auto multiply, class T>
static ZelStatus timesItself(const T* src, T* dst, int len, int scaleFactor)
{
    return multiply(src, src, dst, len, scaleFactor);
}

// Zel64fc has both ways of squaring, whose results can differ in the last bits.
UNARY(zelsSqr_32f, zelsSqr_32f_I, Zel32f, squares)
UNARY(zelsSqr_64f, zelsSqr_64f_I, Zel64f, squares)
UNARY(zelsSqr_32fc, zelsSqr_32fc_I, Zel32fc, squaresBySums)
UNARY(zelsSqr_64fc, zelsSqr_64fc_I, Zel64fc, squares)
UNARY(zelsSqr_64fc_v1, zelsSqr_64fc_I_v1, Zel64fc, squaresBySums)
UNARY_SCALED(zelsSqr_8u_Sfs, zelsSqr_8u_ISfs, Zel8u, timesItself<zelsMul_8u_Sfs>)
UNARY_SCALED(zelsSqr_16s_Sfs, zelsSqr_16s_ISfs, Zel16s, timesItself<zelsMul_16s_Sfs>)
UNARY_SCALED(zelsSqr_16u_Sfs, zelsSqr_16u_ISfs, Zel16u, timesItself<zelsMul_16u_Sfs>)
UNARY_SCALED(zelsSqr_16sc_Sfs, zelsSqr_16sc_ISfs, Zel16sc, timesItself<zelsMul_16sc_Sfs>)

} // namespace zel
