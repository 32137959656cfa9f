// Sums, differences and absolute values.
#include <cfenv>
#include <cmath>
#include <initializer_list>

#include "tests/support/elementwise.h"

using namespace zt;

// Complex vectors are tested as vectors of their parts.
template <class T, class Part>
static T* as(const Vector<Part>& v)
{
    // The vector first yields a pointer to its parts, which is then taken for one to T. So v must
    // hold partCount<T> parts for each element of T, real before imaginary, as the callers arrange
    // with parts = n * partCount<T>.
    return reinterpret_cast<T*>(static_cast<Part*>(v));
}

// Every scale factor, each with another length and other addresses.
template <class T, class Exact>
static void checkVectors(ZelStatus (*function)(const T*, const T*, T*, int, int),
                         ZelStatus (*inPlace)(const T*, T*, int, int), Exact exact)
{
    using Part = PartOf<T>;
    size_t k = 0;
    for (int sf : scaleFactors) {
        SCOPED_TRACE(sf);
        // Lengths run from 1 to 41. As 7 and 41 have no common factor, none comes back before 41
        // scale factors have passed: k = 1 gives 8, k = 2 gives 15 and k = 6 gives 42 % 41 + 1 =
        // 2. The different remainders of k below shift the four vectors against each other.
        const size_t n = ++k * 7 % 41 + 1, parts = n * partCount<T>;
        const Vector<Part> a(elements<Part>(parts, unsigned(k)), k % 5), b(elements<Part>(parts, 99), k % 7);
        // The function in place takes its second operand from the vector it overwrites, so srcDst
        // starts as a copy of b and must end as the same `wanted`.
        const Vector<Part> d(parts, k % 8), srcDst(b.values(), k % 3);
        std::vector<Part> wanted(parts);
        // Sums and differences of complex numbers don't mix real and imaginary parts, so one model
        // of single parts serves real and complex T. A product couldn't be tested this way.
        for (size_t i = 0; i < parts; ++i) wanted[i] = scaledTo<Part>(exact(a.at(i), b.at(i)), sf);
        ASSERT_EQ(function(as<T>(a), as<T>(b), as<T>(d), int(n), sf), zelOk);
        ASSERT_EQ(d.values(), wanted);
        ASSERT_EQ(inPlace(as<T>(a), as<T>(srcDst), int(n), sf), zelOk);
        ASSERT_EQ(srcDst.values(), wanted) << "in place";
    }
}
// Like checkVectors, but the second operand is a single element. In place the constant comes first
// and the vector holds the first operand, so here srcDst is a copy of a.
template <class T, class Exact>
static void checkConstants(ZelStatus (*function)(const T*, T, T*, int, int), ZelStatus (*inPlace)(T, T*, int, int),
                           Exact exact)
{
    using Part = PartOf<T>;
    size_t k = 0;
    for (int sf : scaleFactors) {
        SCOPED_TRACE(sf);
        const size_t n = ++k * 7 % 41 + 1, parts = n * partCount<T>;
        const Vector<Part> a(elements<Part>(parts, unsigned(k)), k % 5), d(parts, k % 8), srcDst(a.values(), k % 3);
        // One element of T: one part, or two if T is complex. Its seed equals that of a while k is
        // below 5, then runs ahead by one more at each multiple of 5, so the pairs of operands
        // change.
        const Vector<Part> val(elements<Part>(partCount<T>, unsigned(k + k / 5)));
        std::vector<Part> wanted(parts);
        // i % val.size() repeats the constant along the vector. For a complex T even places get
        // its real part and odd places its imaginary one.
        for (size_t i = 0; i < parts; ++i) wanted[i] = scaledTo<Part>(exact(a.at(i), val.at(i % val.size())), sf);
        ASSERT_EQ(function(as<T>(a), *as<T>(val), as<T>(d), int(n), sf), zelOk);
        ASSERT_EQ(d.values(), wanted);
        ASSERT_EQ(inPlace(*as<T>(val), as<T>(srcDst), int(n), sf), zelOk);
        ASSERT_EQ(srcDst.values(), wanted) << "in place";
    }
}

// `check` is the name of a function template, which finds T from the signatures it is handed. The
// last call has no semicolon, since the place of use supplies it.
#define FOR_INTEGERS(check, name, exact)                                                                               \
    check(zels##name##_8u_Sfs, zels##name##_8u_ISfs, exact);                                                           \
    check(zels##name##_16s_Sfs, zels##name##_16s_ISfs, exact);                                                         \
    check(zels##name##_16u_Sfs, zels##name##_16u_ISfs, exact);                                                         \
    check(zels##name##_32s_Sfs, zels##name##_32s_ISfs, exact);                                                         \
    check(zels##name##_16sc_Sfs, zels##name##_16sc_ISfs, exact);                                                       \
    check(zels##name##_32sc_Sfs, zels##name##_32sc_ISfs, exact)

TEST(Arith, ScaledIntegers)
{
    // The parts have at most 32 bits, so in long long no sum or difference overflows, and scaledTo
    // sees the exact value before it rounds and saturates.
    const auto sum = [](long long a, long long b) { return a + b; };
    const auto firstLess = [](long long a, long long b) { return a - b; };
    const auto secondLess = [](long long a, long long b) { return b - a; };
    FOR_INTEGERS(checkVectors, Add, sum);
    // Sub takes its first source from its second, hence b - a. SubC takes the constant from the
    // element, and SubCRev the element from the constant.
    FOR_INTEGERS(checkVectors, Sub, secondLess);
    FOR_INTEGERS(checkConstants, AddC, sum);
    FOR_INTEGERS(checkConstants, SubC, firstLess);
    FOR_INTEGERS(checkConstants, SubCRev, secondLess);
}

// Every alignment and every length, for one function of each width.
TEST(Arith, ScaledIntegersAnywhere)
{
    // `zero` is there only for its type; its value isn't used.
    const auto check = [](auto function, auto zero) {
        using T = decltype(zero);
        // A scale factor of 1 halves the sums, so odd ones need rounding. The sum is formed in
        // long long because a + b may exceed what T, or an int, can hold.
        checkElements<T, T, T>([=](const T* a, const T* b, T* d, int n) { return function(a, b, d, n, 1); },
                               [](T a, T b) { return scaledTo<T>((long long)a + b, 1); });
    };
    check(zelsAdd_8u_Sfs, Zel8u());
    check(zelsAdd_16u_Sfs, Zel16u());
    check(zelsAdd_32s_Sfs, Zel32s());
}

// With these the generic models in the test of floats work on whole complex elements as well as on
// real ones.
static Zel32fc operator+(Zel32fc a, Zel32fc b) { return {a.re + b.re, a.im + b.im}; }
static Zel64fc operator+(Zel64fc a, Zel64fc b) { return {a.re + b.re, a.im + b.im}; }
static Zel32fc operator-(Zel32fc a, Zel32fc b) { return {a.re - b.re, a.im - b.im}; }
static Zel64fc operator-(Zel64fc a, Zel64fc b) { return {a.re - b.re, a.im - b.im}; }

#define FOR_FLOATS(check, name, model)                                                                                 \
    check(zels##name##_32f, zels##name##_32f_I, model);                                                                \
    check(zels##name##_64f, zels##name##_64f_I, model);                                                                \
    check(zels##name##_32fc, zels##name##_32fc_I, model);                                                              \
    check(zels##name##_64fc, zels##name##_64fc_I, model)

TEST(Arith, Floats)
{
    // auto keeps the model in the precision of its operands: a sum of floats is a float, not a
    // double that is rounded later.
    const auto sum = [](auto a, auto b) { return a + b; };
    const auto firstLess = [](auto a, auto b) { return a - b; };
    const auto secondLess = [](auto a, auto b) { return b - a; };
    FOR_FLOATS(checkVectors, Add, sum);
    FOR_FLOATS(checkVectors, Sub, secondLess);
    FOR_FLOATS(checkConstants, AddC, sum);
    FOR_FLOATS(checkConstants, SubC, firstLess);
    FOR_FLOATS(checkConstants, SubCRev, secondLess);
}

TEST(Arith, PlainIntegers)
{
    // With a scale factor of 0 nothing is rounded, and only the saturation to the type of a
    // remains.
    const auto sum = [](auto a, auto b) { return scaledTo<decltype(a)>((long long)a + b, 0); };
    const auto secondLess = [](Zel16s a, Zel16s b) { return scaledTo<Zel16s>(b - a, 0); };
    checkVectors(zelsAdd_16s, zelsAdd_16s_I, sum);
    checkVectors(zelsSub_16s, zelsSub_16s_I, secondLess);
    checkElements<Zel16u, Zel16u, Zel16u>(zelsAdd_16u, sum);
    checkElements<Zel32u, Zel32u, Zel32u>(zelsAdd_32u, sum);
    // Two bytes add up to at most 510, so a 16-bit result needs no saturation. Likewise the sums
    // and differences of 16-bit values below are exact as floats.
    checkElements<Zel8u, Zel8u, Zel16u>(zelsAdd_8u16u, [](int a, int b) { return Zel16u(a + b); });
    checkElements<Zel16s, Zel16s, Zel32f>(zelsAdd_16s32f, [](int a, int b) { return Zel32f(a + b); });
    checkElements<Zel16s, Zel16s, Zel32f>(zelsSub_16s32f, [](int a, int b) { return Zel32f(b - a); });
    checkElements<Zel16s, Zel32s, Zel32s>(
        [](const Zel16s* a, const Zel32s* b, Zel32s* d, int n) {
            // This function exists here in place only, with its 32-bit operand in the destination.
            // Copying b to d first gives it the form with two sources that checkElements calls.
            std::memmove(d, b, size_t(n) * sizeof *d);
            return zelsAdd_16s32s_I(a, d, n);
        },
        [](Zel16s a, Zel32s b) { return scaledTo<Zel32s>((long long)a + b, 0); });
    // The ends saturate at different calls. Adding -1 gives -32768, -1, 32766; subtracting -1
    // gives -32767, 0, 32767; subtracting it again gives -32766, 1, 32767.
    Zel16s x[] = {-32768, 0, 32767};
    EXPECT_EQ(zelsAddC_16s_I(-1, x, 3), zelOk);
    EXPECT_EQ(zelsSubC_16s_I(-1, x, 3), zelOk);
    EXPECT_EQ(zelsSubC_16s_I(-1, x, 3), zelOk);
    EXPECT_EQ(std::vector<int>(x, x + 3), std::vector<int>({-32766, 1, 32767}));
}

// The minuend has the larger payload, since emulators may choose by that.
TEST(Arith, DifferenceOfNansIsTheMinuend)
{
    // The payloads tell which operand a NaN came from, and as NaNs never compare equal, the
    // results are compared as integers. src2 is the minuend because zelsSub computes src2 - src1.
    // Seven elements leave a remainder after a vector of four.
    const Vector<uint32_t> src1(std::vector<uint32_t>(7, 0x7FC00001)), src2(std::vector<uint32_t>(7, 0x7FC00002)),
        dst(7);
    EXPECT_EQ(zelsSub_32f(as<Zel32f>(src1), as<Zel32f>(src2), as<Zel32f>(dst), 7), zelOk);
    EXPECT_EQ(dst.values(), std::vector<uint32_t>(7, 0x7FC00002));
}

TEST(Arith, RealConstantZeroKeepsEveryBit)
{
    // A signaling NaN, -0 and the smallest denormal. A real addition would turn the first into a
    // quiet NaN, 0x7FC00001, and -0 + 0 into +0. So these bits survive only if a constant of zero,
    // of either sign, leads to a plain copy.
    const std::vector<uint32_t> bits = {0x7F800001, 0x80000000, 1};
    for (float zero : {0.0f, -0.0f}) {
        for (const auto function : {zelsAddC_32f, zelsSubC_32f}) {
            const Vector<uint32_t> src(bits), dst(3);
            EXPECT_EQ(function(as<Zel32f>(src), zero, as<Zel32f>(dst), 3), zelOk);
            EXPECT_EQ(dst.values(), bits);
            EXPECT_EQ(function(as<Zel32f>(src), zero, as<Zel32f>(src), 3), zelOk);
            EXPECT_EQ(src.values(), bits);
        }
    }
    // The reversed difference can't be a copy: 0 - (-0) is +0. Since == holds -0 and +0 for equal,
    // the result goes through same().
    Zel32f x = -0.0f;
    EXPECT_EQ(zelsSubCRev_32f_I(0, &x, 1), zelOk);
    EXPECT_TRUE(same(x, 0.0f));
    Zel32fc z = {-0.0f, -0.0f};
    EXPECT_EQ(zelsAddC_32fc_I({0, 0}, &z, 1), zelOk);
    EXPECT_TRUE(same(z, Zel32fc{0, 0})) << "complex constants are always added";
}

TEST(Arith, Checks)
{
    Zel32f x = 1;
    Zel32fc z = {1, 1};
    Zel32sc c = {1, 1};
    Zel64u u = 1;
    // 2^30 complex elements have 2^31 parts, one more than an int can count.
    const int tooLong = 1 << 30;
    // The calls run in order while the array is filled. Real vectors and constants report a null
    // pointer before a bad length. Sums and differences of two complex vectors report a length
    // below 1 first, then null pointers, then a length that is too great. The large scale factors
    // show that a result of zeros doesn't bypass the check of the length. Zel32u(-1) is
    // 4294967295, as that function's length is unsigned.
    const std::pair<ZelStatus, ZelStatus> cases[] = {
        {zelsAdd_32f(nullptr, &x, &x, 0), zelErrNullPtr},
        {zelsAdd_32f(&x, nullptr, &x, 0), zelErrNullPtr},
        {zelsAdd_32f(&x, &x, nullptr, 0), zelErrNullPtr},
        {zelsAdd_32f(&x, &x, &x, 0), zelErrSize},
        {zelsAddC_32f_I(0, &x, -1), zelErrSize},
        {zelsAddC_32f(nullptr, 0, &x, 0), zelErrNullPtr},
        // Sums and differences of complex vectors look at the length first.
        {zelsAdd_32fc(nullptr, &z, &z, 0), zelErrSize},
        {zelsSub_32sc_ISfs(nullptr, &c, 0, 0), zelErrSize},
        {zelsAdd_32fc(nullptr, &z, &z, tooLong), zelErrNullPtr},
        {zelsAdd_32fc(&z, &z, &z, tooLong), zelErrSize},
        {zelsSub_32sc_ISfs(&c, &c, tooLong, 99), zelErrSize},
        {zelsAddC_32fc(nullptr, z, &z, 0), zelErrNullPtr},
        {zelsSubCRev_32sc_Sfs(&c, c, &c, tooLong, 33), zelErrSize},
        {zelsAddProduct_32fc(&z, &z, nullptr, 0), zelErrNullPtr},
        {zelsAddC_64u_Sfs(&u, 0, &u, Zel32u(-1), 0, zelRoundModeNear), zelErrSize},
    };
    // The printed number counts statuses, and each case holds two: 18 means cases[9].
    for (const auto& [status, wanted] : cases) EXPECT_EQ(status, wanted) << "case " << &status - &cases[0].first;
    EXPECT_EQ(x, 1);
}

TEST(Arith, Abs)
{
    // T is what the model returns. checkElements deals in two sources, so the wrappers ignore the
    // second one.
    const auto check = [](auto function, auto inPlace, auto model) {
        using T = decltype(model(0));
        checkElements<T, T, T>([=](const T* a, const T*, T* d, int n) { return function(a, d, n); },
                               [=](T a, T) { return T(model(a)); });
        // The function has just been compared with the model, so its own output serves as the
        // reference for the one in place.
        const Vector<T> x(elements<T>(9, 3), 1), wanted(9);
        function(x, wanted, 9);
        EXPECT_EQ(inPlace(x, 9), zelOk);
        EXPECT_EQ(x.values(), wanted.values());
    };
    // Widening comes first, because the absolute value of the least Zel32s, 2147483648, doesn't
    // fit an int. scaledTo then saturates it to 2147483647.
    check(zelsAbs_16s, zelsAbs_16s_I, [](Zel16s x) { return scaledTo<Zel16s>(std::abs((long long)x), 0); });
    check(zelsAbs_32s, zelsAbs_32s_I, [](Zel32s x) { return scaledTo<Zel32s>(std::abs((long long)x), 0); });
    check(zelsAbs_32f, zelsAbs_32f_I, [](Zel32f x) { return std::fabs(x); });
    check(zelsAbs_64f, zelsAbs_64f_I, [](Zel64f x) { return std::fabs(x); });
    // Only the sign bit may change: a signaling NaN stays signaling, -0 becomes 0, and the
    // smallest negative denormal becomes the positive one.
    const Vector<uint32_t> x(std::vector<uint32_t>{0xFF800001, 0x80000000, 0x80000001});
    EXPECT_EQ(zelsAbs_32f_I(as<Zel32f>(x), 3), zelOk);
    EXPECT_EQ(x.values(), std::vector<uint32_t>({0x7F800001, 0, 1}));
}

// function(src1, src2, srcDst, len) must write model(src1[i], src2[i], srcDst[i]).
template <class T, class D, class Function, class Model>
static void checkAddProduct(Function function, Model model)
{
    for (size_t n : {1, 3, 4, 7, 16, 33}) {
        const Vector<T> a(elements<T>(n, 1), n % 3), b(elements<T>(n, 4), 1);
        const Vector<D> sum(elements<D>(n, 7), n % 5);
        std::vector<D> wanted(n);
        // The model has to run before the function, which overwrites the old sums that it reads.
        for (size_t i = 0; i < n; ++i) wanted[i] = model(a.at(i), b.at(i), sum.at(i));
        ASSERT_EQ(function(a, b, sum, int(n)), zelOk);
        for (size_t i = 0; i < n; ++i) ASSERT_TRUE(same(sum.at(i), wanted[i])) << i << " of " << n;
    }
}

TEST(AddProduct, Floats)
{
    const auto real = [](auto a, auto b, auto sum) { return a * b + sum; };
    const auto complex = [](auto a, auto b, auto sum) {
        // The order of the operations shows in the last bits. With products 1 and 1 and an old sum
        // of 2^24 in floats, (1 + 2^24) - 1 gives 16777215, whereas (1 - 1) + 2^24 gives 16777216.
        return decltype(a){a.re * b.re + sum.re - a.im * b.im, a.im * b.re + sum.im + a.re * b.im};
    };
    checkAddProduct<Zel32f, Zel32f>(zelsAddProduct_32f, real);
    checkAddProduct<Zel64f, Zel64f>(zelsAddProduct_64f, real);
    checkAddProduct<Zel32fc, Zel32fc>(zelsAddProduct_32fc, complex);
    checkAddProduct<Zel64fc, Zel64fc>(zelsAddProduct_64fc, complex);
    checkAddProduct<Zel32f, Zel32f>(
        [](const Zel32f* a, const Zel32f*, Zel32f* sum, int n) { return zelsAddProductC_32f(a, 0.3f, sum, n); },
        [](float a, float, float sum) { return a * 0.3f + sum; });
}

TEST(AddProduct, Integers)
{
    for (int sf : scaleFactors) {
        SCOPED_TRACE(sf);
        const auto scaledBy = [=](auto function) {
            // The parameters take the vectors themselves, which turn into pointers only at the
            // call of `function`.
            return [=](const auto& a, const auto& b, const auto& sum, int n) { return function(a, b, sum, n, sf); };
        };
        // The type of the old sum selects the type of the result. Products of 16-bit values reach
        // 2^30, so long long holds them exactly with a 32-bit sum.
        const auto exact = [=](long long a, long long b, auto sum) { return scaledTo<decltype(sum)>(a * b + sum, sf); };
        checkAddProduct<Zel16s, Zel16s>(scaledBy(zelsAddProduct_16s_Sfs), exact);
        checkAddProduct<Zel16s, Zel32s>(scaledBy(zelsAddProduct_16s32s_Sfs), exact);
        // For 32-bit factors the model works in double, which rounds products that need more than
        // 53 bits. At 63 the greatest exact quotient, (2^62 + 2^31 - 1) / 2^63, lies just above
        // one half, yet the function gives 0. So the model stops at 62, and the case after the
        // loop covers 63.
        if (sf > 62) continue;
        checkAddProduct<Zel32s, Zel32s>(scaledBy(zelsAddProduct_32s_Sfs), [=](double a, double b, Zel32s sum) {
            return scaledTo<Zel32s>(a * b + sum, sf);
        });
    }
    // From 63 on even the largest sum gives 0, and the smaller type needs 32 bits before it is rounded.
    const Zel32s least = INT32_MIN;
    Zel32s sum = INT32_MAX;
    EXPECT_EQ(zelsAddProduct_32s_Sfs(&least, &least, &sum, 1, 63), zelOk);
    EXPECT_EQ(sum, 0);
    // Both products are 2^30. (2^30 + 1) / 2^31 is just above one half and gives 1, while 2^30 /
    // 2^31 is exactly one half and goes to the even 0. Losing the low bit on the way would make
    // both 0.
    const Zel16s a[] = {-32768, -32768}, one[] = {1, 0};
    Zel16s small[] = {1, 0};
    EXPECT_EQ(zelsAddProduct_16s_Sfs(a, a, small, 2, 31), zelOk);
    EXPECT_TRUE(same(small, one));
}

// Integer results don't depend on the caller's direction of rounding, and leave it and the flags alone.
TEST(Arith, IntegersIgnoreTheRoundingMode)
{
    const Zel32s x = 7;
    Zel32s y = 0;
    const Zel16s big = 4097; // its square has 25 bits
    Zel16s small = 0, sum = 0;
    // Each call would betray a dependence. 7 / 4 = 1.75 gives 2, where truncation gives 1; -5 *
    // 2^64 must saturate; and 16785409, the square of 4097, is inexact as a float, which would
    // raise a flag.
    const RoundingScope direction(FE_TOWARDZERO);
    std::feclearexcept(FE_ALL_EXCEPT);
    zelsAddC_32s_Sfs(&x, 0, &y, 1, 2);
    zelsSubC_16s_ISfs(5, &small, 1, -64);
    zelsAddProduct_16s_Sfs(&big, &big, &sum, 1, -1);
    EXPECT_EQ(std::fegetround(), FE_TOWARDZERO);
    EXPECT_EQ(std::fetestexcept(FE_ALL_EXCEPT), 0);
    EXPECT_EQ(y, 2);
    EXPECT_EQ(small, -32768);
    EXPECT_EQ(sum, 32767);
}

// A constant of 0 doesn't write to the vector in place, and results that are all 0 don't need the sources.
template <class T>
static void checkUntouched(ZelStatus (*inPlace)(T, T*, int, int),
                           ZelStatus (*function)(const T*, const T*, T*, int, int))
{
    EXPECT_EQ(inPlace(0, readOnly<T>(), 20, 0), zelOk);
    const Vector<T> dst(elements<T>(20, 1));
    // One past the last element of dst, so the function may not read even one value from there.
    const T* unreadable = dst + 20;
    // Two values of b bits add up to less than 2^(b+1) in size, so dividing by 2^(b+2) leaves less
    // than one half: for bytes 510 / 1024. dst starts with other values, so its zeros must have
    // been written.
    EXPECT_EQ(function(unreadable, unreadable, dst, 20, 8 * sizeof(T) + 2), zelOk);
    EXPECT_EQ(dst.values(), std::vector<T>(20, 0));
}
TEST(Arith, UntouchedVectors)
{
    checkUntouched(zelsAddC_8u_ISfs, zelsAdd_8u_Sfs);
    checkUntouched(zelsSubC_16s_ISfs, zelsSub_16s_Sfs);
    checkUntouched(zelsAddC_16u_ISfs, zelsAdd_16u_Sfs);
    checkUntouched(zelsSubC_32s_ISfs, zelsAdd_32s_Sfs);
    EXPECT_EQ(zelsAddC_32f_I(0, readOnly<Zel32f>(), 20), zelOk);
    const Vector<Zel64s> sum(1);
    // From a scale factor of 64 on this function gives 0 whatever the sum, so it has no need of
    // its sources, which here lie past the end.
    EXPECT_EQ(zelsAdd_64s_Sfs(sum + 1, sum + 1, sum, 1, 64), zelOk);
}

TEST(Arith, Sums64)
{
    constexpr Zel64s most = INT64_MAX, least = INT64_MIN, q = 1LL << 62;
    // Each case gives (x + val) / 2^sf, rounded toward zero, to the nearest with halves to even,
    // and with halves away from zero. The sum needs 65 bits and saturates only after scaling: most
    // + most halved is most again. At 64 it is just below 1, hence 0, 1, 1. A factor of INT_MIN
    // has no negative in an int, and a sum of 0 stays 0 under it.
    const struct {
        Zel64s x, val;
        int sf;
        Zel64s zero, near, halfAway;
    } cases[] = {
        {most, 1, 0, most, most, most},
        {least, -1, 0, least, least, least},
        {most, least, 0, -1, -1, -1},
        {3, 0, 1, 1, 2, 2},
        {-3, 0, 1, -1, -2, -2},
        {5, 0, 1, 2, 2, 3},
        {-5, 0, 1, -2, -2, -3},
        {most, most, 1, most, most, most},
        {least, least, 1, least, least, least},
        {15, 15, 4, 1, 2, 2},
        {-15, -15, 4, -1, -2, -2},
        {-8, 0, 4, 0, 0, -1},
        {24, 0, 4, 1, 2, 2},
        {most, most, 63, 1, 2, 2},
        {least, least, 63, -2, -2, -2},
        {-q, 0, 63, 0, 0, -1},
        {most, most, 64, 0, 1, 1},
        {q, q, 64, 0, 0, 1},
        {least, least, 65, 0, 0, -1},
        {least, least, 66, 0, 0, 0},
        {most, most, INT_MAX, 0, 0, 0},
        {q - 1, 0, -1, most - 1, most - 1, most - 1},
        {-q, 0, -1, least, least, least},
        {-2, 0, -62, least, least, least},
        {1, 0, -62, q, q, q},
        {-1, 0, -63, least, least, least},
        {5, -5, INT_MIN, 0, 0, 0},
        {1, 0, INT_MIN, most, most, most},
    };
    for (const auto& c : cases) {
        // Indexed by the mode, so the three constants must be 0, 1 and 2 in this order.
        const Zel64s wanted[] = {c.zero, c.near, c.halfAway};
        for (int mode : {zelRoundModeZero, zelRoundModeNear, zelRoundModeHalfAway}) {
            // No case expects 99, so a call that writes nothing fails.
            Zel64s y = 99;
            EXPECT_EQ(zelsAddC_64s_Sfs(&c.x, c.val, &y, 1, c.sf, mode), zelOk);
            EXPECT_EQ(y, wanted[mode]) << c.x << " + " << c.val << ", " << c.sf << ", mode " << mode;
        }
        Zel64s y = 99;
        EXPECT_EQ(zelsAdd_64s_Sfs(&c.x, &c.val, &y, 1, c.sf), zelOk);
        // The function without a mode rounds to nearest below 64 but gives 0 from there on, even
        // for most + most at 64, where zelsAddC with the same rounding gives 1.
        EXPECT_EQ(y, c.sf < 64 ? c.near : 0) << c.x << " + " << c.val << ", " << c.sf;
    }
}

TEST(Arith, Sums64Unsigned)
{
    constexpr Zel64u most = UINT64_MAX, half = 1ULL << 63;
    // The carry out of 64 bits and the lowest bit both count. half + half is 2^64, exactly one
    // half at 65, and goes to the even 0; one more lies above one half and gives 1. most + most at
    // 66 stays just below one half. Negative factors saturate as soon as the result reaches 2^64,
    // as with 2 at -63.
    const struct {
        Zel64u x, val;
        int sf;
        Zel64u zero, near, halfAway;
    } cases[] = {
        {most, 1, 0, most, most, most},
        {half, half, 0, most, most, most},
        {7, 0, 0, 7, 7, 7},
        {5, 0, 1, 2, 2, 3},
        {most, most, 1, most, most, most},
        {most, most, 64, 1, 2, 2},
        {half, 0, 64, 0, 0, 1},
        {most, most, 65, 0, 1, 1},
        {half, half, 65, 0, 0, 1},
        {half + 1, half, 65, 0, 1, 1},
        {most, most, 66, 0, 0, 0},
        {half, 0, -1, most, most, most},
        {half - 1, 0, -1, most - 1, most - 1, most - 1},
        {1, 0, -63, half, half, half},
        {2, 0, -63, most, most, most},
        {1, 0, -64, most, most, most},
        {0, 0, INT_MIN, 0, 0, 0},
    };
    for (const auto& c : cases) {
        const Zel64u wanted[] = {c.zero, c.near, c.halfAway};
        for (int mode : {zelRoundModeZero, zelRoundModeNear, zelRoundModeHalfAway}) {
            Zel64u y = 99;
            EXPECT_EQ(zelsAddC_64u_Sfs(&c.x, c.val, &y, 1, c.sf, mode), zelOk);
            EXPECT_EQ(y, wanted[mode]) << c.x << " + " << c.val << ", " << c.sf << ", mode " << mode;
        }
    }
}
