#pragma once

#include <functional>
#include <vector>

/// Small systems of equations in single precision. Indices run over a range of the caller's choice;
/// the solvers expect 1 to n.
namespace numerical {

template <class T>
class RangeVector
{
public:
    RangeVector(int low, int high, const T &value = {})
        : m_low(low), m_values(high < low ? 0 : high - low + 1, value)
    {
    }

    T &operator[](int i) { return m_values[i - m_low]; }
    const T &operator[](int i) const { return m_values[i - m_low]; }

private:
    int m_low;
    std::vector<T> m_values;
};

using Vector = RangeVector<float>;
using IntVector = RangeVector<int>;
using Matrix = RangeVector<Vector>; ///< row, then column

inline Vector vector(int low, int high)
{
    return {low, high};
}

inline IntVector ivector(int low, int high)
{
    return {low, high};
}

inline Matrix matrix(int firstRow, int lastRow, int firstColumn, int lastColumn)
{
    return {firstRow, lastRow, vector(firstColumn, lastColumn)};
}

/// Replaces \a a by its lower and upper triangle. \a pivots gets the row with which each row was
/// exchanged, \a sign whether that happened an even (1) or odd (-1) number of times. False for a
/// matrix with a row of zeros.
bool luDecompose(Matrix &a, int n, IntVector &pivots, float &sign);
/// Replaces the right-hand side \a b by the solution.
void luBackSubstitute(const Matrix &a, int n, const IntVector &pivots, Vector &b);

enum NewtonResult { Converged = 0, NoSolution = 1, TooManySteps = 2 };
/// Fills the Jacobian at x and the negated function values; or the other one of the two negated.
using NewtonSystem = std::function<void(const Vector &x, Matrix &jacobian, Vector &values)>;

/// Moves \a x towards a zero of the system, until the magnitudes of a step add up to \a tolx at
/// most, or those of the values to \a tolf. Whatever the result, \a x is the last iterate.
NewtonResult newtonSolve(int maxSteps, Vector &x, int n, float tolx, float tolf,
                         const NewtonSystem &system);

} // namespace numerical
