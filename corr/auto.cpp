// Autocorrelation: r(lag) = the sum of conj(x[m]) * x[m + lag], for the lags from 0 on.
#include "corr/lags.h"

namespace zel {
namespace {
using namespace corr;

// The number of lags from which the automatic choice goes by FFT. It is also the size of the array
// for 16s sums in correlate().
template <class T>
constexpr int fftFromLags = byType<T>(856, 856, 152, 368);

template <class T>
bool byFft(int lags, int algType)
{
    // correlate() and bufferSize() both decide here, so a size is reported for the way that is
    // then taken. Apart from algType only the lags count, not the length of the vector.
    return takesFft(algType, lags >= fftFromLags<T>);
}

// With twice the length nothing wraps around. The reported size has room for a second complex array, which isn't used.
template <class T>
FftMemory<T> memoryFor(int variant, int len)
{
    // The last lag is at most len - 1, so 2 * len points keep the lags of either sign apart. The
    // product is taken in 64 bits because an int would overflow from len = 2^30 on.
    return FftMemory<T>(variant, orderFor(2 * int64_t(len)), parts<T>);
}

// The inverse transform of the power spectrum, in the convolver's block.
template <class S, class T>
void correlateByFft(const FftConvolver<T>& convolver, const S* x, int len)
{
    T* block = convolver.block;
    // The arguments are evaluated from the inside out: widen, pad, transform. All three steps are
    // given the same block.
    convolver.forward(convolver.padded(widened(x, len, block), len, block), block);
    if constexpr (parts<T> == 2) {
        map(block, convolver.length(), ComplexTimesConj(), block, block);
    } else {
        // These two share the place of one complex number but belong to different frequencies. As
        // a pair, 3 and 4 would give 25 and 0 instead of 9 and 16.
        block[0] *= block[0], block[1] *= block[1]; // the two real values
        auto* pairs = complexPairs(block + 2);
        // The first two reals are done, which leaves length / 2 - 1 pairs: 7 for a length of 16.
        map(pairs, convolver.length() / 2 - 1, ComplexTimesConj(), pairs, pairs);
    }
    convolver.inverse(block, block);
}

// Few lags are summed precisely: whoever asks for the energy of a long vector relies on it.
template <class T>
void correlateDirectly(const T* x, int len, T* y, int lags)
{
    // Both limits must be reached; a short vector is summed precisely even if all its lags are
    // wanted.
    if (len >= byType<T>(7, 7, 3, 3) && lags >= byType<T>(6, 4, 3, 3))
        return slideOver(SlideTerm::correlation, x, len, x, len, 0, y, lags);
    preciseLags(x, len, x, len, 0, lags, y);
}
void correlateDirectly(const Zel16s* x, int len, Zel32f* y, int lags)
{
    // lag stays below len because correlate() caps the lags, so each sum has at least one product:
    // with len = 5, lag 4 has exactly one.
    for (int lag = 0; lag < lags; ++lag) y[lag] = Zel32f(exactSum(x, x + lag, len - lag));
}

// Factor is the precision of the biased form's 1 / len. Without a buffer, the way by FFT allocates.
template <class Factor = Zel32f, class T>
ZelStatus correlate(int variant, const T* x, int len, T* y, int dstLen, int algType, int scaleFactor = 0,
                    Zel8u* pBuffer = nullptr)
{
    if (ZelStatus status = check(std::min(len, dstLen), x, y)) return status;
    if (!knownMethod(algType)) return zelErrAlgType;
    // From lag len on no products are left, so those elements of y are only set to 0.
    const int lags = std::min(len, dstLen);
    // Completes the sums on either way. Normalising comes before narrow(), so 16s results are
    // scaled and narrowed only once, from the normalised values.
    const auto finish = [=](Working<T>* sums) {
        // With Factor = Zel32f the reciprocal is rounded to single precision even for sums in
        // double precision.
        if (normOf(algType) == zelAlgTypeNormBiased) multiplyBy(1 / Factor(len), sums, lags);
        // The count starts at len and falls by one per lag, as the number of products does: 5, 4,
        // 3 for len = 5. It doesn't reach 0, since lags is at most len.
        if (normOf(algType) == zelAlgTypeNormUnbiased) divideByCounts(len, -1, sums, lags);
        // Sums made directly in y are already in place. scaleFactor takes effect only here, and
        // only the 16s forms pass one other than 0.
        if (static_cast<void*>(sums) != y) narrow(sums, y, lags, scaleFactor);
        zeroBytes(y + lags, size_t(dstLen - lags) * sizeof(T));
    };
    if (byFft<T>(lags, algType)) {
        // finish() has to run inside the callback, because the block belongs to the memory that
        // run() provides.
        const ZelStatus status = memoryFor<Working<T>>(variant, len).run(pBuffer, [=](const auto& convolver) {
            correlateByFft(convolver, x, len);
            finish(convolver.block);
        });
        if (status != zelOk) return status;
    } else if constexpr (std::is_same_v<T, Zel16s>) { // which only the automatic choice leads to
        // Large enough only because byFft() has turned down this many lags. A 16s form that could
        // demand the direct way would write past the end.
        Zel32f sums[fftFromLags<T>];
        correlateDirectly(x, len, sums, lags);
        finish(sums);
    } else {
        correlateDirectly(x, len, y, lags);
        finish(y);
    }
    // An unknown norm matches neither case in finish(), so y holds the plain sums when this error
    // is returned.
    return knownNorm(algType) ? zelOk : zelErrAlgType;
}

ZelStatus bufferSize(int variant, int len, int dstLen, ZelDataType dataType, int algType, int* pBufferSize)
{
    if (ZelStatus status = check(std::min(len, dstLen), pBufferSize)) return status;
    if (!knownNorm(algType) || !knownMethod(algType)) return zelErrAlgType;
    // Stands when no FFT is needed. It isn't 0, so the caller still has a buffer to pass to the
    // forms that refuse a null pointer.
    store(pBufferSize, int(blockAlign));
    return byDataType(dataType, pBufferSize, [=](auto element) {
        using T = decltype(element);
        return byFft<T>(std::min(len, dstLen), algType) ? memoryFor<T>(variant, len).report(pBufferSize) : zelOk;
    });
}

} // namespace

// The variant matters only to the memory of the FFT; the direct way ignores it. No buffer is
// passed, so the way by FFT allocates.
#define AUTO(name, T, norm, variant)                                                                                   \
    ZelStatus name(const T* pSrc, int srcLen, T* pDst, int dstLen)                                                     \
    {                                                                                                                  \
        return correlate(variant, pSrc, srcLen, pDst, dstLen, norm);                                                   \
    }
AUTO(zelsAutoCorr_32f, Zel32f, 0, 0)
AUTO(zelsAutoCorr_64f, Zel64f, 0, 1)
AUTO(zelsAutoCorr_32fc, Zel32fc, 0, 0)
AUTO(zelsAutoCorr_64fc, Zel64fc, 0, 1)
AUTO(zelsAutoCorr_NormA_32f, Zel32f, zelAlgTypeNormBiased, 1)
AUTO(zelsAutoCorr_NormA_64f, Zel64f, zelAlgTypeNormBiased, 1)
AUTO(zelsAutoCorr_NormA_32fc, Zel32fc, zelAlgTypeNormBiased, 1)
AUTO(zelsAutoCorr_NormA_64fc, Zel64fc, zelAlgTypeNormBiased, 0)
AUTO(zelsAutoCorr_NormB_32f, Zel32f, zelAlgTypeNormUnbiased, 0)
AUTO(zelsAutoCorr_NormB_64f, Zel64f, zelAlgTypeNormUnbiased, 1)
AUTO(zelsAutoCorr_NormB_32fc, Zel32fc, zelAlgTypeNormUnbiased, 1)
AUTO(zelsAutoCorr_NormB_64fc, Zel64fc, zelAlgTypeNormUnbiased, 1)

ZelStatus zelsAutoCorr_16s_Sfs(const Zel16s* pSrc, int srcLen, Zel16s* pDst, int dstLen, int scaleFactor)
{
    // correlate() checks again, but the zeros below are written before it is called.
    if (ZelStatus status = check(std::min(srcLen, dstLen), pSrc, pDst)) return status;
    // This form alone has its zeros also after a failure.
    const int lags = std::min(srcLen, dstLen);
    zeroBytes(pDst + lags, size_t(dstLen - lags) * sizeof(Zel16s));
    // Gets lags as the length of pDst, so finish() has no zeros left to write. With srcLen = 4 and
    // dstLen = 10, elements 4 to 9 are cleared above and correlate() sees 4.
    return correlate(1, pSrc, srcLen, pDst, lags, zelAlgTypeAuto, scaleFactor);
}
ZelStatus zelsAutoCorr_NormA_16s_Sfs(const Zel16s* pSrc, int srcLen, Zel16s* pDst, int dstLen, int scaleFactor)
{
    return correlate(1, pSrc, srcLen, pDst, dstLen, zelAlgTypeNormBiased, scaleFactor);
}
ZelStatus zelsAutoCorr_NormB_16s_Sfs(const Zel16s* pSrc, int srcLen, Zel16s* pDst, int dstLen, int scaleFactor)
{
    return correlate(0, pSrc, srcLen, pDst, dstLen, zelAlgTypeNormUnbiased, scaleFactor);
}

// The pointer is tested here because correlate() takes null as the wish to allocate. A buffer is
// required even if the direct way is taken.
#define AUTO_NORM(name, T, Factor, variant)                                                                            \
    ZelStatus name(const T* pSrc, int srcLen, T* pDst, int dstLen, int algType, Zel8u* pBuffer)                        \
    {                                                                                                                  \
        if (!pBuffer) return zelErrNullPtr;                                                                            \
        return correlate<Factor>(variant, pSrc, srcLen, pDst, dstLen, algType, 0, pBuffer);                            \
    }
AUTO_NORM(zelsAutoCorrNorm_32f, Zel32f, Zel32f, 0)
AUTO_NORM(zelsAutoCorrNorm_32f_v1, Zel32f, Zel32f, 1)
AUTO_NORM(zelsAutoCorrNorm_64f, Zel64f, Zel32f, 0)
AUTO_NORM(zelsAutoCorrNorm_64f_v1, Zel64f, Zel32f, 1)
AUTO_NORM(zelsAutoCorrNorm_32fc, Zel32fc, Zel32f, 0)
AUTO_NORM(zelsAutoCorrNorm_32fc_v1, Zel32fc, Zel32f, 1)
AUTO_NORM(zelsAutoCorrNorm_64fc, Zel64fc, Zel64f, 0)
AUTO_NORM(zelsAutoCorrNorm_64fc_v1, Zel64fc, Zel64f, 1)

ZelStatus zelsAutoCorrNormGetBufferSize(int srcLen, int dstLen, ZelDataType dataType, int algType, int* pBufferSize)
{
    // The variant must be that of the function which gets the buffer: 0 here, 1 for the names with
    // _v1.
    return bufferSize(0, srcLen, dstLen, dataType, algType, pBufferSize);
}
ZelStatus zelsAutoCorrNormGetBufferSize_v1(int srcLen, int dstLen, ZelDataType dataType, int algType, int* pBufferSize)
{
    return bufferSize(1, srcLen, dstLen, dataType, algType, pBufferSize);
}

} // namespace zel
