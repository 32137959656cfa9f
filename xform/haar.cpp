// The Haar transform: half sums and half differences of neighbours, and the way back.
#include "zelsp.h"

#include "arith/sum.h"
#include "frame/forms.h"
#include "simd/lanes.h"

namespace zel {
namespace {

template <class V>
struct Two {
    V first, second;
};

// ---- between a signal and two vectors of half its length ----
//
// op takes a Vec of each of two sources and gives Two. What doesn't fill a Vec goes through it element by element.

template <class T>
Two<Vec<T>> evenAndOdd(Vec<T> a, Vec<T> b)
{
    if constexpr (sizeof(T) >= 4) {
        return {everySecond<0>(a, b), everySecond<1>(a, b)};
    } else {
        const __m128i evenFirst = sizeof(T) == 1 ? _mm_setr_epi8(0, 2, 4, 6, 8, 10, 12, 14, 1, 3, 5, 7, 9, 11, 13, 15)
                                                 : _mm_setr_epi8(0, 1, 4, 5, 8, 9, 12, 13, 2, 3, 6, 7, 10, 11, 14, 15);
        const __m128i x = _mm_shuffle_epi8(__m128i(a), evenFirst), y = _mm_shuffle_epi8(__m128i(b), evenFirst);
        return {Vec<T>(_mm_unpacklo_epi64(x, y)), Vec<T>(_mm_unpackhi_epi64(x, y))};
    }
}

template <class T>
Two<Vec<T>> inTurn(Vec<T> a, Vec<T> b)
{
    const __m128i x = __m128i(a), y = __m128i(b);
    if (sizeof(T) == 1) return {Vec<T>(_mm_unpacklo_epi8(x, y)), Vec<T>(_mm_unpackhi_epi8(x, y))};
    if (sizeof(T) == 2) return {Vec<T>(_mm_unpacklo_epi16(x, y)), Vec<T>(_mm_unpackhi_epi16(x, y))};
    return {firstPairs(a, b), lastPairs(a, b)};
}

// (low[i], high[i]) = op(src[2 * i], src[2 * i + 1])
template <class T, class Op>
inline void fromPairs(const T* src, size_t n, T* low, T* high, Op op)
{
    size_t i = 0;
#pragma GCC unroll 2
    for (; i + lanes<T> <= n; i += lanes<T>) {
        const auto [a, b] = evenAndOdd<T>(loadVec(src + 2 * i), loadVec(src + 2 * i + lanes<T>));
        const Two<Vec<T>> y = op(a, b);
        storeVec(low + i, y.first);
        storeVec(high + i, y.second);
    }
    for (; i < n; ++i) {
        const Two<Vec<T>> y = op(Vec<T>{load(src + 2 * i)}, Vec<T>{load(src + 2 * i + 1)});
        store(low + i, T(y.first[0]));
        store(high + i, T(y.second[0]));
    }
}

// (dst[2 * i], dst[2 * i + 1]) = op(low[i], high[i])
template <class T, class Op>
inline void toPairs(const T* low, const T* high, T* dst, size_t n, Op op)
{
    size_t i = 0;
#pragma GCC unroll 2
    for (; i + lanes<T> <= n; i += lanes<T>) {
        const Two<Vec<T>> y = op(loadVec(low + i), loadVec(high + i));
        const auto [a, b] = inTurn<T>(y.first, y.second);
        storeVec(dst + 2 * i, a);
        storeVec(dst + 2 * i + lanes<T>, b);
    }
    for (; i < n; ++i) {
        const Two<Vec<T>> y = op(Vec<T>{load(low + i)}, Vec<T>{load(high + i)});
        store(dst + 2 * i, T(y.first[0]));
        store(dst + 2 * i + 1, T(y.second[0]));
    }
}

// ---- without a scale factor, in lanes of the elements' own width ----

template <class T>
Two<Vec<T>> halves(Vec<T> a, Vec<T> b)
{
    if constexpr (std::is_floating_point_v<T>) {
        const Vec<T> high = (b - a) * T(0.5);
        return {a + high, high};
    } else {
        // Rounded down, both fit the type. Where a half was dropped, an odd result goes up to the even one.
        const Vec<T> differing = a ^ b, dropped = differing & 1;
        const Vec<T> low = (a & b) + (differing >> 1), high = low - a;
        return {low + (dropped & low), LimitedSum<1, 1>()(high, dropped & high)};
    }
}

template <class T>
Two<Vec<T>> differenceAndSum(Vec<T> low, Vec<T> high)
{
    if constexpr (std::is_floating_point_v<T>)
        return {low - high, low + high};
    else
        return {LimitedSum<1, -1>()(low, high), LimitedSum<1, 1>()(low, high)};
}

// ---- with a scale factor ----

// Sums of 64-bit numbers need 65 bits. They are taken as 2 * half + odd.
struct LongSum {
    Zel64s half, odd;

    static LongSum sum(Zel64s a, Zel64s b) { return {(a & b) + ((a ^ b) >> 1), (a ^ b) & 1}; }
    static LongSum difference(Zel64s a, Zel64s b) { return {((a ^ b) >> 1) - (~a & b), (a ^ b) & 1}; }

    Zel64s scaledBy(int scaleFactor) const
    {
        if (scaleFactor == 1) return half + (odd & half & (half != INT64_MAX));
        if (scaleFactor == 2) return (half >> 1) + (half & (odd | half >> 1) & 1);
        // Further below the place of rounding it only matters whether there is anything.
        if (scaleFactor > 2) return scaled<Zel64s>(half | odd, scaleFactor - 1);
        const Zel64s whole = half > INT64_MAX / 2 ? INT64_MAX : half < INT64_MIN / 2 ? INT64_MIN : 2 * half + odd;
        return scaleFactor == 0 ? whole : scaled<Zel64s>(whole, scaleFactor);
    }
};

// So many pairs at a time pass through memory of the stack.
constexpr size_t block = 512;

constexpr auto unchanged = [](auto a, auto b) { return Two<decltype(a)>{a, b}; };

// a + b and a - b, each times 2^-scaleFactor.
template <class T>
void scaledSums(const T* a, const T* b, T* sum, T* difference, size_t n, int scaleFactor)
{
    using Wide = std::conditional_t<sizeof(T) == 4, double, int>;
    mapScaled<Wide>(sum, n, scaleFactor, plus, a, b);
    mapScaled<Wide>(difference, n, scaleFactor, minusReversed, a, b);
}

// The element without a partner at the end of an odd length.
template <class T>
void carryLast(const T* src, T* dst, int scaleFactor)
{
    if constexpr (std::is_integral_v<T>)
        store(dst, scaled<T>(load(src), scaleFactor));
    else
        memcpy(dst, src, sizeof(T));
}

template <class T>
ZelStatus forward(const T* src, int len, T* low, T* high, int scaleFactor)
{
    if (ZelStatus status = check(len, src, low, high)) return status;
    const size_t n = size_t(len) / 2;
    const int halving = std::min(scaleFactor, INT32_MAX - 1) + 1;
    if constexpr (std::is_same_v<T, Zel64s>) {
        for (size_t i = 0; i < n; ++i) {
            const T a = load(src + 2 * i), b = load(src + 2 * i + 1);
            store(low + i, LongSum::sum(a, b).scaledBy(halving));
            store(high + i, LongSum::difference(b, a).scaledBy(halving));
        }
    } else if (scaleFactor == 0) {
        fromPairs(src, n, low, high, halves<T>);
    } else if constexpr (std::is_integral_v<T>) {
        for (size_t i = 0; i < n; i += block) {
            const size_t count = std::min(block, n - i);
            T even[block], odd[block];
            fromPairs(src + 2 * i, count, even, odd, unchanged);
            scaledSums(odd, even, low + i, high + i, count, halving);
        }
    }
    if (len % 2) carryLast(src + 2 * n, low + n, scaleFactor);
    return zelOk;
}

template <class T>
ZelStatus inverse(const T* low, const T* high, T* dst, int len, int scaleFactor)
{
    if (ZelStatus status = check(len, low, high, dst)) return status;
    const size_t n = size_t(len) / 2;
    if constexpr (std::is_same_v<T, Zel64s>) {
        for (size_t i = 0; i < n; ++i) {
            const T a = load(low + i), b = load(high + i);
            store(dst + 2 * i, LongSum::difference(a, b).scaledBy(scaleFactor));
            store(dst + 2 * i + 1, LongSum::sum(a, b).scaledBy(scaleFactor));
        }
    } else if (scaleFactor == 0) {
        toPairs(low, high, dst, n, differenceAndSum<T>);
    } else if constexpr (std::is_integral_v<T>) {
        for (size_t i = 0; i < n; i += block) {
            const size_t count = std::min(block, n - i);
            T even[block], odd[block];
            scaledSums(low + i, high + i, odd, even, count, scaleFactor);
            toPairs(even, odd, dst + 2 * i, count, unchanged);
        }
    }
    if (len % 2) carryLast(low + n, dst + 2 * n, scaleFactor);
    return zelOk;
}

} // namespace

#define HAAR(fwd, inv, T)                                                                                              \
    ZelStatus fwd(const T* pSrc, int len, T* pDstLow, T* pDstHigh)                                                     \
    {                                                                                                                  \
        return forward(pSrc, len, pDstLow, pDstHigh, 0);                                                               \
    }                                                                                                                  \
    ZelStatus inv(const T* pSrcLow, const T* pSrcHigh, T* pDst, int len)                                               \
    {                                                                                                                  \
        return inverse(pSrcLow, pSrcHigh, pDst, len, 0);                                                               \
    }
#define HAAR_SCALED(fwd, inv, T)                                                                                       \
    ZelStatus fwd(const T* pSrc, int len, T* pDstLow, T* pDstHigh, int scaleFactor)                                    \
    {                                                                                                                  \
        return forward(pSrc, len, pDstLow, pDstHigh, scaleFactor);                                                     \
    }                                                                                                                  \
    ZelStatus inv(const T* pSrcLow, const T* pSrcHigh, T* pDst, int len, int scaleFactor)                              \
    {                                                                                                                  \
        return inverse(pSrcLow, pSrcHigh, pDst, len, scaleFactor);                                                     \
    }

HAAR(zelsWTHaarFwd_8s, zelsWTHaarInv_8s, Zel8s)
HAAR(zelsWTHaarFwd_16s, zelsWTHaarInv_16s, Zel16s)
HAAR(zelsWTHaarFwd_32s, zelsWTHaarInv_32s, Zel32s)
HAAR(zelsWTHaarFwd_64s, zelsWTHaarInv_64s, Zel64s)
HAAR(zelsWTHaarFwd_32f, zelsWTHaarInv_32f, Zel32f)
HAAR(zelsWTHaarFwd_64f, zelsWTHaarInv_64f, Zel64f)
HAAR_SCALED(zelsWTHaarFwd_8s_Sfs, zelsWTHaarInv_8s_Sfs, Zel8s)
HAAR_SCALED(zelsWTHaarFwd_16s_Sfs, zelsWTHaarInv_16s_Sfs, Zel16s)
HAAR_SCALED(zelsWTHaarFwd_32s_Sfs, zelsWTHaarInv_32s_Sfs, Zel32s)
HAAR_SCALED(zelsWTHaarFwd_64s_Sfs, zelsWTHaarInv_64s_Sfs, Zel64s)

} // namespace zel
