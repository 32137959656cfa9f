// Dot products, to the bit, against scalar models of their layouts.
#include "tests/support/stats.h"

using namespace zt;
using namespace zt::stats;

namespace {

// A pair of sources, with their addresses modulo 16.
template <class X, class Y>
struct Sources {
    const std::vector<X>& x;
    const std::vector<Y>& y;
    size_t n, xAt, yAt;

    // The products of part i of the x with part j of the y, summed as planned.
    template <class F>
    std::array<F, 16> sums(const Plan& plan, int i, int j) const
    {
        // Both factors are converted to F before they are multiplied, so F decides where rounding
        // happens. With float sources and F = double each product is exact, as 24 + 24 bits fit
        // into 53, and just the additions round.
        return plan.sums([&](size_t k) { return partsOf<F>(x[k])[i] * partsOf<F>(y[k])[j]; });
    }
    // For a real x: each part of the result is fold(partial sums).
    template <class R, class Fold>
    R folded(const Plan& plan, Fold fold) const
    {
        return fromParts<R>(fold(sums<PartOf<R>>(plan, 0, 0)), fold(sums<PartOf<R>>(plan, 0, 1)));
    }
};

template <class X, class Y, class Test>
void forAllSources(size_t longest, Test test)
{
    for (size_t n : lengths(longest, {97, 131})) {
        const auto x = rough<X>(n, 1);
        const auto y = rough<Y>(n, 1000);
        for (size_t xAt : {0, 2, 4, 8, 9, 12})
            for (size_t yAt : {0, 3, 4, 8, 12}) {
                test(Sources<X, Y>{x, y, n, xAt, yAt}, Placed<X>(x, xAt), Placed<Y>(y, yAt));
                // HasFailure looks at the whole current test, so a failure in an earlier call also
                // ends this loop after its first case.
                if (testing::Test::HasFailure()) FAIL() << n << " elements at " << xAt << " and " << yAt;
            }
    }
}

template <class X, class Y, class R, class Model>
void expectLayout(ZelStatus (*f)(const X*, const Y*, int, R*), Model model, size_t longest = 30)
{
    expectChecks(f);
    forAllSources<X, Y>(longest, [&](const Sources<X, Y>& s, const Placed<X>& x, const Placed<Y>& y) {
        EXPECT_TRUE(sameBits<R>(resultOf(f, x, y), model(s)));
    });
}

const auto twoSums = [](auto p) { return p[0] + p[1]; };
// Floating-point addition is not associative, so these folds are not interchangeable. With the
// floats {1e8, 1, -1e8, 1} crosswise gives 0 + 2 = 2, while sideBySide loses both ones to rounding
// and gives 0.
const auto crosswise = [](auto p) { return (p[0] + p[2]) + (p[1] + p[3]); };
const auto sideBySide = [](auto p) { return (p[0] + p[1]) + (p[2] + p[3]); };

template <class T>
Zel64fc fourSums(const Sources<T, T>& s)
{
    // Each of the four kinds of product has its own running sum; they are combined after the last
    // element. i picks the part of x and j that of y, so sum(0, 1) adds re(x) * im(y).
    const auto sum = [&](int i, int j) { return s.template sums<double>(Plan(s.n).repeat("0"), i, j)[0]; };
    return {sum(0, 0) - sum(1, 1), sum(0, 1) + sum(1, 0)};
}

TEST(DotProd, RealSingles)
{
    const auto model = [](const Sources<float, float>& s) {
        Plan plan(s.n);
        if (s.n >= 32 && (s.xAt % 4 || s.yAt % 4))
            plan.repeat("01");
        else if (s.xAt && s.yAt)
            plan.align(s.yAt, 4);
        if (s.n >= 32 && s.xAt != s.yAt) plan.once("0123").repeat("0123456789ab", 16);
        // The blocks of 16 leave at most 15 = 8 + 4 + 2 + 1 products. A rest of 13 takes the
        // patterns of 8, 4 and 1.
        plan.repeat("0123456789abcdef").once("01234567").once("0123").once("01").once("0");
        return s.folded<float>(plan, [](auto p) {
            for (int l = 0; l < 4; ++l) p[l] = (p[l] + p[4 + l]) + (p[8 + l] + p[12 + l]);
            return crosswise(p);
        });
    };
    expectLayout(zelsDotProd_32f, model, 80);
}

TEST(DotProd, RealByComplexSingles)
{
    expectLayout(zelsDotProd_32f32fc, [](const Sources<float, Zel32fc>& s) {
        Plan plan(s.n);
        if (s.yAt == 8) plan.once("0");
        // The length of the block decides how many products fall to sum 0 at the end. With yAt = 0
        // and 11 elements all of them do, as no block of twelve fits; blocks of six would leave 5.
        plan.repeat(s.yAt == 0 || (s.yAt == 8 && s.xAt % 4 == 0) ? "012301230123" : "012301").repeat("0");
        return s.folded<Zel32fc>(plan, crosswise);
    });
}

TEST(DotProd, ComplexSingles)
{
    expectLayout(zelsDotProd_32fc, [](const Sources<Zel32fc, Zel32fc>& s) {
        const bool head = s.xAt && s.yAt && (s.xAt == 8 || s.yAt == 8);
        const auto p =
            Plan(s.n).once(head ? "0" : "").repeat("01").once("0").run<std::array<float, 4>>([&](auto p, size_t i) {
                const auto [a, b] = s.x[i];
                const auto [c, d] = s.y[i];
                // Swapping the cross products of all elements would change nothing, since slots 1
                // and 2 are added to each other in the end. It matters for partial sum 0, which
                // took the head element unswapped: its slot 1 holds a * d of element 0 but b * c
                // of the later ones, and so rounds differently.
                const bool crossed = head && i > 0 && s.xAt != 8;
                p[0] += a * c, p[crossed ? 2 : 1] += a * d, p[crossed ? 1 : 2] += b * c, p[3] += b * d;
                return p;
            });
        return Zel32fc{(p[0][0] - p[0][3]) + (p[1][0] - p[1][3]), (p[0][1] + p[0][2]) + (p[1][1] + p[1][2])};
    });
}

TEST(DotProd, RealInDoublePrecision)
{
    expectLayout(zelsDotProd_32f64f, [](const Sources<float, float>& s) {
        if (zt::variant() == 0) return s.folded<double>(Plan(s.n).repeat("012301").repeat("2"), crosswise);
        return s.folded<double>(Plan(s.n).repeat("0120").once("01").once("0"), sideBySide);
    });
    expectLayout(zelsDotProd_64f, [](const Sources<double, double>& s) {
        Plan plan(s.n);
        if (zt::variant() == 1) return s.folded<double>(plan.repeat("0123").once("01").once("0"), sideBySide);
        // The address to align is that of y, unless x lies on a multiple of 8 and y does not. For
        // xAt = 8 and yAt = 4 it is 8; for 4 and 12 it is 12.
        plan.align(s.yAt % 8 && s.xAt % 8 == 0 ? s.xAt : s.yAt, 8);
        // With equal addresses these two patterns leave at most one product, so the blocks of six
        // below find nothing to do and sum 0 takes the last one.
        if (s.xAt == s.yAt) plan.repeat("01234567").repeat("01");
        plan.repeat("012345").repeat("0");
        return s.folded<double>(
            plan, [](auto p) { return ((p[0] + p[2]) + (p[4] + p[6])) + ((p[1] + p[3]) + (p[5] + p[7])); });
    });
}

TEST(DotProd, RealByComplexInDoublePrecision)
{
    expectLayout(zelsDotProd_32f32fc64fc, [](const Sources<float, Zel32fc>& s) {
        if (zt::variant() == 1) return s.folded<Zel64fc>(Plan(s.n).repeat("0"), twoSums);
        return s.folded<Zel64fc>(Plan(s.n).once(s.xAt & 4 ? "0" : "").repeat("0101").repeat("1"), twoSums);
    });
    expectLayout(zelsDotProd_64f64fc, [](const Sources<double, Zel64fc>& s) {
        const char* block = zt::variant() == 1 ? "01" : s.yAt == 0 ? "0123" : "232";
        return s.folded<Zel64fc>(Plan(s.n).repeat(block).repeat("0"), sideBySide);
    });
}

TEST(DotProd, ComplexInDoublePrecision)
{
    expectLayout(zelsDotProd_32fc64fc, [](const Sources<Zel32fc, Zel32fc>& s) {
        if (zt::variant() == 0) return fourSums(s);
        Zel64fc p{};
        for (size_t i = 0; i < s.n; ++i) {
            const double a = s.x[i].re, b = s.x[i].im, c = s.y[i].re, d = s.y[i].im;
            // The products enter the running sum one after the other, not as a finished a * c - b
            // * d, and b * c comes before a * d. The model of zelsDotProd_64fc below takes a * d
            // first; exchanging the two can change the last bits.
            p = {(p.re + a * c) - b * d, (p.im + b * c) + a * d};
        }
        return p;
    });
    expectLayout(zelsDotProd_64fc, [](const Sources<Zel64fc, Zel64fc>& s) {
        if (zt::variant() == 0) return fourSums(s);
        Zel64fc p[2] = {};
        for (size_t i = 0; i < s.n; ++i) {
            const double a = s.x[i].re, b = s.x[i].im, c = s.y[i].re, d = s.y[i].im;
            p[i % 2] = {(p[i % 2].re + a * c) - b * d, (p[i % 2].im + a * d) + b * c};
        }
        return Zel64fc{p[0].re + p[1].re, p[0].im + p[1].im};
    });
}

// ---- integers ----

template <class X, class Y, class R>
using Scaled = ZelStatus (*)(const X*, const Y*, int, R*, int);

template <class X, class Y, class Wide, class Single, class Middle>
void expectExact(ZelStatus (*wide)(const X*, const Y*, int, Wide*),
                 ZelStatus (*single)(const X*, const Y*, int, Single*), Scaled<X, Y, Middle> middle,
                 Scaled<X, Y, Y> narrow)
{
    expectChecks(wide), expectChecks(single), expectChecks(middle), expectChecks(narrow);
    const auto test = [&](const std::vector<X>& xs, const std::vector<Y>& ys, size_t offset) {
        int64_t re = 0, im = 0;
        for (size_t i = 0; i < xs.size(); ++i) {
            const auto a = partsOf<int64_t>(xs[i]), b = partsOf<int64_t>(ys[i]);
            // This stays exact in 64 bits: an element adds at most 2 * 2^30 to a part, so 70001 of
            // them reach about 1.5e14.
            re += a[0] * b[0] - a[1] * b[1], im += a[0] * b[1] + a[1] * b[0];
        }
        const Placed<X> x(xs, offset);
        // The negation wraps in size_t, which keeps the value modulo 16. Three elements of 2 bytes
        // give -6, that is 10, and 10 + 6 = 16: y ends on a multiple of 16.
        const Placed<Y> y(ys, -ys.size() * sizeof(Y));
        EXPECT_TRUE(sameBits(resultOf(wide, x, y), fromParts<Wide>(re, im))) << xs.size();
        EXPECT_TRUE(sameBits(resultOf(single, x, y), fromParts<Single>(re, im))) << xs.size();
        for (int given : scaleFactors) {
            const int s = std::min(given, 31);
            EXPECT_TRUE(sameBits(resultOf(middle, x, y, given),
                                 fromParts<Middle>(scaledTo<Zel32s>(re, s), scaledTo<Zel32s>(im, s))));
            EXPECT_TRUE(sameBits(resultOf(narrow, x, y, given),
                                 fromParts<Y>(scaledTo<Zel16s>(re, s), scaledTo<Zel16s>(im, s))));
        }
    };
    for (size_t n : lengths(70)) test(rough<X>(n, 1), rough<Y>(n, 1000), n % 2 ? n : -n * sizeof(X));
    for (int small : {-7, -5, -1, 0, 5, 7}) test({fromParts<X>(1, 0)}, {fromParts<Y>(small, 2 * small)}, 0);
    // Twice -32768 * -32768 is 2^31, one more than an int32_t can hold, so a pair of products
    // added in signed 32 bits would turn negative.
    for (int other : {-32768, 32767}) // the ends of what a pair of products can be
        test(std::vector(70001, fromParts<X>(-32768, -32768)), std::vector(70001, fromParts<Y>(other, other)), 0);
}

TEST(DotProd, SumsOf16BitsAreExact)
{
    expectExact(zelsDotProd_16s64s, zelsDotProd_16s32f, zelsDotProd_16s32s_Sfs, zelsDotProd_16s_Sfs);
    expectExact(zelsDotProd_16s16sc64sc, zelsDotProd_16s16sc32fc, zelsDotProd_16s16sc32sc_Sfs, zelsDotProd_16s16sc_Sfs);
    expectExact(zelsDotProd_16sc64sc, zelsDotProd_16sc32fc, zelsDotProd_16sc32sc_Sfs, zelsDotProd_16sc_Sfs);
}

// A result has only 32 bits. So that it shows how the sums were rounded, the second half of the products cancels the
// first: what is left is nothing but rounding errors.
template <class X, class Y, class Model>
void expectDoubleSums(Scaled<X, Y, Y> f, Model model)
{
    expectChecks(f);
    for (size_t n : lengths(40, {1000, 1003})) {
        auto xs = rough<X>(n, 1);
        auto ys = zt::random<Y>(n, 2);
        for (size_t i = 0; i < n / 2; ++i) {
            if (n >= 1000) { // 16-bit factors reach 2^53 only with many large products of one sign
                xs[i] = fromParts<X>(std::numeric_limits<PartOf<X>>::max(), PartOf<X>(1));
                // An int divided by 8 lies within 0x10000000 of zero, so the factor lies between
                // 0x60000000 and 0x7fffffff, positive and without overflow. Times 32767, 500 of
                // them add up to about 3e16, beyond 2^53, which is about 9e15.
                ys[i] = fromParts<Y>(partsOf<int>(ys[i])[0] / 8 + 0x70000000, 3);
            }
            xs[n - 1 - i] = xs[i];
            ys[n - 1 - i] = fromParts<Y>(-partsOf<int64_t>(ys[i])[0], -partsOf<int64_t>(ys[i])[1]);
        }
        // The middle element of an odd length has no partner to cancel it. Without it the exact
        // sum is 0.
        if (n == 1003) xs[n / 2] = {};
        for (size_t xAt : {0, 2, 5, 12}) {
            const auto sum = partsOf<double>(model(Sources<X, Y>{xs, ys, n, xAt, 0}));
            const Placed<X> x(xs, xAt);
            const Placed<Y> y(ys, -n * sizeof(Y));
            for (int s : scaleFactors) {
                // The expected value is computed before the rounding mode changes below. The call
                // has to give this same value in either mode.
                const Y wanted = fromParts<Y>(scaledTo<Zel32s>(sum[0], s), scaledTo<Zel32s>(sum[1], s));
                const RoundingScope ignored(s % 2 ? FE_TOWARDZERO : FE_TONEAREST);
                ASSERT_TRUE(sameBits(resultOf(f, x, y, s), wanted)) << n << " at " << xAt << ", scale factor " << s;
                ASSERT_EQ(_MM_GET_ROUNDING_MODE(), unsigned(s % 2 ? _MM_ROUND_TOWARD_ZERO : _MM_ROUND_NEAREST));
            }
        }
    }
}

TEST(DotProd, SumsWith32BitsAreDoublesRoundedToNearest)
{
    expectDoubleSums(zelsDotProd_16s32s32s_Sfs, [](const Sources<Zel16s, Zel32s>& s) {
        // Blocks of eight name each sum twice, so up to seven leftovers go to sum 0, where blocks
        // of four would leave three.
        return s.folded<double>(Plan(s.n).align(s.xAt, 2).repeat("01230123").repeat("0"), crosswise);
    });
    expectDoubleSums(zelsDotProd_32s_Sfs, [](const Sources<Zel32s, Zel32s>& s) {
        return s.folded<double>(Plan(s.n).repeat("012301", 12).repeat("0"), crosswise);
    });
    expectDoubleSums(zelsDotProd_32s32sc_Sfs, [](const Sources<Zel32s, Zel32sc>& s) {
        return s.folded<Zel64fc>(Plan(s.n).repeat("0101", 8).repeat("0"), twoSums);
    });
    expectDoubleSums(zelsDotProd_32sc_Sfs, fourSums<Zel32sc>);
}

} // namespace
