// Interleaved samples and channels of floats from -1 to 1, which the integers' whole range maps to.
#include "zelsp.h"

#include "convert/loops.h"

namespace zel {

template <class Channel>
static ZelStatus checkChannels(const void* frames, Channel* const* channels, int numChannels, int chanLen)
{
    if (frames == nullptr) return zelErrNullPtr;
    // The sizes are checked before the list of channels is searched, because numChannels tells how
    // many pointers may be read from it.
    if (numChannels < 1 || chanLen < 1) return zelErrSize;
    if (channels == nullptr) return zelErrNullPtr;
    return std::count(channels, channels + numChannels, nullptr) ? zelErrNullPtr : zelOk;
}

inline Zel32s number(Zel16s x) { return x; }
// The top byte carries the sign, and its product leaves the low 16 bits free for the others: bytes
// 0xFE, 0xFF, 0xFF give 65534 - 65536 = -2.
inline Zel32s number(Zel24s x) { return x.bytes[0] | x.bytes[1] << 8 | Zel8s(x.bytes[2]) * 0x10000; }

template <class S, class Op>
static ZelStatus split(const S* src, Zel32f* const* channels, int numChannels, int chanLen, Op op)
{
    if (ZelStatus status = checkChannels(src, channels, numChannels, chanLen)) return status;
    if (numChannels == 1) return convert(src, channels[0], chanLen, op);
    if (sizeof(S) == 2 && numChannels == 2) {
        // Each frame is a number of 32 bits.
        const Zel32s* frames = reinterpret_cast<const Zel32s*>(src);
        // The first channel is in the low half; moving it up and back down extends its sign. The
        // second, in the high half, needs only the way down.
        convert(frames, channels[0], chanLen, [=](Int4 frame) { return op(frame << 16 >> 16); });
        return convert(frames, channels[1], chanLen, [=](Int4 frame) { return op(frame >> 16); });
    }
    // As size_t, so that the index of a sample, i * step + c, is not computed in int, where many
    // long channels could overflow it.
    const size_t step = size_t(numChannels), n = size_t(chanLen);
    for (size_t c = 0; c < step; ++c) {
        const auto sample = [=](size_t i) { return number(load(src + i * step + c)); };
        size_t i = 0;
        if constexpr (sizeof(S) == 2)
            for (; i + 8 <= n; i += 8) {
                const auto at = [=](size_t k) { return load(src + (i + k) * step + c); };
                const Vec<Zel16s> v = {at(0), at(1), at(2), at(3), at(4), at(5), at(6), at(7)};
                // Each sample is doubled into both halves of a 32-bit lane, and the shift by 16
                // then leaves it with its sign extended.
                const __m128i low = _mm_unpacklo_epi16(__m128i(v), __m128i(v)),
                              high = _mm_unpackhi_epi16(__m128i(v), __m128i(v));
                storeVec(channels[c] + i, op(Int4(low) >> 16)), storeVec(channels[c] + i + 4, op(Int4(high) >> 16));
            }
        for (; i + 4 <= n; i += 4)
            storeVec(channels[c] + i, op(Int4{sample(i), sample(i + 1), sample(i + 2), sample(i + 3)}));
        for (; i < n; ++i) store(channels[c] + i, op(Int4{sample(i)})[0]);
    }
    return zelOk;
}

ZelStatus zelsSplitScaled_16s32f_D2L(const Zel16s* pSrc, Zel32f* const* ppDst, int numChannels, int chanLen)
{
    // This is (n + 0.5) / 32767.5, so that 32767 gives 1 and -32768 gives -1, while 0 gives a
    // little more than 0.
    return split(pSrc, ppDst, numChannels, chanLen, [](Int4 n) { return toFloats(n) * 0x1.0001p-15f + 0x1.0001p-16f; });
}

ZelStatus zelsSplitScaled_24s32f_D2L(const Zel24s* pSrc, Zel32f* const* ppDst, int numChannels, int chanLen)
{
    // The same with 8388607.5. The sum is formed in doubles, as floats have no bits left for the
    // added half of a large 24-bit number.
    return split(pSrc, ppDst, numChannels, chanLen,
                 [](Int4 n) { return toFloats(toDoubles(n) * 0x1.000001000000Fp-23 + 0x1.000001000000Fp-24); });
}

template <class D, class Op>
static ZelStatus join(const Zel32f* const* channels, int numChannels, int chanLen, D* dst, Op op)
{
    if (ZelStatus status = checkChannels(dst, channels, numChannels, chanLen)) return status;
    const UsualScope usual;
    if (numChannels == 1) return convert(channels[0], dst, chanLen, op);
    constexpr int piece = 256;
    D samples[piece];
    const size_t step = size_t(numChannels);
    for (int i = 0, n; i < chanLen; i += n) {
        n = std::min(piece, chanLen - i);
        for (size_t c = 0; c < step; ++c) {
            // A piece of one channel is converted into adjacent samples, then spread over the
            // frames: with two channels, sample 3 of the second goes to element 3 * 2 + 1 = 7.
            convert(channels[c] + i, samples, n, op);
            D* to = dst + size_t(i) * step + c;
            for (int k = 0; k < n; ++k) store(to + size_t(k) * step, samples[k]);
        }
    }
    return zelOk;
}

// A NaN gives 1.
inline Float4 upToOne(Float4 x)
{
    const Float4 one = Float4{} + 1;
    // The order of the operands matters: _mm_min_ps returns its second one when either is a NaN,
    // and that has to be one.
    return _mm_max_ps(_mm_min_ps(x, one), -one);
}

ZelStatus zelsJoinScaled_32f16s_D2L(const Zel32f* const* ppSrc, int numChannels, int chanLen, Zel16s* pDst)
{
    // The inverse of the split: 1 gives 32767 and -1 gives -32768. The limits on x keep the
    // product within 16 bits.
    return join(ppSrc, numChannels, chanLen, pDst, [](Float4 x) { return toInts(upToOne(x) * 32767.5f - 0.5f); });
}

ZelStatus zelsJoinScaled_32f24s_D2L(const Zel32f* const* ppSrc, int numChannels, int chanLen, Zel24s* pDst)
{
    // In doubles, the product of two 24-bit significands is exact, and rounding waits until the
    // conversion to integers. 1 gives 8388607 and -1 gives -8388608.
    return join(ppSrc, numChannels, chanLen, pDst,
                [](Float4 x) { return toInts(toDoubles(upToOne(x)) * 8388607.5 + -0.5); });
}

} // namespace zel
