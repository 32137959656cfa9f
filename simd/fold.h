// Folding the lanes of a vector into one number. The order of the additions is fixed: results depend on it to the bit.
#pragma once

#include "simd/quads.h"

namespace zel {

// Lanes 2 and 3, and lane 1, moved to the front: the partners of the first lanes when an accumulator is folded.
inline Float4 upperPair(Float4 a) { return _mm_movehl_ps(a, a); }
inline Float4 secondLane(Float4 a) { return _mm_movehdup_ps(a); }
inline Double2 secondLane(Double2 a) { return _mm_unpackhi_pd(a, a); }

// (a0 + a2, a1 + a3) in the first two lanes
inline Float4 sumOfPairs(Float4 a) { return a + upperPair(a); }
inline Double2 sumOfPairs(Double4 a) { return a.low + a.high; }

// a0 + a1, and (a0 + a2) + (a1 + a3)
inline double sumOfLanes(Double2 a) { return a[0] + a[1]; }
inline double sumOfLanes(Double4 a) { return sumOfLanes(sumOfPairs(a)); }
inline float sumOfLanes(Float4 a) { return sumOfPairs(a)[0] + sumOfPairs(a)[1]; }

} // namespace zel
