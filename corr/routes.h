// What convolutions and correlations share: the choice between summing directly and the FFT, and the way by FFT.
#pragma once

#include "fft/convolve.h"
#include "frame/forms.h"
#include "simd/slide.h"
#include "zelsp.h"

namespace zel::corr {

// ---- the word algType ----

constexpr int methodOf(int algType) { return algType & 0xFF; }
constexpr int normOf(int algType) { return algType & 0xFF00; }
constexpr bool knownMethod(int algType) { return methodOf(algType) <= zelAlgTypeFft; }
constexpr bool knownNorm(int algType) { return normOf(algType) <= zelAlgTypeNormUnbiased; }

constexpr bool takesFft(int algType, bool automatically)
{
    return methodOf(algType) == zelAlgTypeAuto ? automatically : methodOf(algType) == zelAlgTypeFft;
}

// ---- the memory of the way by FFT ----

// The order of the shortest transform that holds n elements.
constexpr int orderFor(int64_t n) { return n > 1 ? 64 - __builtin_clzll(uint64_t(n - 1)) : 0; }

// One transform for the whole convolution, or blocks of at least four times the shorter vector.
constexpr int orderFor(int64_t len1, int64_t len2)
{
    const int64_t shorter = std::min(len1, len2), longer = std::max(len1, len2);
    return longer >= 3 * shorter ? orderFor(4 * shorter) : orderFor(len1 + len2 - 1);
}

// One block holds the FFT's record, its two buffers and `arrays` of 2^order elements. Callers may have its size built
// in. With a single array there is a block and no spectrum. `variant` says whose FFT sets the sizes and the largest
// order: an export with one body names a fixed one.
template <class T>
class FftMemory {
public:
    FftMemory(int variant, int order, int arrays = 2) : variant(variant), order(order), arrays(arrays)
    {
        const auto sizes = FftConvolver<T>::sizes(variant, order);
        if ((status = sizes.status)) return;
        Layout layout(sizes.record);
        init = layout.add<Zel8u>(sizes.init);
        work = layout.add<Zel8u>(sizes.work);
        data = layout.add<T>(int64_t(arrays) << order);
        size = withSlack(layout.size);
    }

    // Stores the size of a caller's buffer, 0 where there can be none.
    ZelStatus report(int* pBufferSize) const
    {
        store(pBufferSize, reportable() ? int(size) : 0);
        return reportable() ? zelOk : zelErrFftOrder;
    }

    // Calls job(convolver) in the caller's buffer or, where that is null, in a block of its own.
    template <class Job>
    ZelStatus run(Zel8u* pBuffer, Job job) const
    {
        if (pBuffer ? !reportable() : status != zelOk) return zelErrFftOrder;
        const WorkBuffer buffer(pBuffer, size);
        if (buffer.failed) return zelErrMemAlloc;
        const auto* record = FftConvolver<T>::init(variant, order, buffer.data, buffer.data + init);
        T* block = areaAt<T>(buffer.data, data);
        job(FftConvolver<T>{record, buffer.data + work, arrays > 1 ? block + (size_t(1) << order) : nullptr, block});
        return zelOk;
    }

    bool reportable() const { return status == zelOk && fitsInt(size); }

private:
    int variant, order, arrays;
    ZelStatus status;
    Offset init = 0, work = 0, data = 0;
    int64_t size = 0;
};

// Calls query(T{}) for the element type of a code.
template <class Query>
ZelStatus byDataType(ZelDataType dataType, int* pBufferSize, Query query)
{
    if (dataType == zelDataType32f) return query(Zel32f{});
    if (dataType == zelDataType64f) return query(Zel64f{});
    if (dataType == zelDataType32fc) return query(Zel32fc{});
    if (dataType == zelDataType64fc) return query(Zel64fc{});
    store(pBufferSize, 0);
    return zelErrDataType;
}

// ---- elements to and from the type in which the work is done ----

template <class T>
using Working = std::conditional_t<std::is_same_v<T, Zel16s>, Zel32f, T>;

// The elements in their working type: where they are, or converted in `room`.
template <class T>
const T* widened(const T* src, size_t, T*)
{
    return src;
}
inline const Zel32f* widened(const Zel16s* src, size_t n, Zel32f* room)
{
    zelsConvert_16s32f(src, room, int(n));
    return room;
}

template <class T>
void narrow(const T* src, T* dst, size_t n, int)
{
    copyBytes(src, dst, n * sizeof(T));
}
inline void narrow(const Zel32f* src, Zel16s* dst, size_t n, int scaleFactor)
{
    zelsConvert_32f16s_Sfs(src, dst, int(n), zelRoundModeNear, scaleFactor);
}

// ---- the way by FFT ----

// The outputs from `first` to first + n - 1 of the convolution of x with the taps that `convolver` has, given in pieces
// to emit(at, y, count), `at` counting from 0.
template <class S, class T, class Emit>
void convolveByFft(const FftConvolver<T>& convolver, const S* x, size_t xLen, size_t tapsLen, size_t first, size_t n,
                   Emit emit)
{
    if (xLen + tapsLen - 1 <= convolver.length()) { // nothing wraps around
        convolver.cyclic(widened(x, xLen, convolver.block), xLen);
        return emit(0, convolver.block + first, n);
    }
    // The blocks slide over x with tapsLen - 1 zeros on both sides.
    const auto fetch = [=](size_t at, size_t count, T* room) {
        const size_t start = first + at, before = tapsLen - 1 - std::min(start, tapsLen - 1);
        const size_t from = start + before - (tapsLen - 1), inside = std::min(count - before, xLen - from);
        const T* samples = widened(x + from, inside, room + before);
        if (inside == count) return samples;
        zeroBytes(room, before * sizeof(T));
        if (samples != room + before) copyBytes(samples, room + before, inside * sizeof(T));
        zeroBytes(room + before + inside, (count - before - inside) * sizeof(T));
        return static_cast<const T*>(room);
    };
    convolver.overlapSave(tapsLen, n, fetch, emit);
}

} // namespace zel::corr
