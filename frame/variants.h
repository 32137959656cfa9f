// The bodies of code variant 1, NAME_v1, for the dispatch table and for the families that call one fixed variant.
#pragma once

#include "zelsp.h"

namespace zel {

#define EXPORT(name)
#define EXPORT_V1(name) decltype(name) name##_v1;
#include "frame/exports.def"
#undef EXPORT
#undef EXPORT_V1

} // namespace zel
