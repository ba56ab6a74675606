/*
 * Refines a triangle net over a parameter plane greedily. The point of greatest error in a
 * measured triangle waits in a heap; the worst is inserted as a vertex, and the triangles this
 * creates are measured in their turn. Start vertices that belong to the border but have no
 * triangle wait in the same heap. approximate() sets the order: mesh, border vertices, records,
 * then the refinement loop. Throughout, m_results holds the surface's record under the same number
 * as the mesh vertex, and loadTriangle() and the error functions rely on that.
 */
#include "geometry/surfaces/ApproxStruct.h"

#include "base/LumError.h"
#include "geometry/Counting.h"

#include <iostream>

namespace {

/// The alphas of the mesh's vertices; a new one has the error that it has mended.
constexpr float startAlpha = -100, putBackAlpha = -50;
constexpr int growStep = 1000;

} // namespace

/// The queue of what is to be inserted, the greatest error first.
class ApproxStruct::Refinement
{
public:
    // Waiting border vertices are queued whatever the tolerance is, whereas triangles must exceed
    // it.
    Refinement(ApproxStruct &owner, double tolerance)
        : m_owner(owner), m_mesh(*owner.m_mesh), m_tolerance(tolerance)
    {
        measure(m_mesh.getMeshElList());
        for (int vertex = 0; vertex < int(owner.m_borderVertices.size()); ++vertex) {
            if (const BorderVertex &waiting = owner.m_borderVertices[vertex]; !waiting.isInserted)
                push({waiting.importance, nullptr, {}, {}, vertex});
        }
    }

    // False means a record of foreign layout. True also comes when maxGridCells vertices are
    // reached with items still queued, so it does not prove that the tolerance is met.
    bool run()
    {
        for (int count = 1; !m_queue.empty() && m_mesh.getNumVertices() < maxGridCells; ++count) {
            std::pop_heap(m_queue.begin(), m_queue.end());
            const Item item = m_queue.back();
            m_queue.pop_back();
            // Items of border vertices carry an empty record, which would fail this test.
            if (item.triangle && !m_owner.hasOwnLayout(item.record))
                return false;
            // Both calls return the triangles they made, none if nothing was inserted; measuring
            // these is what refills the queue.
            measure(item.triangle ? insertPoint(item) : putBack(item.borderVertex));
            // The maximum keeps a rebuildPeriod of 0 from being a divisor; 0 and negative values
            // clean up after every step.
            if (count % std::max(m_owner.rebuildPeriod, 1) == 0) {
                freeReplacedTriangles();
                std::cout << " zaehler : " << count << "  Heapsize : " << m_queue.size()
                          << std::endl;
            }
        }
        return true;
    }

private:
    // Point and record are kept from the measurement, so that an insertion needs no second search
    // of the triangle.
    struct Item
    {
        double error;
        MeshEl *triangle; ///< in which it was measured; null for a border vertex
        P2D point;
        GrVertex record;
        int borderVertex = -1;

        bool operator<(const Item &other) const { return error < other.error; }
    };

    void push(const Item &item)
    {
        m_queue.push_back(item);
        std::push_heap(m_queue.begin(), m_queue.end());
    }

    // Triangles without area are passed over. The test against 0 matters for a negative tolerance:
    // with -1, an error of 0 would otherwise be queued.
    void measure(const MeshElList &triangles)
    {
        for (MeshEl *triangle : triangles) {
            if (m_mesh.getTriangle(*triangle).isDegenerate())
                continue;
            Item item{0, triangle, {}, {}};
            item.error = m_owner.getMax(*triangle, item.point, item.record);
            if (item.error > m_tolerance && item.error > 0)
                push(item);
        }
    }

    // A triangle may have been replaced since it was measured. It is then marked deleted but not
    // yet freed, so the mark can still be read here. The record is appended only if the returned
    // number equals the count of records, that is, for a new vertex at the end; otherwise numbers
    // of mesh and records would drift apart.
    MeshElList insertPoint(const Item &item)
    {
        GrVertex vertex(m_mesh.getVertexMode(), item.point);
        vertex.setAlpha(float(item.error));
        MeshElList added;
        if (item.triangle->deleted || m_owner.isBarred(item.point, *item.triangle))
            return added;
        if (m_mesh.insertVertex(vertex, &added, nullptr, item.triangle)
            == m_owner.m_results->count())
            m_owner.m_results->addGrVertex(item.record, false);
        return added;
    }

    // The vertex has had its number and record since the start, so success only changes its alpha.
    // The loop then fills up the records: with 10 of them and 12 mesh vertices it adds those of
    // vertices 10 and 11.
    MeshElList putBack(int vertex)
    {
        MeshElList added;
        if (m_owner.insertEdgeVertex(vertex, m_mesh, added) > 0)
            m_mesh.getVertexArray()->setAlpha(vertex, putBackAlpha);
        // Crossings with constrained edges are new vertices.
        for (GrVertexArray &results = *m_owner.m_results;
             results.count() < m_mesh.getNumVertices();)
            results.addGrVertex(m_owner.getVertexRecord(m_mesh.getPoint2D(results.count())), true);
        return added;
    }

    // Stale items must leave the queue before the mesh frees their triangles, or the next look at
    // the deleted mark would read freed memory. Border items have no triangle and stay. Erasing
    // destroys the heap order, hence the rebuild.
    void freeReplacedTriangles()
    {
        const auto isStale = [](const Item &item) {
            return item.triangle && item.triangle->deleted;
        };
        m_queue.erase(std::remove_if(m_queue.begin(), m_queue.end(), isStale), m_queue.end());
        std::make_heap(m_queue.begin(), m_queue.end());
        m_mesh.removeMeshEls(nullptr, PolygonalMesh::Delete);
    }

    ApproxStruct &m_owner;
    ConstrDelMesh2D &m_mesh;
    const double m_tolerance;
    std::vector<Item> m_queue; ///< a heap
};

ApproxStruct::Triangle::Triangle(const Tr2D &parameters, const std::array<GrVertex, 3> &corners)
    : plane(parameters), space(corners[0].getPoint(), corners[1].getPoint(), corners[2].getPoint()),
      records(corners)
{
}

// The order of calls counts: the first record is for vertex 0, the next for vertex 1, and so on.
void ApproxStruct::addVertexRecord(const GrVertex &record, double *statistics)
{
    m_vertexRecords.push_back(record);
    countSample(statistics);
}

// The first entry is also the index of the next free one: if it is 3, entry 3 becomes 0 and the
// first entry 4. The caller must provide the room.
void ApproxStruct::countSample(double *statistics) const
{
    if (!statistics)
        return;
    const int count = int(statistics[0]);
    statistics[count] = 0;
    statistics[0] = count + 1;
}

// The mode is checked before the cast, so a refused one leaves the former error mode in force.
bool ApproxStruct::run(double tolerance, int mode, ConstrDelMesh2D *startMesh)
{
    if (mode < AtSameParameters || mode > ByAttributes)
        return false;
    m_errorMode = ErrorMode(mode);
    return approximate(tolerance, startMesh);
}

bool ApproxStruct::approximate(double tolerance, ConstrDelMesh2D *startMesh)
{
    prepare();
    m_mesh = Ref<ConstrDelMesh2D>::share(startMesh);
    if (!m_mesh)
        initializeAdapMesh();
    if (!m_mesh || !m_mesh->getVertexArray())
        return false;

    // Elements marked deleted have to go first, because the search for border vertices and the
    // first measurement walk the element list without testing the mark.
    m_mesh->removeMeshEls(nullptr, PolygonalMesh::Delete);
    if (!m_mesh->getQuadtreeGrid())
        m_mesh->buildQuadtreeGridFromBounds(m_mesh->usualCellsPerSide);
    m_mesh->compactPeriod = -1; // the queue names replaced triangles
    m_mesh->setGrowStep(growStep);
    // Must precede makeStartResults(), which overwrites the alphas that are read here as
    // importance.
    findBorderVertices();
    if (!makeStartResults() || !Refinement(*this, tolerance).run())
        return false;

    std::cout << " Anzahl Punkte :" << m_mesh->getNumVertices() << " \n";
    // The queue has ended with the condition above, so nothing in it can still point to the
    // triangles freed here.
    m_mesh->removeMeshEls(nullptr, PolygonalMesh::Delete);
    m_mesh->shrink();
    m_results->shrinkToFit();
    return true;
}

// The border ends at the first vertex whose md is 0; one with an md behind that counts as
// interior. Being a corner of some triangle is what makes a border vertex inserted.
void ApproxStruct::findBorderVertices()
{
    const GrVertexArray &vertices = *m_mesh->getVertexArray();
    m_borderVertices.clear();
    for (int vertex = 0; vertices.getMd(vertex) != 0; ++vertex)
        m_borderVertices.push_back({vertices.getMd(vertex), vertices.getAlpha(vertex)});
    for (const MeshEl *triangle : m_mesh->getMeshElList()) {
        for (int vertex : *triangle) {
            if (vertex < int(m_borderVertices.size()))
                m_borderVertices[vertex].isInserted = true;
        }
    }
}

bool ApproxStruct::makeStartResults()
{
    GrVertexArray &vertices = *m_mesh->getVertexArray();
    vertices.convert(vertices.mode() | GrVertexMode::Alpha, -1);
    // The new array lives beyond this statement only because setMesh() takes a share in it. An
    // override has to call the base version, since m_results is private and used right after.
    setMesh(m_mesh.get(), makeRef<GrVertexArray>(vertices.count(), vertexMode, vertexDim).get());
    m_results->setGrowStep(growStep);
    for (int i = 0; i < vertices.count(); ++i) {
        vertices.setAlpha(i, startAlpha);
        // Records supplied beforehand go first: with 4 of them for 6 vertices, only vertices 4 and
        // 5 are computed.
        const GrVertex record = i < int(m_vertexRecords.size())
                                    ? m_vertexRecords[i]
                                    : getVertexRecord(vertices.getPoint2D(i));
        if (!hasOwnLayout(record))
            return false;
        m_results->setVertex(i, record, false);
    }
    return true;
}

bool ApproxStruct::hasOwnLayout(const GrVertex &record) const
{
    const GrVertexLayout &layout = record.layout();
    if (layout.mode == vertexMode && layout.dimension == vertexDim)
        return true;
    std::cout << "Vertex-Fehler: G.mode vertexmode G.dim vertexdim " << layout.mode << ' '
              << vertexMode << ' ' << layout.dimension << ' ' << vertexDim << std::endl;
    return false;
}

/// Around its loop; the vertex itself when no other one is inserted.
int ApproxStruct::findInsertedNeighbour(int vertex, int direction) const
{
    const auto isOfLoop = [&](int other) {
        return other >= 0 && other < int(m_borderVertices.size())
               && m_borderVertices[other].loop == m_borderVertices[vertex].loop;
    };
    // A loop must be an unbroken run of numbers. At its end the search jumps to the other end: in
    // a loop of 4 to 7, going forward from 7 leads to 4. Stepping before testing lets the search
    // leave the vertex it starts from.
    int other = vertex;
    do {
        if (isOfLoop(other + direction)) {
            other += direction;
        } else {
            while (isOfLoop(other - direction))
                other -= direction;
        }
    } while (other != vertex && !m_borderVertices[other].isInserted);
    return other;
}

int ApproxStruct::insertEdgeVertex(int vertex, ConstrDelMesh2D &mesh, MeshElList &added)
{
    const char *where = "ApproxStruct::insertEdgeVertex";
    if (vertex < 0 || vertex >= int(m_borderVertices.size()))
        return -1;
    if (m_borderVertices[vertex].isInserted) {
        LumError(4, where, "Point already inserted!");
        return -1;
    }
    // Both searches meet in the same vertex if the loop has fewer than two inserted ones; there is
    // then no edge to split.
    const int before = findInsertedNeighbour(vertex, -1), behind = findInsertedNeighbour(vertex, 1);
    if (before == behind)
        return -1;

    const int result = mesh.replaceEdge(before, vertex, behind, &added);
    // After a failure the vertex still counts as waiting, but its queue item is used up, so this
    // run does not try it again.
    m_borderVertices[vertex].isInserted = result > 0;
    if (result <= 0)
        LumError(4, where, "Point not inserted!");
    return result;
}

Ref<ConstrDelMesh2D> ApproxStruct::adaptPolygon(PolygonalDomain2D &polygon)
{
    auto mesh = polygon.triangulate(Tr2D::CounterClockwise, PolygonalDomain2D::FrontOnMatrix);
    if (mesh) {
        mesh->buildQuadtreeGridFromBounds(mesh->usualCellsPerSide);
        refineBorder(*mesh);
    }
    return mesh;
}

// Consecutive numbers in the outline form an edge, and a negative one separates outlines. A point
// within 1e-5 of an end moves that end instead of adding a vertex. After an insertion the new
// vertex becomes the start, so the next point splits the rest of the edge: on edge 3 to 7, a first
// point stored as vertex 20 leaves 20 to 7. This is why the points must come in order from the
// start.
MeshElList ApproxStruct::refineBorder(ConstrDelMesh2D &mesh)
{
    const double sameVertex = 1e-5;
    GrVertexArray &vertices = mesh.makeVertexArray();
    const std::vector<int> outlines = mesh.getBorderIndices(); // the elements will be replaced
    for (std::size_t i = 1; i < outlines.size(); ++i) {
        int start = outlines[i - 1];
        const int end = outlines[i];
        if (start < 0 || end < 0)
            continue;
        for (const P2D &p : splitBorderEdge({mesh.getPoint2D(start), mesh.getPoint2D(end)})) {
            if (distance(p, mesh.getPoint2D(start)) <= sameVertex)
                vertices.setPoint(start, p);
            else if (distance(p, mesh.getPoint2D(end)) <= sameVertex)
                vertices.setPoint(end, p);
            else if (vertices.AddVert(p) && mesh.replaceEdge(end, vertices.count() - 1, start) > 0)
                start = vertices.count() - 1;
        }
    }
    return mesh.getBorderElList();
}

Ref<GrVertexArray> ApproxStruct::makeResultArray(const Mesh2D &polygon) const
{
    auto records = makeRef<GrVertexArray>(polygon.getNumVertices(), vertexMode, vertexDim);
    for (int i = 0; i < records->count(); ++i)
        records->setVertex(i, getVertexRecord(polygon.getPoint2D(i)), false);
    return records;
}

// An error of 0 is not queued, so without an override only border vertices are inserted.
double ApproxStruct::getMax(MeshEl &, P2D &, GrVertex &)
{
    std::cout << "ApproxStruct::getMax - virtual function" << std::endl;
    return 0;
}

P2D ApproxStruct::getMaxFlip()
{
    std::cout << "ApproxStruct::getMaxFlip -- virtual , non implemented" << std::endl;
    return {};
}

// An override must set m_mesh to a mesh with a vertex array; otherwise approximate() returns
// false.
void ApproxStruct::initializeAdapMesh()
{
    if (!m_mesh)
        std::cout << "ApproxStruct::initializeAdapMesh -- NULL - Pointer" << std::endl;
}

void ApproxStruct::setMesh(ConstrDelMesh2D *mesh, GrVertexArray *results)
{
    m_mesh = Ref<ConstrDelMesh2D>::share(mesh);
    m_results = Ref<GrVertexArray>::share(results);
}

// Weight z belongs to corner 2, which lies opposite edge 0, hence the order z, x, y. Weights of
// (0.5, 0.5, 0) put the point on edge 0, and it is barred if that is a border. The second test
// takes the point as stored, which may lie on or beyond a border that the exact one does not
// touch.
bool ApproxStruct::isBarred(const P2D &p, MeshEl &triangle) const
{
    if (m_borderVertices.empty())
        return false;
    const V3D weights = m_mesh->getTriangle(triangle).Bary(p);
    const double weightOpposite[] = {weights.z, weights.x, weights.y};
    for (int edge = 0; edge < 3; ++edge) {
        if (std::abs(weightOpposite[edge]) < baseEpsilon
            && triangle.getNeighbourInfo(edge).isBorder())
            return true;
    }
    const auto [element, edge, kind] = m_mesh->getSurroundingEl(asStored(p), &triangle);
    return kind == MeshLocation::Outside
           || (kind == MeshLocation::OnEdge && element->getNeighbourInfo(edge).isBorder());
}

// Has to be called before getError() or getErrorAt(), which measure in this copy and not in the
// mesh.
void ApproxStruct::loadTriangle(const MeshEl &triangle)
{
    const auto record = [&](int corner) {
        return m_results->getVertex(triangle.getVertex(corner));
    };
    m_triangle = {m_mesh->getTriangle(triangle), {record(0), record(1), record(2)}};
}

// Points on an edge still count as inside. Weights that sum to 1 have a positive maximum, so the
// second test catches only unusable ones, such as three zeros.
double ApproxStruct::getError(const P2D &p, const GrVertex &exact)
{
    const V3D weights = m_triangle.plane.Bary(p);
    return weights.minComponent() < -baseEpsilon || weights.maxComponent() <= 0
               ? -1
               : getErrorAt(weights, exact);
}

// Suppose weights (0.5, 0.5, 0) give the flat point (0.5, 0, 0) while the exact one is (0.25, 0,
// 0) on the same edge: ToTriangle finds 0, AtSameParameters 0.25.
double ApproxStruct::getErrorAt(const V3D &weights, const GrVertex &exact) const
{
    const auto &[a, b, c] = m_triangle.records;
    if (m_errorMode == ByAttributes)
        return compareRecords(AffinComb(a, b, c, weights), exact);
    if (m_errorMode == ToTriangle)
        return m_triangle.space.distance(exact.getPoint());
    // Not the space triangle's own: one without area changes the order of its corners.
    const V3D flat = weights.x * V3D(a.getPoint()) + weights.y * V3D(b.getPoint())
                     + weights.z * V3D(c.getPoint());
    return distance(exact.getPoint(), P3D(flat));
}
