// Complex transforms of 2^6 points and more, in both precisions, and the tables that they read; and the step
// between the spectrum of a real signal and that of half as many complex values.
//
// T is Zel32f or Zel64f, V the code variant. Nothing here checks its arguments, allocates or reports a status.
#pragma once

#include "fft/record.h"

namespace zel {

constexpr bool isFftFlag(int flag)
{
    return flag == zelFftFlagNoDiv || flag == zelFftFlagDivSqrt || flag == zelFftFlagDivFwd || flag == zelFftFlagDivInv;
}

// What a transform of 2^order complex points (order 6 and up) needs besides its data. These are the sizes that
// callers are promised: `tables` behind a record's header, `work` for the buffer of one transform.
struct FftBytes {
    int64_t tables, work;
};
template <class T, int V>
FftBytes fftComplexBytes(int order);

// What a record of a real signal of 2^order values holds besides, from order 5 (single) or 6 (double) on.
template <class T, int V>
int64_t fftRealBytes(int order);

// Fills what stands behind the header of a record whose order is set, and sets its workSize and offsets.
// sineRoom: the caller's init buffer; not touched up to order 10.
template <class T, int V>
void fftFillTables(FftRecord<T>* record, bool real, void* sineRoom);

// Transforms 2^order points, natural order in and out, and multiplies the results by `scale`. A destination may be
// its source. work: the record's workSize bytes, or null when there are none.
enum FftDirection { fftForward, fftInverse };
template <class T>
void fftComplex(const FftRecord<T>& record, int order, FftDirection direction, const T* src, T* dst, T scale,
                void* work);
template <class T>
void fftComplex(const FftRecord<T>& record, int order, FftDirection direction, const T* srcRe, const T* srcIm, T* dstRe,
                T* dstIm, T scale, void* work);

// A real signal of N values, taken as N/2 complex ones and transformed, becomes its own spectrum in Perm order:
// X[0] and X[N/2], which are real, then X[1] to X[N/2-1].
template <class T>
void fftSplitReal(const FftRecord<T>& record, T* data);

// The way back to the N/2 complex values, times 2. X[1] to X[N/2-1] stand at the same places in Perm and CCS order;
// x0 and xHalf are the real ones. dst may be src.
template <class T>
void fftJoinReal(const FftRecord<T>& record, T x0, T xHalf, const T* src, T* dst);

} // namespace zel
