// The tables behind a record's header. All their values are copies of the roots of unity of one length, which stand in
// the init buffer for the while.
#include <math.h>

#include <algorithm>

#include "dft/butterflies.h"
#include "dft/plan.h"
#include "dft/transform.h"

namespace zel::dft {
namespace {

// exp(-2 pi i k / n) for k from 0 to n - 1. What a symmetry gives is taken from it: the table is exactly symmetric
// then.
template <class T>
void fillRoots(Root<T>* w, size_t n)
{
    const double step = 6.283185307179586 / double(n);
    const size_t computed = n % 2 != 0 ? n / 2 : n % 4 != 0 ? n / 4 : n / 8;
    size_t k = 0;
    for (; k <= computed; ++k) w[k] = {T(cos(double(k) * step)), T(0 - sin(double(k) * step))};
    for (; k <= n / 4; ++k) w[k] = {0 - w[n / 4 - k].im, 0 - w[n / 4 - k].re};
    for (; k <= n / 2; ++k) w[k] = {0 - w[n / 2 - k].re, w[n / 2 - k].im};
    for (; k < n; ++k) w[k] = {w[n - k].re, 0 - w[n - k].im};
}

template <class T>
class Filler {
public:
    Filler(DftRecord<T>* record, const Plan& plan, void* initBuffer)
        : record(record), plan(plan), roots(static_cast<Root<T>*>(initBuffer)),
          rootCount(size_t(plan.path == Path::chirp ? 2 * plan.served : plan.len))
    {
    }

    void fill()
    {
        fillRoots(roots, rootCount);
        if (plan.halved()) fillRecombination();
        if (plan.factorCount != 0) fillFactors();
        if (plan.path == Path::direct) fillDirect();
        if (plan.path == Path::chirp) fillChirp();
    }

private:
    // Tables follow each other at steps of 16 bytes.
    template <class U>
    U* take(Offset& offset, size_t count)
    {
        offset = layout.add<U>(int64_t(count));
        return areaAt<U>(record, offset);
    }

    // See recombine in dft/transform.h.
    void fillRecombination()
    {
        const size_t last = size_t(plan.len / 4), vectors = (last - 1) / lanes<T> + 1;
        auto* split = take<fft::Points<T>>(record->realTwiddles, vectors);
        auto* join = take<fft::Points<T>>(record->realTwiddlesInv, vectors);
        for (size_t i = 0; i < vectors; ++i)
            for (size_t lane = 0; lane < lanes<T>; ++lane) {
                const Root<T> w = roots[std::min(1 + i * lanes<T>, last + 1 - lanes<T>) + lane];
                join[i].re[lane] = w.re, join[i].im[lane] = w.im;
                split[i].re[lane] = w.re * T(0.5), split[i].im[lane] = T(w.im * 0.5 + 0.5);
            }
    }

    void fillFactors()
    {
        record->isMixedRadix = 1;
        record->outOrd = plan.path == Path::outOfOrder;
        record->realOdd = plan.data == Data::real && !plan.halved();
        record->lastFactor = plan.factorCount - 2;
        std::copy_n(plan.factors, maxFactors, record->factors);
        const DftFactor* lastPrime = nullptr;
        for (int k = 0; k < plan.factorCount; ++k) {
            DftFactor& factor = record->factors[k];
            if (k <= record->lastFactor) fillStage(factor, k == 0);
            if (factor.radix <= maxFixedRadix) continue;
            if (lastPrime && lastPrime->radix == factor.radix)
                factor.coefTable = lastPrime->coefTable;
            else
                fillPrime(factor);
            lastPrime = &factor;
        }
    }

    void fillPrime(DftFactor& factor)
    {
        const size_t radix = size_t(factor.radix);
        auto* table = take<PrimeRoot<T>>(factor.coefTable, radix);
        for (size_t k = 0; k < radix; ++k) {
            const Root<T> w = roots[k * (rootCount / radix)];
            std::fill_n(table[k].re, width<T>, w.re);
            std::fill_n(table[k].im, width<T>, w.im);
        }
    }

    // A stage is allowed radix * subLen complex values, and needs none for row 0. What the last stage leaves that way
    // is as much as all inner ones need, and so these can have wide twiddles. Real signals use only half of their
    // columns.
    void fillStage(DftFactor& stage, bool isLast)
    {
        const size_t m = size_t(stage.subLen);
        const auto columnsFrom = [](size_t j) { return [j]() mutable { return j++; }; };
        const size_t first = firstTwiddledColumn<T>(m);
        if (record->outOrd) {
            // A block's twiddle goes by its number with the digits reversed. Only in the last stage do the values of a
            // vector belong to different blocks.
            const size_t repeats = isLast ? 1 : width<T>;
            DigitReversal blocks(&stage + 1);
            fillTwiddles<Twiddle<T>>(stage, m * repeats, [&, i = size_t(0), block = size_t(0)]() mutable {
                return i++ % repeats == 0 ? block = blocks.next() : block;
            });
        } else if (record->realOdd) {
            fillTwiddles<WideTwiddle<T>>(stage, m / 2, columnsFrom(1));
        } else if (isLast) {
            fillTwiddles<Twiddle<T>>(stage, m - first, columnsFrom(first));
        } else {
            fillTwiddles<WideTwiddle<T>>(stage, m - first, columnsFrom(first));
        }
    }

    // For `count` butterflies, as many as fit a vector at a time, the twiddles of the rows from 1 on. nextColumn()
    // gives the j of the twiddles exp(-2 pi i row j / (radix * subLen)).
    template <class W, class F>
    void fillTwiddles(DftFactor& stage, size_t count, F nextColumn)
    {
        const size_t rows = size_t(stage.radix - 1), step = rootCount / size_t(stage.radix * stage.subLen);
        const size_t vectors = (count + width<T> - 1) / width<T>;
        W* table = take<W>(stage.twiddles, vectors * rows);
        for (size_t i = 0; i < vectors * width<T>; ++i) {
            const size_t angle = i < count ? nextColumn() * step : 0;
            for (size_t row = 1; row <= rows; ++row)
                table[i / width<T> * rows + row - 1].set(i % width<T>, roots[row * angle]);
        }
    }

    // The cosines and then the negated sines at the powers of a generator.
    void fillDirect()
    {
        const size_t n = size_t(plan.served);
        const auto generates = [n](size_t g) {
            size_t period = 1;
            for (size_t power = g; power != 1; power = power * g % n) ++period;
            return period == n - 1;
        };
        size_t g = 2;
        while (!generates(g)) ++g;

        T* table = take<T>(record->directTable, 2 * (n - 1));
        GeneratorOrder order = {};
        for (size_t t = 0, power = 1; t < n - 1; ++t, power = power * g % n) {
            const Root<T> w = roots[power * (rootCount / n)];
            table[t] = w.re, table[n - 1 + t] = w.im;
            if (t >= n / 2) continue;
            order.power[t] = Zel8u(power);
            order.exponent[std::min(power, n - power)] = Zel8u(t);
        }
        record->order = order;
    }

    // The chirp, and the spectrum of its conjugate, which reaches both ways from 0.
    void fillChirp()
    {
        const size_t n = size_t(plan.served), len = size_t(plan.chirpLen);
        record->chirpLen = plan.chirpLen;
        auto* spectrum = take<Root<T>>(record->chirpSpectrum, len);
        auto* chirp = take<Root<T>>(record->chirp, n);
        std::fill_n(spectrum, len, Root<T>{});
        for (size_t j = 0, square = 0; j < n; ++j) {
            chirp[j] = roots[square];
            spectrum[j] = spectrum[(len - j) % len] = {chirp[j].re, -chirp[j].im};
            square += 2 * j + 1;
            if (square >= 2 * n) square -= 2 * n;
        }

        // The roots have served, and the init buffer is free for the inner transform.
        record->innerSpec = Offset(alignedSize(layout.size));
        auto* inner = areaAt<DftRecord<T>>(record, record->innerSpec);
        build(inner, innerKind, plan.inner(), zelHintNone, reinterpret_cast<Zel8u*>(roots));
        T* parts = reinterpret_cast<T*>(spectrum);
        transformComplex<0>(*inner, fftForward, reinterpret_cast<T*>(roots), asSource(parts), parts);
        const T scale = 1 / T(len); // for the inverse transform of the convolution
        for (size_t i = 0; i < 2 * len; ++i) parts[i] *= scale;
    }

    DftRecord<T>* record;
    const Plan& plan;
    Root<T>* roots;
    size_t rootCount;
    Layout layout{alignedSize(sizeof(DftRecord<T>)), 16};
};

} // namespace

template <class T>
void fillTables(DftRecord<T>* record, const Plan& plan, void* initBuffer)
{
    Filler<T>(record, plan, initBuffer).fill();
}
template void fillTables(DftRecord<Zel32f>*, const Plan&, void*);
template void fillTables(DftRecord<Zel64f>*, const Plan&, void*);

} // namespace zel::dft
