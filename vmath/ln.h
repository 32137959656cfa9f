// The natural logarithm in double precision.
#pragma once

#include "vmath/exact.h"
#include "vmath/lift.h"

namespace zel {

constexpr double ln2 = 0.69314718055994495; // 3.3e-16 too small, which the results have always shown
// The same in two parts, of which the first has exact products with all exponents.
constexpr double ln2High = 0x1.62e42fefa38p-1, ln2Low = 5.464616327969615e-14;

struct LnTable {
    struct {
        double reciprocal, ln; // of a number between 1 + i/128 and 1 + (i + 1)/128: ln(1/reciprocal)
    } entry[128];
};

constexpr LnTable makeLnTable()
{
    LnTable t{};
    for (int i = 1; i < 127; ++i) {
        const double reciprocal = double(128 / Quad(128.5 + i));
        t.entry[i] = {reciprocal, double(-quadLn(reciprocal))};
    }
    // At the ends, x next to 1 keeps all its digits. The last entry belongs to the next exponent.
    t.entry[0] = {1, 0};
    t.entry[127] = {0.5, 0};
    return t;
}

inline constexpr LnTable lnTable = makeLnTable();

// ln x for positive, normal and finite x: k ln 2 + ln(1/c) + ln(1 + r), where x = 2^k m, and c from the table is
// close to 1/m. A denormal number counts as (1 + fraction) * 2^-1023.
inline Vec<double> ln(Vec<double> x)
{
    using D2 = Vec<double>;
    using L2 = Words<double>;
    const L2 bits = L2(x);
    const D2 k = D2((bits + (uint64_t(1) << 45)) >> 52 | bitCast<uint64_t>(0x1p52)) - (0x1p52 + 1023);
    const D2 m = D2((bits & ((uint64_t(1) << 52) - 1)) | bitCast<uint64_t>(1.0));
    const auto entry = [](uint64_t bits) { return loadVec(&lnTable.entry[bits >> 45 & 127].reciprocal); };
    const D2 a = entry(bits[0]), b = entry(bits[1]);

    const D2 r = m * D2(_mm_unpacklo_pd(a, b)) - 1, z = r * r;
    const D2 p = horner(z, 0.142870907231137, 0.199999999499556, 0.333333333333338) * r +
                 horner(z, -0.166680014614922, -0.24999999959276, -0.500000000000003);
    return k * ln2High + ((D2(_mm_unpackhi_pd(a, b)) + k * ln2Low) + (r + p * z));
}

} // namespace zel
