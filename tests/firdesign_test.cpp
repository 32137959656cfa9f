// FIR filters designed by the window method.
#include <complex>

#include "tests/support/signals.h"

using namespace zt;

namespace {

// The enumerators also index `reference` in WindowsAndUnitGain, so their order and that table have
// to change together.
enum Band { lowPass, highPass, bandPass, bandStop };
constexpr Band bands[] = {lowPass, highPass, bandPass, bandStop};

// A low-pass and a high-pass take `low` only.
ZelStatus design(Band band, double low, double high, Zel64f* taps, int len, int window = -1, int normalize = 0)
{
    // `window` and `normalize` stay plain ints up to here, which lets the tests pass numbers such
    // as -1, INT32_MIN and -5.
    if (band == lowPass) return withInts(zelsFIRGenLowpass_64f)(low, taps, len, window, normalize);
    if (band == highPass) return withInts(zelsFIRGenHighpass_64f)(low, taps, len, window, normalize);
    return withInts(band == bandPass ? zelsFIRGenBandpass_64f : zelsFIRGenBandstop_64f)(low, high, taps, len, window,
                                                                                        normalize);
}

Values taps(Band band, double low, double high, int len, int window = -1, int normalize = 0)
{
    return generated<Zel64f>(
        len, [=](Zel64f* p) { return design(band, low, high, p, len, window, normalize); }, len % 8);
}

Values ideal(Band band, double low, double high, int len)
{
    Values h;
    for (int i = 0; i < len; ++i) {
        // Distance from the middle of the filter: length 5 gives 2, 1, 0, -1, -2, while an even
        // length gives halves such as 2.5 and never 0.
        const double d = (len - 1) / 2.0 - i;
        // Tap of an ideal low-pass with cutoff f, from which the other bands are put together. At
        // d == 0 the quotient would be 0 / 0, so its limit 2 f is used.
        const auto below = [=](double f) { return d == 0 ? 2 * f : sin(2 * pi * f * d) / (pi * d); };
        if (band == lowPass) h.push_back(below(low));
        // Symmetric taps of even length have no response at 0.5, so there the high-pass is
        // antisymmetric: the cosine over d changes sign across the middle. d is never 0 in that
        // branch.
        if (band == highPass) h.push_back(len % 2 ? below(0.5) - below(low) : cos(2 * pi * low * d) / (pi * d));
        if (band == bandPass) h.push_back(below(high) - below(low));
        if (band == bandStop) h.push_back(below(0.5) - below(high) + below(low));
    }
    return h;
}

TEST(FirDesign, IdealResponses)
{
    // Just below 0.25 and 0.5, the phase at which the sines start is rounded to a whole turn.
    const double cutoffs[][2] = {
        {0.1, 0.3}, {0.25, 0.26}, {std::nextafter(0.25, 0), std::nextafter(0.5, 0)}, {0.01, std::nextafter(0.25, 0)}};
    for (Band band : bands)
        for (int len : {5, 6, 7, 8, 101, 102}) {
            for (const auto& [low, high] : cutoffs)
                ASSERT_TRUE(agree(taps(band, low, high, len), ideal(band, low, high, len), 1e-14))
                    << band << " " << low;
            const double top = std::nextafter(0.5, 0);
            ASSERT_TRUE(agree(taps(lowPass, top, 0, len), ideal(lowPass, top, 0, len), 1e-14));
        }
}

TEST(FirDesign, WindowsAndUnitGain)
{
    ZelStatus (*const windows[])(Zel64f*, int) = {zelsWinBartlett_64f_I, zelsWinBlackmanOpt_64f_I, zelsWinHamming_64f_I,
                                                  zelsWinHann_64f_I};
    // Frequency at which a normalized filter has a gain of one, by band: 0.2 is the middle of the
    // band-pass from 0.1 to 0.3.
    const double reference[] = {0, 0.5, 0.2, 0};
    for (Band band : bands)
        for (int len : {20, 21, 22, 23})
            for (int window : {0, 1, 2, 3, 4, INT32_MIN}) {
                SCOPED_TRACE(testing::Message() << "band " << band << ", window " << window);
                Values wanted = taps(band, 0.1, 0.3, len);
                // Other window numbers, here 4 and INT32_MIN, must leave the taps as they are.
                if (window >= 0 && window < 4) windows[window](wanted.data(), len);
                ASSERT_EQ(taps(band, 0.1, 0.3, len, window), wanted);

                std::complex<double> response;
                for (int i = 0; i < len; ++i) response += wanted[i] * std::polar(1.0, 2 * pi * reference[band] * i);
                // The response is complex because the taps are not centred on index 0, so its
                // magnitude is what counts as gain.
                for (double& tap : wanted) tap /= std::abs(response);
                ASSERT_TRUE(agree(taps(band, 0.1, 0.3, len, window, -5), wanted, 1e-14));
            }
}

TEST(FirDesign, AGainOfZeroIsLeftAlone)
{
    // These bands are so narrow that the two sines of some cancel exactly.
    int silent = 0;
    for (int k = 1; k < 500; ++k) {
        const double low = k / 1000.0, high = std::nextafter(low, 1);
        // The length is even because an odd one has a middle tap of 2 (high - low), which would
        // not vanish.
        if (taps(bandPass, low, high, 6, zelWinHann) != Values(6)) continue;
        ++silent;
        EXPECT_EQ(taps(bandPass, low, high, 6, zelWinHann, 1), Values(6));
    }
    // Without this the test would pass even if no band had cancelled.
    EXPECT_GT(silent, 0);
}

TEST(FirDesign, FailsWithoutWriting)
{
    Values h(5, 7);
    const int held = heap::held();
    for (Band band : bands) {
        // The length is too short as well, so this also fixes that the null pointer is reported
        // first.
        EXPECT_EQ(design(band, 0, 0, nullptr, 4), zelErrNullPtr);
        EXPECT_EQ(design(band, 0.1, 0.2, h.data(), 4), zelErrSize);
        for (double bad : {0.0, 0.5, notANumber}) EXPECT_EQ(design(band, bad, 0.2, h.data(), 5), zelErrSize);
        // The next allocation fails. The designers report that as a null pointer, not as
        // zelErrMemAlloc.
        heap::failAt(1);
        EXPECT_EQ(design(band, 0.1, 0.2, h.data(), 5), zelErrNullPtr);
        heap::failAt(0);
    }
    for (Band band : {bandPass, bandStop})
        for (double bad : {0.05, 0.1, 0.5, notANumber}) EXPECT_EQ(design(band, 0.1, bad, h.data(), 5), zelErrSize);
    EXPECT_EQ(h, Values(5, 7));
    // The same buffer and length now succeed, so the refusals above were due to the bad arguments
    // and the failed allocation.
    EXPECT_EQ(design(bandPass, 0.1, 0.2, h.data(), 5), zelOk);
    EXPECT_EQ(heap::held(), held);
}

} // namespace
