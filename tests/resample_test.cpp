// Resamplers against sums over their filters' formulas, and plain up- and down-sampling.
#include "tests/support/zt.h"

#include <algorithm>
#include <cmath>
#include <numeric>

using namespace zt;

namespace {

// Recomputes the resamplers' output as plain double sums over a Kaiser-windowed sinc and compares
// it with what the library writes. halfFilter builds that reference from lowPass; matchesTheFilter
// and matchesTheTable then walk the same output times as the call under test and round through
// asOutput, while Source places the input so that reading behind the promised reach faults. Fixed
// and AnyFactor bundle the functions of one sample type, so that one template serves 16-bit and
// float states. A state has to be sized, then initialised with the same shape and hint, before it
// is used. The caller carries the time from call to call, which is how streamsATone joins its
// blocks.
constexpr float cutoff = 0.9f, alpha = 7;

// The filter before it is scaled, t points from its centre.
double lowPass(double t, int spacing, int halfWidth)
{
    // At the centre the quotient below would be 0 / 0; its limit is cutoff.
    if (t == 0) return cutoff;
    // The angle grows by pi per sample, and x runs from 0 to 1. Beyond halfWidth the square root
    // below would be NaN; at halfWidth itself the window is 1 / peak, not 0.
    const double x = t / halfWidth, angle = M_PI * t / spacing;
    static const double peak = std::cyl_bessel_i(0., double(alpha));
    return std::sin(cutoff * angle) / angle * std::cyl_bessel_i(0., alpha * std::sqrt(1 - x * x)) / peak;
}

// Its points 0 to halfWidth, scaled so that those on whole samples sum to 1.
std::vector<double> halfFilter(int spacing, int halfWidth)
{
    std::vector<double> h(halfWidth + 1);
    double sum = 0;
    for (int t = 0; t <= halfWidth; ++t) {
        h[t] = lowPass(t, spacing, halfWidth);
        // The filter is symmetric, so a point beside the centre stands for two. With spacing 3 and
        // halfWidth 6 the sum is h[0] + 2 * h[3] + 2 * h[6].
        if (t % spacing == 0) sum += t ? 2 * h[t] : h[t];
    }
    for (double& point : h) point /= sum;
    return h;
}

template <class T>
double asOutput(double y)
{
    // Integers saturate and round halves away from zero, so 6.5 becomes 7 and -6.5 becomes -7.
    // Floats are only narrowed to single precision.
    return std::is_integral_v<T> ? std::round(std::clamp(y, -32768., 32767.)) : float(y);
}

// States lie at odd addresses, and end as near to an unreadable page as that allows.
constexpr size_t boundary = 2;

// The samples `first` to `last` of a signal. Reading behind them faults; floats before them are NaNs.
template <class T>
struct Source {
    int first;
    // Eight guard values and then the samples `first` to `last`, which makes last - first + 9.
    std::vector<T> samples;
    Vector<T> memory;

    Source(int first, int last) : first(first), samples(random<T>(last - first + 9)), memory(samples.size())
    {
        std::fill_n(samples.begin(), 8, std::numeric_limits<T>::quiet_NaN());
        // Copied only once the guards are set. `samples` stays behind as the copy that the
        // expected sums read.
        memory = samples;
    }
    // Biased so that origin()[i] is sample i, also for negative i. With first = -5 this is memory
    // + 13, and sample -5 lies at memory + 8, right behind the guards.
    const T* origin() const { return memory + (8 - first); }
    // An index outside the vector makes at() throw, so the reference sums cannot pick up stray
    // memory unnoticed.
    T operator[](int64_t i) const { return samples.at(size_t(i - first + 8)); }
};

// ---- fixed rates ----

template <class T, class State>
struct Fixed {
    // The tables below fill these pointers by position, so their order here matters.
    ZelStatus (*getSize)(int, int, int, int*, int*, int*, ZelHint);
    ZelStatus (*init)(int, int, int, Zel32f, Zel32f, State*, ZelHint);
    ZelStatus (*resample)(const T*, int, T*, Zel32f, Zel64f*, int*, const State*);
    ZelStatus (*getRows)(T*, int, int, const State*);
    ZelStatus (*setRows)(const T*, int, int, State*);

    // Returns the bytes for a state and checks the two other results on the way: the length is
    // rounded up to a multiple of 4, so 5 gives 8, and the phases are those of the reduced ratio,
    // so 44100 to 32000 gives 320.
    int size(int inRate, int outRate, int len, ZelHint hint) const
    {
        int bytes = 0, filterLen, phases;
        EXPECT_EQ(getSize(inRate, outRate, len, &bytes, &filterLen, &phases, hint), zelOk);
        EXPECT_EQ(filterLen, (len + 3) / 4 * 4);
        EXPECT_EQ(phases, outRate / std::gcd(inRate, outRate));
        return bytes;
    }
};
const Fixed<Zel16s, ZelsResamplePolyphaseFixedState_16s> fixed16s = {
    zelsResamplePolyphaseFixedGetSize_16s, zelsResamplePolyphaseFixedInit_16s, zelsResamplePolyphaseFixed_16s,
    zelsResamplePolyphaseGetFixedFilter_16s, zelsResamplePolyphaseSetFixedFilter_16s};
const Fixed<Zel32f, ZelsResamplePolyphaseFixedState_32f> fixed32f = {
    zelsResamplePolyphaseFixedGetSize_32f, zelsResamplePolyphaseFixedInit_32f, zelsResamplePolyphaseFixed_32f,
    zelsResamplePolyphaseGetFixedFilter_32f, zelsResamplePolyphaseSetFixedFilter_32f};

template <class T, class State>
void matchesTheFilter(const Fixed<T, State>& f, ZelHint hint, int stride, int phases, int taps,
                      const std::vector<double>& filter)
{
    SCOPED_TRACE(testing::Message() << stride << " to " << phases << ", " << sizeof(T) << " bytes, hint " << hint);
    // The rates are passed 300 times too large, so the library has to reduce them to get back to
    // `phases` rows.
    const Memory state(f.size(300 * stride, 300 * phases, taps, hint), boundary);
    ASSERT_EQ(f.init(300 * stride, 300 * phases, taps, cutoff, alpha, state, hint), zelOk);
    // 16-bit states hold their taps as multiples of 1 / 16384 unless the accurate hint asks for
    // floats, and the expected sums must round in the same places.
    const bool shortTaps = std::is_integral_v<T> && hint != zelHintAccurate;
    // Samples needed on either side of an output. 28 taps reach 14 samples; 5 taps are rounded up
    // to 8 and reach 4.
    const int reach = (taps + 3) / 4 * 2, len = 101;
    const float norm = 1.25f;
    for (double start : {0.0, 3.3, 0.9999, -1e-16, -2.6}) {
        // The block is counted from the truncated time, but reading starts from its floor. For
        // -2.6 the block begins at -2, while the first sample read is -3 - reach.
        const int whole = int(start), end = whole + len;
        const Source<T> x(int(std::floor(start)) - reach, end - 1 + reach);
        std::vector<double> expected;
        // c is the output time in steps of 1 / phases, rounded to the nearest. At 0.9999 with one
        // phase it is already 1, so the first output belongs to the next sample.
        for (int c = int(std::floor(start * phases + 0.5)); c < end * phases; c += stride) {
            double sum = 0;
            // The division truncates towards zero, so for a negative c it may lie one above the
            // floor. Starting one sample early covers that, and the distance test drops what is
            // too far.
            for (int m = c / phases - reach - 1; m <= c / phases + reach; ++m) {
                // A distance of exactly reach * phases still counts. An output on a whole sample
                // therefore has 2 * reach + 1 taps, the others 2 * reach.
                if (std::abs(c - m * phases) > reach * phases) continue;
                const double tap = filter[std::abs(c - m * phases)];
                if (shortTaps)
                    sum += x[m] * std::round(tap * 16384) / 16384;
                else
                    sum += std::is_integral_v<T> ? x[m] * float(tap) : x[m] * double(float(tap));
            }
            // With float taps the 16-bit sum is narrowed to float before it is scaled, which can
            // decide how a value near a half rounds.
            if (std::is_integral_v<T> && !shortTaps) sum = float(sum);
            // When stride exceeds phases, the filter is normalised over points `stride` apart, but
            // the taps used lie `phases` apart and sum to about stride / phases. The factor phases
            // / stride takes that back; for 2 to 1 it is a half.
            expected.push_back(asOutput<T>(sum * (std::min(1., double(phases) / stride) * norm)));
        }
        Vector<T> y(expected.size(), 1);
        double time = start;
        int count;
        ASSERT_EQ(f.resample(x.origin(), len, y, norm, &time, &count, state), zelOk);
        ASSERT_EQ(size_t(count), expected.size());
        // Rounding to a phase affects only the choice of taps. The returned time keeps the
        // fraction it came with and moves on by exactly count * stride / phases, so no error
        // builds up over many blocks.
        EXPECT_EQ(time, (start - whole) + double(whole * phases + count * stride) / phases);
        const double tolerance = std::is_integral_v<T> || hint == zelHintAccurate ? 1e-12 : 1e-6;
        for (int i = 0; i < count; ++i) ASSERT_NEAR(y.at(i), expected[i], tolerance) << start << " " << i;
    }
}

TEST(FixedResampler, MatchesTheFilter)
{
    // For the last, the formula of the size counts one point too few.
    const int cases[][3] = {{1, 1, 1},      {1, 3, 5},      {2, 1, 12},     {6, 1, 96},
                            {160, 147, 28}, {147, 160, 16}, {441, 320, 396}};
    for (const auto& [stride, phases, taps] : cases) {
        // The spacing follows the lower of the two rates, so that down-sampling narrows the pass
        // band. The width is reach * phases points: 160 to 147 with 28 taps gives 14 * 147 = 2058.
        const std::vector<double> filter = halfFilter(std::max(stride, phases), (taps + 3) / 4 * 2 * phases);
        for (ZelHint hint : {zelHintFast, zelHintAccurate}) {
            matchesTheFilter(fixed16s, hint, stride, phases, taps, filter);
            matchesTheFilter(fixed32f, hint, stride, phases, taps, filter);
        }
    }
}

TEST(FixedResampler, Sizes)
{
    // Three rows of 16 shorts: row 0 needs 8 + 1 taps, padded to 16. The 13 matches the points 0
    // to 12 of half the filter.
    EXPECT_EQ(fixed16s.size(1, 3, 5, zelHintNone), 32 + 2 * 3 * 16 + 10 * 13 + 42);
    // The accurate hint stores the same 9 taps as floats, padded to 12.
    EXPECT_EQ(fixed16s.size(1, 3, 5, zelHintAccurate), 32 + 4 * 3 * 12 + 8 * 13 + 36);
    EXPECT_EQ(fixed32f.size(44100, 32000, 396, zelHintNone), 1936 + 4 * 320 * 400 + 8 * 63360 + 36);
}

TEST(FixedResampler, TakesHugeStrides)
{
    const Memory state(fixed32f.size(70001, 2, 4, zelHintNone), boundary);
    ASSERT_EQ(fixed32f.init(70001, 2, 4, 1, 1, state, zelHintNone), zelOk);
    // Each row picks the sample at or just before the output. Row 0 starts two samples before it,
    // so that is tap 2; row 1 starts one before, so it is tap 1. The fifth tap of row 0 keeps its
    // value from init, but falls on zeros.
    const float nearest[2][4] = {{0, 0, 1, 0}, {0, 1, 0, 0}};
    fixed32f.setRows(nearest[0], 4, 2, state);
    std::vector<float> x(70010);
    // The outputs lie at 2, 35002.5 and 70003, so they pick exactly these three samples.
    x[2] = 1, x[35002] = 2, x[70003] = 3;
    float y[3];
    double time = 2;
    int count;
    // The norm cancels the gain of 2 / 70001 for down-sampling, leaving 1, 2 and 3.
    ASSERT_EQ(fixed32f.resample(x.data(), 70002, y, 35000.5f, &time, &count, state), zelOk);
    ASSERT_EQ(count, 3);
    for (int i = 0; i < 3; ++i) EXPECT_FLOAT_EQ(y[i], i + 1);
}

TEST(FixedResampler, SumsAnyShortTapsExactly)
{
    struct Case {
        Zel16s tap, sample;
        float norm;
        int expected;
    };
    // Row 0 has 13 taps, so the result is 13 * tap * sample / 16384 * norm. The first gives 13 *
    // 65536 / 64 = 13 * 1024. The third sums to -2147811328, below the smallest int, and scales to
    // -16386.5. The two with 8192 give 6.5 and -6.5, and the last two saturate.
    const Case cases[] = {{-32768, -32768, 1.f / 64, 13 * 1024},
                          {32767, -32768, 1.f / 64, -13 * 1024},
                          {5042, -32768, 1.f / 8, -16387}, // just past 32 bits, by the extra tap of row 0
                          {8192, 1, 1, 7},
                          {8192, -1, 1, -7},
                          {100, 100, 1e30f, 32767},
                          {100, -100, 1e30f, -32768}};
    const Memory state(fixed16s.size(1, 1, 12, zelHintNone), boundary);
    fixed16s.init(1, 1, 12, cutoff, alpha, state, zelHintNone);
    for (const Case& c : cases) {
        // Time 6 with a reach of 6 reads exactly the samples 0 to 12.
        const std::vector<Zel16s> row(16, c.tap), x(13, c.sample);
        ASSERT_EQ(fixed16s.setRows(row.data(), 16, 1, state), zelOk);
        Zel16s y;
        double time = 6;
        int count;
        fixed16s.resample(x.data(), 1, &y, c.norm, &time, &count, state);
        EXPECT_EQ(y, c.expected) << c.tap;
    }
}

template <class T, class State>
void exchangesRows(const Fixed<T, State>& f, ZelHint hint)
{
    const Memory state(f.size(1, 3, 4, hint), boundary);
    f.init(1, 3, 4, cutoff, alpha, state, hint);
    const std::vector<double> filter = halfFilter(3, 6);
    // How far each tap lies from the output, in thirds of a sample. Row 0 spans the samples -2 to
    // 2, the other rows -1 to 2.
    const int distances[3][5] = {{6, 3, 0, 3, 6}, {4, 1, 2, 5}, {5, 2, 1, 4}};
    // Rows of 8 taps are written 10 apart, so the last two columns must still hold 77 afterwards.
    std::vector<T> expected(3 * 10, 77);
    Vector<T> rows(expected, 1);
    for (int p = 0; p < 3; ++p)
        for (int j = 0; j < 8; ++j)
            expected[10 * p + j] =
                j < 4 + (p == 0) ? T(asOutput<T>(filter[distances[p][j]] * (std::is_integral_v<T> ? 16384 : 1))) : 0;
    // Short rows come out scaled by 16384 whether the state keeps shorts or floats. Behind the
    // taps in use, up to 8, they are 0.
    ASSERT_EQ(f.getRows(rows, 10, 3, state), zelOk);
    EXPECT_EQ(rows.values(), expected);

    const std::vector<T> own = random<T>(2 * 4);
    ASSERT_EQ(f.setRows(Vector<T>(own), 4, 2, state), zelOk);
    // Only the first 4 columns of the first 2 rows are replaced; the fifth tap of row 0 and all of
    // row 2 keep their values.
    for (int k = 0; k < 8; ++k) expected[k / 4 * 10 + k % 4] = own[k];
    // There are 3 phases, so a fourth row is refused. Reading back below shows that nothing was
    // stored.
    EXPECT_EQ(f.setRows(rows, 4, 4, state), zelErrSize);
    EXPECT_EQ(f.getRows(rows, 0, 1, state), zelErrSize);
    EXPECT_EQ(f.getRows(rows, 1, 0, state), zelErrSize);
    EXPECT_EQ(f.setRows(nullptr, 0, 0, state), zelErrNullPtr);
    f.getRows(rows, 10, 3, state);
    EXPECT_EQ(rows.values(), expected);
}

TEST(FixedResampler, ExchangesRows)
{
    exchangesRows(fixed16s, zelHintNone);
    exchangesRows(fixed16s, zelHintAccurate);
    exchangesRows(fixed32f, zelHintNone);
}

// The cutoff must lie above 0 and at most at 1, alpha from 1 to 713. The Bessel function at 713 is
// about e^708.8 and still fits a double; at 714 it no longer does.
const std::pair<float, float> badShapes[] = {{0, 5},   {1.0001f, 5},  {NAN, 5}, {1, 0.99f},
                                             {1, 714}, {1, INFINITY}, {1, NAN}};
// The whole part of the time has to fit an int: the last two lie just outside its range.
const double badTimes[] = {NAN, INFINITY, 0x1p31, -0x1p31 - 1};

template <class T, class State>
void refuses(const Fixed<T, State>& f)
{
    State* none = reinterpret_cast<State*>(16); // any access faults
    int size = -1, other;
    // Null pointers are reported before bad sizes, so the rate of 0 does not show here.
    EXPECT_EQ(f.getSize(0, 1, 1, &size, &other, nullptr, zelHintNone), zelErrNullPtr);
    EXPECT_EQ(f.init(0, 1, 1, 0, 0, nullptr, zelHintNone), zelErrNullPtr);
    // The first three are sizes below 1. The others are valid one by one, but too large together:
    // for floats, 1 << 29 taps of 4 bytes already take 2^31 bytes, more than the int for the size
    // can hold.
    const int cases[][4] = {{0, 1, 1, zelErrSize},
                            {1, 0, 1, zelErrSize},
                            {1, 1, 0, zelErrSize},
                            {1, 1, INT32_MAX, zelErrBadArg},
                            {1, INT32_MAX, 1 << 29, zelErrBadArg},
                            {INT32_MAX, INT32_MAX - 1, 1, zelErrBadArg},
                            {1, 1, 1 << 29, zelErrBadArg}};
    for (const auto& [inRate, outRate, len, status] : cases) {
        EXPECT_EQ(f.getSize(inRate, outRate, len, &size, &other, &other, zelHintNone), status);
        EXPECT_EQ(f.init(inRate, outRate, len, 1, 1, none, zelHintNone), status);
    }
    // A refused call leaves its outputs as they were.
    EXPECT_EQ(size, -1);
    for (auto [badCutoff, badAlpha] : badShapes)
        EXPECT_EQ(f.init(1, 2, 4, badCutoff, badAlpha, none, zelHintNone), zelErrBadArg);

    const Memory state(f.size(1, 2, 4, zelHintNone), boundary);
    ASSERT_EQ(f.init(1, 2, 4, 1, 713, state, zelHintNone), zelOk);
    T x[5] = {0, 0, 100, 0, 0}, y[2];
    double time = 2;
    int count = -1;
    EXPECT_EQ(f.resample(x, 0, y, 1, nullptr, &count, state), zelErrNullPtr);
    EXPECT_EQ(f.resample(x, 0, y, 1, &time, &count, state), zelErrSize);
    // At two outputs per sample this block would yield 2^31 of them, one more than an int can
    // count.
    EXPECT_EQ(f.resample(x, 1 << 30, y, 1, &time, &count, state), zelErrSize);
    for (double bad : badTimes) EXPECT_EQ(f.resample(x, 1, y, 1, &bad, &count, state), zelErrBadArg);
    EXPECT_EQ(count, -1);
    EXPECT_EQ(f.resample(x, 1, y, 1, &time, &count, state), zelOk);
    // The neighbouring samples are 0, so only the centre tap counts, and with a cutoff of 1 it is
    // 1.
    EXPECT_EQ(y[0], 100) << "the largest alpha still gives a filter";
    time = 2.9; // the nearest phase is that of the next sample
    EXPECT_EQ(f.resample(x, 1, y, 1, &time, &count, state), zelOk);
    EXPECT_EQ(count, 0);
    EXPECT_EQ(time, 2.9);
}

TEST(FixedResampler, Refuses)
{
    refuses(fixed16s);
    refuses(fixed32f);
}

// ---- any factor ----

template <class T, class State>
struct AnyFactor {
    ZelStatus (*getSize)(Zel32f, int, int*, ZelHint);
    ZelStatus (*init)(Zel32f, int, Zel32f, Zel32f, State*, ZelHint);
    ZelStatus (*resample)(const T*, int, T*, Zel64f, Zel32f, Zel64f*, int*, const State*);

    int size(float window, int spacing, ZelHint hint) const
    {
        int bytes = 0;
        EXPECT_EQ(getSize(window, spacing, &bytes, hint), zelOk);
        return bytes;
    }
};
const AnyFactor<Zel16s, ZelsResamplePolyphaseState_16s> any16s = {
    zelsResamplePolyphaseGetSize_16s, zelsResamplePolyphaseInit_16s, zelsResamplePolyphase_16s};
const AnyFactor<Zel32f, ZelsResamplePolyphaseState_32f> any32f = {
    zelsResamplePolyphaseGetSize_32f, zelsResamplePolyphaseInit_32f, zelsResamplePolyphase_32f};

// The header's formula
int reachOf(float window, int spacing, double factor)
{
    // The extra 1 / spacing is the step behind the last table point, where the filter still
    // counts. Window 4, spacing 8 and factor 0.5 give 2.125 / 0.5 = 4.25, so 5 samples.
    return int(std::ceil(1.000001 * (window / 2 + 1. / spacing) / std::min(factor, 1.)));
}

template <class T, class State>
void matchesTheTable(const AnyFactor<T, State>& f, ZelHint hint, float window, int spacing)
{
    SCOPED_TRACE(testing::Message() << "window " << window << ", " << sizeof(T) << " bytes, hint " << hint);
    const Memory state(f.size(window, spacing, hint), boundary);
    ASSERT_EQ(f.init(window, spacing, cutoff, alpha, state, hint), zelOk);
    const int points = int(window / 2 * spacing) + 1, len = 40;
    std::vector<double> table = halfFilter(spacing, points - 1);
    const bool shortTaps = std::is_integral_v<T> && hint != zelHintAccurate;
    const double peak = table[0];
    // Short tables are scaled so that their peak becomes 16383, and the gain undoes this. The
    // scale is a float here too, to match to the last digits.
    const float tapScale = shortTaps ? float(peak / 16383) : 1, norm = 1.25f;
    for (double& tap : table) tap = shortTaps ? std::round(tap * 16383 / peak) : float(tap);
    // Interpolation behind the last point reads one entry further. Repeating the last value keeps
    // the filter level over that final step.
    table.push_back(table.back());

    for (double factor : {1.0, 2.0, 48000. / 44100, 0.5, 44100. / 48000, 0.13})
        for (double start : {0.0, 5.25, 1 - 1e-7, -1e-17, -2.6}) {
            const int end = int(start) + len, reach = reachOf(window, spacing, factor);
            const Source<T> x(int(std::floor(start)) - reach, end - 1 + reach);
            // Sums one side of the filter, from the sample next to the output outwards; m and the
            // table position p advance together.
            const auto wing = [&](int m, int direction, double distance) {
                // Below a factor of 1 the table is walked in smaller steps, which stretches the
                // filter over more input. Otherwise a position within 1e-5 below a point takes
                // that point, and p - k may then be slightly negative.
                const double stretch = std::min(factor, 1.), snap = factor < 1 ? 0 : 1e-5;
                double sum = 0;
                for (double p = distance * stretch * spacing; p < points - 1e-5;
                     p += stretch * spacing, m += direction) {
                    const int k = int(p + snap);
                    sum += (table[k] * (1 - (p - k)) + table[k + 1] * (p - k)) * x[m];
                }
                return sum;
            };
            std::vector<double> expected;
            double t = start;
            // Repeated addition, not start + i / factor, because the returned time is compared
            // with t exactly and has to gather the same rounding errors.
            for (; t < end; t += 1 / factor) {
                const int n = int(std::floor(t));
                // A stretched filter covers about 1 / factor times as many samples, so its sum is
                // scaled down by the factor.
                const double gain = factor < 1 ? norm * factor * tapScale : norm * tapScale;
                expected.push_back(asOutput<T>((wing(n, -1, t - n) + wing(n + 1, 1, 1 - (t - n))) * gain));
            }
            Vector<T> y(expected.size(), 1);
            double time = start;
            int count;
            ASSERT_EQ(f.resample(x.origin(), len, y, factor, norm, &time, &count, state), zelOk);
            ASSERT_EQ(size_t(count), expected.size());
            EXPECT_EQ(time, t);
            for (int i = 0; i < count; ++i) ASSERT_FLOAT_EQ(y.at(i), expected[i]) << factor << " " << start << " " << i;
        }
}

TEST(AnyFactorResampler, MatchesTheTable)
{
    // The last three have gaps between their rows, and end just before one, just behind one, and within a row.
    const std::pair<float, int> cases[] = {{0.5f, 4}, {4, 8}, {9, 1}, {21.3f, 32}, {9.98f, 64}, {40, 64}, {13.3f, 512}};
    for (auto [window, spacing] : cases) {
        matchesTheTable(any16s, zelHintNone, window, spacing);
        matchesTheTable(any16s, zelHintAccurate, window, spacing);
        matchesTheTable(any32f, zelHintNone, window, spacing);
    }
}

// Just below a whole time, the right wing is longest.
TEST(AnyFactorResampler, StaysWithinItsReach)
{
    // In the first case the table's 1000001 points span 100.0001 samples, which the factor
    // stretches to exactly 850000.
    const struct {
        const char* what;
        float window;
        int spacing;
        double factor, time;
        int reach;
    } cases[] = {
        {"the table is exactly so many steps long, but their sum falls short", 200, 10000, 100.0001 / 850000,
         0.999999999, 850000},
        {"the table's length is rounded up", 10.2f, 1000, 0.510099991, 0.99999999, reachOf(10.2f, 1000, 0.510099991)}};
    for (const auto& c : cases) {
        const Memory state(any32f.size(c.window, c.spacing, zelHintNone), boundary);
        ASSERT_EQ(any32f.init(c.window, c.spacing, 1, 1, state, zelHintNone), zelOk);
        // The samples end right at the reach, so one step more on the right faults and one more on
        // the left brings in a NaN.
        const Source<float> x(-c.reach, c.reach);
        float y = NAN;
        double time = c.time;
        int count;
        EXPECT_EQ(any32f.resample(x.origin(), 1, &y, c.factor, 1, &time, &count, state), zelOk);
        EXPECT_TRUE(std::isfinite(y)) << c.what;
    }
}

TEST(AnyFactorResampler, Sizes)
{
    EXPECT_EQ(any16s.size(4, 8, zelHintNone), 320);
    EXPECT_EQ(any16s.size(4, 8, zelHintAccurate), 384);
    EXPECT_EQ(any32f.size(4, 8, zelHintNone), 384);
    EXPECT_EQ(any32f.size(0.5f, 4, zelHintNone), 192);
}

template <class T, class State>
void refuses(const AnyFactor<T, State>& f)
{
    State* none = reinterpret_cast<State*>(16); // any access faults
    int size = -1;
    EXPECT_EQ(f.getSize(4, 0, nullptr, zelHintNone), zelErrNullPtr);
    EXPECT_EQ(f.getSize(0, 0, &size, zelHintNone), zelErrSize);
    EXPECT_EQ(f.init(4, 0, 1, 1, nullptr, zelHintNone), zelErrNullPtr);
    EXPECT_EQ(f.init(4, 0, 0, 1, none, zelHintNone), zelErrSize);
    for (float window : {0.499f, 1.2e8f, 1e30f, INFINITY, NAN}) {
        EXPECT_EQ(f.getSize(window, 4, &size, zelHintNone), zelErrBadArg);
        EXPECT_EQ(f.init(window, 4, 1, 1, none, zelHintNone), zelErrBadArg);
    }
    EXPECT_EQ(size, -1);
    for (auto [badCutoff, badAlpha] : badShapes)
        EXPECT_EQ(f.init(4, 8, badCutoff, badAlpha, none, zelHintNone), zelErrBadArg);

    const Memory state(f.size(4, 8, zelHintNone), boundary);
    f.init(4, 8, 1, 1, state, zelHintNone);
    T x[40] = {}, y[20];
    double time = 5 - 1e-15;
    int count = -1;
    EXPECT_EQ(f.resample(x, 0, y, 0, 1, &time, nullptr, state), zelErrNullPtr);
    EXPECT_EQ(f.resample(x, 0, y, 1, 1, &time, &count, state), zelErrSize);
    EXPECT_EQ(f.resample(x, 1 << 30, y, 3, 1, &time, &count, state), zelErrSize);
    // With 1e17 fewer than 100 outputs would be due before the block ends at 5, but adding a step
    // of 1e-17 to a double near 5 leaves it unchanged, so the time would stand still.
    for (double factor : {0., -1., double(NAN), double(INFINITY), 1e17, 1e-300})
        EXPECT_EQ(f.resample(x, 1, y, factor, 1, &time, &count, state), zelErrSize) << factor;
    for (double bad : badTimes) EXPECT_EQ(f.resample(x, 1, y, 1, 1, &bad, &count, state), zelErrBadArg);
    EXPECT_EQ(count, -1);

    if (sizeof(void*) < 8) return; // a block whose end lies beyond int
    time = 2147483640;
    // Points so far before x that the sample at `time` is x[10]. The 20 outputs and their reach of
    // 3 then stay within the 40 samples.
    const T* origin = reinterpret_cast<const T*>(uintptr_t(x + 10) - uintptr_t(time) * sizeof(T));
    EXPECT_EQ(f.resample(origin, 20, y, 1, 1, &time, &count, state), zelOk);
    EXPECT_EQ(count, 20);
}

TEST(AnyFactorResampler, Refuses)
{
    refuses(any16s);
    refuses(any32f);
}

// ---- streams ----

// The header's recipe: a tone, cut into blocks, comes out as the same tone.
template <class Resample>
void streamsATone(double step, int reach, Resample resample)
{
    // One sample more than the reach is kept, because a time carried over can lie just below 0 and
    // its floor is then -1.
    const int block = 37, before = reach + 1;
    const auto tone = [](double t) { return std::sin(0.11 * t); };
    std::vector<float> samples(before + block + reach), y(int(block / step) + 3);
    Vector<float> buffer(samples.size());
    double time = 0;
    int written = 0, count;
    // Taking the block length off the time moves it into the next block's coordinates.
    for (int start = 0; start < 60 * block; start += block, time -= block) {
        for (size_t i = 0; i < samples.size(); ++i) samples[i] = float(tone(start + int(i) - before));
        buffer = samples;
        // A long step can carry the time past the first samples of a block. The length counts from
        // int(time), so this keeps the end of the block in place.
        ASSERT_EQ(resample(buffer + before, block - int(time), y.data(), &time, &count), zelOk);
        for (int i = 0; i < count; ++i, ++written)
            ASSERT_NEAR(y[i], tone(written * step), 1e-4) << step << " " << written;
    }
    EXPECT_NEAR(written, 60 * block / step, 1);
}

TEST(Resamplers, JoinBlocksWithoutAClick)
{
    // One table serves every factor below, whereas the fixed rows depend on the rates and are
    // built anew for each pair.
    const Memory table(any32f.size(24, 128, zelHintNone), boundary);
    any32f.init(24, 128, 0.9f, 10, table, zelHintNone);
    const std::pair<int, int> rates[] = {{44100, 48000}, {48000, 44100}, {44100, 8000}};
    for (auto [inRate, outRate] : rates) {
        const double factor = double(outRate) / inRate;
        const Memory rows(fixed32f.size(inRate, outRate, 96, zelHintNone), boundary);
        fixed32f.init(inRate, outRate, 96, 0.9f, 10, rows, zelHintNone);
        streamsATone(1 / factor, 48, [&](const float* x, int len, float* y, double* time, int* count) {
            return fixed32f.resample(x, len, y, 1, time, count, rows);
        });
        // Down-sampling stretches the reach: 44100 to 8000 needs 67 samples instead of the 13 for
        // up-sampling.
        streamsATone(1 / factor, reachOf(24, 128, factor),
                     [&](const float* x, int len, float* y, double* time, int* count) {
                         return any32f.resample(x, len, y, factor, 1, time, count, table);
                     });
    }
}

// ---- whole factors ----

template <class T>
using Sampler = ZelStatus (*)(const T*, int, T*, int*, int, int*);

template <class T>
void samples(Sampler<T> down, Sampler<T> up)
{
    for (int len : {1, 2, 16, 17, 49, 3000}) {
        std::vector<T> x(len); // any bits, signalling NaNs among them
        std::memcpy(x.data(), random<Zel8u>(len * sizeof(T)).data(), len * sizeof(T));
        for (int factor : {1, 2, 3, 5})
            for (int start : {0, factor - 1}) {
                SCOPED_TRACE(testing::Message()
                             << sizeof(T) << " bytes, " << len << " by " << factor << " at " << start);
                // The number picked is (len - start) / factor rounded up, and is 0 when the phase
                // lies behind a short block: length 1, factor 5, phase 4.
                Vector<T> src(x), spread(len * factor, len % 2), picked((len - start + factor - 1) / factor, len % 2);
                int count, phase = start;
                ASSERT_EQ(up(src, len, spread, &count, factor, &phase), zelOk);
                EXPECT_EQ(count, len * factor);
                EXPECT_EQ(phase, start);
                for (int i = 0; i < count; ++i)
                    ASSERT_TRUE(same(spread.at(i), i % factor == start ? x[i / factor] : T{}));
                // The second round works in place. It must come last, since it overwrites src; the
                // comparison uses x.
                for (const Vector<T>* dst : {&picked, &src}) {
                    phase = start;
                    ASSERT_EQ(down(src, len, *dst, &count, factor, &phase), zelOk);
                    ASSERT_EQ(size_t(count), picked.size());
                    // The phase handed back is where the next pick falls in the following block.
                    // Length 16, factor 3 and phase 2 pick 5 samples, up to index 14; the next is
                    // 17, so the phase becomes 1.
                    EXPECT_EQ(len + phase, start + count * factor);
                    for (int k = 0; k < count; ++k) ASSERT_TRUE(same(dst->at(k), x[start + k * factor]));
                }
            }
    }

    T x[3] = {}, y[1];
    int count = -1, phase = 1, negative = -1;
    for (Sampler<T> f : {down, up}) {
        // Each call has several faults and the first in this order is reported: null pointer,
        // length, factor, phase. A phase must lie from 0 to factor - 1, so 1 is refused for factor
        // 1.
        EXPECT_EQ(f(x, 0, y, &count, 0, nullptr), zelErrNullPtr);
        EXPECT_EQ(f(x, 0, y, &count, 0, &phase), zelErrSize);
        EXPECT_EQ(f(x, 1, y, &count, 0, &phase), zelErrSampleFactor);
        EXPECT_EQ(f(x, 1, y, &count, 1, &phase), zelErrSamplePhase);
        EXPECT_EQ(f(x, 1, y, &count, 2, &negative), zelErrSamplePhase);
    }
    // Two samples by 2^30 would make 2^31 outputs, more than count can hold.
    EXPECT_EQ(up(x, 2, y, &count, 1 << 30, &phase), zelErrSize);
    EXPECT_EQ(count, -1);
    // The new phase is 1 + INT32_MAX - 3. It fits an int, though adding the factor to the phase
    // first would overflow.
    EXPECT_EQ(down(x, 3, y, &count, INT32_MAX, &phase), zelOk);
    EXPECT_EQ(phase, INT32_MAX - 2);
}

TEST(Sampling, MovesBits)
{
    samples<Zel16s>(zelsSampleDown_16s, zelsSampleUp_16s);
    samples<Zel16sc>(zelsSampleDown_16sc, zelsSampleUp_16sc);
    samples<Zel32f>(zelsSampleDown_32f, zelsSampleUp_32f);
    samples<Zel32fc>(zelsSampleDown_32fc, zelsSampleUp_32fc);
    samples<Zel64f>(zelsSampleDown_64f, zelsSampleUp_64f);
    samples<Zel64fc>(zelsSampleDown_64fc, zelsSampleUp_64fc);
}

} // namespace
