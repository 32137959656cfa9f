// Bitwise logic, shifts and byte swaps.
#include "zelsp.h"

#include "convert/loops.h"
#include "frame/forms.h"

namespace zel {

// These serve single elements and whole vectors alike. They are named objects with static storage
// because combine takes its op as a reference in a template argument.
static constexpr auto both = [](auto a, auto b) { return a & b; };
static constexpr auto either = [](auto a, auto b) { return a | b; };
static constexpr auto differs = [](auto a, auto b) { return a ^ b; };

// Out of place and in place, where a value that changes nothing leaves the vector untouched.
#define WITH_VALUE(name, inPlace, T, Value, function)                                                                  \
    ZelStatus name(const T* pSrc, Value val, T* pDst, int len) { return function(pSrc, val, pDst, len); }              \
    ZelStatus inPlace(Value val, T* pSrcDst, int len) { return function(pSrcDst, val, pSrcDst, len); }

template <const auto& op, class T>
static ZelStatus combine(const T* src, T val, T* dst, int len)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    // A bitwise op treats each bit by itself, so its results for all zeros and all ones tell what
    // it does to any element. And with all ones, or with 0 and xor with 0 pass both tests. Out of
    // place, the elements still have to be copied.
    if (src == dst && op(T(0), val) == T(0) && op(T(-1), val) == T(-1)) return zelOk;
    map(dst, size_t(len), op, src, constant(val));
    return zelOk;
}

template <class T>
static ZelStatus invert(const T* src, T* dst, int len)
{
    // Xor with all ones flips every bit. It turns 0 into all ones, so the shortcut in combine is
    // never taken here.
    return combine<differs>(src, T(-1), dst, len);
}

VECTORS(zelsAnd_8u, zelsAnd_8u_I, Zel8u, both)
VECTORS(zelsAnd_16u, zelsAnd_16u_I, Zel16u, both)
VECTORS(zelsAnd_32u, zelsAnd_32u_I, Zel32u, both)
VECTORS(zelsOr_8u, zelsOr_8u_I, Zel8u, either)
VECTORS(zelsOr_16u, zelsOr_16u_I, Zel16u, either)
VECTORS(zelsOr_32u, zelsOr_32u_I, Zel32u, either)
VECTORS(zelsXor_8u, zelsXor_8u_I, Zel8u, differs)
VECTORS(zelsXor_16u, zelsXor_16u_I, Zel16u, differs)
VECTORS(zelsXor_32u, zelsXor_32u_I, Zel32u, differs)
WITH_VALUE(zelsAndC_8u, zelsAndC_8u_I, Zel8u, Zel8u, combine<both>)
WITH_VALUE(zelsAndC_16u, zelsAndC_16u_I, Zel16u, Zel16u, combine<both>)
WITH_VALUE(zelsAndC_32u, zelsAndC_32u_I, Zel32u, Zel32u, combine<both>)
WITH_VALUE(zelsOrC_8u, zelsOrC_8u_I, Zel8u, Zel8u, combine<either>)
WITH_VALUE(zelsOrC_16u, zelsOrC_16u_I, Zel16u, Zel16u, combine<either>)
WITH_VALUE(zelsOrC_32u, zelsOrC_32u_I, Zel32u, Zel32u, combine<either>)
WITH_VALUE(zelsXorC_8u, zelsXorC_8u_I, Zel8u, Zel8u, combine<differs>)
WITH_VALUE(zelsXorC_16u, zelsXorC_16u_I, Zel16u, Zel16u, combine<differs>)
WITH_VALUE(zelsXorC_32u, zelsXorC_32u_I, Zel32u, Zel32u, combine<differs>)
UNARY(zelsNot_8u, zelsNot_8u_I, Zel8u, invert)
UNARY(zelsNot_16u, zelsNot_16u_I, Zel16u, invert)
UNARY(zelsNot_32u, zelsNot_32u_I, Zel32u, invert)

// ---- shifts ----

namespace {

// Counts beyond the width shift everything out, as the instructions do by themselves.
template <class T, bool left>
struct Shift {
    __m128i count;
    // For bytes, 3 to the left keeps 0xF8 and 3 to the right 0x1F. From 8 on the mask is 0, which
    // also clears what a neighbour's bits would leave in the byte. Limiting val to 8 keeps the
    // shift of 0xFF itself defined for large counts.
    Vec<Zel8u> kept; // what a byte has left of its own: they are shifted in lanes of 16 bits
    explicit Shift(int val)
        : count(_mm_cvtsi32_si128(val)),
          kept(Vec<Zel8u>(_mm_set1_epi8(char(left ? 0xFF << std::min(val, 8) : 0xFF >> std::min(val, 8)))))
    {
    }
    Vec<T> operator()(Vec<T> x) const
    {
        const __m128i v = __m128i(x);
        // To the right, 32-bit elements always shift arithmetically, which suits the signed type
        // they are used with here. A count of 32 or more leaves just copies of the sign: 0 or -1.
        if constexpr (sizeof(T) == 4) return Vec<T>(left ? _mm_sll_epi32(v, count) : _mm_sra_epi32(v, count));
        const Vec<T> shifted = Vec<T>(left                  ? _mm_sll_epi16(v, count)
                                      : std::is_signed_v<T> ? _mm_sra_epi16(v, count)
                                                            : _mm_srl_epi16(v, count));
        // Bytes 0xFF, 0x01 form the 16-bit lane 0x01FF; 3 to the left makes it 0x0FF8, that is
        // bytes 0xF8, 0x0F. The mask 0xF8 removes the bits that crossed over and leaves 0xF8,
        // 0x08.
        return sizeof(T) == 1 ? shifted & Vec<T>(kept) : shifted;
    }
    T operator()(T x) const { return (*this)(Vec<T>{x})[0]; }
};

} // namespace

template <bool left, class T>
static ZelStatus shift(const T* src, int val, T* dst, int len)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    // This must come before the Shift is made, since its constructor shifts by val, which is
    // undefined for a negative count.
    if (val < 0) return zelErrShift;
    if (src == dst && val == 0) return zelOk;
    map(dst, size_t(len), Shift<T, left>(val), src);
    return zelOk;
}

WITH_VALUE(zelsLShiftC_8u, zelsLShiftC_8u_I, Zel8u, int, shift<true>)
WITH_VALUE(zelsLShiftC_16u, zelsLShiftC_16u_I, Zel16u, int, shift<true>)
WITH_VALUE(zelsLShiftC_16s, zelsLShiftC_16s_I, Zel16s, int, shift<true>)
WITH_VALUE(zelsLShiftC_32s, zelsLShiftC_32s_I, Zel32s, int, shift<true>)
WITH_VALUE(zelsRShiftC_8u, zelsRShiftC_8u_I, Zel8u, int, shift<false>)
WITH_VALUE(zelsRShiftC_16u, zelsRShiftC_16u_I, Zel16u, int, shift<false>)
WITH_VALUE(zelsRShiftC_16s, zelsRShiftC_16s_I, Zel16s, int, shift<false>)
WITH_VALUE(zelsRShiftC_32s, zelsRShiftC_32s_I, Zel32s, int, shift<false>)

// ---- byte swaps ----

namespace {
template <class T>
struct SwapBytes {
    Vec<T> operator()(Vec<T> x) const
    {
        const __m128i inOrder = _mm_setr_epi8(0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15);
        // Xor with the size minus 1 reverses the byte indices within each element: for 4 bytes, 0,
        // 1, 2, 3 become 3, 2, 1, 0, and 4, 5, 6, 7 become 7, 6, 5, 4. This works because the
        // sizes are powers of two.
        return Vec<T>(_mm_shuffle_epi8(__m128i(x), _mm_xor_si128(inOrder, _mm_set1_epi8(sizeof(T) - 1))));
    }
    T operator()(T x) const { return (*this)(Vec<T>{x})[0]; }
};

template <class T>
ZelStatus swapBytes(const T* src, T* dst, int len)
{
    map(dst, size_t(len), SwapBytes<T>(), src);
    return zelOk;
}

} // namespace

UNARY(zelsSwapBytes_16u, zelsSwapBytes_16u_I, Zel16u, swapBytes)
UNARY(zelsSwapBytes_32u, zelsSwapBytes_32u_I, Zel32u, swapBytes)
UNARY(zelsSwapBytes_64u, zelsSwapBytes_64u_I, Zel64u, swapBytes)

ZelStatus zelsSwapBytes_24u(const Zel24u* pSrc, Zel24u* pDst, int len)
{
    // Each lane holds one element in its low three bytes. Outer bytes change places, and -1 puts a
    // zero on top, so the result stays within 24 bits: 0x123456 becomes 0x563412.
    return convert(pSrc, pDst, len, [](Int4 v) {
        return Int4(
            _mm_shuffle_epi8(__m128i(v), _mm_setr_epi8(2, 1, 0, -1, 6, 5, 4, -1, 10, 9, 8, -1, 14, 13, 12, -1)));
    });
}
ZelStatus zelsSwapBytes_24u_I(Zel24u* pSrcDst, int len) { return zelsSwapBytes_24u(pSrcDst, pSrcDst, len); }

} // namespace zel
