// What the single-rate and the multi-rate LMS filters share. Their states lie in the library's memory, and name their
// identifier as `kind`.
#pragma once

#include "frame/record.h"

namespace zel::lms {

// All pointers first, then the state's kind.
template <class State, class... P>
inline ZelStatus checkState(const State* state, const P*... arrays)
{
    return (!arrays || ...) ? zelErrNullPtr : checkRecord(state, State::kind);
}

constexpr bool inRing(int index, int64_t ringLen) { return index >= 0 && index < ringLen; }

// Puts a sample in place of the oldest one of a ring that is stored twice in a row, so that the last n samples can be
// read from the index on without wrapping. Gives the new index.
template <class T>
inline int putInRing(T value, T* ring, int n, int index)
{
    store(ring + index, value);
    store(ring + index + n, value);
    return index + 1 < n ? index + 1 : 0;
}

// States keep their taps reversed: then tap k meets sample k of a window that has the oldest sample first.
template <class T>
inline void copyReversed(const T* src, T* dst, int n)
{
    for (int k = 0; k < n; ++k) store(dst + k, load(src + (n - 1 - k)));
}

template <class State, class T>
ZelStatus getTaps(const State* state, T* taps)
{
    if (ZelStatus status = checkState(state, taps)) return status;
    copyReversed(state->taps, taps, state->tapsLen);
    return zelOk;
}

template <class State>
ZelStatus release(State* state)
{
    if (ZelStatus status = checkState(state)) return status;
    zelsFree(state);
    return zelOk;
}

} // namespace zel::lms
