// Products and quotients of 64-bit integers with a constant, in floating point of 64 bits.
#include <algorithm>
#include <cfloat>
#include <cmath>

#include "zelsp.h"

#include "frame/forms.h"
#include "simd/fpenv.h"
#include "simd/map.h"

namespace zel {

// Beyond these, every result is 0 or at the limits. The lowest int couldn't be negated.
static int limited(int scaleFactor) { return std::clamp(scaleFactor, -40000, 40000); }

// A factor too large for its type must still give 0 for 0.
static long double finite(long double factor) { return std::clamp(factor, -LDBL_MAX, LDBL_MAX); }

static ZelStatus multiply(Zel64s* p, size_t n, long double factor)
{
    for (size_t i = 0; i < n; ++i) {
        const long double y = load(p + i) * factor;
        store(p + i, y >= INT64_MAX ? INT64_MAX : y >= INT64_MIN ? Zel64s(std::llrint(y)) : INT64_MIN);
    }
    return zelOk;
}

ZelStatus zelsMulC_64f64s_ISfs(Zel64f val, Zel64s* pSrcDst, int len, int scaleFactor)
{
    if (ZelStatus status = check(len, pSrcDst)) return status;
    const FullPrecisionScope precision;
    const long double factor = std::ldexp((long double)val, -limited(scaleFactor));
    return multiply(pSrcDst, size_t(len), std::isfinite(val) ? finite(factor) : factor);
}

ZelStatus zelsMulC_64s_ISfs(Zel64s val, Zel64s* pSrcDst, int len, int scaleFactor)
{
    if (ZelStatus status = check(len, pSrcDst)) return status;
    const FullPrecisionScope precision;
    return multiply(pSrcDst, size_t(len), finite(std::ldexp((long double)val, -limited(scaleFactor))));
}

ZelStatus zelsDivC_64s_ISfs(Zel64s val, Zel64s* pSrcDst, Zel32u len, int scaleFactor)
{
    if (ZelStatus status = check(int(len), pSrcDst)) return status; // a length of -1 arrives as a huge one
    if (val == 0) {
        for (size_t i = 0; i < len; ++i) {
            const Zel64s x = load(pSrcDst + i);
            store(pSrcDst + i, x > 0 ? INT64_MAX : x < 0 ? INT64_MIN : 0);
        }
        return zelWarnDivByZero;
    }
    const FullPrecisionScope precision;
    return multiply(pSrcDst, len, finite(1 / std::ldexp((long double)val, limited(scaleFactor))));
}

} // namespace zel
