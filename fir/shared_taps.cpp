// The single-rate filter whose record holds only the taps, so that threads can share it.
#include "fir/line.h"
#include "frame/forms.h"
#include "simd/slide.h"
#include "zelsp/fir.h"

namespace zel {
namespace {

using namespace fir;

// It lies at any address, with the taps behind it as they were given, and then reversed.
struct __attribute__((packed)) SpecRecord {
    Offset taps;
    Zel32s tapsLen;
    Offset reversedTaps;
    // Part of sizeof(SpecRecord), so its length moves the taps and changes the size that getSize()
    // reports.
    Zel8u reserved[92];
};

// Elements of the work buffer, which is the line.
template <class T>
constexpr int64_t lineLength(int64_t tapsLen)
{
    // For 32 float taps this is 128 - 2 + 1024 = 1150 elements. filter() keeps 31 of them for the
    // history and leaves 1119 for new input.
    return 4 * tapsLen - 2 + 4096 / int(sizeof(T));
}

template <class T>
ZelStatus getSize(int64_t tapsLen, int* pSpecSize, int* pBufSize)
{
    constexpr int64_t element = sizeof(T);
    if (!pSpecSize || !pBufSize) return zelErrNullPtr;
    // Only the buffer is tested. The record holds two copies of the taps, while the buffer has
    // room for almost four and another 4096 bytes, so it is the larger of the two.
    if (!fitsInt(lineLength<T>(tapsLen) * element)) return zelErrSize;
    store(pSpecSize, int(sizeof(SpecRecord) + 2 * tapsLen * element));
    store(pBufSize, int(lineLength<T>(tapsLen) * element));
    return zelOk;
}

template <class T>
ZelStatus init(const T* pTaps, int tapsLen, int algType, void* pSpec)
{
    if (tapsLen < 1) return zelErrSize;
    if (!pTaps || !pSpec) return zelErrNullPtr;
    // The type is only tested for its range. It isn't stored and doesn't change how filter() runs.
    if (algType < zelAlgTypeAuto || algType > zelAlgTypeFft) return zelErrAlgType;
    if (!fitsInt(lineLength<T>(tapsLen) * int64_t(sizeof(T)))) return zelErrMemAlloc;
    auto* rec = static_cast<SpecRecord*>(pSpec);
    rec->taps = sizeof(SpecRecord);
    rec->tapsLen = tapsLen;
    // Both offsets count from the start of the record, so the taps are found wherever it lies.
    rec->reversedTaps = Offset(sizeof(SpecRecord) + tapsLen * sizeof(T));
    copyBytes(pTaps, areaAt<T>(rec, rec->taps), tapsLen * sizeof(T));
    copyReversed(pTaps, areaAt<T>(rec, rec->reversedTaps), tapsLen);
    return zelOk;
}

template <class T>
ZelStatus filter(const T* pSrc, T* pDst, int len, const void* pSpec, const T* pDlySrc, T* pDlyDst, Zel8u* pBuffer)
{
    if (ZelStatus status = check(len, pSpec, pSrc, pDst)) return status;
    if (!pBuffer) return zelErrNullPtr;
    const auto* rec = static_cast<const SpecRecord*>(pSpec);
    // Reversed taps let the window run forward through the samples: the last tap meets the oldest
    // sample and the first tap the newest.
    const T* taps = areaAt<T>(rec, rec->reversedTaps);
    const size_t tapsLen = rec->tapsLen, history = tapsLen - 1;
    // The line lies in the caller's buffer and the record is only read, so threads that share a
    // record need a buffer each.
    const Line<T> line{reinterpret_cast<T*>(pBuffer), history, size_t(lineLength<T>(tapsLen)) - history};
    // Without a delay line, the samples before pSrc[0] count as zeros.
    if (pDlySrc)
        copyBytes(pDlySrc, line.samples, history * sizeof(T));
    else
        zeroBytes(line.samples, history * sizeof(T));
    feed(line, pSrc, pSrc == pDst, len, 1, slideGranule,
         [&](const T* x, size_t first, size_t count) { slide(x, taps, 1, tapsLen, pDst + first, count); });
    // Taken after feed() has moved the line on. Given as pDlySrc to the next call, it continues
    // the stream.
    if (pDlyDst) copyBytes(line.samples, pDlyDst, history * sizeof(T));
    return zelOk;
}

} // namespace

ZelStatus zelsFIRSRGetSize(int tapsLen, int dataType, int* pSpecSize, int* pBufSize)
{
    if (tapsLen < 1) return zelErrSize;
    if (dataType == zelDataType32f) return getSize<Zel32f>(tapsLen, pSpecSize, pBufSize);
    if (dataType == zelDataType64f) return getSize<Zel64f>(tapsLen, pSpecSize, pBufSize);
    return zelErrDataType;
}

ZelStatus zelsFIRSRInit_32f(const Zel32f* pTaps, int tapsLen, int algType, ZelsFIRSRSpec_32f* pSpec)
{
    return init(pTaps, tapsLen, algType, pSpec);
}
ZelStatus zelsFIRSRInit_64f(const Zel64f* pTaps, int tapsLen, int algType, ZelsFIRSRSpec_64f* pSpec)
{
    return init(pTaps, tapsLen, algType, pSpec);
}

ZelStatus zelsFIRSR_32f(const Zel32f* pSrc, Zel32f* pDst, int len, const ZelsFIRSRSpec_32f* pSpec,
                        const Zel32f* pDlySrc, Zel32f* pDlyDst, Zel8u* pBuffer)
{
    return filter(pSrc, pDst, len, pSpec, pDlySrc, pDlyDst, pBuffer);
}
ZelStatus zelsFIRSR_64f(const Zel64f* pSrc, Zel64f* pDst, int len, const ZelsFIRSRSpec_64f* pSpec,
                        const Zel64f* pDlySrc, Zel64f* pDlyDst, Zel8u* pBuffer)
{
    return filter(pSrc, pDst, len, pSpec, pDlySrc, pDlyDst, pBuffer);
}

} // namespace zel
