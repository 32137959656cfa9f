// The full linear convolution of two real vectors. The shorter one serves as the taps.
#include "corr/routes.h"

namespace zel {
namespace {
using namespace corr;

// The automatic choice needs both limits at once: 449 and 64 elements give 512 outputs and go by
// FFT, 448 and 64 give 511 and are summed directly. The first limit also sizes the stack arrays of
// the Zel16s sum below.
constexpr int fftFromOutputs = 512, fftFromTaps = 64;

bool convolvesByFft(int len1, int len2, int algType)
{
    // The sum is formed in 64 bits, since two int lengths can add up to more than an int holds.
    return takesFft(algType, int64_t(len1) + len2 - 1 >= fftFromOutputs && std::min(len1, len2) >= fftFromTaps);
}

// The last parameter is the scale factor, which has no effect here. For Zel16s the plain overload
// below wins over this template, and it has to be declared ahead of convolve to be found there.
template <class T>
void convolveDirectly(const T* x, size_t xLen, const T* taps, size_t tapsLen, T* y, int)
{
    slideOver(SlideTerm::convolution, x, xLen, taps, tapsLen, 0, y, xLen + tapsLen - 1);
}

// Piece by piece through the stack. Only the automatic choice leads here, and that leaves few taps.
void convolveDirectly(const Zel16s* x, size_t xLen, const Zel16s* taps, size_t tapsLen, Zel16s* y, int scaleFactor)
{
    // With fewer than 512 outputs and the taps no longer than x, 2 * tapsLen - 1 <= 511 leaves at
    // most 256 taps; with more outputs there are at most 63. Raising fftFromTaps above 257 would
    // break this bound.
    constexpr size_t mostTaps = fftFromOutputs / 2, piece = 1024;
    Zel32f wideTaps[mostTaps], samples[mostTaps + piece], sums[piece];
    widened(taps, tapsLen, wideTaps);
    const size_t n = xLen + tapsLen - 1;
    for (size_t at = 0; at < n; at += piece) {
        // A piece also needs the tapsLen - 1 samples before it, or as many as exist. With 100 taps
        // the second piece starts at 1024, has a history of 99 and reads from x[925].
        const size_t count = std::min(piece, n - at), history = std::min(at, tapsLen - 1);
        // In the tail, where `at` has passed the end of x, len shrinks but stays above zero,
        // because at - (tapsLen - 1) < xLen.
        const size_t from = at - history, len = std::min(at + count, xLen) - from;
        widened(x + from, len, samples);
        // The outputs before index `history` lack older samples or belong to the piece before, so
        // the sums start there.
        slideOver(SlideTerm::convolution, samples, len, wideTaps, tapsLen, ptrdiff_t(history), sums, count);
        narrow(sums, y + at, count, scaleFactor);
    }
}

// Without a buffer, the way by FFT allocates.
template <class T>
ZelStatus convolve(int variant, const T* x, int xLen, const T* taps, int tapsLen, T* y, int scaleFactor = 0,
                   int algType = zelAlgTypeAuto, Zel8u* pBuffer = nullptr)
{
    if (ZelStatus status = check(std::min(xLen, tapsLen), x, taps, y)) return status;
    if (!knownMethod(algType)) return zelErrAlgType;
    // Convolution is symmetric in its vectors, so they may change places. The bound on the stack
    // arrays of the Zel16s sum relies on this order.
    if (xLen < tapsLen) std::swap(x, taps), std::swap(xLen, tapsLen);
    if (!convolvesByFft(xLen, tapsLen, algType)) {
        convolveDirectly(x, xLen, taps, tapsLen, y, scaleFactor);
        return zelOk;
    }
    return FftMemory<Working<T>>(variant, orderFor(xLen, tapsLen)).run(pBuffer, [=](const auto& convolver) {
        // The spectrum's memory is handed over as room for the widened taps, and the taps must be
        // set before any samples are convolved.
        convolver.setTaps(widened(taps, tapsLen, convolver.spectrum), tapsLen);
        convolveByFft(convolver, x, xLen, tapsLen, 0, size_t(xLen) + tapsLen - 1,
                      [=](size_t at, const auto* sums, size_t count) { narrow(sums, y + at, count, scaleFactor); });
    });
}

ZelStatus bufferSize(int variant, int len1, int len2, ZelDataType dataType, int algType, int* pBufferSize)
{
    if (ZelStatus status = check(std::min(len1, len2), pBufferSize)) return status;
    if (!knownMethod(algType)) return zelErrAlgType;
    // The size follows the same choice by lengths and method that convolve makes. orderFor gets
    // the lengths as the caller ordered them, whereas convolve passes the longer first, so it has
    // to treat both alike.
    return byDataType(dataType, pBufferSize, [=](auto element) -> ZelStatus {
        using T = decltype(element);
        if (parts<T> == 1 && convolvesByFft(len1, len2, algType))
            return FftMemory<T>(variant, orderFor(len1, len2)).report(pBufferSize);
        // The direct sum uses no buffer, but the zelsConvolve forms refuse a null one, so real
        // types get a size other than 0.
        store(pBufferSize, parts<T> == 1 ? int(blockAlign) : 0);
        return parts<T> == 1 ? zelOk : zelErrDataType;
    });
}

} // namespace

#define CONV(name, T, variant)                                                                                         \
    ZelStatus name(const T* pSrc1, int src1Len, const T* pSrc2, int src2Len, T* pDst)                                  \
    {                                                                                                                  \
        return convolve(variant, pSrc1, src1Len, pSrc2, src2Len, pDst);                                                \
    }
CONV(zelsConv_32f, Zel32f, 0)
CONV(zelsConv_64f, Zel64f, 0)
CONV(zelsConv_64f_v1, Zel64f, 1)

ZelStatus zelsConv_16s_Sfs(const Zel16s* pSrc1, int src1Len, const Zel16s* pSrc2, int src2Len, Zel16s* pDst,
                           int scaleFactor)
{
    return convolve(1, pSrc1, src1Len, pSrc2, src2Len, pDst, scaleFactor);
}

// convolve would take a null buffer as leave to allocate, so it is refused first, even where the
// direct sum would not touch it.
#define CONVOLVE(name, T, variant)                                                                                     \
    ZelStatus name(const T* pSrc1, int src1Len, const T* pSrc2, int src2Len, T* pDst, int algType, Zel8u* pBuffer)     \
    {                                                                                                                  \
        if (!pBuffer) return zelErrNullPtr;                                                                            \
        return convolve(variant, pSrc1, src1Len, pSrc2, src2Len, pDst, 0, algType, pBuffer);                           \
    }
CONVOLVE(zelsConvolve_32f, Zel32f, 0)
CONVOLVE(zelsConvolve_32f_v1, Zel32f, 1)
CONVOLVE(zelsConvolve_64f, Zel64f, 0)
CONVOLVE(zelsConvolve_64f_v1, Zel64f, 1)

ZelStatus zelsConvolveGetBufferSize(int src1Len, int src2Len, ZelDataType dataType, int algType, int* pBufferSize)
{
    return bufferSize(0, src1Len, src2Len, dataType, algType, pBufferSize);
}
// The variant enters the FFT memory, so a size from here belongs to the _v1 calls.
ZelStatus zelsConvolveGetBufferSize_v1(int src1Len, int src2Len, ZelDataType dataType, int algType, int* pBufferSize)
{
    return bufferSize(1, src1Len, src2Len, dataType, algType, pBufferSize);
}

} // namespace zel
