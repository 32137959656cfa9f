// Windows.
#include <utility>

#include "tests/support/signals.h"

using namespace zt;

namespace {

// A window for one element type, in both of its forms.
struct Form {
    const char* name;
    // Parts per element, 1 for real and 2 for complex types. Every len counts elements, so the
    // vectors hold len * parts numbers.
    int parts;
    // Bytes of one part: 2 stands for 16-bit integers, 4 for float, anything else for double. It
    // selects the storage type, the rounding and the tolerances.
    size_t partSize;
    // The pointers must point to elements of the type that form() captured, because the call casts
    // them back to it. A window without a parameter ignores alpha.
    std::function<ZelStatus(const void* src, void* dst, int len, double alpha)> into;
    std::function<ZelStatus(void* srcDst, int len, double alpha)> inPlace;

    // Applies both forms, at different addresses; they must agree.
    Values operator()(const Values& x, double alpha = 0) const
    {
        return partSize == 2   ? apply<Zel16s>(x, alpha)
               : partSize == 4 ? apply<Zel32f>(x, alpha)
                               : apply<Zel64f>(x, alpha);
    }

    // Converts x to P, runs both forms and widens the result again. The checks are EXPECTs, so the
    // caller still gets values to compare after a failure.
    template <class P>
    Values apply(const Values& x, double alpha) const
    {
        const int len = int(x.size()) / parts;
        const std::vector<P> samples(x.begin(), x.end());
        // The second arguments change with len, 0 to 15 for dst and 0 or 1 for the buffer of the
        // in-place form, so the lengths also vary the placement.
        Vector<P> src(samples), dst(x.size(), size_t(len % 16)), both(samples, size_t(len % 2));
        EXPECT_EQ(into(src, dst, len, alpha), zelOk);
        EXPECT_EQ(inPlace(both, len, alpha), zelOk);
        // Bytes are compared, not numbers, so even a zero of the other sign counts as a
        // difference.
        EXPECT_EQ(memcmp(dst, both, x.size() * sizeof(P)), 0) << "in place";
        EXPECT_EQ(memcmp(src, samples.data(), x.size() * sizeof(P)), 0) << "the source";
        const std::vector<P> y = dst.values();
        return Values(y.begin(), y.end());
    }

    // 16-bit values for every type, since float and double hold them exactly. Equal lengths must
    // give equal samples: the flat Kaiser window is compared with a second call.
    Values samples(int len) const
    {
        const auto x = random<Zel16s>(size_t(len * parts), unsigned(len));
        return Values(x.begin(), x.end());
    }

    // x with each pair k of elements replaced by weigh(k, part).
    Values model(Values x, const std::function<double(int, double)>& weigh) const
    {
        const int len = int(x.size()) / parts;
        for (int i = 0; i < len * parts; ++i) {
            // k counts from the nearer end, and both parts of a complex element share it. For len
            // 5 the elements get k = 0, 1, 2, 1, 0; as len / 2 is 2, the middle one keeps its
            // value.
            const int n = i / parts, k = std::min(n, len - 1 - n);
            if (k < len / 2) x[i] = weigh(k, x[i]);
        }
        return x;
    }

    // What a result becomes when it is stored: 16-bit values are rounded in the current rounding
    // mode and brought into range, float drops the extra digits, double stays.
    double rounded(double x) const
    {
        return partSize == 2 ? inRange<Zel16s>(std::rint(x)) : partSize == 4 ? float(x) : x;
    }
};

// Deduces the element type and the optional parameter from the two function pointers, which must
// agree in both. Alpha is an empty pack for windows without a parameter, and then nothing is
// passed on.
template <class T, class... Alpha>
Form form(const char* name, ZelStatus (*into)(const T*, T*, int, Alpha...), ZelStatus (*inPlace)(T*, int, Alpha...))
{
    // An integral parameter is in units of 1 / 32768, so that the tests can state one alpha for
    // all forms: -0.25 becomes -8192. For an empty pack the fold is false and the unit 1.
    constexpr double unit = (std::is_integral_v<Alpha> || ...) ? 32768 : 1;
    return {name, partCount<T>, sizeof(PartOf<T>),
            [=](const void* src, void* dst, int len, [[maybe_unused]] double alpha) {
                return into(static_cast<const T*>(src), static_cast<T*>(dst), len, Alpha(alpha * unit)...);
            },
            [=](void* srcDst, int len, [[maybe_unused]] double alpha) {
                return inPlace(static_cast<T*>(srcDst), len, Alpha(alpha * unit)...);
            }};
}

using Forms = std::vector<Form>;
// The order 16s, 16sc, 32f, 32fc, 64f, 64fc is the same in all these lists, and tests rely on it
// when they pick a form by index.
const Forms bartlett = {form("Bartlett_16s", zelsWinBartlett_16s, zelsWinBartlett_16s_I),
                        form("Bartlett_16sc", zelsWinBartlett_16sc, zelsWinBartlett_16sc_I),
                        form("Bartlett_32f", zelsWinBartlett_32f, zelsWinBartlett_32f_I),
                        form("Bartlett_32fc", zelsWinBartlett_32fc, zelsWinBartlett_32fc_I),
                        form("Bartlett_64f", zelsWinBartlett_64f, zelsWinBartlett_64f_I),
                        form("Bartlett_64fc", zelsWinBartlett_64fc, zelsWinBartlett_64fc_I)};
const Forms hamming = {form("Hamming_16s", zelsWinHamming_16s, zelsWinHamming_16s_I),
                       form("Hamming_16sc", zelsWinHamming_16sc, zelsWinHamming_16sc_I),
                       form("Hamming_32f", zelsWinHamming_32f, zelsWinHamming_32f_I),
                       form("Hamming_32fc", zelsWinHamming_32fc, zelsWinHamming_32fc_I),
                       form("Hamming_64f", zelsWinHamming_64f, zelsWinHamming_64f_I),
                       form("Hamming_64fc", zelsWinHamming_64fc, zelsWinHamming_64fc_I)};
const Forms hann = {
    form("Hann_16s", zelsWinHann_16s, zelsWinHann_16s_I), form("Hann_16sc", zelsWinHann_16sc, zelsWinHann_16sc_I),
    form("Hann_32f", zelsWinHann_32f, zelsWinHann_32f_I), form("Hann_32fc", zelsWinHann_32fc, zelsWinHann_32fc_I),
    form("Hann_64f", zelsWinHann_64f, zelsWinHann_64f_I), form("Hann_64fc", zelsWinHann_64fc, zelsWinHann_64fc_I)};
// The Q15 forms come last, so that the first six entries line up with those of the other lists.
const Forms blackman = {form("Blackman_16s", zelsWinBlackman_16s, zelsWinBlackman_16s_I),
                        form("Blackman_16sc", zelsWinBlackman_16sc, zelsWinBlackman_16sc_I),
                        form("Blackman_32f", zelsWinBlackman_32f, zelsWinBlackman_32f_I),
                        form("Blackman_32fc", zelsWinBlackman_32fc, zelsWinBlackman_32fc_I),
                        form("Blackman_64f", zelsWinBlackman_64f, zelsWinBlackman_64f_I),
                        form("Blackman_64fc", zelsWinBlackman_64fc, zelsWinBlackman_64fc_I),
                        form("BlackmanQ15_16s", zelsWinBlackmanQ15_16s, zelsWinBlackmanQ15_16s_I),
                        form("BlackmanQ15_16sc", zelsWinBlackmanQ15_16sc, zelsWinBlackmanQ15_16sc_I)};
const Forms standard = {form("BlackmanStd_16s", zelsWinBlackmanStd_16s, zelsWinBlackmanStd_16s_I),
                        form("BlackmanStd_16sc", zelsWinBlackmanStd_16sc, zelsWinBlackmanStd_16sc_I),
                        form("BlackmanStd_32f", zelsWinBlackmanStd_32f, zelsWinBlackmanStd_32f_I),
                        form("BlackmanStd_32fc", zelsWinBlackmanStd_32fc, zelsWinBlackmanStd_32fc_I),
                        form("BlackmanStd_64f", zelsWinBlackmanStd_64f, zelsWinBlackmanStd_64f_I),
                        form("BlackmanStd_64fc", zelsWinBlackmanStd_64fc, zelsWinBlackmanStd_64fc_I)};
// Here alpha follows from the length. Its formula divides by 1 + cos(2 pi / (len - 1)), which is
// zero for len 3, so 4 is the shortest length.
const Forms optimal = {form("BlackmanOpt_16s", zelsWinBlackmanOpt_16s, zelsWinBlackmanOpt_16s_I),
                       form("BlackmanOpt_16sc", zelsWinBlackmanOpt_16sc, zelsWinBlackmanOpt_16sc_I),
                       form("BlackmanOpt_32f", zelsWinBlackmanOpt_32f, zelsWinBlackmanOpt_32f_I),
                       form("BlackmanOpt_32fc", zelsWinBlackmanOpt_32fc, zelsWinBlackmanOpt_32fc_I),
                       form("BlackmanOpt_64f", zelsWinBlackmanOpt_64f, zelsWinBlackmanOpt_64f_I),
                       form("BlackmanOpt_64fc", zelsWinBlackmanOpt_64fc, zelsWinBlackmanOpt_64fc_I)};
// Entry 4, the real double form, is the one checked against the approximation below.
const Forms kaiser = {form("Kaiser_16s", zelsWinKaiser_16s, zelsWinKaiser_16s_I),
                      form("Kaiser_16sc", zelsWinKaiser_16sc, zelsWinKaiser_16sc_I),
                      form("Kaiser_32f", zelsWinKaiser_32f, zelsWinKaiser_32f_I),
                      form("Kaiser_32fc", zelsWinKaiser_32fc, zelsWinKaiser_32fc_I),
                      form("Kaiser_64f", zelsWinKaiser_64f, zelsWinKaiser_64f_I),
                      form("Kaiser_64fc", zelsWinKaiser_64fc, zelsWinKaiser_64fc_I),
                      form("KaiserQ15_16s", zelsWinKaiserQ15_16s, zelsWinKaiserQ15_16s_I),
                      form("KaiserQ15_16sc", zelsWinKaiserQ15_16sc, zelsWinKaiserQ15_16sc_I)};

// Every number of leftover pairs, both sides of the first restarts and of Bartlett's threshold, and a long one.
const int lengths[] = {4,   5,   6,   7,   8,   9,   10,  13,  14,   32,   33,   34,  35,
                       115, 116, 179, 180, 246, 248, 358, 360, 1281, 1282, 1287, 4006};

// Compares each form at each length with the textbook weight, where t runs from 0 at the first
// element towards pi in the middle. For len 5, k = 1 gives t = pi / 2.
void checkFormula(const Forms& forms, double alpha, const std::function<double(double t, int len)>& weight)
{
    for (const Form& f : forms)
        for (int len : lengths) {
            SCOPED_TRACE(f.name);
            const Values x = f.samples(len);
            const Values wanted = f.model(x, [&](int k, double x) { return x * weight(2 * pi * k / (len - 1), len); });
            // The tolerance is wide because float and 16-bit windows may drift from the exact
            // cosine; the tests after this one pin down that drift.
            ASSERT_TRUE(agree(f(x, alpha), wanted, f.partSize == 2 ? 3.5 : f.partSize == 4 ? 5e-3 : 1e-7));
        }
}

// For every alpha this is 0 at t = 0 and 1 at t = pi. With alpha -0.16 it reads 0.42 - 0.5 cos(t)
// + 0.08 cos(2t).
double blackmanWeight(double alpha, double t) { return (alpha + 1) / 2 - cos(t) / 2 - alpha / 2 * cos(2 * t); }

TEST(Windows, FollowTheirFormulas)
{
    checkFormula(hamming, 0, [](double t, int) { return 0.54 - 0.46 * cos(t); });
    checkFormula(hann, 0, [](double t, int) { return 0.5 - 0.5 * cos(t); });
    // -0.375 is a whole number of 1 / 32768, -12288, so the Q15 forms use the same alpha as the
    // others.
    checkFormula(blackman, -0.375, [](double t, int) { return blackmanWeight(-0.375, t); });
    checkFormula(standard, 0, [](double t, int) { return blackmanWeight(-0.16, t); });
    // This alpha makes the second weight vanish as well as the first. For len 5 the cosine is 0
    // and alpha -0.5, and at t = pi / 2 the weight is 0.25 - 0.25 = 0.
    checkFormula(optimal, 0, [](double t, int len) { return blackmanWeight(-0.5 / (1 + cos(2 * pi / (len - 1))), t); });
}

// The first `inBlocks` weights are sums in precision R that take turns; the others go on from there one by one.
template <class R>
Values runningSums(int pairs, int inBlocks, int sums, R step)
{
    Values w;
    // With four sums, w[0] to w[3] are multiples of the step and w[4] is w[0] + 4 * step, so
    // rounding errors build up in each sum separately. The weight at k == inBlocks still comes
    // from the blocks; only those after it add a single step.
    for (int k = 0; k < pairs; ++k)
        w.push_back(k > inBlocks ? w[k - 1] + step : k < sums ? R(k) * step : R(w[k - sums]) + R(sums) * step);
    return w;
}

TEST(Windows, BartlettIsExact)
{
    for (const Form& f : bartlett)
        for (int len : lengths) {
            SCOPED_TRACE(f.name);
            // Pairs whose products are taken in single precision: whole groups of four, so 16 of
            // the 17 pairs of len 35. Double forms have none, nor do float forms above 640 pairs,
            // which is why 1281 and 1282 are among the lengths.
            const int pairs = len / 2,
                      inSingle = f.partSize == 8 || (f.partSize == 4 && pairs > 640) ? 0 : pairs / 4 * 4;
            const double step = 2.0 / (len - 1);
            // A vector holds two doubles or four floats, and a complex element takes two of them,
            // hence the number of sums.
            const Values w = f.partSize == 8 ? runningSums(pairs, pairs, 2 / f.parts, step)
                                             : runningSums(pairs, inSingle, 4 / f.parts, float(step));
            const Values x = f.samples(len);
            // The early products are rounded to float before the final rounding. That can change a
            // 16-bit result close to a half, so the model has to do it too.
            const auto weigh = [&](int k, double x) { return f.rounded(k < inSingle ? float(x * w[k]) : x * w[k]); };
            ASSERT_TRUE(agree(f(x), f.model(x, weigh)));
        }
    // The weights are 0, 0.5, 1, 0.5, 0. Both 2.5 and 1.5 become 2, since halves go to the even
    // number.
    EXPECT_EQ(bartlett[0]({1, 5, 7, 3, 9}), (Values{0, 2, 7, 2, 0}));
}

// amplitude * cos(2 pi k / (len - 1)) with the drift that the 16-bit windows have.
std::vector<float> driftingCosines(int len, double amplitude, int stride, int restartEvery)
{
    const double angle = 2 * pi / (len - 1);
    // The loop below fills 2 * stride values, at most 8, even where fewer pairs exist; the extra
    // room takes them.
    std::vector<float> y(size_t(len / 2 + 8));
    // Each restart overwrites what the previous run left from there on. It needs a whole stride of
    // pairs: with stride 4 and a restart at 176, len 358 has 179 pairs and gets none, while len
    // 360 has 180 and does.
    for (int start = 0; start == 0 || start + stride <= len / 2; start += restartEvery) {
        double before = amplitude * cos((start - 1) * angle);
        double now = start == 0 ? float(amplitude) : amplitude * cos(start * angle);
        for (int k = start; k < start + 2 * stride; ++k) {
            y[k] = float(now);
            // One step of cos((k + 1)a) = 2 cos(a) cos(ka) - cos((k - 1)a), kept in double. The
            // exchange hands the old value to before.
            before = std::exchange(now, 2 * cos(angle) * now - before);
        }
        // From here the same recurrence runs in float and in steps of a whole stride, so each lane
        // carries on its own rounding errors.
        for (int k = start + 2 * stride; k < len / 2; ++k)
            y[k] = float(2 * cos(stride * angle)) * y[k - stride] - y[k - 2 * stride];
    }
    return y;
}

TEST(Windows, SixteenBitCosinesKeepTheirDrift)
{
    for (int parts : {1, 2})
        for (int len : lengths) {
            const Form &raised = hamming[parts - 1], &black = blackman[parts - 1];
            // Pairs that fill whole vectors are weighted in float and the remaining ones in
            // double. Both take the cosine from y, drift included.
            const int stride = 4 / parts, whole = len / 2 / stride * stride;
            const Values x = raised.samples(len);

            auto y = driftingCosines(len, 0.46, stride, 176 / parts);
            ASSERT_TRUE(agree(raised(x), raised.model(x, [&](int k, double x) {
                return raised.rounded(k < whole ? float(x) * (0.54f - y[k]) : x * (double(0.54f) - y[k]));
            })));

            // The restarts come at other places than in the Hamming window: after 120 pairs for
            // real and 56 for complex samples.
            y = driftingCosines(len, 0.5, stride, parts == 1 ? 120 : 56);
            for (float alpha : {-0.16f, 40.0f, -1e9f}) { // the last two saturate, within 32 bits and beyond
                // The Blackman formula in terms of y = cos(t) / 2, where cos(2t) is 8 * y * y - 1.
                // The argument types decide whether it is evaluated in float or in double.
                const auto weight = [=](auto alpha, auto y) { return (alpha + 0.5f) - y - 4 * alpha * y * y; };
                ASSERT_TRUE(agree(black(x, alpha), black.model(x, [&](int k, double x) {
                    return black.rounded(
                        float(x * (k < whole ? weight(alpha, y[k]) : weight(double(alpha), double(y[k])))));
                })));
            }
        }
}

// Runs the in-place function with a scale factor. -8192 is an alpha of -0.25, for which the weight
// is the square of 0.5 - y.
Values scaledBlackman(const Values& x, int scaleFactor)
{
    Vector<Zel16s> v(std::vector<Zel16s>(x.begin(), x.end()), 1);
    EXPECT_EQ(zelsWinBlackmanQ15_16s_ISfs(v, int(x.size()), -8192, scaleFactor), zelOk);
    const auto y = v.values();
    return Values(y.begin(), y.end());
}

TEST(Windows, ScaledBlackman)
{
    const Form& f = blackman[0];
    // Even lengths only, because the model leaves a middle element as it is, whereas this function
    // scales it. The literal cases below cover odd lengths.
    for (int len : {6, 38, 40, 4006})
        for (int scaleFactor : {-3, 2}) {
            const Values x = f.samples(len);
            const auto y = driftingCosines(len, 0.5, 4, 16);
            ASSERT_TRUE(agree(scaledBlackman(x, scaleFactor), f.model(x, [&](int k, double x) {
                return f.rounded(float(x) * std::ldexp(0.25f - y[k] + y[k] * y[k], -scaleFactor));
            })));
        }
    // With three elements the half in 5 / 2 goes away from zero, to 3, and -0.5 in the next case
    // to -1. With five elements 2.5 goes to the even 2.
    EXPECT_EQ(scaledBlackman({7, 5, 7}, 1), (Values{0, 3, 0}));
    EXPECT_EQ(scaledBlackman({7, -32768, 7}, 16), (Values{0, -1, 0}));
    EXPECT_EQ(scaledBlackman({0, 0, 5, 0, 0}, 1), (Values{0, 0, 2, 0, 0}));
    // Extreme factors must neither overflow nor shift out of range: upwards everything but zero
    // saturates, downwards everything vanishes.
    EXPECT_EQ(scaledBlackman({9, 0, -1, 1, 9}, INT32_MIN), (Values{0, 0, -32768, 32767, 0}));
    EXPECT_EQ(scaledBlackman({9, 9, -32768, 9, 9}, INT32_MAX), Values(5));
    Zel16s two[2] = {};
    EXPECT_EQ(zelsWinBlackmanQ15_16s_ISfs(nullptr, 2, 0, 0), zelErrNullPtr);
    EXPECT_EQ(zelsWinBlackmanQ15_16s_ISfs(two, 2, 0, 0), zelErrSize);
}

TEST(Windows, SixteenBitResultsFollowTheRoundingMode)
{
    const RoundingScope upward(FE_UPWARD);
    // The inner weights lie between 0 and 1, and rounding up turns each product into 1; to
    // nearest, the 0.2 beside the end would give 0. The ends are exactly 0 and stay so.
    EXPECT_EQ(bartlett[0](Values(11, 1)), (Values{0, 1, 1, 1, 1, 1, 1, 1, 1, 1, 0}));
}

TEST(Windows, EndsAreClearedOrMultiplied)
{
    // An infinity at both ends tells the two ways apart: storing zero gives 0, while multiplying
    // gives infinity or NaN. 16-bit types have no infinity and keep -7 there.
    const auto check = [](const Form& f, int len, bool cleared) {
        SCOPED_TRACE(f.name);
        Values x(size_t(len * f.parts), -7);
        if (f.partSize > 2) x.front() = x.back() = infinity;
        const Values y = f(x, -0.25);
        for (double end : {y.front(), y.back()}) EXPECT_TRUE(cleared ? same(end, 0.0) : !std::isfinite(end));
        // The lengths are odd, so this is the middle element, whose weight is 1.
        EXPECT_EQ(y[y.size() / 2], -7);
    };
    for (size_t type = 0; type < 6; ++type) {
        check(bartlett[type], 3, true);
        check(blackman[type], 3, true);
        check(hann[type], 3, type < 4);
        // Without infinities the integer types can't show a multiplication, so the checks that
        // expect one start at float.
        if (type < 2) continue;
        check(hamming[type], 3, false);
        check(hann[type], 9, false);
        check(bartlett[type], 9, false);
        check(blackman[type], 9, type < 4);
    }
    // The Hamming weight at the ends is 0.54 - 0.46 = 0.08, which makes 80 of 1000.
    EXPECT_EQ(hamming[0]({1000, 1000, 1000}), (Values{80, 1000, 80}));
    EXPECT_EQ(hann[4](Values(100, 1))[0], 0);
}

// Sums the power series, each term being the previous one times x * x / (4 * k * k), until a term
// no longer matters in double. For x = 2 the terms are 1, 1, 1/4, 1/36 and so on.
double besselI0(double x)
{
    double sum = 1, term = 1;
    for (int k = 1; term > sum * 1e-17; ++k) sum += term *= x * x / (4.0 * k * k);
    return sum;
}

TEST(Kaiser, FollowsTheBesselFunction)
{
    const struct {
        int len;
        double alpha;
    } cases[] = {{1, 1000},   {2, 3},  {3, -2},        {4, 2.5}, {7, 4},    {9, 1},
                 {30, 0.125}, {77, 1}, {501, 0.03125}, {177, 1}, {180, -1}, {617, 1}};
    for (const Form& f : kaiser)
        for (const auto& c : cases) {
            SCOPED_TRACE(f.name);
            // The argument at the middle of the window. The sign of alpha doesn't count, as the
            // function is even.
            const double beta = std::fabs(c.alpha) * (c.len - 1) / 2;
            // The float forms refuse such windows: len 77 with alpha 1 gives 38 and passes, len 78
            // gives 38.5 and is an error.
            if (f.partSize == 4 && beta > 38) continue;
            // Each value relative to its own size, so that the small weights at the ends count too.
            const Values x = f.samples(c.len), y = f(x, c.alpha);
            const Values wanted = f.model(x, [&](int k, double x) {
                return x * besselI0(c.alpha * std::sqrt(k * (c.len - 1.0 - k))) / besselI0(beta);
            });
            // Outside double the error allowed grows with beta, because a rounding error in the
            // argument of an exponential becomes a relative error of the result. 16-bit results
            // may also be off by half a unit from rounding.
            const double relative = 6e-6 + (f.partSize == 8 ? 0 : 2e-7 * std::min(beta, 88.0));
            for (size_t i = 0; i < y.size(); ++i)
                ASSERT_NEAR(y[i], wanted[i], std::fabs(wanted[i]) * relative + (f.partSize == 2 ? 0.5 : 0)) << c.len;
        }
}

// The approximation itself is what callers get in double precision, so its parts must be good to the last digits.
TEST(Kaiser, DoublePrecisionKeepsToItsApproximation)
{
    // One polynomial in (x / 4) squared below 4, and one in 4 / x times exp(x) / sqrt(x) from
    // there on.
    const auto approximation = [](double x) {
        const Values small = {0.9999999985, 4.0000001935, 3.9999959541, 1.777809969,
                              0.4443189384, 0.0713758187, 0.0075942968, 0.0008267816};
        const Values large = {0.3989422809,  0.0124667783,  0.0017623668,  0.00026,      0.0022585672,
                              -0.0128314822, 0.0495811118,  -0.1209940805, 0.1895476618, -0.1867783276,
                              0.1113315511,  -0.0366694767, 0.0051246015};
        double sum = 0, power = 1;
        for (double coefficient : x < 4 ? small : large)
            sum += coefficient * power, power *= x < 4 ? x * x / 16 : 4 / x;
        return x < 4 ? sum : sum * exp(x) / sqrt(x);
    };
    // With 129 elements the middle is at 64, so alpha = beta / 64 yields this beta. At 4 the
    // divisor comes from the large branch and all 64 arguments from the small one; the higher
    // values use both.
    for (double beta : {4, 20, 300}) {
        const Values w = kaiser[4](Values(129, 1), beta / 64);
        for (int k = 0; k < 64; ++k)
            ASSERT_NEAR(w[k] * approximation(beta) / approximation(beta / 64 * sqrt(k * (128 - k))), 1, 1e-14) << k;
    }
}

TEST(Kaiser, LimitsAndAFlatWindow)
{
    // Room for 618 elements of the largest type, so any form can be given this buffer.
    std::vector<Zel64fc> x(618);
    for (const Form& f : kaiser) {
        SCOPED_TRACE(f.name);
        EXPECT_EQ(f(f.samples(15), 0), f.samples(15));
        // One element more than the longest window that still works with alpha 1: beta is 38.5 for
        // float and 308.5 for the others, the 16-bit forms included.
        const int tooLong = f.partSize == 4 ? 78 : 618;
        EXPECT_EQ(f.into(x.data(), x.data(), tooLong, 1), zelErrKaiserAlpha);
        EXPECT_EQ(f.inPlace(x.data(), tooLong, -1), zelErrKaiserAlpha);
    }
}

TEST(Windows, RefuseBadArguments)
{
    Zel64fc x[4] = {};
    // The shortest length each window accepts; one less must be refused.
    const std::pair<const Forms*, int> shortest[] = {{&bartlett, 3}, {&hamming, 3}, {&hann, 3},  {&blackman, 3},
                                                     {&standard, 3}, {&optimal, 4}, {&kaiser, 1}};
    for (const auto& [forms, len] : shortest)
        for (const Form& f : *forms) {
            SCOPED_TRACE(f.name);
            EXPECT_EQ(f.into(nullptr, x, len, 0), zelErrNullPtr);
            EXPECT_EQ(f.into(x, nullptr, len, 0), zelErrNullPtr);
            EXPECT_EQ(f.into(x, x, len - 1, 0), zelErrSize);
            EXPECT_EQ(f.inPlace(x, INT32_MIN, 0), zelErrSize);
            // When both arguments are bad, the optimal Blackman window reports the size first and
            // the others the pointer.
            EXPECT_EQ(f.inPlace(nullptr, len - 1, 0), forms == &optimal ? zelErrSize : zelErrNullPtr);
        }
}

} // namespace
