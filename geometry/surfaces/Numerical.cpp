/*
 * Solves small systems of nonlinear equations by Newton's method. newtonSolve() has its callback
 * fill the matrix and right-hand side at the current point, luDecompose() factorises the matrix in
 * place, and luBackSubstitute() turns the right-hand side into the step to take. The pivots record
 * row exchanges that the substitution has to repeat in the same order.
 */
#include "geometry/surfaces/Numerical.h"

#include <algorithm>
#include <cmath>
#include <new>

namespace numerical {

namespace {

float sumOfMagnitudes(const Vector &v, int n)
{
    float sum = 0;
    for (int i = 1; i <= n; ++i)
        sum += std::abs(v[i]);
    return sum;
}

/// Works out a column of both triangles but for the division by the pivot, and returns the pivot's
/// row.
int reduceColumn(Matrix &a, int n, int column, const Vector &rowScale)
{
    int pivot = column;
    float largest = 0;
    // Rows go from top to bottom because row i needs the finished entries of this column above it.
    // From the diagonal down they compete for the pivot, weighed by their scale, so that a row of
    // large numbers has no advantage.
    for (int i = 1; i <= n; ++i) {
        for (int k = 1; k < std::min(i, column); ++k)
            a[i][column] -= a[i][k] * a[k][column];
        if (const float size = rowScale[i] * std::abs(a[i][column]);
            i >= column && size >= largest) {
            largest = size;
            pivot = i;
        }
    }
    return pivot;
}

} // namespace

bool luDecompose(Matrix &a, int n, IntVector &pivots, float &sign)
{
    sign = 1;
    Vector rowScale = vector(1, n);
    for (int i = 1; i <= n; ++i) {
        float largest = 0;
        for (int j = 1; j <= n; ++j)
            largest = std::max(largest, std::abs(a[i][j]));
        if (largest == 0)
            return false;
        rowScale[i] = 1 / largest;
    }

    for (int j = 1; j <= n; ++j) {
        const int pivot = pivots[j] = reduceColumn(a, n, j, rowScale);
        if (pivot != j) {
            std::swap(a[pivot], a[j]);
            // Row j is finished; only the scale of the row moved down still matters.
            rowScale[pivot] = rowScale[j];
            sign = -sign;
        }
        // Keeps the division below finite when the matrix is singular.
        if (a[j][j] == 0)
            a[j][j] = 1e-20f;
        for (int i = j + 1; i <= n; ++i)
            a[i][j] *= 1 / a[j][j];
    }
    return true;
}

void luBackSubstitute(const Matrix &a, int n, const IntVector &pivots, Vector &b)
{
    for (int i = 1; i <= n; ++i) {
        // pivots[i] is at least i, so the entry moved down has not been reduced yet.
        std::swap(b[i], b[pivots[i]]);
        for (int j = 1; j < i; ++j)
            b[i] -= a[i][j] * b[j];
    }
    for (int i = n; i >= 1; --i) {
        for (int j = i + 1; j <= n; ++j)
            b[i] -= a[i][j] * b[j];
        b[i] /= a[i][i];
    }
}

NewtonResult newtonSolve(int maxSteps, Vector &x, int n, float tolx, float tolf,
                         const NewtonSystem &system)
{
    try {
        IntVector pivots = ivector(1, n);
        Vector step = vector(1, n);
        Matrix jacobian = matrix(1, n, 1, n);
        for (int k = 0; k < maxSteps; ++k) {
            // Refilled in each round, since factorising overwrites the matrix and the solution
            // overwrites the values.
            system(x, jacobian, step);
            if (sumOfMagnitudes(step, n) <= tolf)
                return Converged;
            if (float sign = 0; !luDecompose(jacobian, n, pivots, sign))
                return NoSolution;
            luBackSubstitute(jacobian, n, pivots, step);
            const float length = sumOfMagnitudes(step, n);
            // Tested before the update, so that a useless step leaves x as it was.
            if (!std::isfinite(length))
                return NoSolution;
            for (int i = 1; i <= n; ++i)
                x[i] += step[i];
            if (length <= tolx)
                return Converged;
        }
        return TooManySteps;
    } catch (const std::bad_alloc &) {
        return NoSolution;
    }
}

} // namespace numerical
