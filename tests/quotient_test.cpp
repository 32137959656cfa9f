// Quotients and normalisation.
#include <xmmintrin.h>

#include <algorithm>
#include <cmath>

#include "tests/support/elementwise.h"

using namespace zt;

// x / d * 2^-sf exactly rounded, by long division. mode as in ZelRoundMode.
template <class T>
static T quotient(long long d, long long x, int sf, int mode = zelRoundModeNear)
{
    // Sign and size are handled apart: the division runs on unsigned magnitudes, and limited()
    // puts the sign back and clamps to T. With a 16-bit T, a negative q of 40000 becomes -32768
    // and a positive one 32767.
    constexpr long long lo = std::numeric_limits<T>::min(), hi = std::numeric_limits<T>::max();
    if (x == 0) return 0;
    // A zero divisor has no sign, so the dividend alone chooses the end of the range: -1 / 0 gives
    // the lowest value, and 0 / 0 has already returned 0.
    const bool negative = d == 0 ? x < 0 : (x < 0) != (d < 0);
    const auto limited = [=](unsigned long long q) {
        return T(negative ? (q > 0ull - lo ? lo : -(long long)q) : (q > (unsigned long long)hi ? hi : (long long)q));
    };
    unsigned long long n = std::abs(x), m = std::abs(d);
    // Operands of up to 32 bits divided by more than 2^32 stay below a half, so 1 / 2^40 stands in
    // for the quotient and rounds to 0 in each mode. It also keeps m from overflowing when sf is
    // large. A zero m stays zero and still saturates.
    if (sf > 32) m = m == 0 ? 0 : 1ull << 40, n = 1; // less than a half
    // A positive scale doubles the divisor instead of halving the quotient, so no digits are lost
    // before rounding. With m up to 2^31 and 32 steps the product still fits 64 bits.
    for (; sf > 0 && sf <= 32; --sf) m *= 2;
    if (m == 0) return limited(~0ull);
    unsigned long long q = n / m, rest = n % m;
    // A negative scale brings down one more binary digit per step: 7 / 2 with sf -1 starts as q 3,
    // rest 1 and becomes q 7, rest 0. As x isn't zero, q passes 2^40 in fewer than a hundred
    // steps, so even INT_MIN ends soon, and by then the result is far beyond T.
    for (; sf < 0; ++sf) {
        if (q > 1ull << 40) return limited(~0ull);
        q = q * 2 + rest * 2 / m, rest = rest * 2 % m;
    }
    // q is a magnitude, so ++ moves away from zero. The rest decides: 5 / 2 leaves q 2 and an
    // exact half, which stays 2 to the nearest even but becomes 3 with zelRoundModeHalfAway; 7 / 2
    // leaves an odd 3 and becomes 4.
    if (mode != zelRoundModeZero && (rest * 2 > m || (rest * 2 == m && (mode == zelRoundModeHalfAway || q % 2)))) ++q;
    return limited(q);
}

// Runs function(divisors, dividends, dst, len) and checks the status against the divisors before it returns zelOk.
template <class A, class Call>
static ZelStatus warned(const A* divisors, int n, Call call)
{
    // The divisors are scanned before the call, so a function that writes over them is still
    // judged by what it was given.
    bool zero = false;
    for (int i = 0; i < n; ++i) {
        A d;
        // Copying the bytes reads an element without requiring the pointer to be aligned for its
        // type.
        std::memcpy(&d, reinterpret_cast<const char*>(divisors) + size_t(i) * sizeof d, sizeof d);
        if constexpr (std::is_arithmetic<A>::value)
            zero |= d == 0;
        else
            zero |= d.re * d.re + d.im * d.im == 0;
    }
    const ZelStatus status = call();
    // A wrong status is recorded without leaving, so the caller can go on to compare the elements.
    EXPECT_EQ(status, zero ? zelWarnDivByZero : zelOk);
    return zelOk;
}

// A is the divisor, B the dividend and D the result, in the argument order of the functions under
// test. The model takes its operands in the same order, followed by the scale.
template <class A, class B, class D, class Function, class Model>
static void check(Function function, Model model)
{
    for (int sf : scaleFactors) {
        SCOPED_TRACE(sf);
        checkElements<A, B, D>(
            [=](const A* a, const B* b, D* d, int n) { return warned(a, n, [=] { return function(a, b, d, n, sf); }); },
            [=](A a, B b) { return D(model(a, b, sf)); });
        // A fatal assertion leaves just the function it is in. Without this return the remaining
        // scale factors would still run after a failure.
        if (testing::Test::HasFatalFailure()) return;
    }
}

// The element types are deduced from the function pointer, which lets mixed signatures such as the
// 32s16s one share this check.
template <class A, class B, class D>
static void checkInteger(ZelStatus (*function)(const A*, const B*, D*, int, int))
{
    check<A, B, D>(function, [](A d, B x, int sf) { return quotient<D>(d, x, sf); });
}

TEST(Quotient, Integers)
{
    checkInteger(zelsDiv_8u_Sfs);
    checkInteger(zelsDiv_16s_Sfs);
    checkInteger(zelsDiv_16u_Sfs);
    checkInteger(zelsDiv_32s16s_Sfs);
    checkInteger(zelsDiv_32s_Sfs);
    // This function divides a constant by each element and takes no scale, so the scale factor
    // serves as the constant instead. The conversion wraps negative ones, -1 becoming 65535, and
    // the model converts in the same way and scales by 0.
    check<Zel16u, Zel16u, Zel16u>(
        [](const Zel16u* a, const Zel16u*, Zel16u* d, int n, int sf) { return zelsDivCRev_16u(a, Zel16u(sf), d, n); },
        [](Zel16u d, Zel16u, int sf) { return quotient<Zel16u>(d, Zel16u(sf), 0); });
}

template <class T>
static void checkDirections(ZelStatus (*function)(const T*, const T*, T*, int, int))
{
    // The columns are 6/3, -6/3, -6/-3, 3.5, -3.5, -1/0 and 0/0. Only the two halves depend on the
    // direction; exact quotients and zero divisors must come out alike in the four rows.
    const T d[] = {3, 3, -3, 2, 2, 0, 0}, x[] = {6, -6, -6, 7, -7, -1, 0};
    const T lowest = std::numeric_limits<T>::min();
    const T wanted[][7] = {{2, -2, 2, 4, -4, lowest, 0},  // to the nearest
                           {2, -2, 2, 3, -4, lowest, 0},  // down
                           {2, -2, 2, 4, -3, lowest, 0},  // up
                           {2, -2, 2, 3, -3, lowest, 0}}; // toward zero
    const unsigned before = _mm_getcsr();
    for (unsigned direction = 0; direction < 4; ++direction) {
        T q[7];
        // The direction goes into the rounding bits of the control register, so its number is also
        // the row of wanted. The status flags start out cleared.
        _mm_setcsr(0x1F00 | direction << 13); // invalid operations trap
        const ZelStatus status = function(d, x, q, 7, 0);
        // The invalid flag is sticky, so it is read straight after the call and before the
        // register is restored. The expectations then run under the former settings.
        const unsigned flags = _mm_getcsr() & 1;
        _mm_setcsr(before);
        EXPECT_EQ(status, zelWarnDivByZero);
        EXPECT_EQ(flags, 0u);
        for (int i = 0; i < 7; ++i) EXPECT_EQ(q[i], wanted[direction][i]) << i << " in direction " << direction;
    }
}

TEST(Quotient, IntegersFollowTheCallersRounding)
{
    checkDirections(zelsDiv_16s_Sfs);
    checkDirections(zelsDiv_32s_Sfs);
}

// All pairs of bytes: the quotients with the most halves.
TEST(Quotient, Bytes)
{
    std::vector<Zel8u> d(65536), x(65536), q(65536);
    // The high byte of the index is the divisor and the low byte the dividend. The first 256
    // divisors are therefore zero, which is why each call over the whole range warns.
    for (size_t i = 0; i < d.size(); ++i) d[i] = Zel8u(i / 256), x[i] = Zel8u(i);
    // The range reaches saturation at both ends: with -17 even 1/255 becomes 514 and is limited to
    // 255, and with 9 even 255/1 falls to 0.498 and gives 0.
    for (int sf = -17; sf < 10; ++sf) {
        // Mode -1 selects the function without a mode argument, which must round like
        // zelRoundModeNear.
        for (int mode = -1; mode < 3; ++mode) {
            if (mode < 0)
                EXPECT_EQ(zelsDiv_8u_Sfs(d.data(), x.data(), q.data(), 65536, sf), zelWarnDivByZero);
            else
                EXPECT_EQ(zelsDiv_Round_8u_Sfs(d.data(), x.data(), q.data(), 65536, mode, sf), zelWarnDivByZero);
            for (size_t i = 0; i < q.size(); ++i)
                ASSERT_EQ(q[i], quotient<Zel8u>(d[i], x[i], sf, mode < 0 ? int(zelRoundModeNear) : mode))
                    << i << " " << sf;
        }
        // The first 256 dividends already run through the byte values, so they are enough for each
        // constant.
        for (int val = 1; val < 256; ++val) {
            EXPECT_EQ(zelsDivC_8u_Sfs(x.data(), Zel8u(val), q.data(), 256, sf), zelOk);
            for (size_t i = 0; i < 256; ++i) ASSERT_EQ(q[i], quotient<Zel8u>(val, x[i], sf)) << i << "/" << val;
        }
    }
}

template <class T>
static void checkRounded(ZelStatus (*function)(const T*, const T*, T*, int, int, int))
{
    // The mode argument has to win over the processor's rounding direction: the model below never
    // looks at direction, and the direction must still be in force after the calls.
    for (unsigned direction : {_MM_ROUND_NEAREST, _MM_ROUND_UP}) {
        const Settings callers(direction);
        for (int mode = 0; mode < 3; ++mode)
            check<T, T, T>([=](const T* a, const T* b, T* d, int n, int sf) { return function(a, b, d, n, mode, sf); },
                           [=](T a, T b, int sf) { return quotient<T>(a, b, sf, mode); });
        EXPECT_EQ(_MM_GET_ROUNDING_MODE(), direction);
    }
}

TEST(Quotient, Rounded)
{
    checkRounded(zelsDiv_Round_8u_Sfs);
    checkRounded(zelsDiv_Round_16s_Sfs);
    checkRounded(zelsDiv_Round_16u_Sfs);
    Zel16s d = 2, x = 5;
    // The length is examined before the mode: 7 is no valid mode either, yet the empty length is
    // what gets reported.
    EXPECT_EQ(zelsDiv_Round_16s_ISfs(&d, &x, 0, 7, 0), zelErrSize);
    EXPECT_EQ(zelsDiv_Round_16s_ISfs(&d, &x, 1, 3, 0), zelErrRoundMode);
    // 5 / 2 is 2.5, which would stay 2 to the nearest even, so the 3 shows that the mode is
    // obeyed.
    EXPECT_EQ(zelsDiv_Round_16s_ISfs(&d, &x, 1, zelRoundModeHalfAway, 0), zelOk);
    EXPECT_EQ(x, 3);
}

TEST(Quotient, ComplexIntegers)
{
    // Multiplies by the conjugate of the divisor and divides by its squared magnitude. Doubles are
    // needed because two squares of -32768 add up to 2^31, which is too large for an int.
    const auto model = [](Zel16sc d, Zel16sc x, int sf) {
        const double squares = double(d.re) * d.re + double(d.im) * d.im;
        if (squares == 0) return Zel16sc{0, 0};
        // Limiting the scale to 99 keeps the factor finite and above zero. It changes no result,
        // since parts scaled by 2^99 or 2^-99 are already saturated or zero.
        const double factor = std::scalbn(1, -std::clamp(sf, -99, 99)) / squares;
        // The clamp comes before the conversion, because converting a double outside the range of
        // Zel16s is undefined.
        const auto part = [=](double y) { return Zel16s(std::clamp(std::rint(y * factor), -32768., 32767.)); };
        return Zel16sc{part(double(x.re) * d.re + double(x.im) * d.im),
                       part(double(x.im) * d.re - double(x.re) * d.im)};
    };
    check<Zel16sc, Zel16sc, Zel16sc>(zelsDiv_16sc_Sfs, model);
    for (Zel16sc val : {Zel16sc{1, 0}, {0, -1}, {-32768, -32768}, {300, -7}})
        for (int sf : scaleFactors)
            checkElements<Zel16sc, Zel16sc, Zel16sc>([=](const Zel16sc* a, const Zel16sc*, Zel16sc* d,
                                                         int n) { return zelsDivC_16sc_Sfs(a, val, d, n, sf); },
                                                     [=](Zel16sc a, Zel16sc) { return model(val, a, sf); });

    // The third quotient has the parts 1105/442 = 2.5 and 4199/442 = 9.5. In doubles 1/442 is
    // rounded up and the product lands just above 2.5, so the model gives 3 rather than the even
    // 2.
    Zel16sc d[] = {{-32768, -32768}, {0, 0}, {1, 21}}, x[] = {{-32768, -32768}, {5, 5}, {-197, 62}};
    EXPECT_EQ(zelsDiv_16sc_ISfs(d, x, 3, 0), zelWarnDivByZero);
    EXPECT_TRUE(x[0].re == 1 && x[0].im == 0 && x[1].re == 0 && x[1].im == 0 && x[2].re == 3 && x[2].im == 10);
    // Over the divisors, and none of them zero.
    EXPECT_EQ(zelsDiv_16sc_Sfs(d, x, d, 1, 40), zelOk);
    EXPECT_EQ(d[0].re, 0);
    // A zero constant is an error, whereas a zero among an array of divisors is a warning.
    EXPECT_EQ(zelsDivC_16sc_ISfs({0, 0}, d, 1, 40), zelErrDivByZero);
}

// Unlike quotient(), this model multiplies by a reciprocal rounded to single precision, so values
// close to a half can differ from the exact quotient.
template <class T>
static void checkReciprocal(ZelStatus (*function)(const T*, T, T*, int, int), std::vector<T> constants)
{
    for (T val : constants)
        for (int sf : scaleFactors) {
            const float factor = std::scalbn(1.f, -std::clamp(sf, -99, 99)) / float(val);
            checkElements<T, T, T>([=](const T* a, const T*, T* d, int n) { return function(a, val, d, n, sf); },
                                   [=](T a, T) {
                                       const float lo = std::numeric_limits<T>::min(),
                                                   hi = std::numeric_limits<T>::max();
                                       return T(std::clamp(std::rint(float(a) * factor), lo, hi));
                                   });
        }
}

TEST(Quotient, IntegersByConstants)
{
    checkReciprocal<Zel16s>(zelsDivC_16s_Sfs, {1, -1, 3, 32767, -32768});
    checkReciprocal<Zel16u>(zelsDivC_16u_Sfs, {1, 3, 32767, 65535});
    Zel16s x = 16383;
    EXPECT_EQ(zelsDivC_16s_ISfs(0, &x, 1, 100), zelErrDivByZero);
    // The empty length is reported ahead of the zero constant.
    EXPECT_EQ(zelsDivC_16s_ISfs(0, &x, 0, 100), zelErrSize);
    // The exact value is 16383 + 16383/32767, just below a half. Single precision has steps of
    // 2^-10 there and gives 16383.5, a tie that goes to the even 16384.
    EXPECT_EQ(zelsDivC_16s_ISfs(32767, &x, 1, -15), zelOk);
    EXPECT_EQ(x, 16384); // 16383.4998 as a product of single precision
    Zel8u b = 175;
    EXPECT_EQ(zelsDivC_8u_ISfs(0, &b, 1, -100), zelErrDivByZero);
    // 175 / 14 is exactly 12.5 and goes to the even 12. Byte division by a constant follows
    // quotient(), not the reciprocal model of the 16-bit types.
    EXPECT_EQ(zelsDivC_8u_ISfs(14, &b, 1, 0), zelOk);
    EXPECT_EQ(b, 12);
}

TEST(Quotient, SixtyFourBits)
{
    const Zel64s lowest = INT64_MIN, highest = INT64_MAX, large = Zel64s(1) << 62;
    // x is passed by value, so the in-place function works on a copy and each line below starts
    // from its own operand.
    const auto mul = [](auto function, auto val, Zel64s x, int sf) {
        EXPECT_EQ(function(val, &x, 1, sf), zelOk);
        return x;
    };
    // Halves go to the even neighbour: 1.5 becomes 2, and 4.5 in the next line becomes 4.
    EXPECT_EQ(mul(zelsMulC_64s_ISfs, 3, 1, 1), 2);
    EXPECT_EQ(mul(zelsMulC_64s_ISfs, 3, 3, 1), 4);
    EXPECT_EQ(mul(zelsMulC_64s_ISfs, 1, highest, 0), highest);
    EXPECT_EQ(mul(zelsMulC_64s_ISfs, 2, large, 0), highest);
    EXPECT_EQ(mul(zelsMulC_64s_ISfs, 2, -large - 1, 0), lowest);
    // Zero must survive any scale, while a nonzero value saturates at INT_MIN and vanishes at
    // INT_MAX.
    EXPECT_EQ(mul(zelsMulC_64s_ISfs, 5, 0, INT_MIN), 0);
    EXPECT_EQ(mul(zelsMulC_64s_ISfs, 5, -1, INT_MIN), lowest);
    EXPECT_EQ(mul(zelsMulC_64s_ISfs, 5, -1, INT_MAX), 0);
    // The result 2^63 - 3 needs more digits than a double holds, so the product can't simply be
    // formed in double precision.
    EXPECT_EQ(mul(zelsMulC_64f64s_ISfs, 0.5, highest - 2, -1), highest - 2);
    EXPECT_EQ(mul(zelsMulC_64f64s_ISfs, 0.5, 0, -20000), 0);
    EXPECT_EQ(mul(zelsMulC_64f64s_ISfs, NAN, 7, 0), lowest);
    EXPECT_EQ(mul(zelsMulC_64f64s_ISfs, INFINITY, 7, 0), highest);
    EXPECT_EQ(mul(zelsDivC_64s_ISfs, 2, 7, 0), 4);
    // The negated lowest value would be 2^63, one more than the type holds, so it is limited.
    EXPECT_EQ(mul(zelsDivC_64s_ISfs, -1, lowest, 0), highest);
    EXPECT_EQ(mul(zelsDivC_64s_ISfs, 1, 5, 1), 2);
    EXPECT_EQ(mul(zelsDivC_64s_ISfs, 1, 0, INT_MIN), 0);
    EXPECT_EQ(mul(zelsDivC_64s_ISfs, 1, 5, INT_MIN), highest);
    EXPECT_EQ(mul(zelsDivC_64s_ISfs, 1, 5, INT_MAX), 0);
    Zel64s x[] = {0, 3, -3};
    // Here a zero constant only warns, and the elements saturate by their own sign, with 0 / 0
    // giving 0. The 16-bit and byte versions return an error instead.
    EXPECT_EQ(zelsDivC_64s_ISfs(0, x, 3, 5), zelWarnDivByZero);
    EXPECT_TRUE(x[0] == 0 && x[1] == highest && x[2] == lowest);
    EXPECT_EQ(zelsDivC_64s_ISfs(0, x, Zel32u(-1), 5), zelErrSize);
}

static Zel32fc operator/(Zel32fc x, Zel32fc d)
{
    // The sum of squares stays in single precision, so a divisor such as 1e-30 has a sum of 0 and
    // acts as zero. In the double version below it does not.
    const float m = d.re * d.re + d.im * d.im;
    return {(x.re * d.re + x.im * d.im) / m, (x.im * d.re - x.re * d.im) / m};
}
static Zel64fc operator/(Zel64fc x, Zel64fc d)
{
    const double m = d.re * d.re + d.im * d.im;
    return {(x.re * d.re + x.im * d.im) / m, (x.im * d.re - x.re * d.im) / m};
}

TEST(Quotient, Floats)
{
    // The divisor comes first in the argument lists, so the lambda swaps the operands back.
    const auto divided = [](auto d, auto x) { return x / d; };
    checkElements<Zel32f, Zel32f, Zel32f>(zelsDiv_32f, divided);
    checkElements<Zel32fc, Zel32fc, Zel32fc>(zelsDiv_32fc, divided);
    checkElements<Zel64fc, Zel64fc, Zel64fc>(zelsDiv_64fc, divided);
    checkElements<Zel32f, Zel32f, Zel32f>(
        [](const Zel32f* a, const Zel32f*, Zel32f* d, int n) { return zelsDivCRev_32f(a, 3, d, n); },
        [](float a, float) { return 3 / a; });
}

TEST(Quotient, OfAConstantInPlace)
{
    Zel16u x[] = {1, 3, 0, 2};
    EXPECT_EQ(zelsDivCRev_16u_I(7, x, 4), zelWarnDivByZero);
    // 7/3 is rounded down to 2 and 7/2 = 3.5 goes to the even 4, while the zero divisor gives the
    // largest value.
    EXPECT_TRUE(x[0] == 7 && x[1] == 2 && x[2] == 65535 && x[3] == 4);
    Zel16u zero[] = {1, 0};
    EXPECT_EQ(zelsDivCRev_16u_I(0, zero, 2), zelWarnDivByZero);
    EXPECT_TRUE(zero[0] == 0 && zero[1] == 0);
    Zel32f y[] = {2, -4};
    EXPECT_EQ(zelsDivCRev_32f_I(1, y, 2), zelOk);
    EXPECT_TRUE(y[0] == 0.5f && y[1] == -0.25f);
}

// Every place in a vector and beside it.
TEST(Quotient, FloatsByZero)
{
    // Clears the sticky status flags but keeps the control bits, so that flags found after a call
    // were raised by it.
    const unsigned csr = _mm_getcsr() & ~0x3Fu;
    for (int n : {5, 9}) {
        for (int i = 0; i < n; ++i) {
            // The unary plus turns the lambda into a function pointer, giving the list one element
            // type. The dividends are all equal within a case, so x[0] can serve as the constant.
            for (auto function : {zelsDiv_32f, +[](const Zel32f*d, const Zel32f*x, Zel32f*q, int len) {
                                      return zelsDivCRev_32f(d, x[0], q, len);
                                  }}) {
                // Each row is divisor, dividend and wanted quotient. The sign of a zero divisor is
                // ignored: 5 / -0 is plus infinity, where ordinary division would give minus
                // infinity.
                const float cases[][3] = {
                    {0, 5, INFINITY}, {-0.f, 5, INFINITY}, {-0.f, -5, -INFINITY}, {0, 0, NAN}, {0, NAN, NAN}};
                for (auto& c : cases) {
                    std::vector<float> d(size_t(n), 2), x(size_t(n), c[1]), q(x);
                    d[size_t(i)] = c[0];
                    _mm_setcsr(csr);
                    EXPECT_EQ(function(d.data(), x.data(), q.data(), n), zelWarnDivByZero);
#ifndef __clang__ // which divides first and chooses afterwards
                    // Neither an invalid operation nor a division by zero may leave its flag set,
                    // even though a divisor was zero.
                    EXPECT_EQ(_mm_getcsr() & 5, 0u);
#endif
                    for (int k = 0; k < n; ++k) {
                        const float wanted = k == i ? c[2] : c[1] / 2;
                        ASSERT_TRUE(std::isnan(wanted) ? std::isnan(q[size_t(k)]) : q[size_t(k)] == wanted) << k;
                    }
                }
            }
            // (4 + 6i) / 2i is 3 - 2i. These values are exact, so the elements beside the zero
            // divisor can be compared without a tolerance.
            std::vector<Zel32fc> d(size_t(n), {0, 2}), x(size_t(n), {4, 6});
            std::vector<Zel64fc> d2(size_t(n), {0, 2}), x2(size_t(n), {4, 6});
            // 1e-30 isn't zero, but its square underflows in single precision, so it must warn and
            // give NaN in both parts.
            d[size_t(i)] = {1e-30f, 0};
            d2[size_t(i)] = {0, 0};
            EXPECT_EQ(zelsDiv_32fc_I(d.data(), x.data(), n), zelWarnDivByZero);
            EXPECT_EQ(zelsDiv_64fc_I(d2.data(), x2.data(), n), zelWarnDivByZero);
            for (int k = 0; k < n; ++k) {
                ASSERT_TRUE(k == i ? std::isnan(x[size_t(k)].re) && std::isnan(x[size_t(k)].im)
                                   : x[size_t(k)].re == 3 && x[size_t(k)].im == -2);
                ASSERT_TRUE(k == i ? std::isnan(x2[size_t(k)].re) && std::isnan(x2[size_t(k)].im)
                                   : x2[size_t(k)].re == 3 && x2[size_t(k)].im == -2);
            }
        }
    }
    const Zel32f zero = 0;
    Zel32f nan;
    EXPECT_EQ(zelsDiv_32f(&zero, &zero, &nan, 1), zelWarnDivByZero);
    // A NaN equals nothing, itself included, so the exact pattern is compared as bytes.
    const uint32_t bits = 0x7FBFFFFF;
    EXPECT_EQ(std::memcmp(&nan, &bits, 4), 0);
    // Large and infinite numbers divide like others.
    const Zel32f d[] = {0x1p127f, 3, INFINITY, 1e-40f}, x[] = {0x1p127f, INFINITY, 5, 0};
    Zel32f q[4];
    EXPECT_EQ(zelsDiv_32f(d, x, q, 4), zelOk);
    EXPECT_TRUE(q[0] == 1 && std::isinf(q[1]) && q[2] == 0 && q[3] == 0);
}

TEST(Quotient, Doubles)
{
    const std::vector<double> d = random<double>(100, 1), x = random<double>(100, 2);
    for (size_t gap : {0, 8, 3}) {
        const Vector<double> divisors(d), dividends(x), q(100, gap);
        EXPECT_EQ(zelsDiv_64f(divisors, dividends, q, 100), zelOk);
        for (size_t i = 0; i < 100; ++i) {
            // The quotient may be off by 12 units of 2^-53 relative to the plain division; it need
            // not be correctly rounded.
            ASSERT_NEAR(q.at(i) / (x[i] / d[i]), 1, 12 * 0x1p-53);
            uint64_t bits;
            const double value = q.at(i);
            std::memcpy(&bits, &value, 8);
            if (variant() == 0 && i > 0 && i < 88) {
                ASSERT_EQ(bits & 3, 0u) << i;
            }
        }
        // The in-place call overwrites the dividends, so it follows the comparisons. With no gap
        // it has to repeat the earlier results exactly.
        EXPECT_EQ(zelsDiv_64f_I(divisors, dividends, 100), zelOk);
        if (gap == 0) {
            EXPECT_EQ(dividends.values(), q.values());
        }
    }
    // Eight quotients share a division. Products on the way that leave the range of normal numbers must not show.
    for (double small : {1e-160, 1e-300, 1e-310, 1e160, 1e308}) {
        double divisors[8], dividends[8], q[8];
        // The bits of mask mix small divisors with reciprocal ones in each possible arrangement of
        // the eight places.
        for (int mask = 0; mask < 256; ++mask) {
            // The max keeps the reciprocal finite: 1 / 1e-310 would overflow, so 1e300 is used for
            // it.
            for (int i = 0; i < 8; ++i)
                divisors[i] = mask >> i & 1 ? small : 1 / std::max(small, 1e-300), dividends[i] = i % 3;
            EXPECT_EQ(zelsDiv_64f(divisors, dividends, q, 8), zelOk);
            for (int i = 0; i < 8; ++i) {
                const double wanted = dividends[i] / divisors[i];
                // Equality is tried first because the ratio is NaN when both values are zero or
                // both infinite, as with 1 / 1e-310.
                ASSERT_TRUE(q[i] == wanted || std::fabs(q[i] / wanted - 1) < 12 * 0x1p-53) << q[i] << " for " << wanted;
            }
        }
    }
    uint64_t ones[8];
    // A double with all its bits set is a NaN. NaN dividends have to stay NaN and don't count as a
    // zero divisor.
    std::fill(ones, ones + 8, ~uint64_t(0));
    double divisors[] = {1, 2, 3, 4, 5, 6, 7, 8}, q[8];
    std::memcpy(q, ones, sizeof q);
    EXPECT_EQ(zelsDiv_64f_I(divisors, q, 8), zelOk);
    for (double y : q) EXPECT_TRUE(std::isnan(y));
    divisors[5] = -0.0;
    std::fill(q, q + 8, 7);
    EXPECT_EQ(zelsDiv_64f_I(divisors, q, 8), zelWarnDivByZero);
    // Place 5 is wanted separately because 7 / -0.0 would be minus infinity. The other seven must
    // match plain division exactly, although they share the vector with a zero divisor.
    for (int i = 0; i < 8; ++i) EXPECT_EQ(q[i], i == 5 ? INFINITY : 7 / divisors[i]);
}

TEST(Quotient, FloatsByConstants)
{
    const Vector<Zel32f> x({0, 3, NAN, -1}), q(4);
    EXPECT_EQ(zelsDivC_32f(x, -0.f, q, 4), zelErrDivByZero);
    EXPECT_EQ(zelsDivC_32f(x, 0, q, 0), zelErrSize);
    EXPECT_EQ(zelsDivC_32f(x, 3, q, 4), zelOk);
    // The wanted value is a product with the rounded reciprocal, not -1 / 3 itself.
    EXPECT_EQ(q.at(3), -1 * (1 / 3.f));
    EXPECT_EQ(zelsDivC_32f(x, INFINITY, q, 4), zelOk);
    // The element at 2 is NaN, and a product with the reciprocal 0 would leave it NaN. An infinite
    // constant has to give 0 there too.
    EXPECT_EQ(q.at(2), 0);
    // The reciprocal of this one is infinite.
    EXPECT_EQ(zelsDivC_32f(x, 1e-40f, q, 4), zelOk);
    // Zero times an infinite reciprocal would be NaN, so the 0 shows that such a constant is
    // handled another way.
    EXPECT_EQ(q.at(0), 0);
    EXPECT_TRUE(std::isinf(q.at(1)));
    Zel64f y = 1e-310;
    EXPECT_EQ(zelsDivC_64f_I(1e-310, &y, 1), zelOk);
    EXPECT_EQ(y, 1);
    Zel32fc c[] = {{4, 6}, {1, 0}};
    EXPECT_EQ(zelsDivC_32fc_I({0, 2}, c, 2), zelOk);
    EXPECT_TRUE(c[0].re == 3 && c[0].im == -2 && c[1].re == 0 && c[1].im == -0.5f);
    EXPECT_EQ(zelsDivC_32fc_I({1e-30f, 0}, c, 2), zelErrDivByZero);
    // The square of 1e-20 is about 1e-40, subnormal but not zero, so the constant is accepted. So
    // few digits remain in it that the next check needs a wide tolerance. c[0] still holds 3 - 2i,
    // as the failed call left it alone.
    EXPECT_EQ(zelsDivC_32fc_I({1e-20f, 0}, c, 2), zelOk);
    EXPECT_NEAR(c[0].re, 3e20f, 1e17f);
    Zel64fc c2[] = {{4, 6}};
    EXPECT_EQ(zelsDivC_64fc_I({0, 2}, c2, 1), zelOk);
    EXPECT_TRUE(c2[0].re == 3 && c2[0].im == -2);
}

template <class T>
static void checkNormalize(ZelStatus (*normalize)(const T*, T*, int, T, PartOf<T>), T sub)
{
    const auto model = [=](T a, T) {
        // The reciprocal is rounded in the precision of the parts before multiplying, so the model
        // has the same two roundings as a product and not the single one of a division.
        const PartOf<T> third = 1 / PartOf<T>(3);
        if constexpr (std::is_arithmetic_v<T>)
            return (a - sub) * third;
        else
            return T{(a.re - sub.re) * third, (a.im - sub.im) * third};
    };
    checkElements<T, T, T>([=](const T* a, const T*, T* d, int n) { return normalize(a, d, n, sub, 3); }, model);
}

TEST(Quotient, Normalize)
{
    checkNormalize(zelsNormalize_32f, 0.25f);
    checkNormalize(zelsNormalize_64f, 0.25);
    checkNormalize(zelsNormalize_32fc, {0.25, 2});
    checkNormalize(zelsNormalize_64fc, {0.25, 2});
    for (int sf : scaleFactors)
        checkElements<Zel16sc, Zel16sc, Zel16sc>(
            [=](const Zel16sc* a, const Zel16sc*, Zel16sc* d, int n) {
                return zelsNormalize_16sc_Sfs(a, d, n, {-9, 300}, -14, sf);
            },
            [=](Zel16sc a, Zel16sc) {
                // The subtraction is done in int, where 32767 + 9 can't overflow. The offset is
                // {-9, 300}, hence + 9 and - 300 in the calls below.
                const auto part = [=](int x) {
                    const float y = float(x) * (1 / -14.f) * std::scalbn(1.f, -std::clamp(sf, -99, 99));
                    return Zel16s(std::clamp(std::rint(y), -32768.f, 32767.f));
                };
                return Zel16sc{part(a.re + 9), part(a.im - 300)};
            });

    Zel32f x = 1;
    // A subnormal divisor is refused here as if it were zero, although zelsDivC_32f accepts the
    // same value. 2^-126, the smallest normal number, is the first to pass.
    EXPECT_EQ(zelsNormalize_32f(&x, &x, 1, 0, 1e-40f), zelErrDivByZero);
    EXPECT_EQ(zelsNormalize_32f(&x, &x, 1, 0, 0x1p-126f), zelOk);
    EXPECT_EQ(x, 0x1p126f);
    Zel16s s = 91;
    EXPECT_EQ(zelsNormalize_16s_Sfs(&s, &s, 1, 0, 0, 0), zelErrDivByZero);
    // The refused call before left s at 91. 91 / 14 is exactly 6.5, which would go to the even 6,
    // so the 7 depends on multiplying by the rounded reciprocal.
    EXPECT_EQ(zelsNormalize_16s_Sfs(&s, &s, 1, 0, 14, 0), zelOk);
    EXPECT_EQ(s, 7); // 6.5000005 as products of single precision
}
