// The FFT as callers see it: records, sizes, and transforms of all types.
#include "tests/support/fourier.h"

#include <cfloat>
#include <climits>
#include <string>
#include <tuple>

using namespace zt;

namespace {

// The functions that make and release a spec S.
template <class S>
struct Kind {
    using Spec = S;
    ZelStatus (*getSize)(int, int, ZelHint, int*, int*, int*);
    ZelStatus (*init)(S**, int, int, ZelHint, Zel8u*, Zel8u*);
    ZelStatus (*initAlloc)(S**, int, int, ZelHint);
    ZelStatus (*free)(S*);
    ZelStatus (*getBufSize)(const S*, int*);
};
// Defines the table K for one spec type and an overload of kindOf that finds it. kindOf goes by
// the type of its argument and doesn't read the pointer, so null will do. K is declared ahead of
// its definition because kindOf stands between the two.
#define KIND(K)                                                                                                        \
    extern const Kind<ZelsFFTSpec_##K> K;                                                                              \
    [[maybe_unused]] const Kind<ZelsFFTSpec_##K>& kindOf(const ZelsFFTSpec_##K*) { return K; }                         \
    const Kind<ZelsFFTSpec_##K> K = {zelsFFTGetSize_##K, zelsFFTInit_##K, zelsFFTInitAlloc_##K, zelsFFTFree_##K,       \
                                     zelsFFTGetBufSize_##K}
KIND(C_32fc);
KIND(C_32f);
KIND(R_32f);
KIND(C_64fc);
KIND(C_64f);
KIND(R_64f);
KIND(C_16sc);
KIND(C_16s);
KIND(R_16s);
KIND(C_32sc);
KIND(C_32s);
KIND(R_32s);
KIND(R_16s32s);

// LargestOrder walks a list of limits in step with this tuple, so the two have to keep the same
// order.
const auto everyKind =
    std::make_tuple(C_32fc, C_32f, R_32f, C_64fc, C_64f, R_64f, C_16sc, C_16s, R_16s, C_32sc, C_32s, R_32s, R_16s32s);

template <class F>
void forEveryKind(F f)
{
    // The comma fold calls f from left to right, which the counters in the tests below rely on.
    std::apply([&](const auto&... kind) { (f(kind), ...); }, everyKind);
}

template <class S>
Sizes sizes(const Kind<S>& kind, int order, int hint = 0)
{
    // Asks with zelFftFlagNoDiv, whatever flag the spec gets later, so a work size that changed
    // with the flag would fail the check in Spec.
    Sizes s;
    EXPECT_EQ(kind.getSize(order, zelFftFlagNoDiv, ZelHint(hint), &s.spec, &s.init, &s.work), zelOk);
    return s;
}

// A spec and a work buffer in memory of exactly the sizes that are asked for, `gap` bytes before a page that
// nobody may touch. A gap moves the start to any address.
template <class S>
class Spec {
public:
    Spec(int order, int flag, size_t gap = 0, int hint = 0)
        : size(sizes(kindOf(static_cast<S*>(nullptr)), order, hint)), memory(size_t(size.spec), gap),
          work(size_t(size.work), gap)
    {
        const auto& kind = kindOf(spec);
        // The init buffer lives until the end of the constructor, and the spec has to do without
        // it afterwards. If its size is 0, init gets null and has to accept that.
        Vector<Zel8u> init(size_t(size.init), gap);
        EXPECT_EQ(kind.init(&spec, order, flag, ZelHint(hint), memory, size.init ? static_cast<Zel8u*>(init) : nullptr),
                  zelOk);
        int bytes;
        EXPECT_EQ(kind.getBufSize(spec, &bytes), zelOk);
        EXPECT_EQ(bytes, size.work);
    }
    operator S*() const { return spec; }
    // Null if no work buffer is needed; checkCall takes that as the sign that a transform without
    // a buffer must not allocate.
    Zel8u* buffer() const { return size.work ? static_cast<Zel8u*>(work) : nullptr; }

private:
    S* spec = nullptr;
    // Has to stay ahead of memory and work: members are initialised in the order of declaration,
    // and those two take their sizes from it.
    Sizes size;
    Vector<Zel8u> memory, work;
};

// The transforms of data whose real elements are T: forward and inverse, or the formats CCS, Pack and Perm.
template <class T>
struct Fft;
#define FFT(T, C, S, I)                                                                                                \
    template <>                                                                                                        \
    struct Fft<Zel##T> {                                                                                               \
        using Complex = Zel##C;                                                                                        \
        using SpecC = ZelsFFTSpec_C_##C;                                                                               \
        using SpecS = ZelsFFTSpec_C_##T;                                                                               \
        using SpecR = ZelsFFTSpec_R_##T;                                                                               \
        static constexpr std::array complex = {zelsFFTFwd_CToC_##C##S, zelsFFTInv_CToC_##C##S};                        \
        static constexpr std::array complexI = {zelsFFTFwd_CToC_##C##I, zelsFFTInv_CToC_##C##I};                       \
        static constexpr std::array split = {zelsFFTFwd_CToC_##T##S, zelsFFTInv_CToC_##T##S};                          \
        static constexpr std::array splitI = {zelsFFTFwd_CToC_##T##I, zelsFFTInv_CToC_##T##I};                         \
        static constexpr std::array toSpectrum = {zelsFFTFwd_RToCCS_##T##S, zelsFFTFwd_RToPack_##T##S,                 \
                                                  zelsFFTFwd_RToPerm_##T##S};                                          \
        static constexpr std::array toSpectrumI = {zelsFFTFwd_RToCCS_##T##I, zelsFFTFwd_RToPack_##T##I,                \
                                                   zelsFFTFwd_RToPerm_##T##I};                                         \
        static constexpr std::array toSignal = {zelsFFTInv_CCSToR_##T##S, zelsFFTInv_PackToR_##T##S,                   \
                                                zelsFFTInv_PermToR_##T##S};                                            \
        static constexpr std::array toSignalI = {zelsFFTInv_CCSToR_##T##I, zelsFFTInv_PackToR_##T##I,                  \
                                                 zelsFFTInv_PermToR_##T##I};                                           \
    }
FFT(32f, 32fc, , _I);
FFT(64f, 64fc, , _I);
FFT(16s, 16sc, _Sfs, _ISfs);
FFT(32s, 32sc, _Sfs, _ISfs);

// Double precision is enough for the long transforms, and quicker.
using Points = std::vector<std::complex<double>>;

// exp(sign * i * pi * (k + shift)^2 / n) for k = 0 to n - 1: a sweep over all frequencies, whose transform is
// a sweep too. So large transforms have an exact result as well.
Points sweep(size_t n, double size, int sign, size_t shift, double phase = 0)
{
    // The phase repeats when the square grows by 2 n, so the square is reduced in integers first.
    // At n = 2^20 it reaches about 2^40; reduced, it stays below 2^21 and its angle below 2 pi, so
    // that the size of the argument costs no precision.
    Points v(n);
    for (size_t k = 0; k < n; ++k) {
        const uint64_t square = uint64_t(k + shift) * (k + shift) % (2 * n);
        v[k] = std::polar(size, sign * pi * double(square) / double(n) + phase);
    }
    return v;
}

template <class T>
double tolerance(int order)
{
    // Grows with the order, as rounding errors do with the number of stages: 2 epsilon at order 0,
    // 22 at order 20.
    return std::numeric_limits<T>::epsilon() * (order + 2);
}

// The half spectrum of a real signal in each format, from bins 0 to n/2.
template <class T, class C>
std::vector<T> halfSpectrum(int format, const std::vector<C>& bins, size_t n)
{
    std::vector<T> values;
    for (size_t k = 0; k <= n / 2; ++k) {
        const std::complex<T> bin = asComplex<T>(bins[k]);
        // The imaginary parts of bins 0 and n / 2 are put down as exact zeros, since a complex
        // transform of real data may leave rounding errors there. At n = 1 the loop gives bin 0
        // alone.
        values.insert(values.end(), {bin.real(), k == 0 || 2 * k == n ? 0 : bin.imag()});
    }
    return inFormat(format, values, n);
}

} // namespace

template <class T>
class FloatFft : public testing::Test {
};
using Precisions = testing::Types<Zel32f, Zel64f>;
// The empty last argument is the optional name generator; without it some compilers warn about a
// variadic macro that gets no arguments.
TYPED_TEST_SUITE(FloatFft, Precisions, );

// Up to order 10 against the sum itself; split data, in-place forms and a missing work buffer against the
// first result.
TYPED_TEST(FloatFft, ComplexSmallOrders)
{
    using T = TypeParam;
    using F = Fft<T>;
    using C = typename F::Complex;
    for (int order = 0; order <= 10; ++order)
        for (int flag : flags)
            for (int inverse = 0; inverse < 2; ++inverse) {
                SCOPED_TRACE("order " + std::to_string(order) + " flag " + std::to_string(flag));
                // In bytes, from 0 to 50 here, so data and specs also start at addresses that
                // aren't multiples of an element: order 1 gives 5.
                const size_t n = size_t(1) << order, gap = size_t(order * 5 % 64);
                const Spec<typename F::SpecC> spec(order, flag, gap);
                const Spec<typename F::SpecS> splitSpec(order, flag, gap);
                const auto values = random<C>(n);
                const Vector<C> src(values, gap);
                // These two have no gap while src has one, so equal results also show that the
                // alignment of the input doesn't change the bits.
                Vector<C> dst(n), inPlace(values);
                ASSERT_EQ(F::complex[inverse](src, dst, spec, spec.buffer()), zelOk);
                const auto want = exactDft(values, inverse);
                EXPECT_LE(distance(dst.values(), want, scaleOf(flag, inverse, n)), tolerance<T>(order));

                ASSERT_EQ(F::complexI[inverse](inPlace, spec, nullptr), zelOk);
                for (size_t i = 0; i < n; ++i) ASSERT_TRUE(same(inPlace.at(i), dst.at(i)));

                std::vector<T> re, im;
                for (const C& x : values) re.push_back(x.re), im.push_back(x.im);
                const Vector<T> srcRe(re, gap), srcIm(im, gap), inPlaceRe(re), inPlaceIm(im);
                const Vector<T> dstRe(n), dstIm(n);
                ASSERT_EQ(F::split[inverse](srcRe, srcIm, dstRe, dstIm, splitSpec, splitSpec.buffer()), zelOk);
                ASSERT_EQ(F::splitI[inverse](inPlaceRe, inPlaceIm, splitSpec, nullptr), zelOk);
                Points got;
                for (size_t i = 0; i < n; ++i) {
                    got.emplace_back(dstRe.at(i), dstIm.at(i));
                    ASSERT_TRUE(same(inPlaceRe.at(i), dstRe.at(i)) && same(inPlaceIm.at(i), dstIm.at(i)));
                }
                // Split data have to come near the exact sum but needn't match the interleaved
                // result bit for bit. Equality is asked of the two forms of one layout.
                EXPECT_LE(distance(got, want, scaleOf(flag, inverse, n)), tolerance<T>(order));
            }
}

TYPED_TEST(FloatFft, ComplexLargeOrders)
{
    using T = TypeParam;
    using F = Fft<T>;
    using C = typename F::Complex;
    for (int order = 11; order <= 20; ++order) {
        SCOPED_TRACE("order " + std::to_string(order));
        const size_t n = size_t(1) << order;
        const Spec<typename F::SpecC> spec(order, zelFftFlagDivInv, 8);
        const Spec<typename F::SpecS> splitSpec(order, zelFftFlagDivInv, 8);
        // For bin m, (k + 3)^2 + 2 k m is (k + m + 3)^2 - (m + 3)^2 + 9. The first square sums
        // over a whole period to sqrt(n) exp(-i pi / 4), the second is a sweep of the other sign,
        // and the 9 gives the phase -9 pi / n. The period needs an even n.
        const Points signal = sweep(n, 1, -1, 3),
                     want = sweep(n, std::sqrt(double(n)), 1, 3, -pi / 4 - 9 * pi / double(n));
        const Vector<C> src(n), dst(n), back(n);
        const Vector<T> re(n), im(n);
        for (size_t i = 0; i < n; ++i) {
            re[i] = src[i].re = T(signal[i].real());
            im[i] = src[i].im = T(signal[i].imag());
        }
        // Reads re and im afresh at each call, since the split transforms work in place: they hold
        // the spectrum first and the signal again later.
        auto joined = [&] {
            Points v;
            for (size_t i = 0; i < n; ++i) v.emplace_back(re[i], im[i]);
            return v;
        };
        ASSERT_EQ(F::complex[0](src, dst, spec, spec.buffer()), zelOk);
        EXPECT_LE(distance(dst.values(), want), tolerance<T>(order));
        ASSERT_EQ(F::splitI[0](re, im, splitSpec, splitSpec.buffer()), zelOk);
        EXPECT_LE(distance(joined(), want), tolerance<T>(order));

        ASSERT_EQ(F::complex[1](dst, back, spec, spec.buffer()), zelOk);
        EXPECT_LE(distance(back.values(), signal), tolerance<T>(order));
        // This overwrites dst, the input of the call that fills back, so the out-of-place inverse
        // has to come first. memcmp also tells 0 from -0.
        ASSERT_EQ(F::complexI[1](dst, spec, spec.buffer()), zelOk);
        EXPECT_EQ(std::memcmp(dst, back, n * sizeof(C)), 0);
        ASSERT_EQ(F::splitI[1](re, im, splitSpec, splitSpec.buffer()), zelOk);
        EXPECT_LE(distance(joined(), signal), tolerance<T>(order));
    }
}

// A real signal has the spectrum of the same complex one. What stands in place of the zeros of a CCS spectrum
// doesn't count on the way back.
TYPED_TEST(FloatFft, Real)
{
    using T = TypeParam;
    using F = Fft<T>;
    using C = typename F::Complex;
    for (int order = 0; order <= 20; ++order)
        for (int flag : flags) {
            // Past order 9 one flag is left, and past order 10 one format for each order: 11
            // checks Perm, 12 CCS and 13 Pack.
            if (order > 9 && flag != zelFftFlagDivSqrt) continue;
            SCOPED_TRACE("order " + std::to_string(order) + " flag " + std::to_string(flag));
            const size_t n = size_t(1) << order, gap = size_t(order * 5 % 64);
            const Spec<typename F::SpecC> complexSpec(order, flag);
            const Spec<typename F::SpecR> spec(order, flag, gap);
            const auto values = random<T>(n);
            std::vector<C> complexValues;
            for (T x : values) complexValues.push_back({x, 0});
            const Vector<C> bins(complexValues);
            // Runs with the same flag as the real transform, so the bins already carry the factor
            // and the comparison below needs no scale.
            ASSERT_EQ(F::complexI[0](bins, complexSpec, nullptr), zelOk);
            for (int format = 0; format < 3; ++format) {
                if (order > 10 && format != order % 3) continue;
                SCOPED_TRACE("format " + std::to_string(format));
                const auto want = halfSpectrum<T>(format, bins.values(), n);
                const size_t len = want.size();
                // A CCS spectrum holds more values than the signal, so inPlace has room for len
                // values while only the first n are filled.
                const Vector<T> src(values, gap), dst(len), inPlace(len);
                ASSERT_EQ(F::toSpectrum[format](src, dst, spec, spec.buffer()), zelOk);
                EXPECT_LE(distance(dst.values(), asComplex<double>(want)), tolerance<T>(order));
                std::memcpy(inPlace, src, n * sizeof(T));
                ASSERT_EQ(F::toSpectrumI[format](inPlace, spec, nullptr), zelOk);
                EXPECT_EQ(inPlace.values(), dst.values());

                if (format == 0) {
                    EXPECT_EQ(dst.at(1), 0);
                    EXPECT_EQ(dst.at(len - 1), 0);
                    static_cast<T*>(dst)[1] = 7;
                    if (n > 1) static_cast<T*>(dst)[len - 1] = 7;
                }
                const Vector<T> back(n, gap);
                ASSERT_EQ(F::toSignal[format](dst, back, spec, spec.buffer()), zelOk);
                // There and back multiplies by n and by both factors: by n in all for
                // zelFftFlagNoDiv, by 1 for zelFftFlagDivSqrt. Two transforms add their errors,
                // hence twice the tolerance.
                const double scale = scaleOf(flag, false, n) * scaleOf(flag, true, n) * double(n);
                EXPECT_LE(distance(back.values(), asComplex<double>(values), scale), 2 * tolerance<T>(order));
                ASSERT_EQ(F::toSignalI[format](dst, spec, nullptr), zelOk);
                // Compares n values only, because a CCS spectrum in dst is longer than the signal
                // that replaces it.
                EXPECT_EQ(std::memcmp(dst, back, n * sizeof(T)), 0);
            }
        }
}

TEST(FftSpec, Sizes)
{
    // Each triple is the bytes of the spec, the init buffer and the work buffer. A 0 in the last
    // two means that Spec passes null for it.
    const bool v1 = variant();
    EXPECT_EQ(sizes(C_32fc, 0), (Sizes{152, 0, 0}));
    EXPECT_EQ(sizes(C_32f, 5), (Sizes{152, 0, 0}));
    EXPECT_EQ(sizes(C_64fc, 5), (Sizes{160, 0, 0}));
    EXPECT_EQ(sizes(C_32fc, 10), (Sizes{9536, 0, 8256}));
    EXPECT_EQ(sizes(C_32f, 11), (Sizes{18752, 2176, 16448}));
    EXPECT_EQ(sizes(C_64fc, 10), (Sizes{17728, 0, v1 ? 0 : 16448}));
    EXPECT_EQ(sizes(R_32f, 4), (Sizes{152, 0, 0}));
    EXPECT_EQ(sizes(R_32f, 5), (Sizes{128 + 192, 0, 0}));
    EXPECT_EQ(sizes(R_64f, 5), (Sizes{160, 0, 0}));
    EXPECT_EQ(sizes(R_64f, 6), (Sizes{512 + 192, 0, 0}));
    // Long transforms, in each variant.
    const auto both = [=](const auto& kind, int order, Sizes want0, Sizes want1) {
        EXPECT_EQ(sizes(kind, order), v1 ? want1 : want0) << "order " << order;
    };
    both(C_32fc, 16, {590144, 65664, 524352}, {360768, 65664, 32832});
    both(C_32fc, 18, {1442112, 262272, 131136}, {1182016, 262272, 131136});
    both(C_32f, 19, {2364224, 524416, 262208}, {2362688, 524416, 262208});
    both(C_32fc, 21, {8460608, 2097280, 131136}, {8660288, 2097280, 262208});
    both(C_32fc, 28, {1078333760, 268435584, 131136}, {1079117120, 268435584, 131136});
    both(R_32f, 18, {2228544, 262272, 1048640}, {609088, 262272, 65600});
    both(C_64fc, 13, {139584, 16512, 131136}, {106816, 16512, 0});
    both(C_64fc, 14, {278848, 32896, 262208}, {279936, 32896, 32832});
    both(C_64f, 17, {1212736, 262272, 32832}, {2131776, 262272, 32832});
    both(C_64fc, 18, {2165056, 524416, 65600}, {4262208, 524416, 32832});
    both(C_64fc, 19, {4328768, 1048704, 131136}, {8924480, 1048704, 32832});
    both(C_64fc, 26, {539297088, 134217856, 131136}, {1091061056, 134217856, 65600});
    both(R_64f, 18, {1233216, 524416, 32832}, {2152256, 524416, 32832});

    // 16-bit data: order 0, fixed point, and through single precision.
    EXPECT_EQ(sizes(C_16sc, 0), (Sizes{116, 0, 0}));
    EXPECT_EQ(sizes(C_16sc, 3, 1), (Sizes{256, 128, 128}));
    EXPECT_EQ(sizes(C_16s, 1), (Sizes{256, 128, 88}));
    EXPECT_EQ(sizes(R_16s, 2), (Sizes{320, 128, 88}));
    // Same order as two lines above but another hint: hint 1 gives 256, 128 and 128 bytes, hint 2
    // gives 280, 64 and 128.
    EXPECT_EQ(sizes(C_16sc, 3, 2), (Sizes{152 + 128, 64, 128}));
    EXPECT_EQ(sizes(R_16s, 10), (Sizes{sizes(R_32f, 10).spec + 128, 64, sizes(R_32f, 10).work + 4 * 1024 + 8 + 64}));
    EXPECT_EQ(sizes(C_32s, 0), (Sizes{160 + 128, 0, 16 + 64}));
    EXPECT_EQ(sizes(R_32s, 11).init, sizes(R_64f, 11).init + 64);
}

// Beyond these, the work buffer of an integer kind would pass what an int holds.
TEST(FftSpec, LargestOrder)
{
    const int v1 = variant();
    // One limit for each kind, in the order of everyKind. In variant 1 the three double-precision
    // kinds stop one order earlier.
    const int largest[] = {28, 28, 29, 27 - v1, 27 - v1, 28 - v1, 27, 27, 28, 26, 26, 27, 28};
    const int* order = largest;
    forEveryKind([&](const auto& kind) {
        SCOPED_TRACE("kind " + std::to_string(order - largest));
        const Sizes s = sizes(kind, *order);
        EXPECT_GT(s.spec, 0);
        EXPECT_GT(s.init, 0);
        EXPECT_GT(s.work, 0);
        int n;
        alignas(64) Zel8u memory[256];
        typename std::decay_t<decltype(kind)>::Spec* spec;
        // All three ways to a spec have to refuse the next order. memory is far too small for such
        // a spec, so init must refuse before it writes.
        EXPECT_EQ(kind.getSize(*order + 1, zelFftFlagNoDiv, zelHintNone, &n, &n, &n), zelErrFftOrder);
        EXPECT_EQ(kind.init(&spec, *order + 1, zelFftFlagNoDiv, zelHintNone, memory, memory), zelErrFftOrder);
        EXPECT_EQ(kind.initAlloc(&spec, *order + 1, zelFftFlagNoDiv, zelHintNone), zelErrFftOrder);
        ++order;
    });
}

TEST(FftSpec, Errors)
{
    forEveryKind([](const auto& kind) {
        using S = typename std::decay_t<decltype(kind)>::Spec;
        const auto none = zelHintNone;
        const int flag = zelFftFlagDivSqrt;
        int n;
        // Calls with several wrong arguments fix which one is reported first: an order outside 0
        // to 30, then a null pointer, then the flag. Order 30 is above the limit of each kind, yet
        // flag 3 is what comes back, so that limit is checked after the flag.
        EXPECT_EQ(kind.getSize(31, flag, none, nullptr, nullptr, nullptr), zelErrFftOrder);
        EXPECT_EQ(kind.getSize(-1, flag, none, nullptr, nullptr, nullptr), zelErrFftOrder);
        EXPECT_EQ(kind.getSize(30, 3, none, nullptr, &n, &n), zelErrNullPtr);
        EXPECT_EQ(kind.getSize(30, 3, none, &n, nullptr, &n), zelErrNullPtr);
        EXPECT_EQ(kind.getSize(30, 3, none, &n, &n, nullptr), zelErrNullPtr);
        EXPECT_EQ(kind.getSize(30, 3, none, &n, &n, &n), zelErrFftFlag);

        // Memory for order 11 is more than enough for the specs of order 0 that are built over it
        // below.
        Spec<S> built(11, flag, 8);
        S* spec = built;
        Zel8u* memory = reinterpret_cast<Zel8u*>(spec); // which lies at a multiple of 64
        EXPECT_EQ(kind.init(nullptr, 31, flag, none, nullptr, nullptr), zelErrNullPtr);
        EXPECT_EQ(kind.init(&spec, 31, flag, none, nullptr, nullptr), zelErrFftOrder);
        EXPECT_EQ(kind.init(&spec, 11, flag, none, nullptr, nullptr), zelErrNullPtr);
        EXPECT_EQ(kind.initAlloc(nullptr, 31, flag, none), zelErrNullPtr);
        EXPECT_EQ(kind.initAlloc(&spec, 31, flag, none), zelErrFftOrder);
        EXPECT_EQ(kind.initAlloc(&spec, 11, 3, none), zelErrFftFlag);

        // A failed Init leaves nothing behind that a transform would take for a spec.
        EXPECT_EQ(kind.init(&spec, 11, flag, none, memory, nullptr), zelErrNullPtr);
        EXPECT_EQ(kind.getBufSize(spec, &n), zelErrKindMismatch);
        // Order 0 needs no init buffer. The memory is aligned already, so the spec starts right at
        // its beginning.
        EXPECT_EQ(kind.init(&spec, 0, flag, none, memory, nullptr), zelOk);
        EXPECT_EQ(reinterpret_cast<Zel8u*>(spec), memory);
        EXPECT_EQ(kind.init(&spec, 0, 3, none, memory, nullptr), zelErrFftFlag);
        EXPECT_EQ(kind.getBufSize(spec, &n), zelErrKindMismatch);

        EXPECT_EQ(kind.init(&spec, 0, flag, none, memory, nullptr), zelOk);
        EXPECT_EQ(kind.getBufSize(nullptr, &n), zelErrNullPtr);
        EXPECT_EQ(kind.getBufSize(spec, nullptr), zelErrNullPtr);
        EXPECT_EQ(kind.free(nullptr), zelErrNullPtr);
        // The memory belongs to `built`, so it can still be read after free. The first call
        // unmarks the spec, and the second finds none there.
        EXPECT_EQ(kind.free(spec), zelOk);
        EXPECT_EQ(kind.free(spec), zelErrKindMismatch);
    });
}

// Each kind takes its own specs only.
TEST(FftSpec, Kinds)
{
    int i = 0;
    forEveryKind([&](const auto& one) {
        typename std::decay_t<decltype(one)>::Spec* spec;
        ASSERT_EQ(one.initAlloc(&spec, 3, zelFftFlagNoDiv, zelHintNone), zelOk);
        int j = 0;
        forEveryKind([&](const auto& other) {
            auto* as = reinterpret_cast<typename std::decay_t<decltype(other)>::Spec*>(spec);
            int n;
            EXPECT_EQ(other.getBufSize(as, &n), i == j ? zelOk : zelErrKindMismatch) << i << " " << j;
            // The matching kind isn't freed here, since the loop still needs the spec. The refused
            // calls have to leave it intact, or one.free below would not return zelOk.
            if (i != j) {
                EXPECT_EQ(other.free(as), zelErrKindMismatch) << i << " " << j;
            }
            ++j;
        });
        EXPECT_EQ(one.free(spec), zelOk);
        ++i;
    });
}

TEST(FftSpec, AllocationsFail)
{
    const int held = heap::held();
    forEveryKind([&](const auto& kind) {
        for (int order : {2, 12}) {
            typename std::decay_t<decltype(kind)>::Spec* spec = nullptr;
            heap::failEach([&] { return kind.initAlloc(&spec, order, zelFftFlagDivFwd, zelHintNone); },
                           [&] { EXPECT_EQ(spec, nullptr); });
            // The successful call keeps a single block, the spec; whatever else the build
            // allocated has to be released by now.
            EXPECT_EQ(heap::held(), held + 1);
            EXPECT_EQ(kind.free(spec), zelOk);
            EXPECT_EQ(heap::held(), held);
        }
    });
}

// ---- integer data ----

namespace {

// All bins of a real signal from its half spectrum.
template <class S>
Points allBins(int format, const std::vector<S>& half, size_t n)
{
    Points bins(n);
    // For n = 8, bin 4 is half[8] in CCS, half[7] in Pack and half[1] in Perm, and bin 1 starts at
    // half[2], half[1] and half[2]. Places 1 and n + 1 of CCS are skipped, so what stands there
    // doesn't reach the reference.
    bins[0] = half[0];
    if (n > 1) bins[n / 2] = half[format == 0 ? n : format == 1 ? n - 1 : 1];
    for (size_t k = 1; k < n / 2; ++k) {
        const size_t at = format == 1 ? 2 * k - 1 : 2 * k;
        bins[k] = {double(half[at]), double(half[at + 1])};
        bins[n - k] = std::conj(bins[k]);
    }
    return bins;
}

// One call: a spec, data, and how far the result may be from the exact one.
template <class S>
struct IntegerCase {
    int order, flag, hint, scaleFactor, inverse;
    size_t n, gap;
    std::vector<S> values; // 2 n + 2 of them: random, or extreme ones, whose sums need the most room
    // scale takes the exact sum to the result, and error is what check allows beyond the 0.5 for
    // rounding.
    double scale, error;

    // Rounds 0 to 3 have scale factors -1, 0, 1 and 2; the first two are forward, the last two
    // inverse, and the odd ones hold extreme values. So four rounds cover both sorts of data in
    // both directions. scale needs scaleFactor, inverse and n, which are declared, and therefore
    // initialised, before it.
    IntegerCase(int order, int flag, int hint, unsigned round)
        : order(order), flag(flag), hint(hint), scaleFactor(int(round % 4) - 1), inverse(round / 2 % 2),
          n(size_t(1) << order), gap(round % 3), values(random<S>(2 * n + 2, round + 1)),
          scale(std::ldexp(scaleOf(flag, inverse, n), -scaleFactor))
    {
        const double low = std::numeric_limits<S>::min(), high = std::numeric_limits<S>::max();
        if (round % 2)
            for (S& x : values) x = S(x < 0 ? low : high);
        // In fixed point at order 3 and scale 1 the allowance is 8.7. Elsewhere the largest sum,
        // high * n, sets it: 16 values of 16 bits at scale 1 give 32767 * 16 * FLT_EPSILON, about
        // 0.06, so almost nothing but the rounding itself is forgiven.
        if (sizeof(S) == 2 && order <= 3 && hint != zelHintAccurate)
            error = 0.7 + (order == 3 ? 8 * scale : 0); // fixed point, with 1/sqrt(2) to 15 bits
        else
            error = high * double(n) * scale * (sizeof(S) == 2 ? FLT_EPSILON : DBL_EPSILON);
    }

    // Each value is the exact one, scaled, rounded and saturated.
    void check(const std::vector<S>& got, const std::vector<double>& want) const
    {
        ASSERT_EQ(got.size(), want.size());
        const double low = std::numeric_limits<S>::min(), high = std::numeric_limits<S>::max();
        // The exact value is scaled first and clamped after: with 16 bits, 40000 becomes 32767, so
        // a result that wrapped around to a negative number is far off.
        for (size_t i = 0; i < got.size(); ++i)
            ASSERT_NEAR(got[i], std::min(std::max(want[i] * scale, low), high), 0.5 + error) << "element " << i;
    }
};

template <class S, class F>
void forIntegerCases(F f)
{
    // Orders 0 to 3, where 16-bit data may use fixed point, get 40 rounds. Each has its own seed,
    // while direction and scale factor repeat every 4 rounds.
    for (int order = 0; order <= 8; ++order)
        for (int flag : flags)
            for (int hint : {zelHintNone, zelHintAccurate})
                for (unsigned round = 0; round < (order <= 3 ? 40 : 4); ++round) {
                    SCOPED_TRACE("order " + std::to_string(order) + " flag " + std::to_string(flag) + " hint " +
                                 std::to_string(hint) + " round " + std::to_string(round));
                    f(IntegerCase<S>(order, flag, hint, round));
                }
}

} // namespace

template <class S>
class IntegerFft : public testing::Test {
};
using Integers = testing::Types<Zel16s, Zel32s>;
TYPED_TEST_SUITE(IntegerFft, Integers, );

TYPED_TEST(IntegerFft, Complex)
{
    using S = TypeParam;
    using F = Fft<S>;
    using C = typename F::Complex;
    forIntegerCases<S>([](const IntegerCase<S>& c) {
        std::vector<C> values;
        std::vector<S> re, im;
        // re and im hold the same points as values, so one exact result serves both layouts.
        for (size_t i = 0; i < c.n; ++i) {
            re.push_back(c.values[2 * i]);
            im.push_back(c.values[2 * i + 1]);
            values.push_back({re[i], im[i]});
        }
        const Spec<typename F::SpecC> spec(c.order, c.flag, c.gap, c.hint);
        const Vector<C> data(values, c.gap), dst(c.n, c.gap);
        ASSERT_EQ(F::complex[c.inverse](data, dst, spec, c.scaleFactor, spec.buffer()), zelOk);
        std::vector<S> got;
        for (C x : dst.values()) got.push_back(x.re), got.push_back(x.im);
        std::vector<double> want;
        for (auto x : exactDft(values, c.inverse)) want.push_back(x.real()), want.push_back(x.imag());
        c.check(got, want);
        ASSERT_EQ(F::complexI[c.inverse](data, spec, c.scaleFactor, nullptr), zelOk);
        EXPECT_EQ(std::memcmp(data, dst, c.n * sizeof(C)), 0);

        const Spec<typename F::SpecS> splitSpec(c.order, c.flag, c.gap, c.hint);
        const Vector<S> dataRe(re), dataIm(im), dstRe(c.n), dstIm(c.n);
        ASSERT_EQ(F::split[c.inverse](dataRe, dataIm, dstRe, dstIm, splitSpec, c.scaleFactor, splitSpec.buffer()),
                  zelOk);
        got.clear();
        for (size_t i = 0; i < c.n; ++i) got.push_back(dstRe.at(i)), got.push_back(dstIm.at(i));
        c.check(got, want);
        ASSERT_EQ(F::splitI[c.inverse](dataRe, dataIm, splitSpec, c.scaleFactor, nullptr), zelOk);
        EXPECT_EQ(dataRe.values(), dstRe.values());
        EXPECT_EQ(dataIm.values(), dstIm.values());
    });
}

TYPED_TEST(IntegerFft, Real)
{
    using S = TypeParam;
    using F = Fft<S>;
    forIntegerCases<S>([](const IntegerCase<S>& c) {
        const Spec<typename F::SpecR> spec(c.order, c.flag, c.gap, c.hint);
        for (int format = 0; format < 3; ++format) {
            SCOPED_TRACE("format " + std::to_string(format));
            // CCS takes two values more than the signal, but just 2 at n = 1, where bins 0 and n /
            // 2 are the same.
            Vector<S> signal(c.n, c.gap), half(format ? c.n : c.n == 1 ? 2 : c.n + 2, c.gap), inPlace(half.size());
            if (!c.inverse) {
                signal = c.values;
                inPlace = c.values;
                const Exact bins = exactDft(signal.values());
                ASSERT_EQ(F::toSpectrum[format](signal, half, spec, c.scaleFactor, spec.buffer()), zelOk);
                c.check(half.values(), halfSpectrum<double>(format, bins, c.n));
                ASSERT_EQ(F::toSpectrumI[format](inPlace, spec, c.scaleFactor, nullptr), zelOk);
                EXPECT_EQ(inPlace.values(), half.values());
            } else {
                // In CCS the places of the two zero imaginary parts get random or extreme values
                // too, and the signal must not show them.
                half = c.values;
                std::vector<double> want;
                for (auto x : exactDft(allBins(format, half.values(), c.n), true)) want.push_back(x.real());
                ASSERT_EQ(F::toSignal[format](half, signal, spec, c.scaleFactor, spec.buffer()), zelOk);
                c.check(signal.values(), want);
                ASSERT_EQ(F::toSignalI[format](half, spec, c.scaleFactor, nullptr), zelOk);
                EXPECT_EQ(std::memcmp(half, signal, c.n * sizeof(S)), 0);
            }
        }
    });
}

// Halves go up in fixed point and to the even neighbour elsewhere; every scale factor is legal. 8 points in fixed point
// show the precision of 1/sqrt(2) there.
TEST(IntegerFftCases, ScaleAndRounding)
{
    // As eight complex points, the real parts add up to 6227, the first result without a factor.
    // Divided by sqrt(8) that is 2201.6, which gives the 2202 of the last case.
    const std::vector<Zel16s> eight = {9000,  -7345, 7,  -6768, 8767, -1,    -9999, 2718,
                                       -5000, 3415,  -5, 6384,  1,    -9001, 3456,  -777};
    // At order 0, 3 and -5 halved are 1.5 and -2.5 and go up to 2 and -2. At order 1, 1 and 4 give
    // 5 and -3, halved 2.5 and -1.5: hint 0 makes 3 and -1 of them, hint 2 the even 2 and -2. With
    // factor -20, 2 * 2^20 saturates while the difference stays 0. INT_MAX has to bring everything
    // to 0, and INT_MIN has to saturate whatever isn't 0.
    const struct {
        int order, flag, hint, scaleFactor;
        std::vector<Zel16s> src, want;
    } cases[] = {
        {0, zelFftFlagNoDiv, 0, 1, {3, -5}, {2, -2}},
        {1, zelFftFlagNoDiv, 0, 0, {1, 0, 1, 0}, {2, 0, 0, 0}},
        {1, zelFftFlagNoDiv, 0, 1, {1, 0, 4, 0}, {3, 0, -1, 0}},
        {1, zelFftFlagNoDiv, 2, 1, {1, 0, 4, 0}, {2, 0, -2, 0}},
        {1, zelFftFlagNoDiv, 0, -20, {1, 0, 1, 0}, {32767, 0, 0, 0}},
        {2, zelFftFlagDivFwd, 0, 0, {1, 0, 1, 0, 1, 0, 1, 0}, {1, 0, 0, 0, 0, 0, 0, 0}},
        {1, zelFftFlagDivFwd, 0, INT_MAX, {32767, -32768, 32767, -32768}, {0, 0, 0, 0}},
        {1, zelFftFlagDivFwd, 0, INT_MIN, {1, -1, 1, -1}, {32767, -32768, 0, 0}},
        {4, zelFftFlagDivFwd, 0, 40, std::vector<Zel16s>(32, 32767), std::vector<Zel16s>(32)},
        {3,
         zelFftFlagNoDiv,
         0,
         0,
         eight,
         {6227, -11375, 25694, -21792, -7093, -1473, -11351, 19282, 19309, -14489, 20306, -17260, -2443, 11617, 21351,
          -23270}},
        {3,
         zelFftFlagDivSqrt,
         0,
         0,
         eight,
         {2202, -4022, 9084, -7704, -2508, -521, -4013, 6817, 6827, -5123, 7179, -6102, -864, 4107, 7548, -8227}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        const Spec<ZelsFFTSpec_C_16sc> spec(c.order, c.flag, 0, c.hint);
        const Vector<Zel16s> data(c.src);
        auto* points = reinterpret_cast<Zel16sc*>(static_cast<Zel16s*>(data));
        ASSERT_EQ(zelsFFTFwd_CToC_16sc_ISfs(points, spec, c.scaleFactor, spec.buffer()), zelOk);
        EXPECT_EQ(data.values(), c.want);
    }

    // Perm starts with bins 0 and n / 2. The first 8 values add up to -3621, and with alternating
    // signs to 19171; over sqrt(8) these are -1280 and 6778. The inverse then reads the same 8
    // values as a spectrum.
    const Spec<ZelsFFTSpec_R_16s> spec(3, zelFftFlagDivSqrt);
    const Vector<Zel16s> src(eight), dst(8);
    ASSERT_EQ(zelsFFTFwd_RToPerm_16s_Sfs(src, dst, spec, 0, spec.buffer()), zelOk);
    EXPECT_EQ(dst.values(), (std::vector<Zel16s>{-1280, 6778, 618, 670, 9814, 1165, -453, 7745}));
    ASSERT_EQ(zelsFFTInv_PermToR_16s_Sfs(src, dst, spec, 0, spec.buffer()), zelOk);
    EXPECT_EQ(dst.values(), (std::vector<Zel16s>{-281, 12807, 1094, 2800, 13849, -1248, -12321, 8756}));
}

// Full-scale spectra whose signal passes 32 bits on the way.
TEST(IntegerFftCases, SaturatesBySign)
{
    // Before scaling, value 1 of the signal is about 316433: bins 0 and 4 give 65535, and bins 1
    // to 3 twice 125449. Divided by 16 that is 19777; divided by 8 it is 39554, which has to
    // saturate upwards.
    const Vector<Zel16s> perm({32767, -32768, 32767, -32768, 0, -32768, -32768, -32768}), signal(8);
    const Spec<ZelsFFTSpec_R_16s> spec(3, zelFftFlagNoDiv);
    ASSERT_EQ(zelsFFTInv_PermToR_16s_Sfs(perm, signal, spec, 4, spec.buffer()), zelOk);
    EXPECT_EQ(signal.at(1), 19777);
    ASSERT_EQ(zelsFFTInv_PermToR_16s_Sfs(perm, signal, spec, 3, spec.buffer()), zelOk);
    EXPECT_EQ(signal.at(1), 32767);
}

TEST(IntegerFftCases, SpectrumOf32Bits)
{
    for (int order = 0; order <= 12; ++order) {
        SCOPED_TRACE(order);
        const size_t n = size_t(1) << order;
        const auto values = random<Zel16s>(n);
        const Spec<ZelsFFTSpec_R_16s32s> spec(order, zelFftFlagDivInv);
        const Vector<Zel16s> signal(values), back(n);
        const Vector<Zel32s> bins(n == 1 ? 2 : n + 2);
        ASSERT_EQ(zelsFFTFwd_RToCCS_16s32s_Sfs(signal, bins, spec, 0, spec.buffer()), zelOk);
        double sum = 0;
        for (Zel16s x : values) sum += x;
        // Bin 0 is the plain sum, which can reach 2^27 at order 12. There it may be off by 16,
        // which is FLT_EPSILON * 32768 * 4096, and by 0.5 for rounding.
        EXPECT_NEAR(bins.at(0), sum, 0.5 + FLT_EPSILON * 32768 * double(n));
        EXPECT_EQ(bins.at(1), 0);
        EXPECT_EQ(bins.at(bins.size() - 1), 0);
        ASSERT_EQ(zelsFFTInv_CCSToR_32s16s_Sfs(bins, back, spec, 0, nullptr), zelOk);
        for (size_t i = 0; i < n; ++i) ASSERT_NEAR(back.at(i), values[i], 1);
    }
}

// What a transform answers to wrong arguments, and when it allocates.
template <class S, class Call>
static void checkCall(int pointers, Call call)
{
    for (int order : {2, 8}) {
        SCOPED_TRACE("order " + std::to_string(order));
        const int held = heap::held();
        const Spec<S> spec(order, zelFftFlagDivFwd);
        // 32 bytes a point are twice what a complex double takes, so each of the four places below
        // has room for any kind, the extra values of CCS included, and none overlap.
        const size_t bytes = size_t(32) << order;
        const Vector<Zel8u> data(4 * bytes);
        const auto before = data.values();
        // `missing` is the pointer to leave out, or -1 for none. Calls that take two pointers
        // ignore the last two places.
        auto with = [&](int missing, const S* s, Zel8u* buffer) {
            Any p[4];
            for (int i = 0; i < 4; ++i) p[i].p = i == missing ? nullptr : data + size_t(i) * bytes;
            return call(p, s, buffer);
        };
        EXPECT_EQ(with(-1, nullptr, spec.buffer()), zelErrNullPtr);
        for (int i = 0; i < pointers; ++i) EXPECT_EQ(with(i, spec, spec.buffer()), zelErrNullPtr);
        if (spec.buffer()) {
            // Makes the next allocation fail. Where a work buffer is needed, that has to come back
            // as an error before the data change.
            heap::failAt(1);
            EXPECT_EQ(with(-1, spec, nullptr), zelErrMemAlloc);
        }
        EXPECT_EQ(data.values(), before);

        // With a buffer from the caller nothing may be allocated. Without one, a spec that needs
        // work memory costs a single block, which is released before the call returns.
        const int calls = heap::calls();
        EXPECT_EQ(with(-1, spec, spec.buffer()), zelOk);
        EXPECT_EQ(heap::calls(), calls);
        EXPECT_EQ(with(-1, spec, nullptr), zelOk);
        EXPECT_EQ(heap::calls(), calls + (spec.buffer() ? 1 : 0));
        EXPECT_EQ(heap::held(), held);

        EXPECT_EQ(kindOf(static_cast<S*>(spec)).free(spec), zelOk);
        // The test owns the memory of the spec, so it can be read after free. Pointer 0 is missing
        // too, which shows that the spec is checked before the data pointers.
        EXPECT_EQ(with(0, spec, nullptr), zelErrKindMismatch);
    }
}

TEST(FftTransform, ArgumentsAndAllocation)
{
    using B = Zel8u*;
    // Any turns into the pointer type that each function takes, so one checkCall fits all layouts.
    // The integer functions get scale factor 0.
    checkCall<ZelsFFTSpec_C_32fc>(2, [](Any* p, auto* s, B b) { return zelsFFTFwd_CToC_32fc(p[0], p[1], s, b); });
    checkCall<ZelsFFTSpec_C_64f>(
        4, [](Any* p, auto* s, B b) { return zelsFFTInv_CToC_64f(p[0], p[1], p[2], p[3], s, b); });
    checkCall<ZelsFFTSpec_R_32f>(2, [](Any* p, auto* s, B b) { return zelsFFTFwd_RToCCS_32f(p[0], p[1], s, b); });
    checkCall<ZelsFFTSpec_R_64f>(2, [](Any* p, auto* s, B b) { return zelsFFTInv_PackToR_64f(p[0], p[1], s, b); });
    checkCall<ZelsFFTSpec_C_16sc>(2,
                                  [](Any* p, auto* s, B b) { return zelsFFTFwd_CToC_16sc_Sfs(p[0], p[1], s, 0, b); });
    checkCall<ZelsFFTSpec_C_32s>(
        4, [](Any* p, auto* s, B b) { return zelsFFTFwd_CToC_32s_Sfs(p[0], p[1], p[2], p[3], s, 0, b); });
    checkCall<ZelsFFTSpec_R_16s>(2,
                                 [](Any* p, auto* s, B b) { return zelsFFTInv_CCSToR_16s_Sfs(p[0], p[1], s, 0, b); });
    checkCall<ZelsFFTSpec_R_16s32s>(
        2, [](Any* p, auto* s, B b) { return zelsFFTFwd_RToCCS_16s32s_Sfs(p[0], p[1], s, 0, b); });
}
