#pragma once

#include "geometry/surfaces/ParamSurface.h"

/// A curve turned about an axis: u is the curve's parameter, v the angle. It has its domain from
/// the start.
class RotSurface : public ParamSurface
{
public:
    /// The caller keeps \a profile alive as long as the surface is used.
    RotSurface(const P3D &axisPoint, const V3D &axisDirection, const ParamCurve *profile);
    GeoType getClassType() const override { return GeoType("RotSurface"); }

    using ParamSurface::getPoint;
    P3D getPoint(const P2D &p) const override;

private:
    const ParamCurve *m_profile;
    P3D m_axisPoint;
    V3D m_axisDirection;
};
