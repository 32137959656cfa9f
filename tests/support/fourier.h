// What the tests of all Fourier transforms share: the transform in extended precision, the distance from it, flags,
// formats and sizes.
#pragma once

#include "tests/support/numbers.h"

namespace zt {

using Exact = std::vector<std::complex<long double>>;

inline std::complex<long double> exactRoot(size_t k, size_t n)
{
    return std::polar(1.0L, -2 * 3.14159265358979323846264L * (long double)k / (long double)n);
}

// The defining sums, over the transforms of every p-th value for the smallest prime factor p. Nothing is scaled.
template <class E>
Exact exactDft(const std::vector<E>& x, bool inverse = false)
{
    const size_t n = x.size();
    Exact roots(n);
    for (size_t k = 0; k < n; ++k) roots[k] = inverse ? std::conj(exactRoot(k, n)) : exactRoot(k, n);
    const auto transform = [&](const auto& self, size_t first, size_t stride) -> Exact {
        const size_t len = n / stride;
        if (len == 1) return {asComplex<long double>(x[first])};
        size_t p = 2;
        while (len % p != 0) ++p;
        Exact bins(len);
        for (size_t row = 0; row < p; ++row) {
            const Exact part = self(self, first + row * stride, stride * p);
            for (size_t k = 0; k < len; ++k)
                bins[k] += row == 0 ? part[k % part.size()] : part[k % part.size()] * roots[row * k % len * stride];
        }
        return bins;
    };
    return transform(transform, 0, 1);
}

// How far `got` is from scale * want, as a part of that vector's length.
template <class E, class F>
double distance(const std::vector<E>& got, const std::vector<std::complex<F>>& want, long double scale = 1)
{
    EXPECT_EQ(got.size(), want.size());
    const F factor = F(scale);
    F difference = 0, length = std::numeric_limits<F>::min();
    for (size_t i = 0; i < got.size(); ++i) {
        difference += std::norm(asComplex<F>(got[i]) - factor * want[i]);
        length += std::norm(factor * want[i]);
    }
    return double(std::sqrt(difference / length));
}

constexpr int flags[] = {zelFftFlagDivFwd, zelFftFlagDivInv, zelFftFlagDivSqrt, zelFftFlagNoDiv};

inline long double scaleOf(int flag, bool inverse, size_t n)
{
    if (flag == zelFftFlagDivSqrt) return 1 / std::sqrt((long double)n);
    return flag == (inverse ? zelFftFlagDivInv : zelFftFlagDivFwd) ? 1 / (long double)n : 1;
}

enum Format { ccs, pack, perm };

// A half spectrum in a format, from its CCS form.
template <class V>
V inFormat(int format, V values, size_t n)
{
    if (format == ccs) return values;
    values.erase(values.begin() + 1);
    values.resize(n);
    if (format == perm && n % 2 == 0) std::rotate(values.begin() + 1, values.end() - 1, values.end());
    return values;
}

struct Sizes {
    int spec = -1, init = -1, work = -1;
    bool operator==(const Sizes& s) const { return spec == s.spec && init == s.init && work == s.work; }
};
inline std::ostream& operator<<(std::ostream& out, const Sizes& s)
{
    return out << s.spec << " " << s.init << " " << s.work;
}

} // namespace zt
