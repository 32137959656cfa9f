// Arithmetic on the lanes of vectors, beside their operators.
#pragma once

#include <type_traits>

#include <emmintrin.h>

#include "simd/access.h"

namespace zel {

// The bits of a vector's lanes as integers: with a sign, like the results of comparisons; and without, for sums and
// shifts that wrap around.
template <class T>
using Bits = Vec<std::make_signed_t<Word<T>>>;
template <class T>
using Words = Vec<Word<T>>;

template <class T>
constexpr Vec<T> splat(T x)
{
    return x - Vec<T>{};
}

// Two floats, or one double, in both halves of a vector.
template <class T>
inline Vec<T> loadTwice(const T* p)
{
    return Vec<T>(_mm_set1_pd(loadAs<double>(p)));
}

inline Vec<float> absolute(Vec<float> x) { return _mm_andnot_ps(_mm_set1_ps(-0.0f), x); }
inline Vec<double> absolute(Vec<double> x) { return _mm_andnot_pd(_mm_set1_pd(-0.0), x); }
inline Vec<float> squareRoot(Vec<float> x) { return _mm_sqrt_ps(x); }
inline Vec<double> squareRoot(Vec<double> x) { return _mm_sqrt_pd(x); }

// Lane by lane. Where the operands are equal or one is a NaN, both give the second.
template <class V>
inline V smaller(V a, V b)
{
    return a < b ? a : b;
}
template <class V>
inline V larger(V a, V b)
{
    return a > b ? a : b;
}
inline Vec<float> smaller(Vec<float> a, Vec<float> b) { return _mm_min_ps(a, b); }
inline Vec<float> larger(Vec<float> a, Vec<float> b) { return _mm_max_ps(a, b); }
inline Vec<double> smaller(Vec<double> a, Vec<double> b) { return _mm_min_pd(a, b); }
inline Vec<double> larger(Vec<double> a, Vec<double> b) { return _mm_max_pd(a, b); }

// (a * x + b) * x + ..., for a vector or a single number
template <class V, class T, class... More>
inline V horner(V x, T a, T b, More... more)
{
    V sum = a * x + b;
    ((sum = sum * x + T(more)), ...);
    return sum;
}

// The lanes of two vectors in turn, and every second one of them, the even ones or (k = 1) the odd ones. For lanes of
// 32 and 64 bits.
template <class V>
inline V firstPairs(V a, V b)
{
    if constexpr (sizeof(a[0]) == 4) return V(_mm_unpacklo_ps(__m128(a), __m128(b)));
    return V(_mm_unpacklo_pd(__m128d(a), __m128d(b)));
}
template <class V>
inline V lastPairs(V a, V b)
{
    if constexpr (sizeof(a[0]) == 4) return V(_mm_unpackhi_ps(__m128(a), __m128(b)));
    return V(_mm_unpackhi_pd(__m128d(a), __m128d(b)));
}
template <int k, class V>
inline V everySecond(V a, V b)
{
    if constexpr (sizeof(a[0]) == 4) return V(_mm_shuffle_ps(__m128(a), __m128(b), k ? 0xDD : 0x88));
    return k ? lastPairs(a, b) : firstPairs(a, b);
}

// The lanes with these numbers; those of b count on behind those of a.
template <int... lane, class V>
ZEL_INLINE V shuffle(V a, V b)
{
#ifdef __clang__
    return __builtin_shufflevector(a, b, lane...);
#else // which g++ has only from version 12 on
    return __builtin_shuffle(a, b, Bits<std::decay_t<decltype(a[0])>>{lane...});
#endif
}
template <int... lane, class V>
ZEL_INLINE V shuffle(V a)
{
    return shuffle<lane...>(a, a);
}

// The lanes in the opposite order.
inline Vec<float> reversed(Vec<float> x) { return shuffle<3, 2, 1, 0>(x); }
inline Vec<double> reversed(Vec<double> x) { return shuffle<1, 0>(x); }

// The lanes of a vector as numbers, read from memory. To get them out of a register costs more, and gcc does that with
// an instruction that waits for the result of an older one.
template <class T>
class InMemory {
public:
    explicit InMemory(Vec<T> x) : x(x) { asm("" : "+m"(this->x)); }
    T operator[](int i) const { return reinterpret_cast<const T*>(&x)[i]; }

private:
    Vec<T> x;
};

// A bit for each lane: its sign.
inline int laneMask(Bits<float> m) { return _mm_movemask_ps(__m128(m)); }
inline int laneMask(Bits<double> m) { return _mm_movemask_pd(__m128d(m)); }

template <class V>
inline V flipSign(V x, Bits<std::decay_t<decltype(x[0])>> signs) // signs: the sign bits to invert
{
    return V(decltype(signs)(x) ^ signs);
}

} // namespace zel
