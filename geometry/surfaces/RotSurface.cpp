/*
 * Turns a profile curve about an axis, over a rectangle of curve parameter and angle.
 */
#include "geometry/surfaces/RotSurface.h"

#include "base/algebra/Trans.h"
#include "geometry/surfaces/RectangleDomain2D.h"

RotSurface::RotSurface(const P3D &axisPoint, const V3D &axisDirection, const ParamCurve *profile)
    : m_profile(profile), m_axisPoint(axisPoint), m_axisDirection(axisDirection)
{
    const double fullTurn = 6.283185306;
    double start = 0, end = 0;
    // The profile is already read here, so it must be usable before the surface is made.
    profile->getParamRange(start, end);
    ParamSurface::setDomain(makeRef<RectangleDomain2D>(P2D(start, 0), P2D(end, fullTurn)));
}

P3D RotSurface::getPoint(const P2D &p) const
{
    // The rotation acts on the offset from the axis point, which is then added back.
    return m_axisPoint
           + Trans(Trans_rotation, m_axisDirection, p.y) * (m_profile->getPoint(p.x) - m_axisPoint);
}
