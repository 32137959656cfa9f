// Complex transforms that leave the spectrum in the order in which the butterflies make it.
//
// Every pass works in place. It cuts each block into `radix` rows, multiplies row l by the l-th power of the block's
// twiddle, and takes a butterfly down each column; the rows are the blocks of the next pass. The first pass has one
// block, whose twiddle is 1, and in the last one a row is a single value. The inverse takes the same steps backwards.
#include "dft/butterflies.h"
#include "dft/paths.h"

namespace zel::dft {
namespace {

template <class T, int R, bool Inverse>
using ButterflyOf = Butterfly<T, R, R == anyPrime ? Order::centreFirst : Order::centreLast, Inverse>;

// One butterfly, with its twiddles on the side that faces the signal. `twiddles` may be nullptr, for none.
template <bool Inverse, class T, class B, class W, class In, class Out>
ZEL_INLINE void twiddledButterfly(const B& butterfly, W twiddles, In in, Out out)
{
    const auto twiddled = [&](size_t row, Vec<T> x) {
        if constexpr (std::is_pointer_v<W>)
            if (row != 0) return twiddles[row - 1].template times<Inverse>(x);
        return x;
    };
    if constexpr (Inverse)
        butterfly(in, [&](size_t row, Vec<T> y) { out(row, twiddled(row, y)); });
    else
        butterfly([&](size_t row) { return twiddled(row, in(row)); }, out);
}

template <bool Inverse, class T, class B, class W>
ZEL_INLINE void runBlock(const B& butterfly, W twiddles, size_t columns, const T* src, T* dst)
{
    inSteps<T>(0, columns, [&](size_t j, auto n) {
        twiddledButterfly<Inverse, T>(
            butterfly, twiddles, [&](size_t row) { return held(loadValues(src + 2 * (j + row * columns), n)); },
            [&](size_t row, Vec<T> y) { storeValues(dst + 2 * (j + row * columns), n, y); });
    });
}

template <int R, bool Inverse, class T>
__attribute__((noinline, flatten)) void firstPass(const DftRecord<T>& record, const T* src, T* dst)
{
    const DftFactor& pass = record.firstPass();
    runBlock<Inverse>(ButterflyOf<T, R, Inverse>(record, pass), nullptr, size_t(pass.stride), src, dst);
}

template <int R, bool Inverse, class T>
__attribute__((noinline, flatten)) void innerStage(const DftRecord<T>& record, const DftFactor& stage, T* data)
{
    const ButterflyOf<T, R, Inverse> butterfly(record, stage);
    const size_t radix = butterfly.radix(), columns = size_t(stage.stride);
    const auto* twiddles = areaAt<Twiddle<T>>(&record, stage.twiddles);
    for (int blocks = stage.subLen; blocks > 0; --blocks, data += 2 * radix * columns, twiddles += radix - 1)
        runBlock<Inverse>(butterfly, twiddles, columns, data, data);
}

// A block has one column, so a vector takes neighbouring blocks.
template <int R, bool Inverse, class T>
__attribute__((noinline, flatten)) void lastStage(const DftRecord<T>& record, const T* src, T* dst)
{
    const DftFactor& stage = record.factors[0];
    const ButterflyOf<T, R, Inverse> butterfly(record, stage);
    const size_t radix = butterfly.radix();
    const auto* twiddles = areaAt<Twiddle<T>>(&record, stage.twiddles);
    inSteps<T>(0, size_t(stage.subLen), [&](size_t block, auto n) {
        const auto in = [&](size_t row) {
            const T* from = src + 2 * (block * radix + row);
            if constexpr (n == 2)
                return held(Vec<T>(_mm_movelh_ps(loadValues(from, one), loadValues(from + 2 * radix, one))));
            else
                return held(loadValues(from, one));
        };
        const auto out = [&](size_t row, Vec<T> y) {
            T* to = dst + 2 * (block * radix + row);
            storeValues(to, one, y);
            if constexpr (n == 2) storeValues(to + 2 * radix, one, second(y));
        };
        twiddledButterfly<Inverse, T>(butterfly, twiddles, in, out);
        twiddles += radix - 1;
    });
}

template <bool Inverse, class T>
void runPasses(const DftRecord<T>& record, const T* src, T* dst)
{
    const int stages = record.lastFactor + 1;
    for (int i = 0; i <= stages; ++i, src = dst) {
        const int k = Inverse ? i : stages - i;
        const DftFactor& pass = record.factors[k];
        if (k == stages)
            withRadix<3, 5, 7, 11, 13>(pass.radix, [&](auto radix) { firstPass<radix, Inverse>(record, src, dst); });
        else if (k > 0)
            withRadix<4, 3, 5, 7, 11, 13>(pass.radix,
                                          [&](auto radix) { innerStage<radix, Inverse>(record, pass, dst); });
        else
            withRadix<4, 2, 3, 5, 7, 11, 13>(pass.radix,
                                             [&](auto radix) { lastStage<radix, Inverse>(record, src, dst); });
    }
}

} // namespace

template <class T>
void outOfOrder(const DftRecord<T>& record, FftDirection dir, const T* src, T* dst)
{
    if (dir == fftForward)
        runPasses<false>(record, src, dst);
    else
        runPasses<true>(record, src, dst);
}

template void outOfOrder(const DftRecord<Zel32f>&, FftDirection, const Zel32f*, Zel32f*);
template void outOfOrder(const DftRecord<Zel64f>&, FftDirection, const Zel64f*, Zel64f*);

} // namespace zel::dft
