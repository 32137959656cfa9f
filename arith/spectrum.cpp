// Products of half spectra of real signals.
#include "zelsp.h"

#include "frame/forms.h"
#include "frame/spectrum.h"

namespace zel {

// real(dst, src1, src2) writes the product of two reals, pairs(dst, n, src1, src2) those of n complex pairs.
template <class T, class Real, class Pairs>
static ZelStatus spectrum(Spectrum format, const T* src1, const T* src2, T* dst, int len, Real real, Pairs pairs)
{
    if (ZelStatus status = check(len, src1, src2, dst)) return status;
    const size_t n = size_t(len), first = firstPair(format, n);
    const auto realAt = [=](size_t i) { real(dst + i, src1 + i, src2 + i); };
    realAt(0);
    if (n % 2 == 0) realAt(middleValue(format, n));
    pairs(complexPairs(dst + first), (n - 1) / 2, complexPairs(src1 + first), complexPairs(src2 + first));
    return zelOk;
}

template <class Op, class T>
static ZelStatus spectrum(Spectrum format, const T* src1, const T* src2, T* dst, int len)
{
    return spectrum(
        format, src1, src2, dst, len, [](T* d, auto* a, auto* b) { store(d, load(a) * load(b)); },
        [](auto* d, size_t n, auto* a, auto* b) { map(d, n, Op(), a, b); });
}

#define SPECTRA(name, format, type)                                                                                    \
    ZelStatus zelsMul##name##_##type(const Zel##type* pSrc1, const Zel##type* pSrc2, Zel##type* pDst, int len)         \
    {                                                                                                                  \
        return spectrum<ComplexTimes>(Spectrum::format, pSrc1, pSrc2, pDst, len);                                      \
    }                                                                                                                  \
    ZelStatus zelsMul##name##_##type##_I(const Zel##type* pSrc, Zel##type* pSrcDst, int len)                           \
    {                                                                                                                  \
        return zelsMul##name##_##type(pSrc, pSrcDst, pSrcDst, len);                                                    \
    }
SPECTRA(Pack, pack, 32f)
SPECTRA(Pack, pack, 64f)
SPECTRA(Perm, perm, 32f)
SPECTRA(Perm, perm, 64f)

ZelStatus zelsMulPackConj_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len)
{
    return spectrum<ComplexTimesConj>(Spectrum::pack, pSrc, pSrcDst, pSrcDst, len);
}
ZelStatus zelsMulPackConj_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, int len)
{
    return spectrum<ComplexTimesConj>(Spectrum::pack, pSrc, pSrcDst, pSrcDst, len);
}

// The scaled products are rounded down.
static ZelStatus spectrum(Spectrum format, const Zel16s* src1, const Zel16s* src2, Zel16s* dst, int len,
                          int scaleFactor)
{
    const auto run = [=](auto scale) {
        return spectrum(
            format, src1, src2, dst, len,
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

#define SPECTRA_SCALED(name, format)                                                                                   \
    ZelStatus zelsMul##name##_16s_Sfs(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len,                 \
                                      int scaleFactor)                                                                 \
    {                                                                                                                  \
        return spectrum(Spectrum::format, pSrc1, pSrc2, pDst, len, scaleFactor);                                       \
    }                                                                                                                  \
    ZelStatus zelsMul##name##_16s_ISfs(const Zel16s* pSrc, Zel16s* pSrcDst, int len, int scaleFactor)                  \
    {                                                                                                                  \
        return spectrum(Spectrum::format, pSrc, pSrcDst, pSrcDst, len, scaleFactor);                                   \
    }
SPECTRA_SCALED(Pack, pack)
SPECTRA_SCALED(Perm, perm)

} // namespace zel
