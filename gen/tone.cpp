// Tones. But for the Q15 ones, they come from the recurrence y[n] = 2 cos(k w) y[n - k] - y[n - 2k], which holds for a
// tone of w radians a sample, at any distance k, and for both parts of a complex tone alike. So a complex vector is
// written as one of twice as many real values.
#include <algorithm>

#include "gen/state.h"
#include "gen/waves.h"
#include "zelsp/gen.h"

namespace zel {
namespace {

using namespace gen;

// ---- Q15: a cosine for each sample, so that nothing depends on how the tone is cut into calls ----

struct ToneQ15 {
    double magnitude, step, phase;
    Zel32s index = 0;

    ToneQ15() = default;
    ToneQ15(Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15)
        : magnitude(magn), step(twoPi * fromQ15(rFreqQ15)), phase(fromQ15(phaseQ15))
    {
    }

    void fill(Zel16s* dst, size_t n)
    {
        for (size_t i = 0; i < n; ++i) {
            store(dst + i, roundedAway<Zel16s>(magnitude * cos(index * step + phase)));
            index = index == INT32_MAX ? 0 : index + 1; // seamless: every such tone repeats after 2^15 samples
        }
    }
};

using ToneState = State<ToneQ15, 0x434D4148 /* "CMAH" */, 48>;

ZelStatus checkTone(double magnitude, double frequency, double frequencyLimit, bool goodPhase)
{
    if (!(magnitude > 0)) return zelErrToneMagn;
    if (!isFrequency(frequency, frequencyLimit)) return zelErrToneFreq;
    return goodPhase ? zelOk : zelErrTonePhase;
}

ZelStatus checkQ15(const void* p, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15)
{
    return p ? checkTone(magn, fromQ15(rFreqQ15), 0.5, isPhaseQ15(phaseQ15)) : zelErrNullPtr;
}

// ---- by recurrence ----

struct Tone {
    double magnitude, step, phase;
    double twoCos = 2 * cos(step);

    // The first values from sample `first` on: two samples from their angles, the other ones from those.
    template <int parts, int count>
    void seed(double (&y)[count], size_t first) const
    {
        for (int k = 0; k < 2; ++k) {
            const double angle = double(first + k) * step + phase;
            y[k * parts] = magnitude * cos(angle);
            if (parts == 2) y[k * parts + 1] = magnitude * sin(angle);
        }
        for (int k = 2 * parts; k < count; ++k) y[k] = twoCos * y[k - parts] - y[k - 2 * parts];
    }

    // 2 cos(distance * step)
    template <int distance>
    double factor() const
    {
        const double square = twoCos * twoCos, ofFour = square * (square - 4) + 2;
        return distance == 1 ? twoCos : distance == 2 ? square - 2 : distance == 4 ? ofFour : ofFour * ofFour - 2;
    }
};

// One recurrence in double precision from end to end, two values a step.
template <int parts, class T>
void accurateTone(T* dst, size_t n, const Tone& tone)
{
    double y[4];
    tone.seed<parts>(y, 0);
    const double factor = tone.factor<2 / parts>();
    Double2 now = four(y).low, next = four(y).high;
    for (size_t i = 0; i < n / 2; ++i) {
        storeTwo(dst + 2 * i, now);
        const Double2 after = factor * next - now;
        now = next, next = after;
    }
    if (n % 2) store(dst + n - 1, truncated<T>(now[0]));
}

// One block of a fast tone: four vectors of seeds, and then two vectors a step, in the precision of the elements.
template <int parts, class T>
void fastBlock(T* dst, size_t n, const Tone& tone, size_t firstSample)
{
    using R = Precision<T>;
    constexpr size_t width = lanes<R>, seeds = 4 * width;
    double y[seeds];
    tone.seed<parts>(y, firstSample);
    for (size_t i = 0; i < std::min(n, seeds); ++i) store(dst + i, truncated<T>(y[i]));
    if (n <= seeds) return;

    const auto start = [&](size_t k) {
        if constexpr (std::is_same_v<R, float>)
            return toFloats(four(y + 4 * k));
        else
            return Double2{y[2 * k], y[2 * k + 1]};
    };
    Vec<R> older[] = {start(0), start(1)}, newer[] = {start(2), start(3)};
    const R factor = R(tone.factor<2 * width / parts>());
    const auto step = [&](T* to) {
        for (int k = 0; k < 2; ++k) {
            const Vec<R> next = factor * newer[k] - older[k];
            older[k] = newer[k], newer[k] = next;
        }
        if constexpr (std::is_integral_v<T>)
            storeQuads(to, toInts(newer[0]), toInts(newer[1]));
        else
            storeVec(to, newer[0]), storeVec(to + width, newer[1]);
    };
    size_t i = seeds;
    for (; i + 2 * width <= n; i += 2 * width) step(dst + i);
    if (i == n) return;
    T last[2 * width];
    step(last);
    memcpy(static_cast<void*>(dst + i), last, (n - i) * sizeof(T));
}

template <class T, class R>
ZelStatus directTone(T* dst, int len, double magnitude, double frequency, R* pPhase, bool fast)
{
    if (!pPhase) return zelErrNullPtr;
    const double phase = load(pPhase);
    if (ZelStatus status = checkTone(magnitude, frequency, parts<T> == 2 ? 1 : 0.5, isPhase(phase))) return status;
    if (ZelStatus status = check(len, dst)) return status;

    const Tone tone = {magnitude, frequency * twoPi, phase};
    store(pPhase, asPhase<R>(len * tone.step + phase));
    const size_t n = size_t(len);
    if (fast) {
        // Each block starts from its true angle, which keeps the errors from growing.
        constexpr size_t block = std::is_same_v<R, float> ? 1024 : 2048;
        for (size_t i = 0; i < n; i += block)
            fastBlock<parts<T>>(realParts(dst + i), std::min(block, n - i) * parts<T>, tone, i);
    } else {
        accurateTone<parts<T>>(realParts(dst), n * parts<T>, tone);
    }
    return zelOk;
}

} // namespace

ZelStatus zelsToneGetStateSizeQ15_16s(int* pSize) { return ToneState::getSize(pSize); }

ZelStatus zelsToneInitQ15_16s(ZelsToneState_16s* pState, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15)
{
    if (ZelStatus status = checkQ15(pState, magn, rFreqQ15, phaseQ15)) return status;
    return ToneState::init(pState, {magn, rFreqQ15, phaseQ15});
}

ZelStatus zelsToneInitAllocQ15_16s(ZelsToneState_16s** ppState, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15)
{
    if (ZelStatus status = checkQ15(ppState, magn, rFreqQ15, phaseQ15)) return status;
    return ToneState::initAlloc(ppState, {magn, rFreqQ15, phaseQ15});
}

ZelStatus zelsToneFree(ZelsToneState_16s* pState) { return ToneState::release(pState); }

ZelStatus zelsToneQ15_16s(Zel16s* pDst, int len, ZelsToneState_16s* pState)
{
    return ToneState::generate(pDst, len, pState);
}

ZelStatus zelsToneQ15_Direct_16s(Zel16s* pDst, int len, Zel16s magn, Zel16s rFreqQ15, Zel32s phaseQ15)
{
    if (ZelStatus status = check(len, pDst)) return status;
    if (ZelStatus status = checkQ15(pDst, magn, rFreqQ15, phaseQ15)) return status;
    ToneQ15(magn, rFreqQ15, phaseQ15).fill(pDst, size_t(len));
    return zelOk;
}

// The hint may be any int, so it isn't read as one of the enumeration's values.
#define TONE(name, T)                                                                                                  \
    ZelStatus name(T* pDst, int len, Part<T> magn, Precision<T> rFreq, Precision<T>* pPhase, ZelHint hint)             \
    {                                                                                                                  \
        return directTone(pDst, len, magn, rFreq, pPhase, loadAs<int>(&hint) == zelHintFast);                          \
    }

TONE(zelsTone_Direct_16s, Zel16s)
TONE(zelsTone_Direct_16sc, Zel16sc)
TONE(zelsTone_Direct_32f, Zel32f)
TONE(zelsTone_Direct_32fc, Zel32fc)
TONE(zelsTone_Direct_64f, Zel64f)
TONE(zelsTone_Direct_64fc, Zel64fc)

} // namespace zel
