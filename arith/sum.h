// Sums and differences, and the ways in which they are faster than by the common loops.
#pragma once

#include "frame/forms.h"

namespace zel {

// A sum of two numbers, each with its sign.
template <int first, int second>
struct Sum {
    template <class T>
    T operator()(T a, T b) const
    {
        return first < 0 ? b - a : second < 0 ? a - b : a + b;
    }
};
inline constexpr Sum<1, 1> plus;
inline constexpr Sum<-1, 1> minus; // pSrc1 is taken from pSrc2, val from pSrc
inline constexpr Sum<1, -1> minusReversed;

// Where the result of a sum has the wrong sign, it becomes the limit on the other side.
inline __m128i limitOverflow(__m128i x, __m128i overflow)
{
    const __m128i wrong = _mm_srai_epi32(overflow, 31), limit = __m128i((Int4(x) >> 31) ^ INT32_MIN);
    return (x & ~wrong) | (limit & wrong);
}
inline __m128i addLimited(__m128i a, __m128i b)
{
    const __m128i sum = _mm_add_epi32(a, b);
    return limitOverflow(sum, (a ^ sum) & (b ^ sum));
}
inline __m128i subLimited(__m128i a, __m128i b)
{
    const __m128i difference = _mm_sub_epi32(a, b);
    return limitOverflow(difference, (a ^ b) & (a ^ difference));
}

// The same, limited to the range of the type.
template <int first, int second>
struct LimitedSum {
#define LIMITED(type, add, sub)                                                                                        \
    Vec<Zel##type> operator()(Vec<Zel##type> a, Vec<Zel##type> b) const                                                \
    {                                                                                                                  \
        const __m128i x = __m128i(a), y = __m128i(b);                                                                  \
        return Vec<Zel##type>(first < 0 ? sub(y, x) : second < 0 ? sub(x, y) : add(x, y));                             \
    }
    LIMITED(8u, _mm_adds_epu8, _mm_subs_epu8)
    LIMITED(8s, _mm_adds_epi8, _mm_subs_epi8)
    LIMITED(16s, _mm_adds_epi16, _mm_subs_epi16)
    LIMITED(16u, _mm_adds_epu16, _mm_subs_epu16)
    LIMITED(32s, addLimited, subLimited)
#undef LIMITED
};

template <int first, class T>
inline std::enable_if_t<std::is_floating_point_v<T>, ZelStatus> apply(Sum<first, 1> op, Constant<T> val, const T* src,
                                                                      T* dst, int len)
{
    if (val.even == 0) return keep(src, dst, len);
    map(dst, size_t(len), op, val, src);
    return zelOk;
}

// dst[i] = op(src[i]...), a vector at a time; false if the vectors are too short for that, or overlap.
template <class D, class Op, class... S>
inline bool mapVecs(D* dst, size_t n, Op op, S... src)
{
    if (n < lanes<D> || !(keepsPace(dst, src, n * sizeof(D)) && ...)) return false;
    inSteps<lanes<D>>(dst, n, [=](D* to, size_t i) { storeVec(to, op(vecAt<Vec<D>>(src, i)...)); });
    return true;
}

template <int first, int second, class A, class B, class T>
inline ZelStatus applyScaled(Sum<first, second> op, A a, B b, T* dst, int len, int scaleFactor)
{
    if constexpr (second == 1 && std::is_same_v<A, Constant<Part<T>>>)
        if (scaleFactor == 0 && a.even == 0) return keep(b, dst, len);
    // Beyond the bits of a sum all results are 0, and the sources aren't read.
    if (scaleFactor > std::numeric_limits<Part<T>>::digits + 1) {
        // The parts of 32-bit complex elements are counted in an int then.
        if (std::is_same_v<A, Constant<Zel32sc>> && len >= 1 << 30) return zelErrSize;
        zeroBytes(dst, size_t(len) * sizeof(T));
        return zelOk;
    }
    // Few doublings take less time than wider numbers.
    constexpr int doublings = sizeof(Part<T>) == 4 ? 0 : 5;
    const auto doubledSum = [=](auto x, auto y) {
        auto sum = LimitedSum<first, second>()(x, y);
        for (int i = scaleFactor; i < 0; ++i) sum = LimitedSum<1, 1>()(sum, sum);
        return sum;
    };
    if (scaleFactor > 0 || scaleFactor < -doublings ||
        !mapVecs(realParts(dst), size_t(len) * parts<T>, doubledSum, realParts(a), realParts(b)))
        mapScaled<typename WideFor<T, decltype(op)>::type>(dst, size_t(len), scaleFactor, op, a, b);
    return zelOk;
}

} // namespace zel
