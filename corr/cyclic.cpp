// Cyclic convolutions of 4 and 8 elements. The second vector turns in registers, and the order of the sums is fixed.
#include "frame/forms.h"
#include "zelsp.h"

namespace zel {
namespace {

// The vector that starts so many bytes, up to 16, before a, where b lies before it.
template <int bytes, class V>
V before(V a, V b)
{
    return V(_mm_alignr_epi8(__m128i(a), __m128i(b), 16 - bytes));
}

// Both float forms have 32 bytes of outputs, each the sum of four terms. term(j, a, b) gives those of the j-th quarter
// of the first vector for 16 bytes of outputs; a is the half of the second vector that lies at their place, b the
// other.
template <class Term>
ZelStatus sumOfQuarters(const Zel32f* h, Zel32f* y, Term term)
{
    const Float4 low = loadVec(h), high = loadVec(h + 4);
    const Float4 lowTurned = before<8>(low, high), highTurned = before<8>(high, low);
    const Float4 first =
        ((term(0, low, high) + term(2, high, low)) + term(1, lowTurned, highTurned)) + term(3, highTurned, lowTurned);
    const Float4 second =
        ((term(0, high, low) + term(2, low, high)) + term(3, lowTurned, highTurned)) + term(1, highTurned, lowTurned);
    storeVec(y, first), storeVec(y + 4, second);
    return zelOk;
}

} // namespace

ZelStatus zelsConvCyclic4x4_32f32fc(const Zel32f* pSrc1, const Zel32fc* pSrc2, Zel32fc* pDst)
{
    if (!pSrc1 || !pSrc2 || !pDst) return zelErrNullPtr;
    return sumOfQuarters(realParts(pSrc2), realParts(pDst),
                         [=](int j, Float4 a, Float4) { return load(pSrc1 + j) * a; });
}

ZelStatus zelsConvCyclic8x8_32f(const Zel32f* pSrc1, const Zel32f* pSrc2, Zel32f* pDst)
{
    if (!pSrc1 || !pSrc2 || !pDst) return zelErrNullPtr;
    return sumOfQuarters(pSrc2, pDst, [=](int j, Float4 a, Float4 b) {
        return load(pSrc1 + 2 * j) * a + load(pSrc1 + 2 * j + 1) * before<4>(a, b);
    });
}

ZelStatus zelsConvCyclic8x8_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int scaleFactor)
{
    if (!pSrc1 || !pSrc2 || !pDst) return zelErrNullPtr;
    __m128i h = loadAs<__m128i>(pSrc2);
    UInt4 low{}, high{}; // they wrap around
    for (int k = 0; k < 8; k += 2, h = before<4>(h, h)) {
        const __m128i pair = _mm_set1_epi32(loadAs<int32_t>(pSrc1 + k)), older = before<2>(h, h);
        low += UInt4(_mm_madd_epi16(pair, _mm_unpacklo_epi16(h, older)));
        high += UInt4(_mm_madd_epi16(pair, _mm_unpackhi_epi16(h, older)));
    }
    const auto scale = [=](UInt4 sum) {
        return scaleFactor >= 0 ? Int4(sum) >> std::min(scaleFactor, 31) : shiftedUp<Zel16s>(Int4(sum), scaleFactor);
    };
    storeQuads(pDst, scale(low), scale(high));
    return zelOk;
}

} // namespace zel
