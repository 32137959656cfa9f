// Roots, exponentials, logarithms and trigonometry beside the C library's.
#include "bench/bench.h"

#include <cmath>

#include "vmath/vmath.h"

namespace {

// Times element-wise maths functions, 1024 values at a time, against a loop over a scalar rule,
// mostly a C library function. The input is a ramp between limits chosen for each function, and
// the source and result types follow from the function's signature. Functions that take a scale
// factor go through an adapter, so that one signature serves them all.
template <class S, class D, class Plain>
void compare(const char* name, int32_t (*f)(const S*, D*, int32_t), double lo, double hi, Plain plain)
{
    const std::vector<S> x = zb::ramp<S>(1024, lo, hi);
    std::vector<D> y(1024 + 64); // the margin keeps the vectors from meeting in the cache
    // The lambdas copy these raw pointers, so both vectors have to outlive the comparison.
    const S* src = x.data();
    D* dst = y.data() + 64;
    zb::compare(
        name, 1024, [=] { f(src, dst, 1024); },
        [=] {
            for (int i = 0; i < 1024; ++i) dst[i] = plain(src[i]);
        });
}

// Brings a function with a scale factor to the three-argument form by passing 0. As f is a
// template argument, each function gets an adapter of its own and needs no captured state.
template <auto f, class T>
int32_t scaled(const T* src, T* dst, int32_t len)
{
    return f(src, dst, len, 0);
}

zb::Suite suite("vmath", [] {
    compare("Exp_32f", zelsExp_32f, -10, 10, [](float x) { return std::exp(x); });
    compare("Exp_64f", zelsExp_64f, -10, 10, [](double x) { return std::exp(x); });
    // The range starts above 0, where the logarithm is still finite.
    compare("Ln_32f", zelsLn_32f, 0.01, 100, [](float x) { return std::log(x); });
    compare("Ln_64f", zelsLn_64f, 0.01, 100, [](double x) { return std::log(x); });
    // Behind the tables of transforms, with their angles
    compare("vmSin_32f", zel::vmSin_32f, 0, 0.785, [](float x) { return std::sin(x); });
    // 0.785 lies just below a quarter of pi, about 0.7854.
    compare("vmCos_32f", zel::vmCos_32f, 0, 0.785, [](float x) { return std::cos(x); });
    compare("vmSin_64f", zel::vmSin_64f, 0, 0.785, [](double x) { return std::sin(x); });
    compare("vmCos_64f", zel::vmCos_64f, 0, 0.785, [](double x) { return std::cos(x); });
    compare("Sqrt_32f", zelsSqrt_32f, 0, 100, [](float x) { return std::sqrt(x); });
    compare("Sqrt_64f", zelsSqrt_64f, 0, 100, [](double x) { return std::sqrt(x); });
    compare("Arctan_32f", zelsArctan_32f, -10, 10, [](float x) { return std::atan(x); });
    compare("Arctan_64f", zelsArctan_64f, -10, 10, [](double x) { return std::atan(x); });
    compare("Cubrt_32f", zelsCubrt_32f, -10, 10, [](float x) { return std::cbrt(x); });
    // Integers up to 10^6 are exact in float. The results are small: ln(10^6) is about 13.8 and
    // rounds to 14.
    compare("Ln_32s_Sfs", scaled<zelsLn_32s_Sfs, Zel32s>, 1, 1e6, [](int x) { return std::lrint(std::log(float(x))); });
    // A 16-bit value converts to float exactly; the root of 32767 is about 181.02 and gives 181.
    compare("Sqrt_16s_Sfs", scaled<zelsSqrt_16s_Sfs, Zel16s>, 0, 32767,
            [](float x) { return std::lrint(std::sqrt(x)); });
    // The rule takes double, which holds integers up to 2^53 exactly, so 10^12 loses nothing;
    // float would round it.
    compare("Sqrt_64s_Sfs", scaled<zelsSqrt_64s_Sfs, Zel64s>, 0, 1e12,
            [](double x) { return std::lrint(std::sqrt(x)); });
});

} // namespace
