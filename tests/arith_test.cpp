#include "tests/support/elementwise.h"

using namespace zt;

// Every scale factor, for functions of two vectors.
template <class T, class Exact>
static void checkScaled(ZelStatus (*function)(const T*, const T*, T*, int, int),
                        ZelStatus (*inPlace)(const T*, T*, int, int), Exact exact)
{
    for (int sf : scaleFactors) {
        SCOPED_TRACE(sf);
        const auto model = [=](T a, T b) { return scaled<T>(exact((long long)a, (long long)b), sf); };
        checkElements<T, T, T>([=](const T* a, const T* b, T* d, int n) { return function(a, b, d, n, sf); }, model);
        checkElements<T, T, T>(
            [=](const T* a, const T* b, T* d, int n) {
                if (a == d) return function(a, b, d, n, sf);
                std::memmove(static_cast<void*>(d), b, size_t(n) * sizeof(T));
                return inPlace(a, d, n, sf);
            },
            model);
        if (testing::Test::HasFatalFailure()) return;
    }
}

TEST(Arith, AddScaled)
{
    const auto sum = [](long long a, long long b) { return a + b; };
    checkScaled<Zel8u>(zelsAdd_8u_Sfs, zelsAdd_8u_ISfs, sum);
    checkScaled<Zel16s>(zelsAdd_16s_Sfs, zelsAdd_16s_ISfs, sum);
    checkScaled<Zel16u>(zelsAdd_16u_Sfs, zelsAdd_16u_ISfs, sum);
    checkScaled<Zel32s>(zelsAdd_32s_Sfs, zelsAdd_32s_ISfs, sum);
}

TEST(Arith, AddFloats)
{
    checkElements<Zel32f, Zel32f, Zel32f>(zelsAdd_32f, [](float a, float b) { return a + b; });
    checkElements<Zel64f, Zel64f, Zel64f>(zelsAdd_64f, [](double a, double b) { return a + b; });
}

TEST(Arith, ChecksPointersThenLength)
{
    Zel32f x = 1;
    EXPECT_EQ(zelsAdd_32f(nullptr, &x, &x, 0), zelErrNullPtr);
    EXPECT_EQ(zelsAdd_32f(&x, nullptr, &x, 0), zelErrNullPtr);
    EXPECT_EQ(zelsAdd_32f(&x, &x, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(zelsAdd_32f(&x, &x, &x, 0), zelErrSize);
    EXPECT_EQ(zelsAdd_32f_I(&x, &x, -1), zelErrSize);
    EXPECT_EQ(x, 1);
}
