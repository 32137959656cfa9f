// The Cauchy error function and its derivatives.
#include "zelsp.h"

#include "frame/forms.h"

namespace zel {
namespace {

template <class... T>
ZelStatus checkCauchy(int len, Zel32f param, const T*... arrays)
{
    if (ZelStatus status = check(len, arrays...)) return status;
    return param <= 0 ? zelErrCauchyParam : zelOk;
}

} // namespace

ZelStatus zelsCauchy_32f_I(Zel32f* pSrcDst, int len, Zel32f param)
{
    if (ZelStatus status = checkCauchy(len, param, pSrcDst)) return status;
    const float inverse = 1 / param;
    const auto argument = [=](auto x) { return (x * inverse) * (x * inverse) + 1; };
    map(pSrcDst, size_t(len), argument, pSrcDst);
    zelsLn_32f_I(pSrcDst, len);
    return zelsMulC_32f_I(0.5f, pSrcDst, len);
}

ZelStatus zelsCauchyD_32f_I(Zel32f* pSrcDst, int len, Zel32f param)
{
    if (ZelStatus status = checkCauchy(len, param, pSrcDst)) return status;
    const auto derivative = [square = param * param](auto x) { return x / (x * x + square); };
    map(pSrcDst, size_t(len), derivative, pSrcDst);
    return zelOk;
}

ZelStatus zelsCauchyDD2_32f_I(Zel32f* pSrcDst, Zel32f* pDeriv2, int len, Zel32f param)
{
    if (ZelStatus status = checkCauchy(len, param, pSrcDst, pDeriv2)) return status;
    const float square = param * param;
    for (size_t i = 0; i < size_t(len); ++i) { // one loop, so that both results share the division
        const float x = load(pSrcDst + i), inverse = 1 / (square + x * x);
        const float first = x * inverse, second = (inverse * inverse) * (square - x * x);
        // Where the denominator overflows, `second` may be 0 times infinity. Both derivatives vanish there, so the
        // first stands for both. A mask chooses, since a branch would keep the loop from being vectorised.
        const Zel32u overflowed = -Zel32u(inverse == 0);
        store(pSrcDst + i, first);
        store(pDeriv2 + i,
              bitCast<float>((bitCast<Zel32u>(first) & overflowed) | (bitCast<Zel32u>(second) & ~overflowed)));
    }
    return zelOk;
}

} // namespace zel
