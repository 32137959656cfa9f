// Natural logarithms of floating-point numbers, and their sum.
#include "vmath/ln.h"

#include <algorithm>
#include <float.h>
#include <math.h>

#include "frame/forms.h"
#include "simd/fpenv.h"
#include "vmath/vmath.h"
#include "zelsp.h"

namespace zel {
namespace {

struct LnKernel {
    using T = double;
    ZelStatus status = zelOk; // by the first element that is 0 or negative

    // All but numbers whose upper half says positive and finite
    static Bits<double> odd(Vec<double> x)
    {
        return ~Bits<double>(Vec<int32_t>(Words<float>(x) + INT32_MAX) < -0x100001);
    }
    static Vec<double> main(Vec<double> x) { return ln(x); }

    double one(double x, size_t)
    {
        const int32_t upper = int32_t(bitCast<int64_t>(x) >> 32);
        if (upper > 0) return x + x; // infinity or not a number
        if (status == zelOk) status = upper == 0 ? zelWarnLnZeroArg : zelWarnLnNegArg;
        return upper == 0 ? -INFINITY : -NAN;
    }
};

ZelStatus lnAll(const Zel32f* src, Zel32f* dst, int len)
{
    const int32_t error = vmLn_32f(src, dst, len);
    return error == 0 ? zelOk : error == vmErrSingularity ? zelWarnLnZeroArg : zelWarnLnNegArg;
}

ZelStatus lnAll(const Zel64f* src, Zel64f* dst, int len)
{
    LnKernel kernel;
    run(kernel, src, dst, len);
    return kernel.status;
}

ZelStatus lnAll(const Zel64f* src, Zel32f* dst, int len)
{
    LnKernel kernel;
    Zel64f buffer[piece];
    for (int i = 0, n; i < len; i += n) {
        n = std::min(len - i, piece);
        run(kernel, src + i, buffer, n);
        convert(buffer, dst + i, n);
    }
    return kernel.status;
}

// The logarithm of the product of n positive and finite numbers, at most `piece`, followed by 1, 1, 1: the fractions
// are multiplied, the exponents added.
double lnOfProduct(const double* x, int n)
{
    using D2 = Vec<double>;
    using L2 = Words<double>;
    const uint64_t one = bitCast<uint64_t>(1.0), fraction = (uint64_t(1) << 52) - 1;
    D2 a = splat(1.0), b = a;
    L2 sum = {};
    int i = 0;
    for (; i < n; i += 4) {
        const L2 p = L2(loadVec(x + i)), q = L2(loadVec(x + i + 2));
        a *= D2((p & fraction) | one), b *= D2((q & fraction) | one);
        sum += (p >> 52) + (q >> 52);
    }
    a *= b;
    // As much of the exponent as fits goes back into the product, so that the logarithm of a number next to 1 is exact.
    const int exponent = int(sum[0] + sum[1]) - 1023 * i, fits = std::clamp(exponent, -1000, 500);
    return ln(splat(a[0] * a[1] * powerOfTwo(fits)))[0] + (exponent - fits) * ln2;
}

template <class T, class D>
ZelStatus sumLn(const T* src, int len, D* sum)
{
    if (ZelStatus status = check(len, src, sum)) return status;
    const auto end = [=](double result, ZelStatus status) { return store(sum, D(result)), status; };
    const MxcsrScope silent(mxcsrMasks, mxcsrMasks); // for what isn't a number
    double total = 0, x[piece + 3];
    for (int i = 0, n; i < len; i += n) {
        n = std::min(len - i, piece);
        convert(src + i, x, n);
        x[n] = x[n + 1] = x[n + 2] = 1;
        int ordinary = 0;
        for (int k = 0; k < n; ++k) ordinary += x[k] > 0 && x[k] <= DBL_MAX;
        for (int k = 0; k < n && ordinary < n; ++k) {
            if (x[k] != x[k] && !signbit(x[k])) return end(-NAN, zelOk);
            if (signbit(x[k])) return end(-NAN, zelWarnLnNegArg);
            if (x[k] == 0) return end(-INFINITY, zelWarnLnZeroArg);
            if (x[k] > DBL_MAX) total = x[k], x[k] = 1;
        }
        total += lnOfProduct(x, n);
    }
    return end(total, zelOk);
}

} // namespace

UNARY(zelsLn_32f, zelsLn_32f_I, Zel32f, lnAll)
UNARY(zelsLn_64f, zelsLn_64f_I, Zel64f, lnAll)
INTO(zelsLn_64f32f, Zel64f, Zel32f, lnAll)

ZelStatus zelsSumLn_32f(const Zel32f* pSrc, int len, Zel32f* pSum) { return sumLn(pSrc, len, pSum); }
ZelStatus zelsSumLn_64f(const Zel64f* pSrc, int len, Zel64f* pSum) { return sumLn(pSrc, len, pSum); }
ZelStatus zelsSumLn_32f64f(const Zel32f* pSrc, int len, Zel64f* pSum) { return sumLn(pSrc, len, pSum); }
ZelStatus zelsSumLn_16s32f(const Zel16s* pSrc, int len, Zel32f* pSum) { return sumLn(pSrc, len, pSum); }

} // namespace zel
