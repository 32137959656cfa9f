// Resamplers and up- and down-sampling beside plain loops.
#include "bench/bench.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <numeric>
#include <type_traits>

namespace {

// Times polyphase resampling at fixed and at arbitrary ratios, and sampling up and down by whole
// factors, mostly against plain loops that do work of the same kind. The plain resamplers use
// ramps as filter tables, so speed is compared and not output. Resampler inputs have margin
// samples on both sides of the len that are processed, because filter windows reach past either
// end. Library states live in caller-owned memory, which is sized first, then initialised, and
// kept until the comparison is over.
constexpr int len = 4096, margin = 256;

// One row of n taps for each phase.
template <class Sum, class T, class Tap>
__attribute__((noinline)) void plainFixed(const T* x, T* y, const Tap* rows, int n, int stride, int phases, double gain)
{
    // c is the output position in units of 1 / phases of an input sample. With 147 phases and a
    // stride of 160, the second output has c = 160: input sample 1, phase 13.
    for (int c = 0; c < len * phases; c += stride) {
        // The window starts n / 2 - 1 samples before the current one: 72 taps cover 35 samples
        // before it, the sample itself and 36 after.
        const T* window = x + c / phases - n / 2 + 1;
        const Tap* row = rows + c % phases * n;
        Sum sum = 0;
        for (int j = 0; j < n; ++j) sum += window[j] * row[j];
        // For integers the value is limited first and then moved by half away from zero, so the
        // truncating cast rounds. Even 32767.5 is cut back to 32767 and cannot overflow.
        const double v = sum * gain;
        *y++ = std::is_integral_v<T> ? T(std::clamp(v, -32768., 32767.) + (v < 0 ? -0.5 : 0.5)) : T(v);
    }
}

// Runs one fixed-ratio resampler beside plainFixed. T and State are deduced from the resample
// function, while Sum and Tap have to be named, since they set the arithmetic of the plain loop
// alone.
template <class Sum, class Tap, class T, class State, class GetSize, class Init>
void fixed(const char* name, int inRate, int outRate, ZelHint hint, GetSize getSize, Init init,
           ZelStatus (*resample)(const T*, int, T*, Zel32f, Zel64f*, int*, const State*))
{
    int size, n, phases, count;
    // This call must come first: it yields the memory size, and the n and phases it reports, not
    // the requested 72, shape both the state and the plain table.
    getSize(inRate, outRate, 72, &size, &n, &phases, hint);
    std::vector<char> memory(size);
    State* state = reinterpret_cast<State*>(memory.data());
    init(inRate, outRate, n, 0.95f, 9, state, hint);
    std::vector<T> x = zb::ramp<T>(len + 2 * margin, -9000, 9000), y(2 * len);
    const std::vector<Tap> rows = zb::ramp<Tap>(phases * n, -900, 900);
    const auto ours = [&] {
        // Starting at 0 each time makes every run resample the same stretch of input.
        double time = 0;
        resample(&x[margin], len, y.data(), 1, &time, &count, state);
    };
    // Input step in phases: for 48000 to 44100 the common divisor is 300, so the stride is 160.
    const int stride = inRate / std::gcd(inRate, outRate);
    zb::compare(name, len, ours, [&] { plainFixed<Sum>(&x[margin], y.data(), rows.data(), n, stride, phases, 1e-4); });
}

// Computes each output from two wings of a symmetric filter, of which the table holds one half
// with spacing entries per input sample. Values between entries are interpolated linearly, and
// table[k + 1] can be table[points], so the table needs points + 1 entries.
__attribute__((noinline)) void plainAny(const float* x, float* y, const float* table, int points, int spacing,
                                        double factor)
{
    const auto wing = [=](const float* sample, int direction, double distance) {
        double sum = 0;
        // When not reducing the rate, the table is walked in whole steps of spacing, so one
        // interpolation fraction serves the whole wing. A distance of 0.3 at spacing 64 gives
        // 19.2: entry 19, fraction 0.2.
        if (factor >= 1) {
            int k = int(distance * spacing);
            const double part = distance * spacing - k;
            for (; k < points; k += spacing, sample += direction)
                sum += (table[k] * (1 - part) + table[k + 1] * part) * *sample;
            return sum;
        }
        // When reducing the rate, the filter is stretched: the step falls to 0.91875 * 64 = 58.8
        // entries, so a wing takes in more samples and the fraction has to be worked out anew for
        // each.
        for (double p = distance * factor * spacing; p < points; p += factor * spacing, sample += direction) {
            const int k = int(p);
            sum += (table[k] * (1 - (p - k)) + table[k + 1] * (p - k)) * *sample;
        }
        // The stretched filter adds up more samples, and the factor brings the gain back.
        return sum * factor;
    };
    // t is the output time in input samples. At t = 2.25 the left wing starts at sample 2,
    // distance 0.25, and the right wing at sample 3, distance 0.75.
    for (double t = 0; t < len; t += 1 / factor) {
        const int n = int(t);
        *y++ = float(wing(x + n, -1, t - n) + wing(x + n + 1, 1, 1 - (t - n)));
    }
}

// A call on a state and arrays of its own
std::function<void()> anyFactorCall(int window, int spacing, double factor)
{
    using State = ZelsResamplePolyphaseState_32f;
    int size;
    zelsResamplePolyphaseGetSize_32f(window, spacing, &size, zelHintNone);
    // std::function needs a copyable callable, so the state memory is shared: copies of the
    // callable use one state and keep it alive, but have their own x and y.
    const std::shared_ptr<char[]> memory(new char[size]);
    zelsResamplePolyphaseInit_32f(window, spacing, 0.95f, 9, reinterpret_cast<State*>(memory.get()), zelHintNone);
    // Without mutable the captured y would be const and could not be written.
    return [=, x = zb::ramp<float>(len + 2 * margin, -1, 1), y = std::vector<float>(2 * len)]() mutable {
        double time = 0;
        int count;
        zelsResamplePolyphase_32f(&x[margin], len, y.data(), factor, 1, &time, &count,
                                  reinterpret_cast<State*>(memory.get()));
    };
}

void anyFactor(const char* name, double factor)
{
    // One half of the filter: 32 samples of 64 entries and the end point make 2049.
    const int window = 64, spacing = 64, points = window / 2 * spacing + 1;
    std::vector<float> x = zb::ramp<float>(len + 2 * margin, -1, 1), y(2 * len),
                       table = zb::ramp<float>(points + 1, -1, 1);
    zb::compare(name, len, anyFactorCall(window, spacing, factor),
                [&] { plainAny(&x[margin], y.data(), table.data(), points, spacing, factor); });
}

template <class T, class F>
void sampling(const char* downName, F down, const char* upName, F up, int factor)
{
    // Rounded down to whole groups: a factor of 3 gives 1365 and 4095 elements, so neither loop
    // runs past its array.
    std::vector<T> few(len / factor), many(few.size() * factor);
    const int n = int(few.size());
    int count, phase = 0;
    zb::compare(
        downName, len, [&] { down(many.data(), n * factor, few.data(), &count, factor, &phase); },
        [&] {
            for (int k = 0; k < n; ++k) few[k] = many[k * factor];
        });
    zb::compare(
        upName, len, [&] { up(few.data(), n, many.data(), &count, factor, &phase); },
        [&] {
            std::fill(many.begin(), many.end(), T());
            for (int k = 0; k < n; ++k) many[k * factor] = few[k];
        });
}

zb::Suite suite("resample", [] {
    // The first argument carries only a type: decltype(sum) selects the accumulator of the plain
    // loop, and its value is ignored.
    const auto floats = [](auto sum, const char* name, ZelHint hint) {
        fixed<decltype(sum), float>(name, 48000, 44100, hint, zelsResamplePolyphaseFixedGetSize_32f,
                                    zelsResamplePolyphaseFixedInit_32f, zelsResamplePolyphaseFixed_32f);
    };
    const auto shorts = [](auto sum, auto tap, const char* name, int outRate, ZelHint hint) {
        fixed<decltype(sum), decltype(tap)>(name, 48000, outRate, hint, zelsResamplePolyphaseFixedGetSize_16s,
                                            zelsResamplePolyphaseFixedInit_16s, zelsResamplePolyphaseFixed_16s);
    };
    floats(float(), "Resample fixed 32f", zelHintFast);
    floats(double(), "Resample fixed 32f, accurate", zelHintAccurate);
    shorts(int64_t(), Zel16s(), "Resample fixed 16s", 44100, zelHintFast);
    shorts(int64_t(), Zel16s(), "Resample fixed 16s, to 8000", 8000, zelHintFast);
    shorts(double(), float(), "Resample fixed 16s, accurate", 44100, zelHintAccurate);
    anyFactor("Resample any 32f, up", 48000. / 44100);
    anyFactor("Resample any 32f, down", 44100. / 48000);
    // Both sides are library calls here, each with its own state, and differ only in the number of
    // table points.
    zb::compare("Resample up, points 512 : 500", len, anyFactorCall(80, 512, 48000. / 44100),
                anyFactorCall(80, 500, 48000. / 44100));
    sampling<Zel16s>("SampleDown_16s by 2", zelsSampleDown_16s, "SampleUp_16s by 2", zelsSampleUp_16s, 2);
    sampling<Zel32f>("SampleDown_32f by 2", zelsSampleDown_32f, "SampleUp_32f by 2", zelsSampleUp_32f, 2);
    sampling<Zel64f>("SampleDown_64f by 2", zelsSampleDown_64f, "SampleUp_64f by 2", zelsSampleUp_64f, 2);
    sampling<Zel32f>("SampleDown_32f by 3", zelsSampleDown_32f, "SampleUp_32f by 3", zelsSampleUp_32f, 3);
});

} // namespace
