/*
 * Builds a Delaunay triangulation by inserting points one at a time in a shuffled order. An empty
 * mesh first gets a wide triangle from three of the points; after that, each point is located, the
 * triangles in its way form a cavity, and the cavity is filled with a fan around the point. Points
 * that fail are put off to the end and then tried once more with exact methods. The circle test at
 * the end of the file decides how far a cavity grows, both here and for callers that compute
 * cavities of their own.
 */
#include "geometry/triangulation/DelaunayMesh2D.h"

#include "base/LumError.h"
#include "geometry/Counting.h"

#include <numeric>

namespace {

/// Moves the vertex of the greatest measure among those from \a position on to that position.
/// False when none has a measure of 1e-6.
bool moveFarthestTo(std::size_t position, std::vector<int> &order,
                    const std::function<double(int)> &measure)
{
    std::size_t farthest = position;
    double greatest = 0;
    for (std::size_t i = position; i < order.size(); ++i) {
        // Infinite measures are refused here, and one that is not a number fails the comparison,
        // so broken coordinates can't be chosen.
        if (const double value = measure(order[i]); value > greatest && std::isfinite(value)) {
            greatest = value;
            farthest = i;
        }
    }
    if (greatest < baseEpsilon)
        return false;
    std::swap(order[position], order[farthest]);
    return true;
}

} // namespace

std::vector<int> DelaunayMesh2D::insertionOrder(int count, Random &random)
{
    std::vector<int> order(count);
    std::iota(order.begin(), order.end(), 0);
    // Swaps keep the order a permutation. A random number at half of its maximum with k = 9 gives
    // position 4; the product is formed in 64 bits because it can outgrow an int.
    for (int k = count - 1; k >= 0; --k)
        std::swap(order[k], order[std::int64_t(random.next()) * k / Random::max]);
    return order;
}

bool DelaunayMesh2D::makeFirstTriangle(const GrVertexArray &vertices, std::vector<int> &order)
{
    const auto point = [&](int vertex) { return vertices.getPoint2D(vertex); };
    // The measure is 1 or 0, so this takes the first finite point. If there is none, the distances
    // below aren't finite either, and the vertices are reported as coincident.
    moveFarthestTo(0, order, [&](int vertex) { return isFinitePoint(point(vertex)); });
    const P2D first = point(order[0]);
    if (!moveFarthestTo(1, order, [&](int vertex) { return distance(point(vertex), first); })) {
        LumError(4, "DelaunayMesh2D::insert", "Vertices are coincident");
        return false;
    }
    const Line2D base(first, point(order[1]));
    if (!moveFarthestTo(2, order,
                        [&](int vertex) { return std::abs(base.distance(point(vertex))); })) {
        LumError(4, "DelaunayMesh2D::insert", "Vertices are collinear");
        return false;
    }

    const bool isInOrder = base.distance(point(order[2])) * outerSide() < 0;
    const int a = order[0], b = order[isInOrder ? 1 : 2], c = order[isInOrder ? 2 : 1];
    MeshEl *triangle = newTriangle(a, b, c);
    m_meshEls.append(triangle);
    // The border runs round the triangle the other way, c, b, a. Its edge starting at c is thus
    // edge 1 of the triangle, which runs from b to c, and so on.
    m_borderEls.append(newBorder({{c, {triangle, 1}}, {b, {triangle, 0}}, {a, {triangle, 2}}}));
    // All the vertices are taken over at once, keeping their numbers, though just three are in the
    // mesh so far.
    m_vertexArray = makeRef<GrVertexArray>(vertices);
    updateVertexIndex();
    if (m_quadtreeGrid)
        m_quadtreeGrid->reserve(vertices.count());
    for (int i = 0; i < 3; ++i)
        fileVertex(order[i]);
    exactWalk = true;
    return true;
}

/// The last resort for points that lie in a line but for their rounding.
bool DelaunayMesh2D::insertAmongSlivers(int vertex)
{
    const P2D p = getPoint2D(vertex);
    const MeshLocation location = locateExactly(p);
    Cavity cavity;
    growFanCavity(
        p, location, [&](const NeighbourInfo &edge) { return isInTheWay(edge, p); }, cavity, Exact);
    if (cavity.status == Cavity::Unusable) // a triangle that is not Delaunay, rather than a gap
        growFanCavity(
            p, location, [](const NeighbourInfo &) { return false; }, cavity, Exact);
    return fillCavity(vertex, cavity);
}

/// A vertex that fails is put off to the end, where the mesh around it may have changed.
void DelaunayMesh2D::insertInOrder(std::vector<int> order, int firstPosition, int vertexOffset)
{
    const char *where = "DelaunayMesh2D::insert()";
    Cavity cavity;
    MeshElList starts; // for a batch of positions; fans free no triangle
    const int count = int(order.size()), batchSize = 32;
    int lastUntried = count - 1;
    for (int k = firstPosition; k < count; ++k) {
        if (k % batchSize == 0) {
            std::vector<int> batch;
            for (int i = k; i < std::min(k + batchSize, count); ++i)
                batch.push_back(order[i] + vertexOffset);
            starts = findStarts(batch);
        }
        const int vertex = order[k] + vertexOffset;
        const P2D p = getPoint2D(vertex);
        const MeshLocation location = getSurroundingEl(p, starts.at(k % batchSize));
        // The same cavity object serves for all the points, which saves setting up a new one each
        // time.
        computeCavityShared(p, location, cavity);
        if (location.kind == MeshLocation::OnVertex)
            LumError(4, where, "Can't insert vertex %d, vertex is coincident", order[k]);
        else if (fillCavity(vertex, cavity))
            fileVertex(vertex);
        else if (k < lastUntried)
            std::swap(order[k--], order[lastUntried--]);
        else if (insertAmongSlivers(vertex))
            fileVertex(vertex);
        else
            LumError(4, where, "Can't insert vertex %d", order[k]);
    }
}

bool DelaunayMesh2D::insert(const GrVertexArray &vertices)
{
    const int count = vertices.count(), offset = getNumVertices();
    if (count == 0)
        return false;
    // A fixed seed makes the order, and with it the mesh, the same in every run.
    m_random.seed(1);
    std::vector<int> order = insertionOrder(count, m_random);

    if (offset == 0 && !makeFirstTriangle(vertices, order))
        return false;
    for (int i = 0; offset > 0 && i < count; ++i)
        m_vertexArray->addVertex(vertices, i);
    compactPeriod = count;
    // A triangulation of n points has fewer than 2n triangles.
    m_meshEls.reserve(m_meshEls.count() + 2 * count);
    insertInOrder(std::move(order), offset == 0 ? 3 : 0, offset);
    // Single vertices that could not be inserted are reported, but don't make the result false.
    return true;
}

int DelaunayMesh2D::circleTest(const MeshEl &triangle, const P2D &p) const
{
    return getTriangle(triangle, orientation).inCircle(p);
}

// Mind the order: the third argument is the point tested, against the circle through the other
// three.
bool DelaunayMesh2D::inCircle(int i, int j, int k, int l) const
{
    return circleTest(MeshEl3(i, j, l), getPoint2D(k)) == 1;
}

/// Among slivers the tolerances can leave an edge that no fan reaches from inside.
bool DelaunayMesh2D::isInTheWay(const NeighbourInfo &edge, const P2D &p) const
{
    return circleTest(*edge.element, p) == 1 || !isFacing(edge, p);
}

void DelaunayMesh2D::computeCavityShared(const P2D &p, const MeshLocation &location,
                                         Cavity &cavity) const
{
    growFanCavity(
        p, location, [&](const NeighbourInfo &edge) { return isInTheWay(edge, p); }, cavity);
}

Cavity DelaunayMesh2D::computeCavity(const P2D &p, const MeshLocation &location) const
{
    Cavity cavity;
    computeCavityShared(p, location, cavity);
    return cavity;
}

int DelaunayMesh2D::cavitySize(const P2D &p, MeshEl *start) const
{
    const MeshLocation location = getSurroundingEl(p, start);
    // Computing the cavity doesn't change the mesh, so this tells how many triangles an insertion
    // would replace without making it.
    return location.kind == MeshLocation::Outside ? 0 : computeCavity(p, location).elements.count();
}
