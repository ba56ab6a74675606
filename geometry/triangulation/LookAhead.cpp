/*
 * Runs many searches through a mesh in step, so that the memory each needs is requested before any
 * of them reads it. spread() drives the rounds: it takes the visits that the last round entered,
 * requests their vertices, and then calls a step that may enter neighbours for the next round. The
 * two public functions differ only in that step; one follows a single path towards each point, the
 * other fans out over circumcircles.
 */
#include "geometry/triangulation/LookAhead.h"

#include "geometry/Prefetch.h"
#include "geometry/mesh/Mesh2D.h"

namespace {

/// A triangle that is entered through an edge on behalf of a point.
struct Visit
{
    int point;
    NeighbourInfo entry;
};

/// The corners of a triangle, from the point.
using Corners = std::array<V2D, 3>;

void enter(std::vector<Visit> &visits, int point, const NeighbourInfo &entry)
{
    // An edge without a neighbour ends the search there.
    if (!entry.element)
        return;
    prefetch(entry.element, sizeof(MeshEl3));
    visits.push_back({point, entry});
}

/// Calls \a step for all visits, then for those that it has added, and so on.
template <class Step>
void spread(const Mesh2D &mesh, const std::vector<P2D> &points, const MeshElList &starts,
            int maxRounds, Step step)
{
    const GrVertexArray &vertices = *mesh.getVertexArray();
    std::vector<Visit> visits, next;
    // Edge -1 matches no real edge, so a start counts as entered from nowhere. The list is read
    // only here, which lets a step change it later.
    for (int i = 0; i < starts.count(); ++i)
        enter(next, i, {starts[i], -1});
    for (int round = 0; round < maxRounds && !next.empty(); ++round) {
        visits.swap(next);
        next.clear();
        // A loop of its own, so that all vertices are on their way before the next loop reads the
        // first.
        for (const Visit &visit : visits) {
            for (int i = 0; i < 3; ++i)
                prefetch(vertices.data()
                         + visit.entry.element->getVertex(i) * vertices.layout().recordLength);
        }
        for (const Visit &visit : visits) {
            const MeshEl &triangle = *visit.entry.element;
            const auto corner = [&](int i) {
                return vertices.getPoint2D(triangle.getVertex(i)) - points[visit.point];
            };
            // Border elements and deleted ones lead no further.
            if (!triangle.border && !triangle.deleted)
                step(visit, Corners{corner(0), corner(1), corner(2)}, next);
        }
    }
}

int senseOf(const Mesh2D &mesh)
{
    return mesh.orientation == Tr2D::Clockwise ? -1 : 1;
}

} // namespace

void walkSideBySide(const Mesh2D &mesh, const std::vector<P2D> &points, MeshElList &triangles)
{
    const int maxSteps = 20, sense = senseOf(mesh);
    const auto step = [&](const Visit &visit, const Corners &corners, std::vector<Visit> &next) {
        MeshEl &triangle = *visit.entry.element;
        // Noted at each step, so that a walk that runs into a border or out of steps leaves the
        // last triangle it reached.
        triangles.setAt(visit.point, &triangle);
        for (int edge = 0; edge < 3; ++edge) {
            // The corners are relative to the point, so the product is negative when the point
            // lies beyond this edge. The walk crosses the first such edge; if there is none, it
            // has arrived.
            if (sense * cross(corners[edge], corners[triangle.after(edge)]) < 0)
                return enter(next, visit.point, triangle.getNeighbourInfo(edge));
        }
    };
    spread(mesh, points, triangles, maxSteps, step);
}

void prefetchCavities(const Mesh2D &mesh, const std::vector<P2D> &points, const MeshElList &starts)
{
    // Triangles met on two ways are visited twice, and this limit bounds the growth. A point has
    // at most 1 + 3 + 6 + 12 + 24 + 48 = 94 visits.
    const int maxRings = 6, sense = senseOf(mesh);
    const auto step = [&](const Visit &visit, const Corners &corners, std::vector<Visit> &next) {
        const auto &[a, b, c] = corners;
        // The in-circle determinant with the point as origin. For (1,0), (0,1), (-1,0),
        // counter-clockwise around the point, it is 1 + 0 + 1 = 2, so the point is inside.
        const double depthInCircle =
            sense * (dot(a, a) * cross(b, c) + dot(b, b) * cross(c, a) + dot(c, c) * cross(a, b));
        for (int edge = 0; edge < 3 && depthInCircle > 0; ++edge) {
            // Going back through the entry edge would only repeat the triangle just left.
            if (edge != visit.entry.edge)
                enter(next, visit.point, visit.entry.element->getNeighbourInfo(edge));
        }
    };
    spread(mesh, points, starts, maxRings, step);
}
