/*
 * Evaluates a space curve by passing the points of a plane curve through a surface; both must
 * outlive it, as it keeps bare pointers.
 */
#include "geometry/surfaces/CurveOnSurface.h"

#include "geometry/surfaces/ParamSurface.h"

CurveOnSurface::CurveOnSurface(const ParamSurface *onSurface, const ParamCurve2D *alongCurve)
{
    surface = onSurface;
    curve2D = alongCurve;
    setDomain(alongCurve->getDomain());
}

P3D CurveOnSurface::getPoint(double t) const
{
    return surface->getPoint(curve2D->getPoint(t));
}

std::vector<double> CurveOnSurface::getShapeParams(double tolerance) const
{
    std::vector<double> params = curve2D->getShapeParams(tolerance);
    const Ref<Polygon1D> even = params.empty() ? nullptr : getParamNet(tolerance);
    if (!even)
        return {};
    // The net's two ends are left out: of 5 vertices, 1 to 3 are added.
    for (int i = 1; i + 1 < even->getNumVertices(); ++i)
        params.push_back(even->getValue(i));
    return alongInterval(std::move(params));
}
