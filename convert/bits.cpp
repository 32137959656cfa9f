// Bitwise logic, shifts and byte swaps.
#include "zelsp.h"

#include "arith/forms.h"
#include "convert/loops.h"

namespace zel {

static constexpr auto both = [](auto a, auto b) { return a & b; };
static constexpr auto either = [](auto a, auto b) { return a | b; };
static constexpr auto differs = [](auto a, auto b) { return a ^ b; };

// Out of place and in place, where a value that changes nothing leaves the vector untouched.
#define WITH_VALUE(name, type, Value, function)                                                                        \
    ZelStatus zels##name##_##type(const Zel##type* pSrc, Value val, Zel##type* pDst, int len)                          \
    {                                                                                                                  \
        return function(pSrc, val, pDst, len);                                                                         \
    }                                                                                                                  \
    ZelStatus zels##name##_##type##_I(Value val, Zel##type* pSrcDst, int len)                                          \
    {                                                                                                                  \
        return function(pSrcDst, val, pSrcDst, len);                                                                   \
    }

template <const auto& op, class T>
static ZelStatus combine(const T* src, T val, T* dst, int len)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    if (src == dst && op(T(0), val) == T(0) && op(T(-1), val) == T(-1)) return zelOk;
    map(dst, size_t(len), op, src, constant(val));
    return zelOk;
}

#define LOGIC(type)                                                                                                    \
    VECTORS(And, type, both)                                                                                           \
    VECTORS(Or, type, either)                                                                                          \
    VECTORS(Xor, type, differs)                                                                                        \
    WITH_VALUE(AndC, type, Zel##type, combine<both>)                                                                   \
    WITH_VALUE(OrC, type, Zel##type, combine<either>)                                                                  \
    WITH_VALUE(XorC, type, Zel##type, combine<differs>)                                                                \
    ZelStatus zelsNot_##type(const Zel##type* pSrc, Zel##type* pDst, int len)                                          \
    {                                                                                                                  \
        return zelsXorC_##type(pSrc, Zel##type(-1), pDst, len);                                                        \
    }                                                                                                                  \
    ZelStatus zelsNot_##type##_I(Zel##type* pSrcDst, int len) { return zelsNot_##type(pSrcDst, pSrcDst, len); }
LOGIC(8u)
LOGIC(16u)
LOGIC(32u)

// ---- shifts ----

namespace {

// Counts beyond the width shift everything out, as the instructions do by themselves.
template <class T, bool left>
struct Shift {
    __m128i count;
    Vec<Zel8u> kept; // what a byte has left of its own: they are shifted in lanes of 16 bits
    explicit Shift(int val)
        : count(_mm_cvtsi32_si128(val)),
          kept(Vec<Zel8u>(_mm_set1_epi8(char(left ? 0xFF << std::min(val, 8) : 0xFF >> std::min(val, 8)))))
    {
    }
    Vec<T> operator()(Vec<T> x) const
    {
        const __m128i v = __m128i(x);
        if constexpr (sizeof(T) == 4) return Vec<T>(left ? _mm_sll_epi32(v, count) : _mm_sra_epi32(v, count));
        const Vec<T> shifted = Vec<T>(left                  ? _mm_sll_epi16(v, count)
                                      : std::is_signed_v<T> ? _mm_sra_epi16(v, count)
                                                            : _mm_srl_epi16(v, count));
        return sizeof(T) == 1 ? shifted & Vec<T>(kept) : shifted;
    }
    T operator()(T x) const { return (*this)(Vec<T>{x})[0]; }
};

} // namespace

template <bool left, class T>
static ZelStatus shift(const T* src, int val, T* dst, int len)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    if (val < 0) return zelErrShift;
    if (src == dst && val == 0) return zelOk;
    map(dst, size_t(len), Shift<T, left>(val), src);
    return zelOk;
}

WITH_VALUE(LShiftC, 8u, int, shift<true>)
WITH_VALUE(LShiftC, 16u, int, shift<true>)
WITH_VALUE(LShiftC, 16s, int, shift<true>)
WITH_VALUE(LShiftC, 32s, int, shift<true>)
WITH_VALUE(RShiftC, 8u, int, shift<false>)
WITH_VALUE(RShiftC, 16u, int, shift<false>)
WITH_VALUE(RShiftC, 16s, int, shift<false>)
WITH_VALUE(RShiftC, 32s, int, shift<false>)

// ---- byte swaps ----

namespace {
template <class T>
struct SwapBytes {
    Vec<T> operator()(Vec<T> x) const
    {
        const __m128i inOrder = _mm_setr_epi8(0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15);
        return Vec<T>(_mm_shuffle_epi8(__m128i(x), _mm_xor_si128(inOrder, _mm_set1_epi8(sizeof(T) - 1))));
    }
    T operator()(T x) const { return (*this)(Vec<T>{x})[0]; }
};

} // namespace

#define SWAP_BYTES(type)                                                                                               \
    ZelStatus zelsSwapBytes_##type(const Zel##type* pSrc, Zel##type* pDst, int len)                                    \
    {                                                                                                                  \
        return convertPlain(pSrc, pDst, len, SwapBytes<Zel##type>());                                                  \
    }                                                                                                                  \
    ZelStatus zelsSwapBytes_##type##_I(Zel##type* pSrcDst, int len)                                                    \
    {                                                                                                                  \
        return zelsSwapBytes_##type(pSrcDst, pSrcDst, len);                                                            \
    }
SWAP_BYTES(16u)
SWAP_BYTES(32u)
SWAP_BYTES(64u)

ZelStatus zelsSwapBytes_24u(const Zel24u* pSrc, Zel24u* pDst, int len)
{
    return convert(pSrc, pDst, len, [](Int4 v) {
        return Int4(
            _mm_shuffle_epi8(__m128i(v), _mm_setr_epi8(2, 1, 0, -1, 6, 5, 4, -1, 10, 9, 8, -1, 14, 13, 12, -1)));
    });
}
ZelStatus zelsSwapBytes_24u_I(Zel24u* pSrcDst, int len) { return zelsSwapBytes_24u(pSrcDst, pSrcDst, len); }

} // namespace zel
