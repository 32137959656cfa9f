// Extrema, with what becomes of NaNs and of zeros of both signs; counts; running averages.
#include "tests/support/stats.h"

using namespace zt;
using namespace zt::stats;

namespace {

// ---- extrema of floating-point numbers ----

template <class T>
struct Found {
    T value;
    int index;
};

// The rules for one direction and one vector, whose address modulo 32 is `at`.
template <class T>
struct Rules {
    bool greatest;
    // A reference, so the vector must outlive the rules. It is not the copy placed for the call,
    // which is why the address has to be given by `at`.
    const std::vector<T>& x;
    size_t at, n = x.size();

    bool beats(T a, T b) const { return greatest ? a > b : a < b; }
    // On a tie or with a NaN, b is taken. A NaN that arrives as b thus replaces the extremum so
    // far, and the next element replaces the NaN: 100, NaN, 1 in one lane leave 1. Which elements
    // share a lane therefore decides the outcome, and the functions below spell out that grouping.
    T step(T a, T b) const { return beats(a, b) ? a : b; }
    // The nesting settles ties: lane 3 prevails over lane 1, and the result of these two over that
    // of lanes 0 and 2.
    T fold(const T* l) const { return step(step(l[0], l[2]), step(l[1], l[3])); }
    size_t address(size_t i) const { return at + i * sizeof(T); }

    // Steps the elements from i on into `width` lanes, while as many are left before `end`.
    void groups(T* lanes, size_t width, size_t& i, size_t end) const
    {
        // Leaves i at the first element not taken, so calls with smaller and smaller widths
        // continue one another.
        while (i + width <= end)
            for (size_t l = 0; l < width; ++l, ++i) lanes[l] = step(lanes[l], x[i]);
    }
    void scan(Found<T>& best, size_t begin, size_t end) const
    {
        // Unlike step, this keeps the earlier of equal elements and passes over NaNs. A NaN that
        // is already in best stays, since nothing beats it.
        for (size_t i = begin; i < end; ++i)
            if (beats(x[i], best.value)) best = {x[i], int(i)};
    }
    // The value must occur at i or later, as the search has no other end. Both callers pass the
    // fold of lanes that were filled from the very elements searched.
    Found<T> withBits(T value, size_t i) const
    {
        while (!zt::same(x[i], value)) ++i;
        return {value, int(i)};
    }

    T value() const
    {
        T l[16];
        std::fill_n(l, 16, x[0]);
        size_t i = 0;
        if (sizeof(T) == 8) {
            // At 8 modulo 16, x[0] is skipped, since the lanes hold it already, and pairs start on
            // a 16-byte boundary. This moves elements to other lanes: of 0.0, -0.0 the second goes
            // to lane 0, which wins ties, and the result is -0.0. At 0 it goes to lane 1, and the
            // result is 0.0.
            i = at % 16 / 8;
            groups(l, 8, i, n);
            for (int j : {0, 1}) l[j] = step(step(l[j], l[2 + j]), step(l[4 + j], l[6 + j]));
            groups(l, 2, i, n), groups(l, 1, i, n);
            return step(l[1], l[0]);
        }
        if (at % 4 == 0) {
            while (i < n && address(i) % 16) groups(l, 1, i, i + 1);
            // Only lane 0 has been stepped so far. If fewer than four elements follow, it takes
            // them too, and the others, which still hold x[0], are not folded in.
            if (i == n || (address(i) % 32 && n - i < 4)) return groups(l, 1, i, n), l[0];
            if (address(i) % 32) groups(l, 4, i, i + 4);
            // Sixteen lanes run from the 32-byte boundary on. Each further four start as copies of
            // the first four, so what these have gathered takes part in every group.
            for (int j = 4; j < 16; ++j) l[j] = l[j % 4];
            groups(l, 16, i, n);
            for (int j = 0; j < 4; ++j) l[j] = step(step(l[j], l[8 + j]), step(l[4 + j], l[12 + j]));
        }
        // Takes in fours what the sixteen lanes left over, or the whole vector if its address is
        // no multiple of 4.
        groups(l, 4, i, n);
        l[0] = fold(l);
        return groups(l, 1, i, n), l[0];
    }

    Found<T> valueAndIndex() const
    {
        Found<T> best{x[0], 0};
        // Short vectors start at 1, so if x[0] lies on a boundary, the plain scan still takes the
        // elements 0 to 3. Long ones then start their blocks right at 0.
        size_t i = n < 34 ? 1 : 0;
        if (sizeof(T) == 8) {
            // In this plain scan a NaN in x[0] stays the result, with index 0, and later NaNs are
            // ignored.
            if (at % 8 || n < 32) return scan(best, 1, n), best;
            T r[4] = {x[0], x[0], x[0], x[0]};
            i = at % 16 / 8;
            groups(r, 4, i, n), groups(r, 1, i, n);
            return withBits(fold(r), 0);
        }
        while (i < n && address(i) % 16) ++i;
        scan(best, 0, i);
        // Cuts what follows i to a multiple of eight; the last scan takes the rest. If no element
        // lies on a 16-byte boundary, i is n by now and the scan above has seen the whole vector.
        const size_t end = n - (n - i) % 8;
        if (n < 34) {
            Found<T> lanes[4] = {best, best, best, best};
            for (size_t k = i; k < end; ++k) scan(lanes[(k - i) % 4], k, k + 1);
            const T values[] = {lanes[0].value, lanes[1].value, lanes[2].value, lanes[3].value};
            // Value and index may come from different elements. Take -1 everywhere but 0 at 4 and
            // -0.0 at 7, from address 0: lanes 0 and 3 hold the zeros, the fold gives -0.0, and
            // the smallest index among lanes equal to it is 4. A NaN can only stem from x[0]; it
            // equals no lane and keeps index 0.
            best.value = fold(values);
            if (!std::isnan(best.value)) best.index = INT32_MAX;
            for (const auto& lane : lanes)
                if (lane.value == best.value) best.index = std::min(best.index, lane.index);
        } else {
            for (; i < end; i += 2048) {
                T r[8];
                // Each block starts its lanes afresh from its first eight elements, which exist
                // because end - i is a multiple of eight.
                std::copy_n(&x[i], 8, r);
                size_t k = i + 8;
                groups(r, 8, k, std::min(i + 2048, end));
                for (int j = 0; j < 4; ++j) r[j] = step(r[j], r[j + 4]);
                // A block whose fold is a NaN is dropped as a whole, and one that only equals best
                // leaves the earlier index. The lanes don't record places, so a better value is
                // looked up from the start of the block.
                if (beats(fold(r), best.value)) best = withBits(fold(r), i);
            }
        }
        return scan(best, end, n), best;
    }

    Found<T> oneOfBoth() const
    {
        T l[4] = {x[0], x[0], x[0], x[0]};
        size_t i = 0;
        // The address plays no part here. Floats go into four lanes while eight are left, and the
        // rest into lane 0. Of 1, 5, NaN, 2 all go to lane 0, where the NaN wipes out the 5, so
        // the greatest is 2 at index 3.
        groups(l, 16 / sizeof(T), i, n - n % (32 / sizeof(T))), groups(l, 1, i, n);
        const T value = sizeof(T) == 4 ? step(step(l[3], l[1]), step(l[2], l[0])) : step(l[1], l[0]);
        // The search compares by value, so -0.0 may be found at an earlier 0.0. A NaN is not found
        // at all; the distance is then n, and the remainder turns it into index 0.
        return {value, int(size_t(std::find(x.begin(), x.end(), value) - x.begin()) % n)};
    }
};

template <class T>
using Alone = ZelStatus (*)(const T*, int, T*);
template <class T>
using WithIndex = ZelStatus (*)(const T*, int, T*, int*);
template <class T>
using BothAlone = ZelStatus (*)(const T*, int, T*, T*);
template <class T>
using BothWithIndex = ZelStatus (*)(const T*, int, T*, int*, T*, int*);

template <class T>
void expectFound(Alone<T> alone, WithIndex<T> withIndex, const Placed<T>& x, T value, Found<T> found)
{
    const zt::Vector<int> index(1, 1);
    EXPECT_TRUE(sameBits(resultOf(alone, x), value));
    // A null index is allowed and gives the value of the plain function, which can differ from the
    // one that comes with an index.
    EXPECT_TRUE(sameBits(resultOf(withIndex, x, nullptr), value));
    EXPECT_TRUE(sameBits(resultOf(withIndex, x, static_cast<int*>(index)), found.value));
    EXPECT_EQ(index.at(0), found.index);
}

template <class T>
void expectBoth(BothAlone<T> alone, BothWithIndex<T> withIndex, const Placed<T>& x, Found<T> least, Found<T> greatest)
{
    const zt::Vector<T> values(4, 1);
    const zt::Vector<int> indices(2, 1);
    ASSERT_EQ(alone(x, x.len(), values, values + 1), zelOk);
    ASSERT_EQ(withIndex(x, x.len(), values + 2, indices, values + 3, indices + 1), zelOk);
    // Even entries are the least and odd ones the greatest, first those without indices, then
    // those with them.
    for (int k = 0; k < 4; ++k) EXPECT_TRUE(sameBits(values.at(k), k % 2 ? greatest.value : least.value)) << k;
    EXPECT_EQ(indices.values(), (std::vector{least.index, greatest.index}));
}

template <class T, class Test>
void forAllTreacherous(Test test)
{
    for (size_t n : lengths(75, {2051, 4200}))
        for (unsigned seed = 0; seed < 12; ++seed) {
            std::vector<T> v = treacherous<T>(n, seed);
            // Puts values close to the end of the first block of 2048: the 5 goes to 2048 or 2050,
            // and n - 20 gets a 4 or a 6, below or above it.
            if (n > 2048 && seed % 2) v[2047 + seed % 4] = 5, v[n - 1 - seed] = -5, v[n - 20] = T(3 + seed % 4);
            // Eight places cover 32 bytes in steps of four; at the last two no element is aligned.
            for (size_t at : {0, 4, 8, 12, 16, 20, 24, 28, 2, 11}) {
                test(v, Placed<T>(v, at), at);
                if (testing::Test::HasFailure()) FAIL() << n << " elements at " << at << ", seed " << seed;
            }
        }
}

template <class T>
void expectFloating(Alone<T> alone, WithIndex<T> withIndex, bool greatest)
{
    expectChecks(alone), expectChecks(withIndex, {1, 2});
    forAllTreacherous<T>([&](const std::vector<T>& v, const Placed<T>& x, size_t at) {
        const Rules<T> rules{greatest, v, at};
        expectFound(alone, withIndex, x, rules.value(), rules.valueAndIndex());
    });
}

template <class T>
void expectBothFloating(BothAlone<T> alone, BothWithIndex<T> withIndex)
{
    expectChecks(alone), expectChecks(withIndex);
    forAllTreacherous<T>([&](const std::vector<T>& v, const Placed<T>& x, size_t at) {
        expectBoth(alone, withIndex, x, Rules<T>{false, v, at}.oneOfBoth(), Rules<T>{true, v, at}.oneOfBoth());
    });
}

TEST(Extremum, OfFloatingPointNumbers)
{
    expectFloating(zelsMax_32f, zelsMaxIndx_32f, true), expectFloating(zelsMin_32f, zelsMinIndx_32f, false);
    expectFloating(zelsMax_64f, zelsMaxIndx_64f, true), expectFloating(zelsMin_64f, zelsMinIndx_64f, false);
    expectBothFloating(zelsMinMax_32f, zelsMinMaxIndx_32f), expectBothFloating(zelsMinMax_64f, zelsMinMaxIndx_64f);
}

TEST(Extremum, KnownOutcomesOfNansAndZeros)
{
    std::vector<float> hidden(64, 1), zeros(12, -1);
    // The elements 8 and 16 share lane 0 where there are eight lanes, so the NaN wipes out the 100
    // and the search with an index returns 1. With sixteen lanes they are apart, and the 100
    // survives.
    hidden[8] = 100, hidden[16] = NAN, zeros[4] = 0, zeros[7] = -0.0f;
    expectFound<float>(zelsMax_32f, zelsMaxIndx_32f, {hidden, 0}, 100, {1, 0});
    expectFound<float>(zelsMax_32f, zelsMaxIndx_32f, {zeros, 0}, -0.0f, {-0.0f, 4});
    for (size_t at = 0; at < 32; ++at) EXPECT_EQ(resultOf(zelsMax_32f, Placed<float>({NAN, 1}, at)), 1) << at;
    EXPECT_TRUE(sameBits(resultOf(zelsMax_64f, Placed<double>({0.0, -0.0}, 8)), -0.0));
    EXPECT_TRUE(sameBits(resultOf(zelsMax_64f, Placed<double>({0.0, -0.0}, 0)), 0.0));
    expectBoth<float>(zelsMinMax_32f, zelsMinMaxIndx_32f, {{1, 5, NAN, 2}, 0}, {1, 0}, {2, 3});
    // Rules doesn't describe the norm: for these elements at address 0 its value() would give a
    // NaN. So the outcomes at two addresses are written down here.
    EXPECT_EQ(resultOf(zelsNorm_Inf_32f, Placed<float>({9, 7, NAN}, 0)), 7);
    EXPECT_EQ(resultOf(zelsNorm_Inf_32f, Placed<float>({9, 7, NAN}, 12)), 9);
}

template <class T>
void expectSearchEnds(WithIndex<T> f, T subnormal)
{
    for (size_t n : {5, 64, 67}) {
        std::vector<T> v(n, subnormal);
        v[0] = -1;
        const Placed<T> x(v, 0);
        T value = 0;
        int index = 0;
        const unsigned usual = _mm_getcsr();
        // Sets the denormals-are-zeros bit of MXCSR. Comparisons then take the subnormal value for
        // a zero, yet it must come back with its own bits and the index of its first place. The
        // usual mode returns before the expectations are checked.
        _mm_setcsr(usual | 0x40);
        f(x, x.len(), &value, &index);
        _mm_setcsr(usual);
        EXPECT_TRUE(sameBits(value, subnormal)) << n;
        EXPECT_EQ(index, 1) << n;
    }
}

TEST(Extremum, SearchEndsWhereSubnormalNumbersAreReadAsZeros)
{
    expectSearchEnds(zelsMaxIndx_32f, 1e-40f);
    expectSearchEnds(zelsMaxIndx_64f, 1e-310);
}

// ---- extrema of integers ----

template <class T, class Test>
void forAllIntegers(Test test)
{
    for (size_t n : lengths(140, {2049, 5000}))
        for (unsigned seed = 0; seed < 6; ++seed) {
            std::vector<T> v = seed == 0 ? rough<T>(n) : zt::random<T>(n, seed + unsigned(n));
            if (seed >= 3) { // both extrema twice, in long vectors on both sides of a block's end
                const size_t i = n > 2048 ? 2044 + seed : n * seed / 7;
                // Shrinks the random values so that the extrema planted next stand out: a quarter
                // of the range for signed types, and at least 2 for unsigned ones, whose planted
                // minimum is 0.
                for (T& x : v) x = T(x / 4 + (std::is_signed_v<T> ? 0 : 2));
                v[i % n] = v[(i + 1) % n] = std::numeric_limits<T>::max();
                v[n - 1] = v[(i + 700) % n] = seed == 3 ? 0 : std::numeric_limits<T>::min();
            }
            // The negative offset wraps around as a size_t, which doesn't change it modulo 32: the
            // vector then ends on a 32-byte boundary. Odd seeds give odd addresses instead.
            test(v, Placed<T>(v, seed % 2 ? seed : -n * sizeof(T)));
            if (testing::Test::HasFailure()) FAIL() << n << " elements, seed " << seed;
        }
}

template <class T>
Found<T> first(const std::vector<T>& v, bool greatest)
{
    // Both searches return the first of equal elements, which is the rule for integers. The vector
    // must not be empty.
    const auto best = greatest ? std::max_element(v.begin(), v.end()) : std::min_element(v.begin(), v.end());
    return {*best, int(best - v.begin())};
}

template <class T>
void expectIntegers(Alone<T> alone, WithIndex<T> withIndex, bool greatest, bool magnitudes)
{
    expectChecks(alone), expectChecks(withIndex, {1, 2});
    forAllIntegers<T>([&](std::vector<T> v, const Placed<T>& x) {
        // Works on a copy, as x was placed before and keeps its signs. Magnitudes saturate: -32768
        // becomes 32767 and then ties with a true 32767, so the earlier of the two has to be
        // found.
        if (magnitudes)
            for (T& e : v) e = T(std::min<int64_t>(std::abs(int64_t(e)), std::numeric_limits<T>::max()));
        expectFound(alone, withIndex, x, first(v, greatest).value, first(v, greatest));
    });
}

template <class T>
void expectBothIntegers(BothAlone<T> alone, BothWithIndex<T> withIndex)
{
    expectChecks(alone), expectChecks(withIndex);
    forAllIntegers<T>([&](const std::vector<T>& v, const Placed<T>& x) {
        expectBoth(alone, withIndex, x, first(v, false), first(v, true));
    });
}

TEST(Extremum, OfIntegersIsExactAndFirst)
{
    expectIntegers(zelsMax_16s, zelsMaxIndx_16s, true, false);
    expectIntegers(zelsMax_32s, zelsMaxIndx_32s, true, false);
    expectIntegers(zelsMin_16s, zelsMinIndx_16s, false, false);
    expectIntegers(zelsMin_32s, zelsMinIndx_32s, false, false);
    expectIntegers(zelsMaxAbs_16s, zelsMaxAbsIndx_16s, true, true);
    expectIntegers(zelsMaxAbs_32s, zelsMaxAbsIndx_32s, true, true);
    expectIntegers(zelsMinAbs_16s, zelsMinAbsIndx_16s, false, true);
    expectIntegers(zelsMinAbs_32s, zelsMinAbsIndx_32s, false, true);
    expectBothIntegers(zelsMinMax_8u, zelsMinMaxIndx_8u);
    expectBothIntegers(zelsMinMax_16u, zelsMinMaxIndx_16u);
    expectBothIntegers(zelsMinMax_16s, zelsMinMaxIndx_16s);
    expectBothIntegers(zelsMinMax_32u, zelsMinMaxIndx_32u);
    expectBothIntegers(zelsMinMax_32s, zelsMinMaxIndx_32s);
}

// ---- element by element ----

// call(x, y, n) leaves in y the element of x where that beats it or, if `ySteps`, unless y's beats it.
template <class T, class Call>
void expectPairs(bool greatest, bool ySteps, Call call)
{
    for (size_t n : lengths(90)) {
        std::vector<T> a, b;
        if constexpr (std::is_integral_v<T>)
            a = rough<T>(n, 1), b = rough<T>(n, 200);
        else
            a = treacherous<T>(n, 3), b = treacherous<T>(n, 15);
        const Placed<T> x(a, n), y(b, -n * sizeof(T));
        ASSERT_EQ(call(x, y, int(n)), zelOk);
        // The address given is arbitrary, because only step is used.
        const Rules<T> rules{greatest, a, 0};
        for (size_t i = 0; i < n; ++i)
            ASSERT_TRUE(sameBits(y.at(i), ySteps ? rules.step(b[i], a[i]) : rules.step(a[i], b[i])))
                << i << " of " << n;
    }
}

template <class T, class Length>
void expectEvery(ZelStatus (*f)(const T*, T*, Length), bool greatest, bool ySteps = false)
{
    expectChecks(f);
    expectPairs<T>(greatest, ySteps, f);
}
template <class T>
void expectEvery(ZelStatus (*f)(const T*, const T*, T*, Zel32u), bool greatest)
{
    expectChecks(f);
    // The destination is the first source as well. On a tie or a NaN the second source is taken,
    // which is x in this call and the copy of y in the next one.
    expectPairs<T>(greatest, true, [=](const T* x, T* y, int n) { return f(y, x, y, n); });
    expectPairs<T>(greatest, false, [=](const T* x, T* y, int n) {
        const zt::Vector<T> second(n, 3);
        std::memcpy(static_cast<T*>(second), y, n * sizeof(T));
        // Overwrites the old contents, so elements that the call fails to write can't pass for
        // results.
        std::memset(y, 1, n * sizeof(T));
        return f(x, second, y, n);
    });
}

TEST(Every, TakesTheLargerOrTheSmaller)
{
    expectEvery(zelsMaxEvery_8u, true), expectEvery(zelsMinEvery_8u, false);
    expectEvery(zelsMaxEvery_16u, true), expectEvery(zelsMinEvery_16u, false);
    expectEvery(zelsMaxEvery_32f, true), expectEvery(zelsMinEvery_32f, false);
    expectEvery(zelsMaxEvery_64f, true), expectEvery(zelsMinEvery_64f, false);
    expectEvery(zelsMaxEvery_8u_I, true), expectEvery(zelsMinEvery_8u_I, false);
    expectEvery(zelsMaxEvery_16u_I, true), expectEvery(zelsMinEvery_16u_I, false);
    expectEvery(zelsMaxEvery_16s_I, true), expectEvery(zelsMinEvery_16s_I, false);
    expectEvery(zelsMaxEvery_32s_I, true), expectEvery(zelsMinEvery_32s_I, false);
    expectEvery(zelsMaxEvery_32f_I, true), expectEvery(zelsMinEvery_32f_I, false);
    // The minimum of 64f in place is the one that takes the element of x on a tie or a NaN; the
    // other functions in place keep that of y.
    expectEvery(zelsMaxEvery_64f_I, true), expectEvery(zelsMinEvery_64f_I, false, true);
}

// ---- counts ----

template <class T>
void expectCrossings(ZelStatus (*f)(const T*, Zel32u, float*, ZelZcType), const std::vector<T>& choice)
{
    expectChecks(f);
    float untouched = 7;
    EXPECT_EQ(f(choice.data(), 2, &untouched, ZelZcType(3)), zelErrZcType);
    // Length and type are both wrong, and the length is reported. On either error the result stays
    // unwritten.
    EXPECT_EQ(f(choice.data(), 0, &untouched, ZelZcType(3)), zelErrSize);
    EXPECT_EQ(untouched, 7);

    std::mt19937 engine;
    for (size_t n : lengths(80, {40000, 600000})) {
        std::vector<T> v(n);
        // The longest vector alternates between the first two choices, 1 and -1, so each of its
        // 599999 steps is a crossing.
        for (size_t i = 0; i < n; ++i) v[i] = choice[n > 40000 ? i % 2 : engine() % choice.size()];
        int products = 0, signBits = 0, steps = 0;
        for (size_t i = 1; i < n; ++i) {
            const T a = v[i - 1], b = v[i];
            // The two rules differ on tiny numbers: 1e-30f times -1e-30f underflows to a zero,
            // which is not below 0, while the sign bits still differ.
            products += a * b < 0, signBits += std::signbit(a) != std::signbit(b);
            steps += std::abs(((a > 0) - (a < 0)) - ((b > 0) - (b < 0)));
        }
        const Placed<T> x(v, n % 3 ? -n * sizeof(T) : n);
        const auto measure = [&](ZelZcType type) {
            return resultOf<float>([&](float* r) { return f(x, x.len(), r, type); });
        };
        ASSERT_EQ(measure(zelZcTypeProduct), products) << n;
        ASSERT_EQ(measure(zelZcTypeSignBit), signBits) << n;
        // A change from 1 to -1 makes two steps, one from 1 to 0 a single step. Floating-point
        // input counts that as 0.5, integers drop a half that is left over at the end.
        ASSERT_EQ(measure(zelZcTypeSignDiff), std::is_integral_v<T> ? steps / 2 : steps * 0.5) << n;
    }
}

TEST(Count, ZeroCrossings)
{
    expectCrossings(zelsZeroCrossing_16s32f, {1, -1, 0, 256, -256, 32767, -32768});
    expectCrossings(zelsZeroCrossing_32f, {1, -1, 0, -0.0f, 1e-30f, -1e-30f, INFINITY, -3e38f, NAN, -NAN});
}

TEST(Count, InRangeLeavesTheBoundsOut)
{
    expectChecks(zelsCountInRange_32s);
    for (size_t n : lengths(50)) {
        const std::vector<Zel32s> v = rough<Zel32s>(n);
        // The widest bounds still leave out INT32_MIN and INT32_MAX themselves. Swapped or equal
        // bounds enclose nothing and must give 0, and -1 and 1 count the zeros.
        for (const auto& bounds : {std::pair(INT32_MIN, INT32_MAX), {v[0], v[n / 2]}, {v[n / 2], v[0]}, {-1, 1}}) {
            const auto within = [&](Zel32s x) { return bounds.first < x && x < bounds.second; };
            ASSERT_EQ(resultOf(zelsCountInRange_32s, Placed<Zel32s>(v, n), bounds.first, bounds.second),
                      std::count_if(v.begin(), v.end(), within));
        }
    }
}

template <class T>
struct Order {
    std::vector<T> x;
    int order;
    ZelStatus status = zelOk;
};

// Each case by itself, and at every place among zeros.
template <class T>
void expectOrders(ZelStatus (*f)(const T*, int, int*), const std::vector<Order<T>>& cases)
{
    expectChecks(f, {1, -1, zelErrSize});
    for (const Order<T>& c : cases)
        for (size_t zeros : {0, 3, 70})
            for (size_t place = 0; place <= zeros; ++place) {
                // Zeros must not take part: their order of 0 would hide the negative orders of
                // tiny numbers.
                std::vector<T> v(zeros, -T(0));
                v.insert(v.begin() + ptrdiff_t(place), c.x.begin(), c.x.end());
                const Placed<T> x(v, place);
                int order = 99;
                // Raised beforehand, the flag must still be there after the integer functions,
                // while the floating-point ones have to return with it clear, even for infinities
                // and NaNs.
                _mm_setcsr(_mm_getcsr() | _MM_EXCEPT_INVALID);
                ASSERT_EQ(f(x, x.len(), &order), c.status) << &c - cases.data();
                ASSERT_EQ(_mm_getcsr() & _MM_EXCEPT_INVALID, unsigned(std::is_integral_v<T>));
                ASSERT_EQ(order, c.order) << &c - cases.data() << " at " << place;
            }
}

template <class T>
std::vector<Order<T>> floatingOrders(int most)
{
    using L = std::numeric_limits<T>;
    const T inf = L::infinity(), nan = L::quiet_NaN();
    // The order is the least e with all magnitudes below 2^e: 0.75 gives 0, 1 gives 1 and 8 gives
    // 4. Subnormal numbers share one order just below that of the least normal number. Infinities
    // and NaNs are passed over, with a warning, and if nothing else is there the order is 0.
    return {{{0}, 0},
            {{1}, 1},
            {{0.75}, 0},
            {{3, -8}, 4},
            {{-L::max()}, most},
            {{L::min()}, 3 - most},
            {{-L::denorm_min()}, 2 - most},
            {{-inf, 2}, 2, zelWarnNotFinite},
            {{-nan}, 0, zelWarnNotFinite},
            {{L::max(), nan}, most, zelWarnNotFinite},
            {{inf, L::denorm_min()}, 2 - most, zelWarnNotFinite}};
}

TEST(Count, MaxOrder)
{
    // Magnitudes count, not the width in two's complement: -255 needs 8 bits, -256 needs 9 and
    // -32768 needs 16.
    expectOrders(zelsMaxOrder_16s, {{{0}, 0}, {{-1}, 1}, {{-255}, 8}, {{255, -256}, 9}, {{32767}, 15}, {{-32768}, 16}});
    expectOrders(zelsMaxOrder_32s, {{{0}, 0}, {{-4, 3}, 3}, {{1 << 30}, 31}, {{INT32_MIN}, 32}});
    expectOrders(zelsMaxOrder_32f, floatingOrders<float>(128));
    expectOrders(zelsMaxOrder_64f, floatingOrders<double>(1024));
}

// ---- running averages ----

using Update = ZelStatus (*)(const Zel16s*, int, Zel32s*, int, Zel16s, ZelHint);

Zel32s updated(Update f, const std::vector<Zel16s>& v, size_t at, Zel32s start, int shift, int weight, ZelHint hint)
{
    const zt::Vector<Zel32s> acc(std::vector<Zel32s>{start}, 1);
    EXPECT_EQ(f(Placed<Zel16s>(v, at), int(v.size()), acc, shift, Zel16s(weight), hint), zelOk);
    return acc.at(0);
}

// With a weight beyond 1, the average stays small only if each input nearly cancels what came before: these inputs lie
// near it. A wrong weight anywhere then shows at once.
TEST(Update, FollowsTheRecurrenceWhileItIsExact)
{
    std::mt19937 engine;
    for (Update f : {zelsUpdateLinear_16s32s_I, zelsUpdatePower_16s32s_I}) {
        expectChecks(f);
        const bool power = f == zelsUpdatePower_16s32s_I;
        for (int weight : {0, 1, -1, 2, -3, 9, 181, -181})
            for (size_t n : lengths(std::abs(weight) > 9 ? 4 : 30))
                for (int shift : {-3, 2, 40}) {
                    // Negative shifts act as 0 and large ones as the highest useful shift, so 40
                    // becomes 31 for squares and 15 for plain inputs.
                    const int used = std::clamp(shift, 0, power ? 31 : 15);
                    const auto input = [&](int x) { return (power ? x * x : x) >> used; };
                    // The average starts at the value of the input -6 and stays there while -6
                    // comes in. Only the last three inputs disturb it if the weight is beyond 1.
                    // For squares and weight -181 that makes at most 64 * 182 * 32943, about 384
                    // million, which fits into 32 bits.
                    const size_t free = std::abs(weight) > 1 ? 3 : n; // the last so many inputs are random
                    std::vector<Zel16s> v(n, -6);
                    int64_t acc = input(-6);
                    for (size_t i = 0; i < n; ++i) {
                        if (i + free >= n) v[i] = Zel16s(int(engine() % 21) - 10);
                        acc = weight * acc + (1 - weight) * input(v[i]);
                    }
                    for (ZelHint hint : {zelHintNone, zelHintFast})
                        for (size_t at : {0, 3, 10})
                            if (hint == zelHintNone || std::abs(weight) <= 3) {
                                ASSERT_EQ(updated(f, v, at, input(-6), shift, weight, hint), acc)
                                    << power << ", weight " << weight << ", " << n << " at " << at;
                            }
                }
    }
}

// The models of the grouping, for shift 0 and a source with `head` elements before a 16-byte boundary.
template <class F>
F linearModel(const std::vector<Zel16s>& u, size_t head, F acc, int weight)
{
    const F a = F(weight), a2 = a * a, a4 = a2 * a2, b = 1 - a;
    // The share of two inputs after two steps, summed in integers and rounded once on conversion.
    const auto p = [&](size_t i) { return F(weight * (1 - weight) * int64_t(u[i]) + (1 - weight) * u[i + 1]); };
    size_t i = 0;
    // Between these limits weight * (1 - weight) fits into 16 signed bits: 181 * -180 is -32580,
    // but 182 * -181 is -32942. Beyond them each input gets its own product, the head isn't
    // treated apart, and at most one element is left for the last line.
    if (weight < -180 || weight > 181) {
        const F ab = a * b, a2b = a * ab;
        for (; i + 4 <= u.size(); i += 4)
            acc = (((acc * a4 + u[i] * (a * a2b)) + u[i + 3] * b) + u[i + 1] * a2b) + u[i + 2] * ab;
        if (i + 2 <= u.size()) acc = (acc * a2 + u[i] * ab) + u[i + 1] * b, i += 2;
    } else {
        for (; i < std::min(head, u.size()); ++i) acc = acc * a + F((1 - weight) * u[i]);
    }
    for (; i + 8 <= u.size(); i += 8)
        acc = (acc * (a4 * a4) + (p(i) * (a4 * a2) + p(i + 4) * a2)) + (p(i + 2) * a4 + p(i + 6));
    // Multiplying once by a4 or twice by a2 is the same on paper but may round differently, so the
    // two precisions must not be merged.
    if (i + 4 <= u.size()) acc = ((sizeof(F) == 4 ? acc * a4 : (acc * a2) * a2) + p(i) * a2) + p(i + 2), i += 4;
    if (i + 2 <= u.size()) acc = acc * a2 + p(i), i += 2;
    return i < u.size() ? acc * a + F((1 - weight) * u[i]) : acc;
}

template <class F>
F powerModel(const std::vector<Zel16s>& x, size_t head, F acc, int weight)
{
    constexpr bool single = sizeof(F) == 4;
    const F a = F(weight), a2 = a * a, a4 = a2 * a2;
    F w[8] = {1 - a, a * (1 - a)}, odd = 0;
    // w[k] is the weight of an input that k others follow, (1 - a) * a^k. The powers are built up
    // in steps of four or two, since another way could round differently.
    for (int k = 2; k < 8; ++k) w[k] = single && k >= 4 ? w[k - 4] * a4 : w[k - 2] * a2;
    size_t i = 0;
    const auto t = [&](int j, int k) { return F(x[i + j] * x[i + j]) * w[k]; };
    const auto l = [&](int j) { return t(j, 7 - j) + t(j + 4, 3 - j); };
    for (; i < std::min(head, x.size()); ++i) acc = acc * a + t(0, 0);
    for (; i + 8 <= x.size(); i += 8)
        acc = single ? (acc * (a4 * a4) + (l(0) + l(2))) + (l(1) + l(3))
                     : ((t(1, 6) + t(3, 4)) + (t(5, 2) + t(7, 0))) +
                           ((acc * (a4 * a4) + (t(0, 7) + t(2, 5))) + (t(4, 3) + t(6, 1)));
    // In double precision the inputs at odd places of the remainder gather in a sum of their own,
    // in single precision they go straight to acc. Until it is added at the end, odd has to be
    // scaled along with acc.
    F& second = single ? acc : odd;
    if (i + 4 <= x.size()) acc = acc * a4 + (t(0, 3) + t(2, 1)), second += t(1, 2) + t(3, 0), i += 4;
    if (i + 2 <= x.size()) acc = acc * a2 + t(0, 1), odd *= a2, second += t(1, 0), i += 2;
    if (i < x.size()) acc = acc * a + t(0, 0), odd *= a;
    return odd + acc;
}

// An average that equals a constant input should stay as it is. Its terms are huge and cancel, so what it becomes
// instead is nothing but their rounding errors.
TEST(Update, GroupsItsTermsInAFixedWay)
{
    // Clamps before converting, as a value out of range has no defined conversion. For floats the
    // upper limit is 2147483520, the greatest float below 2^31.
    const auto limited = [](auto acc) {
        return Zel32s(std::clamp<double>(acc, INT32_MIN, sizeof acc == 4 ? 2147483520 : INT32_MAX));
    };
    for (size_t n : lengths(18))
        for (const auto& source : {std::pair(32767, 0), {-30011, 1}, {12345, 0}, {777, 0}, {32749, 10}, {-21001, 15}}) {
            const int x = source.first;
            // Elements take two bytes, so address 10 leaves three of them before the boundary. An
            // odd address counts like the even one below it: 15 gives a head of 1.
            const size_t at = size_t(source.second), head = (8 - at / 2) % 8;
            const std::vector<Zel16s> v(n, Zel16s(x));
            // Has neighbours on both sides of each limit: -7 and -6, 8 and 9 for single precision,
            // and -181 and -180, 181 and 182 for the products of pairs.
            for (int weight : {-7, -6, -3, 3, 7, 8, 9, 11, -37, 45, 101, -180, 181, -181, 182, 1001, -32767}) {
                SCOPED_TRACE(testing::Message() << n << " times " << x << " at " << at << ", weight " << weight);
                const Zel32s linear = limited(linearModel<double>(v, head, x, weight));
                ASSERT_EQ(updated(zelsUpdateLinear_16s32s_I, v, at, x, 0, weight, zelHintNone), linear);
                ASSERT_EQ(updated(zelsUpdateLinear_16s32s_I, v, at, x, 0, weight, zelHintFast),
                          weight >= -6 && weight <= 8 ? limited(linearModel(v, head, float(x), weight)) : linear);
                ASSERT_EQ(updated(zelsUpdatePower_16s32s_I, v, at, x * x, 0, weight, zelHintAccurate),
                          limited(powerModel<double>(v, head, x * x, weight)));
                const float fast = powerModel(v, head, float(x * x), weight);
                // Large weights overflow single precision, and infinities of opposite signs make a
                // NaN. Clamping would let that through, so its result, the upper limit, is given
                // separately.
                ASSERT_EQ(updated(zelsUpdatePower_16s32s_I, v, at, x * x, 0, weight, zelHintFast),
                          std::isnan(fast) ? 2147483520 : limited(fast));
            }
        }
}

} // namespace
