// From a formula for whole vectors to an operation for map().
#pragma once

#include <emmintrin.h>

#include "frame/map.h"

namespace zel {

// The integers that hold the bits of a vector's lanes, and the results of comparisons.
template <class T>
using Bits = Vec<std::conditional_t<sizeof(T) == 4, int32_t, int64_t>>;

template <class T>
constexpr Vec<T> splat(T x)
{
    return x - Vec<T>{};
}

// (a * x + b) * x + ..., for a vector or a single number
template <class V, class T, class... More>
inline V horner(V x, T a, T b, More... more)
{
    V sum = a * x + b;
    ((sum = sum * x + T(more)), ...);
    return sum;
}

// A bit for each lane: its sign.
inline int laneMask(Bits<float> m) { return _mm_movemask_ps(__m128(m)); }
inline int laneMask(Bits<double> m) { return _mm_movemask_pd(__m128d(m)); }

template <class V>
inline V flipSign(V x, Bits<std::decay_t<decltype(x[0])>> signs) // signs: the sign bits to invert
{
    return V(decltype(signs)(x) ^ signs);
}

// A kernel K is made of
//   T                          the element type,
//   main(Vec<T> x, int& odd)   the formula for ordinary elements (1 is one), and a bit for each other lane,
//   one(T x, size_t i)         the result of such another element, the i-th of the array.
template <class K>
class Lift {
    using T = typename K::T;

public:
    explicit Lift(K& k) : k(k) {}

    Vec<T> operator()(Vec<T> x)
    {
        int odd = 0;
        Vec<T> y = k.main(x, odd);
        if (__builtin_expect(odd != 0, 0)) y = mend(k, x, y, odd, at);
        at += lanes<T>;
        return y;
    }

    T operator()(T x)
    {
        Vec<T> v = splat(T(1));
        v[0] = x;
        v = (*this)(v);
        at -= lanes<T> - 1;
        return v[0];
    }

private:
    __attribute__((noinline, cold)) static Vec<T> mend(K& k, Vec<T> x, Vec<T> y, int odd, size_t at)
    {
        for (size_t i = 0; i < lanes<T>; ++i)
            if (odd >> i & 1) y[i] = k.one(x[i], at + i);
        return y;
    }

    K& k;
    size_t at = 0;
};

template <class K, class T>
__attribute__((flatten)) inline void run(K& k, const T* src, T* dst, int len)
{
    map(dst, size_t(len), Lift<K>(k), src);
}

} // namespace zel
