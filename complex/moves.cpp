// Operations that move elements or change their signs, and compute nothing.
#include "zelsp.h"

#include <limits>

#include "complex/parts.h"
#include "frame/forms.h"
#include "frame/spectrum.h"
#include "simd/complex.h"

namespace zel {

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
        const Vec<Zel16s> minusOne = {0, -1, 0, -1, 0, -1, 0, -1};
        return Vec<Zel16s>(_mm_subs_epi16(__m128i(z ^ minusOne), __m128i(minusOne))); // -32768 becomes 32767
    }
};

// A vector of whole elements of type T in reverse order.
template <class T, class V>
static V reversed(V v)
{
    constexpr int size = sizeof(T);
    if constexpr (size == 16) return v;
    Vec<Zel8s> from = {};
    for (int i = 0; i < 16; ++i) from[i] = Zel8s(16 - size - i / size * size + i % size);
    return V(_mm_shuffle_epi8(__m128i(v), __m128i(from)));
}

// A source that is read from its last element to its first one. It doesn't overlap the destination.
template <class T>
struct Backwards {
    const T* last;
};
template <class T>
T elementOf(Backwards<T>);
template <class T>
inline T at(Backwards<T> src, size_t i)
{
    return load(src.last - i);
}
template <class V, class T>
inline V vecAt(Backwards<T> src, size_t i)
{
    return reversed<T>(loadAs<V>(src.last - i - (lanes<T> - 1)));
}
template <class D, class T>
inline bool keepsPace(const D*, Backwards<T>, size_t)
{
    return true;
}

template <class T>
static void reverse(T* p, size_t n)
{
    using V = Vec<Part<T>>;
    size_t i = 0, end = n; // what is left to do
    for (; end - i >= 2 * lanes<T>; i += lanes<T>, end -= lanes<T>) {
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
    if (ZelStatus status = check(len, src, dst)) return status;
    if (src == dst)
        reverse(dst, size_t(len));
    else
        map(dst, size_t(len), Same(), Backwards<T>{src + len - 1});
    return zelOk;
}

#define FLIP(type)                                                                                                     \
    ZelStatus zelsFlip_##type(const Zel##type* pSrc, Zel##type* pDst, int len) { return flip(pSrc, pDst, len); }       \
    ZelStatus zelsFlip_##type##_I(Zel##type* pSrcDst, int len) { return flip(pSrcDst, pSrcDst, len); }
FLIP(8u)
FLIP(16u)
FLIP(32f)
FLIP(64f)
FLIP(32fc)
FLIP(64fc)

#define CONJ(type)                                                                                                     \
    ZelStatus zelsConj_##type(const Zel##type* pSrc, Zel##type* pDst, int len)                                         \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        map(pDst, size_t(len), Conjugate(), pSrc);                                                                     \
        return zelOk;                                                                                                  \
    }                                                                                                                  \
    ZelStatus zelsConj_##type##_I(Zel##type* pSrcDst, int len) { return zelsConj_##type(pSrcDst, pSrcDst, len); }      \
    ZelStatus zelsConjFlip_##type(const Zel##type* pSrc, Zel##type* pDst, int len)                                     \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        map(pDst, size_t(len), Conjugate(), Backwards<Zel##type>{pSrc + len - 1});                                     \
        return zelOk;                                                                                                  \
    }
CONJ(16sc)
CONJ(32fc)
CONJ(64fc)

// ---- half spectra ----

// Writes the bins from 1 to below the middle, and their conjugates to the other half. In place, a bin may move over
// the next one: hence from the last one down.
template <class T, class Conj>
static void mirror(const Part<T>* bins, T* dst, size_t n, Conj conj)
{
    size_t k = (n - 1) / 2;
    if constexpr (std::is_same_v<Conj, Conjugate>)
        for (; k >= lanes<T>; k -= lanes<T>) {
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
    const bool even = n % 2 == 0;
    const size_t first = firstPair(format, n);
    const auto real = [src](size_t i) {
        return T{load(src + i), format == Spectrum::ccs ? load(src + i + 1) : Part<T>(0)};
    };

    const T x0 = real(0), xMiddle = even ? real(middleValue(format, n)) : x0; // before they are overwritten in place
    if (std::is_floating_point_v<Part<T>> && src == realParts(dst) && first == 1)
        mirror(src + first, dst, n, [](T z) { return T{z.re, Part<T>(0 - z.im)}; }); // here, +0 gives +0
    else
        mirror(src + first, dst, n, Conjugate());
    store(dst, x0);
    if (even) store(dst + n / 2, xMiddle);
    return zelOk;
}

#define EXPAND(type, part)                                                                                             \
    ZelStatus zelsConjCcs_##type(const Zel##type* pSrc, Zel##type* pDst, int len)                                      \
    {                                                                                                                  \
        return expand<Spectrum::ccs>(realParts(pSrc), pDst, len);                                                      \
    }                                                                                                                  \
    ZelStatus zelsConjCcs_##type##_I(Zel##type* pSrcDst, int len)                                                      \
    {                                                                                                                  \
        return expand<Spectrum::ccs>(realParts(pSrcDst), pSrcDst, len);                                                \
    }                                                                                                                  \
    ZelStatus zelsConjPack_##type(const Zel##part* pSrc, Zel##type* pDst, int len)                                     \
    {                                                                                                                  \
        return expand<Spectrum::pack>(pSrc, pDst, len);                                                                \
    }                                                                                                                  \
    ZelStatus zelsConjPack_##type##_I(Zel##type* pSrcDst, int len)                                                     \
    {                                                                                                                  \
        return expand<Spectrum::pack>(realParts(pSrcDst), pSrcDst, len);                                               \
    }                                                                                                                  \
    ZelStatus zelsConjPerm_##type(const Zel##part* pSrc, Zel##type* pDst, int len)                                     \
    {                                                                                                                  \
        return expand<Spectrum::perm>(pSrc, pDst, len);                                                                \
    }                                                                                                                  \
    ZelStatus zelsConjPerm_##type##_I(Zel##type* pSrcDst, int len)                                                     \
    {                                                                                                                  \
        return expand<Spectrum::perm>(realParts(pSrcDst), pSrcDst, len);                                               \
    }
EXPAND(16sc, 16s)
EXPAND(32fc, 32f)
EXPAND(64fc, 64f)

// ---- real and imaginary parts ----

template <class T, class Source>
static ZelStatus take(const T* src, Part<T>* dst, int len, Source part)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    map(dst, size_t(len), Same(), part);
    return zelOk;
}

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

#define PARTS(type, part)                                                                                              \
    ZelStatus zelsReal_##type(const Zel##type* pSrc, Zel##part* pDst, int len)                                         \
    {                                                                                                                  \
        return take(pSrc, pDst, len, realPart(pSrc));                                                                  \
    }                                                                                                                  \
    ZelStatus zelsImag_##type(const Zel##type* pSrc, Zel##part* pDst, int len)                                         \
    {                                                                                                                  \
        return take(pSrc, pDst, len, imaginaryPart(pSrc));                                                             \
    }                                                                                                                  \
    ZelStatus zelsCplxToReal_##type(const Zel##type* pSrc, Zel##part* pDstRe, Zel##part* pDstIm, int len)              \
    {                                                                                                                  \
        return split(pSrc, pDstRe, pDstIm, len);                                                                       \
    }                                                                                                                  \
    ZelStatus zelsRealToCplx_##part(const Zel##part* pSrcRe, const Zel##part* pSrcIm, Zel##type* pDst, int len)        \
    {                                                                                                                  \
        return join(pSrcRe, pSrcIm, pDst, len);                                                                        \
    }
PARTS(16sc, 16s)
PARTS(32fc, 32f)
PARTS(64fc, 64f)

} // namespace zel
