// What a cosine transform reads: a header, and behind it in the same memory the tables of the method for its length.
#pragma once

#include "fft/engine.h"

namespace zel::dct {

// The first word of a record; 0 marks one that was never finished or is released.
template <class T>
constexpr Zel32s dctKind(FftDirection dir)
{
    return (sizeof(T) == 2 ? 19 : sizeof(T) == 4 ? 21 : 23) + (dir == fftInverse);
}

// T is the precision of the data and of all tables. Where no flag is set, the method is the direct sum.
template <class T>
struct Record {
    Zel32s kindId;
    Zel32s len; // N
    Zel32s hint;
    Zel32s workSize; // bytes that one transform needs, without slack for alignment
    Offset owned;
    alignas(sizeof(T)) T normDc; // the scale of coefficient 0
    T normAc;                    // and of the others
    Zel32s shortPow2;            // N is 1, 2, 4 or 8
    Zel32s viaFft;               // a larger power of two
    Zel32s viaDft;               // a DFT of m = dftPoints(N) points
    Zel32s chirpLen;             // the power of two from 2m on: the length of the FFT, if that DFT is a convolution
    Offset cosTable;             // direct sum: cos(pi i / 2N) for i below 4N
    Offset twiddles;             // Turns by pi k / 2N, scaled, for k below dftPoints(N)
    Offset splitTwiddles;        // Turns by pi k / m, forward halved, for k up to m / 2
    Offset chirp;                // exp(-pi i k^2 / m) for k below m; 0 where the DFT needs no convolution
    Offset chirpSpectrum;        // of its conjugate, divided by chirpLen
    Offset inner;                // an FftRecord; for a DFT without a chirp a DftRecord

    int bufSize() const { return int(withSlack(workSize)); }
};

// 16-bit data is transformed by a record in single precision, which lies behind this one; but for a length of 1.
template <>
struct Record<Zel16s> {
    Zel32s kindId;
    Zel32s len;
    Zel32s hint;
    Zel32s workSize;
    Offset owned;
    Offset spec32f;

    int bufSize() const { return int(withSlack(workSize)); }
};
static_assert(sizeof(Record<Zel16s>) == 24 && sizeof(Record<Zel32f>) == 68 && sizeof(Record<Zel64f>) == 80,
              "callers provide memory for exactly these headers");

// The longest direct sum in each code variant.
template <class T>
constexpr int longestDirect(int variant)
{
    return sizeof(T) == 4 ? 35 : variant == 0 ? 45 : 85;
}

// An even number of reals makes half as many complex points. An odd one is filled up to twice as many with zeros.
constexpr size_t dftPoints(size_t len) { return len % 2 ? len : len / 2; }

// A table of `count` angles: their cosines, then their sines.
template <class T>
struct Turns {
    T* table;
    size_t count;

    T* cos() const { return table; }
    T* sin() const { return table + count; }
};

} // namespace zel::dct
