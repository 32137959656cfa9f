// The four parts of a step of a Viterbi decoder for four-dimensional trellis codes.
#include "zelsp/viterbi.h"

#include "simd/access.h"

namespace zel {

// Finds the grid points around a received point and stores, for each subset, the nearest one's
// distance and label. Coordinates have 256 units to a grid step.
ZelStatus zelsGetVarPointDV_16sc(const Zel16sc* pSrc, Zel16sc* pDstBase, Zel16sc* pDstCand, const Zel8u* pSubsetTable,
                                 int numStates)
{
    if (!pSrc || !pDstBase || !pDstCand || !pSubsetTable) return zelErrNullPtr;
    const Zel16sc point = load(pSrc);
    // Distance from the grid point at or below, 0 to 255; grid points lie at 128 plus multiples of
    // 256. For 300 the low byte is 44, dx is 172 and the base 128.
    const int dx = (point.re & 255) ^ 128, dy = (point.im & 255) ^ 128;
    const int column = ((point.re - dx - 128) >> 8) + 2, row = ((point.im - dy - 128) >> 8) + 2;
    store(pDstBase, Zel16sc{Zel16s(point.re - dx), Zel16s(point.im - dy)});

    // Grid steps from the base point, by label.
    static constexpr struct {
        int i, j;
    } steps[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}, {0, 2}, {1, 2}, {2, 1}, {1, -1}, {2, 0}, {-1, 0}, {0, -1}, {-1, 1}};
    // The squared distance is divided by 16 to fit into 16 bits: the largest, two steps one way
    // and one the other, is 16384 + 4096 = 20480.
    const auto candidate = [=](int label) {
        const int x = 256 * steps[label].i - dx, y = 256 * steps[label].j - dy;
        return Zel16sc{Zel16s((x * x >> 4) + (y * y >> 4)), Zel16s(label)};
    };
    // The slot is the subset of the point i columns and j rows from the base. The table repeats
    // every four points in both directions.
    const auto entry = [=](int i, int j) {
        return pDstCand + (pSubsetTable[4 * ((row + j) & 3) + ((column + i) & 3)] & (numStates == 16 ? 3 : 7));
    };
    // The corners of the cell that contains the point, which are enough for the four subsets of
    // the 16-state code.
    for (int label = 0; label < 4; ++label) store(entry(steps[label].i, steps[label].j), candidate(label));
    if (numStates == 16) return zelOk;
    for (int k = 0; k < 4; ++k) { // the ring around the cell has two points of each of the other subsets
        const Zel16sc a = candidate(4 + k), b = candidate(8 + k);
        // One slot serves both candidates, so the table must give the same subset to points two
        // steps apart in both directions. On a tie b is taken.
        store(entry(k % 2, 2 + k / 2), a.re < b.re ? a : b);
    }
    return zelOk;
}

// For each four-dimensional subset, finds the pair of two-dimensional candidates with the least
// total distance. The first eight entries of pCand belong to the first point, the next eight to
// the second.
ZelStatus zelsBuildSymblTableDV4D_16sc(const Zel16sc* pCand, Zel16sc* pDstTable, int numStates, int subsetOffset)
{
    if (!pCand || !pDstTable) return zelErrNullPtr;
    const int entries = numStates == 16 ? 8 : numStates == 32 ? 16 : 32;
    for (int k = 0; k < entries; ++k) {
        int distance = INT32_MAX, labels = 0;
        // Keeps the better pair, the earlier one on a tie. The first label goes into the low byte:
        // 3 and 9 give 0x0903.
        const auto offer = [&](int first, int second) {
            const Zel16sc a = load(pCand + first), b = load(pCand + 8 + second);
            const int sum = Zel16u(a.re) + Zel16u(b.re);
            if (sum < distance) distance = sum, labels = Zel8u(a.im) | Zel8u(b.im) << 8;
        };
        const auto offerBoth = [&](int subset) { // the two pairs of a subset of the 64-state code
            // Subset 9, for example, has first = 2 and second = (9 + 2) & 3 = 3, so its pairs are
            // (2, 3) and (6, 7).
            const int first = subset >> 2, second = (subset + first) & 3;
            offer(first, second), offer(first ^ 4, second + 4);
        };
        // The exclusive or only reorders the entries, so each subset still occurs once.
        const int subset = (k ^ subsetOffset) & (entries - 1);
        if (numStates == 16) {
            const int first = subset >> 2, second = (subset + first) & 3;
            offer(first, second), offer(first ^ 2, second ^ 2);
        } else if (numStates == 32) {
            // An entry of the 32-state code joins two of these subsets, 8 apart, and so chooses
            // among four pairs.
            const int half = k < 8 ? 0 : 16;
            offerBoth((subset + half) ^ 8), offerBoth(subset + half);
        } else {
            offerBoth(subset);
        }
        store(pDstTable + k, Zel16sc{Zel16s(labels), Zel16s(distance)});
    }
    return zelOk;
}

ZelStatus zelsCalcStatesDV_16sc(const Zel16u* pPathMetric, const Zel8u* pNextState, Zel16u* pNewMetric,
                                const Zel16sc* pSymbolTable, Zel32u* pSurvivor, int numStates, int survivorOffset)
{
    if (!pPathMetric || !pNextState || !pNewMetric || !pSymbolTable || !pSurvivor) return zelErrNullPtr;
    // The first four states of the 32-state code reach every state once, and so set them all.
    static constexpr Zel8u opening[4][8] = {{0, 4, 9, 13, 2, 6, 11, 15},
                                            {16, 20, 25, 29, 18, 22, 27, 31},
                                            {1, 5, 8, 12, 3, 7, 10, 14},
                                            {17, 21, 24, 28, 19, 23, 26, 30}};
    const int branches = numStates == 16 ? 4 : numStates == 32 ? 8 : 16;
    for (int state = 0; state < numStates; ++state) {
        // These states store without comparing, so the 32-state code doesn't depend on what
        // pNewMetric held. The other codes need it filled with high values beforehand.
        const bool opens = numStates == 32 && state < 4;
        const Zel8u* next = opens ? opening[state] : pNextState + size_t(state) * branches;
        const int metric = load(pPathMetric + state);
        for (int j = 0; j < branches; ++j) {
            // Even and odd states use alternate entries: state 5 with branch 3 reads entry 7.
            const Zel16sc symbol = load(pSymbolTable + state % 2 + 2 * j);
            // With 16 states the sum wraps to 16 bits before the comparison, otherwise only when
            // it is stored.
            const int to = next[j], sum = numStates == 16 ? Zel16u(metric + symbol.im) : metric + symbol.im;
            // An equal sum doesn't replace the earlier one, so the lower state wins a tie.
            if (!opens && sum >= load(pNewMetric + to)) continue;
            store(pNewMetric + to, Zel16u(sum));
            // The previous state is in the upper half and the two labels in the lower.
            store(pSurvivor + (ptrdiff_t(survivorOffset) + to), Zel32u(state) << 16 | Zel16u(symbol.re));
        }
    }
    return zelOk;
}

ZelStatus zelsUpdatePathMetricsDV_16u(Zel16u* pNewMetric, Zel16u* pMinMetric, Zel8u* pMinState, Zel16u* pPathMetric,
                                      int numStates)
{
    if (!pNewMetric || !pMinMetric || !pMinState || !pPathMetric) return zelErrNullPtr;
    const int n = numStates == 16 || numStates == 32 ? numStates : 64;
    int best = 0;
    Zel16u least = load(pNewMetric);
    // The strict comparison picks the lowest state among equals.
    for (int i = 1; i < n; ++i)
        if (load(pNewMetric + i) < least) least = load(pNewMetric + i), best = i;
    // Subtracting the least keeps the metrics small from step to step; the best state gets 0.
    for (int i = 0; i < n; ++i) store(pPathMetric + i, Zel16u(load(pNewMetric + i) - least));
    // Prepares the next step, in which any sum below 0xFFFF replaces these values. It must follow
    // the loops that read them.
    memset(pNewMetric, 0xFF, n * sizeof(Zel16u));
    store(pMinMetric, least);
    *pMinState = Zel8u(best);
    return zelOk;
}

} // namespace zel
