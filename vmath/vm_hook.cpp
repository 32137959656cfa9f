// Where the vector functions report a special element.
#include "vmath/vmath.h"

namespace zel {

// Does nothing here; in a file of its own, so that another definition can take its place.
void vmErrorHook(int32_t, int32_t, const void*, const void*, void*, void*, const void*) {}

} // namespace zel
