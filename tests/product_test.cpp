#include <cmath>

#include "tests/support/elementwise.h"

using namespace zt;

static Zel32fc operator*(Zel32fc a, Zel32fc b)
{
    return {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
}
static Zel64fc operator*(Zel64fc a, Zel64fc b)
{
    return {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
}
static Zel32fc operator*(float a, Zel32fc b) { return {a * b.re, a * b.im}; }

// Both forms of a function of two vectors against the product of the elements.
template <class A, class B>
static void checkProducts(ZelStatus (*function)(const A*, const B*, B*, int),
                          ZelStatus (*inPlace)(const A*, B*, int))
{
    const auto product = [](A a, B b) { return B(a * b); };
    checkElements<A, B, B>(function, product);
    checkElements<A, B, B>(
        [=](const A* a, const B* b, B* d, int n) {
            if (static_cast<const void*>(a) == d) return function(a, b, d, n);
            std::memmove(static_cast<void*>(d), b, size_t(n) * sizeof(B));
            return inPlace(a, d, n);
        },
        product);
}

template <class T>
static void checkConstant(ZelStatus (*function)(const T*, T, T*, int), ZelStatus (*inPlace)(T, T*, int),
                          T val)
{
    const auto product = [=](T a, T) { return T(a * val); };
    checkElements<T, T, T>([=](const T* a, const T*, T* d, int n) { return function(a, val, d, n); },
                           product);
    checkElements<T, T, T>(
        [=](const T* a, const T*, T* d, int n) {
            std::memmove(static_cast<void*>(d), a, size_t(n) * sizeof(T));
            return inPlace(val, d, n);
        },
        product);
}

TEST(Product, Floats)
{
    checkProducts(zelsMul_32f, zelsMul_32f_I);
    checkProducts(zelsMul_64f, zelsMul_64f_I);
    checkProducts(zelsMul_32fc, zelsMul_32fc_I);
    checkProducts(zelsMul_64fc, zelsMul_64fc_I);
    checkProducts(zelsMul_32f32fc, zelsMul_32f32fc_I);
    checkConstant(zelsMulC_32f, zelsMulC_32f_I, 0.3f);
    checkConstant(zelsMulC_64f, zelsMulC_64f_I, 0.3);
    checkConstant(zelsMulC_32fc, zelsMulC_32fc_I, {0.3f, -0.7f});
    checkConstant(zelsMulC_64fc, zelsMulC_64fc_I, {0.3, -0.7});
}

TEST(Product, RealConstantsOneAndZeroSkipTheArithmetic)
{
    const uint32_t signalling = 0x7F800001;
    float nan;
    std::memcpy(&nan, &signalling, sizeof nan);
    const Vector<Zel32f> src({nan, -1, INFINITY, -0.0f}), dst(4);
    EXPECT_EQ(zelsMulC_32f(src, 1, dst, 4), zelOk);
    EXPECT_EQ(std::memcmp(dst, src, 16), 0);
    EXPECT_EQ(zelsMulC_32f(src, -0.0f, dst, 4), zelOk);
    for (size_t i = 0; i < 4; ++i) EXPECT_TRUE(same(dst.at(i), 0.0f));
    EXPECT_EQ(zelsMulC_32f(src, NAN, dst, 4), zelOk);
    for (size_t i = 0; i < 4; ++i) EXPECT_TRUE(std::isnan(dst.at(i)));
}

// The product of two half spectra, or with the conjugate of the second, position by position.
template <class T>
static std::vector<T> spectrumProduct(bool perm, bool conjugate, const std::vector<T>& a,
                                      const std::vector<T>& b)
{
    const size_t n = a.size();
    std::vector<T> d(n);
    const size_t first = perm && n % 2 == 0 ? 2 : 1;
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
