#pragma once

#include "geometry/curves/BasicParamCurve.h"

/// A curve in space.
class ParamCurve : public BasicParamCurve<CurveWithBorder>
{
public:
    static constexpr int samplingDensity = 50; ///< samples to a unit of the parameter, at least

    GeoType getClassType() const override { return GeoType("ParamCurve"); }

    double getParamStep(double tolerance, double &step) const override;
    double getCurvature(double t) const override;
    virtual double getTorsion(double t) const; ///< 0 where the curve is straight

protected:
    double getParamCount(double maxBend, double step) const override;
};

/// A straight line, for an interval that starts at 0.
class ParamLine : public ParamCurve
{
public:
    ParamLine(const P3D &start, const P3D &end) : m_startPoint(start), m_endPoint(end) {}
    GeoType getClassType() const override { return GeoType("ParamLine"); }

    P3D getStartPoint() const override { return m_startPoint; }
    P3D getEndPoint() const override { return m_endPoint; }
    P3D getPoint(double t) const override;
    Ref<Polygon1D> getAdapNet(double tolerance) const override; ///< 0 and 1

private:
    P3D m_startPoint, m_endPoint;
};
