#pragma once

#include "base/algebra/Vector.h"
#include "base/algebra/VnD.h"

#include <vector>

/// A dense matrix of any size. Wrong sizes and indices are reported through LumError at level 4
/// and give zeros of the size asked for.
class Mat
{
public:
    Mat() = default;
    Mat(int rows, int cols);
    Mat(int size, double diagonal);
    Mat(int rows, int cols, const double *values); ///< row by row

    int rows() const { return m_rows; }
    int cols() const { return m_cols; }
    void resize(int rows, int cols); ///< all elements become 0
    void setZero() { fill(0); }
    void fill(double value);

    double operator()(int i, int j) const;
    void setCoeff(int i, int j, double value);

    VnD row(int i) const;
    void swapRows(int i, int j);
    void swapCols(int i, int j);
    Mat transposed() const;
    double spur() const; ///< the trace
    Mat getSubmatrix(int row0, int col0, int rows, int cols) const;
    void putSubmatrix(int row0, int col0, const Mat &part);

    /// Singular value decomposition: this = u * w * transposed(v), the columns of u and v
    /// orthonormal, w diagonal with values from 0 on, not sorted. A matrix with fewer rows than
    /// columns is refused on standard output and leaves the results as they were.
    void svdcmp(Mat &u, Mat &w, Mat &v) const;

    void print() const; ///< to standard error

private:
    double &cell(int i, int j) { return m_values[std::size_t(i) * m_cols + j]; }
    double cell(int i, int j) const { return m_values[std::size_t(i) * m_cols + j]; }
    bool holds(const char *where, int row0, int col0, int rows, int cols) const;

    int m_rows = 0, m_cols = 0;
    std::vector<double> m_values;
};

Mat operator+(const Mat &m, const Mat &n);
Mat operator-(const Mat &m, const Mat &n);
Mat operator*(const Mat &m, const Mat &n);
Mat operator*(double s, const Mat &m);
VnD operator*(const Mat &m, const VnD &v);
V2D operator*(const Mat &m, const V2D &v);
V3D operator*(const Mat &m, const V3D &v);
P3D operator*(const Mat &m, const P3D &p); ///< 3 x 3, without translation
V4D operator*(const Mat &m, const V4D &v);
P4D operator*(const Mat &m, const P4D &p);
