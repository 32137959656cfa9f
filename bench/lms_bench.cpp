// LMS filters and Cauchy functions beside plain loops.
#include "bench/bench.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace {

// Times LMS adaptive filters in three forms (float, normalised 16-bit, multirate) and two in-place
// Cauchy functions, with a plain loop beside each. A benchmark sets up its input, state and taps
// once, then hands zb::compare two callables that work through len samples. Taps and filter state
// live outside the callables, so a further call goes on adapting from where the last one stopped,
// while the Cauchy runs restore their input first. Library states are freed only after the
// comparison, because the callables still use them.
constexpr int len = 2048;

// x has the history in front.
__attribute__((noinline)) void plainLms(const float* x, const float* ref, float* y, float* taps, int n, float mu)
{
    // Output i reads x[i] to x[i + n - 1], so x must hold at least len + n - 1 samples.
    for (int i = 0; i < len; ++i) {
        float sum = 0;
        for (int k = 0; k < n; ++k) sum += taps[k] * x[i + k];
        y[i] = sum;
        // The error is fixed before the taps move, so the whole update uses one error over the
        // window that produced it.
        const float error = (ref[i] - sum) * (mu + mu);
        for (int k = 0; k < n; ++k) taps[k] += x[i + k] * error;
    }
}

void singleRate(int n)
{
    std::vector<float> x = zb::ramp<float>(len + n, -1, 1), ref = zb::ramp<float>(len, 0, 1), y(len), taps(n);
    // Dividing by n keeps adaptation steady across lengths: for samples within -1 to 1, one update
    // shifts the output for the same window by at most 2 * 0.1 = 0.2 of the error.
    const float mu = 0.1f / n;
    ZelsFIRLMSState_32f* state;
    zelsFIRLMSInitAlloc_32f(&state, nullptr, n, nullptr, 0);
    zb::compare(("LMS_32f, " + std::to_string(n) + " taps").c_str(), len,
                [&] { zelsFIRLMS_32f(x.data(), ref.data(), y.data(), len, mu, state); },
                [&] { plainLms(x.data(), ref.data(), y.data(), taps.data(), n, mu); });
    zelsFIRLMSFree_32f(state);
}

void normalised(int n)
{
    const std::vector<Zel16s> x = zb::ramp<Zel16s>(len + n, -9000, 9000);
    std::vector<Zel16s> y(len), ring(2 * n);
    std::vector<Zel32s> taps(n);
    int index = 0;
    const auto ours = [&] {
        for (int i = 0; i < len; ++i)
            zelsFIRLMSOne_DirectQ15_16s(x[i + n], x[i], &y[i], taps.data(), n, 9000, ring.data(), &index);
    };
    const auto plain = [&] {
        for (int i = 0; i < len; ++i) {
            double sum = 0, energy = 0;
            for (int k = 0; k < n; ++k) sum += double(taps[k]) * x[i + k], energy += x[i + k] * x[i + k];
            y[i] = Zel16s(std::lrint(std::clamp(sum / 32768, -32768., 32767.)));
            // Taps count 32768 as 1. Dividing by the window's energy makes the correction
            // independent of loudness: one update takes away 9000 / 32768, about 0.27, of the
            // error.
            const double gain = 9000 * (x[i] - sum / 32768) / energy;
            for (int k = 0; k < n; ++k) taps[k] = Zel32s(std::clamp(taps[k] + x[i + k] * gain, -0x1p31, 0x1p31 - 1));
        }
    };
    zb::compare(("LMS Q15, " + std::to_string(n) + " taps").c_str(), len, ours, plain);
}

void multiRate(int n, int spacing)
{
    const std::vector<Zel16s> x = zb::ramp<Zel16s>(len + n * spacing, -9000, 9000);
    std::vector<Zel32u> taps(n);
    ZelsFIRLMSMRState32s_16s* state;
    zelsFIRLMSMRInitAlloc32s_16s(&state, nullptr, n, nullptr, 0, spacing, 0, 3);
    const auto ours = [&] {
        for (int i = 0; i < len; ++i) {
            Zel32s y;
            zelsFIRLMSMROneVal32s_16s(x[i], &y, state);
            // The error needs y, so the output has to be computed before the taps are updated.
            zelsFIRLMSMRUpdateTaps32s_16s(x[i] - y / 2, state);
        }
    };
    const auto plain = [&taps, &x, n, spacing] {
        for (int i = 0; i < len; ++i) {
            // Unsigned sums and taps wrap modulo 2^32, where signed ones would be undefined on
            // overflow.
            Zel32u y = 0;
            for (int k = 0; k < n; ++k) y += (Zel32s(taps[k]) >> 16) * x[i + k * spacing];
            // Adding 16384, half of 32768, makes the shift round to nearest: 30000 gives 1 and
            // 15000 gives 0.
            const Zel32u step = Zel32s((x[i] - y / 2) * 3 + 16384) >> 15;
            for (int k = 0; k < n; ++k) taps[k] += step * x[i + k * spacing];
        }
    };
    zb::compare(("LMSMR, " + std::to_string(n) + " taps, spacing " + std::to_string(spacing)).c_str(), len, ours,
                plain);
    zelsFIRLMSMRFree32s_16s(state);
}

void cauchy()
{
    const std::vector<float> x = zb::ramp<float>(len, -3, 3);
    std::vector<float> y(len), second(len);
    zb::compare(
        "Cauchy_32f_I", len, [&] { y = x, zelsCauchy_32f_I(y.data(), len, 0.5f); },
        [&] {
            y = x;
            for (float& v : y) v = 0.5f * std::log(1 + 4 * v * v);
        });
    zb::compare(
        "CauchyDD2_32f_I", len, [&] { y = x, zelsCauchyDD2_32f_I(y.data(), second.data(), len, 0.5f); },
        [&] {
            y = x;
            for (int i = 0; i < len; ++i) {
                // First and second derivative of the logarithm above. The square is saved first
                // because y[i] is overwritten: for y[i] = 0.5, d is 0.5, the first is 1 and the
                // second 0.
                const float square = y[i] * y[i], d = 0.25f + square;
                y[i] /= d, second[i] = (0.25f - square) / (d * d);
            }
        });
}

zb::Suite suite("lms", [] {
    for (int n : {16, 32, 35, 128, 512}) singleRate(n);
    normalised(64);
    for (int spacing : {1, 2, 3}) multiRate(64, spacing);
    cauchy();
});

} // namespace
