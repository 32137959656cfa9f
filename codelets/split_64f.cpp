// The codelets of complex data in two arrays, in double precision and both code variants.
#include "codelets/complex.h"
#include "codelets/tables.h"

namespace zel {

template <int Variant>
struct Codelet<Data_C_64f, Variant> {
    template <int N, bool Inverse, class... Scale>
    static void run(const Zel64f* srcRe, const Zel64f* srcIm, Zel64f* dstRe, Zel64f* dstIm, Scale... scale)
    {
        using Form = std::conditional_t<Variant == 1 && isPow2Above4(N), Form_C_64_v1, Form_C_64f>;
        constexpr auto f = runSplit<N, Form, Packed<Zel64f, 1, false>, Zel64f, Scale...>;
        Inverse ? f(srcIm, srcRe, dstIm, dstRe, scale...) : f(srcRe, srcIm, dstRe, dstIm, scale...);
    }
};
template struct Codelets<Data_C_64f, 0>;
template struct Codelets<Data_C_64f, 1>;

} // namespace zel
