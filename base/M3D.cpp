#include "base/M3D.h"

#include "base/FixedMatrix.h"

M3D::M3D(double value)
{
    for (auto &row : m_rows)
        row.fill(value);
}

M3D::M3D(double m00, double m01, double m02, double m10, double m11, double m12, double m20,
         double m21, double m22)
    : m_rows{{{m00, m01, m02}, {m10, m11, m12}, {m20, m21, m22}}}
{
}

M3D M3D::translation(double tx, double ty)
{
    return {1, 0, tx, 0, 1, ty, 0, 0, 1};
}

M3D M3D::scaling(double sx, double sy)
{
    return {sx, 0, 0, 0, sy, 0, 0, 0, 1};
}

M3D M3D::shearX(double s)
{
    return {1, s, 0, 0, 1, 0, 0, 0, 1};
}

M3D M3D::shearY(double s)
{
    return {1, 0, 0, s, 1, 0, 0, 0, 1};
}

M3D M3D::rotation(double angle)
{
    const double c = std::cos(angle), s = std::sin(angle);
    return {c, -s, 0, s, c, 0, 0, 0, 1};
}

M3D M3D::rotation(double x0, double y0, double angle)
{
    return translation(x0, y0) * rotation(angle) * translation(-x0, -y0);
}

void M3D::setZero()
{
    m_rows = {};
}

void M3D::setIdentity()
{
    m_rows = FixedMatrix::diagonal<3>(1);
}

bool M3D::isIdentity() const
{
    return m_rows == FixedMatrix::diagonal<3>(1);
}

M3D &M3D::operator+=(const M3D &m)
{
    FixedMatrix::add(m_rows, m.m_rows, 1);
    return *this;
}

M3D &M3D::operator-=(const M3D &m)
{
    FixedMatrix::add(m_rows, m.m_rows, -1);
    return *this;
}

M3D &M3D::operator*=(double s)
{
    FixedMatrix::scale(m_rows, s);
    return *this;
}

M3D &M3D::operator*=(const M3D &m)
{
    m_rows = FixedMatrix::product(m_rows, m.m_rows);
    return *this;
}

void M3D::transpose()
{
    FixedMatrix::transpose(m_rows);
}

void M3D::invert()
{
    FixedMatrix::invert(m_rows);
}

M3D operator+(M3D a, const M3D &b)
{
    return a += b;
}

M3D operator-(M3D a, const M3D &b)
{
    return a -= b;
}

M3D operator*(M3D a, double s)
{
    return a *= s;
}

M3D operator*(double s, M3D a)
{
    return a *= s;
}

M3D operator*(M3D a, const M3D &b)
{
    return a *= b;
}

P2D operator*(const M3D &m, const P2D &p)
{
    return {m[0][0] * p.x + m[0][1] * p.y + m[0][2], m[1][0] * p.x + m[1][1] * p.y + m[1][2]};
}

V2D operator*(const M3D &m, const V2D &v)
{
    return {m[0][0] * v.x + m[0][1] * v.y, m[1][0] * v.x + m[1][1] * v.y};
}

V2D operator*(const V2D &v, const M3D &m)
{
    return {m[0][0] * v.x + m[1][0] * v.y, m[0][1] * v.x + m[1][1] * v.y};
}

std::ostream &operator<<(std::ostream &out, const M3D &m)
{
    return FixedMatrix::write<3>(out, m.rows());
}
