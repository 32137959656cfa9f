// The forms in which functions of several families come. A row of a table spells out the names of its exports, their
// types and what does the work; the macro adds the signatures and the checks. Forms that only one family has stand
// above its table.
#pragma once

#include "frame/memory.h"
#include "simd/complex.h"
#include "simd/scale.h"

namespace zel {

// The checks of nearly every function: the pointers, in order, then the length.
template <class... T>
inline ZelStatus check(int len, const T*... p)
{
    if ((!p || ...)) return zelErrNullPtr;
    return len < 1 ? zelErrSize : zelOk;
}

// ---- functions of one vector: kernel(src, dst, len) or kernel(src, dst, len, scaleFactor) gives the status ----

#define INTO(name, S, D, kernel)                                                                                       \
    ZelStatus name(const S* pSrc, D* pDst, int len)                                                                    \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        return kernel(pSrc, pDst, len);                                                                                \
    }
#define INTO_SCALED(name, S, D, kernel)                                                                                \
    ZelStatus name(const S* pSrc, D* pDst, int len, int scaleFactor)                                                   \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        return kernel(pSrc, pDst, len, scaleFactor);                                                                   \
    }
#define UNARY(name, inPlace, T, kernel)                                                                                \
    INTO(name, T, T, kernel)                                                                                           \
    ZelStatus inPlace(T* pSrcDst, int len) { return name(pSrcDst, pSrcDst, len); }
// With one more argument, of type P: kernel(src, dst, len, parameter).
#define UNARY_WITH(name, inPlace, T, P, kernel)                                                                        \
    ZelStatus name(const T* pSrc, T* pDst, int len, P parameter)                                                       \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        return kernel(pSrc, pDst, len, parameter);                                                                     \
    }                                                                                                                  \
    ZelStatus inPlace(T* pSrcDst, int len, P parameter) { return name(pSrcDst, pSrcDst, len, parameter); }
#define UNARY_SCALED(name, inPlace, T, kernel) UNARY_WITH(name, inPlace, T, int, kernel)

// ---- functions of two vectors, or of a vector and a constant ----
//
// An operation is a generic function object on two elements, called as op(first, second): pSrc1 and pSrc2, pSrc and
// pSrcDst, or val and the element. It works on single elements and on vectors of them (see map and mapScaled). One with
// a faster way or an exception for some types has an apply() or applyScaled() of its own.

// Wide enough for an exact sum of two elements, or what the operation asks for as its Wide.
template <class T, class Op, class = void>
struct WideFor {
    using type = std::conditional_t<sizeof(Part<T>) == 4, double, int>;
};
template <class T, class Op>
struct WideFor<T, Op, std::void_t<typename Op::Wide>> {
    using type = typename Op::Wide;
};

// A complex vector is worked on as one of reals, but for operations on whole complex elements.
template <class T, class Op, class A, class B>
inline ZelStatus apply(Op op, A a, B b, T* dst, int len)
{
    if constexpr (std::is_base_of_v<OnComplex, Op>)
        map(dst, size_t(len), op, a, b);
    else
        map(realParts(dst), size_t(len) * parts<T>, op, realParts(a), realParts(b));
    return zelOk;
}

template <class T, class Op, class A, class B>
inline ZelStatus applyScaled(Op op, A a, B b, T* dst, int len, int scaleFactor)
{
    mapScaled<typename WideFor<T, Op>::type>(dst, size_t(len), scaleFactor, op, a, b);
    return zelOk;
}

// A constant that changes nothing keeps every bit, in a zero's sign and in a signalling NaN too. In place nothing is
// written.
template <class T>
inline ZelStatus keep(const T* src, T* dst, int len)
{
    if (src != dst) copyBytes(src, dst, size_t(len) * sizeof(T));
    return zelOk;
}

#define VECTORS(name, inPlace, T, op)                                                                                  \
    ZelStatus name(const T* pSrc1, const T* pSrc2, T* pDst, int len)                                                   \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc1, pSrc2, pDst)) return status;                                          \
        return apply(op, pSrc1, pSrc2, pDst, len);                                                                     \
    }                                                                                                                  \
    ZelStatus inPlace(const T* pSrc, T* pSrcDst, int len) { return name(pSrc, pSrcDst, pSrcDst, len); }
#define VECTORS_SCALED(name, inPlace, T, op)                                                                           \
    ZelStatus name(const T* pSrc1, const T* pSrc2, T* pDst, int len, int scaleFactor)                                  \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc1, pSrc2, pDst)) return status;                                          \
        return applyScaled(op, pSrc1, pSrc2, pDst, len, scaleFactor);                                                  \
    }                                                                                                                  \
    ZelStatus inPlace(const T* pSrc, T* pSrcDst, int len, int scaleFactor)                                             \
    {                                                                                                                  \
        return name(pSrc, pSrcDst, pSrcDst, len, scaleFactor);                                                         \
    }

#define CONSTANT(name, inPlace, T, op)                                                                                 \
    ZelStatus name(const T* pSrc, T val, T* pDst, int len)                                                             \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        return apply(op, constant(val), pSrc, pDst, len);                                                              \
    }                                                                                                                  \
    ZelStatus inPlace(T val, T* pSrcDst, int len) { return name(pSrcDst, val, pSrcDst, len); }
#define CONSTANT_SCALED(name, inPlace, T, op)                                                                          \
    ZelStatus name(const T* pSrc, T val, T* pDst, int len, int scaleFactor)                                            \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        return applyScaled(op, constant(val), pSrc, pDst, len, scaleFactor);                                           \
    }                                                                                                                  \
    ZelStatus inPlace(T val, T* pSrcDst, int len, int scaleFactor)                                                     \
    {                                                                                                                  \
        return name(pSrcDst, val, pSrcDst, len, scaleFactor);                                                          \
    }

} // namespace zel
