#pragma once

#include "geometry/surfaces/ParamSurface.h"

/// A sphere: u is the angle about the z axis, v runs from 0 at the lower pole to pi at the upper
/// one. Its derivatives are exact and need no domain; the normals point outwards.
class SphereSurface : public ParamSurface
{
public:
    SphereSurface() = default;
    SphereSurface(double radius, const P3D &centre) : m_radius(radius), m_centre(centre) {}
    GeoType getClassType() const override { return GeoType("SphereSurface"); }

    using ParamSurface::getNormalP2D;
    using ParamSurface::getPoint;
    P3D getPoint(const P2D &p) const override { return m_centre + derivative(p.x, 0, p.y, 0); }
    V3D getNormalP2D(const P2D &p) const override;

    V3D getuDerivation(double u, double v) const override { return derivative(u, 1, v, 0); }
    V3D getvDerivation(double u, double v) const override { return derivative(u, 0, v, 1); }
    V3D getuuDerivation(double u, double v) const override { return derivative(u, 2, v, 0); }
    V3D getvvDerivation(double u, double v) const override { return derivative(u, 0, v, 2); }
    V3D getuvDerivation(double u, double v) const override { return derivative(u, 1, v, 1); }

private:
    /// Of the way from the centre to the surface, so many times by each parameter.
    V3D derivative(double u, int byU, double v, int byV) const;

    double m_radius = 0;
    P3D m_centre;
};
