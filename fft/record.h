// What a transform reads: a header, and behind it in the same memory the tables that Init computed once.
#pragma once

#include "frame/record.h"

namespace zel {

// The first word of a record; 0 marks one that was never finished or is released.
enum FftKind : Zel32s {
    fftKind_C_16sc = 1,
    fftKind_C_16s = 2,
    fftKind_R_16s = 3,
    fftKind_C_32fc = 4,
    fftKind_C_32f = 5,
    fftKind_R_32f = 6,
    fftKind_C_64fc = 7,
    fftKind_C_64f = 8,
    fftKind_R_64f = 9,
    fftKind_C_32sc = 0x434D414C,
    fftKind_C_32s = 0x434D414D,
    fftKind_R_32s = 0x434D414E,
    fftKind_R_16s32s = 0x434D414F,
};

// T is the precision of the data and of all tables: Zel32f or Zel64f. Complex and real records differ in
// which tables they hold.
template <class T>
struct alignas(8) FftRecord {
    Zel32s kindId;
    Zel32s order;  // of the transform that callers see; a real signal has 2^order values
    Zel32s divFwd; // 1: the forward transform multiplies its result by scale
    Zel32s divInv; // 1: the inverse one does
    T scale;
    Zel32s hint;
    Zel32s workSize; // bytes that one transform needs, without slack for alignment
    Offset owned;
    Zel32s reserved[2];
    Offset stageTable; // the tables, 0 where there is none: see fft/factors.h
    Offset lastTable;
    Offset nextTable;
    Offset splitTable;
    Offset joinTable;
    Offset partTable;
    Zel32s unused[6];

    int bufSize() const { return int(withSlack(workSize)); }
};
static_assert(sizeof(FftRecord<Zel32f>) == 88 && sizeof(FftRecord<Zel64f>) == 96,
              "callers provide memory for exactly these headers");

// The record of an integer transform. Behind it lies the floating-point record that does the work; 16-bit
// records of a few points have none, they transform in fixed point.
struct FftIntRecord {
    Zel32s kindId;
    Zel32s order;
    Zel32s fwdShift;  // fixed point: how often the forward result is halved
    Zel32s invShift;  // and the inverse one
    Zel32s sqrt2Step; // 1: and both are multiplied by 1/sqrt(2)
    Zel32s hint;
    Zel32s workSize; // callers are promised it for fixed point too, which leaves the buffer alone
    Zel32s usesFloat;
    Offset owned;
    Zel32s reserved[3];
    Offset nestedSpec;

    int bufSize() const { return int(withSlack(workSize)); }
};
static_assert(sizeof(FftIntRecord) == 52, "callers provide memory for exactly this header");

// The largest order of a complex transform; a real one may be one order larger. V: code variant.
template <class T, int V>
constexpr int fftMaxComplexOrder = sizeof(T) == 4 ? 28 : 27 - V;

// Complex orders up to this one are codelets: no tables, no work buffer.
constexpr int fftMaxCodeletOrder = 5;

// The same for real signals; those in double precision have a codelet more.
template <class T>
constexpr int fftMaxRealCodeletOrder = sizeof(T) == 4 ? 4 : 5;

} // namespace zel
