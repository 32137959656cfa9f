// Runs element-wise functions over every alignment, lengths around the vector loops, in place and out of place, and
// compares each element with a plain model.
#pragma once

#include <climits>

#include "tests/support/numbers.h"

namespace zt {

// Scale factors worth a look: none, small ones, the ends of the types, the ends of int.
constexpr int scaleFactors[] = {0,   1,   2,   7,   8,    9,       15,  16,  17,    18,     31, 32,
                                33,  62,  63,  64,  1000, INT_MAX, -1,  -2,  -7,    -8,     -9, -15,
                                -16, -17, -31, -32, -33,  -62,     -63, -64, -1000, INT_MIN};

// Random elements, with the ends of the range and small numbers among the integers.
template <class T>
std::vector<T> elements(size_t n, unsigned seed)
{
    std::vector<T> v = random<T>(n, seed);
    if constexpr (std::is_integral<T>::value) {
        const T special[] = {std::numeric_limits<T>::min(), std::numeric_limits<T>::max(), 0, 1, T(-1), 2, 3, 5};
        for (size_t i = 0; i < n; ++i)
            if ((i * 7 + seed) % 5 < 2) v[i] = special[(i + seed) % 8];
    }
    return v;
}

// 20 elements in read-only memory, for calls that have nothing to change.
template <class T>
T* readOnly()
{
    alignas(T) static const Zel8u bytes[20 * sizeof(T)] = {1, 2, 3};
    return reinterpret_cast<T*>(const_cast<Zel8u*>(bytes));
}

// function(src1, src2, dst, len) must write model(src1[i], src2[i]) to dst[i]; the sources may be dst.
// For a function of one source, ignore the other.
template <class A, class B, class D, class Function, class Model>
void checkElements(Function function, Model model)
{
    for (size_t n : {1, 2, 3, 4, 7, 8, 15, 16, 17, 31, 64, 100}) {
        for (size_t gap : {0, 1, 2, 5, 8, 13}) {
            const Vector<A> a(elements<A>(n, unsigned(n)), gap);
            const Vector<B> b(elements<B>(n, unsigned(n) + 77), (gap * 5) % 16);
            const Vector<D> dst(n, (gap * 3) % 16);
            std::vector<D> wanted(n);
            for (size_t i = 0; i < n; ++i) wanted[i] = model(a.at(i), b.at(i));
            const auto compare = [&](const Vector<D>& found, const char* how) {
                for (size_t i = 0; i < n; ++i)
                    ASSERT_TRUE(same(found.at(i), wanted[i]))
                        << how << ", element " << i << " of " << n << ", gap " << gap;
            };
            ASSERT_EQ(function(a, b, dst, int(n)), zelOk);
            compare(dst, "out of place");
            if constexpr (std::is_same<A, D>::value) {
                const Vector<D> inPlace(a.values(), gap);
                ASSERT_EQ(function(inPlace, b, inPlace, int(n)), zelOk);
                compare(inPlace, "over the first source");
            }
            if constexpr (std::is_same<B, D>::value) {
                const Vector<D> inPlace(b.values(), gap);
                ASSERT_EQ(function(a, inPlace, inPlace, int(n)), zelOk);
                compare(inPlace, "over the second source");
            }
            if (testing::Test::HasFatalFailure()) return;
        }
    }
}

// Both forms of a function of two vectors, and of a vector and a constant.
template <class A, class B, class Model>
void checkVectors(ZelStatus (*function)(const A*, const B*, B*, int), ZelStatus (*inPlace)(const A*, B*, int),
                  Model model)
{
    checkElements<A, B, B>(function, model);
    checkElements<A, B, B>(
        [=](const A* a, const B* b, B* d, int n) {
            if (static_cast<const void*>(a) == d) return function(a, b, d, n);
            std::memmove(static_cast<void*>(d), b, size_t(n) * sizeof(B));
            return inPlace(a, d, n);
        },
        model);
}
template <class T, class Model>
void checkConstants(ZelStatus (*function)(const T*, T, T*, int), ZelStatus (*inPlace)(T, T*, int), Model model)
{
    const T val = random<T>(1, 5)[0];
    const auto fixed = [=](T a, T) { return model(a, val); };
    checkElements<T, T, T>([=](const T* a, const T*, T* d, int n) { return function(a, val, d, n); }, fixed);
    checkElements<T, T, T>(
        [=](const T* a, const T*, T* d, int n) {
            std::memmove(static_cast<void*>(d), a, size_t(n) * sizeof(T));
            return inPlace(val, d, n);
        },
        fixed);
}

} // namespace zt
