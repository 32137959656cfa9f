// Convolution by FFT, for FIR filters, convolutions and correlations: the spectrum of the taps times that of a block of
// the signal. All memory is the caller's. T is Zel32f, Zel64f, Zel32fc or Zel64fc; N is 2^order.
#pragma once

#include <algorithm>

#include "fft/record.h"
#include "fft/spec.h"
#include "frame/memory.h"

namespace zel {

template <class T>
struct FftConvolver {
    using Record = FftRecord<Part<T>>;
    using Sizes = FftMaker::Sizes;

    static const FftMaker& maker(int variant) { return fftMaker(sizeof(Part<T>), parts<T> == 1, variant); }
    static Sizes sizes(int variant, int order) { return maker(variant).sizes(order); }

    // Makes the record, for an order that sizes() accepts, at the first boundary of 64 bytes in `memory`. initBuffer is
    // free again afterwards.
    static const Record* init(int variant, int order, Zel8u* memory, Zel8u* initBuffer)
    {
        maker(variant).init(order, zelFftFlagDivInv, zelHintNone, memory, initBuffer);
        return reinterpret_cast<const Record*>(alignUp(memory));
    }

    const Record* record;
    Zel8u* work; // Sizes::work bytes; null will do where that is 0
    T* spectrum; // N elements: the transformed taps
    T* block;    // N elements, which hold nothing from call to call

    size_t length() const { return size_t(1) << record->order; }

    // N elements to their spectrum (of real ones in Perm order) and back, divided by N. dst may be src.
    void forward(const T* src, T* dst) const;
    void inverse(const T* src, T* dst) const;

    // Sets the spectrum to that of up to N taps, the one for the newest sample first. `taps` may be `spectrum`.
    void setTaps(const T* taps, size_t tapsLen) const { forward(padded(taps, tapsLen, spectrum), spectrum); }

    // Leaves in `block` the cyclic convolution of the taps with `count` elements, filled up to N with zeros. x may be
    // `block`.
    void cyclic(const T* x, size_t count) const;

    // Overlap-save: y[i] = taps[0] * x[i + tapsLen - 1] + ... + taps[tapsLen - 1] * x[i] for i below n, block by block.
    // fetch(at, count, room) gives the address of x[at] to x[at + count - 1]: their own, or `room` after it has put
    // them there. emit(at, y, count) takes y[at] and those behind it. Exactly n + tapsLen - 1 elements are fetched.
    template <class Fetch, class Emit>
    void overlapSave(size_t tapsLen, size_t n, Fetch fetch, Emit emit) const
    {
        const size_t wrapped = tapsLen - 1, step = length() - wrapped;
        for (size_t at = 0; at < n; at += step) {
            const size_t count = std::min(step, n - at);
            cyclic(fetch(at, wrapped + count, block), wrapped + count);
            emit(at, block + wrapped, count);
        }
    }

    // N elements that start with the given ones and end in zeros: x itself where none is missing, else `room`.
    const T* padded(const T* x, size_t count, T* room) const
    {
        if (count == length()) return x;
        if (x != room) copyBytes(x, room, count * sizeof(T));
        zeroBytes(room + count, (length() - count) * sizeof(T));
        return room;
    }
};

} // namespace zel
