#pragma once

#include "geometry/curves/BasicParamCurve.h"

/// A curve in the plane.
class ParamCurve2D : public BasicParamCurve<CurveWithBorder2D>
{
public:
    /// Samples to a unit of the parameter, at most, for the plane curves of the process that know
    /// nothing of their own shape. reduceProfile() raises it.
    static inline int samplingDensity = 10;

    explicit ParamCurve2D(Domain1D *domain = nullptr) { BasicParamCurve::setDomain(domain); }
    GeoType getClassType() const override { return GeoType("ParamCurve2D"); }

    double getParamStep(double tolerance, double &step) const override;
    double getCurvature(double t) const override;
    virtual BBox2D getBoundingBox2D() const;
    /// Whether its interval takes it along the same way again, so that it can bound nothing.
    virtual bool repeatsItself() const { return false; }

    /// Moves the curve back by the shift, then divides it by \a scale.
    virtual void normalize(double /*shiftX*/, double /*shiftY*/, double /*scale*/) {}

    /// The curve's text record, which starts with the name of its class and leaves out the
    /// interval. Reading a record of another class gives false.
    virtual void write(std::ostream &) const {}
    virtual bool read(std::istream &) { return false; }

protected:
    double getParamCount(double maxBend, double step) const override;
    static double stepFor(double tolerance, double maxBend);
    /// Takes a word from the stream.
    static bool readOwnName(std::istream &in, const char *name);
};

/// What ParamCurve2D::normalize() does to a point.
inline P2D normalizedPoint(const P2D &p, double shiftX, double shiftY, double scale)
{
    return {(p.x - shiftX) / scale, (p.y - shiftY) / scale};
}
