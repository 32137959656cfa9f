// Running averages: acc = a * acc + b * u for each input u, with b = 1 - a.
//
// Several inputs are taken in one step, each with the power of a that it would have gathered. All numbers are whole, so
// the grouping shows only once they outgrow the precision; but then it shows, and it is fixed like a layout.
#include "stats/exact.h"
#include "zelsp/stats.h"

namespace zel {
using namespace stats;

namespace {

// Four numbers of type F, and the sums (t0 * w0 + t2 * w2, t1 * w1 + t3 * w3).
Float4 quad(float w0, float w1, float w2, float w3) { return Float4{w0, w1, w2, w3}; }
Double4 quad(double w0, double w1, double w2, double w3) { return {Double2{w0, w1}, Double2{w2, w3}}; }
Float4 weighted(Int4 terms, Float4 weights) { return toFloats(terms) * weights; }
Double4 weighted(Int4 terms, Double4 weights) { return toDoubles(terms) * weights; }

// For weights whose products with 1 - a don't fit 16 bits.
double linearWide(const Zel16s* x, size_t n, double acc, int shift, double a)
{
    const double b = 1 - a, ab = a * b, a2b = a * ab, a3b = a * a2b, a2 = a * a, a4 = a2 * a2;
    const auto u = [=](size_t i) { return load(x + i) >> shift; };
    size_t i = 0;
    for (; i + 4 <= n; i += 4) acc = acc * a4 + u(i) * a3b + u(i + 3) * b + u(i + 1) * a2b + u(i + 2) * ab;
    if (i + 2 <= n) acc = acc * a2 + u(i) * ab + u(i + 1) * b, i += 2;
    return i < n ? acc * a + u(i) * b : acc;
}

// Two inputs at a time are weighted exactly, as integers.
template <class F>
F linearInPairs(const Zel16s* x, size_t n, F acc, int shift, int weight)
{
    const int b = 1 - weight, ab = weight * b;
    const F a = F(weight), a2 = a * a, a4 = a2 * a2, a6 = a4 * a2, a8 = a4 * a4;
    const auto u = [=](size_t i) { return load(x + i) >> shift; };
    const auto pair = [=](size_t i) { return F(ab * u(i) + b * u(i + 1)); };
    const Short8 factors = Short8(_mm_unpacklo_epi16(_mm_set1_epi16(short(ab)), _mm_set1_epi16(short(b))));

    size_t i = 0;
    for (const size_t head = std::min(headOf(x), n); i < head; ++i) acc = acc * a + F(b * u(i));
    for (; i + 8 <= n; i += 8) {
        const auto sums = sumOfPairs(weighted(pairProducts(loadVec(x + i) >> shift, factors), quad(a6, a4, a2, F(1))));
        acc = acc * a8 + sums[0] + sums[1];
    }
    if (i + 4 <= n) acc = (std::is_same_v<F, float> ? acc * a4 : acc * a2 * a2) + pair(i) * a2 + pair(i + 2), i += 4;
    if (i + 2 <= n) acc = acc * a2 + pair(i), i += 2;
    return i < n ? acc * a + F(b * u(i)) : acc;
}

// The inputs of the power average.
struct Squares {
    const Zel16s* x;
    int shift;

    int one(size_t i) const { return load(x + i) * load(x + i) >> shift; }
    Int4 four(size_t i) const
    {
        const Short8 spread = Short8(_mm_unpacklo_epi16(loadBytes<8>(x + i), __m128i{}));
        return pairProducts(spread, spread) >> shift;
    }
};

float power(Squares s, size_t n, float acc, float a)
{
    const float b = 1 - a, ab = a * b, a2 = a * a, a4 = a2 * a2, a8 = a4 * a4;
    const Float4 late = quad(a2 * ab, a2 * b, ab, b), early = late * a4;
    size_t i = 0;
    for (const size_t head = std::min(headOf(s.x), n); i < head; ++i) acc = acc * a + float(s.one(i)) * b;
    for (; i + 8 <= n; i += 8) {
        const Float4 sums = sumOfPairs(weighted(s.four(i), early) + weighted(s.four(i + 4), late));
        acc = acc * a8 + sums[0] + sums[1];
    }
    if (i + 4 <= n) {
        const Float4 sums = sumOfPairs(weighted(s.four(i), late));
        acc = acc * a4 + sums[0] + sums[1], i += 4;
    }
    if (i + 2 <= n) acc = acc * a2 + float(s.one(i)) * ab + float(s.one(i + 1)) * b, i += 2;
    return i < n ? acc * a + float(s.one(i)) * b : acc;
}

double power(Squares s, size_t n, double acc, double a)
{
    const double b = 1 - a, a2 = a * a, a4 = a2 * a2, a8 = a4 * a4;
    const Double2 last{a * b, b};
    const Double4 late{last * a2, last}, early{late.low * a2 * a2, late.low * a2};
    size_t i = 0;
    for (const size_t head = std::min(headOf(s.x), n); i < head; ++i) acc = acc * a + s.one(i) * b;
    for (; i + 8 <= n; i += 8) {
        const Double2 first = sumOfPairs(weighted(s.four(i), early)),
                      second = sumOfPairs(weighted(s.four(i + 4), late));
        acc = (acc * a8 + first[0] + second[0]) + (first[1] + second[1]);
    }
    Double2 sums{acc, 0}; // of the rest, the inputs at odd places have a sum of their own
    if (i + 4 <= n) sums = sums * a4 + sumOfPairs(weighted(s.four(i), late)), i += 4;
    if (i + 2 <= n) sums = sums * a2 + Double2{double(s.one(i)), double(s.one(i + 1))} * last, i += 2;
    if (i < n) sums = sums * a + Double2{s.one(i) * b, 0};
    return sumOfLanes(sums);
}

// A NaN ends at the upper bound.
template <class F>
ZelStatus storeLimited(Zel32s* dst, F acc)
{
    constexpr F most = std::is_same_v<F, float> ? 2147483520 : 2147483647; // the last F below 2^31
    return deliver(dst, Zel32s(Larger()(Smaller()(acc, most), F(INT32_MIN))));
}

} // namespace

ZelStatus zelsUpdateLinear_16s32s_I(const Zel16s* pSrc, int len, Zel32s* pSrcDst, int shift, Zel16s weight,
                                    ZelHint hint)
{
    if (ZelStatus status = check(len, pSrc, pSrcDst)) return status;
    const size_t n = size_t(len);
    const Zel32s acc = load(pSrcDst);
    shift = std::clamp(shift, 0, 15);
    if (weight < -180 || weight > 181) return storeLimited(pSrcDst, linearWide(pSrc, n, acc, shift, weight));
    if (hint == zelHintFast && weight >= -6 && weight <= 8)
        return storeLimited(pSrcDst, linearInPairs(pSrc, n, float(acc), shift, weight));
    return storeLimited(pSrcDst, linearInPairs(pSrc, n, double(acc), shift, weight));
}

ZelStatus zelsUpdatePower_16s32s_I(const Zel16s* pSrc, int len, Zel32s* pSrcDst, int shift, Zel16s weight, ZelHint hint)
{
    if (ZelStatus status = check(len, pSrc, pSrcDst)) return status;
    const Squares inputs{pSrc, std::clamp(shift, 0, 31)};
    const Zel32s acc = load(pSrcDst);
    if (hint == zelHintFast) return storeLimited(pSrcDst, power(inputs, size_t(len), float(acc), float(weight)));
    return storeLimited(pSrcDst, power(inputs, size_t(len), double(acc), double(weight)));
}

} // namespace zel
