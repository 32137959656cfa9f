// The pairs of a tap type and a data type that FIR filters come in.
#pragma once

#include <type_traits>

#include "frame/record.h"

namespace zel::fir {

enum class Form { single, multi, stream, multiStream };

template <class T>
constexpr bool isFloat = std::is_floating_point_v<Part<T>>;

// The real type R, or the complex one of such parts if T is complex.
template <class T, class R, class Complex>
using Like = std::conditional_t<parts<T> == 2, Complex, R>;

// The type in which the products with such taps are summed.
template <class Tap>
using SumOf = std::conditional_t<isFloat<Tap>, Tap, Like<Tap, Zel32s, Zel32sc>>;

// The numbers are those of the kinds of state; 0 for a form that a pair doesn't have.
template <class TapT, class DataT, int single, int multi, int stream = 0, int multiStream = 0>
struct Pair {
    using Tap = TapT;
    using Data = DataT;
    // What a state keeps its taps and its history in.
    using Work = std::conditional_t<isFloat<Tap>, Tap, Data>;

    static constexpr Zel32s id(Form form)
    {
        constexpr int numbers[] = {single, multi, stream, multiStream};
        return numbers[int(form)] ? spelledKind("FI", numbers[int(form)]) : 0;
    }
    static constexpr bool isSingle(Zel32s kindId) { return kindId == id(Form::single); }
    static constexpr bool isMulti(Zel32s kindId) { return multi != 0 && kindId == id(Form::multi); }
    static constexpr bool hasHistory(Zel32s kindId) { return isSingle(kindId) || isMulti(kindId); }
    static constexpr bool isStream(Zel32s kindId)
    {
        return stream != 0 && (kindId == id(Form::stream) || kindId == id(Form::multiStream));
    }
};

using Fir_32f = Pair<Zel32f, Zel32f, 1, 3, 33, 34>;
using Fir_32fc = Pair<Zel32fc, Zel32fc, 2, 4>;
using Fir32f_16s = Pair<Zel32f, Zel16s, 5, 7>;
using Fir32fc_16sc = Pair<Zel32fc, Zel16sc, 6, 8>;
using Fir32s_16s = Pair<Zel32s, Zel16s, 9, 11>;
using Fir32sc_16sc = Pair<Zel32sc, Zel16sc, 10, 12>;
using Fir_64f = Pair<Zel64f, Zel64f, 13, 15>;
using Fir_64fc = Pair<Zel64fc, Zel64fc, 14, 16>;
using Fir64f_32f = Pair<Zel64f, Zel32f, 17, 19>;
using Fir64fc_32fc = Pair<Zel64fc, Zel32fc, 18, 20>;
using Fir64f_32s = Pair<Zel64f, Zel32s, 21, 23>;
using Fir64fc_32sc = Pair<Zel64fc, Zel32sc, 22, 24>;
using Fir64f_16s = Pair<Zel64f, Zel16s, 25, 27>;
using Fir64fc_16sc = Pair<Zel64fc, Zel16sc, 26, 28>;
using Fir_16s = Pair<Zel16s, Zel16s, 29, 30, 31, 32>;
using Fir_32s = Pair<Zel64f, Zel32s, 21, 0>; // its taps come as Zel32s, and are kept as doubles

} // namespace zel::fir
