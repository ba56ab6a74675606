/*
 * Refines a mesh until its circumradii are small enough or a vertex limit is reached. The triangle
 * with the largest radius leaves a queue, and a walk from it looks for its circumcentre: where the
 * walk arrives, the centre becomes a vertex; where an edge ends it, that edge is split and free
 * vertices crowding the split are removed. Every successful change leaves its new and deleted
 * triangles in two shared lists, which bring the queue up to date before the mesh may be
 * compacted. A triangle that allows no change is not queued again, so it can't hold up the loop.
 */
#include "geometry/triangulation/ConstrDelMesh2D.h"

#include "geometry/Counting.h"
#include "geometry/containers/AVLTree.h"
#include "geometry/containers/PtrQueue.h"

#include <deque>
#include <unordered_map>

namespace {

/// The triangles whose circumradius is too large, the largest first.
class LargeTriangles
{
public:
    LargeTriangles(const Mesh2D &mesh, double maxRadius) : m_mesh(mesh), m_maxRadius(maxRadius) {}

    void add(const MeshElList &triangles)
    {
        for (MeshEl *triangle : triangles) {
            const Record record = measure(triangle);
            // Written as a negation so that a radius that is not a number is turned away too; it
            // would upset the order of the tree.
            if (!(record.radius > m_maxRadius) || m_tree.find(record))
                continue;
            // The tree holds pointers to the records. A deque doesn't move its elements when it
            // grows at the end, and records that have left the tree are used again.
            Record *stored = m_spare.isEmpty() ? &m_records.emplace_back() : m_spare.takeFirst();
            *stored = record;
            m_tree.insert(stored);
        }
    }

    // Finds a record by measuring the triangle again, so a deleted triangle must still have its
    // vertices, and these must not have moved. Triangles that were never large enough are passed
    // over.
    void remove(const MeshElList &triangles)
    {
        for (MeshEl *triangle : triangles)
            take(m_tree.find(measure(triangle)));
    }

    MeshEl *takeLargest() { return take(m_tree.first()); } ///< null when there is none

private:
    struct Record
    {
        double radius = 0;
        MeshEl *triangle = nullptr;
        std::array<int, 3> vertices{}; ///< for an order among equals that is the same in every run
    };

    static int compare(const Record &a, const Record &b)
    {
        if (a.radius != b.radius)
            return a.radius > b.radius ? -1 : 1;
        // Gives -1, 0 or 1. The triangle's address plays no part, so two triangles with equal
        // radii and the same vertices in the same order count as one record.
        return a.vertices < b.vertices ? -1 : a.vertices != b.vertices;
    }

    Record measure(MeshEl *t) const
    {
        return {m_mesh.getTriangle(*t).circumradius(),
                t,
                {t->getVertex(0), t->getVertex(1), t->getVertex(2)}};
    }

    MeshEl *take(Record *record)
    {
        if (!record)
            return nullptr;
        m_tree.remove(*record);
        m_spare.append(record);
        // The record is spare by now but keeps its contents until add() next uses it.
        return record->triangle;
    }

    const Mesh2D &m_mesh;
    const double m_maxRadius;
    std::deque<Record> m_records;
    PtrQueue<Record> m_spare;
    AVLTree<Record> m_tree{compare};
};

/// The points at which an edge is split, and the length of its parts.
struct EdgeSplit
{
    std::vector<P2D> points;
    double partLength;

    double distanceTo(const P2D &p) const
    {
        return std::min(distance(p, points.front()), distance(p, points.back()));
    }
};

/// Spreads from the new triangles of a split over the edges that have an end near it. Where it
/// closes around a vertex, that one is near.
struct Neighbourhood
{
    std::vector<int> nearVertices;
    std::vector<Segment2D> obstacles; ///< border and constrained edges

    Neighbourhood(const Mesh2D &mesh, const MeshElList &start, const EdgeSplit &split)
    {
        // Serves both as the set of triangles reached and as their order.
        std::unordered_map<const MeshEl *, std::size_t> rank; // in the order of reaching
        for (const MeshEl *triangle : start)
            rank.emplace(triangle, rank.size());
        std::vector<NeighbourInfo> front;
        for (const MeshEl *triangle : start) {
            for (int edge = 0; edge < 3; ++edge) {
                const NeighbourInfo info = triangle->getNeighbourInfo(edge);
                if (!info.isBorder() && !rank.count(info.element))
                    front.push_back(info);
            }
        }

        const auto isNear = [&](int vertex) {
            return split.distanceTo(mesh.getPoint2D(vertex)) < split.partLength;
        };
        while (!front.empty()) {
            const NeighbourInfo info = front.back();
            front.pop_back();
            // A constrained edge is noted as an obstacle, yet the spread goes on across it; the
            // border is what ends it.
            if (info.element && (info.element->border || info.flag))
                obstacles.emplace_back(mesh.getPoint2D(info.startVertex()),
                                       mesh.getPoint2D(info.endVertex()));
            if (info.isBorder())
                continue;
            const MeshEl &triangle = *info.element;
            if (!rank.emplace(&triangle, rank.size()).second) {
                // Two triangles that have both been reached can meet across their common edge from
                // either side. Comparing the ranks lets one of the two directions count, so the
                // vertex is not noted for both.
                if (rank[&triangle] > rank[triangle.getNeighbour(info.edge)])
                    nearVertices.push_back(info.endVertex());
                continue;
            }
            for (int edge : {triangle.after(info.edge), triangle.before(info.edge)}) {
                if (isNear(triangle.getVertex(edge))
                    || isNear(triangle.getVertex(triangle.after(edge))))
                    front.push_back(triangle.getNeighbourInfo(edge));
            }
        }
    }

    // A single obstacle must cut off the view of both the first and the last point. Two obstacles
    // that block one point each don't hide the vertex.
    bool hides(const P2D &p, const EdgeSplit &split) const
    {
        return std::any_of(obstacles.begin(), obstacles.end(), [&](const Segment2D &obstacle) {
            return obstacle.intersects({p, split.points.front()})
                   && obstacle.intersects({p, split.points.back()});
        });
    }
};

} // namespace

class ConstrDelMesh2D::Refinement
{
public:
    Refinement(ConstrDelMesh2D &mesh, double maxRadius)
        : m_mesh(mesh), m_maxRadius(maxRadius), m_large(mesh, maxRadius)
    {
    }

    void run()
    {
        const MeshElList triangles = liveElements(m_mesh.m_meshEls);
        // The allowance comes on top of the vertices that are there already.
        const int vertexLimit = m_mesh.getNumVertices() + allowedVertices(triangles);
        m_large.add(triangles);
        while (MeshEl *triangle =
                   m_mesh.getNumVertices() < vertexLimit ? m_large.takeLargest() : nullptr) {
            // Rounding comes before the walk, so that the location is found for the same point
            // that is later added as a vertex.
            const P2D centre = asStored(m_mesh.getTriangle(*triangle).circumcentre());
            const MeshLocation location = m_mesh.walk(centre, triangle, true);
            if (location.kind != MeshLocation::Outside)
                insert({centre}, location);
            else if (location.element)
                splitEdge({location.element, location.index}, triangle);
            m_mesh.compactWhenDue();
        }
    }

private:
    int allowedVertices(const MeshElList &triangles) const
    {
        double needed = 0;
        for (const MeshEl *triangle : triangles) {
            const BBox2D box(m_mesh.getTriangle(*triangle));
            // A right triangle with legs of 10 and a radius of 1 needs 1 + 20 + 50 = 71, which
            // allows 1000 + 710 = 1710 new vertices. The term for width and height keeps long
            // slivers, which have hardly any area, from getting too few.
            needed += 1 + (box.width() + box.height()) / m_maxRadius
                      + std::abs(m_mesh.getSignedArea(*triangle)) / (m_maxRadius * m_maxRadius);
        }
        return truncateWithin(1000 + 10 * needed, 0, maxGridCells / 2);
    }

    bool insert(const std::vector<P2D> &points, const MeshLocation &location)
    {
        // The number that the first point will have. The cavity is filled before the points are
        // added, so a failure leaves no unused vertices behind.
        const int first = m_mesh.getNumVertices();
        const bool isInserted =
            points.size() == 1 ? m_mesh.fillCavityListed(
                first, m_mesh.computeCavity(points[0], location), &m_added, &m_removed)
                               : m_mesh.fillEdgeCavity(points, {first, first + 1},
                                                       m_mesh.computeEdgeCavity(points, location),
                                                       &m_added, &m_removed);
        if (!isInserted)
            return false;
        for (const P2D &p : points) {
            m_mesh.m_vertexArray->AddVert(p);
            m_mesh.fileVertex(m_mesh.getNumVertices() - 1);
        }
        // Must follow the adding of the points, because the queue measures the new triangles by
        // their coordinates.
        noteChange();
        return true;
    }

    void noteChange()
    {
        // Removal comes first. Otherwise a new triangle equal to a deleted one would be skipped as
        // already present, and its record would then be removed.
        m_large.remove(m_removed);
        m_large.add(m_added);
    }

    /// \a beyond is the edge that lies between the \a cause and its circumcentre.
    void splitEdge(const NeighbourInfo &beyond, MeshEl *cause)
    {
        const P2D a = m_mesh.getPoint2D(beyond.startVertex()),
                  b = m_mesh.getPoint2D(beyond.endVertex());
        const NeighbourInfo near = beyond.element->getNeighbourInfo(beyond.edge);
        const MeshLocation location{near.element, near.edge, MeshLocation::OnEdge};
        const double length = distance(a, b);
        const auto along = [&](double share) { return asStored(interpolate(b, share, a)); };

        EdgeSplit split{{along(2.0 / 3), along(1.0 / 3)}, length / 3};
        // For a radius of 1 this holds from about 3.46 up to 4. An edge of 3.6 becomes three parts
        // of 1.2 rather than two of 1.8.
        const bool suitsThirds =
            length >= 2 * std::sqrt(3.0) * m_maxRadius && length < 4 * m_maxRadius;
        if (!suitsThirds || !insert(split.points, location)) {
            split = {{along(0.5)}, length / 2};
            // An edge so short that its rounded middle falls on an end can't be split. The cause
            // has left the queue already and stays out.
            if (split.points[0] == a || split.points[0] == b || !insert(split.points, location))
                return;
        }
        // The cause was taken from the queue, but a split that spares it leaves its radius too
        // large, so it has to come up again.
        if (!cause->deleted) {
            MeshElList stillLarge;
            stillLarge.append(cause);
            m_large.add(stillLarge);
        }
        removeVerticesNear(split);
    }

    /// Neither on the border nor on a constrained edge.
    bool isFree(int vertex) const
    {
        MeshElList star;
        if (m_mesh.indexedElement(vertex))
            m_mesh.getMeshElsAtVertex(star, vertex);
        // An empty star means that the vertex is no longer in the mesh, as when an earlier removal
        // took it. One spoke per triangle is enough: around an inner vertex these are all the
        // spokes, and on the border one of them is a border edge.
        return !star.isEmpty()
               && std::none_of(star.begin(), star.end(), [&](const MeshEl *triangle) {
                      const NeighbourInfo spoke =
                          triangle->getNeighbourInfo(triangle->findVertex(vertex));
                      return spoke.isBorder() || spoke.flag;
                  });
    }

    void removeVerticesNear(const EdgeSplit &split)
    {
        // Has to be collected before the loop, since removing a vertex overwrites the list of new
        // triangles that it starts from.
        const Neighbourhood around(m_mesh, m_added, split);
        for (auto vertex = around.nearVertices.rbegin(); vertex != around.nearVertices.rend();
             ++vertex) {
            if (isFree(*vertex) && !around.hides(m_mesh.getPoint2D(*vertex), split)
                && m_mesh.removePoint(*vertex, &m_added, &m_removed) == 1)
                noteChange();
        }
    }

    ConstrDelMesh2D &m_mesh;
    const double m_maxRadius;
    LargeTriangles m_large;
    MeshElList m_added, m_removed; ///< by the last change
};

void ConstrDelMesh2D::refine(double maxRadius)
{
    // The negated test also refuses a radius that is not a number.
    if (!(maxRadius > 0) || !m_vertexArray)
        return;
    // isFree() looks vertices up in this index.
    buildVertexIndex();
    compactPeriod = 200;
    Refinement(*this, maxRadius).run();
    compact();
}
