#include "geometry/triangulation/TriangleMesh2D.h"

#include "base/LumError.h"
#include "geometry/Counting.h"

namespace {

void prefetch(const MeshEl *triangle)
{
    if (!triangle)
        return;
    for (std::size_t offset : {std::size_t(0), sizeof(MeshEl3) / 2, sizeof(MeshEl3) - 1})
        __builtin_prefetch(reinterpret_cast<const char *>(triangle) + offset);
}

void prefetchCorners(const MeshEl *triangle, const GrVertexArray &vertices)
{
    for (int i = 0; triangle && i < 3; ++i)
        __builtin_prefetch(vertices.data()
                           + triangle->getVertex(i) * vertices.layout().recordLength);
}

/// Has what an insertion at each of the triangles will look at loaded, ring by ring.
void prefetchSurroundings(const MeshElList &triangles, const GrVertexArray &vertices)
{
    const int rings = 3, trianglesInRings = 1 + 3 + 6 + 12;
    std::vector<NeighbourInfo> reached;
    reached.reserve(triangles.count() * trianglesInRings);
    for (MeshEl *triangle : triangles)
        reached.emplace_back(triangle, -1);
    for (std::size_t ring = 0, i = 0; ring < rings; ++ring) {
        for (const std::size_t end = reached.size(); i < end; ++i) {
            const NeighbourInfo entry = reached[i];
            prefetchCorners(entry.element, vertices);
            for (int edge = 0; edge < 3 && !entry.isBorder(); ++edge) {
                if (edge != entry.edge)
                    prefetch(reached.emplace_back(entry.element->getNeighbourInfo(edge)).element);
            }
        }
    }
}

/// Without regard to tolerances; null when no edge lies between \a triangle and \a p.
MeshEl *stepTowards(const P2D &p, const MeshEl &triangle, const Mesh2D &mesh, int outerSide)
{
    const auto corner = [&](int i) { return mesh.getPoint2D(triangle.getVertex(i)) - p; };
    const V2D corners[] = {corner(0), corner(1), corner(2)};
    for (int edge = 0; edge < 3; ++edge) {
        if (outerSide * cross(corners[edge], corners[triangle.after(edge)]) < 0)
            return triangle.getNeighbour(edge);
    }
    return nullptr;
}

} // namespace

MeshLocation TriangleMesh2D::onEdge(const P2D &p, MeshEl &triangle, int edge) const
{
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
    for (int corner = 0; corner < 3; ++corner) {
        if (p == shape.getVertex(corner))
            return {&triangle, corner, MeshLocation::OnVertex};
    }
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

MeshLocation TriangleMesh2D::walk(const P2D &p, MeshEl *start, bool stopAtConstrained) const
{
    if (!isLive(start) || !isFinitePoint(p))
        return {};

    // In a mesh that is not Delaunay a walk can go round in a circle.
    NeighbourInfo next(start, -1);
    for (int steps = 0; steps < m_meshEls.count(); ++steps) {
        const NeighbourInfo here = std::exchange(next, {});
        MeshEl &triangle = *here.element;
        std::optional<NeighbourInfo> stop;
        int foundEdge = -1, collinearEdges = 0;
        for (int edge = 0; edge < 3 && !next.element; ++edge) {
            if (edge == here.edge)
                continue;
            const P2D from = getPoint2D(triangle.getVertex(edge));
            const P2D to = getPoint2D(triangle.getVertex(triangle.after(edge)));
            const int side = Line2D(from, to).side(p);
            const NeighbourInfo across = triangle.getNeighbourInfo(edge);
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
        if (collinearEdges >= 2)
            break;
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
    const VertexQuadtree *node = leaf && leaf->head < 0 ? leaf->parent() : leaf;
    const auto isNear = [&](int vertex) { return node->region().contains(getPoint2D(vertex)); };
    if (!node || (given && std::any_of(given->begin(), given->end(), isNear)))
        return given;

    MeshEl *start = indexedElement(node->head);
    if (!start && node == leaf)
        LumError(4, "TriangleMesh2D::getSurroundingEl", "Quadtree not empty - no MeshEl found");
    return start;
}

MeshEl *TriangleMesh2D::pickRandomTriangle() const
{
    const int count = m_meshEls.count();
    const int first = int(double(m_random.next()) * (count - 1) / Random::max);
    for (int i = 0; i < count; ++i) {
        if (MeshEl *triangle = m_meshEls[(first + i) % count]; isLive(triangle))
            return triangle;
    }
    return nullptr;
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
    const bool isSure = location.kind != MeshLocation::Outside || (exactWalk && location.element);
    return isSure ? location : searchAll(p);
}

MeshElList TriangleMesh2D::findStarts(const std::vector<P2D> &points) const
{
    MeshElList starts;
    if (!m_quadtreeGrid || !m_vertexIndex)
        return starts;
    std::vector<int> nearVertices;
    for (const P2D &p : points) {
        const VertexQuadtree *leaf = m_quadtreeGrid->findLeaf(p);
        nearVertices.push_back(leaf ? leaf->head : -1);
    }
    for (int vertex : nearVertices) {
        starts.append(m_vertexIndex->at(vertex));
        prefetch(starts[starts.count() - 1]);
    }

    const int maxSteps = 20;
    MeshElList walkers = starts;
    for (int step = 0; step < maxSteps; ++step) {
        for (const MeshEl *walker : walkers)
            prefetchCorners(walker, *m_vertexArray);
        for (int i = 0; i < walkers.count(); ++i) {
            if (!isLive(walkers[i]) || walkers[i]->border)
                continue;
            starts.setAt(i, walkers[i]);
            walkers.setAt(i, stepTowards(points[i], *walkers[i], *this, outerSide()));
            prefetch(walkers[i]);
        }
    }
    prefetchSurroundings(starts, *m_vertexArray);
    return starts;
}
