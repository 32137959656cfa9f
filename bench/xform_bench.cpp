// Cosine and Hilbert transforms beside FFTW, wavelet banks and the Haar transform beside plain loops.
#include <algorithm>
#include <numeric>
#include <string>

#ifdef ZB_FFTW
#include <fftw3.h>
#endif

#include "bench/bench.h"

namespace {

// An everyday length beside 1024, for equally many values.
zb::Suite dctLengths("dct", [] {
    // 2048 values cover the longest length below, and each transform reads from the start of src,
    // so the buffers never need lcm-many values.
    std::vector<float> src = zb::ramp<float>(2048, -1, 1), dst = src;
    for (int n : {480, 1152, 1764}) {
        ZelsDCTFwdSpec_32f *round, *everyday;
        int sizes[2];
        zelsDCTFwdInitAlloc_32f(&round, 1024, zelHintNone);
        zelsDCTFwdInitAlloc_32f(&everyday, n, zelHintNone);
        zelsDCTFwdGetBufSize_32f(round, sizes), zelsDCTFwdGetBufSize_32f(everyday, sizes + 1);
        // Both specs take turns with one work buffer, so it has the larger of their two sizes.
        std::vector<Zel8u> work(size_t(std::max(sizes[0], sizes[1])));
        // The least common multiple is a whole number of transforms for either length: n = 480
        // gives 15360 values, which is 32 runs of 480 or 15 runs of 1024.
        const auto run = [&, values = std::lcm(n, 1024)](const ZelsDCTFwdSpec_32f* spec, int len) {
            for (int i = 0; i < values; i += len) zelsDCTFwd_32f(src.data(), dst.data(), spec, work.data());
        };
        zb::compare(
            "DCT 32f, this length : 1024", size_t(n), [&] { run(everyday, n); }, [&] { run(round, 1024); });
        zelsDCTFwdFree_32f(round), zelsDCTFwdFree_32f(everyday);
    }
});

#ifdef ZB_FFTW
// FFTW's results aren't scaled, which saves it a little.
template <class Spec>
void compareDct(const char* name, int n, fftwf_r2r_kind kind, ZelStatus (*initAlloc)(Spec**, int, ZelHint),
                ZelStatus (*getBufSize)(const Spec*, int*),
                ZelStatus (*transform)(const float*, float*, const Spec*, Zel8u*), ZelStatus (*release)(Spec*))
{
    std::vector<float> src(static_cast<size_t>(n)), dst(src.size());
    // Planning with FFTW_MEASURE overwrites both arrays, so src gets its values only afterwards.
    // FFTW_PRESERVE_INPUT matters because both sides read the same src again and again.
    const auto plan = fftwf_plan_r2r_1d(n, src.data(), dst.data(), kind, FFTW_MEASURE | FFTW_PRESERVE_INPUT);
    std::copy_n(zb::ramp<float>(src.size(), -1, 1).begin(), n, src.begin());
    Spec* spec;
    int size;
    initAlloc(&spec, n, zelHintNone);
    getBufSize(spec, &size);
    // The extra byte keeps data() from being null when the reported size is 0.
    std::vector<Zel8u> work(size_t(size) + 1);
    zb::compare(
        name, src.size(), [&] { transform(src.data(), dst.data(), spec, work.data()); }, [&] { fftwf_execute(plan); });
    release(spec);
    fftwf_destroy_plan(plan);
}

zb::Suite dct("dct", [] {
    // Powers of two come first, then mixed factors. 1001 = 7 * 11 * 13 is odd, and 1018 = 2 * 509
    // contains a large prime.
    for (int n : {8,     16, 32, 64, 128, 256, 512,  1024, 2048, 4096, 8192,
                  16384, 12, 30, 40, 480, 960, 1000, 1152, 1764, 1001, 1018}) {
        compareDct("DCT forward 32f / FFTW", n, FFTW_REDFT10, zelsDCTFwdInitAlloc_32f, zelsDCTFwdGetBufSize_32f,
                   zelsDCTFwd_32f, zelsDCTFwdFree_32f);
        compareDct("DCT inverse 32f / FFTW", n, FFTW_REDFT01, zelsDCTInvInitAlloc_32f, zelsDCTInvGetBufSize_32f,
                   zelsDCTInv_32f, zelsDCTInvFree_32f);
    }
});

// The FFTW side builds the analytic signal by hand: real spectrum, positive frequencies doubled,
// negative ones cleared, then a complex inverse in place.
void compareHilbert(int n)
{
    std::vector<float> src(static_cast<size_t>(n));
    std::vector<Zel32fc> dst(src.size());
    const auto z = reinterpret_cast<fftwf_complex*>(dst.data());
    const auto forward = fftwf_plan_dft_r2c_1d(n, src.data(), z, FFTW_MEASURE);
    const auto inverse = fftwf_plan_dft_1d(n, z, z, FFTW_BACKWARD, FFTW_MEASURE);
    // Has to follow both plans, since measuring them destroys the contents of src and dst.
    std::copy_n(zb::ramp<float>(src.size(), -1, 1).begin(), n, src.begin());
    ZelsHilbertSpec_32f32fc* spec;
    zelsHilbertInitAlloc_32f32fc(&spec, n, zelHintNone);
    zb::compare(
        "Hilbert 32f / FFTW", src.size(), [&] { zelsHilbert_32f32fc(src.data(), dst.data(), spec); },
        [&] {
            fftwf_execute(forward);
            // FFTW's inverse isn't scaled, so 1/n is folded into the weights. Bins 0 and n/2 have
            // no mirrored partner and aren't doubled: for n = 64 they get 1/64, bins 1 to 31 get
            // 1/32.
            const float share = 1.0f / float(n);
            for (int k = 0; k <= n / 2; ++k)
                for (float& part : z[k]) part *= k == 0 || 2 * k == n ? share : 2 * share;
            // The real transform writes only bins 0 to n/2. The rest still holds the previous
            // inverse's output, because that ran in place.
            std::fill(dst.begin() + n / 2 + 1, dst.end(), Zel32fc{});
            fftwf_execute(inverse);
        });
    zelsHilbertFree_32f32fc(spec);
    fftwf_destroy_plan(forward);
    fftwf_destroy_plan(inverse);
}

zb::Suite hilbert("hilbert", [] {
    for (int n : {64, 1000, 1024}) compareHilbert(n);
});
#endif

// The plain loops find the samples of earlier calls in front of their arrays.
void compareBanks(int len, int pairs)
{
    const std::vector<float> taps = zb::ramp<float>(size_t(2 * len), -1, 1);
    // The len extra values in front are the history: with 4 taps, m = 0 reads x[0] down to x[-3].
    std::vector<float> signal = zb::ramp<float>(size_t(2 * pairs + len), -1, 1), lowBand = signal, highBand = signal;
    std::vector<float> joined = signal;
    const float *h = taps.data(), *g = h + len, *x = signal.data() + len;
    float *low = lowBand.data() + len, *high = highBand.data() + len, *y = joined.data();
    const std::string suffix = "_32f, " + std::to_string(len) + " taps";

    ZelsWTFwdState_32f* forward;
    zelsWTFwdInitAlloc_32f(&forward, h, len, 0, g, len, 0);
    zb::compare(("WTFwd" + suffix).c_str(), size_t(pairs), [=] { zelsWTFwd_32f(x, low, high, pairs, forward); },
                [=] {
                    for (int m = 0; m < pairs; ++m) {
                        float a = 0, b = 0;
                        for (int k = 0; k < len; ++k) a += h[k] * x[2 * m - k], b += g[k] * x[2 * m - k];
                        low[m] = a, high[m] = b;
                    }
                });
    zelsWTFwdFree_32f(forward);

    ZelsWTInvState_32f* inverse;
    zelsWTInvInitAlloc_32f(&inverse, h, len, 0, g, len, 0);
    zb::compare(("WTInv" + suffix).c_str(), size_t(pairs), [=] { zelsWTInv_32f(low, high, pairs, y, inverse); },
                [=] {
                    // Upsampling puts a zero after each band value, so even outputs meet only even
                    // taps and odd outputs only odd ones. That leaves len / 2 products per band
                    // and output, and needs an even len.
                    for (int m = 0; m < pairs; ++m) {
                        float even = 0, odd = 0;
                        for (int k = 0; k < len / 2; ++k) {
                            even += h[2 * k] * low[m - k] + g[2 * k] * high[m - k];
                            odd += h[2 * k + 1] * low[m - k] + g[2 * k + 1] * high[m - k];
                        }
                        y[2 * m] = even, y[2 * m + 1] = odd;
                    }
                });
    zelsWTInvFree_32f(inverse);
}

Zel16s limited(int x) { return Zel16s(std::clamp(x, -32768, 32767)); }

void compareHaar(int len)
{
    std::vector<Zel16s> signal = zb::ramp<Zel16s>(size_t(len), -30000, 30000), bands = signal;
    Zel16s *x = signal.data(), *low = bands.data(), *high = low + len / 2;
    const auto forward = [=](int shift) {
        // Divides by 2^shift, rounding halves to even: with shift 1, 3 becomes 2 and 5 becomes 2
        // as well. The shift must be at least 1. Clamping still matters, as a difference of 65535
        // rounds to 32768.
        const auto scaled = [=](int v) { return limited((v + (1 << (shift - 1)) - 1 + (v >> shift & 1)) >> shift); };
        for (int k = 0; k < len / 2; ++k) {
            const int a = x[2 * k], b = x[2 * k + 1];
            low[k] = scaled(a + b), high[k] = scaled(b - a);
        }
    };
    zb::compare(
        "WTHaarFwd_16s", signal.size(), [=] { zelsWTHaarFwd_16s(x, len, low, high); }, [=] { forward(1); });
    // The Haar step itself halves, so a scale factor of 2 makes a total shift of 3.
    zb::compare(
        "WTHaarFwd_16s_Sfs", signal.size(), [=] { zelsWTHaarFwd_16s_Sfs(x, len, low, high, 2); }, [=] { forward(3); });
    zb::compare(
        "WTHaarInv_16s", signal.size(), [=] { zelsWTHaarInv_16s(low, high, x, len); },
        [=] {
            // Half the sum minus half the difference gives a, their sum gives b: 10 and 16 become
            // 13 and 3, then 10 and 16 again. Odd sums lose their half: 1 and 2 become 2 and 0,
            // then 2 and 2.
            for (int k = 0; k < len / 2; ++k) {
                const int a = low[k], b = high[k];
                x[2 * k] = limited(a - b), x[2 * k + 1] = limited(a + b);
            }
        });
}

zb::Suite wavelets("wavelet", [] {
    // Every tap count here is even, as the plain inverse loop requires.
    for (int pairs : {32, 2048})
        for (int len : {4, 8, 20}) compareBanks(len, pairs);
    for (int len : zb::lengths) compareHaar(len);
});

} // namespace
