// What the thresholds share: their forms, and two ways to make an operation for map() of one on whole vectors.
#pragma once

#include <math.h>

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
    return Vec<T>(Bits<T>(magnitude > level ? magnitude : level) | signs);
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

// The rare way for a group: rule takes and gives a single element.
template <class C, class Rule>
__attribute__((noinline)) Group<Part<C>> oneByOne(Vec<Part<C>> re, Vec<Part<C>> im, Rule rule)
{
    for (size_t k = 0; k < lanes<Part<C>>; ++k) {
        const C y = rule(C{re[k], im[k]});
        re[k] = y.re, im[k] = y.im;
    }
    return {re, im};
}

// A complex number as (re, im) * 2^exponent, where the squares of re and im can't leave the range of T.
template <class T>
struct Reduced {
    T re, im;
    int exponent;

    Reduced(T x, T y)
    {
        frexp(fmax(fabs(x), fabs(y)), &exponent);
        re = scalbn(x, -exponent), im = scalbn(y, -exponent);
        if ((isinf(x) || isinf(y)) && !isunordered(x, y))
            re = copysign(T(isinf(x)), x), im = copysign(T(isinf(y)), y), exponent = 1 << 20;
    }
    T squares() const { return re * re + im * im; }
    T magnitude() const { return sqrt(squares()); }
    T alike(T level) const { return scalbn(level, -exponent); } // to compare with magnitude()
};

// Out of place and in place. kernel(src, dst, len, level, ...) tests the levels and gives the status.
#define THRESHOLD(name, inPlace, T, kernel)                                                                            \
    ZelStatus name(const T* pSrc, T* pDst, int len, Part<T> level)                                                     \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        return kernel(pSrc, pDst, len, level);                                                                         \
    }                                                                                                                  \
    ZelStatus inPlace(T* pSrcDst, int len, Part<T> level) { return name(pSrcDst, pSrcDst, len, level); }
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
