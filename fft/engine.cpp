// How a transform runs
//
// Point n of the signal has an index of `order` bits. A stage takes two of them and replaces them by two bits of the
// frequency k: four values whose indices differ only in these bits become the four values of a 4-point transform. What
// it multiplies them by before depends only on the frequency bits that are there already.
//
// The first stage takes the two top bits and puts the frequencies 0 to 3 that come out into one unit: four real parts
// and four imaginary parts. From then on every vector holds neighbouring frequencies, and nothing needs reordering.
// The next stages take the bits from the top down, so that one block of neighbours after the other shares its factors,
// and leave their frequency bits in reversed order. The last stage takes the two lowest bits, and puts the units into
// their natural order.
//
// An odd order begins with an 8-point stage; but the results of the orders 7 and 9 in single precision are
// fixed to the last bit, and there a 2-point stage comes at the end.

#include "fft/engine.h"

#include <type_traits>
#include <utility>

#include "fft/factors.h"
#include "fft/recombine.h"

namespace zel {
namespace {

using namespace fft;

// ---- where points stand ----

// The callers' layout. Exchanging real and imaginary parts on the way in and out makes the inverse transform.
template <class T, bool Swap>
struct Pairs {
    T* p;
    static constexpr bool swap = Swap;
    Vec<T> loadPairs(size_t i) const { return loadVec(p + 2 * i); }
    void store(size_t i, Points<T> x) const
    {
        const Points<T> y = Swap ? zip<T>(x.im, x.re) : zip<T>(x.re, x.im);
        storeVec(p + 2 * i, y.re);
        storeVec(p + 2 * i + lanes<T>, y.im);
    }
};

// Two arrays: the callers' other layout.
template <class T>
struct Arrays {
    T *re, *im;
    static constexpr bool swap = false;
    Vec<T> loadPairs(size_t i) const
    {
        if constexpr (lanes<T> == 4)
            return Vec<T>{load(re + i), load(im + i), load(re + i + 1), load(im + i + 1)};
        else
            return Vec<T>{load(re + i), load(im + i)};
    }
    void store(size_t i, Points<T> x) const
    {
        storeVec(re + i, x.re);
        storeVec(im + i, x.im);
    }
};

// Between the first stage and the last: units of four points, their real parts and then their imaginary parts. They
// take the same bytes as the pairs. Instructions can read their vectors as operands where Align, 16, is known.
template <class T, size_t Align>
struct Units {
    T* p;
    Units at(size_t unit) const { return {p + 8 * unit}; }
    Points<T> load(size_t unit, size_t lane) const
    {
        const T* x = start(unit, lane);
        return {loadVec(x), loadVec(x + 4)};
    }
    void store(size_t unit, size_t lane, Points<T> x) const
    {
        T* y = start(unit, lane);
        storeVec(y, x.re);
        storeVec(y + 4, x.im);
    }
    T* start(size_t unit, size_t lane) const
    {
        return static_cast<T*>(__builtin_assume_aligned(p + 8 * unit + lane, Align));
    }
};

// The same in two arrays.
template <class T>
struct SplitUnits {
    T *re, *im;
    SplitUnits at(size_t unit) const { return {re + 4 * unit, im + 4 * unit}; }
    Points<T> load(size_t unit, size_t lane) const
    {
        return {loadVec(re + 4 * unit + lane), loadVec(im + 4 * unit + lane)};
    }
    void store(size_t unit, size_t lane, Points<T> x) const
    {
        storeVec(re + 4 * unit + lane, x.re);
        storeVec(im + 4 * unit + lane, x.im);
    }
};
template <class T, bool Swap>
Units<T, 1> units(Pairs<T, Swap> dst)
{
    return {dst.p};
}
template <class T>
SplitUnits<T> units(Arrays<T> dst)
{
    return {dst.re, dst.im};
}

// ---- the first stage: 4 or 8 points, without factors ----

// z times -i, where z are pairs; and i if real and imaginary parts are to be exchanged later.
template <bool Swap, class T>
inline Vec<T> timesMinusI(Vec<T> z)
{
    using Bits = Vec<std::conditional_t<sizeof(T) == 4, Zel32s, Zel64s>>;
    constexpr T re = Swap ? T(-0.0) : T(0), im = Swap ? T(0) : T(-0.0);
    if constexpr (lanes<T> == 4)
        return Vec<T>(Bits(shuffle<1, 0, 3, 2>(z)) ^ Bits(Vec<T>{re, im, re, im}));
    else
        return Vec<T>(Bits(shuffle<1, 0>(z)) ^ Bits(Vec<T>{re, im}));
}

template <bool Swap, class T>
inline void transformPairs4(Vec<T>* y, Vec<T> a, Vec<T> b, Vec<T> c, Vec<T> d)
{
    const Vec<T> e = a + c, f = a - c, g = b + d, h = timesMinusI<Swap, T>(b - d);
    y[0] = e + g, y[1] = f + h, y[2] = e - g, y[3] = f - h;
}
template <bool Swap, class T>
inline void transformPairs8(Vec<T>* y, const Vec<T>* x)
{
    const T h = T(0.70710678118654752440);
    Vec<T> odd[4];
    transformPairs4<Swap, T>(y, x[0], x[2], x[4], x[6]);
    transformPairs4<Swap, T>(odd, x[1], x[3], x[5], x[7]);
    odd[1] = (timesMinusI<Swap, T>(odd[1]) + odd[1]) * h;
    odd[2] = timesMinusI<Swap, T>(odd[2]);
    odd[3] = (timesMinusI<Swap, T>(odd[3]) - odd[3]) * h;
    for (int k = 0; k < 4; ++k) y[k + 4] = y[k] - odd[k], y[k] = y[k] + odd[k];
}

// Stores the values 0 to 3 of lanes<T> / 2 transforms as a unit each.
template <bool Swap, class T, class Mid>
inline void storeUnits(const Vec<T>* y, Mid a, size_t next)
{
    const auto put = [&](size_t unit, size_t lane, Points<T> x) {
        a.store(unit, lane, Swap ? Points<T>{x.im, x.re} : x);
    };
    if constexpr (lanes<T> == 4) {
        const Points<T> p = zip<T>(y[0], y[2]), q = zip<T>(y[1], y[3]);
        const Points<T> first = zip<T>(p.re, q.re), second = zip<T>(p.im, q.im);
        put(0, 0, first);
        put(next, 0, second);
    } else {
        put(0, 0, unzip<T>(y[0], y[1]));
        put(0, 2, unzip<T>(y[2], y[3]));
    }
}

// The points 4 * j + q of each leg, q = 0 to 3, become four units. These stand side by side, the last stage will read
// them together; or each in its quarter, and then a transform can be in place: the four legs' points give their memory.
template <int Legs, bool InPlace, class T, class Src, class Mid>
__attribute__((noinline)) void firstStage(Src src, Mid a, size_t size)
{
    constexpr int n = lanes<T> / 2;
    const size_t leg = size / Legs, next = InPlace ? size / 16 : 1, step = InPlace ? 1 : 4;
    for (size_t j = 0; j < leg / 4; ++j) {
        Vec<T> x[4 / n][Legs], y[Legs];
        const auto read = [&](int q) {
#pragma GCC unroll 8
            for (int m = 0; m < Legs; ++m) x[q][m] = src.loadPairs(m * leg + 4 * j + q * n);
        };
        if (InPlace)
#pragma GCC unroll 4
            for (int q = 0; q < 4 / n; ++q) read(q);
#pragma GCC unroll 4
        for (int q = 0; q < 4 / n; ++q) {
            if (!InPlace) read(q);
            if constexpr (Legs == 4)
                transformPairs4<Src::swap, T>(y, x[q][0], x[q][1], x[q][2], x[q][3]);
            else
                transformPairs8<Src::swap, T>(y, x[q]);
            for (int k = 0; k < Legs; k += 4)
                storeUnits<Src::swap, T>(y + k, a.at((k / 4 * (leg / 4) + j) * step + q * n * next), next);
        }
    }
}

// ---- the stages between ----

// A 4-point transform, which gives its result k to `put`. To read x0 a second time takes fewer instructions than to
// copy it; so it must still be there when the results 1 and 3 are stored.
template <class T, class X0, class Put>
ZEL_INLINE void transform4(X0 x0, Points<T> x1, Points<T> x2, Points<T> x3, Put put)
{
    const Points<T> h = x1 - x3, g = x1 + x3, f = x0() - x2;
    const Points<T> y1 = {f.re + h.im, f.im - h.re}, y3 = {f.re - h.im, f.im + h.re};
    put(1, y1), put(3, y3);
    const Points<T> e = x2 + x0();
    put(0, e + g), put(2, e - g);
}

// One stage, on a block of 4 * run units; run is a multiple of Step. The results stand in the order 0, 2, 1, 3.
template <size_t Step, class T, class Mid>
__attribute__((noinline)) void stage(Mid a, size_t run, const Factors<T>& factors)
{
#pragma GCC unroll 2
    for (size_t lane = 0; lane < 4; lane += lanes<T>) {
        const Points<T> w1 = factors.get(0, lane), w2 = factors.get(1, lane), w3 = factors.get(2, lane);
        for (size_t i = 0; i < run; i += Step) {
            const Mid legs[4] = {a.at(i), a.at(i + run), a.at(i + 2 * run), a.at(i + 3 * run)};
#pragma GCC unroll 4
            for (size_t j = 0; j < Step; ++j) {
                const auto x = [&](int leg) { return legs[leg].load(j, lane); };
                transform4<T>([&] { return x(0); }, x(1) * w1, x(2) * w2, x(3) * w3,
                              [&](int k, Points<T> y) { legs[k % 2 * 2 + k / 2].store(j, lane, y); });
            }
        }
    }
}

// All stages of block b, of `size` units, down to runs of `end` units. The whole has `blocks` such blocks, whose
// factors begin the table; those of their parts follow. As long as a block is larger than the first cache, its parts
// are finished one after the other.
template <size_t Step, class T, class Mid>
void stages(Mid a, size_t size, size_t end, const Factors<T>* table, size_t blocks, size_t b)
{
    constexpr size_t cached = 2048 / sizeof(T);
    for (size_t parts = 1; size > end; table += blocks, blocks *= 4, b *= 4, parts *= 4, size /= 4) {
        for (size_t j = 0; j < parts; ++j) stage<Step>(a.at(j * size), size / 4, table[b + j]);
        if (size <= cached) continue;
        for (size_t j = 0; j < 4; ++j)
            stages<Step>(a.at(j * size / 4), size / 4, end, table + blocks, 4 * blocks, 4 * b + j);
        return;
    }
}

// ---- the last stage: 4 points, or 4 and then 2 points ----

// Unit f of the results, that is the frequencies from 4 * f on in each of the `Legs` parts of the spectrum.
template <int Legs, class T, class Mid, class Dst, class Scale>
ZEL_INLINE void finish(Mid a, size_t next, const Factors<T, Legs - 1>& factors, Dst dst, size_t f, size_t part,
                       Scale scale)
{
    for (size_t lane = 0; lane < 4; lane += lanes<T>) {
        const auto x = [&](int leg) { return a.load(leg * next, lane); };
        const auto w = [&](int i) { return factors.get(i, lane); };
        const auto put = [&](int k, Points<T> y) { dst.store(4 * f + lane + k * part, scale(y)); };
        if constexpr (Legs == 4) {
            transform4<T>([&] { return x(0); }, x(1) * w(0), x(2) * w(1), x(3) * w(2), put);
        } else {
            Points<T> odd[4];
            transform4<T>([&] { return x(1); }, x(3) * w(0), x(5) * w(1), x(7) * w(2),
                          [&](int k, Points<T> y) { odd[k] = y * w(3 + k); });
            transform4<T>([&] { return x(0); }, x(2) * w(0), x(4) * w(1), x(6) * w(2),
                          [&](int k, Points<T> y) { put(k, y + odd[k]), put(k + 4, y - odd[k]); });
        }
    }
}

// The number that follows `r` when the numbers below `end`, a power of two, are counted with their bits reversed;
// i is the plain number that follows.
inline size_t nextReversed(size_t r, size_t i, size_t end) { return r ^ (end - (end >> (__builtin_ctzll(i) + 1))); }

template <int Legs, bool InPlace, class T, class Mid, class Dst, class Scale>
__attribute__((noinline)) void lastStage(const FftRecord<T>& record, Mid a, Dst dst, int order, Scale scale)
{
    const size_t part = (size_t(1) << order) / Legs, count = part / 4;
    const size_t next = InPlace ? count : 1, step = InPlace ? 1 : Legs;
    const auto run = [&](auto factors) {
        for (size_t f = 0, r = 0; f < count; r = nextReversed(r, ++f, count)) {
            if (!InPlace) {
                finish<Legs, T>(a.at(r * step), next, factors(f), dst, f, part, scale);
                continue;
            }
            // Two units of each part change places.
            if (r < f) continue;
            alignas(16) T room[8 * Legs];
            const Units<T, 16> held{room};
            for (int m = 0; m < Legs; ++m)
                for (size_t lane = 0; lane < 4; lane += lanes<T>) held.store(m, lane, a.load(f + m * next, lane));
            if (r != f) finish<Legs, T>(a.at(r * step), next, factors(f), dst, f, part, scale);
            finish<Legs, T>(held, 1, factors(r), dst, r, part, scale);
        }
    };
    const auto* last = areaAt<Factors<T, Legs - 1>>(&record, record.lastTable);
    if constexpr (Legs == 4) {
        if (record.nextTable) {
            const auto* starts = areaAt<Root<T>[3]>(&record, record.nextTable);
            return run([=](size_t f) {
                Factors<T> product;
                for (int m = 0; m < 3; ++m) {
                    const Points<T> w = starts[f / factored][m].inAllLanes();
                    for (size_t v = 0; v < 4 / lanes<T>; ++v) product.w[m][v] = last[f % factored].w[m][v] * w;
                }
                return product;
            });
        }
    }
    run([=](size_t f) -> const Factors<T, Legs - 1>& { return last[f]; });
}

// ---- all together ----

template <class T, class Src, class Dst>
void transform(const FftRecord<T>& record, int order, Src src, Dst dst, T scale, void* work)
{
    const size_t size = size_t(1) << order;
    const bool ends2 = endsWith2<T>(order), begins8 = order % 2 && !ends2;
    const auto* table = areaAt<Factors<T>>(&record, record.stageTable);
    const auto run = [&](auto a, auto isInPlace) {
        constexpr bool inPlace = decltype(isInPlace)::value;
        if (begins8)
            firstStage<8, inPlace, T>(src, a, size);
        else
            firstStage<4, inPlace, T>(src, a, size);
        constexpr size_t step = inPlace ? 1 : 4;
        const size_t blocks = begins8 ? 2 : 1, part = size / blocks / 4 / (inPlace ? 4 : 1);
        for (size_t q = 0; q < (inPlace ? 4 : 1); ++q)
            for (size_t b = 0; b < blocks; ++b)
                stages<step>(a.at((q * blocks + b) * part), part, ends2 ? 2 * step : step, table, blocks, b);
        const auto last = [&](auto times) {
            if constexpr (sizeof(T) == 4)
                if (ends2) return lastStage<8, false, T>(record, a, dst, order, times);
            lastStage<4, inPlace, T>(record, a, dst, order, times);
        };
        if (scale == 1)
            last([](Points<T> x) { return x; });
        else
            last([factor = splat(scale)](Points<T> x) { return Points<T>{x.re * factor, x.im * factor}; });
    };
    if (size_t(record.workSize) >= 2 * size * sizeof(T))
        run(Units<T, 16>{static_cast<T*>(work)}, std::false_type());
    else
        run(units(dst), std::true_type());
}

// ---- real signals ----

// The frequencies first to first + count - 1 and their mirror images.
template <bool Join, class T, class Factor>
void recombine(const T* src, T* dst, size_t half, size_t first, size_t count, Factor factor)
{
    for (size_t i = 0; i < count; i += lanes<T>)
        recombined<Join>(src, half, first + i, factor(i / lanes<T>)).store(dst);
}

template <bool Join, class T>
void recombine(const FftRecord<T>& record, const T* src, T* dst)
{
    const size_t half = size_t(1) << record.order >> 1;
    const auto* table = areaAt<Points<T>>(&record, Join ? record.joinTable : record.splitTable);
    if (record.order < firstFactoredRealOrder) {
        recombine<Join>(src, dst, half, 1, half / 2, [=](size_t i) { return table[i]; });
        return;
    }
    table = areaAt<Points<T>>(&record, record.joinTable);
    const auto* parts = areaAt<Root<T>>(&record, record.partTable);
    for (size_t k = 0; k < half / 2; k += realPart) {
        const Points<T> start = parts[k / realPart].inAllLanes();
        recombine<Join>(src, dst, half, k + 1, realPart, [=](size_t i) {
            const Points<T> w = table[i] * start;
            return Join ? w : Points<T>{w.re * T(0.5), w.im * T(0.5) + T(0.5)};
        });
    }
}

} // namespace

template <class T>
void fftComplex(const FftRecord<T>& record, int order, FftDirection direction, const T* src, T* dst, T scale,
                void* work)
{
    T* from = const_cast<T*>(src); // only read
    if (direction == fftForward)
        transform(record, order, Pairs<T, false>{from}, Pairs<T, false>{dst}, scale, work);
    else
        transform(record, order, Pairs<T, true>{from}, Pairs<T, true>{dst}, scale, work);
}

template <class T>
void fftComplex(const FftRecord<T>& record, int order, FftDirection direction, const T* srcRe, const T* srcIm, T* dstRe,
                T* dstIm, T scale, void* work)
{
    Arrays<T> src = {const_cast<T*>(srcRe), const_cast<T*>(srcIm)}, dst = {dstRe, dstIm};
    if (direction == fftInverse) std::swap(src.re, src.im), std::swap(dst.re, dst.im);
    transform(record, order, src, dst, scale, work);
}

template <class T>
void fftSplitReal(const FftRecord<T>& record, T* data)
{
    const T re = load(data), im = load(data + 1);
    recombine<false>(record, data, data);
    store(data, re + im);
    store(data + 1, re - im);
}

template <class T>
void fftJoinReal(const FftRecord<T>& record, T x0, T xHalf, const T* src, T* dst)
{
    recombine<true>(record, src, dst);
    store(dst, x0 + xHalf);
    store(dst + 1, x0 - xHalf);
}

#define ZEL_FFT(T)                                                                                                     \
    template void fftComplex(const FftRecord<T>&, int, FftDirection, const T*, T*, T, void*);                          \
    template void fftComplex(const FftRecord<T>&, int, FftDirection, const T*, const T*, T*, T*, T, void*);            \
    template void fftSplitReal(const FftRecord<T>&, T*);                                                               \
    template void fftJoinReal(const FftRecord<T>&, T, T, const T*, T*);
ZEL_FFT(Zel32f)
ZEL_FFT(Zel64f)

} // namespace zel
