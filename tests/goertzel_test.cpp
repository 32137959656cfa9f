// The Goertzel filters against the sum that they stand for.
#include "tests/support/numbers.h"

#include <climits>
#include <cmath>
#include <complex>
#include <utility>

using namespace zt;

// call(src, len, results, frequencies) gives `count` results, in units of `unit`.
template <class T, class C, class R, class Call>
static void expectSpectrum(int count, double unit, double tolerance, Call call)
{
    for (int n : {1, 2, 3, 4, 5, 6, 7, 8, 9, 50, 203})
        for (size_t gap : {0, 3}) {
            const Vector<T> x(random<T>(n, n), gap);
            const Vector<R> frequencies({R(0.140625), R(0.78125)}, gap);
            const Vector<C> y(count, gap);
            ASSERT_EQ(call(x, n, y, frequencies), zelOk);
            for (int f = 0; f < count; ++f) {
                const int origin = std::is_same<C, Zel64fc>::value ? n : 0;
                std::complex<long double> sum;
                for (int i = 0; i < n; ++i)
                    sum += asComplex<long double>(x.at(i)) *
                           std::polar(1.0L, -2 * acosl(-1) * frequencies.at(f) * (i - origin));
                EXPECT_LT(std::abs(asComplex<long double>(y.at(f)) - sum / (long double)unit), tolerance)
                    << n << " samples, result " << f;
            }
        }
}

template <class T, class C, class R>
static void expectSpectra(ZelStatus (*one)(const T*, int, C*, R), ZelStatus (*two)(const T*, int, C*, const R*),
                          double tolerance)
{
    expectSpectrum<T, C, R>(1, 1, tolerance, [=](const T* x, int n, C* y, auto& f) { return one(x, n, y, f.at(0)); });
    expectSpectrum<T, C, R>(2, 1, tolerance, two);
}

TEST(Goertzel, FloatingPoint)
{
    expectSpectra(zelsGoertz_32f, zelsGoertzTwo_32f, 1e-4);
    expectSpectra(zelsGoertz_32fc, zelsGoertzTwo_32fc, 1e-4);
    expectSpectra(zelsGoertz_64f, zelsGoertzTwo_64f, 1e-11);
    expectSpectra(zelsGoertz_64fc, zelsGoertzTwo_64fc, 1e-11);
}

// Each step subtracts before it adds the product.
TEST(Goertzel, LastBitsOfTheRecurrence)
{
    const auto x = random<Zel64fc>(50);
    const double frequencies[] = {0.1, 0.7};
    Zel64fc y[2];
    ASSERT_EQ(zelsGoertzTwo_64fc(x.data(), 50, y, frequencies), zelOk);
    for (int f = 0; f < 2; ++f) {
        const double c = std::cos(frequencies[f] * (2 * M_PI)), s = std::sin(frequencies[f] * (2 * M_PI));
        std::complex<double> last, before;
        for (const auto [re, im] : x) before = std::exchange(last, (decltype(last)(re, im) - before) + last * (2 * c));
        const auto turned = c * last - before;
        EXPECT_TRUE(same(y[f], Zel64fc{turned.real() - s * last.imag(), turned.imag() + s * last.real()}));
    }
}

// One frequency has four chains and two have two each. With samples in the first chain alone, that is the result.
TEST(Goertzel, LastBitsOfAChain)
{
    const float frequencies[] = {0.1f, 0.1f};
    for (const int chains : {4, 2}) {
        double c = std::cos(frequencies[0] * (2 * M_PI)), s = std::sin(frequencies[0] * (2 * M_PI));
        for (int step = 1; step < chains; step *= 2) s *= 2 * c, c = 2 * c * c - 1;
        auto x = random<Zel32fc>(48);
        Zel32fc sum = {}, y[2];
        for (int i = 48; i-- > 0;)
            if (i % chains != 0)
                x[i] = {};
            else
                sum = {(sum.re * float(c) + sum.im * float(s)) + x[i].re,
                       (sum.im * float(c) - sum.re * float(s)) + x[i].im};
        ASSERT_EQ(chains == 4 ? zelsGoertz_32fc(x.data(), 48, y, frequencies[0])
                              : zelsGoertzTwo_32fc(x.data(), 48, y, frequencies),
                  zelOk);
        EXPECT_TRUE(same(y[0], sum)) << chains;
    }
}

TEST(Goertzel, Integers)
{
    using C = Zel16sc;
    const Zel16s q15[] = {4608, 25600};
    const auto expect = [](int count, auto call) { expectSpectrum<C, C, Zel32f>(count, 64, 0.8, call); };
    expect(1, [](const C* x, int n, C* y, auto& f) { return zelsGoertz_16sc_Sfs(x, n, y, f.at(0), 6); });
    expect(2, [](const C* x, int n, C* y, auto& f) { return zelsGoertzTwo_16sc_Sfs(x, n, y, f, 6); });
    expect(1, [&](const C* x, int n, C* y, auto&) { return zelsGoertzQ15_16sc_Sfs(x, n, y, q15[0], 6); });
    expect(2, [&](const C* x, int n, C* y, auto&) { return zelsGoertzTwoQ15_16sc_Sfs(x, n, y, q15, 6); });
    expectSpectrum<Zel16s, C, Zel32f>(
        1, 64, 0.8, [](const Zel16s* x, int n, C* y, auto& f) { return zelsGoertz_16s_Sfs(x, n, y, f.at(0), 6); });

    const struct {
        Zel16s x;
        float frequency;
        int scaleFactor;
        C y;
    } cases[] = {{3, 0, 1, {2, 0}},           {5, 0, 1, {2, 0}},
                 {7, 0, 2, {2, 0}},           {-20000, 0, -1, {-32768, 0}},
                 {3, 0, INT_MIN, {32767, 0}}, {32767, 0, INT_MAX, {0, 0}},
                 {3, NAN, 0, {32767, 32767}}};
    const RoundingScope direction(FE_TOWARDZERO);
    for (const auto& c : cases) {
        C y;
        EXPECT_EQ(zelsGoertz_16s_Sfs(&c.x, 1, &y, c.frequency, c.scaleFactor), zelOk);
        EXPECT_TRUE(same(y, c.y)) << c.x << " by " << c.scaleFactor;
    }
}

TEST(Goertzel, RealSamplesInChainsCarryABias)
{
    const Zel32f silence[8] = {}, frequencies[2] = {};
    const Zel16s quiet[8] = {};
    for (int n = 1; n <= 8; ++n) {
        Zel32fc y[3];
        Zel16sc z;
        zelsGoertz_32f(silence, n, y, 0);
        zelsGoertzTwo_32f(silence, n, y + 1, frequencies);
        zelsGoertz_16s_Sfs(quiet, n, &z, 0, -30);
        for (Zel32fc each : y) EXPECT_FLOAT_EQ(each.im, n / 2 * 2e-7f);
        EXPECT_EQ(z.im, std::lrint(n / 4 * 4e-7 * (1 << 30)));
    }
}

TEST(Goertzel, Refusals)
{
    const Zel32f x = 1, second[] = {0.5f, 1};
    const Zel16s negative[] = {0, -1};
    Zel32fc y[2] = {{7, 7}};
    EXPECT_EQ(zelsGoertz_32f(nullptr, 0, y, 2), zelErrNullPtr);
    EXPECT_EQ(zelsGoertz_32f(&x, 0, y, 2), zelErrSize);
    EXPECT_EQ(zelsGoertz_32f(&x, 1, y, -0.0001f), zelErrRelFreq);
    EXPECT_EQ(zelsGoertzTwo_32f(&x, 0, y, nullptr), zelErrNullPtr);
    EXPECT_EQ(zelsGoertzTwo_32f(&x, 1, y, second), zelErrRelFreq);
    EXPECT_EQ(zelsGoertzQ15_16sc_Sfs(nullptr, 0, nullptr, -1, 0), zelErrRelFreq);
    EXPECT_EQ(zelsGoertzTwoQ15_16sc_Sfs(nullptr, 0, nullptr, negative, 0), zelErrRelFreq);
    EXPECT_EQ(zelsGoertzTwoQ15_16sc_Sfs(nullptr, 0, nullptr, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(y[0].re, 7);
}
