/*
 * Turns weighted triples into plane points and derivatives, and gives access to the control points
 * and knots behind them. getPoint and both derivations draw on the three virtual evaluators at the
 * end of VertexCurve2D, so a kind of curve supplies just those. A null polygon counts as one
 * without points.
 */
#include "geometry/curves/VertexCurve2D.h"

#include "base/LumError.h"

namespace {

V3D reportUnimplemented(const char *where)
{
    LumError(4, where, "tried to call unimplemented getPoint");
    // Weight 1 keeps the divisions by h.z defined; both derivations then come out as (0, 0).
    return {0, 0, 1};
}

V2D planePart(const V3D &triple)
{
    return {triple.x, triple.y};
}

} // namespace

VertexCurve2D::VertexCurve2D(Domain1D *domain, Polygon3D *controlPolygon, bool rational)
    : ParamCurve2D(domain), m_controlPolygon(Ref<Polygon3D>::share(controlPolygon)),
      m_rational(rational)
{
}

void VertexCurve2D::setControlPolygon(Polygon3D *polygon)
{
    m_controlPolygon = Ref<Polygon3D>::share(polygon);
}

int VertexCurve2D::getNumControlPoints() const
{
    return m_controlPolygon ? m_controlPolygon->getNumVertices() : 0;
}

P3D VertexCurve2D::getControlPoint(int i) const
{
    return i >= 0 && i < getNumControlPoints() ? m_controlPolygon->getPoint3D(i) : P3D(0, 0, 1);
}

void VertexCurve2D::setControlPoint(int i, const P3D &p)
{
    if (m_controlPolygon)
        m_controlPolygon->setPoint3D(i, p);
}

P2D VertexCurve2D::getPoint(double t) const
{
    return P2D(getPointP3D(t));
}

V2D VertexCurve2D::getuDerivation(double t) const
{
    const V3D first = getDerivationV3D(t);
    if (!m_rational)
        return planePart(first);
    const V3D h(getPointP3D(t));
    // Quotient rule for (w x) / w. With h = (2, 0, 2) and first = (4, 0, 1), x' is (4 * 2 - 2 * 1)
    // / 4 = 1.5.
    return planePart(first * h.z - h * first.z) / (h.z * h.z);
}

V2D VertexCurve2D::getuuDerivation(double t) const
{
    const V3D second = getSecondDerivationV3D(t);
    if (!m_rational)
        return planePart(second);
    const V3D h(getPointP3D(t)), first = getDerivationV3D(t);
    const double w = h.z;
    // The quotient rule applied twice, over the common denominator w^3.
    return planePart(second * (w * w) - h * (w * second.z) - first * (2 * w * first.z)
                     + h * (2 * first.z * first.z))
           / (w * w * w);
}

void VertexCurve2D::normalize(double shiftX, double shiftY, double scale)
{
    for (int i = 0; i < getNumControlPoints(); ++i) {
        const P3D p = getControlPoint(i);
        // Stored coordinates carry the weight, so the shift must too: a shift of 3 at weight 2 is
        // passed as 6. The scale needs no such factor, and the weight stays.
        const P2D moved = normalizedPoint({p.x, p.y}, p.z * shiftX, p.z * shiftY, scale);
        setControlPoint(i, moved.x, moved.y, p.z);
    }
}

P3D VertexCurve2D::getPointP3D(double) const
{
    return P3D(reportUnimplemented("VertexCurve2D::getPointP3D()"));
}

V3D VertexCurve2D::getDerivationV3D(double) const
{
    return reportUnimplemented("VertexCurve2D::getDerivationV3D()");
}

V3D VertexCurve2D::getSecondDerivationV3D(double) const
{
    return reportUnimplemented("VertexCurve2D::getSecondDerivationV3D()");
}

VertexCurveWithKnots2D::VertexCurveWithKnots2D(Domain1D *domain, Knots1D *knots,
                                               Polygon3D *controlPolygon, bool rational)
    : VertexCurve2D(domain, controlPolygon, rational), m_knots(Ref<Knots1D>::share(knots))
{
}

int VertexCurveWithKnots2D::setKnots(Knots1D *knots)
{
    // The new reference is taken before the old one is dropped, so passing the knots already held
    // cannot destroy them. adopt then takes over this reference.
    const int references = knots ? knots->ref() : 0;
    m_knots = Ref<Knots1D>::adopt(knots);
    return references;
}

void VertexCurveWithKnots2D::setKnot(int i, double value)
{
    if (m_knots)
        m_knots->setKnot(i, value);
}
