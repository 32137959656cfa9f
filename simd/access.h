// Element access and vectors of 16 bytes.
#pragma once

#include <stddef.h>
#include <stdint.h>
#include <string.h>

#include <type_traits>

#include "zelsp/types.h"

#if defined(__FAST_MATH__) || __FINITE_MATH_ONLY__ || defined(__ASSOCIATIVE_MATH__) || defined(__RECIPROCAL_MATH__) || \
    defined(__NO_SIGNED_ZEROS__) || __FLT_EVAL_METHOD__ > 0
#error "zelSP needs IEEE arithmetic in SSE registers: compile it without -ffast-math and its relatives"
#endif

// Sums and butterflies stay in registers only where all that touches them is inlined.
#define ZEL_INLINE inline __attribute__((always_inline))

namespace zel {

// A caller's array may start at any byte address, and a compiler that vectorises a loop over plain pointers relies
// on their alignment. So elements are read and written through load and store.
template <class T>
struct __attribute__((packed, may_alias)) Loose {
    T value;
};

template <class T>
inline T load(const T* p)
{
    return reinterpret_cast<const Loose<T>*>(p)->value;
}

template <class T>
inline void store(T* p, T value)
{
    reinterpret_cast<Loose<T>*>(p)->value = value;
}

// Vec<T>: 16 bytes of T, with the compiler's own operators.
template <class T>
struct VecOf {
    typedef T type __attribute__((vector_size(16)));
};
template <class T>
using Vec = typename VecOf<T>::type;

template <class T>
constexpr size_t lanes = 16 / sizeof(T);

template <class V>
inline V loadAs(const void* p)
{
    V v;
    memcpy(&v, p, sizeof v);
    return v;
}

template <class T>
inline Vec<T> loadVec(const T* p)
{
    return loadAs<Vec<T>>(p);
}

template <class T>
inline void storeVec(T* p, Vec<T> v)
{
    memcpy(p, &v, sizeof v);
}

// Another view of the same bits.
template <class To, class From>
inline To bitCast(From from)
{
    static_assert(sizeof(To) == sizeof(From));
    To to;
    memcpy(&to, &from, sizeof to);
    return to;
}

// A complex type's real one, its own for the others; and how many of them make an element.
// clang-format off
template <class T> struct PartOf { using type = T; };
template <> struct PartOf<Zel8sc> { using type = Zel8s; };
template <> struct PartOf<Zel16sc> { using type = Zel16s; };
template <> struct PartOf<Zel32sc> { using type = Zel32s; };
template <> struct PartOf<Zel64sc> { using type = Zel64s; };
template <> struct PartOf<Zel32fc> { using type = Zel32f; };
template <> struct PartOf<Zel64fc> { using type = Zel64f; };
// clang-format on
template <class T>
using Part = typename PartOf<T>::type;
template <class T>
constexpr int parts = sizeof(T) / sizeof(Part<T>);

// The complex type of a precision, and the unsigned integer with as many bits as T.
template <class T>
using ComplexOf = std::conditional_t<sizeof(T) == 4, Zel32fc, Zel64fc>;
template <class T>
using Word = std::conditional_t<sizeof(T) <= 2, std::conditional_t<sizeof(T) == 1, Zel8u, Zel16u>,
                                std::conditional_t<sizeof(T) == 4, Zel32u, Zel64u>>;

// f of a real number, or of both parts of a complex one, as a To.
template <class To, class From, class F>
inline To byParts(From x, F f)
{
    if constexpr (parts<To> == 2)
        return {Part<To>(f(x.re)), Part<To>(f(x.im))};
    else
        return To(f(x));
}

// A cast that also takes complex numbers.
template <class To, class From>
inline To castTo(From x)
{
    return byParts<To>(x, [](auto part) { return part; });
}

// The value 2^n, n from -1022 to 1023.
inline double powerOfTwo(int n) { return bitCast<double>(uint64_t(n + 1023) << 52); }

} // namespace zel
