// Thresholds on the magnitudes of complex elements. They compare squares, so that most elements need no root.
#include "sort/threshold.h"

namespace zel {
namespace {

using namespace threshold;

// ---- 16 bits: an element is a lane of 32 ----

template <class Rule>
void mapElements(const Zel16sc* src, Zel16sc* dst, int len, Rule rule)
{
    mapLanes(reinterpret_cast<const Zel32s*>(src), reinterpret_cast<Zel32s*>(dst), len, rule);
}

// The squared magnitudes less 1, because that of (-32768, -32768) is 2^31.
Int4 squaresLess1(Int4 z) { return Int4(UInt4(_mm_madd_epi16(__m128i(z), __m128i(z))) - 1); }

template <Side side>
Int4 beyond(Int4 z, int level)
{
    return side == below ? squaresLess1(z) < level * level - 1 : squaresLess1(z) > level * level - 1;
}

// The parts are rounded so that the result lies on the right side of the level. `nudge` exceeds the rounding errors, so
// an integer that is the exact result comes out.
template <Side side>
void scaleTo(const Zel16sc* src, Zel16sc* dst, int len, Zel16s level)
{
    constexpr double nudge = side == above ? 1.25e-11 : 0.9999999999582077;
    mapElements(src, dst, len, [=](Int4 z) {
        const Int4 replaced = beyond<side>(z, level);
        if (!laneMask(replaced)) return z;
        const Int4 raised = z - (z == 0); // 0 has no phase and counts as (1, 0)
        const Double4 m = toDoubles(squaresLess1(raised)) + 1;
        const double square = level * level;
        const Double4 factor = {_mm_sqrt_pd(square / m.low), _mm_sqrt_pd(square / m.high)};
        const auto part = [=](Int4 p) {
            const Int4 size = cutToInts(toDoubles(Int4(_mm_abs_epi32(__m128i(p)))) * factor + nudge);
            return UInt4(_mm_sign_epi32(__m128i(size), __m128i(p)));
        };
        return replaced ? Int4((part(Int4(UInt4(raised) << 16) >> 16) & 0xFFFF) | part(raised >> 16) << 16) : z;
    });
}

// ---- floating point ----

// A square that has neither underflowed nor overflowed. Rounded down or towards 0, an overflow gives the largest
// number.
template <class T>
bool inRange(T x)
{
    return x >= std::numeric_limits<T>::min() && x < std::numeric_limits<T>::max();
}

// For any element and level, also those whose squares are out of range.
template <Side side, class C, class T>
C scaledTo(C z, T level)
{
    using U = Unbounded<T>;
    const T m = z.re * z.re + z.im * z.im, square = level * level;
    const auto size = [=] { return U::magnitude(z.re, z.im); };
    const auto stays = [](auto x, auto limit) { return side == above ? !(limit < x) : x >= limit; };
    if (side == above && isinf(level)) return z;
    if (inRange(square) ? stays(m, square) : stays(size(), U(level))) return z;
    if (side == below && m == 0) return {level, sizeof(T) == 4 && isnan(level) ? level : z.im};
    if (inRange(m) && inRange(square) && inRange(square / m)) {
        const T factor = sqrt(square / m);
        return {z.re * factor, z.im * factor};
    }
    const U divisor = size();
    return {(U(z.re) / divisor * level).value(), (U(z.im) / divisor * level).value()};
}

template <Side side, class C, class T>
void scaleTo(const C* src, C* dst, int len, T level)
{
    const auto rare = [=](C z) { return scaledTo<side>(z, level); };
    const T square = level * level, least = std::numeric_limits<T>::min();
    if (!inRange(square)) return map(dst, size_t(len), rare, src);
    // Up to here, squared magnitudes and their quotients with the level's square are normal.
    const T safe = side == below ? std::max(square, T(1)) * least : std::min(square, T(1)) / least;
    mapGroups(src, dst, len, [=, squares = copies(square)](Group<T> z) {
        const Vec<T> m = z.squares();
        if (laneMask(Bits<T>(side == below ? ~(m >= safe) : m > safe)))
            return oneByOne<C>(~0, z.re, z.im, z.re, z.im, rare);
        const auto replaced = side == below ? m < squares : m > squares;
        const Vec<T> factor = squareRoot(squares / (replaced ? m : squares));
        return Group<T>{replaced ? z.re * factor : z.re, replaced ? z.im * factor : z.im};
    });
}

// ---- both ----

template <Side side, class C>
ZelStatus bound(const C* src, C* dst, int len, Part<C> level)
{
    if (level < 0) return zelErrNegLevel;
    if (level == 0 && side == below) return keep(src, dst, len);
    if (level == 0)
        zeroBytes(dst, size_t(len) * sizeof(C));
    else
        scaleTo<side>(src, dst, len, level);
    return zelOk;
}

template <Side side, class C>
ZelStatus replace(const C* src, C* dst, int len, Part<C> level, C value)
{
    using T = Part<C>;
    if (level < 0) return zelErrNegLevel;
    if constexpr (std::is_integral_v<T>)
        mapElements(src, dst, len,
                    [=, v = copies(bitCast<Zel32s>(value))](Int4 z) { return beyond<side>(z, level) ? v : z; });
    else
        mapGroups(src, dst, len, [square = level * level, re = copies(value.re), im = copies(value.im)](Group<T> z) {
            const auto replaced = side == below ? z.squares() < square : ~(z.squares() <= square);
            return Group<T>{replaced ? re : z.re, replaced ? im : z.im};
        });
    return zelOk;
}

} // namespace

THRESHOLD(zelsThreshold_LT_16sc, zelsThreshold_LT_16sc_I, Zel16sc, bound<below>)
THRESHOLD(zelsThreshold_LT_32fc, zelsThreshold_LT_32fc_I, Zel32fc, bound<below>)
THRESHOLD(zelsThreshold_LT_64fc, zelsThreshold_LT_64fc_I, Zel64fc, bound<below>)
THRESHOLD(zelsThreshold_GT_16sc, zelsThreshold_GT_16sc_I, Zel16sc, bound<above>)
THRESHOLD(zelsThreshold_GT_32fc, zelsThreshold_GT_32fc_I, Zel32fc, bound<above>)
THRESHOLD(zelsThreshold_GT_64fc, zelsThreshold_GT_64fc_I, Zel64fc, bound<above>)
THRESHOLD_BY_OPERATOR(zelsThreshold_16sc, zelsThreshold_16sc_I, Zel16sc, zelsThreshold_LT_16sc, zelsThreshold_GT_16sc)
THRESHOLD_BY_OPERATOR(zelsThreshold_32fc, zelsThreshold_32fc_I, Zel32fc, zelsThreshold_LT_32fc, zelsThreshold_GT_32fc)
THRESHOLD_BY_OPERATOR(zelsThreshold_64fc, zelsThreshold_64fc_I, Zel64fc, zelsThreshold_LT_64fc, zelsThreshold_GT_64fc)

THRESHOLD_WITH_VALUE(zelsThreshold_LTVal_16sc, zelsThreshold_LTVal_16sc_I, Zel16sc, replace<below>)
THRESHOLD_WITH_VALUE(zelsThreshold_LTVal_32fc, zelsThreshold_LTVal_32fc_I, Zel32fc, replace<below>)
THRESHOLD_WITH_VALUE(zelsThreshold_LTVal_64fc, zelsThreshold_LTVal_64fc_I, Zel64fc, replace<below>)
THRESHOLD_WITH_VALUE(zelsThreshold_GTVal_16sc, zelsThreshold_GTVal_16sc_I, Zel16sc, replace<above>)
THRESHOLD_WITH_VALUE(zelsThreshold_GTVal_32fc, zelsThreshold_GTVal_32fc_I, Zel32fc, replace<above>)
THRESHOLD_WITH_VALUE(zelsThreshold_GTVal_64fc, zelsThreshold_GTVal_64fc_I, Zel64fc, replace<above>)

} // namespace zel
