// The cache's size, stores past it, and the helpers under the element-wise functions.
#include "tests/support/zt.h"

#include "frame/memory.h"
#include "simd/fpenv.h"
#include "simd/map.h"
#include "simd/scale.h"

using namespace zel;

TEST(CacheSize, LargestOfTheDescriptorsThatCount)
{
    CpuidWords vendor = {22, 0, 0, 0};
    std::memcpy(&vendor.ebx, "Genu", 4);
    std::memcpy(&vendor.edx, "ineZ", 4);
    std::memcpy(&vendor.ecx, "orna", 4);
    const struct {
        CpuidWords leaf2;
        uint32_t size;
    } cases[] = {
        {{0x00004301, 0, 0x4D00, 0}, 16u << 20}, // the largest, wherever it stands
        {{0x80004D01, 0, 0, 0x43}, 512u << 10},  // no descriptors in a word with its highest bit set
        {{0x43, 0, 0, 0x43}, unknownCache},      // answers that take several questions
        {{0x00000001, 0x01020304, 0, 0}, unknownCache},
        {{0x00DC0001, 0, 0, 0}, 2u << 20},
    };
    for (const auto& c : cases) EXPECT_EQ(cacheSize(vendor, c.leaf2), c.size);
    vendor.ecx ^= 1;
    EXPECT_EQ(cacheSize(vendor, cases[0].leaf2), unknownCache);
}

// On most processors nothing is written past the caches: here everything is that may be.
TEST(Memory, PastTheCaches)
{
    const size_t before = cacheInUse;
    cacheInUse = 100;
    for (size_t gap : {0, 1, 7, 8, 15}) {
        for (size_t n : {101, 128, 1000, (1 << 20) + 48}) {
            const zt::Vector<Zel8u> src(zt::random<Zel8u>(n), 3), dst(n, gap);
            copyBytes(src, dst, n);
            EXPECT_EQ(dst.values(), src.values());
            fillBytes(7, dst, n);
            EXPECT_EQ(dst.values(), std::vector<Zel8u>(n, 7));
        }
        const size_t n = (1 << 18) + 9;
        const zt::Vector<Zel32s> dst(n, gap);
        fillElements(loadAs<Vec<Zel8u>>(std::vector<Zel32s>(4, 0x01020304).data()), dst, n * 4);
        EXPECT_EQ(dst.values(), std::vector<Zel32s>(n, 0x01020304));
    }
    cacheInUse = before;
}

TEST(Mxcsr, ScopeKeepsTheCallersSettings)
{
    const uint32_t before = _mm_getcsr();
    const uint32_t callers = (before & ~mxcsrRounding) | roundUp | mxcsrDenormalsZero;
    _mm_setcsr(callers & ~mxcsrFlags);
    {
        MxcsrScope scope(roundZero);
        EXPECT_EQ(_mm_getcsr() & mxcsrRounding, uint32_t(roundZero));
        _mm_setcsr(_mm_getcsr() | mxcsrInvalid);
    }
    EXPECT_EQ(_mm_getcsr(), (callers & ~mxcsrFlags) | mxcsrInvalid) << "flags raised inside stay";
    {
        MxcsrScope scope(0, mxcsrRounding | mxcsrFlags);
        _mm_setcsr(_mm_getcsr() | mxcsrFlags);
    }
    EXPECT_EQ(_mm_getcsr(), (callers & ~mxcsrFlags) | mxcsrInvalid) << "unless the scope holds them";
    _mm_setcsr(before);
}

// Whatever overlaps, a plain loop's results come out: with and without a vector form of the operation, and in quads.
TEST(Map, OverlapsLikeAPlainLoop)
{
    const auto check = [](auto sum, auto run) {
        for (size_t from = 0; from < 40; ++from) {
            std::vector<Zel8u> wanted = zt::random<Zel8u>(200), found = wanted;
            for (size_t i = 0; i < 100; ++i) wanted[20 + i] = Zel8u(sum(wanted[from + i], wanted[60 + i]));
            run(&found[20], &found[from], &found[60]);
            ASSERT_EQ(found, wanted) << from;
        }
    };
    const auto sum = [](int a, int b) { return a + b; };
    const auto vectors = [](auto a, auto b) { return a + b; };
    check(sum, [=](Zel8u* dst, Zel8u* a, Zel8u* b) { map(dst, 100, sum, a, b); });
    check(sum, [=](Zel8u* dst, Zel8u* a, Zel8u* b) { map(dst, 100, vectors, a, b); });
    check([](int a, int b) { return std::min(a + b, 255); },
          [=](Zel8u* dst, Zel8u* a, Zel8u* b) { mapScaled<int>(dst, 100, 0, vectors, a, b); });
}
