// The codelets of real signals in single precision.
#include "codelets/real.h"
#include "codelets/tables.h"

namespace zel {

template <>
struct Codelet<Data_R_32f, 0> {
    template <int N, bool Inverse, class... Scale>
    __attribute__((flatten)) static void run(const Zel32f* src, Zel32f* dst, Scale... scale)
    {
        runReal<N, Inverse>(src, dst, scale...);
    }
};
template struct Codelets<Data_R_32f, 0>;

} // namespace zel
