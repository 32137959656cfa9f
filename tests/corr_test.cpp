// Linear convolution, cross-correlation and autocorrelation against their formulas, on both routes.
#include <algorithm>
#include <climits>
#include <cmath>
#include <complex>
#include <functional>

#include "tests/support/numbers.h"

namespace {

using Number = std::complex<double>;
using Numbers = std::vector<Number>;

// ---- the exports by element type ----

template <class T>
struct Exports {
    ZelDataType dataType;
    // Lengths from which the automatic method is expected to leave direct sums for the FFT. The
    // tests place cases just below and on these limits, so they must change together with the
    // library's.
    int crossByFftFrom, autoByFftFrom;
    ZelStatus (*fftSize)(int, int, ZelHint, int*, int*, int*);
    ZelStatus (*cross)(const T*, int, const T*, int, T*, int, int);
    ZelStatus (*crossNorm)(const T*, int, const T*, int, T*, int, int, int, Zel8u*);
    // Indexed by norm >> 8, which turns the three entries of `norms` into 0, 1 and 2: plain,
    // biased, unbiased.
    ZelStatus (*autoCorr[3])(const T*, int, T*, int); // by normalisation
    ZelStatus (*autoNorm)(const T*, int, T*, int, int, Zel8u*);
    // Null for the complex types, whose tables leave out both convolutions. expectSizes also reads
    // a null here as "complex" when it counts the arrays of an autocorrelation.
    ZelStatus (*conv)(const T*, int, const T*, int, T*) = nullptr;
    ZelStatus (*convolve)(const T*, int, const T*, int, T*, int, Zel8u*) = nullptr;
};
// clang-format off
const Exports<Zel32f> of32f{zelDataType32f, 384, 856, zelsFFTGetSize_R_32f, zelsCrossCorr_32f, zelsCrossCorrNorm_32f,
    {zelsAutoCorr_32f, zelsAutoCorr_NormA_32f, zelsAutoCorr_NormB_32f}, zelsAutoCorrNorm_32f, zelsConv_32f, zelsConvolve_32f};
const Exports<Zel64f> of64f{zelDataType64f, 512, 856, zelsFFTGetSize_R_64f, zelsCrossCorr_64f, zelsCrossCorrNorm_64f,
    {zelsAutoCorr_64f, zelsAutoCorr_NormA_64f, zelsAutoCorr_NormB_64f}, zelsAutoCorrNorm_64f, zelsConv_64f, zelsConvolve_64f};
const Exports<Zel32fc> of32fc{zelDataType32fc, 256, 152, zelsFFTGetSize_C_32fc, zelsCrossCorr_32fc, zelsCrossCorrNorm_32fc,
    {zelsAutoCorr_32fc, zelsAutoCorr_NormA_32fc, zelsAutoCorr_NormB_32fc}, zelsAutoCorrNorm_32fc};
const Exports<Zel64fc> of64fc{zelDataType64fc, 512, 368, zelsFFTGetSize_C_64fc, zelsCrossCorr_64fc, zelsCrossCorrNorm_64fc,
    {zelsAutoCorr_64fc, zelsAutoCorr_NormA_64fc, zelsAutoCorr_NormB_64fc}, zelsAutoCorrNorm_64fc};
// clang-format on

template <class Test>
void forAllTypes(Test test)
{
    test(of32f), test(of64f), test(of32fc), test(of64fc);
}

constexpr int methods[] = {zelAlgTypeAuto, zelAlgTypeDirect, zelAlgTypeFft};
// The order matches autoCorr and the arrays of results below, which are all indexed by norm >> 8.
constexpr int norms[] = {0, zelAlgTypeNormBiased, zelAlgTypeNormUnbiased};

// ---- the model ----

template <class T>
constexpr bool isSingle = std::is_same_v<T, Zel32f> || std::is_same_v<T, Zel32fc>;

// Widens any element type to complex double, so that one model serves real, complex and integer
// vectors.
template <class T>
Numbers numbers(const std::vector<T>& v)
{
    return zt::asComplex<double>(v);
}

// Output i is the sum of conj(a[k]) * b[k + lag] with lag = lowLag + i. With a = b = {1, 2}, the
// lags -1, 0, 1 give 2, 5, 2. Lags are 64 bits wide because windows start at INT_MIN and INT_MAX,
// where lowLag + i or bLen - lag would overflow an int.
Numbers correlation(const Numbers& a, const Numbers& b, int n, int64_t lowLag)
{
    Numbers r(n);
    for (int i = 0; i < n; ++i) {
        const int64_t lag = lowLag + i, end = std::min(int64_t(a.size()), int64_t(b.size()) - lag);
        double re = 0, im = 0;
        // Both indices stay inside their vectors: k starts at -lag for negative lags and stops
        // where either vector ends. Without overlap the loop doesn't run and the output is exactly
        // 0, which near() then demands without tolerance.
        for (int64_t k = std::max<int64_t>(-lag, 0); k < end; ++k) {
            const Number x = a[size_t(k)], y = b[size_t(k + lag)];
            re += x.real() * y.real() + x.imag() * y.imag(), im += x.real() * y.imag() - x.imag() * y.real();
        }
        r[i] = {re, im};
    }
    return r;
}

// Correlating with the reversed a, from lag 1 - aLen, makes output i the sum of a[k] * b[i - k].
// For {1, 2} and {3, 4} the reversed {2, 1} gives 3, 2*3 + 1*4 = 10 and 8. It holds for real input
// only, since correlation() conjugates its first argument.
Numbers convolution(Numbers a, const Numbers& b) // of real vectors
{
    std::reverse(a.begin(), a.end());
    return correlation(a, b, int(a.size() + b.size() - 1), 1 - int64_t(a.size()));
}

// The caller passes the biased factor because the functions under test don't all compute the
// reciprocal in the same precision.
Numbers normalized(Numbers r, int norm, int aLen, int bLen, int64_t lowLag, double biasedFactor)
{
    for (size_t i = 0; i < r.size(); ++i) {
        // The number of products in the sum at this lag. For lengths 5 and 4 at lag -2 it is
        // min(5, 4, 3, 6) = 3. It is zero or negative outside the overlap, where the output stays
        // 0 instead of being divided.
        const int64_t lag = lowLag + int64_t(i), terms = std::min<int64_t>({aLen, bLen, aLen + lag, bLen - lag});
        if (norm == zelAlgTypeNormBiased) r[i] *= biasedFactor;
        if (norm == zelAlgTypeNormUnbiased && terms > 0) r[i] /= double(terms);
    }
    return r;
}

// Where nothing is expected, nothing may be.
testing::AssertionResult near(const Numbers& got, const Numbers& expected, double tolerance)
{
    // The length of got drives the loop, so expected must be at least as long. The comparison is
    // negated so that a NaN, for which <= is false, counts as a failure.
    for (size_t i = 0; i < got.size(); ++i)
        if (!(std::abs(got[i] - expected[i]) <= (expected[i] == 0.0 ? 0 : tolerance)))
            return testing::AssertionFailure() << "output " << i << " is " << got[i] << ", not " << expected[i];
    return testing::AssertionSuccess();
}
// The tolerance grows with the number of products summed: 100 terms in single precision allow 1e-6
// * 101, about 1e-4.
template <class T>
testing::AssertionResult near(const zt::Vector<T>& got, const Numbers& expected, int terms)
{
    return near(numbers(got.values()), expected, (isSingle<T> ? 1e-6 : 2e-15) * (terms + 1));
}

// Whether a call allocates tells its route.
bool allocates(const std::function<ZelStatus()>& call)
{
    // The count is compared before and after the call, while held() must be back at 0, so a route
    // that allocates must also have released everything by its return.
    const int before = zt::heap::calls();
    EXPECT_EQ(call(), zelOk);
    EXPECT_EQ(zt::heap::held(), 0);
    return zt::heap::calls() > before;
}

// ---- results ----

struct Shape {
    // autoShapes reuses the pair for the length of the source and the number of lags.
    int aLen, bLen;
};
// Around the blocks of the direct sums, the limits of the routes, and those between one transform and several.
constexpr Shape convShapes[] = {{1, 1},     {2, 1},     {3, 1},    {7, 7},    {40, 3},    {31, 33},   {100, 10},
                                {256, 256}, {257, 256}, {448, 64}, {64, 449}, {2500, 63}, {300, 899}, {2100, 65}};
// Both conditions matter: 256 by 256 sums to 512 and stays direct, 257 by 256 takes the FFT, and
// 2500 by 63 stays direct because its shorter vector is below 64.
bool convolvesByFft(Shape s) { return s.aLen + s.bLen > 512 && std::min(s.aLen, s.bLen) >= 64; }

template <class T>
void expectConvolutions(const Exports<T>& f)
{
    for (const Shape s : convShapes) {
        SCOPED_TRACE(testing::Message() << s.aLen << " by " << s.bLen);
        const zt::Vector<T> a(zt::random<T>(s.aLen)), b(zt::random<T>(s.bLen, 2));
        const Numbers expected = convolution(numbers(a.values()), numbers(b.values()));
        zt::Vector<T> y(expected.size(), 1);
        // conv takes no buffer, so its FFT route has to allocate one, and the allocation gives the
        // route away.
        EXPECT_EQ(allocates([&] { return f.conv(a, s.aLen, b, s.bLen, y); }), convolvesByFft(s));
        EXPECT_TRUE(near(y, expected, std::min(s.aLen, s.bLen)));
        for (int method : methods) {
            const int algType = method | 0x10700; // the other bits don't count
            int size = 0;
            ASSERT_EQ(zelsConvolveGetBufferSize(s.aLen, s.bLen, f.dataType, algType, &size), zelOk);
            // A size of 64 marks the direct route. For zelAlgTypeFft the right side is false, so
            // even 1 by 1 must ask for a different size.
            EXPECT_EQ(size == 64, method == zelAlgTypeAuto ? !convolvesByFft(s) : method == zelAlgTypeDirect);
            zt::Vector<T> z(expected.size());
            // With a buffer from the caller neither route may allocate, so here the route shows in
            // the size alone.
            EXPECT_FALSE(allocates([&] { return f.convolve(a, s.aLen, b, s.bLen, z, algType, zt::Memory(size)); }));
            EXPECT_TRUE(near(z, expected, std::min(s.aLen, s.bLen))) << method;
        }
    }
}

TEST(Conv, GivesTheFormulaOnEveryRoute)
{
    expectConvolutions(of32f);
    expectConvolutions(of64f);
}

struct Window {
    // n lags are computed, starting at lowLag.
    int aLen, bLen, n, lowLag;
};
std::vector<Window> windows(int byFftFrom)
{
    // The first window has both lengths and the number of lags on the limit and is the one
    // expected to use the FFT; the second is one lag short of it. The last two lie far outside the
    // overlap, at the ends of int, and must give zeros.
    std::vector<Window> all = {{byFftFrom, byFftFrom, byFftFrom, -9},
                               {byFftFrom, byFftFrom, byFftFrom - 1, 0},
                               {5, 4, 3, INT_MIN},
                               {5, 4, 3, INT_MAX}};
    // Each shape is taken in both orders, since swapping the lengths moves the overlap to other
    // lags.
    for (const Shape s : {Shape{1, 1}, {3, 2}, {9, 9}, {1, 40}, {5, 150}, {40, 70}, {33, 99}, {20, 400}})
        for (const auto& [aLen, bLen] : {s, Shape{s.bLen, s.aLen}}) {
            // The vectors overlap from lag 1 - aLen to bLen - 1.
            const int lags = aLen + bLen - 1;
            // Covers the whole overlap with two empty lags before it and three after it.
            all.push_back({aLen, bLen, lags + 5, -aLen - 1});
            // Just the two empty lags before the overlap.
            all.push_back({aLen, bLen, 2, -aLen - 1});
            // start counts from the first overlapping lag. Windows near the end may run past it,
            // and for short vectors lags - 8 is negative, so the window begins before the overlap.
            for (int start : {1, lags / 3, lags - 8})
                for (int n : {3, lags / 2 + 1}) all.push_back({aLen, bLen, n, start - aLen + 1});
        }
    return all;
}

template <class T>
void expectCrossCorrelations(const Exports<T>& f)
{
    for (const Window w : windows(f.crossByFftFrom)) {
        SCOPED_TRACE(testing::Message() << w.aLen << " by " << w.bLen << ", " << w.n << " from " << w.lowLag);
        const zt::Vector<T> a(zt::random<T>(w.aLen)), b(zt::random<T>(w.bLen, 2));
        const Numbers plain = correlation(numbers(a.values()), numbers(b.values()), w.n, w.lowLag);
        const int shorter = std::min(w.aLen, w.bLen);
        // Equality is enough for the list from windows(), where just the first entry has n and the
        // shorter length on the limit. Adding larger windows there means revisiting this
        // condition.
        const bool byFft = w.n == f.crossByFftFrom && w.n == shorter;
        zt::Vector<T> y(w.n, 1);
        EXPECT_EQ(allocates([&] { return f.cross(a, w.aLen, b, w.bLen, y, w.n, w.lowLag); }), byFft);
        ASSERT_TRUE(near(y, plain, shorter));
        for (int method : methods)
            for (int norm : norms) {
                // The extra high bit must be ignored, as in the convolution test.
                const int algType = method | norm | 0x10000;
                int size = -1;
                ASSERT_EQ(zelsCrossCorrNormGetBufferSize(w.aLen, w.bLen, w.n, w.lowLag, f.dataType, algType, &size),
                          zelOk);
                // Cross-correlation reports 0 bytes for the direct route, where convolution and
                // autocorrelation report 64.
                EXPECT_EQ(size != 0, method == zelAlgTypeAuto ? byFft : method == zelAlgTypeFft);
                const zt::Memory buffer(size);
                // When no buffer is asked for, a null pointer is passed to show that the direct
                // route accepts it.
                Zel8u* pBuffer = size ? buffer.data() : nullptr;
                zt::Vector<T> z(w.n);
                EXPECT_FALSE(
                    allocates([&] { return f.crossNorm(a, w.aLen, b, w.bLen, z, w.n, w.lowLag, algType, pBuffer); }));
                ASSERT_TRUE(near(z, normalized(plain, norm, w.aLen, w.bLen, w.lowLag, 1.0 / shorter), shorter))
                    << algType;
            }
    }
}

TEST(CrossCorr, GivesEveryWindowOfLagsOnEveryRoute)
{
    forAllTypes([](const auto& f) { expectCrossCorrelations(f); });
}

std::vector<Shape> autoShapes(int byFftFrom) // source and destination
{
    // The last two shapes straddle the limit: one lag short of it, then on it. The last one, like
    // 1 by 3 and 64 by 70, also asks for lags beyond the source, which must be 0.
    return {{1, 3}, {3, 3}, {7, 6}, {100, 2}, {100, 37}, {64, 70}, {900, byFftFrom - 1}, {byFftFrom, byFftFrom + 2}};
}

template <class T>
void expectAutocorrelations(const Exports<T>& f)
{
    for (const Shape s : autoShapes(f.autoByFftFrom)) {
        const int len = s.aLen, n = s.bLen;
        const zt::Vector<T> x(zt::random<T>(len));
        const Numbers plain = correlation(numbers(x.values()), numbers(x.values()), n, 0);
        // Both the length and the number of lags have to reach the limit: 900 samples with one lag
        // too few are still summed directly.
        const bool byFft = std::min(len, n) >= f.autoByFftFrom;
        for (int norm : norms) {
            SCOPED_TRACE(testing::Message() << n << " lags of " << len << ", " << norm);
            zt::Vector<T> y(n, 1);
            EXPECT_EQ(allocates([&] { return f.autoCorr[norm >> 8](x, len, y, n); }), byFft);
            // The functions without a buffer multiply by a reciprocal rounded to single precision,
            // even for double data. With 1.0 / len in the model, the doubles would miss their
            // tolerance of about 1e-15 per term.
            EXPECT_TRUE(near(y, normalized(plain, norm, len, len, 0, 1.0f / float(len)), len));
            // Of the functions with a buffer, the one for Zel64fc takes the reciprocal in double
            // precision; the others keep the single one.
            const double factor = std::is_same_v<T, Zel64fc> ? 1.0 / len : 1.0f / float(len);
            for (int method : methods) {
                int size = 0;
                ASSERT_EQ(zelsAutoCorrNormGetBufferSize(len, n, f.dataType, method | norm, &size), zelOk);
                EXPECT_EQ(size != 64, method == zelAlgTypeAuto ? byFft : method == zelAlgTypeFft);
                zt::Vector<T> z(n);
                EXPECT_FALSE(allocates([&] { return f.autoNorm(x, len, z, n, method | norm, zt::Memory(size)); }));
                EXPECT_TRUE(near(z, normalized(plain, norm, len, len, 0, factor), len)) << method;
            }
        }
    }
}

TEST(AutoCorr, GivesTheFirstLagsOnEveryRoute)
{
    forAllTypes([](const auto& f) { expectAutocorrelations(f); });
}

TEST(Correlations, SumFewLagsInDoublePrecision)
{
    // The exact sum of x is 1. In single precision 1e8f + 1 is 1e8f again, as neighbouring floats
    // are 8 apart there, and the sum ends at 0. The result thus tells which precision was used.
    const Zel32f x[8] = {1e8f, 1, -1e8f}, ones[8] = {1, 1, 1, 1, 1, 1, 1, 1};
    const Zel32fc xc[4] = {{1e8f, 0}, {1, 0}, {-1e8f, 0}}, onesC[4] = {{1, 0}, {1, 0}, {1, 0}, {1, 0}};
    Zel32f y[6];
    Zel32fc yc[4];
    // Five real lags are summed in double precision and give 1; six are summed in single precision
    // and give 0.
    for (int n : {5, 6}) {
        zelsCrossCorr_32f(ones, 8, x, 8, y, n, 0);
        EXPECT_EQ(y[0], n == 5);
        // Shifted by one so that lag -1, the last output of a window from -n, covers all three
        // loud and quiet terms.
        const Zel32f delayed[8] = {0, 1e8f, 1, -1e8f};
        zelsCrossCorr_32f(delayed, 8, ones, 8, y, n, -n);
        EXPECT_EQ(y[n - 1], n == 5);
        // For complex data the change comes between three and four lags, hence n - 2.
        zelsCrossCorr_32fc(onesC, 4, xc, 4, yc, n - 2, 0);
        EXPECT_EQ(yc[0].re, n == 5);
    }
    // Once the energy is 2^24, single precision takes no more ones.
    std::vector<Zel32f> loudFirst(101, 1);
    // 4096 squared is 2^24, and 2^24 + 1 rounds back to 2^24 in single precision, so the 100 ones
    // that follow would be lost. The double sum 16777316 is even and fits a float exactly.
    loudFirst[0] = 4096;
    zelsAutoCorr_32f(loudFirst.data(), 101, y, 5);
    EXPECT_EQ(y[0], 0x1p24f + 100);
}

// However many lags go together, each has the bits of its own sum, term after term.
template <class T>
void expectFewLagsInOrder(const Exports<T>& f, int most)
{
    // Equal lengths, then each vector in turn as the longer one.
    for (const auto& [aLen, bLen] : {Shape{35, 35}, {101, 60}, {60, 101}})
        for (int n = 1; n <= most; ++n) {
            SCOPED_TRACE(testing::Message() << n << " lags of " << aLen << " by " << bLen);
            const zt::Vector<T> a(zt::random<T>(aLen), n % 2), b(zt::random<T>(bLen, 2));
            zt::Vector<T> y(n);
            const auto expectSums = [&](const zt::Vector<T>& second, int lowLag) {
                const Numbers sums = correlation(numbers(a.values()), numbers(second.values()), n, lowLag);
                // Compared for equality: the model adds in double precision in order of k and
                // rounds once to T, so a sum split into partial sums could differ in the last bit.
                for (int i = 0; i < n; ++i) EXPECT_EQ(y.at(i), T(sums[i].real())) << lowLag + i;
            };
            // All of the shorter vector overlaps at lags from min(bLen - aLen, 0) to max(bLen -
            // aLen, 0), so -41 to 0 for 101 by 60. With n = 3 the windows are -44 to -42, just
            // before that range, and 0 to 2, starting on its last lag.
            for (int lowLag : {std::min(bLen - aLen, 0) - n, std::max(bLen - aLen, 0)}) { // beside the full overlap
                EXPECT_EQ(f.cross(a, aLen, b, bLen, y, n, lowLag), zelOk);
                expectSums(b, lowLag);
            }
            EXPECT_EQ(f.autoCorr[0](a, aLen, y, n), zelOk);
            expectSums(a, 0);
        }
}

TEST(Correlations, SumFewLagsInOrder)
{
    // The largest counts of lags expected to keep this order: five for single precision, as in the
    // test above, and three for double.
    expectFewLagsInOrder(of32f, 5);
    expectFewLagsInOrder(of64f, 3);
}

// The two differ in the last bit, which no tolerance sees.
TEST(Correlations, MultiplyByAReciprocalOrDivideToTheBit)
{
    constexpr int aLen = 23, bLen = 40, n = aLen + bLen - 1;
    const auto a = zt::random<Zel64f>(aLen), b = zt::random<Zel64f>(bLen, 2);
    Zel64f y[3][n]; // by normalisation
    for (int norm : norms)
        zelsCrossCorrNorm_64f(a.data(), aLen, b.data(), bLen, y[norm >> 8], n, 1 - aLen, norm, nullptr);
    for (int i = 0; i < n; ++i) {
        // Rises from 1 to 23, stays there for i from 22 to 39, and falls back to 1 at i = 61.
        const int terms = std::min({i + 1, aLen, n - i});
        EXPECT_EQ(y[1][i], y[0][i] * (1.0 / aLen)) << i;
        // Where the overlap is full, the unbiased result has the bits of the biased one, a product
        // with the reciprocal. Elsewhere it is a true division.
        EXPECT_EQ(y[2][i], terms == aLen ? y[1][i] : y[0][i] / terms) << i;
    }
    for (int norm : norms) of64f.autoCorr[norm >> 8](b.data(), bLen, y[norm >> 8], bLen);
    for (int i = 0; i < bLen; ++i) {
        // The reciprocal is rounded to single precision first, unlike the one for the
        // cross-correlation above.
        EXPECT_EQ(y[1][i], y[0][i] * (1.0f / float(bLen))) << i;
        // Divides at every lag, including lag 0 with its full 40 terms.
        EXPECT_EQ(y[2][i], y[0][i] / (bLen - i)) << i;
    }
}

TEST(DirectRoutes, KeepAnInfinityToTheOutputsThatHoldIt)
{
    // The infinity sits at the first, a middle and the last tap. A transform would spread it over
    // outputs that don't contain it, so these sizes have to stay on direct sums.
    for (int at : {0, 20, 39}) {
        std::vector<Zel32f> x(70, 1), taps(40, 1), y(109);
        taps[at] = INFINITY;
        const auto expectInfiniteFrom = [&](int first) {
            // Tap `at` meets the 70 ones in exactly 70 outputs. The others add at most 40 ones,
            // and a NaN fails either comparison.
            for (int i = 0; i < 109; ++i)
                ASSERT_TRUE(i >= first && i < first + 70 ? y[i] == INFINITY : y[i] <= 40) << i;
        };
        zelsConv_32f(x.data(), 70, taps.data(), 40, y.data());
        expectInfiniteFrom(at);
        zelsCrossCorr_32f(taps.data(), 40, x.data(), 70, y.data(), 109, -39);
        // Output i has lag i - 39, so tap `at` first meets x[0] at i = 39 - at.
        expectInfiniteFrom(39 - at);
    }
}

// ---- 16 bits ----

// Rounded from sums of single precision, which are good to a tenth here.
void expectScaled(const zt::Vector<Zel16s>& y, const Numbers& exact, int scaleFactor)
{
    // The model scales by 2^-scaleFactor and then saturates. The 0.6 is half a unit for rounding
    // plus the tenth for the sum.
    for (size_t i = 0; i < exact.size(); ++i)
        ASSERT_NEAR(y.at(i), std::clamp(std::ldexp(exact[i].real(), -scaleFactor), -32768.0, 32767.0), 0.6) << i;
}

TEST(Correlations16s, ScaleAndSaturateOnBothRoutes)
{
    for (const Shape s : convShapes) {
        const zt::Vector<Zel16s> a(zt::random<Zel16s>(s.aLen)), b(zt::random<Zel16s>(s.bLen, 2));
        zt::Vector<Zel16s> y(s.aLen + s.bLen - 1);
        EXPECT_EQ(zelsConv_16s_Sfs(a, s.aLen, b, s.bLen, y, 18), zelOk);
        expectScaled(y, convolution(numbers(a.values()), numbers(b.values())), 18);
    }
    // 384 here and 856 below are the limits of the Zel32f table.
    for (const Window w : windows(384)) {
        const zt::Vector<Zel16s> a(zt::random<Zel16s>(w.aLen)), b(zt::random<Zel16s>(w.bLen, 2));
        const Numbers exact = correlation(numbers(a.values()), numbers(b.values()), w.n, w.lowLag);
        zt::Vector<Zel16s> y(w.n);
        zt::Vector<Zel64s> wide(w.n, 1);
        EXPECT_EQ(zelsCrossCorr_16s_Sfs(a, w.aLen, b, w.bLen, y, w.n, w.lowLag, 18), zelOk);
        expectScaled(y, exact, 18);
        EXPECT_EQ(zelsCrossCorr_16s64s(a, w.aLen, b, w.bLen, wide, w.n, w.lowLag), zelOk);
        // No tolerance: the products are at most 2^30 and a few hundred of them stay far below
        // 2^53, so the model in double precision is exact.
        EXPECT_TRUE(near(numbers(wide.values()), exact, 0));
    }
    const decltype(&zelsAutoCorr_16s_Sfs) forms[] = {zelsAutoCorr_16s_Sfs, zelsAutoCorr_NormA_16s_Sfs,
                                                     zelsAutoCorr_NormB_16s_Sfs};
    for (const auto& [len, n] : autoShapes(856))
        for (int norm : norms) {
            const zt::Vector<Zel16s> x(zt::random<Zel16s>(len));
            zt::Vector<Zel16s> y(n);
            EXPECT_EQ(forms[norm >> 8](x, len, y, n, 20), zelOk);
            const Numbers plain = correlation(numbers(x.values()), numbers(x.values()), n, 0);
            // Normalisation comes before scaling and saturation. The precision of the reciprocal
            // doesn't matter at a tolerance of 0.6.
            expectScaled(y, normalized(plain, norm, len, len, 0, 1.0 / len), 20);
        }
}

TEST(Correlations16s, RoundHalvesToEvenAndTakeTheLowestValue)
{
    using Shorts = std::vector<Zel16s>;
    const Shorts x = {5, 3, -3}, one = {1}, lowest(40, -32768);
    Shorts y(3);
    // Scaling by one bit gives 2.5, 1.5 and -1.5, which round to the even 2, 2 and -2.
    zelsConv_16s_Sfs(x.data(), 3, one.data(), 1, y.data(), 1);
    EXPECT_EQ(y, (Shorts{2, 2, -2}));
    // From lag -2 the single one meets x[2], x[1] and x[0], so the same values come out reversed.
    zelsCrossCorr_16s_Sfs(x.data(), 3, one.data(), 1, y.data(), 3, -2, 1);
    EXPECT_EQ(y, (Shorts{-2, 2, 2}));
    // Each product is 2^30, so the scale factor of 30 leaves the number of terms: 40, 39 and 38.
    // The unscaled sums are beyond 32 bits.
    zelsAutoCorr_16s_Sfs(lowest.data(), 40, y.data(), 3, 30);
    EXPECT_EQ(y, (Shorts{40, 39, 38}));
    Zel64s sum;
    zelsCrossCorr_16s64s(lowest.data(), 40, lowest.data(), 40, &sum, 1, 0);
    EXPECT_EQ(sum, int64_t(40) << 30);
}

// ---- sizes and failures ----

template <class T>
void expectSizes(const Exports<T>& f)
{
    // 0 where the FFT has no such order or the sum is no int.
    const auto expect = [&](ZelStatus status, const int& size, int order, int arrays) {
        int areas[3];
        int64_t sum = INT64_MAX;
        if (f.fftSize(order, zelFftFlagDivInv, zelHintNone, areas, areas + 1, areas + 2) == zelOk) {
            // 64 bytes, then the arrays of 2^order elements, then the three areas of the FFT, each
            // rounded up to a multiple of 64. Two Zel32f arrays of order 1 take 16 bytes and count
            // as 64. Widening before the shift keeps order 32 from overflowing.
            sum = 64 + ((int64_t(arrays * sizeof(T)) << order) + 63) / 64 * 64;
            for (int64_t area : areas) sum += (area + 63) / 64 * 64;
        }
        EXPECT_EQ(status, sum <= INT_MAX ? zelOk : zelErrFftOrder) << order;
        // size comes by reference because the call that writes it is another argument of the same
        // expect(). A copy could be taken before the call has run.
        EXPECT_EQ(size, sum <= INT_MAX ? sum : 0) << order;
    };
    // Lengths and the order expected for them. 70000 by 70000 has 139999 outputs and needs 2^18
    // points, but INT_MAX by 64 gets only 2^8, so for very unequal lengths the order doesn't
    // follow from the number of outputs.
    const int orders[][3] = {{1, 1, 0},
                             {2, 1, 1},
                             {3, 1, 2},
                             {100, 299, 9},
                             {128, 383, 9},
                             {1000, 129, 10},
                             {INT_MAX, 64, 8},
                             {70000, 70000, 18},
                             {1 << 24, 1 << 24, 25},
                             {1 << 25, 1 << 25, 26},
                             {1 << 26, 1 << 26, 27},
                             {1 << 28, 1 << 28, 29},
                             {INT_MAX, INT_MAX, 32}};
    for (const auto& [aLen, bLen, order] : orders) {
        int size = -1;
        expect(zelsCrossCorrNormGetBufferSize(aLen, bLen, 1, 0, f.dataType, zelAlgTypeFft, &size), size, order, 2);
        if (f.conv) expect(zelsConvolveGetBufferSize(aLen, bLen, f.dataType, zelAlgTypeFft, &size), size, order, 2);
        // An autocorrelation has a single length, so only the equal pairs apply. Its order is at
        // least 1, even for one sample, and real types need one array where complex ones need two.
        if (aLen == bLen)
            expect(zelsAutoCorrNormGetBufferSize(aLen, 1, f.dataType, zelAlgTypeFft, &size), size, std::max(order, 1),
                   f.conv ? 1 : 2);
    }

    // A call that no buffer can serve touches nothing.
    const int huge = 1 << 28;
    zt::Vector<T> none(0);
    zt::Vector<Zel8u> buffer(0);
    EXPECT_EQ(f.crossNorm(none, huge, none, huge, none, 1, 0, zelAlgTypeFft, buffer), zelErrFftOrder);
    // The refused order is reported ahead of the missing buffer.
    EXPECT_EQ(f.crossNorm(none, huge, none, huge, none, 1, 0, zelAlgTypeFft, nullptr), zelErrFftOrder);
    EXPECT_EQ(f.autoNorm(none, huge, none, 1, zelAlgTypeFft, buffer), zelErrFftOrder);
    EXPECT_EQ(f.autoCorr[0](none, INT_MAX, none, INT_MAX), zelErrFftOrder);
    if (!f.conv) return;
    EXPECT_EQ(f.convolve(none, huge, none, huge, none, zelAlgTypeFft, buffer), zelErrFftOrder);
}

TEST(BufferSizes, AreThoseOfTheFftAndItsArraysOrRefused)
{
    forAllTypes([](const auto& f) { expectSizes(f); });
}

TEST(BufferSizes, CheckTheirArgumentsInOrder)
{
    using Query = ZelStatus (*)(int, ZelDataType, int, int*);
    // The wrappers bring the three queries to one signature, with len standing for a length or a
    // number of lags that can be made invalid.
    const Query conv = [](int len, auto... rest) { return zelsConvolveGetBufferSize(1, len, rest...); };
    const Query cross = [](int len, auto... rest) { return zelsCrossCorrNormGetBufferSize(1, 1, len, 0, rest...); };
    const Query autoCorr = [](int len, auto... rest) { return zelsAutoCorrNormGetBufferSize(1, len, rest...); };
    for (const Query query : {conv, cross, autoCorr}) {
        // A type the query rejects: the complex one for convolution, which has no complex form,
        // and a value outside the known types for the others.
        const ZelDataType unknown = query == conv ? zelDataType32fc : ZelDataType(15);
        int size = -1;
        // Several arguments are wrong at once, and each call repairs the one reported before, so
        // the codes show the order of the checks: pointer, size, algorithm type, data type.
        EXPECT_EQ(query(0, unknown, 3, nullptr), zelErrNullPtr);
        EXPECT_EQ(query(0, unknown, 3, &size), zelErrSize);
        EXPECT_EQ(query(1, unknown, 3, &size), zelErrAlgType);
        // Both normalisation bits together are refused, except by convolution, which ignores them
        // and needs a wrong method instead.
        EXPECT_EQ(query(1, unknown, query == conv ? 0x203 : 0x300, &size), zelErrAlgType);
        EXPECT_EQ(size, -1);
        EXPECT_EQ(query(1, unknown, 0, &size), zelErrDataType);
        // Unlike the earlier failures, which leave size alone, a rejected data type sets it to 0.
        EXPECT_EQ(size, 0);
    }
}

TEST(Correlations, CheckTheirArgumentsInOrder)
{
    using Floats = std::vector<Zel32f>;
    const Zel32f x[2] = {1, 2};
    Floats y(3, 9);
    Zel8u buffer[64];
    EXPECT_EQ(zelsConv_32f(x, 0, nullptr, 2, y.data()), zelErrNullPtr);
    EXPECT_EQ(zelsConv_32f(x, 2, x, 0, y.data()), zelErrSize);
    EXPECT_EQ(zelsConvolve_32f(x, 0, x, 2, y.data(), zelAlgTypeDirect, nullptr), zelErrNullPtr);
    EXPECT_EQ(zelsConvolve_32f(x, 0, x, 2, y.data(), 3, buffer), zelErrSize);
    EXPECT_EQ(zelsConvolve_32f(x, 2, x, 2, y.data(), 3, buffer), zelErrAlgType);
    EXPECT_EQ(zelsCrossCorr_32f(x, 0, x, 2, nullptr, 3, 0), zelErrNullPtr);
    EXPECT_EQ(zelsCrossCorrNorm_32f(x, 2, x, 2, y.data(), 0, 0, 3, buffer), zelErrSize);
    EXPECT_EQ(zelsCrossCorrNorm_32f(x, 2, x, 2, y.data(), 3, 0, 3, buffer), zelErrAlgType);
    EXPECT_EQ(zelsAutoCorr_32f(nullptr, 0, y.data(), 3), zelErrNullPtr);
    EXPECT_EQ(zelsAutoCorrNorm_32f(x, 0, y.data(), 3, zelAlgTypeDirect, nullptr), zelErrNullPtr);
    EXPECT_EQ(zelsAutoCorrNorm_32f(x, 2, y.data(), 0, 3, buffer), zelErrSize);
    EXPECT_EQ(zelsAutoCorrNorm_32f(x, 2, y.data(), 3, 3, buffer), zelErrAlgType);
    // None of the failures so far may have written to the output.
    EXPECT_EQ(y, Floats(3, 9));

    // These are noticed late.
    EXPECT_EQ(zelsCrossCorrNorm_32f(x, 2, x, 2, y.data(), 3, 0, zelAlgTypeFft, nullptr), zelErrNullPtr);
    // Lags 0 and 1 overlap and lag 2 doesn't. The empty lag is cleared before the missing buffer
    // is noticed.
    EXPECT_EQ(y, (Floats{9, 9, 0}));
    EXPECT_EQ(zelsCrossCorrNorm_32f(x, 2, x, 2, y.data(), 3, -1, 0x300, nullptr), zelErrAlgType);
    // The plain sums for lags -1 to 1 are already written when the pair of normalisation bits is
    // refused.
    EXPECT_EQ(y, (Floats{2, 5, 2}));
    EXPECT_EQ(zelsAutoCorrNorm_32f(x, 2, y.data(), 3, 0x300, buffer), zelErrAlgType);
    EXPECT_EQ(y, (Floats{5, 2, 0}));
    // From lag 2 on nothing overlaps, so the call succeeds with zeros, although it has the bits
    // refused above and no buffer.
    EXPECT_EQ(zelsCrossCorrNorm_32f(x, 2, x, 2, y.data(), 3, 2, 0x302, nullptr), zelOk);
    EXPECT_EQ(y, Floats(3, 0));
}

// Fails each allocation of call(x, y) in turn. It leaves the outputs as they were, but for `zeros` at the end.
template <class T, class Call>
void expectFailures(int zeros, Call call)
{
    const std::vector<T> x = zt::random<T>(900), before = zt::random<T>(1000, 2);
    std::vector<T> expected = before;
    // Some functions clear the lags without overlap before they allocate, and those zeros remain
    // after a failure.
    std::fill(expected.end() - zeros, expected.end(), T{});
    std::vector<T> y;
    // y is restored before each attempt, so the comparison sees what that attempt alone has
    // written.
    zt::heap::failEach([&] { return call(x.data(), (y = before).data()); }, [&] { EXPECT_EQ(y, expected); });
    EXPECT_EQ(zt::heap::held(), 0);
}

TEST(Correlations, ReportAFailedAllocationAndLeakNothing)
{
    // The sizes here are large enough for the FFT route; a direct sum would allocate nothing that
    // could fail.
    expectFailures<Zel32f>(0, [](auto x, auto y) { return zelsConv_32f(x, 900, x, 100, y); });
    expectFailures<Zel16s>(0, [](auto x, auto y) { return zelsConv_16s_Sfs(x, 900, x, 100, y, 0); });
    // Of the 1000 lags from 0, the last 100 lie beyond the 900 samples and are cleared before the
    // allocation.
    expectFailures<Zel64f>(100, [](auto x, auto y) { return zelsCrossCorr_64f(x, 900, x, 900, y, 1000, 0); });
    expectFailures<Zel16s>(100, [](auto x, auto y) { return zelsCrossCorr_16s_Sfs(x, 900, x, 900, y, 1000, 0, 0); });
    // Here the same 100 lags stay untouched on failure, as they do for the normalised 16-bit form
    // below, while the plain 16-bit form has cleared them by then.
    expectFailures<Zel32f>(0, [](auto x, auto y) { return zelsAutoCorr_NormB_32f(x, 900, y, 1000); });
    expectFailures<Zel16s>(100, [](auto x, auto y) { return zelsAutoCorr_16s_Sfs(x, 900, y, 1000, 0); });
    expectFailures<Zel16s>(0, [](auto x, auto y) { return zelsAutoCorr_NormA_16s_Sfs(x, 900, y, 1000, 0); });
}

} // namespace
