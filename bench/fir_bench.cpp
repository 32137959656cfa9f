/*
 * Times the library's FIR filters against plain loops that give as many outputs. A Case owns the
 * taps, signals and delay line of one measurement and supplies the plain side, while withState and
 * stateless wrap the library call and hand it to the Case. States are made by the overloads of
 * made, used inside the timed lambdas and freed once the comparison returns. Integer results are
 * scaled down by 12 bits on both sides, so the constants in finished and scaled have to change
 * together. Short calls, the filter with a spec and the sparse filter don't fit that pattern and
 * have functions of their own.
 */
#include "bench/bench.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <string>

namespace {

// The samples per measurement, from which Case derives its iterations. Rate changes round this
// down: at 3/2, 4000 / 3 gives 1333 iterations, which read 2666 samples and write 3999.
constexpr int n = 4000;

// True for types with a member re. The specialisation drops out by substitution failure for plain
// numbers, which leaves the false default.
template <class T, class = void>
constexpr bool isComplex = false;
template <class T>
constexpr bool isComplex<T, std::void_t<decltype(T::re)>> = true;

// Turns a sum of products into a sample. Floating-point samples are just converted; integer ones
// are divided by 4096, rounded and saturated.
template <class D, class Sum>
D finished(Sum sum)
{
    // The clamp comes before the conversion, so the value fits D. A sum of 6144 is 1.5 and gives 2
    // in both integer branches. They differ on some ties: 10240 is 2.5, which lrint takes to the
    // even 2 in the default rounding mode, while the shift gives (10240 + 2048) >> 12 = 3. The
    // last branch has the limits of 16 bits written in, so it suits that sample type alone.
    if constexpr (std::is_floating_point_v<D>)
        return D(sum);
    else if constexpr (std::is_floating_point_v<Sum>)
        return D(std::lrint(std::clamp<Sum>(sum / 4096, std::numeric_limits<D>::min(), std::numeric_limits<D>::max())));
    else
        return D(std::clamp((sum + 2048) >> 12, -32768, 32767));
}

// What a user would write: a dot product for each output, with the taps reversed beforehand.
template <class Tap, class Data>
inline Data dot(const Tap* taps, const Data* x, int count)
{
    // The type of the sum is that of a product, so 16-bit factors add up in int and don't wrap at
    // 16 bits.
    if constexpr (isComplex<Tap>) {
        decltype(taps->re * x->re) re = 0, im = 0;
        for (int k = 0; k < count; ++k) {
            re += taps[k].re * x[k].re - taps[k].im * x[k].im;
            im += taps[k].re * x[k].im + taps[k].im * x[k].re;
        }
        // decltype(x->re) names the member's declared type, without the const that x adds, so it
        // can serve as the result type.
        return {finished<decltype(x->re)>(re), finished<decltype(x->re)>(im)};
    } else {
        decltype(*taps * *x) sum = 0;
        for (int k = 0; k < count; ++k) sum += taps[k] * x[k];
        return finished<Data>(sum);
    }
}

// The taps have a row for each phase.
template <class Tap, class Data>
__attribute__((noinline)) void plain(const Tap* taps, int rowLen, int up, int down, const Data* x, Data* y, int outputs)
{
    // Without upsampling there is a single row of taps, and the input just moves on by down
    // samples per output.
    if (up == 1) {
        for (int m = 0; m < outputs; ++m) y[m] = dot(taps, x + m * down, rowLen);
        return;
    }
    // The position moves by down / up samples per output, kept as a whole part and a remainder in
    // phases. At 3/2 these are 0 and 2, so the phase runs 0, 2, 1, 0 and x moves on twice in three
    // outputs.
    const int samplesOn = down / up, phasesOn = down % up;
    for (int m = 0, phase = 0; m < outputs; ++m) {
        y[m] = dot(taps + phase * rowLen, x, rowLen);
        x += samplesOn, phase += phasesOn;
        // One subtraction is enough: phase and phasesOn are both below up, so their sum is below 2
        // * up.
        if (phase >= up) phase -= up, ++x;
    }
}

// A function for one sample, on a ring held twice.
template <class Tap, class Data>
__attribute__((noinline)) void plainOne(Data sample, Data* y, const Tap* taps, int tapsLen, Data* ring, int* index)
{
    // Writing the sample at two places tapsLen apart keeps the latest tapsLen samples in one
    // contiguous run, oldest first, with no wrap inside the dot product. With 4 taps and index 1,
    // the sample goes to 1 and 5, index becomes 2, and elements 2 to 5 are read. The ring needs 2
    // * tapsLen elements.
    ring[*index] = ring[*index + tapsLen] = sample;
    *index = *index + 1 < tapsLen ? *index + 1 : 0;
    *y = dot(taps, ring + *index, tapsLen);
}

// Calls f with the scale factor behind the other arguments, if it takes one.
template <class... P, class... A>
inline void scaled(ZelStatus (*f)(P...), A... arguments)
{
    // Counts the parameters of f against the arguments given. One more parameter means a scale
    // factor, and 12 matches the division by 4096 in finished.
    if constexpr (sizeof...(P) > sizeof...(A))
        f(arguments..., 12);
    else
        f(arguments...);
}

// The data of one measurement. The plain loops take the taps as they lie, without reversing them,
// since the values don't matter for the timing.
template <class Tap, class Data>
struct Case {
    // These come first because the initialisers of the vectors below read them.
    int tapsLen, up, down, iterations;
    std::string name;
    // The extra up elements cover the rounding of the row length: 16 taps at 3 phases would make
    // rows of 6, so 18 taps are read.
    std::vector<Tap> taps = zb::ramp<Tap>(tapsLen + up, -100, 100);
    // Long enough for all iterations plus the window behind the last position. The ring begins as
    // a copy of the input, which is longer than the two windows plainOne needs.
    std::vector<Data> x = zb::ramp<Data>(iterations * down + tapsLen + 1, -1000, 1000), y = x, ring = x;
    int index = 0;

    Case(const std::string& form, int tapsLen, int up = 1, int down = 1)
        : tapsLen(tapsLen), up(up), down(down), iterations(n / std::max(up, down)),
          name(form + " " + std::to_string(tapsLen) +
               (up * down > 1 ? " " + std::to_string(up) + "/" + std::to_string(down) : ""))
    {
        // The outputs number iterations * up, which can't exceed n because iterations is n divided
        // by the larger factor.
        y.resize(n);
    }

    void compare(const std::function<void()>& ours)
    {
        // The row length is tapsLen / up rounded up, as in 5120 / 160 = 32 taps per output.
        zb::compare(name.c_str(), n, ours, [&] {
            plain(taps.data(), (tapsLen + up - 1) / up, up, down, x.data(), y.data(), iterations * up);
        });
    }
    template <class One>
    void compareOne(One one)
    {
        zb::compare(
            name.c_str(), n,
            [&] {
                // One call per sample, so the cost of the call itself is part of what is measured.
                for (int i = 0; i < n; ++i) one(x[i], &y[i]);
            },
            [&] {
                // The ring and index carry on from run to run, like the state on the other side.
                for (int i = 0; i < n; ++i) plainOne(x[i], &y[i], taps.data(), tapsLen, ring.data(), &index);
            });
    }
};

// The overloads of made are told apart by the int parameters of the function passed in. This one
// takes up and down, each followed by a 0 for its phase. No delay line is passed in any of them.
template <class State, class Tap, class Data>
State* made(ZelStatus (*initAlloc)(State**, const Tap*, int, int, int, int, int, const Data*), Case<Tap, Data>& c)
{
    State* state;
    initAlloc(&state, c.taps.data(), c.tapsLen, c.up, 0, c.down, 0, nullptr);
    return state;
}
// As above with one more int, a 0 ahead of the up factor.
template <class State, class Tap, class Data>
State* made(ZelStatus (*initAlloc)(State**, const Tap*, int, int, int, int, int, int, const Data*), Case<Tap, Data>& c)
{
    State* state;
    initAlloc(&state, c.taps.data(), c.tapsLen, 0, c.up, 0, c.down, 0, nullptr);
    return state;
}
// A single rate without further ints; State is deduced from the function pointer.
template <class State, class Tap, class Data>
State* made(ZelStatus (*initAlloc)(State**, const Tap*, int, const Data*), Case<Tap, Data>& c)
{
    State* state;
    initAlloc(&state, c.taps.data(), c.tapsLen, nullptr);
    return state;
}
// A single rate with one more int after the length, set to 0.
template <class State, class Tap, class Data>
State* made(ZelStatus (*initAlloc)(State**, const Tap*, int, int, const Data*), Case<Tap, Data>& c)
{
    State* state;
    initAlloc(&state, c.taps.data(), c.tapsLen, 0, nullptr);
    return state;
}

// One filter to measure. {32} means 32 taps at an unchanged rate, and {48, 3, 2} means 48 taps
// with 3 outputs for every 2 inputs.
struct Shape {
    int tapsLen, up = 1, down = 1;
};

// Runs the block filter for each shape, then the one-sample filter once with 32 taps. Single-rate
// and multirate states go through the same block and free functions, so both initialisers must
// yield the same state type.
template <class Tap, class Data, class Init, class MrInit, class Block, class One, class Free>
void withState(const std::string& pair, Init init, MrInit mrInit, Block block, One one, Free free,
               std::vector<Shape> shapes = {{32}, {48, 3, 2}})
{
    for (Shape s : shapes) {
        Case<Tap, Data> c("FIR" + pair, s.tapsLen, s.up, s.down);
        // The product exceeds 1 as soon as either factor does, which selects the multirate
        // initialiser.
        auto* state = s.up * s.down > 1 ? made(mrInit, c) : made(init, c);
        c.compare([&] { scaled(block, c.x.data(), c.y.data(), c.iterations, state); });
        free(state);
    }
    Case<Tap, Data> c("FIROne" + pair, 32);
    auto* state = made(init, c);
    c.compareOne([&](Data x, Data* y) { scaled(one, x, y, state); });
    // The lambda above holds this pointer, so the state has to live until compareOne returns.
    free(state);
}

// `factor` is the taps factor, where there is one.
template <class Tap, class Data, class Block, class One, class Multi, class... Factor>
void stateless(const std::string& pair, Block block, One one, [[maybe_unused]] Multi multi, Factor... factor)
{
    // The literals 32, 48, 3 and 2 in the calls below repeat these lengths and factors, so they
    // have to be changed together.
    Case<Tap, Data> c("FIR" + pair, 32), single("FIROne" + pair, 32), m("FIRMR" + pair, 48, 3, 2);
    c.compare([&] { scaled(block, c.x.data(), c.y.data(), n, c.taps.data(), 32, factor..., c.ring.data(), &c.index); });
    // The library works on the ring and index of c, while plainOne uses those of single, so the
    // two sides don't disturb each other's delay line.
    single.compareOne(
        [&](Data x, Data* y) { scaled(one, x, y, c.taps.data(), 32, factor..., c.ring.data(), &c.index); });
    // A null pointer for multi means there is no multirate function to time, and the call isn't
    // instantiated.
    if constexpr (!std::is_null_pointer_v<Multi>)
        m.compare([&] {
            scaled(multi, m.x.data(), m.y.data(), m.iterations, m.taps.data(), 48, factor..., 3, 0, 2, 0,
                   m.ring.data());
        });
}

// Short calls beside longer ones of our own for as many outputs: a ratio of 0.5 is twice the cost for each.
void shortCalls()
{
    const auto compare = [](const std::string& name, int outputs, int few, int many, auto call) {
        const auto calls = [=](int length, int times) {
            return [=] {
                for (int i = 0; i < times; ++i) call(length);
            };
        };
        // The least common multiple lets both sides handle equal totals in whole calls. For 3 and
        // 32 it is 96: 32 calls of 3 against 3 calls of 32.
        const int both = std::lcm(few, many);
        zb::compare((name + ", " + std::to_string(few) + " : " + std::to_string(many)).c_str(), both * outputs,
                    calls(few, both / few), calls(many, both / many));
    };
    Case<Zel32f, Zel32f> c("FIR_32f", 1024), m("FIR_32f", 3840, 160, 147);
    // Room for the longest call of 32 iterations, which reads 32 * 147 = 4704 samples and writes
    // 32 * 160 = 5120.
    m.x.resize(32 * m.down), m.y.resize(32 * m.up);
    auto *single = made(zelsFIRInitAlloc_32f, c), *multi = made(zelsFIRMRInitAlloc_32f, m);
    // A block of three against three single calls, both on the same state.
    zb::compare(
        "FIR_32f 1024, 3 : FIROne", 3, [&] { zelsFIR_32f(c.x.data(), c.y.data(), 3, single); },
        [&] {
            for (int i = 0; i < 3; ++i) zelsFIROne_32f(c.x[i], &c.y[i], single);
        });
    // A length one short of 32 shows what the leftover samples cost.
    compare(c.name, 1, 31, 32, [&](int length) { zelsFIR_32f(c.x.data(), c.y.data(), length, single); });
    for (int few : {1, 3})
        compare(m.name, m.up, few, 32, [&](int length) { zelsFIR_32f(m.x.data(), m.y.data(), length, multi); });
    zelsFIRFree_32f(single);
    zelsFIRFree_32f(multi);

    Case<Zel32s, Zel16s> d("FIRMR32s_Direct_16s_Sfs", 256, 1, 2);
    // 8192 iterations at 1/2 read 16384 samples. The ring keeps the length it got when the Case
    // was built.
    d.x.resize(2 * 8192), d.y.resize(8192);
    compare(d.name, 1, 128, 8192, [&](int length) {
        zelsFIRMR32s_Direct_16s_Sfs(d.x.data(), d.y.data(), length, d.taps.data(), 256, 0, 1, 0, 2, 0, d.ring.data(),
                                    12);
    });
}

void withSpec()
{
    Case<Zel32f, Zel32f> c("FIRSR_32f", 32);
    int specSize, bufferSize;
    // The sizes come first, since the caller provides the memory for both the spec and the work
    // buffer. The spec lives inside a vector, so there is no call to free it.
    zelsFIRSRGetSize(32, zelDataType32f, &specSize, &bufferSize);
    std::vector<Zel8u> memory(specSize), buffer(bufferSize);
    auto* spec = reinterpret_cast<ZelsFIRSRSpec_32f*>(memory.data());
    zelsFIRSRInit_32f(c.taps.data(), 32, zelAlgTypeAuto, spec);
    // The same ring is given as the delay line to read and the one to write.
    c.compare([&] { zelsFIRSR_32f(c.x.data(), c.y.data(), n, spec, c.ring.data(), c.ring.data(), buffer.data()); });
}

void sparse()
{
    // In ascending order, so the last one is the order of the filter.
    const std::vector<Zel32s> positions = {0, 13, 50, 177, 301, 302, 640, 999};
    const int count = int(positions.size()), order = positions.back();
    // The order stands in for the number of taps to make x long enough: 4000 + 999 + 1 = 5000
    // samples. The eight taps in use are the first of the ramp.
    Case<Zel32f, Zel32f> c("FIRSparse_32f", order);
    int size;
    zelsFIRSparseGetStateSize_32f(count, order, &size);
    std::vector<Zel8u> memory(size);
    ZelsFIRSparseState_32f* state;
    zelsFIRSparseInit_32f(&state, c.taps.data(), positions.data(), count, nullptr, memory.data());
    zb::compare(
        "FIRSparse_32f 8", n, [&] { zelsFIRSparse_32f(c.x.data(), c.y.data(), n, state); },
        [&] {
            for (int i = 0; i < n; ++i) {
                float sum = 0;
                // Starting order samples into x keeps the oldest access in range: at i = 0 and
                // position 999 the index is 0.
                for (size_t k = 0; k < positions.size(); ++k) sum += c.taps[k] * c.x[order + i - positions[k]];
                c.y[i] = sum;
            }
        });
}

// Builds the function names by pasting. Sfs may be left empty, for functions without a scale
// factor. The list of shapes goes through the variadic part because the preprocessor splits it at
// commas that aren't inside parentheses; left out, the default shapes apply.
#define WITH_STATE(Tap, Data, pair, Sfs, ...)                                                                          \
    withState<Tap, Data>(#pair, zelsFIRInitAlloc##pair, zelsFIRMRInitAlloc##pair, zelsFIR##pair##Sfs,                  \
                         zelsFIROne##pair##Sfs, zelsFIRFree##pair, ##__VA_ARGS__)
// The variadic part is the taps factor for integer taps; without it the parameter pack stays
// empty.
#define STATELESS(Tap, Data, form, ...)                                                                                \
    stateless<Tap, Data>(#form, zelsFIR##form, zelsFIROne##form, zelsFIRMR##form, ##__VA_ARGS__)

zb::Suite suite("fir", [] {
    WITH_STATE(Zel32f, Zel32f, _32f, ,
               {{8},
                {32},
                {63},
                {64},
                {256},
                {1024},
                {32, 1, 2},
                {64, 1, 4},
                {64, 1, 10},
                {16, 2, 1},
                {64, 4, 1},
                {48, 3, 2},
                {5120, 160, 147}});
    WITH_STATE(Zel64f, Zel64f, _64f, );
    WITH_STATE(Zel32fc, Zel32fc, _32fc, , {{8}, {15}, {16}, {64}, {48, 3, 2}});
    WITH_STATE(Zel64fc, Zel64fc, _64fc, , {{16}, {32}, {48, 3, 2}});
    WITH_STATE(Zel16s, Zel16s, _16s, _Sfs, {{8}, {16}, {64}, {256}, {32, 1, 4}, {12, 3, 2}, {48, 3, 2}});
    WITH_STATE(Zel32sc, Zel16sc, 32sc_16sc, _Sfs);
    WITH_STATE(Zel32f, Zel16s, 32f_16s, _Sfs);
    WITH_STATE(Zel32fc, Zel16sc, 32fc_16sc, _Sfs, {{8}, {48, 3, 2}});
    WITH_STATE(Zel64f, Zel16s, 64f_16s, _Sfs);
    WITH_STATE(Zel64f, Zel32s, 64f_32s, _Sfs);
    WITH_STATE(Zel64f, Zel32f, 64f_32f, );
    WITH_STATE(Zel64fc, Zel32sc, 64fc_32sc, _Sfs, {{16}, {48, 3, 2}});
    WITH_STATE(Zel64fc, Zel32fc, 64fc_32fc, , {{16}, {48, 3, 2}});
    STATELESS(Zel32f, Zel32f, _Direct_32f);
    STATELESS(Zel64f, Zel64f, _Direct_64f);
    STATELESS(Zel32fc, Zel32fc, _Direct_32fc);
    STATELESS(Zel64fc, Zel64fc, _Direct_64fc);
    STATELESS(Zel32f, Zel16s, 32f_Direct_16s_Sfs);
    STATELESS(Zel32fc, Zel16sc, 32fc_Direct_16sc_Sfs);
    STATELESS(Zel64f, Zel16s, 64f_Direct_16s_Sfs);
    STATELESS(Zel64f, Zel32f, 64f_Direct_32f);
    STATELESS(Zel64fc, Zel32sc, 64fc_Direct_32sc_Sfs);
    // The 0 is the taps factor, passed in front of the ring.
    STATELESS(Zel32s, Zel16s, 32s_Direct_16s_Sfs, 0);
    STATELESS(Zel32sc, Zel16sc, 32sc_Direct_16sc_Sfs, 0);
    // Written out because a null pointer takes the place of the multirate function.
    stateless<Zel16s, Zel16s>("_Direct_16s_Sfs", zelsFIR_Direct_16s_Sfs, zelsFIROne_Direct_16s_Sfs, nullptr);
    shortCalls();
    withSpec();
    sparse();
});

} // namespace
