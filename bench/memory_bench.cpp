// Copies and fills beside the C library's.
#include "bench/bench.h"

#include <cstring>

// Measures what a library call costs beside a direct call to a trivial function, then copies, zero
// fills and word fills against memcpy and memset, for sizes from 16 bytes to 64 MiB. The two sides
// of a comparison write to the same destination buffer.
__attribute__((noinline)) static int direct()
{
    // The empty asm counts as a side effect, without which the compiler could merge or drop calls
    // even to a noinline function.
    asm("");
    return 1;
}

static zb::Suite suite("memory", [] {
    // What the way through the library's dispatch adds to a call.
    [[maybe_unused]] static volatile intptr_t sink;
    zb::compare(
        "call / direct call", 1000,
        [] {
            for (int i = 0; i < 1000; ++i) sink = intptr_t(zelsGetLibVersion());
        },
        [] {
            for (int i = 0; i < 1000; ++i) sink = direct();
        });
    for (int n : {16, 64, 1024, 32768, 1 << 18, 1 << 20, 1 << 26}) {
        std::vector<Zel8u> a(n, 1), b(n, 2);
        Zel8u *src = a.data(), *dst = b.data();
        zb::compare(
            "Copy_8u / memcpy", n, [=] { zelsCopy_8u(src, dst, n); }, [=] { memcpy(dst, src, n); });
        zb::compare(
            "Zero_8u / memset", n, [=] { zelsZero_8u(dst, n); }, [=] { memset(dst, 0, n); });
        // The sizes are multiples of 4, so n / 4 words cover exactly the n bytes that memset
        // fills.
        Zel32s* words = reinterpret_cast<Zel32s*>(dst);
        zb::compare(
            "Set_32s / memset", n, [=] { zelsSet_32s(0x01020304, words, n / 4); }, [=] { memset(dst, 5, n); });
    }
});
