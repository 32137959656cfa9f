// Products beside plain loops.
#include <complex>

#include "bench/bench.h"

// Both functions take two sources and a destination. The sources are copies: were they one vector, the compiler could
// make squares of the plain loop's products.
template <class A, class B, class D, class Ours, class Plain>
static void compare(const char* name, std::vector<A> a, std::vector<B> b, Ours ours, Plain plain)
{
    // The vectors are parameters held by value, so the pointers stay valid until compareElements
    // returns. D appears in no parameter, so callers have to name it.
    zb::compareElements<D>(name, int(a.size()), ours, plain, a.data(), b.data());
}

// Compares a scaled integer product with a plain one, for real and complex element types alike.
// The scale factor reaches both sides as the same run-time value, and both sources are filled with
// the same numbers.
template <class T>
static void compareScaled(const char* name, int n, ZelStatus (*ours)(const T*, const T*, T*, int, int))
{
    // Reading the factor through a volatile hides its value from the compiler, which could
    // otherwise tailor the plain loop to a constant 6.
    static volatile int factor = 6;
    const int sf = factor;
    const std::vector<T> v = zb::ramp<T>(size_t(n), 0, 100);
    compare<T, T, T>(
        name, v, v, [=](auto* a, auto* b, auto* d, int len) { ours(a, b, d, len, sf); },
        [=](T a, T b) {
            // The choice must be made at compile time, since T::re does not exist for plain
            // integers and the other branch would not compile.
            if constexpr (std::is_arithmetic<T>::value)
                return zb::scaled<T>(int64_t(a) * b, sf);
            else {
                using P = decltype(T::re);
                // Widening comes before multiplying: 100000 * 100000 is already 10^10, too much
                // for 32 bits. The real and imaginary sums are scaled once, after both products
                // are combined.
                return T{zb::scaled<P>(int64_t(a.re) * b.re - int64_t(a.im) * b.im, sf),
                         zb::scaled<P>(int64_t(a.re) * b.im + int64_t(a.im) * b.re, sf)};
            }
        });
}

static zb::Suite suite("product", [] {
    const auto times = [](auto a, auto b) { return decltype(a)(a * b); };
    // Depending on the floating-point settings, std::complex multiplication also checks for NaN
    // results and recovers infinities. The byHand rule has just the four products and two sums,
    // which is why the same library functions are timed against both.
    const auto complexTimes = [](auto a, auto b) {
        using C = std::complex<decltype(a.re)>;
        const C c = C(a.re, a.im) * C(b.re, b.im);
        return decltype(a){c.real(), c.imag()};
    };
    const auto byHand = [](auto a, auto b) {
        return decltype(a){a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
    };
    for (int n : zb::lengths) {
        compareScaled("Mul_8u_Sfs", n, zelsMul_8u_Sfs);
        compareScaled("Mul_16s_Sfs", n, zelsMul_16s_Sfs);
        compareScaled("Mul_16u_Sfs", n, zelsMul_16u_Sfs);
        compareScaled("Mul_32s_Sfs", n, zelsMul_32s_Sfs);
        compareScaled("Mul_16sc_Sfs", n, zelsMul_16sc_Sfs);
        compareScaled("Mul_32sc_Sfs", n, zelsMul_32sc_Sfs);
        // Fits a one-source function to the two-source signature by ignoring the second pointer.
        // The lambda captures nothing and so converts to a function pointer, but T cannot be
        // deduced from it and is given explicitly.
        compareScaled<Zel32s>("MulC_32s_Sfs", n, [](auto* a, auto*, auto* d, int len, int sf) {
            return zelsMulC_32s_Sfs(a, 77, d, len, sf);
        });
        const auto b = zb::ramp<Zel8u>(size_t(n), 0, 100);
        const auto s = zb::ramp<Zel16s>(size_t(n), -100, 300);
        // The int product fits the wider destination even at the top of the 8-bit range: 255 * 255
        // = 65025.
        compare<Zel8u, Zel8u, Zel16u>("Mul_8u16u", b, b, zelsMul_8u16u, [](int x, int y) { return Zel16u(x * y); });
        compare<Zel16s, Zel16s, Zel32f>("Mul_16s32f", s, s, zelsMul_16s32f, [](int x, int y) { return Zel32f(x * y); });
        compare<Zel16s, Zel16s, Zel16s>("Mul_16s", s, s, zelsMul_16s, [](int x, int y) {
            // The product is formed in int and then saturated, not wrapped: 200 * 200 = 40000
            // becomes 32767.
            const int p = x * y;
            return Zel16s(p < -32768 ? -32768 : p > 32767 ? 32767 : p);
        });
        const size_t size = size_t(n);
        const auto f = zb::ramp<float>(size, 1, 2);
        const auto d = zb::ramp<double>(size, 1, 2);
        const auto fc = zb::ramp<Zel32fc>(size, -50, 50);
        const auto dc = zb::ramp<Zel64fc>(size, -50, 50);
        compare<float, float, float>("Mul_32f", f, f, zelsMul_32f, times);
        compare<double, double, double>("Mul_64f", d, d, zelsMul_64f, times);
        compare<Zel32fc, Zel32fc, Zel32fc>("Mul_32fc", fc, fc, zelsMul_32fc, complexTimes);
        compare<Zel64fc, Zel64fc, Zel64fc>("Mul_64fc", dc, dc, zelsMul_64fc, complexTimes);
        compare<Zel32fc, Zel32fc, Zel32fc>("Mul_32fc by hand", fc, fc, zelsMul_32fc, byHand);
        compare<Zel64fc, Zel64fc, Zel64fc>("Mul_64fc by hand", dc, dc, zelsMul_64fc, byHand);
        compare<float, Zel32fc, Zel32fc>("Mul_32f32fc", f, fc, zelsMul_32f32fc, [](float a, Zel32fc b) {
            return Zel32fc{a * b.re, a * b.im};
        });
        // The volatile keeps the constant unknown at compile time; c is then a plain local copy,
        // so the loops do not reload it for each element.
        static volatile float third = 1 / 3.f;
        const float c = third;
        const Zel32fc cc = {c, c + 1};
        compare<float, float, float>(
            "MulC_32f", f, f, [=](auto* a, auto*, auto* z, int len) { zelsMulC_32f(a, c, z, len); },
            [=](float a, float) { return a * c; });
        // The constant (c, c + 1) has two nonzero parts, so the plain side needs the full complex
        // product. It uses byHand and so avoids the NaN handling of std::complex.
        compare<Zel32fc, Zel32fc, Zel32fc>(
            "MulC_32fc", fc, fc, [=](auto* a, auto*, auto* z, int len) { zelsMulC_32fc(a, cc, z, len); },
            [=](Zel32fc a, Zel32fc) { return byHand(a, cc); });
    }
});
