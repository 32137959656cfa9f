// The methods that transform more than 16 points where the length is no power of two. None of them checks its
// arguments, allocates, or scales its results.
//
// `arrays` are a source and a destination of interleaved complex values, or their four arrays of parts. Real signals
// have an odd length here, and their spectrum is in Perm order. A destination may be its source. `work` is aligned and
// has what remains of the record's workBytes.
#pragma once

#include "dft/record.h"
#include "fft/engine.h"

namespace zel::dft {

// A length that is a product of small primes: dft/passes.h and dft/real_passes.cpp. Of `work` they use as many complex
// values as the length.
template <class T, class... P>
void mixedRadix(const DftRecord<T>& record, FftDirection dir, T* work, P*... arrays);
template <class T>
void mixedRadixReal(const DftRecord<T>& record, FftDirection dir, T* work, const T* src, T* dst);

// The same without putting the spectrum in order: dft/outord.cpp.
template <class T>
void outOfOrder(const DftRecord<T>& record, FftDirection dir, const T* src, T* dst);

// A small prime n: dft/direct.cpp. OddAndEven: the even terms have sums of their own.
template <class T, class... P>
void direct(const DftRecord<T>& record, size_t n, FftDirection dir, P*... arrays);
template <bool OddAndEven, class T>
void directReal(const DftRecord<T>& record, FftDirection dir, const T* src, T* dst);

// Any other n: dft/chirp.cpp.
template <class T, class... P>
void chirp(const DftRecord<T>& record, size_t n, FftDirection dir, T* work, P*... arrays);
template <class T>
void chirpReal(const DftRecord<T>& record, FftDirection dir, T* work, const T* src, T* dst);

} // namespace zel::dft
