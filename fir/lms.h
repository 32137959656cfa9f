// What the single-rate and the multi-rate LMS filters share. Their states lie in the library's memory, and name their
// identifier as `kind`.
#pragma once

#include "fir/line.h"
#include "frame/record.h"

namespace zel::lms {

// All pointers first, then the state's kind.
template <class State, class... P>
inline ZelStatus checkState(const State* state, const P*... arrays)
{
    return (!arrays || ...) ? zelErrNullPtr : checkRecord(state, State::kind);
}

constexpr bool inRing(int index, int64_t ringLen) { return index >= 0 && index < ringLen; }

// States keep their taps reversed: then tap k meets sample k of a window that has the oldest sample first.
template <class State, class T>
ZelStatus getTaps(const State* state, T* taps)
{
    if (ZelStatus status = checkState(state, taps)) return status;
    fir::copyReversed(state->taps, taps, size_t(state->tapsLen));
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
