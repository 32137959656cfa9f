// Cross-correlation: r(lag) = the sum of conj(a[m]) * b[m + lag], for a window of lags.
//
// The shorter vector slides along the longer one. Where that is b, the lags come out in falling order and are turned
// around afterwards.
#include "corr/lags.h"

namespace zel {
namespace {
using namespace corr;

// The lags of a window at which the vectors overlap.
struct Lags {
    int aLen, bLen;
    int skipped; // outputs before them
    // Output skipped + i belongs to lag first + i, for i below count.
    int count;
    int first;

    // The vectors overlap at the lags from 1 - aLen to bLen - 1. For lengths 3 and 5, ten outputs
    // and lowLag -4, first is -2, skipped 2 and count 7: lags -2 to 4, with one zero left over at
    // the end.
    Lags(int aLen, int bLen, int dstLen, int lowLag) : aLen(aLen), bLen(bLen), first(std::max(lowLag, 1 - aLen))
    {
        // The differences are taken in 64 bits because lowLag may be any int. A window wholly
        // below the overlap gets skipped == dstLen, and one wholly above it a negative difference
        // that is clamped to count 0.
        skipped = int(std::min<int64_t>(int64_t(first) - lowLag, dstLen));
        count = int(std::clamp<int64_t>(int64_t(bLen) - first, 0, dstLen - skipped));
    }

    int shorter() const { return std::min(aLen, bLen); }
    int longer() const { return std::max(aLen, bLen); }
    // Holds for lags with an overlap only. A negative lag drops the first -lag elements of a, a
    // positive one the first lag elements of b; the other vector's length caps the rest.
    int terms(int lag) const { return lag < 0 ? std::min(aLen + lag, bLen) : std::min(bLen - lag, aLen); }

    // How many of them lie below a lag.
    int below(int64_t lag) const { return int(std::clamp<int64_t>(lag - first, 0, count)); }
    // The vectors overlap in full from the one lag to the other.
    int firstFull() const { return std::min(0, bLen - aLen); }
    // Lengths 3 and 5 overlap in full at lags 0 to 2, lengths 5 and 3 at -2 to 0, and equal
    // lengths at 0 alone.
    int lastFull() const { return std::max(0, bLen - aLen); }

    // The computation and the buffer size both ask this function, so they agree as long as they
    // get the same window, lengths and method.
    template <class T>
    bool byFft(int algType) const
    {
        // The shorter length is weighted by the share of outputs wanted. 1024 lags of 512 against
        // 1024 elements give 512, which reaches the 384 of Zel32f; 1000 lags of 100 against 1000
        // give 100 and do not. Floats keep the product from overflowing an int.
        return takesFft(algType, float(count) * float(shorter()) / float(longer()) >= byType<T>(384, 512, 256, 512));
    }

    // Gives the other outputs their zeros, and tells where these go.
    template <class D>
    D* clearAround(D* dst, int dstLen) const
    {
        // skipped + count never exceeds dstLen, so the two stretches of zeros and the lags between
        // them fill dst exactly.
        zeroBytes(dst, size_t(skipped) * sizeof(D));
        zeroBytes(dst + skipped + count, size_t(dstLen - skipped - count) * sizeof(D));
        return dst + skipped;
    }
};

void flip(Zel32f* x, int n) { zelsFlip_32f_I(x, n); }
void flip(Zel64f* x, int n) { zelsFlip_64f_I(x, n); }
void flip(Zel32fc* x, int n) { zelsFlip_32fc_I(x, n); }
void flip(Zel64fc* x, int n) { zelsFlip_64fc_I(x, n); }

// Real elements are their own conjugates, so a plain flip does for them.
void conjugateFlip(const Zel32f* src, Zel32f* dst, int n) { zelsFlip_32f(src, dst, n); }
void conjugateFlip(const Zel64f* src, Zel64f* dst, int n) { zelsFlip_64f(src, dst, n); }
void conjugateFlip(const Zel32fc* src, Zel32fc* dst, int n) { zelsConjFlip_32fc(src, dst, n); }
void conjugateFlip(const Zel64fc* src, Zel64fc* dst, int n) { zelsConjFlip_64fc(src, dst, n); }

// Splits the lags into [0, from), [from, to) and [to, count): the outer runs go to preciseLags,
// the middle one to slideOver. A run at either end that is not short joins the middle.
template <class T>
void correlateDirectly(const T* a, const T* b, const Lags& lags, T* y)
{
    // The run of lags with a growing overlap, and that with a shrinking one, are summed precisely if they are short.
    const auto isShort = [&](int outputs, int longestAt) {
        // A run is short if it has few outputs or if even its longest overlap has few terms. An
        // empty run passes the first test, so terms is not asked about a lag outside the window.
        return outputs < byType<T>(6, 4, 4, 3) || lags.terms(lags.first + longestAt) < byType<T>(7, 7, 4, 3);
    };
    // below leaves out the lag it is given, so the last full lag counts with the shrinking run.
    // Lengths 3 and 5 with lags -2 to 4 give growing = 2 and shrinkingFrom = 4; both runs are
    // short for Zel32f, and lags 0 and 1 remain for slideOver.
    const int growing = lags.below(lags.firstFull()), shrinkingFrom = lags.below(lags.lastFull());
    const int from = isShort(growing, growing - 1) ? growing : 0;
    const int to = isShort(lags.count - shrinkingFrom, shrinkingFrom) ? shrinkingFrom : lags.count;
    // The flag matters for complex elements only: in growing lags the imaginary part takes off its
    // product before adding the other, in shrinking ones after. Changing it can change the
    // rounding.
    preciseLags(a, lags.aLen, b, lags.bLen, lags.first, from, y, true);
    preciseLags(a, lags.aLen, b, lags.bLen, lags.first + to, lags.count - to, y + to);
    // Happens for instance with equal lengths and two short runs, which then meet at lag 0.
    if (from == to) return;

    if (lags.aLen <= lags.bLen) {
        slideOver(SlideTerm::correlation, b, lags.bLen, a, lags.aLen, lags.first + from, y + from, to - from);
    } else {
        // With b sliding along a, lag l becomes offset -l. For lags -2 to 0 the slide starts at 0
        // and yields lags 0, -1, -2, which the flip puts in rising order. The conjugate is left to
        // the slide term, so a plain flip is enough.
        const int lastLag = lags.first + (to - 1);
        slideOver(SlideTerm::conjugateCorrelation, a, lags.aLen, b, lags.bLen, -lastLag, y + from, to - from);
        flip(y + from, to - from);
    }
}

// A correlation is the convolution with the shorter vector reversed and conjugated.
template <class T>
void correlateByFft(const FftConvolver<T>& convolver, const T* a, const T* b, const Lags& lags, T* y)
{
    // As in the direct way, the longer vector has to be the one that is run over. Exchanging them
    // gives the conjugate of r at the negated lag, which is undone as the sums are stored.
    const bool exchanged = lags.aLen > lags.bLen;
    conjugateFlip(exchanged ? b : a, convolver.spectrum, lags.shorter());
    convolver.setTaps(convolver.spectrum, lags.shorter());
    // Offsets rise while lags fall after an exchange, so the lowest offset is the negated highest
    // lag.
    const int64_t lowest = exchanged ? -(int64_t(lags.first) + lags.count - 1) : lags.first;
    // Offset l is output l + shorter - 1 of the convolution. This cannot be negative, since the
    // lags were cut to the overlap: for lengths 3 and 5, lag -2 is output 0.
    convolveByFft(convolver, exchanged ? a : b, lags.longer(), lags.shorter(), size_t(lowest + lags.shorter() - 1),
                  lags.count, [&](size_t at, const T* sums, size_t count) {
                      // Pieces are mirrored as a whole too: of 10 lags, the first piece of 4 sums
                      // lands reversed in y[6] to y[9].
                      if (exchanged)
                          conjugateFlip(sums, y + (lags.count - at - count), int(count));
                      else
                          copyBytes(sums, y + at, count * sizeof(T));
                  });
}

// One place for the order of the transform, so that the run, the check for a missing buffer and
// the reported size rest on the same memory.
template <class T>
FftMemory<T> memoryFor(int variant, const Lags& lags)
{
    return FftMemory<T>(variant, orderFor(lags.aLen, lags.bLen));
}

// Without a buffer, the way by FFT allocates.
template <class T>
ZelStatus correlate(int variant, const T* a, const T* b, const Lags& lags, T* y, int algType = zelAlgTypeAuto,
                    Zel8u* pBuffer = nullptr)
{
    if (lags.byFft<T>(algType))
        return memoryFor<T>(variant, lags).run(pBuffer, [&](const auto& fft) { correlateByFft(fft, a, b, lags, y); });
    correlateDirectly(a, b, lags, y);
    return zelOk;
}

// Expects the raw sums of all lags in y. Biased divides each by the shorter length, unbiased by
// its own number of terms.
template <class T>
ZelStatus normalize(int norm, const Lags& lags, T* y)
{
    const Part<T> factor = 1 / Part<T>(lags.shorter());
    if (norm == zelAlgTypeNormBiased) multiplyBy(factor, y, lags.count);
    if (norm == zelAlgTypeNormUnbiased) {
        // Here the last full lag counts as full, hence the + 1. Lengths 3 and 5 with lags -2 to 4
        // give from = 2 and to = 5: the divisors are 1, 2, then 3 three times, then 2, 1.
        const int from = lags.below(lags.firstFull()), to = lags.below(lags.lastFull() + 1);
        divideByCounts(lags.terms(lags.first), 1, y, from);
        multiplyBy(factor, y + from, to - from);
        divideByCounts(lags.terms(lags.first + to), -1, y + to, lags.count - to);
    }
    return knownNorm(norm) ? zelOk : zelErrAlgType;
}

// The checks and the zeros of every form; job(lags, y) gives the other outputs, if there are any.
template <class T, class D, class Job>
ZelStatus withLags(const T* a, int aLen, const T* b, int bLen, D* dst, int dstLen, int lowLag, int algType, Job job)
{
    // Nothing is written to dst until the arguments have passed.
    if (ZelStatus status = check(std::min({aLen, bLen, dstLen}), a, b, dst)) return status;
    if (!knownMethod(algType)) return zelErrAlgType;
    const Lags lags(aLen, bLen, dstLen, lowLag);
    // The zeros go out before the job reads a and b, so dst must not share memory with them.
    D* y = lags.clearAround(dst, dstLen);
    // A job can count on at least one lag; without any, dst is all zeros and the call succeeds.
    return lags.count > 0 ? job(lags, y) : zelOk;
}

template <class T>
ZelStatus correlateInBuffer(int variant, const T* a, const T* b, const Lags& lags, T* y, int algType, Zel8u* pBuffer)
{
    // correlate would allocate if it got no buffer, so that case is stopped here. An order whose
    // size cannot be reported takes precedence over the null pointer. The direct way accepts null.
    if (!pBuffer && lags.byFft<T>(algType))
        return memoryFor<T>(variant, lags).reportable() ? zelErrNullPtr : zelErrFftOrder;
    if (ZelStatus status = correlate(variant, a, b, lags, y, algType, pBuffer)) return status;
    return normalize(normOf(algType), lags, y);
}

ZelStatus bufferSize(int variant, int aLen, int bLen, int dstLen, int lowLag, ZelDataType dataType, int algType,
                     int* pBufferSize)
{
    if (ZelStatus status = check(std::min({aLen, bLen, dstLen}), pBufferSize)) return status;
    if (!knownNorm(algType) || !knownMethod(algType)) return zelErrAlgType;
    const Lags lags(aLen, bLen, dstLen, lowLag);
    // The direct way needs no memory, so 0 stands unless the FFT reports its own size.
    store(pBufferSize, 0);
    return byDataType(dataType, pBufferSize, [&](auto element) {
        using T = decltype(element);
        return lags.byFft<T>(algType) ? memoryFor<T>(variant, lags).report(pBufferSize) : zelOk;
    });
}

} // namespace

// These forms leave the method to the automatic choice, pass no buffer and return the plain sums.
#define CROSS(name, T, variant)                                                                                        \
    ZelStatus name(const T* pSrc1, int src1Len, const T* pSrc2, int src2Len, T* pDst, int dstLen, int lowLag)          \
    {                                                                                                                  \
        return withLags(pSrc1, src1Len, pSrc2, src2Len, pDst, dstLen, lowLag, zelAlgTypeAuto,                          \
                        [=](const Lags& lags, T* y) { return correlate(variant, pSrc1, pSrc2, lags, y); });            \
    }
CROSS(zelsCrossCorr_32f, Zel32f, 1)
CROSS(zelsCrossCorr_64f, Zel64f, 1)
CROSS(zelsCrossCorr_32fc, Zel32fc, 0)
CROSS(zelsCrossCorr_64fc, Zel64fc, 1)

ZelStatus zelsCrossCorr_16s_Sfs(const Zel16s* pSrc1, int src1Len, const Zel16s* pSrc2, int src2Len, Zel16s* pDst,
                                int dstLen, int lowLag, int scaleFactor)
{
    const auto job = [=](const Lags& lags, Zel16s* y) -> ZelStatus {
        // One allocation holds both widened inputs and the sums, end to end: a, then b, then one
        // float per lag. Its size is added up in 64 bits.
        const WorkBuffer buffer((int64_t(src1Len) + src2Len + lags.count) * int64_t(sizeof(Zel32f)));
        if (buffer.failed) return zelErrMemAlloc;
        Zel32f *a = areaAt<Zel32f>(buffer.data, 0), *b = a + src1Len, *sums = b + src2Len;
        const ZelStatus status = correlate(1, widened(pSrc1, src1Len, a), widened(pSrc2, src2Len, b), lags, sums);
        // After a failure the lags in y are left unwritten, though the zeros around them are in
        // place.
        if (status == zelOk) narrow(sums, y, lags.count, scaleFactor);
        return status;
    };
    return withLags(pSrc1, src1Len, pSrc2, src2Len, pDst, dstLen, lowLag, zelAlgTypeAuto, job);
}

ZelStatus zelsCrossCorr_16s64s(const Zel16s* pSrc1, int src1Len, const Zel16s* pSrc2, int src2Len, Zel64s* pDst,
                               int dstLen, int lowLag)
{
    const auto job = [=](const Lags& lags, Zel64s* y) {
        // Lag -2 pairs pSrc1[2] with pSrc2[0], lag 2 pairs pSrc1[0] with pSrc2[2]. A product is at
        // most 2^30 in size and there are fewer than 2^31 of them, so a sum fits in 64 bits.
        for (int i = 0, lag = lags.first; i < lags.count; ++i, ++lag)
            store(y + i, exactSum(pSrc1 + std::max(-lag, 0), pSrc2 + std::max(lag, 0), size_t(lags.terms(lag))));
        return zelOk;
    };
    return withLags(pSrc1, src1Len, pSrc2, src2Len, pDst, dstLen, lowLag, zelAlgTypeAuto, job);
}

// algType carries both the method and the normalisation; withLags checks the method, normalize the
// other.
#define CROSS_NORM(name, T, variant)                                                                                   \
    ZelStatus name(const T* pSrc1, int src1Len, const T* pSrc2, int src2Len, T* pDst, int dstLen, int lowLag,          \
                   int algType, Zel8u* pBuffer)                                                                        \
    {                                                                                                                  \
        return withLags(pSrc1, src1Len, pSrc2, src2Len, pDst, dstLen, lowLag, algType, [=](const Lags& lags, T* y) {   \
            return correlateInBuffer(variant, pSrc1, pSrc2, lags, y, algType, pBuffer);                                \
        });                                                                                                            \
    }
CROSS_NORM(zelsCrossCorrNorm_32f, Zel32f, 0)
CROSS_NORM(zelsCrossCorrNorm_32f_v1, Zel32f, 1)
CROSS_NORM(zelsCrossCorrNorm_64f, Zel64f, 0)
CROSS_NORM(zelsCrossCorrNorm_64f_v1, Zel64f, 1)
CROSS_NORM(zelsCrossCorrNorm_32fc, Zel32fc, 0)
CROSS_NORM(zelsCrossCorrNorm_32fc_v1, Zel32fc, 1)
CROSS_NORM(zelsCrossCorrNorm_64fc, Zel64fc, 0)
CROSS_NORM(zelsCrossCorrNorm_64fc_v1, Zel64fc, 1)

ZelStatus zelsCrossCorrNormGetBufferSize(int src1Len, int src2Len, int dstLen, int lowLag, ZelDataType dataType,
                                         int algType, int* pBufferSize)
{
    // The window is part of the question, because its number of lags helps to decide between the
    // two ways. Ask with the dstLen and lowLag of the later call.
    return bufferSize(0, src1Len, src2Len, dstLen, lowLag, dataType, algType, pBufferSize);
}
ZelStatus zelsCrossCorrNormGetBufferSize_v1(int src1Len, int src2Len, int dstLen, int lowLag, ZelDataType dataType,
                                            int algType, int* pBufferSize)
{
    return bufferSize(1, src1Len, src2Len, dstLen, lowLag, dataType, algType, pBufferSize);
}

} // namespace zel
