// The complex passes in double precision.
#include "dft/passes.h"

namespace zel::dft {

using T = Zel64f;
template void mixedRadix(const DftRecord<T>&, FftDirection, T*, const T*, T*);
template void mixedRadix(const DftRecord<T>&, FftDirection, T*, const T*, const T*, T*, T*);

} // namespace zel::dft
