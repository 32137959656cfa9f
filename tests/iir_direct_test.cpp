// The 16-bit IIR filters without a state.
#include <climits>

#include "tests/support/zt.h"

namespace {

using Shorts = std::vector<Zel16s>;
using Ints = std::vector<Zel32s>;

// The four entry points of one filter layout, so that the same cases run through both layouts.
struct Form {
    decltype(&zelsIIR_Direct_16s) block;
    decltype(&zelsIIR_Direct_16s_I) blockInPlace;
    decltype(&zelsIIROne_Direct_16s) one;
    decltype(&zelsIIROne_Direct_16s_I) oneInPlace;
    int valuesEach; // in the delay line, for each unit of the count
};
const Form arbitrary = {zelsIIR_Direct_16s, zelsIIR_Direct_16s_I, zelsIIROne_Direct_16s, zelsIIROne_Direct_16s_I, 1};
const Form sections = {zelsIIR_BiQuadDirect_16s, zelsIIR_BiQuadDirect_16s_I, zelsIIROne_BiQuadDirect_16s,
                       zelsIIROne_BiQuadDirect_16s_I, 2};

// One run: the delay line before, the input, the expected output and the delay line expected after
// it. The taps hold the scale word where a0 would stand, as in b0, b1, scale, a1 for order 1.
struct Case {
    const char* what;
    const Form& form;
    Shorts taps;
    Ints before;
    Shorts x, y;
    Ints after;

    // Four delay values mean order 4 for the arbitrary form but two sections for the other.
    int count() const { return int(before.size()) / form.valuesEach; }
};

TEST(IirDirect, SingleSamplesInIntegers)
{
    // An output is the sum shifted right by the scale word: 5 / 2 gives 2, and so does 3 / 2. In
    // "every tap" the first output is 2 * 1 + 10 = 12, and the next delay value is 3 * 1 + 12 + 20
    // = 35, which is the second output. Feedback uses the output before it is saturated to 16
    // bits, so 80000 is fed back where 32767 is written.
    const Case cases[] = {
        {"halves to even", arbitrary, {1, 0, 1, 0}, {0}, {3, 5, -3, -5}, {2, 2, -2, -2}, {0}},
        {"quarters", arbitrary, {1, 0, 2, 0}, {0}, {6, 2, 3, -7}, {2, 0, 1, -2}, {0}},
        {"every tap", arbitrary, {2, 3, 5, 7, 0, -1, 2, -3}, {10, 20, 30}, {1, 0}, {12, 35}, {46, -27, 105}},
        {"unsaturated feedback", arbitrary, {4, 0, 0, -1}, {0}, {20000, -30000}, {32767, -32768}, {-40000}},
        {"sums wrap", arbitrary, {1, 0, 0, -2}, {INT_MAX}, {2}, {-32768}, {2}},
        {"so does rounding", arbitrary, {0, 0, 31, 0}, {INT_MAX}, {0}, {-1}, {0}},
        {"huge scale word", arbitrary, {9, 1, 32, 5}, {-77}, {3}, {0}, {3}},
        {"every tap of two sections",
         sections,
         {2, 3, 5, 1, -1, 2, 4, 1, -1, 2, 3, 1},
         {10, 20, 6, 1},
         {1},
         {8},
         {29, -7, -17, -14}},
        {"unsaturated between sections",
         sections,
         {8, 0, 0, 0, 0, 0, 1, 0, 0, 4, 0, 0},
         {0, 0, 0, 0},
         {30000},
         {15000},
         {0, 0, 0, 0}}};
    for (const Case& c : cases)
        for (bool inPlace : {false, true}) {
            // The output starts as a copy of the input, which the in-place calls need and the
            // others overwrite.
            const zt::Vector<Zel16s> taps(c.taps), y(c.x, 1);
            const zt::Vector<Zel32s> delay(c.before, inPlace);
            for (size_t i = 0; i < c.x.size(); ++i)
                EXPECT_EQ(inPlace ? c.form.oneInPlace(&y[i], taps, c.count(), delay)
                                  : c.form.one(c.x[i], &y[i], taps, c.count(), delay),
                          zelOk);
            EXPECT_EQ(y.values(), c.y) << c.what;
            EXPECT_EQ(delay.values(), c.after) << c.what;
        }
}

TEST(IirDirect, BlocksWriteTheDelayLineBack)
{
    // Blocks feed back the unrounded output and round the delay line at the end. For 5 / 2 the
    // output is 2, but 2.5 and -2.5 go back as 3 and -3. Sections cut 2.75 to 2 instead. Values
    // beyond 32 bits saturate here, where single samples wrap.
    const Case cases[] = {
        {"halves away", arbitrary, {1, 0, 0, 1, -1, 1}, {0, 0}, {5}, {2}, {3, -3}},
        {"toward zero", sections, {1, 0, 0, 2, -1, 1}, {0, 0}, {11}, {3}, {2, -2}},
        {"saturated", arbitrary, {0, 0, 0, 0, -4, 4}, {1 << 30, 0}, {0}, {32767}, {INT_MAX, INT_MIN}},
        {"saturated, b0 = 0", sections, {0, 0, 0, 0, -4, 4}, {1 << 30, 0}, {0}, {32767}, {INT_MAX, INT_MIN}},
        {"huge scale word", sections, {1, 2, 3, 32767, 0, 0}, {0, 7}, {100}, {0}, {207, 300}}};
    for (const Case& c : cases) {
        const zt::Vector<Zel16s> y(c.x);
        const zt::Vector<Zel32s> delay(c.before, 1);
        EXPECT_EQ(c.form.blockInPlace(y, 1, c.taps.data(), c.count(), delay), zelOk);
        EXPECT_EQ(y.values(), c.y) << c.what;
        EXPECT_EQ(delay.values(), c.after) << c.what;
    }

    // An unstable filter ends in values that are no numbers.
    for (const Form* form : {&arbitrary, &sections}) {
        // The poles have a magnitude of about 55, so 200 samples grow past the range of a double.
        const Shorts taps = {1, 0, 0, 0, -100, 3000};
        Shorts x(200, 1);
        Ints delay(2);
        EXPECT_EQ(form->blockInPlace(x.data(), 200, taps.data(), 2 / form->valuesEach, delay.data()), zelOk);
        EXPECT_EQ(x.back(), -32768);
        // The two forms store such a value differently, and both results are pinned here.
        EXPECT_EQ(delay, Ints(2, form == &arbitrary ? 0 : INT_MIN));
    }
}

TEST(IirDirect, BlocksAndSingleSamplesTakeTurns)
{
    const Case cases[] = {
        {"arbitrary", arbitrary, {300, -200, 100, 50, 10, -300, 200, -100}, {9000, -7000, 500}, {}, {}, {}},
        {"sections",
         sections,
         {200, 50, -30, 9, -150, 60, 3000, -900, 700, 12, 800, 500},
         {9000, -700, 50000, 8000},
         {},
         {},
         {}}};
    for (const Case& c : cases) {
        const zt::Vector<Zel16s> taps(c.taps, 1);
        // One delay line passes through blocks and single calls in turn, the other through single
        // calls alone.
        Ints mixed = c.before, single = c.before;
        for (int len : {3, 50, 1, 1100, 13}) {
            const zt::Vector<Zel16s> x(zt::random<Zel16s>(size_t(len), unsigned(len))), y(size_t(len), 1);
            if (len == 1)
                EXPECT_EQ(c.form.one(x.at(0), y, taps, c.count(), mixed.data()), zelOk);
            else
                EXPECT_EQ(c.form.block(x, y, len, taps, c.count(), mixed.data()), zelOk);
            for (size_t i = 0; i < x.size(); ++i) {
                Zel16s expected;
                c.form.one(x.at(i), &expected, taps, c.count(), single.data());
                // Single samples round what they feed back and blocks don't, so the outputs may
                // drift apart a little.
                ASSERT_NEAR(y.at(i), expected, 2) << c.what << ", len " << len << " at " << i;
            }
        }
    }
    EXPECT_EQ(zt::heap::held(), 0);
}

TEST(IirDirect, OrderOfChecks)
{
    Zel16s x = 5;
    // The scale word of order 1 is good, that of order 2 and of the first section is not.
    const Zel16s taps[] = {1, 1, 0, -1, 0, 0}, secondIsBad[] = {1, 2, 3, 0, 0, 0, 1, 0, 0, -1, 0, 0};
    Ints delay(4);
    Zel32s* d = delay.data();
    for (const Form& f : {arbitrary, sections}) {
        // A count of 0 is reported even when the pointers are null.
        EXPECT_EQ(f.block(nullptr, nullptr, 0, nullptr, 0, nullptr), zelErrIirOrder);
        EXPECT_EQ(f.blockInPlace(nullptr, 0, nullptr, 0, nullptr), zelErrIirOrder);
        EXPECT_EQ(f.one(x, nullptr, nullptr, 0, nullptr), zelErrIirOrder);
        // Null pointers win over a length of 0 and a bad scale word. The in-place call for one
        // sample even reports them before a count of 0.
        for (ZelStatus status :
             {f.block(nullptr, &x, 0, taps, 2, d), f.block(&x, nullptr, 0, taps, 2, d),
              f.block(&x, &x, 0, nullptr, 2, d), f.block(&x, &x, 0, taps, 2, nullptr), f.one(x, nullptr, taps, 2, d),
              f.one(x, &x, nullptr, 2, d), f.one(x, &x, taps, 2, nullptr), f.oneInPlace(nullptr, taps, 0, d)})
            EXPECT_EQ(status, zelErrNullPtr);
        EXPECT_EQ(f.block(&x, &x, 0, taps, 1, d), zelErrSize);
        EXPECT_EQ(f.one(x, &x, taps, 2, d), zelErrTapsFactor);
        zt::heap::failAt(1);
        // For sections the scale word is bad here as well, so the allocation must come before that
        // check.
        EXPECT_EQ(f.block(&x, &x, 1, taps, 1, d), zelErrMemAlloc);
    }
    // The arbitrary form looks at the scale word before the length, unlike sections above.
    EXPECT_EQ(arbitrary.block(&x, &x, 0, taps, 2, d), zelErrTapsFactor);
    EXPECT_EQ(sections.block(&x, &x, 1, secondIsBad, 2, d), zelErrTapsFactor);
    EXPECT_EQ(sections.block(&x, &x, 1, taps, 22845571, d), zelErrMemAlloc); // a size that 32 bits make small
    EXPECT_EQ(delay, Ints(4));
    EXPECT_EQ(sections.oneInPlace(&x, secondIsBad, 2, d), zelErrTapsFactor);
    // The first section has already run when the bad scale word of the second is found: 2 * 5 and
    // 3 * 5 are in its delay values, while x keeps its input.
    EXPECT_EQ(delay, (Ints{10, 15, 0, 0}));
    EXPECT_EQ(x, 5);
    EXPECT_EQ(zt::heap::held(), 0);
}

} // namespace
