// Uniform and Gaussian random numbers. Callers reproduce their streams, so every constant and every order of operations
// is fixed, and nothing is drawn ahead: a stream doesn't depend on how it is cut into calls.
#include <algorithm>

#include "gen/samples.h"
#include "gen/state.h"
#include "vmath/ln.h"
#include "zelsp/gen.h"

namespace zel {
namespace {

using namespace gen;

// The sum of a linear congruential generator and a subtract-with-borrow one.
class Source {
public:
    Source() = default;
    explicit Source(Zel32u seed) : a(seed), b(congruential(a)), c(congruential(b)) {}

    Zel32s draw()
    {
        const Zel32u difference = b - c + borrow;
        borrow = Zel32u(Zel32s(difference) >> 31);
        c = b, b = a, a = difference - (borrow & 18);
        linear = congruential(linear);
        return Zel32s(a + linear);
    }

    Zel32u nextSeed() const { return a; }

private:
    static Zel32u congruential(Zel32u x) { return 69069 * x + 1013904243; }

    Zel32u a, b, c; // the last three differences, the newest one first
    Zel32u borrow = UINT32_MAX, linear = 1131199209;
};

// ---- uniform ----

struct Uniform {
    Source source;
    double mean, scale;

    Uniform() = default;
    template <class T>
    Uniform(T low, T high, Zel32u seed) : source(seed)
    {
        constexpr double perDraw = 2.3283064365387e-10; // a little above 2^-32
        const double sum = low + high, width = high - low;
        mean = sum * 0.5, scale = width * perDraw;
        if (isinf(sum) || isinf(width)) mean = low / 2 + high / 2, scale = (high / 2 - low / 2) * (2 * perDraw);
    }

    double next() { return source.draw() * scale + mean; }

    // Integers are cut toward zero. No value lies a whole unit outside the bounds, so they always fit.
    template <class T>
    void fill(T* dst, size_t n)
    {
#pragma GCC unroll 3
        for (size_t i = 0; i < n; ++i) store(dst + i, T(next()));
    }
};

template <class T>
Source uniformDirect(T* dst, size_t n, T low, T high, Zel32u seed)
{
    Uniform uniform(low, high, seed);
    size_t i = 0;
    if constexpr (std::is_integral_v<T>) // whole pairs are rounded; only an odd last value is cut
        for (; i < n - n % 2; ++i) store(dst + i, roundedAsSet<T>(uniform.next()));
    uniform.fill(dst + i, n - i);
    return uniform.source;
}

// ---- Gaussian ----

// Points in the unit circle, for the polar method: both coordinates of one, times its factor, are Gaussian values.
struct Points {
    static constexpr size_t most = 64;
    Double2 point[most]; // the coordinate that was drawn second stands first
    double factor[most + 1];

    // For elements of type T. Collecting many first takes no branch that depends on the draws.
    template <class T>
    void draw(Source& source, size_t count)
    {
        constexpr double perDraw = 4.656612873077e-10; // a little below 2^-31
        Source local = source;
        for (size_t k = 0; k < count;) {
            const Zel32s first = local.draw(), second = local.draw();
            point[k] = toDoubles(Int4{second, first, 0, 0}).low * perDraw;
            const Double2 squares = point[k] * point[k];
            factor[k] = squares[0] + squares[1];
            k += (factor[k] < 1) & ((first | second) != 0);
        }
        source = local;
        factor[count] = factor[0]; // company for an odd last one
        for (size_t k = 0; k < count; k += 2) {
            const Double2 square = loadVec(factor + k);
            // The library's quick logarithm lacks the last three digits of a double.
            const Double2 logarithm = std::is_same_v<T, Zel64f> ? Double2{log(square[0]), log(square[1])} : ln(square);
            storeVec(factor + k, squareRoot(logarithm * -2.0 / square));
        }
    }
};

template <class T>
T aroundMean(T mean, double deviation)
{
    if constexpr (std::is_integral_v<T>)
        return T(std::clamp<int>(int(deviation + mean), std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    else
        return T(deviation) + mean;
}

// Writes n values, two for each point, whose distances from the mean are deviations(point, factor). Gives the last
// point's second distance, which is unused where n is odd.
template <class T, class Deviations>
double gaussian(T* dst, size_t n, Source& source, T mean, Deviations deviations)
{
    double last = 0;
    for (size_t i = 0; i < n; i += 2 * Points::most) {
        const size_t values = std::min(n - i, 2 * Points::most), count = (values + 1) / 2;
        Points points;
        points.draw<T>(source, count);
        double deviation[2 * Points::most];
        for (size_t k = 0; k < count; ++k) storeVec(deviation + 2 * k, deviations(points.point[k], points.factor[k]));
        for (size_t k = 0; k < values; ++k) store(dst + i + k, aroundMean(mean, deviation[k]));
        last = deviation[2 * count - 1];
    }
    return last;
}

template <class T>
struct Gauss {
    Source source;
    T mean, stdDev;
    bool hasSpare = false; // the last call used only half a point
    double spare = 0;

    Gauss() = default;
    Gauss(T mean, T stdDev, Zel32u seed) : source(seed), mean(mean), stdDev(stdDev) {}

    void fill(T* dst, size_t n)
    {
        if (hasSpare) store(dst++, aroundMean(mean, spare)), --n;
        spare = gaussian(dst, n, source, mean, [=](Double2 point, double factor) { return stdDev * factor * point; });
        hasSpare = n % 2;
    }
};

template <class T>
Source gaussDirect(T* dst, size_t n, T mean, T stdDev, Zel32u seed)
{
    Source source(seed);
    gaussian(dst, n, source, mean, [=](Double2 point, double factor) { return point * double(stdDev) * factor; });
    if (n % 2 == 0) { // the next seed is the one behind a further point
        Points unused;
        unused.draw<T>(source, 1);
    }
    return source;
}

using Uniform8u = State<Uniform, 35, 56>;
using Uniform16s = State<Uniform, 36, 56>;
using Uniform32f = State<Uniform, 37, 56>;
using Gauss8u = State<Gauss<Zel8u>, 38, 64>;
using Gauss16s = State<Gauss<Zel16s>, 39, 64>;
using Gauss32f = State<Gauss<Zel32f>, 40, 72>;

} // namespace

// `first` and `second` are the bounds, or the mean and the standard deviation.
#define STREAM(name, nameGetSize, nameInit, nameInitAlloc, nameFree, T, Handle, Kind)                                  \
    ZelStatus name(T* pDst, int len, Handle* pState) { return Kind::generate(pDst, len, pState); }                     \
    ZelStatus nameGetSize(int* pSize) { return Kind::getSize(pSize); }                                                 \
    ZelStatus nameInit(Handle* pState, T first, T second, Zel32u seed)                                                 \
    {                                                                                                                  \
        return Kind::init(pState, {first, second, seed});                                                              \
    }                                                                                                                  \
    ZelStatus nameInitAlloc(Handle** ppState, T first, T second, Zel32u seed)                                          \
    {                                                                                                                  \
        return Kind::initAlloc(ppState, {first, second, seed});                                                        \
    }                                                                                                                  \
    ZelStatus nameFree(Handle* pState) { return Kind::release(pState); }

#define DIRECT(name, T, generate)                                                                                      \
    ZelStatus name(T* pDst, int len, T first, T second, Zel32u* pSeed)                                                 \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pDst, pSeed)) return status;                                                 \
        store(pSeed, generate(pDst, size_t(len), first, second, load(pSeed)).nextSeed());                              \
        return zelOk;                                                                                                  \
    }

STREAM(zelsRandUniform_8u, zelsRandUniformGetSize_8u, zelsRandUniformInit_8u, zelsRandUniformInitAlloc_8u,
       zelsRandUniformFree_8u, Zel8u, ZelsRandUniState_8u, Uniform8u)
STREAM(zelsRandUniform_16s, zelsRandUniformGetSize_16s, zelsRandUniformInit_16s, zelsRandUniformInitAlloc_16s,
       zelsRandUniformFree_16s, Zel16s, ZelsRandUniState_16s, Uniform16s)
STREAM(zelsRandUniform_32f, zelsRandUniformGetSize_32f, zelsRandUniformInit_32f, zelsRandUniformInitAlloc_32f,
       zelsRandUniformFree_32f, Zel32f, ZelsRandUniState_32f, Uniform32f)
DIRECT(zelsRandUniform_Direct_16s, Zel16s, uniformDirect)
DIRECT(zelsRandUniform_Direct_32f, Zel32f, uniformDirect)
DIRECT(zelsRandUniform_Direct_64f, Zel64f, uniformDirect)

STREAM(zelsRandGauss_8u, zelsRandGaussGetSize_8u, zelsRandGaussInit_8u, zelsRandGaussInitAlloc_8u, zelsRandGaussFree_8u,
       Zel8u, ZelsRandGaussState_8u, Gauss8u)
STREAM(zelsRandGauss_16s, zelsRandGaussGetSize_16s, zelsRandGaussInit_16s, zelsRandGaussInitAlloc_16s,
       zelsRandGaussFree_16s, Zel16s, ZelsRandGaussState_16s, Gauss16s)
STREAM(zelsRandGauss_32f, zelsRandGaussGetSize_32f, zelsRandGaussInit_32f, zelsRandGaussInitAlloc_32f,
       zelsRandGaussFree_32f, Zel32f, ZelsRandGaussState_32f, Gauss32f)
DIRECT(zelsRandGauss_Direct_16s, Zel16s, gaussDirect)
DIRECT(zelsRandGauss_Direct_32f, Zel32f, gaussDirect)
DIRECT(zelsRandGauss_Direct_64f, Zel64f, gaussDirect)

} // namespace zel
