#pragma once

#include "base/Vector.h"

#include <array>
#include <iosfwd>

/// A 4 x 4 matrix of doubles, row by row, as a transformation of space: it acts on columns
/// (x, y, z, 1). Angles are in radians. The identity when new.
class M4D
{
public:
    M4D() { setIdentity(); }
    explicit M4D(double value);
    explicit M4D(const std::array<double, 16> &values);

    static M4D translation(double tx, double ty, double tz);
    static M4D translation(const V3D &t) { return translation(t.x, t.y, t.z); }
    static M4D scaling(double sx, double sy, double sz);
    static M4D scaling(const V3D &s) { return scaling(s.x, s.y, s.z); }
    static M4D rotation(int axis, double angle); ///< about x (0), y (1) or z (2)
    static M4D rotation(const V3D &axis, double angle);
    static M4D shearByZ(double a, double b);
    static M4D shearByY(double a, double b);
    static M4D shearByX(double a, double b);

    void setZero();
    void setIdentity();
    bool isIdentity() const; ///< exactly

    double operator()(int i, int j) const { return m_rows[i][j]; }
    void set(int i, int j, double value) { m_rows[i][j] = value; }

    M4D &operator+=(const M4D &m);
    M4D &operator-=(const M4D &m);
    M4D &operator*=(double s);
    M4D &operator*=(const M4D &m); ///< this * m

    const std::array<std::array<double, 4>, 4> &rows() const { return m_rows; }

    void transpose();
    void invert(); ///< a singular matrix gives infinite or undefined elements

private:
    std::array<std::array<double, 4>, 4> m_rows;
};

M4D operator+(M4D a, const M4D &b);
M4D operator-(M4D a, const M4D &b);
M4D operator*(M4D a, double s);
M4D operator*(double s, M4D a);
M4D operator*(M4D a, const M4D &b);

P3D operator*(const M4D &m, const P3D &p); ///< the fourth row is taken as (0, 0, 0, 1)
V3D operator*(const M4D &m, const V3D &v); ///< without the translation
V3D operator*(const V3D &v, const M4D &m); ///< the vector as a row

/// The elements row by row, separated by blanks.
std::ostream &operator<<(std::ostream &out, const M4D &m);
