// FIR filters with a state, a spec or sparse taps.
#include "tests/support/fir.h"

#include <cfloat>
#include <climits>
#include <optional>

namespace {

using namespace zt;
using namespace zt::fir;

Zel32s identifier(int number) { return 'F' << 24 | 'I' << 16 | ('0' + number / 10) << 8 | ('0' + number % 10); }

// A state in the library's memory, or in exactly as much as it asks for.
class Filter {
public:
    // Picks one of four init functions, by multi-rate or not and by who supplies the memory. The
    // pairs such as {s.up, m} carry the rate arguments only for multi-rate shapes, so one argument
    // list serves both signatures. An empty newestFirst hands over a null history.
    Filter(const Pair& p, Shape s, const Signal& taps, int tapsFactor = 0, bool allocated = true,
           const Signal& newestFirst = {})
        : p(p), s(s)
    {
        const bool m = s.multi();
        if (!allocated) {
            // The size query has to come first, since the buffer gets exactly the number of bytes
            // it reports.
            int size = 0;
            EXPECT_EQ((m ? p.mrGetSize : p.getSize)({s.tapsLen, {s.up, m}, {s.down, m}, &size}), zelOk);
            memory.emplace(size);
        }
        // Both arrays end with the constructor, so a state that merely pointed at the taps or the
        // history given here would read dead memory in later calls.
        const Array h(p.taps, taps, 1), history(p.data, newestFirst, 1);
        const Function& init = allocated ? (m ? p.mrInitAlloc : p.initAlloc) : (m ? p.mrInit : p.init);
        EXPECT_EQ(init({&state,
                        h,
                        s.tapsLen,
                        p.factor(tapsFactor),
                        {s.up, m},
                        {s.upPhase, m},
                        {s.down, m},
                        {s.downPhase, m},
                        newestFirst.empty() ? nullptr : history.data(),
                        allocated ? nullptr : memory->data()}),
                  zelOk);
    }
    // Also frees a state that lies in the caller's buffer. The member memory is destroyed after
    // this body, so the state still exists while free looks at it.
    ~Filter() { EXPECT_EQ(p.free({state}), zelOk); }

    Signal block(const Signal& x, int scaleFactor = 0, bool inPlace = false, size_t gap = 0) const
    {
        // The length that the library takes counts iterations, not samples: with {1, 1, 0, 2, 0}
        // ten samples are five iterations. Samples that do not fill an iteration are dropped by
        // the division.
        const int n = int(x.size() / s.inputs(1));
        return through(p.data, x, s.outputs(n), inPlace, gap, [&](const Array& src, const Array& dst) {
            return inPlace ? p.inPlace({src, n, state, scaleFactor}) : p.block({src, dst, n, state, scaleFactor});
        });
    }
    // Makes one call per sample, so the state has to carry the history from call to call. This
    // works for single-rate filters alone; a multi-rate state is refused with a kind mismatch.
    Signal oneByOne(const Signal& x, int scaleFactor = 0) const
    {
        Signal y;
        for (Value v : x)
            y.push_back(through(p.data, {v}, 1, false, 1, [&](const Array& src, const Array& dst) {
                return p.one({src, dst, state, scaleFactor});
            })[0]);
        return y;
    }
    // Returns the delay line as the library gives it, newest sample first. Callers that keep their
    // signal in order of time compare it with reversed(x).
    Signal history() const
    {
        const Array line(p.data, s.history(), 1);
        EXPECT_EQ(p.getDlyLine({state, line}), zelOk);
        return line.values();
    }
    // Returns the stored taps with the factor stored beside them. The factor remains 0 for pairs
    // whose function has no such argument.
    std::pair<Signal, int> taps() const
    {
        const Array h(p.taps, s.tapsLen, 1);
        int factor = 0;
        EXPECT_EQ(p.getTaps({state, h, &factor}), zelOk);
        return {h.values(), factor};
    }
    // Relies on the state beginning with its 32-bit identifier, the value that identifier()
    // builds.
    int kind() const { return *static_cast<Zel32s*>(state); }

    // A reference, used once more by the destructor, so the pair has to outlive the filter.
    const Pair& p;
    const Shape s;
    void* state = nullptr;
    // Empty when the library allocated the state.
    std::optional<Memory> memory;
};

// A signal in pieces of these many iterations: apart, in place, and where there are few, sample by sample.
void expectFormula(const Pair& p, Shape s, bool allocated, const std::vector<size_t>& pieces)
{
    SCOPED_TRACE(testing::Message() << p.name << ", " << s << (allocated ? ", allocated" : ""));
    // Here x starts as the history alone, oldest first. The filter gets it reversed, as it expects
    // the newest sample first.
    Signal taps = whole(p.taps, s.tapsLen, 7, 1), x = whole(p.data, s.history(), 30, 2);
    const Filter f(p, s, taps, 0, allocated, reversed(x));
    // Counted after the state is made: filtering, replacing taps and reading the history must not
    // allocate, which the last check compares.
    const int allocations = heap::calls();
    for (size_t i = 0; i < pieces.size(); ++i) {
        // Halfway through, the taps are replaced while the signal runs on. The following piece is
        // still checked against the old samples in x, so setTaps must leave the history alone.
        // With eleven pieces this happens before the sixth.
        if (i == pieces.size() / 2) {
            taps = whole(p.taps, s.tapsLen, 7, 3);
            ASSERT_EQ(p.setTaps({Array(p.taps, taps), f.state, 0}), zelOk);
        }
        const Signal input = whole(p.data, s.inputs(pieces[i]), 30, unsigned(4 + i));
        // Single-rate pieces whose length ends in 3, such as 3, 13 and 73, go sample by sample.
        // Among the rest, odd indices run in place, and the gap cycles through 0, 1 and 2.
        const Signal y = !s.multi() && pieces[i] % 10 == 3 ? f.oneByOne(input) : f.block(input, 0, i % 2, i % 3);
        x = x + input;
        // The formula is computed directly, while long filters may go through an FFT whose
        // rounding differs. Taps with 4-byte parts therefore get a much wider tolerance than those
        // with 8-byte parts.
        const double fftError = p.taps.partSize == 4 ? 0.01 : 1e-9;
        ASSERT_TRUE(agree(y, finished(filtered(s, taps, x, pieces[i]), p.data, false), fftError)) << "piece " << i;
        // Keeps the newest s.history() samples, which are the history of the next piece and what
        // the delay line must now hold.
        x = slice(x, input.size(), s.history());
        ASSERT_TRUE(agree(f.history(), reversed(x))) << "piece " << i;
    }
    EXPECT_TRUE(agree(f.taps().first, taps));
    EXPECT_EQ(heap::calls(), allocations);
}

TEST(Fir, SingleRateStatesFollowTheFormulaHoweverTheSignalIsCut)
{
    for (const Pair& p : pairs) {
        // The lengths divisible by 3, namely 3, 12, 15 and 33, use states that the library
        // allocates; the others lie in a buffer of the exact size.
        for (int tapsLen : {1, 2, 3, 7, 12, 15, 33, 67})
            expectFormula(p, {tapsLen}, tapsLen % 3 == 0, {1, 3, 70, 13, 600, 520, 3, 45, 2, 73, 31});
        expectFormula(p, {5}, false, {9000, 9000});
        expectFormula(p, {64}, false, {2500, 2500});
    }
    // The FFT needs memory for its own making only from here on.
    expectFormula(named(pairs, "_32f"), {600}, false, {1500, 3, 512});
    expectFormula(named(pairs, "64fc_16sc"), {520}, false, {256, 300});
    // Counts what is still allocated once the filters are gone, so a state or work buffer that
    // free forgot would show here.
    EXPECT_EQ(heap::held(), 0);
}

// The fields are taps, up, up phase, down, down phase, and a phase stays below its factor. {1, 1,
// 0, 1, 0} still goes through the multi-rate functions although the rate does not change. {150,
// 16, 15, 11, 0} uses the highest phase that a factor of 16 allows.
const Shape multiRateShapes[] = {{1, 1, 0, 1, 0},  {9, 1, 0, 1, 0}, {32, 1, 0, 2, 1}, {3, 1, 0, 10, 7},
                                 {19, 2, 1, 1, 0}, {5, 2, 1, 3, 2}, {50, 3, 0, 2, 1}, {2, 5, 3, 2, 0},
                                 {64, 2, 0, 5, 0}, {9, 8, 0, 1, 0}, {35, 4, 2, 4, 3}, {150, 16, 15, 11, 0}};

TEST(Fir, MultiRateStatesFollowTheFormulaHoweverTheSignalIsCut)
{
    for (const Pair& p : pairs) {
        // Some pairs have no multi-rate functions and leave these members empty.
        if (!p.mrInit) continue;
        for (Shape s : multiRateShapes) expectFormula(p, s, s.tapsLen % 4 == 3, {1, 2, 70, 41, 5, 1, 8, 4, 3, 3});
        expectFormula(p, {7, 3, 1, 2, 0}, false, {2500, 2500});
        // One iteration takes 4101 samples here, so even a block of a single iteration is long.
        expectFormula(p, {6, 4100, 2, 4101, 4}, false, {1, 2});
        expectFormula(p, {1400, 400, 7, 3, 1}, false, {3, 3}); // few iterations, but more sums than are kept at once
    }
    EXPECT_EQ(heap::held(), 0);
}

TEST(Fir, StatesHaveTheirIdentifierAndPlace)
{
    for (const Pair& p : pairs) {
        SCOPED_TRACE(p.name);
        const Filter single(p, {2}, Signal(2), 0, false);
        EXPECT_EQ(single.kind(), identifier(p.singleId));
        const bool doubles = p.taps.partSize == 8;
        // The state does not begin where the buffer does: it sits 31 bytes in for taps with 8-byte
        // parts and 15 bytes in otherwise. Multi-rate states sit at 15 for both.
        EXPECT_EQ(single.state, single.memory->data() + (doubles ? 31 : 15));
        if (!p.mrInit) continue;
        const Filter multi(p, {2, 2, 0, 1, 0}, Signal(2), 0, false);
        EXPECT_EQ(multi.kind(), identifier(p.multiId));
        EXPECT_EQ(multi.state, multi.memory->data() + 15);
        // With 1000 taps and both factors 1, the multi-rate init may hand back a single-rate
        // state. That holds for real taps summed in floating point and for the pair with singleId
        // 22; the others keep their multi-rate identifier.
        const bool fallsBack = (!p.sumsIntegers() && p.taps.parts == 1) || p.singleId == 22;
        EXPECT_EQ(Filter(p, {1000, 1, 0, 1, 0}, Signal(1000), 0, false).kind(),
                  identifier(fallsBack ? p.singleId : p.multiId));
    }
}

TEST(Fir, SettingTheHistoryForgetsTheOldOne)
{
    for (const Pair& p : pairs) {
        // Both shapes have a history of four samples: four taps at a single rate, or ten taps up
        // by 3, where 10 / 3 rounds up to 4. That lets the same slices of x serve both.
        for (Shape s : {Shape{4}, Shape{10, 3, 0, 1, 0}}) {
            if (s.multi() && !p.mrInit) continue;
            SCOPED_TRACE(testing::Message() << p.name << ", " << s);
            const Signal taps = whole(p.taps, s.tapsLen, 7, 1), x = whole(p.data, 8, 30, 2);
            const Filter f(p, s, taps);
            EXPECT_TRUE(agree(f.history(), Signal(4)));
            // Five samples are enough to fill the line of four. An infinite one that survived
            // setDlyLine would spoil the floating-point results that follow, and 1000 would shift
            // the integer ones.
            const Signal loud(5, p.data.floating ? INFINITY : 1000);
            s.multi() ? f.block(loud) : f.oneByOne(loud);
            // The first four samples of x become the history, newest first, and the last four are
            // then filtered as if the loud block had not been.
            ASSERT_EQ(p.setDlyLine({f.state, Array(p.data, reversed(slice(x, 0, 4)))}), zelOk);
            EXPECT_TRUE(agree(f.block(slice(x, 4, 4)), filtered(s, taps, x, 4)));
            // A null line is allowed and resets the history to zeros, the same content as in a
            // state made without one.
            ASSERT_EQ(p.setDlyLine({f.state, nullptr}), zelOk);
            EXPECT_TRUE(agree(f.history(), Signal(4)));
        }
    }
}

TEST(Fir, AnInfiniteSampleSpoilsOnlyTheOutputsThatMeetIt)
{
    for (const char* name : {"_32f", "_64f"}) {
        for (Shape s : {Shape{13}, Shape{13, 2, 0, 1, 0}, Shape{27, 2, 1, 3, 0}}) {
            Signal x(s.history() + s.inputs(40), 1);
            // With 13 taps at a single rate, input sample 20 reaches outputs 20 to 32. An FFT over
            // a segment would carry the infinity into its other outputs too, so a filter that uses
            // one has to treat such samples apart.
            x[s.history() + 20] = INFINITY;
            const Signal taps(s.tapsLen, 1);
            const Filter f(named(pairs, name), s, taps);
            // The formula itself marks the outputs that meet the infinity. Just the finiteness is
            // compared afterwards, not the values.
            const Signal y = f.block(slice(x, s.history(), s.inputs(40))), wanted = filtered(s, taps, x, 40);
            for (size_t m = 0; m < y.size(); ++m)
                EXPECT_EQ(std::isfinite(y[m].real()), std::isfinite(wanted[m].real()))
                    << name << ", " << s << ": " << m;
        }
    }
}

// ---- rounding and scaling ----

TEST(Fir, HalvesGoWhereEachFormPromises)
{
    const Signal x = {5, -5, 3, -3, 1, -1, 7, -7};
    for (const Pair& p : pairs) {
        if (p.data.floating) continue;
        SCOPED_TRACE(p.name);
        const Filter f(p, {1}, {1});
        // The inputs are halved, so 5 becomes 2.5: 2 when halves go to even, 3 when they go up.
        // For -5 the two give -2 both times, and for 1 they give 0 and 1.
        const Signal even = {2, -2, 2, -2, 0, 0, 4, -4}, up = {3, -2, 2, -1, 1, 0, 4, -3};
        EXPECT_TRUE(agree(f.block(x, 1), even));
        EXPECT_TRUE(agree(f.oneByOne(x, 1), even));
        // From here on the processor's rounding mode is upward. Blocks follow it only for taps
        // with 8-byte parts and 16-bit data, one-sample calls wherever the sums are floating
        // point; the other forms must go on rounding halves to even.
        const RoundingScope mode(FE_UPWARD);
        EXPECT_TRUE(agree(f.block(x, 1), p.taps.partSize == 8 && p.data.partSize == 2 ? up : even));
        EXPECT_TRUE(agree(f.oneByOne(x, 1), p.sumsIntegers() ? even : up));
    }
}

TEST(Fir, TheLastIterationsOfAMultiRateBlockRoundAwayFromZero)
{
    // One tap, down by 2: a block is long from 15 samples on, and has a head of 4 iterations.
    const struct {
        // Here last counts the outputs at the end that round 2.5 to 3 instead of 2. The table fits
        // n % 4 for short blocks, so 7 gives 3, and (n - 4) % 8 for long ones, so 11 gives 7 and
        // 4104 gives 4.
        size_t iterations, last;
    } cases[] = {{3, 3}, {4, 0}, {7, 3}, {8, 4}, {11, 7}, {4104, 4}};
    for (const Pair& p : pairs) {
        if (p.data.floating || !p.mrInit) continue;
        const Filter f(p, {1, 1, 0, 2, 0}, {1});
        for (auto [n, last] : cases) {
            // Integer sums round alike over the whole block, so no output at the end differs.
            if (p.sumsIntegers()) last = 0;
            Signal wanted = Signal(n - last, 2) + Signal(last, 3);
            EXPECT_TRUE(agree(f.block(Signal(2 * n, 5), 1), wanted)) << p.name << ", " << n;
            // In place, the work is cut after 4096 iterations, and each part has an end of its
            // own. The first ends with (4096 - 4) % 8 = 4 such outputs, 4092 to 4095; the other
            // eight iterations end with the four already in wanted. For integer sums last is 0 and
            // nothing is filled.
            if (n > 4096) std::fill_n(wanted.begin() + 4092, last, 3);
            EXPECT_TRUE(agree(f.block(Signal(2 * n, 5), 1, true), wanted)) << p.name << " in place, " << n;
        }
    }
}

TEST(Fir, EveryScaleFactorKeepsZeroAndSaturatesBySign)
{
    const Signal x = {0, 16384, -16384, 1, -1};
    for (const Pair& p : pairs) {
        if (p.data.floating) continue;
        for (int scaleFactor : {INT_MIN, -2000, -128, -17, 128, 2000, INT_MAX}) {
            SCOPED_TRACE(testing::Message() << p.name << ", " << scaleFactor);
            // The helper takes an exponent, the negated scale factor. Clamping first avoids
            // negating INT_MIN, which overflows, and changes no result: 2^-99 already turns 16384
            // into 0, and 2^99 already saturates 1.
            const Signal wanted = finished(x, p.data, false, -std::clamp(scaleFactor, -99, 99));
            const Filter f(p, {1}, {1});
            EXPECT_TRUE(agree(f.block(x, scaleFactor), wanted));
            EXPECT_TRUE(agree(f.oneByOne(x, scaleFactor), wanted));
            if (!p.mrInit) continue;
            // Down by 2 with phase 0 keeps the samples at even places, so the zeros between drop
            // out and the same wanted values apply.
            const Signal twice = {0, 0, 16384, 0, -16384, 0, 1, 0, -1, 0};
            EXPECT_TRUE(agree(Filter(p, {1, 1, 0, 2, 0}, {1}).block(twice, scaleFactor), wanted));
        }
    }
}

TEST(Fir, OnlySingleRateBlocksOfRealFloatsStopAtTheLargestOne)
{
    const Pair& p = named(pairs, "64f_32f");
    // 1e300 does not fit a float. A single-rate block of real values clips it to the largest float
    // of its sign, and the next check shows a NaN becoming the positive limit even for a negative
    // sample. One-sample, multi-rate and complex calls let the conversion give infinity.
    EXPECT_TRUE(agree(Filter(p, {1}, {1e300}).block({1, -1}), {FLT_MAX, -FLT_MAX}));
    EXPECT_TRUE(agree(Filter(p, {1}, {NAN}).block({-1}), {FLT_MAX}));
    EXPECT_TRUE(agree(Filter(p, {1}, {1e300}).oneByOne({1}), {INFINITY}));
    EXPECT_TRUE(agree(Filter(p, {1, 1, 0, 2, 0}, {1e300}).block({1, 1}), {INFINITY}));
    EXPECT_TRUE(agree(Filter(named(pairs, "64fc_32fc"), {1}, {1e300}).block({1}), {INFINITY}));
}

TEST(Fir, IntegerSumsWrapAroundAndAreThenScaledExactly)
{
    for (const char* name : {"_16s", "32s_16s", "32sc_16sc"}) {
        const Pair& p = named(pairs, name);
        for (Shape s : {Shape{21}, Shape{43, 2, 1, 3, 0}}) {
            // The limit 32766 matters for the pair 32s_16s: a tap of -32767 would be halved and
            // its factor raised, as the cases in TapsAreBroughtInto16Bits show, and the arithmetic
            // with factor 5 below would no longer hold.
            const Signal taps = whole(p.taps, s.tapsLen, 32766, 1);
            Signal input = whole(p.data, s.inputs(100), 32767, 2);
            // Samples at the negative extreme make the largest products, up to 32768 * 32766 =
            // 1073676288 in size. Three of these with the same sign already leave the 32-bit
            // range, so the sums do wrap.
            std::fill_n(input.begin(), 30, Value(-32768, p.data.parts == 2 ? -32768 : 0));
            for (int exponent : {-40, -31, -16, -1, 0, 3}) {
                SCOPED_TRACE(testing::Message() << name << ", " << s << ", " << exponent);
                const Signal sums = filtered(s, taps, Signal(s.history()) + input, 100);
                // The taps factor 5 and the scale factor 5 - exponent leave 2^exponent: for -16
                // the call gets 21, and 5 - 21 = -16. Exponents below -31 must act like -31, so
                // -40 is expected to give the same results as -31.
                const Signal wanted = finished(sums, p.data, true, std::max(exponent, -31));
                EXPECT_TRUE(agree(Filter(p, s, taps, 5).block(input, 5 - exponent), wanted));
                EXPECT_TRUE(s.multi() || agree(Filter(p, s, taps, 5).oneByOne(input, 5 - exponent), wanted));
            }
        }
    }
}

TEST(Fir, TapsAreBroughtInto16Bits)
{
    // Stored taps times 2^storedFactor stand for the given taps times 2^factor. Integer taps are
    // halved rounding down: -3 becomes -2 and 3 becomes 1. Float taps first round halves away from
    // zero, and a multi-rate state may then halve them as integers: 2.5 becomes 3, then 1.
    const struct {
        // The pair given makes the state and the pair read fetches the taps, since a state made
        // from float or double taps holds integers that its own pair would not show as such.
        const char *given, *read;
        bool multi;
        Signal taps;
        int factor;
        Signal stored;
        // Grows by one for each halving: INT_MIN needs 17 of them to become -16384. From INT_MAX
        // it cannot grow and stays. Fractions lower it instead: a largest tap of 1 is stored as
        // 16384 with -14.
        int storedFactor;
    } cases[] = {
        {"_16s", "_16s", false, {32767, -32767}, 2, {32767, -32767}, 2},
        {"_16s", "_16s", true, {-32768, 3, -3}, 0, {-16384, 1, -2}, 1},
        {"_16s", "_16s", false, {-32768}, INT_MAX, {-16384}, INT_MAX},
        {"32s_16s", "32s_16s", false, {32766, -32766}, 0, {32766, -32766}, 0},
        {"32s_16s", "32s_16s", false, {-32767, 5}, 3, {-16384, 2}, 4},
        {"32s_16s", "32s_16s", true, {INT_MIN, 1 << 20}, 0, {-16384, 8}, 17},
        {"32sc_16sc", "32sc_16sc", false, {{-3, 40000}, {5, 0}}, 0, {{-2, 20000}, {2, 0}}, 1},
        {"32s_16s32f", "32s_16s", false, {1, -0.5, 0.00003}, 0, {16384, -8192, 0}, -14},
        {"32s_16s32f", "32s_16s", false, {40000, -3}, 0, {20000, -2}, 1},
        {"32s_16s32f", "32s_16s", false, {32767, 2.5, -2.5, 0.5}, 0, {32767, 3, -3, 1}, 0},
        {"32s_16s32f", "32s_16s", true, {32767, 2.5, -2.5}, 0, {16383, 1, -2}, 1},
        {"32s_16s32f", "32s_16s", false, {16383.5}, 0, {16384}, 0},
        {"32s_16s32f", "32s_16s", false, {0}, 0, {0}, -33},
        {"32s_16s32f", "32s_16s", true, {0}, 0, {0}, -32},
        {"32s_16s32f", "32s_16s", false, {NAN, -INFINITY, 1}, 0, {0, -32767, 0}, 33},
        {"32sc_16sc32fc", "32sc_16sc", false, {{0.25, -1}}, 0, {{4096, -16384}}, -14},
        {"64f_32s", "_32s", false, {-2.9, 1e10, -1e10, NAN}, 0, {-2, INT_MAX, INT_MIN, 0}, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.given << ", " << c.taps[0]);
        const Pair &p = named(pairs, c.given), &reader = named(pairs, c.read);
        // For single-rate cases the factors come out as 0, which makes the shape single-rate;
        // otherwise they are up 2 and down 1.
        const Shape s{int(c.taps.size()), 2 * c.multi, 0, c.multi, 0};
        // One state gets the taps at init, the other starts with ones and gets them from setTaps.
        // Both ways must store the same numbers and the same factor.
        const Filter made(p, s, c.taps, c.factor), set(p, s, Signal(s.tapsLen, 1));
        ASSERT_EQ(p.setTaps({Array(p.taps, c.taps), set.state, c.factor}), zelOk);
        for (void* state : {made.state, set.state}) {
            const Array stored(reader.taps, c.taps.size());
            int factor = 0;
            ASSERT_EQ(reader.getTaps({state, stored, &factor}), zelOk);
            EXPECT_TRUE(agree(stored.values(), c.stored));
            EXPECT_EQ(factor, c.storedFactor);
        }
    }
}

// ---- the order of the additions in one-sample calls ----

TEST(Fir, SingleSamplesKeepTheirBits)
{
    for (const char* name : {"_32f", "_64f", "_32fc", "_64fc"}) {
        const Pair& p = named(pairs, name);
        // Rounds to float for pairs with 4-byte parts. The model computes in double, so it has to
        // round after each operation to lose the same bits as float arithmetic.
        const auto r = [&](double x) { return p.taps.partSize == 4 ? float(x) : x; };
        // The lengths lie on both sides of 12, where real floats change their order of additions,
        // and leave different remainders after groups of eight and four.
        for (size_t n : {3, 11, 12, 23}) {
            // The trip through an array of the element type rounds the values to what the filter
            // really gets, so the model starts from the same bits.
            const Signal taps = Array(p.taps, whole(p.taps, n, 1 << 30, 1)).values();
            const Signal x = Array(p.data, whole(p.data, 40, 1 << 30, 2)).values();
            const Signal y = Filter(p, {int(n)}, taps).oneByOne(x);
            // Starts at n, where the outputs no longer depend on the zeros the filter began with.
            for (size_t m = n; m < x.size(); ++m) {
                // Both h and v count from the oldest sample: h(0) is the last tap and meets v(0),
                // the oldest sample in reach.
                const auto h = [&](size_t k) { return taps[n - 1 - k]; };
                const auto v = [&](size_t k) { return x[m + 1 - n + k]; };
                const auto t = [&](size_t k) { return r(h(k).real() * v(k).real()); };
                // Up to four partial sums per part, like the lanes of a vector. Which term enters
                // which lane decides the rounding, so the cases below must not be merged or
                // reordered.
                double re[4] = {}, im[4] = {};
                const auto add = [&](double& sum, double term) { sum = r(sum + term); };
                size_t k = 0;
                // Real floats from 12 taps on: the terms k + l and k + 4 + l are added to each
                // other before they join lane l.
                if (p.taps == t32f && n >= 12) {
                    for (; k + 8 <= n; k += 8)
                        for (size_t l = 0; l < 4; ++l) add(re[l], r(t(k + l) + t(k + 4 + l)));
                    // The remainder goes in groups of 4, 2 and 1, each starting again at lane 0.
                    // With 23 taps, 16 are done in eights, and 4 + 2 + 1 follow.
                    for (size_t group : {4, 2, 1})
                        for (size_t l = 0; l < (n & group); ++l) add(re[l], t(k++));
                } else if (p.taps == t64f) {
                    // Doubles use two lanes, for even and odd k. In a group of eight, the four
                    // terms of a lane are added in pairs before they join its sum; 23 taps split
                    // into two eights, one four and three single terms.
                    for (; k + 8 <= n; k += 8)
                        for (size_t l : {k, k + 1}) re[l % 2] += (t(l) + t(l + 2)) + (t(l + 4) + t(l + 6));
                    for (; k + 4 <= n; k += 4)
                        for (size_t l : {k, k + 1}) re[l % 2] += t(l) + t(l + 2);
                    for (; k < n; ++k) re[k % 2] += t(k);
                } else if (p.taps == t32fc) {
                    for (; k < n; ++k) {
                        // Complex floats keep the two products of each part in separate lanes,
                        // with lanes 0 and 1 for even k and 2 and 3 for odd. The products are thus
                        // first combined in total().
                        add(re[k % 2 * 2], t(k)), add(re[k % 2 * 2 + 1], -r(h(k).imag() * v(k).imag()));
                        add(im[k % 2 * 2], r(h(k).imag() * v(k).real()));
                        add(im[k % 2 * 2 + 1], r(h(k).real() * v(k).imag()));
                    }
                } else {
                    // Complex doubles, and real floats with fewer than 12 taps, use a single
                    // running sum per part. For real values the imaginary products are zero and
                    // change nothing.
                    for (; k < n; ++k) {
                        add(re[0], t(k) - h(k).imag() * v(k).imag());
                        add(im[0], h(k).imag() * v(k).real() + h(k).real() * v(k).imag());
                    }
                }
                // Joins lanes 0 and 2, then 1 and 3, then the two halves. Lanes that a case leaves
                // unused hold zero.
                const auto total = [&](const double* s) { return r(r(s[0] + s[2]) + r(s[1] + s[3])); };
                ASSERT_EQ(y[m], Value(total(re), total(im))) << name << ", " << n << " taps";
            }
        }
    }
}

// The ones are lost where they are added to 2^24 singly.
TEST(Fir, SingleSamplesOf16BitsHaveOrdersOfTheirOwn)
{
    // Above 2^24 a float cannot hold odd integers, so 2^24 + 1 rounds back to 2^24. Adding the
    // real values in turn gives 2^24, 2^24, 0 and 1, the result of _32f; a sum of 2 needs an order
    // in which both ones survive.
    const double big = 1 << 24;
    const Signal real = {big, 1, -big, 1}, complex = {big, -big, 0, 0, 1, 0, 1, 0};
    const struct {
        const char* name;
        Signal oldestFirst;
        double sum;
    } cases[] = {{"_32f", real, 1}, {"32f_16s", real, 2}, {"_32fc", complex, 0}, {"32fc_16sc", complex, 2}};
    for (const auto& c : cases) {
        const size_t n = c.oldestFirst.size();
        // The taps are reversed so that the oldest sample meets the first listed value. With n
        // ones as input, the last output is the sum of the whole list.
        const Filter f(named(pairs, c.name), {int(n)}, reversed(c.oldestFirst));
        EXPECT_EQ(f.oneByOne(Signal(n, 1)).back(), c.sum) << c.name;
    }
}

// ---- streams ----

struct StreamForms {
    // Names the pair whose block, getTaps and free functions also serve the stream states; just
    // making a state has functions of its own.
    const char* pair;
    Function getSize, init, initAlloc, mrGetSize, mrInit, mrInitAlloc;
};
const StreamForms streamForms[] = {
    {"_32f", zelsFIRStreamGetStateSize_32f, zelsFIRStreamInit_32f, zelsFIRStreamInitAlloc_32f,
     zelsFIRMRStreamGetStateSize_32f, zelsFIRMRStreamInit_32f, zelsFIRMRStreamInitAlloc_32f},
    {"_16s", zelsFIRStreamGetStateSize_16s, zelsFIRStreamInit_16s, zelsFIRStreamInitAlloc_16s,
     zelsFIRMRStreamGetStateSize_16s, zelsFIRMRStreamInit_16s, zelsFIRMRStreamInitAlloc_16s}};

// Checks a stream state, which keeps no samples: every call brings its whole signal, and its first
// output is the one for which the first tapsLen positions are there. The other calls on a state
// are then tried, most of which must refuse it.
void expectStream(const StreamForms& forms, Shape s, int mode, bool allocated, std::vector<int> lengths)
{
    const Pair& p = named(pairs, forms.pair);
    SCOPED_TRACE(testing::Message() << p.name << ", " << s << ", mode " << mode);
    const bool m = s.multi(), integers = p.sumsIntegers();
    const Signal taps = whole(p.taps, s.tapsLen, 7, 1);
    int size = 0;
    ASSERT_EQ((m ? forms.mrGetSize : forms.getSize)({s.tapsLen, {s.up, m}, {s.down, m}, &size}), zelOk);
    const Memory memory(size);
    void* state = nullptr;
    const Function& init = allocated ? (m ? forms.mrInitAlloc : forms.initAlloc) : (m ? forms.mrInit : forms.init);
    ASSERT_EQ(init({&state,
                    Array(p.taps, taps),
                    s.tapsLen,
                    p.factor(-1),
                    {s.up, m},
                    {s.upPhase, m},
                    {s.down, m},
                    {s.downPhase, m},
                    {mode, integers},
                    memory.data()}),
              zelOk);
    EXPECT_EQ(*static_cast<Zel32s*>(state), identifier((integers ? 31 : 33) + m));
    // Filtering must leave the caller's buffer unchanged to the byte, so the contents are kept for
    // comparison after the blocks.
    const std::vector<Zel8u> before = memory.values();

    // Moving the down phase on by tapsLen - 1 makes the ordinary formula start at the first output
    // that needs no history. The zeros put before x below fill the place of a history without
    // contributing.
    Shape later = s;
    later.downPhase += s.tapsLen - 1;
    // Indexed by mode: 0 rounds down, 1 takes halves to even under the default rounding mode, 2
    // takes halves away from zero.
    double (*const rounding[])(double) = {std::floor, std::nearbyint, std::round};
    for (int n : lengths) {
        // The last position that the outputs reach, counted after upsampling; dividing by up gives
        // the samples needed. With 3 taps at a single rate and n = 4 it is 3 + 2 = 5, so x has 6
        // samples. The product needs 64 bits: 49999 * 49999 is 2499900001, more than an int holds.
        const int64_t last = int64_t(s.outputs(n) - 1) * int64_t(s.inputs(1)) + later.downPhase - s.upPhase;
        const Signal x = whole(p.data, size_t((last + std::max(s.up, 1)) / std::max(s.up, 1)), 30, n);
        const Signal y = through(p.data, x, s.outputs(n), false, 0, [&](const Array& src, const Array& dst) {
            return p.block({src, dst, n, state, 1});
        });
        const Signal sums = filtered(later, taps, Signal(s.history()) + x, n);
        // The exponent -2 joins the taps factor -1 given at init and the scale factor 1 of the
        // call.
        EXPECT_TRUE(agree(y, finished(sums, p.data, false, -2, rounding[mode]))) << n;
    }
    EXPECT_EQ(memory.values(), before);

    const Array any(p.data, s.tapsLen);
    int factor = 0;
    // Calls that need a history or change the state must refuse a stream state. Reading the taps
    // works for the integer form, which returns them and the factor -1 as given.
    EXPECT_EQ(p.inPlace({any, 1, state, 0}), zelErrKindMismatch);
    EXPECT_EQ(p.one({any, any, state, 0}), zelErrKindMismatch);
    EXPECT_EQ(p.setTaps({any, state, 0}), zelErrKindMismatch);
    EXPECT_EQ(p.getDlyLine({state, any}), zelErrKindMismatch);
    EXPECT_EQ(p.setDlyLine({state, any}), zelErrKindMismatch);
    EXPECT_EQ(p.getTaps({state, any, &factor}), integers ? zelOk : zelErrKindMismatch);
    EXPECT_TRUE(!integers || (agree(any.values(), taps) && factor == -1));
    EXPECT_EQ(p.free({state}), zelOk);
}

TEST(FirStream, ReadsExactlyTheSamplesThatTheFormulaReaches)
{
    int turn = 0;
    for (const StreamForms& forms : streamForms) {
        // The counter turns the rounding mode with period 3 and the kind of memory with period 2,
        // so the combinations spread over the shapes without a full product.
        const auto expect = [&](Shape s) { expectStream(forms, s, turn % 3, turn % 2, {1, 2, 4, 9, 75}), ++turn; };
        for (int tapsLen : {1, 3, 8, 16, 17, 64}) expect({tapsLen});
        for (Shape s : multiRateShapes) expect(s);
        expect({64, 1, 0, 10, 0});
    }
    expectStream(streamForms[0], {3, 50000, 1, 49999, 2}, 1, false, {1}); // more positions than an int counts
    EXPECT_EQ(heap::held(), 0);
}

TEST(FirStream, RefusesAnUnknownRoundingAfterThePhases)
{
    const Zel16s tap = 1;
    ZelsFIRState_16s* state = nullptr;
    EXPECT_EQ(zelsFIRStreamInitAlloc_16s(&state, &tap, 1, 0, -1), zelErrRoundMode);
    EXPECT_EQ(zelsFIRMRStreamInitAlloc_16s(&state, &tap, 1, 0, 2, 0, 1, 0, 3), zelErrRoundMode);
    // Both the up phase 2, which must be below the factor 2, and the rounding 3 are wrong here.
    // The phase is reported, which fixes the order of the checks.
    EXPECT_EQ(zelsFIRMRStreamInitAlloc_16s(&state, &tap, 1, 0, 2, 2, 1, 0, 3), zelErrMrPhase);
    EXPECT_EQ(state, nullptr);
    EXPECT_EQ(heap::held(), 0);
}

// ---- sizes and statuses ----

int sizeOf(const Function& query, std::vector<Argument> arguments)
{
    // The pointer to size goes last in the argument list, so this suits queries that return one
    // size in that place. A status other than zero replaces the size, which lets callers compare
    // with an error code directly.
    int size = 0;
    arguments.push_back(&size);
    const ZelStatus status = query(arguments);
    return status ? status : size;
}

TEST(Fir, SizesStayWhatCallersKnow)
{
    // The six shapes belong to the six sizes in each row below, in the same order. The first two
    // are single-rate, the others multi-rate.
    const Shape shapes[] = {{1}, {15}, {9, 2, 0, 7}, {6, 1, 0, 2}, {7, 1, 0, 2}, {5121, 160, 0, 147}};
    const std::pair<const char*, std::vector<int>> known[] = {
        {"_32f", {16704, 17376, 17280, 16847, 16880, 204736}},
        {"32fc_16sc", {33280, 35072, 35391, 33887, 33967, 589791}},
        {"64f_32s", {33088, 33888, 34431, 33503, 33599, 408671}},
        {"_64fc", {65936, 67280, 70591, 67615, 67743, 997663}},
        {"_16s", {16592, 16832, 1472, 672, 736, 248416}},
        {"32s_16s", {16592, 16864, 1472, 672, 736, 254816}},
        {"32sc_16sc", {16544, 17056, 2288, 1008, 1104, 404544}},
        {"32s_16s32f", {16592, 16864, 1524, 712, 780, 275316}},
        {"32sc_16sc32fc", {16544, 17056, 2376, 1072, 1176, 445528}},
    };
    for (const auto& [name, sizes] : known) {
        const Pair& p = named(pairs, name);
        for (size_t i = 0; i < sizes.size(); ++i) {
            const Shape s = shapes[i];
            EXPECT_EQ(s.multi() ? sizeOf(p.mrGetSize, {s.tapsLen, s.up, s.down}) : sizeOf(p.getSize, {s.tapsLen}),
                      sizes[i])
                << name << ", " << s;
        }
    }
    EXPECT_EQ(sizeOf(zelsFIRGetStateSize_32s, {100}), 37743);
    // Sizes do not grow steadily with the taps: 16 taps need 512 bytes and 17 need 144. A buffer
    // measured for more taps is therefore not sure to hold a state with fewer.
    EXPECT_EQ(sizeOf(zelsFIRStreamGetStateSize_16s, {16}), 512);
    EXPECT_EQ(sizeOf(zelsFIRStreamGetStateSize_16s, {17}), 144);
    EXPECT_EQ(sizeOf(zelsFIRStreamGetStateSize_16s, {64}), 1360);
    EXPECT_EQ(sizeOf(zelsFIRMRStreamGetStateSize_16s, {64, 2, 5}), 4304);
    EXPECT_EQ(sizeOf(zelsFIRMRStreamGetStateSize_16s, {44, 1, 10}), 3440);
    // The multi-rate float stream state asks for as much as an ordinary single-rate state with the
    // same number of taps, whatever the factors 3 and 7.
    EXPECT_EQ(sizeOf(zelsFIRMRStreamGetStateSize_32f, {100, 3, 7}), sizeOf(zelsFIRGetStateSize_32f, {100}));
    EXPECT_EQ(sizeOf(zelsFIRSparseGetStateSize_32f, {5, 11}), 32 + 2 * 32 + 96 + 80 + 16);

    if (variant() != 1) return; // whose FFT the states hold in both variants
    const struct {
        Function state, fft;
        int direct, element;
    } withFft[] = {{zelsFIRGetStateSize_32f, zelsFFTGetSize_R_32f, 21408, 4},
                   {zelsFIRGetStateSize_32fc, zelsFFTGetSize_C_32fc, 45840, 8},
                   {zelsFIRGetStateSize_64f, zelsFFTGetSize_R_64f, 38656, 8},
                   {zelsFIRGetStateSize_64fc, zelsFFTGetSize_C_64fc, 75376, 16}};
    for (const auto& c : withFft) {
        int spec = 0, init = 0, work = 0;
        ASSERT_EQ(c.fft({8, zelFftFlagDivInv, zelHintNone, &spec, &init, &work}), zelOk);
        // For 100 taps, the state holds a fixed part, two arrays of 2^8 = 256 elements, and the
        // three sizes that the FFT of order 8 reports. For real floats the arrays take 2 * 256 * 4
        // = 2048 bytes.
        EXPECT_EQ(sizeOf(c.state, {100}), c.direct + 2 * 256 * c.element + spec + init + work);
    }
}

TEST(Fir, MakingAStateChecksInOrderAndLeavesNothingBehind)
{
    const Array any(t64fc, Signal(2));
    for (const Pair& p : pairs) {
        SCOPED_TRACE(p.name);
        // The address of the variable itself serves as a mark: if it is still there after a failed
        // call, the call did not write to state.
        void* state = &state;
        const Argument f = p.factor(0);
        EXPECT_EQ(p.getSize({0, nullptr}), zelErrNullPtr);
        EXPECT_EQ(sizeOf(p.getSize, {0}), zelErrTapsLen);
        EXPECT_EQ(p.init({nullptr, any, 0, f, nullptr, any}), zelErrNullPtr);
        EXPECT_EQ(p.init({&state, any, 0, f, nullptr, nullptr}), zelErrNullPtr);
        EXPECT_EQ(p.init({&state, any, 0, f, nullptr, any}), zelErrTapsLen);
        EXPECT_EQ(p.initAlloc({&state, nullptr, 0, f, nullptr}), zelErrNullPtr);
        // The same lengths have two answers: the size query reports a size error, while both init
        // functions report failed memory, even the one that gets a buffer.
        for (int huge : {1 << 28, INT_MAX}) {
            EXPECT_EQ(sizeOf(p.getSize, {huge}), zelErrSize);
            EXPECT_EQ(p.init({&state, any, huge, f, nullptr, any}), zelErrMemAlloc);
            EXPECT_EQ(p.initAlloc({&state, any, huge, f, nullptr}), zelErrMemAlloc);
        }
        // Makes the next allocation fail, so that a valid call takes the path for lack of memory.
        heap::failAt(1);
        EXPECT_EQ(p.initAlloc({&state, any, 1, f, nullptr}), zelErrMemAlloc);
        EXPECT_EQ(state, &state);
        if (!p.mrInit) continue;

        EXPECT_EQ(sizeOf(p.mrGetSize, {0, 0, 1}), zelErrTapsLen);
        EXPECT_EQ(sizeOf(p.mrGetSize, {1, 1, 0}), zelErrMrFactor);
        EXPECT_EQ(sizeOf(p.mrGetSize, {INT_MAX, INT_MAX, INT_MAX}), zelErrSize);
        // The factor 0 and the phase 5 are both wrong, and the factor is reported first. The next
        // calls show that a phase equal to its factor or below zero is refused.
        EXPECT_EQ(p.mrInit({&state, any, 1, f, 0, 5, 1, 0, nullptr, any}), zelErrMrFactor);
        EXPECT_EQ(p.mrInit({&state, any, 1, f, 2, 2, 1, 0, nullptr, any}), zelErrMrPhase);
        EXPECT_EQ(p.mrInitAlloc({&state, any, 1, f, 2, 0, 1, -1, nullptr}), zelErrMrPhase);
        // Taps are null and the length is 0. Pairs that turn float taps into integers look at the
        // length first, the others at the pointer.
        EXPECT_EQ(p.mrInitAlloc({&state, nullptr, 0, f, 1, 0, 1, 0, nullptr}),
                  p.sumsIntegers() && p.taps.floating ? zelErrTapsLen : zelErrNullPtr);
        EXPECT_EQ(state, &state);
        EXPECT_EQ(p.mrInitAlloc({&state, any, 1, f, 1 << 15, 0, 1 << 14, 0, nullptr}), zelErrMemAlloc);
        // After a failed allocation the two groups differ: integer pairs leave the caller's
        // pointer as it was, the others set it to null.
        EXPECT_EQ(state, p.sumsIntegers() ? &state : nullptr);
    }
    EXPECT_EQ(heap::held(), 0);
}

TEST(Fir, CallsOnAStateCheckPointersThenLengthThenKind)
{
    const Array any(t64fc, Signal(2));
    int factor = 0;
    for (const Pair& p : pairs) {
        SCOPED_TRACE(p.name);
        // A state of some other pair is needed, so the pair with singleId 1 is tested with a
        // 32f_16s state and the rest with a _32f one.
        const Filter other(named(pairs, p.singleId == 1 ? "32f_16s" : "_32f"), {1}, {1});
        for (void* state : {static_cast<void*>(nullptr), other.state}) {
            const ZelStatus status = state ? zelErrKindMismatch : zelErrNullPtr;
            EXPECT_EQ(p.block({any, any, 1, state, 0}), status);
            // The length 0 separates the checks: a null state is reported before it, a state of
            // the wrong kind after it.
            EXPECT_EQ(p.inPlace({any, 0, state, 0}), state ? zelErrSize : zelErrNullPtr);
            EXPECT_EQ(p.one({any, any, state, 0}), status);
            EXPECT_EQ(p.getTaps({state, any, &factor}), status);
            EXPECT_EQ(p.setTaps({any, state, 0}), status);
            EXPECT_EQ(p.getDlyLine({state, any}), status);
            EXPECT_EQ(p.setDlyLine({state, any}), status);
            EXPECT_EQ(p.free({state}), status);
        }
        EXPECT_EQ(p.block({nullptr, any, 0, other.state, 0}), zelErrNullPtr);
        EXPECT_EQ(p.block({any, nullptr, 0, other.state, 0}), zelErrNullPtr);
        EXPECT_EQ(p.one({any, nullptr, other.state, 0}), zelErrNullPtr);
        EXPECT_EQ(p.getTaps({other.state, nullptr, &factor}), zelErrNullPtr);
        // A null factor is an error just for pairs whose function has that argument. For the
        // others it is left out of the call, and the kind is what remains wrong.
        EXPECT_EQ(p.getTaps({other.state, any, nullptr}), p.factor(0).present ? zelErrNullPtr : zelErrKindMismatch);
        EXPECT_EQ(p.setTaps({nullptr, other.state, 0}), zelErrNullPtr);
        EXPECT_EQ(p.getDlyLine({other.state, nullptr}), zelErrNullPtr);

        const Filter multi(p.mrInit ? p : named(pairs, "64f_32s"), {1, 2, 0, 1, 0}, {1});
        EXPECT_EQ(p.one({any, any, multi.state, 0}), zelErrKindMismatch);
        // Unlike the one-sample call above, in-place filtering accepts a multi-rate state of its
        // own pair. Up by 2, one iteration writes two values, and any has room for two.
        EXPECT_EQ(p.inPlace({any, 1, multi.state, 0}), p.mrInit ? zelOk : zelErrKindMismatch);
    }
}

// ---- with a spec ----

TEST(FirSpec, FollowsTheFormulaWithAnyArraysShared)
{
    const struct {
        Element type;
        int code;
        Function init, filter;
    } forms[] = {{t32f, zelDataType32f, zelsFIRSRInit_32f, zelsFIRSR_32f},
                 {t64f, zelDataType64f, zelsFIRSRInit_64f, zelsFIRSR_64f}};
    for (const auto& f : forms) {
        for (int tapsLen : {1, 2, 9, 70}) {
            SCOPED_TRACE(testing::Message() << f.code << ", " << tapsLen << " taps");
            int specSize = 0, bufferSize = 0;
            ASSERT_EQ(zelsFIRSRGetSize(tapsLen, f.code, &specSize, &bufferSize), zelOk);
            // With 9 float taps the spec takes 104 + 2 * 9 * 4 = 176 bytes and the buffer (36 - 2)
            // * 4 + 4096 = 4232.
            EXPECT_EQ(specSize, int(104 + 2 * tapsLen * f.type.size()));
            EXPECT_EQ(bufferSize, int((4 * tapsLen - 2) * f.type.size() + 4096));
            const Memory specMemory(specSize), bufferMemory(bufferSize);
            Zel8u *spec = specMemory, *buffer = bufferMemory;
            const Signal taps = whole(f.type, tapsLen, 7, 1);
            ASSERT_EQ(f.init({Array(f.type, taps), tapsLen, zelAlgTypeFft, spec}), zelOk);

            // The line holds tapsLen - 1 samples, none for a single tap. It runs oldest first, the
            // opposite of the delay line in a state.
            const Array line(f.type, tapsLen - 1);
            Signal x(tapsLen);
            int turn = 0;
            for (int n : {5, 1, 200, 2500, 2500, 40}) {
                const Signal input = whole(f.type, n, 30, turn);
                const bool inPlace = turn % 2;
                const Signal y = through(f.type, input, n, inPlace, turn, [&](const Array& src, const Array& dst) {
                    // The first turn passes no history, which means zeros. Later turns give the
                    // same array as old and new history, so the filter must have used the old
                    // samples before it overwrites them.
                    return f.filter({src, inPlace ? src : dst, n, spec, turn ? line.data() : nullptr, line, buffer});
                });
                x = x + input;
                EXPECT_TRUE(agree(y, filtered({tapsLen}, taps, x, n))) << n;
                x = slice(x, n, tapsLen);
                // While x keeps tapsLen samples for the formula, the line is one shorter, so the
                // oldest is left out of the comparison.
                EXPECT_TRUE(agree(line.values(), slice(x, 1, tapsLen - 1))) << n;
                ++turn;
            }
            // The results may replace the history.
            const Signal input = whole(f.type, 100, 30, 9);
            // The line's tapsLen - 1 samples and 101 - tapsLen zeros make exactly 100 elements,
            // the room that the 100 results need. The filter has to read the history before the
            // results cover it.
            const Array shared(f.type, line.values() + Signal(101 - tapsLen));
            ASSERT_EQ(f.filter({Array(f.type, input), shared, 100, spec, shared, nullptr, buffer}), zelOk);
            EXPECT_TRUE(agree(shared.values(), filtered({tapsLen}, taps, x + input, 100)));

            // These calls fix the order of the checks: a null spec before the length, the length
            // before a null buffer. For init it is length, taps pointer, algorithm, and then the
            // memory that a huge length would need.
            EXPECT_EQ(f.filter({line, line, 0, nullptr, nullptr, nullptr, buffer}), zelErrNullPtr);
            EXPECT_EQ(f.filter({line, line, 0, spec, nullptr, nullptr, nullptr}), zelErrSize);
            EXPECT_EQ(f.filter({line, line, 1, spec, nullptr, nullptr, nullptr}), zelErrNullPtr);
            EXPECT_EQ(f.init({nullptr, 0, 3, spec}), zelErrSize);
            EXPECT_EQ(f.init({nullptr, 1, 3, spec}), zelErrNullPtr);
            EXPECT_EQ(f.init({line, 1, 3, spec}), zelErrAlgType);
            EXPECT_EQ(f.init({line, INT_MAX, 0, spec}), zelErrMemAlloc);
        }
    }
    int size = 0;
    EXPECT_EQ(zelsFIRSRGetSize(0, zelDataType32fc, nullptr, nullptr), zelErrSize);
    EXPECT_EQ(zelsFIRSRGetSize(5, zelDataType32fc, nullptr, nullptr), zelErrDataType);
    EXPECT_EQ(zelsFIRSRGetSize(5, zelDataType32f, &size, nullptr), zelErrNullPtr);
    EXPECT_EQ(zelsFIRSRGetSize(1 << 27, zelDataType32f, &size, &size), zelErrSize);
    EXPECT_EQ(size, 0);
}

// ---- sparse ----

TEST(FirSparse, AddsFromTheLastPositionToTheFirst)
{
    for (const std::vector<Zel32s>& positions : {std::vector<Zel32s>{0}, {3}, {0, 1, 5}, {2, 17, 18, 40, 99}}) {
        // Positions must rise strictly, so the last one is the farthest sample back and the length
        // of the history.
        const int count = int(positions.size()), order = positions.back();
        const std::vector<float> taps = random<float>(count), x = random<float>(order + 700, 2);
        // The size query refuses an order of 0, though a lone tap at position 0 is a valid filter.
        // It is therefore asked for at least 1.
        const Memory memory(sizeOf(zelsFIRSparseGetStateSize_32f, {count, std::max(order, 1)}));
        // The first samples of x, as many as the order, serve as history and are handed over
        // newest first.
        const Vector<float> newestFirst(std::vector<float>(x.rend() - order, x.rend()), 1);
        ZelsFIRSparseState_32f* state = nullptr;
        ASSERT_EQ(zelsFIRSparseInit_32f(&state, Vector<float>(taps, 1), Vector<Zel32s>(positions, 1), count,
                                        newestFirst, memory),
                  zelOk);
        int at = order;
        for (int n : {1, 3, 99, 300, 100, 150}) {
            const Vector<float> src(std::vector<float>(&x[at], &x[at + n])), dst(n, 1);
            // The block of 300 runs in place, the others write to a separate array.
            float* results = n == 300 ? src : dst;
            ASSERT_EQ(zelsFIRSparse_32f(src, results, n, state), zelOk);
            for (int i = 0; i < n; ++i, ++at) {
                float sum = 0;
                // Adds in float from the farthest tap to the nearest, and the result is compared
                // exactly. Another order could round differently and fail.
                for (int k = count - 1; k >= 0; --k) sum += taps[k] * x[at - positions[k]];
                ASSERT_EQ((n == 300 ? src : dst).at(i), sum) << order << ": " << at;
            }
        }
    }
}

TEST(FirSparse, ChecksItsArguments)
{
    EXPECT_EQ(zelsFIRSparseGetStateSize_32f(0, 0, nullptr), zelErrNullPtr);
    EXPECT_EQ(sizeOf(zelsFIRSparseGetStateSize_32f, {1, 0}), zelErrTapsLen);
    EXPECT_EQ(sizeOf(zelsFIRSparseGetStateSize_32f, {1, 1 << 29}), zelErrSize);
    float taps[2] = {};
    // One byte is enough because the init calls here are expected to fail before they write to the
    // buffer.
    Zel8u buffer[1];
    ZelsFIRSparseState_32f* state = nullptr;
    const auto init = [&](std::vector<Zel32s> positions, int count = 2) {
        return zelsFIRSparseInit_32f(&state, taps, positions.data(), count, nullptr, buffer);
    };
    EXPECT_EQ(zelsFIRSparseInit_32f(&state, taps, nullptr, 0, nullptr, buffer), zelErrNullPtr);
    EXPECT_EQ(init({-1}, 0), zelErrTapsLen);
    EXPECT_EQ(init({-1, 4}), zelErrSparsePos);
    // Equal positions are refused like falling or negative ones.
    EXPECT_EQ(init({3, 3}), zelErrSparsePos);
    // The highest position counts towards the memory: 2^29 is a size error in the query above and
    // failed memory here.
    EXPECT_EQ(init({0, 1 << 29}), zelErrMemAlloc);
    EXPECT_EQ(state, nullptr);
    EXPECT_EQ(zelsFIRSparse_32f(taps, taps + 1, 0, nullptr), zelErrNullPtr);
    // The buffer was never made into a state. The length 0 has to be refused before the kind is
    // looked at.
    EXPECT_EQ(zelsFIRSparse_32f(taps, taps + 1, 0, reinterpret_cast<ZelsFIRSparseState_32f*>(buffer)), zelErrSize);
}

} // namespace
