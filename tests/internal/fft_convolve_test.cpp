// Overlap-save against the sliding dot product, in areas of exactly the reported sizes.
#include "fft/convolve.h"
#include "simd/slide.h"
#include "tests/support/zt.h"

namespace {
using namespace zel;

// The reference is slide with a step of -1: output i is the sum of x[i + j] * taps[tapsLen - 1 -
// j], so n outputs take n + tapsLen - 1 samples.
template <class T>
void overlapSaveIsSlide(int variant, int order, size_t tapsLen, size_t n)
{
    using Convolver = FftConvolver<T>;
    const auto sizes = Convolver::sizes(variant, order);
    ASSERT_EQ(sizes.status, zelOk);
    zt::Vector<Zel8u> record(size_t(sizes.record), 1), init(size_t(sizes.init), 1), work(size_t(sizes.work), 1);
    zt::Vector<T> spectrum(size_t(1) << order), block(size_t(1) << order), x(zt::random<T>(n + tapsLen - 1));
    const auto taps = zt::random<T>(tapsLen, 2);
    std::vector<T> expected(n);
    // Has to run before overlapSave, which overwrites x.
    slide<T>(x, &taps.back(), -1, tapsLen, expected.data(), n);

    const Convolver convolver{Convolver::init(variant, order, record, init), work, spectrum, block};
    convolver.setTaps(taps.data(), tapsLen);
    T* samples = x;
    // Both callbacks address x itself. Output i needs no sample before i, so a finished block may
    // be stored over its own samples while the next block still finds its input intact.
    convolver.overlapSave(
        tapsLen, n, [=](size_t at, size_t, T*) { return samples + at; },
        [=](size_t at, const T* sums, size_t count) { std::memcpy(samples + at, sums, count * sizeof(T)); });
    const auto y = x.values();
    const auto part = [](const std::vector<T>& v, size_t i) { return reinterpret_cast<const Part<T>*>(v.data())[i]; };
    for (size_t i = 0; i < n * parts<T>; ++i)
        ASSERT_NEAR(part(y, i), part(expected, i), sizeof(Part<T>) == 4 ? 1e-4 : 1e-12) << order << " " << i;
}

TEST(FftConvolver, FiltersInPlaceAtEveryOrder)
{
    for (int variant : {0, 1})
        for (int order : {0, 1, 2, 4, 5, 6, 8, 12}) {
            // Order 4 gives 16 / 3 + 1 = 6 taps; order 12 would give 1366 and is cut to 100.
            const size_t length = size_t(1) << order, tapsLen = std::min<size_t>(length / 3 + 1, 100);
            // A transform of length points yields length - tapsLen + 1 sums free of wraparound. At
            // order 4 that is 11, so the counts 1, 11 and 33 are a partial block, one full block
            // and three.
            for (size_t n : {size_t(1), length - tapsLen + 1, 2 * length + 1}) {
                overlapSaveIsSlide<Zel32f>(variant, order, tapsLen, n);
                overlapSaveIsSlide<Zel64f>(variant, order, tapsLen, n);
                overlapSaveIsSlide<Zel32fc>(variant, order, tapsLen, n);
                overlapSaveIsSlide<Zel64fc>(variant, order, tapsLen, n);
            }
        }
}

} // namespace
