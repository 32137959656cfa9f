// What the sorts share.
#pragma once

#include "frame/forms.h"
#include "zelsp/sort.h"

namespace zel::sort {

enum Order { ascending, descending };

// Bytes need no comparisons: each value is written as often as it was there.
template <Order order>
void countBytes(Zel8u* x, size_t n)
{
    uint32_t counts[256] = {};
    for (size_t i = 0; i < n; ++i) ++counts[x[i]];
    for (int rank = 0; rank < 256; ++rank) {
        const int value = order == ascending ? rank : 255 - rank;
        if (counts[value] != 0) memset(x, value, counts[value]);
        x += counts[value];
    }
}

} // namespace zel::sort
