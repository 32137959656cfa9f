// The forms in which the arithmetic functions come: two vectors or a vector and a constant, into a third vector or
// in place, with or without a scale factor. A row of a table names an operation and a type, a macro makes the
// exports.
//
// An operation is a generic function object on two elements, called as op(first, second): pSrc1 and pSrc2, pSrc and
// pSrcDst, or val and the element. It works on single elements and on vectors of them (see map and mapScaled). One with
// a faster way or an exception for some types has an apply() or applyScaled() of its own.
#pragma once

#include "frame/complex.h"
#include "frame/memory.h"
#include "frame/scale.h"

namespace zel {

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

// zelsNAME_TYPE and zelsNAME_TYPE_I
#define VECTORS(name, type, op)                                                                                        \
    ZelStatus zels##name##_##type(const Zel##type* pSrc1, const Zel##type* pSrc2, Zel##type* pDst, int len)            \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc1, pSrc2, pDst)) return status;                                          \
        return apply(op, pSrc1, pSrc2, pDst, len);                                                                     \
    }                                                                                                                  \
    ZelStatus zels##name##_##type##_I(const Zel##type* pSrc, Zel##type* pSrcDst, int len)                              \
    {                                                                                                                  \
        return zels##name##_##type(pSrc, pSrcDst, pSrcDst, len);                                                       \
    }

// zelsNAME_TYPE_Sfs and zelsNAME_TYPE_ISfs
#define VECTORS_SCALED(name, type, op)                                                                                 \
    ZelStatus zels##name##_##type##_Sfs(const Zel##type* pSrc1, const Zel##type* pSrc2, Zel##type* pDst, int len,      \
                                        int scaleFactor)                                                               \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc1, pSrc2, pDst)) return status;                                          \
        return applyScaled(op, pSrc1, pSrc2, pDst, len, scaleFactor);                                                  \
    }                                                                                                                  \
    ZelStatus zels##name##_##type##_ISfs(const Zel##type* pSrc, Zel##type* pSrcDst, int len, int scaleFactor)          \
    {                                                                                                                  \
        return zels##name##_##type##_Sfs(pSrc, pSrcDst, pSrcDst, len, scaleFactor);                                    \
    }

// zelsNAME_TYPE and zelsNAME_TYPE_I with a constant
#define CONSTANT(name, type, op)                                                                                       \
    ZelStatus zels##name##_##type(const Zel##type* pSrc, Zel##type val, Zel##type* pDst, int len)                      \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        return apply(op, constant(val), pSrc, pDst, len);                                                              \
    }                                                                                                                  \
    ZelStatus zels##name##_##type##_I(Zel##type val, Zel##type* pSrcDst, int len)                                      \
    {                                                                                                                  \
        return zels##name##_##type(pSrcDst, val, pSrcDst, len);                                                        \
    }

// zelsNAME_TYPE_Sfs and zelsNAME_TYPE_ISfs with a constant
#define CONSTANT_SCALED(name, type, op)                                                                                \
    ZelStatus zels##name##_##type##_Sfs(const Zel##type* pSrc, Zel##type val, Zel##type* pDst, int len,                \
                                        int scaleFactor)                                                               \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        return applyScaled(op, constant(val), pSrc, pDst, len, scaleFactor);                                           \
    }                                                                                                                  \
    ZelStatus zels##name##_##type##_ISfs(Zel##type val, Zel##type* pSrcDst, int len, int scaleFactor)                  \
    {                                                                                                                  \
        return zels##name##_##type##_Sfs(pSrcDst, val, pSrcDst, len, scaleFactor);                                     \
    }

} // namespace zel
