// IIR filters with a state. Every kind is reached through one table and held against one plain model.
#include <climits>
#include <deque>
#include <string>

#include "tests/support/arrays.h"

namespace {

using namespace zt;
using Values = Signal;

// A null argument of the one pointer type that the tables below take.
constexpr Any null{nullptr};

// ---- the kinds ----

enum Form { arbitrary, sections, df1 };

// Calls f with a scale factor at the end if it takes one.
template <auto f, class... A>
ZelStatus withScale(A... arguments, int scaleFactor)
{
    // Functions on floating-point data don't take a scale factor, so it is dropped for them. That
    // gives them the same signature as the integer ones.
    if constexpr (std::is_invocable_v<decltype(f), A...>)
        return f(arguments...);
    else
        return f(arguments..., scaleFactor);
}
// Gives f a signature made of Any, so that functions for different element types fit the same
// table field. Where the pack isn't spelled out, it is deduced from the field that the pointer is
// stored in.
template <auto f, class... A>
ZelStatus plain(A... arguments)
{
    return f(arguments...);
}
// Has no body, as it is used just inside decltype to find the type of a function's first
// parameter.
template <class Sample, class... More>
Sample firstArgument(ZelStatus (*)(Sample, More...));
// These functions take the sample by value, so it is read from src first. It follows that src may
// equal dst, but also that src can't be null even in tests of null pointers.
template <auto f>
ZelStatus oneSample(Any src, Any dst, Any state, int scaleFactor)
{
    decltype(firstArgument(f)) sample;
    std::memcpy(&sample, src.p, sizeof sample);
    return withScale<f, decltype(sample), Any, Any>(sample, dst, state, scaleFactor);
}

// The functions that depend on the element types but not on the form. Kinds that share a Type
// accept each other's states in these functions, and the tests tell them apart by comparing the
// pointers.
struct Type {
    Element tap, data;
    ZelStatus (*free)(Any state);
    ZelStatus (*setTaps)(Any taps, Any state);
    ZelStatus (*getDelay)(Any state, Any values);
    ZelStatus (*setDelay)(Any state, Any values);
    ZelStatus (*filter)(Any src, Any dst, int len, Any state, int scaleFactor);
    ZelStatus (*inPlace)(Any srcDst, int len, Any state, int scaleFactor);
    ZelStatus (*one)(Any src, Any dst, Any state, int scaleFactor);
};
// Wraps the library's functions into the common signatures. The template arguments must come in
// the order of the fields.
template <auto free, auto setTaps, auto getDelay, auto setDelay, auto filter, auto inPlace, auto one>
constexpr Type type(Element tap, Element data)
{
    return {tap,
            data,
            plain<free, Any>,
            plain<setTaps, Any, Any>,
            plain<getDelay, Any, Any>,
            plain<setDelay, Any, Any>,
            withScale<filter, Any, Any, int, Any>,
            withScale<inPlace, Any, int, Any>,
            oneSample<one>};
}

// Adds to a Type what differs between forms: the sizes and the two ways to make a state.
struct Kind : Type {
    int number; // in the identifier
    Form form;
    // Exact byte counts, which change when the layout of a state does.
    int sizes[2]; // for the counts 1 and 6
    ZelStatus (*getSize)(int count, int* size);
    ZelStatus (*init)(Any ppState, Any taps, int count, Any delay, Any buffer);
    ZelStatus (*initAlloc)(Any ppState, Any taps, int count, Any delay);

    // The forms other than df1 keep partial sums in the type of the taps; df1 keeps past inputs
    // and outputs in the type of the data.
    Element delay() const { return form == df1 ? data : tap; }
    // The form doubles as a shift: one value for each order, two for each section and four for
    // each df1 section. Three sections have 3 << 1 = 6 values, or 12 in df1.
    size_t delayLen(int count) const { return size_t(count) << form; }
    std::string name() const { return (number < 10 ? "II0" : "II") + std::to_string(number); }
};
// The init functions take no scale factor, so they go through plain rather than withScale.
template <auto getSize, auto init, auto initAlloc>
constexpr Kind kind(int number, Type type, Form form, int size1, int size6)
{
    return {type,
            number,
            form,
            {size1, size6},
            getSize,
            plain<init, Any, Any, int, Any, Any>,
            plain<initAlloc, Any, Any, int, Any>};
}

// clang-format off
constexpr Type type_32f = type<zelsIIRFree_32f, zelsIIRSetTaps_32f,
    zelsIIRGetDlyLine_32f, zelsIIRSetDlyLine_32f,
    zelsIIR_32f, zelsIIR_32f_I, zelsIIROne_32f>(t32f, t32f);
constexpr Type type_32fc = type<zelsIIRFree_32fc, zelsIIRSetTaps_32fc,
    zelsIIRGetDlyLine_32fc, zelsIIRSetDlyLine_32fc,
    zelsIIR_32fc, zelsIIR_32fc_I, zelsIIROne_32fc>(t32fc, t32fc);
constexpr Type type32f_16s = type<zelsIIRFree32f_16s, zelsIIRSetTaps32f_16s,
    zelsIIRGetDlyLine32f_16s, zelsIIRSetDlyLine32f_16s,
    zelsIIR32f_16s_Sfs, zelsIIR32f_16s_ISfs, zelsIIROne32f_16s_Sfs>(t32f, t16s);
constexpr Type type32fc_16sc = type<zelsIIRFree32fc_16sc, zelsIIRSetTaps32fc_16sc,
    zelsIIRGetDlyLine32fc_16sc, zelsIIRSetDlyLine32fc_16sc,
    zelsIIR32fc_16sc_Sfs, zelsIIR32fc_16sc_ISfs, zelsIIROne32fc_16sc_Sfs>(t32fc, t16sc);
// These integer kinds are set up with floating-point taps here. Their integer taps have a test of
// their own further down.
constexpr Type type32s_16s = type<zelsIIRFree32s_16s, zelsIIRSetTaps32s_16s32f,
    zelsIIRGetDlyLine32s_16s, zelsIIRSetDlyLine32s_16s,
    zelsIIR32s_16s_Sfs, zelsIIR32s_16s_ISfs, zelsIIROne32s_16s_Sfs>(t32f, t16s);
constexpr Type type32sc_16sc = type<zelsIIRFree32sc_16sc, zelsIIRSetTaps32sc_16sc32fc,
    zelsIIRGetDlyLine32sc_16sc, zelsIIRSetDlyLine32sc_16sc,
    zelsIIR32sc_16sc_Sfs, zelsIIR32sc_16sc_ISfs, zelsIIROne32sc_16sc_Sfs>(t32fc, t16sc);
constexpr Type type_64f = type<zelsIIRFree_64f, zelsIIRSetTaps_64f,
    zelsIIRGetDlyLine_64f, zelsIIRSetDlyLine_64f,
    zelsIIR_64f, zelsIIR_64f_I, zelsIIROne_64f>(t64f, t64f);
constexpr Type type_64fc = type<zelsIIRFree_64fc, zelsIIRSetTaps_64fc,
    zelsIIRGetDlyLine_64fc, zelsIIRSetDlyLine_64fc,
    zelsIIR_64fc, zelsIIR_64fc_I, zelsIIROne_64fc>(t64fc, t64fc);
constexpr Type type64f_32f = type<zelsIIRFree64f_32f, zelsIIRSetTaps64f_32f,
    zelsIIRGetDlyLine64f_32f, zelsIIRSetDlyLine64f_32f,
    zelsIIR64f_32f, zelsIIR64f_32f_I, zelsIIROne64f_32f>(t64f, t32f);
constexpr Type type64fc_32fc = type<zelsIIRFree64fc_32fc, zelsIIRSetTaps64fc_32fc,
    zelsIIRGetDlyLine64fc_32fc, zelsIIRSetDlyLine64fc_32fc,
    zelsIIR64fc_32fc, zelsIIR64fc_32fc_I, zelsIIROne64fc_32fc>(t64fc, t32fc);
constexpr Type type64f_32s = type<zelsIIRFree64f_32s, zelsIIRSetTaps64f_32s,
    zelsIIRGetDlyLine64f_32s, zelsIIRSetDlyLine64f_32s,
    zelsIIR64f_32s_Sfs, zelsIIR64f_32s_ISfs, zelsIIROne64f_32s_Sfs>(t64f, t32s);
// Differs from type64f_32s in the two delay line functions alone, so those refuse states that the
// filter functions accept.
constexpr Type type64f_DF1_32s = type<zelsIIRFree64f_32s, zelsIIRSetTaps64f_32s,
    zelsIIRGetDlyLine64f_DF1_32s, zelsIIRSetDlyLine64f_DF1_32s,
    zelsIIR64f_32s_Sfs, zelsIIR64f_32s_ISfs, zelsIIROne64f_32s_Sfs>(t64f, t32s);
constexpr Type type64fc_32sc = type<zelsIIRFree64fc_32sc, zelsIIRSetTaps64fc_32sc,
    zelsIIRGetDlyLine64fc_32sc, zelsIIRSetDlyLine64fc_32sc,
    zelsIIR64fc_32sc_Sfs, zelsIIR64fc_32sc_ISfs, zelsIIROne64fc_32sc_Sfs>(t64fc, t32sc);
constexpr Type type64f_16s = type<zelsIIRFree64f_16s, zelsIIRSetTaps64f_16s,
    zelsIIRGetDlyLine64f_16s, zelsIIRSetDlyLine64f_16s,
    zelsIIR64f_16s_Sfs, zelsIIR64f_16s_ISfs, zelsIIROne64f_16s_Sfs>(t64f, t16s);
constexpr Type type64fc_16sc = type<zelsIIRFree64fc_16sc, zelsIIRSetTaps64fc_16sc,
    zelsIIRGetDlyLine64fc_16sc, zelsIIRSetDlyLine64fc_16sc,
    zelsIIR64fc_16sc_Sfs, zelsIIR64fc_16sc_ISfs, zelsIIROne64fc_16sc_Sfs>(t64fc, t16sc);

// Rows must stay in the order of their numbers without gaps, since kindNumber() uses the number as
// an index.
constexpr Kind kinds[] = {
    kind<zelsIIRGetStateSize_32f, zelsIIRInit_32f,
         zelsIIRInitAlloc_32f>(1, type_32f, arbitrary, 4344, 4568),
    kind<zelsIIRGetStateSize_BiQuad_32f, zelsIIRInit_BiQuad_32f,
         zelsIIRInitAlloc_BiQuad_32f>(2, type_32f, sections, 4576, 6144),
    kind<zelsIIRGetStateSize_32fc, zelsIIRInit_32fc,
         zelsIIRInitAlloc_32fc>(3, type_32fc, arbitrary, 8848, 9616),
    kind<zelsIIRGetStateSize_BiQuad_32fc, zelsIIRInit_BiQuad_32fc,
         zelsIIRInitAlloc_BiQuad_32fc>(4, type_32fc, sections, 9600, 15776),
    kind<zelsIIRGetStateSize32f_16s, zelsIIRInit32f_16s,
         zelsIIRInitAlloc32f_16s>(5, type32f_16s, arbitrary, 8440, 8664),
    kind<zelsIIRGetStateSize32f_BiQuad_16s, zelsIIRInit32f_BiQuad_16s,
         zelsIIRInitAlloc32f_BiQuad_16s>(6, type32f_16s, sections, 8520, 9448),
    kind<zelsIIRGetStateSize32fc_16sc, zelsIIRInit32fc_16sc,
         zelsIIRInitAlloc32fc_16sc>(7, type32fc_16sc, arbitrary, 17040, 17808),
    kind<zelsIIRGetStateSize32fc_BiQuad_16sc, zelsIIRInit32fc_BiQuad_16sc,
         zelsIIRInitAlloc32fc_BiQuad_16sc>(8, type32fc_16sc, sections, 17792, 23968),
    kind<zelsIIRGetStateSize32s_16s32f, zelsIIRInit32s_16s32f,
         zelsIIRInitAlloc32s_16s32f>(9, type32s_16s, arbitrary, 8440, 8664),
    kind<zelsIIRGetStateSize32s_BiQuad_16s32f, zelsIIRInit32s_BiQuad_16s32f,
         zelsIIRInitAlloc32s_BiQuad_16s32f>(10, type32s_16s, sections, 8520, 9448),
    kind<zelsIIRGetStateSize32sc_16sc32fc, zelsIIRInit32sc_16sc32fc,
         zelsIIRInitAlloc32sc_16sc32fc>(11, type32sc_16sc, arbitrary, 17040, 17808),
    kind<zelsIIRGetStateSize32sc_BiQuad_16sc32fc, zelsIIRInit32sc_BiQuad_16sc32fc,
         zelsIIRInitAlloc32sc_BiQuad_16sc32fc>(12, type32sc_16sc, sections, 17792, 23968),
    kind<zelsIIRGetStateSize_64f, zelsIIRInit_64f,
         zelsIIRInitAlloc_64f>(13, type_64f, arbitrary, 8480, 8848),
    kind<zelsIIRGetStateSize_BiQuad_64f, zelsIIRInit_BiQuad_64f,
         zelsIIRInitAlloc_BiQuad_64f>(14, type_64f, sections, 8592, 10144),
    kind<zelsIIRGetStateSize_64fc, zelsIIRInit_64fc,
         zelsIIRInitAlloc_64fc>(15, type_64fc, arbitrary, 16944, 18384),
    kind<zelsIIRGetStateSize_BiQuad_64fc, zelsIIRInit_BiQuad_64fc,
         zelsIIRInitAlloc_BiQuad_64fc>(16, type_64fc, sections, 17600, 23280),
    kind<zelsIIRGetStateSize64f_32f, zelsIIRInit64f_32f,
         zelsIIRInitAlloc64f_32f>(17, type64f_32f, arbitrary, 16672, 17040),
    kind<zelsIIRGetStateSize64f_BiQuad_32f, zelsIIRInit64f_BiQuad_32f,
         zelsIIRInitAlloc64f_BiQuad_32f>(18, type64f_32f, sections, 16784, 18336),
    kind<zelsIIRGetStateSize64fc_32fc, zelsIIRInit64fc_32fc,
         zelsIIRInitAlloc64fc_32fc>(19, type64fc_32fc, arbitrary, 33344, 34864),
    kind<zelsIIRGetStateSize64fc_BiQuad_32fc, zelsIIRInit64fc_BiQuad_32fc,
         zelsIIRInitAlloc64fc_BiQuad_32fc>(20, type64fc_32fc, sections, 33984, 39664),
    kind<zelsIIRGetStateSize64f_32s, zelsIIRInit64f_32s,
         zelsIIRInitAlloc64f_32s>(21, type64f_32s, arbitrary, 16672, 17040),
    kind<zelsIIRGetStateSize64f_BiQuad_32s, zelsIIRInit64f_BiQuad_32s,
         zelsIIRInitAlloc64f_BiQuad_32s>(22, type64f_32s, sections, 16784, 18336),
    kind<zelsIIRGetStateSize64fc_32sc, zelsIIRInit64fc_32sc,
         zelsIIRInitAlloc64fc_32sc>(23, type64fc_32sc, arbitrary, 33344, 34864),
    kind<zelsIIRGetStateSize64fc_BiQuad_32sc, zelsIIRInit64fc_BiQuad_32sc,
         zelsIIRInitAlloc64fc_BiQuad_32sc>(24, type64fc_32sc, sections, 33984, 39664),
    kind<zelsIIRGetStateSize64f_16s, zelsIIRInit64f_16s,
         zelsIIRInitAlloc64f_16s>(25, type64f_16s, arbitrary, 16672, 17040),
    kind<zelsIIRGetStateSize64f_BiQuad_16s, zelsIIRInit64f_BiQuad_16s,
         zelsIIRInitAlloc64f_BiQuad_16s>(26, type64f_16s, sections, 16784, 18336),
    kind<zelsIIRGetStateSize64fc_16sc, zelsIIRInit64fc_16sc,
         zelsIIRInitAlloc64fc_16sc>(27, type64fc_16sc, arbitrary, 33344, 34864),
    kind<zelsIIRGetStateSize64fc_BiQuad_16sc, zelsIIRInit64fc_BiQuad_16sc,
         zelsIIRInitAlloc64fc_BiQuad_16sc>(28, type64fc_16sc, sections, 33984, 39664),
    kind<zelsIIRGetStateSize_BiQuad_DF1_32f, zelsIIRInit_BiQuad_DF1_32f,
         zelsIIRInitAlloc_BiQuad_DF1_32f>(29, type_32f, df1, 256, 1072),
    kind<zelsIIRGetStateSize64f_BiQuad_DF1_32s, zelsIIRInit64f_BiQuad_DF1_32s,
         zelsIIRInitAlloc64f_BiQuad_DF1_32s>(30, type64f_DF1_32s, df1, 16816, 18528),
};
// clang-format on

const Kind& kindNumber(int number) { return kinds[number - 1]; }

// A state in memory of exactly the reported size.
class Filter {
public:
    // An empty delay is passed as a null pointer, which starts the filter at rest. The arrays of
    // taps and delay values are gone once the constructor ends, so the state has to keep copies.
    Filter(const Kind& kind, int count, const Values& taps, const Values& delay = {})
        : kind(kind), count(count), memory(sizeOf(kind, count), 32)
    {
        const Array start(kind.delay(), delay, 1);
        EXPECT_EQ(kind.init({&state.p}, Array(kind.tap, taps, 1), count, delay.empty() ? null : start, {memory.data()}),
                  zelOk);
        // The state lies at an aligned address within the buffer, here 31 bytes in. The reported
        // size must therefore include room for this shift.
        EXPECT_EQ(state.p, memory.data() + 31);
    }

    // Filters from one array to another. A gap other than 0 shifts source and destination by
    // different amounts, to show that the addresses don't matter.
    Values block(const Values& x, int scaleFactor = 0, size_t gap = 0)
    {
        const Array src(kind.data, x, gap), dst(kind.data, Values(x.size()), 3 * gap);
        EXPECT_EQ(kind.filter(src, dst, int(x.size()), state, scaleFactor), zelOk);
        return dst.values();
    }
    // Overwrites a copy of x, so callers can still compare with their own input.
    Values inPlace(const Values& x, int scaleFactor = 0)
    {
        const Array both(kind.data, x);
        EXPECT_EQ(kind.inPlace(both, int(x.size()), state, scaleFactor), zelOk);
        return both.values();
    }
    // Feeds one sample per call. The single-sample function refuses df1 states, so those take
    // in-place blocks of length 1 instead.
    Values steps(const Values& x, int scaleFactor = 0)
    {
        const Array both(kind.data, x, 1);
        for (size_t i = 0; i < x.size(); ++i)
            EXPECT_EQ(kind.form == df1 ? kind.inPlace(both.at(i), 1, state, scaleFactor)
                                       : kind.one(both.at(i), both.at(i), state, scaleFactor),
                      zelOk);
        return both.values();
    }
    // Reads the delay line back in the element type in which this form keeps it.
    Values delay() const
    {
        const Array values(kind.delay(), Values(kind.delayLen(count)));
        EXPECT_EQ(kind.getDelay(state, values), zelOk);
        return values.values();
    }

    // Points into the memory below, so a Filter must stay where it was built.
    Any state = null;

private:
    // Static because it runs while the members are still being initialised, to size the memory.
    static size_t sizeOf(const Kind& kind, int count)
    {
        int size = 0;
        EXPECT_EQ(kind.getSize(count, &size), zelOk);
        return size_t(size);
    }
    const Kind& kind;
    int count;
    Memory memory;
};

// ---- the model, computing in P ----

template <class P>
class Model {
public:
    using C = std::complex<P>;

    // Dividing by a0 is exact for the taps that get here.
    Model(Form form, int count, const Values& taps, const Values& delay)
        : form(form), order(form == arbitrary ? size_t(count) : 2), d(delay.begin(), delay.end())
    {
        // Divides each tap by the a0 of its own group. With sections the groups have 6 taps, so
        // tap 8 uses tap 8 - 2 + 3 = 9.
        for (size_t i = 0; i < taps.size(); ++i) t.emplace_back(taps[i] / taps[i - i % (2 * order + 2) + order + 1]);
        // A missing or short delay line is filled up with zeros.
        d.resize(size_t(count) << form);
    }

    // For sections: the kind of that number has an order of sums of its own.
    Values filter(Values signal, int number = 0)
    {
        // Sends each sample through the whole cascade before the next one, with the output of a
        // section as the input of the following one. The delay values stay in d, so calls can
        // follow one another like those of a Filter.
        for (Value& value : signal) {
            C x(value);
            // Arbitrary order has a single group of taps, so this runs once.
            for (size_t k = 0; k < t.size() / (2 * order + 2); ++k) {
                const C *b = &t[k * (2 * order + 2)], *a = b + order + 1;
                // Each df1 section owns four values of history, and other sections own two.
                x = form == df1 ? directStep(b, a, &d[4 * k], x) : step(b, a, &d[order * k], x, number);
            }
            value = Value(x);
        }
        return signal;
    }
    Values delay() const { return Values(d.begin(), d.end()); }

private:
    // One step of the transposed form: the output is b0 * x plus the first delay value, and each
    // delay value takes in the one after it. The brackets matter because the exact tests compare
    // bits, and another grouping rounds differently.
    C step(const C* b, const C* a, C* d, C x, int number) const
    {
        // Kind 16 adds the delay value between the products with the real and the imaginary part
        // of the input.
        const C y = number == 16 ? (b[0] * x.real() + d[0]) + b[0] * C(0, x.imag()) : b[0] * x + d[0];
        for (size_t k = 1; k <= order; ++k) {
            // As k rises, d[k] is read before the next round overwrites it. The last delay value
            // has no successor and takes 0.
            const C next = k < order ? d[k] : 0;
            if (form == arbitrary)
                d[k - 1] = (b[k] * x - a[k] * y) + next;
            else if (number == 14 || number == 18 || number == 22)
                d[k - 1] = b[k] * x + (next - a[k] * y);
            else
                d[k - 1] = (b[k] * x + next) - a[k] * y;
        }
        return y;
    }
    // Works on the history itself: h holds the two past inputs and then the two past outputs, the
    // older one first in each pair.
    static C directStep(const C* b, const C* a, C* h, C x)
    {
        const C y = b[0] * x + b[1] * h[1] + b[2] * h[0] - a[1] * h[3] - a[2] * h[2];
        // The older value must be replaced before the newer one is overwritten, and the commas
        // keep that order.
        h[0] = h[1], h[1] = x, h[2] = h[3], h[3] = y;
        return y;
    }

    Form form;
    size_t order;
    std::vector<C> t, d;
};

// ---- signals and taps ----

Values noise(Element e, size_t n, unsigned seed, double size = 1000)
{
    Values values;
    for (Zel64fc v : zt::random<Zel64fc>(n, seed)) values.push_back(e.rounded(Value(v.re, v.im) * size));
    return values;
}

// A stable filter with a gain near 1, whose a0 is a power of two.
Values someTaps(const Kind& kind, int count, unsigned seed = 7)
{
    const size_t order = kind.form == arbitrary ? size_t(count) : 2, each = 2 * order + 2;
    // The size falls with the order so that more feedback terms don't add up to more feedback. At
    // order 13 it is 0.1, and 0.05 after the division by a0.
    Values taps = noise(kind.tap, kind.form == arbitrary ? each : 6 * size_t(count), seed, 1.3 / double(order));
    for (size_t i = 0; i < taps.size(); i += each) {
        // Keeps b0 well away from 0, which sections refuse.
        taps[i] = kind.tap.rounded(taps[i] + 1.7);
        // Complex taps get an a0 with no real part, so code that divided by the real part alone
        // would be noticed.
        taps[i + order + 1] = kind.tap.complex() ? Value(0, -2) : 2;
    }
    return taps;
}

// Taps that multiply by `gain`.
Values gainTaps(const Kind& kind, Value gain)
{
    // One order or one section without feedback, so the output depends on the current sample
    // alone. In both layouts a0 is in the middle: index 2 of 4, or 3 of 6.
    return kind.form == arbitrary ? Values{gain, 0, 1, 0} : Values{gain, 0, 0, 1, 0, 0};
}

// An equaliser at 0 dB: each numerator is its denominator. A band has two poles close to 1, turned a little in complex
// taps. Arbitrary order has the product of all.
Values flatTaps(const Kind& kind, int bands)
{
    const Value turn = kind.tap.complex() ? std::polar(1., 0.01) : 1;
    Values taps, product = {1};
    for (int band = 0; band < bands; ++band) {
        // The poles start at a radius of 0.995 and an angle of 0.01 and spread from there: the
        // seventh band has an angle of 0.13 and a radius of 0.935.
        const double angle = 0.01 * (1 + 2 * band), radius = 1 - angle / 2;
        const Value a1 = -2 * radius * std::cos(angle) * turn, a2 = radius * radius * turn * turn;
        taps.insert(taps.end(), {1, a1, a2, 1, a1, a2});
        product.resize(product.size() + 2);
        // Multiplies the product by the band's polynomial in place. It goes downwards so that the
        // two lower coefficients are still the old ones. Two bands give 5 coefficients, and so 10
        // taps of order 4.
        for (size_t k = product.size() - 1; k > 0; --k)
            product[k] += a1 * product[k - 1] + (k > 1 ? a2 * product[k - 2] : 0);
    }
    if (kind.form != arbitrary) return taps;
    taps = product;
    taps.insert(taps.end(), product.begin(), product.end());
    return taps;
}

// The largest gap in a real or imaginary part. Exact comparisons expect 0 from it, so it must not
// hide a value that is no number.
double largestDifference(const Values& a, const Values& b)
{
    EXPECT_EQ(a.size(), b.size());
    double largest = 0;
    for (size_t i = 0; i < a.size(); ++i) {
        const Value d = a[i] - b[i];
        // A comparison with NaN is false, so std::max could drop it. Infinity fails against the
        // finite bounds of the callers instead.
        if (std::isnan(d.real() + d.imag())) return INFINITY;
        largest = std::max({largest, std::abs(d.real()), std::abs(d.imag())});
    }
    return largest;
}

// For values of some thousands, computed with the kind's taps and stored as e.
double tolerance(const Kind& kind, Element e)
{
    // Integers may be off by half a unit from rounding, on top of the error of the arithmetic.
    // Kind 5, with float taps and 16-bit data, gets 0.505, and kind 13, all in doubles, gets
    // 1e-11.
    return (e.floating ? 0 : 0.5) + (kind.tap.single() ? 5e-3 : e.single() ? 5e-4 : 1e-11);
}

// Runs each test once for every kind and checks after it that the library has given back its
// memory.
class Iir : public testing::TestWithParam<int> {
protected:
    const Kind& kind = kindNumber(GetParam());
    void TearDown() override { EXPECT_EQ(zt::heap::held(), 0); }
};
// The end of the range is exclusive: 31 covers the kinds up to 30 and has to grow with the table.
INSTANTIATE_TEST_SUITE_P(Kinds, Iir, testing::Range(1, 31), [](auto info) { return kindNumber(info.param).name(); });

// ---- filtering ----

TEST_P(Iir, BlocksOfAllLengthsFollowTheModel)
{
    // Each order up to 12 and each number of sections up to 4 has a loop of its own.
    for (int count = 1; count <= (kind.form == arbitrary ? 14 : 6); ++count) {
        // The delay line starts with noise rather than zeros, so a start value that is ignored or
        // misplaced shows in the first outputs.
        const Values taps = someTaps(kind, count), start = noise(kind.delay(), kind.delayLen(count), 2);
        Filter filter(kind, count, taps, start), twin(kind, count, taps, start);
        Model<double> model(kind.form, count, taps, start);
        const int longest = count == 3 ? 2500 : count == 5 ? 1025 : 131;
        // The lengths lie on and around multiples of 4 and change from call to call, so a block
        // has to pick up the delay line that a block of another length left behind.
        for (int len : {1, 2, 4 * count + 1, 3, 4 * count + 2, 1, 1, 4 * count, 7, 4 * count + 3, longest, 8}) {
            SCOPED_TRACE(testing::Message() << "count " << count << ", len " << len);
            const Values x = noise(kind.data, size_t(len), unsigned(len)), y = filter.block(x, 0, size_t(len % 5));
            // The outputs are compared in the data type and the delay line in its own, which may
            // be the finer one: kind 17 has float data but keeps its delay line in doubles.
            ASSERT_LE(largestDifference(y, model.filter(x)), tolerance(kind, kind.data));
            ASSERT_LE(largestDifference(filter.delay(), model.delay()), tolerance(kind, kind.delay()));
            // Neither the addresses nor filtering in place change a bit.
            ASSERT_EQ(twin.inPlace(x), y);
            ASSERT_EQ(twin.delay(), filter.delay());
        }
    }
}

TEST_P(Iir, SingleSamplesAndShortBlocksAreExact)
{
    // The model has no bit-exact order of sums for df1.
    if (kind.form == df1) return;
    for (int count : {1, 2, 5, 9}) {
        const Values taps = someTaps(kind, count), start = noise(kind.tap, kind.delayLen(count), 2);
        // The model is taken by value, so each run starts from the same delay line as its new
        // Filter.
        const auto expect = [&](auto model, bool inBlocks) {
            Filter filter(kind, count, taps, start);
            // Sections on 32-bit integers have the usual order of sums in blocks, and in blocks of any length.
            const bool usual = inBlocks && kind.number == 22;
            // The length limits how far the bits are promised: 4 * count in general, a single
            // sample for kind 2, and 1100 for kind 22, where longer blocks add up in the same
            // order too.
            const size_t len = usual ? 1100 : inBlocks && kind.number == 2 ? 1 : 4 * size_t(count);
            for (unsigned call = 0; call < 5; ++call) {
                const Values x = noise(kind.data, len, call);
                ASSERT_EQ(inBlocks ? filter.block(x) : filter.steps(x),
                          kind.data.rounded(model.filter(x, usual ? 0 : kind.number)));
                // Equal outputs alone could hide a difference that rounding to the data type
                // removes, so the delay line is compared as well.
                ASSERT_EQ(filter.delay(), model.delay()) << count << (inBlocks ? " in blocks" : "");
            }
        };
        for (bool inBlocks : {false, true}) {
            // The model has to compute in the type of the taps. Float arithmetic checked against
            // doubles would differ in the last bits.
            if (kind.tap.single())
                expect(Model<float>(kind.form, count, taps, start), inBlocks);
            else
                expect(Model<double>(kind.form, count, taps, start), inBlocks);
        }
    }
}

TEST_P(Iir, AFlatFilterGivesBackItsInput)
{
    // In the transposed forms b[k] * x - a[k] * y is exactly 0 while y equals x, so the delay line
    // stays at 0 and the difference can be asked to be 0. A loop that computes several samples at
    // once has to keep this property.
    const auto expectInputs = [&](int count, const Values& taps) {
        Filter made(kind, count, taps), retuned(kind, count, someTaps(kind, count));
        // Taps set later must filter as well as those given at the start.
        EXPECT_EQ(kind.setTaps(Array(kind.tap, taps), retuned.state), zelOk);
        for (size_t len : {1, 1, 1, 2, 3, 61, 1, 2500, 8, 100}) {
            SCOPED_TRACE(testing::Message() << "count " << count << ", len " << len);
            const Values x = noise(kind.data, len, unsigned(len), 30000);
            ASSERT_EQ(largestDifference(made.block(x), x), 0);
            // One of the calls goes sample by sample, so single steps have to continue from blocks
            // and blocks from single steps.
            ASSERT_EQ(largestDifference(len == 8 ? retuned.steps(x) : retuned.inPlace(x), x), 0);
        }
    };
    // Each band has two poles, so 7 bands make order 14, or 7 sections.
    for (int bands : {1, 2, 7}) expectInputs(kind.form == arbitrary ? 2 * bands : bands, flatTaps(kind, bands));
    // Numerator and denominator differ here in the signs of their zeros alone. They are equal as
    // numbers, though not as bits.
    if (kind.form == arbitrary) expectInputs(4, {1, 0., -1.9, -0., 0.95, 1, -0., -1.9, 0., 0.95});
}

TEST_P(Iir, IntegerOutputsAreScaledRoundedAndSaturated)
{
    if (kind.data.floating) return;
    // Small odd values make halves when scaled, some lie near the 16-bit limits once doubled, and
    // 1e10 is clamped to the largest value of the type.
    const Values x = kind.data.rounded({{5, 7},
                                        {7, -5},
                                        {-5, 0},
                                        {0, 1},
                                        {1, -1},
                                        {-1, 3},
                                        {16384, -100},
                                        {-16385, 3},
                                        {1e10, -1e10},
                                        {-1e10, 6},
                                        {6, 2}});
    for (int scaleFactor : {0, 1, 2, -1, -17, 40, 127, 128, -128, 1023, -1024, INT_MAX, INT_MIN})
        for (double gain : {1., 0x1p60}) {
            SCOPED_TRACE(scaleFactor);
            // The clamp comes before the minus sign, because INT_MIN can't be negated. It also
            // keeps the factor finite: 2 to the power 1024 would be infinite, and a sample of 0
            // times that is no number. Beyond 200 the results are 0 or saturated anyway.
            const Values y = kind.data.rounded(x, std::ldexp(gain, -std::clamp(scaleFactor, -200, 200)));
            // With no feedback and b1 = 0, one filter can serve three calls without a trace of the
            // earlier ones.
            Filter filter(kind, 1, gainTaps(kind, gain));
            EXPECT_EQ(filter.block(x, scaleFactor), y);
            EXPECT_EQ(filter.inPlace(x, scaleFactor), y);
            EXPECT_EQ(filter.steps(x, scaleFactor), y);
        }

    // The filter goes on from unscaled values.
    const Values taps = someTaps(kind, 2), signal = noise(kind.data, 30, 1);
    Filter scaled(kind, 2, taps), unscaled(kind, 2, taps);
    // INT_MAX and INT_MIN turn the outputs into zeros and extremes. Feeding these back would make
    // the delay lines differ.
    for (int scaleFactor : {3, INT_MAX, INT_MIN}) scaled.block(signal, scaleFactor), unscaled.block(signal);
    EXPECT_EQ(scaled.delay(), unscaled.delay());

    Filter identity(kind, 1, gainTaps(kind, 1)), broken(kind, 1, gainTaps(kind, NAN));
    // Converting an out-of-range float to an integer raises this flag. Scaling by 2 to the 40th
    // must therefore be limited before the conversion, not after it.
    std::feclearexcept(FE_INVALID);
    identity.block(x, -40);
    EXPECT_FALSE(std::fetestexcept(FE_INVALID));
    // Outputs that are no numbers become the lowest integer.
    EXPECT_EQ(broken.block(x), kind.data.rounded(Values(x.size(), {-1e10, -1e10})));

    const RoundingScope upward(FE_UPWARD);
    // 1 / 4 is 0 when rounded to nearest but 1 when rounded up, so the conversion has to follow
    // the current rounding mode.
    EXPECT_EQ(identity.block(Values(9, 1), 2), Values(9, 1));
}

// Loops that take several samples at a time mustn't let a later one in, not even times 0.
TEST(IirBlocks, AnInfiniteSampleLeavesTheOutputsBeforeItAlone)
{
    for (const Kind& kind : kinds) {
        if (!kind.data.floating) continue;
        // Order 13 is above the orders that have loops of their own.
        for (int count : {1, 2, 13})
            for (size_t at = 60; at < 64; ++at) {
                const Values taps = someTaps(kind, count);
                Values x = noise(kind.data, 70, 1), clean = Filter(kind, count, taps).block(x);
                x[at] = INFINITY;
                Values y = Filter(kind, count, taps).block(x);
                // From the infinite sample on the outputs are free to differ, so both signals are
                // cut there.
                y.resize(at), clean.resize(at);
                EXPECT_EQ(y, clean) << kind.name() << ", count " << count << ", at " << at;
            }
    }
}

// The error of blocks and that of single steps, on white noise, against the same taps in wider arithmetic.
void expectBlocksAsAccurateAsSteps(const Kind& kind, int count, Values taps, const std::string& name)
{
    // The model must get the taps as the filter stores them. Otherwise the rounding of the taps
    // would count as an error of the arithmetic.
    taps = kind.tap.rounded(taps);
    const Values x = noise(kind.data, 12288, 1);
    const Values exact = Model<long double>(kind.form, count, taps, {}).filter(x);
    // The root of the summed squares, so the error over the whole signal counts and not just the
    // worst sample.
    const auto error = [&](const Values& y) {
        double sum = 0;
        for (size_t i = 0; i < y.size(); ++i) sum += std::norm(y[i] - exact[i]);
        return std::sqrt(sum);
    };
    // Single steps set the standard, as a narrow filter loses digits in any order of sums. A fixed
    // bound would have to be chosen for each filter.
    const double ofSteps = error(Filter(kind, count, taps).steps(x));
    for (long len : {64, 4096}) {
        Filter filter(kind, count, taps);
        Values y;
        // The signal length, 12288, is a multiple of both 64 and 4096, so the iterator lands
        // exactly on the end.
        for (auto from = x.begin(); from != x.end(); from += len)
            for (Value v : filter.block({from, from + len})) y.push_back(v);
        EXPECT_LE(error(y), 5 * ofSteps) << kind.name() << ", " << name << ", calls of " << len;
    }
}

TEST(IirAccuracy, NarrowFiltersOfArbitraryOrder)
{
    // The poles of these filters crowd together near 1, where small errors in the feedback grow
    // large. The kinds with doubles get narrower filters than those with floats.
    const struct {
        int number, order;
        double rFreq;
    } cases[] = {{1, 2, 0.001},  {1, 6, 0.04},   {1, 8, 0.054}, {3, 6, 0.04},
                 {13, 8, 0.004}, {15, 8, 0.004}, {19, 6, 0.01}, {19, 8, 0.01}};
    for (const auto& c : cases)
        for (auto design : {zelsIIRGenLowpass_64f, zelsIIRGenHighpass_64f}) {
            std::vector<double> taps(2 * size_t(c.order) + 2);
            ASSERT_EQ(design(c.rFreq, 0, c.order, taps.data(), zelIirFilterTypeButterworth), zelOk);
            expectBlocksAsAccurateAsSteps(kindNumber(c.number), c.order, {taps.begin(), taps.end()},
                                          "order " + std::to_string(c.order));
        }
}

// A section with zeros at 0 and at half the sampling rate and a gain of 1 at rFreq. A larger q
// moves its poles closer to the unit circle. For rFreq 0.25 and q 0.5 the width is 1 and a0 is 2,
// which gives 0.5, 0, -0.5 over 1, 0, 0.
Values bandPass(double rFreq, double q)
{
    const double angle = 2 * M_PI * rFreq, width = std::sin(angle) / (2 * q), a0 = 1 + width;
    return {width / a0, 0, -width / a0, 1, -2 * std::cos(angle) / a0, (1 - width) / a0};
}

TEST(IirAccuracy, NarrowSections)
{
    // Poles in different places lose accuracy in different ways: near 1, near -1, in between,
    // twice at 0.999, or on the circle itself in the case of the oscillator.
    const std::pair<const char*, Values> cases[] = {{"low band", bandPass(100. / 48000, 30)},
                                                    {"high band", bandPass(0.498, 30)},
                                                    {"middle band", bandPass(0.15, 20)},
                                                    {"sharp middle band", bandPass(0.15, 5000)},
                                                    {"one pole", {1e-4, 0, 0, 1, -0.9999, 0}},
                                                    {"one pole near -1", {1e-4, 0, 0, 1, 0.9999, 0}},
                                                    {"notch at 0", {1, -1, 0, 1, -0.9995, 0}},
                                                    {"poles far apart", {1, 0, 0, 1, -0.001, -0.998}},
                                                    {"double pole", {1e-6, 2e-6, 1e-6, 1, -1.998, 0.998001}},
                                                    {"oscillator", {1, 0, 0, 1, -1.3, 1}}};
    // Order 2 and one section have the same six taps in the same order, so each case fits all
    // three kinds, with a count of 2 for kind 1 and of 1 for the others.
    for (const auto& [name, taps] : cases)
        for (int number : {1, 2, 29})
            expectBlocksAsAccurateAsSteps(kindNumber(number), number == 1 ? 2 : 1, taps, name);
}

// One such section, wherever it stands, keeps the whole cascade from taking four samples at a time.
TEST(IirAccuracy, CascadesWithATooSharpSectionHaveTheBitsOfSteps)
{
    for (int number : {2, 6, 29})
        for (auto [count, sharp] : {std::pair(2, 0), {3, 1}, {4, 3}}) {
            const Kind& kind = kindNumber(number);
            Values taps = someTaps(kind, count);
            // Replaces the six taps of one section and leaves the others as they are.
            std::copy_n(bandPass(0.15, 5000).begin(), 6, taps.begin() + 6 * sharp);
            const Values x = noise(kind.data, 1100, 1);
            Filter inBlocks(kind, count, taps), inSteps(kind, count, taps);
            // The factor of -5 multiplies the integer outputs of kind 6 by 32, so smaller
            // differences become visible. The float kinds ignore it.
            EXPECT_EQ(inBlocks.block(x, -5), inSteps.steps(x, -5)) << kind.name() << ", count " << count;
            EXPECT_EQ(inBlocks.delay(), inSteps.delay()) << kind.name() << ", count " << count;
        }
}

// The terms of this numerator together are smaller than the last bit of the output.
TEST(IirAccuracy, AToneInANarrowFilterOfOrder2)
{
    const double rFreq = 20. / 192000;
    // Rounded here so that the model computes with the very taps that the float kinds store.
    const Values taps = t32f.rounded(bandPass(rFreq, 20));
    // Complex floats have no balanced form, and are as good as single steps.
    for (auto [number, mostError] : {std::pair(1, 0.001), {5, 0.001}, {3, 0.05}}) {
        const Kind& kind = kindNumber(number);
        Values x;
        // 200000 samples hold about 21 periods, which gives a slow drift time to build up.
        for (int i = 0; i < 200000; ++i) x.push_back(kind.data.rounded(30000 * std::sin(2 * M_PI * rFreq * i)));
        const Values exact = Model<double>(arbitrary, 2, taps, {}).filter(x);
        // The second filter starts with quite different taps, so setting the taps must also choose
        // anew how blocks are computed.
        Filter made(kind, 2, taps), retuned(kind, 2, someTaps(kind, 2));
        EXPECT_EQ(kind.setTaps(Array(kind.tap, taps), retuned.state), zelOk);
        for (Filter* filter : {&made, &retuned})
            EXPECT_LE(largestDifference(filter->block(x), exact), 30000 * mostError) << kind.name();
    }
}

TEST(IirDf1, IntegersKeepTheTrueOutputs)
{
    // The scale factor of 3 divides the outputs by 8, but the history that comes back must hold
    // them undivided.
    const auto delayAfter = [](const Values& taps, const Values& x) {
        Filter filter(kindNumber(30), 1, taps);
        filter.block(x, 3);
        return filter.delay();
    };
    // The outputs are 1000, 500 and 250. The last two are kept after the two past inputs, the
    // older first.
    EXPECT_EQ(delayAfter({1, 0, 0, 1, -0.5, 0}, {1000, 0, 0}), (Values{0, 0, 500, 250}));
    // The second output is 2000 + 2 * 1000 + 0.5 * 1000 = 4500, and the third is 3000 + 4000 +
    // 1000 + 2250 = 10250.
    EXPECT_EQ(delayAfter({1, 2, 1, 1, -0.5, 1e-17}, {1000, 2000, 3000}), (Values{2000, 3000, 4500, 10250}));
    EXPECT_EQ(delayAfter({1e9, 0, 0, 1, 0, 0}, {5, -5}), (Values{5, -5, INT_MAX, INT_MIN}));

    // Outputs that round to 0 still add up.
    Filter slow(kindNumber(30), 1, {1. / 64, 0, 0, 1, -63. / 64, 0});
    // The first output is 10 / 64 and rounds to 0. The feedback of 63 / 64 lets the outputs climb
    // towards 10, but only if the state keeps their fractions from one call to the next.
    for (int call = 0; call < 200; ++call) slow.block({10, 10});
    EXPECT_EQ(slow.block({10, 10}), (Values{10, 10}));
}

// ---- states ----

TEST_P(Iir, SizesAndCounts)
{
    int size = -1;
    // Gives the counts 1 and 6, for which the table has sizes.
    for (int i : {0, 1}) {
        EXPECT_EQ(kind.getSize(1 + 5 * i, &size), zelOk);
        EXPECT_EQ(size, kind.sizes[i]);
    }
    // The guards of its memory notice areas that outgrow the size.
    for (int count : {255, 1500}) {
        const Values taps = someTaps(kind, count);
        Filter(kind, count, taps).block(noise(kind.data, count == 255 ? 1024 : 5, 1));
    }

    // The buffer is a single double, so a bad count must be refused before anything is written to
    // it.
    const Array taps(kind.tap, someTaps(kind, 1)), buffer(t64f, Values(1));
    void* state = nullptr;
    // The large counts need more bytes than an int can hold. Kind 1 grows by 224 bytes over 5
    // orders, and at that rate 50000000 needs more than 2.2e9.
    for (int count : {0, -1, 50000000, 1 << 30, INT_MAX}) {
        EXPECT_EQ(kind.getSize(count, &size), zelErrIirOrder);
        EXPECT_EQ(kind.init({&state}, taps, count, null, buffer), zelErrIirOrder);
        EXPECT_EQ(kind.initAlloc({&state}, taps, count, null), zelErrIirOrder);
    }
    // With a count of 0 as well, these calls show that null pointers are reported first.
    EXPECT_EQ(kind.getSize(0, nullptr), zelErrNullPtr);
    EXPECT_EQ(kind.init(null, taps, 0, null, buffer), zelErrNullPtr);
    EXPECT_EQ(kind.init({&state}, null, 0, null, buffer), zelErrNullPtr);
    EXPECT_EQ(kind.init({&state}, taps, 0, null, null), zelErrNullPtr);
    EXPECT_EQ(kind.initAlloc(null, taps, 0, null), zelErrNullPtr);
    EXPECT_EQ(kind.initAlloc({&state}, null, 0, null), zelErrNullPtr);
    EXPECT_EQ(state, nullptr);
}

TEST_P(Iir, AllocatedStates)
{
    const Values taps = someTaps(kind, 3), start = noise(kind.delay(), kind.delayLen(3), 2),
                 x = noise(kind.data, 50, 1);
    const Array tapArray(kind.tap, taps), startArray(kind.delay(), start), signal(kind.data, x);
    void* state = nullptr;
    // Makes the next allocation fail.
    zt::heap::failAt(1);
    EXPECT_EQ(kind.initAlloc({&state}, tapArray, 3, startArray), zelErrMemAlloc);
    // All taps are 0, and so is a0. The memory of the refused state must be returned, which
    // TearDown checks.
    EXPECT_EQ(kind.initAlloc({&state}, Array(kind.tap, Values(taps.size())), 3, null), zelErrDivByZero);
    EXPECT_EQ(state, nullptr);

    const int calls = zt::heap::calls();
    ASSERT_EQ(kind.initAlloc({&state}, tapArray, 3, startArray), zelOk);
    // The state starts with its identifier, whose four characters lie in memory in reverse order.
    const std::string id(static_cast<const char*>(state), 4);
    EXPECT_EQ(std::string(id.rbegin(), id.rend()), kind.name());
    EXPECT_EQ(kind.inPlace(signal, 50, {state}, 0), zelOk);
    EXPECT_EQ(kind.free({state}), zelOk);

    Filter own(kind, 3, taps, start);
    // This state lives in the caller's memory, so the call succeeds without releasing anything.
    EXPECT_EQ(kind.free(own.state), zelOk); // and goes on working
    EXPECT_EQ(own.block(x), signal.values());
    // One allocation in total: neither filtering nor freeing may ask for memory, and the state in
    // the caller's buffer doesn't either.
    EXPECT_EQ(zt::heap::calls(), calls + 1);
}

TEST_P(Iir, TapsAndDelayLineCanBeReplaced)
{
    const Values taps = someTaps(kind, 3), start = noise(kind.delay(), kind.delayLen(3), 2),
                 x = noise(kind.data, 50, 1);
    Filter filter(kind, 3, someTaps(kind, 3, 99));
    // A filter made without a delay line reports zeros.
    EXPECT_EQ(filter.delay(), Values(start.size()));
    EXPECT_EQ(kind.setDelay(filter.state, Array(kind.delay(), start, 1)), zelOk);
    // The taps come after the delay line on purpose, because new taps must leave the delay line as
    // it is.
    EXPECT_EQ(kind.setTaps(Array(kind.tap, taps), filter.state), zelOk);
    EXPECT_EQ(filter.delay(), start);
    EXPECT_EQ(filter.block(x), Filter(kind, 3, taps, start).block(x));

    // A zero a0, or b0 of the last section, changes nothing.
    for (size_t zero : kind.form == arbitrary ? std::vector<size_t>{4} : std::vector<size_t>{12, 15}) {
        Values refused = someTaps(kind, 3, 99);
        // A negative zero has to count as zero too.
        refused[zero] = -0.0;
        EXPECT_EQ(kind.setTaps(Array(kind.tap, refused), filter.state), zelErrDivByZero);
    }
    EXPECT_EQ(kind.setDelay(filter.state, null), zelOk);
    // The outputs match the taps set before the refused ones, starting again from zeros.
    EXPECT_EQ(filter.block(x), Filter(kind, 3, taps).block(x));
}

TEST_P(Iir, TapsAreMultipliedByTheReciprocalOfA0)
{
    // The quotient can be read from an output in full precision if the data has the same type as
    // the taps.
    if (!(kind.data == kind.tap)) return;
    for (unsigned seed = 0; seed < 20; ++seed) {
        const Values given = noise(kind.tap, 2, seed);
        const Value b0 = given[0], a0 = given[1];
        const double norm = a0.real() * a0.real() + a0.imag() * a0.imag();
        // The argument just selects the precision. Multiplying by a rounded reciprocal may differ
        // from a division in the last bit, and the expected value has to make the same rounding
        // steps.
        const auto quotient = [&](auto zero) {
            using P = decltype(zero);
            const std::complex<P> b(b0), a(a0);
            return Value(b * (kind.tap.complex() ? std::conj(a) / P(norm) : 1 / a.real()));
        };
        // Kind 3 computes in doubles and rounds once at the end, while the other kinds stay in the
        // precision of their taps.
        const Value expected = kind.number == 3    ? t32fc.rounded(b0 * (std::conj(a0) * (1 / norm)))
                               : kind.tap.single() ? quotient(0.f)
                                                   : quotient(0.);
        Values taps = gainTaps(kind, b0);
        taps[taps.size() / 2] = a0;
        // From rest, an input of 1 gives back b0 after its division by a0.
        EXPECT_EQ(Filter(kind, 1, taps).block({1})[0], expected);
    }
}

TEST_P(Iir, CallsCheckPointersThenLengthThenKind)
{
    const Values x = noise(kind.data, 4, 1);
    const Array signal(kind.data, x), values(kind.tap, Values(6, 1));
    for (const Kind& other : kinds) {
        SCOPED_TRACE(other.name());
        const Filter filter(other, 1, gainTaps(other, 1));
        const Any state = filter.state;
        // Different free functions mean different element types. Arbitrary order and sections of
        // the same types pass for each other in these calls.
        if (other.free != kind.free) {
            // The length is 0 and the kind is wrong, and the length must be reported.
            EXPECT_EQ(kind.filter(signal, signal, 0, state, 0), zelErrSize);
            EXPECT_EQ(kind.filter(signal, signal, 4, state, 1), zelErrKindMismatch);
            EXPECT_EQ(kind.inPlace(signal, 4, state, 1), zelErrKindMismatch);
            EXPECT_EQ(kind.setTaps(values, state), zelErrKindMismatch);
            EXPECT_EQ(kind.free(state), zelErrKindMismatch);
        }
        // Single samples refuse df1 states even where the element types agree.
        if (other.free != kind.free || other.form == df1) {
            EXPECT_EQ(kind.one(signal, signal, state, 1), zelErrKindMismatch);
        }
        // Integer df1 states share the filter functions with kinds 21 and 22 but not the delay
        // line functions, so this is asked separately.
        if (other.getDelay != kind.getDelay) {
            EXPECT_EQ(kind.getDelay(state, values), zelErrKindMismatch);
            EXPECT_EQ(kind.setDelay(state, values), zelErrKindMismatch);
        }
    }
    // None of the refused calls may have written to the signal.
    EXPECT_EQ(signal.values(), x);

    // Plain samples in place of a state: a call that read them before checking its pointers would
    // report something else.
    const Any foreign = signal;
    for (ZelStatus status : {kind.filter(null, signal, 0, foreign, 0), kind.filter(signal, null, 0, foreign, 0),
                             kind.filter(signal, signal, 0, null, 0), kind.inPlace(null, 0, foreign, 0),
                             kind.one(signal, null, foreign, 0), kind.one(signal, signal, null, 0),
                             kind.setTaps(null, foreign), kind.setTaps(values, null), kind.getDelay(foreign, null),
                             kind.getDelay(null, values), kind.setDelay(null, values), kind.free(null)})
        EXPECT_EQ(status, zelErrNullPtr);
}

TEST(IirIntegerTaps, FilterLikeTheirFloats)
{
    // Integer taps come with a factor, so their functions don't fit the table of kinds. Each row
    // names the kind with floating-point taps that must give the same bits.
    const struct {
        int number;
        ZelStatus (*getSize)(int, int*);
        ZelStatus (*init)(Any, Any, int, int, Any, Any);
        ZelStatus (*initAlloc)(Any, Any, int, int, Any);
        ZelStatus (*setTaps)(Any, Any, int);
    } cases[] = {{9, zelsIIRGetStateSize32s_16s, plain<zelsIIRInit32s_16s>, plain<zelsIIRInitAlloc32s_16s>,
                  plain<zelsIIRSetTaps32s_16s>},
                 {10, zelsIIRGetStateSize32s_BiQuad_16s, plain<zelsIIRInit32s_BiQuad_16s>,
                  plain<zelsIIRInitAlloc32s_BiQuad_16s>, plain<zelsIIRSetTaps32s_16s>},
                 {11, zelsIIRGetStateSize32sc_16sc, plain<zelsIIRInit32sc_16sc>, plain<zelsIIRInitAlloc32sc_16sc>,
                  plain<zelsIIRSetTaps32sc_16sc>},
                 {12, zelsIIRGetStateSize32sc_BiQuad_16sc, plain<zelsIIRInit32sc_BiQuad_16sc>,
                  plain<zelsIIRInitAlloc32sc_BiQuad_16sc>, plain<zelsIIRSetTaps32sc_16sc>}};
    for (const auto& c : cases) {
        const Kind& kind = kindNumber(c.number);
        SCOPED_TRACE(kind.name());
        const Element integers = kind.tap.complex() ? t32sc : t32s;
        // Multiplies numerator and denominator alike by 2 to the 20th, which the division by a0
        // cancels. The expected outputs can therefore come from the same numbers given as floats.
        const Values taps = integers.rounded(someTaps(kind, 6), 1 << 20), start = noise(kind.tap, kind.delayLen(6), 2);
        const Values x = noise(kind.data, 50, 1), y = Filter(kind, 6, taps, start).block(x);
        const Array given(integers, taps), delay(kind.tap, start);
        void* state = nullptr;
        // Filters a new copy of the input from the current state, so it fits once after each init.
        const auto outputs = [&] {
            const Array signal(kind.data, x);
            EXPECT_EQ(kind.inPlace(signal, 50, {state}, 0), zelOk);
            return signal.values();
        };

        int size = 0;
        EXPECT_EQ(c.getSize(6, &size), zelOk);
        ASSERT_EQ(size, kind.sizes[1]);
        const zt::Block memory(size_t(size), 0);
        // The factors 20, -3 and 5 used here and below scale b and a0 alike, so they must not
        // change the outputs.
        ASSERT_EQ(c.init({&state}, given, 6, 20, delay, {memory.data()}), zelOk);
        EXPECT_EQ(outputs(), y);
        ASSERT_EQ(c.initAlloc({&state}, given, 6, -3, delay), zelOk);
        EXPECT_EQ(outputs(), y);
        EXPECT_EQ(kind.free({state}), zelOk);
        Filter retuned(kind, 6, someTaps(kind, 6, 99), start);
        EXPECT_EQ(c.setTaps(given, retuned.state, 5), zelOk);
        EXPECT_EQ(retuned.block(x), y);

        // Two allocations are made, and each fails in turn. If the second one fails, the first
        // must be returned, which the count at the end shows.
        for (int failing : {1, 2}) {
            zt::heap::failAt(failing);
            EXPECT_EQ(c.initAlloc({&state}, given, 6, 0, null), zelErrMemAlloc);
        }
        zt::heap::failAt(1);
        // Even in the caller's memory the init needs one allocation of its own.
        EXPECT_EQ(c.init({&state}, given, 6, 0, null, {memory.data()}), zelErrMemAlloc);
        zt::heap::failAt(1);
        EXPECT_EQ(c.setTaps(given, retuned.state, 0), zelErrMemAlloc);
        // No tap is read for a foreign state, which would ask for more than there are.
        const Filter foreign(kindNumber(1), 300, someTaps(kindNumber(1), 300));
        EXPECT_EQ(c.setTaps(given, foreign.state, 0), zelErrKindMismatch);
        EXPECT_EQ(zt::heap::held(), 0);
    }
}

// ---- several channels ----

struct Channels {
    // Four channels can share a vector, and the fifth is left over.
    static constexpr int count = 5;
    const Kind& kind;
    int len;
    // A deque doesn't move its elements when it grows at the end, so the pointers collected below
    // stay valid. Each filter has a twin in alone, which is run by itself for comparison.
    std::deque<Filter> filters, alone;
    std::deque<Array> sources, destinations;
    std::vector<const void*> src, dst, states;
    // Different for each channel, so a mix-up between channels shows.
    std::vector<int> scaleFactors = {0, 1, -1, 2, 3};

    // Without an order or number of sections for all, they have different ones.
    Channels(const Kind& kind, int len, int forAll = 0) : kind(kind), len(len)
    {
        for (int c = 0; c < count; ++c) {
            // The counts are 1, 3, 2, 1 and 3 for the five channels.
            const int n = forAll ? forAll : 1 + c * 2 % 3;
            const Values taps = someTaps(kind, n, unsigned(c)), start = noise(kind.delay(), kind.delayLen(n), 2);
            states.push_back(filters.emplace_back(kind, n, taps, start).state.p);
            alone.emplace_back(kind, n, taps, start);
            src.push_back(sources.emplace_back(kind.data, input(c)).at(0).p);
            // The destinations start with the input. That serves calls in place, and it shows
            // later whether a channel was left untouched.
            dst.push_back(destinations.emplace_back(kind.data, input(c), size_t(c)).at(0).p);
        }
    }
    Values input(int c) const { return noise(kind.data, size_t(len), unsigned(c)); }

    // Passes the pointer arrays as they are now, so tests can spoil one entry before the call. The
    // data type chooses between the float and the integer functions.
    ZelStatus run(bool inPlace, int channels = count)
    {
        const Any from{src.data()}, to{dst.data()}, with{states.data()};
        if (!kind.data.floating)
            return inPlace ? zelsIIR64f_32s_IPSfs(to, len, channels, with, scaleFactors.data())
                           : zelsIIR64f_32s_PSfs(from, to, len, channels, with, scaleFactors.data());
        return inPlace ? zelsIIR_32f_IP(to, len, channels, with) : zelsIIR_32f_P(from, to, len, channels, with);
    }
    // So many channels were filtered like each by itself, and the others not touched.
    void expectFiltered(size_t done, double tolerance = 0)
    {
        // The twins advance as well, so this fits once after each run. A channel from done on must
        // still hold its input, with a delay line equal to that of a twin that hasn't run.
        for (size_t c = 0; c < count; ++c) {
            const Values x = input(int(c)), y = c < done ? alone[c].block(x, scaleFactors[c]) : x;
            EXPECT_LE(largestDifference(destinations[c].values(), y), tolerance) << "channel " << c;
            EXPECT_LE(largestDifference(filters[c].delay(), alone[c].delay()), tolerance) << "channel " << c;
        }
    }
};

TEST(IirChannels, EachIsFilteredAsByItself)
{
    for (int number : {2, 29, 21, 22, 30})
        for (int len : {1, 2, 3, 17, 1025})
            for (bool inPlace : {false, true}) {
                SCOPED_TRACE(testing::Message() << "kind " << number << ", len " << len);
                Channels channels(kindNumber(number), len);
                EXPECT_EQ(channels.run(inPlace), zelOk);
                channels.expectFiltered(Channels::count);
            }
}

// Even where all have as many sections, fewer than four channels keep the bits of single calls.
TEST(IirChannels, AFewAlikeAreEachFilteredAsByItself)
{
    // Two sections in each channel leave the number of channels as the one reason not to take them
    // together.
    for (int number : {2, 29, 21, 22, 30})
        for (int count : {1, 3}) {
            SCOPED_TRACE(testing::Message() << "kind " << number << ", " << count << " channels");
            Channels channels(kindNumber(number), 100, 2);
            EXPECT_EQ(channels.run(false, count), zelOk);
            channels.expectFiltered(size_t(count));
        }
}

TEST(IirChannels, FourAlikeShareTheLanesOfAVector)
{
    for (int number : {2, 29})
        for (int numBq : {1, 2, 5})
            for (int len : {32, 34, 37, 1103}) {
                SCOPED_TRACE(testing::Message() << "kind " << number << ", " << numBq << " sections, len " << len);
                const Kind& kind = kindNumber(number);
                Channels channels(kind, len, numBq), stopped(kind, len, numBq);
                EXPECT_EQ(channels.run(len == 37), zelOk);
                // Lanes add up in another order than a single call does, so a small difference is
                // allowed here.
                channels.expectFiltered(Channels::count, tolerance(kind, t32f));
                stopped.dst[3] = nullptr;
                EXPECT_EQ(stopped.run(false), zelErrNullPtr);
                // Channel 2 is good but stays untouched, since it is handled together with channel
                // 3. The first two have the exact bits of single calls, as no four could be taken
                // together.
                stopped.expectFiltered(2);
            }
}

TEST(IirChannels, FlatFiltersGiveBackTheirInputs)
{
    for (int number : {2, 29, 21, 22, 30})
        for (int len : {1, 37}) {
            const Kind& kind = kindNumber(number);
            Channels channels(kind, len, kind.form == arbitrary ? 14 : 7);
            // A scale factor other than 0 would change the outputs, which have to equal the
            // inputs.
            channels.scaleFactors.assign(Channels::count, 0);
            for (Filter& filter : channels.filters) {
                EXPECT_EQ(kind.setTaps(Array(kind.tap, flatTaps(kind, 7)), filter.state), zelOk);
                // Clears the noise that the constructor put into the delay lines.
                EXPECT_EQ(kind.setDelay(filter.state, null), zelOk);
            }
            // Each call filters the outputs of the one before, so even a tiny error would stay and
            // add up over the 20 calls.
            for (int call = 0; call < 20; ++call) EXPECT_EQ(channels.run(true), zelOk);
            for (int c = 0; c < Channels::count; ++c)
                EXPECT_EQ(largestDifference(channels.destinations[size_t(c)].values(), channels.input(c)), 0)
                    << kind.name() << ", len " << len << ", channel " << c;
        }
}

TEST(IirChannels, ABadOneStopsTheCall)
{
    const struct {
        int number, len, otherNumber;
        // Channels taken in pairs stop before channel 2, which gives 2. Where they go one at a
        // time, channel 2 is still filtered and the number is 3.
        size_t done; // when channel 3 is bad
    } cases[] = {{2, 9, 29, 2}, {29, 1, 2, 2}, {21, 9, 22, 3}, {22, 1, 30, 2}, {30, 2, 21, 2}, {30, 1, 22, 3}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << "kind " << c.number << ", len " << c.len);
        const Kind &kind = kindNumber(c.number), &otherKind = kindNumber(c.otherNumber);
        const Filter other(otherKind, 1, gainTaps(otherKind, 1));
        // Spoils the source, the destination and the state in turn, with new channels each time.
        for (auto pointers : {&Channels::src, &Channels::dst, &Channels::states}) {
            Channels channels(kind, c.len);
            (channels.*pointers)[3] = nullptr;
            EXPECT_EQ(channels.run(false), zelErrNullPtr);
            channels.expectFiltered(c.done);
        }
        Channels channels(kind, c.len);
        channels.states[3] = other.state.p;
        EXPECT_EQ(channels.run(false), zelErrKindMismatch);
        channels.expectFiltered(c.done);

        channels.states[2] = other.state.p;
        channels.src[3] = nullptr;
        // Now channel 2 has a foreign state and channel 3 a null source. The float functions
        // report the null pointer first, the integer ones the foreign state.
        EXPECT_EQ(channels.run(false), kind.data.floating ? zelErrNullPtr : zelErrKindMismatch);
        channels.states[0] = nullptr;
        EXPECT_EQ(channels.run(false, 1), zelErrNullPtr);
        // A channel count of 0 is reported although the first state is null, and the two functions
        // have different codes for it.
        EXPECT_EQ(channels.run(false, 0), kind.data.floating ? zelErrChannelCount : zelErrNumChannels);
        channels.len = 0;
        // The length is checked before the number of channels.
        EXPECT_EQ(channels.run(false, 0), zelErrSize);
    }
    // The float function refuses arbitrary order and the integer one complex data, both before the
    // first channel is touched.
    for (int number : {1, 23}) {
        Channels channels(kindNumber(number), 4);
        EXPECT_EQ(channels.run(false), zelErrKindMismatch);
        channels.expectFiltered(0);
    }
    // Any address that isn't null will do, because the calls must fail before they follow it.
    const Any some{kinds};
    EXPECT_EQ(zelsIIR_32f_P(some, some, 0, 0, nullptr), zelErrNullPtr);
    EXPECT_EQ(zelsIIR_32f_IP(nullptr, 0, 0, some), zelErrNullPtr);
    EXPECT_EQ(zelsIIR64f_32s_PSfs(some, some, 0, 0, some, nullptr), zelErrNullPtr);
}

} // namespace
