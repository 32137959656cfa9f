// The way of a call: an exported symbol is a small entry (entries.S) that jumps through frameDispatchTable to the
// body for the code variant in force.
#include "frame/variants.h"
#include "zelcore.h"

namespace zel {

using Body = void (*)();

extern "C" {
extern const Body frameDispatchTable[][2];
extern uint32_t frameVariantIndex;

#define EXPORT(name) {reinterpret_cast<Body>(&name), reinterpret_cast<Body>(&name)},
#define EXPORT_V1(name) {reinterpret_cast<Body>(&name), reinterpret_cast<Body>(&name##_v1)},
const Body frameDispatchTable[][2] = {
#include "exports.def"
};

uint32_t frameVariantIndex;
}

// Runs when the library is loaded, before any call can come.
__attribute__((constructor)) static void chooseVariant()
{
    frameVariantIndex = (zelGetEnabledCpuFeatures() & 0x30) == 0x30;
}

} // namespace zel
