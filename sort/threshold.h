// What the thresholds share: their forms, and two ways to make an operation for map() of one on whole vectors.
#pragma once

#include <math.h>

#include <algorithm>
#include <limits>

#include "frame/forms.h"
#include "simd/lanes.h"
#include "zelsp/threshold.h"

namespace zel::threshold {

// What a threshold acts on: the elements below its level, or those above it.
enum Side { below, above };

// x in all lanes, bit for bit.
template <class T>
inline Vec<T> copies(T x)
{
    return vecAt<Vec<T>>(constant(x), 0);
}

// dst[i] = rule(src[i]), where rule takes and gives a Vec of real elements.
template <class T, class Rule>
inline void mapLanes(const T* src, T* dst, int len, Rule rule)
{
    struct Op {
        Rule rule;
        Vec<T> operator()(Vec<T> x) const { return rule(x); }
        T operator()(T x) const { return rule(copies(x))[0]; }
    };
    map(dst, size_t(len), Op{rule}, src);
}

// The magnitudes of floating-point lanes, but not below `level`, with their signs. A NaN counts as below.
template <class T>
inline Vec<T> awayFromZero(Vec<T> x, Vec<T> level)
{
    const Bits<T> signs = Bits<T>(x) & Bits<T>(copies(T(-0.0)));
    const Vec<T> magnitude = flipSign(x, signs);
    return Vec<T>(Bits<T>(larger(magnitude, level)) | signs);
}

// As many floating-point complex elements as a vector has lanes, their parts apart.
template <class T>
struct Group {
    Vec<T> re, im;

    Vec<T> squares() const { return re * re + im * im; }
};

// dst[i] = rule(src[i]), where rule takes and gives a Group.
template <class C, class Rule>
struct InGroups {
    using T = Part<C>;
    static constexpr size_t step = lanes<T>;
    Rule rule;

    void block(C* dst, const C* src) const
    {
        const Vec<T> a = loadVec(realParts(src)), b = loadVec(realParts(src) + step);
        const Group<T> y = rule(Group<T>{everySecond<0>(a, b), everySecond<1>(a, b)});
        storeVec(realParts(dst), firstPairs(y.re, y.im));
        storeVec(realParts(dst) + step, lastPairs(y.re, y.im));
    }
    C operator()(C z) const
    {
        const Group<T> y = rule(Group<T>{copies(z.re), copies(z.im)});
        return {y.re[0], y.im[0]};
    }
};
template <class C, class Rule>
inline void mapGroups(const C* src, C* dst, int len, Rule rule)
{
    map(dst, size_t(len), InGroups<C, Rule>{rule}, src);
}

// The rare way for a group (re, im): the lanes with a bit in `chosen` get their results from rule, which takes and
// gives a single element. The others keep (resultRe, resultIm).
template <class C, class V, class Rule>
__attribute__((noinline)) Group<Part<C>> oneByOne(int chosen, V re, V im, V resultRe, V resultIm, Rule rule)
{
    for (size_t k = 0; k < lanes<Part<C>>; ++k)
        if (chosen >> k & 1) {
            const C y = rule(C{re[k], im[k]});
            resultRe[k] = y.re, resultIm[k] = y.im;
        }
    return {resultRe, resultIm};
}

// A number whose products and quotients can't leave the range. Unlike long double, it obeys the SSE settings alone.
template <class T>
class Unbounded {
public:
    Unbounded(T x, int scale = 0) // x * 2^scale
    {
        if (x == 0)
            fraction = copysign(T(0), x), exponent = -endless;
        else if (isinf(x))
            fraction = copysign(T(0.5), x), exponent = endless;
        else
            fraction = frexp(x, &exponent), exponent += scale;
    }
    static Unbounded magnitude(Unbounded re, Unbounded im)
    {
        const int scale = std::max(re.exponent, im.exponent);
        const T x = re.over(scale), y = im.over(scale);
        return {sqrt(x * x + y * y), scale};
    }
    Unbounded operator*(Unbounded b) const { return {fraction * b.fraction, exponent + b.exponent}; }
    Unbounded operator/(Unbounded b) const { return {fraction / b.fraction, exponent - b.exponent}; }
    bool operator<(Unbounded b) const { return over(b.exponent) < b.fraction; }
    bool operator>=(Unbounded b) const { return over(b.exponent) >= b.fraction; }
    T value() const { return exponent < -endless / 2 ? fraction * 0 : over(0); } // 0, also when rounding up

private:
    static constexpr int endless = 1 << 20; // the exponent of an infinity
    T fraction;
    int exponent = 0;

    T over(int scale) const { return scalbn(fraction, exponent - scale); }
};

// Out of place and in place. kernel(src, dst, len, level, ...) tests the levels and gives the status.
#define THRESHOLD(name, inPlace, T, kernel) UNARY_WITH(name, inPlace, T, Part<T>, kernel)
#define THRESHOLD_WITH_VALUE(name, inPlace, T, kernel)                                                                 \
    ZelStatus name(const T* pSrc, T* pDst, int len, Part<T> level, T value)                                            \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        return kernel(pSrc, pDst, len, level, value);                                                                  \
    }                                                                                                                  \
    ZelStatus inPlace(T* pSrcDst, int len, Part<T> level, T value) { return name(pSrcDst, pSrcDst, len, level, value); }
#define THRESHOLD_BY_OPERATOR(name, inPlace, T, less, greater)                                                         \
    ZelStatus name(const T* pSrc, T* pDst, int len, Part<T> level, int relOp)                                          \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        if (relOp != zelCmpOpLess && relOp != zelCmpOpGreater) return zelErrBadArg;                                    \
        return (relOp == zelCmpOpLess ? less : greater)(pSrc, pDst, len, level);                                       \
    }                                                                                                                  \
    ZelStatus inPlace(T* pSrcDst, int len, Part<T> level, int relOp)                                                   \
    {                                                                                                                  \
        return name(pSrcDst, pSrcDst, len, level, relOp);                                                              \
    }

} // namespace zel::threshold
