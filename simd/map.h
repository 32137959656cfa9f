// What the element-wise functions are made of: a loop that calls an operation for all elements.
//   map()        results of any type, as the operation gives them
//   mapQuads()   integers, also of several types, limited to the range of the results' (simd/quads.h)
//   mapScaled()  the same with a scale factor (simd/scale.h)
#pragma once

#include <type_traits>

#include <tmmintrin.h>

#include "simd/access.h"

namespace zel {

// What a loop reads: a vector, given as a pointer, or one value for all elements. A complex value, taken as two real
// elements, alternates between its parts. complex/parts.h adds another source, with the functions that one needs.
template <class T>
struct Constant {
    T even, odd;
};
template <class T>
inline Constant<T> constant(T value)
{
    return {value, value};
}

// A real vector beside a complex one, taken as reals: each element stands for both parts.
template <class T>
struct ForBothParts {
    const T* p;
};

template <class T>
T elementOf(const T*);
template <class T>
T elementOf(ForBothParts<T>);
template <class T>
T elementOf(Constant<T>);
template <class Source>
using Element = decltype(elementOf(Source()));

// A complex vector as one of twice as many real elements.
template <class T>
inline auto realParts(T* p)
{
    using P = std::conditional_t<std::is_const_v<T>, const Part<std::remove_const_t<T>>, Part<T>>;
    return reinterpret_cast<P*>(p);
}
template <class T>
inline Constant<Part<T>> realParts(Constant<T> c)
{
    if constexpr (parts<T> == 2)
        return {c.even.re, c.even.im};
    else
        return c;
}
template <class T>
inline ForBothParts<T> realParts(ForBothParts<T> src)
{
    return src;
}

template <class T>
inline T at(const T* src, size_t i)
{
    return load(src + i);
}
template <class T>
inline T at(ForBothParts<T> src, size_t i)
{
    return load(src.p + i / 2);
}
template <class T>
inline T at(Constant<T> src, size_t i)
{
    return i & 1 ? src.odd : src.even;
}

// As many bytes as V has, from element i on, which is even.
template <class V, class T>
inline V vecAt(const T* src, size_t i)
{
    return loadAs<V>(src + i);
}
template <class V, class T>
inline V vecAt(ForBothParts<T> src, size_t i)
{
    static_assert(sizeof(T) == 4);
    const __m128i v = _mm_loadl_epi64(reinterpret_cast<const __m128i*>(src.p + i / 2));
    return V(_mm_unpacklo_epi32(v, v));
}
template <class V, class T>
inline V vecAt(Constant<T> src, size_t)
{
    T t[sizeof(V) / sizeof(T)];
    for (size_t i = 0; i < sizeof(V) / sizeof(T); ++i) t[i] = at(src, i);
    return loadAs<V>(t);
}

// Writing `step` bytes of dst at once doesn't overtake the reads of src: dst doesn't start within them.
template <class D, class T>
inline bool keepsPace(const D* dst, const T* src, size_t step)
{
    return uintptr_t(dst) - uintptr_t(src) - 1 >= step - 1;
}
template <class D, class T>
inline bool keepsPace(const D*, ForBothParts<T>, size_t)
{
    return true; // of another type than dst, it can't overlap it
}
template <class D, class T>
inline bool keepsPace(const D*, Constant<T>, size_t)
{
    return true;
}

template <class Op, class = void>
constexpr size_t stepOf = 1;
template <class Op>
constexpr size_t stepOf<Op, std::void_t<decltype(Op::step)>> = Op::step;

// dst[i] = op(src[i]...) for i = 0, 1, ... n - 1, as if one after the other, whatever overlaps.
//
// op takes and gives single elements, and the compiler vectorises the loop. Where it can't do that well, op is a
// generic or overloaded function object that also takes a Vec of each source's elements and gives a Vec<D>. The Vec
// of complex elements has their parts in turn.
//
// An op may also have a constant `step` and a function block(dst, src...) for so many elements at once, of any types.
// The vectors must not overlap then, unless they start at the same address and D isn't the wider type.
// See vmath/lift.h.
template <class D, class Op, class... S>
inline void map(D* dst, size_t n, Op op, S... src)
{
    size_t i = 0;
    if constexpr (stepOf<Op> != 1) {
        for (; i + Op::step <= n; i += Op::step) op.block(dst + i, src + i...);
        for (; i < n; ++i) store(dst + i, op(load(src + i)...));
        return;
    }
    if constexpr (sizeof(D) == 16) { // a vector by itself
#pragma GCC unroll 4
        for (; i < n; ++i) store(dst + i, D(op(at(src, i)...)));
    } else if constexpr ((std::is_arithmetic_v<Part<D>> && ... &&
                          (std::is_arithmetic_v<Part<Element<S>>> && sizeof(Element<S>) == sizeof(D)))) {
        if constexpr (std::is_invocable_r_v<Vec<Part<D>>, Op, Vec<Part<Element<S>>>...>) {
            if ((keepsPace(dst, src, 16) && ...))
#pragma GCC unroll 4
                for (; i + lanes<D> <= n; i += lanes<D>)
                    storeVec(realParts(dst + i), op(vecAt<Vec<Part<Element<S>>>>(src, i)...));
            for (; i < n; ++i) {
                store(dst + i, D(op(at(src, i)...)));
                asm(""); // keeps the compiler from vectorising what is left
            }
            return;
        }
    }
    for (; i < n; ++i) store(dst + i, D(op(at(src, i)...)));
}

} // namespace zel
