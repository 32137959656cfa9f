// The Haar transform: half sums and half differences of neighbours, and the way back.
#include "zelsp.h"

#include "arith/sum.h"
#include "frame/forms.h"
#include "simd/lanes.h"

namespace zel {
namespace {

// Turns each pair of neighbours into one element of a low and one of a high band, and such
// elements back into pairs. forward and inverse check their arguments, choose the arithmetic and
// hand it as op to fromPairs or toPairs, which load, regroup and store; Two carries op's results
// to them. For integers, withScaledSums looks at the scale factor once and calls run with a
// matching op, so the loops hold no test of it. The element left over by an odd length goes
// through carryLast instead. No state is kept between calls.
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
        // Puts the even places of a register into its lower eight bytes and the odd ones into the
        // upper eight, so that the 64-bit unpacks only have to join equal halves. With 16-bit
        // elements, 0 1 2 3 4 5 6 7 becomes 0 2 4 6 1 3 5 7.
        const __m128i evenFirst = sizeof(T) == 1 ? _mm_setr_epi8(0, 2, 4, 6, 8, 10, 12, 14, 1, 3, 5, 7, 9, 11, 13, 15)
                                                 : _mm_setr_epi8(0, 1, 4, 5, 8, 9, 12, 13, 2, 3, 6, 7, 10, 11, 14, 15);
        const __m128i x = _mm_shuffle_epi8(__m128i(a), evenFirst), y = _mm_shuffle_epi8(__m128i(b), evenFirst);
        return {Vec<T>(_mm_unpacklo_epi64(x, y)), Vec<T>(_mm_unpackhi_epi64(x, y))};
    }
}

// Undoes evenAndOdd: the first result is a[0], b[0], a[1], b[1] and so on from the lower halves,
// and the second goes on with the upper halves.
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
    for (; i + lanes<T> <= n; i += lanes<T>) {
        const auto [a, b] = evenAndOdd<T>(loadVec(src + 2 * i), loadVec(src + 2 * i + lanes<T>));
        const Two<Vec<T>> y = op(a, b);
        storeVec(low + i, y.first);
        storeVec(high + i, y.second);
    }
#pragma GCC unroll 1
    for (; i < n; ++i) {
        // A single pair sits in lane 0 with zeros beside it, so the same op serves and the tail
        // rounds and limits just as the full vectors do.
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
    for (; i + lanes<T> <= n; i += lanes<T>) {
        const Two<Vec<T>> y = op(loadVec(low + i), loadVec(high + i));
        const auto [a, b] = inTurn<T>(y.first, y.second);
        storeVec(dst + 2 * i, a);
        storeVec(dst + 2 * i + lanes<T>, b);
    }
#pragma GCC unroll 1
    for (; i < n; ++i) {
        const Two<Vec<T>> y = op(Vec<T>{load(low + i)}, Vec<T>{load(high + i)});
        store(dst + 2 * i, T(y.first[0]));
        store(dst + 2 * i + 1, T(y.second[0]));
    }
}

// ---- sums and differences of integers, in lanes of their own width ----

template <int sign, class V>
inline V limitedSum(V a, V b)
{
    if constexpr (sizeof(a[0]) < 8) {
        return LimitedSum<1, sign>()(a, b);
    } else {
        // Unsigned lanes wrap where signed ones would overflow; the next two lines repair what
        // wrapped.
        const V result = V(Sum<1, sign>()(Vec<Zel64u>(a), Vec<Zel64u>(b)));
        // A sum is wrong only if a and b have the same sign and the result has the other one, a
        // difference only if their signs differ and the result's isn't that of a. The arithmetic
        // shift spreads this top bit into a mask for the whole lane.
        const V wrong = ((sign > 0 ? ~(a ^ b) : a ^ b) & (a ^ result)) >> 63;
        // The limit is on a's side: INT64_MAX, or with all bits flipped INT64_MIN for a negative
        // a. So INT64_MAX + 1, which wraps to INT64_MIN, becomes INT64_MAX.
        return (result & ~wrong) | (((a >> 63) ^ INT64_MAX) & wrong);
    }
}

// Calls run(op), where op(a, b) gives a + b and a - b, each times 2^-scaleFactor, rounded and limited.
template <class T, class Run>
inline void withScaledSums(int64_t scaleFactor, Run run)
{
    using V = Vec<T>;
    using U = std::make_unsigned_t<T>;
    constexpr int bits = 8 * sizeof(T);
    const auto ofWholes = [=](auto finish) {
        // Limiting before finish is enough, as a sum outside the type's range stays outside when
        // it is multiplied further.
        run([=](V a, V b) { return Two<V>{finish(limitedSum<1>(a, b)), finish(limitedSum<-1>(a, b))}; });
    };
    // Halved and rounded down, both fit the type. `dropped` is 1 where that lost a half.
    const auto ofHalves = [=](auto finish) {
        run([=](V a, V b) {
            // a + b is 2 * (a & b) + (a ^ b), so its half needs no wider type. Less b, that is the
            // half of a - b, which has the same parity and loses the same half. For a = 5, b = 2:
            // half = 0 + (7 >> 1) = 3, dropped = 1 and half - b = 1, standing for 3.5 and 1.5.
            const V differing = a ^ b, half = (a & b) + (differing >> 1), dropped = differing & 1;
            return Two<V>{finish(half, dropped), finish(half - b, dropped)};
        });
    };
    if (scaleFactor == 0) {
        ofWholes([](V x) { return x; });
    } else if (scaleFactor == 1) {
        // Ties go to the even neighbour, as 1 is added only to an odd half: 3.5 gives 4, 2.5 gives
        // 2. In 8 bits, 127 - (-128) gives 127 and a lost half, and the limit keeps the carry from
        // wrapping.
        ofHalves([](V half, V dropped) { return limitedSum<1>(half, dropped & half); });
    } else if (scaleFactor < 0) {
        // A shift by bits - 1 already takes every value but 0 to a limit, so larger ones can be
        // cut to it.
        ofWholes([up = int(std::min<int64_t>(-scaleFactor, bits - 1))](V x) {
            const V shifted = V(Vec<U>(x) << up);
            // Shifting back shows whether bits were lost, and then the sign of x picks the limit.
            // In 8 bits, 100 << 1 is -56, which comes back as -28, so the result is 127.
            return shifted >> up == x ? shifted : (x >> (bits - 1)) ^ std::numeric_limits<T>::max();
        });
    } else if (scaleFactor <= bits) {
        const int down = int(scaleFactor) - 1;
        // Masks the bits of half that the shift by down drops. down is at most bits - 1, so it
        // stays below the lane's width.
        const Vec<U> rest = ((Vec<U>{} + 1) << down) - 1;
        ofHalves([=](V half, V dropped) {
            // A rest of just one half carries if there was more, or if the result would be odd.
            const V floor = half >> down;
            // The carry is summed in unsigned lanes because it can reach the sign bit. For a = 7,
            // b = 4 and factor 2: half = 5, dropped = 1, down = 1, floor = 2 and the carry is (1 +
            // 0 + 1) >> 1 = 1, so 11 / 4 gives 3. floor was shifted by at least 1, so adding 1
            // can't leave the type.
            return floor + V(((Vec<U>(half) & rest) + (rest >> 1) + Vec<U>((floor | dropped) & 1)) >> down);
        });
    } else {
        // Exactly one half is a tie and goes to the even 0: in 8 bits, (-128 - 128) / 2^9 = -0.5.
        run([](V, V) { return Two<V>{}; }); // all are at most one half
    }
}

// ---- the transforms ----

// The element without a partner at the end of an odd length.
template <class T>
void carryLast(const T* src, T* dst, int scaleFactor)
{
    if constexpr (std::is_integral_v<T>)
        store(dst, scaled<T>(load(src), scaleFactor));
    else
        memcpy(dst, src, sizeof(T));
}

// low needs room for (len + 1) / 2 elements, high for len / 2. Integer rounding isn't undone by
// inverse: 5, 2 with factor 0 give 4 and -2 for 3.5 and -1.5, and these give 6, 2.
template <class T>
ZelStatus forward(const T* src, int len, T* low, T* high, int scaleFactor)
{
    if (ZelStatus status = check(len, src, low, high)) return status;
    const size_t n = size_t(len) / 2;
    if constexpr (std::is_integral_v<T>)
        withScaledSums<T>(int64_t(scaleFactor) + 1, [=](auto sums) {
            // The 1 added to the factor is the halving; it is added in 64 bits, so INT_MAX doesn't
            // overflow. b goes first because the high band is b - a.
            fromPairs(src, n, low, high, [=](Vec<T> a, Vec<T> b) { return sums(b, a); });
        });
    else
        fromPairs(src, n, low, high, [](Vec<T> a, Vec<T> b) {
            // For 3, 7 half is 2, so low gets 5 and high 2; inverse then returns 5 - 2 and 5 + 2.
            const Vec<T> half = (b - a) * T(0.5);
            return Two<Vec<T>>{a + half, half};
        });
    // This element isn't halved, so it takes the caller's factor without the added 1.
    if (len % 2) carryLast(src + 2 * n, low + n, scaleFactor);
    return zelOk;
}

template <class T>
ZelStatus inverse(const T* low, const T* high, T* dst, int len, int scaleFactor)
{
    if (ZelStatus status = check(len, low, high, dst)) return status;
    const size_t n = size_t(len) / 2;
    if constexpr (std::is_integral_v<T>)
        withScaledSums<T>(scaleFactor, [=](auto sums) {
            toPairs(low, high, dst, n, [=](Vec<T> a, Vec<T> b) {
                const auto [sum, difference] = sums(a, b);
                // high holds the second minus the first, so the difference gives the first element
                // of the pair.
                return Two<Vec<T>>{difference, sum};
            });
        });
    else
        toPairs(low, high, dst, n, [](Vec<T> a, Vec<T> b) { return Two<Vec<T>>{a - b, a + b}; });
    if (len % 2) carryLast(low + n, dst + 2 * n, scaleFactor);
    return zelOk;
}

} // namespace

// The floating-point types ignore the factor 0; for integers it still means rounding in forward
// and limiting in inverse.
#define HAAR(fwd, inv, T)                                                                                              \
    ZelStatus fwd(const T* pSrc, int len, T* pDstLow, T* pDstHigh)                                                     \
    {                                                                                                                  \
        return forward(pSrc, len, pDstLow, pDstHigh, 0);                                                               \
    }                                                                                                                  \
    ZelStatus inv(const T* pSrcLow, const T* pSrcHigh, T* pDst, int len)                                               \
    {                                                                                                                  \
        return inverse(pSrcLow, pSrcHigh, pDst, len, 0);                                                               \
    }
// A positive factor divides by that power of two and a negative one multiplies.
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
