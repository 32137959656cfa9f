// Square roots.
#include "frame/forms.h"
#include "simd/scale.h"
#include "vmath/lift.h"
#include "zelsp.h"

namespace zel {
namespace {

// ---- real numbers ----

template <class T>
struct Root {
    Bits<T>& negative;
    Vec<T> operator()(Vec<T> x) const
    {
        negative |= x < 0;
        return squareRoot(x);
    }
    T operator()(T x) const { return (*this)(splat(x))[0]; }
};

// A negative element leaves no trace among the caller's flags. Singles don't trap either.
ZelStatus root(const Zel32f* src, Zel32f* dst, int len)
{
    const MxcsrScope scope(mxcsrMasks, mxcsrMasks | mxcsrInvalid);
    Bits<Zel32f> negative = {};
    map(dst, size_t(len), Root<Zel32f>{negative}, src);
    return laneMask(negative) ? zelWarnSqrtNegArg : zelOk;
}
ZelStatus root(const Zel64f* src, Zel64f* dst, int len)
{
    const MxcsrScope scope(0, mxcsrInvalid);
    Bits<Zel64f> negative = {};
    map(dst, size_t(len), Root<Zel64f>{negative}, src);
    return laneMask(negative) ? zelWarnSqrtNegArg : zelOk;
}

// ---- complex numbers ----

// The parts of the root of x + iy, for x and y that aren't negative
template <class V>
struct RootParts {
    V greater, lesser;
    RootParts(V x, V y)
        : greater(squareRoot((squareRoot(x * x + y * y) + x) / 2)), lesser(y / (greater == 0 ? V{} + 1 : 2 * greater))
    {
    }
};

// A negative real part of the element exchanges the parts of the root. The imaginary part keeps its sign.
// zeroSigns: -0 counts as negative.
template <class C, bool zeroSigns>
struct ComplexRoot {
    using T = Part<C>;
    using V = Vec<T>;
    static constexpr size_t step = lanes<T>;

    void block(C* dst, const C* src) const
    {
        const V a = loadAs<V>(src), b = loadAs<V>(src + step / 2), x = everySecond<0>(a, b), y = everySecond<1>(a, b);
        const Bits<T> signBit = Bits<T>(-V{});
        const V sizeX = V(Bits<T>(x) & ~signBit), sizeY = V(Bits<T>(y) & ~signBit);

        // Scaled by 4^-h, so that no square gets out of range.
        constexpr int digits = std::numeric_limits<T>::digits - 1, bias = std::numeric_limits<T>::max_exponent - 1;
        constexpr int middle = (bias + 1) / 2;
        const Words<T> g = ((Words<T>(sizeX > sizeY ? sizeX : sizeY) >> digits) + 1) >> 1; // h + middle
        const V down = V((bias + middle - g) << digits), up = V((g + (bias - middle)) << digits);
        const RootParts<V> root(sizeX * down * down, sizeY * down * down);

        const auto signs = [=](V v) { return (zeroSigns ? Bits<T>(v) : Bits<T>(v < 0)) & signBit; };
        const Bits<T> negative = flipSign(V{} + 1, signs(x)) < 0;
        const V re = (negative ? root.lesser : root.greater) * up;
        V im = flipSign((negative ? root.greater : root.lesser) * up, signs(y));
        if (sizeof(T) == 4) im += 0; // -0 comes out as 0
        storeVec(realParts(dst), firstPairs(re, im));
        storeVec(realParts(dst + step / 2), lastPairs(re, im));
    }

    C operator()(C z) const
    {
        C many[step] = {z};
        block(many, many);
        return many[0];
    }
};

template <bool zeroSigns, class C>
ZelStatus complexRoot(const C* src, C* dst, int len)
{
    map(dst, size_t(len), ComplexRoot<C, zeroSigns>(), src);
    return zelOk;
}

// ---- integers ----

template <class S, class D>
ZelStatus root(const S* src, D* dst, int len, int scaleFactor)
{
    if (sizeof(S) <= 2 && scaleFactor >= -1) { // no root is so close to a half that it takes double precision
        const UsualScope usual;
        const float factor = float(powerOfTwo(-std::min(scaleFactor, 16)));
        Int4 signs = {};
        const auto op = [&, factor](Int4 x) {
            signs |= x;
            return toInts(squareRoot(toFloats(x & ~(x >> 31))) * factor);
        };
        mapQuads(dst, size_t(len), op, src);
        return laneMask(signs) ? zelWarnSqrtNegArg : zelOk;
    }
    Double2 negative = {};
    const auto half = [&](Double2 x) {
        negative = Double2(Bits<double>(negative) | (x < 0));
        return squareRoot(Double2(_mm_max_pd(x, Double2{})));
    };
    const auto op = [&](Double4 x) { return Double4{half(x.low), half(x.high)}; };
    mapScaled<double>(dst, size_t(len), std::min(scaleFactor, 63), op, src); // beyond, it wouldn't see the signs
    return laneMask(Bits<double>(negative)) ? zelWarnSqrtNegArg : zelOk;
}

ZelStatus root(const Zel16sc* src, Zel16sc* dst, int len, int scaleFactor)
{
    if (len == 1) { // quads hold two elements
        Zel16sc two[2] = {load(src)};
        root(two, two, 2, scaleFactor);
        store(dst, two[0]);
        return zelOk;
    }
    const auto op = [](Double4 z) {
        const Double2 x = everySecond<0>(z.low, z.high), y = everySecond<1>(z.low, z.high);
        const RootParts<Double2> root(_mm_max_pd(x, -x), _mm_max_pd(y, -y));
        const Double2 re = x < 0 ? root.lesser : root.greater, im = x < 0 ? root.greater : root.lesser;
        const Double2 signedIm = y < 0 ? -im : im;
        return Double4{firstPairs(re, signedIm), lastPairs(re, signedIm)};
    };
    mapScaled<double>(realParts(dst), 2 * size_t(len), scaleFactor, op, realParts(src));
    return zelOk;
}

// sqrt(x) * 2^-scaleFactor, rounded to the nearest integer, halves to the even one, and limited to `most`.
int64_t scaledRoot(uint64_t x, int64_t scaleFactor, int64_t most)
{
    if (x == 0) return 0;
    // N = 4^k x has its highest bit among the first two.
    const int k = __builtin_clzll(x) / 2;
    const uint64_t N = x << 2 * k;
    // The root of N as an integer s, which the conversion gives to within 1, and the rest.
    uint64_t s = std::min<uint64_t>(uint64_t(__builtin_sqrt(double(N))), 0xFFFFFFFF);
    if (s * s > N) --s;
    if (N - s * s > 2 * s) ++s;
    const uint64_t rest = N - s * s;
    // 32 digits more: the root of 2^64 N is 2^32 s + q, or 1 less where the square of q doesn't fit in.
    const uint64_t q = std::min<uint64_t>((rest << 31) / s, 0xFFFFFFFF);
    const uint64_t left = (rest << 31) - q * s;
    const uint64_t root = (s << 32) + q - (q * q >> 33 >= left && q * q > left << 33);

    // That is 2^(32 + k) times the root of x.
    const int64_t shift = 32 + k + scaleFactor;
    if (shift < 1) return most;
    if (shift > 64) return 0;
    const uint64_t whole = shift == 64 ? 0 : root >> shift, tail = root << (64 - shift), half = uint64_t(1) << 63;
    const bool up = tail > half || (tail == half && (rest != 0 || (whole & 1)));
    return int64_t(std::min<uint64_t>(whole + up, uint64_t(most)));
}

// The same for two elements; negative ones give 0 and leave their sign.
struct LongRoot {
    int scaleFactor;
    int64_t most;
    Vec<int64_t>& signs;
    double factor = powerOfTwo(-std::clamp(scaleFactor, -64, 64));

    Vec<int64_t> operator()(Vec<int64_t> x) const
    {
        signs |= x;
        x &= ~Vec<int64_t>(_mm_shuffle_epi32(_mm_srai_epi32(__m128i(x), 31), 0xF5));
        // There is no conversion: the halves are set into the fractions of 2^52 and 2^84.
        const Double2 low = Double2((x & UINT32_MAX) | bitCast<int64_t>(0x1p52));
        const Double2 high = Double2((Words<double>(x) >> 32) | bitCast<uint64_t>(0x1p84));
        const Double2 y = squareRoot((high - (0x1p84 + 0x1p52)) + low) * factor;
        const Double2 t = y + 0x1p52, rest = y - (t - 0x1p52);
        // y is off by less than 2^-50 of itself, which tells except next to a half.
        if (__builtin_expect(laneMask(Bits<double>(rest * rest < 0.25 - y * 0x1p-50)) == 3, 1))
            return Vec<int64_t>(_mm_min_pd(t, splat(0x1p52 + double(most)))) ^ bitCast<int64_t>(0x1p52);
        return Vec<int64_t>{scaledRoot(uint64_t(x[0]), scaleFactor, most),
                            scaledRoot(uint64_t(x[1]), scaleFactor, most)};
    }
    int64_t operator()(int64_t x) const { return (*this)(Vec<int64_t>{x, x})[0]; }
};

template <class D>
ZelStatus root(const Zel64s* src, D* dst, int len, int scaleFactor)
{
    constexpr int64_t most = std::numeric_limits<D>::max();
    Vec<int64_t> signs = {};
    const LongRoot op = {scaleFactor, most, signs};
    if constexpr (sizeof(D) == 8) {
        map(dst, size_t(len), op, src);
    } else {
        Zel64s buffer[piece];
        for (int i = 0, n; i < len; i += n) {
            n = std::min(len - i, piece);
            map(buffer, size_t(n), op, src + i);
            convert(buffer, dst + i, n);
        }
    }
    return laneMask(Bits<double>(signs)) ? zelWarnSqrtNegArg : zelOk;
}

} // namespace

// clang-format off
UNARY(zelsSqrt_32f, zelsSqrt_32f_I, Zel32f, root)
UNARY(zelsSqrt_64f, zelsSqrt_64f_I, Zel64f, root)
UNARY(zelsSqrt_32fc, zelsSqrt_32fc_I, Zel32fc, complexRoot<true>)
UNARY(zelsSqrt_64fc, zelsSqrt_64fc_I, Zel64fc, complexRoot<false>)
UNARY(zelsSqrt_64fc_v1, zelsSqrt_64fc_I_v1, Zel64fc, complexRoot<true>)
UNARY_SCALED(zelsSqrt_8u_Sfs, zelsSqrt_8u_ISfs, Zel8u, root)
UNARY_SCALED(zelsSqrt_16u_Sfs, zelsSqrt_16u_ISfs, Zel16u, root)
UNARY_SCALED(zelsSqrt_16s_Sfs, zelsSqrt_16s_ISfs, Zel16s, root)
UNARY_SCALED(zelsSqrt_16sc_Sfs, zelsSqrt_16sc_ISfs, Zel16sc, root)
UNARY_SCALED(zelsSqrt_64s_Sfs, zelsSqrt_64s_ISfs, Zel64s, root)
INTO_SCALED(zelsSqrt_32s16s_Sfs, Zel32s, Zel16s, root)
INTO_SCALED(zelsSqrt_64s16s_Sfs, Zel64s, Zel16s, root)
// clang-format on

} // namespace zel
