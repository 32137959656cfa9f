// Sorts by comparison: a quicksort with the median of three, and selection for short ranges.
//
// Callers see in which order equal elements come out: by their indices, and by the signs of zeros. So every exchange
// here is fixed. Free is only how the elements to exchange are found, and that is done with vectors and bit masks,
// because a branch for each element would be mispredicted half of the time.
#include <math.h>

#include "simd/lanes.h"
#include "sort/order.h"

namespace zel {
namespace {

using namespace sort;

// A bit for each lane of a comparison's result.
template <class T, class Mask>
uint64_t bitsOf(Mask m)
{
    if constexpr (sizeof(T) >= 4) return laneMask(Bits<T>(m));
    return _mm_movemask_epi8(sizeof(T) == 1 ? __m128i(m) : _mm_packs_epi16(__m128i(m), __m128i{}));
}

size_t lowestBit(uint64_t bits) { return __builtin_ctzll(bits); }
size_t highestBit(uint64_t bits) { return 63 - __builtin_clzll(bits); }

template <class T, Order order, bool indexed>
class Quicksort {
public:
    Quicksort(T* x, Zel32s* indices) : x(x), indices(indices) {}

    void run(size_t n)
    {
        if constexpr (std::is_floating_point_v<T>) n = setNansAside(n);
        if (n < 2) return;
        // Ordinary signals need up to a third of this, so only crafted input comes to the heapsort.
        budget = 16 * int64_t(n) * int64_t(highestBit(n));
        sortRange(0, n - 1);
    }

private:
    T* const x;
    Zel32s* const indices;
    int64_t budget = 0; // elements that may still be partitioned

    // a belongs behind b; for elements and for vectors
    template <class V>
    static auto after(V a, V b)
    {
        return order == ascending ? a > b : a < b;
    }
    T at(size_t i) const { return load(x + i); }

    template <class U>
    static void exchange(U* p, size_t i, size_t j)
    {
        const U kept = load(p + i);
        store(p + i, load(p + j));
        store(p + j, kept);
    }
    void exchange(size_t i, size_t j) const
    {
        exchange(x, i, j);
        if (indexed) exchange(indices, i, j);
    }
    void exchangeIf(bool wanted, size_t i, size_t j) const { exchange(i, i + ((j - i) & -size_t(wanted))); }
    void putInOrder(size_t i, size_t j) const { exchangeIf(after(at(i), at(j)), i, j); }

    // NaNs compare with nothing and go to the end. Gives the number of the others.
    size_t setNansAside(size_t n) const
    {
        int any = 0;
        for (size_t i = 0; i < n; ++i) any |= at(i) != at(i);
        if (any)
            for (size_t i = n; i-- > 0;)
                if (isnan(at(i))) exchange(i, --n);
        return n;
    }

    void sortRange(size_t first, size_t last)
    {
        while (last - first >= 9) {
            budget -= int64_t(last - first + 1);
            if (budget < 0) return heapsort(first, last - first + 1);
            const T pivot = median(first, first + (last - first + 1) / 2, last);
            const size_t right = std::min(partition(first + 1, last + 1, pivot), last);
            size_t left = right - 1;
            while (left > first && at(left) == pivot) --left; // these are in their places
            // Only the smaller part is a call deeper, so there are no more than 28 of them.
            if (left - first < last - right)
                sortRange(first, left), first = right;
            else
                sortRange(right, last), last = left;
        }
        select(first, last);
    }

    T median(size_t first, size_t middle, size_t last) const
    {
        if constexpr (std::is_integral_v<T>) {
            const size_t end = order == ascending ? first : last, inner = order == ascending ? first + 1 : last - 1;
            exchangeIf(at(end) < at(inner), end, inner);
            putInOrder(first, middle), putInOrder(first, last), putInOrder(middle, last);
        } else {
            putInOrder(first, last), putInOrder(middle, last), putInOrder(first, middle);
        }
        return at(middle);
    }

    // Bit k tells whether element from + k belongs behind the pivot, for up to 64 elements.
    uint64_t behind(size_t from, size_t count, T pivot) const
    {
        const auto group = [&, pivots = vecAt<Vec<T>>(constant(pivot), 0)](size_t k) {
            return bitsOf<T>(after(loadVec(x + from + k), pivots)) << k;
        };
        uint64_t bits = 0;
        if (count < lanes<T>) {
            for (size_t k = 0; k < count; ++k) bits |= uint64_t(after(at(from + k), pivot)) << k;
            return bits;
        }
        for (size_t k = 0; k + lanes<T> < count; k += lanes<T>) bits |= group(k);
        return bits | group(count - lanes<T>);
    }

    // Exchanges the first misplaced element from the left with the first from the right, and so on. Gives where those
    // behind the pivot then start.
    size_t partition(size_t begin, size_t end, T pivot) const
    {
        uint64_t left = 0, right = 0; // what is misplaced in a block at either end
        const auto exchangePairs = [&](size_t leftBlock, size_t rightBlock) {
            for (; left && right; left &= left - 1) {
                const size_t k = highestBit(right);
                exchange(leftBlock + lowestBit(left), rightBlock + k);
                right ^= uint64_t(1) << k;
            }
        };
        constexpr size_t block = 32;
        while (end - begin > 2 * block) {
            if (!left) left = behind(begin, block, pivot);
            if (!right) right = behind(end - block, block, pivot) ^ UINT32_MAX;
            exchangePairs(begin, end - block);
            if (!left) begin += block;
            if (!right) end -= block;
        }
        const size_t count = end - begin;
        const auto firstBits = [](size_t n) { return n < 64 ? (uint64_t(1) << n) - 1 : UINT64_MAX; };
        const uint64_t bits = behind(begin, count, pivot);
        const size_t split = count - size_t(__builtin_popcountll(bits));
        left = bits & firstBits(split);
        right = ~bits & firstBits(count) & ~firstBits(split);
        exchangePairs(begin, begin);
        return begin + split;
    }

    // Moves the extreme element to the end, again and again: of equal ones the last if they have indices, else the
    // first.
    void select(size_t first, size_t last) const
    {
        for (size_t end = last; end > first; --end) {
            size_t place = first;
            T extreme = at(first);
            for (size_t k = first + 1; k <= end; ++k) {
                const bool taken = indexed ? !after(extreme, at(k)) : after(at(k), extreme);
                place = std::max(place, k & -size_t(taken));
                extreme = after(extreme, at(k)) ? extreme : at(k);
            }
            exchange(place, end);
        }
    }

    __attribute__((cold, noinline)) void heapsort(size_t first, size_t n) const
    {
        const auto sink = [&](size_t parent, size_t size) {
            for (size_t child; (child = 2 * parent + 1) < size; parent = child) {
                if (child + 1 < size && after(at(first + child + 1), at(first + child))) ++child;
                if (!after(at(first + child), at(first + parent))) return;
                exchange(first + parent, first + child);
            }
        };
        for (size_t parent = n / 2; parent-- > 0;) sink(parent, n);
        while (--n > 0) exchange(first, first + n), sink(0, n);
    }
};

template <Order order, class T>
ZelStatus sortElements(T* x, int len)
{
    if (ZelStatus status = check(len, x)) return status;
    if constexpr (sizeof(T) == 1)
        if (len >= 32) return countBytes<order>(x, size_t(len)), zelOk;
    Quicksort<T, order, false>(x, nullptr).run(size_t(len));
    return zelOk;
}

template <Order order, class T>
ZelStatus sortWithIndices(T* x, Zel32s* indices, int len)
{
    if (ZelStatus status = check(len, x, indices)) return status;
    for (int i = 0; i < len; ++i) store(indices + i, i);
    Quicksort<T, order, true>(x, indices).run(size_t(len));
    return zelOk;
}

} // namespace

#define SORT(name, withIndices, T, order)                                                                              \
    ZelStatus name(T* pSrcDst, int len) { return sortElements<order>(pSrcDst, len); }                                  \
    ZelStatus withIndices(T* pSrcDst, Zel32s* pDstIndx, int len)                                                       \
    {                                                                                                                  \
        return sortWithIndices<order>(pSrcDst, pDstIndx, len);                                                         \
    }
SORT(zelsSortAscend_8u_I, zelsSortIndexAscend_8u_I, Zel8u, ascending)
SORT(zelsSortAscend_16u_I, zelsSortIndexAscend_16u_I, Zel16u, ascending)
SORT(zelsSortAscend_16s_I, zelsSortIndexAscend_16s_I, Zel16s, ascending)
SORT(zelsSortAscend_32s_I, zelsSortIndexAscend_32s_I, Zel32s, ascending)
SORT(zelsSortAscend_32f_I, zelsSortIndexAscend_32f_I, Zel32f, ascending)
SORT(zelsSortAscend_64f_I, zelsSortIndexAscend_64f_I, Zel64f, ascending)
SORT(zelsSortDescend_8u_I, zelsSortIndexDescend_8u_I, Zel8u, descending)
SORT(zelsSortDescend_16u_I, zelsSortIndexDescend_16u_I, Zel16u, descending)
SORT(zelsSortDescend_16s_I, zelsSortIndexDescend_16s_I, Zel16s, descending)
SORT(zelsSortDescend_32s_I, zelsSortIndexDescend_32s_I, Zel32s, descending)
SORT(zelsSortDescend_32f_I, zelsSortIndexDescend_32f_I, Zel32f, descending)
SORT(zelsSortDescend_64f_I, zelsSortIndexDescend_64f_I, Zel64f, descending)

} // namespace zel
