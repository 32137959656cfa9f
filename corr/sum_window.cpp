// Sums under a sliding window. They are defined as one running sum in single precision, with all its roundings.
#include "frame/forms.h"
#include "simd/lanes.h"
#include "zelsp.h"

namespace zel {
namespace {

// In sixteen lanes, and what is left one by one.
template <class T>
Zel32f firstSum(const T* x, int window)
{
    Float4 quads[4] = {};
    int i = 0;
    for (; window - i >= 16; i += 16)
        for (int q = 0; q < 4; ++q) quads[q] += toFloats(loadQuad(x + i + 4 * q));
    const Float4 u = (quads[0] + quads[1]) + (quads[2] + quads[3]);
    Zel32f sum = (u[0] + u[2]) + (u[1] + u[3]);
    for (; i < window; ++i) sum += load(x + i);
    return sum;
}

__m128i loadWords(const Zel16s* x) { return loadAs<__m128i>(x); }
__m128i loadWords(const Zel8u* x) { return _mm_unpacklo_epi8(loadBytes<8>(x), __m128i{}); }

// Where no sum needs rounding, integers give the same, and those needn't wait for each other. Goes on from y[0] in
// steps of eight and returns how many outputs there are then.
template <class T>
size_t exactSums(const T* x, Zel32f* y, size_t n, size_t window)
{
    Int4 sum = splat(Zel32s(load(y)));
    const auto advance = [&](Zel32f* to, __m128i pairs) { // of an entering and a leaving element
        __m128i steps = _mm_madd_epi16(pairs, _mm_setr_epi16(1, -1, 1, -1, 1, -1, 1, -1));
        steps = _mm_add_epi32(steps, _mm_slli_si128(steps, 4));
        steps = _mm_add_epi32(steps, _mm_slli_si128(steps, 8));
        storeVec(to, toFloats(sum + Int4(steps)));
        sum += Int4(_mm_shuffle_epi32(steps, 0xFF));
    };
    size_t i = 1;
    for (; i + 8 <= n; i += 8) {
        const __m128i entering = loadWords(x + i - 1 + window), leaving = loadWords(x + i - 1);
        advance(y + i, _mm_unpacklo_epi16(entering, leaving));
        advance(y + i + 4, _mm_unpackhi_epi16(entering, leaving));
    }
    return i;
}

template <class T>
ZelStatus sumWindow(const T* x, Zel32f* y, int len, int window)
{
    if (ZelStatus status = check(len, x, y)) return status;
    if (window < 1) return zelErrSumWindowLen;
    store(y, firstSum(x, window));

    // When rounding down, a sum that cancels is -0, which integers don't give.
    constexpr int largest = std::is_signed_v<T> ? 32768 : 255;
    const bool exact = window <= (1 << 24) / largest && (_mm_getcsr() & mxcsrRounding) != roundDown;
    size_t i = exact ? exactSums(x, y, len, window) : 1;
    for (Zel32f sum = load(y + i - 1); i < size_t(len); ++i) {
        sum += Zel32f(load(x + i - 1 + window) - load(x + i - 1));
        store(y + i, sum);
    }
    return zelOk;
}

} // namespace

ZelStatus zelsSumWindow_8u32f(const Zel8u* pSrc, Zel32f* pDst, int len, int windowLen)
{
    return sumWindow(pSrc, pDst, len, windowLen);
}
ZelStatus zelsSumWindow_16s32f(const Zel16s* pSrc, Zel32f* pDst, int len, int windowLen)
{
    return sumWindow(pSrc, pDst, len, windowLen);
}

} // namespace zel
