// The orders in which the stateless filters add their terms. Callers get the same bits on every processor and however
// they cut a signal into calls, so an order is written once, for any number of outputs side by side in the lanes.
//
// An order has sum(count, tap, x): tap(k) is the tap of term k, and x(k) are the samples that it meets, a Many.
#pragma once

#include <algorithm>
#include <iterator>

#include "fir/kernels.h"

namespace zel::fir {

template <class V, int n>
struct Many {
    V v[n];
};

// f of the first vectors, of the second ones, and so on.
template <class F, class V, int n, class... More>
ZEL_INLINE auto each(F f, const Many<V, n>& a, const More&... more)
{
    Many<decltype(f(a.v[0], more.v[0]...)), n> results;
#pragma GCC unroll 8
    for (int i = 0; i < n; ++i) results.v[i] = f(a.v[i], more.v[i]...);
    return results;
}

template <class V, int n>
inline Many<V, n> operator+(const Many<V, n>& a, const Many<V, n>& b)
{
    return each([](const V& p, const V& q) { return p + q; }, a, b);
}

// Samples times a tap. Each complex product is finished before it is added to anything.
template <class X, class Tap>
inline X product(const X& x, Tap tap)
{
    if constexpr (parts<Tap> == 2)
        return each([=](auto v) { return subAdd(v * tap.re, turned(v) * tap.im); }, x);
    else
        return each([=](auto v) { return v * tap; }, x);
}

template <int n>
inline Many<Double2, 2 * n> inDoubles(const Many<Float4, n>& x)
{
    Many<Double2, 2 * n> wide;
    for (int i = 0; i < n; ++i) wide.v[2 * i] = toDoubles(x.v[i]).low, wide.v[2 * i + 1] = toDoubles(x.v[i]).high;
    return wide;
}

inline Many<double, 1> inDoubles(const Many<float, 1>& x) { return {{x.v[0]}}; }

struct Order {
    static constexpr int vectors = 4;   // of samples, for eight of sums or fewer
    static constexpr bool wide = false; // products in single precision are summed in double precision
};

template <bool isWide>
struct OfProducts : Order {
    static constexpr int vectors = isWide ? 2 : 4;
    static constexpr bool wide = isWide;

    template <class X, class Tap>
    static auto term(const X& x, Tap tap)
    {
        if constexpr (wide)
            return inDoubles(product(x, tap));
        else
            return product(x, tap);
    }
};

// One after the other.
template <bool wide = false>
struct InTurn : OfProducts<wide> {
    template <class Tap, class X>
    static auto sum(size_t count, Tap tap, X x)
    {
        decltype(InTurn::term(x(0), tap(0))) total{};
        for (size_t k = 0; k < count; ++k) total = total + InTurn::term(x(k), tap(k));
        return total;
    }
};

// The even and the odd terms by themselves; a last one without a partner is added to their sum.
template <bool wide = false>
struct TwoSums : OfProducts<wide> {
    template <class Tap, class X>
    static auto sum(size_t count, Tap tap, X x)
    {
        const auto term = [&](size_t k) { return TwoSums::term(x(k), tap(k)); };
        decltype(term(0)) even{}, odd{};
        for (size_t k = 0; k + 2 <= count; k += 2) even = even + term(k), odd = odd + term(k + 1);
        return count % 2 ? even + odd + term(count - 1) : even + odd;
    }
};

// Complex: the products with the taps' real parts and those with their imaginary parts are joined at the end.
template <bool inFours>
struct JoinedLast : Order {
    static constexpr int vectors = inFours ? 2 : 4;

    template <class Tap, class X>
    static auto sum(size_t count, Tap tap, X x)
    {
        using Samples = decltype(x(0));
        const auto term = [&](size_t k) {
            const Samples samples = x(k);
            return Many<Samples, 2>{{product(samples, tap(k).re), product(samples, tap(k).im)}};
        };
        Many<Samples, 2> total{};
        size_t k = 0;
        if constexpr (inFours)
            for (; k + 4 <= count; k += 4) total = total + term(k) + (term(k + 1) + term(k + 2)) + term(k + 3);
        for (; k < count; ++k) total = total + term(k);
        return each([](auto byRe, auto byIm) { return subAdd(byRe, turned(byIm)); }, total.v[0], total.v[1]);
    }
};

// Complex: each of the four products of a term is added by itself, first those with the real part of the tap or, with
// `samplesFirst`, of the sample.
template <bool samplesFirst = false>
struct PartByPart : Order {
    template <class Tap, class X>
    static auto sum(size_t count, Tap tap, X x)
    {
        decltype(x(0)) total{};
        for (size_t k = 0; k < count; ++k) {
            const auto add = [h = tap(k)](auto sum, auto v) {
                if constexpr (samplesFirst)
                    return subAdd(sum + bothRe(v) * Double2{h.re, h.im}, bothIm(v) * Double2{h.im, h.re});
                else
                    return subAdd(sum + v * h.re, turned(v) * h.im);
            };
            total = each(add, total, x(k));
        }
        return total;
    }
};

// Blocks of eight terms go into eight sums, or into three; what is left is added from the last term back.
template <int sums>
struct InEights : Order {
    static constexpr int vectors = 1;

    template <class Tap, class X>
    static auto sum(size_t count, Tap tap, X x)
    {
        const auto term = [&](size_t k) { return product(x(k), tap(k)); };
        decltype(term(0)) s[8] = {};
        for (size_t k = 0; k + 8 <= count; k += 8)
#pragma GCC unroll 8
            for (int j = 0; j < 8; ++j) {
                auto& into = s[sums == 8 || j == 0 ? j : 2 - j % 2];
                into = into + term(k + j);
            }
        auto total = sums == 8 ? (s[0] + s[1] + (s[2] + s[3])) + (s[4] + s[5] + (s[6] + s[7])) : s[0] + s[1] + s[2];
        for (size_t k = count; k > count / 8 * 8; --k) total = total + term(k - 1);
        return total;
    }
};

// Integer sums wrap around, in whatever order.
struct Wrapping : Order {};

template <class Order, class Tap>
using SumIn = std::conditional_t<Order::wide, Like<Tap, Zel64f, Zel64fc>, SumOf<Tap>>;

// ---- an order at work ----

// A complex sample in the first two lanes.
template <class R, class Data>
inline Vec<R> bothParts(Data x)
{
    if constexpr (sizeof(Data) == 16) {
        return Vec<R>{x.re, x.im};
    } else {
        const __m128i bits = loadBytes<sizeof(Data)>(&x);
        using Quad = std::conditional_t<isFloat<Data>, Float4, Int4>;
        const Quad quad = Quad(sizeof(Data) == 4 ? Int4(_mm_unpacklo_epi16(bits, bits)) >> 16 : Int4(bits));
        if constexpr (sizeof(R) == 8)
            return toDoubles(quad).low;
        else if constexpr (isFloat<Data>)
            return quad;
        else
            return toFloats(quad);
    }
}

// One output: sample(k) is the element that meets tap(k).
template <class Order, class TapAt, class SampleAt>
inline auto oneSum(size_t count, TapAt tap, SampleAt sample)
{
    using Tap = decltype(tap(0));
    SumIn<Order, Tap> sum{};
    if constexpr (isFloat<Tap>) {
        const auto x = [&](size_t k) {
            const auto value = sample(k);
            if constexpr (parts<Tap> == 2)
                return Many<Vec<Part<Tap>>, 1>{{bothParts<Part<Tap>>(value)}};
            else
                return Many<Tap, 1>{{Tap(value)}};
        };
        const auto total = Order::sum(count, tap, x);
        memcpy(&sum, &total, sizeof sum);
    } else {
        for (size_t k = 0; k < count; ++k) sum = plusProduct(sum, sample(k), tap(k));
    }
    return sum;
}

// A vector of samples in the type of the taps: neighbours, or `stride` apart.
template <class Tap, bool neighbours, class Data>
inline Vec<Part<Tap>> samplesAt(const Data* x, [[maybe_unused]] size_t stride)
{
    using R = Part<Tap>;
    using D = Part<Data>;
    if constexpr (!neighbours && lanes<Tap> != 1) {
        const auto lane = [=](size_t i) { return R(load(realParts(x + i / parts<Tap> * stride) + i % parts<Tap>)); };
        if constexpr (lanes<R> == 4)
            return Vec<R>{lane(0), lane(1), lane(2), lane(3)};
        else
            return Vec<R>{lane(0), lane(1)};
    } else if constexpr (std::is_same_v<D, R>) {
        return loadVec(realParts(x));
    } else if constexpr (lanes<R> == 4) {
        return toFloats(loadQuad(realParts(x)));
    } else {
        using Two = std::conditional_t<isFloat<D>, Zel32fc, std::conditional_t<sizeof(D) == 2, Zel16sc, Zel32sc>>;
        return bothParts<R>(loadAs<Two>(x));
    }
}

// n outputs with floating-point taps: tap(k) meets x[place(k)] in the first, and the sample `stride` further in each
// next one. y must not overlap the samples.
template <class Order, bool neighbours, class TapAt, class Place, class Data, class Sum>
inline void manySums(size_t count, TapAt tap, Place place, const Data* x, size_t stride, Sum* y, size_t n)
{
    using Tap = decltype(tap(0));
    constexpr int vectors = sizeof(void*) == 8 ? Order::vectors : (Order::vectors + 1) / 2;
    constexpr size_t group = vectors * lanes<Tap>;
    if (n < group) {
        for (size_t i = 0; i < n; ++i)
            store(y + i, oneSum<Order>(count, tap, [&](size_t k) { return load(x + i * stride + place(k)); }));
        return;
    }
    for (size_t i = 0; i < n; i += group) {
        i = std::min(i, n - group); // the last group may overlap the one before
        const auto sums = Order::sum(count, tap, [&, first = x + i * stride](size_t k) {
            Many<Vec<Part<Tap>>, vectors> samples;
#pragma GCC unroll 8
            for (int v = 0; v < vectors; ++v)
                samples.v[v] = samplesAt<Tap, neighbours>(first + place(k) + v * lanes<Tap> * stride, stride);
            return samples;
        });
        for (size_t v = 0; v < std::size(sums.v); ++v) storeVec(realParts(y + i + v * lanes<Sum>), sums.v[v]);
    }
}

// The same with integer taps, oldest sample first: y[i] = x[i * stride] * tap(0) + x[i * stride + 1] * tap(1) + ...
// The kernels multiply by 16-bit numbers, so the taps are cut into digits of 15 bits. Mostly there is only one.
template <class TapAt, class Data, class Sum>
inline void wrappingSums(size_t count, TapAt tap, const Data* x, size_t stride, Sum* y, size_t n)
{
    constexpr size_t piece = 256;
    Sum rest[piece], sums[piece];
    Data digits[piece];
    std::fill_n(y, n, Sum{});
    for (size_t k = 0; k < count; k += piece) {
        const size_t length = std::min(piece, count - k);
        for (size_t j = 0; j < length; ++j) rest[j] = castTo<Sum>(tap(k + j));
        Zel32s more = 1;
        for (int shift = 0; more; shift += 15) {
            more = 0;
            for (size_t j = 0; j < length * parts<Sum>; ++j) {
                Zel32s& value = realParts(rest)[j];
                const bool fits = value >= -32767 && value <= 32767;
                realParts(digits)[j] = Zel16s(fits ? value : value & 0x7FFF);
                value = fits ? 0 : value >> 15;
                more |= value;
            }
            for (size_t at = 0; at < n; at += piece) {
                const size_t m = std::min(piece, n - at);
                windowSums(x + k + at * stride, stride, digits, length, sums, m);
                Zel32s* into = realParts(y + at);
                for (size_t i = 0; i < m * parts<Sum>; ++i)
                    into[i] = Zel32s(Zel32u(into[i]) + (Zel32u(realParts(sums)[i]) << shift));
            }
        }
    }
}

} // namespace zel::fir
