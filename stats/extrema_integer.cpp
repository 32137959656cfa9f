// Least and greatest integers and magnitudes, and where they first occur.
#include "stats/search.h"
#include "zelsp/stats.h"

namespace zel {
using namespace stats;

namespace {

// The least integer has no counterpart and counts as the greatest.
auto magnitudes(const Zel16s* x)
{
    // The saturating subtraction turns -32768 into 32767 instead of wrapping back to -32768. Both
    // values then tie, and whichever comes first gives the index.
    return [=](auto read) { return Larger()(read(x), Vec<Zel16s>(_mm_subs_epi16(__m128i{}, __m128i(read(x))))); };
}
auto magnitudes(const Zel32s* x)
{
    // _mm_abs_epi32 leaves the least integer as 0x80000000. Its sign bit makes the shift yield all
    // ones, and the exclusive or gives 0x7FFFFFFF; for other values the shift yields 0 and nothing
    // changes.
    return [=](auto read) {
        const Int4 size = Int4(_mm_abs_epi32(__m128i(read(x))));
        return size ^ (size >> 31);
    };
}

template <class Step, class T, class Terms>
T bestOf(Terms terms, size_t begin, size_t end)
{
    // The end of the range goes before its beginning in this call. Both bounds are found, and Step
    // picks one at compile time.
    const auto bounds = boundsOf<lanes<T>>(terms, end, begin);
    return std::is_same_v<Step, Larger> ? bounds.second : bounds.first;
}

// A null index is allowed and means that no position is wanted, so check does not see it. The
// terms may have been built from a null x by then, but they only hold the pointer until they are
// read.
template <class Step, class T, class Terms>
ZelStatus extremum(Terms terms, const T* x, int len, T* value, int* index)
{
    if (ZelStatus status = check(len, x, value)) return status;
    // Block by block, so that only the one with the extremum is read again.
    const size_t n = size_t(len), block = index ? 4096 / sizeof(T) : n;
    // A placeholder: the test for i == 0 below replaces it, as a minimum over positive numbers
    // would otherwise stay 0.
    T best = 0;
    size_t bestBlock = 0;
    for (size_t i = 0; i < n; i += block) {
        const T candidate = bestOf<Step, T>(terms, i, std::min(i + block, n));
        // An equal candidate does not beat the best, so the earliest block is kept: with a maximum
        // of 7 in blocks 0 and 2, bestBlock stays 0. That makes the search below find the first
        // occurrence.
        if (i == 0 || Step::beats(candidate, best)) best = candidate, bestBlock = i;
    }
    // The search goes through the same terms, not the raw elements, because best may be a
    // magnitude that x holds only with a minus sign.
    if (index) store(index, int(firstEqual<lanes<T>>(terms, best, n, bestBlock)));
    return deliver(value, best);
}

template <class T>
Both<T> leastAndGreatest(const T* x, size_t n)
{
    return boundsOf<lanes<T>>(elements(x), n);
}
// Only signed numbers of 32 bits can be compared at once.
Both<Zel32u> leastAndGreatest(const Zel32u* x, size_t n)
{
    // Subtracting 2^31 modulo 2^32 maps 0 to the least signed number and 0xFFFFFFFF to the
    // greatest, so the order is kept. Adding it again restores the values.
    constexpr Zel32u half = 0x80000000;
    const Both<Zel32s> moved = boundsOf<4>([=](auto read) { return Int4(read(x) - half); }, n);
    return {Zel32u(moved.first) + half, Zel32u(moved.second) + half};
}

// The two indices must be both null or both given, as only leastIndex is tested.
template <class T>
ZelStatus bothExtrema(const T* x, size_t n, T* least, int* leastIndex, T* greatest, int* greatestIndex)
{
    const Both<T> bounds = leastAndGreatest(x, n);
    if (leastIndex) {
        // Each search starts at the first element and has to succeed, since the bound was taken
        // from this very range.
        store(leastIndex, int(firstEqual<lanes<T>>(elements(x), bounds.first, n)));
        store(greatestIndex, int(firstEqual<lanes<T>>(elements(x), bounds.second, n)));
    }
    store(least, bounds.first);
    return deliver(greatest, bounds.second);
}

} // namespace

#define EXTREMUM(alone, withIndex, T, Step, terms)                                                                     \
    ZelStatus withIndex(const T* pSrc, int len, T* pValue, int* pIndx)                                                 \
    {                                                                                                                  \
        return extremum<Step>(terms(pSrc), pSrc, len, pValue, pIndx);                                                  \
    }                                                                                                                  \
    ZelStatus alone(const T* pSrc, int len, T* pValue) { return withIndex(pSrc, len, pValue, nullptr); }
// The last argument chooses what is compared and delivered: through magnitudes, an element of -5
// gives 5.
EXTREMUM(zelsMax_16s, zelsMaxIndx_16s, Zel16s, Larger, elements)
EXTREMUM(zelsMax_32s, zelsMaxIndx_32s, Zel32s, Larger, elements)
EXTREMUM(zelsMin_16s, zelsMinIndx_16s, Zel16s, Smaller, elements)
EXTREMUM(zelsMin_32s, zelsMinIndx_32s, Zel32s, Smaller, elements)
EXTREMUM(zelsMaxAbs_16s, zelsMaxAbsIndx_16s, Zel16s, Larger, magnitudes)
EXTREMUM(zelsMaxAbs_32s, zelsMaxAbsIndx_32s, Zel32s, Larger, magnitudes)
EXTREMUM(zelsMinAbs_16s, zelsMinAbsIndx_16s, Zel16s, Smaller, magnitudes)
EXTREMUM(zelsMinAbs_32s, zelsMinAbsIndx_32s, Zel32s, Smaller, magnitudes)

#define MIN_MAX(alone, withIndex, T)                                                                                   \
    ZelStatus alone(const T* pSrc, int len, T* pMin, T* pMax)                                                          \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pMin, pMax)) return status;                                            \
        return bothExtrema(pSrc, size_t(len), pMin, nullptr, pMax, nullptr);                                           \
    }                                                                                                                  \
    ZelStatus withIndex(const T* pSrc, int len, T* pMin, int* pMinIndx, T* pMax, int* pMaxIndx)                        \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pMin, pMax, pMinIndx, pMaxIndx)) return status;                        \
        return bothExtrema(pSrc, size_t(len), pMin, pMinIndx, pMax, pMaxIndx);                                         \
    }
MIN_MAX(zelsMinMax_8u, zelsMinMaxIndx_8u, Zel8u)
MIN_MAX(zelsMinMax_16u, zelsMinMaxIndx_16u, Zel16u)
MIN_MAX(zelsMinMax_16s, zelsMinMaxIndx_16s, Zel16s)
MIN_MAX(zelsMinMax_32u, zelsMinMaxIndx_32u, Zel32u)
MIN_MAX(zelsMinMax_32s, zelsMinMaxIndx_32s, Zel32s)

} // namespace zel
