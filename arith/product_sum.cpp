// Products added to what is there.
#include "zelsp.h"

#include "frame/forms.h"

namespace zel {

// Adds products to the destination in place. The operations here take the two factors and the old
// destination element as sum, and map() or mapScaled() writes the result back. In the scaled
// functions the scale factor applies to the whole sum, old element included.
static constexpr auto timesPlus = [](auto a, auto b, auto sum) { return a * b + sum; };
static constexpr auto productPlus = [](auto a, auto b, auto sum) { return product(a, b) + sum; }; // of integers

// Every element in the same order of operations: (first product + sum) - second product.
namespace {
struct ComplexTimesPlus : OnComplex {
    template <class T>
    T operator()(T a, T b, T sum) const
    {
        // Both branches must keep the same order, or an element's rounding would depend on whether
        // it was worked on singly or in a vector. For a = 1 + 2i, b = 3 + 4i and sum = 10 + 20i,
        // the real part is 3 + 10 - 8 = 5 and the imaginary part 6 + 20 + 4 = 30.
        if constexpr (parts<T> == 2)
            return {a.re * b.re + sum.re - a.im * b.im, a.im * b.re + sum.im + a.re * b.im};
        else
            return subAdd(a * bothRe(b) + sum, turned(a) * bothIm(b));
    }
};
} // namespace

#define ADD_PRODUCT(name, T, op)                                                                                       \
    ZelStatus name(const T* pSrc1, const T* pSrc2, T* pSrcDst, int len)                                                \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc1, pSrc2, pSrcDst)) return status;                                       \
        map(pSrcDst, size_t(len), op, pSrc1, pSrc2, pSrcDst);                                                          \
        return zelOk;                                                                                                  \
    }
ADD_PRODUCT(zelsAddProduct_32f, Zel32f, timesPlus)
ADD_PRODUCT(zelsAddProduct_64f, Zel64f, timesPlus)
ADD_PRODUCT(zelsAddProduct_32fc, Zel32fc, ComplexTimesPlus())
ADD_PRODUCT(zelsAddProduct_64fc, Zel64fc, ComplexTimesPlus())

ZelStatus zelsAddProductC_32f(const Zel32f* pSrc, Zel32f val, Zel32f* pSrcDst, int len)
{
    if (ZelStatus status = check(len, pSrc, pSrcDst)) return status;
    // There is no shortcut for a val of 0 here: infinity times 0 still adds a NaN.
    map(pSrcDst, size_t(len), timesPlus, pSrc, constant(val), pSrcDst);
    return zelOk;
}

ZelStatus zelsAddProduct_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pSrcDst, int len, int scaleFactor)
{
    if (ZelStatus status = check(len, pSrc1, pSrc2, pSrcDst)) return status;
    // An int is wide enough: the largest sum is 2^30 + 32767.
    mapScaled<int>(pSrcDst, size_t(len), scaleFactor, productPlus, pSrc1, pSrc2, pSrcDst);
    return zelOk;
}
ZelStatus zelsAddProduct_16s32s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel32s* pSrcDst, int len, int scaleFactor)
{
    if (ZelStatus status = check(len, pSrc1, pSrc2, pSrcDst)) return status;
    // Here 2^30 + 2^31 - 1 would overflow an int, but is exact in a double.
    mapScaled<double>(pSrcDst, size_t(len), scaleFactor, productPlus, pSrc1, pSrc2, pSrcDst);
    return zelOk;
}
// Products beyond 2^53 are rounded to doubles before the sum is, and from 63 on all results are 0.
ZelStatus zelsAddProduct_32s_Sfs(const Zel32s* pSrc1, const Zel32s* pSrc2, Zel32s* pSrcDst, int len, int scaleFactor)
{
    if (ZelStatus status = check(len, pSrc1, pSrc2, pSrcDst)) return status;
    // At 63, the largest sum, 2^62 + 2^31 - 1, would come out just above one half and could round
    // to 1. At 64 it is about a quarter, which rounds to 0 in the nearest mode.
    mapScaled<double>(pSrcDst, size_t(len), scaleFactor > 62 ? 64 : scaleFactor, productPlus, pSrc1, pSrc2, pSrcDst);
    return zelOk;
}

} // namespace zel
