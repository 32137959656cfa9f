// Products of half spectra of real signals. Position 0 is real. With an even length another one is: the last
// in the Pack layout, position 1 in the Perm layout. The others are complex pairs.
#include "zelsp.h"

#include "arith/forms.h"

namespace zel {

enum Layout { Pack, Perm };

// real(dst, src1, src2) writes the product of two reals, pairs(dst, n, src1, src2) those of n complex pairs.
template <class T, class Real, class Pairs>
static ZelStatus spectrum(Layout layout, const T* src1, const T* src2, T* dst, int len, Real real, Pairs pairs)
{
    if (ZelStatus status = check(len, src1, src2, dst)) return status;
    const size_t n = size_t(len), first = layout == Perm && n % 2 == 0 ? 2 : 1;
    const auto realAt = [=](size_t i) { real(dst + i, src1 + i, src2 + i); };
    realAt(0);
    if (n % 2 == 0) realAt(layout == Perm ? 1 : n - 1);
    pairs(complexPairs(dst + first), (n - 1) / 2, complexPairs(src1 + first), complexPairs(src2 + first));
    return zelOk;
}

template <class Op, class T>
static ZelStatus spectrum(Layout layout, const T* src1, const T* src2, T* dst, int len)
{
    return spectrum(
        layout, src1, src2, dst, len, [](T* d, auto* a, auto* b) { store(d, load(a) * load(b)); },
        [](auto* d, size_t n, auto* a, auto* b) { map(d, n, Op(), a, b); });
}

#define SPECTRA(layout, type)                                                                                          \
    ZelStatus zelsMul##layout##_##type(const Zel##type* pSrc1, const Zel##type* pSrc2, Zel##type* pDst, int len)       \
    {                                                                                                                  \
        return spectrum<ComplexTimes>(layout, pSrc1, pSrc2, pDst, len);                                                \
    }                                                                                                                  \
    ZelStatus zelsMul##layout##_##type##_I(const Zel##type* pSrc, Zel##type* pSrcDst, int len)                         \
    {                                                                                                                  \
        return zelsMul##layout##_##type(pSrc, pSrcDst, pSrcDst, len);                                                  \
    }
SPECTRA(Pack, 32f)
SPECTRA(Pack, 64f)
SPECTRA(Perm, 32f)
SPECTRA(Perm, 64f)

ZelStatus zelsMulPackConj_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len)
{
    return spectrum<ComplexTimesConj>(Pack, pSrc, pSrcDst, pSrcDst, len);
}
ZelStatus zelsMulPackConj_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, int len)
{
    return spectrum<ComplexTimesConj>(Pack, pSrc, pSrcDst, pSrcDst, len);
}

// The scaled products are rounded down.
static ZelStatus spectrum(Layout layout, const Zel16s* src1, const Zel16s* src2, Zel16s* dst, int len, int scaleFactor)
{
    const auto run = [=](auto scale) {
        return spectrum(
            layout, src1, src2, dst, len,
            [=](Zel16s* d, auto* a, auto* b) {
                const auto op = [=](Int4 x, Int4 y) { return scale(product(x, y)); };
                mapQuads(d, 1, op, a, b);
            },
            [=](Zel16sc* d, size_t n, auto* a, auto* b) {
                const auto op = [=](Int4 x, Int4 y) { return scale(complexProduct(x, y)); };
                mapQuads<2>(realParts(d), n * 2, op, realParts(a), realParts(b));
            });
    };
    if (scaleFactor >= 0) return run([s = std::min(scaleFactor, 31)](Int4 x) { return x >> s; });
    return run([=](Int4 x) { return shiftedUp<Zel16s>(x, scaleFactor); });
}

#define SPECTRA_SCALED(layout)                                                                                         \
    ZelStatus zelsMul##layout##_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len,               \
                                        int scaleFactor)                                                               \
    {                                                                                                                  \
        return spectrum(layout, pSrc1, pSrc2, pDst, len, scaleFactor);                                                 \
    }                                                                                                                  \
    ZelStatus zelsMul##layout##_16s_ISfs(const Zel16s* pSrc, Zel16s* pSrcDst, int len, int scaleFactor)                \
    {                                                                                                                  \
        return spectrum(layout, pSrc, pSrcDst, pSrcDst, len, scaleFactor);                                             \
    }
SPECTRA_SCALED(Pack)
SPECTRA_SCALED(Perm)

} // namespace zel
