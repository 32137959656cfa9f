// Roots, exponentials, logarithms and arc tangents.
#include "tests/support/numbers.h"

#include <xmmintrin.h>

#include <cfloat>
#include <cmath>
#include <limits>

using namespace zt;

namespace {

template <class S, class D>
using Unary = ZelStatus (*)(const S*, D*, int);
template <class S, class D>
using Scaled = ZelStatus (*)(const S*, D*, int, int);
template <class T>
using InPlace = ZelStatus (*)(T*, int);
template <class T>
using InPlaceScaled = ZelStatus (*)(T*, int, int);

// One element's result and the status
template <class D>
struct Result {
    D value;
    ZelStatus status;
};
template <class S, class D>
Result<D> one(Unary<S, D> f, S x)
{
    Result<D> r = {};
    r.status = f(&x, &r.value, 1);
    return r;
}
template <class S, class D>
Result<D> one(Scaled<S, D> f, S x, int scaleFactor)
{
    Result<D> r = {};
    r.status = f(&x, &r.value, 1, scaleFactor);
    return r;
}

// Each element of a vector gets the result that it gets alone, at every length and address, and in place.
template <class S, class D, class Function, class Same>
void checkPlaces(Function f, Same inPlace, const std::vector<S>& values)
{
    for (size_t n : {1, 2, 3, 4, 5, 7, 8, 9, 15, 16, 17, 300}) {
        for (size_t gap : {0, 1, 4, 8, 10}) {
            std::vector<S> x(n);
            std::vector<D> wanted(n);
            for (size_t i = 0; i < n; ++i) {
                // Starting at n puts other values first for each length, so that a special value
                // meets both the main part and the remainder of a loop.
                x[i] = values[(i + n) % values.size()];
                f(&x[i], &wanted[i], 1);
            }
            const Vector<S> src(x, gap);
            // The gaps 0, 1, 4, 8 and 10 turn into 0, 3, 12, 8 and 14 for the destination, so
            // source and destination are shifted alike in some rounds and differently in others.
            const Vector<D> dst(n, gap * 3 % 16);
            f(src, dst, int(n));
            for (size_t i = 0; i < n; ++i)
                ASSERT_TRUE(same(dst.at(i), wanted[i])) << i << " of " << n << ", gap " << gap;
            // This comes last because it overwrites the source. It is compiled only for equal
            // types, as the in-place call takes a D where the elements are S.
            if constexpr (std::is_same<S, D>::value) {
                inPlace(src, int(n));
                for (size_t i = 0; i < n; ++i)
                    ASSERT_TRUE(same(src.at(i), wanted[i])) << i << " of " << n << " in place";
            }
        }
    }
}

// A mark for functions without an in-place form. The check functions recognize it by its type,
// int, so it is never called.
const int noInPlace = 0;

template <class S, class D, class I>
void check(Unary<S, D> f, I inPlace, const std::vector<S>& values)
{
    S x = {};
    D y = {};
    EXPECT_EQ(f(nullptr, &y, 0), zelErrNullPtr);
    EXPECT_EQ(f(&x, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(f(&x, &y, 0), zelErrSize);
    if constexpr (std::is_same<S, D>::value && !std::is_same<I, int>::value) {
        EXPECT_EQ(inPlace(nullptr, 0), zelErrNullPtr);
        EXPECT_EQ(inPlace(&y, -1), zelErrSize);
        checkPlaces<S, D>(f, inPlace, values);
    } else {
        // Without an in-place form, f itself is called with the same address twice. The cast lets
        // this compile when the types differ, though checkPlaces then doesn't use it.
        checkPlaces<S, D>(
            f, [=](S* p, int n) { return f(p, reinterpret_cast<D*>(p), n); }, values);
    }
}

template <class S, class D, class I>
void check(Scaled<S, D> f, I inPlace, const std::vector<S>& values)
{
    S x = {};
    D y = {};
    EXPECT_EQ(f(nullptr, &y, 0, 0), zelErrNullPtr);
    EXPECT_EQ(f(&x, nullptr, 0, 0), zelErrNullPtr);
    EXPECT_EQ(f(&x, &y, 0, 0), zelErrSize);
    for (int sf : {0, 1, -3}) {
        // Binding the scale factor gives a function with the three parameters that checkPlaces
        // expects.
        const auto scaled = [=](const S* s, D* d, int n) { return f(s, d, n, sf); };
        if constexpr (std::is_same<S, D>::value && !std::is_same<I, int>::value) {
            EXPECT_EQ(inPlace(nullptr, 0, 0), zelErrNullPtr);
            EXPECT_EQ(inPlace(&y, -1, 0), zelErrSize);
            checkPlaces<S, D>(
                scaled, [=](S* p, int n) { return inPlace(p, n, sf); }, values);
        } else {
            // Passing the mark on compiles only because checkPlaces drops its in-place part when S
            // and D differ. A scaled function with equal types needs a real in-place form here.
            checkPlaces<S, D>(scaled, noInPlace, values);
        }
    }
}

} // namespace

TEST(VMath, ResultsDontDependOnThePlace)
{
    const std::vector<Zel32f> f = {1,      0.5f, -3, 0, 1e30f, float(infinity), 7, 100, -0.0f, float(notANumber),
                                   1e-40f, -200, 88};
    const std::vector<Zel64f> d = {1, 0.5, -3, 0, 1e300, infinity, 7, 1000, -0.0, notANumber, 1e-310, -2000, 709.5};
    // For the cube root, which treats denormals differently at the end of a vector. With 1e-40f in
    // this list, results would depend on the place and the check would fail.
    const std::vector<Zel32f> normal = {1, 0.5f, -3, 0, 1e30f, float(infinity), 7, -0.0f};
    const std::vector<Zel16s> s = {1, 2, 3, -4, 0, 25, 32767, -32768, 9, 20, 7};
    const std::vector<Zel32s> i = {1, 2, 3, -4, 0, 25, INT32_MAX, INT32_MIN, 9, 1 << 20, 7};
    const std::vector<Zel64s> l = {1, 2, 3, -4, 0, 25, INT64_MAX, INT64_MIN, 9, 1 << 20, 7};

    check<Zel32f, Zel32f>(zelsExp_32f, zelsExp_32f_I, f);
    check<Zel64f, Zel64f>(zelsExp_64f, zelsExp_64f_I, d);
    check<Zel32f, Zel64f>(zelsExp_32f64f, noInPlace, f);
    check<Zel16s, Zel16s>(zelsExp_16s_Sfs, zelsExp_16s_ISfs, s);
    check<Zel32s, Zel32s>(zelsExp_32s_Sfs, zelsExp_32s_ISfs, i);
    check<Zel64s, Zel64s>(zelsExp_64s_Sfs, zelsExp_64s_ISfs, l);

    check<Zel32f, Zel32f>(zelsLn_32f, zelsLn_32f_I, f);
    check<Zel64f, Zel64f>(zelsLn_64f, zelsLn_64f_I, d);
    check<Zel64f, Zel32f>(zelsLn_64f32f, noInPlace, d);
    check<Zel16s, Zel16s>(zelsLn_16s_Sfs, zelsLn_16s_ISfs, s);
    check<Zel32s, Zel32s>(zelsLn_32s_Sfs, zelsLn_32s_ISfs, i);
    check<Zel32s, Zel16s>(zelsLn_32s16s_Sfs, noInPlace, i);
    check<Zel32s, Zel32s>(zels10Log10_32s_Sfs, zels10Log10_32s_ISfs, i);

    check<Zel32f, Zel32f>(zelsSqrt_32f, zelsSqrt_32f_I, f);
    check<Zel64f, Zel64f>(zelsSqrt_64f, zelsSqrt_64f_I, d);
    check<Zel32fc, Zel32fc>(zelsSqrt_32fc, zelsSqrt_32fc_I,
                            {{3, 4}, {-3, -4}, {0, 0}, {1e30f, 1}, {0, -0.0f}, {-4, 0}});
    check<Zel64fc, Zel64fc>(zelsSqrt_64fc, zelsSqrt_64fc_I, {{3, 4}, {-3, -4}, {0, 0}, {1e300, 1}, {0, -0.0}, {-4, 0}});
    check<Zel8u, Zel8u>(zelsSqrt_8u_Sfs, zelsSqrt_8u_ISfs, {0, 1, 2, 9, 25, 63, 64, 200, 255});
    check<Zel16u, Zel16u>(zelsSqrt_16u_Sfs, zelsSqrt_16u_ISfs, {0, 1, 2, 9, 25, 16384, 16385, 65535});
    check<Zel16s, Zel16s>(zelsSqrt_16s_Sfs, zelsSqrt_16s_ISfs, s);
    check<Zel16sc, Zel16sc>(zelsSqrt_16sc_Sfs, zelsSqrt_16sc_ISfs, {{3, 4}, {-3, -4}, {0, 0}, {-32768, 32767}, {9, 0}});
    check<Zel64s, Zel64s>(zelsSqrt_64s_Sfs, zelsSqrt_64s_ISfs, l);
    check<Zel32s, Zel16s>(zelsSqrt_32s16s_Sfs, noInPlace, i);
    check<Zel64s, Zel16s>(zelsSqrt_64s16s_Sfs, noInPlace, l);

    check<Zel32f, Zel32f>(zelsArctan_32f, zelsArctan_32f_I, f);
    check<Zel64f, Zel64f>(zelsArctan_64f, zelsArctan_64f_I, d);
    check<Zel32f, Zel32f>(zelsCubrt_32f, noInPlace, normal);
    check<Zel32s, Zel16s>(zelsCubrt_32s16s_Sfs, noInPlace, i);
}

TEST(VMath, Accuracy)
{
    EXPECT_LT((worst<Zel32f, Zel32f>(zelsExp_32f, expl, -87, 88)), 2);
    EXPECT_LT((worst<Zel64f, Zel64f>(zelsExp_64f, expl, -708, 709.7)), 1);
    EXPECT_LT((worst<Zel32f, Zel64f>(zelsExp_32f64f, expl, -708, 709.7)), 1);
    EXPECT_LT((worst<Zel32f, Zel32f>(zelsLn_32f, logl, 2, 1e30)), 4);
    EXPECT_LT((worst<Zel64f, Zel64f>(zelsLn_64f, logl, 1 - 1 / 256.0, 1 + 1 / 128.0)), 0.55);
    EXPECT_LT((worst<Zel64f, Zel64f>(zelsLn_64f, logl, 2, 1e6)), 7);
    // ln 2 counts as 3.3e-16 too small, once for each doubling; besides that there is one rounding.
    for (int e = -1022; e < 1023; ++e)
        for (double m : {1.0, 1.2345, 1.5956811712, 1.999}) {
            const double x = std::ldexp(m, e), y = one<Zel64f, Zel64f>(zelsLn_64f, x).value;
            // The distance from |y| to the next larger double. It matters most for large results;
            // at e = 1000 the term for the doublings allows 3.4e-13.
            const double unit = std::nextafter(std::fabs(y), INFINITY) - std::fabs(y);
            ASSERT_LE(fabsl(y - logl(x)), 1e-15 + std::abs(e) * 3.4e-16 + 0.51 * unit) << x;
        }
    EXPECT_LT((worst<Zel64f, Zel32f>(zelsLn_64f32f, logl, 2, 1e100)), 0.51);
    EXPECT_LT((worst<Zel32f, Zel32f>(zelsArctan_32f, atanl, -20, 20)), 5);
    EXPECT_LT((worst<Zel64f, Zel64f>(zelsArctan_64f, atanl, -20, 20)), 30);
    EXPECT_LT((worst<Zel32f, Zel32f>(zelsCubrt_32f, cbrtl, -1000, 1000)), 6);
    EXPECT_LT((worst<Zel32f, Zel32f>(zelsSqrt_32f, sqrtl, 0, 1000)), 0.501);
    EXPECT_LT((worst<Zel64f, Zel64f>(zelsSqrt_64f, sqrtl, 0, 1000)), 0.501);
}

TEST(VMath, SpecialNumbers)
{
    // Exact results, down to the sign of zero. The logarithm of 2 ends in 450, slightly low, in
    // line with the error that the accuracy test allows for each doubling. The arc tangent returns
    // its argument from 2^-1042 on and 0 just below that.
    const struct {
        Unary<Zel64f, Zel64f> f;
        double x, y;
        ZelStatus status;
    } cases[] = {
        {zelsExp_64f, 0, 1, zelOk},
        {zelsExp_64f, 709.7822265625, infinity, zelOk},
        {zelsExp_64f, -708.8, 0, zelOk},
        {zelsExp_64f, -infinity, 0, zelOk},
        {zelsLn_64f, 1, 0, zelOk},
        {zelsLn_64f, 2, 0.6931471805599450, zelOk},
        {zelsLn_64f, 0, -infinity, zelWarnLnZeroArg},
        {zelsLn_64f, -0.0, notANumber, zelWarnLnNegArg},
        {zelsLn_64f, -infinity, notANumber, zelWarnLnNegArg},
        {zelsLn_64f, infinity, infinity, zelOk},
        {zelsLn_64f, notANumber, notANumber, zelOk}, // stays a missing value
        {zelsSqrt_64f, -0.0, -0.0, zelOk},
        {zelsSqrt_64f, -1, notANumber, zelWarnSqrtNegArg},
        {zelsSqrt_64f, notANumber, notANumber, zelOk},
        {zelsSqrt_64f, 4.9406564584124654e-324, std::ldexp(1, -537), zelOk},
        {zelsArctan_64f, -0.0, 0, zelOk},
        {zelsArctan_64f, std::ldexp(1, -1042) - std::ldexp(1, -1074), 0, zelOk},
        {zelsArctan_64f, std::ldexp(1, -1042), std::ldexp(1, -1042), zelOk},
        {zelsArctan_64f, -infinity, -1.5707963267948966, zelOk},
        {zelsArctan_64f, notANumber, notANumber, zelOk},
    };
    for (const auto& c : cases) {
        const Result<double> r = one(c.f, c.x);
        EXPECT_TRUE(std::isnan(c.y) ? std::isnan(r.value) : same(r.value, c.y)) << c.x << " gives " << r.value;
        EXPECT_EQ(r.status, c.status) << c.x;
    }
    // In single precision -0.0 counts as zero, while zelsLn_64f above treats it as negative.
    EXPECT_EQ((one<Zel32f, Zel32f>(zelsLn_32f, -0.0f).status), zelWarnLnZeroArg);
    EXPECT_EQ((one<Zel32f, Zel32f>(zelsLn_32f, -1).status), zelWarnLnNegArg);
    EXPECT_EQ((one<Zel32f, Zel32f>(zelsSqrt_32f, -1).status), zelWarnSqrtNegArg);

    // Cube roots of denormal numbers are 0, except among the last elements.
    const float x[] = {27, -0.0f, 1e-40f, float(-infinity), 1e-40f, -0.0f};
    float y[6];
    EXPECT_EQ(zelsCubrt_32f(x, y, 6), zelOk);
    EXPECT_FLOAT_EQ(y[0], 3);
    // Minus zero loses its sign both among the first elements and among the last. The denormal at
    // index 2 gives 0, but the same number at index 4 gets its true root, about 4.6e-14.
    EXPECT_TRUE(same(y[1], 0.0f) && same(y[2], 0.0f) && same(y[5], 0.0f));
    EXPECT_EQ(y[3], float(-infinity));
    EXPECT_FLOAT_EQ(y[4], std::cbrt(x[4]));
}

// Which element decides about the warning, wherever it stands
TEST(VMath, WarningsOfLogarithms)
{
    for (int n : {2, 700}) {
        for (bool zeroFirst : {false, true}) {
            const ZelStatus first = zeroFirst ? zelWarnLnZeroArg : zelWarnLnNegArg;
            const ZelStatus last = zeroFirst ? zelWarnLnNegArg : zelWarnLnZeroArg;
            std::vector<Zel64f> d(n, 3), yd(n);
            std::vector<Zel32f> f(n, 3), yf(n);
            std::vector<Zel32s> i(n, 3), yi(n);
            // The special elements stand at n / 2 - 1 and n - 1, which is 0 and 1 for two
            // elements, 349 and 699 for 700. Negating a bool gives an int, so the zero is 0 and
            // not -0.0, which zelsLn_64f would report as negative.
            d[n / 2 - 1] = f[n / 2 - 1] = i[n / 2 - 1] = -!zeroFirst;
            d[n - 1] = f[n - 1] = i[n - 1] = -zeroFirst;
            EXPECT_EQ(zelsLn_64f(d.data(), yd.data(), n), first);
            EXPECT_EQ(zelsLn_64f32f(d.data(), yf.data(), n), first);
            // The single-precision function reports the last special element, the others the
            // first.
            EXPECT_EQ(zelsLn_32f(f.data(), yf.data(), n), last);
            for (int sf : {0, -4}) {
                EXPECT_EQ(zelsLn_32s_Sfs(i.data(), yi.data(), n, sf), first);
                EXPECT_EQ(yi[n - 1], INT32_MIN);
            }
        }
    }
}

TEST(VMath, IntegerExponentials)
{
    // A scale factor s divides the power by 2^s. The 64-bit function first rounds to an integer: e
    // is 2.718, so s = -1 gives 3 * 2 = 6 there, against 5.44 rounded to 5 in the others. Clamping
    // comes after scaling: e^44 is too large, but half of it fits 64 bits.
    const struct {
        int x, scaleFactor;
        Zel64s y16, y32, y64;
    } cases[] = {
        {0, 0, 1, 1, 1},
        {10, 0, 22026, 22026, 22026},
        {11, 0, 32767, 59874, 59874},
        {22, 0, 32767, INT32_MAX, 3584912846},
        {43, 0, 32767, INT32_MAX, 4727839468229346561},
        {44, 0, 32767, INT32_MAX, INT64_MAX},
        {-1, 0, 0, 0, 0},
        {1, 1, 1, 1, 2}, // 64 bits: half the rounded power, rounded again
        {44, 1, 32767, INT32_MAX, 6425800057179654138},
        {1, -1, 5, 5, 6},
        {-1, -1, 1, 1, 1},
        {1, 2, 1, 1, 0}, // 64 bits: rounded down
        {11, 16, 1, 1, 0},
        {-11, -16, 1, 1, 1},
        {-12, -16, 0, 0, 0},
        {-22, -31, 1, 1, 0},
        {44, 32, 32767, INT32_MAX, 2992246326},
        {700, 1005, 30, 30, 29},
        {709, 2000, 0, 0, 0},
        {710, 2000, 32767, INT32_MAX, INT64_MAX},
        {-800, -2000, 32767, INT32_MAX, INT64_MAX},
        {3, INT32_MIN, 32767, INT32_MAX, INT64_MAX},
        {3, INT32_MAX, 0, 0, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << "e^" << c.x << ", scale factor " << c.scaleFactor);
        EXPECT_EQ((one<Zel16s, Zel16s>(zelsExp_16s_Sfs, Zel16s(c.x), c.scaleFactor).value), c.y16);
        EXPECT_EQ((one<Zel32s, Zel32s>(zelsExp_32s_Sfs, c.x, c.scaleFactor).value), c.y32);
        EXPECT_EQ((one<Zel64s, Zel64s>(zelsExp_64s_Sfs, c.x, c.scaleFactor).value), c.y64);
    }
}

TEST(VMath, IntegerLogarithms)
{
    // All 16-bit elements. Where several results are kept apart by little, a single bit would show.
    std::vector<Zel16s> x(32767), y(32767);
    for (int i = 0; i < 32767; ++i) x[i] = Zel16s(i + 1);
    for (int sf = -16; sf <= 6; ++sf) {
        EXPECT_EQ(zelsLn_16s_Sfs(x.data(), y.data(), 32767, sf), zelOk);
        for (int i = 0; i < 32767; ++i) {
            // The exact result is clamped before the comparison, as at sf = -16 even ln 2 would be
            // 45426. For sf >= 0 the bound of 0.5 admits nothing but a nearest integer.
            const double exact = std::fmin(std::log(x[i]) * std::ldexp(1, -sf), 32767);
            ASSERT_LE(std::fabs(y[i] - exact), sf < 0 ? 0.51 : 0.5) << x[i] << " " << sf;
        }
    }
    // The first pairs lie on both sides of a rounding limit, near e^19.5 for instance. Results too
    // large end at 2147483520 = 2^31 - 128, the largest float below 2^31, and not at INT32_MAX. An
    // element of 0 gives INT32_MIN whatever the scale factor.
    const struct {
        Scaled<Zel32s, Zel32s> f;
        int x, scaleFactor, y;
    } cases[] = {
        {zelsLn_32s_Sfs, 294267566, 0, 19},       {zelsLn_32s_Sfs, 294267567, 0, 20},
        {zelsLn_32s_Sfs, INT32_MAX, 0, 21},       {zelsLn_32s_Sfs, 21, 1, 1}, // 3 / 2, where 16 bits give 2
        {zelsLn_32s_Sfs, INT32_MAX, 1000, 0},     {zelsLn_32s_Sfs, 1, INT32_MIN, 0},
        {zelsLn_32s_Sfs, 2, -32, 2147483520},     {zelsLn_32s_Sfs, 0, 3, INT32_MIN},
        {zels10Log10_32s_Sfs, 2, 0, 3},           {zels10Log10_32s_Sfs, 1412537544, 0, 91},
        {zels10Log10_32s_Sfs, 1412537545, 0, 92}, {zels10Log10_32s_Sfs, 1778279411, 1, 46},
        {zels10Log10_32s_Sfs, 100, -10, 20480},   {zels10Log10_32s_Sfs, 2, INT32_MIN, 2147483520},
    };
    for (const auto& c : cases) EXPECT_EQ(one(c.f, c.x, c.scaleFactor).value, c.y) << c.x << " " << c.scaleFactor;
    // ln 2 * 32768 is 22713.05. For 3 the product is about 35999 and gets clamped.
    EXPECT_EQ((one<Zel32s, Zel16s>(zelsLn_32s16s_Sfs, 2, -15).value), 22713);
    EXPECT_EQ((one<Zel32s, Zel16s>(zelsLn_32s16s_Sfs, 3, -15).value), 32767);
}

TEST(VMath, SumsOfLogarithms)
{
    for (int n : {1, 7, 8, 511, 512, 513, 1025}) {
        std::vector<Zel64f> d(n);
        std::vector<Zel32f> f(n);
        std::vector<Zel16s> s(n);
        long double ofDoubles = 0, ofSingles = 0, ofShorts = 0;
        for (int i = 0; i < n; ++i) {
            // Multiples of 7919 spread the elements over the range. The exponents run from -700 to
            // 699 for doubles and from -85 to 84 for floats, so all stay normal numbers, while the
            // product of a few could overflow or vanish.
            s[i] = Zel16s(1 + i * 7919 % 32767);
            d[i] = std::exp(i * 7919 % 1400 - 700.0), f[i] = Zel32f(std::exp(i * 7919 % 170 - 85.0));
            ofDoubles += logl(d[i]), ofSingles += logl(f[i]), ofShorts += logl(s[i]);
        }
        Zel64f sum;
        Zel32f single;
        EXPECT_EQ(zelsSumLn_64f(d.data(), n, &sum), zelOk);
        EXPECT_NEAR(sum, double(ofDoubles), n * 1e-12);
        EXPECT_EQ(zelsSumLn_32f64f(f.data(), n, &sum), zelOk);
        EXPECT_NEAR(sum, double(ofSingles), n * 1e-13);
        EXPECT_EQ(zelsSumLn_32f(f.data(), n, &single), zelOk);
        EXPECT_FLOAT_EQ(single, float(ofSingles));
        EXPECT_EQ(zelsSumLn_16s32f(s.data(), n, &single), zelOk);
        EXPECT_FLOAT_EQ(single, float(ofShorts));
    }
    // The first element that is zero, negative or NaN decides about sum and status, and what
    // follows it no longer counts. Infinity doesn't decide: with a 0 after it, the sum is
    // -infinity.
    const struct {
        std::vector<Zel64f> x;
        double sum;
        ZelStatus status;
    } cases[] = {
        {{1}, 0, zelOk},
        {{0.25, 4}, 0, zelOk},
        {{5, 0, -1, notANumber}, -infinity, zelWarnLnZeroArg},
        {{5, -0.0, 0}, notANumber, zelWarnLnNegArg},
        {{notANumber, 0}, notANumber, zelOk},
        {{3, infinity, 0.5}, infinity, zelOk}, // no finite stand-in
        {{infinity, 0}, -infinity, zelWarnLnZeroArg},
    };
    for (const auto& c : cases) {
        Zel64f sum = 1;
        EXPECT_EQ(zelsSumLn_64f(c.x.data(), int(c.x.size()), &sum), c.status);
        EXPECT_TRUE(std::isnan(c.sum) ? std::isnan(sum) : sum == c.sum) << sum;
    }
    Zel64f sum = 1;
    EXPECT_EQ(zelsSumLn_64f(nullptr, 0, &sum), zelErrNullPtr);
    EXPECT_EQ(zelsSumLn_64f(&sum, 0, nullptr), zelErrNullPtr);
    EXPECT_EQ(zelsSumLn_64f(&sum, 0, &sum), zelErrSize);
}

// The result r of the scaled root is the nearest one: 4x lies between (2r - 1)^2 and (2r + 1)^2 times 4^scaleFactor, at
// whose ends r is even. All numbers are exact as long as r is below 2^31.
template <class S, class D>
static void checkRoots(Scaled<S, D> f, const std::vector<S>& values)
{
    std::vector<D> y(values.size());
    for (int sf = -20; sf <= 34; ++sf) {
        f(values.data(), y.data(), int(values.size()), sf);
        for (size_t i = 0; i < values.size(); ++i) {
            const long double x = values[i] < 0 ? 0 : 4 * (long double)values[i], r = 2 * (long double)y[i];
            // For 9 at scale factor 1 the root is 1.5 and r is 2: x is 36 and low is 3 * 3 * 4 =
            // 36, a tie that is allowed because 2 is even.
            const long double low = std::ldexp((r - 1) * (r - 1), 2 * sf), high = std::ldexp((r + 1) * (r + 1), 2 * sf);
            const bool even = y[i] % 2 == 0;
            // A result of 0 has no lower limit, since (2r - 1)^2 would be 1 there, and the largest
            // D has no upper one, because larger roots are clamped to it.
            ASSERT_TRUE(y[i] == 0 || x > low || (x == low && even)) << +values[i] << " gives " << +y[i] << ", " << sf;
            ASSERT_TRUE(y[i] == std::numeric_limits<D>::max() || x < high || (x == high && even))
                << +values[i] << " gives " << +y[i] << ", " << sf;
        }
    }
}

TEST(VMath, IntegerRoots)
{
    std::vector<Zel8u> bytes;
    std::vector<Zel16u> words;
    std::vector<Zel16s> shorts;
    std::vector<Zel32s> ints;
    std::vector<Zel64s> longs;
    for (int i = 0; i < 65536; ++i) {
        if (i < 256) bytes.push_back(Zel8u(i));
        words.push_back(Zel16u(i)), shorts.push_back(Zel16s(i));
    }
    // Next to the squares of halves, where rounding changes
    for (Zel64s k = 1; k < 1518500000; k += k / 20 + 1) {
        // k * (k + 1) is the last integer whose root rounds to k. For k = 2, the root of 6 is
        // 2.449 and that of 7 is 2.646, which rounds to 3.
        for (Zel64s x : {k * k, k * (k + 1), k * (k + 1) + 1, k * k * 4, k * k * 4 + 1}) {
            longs.push_back(x);
            if (x <= INT32_MAX) ints.push_back(Zel32s(x));
        }
    }
    longs.push_back(-5), ints.push_back(INT32_MIN);
    checkRoots<Zel8u, Zel8u>(zelsSqrt_8u_Sfs, bytes);
    checkRoots<Zel16u, Zel16u>(zelsSqrt_16u_Sfs, words);
    checkRoots<Zel16s, Zel16s>(zelsSqrt_16s_Sfs, shorts);
    checkRoots<Zel32s, Zel16s>(zelsSqrt_32s16s_Sfs, ints);
    checkRoots<Zel64s, Zel16s>(zelsSqrt_64s16s_Sfs, longs);

    // 2^62 at scale factor 32 has the root 0.5, a tie that goes to 0; one more must give 1,
    // although a double can't tell the two elements apart. 0 stays 0 even at the lowest scale
    // factor.
    const struct {
        Zel64s x;
        int scaleFactor;
        Zel64s y;
    } cases[] = {
        {INT64_MAX, 0, 3037000500},
        {9, 1, 2},
        {25, 1, 2},
        {Zel64s(1) << 62, 32, 0},
        {(Zel64s(1) << 62) + 1, 32, 1},
        {5, 40, 0},
        {1, -62, Zel64s(1) << 62},
        {2, -62, 6521908912666391106},
        {INT64_MAX, -31, 6521908912666391106},
        {12345678901234567, -35, 3817748690375686194},
        {(Zel64s(1) << 62) + 12345, -31, 4611686018427394076},
        {1, -63, INT64_MAX},
        {1, INT32_MIN, INT64_MAX},
        {0, INT32_MIN, 0},
        {Zel64s(1) << 62, -32, INT64_MAX},
    };
    for (const auto& c : cases)
        EXPECT_EQ((one<Zel64s, Zel64s>(zelsSqrt_64s_Sfs, c.x, c.scaleFactor).value), c.y)
            << c.x << " " << c.scaleFactor;

    // The warning comes at every scale factor.
    for (int sf : {-100, 0, 100}) {
        const Zel16s x[] = {4, -1, 4};
        Zel16s y[3];
        EXPECT_EQ(zelsSqrt_16s_Sfs(x, y, 3, sf), zelWarnSqrtNegArg);
        EXPECT_EQ(y[1], 0);
        EXPECT_EQ((one<Zel32s, Zel16s>(zelsSqrt_32s16s_Sfs, -1, sf).status), zelWarnSqrtNegArg);
        EXPECT_EQ((one<Zel64s, Zel64s>(zelsSqrt_64s_Sfs, INT64_MIN, sf).status), zelWarnSqrtNegArg);
    }
}

TEST(VMath, ComplexRoots)
{
    // Each part is rounded and clamped on its own, with ties to even. The root of 3 + 4i is 2 + i,
    // which halved gives 1 and 0.5, so 1 and 0. The root of -32768i is 128 - 128i; times 256 only
    // the positive part has to be clamped.
    const struct {
        int re, im, scaleFactor, rootRe, rootIm;
    } cases[] = {
        {3, 4, 0, 2, 1},
        {-4, 0, 0, 0, 2},
        {0, -8, 0, 2, -2},
        {-32768, -32768, 0, 82, -199},
        {3, 4, 1, 1, 0},
        {-3, 4, 1, 0, 1},
        {3771, -9269, 1, 41, -28},
        {-4, 0, -1, 0, 4},
        {0, -32768, -8, 32767, -32768},
        {1, 0, -2000, 32767, 0},
        {0, 0, -2000, 0, 0},
        {32767, 32767, 9, 0, 0},
    };
    for (const auto& c : cases) {
        const Zel16sc x = {Zel16s(c.re), Zel16s(c.im)};
        const Zel16sc y = one<Zel16sc, Zel16sc>(zelsSqrt_16sc_Sfs, x, c.scaleFactor).value;
        EXPECT_TRUE(y.re == c.rootRe && y.im == c.rootIm) << c.re << " " << c.im << ": " << y.re << " " << y.im;
    }

    // The root squared is the element, also where its square is out of range.
    for (double size : {1e-300, 1e-200, 1e-20, 1.0, 1e25, 1e200, 1e300}) {
        // The angle stays short of pi on both sides, so half of it has a positive cosine, as the
        // real part of the root requires.
        for (double angle = -3.1; angle < 3.1; angle += 0.05) {
            const Zel64fc z = {size * std::cos(angle), size * std::sin(angle)};
            const Zel64fc r = one<Zel64fc, Zel64fc>(zelsSqrt_64fc, z).value;
            EXPECT_NEAR(r.re, std::sqrt(size) * std::cos(angle / 2), std::sqrt(size) * 1e-15);
            EXPECT_NEAR(r.im, std::sqrt(size) * std::sin(angle / 2), std::sqrt(size) * 1e-15);
            // Beyond these sizes a part could leave the range of float.
            if (size < 1e-30 || size > 1e30) continue;
            const Zel32fc s = one<Zel32fc, Zel32fc>(zelsSqrt_32fc, {Zel32f(z.re), Zel32f(z.im)}).value;
            EXPECT_NEAR(s.re, r.re, std::sqrt(size) * 3e-7);
            EXPECT_NEAR(s.im, r.im, std::sqrt(size) * 3e-7);
        }
    }
    // Below the negative real axis or on it
    const Zel64fc below = one<Zel64fc, Zel64fc>(zelsSqrt_64fc, {-4, -0.0}).value;
    EXPECT_EQ(below.re, 0);
    // The sign is -2 or 2 for doubles, depending on variant(). The float function has to follow
    // the sign of the zero and give -2.
    EXPECT_EQ(below.im, variant() ? -2 : 2);
    EXPECT_EQ((one<Zel32fc, Zel32fc>(zelsSqrt_32fc, {-4, -0.0f}).value.im), -2);
    EXPECT_TRUE(same((one<Zel32fc, Zel32fc>(zelsSqrt_32fc, {4, -0.0f}).value.im), 0.0f));
}

TEST(VMath, RootsKeepFloatingPointSettings)
{
    const unsigned before = _mm_getcsr();
    // The low six bits are the exception flags and 0x40 makes denormal operands count as zero. The
    // second value clears those flags and all six exception masks, so that any exception raised
    // under it traps.
    const unsigned denormalsAreZero = (before & ~0x3Fu) | 0x40, invalidTraps = before & ~0x1FBFu;
    const double d[] = {-1, notANumber, 4};
    const float f[] = {-1, float(notANumber), 4};
    double yd[3];
    float yf[3];
    _mm_setcsr(denormalsAreZero);
    zelsSqrt_64f(d, yd, 3);
    const unsigned afterDoubles = _mm_getcsr();
    _mm_setcsr(invalidTraps);
    zelsSqrt_32f(f, yf, 3);
    const unsigned afterSingles = _mm_getcsr();
    // The old settings return before the checks, so that these don't run with traps on.
    _mm_setcsr(before);
    // The whole register is compared, flags included: -1 and NaN must leave no trace in it.
    EXPECT_EQ(afterDoubles, denormalsAreZero);
    EXPECT_EQ(afterSingles, invalidTraps);
    EXPECT_EQ(yf[2], 2);
}

// With traps on for invalid operations and divisions by zero, any of these would end the program.
TEST(VMath, SpecialElementsDontTrap)
{
    const std::vector<Zel32f> f = {0, float(notANumber), 2, float(infinity), -1, 0, 3};
    const std::vector<Zel64f> d(f.begin(), f.end());
    const std::vector<Zel32s> i = {0, 1, 2, -1, INT32_MIN, 0, 3};
    const int n = int(f.size());
    std::vector<Zel32f> yf(n);
    std::vector<Zel64f> yd(n);
    std::vector<Zel32s> yi(n);
    // 0x2BF covers the six flags and the masks for invalid operations (0x80) and division by zero
    // (0x200). Other exceptions stay as they were.
    const unsigned before = _mm_getcsr(), trapping = before & ~0x2BFu;
    _mm_setcsr(trapping);
    zelsArctan_32f(f.data(), yf.data(), n);
    zelsArctan_64f(d.data(), yd.data(), n);
    zelsCubrt_32f(f.data(), yf.data(), 2);
    zelsLn_64f(d.data(), yd.data(), n);
    // Starts at the second element, so the sum meets NaN first instead of the 0.
    zelsSumLn_64f(d.data() + 1, n - 1, yd.data());
    for (int sf : {0, -32}) zelsLn_32s_Sfs(i.data(), yi.data(), n, sf);
    const unsigned after = _mm_getcsr();
    _mm_setcsr(before);
    // Unlike the test of the roots, this one lets flags be raised; only the masks and the other
    // settings have to survive.
    EXPECT_EQ(after & ~0x3Fu, trapping);
}
