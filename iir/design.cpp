// Low-pass and high-pass design. An analog prototype with its cut-off at 1 becomes a state matrix, which is moved to
// the wanted frequency and made digital. The eigenvalues of the result are the filter's poles; its zeros are known
// anyway.
#include <algorithm>
#include <cfloat>
#include <cmath>

#include "iir/matrix.h"
#include "simd/complex.h"
#include "zelsp.h"

namespace zel {
using namespace iir;
namespace {

// Both prototypes have their poles in the left half of the plane, k and order - 1 - k being conjugates.
Zel64fc onUnitCircle(int k, int order)
{
    const double angle = (2 * k + 1) * M_PI / (2 * order) + M_PI_2;
    return {std::cos(angle), std::sin(angle)};
}

void butterworthPoles(int order, Zel64fc* poles)
{
    poles[order / 2] = {-1, 0};
    for (int k = 0; k < order / 2; ++k) {
        poles[k] = onUnitCircle(k, order);
        poles[order - 1 - k] = {poles[k].re, -poles[k].im};
    }
}

void chebyshevPoles(int order, double ripple, Zel64fc* poles)
{
    // The power rounds to 1 for a tiny ripple.
    const double r = 1 / std::sqrt(std::max(std::pow(10.0, 0.1 * ripple) - 1, DBL_EPSILON));
    const double mu = std::log(r + std::sqrt(r * r + 1)) / order;
    for (int k = 0; k < order; ++k) {
        const Zel64fc p = onUnitCircle(k, order);
        poles[k] = {p.re * std::sinh(mu), p.im * std::cosh(mu)};
    }
}

// A cascade: the real pole of an odd order, then a balanced section for each pair, the most damped one first.
Matrix stateMatrix(int order, const Zel64fc* poles)
{
    Matrix a = {order};
    if (order % 2) a(0, 0) = poles[order / 2].re;
    double coupling = 1;
    for (int k = order / 2 - 1, row = order % 2; k >= 0; --k, row += 2) {
        const Zel64fc p = poles[k], q = poles[order - 1 - k];
        const double product = p.re * q.re - p.im * q.im, magnitude = std::sqrt(product);
        if (row > 0) a(row, row - 1) = coupling;
        coupling = 1 / magnitude;
        a(row, row) = p.re + q.re;
        a(row, row + 1) = -(coupling * product);
        a(row + 1, row) = magnitude;
    }
    return a;
}

// The digital matrix for the analog one k * a: (1 - k a)^-1 (1 + k a).
Matrix bilinear(const Matrix& a, double k)
{
    Matrix plus = {a.n}, minus = {a.n}, result = {a.n};
    for (int i = 0; i < a.n; ++i)
        for (int j = 0; j < a.n; ++j) {
            plus(i, j) = (i == j) + k * a(i, j);
            minus(i, j) = (i == j) - k * a(i, j);
        }
    const Matrix divisor = inverse(minus);
    for (int i = 0; i < a.n; ++i)
        for (int j = 0; j < a.n; ++j)
            for (int m = 0; m < a.n; ++m) result(i, j) += divisor(i, m) * plus(m, j);
    return result;
}

// `pass` is the z at which the filter passes: 1 for a low-pass, -1 for a high-pass. All zeros lie opposite.
ZelStatus design(double rFreq, double ripple, int order, double* pTaps, int filterType, double pass)
{
    const bool chebyshev = filterType == zelIirFilterTypeChebyshev1;
    if (!pTaps) return zelErrNullPtr;
    if (!(rFreq > 0 && rFreq < 0.5)) return zelErrIirGenFreq;
    if (order < 1 || order > maxDesignOrder) return zelErrIirGenOrder;
    if (chebyshev && !(ripple > 0 && ripple <= 29)) return zelErrIirGenRipple;
    if (!chebyshev && filterType != zelIirFilterTypeButterworth) return zelErrBadArg;

    Zel64fc poles[maxDesignOrder];
    if (chebyshev)
        chebyshevPoles(order, ripple, poles);
    else
        butterworthPoles(order, poles);
    const Matrix prototype = stateMatrix(order, poles);
    // The bilinear transform warps frequencies; the tangent makes the cut-off land on rFreq.
    eigenvalues(bilinear(pass > 0 ? prototype : inverse(prototype), std::tan(M_PI * rFreq)), poles);

    double b[maxDesignOrder + 1] = {1};
    Zel64fc a[maxDesignOrder + 1] = {{1, 0}};
    for (int k = 1; k <= order; ++k)
        for (int j = k; j > 0; --j) {
            const Zel64fc term = ComplexTimes()(poles[order - k], a[j - 1]);
            a[j] = {a[j].re - term.re, a[j].im - term.im};
            b[j] += pass * b[j - 1];
        }

    // A Chebyshev filter of even order starts at the bottom of its ripple.
    const double gain = chebyshev && order % 2 == 0 ? std::pow(10.0, -ripple / 20) : 1;
    double denominatorAtPass = 0;
    for (int j = 0; j <= order; ++j) denominatorAtPass += j % 2 ? pass * a[j].re : a[j].re;
    for (int j = 0; j <= order; ++j) {
        store(pTaps + j, b[j] * (gain * denominatorAtPass) / (1 << order));
        store(pTaps + order + 1 + j, a[j].re);
    }
    return zelOk;
}

} // namespace

ZelStatus zelsIIRGenLowpass_64f(Zel64f rFreq, Zel64f ripple, int order, Zel64f* pTaps, int filterType)
{
    return design(rFreq, ripple, order, pTaps, filterType, 1);
}
ZelStatus zelsIIRGenHighpass_64f(Zel64f rFreq, Zel64f ripple, int order, Zel64f* pTaps, int filterType)
{
    return design(rFreq, ripple, order, pTaps, filterType, -1);
}

} // namespace zel
