// What the tests' models compute with: the parts of elements, exact scaling, comparisons, and the caller's
// floating-point settings.
#pragma once

#include <xmmintrin.h>

#include <algorithm>
#include <array>
#include <cfenv>
#include <cmath>
#include <complex>
#include <limits>

#include "tests/support/zt.h"

namespace zt {

constexpr double pi = 3.141592653589793;
constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();
constexpr double infinity = std::numeric_limits<double>::infinity();

template <class T>
T fromBits(std::conditional_t<sizeof(T) == 4, uint32_t, uint64_t> bits)
{
    T x;
    std::memcpy(&x, &bits, sizeof x);
    return x;
}

template <class T>
std::vector<T> reversed(const std::vector<T>& v)
{
    return {v.rbegin(), v.rend()};
}

// ---- real and complex elements ----

template <class T>
auto partOf(T element, int) -> decltype(element.re);
template <class T>
T partOf(T, ...);
template <class T>
using PartOf = decltype(partOf(T(), 0));
template <class T>
constexpr int partCount = sizeof(T) / sizeof(PartOf<T>);
template <class T>
constexpr bool isComplex = partCount<T> == 2;

// A real element has the imaginary part 0.
template <class F, class T>
std::array<F, 2> partsOf(T x)
{
    if constexpr (isComplex<T>)
        return {F(x.re), F(x.im)};
    else
        return {F(x), 0};
}

template <class T, class F>
T fromParts(F re, [[maybe_unused]] F im)
{
    if constexpr (isComplex<T>)
        return {PartOf<T>(re), PartOf<T>(im)};
    else
        return T(re);
}

template <class F, class T>
std::complex<F> asComplex(T x)
{
    if constexpr (isComplex<T>)
        return {F(x.re), F(x.im)};
    else
        return std::complex<F>(x);
}

template <class F, class T>
std::vector<std::complex<F>> asComplex(const std::vector<T>& elements)
{
    std::vector<std::complex<F>> v;
    v.reserve(elements.size());
    for (const T& x : elements) v.push_back(asComplex<F>(x));
    return v;
}

// ---- scaling ----

namespace rounding {
inline long double current(long double x) { return std::nearbyint(x); } // halves to even, but for a RoundingScope
inline long double halfAway(long double x) { return std::round(x); }
inline long double towardZero(long double x) { return std::trunc(x); }
inline long double down(long double x) { return std::floor(x); }
} // namespace rounding

// x * 2^-scaleFactor, made whole by `round` and limited to the range of R. A long double holds every integer of 64
// bits and every double, also scaled, so nothing else is rounded.
template <class R>
R scaledTo(long double x, int scaleFactor, long double (*round)(long double) = rounding::current)
{
    const long double y = round(std::ldexp(x, -std::clamp(scaleFactor, -3000, 3000)));
    return R(std::clamp<long double>(y, std::numeric_limits<R>::min(), std::numeric_limits<R>::max()));
}

template <class R, class T>
std::vector<R> scaledTo(const std::vector<T>& values, int scaleFactor)
{
    std::vector<R> v;
    for (T x : values) v.push_back(scaledTo<R>(x, scaleFactor));
    return v;
}

// ---- comparisons ----

template <class T>
testing::AssertionResult sameBits(T got, T wanted)
{
    if (same(got, wanted)) return testing::AssertionSuccess();
    const auto a = partsOf<double>(got), b = partsOf<double>(wanted);
    return testing::AssertionFailure() << a[0] << ", " << a[1] << " instead of " << b[0] << ", " << b[1];
}

template <class T>
bool sameBits(const std::vector<T>& a, const std::vector<T>& b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), same<T>);
}

// For doubles, real or complex. A NaN agrees with nothing.
template <class T>
testing::AssertionResult agree(const std::vector<T>& got, const std::vector<T>& wanted, double tolerance = 0)
{
    if (got.size() != wanted.size())
        return testing::AssertionFailure() << got.size() << " values for " << wanted.size();
    for (size_t i = 0; i < got.size(); ++i)
        if (got[i] != wanted[i] && !(std::abs(got[i] - wanted[i]) <= tolerance))
            return testing::AssertionFailure() << "value " << i << " of " << got.size() << " is " << got[i] << ", not "
                                               << wanted[i] << " (off by " << got[i] - wanted[i] << ")";
    return testing::AssertionSuccess();
}

// The largest error over many arguments between lo and hi, in units in the last place
template <class S, class D>
double worst(ZelStatus (*f)(const S*, D*, int), long double (*exact)(long double), double lo, double hi)
{
    const int n = 100003;
    std::vector<S> x(n);
    std::vector<D> y(n);
    for (int i = 0; i < n; ++i) x[i] = S(lo + (hi - lo) * i / n);
    EXPECT_EQ(f(x.data(), y.data(), n), zelOk);
    double most = 0;
    for (int i = 0; i < n; ++i) {
        const long double e = exact(x[i]);
        const D rounded = D(std::fabs(e));
        most = std::fmax(most, double(std::fabs(y[i] - e) / (std::nextafter(rounded, D(infinity)) - rounded)));
    }
    return most;
}

// ---- the caller's floating-point settings ----

// A direction of rounding, FE_..., for the library and the models alike.
struct RoundingScope {
    explicit RoundingScope(int direction) { EXPECT_EQ(std::fesetround(direction), 0); }
    ~RoundingScope() { std::fesetround(before); }
    const int before = std::fegetround();
};

// The bits of MXCSR for the direction of rounding and for how the smallest numbers are taken. Models in long double
// don't feel them.
struct Settings {
    explicit Settings(uint32_t bits) { _mm_setcsr((before & ~0xE040u) | bits); }
    ~Settings() { _mm_setcsr(before); }
    const uint32_t before = _mm_getcsr();
};

constexpr uint32_t directions[] = {0x0000, 0x2000, 0x4000, 0x6000}; // near, down, up, toward zero

} // namespace zt
