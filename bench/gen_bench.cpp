// Windows, generators and the design of filters.
#include "bench/bench.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace {

// A float, so that cosines of float arguments stay in single precision.
constexpr float twoPi = 6.2831853f;

// Against a loop that takes element i from sample(i).
template <class T, class Ours, class Sample>
void compare(const char* name, int n, Ours ours, Sample sample)
{
    std::vector<T> y(size_t(n) + 64); // the margin keeps it from meeting a source in the cache
    T* dst = y.data() + 64;
    zb::compare(
        name, size_t(n), [&] { ours(dst, n); },
        [&] {
            for (int i = 0; i < n; ++i) dst[i] = T(sample(i));
        });
}

// The plain side multiplies each sample by weight(t), where t runs from 0 at the first sample to 1
// at the last. Dividing by n - 1 puts both ends of the window on samples, so n must be above 1.
template <class T, class Window, class Weight>
void window(const char* name, int n, Window ours, Weight weight)
{
    const std::vector<T> x = zb::ramp<T>(size_t(n), -30000, 30000);
    const T* src = x.data();
    const float step = 1 / float(n - 1);
    compare<T>(
        name, n, [=](T* dst, int n) { ours(src, dst, n); }, [=](int i) { return src[i] * weight(float(i) * step); });
}

// Sums the power series, getting each term from the one before by the factor x * x / (4 * k * k).
// For x = 2 the terms are 1, 1, 0.25, 0.028 and so on, towards 2.28. It stops once a term is too
// small to matter in a float.
float besselI0(float x)
{
    float sum = 1, term = 1;
    for (float k = 1; term > sum * 1e-7f; ++k) sum += term *= x * x / (4 * k * k);
    return sum;
}

void windows()
{
    const auto hann = [](float t) { return 0.5f - 0.5f * std::cos(twoPi * t); };
    const auto blackman = [](float t) { return 0.42f - 0.5f * std::cos(twoPi * t) + 0.08f * std::cos(2 * twoPi * t); };
    for (int n : {256, 2048}) window<float>("WinHann_32f", n, zelsWinHann_32f, hann);
    window<Zel16s>("WinHann_16s", 2048, zelsWinHann_16s, hann);
    // A lambda of its own, as the shared one would compute the cosine in float.
    window<double>("WinHann_64f", 2048, zelsWinHann_64f, [](double t) { return 0.5 - 0.5 * std::cos(twoPi * t); });
    window<float>("WinBlackmanStd_32f", 2048, zelsWinBlackmanStd_32f, blackman);
    for (int n : {1024, 2048})
        window<float>("WinBartlett_32f", n, zelsWinBartlett_32f, [](float t) { return 1 - std::fabs(2 * t - 1); });
    // The library gets 16 / (n - 1), and the plain weight is scaled to match: at t = 0.5 the
    // argument is 16 * 0.5 = 8, so dividing by besselI0(8) makes the peak 1. The divisor is worked
    // out once in the capture, outside the timed loop.
    window<float>(
        "WinKaiser_32f", 2048,
        [](const float* src, float* dst, int n) { zelsWinKaiser_32f(src, dst, n, 16 / float(n - 1)); },
        [scale = 1 / besselI0(8)](float t) { return besselI0(16 * std::sqrt(t * (1 - t))) * scale; });
}

void waves()
{
    // Handed over by address to the tone and the triangle alike, so it has to outlive both
    // comparisons.
    float phase = 0;
    const auto cosine = [](int i) { return std::cos(twoPi * 0.0123f * float(i)); };
    for (ZelHint hint : {zelHintFast, zelHintAccurate})
        compare<float>(
            hint == zelHintFast ? "Tone_Direct_32f fast" : "Tone_Direct_32f accurate", 4096,
            [&](float* dst, int n) { zelsTone_Direct_32f(dst, n, 1, 0.0123f, &phase, hint); }, cosine);
    // A frequency of 403 / 32768 is 0.0123 turns per sample, or about 0.07727 radians, which is
    // the step of the cosine in the plain loop.
    compare<Zel16s>(
        "ToneQ15_Direct_16s", 4096, [](Zel16s* dst, int n) { zelsToneQ15_Direct_16s(dst, n, 30000, 403, 0); },
        [](int i) { return std::lround(30000 * std::cos(0.0772748 * i)); });
    // The fraction f of the period gives |4f - 2| - 1, which is 1 at f = 0, 0 at 0.25 and -1 at
    // 0.5.
    compare<float>(
        "Triangle_Direct_32f", 4096, [&](float* dst, int n) { zelsTriangle_Direct_32f(dst, n, 1, 0.0123f, 0, &phase); },
        [](int i) { return std::fabs(4 * (0.0123 * i - std::floor(0.0123 * i)) - 2) - 1; });
}

void randomNumbers()
{
    // The plain side draws one number per call from the standard library. Its lambdas capture by
    // reference, so engine and distributions keep their state between runs.
    std::mt19937 engine;
    std::uniform_real_distribution<float> uniform(-1, 1);
    std::normal_distribution<float> normal;
    ZelsRandUniState_32f* uniformState;
    ZelsRandGaussState_32f* gaussState;
    zelsRandUniformInitAlloc_32f(&uniformState, -1, 1, 1);
    zelsRandGaussInitAlloc_32f(&gaussState, 0, 1, 1);
    compare<float>(
        "RandUniform_32f", 4096, [=](float* dst, int n) { zelsRandUniform_32f(dst, n, uniformState); },
        [&](int) { return uniform(engine); });
    compare<float>(
        "RandGauss_32f", 4096, [=](float* dst, int n) { zelsRandGauss_32f(dst, n, gaussState); },
        [&](int) { return normal(engine); });
    // Freed after both comparisons, since the lambdas hold copies of these pointers.
    zelsRandUniformFree_32f(uniformState);
    zelsRandGaussFree_32f(gaussState);
}

void lines()
{
    const auto line = [](int i) { return 0.3f * float(i) + 5; };
    // The largest value here is 0.3 * 4095 + 5 = 1233.5, so the clamp doesn't change a result, but
    // the plain loop pays for saturation all the same.
    const auto rounded = [=](int i) { return std::lrint(std::clamp(line(i), -32768.0f, 32767.0f)); };
    compare<float>(
        "VectorRamp_32f", 4096, [](float* dst, int n) { zelsVectorRamp_32f(dst, n, 5, 0.3f); }, line);
    compare<float>(
        "VectorSlope_32f", 4096, [](float* dst, int n) { zelsVectorSlope_32f(dst, n, 5, 0.3f); }, line);
    compare<Zel16s>(
        "VectorRamp_16s", 4096, [](Zel16s* dst, int n) { zelsVectorRamp_16s(dst, n, 5, 0.3f); }, rounded);
    compare<Zel16s>(
        "VectorSlope_16s", 4096, [](Zel16s* dst, int n) { zelsVectorSlope_16s(dst, n, 5, 0.3f); }, rounded);
}

zb::Suite suite("gen", [] {
    windows();
    waves();
    randomNumbers();
    lines();
    // The plain side is a sinc with cutoff 0.1 times a Hann window.
    compare<double>(
        "FIRGenLowpass_64f", 256, [](double* taps, int n) { zelsFIRGenLowpass_64f(0.1, taps, n, zelWinHann, 0); },
        [](int i) {
            // The centre of 256 taps lies at 127.5, between two of them, so the divisor can't be
            // zero. Another length needs new values for both 127.5 and 255.
            return std::sin(0.2 * M_PI * (i - 127.5)) / (M_PI * (i - 127.5)) *
                   (0.5 - 0.5 * std::cos(2 * M_PI / 255 * i));
        });
});

} // namespace
