// How a transform runs
//
// Point n of the signal has an index of `order` bits. A stage takes two of these bits, from the top down, and
// replaces them by two bits of the frequency k: four values that differ only in these bits become the four values of a
// 4-point transform, at the same places. What a stage multiplies them by depends only on the frequency bits that
// stand above, so one block of neighbours shares its factors, and vectors of neighbours need no reordering.
//
// Each stage leaves its two frequency bits in reversed order. So, whatever number of stages has run, block b holds
// the frequency that b's bits give when they are read backwards, and one table of factors, in the order of b, serves
// every stage.
//
// The last stages have too few neighbours left for that. They take tiles of `columns` by `columns` points, with the
// first bits of the index as the row and the last ones as the column, turn them, and let a vector run down the rows.
// As all frequency bits stand in reversed order, a tile's results go to the place of the tile with the reversed number,
// and there into their natural order: a transform needs no other memory than its destination and a tile.

#include "fft/engine.h"

#include <math.h>

#include <algorithm>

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

// v[row][column] becomes v[column][row].
template <class T>
inline void turn(Vec<T>* v)
{
    if constexpr (lanes<T> == 4) {
        const Points<T> a = zip<T>(v[0], v[2]), b = zip<T>(v[1], v[3]);
        const Points<T> c = zip<T>(a.re, b.re), d = zip<T>(a.im, b.im);
        v[0] = c.re, v[1] = c.im, v[2] = d.re, v[3] = d.im;
    } else {
        const Points<T> a = zip<T>(v[0], v[1]);
        v[0] = a.re, v[1] = a.im;
    }
}

// ---- where points stand ----

// The callers' layout. Exchanging real and imaginary parts on the way in and out makes the inverse transform.
template <class T, bool Swap>
struct Pairs {
    T* p;
    Pairs at(size_t i) const { return {p + 2 * i}; }
    Points<T> load(size_t i) const
    {
        const Points<T> x = unzip<T>(loadVec(p + 2 * i), loadVec(p + 2 * i + lanes<T>));
        return Swap ? Points<T>{x.im, x.re} : x;
    }
    void store(size_t i, Points<T> x) const
    {
        const Points<T> y = Swap ? zip<T>(x.im, x.re) : zip<T>(x.re, x.im);
        storeVec(p + 2 * i, y.re);
        storeVec(p + 2 * i + lanes<T>, y.im);
    }
};

// The layout between the first stage and the last: a vector of real parts, then one of imaginary parts. It takes
// the same bytes as the pairs.
template <class T>
struct Blocks {
    T* p;
    Blocks at(size_t i) const { return {p + 2 * i}; }
    Points<T> load(size_t i) const { return {loadVec(p + 2 * i), loadVec(p + 2 * i + lanes<T>)}; }
    void store(size_t i, Points<T> x) const
    {
        storeVec(p + 2 * i, x.re);
        storeVec(p + 2 * i + lanes<T>, x.im);
    }
};

// Two arrays: the callers' other layout.
template <class T>
struct Arrays {
    T *re, *im;
    Arrays at(size_t i) const { return {re + i, im + i}; }
    Points<T> load(size_t i) const { return {loadVec(re + i), loadVec(im + i)}; }
    void store(size_t i, Points<T> x) const
    {
        storeVec(re + i, x.re);
        storeVec(im + i, x.im);
    }
};

template <class T, bool Swap>
Blocks<T> between(Pairs<T, Swap> dst)
{
    return {dst.p};
}
template <class T>
Arrays<T> between(Arrays<T> dst)
{
    return dst;
}

// ---- stages ----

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
template <class T>
inline void transform4(Points<T>& a, Points<T>& b, Points<T>& c, Points<T>& d, const Points<T>* w)
{
    b = b * w[0], c = c * w[1], d = d * w[2];
    transform4(a, b, c, d);
}

// The factors of a block: w, w^2 and w^3.
template <class T>
struct Factors {
    Root<T> w[3];
    void spreadTo(Points<T>* to) const
    {
        for (int i = 0; i < 3; ++i) to[i] = w[i].spread();
    }
};

// One stage, on block b of 4 * run points. The block 0 of the first stage has no factors but 1.
template <bool First, class T, class Src, class Dst>
void stage(Src src, Dst dst, size_t run, const Factors<T>* table, size_t b)
{
    Points<T> w[3];
    table[b].spreadTo(w);
    for (size_t i = 0; i < run; i += lanes<T>) {
        Points<T> x0 = src.load(i), x1 = src.load(i + run), x2 = src.load(i + 2 * run), x3 = src.load(i + 3 * run);
        if (First)
            transform4(x0, x1, x2, x3);
        else
            transform4(x0, x1, x2, x3, w);
        dst.store(i, x0), dst.store(i + run, x1), dst.store(i + 2 * run, x2), dst.store(i + 3 * run, x3);
    }
}

// Two stages at once, on block b of 16 * run points.
template <bool First, class T, class Src, class Dst>
void stages2(Src src, Dst dst, size_t run, const Factors<T>* table, size_t b)
{
    Points<T> w[3], v[4][3];
    table[b].spreadTo(w);
    for (int j = 0; j < 4; ++j) table[4 * b + j].spreadTo(v[j]);
    for (size_t i = 0; i < run; i += lanes<T>) {
        Points<T> x[16];
#pragma GCC unroll 4
        for (int j = 0; j < 4; ++j) {
#pragma GCC unroll 4
            for (int k = j; k < 16; k += 4) x[k] = src.load(i + k * run);
            if (First)
                transform4(x[j], x[j + 4], x[j + 8], x[j + 12]);
            else
                transform4(x[j], x[j + 4], x[j + 8], x[j + 12], w);
        }
#pragma GCC unroll 4
        for (int j = 0; j < 16; j += 4) {
            if (First && j == 0)
                transform4(x[0], x[1], x[2], x[3]);
            else
                transform4(x[j], x[j + 1], x[j + 2], x[j + 3], v[j / 4]);
#pragma GCC unroll 4
            for (int k = j; k < j + 4; ++k) dst.store(i + k * run, x[k]);
        }
    }
}

// All stages of block b, of `size` points, down to runs of `columns`; depth first, so that what a stage leaves is in
// the cache for the next one.
template <bool First, class T, class Src, class Dst>
void stagesDownTo(size_t columns, Src src, Dst dst, size_t size, const Factors<T>* table, size_t b)
{
    if (size == columns) return;
    const bool single = __builtin_ctzll(size / columns) & 2; // an odd number of stages to go
    const size_t parts = single ? 4 : 16, part = size / parts;
    if (single)
        stage<First>(src, dst, part, table, b);
    else
        stages2<First>(src, dst, part, table, b);
    if (part == columns) return;
    for (size_t j = 0; j < parts; ++j) {
        const Dst d = dst.at(j * part);
        stagesDownTo<false>(columns, d, d, part, table, b * parts + j);
    }
}

// ---- the last stages ----

constexpr int reversed[16] = {0, 8, 4, 12, 2, 10, 6, 14, 1, 9, 5, 13, 3, 11, 7, 15};

// The factors of the last stages, by vectors: for lanes<T> neighbouring frequencies those of the stage before, then
// those of each of its four results.
//
// 16 columns are two stages of 4 points; 8 are one of 4 points and one of 2, for an odd order.
template <class T, int Columns>
struct LastFactors {
    static constexpr int each = Columns == 16 ? 3 : 1;
    Points<T> w[3], v[4][each];
};

// Transforms the rows of a tile. Row r starts at src.load(r * rowStep); result k of frequency f goes to
// f + k * dstStep.
template <int Columns, class T, class Src, class Dst>
inline void finishTile(Src src, size_t rowStep, int rows, Dst dst, size_t dstStep, const LastFactors<T, Columns>* table,
                       Vec<T> scale)
{
    constexpr int n = lanes<T>, quarter = Columns / 4;
    for (int f = 0; f < rows; f += n, ++table) {
        Points<T> x[Columns];
        const size_t first = reversed[f] * size_t(rows) / 16; // of the n rows with the frequencies f, f + 1, ...
#pragma GCC unroll 8
        for (int c = 0; c < Columns; c += n) {
            Vec<T> re[n], im[n];
#pragma GCC unroll 4
            for (int r = 0; r < n; ++r) {
                const Points<T> p = src.load((first + reversed[r] * size_t(rows) / 16) * rowStep + c);
                re[r] = p.re, im[r] = p.im;
            }
            turn<T>(re), turn<T>(im);
#pragma GCC unroll 4
            for (int r = 0; r < n; ++r) x[c + r] = {re[r], im[r]};
        }
        const auto put = [&](int k, Points<T> y) { dst.store(f + k * dstStep, {y.re * scale, y.im * scale}); };
#pragma GCC unroll 4
        for (int j = 0; j < quarter; ++j)
            transform4(x[j], x[j + quarter], x[j + 2 * quarter], x[j + 3 * quarter], table->w);
#pragma GCC unroll 4
        for (int j = 0; j < 4; ++j) {
            Points<T>* y = x + j * quarter;
            const int k = reversed[4 * j]; // 0, 2, 1, 3
            if constexpr (Columns == 16) {
                transform4(y[0], y[1], y[2], y[3], table->v[j]);
                put(k, y[0]), put(k + 8, y[1]), put(k + 4, y[2]), put(k + 12, y[3]);
            } else {
                const Points<T> odd = y[1] * table->v[j][0];
                put(k, y[0] + odd), put(k + 4, y[0] - odd);
            }
        }
    }
}

// From the order where the factors of all tiles would no longer stay in the cache, those of a tile are the products of
// the first tile's with these.
template <class T, int Columns>
struct TileFactors {
    Root<T> w[3], v[LastFactors<T, Columns>::each];
};
constexpr int firstFactoredOrder = 13;

template <class T, int Columns>
void multiply(const LastFactors<T, Columns>* first, int vectors, const TileFactors<T, Columns>& tile,
              LastFactors<T, Columns>* to)
{
    for (int i = 0; i < vectors; ++i) {
        for (int m = 0; m < 3; ++m) to[i].w[m] = first[i].w[m] * tile.w[m].spread();
        for (int m = 0; m < LastFactors<T, Columns>::each; ++m)
            for (int j = 0; j < 4; ++j) to[i].v[j][m] = first[i].v[j][m] * tile.v[m].spread();
    }
}

constexpr int columnsOf(int order) { return order % 2 ? 8 : 16; }

// The number that follows `r` when numbers below `end`, a power of two, are counted with their bits reversed;
// i is the plain number that follows.
inline size_t nextReversed(size_t r, size_t i, size_t end) { return r ^ (end - (end >> (__builtin_ctzll(i) + 1))); }

// The last stages. src is either apart from dst or the same memory.
template <int Columns, class T, class Src, class Dst>
void finish(const FftRecord<T>& record, int order, Src src, Dst dst, bool inPlace, T scale)
{
    using Last = LastFactors<T, Columns>;
    const size_t size = size_t(1) << order, dstStep = size / Columns;
    const int rows = dstStep < Columns ? int(dstStep) : Columns, vectors = rows / int(lanes<T>);
    const size_t srcStep = size / rows, tiles = dstStep / rows;
    const Last* table = record.template table<Last>(record.levelTable[0]);
    const auto* factors = record.template table<TileFactors<T, Columns>>(record.levelTable[1]);
    Last product[Columns / lanes<T>];
    const auto tableOf = [&](size_t tile) {
        if (order < firstFactoredOrder) return table + tile * vectors;
        multiply(table, vectors, factors[tile], product);
        return static_cast<const Last*>(product);
    };

    for (size_t to = 0, from = 0; to < tiles; from = nextReversed(from, ++to, tiles)) {
        if (!inPlace) {
            finishTile<Columns>(src.at(from * Columns), srcStep, rows, dst.at(to * rows), dstStep, tableOf(to),
                                spread(scale));
            continue;
        }
        // Two tiles change places.
        if (from < to) continue;
        T room[2 * Columns * Columns];
        const Blocks<T> held{room};
        for (int r = 0; r < Columns; ++r)
            for (int c = 0; c < Columns; c += lanes<T>)
                held.store(r * Columns + c, src.load(to * Columns + r * srcStep + c));
        if (from != to)
            finishTile<Columns>(src.at(from * Columns), srcStep, rows, dst.at(to * rows), dstStep, tableOf(to),
                                spread(scale));
        finishTile<Columns>(held, Columns, rows, dst.at(from * rows), dstStep, tableOf(from), spread(scale));
    }
}

template <class T, class Src, class Dst>
void transform(const FftRecord<T>& record, int order, Src src, Dst dst, T scale, void* work)
{
    const size_t size = size_t(1) << order, columns = columnsOf(order);
    const auto* table = record.template table<Factors<T>>(record.twiddleTable);
    const auto run = [&](auto middle, bool inPlace) {
        stagesDownTo<true>(columns, src, middle, size, table, 0);
        if (columns == 16)
            finish<16>(record, order, middle, dst, inPlace, scale);
        else
            finish<8>(record, order, middle, dst, inPlace, scale);
    };
    T room[2 * 128]; // fewer than 256 points are no square of tiles
    if (order < 8)
        run(Blocks<T>{room}, false);
    else if (size_t(record.workSize) >= 2 * size * sizeof(T))
        run(Blocks<T>{static_cast<T*>(work)}, false);
    else
        run(between(dst), true);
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

template <class T>
void fillStages(const Sines<T>& sines, int bits, Factors<T>* table)
{
    for (size_t b = 0; b >> bits == 0; ++b)
        for (size_t m = 1; m < 4; ++m) table[b].w[m - 1] = sines.root(m * reverse(b, bits), bits + 2);
}

template <int Columns, class T>
void fillLast(const Sines<T>& sines, int order, size_t count, LastFactors<T, Columns>* table)
{
    constexpr int bits = Columns == 16 ? 4 : 3, each = LastFactors<T, Columns>::each;
    const size_t results = size_t(1) << (order - bits);
    for (size_t f = 0; f < count; ++f) {
        LastFactors<T, Columns>& to = table[f / lanes<T>];
        const auto set = [f](Points<T>& w, Root<T> root) {
            w.re[f % lanes<T>] = root.re, w.im[f % lanes<T>] = root.im;
        };
        for (size_t m = 1; m < 4; ++m) set(to.w[m - 1], sines.root(m * f, order - bits + 2));
        for (size_t j = 0; j < 4; ++j)
            for (size_t m = 1; m <= each; ++m)
                set(to.v[j][m - 1], sines.root(m * (f + reversed[4 * j] * results), order));
    }
}

template <int Columns, class T>
void fillTiles(const Sines<T>& sines, int order, size_t count, TileFactors<T, Columns>* table)
{
    constexpr int bits = Columns == 16 ? 4 : 3;
    for (size_t t = 0; t < count; ++t) {
        for (size_t m = 1; m < 4; ++m) table[t].w[m - 1] = sines.root(m * t * Columns, order - bits + 2);
        for (size_t m = 1; m <= LastFactors<T, Columns>::each; ++m)
            table[t].v[m - 1] = sines.root(m * t * Columns, order);
    }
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

template <int Columns, class T>
void fillComplex(const Sines<T>& sines, int order, Tables<T>& tables)
{
    constexpr int bits = Columns == 16 ? 4 : 3;
    const size_t results = size_t(1) << (order - bits), count = order < firstFactoredOrder ? results : Columns;
    FftRecord<T>& record = *tables.record;
    fillStages(sines, order - bits - 2, tables.template add<Factors<T>>(record.twiddleTable, results / 4));
    fillLast(sines, order, count, tables.template add<LastFactors<T, Columns>>(record.levelTable[0], count / lanes<T>));
    if (count < results)
        fillTiles(sines, order, results / Columns,
                  tables.template add<TileFactors<T, Columns>>(record.levelTable[1], results / Columns));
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
        if (order % 2)
            fillComplex<8>(sines, order, tables);
        else
            fillComplex<16>(sines, order, tables);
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
