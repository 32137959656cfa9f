// Products of half spectra of real signals.
#include "zelsp.h"

#include "frame/forms.h"
#include "frame/spectrum.h"

namespace zel {

// real(dst, src1, src2) writes the product of two reals, pairs(dst, n, src1, src2) those of n complex pairs.
template <class T, class Real, class Pairs>
static ZelStatus spectrum(Spectrum format, const T* src1, const T* src2, T* dst, int len, Real real, Pairs pairs)
{
    // A bad length has to stop here: size_t would turn a negative one into a huge count, and n - 1
    // below would wrap for 0.
    if (ZelStatus status = check(len, src1, src2, dst)) return status;
    // In this function the layouts differ only in where the pairs start and where the middle value
    // lies. The number of reals and pairs depends on n alone.
    const size_t n = size_t(len), first = firstPair(format, n);
    const auto realAt = [=](size_t i) { real(dst + i, src1 + i, src2 + i); };
    realAt(0);
    // Only an even length has a second value without an imaginary part.
    if (n % 2 == 0) realAt(middleValue(format, n));
    // Reals and pairs together fill the vector: 8 values are 2 reals and 3 pairs, 7 values are 1
    // real and 3 pairs. For 1 or 2 values the count of pairs is 0.
    pairs(complexPairs(dst + first), (n - 1) / 2, complexPairs(src1 + first), complexPairs(src2 + first));
    return zelOk;
}

template <class Op, class T>
static ZelStatus spectrum(Spectrum format, const T* src1, const T* src2, T* dst, int len)
{
    // Op reaches the pairs alone. A real number is its own conjugate, so the reals are simply
    // multiplied, whichever Op is given.
    return spectrum(
        format, src1, src2, dst, len, [](T* d, auto* a, auto* b) { store(d, load(a) * load(b)); },
        [](auto* d, size_t n, auto* a, auto* b) { map(d, n, Op(), a, b); });
}

#define SPECTRA(name, inPlace, T, format)                                                                              \
    ZelStatus name(const T* pSrc1, const T* pSrc2, T* pDst, int len)                                                   \
    {                                                                                                                  \
        return spectrum<ComplexTimes>(format, pSrc1, pSrc2, pDst, len);                                                \
    }                                                                                                                  \
    ZelStatus inPlace(const T* pSrc, T* pSrcDst, int len) { return name(pSrc, pSrcDst, pSrcDst, len); }
SPECTRA(zelsMulPack_32f, zelsMulPack_32f_I, Zel32f, Spectrum::pack)
SPECTRA(zelsMulPack_64f, zelsMulPack_64f_I, Zel64f, Spectrum::pack)
SPECTRA(zelsMulPerm_32f, zelsMulPerm_32f_I, Zel32f, Spectrum::perm)
SPECTRA(zelsMulPerm_64f, zelsMulPerm_64f_I, Zel64f, Spectrum::perm)

ZelStatus zelsMulPackConj_32f_I(const Zel32f* pSrc, Zel32f* pSrcDst, int len)
{
    // Unlike in the plain product, the order of the operands counts: exchanging them would give
    // the conjugate of each pair's product.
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
    // The scaling is a parameter so that both directions share the code of the products, while the
    // direction is chosen once per call and not per element.
    const auto run = [=](auto scale) {
        return spectrum(
            format, src1, src2, dst, len,
            [=](Zel16s* d, auto* a, auto* b) {
                const auto op = [=](Int4 x, Int4 y) { return scale(product(x, y)); };
                mapQuads(d, 1, op, a, b);
            },
            [=](Zel16sc* d, size_t n, auto* a, auto* b) {
                const auto op = [=](Int4 x, Int4 y) { return scale(complexProduct(x, y)); };
                // The n pairs are passed as n * 2 reals, so the four numbers of an Int4 are two
                // complex ones.
                mapQuads<2>(realParts(d), n * 2, op, realParts(a), realParts(b));
            });
    };
    // A shift by 32 or more is undefined for 32-bit numbers, and 31 already leaves nothing but the
    // sign: 0 or -1. Rounding down shows in negative products: -7 with a factor of 1 becomes -4,
    // not -3.
    if (scaleFactor >= 0) return run([s = std::min(scaleFactor, 31)](Int4 x) { return x >> s; });
    return run([=](Int4 x) { return shiftedUp<Zel16s>(x, scaleFactor); });
}

#define SPECTRA_SCALED(name, inPlace, format)                                                                          \
    ZelStatus name(const Zel16s* pSrc1, const Zel16s* pSrc2, Zel16s* pDst, int len, int scaleFactor)                   \
    {                                                                                                                  \
        return spectrum(format, pSrc1, pSrc2, pDst, len, scaleFactor);                                                 \
    }                                                                                                                  \
    ZelStatus inPlace(const Zel16s* pSrc, Zel16s* pSrcDst, int len, int scaleFactor)                                   \
    {                                                                                                                  \
        return name(pSrc, pSrcDst, pSrcDst, len, scaleFactor);                                                         \
    }
SPECTRA_SCALED(zelsMulPack_16s_Sfs, zelsMulPack_16s_ISfs, Spectrum::pack)
SPECTRA_SCALED(zelsMulPerm_16s_Sfs, zelsMulPerm_16s_ISfs, Spectrum::perm)

} // namespace zel
