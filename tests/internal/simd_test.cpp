// The pieces of the vector layer that several families lean on.
#include "tests/support/zt.h"

#include <climits>
#include <cmath>
#include <complex>

#include "simd/scale.h"
#include "simd/slide.h"

using namespace zel;

namespace {

// long double holds every int64_t, and scaling it by a power of two is exact.
template <class D, Round mode, class Rounder>
void expectScaled(Rounder round)
{
    std::vector<int64_t> values = zt::random<int64_t>(64);
    // Values at and beside 2^bit or 3 * 2^bit, with both signs, hit the ties. For bit 3 they are
    // 23, 24 and 25: divided by 16, the middle one is exactly 1.5 and the others lie just beside
    // it. The largest, 3 * 2^61, still fits.
    for (int bit = 0; bit < 63; ++bit)
        for (int64_t near : {-1, 0, 1})
            for (int64_t sign : {-1, 1}) values.push_back(sign * ((int64_t(bit % 2 ? 3 : 1) << bit) + near));
    values.insert(values.end(), {INT64_MIN, INT64_MAX});
    // The extreme factors catch a plain negation, which overflows for INT_MIN; the range to 66
    // goes past the width of a 64-bit shift.
    std::vector<int> factors = {INT_MIN, INT_MAX};
    for (int s = -66; s <= 66; ++s) factors.push_back(s);
    const long double lo = std::numeric_limits<D>::min(), hi = std::numeric_limits<D>::max();
    for (int64_t x : values)
        for (int s : factors) {
            // A positive factor divides. Clamping to 100 keeps the negation defined and changes no
            // result: by then every nonzero value either saturates or is a fraction far below one
            // half.
            const long double exact = std::ldexp((long double)x, -std::clamp(s, -100, 100));
            ASSERT_EQ((scaled<D, mode>(x, s)), D(std::clamp(round(exact), lo, hi))) << x << " by " << s;
        }
}

template <class D>
void expectScaled()
{
    // nearbyint follows the current rounding mode, so this relies on the default, ties to even.
    expectScaled<D, Round::halfEven>([](long double x) { return std::nearbyint(x); });
    expectScaled<D, Round::halfAway>([](long double x) { return std::round(x); });
    // std::round takes ties away from zero, which is wrong here for negative ones: -2.5 must
    // become -2, not -3.
    expectScaled<D, Round::halfUp>([](long double x) { return x - std::trunc(x) == -0.5 ? x + 0.5 : std::round(x); });
    expectScaled<D, Round::towardZero>([](long double x) { return std::trunc(x); });
    expectScaled<D, Round::down>([](long double x) { return std::floor(x); });
}

TEST(Scaled, IsExactForEveryFactorAndRounding)
{
    expectScaled<Zel8u>();
    expectScaled<Zel16s>();
    expectScaled<Zel64s>();
}

// Floating-point sums depend on their order, so this loop fixes it. Complex taps keep two running
// sums, one for their real and one for their imaginary parts, joined only at the end.
template <class T>
T slidingSum(const T* x, const T* taps, int step, int count)
{
    if constexpr (parts<T> == 1) {
        T sum = x[0] * taps[0];
        for (int j = 1; j < count; ++j) sum += x[j] * taps[j * step];
        return sum;
    } else {
        std::complex<Part<T>> byRe, byIm;
        for (int j = 0; j < count; ++j) {
            byRe += std::complex(x[j].re, x[j].im) * taps[j * step].re;
            byIm += std::complex(x[j].re, x[j].im) * taps[j * step].im;
        }
        return {byRe.real() - byIm.imag(), byRe.imag() + byIm.real()};
    }
}

template <class T>
void expectSlide()
{
    for (int count : {1, 2, 7})
        for (int n : {1, 3, 4, 31, 32, 63, 70})
            for (int step : {1, -1}) {
                const std::vector<T> x = zt::random<T>(n + count - 1), taps = zt::random<T>(count, 2);
                // With a step of -1 the walk starts at the last tap: for 7 taps it goes from index
                // 6 down to 0.
                const int first = step < 0 ? count - 1 : 0;
                zt::Vector<T> guarded(x), guardedTaps(taps), y(n, 1);
                slide<T>(guarded, guardedTaps + first, step, count, y, n);
                // Comes second because it destroys its input; the expected values are taken from
                // the untouched x.
                slide<T>(guarded, guardedTaps + first, step, count, guarded, n);
                for (int i = 0; i < n; ++i) {
                    const T expected = slidingSum(&x[i], &taps[first], step, count);
                    ASSERT_TRUE(zt::same(y.at(i), expected)) << count << " taps, output " << i << " of " << n;
                    ASSERT_TRUE(zt::same(guarded.at(i), expected)) << "in place";
                }
            }
}

TEST(Slide, AddsFromLeftToRightAtEveryPlace)
{
    expectSlide<Zel32f>();
    expectSlide<Zel64f>();
    expectSlide<Zel32fc>();
    expectSlide<Zel64fc>();
}

} // namespace
