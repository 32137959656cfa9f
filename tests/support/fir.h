// What the tests of FIR filters share: a table of all pairs' functions, and the plain formula.
#pragma once

#include <stdexcept>
#include <string>
#include <utility>

#include "tests/support/arrays.h"

namespace zt::fir {

// Copies n values. Nothing is checked: from + n must not exceed x.size().
inline Signal slice(const Signal& x, size_t from, size_t n) { return {x.begin() + from, x.begin() + from + n}; }
// Joins two signals end to end; it does not add their values. Signal is a type of namespace std,
// so argument-dependent lookup does not find this operator, and code outside zt::fir has to bring
// it into scope.
inline Signal operator+(Signal a, const Signal& b)
{
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

// Whole numbers up to `limit`: small ones have exact sums in every type and order.
inline Signal whole(Element type, size_t n, int limit, unsigned seed)
{
    std::mt19937 engine(seed);
    // With a limit of 3 the remainder is 0 to 6 and the result -3 to 3. The conversion to double
    // comes before the subtraction, which would wrap around in unsigned numbers.
    const auto next = [&] { return double(engine() % (2 * unsigned(limit) + 1)) - limit; };
    Signal x(n);
    // Braces evaluate from left to right, so the real part is drawn first. Real types draw once
    // per value and complex ones twice, so the same seed gives them different sequences.
    for (Value& v : x) v = {next(), type.parts == 2 ? next() : 0};
    return x;
}

// ---- calls ----

// An int, an address, or nothing where a pair has no such parameter. A sample is given by its array.
struct Argument {
    // While this is null, as() can hand out `number`, but only to an int or enum parameter.
    void* address = nullptr;
    int number = 0;
    // False removes the argument from the list before the call, and those after it move up one
    // place.
    bool present = true;

    Argument(int number, bool present = true) : number(number), present(present) {}
    Argument(void* address) : address(address) {}
    Argument(std::nullptr_t) {}
    // Keeps the address alone, so the array must outlive the call.
    Argument(const Array& array) : address(array.data()) {}

    // Converts to the parameter type A of the function that is called. The branches must be `if
    // constexpr`, because a static_cast from void* does not compile for an A that is no pointer.
    template <class A>
    A as() const
    {
        if constexpr (std::is_pointer_v<A>) {
            // A number given where the function wants a pointer arrives as null, without
            // complaint.
            return static_cast<A>(address);
        } else if constexpr (std::is_enum_v<A>) {
            return A(number);
        } else {
            A value;
            // A parameter passed by value is read from the array's first element, bytewise because
            // that may be misaligned. An int parameter can be either: with an address it is a
            // sample and is read from there, without one it is `number`. Any other type needs an
            // address.
            std::memcpy(&value, address || !std::is_same_v<A, int> ? address : &number, sizeof value);
            return value;
        }
    }
};

// Any function of the library. One argument beyond its last parameter is dropped: a scale factor or the like, which
// only some of its siblings take.
class Function {
public:
    // An empty Function stands in the tables where a pair has no such function.
    Function(std::nullptr_t = nullptr) {}
    template <class... A>
    Function(ZelStatus (*f)(A...))
        : parameters(sizeof...(A)),
          call([f](const Argument* arguments) { return apply(f, arguments, std::index_sequence_for<A...>()); })
    {
    }
    // To be asked before a call where a table may hold nullptr; calling an empty Function throws.
    explicit operator bool() const { return bool(call); }
    ZelStatus operator()(std::vector<Argument> arguments) const
    {
        // Absent arguments go first, so that the count below and the positions in apply() refer to
        // what the function really takes.
        arguments.erase(std::remove_if(arguments.begin(), arguments.end(), [](Argument a) { return !a.present; }),
                        arguments.end());
        // For 5 parameters, 5 or 6 arguments pass, and 4 or 7 throw. Only the count is checked,
        // not the kinds, so a surplus argument anywhere but at the end shifts the others onto
        // wrong parameters unnoticed.
        if (arguments.size() < parameters || arguments.size() > parameters + 1)
            throw std::invalid_argument(std::to_string(arguments.size()) + " arguments for " +
                                        std::to_string(parameters) + " parameters");
        return call(arguments.data());
    }

private:
    template <class... A, size_t... i>
    static ZelStatus apply(ZelStatus (*f)(A...), const Argument* arguments, std::index_sequence<i...>)
    {
        // Both packs expand together, so argument i is converted to the type of parameter i. The
        // indices stop at the number of parameters, which is how a surplus last argument is
        // dropped.
        return f(arguments[i].template as<A>()...);
    }
    size_t parameters = 0;
    // The pointer must lead to at least `parameters` arguments; operator() makes sure of that.
    std::function<ZelStatus(const Argument*)> call;
};

// The lengths and phases of a filter. An iteration takes `down` inputs and gives `up` outputs:
// with up 3 and down 2, 10 iterations turn 20 inputs into 30 outputs. At single rate both factors
// count as 1.
struct Shape {
    int tapsLen, up = 0, upPhase = 0, down = 0, downPhase = 0; // factors of 0: single-rate

    // Looks at `up` alone, so both factors have to be set together.
    bool multi() const { return up != 0; }
    size_t outputs(size_t iterations) const { return iterations * std::max(up, 1); }
    size_t inputs(size_t iterations) const { return iterations * std::max(down, 1); }
    // The taps divided by `up`, rounded up, for at least one tap: 8 taps at up 3 give 7 / 3 + 1 =
    // 3 samples, and at single rate 8.
    size_t history() const { return (tapsLen - 1) / std::max(up, 1) + 1; }
};
inline std::ostream& operator<<(std::ostream& out, Shape s)
{
    return out << s.tapsLen << " taps, up " << s.up << " at " << s.upPhase << ", down " << s.down << " at "
               << s.downPhase;
}

// A way to a state: the taps' type as they are given, and all functions that go with it.
struct Pair {
    const char* name;
    // `taps` is the type in which taps are handed over, which can differ from that of the sums:
    // "32s_16s32f" takes t32f but is among those that sum integers.
    Element taps, data;
    // singleId does not identify a row: "_32s" and "64f_32s" both have 21. A multiId of 0 goes
    // with the row that has no multi-rate functions.
    int singleId, multiId;
    Function getSize, init, initAlloc, mrGetSize, mrInit, mrInitAlloc, free;
    // Rows may share functions: "32s_16s32f" has the same block, one and delay line functions as
    // "32s_16s", and differs in how taps are set and read.
    Function block, inPlace, one, getTaps, setTaps, getDlyLine, setDlyLine;

    // These ids cover the five rows "_16s", "32s_16s", "32sc_16sc", "32s_16s32f" and
    // "32sc_16sc32fc". "_32s" is not among them, although its taps and data are integers.
    bool sumsIntegers() const { return singleId == 9 || singleId == 10 || singleId == 29; }
    // Present for "_16s", "32s_16s" and "32sc_16sc" only. Elsewhere it vanishes from the argument
    // list, so a test can write the same call for every row.
    Argument factor(int tapsFactor) const { return {tapsFactor, sumsIntegers() && !taps.floating}; }
};

// The functions without a state.
struct Stateless {
    const char* name;
    Element taps, data;
    Function one, oneInPlace, block, inPlace, multi, multiInPlace;

    // Unlike in Pair, "_16s" takes no factor here: of the integer taps only the 4-byte ones do,
    // those of "32s_16s" and "32sc_16sc".
    Argument factor(int tapsFactor) const { return {tapsFactor, !taps.floating && taps.partSize == 4}; }
};

// clang-format off
inline const Pair pairs[] = {
    {"_32f", t32f, t32f, 1, 3, zelsFIRGetStateSize_32f, zelsFIRInit_32f, zelsFIRInitAlloc_32f,
     zelsFIRMRGetStateSize_32f, zelsFIRMRInit_32f, zelsFIRMRInitAlloc_32f, zelsFIRFree_32f, zelsFIR_32f, zelsFIR_32f_I,
     zelsFIROne_32f, zelsFIRGetTaps_32f, zelsFIRSetTaps_32f, zelsFIRGetDlyLine_32f, zelsFIRSetDlyLine_32f},
    {"_32fc", t32fc, t32fc, 2, 4, zelsFIRGetStateSize_32fc, zelsFIRInit_32fc, zelsFIRInitAlloc_32fc,
     zelsFIRMRGetStateSize_32fc, zelsFIRMRInit_32fc, zelsFIRMRInitAlloc_32fc, zelsFIRFree_32fc, zelsFIR_32fc,
     zelsFIR_32fc_I, zelsFIROne_32fc, zelsFIRGetTaps_32fc, zelsFIRSetTaps_32fc, zelsFIRGetDlyLine_32fc,
     zelsFIRSetDlyLine_32fc},
    {"_64f", t64f, t64f, 13, 15, zelsFIRGetStateSize_64f, zelsFIRInit_64f, zelsFIRInitAlloc_64f,
     zelsFIRMRGetStateSize_64f, zelsFIRMRInit_64f, zelsFIRMRInitAlloc_64f, zelsFIRFree_64f, zelsFIR_64f, zelsFIR_64f_I,
     zelsFIROne_64f, zelsFIRGetTaps_64f, zelsFIRSetTaps_64f, zelsFIRGetDlyLine_64f, zelsFIRSetDlyLine_64f},
    {"_64fc", t64fc, t64fc, 14, 16, zelsFIRGetStateSize_64fc, zelsFIRInit_64fc, zelsFIRInitAlloc_64fc,
     zelsFIRMRGetStateSize_64fc, zelsFIRMRInit_64fc, zelsFIRMRInitAlloc_64fc, zelsFIRFree_64fc, zelsFIR_64fc,
     zelsFIR_64fc_I, zelsFIROne_64fc, zelsFIRGetTaps_64fc, zelsFIRSetTaps_64fc, zelsFIRGetDlyLine_64fc,
     zelsFIRSetDlyLine_64fc},
    {"32f_16s", t32f, t16s, 5, 7, zelsFIRGetStateSize32f_16s, zelsFIRInit32f_16s, zelsFIRInitAlloc32f_16s,
     zelsFIRMRGetStateSize32f_16s, zelsFIRMRInit32f_16s, zelsFIRMRInitAlloc32f_16s, zelsFIRFree32f_16s,
     zelsFIR32f_16s_Sfs, zelsFIR32f_16s_ISfs, zelsFIROne32f_16s_Sfs, zelsFIRGetTaps32f_16s, zelsFIRSetTaps32f_16s,
     zelsFIRGetDlyLine32f_16s, zelsFIRSetDlyLine32f_16s},
    {"32fc_16sc", t32fc, t16sc, 6, 8, zelsFIRGetStateSize32fc_16sc, zelsFIRInit32fc_16sc, zelsFIRInitAlloc32fc_16sc,
     zelsFIRMRGetStateSize32fc_16sc, zelsFIRMRInit32fc_16sc, zelsFIRMRInitAlloc32fc_16sc, zelsFIRFree32fc_16sc,
     zelsFIR32fc_16sc_Sfs, zelsFIR32fc_16sc_ISfs, zelsFIROne32fc_16sc_Sfs, zelsFIRGetTaps32fc_16sc,
     zelsFIRSetTaps32fc_16sc, zelsFIRGetDlyLine32fc_16sc, zelsFIRSetDlyLine32fc_16sc},
    {"64f_16s", t64f, t16s, 25, 27, zelsFIRGetStateSize64f_16s, zelsFIRInit64f_16s, zelsFIRInitAlloc64f_16s,
     zelsFIRMRGetStateSize64f_16s, zelsFIRMRInit64f_16s, zelsFIRMRInitAlloc64f_16s, zelsFIRFree64f_16s,
     zelsFIR64f_16s_Sfs, zelsFIR64f_16s_ISfs, zelsFIROne64f_16s_Sfs, zelsFIRGetTaps64f_16s, zelsFIRSetTaps64f_16s,
     zelsFIRGetDlyLine64f_16s, zelsFIRSetDlyLine64f_16s},
    {"64fc_16sc", t64fc, t16sc, 26, 28, zelsFIRGetStateSize64fc_16sc, zelsFIRInit64fc_16sc, zelsFIRInitAlloc64fc_16sc,
     zelsFIRMRGetStateSize64fc_16sc, zelsFIRMRInit64fc_16sc, zelsFIRMRInitAlloc64fc_16sc, zelsFIRFree64fc_16sc,
     zelsFIR64fc_16sc_Sfs, zelsFIR64fc_16sc_ISfs, zelsFIROne64fc_16sc_Sfs, zelsFIRGetTaps64fc_16sc,
     zelsFIRSetTaps64fc_16sc, zelsFIRGetDlyLine64fc_16sc, zelsFIRSetDlyLine64fc_16sc},
    {"64f_32s", t64f, t32s, 21, 23, zelsFIRGetStateSize64f_32s, zelsFIRInit64f_32s, zelsFIRInitAlloc64f_32s,
     zelsFIRMRGetStateSize64f_32s, zelsFIRMRInit64f_32s, zelsFIRMRInitAlloc64f_32s, zelsFIRFree64f_32s,
     zelsFIR64f_32s_Sfs, zelsFIR64f_32s_ISfs, zelsFIROne64f_32s_Sfs, zelsFIRGetTaps64f_32s, zelsFIRSetTaps64f_32s,
     zelsFIRGetDlyLine64f_32s, zelsFIRSetDlyLine64f_32s},
    {"64fc_32sc", t64fc, t32sc, 22, 24, zelsFIRGetStateSize64fc_32sc, zelsFIRInit64fc_32sc, zelsFIRInitAlloc64fc_32sc,
     zelsFIRMRGetStateSize64fc_32sc, zelsFIRMRInit64fc_32sc, zelsFIRMRInitAlloc64fc_32sc, zelsFIRFree64fc_32sc,
     zelsFIR64fc_32sc_Sfs, zelsFIR64fc_32sc_ISfs, zelsFIROne64fc_32sc_Sfs, zelsFIRGetTaps64fc_32sc,
     zelsFIRSetTaps64fc_32sc, zelsFIRGetDlyLine64fc_32sc, zelsFIRSetDlyLine64fc_32sc},
    {"64f_32f", t64f, t32f, 17, 19, zelsFIRGetStateSize64f_32f, zelsFIRInit64f_32f, zelsFIRInitAlloc64f_32f,
     zelsFIRMRGetStateSize64f_32f, zelsFIRMRInit64f_32f, zelsFIRMRInitAlloc64f_32f, zelsFIRFree64f_32f, zelsFIR64f_32f,
     zelsFIR64f_32f_I, zelsFIROne64f_32f, zelsFIRGetTaps64f_32f, zelsFIRSetTaps64f_32f, zelsFIRGetDlyLine64f_32f,
     zelsFIRSetDlyLine64f_32f},
    {"64fc_32fc", t64fc, t32fc, 18, 20, zelsFIRGetStateSize64fc_32fc, zelsFIRInit64fc_32fc, zelsFIRInitAlloc64fc_32fc,
     zelsFIRMRGetStateSize64fc_32fc, zelsFIRMRInit64fc_32fc, zelsFIRMRInitAlloc64fc_32fc, zelsFIRFree64fc_32fc,
     zelsFIR64fc_32fc, zelsFIR64fc_32fc_I, zelsFIROne64fc_32fc, zelsFIRGetTaps64fc_32fc, zelsFIRSetTaps64fc_32fc,
     zelsFIRGetDlyLine64fc_32fc, zelsFIRSetDlyLine64fc_32fc},
    {"_32s", t32s, t32s, 21, 0, zelsFIRGetStateSize_32s, zelsFIRInit_32s, zelsFIRInitAlloc_32s, nullptr, nullptr,
     nullptr, zelsFIRFree_32s, zelsFIR_32s_Sfs, zelsFIR_32s_ISfs, zelsFIROne_32s_Sfs, zelsFIRGetTaps_32s,
     zelsFIRSetTaps_32s, zelsFIRGetDlyLine64f_32s, zelsFIRSetDlyLine64f_32s},
    {"32s_16s32f", t32f, t16s, 9, 11, zelsFIRGetStateSize32s_16s32f, zelsFIRInit32s_16s32f, zelsFIRInitAlloc32s_16s32f,
     zelsFIRMRGetStateSize32s_16s32f, zelsFIRMRInit32s_16s32f, zelsFIRMRInitAlloc32s_16s32f, zelsFIRFree32s_16s,
     zelsFIR32s_16s_Sfs, zelsFIR32s_16s_ISfs, zelsFIROne32s_16s_Sfs, zelsFIRGetTaps32s_16s32f, zelsFIRSetTaps32s_16s32f,
     zelsFIRGetDlyLine32s_16s, zelsFIRSetDlyLine32s_16s},
    {"32sc_16sc32fc", t32fc, t16sc, 10, 12, zelsFIRGetStateSize32sc_16sc32fc, zelsFIRInit32sc_16sc32fc,
     zelsFIRInitAlloc32sc_16sc32fc, zelsFIRMRGetStateSize32sc_16sc32fc, zelsFIRMRInit32sc_16sc32fc,
     zelsFIRMRInitAlloc32sc_16sc32fc, zelsFIRFree32sc_16sc, zelsFIR32sc_16sc_Sfs, zelsFIR32sc_16sc_ISfs,
     zelsFIROne32sc_16sc_Sfs, zelsFIRGetTaps32sc_16sc32fc, zelsFIRSetTaps32sc_16sc32fc, zelsFIRGetDlyLine32sc_16sc,
     zelsFIRSetDlyLine32sc_16sc},
    {"_16s", t16s, t16s, 29, 30, zelsFIRGetStateSize_16s, zelsFIRInit_16s, zelsFIRInitAlloc_16s,
     zelsFIRMRGetStateSize_16s, zelsFIRMRInit_16s, zelsFIRMRInitAlloc_16s, zelsFIRFree_16s, zelsFIR_16s_Sfs,
     zelsFIR_16s_ISfs, zelsFIROne_16s_Sfs, zelsFIRGetTaps_16s, zelsFIRSetTaps_16s, zelsFIRGetDlyLine_16s,
     zelsFIRSetDlyLine_16s},
    {"32s_16s", t32s, t16s, 9, 11, zelsFIRGetStateSize32s_16s, zelsFIRInit32s_16s, zelsFIRInitAlloc32s_16s,
     zelsFIRMRGetStateSize32s_16s, zelsFIRMRInit32s_16s, zelsFIRMRInitAlloc32s_16s, zelsFIRFree32s_16s,
     zelsFIR32s_16s_Sfs, zelsFIR32s_16s_ISfs, zelsFIROne32s_16s_Sfs, zelsFIRGetTaps32s_16s, zelsFIRSetTaps32s_16s,
     zelsFIRGetDlyLine32s_16s, zelsFIRSetDlyLine32s_16s},
    {"32sc_16sc", t32sc, t16sc, 10, 12, zelsFIRGetStateSize32sc_16sc, zelsFIRInit32sc_16sc, zelsFIRInitAlloc32sc_16sc,
     zelsFIRMRGetStateSize32sc_16sc, zelsFIRMRInit32sc_16sc, zelsFIRMRInitAlloc32sc_16sc, zelsFIRFree32sc_16sc,
     zelsFIR32sc_16sc_Sfs, zelsFIR32sc_16sc_ISfs, zelsFIROne32sc_16sc_Sfs, zelsFIRGetTaps32sc_16sc,
     zelsFIRSetTaps32sc_16sc, zelsFIRGetDlyLine32sc_16sc, zelsFIRSetDlyLine32sc_16sc},
};

// The names match those in `pairs`, but "_32s", "32s_16s32f" and "32sc_16sc32fc" have no row here,
// and "_16s" has no multi-rate functions.
inline const Stateless statelessForms[] = {
    {"_32f", t32f, t32f, zelsFIROne_Direct_32f, zelsFIROne_Direct_32f_I, zelsFIR_Direct_32f, zelsFIR_Direct_32f_I,
     zelsFIRMR_Direct_32f, zelsFIRMR_Direct_32f_I},
    {"_32fc", t32fc, t32fc, zelsFIROne_Direct_32fc, zelsFIROne_Direct_32fc_I, zelsFIR_Direct_32fc,
     zelsFIR_Direct_32fc_I, zelsFIRMR_Direct_32fc, zelsFIRMR_Direct_32fc_I},
    {"_64f", t64f, t64f, zelsFIROne_Direct_64f, zelsFIROne_Direct_64f_I, zelsFIR_Direct_64f, zelsFIR_Direct_64f_I,
     zelsFIRMR_Direct_64f, zelsFIRMR_Direct_64f_I},
    {"_64fc", t64fc, t64fc, zelsFIROne_Direct_64fc, zelsFIROne_Direct_64fc_I, zelsFIR_Direct_64fc,
     zelsFIR_Direct_64fc_I, zelsFIRMR_Direct_64fc, zelsFIRMR_Direct_64fc_I},
    {"32f_16s", t32f, t16s, zelsFIROne32f_Direct_16s_Sfs, zelsFIROne32f_Direct_16s_ISfs, zelsFIR32f_Direct_16s_Sfs,
     zelsFIR32f_Direct_16s_ISfs, zelsFIRMR32f_Direct_16s_Sfs, zelsFIRMR32f_Direct_16s_ISfs},
    {"32fc_16sc", t32fc, t16sc, zelsFIROne32fc_Direct_16sc_Sfs, zelsFIROne32fc_Direct_16sc_ISfs,
     zelsFIR32fc_Direct_16sc_Sfs, zelsFIR32fc_Direct_16sc_ISfs, zelsFIRMR32fc_Direct_16sc_Sfs,
     zelsFIRMR32fc_Direct_16sc_ISfs},
    {"64f_16s", t64f, t16s, zelsFIROne64f_Direct_16s_Sfs, zelsFIROne64f_Direct_16s_ISfs, zelsFIR64f_Direct_16s_Sfs,
     zelsFIR64f_Direct_16s_ISfs, zelsFIRMR64f_Direct_16s_Sfs, zelsFIRMR64f_Direct_16s_ISfs},
    {"64fc_16sc", t64fc, t16sc, zelsFIROne64fc_Direct_16sc_Sfs, zelsFIROne64fc_Direct_16sc_ISfs,
     zelsFIR64fc_Direct_16sc_Sfs, zelsFIR64fc_Direct_16sc_ISfs, zelsFIRMR64fc_Direct_16sc_Sfs,
     zelsFIRMR64fc_Direct_16sc_ISfs},
    {"64f_32s", t64f, t32s, zelsFIROne64f_Direct_32s_Sfs, zelsFIROne64f_Direct_32s_ISfs, zelsFIR64f_Direct_32s_Sfs,
     zelsFIR64f_Direct_32s_ISfs, zelsFIRMR64f_Direct_32s_Sfs, zelsFIRMR64f_Direct_32s_ISfs},
    {"64fc_32sc", t64fc, t32sc, zelsFIROne64fc_Direct_32sc_Sfs, zelsFIROne64fc_Direct_32sc_ISfs,
     zelsFIR64fc_Direct_32sc_Sfs, zelsFIR64fc_Direct_32sc_ISfs, zelsFIRMR64fc_Direct_32sc_Sfs,
     zelsFIRMR64fc_Direct_32sc_ISfs},
    {"64f_32f", t64f, t32f, zelsFIROne64f_Direct_32f, zelsFIROne64f_Direct_32f_I, zelsFIR64f_Direct_32f,
     zelsFIR64f_Direct_32f_I, zelsFIRMR64f_Direct_32f, zelsFIRMR64f_Direct_32f_I},
    {"64fc_32fc", t64fc, t32fc, zelsFIROne64fc_Direct_32fc, zelsFIROne64fc_Direct_32fc_I, zelsFIR64fc_Direct_32fc,
     zelsFIR64fc_Direct_32fc_I, zelsFIRMR64fc_Direct_32fc, zelsFIRMR64fc_Direct_32fc_I},
    {"_16s", t16s, t16s, zelsFIROne_Direct_16s_Sfs, zelsFIROne_Direct_16s_ISfs, zelsFIR_Direct_16s_Sfs,
     zelsFIR_Direct_16s_ISfs, nullptr, nullptr},
    {"32s_16s", t32s, t16s, zelsFIROne32s_Direct_16s_Sfs, zelsFIROne32s_Direct_16s_ISfs, zelsFIR32s_Direct_16s_Sfs,
     zelsFIR32s_Direct_16s_ISfs, zelsFIRMR32s_Direct_16s_Sfs, zelsFIRMR32s_Direct_16s_ISfs},
    {"32sc_16sc", t32sc, t16sc, zelsFIROne32sc_Direct_16sc_Sfs, zelsFIROne32sc_Direct_16sc_ISfs,
     zelsFIR32sc_Direct_16sc_Sfs, zelsFIR32sc_Direct_16sc_ISfs, zelsFIRMR32sc_Direct_16sc_Sfs,
     zelsFIRMR32sc_Direct_16sc_ISfs},
};
// clang-format on

template <class Row, size_t n>
const Row& named(const Row (&rows)[n], std::string name)
{
    // Compares the text, not the pointers, since `name` is a std::string. The name must be in the
    // table, with its leading underscore if it has one, because the result of the search is
    // dereferenced as it is.
    return *std::find_if(rows, rows + n, [&](const Row& row) { return row.name == name; });
}

// ---- the formula ----

// Calls term(tap, sample) for the terms of output m, the newest sample first. x starts with the history, oldest first.
template <class Term>
void forTerms(Shape s, const Signal& taps, const Signal& x, size_t m, Term term)
{
    // Signed, because upPhase may exceed downPhase and make the difference below negative.
    const int64_t up = std::max(s.up, 1);
    // Counts on the grid of the upsampled input, where x[j] lies at j * up and zeros fill the
    // gaps. Adding the history keeps the position positive and every index into x at 0 or above,
    // as long as upPhase is less than `up`.
    const int64_t position = int64_t(m) * std::max(s.down, 1) + s.downPhase - s.upPhase + int64_t(s.history()) * up;
    // Only every up-th tap meets a sample; the rest would meet zeros. With 8 taps, up 3, upPhase 2
    // and m = 0 the history is 3 and the position 7, so taps 1, 4 and 7 meet x[2], x[1] and x[0].
    // At single rate with 3 taps, output 0 is taps[0] * x[3] + taps[1] * x[2] + taps[2] * x[1],
    // where x[3] is the first new input.
    for (int64_t k = position % up; k < s.tapsLen; k += up) term(taps[k], x[(position - k) / up]);
}

// x must hold s.history() old samples and then s.inputs(iterations) new ones. The sums stay in
// double, neither scaled nor limited; finished() turns them into data.
inline Signal filtered(Shape s, const Signal& taps, const Signal& x, size_t iterations)
{
    Signal y(s.outputs(iterations));
    for (size_t m = 0; m < y.size(); ++m)
        forTerms(s, taps, x, m, [&](Value h, Value v) {
            // The complex product by parts: 1+2i times 3+4i adds -5+10i. Real taps and samples
            // have imaginary parts of 0, so the same line serves them.
            y[m] += Value(h.real() * v.real() - h.imag() * v.imag(), h.real() * v.imag() + h.imag() * v.real());
        });
    return y;
}

// Sums as data: wrapped around if they are integer ones, times 2^exponent, rounded and limited.
inline Signal finished(Signal y, Element data, bool wraps, int exponent = 0, double (*rounded)(double) = std::nearbyint)
{
    const auto finish = [=](double sum) {
        // Goes through 64 bits because a double beyond the range of 32 cannot be converted to them
        // directly. The low 32 bits remain: 2147483648 becomes -2147483648. The sum itself must
        // fit into 64 bits.
        if (wraps) sum = Zel32s(Zel64s(sum));
        // The order matters: scale, round, then limit. For 16-bit data a sum of 100000 gives 32767
        // with exponent -1, as 50000 is too large, but 25000 with exponent -2.
        return std::clamp(rounded(std::ldexp(sum, exponent)), -data.largest() - 1, data.largest());
    };
    // Floating data passes unchanged: neither `wraps` nor `exponent` has an effect, and sums for
    // t32f are not rounded to float.
    if (!data.floating)
        for (Value& v : y) v = {finish(v.real()), finish(v.imag())};
    return y;
}

// Runs call(src, dst) on n inputs for `outputs` results, in two arrays or in one.
template <class Call>
Signal through(Element data, const Signal& input, size_t outputs, bool inPlace, size_t gap, Call call)
{
    // In place, one array has to hold the inputs and the results, so zeros are appended if there
    // are more results: 20 inputs and 30 outputs need 10. The min keeps the unsigned difference
    // from wrapping when there are fewer.
    const Array src(data, inPlace ? input + Signal(outputs - std::min(outputs, input.size())) : input, gap);
    // Has no elements in place, so `call` must then work on src alone.
    const Array dst(data, inPlace ? 0 : outputs, gap);
    EXPECT_EQ(call(src, dst), zelOk);
    // Out of place, the call must also leave its source as it was. In place, src holds the results
    // by now and there is nothing to compare.
    EXPECT_TRUE(inPlace || agree(src.values(), input));
    // An array used in place can be longer than the results, as with 20 inputs and 10 outputs;
    // what lies behind them is cut off.
    return slice((inPlace ? src : dst).values(), 0, outputs);
}

} // namespace zt::fir
