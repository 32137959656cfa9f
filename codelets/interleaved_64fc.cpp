// The codelets of interleaved complex data in double precision, in both code variants.
#include "codelets/complex.h"
#include "codelets/tables.h"

namespace zel {

template <int Variant>
struct Codelet<Data_C_64fc, Variant> {
    using Form = std::conditional_t<Variant == 0, Form_C_64fc, Form_C_64_v1>;
    template <int N, bool Inverse, class... Scale>
    __attribute__((flatten)) static void run(const Zel64fc* src, Zel64fc* dst, Scale... scale)
    {
        runInterleaved<N, Form, Packed<Zel64f, 1, Inverse>>(src, dst, scale...);
    }
};
template struct Codelets<Data_C_64fc, 0>;
template struct Codelets<Data_C_64fc, 1>;

} // namespace zel
