// What every filter with a history does: put the new samples in a line behind the old ones, and filter that.
#pragma once

#include "fir/output.h"
#include "fir/record.h"

namespace zel::fir {

// `history` samples, oldest first, and room for the input of at least one iteration behind them.
template <class Work>
struct Line {
    Work* samples;
    size_t history, room;
};

// The samples of a line on the stack.
template <class Data>
constexpr size_t stackSamples = 8192 / sizeof(Data);

// The outputs that the sliding kernels like to get at once, or a multiple.
constexpr size_t slideGranule = 32;

// Runs `iterations` of `down` samples each through the line, which then holds the newest ones as its history.
// filter(x, first, count) is to compute `count` iterations from number `first` on; x has their input behind the history
// before it. Counts are multiples of `granule` as far as possible.
//
// With `overwritten`, filter() writes over the source, though never over input of later iterations.
template <class Work, class Data, class Filter>
inline void feed(Line<Work> line, const Data* src, bool overwritten, size_t iterations, size_t down, size_t granule,
                 Filter filter)
{
    constexpr bool same = std::is_same_v<Work, Data>;
    const size_t historyBytes = line.history * sizeof(Work);
    size_t staged = iterations, chunk = iterations;
    if (iterations > granule || iterations * down > line.room) {
        // Once the history lies in the source too, there is no need to copy more.
        if (same && !overwritten) staged = std::min(iterations, nextMultiple(ceilDiv(line.history, down), granule));
        // Short enough to stay in the first cache, long enough to pay for moving the history.
        chunk = std::min(line.room / down, std::max(4 * granule, (8192 / sizeof(Work) + line.history) / down));
        if (chunk > granule) chunk -= chunk % granule;
    }
    for (size_t first = 0; first < staged; first += chunk) {
        const size_t count = std::min(chunk, staged - first), samples = count * down;
        if constexpr (same)
            memcpy(line.samples + line.history, src + first * down, samples * sizeof(Work));
        else
            widen(realParts(src + first * down), realParts(line.samples + line.history), samples * parts<Work>);
        filter(line.samples, first, count);
        memmove(line.samples, line.samples + samples, historyBytes);
    }
    if constexpr (same) {
        if (staged == iterations) return;
        filter(src + staged * down - line.history, staged, iterations - staged);
        memcpy(line.samples, src + iterations * down - line.history, historyBytes);
    }
}

// Callers hand most histories over newest first. A null source stands for zeros.
template <class From, class To>
__attribute__((noinline)) void copyReversed(const From* src, To* dst, size_t n)
{
    if (!src) return zeroBytes(dst, n * sizeof(To));
    for (size_t i = 0; i < n; ++i) store(dst + i, castTo<To>(load(src + (n - 1 - i))));
}

// The last checks of the single-rate forms without a state.
inline ZelStatus checkRing(const void* pTaps, int tapsLen, const void* pDlyLine, const int* pIndex)
{
    if (!pTaps) return zelErrNullPtr;
    if (tapsLen < 1) return zelErrTapsLen;
    if (!pDlyLine || !pIndex) return zelErrNullPtr;
    return load(pIndex) < 0 || load(pIndex) >= tapsLen ? zelErrDlyIndex : zelOk;
}

// Enters a sample into a ring of `length` places that is held twice, and gives the newest `length` ones, oldest first.
template <class T>
inline const T* pushed(T sample, T* ring, int length, int* pIndex)
{
    const int index = load(pIndex), next = index + 1 < length ? index + 1 : 0;
    store(ring + index, sample);
    store(ring + index + length, sample);
    store(pIndex, next);
    return ring + next;
}

} // namespace zel::fir
