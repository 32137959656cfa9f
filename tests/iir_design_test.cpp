// The design of IIR filters.
#include <algorithm>
#include <cmath>
#include <complex>

#include "tests/support/zt.h"

namespace {

using Taps = std::vector<double>;
using Complex = std::complex<double>;

// A ripple of 0 stands for Butterworth.
Taps designed(bool highpass, double rFreq, double ripple, int order)
{
    const zt::Vector<double> taps(2 * size_t(order) + 2, size_t(order % 2));
    const int type = ripple > 0 ? zelIirFilterTypeChebyshev1 : zelIirFilterTypeButterworth;
    EXPECT_EQ((highpass ? zelsIIRGenHighpass_64f : zelsIIRGenLowpass_64f)(rFreq, ripple, order, taps, type), zelOk);
    return taps.values();
}

// From the poles in closed form
std::vector<Complex> denominator(bool highpass, double rFreq, double ripple, int order)
{
    // A mu of 0 makes the height 1 below, so Butterworth poles lie on a circle. With ripple they
    // lie on an ellipse: 1 dB at order 2 gives asinh(1.965) / 2, about 0.714.
    const double mu = ripple > 0 ? std::asinh(1 / std::sqrt(std::pow(10, ripple / 10) - 1)) / order : 0;
    const double width = ripple > 0 ? std::sinh(mu) : 1, height = std::cosh(mu), warped = std::tan(M_PI * rFreq);
    std::vector<Complex> a = {1};
    for (int k = 0; k < order; ++k) {
        const double angle = M_PI * (k + 0.5) / order;
        // The sine is positive for these angles, so p lies in the left half plane and (1 + s) / (1
        // - s) inside the unit circle. Dividing by p instead of multiplying turns the lowpass into
        // a highpass.
        const Complex p(-width * std::sin(angle), height * std::cos(angle)), s = highpass ? warped / p : warped * p;
        a.push_back(0);
        // Multiplies the polynomial by one more factor in place. It runs downwards because a[j -
        // 1] must still be the old coefficient.
        for (size_t j = a.size() - 1; j > 0; --j) a[j] -= (1. + s) / (1. - s) * a[j - 1];
    }
    return a;
}

// Evaluates the numerator in the first half of the taps and the denominator in the second half at
// one point of the unit circle.
double gainAt(const Taps& taps, double rFreq)
{
    Complex above, below;
    for (size_t k = 0; k < taps.size() / 2; ++k) {
        const Complex delay = std::polar(1., -2 * M_PI * rFreq * double(k));
        above += taps[k] * delay;
        below += taps[taps.size() / 2 + k] * delay;
    }
    return std::abs(above / below);
}

TEST(IirDesign, HasThePolesAndTheGainOfItsPrototype)
{
    for (int order = 1; order <= 12; ++order)
        for (bool highpass : {false, true})
            for (double ripple : {0., 0.001, 1., 29.})
                for (double rFreq : {1e-16, 0.003, 0.15, 0.25, 0.33, 0.4999, 0.5 - 1e-16}) {
                    SCOPED_TRACE(testing::Message()
                                 << order << (highpass ? " high " : " low ") << rFreq << " " << ripple);
                    const Taps taps = designed(highpass, rFreq, ripple, order);
                    const std::vector<Complex> a = denominator(highpass, rFreq, ripple, order);
                    double largest = 0;
                    for (Complex tap : a) largest = std::max(largest, std::abs(tap));
                    // The poles come in conjugate pairs, so the imaginary parts cancel. The bound
                    // follows the largest tap, as poles crowded near 1 give almost binomial
                    // coefficients, up to 924 at order 12.
                    for (size_t k = 0; k < a.size(); ++k) ASSERT_NEAR(taps[a.size() + k], a[k].real(), 1e-10 * largest);
                    ASSERT_EQ(taps[a.size()], 1);
                    // Near either end of the range the sums in gainAt cancel almost completely,
                    // and the gain would be rounding noise.
                    if (rFreq < 0.1 || rFreq > 0.4) continue;

                    const double floor = std::pow(10, -ripple / 20);
                    // An odd order has full gain here and an even Chebyshev order sits at the
                    // bottom of its ripple, 0.891 for 1 dB. For Butterworth floor is 1, so both
                    // agree.
                    EXPECT_NEAR(gainAt(taps, highpass ? 0.5 : 0), order % 2 ? 1 : floor, 1e-7);
                    EXPECT_NEAR(gainAt(taps, rFreq), ripple > 0 ? floor : std::sqrt(0.5), 1e-6);
                    EXPECT_NEAR(gainAt(taps, highpass ? 0 : 0.5), 0, 1e-7);
                    // The gains are magnitudes and wouldn't notice a numerator with its sign
                    // flipped.
                    EXPECT_GT(taps[0], 0);
                }
}

TEST(IirDesign, KnownTaps)
{
    const std::pair<Taps, Taps> cases[] = {
        {designed(true, 0.25, 0, 2), {0.292893, -0.585786, 0.292893, 1, 0, 0.171573}},
        {designed(false, 0.1, 0, 2), {0.0674553, 0.134911, 0.0674553, 1, -1.14298, 0.412802}},
        {designed(false, 0.1, 1, 3), {0.0114747, 0.0344240, 0.0344240, 0.0114747, 1, -2.13779, 1.76935, -0.539758}}};
    for (const auto& [taps, expected] : cases)
        for (size_t k = 0; k < taps.size(); ++k) EXPECT_NEAR(taps[k], expected[k], 1e-5);
}

TEST(IirDesign, ATinyRippleIsTheLeastThatDoublesHold)
{
    // 10 to the power 1e-16 is stored as the next double after 1, but for 1e-300 the power is
    // exactly 1, and subtracting 1 would leave a division by 0.
    for (int order = 1; order <= 12; ++order) {
        const Taps tiny = designed(false, 0.1, 1e-300, order), least = designed(false, 0.1, 1e-15, order);
        for (size_t k = 0; k < tiny.size(); ++k) EXPECT_NEAR(tiny[k], least[k], 1e-14);
    }
}

TEST(IirDesign, OrderOfChecks)
{
    // Rows with several bad arguments fix the priority: frequency, then order, then type or
    // ripple. Type 0 ignores the ripple, so -5 passes there, and type 2 is refused whatever the
    // ripple.
    const struct {
        double rFreq, ripple;
        int order, type;
        ZelStatus status;
    } cases[] = {{0, 0, 0, 1, zelErrIirGenFreq},
                 {0.5, 1, 1, 0, zelErrIirGenFreq},
                 {NAN, 1, 1, 2, zelErrIirGenFreq},
                 {0.1, 0, 0, 1, zelErrIirGenOrder},
                 {0.1, 1, 13, 2, zelErrIirGenOrder},
                 {0.1, 0, 1, 1, zelErrIirGenRipple},
                 {0.1, 29.001, 1, 1, zelErrIirGenRipple},
                 {0.1, NAN, 1, 1, zelErrIirGenRipple},
                 {0.1, 99, 1, 2, zelErrBadArg},
                 {0.1, 1, 1, -1, zelErrBadArg},
                 {0.1, -5, 1, 0, zelOk}};
    for (auto design : {zelsIIRGenLowpass_64f, zelsIIRGenHighpass_64f}) {
        EXPECT_EQ(design(0, 0, 0, nullptr, 2), zelErrNullPtr);
        for (const auto& c : cases) {
            Taps taps(4);
            EXPECT_EQ(design(c.rFreq, c.ripple, c.order, taps.data(), c.type), c.status);
            // A refused call must leave the taps at 0. Four are enough, since the one row that
            // succeeds has order 1.
            EXPECT_EQ(taps == Taps(4), c.status != zelOk);
        }
    }
}

} // namespace
