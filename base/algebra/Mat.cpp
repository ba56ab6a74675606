/*
 * Stores a matrix of run-time size row after row in one vector and does its arithmetic. The free
 * operators go through the checked element access, while the members reach the storage directly
 * through cell(). The decomposition turns pairs of columns of a copy until they are orthogonal,
 * collects the same turns in v and then reads the singular values off as column lengths. Null
 * columns are filled in last, because that step needs the others at unit length.
 */
#include "base/algebra/Mat.h"

#include "base/LumError.h"
#include "base/NumberText.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numeric>
#include <string>

Mat::Mat(int rows, int cols)
{
    resize(rows, cols);
}

// The type of the second argument selects this constructor: Mat(4, 1.0) is the 4 x 4 identity,
// Mat(4, 1) a column of four zeros.
Mat::Mat(int size, double diagonal)
{
    resize(size, size);
    for (int i = 0; i < m_rows; ++i)
        cell(i, i) = diagonal;
}

// Reads rows * cols numbers, so the caller must supply at least that many; with an empty size
// nothing is read.
Mat::Mat(int rows, int cols, const double *values)
{
    resize(rows, cols);
    std::copy_n(values, m_values.size(), m_values.begin());
}

void Mat::resize(int rows, int cols)
{
    // One size of zero or less makes both 0: resize(3, 0) leaves a 0 x 0 matrix, and rows() and
    // cols() never go negative.
    const bool isEmpty = rows <= 0 || cols <= 0;
    m_rows = isEmpty ? 0 : rows;
    m_cols = isEmpty ? 0 : cols;
    m_values.assign(std::size_t(m_rows) * m_cols, 0);
}

void Mat::fill(double value)
{
    std::fill(m_values.begin(), m_values.end(), value);
}

double Mat::operator()(int i, int j) const
{
    if (i >= 0 && i < m_rows && j >= 0 && j < m_cols)
        return cell(i, j);
    LumError(4, "Mat::op()", "Indices out of range");
    return 0;
}

void Mat::setCoeff(int i, int j, double value)
{
    if (i >= 0 && i < m_rows && j >= 0 && j < m_cols)
        cell(i, j) = value;
    else
        LumError(4, "Mat::setCoeff()", "Indices out of range");
}

VnD Mat::row(int i) const
{
    // The index isn't checked here: i must lie in 0 to m_rows - 1, and the matrix must not be
    // empty.
    return VnD(m_cols, &m_values[std::size_t(i) * m_cols], m_cols);
}

void Mat::swapRows(int i, int j)
{
    for (int k = 0; k < m_cols; ++k)
        std::swap(cell(i, k), cell(j, k));
}

void Mat::swapCols(int i, int j)
{
    for (int k = 0; k < m_rows; ++k)
        std::swap(cell(k, i), cell(k, j));
}

Mat Mat::transposed() const
{
    Mat result(m_cols, m_rows);
    for (int i = 0; i < m_rows; ++i) {
        for (int j = 0; j < m_cols; ++j)
            result.cell(j, i) = cell(i, j);
    }
    return result;
}

double Mat::spur() const
{
    if (m_rows != m_cols) {
        LumError(4, "Mat::spur", " : Mat not square");
        return 0;
    }
    double sum = 0;
    for (int i = 0; i < m_rows; ++i)
        sum += cell(i, i);
    return sum;
}

bool Mat::holds(const char *where, int row0, int col0, int rows, int cols) const
{
    // The sizes are compared by subtraction because row0 + rows could overflow. With 4 rows and
    // row0 = 2, a request for 3 rows fails, since 3 > 2.
    if (row0 < 0 || col0 < 0)
        LumError(4, where, "Negative index! Not allowed.");
    else if (rows > m_rows - row0 || cols > m_cols - col0)
        LumError(4, where, "Index too large");
    else
        return true;
    return false;
}

Mat Mat::getSubmatrix(int row0, int col0, int rows, int cols) const
{
    // Created before the test so that a refused request still returns zeros of the size asked for.
    Mat part(rows, cols);
    if (!holds("Mat::getSubmatrix", row0, col0, rows, cols))
        return part;
    for (int i = 0; i < part.m_rows; ++i) {
        for (int j = 0; j < part.m_cols; ++j)
            part.cell(i, j) = cell(row0 + i, col0 + j);
    }
    return part;
}

void Mat::putSubmatrix(int row0, int col0, const Mat &part)
{
    if (!holds("Mat::putSubmatrix", row0, col0, part.m_rows, part.m_cols))
        return;
    for (int i = 0; i < part.m_rows; ++i) {
        for (int j = 0; j < part.m_cols; ++j)
            cell(row0 + i, col0 + j) = part.cell(i, j);
    }
}

void Mat::print() const
{
    std::string text;
    for (int i = 0; i < m_rows; ++i) {
        for (int j = 0; j < m_cols; ++j)
            text += formatFixed(cell(i, j)) + ' ';
        text += '\n';
    }
    std::fputs((text + '\n').c_str(), stderr);
}

namespace {

// The sign is 1 for a sum and -1 for a difference; a mismatch returns zeros in the size of m.
Mat sum(const Mat &m, const Mat &n, double sign, const char *where)
{
    Mat result(m.rows(), m.cols());
    if (m.rows() != n.rows() || m.cols() != n.cols()) {
        LumError(4, where, "wrong dimension");
        return result;
    }
    for (int i = 0; i < m.rows(); ++i) {
        for (int j = 0; j < m.cols(); ++j)
            result.setCoeff(i, j, m(i, j) + sign * n(i, j));
    }
    return result;
}

bool isSquare(const Mat &m, int size, const char *where, const char *message)
{
    if (m.rows() == size && m.cols() == size)
        return true;
    LumError(4, where, "%s", message);
    return false;
}

} // namespace

Mat operator+(const Mat &m, const Mat &n)
{
    return sum(m, n, 1, "Mat::op+(Mat)");
}

Mat operator-(const Mat &m, const Mat &n)
{
    return sum(m, n, -1, "Mat::op-(Mat)");
}

Mat operator*(const Mat &m, const Mat &n)
{
    Mat result(m.rows(), n.cols());
    if (m.cols() != n.rows()) {
        LumError(4, "Mat::op*(Mat)", "wrong dimension");
        return result;
    }
    for (int i = 0; i < m.rows(); ++i) {
        for (int j = 0; j < n.cols(); ++j) {
            double sum = 0;
            for (int k = 0; k < m.cols(); ++k)
                sum += m(i, k) * n(k, j);
            result.setCoeff(i, j, sum);
        }
    }
    return result;
}

Mat operator*(double s, const Mat &m)
{
    Mat result = m;
    for (int i = 0; i < m.rows(); ++i) {
        for (int j = 0; j < m.cols(); ++j)
            result.setCoeff(i, j, s * m(i, j));
    }
    return result;
}

VnD operator*(const Mat &m, const VnD &v)
{
    VnD result(m.rows());
    if (m.cols() != v.dimension()) {
        LumError(4, "Mat::op*(VnD)", "Wrong dimension");
        return result;
    }
    for (int i = 0; i < m.rows(); ++i) {
        for (int j = 0; j < m.cols(); ++j)
            result[i] += m(i, j) * v[j];
    }
    return result;
}

V2D operator*(const Mat &m, const V2D &v)
{
    if (!isSquare(m, 2, "Mat::op*(V2D)", "Wrong dimension"))
        return {};
    return {m(0, 0) * v.x + m(0, 1) * v.y, m(1, 0) * v.x + m(1, 1) * v.y};
}

V3D operator*(const Mat &m, const V3D &v)
{
    if (!isSquare(m, 3, "op*(Mat,V3D)", "Mat has wrong dimension"))
        return {};
    const auto row = [&](int i) { return m(i, 0) * v.x + m(i, 1) * v.y + m(i, 2) * v.z; };
    return {row(0), row(1), row(2)};
}

P3D operator*(const Mat &m, const P3D &p)
{
    if (!isSquare(m, 3, "Mat::op*(P3D)", "Mat has wrong dimension"))
        return {};
    return P3D(m * V3D(p));
}

V4D operator*(const Mat &m, const V4D &v)
{
    if (!isSquare(m, 4, "Mat::op*(V4D)", "Mat has wrong dimension"))
        return {};
    const auto row = [&](int i) {
        return m(i, 0) * v.x + m(i, 1) * v.y + m(i, 2) * v.z + m(i, 3) * v.w;
    };
    return {row(0), row(1), row(2), row(3)};
}

P4D operator*(const Mat &m, const P4D &p)
{
    // On a wrong size the default P4D comes back, which is the origin (0, 0, 0, 1) and not four
    // zeros.
    if (!isSquare(m, 4, "Mat::op*(P4D)", "Mat has wrong dimension"))
        return {};
    return P4D(m * V4D(p));
}

namespace {

constexpr int maxSweeps = 30;
constexpr double precision = 1e-15;

double dotColumns(const Mat &m, int i, int j)
{
    double sum = 0;
    for (int k = 0; k < m.rows(); ++k)
        sum += m(k, i) * m(k, j);
    return sum;
}

void rotateColumns(Mat &m, int i, int j, double cosine, double sine)
{
    for (int k = 0; k < m.rows(); ++k) {
        // Both old values enter both results, so they are read before the first write.
        const double a = m(k, i), b = m(k, j);
        m.setCoeff(k, i, cosine * a - sine * b);
        m.setCoeff(k, j, sine * a + cosine * b);
    }
}

/// Turns each pair of columns of \a u until they are orthogonal, and \a v along with them. False
/// when there was nothing left to turn.
bool sweep(Mat &u, Mat &v)
{
    bool turned = false;
    for (int i = 0; i < u.cols(); ++i) {
        for (int j = i + 1; j < u.cols(); ++j) {
            const double a = dotColumns(u, i, i), b = dotColumns(u, j, j);
            const double mixed = dotColumns(u, i, j);
            // Compares the cosine of the angle between the two columns with the bound, but without
            // dividing, so null columns are skipped as well. Past this line mixed isn't 0 and can
            // serve as a divisor.
            if (std::fabs(mixed) <= precision * std::sqrt(a * b))
                continue;
            // The tangent is the smaller root of t * t + 2 * zeta * t - 1 = 0, which makes the
            // turned columns orthogonal with a turn of at most 45 degrees. Columns of equal length
            // give zeta = 0 and a tangent of 1 or -1, exactly 45 degrees.
            const double zeta = (b - a) / (2 * mixed);
            const double tangent =
                std::copysign(1 / (std::fabs(zeta) + std::sqrt(1 + zeta * zeta)), zeta);
            const double cosine = 1 / std::sqrt(1 + tangent * tangent);
            rotateColumns(u, i, j, cosine, cosine * tangent);
            // v takes the same turns as u, which keeps u * transposed(v) equal to the matrix being
            // decomposed.
            rotateColumns(v, i, j, cosine, cosine * tangent);
            turned = true;
        }
    }
    return turned;
}

/// Gives column \a j of \a u, which is null, a direction orthogonal to all others: what is left of
/// the coordinate axis that lies the least in their space.
void completeColumn(Mat &u, int j)
{
    std::vector<double> best;
    double bestSquare = 0;
    for (int axis = 0; axis < u.rows(); ++axis) {
        std::vector<double> rest(u.rows());
        rest[axis] = 1;
        for (int i = 0; i < u.cols(); ++i) {
            // Columns in place have unit length, so their entry in this row is the share of the
            // axis that lies along them. Null columns, j among them, take nothing away.
            const double share = u(axis, i);
            for (int k = 0; k < u.rows(); ++k)
                rest[k] -= share * u(k, i);
        }
        const double square = std::inner_product(rest.begin(), rest.end(), rest.begin(), 0.0);
        if (square > bestSquare) {
            bestSquare = square;
            best = std::move(rest);
        }
    }
    for (int k = 0; k < int(best.size()); ++k)
        u.setCoeff(k, j, best[k] / std::sqrt(bestSquare));
}

} // namespace

void Mat::svdcmp(Mat &u, Mat &w, Mat &v) const
{
    if (m_rows < m_cols) {
        std::printf("SVDCMP: You must augment A with extra zero rows\n");
        return;
    }
    u = *this;
    w = Mat(m_cols, m_cols);
    v = Mat(m_cols, 1.0);

    int sweeps = 0;
    // A sweep that turns nothing ends the loop and isn't counted. After 30 sweeps that did turn
    // something the loop ends too, and the steps below use u and v as they stand.
    while (sweep(u, v) && ++sweeps < maxSweeps) {
    }
    if (sweeps == maxSweeps)
        std::printf("No convergence in 30 SVDCMP iterations\n");

    double largest = 0;
    for (int j = 0; j < m_cols; ++j) {
        w.cell(j, j) = std::sqrt(dotColumns(u, j, j));
        largest = std::max(largest, w.cell(j, j));
    }
    for (int j = 0; j < m_cols; ++j) {
        const double size = w.cell(j, j);
        // The bound is relative to the largest value. For a null matrix both sides are 0 and the
        // test still holds, which avoids 0 / 0.
        const bool isNull = size <= precision * largest;
        for (int k = 0; k < m_rows; ++k)
            u.cell(k, j) = isNull ? 0 : u.cell(k, j) / size;
    }
    // Done one at a time after the scaling above, so that each filled column is already taken into
    // account for the next one.
    for (int j = 0; j < m_cols; ++j) {
        if (dotColumns(u, j, j) == 0)
            completeColumn(u, j);
    }
}
