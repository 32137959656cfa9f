// Operations that move elements or change their signs, and compute nothing.
#include "zelsp.h"

#include <limits>

#include "complex/parts.h"
#include "frame/forms.h"
#include "frame/spectrum.h"
#include "simd/complex.h"

namespace zel {

namespace {
// Copies, reverses, conjugates, splits and joins arrays, and completes half spectra. Most
// operations pass map() a small functor, Same or Conjugate, and a source that decides what is
// read: a pointer, one part of complex elements, or Backwards for the reverse order. Where source
// and destination can be the same array but elements change places, map() would overwrite what is
// still to be read, so reverse() and mirror() have loops of their own, whose order of loads and
// stores matters.
struct Same {
    template <class T>
    T operator()(T x) const
    {
        return x;
    }
};

// For single elements and for vectors whose odd lanes are the imaginary parts. Signs change as bits, whatever the
// number.
struct Conjugate {
    template <class T>
    T operator()(T z) const
    {
        using P = Part<T>;
        // The first branch takes whole vectors, the others single elements. Both kinds have to
        // agree for each number, or a result would depend on whether its element fell into a
        // vector or into the remainder: hence -32768 becomes 32767 in the last branch as well.
        if constexpr (parts<T> != 2)
            return vector(z);
        else if constexpr (sizeof z == 16) // a vector by itself
            return bitCast<T>(vector(bitCast<Vec<P>>(z)));
        else if constexpr (std::is_floating_point_v<P>)
            return {z.re, -z.im};
        else
            return {z.re, P(z.im == std::numeric_limits<P>::min() ? std::numeric_limits<P>::max() : -z.im)};
    }

private:
    static Vec<Zel32f> vector(Vec<Zel32f> z) { return _mm_xor_ps(z, Vec<Zel32f>{0, -0.f, 0, -0.f}); }
    static Vec<Zel64f> vector(Vec<Zel64f> z) { return _mm_xor_pd(z, Vec<Zel64f>{0, -0.}); }
    static Vec<Zel16s> vector(Vec<Zel16s> z)
    {
        // In the odd lanes, the exclusive or with -1 gives -z - 1, and subtracting -1 then gives
        // -z: 5 becomes -6, then -5. The even lanes meet 0 twice and stay. For -32768 the steps
        // are 32767 and 32768, which saturates.
        const Vec<Zel16s> minusOne = {0, -1, 0, -1, 0, -1, 0, -1};
        return Vec<Zel16s>(_mm_subs_epi16(__m128i(z ^ minusOne), __m128i(minusOne))); // -32768 becomes 32767
    }
};
} // namespace

// A vector of whole elements of type T in reverse order.
template <class T, class V>
static V reversed(V v)
{
    // The size is that of T, not of a lane of V, so a complex element moves as a whole and its
    // real part stays in front. An element of 16 bytes fills the vector and has nothing to change
    // places with.
    constexpr int size = sizeof(T);
    if constexpr (size == 16) return v;
    Vec<Zel8s> from = {};
    // Byte i of the result comes from byte from[i]. With elements of 4 bytes, i = 5 is byte 1 of
    // element 1 and gets 16 - 4 - 4 + 1 = 9, byte 1 of element 2.
    for (int i = 0; i < 16; ++i) from[i] = Zel8s(16 - size - i / size * size + i % size);
    return V(_mm_shuffle_epi8(__m128i(v), __m128i(from)));
}

namespace {
// A source that is read from its last element to its first one. It doesn't overlap the destination.
template <class T>
struct Backwards {
    // Points at the last element, not behind it, so at least one element has to exist.
    const T* last;
};
// Needs no body, as a declaration is enough to tell the type of an element.
template <class T>
T elementOf(Backwards<T>);
template <class T>
inline T at(Backwards<T> src, size_t i)
{
    return load(src.last - i);
}
// Elements i and up lie below last - i in memory. With four lanes and i = 0, the load covers last
// - 3 to last, and reversed() puts last into the first lane.
template <class V, class T>
inline V vecAt(Backwards<T> src, size_t i)
{
    return reversed<T>(loadAs<V>(src.last - i - (lanes<T> - 1)));
}
// There is nothing to compare, since the source may not overlap the destination.
template <class D, class T>
inline bool keepsPace(const D*, Backwards<T>, size_t)
{
    return true;
}
} // namespace

template <class T>
static void reverse(T* p, size_t n)
{
    using V = Vec<Part<T>>;
    // Everything outside of i to end is already in its final place. With 11 elements and four
    // lanes, one round of the vector loop leaves 4 to 6; the next loop swaps 4 and 6, and 5 stays
    // where it is.
    size_t i = 0, end = n; // what is left to do
    // Unrolled, or the speed of so short a loop depends on where it lies in memory.
#pragma GCC unroll 4
    for (; end - i >= 2 * lanes<T>; i += lanes<T>, end -= lanes<T>) {
        // Both ends are loaded before either is stored, as each store overwrites the source of the
        // other. The loop condition asks for two full vectors, so they don't overlap.
        const V front = loadAs<V>(p + i), back = loadAs<V>(p + end - lanes<T>);
        storeVec(realParts(p + i), reversed<T>(back));
        storeVec(realParts(p + end - lanes<T>), reversed<T>(front));
    }
    for (; end - i >= 2; ++i, --end) {
        const T front = load(p + i);
        store(p + i, load(p + end - 1));
        store(p + end - 1, front);
    }
}

template <class T>
static ZelStatus flip(const T* src, T* dst, int len)
{
    // In place, reading from the back would soon meet elements already overwritten from the front,
    // so the two ends are swapped instead.
    if (src == dst)
        reverse(dst, size_t(len));
    else
        map(dst, size_t(len), Same(), Backwards<T>{src + len - 1});
    return zelOk;
}

UNARY(zelsFlip_8u, zelsFlip_8u_I, Zel8u, flip)
UNARY(zelsFlip_16u, zelsFlip_16u_I, Zel16u, flip)
UNARY(zelsFlip_32f, zelsFlip_32f_I, Zel32f, flip)
UNARY(zelsFlip_64f, zelsFlip_64f_I, Zel64f, flip)
UNARY(zelsFlip_32fc, zelsFlip_32fc_I, Zel32fc, flip)
UNARY(zelsFlip_64fc, zelsFlip_64fc_I, Zel64fc, flip)

template <class T>
static ZelStatus conjugate(const T* src, T* dst, int len)
{
    map(dst, size_t(len), Conjugate(), src);
    return zelOk;
}
template <class T>
static ZelStatus conjugateAndFlip(const T* src, T* dst, int len)
{
    // Backwards turns whole elements around, so the imaginary parts are still in the odd lanes
    // when Conjugate gets the vector.
    map(dst, size_t(len), Conjugate(), Backwards<T>{src + len - 1});
    return zelOk;
}

UNARY(zelsConj_16sc, zelsConj_16sc_I, Zel16sc, conjugate)
UNARY(zelsConj_32fc, zelsConj_32fc_I, Zel32fc, conjugate)
UNARY(zelsConj_64fc, zelsConj_64fc_I, Zel64fc, conjugate)
INTO(zelsConjFlip_16sc, Zel16sc, Zel16sc, conjugateAndFlip)
INTO(zelsConjFlip_32fc, Zel32fc, Zel32fc, conjugateAndFlip)
INTO(zelsConjFlip_64fc, Zel64fc, Zel64fc, conjugateAndFlip)

// ---- half spectra ----

// Writes the bins from 1 to below the middle, and their conjugates to the other half. In place, a bin may move over
// the next one: hence from the last one down.
template <class T, class Conj>
static void mirror(const Part<T>* bins, T* dst, size_t n, Conj conj)
{
    // The last bin below the middle: 3 for 8 elements and for 7, and 0 for 1 or 2, where neither
    // loop runs.
    size_t k = (n - 1) / 2;
    // The other operation that expand() passes takes single elements only, so it is left to the
    // second loop.
    if constexpr (std::is_same_v<Conj, Conjugate>)
        for (; k >= lanes<T>; k -= lanes<T>) {
            // The bins from k - lanes<T> + 1 to k; bins starts with bin 1, hence one less in the
            // index. With n = 8, two lanes and k = 3, bins 2 and 3 go to elements 2 and 3, and
            // their conjugates in reverse order to 5 and 6. Bin 1 is left for the next loop.
            const Vec<Part<T>> z = loadVec(bins + 2 * (k - lanes<T>));
            storeVec(realParts(dst + k - lanes<T> + 1), z);
            storeVec(realParts(dst + n - k), reversed<T>(conj(z)));
        }
    for (; k > 0; --k) {
        const T z = load(complexPairs(bins) + k - 1);
        store(dst + k, z);
        store(dst + n - k, conj(z));
    }
}

// The two real bins have an imaginary part in CCS only.
template <Spectrum format, class T>
static ZelStatus expand(const Part<T>* src, T* dst, int len)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    const size_t n = size_t(len);
    // Only an even length has a bin in the middle, which is its own mirror image. With 7 elements,
    // bins 1 to 3 and their conjugates in 4 to 6 fill everything but element 0.
    const bool even = n % 2 == 0;
    const size_t first = firstPair(format, n);
    const auto real = [src](size_t i) {
        return T{load(src + i), format == Spectrum::ccs ? load(src + i + 1) : Part<T>(0)};
    };

    const T x0 = real(0), xMiddle = even ? real(middleValue(format, n)) : x0; // before they are overwritten in place
    // Subtracting from 0 turns either zero into +0, where Conjugate would make -0 of +0.
    if (std::is_floating_point_v<Part<T>> && src == realParts(dst) && first == 1)
        mirror(src + first, dst, n, [](T z) { return T{z.re, Part<T>(0 - z.im)}; }); // here, +0 gives +0
    else
        mirror(src + first, dst, n, Conjugate());
    // Has to follow mirror(): in place, element 0 covers the first two real values, and where the
    // pairs begin at index 1, the second value is the real part of bin 1, which mirror() reads
    // last.
    store(dst, x0);
    if (even) store(dst + n / 2, xMiddle);
    return zelOk;
}

// The form in place reads its real values from the start of the destination, which has to have
// room for len complex elements, about twice the size of the half spectrum.
#define EXPAND(name, inPlace, S, T, format)                                                                            \
    ZelStatus name(const S* pSrc, T* pDst, int len) { return expand<format>(realParts(pSrc), pDst, len); }             \
    ZelStatus inPlace(T* pSrcDst, int len) { return expand<format>(realParts(pSrcDst), pSrcDst, len); }
EXPAND(zelsConjCcs_16sc, zelsConjCcs_16sc_I, Zel16sc, Zel16sc, Spectrum::ccs)
EXPAND(zelsConjCcs_32fc, zelsConjCcs_32fc_I, Zel32fc, Zel32fc, Spectrum::ccs)
EXPAND(zelsConjCcs_64fc, zelsConjCcs_64fc_I, Zel64fc, Zel64fc, Spectrum::ccs)
EXPAND(zelsConjPack_16sc, zelsConjPack_16sc_I, Zel16s, Zel16sc, Spectrum::pack)
EXPAND(zelsConjPack_32fc, zelsConjPack_32fc_I, Zel32f, Zel32fc, Spectrum::pack)
EXPAND(zelsConjPack_64fc, zelsConjPack_64fc_I, Zel64f, Zel64fc, Spectrum::pack)
EXPAND(zelsConjPerm_16sc, zelsConjPerm_16sc_I, Zel16s, Zel16sc, Spectrum::perm)
EXPAND(zelsConjPerm_32fc, zelsConjPerm_32fc_I, Zel32f, Zel32fc, Spectrum::perm)
EXPAND(zelsConjPerm_64fc, zelsConjPerm_64fc_I, Zel64f, Zel64fc, Spectrum::perm)

// ---- real and imaginary parts ----

template <class T, class Source>
static ZelStatus take(const T* src, Part<T>* dst, int len, Source part)
{
    // src is here for the check alone; the data are read through part, which wraps the same
    // pointer.
    if (ZelStatus status = check(len, src, dst)) return status;
    map(dst, size_t(len), Same(), part);
    return zelOk;
}

// Fills two destinations in one pass, so it has a loop of its own instead of map(). Each round
// reads two vectors of pairs and writes one vector to each destination.
template <class T>
static ZelStatus split(const T* src, Part<T>* re, Part<T>* im, int len)
{
    if (ZelStatus status = check(len, src, re, im)) return status;
    using V = Vec<Part<T>>;
    const size_t n = size_t(len);
    size_t i = 0;
    if constexpr (sizeof(T) < 16)
        for (; i + lanes<Part<T>> <= n; i += lanes<Part<T>>) {
            const V x = vecAt<V>(realPart(src), i), y = vecAt<V>(imaginaryPart(src), i);
            storeVec(re + i, x);
            storeVec(im + i, y);
        }
    for (; i < n; ++i) {
        const T z = load(src + i);
        store(re + i, z.re);
        store(im + i, z.im);
    }
    return zelOk;
}

// One of re and im may be null and then counts as all zeros. That is why check() sees only the
// length and dst, and why two null pointers are refused separately.
template <class T>
static ZelStatus join(const Part<T>* re, const Part<T>* im, T* dst, int len)
{
    if (ZelStatus status = check(len, dst)) return status;
    if (!re && !im) return zelErrNullPtr;
    const auto both = [](Part<T> x, Part<T> y) { return T{x, y}; };
    if (!re)
        map(dst, size_t(len), both, constant(Part<T>(0)), im);
    else if (!im)
        map(dst, size_t(len), both, re, constant(Part<T>(0)));
    else
        map(dst, size_t(len), both, re, im);
    return zelOk;
}

#define PARTS(real, imaginary, apart, together, T)                                                                     \
    ZelStatus real(const T* pSrc, Part<T>* pDst, int len) { return take(pSrc, pDst, len, realPart(pSrc)); }            \
    ZelStatus imaginary(const T* pSrc, Part<T>* pDst, int len) { return take(pSrc, pDst, len, imaginaryPart(pSrc)); }  \
    ZelStatus apart(const T* pSrc, Part<T>* pDstRe, Part<T>* pDstIm, int len)                                          \
    {                                                                                                                  \
        return split(pSrc, pDstRe, pDstIm, len);                                                                       \
    }                                                                                                                  \
    ZelStatus together(const Part<T>* pSrcRe, const Part<T>* pSrcIm, T* pDst, int len)                                 \
    {                                                                                                                  \
        return join(pSrcRe, pSrcIm, pDst, len);                                                                        \
    }
PARTS(zelsReal_16sc, zelsImag_16sc, zelsCplxToReal_16sc, zelsRealToCplx_16s, Zel16sc)
PARTS(zelsReal_32fc, zelsImag_32fc, zelsCplxToReal_32fc, zelsRealToCplx_32f, Zel32fc)
PARTS(zelsReal_64fc, zelsImag_64fc, zelsCplxToReal_64fc, zelsRealToCplx_64f, Zel64fc)

} // namespace zel
