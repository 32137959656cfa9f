// The cosine transforms: against their definition, bit for bit where that is promised, and the life of their specs.
#include "tests/support/numbers.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cmath>
#include <limits>

using namespace zt;

namespace {

using Sizes = std::array<int, 3>; // spec, init buffer, work buffer

// The functions of a spec S for elements T. Factor is the scale factor's type, where there is one.
template <class S, class T, class... Factor>
struct Kind {
    // LifeCycle finds this number in the first four bytes of an initialized spec. The inverse
    // kinds have the even ones, which isInverse() relies on, and those below 23 belong to kinds
    // that compute in single precision or less.
    Zel32s id;
    ZelStatus (*getSize)(int, ZelHint, int*, int*, int*);
    ZelStatus (*init)(S**, int, ZelHint, Zel8u*, Zel8u*);
    ZelStatus (*initAlloc)(S**, int, ZelHint);
    ZelStatus (*free)(S*);
    ZelStatus (*getBufSize)(const S*, int*);
    ZelStatus (*transform)(const T*, T*, const S*, Factor..., Zel8u*);
    ZelStatus (*inPlace)(T*, const S*, Factor..., Zel8u*);

    bool isInverse() const { return id % 2 == 0; }

    // The array starts as zeros, and a failing status is recorded without stopping the test, so
    // after a failure the caller goes on with whatever getSize has written.
    Sizes sizes(int len) const
    {
        Sizes s{};
        EXPECT_EQ(getSize(len, zelHintNone, &s[0], &s[1], &s[2]), zelOk) << len;
        return s;
    }

    // In memory of exactly the reported sizes. Every way to call the transform must give the same bits.
    std::vector<T> operator()(const std::vector<T>& x, Factor... factor) const
    {
        // The gap changes with the length, so the buffers don't stand at one fixed offset: it is
        // 56 for n = 8, 0 for n = 64 and 7 for n = 65.
        const size_t n = x.size(), gap = n * 7 % 64;
        const Sizes s = sizes(int(n));
        Vector<Zel8u> memory(s[0], gap), initBuffer(s[1], gap), work(s[2], gap);
        S* spec = nullptr;
        // A null init buffer must be accepted exactly where a size of 0 was reported for it.
        EXPECT_EQ(init(&spec, int(n), zelHintAccurate, memory, s[1] ? static_cast<Zel8u*>(initBuffer) : nullptr),
                  zelOk);
        // No valid size is negative, so a call that succeeds without writing its result can't pass
        // for a match with s[2].
        int workSize = -1;
        EXPECT_EQ(getBufSize(spec, &workSize), zelOk);
        EXPECT_EQ(workSize, s[2]);

        Vector<T> y(n), both(x, 1);
        // With a work buffer passed in, the transform has to leave the heap alone. The call in
        // place below gets none and may allocate its own, hence the count is compared before it.
        const int allocations = heap::calls();
        EXPECT_EQ(transform(Vector<T>(x), y, spec, factor..., work), zelOk);
        EXPECT_EQ(heap::calls(), allocations);
        EXPECT_EQ(inPlace(both, spec, factor..., nullptr), zelOk);
        EXPECT_EQ(both.values(), y.values());
        return y.values();
    }
};
// Expands to the five pointers that follow the id in Kind, in the order of its members; Fwd and
// 16s give zelsDCTFwdGetSize_16s first. The transforms are named by hand, since their suffixes
// differ between the integer and the floating kinds.
#define FUNCTIONS(Dir, T)                                                                                              \
    zelsDCT##Dir##GetSize_##T, zelsDCT##Dir##Init_##T, zelsDCT##Dir##InitAlloc_##T, zelsDCT##Dir##Free_##T,            \
        zelsDCT##Dir##GetBufSize_##T
const Kind<ZelsDCTFwdSpec_16s, Zel16s, int> fwd16s = {19, FUNCTIONS(Fwd, 16s), zelsDCTFwd_16s_Sfs, zelsDCTFwd_16s_ISfs};
const Kind<ZelsDCTInvSpec_16s, Zel16s, int> inv16s = {20, FUNCTIONS(Inv, 16s), zelsDCTInv_16s_Sfs, zelsDCTInv_16s_ISfs};
const Kind<ZelsDCTFwdSpec_32f, Zel32f> fwd32f = {21, FUNCTIONS(Fwd, 32f), zelsDCTFwd_32f, zelsDCTFwd_32f_I};
const Kind<ZelsDCTInvSpec_32f, Zel32f> inv32f = {22, FUNCTIONS(Inv, 32f), zelsDCTInv_32f, zelsDCTInv_32f_I};
const Kind<ZelsDCTFwdSpec_64f, Zel64f> fwd64f = {23, FUNCTIONS(Fwd, 64f), zelsDCTFwd_64f, zelsDCTFwd_64f_I};
const Kind<ZelsDCTInvSpec_64f, Zel64f> inv64f = {24, FUNCTIONS(Inv, 64f), zelsDCTInv_64f, zelsDCTInv_64f_I};

// The four kinds are distinct types, so test has to be a generic callable. The 16-bit kinds are
// left out because calling them also takes a scale factor.
template <class Test>
void forFloatingKinds(Test test)
{
    test(fwd32f), test(inv32f), test(fwd64f), test(inv64f);
}

// Of a long transform only some outputs are summed; one wrong value inside it spoils nearly all of them.
template <class S, class T>
void expectDefinition(const Kind<S, T>& kind, size_t n)
{
    SCOPED_TRACE(testing::Message() << "kind " << kind.id << ", length " << n);
    const std::vector<T> x = random<T>(n, unsigned(n)), y = kind(x);
    std::vector<double> cosines(4 * n);
    // The angle pi * (2 * at + 1) * k / (2 * n) repeats when (2 * at + 1) * k grows by 4 * n, so a
    // table of 4 * n cosines serves each product. The minimum folds the second half onto the first
    // and keeps the angles within pi: for n = 8, entry 30 is computed as entry 2.
    for (size_t i = 0; i < 4 * n; ++i) cosines[i] = std::cos(M_PI * double(std::min(i, 4 * n - i)) / double(2 * n));
    // The first 8 and the last 7 outputs are always summed, and below length 128 the step is 1
    // throughout. For n = 1024 it is 41, giving 8, 49, 90 and so on; the second argument of the
    // minimum shortens the last long step so that it lands on n - 7 = 1017.
    for (size_t out = 0; out < n; out += out < 8 || out + 8 > n ? 1 : std::min(n / 128 * 5 + 1, n - 7 - out)) {
        long double sum = 0;
        for (size_t in = 0; in < n; ++in) {
            // The frequency k is the index of the output going forward and of the input going
            // back. The product with it is taken in 64 bits and reduced before it indexes the
            // table.
            const uint64_t k = kind.isInverse() ? in : out, at = kind.isInverse() ? out : in;
            // Weight 1 for k = 0 and the root of 2 for the others, together with the division by
            // the root of n below, makes the transform orthonormal. The inverse thus undoes the
            // forward one with no further factor, which expectRoundTrip needs.
            sum += x[in] * cosines[size_t((2 * at + 1) * k % (4 * n))] * (k ? M_SQRT2 : 1);
        }
        // The tolerance is absolute, not relative to the output, and the first miss ends the check
        // of this length.
        ASSERT_NEAR(y[out], double(sum) / std::sqrt(double(n)), 10 * std::numeric_limits<T>::epsilon()) << out;
    }
}

TEST(Dct, EveryShortLengthAndEveryKindOfLongOne)
{
    forFloatingKinds([](const auto& kind) {
        for (size_t n = 1; n <= 132; ++n) expectDefinition(kind, n);
        for (size_t n : {256, 512, 1024, 2048, 8192, 16384}) expectDefinition(kind, n);
        // Small factors, also where the reported sizes leave least room, just below a power of two.
        for (size_t n : {243, 255, 480, 510, 513, 1000, 1022, 1026, 1152, 1764, 4095, 8190}) expectDefinition(kind, n);
        // The chirp: for a large factor, and for 8 * 127, whose radix would be slower.
        for (size_t n : {1016, 1018, 1031, 2062, 4099}) expectDefinition(kind, n);
    });
}

template <class Forward, class Inverse, class T>
void expectRoundTrip(const Forward& forward, const Inverse& inverse, const std::vector<T>& x)
{
    const std::vector<T> back = inverse(forward(x));
    // Two transforms in a row get twice the tolerance that expectDefinition gives one. An error
    // that both directions share could cancel out here, so this doesn't replace the comparison
    // with the definition.
    for (size_t i = 0; i < x.size(); ++i)
        ASSERT_NEAR(back[i], x[i], 20 * std::numeric_limits<T>::epsilon()) << i << " of " << x.size();
}

// The square of an index passes 32 bits here, and the FFT runs in place.
TEST(Dct, LongSignalsComeBack)
{
    // 65541 squared is 4295622681, and 65536 squared is exactly 2^32; neither fits 32 bits.
    expectRoundTrip(fwd32f, inv32f, random<Zel32f>(65541));
    expectRoundTrip(fwd64f, inv64f, random<Zel64f>(1 << 16));
}

// Direct sums run through a table of cosines in ascending order, and are scaled outside of the sum.
template <class S, class T>
void expectDirectSums(const Kind<S, T>& kind, int n)
{
    const std::vector<T> samples = random<T>(size_t(n)), found = kind(samples);
    const T *x = samples.data(), *y = found.data();
    const double root = std::sqrt(double(n));
    // Floats divide by the root and doubles multiply by its reciprocal. The two ways can differ in
    // the last bit, so they must not be merged while results are compared with ASSERT_EQ.
    const T dc = T(1 / root), ac = T(sizeof(T) == 4 ? M_SQRT2 / root : M_SQRT2 * (1 / root));
    // The product is reduced modulo 4 * n while it is still an integer, and only the finished
    // cosine is rounded to T. For n = 6, k = 5 and i = 2, 25 becomes 1, so the angle is 2 * pi /
    // 24.
    const auto cosine = [=](int k, int i) { return T(std::cos(k * (2 * i + 1) % (4 * n) * (2 * M_PI / (4 * n)))); };
    if (kind.isInverse())
        for (int i = 0; i < n / 2; ++i) {
            // Mirroring the output from i to n - 1 - i keeps the cosines of even k and negates
            // those of odd k. Summing the two groups apart therefore gives both outputs, as the
            // sum and the difference.
            T sums[2] = {x[0] * dc, 0};
            for (int k = 1; k < n; ++k) sums[k % 2] += x[k] * ac * cosine(k, i);
            ASSERT_EQ(y[i], sums[0] + sums[1]) << i << " of " << n;
            ASSERT_EQ(y[n - 1 - i], sums[0] - sums[1]) << i << " of " << n;
        }
    else
        for (int k = n % 2; k < n; ++k) {
            // The middle sample of an odd length has no partner. Its cosine is cos(k * pi / 2): 0
            // for odd k, 1 where k is a multiple of 4 and -1 for the other even k. So for n = 7
            // the sum for k = 2 starts from -x[3].
            T sum = n % 2 == 0 || k % 2 ? 0 : k % 4 ? -x[n / 2] : x[n / 2];
            for (int i = 0; i < n / 2; ++i) sum += (k % 2 ? x[i] - x[n - 1 - i] : x[i] + x[n - 1 - i]) * cosine(k, i);
            ASSERT_EQ(y[k], sum * (k ? ac : dc)) << k << " of " << n;
        }
    if (n % 2 == 0) return;

    // The one output of an odd length that needs no cosines is summed in chains, which join before the last terms.
    if (kind.isInverse()) {
        // In the middle output odd k contribute nothing and even k alternate in sign, so chains 0
        // and 2 end up as the positive and the negative terms. For n = 15, k = 0, 2, 4 and 6 go to
        // four chains, these join into two, and k = 8 to 14 are added to those in turn.
        T chains[8] = {};
        const int whole = n / 8 * 8;
        for (int k = 0; k < whole; k += 2) chains[k % 8] += x[k] * (k ? ac : dc);
        chains[0] += chains[4], chains[2] += chains[6];
        for (int k = whole; k < n; k += 2) chains[k % 4] += x[k] * (k ? ac : dc);
        ASSERT_EQ(y[n / 2], chains[0] - chains[2]) << n;
    } else {
        // The middle sample opens the first chain and the mirrored pairs alternate between the
        // two. Only an even number of pairs goes through them: n = 7 has three, so x[2] + x[4] is
        // left over and is added last. For n = 17 all eight fit and last is 0.
        T chains[2] = {x[n / 2], 0};
        for (int i = 0; i < n / 4 * 2; ++i) chains[i % 2] += x[i] + x[n - 1 - i];
        const T last = n % 4 == 3 ? x[n / 2 - 1] + x[n / 2 + 1] : 0;
        ASSERT_EQ(y[0], (chains[0] + chains[1] + last) * dc) << n;
    }
}

TEST(Dct, DirectSumsToTheBit)
{
    forFloatingKinds([](const auto& kind) {
        // The last length depends on the element type and on variant(): 35 for floats, 45 or 85
        // for doubles. ReportedSizes has expectations for the same lengths.
        for (int n : {3, 6, 7, 12, 15, 17, 23, 29, 30, 31, kind.id < 23 ? 35 : variant() ? 85 : 45})
            expectDirectSums(kind, n);
    });
}

TEST(Dct, EightValuesToTheBit)
{
    // Cosines of multiples of pi / 16 with the scale already multiplied in: e4 is cos(pi / 4) / 2,
    // e2 is cos(pi / 8) / 2, and g1 is cos(pi / 16) / 2 divided by the root of 2. That last
    // division is made up for by the factor r in the odd part.
    const double e4 = 0.3535533905932738, e2 = 0.46193976625564337, e6 = 0.1913417161825449, r = M_SQRT2;
    const double g1 = 0.3467599613305369, g7 = 0.06897484482073576, g3 = 0.2939689006048397, g5 = 0.1964237395967756;
    for (unsigned seed = 0; seed < 20; ++seed) {
        const std::vector<double> x = random<double>(8, seed);
        // Sums of mirrored samples feed the even outputs, differences the odd ones. The brackets
        // and the order of operands are part of the expectation: another grouping is equal on
        // paper but may round differently.
        const double a = (x[0] + x[7]) + (x[3] + x[4]), b = (x[1] + x[6]) + (x[2] + x[5]);
        const double c = (x[0] + x[7]) - (x[3] + x[4]), d = (x[1] + x[6]) - (x[2] + x[5]);
        const double e = (x[2] - x[5]) + (x[1] - x[6]), f = (x[1] - x[6]) - (x[2] - x[5]);
        const double g = (x[0] - x[7]) * r, h = (x[3] - x[4]) * r;
        EXPECT_EQ(fwd64f(x),
                  (std::vector<double>{(a + b) * e4, g1 * (g + e) + g7 * (f + h), e2 * c + e6 * d,
                                       (g - e) * g3 - g5 * (h - f), (a - b) * e4, g5 * (g - e) + g3 * (h - f),
                                       c * e6 - e2 * d, (g + e) * g7 - g1 * (f + h)}));

        // The same random values now serve as coefficients; this isn't the way back from the
        // forward result. The even coefficients make even[], the odd ones odd[], and each pair
        // gives an output and its mirror image.
        const double m1 = x[1] * g1 + x[7] * g7, m7 = x[1] * g7 - g1 * x[7];
        const double m5 = x[5] * g5 + x[3] * g3, m3 = x[5] * g3 - g5 * x[3];
        const double p = (x[0] + x[4]) * e4, q = (x[0] - x[4]) * e4;
        const double s = x[2] * e2 + x[6] * e6, t = x[2] * e6 - e2 * x[6];
        const double even[] = {p + s, q + t, q - t, p - s};
        const double odd[] = {(m1 + m5) * r, (m1 - m5) + (m7 - m3), (m1 - m5) - (m7 - m3), (m7 + m3) * r};
        const std::vector<double> back = inv64f(x);
        for (size_t i = 0; i < 4; ++i) {
            EXPECT_EQ(back[i], even[i] + odd[i]);
            EXPECT_EQ(back[7 - i], even[i] - odd[i]);
        }
    }
}

TEST(Dct, SixteenBitsAreSinglePrecisionRounded)
{
    // The extreme scale factors drive the results to the limits of 16 bits or to zero, so clamping
    // and rounding are compared too, for direct and for longer transforms.
    for (size_t n : {2, 3, 8, 16, 35, 37, 100, 106, 2048})
        for (int scaleFactor : {INT_MIN, -1, 0, 3, INT_MAX}) {
            const std::vector<Zel16s> x = random<Zel16s>(n);
            EXPECT_EQ(fwd16s(x, scaleFactor), scaledTo<Zel16s>(fwd32f({x.begin(), x.end()}), scaleFactor))
                << n << ", " << scaleFactor;
            EXPECT_EQ(inv16s(x, scaleFactor), scaledTo<Zel16s>(inv32f({x.begin(), x.end()}), scaleFactor))
                << n << ", " << scaleFactor;
        }
}

TEST(Dct, ASingleIntegerRoundsHalvesUp)
{
    // Each case is value, scale factor and result; at length 1 the transform is the value itself
    // times 2^-scaleFactor. So 3 with 1 is 1.5 and goes to 2, -3 gives -1.5 and goes up to -1,
    // 20000 with -1 is 40000 and is clamped, and zero stays zero even for INT_MIN.
    const int cases[][3] = {{3, 1, 2},       {5, 1, 3},         {-3, 1, -1},     {20000, -1, 32767},
                            {-32768, 16, 0}, {-1, -16, -32768}, {0, INT_MIN, 0}, {-5, INT_MAX, 0}};
    for (auto [x, scaleFactor, wanted] : cases) {
        EXPECT_EQ(fwd16s({Zel16s(x)}, scaleFactor)[0], wanted);
        EXPECT_EQ(inv16s({Zel16s(x)}, scaleFactor)[0], wanted);
    }
}

TEST(Dct, ReportedSizes)
{
    EXPECT_EQ(fwd32f.sizes(8), (Sizes{132, 0, 0}));
    EXPECT_EQ(inv64f.sizes(1), (Sizes{144, 0, 0}));
    EXPECT_EQ(inv32f.sizes(35), (Sizes{752, 0, 204}));
    EXPECT_EQ(fwd64f.sizes(3), (Sizes{288, 0, 88}));
    EXPECT_EQ(fwd64f.sizes(45), (Sizes{1632, 0, 424}));
    // Written as a comparison of two booleans, this also demands that the sizes differ in the
    // other variant.
    EXPECT_EQ(fwd64f.sizes(46) == (Sizes{1664, 0, 432}), variant() == 1);
    EXPECT_EQ(fwd64f.sizes(85) == (Sizes{2912, 0, 744}), variant() == 1);
    EXPECT_EQ(fwd16s.sizes(1), (Sizes{88, 0, 0}));
    EXPECT_EQ(fwd16s.sizes(2), (Sizes{220, 0, 72}));
    EXPECT_EQ(inv16s.sizes(3), (Sizes{328, 0, 152}));

    // An init buffer that isn't needed stays at 0 bytes; otherwise 64 are added.
    const auto padded = [](int bytes) { return bytes ? bytes + 64 : 0; };
    int spec, init, work;
    for (int order : {4, 11, 27}) {
        const int n = 1 << order;
        ASSERT_EQ(zelsFFTGetSize_R_32f(order, zelFftFlagNoDiv, zelHintNone, &spec, &init, &work), zelOk);
        EXPECT_EQ(fwd32f.sizes(n), (Sizes{spec + 4 * n + 192, padded(init), work + 4 * n + 64}));
        // Compared with the float sizes above, the spec has 88 bytes more and the work buffer 4 *
        // n + 64 more, enough for n floats and the padding.
        EXPECT_EQ(fwd16s.sizes(n), (Sizes{spec + 4 * n + 280, padded(init), work + 8 * n + 128}));
    }
    // These are length, chirp length and FFT order. An even length is halved, and the FFT has the
    // smallest power of two that holds 2 * m - 1 points: 86 gives m = 43, which needs 85 and so
    // takes 128 = 2^7.
    for (auto [n, m, order] : {std::array{86, 43, 7}, {101, 101, 8}, {1026, 513, 11}, {0xFFFFFF, 0xFFFFFF, 25}}) {
        ASSERT_EQ(zelsFFTGetSize_C_64fc(order, zelFftFlagNoDiv, zelHintNone, &spec, &init, &work), zelOk);
        EXPECT_EQ(inv64f.sizes(n), (Sizes{spec + 16 * (3 * m + (1 << order)) + 192, padded(std::max(init, work)),
                                          work + (16 << order) + 64}));
    }
}

template <class S, class T, class... Factor>
void expectLifeCycle(const Kind<S, T, Factor...>& kind)
{
    SCOPED_TRACE(kind.id);
    constexpr bool is16 = sizeof(T) == 2;
    constexpr int chirpLimit = sizeof(T) == 8 ? 1 << 24 : 1 << 25;
    int size = -1;
    // Together with the next two checks this fixes the precedence: a length below 1 is reported
    // before a null pointer, and a null pointer before a length that is too long.
    EXPECT_EQ(kind.getSize(0, zelHintNone, nullptr, &size, &size), zelErrSize);
    EXPECT_EQ(kind.getSize(INT_MAX, zelHintNone, &size, &size, nullptr), zelErrNullPtr);
    for (int len : {chirpLimit + 1, 8 * chirpLimit, INT_MAX})
        EXPECT_EQ(kind.getSize(len, zelHintNone, &size, &size, &size), zelErrSize);
    EXPECT_EQ(size, -1);
    // Lengths near the limits are only asked for their sizes. A power of two may be four times
    // chirpLimit, while eight times is refused above.
    EXPECT_GT(kind.sizes(chirpLimit - 1)[0], chirpLimit);
    EXPECT_GT(kind.sizes(4 * chirpLimit)[0], chirpLimit);

    Vector<Zel8u> memory(size_t(kind.sizes(1031)[0]));
    S* spec = nullptr;
    // Here the kinds disagree: for 16 bits the missing place for the pointer is reported first,
    // for the others the bad length.
    EXPECT_EQ(kind.init(nullptr, 0, zelHintNone, memory, nullptr), is16 ? zelErrNullPtr : zelErrSize);
    EXPECT_EQ(kind.init(&spec, 0, zelHintNone, nullptr, nullptr), zelErrSize);
    EXPECT_EQ(kind.init(&spec, INT_MAX, zelHintNone, nullptr, nullptr), zelErrNullPtr);
    EXPECT_EQ(kind.init(&spec, 2 * chirpLimit + 1, zelHintNone, memory, nullptr), zelErrSize);
    for (int len : {2048, 1031, 1152, 513}) // with or without an FFT that needs the init buffer
        EXPECT_EQ(kind.init(&spec, len, zelHintNone, memory, nullptr), zelErrNullPtr) << len;
    EXPECT_EQ(kind.initAlloc(nullptr, 0, zelHintNone), zelErrNullPtr);
    EXPECT_EQ(kind.initAlloc(&spec, -1, zelHintNone), zelErrSize);
    // Read before the failing attempts, so a block that one of them leaks still shows in the
    // comparison after the spec is freed.
    const int held = heap::held();
    for (int failing : {1, 2}) {
        heap::failAt(failing);
        EXPECT_EQ(kind.initAlloc(&spec, 2048, zelHintNone), zelErrMemAlloc);
    }
    EXPECT_EQ(spec, nullptr);

    const std::vector<T> x = random<T>(100);
    // The placed spec must come second. Its memory belongs to this function and outlives free(),
    // so the checks after the loop can still read it.
    for (bool allocated : {true, false}) {
        ASSERT_EQ(allocated ? kind.initAlloc(&spec, 100, zelHintNone)
                            : kind.init(&spec, 100, zelHintNone, memory, nullptr),
                  zelOk);
        EXPECT_EQ(*reinterpret_cast<Zel32s*>(spec), kind.id);
        std::vector<T> y = x;
        // This makes the next allocation fail, and the one after it works again. As y is
        // transformed by the second call and then compared, the failed one must have left it
        // unchanged.
        heap::failAt(1);
        EXPECT_EQ(kind.inPlace(y.data(), spec, Factor()..., nullptr), zelErrMemAlloc);
        EXPECT_EQ(kind.inPlace(y.data(), spec, Factor()..., nullptr), zelOk);
        EXPECT_EQ(y, kind(x, Factor()...));
        EXPECT_EQ(kind.transform(y.data(), nullptr, spec, Factor()..., nullptr), zelErrNullPtr);
        EXPECT_EQ(kind.getBufSize(spec, nullptr), zelErrNullPtr);
        EXPECT_EQ(kind.free(spec), zelOk);
        EXPECT_EQ(heap::held(), held);
    }
    T y[1];
    // free() has to spoil the identifier of a placed spec, so that later use is reported as a
    // mismatch.
    EXPECT_EQ(kind.free(spec), zelErrKindMismatch);
    EXPECT_EQ(kind.getBufSize(spec, &size), zelErrKindMismatch);
    EXPECT_EQ(kind.inPlace(y, spec, Factor()..., nullptr), zelErrKindMismatch);
    // With two faults at once the 16-bit kinds look at the spec first and the others at the data.
    EXPECT_EQ(kind.inPlace(nullptr, spec, Factor()..., nullptr), is16 ? zelErrKindMismatch : zelErrNullPtr);
    EXPECT_EQ(kind.inPlace(y, nullptr, Factor()..., nullptr), zelErrNullPtr);
    EXPECT_EQ(kind.free(nullptr), zelErrNullPtr);
}

TEST(Dct, LifeCycle)
{
    forFloatingKinds([](const auto& kind) { expectLifeCycle(kind); });
    expectLifeCycle(fwd16s);
    expectLifeCycle(inv16s);
}

} // namespace
