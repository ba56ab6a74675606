/*
 * Builds an axis-parallel rectangle from four line curves and one loop, and keeps its box in
 * m_box, which answers most questions without the curves. Whatever changes the geometry must
 * therefore change m_box too, as readGeometry() and normalize() do.
 */
#include "geometry/surfaces/RectangleDomain2D.h"

#include "base/LumError.h"
#include "geometry/curves/SimpleCurves2D.h"

RectangleDomain2D::RectangleDomain2D(const P2D &a, const P2D &b)
{
    const P2D c1(b.x, a.y), c2(a.x, b.y);
    const int side = Line2D(a, b).side(c1);
    if (side == 0) {
        LumError(4, "RectangleDomain::RectangleDomain()",
                 "Cannot create rectangle domain, points are collinear!");
        return;
    }
    // The two orders go round in opposite senses, and the side of c1 picks the one that fits. In
    // both, corners 0 and 2 are diagonally opposite, which getNet() relies on.
    const auto corners = side > 0 ? std::array{a, c1, b, c2} : std::array{c1, a, c2, b};
    for (int i = 0; i < 4; ++i)
        m_curves.push_back(makeRef<ParamLine2D>(corners[i], corners[(i + 1) % 4]));
    addLoopWithTwin(newMeshEl4(0, 1, 2, 3));
    m_box = {a, b};
}

MeshFile::Result RectangleDomain2D::readGeometry(FILE *file, MeshFile::Format format)
{
    const auto result = Domain2D::readGeometry(file, format);
    // The own override would only return the old m_box, so the base class has to measure the
    // curves.
    m_box = Domain2D::getBoundingBox2D();
    return result;
}

bool RectangleDomain2D::isInside(const P2D &p) const
{
    return m_box.contains(p) && (!hasPolygon() || Domain2D::isInside(p));
}

bool RectangleDomain2D::meetsTriangle(const Tr2D &triangle) const
{
    return !m_box.isEmpty() && !m_box.isDisjoint(triangle);
}

void RectangleDomain2D::normalize(double shiftX, double shiftY, double scale)
{
    Domain2D::normalize(shiftX, shiftY, scale);
    // An empty box has no corners to move.
    if (!m_box.isEmpty())
        m_box = {normalizedPoint(m_box.min, shiftX, shiftY, scale),
                 normalizedPoint(m_box.max, shiftX, shiftY, scale)};
}

Ref<ConstrDelMesh2D> RectangleDomain2D::getNet(double) const
{
    // A rectangle is flat with straight edges, so its four corners are exact at any tolerance.
    return getNet(2, 2);
}

Ref<ConstrDelMesh2D> RectangleDomain2D::getNet(int nu, int nv) const
{
    // An empty domain has no curves and gives no net.
    if (!getCurve(0) || !getCurve(2))
        return nullptr;
    auto net = makeRef<ConstrDelMesh2D>(getCurve(0)->getStartPoint(), getCurve(2)->getStartPoint(),
                                        nu, nv, Tr2D::CounterClockwise);
    net->buildQuadtreeGridFromBounds(net->usualCellsPerSide);
    return net;
}
