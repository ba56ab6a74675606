/*
 * Computes a sphere's points and derivatives from one formula, a product of two turning
 * directions.
 */
#include "geometry/surfaces/SphereSurface.h"

namespace {

constexpr double equator = 1.570796327;

/// (cos, sin) of the angle; each derivative turns it by a quarter.
V2D turn(double angle, int derivatives)
{
    V2D direction(std::cos(angle), std::sin(angle));
    for (int i = 0; i < derivatives; ++i)
        direction = {-direction.y, direction.x};
    return direction;
}

} // namespace

V3D SphereSurface::derivative(double u, int byU, double v, int byV) const
{
    const V2D around = turn(u, byU), upwards = turn(v - equator, byV);
    // The height does not depend on u, so any derivative by u has no z part. At v = 0 upwards is
    // (0, -1), the lower pole.
    return m_radius * V3D(around.x * upwards.x, around.y * upwards.x, byU == 0 ? upwards.y : 0);
}

V3D SphereSurface::getNormalP2D(const P2D &p) const
{
    V3D normal = getPoint(p) - m_centre;
    normal.normalize();
    return normal;
}
