// What the tests of windows, generators and designs share: vectors of any element type, seen as plain doubles.
#pragma once

#include "tests/support/numbers.h"

namespace zt {

// The parts of all elements, in memory order.
using Values = std::vector<double>;

// What generate(pDst) writes to len guarded elements.
template <class T, class Generate>
Values generated(int len, Generate generate, size_t gap = 0)
{
    Vector<PartOf<T>> dst(size_t(len) * partCount<T>, gap);
    EXPECT_EQ(generate(reinterpret_cast<T*>(static_cast<PartOf<T>*>(dst))), zelOk);
    const auto parts = dst.values();
    return Values(parts.begin(), parts.end());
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
