// The version record of each code variant.
#include "zelsp.h"

namespace zel {

// Constant version records, one per code variant, share their numbers, release text and build date
// and differ in target letter and name. The getters return pointers to static storage, which
// callers must not free.
#define TEXT(x) #x
#define RELEASE(major, minor, update, build) TEXT(major) "." TEXT(minor) "." TEXT(update) " (r" TEXT(build) ")"

static const char versionText[] =
    RELEASE(ZELS_VERSION_MAJOR, ZELS_VERSION_MINOR, ZELS_VERSION_PATCH, ZELS_BUILD_NUMBER);
static const char buildDate[] = __DATE__;

static constexpr ZelLibVersion record(char target, const char* name)
{
    return {ZELS_VERSION_MAJOR, ZELS_VERSION_MINOR, ZELS_VERSION_PATCH, ZELS_BUILD_NUMBER, {target, '4'}, name,
            versionText,        buildDate};
}

// The getters below pick records by position, so the order matters.
static constexpr ZelLibVersion versions[] = {record('q', "zelSP SSSE3 (q4)"), record('d', "zelSP Vesk (d4)")};

const ZelLibVersion* zelsGetLibVersion() { return &versions[0]; }
const ZelLibVersion* zelsGetLibVersion_v1() { return &versions[1]; }

} // namespace zel
