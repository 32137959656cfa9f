// Guarded memory, and the core library that the tests put in place of the real one.
#include "tests/support/zt.h"

#include "zelcore.h"

#include <mm_malloc.h>
#ifdef _WIN32
#include <windows.h>
#else
#include <sys/mman.h>
#endif

#include <atomic>
#include <cstdlib>
#include <map>

namespace zt {

int variant()
{
    const char* v = std::getenv("ZELS_TEST_VARIANT");
    return v && *v == '1';
}

static constexpr unsigned char canary = 0xA5;

static size_t untouched(const unsigned char* p, size_t n)
{
    size_t i = 0;
    while (i < n && p[i] == canary) ++i;
    return i;
}

static constexpr size_t page = 4096;

// Whole pages, with an unreadable one behind them.
static unsigned char* guardedPages(size_t size)
{
#ifdef _WIN32
    void* p = VirtualAlloc(nullptr, size + page, MEM_RESERVE, PAGE_NOACCESS);
    if (!p || !VirtualAlloc(p, size, MEM_COMMIT, PAGE_READWRITE)) std::abort();
#else
    void* p = mmap(nullptr, size + page, PROT_NONE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (p == MAP_FAILED || mprotect(p, size, PROT_READ | PROT_WRITE) != 0) std::abort();
#endif
    return static_cast<unsigned char*>(p);
}

// Pages of released blocks, by their size: mapping new ones takes longer than most tests.
static std::map<size_t, std::vector<unsigned char*>> spare;

// So many bytes before a block are watched; behind it, all are.
static constexpr size_t watched = 64;

Block::Block(size_t size, size_t gap) : size(size), gap(gap)
{
    mapped = (watched + size + gap + page - 1) / page * page;
    auto& pool = spare[mapped];
    if (pool.empty()) pool.push_back(guardedPages(mapped));
    pages = pool.back();
    pool.pop_back();
    start = pages + mapped - gap - size;
    std::memset(start - watched, canary, watched + size + gap);
}

Block::~Block()
{
    EXPECT_EQ(untouched(start - watched, watched), watched) << "written before the vector";
    EXPECT_EQ(untouched(start + size, gap), gap) << "written behind the vector";
    spare[mapped].push_back(pages);
}

namespace heap {

static std::atomic<int> countdown, blocks, allocations;

void failAt(int n) { countdown = n; }
int held() { return blocks; }
int calls() { return allocations; }

void failEach(const std::function<ZelStatus()>& call, const std::function<void()>& afterFailure)
{
    for (int failing = 1;; ++failing) {
        SCOPED_TRACE(testing::Message() << "allocation " << failing << " fails");
        const int before = held();
        failAt(failing);
        const ZelStatus status = call();
        const bool failed = countdown == 0;
        failAt(0);
        ASSERT_EQ(status, failed ? zelErrMemAlloc : zelOk);
        if (!failed) {
            EXPECT_GT(failing, 1) << "nothing is allocated";
            return;
        }
        EXPECT_EQ(held(), before);
        afterFailure();
    }
}

} // namespace heap

// In front of a block stands its size, behind it a row of canaries.
static constexpr size_t front = 64, behind = 64;

} // namespace zt

extern "C" {

void* zelMalloc(int32_t size)
{
    using namespace zt;
    ++heap::allocations;
    EXPECT_GT(size, 0);
    if (heap::countdown > 0 && --heap::countdown == 0) return nullptr;
    void* whole = _mm_malloc(front + size_t(size) + behind, 64);
    if (!whole) return nullptr;
    unsigned char* block = static_cast<unsigned char*>(whole) + front;
    std::memcpy(whole, &size, sizeof size);
    std::memset(block, canary, size_t(size) + behind); // garbage to read, canaries behind
    ++heap::blocks;
    return block;
}

void zelFree(void* ptr)
{
    using namespace zt;
    if (!ptr) return;
    unsigned char* block = static_cast<unsigned char*>(ptr);
    int32_t size;
    std::memcpy(&size, block - front, sizeof size);
    EXPECT_EQ(untouched(block + size, behind), behind) << "written behind a block of " << size << " bytes";
    --heap::blocks;
    _mm_free(block - front);
}

void* zelAlignPtr(void* ptr, int32_t align)
{
    const uintptr_t mask = uintptr_t(align) - 1;
    return reinterpret_cast<void*>((reinterpret_cast<uintptr_t>(ptr) + mask) & ~mask);
}

// Variant 0 lacks just one of the two bits that count.
uint64_t zelGetEnabledCpuFeatures(void)
{
    return ~uint64_t(zt::variant() ? 0 : std::getenv("ZELS_TEST_OTHER_BIT") ? 0x20 : 0x10);
}
}
