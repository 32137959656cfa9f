#include "codelets/complex.h"
#include "codelets/tables.h"

namespace zel {

template <>
struct Codelet<Data_C_32f, 0> {
    template <int N, bool Inverse>
    using Lanes = std::conditional_t<N == 16 || N == 32, Planes<Inverse>,
                                     Packed<Zel32f, N == 4 || N == 8 ? 2 : 1, Inverse>>;
    template <int N, bool Inverse, class... Scale>
    __attribute__((flatten)) static void run(const Zel32f* srcRe, const Zel32f* srcIm, Zel32f* dstRe,
                                             Zel32f* dstIm, Scale... scale)
    {
        runSplit<N, Form_C_32f, Lanes<N, Inverse>>(srcRe, srcIm, dstRe, dstIm, scale...);
    }
};
template struct Codelets<Data_C_32f, 0>;

} // namespace zel
