// Forms of a function that must agree with the one that its family's tests hold against a model.
#include "tests/support/elementwise.h"

using namespace zt;

// Being odd, this leaves a remainder behind a loop that takes 2, 4, 8 or more elements at a time.
static constexpr int n = 37;

template <class T>
static void expectSame(const std::vector<T>& a, const std::vector<T>& b)
{
    // Both vectors must hold n elements. The assertion leaves just this helper, so the caller runs
    // on after a mismatch.
    for (int i = 0; i < n; ++i) ASSERT_TRUE(same(a[i], b[i])) << "element " << i;
}

// `more` are the arguments behind the length.
template <class A, class T, class... More>
static void twoVectors(ZelStatus (*function)(const A*, const T*, T*, int, More...),
                       ZelStatus (*inPlace)(const A*, T*, int, More...), More... more)
{
    const std::vector<A> a = elements<A>(n, 1);
    std::vector<T> b = elements<T>(n, 2), wanted(n);
    // The out-of-place form has to run first, because the in-place one overwrites `b`, its second
    // operand.
    const ZelStatus status = function(a.data(), b.data(), wanted.data(), n, more...);
    // A status above zelOk passes too, but the in-place form must then return the very same one.
    ASSERT_GE(status, zelOk);
    EXPECT_EQ(inPlace(a.data(), b.data(), n, more...), status);
    expectSame(b, wanted);
}

template <class T, class... More>
static void withConstant(ZelStatus (*function)(const T*, T, T*, int, More...),
                         ZelStatus (*inPlace)(T, T*, int, More...), More... more)
{
    const T val = random<T>(1, 5)[0];
    std::vector<T> x = random<T>(n), wanted(n);
    // Stricter than twoVectors: a constant operand has to give zelOk itself, in both forms.
    ASSERT_EQ(function(x.data(), val, wanted.data(), n, more...), zelOk);
    EXPECT_EQ(inPlace(val, x.data(), n, more...), zelOk);
    expectSame(x, wanted);
}

TEST(Forms, InPlaceIsOutOfPlace)
{
    twoVectors(zelsMul_32s32sc_Sfs, zelsMul_32s32sc_ISfs, 31);
    twoVectors(zelsDiv_8u_Sfs, zelsDiv_8u_ISfs, -3);
    twoVectors(zelsDiv_16s_Sfs, zelsDiv_16s_ISfs, -3);
    twoVectors(zelsDiv_16u_Sfs, zelsDiv_16u_ISfs, -3);
    twoVectors(zelsDiv_32s_Sfs, zelsDiv_32s_ISfs, -3);
    twoVectors(zelsDiv_32f, zelsDiv_32f_I);
    // The rounding mode is cast because `More` is deduced from the function types and from these
    // arguments alike; an enumerator would deduce a type other than int and the call would not
    // compile.
    twoVectors(zelsDiv_Round_8u_Sfs, zelsDiv_Round_8u_ISfs, int(zelRoundModeZero), -2);
    twoVectors(zelsDiv_Round_16u_Sfs, zelsDiv_Round_16u_ISfs, int(zelRoundModeHalfAway), -1);
    withConstant(zelsDivC_16sc_Sfs, zelsDivC_16sc_ISfs, -10);
    withConstant(zelsDivC_32f, zelsDivC_32f_I);
    withConstant(zelsDivC_64f, zelsDivC_64f_I);
    withConstant(zelsDivC_32fc, zelsDivC_32fc_I);
    withConstant(zelsDivC_64fc, zelsDivC_64fc_I);
}

template <class T>
static void squares(ZelStatus (*square)(const T*, T*, int, int), ZelStatus (*inPlace)(T*, int, int),
                    ZelStatus (*multiply)(const T*, const T*, T*, int, int), int scaleFactor)
{
    std::vector<T> x = elements<T>(n, 3), y(n), wanted(n);
    // The product and the out-of-place square read `x` before the in-place square destroys it, so
    // the order of these three calls matters.
    ASSERT_EQ(multiply(x.data(), x.data(), wanted.data(), n, scaleFactor), zelOk);
    EXPECT_EQ(square(x.data(), y.data(), n, scaleFactor), zelOk);
    EXPECT_EQ(inPlace(x.data(), n, scaleFactor), zelOk);
    expectSame(y, wanted);
    expectSame(x, wanted);
}

TEST(Forms, SquaresAreProducts)
{
    squares(zelsSqr_8u_Sfs, zelsSqr_8u_ISfs, zelsMul_8u_Sfs, 7);
    squares(zelsSqr_16s_Sfs, zelsSqr_16s_ISfs, zelsMul_16s_Sfs, 14);
    squares(zelsSqr_16u_Sfs, zelsSqr_16u_ISfs, zelsMul_16u_Sfs, 15);
    squares(zelsSqr_16sc_Sfs, zelsSqr_16sc_ISfs, zelsMul_16sc_Sfs, 15);
}

TEST(Forms, OtherTypesOfOneFormula)
{
    Zel32fc z = {5, -1};
    Zel64f x = 5;
    // Subtracts, then divides, with source and destination the same: (5 - 1) / 4 = 1 and (-1 - 2)
    // / 4 = -0.75. The real form below gives (5 - 2) / 4 = 0.75.
    EXPECT_EQ(zelsNormalize_32fc(&z, &z, 1, {1, 2}, 4), zelOk);
    EXPECT_EQ(zelsNormalize_64f(&x, &x, 1, 2, 4), zelOk);
    EXPECT_TRUE(same(z, Zel32fc{1, -0.75f}));
    EXPECT_EQ(x, 0.75);

    const Zel32f re = 3, im = -4;
    // The same point, 3 - 4i, for both layouts: magnitude 5 and the angle of atan2(-4, 3), about
    // -0.927. Just the tolerance differs with the precision.
    const Zel64fc both = {re, im};
    Zel32f magnitude32, phase32;
    Zel64f magnitude64, phase64;
    EXPECT_EQ(zelsCartToPolar_32f(&re, &im, &magnitude32, &phase32, 1), zelOk);
    EXPECT_EQ(zelsCartToPolar_64fc(&both, &magnitude64, &phase64, 1), zelOk);
    EXPECT_NEAR(magnitude32, 5, 1e-6);
    EXPECT_NEAR(magnitude64, 5, 1e-14);
    EXPECT_NEAR(phase32, -0.927295218001612, 1e-6);
    EXPECT_NEAR(phase64, -0.927295218001612, 1e-14);
}
