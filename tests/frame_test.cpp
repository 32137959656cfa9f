// The version record, allocation, copies and fills.
#include "tests/support/elementwise.h"

#include <climits>
#include <string>

using namespace zt;

TEST(Version, NamesTheVariantInForce)
{
    const ZelLibVersion* v = zelsGetLibVersion();
    // Repeated calls hand out the same record, so the pointer can be compared.
    EXPECT_EQ(v, zelsGetLibVersion());
    EXPECT_EQ(std::string(v->targetCode), variant() ? "d4" : "q4");
    EXPECT_EQ(std::string(v->name), variant() ? "zelSP Vesk (d4)" : "zelSP SSSE3 (q4)");
    // The text must be built from the numeric fields: 1, 2, 3 and build 4 would read "1.2.3 (r4)".
    EXPECT_EQ(std::string(v->version), std::to_string(v->major) + "." + std::to_string(v->minor) + "." +
                                           std::to_string(v->update) + " (r" + std::to_string(v->build) + ")");
    // Eleven characters is the length of a date as __DATE__ spells it.
    EXPECT_EQ(std::string(v->buildDate).size(), 11u);
}

template <class T>
static void checkMalloc(T* (*allocate)(int))
{
    // `most` is the largest count whose size in bytes still fits an int: 268435455 for elements of
    // 8 bytes.
    const int calls = heap::calls(), held = heap::held(), most = INT_MAX / int(sizeof(T));
    EXPECT_EQ(allocate(0), nullptr);
    EXPECT_EQ(allocate(-1), nullptr);
    // For one-byte types `most` is INT_MAX, and adding 1 would overflow the int.
    if (sizeof(T) > 1) {
        EXPECT_EQ(allocate(most + 1), nullptr);
    }
    EXPECT_EQ(heap::calls(), calls) << "refused without asking for memory";

    // The failure strikes once: the allocation of 1 element fails and the next one, of 3,
    // succeeds.
    heap::failAt(1);
    EXPECT_EQ(allocate(1), nullptr);
    T* block = allocate(3);
    ASSERT_NE(block, nullptr);
    EXPECT_EQ(heap::held(), held + 1);
    std::memset(static_cast<void*>(block), 1, 3 * sizeof(T)); // zelsFree notices when the block is shorter
    zelsFree(block);
    zelsFree(nullptr);
    EXPECT_EQ(heap::held(), held);
}

TEST(Memory, Malloc)
{
    checkMalloc(zelsMalloc_8u), checkMalloc(zelsMalloc_8s), checkMalloc(zelsMalloc_16u), checkMalloc(zelsMalloc_16s);
    checkMalloc(zelsMalloc_32u), checkMalloc(zelsMalloc_32s), checkMalloc(zelsMalloc_64s), checkMalloc(zelsMalloc_32f);
    checkMalloc(zelsMalloc_64f), checkMalloc(zelsMalloc_8sc), checkMalloc(zelsMalloc_16sc);
    checkMalloc(zelsMalloc_32sc), checkMalloc(zelsMalloc_64sc), checkMalloc(zelsMalloc_32fc);
    checkMalloc(zelsMalloc_64fc);
}

// The functions of one element type under test. copy and move have the same signature, so swapping
// them in an initializer would compile unnoticed.
template <class T>
struct Functions {
    ZelStatus (*copy)(const T*, T*, int);
    ZelStatus (*move)(const T*, T*, int);
    ZelStatus (*set)(T, T*, int);
    ZelStatus (*zero)(T*, int);
};

template <class T>
static void checkVectors(const Functions<T>& f)
{
    for (size_t n : {1, 2, 3, 7, 8, 15, 16, 17, 33, 100, 1000}) {
        for (size_t gap = 0; gap < 18; ++gap) {
            const std::vector<T> data = random<T>(n + 1, unsigned(n));
            // 7 and 17 have no common factor, so gaps 0 to 16 take the source through 17 different
            // offsets and pair them with varying destination offsets.
            const Vector<T> src(data, (gap * 7) % 17);
            Vector<T> dst(n + 1, gap);
            ASSERT_EQ(f.copy(src, dst, int(n + 1)), zelOk);
            ASSERT_EQ(std::memcmp(dst, src, (n + 1) * sizeof(T)), 0) << n << " " << gap;

            // One element up, and down again.
            ASSERT_EQ(f.move(dst, dst + 1, int(n)), zelOk);
            // The ranges overlap by all but one element. A plain ascending loop would have spread
            // the first element over the whole vector.
            ASSERT_EQ(std::memcmp(dst + 1, src, n * sizeof(T)), 0) << n << " " << gap;
            ASSERT_EQ(f.move(dst + 1, dst, int(n)), zelOk);
            ASSERT_EQ(std::memcmp(dst, src, n * sizeof(T)), 0) << n << " " << gap;

            // The element behind the n that are set and zeroed serves as a guard and is compared
            // at the end.
            const T last = dst.at(n);
            ASSERT_EQ(f.set(data[0], dst, int(n)), zelOk);
            for (size_t i = 0; i < n; ++i) ASSERT_TRUE(same(dst.at(i), data[0])) << n << " " << gap << " " << i;
            ASSERT_EQ(f.zero(dst, int(n)), zelOk);
            const T zero = {};
            for (size_t i = 0; i < n; ++i) ASSERT_TRUE(same(dst.at(i), zero)) << n << " " << gap << " " << i;
            ASSERT_TRUE(same(dst.at(n), last));
        }
    }
    // Moving a block onto itself must succeed without writing to it.
    EXPECT_EQ(f.move(readOnly<T>(), readOnly<T>(), 20), zelOk);
    const Vector<T> src(random<T>(1)), dst(1);
    const T val = {};
    // A length of 0 comes with the null pointers to fix the order of the checks: pointer first,
    // then size.
    EXPECT_EQ(f.copy(nullptr, dst, 0), zelErrNullPtr);
    EXPECT_EQ(f.copy(src, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(f.copy(src, dst, 0), zelErrSize);
    EXPECT_EQ(f.move(nullptr, dst, 0), zelErrNullPtr);
    EXPECT_EQ(f.move(src, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(f.move(src, dst, -1), zelErrSize);
    EXPECT_EQ(f.set(val, nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(f.set(val, dst, 0), zelErrSize);
    EXPECT_EQ(f.zero(nullptr, 0), zelErrNullPtr);
    EXPECT_EQ(f.zero(dst, INT_MIN), zelErrSize);
}

TEST(Memory, CopyMoveSetZero)
{
// Pastes the type suffix into the four names, in the order of the members of Functions.
#define CHECK(type) checkVectors<Zel##type>({zelsCopy_##type, zelsMove_##type, zelsSet_##type, zelsZero_##type})
    CHECK(8u), CHECK(16s), CHECK(16sc), CHECK(32s), CHECK(32f), CHECK(32sc), CHECK(32fc), CHECK(64s), CHECK(64f);
    CHECK(64sc), CHECK(64fc);
}

// 2^28 + 1 elements of 16 bytes: cut to 32 bits, their byte count would be 16, and the call a success that does
// nothing. The whole one leads into the unreadable page.
TEST(MemoryDeathTest, ByteCountsBeyond32Bits)
{
    // The vector would take more than 2^32 bytes, which 32-bit pointers cannot span.
    if (sizeof(void*) < 8) GTEST_SKIP() << "there is no such vector";
    const Vector<Zel64fc> dst(10);
    EXPECT_DEATH(zelsZero_64fc(dst, (1 << 28) + 1), "");
    EXPECT_DEATH(zelsSet_64fc({1, 2}, dst, (1 << 28) + 1), "");
    EXPECT_DEATH(zelsCopy_64fc(dst, dst + 5, (1 << 28) + 1), "");
}

TEST(Bits, CopyEveryOffset)
{
    const struct {
        ZelStatus (*copy)(const Zel8u*, int, Zel8u*, int, int);
        bool lowFirst;
    } functions[] = {{zelsCopy_1u, false}, {zelsCopyLE_1u, false}, {zelsCopyBE_1u, true}};
    for (const auto& f : functions) {
        // Mask of bit i within its byte: for i = 10 it is 0x04 with the low bit first and 0x20
        // with the high bit first.
        const auto bit = [&](int i) { return f.lowFirst ? 1 << i % 8 : 0x80 >> i % 8; };
        for (int len : {1, 2, 7, 8, 9, 15, 16, 17, 48, 49, 63, 64, 65, 71, 72, 73, 127, 128, 129, 300}) {
            for (int offsets = 0; offsets < 64; ++offsets) {
                // One counter runs through the 64 pairs of bit offsets: 19 gives s = 3 and d = 2.
                const int s = offsets % 8, d = offsets / 8;
                // Just the bytes that hold the bits: 7 bits from offset 3 need (3 + 7 + 7) / 8 =
                // 2.
                const Vector<Zel8u> src(random<Zel8u>(size_t(s + len + 7) / 8));
                const std::vector<Zel8u> before = random<Zel8u>(size_t(d + len + 7) / 8, 2);
                const Vector<Zel8u> dst(before);
                // The model copies bit by bit, so the bits around the range keep their old values
                // and the comparison covers them too.
                std::vector<Zel8u> wanted = before;
                for (int i = 0; i < len; ++i) {
                    Zel8u& byte = wanted[size_t(d + i) / 8];
                    const bool on = src[(s + i) / 8] & bit(s + i);
                    byte = Zel8u(on ? byte | bit(d + i) : byte & ~bit(d + i));
                }
                // Offsets of 8 and more count modulo 8 and do not move on by whole bytes: 11 must
                // act like 3.
                ASSERT_EQ(f.copy(src, s + 8, dst, d + 16, len), zelOk);
                ASSERT_EQ(dst.values(), wanted) << len << " bits from " << s << " to " << d;
            }
        }
        Zel8u byte = 0x55;
        // Pointers are checked before offsets and length, as the offset of -1 and the length of 0
        // show.
        EXPECT_EQ(f.copy(nullptr, -1, &byte, 0, 0), zelErrNullPtr);
        EXPECT_EQ(f.copy(&byte, 0, nullptr, 0, 0), zelErrNullPtr);
        EXPECT_EQ(f.copy(&byte, 0, &byte, 0, 0), zelErrSize);
        EXPECT_EQ(f.copy(&byte, -1, &byte, 0, 1), zelErrSize);
        EXPECT_EQ(f.copy(&byte, 0, &byte, -1, 1), zelErrSize);
        EXPECT_EQ(byte, 0x55);
    }
}
