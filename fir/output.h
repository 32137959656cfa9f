// How the sums of a filter become its output: rounded, scaled and stored in the type of the data.
#pragma once

#include <iterator>

#include "fir/pairs.h"
#include "simd/round.h"
#include "simd/scale.h"

namespace zel::fir {

// How sums become data. Integer sums round their halves to even in the first two ways.
enum class Finish {
    converted,   // as by zelsConvert: to nearest even whatever the caller has set; floats stop at the largest one
    callersMode, // in the thread's rounding mode
    halfAway,    // to nearest, halves away from zero; 0 for a NaN
    down,        // integer sums only
};

// That of single-rate blocks.
template <class Work, class Data>
constexpr Finish
    singleRateFinish = (sizeof(Part<Work>) == 8 && sizeof(Part<Data>) == 2) || std::is_same_v<Data, Zel32fc>
                           ? Finish::callersMode
                           : Finish::converted;

// That of the forms without a state.
template <class Tap, class Data>
constexpr Finish statelessFinish = isFloat<Tap> && !isFloat<Data> ? Finish::halfAway : Finish::callersMode;

struct Output {
    Finish finish;
    int scaleFactor;
};

// The one shift that does both factors' work on an integer sum.
inline int netScaleFactor(int scaleFactor, int tapsFactor)
{
    return int(std::clamp<int64_t>(int64_t(scaleFactor) - tapsFactor, -31, 31));
}

// Without a state, 16-bit taps are fractions of 2^15.
template <class Tap>
inline int statelessScale(int scaleFactor)
{
    return std::is_same_v<Tap, Zel16s> ? netScaleFactor(scaleFactor, -15) : scaleFactor;
}

// Calls use(op) with the operation that makes quads of the real type D of quads of sums. Floats are given by their
// bits, as mapQuads does. Not for floating-point sums that are to be `converted`.
template <class Sum, class D, class Use>
inline void withFinish(Output out, Use use)
{
    const int s = out.scaleFactor;
    if constexpr (std::is_same_v<Sum, Zel32s>) {
        if (s <= 0)
            use([=](Int4 x) { return shiftedUp<D>(x, s); });
        else if (out.finish == Finish::down)
            use([=](Int4 x) { return x >> s; });
        else if (out.finish == Finish::halfAway)
            use([=](Int4 x) { return shiftedDown<Round::halfAway>(x, s); });
        else
            use([=](Int4 x) { return shiftedDown<Round::halfEven>(x, s); });
    } else if constexpr (std::is_same_v<D, Zel32f>) {
        use([](Double4 x) { return Int4(toFloats(x)); });
    } else if (out.finish == Finish::halfAway) {
        const auto away = [scale = Scale<Zel64f>(s)](Double2 x) {
            x = plusHalf(scale(Double2(Int4(x) & Int4(x == x))));
            return cutToInts(smaller(x, Double2{} + std::numeric_limits<D>::max()));
        };
        const auto both = [=](Double4 x) { return firstTwo(away(x.low), away(x.high)); };
        if constexpr (std::is_same_v<Sum, Zel32f>)
            use([=](Int4 x) { return both(toDoubles(Float4(x))); });
        else
            use(both);
    } else if constexpr (std::is_same_v<Sum, Zel32f>) {
        use([scale = Scale<Sum>(s)](Int4 x) { return toInts(limited<D>(scale(Float4(x)))); });
    } else {
        use([scale = Scale<Sum>(s)](Double4 x) { return toInts(limited<D>(Double4{scale(x.low), scale(x.high)})); });
    }
}

// One sum, real or complex.
template <class Data, class Sum>
inline Data narrowed(Sum sum, [[maybe_unused]] Output out)
{
    if constexpr (isFloat<Data>) {
        return castTo<Data>(sum);
    } else {
        Part<Data> four[4];
        withFinish<Part<Sum>, Part<Data>>(out,
                                          [&](auto op) { storeQuad(four, op(quadAt(realParts(constant(sum)), 0))); });
        return loadAs<Data>(four);
    }
}

// n real numbers, or parts of complex ones.
template <class Sum, class D>
void narrow(const Sum* sums, D* dst, size_t n, Output out);

// Stores n sums as data, `stride` elements apart.
template <class Sum, class Data>
__attribute__((noinline)) void deliver(const Sum* sums, Data* dst, size_t stride, size_t n, Output out)
{
    if constexpr (std::is_same_v<Sum, Data>) {
        if (stride == 1) {
            memcpy(dst, sums, n * sizeof(Data));
            return;
        }
#pragma GCC unroll 8
        for (size_t i = 0; i < n; ++i, dst += stride) store(dst, sums[i]);
    } else if (stride == 1) {
        narrow(realParts(sums), realParts(dst), n * parts<Data>, out);
    } else {
        Data data[256];
        for (size_t at = 0; at < n; at += std::size(data)) {
            const size_t count = std::min(n - at, std::size(data));
            deliver(sums + at, data, 1, count, out);
            deliver(data, dst + at * stride, stride, count, out);
        }
    }
}

// Has compute(at, sums, count) form n sums, piece by piece, and delivers them.
template <class Sum, class Data, class Compute>
inline void produce(Data* dst, size_t stride, size_t n, Output out, Compute compute)
{
    if constexpr (std::is_same_v<Sum, Data>)
        if (stride == 1) return compute(0, dst, n);
    alignas(16) Sum sums[4096 / sizeof(Sum)];
    for (size_t at = 0; at < n; at += std::size(sums)) {
        const size_t count = std::min(n - at, std::size(sums));
        compute(at, sums, count);
        deliver(sums, dst + at * stride, stride, count, out);
    }
}

} // namespace zel::fir
