#pragma once

#include "base/algebra/FixedMatrix.h"
#include "base/algebra/Vector.h"

/// A 3 x 3 matrix of doubles as a transformation of the plane: it acts on columns (x, y, 1).
/// Angles are in radians.
class M3D : public FixedMatrix<3, M3D>
{
public:
    M3D() = default; ///< the identity
    explicit M3D(double value) : FixedMatrix(value) {}
    M3D(double m00, double m01, double m02, double m10, double m11, double m12, double m20,
        double m21, double m22)
        : FixedMatrix(Rows{{{m00, m01, m02}, {m10, m11, m12}, {m20, m21, m22}}})
    {
    }

    static M3D translation(double tx, double ty);
    static M3D scaling(double sx, double sy);
    static M3D rotation(double angle);
    static M3D rotation(double x0, double y0, double angle); ///< about the point (x0, y0)
    static M3D shearX(double s);
    static M3D shearY(double s);

    double *operator[](int row) { return m_rows[row].data(); }
    const double *operator[](int row) const { return m_rows[row].data(); }
};

P2D operator*(const M3D &m, const P2D &p);
V2D operator*(const M3D &m, const V2D &v); ///< without the translation
V2D operator*(const V2D &v, const M3D &m); ///< the vector as a row
