// Sums of 64-bit integers, which need 65 bits.
#include "zelsp.h"

#include <algorithm>
#include <climits>
#include <limits>

#include "frame/forms.h"
#include "frame/memory.h"
#include "simd/map.h"

namespace zel {

// dst[i] = (src1[i] + src2[i]) * 2^-scaleFactor, rounded by the mode and limited to the range of T.
template <class T, class A, class B>
static ZelStatus addScaled(A src1, B src2, T* dst, int len, int scaleFactor, int rndMode)
{
    const size_t n = size_t(len);
    if (scaleFactor > 65) { // all are below one half
        zeroBytes(dst, n * sizeof(T));
        return zelOk;
    }
    const int s = std::max(scaleFactor, -64); // below, nothing changes
    if (s <= 0) {
        constexpr T lo = std::numeric_limits<T>::min(), hi = std::numeric_limits<T>::max();
        const auto saturatedSum = [](T a, T b) {
            T sum;
            return __builtin_add_overflow(a, b, &sum) ? (a < 0 ? lo : hi) : sum;
        };
        const int up = std::min(-s, 63);
        const T least = lo >> up, most = s == -64 ? 0 : hi >> up;
        const auto multiplied = [=](T a, T b) {
            const T sum = saturatedSum(a, b);
            return sum < least ? lo : sum > most ? hi : T(uint64_t(sum) << up);
        };
        s == 0 ? map(dst, n, saturatedSum, src1, src2) : map(dst, n, multiplied, src1, src2);
        return zelOk;
    }
    // The sum is 2 * half + rest. For more than 64 bits, the last two are dropped first; it only matters whether
    // there was anything.
    const bool far = s > 64;
    const int down = far ? s - 3 : s - 1;
    const uint64_t middle = uint64_t(1) << down;
    const auto op = [=](T a, T b) {
        T half = (a >> 1) + (b >> 1) + (a & b & 1);
        uint64_t rest = (a ^ b) & 1;
        if (far) rest |= (half & 3) != 0, half >>= 2;
        rest |= (uint64_t(half) & (middle - 1)) << 1;
        const T result = half >> down;
        const uint64_t limit = rndMode == zelRoundModeZero   ? (half < 0 ? 0 : UINT64_MAX)
                               : rndMode == zelRoundModeNear ? middle - (result & 1)
                                                             : middle - (half >= 0);
        return T(result + (rest > limit));
    };
    map(dst, n, op, src1, src2);
    return zelOk;
}

// From 64 on all results are 0, though the largest sums would round to 1.
ZelStatus zelsAdd_64s_Sfs(const Zel64s* pSrc1, const Zel64s* pSrc2, Zel64s* pDst, int len, int scaleFactor)
{
    if (ZelStatus status = check(len, pSrc1, pSrc2, pDst)) return status;
    return addScaled(pSrc1, pSrc2, pDst, len, scaleFactor > 63 ? INT_MAX : scaleFactor, zelRoundModeNear);
}

// A length beyond the range of int is a negative one that went astray.
ZelStatus zelsAddC_64s_Sfs(const Zel64s* pSrc, Zel64s val, Zel64s* pDst, Zel32u len, int scaleFactor, int rndMode)
{
    if (ZelStatus status = check(int(len), pSrc, pDst)) return status;
    return addScaled(pSrc, constant(val), pDst, int(len), scaleFactor, rndMode);
}
ZelStatus zelsAddC_64u_Sfs(const Zel64u* pSrc, Zel64u val, Zel64u* pDst, Zel32u len, int scaleFactor, int rndMode)
{
    if (ZelStatus status = check(int(len), pSrc, pDst)) return status;
    return addScaled(pSrc, constant(val), pDst, int(len), scaleFactor, rndMode);
}

} // namespace zel
