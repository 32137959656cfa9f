// Thresholds against their rules, with special elements in every lane.
#include "tests/support/zt.h"

#include <algorithm>
#include <cfenv>
#include <cmath>
#include <complex>
#include <limits>

#include <xmmintrin.h>

using namespace zt;

template <class T>
using Limits = std::numeric_limits<T>;

// The order counts: checkInverse looks at element 1 of a result and relies on it belonging to the
// number 1. Floating types also get -0.0, denormal_min, both infinities and a NaN of either sign.
template <class T>
static std::vector<T> specials()
{
    std::vector<T> v = {0, 1, -1, 2, -2, 3, 4, -5, 100, Limits<T>::max(), Limits<T>::lowest()};
    if constexpr (std::is_floating_point<T>::value)
        v.insert(v.end(), {T(-0.0), T(0.3), T(1e-20), T(-1e19), Limits<T>::denorm_min(), -Limits<T>::min(), T(INFINITY),
                           -T(INFINITY), T(NAN), -T(NAN)});
    return v;
}
// The test is "not less than 0", so -0.0 and both NaNs stay in as levels; with x >= 0 the NaNs
// would drop out.
template <class T>
static std::vector<T> levels()
{
    std::vector<T> v;
    for (T x : specials<T>())
        if (!(x < 0)) v.push_back(x);
    return v;
}
template <class C>
static std::vector<C> pairs()
{
    using T = decltype(C::re);
    std::vector<C> v;
    for (T re : specials<T>())
        for (T im : specials<T>()) v.push_back({re, im});
    for (C z : random<C>(100)) v.push_back(z);
    return v;
}

template <class T, class... A>
struct Forms {
    ZelStatus (*function)(const T*, T*, int, A...);
    ZelStatus (*inPlace)(T*, int, A...);
};
template <class T, class... A>
Forms(ZelStatus (*)(const T*, T*, int, A...), ZelStatus (*)(T*, int, A...)) -> Forms<T, A...>;

// The results for x, which must be the same in place and at another address.
template <class T, class... A, class... B>
static std::vector<T> run(Forms<T, A...> forms, const std::vector<T>& x, ZelStatus status, B... args)
{
    const Vector<T> src(x), dst(x.size(), 3), both(x, 5);
    EXPECT_EQ(forms.function(src, dst, int(x.size()), args...), status);
    EXPECT_EQ(forms.inPlace(both, int(x.size()), args...), status);
    // A negative status is an error, and then the in-place call must have left x as it was. With
    // zelOk or a warning, both calls must give the same elements.
    for (size_t i = 0; i < x.size(); ++i) EXPECT_TRUE(same(status < 0 ? x[i] : dst.at(i), both.at(i))) << i;
    return dst.values();
}

// Runs the forms four times and compares each element with the rule. Each round turns x left by 3,
// and the next round has one element more, so the lengths cover all remainders of 4. Element 12 of
// 21 stands at 9, 6, 3 and then 0, which are four different lanes of 4.
template <class T, class... A, class Rule, class... B>
static void expectRule(Forms<T, A...> forms, std::vector<T> x, Rule rule, B... args)
{
    for (int shift = 0; shift < 4; ++shift, x.push_back(x[0])) {
        // The remainder keeps the new first element inside short inputs: checkComplexInverse
        // passes a single element, and for that begin() + 3 would lie beyond the end.
        std::rotate(x.begin(), x.begin() + 3 % x.size(), x.end());
        const std::vector<T> y = run(forms, x, zelOk, args...);
        for (size_t i = 0; i < x.size(); ++i) ASSERT_TRUE(same(y[i], T(rule(x[i])))) << "element " << i;
    }
}

// ---- real ----

template <class T>
using Plain = Forms<T, T>;

template <class T>
static void checkBounds(Plain<T> lt, Plain<T> gt, Plain<T> ltAbs, Plain<T> gtAbs, Forms<T, T, T, T, T> band)
{
    const std::vector<T> x = specials<T>();
    for (T level : x) {
        SCOPED_TRACE(level);
        // An element that isn't greater gives way to the level. So a NaN element becomes the
        // level, -0.0 against 0 becomes 0, and a NaN level replaces all elements.
        expectRule(
            lt, x, [=](T e) { return e > level ? e : level; }, level);
        expectRule(
            gt, x, [=](T e) { return e < level ? e : level; }, level);
        // The arguments are the lower level, its value 7, the upper level 3 and its value -9. A
        // lower level above 3 is an error, but 3 itself and NaN are accepted. A NaN element fails
        // both comparisons of the rule and ends as 7.
        if (level > 3)
            run(band, x, zelErrLevelOrder, level, T(7), T(3), T(-9));
        else
            expectRule(
                band, x, [=](T e) { return e > 3        ? T(-9)
                                           : e >= level ? e
                                                        : T(7); }, level, T(7), T(3), T(-9));
    }
    for (T level : levels<T>()) {
        SCOPED_TRACE(level);
        const auto size = [](T e) { return std::fabs(double(e)); };
        // The sign comes from the sign bit, not from e < 0: against level 3, -2 becomes -3 and so
        // does -0.0. The level's size is negated because the level may itself be -0.0 or a NaN
        // with its sign set.
        expectRule(
            ltAbs, x, [=](T e) { return size(e) > level           ? e
                                        : std::signbit(double(e)) ? T(-size(level))
                                                                  : level; },
            level);
        expectRule(
            gtAbs, x,
            [=](T e) {
                // Level 0 gives 0 for all elements, NaN included. Otherwise -5 against 3 becomes
                // -3, while a NaN element fails both comparisons and becomes the positive level.
                return level == 0 ? T(0) : size(e) <= level ? e : e < 0 && level > 0 ? T(-level) : level;
            },
            level);
    }
    T e = 1;
    EXPECT_EQ(ltAbs.inPlace(&e, 1, -1), zelErrNegLevel);
    // This call and the next are wrong in several ways at once, which fixes the order of the
    // checks: null pointer first, then the size, then the levels.
    EXPECT_EQ(gtAbs.inPlace(&e, 0, -1), zelErrSize);
    EXPECT_EQ(band.function(&e, nullptr, 0, 1, 0, 0, 0), zelErrNullPtr);
}

#define BOTH(name)                                                                                                     \
    {                                                                                                                  \
        zelsThreshold_##name, zelsThreshold_##name##_I                                                                 \
    }

TEST(Threshold, RealBounds)
{
    checkBounds<Zel16s>(BOTH(LT_16s), BOTH(GT_16s), BOTH(LTAbs_16s), BOTH(GTAbs_16s), BOTH(LTValGTVal_16s));
    checkBounds<Zel32s>(BOTH(LT_32s), BOTH(GT_32s), BOTH(LTAbs_32s), BOTH(GTAbs_32s), BOTH(LTValGTVal_32s));
    checkBounds<Zel32f>(BOTH(LT_32f), BOTH(GT_32f), BOTH(LTAbs_32f), BOTH(GTAbs_32f), BOTH(LTValGTVal_32f));
    checkBounds<Zel64f>(BOTH(LT_64f), BOTH(GT_64f), BOTH(LTAbs_64f), BOTH(GTAbs_64f), BOTH(LTValGTVal_64f));
}

template <class T>
static void checkValues(Forms<T, T, T> lt, Forms<T, T, T> gt)
{
    for (T level : specials<T>()) {
        expectRule(
            lt, specials<T>(), [=](T e) { return e >= level ? e : T(77); }, level, T(77));
        expectRule(
            gt, specials<T>(), [=](T e) { return e > level ? T(77) : e; }, level, T(77));
    }
}

TEST(Threshold, RealValues)
{
    checkValues<Zel16s>(BOTH(LTVal_16s), BOTH(GTVal_16s));
    checkValues<Zel32f>(BOTH(LTVal_32f), BOTH(GTVal_32f));
    checkValues<Zel64f>(BOTH(LTVal_64f), BOTH(GTVal_64f));
}

template <class T, class L>
static void checkOperator(Forms<T, L, int> either, Forms<T, L> lt, Forms<T, L> gt, L level)
{
    const std::vector<T> x = random<T>(21);
    for (int op : {zelCmpOpLess, zelCmpOpGreater}) {
        // Choosing by op itself relies on zelCmpOpLess being 0 and zelCmpOpGreater being something
        // else.
        const std::vector<T> y = run(either, x, zelOk, level, op), wanted = run(op ? gt : lt, x, zelOk, level);
        EXPECT_EQ(std::memcmp(y.data(), wanted.data(), x.size() * sizeof(T)), 0);
    }
    T e = {};
    // Operator 1 is refused before the negative level is looked at, but after the size. With a
    // valid operator, -1 is a proper level for real elements and an error for complex ones, which
    // are recognized here by being larger than their level.
    EXPECT_EQ(either.inPlace(&e, 1, -1, 1), zelErrBadArg);
    EXPECT_EQ(either.inPlace(&e, 0, -1, 1), zelErrSize);
    EXPECT_EQ(either.inPlace(&e, 1, -1, zelCmpOpLess), sizeof(T) == sizeof(L) ? zelOk : zelErrNegLevel);
}

TEST(Threshold, OperatorChoosesTheForm)
{
    checkOperator<Zel16s, Zel16s>(BOTH(16s), BOTH(LT_16s), BOTH(GT_16s), 9000);
    checkOperator<Zel32f, Zel32f>(BOTH(32f), BOTH(LT_32f), BOTH(GT_32f), 0.25);
    checkOperator<Zel64f, Zel64f>(BOTH(64f), BOTH(LT_64f), BOTH(GT_64f), 0.25);
    checkOperator<Zel16sc, Zel16s>(BOTH(16sc), BOTH(LT_16sc), BOTH(GT_16sc), 20000);
    checkOperator<Zel32fc, Zel32f>(BOTH(32fc), BOTH(LT_32fc), BOTH(GT_32fc), 0.75);
    checkOperator<Zel64fc, Zel64f>(BOTH(64fc), BOTH(LT_64fc), BOTH(GT_64fc), 0.75);
}

// ---- complex ----

// W is the type of the squares.
template <class C, class W, class T = decltype(C::re)>
static void checkComplexValues(Forms<C, T, C> lt, Forms<C, T, C> gt)
{
    const C value = {77, -78};
    // For 16-bit parts the sum reaches 2 * 32768 * 32768 = 2^31, one more than a signed 32-bit
    // integer holds. In floating point the squares may overflow or vanish, and the functions must
    // decide by the same rounded numbers.
    const auto square = [](C z) { return W(z.re) * z.re + W(z.im) * z.im; };
    for (T level : levels<T>()) {
        // A NaN part makes both comparisons false, so here the element stays and in the rule below
        // it becomes the value. The real forms do the reverse.
        expectRule(
            lt, pairs<C>(), [=](C z) { return square(z) < W(level) * level ? value : z; }, level, value);
        expectRule(
            gt, pairs<C>(), [=](C z) { return square(z) <= W(level) * level ? z : value; }, level, value);
    }
    run(lt, pairs<C>(), zelErrNegLevel, T(-1), value);
}

TEST(Threshold, ComplexValues)
{
    checkComplexValues<Zel16sc, int64_t>(BOTH(LTVal_16sc), BOTH(GTVal_16sc));
    checkComplexValues<Zel32fc, float>(BOTH(LTVal_32fc), BOTH(GTVal_32fc));
    checkComplexValues<Zel64fc, double>(BOTH(LTVal_64fc), BOTH(GTVal_64fc));
}

TEST(Threshold, IntegerMagnitudesEndOnTheRightSideOfTheLevel)
{
    using C = Zel16sc;
    std::vector<C> x = pairs<C>();
    x.insert(x.end(), {{15, 0}, {-17, 0}, {5, 0}, {6, 8}});
    for (int64_t level : {0, 1, 3, 5, 13, 51, 20000, 32767})
        for (bool up : {true, false}) {
            const auto rule = [=](C z) {
                const int64_t m = int64_t(z.re) * z.re + int64_t(z.im) * z.im;
                if (up ? m >= level * level : m <= level * level) return z;
                // Zero has no direction, so it is raised along the real axis. Lowering doesn't get
                // here, as 0 is not above a level.
                if (m == 0) return C{Zel16s(level), 0};
                const auto part = [=](int64_t p) { // in integers, the floor or the ceiling of p * level / sqrt(m)
                    // The estimate in double only gives a start just below the answer; the loop
                    // decides in exact integers. Raising 3 + 4i to 13 makes the real part 39 / 5 =
                    // 7.8: v starts at 6 and stops at 8, since 64 * 25 >= 9 * 169. Rounding away
                    // from 0 when raising and towards 0 when lowering keeps the magnitude on the
                    // right side.
                    int64_t v = std::max<int64_t>(0, int64_t(std::abs(p * level) / std::sqrt(m)) - 1);
                    while (up ? v * v * m < p * p * level * level : (v + 1) * (v + 1) * m <= p * p * level * level) ++v;
                    return Zel16s(p < 0 ? -v : v);
                };
                return C{part(z.re), part(z.im)};
            };
            expectRule(up ? Forms<C, Zel16s> BOTH(LT_16sc) : Forms<C, Zel16s> BOTH(GT_16sc), x, rule, Zel16s(level));
        }
}

using Exact = std::complex<long double>;

// Each part within a few roundings, or beyond the range like the exact number.
template <class C, class T = decltype(C::re)>
static bool near(C found, Exact wanted)
{
    const auto part = [](T y, long double w) {
        // The equality lets an overflow match, as a number beyond the range converts to infinity.
        // The two denormal steps are needed near 0, where a single rounding can exceed the
        // relative bound.
        return y == T(w) || std::fabs(y - w) <= 4 * Limits<T>::epsilon() * std::fabs(w) + 2 * Limits<T>::denorm_min();
    };
    return part(found.re, wanted.real()) && part(found.im, wanted.imag());
}

template <class C, class T = decltype(C::re)>
static void checkMagnitudes(Forms<C, T> lt, Forms<C, T> gt)
{
    const std::vector<C> x = pairs<C>();
    for (T level : {T(0.5), T(5), T(1e-15), T(1e18), Limits<T>::min(), Limits<T>::max() / 2}) {
        const std::vector<C> raised = run(lt, x, zelOk, level), lowered = run(gt, x, zelOk, level);
        for (size_t i = 0; i < x.size(); ++i) {
            const Exact z(x[i].re, x[i].im);
            SCOPED_TRACE(testing::Message() << z << " against " << level);
            if (std::isunordered(x[i].re, x[i].im)) {
                ASSERT_TRUE(same(lowered[i], x[i]) && std::isnan(raised[i].re) && std::isnan(raised[i].im));
            } else if (std::isinf(std::abs(z))) {
                ASSERT_TRUE(same(raised[i], x[i]));
                // For an infinite element only the magnitude is fixed, not the direction. Dividing
                // by the level first keeps hypot in range for the largest levels.
                ASSERT_NEAR(std::hypot(lowered[i].re / level, lowered[i].im / level), 1, 1e-6);
            } else if (std::abs(z) < level) {
                ASSERT_TRUE(same(lowered[i], x[i]));
                // When the squares underflow to 0, the real part becomes the level and the
                // imaginary part stays. Otherwise both parts grow by the same factor: 3 + 4i
                // raised to 1e18 is 6e17 + 8e17i.
                const bool vanishes = x[i].re * x[i].re + x[i].im * x[i].im == 0;
                ASSERT_TRUE(vanishes ? same(raised[i], C{level, x[i].im}) : near(raised[i], z * (level / std::abs(z))));
            } else {
                ASSERT_TRUE(same(raised[i], x[i]) && near(lowered[i], z * (level / std::abs(z))));
            }
        }
    }
    expectRule(
        lt, x, [](C z) { return z; }, T(-0.0));
    // Lowering to 0 clears all elements, NaN included, whereas a level of NaN or infinity leaves
    // them alone. Raising to NaN makes the real parts NaN.
    expectRule(
        gt, x, [](C) { return C{}; }, T(0));
    expectRule(
        gt, x, [](C z) { return z; }, T(NAN));
    expectRule(
        gt, x, [](C z) { return z; }, T(INFINITY));
    for (C z : run(lt, x, zelOk, T(NAN))) ASSERT_TRUE(std::isnan(z.re));
}

TEST(Threshold, FloatMagnitudesOverTheWholeRange)
{
    checkMagnitudes<Zel32fc>(BOTH(LT_32fc), BOTH(GT_32fc));
    checkMagnitudes<Zel64fc>(BOTH(LT_64fc), BOTH(GT_64fc));

    using C = Zel64fc;
    // This goes through same instead of near, so the order of the roundings counts: one root of
    // the quotient of squares, then one product for each part.
    expectRule(
        Forms<C, double> BOTH(LT_64fc), random<C>(50),
        [](C z) {
            const double m = z.re * z.re + z.im * z.im, factor = std::sqrt(0.7 * 0.7 / m);
            return m < 0.7 * 0.7 ? C{z.re * factor, z.im * factor} : z;
        },
        0.7);
}

// ---- inverse ----

template <class T>
static void checkInverse(Plain<T> inverse)
{
    const std::vector<T> x = specials<T>();
    for (T level : levels<T>())
        if (level > 0)
            expectRule(
                inverse, x, [=](T e) { return 1 / (std::fabs(e) > level ? e : std::copysign(level, e)); }, level);
    // The flags must be read before the quotients 1 / x[i] are formed below, because those divide
    // by zero themselves.
    std::feclearexcept(FE_ALL_EXCEPT);
    const std::vector<T> y = run(inverse, x, zelWarnInvZero, T(-0.0));
    EXPECT_EQ(std::fetestexcept(FE_ALL_EXCEPT), 0);
    for (size_t i = 0; i < x.size(); ++i) EXPECT_TRUE(same(y[i], 1 / x[i])) << x[i];
    expectRule(
        inverse, random<T>(9), [](T e) { return 1 / e; }, T(0));
    run(inverse, x, zelErrNegLevel, T(-1));
    // With a NaN level the types part: floats give zelOk and NaN for the element 1, doubles give
    // the warning and a number.
    EXPECT_EQ(std::isnan(run(inverse, x, sizeof(T) == 4 ? zelOk : zelWarnInvZero, T(NAN))[1]), sizeof(T) == 4);
}

template <class C, class T = decltype(C::re)>
static void checkComplexInverse(Forms<C, T> inverse)
{
    const std::vector<C> x = pairs<C>();
    for (T level : {T(0), T(0.5), T(1e-10), T(1e18), Limits<T>::min(), Limits<T>::max(), T(INFINITY)}) {
        const std::vector<C> y = run(inverse, x, level == 0 ? zelWarnInvZero : zelOk, level);
        for (size_t i = 0; i < x.size(); ++i) {
            const Exact z(x[i].re, x[i].im);
            const long double size = std::abs(z);
            SCOPED_TRACE(testing::Message() << z << " against " << level);
            if (std::isunordered(x[i].re, x[i].im))
                ASSERT_TRUE(std::isnan(y[i].re) && std::isnan(y[i].im));
            else if (size == 0 || (size < 1e-320 && level != 0))
                ASSERT_TRUE(same(y[i], C{sizeof(T) == 4 ? std::copysign(1 / level, x[i].re) : 1 / level, 0}));
            else
                ASSERT_TRUE(
                    near(y[i], std::isinf(size) ? 0 : std::conj(z) / size / std::max<long double>(size, level)));
        }
    }
    expectRule(
        inverse, {{2, 0}},
        [](C) {
            return C{0.5, T(sizeof(T) == 4 ? 0.0 : -0.0)};
        },
        T(2));
    expectRule(
        inverse, {{2, 0}},
        [](C) {
            return C{0.5, 0};
        },
        T(0));
    const std::vector<C> y = run(inverse, {{2, 0}, {0, 0}}, zelOk, T(NAN));
    EXPECT_EQ(std::isnan(y[0].re) && std::isnan(y[0].im) && std::isnan(y[1].im), sizeof(T) == 4);
    EXPECT_TRUE(std::isnan(y[1].re));
}

TEST(Threshold, Inverse)
{
    checkInverse<Zel32f>(BOTH(LTInv_32f));
    checkInverse<Zel64f>(BOTH(LTInv_64f));
    checkComplexInverse<Zel32fc>(BOTH(LTInv_32fc));
    checkComplexInverse<Zel64fc>(BOTH(LTInv_64fc));
}

// ---- the caller's floating-point settings ----

// Calls with `settings` in the SSE control register, and gives what is in it afterwards.
template <class Call>
static unsigned withSettings(unsigned settings, Call call)
{
    const unsigned before = _mm_getcsr();
    _mm_setcsr(settings);
    call();
    const unsigned after = _mm_getcsr();
    _mm_setcsr(before);
    return after;
}

// Rounded down, an overflow looks like a number and 0 - 0 is -0; rounded up, nothing underflows to 0.
template <class C, class T = decltype(C::re)>
static void checkRounding(Forms<C, T> lt, Forms<C, T> gt, Forms<C, T> inverse, Plain<T> gtAbs)
{
    const T huge = Limits<T>::max() / 8;
    for (unsigned direction : {_MM_ROUND_DOWN, _MM_ROUND_UP, _MM_ROUND_TOWARD_ZERO}) {
        // 3 - 4i has magnitude 5, so raising it to huge gives 0.6 and -0.8 times huge, and
        // lowering 5 * huge to 5 gives 3 - 4i again. The squares of huge overflow on the way.
        std::vector<C> raised(5, {3, -4}), lowered(5, {3 * huge, -4 * huge}), inverted(5, {T(INFINITY), 1});
        T clamped = 1;
        // The settings replace the whole register, so the exceptions have to be masked here;
        // otherwise an overflow would trap.
        withSettings(_MM_MASK_MASK | direction, [&] {
            lt.inPlace(raised.data(), 5, huge);
            gt.inPlace(lowered.data(), 5, 5);
            inverse.inPlace(inverted.data(), 5, 1);
            gtAbs.inPlace(&clamped, 1, 0);
        });
        SCOPED_TRACE(direction);
        for (int i = 0; i < 5; ++i) {
            EXPECT_TRUE(near(raised[i], Exact(0.6L * huge, -0.8L * huge)));
            EXPECT_TRUE(near(lowered[i], Exact(3, -4)));
            EXPECT_TRUE(inverted[i].re == 0 && inverted[i].im == 0);
        }
        EXPECT_TRUE(same(clamped, T(0)));
    }
}

TEST(Threshold, DirectionOfRoundingChangesOnlyTheLastBits)
{
    checkRounding<Zel32fc>(BOTH(LT_32fc), BOTH(GT_32fc), BOTH(LTInv_32fc), BOTH(GTAbs_32f));
    checkRounding<Zel64fc>(BOTH(LT_64fc), BOTH(GT_64fc), BOTH(LTInv_64fc), BOTH(GTAbs_64f));
}

template <class E, class T>
static void checkQuiet(Forms<E, T> inverse, const std::vector<E>& x)
{
    std::vector<E> y(x.size());
    // Settings of 0 unmask all exceptions and clear all flags. Getting 0 back means that nothing
    // trapped, no flag was left, not even for an inexact result, and the masks are as they were.
    for (T level : levels<T>())
        EXPECT_EQ(withSettings(0, [&] { inverse.function(x.data(), y.data(), int(x.size()), level); }), 0u) << level;
}

TEST(Threshold, InverseNeitherTrapsNorLeavesFlags)
{
    checkQuiet<Zel32f, Zel32f>(BOTH(LTInv_32f), specials<Zel32f>());
    checkQuiet<Zel64f, Zel64f>(BOTH(LTInv_64f), specials<Zel64f>());
    checkQuiet<Zel32fc, Zel32f>(BOTH(LTInv_32fc), pairs<Zel32fc>());
    checkQuiet<Zel64fc, Zel64f>(BOTH(LTInv_64fc), pairs<Zel64fc>());
}
