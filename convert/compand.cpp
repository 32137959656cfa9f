// A-law and mu-law samples (ITU-T G.711).
//
// A code holds a sign (1: positive) and an index of 7 bits that grows with the magnitude: 3 bits of segment and 4 of
// step. A-law codes have every second bit inverted, mu-law codes all of the index.
#include "zelsp.h"

#include "convert/loops.h"

namespace zel {
namespace {

// ---- decoding: from tables of all codes ----

constexpr int fromALaw(int code)
{
    const int index = (code ^ 0x55) & 0x7F, segment = index >> 4, step = index & 15;
    const int magnitude = segment == 0 ? 16 * step + 8 : (16 * step + 264) << (segment - 1);
    return code & 0x80 ? magnitude : -magnitude;
}
constexpr int fromMuLaw(int code)
{
    const int index = ~code & 0x7F, segment = index >> 4, step = index & 15;
    const int magnitude = ((8 * step + 132) << segment) - 132;
    return code & 0x80 ? magnitude : -magnitude;
}
constexpr int aToMuLaw(int code)
{
    const int a = (code ^ 0x55) & 0x7F;
    const int mu = a < 8    ? 2 * a + 1
                   : a < 24 ? a + 8
                   : a < 32 ? 32 + (a - 24) / 2
                   : a < 44 ? a + 4
                   : a < 48 ? 48 + (a - 44) / 2
                   : a < 62 ? a + 2
                   : a < 64 ? 64
                   : a < 80 ? a + 1
                            : a;
    return (code & 0x80) | (127 - mu);
}
constexpr int muToALaw(int code)
{
    const int mu = ~code & 0x7F;
    const int a = mu < 16   ? mu / 2
                  : mu < 32 ? mu - 8
                  : mu < 36 ? 24 + 2 * (mu - 32)
                  : mu < 48 ? mu - 4
                  : mu < 50 ? 45 + 2 * (mu - 48)
                  : mu < 64 ? mu - 2
                  : mu < 81 ? mu - 1
                            : mu;
    return ((code & 0x80) | a) ^ 0x55;
}

// Linear floats lie between -1 and 1.
template <class D, int (*rule)(int)>
struct Table {
    D entry[256];
    constexpr Table() : entry{}
    {
        constexpr D unit = std::is_same_v<D, Zel32f> ? D(1 / 32768.0) : D(1);
        for (int code = 0; code < 256; ++code) entry[code] = D(rule(code) * unit);
    }
};

template <int (*rule)(int), class D>
ZelStatus decode(const Zel8u* src, D* dst, int len)
{
    static constexpr Table<D, rule> table;
    return convertPlain(src, dst, len, [](Zel8u code) { return table.entry[code]; });
}

} // namespace

ZelStatus zelsALawToLin_8u16s(const Zel8u* pSrc, Zel16s* pDst, int len) { return decode<fromALaw>(pSrc, pDst, len); }
ZelStatus zelsALawToLin_8u32f(const Zel8u* pSrc, Zel32f* pDst, int len) { return decode<fromALaw>(pSrc, pDst, len); }
ZelStatus zelsMuLawToLin_8u16s(const Zel8u* pSrc, Zel16s* pDst, int len) { return decode<fromMuLaw>(pSrc, pDst, len); }
ZelStatus zelsMuLawToLin_8u32f(const Zel8u* pSrc, Zel32f* pDst, int len) { return decode<fromMuLaw>(pSrc, pDst, len); }
ZelStatus zelsALawToMuLaw_8u(const Zel8u* pSrc, Zel8u* pDst, int len) { return decode<aToMuLaw>(pSrc, pDst, len); }
ZelStatus zelsMuLawToALaw_8u(const Zel8u* pSrc, Zel8u* pDst, int len) { return decode<muToALaw>(pSrc, pDst, len); }

// ---- encoding: the exponent of a float is the segment, the first bits of its fraction are the step ----

namespace {

// x >= 0 as a float's exponent and 4 bits of fraction, where 2^exponent gives 0.
template <int exponent>
inline Int4 segmentAndStep(Int4 x)
{
    return (Int4(toFloats(x)) >> 19) - ((127 + exponent) << 4);
}

// Samples of 16 bits, whose negative magnitudes are taken as the ones' complement. `negative` has all bits set where
// the sign is negative.
struct ToALaw {
    Int4 operator()(Int4 sample, Int4 /*negative*/) const
    {
        const Int4 x = (sample ^ (sample >> 31)) >> 3;
        const Int4 index = x < 32 ? x >> 1 : segmentAndStep<4>(x); // the first two segments have the same steps
        return index ^ 0xD5 ^ ((sample >> 31) & 0x80);
    }
};
struct ToMuLaw {
    Int4 operator()(Int4 sample, Int4 negative) const
    {
        const Int4 x = ((sample ^ (sample >> 31)) >> 2) + 33;
        return segmentAndStep<5>(x > 8191 ? Int4{} + 8191 : x) ^ 0xFF ^ (negative & 0x80);
    }
};

template <class Law>
ZelStatus encode(const Zel16s* src, Zel8u* dst, int len)
{
    return convert(src, dst, len, [](Int4 sample) { return Law()(sample, sample >> 31); });
}
template <class Law>
ZelStatus encode(const Zel32f* src, Zel8u* dst, int len)
{
    const UsualScope usual;
    return convert(src, dst, len, [](Float4 x) {
        Float4 y = x * 32768;
        y = y > 32767 ? Float4{} + 32767 : y < -32768 ? Float4{} - 32768 : y;
        y = Float4(Int4(y) & (y == y)); // NaN gives 0
        y += y < 0 ? Float4{} - 0.5f : Float4{} + 0.5f;
        return Law()(Int4(_mm_cvttps_epi32(y)), ~(x >= 0));
    });
}

} // namespace

ZelStatus zelsLinToALaw_16s8u(const Zel16s* pSrc, Zel8u* pDst, int len) { return encode<ToALaw>(pSrc, pDst, len); }
ZelStatus zelsLinToALaw_32f8u(const Zel32f* pSrc, Zel8u* pDst, int len) { return encode<ToALaw>(pSrc, pDst, len); }
ZelStatus zelsLinToMuLaw_16s8u(const Zel16s* pSrc, Zel8u* pDst, int len) { return encode<ToMuLaw>(pSrc, pDst, len); }
ZelStatus zelsLinToMuLaw_32f8u(const Zel32f* pSrc, Zel8u* pDst, int len) { return encode<ToMuLaw>(pSrc, pDst, len); }

} // namespace zel
