// Complex elements in vectors, the real parts beside the imaginary ones.
#pragma once

#include <tmmintrin.h>

#include "frame/map.h"

namespace zel {

template <class P>
struct PartVecs {
    Vec<P> re, im;
};

// From two vectors in which they alternate.
inline PartVecs<Zel16s> separate(Vec<Zel16s> a, Vec<Zel16s> b)
{
    const __m128i order = _mm_setr_epi8(0, 1, 4, 5, 8, 9, 12, 13, 2, 3, 6, 7, 10, 11, 14, 15);
    const __m128i x = _mm_shuffle_epi8(__m128i(a), order), y = _mm_shuffle_epi8(__m128i(b), order);
    return {Vec<Zel16s>(_mm_unpacklo_epi64(x, y)), Vec<Zel16s>(_mm_unpackhi_epi64(x, y))};
}
inline PartVecs<Zel32f> separate(Vec<Zel32f> a, Vec<Zel32f> b)
{
    return {_mm_shuffle_ps(a, b, 0x88), _mm_shuffle_ps(a, b, 0xDD)};
}
inline PartVecs<Zel64f> separate(Vec<Zel64f> a, Vec<Zel64f> b)
{
    return {_mm_unpacklo_pd(a, b), _mm_unpackhi_pd(a, b)};
}

// As many elements as a vector has parts.
template <class T>
inline PartVecs<Part<T>> loadParts(const T* p)
{
    const Part<T>* q = realParts(p);
    return separate(loadVec(q), loadVec(q + lanes<Part<T>>));
}

} // namespace zel
