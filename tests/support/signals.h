// What the tests of windows, generators and designs share: vectors of any element type, seen as plain doubles.
#pragma once

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>

#include "tests/support/zt.h"

namespace zt {

constexpr double pi = 3.141592653589793;
constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();
constexpr double infinity = std::numeric_limits<double>::infinity();

// The parts of all elements, in memory order.
using Values = std::vector<double>;

template <class T>
auto partOf(T element, int) -> decltype(element.re);
template <class T>
T partOf(T, ...);
template <class T>
using PartOf = decltype(partOf(T(), 0));
template <class T>
constexpr int partsOf = sizeof(T) / sizeof(PartOf<T>);

// What generate(pDst) writes to len guarded elements.
template <class T, class Generate>
Values generated(int len, Generate generate, size_t gap = 0)
{
    Vector<PartOf<T>> dst(size_t(len) * partsOf<T>, gap);
    EXPECT_EQ(generate(reinterpret_cast<T*>(static_cast<PartOf<T>*>(dst))), zelOk);
    const auto parts = dst.values();
    return Values(parts.begin(), parts.end());
}

inline testing::AssertionResult near(const Values& got, const Values& wanted, double tolerance = 0)
{
    if (got.size() != wanted.size()) return testing::AssertionFailure() << "the lengths differ";
    for (size_t i = 0; i < got.size(); ++i)
        if (!(std::fabs(got[i] - wanted[i]) <= tolerance))
            return testing::AssertionFailure() << "value " << i << " of " << got.size() << " is " << got[i] << ", not "
                                               << wanted[i] << " (off by " << got[i] - wanted[i] << ")";
    return testing::AssertionSuccess();
}

template <class T>
double inRange(double x)
{
    return std::clamp<double>(x, std::numeric_limits<T>::lowest(), std::numeric_limits<T>::max());
}

// A function as a C caller may use it: with any int for an enumeration.
template <class... A>
auto withInts(ZelStatus (*function)(A...))
{
    using Loose = ZelStatus (*)(std::conditional_t<std::is_enum_v<A>, int, A>...);
    return reinterpret_cast<Loose>(reinterpret_cast<void (*)()>(function));
}

} // namespace zt
