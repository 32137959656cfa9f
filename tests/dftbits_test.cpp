// Callers see the last bits of most transforms of any length. A scalar model with the promised order of operations
// gives them, but for the signs of zeros.
#include "tests/support/dft.h"

#include <algorithm>

using namespace zt;
using namespace zt::dft;

namespace {

using Radices = std::vector<size_t>;

size_t product(const Radices& radices)
{
    size_t n = 1;
    for (const size_t radix : radices) n *= radix;
    return n;
}

// Where point 0 enters the sums of an odd radix; with twoSums it comes first, and the even terms are summed apart.
enum Centre { last, first, twoSums };

// Works one point at a time, with each sum in a fixed order. `ordered`, `toSignal` and
// `outOfOrder` split the length by a list of radices, pass each column to `butterfly` or `odd`,
// and take twiddles from `table`. A length given to `root` has to divide that of the constructor,
// and the radices have to multiply to the number of values.
template <class T>
struct Model {
    using Z = std::complex<T>;
    using Values = std::vector<Z>;

    bool inverse;
    Values table; // the roots of unity of the whole length

    // If 4 divides n, cos and sin are called up to an eighth of a turn only. Larger k mirror an
    // entry that is already there, so k has to go up. For n = 16, entry 3 is entry 1 with its
    // parts swapped and negated, entry 5 comes from entry 3, and entry 9 from entry 7.
    Model(size_t n, bool inverse) : inverse(inverse), table(n)
    {
        for (size_t k = 0; k < n; ++k) {
            const double angle = double(k) * (6.283185307179586 / double(n));
            if (2 * k > n)
                table[k] = std::conj(table[n - k]);
            else if (n % 2 == 0 && 4 * k > n)
                table[k] = -std::conj(table[n / 2 - k]);
            else if (n % 4 == 0 && 8 * k > n)
                table[k] = {-table[n / 4 - k].imag(), -table[n / 4 - k].real()};
            else
                table[k] = {T(std::cos(angle)), T(-std::sin(angle))};
        }
    }

    // With a table of 24, root(10, 8) reduces k to 2 and reads entry 6.
    Z root(size_t k, size_t n) const { return table[k % n * (table.size() / n)]; }
    // The constants of the radices up to 16 are their own.
    static Z constant(size_t k, size_t n)
    {
        // Here k is multiplied by 2 pi before the division, while the table multiplies k by a
        // rounded 2 pi / n, so last bits may differ. The third root and the quarter turn are set
        // apart because cos in double precision gives neither -0.5 nor 0 exactly.
        k %= n;
        if (2 * k > n) return std::conj(constant(n - k, n));
        if (n == 3) return {T(-0.5), T(-0.8660254037844386)};
        const double angle = 6.283185307179586 * double(k) / double(n);
        return {4 * k == n ? 0 : T(std::cos(angle)), T(-std::sin(angle))};
    }
    Z times(Z x, Z w) const
    {
        if (inverse) w = std::conj(w);
        return {x.real() * w.real() - x.imag() * w.imag(), x.imag() * w.real() + x.real() * w.imag()};
    }
    // Times -i forward and i backward.
    Z turned(Z x) const { return inverse ? Z(-x.imag(), x.real()) : Z(x.imag(), -x.real()); }

    static Values every(const Values& x, size_t start, size_t step)
    {
        Values v;
        for (size_t i = start; i < x.size(); i += step) v.push_back(x[i]);
        return v;
    }

    // Pairs x[j] with x[p - j], so that cosines multiply sums and sines multiply differences. Bins
    // k and p - k share a and b and differ only in the sign of the turned b.
    Values odd(const Values& x, Centre centre) const
    {
        const size_t p = x.size(), half = p / 2;
        const auto sum = [&](Z start, Centre where, auto term) {
            Z total = where == last ? 0 : start, even = 0;
            size_t j = 1;
            if (where == twoSums) {
                // For p = 19, half is 9: terms 1, 3, 5 and 7 go to total, 2, 4, 6 and 8 to even,
                // and term 9 is added after the two have met. For p = 17 nothing is left over.
                for (; j < half; j += 2) total += term(j), even += term(j + 1);
                total += even;
            }
            for (; j <= half; ++j) total += term(j);
            return where == last ? total + start : total;
        };
        Values y(p);
        // Bin 0 is not split into two sums: twoSums counts as first here.
        y[0] = sum(x[0], centre == last ? last : first, [&](size_t j) { return x[j] + x[p - j]; });
        for (size_t k = 1; k <= half; ++k) {
            const auto w = [&](size_t j) { return p <= 13 ? constant(j * k, p) : root(j * k, p); };
            const Z a = sum(x[0], centre, [&](size_t j) { return (x[j] + x[p - j]) * w(j).real(); });
            const Z b = sum(0, centre, [&](size_t j) { return (x[j] - x[p - j]) * w(j).imag(); });
            y[k] = a - turned(b), y[p - k] = a + turned(b);
        }
        return y;
    }

    // Eight points as interleaved data mostly has them.
    Values eightApart(const Values& x) const
    {
        // Splits the input into halves, where butterfly splits eight points into even and odd
        // ones, so the roundings differ.
        Values s(4), d(4);
        for (size_t i = 0; i < 4; ++i) s[i] = x[i] + x[i + 4], d[i] = x[i] - x[i + 4];
        const Values even = butterfly(s, last);
        const Z a = d[1] * T(std::sqrt(0.5)), b = d[3] * T(std::sqrt(0.5));
        const Z u = d[0] + (a - b), v = d[0] - (a - b), w = turned(d[2] + (a + b)), z = turned(d[2] - (a + b));
        return {even[0], u + w, even[1], v - z, even[2], v + z, even[3], u - w};
    }

    Values butterfly(const Values& x, Centre centre) const
    {
        const size_t p = x.size();
        if (p % 2 != 0) return odd(x, centre);
        if (p == 2) return {x[0] + x[1], x[0] - x[1]};
        if (p == 4) {
            const Z a = x[0] + x[2], b = x[0] - x[2], c = x[1] + x[3], d = turned(x[1] - x[3]);
            return {a + c, b + d, a - c, b - d};
        }
        if (p == 6) {
            // 3 and 2 have no common factor, so with the second input rotated no twiddles are
            // needed. Bin k is a[k % 3] plus b[k % 3], or minus it for odd k.
            const Values a = odd({x[0], x[2], x[4]}, last), b = odd({x[3], x[5], x[1]}, last);
            return {a[0] + b[0], a[1] - b[1], a[2] + b[2], a[0] - b[0], a[1] + b[1], a[2] - b[2]};
        }
        Values y(p);
        // 8 and 16 points: rows of four, then columns of two or four.
        for (size_t k = 0; k < 4; ++k) {
            Values column;
            for (size_t row = 0; row < p / 4; ++row)
                column.push_back(times(butterfly(every(x, row, p / 4), last)[k], constant(row * k, p)));
            column = butterfly(column, last);
            for (size_t row = 0; row < p / 4; ++row) y[k + 4 * row] = column[row];
        }
        return y;
    }

    enum Data { interleaved, split, real };

    // In natural order, with the radix of the last stage first. `lone`: of the rows that these values are one of, the
    // last one, without a partner.
    Values ordered(const Values& x, const size_t* radix, Data data, bool lone = false) const
    {
        const size_t n = x.size(), r = *radix, m = n / r;
        // In complex data a radix above 13 adds point 0 first if 4 divides m, and takes two sums
        // if not: plan {19, 4} has m = 4 and gives first, {17, 2} and {17} give twoSums. Radix 5
        // adds it first unless 4 divides m. For real data the radix alone decides.
        const Centre centre = data == real           ? (r > 13 ? first : last)
                              : r > 13               ? (m % 4 == 0 ? first : twoSums)
                              : r == 5 && m % 4 != 0 ? first
                                                     : last;
        // With plan {3, 8} and interleaved data, rows 0 and 1 take eightApart, and row 2, the lone
        // one, takes butterfly. Split data take butterfly for all three.
        if (m == 1) return r == 8 && data == interleaved && !lone ? eightApart(x) : butterfly(x, centre);
        std::vector<Values> rows;
        for (size_t row = 0; row < r; ++row)
            rows.push_back(ordered(every(x, row, r), radix + 1, data, r % 2 != 0 && row == r - 1));
        Values y(n);
        // Real input needs columns 0 to m / 2 only; the others are conjugates. For n = 21 and r =
        // 3, column 1 gives bins 1, 8 and 15 and their mirrors 20, 13 and 6. The % n brings the
        // mirror of bin 0 back to 0.
        for (size_t j = 0; j < (data == real ? m / 2 + 1 : m); ++j) {
            Values column;
            for (size_t row = 0; row < r; ++row) column.push_back(times(rows[row][j], root(row * j, n)));
            column = butterfly(column, centre);
            for (size_t k = 0; k < r; ++k) {
                y[j + k * m] = column[k];
                if (data == real) y[(n - j - k * m) % n] = std::conj(column[k]);
            }
        }
        return y;
    }

    // From the whole spectrum of a real signal back to it.
    Values toSignal(const Values& y, const size_t* radix) const
    {
        // Butterflies over bins j, j + m and so on come first, then twiddles, then a smaller
        // transform for each row. A row is again the spectrum of a real signal, so its entries
        // past m / 2 are filled in as conjugates. As odd is called directly, the radices have to
        // be odd.
        const size_t n = y.size(), r = *radix, m = n / r;
        if (m == 1) return odd(y, r > 13 ? first : last);
        std::vector<Values> rows(r, Values(m));
        for (size_t j = 0; j <= m / 2; ++j) {
            const Values column = odd(every(y, j, m), r > 13 || j == 0 ? first : last);
            for (size_t row = 0; row < r; ++row) {
                rows[row][j] = times(column[row], root(row * j, n));
                rows[row][(m - j) % m] = std::conj(rows[row][j]);
            }
        }
        Values x(n);
        for (size_t row = 0; row < r; ++row) {
            const Values part = toSignal(rows[row], radix + 1);
            for (size_t i = 0; i < m; ++i) x[row + i * r] = part[i];
        }
        return x;
    }

    // Out of order, in place, with the radix of the first forward pass first. The block of n values is one of `blocks`,
    // and holds the frequencies that leave `remainder` when divided by that.
    void outOfOrder(Z* x, size_t n, const size_t* radix, size_t blocks = 1, size_t remainder = 0) const
    {
        if (n == 1) return;
        const size_t r = *radix, m = n / r;
        // After a pass, each row holds the frequencies that leave remainder + row * blocks when
        // divided by blocks * r. With radices 5 and 5, block 2 of the second pass gives its row 3
        // frequency 17 of 25.
        const auto deeper = [&] {
            for (size_t row = 0; row < r; ++row)
                outOfOrder(x + row * m, m, radix + 1, blocks * r, remainder + row * blocks);
        };
        const auto twiddle = [&](Values& column) {
            for (size_t row = 1; row < r; ++row) column[row] = times(column[row], root(row * remainder, blocks * r));
        };
        // The inverse runs the forward passes backwards: deeper blocks first, and twiddles after
        // the butterfly. So it reads the order that the forward transform leaves.
        if (inverse) deeper();
        for (size_t j = 0; j < m; ++j) {
            Values column;
            for (size_t row = 0; row < r; ++row) column.push_back(x[j + row * m]);
            if (!inverse) twiddle(column);
            column = butterfly(column, r > 13 ? first : last);
            if (inverse) twiddle(column);
            for (size_t row = 0; row < r; ++row) x[j + row * m] = column[row];
        }
        if (!inverse) deeper();
    }
};

template <class C>
auto asValues(const std::vector<C>& elements)
{
    return asComplex<PartOf<C>>(elements);
}

TEST(DftBits, ComplexSingles)
{
    using F = Dft<Zel32f>;
    using M = Model<Zel32f>;
    // Each list is the plan that a transform of that length has to follow. Another plan for the
    // same length would round differently and not match.
    const Radices plans[] = {{17},       {19},          {47},         {3, 6},         {3, 8},       {3, 16},
                             {5, 5},     {3, 3, 3},     {13, 2},      {17, 2},        {3, 17},      {19, 4},
                             {149, 4},   {5, 3, 4},     {7, 5, 2},    {3, 4, 8},      {5, 4, 3, 8}, {5, 5, 16},
                             {7, 7, 7},  {3, 5, 7, 11}, {11, 11, 13}, {17, 5, 17, 2}, {19, 17, 4},  {13, 5, 7, 11, 6},
                             {13, 13, 8}};
    for (const Radices& radices : plans)
        for (const bool inverse : {false, true}) {
            const size_t n = product(radices);
            SCOPED_TRACE(n);
            const M model(n, inverse);
            const auto values = random<Zel32fc>(n);
            EXPECT_TRUE(asValues(resultOf(F::complex[inverse], Spec<F::SpecC>(n), values, n)) ==
                        model.ordered(asValues(values), radices.data(), M::interleaved));

            // The factor multiplies the finished result.
            std::vector<Zel32f> re, im;
            for (const Zel32fc x : values) re.push_back(x.re), im.push_back(x.im);
            const Spec<F::SpecS> spec(n, zelFftFlagDivInv);
            ASSERT_EQ(F::split[inverse](re.data(), im.data(), re.data(), im.data(), spec, nullptr), zelOk);
            const M::Values want = model.ordered(asValues(values), radices.data(), M::split);
            // 1 / n is rounded before the product is, which can differ from a division by n.
            for (size_t i = 0; i < n; ++i) ASSERT_EQ(M::Z(re[i], im[i]), want[i] * (inverse ? 1 / float(n) : 1));
        }
}

template <class T>
class DftBitsOf : public testing::Test {
};
using Precisions = testing::Types<Zel32f, Zel64f>;
TYPED_TEST_SUITE(DftBitsOf, Precisions, );

TYPED_TEST(DftBitsOf, RealOddLengths)
{
    using T = TypeParam;
    using M = Model<T>;
    const Radices plans[] = {{17}, {43}, {3, 7}, {5, 5}, {3, 3, 3}, {3, 17}, {7, 11, 13}, {13, 19}, {5, 17, 19}};
    for (const Radices& radices : plans) {
        const size_t n = product(radices);
        SCOPED_TRACE(n);
        const Spec<typename Dft<T>::SpecR> spec(n);
        const auto values = random<T>(n);
        // The same values serve as a signal and as a spectrum in Perm order, which for odd n is
        // bin 0 and then the real and imaginary parts of bins 1 to n / 2.
        typename M::Values signal(values.begin(), values.end()), spectrum(n, values[0]);
        for (size_t k = 1; k <= n / 2; ++k)
            spectrum[n - k] = std::conj(spectrum[k] = {values[2 * k - 1], values[2 * k]});

        const M forward(n, false), inverse(n, true);
        // A prime length is one direct sum, whose centre depends on the type and the variant.
        const Centre direct = sizeof(T) == 4 || variant() == 0 ? twoSums : first;
        const auto bins =
            radices.size() == 1 ? forward.odd(signal, direct) : forward.ordered(signal, radices.data(), M::real);
        const auto back =
            radices.size() == 1 ? inverse.odd(spectrum, direct) : inverse.toSignal(spectrum, radices.data());
        const auto gotBins = resultOf(Dft<T>::toSpectrum[perm], spec, values, n);
        const auto gotBack = resultOf(Dft<T>::toSignal[perm], spec, values, n);
        for (size_t i = 0; i < n; ++i) {
            ASSERT_EQ(gotBins[i], i == 0 || i % 2 != 0 ? bins[(i + 1) / 2].real() : bins[i / 2].imag());
            ASSERT_EQ(gotBack[i], back[i].real());
        }
    }
}

TYPED_TEST(DftBitsOf, OutOfOrder)
{
    using T = TypeParam;
    using F = Dft<T>;
    const Radices plans[] = {{5, 5, 5, 5, 4, 2},    {13, 11, 7, 5}, {19, 17, 4, 4},  {7, 7, 5, 3, 3, 3},
                             {3, 4, 4, 4, 4, 4, 2}, {19, 19, 17},   {13, 13, 13, 3}, {11, 11, 7, 7}};
    for (const Radices& radices : plans)
        for (const bool inverse : {false, true}) {
            const size_t n = product(radices);
            SCOPED_TRACE(n);
            const auto values = random<typename F::Complex>(n);
            auto want = asValues(values);
            Model<T>(n, inverse).outOfOrder(want.data(), n, radices.data());
            EXPECT_TRUE(asValues(resultOf(F::outOfOrder[inverse], Spec<typename F::SpecO>(n), values, n)) == want);
        }
}

TEST(DftBits, DirectSumOfComplexDoubles)
{
    using F = Dft<Zel64f>;
    for (const size_t n : {17, 73})
        for (const bool inverse : {false, true}) {
            const auto values = random<Zel64fc>(n);
            // Doubles add point 0 first at 17 points, where singles take two sums.
            EXPECT_TRUE(asValues(resultOf(F::complex[inverse], Spec<F::SpecC>(n), values, n)) ==
                        Model<Zel64f>(n, inverse).odd(asValues(values), first));
        }
}

} // namespace
