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

#include <math.h>

#include <algorithm>
#include <type_traits>

#include "frame/access.h"

namespace zel {
namespace {

// ---- vectors of complex values ----

template <class T>
struct Points { // lanes<T> of them
    Vec<T> re, im;
};
template <class T>
inline Points<T> operator+(Points<T> a, Points<T> b)
{
    return {a.re + b.re, a.im + b.im};
}
template <class T>
inline Points<T> operator-(Points<T> a, Points<T> b)
{
    return {a.re - b.re, a.im - b.im};
}
template <class T>
inline Points<T> operator*(Points<T> a, Points<T> w)
{
    return {a.re * w.re - a.im * w.im, a.im * w.re + a.re * w.im};
}

template <class T>
inline Vec<T> spread(T x)
{
    return x - Vec<T>{};
}

// A single complex value.
template <class T>
struct Root {
    T re, im;
    Points<T> spread() const { return {zel::spread(re), zel::spread(im)}; }
};

// The even and the odd elements of two vectors, and the way back.
template <class T>
inline Points<T> unzip(Vec<T> a, Vec<T> b)
{
    if constexpr (lanes<T> == 4)
        return {__builtin_shufflevector(a, b, 0, 2, 4, 6), __builtin_shufflevector(a, b, 1, 3, 5, 7)};
    else
        return {__builtin_shufflevector(a, b, 0, 2), __builtin_shufflevector(a, b, 1, 3)};
}
template <class T>
inline Points<T> zip(Vec<T> a, Vec<T> b)
{
    if constexpr (lanes<T> == 4)
        return {__builtin_shufflevector(a, b, 0, 4, 1, 5), __builtin_shufflevector(a, b, 2, 6, 3, 7)};
    else
        return {__builtin_shufflevector(a, b, 0, 2), __builtin_shufflevector(a, b, 1, 3)};
}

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

// Between the first stage and the last: units of four points. Their real and imaginary parts take turns in one array, a
// step of 8, or have an array each, a step of 4; so they fit into either layout's destination.
template <class T, int Step>
struct Units {
    T *re, *im;
    Units at(size_t unit) const { return {re + Step * unit, im + Step * unit}; }
    Points<T> load(size_t unit, size_t lane) const
    {
        return {loadVec(re + Step * unit + lane), loadVec(im + Step * unit + lane)};
    }
    void store(size_t unit, size_t lane, Points<T> x) const
    {
        storeVec(re + Step * unit + lane, x.re);
        storeVec(im + Step * unit + lane, x.im);
    }
};
template <class T>
Units<T, 8> units(T* p)
{
    return {p, p + 4};
}
template <class T, bool Swap>
Units<T, 8> units(Pairs<T, Swap> dst)
{
    return units(dst.p);
}
template <class T>
Units<T, 4> units(Arrays<T> dst)
{
    return {dst.re, dst.im};
}

// Unit u of block or leg b stands at b * far + u * near.
struct Steps {
    size_t far, near;
};

// ---- the first stage: 4 or 8 points, without factors ----

// z times -i, where z are pairs; and i if real and imaginary parts are to be exchanged later.
template <bool Swap, class T>
inline Vec<T> turned(Vec<T> z)
{
    constexpr T re = Swap ? -1 : 1;
    if constexpr (lanes<T> == 4)
        return __builtin_shufflevector(z, z, 1, 0, 3, 2) * Vec<T>{re, -re, re, -re};
    else
        return __builtin_shufflevector(z, z, 1, 0) * Vec<T>{re, -re};
}

template <bool Swap, class T>
inline void transformPairs4(Vec<T>* y, Vec<T> a, Vec<T> b, Vec<T> c, Vec<T> d)
{
    const Vec<T> e = a + c, f = a - c, g = b + d, h = turned<Swap, T>(b - d);
    y[0] = e + g, y[1] = f + h, y[2] = e - g, y[3] = f - h;
}
template <bool Swap, class T>
inline void transformPairs8(Vec<T>* y, const Vec<T>* x)
{
    const T h = T(0.70710678118654752440);
    Vec<T> odd[4];
    transformPairs4<Swap, T>(y, x[0], x[2], x[4], x[6]);
    transformPairs4<Swap, T>(odd, x[1], x[3], x[5], x[7]);
    odd[1] = (turned<Swap, T>(odd[1]) + odd[1]) * h;
    odd[2] = turned<Swap, T>(odd[2]);
    odd[3] = (turned<Swap, T>(odd[3]) - odd[3]) * h;
    for (int k = 0; k < 4; ++k) y[k + 4] = y[k] - odd[k], y[k] = y[k] + odd[k];
}

// Stores the values 0 to 3 of lanes<T> / 2 transforms as a unit each.
template <class T, int Step>
inline void storeUnits(const Vec<T>* y, Units<T, Step> a, size_t next)
{
    if constexpr (lanes<T> == 4) {
        const Points<T> p = zip<T>(y[0], y[2]), q = zip<T>(y[1], y[3]);
        const Points<T> first = zip<T>(p.re, q.re), second = zip<T>(p.im, q.im);
        a.store(0, 0, first);
        a.store(next, 0, second);
    } else {
        a.store(0, 0, unzip<T>(y[0], y[1]));
        a.store(0, 2, unzip<T>(y[2], y[3]));
    }
}

// The points 4 * j + q of each leg, q = 0 to 3, become the units j of the blocks q. In place, these are the same
// memory.
template <int Legs, bool InPlace, class T, class Src, int Step>
__attribute__((noinline)) void firstStage(Src src, Units<T, Step> a, size_t size, Steps steps)
{
    constexpr int n = lanes<T> / 2;
    const size_t leg = size / Legs;
    if (Src::swap) std::swap(a.re, a.im);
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
                storeUnits<T>(y + k, a.at((k / 4 * (leg / 4) + j) * steps.near + q * n * steps.far), steps.far);
        }
    }
}

// ---- the stages between ----

// For the four frequencies of a unit: w, w^2 and w^3, which multiply the points 1 to 3 of a stage.
template <class T, int Count = 3>
struct Factors {
    T re[Count][4], im[Count][4];
    Points<T> get(int i, size_t lane) const { return {loadVec(re[i] + lane), loadVec(im[i] + lane)}; }
    void set(int i, int lane, Root<T> w) { re[i][lane] = w.re, im[i][lane] = w.im; }
};

// A 4-point transform. The results stand in the order 0, 2, 1, 3.
template <class T>
inline void transform4(Points<T>& a, Points<T>& b, Points<T>& c, Points<T>& d)
{
    const Points<T> e = a + c, f = a - c, g = b + d, h = b - d;
    a = e + g;
    b = e - g;
    c = {f.re + h.im, f.im - h.re};
    d = {f.re - h.im, f.im + h.re};
}

// One stage, on a block of 4 * run units.
template <class T, int Step>
inline void stage(Units<T, Step> a, size_t run, const Factors<T>& factors)
{
#pragma GCC unroll 2
    for (size_t lane = 0; lane < 4; lane += lanes<T>) {
        const Points<T> w1 = factors.get(0, lane), w2 = factors.get(1, lane), w3 = factors.get(2, lane);
        for (size_t i = 0; i < run; ++i) {
            Points<T> x0 = a.load(i, lane), x1 = a.load(i + run, lane) * w1, x2 = a.load(i + 2 * run, lane) * w2,
                      x3 = a.load(i + 3 * run, lane) * w3;
            transform4(x0, x1, x2, x3);
            a.store(i, lane, x0), a.store(i + run, lane, x1), a.store(i + 2 * run, lane, x2),
                a.store(i + 3 * run, lane, x3);
        }
    }
}

// All stages of block b, of `size` units, down to runs of `end` units. The whole has `blocks` such blocks, whose
// factors begin the table; those of their parts follow. As long as a block is larger than the first cache, its parts
// are finished one after the other.
template <class T, int Step>
void stages(Units<T, Step> a, size_t size, size_t end, const Factors<T>* table, size_t blocks, size_t b)
{
    constexpr size_t cached = 2048 / sizeof(T);
    for (size_t parts = 1; size > end; table += blocks, blocks *= 4, b *= 4, parts *= 4, size /= 4) {
        for (size_t j = 0; j < parts; ++j) stage(a.at(j * size), size / 4, table[b + j]);
        if (size <= cached) continue;
        for (size_t j = 0; j < 4; ++j) stages(a.at(j * size / 4), size / 4, end, table + blocks, 4 * blocks, 4 * b + j);
        return;
    }
}

// ---- the last stage: 4 or 2 points ----

// Unit f of the results, that is the frequencies from 4 * f on in each of the `Legs` parts of the spectrum.
template <int Legs, class T, int Step, class Dst, class Scale>
__attribute__((always_inline)) inline void finish(Units<T, Step> a, size_t next, const Factors<T, Legs - 1>& factors,
                                                  Dst dst, size_t f, size_t part, Scale scale)
{
#pragma GCC unroll 2
    for (size_t lane = 0; lane < 4; lane += lanes<T>) {
        Points<T> x[Legs];
        x[0] = a.load(0, lane);
#pragma GCC unroll 3
        for (int m = 1; m < Legs; ++m) x[m] = a.load(m * next, lane) * factors.get(m - 1, lane);
        const auto put = [&](int k, Points<T> y) { dst.store(4 * f + lane + k * part, scale(y)); };
        if constexpr (Legs == 4) {
            transform4(x[0], x[1], x[2], x[3]);
            put(0, x[0]), put(2, x[1]), put(1, x[2]), put(3, x[3]);
        } else {
            put(0, x[0] + x[1]), put(1, x[0] - x[1]);
        }
    }
}

// The number that follows `r` when the numbers below `end`, a power of two, are counted with their bits reversed;
// i is the plain number that follows.
inline size_t nextReversed(size_t r, size_t i, size_t end) { return r ^ (end - (end >> (__builtin_ctzll(i) + 1))); }

// For long transforms the table has the factors of the first `factored` units only, and behind them those that lead
// from there to the next ones.
constexpr int firstFactoredOrder = 13, factored = 16;
template <class T>
struct LongFactors {
    Factors<T> first[factored];
    Root<T> next[][3];
};

template <int Legs, bool InPlace, class T, int Step, class Dst, class Scale>
__attribute__((noinline)) void lastStage(Units<T, Step> a, Dst dst, int order, Steps steps, const void* table,
                                         Scale scale)
{
    const size_t part = (size_t(1) << order) / Legs, count = part / 4;
    const auto run = [&](auto factors) {
        for (size_t f = 0, r = 0; f < count; r = nextReversed(r, ++f, count)) {
            if (!InPlace) {
                finish<Legs>(a.at(r * steps.near), steps.far, factors(f), dst, f, part, scale);
                continue;
            }
            // Two units of each part change places.
            if (r < f) continue;
            T room[8 * Legs];
            const Units<T, 8> held = units(room);
            for (int m = 0; m < Legs; ++m)
                for (size_t lane = 0; lane < 4; lane += lanes<T>)
                    held.store(m, lane, a.load(f * steps.near + m * steps.far, lane));
            if (r != f) finish<Legs>(a.at(r * steps.near), steps.far, factors(f), dst, f, part, scale);
            finish<Legs>(held, 1, factors(r), dst, r, part, scale);
        }
    };
    if constexpr (Legs == 4) {
        if (order >= firstFactoredOrder) {
            const auto& t = *static_cast<const LongFactors<T>*>(table);
            return run([&](size_t f) {
                Factors<T> product;
                const Root<T>* next = t.next[f / factored];
                for (int m = 0; m < 3; ++m) {
                    const Points<T> w = next[m].spread();
                    for (size_t lane = 0; lane < 4; lane += lanes<T>) {
                        const Points<T> p = t.first[f % factored].get(m, lane) * w;
                        storeVec(product.re[m] + lane, p.re), storeVec(product.im[m] + lane, p.im);
                    }
                }
                return product;
            });
        }
    }
    const auto* t = static_cast<const Factors<T, Legs - 1>*>(table);
    run([=](size_t f) -> const Factors<T, Legs - 1>& { return t[f]; });
}

// ---- all together ----

template <class T>
constexpr bool endsWith2(int order)
{
    return sizeof(T) == 4 && (order == 7 || order == 9);
}

template <class T, class Src, class Dst>
void transform(const FftRecord<T>& record, int order, Src src, Dst dst, T scale, void* work)
{
    const size_t size = size_t(1) << order;
    const bool ends2 = endsWith2<T>(order), begins8 = order % 2 && !ends2;
    const auto* table = record.template table<Factors<T>>(record.twiddleTable);
    const void* lastTable = record.template table<char>(record.levelTable[0]);
    const auto run = [&](auto a, auto isInPlace) {
        constexpr bool inPlace = decltype(isInPlace)::value;
        // The four points that the first stage reads together stand side by side, or in place each in its quarter.
        const Steps steps = inPlace ? Steps{size / 16, 1} : Steps{1, 4};
        if (begins8)
            firstStage<8, inPlace>(src, a, size, steps);
        else
            firstStage<4, inPlace>(src, a, size, steps);
        const size_t blocks = begins8 ? 2 : 1;
        for (size_t q = 0; q < (inPlace ? 4 : 1); ++q)
            for (size_t b = 0; b < blocks; ++b) {
                const size_t part = size / 4 / blocks / (inPlace ? 4 : 1);
                stages(a.at((q * blocks + b) * part), part, inPlace ? 1 : ends2 ? 2 : 4, table, blocks, b);
            }
        const auto last = [&](auto times) {
            if constexpr (sizeof(T) == 4)
                if (ends2) return lastStage<2, false>(a, dst, order, {1, 2}, lastTable, times);
            lastStage<4, inPlace>(a, dst, order, steps, lastTable, times);
        };
        if (scale == 1)
            last([](Points<T> x) { return x; });
        else
            last([factor = spread(scale)](Points<T> x) { return Points<T>{x.re * factor, x.im * factor}; });
    };
    if (size_t(record.workSize) >= 2 * size * sizeof(T))
        run(units(static_cast<T*>(work)), std::false_type());
    else
        run(units(dst), std::true_type());
}

// ---- tables ----

// sin(2*pi*k/1024), k = 0 to 256
struct Sines1024 {
    double at[257];
    constexpr Sines1024() : at()
    {
        for (int k = 0; k <= 128; ++k) {
            const long double x = 6.283185307179586476925286766559L * k / 1024;
            long double sine = 0, cosine = 0, term = 1;
            for (int i = 0; i < 20; i += 2) { // the series of both
                cosine += i % 4 ? -term : term;
                term *= x / (i + 1);
                sine += i % 4 ? -term : term;
                term *= x / (i + 2);
            }
            at[k] = double(sine), at[256 - k] = double(cosine);
        }
    }
};
constexpr Sines1024 sines1024;

template <class T>
struct SinesOf {
    T at[257];
    constexpr SinesOf() : at()
    {
        for (int k = 0; k <= 256; ++k) at[k] = T(sines1024.at[k]);
    }
};
template <class T>
constexpr SinesOf<T> staticSines;

// A quarter of a sine wave, 2^order / 4 + 1 values. All factors are copies of them.
template <class T>
struct Sines {
    const T* at;
    int order;

    // exp(-2*pi*i * a / 2^span), a from 0 up to three quarters of the circle
    Root<T> root(size_t a, int span) const
    {
        const size_t quarter = size_t(1) << order >> 2;
        a <<= order - span;
        if (a <= quarter) return {at[quarter - a], 0 - at[a]};
        if (a <= 2 * quarter) return {0 - at[a - quarter], 0 - at[2 * quarter - a]};
        return {0 - at[3 * quarter - a], at[a - 2 * quarter]};
    }
};

template <class T>
Sines<T> makeSines(int order, void* room)
{
    if (order <= 10) return {staticSines<T>.at, 10};
    // sin(a + b) for the angles a of the static table and the small ones b between them
    T* to = static_cast<T*>(room);
    const int between = 1 << (order - 10);
    double sinB[64], versB[64];
    for (int start = 0; start < between; start += 64) {
        const int n = between - start < 64 ? between - start : 64;
        for (int j = 0; j < n; ++j) {
            const double half = 3.14159265358979323846 * (start + j) / (double(between) * 1024), s = sin(half);
            sinB[j] = sin(2 * half), versB[j] = 2 * s * s;
        }
        for (size_t k = 0; k < 256; ++k) {
            const double sinA = sines1024.at[k], cosA = sines1024.at[256 - k];
            for (int j = 0; j < n; ++j) to[k * between + start + j] = T(sinA + (cosA * sinB[j] - sinA * versB[j]));
        }
    }
    to[size_t(256) * between] = 1;
    return {to, order};
}

inline size_t reverse(size_t x, int bits)
{
    size_t r = 0;
    for (; bits > 0; --bits, x >>= 1) r = 2 * r + (x & 1);
    return r;
}

// Factors for the unit of the frequencies from 4 * f on, among `size`.
template <class T, int Count>
void fill(const Sines<T>& sines, size_t f, int order, Factors<T, Count>& to)
{
    for (size_t k = 0; k < 4; ++k)
        for (size_t m = 1; m <= Count; ++m) to.set(int(m - 1), int(k), sines.root(m * (4 * f + k), order));
}

// Tables one behind the other, from the record's header on.
template <class T>
struct Tables {
    FftRecord<T>* record;
    char* end;
    explicit Tables(FftRecord<T>* r) : record(r), end(reinterpret_cast<char*>(r) + fftRoundUp(sizeof *r)) {}

    template <class U>
    U* add(FftOffset& offset, size_t count)
    {
        U* table = reinterpret_cast<U*>(end);
        offset = record->offsetOf(table);
        end += fftRoundUp(count * sizeof(U));
        return table;
    }
};

template <class T>
void fillComplex(const Sines<T>& sines, int order, Tables<T>& tables)
{
    const size_t size = size_t(1) << order;
    FftRecord<T>& record = *tables.record;
    const bool ends2 = endsWith2<T>(order);
    const int first = order % 2 && !ends2, last = order - (ends2 ? 5 : 6); // bits of the block numbers of the stages
    auto* between = tables.template add<Factors<T>>(record.twiddleTable, ((size_t(4) << last) - (1 << first)) / 3);
    for (int bits = first; bits <= last; bits += 2)
        for (size_t b = 0; b >> bits == 0; ++b) fill(sines, reverse(b, bits), bits + 4, *between++);

    if (ends2) {
        auto* table = tables.template add<Factors<T, 1>>(record.levelTable[0], size / 8);
        for (size_t f = 0; f < size / 8; ++f) fill(sines, f, order, table[f]);
    } else if (order < firstFactoredOrder) {
        auto* table = tables.template add<Factors<T>>(record.levelTable[0], size / 16);
        for (size_t f = 0; f < size / 16; ++f) fill(sines, f, order, table[f]);
    } else {
        const size_t bytes = sizeof(LongFactors<T>) + size / 16 / factored * sizeof(Root<T>[3]);
        auto* table = reinterpret_cast<LongFactors<T>*>(tables.template add<char>(record.levelTable[0], bytes));
        for (size_t f = 0; f < factored; ++f) fill(sines, f, order, table->first[f]);
        for (size_t f = 0; f < size / 16; f += factored)
            for (size_t m = 1; m < 4; ++m) table->next[f / factored][m - 1] = sines.root(m * 4 * f, order);
    }
}

// ---- real signals ----

// A vector of factors for each lanes<T> frequencies from 1 on: up to N/4, or for the larger orders only for a part of
// them, to be multiplied by the factor of the part's start.
constexpr int firstFactoredRealOrder = 14, realPart = 1024;

template <class T>
void fillReal(const Sines<T>& sines, int order, Tables<T>& tables)
{
    const size_t quarter = size_t(1) << order >> 2;
    const bool factored = order >= firstFactoredRealOrder;
    FftRecord<T>& record = *tables.record;
    const size_t count = factored ? realPart : quarter;
    auto* join = tables.template add<Points<T>>(record.realInvTable, count / lanes<T>);
    for (size_t k = 1; k <= count; ++k) {
        const Root<T> w = sines.root(k, order);
        join[(k - 1) / lanes<T>].re[(k - 1) % lanes<T>] = w.re;
        join[(k - 1) / lanes<T>].im[(k - 1) % lanes<T>] = w.im;
    }
    if (factored) {
        auto* parts = tables.template add<Root<T>>(record.levelTable[2], quarter / realPart);
        for (size_t k = 0; k < quarter / realPart; ++k) parts[k] = sines.root(k * realPart, order);
        return;
    }
    auto* split = tables.template add<Points<T>>(record.realFwdTable, count / lanes<T>);
    for (size_t i = 0; i < count / lanes<T>; ++i)
        for (size_t l = 0; l < lanes<T>; ++l)
            split[i].re[l] = T(0.5) * join[i].re[l], split[i].im[l] = T(0.5 + 0.5 * join[i].im[l]);
}

template <class T>
inline Points<T> loadReversed(const T* p)
{
    const Vec<T> a = loadVec(p), b = loadVec(p + lanes<T>);
    if constexpr (lanes<T> == 4)
        return {__builtin_shufflevector(b, a, 2, 0, 6, 4), __builtin_shufflevector(b, a, 3, 1, 7, 5)};
    else
        return unzip<T>(b, a);
}
template <class T>
inline void storeReversed(T* p, Points<T> x)
{
    if constexpr (lanes<T> == 4) {
        storeVec(p, Vec<T>(__builtin_shufflevector(x.re, x.im, 3, 7, 2, 6)));
        storeVec(p + 4, Vec<T>(__builtin_shufflevector(x.re, x.im, 1, 5, 0, 4)));
    } else {
        const Points<T> y = zip<T>(x.re, x.im);
        storeVec(p, y.im);
        storeVec(p + 2, y.re);
    }
}

// The values k and N/2 - k depend on each other, for k = first to first + count - 1. In the middle they are one, which
// the second formula writes.
template <bool Join, class T, class Factor>
void recombine(const T* src, T* dst, size_t half, size_t first, size_t count, Factor factor)
{
    constexpr size_t n = lanes<T>;
    for (size_t i = 0; i < count; i += n) {
        const size_t up = 2 * (first + i), down = 2 * (half - first - i - n + 1);
        const Points<T> w = factor(i / n), a = unzip<T>(loadVec(src + up), loadVec(src + up + n));
        const Points<T> b = loadReversed(src + down);
        const Vec<T> re = a.re - b.re, im = a.im + b.im;
        Points<T> x, y;
        if (Join) {
            const Vec<T> sumRe = a.re + b.re, sumIm = a.im - b.im;
            const Vec<T> turnedRe = w.im * re - w.re * im, turnedIm = w.im * im + w.re * re;
            x = {sumRe + turnedRe, sumIm + turnedIm};
            y = {sumRe - turnedRe, turnedIm - sumIm};
        } else {
            const Vec<T> turnedRe = w.im * re + w.re * im, turnedIm = w.im * im - w.re * re;
            x = {b.re + turnedRe, turnedIm - b.im};
            y = {a.re - turnedRe, turnedIm - a.im};
        }
        const Points<T> pairs = zip<T>(x.re, x.im);
        storeVec(dst + up, pairs.re);
        storeVec(dst + up + n, pairs.im);
        storeReversed(dst + down, y);
    }
}

template <bool Join, class T>
void recombine(const FftRecord<T>& record, const T* src, T* dst)
{
    const size_t half = size_t(1) << record.order >> 1;
    const auto* table = record.template table<Points<T>>(Join ? record.realInvTable : record.realFwdTable);
    if (record.order < firstFactoredRealOrder) {
        recombine<Join>(src, dst, half, 1, half / 2, [=](size_t i) { return table[i]; });
        return;
    }
    table = record.template table<Points<T>>(record.realInvTable);
    const auto* parts = record.template table<Root<T>>(record.levelTable[2]);
    for (size_t k = 0; k < half / 2; k += realPart) {
        const Points<T> start = parts[k / realPart].spread();
        recombine<Join>(src, dst, half, k + 1, realPart, [=](size_t i) {
            const Points<T> w = table[i] * start;
            return Join ? w : Points<T>{w.re * T(0.5), w.im * T(0.5) + T(0.5)};
        });
    }
}

// ---- sizes ----

// How callers' memory was once divided for long transforms: 2^columns rows, themselves divided while they are too long,
// and blocks of 2^block points. Nothing but the sizes is left of it.
struct Division {
    int columns, block;
};
template <class T, int V>
constexpr int longestRow = sizeof(T) == 4 ? (V == 0 ? 17 : 15) : (V == 0 ? 16 : 12);

template <class T, int V>
constexpr Division division(int order)
{
    if (sizeof(T) == 4) {
        if (order < 20) return {4, 10};
        if (V == 0) return order == 20 ? Division{6, 12} : Division{8, 14};
        return {order < 22 ? 6 : 8, 14};
    }
    if (V == 0) return order < 21 ? Division{6, 10} : Division{8, 13};
    return {order == 14 || order == 19 ? 4 : 6, order < 22 ? 10 : 12};
}

} // namespace

template <class T, int V>
FftBytes fftComplexBytes(int order)
{
    constexpr int64_t point = 2 * sizeof(T);
    constexpr bool needsWork = sizeof(T) == 4 || V == 0;
    const int64_t size = int64_t(1) << order, reversal = fftRoundUp(size + 4);
    const auto row = [&](int64_t n) {
        return FftBytes{fftRoundUp(point * n + point), needsWork ? fftRoundUp(point * n) : 0};
    };
    if (order <= longestRow<T, V>) return {row(size).tables + reversal, row(size).work};
    if (sizeof(T) == 8 && V == 1 && order == 13) return {fftRoundUp(4 * size) + 65600 + reversal, 0};

    FftBytes bytes = {0, 0};
    int rest = order;
    while (rest > longestRow<T, V>) {
        const Division d = division<T, V>(rest);
        bytes.tables += (sizeof(T) == 4 ? 4 : V == 0 ? 8 : 16) * (int64_t(1) << rest);
        bytes.work = std::max(bytes.work, point << d.block);
        rest -= d.columns;
    }
    const FftBytes last = row(int64_t(1) << rest);
    bytes.tables += last.tables;
    bytes.work = std::max(bytes.work, last.work);

    const int tile = sizeof(T) == 4 && V == 0 ? 6 : 5;
    if (order <= longestRow<T, V> + 1) return {bytes.tables + reversal, bytes.work};
    bytes.tables += (size >> 2 * tile << 2) + (4 << 2 * tile >> 2) + 64;
    return {bytes.tables, std::max(bytes.work, 2 * point << 2 * tile)};
}

template <class T, int V>
int64_t fftRealBytes(int order)
{
    const int64_t size = int64_t(1) << order;
    const bool direct = order < (sizeof(T) == 4 && V == 0 ? 19 : 18);
    const int64_t bytes = direct ? size * sizeof(T) + 126 : (sizeof(T) == 4 ? size / 256 : size / 64) + 16510;
    return bytes & ~int64_t(127);
}

template <class T, int V>
void fftFillTables(FftRecord<T>* record, bool real, void* sineRoom)
{
    const int order = record->order - real;
    const Sines<T> sines = makeSines<T>(record->order, sineRoom);
    Tables<T> tables(record);
    record->workSize = 0;
    if (order > fftMaxCodeletOrder) {
        record->workSize = Zel32s(fftComplexBytes<T, V>(order).work);
        fillComplex(sines, order, tables);
    }
    if (real) fillReal(sines, record->order, tables);
}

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
    template FftBytes fftComplexBytes<T, 0>(int);                                                                      \
    template FftBytes fftComplexBytes<T, 1>(int);                                                                      \
    template int64_t fftRealBytes<T, 0>(int);                                                                          \
    template int64_t fftRealBytes<T, 1>(int);                                                                          \
    template void fftFillTables<T, 0>(FftRecord<T>*, bool, void*);                                                     \
    template void fftFillTables<T, 1>(FftRecord<T>*, bool, void*);                                                     \
    template void fftComplex(const FftRecord<T>&, int, FftDirection, const T*, T*, T, void*);                          \
    template void fftComplex(const FftRecord<T>&, int, FftDirection, const T*, const T*, T*, T*, T, void*);            \
    template void fftSplitReal(const FftRecord<T>&, T*);                                                               \
    template void fftJoinReal(const FftRecord<T>&, T, T, const T*, T*);
ZEL_FFT(Zel32f)
ZEL_FFT(Zel64f)

} // namespace zel
