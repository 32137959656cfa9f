// Operations on a signal's samples and the ones before them.
#include "zelsp.h"

#include "complex/angle.h"
#include "complex/parts.h"
#include "frame/forms.h"

namespace zel {

// dst[i] = op(src[i], src[i - 1]), where op takes and gives quads. From the end down, so that dst may be a source.
template <class D, class S, class Op>
static void mapSteps(D* dst, size_t n, S src, Zel32s before, Op op)
{
    if (n < 4) {
        while (n-- > 0) {
            D four[4];
            // The op works on whole quads, so a lone element goes into the first lane and only
            // that lane is stored.
            storeQuad(four, op(Int4{at(src, n)}, Int4{n > 0 ? at(src, n - 1) : before}));
            store(dst + n, four[0]);
        }
        return;
    }
    // Moving the lanes up by one puts each element's predecessor in its place and leaves the first
    // lane free for before. This is computed ahead of the loop, which may overwrite these elements
    // when dst is a source.
    const Int4 x = quadAt(src, 0), first = op(x, Int4(_mm_slli_si128(__m128i(x), 4)) | Int4{before});
    for (; n > 4; n -= 4) storeQuad(dst + n - 4, op(quadAt(src, n - 4), quadAt(src, n - 5)));
    storeQuad(dst, first); // the last quad may have reached into it
}

ZelStatus zelsDemodulateFM_CToR_16s(const Zel16s* pSrcRe, const Zel16s* pSrcIm, Zel16s* pDst, int len,
                                    Zel16sc* pDlyPoint)
{
    if (ZelStatus status = check(len, pSrcRe, pSrcIm, pDst, pDlyPoint)) return status;
    const Joined src = {pSrcRe, pSrcIm};
    // Both are read before anything is written, as pDst may be one of the sources.
    const Zel32s before = bitCast<Zel32s>(load(pDlyPoint)), last = at(src, size_t(len) - 1);
    // The angle of z conj(previous).
    const auto step = [](Int4 z, Int4 previous) {
        const Int4 low = Int4{} + 0xFFFF;
        Int4 re = Int4(_mm_madd_epi16(__m128i(z), __m128i(previous)));
        // Only four values of -32768 make the sum wrap to INT32_MIN.
        re ^= re == INT32_MIN; // 2^31 becomes 2^31 - 1
        const Int4 turned = previous << 16 | (previous >> 16 & low);
        // The halves are swapped and the low one negated, as -v is ~v + 1. Saturation makes 32767
        // of -(-32768).
        const __m128i minusIm = _mm_subs_epi16(__m128i(turned ^ low), __m128i(low));
        const Int4 im = Int4(_mm_madd_epi16(__m128i(z), minusIm));
        // Half a turn is 32768: from (100, 0) to (0, 100), re is 0 and im 10000, which gives
        // 16384.
        return toInts(angle(toFloats(re), toFloats(im)) * (32768 / pi<float>));
    };
    mapSteps(pDst, size_t(len), src, before, step);
    store(pDlyPoint, bitCast<Zel16sc>(last));
    return zelOk;
}

ZelStatus zelsPreemphasize_32f(Zel32f* pSrcDst, int len, Zel32f coef)
{
    if (ZelStatus status = check(len, pSrcDst)) return status;
    Zel32s* bits = reinterpret_cast<Zel32s*>(pSrcDst);
    // The floats travel as their bits, and the 0 before the first one is also the bits of 0.0f.
    // With coef 0.5, the samples 100, 200 become 100, 150.
    mapSteps(bits, size_t(len), bits, 0,
             [=](Int4 x, Int4 previous) { return Int4(Float4(x) - Float4(previous) * coef); });
    return zelOk;
}

ZelStatus zelsPreemphasize_16s(Zel16s* pSrcDst, int len, Zel32f coef)
{
    if (ZelStatus status = check(len, pSrcDst)) return status;
    const auto step = [=](Int4 x, Int4 previous) {
        return toInts(limited<Zel16s>(toFloats(x) - toFloats(previous) * coef));
    };
    mapSteps(pSrcDst, size_t(len), pSrcDst, 0, step);
    return zelOk;
}

} // namespace zel
