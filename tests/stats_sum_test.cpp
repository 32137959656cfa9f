// Sums, means, deviations and norms, to the bit, against scalar models of their layouts.
#include "tests/support/stats.h"

using namespace zt;
using namespace zt::stats;
using Long = long double;

namespace {

// test(values, the same at an address, that address modulo 16)
template <class T, class Make, class Test>
void forAll(const std::vector<size_t>& ns, Make make, Test test)
{
    for (size_t n : ns) {
        // The values are made once per length, so every address gets the same numbers and a
        // changed result comes from the address alone.
        const std::vector<T> values = make(n, 1u);
        for (size_t at : {0, 3, 4, 8, 10, 12}) {
            test(values, Placed<T>(values, at), at);
            if (testing::Test::HasFailure()) FAIL() << n << " elements at " << at;
        }
    }
}

// The floats before an address whose bits 2 and 3 are clear.
size_t headOf(size_t at, size_t n) { return std::min<size_t>((4 - at / 4) % 4, n); }

// Huge numbers that cancel among small ones: even in extended precision, their sum shows the order of the additions.
template <class T>
std::vector<T> cancelling(size_t n, unsigned seed)
{
    std::vector<T> v = rough<T>(n, seed);
    std::mt19937 engine{unsigned(n)};
    // The engine depends on n and not on the seed, so the places of the huge numbers are fixed for
    // each length. i stays below n / 2 and its mirror image does not, so no pair overwrites
    // another. A long double near 2^59 has steps of 2^-4, so smaller bits of what is added to it
    // are lost.
    for (size_t i = 0; i < n / 2; i += 2 + engine() % 4) {
        const double huge = std::ldexp(1, 50 + int(engine() % 10));
        v[i] = fromParts<T>(huge, -huge), v[n - 1 - i] = fromParts<T>(-huge, huge);
    }
    return v;
}

// ---- sums and means ----

// add(i, value) for each value that reaches the total, i being a place of its part.
template <class Add>
void fastModel(const float* x, size_t n, size_t at, Add add)
{
    size_t i = 0;
    // The head goes to the total one float at a time. After it, each block of up to 32768 floats
    // is summed in float and hands over just two numbers, so rounding errors of float precision do
    // not build up across blocks.
    for (; i < headOf(at, n); ++i) add(i, x[i]);
    for (; i < n; i += 32768) {
        const size_t size = std::min<size_t>(n - i, 32768), body = size / 16 * 16;
        const auto p = Plan(body).repeat("0123456789abcdef").sums([&](size_t k) { return x[i + k]; });
        float q[4];
        for (int l = 0; l < 4; ++l) q[l] = (p[l] + p[l + 8]) + (p[l + 4] + p[l + 12]);
        // Leftovers continue with lanes 0 to 3, but the last float of an odd size goes to lane 0.
        // For size 23, places 16 to 21 go to lanes 0, 1, 2, 3, 0, 1, and place 22 to lane 0
        // instead of 2. That place is even, so even and odd places, the two parts of complex
        // numbers, stay apart.
        for (size_t k = body; k < size; ++k) q[k < size / 2 * 2 ? k % 4 : 0] += x[i + k];
        add(i, q[0] + q[2]), add(i + 1, q[1] + q[3]);
    }
}

Long accurateModel(const std::vector<float>& x)
{
    Long p[8] = {};
    const size_t rows = x.size() / 8;
    // Each row of eight moves the lanes on by one: element k of row r goes to p[(k - r) % 8]. The
    // unsigned wrap does no harm, as 2^64 is a multiple of 8. With 17 floats, rows is 2, element 8
    // goes to p[7] and the leftover element 16 to p[6]. t undoes the shift, so t(0) is p[6], and
    // all leftovers are found there.
    for (size_t i = 0; i < x.size(); ++i) p[(i < 8 * rows ? i - i / 8 : -rows) % 8] += x[i];
    const auto t = [&](size_t i) { return p[(i - rows) % 8]; };
    return ((t(0) + t(4)) + (t(2) + t(6))) + ((t(1) + t(5)) + (t(3) + t(7)));
}

TEST(Sum, RealSingles)
{
    expectChecks(zelsSum_32f), expectChecks(zelsMean_32f);
    const auto test = [](const std::vector<float>& v, const Placed<float>& x, size_t at) {
        Long fast = 0;
        fastModel(v.data(), v.size(), at, [&](size_t, float value) { fast += value; });
        // ZelHint(3) is none of the named hints used here. Like zelHintNone, it is expected to
        // give the accurate sum.
        for (ZelHint hint : {zelHintNone, zelHintFast, zelHintAccurate, ZelHint(3)}) {
            const Long sum = hint == zelHintFast ? fast : accurateModel(v);
            EXPECT_TRUE(sameBits(resultOf(zelsSum_32f, x, hint), float(sum))) << hint;
            // The mean rounds three times: the sum to double, the quotient in double, and the
            // result to float. Dividing the long double directly could give another last bit.
            EXPECT_TRUE(sameBits(resultOf(zelsMean_32f, x, hint), float(double(sum) / x.len()))) << hint;
        }
    };
    forAll<float>(lengths(70, {32768, 32771, 66000}), rough<float>, test);
    forAll<float>(lengths(140, {4096, 4097, 4109, 9000}), cancelling<float>, test);
}

TEST(Sum, ComplexSingles)
{
    expectChecks(zelsSum_32fc), expectChecks(zelsMean_32fc);
    const auto test = [](const std::vector<Zel32fc>& v, const Placed<Zel32fc>& x, size_t at) {
        const size_t n = v.size();
        Long fast[2] = {}, accurate[2];
        // The complex numbers are summed as 2 * n floats. The place passed to add tells the parts
        // apart by its parity, even after a head of odd length, because fastModel counts places
        // from the start of the vector.
        fastModel(reinterpret_cast<const float*>(v.data()), 2 * n, at,
                  [&](size_t i, float value) { fast[i % 2] += value; });
        for (int part : {0, 1}) {
            const auto term = [&](size_t i) { return partsOf<Long>(v[i])[part]; };
            const auto p = Plan(n / 4 * 4).repeat("0123").sums(term);
            accurate[part] = (p[0] + p[2]) + (p[1] + p[3]);
            // Leftovers are added to the folded sum in order, not to the lanes: of 7 elements, 4
            // go through the lanes and 3 follow singly.
            for (size_t i = n / 4 * 4; i < n; ++i) accurate[part] += term(i);
        }
        for (ZelHint hint : {zelHintNone, zelHintFast}) {
            const Long* sum = hint == zelHintFast ? fast : accurate;
            const double re = double(sum[0]), im = double(sum[1]);
            EXPECT_TRUE(sameBits(resultOf(zelsSum_32fc, x, hint), fromParts<Zel32fc>(re, im))) << hint;
            EXPECT_TRUE(sameBits(resultOf(zelsMean_32fc, x, hint), fromParts<Zel32fc>(re / x.len(), im / x.len())));
        }
    };
    // 16385 complex numbers are 32770 floats, just more than one block of fastModel.
    forAll<Zel32fc>(lengths(40, {16385, 33003}), rough<Zel32fc>, test);
    forAll<Zel32fc>(lengths(70, {2049, 4503}), cancelling<Zel32fc>, test);
}

TEST(Sum, RealDoubles)
{
    expectChecks(zelsSum_64f), expectChecks(zelsMean_64f);
    forAll<double>(lengths(50), rough<double>, [](const std::vector<double>& v, const Placed<double>& x, size_t at) {
        // head is 1 from address 8 on, and end leaves less than eight elements over. With 12
        // elements and a head of 1, end is 9: element 0 goes to d[0], elements 1 to 8 to the eight
        // sums, and 9, 10 and 11 to e[0], e[1] and e[0].
        const size_t head = at / 8, end = v.size() - (v.size() - head) % 8;
        const auto d = Plan(end).once(head ? "0" : "").repeat("01234567").sums([&](size_t i) { return v[i]; });
        double e[2] = {(d[0] + d[2]) + (d[4] + d[6]), (d[1] + d[3]) + (d[5] + d[7])};
        for (size_t i = end; i < v.size(); ++i) e[(i - end) % 2] += v[i];
        EXPECT_TRUE(sameBits(resultOf(zelsSum_64f, x), e[0] + e[1]));
        EXPECT_TRUE(sameBits(resultOf(zelsMean_64f, x), (e[0] + e[1]) / x.len()));
    });
}

TEST(Sum, ComplexDoubles)
{
    expectChecks(zelsSum_64fc), expectChecks(zelsMean_64fc);
    forAll<Zel64fc>(lengths(50), rough<Zel64fc>,
                    [](const std::vector<Zel64fc>& v, const Placed<Zel64fc>& x, size_t at) {
                        double sum[2];
                        for (size_t part : {0, 1}) {
                            // From the middle of 16 bytes, the first real and the last imaginary part belong to no
                            // pair.
                            const size_t pairs = v.size() - at / 8, first = part == 0 ? at / 8 : 0;
                            // With 6 elements at address 8 there are 5 pairs, of which 4 go
                            // through the lanes. The real parts have first = 1 and end = 5:
                            // element 0 opens c[0], 1 to 4 fill the lanes, and 5 follows singly.
                            // The imaginary parts have end = 4, so 4 and 5 follow. At an address
                            // that is no multiple of 8 the lanes stay empty, apart from that first
                            // real part.
                            const size_t end = first + (at % 8 ? 0 : pairs / 4 * 4);
                            const auto term = [&](size_t i) { return partsOf<double>(v[i])[part]; };
                            const auto c = Plan(end).once(first ? "0" : "").repeat("0123").sums(term);
                            sum[part] = (c[0] + c[2]) + (c[1] + c[3]);
                            for (size_t i = end; i < v.size(); ++i) sum[part] += term(i);
                        }
                        // The complex mean multiplies by a rounded reciprocal, while the real one
                        // above divides. For a sum of 49 over 49 elements, division gives 1 but
                        // this gives 0.9999999999999999.
                        const double r = 1.0 / x.len();
                        EXPECT_TRUE(sameBits(resultOf(zelsSum_64fc, x), {sum[0], sum[1]}));
                        EXPECT_TRUE(sameBits(resultOf(zelsMean_64fc, x), {sum[0] * r, sum[1] * r}));
                    });
}

template <class T, class R>
using Scaled = ZelStatus (*)(const T*, int, R*, int);

// Short vectors at all kinds of addresses, and long ones that would overflow any narrow sum.
template <class T, class Test>
void forAllIntegers(size_t shortest, Test test)
{
    for (size_t n = shortest; n <= 70; ++n) {
        const std::vector<T> v = rough<T>(n);
        test(v, Placed<T>(v, n % 3 ? -n * sizeof(T) : n));
        if (testing::Test::HasFailure()) FAIL() << n << " elements";
    }
    using Limits = std::numeric_limits<PartOf<T>>;
    // 300001 values of -32768 add up to about -9.8e9, far outside 32 bits. The two parts of a
    // complex number get opposite limits, so a mix-up of them shows.
    for (const T value : {fromParts<T>(Limits::min(), Limits::max()), fromParts<T>(Limits::max(), Limits::min())}) {
        const std::vector<T> v(300001, value);
        test(v, Placed<T>(v, 2));
    }
}

template <class T, class R>
void expectScaledSum(Scaled<T, R> f, bool mean, bool followsDirection = true)
{
    expectChecks(f);
    forAllIntegers<T>(1, [&](const std::vector<T>& v, const Placed<T>& x) {
        int64_t re = 0, im = 0;
        for (T element : v) re += partsOf<int>(element)[0], im += partsOf<int>(element)[1];
        const int direction = v.size() % 2 ? FE_TONEAREST : FE_DOWNWARD;
        for (int s : scaleFactors) {
            // The model rounds in the direction the function is expected to use, the call runs in
            // the direction set by ofCall. They differ where followsDirection is false: the result
            // then has to be rounded to nearest although the mode is downward.
            const RoundingScope ofModel(followsDirection ? direction : FE_TONEAREST);
            const auto part = [&](Long sum) { return scaledTo<PartOf<R>>(mean ? sum / x.len() : sum, s); };
            // volatile makes the conversions happen here, before ofCall changes the rounding mode;
            // otherwise the compiler might move them across that change.
            const volatile PartOf<R> wantedRe = part(re), wantedIm = part(im);
            const RoundingScope ofCall(direction);
            EXPECT_TRUE(sameBits(resultOf(f, x, s), fromParts<R>(wantedRe, wantedIm))) << s;
        }
    });
}

TEST(Sum, IntegersAreExactAndRoundedOnce)
{
    expectScaledSum(zelsSum_16s_Sfs, false), expectScaledSum(zelsSum_16s32s_Sfs, false);
    expectScaledSum(zelsSum_16sc_Sfs, false), expectScaledSum(zelsSum_16sc32sc_Sfs, false);
    expectScaledSum(zelsMean_16s_Sfs, true), expectScaledSum(zelsMean_16sc_Sfs, true);
    expectScaledSum(zelsSum_32s_Sfs, false, false);
}

TEST(Mean, Of32BitsIsRoundedBeforeItIsScaled)
{
    expectChecks(zelsMean_32s_Sfs);
    // {2, 3} has the mean 2.5, which rounds to the even 2. Scaling by a positive factor then
    // rounds halves away from zero: 5 / 2 gives 3 and -3 / 2 gives -2. A negative factor works on
    // the unrounded mean: a third times 2^4 is 5.33 and gives 5, where a mean rounded first would
    // give 0. Results beyond 32 bits end at the limits.
    const struct {
        std::vector<Zel32s> x;
        int scaleFactor;
        Zel32s mean;
    } cases[] = {
        {{2, 3}, 0, 2},
        {{3, 4}, 0, 4},
        {{-2, -3}, 0, -2},
        {{1, 1, 0}, 0, 1},
        {{2, 3}, 1, 1},
        {{5}, 1, 3},
        {{-3}, 1, -2},
        {{6}, 3, 1},
        {{INT32_MIN, INT32_MIN}, 0, INT32_MIN},
        {{INT32_MIN}, 32, -1},
        {{INT32_MIN}, INT32_MAX, 0},
        {{1, 0, 0}, -4, 5},
        {{1, 0, 0}, -31, 715827883},
        {{1, 0, 0}, -32, 0},
        {{1, 2}, INT32_MIN, INT32_MAX},
        {{-3, 0}, -31, INT32_MIN},
        {{INT32_MAX, 0, 0, 0, 0}, -1, 858993459},
        {{INT32_MAX, 1, 0, 0, 0}, -1, 858993460},
    };
    for (const auto& c : cases)
        EXPECT_EQ(resultOf(zelsMean_32s_Sfs, Placed<Zel32s>(c.x, 1), c.scaleFactor), c.mean) << &c - cases;
}

// ---- deviations ----

template <class F>
F deviation(F sum, F squares, size_t n)
{
    // For {1, 3} the sum is 4 and the squares make 10, so this is the root of (2 * 10 - 16) / (2 *
    // 1) = 2. A difference made negative by rounding becomes 0. So does a NaN: std::max returns
    // its first argument when the comparison fails, so the order of the arguments matters. One
    // element would give 0 / 0.
    return std::sqrt(std::max(F(0), F(n) * squares - sum * sum) / (F(n) * F(n - 1)));
}

// Far from 0, the deviation shows the last bits of both sums.
template <class T, int offset, int spread>
std::vector<T> farOff(size_t n, unsigned seed)
{
    std::vector<T> v = rough<T>(n, seed);
    for (T& x : v) x = x / spread + offset;
    return v;
}

template <class T, class R, class... More, class... Given>
void expectBoth(ZelStatus (*f)(const T*, int, R*, R*, More...), const Placed<T>& x, R mean, R stdDev, Given... more)
{
    const zt::Vector<R> got(2, 1);
    ASSERT_EQ(f(x, x.len(), got, got + 1, more...), zelOk);
    EXPECT_TRUE(sameBits(got.at(0), mean));
    EXPECT_TRUE(sameBits(got.at(1), stdDev));
}

// Leaves out the first length, 1, for which deviation would divide by zero.
std::vector<size_t> fromTwo(std::vector<size_t> ns) { return {ns.begin() + 1, ns.end()}; }

TEST(StdDev, Singles)
{
    expectChecks(zelsStdDev_32f, {2}), expectChecks(zelsMeanStdDev_32f, {2});
    const auto test = [](const std::vector<float>& v, const Placed<float>& x, size_t at) {
        const size_t n = v.size();
        const auto accurate = [&](auto term) {
            // Two sums take turns over the largest multiple of 4, then up to three leftovers are
            // added singly: of 7 elements, 4, 5 and 6 come after p[0] + p[1].
            const auto p = Plan(n / 4 * 4).repeat("01").sums(term);
            Long sum = p[0] + p[1];
            for (size_t i = n / 4 * 4; i < n; ++i) sum += term(i);
            return sum;
        };
        const Long sum = accurate([&](size_t i) { return Long(v[i]); });
        const float stdDev = float(deviation(sum, accurate([&](size_t i) { return Long(v[i]) * v[i]; }), n));
        EXPECT_TRUE(sameBits(resultOf(zelsStdDev_32f, x, zelHintNone), stdDev));
        // The hint is zelHintFast, yet the expected values are the accurate ones; the fast model
        // below is compared with zelsStdDev_32f alone.
        expectBoth(zelsMeanStdDev_32f, x, float(sum / n), stdDev, zelHintFast);

        Long all = 0, allSquares = 0;
        size_t i = 0;
        // Up to eight elements are summed entirely in extended precision, and the blocks below
        // find nothing left.
        for (; i < (n <= 8 ? n : headOf(at, n)); ++i) all += v[i], allSquares += Long(v[i]) * v[i];
        for (; i < n; i += 1024) {
            const float* e = &v[i];
            // A block of exactly 16 has no body either, so its squares are added one by one.
            const size_t size = std::min<size_t>(n - i, 1024), body = size > 16 ? size / 16 * 16 : 0;
            float s[4] = {}, q[4] = {};
            for (size_t k = 0; k < size; ++k) {
                const size_t lane = k < size / 2 * 2 ? k % 4 : 0;
                s[lane] += e[k];
                // Inside the body two squares four places apart are added to each other before
                // they reach their lane. Places 0 to 3 of each eight are therefore passed over
                // here and picked up at 4 to 7. As body is a multiple of 16, no place waits in
                // vain.
                if (k >= body)
                    q[lane] += e[k] * e[k];
                else if (k & 4)
                    q[lane] += e[k - 4] * e[k - 4] + e[k] * e[k];
            }
            all += (s[1] + s[3]) + (s[0] + s[2]), allSquares += (q[1] + q[3]) + (q[0] + q[2]);
        }
        EXPECT_TRUE(sameBits(resultOf(zelsStdDev_32f, x, zelHintFast), float(deviation(all, allSquares, n))));
    };
    forAll<float>(fromTwo(lengths(60, {1024, 1040, 1043, 2100, 50000})), farOff<float, 20, 1>, test);
    forAll<float>(fromTwo(lengths(20)), cancelling<float>, test);
}

TEST(StdDev, Doubles)
{
    expectChecks(zelsStdDev_64f, {2}), expectChecks(zelsMeanStdDev_64f, {2});
    const auto test = [](const std::vector<double>& v, const Placed<double>& x, size_t at) {
        const size_t n = v.size(), head = at / 8, end = n - (n - head) % 8;
        const auto plan = Plan(n).once(head ? "0" : "").repeat("0123").once("01").once("0");
        const auto s = plan.sums([&](size_t i) { return v[i]; });
        double q[4] = {head ? v[0] * v[0] : 0};
        for (size_t i = head; i < end; i += 8)
            for (size_t l = 0; l < 4; ++l) {
                // The offsets for l = 0 to 3 are 0, 1, 4 and 5, and each lane adds the square two
                // places further on: lane 0 gets elements 0 and 2 of the eight, lane 2 gets 4 and
                // 6. The plain sums in s go by place modulo 4 instead, so the two must not share a
                // plan.
                const double* e = &v[i + l / 2 * 4 + l % 2];
                q[l] += e[0] * e[0] + e[2] * e[2];
            }
        for (size_t k = 0; k < n - end; ++k) q[k < (n - end) / 2 * 2 ? k % 4 : 0] += v[end + k] * v[end + k];
        const double sum = (s[0] + s[2]) + (s[1] + s[3]), stdDev = deviation(sum, (q[0] + q[2]) + (q[1] + q[3]), n);
        EXPECT_TRUE(sameBits(resultOf(zelsStdDev_64f, x), stdDev));
        expectBoth(zelsMeanStdDev_64f, x, sum / x.len(), stdDev);
    };
    forAll<double>(fromTwo(lengths(50, {50000})), farOff<double, 20, 1>, test);
    forAll<double>(fromTwo(lengths(20)), farOff<double, 1000, 10000000>, test); // the spread may come out negative
}

TEST(StdDev, OfWhatIsNotFinite)
{
    // Both sums are infinite, and infinity minus infinity is NaN, which the clamp at 0 in
    // deviation turns into 0.
    EXPECT_TRUE(sameBits(resultOf(zelsStdDev_32f, Placed<float>({1, INFINITY, 2}, 0), zelHintNone), 0.0f));
    EXPECT_TRUE(std::isnan(resultOf(zelsStdDev_32f, Placed<float>({1, NAN, 2}, 0), zelHintNone)));
    EXPECT_TRUE(sameBits(resultOf(zelsStdDev_32f, Placed<float>({1, -NAN, 2}, 0), zelHintNone), 0.0f));
    EXPECT_TRUE(sameBits(resultOf(zelsStdDev_64f, Placed<double>({1, INFINITY, 2}, 0)), 0.0));
    EXPECT_TRUE(sameBits(resultOf(zelsStdDev_64f, Placed<double>({1, NAN, 2}, 0)), 0.0));
}

template <class R>
void expectScaledDeviation(Scaled<Zel16s, R> alone, ZelStatus (*both)(const Zel16s*, int, R*, R*, int))
{
    expectChecks(alone, {2}), expectChecks(both, {2});
    forAllIntegers<Zel16s>(2, [&](const std::vector<Zel16s>& v, const Placed<Zel16s>& x) {
        int64_t sum = 0, squares = 0;
        for (int element : v) sum += element, squares += element * element;
        // One scope covers both the model and the calls, so the results are expected to follow the
        // current rounding direction.
        const RoundingScope direction(v.size() % 2 ? FE_TONEAREST : FE_UPWARD);
        for (int s : scaleFactors) {
            const R stdDev = scaledTo<R>(deviation<Long>(sum, squares, v.size()), s);
            EXPECT_EQ(resultOf(alone, x, s), stdDev) << s;
            expectBoth(both, x, scaledTo<R>(Long(sum) / x.len(), s), stdDev, s);
        }
    });
}

TEST(StdDev, Integers)
{
    expectScaledDeviation(zelsStdDev_16s_Sfs, zelsMeanStdDev_16s_Sfs);
    expectScaledDeviation(zelsStdDev_16s32s_Sfs, zelsMeanStdDev_16s32s_Sfs);
}

// ---- norms ----

const auto plus = [](auto a, auto x) { return a + x; };
// The order of the operands matters with NaN: every comparison with it is false, so x is returned.
// larger(NAN, 1) is 1, but larger(1, NAN) is NaN. A NaN thus enters as the second operand and is
// dropped as the first.
const auto larger = [](auto a, auto x) { return a > x ? a : x; };

template <class T>
std::vector<T> withNans(size_t n, unsigned seed)
{
    std::vector<T> v = rough<T>(n, seed);
    std::mt19937 engine(unsigned(n) + seed);
    for (T& x : v)
        if (engine() % 9 == 0) x = fromParts<T, double>(NAN, 1);
    return v;
}

// model(elements, address modulo 16, whether they are differences)
template <class T, class R, class Model>
void expectNorm(ZelStatus (*norm)(const T*, int, R*), ZelStatus (*ofDifference)(const T*, const T*, int, R*),
                Model model)
{
    expectChecks(norm), expectChecks(ofDifference);
    const auto expect = [](R got, R wanted) {
        // Where a NaN is expected any NaN will do, since its sign and payload are not compared.
        EXPECT_TRUE(std::isnan(wanted) ? testing::AssertionResult(std::isnan(got)) : sameBits(got, wanted));
    };
    const auto test = [&](const std::vector<T>& v, const Placed<T>& x, size_t at) {
        expect(resultOf(norm, x), model(v, at, false));
        const std::vector<T> y = rough<T>(v.size(), 500);
        std::vector<T> d;
        for (size_t i = 0; i < v.size(); ++i) {
            const auto a = partsOf<PartOf<T>>(v[i]), b = partsOf<PartOf<T>>(y[i]);
            // The differences are rounded to the element's own precision first, and the model then
            // treats them like a plain vector, told by its last argument that they are
            // differences.
            d.push_back(fromParts<T>(a[0] - b[0], a[1] - b[1]));
        }
        expect(resultOf(ofDifference, x, Placed<T>(y, -y.size() * sizeof(T))), model(d, at, true));
    };
    forAll<T>(lengths(45), rough<T>, test);
    for (unsigned seed : {1, 2, 3, 4})
        forAll<T>(
            lengths(25), [=](size_t n, unsigned) { return withNans<T>(n, seed); }, test);
}

template <class T, class Step, class Term>
T realScheme(const std::vector<T>& v, size_t at, Step step, Term term)
{
    Plan plan(v.size());
    const auto run = [&] { return plan.run<T>([&](T a, size_t i) { return step(a, term(v[i])); }); };
    if (sizeof(T) == 8) {
        plan.once(at == 8 ? "0" : "").repeat("0123").once("01").once("0");
        const auto a = run();
        return step(step(a[0], a[2]), step(a[1], a[3]));
    }
    const char* head = at == 4 ? "010" : at == 8 ? "01" : at == 12 ? "0" : "";
    plan.once(v.size() > std::strlen(head) ? head : "").repeat("01234567").once("0123").once("01").once("0");
    const auto a = run();
    // The operand order is part of the model. With larger, a NaN in a first operand is lost and
    // one in a second survives, so the even lanes, folded into the second operand, have the last
    // word.
    return step(step(step(a[1], a[5]), step(a[3], a[7])), step(step(a[0], a[4]), step(a[2], a[6])));
}

TEST(Norm, RealNumbers)
{
    const auto size = [](auto x) { return std::fabs(x); };
    const auto square = [](auto x) { return x * x; };
    const auto inf = [=](const auto& v, size_t at, bool) { return realScheme(v, at, larger, size); };
    const auto l1 = [=](const auto& v, size_t at, bool) { return realScheme(v, at, plus, size); };
    const auto l2 = [=](const auto& v, size_t at, bool) { return std::sqrt(realScheme(v, at, plus, square)); };
    expectNorm(zelsNorm_Inf_32f, zelsNormDiff_Inf_32f, inf), expectNorm(zelsNorm_Inf_64f, zelsNormDiff_Inf_64f, inf);
    expectNorm(zelsNorm_L1_32f, zelsNormDiff_L1_32f, l1), expectNorm(zelsNorm_L1_64f, zelsNormDiff_L1_64f, l1);
    expectNorm(zelsNorm_L2_32f, zelsNormDiff_L2_32f, l2), expectNorm(zelsNorm_L2_64f, zelsNormDiff_L2_64f, l2);
}

const auto squared = [](auto z) { return z.re * z.re + z.im * z.im; };
const auto magnitude = [](auto z) { return std::sqrt(squared(z)); };

template <class T, class Step, class Term>
auto complexLanes(const std::vector<T>& v, Step step, Term term)
{
    // Four lanes for elements of 8 bytes and two for those of 16; what does not fill a block goes
    // to lane 0.
    const Plan plan = Plan(v.size()).repeat(sizeof(T) == 8 ? "0123" : "01").repeat("0");
    return plan.run<PartOf<T>>([&](PartOf<T> a, size_t i) { return step(a, term(v[i])); });
}

TEST(Norm, ComplexSingles)
{
    using Values = const std::vector<Zel32fc>&;
    const auto total = [](auto l) { return (double(l[1]) + l[3]) + (double(l[0]) + l[2]); };
    expectNorm(zelsNorm_Inf_32fc32f, zelsNormDiff_Inf_32fc32f, [](Values v, size_t, bool) {
        const auto l = complexLanes(v, larger, squared);
        return std::sqrt(larger(larger(l[3], l[1]), larger(l[2], l[0])));
    });
    expectNorm(zelsNorm_L1_32fc64f, zelsNormDiff_L1_32fc64f,
               [=](Values v, size_t, bool) { return total(complexLanes(v, plus, magnitude)); });
    expectNorm(zelsNorm_L2_32fc64f, zelsNormDiff_L2_32fc64f, [=](Values v, size_t, bool difference) {
        // Numbers the floats of the vector through: i / 2 is the element and i % 2 its part.
        const auto square = [&](size_t i) { return partsOf<float>(v[i / 2])[i % 2] * partsOf<float>(v[i / 2])[i % 2]; };
        std::array<float, 16> l{};
        if (difference) {
            // Each four elements are eight floats, and lane j adds the squares of floats j + 4 and
            // j to each other first. With 6 elements, 0 to 3 go this way, and 4 and 5 go to lane 0
            // as whole squared magnitudes.
            for (size_t i = 0; i < v.size() / 4 * 4; ++i)
                l[i % 4] += square(i / 4 * 8 + i % 4 + 4) + square(i / 4 * 8 + i % 4);
            for (size_t i = v.size() / 4 * 4; i < v.size(); ++i) l[0] += squared(v[i]);
        } else {
            // Without differences there are eight lanes of single squares. Leftover elements put
            // their real part into lane 0 and their imaginary part into lane 4, which meet in the
            // next line.
            l = Plan(2 * v.size()).repeat("01234567").repeat("04").sums(square);
            for (int j = 0; j < 4; ++j) l[j] += l[4 + j];
        }
        return std::sqrt(total(l));
    });
}

TEST(Norm, TinyAndHugeComplexElementsSpoilNoSum)
{
    // The square of 1e-20 is 1e-40, below the smallest normal float of about 1.2e-38. The three
    // magnitudes of 5 must still add up to exactly 15.
    EXPECT_EQ(resultOf(zelsNorm_L1_32fc64f, Placed<Zel32fc>({{1e-20f, 0}, {3, 4}, {3, 4}, {3, 4}}, 0)), 15);
    // 2e19 fits into a float, but its square, 4e38, exceeds the largest one, about 3.4e38, so the
    // magnitude is infinite.
    EXPECT_EQ(resultOf(zelsNorm_L1_32fc64f, Placed<Zel32fc>({{2e19f, 0}, {3, 4}, {3, 4}, {3, 4}}, 0)), INFINITY);
}

TEST(Norm, ComplexDoubles)
{
    using Values = const std::vector<Zel64fc>&;
    expectNorm(zelsNorm_Inf_64fc64f, zelsNormDiff_Inf_64fc64f, [](Values v, size_t, bool difference) {
        const auto l = complexLanes(v, larger, magnitude);
        double largest = 0;
        // Here the running maximum is the second operand, so an element with a NaN is passed over
        // and the plain norm is never NaN. In the lanes used for differences the element comes
        // second, so a NaN gets in and stays until the next element of its lane.
        for (Zel64fc z : v) largest = larger(magnitude(z), largest);
        return difference ? larger(l[1], l[0]) : largest;
    });
    expectNorm(zelsNorm_L1_64fc64f, zelsNormDiff_L1_64fc64f, [](Values v, size_t, bool) {
        const auto l = complexLanes(v, plus, magnitude);
        return l[1] + l[0];
    });
    expectNorm(zelsNorm_L2_64fc64f, zelsNormDiff_L2_64fc64f, [](Values v, size_t, bool) {
        const auto l = complexLanes(v, plus, squared);
        return std::sqrt(l[1] + l[0]);
    });
}

struct IntegerNorms {
    int64_t inf = 0, l1 = 0, l2Sqr = 0;
    // A difference of 16-bit numbers is at most 65535 in magnitude. 300001 of its squares add up
    // to about 1.3e15, so 64 bits are enough.
    void add(int64_t x) { inf = std::max(inf, std::abs(x)), l1 += std::abs(x), l2Sqr += x * x; }
    Long l2() const { return std::sqrt(Long(l2Sqr)); }
};

template <class R, class... More>
void expectIntegerNorm(ZelStatus (*norm)(const Zel16s*, int, R*, More...),
                       ZelStatus (*ofDifference)(const Zel16s*, const Zel16s*, int, R*, More...),
                       Long (*pick)(IntegerNorms))
{
    expectChecks(norm), expectChecks(ofDifference);
    const auto test = [&](const std::vector<Zel16s>& v, const Placed<Zel16s>& x) {
        // For the long vectors of equal values, the complement is the opposite limit: ~(-32768) is
        // 32767, and each difference becomes -65535, the largest in magnitude and too wide for 16
        // bits.
        const std::vector<Zel16s> other =
            v.size() > 1000 ? std::vector(v.size(), Zel16s(~v[0])) : zt::random<Zel16s>(v.size());
        const Placed<Zel16s> y(other, -2 * v.size());
        IntegerNorms plain, differences;
        for (size_t i = 0; i < v.size(); ++i) plain.add(v[i]), differences.add(v[i] - other[i]);
        if constexpr (std::is_integral_v<R>) {
            for (int s : scaleFactors) {
                EXPECT_EQ(resultOf(norm, x, s), scaledTo<R>(pick(plain), s, rounding::towardZero)) << s;
                EXPECT_EQ(resultOf(ofDifference, x, y, s), scaledTo<R>(pick(differences), s, rounding::towardZero))
                    << s;
            }
        } else {
            // A floating-point result takes no scale factor and is the exact integer or the
            // extended root rounded once to R.
            EXPECT_EQ(resultOf(norm, x), R(pick(plain)));
            EXPECT_EQ(resultOf(ofDifference, x, y), R(pick(differences)));
        }
    };
    forAllIntegers<Zel16s>(1, test);
    test({0, 0, 0}, Placed<Zel16s>({0, 0, 0}, 0));
}

TEST(Norm, IntegersAreExactAndCutTowardZero)
{
    const auto inf = [](IntegerNorms n) { return Long(n.inf); };
    const auto l1 = [](IntegerNorms n) { return Long(n.l1); };
    const auto l2 = [](IntegerNorms n) { return n.l2(); };
    expectIntegerNorm(zelsNorm_Inf_16s32f, zelsNormDiff_Inf_16s32f, inf);
    expectIntegerNorm(zelsNorm_Inf_16s32s_Sfs, zelsNormDiff_Inf_16s32s_Sfs, inf);
    expectIntegerNorm(zelsNorm_L1_16s32f, zelsNormDiff_L1_16s32f, l1);
    expectIntegerNorm(zelsNorm_L1_16s32s_Sfs, zelsNormDiff_L1_16s32s_Sfs, l1);
    expectIntegerNorm(zelsNorm_L1_16s64s_Sfs, zelsNormDiff_L1_16s64s_Sfs, l1);
    expectIntegerNorm(zelsNorm_L2_16s32f, zelsNormDiff_L2_16s32f, l2);
    expectIntegerNorm(zelsNorm_L2_16s32s_Sfs, zelsNormDiff_L2_16s32s_Sfs, l2);
    expectIntegerNorm(zelsNorm_L2Sqr_16s64s_Sfs, zelsNormDiff_L2Sqr_16s64s_Sfs,
                      [](IntegerNorms n) { return Long(n.l2Sqr); });
}

TEST(Norm, RootOfIntegersHasAllItsBitsWhateverTheX87Precision)
{
    const Placed<Zel16s> x({1, 1}, 0);
    uint16_t usual, after;
    asm volatile("fnstcw %0" : "=m"(usual));
    // Clearing these two bits of the x87 control word makes its additions, divisions and roots
    // round to 24 bits.
    const uint16_t single = usual & ~0x0300;
    asm volatile("fldcw %0" ::"m"(single));
    // The root of 2 times 2^30 is 1518500249.98, cut to 1518500249. A root rounded to 24 bits
    // would give 1518500224.
    const Zel32s root = resultOf(zelsNorm_L2_16s32s_Sfs, x, -30);
    // The usual control word is restored in the same statement that reads the current one, so the
    // checks below run at normal precision. The call has to leave the word as it found it.
    asm volatile("fnstcw %0\n\tfldcw %1" : "=m"(after) : "m"(usual));
    EXPECT_EQ(root, 1518500249);
    EXPECT_EQ(after, single);
}

} // namespace
