// The natural logarithm in double precision.
#pragma once

#include "vmath/exact.h"
#include "vmath/lift.h"

namespace zel {

constexpr double ln2 = 0.69314718055994495; // 3.3e-16 too small, which the results have always shown

struct LnTable {
    struct {
        double reciprocal, ln; // 1/(1 + i/64), and the logarithm of what that is the reciprocal of
    } entry[65];
};

constexpr LnTable makeLnTable()
{
    LnTable t{};
    for (int i = 0; i < 64; ++i) {
        const double reciprocal = double(64 / Quad(64 + i));
        t.entry[i] = {reciprocal, double(-quadLn(reciprocal))};
    }
    t.entry[64] = {0.5, ln2}; // cancels the exponent of x just below 1
    return t;
}

inline constexpr LnTable lnTable = makeLnTable();

// ln x for positive, normal and finite x: k ln 2 + ln(1/c) + ln(1 + r), where x = 2^k m, and c from the table is
// close to 1/m. A denormal number counts as (1 + fraction) * 2^-1023.
inline Vec<double> ln(Vec<double> x)
{
    using D2 = Vec<double>;
    using L2 = Vec<uint64_t>;
    const L2 bits = L2(x);
    const D2 k = D2((bits >> 52) | bitCast<uint64_t>(0x1p52)) - (0x1p52 + 1023);
    const D2 m = D2((bits & ((uint64_t(1) << 52) - 1)) | bitCast<uint64_t>(1.0));
    const auto entry = [](uint64_t bits) { return loadVec(&lnTable.entry[((bits >> 45 & 127) + 1) >> 1].reciprocal); };
    const D2 a = entry(bits[0]), b = entry(bits[1]);

    const D2 r = m * D2(_mm_unpacklo_pd(a, b)) - 1, z = r * r; // exact where the reciprocal is 1 or 1/2
    const D2 p = horner(z, 0.142870907231137, 0.199999999499556, 0.333333333333338) * r +
                 horner(z, -0.166680014614922, -0.24999999959276, -0.500000000000003);
    return (D2(_mm_unpackhi_pd(a, b)) + k * ln2) + (r + p * z);
}

} // namespace zel
