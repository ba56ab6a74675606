#pragma once

#include "geometry/GeoObject.h"
#include "geometry/curves/Domain1D.h"
#include "geometry/mesh/Polygons.h"

/// Curves in space and in the plane that have two ends.
class CurveWithBorder : public GeoObjectWithBorder
{
public:
    using Point = P3D;
    using Vector = V3D;
    using PointPolygon = Polygon3D;

    GeoType getClassType() const override { return GeoType("CurveWithBorder"); }
    virtual P3D getStartPoint() const { return {}; }
    virtual P3D getEndPoint() const { return {}; }
};

class CurveWithBorder2D : public GeoObjectWithBorder
{
public:
    using Point = P2D;
    using Vector = V2D;
    using PointPolygon = Polygon2D;

    GeoType getClassType() const override { return GeoType("CurveWithBorder2D"); }
    virtual P2D getStartPoint() const { return {}; }
    virtual P2D getEndPoint() const { return {}; }
};

/// What ParamCurve and ParamCurve2D have in common: a point for each parameter of an interval. A
/// kind of curve supplies getPoint() and inherits sampling, length and derivatives.
///
/// A curve needs its interval: without one the polygons and nets are reported and come back empty,
/// and all else takes [0, 1].
template <class Base>
class BasicParamCurve : public Base, public RefCounter
{
public:
    using Point = typename Base::Point;
    using Vector = typename Base::Vector;
    using PointPolygon = typename Base::PointPolygon;

    /// However long the interval and however small a step or a tolerance.
    static constexpr int maxSamples = 100'000;
    /// The weight of the ends of an adaptive net: they are never thinned away.
    static constexpr float endWeight = -100;

    /// Adds a reference to \a domain and returns how many it has beyond the first.
    virtual int setDomain(Domain1D *domain);
    Domain1D *getDomain() const { return m_domain.get(); }
    virtual void getParamRange(double &start, double &end) const;

    virtual Point getPoint(double t) const;
    Point getStartPoint() const override;
    Point getEndPoint() const override;

    /// From the start on, \a step apart; the end and the point before it are left out.
    virtual std::vector<Point> getPoly(double step) const;
    virtual std::vector<Point> getPoly(int count) const; ///< evenly, from start to end

    /// The points at the given, or at so many evenly spaced, parameters.
    virtual Ref<PointPolygon> getNet(const Polygon1D *params) const;
    virtual Ref<PointPolygon> getNet(int count) const;

    /// The \a step with which no chord strays further than \a tolerance from the curve. Returns the
    /// greatest length of the second derivative, from which it follows.
    virtual double getParamStep(double tolerance, double &step) const = 0;
    virtual Ref<Polygon1D> getParamNet(double tolerance) const; ///< evenly spaced by that step
    /// For a kind of curve that knows where its corners and bends are: parameters that catch them
    /// all, from start to end. Else none.
    virtual std::vector<double> getShapeParams(double /*tolerance*/) const { return {}; }
    /// Of these, or without any of the even ones, those that the tolerance needs. Each carries, as
    /// its alpha in space and as its intensity in the plane, how far the polygon would stray
    /// without it.
    virtual Ref<Polygon1D> getAdapNet(double tolerance) const;

    /// The length of the chords, a hundred to the interval, that end before \a t.
    virtual double getLength(double t) const;

    /// By finite differences. Outside the interval they are zero, the first two with a report.
    virtual Vector getuDerivation(double t) const;
    virtual Vector getuuDerivation(double t) const;
    virtual Vector getuuuDerivation(double t) const;
    virtual double getCurvature(double t) const = 0;

    virtual int getBorderTag1() const { return m_borderTags[1]; }
    virtual int getBorderTag2() const { return m_borderTags[2]; }

protected:
    const Domain1D &interval() const;
    double span() const { return interval().end - interval().start; }

    /// The ends of the interval and those of \a params that lie between them, from start to end.
    std::vector<double> alongInterval(std::vector<double> params) const;
    /// The greatest length of the second derivative among \a density samples to a unit.
    virtual double getMaxBend(int density) const;
    /// How many parameters getParamNet() has.
    virtual double getParamCount(double maxBend, double step) const = 0;

private:
    bool checkDomain(const char *where) const;
    bool isDifferentiableAt(double t) const;
    struct DerivativeStencil stencilAround(double t) const;

    Ref<Domain1D> m_domain;
    std::array<int, 3> m_borderTags = {-1, -1, -1};
};

extern template class BasicParamCurve<CurveWithBorder>;
extern template class BasicParamCurve<CurveWithBorder2D>;
