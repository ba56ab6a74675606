/*
 * Implements the line, circle and polyline of the plane. The line and the polyline divide the
 * parameter by the span to get a share of their length, while the circle takes it as an angle. The
 * polyline keeps the share reached at each vertex and searches these in getPoint(), so a change to
 * its vertices must be followed by updateArcParams(). In the text records the class name comes
 * first, and read() checks it before it touches the curve.
 */
#include "geometry/curves/SimpleCurves2D.h"

#include "geometry/Counting.h"
#include "geometry/TextRecords.h"

#include <istream>
#include <ostream>

namespace {

/// All new circles share it. It is never let go of, so that it outlives them all.
Domain1D *circleParamDomain()
{
    // A change to its ends through one circle would show in the others that share it.
    static Domain1D *const domain = new Domain1D(0, 6.28318530718);
    return domain;
}

} // namespace

// The temporary Ref lives until the base constructor has added its own reference, so the interval
// survives it.
ParamLine2D::ParamLine2D(const P2D &start, const P2D &end)
    : ParamCurve2D(makeRef<Domain1D>().get()), m_startPoint(start), m_endPoint(end)
{
}

P2D ParamLine2D::getPoint(double t) const
{
    // Over [0, 2] a parameter of 1 gives the middle of the line.
    return interpolate(m_endPoint, t / span(), m_startPoint);
}

Ref<Polygon1D> ParamLine2D::getAdapNet(double) const
{
    return makeRef<Polygon1D>(0.0, 1.0, 2);
}

void ParamLine2D::normalize(double shiftX, double shiftY, double scale)
{
    m_startPoint = normalizedPoint(m_startPoint, shiftX, shiftY, scale);
    m_endPoint = normalizedPoint(m_endPoint, shiftX, shiftY, scale);
}

void ParamLine2D::write(std::ostream &out) const
{
    out << "ParamLine2D\n" << m_startPoint << ' ' << m_endPoint << std::endl;
}

bool ParamLine2D::read(std::istream &in)
{
    if (!readOwnName(in, "ParamLine2D"))
        return false;
    in >> m_startPoint >> m_endPoint;
    return true;
}

Circle2D::Circle2D(const P2D &centre, double radius)
    : ParamCurve2D(circleParamDomain()), m_centre(centre), m_radius(radius)
{
}

P2D Circle2D::getPoint(double t) const
{
    return m_centre + m_radius * V2D(std::cos(t), std::sin(t));
}

Ref<Polygon1D> Circle2D::getAdapNet(double tolerance) const
{
    if (tolerance < baseEpsilon)
        tolerance = m_radius * 0.01;
    // A chord over the angle a strays by radius * (1 - cos(a / 2)), solved here for a. Radius 1
    // and tolerance 0.01 give about 0.283, so a full turn takes 22.2 chords; the 1 added below is
    // for the point that closes the last chord.
    const double chordAngle = 2 * std::acos((m_radius - tolerance) / m_radius);
    return makeRef<Polygon1D>(interval().start, interval().end,
                              truncateWithin(std::abs(span()) / chordAngle + 1, 2, maxSamples));
}

BBox2D Circle2D::getBoundingBox2D() const
{
    // The box is that of the full circle, even if the interval covers just an arc.
    const V2D reach(m_radius, m_radius);
    return {m_centre - reach, m_centre + reach};
}

bool Circle2D::repeatsItself() const
{
    return std::abs(span()) >= 3 * M_PI;
}

void Circle2D::normalize(double shiftX, double shiftY, double scale)
{
    m_centre = normalizedPoint(m_centre, shiftX, shiftY, scale);
    m_radius /= scale;
}

void Circle2D::write(std::ostream &out) const
{
    out << "Circle2D\n" << m_centre << ' ' << m_radius << std::endl;
}

bool Circle2D::read(std::istream &in)
{
    if (!readOwnName(in, "Circle2D"))
        return false;
    in >> m_centre >> m_radius;
    return true;
}

PolygonalLine2D::PolygonalLine2D(const Polygon2D &polygon)
    : ParamCurve2D(makeRef<Domain1D>().get()), m_polygon(polygon)
{
    updateArcParams();
}

void PolygonalLine2D::updateArcParams()
{
    m_arcParams.assign(m_polygon.getNumVertices(), 0);
    double length = 0;
    for (int i = 1; i < m_polygon.getNumVertices(); ++i) {
        const P2D from = m_polygon.getPoint2D(i - 1), to = m_polygon.getPoint2D(i);
        length += from == to ? 0 : distance(from, to);
        m_arcParams[i] = length;
    }
    for (double &share : m_arcParams)
        share = length > 0 ? share / length : 0;
}

P2D PolygonalLine2D::getEndPoint() const
{
    return m_polygon.getPoint2D(m_polygon.getNumVertices() - 1);
}

P2D PolygonalLine2D::getPoint(double t) const
{
    if (m_arcParams.size() < 2)
        return getStartPoint();
    const double share = t / span();
    // The search leaves out the first and the last vertex, so that there is a side before the one
    // found, and a share above 1 falls on the last side and extends it. With shares 0, 0.75 and 1,
    // a share of 0.9 finds the last vertex and lies (0.9 - 0.75) / 0.25 = 0.6 along its side.
    const auto to = std::lower_bound(m_arcParams.begin() + 1, m_arcParams.end() - 1, share);
    const double width = to[0] - to[-1];
    const int i = int(to - m_arcParams.begin());
    const P2D from = m_polygon.getPoint2D(i - 1);
    // A side without length has width 0 and gives its first vertex instead of a division by zero.
    return from + (width > 0 ? (share - to[-1]) / width : 0) * (m_polygon.getPoint2D(i) - from);
}

std::vector<double> PolygonalLine2D::getShapeParams(double) const
{
    std::vector<double> params;
    for (double share : m_arcParams)
        params.push_back(share * span());
    return alongInterval(std::move(params));
}

BBox2D PolygonalLine2D::getBoundingBox2D() const
{
    BBox2D box;
    m_polygon.getBoundingBox2D(box);
    return box;
}

void PolygonalLine2D::normalize(double shiftX, double shiftY, double scale)
{
    for (int i = 0; i < m_polygon.getNumVertices(); ++i)
        m_polygon.setPoint2D(i, normalizedPoint(m_polygon.getPoint2D(i), shiftX, shiftY, scale));
    updateArcParams();
}

void PolygonalLine2D::write(std::ostream &out) const
{
    out << "PolygonalLine2D\n";
    m_polygon.print(out);
    out << std::endl;
}

bool PolygonalLine2D::read(std::istream &in)
{
    if (!readOwnName(in, "PolygonalLine2D"))
        return false;
    m_polygon = Polygon2D(in);
    // getPoint() uses positions in the shares as vertex numbers, so both must have the same count.
    updateArcParams();
    return true;
}
