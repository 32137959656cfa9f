// A stretch of a convolution, with the second vector given by a pointer into it.
//
// Callers are promised the bits, and so the way in which each output's products are grouped. That depends on the
// lengths and the bias. A grouping is written once, as a function of p, where p(k) is the product of tap k: that of one
// output, or those of four neighbours.
#include <algorithm>
#include <array>

#include "frame/forms.h"
#include "simd/slide.h"
#include "zelsp.h"

namespace zel {
namespace {

struct Convolution {
    const Zel32f* taps;
    const Zel32f* x;
    Zel32f* y;

    // The products of output n, and of as many behind it as V holds.
    template <class V>
    auto products(ptrdiff_t n) const
    {
        return [taps = taps, at = x + n](ptrdiff_t k) { return loadAs<V>(at - k) * load(taps + k); };
    }

    // y[n] = grouping(p) for n from `from` to before `to`.
    template <class Grouping>
    void sum(ptrdiff_t from, ptrdiff_t to, Grouping grouping) const
    {
        for (; to - from >= 4; from += 4) storeVec(y + from, grouping(products<Float4>(from)));
        for (; from < to; ++from) store(y + from, grouping(products<Zel32f>(from)));
    }
};

// ---- pieces of groupings; a running sum starts at +0 ----

template <class P>
auto two(P p, int k)
{
    return p(k) + p(k + 1);
}
template <class P>
auto four(P p, int k)
{
    return two(p, k) + two(p, k + 2);
}
template <class P>
auto eight(P p, int k)
{
    return four(p, k) + four(p, k + 4);
}

// The products counted from the last one.
template <class P>
auto backward(P p, int count)
{
    return [=](ptrdiff_t k) { return p(count - 1 - k); };
}

// sum + p(from) + p(from + 1) + ... + p(to - 1)
template <class V, class P>
V addInTurn(V sum, P p, int from, int to)
{
    for (int k = from; k < to; ++k) sum += p(k);
    return sum;
}

// `ways` running sums, which take the products of so many whole rounds in turn.
template <int ways, class P>
auto inTurns(P p, int rounds)
{
    std::array<decltype(p(0)), ways> sums{};
    for (ptrdiff_t round = 0; round < rounds; ++round)
        for (int way = 0; way < ways; ++way) sums[way] += p(round * ways + way);
    return sums;
}

// Four running sums that take all products in turn.
template <class P>
auto fourInTurns(P p, int count)
{
    auto s = inTurns<4>(p, count / 4);
    for (int way = 0; way < count % 4; ++way) s[way] += p(count / 4 * 4 + way);
    return (s[0] + s[1]) + (s[2] + s[3]);
}

// Groups of eight products in three running sums: the first of each, the odd ones and the other even ones.
template <class P>
auto threeSums(P p, int groups)
{
    decltype(p(0)) first{}, odd{}, even{};
    for (ptrdiff_t k = 0; k < ptrdiff_t(groups) * 8; k += 8) {
        first += p(k);
        odd = odd + p(k + 1) + p(k + 3) + p(k + 5) + p(k + 7);
        even = even + p(k + 2) + p(k + 4) + p(k + 6);
    }
    return (first + odd) + even;
}

// ---- all lengths equal and no bias: output n has the products 0 to n ----

constexpr int mostInFours = 160;

// Outputs in fours, each with grouping(p, count) of as many products as the last of them has. The others get zeros.
template <class Grouping>
void growingInFours(const Convolution& c, int len, Grouping grouping)
{
    Zel32f padded[3 + mostInFours];
    std::fill_n(padded, 3, 0.0f);
    memcpy(padded + 3, c.x, size_t(len) * sizeof(Zel32f));
    const Convolution overZeros{c.taps, padded + 3, c.y};
    for (int n = 0; n < len; n += 4) storeVec(c.y + n, grouping(overZeros.products<Float4>(n), n + 4));
}

void equalLengths(const Convolution& c, int len)
{
    if (len == 40 || len == 60) return growingInFours(c, len, [](auto p, int count) { return fourInTurns(p, count); });
    if (len % 4 == 0 && len <= mostInFours)
        return growingInFours(c, len, [](auto p, int count) {
            auto sum = four(p, count - 4);
            for (int k = count - 6; k >= 0; k -= 2) sum += two(p, k);
            return sum;
        });
    // Eight neighbours have the same number of whole groups. What each has beyond them is added backward.
    for (int groups = 0; groups <= len / 8; ++groups) {
        const int grouped = 8 * groups, from = std::max(grouped - 1, 0), to = grouped + std::min(7, len - grouped);
        c.sum(from, to, [=](auto p) { return threeSums(p, groups); });
        for (int n = grouped; n < to; ++n)
            store(c.y + n, addInTurn(load(c.y + n), backward(c.products<Zel32f>(n), n + 1), 0, n + 1 - grouped));
    }
}

// ---- every output has all products ----

void fullOverlap(int variant, const Convolution& c, int count, int n)
{
    if (n % 4 == 0) {
        if (count == 5) return c.sum(0, n, [](auto p) { return (two(p, 0) + p(4)) + two(p, 2); });
        if (count == 7) return c.sum(0, n, [](auto p) { return (two(p, 0) + p(6)) + four(p, 2); });
        if (count == 11) return c.sum(0, n, [](auto p) { return ((two(p, 0) + p(10)) + four(p, 2)) + four(p, 6); });
        if (count == 17)
            return c.sum(0, n, [](auto p) { return (((two(p, 0) + p(16)) + two(p, 14)) + four(p, 10)) + eight(p, 2); });
    }

    const int trailing = n % 4 == 0 && count % 4 == 0 ? 4 : n % 4;
    c.sum(0, n - trailing, [=](auto p) {
        const auto s = inTurns<4>(backward(p, count), count / 4);
        return (s[3] + s[2]) + (s[1] + addInTurn(s[0], backward(p, count), count / 4 * 4, count));
    });
    c.sum(n - trailing, n, [=](auto p) {
        const auto back = backward(p, count);
        if (trailing == 4) return addInTurn(decltype(p(0)){}, back, 0, count);
        if (trailing == 1) return addInTurn(threeSums(back, count / 8), p, 0, count % 8);
        const auto sums = inTurns<8>(back, count / 8);
        const auto s = [&](int way) { return sums[way]; };
        return addInTurn(variant == 0 ? addInTurn(s(0), s, 1, 8) : eight(s, 0), p, 0, count % 8);
    });
}

// The shapes that have a grouping of their own; false for any other.
bool fixedShape(const Convolution& c, int count, int xLen, int n, int bias)
{
    const auto is = [=](int a, int b, int c, int d) { return count == a && xLen == b && n == c && bias == d; };
    if (is(4, 45, 41, 4))
        c.sum(0, n, [](auto p) { return four(p, 0); });
    else if (is(11, 50, 40, 10))
        c.sum(0, n, [](auto p) { return (eight(p, 3) + p(0)) + two(p, 1); });
    else if (is(16, 56, 40, 16))
        c.sum(0, n, [](auto p) { return ((four(p, 0) + four(p, 12)) + four(p, 8)) + four(p, 4); });
    else if (is(31, 70, 40, 30) || is(31, 110, 80, 30))
        c.sum(0, n, [](auto p) { return fourInTurns(p, 31); });
    else
        return false;
    return true;
}

// ---- anything else: from the first tap to the last ----

void partialOverlap(const Convolution& c, int count, int xLen, int n, int64_t bias)
{
    // Only the elements that enter an output have to exist.
    const int64_t from = std::max<int64_t>(-bias, 1 - count), to = std::min<int64_t>(xLen - bias, n);
    if (from >= to) return zeroBytes(c.y, size_t(n) * sizeof(Zel32f));
    slideOver(SlideTerm::convolution, c.x + from, size_t(to - from), c.taps, count, ptrdiff_t(-from), c.y, n);
}

ZelStatus convolve(int variant, const Convolution& c, int count, int xLen, int n, int bias)
{
    if (ZelStatus status = check(std::min({count, xLen, n}), c.taps, c.x, c.y)) return status;
    if (fixedShape(c, count, xLen, n, bias)) return zelOk;
    if (count == n && xLen == n && bias == 0)
        equalLengths(c, n);
    else if (xLen >= int64_t(n) + bias && bias >= count - 1)
        fullOverlap(variant, c, count, n);
    else
        partialOverlap(c, count, xLen, n, bias);
    return zelOk;
}

} // namespace

ZelStatus zelsConvBiased_32f(const Zel32f* pSrc1, int src1Len, const Zel32f* pSrc2, int src2Len, Zel32f* pDst,
                             int dstLen, int bias)
{
    return convolve(0, {pSrc1, pSrc2, pDst}, src1Len, src2Len, dstLen, bias);
}
ZelStatus zelsConvBiased_32f_v1(const Zel32f* pSrc1, int src1Len, const Zel32f* pSrc2, int src2Len, Zel32f* pDst,
                                int dstLen, int bias)
{
    return convolve(1, {pSrc1, pSrc2, pDst}, src1Len, src2Len, dstLen, bias);
}

} // namespace zel
