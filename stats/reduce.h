// The one way in which a vector is reduced to a number.
//
// A source of terms says what is added or compared: a function that is handed a reader and gives a vector, such as
//     [=](auto read) { return read(x) * read(y); }
// A Walk deals these terms, in order, to the accumulators that it is shown. The last bits of a floating-point sum, and
// what becomes of a NaN in an extremum, depend on who gets which term, and callers rely on both. So the sequence of a
// function's moves, its layout, is part of what it promises: only what leaves that sequence alone may be tuned.
#pragma once

#include <algorithm>

#include "frame/forms.h"
#include "simd/fold.h"
#include "simd/lanes.h"
#include "simd/quads.h"

namespace zel::stats {

// ---- terms ----

// Reads `count` elements from position i on into the first lanes of a vector. The other lanes are 0.
template <size_t count_>
struct Reader {
    static constexpr size_t count = count_;
    size_t i;

    template <class T>
    ZEL_INLINE Vec<Part<T>> operator()(const T* p) const
    {
        constexpr size_t size = count * sizeof(T);
        static_assert(size >= 2 && size <= 16);
        if constexpr (size == 16) return loadAs<Vec<Part<T>>>(p + i);
        if constexpr (size == 2) return Vec<Part<T>>(_mm_cvtsi32_si128(loadAs<uint16_t>(p + i)));
        if constexpr (size == 4 || size == 8) return Vec<Part<T>>(loadBytes<size>(p + i));
    }
    // For terms that are made of more elements than a vector holds.
    Reader<count / 2> firstHalf() const { return {i}; }
    Reader<count / 2> secondHalf() const { return {i + count / 2}; }
};

// Reads element i into all lanes, bit for bit.
struct Repeater {
    size_t i;

    template <class T>
    ZEL_INLINE Vec<T> operator()(const T* p) const
    {
        return Vec<T>(splat(loadAs<Word<T>>(p + i)));
    }
};

template <class T>
inline auto elements(const T* x)
{
    return [=](auto read) { return read(x); };
}

template <class Terms>
inline auto squares(Terms terms)
{
    return [=](auto read) { return terms(read) * terms(read); };
}

// Two terms or two accumulators that go side by side.
template <class V>
struct Both {
    V first, second;
};
template <class V>
Both(V, V) -> Both<V>;
template <class A, class X>
ZEL_INLINE Both<A> operator+(Both<A> a, Both<X> x)
{
    return {a.first + x.first, a.second + x.second};
}

// ---- steps: what an accumulator a becomes with a term x ----

// The zeros behind a term that doesn't fill its vector change no sum.
struct Adding {};
struct Plus : Adding {
    template <class A, class X>
    ZEL_INLINE A operator()(A a, X x) const
    {
        return a + x;
    }
};

// a if it beats x, else x: also if they are equal, or one is a NaN. So the order of the operands shows.
struct Larger {
    template <class V>
    static auto beats(V a, V x)
    {
        return a > x;
    }
    template <class V>
    V operator()(V a, V x) const
    {
        return larger(a, x);
    }
    Vec<Zel16u> operator()(Vec<Zel16u> a, Vec<Zel16u> x) const
    {
        return x + Vec<Zel16u>(_mm_subs_epu16(__m128i(a), __m128i(x)));
    }
};
struct Smaller {
    template <class V>
    static auto beats(V a, V x)
    {
        return a < x;
    }
    template <class V>
    V operator()(V a, V x) const
    {
        return smaller(a, x);
    }
    Vec<Zel16u> operator()(Vec<Zel16u> a, Vec<Zel16u> x) const
    {
        return x - Vec<Zel16u>(_mm_subs_epu16(__m128i(x), __m128i(a)));
    }
};

// ---- lanes ----

// `old` with its first lanes from `fresh`.
template <size_t count>
inline Float4 withFirst(Float4 fresh, Float4 old)
{
    return count == 1 ? _mm_move_ss(old, fresh) : _mm_shuffle_ps(fresh, old, 0xE4);
}
template <size_t count>
inline Double2 withFirst(Double2 fresh, Double2 old)
{
    return _mm_move_sd(old, fresh);
}
template <size_t count, class V>
inline Both<V> withFirst(Both<V> fresh, Both<V> old)
{
    return {withFirst<count>(fresh.first, old.first), withFirst<count>(fresh.second, old.second)};
}

// ---- addresses, on which many layouts depend ----

inline bool isMultiple(const void* p, size_t bytes) { return uintptr_t(p) % bytes == 0; }

// The elements before the next 16-byte boundary, an address between two multiples of their size counting as the lower.
template <class T>
inline size_t headOf(const T* p)
{
    return -(uintptr_t(p) / sizeof(T)) % lanes<T>;
}

// The same, but from such an address no element ever starts at a boundary.
template <class T>
inline size_t untilAligned(const T* p)
{
    return isMultiple(p, sizeof(T)) ? headOf(p) : SIZE_MAX;
}

// ---- the walk ----

// `width` positions make a whole vector of terms.
template <size_t width, class Terms, class Step>
class Walk {
public:
    Walk(Terms terms, size_t begin, size_t end) : terms(terms), i(begin), end(end) {}

    size_t position() const { return i; }
    size_t left() const { return end - i; }

    // The terms of the next `count` positions.
    template <size_t count = width>
    ZEL_INLINE auto next()
    {
        i += count;
        return terms(Reader<count>{i - count});
    }

    // The next vector to each accumulator in turn, where one may be named several times: without asking, if enough is
    // left, and while enough is left.
    template <class... A>
    ZEL_INLINE void deal(A&... a)
    {
        ((a = Step()(a, next())), ...);
    }
    template <class... A>
    ZEL_INLINE void once(A&... a)
    {
        if (left() >= width * sizeof...(A)) deal(a...);
    }
    template <class... A>
    ZEL_INLINE void blocks(A&... a)
    {
        constexpr size_t size = width * sizeof...(A);
        for (const size_t stop = end - left() % size; i != stop;) deal(a...);
    }

    // Fewer terms than a vector holds, to the first lanes.
    template <size_t count, class A>
    ZEL_INLINE void few(A& a)
    {
        if constexpr (std::is_base_of_v<Adding, Step>)
            a = Step()(a, next<count>());
        else
            a = withFirst<count>(Step()(a, next<count>()), a);
    }
    template <class A>
    ZEL_INLINE void singles(A& a, size_t most = SIZE_MAX)
    {
        for (const size_t stop = i + std::min(most, left()); i != stop;) few<1>(a);
    }

    // All that is left to one accumulator: whole vectors, then half of one, a quarter and so on.
    template <size_t count = width, class A>
    ZEL_INLINE void finish(A& a)
    {
        if constexpr (count == width)
            blocks(a);
        else if (left() >= count)
            few<count>(a);
        if constexpr (count > 1) finish<count / 2>(a);
    }

private:
    Terms terms;
    size_t i, end;
};

template <size_t width, class Step = Plus, class Terms>
inline Walk<width, Terms, Step> walk(Terms terms, size_t end, size_t begin = 0)
{
    return {terms, begin, end};
}

// ---- results ----

template <class T>
inline ZelStatus deliver(T* p, T value)
{
    store(p, value);
    return zelOk;
}

// The first lane or, for a complex T, the first two.
template <class T, class V>
inline T firstOf(V a)
{
    if constexpr (parts<T> == 2)
        return {a[0], a[1]};
    else
        return a[0];
}

} // namespace zel::stats
