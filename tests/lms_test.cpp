// LMS filters against their formulas, and the Cauchy functions.
#include "tests/support/numbers.h"

#include <algorithm>
#include <cmath>

using namespace zt;

namespace {

// The single-step functions take a delay line of 2 * n samples whose halves hold the same ring.
// The tests build one here and expect both halves to be equal still after the steps.
template <class T>
std::vector<T> twice(const std::vector<T>& v)
{
    std::vector<T> both = v;
    for (const T& x : v) both.push_back(x);
    return both;
}

// The ring that has these samples, oldest first, from `index` on.
template <class T>
std::vector<T> asRing(const T* oldest, int n, int index)
{
    std::vector<T> ring(n);
    // The sample at `index` is the oldest and the next to be overwritten; the newest lies just
    // before it, modulo n. With n = 3 and an index of 2, oldest[0] goes to slot 2, oldest[1] to 0
    // and oldest[2] to 1.
    for (int k = 0; k < n; ++k) ring[(index + k) % n] = oldest[k];
    return ring;
}

// ---- single rate ----

template <class T, class State>
struct Lms {
    // One table per sample type lets the same test body run on both. `one` has no state: it works
    // on taps, line and index that the caller owns and passes again for the next step.
    ZelStatus (*create)(State**, const Zel32f*, int, const T*, int);
    ZelStatus (*release)(State*);
    ZelStatus (*filter)(const T*, const T*, T*, int, Zel32f, State*);
    ZelStatus (*getTaps)(const State*, Zel32f*);
    ZelStatus (*getLine)(const State*, T*, int*);
    ZelStatus (*setLine)(State*, const T*, int);
    ZelStatus (*one)(T, T, T*, Zel32f*, int, Zel32f, T*, int*);
    // A tap correction is mu times an error times a sample, so the test divides mu by the square
    // of this scale to get comparable steps for both types.
    float fullScale;
};
const Lms<Zel32f, ZelsFIRLMSState_32f> floats = {
    zelsFIRLMSInitAlloc_32f,  zelsFIRLMSFree_32f,       zelsFIRLMS_32f,           zelsFIRLMSGetTaps_32f,
    zelsFIRLMSGetDlyLine_32f, zelsFIRLMSSetDlyLine_32f, zelsFIRLMSOne_Direct_32f, 1};
const Lms<Zel16s, ZelsFIRLMSState32f_16s> shorts = {
    zelsFIRLMSInitAlloc32f_16s,  zelsFIRLMSFree32f_16s,       zelsFIRLMS32f_16s,           zelsFIRLMSGetTaps32f_16s,
    zelsFIRLMSGetDlyLine32f_16s, zelsFIRLMSSetDlyLine32f_16s, zelsFIRLMSOne_Direct32f_16s, 32768};

// Single steps are held against the model first; their outputs and taps then serve as the expected
// bits for the block function, so the first part has to run before the second.
template <class T, class State>
void followsTheRecursion(const Lms<T, State>& f)
{
    // 79 and 80 lie on either side of the length from which the state reports a moving index after
    // filtering.
    for (int n : {1, 3, 4, 7, 16, 21, 79, 80, 131}) {
        SCOPED_TRACE(n);
        const int len = 700, start = n - 1;
        const float mu = 0.2f / n / (f.fullScale * f.fullScale);
        // The first n samples are the history that fills the ring, and the inputs start at x[n].
        // The first step thus overwrites x[0], which sits at `start`.
        const std::vector<T> x = random<T>(n + len, 1), ref = random<T>(len, 2), ring = asRing(x.data(), n, start);
        std::vector<float> h = random<float>(n, 3);
        for (float& tap : h) tap /= n;

        // Single steps, beside the formula in double precision.
        std::vector<double> model(h.begin(), h.end());
        std::vector<T> y(len);
        // Direct steps keep the taps in the order of the line, the one for the oldest sample
        // first, while model[j] belongs to the sample j steps back. Hence the reversal here and
        // again in the comparison with getTaps, which uses the order of `create`.
        Vector<float> taps(reversed(h), n % 3);
        Vector<T> line(twice(ring), n % 2);
        int index = start;
        for (int i = 0; i < len; ++i) {
            double sum = 0;
            for (int j = 0; j < n; ++j) sum += model[j] * x[n + i - j];
            for (int j = 0; j < n; ++j) model[j] += 2 * mu * (ref[i] - sum) * x[n + i - j];
            ASSERT_EQ(f.one(x[n + i], ref[i], &y[i], taps, n, mu, line, &index), zelOk);
            // Clamped only after the model has learnt from the sum, because the filter takes its
            // error before it rounds or saturates the output.
            if (std::is_integral_v<T>) sum = std::clamp(sum, -32768., 32767.);
            // Rounding to an integer costs up to 0.5; the other 0.05 is left for single precision
            // in the sum.
            ASSERT_NEAR(y[i], sum, std::is_integral_v<T> ? 0.55 : 2e-6) << i;
        }
        EXPECT_EQ(index, (start + len) % n);
        EXPECT_EQ(line.values(), twice(asRing(&x[len], n, index)));

        // Blocks give the same bits, also in place.
        for (int inPlace : {0, 1, 2}) {
            State* state;
            ASSERT_EQ(f.create(&state, h.data(), n, ring.data(), start), zelOk);
            // Fresh copies for each pass, as the filter overwrites the source in pass 1 and the
            // reference in pass 2.
            Vector<T> src(std::vector<T>(x.begin() + n, x.end()), inPlace), wanted(ref, inPlace), apart(len, inPlace);
            const Vector<T>& dst = inPlace == 1 ? src : inPlace == 2 ? wanted : apart;
            int done = 0;
            // Together these are the 700 samples of `len`. Blocks of 1 and 2 are shorter than each
            // ring but that of one tap, and 600 is longer than the longest ring.
            for (int block : {1, 2, 600, 97}) {
                ASSERT_EQ(f.filter(src + done, wanted + done, dst + done, block, mu, state), zelOk);
                done += block;
                Vector<T> kept(n);
                EXPECT_EQ(f.getLine(state, kept, &index), zelOk);
                // Below 80 taps the ring comes back with its oldest sample in front. From 80 on
                // the index moves with the samples: for 80 taps it is 0 after the first block and
                // 2 after the second.
                EXPECT_EQ(index, n < 80 ? 0 : (start + done) % n);
                EXPECT_EQ(kept.values(), asRing(&x[done], n, index));
            }
            EXPECT_EQ(dst.values(), y);
            Vector<float> adapted(n, 1);
            EXPECT_EQ(f.getTaps(state, adapted), zelOk);
            EXPECT_EQ(adapted.values(), reversed(taps.values()));
            EXPECT_EQ(f.release(state), zelOk);
        }
    }
}

TEST(Lms, FollowsTheRecursion)
{
    followsTheRecursion(floats);
    followsTheRecursion(shorts);
}

TEST(Lms, LearnsAnUnknownFilterByExactUpdates)
{
    const int n = 23, len = 3000;
    const float mu = 0.03f;
    const std::vector<float> unknown = random<float>(n, 5), x = random<float>(n + len, 6);
    std::vector<float> ref(len), y(len), taps(n), model(n);
    // The reference is what the unknown filter gives for x, so the error can shrink towards zero
    // and the taps can reach `unknown`.
    for (int i = 0; i < len; ++i)
        for (int j = 0; j < n; ++j) ref[i] += unknown[j] * x[n + i - j];
    ZelsFIRLMSState_32f* state;
    // Without taps the state starts from zeros, as `model` does.
    ASSERT_EQ(floats.create(&state, nullptr, n, x.data(), 0), zelOk);
    floats.filter(&x[n], ref.data(), y.data(), len, mu, state);
    floats.getTaps(state, taps.data());
    floats.release(state);
    // Repeats the updates with the filter's own outputs, so rounding inside its sums has no
    // influence. The order counts to the last bit: the error times the doubled mu, then the
    // product with the sample, then the addition to the tap.
    for (int i = 0; i < len; ++i)
        for (int j = 0; j < n; ++j) model[j] += x[n + i - j] * ((ref[i] - y[i]) * (mu + mu));
    EXPECT_EQ(taps, model);
    for (int j = 0; j < n; ++j) EXPECT_NEAR(taps[j], unknown[j], 1e-5);
}

TEST(Lms, RoundsAndSaturatesOnlyTheOutput)
{
    const std::pair<float, int> cases[] = {{2.5f, 2}, {3.5f, 4}, {1e10f, 32767}, {-1e10f, -32768}, {NAN, -32768}};
    for (auto [sum, expected] : cases) {
        Zel16s y, line[2] = {};
        float tap = sum;
        int index = 0;
        // The tap changes by 2 * 0.5 * (0 - sum) * 1, so 2.5 becomes 0. An error taken from the
        // rounded output 2 would leave 0.5.
        shorts.one(1, 0, &y, &tap, 1, 0.5f, line, &index);
        EXPECT_EQ(y, expected);
        EXPECT_TRUE(tap == 0 || std::isnan(sum)) << "the error comes from the sum itself";
    }
}

// Several arguments are wrong at once in many of these calls, so the status tells which one is
// checked first. Refused calls must leave state and heap as they were.
template <class T, class State>
void keepsItsStateSafe(const Lms<T, State>& f)
{
    T ring[3] = {1, 2, 3}, got[3], y;
    float taps[3];
    int index;
    State* state = nullptr;
    EXPECT_EQ(f.create(nullptr, nullptr, 0, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(f.create(&state, nullptr, 0, nullptr, -1), zelErrSize);
    EXPECT_EQ(f.create(&state, nullptr, INT32_MAX, nullptr, 0), zelErrMemAlloc);
    // The index is refused before memory is asked for, so the armed failure is still there for the
    // call after it.
    heap::failAt(1);
    EXPECT_EQ(f.create(&state, nullptr, 3, nullptr, 3), zelErrDlyIndex);
    EXPECT_EQ(f.create(&state, nullptr, 3, nullptr, 0), zelErrMemAlloc);
    EXPECT_EQ(state, nullptr);

    ASSERT_EQ(f.create(&state, nullptr, 3, nullptr, 1), zelOk);
    const auto holds = [&](std::vector<T> samples, int at) {
        return f.getLine(state, got, &index) == zelOk && std::vector<T>(got, got + 3) == samples && index == at;
    };
    EXPECT_TRUE(holds({0, 0, 0}, 1));
    EXPECT_EQ(f.setLine(state, ring, 2), zelOk);
    // Just below and just above the valid 0 to 2. `one` has to refuse before it touches the taps,
    // which hold no values yet, or the second half of a line, which `ring` doesn't have.
    for (int outside : {-1, 3}) {
        EXPECT_EQ(f.setLine(state, nullptr, outside), zelErrDlyIndex);
        EXPECT_EQ(f.one(0, 0, &y, taps, 3, 0, ring, &outside), zelErrDlyIndex);
    }
    EXPECT_TRUE(holds({1, 2, 3}, 2));
    EXPECT_EQ(f.one(0, 0, nullptr, taps, 0, 0, ring, &index), zelErrNullPtr);
    EXPECT_EQ(f.one(0, 0, &y, taps, 0, 0, ring, &index), zelErrSize);

    // The first word of a state tells its kind. Each table gets a value here that its own
    // functions refuse.
    Zel32s otherKind = std::is_integral_v<T> ? 0x4C4D5331 : 0x4C4D5300;
    alignas(16) Zel32s words[16] = {otherKind};
    State* other = reinterpret_cast<State*>(words);
    // Null pointers are reported first, then sizes, then the kind; the index of setLine comes
    // after the kind.
    EXPECT_EQ(f.filter(ring, nullptr, got, 0, 0, other), zelErrNullPtr);
    EXPECT_EQ(f.filter(ring, ring, got, 0, 0, other), zelErrSize);
    EXPECT_EQ(f.filter(ring, ring, got, 3, 0, other), zelErrKindMismatch);
    EXPECT_EQ(f.getTaps(other, nullptr), zelErrNullPtr);
    EXPECT_EQ(f.getTaps(other, taps), zelErrKindMismatch);
    EXPECT_EQ(f.getLine(other, got, &index), zelErrKindMismatch);
    EXPECT_EQ(f.setLine(other, ring, 9), zelErrKindMismatch);
    // A refused release must not free the block, which lies on the stack.
    EXPECT_EQ(f.release(other), zelErrKindMismatch);
    EXPECT_EQ(f.release(nullptr), zelErrNullPtr);
    EXPECT_EQ(f.release(state), zelOk);
    EXPECT_EQ(heap::held(), 0);
}

TEST(Lms, KeepsItsStateSafe)
{
    keepsItsStateSafe(floats);
    keepsItsStateSafe(shorts);
}

TEST(Lms, NormalisedStepIsExact)
{
    for (int n : {1, 3, 4, 9, 30, 128})
        for (Zel32s mu : {16384, INT32_MAX}) { // the second drives taps and outputs to their limits
            std::vector<Zel16s> x = random<Zel16s>(2 * n + 60, n), ref = random<Zel16s>(x.size(), 2);
            // For i = 2 * n + 19 the window is x[n + 20] to x[2 * n + 19], zeros throughout. Its
            // energy is 0, and the taps must stay as they are.
            std::fill_n(x.begin() + n + 20, n, 0); // one silent window
            std::vector<Zel32s> model = random<Zel32s>(n, 3);
            for (Zel32s& tap : model) tap /= 1 << 18;
            Vector<Zel32s> taps(model, n % 2);
            Vector<Zel16s> line(twice(asRing(x.data(), n, 0)));
            int index = 0;
            for (size_t i = n; i < x.size(); ++i) {
                // Window and taps are both in the order of the line, oldest first, so the taps are
                // compared without reversal.
                const Zel16s* window = &x[i + 1 - n];
                double sum = 0, energy = 0;
                // A tap has a magnitude of up to 2^31 and a sample of up to 2^15, so 128 products
                // add up to 2^53 at most and the double stays exact.
                for (int k = 0; k < n; ++k) sum += double(model[k]) * window[k], energy += window[k] * window[k];
                // Adding window * gain to the taps moves the output for the same window by gain *
                // energy / 32768 = mu * error / 32768, half of the error for a mu of 16384. The
                // reciprocal is rounded before it is multiplied, and the exact comparison of the
                // taps depends on that order.
                const double gain = energy > 0 ? mu * (ref[i] - sum / 32768) * (1 / energy) : 0;
                for (int k = 0; k < n; ++k)
                    model[k] = Zel32s(std::rint(std::clamp(model[k] + window[k] * gain, -0x1p31, 0x1p31 - 1)));
                Zel16s y = 77;
                ASSERT_EQ(zelsFIRLMSOne_DirectQ15_16s(x[i], ref[i], &y, taps, n, mu, line, &index), zelOk);
                ASSERT_EQ(y, std::rint(std::clamp(sum / 32768, -32768., 32767.))) << n << " " << i;
                ASSERT_EQ(taps.values(), model) << n << " " << i;
            }
        }
}

// ---- multi-rate ----

template <class T, class Tap, class State>
struct MultiRate {
    // After the ring and its index, `create` takes the spacing between taps, the delay of the
    // update and mu. The ring has n * spacing + delay samples.
    ZelStatus (*create)(State**, const Tap*, int, const T*, int, int, int, Zel32s);
    ZelStatus (*release)(State*);
    ZelStatus (*put)(T, State*);
    ZelStatus (*one)(Tap*, const State*);
    ZelStatus (*oneVal)(T, Tap*, State*);
    ZelStatus (*update)(Tap, State*);
    ZelStatus (*setMu)(State*, Zel32s);
    ZelStatus (*getTaps)(const State*, Tap*);
    ZelStatus (*setTaps)(State*, const Tap*);
    ZelStatus (*tapsPointer)(State*, Tap**);
    ZelStatus (*getLine)(const State*, T*, int*);
    ZelStatus (*setLine)(State*, const T*, int);
    ZelStatus (*getSample)(const State*, T*, int);
};
const MultiRate<Zel16s, Zel32s, ZelsFIRLMSMRState32s_16s> reals = {
    zelsFIRLMSMRInitAlloc32s_16s,  zelsFIRLMSMRFree32s_16s,
    zelsFIRLMSMRPutVal32s_16s,     zelsFIRLMSMROne32s_16s,
    zelsFIRLMSMROneVal32s_16s,     zelsFIRLMSMRUpdateTaps32s_16s,
    zelsFIRLMSMRSetMu32s_16s,      zelsFIRLMSMRGetTaps32s_16s,
    zelsFIRLMSMRSetTaps32s_16s,    zelsFIRLMSMRGetTapsPointer32s_16s,
    zelsFIRLMSMRGetDlyLine32s_16s, zelsFIRLMSMRSetDlyLine32s_16s,
    zelsFIRLMSMRGetDlyVal32s_16s};
const MultiRate<Zel16sc, Zel32sc, ZelsFIRLMSMRState32sc_16sc> complexes = {
    zelsFIRLMSMRInitAlloc32sc_16sc,  zelsFIRLMSMRFree32sc_16sc,
    zelsFIRLMSMRPutVal32sc_16sc,     zelsFIRLMSMROne32sc_16sc,
    zelsFIRLMSMROneVal32sc_16sc,     zelsFIRLMSMRUpdateTaps32sc_16sc,
    zelsFIRLMSMRSetMu32sc_16sc,      zelsFIRLMSMRGetTaps32sc_16sc,
    zelsFIRLMSMRSetTaps32sc_16sc,    zelsFIRLMSMRGetTapsPointer32sc_16sc,
    zelsFIRLMSMRGetDlyLine32sc_16sc, zelsFIRLMSMRSetDlyLine32sc_16sc,
    zelsFIRLMSMRGetDlyVal32sc_16sc};

// The model is complex and has 64 bits; real numbers have no imaginary part, and 32 bits are kept.
template <class T>
Zel64sc wide(T x)
{
    const auto [re, im] = partsOf<Zel64s>(x);
    return {re, im};
}

template <class T, class Tap, class State>
void wrapsLikeTheFormulas(const MultiRate<T, Tap, State>& f, int n, int spacing, int delay)
{
    SCOPED_TRACE(testing::Message() << n << " taps, spacing " << spacing << ", delay " << delay);
    // There are more inputs than slots, so each slot is overwritten at least once and the index
    // passes the end of the ring.
    const int ringLen = n * spacing + delay, len = ringLen + 9, start = ringLen / 2;
    std::vector<T> x = random<T>(ringLen + len, n);
    std::vector<Tap> h = random<Tap>(n, 2), errors = random<Tap>(len, 3), taps(n);
    // Extremes make the sums wrap: the upper half of a tap of INT32_MIN times -32768 is 2^30, and
    // two such products in an imaginary part make 2^31, which 32 bits keep as INT32_MIN.
    for (size_t i = 0; i < x.size(); i += 5) x[i] = fromParts<T>(-32768, -32768);
    h[0] = fromParts<Tap>(INT32_MIN, INT32_MIN);
    // With a mu of 1, the steps -65536, 65535, 32768, -32768, 1 and 0.
    errors[0] = fromParts<Tap>(INT32_MIN, INT32_MIN), errors[1] = fromParts<Tap>(INT32_MAX - 16384, 1 << 30);
    errors[2] = fromParts<Tap>(1 << 30, -(1 << 30)), errors[3] = fromParts<Tap>(16384, -16384);

    State* state;
    Zel32s mu = 1;
    // The ring is a temporary that ends with this statement, so the test relies on the state to
    // hold a copy.
    ASSERT_EQ(f.create(&state, h.data(), n, asRing(x.data(), ringLen, start).data(), start, spacing, delay, mu), zelOk);
    for (int i = 0; i < len; ++i) {
        const T* newest = &x[ringLen + i];
        Tap y;
        ASSERT_EQ(i % 2 ? f.oneVal(*newest, &y, state) : f.put(*newest, state) | f.one(&y, state), zelOk);
        // Changed after the output and before the update, so errors[6] is already scaled with the
        // new mu, in the state as in the model.
        if (i == 6) f.setMu(state, mu = -12345);
        ASSERT_EQ(f.update(errors[i], state), zelOk);
        // The product is cut to 32 bits before the shift, which rounds down once the half is
        // added: an error of 100 with a mu of -12345 gives (-1234500 + 16384) >> 15 = -38.
        const Zel64sc e = wide(errors[i]), s = {Zel32s(e.re * mu + 16384) >> 15, Zel32s(e.im * mu + 16384) >> 15};
        int64_t re = 0, im = 0;
        for (int j = 0; j < n; ++j) {
            // The output uses the sample j * spacing before the newest, the update the one `delay`
            // further back. The farthest is delay + (n - 1) * spacing back, which the ring still
            // holds.
            const Zel64sc t = wide(h[j]), now = wide(newest[-j * spacing]), then = wide(newest[-delay - j * spacing]);
            // Only the upper 16 bits of a tap count for the output, while the update below works
            // on all 32.
            re += (t.re >> 16) * now.re - (t.im >> 16) * now.im;
            im += (t.re >> 16) * now.im + (t.im >> 16) * now.re;
            // Adds the step times the conjugate of the delayed sample.
            h[j] = fromParts<Tap>(t.re + s.re * then.re + s.im * then.im, t.im + s.im * then.re - s.re * then.im);
        }
        ASSERT_TRUE(same(y, fromParts<Tap>(re, im))) << i;
        f.getTaps(state, taps.data());
        ASSERT_TRUE(sameBits(taps, h)) << i;
    }

    Vector<T> ring(ringLen, 1);
    int index;
    EXPECT_EQ(f.getLine(state, ring, &index), zelOk);
    EXPECT_EQ(index, (start + len) % ringLen);
    EXPECT_TRUE(sameBits(ring.values(), asRing(&x[len], ringLen, index)));
    for (int k = 0; k < ringLen; ++k) {
        T sample;
        EXPECT_EQ(f.getSample(state, &sample, k), zelOk);
        // Position 0 is the sample under the last tap; the next ones are newer, and after the
        // newest comes the oldest. With 2 taps, spacing 3 and delay 5, position 0 is offset 7 of
        // 11, position 3 the newest at 10 and position 4 the oldest at 0.
        EXPECT_TRUE(same(sample, x[len + (delay + spacing - 1 + k) % ringLen]));
    }
    f.release(state);
}

TEST(MultiRateLms, WrapsLikeTheFormulas)
{
    for (int n : {1, 2, 4, 7, 13})
        for (int spacing : {1, 2, 3})
            for (int delay : {0, 5}) {
                wrapsLikeTheFormulas(reals, n, spacing, delay);
                wrapsLikeTheFormulas(complexes, n, spacing, delay);
            }
}

template <class T, class Tap, class State>
void givesAccessAndChecks(const MultiRate<T, Tap, State>& f)
{
    State* state = nullptr;
    EXPECT_EQ(f.create(nullptr, nullptr, 0, nullptr, 0, 1, 0, 0), zelErrNullPtr);
    // Columns are taps, index, spacing and delay. An index of 7 is one past a ring of 2 * 3 + 1
    // samples. The last row has 65536 * 65537 = 2^32 + 65536 samples, which in 32 bits would pass
    // for 65536.
    const int refused[][4] = {{0, 0, 1, 5}, {2, 0, 0, 5},  {2, -1, 1, 0},
                              {2, 7, 3, 1}, {2, 0, 3, -1}, {65536, 0, 65537, 0}};
    for (const auto& [n, index, spacing, delay] : refused)
        EXPECT_EQ(f.create(&state, nullptr, n, nullptr, index, spacing, delay, 0), zelErrSize);
    EXPECT_EQ(f.create(&state, nullptr, 1, nullptr, 0, 1 << 30, 0, 0), zelErrMemAlloc);
    heap::failAt(1);
    EXPECT_EQ(f.create(&state, nullptr, 2, nullptr, 0, 1, 0, 0), zelErrMemAlloc);
    EXPECT_EQ(state, nullptr);

    ASSERT_EQ(f.create(&state, nullptr, 2, nullptr, 0, 1, 0, 0), zelOk);
    // Shifted by 16, the taps count as 1 and 10 in the output.
    Tap y, *own, taps[2] = {fromParts<Tap>(1 << 16, 0), fromParts<Tap>(10 << 16, 0)};
    T ring[2] = {fromParts<T>(3, 0), fromParts<T>(4, 0)};
    const auto output = [&] { return f.one(&y, state) == zelOk ? wide(y).re : -1; };
    f.setTaps(state, taps);
    EXPECT_EQ(output(), 0);
    f.setLine(state, ring, 1);
    EXPECT_EQ(f.setLine(state, nullptr, 2), zelErrDlyIndex);
    EXPECT_EQ(f.oneVal(ring[0], nullptr, state), zelErrNullPtr);
    // Index 1 makes ring[1] the oldest and ring[0] the newest: 1 * 3 + 10 * 4 = 43. The two
    // refused calls before it must have stored nothing.
    EXPECT_EQ(output(), 43);
    ASSERT_EQ(f.tapsPointer(state, &own), zelOk);
    // The pointer leads to the live taps, the last tap first: own[0] belongs to the older sample,
    // so 1 * 3 + 20 * 4 = 83.
    own[0] = fromParts<Tap>(20 << 16, 0);
    EXPECT_EQ(output(), 83);
    f.setTaps(state, nullptr);
    EXPECT_EQ(output(), 0);
    EXPECT_EQ(f.getSample(state, ring, 2), zelErrBadArg);
    EXPECT_EQ(f.getSample(state, ring, -1), zelErrBadArg);

    alignas(16) Zel32s words[16] = {std::is_integral_v<T> ? 0x4C4D5343 : 0x4C4D5352};
    int index;
    // The state is checked before the other arguments, so the index of -1 in the last two calls
    // doesn't decide the result.
    for (State* bad : {reinterpret_cast<State*>(words), static_cast<State*>(nullptr)})
        for (ZelStatus status :
             {f.release(bad), f.put(ring[0], bad), f.one(&y, bad), f.oneVal(ring[0], &y, bad), f.update(y, bad),
              f.setMu(bad, 0), f.getTaps(bad, taps), f.setTaps(bad, taps), f.tapsPointer(bad, &own),
              f.getLine(bad, ring, &index), f.setLine(bad, ring, -1), f.getSample(bad, ring, -1)})
            EXPECT_EQ(status, bad ? zelErrKindMismatch : zelErrNullPtr);
    EXPECT_EQ(f.release(state), zelOk);
    EXPECT_EQ(heap::held(), 0);
}

TEST(MultiRateLms, GivesAccessAndChecks)
{
    givesAccessAndChecks(reals);
    givesAccessAndChecks(complexes);
}

// ---- Cauchy functions ----

TEST(Cauchy, ValueAndDerivatives)
{
    const float c = 0.3f;
    for (int n : {1, 9, 37}) {
        const std::vector<float> x = random<float>(n);
        Vector<float> value(x, n % 4), slope(x), first(x, 2), second(n);
        ASSERT_EQ(zelsCauchy_32f_I(value, n, c), zelOk);
        ASSERT_EQ(zelsCauchyD_32f_I(slope, n, c), zelOk);
        ASSERT_EQ(zelsCauchyDD2_32f_I(first, second, n, c), zelOk);
        for (int i = 0; i < n; ++i) {
            const float d = x[i] * x[i] + c * c;
            EXPECT_NEAR(value.at(i), std::log1p(std::pow(double(x[i]) / c, 2)) / 2, 3e-7);
            // One function divides, the other multiplies by the rounded reciprocal. Their first
            // derivatives may differ in the last bit, so each has its own formula here.
            EXPECT_EQ(slope.at(i), x[i] / d);
            EXPECT_EQ(first.at(i), x[i] * (1 / d));
            EXPECT_EQ(second.at(i), (1 / d) * (1 / d) * (c * c - x[i] * x[i]));
        }
    }
}

TEST(Cauchy, DerivativesVanishWhereSquaresOverflow)
{
    // The square of 1e20 is beyond float, so the plain formula for the second derivative would
    // meet 0 * infinity or infinity - infinity and give NaN; zero is expected instead.
    const std::pair<float, float> cases[] = {{1e20f, 1}, {-3e38f, 1}, {1, 1e20f}, {1e20f, 1e20f}};
    for (auto [x, c] : cases) {
        std::vector<float> slope(9, x), first = slope, second(9, 7);
        zelsCauchyD_32f_I(slope.data(), 9, c);
        zelsCauchyDD2_32f_I(first.data(), second.data(), 9, c);
        for (const auto& result : {slope, first, second}) EXPECT_EQ(result, std::vector<float>(9)) << x << " " << c;
    }
}

TEST(Cauchy, Checks)
{
    float x = 2, y;
    for (auto f : {zelsCauchy_32f_I, zelsCauchyD_32f_I}) {
        // Null is reported before a bad length, and that before a c that isn't positive.
        EXPECT_EQ(f(nullptr, 0, 0), zelErrNullPtr);
        EXPECT_EQ(f(&x, 0, 0), zelErrSize);
        EXPECT_EQ(f(&x, 1, 0), zelErrCauchyParam);
    }
    EXPECT_EQ(zelsCauchyDD2_32f_I(&x, nullptr, 0, 0), zelErrNullPtr);
    EXPECT_EQ(zelsCauchyDD2_32f_I(&x, &y, 1, -1), zelErrCauchyParam);
    EXPECT_EQ(x, 2);
}

} // namespace
