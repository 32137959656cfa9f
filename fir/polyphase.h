// Which samples and taps the outputs of a multi-rate filter meet.
//
// On the fine grid only every up-th position holds a sample, so an output meets every up-th of the reversed taps: those
// from its `phase` on, its row. An iteration later it meets the same row and a window `down` samples further. So each
// of the `up` outputs of an iteration is a plain filter that steps by `down`.
#pragma once

#include "fir/record.h"

namespace zel::fir {

struct Window {
    size_t output;
    size_t start; // its oldest sample
    size_t phase;
    size_t length; // 0 where no tap meets a sample
    size_t row;    // where its taps start when the rows lie one behind the other
};

class Polyphase {
public:
    // For a source whose first sample is the oldest that the first output can meet.
    static Polyphase ofStream(int tapsLen, Rates r) { return {tapsLen, r, int64_t(r.downPhase) - r.upPhase}; }
    // For one that has ceil(tapsLen / up) samples of history before the input.
    static Polyphase withHistory(int tapsLen, Rates r)
    {
        return {tapsLen, r, int64_t(r.downPhase) - r.upPhase + (r.up - (tapsLen - 1) % r.up)};
    }

    // The windows in the order of the outputs, which goes on through later iterations.
    Window front() const { return window(0, firstStart, firstPhase); }
    Window after(Window w) const
    {
        const bool wraps = w.phase < phasesBack;
        return window(w.output + 1, w.start + samplesOn + wraps, w.phase + (wraps ? up : 0) - phasesBack);
    }

    // Calls visit(window, first, count) for all outputs of `iterations`, a run of iterations at a time. The window is
    // that of iteration 0. The runs are short enough for their samples to stay in the cache from one output to the
    // next.
    template <class Visit>
    void forEach(size_t iterations, Visit visit) const
    {
        const size_t run = up == 1 ? iterations : std::max<size_t>(4096 / std::max(up, down) / 32, 1) * 32;
        for (size_t first = 0; first < iterations; first += run)
            for (Window w = front(); w.output < up; w = after(w)) visit(w, first, std::min(run, iterations - first));
    }

private:
    // `position` is that of the first output's oldest tap, counted from the first sample; it is above -up.
    Polyphase(int tapsLen, Rates r, int64_t position)
        : up(r.up), down(r.down), shortRow(tapsLen / r.up), longRows(tapsLen % r.up), samplesOn(r.down / r.up),
          phasesBack(r.down % r.up), firstStart(size_t(ceilDiv<int64_t>(position, r.up))),
          firstPhase(size_t(int64_t(firstStart) * r.up - position))
    {
    }

    Window window(size_t output, size_t start, size_t phase) const
    {
        return {output, start, phase, shortRow + (phase < longRows), phase * shortRow + std::min(phase, longRows)};
    }

    size_t up, down, shortRow, longRows, samplesOn, phasesBack, firstStart, firstPhase;
};

template <class T>
void sortIntoRows(const T* reversedTaps, size_t tapsLen, size_t up, T* rows)
{
    for (size_t phase = 0; phase < std::min(up, tapsLen); ++phase)
        for (size_t k = phase; k < tapsLen; k += up) *rows++ = reversedTaps[k];
}

} // namespace zel::fir
