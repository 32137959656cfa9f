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
        store(pSrcDst + i, x * inverse);
        store(pDeriv2 + i, (inverse * inverse) * (square - x * x));
    }
    return zelOk;
}

} // namespace zel
