// The bytes that states take. Callers may have these numbers built in, so they stay, though a state needs less: what
// is left over makes its line longer.
#pragma once

#include "fir/record.h"

namespace zel::fir {

constexpr int64_t bytes16(int64_t bytes) { return alignedSize(bytes, 16); }
constexpr int64_t bytes32(int64_t bytes) { return alignedSize(bytes, 32); }

// The FFT of a single-rate state. It is that of code variant 1 in both variants, so that sizes don't depend on the
// processor.
template <class Tap>
struct FftPlan {
    static constexpr int variant = 1;
    int order = 0; // 0: there is none
    typename FftConvolver<Tap>::Sizes sizes{};

    FftPlan(int tapsLen, int minTaps = fftMinTaps<Tap>)
    {
        if (tapsLen < minTaps) return;
        const int wanted = 33 - __builtin_clz(tapsLen); // of twice the first power of two above tapsLen
        sizes = FftConvolver<Tap>::sizes(variant, wanted);
        if (sizes.status == zelOk) order = wanted;
    }
    int64_t bytes() const
    {
        return order ? 2 * (int64_t(sizeof(Tap)) << order) + sizes.record + sizes.init + sizes.work : 0;
    }
};

// Without the FFT.
template <class P>
int64_t singleRateSize(int64_t t)
{
    using Tap = typename P::Tap;
    if constexpr (std::is_same_v<P, Fir_32s>) {
        return bytes16(24 * t + 32) + 3 * bytes16(8 * t) + 32911;
    } else if constexpr (std::is_same_v<Tap, Zel32f>) {
        return bytes16(12 * t + 16) + 16 * alignedSize(t + 3, 4) + 5 * bytes16(4 * t) + 16528;
    } else if constexpr (std::is_same_v<Tap, Zel32fc>) {
        return bytes16(24 * t + 32) + 13 * bytes16(8 * t) + 33008;
    } else if constexpr (std::is_same_v<Tap, Zel64f>) {
        return bytes32(24 * t + 32) + 32 * alignedSize(t + 1, 2) + 32960;
    } else if constexpr (std::is_same_v<Tap, Zel64fc>) {
        return bytes32(48 * t + 64) + 3 * bytes32(16 * t) + 65712;
    } else if constexpr (std::is_same_v<Tap, Zel32sc>) {
        return bytes16(8 * t) + bytes16(12 * t + 16) + 16 * t + 16480;
    } else {
        const int64_t row = alignedSize(t + 4, 8);
        return bytes16(int64_t(sizeof(Tap)) * t) + bytes16(2 * (2 * t + row + 4)) + 8 * row + 16480;
    }
}

inline int64_t streamSize_16s(int64_t t) { return bytes16(2 * t) + (t == 64 ? 1136 : t == 16 ? 384 : 0) + 96; }

// The measures of a multi-rate filter, from which follow its size and where its rounding changes. They belong to a plan
// that works in periods of four iterations. The filter doesn't run by that plan, but keeps what callers can see of it.
//   The bridge is the new input that the plan puts behind the history. A call with more input than that is long.
//   The head is the periods at the start of a long call whose windows may reach the history.
//   The mode is how the plan arranges the taps, see MultiRateMode.
template <class Tap>
struct MultiRate {
    int64_t t, up, down;
    int64_t history; // also the taps of the longest row
    int64_t span;    // positions of the grid that four outputs in a row reach, up to a whole input sample
    bool dense;      // real taps that fill much of the span

    MultiRate(int tapsLen, Rates r)
        : t(tapsLen), up(r.up), down(r.down), history(ceilDiv(t, up)), span(nextMultiple(3 * down + t, up)),
          dense(false)
    {
        if constexpr (std::is_floating_point_v<Tap>) dense = Tap(t) / Tap(3 * down + t) > (up == 1 ? 0.5 : 0.3);
    }

    MultiRateMode mode() const { return dense ? sharedWindow : up == 1 && parts<Tap> == 1 ? oneRow : rowPerOutput; }
    int64_t headIterations() const { return alignedSize(ceilDiv(history, down), 4); }
    int64_t bridgeLen() const
    {
        return periodsAbove(dense ? span / up : history) + 1 + down * (headIterations() - ceilDiv(history, down));
    }

    int64_t size(Form form) const
    {
        constexpr int64_t tap = sizeof(Tap);
        const int64_t phases = bytes16((dense ? 4 : 16) * up + 4);
        const auto spanOfRows = [&](size_t multiple) { return std::max(span, up * alignedSize(history, multiple)); };
        if constexpr (isFloat<Tap>) {
            const int64_t m = parts<Tap> == 2 ? spanOfRows(2) : span;
            const bool denseFloats = dense && tap == 4;
            return bytes16(tap * t) + phases + 4 * parts<Tap> * tap * m +
                   std::max((denseFloats ? 16 : 32) * m, 4096 * tap) + bytes16(tap * (history + bridgeLen() + 1)) +
                   (denseFloats ? 128 : 127);
        } else {
            const int64_t common = phases + bytes16(2 * parts<Tap> * (history + periodsAbove(history) + 2)) + 96;
            if (tap == 8) return common + bytes16(8 * t) + 64 * spanOfRows(2);
            const int64_t m = tap == 4 ? spanOfRows(4) : span;
            if (form == Form::multi) return common + bytes16(4 * t) + 32 * m + bytes16(8 * m);
            return common + bytes16(2 * t) + 32 * m + (t == 64 && up == 2 && down == 5 ? 1312 : bytes16(8 * m));
        }
    }

private:
    // The input of as many periods of four iterations as it takes to exceed `samples`.
    int64_t periodsAbove(int64_t samples) const { return nextMultiple(samples + 1, 4 * down); }
};

} // namespace zel::fir
