/*
 * Builds each transformation together with its inverse, keeps the two in step when transformations
 * are joined, and applies either one. Forward and backward calls share the apply() overloads and
 * differ in the matrix they pass. The type decides which parts of that matrix are read, so it must
 * fit both matrices. The constructors with arguments start from the identity and change it only
 * for a kind they support.
 */
#include "base/algebra/Trans.h"

#include "base/LumError.h"

#include <cmath>

namespace {

Mat diagonal(const V3D &v)
{
    Mat m(4, 1.0);
    for (int i = 0; i < 3; ++i)
        m.setCoeff(i, i, v[i]);
    return m;
}

Mat translation(const V3D &v)
{
    Mat m(4, 1.0);
    for (int i = 0; i < 3; ++i)
        m.setCoeff(i, 3, v[i]);
    return m;
}

Mat rotation(const V3D &axis, double angle)
{
    Mat m(4, 1.0);
    m.putSubmatrix(0, 0, makeRotationMatrix(axis, angle));
    return m;
}

V3D translationOf(const Mat &m)
{
    return {m(0, 3), m(1, 3), m(2, 3)};
}

V3D scale(const Mat &m, const V3D &v)
{
    return {v.x * m(0, 0), v.y * m(1, 1), v.z * m(2, 2)};
}

V3D rotate(const Mat &m, const V3D &v)
{
    const auto row = [&](int i) { return m(i, 0) * v.x + m(i, 1) * v.y + m(i, 2) * v.z; };
    return {row(0), row(1), row(2)};
}

/// The kind of a * b when neither is the identity.
Trans_type composedType(Trans_type a, Trans_type b)
{
    const auto moves = [](Trans_type t) {
        return t == Trans_translation || t == Trans_rotation || t == Trans_rigid;
    };
    // Two of a kind stay that kind. Otherwise a translation with a rotation becomes rigid, and a
    // scaling with either becomes general.
    if (a == b)
        return a;
    return moves(a) && moves(b) ? Trans_rigid : Trans_general;
}

bool canApply(const Trans &t, const char *where)
{
    if (!t.affine)
        LumError(4, where, "Transformation not affine");
    return t.affine;
}

V3D apply(const Trans &t, const Mat &m, const V3D &v, const char *where)
{
    if (!canApply(t, where))
        return v;
    switch (t.type) {
    case Trans_general: {
        // V4D(v) has w = 0, so the fourth column adds nothing to a direction.
        const V4D result = m * V4D(v);
        return {result.x, result.y, result.z};
    }
    case Trans_scale:
        return scale(m, v);
    case Trans_translation:
        LumError(1, where, "Translation of vector ignored");
        return v;
    case Trans_identity:
        return v;
    case Trans_rotation:
    case Trans_rigid:
        return rotate(m, v);
    }
    return {};
}

P3D apply(const Trans &t, const Mat &m, const P3D &p, const char *where)
{
    if (!canApply(t, where))
        return p;
    switch (t.type) {
    case Trans_general:
        // P4D(p) has w = 1, which brings the translation in; the conversion back to P3D divides by
        // the resulting w.
        return P3D(m * P4D(p));
    case Trans_scale:
        return P3D(scale(m, V3D(p)));
    case Trans_translation:
        return p + translationOf(m);
    case Trans_identity:
        return p;
    case Trans_rotation:
        return P3D(rotate(m, V3D(p)));
    case Trans_rigid:
        return P3D(rotate(m, V3D(p))) + translationOf(m);
    }
    return {};
}

P2D apply(const Trans &t, const Mat &m, const P2D &p, const char *where)
{
    // The point is placed in the plane z = 0, and the z of the result is dropped.
    const P3D result = apply(t, m, P3D(p.x, p.y, 0), where);
    return {result.x, result.y};
}

} // namespace

Trans::Trans() : matrix(4, 1.0), inverse(4, 1.0) {}

Trans::Trans(Trans_type kind, const V3D &v) : Trans()
{
    if (kind == Trans_scale) {
        type = kind;
        matrix = diagonal(v);
        // Goes by the smallest signed factor, so a negative one counts as not invertible too;
        // inverse then stays the identity.
        invertible = v.minComponent() >= baseEpsilon;
        if (invertible)
            inverse = diagonal({1 / v.x, 1 / v.y, 1 / v.z});
    } else if (kind == Trans_translation) {
        type = kind;
        matrix = translation(v);
        inverse = translation(-v);
    } else {
        LumError(4, "Trans::Trans( Trans_type, V3D&)", "Trans_type not supported");
    }
}

Trans::Trans(Trans_type kind, const V3D &axis, double angle) : Trans()
{
    if (kind != Trans_rotation) {
        LumError(4, "Trans::Trans( Trans_type, V3D&, double)", "Trans_type not supported");
        return;
    }
    // Keeps the identity and returns before makeRotationMatrix() would report the null axis.
    if (axis.length() <= baseEpsilon)
        return;
    type = kind;
    matrix = rotation(axis, angle);
    inverse = rotation(axis, -angle);
}

Trans Trans::getInvers() const
{
    if (!invertible) {
        LumError(4, "Trans::getInvers()", "Transformation not invertable");
        return {};
    }
    Trans result = *this;
    // The type can stay: the inverse of a rigid movement is rigid again, that of a scaling a
    // scaling.
    std::swap(result.matrix, result.inverse);
    return result;
}

Trans operator*(const Trans &a, const Trans &b)
{
    // The identity is handled first because composedType() would call its product with a rotation
    // general.
    if (b.type == Trans_identity)
        return a;
    if (a.type == Trans_identity)
        return b;

    Trans result;
    result.type = composedType(a.type, b.type);
    result.invertible = a.invertible && b.invertible;
    result.affine = a.affine && b.affine;
    result.matrix = a.matrix * b.matrix;
    // Undoing runs in the opposite order. With b moving by 5 and a scaling by 2, 1 goes to 12;
    // backwards, 12 is halved to 6 and then moved to 1.
    result.inverse = b.inverse * a.inverse;
    return result;
}

V3D operator*(const Trans &t, const V3D &v)
{
    return apply(t, t.matrix, v, "op*( Trans&, V3D&)");
}

P3D operator*(const Trans &t, const P3D &p)
{
    return apply(t, t.matrix, p, "op*( Trans&, P3D&)");
}

void transform(const Trans &t, V3D &v)
{
    v = apply(t, t.matrix, v, "transform( Trans&, V3D&)");
}

void transform(const Trans &t, P3D &p)
{
    p = apply(t, t.matrix, p, "transform( Trans&, P3D&)");
}

void transform(const Trans &t, P2D &p)
{
    p = apply(t, t.matrix, p, "transform( Trans&, P2D&)");
}

V3D invtrans(const Trans &t, const V3D &v)
{
    return apply(t, t.inverse, v, "invtrans( Trans&, V3D&)");
}

P3D invtrans(const Trans &t, const P3D &p)
{
    return apply(t, t.inverse, p, "invtrans( Trans&, P3D&)");
}

P2D invtrans(const Trans &t, const P2D &p)
{
    return apply(t, t.inverse, p, "invtrans( Trans&, P2D&)");
}

Mat makeRotationMatrix(const V3D &axis, double angle)
{
    // Sine and cosine of the half angle form a unit quaternion (w, x, y, z). A quarter turn about
    // z has w = z = 0.7071, so 2 * (x * y + w * z) is 1 and the x axis goes to the y axis. A null
    // axis is reported by getNormalized() and yields the identity.
    const V3D n = std::sin(angle / 2) * axis.getNormalized();
    const double w = std::cos(angle / 2), x = n.x, y = n.y, z = n.z;
    const double rows[] = {
        1 - 2 * (y * y + z * z), 2 * (x * y - w * z),     2 * (x * z + w * y),
        2 * (x * y + w * z),     1 - 2 * (x * x + z * z), 2 * (y * z - w * x),
        2 * (x * z - w * y),     2 * (y * z + w * x),     1 - 2 * (x * x + y * y),
    };
    return Mat(3, 3, rows);
}
