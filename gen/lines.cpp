// Ramps and slopes, two ways to a straight line, and the Jaehne signal, whose frequency is one.
#include <algorithm>

#include "gen/samples.h"
#include "simd/fpenv.h"
#include "zelsp/gen.h"

namespace zel {
namespace {

using namespace gen;

template <class T>
using Limits = std::numeric_limits<T>;

// ---- ramps: each element from its index, in single precision ----

// To the nearest integers in the range of T, halves away from zero. Exactly so, which with plusHalf() it would not be
// for the last float below 1/2 and for odd numbers from 2^23 on.
template <class T>
Int4 roundedAwayQuad(Float4 x)
{
    // The largest 32-bit integers are no floats: `top` is the last float before them.
    constexpr float top = Limits<T>::max() - (sizeof(T) < 4 ? 0 : Limits<T>::max() >> 24);
    const Int4 tooLarge = x > top;
    x = smaller(larger(x, splat(float(Limits<T>::min()))), splat(top));
    const Int4 wraps = std::is_same_v<T, Zel32u> ? x >= 0x1p31f : Int4{};
    x -= wraps ? splat(0x1p32f) : Float4{};
    const Int4 whole = cutToInts(x), nearest = whole + cutToInts((x - toFloats(whole)) * 2);
    return sizeof(T) < 4 ? nearest : nearest | (tooLarge & Zel32s(Limits<T>::max()));
}

template <class T>
ZelStatus ramp(T* dst, size_t n, float offset, float slope)
{
    UInt4 index = {0, 1, 2, 3};
    const auto step = [&](T* to) {
        const Float4 line = toFloats(Int4(index)) * slope + offset;
        index += 4;
        if constexpr (std::is_integral_v<T>)
            storeQuad(to, roundedAwayQuad<T>(line));
        else if constexpr (std::is_same_v<T, Zel64f>)
            storeQuad(to, toDoubles(line));
        else
            storeVec(to, line);
    };
    const size_t whole = n - n % 4;
#pragma GCC unroll 2
    for (size_t i = 0; i < whole; i += 4) step(dst + i);
    T last[4];
    step(last);
    for (size_t i = whole; i < n; ++i) store(dst + i, last[i - whole]);
    return zelOk;
}

// ---- slopes: running sums in precision R ----

// The processor converts to signed integers only. So the sums for Zel16u and Zel32u run lower by half their range.
template <class T>
constexpr bool lowered = std::is_unsigned_v<T> && sizeof(T) > 1;

// Writes four sums.
template <class T, class Sums>
void storeSums(T* dst, Sums sums)
{
    if constexpr (lowered<T>) {
        using Signed = std::make_signed_t<T>;
        const UInt4 raised = UInt4(toInts(limited<Signed>(sums))) + (Limits<T>::max() / 2 + 1);
        storeQuad(dst, Int4(raised));
    } else {
        storeFour(dst, sums);
    }
}

template <class T, class R>
void storeSum(T* dst, R sum)
{
    const R sums[] = {sum, sum, sum, sum};
    T elements[4];
    storeSums(elements, four(sums));
    store(dst, elements[0]);
}

// Four vectors of sums, each of which grows by the slope of a whole block. They start at a 16-byte boundary, or at once
// where no element lies on one: a single sum over the whole vector would be slow, and drift much further.
template <class T, class R>
void runningSums(T* dst, size_t n, R start, R slope)
{
    constexpr size_t width = lanes<R>, block = 4 * width;
    if constexpr (lowered<T>) start -= R(Limits<T>::max() / 2 + 1);
    Vec<R> offsets;
    for (size_t j = 0; j < width; ++j) offsets[j] = R(j) * slope;

    const size_t toBoundary = -uintptr_t(dst) % 16;
    const size_t head = toBoundary % sizeof(T) ? 0 : std::min(n, toBoundary / sizeof(T));
    size_t i = 0;
    for (; i < head; ++i, offsets += slope) storeSum(dst + i, offsets[0] + start);

    Vec<R> rows[4];
    for (Vec<R>& row : rows) row = offsets + start, offsets += R(width) * slope;
    for (; i + block <= n; i += block) {
        if constexpr (std::is_same_v<R, float>) {
            for (size_t k = 0; k < 4; ++k) storeSums(dst + i + 4 * k, rows[k]);
        } else {
            for (size_t k = 0; k < 4; k += 2) storeSums(dst + i + 2 * k, Double4{rows[k], rows[k + 1]});
        }
        for (Vec<R>& row : rows) row += R(block) * slope;
    }
    for (R sum = rows[0][0]; i < n; ++i, sum += slope) storeSum(dst + i, sum);
}

template <class T>
void fill(T* dst, size_t n, T value)
{
    fillElements(Vec<Zel8u>(splat(value)), dst, n * sizeof(T));
}

// How many of n elements come before the line passes `limit`, estimated in single precision.
template <class R>
size_t elementsBefore(R limit, R offset, R slope, size_t n)
{
    const float count = float((limit - offset) * R(float(1 / slope)) + 1);
    if (!(count > 0)) return 0;
    return count < 0x1p31f ? std::min(size_t(Zel32s(count)), n) : n;
}

// What lies outside the range of the integers is filled in, and the sums start where the line enters it.
template <class T, class R>
void integerSlope(T* dst, size_t n, R offset, R slope)
{
    if (slope == 0) return fill(dst, n, roundedAway<T>(offset));
    const bool rising = slope > 0;
    const T entry = rising ? Limits<T>::min() : Limits<T>::max(), exit = rising ? Limits<T>::max() : Limits<T>::min();
    // The estimate alone would take the first element of a steep line for one outside.
    const bool startsOutside = rising ? offset <= R(entry) : offset >= R(entry);
    const size_t end = elementsBefore(R(exit), offset, slope, n);
    const size_t begin = startsOutside ? elementsBefore(R(entry), offset, slope, end) : 0;
    if (begin > 0) fill(dst, begin, entry);
    if (begin < end) runningSums(dst + begin, end - begin, offset + R(begin) * slope, slope);
    if (end < n) fill(dst + end, n - end, exit);
}

template <class T, class R>
ZelStatus line(T* dst, size_t n, R offset, R slope)
{
    if constexpr (std::is_floating_point_v<T>) {
        runningSums(dst, n, offset, slope);
    } else if constexpr (sizeof(T) == 4) {
        const MxcsrScope keepFlags(0, mxcsrFlags);
        integerSlope(dst, n, offset, slope);
    } else {
        integerSlope(dst, n, offset, slope);
    }
    return zelOk;
}

// ---- Jaehne ----

template <class T>
void chirp(T* dst, size_t n, double magnitude)
{
    const double rate = pi / 2 / double(n);
    for (size_t i = 0; i < n; ++i) store(dst + i, roundedAway<T>(sin(rate * double(i) * double(i)) * magnitude));
}

template <class T>
ZelStatus jaehne(T* dst, size_t n, T magnitude)
{
    if constexpr (std::is_unsigned_v<T>) {
        // A signed signal of half the magnitude, lifted until its lowest point is 0.
        using Signed = std::make_signed_t<T>;
        Signed* signal = reinterpret_cast<Signed*>(dst);
        chirp(signal, n, magnitude * 0.5);
        Signed lowest = 0;
        for (size_t i = 0; i < n; ++i) lowest = std::min(lowest, load(signal + i));
        for (size_t i = 0; i < n; ++i) store(dst + i, T(load(dst + i) - T(lowest)));
    } else {
        if (magnitude < 0) return zelErrJaehneMagn;
        chirp(dst, n, n == 1 ? 0 : magnitude); // a single element is 0 even where the magnitude is infinite
    }
    return zelOk;
}

} // namespace

#define LINE(name, T, R, generate)                                                                                     \
    ZelStatus name(T* pDst, int len, R offset, R slope)                                                                \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pDst)) return status;                                                        \
        return generate(pDst, size_t(len), offset, slope);                                                             \
    }

#define JAEHNE(name, T)                                                                                                \
    ZelStatus name(T* pDst, int len, T magn)                                                                           \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pDst)) return status;                                                        \
        return jaehne(pDst, size_t(len), magn);                                                                        \
    }

LINE(zelsVectorRamp_8u, Zel8u, Zel32f, ramp)
LINE(zelsVectorRamp_8s, Zel8s, Zel32f, ramp)
LINE(zelsVectorRamp_16u, Zel16u, Zel32f, ramp)
LINE(zelsVectorRamp_16s, Zel16s, Zel32f, ramp)
LINE(zelsVectorRamp_32u, Zel32u, Zel32f, ramp)
LINE(zelsVectorRamp_32s, Zel32s, Zel32f, ramp)
LINE(zelsVectorRamp_32f, Zel32f, Zel32f, ramp)
LINE(zelsVectorRamp_64f, Zel64f, Zel32f, ramp)

LINE(zelsVectorSlope_8u, Zel8u, Zel32f, line)
LINE(zelsVectorSlope_8s, Zel8s, Zel32f, line)
LINE(zelsVectorSlope_16u, Zel16u, Zel32f, line)
LINE(zelsVectorSlope_16s, Zel16s, Zel32f, line)
LINE(zelsVectorSlope_32u, Zel32u, Zel64f, line)
LINE(zelsVectorSlope_32s, Zel32s, Zel64f, line)
LINE(zelsVectorSlope_32f, Zel32f, Zel32f, line)
LINE(zelsVectorSlope_64f, Zel64f, Zel64f, line)

JAEHNE(zelsVectorJaehne_8u, Zel8u)
JAEHNE(zelsVectorJaehne_8s, Zel8s)
JAEHNE(zelsVectorJaehne_16u, Zel16u)
JAEHNE(zelsVectorJaehne_16s, Zel16s)
JAEHNE(zelsVectorJaehne_32u, Zel32u)
JAEHNE(zelsVectorJaehne_32s, Zel32s)
JAEHNE(zelsVectorJaehne_32f, Zel32f)
JAEHNE(zelsVectorJaehne_64f, Zel64f)

} // namespace zel
