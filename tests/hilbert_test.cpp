// The analytic signal against the convolution that defines it, and the life of its specs.
#include "tests/support/numbers.h"

#include <algorithm>
#include <climits>
#include <cmath>

using namespace zt;

namespace {

// Factor is the scale factor's type, where there is one.
template <class Spec, class S, class D, class... Factor>
struct Kind {
    Zel32s id;
    ZelStatus (*initAlloc)(Spec**, int, ZelHint);
    ZelStatus (*free)(Spec*);
    ZelStatus (*transform)(const S*, D*, const Spec*, Factor...);

    std::vector<D> operator()(const std::vector<S>& x, Factor... factor) const
    {
        Spec* spec = nullptr;
        Vector<D> z(x.size(), x.size() % 3);
        EXPECT_EQ(initAlloc(&spec, int(x.size()), zelHintNone), zelOk);
        EXPECT_EQ(transform(Vector<S>(x, x.size() % 2), z, spec, factor...), zelOk);
        EXPECT_EQ(free(spec), zelOk);
        return z.values();
    }
};
const Kind<ZelsHilbertSpec_32f32fc, Zel32f, Zel32fc> floats = {0x434D4145, zelsHilbertInitAlloc_32f32fc,
                                                               zelsHilbertFree_32f32fc, zelsHilbert_32f32fc};
const Kind<ZelsHilbertSpec_16s32fc, Zel16s, Zel32fc> mixed = {0x434D4146, zelsHilbertInitAlloc_16s32fc,
                                                              zelsHilbertFree_16s32fc, zelsHilbert_16s32fc};
const Kind<ZelsHilbertSpec_16s16sc, Zel16s, Zel16sc, int> integers = {0x434D4147, zelsHilbertInitAlloc_16s16sc,
                                                                      zelsHilbertFree_16s16sc, zelsHilbert_16s16sc_Sfs};

TEST(Hilbert, RealPartIsTheSignalAndImaginaryPartItsTransform)
{
    for (size_t n : {1, 2, 3, 4, 5, 6, 15, 16, 17, 30, 64, 97, 100, 243, 256, 502}) {
        // The response to an impulse: a sine for each positive frequency.
        std::vector<double> response(n);
        for (size_t i = 0; i < n; ++i)
            for (size_t k = 1; 2 * k < n; ++k) response[i] += 2 * std::sin(2 * M_PI * double(k * i % n) / n) / n;
        const std::vector<Zel32f> x = random<Zel32f>(n);
        const std::vector<Zel32fc> z = floats(x);
        for (size_t i = 0; i < n; ++i) {
            double sum = 0;
            for (size_t j = 0; j < n; ++j) sum += x[j] * response[(n + i - j) % n];
            ASSERT_NEAR(z[i].re, x[i], 2e-6) << i << " of " << n;
            ASSERT_NEAR(z[i].im, sum, 2e-6) << i << " of " << n;
        }
    }
}

TEST(Hilbert, IntegersAreSinglePrecisionRounded)
{
    for (size_t n : {1, 2, 3, 16, 97, 1000}) {
        const std::vector<Zel16s> x = random<Zel16s>(n);
        const std::vector<Zel32fc> wanted = floats({x.begin(), x.end()}), found = mixed(x);
        for (size_t i = 0; i < n; ++i) ASSERT_TRUE(same(found[i], wanted[i])) << i << " of " << n;
        for (int scaleFactor : {INT_MIN, -1, 0, 1, 3, 16, INT_MAX}) {
            const auto rounded = [=](double f) {
                return scaledTo<Zel16s>(f, scaleFactor, n <= 2 ? rounding::towardZero : rounding::current);
            };
            const std::vector<Zel16sc> z = integers(x, scaleFactor);
            for (size_t i = 0; i < n; ++i)
                ASSERT_TRUE(same(z[i], {rounded(wanted[i].re), rounded(wanted[i].im)}))
                    << i << " of " << n << ", scale factor " << scaleFactor;
        }
    }
}

template <class Spec, class S, class D, class... Factor>
void expectLifeCycle(const Kind<Spec, S, D, Factor...>& kind)
{
    SCOPED_TRACE(kind.id);
    const int held = heap::held();
    Spec* spec = nullptr;
    EXPECT_EQ(kind.initAlloc(nullptr, 0, zelHintNone), zelErrNullPtr);
    EXPECT_EQ(kind.initAlloc(&spec, 0, zelHintNone), zelErrSize);
    EXPECT_EQ(kind.initAlloc(&spec, INT_MAX, zelHintNone), zelErrSize);
    constexpr int n = 100;
    heap::failEach([&] { return kind.initAlloc(&spec, n, zelHintNone); }, [&] { EXPECT_EQ(spec, nullptr); });
    ASSERT_NE(spec, nullptr);
    EXPECT_EQ(*reinterpret_cast<Zel32s*>(spec), kind.id);

    S x[n] = {};
    D z[n];
    heap::failAt(1);
    EXPECT_EQ(kind.transform(x, z, spec, Factor()...), zelErrMemAlloc);
    heap::failAt(0);
    Zel32s otherKind[8] = {kind.id + 1};
    Spec* const other = reinterpret_cast<Spec*>(otherKind);
    EXPECT_EQ(kind.transform(nullptr, z, other, Factor()...), zelErrNullPtr);
    EXPECT_EQ(kind.transform(x, nullptr, other, Factor()...), zelErrNullPtr);
    EXPECT_EQ(kind.transform(x, z, nullptr, Factor()...), zelErrNullPtr);
    EXPECT_EQ(kind.transform(x, z, other, Factor()...), zelErrKindMismatch);
    EXPECT_EQ(kind.free(other), zelErrKindMismatch);
    EXPECT_EQ(kind.free(nullptr), zelErrNullPtr);
    EXPECT_EQ(kind.free(spec), zelOk);
    EXPECT_EQ(heap::held(), held);
}

TEST(Hilbert, LifeCycle)
{
    expectLifeCycle(floats);
    expectLifeCycle(mixed);
    expectLifeCycle(integers);
}

} // namespace
