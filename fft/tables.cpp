// The tables of a record, and how much memory callers provide for them.
#include <math.h>

#include <algorithm>

#include "fft/engine.h"
#include "fft/factors.h"

namespace zel {
namespace {

using namespace fft;

// ---- tables ----

// sin(2*pi*k/1024), k = 0 to 256
struct Sines1024 {
    double at[257];
    constexpr Sines1024() : at()
    {
        // Angles up to an eighth of the circle suffice, because cos(x) is the sine of the
        // complement: k = 0 writes at[0] = 0 and at[256] = 1. At k = 128 both results go to
        // at[128], and the cosine, stored last, stays.
        for (int k = 0; k <= 128; ++k) {
            const long double x = 6.283185307179586476925286766559L * k / 1024;
            long double sine = 0, cosine = 0, term = 1;
            // At the start of a pass, term is x^i / i!, and i % 4 picks the alternating sign.
            // Since x is at most pi/4, ten passes suffice: the first term left out, x^20 / 20!, is
            // below 1e-20.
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
        // The angle is first rescaled to the table's own circle, so span must not exceed order.
        // With order 10, root(3, 3) makes a = 384, between quarter and 2 * quarter, and gives
        // {-at[128], -at[128]}, the point at -135 degrees. Subtracting from 0 instead of negating
        // keeps a zero positive.
        const size_t quarter = size_t(1) << order >> 2;
        a <<= order - span;
        if (a <= quarter) return {at[quarter - a], 0 - at[a]};
        if (a <= 2 * quarter) return {0 - at[a - quarter], 0 - at[2 * quarter - a]};
        return {0 - at[3 * quarter - a], at[a - 2 * quarter]};
    }
};

// Up to order 10 the static table serves and room is not touched. Beyond that, room must hold
// 2^order / 4 + 1 values and outlive the result, which points into it.
template <class T>
Sines<T> makeSines(int order, void* room)
{
    if (order <= 10) return {staticSines<T>.at, 10};
    // sin(a + b) for the angles a of the static table and the small ones b between them
    T* to = static_cast<T*>(room);
    const int between = 1 << (order - 10);
    // The small angles are taken in chunks of 64, so that these arrays stay on the stack at a
    // fixed size for any order.
    double sinB[64], versB[64];
    for (int start = 0; start < between; start += 64) {
        const int n = between - start < 64 ? between - start : 64;
        for (int j = 0; j < n; ++j) {
            // versB is 1 - cos(b), computed as 2 * sin(b/2)^2, because subtracting a cosine close
            // to 1 would cancel most digits.
            const double half = 3.14159265358979323846 * (start + j) / (double(between) * 1024), s = sin(half);
            sinB[j] = sin(2 * half), versB[j] = 2 * s * s;
        }
        for (size_t k = 0; k < 256; ++k) {
            const double sinA = sines1024.at[k], cosA = sines1024.at[256 - k];
            // This is sin(a)cos(b) + cos(a)sin(b), arranged as sinA plus a small correction, so
            // that little is lost in rounding. For order 12, between is 4, and k = 3 with j = 2
            // fills to[14].
            for (int j = 0; j < n; ++j) to[k * between + start + j] = T(sinA + (cosA * sinB[j] - sinA * versB[j]));
        }
    }
    // The loops end one short of the quarter; the sine of the right angle closes the table, and
    // root reads it for a = 0.
    to[size_t(256) * between] = 1;
    return {to, order};
}

// Mirrors the lowest `bits` bits: reverse(1, 3) is 4 and reverse(6, 3) is 3. With no bits the
// result is 0.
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
    // Frequency 4 * f + k gets its multiples 1 to Count, stored from index 0, as multiple 0 would
    // just be 1. The largest product must stay within the three quarters that root covers.
    for (size_t k = 0; k < 4; ++k)
        for (size_t m = 1; m <= Count; ++m) to.set(int(m - 1), k, sines.root(m * (4 * f + k), order));
}

// Tables one behind the other, from the record's header on.
template <class T>
struct Tables {
    FftRecord<T>* record;
    Layout layout{sizeof *record};

    // Stores the table's offset in the record and returns its address for filling. The order of
    // the calls decides where each table lies.
    template <class U>
    U* add(Offset& offset, size_t count)
    {
        offset = layout.add<U>(int64_t(count));
        return areaAt<U>(record, offset);
    }
};

template <class T>
void fillComplex(const Sines<T>& sines, int order, int64_t bytes, Tables<T>& tables)
{
    const size_t size = size_t(1) << order;
    FftRecord<T>& record = *tables.record;
    const bool ends2 = endsWith2<T>(order);
    const int first = order % 2 && !ends2, last = order - (ends2 ? 7 : 6); // bits of the block numbers of the stages
    // The count is the sum of 2^bits over the stages. With order 10 and no ends2, bits runs over
    // 0, 2, 4, which makes 1 + 4 + 16 = 21 entries, and (64 - 1) / 3 is 21 as well.
    auto* between = tables.template add<Factors<T>>(record.stageTable, ((size_t(4) << last) - (1 << first)) / 3);
    // Entries follow the block number b, but their frequencies follow its mirrored bits: at bits =
    // 2, block 1 has f = 2 and so the frequencies 8 to 11 of a circle of 64.
    for (int bits = first; bits <= last; bits += 2)
        for (size_t b = 0; b >> bits == 0; ++b) fill(sines, reverse(b, bits), bits + 4, *between++);

    if (ends2) {
        auto* table = tables.template add<Factors<T, 7>>(record.lastTable, size / 32);
        for (size_t f = 0; f < size / 32; ++f)
            for (size_t k = 0; k < 4; ++k) {
                // The first three factors belong to a circle of half the size, hence order - 1;
                // the four after them use the full circle, an eighth of it apart.
                for (size_t m = 1; m < 4; ++m) table[f].set(int(m - 1), k, sines.root(m * (4 * f + k), order - 1));
                for (size_t j = 0; j < 4; ++j) table[f].set(int(3 + j), k, sines.root(4 * f + k + j * size / 8, order));
            }
    } else {
        // Together, the tables take 2 * sizeof(T) * size bytes. To read very many factors costs more than to multiply.
        const bool all = order <= 17 && bytes >= int64_t(2 * sizeof(T) * size + 2 * blockAlign);
        // Without the full table, only the first `factored` units are stored. The factor m of a
        // later unit is the product of the one at f % factored here and the root for m * 4 * (f -
        // f % factored) in nextTable.
        const size_t units = size / 16, count = all ? units : factored;
        auto* table = tables.template add<Factors<T>>(record.lastTable, count);
        for (size_t f = 0; f < count; ++f) fill(sines, f, order, table[f]);
        if (all) return;
        auto* next = tables.template add<Root<T>[3]>(record.nextTable, units / factored);
        for (size_t f = 0; f < units; f += factored)
            for (size_t m = 1; m < 4; ++m) next[f / factored][m - 1] = sines.root(m * 4 * f, order);
    }
}

template <class T>
void fillReal(const Sines<T>& sines, int order, Tables<T>& tables)
{
    const size_t quarter = size_t(1) << order >> 2;
    const bool factored = order >= firstFactoredRealOrder;
    FftRecord<T>& record = *tables.record;
    const size_t count = factored ? realPart : quarter;
    auto* join = tables.template add<Points<T>>(record.joinTable, count / lanes<T>);
    // Frequency 0 is left out, so k sits at position k - 1, while the quarter itself is included.
    // With 4 lanes, k = 6 goes to group 1, lane 1.
    for (size_t k = 1; k <= count; ++k) {
        const Root<T> w = sines.root(k, order);
        join[(k - 1) / lanes<T>].re[(k - 1) % lanes<T>] = w.re;
        join[(k - 1) / lanes<T>].im[(k - 1) % lanes<T>] = w.im;
    }
    // Here join covers only k = 1 to realPart; any other root is its product with the entry of
    // parts for the multiple of realPart below. The split table is not made in this case.
    if (factored) {
        auto* parts = tables.template add<Root<T>>(record.partTable, quarter / realPart);
        for (size_t k = 0; k < quarter / realPart; ++k) parts[k] = sines.root(k * realPart, order);
        return;
    }
    // Holds half the real part and (1 + im) / 2 of each root in join. At k = quarter the root is
    // {0, -1}, so both become 0.
    auto* split = tables.template add<Points<T>>(record.splitTable, count / lanes<T>);
    for (size_t i = 0; i < count / lanes<T>; ++i)
        for (size_t l = 0; l < lanes<T>; ++l)
            split[i].re[l] = T(0.5) * join[i].re[l], split[i].im[l] = T(0.5 + 0.5 * join[i].im[l]);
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

// The reversal part is about a byte per point. For T = Zel32f, V = 0 and order 10, the row needs
// 8200 bytes of tables and 8192 of work, and reversal 1028, before alignment.
template <class T, int V>
FftBytes fftComplexBytes(int order)
{
    constexpr int64_t point = 2 * sizeof(T);
    constexpr bool needsWork = sizeof(T) == 4 || V == 0;
    const int64_t size = int64_t(1) << order, reversal = alignedSize(size + 4);
    const auto row = [&](int64_t n) {
        return FftBytes{alignedSize(point * n + point), needsWork ? alignedSize(point * n) : 0};
    };
    if (order <= longestRow<T, V>) return {row(size).tables + reversal, row(size).work};
    if (sizeof(T) == 8 && V == 1 && order == 13) return {alignedSize(4 * size) + 65600 + reversal, 0};

    FftBytes bytes = {0, 0};
    int rest = order;
    // Float, V = 0, order 20: one division {6, 12} adds 4 * 2^20 bytes of tables and asks for
    // 32768 of work. That leaves a row of order 14, whose 131072 bytes of work prevail. Work is a
    // maximum, as the steps share the buffer, while tables add up.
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
    // The shifts run from left to right. For order 20 and tile 6 this adds 1024 + 4096 + 64 bytes,
    // in place of a reversal part that grows with the size.
    bytes.tables += (size >> 2 * tile << 2) + (4 << 2 * tile >> 2) + 64;
    return {bytes.tables, std::max(bytes.work, 2 * point << 2 * tile)};
}

template <class T, int V>
int64_t fftRealBytes(int order)
{
    const int64_t size = int64_t(1) << order;
    const bool direct = order < (sizeof(T) == 4 && V == 0 ? 19 : 18);
    // Adding 126 and clearing the low 7 bits rounds these powers of two up to a multiple of 128:
    // 32 becomes 128, and 256 stays. The constant 16510 is 16384 + 126.
    const int64_t bytes = direct ? size * sizeof(T) + 126 : (sizeof(T) == 4 ? size / 256 : size / 64) + 16510;
    return bytes & ~int64_t(127);
}

template <class T, int V>
void fftFillTables(FftRecord<T>* record, bool real, void* sineRoom)
{
    // A real signal is transformed as half as many complex values, so its complex tables are one
    // order smaller. The sines still span the full order, which fillReal needs.
    const int order = record->order - real;
    const Sines<T> sines = makeSines<T>(record->order, sineRoom);
    Tables<T> tables{record};
    record->workSize = 0;
    if (order > fftMaxCodeletOrder) {
        const FftBytes bytes = fftComplexBytes<T, V>(order);
        // The exported transforms size their work buffer by this field; it stays 0 where codelets
        // do the complex part.
        record->workSize = Zel32s(bytes.work);
        fillComplex(sines, order, bytes.tables, tables);
    }
    if (real) fillReal(sines, record->order, tables);
}

// The templates are defined in a source file, so each pair of T and V that others link to has to
// be instantiated here.
#define ZEL_FFT_TABLES(T, V)                                                                                           \
    template FftBytes fftComplexBytes<T, V>(int);                                                                      \
    template int64_t fftRealBytes<T, V>(int);                                                                          \
    template void fftFillTables<T, V>(FftRecord<T>*, bool, void*);
ZEL_FFT_TABLES(Zel32f, 0)
ZEL_FFT_TABLES(Zel32f, 1)
ZEL_FFT_TABLES(Zel64f, 0)
ZEL_FFT_TABLES(Zel64f, 1)

} // namespace zel
