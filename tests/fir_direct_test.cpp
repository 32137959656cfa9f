// FIR filters without a state.
#include "tests/support/fir.h"

#include <cfloat>
#include <climits>

namespace {

using namespace zt;
using namespace zt::fir;

// The order carries meaning: Caller::run takes the value as the position in its table of
// functions, odd values as in place, and values from one upwards as calls for a single sample.
enum Way { block, blockInPlace, one, oneInPlace };

// The caller's side of a single-rate filter. Taps of 16 bits are made to count as whole numbers.
struct Caller {
    const Stateless& f;
    const int tapsLen;
    // The ring holds the history twice in a row, so that tapsLen samples starting at any index
    // below tapsLen lie together without wrapping.
    const Array taps, ring;
    // The calls get the address of this index and move it, so a Caller can be run again and goes
    // on where the last call stopped.
    int index;

    Caller(const Stateless& f, const Signal& h, const Signal& history, int index = 0)
        : f(f), tapsLen(int(h.size())), taps(f.taps, h, 1), ring(f.data, ringOf(history, index)), index(index)
    {
    }
    // Lays out a history, oldest sample first, as the ring wants it: the oldest sample comes to
    // stand at index. With {a, b, c} and index 1 the result is {c, a, b, c, a, b}, which read from
    // 1 gives a, b, c again. The index must not exceed the length of the history.
    static Signal ringOf(Signal history, int index)
    {
        std::rotate(history.begin(), history.end() - index, history.end());
        return history + history;
    }

    Signal run(Way way, const Signal& x, int scaleFactor = 0, int tapsFactor = 0)
    {
        // A single-sample call takes one value, so longer signals are fed value by value through
        // the same ring. The scale factor is handed on unchanged here, because the inner run
        // adjusts it; doing it before this point would count the 15 twice.
        if (way >= one && x.size() > 1) {
            Signal y;
            for (Value v : x) y.push_back(run(way, {v}, scaleFactor, tapsFactor)[0]);
            return y;
        }
        // Results with 16-bit taps are scaled down by 15 bits more than the scale factor says,
        // which this takes back. INT_MIN stays as it is, since subtracting from it would overflow.
        if (f.taps == t16s && scaleFactor > INT_MIN) scaleFactor -= 15;
        const Function* functions[] = {&f.block, &f.inPlace, &f.one, &f.oneInPlace};
        const bool inPlace = way % 2;
        return through(f.data, x, x.size(), inPlace, x.size() % 3, [&](const Array& src, const Array& dst) {
            // One argument list serves four signatures: the destination drops out for calls in
            // place, and the length drops out for single samples.
            Argument to = dst;
            to.present = !inPlace;
            return (*functions[way])(
                {src, to, {int(x.size()), way < one}, taps, tapsLen, f.factor(tapsFactor), ring, &index, scaleFactor});
        });
    }
};

// Runs one multi-rate call over x, whose length should be a multiple of s.down, as each iteration
// takes in that many samples. The history is newest first and is updated by the call, so passing
// the same Array again continues the signal.
Signal multiRate(const Stateless& f, Shape s, const Signal& taps, const Array& history, const Signal& x, bool inPlace,
                 int scaleFactor = 0, int tapsFactor = 0)
{
    const int n = int(x.size() / s.down);
    return through(f.data, x, s.outputs(n), inPlace, n % 3, [&](const Array& src, const Array& dst) {
        Argument to = dst;
        to.present = !inPlace;
        return (inPlace ? f.multiInPlace : f.multi)({src, to, n, Array(f.taps, taps), s.tapsLen, f.factor(tapsFactor),
                                                     s.up, s.upPhase, s.down, s.downPhase, history, scaleFactor});
    });
}

// Where a call leaves the index.
int indexAfter(const Stateless& f, Way way, int tapsLen, int n, int index)
{
    // The plain rule for a ring: one step per sample, wrapping at tapsLen. The cases below are the
    // block calls that depart from it.
    const int moved = (index + n) % tapsLen;
    if (way >= one || !f.data.floating || f.taps == t32f) return moved;
    // With floating data of another type than the taps, long blocks leave the index where it was:
    // from 256 samples on for t64f taps, from 128 for the others.
    if (!(f.taps == f.data)) return n >= (f.taps == t64f ? 256 : 128) ? index : moved;
    if (way == blockInPlace) return index;
    // Short filters end on the last position once a block covers the ring. For t64f with 7 taps
    // and index 3, a block of 32 leaves 6, while a block of 1 leaves 4.
    if (tapsLen < (f.taps == t64fc ? 16 : 32)) return n >= tapsLen ? tapsLen - 1 : moved;
    return f.taps == t32fc || n > tapsLen ? index : moved;
}

// Runs the calls one after another on the same Caller and compares output, index, ring and
// allocations after each. Here x is the model of the history: it holds the last tapsLen samples,
// oldest first, between calls.
void expectFormula(const Stateless& f, int tapsLen, const std::vector<std::pair<Way, int>>& calls)
{
    SCOPED_TRACE(testing::Message() << f.name << ", " << tapsLen << " taps");
    const Signal taps = whole(f.taps, tapsLen, 7, 1);
    Signal x = whole(f.data, tapsLen, 10, 2);
    Caller caller(f, taps, x, tapsLen / 2);
    for (auto [way, n] : calls) {
        // Blocks with 16-bit taps keep their history in another layout, newest first, which would
        // not match ringOf. They have a test of their own below.
        if (f.taps == t16s && way < one) continue;
        const Signal input = whole(f.data, n, 10, n);
        // Both values must be taken before the run, which moves caller.index and may allocate.
        const int index = indexAfter(f, way, tapsLen, n, caller.index), allocations = heap::calls();
        x = x + input;
        ASSERT_TRUE(agree(caller.run(way, input), filtered({tapsLen}, taps, x, n), 0.01)) << way << ", " << n;
        x = slice(x, n, tapsLen);
        ASSERT_EQ(caller.index, index) << way << ", " << n;
        // Compares both copies in the ring, not just the window that the next call reads.
        ASSERT_TRUE(agree(caller.ring.values(), Caller::ringOf(x, index))) << way << ", " << n;
        // The condition counts as 0 or 1: at most one allocation for long blocks of floating data,
        // and none otherwise.
        EXPECT_LE(heap::calls() - allocations, f.data.floating && !(f.taps == t32f) && n >= 256);
    }
    EXPECT_EQ(heap::held(), 0);
}

TEST(FirDirect, BlocksAndSingleSamplesShareTheRing)
{
    // The lengths lie on both sides of 16 and 32, where indexAfter changes its rule. The mixed
    // calls make each way start from a ring and an index that another way has left.
    for (const Stateless& f : statelessForms) {
        for (int tapsLen : {1, 2, 7, 16, 31, 32, 67})
            expectFormula(f, tapsLen,
                          {{one, 3},
                           {block, 1},
                           {block, 32},
                           {oneInPlace, 5},
                           {blockInPlace, 45},
                           {block, 128},
                           {block, 256},
                           {one, 2},
                           {blockInPlace, 520},
                           {block, 6}});
        // Here a block is a thousand times as long as the history, so nothing of the old ring may
        // survive.
        expectFormula(f, 5, {{block, 5000}, {blockInPlace, 5000}});
        expectFormula(f, int(4096 / f.data.size()) + 1,
                      {{block, 40}, {one, 1}, {blockInPlace, 21}}); // beyond the stack
    }
}

TEST(FirDirect, BlocksWithFractionsKeepTheirHistoryNewestFirst)
{
    const Stateless& f = named(statelessForms, "_16s");
    for (int tapsLen : {1, 5, 300, 2049}) {
        Signal taps = whole(t16s, tapsLen, 32767, 1), x = whole(t16s, tapsLen, 32767, 2);
        taps[0] = -32768;
        // The history starts at the index, newest first, with zeros in front of it. At tapsLen - 1
        // it sits at the far end of a line of 2 * tapsLen - 1 samples.
        int index = tapsLen - 1;
        const Array h(t16s, taps), line(t16s, Signal(index) + reversed(x));
        for (int n : {3, 70, 41}) {
            const Signal input = whole(t16s, n, 32767, n);
            const Signal y = through(t16s, input, n, n == 70, 0, [&](const Array& src, const Array& dst) {
                return n == 70 ? f.inPlace({src, n, h, tapsLen, line, &index, 1})
                               : f.block({src, dst, n, h, tapsLen, line, &index, 1});
            });
            x = x + input;
            // The -16 is made of the 15 fraction bits of the taps and the scale factor of 1.
            EXPECT_TRUE(agree(y, finished(filtered({tapsLen}, taps, x, n), t16s, true, -16))) << tapsLen;
            x = slice(x, n, tapsLen);
            // After a block the history is back at the front of the line, so the second and third
            // block start from index 0, unlike the first.
            EXPECT_EQ(index, 0);
            EXPECT_TRUE(agree(slice(line.values(), 0, tapsLen), reversed(x))) << tapsLen;
        }
    }
}

TEST(FirDirect, MultiRateFollowsTheFormulaHoweverTheSignalIsCut)
{
    for (const Stateless& f : statelessForms) {
        if (!f.multi) continue;
        const int longest = int(4096 / f.data.size()); // of the histories that the stack takes
        // The fields are tapsLen, up, upPhase, down and downPhase. Among the shapes are one with
        // fewer taps than the up factor, phases at their highest value, and histories just at and
        // just above the stack's limit.
        const Shape shapes[] = {{1, 1, 0, 1, 0},     {20, 1, 0, 1, 0},       {32, 1, 0, 2, 1},
                                {3, 1, 0, 10, 7},    {19, 2, 1, 1, 0},       {5, 2, 1, 3, 2},
                                {50, 3, 0, 2, 1},    {2, 5, 3, 2, 0},        {150, 16, 15, 11, 0},
                                {2700, 70, 3, 1, 0}, {longest, 1, 0, 31, 0}, {longest + 1, 1, 0, 31, 0}};
        for (Shape s : shapes) {
            const Signal taps = whole(f.taps, s.tapsLen, 7, 1);
            Signal x = whole(f.data, s.history(), 30, 2);
            const Array history(f.data, reversed(x), 1);
            // The history passes from one cut to the next, so an error in updating it shows in the
            // following outputs. Even counts run in place, odd ones do not.
            for (int n : {1, 2, 75, 5, 90}) {
                SCOPED_TRACE(testing::Message() << f.name << ", " << s << ", " << n);
                const Signal input = whole(f.data, s.inputs(n), 30, n);
                x = x + input;
                ASSERT_TRUE(agree(multiRate(f, s, taps, history, input, n % 2 == 0), filtered(s, taps, x, n)));
                x = slice(x, input.size(), s.history());
                ASSERT_TRUE(agree(history.values(), reversed(x)));
            }
        }
    }
    // One iteration turns 49999 samples into 50000, and 50000 * 49999 is 2499950000, above the
    // INT_MAX of 2147483647.
    const Shape fine{3, 50000, 1, 49999, 2}; // more positions than an int counts
    const Signal x = whole(t16s, 49999, 30, 1);
    EXPECT_TRUE(agree(multiRate(named(statelessForms, "32f_16s"), fine, {1, 2, 3}, Array(t16s, Signal(1)), x, false),
                      filtered(fine, {1, 2, 3}, Signal(1) + x, 1)));
    EXPECT_EQ(heap::held(), 0);
}

// ---- bits ----

// Terms in the order of their numbers, and the precision of products and sums.
struct Terms {
    Signal h, x;
    bool singleProducts, singleSums;

    // Products and sums are computed in double and rounded to float where single precision is
    // asked for. The product of two floats is exact in double, so it is rounded just once.
    double p(double v) const { return singleProducts ? float(v) : v; }
    double add(double a, double b) const { return singleSums ? float(a + b) : a + b; }
    Value add(Value a, Value b) const { return {add(a.real(), b.real()), add(a.imag(), b.imag())}; }
    // The products with the real part of the tap, and with its imaginary part, as they go into the result.
    Value byRe(size_t k) const { return {p(h.at(k).real() * x.at(k).real()), p(h.at(k).real() * x.at(k).imag())}; }
    // For a tap a + bi and a sample c + di, byRe gives (ac, ad) and this gives (-bd, bc). Their
    // sum is the complex product.
    Value byIm(size_t k) const { return {-p(h.at(k).imag() * x.at(k).imag()), p(h.at(k).imag() * x.at(k).real())}; }
    Value term(size_t k) const { return {p((byRe(k) + byIm(k)).real()), p((byRe(k) + byIm(k)).imag())}; }

    // Adds every step-th term from first on in one running sum, stopping below end or at the last
    // term. An empty range gives zero, which the other orders rely on for remainders.
    Value inTurn(size_t first = 0, size_t step = 1, size_t end = INT_MAX) const
    {
        Value sum;
        for (size_t k = first; k < std::min(end, h.size()); k += step) sum = add(sum, term(k));
        return sum;
    }
    // Even and odd terms are summed apart and then joined, and an odd one left over comes last. Of
    // 13 terms, 0 to 10 and 1 to 11 form the two sums, and term 12 is added at the end.
    Value twoSums() const
    {
        const size_t paired = h.size() / 2 * 2;
        return add(add(inTurn(0, 2, paired), inTurn(1, 2, paired)), inTurn(paired));
    }
    // Keeps the products with real and with imaginary parts of the taps in two sums over the whole
    // length and joins them once.
    Value joinedLast(bool inFours) const
    {
        const auto sum = [&](Value (Terms::*t)(size_t) const) {
            const auto at = [&](size_t k) { return (this->*t)(k); };
            Value s;
            size_t k = 0;
            // Within a group of four, the second and third product are added to each other before
            // they join the sum, which rounds differently from adding them in turn.
            for (; inFours && k + 4 <= h.size(); k += 4)
                s = add(add(add(s, at(k)), add(at(k + 1), at(k + 2))), at(k + 3));
            for (; k < h.size(); ++k) s = add(s, at(k));
            return s;
        };
        return add(sum(&Terms::byRe), sum(&Terms::byIm));
    }
    // Adds the two halves of a complex product separately to the running sum. The real part always
    // takes byRe first; with imagSwapped, the imaginary part takes byIm first.
    Value partByPart(bool imagSwapped) const
    {
        Value plain, swapped;
        for (size_t k = 0; k < h.size(); ++k)
            plain = add(add(plain, byRe(k)), byIm(k)), swapped = add(add(swapped, byIm(k)), byRe(k));
        return {plain.real(), (imagSwapped ? swapped : plain).imag()};
    }
    // The additions here are plain double ones, without regard to singleSums, so this order suits
    // double sums only.
    Value inEights(bool late) const
    {
        const size_t whole = h.size() / 8 * 8;
        const auto s = [&](size_t j) { return inTurn(j, 8, whole); };
        Value even;
        // Gathers the terms whose number leaves 2, 4 or 6 after division by 8. Those that leave 0
        // are in s(0).
        for (size_t k = 0; k < whole; k += 2) even += k % 8 ? term(k) : 0;
        Value sum =
            late ? (s(0) + s(1) + (s(2) + s(3))) + (s(4) + s(5) + (s(6) + s(7))) : s(0) + inTurn(1, 2, whole) + even;
        // The rest is added from the last term backwards: of 21 terms, 16 go into the eights, then
        // follow 20, 19, 18, 17 and 16.
        for (size_t left = h.size() % 8; left > 0; --left) sum += term(whole + left - 1);
        return sum;
    }
};

// Numbers whose products and sums aren't exact. Data that is narrower than the taps is constant and meets large taps
// that cancel, so that the last bits of the sums show in the results.
std::pair<Signal, Signal> roughSignals(const Stateless& f, size_t tapsLen, size_t samples)
{
    Signal taps = whole(f.taps, tapsLen, 1 << 30, 1), x = whole(f.data, samples, 1 << 30, 2);
    for (Value& h : taps) h /= 1e10;
    if (!(f.data == f.taps)) {
        for (size_t k = 0; k < tapsLen / 4 * 4; ++k)
            taps[k] = k / 2 % 2 ? -taps[k - 2] : taps[k] * (f.taps.partSize == 4 ? 1e6 : 1e15);
        x.assign(samples, {30001, f.data.parts == 2 ? -20003.0 : 0});
    }
    // Passing through Arrays rounds the values to their types, so the expected sums start from the
    // same numbers that the function reads.
    return {Array(f.taps, taps).values(), Array(f.data, x).values()};
}

// Ends a sum as the functions with floating taps do for integer data, with halves rounded away
// from zero.
Signal asData(const Stateless& f, const Signal& sums)
{
    return Array(f.data, finished(sums, f.data, false, 0, std::round)).values();
}

TEST(FirDirect, SingleRateSumsKeepTheirOrder)
{
    for (const Stateless& f : statelessForms) {
        // The order of a sum shows only where additions round, so integer taps are left out.
        if (!f.taps.floating) continue;
        for (Way way : {block, one}) {
            // 13 leaves a remainder of one both in pairs and in fours, so the handling of the last
            // term is covered too.
            const Shape s{13};
            const auto [taps, x] = roughSignals(f, s.tapsLen, s.tapsLen + 100);
            const bool single = f.taps.partSize == 4, same = f.taps == f.data, real = f.taps.parts == 1;
            // Blocks of this kind round their products to float but add them in double.
            const bool wide = same && single && real && way == block;
            Signal sums;
            for (size_t m = 0; m < 100; ++m) {
                // Terms are numbered from the oldest sample on: the taps are reversed, and x
                // starts at m + 1, so that the last term pairs taps[0] with the newest sample, x[m
                // + 13].
                const Terms t{reversed(taps), slice(x, m + 1, s.tapsLen), single, single && !wide};
                sums.push_back(real && (!same || wide) ? t.twoSums()
                               : same && !real         ? t.joinedLast(single)
                                                       : t.inTurn());
            }
            Caller caller(f, taps, slice(x, 0, s.tapsLen));
            EXPECT_TRUE(agree(caller.run(way, slice(x, s.tapsLen, 100)), asData(f, sums))) << f.name << ", " << way;
        }
    }
}

void expectMultiRateOrder(Shape s)
{
    for (const Stateless& f : statelessForms) {
        if (!f.taps.floating) continue;
        const auto [taps, x] = roughSignals(f, s.tapsLen, s.history() + s.inputs(50));
        const bool single = f.taps.partSize == 4;
        Signal sums;
        for (size_t m = 0; m < s.outputs(50); ++m) {
            Terms t{{}, {}, single, single && !f.data.floating};
            forTerms(s, taps, x, m, [&](Value h, Value v) { t.h.push_back(h), t.x.push_back(v); });
            // The order switches at the first output whose position reaches tapsLen. With {130, 3,
            // 1, 2, 1} that is 2m + 1 >= 130, so m = 65, the last of the three outputs of its
            // iteration.
            const bool late = f.data.floating && int(m) * s.down + s.downPhase >= s.tapsLen;
            sums.push_back(f.data == t64f              ? t.inEights(late)
                           : f.taps.parts == 1         ? t.twoSums()
                           : single && f.data.floating ? t.inTurn()
                                                       : t.partByPart(late));
        }
        const Array history(f.data, reversed(slice(x, 0, s.history())));
        EXPECT_TRUE(agree(multiRate(f, s, taps, history, slice(x, s.history(), s.inputs(50)), false), asData(f, sums)))
            << f.name << ", " << s;
    }
}

TEST(FirDirect, MultiRateSumsKeepTheirOrder)
{
    // Here 3m >= 42 first holds at m = 14, which begins an iteration of two outputs.
    expectMultiRateOrder({42, 2, 1, 3, 0});
    // The order changes within an iteration: after many, and after few.
    expectMultiRateOrder({130, 3, 1, 2, 1});
    // Here 7m + 2 >= 70 first holds at m = 10, in the third iteration of four outputs.
    expectMultiRateOrder({70, 4, 0, 7, 2});
}

TEST(FirDirect, IntegerTapsCountWithAllTheirBits)
{
    for (const char* name : {"32s_16s", "32sc_16sc"}) {
        const Stateless& f = named(statelessForms, name);
        const Value both(1, f.taps.parts == 2);
        // The three last taps are the lowest 32-bit number and the two values around the edge of
        // 16 bits: -32768 still fits, 32768 does not. For complex taps, both parts get them.
        const Signal taps =
            whole(f.taps, 15, INT_MAX, 1) + Signal{both * double(INT_MIN), both * -32768.0, both * 32768.0};
        const Signal x = whole(f.data, 18 + 120, 32767, 2), input = slice(x, 18, 120);
        // The -16 combines the scale factor of 6 with the taps factor of -10, both of which make
        // the result smaller.
        const auto wanted = [&](Shape s, size_t n) { return finished(filtered(s, taps, x, n), f.data, true, -16); };
        for (Way way : {block, one})
            EXPECT_TRUE(agree(Caller(f, taps, slice(x, 0, 18)).run(way, input, 6, -10), wanted({18}, 120))) << name;
        const Shape s{18, 1, 0, 2, 1};
        const Array history(f.data, reversed(slice(x, 0, 18)));
        EXPECT_TRUE(agree(multiRate(f, s, taps, history, input, false, 6, -10), wanted(s, 60))) << name;
    }
}

TEST(FirDirect, RoundsAndScalesExactly)
{
    // Halved, the odd values fall on ties: 5 gives 2.5, which becomes 3 when rounded away from
    // zero and 2 when rounded to even. The large values reach the limits when scaled up.
    const Signal x = {5, -5, 3, -3, 1, -1, 0, 16384, -16384};
    for (const Stateless& f : statelessForms) {
        if (f.data.floating) continue;
        const auto expect = [&](Value tap, int scaleFactor, const Signal& wanted) {
            SCOPED_TRACE(testing::Message() << f.name << ", " << scaleFactor);
            for (Way way : {block, one}) EXPECT_TRUE(agree(Caller(f, {tap}, {0}).run(way, x, scaleFactor), wanted));
            const Array history(f.data, 1);
            EXPECT_TRUE(!f.multi ||
                        agree(multiRate(f, {1, 1, 0, 1, 0}, {tap}, history, x, false, scaleFactor), wanted));
        };
        double (*const away)(double) = std::round, (*const even)(double) = std::nearbyint;
        for (int scaleFactor : {INT_MIN, -128, -17, 1, 128, INT_MAX})
            expect(1, scaleFactor,
                   finished(x, f.data, false, -std::clamp(scaleFactor, -99, 99), f.taps.floating ? away : even));
        // A tap that is not a number must give zeros in integer data.
        if (f.taps.floating) expect(NAN, 0, Signal(x.size()));
    }
    // Long blocks end as those on a state do.
    const Stateless& f = named(statelessForms, "64f_32f");
    // 1e300 does not fit in a float. Up to 255 samples it becomes infinity, while from 256 on, the
    // length where indexAfter also changes its rule for t64f taps, it stops at the largest float.
    EXPECT_EQ(Caller(f, {1e300}, {0}).run(block, Signal(255, 1))[0], Value(INFINITY));
    EXPECT_EQ(Caller(f, {1e300}, {0}).run(block, Signal(256, 1))[0], Value(FLT_MAX));
}

// ---- statuses ----

TEST(FirDirect, ChecksInOrder)
{
    // Several arguments are wrong at once in many of these calls, and the status tells which check
    // comes first. Changing the order of checks in a function therefore breaks this test even if
    // each check remains.
    const Array any(t64fc, Signal(8));
    int zero = 0, two = 2, negative = -1;
    for (const Stateless& f : statelessForms) {
        SCOPED_TRACE(f.name);
        const Argument tf = f.factor(0);
        const bool pointersFirst = f.taps == t16s;
        EXPECT_EQ(f.one({any, nullptr, any, 0, tf, any, &zero, 0}), zelErrNullPtr);
        EXPECT_EQ(f.one({any, any, nullptr, 0, tf, any, &zero, 0}), zelErrNullPtr);
        EXPECT_EQ(f.oneInPlace({nullptr, any, 0, tf, any, &zero, 0}), zelErrNullPtr);
        EXPECT_EQ(f.one({any, any, any, 0, tf, nullptr, &zero, 0}), pointersFirst ? zelErrNullPtr : zelErrTapsLen);
        EXPECT_EQ(f.one({any, any, any, 2, tf, any, nullptr, 0}), zelErrNullPtr);
        EXPECT_EQ(f.block({any, nullptr, 0, any, 0, tf, any, &zero, 0}), zelErrNullPtr);
        EXPECT_EQ(f.inPlace({any, 0, nullptr, 0, tf, any, &zero, 0}), pointersFirst ? zelErrNullPtr : zelErrSize);
        EXPECT_EQ(f.inPlace({any, 1, nullptr, 0, tf, any, &zero, 0}), zelErrNullPtr);
        EXPECT_EQ(f.inPlace({any, 1, any, 0, tf, any, &two, 0}), zelErrTapsLen);
        EXPECT_EQ(f.inPlace({any, 1, any, 2, tf, nullptr, &two, 0}), zelErrNullPtr);
        // With 2 taps the valid indexes are 0 and 1, so these lie just outside on either side.
        for (int* index : {&two, &negative}) {
            EXPECT_EQ(f.oneInPlace({any, any, 2, tf, any, index, 0}), zelErrDlyIndex);
            EXPECT_EQ(f.inPlace({any, 1, any, 2, tf, any, index, 0}), zelErrDlyIndex);
        }
        if (!f.multi) continue;
        EXPECT_EQ(f.multi({any, nullptr, 0, any, 0, tf, 0, 9, 1, 0, any, 0}), zelErrNullPtr);
        // From here on, each call mends what the one before was rejected for, which walks through
        // the checks: size, taps, tapsLen, factor, phase, history, memory.
        EXPECT_EQ(f.multiInPlace({any, 0, nullptr, 0, tf, 0, 9, 1, 0, nullptr, 0}), zelErrSize);
        EXPECT_EQ(f.multiInPlace({any, 1, nullptr, 0, tf, 0, 9, 1, 0, nullptr, 0}), zelErrNullPtr);
        EXPECT_EQ(f.multiInPlace({any, 1, any, 0, tf, 0, 9, 1, 0, nullptr, 0}), zelErrTapsLen);
        EXPECT_EQ(f.multiInPlace({any, 1, any, 1, tf, 0, 9, 1, 0, nullptr, 0}), zelErrMrFactor);
        EXPECT_EQ(f.multiInPlace({any, 1, any, 1, tf, 1, 0, 1, 1, nullptr, 0}), zelErrMrPhase);
        EXPECT_EQ(f.multiInPlace({any, 1, any, 1, tf, 1, 0, 1, 0, nullptr, 0}), zelErrNullPtr);
        EXPECT_EQ(f.multiInPlace({any, INT_MAX, any, 1, tf, 1, 0, INT_MAX, 0, any, 0}), zelErrMemAlloc);
    }
}

TEST(FirDirect, WithoutMemoryNothingChanges)
{
    const Signal x = whole(t64f, 600, 30, 1);
    const Array signal(t64f, x), taps(t64f, x), line(t64f, x);
    int index = 1;
    // The failure is armed again before each call, and the lengths are large enough that each call
    // needs the heap.
    heap::failAt(1);
    EXPECT_EQ(Function(zelsFIR_Direct_64f_I)({signal, 600, taps, 64, line, &index}), zelErrMemAlloc);
    heap::failAt(1);
    EXPECT_EQ(Function(zelsFIR_Direct_16s_ISfs)({signal, 600, taps, 2100, line, &index, 0}), zelErrMemAlloc);
    heap::failAt(1);
    EXPECT_EQ(Function(zelsFIRMR_Direct_64f_I)({signal, 100, taps, 64, 2, 0, 1, 0, line}), zelErrMemAlloc);
    // Compared once after the three calls, so a change made by one of them would show here.
    EXPECT_TRUE(agree(signal.values(), x));
    EXPECT_TRUE(agree(line.values(), x));
    EXPECT_EQ(index, 1);
}

} // namespace
