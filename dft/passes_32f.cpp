// The complex passes in single precision.
#include "dft/passes.h"

namespace zel::dft {

using T = Zel32f;
template void mixedRadix(const DftRecord<T>&, FftDirection, T*, const T*, T*);
template void mixedRadix(const DftRecord<T>&, FftDirection, T*, const T*, const T*, T*, T*);

} // namespace zel::dft
