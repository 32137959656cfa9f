#include "bench/bench.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <type_traits>

// n elements whose parts lie between lo and hi.
template <class T>
static std::vector<T> data(size_t n, double lo, double hi)
{
    if constexpr (std::is_arithmetic<T>::value) {
        return zb::ramp<T>(n, lo, hi);
    } else {
        using P = decltype(T::re);
        const std::vector<P> re = zb::ramp<P>(n, lo, hi), im = zb::ramp<P>(n, hi, lo);
        std::vector<T> v(n);
        for (size_t i = 0; i < n; ++i) v[i] = {re[i], im[n - 1 - i]};
        return v;
    }
}

// function(src, dst, len) beside dst[i] = plain(src[i]).
template <class S, class D, class Function, class Plain>
static void each(const char* name, double limit, Function function, Plain plain)
{
    for (int n : zb::lengths) {
        const std::vector<S> src = data<S>(size_t(n), -limit, limit);
        std::vector<D> dst(static_cast<size_t>(n));
        const S* s = src.data();
        D* d = dst.data();
        zb::compare(
            name, size_t(n), [=] { function(s, d, n); },
            [=] {
                for (int i = 0; i < n; ++i) d[i] = plain(s[i]);
            });
    }
}

// The same for two sources.
template <class S, class D, class Function, class Plain>
static void pairs(const char* name, double limit, Function function, Plain plain)
{
    for (int n : zb::lengths) {
        const std::vector<S> src1 = data<S>(size_t(n), -limit, limit), src2 = data<S>(size_t(n), limit, -limit / 2);
        std::vector<D> dst(static_cast<size_t>(n));
        const S *a = src1.data(), *b = src2.data();
        D* d = dst.data();
        zb::compare(
            name, size_t(n), [=] { function(a, b, d, n); },
            [=] {
                for (int i = 0; i < n; ++i) d[i] = plain(a[i], b[i]);
            });
    }
}

// Where the plain form isn't element by element.
template <class T, class Function, class Plain>
static void whole(const char* name, Function function, Plain plain)
{
    for (int n : zb::lengths) {
        const std::vector<T> src = data<T>(size_t(n), 0, 100);
        std::vector<T> dst(static_cast<size_t>(n));
        const T* s = src.data();
        T* d = dst.data();
        zb::compare(
            name, size_t(n), [=] { function(s, d, n); }, [=] { plain(s, d, n); });
    }
}

template <class T>
static void flips(const char* name, const char* inPlaceName, ZelStatus (*flip)(const T*, T*, int),
                  ZelStatus (*inPlace)(T*, int))
{
    whole<T>(name, flip, [](const T* s, T* d, int n) {
        for (int i = 0; i < n; ++i) d[i] = s[n - 1 - i];
    });
    whole<T>(
        inPlaceName, [=](const T*, T* d, int n) { inPlace(d, n); },
        [](const T*, T* d, int n) { std::reverse(d, d + n); });
}

template <class T, class P>
static void moves(const char* const (&names)[6], ZelStatus (*conj)(const T*, T*, int),
                  ZelStatus (*conjFlip)(const T*, T*, int), ZelStatus (*pack)(const P*, T*, int),
                  ZelStatus (*real)(const T*, P*, int), ZelStatus (*split)(const T*, P*, P*, int),
                  ZelStatus (*join)(const P*, const P*, T*, int))
{
    each<T, T>(names[0], 100, conj, [](T z) { return T{z.re, P(-z.im)}; });
    whole<T>(names[1], conjFlip, [](const T* s, T* d, int n) {
        for (int i = 0; i < n; ++i) d[i] = T{s[n - 1 - i].re, P(-s[n - 1 - i].im)};
    });
    whole<T>(
        names[2], [=](const T* s, T* d, int n) { pack(&s->re, d, n); },
        [](const T* c, T* d, int n) {
            const P* s = &c->re;
            d[0] = {s[0], 0};
            d[n / 2] = {s[n - 1], 0};
            for (int i = 1; i < (n + 1) / 2; ++i) {
                d[i] = {s[2 * i - 1], s[2 * i]};
                d[n - i] = {s[2 * i - 1], P(-s[2 * i])};
            }
        });
    each<T, P>(names[3], 100, real, [](T z) { return z.re; });
    whole<T>(
        names[4], [=](const T* s, T* d, int n) { split(s, &d->re, &d->re + n, n); },
        [](const T* s, T* d, int n) {
            P *re = &d->re, *im = re + n;
            for (int i = 0; i < n; ++i) re[i] = s[i].re, im[i] = s[i].im;
        });
    pairs<P, T>(names[5], 100, join, [](P x, P y) { return T{x, y}; });
}

static zb::Suite suite("complex", [] {
    moves<Zel16sc, Zel16s>(
        {"Conj_16sc", "ConjFlip_16sc", "ConjPack_16sc", "Real_16sc", "CplxToReal_16sc", "RealToCplx_16s"},
        zelsConj_16sc, zelsConjFlip_16sc, zelsConjPack_16sc, zelsReal_16sc, zelsCplxToReal_16sc, zelsRealToCplx_16s);
    moves<Zel32fc, Zel32f>(
        {"Conj_32fc", "ConjFlip_32fc", "ConjPack_32fc", "Real_32fc", "CplxToReal_32fc", "RealToCplx_32f"},
        zelsConj_32fc, zelsConjFlip_32fc, zelsConjPack_32fc, zelsReal_32fc, zelsCplxToReal_32fc, zelsRealToCplx_32f);
    moves<Zel64fc, Zel64f>(
        {"Conj_64fc", "ConjFlip_64fc", "ConjPack_64fc", "Real_64fc", "CplxToReal_64fc", "RealToCplx_64f"},
        zelsConj_64fc, zelsConjFlip_64fc, zelsConjPack_64fc, zelsReal_64fc, zelsCplxToReal_64fc, zelsRealToCplx_64f);
    flips("Flip_8u", "Flip_8u_I", zelsFlip_8u, zelsFlip_8u_I);
    flips("Flip_16u", "Flip_16u_I", zelsFlip_16u, zelsFlip_16u_I);
    flips("Flip_32f", "Flip_32f_I", zelsFlip_32f, zelsFlip_32f_I);
    flips("Flip_64f", "Flip_64f_I", zelsFlip_64f, zelsFlip_64f_I);
    flips("Flip_32fc", "Flip_32fc_I", zelsFlip_32fc, zelsFlip_32fc_I);
    flips("Flip_64fc", "Flip_64fc_I", zelsFlip_64fc, zelsFlip_64fc_I);

    const auto power = [](auto x, auto y) { return x * x + y * y; };
    each<Zel32fc, Zel32f>("Magnitude_32fc / hypotf", 10, zelsMagnitude_32fc,
                          [](Zel32fc z) { return hypotf(z.re, z.im); });
    pairs<Zel32f, Zel32f>("Magnitude_32f / hypotf", 10, zelsMagnitude_32f,
                          [](float x, float y) { return hypotf(x, y); });
    each<Zel32fc, Zel32f>("Magnitude_32fc / sqrtf", 10, zelsMagnitude_32fc,
                          [=](Zel32fc z) { return sqrtf(power(z.re, z.im)); });
    each<Zel64fc, Zel64f>("Magnitude_64fc", 10, zelsMagnitude_64fc, [=](Zel64fc z) { return sqrt(power(z.re, z.im)); });
    each<Zel16sc, Zel32f>("Magnitude_16sc32f", 10000, zelsMagnitude_16sc32f,
                          [=](Zel16sc z) { return sqrtf(float(power(z.re, z.im))); });
    pairs<Zel16s, Zel32f>("Magnitude_16s32f", 10000, zelsMagnitude_16s32f,
                          [=](Zel16s x, Zel16s y) { return sqrtf(float(power(x, y))); });
    each<Zel32fc, Zel32f>("PowerSpectr_32fc", 10, zelsPowerSpectr_32fc, [=](Zel32fc z) { return power(z.re, z.im); });
    pairs<Zel32f, Zel32f>("PowerSpectr_32f", 10, zelsPowerSpectr_32f, power);
    each<Zel64fc, Zel64f>("PowerSpectr_64fc", 10, zelsPowerSpectr_64fc, [=](Zel64fc z) { return power(z.re, z.im); });
    each<Zel16sc, Zel32f>("PowerSpectr_16sc32f", 10000, zelsPowerSpectr_16sc32f,
                          [=](Zel16sc z) { return float(power(z.re, z.im)); });
    pairs<Zel16s, Zel32f>("PowerSpectr_16s32f", 10000, zelsPowerSpectr_16s32f,
                          [=](Zel16s x, Zel16s y) { return float(power(x, y)); });
    each<Zel32fc, Zel64f>("MagSquared_32fc64f", 10, zelsMagSquared_32fc64f,
                          [=](Zel32fc z) { return power(double(z.re), double(z.im)); });

    static volatile int factor = 3;
    const int sf = factor;
    const auto scaledRoot = [=](double x, double y, double most) {
        return std::min(std::nearbyint(sqrt(power(x, y)) / (1 << sf)), most);
    };
    each<Zel16sc, Zel16s>(
        "Magnitude_16sc_Sfs", 10000, [=](auto s, auto d, int n) { zelsMagnitude_16sc_Sfs(s, d, n, sf); },
        [=](Zel16sc z) { return Zel16s(scaledRoot(z.re, z.im, 32767)); });
    pairs<Zel16s, Zel16s>(
        "Magnitude_16s_Sfs", 10000, [=](auto a, auto b, auto d, int n) { zelsMagnitude_16s_Sfs(a, b, d, n, sf); },
        [=](Zel16s x, Zel16s y) { return Zel16s(scaledRoot(x, y, 32767)); });
    each<Zel32sc, Zel32s>(
        "Magnitude_32sc_Sfs", 10000, [=](auto s, auto d, int n) { zelsMagnitude_32sc_Sfs(s, d, n, sf); },
        [=](Zel32sc z) { return Zel32s(scaledRoot(z.re, z.im, 2147483647)); });
    each<Zel32sc, Zel32s>(
        "MagSquared_32sc32s_Sfs", 10000, [=](auto s, auto d, int n) { zelsMagSquared_32sc32s_Sfs(s, d, n, sf); },
        [=](Zel32sc z) { return Zel32s(std::min<int64_t>(power(int64_t(z.re), int64_t(z.im)) >> sf, 2147483647)); });
    each<Zel16sc, Zel16s>(
        "PowerSpectr_16sc_Sfs", 10000, [=](auto s, auto d, int n) { zelsPowerSpectr_16sc_Sfs(s, d, n, sf); },
        [=](Zel16sc z) { return Zel16s(std::min(unsigned(power(z.re, z.im)) >> sf, 32767u)); });
    pairs<Zel16s, Zel16s>(
        "PowerSpectr_16s_Sfs", 10000, [=](auto a, auto b, auto d, int n) { zelsPowerSpectr_16s_Sfs(a, b, d, n, sf); },
        [=](Zel16s x, Zel16s y) { return Zel16s(std::min(unsigned(power(x, y)) >> sf, 32767u)); });

    each<Zel32fc, Zel32f>("Phase_32fc / atan2f", 10, zelsPhase_32fc, [](Zel32fc z) { return atan2f(z.im, z.re); });
    pairs<Zel32f, Zel32f>("Phase_32f / atan2f", 10, zelsPhase_32f, [](float x, float y) { return atan2f(y, x); });
    each<Zel64fc, Zel64f>("Phase_64fc / atan2", 10, zelsPhase_64fc, [](Zel64fc z) { return atan2(z.im, z.re); });
    each<Zel16sc, Zel32f>("Phase_16sc32f / atan2f", 10000, zelsPhase_16sc32f,
                          [](Zel16sc z) { return atan2f(z.im, z.re); });
    pairs<Zel16s, Zel32f>("Phase_16s32f / atan2f", 10000, zelsPhase_16s32f,
                          [](Zel16s x, Zel16s y) { return atan2f(y, x); });
    for (int f : {0, -10, -29}) {
        static const char* names[] = {"Phase_16sc_Sfs, 0", "Phase_16sc_Sfs, -10", "Phase_16sc_Sfs, -29",
                                      "Phase_32sc_Sfs, 0", "Phase_32sc_Sfs, -10", "Phase_32sc_Sfs, -29"};
        const double unit = std::ldexp(1., -f);
        each<Zel16sc, Zel16s>(
            names[-f / 10], 10000, [=](auto s, auto d, int n) { zelsPhase_16sc_Sfs(s, d, n, f); },
            [=](Zel16sc z) {
                return Zel16s(std::max(std::min(nearbyintf(atan2f(z.im, z.re) * float(unit)), 32767.f), -32768.f));
            });
        each<Zel32sc, Zel32s>(
            names[3 - f / 10], 10000, [=](auto s, auto d, int n) { zelsPhase_32sc_Sfs(s, d, n, f); },
            [=](Zel32sc z) { return Zel32s(nearbyint(atan2(z.im, z.re) * unit)); });
    }
});
