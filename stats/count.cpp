// What is counted: zero crossings, elements in a range, and the bits of the largest magnitude.
#include "simd/fpenv.h"
#include "stats/exact.h"
#include "stats/search.h"
#include "zelsp/stats.h"

namespace zel {
using namespace stats;

namespace {

// ---- zero crossings: what each pair of neighbours a, b counts ----

Int4 negativeProducts(Short8 a, Short8 b)
{
    return pairSums(Short8(UShort8(_mm_mulhi_epi16(__m128i(a), __m128i(b))) >> 15));
}
Int4 negativeProducts(Float4 a, Float4 b) { return -(a * b < 0); }

Int4 signBitChanges(Short8 a, Short8 b) { return pairSums(Short8(UShort8(a ^ b) >> 15)); }
Int4 signBitChanges(Float4 a, Float4 b) { return Int4((UInt4(a) ^ UInt4(b)) >> 31); }

Int4 signSteps(Short8 a, Short8 b)
{
    const auto sign = [](Short8 x) { return _mm_sign_epi16(_mm_set1_epi16(1), __m128i(x)); };
    return pairSums(Short8(_mm_abs_epi16(_mm_sub_epi16(sign(a), sign(b)))));
}
Int4 signSteps(Float4 a, Float4 b) { return -(((a < 0) ^ (b < 0)) + ((a > 0) ^ (b > 0))); }

template <class T, Int4 counts(Vec<T>, Vec<T>)>
int64_t overPairs(const T* x, int len)
{
    return smallSum<lanes<T>>([=](auto read) { return counts(read(x), read(x + 1)); }, size_t(len) - 1);
}

template <class T>
ZelStatus zeroCrossings(const T* x, int len, float* measure, ZelZcType type)
{
    if (ZelStatus status = check(len, x, measure)) return status;
    switch (loadAs<int32_t>(&type)) { // a C caller can pass any integer
    case zelZcTypeProduct:
        return deliver(measure, float(overPairs<T, negativeProducts>(x, len)));
    case zelZcTypeSignBit:
        return deliver(measure, float(overPairs<T, signBitChanges>(x, len)));
    case zelZcTypeSignDiff: {
        const int64_t steps = overPairs<T, signSteps>(x, len);
        return deliver(measure, std::is_integral_v<T> ? float(steps / 2) : float(steps) * 0.5f);
    }
    }
    return zelErrZcType;
}

// ---- orders ----

template <class T>
ZelStatus integerOrder(const T* x, size_t n, int* order)
{
    // The highest bit of the largest magnitude is the highest bit of any.
    using Size = std::make_unsigned_t<T>;
    Size bits = 0;
#pragma GCC unroll 4
    for (size_t i = 0; i < n; ++i) bits |= load(x + i) < 0 ? Size(-Size(load(x + i))) : Size(load(x + i));
    return deliver(order, bits ? 32 - __builtin_clz(bits) : 0);
}

// Only the bits are looked at, so that no NaN can trap.
template <class T>
ZelStatus floatingOrder(const T* x, size_t n, int* order)
{
    // The exponent lies within the highest 16 bits, whose maximum takes one step.
    constexpr int below = 8 * sizeof(T) - 16, fractionBits = std::numeric_limits<T>::digits - 1 - below;
    constexpr Zel16s notFinite = 0x7FFF >> fractionBits << fractionBits;
    constexpr Word<T> exponentBits = Word<T>(notFinite) << below;
    const auto exponents = [=](auto read) { return Short8(Vec<Word<T>>(read(x)) & exponentBits); };
    const auto finiteExponents = [=](auto read) { return exponents(read) & (exponents(read) != notFinite); };

    int top = boundsOf<lanes<T>>(exponents, n).second;
    const ZelStatus status = top == notFinite ? zelWarnNotFinite : zelOk;
    if (status) top = boundsOf<lanes<T>>(finiteExponents, n).second;

    Word<T> nonzero = Word<T>(top);
    if (top == 0) // zeros or subnormal numbers
        for (size_t i = 0; i < n; ++i) {
            const Word<T> bits = loadAs<Word<T>>(x + i);
            if (!status || !(bits & exponentBits)) nonzero |= bits << 1;
        }
    store(order, nonzero ? (top >> fractionBits) + std::numeric_limits<T>::min_exponent - 1 : 0);

    // Callers count on finding this flag clear, even if they had raised it.
    if (const uint32_t settings = _mm_getcsr(); settings & mxcsrInvalid) _mm_setcsr(settings & ~mxcsrInvalid);
    return status;
}

} // namespace

ZelStatus zelsZeroCrossing_16s32f(const Zel16s* pSrc, Zel32u len, Zel32f* pMeasure, ZelZcType type)
{
    return zeroCrossings(pSrc, int(len), pMeasure, type);
}
ZelStatus zelsZeroCrossing_32f(const Zel32f* pSrc, Zel32u len, Zel32f* pMeasure, ZelZcType type)
{
    return zeroCrossings(pSrc, int(len), pMeasure, type);
}

ZelStatus zelsCountInRange_32s(const Zel32s* pSrc, int len, int* pCount, Zel32s lower, Zel32s upper)
{
    if (ZelStatus status = check(len, pSrc, pCount)) return status;
    int count = 0;
#pragma GCC unroll 4
    for (int i = 0; i < len; ++i) count += int(lower < load(pSrc + i)) & int(load(pSrc + i) < upper);
    return deliver(pCount, count);
}

#define MAX_ORDER(name, T, orderOf)                                                                                    \
    ZelStatus name(const T* pSrc, int len, int* pOrder)                                                                \
    {                                                                                                                  \
        if (len < 1) return zelErrSize; /* here before the pointers */                                                 \
        if (!pSrc || !pOrder) return zelErrNullPtr;                                                                    \
        return orderOf(pSrc, size_t(len), pOrder);                                                                     \
    }
MAX_ORDER(zelsMaxOrder_16s, Zel16s, integerOrder)
MAX_ORDER(zelsMaxOrder_32s, Zel32s, integerOrder)
MAX_ORDER(zelsMaxOrder_32f, Zel32f, floatingOrder)
MAX_ORDER(zelsMaxOrder_64f, Zel64f, floatingOrder)

} // namespace zel
