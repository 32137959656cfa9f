// What tones and triangles share: the ranges of their parameters, and the phase that a call hands to the next one.
#pragma once

#include "gen/samples.h"

namespace zel::gen {

// Both refuse a NaN.
inline bool isFrequency(double frequency, double limit = 0.5) { return frequency >= 0 && frequency < limit; }
inline bool isPhase(double phase) { return phase >= 0 && phase < twoPi; }

// The last Q15 number below 2 pi, 205887, isn't taken.
inline bool isPhaseQ15(Zel32s phase) { return phase >= 0 && phase <= 205886; }

// The angle without its whole turns. It is tested after it is rounded, so that the next call always takes it.
template <class R>
inline R asPhase(double angle)
{
    const R phase = R(angle - twoPi * floor(angle * 0.15915494309189535));
    return isPhase(phase) ? phase : 0;
}

} // namespace zel::gen
