// Thresholds beside plain loops, sorts beside std::sort.
#include <algorithm>
#include <cmath>
#include <numeric>
#include <random>

#include "bench/bench.h"

// Times threshold functions against per-element rules, and library sorts against std::sort, both
// for values and for indices. The threshold part reads one constant input and writes elsewhere, so
// its runs repeat exactly. Sorting destroys its input, so each run first copies a new random
// stretch into the work array; this copy is part of the time on both sides.
template <class T, class Function, class Rule>
static void threshold(const char* name, Function function, Rule rule)
{
    const int n = 2048;
    // Twice n floats, because a complex element takes two of them; for T = float only the first
    // half is read.
    const std::vector<float> values = zb::ramp<float>(2 * n, -1, 1);
    const T* x = reinterpret_cast<const T*>(values.data());
    std::vector<T> y(n);
    volatile float given = 0.7f;
    zb::compare(
        name, n, [&] { function(x, y.data(), n, given); },
        [&] {
            // The volatile hides the level from the compiler, and the local copy saves reading it
            // again for every element.
            const float level = given;
            for (int i = 0; i < n; ++i) y[i] = rule(x[i], level);
        });
}

static void sorts(int n)
{
    // Each turn takes other numbers, or the processor would learn the branches.
    std::vector<float> all(n + 200000), x(n), spare(n);
    std::vector<Zel32s> indices(n), spareIndices(n);
    std::mt19937 engine;
    for (float& e : all) e = std::uniform_real_distribution<float>(-1, 1)(engine);
    // The start is at most 199999, so n elements always fit in all. copy_n returns the end of the
    // copy; taking n off gives the start of x, so the call can stand as an argument.
    const auto fresh = [&] { return std::copy_n(&all[engine() % 200000], n, x.data()) - n; };
    const auto plain = [&] { fresh(), std::sort(x.begin(), x.end()); };
    const auto plainIndices = [&] {
        std::iota(indices.begin(), indices.end(), 0);
        // The capture runs fresh() once, before sorting begins. The comparison looks keys up
        // through the indices and leaves x in place, which is why iota must reset the indices for
        // each run.
        std::sort(indices.begin(), indices.end(), [keys = fresh()](int a, int b) { return keys[a] < keys[b]; });
    };
    zb::compare(
        "SortAscend_32f_I", n, [&] { zelsSortAscend_32f_I(fresh(), n); }, plain);
    zb::compare(
        "SortIndexAscend_32f_I", n, [&] { zelsSortIndexAscend_32f_I(fresh(), indices.data(), n); }, plainIndices);
    zb::compare(
        "SortRadixAscend_32f_I", n, [&] { zelsSortRadixAscend_32f_I(fresh(), spare.data(), n); }, plain);
    zb::compare(
        "SortRadixIndexAscend_32f", n,
        [&] { zelsSortRadixIndexAscend_32f(fresh(), 4, indices.data(), spareIndices.data(), n); }, plainIndices);
}

static zb::Suite suite("sort", [] {
    threshold<float>("Threshold_LT_32f", zelsThreshold_LT_32f,
                     [](float x, float level) { return x < level ? level : x; });
    threshold<float>("Threshold_GTAbs_32f", zelsThreshold_GTAbs_32f,
                     [](float x, float level) { return std::min(std::max(x, -level), level); });
    // The magnitude is raised to the level before inverting and the sign is put back: -0.5 at
    // level 0.7 gives 1 / -0.7, about -1.43.
    threshold<float>("Threshold_LTInv_32f", zelsThreshold_LTInv_32f,
                     [](float x, float level) { return 1 / std::copysign(std::max(std::fabs(x), level), x); });
    threshold<Zel32fc>("Threshold_GT_32fc", zelsThreshold_GT_32fc, [](Zel32fc z, float level) {
        // Squares are compared, so the root is needed only for values above the level. (0.6, 0.8)
        // has m = 1 and shrinks to (0.42, 0.56).
        const float m = z.re * z.re + z.im * z.im;
        if (m <= level * level) return z;
        const float factor = level / std::sqrt(m);
        return Zel32fc{z.re * factor, z.im * factor};
    });
    threshold<Zel32fc>("Threshold_LTInv_32fc", zelsThreshold_LTInv_32fc, [](Zel32fc z, float level) {
        // The inverse is the conjugate over m. Below the level the divisor is |z| * level, which
        // gives a magnitude of 1 / level: (0.3, 0.4) becomes about (0.857, -1.143), of magnitude
        // 1.43.
        const float m = z.re * z.re + z.im * z.im, factor = 1 / (m < level * level ? std::sqrt(m) * level : m);
        return Zel32fc{z.re * factor, -z.im * factor};
    });
    for (int n : {32, 1024, 1 << 20}) sorts(n);
});
