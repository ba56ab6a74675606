/*
 * Builds plane transformations as literal 3 x 3 matrices, row by row, and applies them: a point
 * gets the third column added, a vector does not.
 */
#include "base/algebra/M3D.h"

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
    // Applied from right to left: the centre moves to the origin, the turn happens there and the
    // centre moves back, so (x0, y0) stays fixed.
    return translation(x0, y0) * rotation(angle) * translation(-x0, -y0);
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
