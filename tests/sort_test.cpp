// The sorts: the order of the elements, that of equal ones, and the time that bad input takes.
#include "tests/support/zt.h"

#include <algorithm>
#include <cmath>
#include <numeric>

using namespace zt;

// The quicksort with plain scans, element by element. What it does with equal elements is what callers see.
// greater(a, b) compares the elements that came from the places a and b.
template <class Greater>
struct Model {
    // False for equal elements as well as for NaNs, so each test below decides by the order of its
    // arguments, or by a negation, on which side these fall.
    Greater greater;
    bool integers, descending, indexed;
    // Places in the original vector, not values. The sort moves these numbers and asks greater
    // about them, so at the end a[k] tells where the k-th element came from.
    std::vector<Zel32s> a;

    // True if the element from place x has to stand behind the one from y. Equal elements are not
    // after each other in either direction.
    bool after(int x, int y) { return descending ? greater(y, x) : greater(x, y); }
    void order(int i, int j)
    {
        if (after(a[i], a[j])) std::swap(a[i], a[j]);
    }
    void sort(int first, int last)
    {
        // Up to nine elements are left to the selection sort below; the lengths 9, 10 and 11 test
        // this limit. Only the left part goes into a recursive call, the right one becomes the
        // next range of this loop.
        while (last - first >= 9) {
            const int mid = first + (last - first + 1) / 2;
            // Both ways bring the median of three to mid, but by different swaps, which show in
            // the order of equal elements. Integers first compare a neighbour with one end, by
            // greater itself in both directions.
            if (integers) {
                const int end = descending ? last : first, inner = descending ? last - 1 : first + 1;
                if (greater(a[inner], a[end])) std::swap(a[inner], a[end]);
                order(first, mid), order(first, last), order(mid, last);
            } else {
                order(first, last), order(mid, last), order(first, mid);
            }
            // A place again, so the pivot remains the same element even when the entry at mid is
            // swapped away.
            const int pivot = a[mid];
            int i = first + 1, j = last;
            for (;;) {
                while (i < j && !after(a[i], pivot)) ++i;
                while (j > i && after(a[j], pivot)) --j;
                if (i >= j) break;
                std::swap(a[i], a[j]);
                // Without integers the scans may cross: after a swap at 4 and 5, i is 5 and j is
                // 4. Integers stay on the swapped pair and end with i equal to j, so i then steps
                // back to leave j to the right part.
                if (!integers) ++i, --j;
            }
            if (integers) --i;
            while (i > first && !after(pivot, a[i])) --i;
            while (!integers && j < last && !after(a[j], pivot)) ++j;
            // The walk back of i has dropped the elements that equal the pivot and are in place
            // already. If all are equal, i is back at first and j is last, so one pass is enough.
            sort(first, i);
            first = j;
        }
        for (int end = last; end > first; --end) {
            // With indices the last of equal elements is taken, without them the first. For 3, 1,
            // 1 the 3 goes to the end first; then the indexed form leaves 2, 1, 0 and the other 1,
            // 2, 0.
            int best = first;
            for (int k = first + 1; k <= end; ++k)
                if (indexed ? !after(a[best], a[k]) : after(a[k], a[best])) best = k;
            std::swap(a[best], a[end]);
        }
    }
};

template <class Greater>
static std::vector<Zel32s> modelIndices(int n, bool integers, bool descending, bool indexed, Greater greater)
{
    Model<Greater> model{greater, integers, descending, indexed, std::vector<Zel32s>(n)};
    std::iota(model.a.begin(), model.a.end(), 0);
    model.sort(0, n - 1);
    return model.a;
}

template <class T>
static void expectPermuted(const std::vector<T>& y, const std::vector<T>& x, const std::vector<Zel32s>& indices)
{
    for (size_t k = 0; k < x.size(); ++k) ASSERT_TRUE(same(y[k], x[indices[k]])) << k << " of " << x.size();
}

// Random vectors of all lengths that have a way of their own, with few different values or many, and in order.
template <class T>
static std::vector<std::vector<T>> vectors()
{
    std::vector<std::vector<T>> all;
    for (int n : {1, 2, 3, 9, 10, 11, 17, 31, 33, 64, 65, 66, 67, 81, 130, 700, 2500})
        for (int values : {0, 1, 3, 20}) {
            std::vector<T> x = random<T>(n, n + values);
            const std::vector<Zel8u> picks = random<Zel8u>(n, n);
            // With 0 the random values stay. With 3 they become -1, 0 and 1; adding -0.0 keeps the
            // sign of a zero that was multiplied by -1. Unsigned types get 20 added, as the least
            // value, -18, must not fall below zero.
            for (int i = 0; i < n && values; ++i)
                x[i] = T((picks[i] % values - 1) * (picks[i] & 64 ? 1.0f : -1.0f) +
                         (std::is_signed<T>::value ? -0.0f : 20));
            all.push_back(x);
            if (n == 700) std::sort(x.begin(), x.end()), all.push_back(x), all.emplace_back(x.rbegin(), x.rend());
        }
    return all;
}

template <class T>
static void checkQuick(bool descending, ZelStatus (*sort)(T*, int), ZelStatus (*sortIndex)(T*, Zel32s*, int))
{
    for (const std::vector<T>& x : vectors<T>()) {
        const int n = int(x.size());
        const auto model = [&](bool indexed) {
            // Looks into x, which stays unsorted, because the model's numbers are places in the
            // original.
            return modelIndices(n, std::is_integral<T>::value, descending, indexed,
                                [&](int a, int b) { return x[a] > x[b]; });
        };
        Vector<T> y(x, n % 2);
        ASSERT_EQ(sort(y, n), zelOk);
        expectPermuted(y.values(), x, model(false));
        const Vector<Zel32s> indices(n, 1);
        y = x;
        ASSERT_EQ(sortIndex(y, indices, n), zelOk);
        // The indices show the order of all equal elements. The values alone, as compared above,
        // show it only for zeros of different signs.
        ASSERT_EQ(indices.values(), model(true));
        expectPermuted(y.values(), x, indices.values());
    }
    T x = 0;
    EXPECT_EQ(sort(&x, 0), zelErrSize);
    // The length is wrong as well, so this also fixes that the null pointer is reported first.
    EXPECT_EQ(sortIndex(&x, nullptr, 0), zelErrNullPtr);
}

#define QUICK(type)                                                                                                    \
    checkQuick(false, zelsSortAscend_##type##_I, zelsSortIndexAscend_##type##_I);                                      \
    checkQuick(true, zelsSortDescend_##type##_I, zelsSortIndexDescend_##type##_I)

TEST(Sort, EqualElementsComeOutInTheirFixedOrder)
{
    QUICK(8u);
    QUICK(16u);
    QUICK(16s);
    QUICK(32s);
    QUICK(32f);
    QUICK(64f);

    Zel16s x[] = {3, 1, 1};
    std::vector<Zel32s> indices(3);
    zelsSortIndexAscend_16s_I(x, indices.data(), 3);
    EXPECT_EQ(indices, (std::vector<Zel32s>{2, 1, 0}));
}

TEST(Sort, NansGoToTheEnd)
{
    for (int n : {1, 10, 100})
        for (auto sort : {zelsSortIndexAscend_32f_I, zelsSortIndexDescend_32f_I}) {
            std::vector<Zel32f> x = random<Zel32f>(n);
            for (int i = 0; i < n; i += 9) x[i] = NAN;
            std::vector<Zel32f> y = x;
            std::vector<Zel32s> indices(n);
            ASSERT_EQ(sort(y.data(), indices.data(), n), zelOk);
            expectPermuted(y, x, indices);
            // Every ninth element from the first on is a NaN, which makes 1, 2 and 12 of them for
            // the three lengths.
            const auto numbers = y.end() - (n + 8) / 9;
            EXPECT_TRUE(std::all_of(numbers, y.end(), [](float e) { return std::isnan(e); }));
            if (sort == zelsSortIndexDescend_32f_I) std::reverse(y.begin(), numbers);
            EXPECT_TRUE(std::is_sorted(y.begin(), numbers));
        }
}

// An opponent who decides on the values only when they are compared makes every pivot a bad one. That the sort changes
// its method shows in the order of equal elements, which is no longer the model's. Those still open at the end are
// zeros, so that without indices their signs tell it.
template <class T>
static void checkCrafted(bool descending, ZelStatus (*sort)(T*, int), ZelStatus (*sortIndex)(T*, Zel32s*, int))
{
    const int n = 4000, open = 0;
    const auto model = [=](auto greater) {
        return modelIndices(n, std::is_integral<T>::value, descending, true, greater);
    };
    std::vector<T> x(n);
    for (int i = 0; i < n; i += 2) x[i] = T(-0.0);
    int given = 0, suspect = 0;
    // When two open elements meet, one gets the next value, -4000, then -3999 and so on: above
    // those given before, below the open ones. Earlier answers thus stay true for the finished x.
    // The open element of the latest comparison is the suspect and gets its value first, being
    // probably the pivot. At most 2000 values are given, so at least half of the elements stay
    // equal.
    const std::vector<Zel32s> quadratic = model([&](int a, int b) {
        if (x[a] == open && x[b] == open && given < n / 2) x[a == suspect ? a : b] = T(given++ - n);
        if (x[a] == open || x[b] == open) suspect = x[a] == open ? a : b;
        return x[a] > x[b];
    });
    std::vector<T> y = x;
    std::vector<Zel32s> indices(n);
    ASSERT_EQ(sortIndex(y.data(), indices.data(), n), zelOk);
    EXPECT_TRUE(descending ? std::is_sorted(y.rbegin(), y.rend()) : std::is_sorted(y.begin(), y.end()));
    expectPermuted(y, x, indices);
    EXPECT_NE(indices, quadratic);

    std::vector<T> alone = x;
    ASSERT_EQ(sort(alone.data(), n), zelOk);
    EXPECT_EQ(alone, y);
    // The comparison above takes zeros of both signs as equal. Integers have just one zero, so
    // only floating-point results can show here that the method changed.
    if constexpr (std::is_floating_point_v<T>) {
        const std::vector<Zel32s> from =
            modelIndices(n, false, descending, false, [&](int a, int b) { return x[a] > x[b]; });
        EXPECT_FALSE(
            std::equal(from.begin(), from.end(), alone.begin(), [&](int k, T e) { return bool(same(x[k], e)); }));
    }

    // The worst of the ordinary shapes stays with the quicksort.
    for (int i = 0; i < n; ++i) x[i] = y[i] = T(std::min(i, n - 1 - i));
    // The values climb from 0 to 1999 and fall again. Each occurs twice, so a change of method
    // could show in the indices.
    ASSERT_EQ(sortIndex(y.data(), indices.data(), n), zelOk);
    EXPECT_EQ(indices, model([&](int a, int b) { return x[a] > x[b]; }));
}

TEST(Sort, CraftedInputEndsInAHeapsort)
{
    checkCrafted(false, zelsSortAscend_32f_I, zelsSortIndexAscend_32f_I);
    checkCrafted(true, zelsSortDescend_64f_I, zelsSortIndexDescend_64f_I);
    checkCrafted(false, zelsSortAscend_16s_I, zelsSortIndexAscend_16s_I);
    checkCrafted(true, zelsSortDescend_32s_I, zelsSortIndexDescend_32s_I);
}

// NaNs and zeros by their signs.
template <class T>
static bool totalLess(T a, T b)
{
    // NaNs go beyond everything else by their sign, the infinities are clamped to 1e299 below
    // them, and the second member puts -0.0 before 0.0.
    const auto rank = [](T x) {
        return std::make_pair(std::isnan(double(x)) ? std::copysign(1e300, x) : std::clamp<double>(x, -1e299, 1e299),
                              !std::signbit(double(x)));
    };
    return rank(a) < rank(b);
}

template <class T>
static void checkRadix(bool descending, ZelStatus (*sort)(T*, T*, int),
                       ZelStatus (*sortIndex)(const T*, Zel32u, Zel32s*, Zel32s*, int) = nullptr)
{
    for (std::vector<T> x : vectors<T>()) {
        const int n = int(x.size());
        if constexpr (std::is_floating_point<T>::value)
            if (n % 2 && n > 4) x[0] = NAN, x[1] = -INFINITY, x[2] = -NAN, x[3] = INFINITY;
        std::vector<Zel32s> wanted(n);
        std::iota(wanted.begin(), wanted.end(), 0);
        // Descending swaps the arguments instead of reversing the result, which would also reverse
        // equal elements.
        std::stable_sort(wanted.begin(), wanted.end(),
                         [&](int a, int b) { return descending ? totalLess(x[b], x[a]) : totalLess(x[a], x[b]); });

        // The work vectors of bytes aren't touched: there is no memory behind them.
        const size_t work = sizeof(T) == 1 ? 0 : n;
        const Vector<T> y(x, 1);
        ASSERT_EQ(sort(y, Vector<T>(work), n), zelOk);
        expectPermuted(y.values(), x, wanted);
        if (!sortIndex) continue;

        // Up to three bytes lie between the keys, so they are often unaligned. The records end
        // right behind the last key: ten keys of 16 bits have a stride of 4 and take 38 bytes.
        const size_t stride = sizeof(T) + n % 4;
        const Vector<Zel8u> records((n - 1) * stride + sizeof(T));
        for (int i = 0; i < n; ++i) std::memcpy(records + i * stride, &x[i], sizeof(T));
        const T* keys = reinterpret_cast<const T*>(records + 0);
        const Vector<Zel32s> indices(n, 2), spare(work);
        ASSERT_EQ(sortIndex(keys, Zel32u(stride), indices, spare, n), zelOk);
        ASSERT_EQ(indices.values(), wanted);
        EXPECT_EQ(sortIndex(keys, 1u << 31, indices, spare, 1), zelOk); // a stride is no length
        EXPECT_EQ(sortIndex(keys, sizeof(T) - 1, indices, spare, n), zelErrSize);
        // The stride is too small as well, so null pointers are checked before it. This holds for
        // bytes too, although their work vector isn't touched.
        EXPECT_EQ(sortIndex(keys, 0, indices, nullptr, n), zelErrNullPtr);
    }
    T x = 0;
    EXPECT_EQ(sort(&x, nullptr, 1), zelErrNullPtr);
}

#define RADIX(type)                                                                                                    \
    checkRadix(false, zelsSortRadixAscend_##type##_I, zelsSortRadixIndexAscend_##type);                                \
    checkRadix(true, zelsSortRadixDescend_##type##_I, zelsSortRadixIndexDescend_##type)

TEST(Sort, RadixIsStableAndOrdersAllBitPatterns)
{
    RADIX(8u);
    RADIX(16u);
    RADIX(16s);
    RADIX(32u);
    RADIX(32s);
    RADIX(32f);
    checkRadix(false, zelsSortRadixAscend_64f_I);
    checkRadix(true, zelsSortRadixDescend_64f_I);
}
