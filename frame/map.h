// The loop behind the element-wise functions, and the checks that stand before it.
#pragma once

#include <type_traits>

#include "frame/access.h"

namespace zel {

// The checks of nearly every function: the pointers, in order, then the length.
template <class... T>
inline ZelStatus check(int len, const T*... p)
{
    if (((p == nullptr) || ...)) return zelErrNullPtr;
    return len < 1 ? zelErrSize : zelOk;
}

// dst[i] = op(src[i]...) for i = 0, 1, ... n - 1, as if one after the other, whatever overlaps.
//
// op takes and gives single elements, and the compiler vectorises the loop. Where it can't do that well, op is a
// generic or overloaded function object that takes Vec<S>... too and gives Vec<D>.
template <class D, class Op, class... S>
inline void map(D* dst, size_t n, Op op, const S*... src)
{
    size_t i = 0;
    if constexpr ((std::is_arithmetic_v<D> && ... && (std::is_arithmetic_v<S> && sizeof(S) == sizeof(D)))) {
        if constexpr (std::is_invocable_r_v<Vec<D>, Op, Vec<S>...>) {
            // A destination that starts less than a vector behind a source overtakes the reads.
            const auto apart = [=](const void* s) { return uintptr_t(dst) - uintptr_t(s) - 1 >= 15; };
            if ((apart(src) && ...))
                for (; i + lanes<D> <= n; i += lanes<D>) storeVec(dst + i, op(loadVec(src + i)...));
            for (; i < n; ++i) {
                store(dst + i, D(op(load(src + i)...)));
                asm(""); // keeps the compiler from vectorising what is left
            }
            return;
        }
    }
    for (; i < n; ++i) store(dst + i, D(op(load(src + i)...)));
}

} // namespace zel
