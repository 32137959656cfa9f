#include <algorithm>
#include <cmath>

#include "tests/support/elementwise.h"

using namespace zt;

namespace {

template <class T, class = void>
struct PartOf {
    using type = T;
};
template <class T>
struct PartOf<T, std::void_t<decltype(T::re)>> {
    using type = decltype(T::re);
};
template <class T>
using Part = typename PartOf<T>::type;

// Elements with the ends of the range, zeros of both signs and small numbers among the parts.
template <class T>
std::vector<T> samples(size_t n, unsigned seed)
{
    constexpr size_t parts = sizeof(T) / sizeof(Part<T>);
    std::vector<Part<T>> p = elements<Part<T>>(n * parts, seed);
    if constexpr (std::is_floating_point<Part<T>>::value)
        for (size_t i = 0; i < p.size(); ++i)
            if ((i * 7 + seed) % 5 == 0) p[i] = i % 2 ? Part<T>(0) : -Part<T>(0);
    std::vector<T> v(n);
    if (n != 0) std::memcpy(static_cast<void*>(v.data()), p.data(), n * sizeof(T));
    return v;
}

template <class T>
T conj(T z)
{
    using P = Part<T>;
    if (std::is_integral<P>::value && z.im == std::numeric_limits<P>::min())
        return {z.re, std::numeric_limits<P>::max()};
    return {z.re, P(-z.im)};
}

// function(src, dst, len) must write what model gives for the whole vector, at any address, for any length.
template <class S, class D, class Function, class Model>
void checkVector(Function function, Model model)
{
    for (size_t n = 1; n < 70; ++n) {
        for (size_t gap : {0, 1, 2, 4, 8, 11}) {
            const std::vector<S> src = samples<S>(n, unsigned(n));
            const std::vector<D> wanted = model(src);
            const Vector<S> a(src, gap);
            const Vector<D> d(wanted.size(), (gap * 3) % 16);
            ASSERT_EQ(function(a, d, int(n)), zelOk);
            for (size_t i = 0; i < wanted.size(); ++i)
                ASSERT_TRUE(same(d.at(i), wanted[i])) << "element " << i << " of " << n << ", gap " << gap;
        }
    }
}

// The same out of place, with one vector as both, and in place.
template <class T, class Model>
void checkMove(ZelStatus (*function)(const T*, T*, int), ZelStatus (*inPlace)(T*, int), Model model)
{
    checkVector<T, T>(function, model);
    checkVector<T, T>(
        [=](const T* a, T* d, int n) {
            std::memcpy(static_cast<void*>(d), a, size_t(n) * sizeof(T));
            return n % 2 ? inPlace(d, n) : function(d, d, n);
        },
        model);
}

template <class T>
std::vector<T> reversed(std::vector<T> v)
{
    std::reverse(v.begin(), v.end());
    return v;
}

template <class T>
std::vector<T> conjugated(std::vector<T> v)
{
    std::transform(v.begin(), v.end(), v.begin(), conj<T>);
    return v;
}

template <class T>
std::vector<T> conjFlipped(std::vector<T> v)
{
    return reversed(conjugated(v));
}

TEST(Complex, Conj)
{
    checkMove(zelsConj_16sc, zelsConj_16sc_I, conjugated<Zel16sc>);
    checkMove(zelsConj_32fc, zelsConj_32fc_I, conjugated<Zel32fc>);
    checkMove(zelsConj_64fc, zelsConj_64fc_I, conjugated<Zel64fc>);
    checkVector<Zel16sc, Zel16sc>(zelsConjFlip_16sc, conjFlipped<Zel16sc>);
    checkVector<Zel32fc, Zel32fc>(zelsConjFlip_32fc, conjFlipped<Zel32fc>);
    checkVector<Zel64fc, Zel64fc>(zelsConjFlip_64fc, conjFlipped<Zel64fc>);
}

TEST(Complex, Flip)
{
    checkMove(zelsFlip_8u, zelsFlip_8u_I, reversed<Zel8u>);
    checkMove(zelsFlip_16u, zelsFlip_16u_I, reversed<Zel16u>);
    checkMove(zelsFlip_32f, zelsFlip_32f_I, reversed<Zel32f>);
    checkMove(zelsFlip_64f, zelsFlip_64f_I, reversed<Zel64f>);
    checkMove(zelsFlip_32fc, zelsFlip_32fc_I, reversed<Zel32fc>);
    checkMove(zelsFlip_64fc, zelsFlip_64fc_I, reversed<Zel64fc>);
}

// Half a spectrum in one of the packed orders, and the whole one.
enum Order { Ccs, Pack, Perm };

template <class T>
struct Spectrum {
    std::vector<Part<T>> half;
    std::vector<T> whole;
};
template <class T>
Spectrum<T> spectrum(Order order, size_t n)
{
    using P = Part<T>;
    const size_t bins = n / 2 + 1;
    std::vector<T> x = samples<T>(bins, unsigned(n));
    const auto isReal = [=](size_t k) { return k == 0 || 2 * k == n; };
    Spectrum<T> s;
    for (size_t k = 0; k < bins; ++k) {
        if (order != Ccs && isReal(k)) x[k].im = 0;
        s.half.push_back(x[k].re);
        if (order == Ccs || !isReal(k)) s.half.push_back(x[k].im);
    }
    if (order == Perm && n % 2 == 0) { // the middle bin stands behind the first one
        const P middle = s.half.back();
        s.half.pop_back();
        s.half.insert(s.half.begin() + 1, middle);
    }
    for (size_t k = 0; k < n; ++k) s.whole.push_back(k < bins ? x[k] : conj(x[n - k]));
    return s;
}

template <class T, class Half>
void checkExpansion(Order order, ZelStatus (*function)(const Half*, T*, int), ZelStatus (*inPlace)(T*, int))
{
    using P = Part<T>;
    for (size_t n = 1; n < 70; ++n) {
        SCOPED_TRACE(n);
        const Spectrum<T> s = spectrum<T>(order, n);
        const Vector<P> half(s.half, n % 5);
        const Vector<T> apart(n, n % 7), together(n, n % 3);
        ASSERT_EQ(function(reinterpret_cast<const Half*>(static_cast<P*>(half)), apart, int(n)), zelOk);
        std::memcpy(static_cast<void*>(static_cast<T*>(together)), half, s.half.size() * sizeof(P));
        ASSERT_EQ(inPlace(together, int(n)), zelOk);
        // Where its bins have to move, the mirrored imaginary parts are 0 - im in place.
        const bool moves = std::is_floating_point<P>::value && (order == Pack || (order == Perm && n % 2 == 1));
        for (size_t i = 0; i < n; ++i) {
            ASSERT_TRUE(same(apart.at(i), s.whole[i])) << "element " << i;
            T wanted = s.whole[i];
            if (moves && i > n / 2 && wanted.im == 0) wanted.im = 0;
            ASSERT_TRUE(same(together.at(i), wanted)) << "in place, element " << i;
        }
    }
}

TEST(Complex, HalfSpectra)
{
    checkExpansion(Ccs, zelsConjCcs_16sc, zelsConjCcs_16sc_I);
    checkExpansion(Ccs, zelsConjCcs_32fc, zelsConjCcs_32fc_I);
    checkExpansion(Ccs, zelsConjCcs_64fc, zelsConjCcs_64fc_I);
    checkExpansion(Pack, zelsConjPack_16sc, zelsConjPack_16sc_I);
    checkExpansion(Pack, zelsConjPack_32fc, zelsConjPack_32fc_I);
    checkExpansion(Pack, zelsConjPack_64fc, zelsConjPack_64fc_I);
    checkExpansion(Perm, zelsConjPerm_16sc, zelsConjPerm_16sc_I);
    checkExpansion(Perm, zelsConjPerm_32fc, zelsConjPerm_32fc_I);
    checkExpansion(Perm, zelsConjPerm_64fc, zelsConjPerm_64fc_I);

    Zel32f x[] = {1, 2, 3, 4, 5, 0, 0, 0, 0, 0};
    const Zel32f wanted[] = {1, 0, 2, 3, 4, 5, 4, -5, 2, -3};
    Zel32fc* z = reinterpret_cast<Zel32fc*>(x);
    EXPECT_EQ(zelsConjPack_32fc(x, z, 5), zelOk); // the source as destination is in place, too
    EXPECT_TRUE(same(x, wanted));
}

template <class T>
void checkParts(ZelStatus (*real)(const T*, Part<T>*, int), ZelStatus (*imag)(const T*, Part<T>*, int),
                ZelStatus (*split)(const T*, Part<T>*, Part<T>*, int),
                ZelStatus (*join)(const Part<T>*, const Part<T>*, T*, int))
{
    using P = Part<T>;
    const auto re = [](const std::vector<T>& z) {
        std::vector<P> v;
        for (T x : z) v.push_back(x.re);
        return v;
    };
    const auto im = [](const std::vector<T>& z) {
        std::vector<P> v;
        for (T x : z) v.push_back(x.im);
        return v;
    };
    checkVector<T, P>(real, re);
    checkVector<T, P>(imag, im);
    // Taken apart and put together again, with all parts or with one of them.
    const auto both = [=](const T* a, T* d, int n) {
        const Vector<P> x(size_t(n), 1), y(size_t(n), 6);
        EXPECT_EQ(split(a, x, y, n), zelOk);
        return join(n % 3 == 1 ? nullptr : static_cast<P*>(x), n % 3 == 2 ? nullptr : static_cast<P*>(y), d, n);
    };
    checkVector<T, T>(both, [](std::vector<T> z) {
        for (T& x : z) {
            if (z.size() % 3 == 1) x.re = 0;
            if (z.size() % 3 == 2) x.im = 0;
        }
        return z;
    });
}

TEST(Complex, RealAndImaginaryParts)
{
    checkParts(zelsReal_16sc, zelsImag_16sc, zelsCplxToReal_16sc, zelsRealToCplx_16s);
    checkParts(zelsReal_32fc, zelsImag_32fc, zelsCplxToReal_32fc, zelsRealToCplx_32f);
    checkParts(zelsReal_64fc, zelsImag_64fc, zelsCplxToReal_64fc, zelsRealToCplx_64f);
}

TEST(Complex, ChecksPointersThenLength)
{
    Zel32f x[4] = {1, 2, 3, 4};
    Zel32fc z[2] = {{5, 6}, {7, 8}};
    EXPECT_EQ(zelsConj_32fc(nullptr, z, 0), zelErrNullPtr);
    EXPECT_EQ(zelsConj_32fc(z, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(zelsConj_32fc_I(z, 0), zelErrSize);
    EXPECT_EQ(zelsFlip_32f(nullptr, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(zelsFlip_32f(x, x, 0), zelErrSize);
    EXPECT_EQ(zelsConjPack_32fc(nullptr, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(zelsConjPack_32fc_I(z, -1), zelErrSize);
    EXPECT_EQ(zelsCplxToReal_32fc(z, x, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(zelsRealToCplx_32f(x, x, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(zelsRealToCplx_32f(nullptr, nullptr, z, 0), zelErrSize); // here the sources come last
    EXPECT_EQ(zelsRealToCplx_32f(nullptr, nullptr, z, 1), zelErrNullPtr);
    EXPECT_EQ(x[0], 1);
    EXPECT_EQ(z[0].re, 5);
}

} // namespace
