#include "bench/bench.h"

// The loop that a user would write with 64-bit arithmetic.
template <class T>
static void plainScaledSum(const T* a, const T* b, T* dst, int n, int sf)
{
    const int64_t lo = std::numeric_limits<T>::min(), hi = std::numeric_limits<T>::max();
    for (int i = 0; i < n; ++i) {
        int64_t x = int64_t(a[i]) + b[i];
        x = (x + (int64_t(1) << (sf - 1)) - 1 + ((x >> sf) & 1)) >> sf;
        dst[i] = T(x < lo ? lo : x > hi ? hi : x);
    }
}

template <class T>
static void scaledSum(const char* name, ZelStatus (*add)(const T*, const T*, T*, int, int))
{
    static volatile int sf = 3;
    for (int n : zb::lengths) {
        const std::vector<T> a = zb::ramp<T>(size_t(n), 0, 127), b = zb::ramp<T>(size_t(n), 100, 0);
        std::vector<T> d(size_t(n), 0);
        zb::compare(name, size_t(n), [&] { add(a.data(), b.data(), d.data(), n, sf); },
                    [&] { plainScaledSum(a.data(), b.data(), d.data(), n, sf); });
    }
}

static zb::Suite suite("arith", [] {
    for (int n : zb::lengths) {
        const std::vector<float> a = zb::ramp<float>(size_t(n), -1, 1), b = zb::ramp<float>(size_t(n), 1, 2);
        std::vector<float> d(size_t(n), 0);
        const float *x = a.data(), *y = b.data();
        float* z = d.data();
        zb::compare("Add_32f", size_t(n), [=] { zelsAdd_32f(x, y, z, n); },
                    [=] { for (int i = 0; i < n; ++i) z[i] = x[i] + y[i]; });
    }
    scaledSum<Zel8u>("Add_8u_Sfs", zelsAdd_8u_Sfs);
    scaledSum<Zel16s>("Add_16s_Sfs", zelsAdd_16s_Sfs);
    scaledSum<Zel16u>("Add_16u_Sfs", zelsAdd_16u_Sfs);
    scaledSum<Zel32s>("Add_32s_Sfs", zelsAdd_32s_Sfs);
});
