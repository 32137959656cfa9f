// Least and greatest floating-point numbers, and where they occur. The layouts, and which operand of a step stands
// first, decide what becomes of a NaN and which zero wins.
#include "stats/search.h"
#include "zelsp/stats.h"

namespace zel {
using namespace stats;

namespace {

// The extremum of all lanes, in the first one.
template <class Step>
Float4 folded(Float4 a)
{
    a = Step()(a, upperPair(a));
    return Step()(a, secondLane(a));
}

// ---- the value alone ----

template <class Step>
Float4 extremum(const Zel32f* x, size_t n)
{
    const Step step;
    Float4 a = Repeater{0}(x);
    auto w = walk<4, Step>(elements(x), n);
    if (isMultiple(x, 4)) {
        const size_t head = headOf(x);
        const bool halfway = head < n && !isMultiple(x + head, 32);
        if (n <= head || (halfway && n < head + 4)) {
            w.singles(a);
            return a;
        }
        w.singles(a, head);
        if (halfway) w.deal(a);
        Float4 b = a, c = a, d = a;
        w.blocks(a, b, c, d, a, b, c, d);
        w.once(a, b, c, d);
        a = step(step(a, c), step(b, d));
    }
    w.blocks(a);
    a = folded<Step>(a);
    w.singles(a);
    return a;
}

template <class Step>
Double2 extremum(const Zel64f* x, size_t n)
{
    const Step step;
    Double2 a = Repeater{0}(x), b = a, c = a, d = a;
    auto w = walk<2, Step>(elements(x), n, headOf(x));
    w.blocks(a, b, c, d);
    a = step(step(a, b), step(c, d));
    w.finish(a);
    return step(secondLane(a), a);
}

// ---- with its position ----

template <class T>
struct Found {
    T value;
    size_t position;
};

// One by one. What only equals the best so far, or is a NaN, is passed over.
template <class Step, class T>
Found<T> scan(Found<T> best, const T* x, size_t begin, size_t end)
{
    Found<T> running = best;
    for (size_t i = begin; i < end; ++i)
        if (Step::beats(load(x + i), running.value)) running = {load(x + i), i};
    // The compiler makes steps of this, which may turn a subnormal number into a zero: the element is read again.
    return running.position == best.position ? best : Found<T>{load(x + running.position), running.position};
}

// The first element of the range with the bits of the first lane of `value`, which steps have picked from that range.
// Where the caller has subnormal numbers read as zeros, a step makes them zeros, and no element may have these bits.
template <class T>
Found<T> locate(Vec<T> value, const T* x, size_t begin, size_t end)
{
    const T wanted = value[0];
    const Int4 bits = Int4(Repeater{0}(&wanted));
    const auto sameBits = [=](auto read) {
        const Int4 same = Int4(read(x)) == bits;
        return sizeof(T) == 4 ? same : same & shuffle<1, 0, 3, 2>(same);
    };
    size_t i = firstMatch<lanes<T>>(sameBits, end, begin);
    if (i == end) i = firstEqual<lanes<T>>(elements(x), wanted, end - 1, begin); // else it is the last
    return {load(x + i), i};
}

// As a scan, but for the sign of a zero, which the fold decides.
template <class Step>
Found<float> findInFew(const Zel32f* x, size_t n)
{
    Found<float> best{load(x), 0};
    const size_t begin = 1 + headOf(x + 1);
    if (n < begin + 8) return scan<Step>(best, x, 1, n);
    const size_t end = n - (n - begin) % 8;
    best = scan<Step>(best, x, 1, begin);
    Float4 a = Repeater{best.position}(x);
    for (size_t i = begin; i < end; i += 4) a = Step()(loadVec(x + i), a);
    const float value = folded<Step>(a)[0];
    if (Step::beats(value, best.value)) best = {value, firstEqual<4>(elements(x), value, end, begin)};
    return scan<Step>(best, x, end, n);
}

template <class Step>
Found<float> find(const Zel32f* x, size_t n)
{
    if (!isMultiple(x, 4)) return scan<Step>(Found<float>{load(x), 0}, x, 1, n);
    if (n < 34) return findInFew<Step>(x, n);

    constexpr size_t block = 2048;
    const size_t begin = headOf(x), end = n - (n - begin) % 8;
    Found<float> best = scan<Step>(Found<float>{load(x), 0}, x, 1, begin);
    bool inBlock = false; // best.position is only the start of the block that has the value
    for (size_t i = begin; i < end; i += block) {
        auto w = walk<4, Step>(elements(x), std::min(i + block, end), i);
        Float4 a = w.next(), b = w.next();
        w.blocks(a, b, a, b, a, b, a, b);
        w.blocks(a, b);
        const float value = folded<Step>(Step()(a, b))[0];
        if (Step::beats(value, best.value)) best = {value, i}, inBlock = true;
    }
    if (inBlock) best = locate(Float4{best.value}, x, best.position, std::min(best.position + block, end));
    return scan<Step>(best, x, end, n);
}

template <class Step>
Found<double> find(const Zel64f* x, size_t n)
{
    if (!isMultiple(x, 8) || n < 32) return scan<Step>(Found<double>{load(x), 0}, x, 1, n);
    Double2 a = Repeater{0}(x), b = a;
    auto w = walk<2, Step>(elements(x), n, headOf(x));
    w.blocks(a, b, a, b, a, b, a, b);
    w.blocks(a, b);
    w.singles(a);
    a = Step()(a, b);
    return locate(Step()(a, secondLane(a)), x, 0, n);
}

// ---- both extrema ----

template <class T>
Both<T> leastAndGreatest(const T* x, size_t n)
{
    Both a{Repeater{0}(x), Repeater{0}(x)};
    auto w = walk<lanes<T>, Bounds>(elements(x), n);
    w.blocks(a, a);
    w.singles(a);
    if constexpr (lanes<T> == 4) a = Bounds()(Both{upperPair(a.first), upperPair(a.second)}, a);
    a = Bounds()(Both{secondLane(a.first), secondLane(a.second)}, a);
    return {a.first[0], a.second[0]};
}

// 0 for a NaN, which equals nothing.
template <class T>
int positionOf(T value, const T* x, size_t n)
{
    const size_t i = firstEqual<lanes<T>>(elements(x), value, n);
    return i < n ? int(i) : 0;
}

} // namespace

#define EXTREMUM(alone, withIndex, T, Step)                                                                            \
    ZelStatus alone(const T* pSrc, int len, T* pValue)                                                                 \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pValue)) return status;                                                \
        return deliver(pValue, extremum<Step>(pSrc, size_t(len))[0]);                                                  \
    }                                                                                                                  \
    ZelStatus withIndex(const T* pSrc, int len, T* pValue, int* pIndx)                                                 \
    {                                                                                                                  \
        if (!pIndx) return alone(pSrc, len, pValue);                                                                   \
        if (ZelStatus status = check(len, pSrc, pValue)) return status;                                                \
        const Found<T> best = find<Step>(pSrc, size_t(len));                                                           \
        store(pIndx, int(best.position));                                                                              \
        return deliver(pValue, best.value);                                                                            \
    }
EXTREMUM(zelsMax_32f, zelsMaxIndx_32f, Zel32f, Larger)
EXTREMUM(zelsMax_64f, zelsMaxIndx_64f, Zel64f, Larger)
EXTREMUM(zelsMin_32f, zelsMinIndx_32f, Zel32f, Smaller)
EXTREMUM(zelsMin_64f, zelsMinIndx_64f, Zel64f, Smaller)

#define MIN_MAX(alone, withIndex, T)                                                                                   \
    ZelStatus alone(const T* pSrc, int len, T* pMin, T* pMax)                                                          \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pMin, pMax)) return status;                                            \
        const Both<T> bounds = leastAndGreatest(pSrc, size_t(len));                                                    \
        store(pMin, bounds.first);                                                                                     \
        return deliver(pMax, bounds.second);                                                                           \
    }                                                                                                                  \
    ZelStatus withIndex(const T* pSrc, int len, T* pMin, int* pMinIndx, T* pMax, int* pMaxIndx)                        \
    {                                                                                                                  \
        if (!pMinIndx || !pMaxIndx) return zelErrNullPtr;                                                              \
        if (ZelStatus status = alone(pSrc, len, pMin, pMax)) return status;                                            \
        store(pMinIndx, positionOf(load(pMin), pSrc, size_t(len)));                                                    \
        return deliver(pMaxIndx, positionOf(load(pMax), pSrc, size_t(len)));                                           \
    }
MIN_MAX(zelsMinMax_32f, zelsMinMaxIndx_32f, Zel32f)
MIN_MAX(zelsMinMax_64f, zelsMinMaxIndx_64f, Zel64f)

} // namespace zel
