// The codelets of complex data in two arrays, in single precision.
#include "codelets/complex.h"
#include "codelets/tables.h"

namespace zel {

template <>
struct Codelet<Data_C_32f, 0> {
    template <int N, bool Inverse, class... Scale>
    static void run(const Zel32f* srcRe, const Zel32f* srcIm, Zel32f* dstRe, Zel32f* dstIm, Scale... scale)
    {
        using Few = Packed<Zel32f, N == 4 || N == 8 ? 2 : 1, false>;
        constexpr auto f = runSplit<N, Form_C_32f, std::conditional_t<N >= 16, Planes, Few>, Zel32f, Scale...>;
        Inverse ? f(srcIm, srcRe, dstIm, dstRe, scale...) : f(srcRe, srcIm, dstRe, dstIm, scale...);
    }
};
template struct Codelets<Data_C_32f, 0>;

} // namespace zel
