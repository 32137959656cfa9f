// Triangle waves. One falls from its magnitude to the negative of it while the phase goes from 0 to pi + asymmetry, and
// rises again until 2 pi. Callers can reproduce the results to the bit, so the order of operations matters throughout.
#include "gen/state.h"
#include "gen/waves.h"
#include "zelsp/gen.h"

namespace zel {
namespace {

using namespace gen;

// Goes along the wave by adding a slope, and is reflected at its peak and its trough.
class Walk {
public:
    Walk() = default;
    Walk(double magnitude, double frequency, double asymmetry, double phase) : magnitude(magnitude)
    {
        const double fall = pi + asymmetry, rise = pi - asymmetry, swing = 4 * pi * magnitude;
        const double peakFactor = -rise / fall, troughFactor = -fall / rise;
        up = {frequency * swing / rise, swing / rise, peakFactor, magnitude - magnitude * peakFactor};
        down = {(0 - frequency * swing) / fall, swing / fall, troughFactor, magnitude * troughFactor - magnitude};
        value = (phase < fall ? 1 - (phase + phase) / fall : (phase - fall) * 2 / rise - 1) * magnitude;
        rising = !(phase < fall) && up.slope > 0;
    }

    double next()
    {
        const double now = value;
        // A step may jump over the whole other side. The walk then stays on its own, one period further.
        if (rising) {
            value += up.slope;
            if (__builtin_expect(value > magnitude, 0)) {
                const double reflected = value * up.factor + up.offset;
                rising = reflected < -magnitude;
                value = rising ? value - up.span : reflected;
            }
        } else {
            value += down.slope;
            if (__builtin_expect(value < -magnitude, 0)) {
                const double reflected = value * down.factor + down.offset;
                rising = !(reflected > magnitude);
                value = rising ? reflected : value + down.span;
            }
        }
        return now;
    }

    // For the state, whose samples are rounded.
    void fill(Zel16s* dst, size_t n)
    {
        for (size_t i = 0; i < n; ++i) store(dst + i, roundedAway<Zel16s>(next()));
    }

private:
    struct Side {
        double slope;          // for each sample
        double span;           // by how much that slope changes the value in a whole period
        double factor, offset; // turn a value beyond this side's end into one on the other side
    };
    Side up, down;
    double magnitude, value;
    bool rising;
};

// Where nearly every step would be reflected, it is faster to take each value from its phase. The two phases are those
// of two samples, or of the two parts of one.
void fromPhases(Zel64f* dst, size_t n, double magnitude, double asymmetry, Double2 phases, double step)
{
    const double fall = pi + asymmetry, rise = pi - asymmetry;
    const Double2 fallSlope = splat(-2 * magnitude / fall), riseSlope = splat(2 * magnitude / rise);
    const Double2 fallOffset = splat(magnitude), riseOffset = splat(-magnitude * (twoPi + fall) / rise);
    const auto next = [&] {
        phases -= phases > twoPi ? splat(twoPi) : Double2{};
        const Double2 values = phases > fall ? riseSlope * phases + riseOffset : fallSlope * phases + fallOffset;
        phases += step;
        return values;
    };
    for (size_t i = 0; i + 1 < n; i += 2) storeVec(dst + i, next());
    if (n % 2) store(dst + n - 1, next()[0]);
}

template <class T>
void triangle(T* dst, size_t n, double magnitude, double frequency, double asymmetry, double phase)
{
    if (asymmetry == -pi) asymmetry += 0x1p-30; // a sawtooth, with just enough of a falling side to divide by
    const double imPhase = phase + (twoPi + (pi + asymmetry)) * 0.5, step = frequency * twoPi;
    if constexpr (std::is_same_v<T, Zel64f>) {
        if (frequency >= 0.14) return fromPhases(dst, n, magnitude, asymmetry, Double2{phase, phase + step}, 2 * step);
    } else if constexpr (std::is_same_v<T, Zel64fc>) {
        if (frequency >= 0.11)
            return fromPhases(realParts(dst), 2 * n, magnitude, asymmetry, Double2{phase, imPhase}, step);
    }
    for (int k = 0; k < parts<T>; ++k) {
        Walk walk(magnitude, frequency, asymmetry, k == 0 ? phase : imPhase < twoPi ? imPhase : imPhase - twoPi);
        for (size_t i = 0; i < n; ++i) store(realParts(dst + i) + k, truncated<Part<T>>(walk.next()));
    }
}

bool isAsymmetry(double asymmetry) { return asymmetry >= -pi && asymmetry < pi; }

template <class T, class R>
ZelStatus directTriangle(T* dst, int len, double magnitude, double frequency, double asymmetry, R* pPhase)
{
    if (!pPhase) return zelErrNullPtr;
    const double phase = load(pPhase);
    if (!(magnitude > 0)) return zelErrTriMagn;
    if (!isFrequency(frequency)) return zelErrTriFreq;
    if (!isAsymmetry(asymmetry)) return zelErrTriAsym;
    if (!isPhase(phase)) return zelErrTriPhase;
    if (ZelStatus status = check(len, dst)) return status;
    store(pPhase, asPhase<R>(len * twoPi * frequency + phase));
    triangle(dst, size_t(len), magnitude, frequency, asymmetry, phase);
    return zelOk;
}

// Here the phase comes before the asymmetry.
ZelStatus checkQ15(const void* p, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15, Zel32s asymQ15)
{
    if (!p) return zelErrNullPtr;
    if (magn < 1) return zelErrTriMagn;
    if (!isFrequency(fromQ15(rFreqQ15))) return zelErrTriFreq;
    if (!isPhaseQ15(phaseQ15)) return zelErrTriPhase;
    return isAsymmetry(fromQ15(asymQ15)) ? zelOk : zelErrTriAsym;
}

using TriangleState = State<Walk, 0x434D4149 /* "CMAI" */, 136>;

} // namespace

ZelStatus zelsTriangleGetStateSizeQ15_16s(int* pSize) { return TriangleState::getSize(pSize); }

ZelStatus zelsTriangleInitQ15_16s(ZelsTriangleState_16s* pState, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15,
                                  Zel32s asymQ15)
{
    if (ZelStatus status = checkQ15(pState, magn, rFreqQ15, phaseQ15, asymQ15)) return status;
    return TriangleState::init(pState, Walk(magn, fromQ15(rFreqQ15), fromQ15(asymQ15), fromQ15(phaseQ15)));
}

ZelStatus zelsTriangleInitAllocQ15_16s(ZelsTriangleState_16s** ppState, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15,
                                       Zel32s asymQ15)
{
    if (ZelStatus status = checkQ15(ppState, magn, rFreqQ15, phaseQ15, asymQ15)) return status;
    return TriangleState::initAlloc(ppState, Walk(magn, fromQ15(rFreqQ15), fromQ15(asymQ15), fromQ15(phaseQ15)));
}

ZelStatus zelsTriangleFree(ZelsTriangleState_16s* pState) { return TriangleState::release(pState); }

ZelStatus zelsTriangleQ15_16s(Zel16s* pDst, int len, ZelsTriangleState_16s* pState)
{
    return TriangleState::generate(pDst, len, pState);
}

ZelStatus zelsTriangleQ15_Direct_16s(Zel16s* pDst, int len, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15,
                                     Zel32s asymQ15)
{
    if (ZelStatus status = check(len, pDst)) return status;
    if (ZelStatus status = checkQ15(pDst, magn, rFreqQ15, phaseQ15, asymQ15)) return status;
    triangle(pDst, size_t(len), magn, fromQ15(rFreqQ15), fromQ15(asymQ15), fromQ15(phaseQ15));
    return zelOk;
}

#define TRIANGLE(name, T)                                                                                              \
    ZelStatus name(T* pDst, int len, Part<T> magn, Precision<T> rFreq, Precision<T> asym, Precision<T>* pPhase)        \
    {                                                                                                                  \
        return directTriangle(pDst, len, magn, rFreq, asym, pPhase);                                                   \
    }

TRIANGLE(zelsTriangle_Direct_16s, Zel16s)
TRIANGLE(zelsTriangle_Direct_16sc, Zel16sc)
TRIANGLE(zelsTriangle_Direct_32f, Zel32f)
TRIANGLE(zelsTriangle_Direct_32fc, Zel32fc)
TRIANGLE(zelsTriangle_Direct_64f, Zel64f)
TRIANGLE(zelsTriangle_Direct_64fc, Zel64fc)

} // namespace zel
