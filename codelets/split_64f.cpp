#include "codelets/complex.h"
#include "codelets/tables.h"

namespace zel {

template <int Variant>
struct Codelet<Data_C_64f, Variant> {
    using Form = std::conditional_t<Variant == 0, Form_C_64f, Form_C_64_v1>;
    template <int N, bool Inverse, class... Scale>
    __attribute__((flatten)) static void run(const Zel64f* srcRe, const Zel64f* srcIm, Zel64f* dstRe,
                                             Zel64f* dstIm, Scale... scale)
    {
        runSplit<N, Form, Packed<Zel64f, 1, Inverse>>(srcRe, srcIm, dstRe, dstIm, scale...);
    }
};
template struct Codelets<Data_C_64f, 0>;
template struct Codelets<Data_C_64f, 1>;

} // namespace zel
