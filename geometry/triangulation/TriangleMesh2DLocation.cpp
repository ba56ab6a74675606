/*
 * Finds the triangle, edge or vertex at a point. getSurroundingEl() tries the given start, then
 * walks from a start near the point or a random one, and falls back on searching all triangles
 * where a walk proves nothing. A result for a point outside names the border element and its edge,
 * which is what growing a cavity needs. Lookups are const, yet a random start advances m_random.
 * The element lists can hold deleted triangles, so each search passes over those that are not
 * live.
 */
#include "geometry/triangulation/TriangleMesh2D.h"

#include "base/LumError.h"
#include "geometry/Counting.h"
#include "geometry/triangulation/LookAhead.h"

namespace {

/// For each edge a value that is negative when \a p lies beyond it, without any tolerance.
std::array<double, 3> depthsIn(const MeshEl &triangle, const P2D &p, const Mesh2D &mesh,
                               int outerSide)
{
    // Each value is twice the area of the triangle between an edge and the point. For corners
    // (0,0), (1,0), (0,1) and the point (0.25,0.25) they are 0.25, 0.5 and 0.25. Their order is
    // that of the edges, which locateExactly() relies on for its edge number.
    const auto corner = [&](int i) { return mesh.getPoint2D(triangle.getVertex(i)) - p; };
    const V2D a = corner(0), b = corner(1), c = corner(2);
    return {outerSide * cross(a, b), outerSide * cross(b, c), outerSide * cross(c, a)};
}

/// Within a thousandth of the way to \a p.
bool isInLineWith(const NeighbourInfo &edge, const P2D &p, const Mesh2D &mesh)
{
    const Segment2D segment(mesh.getPoint2D(edge.startVertex()), mesh.getPoint2D(edge.endVertex()));
    // A point 5 from the edge and 0.004 from its line is in line, as 0.004 is less than 0.005. One
    // straight across from the edge has two equal distances and is not.
    return std::abs(segment.getLine().distance(p)) < segment.distance(p) / 1000;
}

} // namespace

MeshLocation TriangleMesh2D::onEdge(const P2D &p, MeshEl &triangle, int edge) const
{
    // Callers find an edge first, but the point may be one of its ends, and insert() must then
    // return that vertex instead of splitting the edge.
    for (int corner : {edge, triangle.after(edge)}) {
        if (p == getPoint2D(triangle.getVertex(corner)))
            return {&triangle, corner, MeshLocation::OnVertex};
    }
    return {&triangle, edge, MeshLocation::OnEdge};
}

MeshLocation TriangleMesh2D::classify(const P2D &p, MeshEl &triangle) const
{
    const Tr2D shape = getTriangle(triangle, orientation);
    const int place = shape.locate(p);
    if (place == MeshLocation::Outside)
        return {};
    if (place == MeshLocation::Inside)
        return {&triangle, 0, MeshLocation::Inside};
    // Corners come before edges, since a corner lies on two edges and would be reported as a point
    // on one of them.
    for (int corner = 0; corner < 3; ++corner) {
        if (p == shape.getVertex(corner))
            return {&triangle, corner, MeshLocation::OnVertex};
    }
    // The point is known to be on the outline here, so edge 2 needs no test of its own.
    const int edge = shape.getEdge(0)->side(p) == 0 ? 0 : shape.getEdge(1)->side(p) == 0 ? 1 : 2;
    return {&triangle, edge, MeshLocation::OnEdge};
}

MeshLocation TriangleMesh2D::searchAll(const P2D &p) const
{
    if (!isFinitePoint(p))
        return {};
    for (MeshEl *triangle : m_meshEls) {
        if (const auto location = isLive(triangle) ? classify(p, *triangle) : MeshLocation();
            location.element)
            return location;
    }
    return {};
}

MeshLocation TriangleMesh2D::findNearestBorder(const P2D &p, BorderEdges among) const
{
    MeshLocation nearest;
    double least = INFINITY;
    for (MeshEl *border : liveElements(m_borderEls)) {
        for (int edge = 0; edge < border->getNumVertices(); ++edge) {
            const NeighbourInfo inside = border->getNeighbourInfo(edge);
            // Seen from the inner triangle, an edge that faces the point is one across which a new
            // triangle would have the right orientation.
            if (!inside.element || (among == Visible && !isFacing(inside, p)))
                continue;
            const Segment2D segment(getPoint2D(inside.startVertex()),
                                    getPoint2D(inside.endVertex()));
            // The first of several equally near edges wins. Without any suitable edge the result
            // stays empty.
            if (const double gap = segment.distance(p); gap < least) {
                least = gap;
                nearest = {border, edge, MeshLocation::Outside};
            }
        }
    }
    return nearest;
}

MeshLocation TriangleMesh2D::locateExactly(const P2D &p) const
{
    if (!isFinitePoint(p))
        return {};
    for (MeshEl *triangle : m_meshEls) {
        if (!isLive(triangle))
            continue;
        const auto depths = depthsIn(*triangle, p, *this, outerSide());
        const auto least = std::min_element(depths.begin(), depths.end());
        if (*least > 0)
            return {triangle, 0, MeshLocation::Inside};
        // At a corner two depths are 0 and the first counts: for corner 2 that is edge 1, whose
        // ends onEdge() compares with the point.
        if (*least == 0)
            return onEdge(p, *triangle, int(least - depths.begin()));
    }
    return exactWalk ? findNearestBorder(p, Visible) : MeshLocation();
}

MeshLocation TriangleMesh2D::walk(const P2D &p, MeshEl *start, bool stopAtConstrained) const
{
    if (!isLive(start) || !isFinitePoint(p))
        return {};

    // In a mesh that is not Delaunay a walk can go round in a circle.
    NeighbourInfo next(start, -1);
    // No walk that makes progress needs more steps than there are elements; after that searchAll()
    // decides.
    for (int steps = 0; steps < m_meshEls.count(); ++steps) {
        // Emptying next lets its element tell, after the loop, whether this triangle had an edge
        // to cross.
        const NeighbourInfo here = std::exchange(next, {});
        MeshEl &triangle = *here.element;
        std::optional<NeighbourInfo> stop;
        int foundEdge = -1, collinearEdges = 0;
        for (int edge = 0; edge < 3 && !next.element; ++edge) {
            // The walk has just come in through this edge, so the point is not behind it.
            if (edge == here.edge)
                continue;
            const P2D from = getPoint2D(triangle.getVertex(edge));
            const P2D to = getPoint2D(triangle.getVertex(triangle.after(edge)));
            const int side = Line2D(from, to).side(p);
            const NeighbourInfo across = triangle.getNeighbourInfo(edge);
            // A border only gets noted, because another edge of the same triangle may still lead
            // on towards the point.
            if (side == outerSide() && (across.isBorder() || (stopAtConstrained && across.flag)))
                stop = across;
            else if (side == outerSide())
                next = across;
            else if (side == 0 && Segment2D(from, to).contains(p))
                foundEdge = edge;
            else if (side == 0)
                ++collinearEdges;
        }
        if (next.element)
            continue;
        // The lines of two edges meet at a shared corner, which contains() would have found. To
        // lie on both and on neither edge, the point must be in line with a flat triangle, whose
        // sides give no direction.
        if (collinearEdges >= 2)
            break;
        // Names the element beyond the edge, not the triangle that the walk stood in.
        if (stop)
            return {stop->element, stop->edge, MeshLocation::Outside};
        return foundEdge < 0 ? MeshLocation{&triangle, 0, MeshLocation::Inside}
                             : onEdge(p, triangle, foundEdge);
    }
    return searchAll(p);
}

MeshEl *TriangleMesh2D::findStartNear(const P2D &p, MeshEl *given) const
{
    const VertexQuadtree *leaf = m_quadtreeGrid ? m_quadtreeGrid->findLeaf(p) : nullptr;
    // An empty leaf has no vertex to start from, so its parent serves. Without a node the given
    // start is kept, and so it is when one of its corners lies in the node's region.
    const VertexQuadtree *node = leaf && leaf->head < 0 ? leaf->parent() : leaf;
    const auto isNear = [&](int vertex) { return node->region().contains(getPoint2D(vertex)); };
    if (!node || (given && std::any_of(given->begin(), given->end(), isNear)))
        return given;

    MeshEl *start = indexedElement(node->head);
    // Only a leaf's own vertex is expected to have a triangle. When null is returned,
    // getSurroundingEl() picks a random one.
    if (!start && node == leaf)
        LumError(4, "TriangleMesh2D::getSurroundingEl", "Quadtree not empty - no MeshEl found");
    return start;
}

MeshEl *TriangleMesh2D::pickRandomTriangle() const
{
    const int count = m_meshEls.count();
    // Of 5 triangles, a number at half of the maximum picks index 2; from there the loop goes
    // round to the first live one. In an empty list it does not run, and the result is null.
    const int first = int(double(m_random.next()) * (count - 1) / Random::max);
    for (int i = 0; i < count; ++i) {
        if (MeshEl *triangle = m_meshEls[(first + i) % count]; isLive(triangle))
            return triangle;
    }
    return nullptr;
}

/// A straight side is not quite convex once it is rounded: one of its edges can face a point far
/// along it that lies inside the mesh, or that belongs to other edges.
MeshLocation TriangleMesh2D::locateAlongBorder(const P2D &p) const
{
    const MeshLocation nearest = findNearestBorder(p, All);
    // A walk from just inside the nearest edge is short and settles whether the point is in the
    // mesh after all.
    const MeshLocation location =
        walk(p, nearest.element ? nearest.element->getNeighbour(nearest.index) : nullptr, false);
    return location.kind != MeshLocation::Outside ? location : findNearestBorder(p, Visible);
}

MeshLocation TriangleMesh2D::getSurroundingEl(const P2D &p, MeshEl *start) const
{
    if (!isFinitePoint(p))
        return {};
    if (!isLive(start) || start->border)
        start = nullptr;
    if (const auto location = start ? classify(p, *start) : MeshLocation(); location.element)
        return location;

    start = findStartNear(p, start);
    const MeshLocation location = walk(p, start ? start : pickRandomTriangle(), false);
    if (location.kind != MeshLocation::Outside)
        return location;
    // In a mesh with a notch the walk can meet the border although the point lies in a triangle on
    // the other side, so without exactWalk its answer is no proof.
    if (!exactWalk || !location.element)
        return searchAll(p);
    return isInLineWith({location.element, location.index}, p, *this) ? locateAlongBorder(p)
                                                                      : location;
}

MeshElList TriangleMesh2D::findStarts(const std::vector<int> &vertices) const
{
    MeshElList starts;
    if (!m_quadtreeGrid || !m_vertexIndex)
        return starts;
    std::vector<P2D> points;
    for (int vertex : vertices) {
        // Requests the links for all points first, so that they can arrive while the rest of the
        // loop runs.
        m_quadtreeGrid->prefetchLink(vertex);
        points.push_back(getPoint2D(vertex));
    }
    // The starts keep the order of the vertices, which is how the steps below match them to the
    // points.
    for (int near : m_quadtreeGrid->findNearVertices(points))
        starts.append(m_vertexIndex->at(near));
    walkSideBySide(*this, points, starts);
    prefetchCavities(*this, points, starts);
    return starts;
}
