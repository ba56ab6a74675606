/*
 * Builds space transformations as 4 x 4 matrices and applies them to points and vectors. The
 * products read only the upper three rows; a point is first multiplied as a vector and then gets
 * the fourth column added.
 */
#include "base/algebra/M4D.h"

M4D::M4D(const std::array<double, 16> &values)
{
    // Value 7, for example, lands in row 1, column 3.
    for (std::size_t i = 0; i < values.size(); ++i)
        m_rows[i / 4][i % 4] = values[i];
}

M4D M4D::translation(double tx, double ty, double tz)
{
    return M4D({1, 0, 0, tx, 0, 1, 0, ty, 0, 0, 1, tz, 0, 0, 0, 1});
}

M4D M4D::scaling(double sx, double sy, double sz)
{
    return M4D({sx, 0, 0, 0, 0, sy, 0, 0, 0, 0, sz, 0, 0, 0, 0, 1});
}

M4D M4D::rotation(int axis, double angle)
{
    // Another axis number gives the identity, without a report.
    if (axis < 0 || axis > 2)
        return {};
    V3D unit;
    unit[axis] = 1;
    return rotation(unit, angle);
}

M4D M4D::rotation(const V3D &axis, double angle)
{
    // The formula below holds for a unit axis, so the given one must be longer than 1e-6.
    const auto [x, y, z] = axis.getNormalized();
    const double c = std::cos(angle), s = std::sin(angle), d = 1 - c;
    const double block[3][3] = {
        {c + x * x * d, x * y * d - z * s, x * z * d + y * s},
        {x * y * d + z * s, c + y * y * d, y * z * d - x * s},
        {x * z * d - y * s, y * z * d + x * s, c + z * z * d},
    };
    M4D m;
    for (int i = 0; i < 3; ++i)
        std::copy_n(block[i], 3, m.m_rows[i].begin());
    return m;
}

M4D M4D::shearByZ(double a, double b)
{
    // x gains a * z and y gains b * z; z itself stays.
    return M4D({1, 0, a, 0, 0, 1, b, 0, 0, 0, 1, 0, 0, 0, 0, 1});
}

M4D M4D::shearByY(double a, double b)
{
    return M4D({1, a, 0, 0, 0, 1, 0, 0, 0, b, 1, 0, 0, 0, 0, 1});
}

M4D M4D::shearByX(double a, double b)
{
    return M4D({1, 0, 0, 0, a, 1, 0, 0, b, 0, 1, 0, 0, 0, 0, 1});
}

P3D operator*(const M4D &m, const P3D &p)
{
    return P3D(m * V3D(p)) + V3D(m(0, 3), m(1, 3), m(2, 3));
}

V3D operator*(const M4D &m, const V3D &v)
{
    const auto row = [&](int i) { return m(i, 0) * v.x + m(i, 1) * v.y + m(i, 2) * v.z; };
    return {row(0), row(1), row(2)};
}

V3D operator*(const V3D &v, const M4D &m)
{
    const auto column = [&](int j) { return v.x * m(0, j) + v.y * m(1, j) + v.z * m(2, j); };
    return {column(0), column(1), column(2)};
}
