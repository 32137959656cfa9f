// The wavelet filter banks against models that keep the whole stream.
#include "tests/support/numbers.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <limits>

using namespace zt;

namespace {

using Floats = std::vector<float>;

// In the forward direction, output m covers the samples up to 2m - offset, so -1 reaches the
// second sample of pair m and larger offsets look further back. The inverse model takes the
// absolute value as its delay.
struct Band {
    Floats taps;
    int offset;
    int len() const { return int(taps.size()); }
};

template <class S>
struct Kind {
    // The state of this kind has to carry this number in its first 32 bits; expectLifeCycle reads
    // it there.
    Zel32s id;
    ZelStatus (*initAlloc)(S**, const float*, int, int, const float*, int, int);
    ZelStatus (*free)(S*);
    ZelStatus (*get)(const S*, float*, float*);
    ZelStatus (*set)(S*, const float*, const float*);
};
#define KIND(Dir, Types, id)                                                                                           \
    const Kind<ZelsWT##Dir##State_##Types> Dir##_##Types = {                                                           \
        id, zelsWT##Dir##InitAlloc_##Types, zelsWT##Dir##Free_##Types, zelsWT##Dir##GetDlyLine_##Types,                \
        zelsWT##Dir##SetDlyLine_##Types}
KIND(Fwd, 32f, 41);
KIND(Fwd, 8u32f, 42);
KIND(Fwd, 8s32f, 43);
KIND(Fwd, 16u32f, 44);
KIND(Fwd, 16s32f, 45);
KIND(Inv, 32f, 50);
KIND(Inv, 32f8u, 51);
KIND(Inv, 32f8s, 52);
KIND(Inv, 32f16u, 53);
KIND(Inv, 32f16s, 54);

template <class S>
class State {
public:
    // S is deduced from the kind, so callers can write State without arguments. Fatal assertions
    // cannot be used in a constructor, so a failed allocation is recorded and the test goes on.
    State(const Kind<S>& kind, const Band& low, const Band& high) : kind(kind)
    {
        EXPECT_EQ(kind.initAlloc(&state, Vector<float>(low.taps, 1), low.len(), low.offset, Vector<float>(high.taps),
                                 high.len(), high.offset),
                  zelOk);
    }
    ~State() { EXPECT_EQ(kind.free(state), zelOk); }
    operator S*() const { return state; }

private:
    // Held by reference for the destructor, so the kind must outlive the state, as the constants
    // above do.
    const Kind<S>& kind;
    S* state = nullptr;
};

// Products of a window, oldest sample first, summed in double precision as the first outputs of a run are.
float wideSum(const Floats& terms)
{
    // The stream tests compare floats exactly, so the order of additions matters. Terms go round
    // eight partial sums, which are joined in a fixed order, and the rest follow one by one: of 20
    // terms, 16 fill the partial sums twice and the last 4 are added singly.
    double s[8] = {};
    const size_t whole = terms.size() / 8 * 8;
    for (size_t j = 0; j < whole; ++j) s[j % 8] += terms[j];
    double sum = ((s[0] + s[2]) + (s[4] + s[6])) + ((s[1] + s[3]) + (s[5] + s[7]));
    for (size_t j = whole; j < terms.size(); ++j) sum += terms[j];
    return float(sum);
}

// A band with all that it has ever been given, its first delay line included.
struct Model : Band {
    Floats stream;
    // Fixed for the life of the model, while the stream grows with each call.
    size_t lineLen;

    Model(const Band& band, int kept) : Band(band), stream(random<float>(size_t(kept), 9)), lineLen(size_t(kept)) {}
    Floats line() const { return {stream.end() - ptrdiff_t(lineLen), stream.end()}; }
    // Returns the first of the new samples. Older ones lie at negative indices, as far back as the
    // first delay line goes. The pointer holds only until the next append, which may move the
    // stream.
    const float* append(const Floats& x)
    {
        stream.insert(stream.end(), x.begin(), x.end());
        return stream.data() + stream.size() - x.size();
    }

    Floats analyse(const Floats& samples)
    {
        const float* x = append(samples);
        Floats y;
        for (int m = 0; 2 * m < int(samples.size()); ++m) {
            // The outputs form up to two runs: windows that end before this call's samples, and
            // those that reach them. A window that starts before its run is summed in double. With
            // 5 taps and offset 6, windows start at -10, -8, -6, -4, -2, 0: the first two fall
            // short of -6 and the next two of 0, so outputs 0, 1, 3 and 4 are wide, while 2 and
            // those from 5 on are not.
            const int last = 2 * m - offset, first = last - len() + 1, runStart = last < 0 ? -offset : 0;
            Floats terms;
            float sums[2] = {};
            for (int j = 0; j < len(); ++j) {
                // The newest sample meets taps[0]. Each product is rounded to float before either
                // kind of sum sees it.
                terms.push_back(x[first + j] * taps[size_t(len() - 1 - j)]);
                // Inside a run, even and odd terms are summed apart in float and joined at the
                // end; one running sum could round differently.
                sums[j % 2] += terms.back();
            }
            y.push_back(first < runStart ? wideSum(terms) : sums[0] + sums[1]);
        }
        return y;
    }

    Floats synthesise(const Floats& samples)
    {
        const float* x = append(samples);
        // wide is the length, lowered by one if its parity differs from that of the delay: 5 taps
        // give 4 for an even delay and 5 for an odd one.
        const int delay = std::abs(offset), phase = delay % 2, wide = len() - (phase ^ len() % 2);
        Floats y;
        for (int k = 0; k < 2 * int(samples.size()); ++k) {
            Floats terms;
            float sum = 0;
            // Counting the taps down takes the oldest sample first. Only taps that land on an
            // input sample count, as the zeros between samples are skipped. The difference is even
            // here, so halving it is exact for negative values too.
            for (int j = len() - 1; j >= 0; --j)
                if ((k - delay - j) % 2 == 0) {
                    terms.push_back(x[(k - delay - j) / 2] * taps[size_t(j)]);
                    sum += terms.back();
                }
            // The count starts again at the even part of the delay. With 5 taps and delay 6,
            // outputs 0 to 3 and 6 to 9 are summed in double, while 4, 5 and those from 10 on are
            // summed in float.
            const int inRun = k < delay - phase ? k : k - (delay - phase);
            y.push_back(inRun < wide ? wideSum(terms) : sum);
        }
        return y;
    }
};

// Calls test(low, high) so that every length meets every offset. The longest ones exceed most of the calls.
template <class Test>
void forManyBands(Test test)
{
    for (int len : {1, 2, 3, 4, 5, 8, 9, 20, 37})
        for (int offset : {-1, 0, 1, 2, 3, 6, 41, 150}) {
            SCOPED_TRACE(testing::Message() << len << " taps, offset " << offset);
            const Band band = {random<float>(size_t(len), 3), offset}, other = {random<float>(6, 4), len % 3};
            // Odd offsets, -1 among them, try the band as the low one and even offsets as the high
            // one, so both places are covered without doubling the runs.
            offset % 2 ? test(band, other) : test(other, band);
        }
}
// Pairs per call, 400 in total. The buffers of the round trip test are sized for that sum, so
// change them together.
constexpr size_t calls[] = {1, 1, 2, 3, 19, 1, 4, 40, 7, 300, 1, 21};

template <class S>
void expectLines(const Kind<S>& kind, S* state, const Floats& low, const Floats& high)
{
    Vector<float> foundLow(low.size(), 1), foundHigh(high.size());
    ASSERT_EQ(kind.get(state, foundLow, foundHigh), zelOk);
    ASSERT_EQ(foundLow.values(), low);
    ASSERT_EQ(foundHigh.values(), high);
}

template <class S>
void startStream(const Kind<S>& kind, S* state, const Model& low, const Model& high)
{
    // A new state must start with lines of zeros. Only then are the model's random lines loaded,
    // so that the first outputs depend on them.
    expectLines(kind, state, Floats(low.lineLen), Floats(high.lineLen));
    ASSERT_EQ(kind.set(state, Vector<float>(low.line()), Vector<float>(high.line(), 3)), zelOk);
}

TEST(Wavelet, ForwardStream)
{
    forManyBands([](const Band& a, const Band& b) {
        const State state(Fwd_32f, a, b);
        // Output 0 looks back len + offset - 1 samples: 10 for 5 taps and offset 6. One tap at
        // offset -1 would give -1, hence the floor of zero.
        Model low(a, std::max(a.len() + a.offset - 1, 0)), high(b, std::max(b.len() + b.offset - 1, 0));
        // S is named because deduction does not look through State's conversion to a pointer.
        startStream<ZelsWTFwdState_32f>(Fwd_32f, state, low, high);
        unsigned seed = 0;
        for (size_t n : calls) {
            const Floats x = random<float>(2 * n, ++seed);
            Vector<float> dstLow(n, seed % 3), dstHigh(n);
            // A fatal failure leaves only this call of the lambda, so the remaining bands still
            // run.
            ASSERT_EQ(zelsWTFwd_32f(Vector<float>(x, seed % 2), dstLow, dstHigh, int(n), state), zelOk);
            ASSERT_EQ(dstLow.values(), low.analyse(x)) << "call " << seed;
            ASSERT_EQ(dstHigh.values(), high.analyse(x)) << "call " << seed;
            expectLines<ZelsWTFwdState_32f>(Fwd_32f, state, low.line(), high.line());
        }
    });
}

TEST(Wavelet, InverseStream)
{
    forManyBands([](const Band& a, const Band& b) {
        const State state(Inv_32f, a, b);
        // One input sample serves two outputs, so the line is half as long as the reach, rounded
        // down: 5 taps and offset 6 need 5 samples, 4 taps and offset 6 need 4.
        Model low(a, (a.len() + std::abs(a.offset) - 1) / 2), high(b, (b.len() + std::abs(b.offset) - 1) / 2);
        startStream<ZelsWTInvState_32f>(Inv_32f, state, low, high);
        unsigned seed = 0;
        for (size_t n : calls) {
            const Floats x = random<float>(n, ++seed), y = random<float>(n, 100 + seed);
            Vector<float> dst(2 * n, seed % 3);
            ASSERT_EQ(zelsWTInv_32f(Vector<float>(x, seed % 2), Vector<float>(y), int(n), dst, state), zelOk);
            Floats wanted = low.synthesise(x);
            const Floats more = high.synthesise(y);
            // Each band is rounded to float by itself before the two are added.
            for (size_t i = 0; i < 2 * n; ++i) wanted[i] += more[i];
            ASSERT_EQ(dst.values(), wanted) << "call " << seed;
            expectLines<ZelsWTInvState_32f>(Inv_32f, state, low.line(), high.line());
        }
    });
}

TEST(Wavelet, InverseGivesTheSignalBackWithTheDelayThatTheHeaderNames)
{
    const float r = std::sqrt(3.0f), s = 4 * std::sqrt(2.0f);
    // The four-tap Daubechies low-pass filter; the high-pass taps below are the same values
    // reversed with alternating signs.
    const float a = (1 + r) / s, b = (3 + r) / s, c = (3 - r) / s, d = (1 - r) / s;
    const struct {
        Band fwdLow, fwdHigh, invLow, invHigh;
        // For either band this is half of (taps - 1) of both filters plus both offsets. The last
        // row gives 2 + 1 - 1 + 2 = 4 for the low band and 1 + 2 + 1 + 0 = 4 for the high one. The
        // two must agree, or the bands would not line up.
        size_t delay;
    } cases[] = {
        {{{0.5f, 0.5f}, -1}, {{0.5f, -0.5f}, -1}, {{1, 1}, 0}, {{-1, 1}, 0}, 0},
        {{{a, b, c, d}, -1}, {{d, -c, b, -a}, -1}, {{d, c, b, a}, 0}, {{-a, b, -c, d}, 0}, 2},
        {{{a, b, c, d}, 30}, {{d, -c, b, -a}, 30}, {{d, c, b, a}, 21}, {{-a, b, -c, d}, 21}, 54},
        {{{-0.125f, 0.25f, 0.75f, 0.25f, -0.125f}, -1},
         {{-0.5f, 1, -0.5f}, 1},
         {{0.5f, 1, 0.5f}, 2},
         {{-0.125f, -0.25f, 0.75f, -0.25f, -0.125f}, 0},
         4},
    };
    for (const auto& banks : cases) {
        const State forward(Fwd_32f, banks.fwdLow, banks.fwdHigh);
        const State inverse(Inv_32f, banks.invLow, banks.invHigh);
        const Floats x = random<float>(800);
        Floats low(400), high(400), y(800);
        size_t done = 0;
        for (size_t n : calls) {
            ASSERT_EQ(zelsWTFwd_32f(&x[2 * done], &low[done], &high[done], int(n), forward), zelOk);
            ASSERT_EQ(zelsWTInv_32f(&low[done], &high[done], int(n), &y[2 * done], inverse), zelOk);
            done += n;
        }
        // The first outputs come from the zeroed delay lines, so they are near zero until the
        // delay has passed.
        for (size_t i = 0; i < x.size(); ++i)
            ASSERT_NEAR(y[i], i < banks.delay ? 0 : x[i - banks.delay], 1e-6) << "delay " << banks.delay;
    }
}

TEST(Wavelet, AnInfinityReachesOnlyTheWindowsThatHoldIt)
{
    const Band band = {{1, 1, 1}, 0};
    const State state(Fwd_32f, band, band);
    Floats x(128, 1), low(64), high(64);
    x[41] = INFINITY;
    ASSERT_EQ(zelsWTFwd_32f(x.data(), low.data(), high.data(), 64, state), zelOk);
    // Window m holds samples 2m - 2 to 2m, so sample 41 is only in window 21, samples 40 to 42.
    // Output 0 is left out because it also takes in the zeros of the delay line.
    for (size_t m = 1; m < 64; ++m) EXPECT_EQ(low[m], m == 21 ? INFINITY : 3) << m;
}

TEST(Wavelet, ASingleTapAddsNothingBetweenItsSamples)
{
    const State state(Inv_32f, Band{{1, 1}, 0}, Band{{1}, 0});
    Floats zeros(4, -0.0f), y(8);
    ASSERT_EQ(zelsWTInv_32f(zeros.data(), zeros.data(), 4, y.data(), state), zelOk);
    // The single high tap has no term for odd outputs. Adding +0 there would turn -0 into +0,
    // which an ordinary comparison of floats would not notice.
    for (float value : y) EXPECT_TRUE(same(value, -0.0f));
}

// The integer forms are the float form on blocks of 512 pairs.
const Band someLow = {random<float>(7, 5), 3}, someHigh = {random<float>(1100, 6), -1};
// Two full blocks and a last one of a single pair. The 1100 taps of someHigh span more than the
// 1024 samples of a block.
constexpr size_t block = 512, pairs = 2 * block + 1;

template <class S, class T>
void expectForwardAsFloats(const Kind<S>& kind, ZelStatus (*forward)(const T*, float*, float*, int, S*))
{
    const std::vector<T> x = random<T>(2 * pairs);
    const Floats floats(x.begin(), x.end());
    Floats low(pairs), high(pairs);
    const State reference(Fwd_32f, someLow, someHigh);
    // The reference must be cut at the same places, since every call starts with outputs summed in
    // double and other cuts could change the last bits.
    for (size_t i = 0; i < pairs; i += block)
        zelsWTFwd_32f(&floats[2 * i], &low[i], &high[i], int(std::min(block, pairs - i)), reference);
    Vector<float> dstLow(pairs), dstHigh(pairs, 1);
    ASSERT_EQ(forward(Vector<T>(x), dstLow, dstHigh, int(pairs), State(kind, someLow, someHigh)), zelOk);
    EXPECT_EQ(dstLow.values(), low);
    EXPECT_EQ(dstHigh.values(), high);
}

template <class S, class T>
void expectInverseAsFloats(const Kind<S>& kind, ZelStatus (*inverse)(const float*, const float*, int, T*, S*))
{
    constexpr float hi = std::numeric_limits<T>::max();
    Floats low = random<float>(pairs, 1), high = random<float>(pairs, 2), floats(2 * pairs);
    // The low band is scaled with the range of T, by 510 for unsigned 8-bit values, so that the
    // outputs are of a size that matters to the integer type.
    for (float& x : low) x *= 2 * hi;
    const State reference(Inv_32f, someLow, someHigh);
    for (size_t i = 0; i < pairs; i += block)
        zelsWTInv_32f(&low[i], &high[i], int(std::min(block, pairs - i)), &floats[2 * i], reference);
    const std::vector<T> wanted = scaledTo<T>(floats, 0);
    Vector<T> dst(2 * pairs);
    ASSERT_EQ(inverse(low.data(), high.data(), int(pairs), dst, State(kind, someLow, someHigh)), zelOk);
    EXPECT_EQ(dst.values(), wanted);
}

TEST(Wavelet, IntegerForms)
{
    expectForwardAsFloats(Fwd_8u32f, zelsWTFwd_8u32f);
    expectForwardAsFloats(Fwd_8s32f, zelsWTFwd_8s32f);
    expectForwardAsFloats(Fwd_16u32f, zelsWTFwd_16u32f);
    expectForwardAsFloats(Fwd_16s32f, zelsWTFwd_16s32f);
    expectInverseAsFloats(Inv_32f8u, zelsWTInv_32f8u);
    expectInverseAsFloats(Inv_32f8s, zelsWTInv_32f8s);
    expectInverseAsFloats(Inv_32f16u, zelsWTInv_32f16u);
    expectInverseAsFloats(Inv_32f16s, zelsWTInv_32f16s);
}

template <class S>
void expectLifeCycle(const Kind<S>& kind)
{
    SCOPED_TRACE(kind.id);
    float h[] = {1, 2, 3};
    // Stands in for a state of another kind: only its first word is set, to an id that differs
    // from this one.
    Zel32s otherKind[64] = {kind.id + 1};
    S* const other = reinterpret_cast<S*>(otherKind);
    S* state = other;
    // Several arguments are wrong at once to pin the order of the checks: the pointers and length
    // of the low band, then those of the high band, and the offsets last. The lowest offset
    // allowed is -1.
    EXPECT_EQ(kind.initAlloc(nullptr, h, 0, 0, h, 3, 0), zelErrNullPtr);
    EXPECT_EQ(kind.initAlloc(&state, nullptr, 0, 0, h, 3, 0), zelErrNullPtr);
    EXPECT_EQ(kind.initAlloc(&state, h, 0, 0, nullptr, 3, 0), zelErrSize);
    EXPECT_EQ(kind.initAlloc(&state, h, 3, -5, nullptr, 0, 0), zelErrNullPtr);
    EXPECT_EQ(kind.initAlloc(&state, h, 3, -5, h, 0, 0), zelErrSize);
    EXPECT_EQ(kind.initAlloc(&state, h, 3, -2, h, 3, 0), zelErrWtOffset);
    EXPECT_EQ(kind.initAlloc(&state, h, 3, 0, h, 3, INT_MIN), zelErrWtOffset);
    // Wrong arguments leave the caller's pointer alone, whereas a failed allocation below sets it
    // to null.
    EXPECT_EQ(state, other);

    // Sizes that wrap around in 32 bits, and no memory.
    const int held = heap::held();
    // A forward line for 3 taps at offset 2^30 + 2 has 2^30 + 4 floats, or 2^32 + 16 bytes, which
    // would shrink to 16 in 32 bits. h has only three values, so the call must fail before it
    // reads the huge tap counts. The last entry has ordinary sizes and a forced failure.
    for (auto [len, offset] : {std::pair{3, (1 << 30) + 2}, {3, INT_MAX}, {1 << 30, 0}, {INT_MAX, INT_MAX}, {3, 0}}) {
        state = other;
        heap::failAt(offset == 0 && len == 3);
        EXPECT_EQ(kind.initAlloc(&state, h, 3, 0, h, len, offset), zelErrMemAlloc);
        EXPECT_EQ(state, nullptr);
    }
    heap::failAt(0);

    ASSERT_EQ(kind.initAlloc(&state, h, 2, 1, h, 3, 0), zelOk);
    EXPECT_EQ(*reinterpret_cast<Zel32s*>(state), kind.id);
    EXPECT_EQ(kind.set(state, h, h), zelOk);
    // Ids below 50 are the forward kinds. Their lines hold 2 + 1 - 1 = 2 and 3 + 0 - 1 = 2
    // samples; the inverse halves both to 1.
    expectLines(kind, state, kind.id < 50 ? Floats{1, 2} : Floats{1}, kind.id < 50 ? Floats{1, 2} : Floats{1});
    EXPECT_EQ(kind.get(state, nullptr, h), zelErrNullPtr);
    EXPECT_EQ(kind.set(state, h, nullptr), zelErrNullPtr);
    // The kind is checked before the other pointers, so the null does not show.
    EXPECT_EQ(kind.get(other, nullptr, h), zelErrKindMismatch);
    EXPECT_EQ(kind.set(other, h, nullptr), zelErrKindMismatch);
    EXPECT_EQ(kind.free(other), zelErrKindMismatch);
    EXPECT_EQ(kind.free(nullptr), zelErrNullPtr);
    EXPECT_EQ(kind.free(state), zelOk);
    // Equal counts show that the failed allocations above gave back whatever they had taken.
    EXPECT_EQ(heap::held(), held);
}

TEST(Wavelet, LifeCycle)
{
    // Each kind is a type of its own, so a fold over the arguments takes the place of a loop.
    const auto each = [](const auto&... kind) { (expectLifeCycle(kind), ...); };
    each(Fwd_32f, Fwd_8u32f, Fwd_8s32f, Fwd_16u32f, Fwd_16s32f, Inv_32f, Inv_32f8u, Inv_32f8s, Inv_32f16u, Inv_32f16s);
}

TEST(Wavelet, ChecksOfTheTransforms)
{
    const State forward(Fwd_32f, someLow, someLow);
    const State inverse(Inv_32f, someLow, someLow);
    // reinterpret_cast does not use State's conversion, so the plain pointers are taken first.
    ZelsWTFwdState_32f* const fwd = forward;
    ZelsWTInvState_32f* const inv = inverse;
    float x[2];
    EXPECT_EQ(zelsWTFwd_32f(x, x, x, 0, nullptr), zelErrNullPtr);
    EXPECT_EQ(zelsWTFwd_32f(nullptr, x, x, 0, reinterpret_cast<ZelsWTFwdState_32f*>(inv)), zelErrKindMismatch);
    EXPECT_EQ(zelsWTFwd_32f(x, x, nullptr, 0, fwd), zelErrNullPtr);
    EXPECT_EQ(zelsWTFwd_32f(x, x, x, 0, fwd), zelErrSize);
    EXPECT_EQ(zelsWTInv_32f(nullptr, x, 0, x, reinterpret_cast<ZelsWTInvState_32f*>(fwd)), zelErrKindMismatch);
    EXPECT_EQ(zelsWTInv_32f(x, nullptr, 0, x, inv), zelErrNullPtr);
    // The inverse looks at the length before the destination, while the forward transform checks
    // all its pointers first.
    EXPECT_EQ(zelsWTInv_32f(x, x, 0, nullptr, inv), zelErrSize);
    EXPECT_EQ(zelsWTInv_32f(x, x, 1, nullptr, inv), zelErrNullPtr);
}

} // namespace
