// The state of an IIR filter: its header, the areas behind it, and which taps and samples each state type has.
#pragma once

#include "frame/record.h"
#include "zelsp.h"

namespace zel::iir {

// One filter of any order, a cascade of second-order sections, or such a cascade whose memory is in direct form 1.
enum class Form { arbitrary, sections, df1 };

// The taps of a section, divided by a0. Those of the feedback have their signs turned, c = -a, so all terms are added.
template <class T>
struct Section {
    T b0, b1, b2, c1, c2;
};

template <class T>
Section<T> makeSection(T b0, T b1, T b2, T a1, T a2)
{
    if constexpr (std::is_floating_point_v<T>)
        return {b0, b1, b2, -a1, -a2};
    else
        return {b0, b1, b2, {-a1.re, -a1.im}, {-a2.re, -a2.im}};
}

// The memory of a section in direct form 1: its last two inputs and outputs.
template <class T>
struct History {
    T x2, x1, y2, y1;
};

constexpr size_t recordAlign = 32;

// Signals are filtered in blocks of at most so many samples, which is what a buffer of the record holds.
constexpr int blockLen = 1024;

// Behind the taps of arbitrary order, for a loop that reads past the last one
constexpr int zerosAfterTaps = 3;

// All areas hold elements of the taps' type. The offset of one that a kind hasn't got is 0.
struct Record {
    Zel32s kindId;
    Offset taps;       // b0 .. bN, a1 .. aN, divided by a0; or a Section for each
    Offset delay;      // transposed direct form II: N values and a zero, or two values for each section
    Zel32s order;      // N; 0 for sections
    Offset history;    // direct form 1: a History for each section; `delay` then only lives for a call
    Offset weights;    // real floats, in sections or of order 2: see iir/balanced.h
    Zel32s numBq;      // 0 for arbitrary order
    Zel32s useWeights; // 0 also where the weights would be less accurate than single steps
    Offset sums;       // arbitrary order: the numerator sums of a block, and N more
    Offset samples;    // a block of samples, where they have another type than the taps
    Zel32s owned;
    Zel32s unused;

    template <class U>
    U* at(Offset offset)
    {
        return areaAt<U>(this, offset);
    }
    Form form() const { return order ? Form::arbitrary : history ? Form::df1 : Form::sections; }
    int count() const { return order + numBq; }

    // A filter of order 2 is also one section, with the same delay line.
    int sectionCount() const { return order == 2 ? 1 : numBq; }
    template <class T>
    Section<T> section(int k)
    {
        const T* t = at<T>(taps);
        return order ? makeSection(t[0], t[1], t[2], t[3], t[4]) : at<Section<T>>(taps)[k];
    }
};
static_assert(sizeof(Record) == 48, "the reported sizes count on this header");

// ---- the state types ----

// The kinds of a type are numbered: `first` has arbitrary order, the next one sections, `df1`, if any, direct form 1.
template <class TapType, class DataType, int first, int df1 = 0>
struct Kinds {
    using Tap = TapType;
    using Data = DataType;
    static constexpr bool mixed = !std::is_same_v<Tap, Data>;
    static constexpr bool hasDf1 = df1 != 0;

    static constexpr Zel32s id(Form form)
    {
        return spelledKind("II", form == Form::df1 ? df1 : first + (form == Form::sections));
    }
    static constexpr bool transposed(Zel32s word) { return word == id(Form::arbitrary) || word == id(Form::sections); }
    static constexpr bool direct(Zel32s word) { return hasDf1 && word == id(Form::df1); }
    static constexpr bool any(Zel32s word) { return transposed(word) || direct(word); }
};

// clang-format off
template <class State> struct Type;
template <> struct Type<ZelsIIRState_32f>      : Kinds<Zel32f,  Zel32f,   1, 29> {};
template <> struct Type<ZelsIIRState_32fc>     : Kinds<Zel32fc, Zel32fc,  3> {};
template <> struct Type<ZelsIIRState32f_16s>   : Kinds<Zel32f,  Zel16s,   5> {};
template <> struct Type<ZelsIIRState32fc_16sc> : Kinds<Zel32fc, Zel16sc,  7> {};
template <> struct Type<ZelsIIRState32s_16s>   : Kinds<Zel32f,  Zel16s,   9> {};
template <> struct Type<ZelsIIRState32sc_16sc> : Kinds<Zel32fc, Zel16sc, 11> {};
template <> struct Type<ZelsIIRState_64f>      : Kinds<Zel64f,  Zel64f,  13> {};
template <> struct Type<ZelsIIRState_64fc>     : Kinds<Zel64fc, Zel64fc, 15> {};
template <> struct Type<ZelsIIRState64f_32f>   : Kinds<Zel64f,  Zel32f,  17> {};
template <> struct Type<ZelsIIRState64fc_32fc> : Kinds<Zel64fc, Zel32fc, 19> {};
template <> struct Type<ZelsIIRState64f_32s>   : Kinds<Zel64f,  Zel32s,  21, 30> {};
template <> struct Type<ZelsIIRState64fc_32sc> : Kinds<Zel64fc, Zel32sc, 23> {};
template <> struct Type<ZelsIIRState64f_16s>   : Kinds<Zel64f,  Zel16s,  25> {};
template <> struct Type<ZelsIIRState64fc_16sc> : Kinds<Zel64fc, Zel16sc, 27> {};
// clang-format on

template <class State>
using TapOf = typename Type<State>::Tap;
template <class State>
using DataOf = typename Type<State>::Data;

inline Record& recordOf(const void* state) { return *static_cast<Record*>(const_cast<void*>(state)); }

// ---- making a record ----

struct Shape {
    Zel32s kindId;
    Form form;
    int count;  // the order, or the number of sections
    bool mixed; // the samples have another type than the taps
};

template <class State>
constexpr Shape shapeOf(Form form, int count)
{
    return {Type<State>::id(form), form, count, Type<State>::mixed};
}

// The bytes that callers are told for taps of type T. They are fixed, and mostly more than the areas take.
template <class T>
int64_t stateSize(Shape shape);

// Writes the header at the first boundary in the buffer and clears the delay line. The taps are still to come.
template <class T>
Record& layOut(Shape shape, Zel8u* buffer);

} // namespace zel::iir
