// The state of a FIR filter: a header, and behind it
//   the taps, reversed, so that they run with the samples from the oldest to the newest;
//   where the rate goes up, the same taps once more, sorted into a row for each phase (see fir/polyphase.h);
//   for long floating-point filters, what convolution by FFT needs;
//   the line, in all the memory that is left: the history, oldest first, and room for new samples behind it.
// One-sample calls use the line as a ring that holds every sample twice, tapsLen apart, so that the history is always
// in one piece, from dlyIndex on.
#pragma once

#include "fft/convolve.h"
#include "fir/pairs.h"
#include "frame/record.h"

namespace zel::fir {

enum MultiRateMode : Zel32s {
    sharedWindow = 1, // four outputs take the same samples, each with its taps and zeros around them
    oneRow,           // all outputs take the same taps
    rowPerOutput,     // each output of a period has its own
};

struct FloatRecord {
    Zel32s kindId;
    Offset taps;
    Offset dlyLine;
    Zel32s tapsLen;
    Zel32s upFactor;
    Zel32s bridgeLen; // in samples; for the bridge, the head and the mode see MultiRate in fir/sizes.h
    Zel32s downFactor;
    Zel32s headCount; // in outputs
    Offset fftSpec;
    Offset tapsSpectrum;
    Zel32s fftLen; // -1: no FFT
    Zel32s dlyIndex;
    Zel32s unused0;
    Offset rows;
    Zel32s unused1;
    MultiRateMode mrMode;
    Zel32s dlyLen; // samples of history
    Offset fftBlock;
    Offset fftWork;
    Zel32s unused2[3];
    Zel32s owned;
    Zel32s upPhase;
    Zel32s downPhase;
    Zel32s lineLen;
    Zel32s unused3[2];
};

// The filter's taps are the stored ones times 2^tapsFactor. No stored tap is -32768, so each can be negated.
struct IntRecord {
    Zel32s kindId;
    Offset taps;
    Offset dlyLine;
    Zel32s tapsLen;
    Zel32s upFactor;
    Zel32s unused0;
    Zel32s downFactor;
    Zel32s unused1;
    Zel32s tapsFactor;
    Offset rows;
    Zel32s dlyIndex;
    Zel32s unused2[2];
    Zel32s dlyLen;
    Zel32s lineLen;
    Zel32s owned;
    Zel32s upPhase;
    Zel32s downPhase;
    Zel32s roundMode;
    Zel32s unused3;
};
static_assert(sizeof(FloatRecord) == 112 && sizeof(IntRecord) == 80, "the reported sizes count these headers");

template <class P>
using Record = std::conditional_t<isFloat<typename P::Tap>, FloatRecord, IntRecord>;

template <class P>
inline Record<P>* recordOf(void* pState)
{
    return static_cast<Record<P>*>(pState);
}
template <class P>
inline const Record<P>* recordOf(const void* pState)
{
    return static_cast<const Record<P>*>(pState);
}

template <class Work>
inline FftConvolver<Work> convolverOf(FloatRecord* rec)
{
    return {areaAt<FftRecord<Part<Work>>>(rec, rec->fftSpec), areaAt<Zel8u>(rec, rec->fftWork),
            areaAt<Work>(rec, rec->tapsSpectrum), areaAt<Work>(rec, rec->fftBlock)};
}

// The FFT pays for filters of so many taps, on blocks of so many samples.
template <class Tap>
constexpr int fftMinTaps = parts<Tap> == 1 ? 64 : 2 * int(sizeof(Tap));
template <class Tap>
constexpr int fftMinBlock = 512 / parts<Tap>;

// Input sample i lies at i * up + upPhase of a fine grid, output m at m * down + downPhase.
struct Rates {
    int up = 1, upPhase = 0, down = 1, downPhase = 0;
};

inline ZelStatus checkShape(int tapsLen, Rates r)
{
    if (tapsLen < 1) return zelErrTapsLen;
    if (r.up < 1 || r.down < 1) return zelErrMrFactor;
    return r.upPhase < 0 || r.upPhase >= r.up || r.downPhase < 0 || r.downPhase >= r.down ? zelErrMrPhase : zelOk;
}

template <class I>
constexpr I ceilDiv(I a, I b)
{
    return a / b + (a % b > 0);
}
template <class I>
constexpr I nextMultiple(I a, I b)
{
    return ceilDiv(a, b) * b;
}

} // namespace zel::fir
