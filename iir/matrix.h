// The small real matrices of the filter design.
#pragma once

#include "zelsp/types.h"

namespace zel::iir {

constexpr int maxDesignOrder = 12;

struct Matrix {
    int n; // rows and columns
    double elements[maxDesignOrder][maxDesignOrder] = {};

    double& operator()(int row, int column) { return elements[row][column]; }
    double operator()(int row, int column) const { return elements[row][column]; }
};

// Of a matrix that is far from singular.
Matrix inverse(const Matrix& a);

// Writes a.n values. Of a complex pair, the one with the negative imaginary part comes first.
void eigenvalues(Matrix a, Zel64fc* values);

} // namespace zel::iir
