#pragma once

#include "base/algebra/Mat.h"
#include "base/algebra/Vector.h"

enum Trans_type {
    Trans_general,
    Trans_scale,
    Trans_translation,
    Trans_rotation, ///< about an axis through the origin
    Trans_identity,
    Trans_rigid, ///< rotation and translation
};

/// A transformation of space that always knows its inverse. Its type lets vectors and points take
/// the shortest way through it. Misuse is reported through LumError at level 4.
class Trans
{
public:
    Trans(); ///< the identity
    /// A scaling or a translation by \a v. A scaling with a factor below 1e-6 has no inverse.
    Trans(Trans_type type, const V3D &v);
    /// A right-handed rotation by \a angle in radians; the identity for a null axis.
    Trans(Trans_type type, const V3D &axis, double angle);

    Trans getInvers() const; ///< the identity when there is no inverse

    Trans_type type = Trans_identity;
    bool invertible = true;
    bool affine = true; ///< only affine transformations can be applied
    Mat matrix;         ///< 4 x 4, acts on columns (x, y, z, w)
    Mat inverse;
};

/// First \a b, then \a a.
Trans operator*(const Trans &a, const Trans &b);

/// A translation leaves directions as they are.
V3D operator*(const Trans &t, const V3D &v);
P3D operator*(const Trans &t, const P3D &p);
void transform(const Trans &t, V3D &v);
void transform(const Trans &t, P3D &p);
void transform(const Trans &t, P2D &p);

/// Backwards.
V3D invtrans(const Trans &t, const V3D &v);
P3D invtrans(const Trans &t, const P3D &p);
P2D invtrans(const Trans &t, const P2D &p);

Mat makeRotationMatrix(const V3D &axis, double angle); ///< 3 x 3
