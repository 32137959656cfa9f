// (x - vSub) / vDiv, as products with the rounded reciprocal of vDiv.
#include <cmath>

#include "zelsp.h"

#include "frame/forms.h"

namespace zel {

// Subtracts vSub and multiplies by the reciprocal of vDiv, for floating point through apply() and
// for 16-bit integers in quads of floats with a scale factor. Both overloads work on real parts: a
// complex element loses the matching part of vSub, and one real factor serves both parts.
template <class T>
static ZelStatus normalize(const T* src, T* dst, int len, T vSub, Part<T> vDiv)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    // Denormal divisors are refused along with 0, as the reciprocals of the smallest would be
    // infinite. A NaN fails the comparison and goes on into the results.
    if (std::fabs(vDiv) < std::numeric_limits<Part<T>>::min()) return zelErrDivByZero;
    const auto op = [factor = 1 / vDiv](auto x, auto sub) { return (x - sub) * factor; };
    return apply(op, src, constant(vSub), dst, len);
}

template <class T>
static ZelStatus normalize(const T* src, T* dst, int len, T vSub, int vDiv, int scaleFactor)
{
    if (ZelStatus status = check(len, src, dst)) return status;
    if (vDiv == 0) return zelErrDivByZero;
    // Beyond these scale factors, all results are 0 or limited.
    const float factor = 1 / float(vDiv), scale = float(powerOfTwo(-std::clamp(scaleFactor, -64, 64)));
    // The difference needs 32 bits: 32767 - -32768 is 65535. With x = 106, sub = 10, vDiv = 4 and
    // scaleFactor = 1, the result is 96 * 0.25 * 0.5 = 12. Limiting must precede toInts, since a
    // float beyond the range of int doesn't convert to the nearest limit.
    const auto op = [=](Int4 x, Int4 sub) { return toInts(limited<Zel16s>(toFloats(x - sub) * factor * scale)); };
    mapQuads(realParts(dst), size_t(len) * parts<T>, op, realParts(src), realParts(constant(vSub)));
    return zelOk;
}

#define NORMALIZE(name, T)                                                                                             \
    ZelStatus name(const T* pSrc, T* pDst, int len, T vSub, Part<T> vDiv)                                              \
    {                                                                                                                  \
        return normalize(pSrc, pDst, len, vSub, vDiv);                                                                 \
    }
#define NORMALIZE_SCALED(name, T)                                                                                      \
    ZelStatus name(const T* pSrc, T* pDst, int len, T vSub, int vDiv, int scaleFactor)                                 \
    {                                                                                                                  \
        return normalize(pSrc, pDst, len, vSub, vDiv, scaleFactor);                                                    \
    }
NORMALIZE(zelsNormalize_32f, Zel32f)
NORMALIZE(zelsNormalize_64f, Zel64f)
NORMALIZE(zelsNormalize_32fc, Zel32fc)
NORMALIZE(zelsNormalize_64fc, Zel64fc)
NORMALIZE_SCALED(zelsNormalize_16s_Sfs, Zel16s)
NORMALIZE_SCALED(zelsNormalize_16sc_Sfs, Zel16sc)

} // namespace zel
