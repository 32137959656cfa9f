// For functions (pSrc, pDst, len) from one vector to another.
#pragma once

#include <limits>

#include "tests/support/elementwise.h"

namespace zt {

constexpr float inf = std::numeric_limits<float>::infinity();

// Checks of the arguments; and vectors of every length at every address give what their elements give one by one.
template <class S, class D>
void vectors(const char* name, const std::function<ZelStatus(const S*, D*, int)>& call)
{
    SCOPED_TRACE(name);
    const std::vector<S> source = random<S>(100);
    std::vector<D> wanted(source.size());
    for (size_t i = 0; i < source.size(); ++i) ASSERT_EQ(call(&source[i], &wanted[i], 1), zelOk);

    EXPECT_EQ(call(nullptr, wanted.data(), 0), zelErrNullPtr);
    EXPECT_EQ(call(source.data(), nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(call(source.data(), wanted.data(), 0), zelErrSize);
    EXPECT_EQ(call(source.data(), wanted.data(), -1), zelErrSize);

    for (size_t n : {1, 2, 3, 5, 8, 15, 16, 17, 31, 33, 64, 100})
        for (size_t gap = 0; gap < 16; gap += n % 2 + 1) {
            const Vector<S> src(std::vector<S>(source.begin(), source.begin() + n), gap);
            const Vector<D> dst(n, gap * 5 % 16);
            ASSERT_EQ(call(src, dst, int(n)), zelOk);
            for (size_t i = 0; i < n; ++i) ASSERT_TRUE(same(dst.at(i), wanted[i])) << i << " of " << n << ", " << gap;
        }
}

// The result for one element, which must be the same in a vector and alone, and leave no trace in MXCSR.
template <class D, class S>
D one(S x, const std::function<ZelStatus(const std::common_type_t<S>*, D*, int)>& call)
{
    const std::vector<S> src(17, x);
    std::vector<D> dst(17);
    const uint32_t before = _mm_getcsr();
    EXPECT_EQ(call(src.data(), dst.data(), 17), zelOk);
    EXPECT_EQ(_mm_getcsr(), before);
    EXPECT_TRUE(same(dst[0], dst[16]));
    return dst[0];
}

} // namespace zt
