// Vectors of any element type, sixteen elements at a time: as four quads of 32-bit integers, floats or
// doubles.
#pragma once

#include <algorithm>
#include <limits>
#include <type_traits>

#include "frame/fpenv.h"
#include "frame/quads.h"

namespace zel {

struct ByteShuffle {
    Zel8s from[16]; // negative: a zero
    Vec<Zel8s> operator()(const void* p) const
    {
        return Vec<Zel8s>(
            _mm_shuffle_epi8(__m128i(loadVec(static_cast<const Zel8s*>(p))), __m128i(loadVec(from))));
    }
    Int4 operator()(Int4 v) const { return Int4(_mm_shuffle_epi8(__m128i(v), __m128i(loadVec(from)))); }
};

// Four packed elements of `size` bytes, from byte `first` on, into four lanes: into their low or their high
// bytes.
constexpr ByteShuffle spread(int size, int first, bool high)
{
    ByteShuffle s{};
    for (int i = 0; i < 16; ++i) {
        const int byte = i % 4 - (high ? 4 - size : 0);
        s.from[i] = Zel8s(byte >= 0 && byte < size ? first + i / 4 * size + byte : -1);
    }
    return s;
}

// The low `size` bytes of four lanes, packed.
constexpr ByteShuffle squeeze(int size)
{
    ByteShuffle s{};
    for (int i = 0; i < 16; ++i) s.from[i] = Zel8s(i < 4 * size ? i / size * 4 + i % size : -1);
    return s;
}

inline Int4 pack16(Int4 a, Int4 b) { return Int4(_mm_packs_epi32(__m128i(a), __m128i(b))); }

template <class T>
struct Range {
    static constexpr Zel32s min = std::numeric_limits<T>::min(), max = std::numeric_limits<T>::max();
};
template <>
struct Range<Zel24s> {
    static constexpr Zel32s min = -0x800000, max = 0x7FFFFF;
};
template <>
struct Range<Zel24u> {
    static constexpr Zel32s min = 0, max = 0xFFFFFF;
};

// Integers of up to 3 bytes. No byte outside the sixteen elements is read.
template <class T>
struct SmallBlock {
    using Quad = Int4;
    static constexpr int size = sizeof(T);
    static constexpr bool isSigned = Range<T>::min < 0;

    static void read(const T* p, Quad (&q)[4])
    {
        q[0] = quad<0>(p), q[1] = quad<1>(p), q[2] = quad<2>(p), q[3] = quad<3>(p);
    }
    static Quad fill(T x)
    {
        uint32_t bits = 0;
        memcpy(&bits, &x, sizeof x);
        constexpr int unused = 32 - 8 * size;
        return Quad{isSigned ? Zel32s(bits << unused) >> unused : Zel32s(bits)};
    }
    static T first(Quad q)
    {
        const Zel32s x = std::clamp(q[0], Range<T>::min, Range<T>::max);
        T result;
        memcpy(&result, &x, sizeof result);
        return result;
    }

private:
    template <int k>
    static Quad quad(const T* p)
    {
        constexpr int offset = std::min(4 * size * k, 16 * size - 16);
        static constexpr ByteShuffle shuffle = spread(size, 4 * size * k - offset, isSigned);
        const Int4 v = Int4(shuffle(reinterpret_cast<const char*>(p) + offset));
        return isSigned ? v >> (32 - 8 * size) : v;
    }
};

// How elements of type T become quads, and back: sixteen of them, or one in the first lane. Integers of 8 and
// 16 bits saturate when they are written. Half-precision numbers pass as their bits.
template <class T>
struct Block {
    using Quad = Vec<T>; // Zel32s, Zel32u, Zel32f
    static void read(const T* p, Quad (&q)[4])
    {
        for (int k = 0; k < 4; ++k) q[k] = loadVec(p + 4 * k);
    }
    static void write(const Quad (&q)[4], T* p)
    {
        for (int k = 0; k < 4; ++k) storeVec(p + 4 * k, q[k]);
    }
    static Quad fill(T x) { return Quad{x}; }
    static T first(Quad q) { return q[0]; }
};

template <>
struct Block<Zel64f> {
    using Quad = Double4;
    static void read(const Zel64f* p, Quad (&q)[4])
    {
        for (int k = 0; k < 4; ++k) q[k] = {loadVec(p + 4 * k), loadVec(p + 4 * k + 2)};
    }
    static void write(const Quad (&q)[4], Zel64f* p)
    {
        for (int k = 0; k < 4; ++k) storeVec(p + 4 * k, q[k].low), storeVec(p + 4 * k + 2, q[k].high);
    }
    static Quad fill(Zel64f x) { return {Double2{x}, Double2{}}; }
    static Zel64f first(Quad q) { return q.low[0]; }
};

template <>
struct Block<Zel8s> : SmallBlock<Zel8s> {
    static void write(const Quad (&q)[4], Zel8s* p)
    {
        storeVec(p, Vec<Zel8s>(_mm_packs_epi16(__m128i(pack16(q[0], q[1])), __m128i(pack16(q[2], q[3])))));
    }
};

template <>
struct Block<Zel8u> : SmallBlock<Zel8u> {
    static void write(const Quad (&q)[4], Zel8u* p)
    {
        storeVec(p, Vec<Zel8u>(_mm_packus_epi16(__m128i(pack16(q[0], q[1])), __m128i(pack16(q[2], q[3])))));
    }
};

template <>
struct Block<Zel16s> : SmallBlock<Zel16s> {
    static void write(const Quad (&q)[4], Zel16s* p)
    {
        storeVec(p, Vec<Zel16s>(pack16(q[0], q[1]))), storeVec(p + 8, Vec<Zel16s>(pack16(q[2], q[3])));
    }
};

template <>
struct Block<Zel16u> : SmallBlock<Zel16u> {
    // There is no instruction for this: the signed one does it for numbers that are 2^15 smaller.
    static void write(const Quad (&q)[4], Zel16u* p)
    {
        const auto pack = [](Int4 a, Int4 b) {
            return Vec<Zel16u>(pack16(a - 0x8000, b - 0x8000)) ^ Zel16u(0x8000);
        };
        storeVec(p, pack(q[0], q[1])), storeVec(p + 8, pack(q[2], q[3]));
    }
};

template <class T>
struct Block24 : SmallBlock<T> {
    static void write(const Int4 (&q)[4], T* p)
    {
        static constexpr ByteShuffle pack = squeeze(3);
        // Each vector's last four bytes are written again by the next one.
        const auto put = [p](int byte, Int4 v) {
            storeVec(reinterpret_cast<Zel8s*>(p) + byte, Vec<Zel8s>(v));
        };
        const Int4 third = pack(q[2]);
        put(0, pack(q[0])), put(12, pack(q[1])), put(24, third);
        put(32, Int4(_mm_srli_si128(__m128i(third), 8)) | Int4(_mm_slli_si128(__m128i(pack(q[3])), 4)));
    }
};
template <>
struct Block<Zel24s> : Block24<Zel24s> {
};
template <>
struct Block<Zel24u> : Block24<Zel24u> {
};

// 2^exponent, a normal number.
template <class T>
constexpr T power(int exponent)
{
    using Limits = std::numeric_limits<T>;
    using Bits = std::conditional_t<sizeof(T) == 4, uint32_t, uint64_t>;
    return bitCast<T>(Bits(exponent + Limits::max_exponent - 1) << (Limits::digits - 1));
}

// The bits of half-precision numbers to floats, exactly, and without subnormal floats on the way: those are
// slow, and the caller may have them taken for 0.
inline Float4 fromHalf(Int4 h)
{
    const Int4 magnitude = (h & 0x7FFF) << 13, sign = (h & 0x8000) << 16;
    const Int4 subnormal = magnitude < (1 << 23), special = magnitude >= (31 << 23);
    // The exponent's bias grows by 112, for infinities and NaNs by as much again. Subnormal ones are read as
    // 2^-14 * (1 + m), and 2^-14 is taken off.
    const Int4 biased = magnitude + (112 << 23) + (special & (112 << 23)) + (subnormal & (1 << 23));
    const Float4 value = Float4(biased) - Float4(subnormal & Int4(Float4{} + power<Zel32f>(-14)));
    return Float4((Int4(value) & 0x7FFFFFFF) | sign);
}

// Computes in the usual environment, but for the direction of rounding, and leaves the caller's as it was:
// what he has set has no influence, and invalid operations on the way never show.
struct RoundingScope : MxcsrScope {
    explicit RoundingScope(Rounding direction) : MxcsrScope(direction | mxcsrMasks, UINT32_MAX) {}
};

// Makes of an op on quads one that map() takes.
template <class S, class D, class Op>
struct Blocks {
    Op op;

    static constexpr size_t step = 16;
    void block(D* dst, const S* src) const
    {
        typename Block<S>::Quad in[4];
        typename Block<D>::Quad out[4];
        Block<S>::read(src, in);
        for (int k = 0; k < 4; ++k) out[k] = op(in[k]);
        Block<D>::write(out, dst);
    }
    D operator()(S x) const { return Block<D>::first(op(Block<S>::fill(x))); }
};

// dst[i] = op(src[i]), where op takes a quad of S and gives a quad of D.
template <class S, class D, class Op>
ZelStatus convert(const S* src, D* dst, int len, const Op& op)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    map(dst, size_t(len), Blocks<S, D, Op>{op}, src);
    return zelOk;
}

} // namespace zel
