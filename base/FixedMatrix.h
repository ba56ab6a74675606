#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <ostream>
#include <utility>

/// What the matrices of fixed size have in common, on their rows.
namespace FixedMatrix {

template <std::size_t N>
using Rows = std::array<std::array<double, N>, N>;

template <std::size_t N>
Rows<N> diagonal(double value)
{
    Rows<N> rows{};
    for (std::size_t i = 0; i < N; ++i)
        rows[i][i] = value;
    return rows;
}

template <std::size_t N>
void add(Rows<N> &a, const Rows<N> &b, double factor)
{
    for (std::size_t i = 0; i < N; ++i) {
        for (std::size_t j = 0; j < N; ++j)
            a[i][j] += factor * b[i][j];
    }
}

template <std::size_t N>
void scale(Rows<N> &rows, double factor)
{
    for (auto &row : rows) {
        for (double &value : row)
            value *= factor;
    }
}

template <std::size_t N>
Rows<N> product(const Rows<N> &a, const Rows<N> &b)
{
    Rows<N> result{};
    for (std::size_t i = 0; i < N; ++i) {
        for (std::size_t j = 0; j < N; ++j) {
            for (std::size_t k = 0; k < N; ++k)
                result[i][j] += a[i][k] * b[k][j];
        }
    }
    return result;
}

template <std::size_t N>
void transpose(Rows<N> &rows)
{
    for (std::size_t i = 0; i < N; ++i) {
        for (std::size_t j = 0; j < i; ++j)
            std::swap(rows[i][j], rows[j][i]);
    }
}

/// Gauss-Jordan elimination; the pivot is the largest element among the rows that are left.
template <std::size_t N>
void invert(Rows<N> &rows)
{
    Rows<N> inverse = diagonal<N>(1);
    for (std::size_t step = 0; step < N; ++step) {
        std::size_t pivot = step;
        for (std::size_t i = step + 1; i < N; ++i) {
            if (std::fabs(rows[i][step]) > std::fabs(rows[pivot][step]))
                pivot = i;
        }
        std::swap(rows[step], rows[pivot]);
        std::swap(inverse[step], inverse[pivot]);

        const double divisor = rows[step][step];
        for (std::size_t j = 0; j < N; ++j) {
            rows[step][j] /= divisor;
            inverse[step][j] /= divisor;
        }
        for (std::size_t i = 0; i < N; ++i) {
            const double factor = rows[i][step];
            for (std::size_t j = 0; i != step && j < N; ++j) {
                rows[i][j] -= factor * rows[step][j];
                inverse[i][j] -= factor * inverse[step][j];
            }
        }
    }
    rows = inverse;
}

template <std::size_t N>
std::ostream &write(std::ostream &out, const Rows<N> &rows)
{
    const char *separator = "";
    for (const auto &row : rows) {
        for (double value : row) {
            out << separator << value;
            separator = " ";
        }
    }
    return out;
}

} // namespace FixedMatrix
