#pragma once

#include "geometry/curves/ParamCurve2D.h"

/// A straight line, for an interval that starts at 0.
class ParamLine2D : public ParamCurve2D
{
public:
    ParamLine2D() = default;                       ///< to be read; without interval
    ParamLine2D(const P2D &start, const P2D &end); ///< over [0, 1]
    GeoType getClassType() const override { return GeoType("ParamLine2D"); }

    P2D getStartPoint() const override { return m_startPoint; }
    P2D getEndPoint() const override { return m_endPoint; }
    P2D getPoint(double t) const override;
    Ref<Polygon1D> getAdapNet(double tolerance) const override; ///< 0 and 1
    double getParamStep(double, double &) const override { return 0; }
    BBox2D getBoundingBox2D() const override { return {m_startPoint, m_endPoint}; }
    void normalize(double shiftX, double shiftY, double scale) override;

    void write(std::ostream &out) const override;
    bool read(std::istream &in) override;

private:
    P2D m_startPoint, m_endPoint;
};

/// A circle; the parameter is the angle. When new it runs once around, counter-clockwise.
class Circle2D : public ParamCurve2D
{
public:
    explicit Circle2D(const P2D &centre = {}, double radius = 0);
    GeoType getClassType() const override { return GeoType("Circle2D"); }

    P2D getPoint(double t) const override;
    /// Evenly spaced and without weights. A tolerance of 0 stands for a hundredth of the radius.
    Ref<Polygon1D> getAdapNet(double tolerance) const override;
    BBox2D getBoundingBox2D() const override;
    bool repeatsItself() const override; ///< from a turn and a half on
    void normalize(double shiftX, double shiftY, double scale) override;

    void write(std::ostream &out) const override;
    bool read(std::istream &in) override;

private:
    P2D m_centre;
    double m_radius;
};

/// A polyline, run through at even speed, for an interval that starts at 0. Beyond the interval it
/// goes straight on.
class PolygonalLine2D : public ParamCurve2D
{
public:
    PolygonalLine2D() = default;                        ///< to be read; without interval
    explicit PolygonalLine2D(const Polygon2D &polygon); ///< over [0, 1]
    GeoType getClassType() const override { return GeoType("PolygonalLine2D"); }

    P2D getStartPoint() const override { return m_polygon.getPoint2D(0); }
    P2D getEndPoint() const override;
    P2D getPoint(double t) const override;
    std::vector<double> getShapeParams(double tolerance) const override; ///< of its vertices
    BBox2D getBoundingBox2D() const override;
    void normalize(double shiftX, double shiftY, double scale) override;

    void write(std::ostream &out) const override;
    bool read(std::istream &in) override;

private:
    void updateArcParams();

    Polygon2D m_polygon;
    std::vector<double> m_arcParams; ///< the share of the length up to each vertex
};
