#pragma once

#include "geometry/curves/Knots1D.h"
#include "geometry/curves/ParamCurve2D.h"

/// A plane curve that control points shape. The point (x, y) of weight w is held as (w x, w y, w);
/// a kind of curve supplies such triples, and this class brings them down to the plane.
/// Constructors and setters add a reference to what they are given.
class VertexCurve2D : public ParamCurve2D
{
public:
    VertexCurve2D(Domain1D *domain, Polygon3D *controlPolygon, bool rational);
    GeoType getClassType() const override { return GeoType("VertexCurve2D"); }

    bool isRational() const { return m_rational; } ///< else all weights are 1
    virtual void setControlPolygon(Polygon3D *polygon);
    int getNumControlPoints() const;
    virtual P3D getControlPoint(int i) const; ///< (0, 0, 1) out of range
    virtual void setControlPoint(int i, const P3D &p);
    void setControlPoint(int i, double x, double y, double w) { setControlPoint(i, P3D(x, y, w)); }

    P2D getPoint(double t) const override;
    V2D getuDerivation(double t) const override;
    V2D getuuDerivation(double t) const override;
    void normalize(double shiftX, double shiftY, double scale) override;

    /// The triple at \a t, and its derivatives.
    virtual P3D getPointP3D(double t) const;
    virtual V3D getDerivationV3D(double t) const;
    virtual V3D getSecondDerivationV3D(double t) const;

protected:
    Ref<Polygon3D> m_controlPolygon;
    bool m_rational;
};

class VertexCurveWithKnots2D : public VertexCurve2D
{
public:
    VertexCurveWithKnots2D(Domain1D *domain, Knots1D *knots, Polygon3D *controlPolygon,
                           bool rational);
    GeoType getClassType() const override { return GeoType("VertexCurveWithKnots2D"); }

    virtual int setKnots(Knots1D *knots); ///< returns its references beyond the first
    int getNumKnots() const { return m_knots ? m_knots->getNumKnots() : 0; }
    virtual double getKnot(int i) const { return m_knots ? m_knots->getKnot(i) : 0; }
    virtual void setKnot(int i, double value);

protected:
    Ref<Knots1D> m_knots;
};
