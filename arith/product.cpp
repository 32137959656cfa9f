// Products and squares.
#include "zelsp.h"

#include "arith/forms.h"
#include "frame/memory.h"

namespace zel {

struct Times {
    template <class T>
    T operator()(T a, T b) const
    {
        return a * b;
    }
};

// Callers count on exact copies and zeros here: a factor of 1 keeps every bit, a factor of 0 clears
// infinities and NaNs too.
template <class T>
static ZelStatus apply(Times times, Constant<T> val, const T* src, T* dst, int len)
{
    const size_t n = size_t(len);
    if (val.even == 0)
        zeroBytes(dst, n * sizeof(T));
    else if (val.even != 1)
        map(dst, n, times, val, src);
    else if (src != dst)
        copyBytes(src, dst, n * sizeof(T));
    return zelOk;
}

// clang-format off
VECTORS(Mul, 32f, Times())
VECTORS(Mul, 64f, Times())
VECTORS(Mul, 32fc, ComplexTimes())
VECTORS(Mul, 64fc, ComplexTimes())
CONSTANT(MulC, 32f, Times())
CONSTANT(MulC, 64f, Times())
CONSTANT(MulC, 32fc, ComplexTimes())
CONSTANT(MulC, 64fc, ComplexTimes())
// clang-format on

ZelStatus zelsMul_32f32fc(const Zel32f* pSrc1, const Zel32fc* pSrc2, Zel32fc* pDst, int len)
{
    if (ZelStatus status = check(len, pSrc1, pSrc2, pDst)) return status;
    map(realParts(pDst), size_t(len) * 2, Times(), ForBothParts<Zel32f>{pSrc1}, realParts(pSrc2));
    return zelOk;
}
ZelStatus zelsMul_32f32fc_I(const Zel32f* pSrc, Zel32fc* pSrcDst, int len)
{
    return zelsMul_32f32fc(pSrc, pSrcDst, pSrcDst, len);
}

} // namespace zel
