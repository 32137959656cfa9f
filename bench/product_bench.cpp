#include <complex>

#include "bench/bench.h"

// Both functions take two sources and a destination.
template <class A, class B, class D, class Ours, class Plain>
static void compare(const char* name, const std::vector<A>& a, const std::vector<B>& b, Ours ours,
                    Plain plain)
{
    std::vector<D> d(a.size());
    const A* x = a.data();
    const B* y = b.data();
    D* z = d.data();
    const int n = int(a.size());
    zb::compare(
        name, a.size(), [=] { ours(x, y, z, n); },
        [=] {
            for (int i = 0; i < n; ++i) z[i] = plain(x[i], y[i]);
        });
}

template <class C>
static std::vector<C> complexRamp(int n)
{
    std::vector<C> v(static_cast<size_t>(n));
    for (int i = 0; i < n; ++i) v[size_t(i)] = {decltype(C::re)(i % 101 - 50), decltype(C::re)(i % 7 - 3)};
    return v;
}

static zb::Suite suite("product", [] {
    const auto times = [](auto a, auto b) { return decltype(a)(a * b); };
    const auto complexTimes = [](auto a, auto b) {
        using C = std::complex<decltype(a.re)>;
        const C c = C(a.re, a.im) * C(b.re, b.im);
        return decltype(a){c.real(), c.imag()};
    };
    const auto byHand = [](auto a, auto b) {
        return decltype(a){a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
    };
    for (int n : zb::lengths) {
        const size_t size = size_t(n);
        const auto f = zb::ramp<float>(size, 1, 2);
        const auto d = zb::ramp<double>(size, 1, 2);
        const auto fc = complexRamp<Zel32fc>(n);
        const auto dc = complexRamp<Zel64fc>(n);
        compare<float, float, float>("Mul_32f", f, f, zelsMul_32f, times);
        compare<double, double, double>("Mul_64f", d, d, zelsMul_64f, times);
        compare<Zel32fc, Zel32fc, Zel32fc>("Mul_32fc", fc, fc, zelsMul_32fc, complexTimes);
        compare<Zel64fc, Zel64fc, Zel64fc>("Mul_64fc", dc, dc, zelsMul_64fc, complexTimes);
        compare<Zel32fc, Zel32fc, Zel32fc>("Mul_32fc by hand", fc, fc, zelsMul_32fc, byHand);
        compare<Zel64fc, Zel64fc, Zel64fc>("Mul_64fc by hand", dc, dc, zelsMul_64fc, byHand);
        compare<float, Zel32fc, Zel32fc>("Mul_32f32fc", f, fc, zelsMul_32f32fc, [](float a, Zel32fc b) {
            return Zel32fc{a * b.re, a * b.im};
        });
        static volatile float third = 1 / 3.f;
        const float c = third;
        const Zel32fc cc = {c, c + 1};
        compare<float, float, float>(
            "MulC_32f", f, f, [=](auto* a, auto*, auto* z, int len) { zelsMulC_32f(a, c, z, len); },
            [=](float a, float) { return a * c; });
        compare<Zel32fc, Zel32fc, Zel32fc>(
            "MulC_32fc", fc, fc, [=](auto* a, auto*, auto* z, int len) { zelsMulC_32fc(a, cc, z, len); },
            [=](Zel32fc a, Zel32fc) { return byHand(a, cc); });
    }
});
