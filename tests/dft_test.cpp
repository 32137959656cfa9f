// Transforms of any length: accuracy, the agreement of their forms, sizes and statuses. dftbits_test.cpp has the last
// bits.
#include "tests/support/dft.h"

#include <algorithm>
#include <climits>
#include <numeric>

using namespace zt;
using namespace zt::dft;

namespace {

// Every short length, then each radix in each place, primes as radices, and convolutions of both kinds.
std::vector<size_t> lengths()
{
    std::vector<size_t> all(200);
    std::iota(all.begin(), all.end(), 1);
    // Examples of what the longer ones are made of: 343 is 7 * 7 * 7, 2809 is 53 * 53, 4097 is 17
    // * 241 and 6137 is 17 * 19 * 19.
    all.insert(all.end(), {202, 256,  257,  272,  289,  292,  298,  343,  384,  514,  578,  596,  604,  686,
                           867, 1001, 1155, 1156, 1331, 1536, 2048, 2197, 2310, 2809, 2890, 4097, 4800, 6137});
    return all;
}

// The distance in units of the roundoff of T.
template <class T, class E>
double error(const std::vector<E>& got, const Exact& want, long double scale = 1)
{
    // Half of epsilon is the largest relative error of a single rounding to nearest, 2^-24 for
    // floats and 2^-53 for doubles, so one limit serves both precisions.
    return distance(got, want, scale) / (std::numeric_limits<T>::epsilon() / 2);
}
// In the units of error(). Checks that go through two transforms allow 1.5 times as much.
constexpr double maxError = 8;

template <class T>
class FloatDft : public testing::Test {
};
using Precisions = testing::Types<Zel32f, Zel64f>;
// The empty last argument avoids warnings about a variadic macro that is called without one.
TYPED_TEST_SUITE(FloatDft, Precisions, );

TYPED_TEST(FloatDft, Complex)
{
    using T = TypeParam;
    using F = Dft<T>;
    using C = typename F::Complex;
    for (const size_t n : lengths()) {
        SCOPED_TRACE(n);
        // Adding n / 4 keeps the flag from being tied to n % 4. Lengths 4, 8, 12 and 16 take
        // entries 1, 2, 3 and 0, so powers of two and other multiples of four see different flags.
        const int flag = flags[(n + n / 4) % 4];
        const Spec<typename F::SpecC> spec(n, flag, n % 64);
        const Spec<typename F::SpecS> splitSpec(n, flag, 63);
        const auto values = random<C>(n);
        Exact want = exactDft(values);
        for (const bool inverse : {false, true}) {
            // The inverse transform of the same values has the forward bins in mirrored order,
            // with bin 0 in place: 0, 1, 2, 3 becomes 0, 3, 2, 1. This changes want itself, so the
            // forward pass of the loop has to come first. The scale isn't in want but is passed by
            // scaleOf.
            if (inverse) std::reverse(want.begin() + 1, want.end());
            const auto got = resultOf(F::complex[inverse], spec, values, n);
            EXPECT_LE(error<T>(got, want, scaleOf(flag, inverse, n)), maxError);

            const Vector<C> inPlace(values);
            // Without a work buffer and with source and destination the same, the bits must still
            // be those of the plain call.
            ASSERT_EQ(F::complex[inverse](inPlace, inPlace, spec, nullptr), zelOk);
            EXPECT_TRUE(sameBits(inPlace.values(), got));

            std::vector<T> re, im;
            for (const C& x : values) re.push_back(x.re), im.push_back(x.im);
            const Vector<T> srcRe(re), srcIm(im, 1), dstRe(n, 2), dstIm(n);
            // The call with separate arrays must come first, as the next one overwrites its
            // sources. Afterwards the source vectors hold results and are compared with the
            // destinations.
            ASSERT_EQ(F::split[inverse](srcRe, srcIm, dstRe, dstIm, splitSpec, splitSpec.buffer()), zelOk);
            ASSERT_EQ(F::split[inverse](srcRe, srcIm, srcRe, srcIm, splitSpec, nullptr), zelOk);
            EXPECT_TRUE(sameBits(srcRe.values(), dstRe.values()) && sameBits(srcIm.values(), dstIm.values()));
            std::vector<C> joined;
            for (size_t i = 0; i < n; ++i) joined.push_back({dstRe.at(i), dstIm.at(i)});
            // The split form is held to the exact values only. Its bits aren't compared with those
            // of the interleaved form.
            EXPECT_LE(error<T>(joined, want, scaleOf(flag, inverse, n)), maxError);
        }
    }
    // The specs and vectors of the loop are gone by now, so whatever is still held was leaked.
    EXPECT_EQ(heap::held(), 0);
}

// The three formats hold the same numbers. What stands in place of the zeros of a CCS spectrum doesn't count.
TYPED_TEST(FloatDft, Real)
{
    using T = TypeParam;
    using F = Dft<T>;
    for (const size_t n : lengths()) {
        SCOPED_TRACE(n);
        const int flag = flags[(n + n / 4) % 4];
        const Spec<typename F::SpecR> spec(n, flag, n % 2 ? 63 : n % 64);
        const auto values = random<T>(n);
        const Exact bins = exactDft(values);
        Exact want;
        // A real signal is described by bins 0 to n / 2, stored as pairs. That makes 6 numbers for
        // n = 4 and also for n = 5.
        for (size_t k = 0; k <= n / 2; ++k) want.insert(want.end(), {bins[k].real(), bins[k].imag()});

        const auto spectrum = resultOf(F::toSpectrum[ccs], spec, values, want.size());
        EXPECT_LE(error<T>(spectrum, want, scaleOf(flag, false, n)), maxError);
        auto spoiled = spectrum;
        // The imaginary part of bin 0 is zero and, for an even length, that of bin n / 2 too. An
        // odd length has only the first, so the list then names index 1 twice.
        for (const size_t zero : {size_t(1), n % 2 == 0 ? n + 1 : 1}) {
            EXPECT_TRUE(same(spectrum[zero], T(0)));
            // If the way back read one of these places, the NAN would spread into the signal and
            // fail the comparison below.
            spoiled[zero] = NAN;
        }
        const auto signal = resultOf(F::toSignal[ccs], spec, spoiled, n);
        // Without any division the round trip multiplies the signal by n. With the other flags the
        // factors of both directions cancel to 1.
        EXPECT_LE(error<T>(signal, asComplex<long double>(values), flag == zelFftFlagNoDiv ? n : 1), 1.5 * maxError);

        for (const int format : {ccs, pack, perm}) {
            // The other formats are made from the CCS result by moving numbers about, so even the
            // last bits must agree. The way back is compared with the signal from the spoiled
            // spectrum, which shows that the replaced zeros had no influence.
            const auto formatted = inFormat(format, spectrum, n);
            EXPECT_TRUE(sameBits(resultOf(F::toSpectrum[format], spec, values, formatted.size()), formatted));
            EXPECT_TRUE(sameBits(resultOf(F::toSignal[format], spec, formatted, n), signal));

            // The array has the size of the spectrum, which in CCS is longer than the signal. Only
            // the first n values are filled and, after the way back, compared.
            const Vector<T> inPlace(formatted.size());
            std::memcpy(inPlace, values.data(), n * sizeof(T));
            ASSERT_EQ(F::toSpectrum[format](inPlace, inPlace, spec, nullptr), zelOk);
            EXPECT_TRUE(sameBits(inPlace.values(), formatted));
            ASSERT_EQ(F::toSignal[format](inPlace, inPlace, spec, nullptr), zelOk);
            EXPECT_EQ(std::memcmp(inPlace, signal.data(), n * sizeof(T)), 0);
        }
    }
}

// Too long for the sums: a few impulses, whose spectrum is known, and the way back from that of a random signal.
TYPED_TEST(FloatDft, LongSignals)
{
    using T = TypeParam;
    using F = Dft<T>;
    // 59049 is 3^10, and 2 * 16411 has a large prime factor.
    for (const size_t n : {48000, 59049, 2 * 16411}) {
        SCOPED_TRACE(n);
        const Spec<typename F::SpecC> spec(n, zelFftFlagDivInv);
        const Spec<typename F::SpecR> realSpec(n, zelFftFlagDivInv);
        std::vector<typename F::Complex> impulses(n);
        impulses.at(1).re = impulses.at(n - 7).re = 1;
        Exact want(n);
        // An impulse at position p gives the root with index p * k in bin k. Position n - 7 is the
        // same as -7, so its index is n - 7 * k % n, which stays between 1 and n. The flag divides
        // only on the way back, so want needs no scale.
        for (size_t k = 0; k < n; ++k) want[k] = exactRoot(k, n) + exactRoot(n - 7 * k % n, n);
        EXPECT_LE(error<T>(resultOf(F::complex[0], spec, impulses, n), want), maxError);

        const auto values = random<T>(n), spectrum = resultOf(F::toSpectrum[pack], realSpec, values, n);
        EXPECT_LE(error<T>(resultOf(F::toSignal[pack], realSpec, spectrum, n), asComplex<long double>(values)),
                  1.5 * maxError);
    }
}

// The radices have read all of their source before they write.
TYPED_TEST(FloatDft, SplitArraysMayChangePlaces)
{
    using T = TypeParam;
    const size_t n = 60;
    const Spec<typename Dft<T>::SpecS> spec(n);
    const Vector<T> re(random<T>(n, 1)), im(random<T>(n, 2)), dstRe(n), dstIm(n);
    // This reference result must be made before the next call, which overwrites re and im with
    // each other's output.
    ASSERT_EQ(Dft<T>::split[0](re, im, dstRe, dstIm, spec, nullptr), zelOk);
    ASSERT_EQ(Dft<T>::split[0](re, im, im, re, spec, nullptr), zelOk);
    EXPECT_EQ(im.values(), dstRe.values());
    EXPECT_EQ(re.values(), dstIm.values());
}

// The spectrum of an impulse at 1 is the roots of unity, which tell where each frequency stands.
TYPED_TEST(FloatDft, OutOfOrderPositions)
{
    using T = TypeParam;
    using F = Dft<T>;
    using C = typename F::Complex;
    struct Case {
        size_t n;
        std::vector<size_t> radices; // none: natural order
        int bufSize;                 // -1: that of the ordered transform
    };
    // Both alternatives are built and the variant picks one. Only the last of the doubles needs
    // this: 5340 is split into radices in one variant and keeps its natural order in the other.
    const auto either = [](Case v0, Case v1) { return variant() == 0 ? v0 : v1; };
    const std::vector<Case> singles = {{12, {}, 0},
                                       {17, {}, 200},
                                       {1998, {}, -1},
                                       {1999, {}, -1},
                                       {2048, {}, -1},
                                       {2000, {5, 5, 5, 4, 4}, 0},
                                       {2002, {13, 11, 7, 2}, 0},
                                       {2187, {3, 3, 3, 3, 3, 3, 3}, 0},
                                       {2197, {13, 13, 13}, 0},
                                       {2431, {17, 13, 11}, 264},
                                       {2312, {17, 17, 4, 2}, 264},
                                       {4042, {47, 43, 2}, 504},
                                       {2209, {47, 47}, 504}};
    const std::vector<Case> doubles = {{32, {}, -1},
                                       {4998, {}, -1},
                                       {8192, {}, -1},
                                       {5000, {5, 5, 5, 5, 4, 2}, 0},
                                       {5005, {13, 11, 7, 5}, 0},
                                       {5239, {31, 13, 13}, 624},
                                       {6721, {47, 13, 11}, 880},
                                       {5256, {73, 3, 3, 4, 2}, 1296},
                                       either({5340, {89, 5, 3, 4}, 1552}, {5340, {}, -1})};
    for (const Case& c : sizeof(T) == 4 ? singles : doubles) {
        SCOPED_TRACE(c.n);
        const Spec<typename F::SpecO> spec(c.n, zelFftFlagDivInv, 63);
        // A case with -1 is tied to the ordered transform of the same length, so its number
        // follows that one without being written down twice.
        EXPECT_EQ(spec.bufSize(), c.bufSize >= 0 ? c.bufSize : Spec<typename F::SpecC>(c.n).bufSize());
        std::vector<C> impulse(c.n);
        impulse[1].re = 1;
        Exact want(c.n);
        for (size_t k = 0; k < c.n; ++k) {
            size_t place = c.radices.empty() ? k : 0, digits = k, weight = c.n;
            // Reverses the digits of k in the mixed base of the radices: the lowest digit gets the
            // largest weight. For 2000 with 5, 5, 5, 4, 4 the weights start with 400 and 80, so k
            // = 7, whose digits are 2 and 1, stands at 2 * 400 + 80 = 880. The weight must be
            // divided before it is used.
            for (const size_t radix : c.radices) place += digits % radix * (weight /= radix), digits /= radix;
            want[place] = exactRoot(k, c.n);
        }
        EXPECT_LE(error<T>(resultOf(F::outOfOrder[0], spec, impulse, c.n), want), maxError);

        const auto values = random<C>(c.n), spectrum = resultOf(F::outOfOrder[0], spec, values, c.n);
        // The way back takes the spectrum in the order in which the forward call left it, so no
        // reordering is needed here.
        const auto back = resultOf(F::outOfOrder[1], spec, spectrum, c.n);
        EXPECT_LE(error<T>(back, asComplex<long double>(values)), 1.5 * maxError);
        const Vector<C> inPlace(values);
        ASSERT_EQ(F::outOfOrder[0](inPlace, inPlace, spec, nullptr), zelOk);
        EXPECT_TRUE(sameBits(inPlace.values(), spectrum));
        ASSERT_EQ(F::outOfOrder[1](inPlace, inPlace, spec, nullptr), zelOk);
        EXPECT_TRUE(sameBits(inPlace.values(), back));
    }
}

// The ordered transform has radices for 64 * 53 and 64 * 97; this one takes a convolution, as for the prime beside
// them.
TYPED_TEST(FloatDft, OutOfOrderIsNaturalWithALargerPrime)
{
    using T = TypeParam;
    using F = Dft<T>;
    const size_t n = sizeof(T) == 4 ? 3392 : 6208, prime = sizeof(T) == 4 ? 3391 : 6211;
    const Spec<typename F::SpecO> spec(n);
    // A work buffer as large as that of the neighbouring prime is the sign that a convolution was
    // chosen. The result is then compared with exactDft directly, with no change of order.
    EXPECT_EQ(spec.bufSize(), Spec<typename F::SpecC>(prime).bufSize());
    const auto values = random<typename F::Complex>(n);
    EXPECT_LE(error<T>(resultOf(F::outOfOrder[0], spec, values, n), exactDft(values)), maxError);
}

// ---- 16 bits ----

template <class E>
auto asFloats(const std::vector<E>& values)
{
    // A float holds each 16-bit integer exactly, so the conversion itself adds no error.
    return std::vector<Zel32f>(values.begin(), values.end());
}

TEST(IntDft, IsTheRoundedTransformInSinglePrecision)
{
    using F = Dft<Zel32f>;
    using I = Dft<Zel16s>;
    for (const size_t n : {2, 9, 16, 17, 20, 45, 53, 60, 64, 106, 1024}) {
        SCOPED_TRACE(n);
        // The scale factor runs from -1 to 3 over these lengths: 20 gives -1, 16 gives 0, 2 gives
        // 1, 53 gives 2 and 9 gives 3.
        const int flag = flags[n % 4], scaleFactor = int(n % 5) - 1;
        const Spec<I::SpecC> spec(n, flag, 63);
        const Spec<I::SpecS> splitSpec(n, flag, 63);
        const Spec<I::SpecR> realSpec(n, flag, 63);
        const Spec<F::SpecC> floatSpec(n, flag);
        const Spec<F::SpecS> floatSplitSpec(n, flag);
        const Spec<F::SpecR> floatRealSpec(n, flag);
        // Beyond the buffer of the float transform there must be room for n complex floats and 64
        // bytes. The real form below asks for n + 2 floats and 64 bytes, n + 2 being the CCS
        // length of an even n.
        EXPECT_EQ(spec.bufSize(), floatSpec.bufSize() + int(8 * n + 64));
        EXPECT_EQ(splitSpec.bufSize(), spec.bufSize());
        EXPECT_EQ(realSpec.bufSize(), floatRealSpec.bufSize() + int(4 * n + 72));

        // The same 2 * n numbers are read as n pairs by the interleaved form and as two halves by
        // the split form.
        const auto values = random<Zel16s>(2 * n);
        for (const bool inverse : {false, true}) {
            const Vector<Zel16s> src(values, 1), dst(2 * n);
            const auto pairs = [](Zel16s* p) { return reinterpret_cast<Zel16sc*>(p); };
            auto want = asFloats(values);
            auto* wantPairs = reinterpret_cast<Zel32fc*>(want.data());
            ASSERT_EQ(F::complex[inverse](wantPairs, wantPairs, floatSpec, nullptr), zelOk);
            ASSERT_EQ(I::complex[inverse](pairs(src), pairs(dst), spec, scaleFactor, spec.buffer()), zelOk);
            EXPECT_EQ(dst.values(), scaledTo<Zel16s>(want, scaleFactor));

            // The float transform ran in place, so want holds its results and has to be filled
            // again.
            want = asFloats(values);
            Zel16s *from = src, *to = dst;
            ASSERT_EQ(F::split[inverse](&want[0], &want[n], &want[0], &want[n], floatSplitSpec, nullptr), zelOk);
            ASSERT_EQ(I::split[inverse](from, from + n, to, to + n, splitSpec, scaleFactor, splitSpec.buffer()), zelOk);
            EXPECT_EQ(dst.values(), scaledTo<Zel16s>(want, scaleFactor));

            for (const int format : {ccs, pack, perm}) {
                const size_t spectrumLen = format == ccs ? n / 2 * 2 + 2 : n;
                // Random numbers serve as the spectrum as well. It needn't belong to a 16-bit
                // signal, since both sides get the same input and only their agreement counts.
                const auto in = random<Zel16s>(inverse ? spectrumLen : n);
                const Vector<Zel16s> realSrc(in), realDst(inverse ? n : spectrumLen);
                want = resultOf((inverse ? F::toSignal : F::toSpectrum)[format], floatRealSpec, asFloats(in),
                                realDst.size());
                // One of the formats runs without a buffer, so that the path on which the
                // transform has to find its own memory is compared too.
                Zel8u* buffer = format == pack ? nullptr : realSpec.buffer();
                ASSERT_EQ(
                    (inverse ? I::toSignal : I::toSpectrum)[format](realSrc, realDst, realSpec, scaleFactor, buffer),
                    zelOk);
                EXPECT_EQ(realDst.values(), scaledTo<Zel16s>(want, scaleFactor));
            }
        }
    }
}

TEST(IntDft, HalvesGoUpForOneValueAndToEvenForMore)
{
    using I = Dft<Zel16s>;
    // Flag 3 is refused for other lengths, as LifeCycle below checks with 2, but a spec of length
    // 1 must accept it.
    const Spec<I::SpecC> one(1, 3), two(2); // the flag doesn't matter for one value
    const Spec<I::SpecS> splitOne(1, 3);
    const Spec<I::SpecR> realOne(1, 3);
    EXPECT_EQ(one.bufSize(), 0);
    const struct {
        // With scale factor 1, 5 becomes 2.5, which goes to 3 alone and to 2 in a transform of
        // two. In the same way -3 gives -1.5 and becomes -1 or -2.
        Zel16s value;
        int scaleFactor;
        Zel16s alone, ofTwo;
    } cases[] = {{5, 1, 3, 2},        {-3, 1, -1, -2},
                 {3, -1, 6, 6},       {20000, -1, 32767, 32767},
                 {-9, INT_MAX, 0, 0}, {-1, INT_MIN, -32768, -32768}};
    for (const auto& c : cases) {
        Zel16sc src[2] = {{c.value, 0}, {0, 0}}, dst[2] = {};
        {
            // Rounding upward would turn 2.5 into 3, so the expected 2 proves that the caller's
            // mode isn't used. The check after the call proves that it is restored.
            const RoundingScope upward(FE_UPWARD);
            EXPECT_EQ(I::complex[0](src, dst, two, c.scaleFactor, nullptr), zelOk);
            EXPECT_EQ(std::fegetround(), FE_UPWARD);
        }
        // The second input is zero, so both bins equal the first value and bin 1 shows its
        // rounding unchanged.
        EXPECT_EQ(dst[1].re, c.ofTwo);

        const int allocations = heap::calls();
        ASSERT_EQ(I::complex[1](src, dst, one, c.scaleFactor, nullptr), zelOk);
        EXPECT_TRUE(same(dst[0], Zel16sc{c.alone, 0}));
        // The parts are passed in exchanged roles, so the value goes through the imaginary part
        // and must come out there, with zero as the real part.
        ASSERT_EQ(I::split[0](&src->im, &src->re, &dst->re, &dst->im, splitOne, c.scaleFactor, nullptr), zelOk);
        EXPECT_TRUE(same(dst[0], Zel16sc{0, c.alone}));
        for (const int format : {ccs, pack, perm}) {
            // The 7 marks places that must not be written. Only the CCS spectrum of one value has
            // a second number, the zero imaginary part; the signal is a single value in each
            // format.
            Zel16s spectrum[2] = {7, 7}, signal[2] = {7, 7};
            ASSERT_EQ(I::toSpectrum[format](&c.value, spectrum, realOne, c.scaleFactor, nullptr), zelOk);
            ASSERT_EQ(I::toSignal[format](&c.value, signal, realOne, c.scaleFactor, nullptr), zelOk);
            EXPECT_TRUE(spectrum[0] == c.alone && spectrum[1] == (format == ccs ? 0 : 7));
            EXPECT_TRUE(signal[0] == c.alone && signal[1] == 7);
        }
        // Length 1 has a buffer size of 0, so none of the calls above may allocate although they
        // get no buffer.
        EXPECT_EQ(heap::calls(), allocations);
    }
}

// ---- sizes and statuses ----

TEST(DftSpec, Sizes)
{
    const auto either = [](Sizes v0, Sizes v1) { return variant() == 0 ? v0 : v1; };
    EXPECT_EQ(sizes<ZelsDFTSpec_C_32fc>(16), (Sizes{640, 0, 0}));
    EXPECT_EQ(sizes<ZelsDFTSpec_C_32fc>(17), (Sizes{960, 256, 256}));
    EXPECT_EQ(sizes<ZelsDFTSpec_C_32f>(18), (Sizes{896, 256, 384}));
    EXPECT_EQ(sizes<ZelsDFTSpec_C_32fc>(51), (Sizes{1472, 512, 768}));
    EXPECT_EQ(sizes<ZelsDFTSpec_R_32f>(20), (Sizes{768, 256, 0}));
    EXPECT_EQ(sizes<ZelsDFTSpec_R_32f>(36), (Sizes{1152, 384, 384}));
    EXPECT_EQ(sizes<ZelsDFTSpec_R_32f>(37), (Sizes{1280, 384, 256}));
    EXPECT_EQ(sizes<ZelsDFTSpec_C_64fc>(17), either({1088, 384, 384}, {960, 384, 384}));
    EXPECT_EQ(sizes<ZelsDFTSpec_C_64f>(18), either({1024, 384, 512}, {1216, 384, 512}));
    if (variant() == 1) {
        EXPECT_EQ(sizes<ZelsDFTSpec_R_64f>(97), (Sizes{2240, 1664, 896}));
    }
    // Radices 19, 17, 19 and 2, with a table of roots for each prime; and 13, 5, 7, 11 and 6.
    EXPECT_EQ(sizes<ZelsDFTSpec_C_32fc>(12274), (Sizes{640 + 3 * 320 + 98240 + 5184 + 320 + 128, 98304, 98560}));
    // 240256 is 8 * 30030 = 240240 rounded up to a multiple of 64. The parts of a spec are rounded
    // one by one, so the tables can't simply be added up and rounded once.
    EXPECT_EQ(sizes<ZelsDFTSpec_C_32fc>(30030), (Sizes{640 + 240256 + 18496 + 3712 + 576 + 64, 240320, 240448}));

    // A convolution of 144 points serves 67.
    const Sizes inner = sizes<ZelsDFTSpec_C_32fc>(144);
    // What one run of the inner transform takes: its own work buffer, 144 complex floats and 64
    // bytes. It counts towards the init buffer as well as the work buffer. 144 points are enough
    // because convolving 67 values needs at least 2 * 67 - 1 = 133.
    const int work = inner.work + 8 * 144 + 64;
    EXPECT_EQ(sizes<ZelsDFTSpec_C_32fc>(67),
              (Sizes{640 + 576 + 8 * 144 + inner.spec, 64 + 576 + 192 + inner.init + work, 64 + inner.work + work}));

    Sizes fft;
    ASSERT_EQ(zelsFFTGetSize_R_64f(12, zelFftFlagNoDiv, zelHintNone, &fft.spec, &fft.init, &fft.work), zelOk);
    const auto rounded = [](int bytes) { return (bytes + 63) / 64 * 64; };
    EXPECT_EQ(sizes<ZelsDFTSpec_R_64f>(4096),
              (Sizes{640 + rounded(fft.spec), 64 + rounded(fft.init), fft.work ? 64 + rounded(fft.work) : 0}));
    // Here the plain size of the FFT's buffer is expected, without the rounding and the extra 64
    // bytes that are in the sizes above.
    EXPECT_EQ(Spec<ZelsDFTSpec_R_64f>(4096).bufSize(), fft.work);

    const std::pair<int, int> singles[] = {{16, 0}, {17, 200}, {18, 272}, {24, 320}, {272, 2848}, {9964, 81536}};
    for (const auto& [len, bytes] : singles) EXPECT_EQ(Spec<ZelsDFTSpec_C_32fc>(size_t(len)).bufSize(), bytes);
    EXPECT_EQ(Spec<ZelsDFTSpec_C_32fc>(67).bufSize(), 8 * 144 + 128 + 8 * 144 + 64);
    // An even real length works on half as many complex values: 34 needs the same 200 bytes as the
    // complex transform of 17 in the list above.
    EXPECT_EQ(Spec<ZelsDFTSpec_R_32f>(34).bufSize(), 200);
    EXPECT_EQ(Spec<ZelsDFTSpec_R_32f>(37).bufSize(), 212);
    EXPECT_EQ(Spec<ZelsDFTSpec_C_64fc>(68).bufSize(), (68 + (variant() == 0 ? 34 : 17)) * 16 + 128);
    // Comparing with variant() == 0 also requires another size in the other variant.
    EXPECT_EQ(Spec<ZelsDFTSpec_C_64fc>(79).bufSize() == 16 * 79 + 64, variant() == 0);
}

template <class S>
void expectRefused(int len, ZelStatus status, int flag = zelFftFlagNoDiv)
{
    SCOPED_TRACE(len);
    S* spec = nullptr;
    // Counting calls, not only bytes held, shows that the arguments are refused before any memory
    // is requested.
    const int allocations = heap::calls();
    EXPECT_EQ(kind<S>.initAlloc(&spec, len, flag, zelHintNone), status);
    EXPECT_EQ(spec, nullptr);
    EXPECT_EQ(heap::calls(), allocations);
    if (!kind<S>.placed) return;
    // A length below 1 leaves the sizes at zero, while for a bad flag or an excessive length the
    // spec size is already set to 640 when the error is returned.
    EXPECT_EQ(sizes<S>(len, status, flag), (len < 1 ? Sizes() : Sizes{640, 0, 0}));
    const Vector<Zel8u> memory(640), init(64);
    spec = reinterpret_cast<S*>(static_cast<Zel8u*>(memory));
    // A valid spec of length 1 is put in place first, so that the next call fails on top of a
    // working one. The last check tells what became of it: with a length below 1 it is untouched
    // and still usable, with the other errors its identifier is no longer valid.
    ASSERT_EQ(kind<S>.init(1, zelFftFlagNoDiv, zelHintNone, spec, nullptr), zelOk);
    EXPECT_EQ(kind<S>.init(len, flag, zelHintNone, spec, init), status);
    int bytes;
    EXPECT_EQ(kind<S>.getBufSize(spec, &bytes), len < 1 ? zelOk : zelErrKindMismatch);
}

TEST(DftSpec, LengthsThatAreTooLong)
{
    // These two long lengths are still accepted. Just beyond them, a power of two is refused with
    // zelErrFftOrder and other lengths with zelErrSize.
    sizes<ZelsDFTSpec_C_32fc>(1 << 28);
    sizes<ZelsDFTSpec_C_32fc>(134217600);
    expectRefused<ZelsDFTSpec_C_32fc>(1 << 29, zelErrFftOrder);
    expectRefused<ZelsDFTSpec_C_32fc>((1 << 27) + 2, zelErrSize);
    expectRefused<ZelsDFTSpec_R_32f>((1 << 27) - 1, zelErrSize);
    expectRefused<ZelsDFTSpec_C_64f>(3 << 25, zelErrSize);
    expectRefused<ZelsDFTSpec_R_64f>(INT_MAX, zelErrSize);
    expectRefused<ZelsDFTOutOrdSpec_C_32fc>((1 << 27) - 1, zelErrSize);
    expectRefused<ZelsDFTOutOrdSpec_C_64fc>(1 << (28 - variant()), zelErrFftOrder);

    // Their sizes don't fit an int.
    const int firstSingle = variant() == 0 ? 66796849 : 66748081, firstDouble = variant() == 0 ? 33402713 : 16777217;
    // The odd length two below each limit must still pass, so the switch from accepted to refused
    // is pinned down from both sides.
    sizes<ZelsDFTSpec_C_32fc>(firstSingle - 2);
    sizes<ZelsDFTSpec_C_64fc>(firstDouble - 2);
    expectRefused<ZelsDFTSpec_C_32fc>(firstSingle, zelErrSize);
    expectRefused<ZelsDFTSpec_C_64fc>(firstDouble, zelErrSize);
    // Even real lengths are halved, so this one needs a complex transform of 67108859 points.
    expectRefused<ZelsDFTSpec_R_32f>(2 * 67108859, zelErrSize);
    expectRefused<ZelsDFTOutOrdSpec_C_32fc>(67108859, zelErrSize);
    // 2^28 is accepted for complex floats above, but 16 bits need 8 more bytes per value in the
    // work buffer, and 8 * 2^28 is 2^31, one more than an int holds. The real form reaches the
    // same number with 4 * 2^29.
    expectRefused<ZelsDFTSpec_C_16sc>(1 << 28, zelErrSize);
    expectRefused<ZelsDFTSpec_C_16s>(1 << 28, zelErrSize);
    expectRefused<ZelsDFTSpec_R_16s>(1 << 29, zelErrSize);
}

template <class S>
Zel32s identifier()
{
    const Spec<S> spec(18); // at a boundary, so that the record is at its start
    Zel32s id;
    // Copying the bytes reads the number without treating the spec as an object of another type.
    std::memcpy(&id, static_cast<S*>(spec), sizeof id);
    return id;
}

TEST(DftSpec, EachKindHasItsIdentifier)
{
    const std::vector<Zel32s> ids = {
        identifier<ZelsDFTSpec_C_16sc>(),       identifier<ZelsDFTSpec_C_16s>(),       identifier<ZelsDFTSpec_R_16s>(),
        identifier<ZelsDFTSpec_C_32fc>(),       identifier<ZelsDFTSpec_C_32f>(),       identifier<ZelsDFTSpec_R_32f>(),
        identifier<ZelsDFTSpec_C_64fc>(),       identifier<ZelsDFTSpec_C_64f>(),       identifier<ZelsDFTSpec_R_64f>(),
        identifier<ZelsDFTOutOrdSpec_C_32fc>(), identifier<ZelsDFTOutOrdSpec_C_64fc>()};
    EXPECT_EQ(ids, (std::vector<Zel32s>{10, 11, 12, 13, 14, 15, 16, 17, 18, 0x434D414A, 0x434D414B}));
}

template <class S>
class DftKind : public testing::Test {
};
using Kinds = testing::Types<ZelsDFTSpec_C_32fc*, ZelsDFTSpec_C_32f*, ZelsDFTSpec_R_32f*, ZelsDFTSpec_C_64fc*,
                             ZelsDFTSpec_C_64f*, ZelsDFTSpec_R_64f*, ZelsDFTSpec_C_16sc*, ZelsDFTSpec_C_16s*,
                             ZelsDFTSpec_R_16s*, ZelsDFTOutOrdSpec_C_32fc*, ZelsDFTOutOrdSpec_C_64fc*>;
// The types are listed as pointers and the test removes the pointer again, which works even for a
// spec type that is declared but not defined.
TYPED_TEST_SUITE(DftKind, Kinds, );

TYPED_TEST(DftKind, LifeCycle)
{
    using S = std::remove_pointer_t<TypeParam>;
    constexpr Kind<S> k = kind<S>;
    int bytes = -1;
    // Three faults at once show the precedence, together with the calls below: a null pointer
    // comes first, then a length below 1, then the flag, and a length that is too long comes last.
    EXPECT_EQ(k.initAlloc(nullptr, 0, 3, zelHintNone), zelErrNullPtr);
    expectRefused<S>(0, zelErrSize, 3);
    expectRefused<S>(2, zelErrFftFlag, 3);
    expectRefused<S>(INT_MAX, zelErrFftFlag, 0);
    EXPECT_EQ(k.free(nullptr), zelErrNullPtr);
    EXPECT_EQ(k.getBufSize(nullptr, &bytes), zelErrNullPtr);

    // A record whose identifier, 4, belongs to none of the kinds tested here. It has 640 bytes and
    // is aligned, so only its identifier can give it away.
    alignas(64) Zel32s stranger[160] = {4};
    S* other = reinterpret_cast<S*>(stranger);
    EXPECT_EQ(k.getBufSize(other, nullptr), zelErrNullPtr);
    EXPECT_EQ(k.getBufSize(other, &bytes), zelErrKindMismatch);
    EXPECT_EQ(k.free(other), zelErrKindMismatch);
    // None of the failing calls may have written to the result.
    EXPECT_EQ(bytes, -1);
    if (k.placed) {
        EXPECT_EQ(k.getSize(0, 3, zelHintNone, &bytes, &bytes, nullptr), zelErrNullPtr);
        EXPECT_EQ(k.init(0, 3, zelHintNone, nullptr, nullptr), zelErrNullPtr);
        EXPECT_EQ(k.init(INT_MAX, zelFftFlagNoDiv, zelHintNone, other, nullptr), zelErrSize);
        // The spec passed here was made for 2048. For the largest length, 33554429, the missing
        // init buffer must therefore be noticed before any table is written into it.
        for (const int len : {18, 2048, 67108859 / 2})
            EXPECT_EQ(k.init(len, zelFftFlagNoDiv, zelHintNone, Spec<S>(2048), nullptr), zelErrNullPtr);
        EXPECT_EQ(k.free(Spec<S>(18)), zelOk); // and releases nothing
    }

    for (const int len : {1, 12, 47, 101, 2048, 5780}) {
        S* spec = nullptr;
        // Each attempt that runs out of memory must leave the pointer null. The lengths range from
        // a single value over small radices and primes to a power of two and 5780 = 4 * 5 * 17 *
        // 17. The last attempt succeeds, as its spec is freed below.
        heap::failEach([&] { return k.initAlloc(&spec, len, zelFftFlagDivFwd, ZelHint(3)); },
                       [&] { EXPECT_EQ(spec, nullptr); });
        EXPECT_EQ(k.free(spec), zelOk);
        // This also covers the attempts that failed halfway, which must have released what they
        // already had.
        EXPECT_EQ(heap::held(), 0);
    }
}

// call(arrays, spec) is a transform without a work buffer, and takes the first `count` arrays.
template <class S, class F>
void expectChecks(size_t count, F call)
{
    const Spec<S> spec(102);
    alignas(64) const Zel32s stranger[160] = {4};
    // 104 complex doubles are enough for each element type and form, even for the CCS spectrum of
    // 102 real values, which has 104 numbers.
    const std::vector<Zel64fc> before = random<Zel64fc>(104);
    std::vector<Zel64fc> data = before;
    std::array<void*, 4> none = {}, all;
    // All arrays are the same memory, so a call that wrote anything before it failed would be
    // found by the comparison at the end.
    all.fill(data.data());
    EXPECT_EQ(call(all, nullptr), zelErrNullPtr);
    // The arrays are null and the spec is of the wrong kind: the spec must be examined first.
    EXPECT_EQ(call(none, reinterpret_cast<const S*>(stranger)), zelErrKindMismatch);
    for (size_t i = 0; i < count; ++i) {
        auto arrays = all;
        arrays[i] = nullptr;
        EXPECT_EQ(call(arrays, spec), zelErrNullPtr);
    }
    // The arguments are now valid, so the failure comes from the work buffer that the transform
    // needs at length 102 and has to allocate itself.
    heap::failAt(1);
    EXPECT_EQ(call(all, spec), zelErrMemAlloc);
    heap::failAt(0);
    EXPECT_TRUE(sameBits(data, before));
}

// The pack is empty for floating types and holds the scale factor for 16 bits, so the same calls
// fit both signatures.
template <class T, class... Scale>
void expectAllChecks(Scale... scale)
{
    using F = Dft<T>;
    using C = typename F::Complex;
    for (const auto f : F::complex)
        expectChecks<typename F::SpecC>(2, [=](auto a, const typename F::SpecC* spec) {
            return f(static_cast<C*>(a[0]), static_cast<C*>(a[1]), spec, scale..., nullptr);
        });
    for (const auto f : F::split)
        expectChecks<typename F::SpecS>(4, [=](auto a, const typename F::SpecS* spec) {
            return f(static_cast<T*>(a[0]), static_cast<T*>(a[1]), static_cast<T*>(a[2]), static_cast<T*>(a[3]), spec,
                     scale..., nullptr);
        });
    for (const auto& formats : {F::toSpectrum, F::toSignal})
        for (const auto f : formats)
            expectChecks<typename F::SpecR>(2, [=](auto a, const typename F::SpecR* spec) {
                return f(static_cast<T*>(a[0]), static_cast<T*>(a[1]), spec, scale..., nullptr);
            });
    // The condition is evaluated at compile time, so for 16 bits, which have no kind out of order,
    // the loop isn't instantiated at all.
    if constexpr (std::is_floating_point_v<T>)
        for (const auto f : F::outOfOrder)
            expectChecks<typename F::SpecO>(2, [=](auto a, const typename F::SpecO* spec) {
                return f(static_cast<C*>(a[0]), static_cast<C*>(a[1]), spec, nullptr);
            });
}

TEST(DftTransforms, CheckTheirArguments)
{
    expectAllChecks<Zel32f>();
    expectAllChecks<Zel64f>();
    expectAllChecks<Zel16s>(0);
}

} // namespace
