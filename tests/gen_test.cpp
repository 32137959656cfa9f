// Signal generators.
#include <xmmintrin.h>

#include "tests/support/signals.h"

using namespace zt;

namespace {

// Expected value of a function that truncates: integers lose their fraction and are brought into
// the range of T, floating-point types are just converted.
template <class T>
double cut(double x)
{
    return std::is_integral_v<T> ? inRange<T>(std::trunc(x)) : T(x);
}
template <class T>
double halfAway(double x) // not by round(), which is inexact in MinGW
{
    // The half is added in long double. In double, 0.49999999999999994 + 0.5 rounds to 1, and the
    // result would be 1 instead of 0; a wider type avoids that.
    return std::is_integral_v<T> ? inRange<T>(double(std::trunc(x + std::copysign(0.5L, x)))) : T(x);
}
template <class T>
double halfEven(double x)
{
    // rint follows the current rounding mode, by default ties to even: 0.5 gives 0, 1.5 gives 2
    // and 2.5 gives 2.
    return std::is_integral_v<T> ? inRange<T>(std::rint(x)) : T(x);
}

// ---- states ----

// The functions of a generator with a state. P are the parameters.
template <class T, class State, class... P>
struct Stream {
    ZelStatus (*generate)(T*, int, State*);
    ZelStatus (*getSize)(int*);
    ZelStatus (*init)(State*, P...);
    ZelStatus (*initAlloc)(State**, P...);
    ZelStatus (*release)(State*);

    // Goes through the life of both kinds of state, and gives their first 1000 values.
    Values check(int size, Zel32s kindId, P... parameters) const
    {
        int told = 0;
        EXPECT_EQ(getSize(&told), zelOk);
        EXPECT_EQ(told, size);
        const int held = heap::held();
        State* own = nullptr;
        // Makes the allocation of the first call fail; the state pointer must then stay null, and
        // the second call succeeds.
        heap::failAt(1);
        EXPECT_EQ(initAlloc(&own, parameters...), zelErrMemAlloc);
        EXPECT_EQ(own, nullptr);
        EXPECT_EQ(initAlloc(&own, parameters...), zelOk);
        const Values whole = generated<T>(1000, [&](T* p) { return generate(p, 1000, own); });
        EXPECT_EQ(release(own), zelOk);
        EXPECT_EQ(heap::held(), held);

        // The second state lives in memory that belongs to the test, with the size that getSize
        // told.
        const Block memory(size_t(size), 3);
        State* state = static_cast<State*>(memory.data());
        EXPECT_EQ(init(state, parameters...), zelOk);
        // The state begins with a 4-byte kind number, which the functions compare to recognize
        // their own states.
        EXPECT_EQ(memcmp(memory.data(), &kindId, 4), 0);
        Values pieces;
        // The lengths add up to 1000. The pieces, joined, must equal the single call, so the state
        // has to carry over whatever a call leaves unfinished.
        for (int len : {1, 1, 1, 2, 3, 128, 129, 128, 1, 606}) {
            const Values piece = generated<T>(
                len, [&](T* p) { return generate(p, len, state); }, 1);
            pieces.insert(pieces.end(), piece.begin(), piece.end());
        }
        EXPECT_TRUE(agree(pieces, whole));
        // Releasing a state in the caller's memory succeeds, and the block is still used below.
        EXPECT_EQ(release(state), zelOk);

        T one;
        *static_cast<char*>(memory.data()) ^= 1;
        EXPECT_EQ(getSize(nullptr), zelErrNullPtr);
        EXPECT_EQ(init(nullptr, parameters...), zelErrNullPtr);
        EXPECT_EQ(initAlloc(nullptr, parameters...), zelErrNullPtr);
        EXPECT_EQ(release(nullptr), zelErrNullPtr);
        // The kind number has been changed by one bit above, so the state no longer passes as one
        // of this generator.
        EXPECT_EQ(release(state), zelErrKindMismatch);
        EXPECT_EQ(generate(nullptr, 0, state), zelErrNullPtr);
        EXPECT_EQ(generate(&one, 0, nullptr), zelErrNullPtr);
        // The state is already spoiled here, so this also shows that the length is checked before
        // the kind.
        EXPECT_EQ(generate(&one, 0, state), zelErrSize);
        EXPECT_EQ(generate(&one, 1, state), zelErrKindMismatch);
        return whole;
    }
};
// Lets a test write `Stream{...}` with five functions and have the element, state and parameter
// types deduced from their signatures.
template <class T, class State, class... P>
Stream(ZelStatus (*)(T*, int, State*), ZelStatus (*)(int*), ZelStatus (*)(State*, P...), ZelStatus (*)(State**, P...),
       ZelStatus (*)(State*)) -> Stream<T, State, P...>;

// ---- tones ----

Values exactTone(int len, int parts, double magnitude, double frequency, double phase)
{
    Values y;
    for (int n = 0; n < len; ++n) {
        const double angle = n * (2 * pi * frequency) + phase;
        y.push_back(magnitude * cos(angle));
        // Complex tones are stored as alternating real and imaginary parts, cosine first.
        if (parts == 2) y.push_back(magnitude * sin(angle));
    }
    return y;
}

template <class R>
R withoutTurns(double angle)
{
    // The constant is the reciprocal of 2 pi, so floor counts whole turns: an angle of 10 holds
    // one and leaves about 3.717. Negative angles come out positive, since floor rounds down.
    return R(angle - 2 * pi * std::floor(angle * 0.15915494309189535));
}

// The fast tone in single precision, with its drift.
template <class P>
Values fastTone(int len, int parts, double magnitude, double frequency, double phase)
{
    Values y = exactTone(len, parts, magnitude, frequency, phase);
    std::vector<float> single(y.size());
    // With c = 2 cos(w), samples obey y[n] = c y[n - 1] - y[n - 2]. ofFour is 2 cos(4 w), the
    // factor of the same recurrence over four samples.
    const double c = 2 * cos(2 * pi * frequency), ofFour = c * c * (c * c - 4) + 2;
    // The recurrence reaches back 8 stored values: four complex samples or eight real ones. For
    // the latter, squaring ofFour and subtracting 2 doubles the angle once more.
    const float factor = float(parts == 2 ? ofFour : ofFour * ofFour - 2);
    for (int i = 0; i < len * parts; ++i) {
        const int inBlock = i % (1024 * parts);
        // Blocks of 1024 samples start afresh from two exact samples, which bounds the drift. The
        // rest of the first 16 values follow in double precision, later ones in single.
        if (inBlock >= 2 * parts && inBlock < 16) y[i] = c * y[i - parts] - y[i - 2 * parts];
        single[i] = inBlock < 16 ? float(y[i]) : factor * single[i - 8] - single[i - 16];
    }
    // The first 16 values of a block are truncated, the others rounded to even, when P is an
    // integer type.
    for (int i = 0; i < len * parts; ++i) y[i] = i % (1024 * parts) < 16 ? cut<P>(y[i]) : halfEven<P>(single[i]);
    return y;
}

template <class T, class P, class R>
void checkTone(ZelStatus (*typed)(T*, int, P, R, R*, ZelHint))
{
    const auto tone = withInts(typed);
    constexpr int parts = partCount<T>;
    for (int len : {1, 2, 3, 5, 8, 9, 16, 17, 31, 1024, 1025, 2051, 4200})
        for (R frequency : {R(0), R(0.0123), R(0.37 * parts)})
            for (int hint : {int(zelHintAccurate), int(zelHintFast), -9}) {
                SCOPED_TRACE(testing::Message() << sizeof(T) << " bytes, hint " << hint << ", frequency " << frequency);
                const R start = R(4.1);
                R phase = start;
                const Values y = generated<T>(
                    len, [&](T* p) { return tone(p, len, 30000, frequency, &phase, hint); }, len % 16);
                // The generator leaves the phase of the sample after the last one, less its whole
                // turns, so that a next call can carry on. It must match to the last bit.
                ASSERT_EQ(phase, withoutTurns<R>(len * (frequency * (2 * pi)) + start));
                Values wanted = exactTone(len, parts, 30000, frequency, start);
                // The hint has an effect in single precision and 16-bit integers. Double
                // precision, and an unknown hint such as -9, are held to the accurate values.
                if (hint == zelHintFast && sizeof(P) < 8) {
                    ASSERT_TRUE(agree(y, fastTone<P>(len, parts, 30000, frequency, start)));
                } else {
                    for (double& value : wanted) value = cut<P>(value);
                    // For integers 1e-6 means equality, because both sides are whole numbers.
                    ASSERT_TRUE(agree(y, wanted, sizeof(P) == 4 ? 2e-3 : 1e-6));
                }
            }

    T one;
    R phase = 1, badPhases[] = {-1, R(2 * pi), R(notANumber)};
    // These calls pile up bad arguments to fix the order of the checks: phase pointer, magnitude,
    // frequency, phase, destination, length.
    EXPECT_EQ(tone(&one, 1, 0, 0, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(tone(nullptr, 0, 0, -1, badPhases, 0), zelErrToneMagn);
    for (R bad : {R(-0.1), R(0.5 * parts), R(notANumber)})
        EXPECT_EQ(tone(nullptr, 0, 1, bad, badPhases, 0), zelErrToneFreq);
    for (R& bad : badPhases) EXPECT_EQ(tone(nullptr, 0, 1, 0, &bad, 0), zelErrTonePhase);
    EXPECT_EQ(tone(nullptr, 0, 1, R(0.1), &phase, 0), zelErrNullPtr);
    EXPECT_EQ(tone(&one, -1, 1, R(0.1), &phase, 0), zelErrSize);
    // A refused call must not advance the phase.
    EXPECT_EQ(phase, 1);
}

TEST(Tone, Direct)
{
    checkTone(zelsTone_Direct_16s);
    checkTone(zelsTone_Direct_16sc);
    checkTone(zelsTone_Direct_32f);
    checkTone(zelsTone_Direct_32fc);
    checkTone(zelsTone_Direct_64f);
    checkTone(zelsTone_Direct_64fc);
}

TEST(Tone, ADriftingPeakSaturates)
{
    // Near half the sampling rate the phase falls back by almost 6e-7 per sample against half a
    // turn. Over 1600000 samples that is about 0.9, which takes it from 4 past pi, where the
    // cosine has its peak.
    std::vector<Zel16s> y(1600000);
    float phase = 4;
    ASSERT_EQ(zelsTone_Direct_16s(y.data(), int(y.size()), 32767, 0.4999999f, &phase, zelHintAccurate), zelOk);
    // So close to half the sampling rate, every second sample is nearly the same.
    for (size_t i = 2; i < y.size(); ++i) ASSERT_LE(std::abs(y[i] - y[i - 2]), 1) << i;
}

TEST(Tone, Q15)
{
    const Stream stream{zelsToneQ15_16s, zelsToneGetStateSizeQ15_16s, zelsToneInitQ15_16s, zelsToneInitAllocQ15_16s,
                        zelsToneFree};
    // Frequency and phase are given in units of 1 / 32768: 16383 is just below 0.5, and 205886
    // just below 2 pi.
    Values wanted = exactTone(1000, 1, 32767, 16383 / 32768.0, 205886 / 32768.0);
    for (double& value : wanted) value = std::round(value);
    // The first two arguments are the expected state size and kind number, the others go to the
    // init functions.
    EXPECT_TRUE(agree(stream.check(48, 0x434D4148, 32767, 16383, 205886), wanted));
    EXPECT_TRUE(
        agree(generated<Zel16s>(1000, [](Zel16s* p) { return zelsToneQ15_Direct_16s(p, 1000, 32767, 16383, 205886); }),
              wanted));
}

// ---- triangles ----

double wave(double phase, double asymmetry)
{
    phase = std::fmod(phase, 2 * pi);
    // The wave falls from 1 to -1 over pi + asymmetry and climbs back over the remaining pi -
    // asymmetry. Without asymmetry, phase pi / 2 gives 1 - 2 / 2 * 1 / 1 = 0, halfway down.
    const double fall = pi + asymmetry;
    return phase < fall ? 1 - 2 * phase / fall : 2 * (phase - fall) / (pi - asymmetry) - 1;
}

// The wave with the rounding errors of the running sum.
Values walked(int len, double a, double f, double h, double phase)
{
    // Change per sample: a stretch covers 2 a, and a sample advances the phase by 2 pi f.
    const double falling = -(f * (4 * pi * a)) / (pi + h), rising = f * (4 * pi * a) / (pi - h);
    // Ratios of the two slopes. An overshoot past a turning point is multiplied by them, since the
    // rest of the step runs at the other slope.
    const double peak = -(pi - h) / (pi + h), trough = -(pi + h) / (pi - h);
    double v = wave(phase, h) * a, slope = phase < pi + h ? falling : rising;
    Values y;
    for (int n = 0; n < len; ++n) {
        y.push_back(v);
        v += slope;
        if (slope > 0 && v > a) {
            const double r = v * peak + (a - a * peak);
            // If the folded value lies below -a, the step has leapt over the whole falling
            // stretch. The wave is then still rising, so one period's worth of climb is taken off
            // and the slope stays.
            v = r >= -a ? (slope = falling, r) : v - 4 * pi * a / (pi - h);
        } else if (slope < 0 && v < -a) {
            const double r = v * trough + (a * trough - a);
            // The mirror image at the trough: fold onto the rising stretch, or add a period's
            // worth of fall when the step has skipped it.
            v = r <= a ? (slope = rising, r) : v + 4 * pi * a / (pi + h);
        }
    }
    return y;
}

// The wave with the rounding errors of a phase that grows by `step`.
Values phased(int len, double a, double step, double h, double phase)
{
    Values y;
    for (int n = 0; n < len; ++n, phase += step) {
        // One subtraction is enough as long as a step is shorter than a turn, which holds for the
        // steps that checkTriangle passes.
        if (phase > 2 * pi) phase -= 2 * pi;
        y.push_back(phase <= pi + h ? -2 * a / (pi + h) * phase + a
                                    : 2 * a / (pi - h) * phase - a * (2 * pi + (pi + h)) / (pi - h));
    }
    return y;
}

template <class T, class P, class R>
void checkTriangle(ZelStatus (*triangle)(T*, int, P, R, R, R*))
{
    constexpr int parts = partCount<T>, len = 301;
    // Frequency, asymmetry and start phase. 0.12 and 0.14 lie around the limits in `walks`, where
    // the expected method changes.
    const R cases[][3] = {{0, 0, 4},       {R(0.013), 1, 0}, {R(0.12), -1, 5},
                          {R(0.14), 0, 6}, {R(0.47), -3, 2}, {R(0.43), 3, R(6.2)}};
    for (const auto& c : cases) {
        const R frequency = c[0], asymmetry = c[1], start = c[2];
        SCOPED_TRACE(testing::Message() << sizeof(T) << " bytes, frequency " << frequency);
        R phase = start;
        const Values y = generated<T>(
            len, [&](T* p) { return triangle(p, len, 32767, frequency, asymmetry, &phase); }, 1);
        EXPECT_EQ(phase, withoutTurns<R>(len * (2 * pi) * frequency + start));
        // Expected method: a running sum for types below 8 bytes and for low frequencies,
        // otherwise a growing phase. In double precision 0.14 itself already belongs to the latter
        // for real waves.
        const bool walks = sizeof(P) < 8 || frequency < (parts == 1 ? 0.14 : 0.11);
        for (int k = 0; k < parts; ++k) {
            // The second part is ahead by (3 pi + asymmetry) / 2. Without asymmetry that is three
            // quarters of a turn, as a sine relates to its cosine.
            const double first = start + k * (2 * pi + (pi + asymmetry)) / 2;
            const Values walk = walked(len, 32767, frequency, asymmetry, std::fmod(first, 2 * pi));
            for (int n = 0; n < len; ++n) {
                const double exact = 32767 * wave(first + 2 * pi * frequency * n, asymmetry);
                // Where the sum is expected, the model itself is held against the exact wave, and
                // the output must then equal the model bit for bit.
                ASSERT_NEAR(walks ? walk[n] : y[n * parts + k], exact, 1e-6) << n;
                ASSERT_TRUE(!walks || y[n * parts + k] == cut<P>(walk[n])) << n;
            }
        }
        if (walks) continue;
        // Two phases take turns: those of the even and the odd samples, or of the two parts.
        const double step = frequency * (2 * pi), lead = parts == 1 ? step : (2 * pi + (pi + asymmetry)) / 2;
        // For real waves either phase serves every second sample and grows by two steps; for
        // complex ones it grows by one step and serves one part.
        const Values turns[] = {phased(len, 32767, step * 2 / parts, asymmetry, start),
                                phased(len, 32767, step * 2 / parts, asymmetry, start + lead)};
        for (int i = 0; i < len * parts; ++i) ASSERT_EQ(y[i], turns[i % 2][i / 2]) << i;
    }

    // 45 whole turns: in single precision the sum is rounded to 2 pi, which the next call would refuse.
    T y[120];
    R phase = 0, badPhase = R(2 * pi);
    // The second call succeeds if the first has left a phase below 2 pi.
    for (int call = 0; call < 2; ++call) EXPECT_EQ(triangle(y, 120, 1, 0.375, 0, &phase), zelOk);

    // The order of the checks, shown by stacking errors: phase pointer, magnitude, frequency,
    // asymmetry, phase, destination, length.
    EXPECT_EQ(triangle(y, 1, 0, 0, 0, nullptr), zelErrNullPtr);
    EXPECT_EQ(triangle(nullptr, 0, 0, 0.5, 4, &badPhase), zelErrTriMagn);
    EXPECT_EQ(triangle(nullptr, 0, 1, 0.5, 4, &badPhase), zelErrTriFreq);
    for (R bad : {R(pi), R(-3.1416), R(notANumber)})
        EXPECT_EQ(triangle(nullptr, 0, 1, 0, bad, &badPhase), zelErrTriAsym);
    EXPECT_EQ(triangle(nullptr, 0, 1, 0, 0, &badPhase), zelErrTriPhase);
    EXPECT_EQ(triangle(nullptr, 0, 1, 0, 0, &phase), zelErrNullPtr);
    EXPECT_EQ(triangle(y, 0, 1, 0, 0, &phase), zelErrSize);
}

TEST(Triangle, Direct)
{
    checkTriangle(zelsTriangle_Direct_16s);
    checkTriangle(zelsTriangle_Direct_16sc);
    checkTriangle(zelsTriangle_Direct_32f);
    checkTriangle(zelsTriangle_Direct_32fc);
    checkTriangle(zelsTriangle_Direct_64f);
    checkTriangle(zelsTriangle_Direct_64fc);
}

TEST(Triangle, TheLeastAsymmetryGivesASawtooth)
{
    for (double frequency : {0.03, 0.17}) {
        double phase = 0;
        // With an asymmetry of -pi the fall takes no time: the wave is at its peak at phase 0 and
        // climbs from -1 to 1 during the whole turn.
        Values wanted = {1};
        for (int n = 1; n < 90; ++n) wanted.push_back(2 * std::fmod(frequency * n, 1) - 1);
        EXPECT_TRUE(agree(
            generated<Zel64f>(90, [&](Zel64f* p) { return zelsTriangle_Direct_64f(p, 90, 1, frequency, -pi, &phase); }),
            wanted, 1e-6));
    }
}

TEST(Triangle, Q15)
{
    const Stream stream{zelsTriangleQ15_16s, zelsTriangleGetStateSizeQ15_16s, zelsTriangleInitQ15_16s,
                        zelsTriangleInitAllocQ15_16s, zelsTriangleFree};
    // In units of 1 / 32768, 102943 is the last whole number below pi.
    for (int asymmetry : {-102943, 777, 102943}) {
        // Both forms follow the same walk, but the stream rounds to nearest and the direct
        // function truncates.
        Values rounded = walked(1000, 32767, 1234 / 32768.0, asymmetry / 32768.0, 205886 / 32768.0),
               truncated = rounded;
        for (double& value : rounded) value = std::round(value);
        for (double& value : truncated) value = std::trunc(value);
        EXPECT_TRUE(agree(stream.check(136, 0x434D4149, 32767, 1234, 205886, asymmetry), rounded));
        const auto direct = [=](Zel16s* p) {
            return zelsTriangleQ15_Direct_16s(p, 1000, 32767, 1234, 205886, asymmetry);
        };
        EXPECT_TRUE(agree(generated<Zel16s>(1000, direct), truncated));
    }
}

TEST(Waves, RefuseBadQ15Parameters)
{
    const struct {
        Zel16s magn, frequency;
        Zel32s phase, asymmetry;
        ZelStatus tone, triangle;
    } cases[] = {{0, -1, -1, 102944, zelErrToneMagn, zelErrTriMagn},
                 {1, -1, -1, 102944, zelErrToneFreq, zelErrTriFreq},
                 {1, 16384, -1, 102944, zelErrToneFreq, zelErrTriFreq},
                 {1, 0, -1, 102944, zelErrTonePhase, zelErrTriPhase},
                 {1, 0, 205887, 102944, zelErrTonePhase, zelErrTriPhase},
                 {1, 0, 0, 102944, zelOk, zelErrTriAsym},
                 {1, 0, 0, -102944, zelOk, zelErrTriAsym}};
    Zel16s one;
    const Block memory(136, 0);
    auto* tone = static_cast<ZelsToneState_16s*>(memory.data());
    auto* triangle = static_cast<ZelsTriangleState_16s*>(memory.data());
    for (const auto& c : cases) {
        EXPECT_EQ(zelsTriangleInitQ15_16s(triangle, c.magn, c.frequency, c.phase, c.asymmetry), c.triangle);
        EXPECT_EQ(zelsTriangleInitAllocQ15_16s(&triangle, c.magn, c.frequency, c.phase, c.asymmetry), c.triangle);
        EXPECT_EQ(zelsTriangleQ15_Direct_16s(&one, 1, c.magn, c.frequency, c.phase, c.asymmetry), c.triangle);
        // A tone has no asymmetry, so the last two rows are valid for it.
        if (c.tone == zelOk) continue;
        EXPECT_EQ(zelsToneInitQ15_16s(tone, c.magn, c.frequency, c.phase), c.tone);
        EXPECT_EQ(zelsToneInitAllocQ15_16s(&tone, c.magn, c.frequency, c.phase), c.tone);
        EXPECT_EQ(zelsToneQ15_Direct_16s(&one, 1, c.magn, c.frequency, c.phase), c.tone);
    }
    // Unlike in the floating-point generators, the pointer and length are checked before the
    // magnitude, which is 0 here.
    EXPECT_EQ(zelsToneQ15_Direct_16s(nullptr, 0, 0, 0, 0), zelErrNullPtr);
    EXPECT_EQ(zelsToneQ15_Direct_16s(&one, 0, 0, 0, 0), zelErrSize);
    EXPECT_EQ(zelsTriangleQ15_Direct_16s(nullptr, 0, 0, 0, 0, 0), zelErrNullPtr);
    EXPECT_EQ(zelsTriangleQ15_Direct_16s(&one, 0, 0, 0, 0, 0), zelErrSize);
}

// ---- random numbers ----

struct Draws {
    std::vector<Zel32u> x; // all values of the subtract-with-borrow generator
    // The second generator, a linear congruential one, starts from the same number whatever the
    // seed.
    Zel32u linear = 1131199209;
    bool borrow = true;

    explicit Draws(Zel32u seed) : x(3, seed)
    {
        // Fills the two older values from the seed, which stays the newest. That is why a call can
        // hand its newest value back as the seed of the next.
        for (int k : {1, 0}) x[k] = 69069 * x[k + 1] + 1013904243;
    }

    double next()
    {
        // Arithmetic modulo 2^32: 5 - 7 without a borrow wraps to 2^32 - 2. Its top bit sets the
        // borrow, and 18 more is taken off.
        const Zel32u t = x.end()[-2] - x.end()[-3] - borrow;
        borrow = Zel32s(t) < 0;
        x.push_back(borrow ? t - 18 : t);
        linear = 69069 * linear + 1013904243;
        // The sum of both generators, read as a signed number, lies between -2^31 and 2^31 - 1.
        return Zel32s(x.back() + linear);
    }

    template <class T>
    Values uniform(int len, T low, T high, int rounded = 0)
    {
        Values y;
        for (int i = 0; i < len; ++i) {
            // The factor is close to 2^-32, so the signed draw spreads over the width around the
            // middle of the bounds. Bounds in reverse order work too, with a negative width.
            const double v = next() * ((high - low) * 2.3283064365387e-10) + (low + high) * 0.5;
            // The first `rounded` values are rounded to even and the rest truncated, which matters
            // for integers alone.
            y.push_back(i < rounded ? halfEven<T>(v) : cut<T>(v));
        }
        return y;
    }

    template <class T>
    Values gauss(int len, T mean, T stdDev)
    {
        Values y;
        // The loop wants more than `len` values, so an even length draws a further pair that is
        // thrown away. The seed handed back depends on those draws.
        while (int(y.size()) <= len) {
            // The polar method: a point in the square from -1 to 1 is drawn again until it falls
            // inside the unit circle, and then yields two deviates.
            const double u1 = next() * 4.656612873077e-10, u2 = next() * 4.656612873077e-10, s = u1 * u1 + u2 * u2;
            if (s >= 1) continue;
            for (double u : {u2, u1}) {
                const double deviation = stdDev * std::sqrt(-2 * std::log(s) / s) * u;
                // In single precision the deviation is narrowed before the mean is added, so the
                // sum is rounded in the same way as in the library.
                y.push_back(cut<T>(std::is_same_v<T, float> ? float(deviation) + mean : deviation + mean));
            }
        }
        y.resize(size_t(len));
        return y;
    }
};

TEST(Random, UniformStreams)
{
    const Stream bytes{zelsRandUniform_8u, zelsRandUniformGetSize_8u, zelsRandUniformInit_8u,
                       zelsRandUniformInitAlloc_8u, zelsRandUniformFree_8u};
    const Stream shorts{zelsRandUniform_16s, zelsRandUniformGetSize_16s, zelsRandUniformInit_16s,
                        zelsRandUniformInitAlloc_16s, zelsRandUniformFree_16s};
    const Stream floats{zelsRandUniform_32f, zelsRandUniformGetSize_32f, zelsRandUniformInit_32f,
                        zelsRandUniformInitAlloc_32f, zelsRandUniformFree_32f};
    // The bounds are reversed on purpose, 255 as the low one and 3 as the high one.
    EXPECT_TRUE(agree(bytes.check(56, 35, 255, 3, 1), Draws(1).uniform<Zel8u>(1000, 255, 3)));
    EXPECT_TRUE(agree(shorts.check(56, 36, -32768, 32767, ~0u), Draws(~0u).uniform<Zel16s>(1000, -32768, 32767)));
    EXPECT_TRUE(agree(floats.check(56, 37, -0.1f, 7.3f, 99), Draws(99).uniform(1000, -0.1f, 7.3f)));

    // Four literal values pin the sequence down independently of the model above.
    const Values known = shorts.check(56, 36, -1000, 1000, 0);
    EXPECT_EQ(Values(known.begin(), known.begin() + 4), (Values{-998, -739, -576, -193}));
}

TEST(Random, GaussianStreams)
{
    const Stream bytes{zelsRandGauss_8u, zelsRandGaussGetSize_8u, zelsRandGaussInit_8u, zelsRandGaussInitAlloc_8u,
                       zelsRandGaussFree_8u};
    const Stream shorts{zelsRandGauss_16s, zelsRandGaussGetSize_16s, zelsRandGaussInit_16s, zelsRandGaussInitAlloc_16s,
                        zelsRandGaussFree_16s};
    const Stream floats{zelsRandGauss_32f, zelsRandGaussGetSize_32f, zelsRandGaussInit_32f, zelsRandGaussInitAlloc_32f,
                        zelsRandGaussFree_32f};
    EXPECT_TRUE(agree(bytes.check(64, 38, 128, 100, 1), Draws(1).gauss<Zel8u>(1000, 128, 100)));
    // A negative deviation is accepted and mirrors the values about the mean.
    EXPECT_TRUE(agree(shorts.check(64, 39, 500, -20000, 2), Draws(2).gauss<Zel16s>(1000, 500, -20000)));
    EXPECT_TRUE(agree(floats.check(72, 40, 0.3f, 2, 3), Draws(3).gauss(1000, 0.3f, 2.0f)));
}

template <class T>
using DirectRandom = ZelStatus (*)(T*, int, T, T, Zel32u*);

template <class T>
void checkDirectRandom(DirectRandom<T> uniform, DirectRandom<T> gauss)
{
    const T first = T(-3000.7), second = T(20000.1);
    for (int len : {1, 2, 3, 127, 128, 129, 500}) {
        Zel32u seed = Zel32u(len);
        Draws draws(seed);
        Values y = generated<T>(
            len, [&](T* p) { return uniform(p, len, first, second, &seed); }, 1);
        // The direct functions round values in pairs and truncate a single one left over: of 127
        // values, 126 are rounded.
        EXPECT_TRUE(agree(y, draws.uniform(len, first, second, len / 2 * 2)));
        EXPECT_EQ(seed, draws.x.back());

        // The next call restarts the model from the seed handed back, with borrow and the linear
        // generator at their initial values.
        draws = Draws(seed);
        y = generated<T>(
            len, [&](T* p) { return gauss(p, len, first, second, &seed); }, 1);
        EXPECT_TRUE(agree(y, draws.gauss(len, first, second), 3e-11));
        EXPECT_EQ(seed, draws.x.back());
    }
    for (DirectRandom<T> function : {uniform, gauss}) {
        T one;
        Zel32u seed = 5;
        EXPECT_EQ(function(nullptr, 0, 0, 1, &seed), zelErrNullPtr);
        EXPECT_EQ(function(&one, 0, 0, 1, nullptr), zelErrNullPtr);
        EXPECT_EQ(function(&one, 0, 0, 1, &seed), zelErrSize);
        EXPECT_EQ(seed, 5u);
    }
    if constexpr (std::is_floating_point_v<T>) {
        // Bounds whose difference or sum overflows give the values of narrower ones, scaled.
        const T large = std::numeric_limits<T>::max() * T(0.9);
        // With -large the difference of the bounds overflows, with large / 2 their sum does.
        for (T low : {-large, large / 2}) {
            Zel32u seed = 1;
            // A quarter of the bounds stays in range, and multiplying by 4, a power of two, adds
            // no rounding error.
            Values wanted = Draws(seed).uniform<T>(50, low / 4, large / 4);
            for (double& value : wanted) value *= 4;
            EXPECT_TRUE(agree(generated<T>(50, [&](T* p) { return uniform(p, 50, low, large, &seed); }), wanted));
        }
    }
}

TEST(Random, Direct)
{
    checkDirectRandom(zelsRandUniform_Direct_16s, zelsRandGauss_Direct_16s);
    checkDirectRandom(zelsRandUniform_Direct_32f, zelsRandGauss_Direct_32f);
    checkDirectRandom(zelsRandUniform_Direct_64f, zelsRandGauss_Direct_64f);
}

// ---- lines and the Jaehne signal ----

template <class T, class R>
Values line(ZelStatus (*function)(T*, int, R, R), int len, double offset, double slope, size_t gap = 0)
{
    return generated<T>(
        len, [=](T* p) { return function(p, len, R(offset), R(slope)); }, gap);
}

template <class T, class R>
void checkLines(ZelStatus (*ramp)(T*, int, float, float), ZelStatus (*slope)(T*, int, R, R))
{
    // The plus sign makes the limits of 8-bit types print as numbers instead of characters.
    SCOPED_TRACE(testing::Message() << sizeof(T) << " bytes from " << +std::numeric_limits<T>::lowest());
    // Far outside the range of the integer types. In steps of far / 32 the line reaches 0 at
    // element 32, so the longer lengths cross the range.
    const double far = sizeof(T) == 1 ? 0x1p24 : 0x1p33;
    // All sums are exact: lines inside the range, through one end or both, wholly outside, and very steep ones.
    const double cases[][2] = {{0.5, 1},         {20.25, -0.75},     {-300, 12.5},      {300, -12.5},
                               {-70000, 2500},   {70000, -2500},     {-far, far / 32},  {far, -far / 32},
                               {0x1p40, 0x1p20}, {-0x1p40, -0x1p20}, {0x1p40, -0x1p20}, {0, 0x1p41},
                               {0, -0x1p41}};
    for (const auto& c : cases)
        for (int len : {1, 3, 16, 37, 67})
            for (size_t gap : {size_t(0), size_t(1), sizeof(T)}) {
                Values away, even;
                for (int n = 0; n < len; ++n) {
                    away.push_back(halfAway<T>(c[0] + c[1] * n));
                    even.push_back(halfEven<T>(c[0] + c[1] * n));
                }
                // The ramp rounds ties away from zero and the slope rounds them to even: 0.5
                // becomes 1 in one and 0 in the other.
                ASSERT_TRUE(agree(line(ramp, len, c[0], c[1], gap), away)) << c[0] << " " << c[1];
                ASSERT_TRUE(agree(line(slope, len, c[0], c[1], gap), even)) << c[0] << " " << c[1];
            }
    // A slope of zero, even a negative one, fills with the offset rounded away from zero, unlike
    // the sloping lines above.
    for (double offset : {0.5, -2.5, 0x1p40}) EXPECT_EQ(line(slope, 5, offset, -0.0), Values(5, halfAway<T>(offset)));
    // The first element is the offset itself, however steep the line is.
    for (double steep : {1e10, -1e10}) EXPECT_EQ(line(slope, 3, 100, steep)[0], 100);

    Values single;
    // The terms are single precision. The offset is the float just below 0.5, so the first element
    // must be 0, although adding 0.5 in single precision would give 1.
    for (int n = 0; n < 999; ++n) single.push_back(halfAway<T>(float(n) * 0.1f + 0.49999997f));
    EXPECT_TRUE(agree(line(ramp, 999, 0.49999997f, 0.1f), single));

    // Whatever these give, it stays inside the vector.
    for (double offset : {0.0, infinity, -infinity, notANumber})
        for (double step : {0.0, 1e-44, 1.0, infinity, -infinity, notANumber})
            line(ramp, 40, offset, step), line(slope, 40, offset, step);

    T one;
    EXPECT_EQ(ramp(nullptr, 0, 0, 0), zelErrNullPtr);
    EXPECT_EQ(slope(&one, 0, 0, 0), zelErrSize);
}

TEST(Lines, RampsAndSlopes)
{
    checkLines(zelsVectorRamp_8u, zelsVectorSlope_8u);
    checkLines(zelsVectorRamp_8s, zelsVectorSlope_8s);
    checkLines(zelsVectorRamp_16u, zelsVectorSlope_16u);
    checkLines(zelsVectorRamp_16s, zelsVectorSlope_16s);
    checkLines(zelsVectorRamp_32u, zelsVectorSlope_32u);
    checkLines(zelsVectorRamp_32s, zelsVectorSlope_32s);
    checkLines(zelsVectorRamp_32f, zelsVectorSlope_32f);
    checkLines(zelsVectorRamp_64f, zelsVectorSlope_64f);
}

TEST(Lines, LongSlopes)
{
    Values wanted;
    // The line reaches 32767 near element 109223 and stays there.
    for (int n = 0; n < 300000; ++n) wanted.push_back(std::min(n * 0.3, 32767.0));
    for (size_t gap : {0, 1}) // an odd address never comes to a boundary, and must not drift further for that
        EXPECT_TRUE(agree(line(zelsVectorSlope_16s, 300000, 0, 0.3, gap), wanted, 5));

    // The 32-bit integers are summed in double precision, and hide the flags that this raises.
    for (int n = 0; n < 300000; ++n) wanted[n] = 4e9 + n * 0.3;
    // 0.5 for the rounding to integers, and 0.01 for the drift of the sum.
    EXPECT_TRUE(agree(line(zelsVectorSlope_32u, 300000, 4e9, 0.3), wanted, 0.51));
    Zel32s y[20];
    // One flag is raised beforehand: the call must neither clear it nor add the inexact flag that
    // sums of 0.3 raise.
    _MM_SET_EXCEPTION_STATE(_MM_EXCEPT_DIV_ZERO);
    zelsVectorSlope_32s(y, 20, 0.25, 0.3);
    EXPECT_EQ(_MM_GET_EXCEPTION_STATE(), unsigned(_MM_EXCEPT_DIV_ZERO));
}

template <class T>
void checkJaehne(ZelStatus (*jaehne)(T*, int, T))
{
    const T largest = std::is_integral_v<T> ? std::numeric_limits<T>::max() : T(127);
    for (T magn : {T(100), largest})
        for (int len : {1, 4, 9, 333}) { // 4 and 9 hit a peak exactly
            Values wanted;
            for (int n = 0; n < len; ++n) {
                // The phase grows with the square of n. Length 4 reaches pi / 2 at n = 2, and
                // length 9 at n = 3.
                const double sine = sin(pi / 2 / len * n * n);
                // Unsigned types swing by half the magnitude. For 255 the peak of 127.5 would
                // round to 128, so it is held at 127.
                wanted.push_back(std::is_unsigned_v<T> ? std::min<double>(std::round(sine * magn / 2), largest / 2)
                                                       : halfAway<T>(sine * magn));
            }
            // Lifts the unsigned signal until its lowest value is 0.
            const double lift = std::is_unsigned_v<T> ? -*std::min_element(wanted.begin(), wanted.end()) : 0;
            for (double& value : wanted) value += lift;
            EXPECT_TRUE(agree(generated<T>(
                                  len, [=](T* p) { return jaehne(p, len, magn); }, 1),
                              wanted))
                << +magn;
        }
    T one;
    EXPECT_EQ(jaehne(nullptr, 0, T(-1)), zelErrNullPtr);
    EXPECT_EQ(jaehne(&one, 0, T(-1)), zelErrSize);
    // For unsigned types -1 converts to the largest value, which is a valid magnitude.
    EXPECT_EQ(jaehne(&one, 1, T(-1)), std::is_unsigned_v<T> ? zelOk : zelErrJaehneMagn);
}

TEST(Jaehne, AllTypes)
{
    checkJaehne(zelsVectorJaehne_8u);
    checkJaehne(zelsVectorJaehne_8s);
    checkJaehne(zelsVectorJaehne_16u);
    checkJaehne(zelsVectorJaehne_16s);
    checkJaehne(zelsVectorJaehne_32u);
    checkJaehne(zelsVectorJaehne_32s);
    checkJaehne(zelsVectorJaehne_32f);
    checkJaehne(zelsVectorJaehne_64f);
    // Worked through: the halved sine gives 0, 19, 50, -19, and lifting by 19 gives 19, 38, 69, 0.
    EXPECT_EQ(generated<Zel8u>(4, [](Zel8u* p) { return zelsVectorJaehne_8u(p, 4, 100); }), (Values{19, 38, 69, 0}));
}

} // namespace
