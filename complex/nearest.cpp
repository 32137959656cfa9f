// The search for the nearest entry of a table.
#include "zelsp.h"

#include "frame/forms.h"
#include "simd/map.h"

namespace zel {

static void findNearest(Zel16u val, Zel16u* dstVal, Zel32s* dstIndex, const Zel16u* table, int tableLen)
{
    // The entry at `low` isn't above val and the one `span` further on is, unless val lies outside the table.
    int low = 0, span = tableLen - 1;
    if (val >= load(table + span) && val > load(table)) {
        low = span;
    } else if (val > load(table)) {
        while (span > 1) {
            const int half = span / 2;
            const bool above = load(table + low + half) > val;
            low = above ? low : low + half;
            span = above ? half : span - half;
        }
        if (val - load(table + low) > load(table + low + 1) - val) ++low;
    }
    store(dstVal, load(table + low));
    store(dstIndex, low);
}

ZelStatus zelsFindNearestOne_16u(Zel16u val, Zel16u* pDstVal, Zel32s* pDstIndex, const Zel16u* pTable, int tableLen)
{
    if (ZelStatus status = check(tableLen, pDstVal, pDstIndex, pTable)) return status;
    findNearest(val, pDstVal, pDstIndex, pTable, tableLen);
    return zelOk;
}

ZelStatus zelsFindNearest_16u(const Zel16u* pSrc, Zel16u* pDstVal, Zel32s* pDstIndex, int len, const Zel16u* pTable,
                              int tableLen)
{
    if (ZelStatus status = check(len, pSrc, pDstVal, pDstIndex, pTable)) return status;
    if (tableLen < 1) return zelErrSize;
    for (int i = 0; i < len; ++i) {
        const Zel16u val = tableLen > 1 ? load(pSrc + i) : 0; // a single entry is the nearest one in any case
        findNearest(val, pDstVal + i, pDstIndex + i, pTable, tableLen);
    }
    return zelOk;
}

} // namespace zel
