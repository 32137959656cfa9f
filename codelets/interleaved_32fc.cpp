// The codelets of interleaved complex data in single precision.
#include "codelets/complex.h"
#include "codelets/tables.h"

namespace zel {

template <>
struct Codelet<Data_C_32fc, 0> {
    template <int N, bool Inverse, class... Scale>
    __attribute__((flatten)) static void run(const Zel32fc* src, Zel32fc* dst, Scale... scale)
    {
        constexpr int width = N == 4 || N == 8 || N == 16 || N == 32 ? 2 : 1;
        runInterleaved<N, Form_C_32fc, Packed<Zel32f, width, Inverse>>(src, dst, scale...);
    }
};
template struct Codelets<Data_C_32fc, 0>;

} // namespace zel
