// Sums and differences.
#include "zelsp.h"

#include "arith/forms.h"

namespace zel {

static constexpr auto plus = [](auto a, auto b) { return a + b; };

// clang-format off
VECTORS(Add, 32f, plus)
VECTORS(Add, 64f, plus)
VECTORS_SCALED(Add, 8u, plus)
VECTORS_SCALED(Add, 16s, plus)
VECTORS_SCALED(Add, 16u, plus)
VECTORS_SCALED(Add, 32s, plus)
CONSTANT(AddC, 32fc, plus)
CONSTANT_SCALED(AddC, 16sc, plus)
// clang-format on

} // namespace zel
