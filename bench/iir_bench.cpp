// IIR filters against the loop of single steps, with the order or the number of sections as a variable.
#include "bench/bench.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <string>

namespace {

// The default samples per call; some comparisons below pass 32 instead, so that the cost of a call
// shows.
constexpr int len = 4096;

// Without the standard's recovery of infinities, which a plain loop wouldn't pay for.
template <class P>
std::complex<P> times(std::complex<P> a, std::complex<P> b)
{
    return {a.real() * b.real() - a.imag() * b.imag(), a.real() * b.imag() + a.imag() * b.real()};
}
// For real types. Complex arguments prefer the overload above, as it is the more specialised one.
template <class T>
T times(T a, T b)
{
    return a * b;
}

template <class D, class T>
D output(T y)
{
    // Saturates before rounding, so the result of lrint fits D.
    if constexpr (std::is_integral_v<D>)
        return D(std::lrint(std::clamp<T>(y, std::numeric_limits<D>::min(), std::numeric_limits<D>::max())));
    else
        return D(y);
}

// A cascade of second-order sections in transposed direct form II. A section has six taps, three
// forward and three feedback, and two delay values. t[3], the leading feedback tap, isn't read, so
// it must be 1.
template <class T, class D>
[[gnu::noinline]] void plainSections(const D* src, D* dst, int n, const T* taps, int count, T* delay)
{
    for (int i = 0; i < n; ++i) {
        T x = T(src[i]);
        for (int k = 0; k < count; ++k) {
            const T* t = taps + 6 * k;
            T* d = delay + 2 * k;
            const T y = times(t[0], x) + d[0];
            // d[0] needs the old d[1], so it has to be updated first.
            d[0] = (times(t[1], x) + d[1]) - times(t[4], y);
            d[1] = times(t[2], x) - times(t[5], y);
            // The output of one section is the input of the next.
            x = y;
        }
        dst[i] = output<D>(x);
    }
}

// One filter of any order in the same transposed form, with order + 1 forward taps followed by
// order + 1 feedback taps. a[0] isn't read and must be 1.
template <class T, class D>
[[gnu::noinline]] void plainArbitrary(const D* src, D* dst, int n, const T* b, int order, T* d)
{
    const T* a = b + order + 1;
    for (int i = 0; i < n; ++i) {
        const T x = T(src[i]), y = times(b[0], x) + d[0];
        // Going upwards, each step reads d[k] before the next one overwrites it. The last step
        // reads d[order], which the loop doesn't write, so d needs order + 1 elements with a zero
        // at the end.
        for (int k = 1; k <= order; ++k) d[k - 1] = (times(b[k], x) - times(a[k], y)) + d[k];
        dst[i] = output<D>(y);
    }
}

// Taps whose output doesn't grow without bound, since values running off to infinity would spoil
// the timing.
template <class T>
std::vector<T> stableTaps(bool sections, int count)
{
    std::vector<T> taps;
    if (sections) {
        // The feedback taps 1, -1.14 and 0.41 put both poles at a radius of about 0.64, inside the
        // unit circle. The gain for a constant input is 0.27 / 0.27 = 1, so a chain of sections
        // keeps the level.
        for (int k = 0; k < count; ++k) taps.insert(taps.end(), {T(0.07), T(0.13), T(0.07), T(1), T(-1.14), T(0.41)});
    } else {
        // The bounds shrink as the order grows: at order 4 they are -0.225 and 0.225, so four real
        // feedback taps add up to at most 0.9 in size.
        taps = zb::ramp<T>(2 * size_t(count) + 2, -0.9 / count, 0.9 / count);
        // The first feedback tap, just behind the count + 1 forward ones.
        taps[size_t(count) + 1] = 1;
    }
    return taps;
}

// T and D are the types of taps and samples as the plain loop has them.
template <class T, class D, class State, class Tap, class Data, class... Scale>
void compare(const std::string& name, ZelStatus (*initAlloc)(State**, const Tap*, int, const Tap*),
             ZelStatus (*filter)(const Data*, Data*, int, State*, Scale...), ZelStatus (*free)(State*),
             std::initializer_list<int> counts, int n = len)
{
    // The name decides which taps and which plain loop are used, so it must contain "sections"
    // exactly when initAlloc takes sections.
    const bool sections = name.find("sections") != std::string::npos;
    for (int count : counts) {
        const std::vector<T> taps = stableTaps<T>(sections, count);
        // Covers both plain loops: sections need 2 * count values, and an arbitrary order needs
        // count + 1. All start at zero.
        std::vector<T> delay(4 * size_t(count));
        const std::vector<D> x = zb::ramp<D>(size_t(n), -1000, 1000);
        std::vector<D> y(x.size());
        State* state;
        initAlloc(&state, reinterpret_cast<const Tap*>(taps.data()), count, nullptr);
        zb::compare((name + " " + std::to_string(count)).c_str(), size_t(n),
                    [&] {
                        // Scale()... adds a scale factor of 0 if the filter takes one and nothing
                        // otherwise.
                        filter(reinterpret_cast<const Data*>(x.data()), reinterpret_cast<Data*>(y.data()), n, state,
                               Scale()...);
                    },
                    [&] {
                        (sections ? plainSections<T, D> : plainArbitrary<T, D>)(x.data(), y.data(), n, taps.data(),
                                                                                count, delay.data());
                    });
        free(state);
    }
}

// Four signals through equal filters, in one library call against one plain pass per channel.
void compareChannels(int count)
{
    constexpr int channels = 4;
    const std::vector<float> taps = stableTaps<float>(true, count), x = zb::ramp<float>(channels * len, -1, 1);
    // Every channel has its own 2 * count delay values in one vector: with 8 sections, channel 3
    // starts at element 48.
    std::vector<float> y(x.size()), delay(2 * size_t(count) * channels);
    const float* src[channels];
    float* dst[channels];
    ZelsIIRState_32f* states[channels];
    for (int c = 0; c < channels; ++c) {
        // The channels lie one after another in x and y, len samples apart.
        src[c] = x.data() + c * len, dst[c] = y.data() + c * len;
        zelsIIRInitAlloc_BiQuad_32f(states + c, taps.data(), count, nullptr);
    }
    // The count passed is len, though both sides filter 4 * 4096 samples, so the figures cover all
    // channels together.
    zb::compare(("IIR_32f_P 4 channels, sections " + std::to_string(count)).c_str(), len,
                [&] { zelsIIR_32f_P(src, dst, len, channels, states); },
                [&] {
                    for (int c = 0; c < channels; ++c)
                        plainSections(src[c], dst[c], len, taps.data(), count, delay.data() + 2 * count * c);
                });
    for (ZelsIIRState_32f* state : states) zelsIIRFree_32f(state);
}

// positions holds the delays of the forward taps first and those of the feedback taps behind them;
// numTaps tells where they divide.
void compareSparse(const char* name, const std::vector<Zel32s>& positions, size_t numTaps)
{
    const std::vector<float> taps = zb::ramp<float>(positions.size(), -0.3, 0.3);
    // Takes the last entry of each group as its largest, so both must end with their longest
    // delay. For {0, 11, 57, 200, 37, 113, 301} and 4 taps, these are 200 and 301.
    const int order = positions[numTaps - 1], feedbackOrder = positions.back();
    const int numFeedback = int(positions.size() - numTaps);
    int size;
    zelsIIRSparseGetStateSize_32f(int(numTaps), numFeedback, order, feedbackOrder, &size);
    // The state is built in this memory, which must therefore outlive the comparison.
    std::vector<Zel8u> memory(size);
    ZelsIIRSparseState_32f* state;
    zelsIIRSparseInit_32f(&state, taps.data(), positions.data(), int(numTaps), numFeedback, nullptr, memory.data());
    // The plain loop finds the past in front of its signals.
    const std::vector<float> inputs = zb::ramp<float>(size_t(order + len), -1, 1);
    // The first feedbackOrder elements are zeros, the past output that the first samples look back
    // on.
    std::vector<float> outputs(size_t(feedbackOrder + len));
    const float* x = inputs.data() + order;
    float* y = outputs.data() + feedbackOrder;
    zb::compare(
        name, len, [&] { zelsIIRSparse_32f(x, y, len, state); },
        [&] {
            for (int i = 0; i < len; ++i) {
                float sum = 0;
                for (size_t k = 0; k < numTaps; ++k) sum += taps[k] * x[i - positions[k]];
                // Feedback is added here, unlike in the loops above, which subtract it. Its delays
                // must be at least 1, as y[i] isn't known yet.
                for (size_t k = numTaps; k < taps.size(); ++k) sum += taps[k] * y[i - positions[k]];
                y[i] = sum;
            }
        });
}

using C32 = std::complex<float>;
using C64 = std::complex<double>;

// Sections and orders run from small to large, as the best way to compute a filter can change with
// its size.
zb::Suite suite("iir", [] {
    compare<float, float>("IIR_32f sections", zelsIIRInitAlloc_BiQuad_32f, zelsIIR_32f, zelsIIRFree_32f, {1, 2, 4, 8});
    compare<float, float>("IIR_32f sections", zelsIIRInitAlloc_BiQuad_32f, zelsIIR_32f, zelsIIRFree_32f, {1, 8}, 32);
    compare<float, float>("IIR_32f DF1 sections", zelsIIRInitAlloc_BiQuad_DF1_32f, zelsIIR_32f, zelsIIRFree_32f, {2});
    for (int count : {1, 2, 8}) compareChannels(count);
    compare<float, float>("IIR_32f order", zelsIIRInitAlloc_32f, zelsIIR_32f, zelsIIRFree_32f,
                          {1, 4, 8, 12, 16, 40, 300});
    compare<float, float>("IIR_32f order", zelsIIRInitAlloc_32f, zelsIIR_32f, zelsIIRFree_32f, {4}, 32);
    compare<double, double>("IIR_64f order", zelsIIRInitAlloc_64f, zelsIIR_64f, zelsIIRFree_64f, {4, 8, 12, 16, 40});
    compare<double, double>("IIR_64f sections", zelsIIRInitAlloc_BiQuad_64f, zelsIIR_64f, zelsIIRFree_64f, {1, 4, 8});
    compare<C32, C32>("IIR_32fc order", zelsIIRInitAlloc_32fc, zelsIIR_32fc, zelsIIRFree_32fc, {2, 8, 16, 40});
    compare<C32, C32>("IIR_32fc sections", zelsIIRInitAlloc_BiQuad_32fc, zelsIIR_32fc, zelsIIRFree_32fc, {1, 4});
    compare<C64, C64>("IIR_64fc order", zelsIIRInitAlloc_64fc, zelsIIR_64fc, zelsIIRFree_64fc, {2, 8, 16});
    compare<C64, C64>("IIR_64fc sections", zelsIIRInitAlloc_BiQuad_64fc, zelsIIR_64fc, zelsIIRFree_64fc, {1, 4});
    // The taps are float while the samples are 16-bit integers, so the plain loop also pays for
    // rounding and saturation.
    compare<float, Zel16s>("IIR32f_16s sections", zelsIIRInitAlloc32f_BiQuad_16s, zelsIIR32f_16s_Sfs,
                           zelsIIRFree32f_16s, {2});
    compare<double, float>("IIR64f_32f order", zelsIIRInitAlloc64f_32f, zelsIIR64f_32f, zelsIIRFree64f_32f, {4});
    compare<double, Zel32s>("IIR64f_32s sections", zelsIIRInitAlloc64f_BiQuad_32s, zelsIIR64f_32s_Sfs,
                            zelsIIRFree64f_32s, {1, 8});
    // The shortest feedback delay is 37, so 37 outputs in a row can be computed without needing
    // one another.
    compareSparse("IIRSparse_32f far feedback", {0, 11, 57, 200, 37, 113, 301}, 4);
    // A feedback delay of 1 makes every output depend on the one just before it.
    compareSparse("IIRSparse_32f near feedback", {0, 11, 57, 200, 1, 113, 301}, 4);
});

} // namespace
