// What the tests share: vectors that notice every stray access, an allocator that can fail, random data.
#pragma once

#include <gtest/gtest.h>

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <functional>
#include <random>
#include <type_traits>
#include <vector>

#include "zelsp.h"

namespace zt {

// The code variant that the library runs in.
int variant();

// Memory that ends `gap` bytes before an unreadable page. The bytes around the block must keep their values.
class Block {
public:
    Block(size_t size, size_t gap);
    ~Block();
    Block(const Block&) = delete;
    Block& operator=(const Block&) = delete;
    void* data() const { return start; }

private:
    unsigned char *pages, *start;
    size_t mapped, size, gap;
};

// A vector in such memory. With different gaps it starts at any byte address; `gap` 0 catches reads behind its end.
// Elements are read and written through copies, since they may lie unaligned.
template <class T>
class Vector {
public:
    explicit Vector(size_t n, size_t gap = 0) : n(n), block(n * sizeof(T), gap) {}
    Vector(const std::vector<T>& values, size_t gap = 0) : Vector(values.size(), gap) { *this = values; }
    Vector& operator=(const std::vector<T>& values)
    {
        if (n != 0) std::memcpy(block.data(), values.data(), n * sizeof(T));
        return *this;
    }
    operator T*() const { return static_cast<T*>(block.data()); }
    size_t size() const { return n; }
    T at(size_t i) const
    {
        T value;
        std::memcpy(&value, static_cast<char*>(block.data()) + i * sizeof(T), sizeof(T));
        return value;
    }
    std::vector<T> values() const
    {
        std::vector<T> v(n);
        if (n != 0) std::memcpy(v.data(), block.data(), n * sizeof(T));
        return v;
    }

private:
    size_t n;
    Block block;
};

// Becomes whatever pointer a function takes.
struct Any {
    const void* p;
    template <class T>
    operator T*() const
    {
        return static_cast<T*>(const_cast<void*>(p));
    }
};

// Memory of exactly the size that is reported for a record or a buffer. It starts one byte behind a boundary, where
// most is lost to the alignment, and is full of what is no number in either precision.
class Memory {
public:
    explicit Memory(size_t size, size_t boundary = 64) : bytes(std::vector<Zel8u>(size, 0xFF), -(size + 1) % boundary)
    {
    }
    Zel8u* data() const { return bytes; }
    template <class T>
    operator T*() const
    {
        return Any{data()};
    }
    std::vector<Zel8u> values() const { return bytes.values(); }

private:
    Vector<Zel8u> bytes;
};

// n elements with random bits, the same ones for the same seed. Floating-point parts lie in [-1, 1).
template <class T>
std::vector<T> random(size_t n, unsigned seed = 1);

// Elements are the same, bit for bit.
template <class T>
bool same(const T& a, const T& b)
{
    return std::memcmp(&a, &b, sizeof(T)) == 0;
}

// The memory that the library takes from its allocator. Each block is checked for writes outside when it is freed.
namespace heap {
void failAt(int n); // the n-th allocation from now on fails, 1 being the next; 0: none does
int held();         // blocks not released yet
int calls();        // allocations since the start

// Repeats call() with each of its allocations failing in turn, and at last with none. A failure must be reported and
// leak nothing; afterFailure() looks at what else it has left.
void failEach(
    const std::function<ZelStatus()>& call, const std::function<void()>& afterFailure = [] {});
} // namespace heap

// ---- implementation ----

template <class T>
std::vector<T> random(size_t n, unsigned seed)
{
    std::mt19937 engine(seed);
    std::vector<T> v(n);
    constexpr bool singles = std::is_same<T, Zel32f>::value || std::is_same<T, Zel32fc>::value;
    constexpr bool doubles = std::is_same<T, Zel64f>::value || std::is_same<T, Zel64fc>::value;
    using Part = std::conditional_t<singles, float, std::conditional_t<doubles, double, unsigned char>>;
    for (T& element : v) {
        Part part[sizeof(T) / sizeof(Part)];
        for (Part& p : part) {
            if constexpr (singles || doubles)
                p = Part(std::uniform_real_distribution<Part>(-1, 1)(engine));
            else
                p = Part(engine() >> 24);
        }
        std::memcpy(&element, part, sizeof(T));
    }
    return v;
}

} // namespace zt
