// The transforms of small fixed lengths.
#include "tests/support/fourier.h"

#include "codelets/codelets.h"

using namespace zel;
using zt::Exact;
using zt::exactDft;

namespace {

// One kind of data: how its numbers lie in memory, and a codelet as a function on them.
template <class Data>
struct Layout;

template <class E, class T>
struct Layout<Interleaved<E, T>> {
    static size_t parts(int n) { return 2 * size_t(n); }
    static Exact values(const std::vector<T>& x, int n)
    {
        Exact v(n);
        for (int i = 0; i < n; ++i) v[i] = {x[2 * i], x[2 * i + 1]};
        return v;
    }
    template <class Fn, class... S>
    static void run(Fn f, const T* src, T* dst, int, S... scale)
    {
        f(reinterpret_cast<const E*>(src), reinterpret_cast<E*>(dst), scale...);
    }
    static Exact expected(const std::vector<T>& x, int n, bool inverse) { return exactDft(values(x, n), inverse); }
};

template <class T>
struct Layout<Split<T>> {
    static size_t parts(int n) { return 2 * size_t(n); }
    static Exact values(const std::vector<T>& x, int n)
    {
        Exact v(n);
        for (int i = 0; i < n; ++i) v[i] = {x[i], x[n + i]};
        return v;
    }
    template <class Fn, class... S>
    static void run(Fn f, const T* src, T* dst, int n, S... scale)
    {
        f(src, src + n, dst, dst + n, scale...);
    }
    static Exact expected(const std::vector<T>& x, int n, bool inverse) { return exactDft(values(x, n), inverse); }
};

template <class T>
struct Layout<Real<T>> {
    static size_t parts(int n) { return size_t(n); }
    static Exact values(const std::vector<T>& x, int)
    {
        Exact v;
        for (T a : x) v.push_back(a);
        return v;
    }
    template <class Fn, class... S>
    static void run(Fn f, const T* src, T* dst, int, S... scale)
    {
        f(src, dst, scale...);
    }
    static Exact expected(const std::vector<T>& x, int n, bool inverse)
    {
        const bool even = n % 2 == 0;
        Exact full(n), y;
        if (inverse) {
            full[0] = x[0];
            if (even) full[n / 2] = x[1];
            for (int k = 1; k < (n + 1) / 2; ++k) {
                full[k] = {x[2 * k - !even], x[2 * k + even]};
                full[n - k] = std::conj(full[k]);
            }
            return exactDft(full, true);
        }
        full = exactDft(values(x, n), false);
        y.push_back(full[0]);
        if (even) y.push_back(full[n / 2]);
        for (int k = 1; k < (n + 1) / 2; ++k) {
            y.push_back(full[k].real());
            y.push_back(full[k].imag());
        }
        return y;
    }
};

// Runs a codelet on vectors that start at odd places and end at unreadable pages.
template <class Data, class Fn, class... S>
std::vector<typename Data::Part> run(Fn f, const std::vector<typename Data::Part>& x, int n, S... scale)
{
    using T = typename Data::Part;
    const zt::Vector<T> src(x), dst(x.size(), 3), both(x, 4);
    Layout<Data>::run(f, src, dst, n, scale...);
    Layout<Data>::run(f, both, both, n, scale...);
    EXPECT_EQ(0, memcmp(dst.values().data(), both.values().data(), x.size() * sizeof(T))) << n << " in place";
    return dst.values();
}

template <class Data, class Plain, class Scaled>
void check(Plain plain, Scaled scaled, int n, bool inverse, const char* what)
{
    using T = typename Data::Part;
    SCOPED_TRACE(testing::Message() << what << " n = " << n << (inverse ? " inverse" : " forward"));
    const std::vector<T> x = zt::random<T>(Layout<Data>::parts(n), n);
    const std::vector<T> y = run<Data>(plain, x, n), z = run<Data>(scaled, x, n, T(0.37));
    const Exact want = Layout<Data>::expected(x, n, inverse), got = Layout<Data>::values(y, n),
                gotScaled = Layout<Data>::values(z, n);
    const double tolerance = 10 * std::numeric_limits<T>::epsilon();
    for (int k = 0; k < n; ++k) {
        EXPECT_LT(std::abs(got[k] - want[k]), tolerance) << "result " << k;
        EXPECT_LT(std::abs(gotScaled[k] - want[k] * (long double)T(0.37)), tolerance) << "scaled result " << k;
    }
}

// Calls f(plain, scaled, n, inverse) for each codelet, those of the order tables included.
template <class Data, int Variant, class F>
void forEach(F f)
{
    using C = Codelets<Data, Variant>;
    for (int n = 1; n <= 16; ++n) {
        f(C::dftFwd[n - 1], C::dftFwdScaled[n - 1], n, false);
        f(C::dftInv[n - 1], C::dftInvScaled[n - 1], n, true);
    }
    for (int order = 0; order <= 5; ++order) {
        if (!C::fftFwd[order]) continue;
        f(C::fftFwd[order], C::fftFwdScaled[order], 1 << order, false);
        f(C::fftInv[order], C::fftInvScaled[order], 1 << order, true);
    }
}

template <class Data, int Variant>
void checkAll(const char* what)
{
    forEach<Data, Variant>(
        [=](auto plain, auto scaled, int n, bool inverse) { check<Data>(plain, scaled, n, inverse, what); });
}

// One number for the bits of every result, a zero's sign aside.
template <class Data, int Variant>
uint32_t fingerprint()
{
    using T = typename Data::Part;
    uint32_t hash = 2166136261u, seed = 1;
    forEach<Data, Variant>([&](auto plain, auto scaled, int n, bool) {
        std::vector<T> x(Layout<Data>::parts(n));
        for (T& v : x) v = T(int32_t(seed = seed * 1664525 + 1013904223) / 256) / (1 << 23);
        std::vector<T> y[2] = {x, x};
        Layout<Data>::run(plain, x.data(), y[0].data(), n);
        Layout<Data>::run(scaled, x.data(), y[1].data(), n, T(0.37));
        for (const auto& results : y) {
            for (T v : results) {
                unsigned char bytes[sizeof(T)];
                v += T(0);
                memcpy(bytes, &v, sizeof v);
                for (unsigned char b : bytes) hash = (hash ^ b) * 16777619u;
            }
        }
    });
    return hash;
}

} // namespace

TEST(Codelets, AgreeWithTheDefinition)
{
    checkAll<Data_C_32fc, 0>("C_32fc");
    checkAll<Data_C_64fc, 0>("C_64fc");
    checkAll<Data_C_64fc, 1>("C_64fc_v1");
    checkAll<Data_C_32f, 0>("C_32f");
    checkAll<Data_C_64f, 0>("C_64f");
    checkAll<Data_C_64f, 1>("C_64f_v1");
    checkAll<Data_R_32f, 0>("R_32f");
    checkAll<Data_R_64f, 0>("R_64f");
}

// The last bits are promised. Each number was taken when all results had been compared with a plain model of
// the promised order of operations; a change here means that callers see other results.
TEST(Codelets, KeepTheirLastBits)
{
    EXPECT_EQ((fingerprint<Data_C_32fc, 0>()), 604782594u);
    EXPECT_EQ((fingerprint<Data_C_64fc, 0>()), 3279670413u);
    EXPECT_EQ((fingerprint<Data_C_64fc, 1>()), 3761831761u);
    EXPECT_EQ((fingerprint<Data_C_32f, 0>()), 913602155u);
    EXPECT_EQ((fingerprint<Data_C_64f, 0>()), 963493547u);
    EXPECT_EQ((fingerprint<Data_C_64f, 1>()), 34691757u);
    EXPECT_EQ((fingerprint<Data_R_32f, 0>()), 2813498863u);
    EXPECT_EQ((fingerprint<Data_R_64f, 0>()), 2728682582u);
}

// A few of these bits by their values: where the centre enters a sum, how an eighth of a turn is rounded,
// constants that aren't the nearest ones, and the signs of zeros in the spectrum of a real signal.
TEST(Codelets, ArrangementsDiffer)
{
    std::vector<Zel64fc> x(5, {0.7, -1.3}), y(11);
    dftCodeletTableFwd_C_64fc[4](x.data(), y.data());
    EXPECT_EQ(y[0].re, 3.5);
    dftCodeletTableFwd_C_64fc_v1[4](x.data(), y.data());
    EXPECT_EQ(y[0].re, 3.4999999999999996);

    x = {{}, {1, 0.5}, {}, {0.5, 1}, {}, {}, {}, {}};
    dftCodeletTableFwd_C_64fc[7](x.data(), y.data());
    EXPECT_EQ(y[3].re, 0.7071067811865477);
    dftCodeletTableFwd_C_64fc_v1[7](x.data(), y.data());
    EXPECT_EQ(y[3].re, 0.7071067811865476);

    x.assign(11, {});
    x[1].re = 1;
    dftCodeletTableFwd_C_64fc[10](x.data(), y.data());
    EXPECT_EQ(y[3].re, -0.142314838273285);

    const Zel32f impulse[5] = {1}, spectrum[5] = {1, 1, -0.f, 1, 0};
    Zel32f z[5];
    dftCodeletTableFwd_R_32f[4](impulse, z);
    EXPECT_EQ(memcmp(z, spectrum, sizeof z), 0);
}
