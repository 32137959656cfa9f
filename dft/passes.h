// Complex transforms of a length that is a product of radices, in natural order
//
// The first pass takes the source in its own order and makes transforms of as many points as its radix. It leaves each
// of them in the work buffer at its number with the digits reversed, so that the ones that belong together are
// neighbours. Every stage then turns `radix` transforms of m points, the rows of a block, into one of radix * m points:
// it multiplies row l, column j by the twiddle exp(-2 pi i l j / (radix * m)), and takes a butterfly down each column.
// The last stage has one block, and writes the destination.
//
// All passes are forward ones: see asForward.
#pragma once

#include "dft/butterflies.h"
#include "dft/paths.h"

namespace zel::dft {

// The order of operations in a stage depends on whether its rows are a multiple of lanes<T> long. The first pass has
// the order of those that are not.
template <class T>
constexpr Order orderOf(int radix, bool wholeLanes)
{
    if (radix == 5) return wholeLanes ? Order::centreLast : Order::centreFirst;
    if (radix != anyPrime) return Order::centreLast;
    if (sizeof(T) == 4) return wholeLanes ? Order::centreFirst : Order::oddAndEven;
    return wholeLanes ? Order::centreLast : Order::centreFirst;
}

// A butterfly of 16 points without a neighbour fills its vectors with two points each: the same bits in half the time.
template <class In>
ZEL_INLINE void sixteenAlone(In in, float* to)
{
    using V = Packed<float, 2, false>;
    V x[8];
    unroll<8>([&](size_t j) { x[j] = lows(V{in(2 * j)}, V{in(2 * j + 1)}); });
    dft4xM<4, Eighth::sumFirst, V>(x, x, Keep(), Keep());
    unroll<8>([&](size_t k) { x[k].store(to + 4 * k); });
}

// The butterflies of the first pass from `first` to before `end`.
template <int R, Order O, class T, class Src>
ZEL_INLINE void firstButterflies(const DftRecord<T>& record, Src src, T* work, size_t first, size_t end,
                                 DigitReversal& places)
{
    const Butterfly<T, R, O> butterfly(record, record.firstPass());
    const size_t distance = size_t(record.firstPass().stride);
    inSteps<T>(first, end, [&](size_t i, auto n) {
        const auto in = [&](size_t row) { return held(src.at(i + row * distance).load(n)); };
        T* to = work + 2 * places.next();
        if constexpr (R == 16 && n < width<T>) {
            sixteenAlone(in, to);
        } else if constexpr (n == 1) {
            butterfly(in, [&](size_t k, Vec<T> y) { storeValues(to + 2 * k, one, y); });
        } else {
            // Two results of one butterfly make a vector.
            T* next = work + 2 * places.next();
            Vec<T> y[R == anyPrime ? maxRadix : R];
            butterfly(in, [&](size_t k, Vec<T> result) { y[k] = result; });
            const size_t radix = butterfly.radix();
#pragma GCC unroll 8
            for (size_t k = 0; k + 1 < radix; k += 2) {
                storeVec<T>(to + 2 * k, _mm_movelh_ps(y[k], y[k + 1]));
                storeVec<T>(next + 2 * k, _mm_movehl_ps(y[k + 1], y[k]));
            }
            if (radix % 2 != 0) {
                storeValues(to + 2 * (radix - 1), one, y[radix - 1]);
                storeValues(next + 2 * (radix - 1), one, second(y[radix - 1]));
            }
        }
    });
}

template <int R, class T, class Src>
__attribute__((noinline, flatten)) void firstPass(const DftRecord<T>& record, Src src, T* work)
{
    const size_t count = size_t(record.firstPass().stride);
    DigitReversal places(record.factors);
    if constexpr (R != 8) {
        firstButterflies<R, orderOf<T>(R, false)>(record, src, work, 0, count, places);
    } else if constexpr (sizeof(T) == 8) {
        firstButterflies<R, Order::eighthsApart>(record, src, work, 0, count, places);
    } else {
        // Interleaved values round one way, but for the last row of the next stage if their number is odd.
        size_t apart = 0;
        if constexpr (!std::is_same_v<Src, Arrays<T>>) {
            const DftFactor& next = record.factors[record.lastFactor];
            apart = count - size_t(next.radix % 2 * next.stride);
            firstButterflies<R, Order::eighthsApart>(record, src, work, 0, apart, places);
        }
        firstButterflies<R, Order::eighthsInside>(record, src, work, apart, count, places);
    }
}

// One block of a stage, from `block` to dst, which may be the same. Its twiddles stand in the order of their use.
template <class T, class B, class W, class Dst>
ZEL_INLINE void combineRows(const B& butterfly, size_t m, const W* twiddles, Pairs<T> block, Dst dst)
{
    size_t j = firstTwiddledColumn<T>(m);
    if (j != 0)
        butterfly([&](size_t row) { return held(block.at(row * m).load(one)); },
                  [&](size_t k, Vec<T> y) { dst.at(k * m).store(one, y); });
    do {
        butterfly(
            [&](size_t row) {
                const Vec<T> x = held(block.at(j + row * m).load(full<T>));
                return row == 0 ? x : twiddles[row - 1].times(x);
            },
            [&](size_t k, Vec<T> y) { dst.at(j + k * m).store(full<T>, y); });
        twiddles += butterfly.radix() - 1;
    } while ((j += width<T>) < m);
}

template <int R, Order O, class T>
__attribute__((noinline, flatten)) void innerStage(const DftRecord<T>& record, const DftFactor& stage, Pairs<T> work)
{
    const Butterfly<T, R, O> butterfly(record, stage);
    const auto* twiddles = areaAt<WideTwiddle<T>>(&record, stage.twiddles);
    const size_t m = size_t(stage.subLen);
    for (int blocks = stage.stride; blocks > 0; --blocks, work = work.at(butterfly.radix() * m))
        combineRows(butterfly, m, twiddles, work, work);
}

template <int R, Order O, class T, class Dst>
__attribute__((noinline, flatten)) void lastStage(const DftRecord<T>& record, Pairs<T> work, Dst dst)
{
    const DftFactor& stage = record.factors[0];
    combineRows(Butterfly<T, R, O>(record, stage), size_t(stage.subLen), areaAt<Twiddle<T>>(&record, stage.twiddles),
                work, dst);
}

// Calls f with the radix and the order of a stage as constants. A 2 is never an inner stage, and the last one is even
// only in double precision, in variant 1.
template <class T, int... Even, class F>
ZEL_INLINE void withStage(const DftFactor& stage, F f)
{
    withRadix<Even..., 5, 3, 7, 11, 13>(stage.radix, [&](auto radix) {
        if (size_t(stage.subLen) % lanes<T> == 0)
            f(radix, std::integral_constant<Order, orderOf<T>(radix, true)>());
        else
            f(radix, std::integral_constant<Order, orderOf<T>(radix, false)>());
    });
}

template <class T, class... P>
__attribute__((flatten)) void mixedRadix(const DftRecord<T>& record, FftDirection dir, T* work, P*... arrays)
{
    asForward<T>(dir, arrays..., [&](auto src, auto dst) {
        const Pairs<T> between{work};
        withRadix<16, 8, 4, 6, 2, 3, 5, 7, 11, 13>(record.firstPass().radix,
                                                   [&](auto radix) { firstPass<radix>(record, src, work); });
        for (const DftFactor* stage = record.factors + record.lastFactor; stage != record.factors; --stage)
            withStage<T, 4>(*stage, [&](auto radix, auto order) { innerStage<radix, order>(record, *stage, between); });
        const auto last = [&](auto radix, auto order) { lastStage<radix, order>(record, between, dst); };
        if constexpr (sizeof(T) == 4)
            withStage<T>(record.factors[0], last);
        else
            withStage<T, 4, 2>(record.factors[0], last);
    });
}

} // namespace zel::dft
