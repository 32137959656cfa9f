// Dot products of floating-point vectors: a layout for each, and for those in double precision another in variant 1.
#include "frame/variants.h"
#include "stats/products.h"
#include "zelsp/stats.h"

namespace zel {
using namespace stats;

namespace {

// ---- single precision ----

ZEL_INLINE Float4 realSingles(const Zel32f* x, const Zel32f* y, size_t n)
{
    // Which of the four accumulators are used depends on length and alignment; unused ones stay
    // zero and don't disturb the final sum. The same input at another address can thus round
    // differently.
    Float4 a{}, b{}, c{}, d{};
    auto w = walk<4>([=](auto read) { return read(x) * read(y); }, n);
    // Long input with a pointer that isn't even a multiple of 4 goes two elements at a time, all
    // into a.
    if (n >= 32 && !(isMultiple(x, 4) && isMultiple(y, 4))) {
        while (w.left() >= 2) w.few<2>(a);
    } else {
        if (!isMultiple(x, 16) && !isMultiple(y, 16)) w.singles(a, untilAligned(y));
        // n is still the full length, though the singles may have taken up to three elements; at
        // least 29 remain, enough for the first deal.
        if (n >= 32 && uintptr_t(x) % 16 != uintptr_t(y) % 16) {
            w.deal(a);
            while (w.left() >= 28) w.deal(a, b, c, a, b, c);
            // The thresholds exceed what a round takes, 28 against 24 and 16 against 12, so at
            // least 4 elements stay behind. With 100 elements and no singles, 4 go first, three
            // rounds take 72, this step takes 12, and 12 are left for the steps below.
            if (w.left() >= 16) w.deal(a, b, c);
        } else {
            w.blocks(a, b, c, d, a, b, c, d);
            w.once(a, b, c, d);
        }
        w.once(a, b);
    }
    w.finish(a);
    return Float4{sumOfLanes((a + b) + (c + d))};
}

// An accumulator holds two complex sums.
Float4 mixedSingles(const Zel32f* x, const Zel32fc* y, size_t n)
{
    Float4 a{}, b{};
    // Each real factor is doubled so that it meets both parts of its complex partner. For x = 2, 3
    // and y = 1+4i, 5+6i the products are 2, 8, 15, 18, and sumOfPairs later yields 17+26i.
    auto w = walk<2>([=](auto read) { return firstPairs(read(x), read(x)) * read(y); }, n);
    const bool halfway = uintptr_t(y) % 16 == 8;
    if (halfway) w.few<1>(a);
    // Both tests look at y as it was passed in; when it lies halfway, the single element above has
    // already brought it to a 16-byte boundary. Rounds of a, b, a load a twice as often as b, so
    // the branches group differently.
    if (isMultiple(y, 16) || (halfway && isMultiple(x, 4)))
        w.blocks(a, b, a, b, a, b);
    else
        w.blocks(a, b, a);
    w.singles(a);
    return sumOfPairs(a + b);
}

Float4 complexSingles(const Zel32fc* x, const Zel32fc* y, size_t n)
{
    // One leading element is split off if neither pointer is 16-byte aligned but at least one is a
    // multiple of 8, since a step of 8 bytes then aligns that one.
    const bool head = !isMultiple(x, 16) && !isMultiple(y, 16) && (isMultiple(x, 8) || isMultiple(y, 8));
    Both<Float4> sums{};
    if (head) sums = sums + fourProducts(Reader<1>{0}(x), Reader<1>{0}(y));
    // The swap makes x the pointer that the head aligned. It has to precede the walk, whose lambda
    // copies both pointers.
    if (head && !isMultiple(x, 8)) std::swap(x, y); // from here on ad and bc go to each other's sums
    // head also serves as the starting index: true counts as 1, so the element already added isn't
    // taken again.
    auto w = walk<2>([=](auto read) { return fourProducts(read(x), read(y)); }, n, head);
    w.blocks(sums, sums, sums, sums);
    w.finish(sums);
    return sumOfPairs(asComplex(sums));
}

// ---- double precision, variant 0 ----

ZEL_INLINE Double2 realWidened(const Zel32f* x, const Zel32f* y, size_t n)
{
    Double2 a{}, b{};
    auto w = walk<2>(doubleProducts(x, y), n);
    // Rounds of six elements give a two steps and b one; what is left goes singly to b.
    w.blocks(a, b, a);
    w.singles(b);
    return Double2{sumOfLanes(a + b)};
}

Double2 mixedWidened(const Zel32f* x, const Zel32fc* y, size_t n)
{
    Double2 a{}, b{};
    auto w = walk<1>(doubleProducts(x, y), n);
    // An x at an odd multiple of 4 gives up one element first, which brings it to a multiple of 8.
    if (uintptr_t(x) & 4) w.deal(a);
    w.blocks(a, b, a, b);
    // The remainder goes to b alone. With seven elements and no leading one, a gets 0 and 2, and b
    // gets 1, 3, 4, 5 and 6.
    w.blocks(b);
    return a + b;
}

Double2 realDoubles(const Zel64f* x, const Zel64f* y, size_t n)
{
    Double2 a{}, b{}, c{}, d{};
    auto w = walk<2>(doubleProducts(x, y), n);
    w.singles(a, untilAligned(!isMultiple(y, 8) && isMultiple(x, 8) ? x : y));
    // The original addresses serve here even after the singles, because both pointers advance by
    // the same number of bytes and their offset stays the same.
    if (uintptr_t(x) % 16 == uintptr_t(y) % 16) {
        w.blocks(a, b, c, d);
        w.finish(a);
    } else {
        w.blocks(a, b, c);
        w.singles(a);
    }
    return Double2{sumOfLanes((a + b) + (c + d))};
}

Double2 mixedDoubles(const Zel64f* x, const Zel64fc* y, size_t n)
{
    Double2 a{}, b{}, c{}, d{};
    auto w = walk<1>(doubleProducts(x, y), n);
    if (isMultiple(y, 16))
        w.blocks(a, b, c, d);
    else
        w.blocks(c, d, c);
    // Either branch leaves its remainder to a. For seven elements and an unaligned y, c gets 0, 2,
    // 3 and 5, d gets 1 and 4, and a gets 6.
    w.blocks(a);
    return (a + b) + (c + d);
}

// ---- double precision, variant 1 ----

ZEL_INLINE Double2 realWidened_v1(const Zel32f* x, const Zel32f* y, size_t n)
{
    Double2 a{}, b{}, c{};
    auto w = walk<1>(doubleProducts(x, y), n);
    // One element is taken per step, so the sum needs no adding of lanes at the end. Up to three
    // are left after the rounds, which the steps of two and one cover.
    w.blocks(a, b, c, a);
    w.once(a, b);
    w.once(a);
    return (a + b) + c;
}

Double2 mixedWidened_v1(const Zel32f* x, const Zel32fc* y, size_t n)
{
    Double2 a{};
    walk<1>(doubleProducts(x, y), n).blocks(a);
    return a;
}

// (re + ac) - bd and (im + ad) + bc
struct PlusProduct : Adding {
    // The running sum enters before the second products, so each addition rounds separately. From
    // 10+0i, adding (1+2i)(3+4i) gives 13+4i first, then 13 - 8 = 5 and 4 + 6 = 10.
    Double2 operator()(Double2 a, Both<Double2> four) const { return asComplex(Both{a + four.first, four.second}); }
};

Double2 complexWidened_v1(const Zel32fc* x, const Zel32fc* y, size_t n)
{
    Double2 a{};
    walk<1, PlusProduct>(fourDoubleProducts(y, x), n).blocks(a); // y first, since bc is added before ad
    return a;
}

Double2 realDoubles_v1(const Zel64f* x, const Zel64f* y, size_t n)
{
    Double2 a{}, b{};
    auto w = walk<2>(doubleProducts(x, y), n);
    w.blocks(a, b);
    w.finish(a);
    // Each accumulator's lanes are summed before the two totals meet, whereas realDoubles adds
    // whole accumulators first; the rounding can differ.
    return Double2{sumOfLanes(a) + sumOfLanes(b)};
}

// Even places go to a and odd ones to b, and a single leftover goes to a. Step governs only how
// terms enter; a and b are finished sums, so plain addition joins them.
template <class Step, class Terms>
Double2 inTurns(Terms terms, size_t n)
{
    Double2 a{}, b{};
    auto w = walk<1, Step>(terms, n);
    w.blocks(a, b);
    w.once(a);
    return a + b;
}
Double2 mixedDoubles_v1(const Zel64f* x, const Zel64fc* y, size_t n) { return inTurns<Plus>(doubleProducts(x, y), n); }
Double2 complexDoubles_v1(const Zel64fc* x, const Zel64fc* y, size_t n)
{
    // x comes first here, so ad is added before bc, the reverse of complexWidened_v1.
    return inTurns<PlusProduct>(fourDoubleProducts(x, y), n);
}

} // namespace

// A layout returns its result in the first lanes of a vector, and firstOf takes one number or a
// complex pair from there, as R demands. Layouts rely on check having refused empty input, since
// some read an element unconditionally.
#define DOT(name, X, Y, R, layout)                                                                                     \
    ZelStatus name(const X* pSrc1, const Y* pSrc2, int len, R* pDp)                                                    \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc1, pSrc2, pDp)) return status;                                           \
        return deliver(pDp, firstOf<R>(layout(pSrc1, pSrc2, size_t(len))));                                            \
    }
DOT(zelsDotProd_32f, Zel32f, Zel32f, Zel32f, realSingles)
DOT(zelsDotProd_32f32fc, Zel32f, Zel32fc, Zel32fc, mixedSingles)
DOT(zelsDotProd_32fc, Zel32fc, Zel32fc, Zel32fc, complexSingles)
DOT(zelsDotProd_32f64f, Zel32f, Zel32f, Zel64f, realWidened)
DOT(zelsDotProd_32f64f_v1, Zel32f, Zel32f, Zel64f, realWidened_v1)
DOT(zelsDotProd_32f32fc64fc, Zel32f, Zel32fc, Zel64fc, mixedWidened)
DOT(zelsDotProd_32f32fc64fc_v1, Zel32f, Zel32fc, Zel64fc, mixedWidened_v1)
DOT(zelsDotProd_32fc64fc, Zel32fc, Zel32fc, Zel64fc, dotOfFourSums)
DOT(zelsDotProd_32fc64fc_v1, Zel32fc, Zel32fc, Zel64fc, complexWidened_v1)
DOT(zelsDotProd_64f, Zel64f, Zel64f, Zel64f, realDoubles)
DOT(zelsDotProd_64f_v1, Zel64f, Zel64f, Zel64f, realDoubles_v1)
DOT(zelsDotProd_64f64fc, Zel64f, Zel64fc, Zel64fc, mixedDoubles)
DOT(zelsDotProd_64f64fc_v1, Zel64f, Zel64fc, Zel64fc, mixedDoubles_v1)
DOT(zelsDotProd_64fc, Zel64fc, Zel64fc, Zel64fc, dotOfFourSums)
DOT(zelsDotProd_64fc_v1, Zel64fc, Zel64fc, Zel64fc, complexDoubles_v1)

} // namespace zel
