// Up- and down-sampling by a whole factor. Elements are moved as integers of their size, so that all bits stay.
#include "zelsp.h"

#include <algorithm>

#include "frame/forms.h"
#include "frame/record.h"

namespace zel {
namespace {

// The pointers are tested before the phase is read through one of them, and the factor before the
// phase, whose range of 0 to factor - 1 depends on it.
ZelStatus checkSampling(const void* src, int srcLen, const void* dst, const int* pDstLen, int factor, const int* pPhase)
{
    if (ZelStatus status = check(srcLen, src, dst, pDstLen, pPhase)) return status;
    if (factor < 1) return zelErrSampleFactor;
    return load(pPhase) < 0 || load(pPhase) >= factor ? zelErrSamplePhase : zelOk;
}

// With a factor that it knows, the compiler turns these loops into shuffles of whole vectors.
template <class T, class Factor>
inline void pick(const T* src, T* dst, size_t count, Factor factor)
{
#pragma GCC unroll 4
    for (size_t k = 0; k < count; ++k) store(dst + k, load(src + k * factor));
}
template <size_t phase, class T>
void spreadByTwo(const T* src, T* dst, size_t count)
{
    // Each pair is written whole, with its zero, so dst needs no clearing first.
    for (size_t k = 0; k < count; ++k) {
        const T x = load(src + k);
        store(dst + 2 * k, phase == 0 ? x : T{});
        store(dst + 2 * k + 1, phase == 0 ? T{} : x);
    }
}

template <class T>
void spread(const T* src, T* dst, size_t count, size_t factor, size_t phase)
{
    // In chunks, so that the zeros are still in the first cache when the samples are put between them.
    const size_t chunk = 16384 / sizeof(T) / factor + 1;
    for (size_t from = 0; from < count; from += chunk) {
        const size_t to = std::min(from + chunk, count);
        zeroBytes(dst + from * factor, (to - from) * factor * sizeof(T));
#pragma GCC unroll 4
        for (size_t k = from; k < to; ++k) store(dst + k * factor + phase, load(src + k));
    }
}

template <class T>
ZelStatus sampleDown(const T* src, int srcLen, T* dst, int* pDstLen, int factor, int* pPhase)
{
    if (ZelStatus status = checkSampling(src, srcLen, dst, pDstLen, factor, pPhase)) return status;
    // With 10 samples, factor 3 and phase 1, the samples 1, 4 and 7 are picked: (10 - 1 - 1) / 3 +
    // 1 = 3. A phase at or beyond the end picks none.
    const int phase = load(pPhase), count = phase < srcLen ? (srcLen - phase - 1) / factor + 1 : 0;
    if (factor == 1)
        keep(src, dst, count);
    else if (factor == 2)
        pick(src + phase, dst, size_t(count), std::integral_constant<size_t, 2>());
    else if (count > 0)
        pick(src + phase, dst, size_t(count), size_t(factor));
    store(pDstLen, count);
    // The next sample to pick, counted from the start of the next block: 1 + 9 - 10 = 0 in the
    // example above. With 3 samples, factor 6 and phase 5 nothing is picked and the phase falls to
    // 2. The product is 64-bit because it can exceed an int.
    store(pPhase, int(phase + int64_t(count) * factor - srcLen));
    return zelOk;
}

template <class T>
ZelStatus sampleUp(const T* src, int srcLen, T* dst, int* pDstLen, int factor, const int* pPhase)
{
    if (ZelStatus status = checkSampling(src, srcLen, dst, pDstLen, factor, pPhase)) return status;
    // Tested in 64 bits before anything is stored, as the length is multiplied as an int further
    // down.
    if (!fitsInt(int64_t(srcLen) * factor)) return zelErrSize;
    // The phase isn't changed, since a block gives srcLen * factor outputs and the next one starts
    // at the same place.
    const size_t phase = size_t(load(pPhase));
    store(pDstLen, srcLen * factor);
    if (factor == 1)
        keep(src, dst, srcLen);
    else if (factor == 2)
        (phase == 0 ? spreadByTwo<0, T> : spreadByTwo<1, T>)(src, dst, size_t(srcLen));
    else
        spread(src, dst, size_t(srcLen), size_t(factor), phase);
    return zelOk;
}

} // namespace

// T and Bits must have the same size, as the lengths count elements of either.
#define SAMPLING(name, T, Bits, kernel)                                                                                \
    ZelStatus name(const T* pSrc, int srcLen, T* pDst, int* pDstLen, int factor, int* pPhase)                          \
    {                                                                                                                  \
        return kernel(reinterpret_cast<const Bits*>(pSrc), srcLen, reinterpret_cast<Bits*>(pDst), pDstLen, factor,     \
                      pPhase);                                                                                         \
    }

SAMPLING(zelsSampleDown_16s, Zel16s, Zel16s, sampleDown)
SAMPLING(zelsSampleDown_16sc, Zel16sc, Zel32s, sampleDown)
SAMPLING(zelsSampleDown_32f, Zel32f, Zel32s, sampleDown)
SAMPLING(zelsSampleDown_32fc, Zel32fc, Zel64s, sampleDown)
SAMPLING(zelsSampleDown_64f, Zel64f, Zel64s, sampleDown)
SAMPLING(zelsSampleDown_64fc, Zel64fc, Zel64sc, sampleDown)

SAMPLING(zelsSampleUp_16s, Zel16s, Zel16s, sampleUp)
SAMPLING(zelsSampleUp_16sc, Zel16sc, Zel32s, sampleUp)
SAMPLING(zelsSampleUp_32f, Zel32f, Zel32s, sampleUp)
SAMPLING(zelsSampleUp_32fc, Zel32fc, Zel64s, sampleUp)
SAMPLING(zelsSampleUp_64f, Zel64f, Zel64s, sampleUp)
SAMPLING(zelsSampleUp_64fc, Zel64fc, Zel64sc, sampleUp)

} // namespace zel
