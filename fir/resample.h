// What the two polyphase resamplers share: the low-pass filter, the check of a time, and the way from sums to outputs.
#pragma once

#include <math.h>

#include <algorithm>

#include "simd/fold.h"
#include "simd/round.h"

namespace zel::resample {

// ---- the filter ----

// Above an alpha of 713 the Bessel function overflows.
inline bool isShape(float cutoff, float alpha) { return cutoff > 0 && cutoff <= 1 && alpha >= 1 && alpha <= 713; }

// The modified Bessel function of order 0, by its series.
inline double besselI0(double x)
{
    double sum = 1, term = 1;
    for (int k = 1; term >= 1e-21 * sum; ++k) {
        const double quotient = x * 0.5 / k;
        term *= quotient * quotient;
        sum += term;
    }
    return sum;
}

// A sinc under a Kaiser window, on a grid with `spacing` points for a sample of the lower rate.
class SincKaiser {
public:
    SincKaiser(float cutoff, float alpha, int spacing, int halfWidth)
        : cutoff(cutoff), alpha(alpha), angle(M_PI / spacing), perPeak(1 / besselI0(alpha)), perWidth(1.0 / halfWidth)
    {
    }

    // The value so many points from the centre.
    double operator()(int64_t distance) const
    {
        if (distance == 0) return cutoff;
        const double t = double(distance), x = t * perWidth;
        const double window = besselI0(alpha * sqrt(std::max(1 - x * x, 0.0))) * perPeak;
        return window * (sin(cutoff * angle * t) / (t * angle));
    }

    // The factor that makes the centre and, on both sides, `edge` and every spacing-th point below `end` sum to 1.
    double unitGain(int spacing, int64_t end, double edge = 0) const
    {
        double side = 0;
        for (int64_t t = spacing; t < end; t += spacing) side += (*this)(t);
        side += edge;
        return 1 / (cutoff + side + side);
    }

private:
    double cutoff, alpha, angle, perPeak, perWidth;
};

// ---- times and outputs ----

inline bool isTime(double time) { return time > INT32_MIN - 1.0 && time < INT32_MAX + 1.0; }

// Sums are collected and then finished together, four at a time. One copy of that code serves all kernels.
constexpr int batchLen = 64;

__attribute__((noinline)) inline void storeOutputs(const double* sums, int count, double gain, Zel32f* dst)
{
    const auto output = [=](double sum) { return float(sum * gain); };
    map(dst, size_t(count), output, sums);
}
__attribute__((noinline)) inline void storeOutputs(const double* sums, int count, double gain, Zel16s* dst)
{
    const auto output = [=](Double4 sum) { return cutToInts(limited<Zel16s>(plusHalf(sum * gain))); };
    mapQuads(dst, size_t(count), output, sums);
}

// Four samples.
inline Double4 doublesAt(const Zel16s* p) { return toDoubles(loadQuad(p)); }
inline Double4 doublesAt(const Zel32f* p) { return {loadTwoDoubles(p), loadTwoDoubles(p + 2)}; }

} // namespace zel::resample
