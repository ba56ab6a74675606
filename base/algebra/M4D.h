#pragma once

#include "base/algebra/FixedMatrix.h"
#include "base/algebra/Vector.h"

/// A 4 x 4 matrix of doubles as a transformation of space: it acts on columns (x, y, z, 1). Angles
/// are in radians.
class M4D : public FixedMatrix<4, M4D>
{
public:
    M4D() = default; ///< the identity
    explicit M4D(double value) : FixedMatrix(value) {}
    explicit M4D(const std::array<double, 16> &values); ///< row by row

    static M4D translation(double tx, double ty, double tz);
    static M4D translation(const V3D &t) { return translation(t.x, t.y, t.z); }
    static M4D scaling(double sx, double sy, double sz);
    static M4D scaling(const V3D &s) { return scaling(s.x, s.y, s.z); }
    static M4D rotation(int axis, double angle); ///< about x (0), y (1) or z (2)
    static M4D rotation(const V3D &axis, double angle);
    static M4D shearByZ(double a, double b);
    static M4D shearByY(double a, double b);
    static M4D shearByX(double a, double b);

    double operator()(int i, int j) const { return m_rows[i][j]; }
    void set(int i, int j, double value) { m_rows[i][j] = value; }
};

P3D operator*(const M4D &m, const P3D &p); ///< the fourth row is taken as (0, 0, 0, 1)
V3D operator*(const M4D &m, const V3D &v); ///< without the translation
V3D operator*(const V3D &v, const M4D &m); ///< the vector as a row
