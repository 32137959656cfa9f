// Functions of complex vectors.
#include <algorithm>
#include <cfenv>
#include <cmath>

#include "tests/support/elementwise.h"

using namespace zt;

namespace {

// Elements with the ends of the range, zeros of both signs and small numbers among the parts.
template <class T>
std::vector<T> samples(size_t n, unsigned seed)
{
    // The parts are made as one flat vector and then copied into the elements, so a complex T gets
    // independent real and imaginary parts.
    std::vector<PartOf<T>> p = elements<PartOf<T>>(n * partCount<T>, seed);
    // About every fifth part becomes a zero, negative at even indices and positive at odd ones.
    // With seed 1 these are parts 2, 7 and 12, so -0, +0, -0.
    if constexpr (std::is_floating_point<PartOf<T>>::value)
        for (size_t i = 0; i < p.size(); ++i)
            if ((i * 7 + seed) % 5 == 0) p[i] = i % 2 ? PartOf<T>(0) : -PartOf<T>(0);
    std::vector<T> v(n);
    // An empty vector may have a null data pointer, which memcpy must not get even for zero bytes.
    if (n != 0) std::memcpy(static_cast<void*>(v.data()), p.data(), n * sizeof(T));
    return v;
}

// Integer parts saturate: the negative of -32768 does not fit 16 bits, so 32767 is taken. The test
// for integral types matters because numeric_limits<float>::min() is a small positive number,
// which has to be negated like the others. For floating point, a zero changes its sign.
template <class T>
T conj(T z)
{
    using P = PartOf<T>;
    if (std::is_integral<P>::value && z.im == std::numeric_limits<P>::min())
        return {z.re, std::numeric_limits<P>::max()};
    return {z.re, P(-z.im)};
}

// function(src, dst, len) must write what model gives for the whole vector, at any address, for any length.
template <class S, class D, class Function, class Model>
void checkVector(Function function, Model model)
{
    // Lengths up to 69 reach short vectors, whole blocks and the various remainders behind them.
    for (size_t n = 1; n < 70; ++n) {
        for (size_t gap : {0, 1, 2, 4, 8, 11}) {
            const std::vector<S> src = samples<S>(n, unsigned(n));
            const std::vector<D> wanted = model(src);
            const Vector<S> a(src, gap);
            // The destination gaps become 0, 3, 6, 12, 8 and 1, so source and destination are
            // mostly offset differently. The length comes from the model's result, not from n.
            const Vector<D> d(wanted.size(), (gap * 3) % 16);
            ASSERT_EQ(function(a, d, int(n)), zelOk);
            for (size_t i = 0; i < wanted.size(); ++i)
                ASSERT_TRUE(same(d.at(i), wanted[i])) << "element " << i << " of " << n << ", gap " << gap;
        }
    }
}

// The same out of place, with one vector as both, and in place.
template <class T, class Model>
void checkMove(ZelStatus (*function)(const T*, T*, int), ZelStatus (*inPlace)(T*, int), Model model)
{
    checkVector<T, T>(function, model);
    checkVector<T, T>(
        [=](const T* a, T* d, int n) {
            // The source is copied to the destination first, so the call works on one vector and
            // src stays intact. Odd lengths use the in-place function, even ones the ordinary
            // function with both pointers equal.
            std::memcpy(static_cast<void*>(d), a, size_t(n) * sizeof(T));
            return n % 2 ? inPlace(d, n) : function(d, d, n);
        },
        model);
}

template <class T>
std::vector<T> conjugated(std::vector<T> v)
{
    std::transform(v.begin(), v.end(), v.begin(), conj<T>);
    return v;
}

// Conjugation treats each element by itself, so doing it before or after the reversal gives the
// same vector.
template <class T>
std::vector<T> conjFlipped(std::vector<T> v)
{
    return reversed(conjugated(v));
}

TEST(Complex, Conj)
{
    checkMove(zelsConj_16sc, zelsConj_16sc_I, conjugated<Zel16sc>);
    checkMove(zelsConj_32fc, zelsConj_32fc_I, conjugated<Zel32fc>);
    checkMove(zelsConj_64fc, zelsConj_64fc_I, conjugated<Zel64fc>);
    checkVector<Zel16sc, Zel16sc>(zelsConjFlip_16sc, conjFlipped<Zel16sc>);
    checkVector<Zel32fc, Zel32fc>(zelsConjFlip_32fc, conjFlipped<Zel32fc>);
    checkVector<Zel64fc, Zel64fc>(zelsConjFlip_64fc, conjFlipped<Zel64fc>);
}

TEST(Complex, Flip)
{
    checkMove(zelsFlip_8u, zelsFlip_8u_I, reversed<Zel8u>);
    checkMove(zelsFlip_16u, zelsFlip_16u_I, reversed<Zel16u>);
    checkMove(zelsFlip_32f, zelsFlip_32f_I, reversed<Zel32f>);
    checkMove(zelsFlip_64f, zelsFlip_64f_I, reversed<Zel64f>);
    checkMove(zelsFlip_32fc, zelsFlip_32fc_I, reversed<Zel32fc>);
    checkMove(zelsFlip_64fc, zelsFlip_64fc_I, reversed<Zel64fc>);
}

// Half a spectrum in one of the packed orders, and the whole one.
enum Order { Ccs, Pack, Perm };

// half holds the separate parts in packed order, as the tested function reads them, and whole the
// n elements it should produce from them.
template <class T>
struct Spectrum {
    std::vector<PartOf<T>> half;
    std::vector<T> whole;
};
template <class T>
Spectrum<T> spectrum(Order order, size_t n)
{
    using P = PartOf<T>;
    // The bins from 0 to n / 2 are independent: 3 for n = 5 and 4 for n = 6. The rest follow by
    // symmetry.
    const size_t bins = n / 2 + 1;
    std::vector<T> x = samples<T>(bins, unsigned(n));
    // Bin 0 has no mirrored partner, and neither has the middle bin, which exists for even n
    // alone.
    const auto isReal = [=](size_t k) { return k == 0 || 2 * k == n; };
    Spectrum<T> s;
    for (size_t k = 0; k < bins; ++k) {
        // Pack and Perm have no place for the imaginary part of these bins, so the expected
        // element gets 0. Ccs stores it, and whatever stands there is expected to come through
        // unchanged. Ccs thus takes 2 * bins parts, the other two orders n parts.
        if (order != Ccs && isReal(k)) x[k].im = 0;
        s.half.push_back(x[k].re);
        if (order == Ccs || !isReal(k)) s.half.push_back(x[k].im);
    }
    // For n = 6 the parts re0 re1 im1 re2 im2 re3 become re0 re3 re1 im1 re2 im2. For odd n there
    // is no such bin, and Perm is the same as Pack.
    if (order == Perm && n % 2 == 0) { // the middle bin stands behind the first one
        const P middle = s.half.back();
        s.half.pop_back();
        s.half.insert(s.half.begin() + 1, middle);
    }
    // Element k beyond the bins is the conjugate of element n - k. For n = 5, element 3 comes from
    // bin 2 and element 4 from bin 1.
    for (size_t k = 0; k < n; ++k) s.whole.push_back(k < bins ? x[k] : conj(x[n - k]));
    return s;
}

// Expands the same half spectrum twice, once into a separate vector and once within the vector
// that holds it, and compares both with the model. Half is deduced from the source pointer of the
// function, so the cast below fits whichever type it declares.
template <class T, class Half>
void checkExpansion(Order order, ZelStatus (*function)(const Half*, T*, int), ZelStatus (*inPlace)(T*, int))
{
    using P = PartOf<T>;
    for (size_t n = 1; n < 70; ++n) {
        SCOPED_TRACE(n);
        const Spectrum<T> s = spectrum<T>(order, n);
        const Vector<P> half(s.half, n % 5);
        const Vector<T> apart(n, n % 7), together(n, n % 3);
        ASSERT_EQ(function(reinterpret_cast<const Half*>(static_cast<P*>(half)), apart, int(n)), zelOk);
        // The packed parts go to the front of the vector. They fit for each n, since even Ccs
        // needs at most 2 * (n / 2 + 1) parts, which is no more than the 2 * n there are.
        std::memcpy(static_cast<void*>(static_cast<T*>(together)), half, s.half.size() * sizeof(P));
        ASSERT_EQ(inPlace(together, int(n)), zelOk);
        // Where its bins have to move, the mirrored imaginary parts are 0 - im in place.
        const bool moves = std::is_floating_point<P>::value && (order == Pack || (order == Perm && n % 2 == 1));
        for (size_t i = 0; i < n; ++i) {
            ASSERT_TRUE(same(apart.at(i), s.whole[i])) << "element " << i;
            T wanted = s.whole[i];
            // The comparison is also true for -0, and the assignment then makes it +0. Subtracting
            // +0 from 0 gives +0, where a change of sign would give -0. Elements up to n / 2 are
            // not mirrored and keep their zeros.
            if (moves && i > n / 2 && wanted.im == 0) wanted.im = 0;
            ASSERT_TRUE(same(together.at(i), wanted)) << "in place, element " << i;
        }
    }
}

TEST(Complex, HalfSpectra)
{
    checkExpansion(Ccs, zelsConjCcs_16sc, zelsConjCcs_16sc_I);
    checkExpansion(Ccs, zelsConjCcs_32fc, zelsConjCcs_32fc_I);
    checkExpansion(Ccs, zelsConjCcs_64fc, zelsConjCcs_64fc_I);
    checkExpansion(Pack, zelsConjPack_16sc, zelsConjPack_16sc_I);
    checkExpansion(Pack, zelsConjPack_32fc, zelsConjPack_32fc_I);
    checkExpansion(Pack, zelsConjPack_64fc, zelsConjPack_64fc_I);
    checkExpansion(Perm, zelsConjPerm_16sc, zelsConjPerm_16sc_I);
    checkExpansion(Perm, zelsConjPerm_32fc, zelsConjPerm_32fc_I);
    checkExpansion(Perm, zelsConjPerm_64fc, zelsConjPerm_64fc_I);

    // Five packed floats stand for the bins (1, 0), (2, 3) and (4, 5), followed by the conjugates
    // of the last two in reverse order. The array has ten floats, since the result grows over its
    // own source.
    Zel32f x[] = {1, 2, 3, 4, 5, 0, 0, 0, 0, 0};
    const Zel32f wanted[] = {1, 0, 2, 3, 4, 5, 4, -5, 2, -3};
    Zel32fc* z = reinterpret_cast<Zel32fc*>(x);
    EXPECT_EQ(zelsConjPack_32fc(x, z, 5), zelOk); // the source as destination is in place, too
    EXPECT_TRUE(same(x, wanted));
}

// Each function for a single part is checked by itself. Then split and join are chained, which
// must give back the original elements, except for a part that was withheld from join.
template <class T>
void checkParts(ZelStatus (*real)(const T*, PartOf<T>*, int), ZelStatus (*imag)(const T*, PartOf<T>*, int),
                ZelStatus (*split)(const T*, PartOf<T>*, PartOf<T>*, int),
                ZelStatus (*join)(const PartOf<T>*, const PartOf<T>*, T*, int))
{
    using P = PartOf<T>;
    const auto re = [](const std::vector<T>& z) {
        std::vector<P> v;
        for (T x : z) v.push_back(x.re);
        return v;
    };
    const auto im = [](const std::vector<T>& z) {
        std::vector<P> v;
        for (T x : z) v.push_back(x.im);
        return v;
    };
    checkVector<T, P>(real, re);
    checkVector<T, P>(imag, im);
    // Taken apart and put together again, with all parts or with one of them.
    const auto both = [=](const T* a, T* d, int n) {
        // The two parts get different gaps, so join and split meet vectors that are not aligned
        // alike.
        const Vector<P> x(size_t(n), 1), y(size_t(n), 6);
        // This is EXPECT and not ASSERT because the lambda returns a status, and a fatal assertion
        // can only leave a function that returns void.
        EXPECT_EQ(split(a, x, y, n), zelOk);
        // One source may be null. Lengths such as 4 leave out the real parts and lengths such as 5
        // the imaginary ones, while for 6 both are given.
        return join(n % 3 == 1 ? nullptr : static_cast<P*>(x), n % 3 == 2 ? nullptr : static_cast<P*>(y), d, n);
    };
    checkVector<T, T>(both, [](std::vector<T> z) {
        for (T& x : z) {
            // The model has to choose by the same remainder of the length as the call above; a
            // part without a source is expected to be 0.
            if (z.size() % 3 == 1) x.re = 0;
            if (z.size() % 3 == 2) x.im = 0;
        }
        return z;
    });
}

TEST(Complex, RealAndImaginaryParts)
{
    checkParts(zelsReal_16sc, zelsImag_16sc, zelsCplxToReal_16sc, zelsRealToCplx_16s);
    checkParts(zelsReal_32fc, zelsImag_32fc, zelsCplxToReal_32fc, zelsRealToCplx_32f);
    checkParts(zelsReal_64fc, zelsImag_64fc, zelsCplxToReal_64fc, zelsRealToCplx_64f);
}

// What model gives for the parts of each element.
template <class T, class D, class Function, class Model>
void checkComplex(Function function, Model model)
{
    // Lifts a model of one element to the whole-vector model that checkVector expects.
    checkVector<T, D>(function, [=](const std::vector<T>& z) {
        std::vector<D> v;
        for (T x : z) v.push_back(model(x.re, x.im));
        return v;
    });
}
// One model serves both forms of a function: the one that reads complex elements and the one that
// takes real and imaginary parts from two vectors.
template <class T, class D, class Function, class Split, class Model>
void checkBoth(Function function, Split split, Model model)
{
    checkComplex<T, D>(function, model);
    checkElements<PartOf<T>, PartOf<T>, D>(split, model);
}

TEST(Complex, MagnitudeAndPower)
{
    // The generic parameters keep the arithmetic in the element's own precision, so for Zel32fc
    // the squares and their sum are rounded as floats, as the expected results need.
    const auto magnitude = [](auto re, auto im) { return std::sqrt(re * re + im * im); };
    const auto power = [](auto re, auto im) { return re * re + im * im; };
    checkBoth<Zel32fc, Zel32f>(zelsMagnitude_32fc, zelsMagnitude_32f, magnitude);
    checkBoth<Zel64fc, Zel64f>(zelsMagnitude_64fc, zelsMagnitude_64f, magnitude);
    checkBoth<Zel32fc, Zel32f>(zelsPowerSpectr_32fc, zelsPowerSpectr_32f, power);
    checkBoth<Zel64fc, Zel64f>(zelsPowerSpectr_64fc, zelsPowerSpectr_64f, power);
    // For two parts of -32768 the sum is 2^31, which overflows an int. In double it is exact, and
    // the conversion to float is the one rounding. The magnitude below takes the root of this
    // rounded value.
    const auto power16 = [](Zel16s re, Zel16s im) { return float(double(re) * re + double(im) * im); };
    checkBoth<Zel16sc, Zel32f>(zelsPowerSpectr_16sc32f, zelsPowerSpectr_16s32f, power16);
    checkBoth<Zel16sc, Zel32f>(zelsMagnitude_16sc32f, zelsMagnitude_16s32f,
                               [=](Zel16s re, Zel16s im) { return std::sqrt(power16(re, im)); });
    // The parameters are doubles here, so the square of a float is exact and precision can be lost
    // in the sum alone.
    checkComplex<Zel32fc, Zel64f>(zelsMagSquared_32fc64f, [=](double re, double im) { return power(re, im); });

    // The squares of 1e20 exceed the range of float, so infinity is expected although the true
    // magnitude, about 1.4e20, would fit.
    const Zel32fc z[] = {{1e20f, -1e20f}, {INFINITY, 0}, {NAN, 0}};
    Zel32f m[3];
    EXPECT_EQ(zelsMagnitude_32fc(z, m, 3), zelOk);
    EXPECT_EQ(m[0], INFINITY);
    EXPECT_EQ(m[1], INFINITY);
    EXPECT_TRUE(std::isnan(m[2]));
}

TEST(Complex, ScaledMagnitudeAndPower)
{
    for (int sf : scaleFactors) {
        SCOPED_TRACE(sf);
        const auto power = [=](double re, double im) { return re * re + im * im; };
        // Binds the scale factor as the last argument. The pack takes however many vectors come
        // before the length, so it serves the complex and the split functions alike.
        const auto with = [=](auto function) {
            return [=](const auto&... vectorsAndLen) { return function(vectorsAndLen..., sf); };
        };
        checkBoth<Zel16sc, Zel16s>(
            with(zelsMagnitude_16sc_Sfs), with(zelsMagnitude_16s_Sfs),
            [=](double re, double im) { return scaledTo<Zel16s>(std::sqrt(power(re, im)), sf); });
        // Powers are expected with rounding::down, unlike the magnitudes, which use the default
        // rounding of scaledTo.
        checkBoth<Zel16sc, Zel16s>(
            with(zelsPowerSpectr_16sc_Sfs), with(zelsPowerSpectr_16s_Sfs),
            [=](double re, double im) { return scaledTo<Zel16s>(power(re, im), sf, rounding::down); });
        checkComplex<Zel32sc, Zel32s>(with(zelsMagnitude_32sc_Sfs), [=](double re, double im) {
            return scaledTo<Zel32s>(std::sqrt(power(re, im)), sf);
        });
        checkComplex<Zel32sc, Zel32s>(with(zelsMagSquared_32sc32s_Sfs), [=](double re, double im) {
            return scaledTo<Zel32s>(power(re, im), sf, rounding::down);
        });
        // A fatal failure inside a helper leaves just that helper, so the loop has to stop itself
        // before the next scale factor.
        if (HasFatalFailure()) return;
    }
}

TEST(Complex, ScaledMagnitudeIgnoresTheRoundingDirection)
{
    const Zel32sc z = {2, 2};
    const Zel16sc z16 = {2, 2};
    Zel32s m;
    Zel16s m16;
    // The magnitude is the root of 8, about 2.83. Rounding downward would give 2, while the
    // expected 3 is the nearest integer. The direction is read again after the calls, since they
    // must leave it as they found it.
    const RoundingScope direction(FE_DOWNWARD);
    zelsMagnitude_32sc_Sfs(&z, &m, 1, 0);
    zelsMagnitude_16sc_Sfs(&z16, &m16, 1, 0);
    EXPECT_EQ(std::fegetround(), FE_DOWNWARD);
    EXPECT_EQ(m, 3);
    EXPECT_EQ(m16, 3);
}

// Phases of random elements, for vectors short and long. But for single precision, what is left behind groups of four
// is exact.
template <class T, class D, class Function>
void checkPhases(Function function, double tolerance)
{
    // Lengths below 4 have no full group, 4 and 64 have no remainder, and 1001 leaves a single
    // element behind 250 groups.
    for (int n : {1, 2, 3, 4, 5, 7, 64, 1001}) {
        const std::vector<T> z = random<T>(size_t(n), unsigned(n));
        const Vector<T> src(z, size_t(n) % 4);
        const Vector<D> dst(static_cast<size_t>(n), 1);
        ASSERT_EQ(function(src, dst, n), zelOk);
        for (size_t i = 0; i < z.size(); ++i) {
            const double wanted = std::atan2(double(z[i].im), double(z[i].re));
            // For n = 7 the elements 4 to 6 are behind the last full group. They must equal the
            // result of atan2 rounded to D, with a tolerance of 0.
            const bool exact = !std::is_same<T, Zel32fc>::value && i >= z.size() / 4 * 4;
            ASSERT_NEAR(double(dst.at(i)), exact ? D(wanted) : wanted, exact ? 0 : tolerance) << i << " of " << n;
        }
    }
}
// The same function for separate parts, as one for complex elements.
template <class T, class D>
auto joined(ZelStatus (*split)(const PartOf<T>*, const PartOf<T>*, D*, int))
{
    // The returned function has the signature of the complex form, so checkPhases can run the
    // split one unchanged. It spreads the elements over two vectors with different gaps before
    // each call.
    return [=](const T* z, D* d, int n) {
        const Vector<PartOf<T>> re(size_t(n), 3), im(size_t(n), 7);
        for (size_t i = 0; i < size_t(n); ++i) {
            T x;
            // Going through bytes and a local element asks no alignment of z or of the two part
            // vectors.
            std::memcpy(&x, reinterpret_cast<const char*>(z) + i * sizeof x, sizeof x);
            std::memcpy(reinterpret_cast<char*>(static_cast<PartOf<T>*>(re)) + i * sizeof x.re, &x.re, sizeof x.re);
            std::memcpy(reinterpret_cast<char*>(static_cast<PartOf<T>*>(im)) + i * sizeof x.im, &x.im, sizeof x.im);
        }
        return split(re, im, d, n);
    };
}

TEST(Complex, Phase)
{
    // Near pi, neighbouring floats are about 2.4e-7 apart and doubles about 4.4e-16, so the
    // tolerances allow some 2.5 and 16 steps.
    checkPhases<Zel32fc, Zel32f>(zelsPhase_32fc, 6e-7);
    checkPhases<Zel64fc, Zel64f>(zelsPhase_64fc, 7e-15);
    checkPhases<Zel16sc, Zel32f>(zelsPhase_16sc32f, 6e-7);
    checkPhases<Zel32fc, Zel32f>(joined<Zel32fc>(zelsPhase_32f), 6e-7);
    checkPhases<Zel64fc, Zel64f>(joined<Zel64fc>(zelsPhase_64f), 7e-15);
    checkPhases<Zel16sc, Zel32f>(joined<Zel16sc>(zelsPhase_16s32f), 6e-7);
}

TEST(Complex, PhaseOfSpecialElements)
{
    const double inf = INFINITY;
    // What a group of four gives, and a single element.
    const struct {
        // The two expectations differ in the last row alone: there a group gives +0, and a single
        // element keeps the negative sign.
        double re, im, wanted, alone;
    } cases[] = {
        {0., 0., 0., 0.},         {0., -0., 0., 0.},           {-0., 0., pi, pi},
        {-0., -0., -pi, -pi},     {1, -0., -0., -0.},          {-1, -0., -pi, -pi},
        {0., 5, pi / 2, pi / 2},  {-0., -5, -pi / 2, -pi / 2}, {0., NAN, NAN, NAN},
        {NAN, 1, NAN, NAN},       {1, NAN, NAN, NAN},          {inf, NAN, NAN, NAN},
        {1, inf, pi / 2, pi / 2}, {inf, inf, pi / 4, pi / 4},  {-inf, -inf, -3 * pi / 4, -3 * pi / 4},
        {-inf, -1, -pi, -pi},     {inf, -1, 0., -0.},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.re << ", " << c.im);
        // Element 2 is inside the group of four and element 4 is left behind it. The ordinary
        // neighbours show whether a special element disturbs the rest of its group.
        const Zel64fc z[5] = {{3, 4}, {3, 4}, {c.re, c.im}, {3, 4}, {c.re, c.im}};
        Zel64f phase[5];
        ASSERT_EQ(zelsPhase_64fc(z, phase, 5), zelOk);
        EXPECT_NEAR(phase[3], std::atan2(4., 3.), 1e-15);
        const auto check = [](double found, double wanted) {
            // NaN equals nothing, so it is tested by itself. The sign is compared separately
            // because a difference within the tolerance cannot tell -0 from +0.
            EXPECT_TRUE(std::isnan(wanted) ? std::isnan(found) : std::abs(found - wanted) < 1e-15) << found;
            EXPECT_TRUE(std::isnan(wanted) || std::signbit(found) == std::signbit(wanted)) << found;
        };
        check(phase[2], c.wanted);
        check(phase[4], c.alone);

        const Zel32fc single = {float(c.re), float(c.im)};
        Zel32f found;
        ASSERT_EQ(zelsPhase_32fc(&single, &found, 1), zelOk);
        // In single precision a NaN is expected as soon as one part is infinite, even where double
        // precision gives an angle: (1, inf) is pi / 2 above and NaN here.
        const bool none = std::isinf(c.re) || std::isinf(c.im) || std::isnan(c.wanted);
        EXPECT_TRUE(none ? std::isnan(found) : same(found, float(std::atan2(c.im, c.re)))) << found;
    }
}

TEST(Complex, ScaledPhase)
{
    // Groups of four are coarse at scale factor 0, what is left is exact.
    const Zel16s two[] = {2, 2, 2, 2, 2}, one[] = {1, 1, 1, 1, 1};
    Zel16s phase[5];
    // The phase of (2, 1) is about 0.46. The group of four is expected to give 1, and the fifth
    // element the correctly rounded 0.
    EXPECT_EQ(zelsPhase_16s_Sfs(two, one, phase, 5, 0), zelOk);
    EXPECT_EQ(std::vector<Zel16s>(phase, phase + 5), (std::vector<Zel16s>{1, 1, 1, 1, 0}));

    const int most = INT_MAX, least = INT_MIN;
    const struct {
        // Negative scale factors enlarge the result: (1, 1) with -10 is pi / 4 * 1024 = 804.2, so
        // 804. With -20 it is 823549.7, which rounds to 823550 in 32 bits and saturates at 32767
        // in 16. The extreme factors check that a phase of 0 stays 0 while others run into the
        // limits.
        int re, im, scaleFactor, wanted16, wanted32;
    } cases[] = {
        {0, 7, 0, 2, 2},
        {0, -1, 0, -2, -2},
        {-1, 0, 0, 3, 3},
        {0, 0, 0, 0, 0},
        {-1, 0, 1, 2, 2},
        {1, 1, 1, 0, 0},
        {-1, 0, 2, 0, 0},
        {-1, 0, most, 0, 0},
        {1, 1, -10, 804, 804},
        {0, -3, -10, -1608, -1608},
        {0, 0, -10, 0, 0},
        {1, 1, -20, 32767, 823550},
        {1, -1, -21, -32768, -1647099},
        {1, 1, -28, 32767, 210828714},
        {1, 1, -29, 32767, 421657428},
        {32767, 1, -29, 16385, 16385}, // a half, rounded away from zero
        {5, 0, -29, 0, 0},
        {0, -3, -2000, -32768, least},
        {-5, 0, least, 32767, most},
        {5, 0, least, 0, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.re << ", " << c.im << " with " << c.scaleFactor);
        // Five equal elements fill one group and leave one over, so both ways of computing must
        // agree on these cases. The parts in the table have to fit 16 bits, because the same
        // values feed all three functions.
        const std::vector<Zel16sc> small(5, {Zel16s(c.re), Zel16s(c.im)});
        const std::vector<Zel32sc> large(5, {c.re, c.im});
        const std::vector<Zel16s> re(5, Zel16s(c.re)), im(5, Zel16s(c.im));
        Zel16s found16[5], foundSplit[5];
        Zel32s found32[5];
        ASSERT_EQ(zelsPhase_16s_Sfs(re.data(), im.data(), foundSplit, 5, c.scaleFactor), zelOk);
        ASSERT_EQ(zelsPhase_16sc_Sfs(small.data(), found16, 5, c.scaleFactor), zelOk);
        ASSERT_EQ(zelsPhase_32sc_Sfs(large.data(), found32, 5, c.scaleFactor), zelOk);
        for (int i = 0; i < 5; ++i) {
            EXPECT_EQ(found16[i], c.wanted16) << i;
            EXPECT_EQ(foundSplit[i], c.wanted16) << i;
            EXPECT_EQ(found32[i], c.wanted32) << i;
        }
    }
}

TEST(Complex, CartToPolar)
{
    // Nine elements make two groups of four and a remainder. The outputs start as 7, so an element
    // that is not written shows up in the comparison with the separate functions.
    const std::vector<Zel32fc> z = random<Zel32fc>(9);
    std::vector<Zel32f> magnitudes(9), phases(9), magn(9, 7), phase(9, 7);
    zelsMagnitude_32fc(z.data(), magnitudes.data(), 9);
    zelsPhase_32fc(z.data(), phases.data(), 9);
    EXPECT_EQ(zelsCartToPolar_32fc(z.data(), magn.data(), phase.data(), 9), zelOk);
    EXPECT_EQ(magn, magnitudes);
    EXPECT_EQ(phase, phases);

    // One result comes although there is no place for the other.
    std::fill(phase.begin(), phase.end(), 7.f);
    // The call reports the null pointer but still has to fill the output it was given, whichever
    // of the two is missing.
    EXPECT_EQ(zelsCartToPolar_32fc(z.data(), nullptr, phase.data(), 9), zelErrNullPtr);
    EXPECT_EQ(phase, phases);
    std::fill(magn.begin(), magn.end(), 7.f);
    EXPECT_EQ(zelsCartToPolar_32fc(z.data(), magn.data(), nullptr, 9), zelErrNullPtr);
    EXPECT_EQ(magn, magnitudes);
    EXPECT_EQ(zelsCartToPolar_32fc(z.data(), magn.data(), phase.data(), 0), zelErrSize);

    const Zel64f re = 3, im = 4;
    Zel64f m, p;
    EXPECT_EQ(zelsCartToPolar_64f(&re, &im, &m, &p, 1), zelOk);
    EXPECT_EQ(m, 5);
    EXPECT_DOUBLE_EQ(p, std::atan2(4., 3.));

    const Zel16sc x = {3, 4};
    Zel16s m16 = 7, p16 = 7;
    // The fixed-point form treats its outputs differently: without a place for the magnitude the
    // phase is not written either, but without one for the phase the magnitude still comes.
    EXPECT_EQ(zelsCartToPolar_16sc_Sfs(&x, nullptr, &p16, 1, 0, -10), zelErrNullPtr);
    EXPECT_EQ(p16, 7);
    EXPECT_EQ(zelsCartToPolar_16sc_Sfs(&x, &m16, nullptr, 1, 0, -10), zelErrNullPtr);
    EXPECT_EQ(m16, 5);
    // Each output has its own scale factor. The magnitude 5 is doubled by -1, and the phase 0.9273
    // times 1024 is 949.6, which rounds to 950.
    EXPECT_EQ(zelsCartToPolar_16sc_Sfs(&x, &m16, &p16, 1, -1, -10), zelOk);
    EXPECT_EQ(m16, 10);
    EXPECT_EQ(p16, 950);
}

// Both outputs of a conversion from polar form, for complex elements and for separate parts.
template <class T>
std::vector<T> toCart(const std::vector<PartOf<T>>& magn, const std::vector<PartOf<T>>& phase)
{
    using P = PartOf<T>;
    const size_t n = magn.size();
    // Every vector gets another gap, so no two of them share the same offset.
    const Vector<P> m(magn, 1), p(phase, 2), re(n, 3), im(n, 4);
    const Vector<T> z(n, 5);
    if constexpr (std::is_same<P, float>::value) {
        EXPECT_EQ(zelsPolarToCart_32fc(m, p, z, int(n)), zelOk);
        EXPECT_EQ(zelsPolarToCart_32f(m, p, re, im, int(n)), zelOk);
    } else {
        EXPECT_EQ(zelsPolarToCart_64fc(m, p, z, int(n)), zelOk);
        EXPECT_EQ(zelsPolarToCart_64f(m, p, re, im, int(n)), zelOk);
    }
    for (size_t i = 0; i < n; ++i) {
        const T parts = {re.at(i), im.at(i)};
        // Complex and split outputs must agree with each other. Elements whose split real part is
        // NaN are left out of this comparison; callers test those themselves.
        EXPECT_TRUE(same(z.at(i), parts) || std::isnan(parts.re)) << "element " << i << " of " << n;
    }
    return z.values();
}

// Random phases up to a limit, in vectors short and long.
template <class T>
void checkToCart(double limit, double tolerance)
{
    for (size_t n : {1, 3, 8, 700}) {
        std::vector<PartOf<T>> magn(n, 2), phase = random<PartOf<T>>(n, unsigned(n));
        // The product is rounded to the element type here, and the expected sine and cosine are
        // then taken of that stored phase. At large limits the rounding alone would otherwise move
        // the angle noticeably.
        for (auto& p : phase) p = PartOf<T>(p * limit);
        const std::vector<T> z = toCart<T>(magn, phase);
        for (size_t i = 0; i < n; ++i) {
            ASSERT_NEAR(z[i].re, 2 * std::cos(double(phase[i])), tolerance) << phase[i];
            ASSERT_NEAR(z[i].im, 2 * std::sin(double(phase[i])), tolerance) << phase[i];
        }
    }
}

TEST(Complex, PolarToCart)
{
    // The tolerance does not simply grow with the limit: it is widest for phases up to 2e4 and as
    // tight for 3e38 as for 4.
    checkToCart<Zel32fc>(4, 4e-7);
    checkToCart<Zel32fc>(2e4, 7e-3); // next to its zeros, the cosine may have the wrong sign
    checkToCart<Zel32fc>(3e38, 4e-7);
    checkToCart<Zel64fc>(4, 1e-12);
    checkToCart<Zel64fc>(1e15, 1e-6);

    // Both zeros are expected to give the same element, with a real part one float step below 1.
    // The third phase is about 2e-6 above 10.5 pi, where the cosine is close to -2e-6; the
    // expected value has that size with the opposite sign.
    const std::vector<Zel32fc> z = toCart<Zel32fc>({1, 1, 1, 1, 1}, {0.f, -0.f, 32.986725f, INFINITY, NAN});
    const Zel32fc one = {0.99999994f, 0.f};
    EXPECT_TRUE(same(z[0], one));
    EXPECT_TRUE(same(z[1], one));
    EXPECT_EQ(z[2].re, 1.990823e-06f);
    EXPECT_TRUE(std::isnan(z[3].re) && std::isnan(z[3].im));
    EXPECT_TRUE(std::isnan(z[4].re) && std::isnan(z[4].im));
    EXPECT_EQ(toCart<Zel64fc>({1}, {0})[0].re, 1.0000000000002465);
}

TEST(Complex, PolarToCartInFixedPoint)
{
    // With 13 fractional bits pi is 25736 and pi / 2 is 12868. Turning -32768 by pi would give
    // 32768, which saturates at 32767.
    const std::vector<Zel16s> magn = {32767, -32768, 1000, 1000, 0, 1000}, phase = {0, 25736, 12868, -12868, 5, 25736};
    const std::vector<Zel16sc> wanted = {{32767, 0}, {32767, 0}, {0, 1000}, {0, -1000}, {0, 0}, {-1000, 0}};
    std::vector<Zel16sc> z(6);
    EXPECT_EQ(zelsPolarToCart_16sc(magn.data(), phase.data(), 13, z.data(), 6), zelOk);
    for (size_t i = 0; i < 6; ++i) EXPECT_TRUE(same(z[i], wanted[i])) << i << ": " << z[i].re << ", " << z[i].im;
    // The number of fractional bits is checked like a length: 16 and -1 are both refused for
    // 16-bit phases.
    EXPECT_EQ(zelsPolarToCart_16sc(magn.data(), phase.data(), 16, z.data(), 6), zelErrSize);
    EXPECT_EQ(zelsPolarToCart_16sc(magn.data(), phase.data(), -1, z.data(), 6), zelErrSize);

    // The largest magnitude keeps its sign when it is turned about.
    const Zel32s magn32[] = {INT_MIN, INT_MAX, INT_MIN}, phase32[] = {1686629713, 1686629713, 0};
    Zel32sc z32[3];
    // With 29 fractional bits 1686629713 is pi. Turning INT_MIN gives 2^31, which saturates at
    // INT_MAX, while a phase of 0 returns INT_MIN unchanged.
    EXPECT_EQ(zelsPolarToCart_32sc(magn32, phase32, 29, z32, 3), zelOk);
    EXPECT_EQ(z32[0].re, INT_MAX);
    EXPECT_EQ(z32[1].re, -INT_MAX);
    EXPECT_EQ(z32[2].re, INT_MIN);
    EXPECT_EQ(zelsPolarToCart_32sc(magn32, phase32, 32, z32, 3), zelErrSize);

    const Zel16s half[] = {5, -5, 32767}, zero[] = {0, 0, 0};
    EXPECT_EQ(zelsPolarToCart_16sc_Sfs(half, zero, z.data(), 3, 1, 0), zelOk); // halves go away from zero
    EXPECT_EQ(z[0].re, 3);
    EXPECT_EQ(z[1].re, -3);
    // The smallest factor scales -5 far beyond the range, so it ends at the lower limit.
    EXPECT_EQ(zelsPolarToCart_16sc_Sfs(half, zero, z.data(), 3, INT_MIN, 0), zelOk);
    EXPECT_EQ(z[1].re, -32768);
    // The magnitude factor -4 turns 5 into 80. The phase factor INT_MAX shrinks the phase to
    // nothing, so the full magnitude remains in the real part.
    EXPECT_EQ(zelsPolarToCart_16sc_Sfs(half, half, z.data(), 3, -4, INT_MAX), zelOk);
    EXPECT_EQ(z[0].re, 80);
}

TEST(Complex, DemodulateFM)
{
    // Feeds the signal in pieces of a given length. before is a copy private to the run; each call
    // replaces it with the last sample of its piece, which the next call starts from.
    const auto run = [](const std::vector<Zel16sc>& z, Zel16sc before, bool inPlace, size_t piece) {
        std::vector<Zel16s> re, im, dst(z.size());
        for (Zel16sc x : z) re.push_back(x.re), im.push_back(x.im);
        for (size_t i = 0; i < z.size(); i += piece) {
            const size_t n = std::min(piece, z.size() - i);
            // In place, the results overwrite the real parts that were just read. That the last
            // sample is still handed on correctly is checked against z, which is not touched.
            Zel16s* d = inPlace ? re.data() : dst.data();
            EXPECT_EQ(zelsDemodulateFM_CToR_16s(&re[i], &im[i], d + i, int(n), &before), zelOk);
            EXPECT_TRUE(same(before, z[i + n - 1]));
        }
        return inPlace ? re : dst;
    };
    const std::vector<Zel16sc> z = samples<Zel16sc>(100, 3);
    const std::vector<Zel16s> wanted = run(z, z[7], false, 100);
    Zel16sc before = z[7];
    // The model multiplies each sample by the conjugate of its predecessor and takes the angle of
    // the product, which is the phase step between them. The increment hands the current sample on
    // as the next predecessor.
    for (size_t i = 0; i < z.size(); before = z[i++]) {
        const double re = double(z[i].re) * before.re + double(z[i].im) * before.im;
        const double im = double(z[i].im) * before.re - double(z[i].re) * before.im;
        // A phase of pi comes out just below it; -32768 is taken for -32767 in one of the products.
        const double a = std::atan2(im, re) * 32768 / pi;
        // A phase of pi corresponds to 32768, which 16 bits cannot hold, hence the limit of 32767.
        ASSERT_NEAR(wanted[i], std::min(a, 32767.), 1.1) << i;
    }
    // However the signal is cut, the result must equal that of the single call with 100 samples,
    // both in place and apart.
    for (size_t piece : {1, 3, 4, 8, 9, 100})
        for (bool inPlace : {false, true}) EXPECT_EQ(run(z, z[7], inPlace, piece), wanted) << piece << inPlace;

    // Three quarter turns give 16384 each, the half turn from (-1000, 0) to (1000, 0) saturates at
    // 32767, and a zero sample has phase 0.
    EXPECT_EQ(run({{1000, 0}, {0, 1000}, {-1000, 0}, {1000, 0}, {0, 0}}, {0, -1000}, false, 5),
              (std::vector<Zel16s>{16384, 16384, 16384, 32767, 0}));
    // The two products add up to 2^31, one more than a signed 32-bit integer holds. The phase must
    // still be 0.
    EXPECT_EQ(run({{-32768, -32768}}, {-32768, -32768}, false, 1)[0], 0);
}

TEST(Complex, Preemphasize)
{
    for (size_t n = 1; n < 40; ++n) {
        const std::vector<Zel32f> x = random<Zel32f>(n, unsigned(n));
        const Vector<Zel32f> y(x, n % 5);
        // The function works in place, but each element needs its predecessor as it was before the
        // call. The expected values are therefore computed from the untouched x. The first element
        // has no predecessor and stays as it is.
        ASSERT_EQ(zelsPreemphasize_32f(y, int(n), 0.95f), zelOk);
        const std::vector<Zel16s> x16 = elements<Zel16s>(n, unsigned(n));
        const Vector<Zel16s> y16(x16, n % 7);
        ASSERT_EQ(zelsPreemphasize_16s(y16, int(n), 0.5f), zelOk);
        for (size_t i = 0; i < n; ++i) {
            ASSERT_EQ(y.at(i), x[i] - (i ? x[i - 1] * 0.95f : 0)) << i;
            // In the default rounding mode nearbyint takes halves to the even neighbour, and the
            // factor 0.5 produces many: 3 after 1 gives 2.5, so 2.
            const float wanted = std::nearbyint(x16[i] - (i ? x16[i - 1] * 0.5f : 0));
            ASSERT_EQ(y16.at(i), std::min(std::max(wanted, -32768.f), 32767.f)) << i;
        }
    }
    // The difference is about 1e30, far outside the integer range, and has to saturate instead of
    // wrapping.
    Zel16s x[] = {-1, 1};
    EXPECT_EQ(zelsPreemphasize_16s(x, 2, 1e30f), zelOk);
    EXPECT_EQ(x[1], 32767);
}

TEST(Complex, FindNearest)
{
    const struct {
        std::vector<Zel16u> table;
        Zel16u val;
        // The tables ascend. A value halfway between two entries goes to the lower one: 15 gives
        // index 0 and 16 gives index 1. Values beyond the ends take the nearest end. Among equal
        // entries the index depends on the table: 0 for {5, 5, 7} but 2 for {3, 5, 5, 7}.
        int index;
    } cases[] = {
        {{10, 20, 30}, 0, 0},        {{10, 20, 30}, 15, 0},  {{10, 20, 30}, 16, 1},  {{10, 20, 30}, 25, 1},
        {{10, 20, 30}, 26, 2},       {{10, 20, 30}, 30, 2},  {{5, 5, 7}, 5, 0},      {{3, 5, 5, 7}, 5, 2},
        {{3, 5, 5, 7}, 6, 2},        {{0, 65535}, 32767, 0}, {{0, 65535}, 32768, 1}, {{9}, 3, 0},
        {{1, 2, 3, 4, 9}, 65535, 4},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.val << " among " << c.table.size() << " from " << c.table[0]);
        // The same vector is source and destination, so each value is replaced by the entry found
        // for it.
        const Vector<Zel16u> table(c.table, 1), vals(std::vector<Zel16u>{c.val, c.val}, 1);
        const Vector<Zel32s> indices(2, 1);
        ASSERT_EQ(zelsFindNearest_16u(vals, vals, indices, 2, table, int(table.size())), zelOk);
        Zel16u val;
        Zel32s index;
        ASSERT_EQ(zelsFindNearestOne_16u(c.val, &val, &index, table, int(table.size())), zelOk);
        EXPECT_EQ(index, c.index);
        EXPECT_EQ(indices.at(1), c.index);
        EXPECT_EQ(val, c.table[size_t(index)]);
        EXPECT_EQ(vals.at(1), val);
        EXPECT_EQ(zelsFindNearest_16u(vals, vals, indices, 2, table, 0), zelErrSize);
    }
}

TEST(Complex, PackBits)
{
    // The engine has a fixed seed, so each run packs the same values and widths.
    std::mt19937 engine(1);
    for (int n = 1; n < 60; ++n) {
        std::vector<Zel32u> src;
        std::vector<int> widths;
        std::vector<bool> bits; // with those that stay in front
        const int offset = int(engine() % 20);
        // The destination is filled with 0xA5, and the bits in front of the offset must survive.
        // The shift binds tighter than &, so this reads bit 7 - i. Only offset % 8 counts: an
        // offset of 19 starts at the fourth bit of the first byte.
        for (int i = 0; i < offset % 8; ++i) bits.push_back(0xA5 << i & 0x80);
        bool odd = false;
        for (int i = 0; i < n; ++i) {
            src.push_back(Zel32u(engine()));
            // Widths are mostly 0 to 32, with an occasional 40 added or subtracted to leave that
            // range.
            widths.push_back(int(engine() % 33) + (engine() % 50 == 0 ? 40 : 0) - (engine() % 50 == 0 ? 40 : 0));
            // Widths outside the range are clamped and the value is still packed, but the call has
            // to return the warning if this happened even once.
            const int w = std::min(std::max(widths.back(), 0), 32);
            odd = odd || w != widths.back();
            // The low w bits go out highest first, so a width of 3 and a value of 5 give 1, 0, 1.
            for (int k = w; k-- > 0;) bits.push_back(src.back() >> k & 1);
        }
        // The count has to be taken before the padding below, which adds the bits of the last byte
        // that must stay unchanged.
        const int count = int(bits.size()) - offset % 8;
        while (bits.size() % 8 != 0) bits.push_back(0xA5 << bits.size() % 8 & 0x80);

        // The destination has just the bytes that the bits need, with none to spare.
        const Vector<Zel8u> dst(std::vector<Zel8u>(bits.size() / 8, 0xA5));
        int found = -1;
        ASSERT_EQ(zelsPackBits_32u8u(src.data(), widths.data(), n, dst, offset, &found), odd ? zelWarnBitWidth : zelOk);
        ASSERT_EQ(found, count);
        for (size_t i = 0; i < bits.size(); ++i)
            ASSERT_EQ(dst.at(i / 8) >> (7 - i % 8) & 1, bits[i]) << i << " of " << n;
    }

    // A count that no int holds is refused before anything is written.
    const std::vector<int> widths((1 << 26) + 1, 32);
    const Zel32u* const src = reinterpret_cast<const Zel32u*>(widths.data());
    Zel8u dst = 7;
    int count = 7;
    EXPECT_EQ(zelsPackBits_32u8u(src, widths.data(), int(widths.size()), &dst, 0, &count), zelErrSize);
    // A negative offset is refused with the same status, and dst and count keep their 7.
    EXPECT_EQ(zelsPackBits_32u8u(src, widths.data(), 1, &dst, -1, &count), zelErrSize);
    EXPECT_EQ(dst, 7);
    EXPECT_EQ(count, 7);
}

TEST(Complex, ChecksPointersThenLength)
{
    Zel32f x[4] = {1, 2, 3, 4};
    Zel32fc z[2] = {{5, 6}, {7, 8}};
    // A null pointer is reported even though the length is bad as well.
    EXPECT_EQ(zelsConj_32fc(nullptr, z, 0), zelErrNullPtr);
    EXPECT_EQ(zelsConj_32fc(z, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(zelsConj_32fc_I(z, 0), zelErrSize);
    EXPECT_EQ(zelsFlip_32f(nullptr, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(zelsFlip_32f(x, x, 0), zelErrSize);
    EXPECT_EQ(zelsConjPack_32fc(nullptr, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(zelsConjPack_32fc_I(z, -1), zelErrSize);
    EXPECT_EQ(zelsCplxToReal_32fc(z, x, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(zelsRealToCplx_32f(x, x, nullptr, 0), zelErrNullPtr);
    // The destination is checked first, then the length, then the sources. With a valid length two
    // null sources are an error, although one alone is allowed.
    EXPECT_EQ(zelsRealToCplx_32f(nullptr, nullptr, z, 0), zelErrSize); // here the sources come last
    EXPECT_EQ(zelsRealToCplx_32f(nullptr, nullptr, z, 1), zelErrNullPtr);
    EXPECT_EQ(x[0], 1);
    EXPECT_EQ(z[0].re, 5);
}

} // namespace
