#pragma once

#include "geometry/curves/VertexCurve2D.h"

/// A B-spline in the plane, rational or not. Its degree is the number of knots less that of the
/// control points less 1; it must be at least 1 and below the number of control points.
/// Before its interval it stays at the first control point, behind it at the last.
class BSplineCurve2D : public VertexCurveWithKnots2D
{
public:
    BSplineCurve2D() : BSplineCurve2D(nullptr, nullptr, nullptr, false) {} ///< to be read
    BSplineCurve2D(Domain1D *domain, Knots1D *knots, Polygon3D *controlPolygon, bool rational)
        : VertexCurveWithKnots2D(domain, knots, controlPolygon, rational)
    {
    }
    GeoType getClassType() const override { return GeoType("BSplineCurve2D"); }

    int getDegree() const { return getNumKnots() - getNumControlPoints() - 1; }

    /// A curve that is not sound is reported. It has infinite points, (0, 0, 0) when a part of it
    /// is missing, and zero derivatives.
    P3D getPointP3D(double t) const override;
    V3D getDerivationV3D(double t) const override;
    V3D getSecondDerivationV3D(double t) const override;
    /// The curve of the derivatives of the triples, of one degree less; null for one not sound.
    Ref<BSplineCurve2D> determineDerivationCurve() const;

    /// For these a tolerance of 0 stands for a hundredth of the reach of the control points.
    double getParamStep(double tolerance, double &step) const override;
    std::vector<double> getShapeParams(double tolerance) const override;
    Ref<Polygon1D> getAdapNet(double tolerance) const override;

    BBox2D getBoundingBox2D() const override; ///< of the control points

    /// Reading sets the interval from the first knot to the last.
    void write(std::ostream &out) const override;
    bool read(std::istream &in) override;

private:
    /// The curve between two knots, and a bound for the length of its second derivative.
    struct Piece
    {
        double start, end, maxBend;
    };

    bool isComplete() const { return m_controlPolygon && m_knots && getDomain(); }
    bool checkSoundness(const char *where, const char *whereForInterval) const;
    V3D deBoor(double t) const;
    std::vector<Piece> getPieces() const; ///< those in the interval; none for a curve not sound
    double usableTolerance(double tolerance) const;

    mutable std::vector<V3D> m_workPoints;
};
