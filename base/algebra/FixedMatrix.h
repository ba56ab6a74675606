#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <ostream>
#include <utility>

/// What the matrices of fixed size have in common: N x N doubles, held row by row, the identity
/// when new. \a Matrix is the class that derives from it.
template <std::size_t N, class Matrix>
class FixedMatrix
{
public:
    void setZero() { m_rows = {}; }
    void setIdentity() { m_rows = identity(); }
    bool isIdentity() const { return m_rows == identity(); } ///< exactly

    Matrix &operator+=(const Matrix &m) { return add(m, 1); }
    Matrix &operator-=(const Matrix &m) { return add(m, -1); }
    Matrix &operator*=(double s);
    Matrix &operator*=(const Matrix &m); ///< this * m
    friend Matrix operator+(Matrix a, const Matrix &b) { return a += b; }
    friend Matrix operator-(Matrix a, const Matrix &b) { return a -= b; }
    friend Matrix operator*(Matrix a, double s) { return a *= s; }
    friend Matrix operator*(double s, Matrix a) { return a *= s; }
    friend Matrix operator*(Matrix a, const Matrix &b) { return a *= b; }

    void transpose();
    void invert(); ///< a singular matrix gives infinite or undefined elements

    /// The elements row by row, separated by blanks.
    friend std::ostream &operator<<(std::ostream &out, const Matrix &m)
    {
        const char *separator = "";
        for (const auto &row : m.m_rows) {
            for (double value : row)
                out << std::exchange(separator, " ") << value;
        }
        return out;
    }

protected:
    using Rows = std::array<std::array<double, N>, N>;

    FixedMatrix() : m_rows(identity()) {}
    explicit FixedMatrix(const Rows &rows) : m_rows(rows) {}
    explicit FixedMatrix(double value)
    {
        for (auto &row : m_rows)
            row.fill(value);
    }

    Rows m_rows;

private:
    static Rows identity();
    Matrix &self() { return static_cast<Matrix &>(*this); }
    Matrix &add(const Matrix &m, double factor);
};

template <std::size_t N, class Matrix>
auto FixedMatrix<N, Matrix>::identity() -> Rows
{
    Rows rows{};
    for (std::size_t i = 0; i < N; ++i)
        rows[i][i] = 1;
    return rows;
}

template <std::size_t N, class Matrix>
Matrix &FixedMatrix<N, Matrix>::add(const Matrix &m, double factor)
{
    for (std::size_t i = 0; i < N; ++i) {
        for (std::size_t j = 0; j < N; ++j)
            m_rows[i][j] += factor * m.m_rows[i][j];
    }
    return self();
}

template <std::size_t N, class Matrix>
Matrix &FixedMatrix<N, Matrix>::operator*=(double s)
{
    for (auto &row : m_rows) {
        for (double &value : row)
            value *= s;
    }
    return self();
}

template <std::size_t N, class Matrix>
Matrix &FixedMatrix<N, Matrix>::operator*=(const Matrix &m)
{
    Rows product{};
    for (std::size_t i = 0; i < N; ++i) {
        for (std::size_t j = 0; j < N; ++j) {
            for (std::size_t k = 0; k < N; ++k)
                product[i][j] += m_rows[i][k] * m.m_rows[k][j];
        }
    }
    m_rows = product;
    return self();
}

template <std::size_t N, class Matrix>
void FixedMatrix<N, Matrix>::transpose()
{
    for (std::size_t i = 0; i < N; ++i) {
        for (std::size_t j = 0; j < i; ++j)
            std::swap(m_rows[i][j], m_rows[j][i]);
    }
}

/// Gauss-Jordan elimination; the pivot is the largest element among the rows that are left.
template <std::size_t N, class Matrix>
void FixedMatrix<N, Matrix>::invert()
{
    Rows inverse = identity();
    for (std::size_t step = 0; step < N; ++step) {
        std::size_t pivot = step;
        for (std::size_t i = step + 1; i < N; ++i) {
            if (std::fabs(m_rows[i][step]) > std::fabs(m_rows[pivot][step]))
                pivot = i;
        }
        std::swap(m_rows[step], m_rows[pivot]);
        std::swap(inverse[step], inverse[pivot]);

        const double divisor = m_rows[step][step];
        for (std::size_t j = 0; j < N; ++j) {
            m_rows[step][j] /= divisor;
            inverse[step][j] /= divisor;
        }
        for (std::size_t i = 0; i < N; ++i) {
            const double factor = m_rows[i][step];
            for (std::size_t j = 0; i != step && j < N; ++j) {
                m_rows[i][j] -= factor * m_rows[step][j];
                inverse[i][j] -= factor * inverse[step][j];
            }
        }
    }
    m_rows = inverse;
}
