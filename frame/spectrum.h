// The orders in which the half spectrum of n real values is stored. X[0] always comes first. The complex values from
// X[1] to below the middle follow one another, and X[n/2], which only an even n has, is real.
#pragma once

#include <stddef.h>

namespace zel {

enum class Spectrum { ccs, pack, perm };

constexpr size_t spectrumLen(Spectrum format, size_t n) { return format == Spectrum::ccs ? n / 2 * 2 + 2 : n; }

// Where X[1] begins, and where X[n/2] stands.
constexpr size_t firstPair(Spectrum format, size_t n)
{
    return format == Spectrum::ccs || (format == Spectrum::perm && n % 2 == 0) ? 2 : 1;
}
constexpr size_t middleValue(Spectrum format, size_t n)
{
    return format == Spectrum::ccs ? n : format == Spectrum::pack ? n - 1 : 1;
}

} // namespace zel
