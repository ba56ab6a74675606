#pragma once

#include "base/Vector.h"

#include <array>
#include <iosfwd>

/// A 3 x 3 matrix of doubles, row by row, as a transformation of the plane: it acts on columns
/// (x, y, 1). Angles are in radians. The identity when new.
class M3D
{
public:
    M3D() { setIdentity(); }
    explicit M3D(double value);
    M3D(double m00, double m01, double m02, double m10, double m11, double m12, double m20,
        double m21, double m22);

    static M3D translation(double tx, double ty);
    static M3D scaling(double sx, double sy);
    static M3D rotation(double angle);
    static M3D rotation(double x0, double y0, double angle); ///< about the point (x0, y0)
    static M3D shearX(double s);
    static M3D shearY(double s);

    void setZero();
    void setIdentity();
    bool isIdentity() const; ///< exactly

    double *operator[](int row) { return m_rows[row].data(); }
    const double *operator[](int row) const { return m_rows[row].data(); }

    M3D &operator+=(const M3D &m);
    M3D &operator-=(const M3D &m);
    M3D &operator*=(double s);
    M3D &operator*=(const M3D &m); ///< this * m

    const std::array<std::array<double, 3>, 3> &rows() const { return m_rows; }

    void transpose();
    void invert(); ///< a singular matrix gives infinite or undefined elements

private:
    std::array<std::array<double, 3>, 3> m_rows;
};

M3D operator+(M3D a, const M3D &b);
M3D operator-(M3D a, const M3D &b);
M3D operator*(M3D a, double s);
M3D operator*(double s, M3D a);
M3D operator*(M3D a, const M3D &b);

P2D operator*(const M3D &m, const P2D &p);
V2D operator*(const M3D &m, const V2D &v); ///< without the translation
V2D operator*(const V2D &v, const M3D &m); ///< the vector as a row

/// The elements row by row, separated by blanks.
std::ostream &operator<<(std::ostream &out, const M3D &m);
