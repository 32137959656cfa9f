// Reciprocals of elements whose magnitudes are first raised to a level.
#include "sort/threshold.h"

namespace zel {
namespace {

using namespace threshold;

// Exceptions neither trap nor show; the caller's rounding and flush settings hold. Even the test of a level can raise
// one.
MxcsrScope quietly() { return MxcsrScope(mxcsrMasks, mxcsrMasks | mxcsrFlags); }

template <class T>
ZelStatus invertReals(const T* src, T* dst, int len, T level)
{
    const MxcsrScope scope = quietly();
    if (level < 0) return zelErrNegLevel;
    if (level > 0 || (sizeof(T) == 4 && isnan(level))) {
        mapLanes(src, dst, len, [l = copies(level)](Vec<T> x) { return 1 / awayFromZero<T>(x, l); });
        return zelOk;
    }
    Bits<T> zeros = {};
    mapLanes(src, dst, len, [&zeros](Vec<T> x) { return zeros |= x == 0, 1 / x; });
    return laneMask(zeros) ? zelWarnInvZero : zelOk;
}

// In double precision, a positive number whose upper half is 0 counts as zero.
bool countsAsZero(float x) { return x == 0; }
bool countsAsZero(double x) { return x == 0 || bitCast<uint64_t>(x) >> 32 == 0; }

// In double precision above level 0 a zero changes its sign too; elsewhere it becomes +0. Callers rely on both.
template <class V, class T>
V negated(V im, T level)
{
    return sizeof(T) == 8 && level != 0 ? -im : 0 - im;
}

// For any element and level, also those whose squares are no normal numbers.
template <class C, class T>
C inverted(C z, T level, bool& metZero)
{
    constexpr bool single = sizeof(T) == 4;
    if (single && isnan(level)) return {level, level};
    if (level == 0 ? z.re == 0 && z.im == 0 : countsAsZero(z.re) && countsAsZero(z.im)) {
        metZero = true;
        return {single ? copysign(1 / level, z.re) : 1 / level, 0};
    }
    using U = Unbounded<T>;
    const U size = U::magnitude(z.re, z.im), divisor = size * (size < level ? level : size);
    return {(U(z.re) / divisor).value(), (U(negated(z.im, level)) / divisor).value()};
}

template <class C>
ZelStatus invertComplex(const C* src, C* dst, int len, Part<C> given)
{
    using T = Part<C>;
    const MxcsrScope scope = quietly();
    if (given < 0) return zelErrNegLevel;
    const T level = countsAsZero(given) ? 0 : given;
    bool metZero = false;
    const auto rare = [=, &metZero](C z) { return inverted(z, level, metZero); };
    // Between these, squared magnitudes and their reciprocals are normal numbers.
    constexpr T least = 4 * std::numeric_limits<T>::min(), most = 1 / least;
    const T square = level * level;
    if (level == 0 || (square >= least && square <= most))
        mapGroups(src, dst, len, [=](Group<T> z) {
            const Vec<T> m = z.squares();
            const Vec<T> factor = 1 / (m < square ? squareRoot(m) * level : m);
            const Group<T> y = {z.re * factor, negated(z.im, level) * factor};
            const int unusual = laneMask(Bits<T>(~((m >= least) & (m <= most))));
            return unusual ? oneByOne<C>(unusual, z.re, z.im, y.re, y.im, rare) : y;
        });
    else
        map(dst, size_t(len), rare, src);
    return level == 0 && metZero ? zelWarnInvZero : zelOk;
}

} // namespace

THRESHOLD(zelsThreshold_LTInv_32f, zelsThreshold_LTInv_32f_I, Zel32f, invertReals)
THRESHOLD(zelsThreshold_LTInv_64f, zelsThreshold_LTInv_64f_I, Zel64f, invertReals)
THRESHOLD(zelsThreshold_LTInv_32fc, zelsThreshold_LTInv_32fc_I, Zel32fc, invertComplex)
THRESHOLD(zelsThreshold_LTInv_64fc, zelsThreshold_LTInv_64fc_I, Zel64fc, invertComplex)

} // namespace zel
