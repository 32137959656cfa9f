// Quotients. The first source holds the divisors, the second the dividends. A zero among the divisors doesn't stop the
// work; the status tells of it.
#include <cmath>

#include "zelsp.h"

#include "frame/forms.h"

namespace zel {

namespace {
struct Quotient {};
} // namespace

template <class V>
static bool any(V mask)
{
    return _mm_movemask_epi8(__m128i(mask)) != 0;
}

// ---- integers ----

// A divisor of 0 becomes next to nothing: its quotient is limited by the sign of the dividend, or 0. Added to all
// divisors, that would change the others too, where the caller has set another rounding.
static Float4 nonzero(Float4 d, Int4 zero) { return Float4(Int4(d) | (zero & Int4(Float4{} + 0x1p-100f))); }
static Double2 nonzero(Double2 d) { return d == 0 ? Double2{} + 0x1p-100 : d; }
static Double4 nonzero(Double4 d, Int4) { return {nonzero(d.low), nonzero(d.high)}; }

namespace {
// The conversion limits doubles below the range of int, but is invalid then. That neither traps nor shows.
struct QuietScope : MxcsrScope {
    QuietScope() : MxcsrScope(mxcsrMasks, mxcsrMasks | mxcsrInvalid) {}
};
} // namespace

// Quotients times 2^-scaleFactor, which toInts takes in quads of floats or of doubles.
template <class D, class A, class B, class ToInts>
static ZelStatus quotients(D* dst, int len, int scaleFactor, A divisors, B dividends, ToInts toInts)
{
    const int s = std::clamp(scaleFactor, -64, 64);
    Int4 zeros = {};
    const auto run = [&](auto widened, auto factor) {
        const auto op = [&zeros, widened, factor, toInts](Int4 d, Int4 x) {
            const Int4 zero = d == 0;
            zeros |= zero;
            return toInts(widened(x) * factor / nonzero(widened(d), zero));
        };
        mapQuads(dst, size_t(len), op, divisors, dividends);
    };
    // Single precision tells the quotients of 16-bit numbers from halves and integers next to them, unless they are
    // scaled up by more.
    if (sizeof(Element<B>) <= 2 && s >= -4)
        run([](Int4 x) { return toFloats(x); }, float(powerOfTwo(-s)));
    else {
        const QuietScope quiet;
        run([](Int4 x) { return toDoubles(x); }, powerOfTwo(-s));
    }
    return any(zeros) ? zelWarnDivByZero : zelOk;
}

// The same, to the nearest integers or as the caller has set.
template <class D, class A, class B>
static ZelStatus quotients(D* dst, int len, int scaleFactor, A divisors, B dividends)
{
    return quotients(dst, len, scaleFactor, divisors, dividends, [](auto x) { return toInts(limited<D>(x)); });
}

template <class A, class B>
static ZelStatus quotients(Zel16sc* dst, int len, int scaleFactor, A divisors, B dividends)
{
    const double factor = powerOfTwo(-std::clamp(scaleFactor, -64, 64));
    const auto one = [=](Double2 d, Double2 x) {
        const Double2 squares = d * d;
        return ComplexTimesConj()(x, d) * (factor / nonzero(squares + turned(squares)));
    };
    Int4 zeros = {};
    const auto op = [&zeros, one](Int4 divisor, Int4 dividend) {
        const Int4 zero = divisor == 0;
        zeros |= zero & Int4(_mm_shuffle_epi32(__m128i(zero), 0xB1));
        const Double4 d = toDoubles(divisor), x = toDoubles(dividend);
        return toInts(limited<Zel16s>(Double4{one(d.low, x.low), one(d.high, x.high)}));
    };
    const QuietScope quiet;
    mapQuads<2>(realParts(dst), size_t(len) * 2, op, realParts(divisors), realParts(dividends));
    return any(zeros) ? zelWarnDivByZero : zelOk;
}

template <class T>
static ZelStatus applyScaled(Quotient, const T* divisors, const T* dividends, T* dst, int len, int scaleFactor)
{
    return quotients(dst, len, scaleFactor, divisors, dividends);
}
template <class T>
static ZelStatus applyScaled(Quotient, Constant<T> divisor, const T* src, T* dst, int len, int scaleFactor)
{
    const T val = divisor.even, zero = {};
    if (memcmp(&val, &zero, sizeof(T)) == 0) return zelErrDivByZero;
    if (scaleFactor > std::numeric_limits<Part<T>>::digits) {
        zeroBytes(dst, size_t(len) * sizeof(T)); // all are at most one half
        return zelOk;
    }
    if constexpr (parts<T> == 2 || sizeof(T) == 1)
        return quotients(dst, len, scaleFactor, divisor, src);
    else {
        if (val == 1 && scaleFactor == 0 && src == dst) return zelOk;
        // Callers know these as products with the rounded reciprocal.
        const float factor = float(powerOfTwo(-std::max(scaleFactor, -64))) / float(val);
        const auto op = [=](Int4 x) { return multiplied<T>(x, factor); };
        mapQuads(dst, size_t(len), op, src);
        return zelOk;
    }
}

// clang-format off
VECTORS_SCALED(zelsDiv_8u_Sfs, zelsDiv_8u_ISfs, Zel8u, Quotient())
VECTORS_SCALED(zelsDiv_16s_Sfs, zelsDiv_16s_ISfs, Zel16s, Quotient())
VECTORS_SCALED(zelsDiv_16u_Sfs, zelsDiv_16u_ISfs, Zel16u, Quotient())
VECTORS_SCALED(zelsDiv_32s_Sfs, zelsDiv_32s_ISfs, Zel32s, Quotient())
VECTORS_SCALED(zelsDiv_16sc_Sfs, zelsDiv_16sc_ISfs, Zel16sc, Quotient())
CONSTANT_SCALED(zelsDivC_8u_Sfs, zelsDivC_8u_ISfs, Zel8u, Quotient())
CONSTANT_SCALED(zelsDivC_16s_Sfs, zelsDivC_16s_ISfs, Zel16s, Quotient())
CONSTANT_SCALED(zelsDivC_16u_Sfs, zelsDivC_16u_ISfs, Zel16u, Quotient())
CONSTANT_SCALED(zelsDivC_16sc_Sfs, zelsDivC_16sc_ISfs, Zel16sc, Quotient())
// clang-format on

ZelStatus zelsDiv_32s16s_Sfs(const Zel16s* pSrc1, const Zel32s* pSrc2, Zel16s* pDst, int len, int scaleFactor)
{
    if (ZelStatus status = check(len, pSrc1, pSrc2, pDst)) return status;
    return quotients(pDst, len, scaleFactor, pSrc1, pSrc2);
}

ZelStatus zelsDivCRev_16u(const Zel16u* pSrc, Zel16u val, Zel16u* pDst, int len)
{
    if (ZelStatus status = check(len, pSrc, pDst)) return status;
    return quotients(pDst, len, 0, pSrc, constant(val));
}
ZelStatus zelsDivCRev_16u_I(Zel16u val, Zel16u* pSrcDst, int len)
{
    return zelsDivCRev_16u(pSrcDst, val, pSrcDst, len);
}

template <class T>
static ZelStatus divideInMode(const T* src1, const T* src2, T* dst, int len, int mode, int scaleFactor)
{
    if (ZelStatus status = check(len, src1, src2, dst)) return status;
    const MxcsrScope nearest(roundNear);
    const auto run = [=](auto toInts) { return quotients(dst, len, scaleFactor, src1, src2, toInts); };
    switch (mode) {
    case zelRoundModeZero:
        return run([](auto x) { return cutToInts(limited<T>(x)); });
    case zelRoundModeNear:
        return run([](auto x) { return toInts(limited<T>(x)); });
    case zelRoundModeHalfAway:
        return run([](auto x) {
            x = limited<T>(x);
            const Int4 halves = cutToInts(x + x);
            return (halves - (halves >= 0)) >> 1; // true is -1
        });
    }
    return zelErrRoundMode;
}

#define ROUNDED(name, inPlace, T)                                                                                      \
    ZelStatus name(const T* pSrc1, const T* pSrc2, T* pDst, int len, int rndMode, int scaleFactor)                     \
    {                                                                                                                  \
        return divideInMode(pSrc1, pSrc2, pDst, len, rndMode, scaleFactor);                                            \
    }                                                                                                                  \
    ZelStatus inPlace(const T* pSrc, T* pSrcDst, int len, int rndMode, int scaleFactor)                                \
    {                                                                                                                  \
        return divideInMode(pSrc, pSrcDst, pSrcDst, len, rndMode, scaleFactor);                                        \
    }
ROUNDED(zelsDiv_Round_8u_Sfs, zelsDiv_Round_8u_ISfs, Zel8u)
ROUNDED(zelsDiv_Round_16s_Sfs, zelsDiv_Round_16s_ISfs, Zel16s)
ROUNDED(zelsDiv_Round_16u_Sfs, zelsDiv_Round_16u_ISfs, Zel16u)

// ---- floating point ----

namespace {
// A zero divisor counts as positive, whatever its sign. Where the dividend is 0 too, nan is the result. The status
// tells of it, so the processor's flag isn't raised.
template <class T>
struct RealQuotient {
    bool* zero;
    Vec<T> nan;
    Vec<T> operator()(Vec<T> d, Vec<T> n) const
    {
        const auto zeros = d == 0;
        if (!any(zeros)) return n / d;
        *zero = true;
        const auto infinity = decltype(zeros)(Vec<T>{} + T(INFINITY)), sign = decltype(zeros)(-Vec<T>{});
        const Vec<T> byZero = ((n == 0) | (n != n)) ? nan : Vec<T>((decltype(zeros)(n) & sign) | infinity);
        return zeros ? byZero : n / (zeros ? Vec<T>{} + 1 : d);
    }
    T operator()(T d, T n) const { return d != 0 ? n / d : (*this)(Vec<T>{} + d, Vec<T>{} + n)[0]; }
};

// A divisor counts as zero when its squared magnitude is 0.
struct ComplexQuotient : OnComplex {
    bool* zero;
    template <class T>
    T operator()(T d, T n) const
    {
        const T product = ComplexTimesConj()(n, d);
        if constexpr (parts<T> == 2) {
            const auto m = d.re * d.re + d.im * d.im;
            if (m != 0) return {product.re / m, product.im / m};
            *zero = true;
            return {NAN, NAN};
        } else {
            const T squares = d * d, m = squares + turned(squares);
            const auto zeros = m == 0;
            if (!any(zeros)) return product / m;
            *zero = true;
            return zeros ? T{} + NAN : product / (zeros ? T{} + 1 : m);
        }
    }
};
} // namespace

template <class Op, class D, class A, class B>
static ZelStatus floatQuotients(Op op, A divisors, B dividends, D* dst, int len)
{
    bool zero = false;
    op.zero = &zero;
    map(dst, size_t(len), op, divisors, dividends);
    return zero ? zelWarnDivByZero : zelOk;
}

static ZelStatus apply(Quotient, const Zel32f* divisors, const Zel32f* dividends, Zel32f* dst, int len)
{
    const Float4 nan = Float4(Int4{} + 0x7FBFFFFF); // callers know it by its bits
    return floatQuotients(RealQuotient<Zel32f>{nullptr, nan}, divisors, dividends, dst, len);
}
template <class C>
static ZelStatus apply(Quotient, const C* divisors, const C* dividends, C* dst, int len)
{
    return floatQuotients(ComplexQuotient(), divisors, dividends, dst, len);
}

// Constants divide as factors: callers know the results as products with the rounded reciprocal.
#define FACTOR(T, product)                                                                                             \
    static ZelStatus multiply(const T* src, T val, T* dst, int len) { return product(src, val, dst, len); }
FACTOR(Zel32f, zelsMulC_32f)
FACTOR(Zel64f, zelsMulC_64f)
FACTOR(Zel32fc, zelsMulC_32fc)
FACTOR(Zel64fc, zelsMulC_64fc)

template <class T>
static ZelStatus apply(Quotient, Constant<T> divisor, const T* src, T* dst, int len)
{
    const T val = divisor.even;
    if constexpr (parts<T> == 2) {
        const auto m = val.re * val.re + val.im * val.im;
        if (m == 0) return zelErrDivByZero;
        const auto r = 1 / m;
        if (std::isinf(r)) return multiply(src, {val.re / m, 0 - val.im / m}, dst, len); // m is denormal
        return multiply(src, {val.re * r, 0 - r * val.im}, dst, len);
    } else {
        if (val == 0) return zelErrDivByZero;
        if (!std::isinf(1 / val)) return multiply(src, 1 / val, dst, len);
        const auto op = [](T d, T x) { return x / d; };
        map(dst, size_t(len), op, divisor, src);
        return zelOk;
    }
}

// clang-format off
VECTORS(zelsDiv_32f, zelsDiv_32f_I, Zel32f, Quotient())
VECTORS(zelsDiv_32fc, zelsDiv_32fc_I, Zel32fc, Quotient())
VECTORS(zelsDiv_64fc, zelsDiv_64fc_I, Zel64fc, Quotient())
CONSTANT(zelsDivC_32f, zelsDivC_32f_I, Zel32f, Quotient())
CONSTANT(zelsDivC_64f, zelsDivC_64f_I, Zel64f, Quotient())
CONSTANT(zelsDivC_32fc, zelsDivC_32fc_I, Zel32fc, Quotient())
CONSTANT(zelsDivC_64fc, zelsDivC_64fc_I, Zel64fc, Quotient())
// clang-format on

ZelStatus zelsDivCRev_32f(const Zel32f* pSrc, Zel32f val, Zel32f* pDst, int len)
{
    if (ZelStatus status = check(len, pSrc, pDst)) return status;
    return floatQuotients(RealQuotient<Zel32f>{nullptr, Float4{} + NAN}, pSrc, constant(val), pDst, len);
}
ZelStatus zelsDivCRev_32f_I(Zel32f val, Zel32f* pSrcDst, int len)
{
    return zelsDivCRev_32f(pSrcDst, val, pSrcDst, len);
}

// ---- doubles, with one division for eight quotients ----

// These values and their reciprocals are normal numbers. A NaN among them must make the last one NaN too.
static bool normal(std::initializer_list<Double2> values)
{
    const Double2 magnitude = bitCast<Double2>(Vec<int64_t>{} + INT64_MAX);
    Double2 least = Double2{} + INFINITY, most = {};
    for (Double2 v : values) {
        v = _mm_and_pd(v, magnitude);
        least = _mm_min_pd(least, v), most = _mm_max_pd(most, v);
    }
    return _mm_movemask_epi8(__m128i((least >= 0x1p-1022) & (most < 0x1p1022))) == 0xFFFF;
}

// Writes eight quotients, unless a value on the way would leave the range of normal numbers.
template <int variant>
static bool eightQuotients(const double* d, const double* n, double* dst)
{
    const Double2 x[4] = {loadVec(d), loadVec(d + 2), loadVec(d + 4), loadVec(d + 6)};
    const auto low = [](Double2 a, Double2 b) { return Double2(_mm_unpacklo_pd(a, b)); };
    const auto high = [](Double2 a, Double2 b) { return Double2(_mm_unpackhi_pd(a, b)); };
    // Each lane of a, b, c and e is a group of four that shares a reciprocal: divisors 0 to 3 and 4 to 7, or the even
    // ones and the odd ones.
    constexpr bool halves = variant == 1;
    const Double2 a = halves ? low(x[0], x[2]) : x[0], b = halves ? high(x[0], x[2]) : x[2];
    const Double2 c = halves ? low(x[1], x[3]) : x[1], e = halves ? high(x[1], x[3]) : x[3];
    const Double2 ab = a * b, ce = c * e, all = ab * ce;

    // Between 2^-127 and 2^129, divisors can't lead out of the range.
    const auto usual = [](Double2 v, Double2 w) {
        const auto exponents = Vec<Zel32u>(_mm_shuffle_ps(_mm_castpd_ps(v), _mm_castpd_ps(w), 0xDD));
        return ((exponents + 0x08000000) & 0x70000000) == 0x40000000;
    };
    if (_mm_movemask_epi8(__m128i(usual(a, b) & usual(c, e))) != 0xFFFF && !normal({a, b, c, e, ab, ce, all}))
        return false;

    const Double2 inverse = 1 / all, inverseAb = ce * inverse, inverseCe = ab * inverse;
    const Double2 ra = b * inverseAb, rb = a * inverseAb, rc = e * inverseCe, re = c * inverseCe;
    Double2 q[4] = {halves ? low(ra, rb) : ra, halves ? low(rc, re) : rc, halves ? high(ra, rb) : rb,
                    halves ? high(rc, re) : re};
    for (int k = 0; k < 4; ++k) q[k] *= loadVec(n + 2 * k);
    if (variant == 0) { // callers know these without their last two bits
        const __m128d nan = _mm_or_pd(_mm_cmpunord_pd(q[0], q[1]), _mm_cmpunord_pd(q[2], q[3]));
        const bool someNan = _mm_movemask_pd(nan) != 0;
        for (Double2& v : q) {
            const Double2 cut = Double2((Vec<int64_t>(v) + 2) & ~int64_t(3));
            v = someNan ? (v == v ? cut : v) : cut;
        }
    }
    for (int k = 0; k < 4; ++k) storeVec(dst + 2 * k, q[k]);
    return true;
}

template <int variant>
static ZelStatus doubles(const double* divisors, const double* dividends, double* dst, int len)
{
    if (ZelStatus status = check(len, divisors, dividends, dst)) return status;
    bool zero = false;
    size_t i = 0;
    const auto exactly = [&](size_t n) {
        const Double2 nan = Double2{} + (variant == 0 ? NAN : -NAN);
        map(dst + i, n, RealQuotient<double>{&zero, nan}, divisors + i, dividends + i);
        i += n;
    };
    const size_t n = size_t(len);
    if (variant == 0 && uintptr_t(dst) % 16 == 8) exactly(1);
    while (n - i >= 8)
        if (eightQuotients<variant>(divisors + i, dividends + i, dst + i))
            i += 8;
        else
            exactly(8);
    exactly(n - i);
    return zero ? zelWarnDivByZero : zelOk;
}

ZelStatus zelsDiv_64f(const Zel64f* pSrc1, const Zel64f* pSrc2, Zel64f* pDst, int len)
{
    return doubles<0>(pSrc1, pSrc2, pDst, len);
}
ZelStatus zelsDiv_64f_v1(const Zel64f* pSrc1, const Zel64f* pSrc2, Zel64f* pDst, int len)
{
    return doubles<1>(pSrc1, pSrc2, pDst, len);
}
ZelStatus zelsDiv_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, int len)
{
    return doubles<0>(pSrc, pSrcDst, pSrcDst, len);
}
ZelStatus zelsDiv_64f_I_v1(const Zel64f* pSrc, Zel64f* pSrcDst, int len)
{
    return doubles<1>(pSrc, pSrcDst, pSrcDst, len);
}

} // namespace zel
