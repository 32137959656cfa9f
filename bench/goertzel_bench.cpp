// The Goertzel filters beside the textbook recurrence, run once for each frequency.
#include <cmath>
#include <complex>

#include "bench/bench.h"

// T is real or complex.
template <class R, class T>
__attribute__((noinline)) static void textbook(const T* x, int n, R frequency, std::complex<R>* y)
{
    // Cosine and sine of the angle per sample are computed once. The loop needs the cosine alone,
    // and the complex factor is applied after it.
    const R c = R(std::cos(2 * M_PI * frequency)), s = R(std::sin(2 * M_PI * frequency));
    T last = 0, before = 0;
    for (int i = 0; i < n; ++i) {
        // Built from the two latest values, which are shifted only afterwards.
        const T next = x[i] + 2 * c * last - before;
        before = last, last = next;
    }
    *y = std::complex<R>(c, s) * last - before;
}

// Model is named by the caller as the sample type for textbook; the other types follow from the
// functions.
template <class Model, class T, class C, class R>
static void measure(const char* name, ZelStatus (*one)(const T*, int, C*, R), const char* nameOfTwo,
                    ZelStatus (*two)(const T*, int, C*, const R*))
{
    for (int n : {208, 4096}) {
        // Twice n reals are enough for n complex samples. Real filters read the first half.
        const std::vector<R> values = zb::ramp<R>(2 * n, -1, 1);
        const T* x = reinterpret_cast<const T*>(values.data());
        const R f[] = {R(0.1), R(0.15)};
        C y[2];
        const auto plain = [&](int k) {
            textbook(reinterpret_cast<const Model*>(x), n, f[k], reinterpret_cast<std::complex<R>*>(y + k));
        };
        zb::compare(
            name, n, [&] { one(x, n, y, f[0]); }, [&] { plain(0); });
        // The library handles both frequencies in one call, while the plain side passes over the
        // signal twice.
        zb::compare(
            nameOfTwo, n, [&] { two(x, n, y, f); }, [&] { plain(0), plain(1); });
    }
}

static zb::Suite suite("goertzel", [] {
    measure<float>("Goertz_32f", zelsGoertz_32f, "GoertzTwo_32f", zelsGoertzTwo_32f);
    measure<std::complex<float>>("Goertz_32fc", zelsGoertz_32fc, "GoertzTwo_32fc", zelsGoertzTwo_32fc);
    measure<double>("Goertz_64f", zelsGoertz_64f, "GoertzTwo_64f", zelsGoertzTwo_64f);
    measure<std::complex<double>>("Goertz_64fc", zelsGoertz_64fc, "GoertzTwo_64fc", zelsGoertzTwo_64fc);
});
