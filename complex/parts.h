// Complex elements as two sources for map() and mapQuads(), one of their real parts and one of the imaginary ones: what
// is written for two vectors of parts serves one complex vector as well.
#pragma once

#include "frame/forms.h"
#include "simd/lanes.h"
#include "simd/quads.h"

namespace zel {

// Lets functions written for two arrays of parts read one complex array too. OnePart holds the
// array and, as its type, which part to take; the overloads of at(), vecAt() and quadAt() then
// pick that part out, with indices that count complex elements. Joined goes the other way and
// presents two arrays of 16-bit parts as pairs, so that both layouts reach the same code. The
// macros at the end generate the public functions, which check their arguments before they pass on
// the sources.
template <class T, int k>
struct OnePart {
    const T* p;
};
// Moves on by whole elements, as with a pointer to parts, so a caller can skip the first ones in
// either layout with the same expression.
template <class T, int k>
inline OnePart<T, k> operator+(OnePart<T, k> part, size_t i)
{
    return {part.p + i};
}
template <class T>
inline OnePart<T, 0> realPart(const T* p)
{
    return {p};
}
template <class T>
inline OnePart<T, 1> imaginaryPart(const T* p)
{
    return {p};
}

// Every second lane of 16 bits; see simd/lanes.h for the wider ones.
template <int k>
inline Vec<Zel16s> everySecond(Vec<Zel16s> a, Vec<Zel16s> b)
{
    // Collects the four real parts in the lower half and the four imaginary ones in the upper
    // half. Of the two vectors taken as 64-bit lanes, everySecond() then joins the lower halves
    // for k = 0 or the upper halves for k = 1.
    const __m128i order = _mm_setr_epi8(0, 1, 4, 5, 8, 9, 12, 13, 2, 3, 6, 7, 10, 11, 14, 15);
    const Vec<Zel64s> x = Vec<Zel64s>(_mm_shuffle_epi8(__m128i(a), order)),
                      y = Vec<Zel64s>(_mm_shuffle_epi8(__m128i(b), order));
    return Vec<Zel16s>(everySecond<k>(x, y));
}

template <class T, int k>
Part<T> elementOf(OnePart<T, k>);
// Gives the source back unchanged, so generic code can call realParts() on it as on a pointer.
template <class T, int k>
inline OnePart<T, k> realParts(OnePart<T, k> part)
{
    return part;
}

template <class T, int k>
inline Part<T> at(OnePart<T, k> src, size_t i)
{
    return load(realParts(src.p + i) + k);
}
// The parts wanted are spread over twice their own size, so a vector of them takes two loads.
template <class V, class T, int k>
inline V vecAt(OnePart<T, k> src, size_t i)
{
    const Part<T>* p = realParts(src.p + i);
    return everySecond<k>(loadAs<V>(p), loadAs<V>(p + lanes<Part<T>>));
}
// Each lane holds one element with the real part in its lower half. For re = -2 and im = 3 the
// lane is 0x0003FFFE: shifting right by 16 gives 3, and shifting left, then right, gives -2 with
// its sign extended.
template <int k>
inline Int4 quadAt(OnePart<Zel16sc, k> src, size_t i)
{
    const Int4 v = loadAs<Int4>(src.p + i);
    return k ? v >> 16 : v << 16 >> 16;
}
template <int k>
inline Int4 quadAt(OnePart<Zel32sc, k> src, size_t i)
{
    return vecAt<Int4>(src, i);
}
// For each part delivered, the source moves past two, so its step is twice as long.
template <class D, class T, int k>
inline bool keepsPace(const D* dst, OnePart<T, k> src, size_t step)
{
    return keepsPace(dst, src.p, 2 * step);
}

// 16-bit parts as one source again, each pair in a lane of 32 bits, the real part in the lower half.
struct Joined {
    const Zel16s *re, *im;
};
Zel32s elementOf(Joined);

inline Zel32s at(Joined src, size_t i) { return bitCast<Zel32s>(Zel16sc{load(src.re + i), load(src.im + i)}); }
// Loads just the 8 bytes of each array that four parts take. Interleaving puts re into the lower
// half of each lane, the same order that at() gives a single pair.
inline Int4 quadAt(Joined src, size_t i)
{
    return Int4(_mm_unpacklo_epi16(loadBytes<8>(src.re + i), loadBytes<8>(src.im + i)));
}
// Each of the two arrays supplies half of the bytes of a pair, and both have to keep pace.
template <class D>
inline bool keepsPace(const D* dst, Joined src, size_t step)
{
    return keepsPace(dst, src.re, step / 2) && keepsPace(dst, src.im, step / 2);
}

inline Joined join(const Zel16s* re, const Zel16s* im) { return {re, im}; }
// The pairs already lie in memory as wanted, so the array itself is the source. The second
// argument only selects this overload: both have to come from the same array.
inline const Zel32s* join(OnePart<Zel16sc, 0> re, OnePart<Zel16sc, 1>) { return reinterpret_cast<const Zel32s*>(re.p); }

// The forms of a function of complex elements C with results D. function(pDst, len, re, im) does the work, or
// function(pDst, len, scaleFactor, re, im), for one vector of them and for two of their parts.
#define BOTH_LAYOUTS(interleaved, split, C, D, function)                                                               \
    ZelStatus interleaved(const C* pSrc, D* pDst, int len)                                                             \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        function(pDst, size_t(len), realPart(pSrc), imaginaryPart(pSrc));                                              \
        return zelOk;                                                                                                  \
    }                                                                                                                  \
    ZelStatus split(const Part<C>* pSrcRe, const Part<C>* pSrcIm, D* pDst, int len)                                    \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrcRe, pSrcIm, pDst)) return status;                                        \
        function(pDst, size_t(len), pSrcRe, pSrcIm);                                                                   \
        return zelOk;                                                                                                  \
    }
// The result has the type of the parts, and the scale factor comes before the sources in the call
// of function.
#define INTERLEAVED_SCALED(name, C, function)                                                                          \
    ZelStatus name(const C* pSrc, Part<C>* pDst, int len, int scaleFactor)                                             \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        function(pDst, size_t(len), scaleFactor, realPart(pSrc), imaginaryPart(pSrc));                                 \
        return zelOk;                                                                                                  \
    }
#define BOTH_LAYOUTS_SCALED(interleaved, split, C, function)                                                           \
    INTERLEAVED_SCALED(interleaved, C, function)                                                                       \
    ZelStatus split(const Part<C>* pSrcRe, const Part<C>* pSrcIm, Part<C>* pDst, int len, int scaleFactor)             \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrcRe, pSrcIm, pDst)) return status;                                        \
        function(pDst, size_t(len), scaleFactor, pSrcRe, pSrcIm);                                                      \
        return zelOk;                                                                                                  \
    }

} // namespace zel
