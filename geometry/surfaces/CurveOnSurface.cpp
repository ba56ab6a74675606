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
