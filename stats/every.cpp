// The larger or the smaller of two elements, position by position.
#include "stats/reduce.h"
#include "zelsp/stats.h"

namespace zel {
using namespace stats;

// Where the two are equal or one is a NaN, the element of `fallback` is taken.
template <class Step, class T>
static ZelStatus every(const T* x, const T* fallback, T* dst, int len)
{
    // Nothing is read or written before the length and all three pointers have been checked.
    if (ZelStatus status = check(len, x, fallback, dst)) return status;
    // The order of operands carries the rule above: with Larger, x = NaN and fallback = 2 give 2,
    // but x = 2 and fallback = NaN give NaN. The exports in place pass dst as a source too, so a
    // position must be read before it is written.
    map(dst, size_t(len), Step(), x, fallback);
    return zelOk;
}

// An unsigned length above 2^31 - 1 reaches check as a negative int. The fallback is pSrc2.
#define EVERY(name, T, Step)                                                                                           \
    ZelStatus name(const T* pSrc1, const T* pSrc2, T* pDst, Zel32u len)                                                \
    {                                                                                                                  \
        return every<Step>(pSrc1, pSrc2, pDst, int(len));                                                              \
    }
EVERY(zelsMaxEvery_8u, Zel8u, Larger)
EVERY(zelsMaxEvery_16u, Zel16u, Larger)
EVERY(zelsMaxEvery_32f, Zel32f, Larger)
EVERY(zelsMaxEvery_64f, Zel64f, Larger)
EVERY(zelsMinEvery_8u, Zel8u, Smaller)
EVERY(zelsMinEvery_16u, Zel16u, Smaller)
EVERY(zelsMinEvery_32f, Zel32f, Smaller)
EVERY(zelsMinEvery_64f, Zel64f, Smaller)

#define EVERY_I(name, T, Step, Length)                                                                                 \
    ZelStatus name(const T* pSrc, T* pSrcDst, Length len) { return every<Step>(pSrc, pSrcDst, pSrcDst, int(len)); }
EVERY_I(zelsMaxEvery_8u_I, Zel8u, Larger, int)
EVERY_I(zelsMaxEvery_16u_I, Zel16u, Larger, int)
EVERY_I(zelsMaxEvery_16s_I, Zel16s, Larger, int)
EVERY_I(zelsMaxEvery_32s_I, Zel32s, Larger, int)
EVERY_I(zelsMaxEvery_32f_I, Zel32f, Larger, int)
EVERY_I(zelsMaxEvery_64f_I, Zel64f, Larger, Zel32u)
EVERY_I(zelsMinEvery_8u_I, Zel8u, Smaller, int)
EVERY_I(zelsMinEvery_16u_I, Zel16u, Smaller, int)
EVERY_I(zelsMinEvery_16s_I, Zel16s, Smaller, int)
EVERY_I(zelsMinEvery_32s_I, Zel32s, Smaller, int)
EVERY_I(zelsMinEvery_32f_I, Zel32f, Smaller, int)

// This one alone falls back on pSrc.
ZelStatus zelsMinEvery_64f_I(const Zel64f* pSrc, Zel64f* pSrcDst, Zel32u len)
{
    // If pSrcDst holds NaN and pSrc 3, the result is 3; the other way round it is NaN. The exports
    // made by EVERY_I do the reverse, so this cannot become one of their lines without changing
    // results.
    return every<Smaller>(pSrcDst, pSrc, pSrcDst, int(len));
}

} // namespace zel
