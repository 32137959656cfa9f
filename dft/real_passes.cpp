// Real signals whose odd length is a product of radices. The passes are those of dft/passes.h, but every transform on
// the way is of real values, and so only its lower half is kept: X[0], then the complex X[1], X[2], ..., as many
// numbers as it has points. A stage then needs only the lower half of its columns. It can't work in place, so the data
// goes back and forth between the halves of the work buffer. The inverse takes the same steps backwards.
#include "dft/butterflies.h"
#include "dft/paths.h"

namespace zel::dft {
namespace {

// Column j of a half spectrum of radix * m points: its value k is the frequency k * m + j. Those beyond the middle
// stand as the conjugates of their mirror images, where neighbouring columns run backwards.
template <class T>
struct Column {
    T* spectrum;
    size_t radix, m, j;

    template <class N>
    ZEL_INLINE T* place(size_t k, N n) const
    {
        return spectrum + 2 * (k <= radix / 2 ? k * m + j : (radix - k) * m - j - (n - 1)) - 1;
    }
    template <class N>
    ZEL_INLINE Vec<T> mirrored(size_t k, N n, Vec<T> v) const
    {
        return k <= radix / 2 ? v : conjugated<T>(reversed(v, n));
    }
    template <class N>
    ZEL_INLINE Vec<T> load(size_t k, N n) const
    {
        return mirrored(k, n, held(loadValues(place(k, n), n)));
    }
    template <class N>
    ZEL_INLINE void store(size_t k, N n, Vec<T> v) const
    {
        storeValues(place(k, n), n, mirrored(k, n, v));
    }
};

// Column 0 is its own mirror image, and begins with a real value.
template <class T>
struct FirstColumn {
    T* spectrum;
    size_t radix, m;

    ZEL_INLINE Vec<T> load(size_t k) const
    {
        return k == 0 ? loadReals(spectrum, one) : Column<T>{spectrum, radix, m, 0}.load(k, one);
    }
    ZEL_INLINE void store(size_t k, Vec<T> v) const
    {
        if (k == 0)
            storeReals(spectrum, one, v);
        else if (k <= radix / 2)
            storeValues(spectrum + 2 * k * m - 1, one, v);
    }
};

template <int R>
constexpr Order usualOrder = R == anyPrime ? Order::centreFirst : Order::centreLast;

// Between the signal and the shortest spectra: the first pass, or the last one of the inverse.
template <int R, bool Inverse, class T>
__attribute__((noinline, flatten)) void signalPass(const DftRecord<T>& record, Reals<T> signal, T* spectra)
{
    const Butterfly<T, R, usualOrder<R>, Inverse> butterfly(record, record.firstPass());
    const size_t count = size_t(record.firstPass().stride);
    DigitReversal places(record.factors);
    inSteps<T>(0, count, [&](size_t i, auto n) {
        FirstColumn<T> to[n];
        for (FirstColumn<T>& column : to) column = {spectra + places.next(), butterfly.radix(), 1};
        if constexpr (Inverse)
            butterfly(
                [&](size_t k) {
                    if constexpr (n == 2)
                        return Vec<T>(_mm_movelh_ps(to[0].load(k), to[1].load(k)));
                    else
                        return to[0].load(k);
                },
                [&](size_t row, Vec<T> y) { signal.at(i + row * count).store(n, y); });
        else
            butterfly([&](size_t row) { return signal.at(i + row * count).load(n); },
                      [&](size_t k, Vec<T> y) {
                          to[0].store(k, y);
                          if constexpr (n == 2) to[1].store(k, second(y));
                      });
    });
}

// Between the `rows` of each block, spectra of m points, and the `whole` that they make.
template <int R, bool Inverse, class T>
__attribute__((noinline, flatten)) void stagePass(const DftRecord<T>& record, const DftFactor& stage, T* rows, T* whole)
{
    const Butterfly<T, R, Inverse ? Order::centreFirst : usualOrder<R>, Inverse> firstButterfly(record, stage);
    const Butterfly<T, R, usualOrder<R>, Inverse> butterfly(record, stage);
    const size_t radix = butterfly.radix(), m = size_t(stage.subLen);
    const auto* table = areaAt<WideTwiddle<T>>(&record, stage.twiddles);
    for (int blocks = stage.stride; blocks > 0; --blocks, rows += radix * m, whole += radix * m) {
        const FirstColumn<T> first{whole, radix, m};
        if constexpr (Inverse)
            firstButterfly([&](size_t k) { return first.load(k); },
                           [&](size_t row, Vec<T> y) { storeReals(rows + row * m, one, y); });
        else
            firstButterfly([&](size_t row) { return loadReals(rows + row * m, one); },
                           [&](size_t k, Vec<T> y) { first.store(k, y); });

        const WideTwiddle<T>* twiddles = table;
        inSteps<T>(1, m / 2 + 1, [&](size_t j, auto n) {
            const Column<T> column{whole, radix, m, j};
            const auto twiddled = [&](size_t row, Vec<T> x) {
                return row == 0 ? x : twiddles[row - 1].template times<Inverse>(x);
            };
            T* top = rows + 2 * j - 1;
            if constexpr (Inverse)
                butterfly([&](size_t k) { return column.load(k, n); },
                          [&](size_t row, Vec<T> y) { storeValues(top + row * m, n, twiddled(row, y)); });
            else
                butterfly([&](size_t row) { return twiddled(row, held(loadValues(top + row * m, n))); },
                          [&](size_t k, Vec<T> y) { column.store(k, n, y); });
            twiddles += radix - 1;
        });
    }
}

// Only reads the signal, or for the inverse the spectrum.
template <bool Inverse, class T>
void runPasses(const DftRecord<T>& record, T* work, T* signal, T* spectrum)
{
    const int stages = record.lastFactor + 1;
    // What the stages from k on make of the signal.
    const auto level = [&](int k) { return k == 0 ? spectrum : work + k % 2 * record.len; };
    for (int i = 0; i <= stages; ++i) {
        const int k = Inverse ? i : stages - i;
        withRadix<3, 5, 7, 11, 13>(record.factors[k].radix, [&](auto radix) {
            if (k == stages)
                signalPass<radix, Inverse>(record, Reals<T>{signal}, level(k));
            else
                stagePass<radix, Inverse>(record, record.factors[k], level(k + 1), level(k));
        });
    }
}

} // namespace

template <class T>
void mixedRadixReal(const DftRecord<T>& record, FftDirection dir, T* work, const T* src, T* dst)
{
    if (dir == fftForward)
        runPasses<false>(record, work, const_cast<T*>(src), dst);
    else
        runPasses<true>(record, work, dst, const_cast<T*>(src));
}

template void mixedRadixReal(const DftRecord<Zel32f>&, FftDirection, Zel32f*, const Zel32f*, Zel32f*);
template void mixedRadixReal(const DftRecord<Zel64f>&, FftDirection, Zel64f*, const Zel64f*, Zel64f*);

} // namespace zel::dft
