// Radix sorts: elements become unsigned keys in the wanted order, which are distributed by one digit after the other,
// the lowest first.
#include <utility>

#include "sort/order.h"

namespace zel {
namespace {

using namespace sort;

// The way from the bits of an element to its key, and back.
template <class T, Order order>
struct KeyMap {
    using Key = Word<T>;
    static constexpr int top = 8 * sizeof(T) - 1;
    // std::is_signed_v holds for floating-point types too. For Zel16s ascending, -1 (0xFFFF)
    // becomes 0x7FFF, below the 0x8000 of 0; descending flips with 0x7FFF and gives 0x8000 and
    // 0x7FFF.
    static constexpr Key sign = Key(Key(1) << top),
                         flipped = (std::is_signed_v<T> ? sign : 0) ^ (order == descending ? Key(-1) : 0);

    // The bits of negative floating-point numbers grow as the numbers fall.
    static Key mirrored(Key x) { return std::is_floating_point_v<T> ? x ^ (Key(0 - (x >> top)) >> 1) : x; }
    // For Zel32f ascending, -2 (0xC0000000) becomes 0x3FFFFFFF and -1 (0xBF800000) becomes
    // 0x407FFFFF. -0 gets 0x7FFFFFFF, just below the 0x80000000 of +0, and NaNs land beyond the
    // infinity of their sign.
    static Key key(Key bits) { return mirrored(bits) ^ flipped; }
    // Undoes key() in reverse order: mirrored() looks at the original sign bit, so the flip has to
    // go first. It leaves that bit alone and is therefore its own inverse.
    static Key bits(Key key) { return mirrored(key ^ flipped); }
};

// Bytes, or 11, 11 and 10 bits of every 32: fewer passes, but more counters to clear and to add up.
template <class Key, bool wide>
struct Digits {
    static constexpr int count = wide ? 3 * sizeof(Key) / 4 : sizeof(Key);
    // Wide digits of a 64-bit key start at bits 0, 11, 22, 32, 43 and 54. shift(count) is the
    // key's width, which values() needs for the last digit.
    static constexpr int shift(int d) { return wide ? d / 3 * 32 + d % 3 * 11 : 8 * d; }
    static constexpr size_t values(int d) { return size_t(1) << (shift(d + 1) - shift(d)); }
    // All digits share one array of counters. For wide 32-bit keys they start at 0, 2048 and 4096,
    // and firstCounter(count), 5120, is the array's size.
    static constexpr size_t firstCounter(int d) { return d == 0 ? 0 : firstCounter(d - 1) + values(d - 1); }
    static size_t of(Key key, int d) { return size_t(key >> shift(d)) & (values(d) - 1); }
};

// Sorts the items given(0) to given(n - 1) by keyOf(item), equal ones in their order. The first pass writes `to`, the
// next one `other`, and so on; the result is where the items have ended up.
template <bool wide, class Item, class Given, class KeyOf>
Item* distribute(Given given, size_t n, KeyOf keyOf, Item* to, Item* other)
{
    using D = Digits<decltype(keyOf(Item())), wide>;
    uint32_t counters[D::firstCounter(D::count)] = {};
    // One reading counts all digits, because the passes reorder the items but don't change how
    // often a digit occurs.
    for (size_t i = 0; i < n; ++i) {
        const auto key = keyOf(given(i));
#pragma GCC unroll 8
        for (int d = 0; d < D::count; ++d) ++counters[D::firstCounter(d) + D::of(key, d)];
    }
    const auto pass = [&](int d, auto source) {
        uint32_t* next = counters + D::firstCounter(d);
        // Turns counts into the positions where each value starts: 3, 0, 2 become 0, 3, 3.
        for (uint32_t value = 0, start = 0; value < D::values(d); ++value) start += std::exchange(next[value], start);
#pragma GCC unroll 2
        // Going forward keeps items with equal digits in their order. Otherwise a pass would
        // destroy what the lower digits have sorted.
        for (size_t i = 0; i < n; ++i) {
            const Item item = source(i);
            store(to + next[D::of(keyOf(item), d)]++, item);
        }
        // Now `other` has the newest items, and `to` is free for the next pass.
        std::swap(to, other);
    };
    // This pass can't be skipped, even if all digits are alike: it brings the items from given()
    // into an array.
    pass(0, given);
#pragma GCC unroll 8
    for (int d = 1; d < D::count; ++d) {
        // If the first item's digit occurs n times, the pass would merely copy. It reads an item,
        // so n must not be 0.
        const bool allAlike = counters[D::firstCounter(d) + D::of(keyOf(load(other)), d)] == n;
        if (!allAlike) pass(d, [from = other](size_t i) { return load(from + i); });
    }
    return other;
}

// The same, in the way that suits n.
template <class Item, class Given, class KeyOf>
Item* sortByKeys(Given given, size_t n, KeyOf keyOf, Item* to, Item* other)
{
    constexpr size_t keySize = sizeof(keyOf(Item()));
    // Smaller keys must stay out: for 2 bytes, the wide form would have a single digit of 11 bits.
    if constexpr (keySize >= 4)
        if (n > 2000) return distribute<true>(given, n, keyOf, to, other);
    if (n > 10 * keySize) return distribute<false>(given, n, keyOf, to, other);
    for (size_t i = 0; i < n; ++i) { // by insertion
        const Item item = given(i);
        size_t k = i;
        // Strictly greater, so that equal items aren't moved past each other, as in distribute().
        for (; k > 0 && keyOf(load(to + k - 1)) > keyOf(item); --k) store(to + k, load(to + k - 1));
        store(to + k, item);
    }
    return to;
}

// One for all element types of a size.
template <class Key>
__attribute__((noinline)) const Key* sortKeys(Key* keys, Key* spare, size_t n)
{
    // The keys are the source of the first pass, so that pass has to write to `spare`. The result
    // may be in either array.
    return sortByKeys([=](size_t i) { return load(keys + i); }, n, [](Key key) { return key; }, spare, keys);
}

template <Order order, class T>
ZelStatus sortElements(T* x, T* tmp, int len)
{
    if (ZelStatus status = check(len, x, tmp)) return status;
    const size_t n = size_t(len);
    if constexpr (sizeof(T) == 1) {
        countBytes<order>(x, n);
    } else {
        using Map = KeyMap<T, order>;
        using Key = typename Map::Key;
        Key* keys = reinterpret_cast<Key*>(x);
        for (size_t i = 0; i < n; ++i) store(keys + i, Map::key(load(keys + i)));
        const Key* sorted = sortKeys(keys, reinterpret_cast<Key*>(tmp), n);
        // Also right if `sorted` is `keys` itself, since each place is read before it is written.
        // Otherwise this brings the result back from tmp.
        for (size_t i = 0; i < n; ++i) store(keys + i, Map::bits(load(sorted + i)));
    }
    return zelOk;
}

template <Order order, class T>
ZelStatus sortIndices(const T* x, Zel32u stride, Zel32s* dst, Zel32s* tmp, int len)
{
    if (ZelStatus status = check(len, x, dst, tmp)) return status;
    if (stride < sizeof(T)) return zelErrSize;
    using Map = KeyMap<T, order>;
    // Keys are computed anew from x whenever they are needed; just the indices move, and x stays
    // as it is.
    const auto keyOf = [=](Zel32s i) {
        return Map::key(loadAs<typename Map::Key>(reinterpret_cast<const char*>(x) + size_t(i) * stride));
    };
    // The items given are the numbers 0 to len - 1, so no array has to be filled first. Equal
    // elements keep rising indices, in descending order too.
    const Zel32s* sorted = sortByKeys([](size_t i) { return Zel32s(i); }, size_t(len), keyOf, dst, tmp);
    // The indices may have ended up in tmp, but the caller expects them in dst.
    return keep(sorted, dst, len);
}

} // namespace

#define ELEMENTS(name, T, order)                                                                                       \
    ZelStatus name(T* pSrcDst, T* pTmp, int len) { return sortElements<order>(pSrcDst, pTmp, len); }
ELEMENTS(zelsSortRadixAscend_8u_I, Zel8u, ascending)
ELEMENTS(zelsSortRadixAscend_16u_I, Zel16u, ascending)
ELEMENTS(zelsSortRadixAscend_16s_I, Zel16s, ascending)
ELEMENTS(zelsSortRadixAscend_32u_I, Zel32u, ascending)
ELEMENTS(zelsSortRadixAscend_32s_I, Zel32s, ascending)
ELEMENTS(zelsSortRadixAscend_32f_I, Zel32f, ascending)
ELEMENTS(zelsSortRadixAscend_64f_I, Zel64f, ascending)
ELEMENTS(zelsSortRadixDescend_8u_I, Zel8u, descending)
ELEMENTS(zelsSortRadixDescend_16u_I, Zel16u, descending)
ELEMENTS(zelsSortRadixDescend_16s_I, Zel16s, descending)
ELEMENTS(zelsSortRadixDescend_32u_I, Zel32u, descending)
ELEMENTS(zelsSortRadixDescend_32s_I, Zel32s, descending)
ELEMENTS(zelsSortRadixDescend_32f_I, Zel32f, descending)
ELEMENTS(zelsSortRadixDescend_64f_I, Zel64f, descending)

#define INDICES(name, T, order)                                                                                        \
    ZelStatus name(const T* pSrc, Zel32u srcStrideBytes, Zel32s* pDstIndx, Zel32s* pTmpIndx, int len)                  \
    {                                                                                                                  \
        return sortIndices<order>(pSrc, srcStrideBytes, pDstIndx, pTmpIndx, len);                                      \
    }
INDICES(zelsSortRadixIndexAscend_8u, Zel8u, ascending)
INDICES(zelsSortRadixIndexAscend_16u, Zel16u, ascending)
INDICES(zelsSortRadixIndexAscend_16s, Zel16s, ascending)
INDICES(zelsSortRadixIndexAscend_32u, Zel32u, ascending)
INDICES(zelsSortRadixIndexAscend_32s, Zel32s, ascending)
INDICES(zelsSortRadixIndexAscend_32f, Zel32f, ascending)
INDICES(zelsSortRadixIndexDescend_8u, Zel8u, descending)
INDICES(zelsSortRadixIndexDescend_16u, Zel16u, descending)
INDICES(zelsSortRadixIndexDescend_16s, Zel16s, descending)
INDICES(zelsSortRadixIndexDescend_32u, Zel32u, descending)
INDICES(zelsSortRadixIndexDescend_32s, Zel32s, descending)
INDICES(zelsSortRadixIndexDescend_32f, Zel32f, descending)

} // namespace zel
