/*
 * Derives sampling steps, curvature and torsion of space curves from their derivatives, and
 * evaluates straight lines directly.
 */
#include "geometry/curves/ParamCurve.h"

double ParamCurve::getParamStep(double tolerance, double &step) const
{
    const double maxBend = getMaxBend(samplingDensity);
    // A chord strays by about maxBend * step² / 8: tolerance 0.01 and bend 8 give a step of 0.1.
    step = maxBend < baseEpsilon ? 1.0 / samplingDensity : std::sqrt(8 * tolerance / maxBend);
    return maxBend;
}

double ParamCurve::getParamCount(double maxBend, double step) const
{
    const double atLeast = span() * samplingDensity;
    // The density wins over a wide step: over [0, 1] a step of 0.1 still gives 50, not 10.
    return maxBend < baseEpsilon ? atLeast : std::max(std::abs(span()) / step, atLeast);
}

double ParamCurve::getCurvature(double t) const
{
    const V3D tangent = getuDerivation(t);
    return cross(tangent, getuuDerivation(t)).length() / std::pow(tangent.length(), 3);
}

double ParamCurve::getTorsion(double t) const
{
    const V3D binormal = cross(getuDerivation(t), getuuDerivation(t));
    const double square = dot(binormal, binormal);
    return square <= 1e-15 ? 0 : dot(binormal, getuuuDerivation(t)) / square;
}

P3D ParamLine::getPoint(double t) const
{
    return interpolate(m_endPoint, t / span(), m_startPoint);
}

Ref<Polygon1D> ParamLine::getAdapNet(double) const
{
    return makeRef<Polygon1D>(0.0, 1.0, 2);
}
