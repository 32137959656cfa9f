// What the tests of the statistics share: sources at chosen addresses, and layouts written out element by element.
#pragma once

#include <string_view>
#include <tuple>

#include "tests/support/numbers.h"

namespace zt::stats {

// A source whose address is `offset` modulo 32. One of the offsets puts its end right before an unreadable page.
template <class T>
struct Placed : Vector<T> {
    Placed(const std::vector<T>& values, size_t offset) : Vector<T>(values, -(values.size() * sizeof(T) + offset) % 32)
    {
    }
    int len() const { return int(this->size()); }
};

// What call(pointer) writes, at an odd address.
template <class R, class Call>
R resultOf(Call call)
{
    Vector<R> result(1, 1);
    EXPECT_EQ(call(static_cast<R*>(result)), zelOk);
    return result.at(0);
}
template <class T, class R, class... More, class... Given>
R resultOf(ZelStatus (*f)(const T*, int, R*, More...), const Placed<T>& x, Given... more)
{
    return resultOf<R>([&](R* result) { return f(x, x.len(), result, more...); });
}
template <class X, class Y, class R, class... More, class... Given>
R resultOf(ZelStatus (*f)(const X*, const Y*, int, R*, More...), const Placed<X>& x, const Placed<Y>& y, Given... more)
{
    return resultOf<R>([&](R* result) { return f(x, y, x.len(), result, more...); });
}

// All lengths up to `all`, then the given ones.
inline std::vector<size_t> lengths(size_t all, std::vector<size_t> more = {})
{
    for (size_t n = all; n >= 1; --n) more.insert(more.begin(), n);
    return more;
}

// Numbers of many sizes, so that every other order of additions shows; integers with many at the ends of their range.
template <class T>
std::vector<T> rough(size_t n, unsigned seed = 1)
{
    using P = PartOf<T>;
    std::vector<P> parts = random<P>(n * partCount<T>, seed + unsigned(n));
    std::mt19937 engine(seed);
    for (P& part : parts)
        if constexpr (std::is_floating_point_v<P>)
            part = std::ldexp(part / 3, int(engine() % 6));
        else if (engine() % 4 == 0)
            part = engine() % 3 ? std::numeric_limits<P>::min() : std::numeric_limits<P>::max();
    std::vector<T> v(n);
    std::memcpy(v.data(), parts.data(), n * sizeof(T));
    return v;
}

// Few different numbers, among them zeros of both signs and, by the seed, some NaNs, each with other bits.
template <class T>
std::vector<T> treacherous(size_t n, unsigned seed)
{
    std::mt19937 engine(seed * 1000 + unsigned(n));
    std::vector<T> v(n);
    for (T& x : v) {
        const int size = int(engine() % (seed % 2 ? 4 : 200));
        const bool negative = seed % 3 == 0 || size == 0 ? engine() % 2 : seed % 3 == 1;
        x = negative ? -T(size) : T(size);
        if (seed % 4 >= 2 && engine() % (n / 4 + 2) == 0) {
            x = std::numeric_limits<T>::quiet_NaN();
            const auto payload = uint16_t(engine());
            std::memcpy(&x, &payload, 2);
        }
    }
    return v;
}

// Says for each element which of 16 partial results, 0 to f, it goes to.
class Plan {
public:
    explicit Plan(size_t n) : n(n) {}
    size_t done() const { return to.size(); }
    size_t left() const { return n - to.size(); }

    Plan& once(std::string_view block)
    {
        if (left() >= block.size())
            for (char c : block) to.push_back(c <= '9' ? c - '0' : c - 'a' + 10);
        return *this;
    }
    Plan& repeat(std::string_view block, size_t whileLeft = 0)
    {
        while (left() >= std::max(block.size(), whileLeft)) once(block);
        return *this;
    }
    // Single elements to 0, until the next one of a source at `offset` lies at a multiple of 16.
    Plan& align(size_t offset, size_t size)
    {
        while (left() && (offset + done() * size) % 16) once("0");
        return *this;
    }

    // p[k] = step(p[k], i) for each element i, which goes to k.
    template <class P, class Step>
    std::array<P, 16> run(Step step, P start = {}) const
    {
        EXPECT_EQ(left(), 0u);
        std::array<P, 16> p;
        p.fill(start);
        for (size_t i = 0; i < to.size(); ++i) p[to[i]] = step(p[to[i]], i);
        return p;
    }
    template <class Term>
    auto sums(Term term) const
    {
        using P = decltype(term(0));
        return run<P>([&](P sum, size_t i) { return sum + term(i); });
    }

private:
    size_t n;
    std::vector<int> to;
};

constexpr int scaleFactors[] = {INT32_MIN, -64, -32, -31, -16, -3, -1, 0,  1,        2,
                                7,         16,  20,  31,  32,  40, 63, 64, INT32_MAX};

// Null pointers and bad lengths are refused, and nothing is written. The first argument of 32 bits is the length.
struct Checks {
    int leastLen = 1;
    int optional = -1; // the pointer, counted from 0, that may be null
    ZelStatus bothWrong = zelErrNullPtr;
};
template <class... A>
void expectChecks(ZelStatus (*f)(A...), Checks checks = {})
{
    std::array<double, 8> memory = {1, 2, 3, 4, 5, 6, 7, 8};
    const auto before = memory;
    const auto call = [&](int null, int len) {
        int pointers = 0, numbers = 0;
        const auto make = [&](auto a) {
            if constexpr (std::is_pointer_v<decltype(a)>)
                return pointers++ == null ? a : static_cast<decltype(a)>(static_cast<void*>(memory.data()));
            else
                return numbers++ == 0 ? decltype(a)(len) : a;
        };
        return std::apply(f, std::tuple<A...>{make(A{})...});
    };
    for (int null = 0; null < (std::is_pointer_v<A> + ...); ++null) {
        if (null == checks.optional) continue;
        EXPECT_EQ(call(null, 2), zelErrNullPtr);
        EXPECT_EQ(call(null, 0), checks.bothWrong);
    }
    for (int len : {checks.leastLen - 1, -1, INT32_MIN}) EXPECT_EQ(call(checks.optional, len), zelErrSize);
    EXPECT_TRUE(memory == before);
}

} // namespace zt::stats
