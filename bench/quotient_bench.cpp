// Quotients beside plain loops.
#include <cmath>
#include <complex>

#include "bench/bench.h"

// ours(divisors, dividends, dst, len) beside plain(divisor, dividend)
template <class A, class B, class D, class Ours, class Plain>
static void compare(const char* name, int n, Ours ours, Plain plain)
{
    std::vector<A> a(static_cast<size_t>(n));
    std::vector<B> b(a.size());
    // Divisors run from 1 to 97 and are never 0; dividends lie between 0 and 124, so both fit 8
    // bits. For i = 1 the pair is 2 and 7919 % 125 = 44. The periods 97 and 125 share no factor,
    // so a pair comes back only after 12125 elements. Complex elements get the fixed imaginary
    // parts 3 and 5.
    for (size_t i = 0; i < a.size(); ++i) {
        if constexpr (std::is_arithmetic<A>::value)
            a[i] = A(1 + i % 97), b[i] = B(i * 7919 % 125);
        else
            a[i] = {decltype(A::re)(1 + i % 97), 3}, b[i] = {decltype(B::re)(i * 7919 % 125), 5};
    }
    zb::compareElements<D>(name, n, ours, plain, a.data(), b.data());
}

// To the nearest integer, by the sign of the dividend for a divisor of 0.
template <class D>
static D rounded(int d, int x)
{
    // A double holds the limits and quotients of 32-bit integers without overflow: -2147483648 /
    // -1 gives 2147483648, which is then cut to 2147483647.
    const double lo = std::numeric_limits<D>::min(), hi = std::numeric_limits<D>::max();
    if (d == 0) return D(x > 0 ? hi : x < 0 ? lo : 0);
    const double q = double(x) / d;
    // Limiting comes before the conversion, so the result fits D. In the default rounding mode
    // lrint takes halves to the even neighbour: 5 / 2 gives 2 and 7 / 2 gives 4.
    return D(std::lrint(q < lo ? lo : q > hi ? hi : q));
}

// Passes a scale factor of 0, so the quotient itself is compared, and uses rounded<T> as the plain
// rule for each element.
template <class T>
static void compareInteger(const char* name, int n, ZelStatus (*function)(const T*, const T*, T*, int, int))
{
    compare<T, T, T>(
        name, n, [=](const T* a, const T* b, T* d, int len) { function(a, b, d, len, 0); }, rounded<T>);
}

static zb::Suite suite("quotient", [] {
    // The divisor comes first here as in the library calls, so the rule is x / d and not d / x.
    const auto divided = [](auto d, auto x) { return x / d; };
    const auto complexDivided = [](auto d, auto x) {
        using C = std::complex<decltype(d.re)>;
        const C q = C(x.re, x.im) / C(d.re, d.im);
        return decltype(d){q.real(), q.imag()};
    };
    // Were the 7 known at compile time, the compiler could turn the plain divisions into
    // multiplications. The volatile read prevents that, and val and v are ordinary copies for the
    // loops.
    static volatile int divisor = 7;
    const int val = divisor;
    const float v = float(val);
    for (int n : zb::lengths) {
        compare<float, float, float>("Div_32f", n, zelsDiv_32f, divided);
        compare<double, double, double>("Div_64f", n, zelsDiv_64f, divided);
        compare<Zel32fc, Zel32fc, Zel32fc>("Div_32fc", n, zelsDiv_32fc, complexDivided);
        compare<Zel64fc, Zel64fc, Zel64fc>("Div_64fc", n, zelsDiv_64fc, complexDivided);
        // With a constant divisor the first source goes unused; the dividends are the second one,
        // b.
        compare<float, float, float>(
            "DivC_32f", n, [=](auto*, auto* b, auto* d, int len) { zelsDivC_32f(b, v, d, len); },
            [=](float, float x) { return x / v; });
        compare<float, float, float>(
            "Normalize_32f", n, [=](auto*, auto* b, auto* d, int len) { zelsNormalize_32f(b, d, len, 3, v); },
            [=](float, float x) { return (x - 3) / v; });
        compareInteger("Div_8u_Sfs", n, zelsDiv_8u_Sfs);
        compareInteger("Div_16s_Sfs", n, zelsDiv_16s_Sfs);
        compareInteger("Div_16u_Sfs", n, zelsDiv_16u_Sfs);
        compareInteger("Div_32s_Sfs", n, zelsDiv_32s_Sfs);
        // The plain side uses integer division, which drops the fraction towards zero: 7 / 4 gives
        // 1, where rounded would give 2.
        compare<Zel16s, Zel16s, Zel16s>(
            "Div_16s_Sfs cut", n, [](auto* a, auto* b, auto* d, int len) { zelsDiv_Round_16s_Sfs(a, b, d, len, 0, 0); },
            [](int d, int x) { return Zel16s(x / d); });
        compare<Zel16s, Zel16s, Zel16s>(
            "DivC_16s_Sfs", n, [=](auto*, auto* b, auto* d, int len) { zelsDivC_16s_Sfs(b, Zel16s(val), d, len, 0); },
            [=](int, int x) { return Zel16s(x / val); });
        compare<Zel8u, Zel8u, Zel8u>(
            "DivC_8u_Sfs", n, [=](auto*, auto* b, auto* d, int len) { zelsDivC_8u_Sfs(b, Zel8u(val), d, len, 0); },
            [=](int, int x) { return Zel8u(x / val); });
        // The subtraction is done in int, so a dividend below 3 goes negative without wrapping: 0
        // gives -3 / 7 = 0, and 44 gives 41 / 7 = 5.
        compare<Zel16s, Zel16s, Zel16s>(
            "Normalize_16s_Sfs", n,
            [=](auto*, auto* b, auto* d, int len) { zelsNormalize_16s_Sfs(b, d, len, 3, val, 0); },
            [=](int, int x) { return Zel16s((x - 3) / val); });
    }
});
