// Fills the tables of codelets.h. Codelet<Data, Variant>::run<N, Inverse>(...) is one codelet; it takes the
// arguments of the plain or of the scaled form.
#pragma once

#include <type_traits>
#include <utility>

#include "codelets/codelets.h"

namespace zel {

// Builds the tables in which a codelet is looked up by its length. The macro defines one array
// member of Codelets, codeletRow() expands a list of lengths into that array, and codeletEntry()
// turns a length into a function pointer. Codelet has no general body, so a file that instantiates
// Codelets has to define the specialization for its data first.
template <class Data, int Variant>
struct Codelet;

// With 1 or 2 points the factors are just 1 and -1, so both directions are the same transform and
// the inverse entry is the forward codelet.
template <class Fn, class Data, int Variant, int N, bool Inverse, class... Scale>
constexpr Fn codeletEntry()
{
    if constexpr (N == 32 && std::is_same_v<Data, Data_R_32f>)
        return nullptr; // the FFT takes a complex codelet of 16 points
    else
        return Codelet<Data, Variant>::template run < N, Inverse && (N > 2), Scale... > ;
}
// The position follows the list: 8 points are at index 7 with Lengths, but at index 3 with Orders.
template <class Fn, class Data, int Variant, bool Inverse, class... Scale, int... N>
constexpr std::array<Fn, sizeof...(N)> codeletRow(std::integer_sequence<int, N...>)
{
    return {{codeletEntry<Fn, Data, Variant, N, Inverse, Scale...>()...}};
}

using Lengths = std::integer_sequence<int, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16>;
using Orders = std::integer_sequence<int, 1, 2, 4, 8, 16, 32>;

// COUNT has to be the number of values in LENGTHS, or the two array types differ. The arguments
// after FORM are the direction and, for scaled rows, the type of the factor.
#define ZEL_CODELET_ROW(NAME, LENGTHS, COUNT, FORM, ...)                                                               \
    template <class Data, int Variant>                                                                                 \
    const std::array<typename Data::FORM, COUNT> Codelets<Data, Variant>::NAME =                                       \
        codeletRow<typename Data::FORM, Data, Variant, __VA_ARGS__>(LENGTHS());
ZEL_CODELET_ROW(dftFwd, Lengths, 16, Plain, false)
ZEL_CODELET_ROW(dftInv, Lengths, 16, Plain, true)
ZEL_CODELET_ROW(dftFwdScaled, Lengths, 16, Scaled, false, typename Data::Part)
ZEL_CODELET_ROW(dftInvScaled, Lengths, 16, Scaled, true, typename Data::Part)
ZEL_CODELET_ROW(fftFwd, Orders, 6, Plain, false)
ZEL_CODELET_ROW(fftInv, Orders, 6, Plain, true)
ZEL_CODELET_ROW(fftFwdScaled, Orders, 6, Scaled, false, typename Data::Part)
ZEL_CODELET_ROW(fftInvScaled, Orders, 6, Scaled, true, typename Data::Part)
#undef ZEL_CODELET_ROW

} // namespace zel
