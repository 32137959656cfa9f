// The engine of the FFT and its tables.
#include "tests/support/fourier.h"

#include "fft/engine.h"

using namespace zel;
using zt::Exact;
using zt::exactDft;

namespace {

// A record in memory of just the size that callers are told, at an odd address.
template <class T, int V>
struct Made {
    zt::Vector<Zel8u> memory, work;
    FftRecord<T>* record;
    // A real signal of 2^order values is handled as half as many complex points, hence order -
    // real. Real records below order 7 count neither complex tables nor work memory.
    Made(int order, bool real)
        : memory(size_t(192 + (real && order < 7 ? 0 : fftComplexBytes<T, V>(order - real).tables) +
                        (real ? fftRealBytes<T, V>(order) : 0)),
                 13),
          work(size_t(real && order < 7 ? 0 : fftComplexBytes<T, V>(order - real).work), 64)
    {
        record = reinterpret_cast<FftRecord<T>*>(alignUp<Zel8u>(memory));
        *record = {};
        // fftFillTables isn't given the order as an argument, so the record must hold it before
        // the call.
        record->order = order;
        // Scratch space for a quarter of the length plus one value, rounded up to a multiple of 64
        // bytes: single precision at order 11 needs 2048 + 4 = 2052 bytes and gets 2112. It is
        // passed on only above order 10.
        zt::Vector<Zel8u> room(((sizeof(T) << order >> 2) + sizeof(T) + 63) / 64 * 64, 64);
        fftFillTables<T, V>(record, real, order > 10 ? static_cast<Zel8u*>(room) : nullptr);
        // The size that callers allocate by and the one kept in the record come from different
        // functions and have to agree.
        EXPECT_EQ(record->workSize, Zel32s(work.size()));
    }
};

template <class T>
Exact asPoints(const std::vector<T>& parts)
{
    Exact points(parts.size() / 2);
    for (size_t i = 0; i < points.size(); ++i) points[i] = {parts[2 * i], parts[2 * i + 1]};
    return points;
}

// Dividing by the epsilon of T lets one limit serve both precisions.
template <class T>
double error(const std::vector<T>& y, const Exact& wanted, T scale)
{
    return zt::distance(asPoints(y), wanted, scale) / std::numeric_limits<T>::epsilon();
}

// Turns interleaved pairs into all real parts followed by all imaginary parts, or back if join is
// set. Without join, {r0, i0, r1, i1} becomes {r0, r1, i0, i1}.
template <class T>
std::vector<T> halves(const std::vector<T>& pairs, bool join)
{
    const size_t n = pairs.size() / 2;
    std::vector<T> v(2 * n);
    for (size_t i = 0; i < n; ++i)
        for (size_t part = 0; part < 2; ++part)
            (join ? v[2 * i + part] : v[part * n + i]) = join ? pairs[part * n + i] : pairs[2 * i + part];
    return v;
}

template <class T, int V>
void checkComplex(int order)
{
    SCOPED_TRACE(testing::Message() << sizeof(T) * 8 << " bits, variant " << V << ", order " << order);
    const size_t n = size_t(1) << order;
    const Made<T, V> made(order, false);
    const std::vector<T> x = zt::random<T>(2 * n, order);
    Exact wanted = exactDft(asPoints(x));

    for (const FftDirection direction : {fftForward, fftInverse}) {
        // The inverse gets a factor other than 1, so that scaling is exercised too.
        const T scale = direction == fftForward ? T(1) : T(0.3);
        const zt::Vector<T> src(x), dst(2 * n);
        fftComplex<T>(*made.record, order, direction, src, dst, scale, made.work);
        const std::vector<T> y = dst.values();
        EXPECT_LT(error(y, wanted, scale), 1.5);
        EXPECT_TRUE(src.values() == x);

        // In place, at odd addresses, and in two arrays: the same numbers.
        const zt::Vector<T> same(x, 7);
        fftComplex<T>(*made.record, order, direction, same, same, scale, made.work);
        EXPECT_TRUE(same.values() == y);
        const zt::Vector<T> apart(halves(x, false), 3), result(2 * n, 5);
        fftComplex<T>(*made.record, order, direction, apart, apart + n, result, result + n, scale, made.work);
        EXPECT_TRUE(halves(result.values(), true) == y);
        fftComplex<T>(*made.record, order, direction, apart, apart + n, apart, result + n, scale, made.work);
        EXPECT_TRUE(halves(result.values(), true) == y);
        // The inverse transform of the same input is the forward one read backwards, with point 0
        // in its place: {w0, w1, w2, w3} becomes {w0, w3, w2, w1}. This saves a second exact
        // transform.
        std::reverse(wanted.begin() + 1, wanted.end());
    }
}

template <class T, int V>
void checkReal(int order)
{
    SCOPED_TRACE(testing::Message() << sizeof(T) * 8 << " bits, variant " << V << ", real order " << order);
    const size_t n = size_t(1) << order;
    const Made<T, V> made(order, true);
    const std::vector<T> x = zt::random<T>(n, order);
    // half takes neighbouring values as the real and imaginary part of one point, giving n / 2
    // points; full is the spectrum of the signal itself. fftSplitReal leads from the first to the
    // second, fftJoinReal back.
    const Exact half = exactDft(asPoints(x)), full = exactDft(x);

    // The input is the exact half-length spectrum rounded to T, so the error measured below is
    // that of the splitting step and not of a transform before it.
    std::vector<T> z(n);
    for (size_t k = 0; k < n / 2; ++k) z[2 * k] = T(half[k].real()), z[2 * k + 1] = T(half[k].imag());
    Exact perm(full.begin(), full.begin() + n / 2);
    // Points 0 and n / 2 of a real signal's spectrum are both purely real, so they share the first
    // pair. The other points up to n / 2 - 1 follow, and the upper half is left out as their
    // conjugates.
    perm[0] = {full[0].real(), full[n / 2].real()};
    const zt::Vector<T> data(z, 1);
    fftSplitReal<T>(*made.record, data);
    EXPECT_LT(error(data.values(), perm, T(1)), 1);

    // A copy, because the last call overwrites data while its first two values are still passed
    // separately.
    const std::vector<T> spectrum = data.values();
    const zt::Vector<T> back(n, 5);
    fftJoinReal<T>(*made.record, spectrum[0], spectrum[1], data, back);
    // Joining gives twice the half-length spectrum, hence the scale of 2.
    EXPECT_LT(error(back.values(), half, T(2)), 1.5);
    fftJoinReal<T>(*made.record, spectrum[0], spectrum[1], data, data);
    EXPECT_TRUE(data.values() == back.values());
}

template <template <class, int> class Check>
void everywhere(int order)
{
    Check<Zel32f, 0>()(order), Check<Zel32f, 1>()(order), Check<Zel64f, 0>()(order), Check<Zel64f, 1>()(order);
}
// A function template can't be a template template argument, so everywhere takes these class
// templates and calls an object of each.
template <class T, int V>
struct Complex {
    void operator()(int order) const { checkComplex<T, V>(order); }
};
template <class T, int V>
struct Signal {
    void operator()(int order) const { checkReal<T, V>(order); }
};

} // namespace

TEST(FftEngine, TransformsEveryOrderInThePromisedMemory)
{
    for (const int order : {6, 7, 8, 9, 10, 11, 12, 13, 14, 16, 17}) everywhere<Complex>(order);
}

TEST(FftEngine, RealSignals)
{
    for (const int order : {6, 7, 10, 13, 14, 15}) everywhere<Signal>(order);
    checkReal<Zel32f, 0>(5);
}

// Orders 6 to 10 in single precision are fixed to the last bit: 4-point stages on bit-reversed data, a 2-point one at
// the end of odd orders, and correctly rounded factors.
TEST(FftEngine, SinglePrecisionBits)
{
    using C = std::complex<float>;
    // The factor exp(-2 pi i a / n), computed in double and rounded once to float. At a quarter
    // turn the double cosine is about 6e-17 and not 0, so tiny values are set to zero; the
    // smallest genuine part for n up to 1024 is about 0.006.
    const auto factor = [](size_t a, size_t n) {
        const double angle = 2 * acos(-1.0) * double(a) / double(n);
        const auto exactly = [](double v) { return fabs(v) < 1e-9 ? 0.0f : float(v); };
        return C(exactly(cos(angle)), exactly(-sin(angle)));
    };
    const auto times = [](C a, C w) {
        return C(a.real() * w.real() - a.imag() * w.imag(), a.imag() * w.real() + a.real() * w.imag());
    };
    // Multiplies by -i, which only swaps the parts and flips a sign, so nothing is rounded.
    const auto turned = [](C a) { return C(a.imag(), -a.real()); };
    for (int order = 6; order <= 10; ++order) {
        const size_t n = size_t(1) << order;
        const std::vector<C> x = [&] {
            const std::vector<Zel32f> parts = zt::random<Zel32f>(2 * n, order);
            std::vector<C> v(n);
            for (size_t i = 0; i < n; ++i) v[i] = {parts[2 * i], parts[2 * i + 1]};
            return v;
        }();
        std::vector<C> a(n);
        // Each input index is read with its bits in reverse: at order 6, place 1 takes x[32] and
        // place 3 takes x[48].
        for (size_t i = 0; i < n; ++i) {
            size_t r = 0;
            for (int bit = 0; bit < order; ++bit) r |= (i >> bit & 1) << (order - 1 - bit);
            a[i] = x[r];
        }
        size_t length = 1;
        // Each pass makes transforms four times as long. For n = 64 the passes start from lengths
        // 1, 4 and 16 and end at n; for n = 128 they stop at 64, which leaves the 2-point stage
        // below.
        for (; 4 * length <= n; length *= 4)
            for (size_t start = 0; start < n; start += 4 * length)
                for (size_t k = 0; k < length; ++k) {
                    C* p = &a[start + k];
                    // Reversed bits, unlike reversed base-4 digits, put the inputs with index 2
                    // modulo 4 in the second quarter and those with index 1 in the third. That is
                    // why the second takes the factor for 2k and the third the one for k.
                    const C c = times(p[length], factor(2 * k, 4 * length));
                    const C b = times(p[2 * length], factor(k, 4 * length));
                    const C d = times(p[3 * length], factor(3 * k, 4 * length));
                    const C e = p[0] + c, f = p[0] - c, g = b + d, h = turned(b - d);
                    p[0] = e + g, p[length] = f + h, p[2 * length] = e - g, p[3 * length] = f - h;
                }
        if (length < n)
            for (size_t k = 0; k < length; ++k) {
                const C odd = times(a[k + length], factor(k, n)), even = a[k];
                a[k] = even + odd, a[k + length] = even - odd;
            }

        std::vector<C> y(n);
        const Made<Zel32f, 0> made(order, false);
        fftComplex<Zel32f>(*made.record, order, fftForward, &reinterpret_cast<const Zel32f&>(x[0]),
                           &reinterpret_cast<Zel32f&>(y[0]), 1, made.work);
        // Equality of floats, so no tolerance, though zeros of either sign count as equal.
        EXPECT_TRUE(y == a) << order;
    }
}

TEST(FftEngine, SizesAreThePromisedOnes)
{
    // The 192 bytes that Made adds to the tables belong to the reported total.
    const auto sizes = [](FftBytes b) { return std::make_pair(b.tables + 192, b.work); };
    using P = std::pair<int64_t, int64_t>;
    EXPECT_EQ((sizes(fftComplexBytes<Zel32f, 0>(10))), P(9536, 8192));
    EXPECT_EQ((sizes(fftComplexBytes<Zel32f, 1>(11))), P(18752, 16384));
    EXPECT_EQ((sizes(fftComplexBytes<Zel32f, 0>(18))), P(1442112, 131072));
    // Work memory doesn't grow steadily with the order: 19 needs 262144 bytes, but 18 and 28 need
    // 131072. A buffer sized for a large order may be too small for a lower one.
    EXPECT_EQ((sizes(fftComplexBytes<Zel32f, 0>(19))), P(2364224, 262144));
    EXPECT_EQ((sizes(fftComplexBytes<Zel32f, 0>(28))), P(1078333760, 131072));
    EXPECT_EQ((sizes(fftComplexBytes<Zel64f, 0>(10))), P(17728, 16384));
    // In double precision, variant 1 works without extra memory at orders 10 and 13 and asks for
    // it at 14, while variant 0 already needs 16384 bytes at order 10.
    EXPECT_EQ((sizes(fftComplexBytes<Zel64f, 1>(10))), P(17728, 0));
    EXPECT_EQ((sizes(fftComplexBytes<Zel64f, 0>(17))), P(1212736, 32768));
    EXPECT_EQ((sizes(fftComplexBytes<Zel64f, 0>(18))), P(2165056, 65536));
    EXPECT_EQ((fftComplexBytes<Zel64f, 1>(13).work), 0);
    EXPECT_EQ((fftComplexBytes<Zel64f, 1>(14).work), 32768);
}
