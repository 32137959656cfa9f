// Where the order of the comparisons doesn't show: extrema of integers, and the search for a value.
#pragma once

#include "stats/reduce.h"

namespace zel::stats {

// Keeps the least term in `first` and the greatest in `second`.
struct Bounds {
    template <class V>
    ZEL_INLINE Both<V> operator()(Both<V> a, V x) const
    {
        return {Smaller()(a.first, x), Larger()(a.second, x)};
    }
    template <class V>
    ZEL_INLINE Both<V> operator()(Both<V> a, Both<V> x) const
    {
        return {Smaller()(a.first, x.first), Larger()(a.second, x.second)};
    }
};

template <class Step, int bytes = 8, class V>
ZEL_INLINE auto bestLane(V a)
{
    if constexpr (bytes < int(sizeof(a[0])))
        return a[0];
    else
        return bestLane<Step, bytes / 2>(Step()(a, V(_mm_srli_si128(__m128i(a), bytes))));
}

// The least and the greatest of the integer terms from `begin` to before `end`. A caller that looks at one of them
// doesn't pay for the other.
template <size_t width, class Terms>
ZEL_INLINE auto boundsOf(Terms terms, size_t end, size_t begin = 0)
{
    // A term may be seen twice, so the last vector overlaps the others.
    const bool vectors = end - begin >= width;
    const auto last = vectors ? terms(Reader<width>{end - width}) : terms(Repeater{begin});
    Both a{last, last};
    if (vectors) {
        auto b = a;
        auto w = walk<width, Bounds>(terms, end, begin);
        w.blocks(a, b, a, b, a, b, a, b);
        w.blocks(a);
        a = Bounds()(a, b);
    } else {
        for (size_t i = begin + 1; i < end; ++i) a = Bounds()(a, terms(Repeater{i}));
    }
    return Both{bestLane<Smaller>(a.first), bestLane<Larger>(a.second)};
}

// The first position from `begin` to before `end` whose lane of matches(read) is set; else `end`.
template <size_t width, class Matches>
ZEL_INLINE size_t firstMatch(Matches matches, size_t end, size_t begin = 0)
{
    const auto vectorAt = [=](size_t i) { return __m128i(matches(Reader<width>{i})); };
    size_t i = begin;
    for (; i + 4 * width <= end; i += 4 * width)
        if (_mm_movemask_epi8(vectorAt(i) | vectorAt(i + width) | vectorAt(i + 2 * width) | vectorAt(i + 3 * width)))
            break;
    for (; i + width <= end; i += width)
        if (const int bytes = _mm_movemask_epi8(vectorAt(i))) return i + size_t(__builtin_ctz(bytes)) * width / 16;
    while (i < end && !_mm_movemask_epi8(__m128i(matches(Repeater{i})))) ++i;
    return i;
}

template <size_t width, class Terms, class T>
ZEL_INLINE size_t firstEqual(Terms terms, T value, size_t end, size_t begin = 0)
{
    return firstMatch<width>([=](auto read) { return terms(read) == value; }, end, begin);
}

} // namespace zel::stats
