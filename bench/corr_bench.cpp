// Convolutions, correlations, medians and sliding sums beside the loops that one would write for them.
#include <algorithm>
#include <random>
#include <string>

#include "bench/bench.h"

namespace {

// Without the period of zb::ramp, which a branch predictor learns.
template <class T>
std::vector<T> noise(size_t n)
{
    // The engine starts from its default seed on every call, so runs repeat, and a shorter vector
    // equals the start of a longer one of the same type.
    std::mt19937 engine;
    std::vector<T> v(n);
    // The remainder becomes an int before 30000 is taken off, as unsigned numbers would wrap below
    // zero. For bytes the cast keeps the value modulo 256.
    for (T& x : v) x = T(int(engine() % 60001) - 30000);
    return v;
}

std::string with(const char* name, int number) { return name + std::to_string(number); }

template <class T>
void plainConvolution(const std::vector<T>& x, const std::vector<T>& taps, std::vector<T>& y)
{
    const int xLen = int(x.size()), tapsLen = int(taps.size());
    for (int i = 0; i < xLen + tapsLen - 1; ++i) {
        T sum = 0;
        // The bounds keep both k and i - k inside their vectors, so the loop needs no tests. With
        // 4 elements and 3 taps, output 5 uses only k = 2 and x[3].
        for (int k = std::max(0, i - xLen + 1), end = std::min(tapsLen, i + 1); k < end; ++k) sum += taps[k] * x[i - k];
        y[i] = sum;
    }
}

template <class T>
void direct(const char* name, ZelStatus (*convolve)(const T*, int, const T*, int, T*, int, Zel8u*), int n, int tapsLen)
{
    // y is filled only to give it the length of a full convolution; both sides overwrite it.
    auto x = noise<T>(n), taps = noise<T>(tapsLen), y = noise<T>(n + tapsLen - 1);
    Zel8u buffer[64];
    zb::compare(
        with(name, tapsLen).c_str(), n,
        [&] { convolve(x.data(), n, taps.data(), tapsLen, y.data(), zelAlgTypeDirect, buffer); },
        [&] { plainConvolution(x, taps, y); });
}

void convolutions()
{
    for (int taps : {8, 16, 64, 256}) direct("Convolve 32f direct, taps ", zelsConvolve_32f, 4096, taps);
    // Here both operands have the same short length, so partial sums at the two ends make up
    // nearly all of the output.
    for (int n : {8, 32, 128}) direct("Convolve 32f direct, taps ", zelsConvolve_32f, n, n);
    direct("Convolve 64f direct, taps ", zelsConvolve_64f, 4096, 32);

    constexpr int n = 16384;
    // 2 * n leaves room for the longest result, n + 1024 - 1 elements.
    auto x = noise<Zel32f>(n), y = noise<Zel32f>(2 * n);
    Zel8u buffer[64];
    // Both sides are the library's: the ratio tells from how many taps on the FFT beats the direct
    // sum.
    for (int taps : {64, 128, 1024})
        zb::compare(
            with("Conv 32f FFT / direct, taps ", taps).c_str(), n,
            [&] { zelsConv_32f(x.data(), n, x.data(), taps, y.data()); },
            [&] { zelsConvolve_32f(x.data(), n, x.data(), taps, y.data(), zelAlgTypeDirect, buffer); });

    for (int taps : {11, 32})
        zb::compare(
            with("ConvBiased 32f, taps ", taps).c_str(), 160,
            [&] { zelsConvBiased_32f(x.data(), taps, x.data() + 40, 200, y.data(), 160, 40); },
            [&] {
                for (int i = 0; i < 160; ++i) {
                    float sum = 0;
                    // With 32 taps the lowest index is 40 + 0 - 31 = 9, so each output is a full
                    // sum.
                    for (int k = 0; k < taps; ++k) sum += x[k] * x[40 + i - k];
                    y[i] = sum;
                }
            });
}

void correlations()
{
    constexpr int n = 1024, lags = 100;
    auto x = noise<Zel32f>(2 * n), y = noise<Zel32f>(2 * lags);
    // The 2 * n floats are read as n pairs of re and im. Likewise y holds 100 complex lags, or
    // real ones in its first half.
    const auto* z = reinterpret_cast<const Zel32fc*>(x.data());
    zb::compare(
        "CrossCorr 32fc, 100 lags", n,
        [&] { zelsCrossCorr_32fc(z, n, z, n, reinterpret_cast<Zel32fc*>(y.data()), lags, 0); },
        [&] {
            for (int lag = 0; lag < lags; ++lag) {
                float re = 0, im = 0;
                for (int k = 0; k + lag < n; ++k) {
                    const Zel32fc a = z[k], b = z[k + lag];
                    // Adds conj(a) * b. The sum isn't divided by the number of products, which
                    // falls from 1024 at lag 0 to 925 at lag 99.
                    re += a.re * b.re + a.im * b.im, im += a.re * b.im - a.im * b.re;
                }
                y[2 * lag] = re, y[2 * lag + 1] = im;
            }
        });
    for (int count : {2, 4, 11, lags})
        zb::compare(
            with("AutoCorr 32f, lags ", count).c_str(), n, [&] { zelsAutoCorr_32f(x.data(), n, y.data(), count); },
            [&] {
                for (int lag = 0; lag < count; ++lag) {
                    float sum = 0;
                    for (int k = 0; k + lag < n; ++k) sum += x[k] * x[k + lag];
                    y[lag] = sum;
                }
            });
    // Up to 5 lags on each side are summed in double precision and in order.
    const auto signal = noise<Zel32f>(4096);
    // count is captured by value because it ends with this call, while the returned lambda runs
    // later. Ten lags run from -5 to 4, twelve from -6 to 5.
    const auto centred = [&](int count) {
        return [&, count] { zelsCrossCorr_32f(signal.data(), 4096, signal.data(), 4096, y.data(), count, -count / 2); };
    };
    // Both sides are the library's, on either side of that border, so the ratio is the time of 12
    // lags over that of 10.
    zb::compare("CrossCorr 32f, lags 10 : 12", signal.size(), centred(10), centred(12));
    auto s = noise<Zel16s>(n), t = noise<Zel16s>(lags);
    zb::compare(
        "AutoCorr 16s, lags 100", n, [&] { zelsAutoCorr_16s_Sfs(s.data(), n, t.data(), lags, 25); },
        [&] {
            for (int lag = 0; lag < lags; ++lag) {
                int64_t sum = 0;
                // One product of at most 9 * 10^8 fits an int, but 1024 of them need 64 bits.
                // Shifted by 25, the largest possible sum gives 27465, which fits 16 bits.
                for (int k = 0; k + lag < n; ++k) sum += s[k] * s[k + lag];
                t[lag] = Zel16s(sum >> 25);
            }
        });
}

template <class T>
void medians(const char* name, ZelStatus (*filter)(const T*, T*, int, int), std::initializer_list<int> masks)
{
    constexpr int n = 4096;
    for (int mask : masks) {
        // The last window starts at n - 1 and still needs mask elements, hence the longer x.
        auto x = noise<T>(n + mask), y = noise<T>(n), window = noise<T>(mask);
        zb::compare(
            with(name, mask).c_str(), n, [&] { filter(x.data(), y.data(), n, mask); },
            [&] {
                for (int i = 0; i < n; ++i) {
                    // nth_element reorders its range, so it works on a copy and leaves x whole for
                    // the next window. It puts the median in place without a full sort; the masks
                    // are odd, so mask / 2 is the middle, such as 2 for 5.
                    std::copy_n(&x[i], mask, window.begin());
                    std::nth_element(window.begin(), window.begin() + mask / 2, window.end());
                    y[i] = window[mask / 2];
                }
            });
    }
}

template <class T>
void slidingSums(const char* name, ZelStatus (*sumWindow)(const T*, Zel32f*, int, int))
{
    constexpr int n = 4096, window = 64;
    // The last step of the sliding loop reads x[n - 1 + window], one element past the last window.
    auto x = noise<T>(n + window);
    std::vector<Zel32f> y(n);
    zb::compare(
        name, n, [&] { sumWindow(x.data(), y.data(), n, window); },
        [&] {
            float sum = 0;
            for (int i = 0; i < window; ++i) sum += x[i];
            // Stores the sum before moving the window on by one element. Sums of 64 such integers
            // stay below 2^24, where floats are exact, so adding and taking away leaves no error
            // behind.
            for (int i = 0; i < n; ++i) y[i] = sum, sum += float(x[i + window] - x[i]);
        });
}

zb::Suite suite("corr", [] {
    convolutions();
    correlations();
    medians("Median 32f, mask ", zelsFilterMedian_32f, {3, 5, 7, 9, 11, 31, 101, 301});
    medians("Median 8u, mask ", zelsFilterMedian_8u, {3, 9, 11, 101});
    medians("Median 16s, mask ", zelsFilterMedian_16s, {3, 9, 11, 101});
    medians("Median 32s, mask ", zelsFilterMedian_32s, {3, 5, 7, 9, 11, 101});
    medians("Median 64f, mask ", zelsFilterMedian_64f, {3, 5, 7, 9, 11, 31, 101});
    slidingSums("SumWindow 8u", zelsSumWindow_8u32f);
    slidingSums("SumWindow 16s", zelsSumWindow_16s32f);
});

} // namespace
