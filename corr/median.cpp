// Median filters. Masks up to 9 go through networks of minima and maxima, neighbouring outputs in the lanes; longer
// ones keep their window sorted. Both compare keys: the elements themselves, or integers in the same order.
#include <algorithm>
#include <limits>
#include <utility>

#include "frame/forms.h"
#include "frame/record.h"
#include "simd/lanes.h"
#include "zelsp.h"

namespace zel {
namespace {

// ---- keys ----

// The bits of floating-point numbers, with the magnitude of negative ones inverted, are integers that put all values in
// order, NaNs and both zeros too. Done twice, this gives the bits back. For single integers and vectors of them.
template <class Key, class Bits>
Bits inOrder(Bits bits)
{
    return bits ^ ((bits >> (8 * sizeof(Key) - 1)) & std::numeric_limits<Key>::max());
}

template <class Key, class T>
constexpr bool madeOfBits = std::is_floating_point_v<T>&& std::is_integral_v<Key>;

template <class Key, class T>
Key keyAt(const T* x)
{
    if constexpr (madeOfBits<Key, T>)
        return inOrder<Key>(loadAs<Key>(x));
    else
        return load(x);
}

template <class Key, class T>
void storeKey(T* y, Key key)
{
    if constexpr (madeOfBits<Key, T>)
        store(reinterpret_cast<Key*>(y), inOrder<Key>(key));
    else
        store(y, T(key));
}

// ---- short masks ----

// The median of s(0) to s(mask - 1). The order of the operands decides what a window with a NaN or with both zeros
// gives, so it stays.
template <int mask, class Slots>
auto network(Slots s)
{
    if constexpr (mask == 3) {
        return smaller(larger(s(1), s(0)), larger(s(2), smaller(s(1), s(0))));
    } else if constexpr (mask == 5) {
        // Of two pairs, the smallest and the largest value can't be the median.
        const auto low = larger(smaller(s(2), s(4)), smaller(s(1), s(0))),
                   high = smaller(larger(s(1), s(0)), larger(s(2), s(4)));
        return smaller(larger(low, s(3)), larger(smaller(low, s(3)), high));
    } else if constexpr (mask == 7) {
        // The two middle values of three pairs, and the last element.
        const auto lowA = smaller(s(0), s(1)), lowB = smaller(s(3), s(2)), lowC = smaller(s(4), s(5));
        const auto highA = larger(s(1), s(0)), highB = larger(s(2), s(3)), highC = larger(s(5), s(4));
        const auto low1 = larger(lowB, lowA), low2 = larger(smaller(lowA, lowB), lowC);
        const auto high1 = smaller(larger(highA, highB), highC), high2 = smaller(highB, highA);
        const auto middle1 = larger(smaller(low1, low2), smaller(high1, high2));
        const auto middle2 = smaller(larger(low1, low2), larger(high1, high2));
        return smaller(larger(s(6), middle1), larger(middle2, smaller(middle1, s(6))));
    } else {
        // Of three sorted triples: the largest minimum, the median of the medians and the smallest maximum.
        using V = decltype(s(0));
        struct Triple {
            V low, middle, high;
        };
        const auto sorted = [](V a, V b, V c) {
            const V low = smaller(a, b), high = larger(a, b), other = smaller(c, high);
            return Triple{smaller(low, other), larger(other, low), larger(high, c)};
        };
        const V low = smaller(s(3), s(8)), high = larger(s(3), s(8)), other = larger(low, s(7));
        const Triple a{smaller(s(7), low), smaller(high, other), larger(high, other)};
        const Triple b = sorted(s(0), s(1), s(2)), c = sorted(s(4), s(5), s(6));
        const V middle = smaller(larger(smaller(a.middle, b.middle), c.middle), larger(a.middle, b.middle));
        const V ofHighs = smaller(smaller(a.high, b.high), c.high), ofLows = larger(larger(a.low, b.low), c.low);
        return smaller(larger(middle, smaller(ofHighs, ofLows)), larger(ofHighs, ofLows));
    }
}

// The outputs from 1 to n - 2. The keys go piece by piece through a line on the stack, which repeats the ends of the
// vector and keeps what the outputs overwrite in place.
template <int mask, class Key, class T>
void filterByNetwork(const T* x, T* y, size_t n)
{
    constexpr size_t half = mask / 2, piece = 2048 / sizeof(Key), step = lanes<Key>;
    Key line[mask - 1 + piece]; // from x[at - half] on
    for (size_t i = 0; i < mask - 1; ++i) line[i] = keyAt<Key>(x + (std::clamp(1 + i, half, n - 1 + half) - half));
    const Key last = keyAt<Key>(x + n - 1);

    const auto medians = [&](size_t i) {
        const Vec<Key> keys = network<mask>([&](int k) { return loadVec(line + i + k); });
        if constexpr (madeOfBits<Key, T>)
            return Vec<T>(inOrder<Key>(keys));
        else
            return keys;
    };
    for (size_t at = 1; at < n - 1; at += piece) {
        const size_t count = std::min(piece, n - 1 - at), from = std::min(at + half, n);
        const size_t fresh = std::min(count, n - from);
        Key* entering = line + mask - 1;
        if constexpr (madeOfBits<Key, T>)
            for (size_t i = 0; i < fresh; ++i) entering[i] = keyAt<Key>(x + from + i);
        else
            copyBytes(x + from, entering, fresh * sizeof(T));
        std::fill(entering + fresh, entering + alignedSize(count, step), last);

        size_t i = 0;
        for (; i + step <= count; i += step) storeVec(y + at + i, medians(i));
        if (i < count) {
            const Vec<T> rest = medians(i);
            memcpy(y + at + i, &rest, (count - i) * sizeof(T));
        }
        std::copy_n(line + count, mask - 1, line);
    }
}

// ---- long masks ----

// Both ways replace the key `leaving` of a sorted window by `entering`.

// One sweep without a branch: the keys from `leaving` on move down, then those from `entering` on move up. Behind the
// window stands the largest key, up to the end of a vector and in one more.
template <class Key>
void replaceBySweep(Key* sorted, size_t mask, Key leaving, Key entering)
{
    if constexpr (sizeof(Key) == 8) { // which vectors can't compare
        Key pushed = entering;
        for (size_t i = 0; i < mask; ++i) {
            const Key left = sorted[i + (sorted[i] >= leaving)];
            sorted[i] = std::min(left, pushed);
            pushed = std::max(left, entering);
        }
    } else {
        using V = Vec<Key>;
        const V out = splat(leaving), in = splat(entering);
        V next = loadVec(sorted), pushedBefore = in;
        for (size_t i = 0; i < mask; i += lanes<Key>) {
            const V keys = next;
            next = loadVec(sorted + i + lanes<Key>);
            const V left = keys < out ? keys : V(_mm_alignr_epi8(__m128i(next), __m128i(keys), sizeof(Key)));
            const V stays = left < in, pushed = stays ? in : left;
            const V moved = V(_mm_alignr_epi8(__m128i(pushed), __m128i(pushedBefore), 16 - sizeof(Key)));
            storeVec(sorted + i, stays ? left : moved);
            pushedBefore = pushed;
        }
    }
}

// How many keys are smaller: a binary search without branches, which would go wrong every second time.
template <class Key>
size_t rankOf(Key key, const Key* sorted, size_t n)
{
    size_t rank = 0;
    for (; n > 1; n -= n / 2) rank += sorted[rank + n / 2 - 1] < key ? n / 2 : 0;
    return rank + (sorted[rank] < key);
}

template <class Key>
void replaceBySearch(Key* sorted, size_t mask, Key leaving, Key entering)
{
    const size_t from = rankOf(leaving, sorted, mask), rank = rankOf(entering, sorted, mask);
    const size_t up = rank > from, to = rank - up, first = std::min(from, to);
    memmove(sorted + first + !up, sorted + first + up, (std::max(from, to) - first) * sizeof(Key));
    sorted[to] = entering;
}

// From here on searching is faster.
template <class Key>
constexpr size_t longestSweep = sizeof(Key) == 2   ? 300
                                : sizeof(Key) == 4 ? 150
                                                   : 32;

// The outputs from 1 to n - 2; false without memory.
template <class Key, class T>
bool filterBySorting(const T* x, T* y, size_t n, size_t mask)
{
    const size_t half = mask / 2, room = alignedSize(mask, lanes<Key>) + lanes<Key>;
    const WorkBuffer buffer((int64_t(room) + int64_t(mask)) * int64_t(sizeof(Key)));
    if (buffer.failed) return false;
    Key *sorted = areaAt<Key>(buffer.data, 0), *ring = sorted + room; // the window, and the same by age
    for (size_t i = 0; i < mask; ++i) sorted[i] = ring[i] = keyAt<Key>(x + (std::max(i, half) - half));
    std::fill(sorted + mask, ring, std::numeric_limits<Key>::max());
    std::sort(sorted, sorted + mask);

    for (size_t i = 1, oldest = 0; i < n - 1; ++i) {
        const Key entering = keyAt<Key>(x + std::min(i + half, n - 1)), leaving = std::exchange(ring[oldest], entering);
        if (++oldest == mask) oldest = 0;
        if (mask <= longestSweep<Key>)
            replaceBySweep(sorted, mask, leaving, entering);
        else
            replaceBySearch(sorted, mask, leaving, entering);
        storeKey(y + i, sorted[half]);
    }
    return true;
}

template <class NetworkKey, class SortKey, class T>
ZelStatus filter(const T* x, T* y, int len, int maskSize)
{
    if (ZelStatus status = check(std::min(len, maskSize), x, y)) return status;
    const ZelStatus status = maskSize % 2 ? zelOk : zelWarnEvenMask;
    // Once a window holds the whole vector, more copies of both ends don't move its median.
    const size_t n = size_t(len), mask = 2 * size_t(std::min((maskSize - 1) / 2, len - 1)) + 1;
    if (mask == 1 || n < 3) {
        keep(x, y, len);
        return status;
    }
    if (mask == 3) filterByNetwork<3, NetworkKey>(x, y, n);
    if (mask == 5) filterByNetwork<5, NetworkKey>(x, y, n);
    if (mask == 7) filterByNetwork<7, NetworkKey>(x, y, n);
    if (mask == 9) filterByNetwork<9, NetworkKey>(x, y, n);
    if (mask > 9 && !filterBySorting<SortKey>(x, y, n, mask)) {
        keep(x, y, len);
        return zelErrMemAlloc;
    }
    // An end fills more than half of its window.
    memmove(y, x, sizeof(T));
    memmove(y + n - 1, x + n - 1, sizeof(T));
    return status;
}

} // namespace

#define MEDIAN(name, inPlace, T, NetworkKey, SortKey)                                                                  \
    ZelStatus name(const T* pSrc, T* pDst, int len, int maskSize)                                                      \
    {                                                                                                                  \
        return filter<NetworkKey, SortKey>(pSrc, pDst, len, maskSize);                                                 \
    }                                                                                                                  \
    ZelStatus inPlace(T* pSrcDst, int len, int maskSize) { return name(pSrcDst, pSrcDst, len, maskSize); }
MEDIAN(zelsFilterMedian_8u, zelsFilterMedian_8u_I, Zel8u, Zel8u, Zel16s)
MEDIAN(zelsFilterMedian_16s, zelsFilterMedian_16s_I, Zel16s, Zel16s, Zel16s)
MEDIAN(zelsFilterMedian_32s, zelsFilterMedian_32s_I, Zel32s, Zel32s, Zel32s)
MEDIAN(zelsFilterMedian_32f, zelsFilterMedian_32f_I, Zel32f, Zel32f, Zel32s)
MEDIAN(zelsFilterMedian_32f_v1, zelsFilterMedian_32f_I_v1, Zel32f, Zel32s, Zel32s)
MEDIAN(zelsFilterMedian_64f, zelsFilterMedian_64f_I, Zel64f, Zel64f, Zel64s)

} // namespace zel
