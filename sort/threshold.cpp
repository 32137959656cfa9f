// Thresholds of real vectors. The way in which each comparison is written decides about NaNs and the signs of zeros.
#include "sort/threshold.h"

namespace zel {
namespace {

using namespace threshold;

template <Side side, class T>
ZelStatus bound(const T* src, T* dst, int len, T level)
{
    // With a level of 5, `below` turns 3 into 5 and leaves 7, while `above` turns 7 into 5 and
    // leaves 3. The order of the operands matters for NaNs and zeros, so x and l are not to be
    // swapped.
    mapLanes(src, dst, len, [l = copies(level)](Vec<T> x) { return side == below ? larger(x, l) : smaller(x, l); });
    return zelOk;
}

// Elements equal to the level stay on both sides. THRESHOLD_WITH_VALUE has already checked the
// pointers and the length.
template <Side side, class T>
ZelStatus replace(const T* src, T* dst, int len, T level, T value)
{
    mapLanes(src, dst, len, [l = copies(level), v = copies(value)](Vec<T> x) {
        // A NaN fails either comparison. So `below` replaces it with the value, and `above` keeps
        // it. The two forms can't be made alike by turning one of them round.
        return side == below ? (x >= l ? x : v) : (x > l ? v : x);
    });
    return zelOk;
}

template <class T>
ZelStatus replaceOutside(const T* src, T* dst, int len, T levelLT, T valueLT, T levelGT, T valueGT)
{
    // Checked here, because BOTH_SIDES calls this function directly.
    if (ZelStatus status = check(len, src, dst)) return status;
    // Equal levels are allowed, and then just elements equal to both stay. A NaN as level passes
    // this test.
    if (levelLT > levelGT) return zelErrLevelOrder;
    const Vec<T> low = copies(levelLT), forLow = copies(valueLT), high = copies(levelGT), forHigh = copies(valueGT);
    // With levels of -1 and 2, 3 becomes valueGT, -2 becomes valueLT, and -1 and 2 themselves
    // stay. A NaN fails both comparisons and becomes valueLT.
    mapLanes(src, dst, len, [=](Vec<T> x) { return x > high ? forHigh : x >= low ? x : forLow; });
    return zelOk;
}

template <Side side, class T>
ZelStatus boundMagnitude(const T* src, T* dst, int len, T level)
{
    // This also keeps 0 - level below from overflowing, as it would for the lowest Zel32s. A NaN
    // as level gets through.
    if (level < 0) return zelErrNegLevel;
    // Not -level: a level of 0 gives +0 everywhere, whatever the direction of rounding, and a NaN keeps its sign.
    const Vec<T> plus = copies(level), minus = copies(level == 0 ? T(0) : T(0 - level));
    if constexpr (side == above) {
        // Clamps to the range from -level to level: with a level of 100, 250 becomes 100 and -250
        // becomes -100.
        mapLanes(src, dst, len, [=](Vec<T> x) { return larger(smaller(x, plus), minus); });
    } else if constexpr (std::is_integral_v<T>) {
        // No magnitude is below 0, so the elements stay as they are.
        if (level == 0) return keep(src, dst, len);
        // With a level of 10, -3 becomes -10, -20 stays, and 0 counts as positive and becomes 10.
        // No magnitude is formed, since that of the lowest integer doesn't fit into T.
        mapLanes(src, dst, len, [=](Vec<T> x) { return x < 0 ? smaller(x, minus) : larger(x, plus); });
    } else {
        // Here the sign bit decides, not a comparison with 0: with a level of 0.5, -0.0 becomes
        // -0.5 and +0.0 becomes 0.5. A NaN becomes the level with the NaN's sign.
        mapLanes(src, dst, len, [=](Vec<T> x) { return awayFromZero<T>(x, plus); });
    }
    return zelOk;
}

} // namespace

// The kernels are named with their side alone; T follows from the arguments of the call.
THRESHOLD(zelsThreshold_LT_16s, zelsThreshold_LT_16s_I, Zel16s, bound<below>)
THRESHOLD(zelsThreshold_LT_32s, zelsThreshold_LT_32s_I, Zel32s, bound<below>)
THRESHOLD(zelsThreshold_LT_32f, zelsThreshold_LT_32f_I, Zel32f, bound<below>)
THRESHOLD(zelsThreshold_LT_64f, zelsThreshold_LT_64f_I, Zel64f, bound<below>)
THRESHOLD(zelsThreshold_GT_16s, zelsThreshold_GT_16s_I, Zel16s, bound<above>)
THRESHOLD(zelsThreshold_GT_32s, zelsThreshold_GT_32s_I, Zel32s, bound<above>)
THRESHOLD(zelsThreshold_GT_32f, zelsThreshold_GT_32f_I, Zel32f, bound<above>)
THRESHOLD(zelsThreshold_GT_64f, zelsThreshold_GT_64f_I, Zel64f, bound<above>)
THRESHOLD_BY_OPERATOR(zelsThreshold_16s, zelsThreshold_16s_I, Zel16s, zelsThreshold_LT_16s, zelsThreshold_GT_16s)
THRESHOLD_BY_OPERATOR(zelsThreshold_32f, zelsThreshold_32f_I, Zel32f, zelsThreshold_LT_32f, zelsThreshold_GT_32f)
THRESHOLD_BY_OPERATOR(zelsThreshold_64f, zelsThreshold_64f_I, Zel64f, zelsThreshold_LT_64f, zelsThreshold_GT_64f)

THRESHOLD_WITH_VALUE(zelsThreshold_LTVal_16s, zelsThreshold_LTVal_16s_I, Zel16s, replace<below>)
THRESHOLD_WITH_VALUE(zelsThreshold_LTVal_32f, zelsThreshold_LTVal_32f_I, Zel32f, replace<below>)
THRESHOLD_WITH_VALUE(zelsThreshold_LTVal_64f, zelsThreshold_LTVal_64f_I, Zel64f, replace<below>)
THRESHOLD_WITH_VALUE(zelsThreshold_GTVal_16s, zelsThreshold_GTVal_16s_I, Zel16s, replace<above>)
THRESHOLD_WITH_VALUE(zelsThreshold_GTVal_32f, zelsThreshold_GTVal_32f_I, Zel32f, replace<above>)
THRESHOLD_WITH_VALUE(zelsThreshold_GTVal_64f, zelsThreshold_GTVal_64f_I, Zel64f, replace<above>)

THRESHOLD(zelsThreshold_LTAbs_16s, zelsThreshold_LTAbs_16s_I, Zel16s, boundMagnitude<below>)
THRESHOLD(zelsThreshold_LTAbs_32s, zelsThreshold_LTAbs_32s_I, Zel32s, boundMagnitude<below>)
THRESHOLD(zelsThreshold_LTAbs_32f, zelsThreshold_LTAbs_32f_I, Zel32f, boundMagnitude<below>)
THRESHOLD(zelsThreshold_LTAbs_64f, zelsThreshold_LTAbs_64f_I, Zel64f, boundMagnitude<below>)
THRESHOLD(zelsThreshold_GTAbs_16s, zelsThreshold_GTAbs_16s_I, Zel16s, boundMagnitude<above>)
THRESHOLD(zelsThreshold_GTAbs_32s, zelsThreshold_GTAbs_32s_I, Zel32s, boundMagnitude<above>)
THRESHOLD(zelsThreshold_GTAbs_32f, zelsThreshold_GTAbs_32f_I, Zel32f, boundMagnitude<above>)
THRESHOLD(zelsThreshold_GTAbs_64f, zelsThreshold_GTAbs_64f_I, Zel64f, boundMagnitude<above>)

#define BOTH_SIDES(name, inPlace, T)                                                                                   \
    ZelStatus name(const T* pSrc, T* pDst, int len, T levelLT, T valueLT, T levelGT, T valueGT)                        \
    {                                                                                                                  \
        return replaceOutside(pSrc, pDst, len, levelLT, valueLT, levelGT, valueGT);                                    \
    }                                                                                                                  \
    ZelStatus inPlace(T* pSrcDst, int len, T levelLT, T valueLT, T levelGT, T valueGT)                                 \
    {                                                                                                                  \
        return replaceOutside(pSrcDst, pSrcDst, len, levelLT, valueLT, levelGT, valueGT);                              \
    }
BOTH_SIDES(zelsThreshold_LTValGTVal_16s, zelsThreshold_LTValGTVal_16s_I, Zel16s)
BOTH_SIDES(zelsThreshold_LTValGTVal_32s, zelsThreshold_LTValGTVal_32s_I, Zel32s)
BOTH_SIDES(zelsThreshold_LTValGTVal_32f, zelsThreshold_LTValGTVal_32f_I, Zel32f)
BOTH_SIDES(zelsThreshold_LTValGTVal_64f, zelsThreshold_LTValGTVal_64f_I, Zel64f)

} // namespace zel
