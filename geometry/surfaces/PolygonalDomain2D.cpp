/*
 * Keeps polygon loops as mesh elements and fills the region between them with triangles. A loop
 * starts with unset positions, gets its vertices one at a time, and must be complete before
 * triangulate(), which runs checkLoops() and then hands over to the method asked for.
 * reduceAndTriangulate() lets LoopReduction drop corners, builds a second domain from what is left
 * over the same vertex array, and sends it down the same path. Failure comes back as a null mesh.
 */
#include "geometry/surfaces/PolygonalDomain2D.h"

#include "base/LumError.h"
#include "geometry/containers/Heap.h"
#include "geometry/triangulation/FrontTriangulation.h"
#include "geometry/triangulation/TriangulateGrid2D.h"
#include "geometry/triangulation/TriangulateMatrix2D.h"

#include <deque>

namespace {

constexpr const char *inTriangulate = "PolygonalDomain2D::triangulate()";
constexpr int unset = -1;

Ref<ConstrDelMesh2D> failToTriangulate(const char *message)
{
    // The text goes in as an argument, so a percent sign in it is not taken for a format. The null
    // result lets a caller report and leave in one statement.
    LumError(4, inTriangulate, "%s", message);
    return nullptr;
}

template <class Structure>
Ref<ConstrDelMesh2D> triangulateOn(const Mesh2D &domain, Tr2D::Orientation wanted)
{
    Structure rings(domain, Structure::Rings);
    const auto mesh = triangulateFront(domain, rings);
    if (!mesh)
        return failToTriangulate("Possibly intersection found");
    // Only a clockwise wish needs work, since the front's triangles are taken to be
    // counter-clockwise.
    if (wanted == Tr2D::Clockwise)
        mesh->invertOrientation();
    return mesh;
}

/// The loops of a domain while they lose vertices.
class LoopReduction
{
public:
    // All loops are added before the first removal, because each removal is tested against the
    // corners of every loop. Each corner is popped once and so gets one try, with the neighbours
    // it has at that moment.
    explicit LoopReduction(const Mesh2D &domain) : m_domain(domain)
    {
        for (const MeshEl *element : liveElements(domain.getMeshElList()))
            addLoop(*element);
        Heap<Corner> leastFirst([](const Corner &a, const Corner &b) {
            // Positive when a has the lesser importance, which brings that corner to the top of
            // the heap.
            return (a.importance < b.importance) - (a.importance > b.importance);
        });
        for (Corner &corner : m_corners)
            leastFirst.push(&corner);
        while (Corner *corner = leastFirst.pop())
            tryToRemove(*corner);
    }

    std::vector<std::vector<int>> loops() const
    {
        // Corners are stored loop by loop in their original order, so skipping the removed ones
        // keeps each loop's direction and the loops' numbers.
        std::vector<std::vector<int>> vertices(m_loops.size());
        for (const Corner &corner : m_corners) {
            if (!corner.isRemoved)
                vertices[corner.loop].push_back(corner.vertex);
        }
        return vertices;
    }

private:
    struct Loop
    {
        // Signed, and kept up to date with each removal: positive for a counter-clockwise loop,
        // negative for a hole.
        double area;
        int count;
    };
    struct Corner
    {
        int vertex, loop;
        float importance;
        // The nearest corners of the same loop that are still there. A removed corner keeps its
        // old links, but its neighbours no longer lead to it.
        Corner *next = nullptr, *prev = nullptr;
        bool isRemoved = false;
    };

    P2D point(const Corner &corner) const { return m_domain.getPoint2D(corner.vertex); }

    void addLoop(const MeshEl &element)
    {
        const GrVertexArray *vertices = m_domain.getVertexArray();
        const std::size_t first = m_corners.size();
        // The loop's number is the size of m_loops before its own entry is added, so that entry
        // must be pushed last. Without a vertex array every corner counts as 1.
        for (int vertex : element)
            m_corners.push_back(
                {vertex, int(m_loops.size()), vertices ? vertices->getAlpha(vertex) : 1});
        for (int i = 0; i < element.getNumVertices(); ++i) {
            m_corners[first + i].next = &m_corners[first + element.after(i)];
            m_corners[first + i].prev = &m_corners[first + element.before(i)];
        }
        m_loops.push_back({m_domain.getSignedArea(element), element.getNumVertices()});
    }

    void tryToRemove(Corner &corner)
    {
        // Cuts off the triangle of the corner and its two neighbours if the loop can spare it. A
        // loop of three corners stays as it is, so none falls below a triangle.
        Loop &loop = m_loops[corner.loop];
        if (corner.importance <= -100 || corner.vertex == unset || loop.count < 4)
            return;
        const Tr2D ear(point(*corner.prev), point(corner), point(*corner.next));
        const auto isInTheWay = [&](const Corner &other) {
            // The ear's own corners lie on it and must not block it. Removed corners of the same
            // loop are ignored, while those of other loops still count.
            const bool isOfEar =
                &other == &corner || &other == corner.prev || &other == corner.next;
            return !isOfEar && (other.loop != corner.loop || !other.isRemoved)
                   && ear.locate(point(other));
        };
        // What remains must keep the sign of the loop's area and not vanish. A loop of area 4 that
        // loses an ear of 1 gives 3 * 4 = 12 and passes; an ear of 4 would leave 0 and is refused.
        // In a hole of area -4, an ear of 1 gives -5 * -4 = 20, as the hole grows.
        if ((loop.area - ear.signedArea()) * loop.area < baseEpsilon
            || std::any_of(m_corners.begin(), m_corners.end(), isInTheWay))
            return;
        // The ear still refers to the old neighbours, so area and count are settled from it before
        // the links change.
        loop = {loop.area - ear.signedArea(), loop.count - 1};
        corner.prev->next = corner.next;
        corner.next->prev = corner.prev;
        corner.isRemoved = true;
    }

    const Mesh2D &m_domain;
    std::vector<Loop> m_loops;
    // A deque, because the heap and the links hold pointers to corners, and these stay valid when
    // more are added at the end.
    std::deque<Corner> m_corners;
};

} // namespace

int PolygonalDomain2D::addLoop(int count)
{
    MeshEl *loop = newMeshElN(count);
    for (int i = 0; i < count; ++i)
        loop->setVertex(i, unset);
    addLoopWithTwin(loop);
    return m_meshEls.count() - 1;
}

int PolygonalDomain2D::getLoopVertex(int loop, int position) const
{
    const MeshEl *element = getMeshEl(loop);
    return element && position >= 0 && position < element->getNumVertices()
               ? element->getVertex(position)
               : unset;
}

bool PolygonalDomain2D::setLoopVertex(int loop, int position, int vertex)
{
    MeshEl *element = getMeshEl(loop);
    if (!element || position < 0 || position >= element->getNumVertices())
        return false;
    element->setVertex(position, vertex);
    // The twin runs the other way round, so its positions count from the end: in a loop of 4,
    // position 1 is position 2 of the twin.
    if (MeshEl *twin = getBorderEl(loop))
        twin->setVertex(element->getNumVertices() - 1 - position, vertex);
    return true;
}

bool PolygonalDomain2D::setLoopPoint(int loop, int position, const P2D &p)
{
    if (const int vertex = getLoopVertex(loop, position); vertex != unset)
        return makeVertexArray().setPoint(vertex, p);
    // The number is taken before the vertex is added, so it is the one the new vertex will get.
    // When there is no such position, the first call fails and no vertex is added.
    return setLoopVertex(loop, position, getNumVertices()) && makeVertexArray().AddVert(p);
}

P2D PolygonalDomain2D::getLoopPoint(int loop, int position) const
{
    return getPoint2D(getLoopVertex(loop, position));
}

bool PolygonalDomain2D::isSoundElement(const MeshEl &element) const
{
    // Lets unset positions pass, since a loop that is still being filled is a valid state here.
    return std::all_of(element.begin(), element.end(),
                       [&](int vertex) { return vertex >= unset && vertex < getNumVertices(); });
}

bool PolygonalDomain2D::checkLoops()
{
    // The body runs for i = 0 even without loops, so an empty domain is reported too.
    for (int i = 0; i == 0 || i < m_meshEls.count(); ++i) {
        MeshEl *loop = getMeshEl(i);
        // Names the base class's test on purpose, as the override above accepts unset positions.
        if (!loop || !m_vertexArray || !Mesh2D::isSoundElement(*loop)) {
            LumError(4, inTriangulate, "Loop %d not correctly set", i);
            return false;
        }
        const double area = getSignedArea(*loop);
        // An area of 0 passes for either kind of loop; one that is not a number fails, because the
        // comparison is negated.
        if (!(i == 0 ? area >= 0 : area <= 0)) {
            LumError(4, inTriangulate, i == 0 ? "Loop %d not ccw !" : "Loop %d not cw !", i);
            return false;
        }
        loop->orientation = i == 0 ? Tr2D::CounterClockwise : Tr2D::Clockwise;
    }
    orientation = Tr2D::CounterClockwise;
    return true;
}

Ref<ConstrDelMesh2D> PolygonalDomain2D::triangulate(Tr2D::Orientation wanted, Method method)
{
    if (!checkLoops())
        return nullptr;
    switch (method) {
    case Delaunay:
    case DelaunayWithQuadtree: {
        // The wanted orientation has no effect on this branch.
        const auto mesh = makeRef<ConstrDelMesh2D>();
        BBox2D box;
        getBoundingBox2D(box);
        if (method == DelaunayWithQuadtree)
            mesh->buildQuadtreeGrid(box, ConstrDelMesh2D::usualCellsPerSide);
        return mesh->insertLoops(*m_vertexArray, m_meshEls) ? mesh : nullptr;
    }
    case FrontOnGrid:
        return triangulateOn<TriangulateGrid2D>(*this, wanted);
    case FrontOnMatrix:
        return triangulateOn<TriangulateMatrix2D>(*this, wanted);
    case PlaneSweep:
        return failToTriangulate("No planesweep algorithm for polygon triangulation available");
    case DelaunayWall:
        return failToTriangulate("No Delaunay wall algorithm for polygon triangulation available");
    }
    // Reached only with a value outside the enumeration, such as one cast from a number.
    return failToTriangulate("Triangulation method undefined");
}

Ref<ConstrDelMesh2D> PolygonalDomain2D::reduceAndTriangulate() const
{
    PolygonalDomain2D reduced;
    reduced.setVertexArray(m_vertexArray); // the triangulation copies it
    // The loops come back in their old order, so loop 0 is still the outer one.
    for (const std::vector<int> &vertices : LoopReduction(*this).loops()) {
        const int loop = reduced.addLoop(int(vertices.size()));
        for (std::size_t i = 0; i < vertices.size(); ++i)
            reduced.setLoopVertex(loop, int(i), vertices[i]);
    }
    // A front takes only the vertices on the loops. The Delaunay methods would insert the removed
    // ones again, as they are still in the shared array.
    return reduced.triangulate(Tr2D::CounterClockwise, FrontOnGrid);
}
