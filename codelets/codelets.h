// Transforms of a fixed small length, reached through constant tables of function pointers.
//
// A codelet checks nothing and allocates nothing. It may work in place, its arrays may start at any byte
// address, and only the scaled form multiplies the result, by its last argument.
#pragma once

#include <array>

#include "zelsp/types.h"

namespace zel {

// What a codelet transforms.
template <class E, class T>
struct Interleaved { // complex elements E with parts T
    using Part = T;
    using Plain = void (*)(const E* src, E* dst);
    using Scaled = void (*)(const E* src, E* dst, T scale);
};
template <class T>
struct Split { // real and imaginary parts in arrays of their own
    using Part = T;
    using Plain = void (*)(const T* srcRe, const T* srcIm, T* dstRe, T* dstIm);
    using Scaled = void (*)(const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, T scale);
};
template <class T>
struct Real { // reals; their spectrum is X0, X[n/2] if n is even, then Re X1, Im X1, Re X2, Im X2, ...
    using Part = T;
    using Plain = void (*)(const T* src, T* dst);
    using Scaled = void (*)(const T* src, T* dst, T scale);
};

// The tables of one kind of data: dft...[n - 1] transforms n points, n = 1 to 16, and fft...[order]
// transforms 2^order points, order 0 to 5.
template <class Data, int Variant>
struct Codelets {
    template <class Form>
    using Dft = const std::array<Form, 16>;
    template <class Form>
    using Fft = const std::array<Form, 6>;

    static Dft<typename Data::Plain> dftFwd, dftInv;
    static Dft<typename Data::Scaled> dftFwdScaled, dftInvScaled;
    static Fft<typename Data::Plain> fftFwd, fftInv;
    static Fft<typename Data::Scaled> fftFwdScaled, fftInvScaled;
};

using Data_C_32fc = Interleaved<Zel32fc, Zel32f>;
using Data_C_64fc = Interleaved<Zel64fc, Zel64f>;
using Data_C_32f = Split<Zel32f>;
using Data_C_64f = Split<Zel64f>;
using Data_R_32f = Real<Zel32f>; // no codelet for order 5
using Data_R_64f = Real<Zel64f>;

// Only complex doubles give other last bits in variant 1.
template <>
struct Codelets<Data_C_32fc, 1> : Codelets<Data_C_32fc, 0> {
};
template <>
struct Codelets<Data_C_32f, 1> : Codelets<Data_C_32f, 0> {
};
template <>
struct Codelets<Data_R_32f, 1> : Codelets<Data_R_32f, 0> {
};
template <>
struct Codelets<Data_R_64f, 1> : Codelets<Data_R_64f, 0> {
};

extern template struct Codelets<Data_C_32fc, 0>;
extern template struct Codelets<Data_C_64fc, 0>;
extern template struct Codelets<Data_C_64fc, 1>;
extern template struct Codelets<Data_C_32f, 0>;
extern template struct Codelets<Data_C_64f, 0>;
extern template struct Codelets<Data_C_64f, 1>;
extern template struct Codelets<Data_R_32f, 0>;
extern template struct Codelets<Data_R_64f, 0>;

// Each table by its own name, such as fftCodeletTableInvScaled_C_64fc_v1.
#define ZEL_CODELET_TABLE(TABLE, MEMBER, DATA)                                                                         \
    inline constexpr auto& TABLE##_##DATA = Codelets<Data_##DATA, 0>::MEMBER;                                          \
    inline constexpr auto& TABLE##_##DATA##_v1 = Codelets<Data_##DATA, 1>::MEMBER;
#define ZEL_CODELET_TABLES(DATA)                                                                                       \
    ZEL_CODELET_TABLE(dftCodeletTableFwd, dftFwd, DATA)                                                                \
    ZEL_CODELET_TABLE(dftCodeletTableInv, dftInv, DATA)                                                                \
    ZEL_CODELET_TABLE(dftCodeletTableFwdScaled, dftFwdScaled, DATA)                                                    \
    ZEL_CODELET_TABLE(dftCodeletTableInvScaled, dftInvScaled, DATA)                                                    \
    ZEL_CODELET_TABLE(fftCodeletTableFwd, fftFwd, DATA)                                                                \
    ZEL_CODELET_TABLE(fftCodeletTableInv, fftInv, DATA)                                                                \
    ZEL_CODELET_TABLE(fftCodeletTableFwdScaled, fftFwdScaled, DATA)                                                    \
    ZEL_CODELET_TABLE(fftCodeletTableInvScaled, fftInvScaled, DATA)
ZEL_CODELET_TABLES(C_32fc)
ZEL_CODELET_TABLES(C_64fc)
ZEL_CODELET_TABLES(C_32f)
ZEL_CODELET_TABLES(C_64f)
ZEL_CODELET_TABLES(R_32f)
ZEL_CODELET_TABLES(R_64f)
#undef ZEL_CODELET_TABLES
#undef ZEL_CODELET_TABLE

} // namespace zel
