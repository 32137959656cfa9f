// The inverse and the eigenvalues of a small matrix.
#include "iir/matrix.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

namespace zel::iir {
namespace {

using std::abs;

// By elimination, with the largest element of each row as its pivot.
double determinant(Matrix a)
{
    double product = 1;
    for (int k = 0; k < a.n; ++k) {
        int largest = k;
        for (int j = k + 1; j < a.n; ++j)
            if (abs(a(k, j)) > abs(a(k, largest))) largest = j;
        const double pivot = a(k, largest);
        if (abs(pivot) <= DBL_EPSILON) return 0;
        for (int i = k; i < a.n; ++i) std::swap(a(i, k), a(i, largest));
        product *= largest == k ? pivot : -pivot;
        for (int j = k + 1; j < a.n; ++j) {
            a(k, j) /= pivot;
            for (int i = k + 1; i < a.n; ++i) a(i, j) -= a(k, j) * a(i, k);
        }
    }
    return product;
}

Matrix without(const Matrix& a, int row, int column)
{
    Matrix rest = {a.n - 1};
    for (int i = 0; i < rest.n; ++i)
        for (int j = 0; j < rest.n; ++j) rest(i, j) = a(i + (i >= row), j + (j >= column));
    return rest;
}

// Eliminates all below the subdiagonal and keeps the eigenvalues. What stays in those places means nothing.
void toHessenberg(Matrix& a)
{
    for (int m = 1; m < a.n - 1; ++m) {
        int largest = m;
        for (int i = m + 1; i < a.n; ++i)
            if (abs(a(i, m - 1)) > abs(a(largest, m - 1))) largest = i;
        for (int j = m - 1; j < a.n; ++j) std::swap(a(largest, j), a(m, j));
        for (int i = 0; i < a.n; ++i) std::swap(a(i, largest), a(i, m));
        for (int i = m + 1; i < a.n; ++i) {
            if (a(i, m - 1) == 0) continue;
            const double factor = a(i, m - 1) / a(m, m - 1);
            for (int j = m; j < a.n; ++j) a(i, j) -= factor * a(m, j);
            for (int j = 0; j < a.n; ++j) a(j, m) += factor * a(j, i);
        }
    }
}

// So much smaller than its neighbours, an element counts as 0.
constexpr double negligible = 5e-14;

// One QR step on the rows and columns first .. last, three or more, shifted by both eigenvalues of the last two
// (Francis). It makes a bulge below the subdiagonal and chases it down with reflections along (p, q, r).
void doubleShiftStep(Matrix& a, int first, int last)
{
    double p, q, r;
    const auto normalise = [&](double size) { p /= size, q /= size, r /= size; };

    // It starts as low as two small subdiagonal elements allow.
    int start = last - 2;
    for (const double corner = a(last, last - 1) * a(last - 1, last);; --start) {
        const int m = start;
        const double diagonal = a(m, m), shift1 = a(last, last) - diagonal, shift2 = a(last - 1, last - 1) - diagonal;
        p = (shift1 * shift2 - corner) / a(m + 1, m) + a(m, m + 1);
        q = a(m + 1, m + 1) - shift1 - shift2 - diagonal;
        r = a(m + 2, m + 1);
        normalise(abs(p) + abs(q) + abs(r));
        if (m == first) break;
        const double neighbours = abs(diagonal) + abs(a(m - 1, m - 1)) + abs(a(m + 1, m + 1));
        if (abs(p) * negligible * neighbours >= abs(a(m, m - 1)) * (abs(r) + abs(q))) break;
    }
    for (int i = start + 2; i <= last; ++i) {
        a(i, i - 2) = 0;
        if (i != start + 2) a(i, i - 3) = 0;
    }

    for (int k = start; k < last; ++k) {
        const bool three = k != last - 1; // rows in this reflection
        double size = 0;
        if (k != start) {
            p = a(k, k - 1), q = a(k + 1, k - 1), r = three ? a(k + 2, k - 1) : 0;
            size = abs(q) + abs(p) + abs(r);
            if (size != 0) normalise(size);
        }
        const double length = (p < 0 ? -1 : 1) * std::sqrt(r * r + q * q + p * p);
        if (length == 0) continue;
        if (k != first) a(k, k - 1) = k == start ? -a(k, k - 1) : -(size * length);
        p += length;
        const double x = p / length, y = q / length, z = r / length;
        q /= p, r /= p;
        for (int j = k; j <= last; ++j) {
            double t = q * a(k + 1, j) + a(k, j);
            if (three) t += r * a(k + 2, j), a(k + 2, j) -= z * t;
            a(k + 1, j) -= y * t;
            a(k, j) -= x * t;
        }
        for (int i = first; i <= std::min(k + 3, last); ++i) {
            double t = x * a(i, k) + y * a(i, k + 1);
            if (three) t += z * a(i, k + 2), a(i, k + 2) -= r * t;
            a(i, k) -= t;
            a(i, k + 1) -= q * t;
        }
    }
}

// The eigenvalues of the rows and columns k and k + 1.
void eigenvaluesOfTwo(const Matrix& a, int k, Zel64fc* values)
{
    const double x = a(k + 1, k + 1), corner = a(k + 1, k) * a(k, k + 1);
    const double half = 0.5 * (a(k, k) - x), discriminant = half * half + corner, root = std::sqrt(abs(discriminant));
    if (discriminant >= 0) {
        const double larger = half < 0 ? half - root : half + root;
        values[k] = {x + larger, 0};
        values[k + 1] = {larger == 0 ? x : x - corner / larger, 0};
    } else {
        values[k] = {x + half, -root};
        values[k + 1] = {x + half, root};
    }
}

} // namespace

Matrix inverse(const Matrix& a)
{
    const double reciprocal = 1 / determinant(a);
    Matrix result = {a.n};
    for (int i = 0; i < a.n; ++i)
        for (int j = 0; j < a.n; ++j)
            result(j, i) = ((i + j) % 2 ? -1 : 1) * determinant(without(a, i, j)) * reciprocal;
    return result;
}

void eigenvalues(Matrix a, Zel64fc* values)
{
    toHessenberg(a);
    double norm = abs(a(0, 0));
    for (int i = 1; i < a.n; ++i)
        for (int j = i - 1; j < a.n; ++j) norm += abs(a(i, j));
    const auto splitsBefore = [&](int k) {
        const double scale = abs(a(k - 1, k - 1)) + abs(a(0, 0));
        return (scale == 0 ? norm : scale) * negligible >= abs(a(k, k - 1));
    };

    // Eigenvalues split off at the lower end, one or two at a time. Designs take fewer than 50 steps; the bound only
    // makes sure that the loop ends.
    int stepsLeft = 1000;
    for (int last = a.n - 1; last >= 0;) {
        int first = last;
        while (first > 0 && !splitsBefore(first)) --first;
        if (first == last) {
            values[last] = {a(last, last), 0};
            last -= 1;
        } else if (first == last - 1 || stepsLeft == 0) {
            eigenvaluesOfTwo(a, last - 1, values);
            last -= 2;
        } else {
            doubleShiftStep(a, first, last);
            --stepsLeft;
        }
    }
}

} // namespace zel::iir
