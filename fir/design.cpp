// Linear-phase filters by the window method: the ideal response of a band, cut to the number of taps and weighted.
//
// Only the first half and the centre are worked out. Tap half - 1 - m lies at the distance d = m + 1 from the centre,
// or d = m + 1/2 where the length is even and the centre lies between two taps.
#include "frame/record.h"
#include "gen/samples.h"
#include "zelsp/fir_design.h"
#include "zelsp/gen.h"
#include "zelsp/window.h"

namespace zel {
namespace {

using gen::pi;
using gen::twoPi;

enum class Band { low, high, pass, stop };

// Functions of 2 pi * cutoff * d, and the phase at which a tone starts to give them for m = 0, 1, ...
enum class Wave { sine, minusSine, cosine };

double startPhase(Wave wave, double cutoff, bool odd)
{
    if (wave == Wave::cosine) return pi * cutoff; // only even lengths need it
    if (wave == Wave::minusSine) return odd ? (0.25 + cutoff) * twoPi : (0.5 + cutoff) * pi;
    const double phase = !odd ? (1.5 + cutoff) * pi : cutoff < 0.25 ? (0.75 + cutoff) * twoPi : (cutoff - 0.25) * twoPi;
    return phase < twoPi ? phase : 0; // a sum just below a whole turn may be rounded up to it
}

// Writes the first half of the ideal response and its centre. `work` has room for two halves.
void idealResponse(Band band, double low, double high, Zel64f* taps, int len, double* work)
{
    const int half = len / 2;
    const bool odd = len % 2;
    double *a = work, *b = work + half;
    const auto tone = [=](double* to, Wave wave, double cutoff) {
        double phase = startPhase(wave, cutoff, odd);
        zelsTone_Direct_64f(to, half, 1, cutoff, &phase, zelHintAccurate);
    };

    double centre;
    if (band == Band::low) {
        centre = 2 * low;
        tone(a, Wave::sine, low);
    } else if (band == Band::high) {
        centre = 1 - low - low;
        tone(a, odd ? Wave::minusSine : Wave::cosine, low);
    } else {
        centre = band == Band::pass ? (high - low) * 2 : 1 - (high - low) * 2;
        // A band-stop is an all-pass less the band-pass. The all-pass sin(pi d) is 0 at whole distances, and 1 and -1
        // in turn at the others.
        const bool negated = band == Band::stop && odd, withAllPass = band == Band::stop && !odd;
        tone(a, negated ? Wave::sine : Wave::minusSine, low);
        tone(b, negated ? Wave::minusSine : Wave::sine, high);
        for (int m = 0; m < half; ++m) a[m] = withAllPass ? (m % 2 ? -1 : 1) - a[m] - b[m] : a[m] + b[m];
    }

    if (odd) store(taps + half, centre);
    double divisor = odd ? pi : pi / 2; // pi d, for even m
    for (int m = 0; m < half; ++m) {
        store(taps + half - 1 - m, a[m] / (m % 2 ? divisor + pi : divisor));
        if (m % 2) divisor += twoPi;
    }
}

void applyWindow(int window, Zel64f* taps, int len)
{
    if (window == zelWinBartlett) zelsWinBartlett_64f_I(taps, len);
    if (window == zelWinBlackman) zelsWinBlackmanOpt_64f_I(taps, len);
    if (window == zelWinHamming) zelsWinHamming_64f_I(taps, len);
    if (window == zelWinHann) zelsWinHann_64f_I(taps, len);
}

// The magnitude of the response where it ought to be 1: at 0, at half the sampling rate, or in the middle of the band.
double referenceGain(Band band, double low, double high, const Zel64f* taps, int len)
{
    const int half = len / 2;
    const bool odd = len % 2;
    const double step = (low + high) * 0.5 * twoPi, start = odd ? step : step / 2;
    double side = 0;
    for (int m = 0; m < half; ++m) {
        const double sign = band == Band::high && m % 2 == 0 ? -1 : 1;
        side += load(taps + half - 1 - m) * (band == Band::pass ? cos(m * step + start) : sign);
    }
    return fabs(((odd ? load(taps + half) : 0) + side) + side);
}

// A low-pass or a high-pass has one cutoff, given as both. The window may be any int, so it isn't read as one of the
// enumeration's values.
ZelStatus design(Band band, double low, double high, Zel64f* taps, int len, const ZelWinType& window, bool normalize)
{
    const bool twoCutoffs = band == Band::pass || band == Band::stop;
    if (!taps) return zelErrNullPtr;
    if (len < 5 || !(low > 0 && high < 0.5) || (twoCutoffs && !(low < high))) return zelErrSize;
    const int half = len / 2;
    const bool odd = len % 2;
    const WorkBuffer work(int64_t(twoCutoffs ? 2 * half : half) * int64_t(sizeof(double)));
    if (work.failed) return zelErrNullPtr; // not zelErrMemAlloc: callers of the designs expect this one

    idealResponse(band, low, high, taps, len, reinterpret_cast<double*>(work.data));
    zeroBytes(taps + len - half, size_t(half) * sizeof(Zel64f)); // the window reads the second half too
    applyWindow(loadAs<int>(&window), taps, len);

    const double gain = normalize ? referenceGain(band, low, high, taps, len) : 1;
    const double factor = gain == 0 ? 1 : 1 / gain;
    // A symmetric filter of even length can't pass half the sampling rate.
    const double mirrorSign = band == Band::high && !odd ? -1 : 1;
    for (int i = 0; i < len - half; ++i) {
        const double tap = load(taps + i) * factor;
        store(taps + i, tap);
        store(taps + len - 1 - i, mirrorSign * tap);
    }
    return zelOk;
}

} // namespace

ZelStatus zelsFIRGenLowpass_64f(Zel64f rFreq, Zel64f* pTaps, int tapsLen, ZelWinType winType, int normalize)
{
    return design(Band::low, rFreq, rFreq, pTaps, tapsLen, winType, normalize);
}

ZelStatus zelsFIRGenHighpass_64f(Zel64f rFreq, Zel64f* pTaps, int tapsLen, ZelWinType winType, int normalize)
{
    return design(Band::high, rFreq, rFreq, pTaps, tapsLen, winType, normalize);
}

ZelStatus zelsFIRGenBandpass_64f(Zel64f rLowFreq, Zel64f rHighFreq, Zel64f* pTaps, int tapsLen, ZelWinType winType,
                                 int normalize)
{
    return design(Band::pass, rLowFreq, rHighFreq, pTaps, tapsLen, winType, normalize);
}

ZelStatus zelsFIRGenBandstop_64f(Zel64f rLowFreq, Zel64f rHighFreq, Zel64f* pTaps, int tapsLen, ZelWinType winType,
                                 int normalize)
{
    return design(Band::stop, rLowFreq, rHighFreq, pTaps, tapsLen, winType, normalize);
}

} // namespace zel
