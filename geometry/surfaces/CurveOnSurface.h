#pragma once

#include "geometry/curves/ParamCurve.h"
#include "geometry/curves/ParamCurve2D.h"

class ParamSurface;

/// Of what lies on a surface. It holds no reference to it.
class SurfaceAssociation
{
public:
    const ParamSurface *surface = nullptr;
    std::optional<P2D> startP2D; ///< where a search on the surface may begin

    virtual ~SurfaceAssociation() = default;
    virtual void setStartP2D(const P2D &start) { startP2D = start; }
};

/// Of what follows a plane curve. It holds no reference to it.
class Curve2DAssociation
{
public:
    const ParamCurve2D *curve2D = nullptr;
    double startParam = 0; ///< where a search along the curve may begin

    virtual ~Curve2DAssociation() = default;
    virtual void setStartParam(double start) { startParam = start; }
};

/// A curve in the parameters of a surface, as it runs in space. Shares that curve's interval.
class CurveOnSurface : public ParamCurve, public SurfaceAssociation, public Curve2DAssociation
{
public:
    CurveOnSurface(const ParamSurface *onSurface, const ParamCurve2D *alongCurve);
    GeoType getClassType() const override { return GeoType("CurveOnSurface"); }

    P3D getPoint(double t) const override;
    /// If the plane curve has any: those, and even ones for the surface's own bends.
    std::vector<double> getShapeParams(double tolerance) const override;
};
