// Reductions beside the plain loops, whose floating-point sums the compiler may not reorder.
#include "bench/bench.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace {

// `ours` calls the library, `plain` returns the result.
template <class R, class Ours, class Plain>
void measure(const char* name, int n, Ours ours, Plain plain)
{
    // Being static, the result is reached by the lambdas without a copy, although they capture by
    // value, and its address stays valid for the library to write to.
    static R result;
    zb::compare(
        name, size_t(n), [=] { ours(&result); },
        [=] {
            result = R(plain());
            // Makes the compiler store the result in memory at this point; otherwise it could drop
            // the whole plain loop as unused.
            asm volatile("" ::"m"(result));
        });
}

// Adds term(0) to term(n - 1) in index order, in type R, which therefore sets both precision and
// overflow range. With n = 0 the sum is 0.
template <class R, class Term>
R sumOf(int n, Term term)
{
    R sum = 0;
    for (int i = 0; i < n; ++i) sum += term(i);
    return sum;
}

// Starts from term(0), so n must be at least 1. The result has the type that term returns, and
// measure converts it.
template <class Term>
auto maxOf(int n, Term term)
{
    auto best = term(0);
    for (int i = 1; i < n; ++i) best = std::max(best, term(i));
    return best;
}

// Of equal maxima the first one counts, as max_element returns the earliest.
template <class T>
int indexOfMax(const T* x, int n)
{
    return int(std::max_element(x, x + n) - x);
}

// Finds minimum and maximum in one pass and joins them by exclusive or, so that neither can be
// optimised away. The value is not a distance: 3 and 12 give 15. It needs n of at least 1 and an
// integer T.
template <class T>
T span(const T* x, int n)
{
    T least = x[0], greatest = x[0];
    for (int i = 1; i < n; ++i) least = std::min(least, x[i]), greatest = std::max(greatest, x[i]);
    return T(greatest ^ least);
}

void floatingPoint(int n)
{
    // Holds four runs of n floats. x and y are the first two; a and b view the same memory as
    // complex numbers of two floats each, so for n = 64, y starts at float 64 and b at float 128.
    const auto singles = zb::ramp<float>(4 * size_t(n), -1, 1);
    const auto doubles = zb::ramp<double>(2 * size_t(n), -1, 1);
    const float *x = singles.data(), *y = x + n;
    const double *u = doubles.data(), *v = u + n;
    const auto *a = reinterpret_cast<const Zel32fc*>(x), *b = a + n;
    const auto dot = [=] { return sumOf<float>(n, [=](int i) { return x[i] * y[i]; }); };
    const auto sum = [=] { return sumOf<float>(n, [=](int i) { return x[i]; }); };

    measure<float>(
        "DotProd_32f", n, [=](auto r) { zelsDotProd_32f(x, y, n, r); }, dot);
    // Moving y by one float changes its alignment relative to x. The extra element read lies
    // inside the buffer, and the plain loop stays as before.
    measure<float>(
        "DotProd_32f, one 4 bytes off", n, [=](auto r) { zelsDotProd_32f(x, y + 1, n, r); }, dot);
    // Widening one factor first makes both the product and the sum double.
    measure<double>(
        "DotProd_32f64f", n, [=](auto r) { zelsDotProd_32f64f(x, y, n, r); },
        [=] { return sumOf<double>(n, [=](int i) { return double(x[i]) * y[i]; }); });
    measure<double>(
        "DotProd_64f", n, [=](auto r) { zelsDotProd_64f(u, v, n, r); },
        [=] { return sumOf<double>(n, [=](int i) { return u[i] * v[i]; }); });
    measure<Zel32fc>(
        "DotProd_32fc", n, [=](auto r) { zelsDotProd_32fc(a, b, n, r); },
        [=] {
            Zel32fc s{};
            for (int i = 0; i < n; ++i)
                s = {s.re + (a[i].re * b[i].re - a[i].im * b[i].im), s.im + (a[i].re * b[i].im + a[i].im * b[i].re)};
            return s;
        });
    measure<float>(
        "Sum_32f fast", n, [=](auto r) { zelsSum_32f(x, n, r, zelHintFast); }, sum);
    measure<float>(
        "Sum_32f accurate", n, [=](auto r) { zelsSum_32f(x, n, r, zelHintNone); }, sum);
    // The root is taken once, after the sum of squares is complete.
    measure<float>(
        "Norm_L2_32f", n, [=](auto r) { zelsNorm_L2_32f(x, n, r); },
        [=] { return std::sqrt(sumOf<float>(n, [=](int i) { return x[i] * x[i]; })); });
    // The plain side adds up in float and is widened only when stored, whereas the library
    // delivers a double.
    measure<double>(
        "Norm_L1_32fc64f", n, [=](auto r) { zelsNorm_L1_32fc64f(a, n, r); },
        [=] { return sumOf<float>(n, [=](int i) { return std::sqrt(a[i].re * a[i].re + a[i].im * a[i].im); }); });
    measure<float>(
        "Max_32f", n, [=](auto r) { zelsMax_32f(x, n, r); }, [=] { return maxOf(n, [=](int i) { return x[i]; }); });
    // Receives the maximum that the library returns along with its index; only the index is the
    // measured result.
    static float value;
    measure<int>(
        "MaxIndx_32f", n, [=](auto r) { zelsMaxIndx_32f(x, n, &value, r); }, [=] { return indexOfMax(x, n); });
}

void integers(int n)
{
    const auto shorts = zb::ramp<Zel16s>(2 * size_t(n), -32768, 32767);
    // The limits stay inside the 32-bit range of about 2.147e9, so std::abs on these values cannot
    // overflow.
    const auto ints = zb::ramp<Zel32s>(size_t(n), -2e9, 2e9);
    const Zel16s *x = shorts.data(), *y = x + n;
    const Zel32s* w = ints.data();
    // These views reinterpret the same memory as unsigned numbers. n bytes take only a quarter of
    // the 4 * n available.
    const auto* bytes = reinterpret_cast<const Zel8u*>(x);
    const auto* words = reinterpret_cast<const Zel16u*>(x);
    const auto* longs = reinterpret_cast<const Zel32u*>(w);
    // Turns a term into a callable without arguments, as measure expects. n and term are captured
    // by value, so the callable stays valid after this lambda has returned.
    const auto sum = [=](auto term) { return [=] { return sumOf<int64_t>(n, term); }; };
    const auto max = [=](auto term) { return [=] { return maxOf(n, term); }; };

    // A product of two 16-bit values is at most 2^30 and fits int; 2048 of them can reach 2^41,
    // hence the 64-bit sum.
    measure<Zel64s>(
        "DotProd_16s64s", n, [=](auto r) { zelsDotProd_16s64s(x, y, n, r); }, sum([=](int i) { return x[i] * y[i]; }));
    // Here int is wide enough: 2048 * 32768 is 2^26.
    measure<Zel32s>(
        "Sum_16s32s_Sfs", n, [=](auto r) { zelsSum_16s32s_Sfs(x, n, r, 0); },
        [=] { return sumOf<int>(n, [=](int i) { return x[i]; }); });
    measure<Zel64s>(
        "Sum_32s_Sfs", n, [=](auto r) { zelsSum_32s_Sfs(w, n, reinterpret_cast<Zel32s*>(r), 0); },
        sum([=](int i) { return w[i]; }));
    // The sample is promoted to int before abs, so -32768 gives 32768 and does not overflow.
    measure<Zel64s>(
        "Norm_L1_16s64s_Sfs", n, [=](auto r) { zelsNorm_L1_16s64s_Sfs(x, n, r, 0); },
        sum([=](int i) { return std::abs(x[i]); }));
    measure<Zel64s>(
        "Norm_L2Sqr_16s64s_Sfs", n, [=](auto r) { zelsNorm_L2Sqr_16s64s_Sfs(x, n, r, 0); },
        sum([=](int i) { return x[i] * x[i]; }));
    // A difference can reach 65535, whose square 4294836225 exceeds int, so one factor is widened
    // before multiplying.
    measure<Zel64s>(
        "NormDiff_L2Sqr_16s64s_Sfs", n, [=](auto r) { zelsNormDiff_L2Sqr_16s64s_Sfs(x, y, n, r, 0); },
        sum([=](int i) { return int64_t(x[i] - y[i]) * (x[i] - y[i]); }));
    measure<float>(
        "Norm_Inf_16s32f", n, [=](auto r) { zelsNorm_Inf_16s32f(x, n, r); },
        max([=](int i) { return std::abs(x[i]); }));
    measure<Zel16s>(
        "Max_16s", n, [=](auto r) { zelsMax_16s(x, n, r); }, max([=](int i) { return x[i]; }));
    measure<Zel32s>(
        "Max_32s", n, [=](auto r) { zelsMax_32s(w, n, r); }, max([=](int i) { return w[i]; }));
    measure<Zel32s>(
        "MaxAbs_32s", n, [=](auto r) { zelsMaxAbs_32s(w, n, r); }, max([=](int i) { return std::abs(w[i]); }));
    static Zel16s value16s;
    static Zel32s value32s;
    measure<int>(
        "MaxIndx_16s", n, [=](auto r) { zelsMaxIndx_16s(x, n, &value16s, r); }, [=] { return indexOfMax(x, n); });
    measure<int>(
        "MaxIndx_32s", n, [=](auto r) { zelsMaxIndx_32s(w, n, &value32s, r); }, [=] { return indexOfMax(w, n); });
    // Both outputs go to the same address, so the library side leaves no usable pair behind; only
    // its time counts.
    measure<Zel8u>(
        "MinMax_8u", n, [=](auto r) { zelsMinMax_8u(bytes, n, r, r); }, [=] { return span(bytes, n); });
    measure<Zel16u>(
        "MinMax_16u", n, [=](auto r) { zelsMinMax_16u(words, n, r, r); }, [=] { return span(words, n); });
    measure<Zel32u>(
        "MinMax_32u", n, [=](auto r) { zelsMinMax_32u(longs, n, r, r); }, [=] { return span(longs, n); });
    // There are n - 1 neighbouring pairs. The product must be strictly negative, so a zero sample
    // breaks a crossing: 5, 0, -5 counts none, while 5, -5 counts one.
    measure<float>(
        "ZeroCrossing_16s32f", n, [=](auto r) { zelsZeroCrossing_16s32f(x, n, r, zelZcTypeProduct); },
        [=] { return sumOf<int>(n - 1, [=](int i) { return x[i] * x[i + 1] < 0; }); });
}

zb::Suite suite("stats", [] {
    for (int n : {64, 2048}) floatingPoint(n), integers(n);
});

} // namespace
