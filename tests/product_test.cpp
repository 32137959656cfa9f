// Products and squares.
#include <algorithm>
#include <cmath>

#include "tests/support/elementwise.h"

using namespace zt;

// Textbook products, in which infinities may turn into NaN. The generic lambda in the first test
// picks them up for the complex types.
static Zel32fc operator*(Zel32fc a, Zel32fc b) { return {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re}; }
static Zel64fc operator*(Zel64fc a, Zel64fc b) { return {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re}; }
// Two multiplications. Taking `a` as a complex number with a zero imaginary part would make 0 *
// infinity, a NaN, from an infinite part of b.
static Zel32fc operator*(float a, Zel32fc b) { return {a * b.re, a * b.im}; }

TEST(Product, Floats)
{
    const auto product = [](auto a, auto b) { return a * b; };
    checkVectors(zelsMul_32f, zelsMul_32f_I, product);
    checkVectors(zelsMul_64f, zelsMul_64f_I, product);
    checkVectors(zelsMul_32fc, zelsMul_32fc_I, product);
    checkVectors(zelsMul_64fc, zelsMul_64fc_I, product);
    checkVectors(zelsMul_32f32fc, zelsMul_32f32fc_I, product);
    checkConstants(zelsMulC_32f, zelsMulC_32f_I, product);
    checkConstants(zelsMulC_64f, zelsMulC_64f_I, product);
    checkConstants(zelsMulC_32fc, zelsMulC_32fc_I, product);
    checkConstants(zelsMulC_64fc, zelsMulC_64fc_I, product);
}

TEST(Product, RealConstantsOneAndZeroSkipTheArithmetic)
{
    const float nan = fromBits<float>(0x7F800001); // a signalling one
    const Vector<Zel32f> src({nan, -1, INFINITY, -0.0f}), dst(4);
    EXPECT_EQ(zelsMulC_32f(src, 1, dst, 4), zelOk);
    // A multiplication would turn the signalling NaN into a quiet one, so equal bytes show that a
    // constant of 1 copies.
    EXPECT_EQ(std::memcmp(dst, src, 16), 0);
    // Minus zero counts as zero, and the results are +0 even where the source has a NaN or an
    // infinity.
    EXPECT_EQ(zelsMulC_32f(src, -0.0f, dst, 4), zelOk);
    for (size_t i = 0; i < 4; ++i) EXPECT_TRUE(same(dst.at(i), 0.0f));
    EXPECT_EQ(zelsMulC_32f(src, NAN, dst, 4), zelOk);
    for (size_t i = 0; i < 4; ++i) EXPECT_TRUE(std::isnan(dst.at(i)));

    // Times 1, a vector may lie in read-only memory; times 0, it isn't read.
    static const Zel64f fixed[8] = {1, 2, 3};
    void* const p = const_cast<Zel64f*>(fixed);
    EXPECT_EQ(zelsMulC_64f_I(1, static_cast<Zel64f*>(p), 8), zelOk);
    EXPECT_EQ(zelsMulC_8u_ISfs(1, static_cast<Zel8u*>(p), 8, 0), zelOk);
    EXPECT_EQ(zelsMulC_16s_I(1, static_cast<Zel16s*>(p), 8), zelOk);
    EXPECT_EQ(zelsMulC_16u_ISfs(1, static_cast<Zel16u*>(p), 8, 0), zelOk);
    EXPECT_EQ(zelsMulC_32s_ISfs(1, static_cast<Zel32s*>(p), 8, 0), zelOk);
    EXPECT_EQ(zelsDivC_16u_ISfs(1, static_cast<Zel16u*>(p), 8, 0), zelOk);
    const Vector<Zel16s> x(1), y({5, 6, 7});
    EXPECT_EQ(zelsMulC_16s_Sfs(x + 1, 0, y, 3, -5), zelOk);
    EXPECT_EQ(y.values(), std::vector<Zel16s>(3));
}

// The 64 bits of a long double hold every product.
template <class T, class A, class B>
static T scaledProduct(A a, B b, int sf)
{
    using L = long double;
    if constexpr (std::is_arithmetic<T>::value)
        return scaledTo<T>(L(a) * b, sf);
    else {
        using P = decltype(T::re);
        // A sum is rounded and saturated once, at its end. For (-32768 - 32768i) squared the real
        // part is 2^30 - 2^30 = 0, although either product alone would saturate 16 bits.
        if constexpr (std::is_arithmetic<A>::value)
            return {scaledTo<P>(L(a) * b.re, sf), scaledTo<P>(L(a) * b.im, sf)};
        else
            return {scaledTo<P>(L(a.re) * b.re - L(a.im) * b.im, sf), scaledTo<P>(L(a.re) * b.im + L(a.im) * b.re, sf)};
    }
}

// All pairs of small numbers and of those at the ends of the type.
template <class T>
static void edges(std::vector<T>& a, std::vector<T>& b)
{
    // An integer type has six values, which make 36 pairs. For a complex type, the call for its
    // parts repeats each value six times in a row, so parts[i * 6] picks the six again; they make
    // 36 complex numbers and 1296 pairs.
    const auto all = [] {
        if constexpr (std::is_integral<T>::value)
            return std::vector<T>{std::numeric_limits<T>::min(), std::numeric_limits<T>::max(), 0, 1, T(-1), 3};
        else {
            std::vector<decltype(T::re)> parts, none;
            edges(parts, none);
            std::vector<T> v;
            for (size_t i = 0; i < 6; ++i)
                for (size_t k = 0; k < 6; ++k) v.push_back({parts[i * 6], parts[k * 6]});
            return v;
        }
    }();
    for (T x : all)
        for (T y : all) a.push_back(x), b.push_back(y);
}

// Every scale factor, out of place with random elements, in place with the edges.
template <class A, class B, class D, class Function, class InPlace, class Model>
static void checkScaled(Function function, InPlace inPlace, Model model)
{
    for (int sf : scaleFactors) {
        SCOPED_TRACE(sf);
        checkElements<A, B, D>([=](const A* a, const B* b, D* d, int n) { return function(a, b, d, n, sf); },
                               [=](A a, B b) { return model(a, b, sf); });
        // The in-place form needs one type throughout. For mixed types this branch isn't compiled,
        // so callers can pass nullptr.
        if constexpr (std::is_same<A, B>::value && std::is_same<A, D>::value) {
            std::vector<D> a, b;
            edges(a, b);
            // The second operand is also the destination, so b itself is kept for the model.
            std::vector<D> found = b;
            EXPECT_EQ(inPlace(a.data(), found.data(), int(a.size()), sf), zelOk);
            for (size_t i = 0; i < a.size(); ++i) ASSERT_TRUE(same(found[i], D(model(a[i], b[i], sf)))) << i;
        }
        // A fatal failure inside checkElements ends only that function, so the loop has to ask for
        // it.
        if (testing::Test::HasFatalFailure()) return;
    }
}
// Deduces the types from the function and expects the exact product, rounded once. Functions that
// round otherwise use the overload above with a model of their own.
template <class A, class B, class D, class InPlace>
static void checkScaled(ZelStatus (*function)(const A*, const B*, D*, int, int), InPlace inPlace)
{
    checkScaled<A, B, D>(function, inPlace, [](A a, B b, int sf) { return scaledProduct<D>(a, b, sf); });
}

TEST(Product, ScaledVectors)
{
    checkScaled(zelsMul_8u_Sfs, zelsMul_8u_ISfs);
    checkScaled(zelsMul_16s_Sfs, zelsMul_16s_ISfs);
    checkScaled(zelsMul_16u_Sfs, zelsMul_16u_ISfs);
    checkScaled(zelsMul_16sc_Sfs, zelsMul_16sc_ISfs);
    checkScaled(zelsMul_32sc_Sfs, zelsMul_32sc_ISfs);
    checkScaled(zelsMul_16u16s_Sfs, nullptr);
    checkScaled(zelsMul_16s32s_Sfs, nullptr);
    checkScaled(zelsMul_32s32sc_Sfs, nullptr);
    // Callers know these rounded to 53 bits first.
    checkScaled<Zel32s, Zel32s, Zel32s>(zelsMul_32s_Sfs, zelsMul_32s_ISfs, [](Zel32s a, Zel32s b, int sf) {
        return scaledTo<Zel32s>(double(a) * double(b), sf);
    });
}

template <class T>
static void checkScaledConstant(ZelStatus (*function)(const T*, T, T*, int, int), ZelStatus (*inPlace)(T, T*, int, int),
                                std::vector<T> constants)
{
    // Fits a function with a constant into the check for two vectors. The second vector is
    // ignored; in place it is the destination, so the first is copied over it before the call.
    for (T val : constants)
        checkScaled<T, T, T>([=](const T* a, const T*, T* d, int n, int sf) { return function(a, val, d, n, sf); },
                             [=](const T* a, T* d, int n, int sf) {
                                 std::copy(a, a + n, d);
                                 return inPlace(val, d, n, sf);
                             },
                             [=](T a, T, int sf) { return scaledProduct<T>(a, val, sf); });
}

TEST(Product, ScaledConstants)
{
    checkScaledConstant(zelsMulC_8u_Sfs, zelsMulC_8u_ISfs, {0, 1, 7, 255});
    checkScaledConstant(zelsMulC_16s_Sfs, zelsMulC_16s_ISfs, {0, 1, -3, -32768});
    checkScaledConstant(zelsMulC_16u_Sfs, zelsMulC_16u_ISfs, {0, 1, 300, 65535});
    checkScaledConstant(zelsMulC_32s_Sfs, zelsMulC_32s_ISfs, {0, 1, -3, 1234567891, INT_MIN});
    checkScaledConstant(zelsMulC_16sc_Sfs, zelsMulC_16sc_ISfs, {{1, 0}, {-300, 7}, {0, -32768}, {-32768, -32768}});
    checkScaledConstant(zelsMulC_32sc_Sfs, zelsMulC_32sc_ISfs, {{1, 0}, {-300, 7}, {0, INT_MIN}, {INT_MIN, INT_MIN}});
}

TEST(Product, LowHalf)
{
    // The in-place argument is the same function with its second source as the destination.
    checkScaled<Zel32s, Zel32s, Zel32s>(
        zelsMul_Low_32s_Sfs,
        [](const Zel32s* a, Zel32s* d, int n, int sf) { return zelsMul_Low_32s_Sfs(a, d, d, n, sf); },
        [](Zel32s a, Zel32s b, int sf) {
            // The shift picks 32 bits from the exact product without saturation: 65536 * 65536 =
            // 2^32 gives 0 for a factor of 0 and INT_MIN for a factor of 1.
            const int64_t x = int64_t(a) * b;
            // A left shift by more than 31 leaves only zeros in the low half; there the sign of
            // the product decides instead.
            if (sf < -31) return x > 0 ? INT_MAX : x < 0 ? INT_MIN : 0;
            // Above 62 the result is 0, where shifting a negative product would leave -1. The left
            // shift goes through an unsigned type because a signed one could overflow.
            return sf > 62 ? 0 : Zel32s(uint32_t(sf > 0 ? x >> sf : int64_t(uint64_t(x) << -sf)));
        });
}

TEST(Product, Unscaled)
{
    const auto product = [](auto a, auto b) { return scaledProduct<Zel16s>(a, b, 0); };
    checkElements<Zel16s, Zel16s, Zel16s>(zelsMul_16s, product);
    checkElements<Zel8u, Zel8u, Zel16u>(zelsMul_8u16u, [](int a, int b) { return Zel16u(a * b); });
    checkElements<Zel16s, Zel16s, Zel32f>(zelsMul_16s32f, [](int a, int b) { return Zel32f(a * b); });
    Zel16s x[] = {3, -32768, 200}, y[] = {-5, -32768, 200};
    // y is the destination, so x is unchanged for the next call. Both 32768 * 32768 and 200 * 200
    // = 40000 saturate.
    EXPECT_EQ(zelsMul_16s_I(x, y, 3), zelOk);
    EXPECT_EQ(zelsMulC_16s_I(-2, x, 3), zelOk);
    const Zel16s products[] = {-15, 32767, 32767}, doubled[] = {-6, 32767, -400};
    EXPECT_TRUE(std::equal(y, y + 3, products));
    EXPECT_TRUE(std::equal(x, x + 3, doubled));
}

TEST(Product, FloatsToIntegers)
{
    const auto scaled = [](float x, float val, int sf) {
        Zel16s y;
        EXPECT_EQ(zelsMulC_32f16s_Sfs(&x, val, &y, 1, sf), zelOk);
        return y;
    };
    // Columns are the value, the scale factor and the result. Ties go to the even number: 2.5
    // gives 2, 3 / 2 gives 2 and 3.75 * 2 = 7.5 gives 8. A NaN comes out at the upper end.
    const float cases[][3] = {
        {2.5f, 0, 2},   {-2.5f, 0, -2}, {40000, 0, 32767}, {-INFINITY, 0, -32768}, {NAN, 0, 32767}, {3, 1, 2},
        {3.75f, -1, 8}, {1, 200, 0},    {0, -200, 0},      {-1, INT_MIN, -32768},  {0, INT_MIN, 0}};
    for (auto& c : cases) EXPECT_EQ(scaled(c[0], 1, int(std::max(c[1], -1e9f))), c[2]) << c[0] << " " << c[1];
    // 1e30 * 2^127 is beyond float. A constant scaled in single precision would be infinite, and 0
    // times that a NaN.
    EXPECT_EQ(scaled(0, 1e30f, -127), 0);
    EXPECT_EQ(scaled(-1, 1e30f, -127), -32768);
    EXPECT_EQ(scaled(1, -INFINITY, 0), -32768);
    // A factor of -2 multiplies by 4, which the model folds into the constant.
    checkElements<Zel32f, Zel32f, Zel16s>(
        [](const Zel32f* a, const Zel32f*, Zel16s* d, int n) { return zelsMulC_32f16s_Sfs(a, 7777, d, n, -2); },
        [](float a, float) { return Zel16s(std::rint(a * (4 * 7777))); });
    checkElements<Zel32f, Zel32f, Zel16s>(
        [](const Zel32f* a, const Zel32f*, Zel16s* d, int n) { return zelsMulC_Low_32f16s(a, 7777, d, n); },
        [](float a, float) { return Zel16s(std::rint(a * 7777)); });
    // 40000 fits 32 bits and saturates upwards, while 3e9 doesn't and comes out at the lower end,
    // as does the NaN. The Sfs function above gives 32767 for a NaN, so the two aren't
    // interchangeable.
    const Zel32f x[] = {40000, 3e9f, NAN, -40000};
    Zel16s y[4];
    EXPECT_EQ(zelsMulC_Low_32f16s(x, 1, y, 4), zelOk);
    EXPECT_TRUE(y[0] == 32767 && y[1] == -32768 && y[2] == -32768 && y[3] == -32768);
}

template <class T>
static void checkSquares(ZelStatus (*function)(const T*, T*, int), ZelStatus (*inPlace)(T*, int), T (*square)(T))
{
    checkElements<T, T, T>([=](const T* a, const T*, T* d, int n) { return function(a, d, n); },
                           [=](T a, T) { return square(a); });
    // The source is copied to the destination first, so the in-place function can go through the
    // same check as the other.
    checkElements<T, T, T>(
        [=](const T* a, const T*, T* d, int n) {
            std::memmove(static_cast<void*>(d), a, size_t(n) * sizeof(T));
            return inPlace(d, n);
        },
        [=](T a, T) { return square(a); });
}

TEST(Product, Squares)
{
    checkSquares<Zel32f>(zelsSqr_32f, zelsSqr_32f_I, [](float a) { return a * a; });
    checkSquares<Zel64f>(zelsSqr_64f, zelsSqr_64f_I, [](double a) { return a * a; });
    // The factored real part rounds differently from re * re - im * im. Single precision expects
    // it in both variants, double precision only in a nonzero one.
    checkSquares<Zel32fc>(zelsSqr_32fc, zelsSqr_32fc_I, [](Zel32fc a) {
        return Zel32fc{(a.re + a.im) * (a.re - a.im), 2 * (a.re * a.im)};
    });
    checkSquares<Zel64fc>(zelsSqr_64fc, zelsSqr_64fc_I, [](Zel64fc a) {
        return Zel64fc{variant() ? (a.re + a.im) * (a.re - a.im) : a.re * a.re - a.im * a.im, 2 * (a.re * a.im)};
    });
    // An overflow of im + im must not reach the result, wherever the element stands.
    const Vector<Zel32fc> large(std::vector<Zel32fc>(9, {0, 3e38f}));
    // 3e38 + 3e38 is infinite in single precision, and 0 times that a NaN, while 2 * (0 * 3e38) is
    // 0.
    EXPECT_EQ(zelsSqr_32fc_I(large, 9), zelOk);
    for (size_t i = 0; i < 9; ++i) EXPECT_EQ(large.at(i).im, 0);

    // 181 * 181 / 2 = 16380.5 and 9 / 2 = 4.5 are ties and go to the even number; the third
    // saturates.
    const Zel16s x[] = {181, 3, -32768};
    Zel16s y[3];
    EXPECT_EQ(zelsSqr_16s_Sfs(x, y, 3, 1), zelOk);
    const Zel16s halves[] = {16380, 4, 32767};
    EXPECT_TRUE(std::equal(y, y + 3, halves));
    // Divided by 65536, 182 * 182 = 33124 is just over a half and gives 1, while 181 * 181 = 32761
    // is just under and gives 0.
    Zel16u u[] = {65535, 182, 181};
    EXPECT_EQ(zelsSqr_16u_ISfs(u, 3, 16), zelOk);
    EXPECT_TRUE(u[0] == 65534 && u[1] == 1 && u[2] == 0);
    Zel8u b[] = {16, 15, 0};
    EXPECT_EQ(zelsSqr_8u_ISfs(b, 3, 0), zelOk);
    EXPECT_TRUE(b[0] == 255 && b[1] == 225 && b[2] == 0);
    // The real part 2^30 - 2^30 is 0 and the imaginary part 2^31 saturates; (1 + 2i) squared is -3
    // + 4i.
    Zel16sc c[] = {{-32768, -32768}, {1, 2}};
    EXPECT_EQ(zelsSqr_16sc_ISfs(c, 2, 0), zelOk);
    EXPECT_TRUE(c[0].re == 0 && c[0].im == 32767 && c[1].re == -3 && c[1].im == 4);
}

// The product of two half spectra, or with the conjugate of the second, position by position.
template <class T>
static std::vector<T> spectrumProduct(bool perm, bool conjugate, const std::vector<T>& a, const std::vector<T>& b)
{
    const size_t n = a.size();
    std::vector<T> d(n);
    // Pairs of real and imaginary part start at 1, or at 2 in the perm order with an even length,
    // where 0 and 1 are both real. For n = 6, pack has the pairs (1, 2) and (3, 4) and a real 5;
    // perm has (2, 3) and (4, 5).
    const size_t first = perm && n % 2 == 0 ? 2 : 1;
    // Final for the real elements; the next loop overwrites the pairs.
    for (size_t i = 0; i < n; ++i) d[i] = a[i] * b[i];
    for (size_t i = first; i + 1 < n; i += 2) {
        const T im = conjugate ? -b[i + 1] : b[i + 1];
        d[i] = a[i] * b[i] - a[i + 1] * im;
        d[i + 1] = a[i] * im + a[i + 1] * b[i];
    }
    return d;
}

template <class T>
static void checkSpectrum(bool perm, bool conjugate, ZelStatus (*function)(const T*, const T*, T*, int),
                          ZelStatus (*inPlace)(const T*, T*, int))
{
    for (size_t n = 1; n < 24; ++n) {
        SCOPED_TRACE(n);
        const Vector<T> a(random<T>(n, 1), n % 9), b(random<T>(n, 2), n % 5), d(n, n % 7);
        const std::vector<T> wanted = spectrumProduct(perm, conjugate, a.values(), b.values());
        if (function) {
            EXPECT_EQ(function(a, b, d, int(n)), zelOk);
            EXPECT_EQ(d.values(), wanted);
            const Vector<T> over(a.values());
            EXPECT_EQ(function(over, b, over, int(n)), zelOk);
            EXPECT_EQ(over.values(), wanted);
        }
        // Writes to b, so it has to come after the calls that read b as a source.
        EXPECT_EQ(inPlace(a, b, int(n)), zelOk);
        EXPECT_EQ(b.values(), wanted);
    }
}

TEST(Product, Spectra)
{
    checkSpectrum(false, false, zelsMulPack_32f, zelsMulPack_32f_I);
    checkSpectrum(false, false, zelsMulPack_64f, zelsMulPack_64f_I);
    checkSpectrum(true, false, zelsMulPerm_32f, zelsMulPerm_32f_I);
    checkSpectrum(true, false, zelsMulPerm_64f, zelsMulPerm_64f_I);
    checkSpectrum<Zel32f>(false, true, nullptr, zelsMulPackConj_32f_I);
    checkSpectrum<Zel64f>(false, true, nullptr, zelsMulPackConj_64f_I);
    EXPECT_EQ(zelsMulPerm_32f(nullptr, nullptr, nullptr, 0), zelErrNullPtr);
}

TEST(Product, ScaledSpectraRoundDown)
{
    for (int sf : scaleFactors) {
        for (size_t n = 1; n < 24; ++n) {
            for (bool perm : {false, true}) {
                std::vector<Zel16s> a = elements<Zel16s>(n, unsigned(n)), b = elements<Zel16s>(n, unsigned(n) + 3);
                // Two neighbours of -32768 form a pair in either order, and the imaginary part of
                // its product is 2^31.
                if (n > 6) a[3] = a[4] = a[5] = b[3] = b[4] = b[5] = -32768;
                std::vector<long double> wanted =
                    spectrumProduct<long double>(perm, false, {a.begin(), a.end()}, {b.begin(), b.end()});
                std::vector<Zel16s> d(n);
                for (long double& x : wanted) {
                    // Rounding down makes the difference visible: with a factor of 17, 2^31 would
                    // give 16384, and 2^31 - 1 gives 16383.
                    x = std::min(x, 2147483647.L); // 2^31 counts as one less
                    x = scaledTo<Zel16s>(x, sf, rounding::down);
                }
                EXPECT_EQ((perm ? zelsMulPerm_16s_Sfs : zelsMulPack_16s_Sfs)(a.data(), b.data(), d.data(), int(n), sf),
                          zelOk);
                // Overwrites b, so it follows the call that reads b, and the wanted products are
                // taken before both.
                EXPECT_EQ((perm ? zelsMulPerm_16s_ISfs : zelsMulPack_16s_ISfs)(a.data(), b.data(), int(n), sf), zelOk);
                ASSERT_EQ(d, b);
                ASSERT_EQ(std::vector<long double>(d.begin(), d.end()), wanted) << n << " " << sf;
            }
        }
    }
}
