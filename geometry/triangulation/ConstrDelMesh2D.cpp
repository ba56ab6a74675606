/*
 * Triangulates the region between closed loops and can later move its border. The vertices go in
 * first as a Delaunay mesh, the loop edges are then inserted one by one, and a sweep over the
 * triangles' centroids decides by odd or even crossings which triangles go. Replacing a border
 * edge is a separate path: a vertex outside is joined to the edge directly, while a vertex inside
 * is inserted, connected to both ends, and the triangles between the old edge and the new path are
 * flooded and cut off. Both paths clear exactWalk once the outline may have stopped being convex.
 */
#include "geometry/triangulation/ConstrDelMesh2D.h"

#include "base/LumError.h"

#include <map>

namespace {

constexpr const char *inReplaceEdge = "ConstrDelMesh2D::replaceEdge()";

/// Counts the edges of loops to the right of points, which must come in the order of their y.
class CrossingSweep
{
public:
    CrossingSweep(const GrVertexArray &vertices, const MeshElList &loops)
    {
        const auto isVertex = [&](int vertex) { return vertex >= 0 && vertex < vertices.count(); };
        for (const MeshEl *loop : liveElements(loops)) {
            for (int i = 0; i < loop->getNumVertices(); ++i) {
                const int from = loop->getVertex(i), to = loop->getVertex(loop->after(i));
                const P2D a = vertices.getPoint2D(from), b = vertices.getPoint2D(to);
                if (isVertex(from) && isVertex(to) && std::abs(a.y - b.y) > 0)
                    m_waiting.push_back(a.y < b.y ? Edge{a, b} : Edge{b, a});
            }
        }
        // The lowest edge comes last, so that the sweep can take edges off the back as it rises.
        std::sort(m_waiting.begin(), m_waiting.end(),
                  [](const Edge &a, const Edge &b) { return a.lower.y > b.lower.y; });
    }

    /// An edge has its lower end, but not its upper one. Edges that are all but level count too:
    /// without them a loop would have gaps.
    int countCrossings(const P2D &p)
    {
        // In effect the edges are tested at the height p.y + baseEpsilon: the lower end must be
        // below it, the upper end must not. Where a loop climbs through a vertex at that height,
        // one of the two edges counts; at a peak neither does, and at a low point both do, so the
        // parity stays right.
        for (; !m_waiting.empty() && m_waiting.back().lower.y - p.y < baseEpsilon;
             m_waiting.pop_back())
            m_active.push_back(m_waiting.back());
        // An edge passed here is dropped for good. This is why the points must not come back down:
        // a lower one would miss edges that it still crosses.
        const auto isPassed = [&](const Edge &edge) { return edge.upper.y - p.y < baseEpsilon; };
        m_active.erase(std::remove_if(m_active.begin(), m_active.end(), isPassed), m_active.end());
        return int(std::count_if(m_active.begin(), m_active.end(), [&](const Edge &edge) {
            const V2D way = edge.upper - edge.lower;
            // The share is measured down from the upper end. For an edge from (0, 0) to (4, 2) and
            // p.y = 0.5 it is 1.5 / 2 = 0.75, and the crossing lies at x = 4 - 4 * 0.75 = 1. An
            // edge becomes active slightly before p reaches its lower end, and the limit of 1 then
            // keeps the crossing from sliding off that end. The divisor is above zero because
            // level edges were left out.
            const double share = std::min((edge.upper.y - p.y) / way.y, 1.0);
            return edge.upper.x - way.x * share - p.x > baseEpsilon;
        }));
    }

private:
    struct Edge
    {
        P2D lower, upper;
    };

    std::vector<Edge> m_waiting, m_active;
};

} // namespace

ConstrDelMesh2D::ConstrDelMesh2D(const P2D &a, const P2D &b, int rows, int columns,
                                 Tr2D::Orientation wanted)
    : DelaunayMesh2D(a, b, rows, columns, wanted)
{
    for (MeshEl *outline : m_borderEls) {
        for (int i = 0; i < outline->getNumVertices(); ++i)
            outline->setNeighbourFlagLinked(i, 1);
    }
}

bool ConstrDelMesh2D::insertLoops(const GrVertexArray &vertices, const MeshElList &loops)
{
    if (!insert(vertices))
        return false;
    // standIn() needs the index to tell which vertices have got into the mesh.
    buildVertexIndex();
    const auto standIn = [&](int vertex) { // a repeated point is there under another number
        const MeshLocation twin =
            indexedElement(vertex) ? MeshLocation() : getSurroundingEl(getPoint2D(vertex));
        return twin.kind == MeshLocation::OnVertex ? twin.element->getVertex(twin.index) : vertex;
    };
    // For 500 vertices this gives 11,000. The test runs before an edge is inserted, so one edge
    // can still carry the count past the limit.
    const int vertexLimit = 2 * vertices.count() + 10'000; // each crossing is a new one
    for (const MeshEl *loop : liveElements(loops)) {
        for (int i = 0; i < loop->getNumVertices(); ++i) {
            if (getNumVertices() > vertexLimit) {
                LumError(4, "ConstrDelMesh2D::insertLoops()", "Possibly intersection found");
                return false;
            }
            if (!insertEdge(standIn(loop->getVertex(i)), standIn(loop->getVertex(loop->after(i)))))
                return false; // triangles would reach across the loop
        }
    }
    compact();
    sift(vertices, loops, 0);
    return true;
}

// One point can speak for a whole triangle as long as the loops' edges are edges of the mesh,
// since no triangle then reaches across a loop. That is why insertLoops() calls this last.
void ConstrDelMesh2D::sift(const GrVertexArray &vertices, const MeshElList &loops, int parity)
{
    std::vector<std::pair<P2D, MeshEl *>> centroids;
    for (MeshEl *triangle : liveElements(m_meshEls))
        centroids.emplace_back(getTriangle(*triangle).centroid(), triangle);
    std::stable_sort(centroids.begin(), centroids.end(),
                     [](const auto &a, const auto &b) { return a.first.y < b.first.y; });

    CrossingSweep sweep(vertices, loops);
    MeshElList outside;
    for (const auto &[centroid, triangle] : centroids) {
        // With parity 0 and a hole within an outline, a centroid in the hole has an even count,
        // such as 2, and its triangle goes; between the two loops the count is odd and the
        // triangle stays. A parity of 1 turns this round.
        if ((parity + sweep.countCrossings(centroid)) % 2 == 0)
            outside.append(triangle);
    }
    exactWalk = false;
    if (outside.isEmpty())
        return;
    removeMeshEls(&outside, Delete);
    establishNeighbourInfos(0);
    forgetUnusedVertices();
}

/// As it runs in the border element; nothing, with a report, when there is no such edge.
NeighbourInfo ConstrDelMesh2D::findBorderEdge(int from, int to) const
{
    const MeshLocation start = findVertex(from, nullptr);
    if (!start.element) {
        LumError(4, inReplaceEdge, "Vertex %d does not belong to triangulation", from);
        return {};
    }
    // Turns around the vertex from one element to the next. Each step enters an element across a
    // spoke, which runs towards the vertex there, so startVertex() is the far end of the spoke.
    // Coming back to the first element ends the turn, and its last spoke is still checked below.
    NeighbourInfo edge = start.element->getNeighbourInfo(start.index);
    while (edge.element && edge.startVertex() != to && edge.element != start.element)
        edge = edge.element->getNeighbourInfo(edge.element->after(edge.edge));
    if (!edge.element || edge.startVertex() != to) {
        LumError(4, inReplaceEdge, "Edge (%d, %d) not found", from, to);
        return {};
    }
    // The turn may have met the edge from either side; this crosses over to the other one.
    if (!edge.element->border)
        edge = edge.element->getNeighbourInfo(edge.edge);
    if (!edge.element->border) {
        LumError(4, inReplaceEdge, "Edge (%d, %d) is not on border", from, to);
        return {};
    }
    return edge;
}

/// Takes the triangles between the border edge and the edges along from, vertex, to out of the
/// mesh.
bool ConstrDelMesh2D::cutOffBorderEdge(int from, int vertex, int to)
{
    const NeighbourInfo old = findBorderEdge(from, to);
    if (!old.element)
        return false;
    const Segment2D path[] = {{getPoint2D(from), getPoint2D(vertex)},
                              {getPoint2D(vertex), getPoint2D(to)}};
    // Both ends must lie on the same leg. A leg that is broken up by vertices lying on it is thus
    // recognised piece by piece.
    const auto isOnPath = [&](const NeighbourInfo &edge) {
        return std::any_of(path, path + 2, [&](const Segment2D &leg) {
            return leg.contains(getPoint2D(edge.startVertex()))
                   && leg.contains(getPoint2D(edge.endVertex()));
        });
    };

    MeshElList cut;
    // Say the border edge runs from 7 to 4 and the new vertex is 9. The pieces are then filed
    // under 7 and 9, and following them from 7 gives the border edges 7 to 9 and 9 to 4.
    std::map<int, NeighbourInfo> pathEdges; // by the vertex at which the border will start them
    std::vector<NeighbourInfo> front = {old.element->getNeighbourInfo(old.edge)};
    // Floods the triangles from the old edge until the path stops it on all sides. Meeting the
    // border means that the flood has got round the path or that the path itself runs along the
    // border; the front is then left unfinished, which makes the call fail further down.
    while (!front.empty() && !front.back().isBorder()) {
        const NeighbourInfo info = front.back();
        front.pop_back();
        if (isOnPath(info)) {
            pathEdges[info.endVertex()] = info;
        } else if (info.element->mark > 0) {
            LumError(4, inReplaceEdge,
                     "Vertex becomes outside vertex and will be removed from topology");
        } else {
            info.element->mark = 1;
            cut.append(info.element);
            front.push_back(info.element->getNeighbourInfo(info.element->before(info.edge)));
            front.push_back(info.element->getNeighbourInfo(info.element->after(info.edge)));
        }
    }
    // The marks must be cleared before the early return below, or a later flood would take these
    // triangles for visited.
    for (MeshEl *triangle : cut)
        triangle->mark = 0;

    std::vector<BorderEdge> edges;
    int reached = old.startVertex();
    // Extracting the pieces uses each of them once, so the chain ends even if the path is broken.
    while (const auto next = pathEdges.extract(reached)) {
        edges.push_back({reached, next.mapped()});
        reached = next.mapped().startVertex();
    }
    // Up to here the mesh is unchanged, so failing leaves it whole.
    if (!front.empty() || reached != old.endVertex())
        return false; // the path does not close off a piece of the mesh
    if (edges.size() > 2)
        LumError(4, inReplaceEdge, "Inner vertex becomes a border vertex!");

    Cavity gap;
    gap.border = old.element;
    // The first and last edge are the same: just this one edge of the border gives way to the
    // path.
    gap.borderFirst = gap.borderLast = old.edge;
    replaceBorderEdges(gap, std::move(edges));
    removeMeshEls(&cut, MarkOnly);
    exactWalk = false;
    if (m_vertexIndex)
        forgetUnusedVertices();
    return true;
}

int ConstrDelMesh2D::moveBorderInwards(int from, int vertex, int to, const MeshLocation &location,
                                       MeshElList &added)
{
    if (!fillCavityListed(vertex, computeCavity(getPoint2D(vertex), location), &added, nullptr)) {
        LumError(4, inReplaceEdge, "Cannot insert edge, error while inserting start point");
        return -1;
    }
    fileVertex(vertex);

    bool hasPath = true;
    // The second leg is tried even if the first has failed, so that both failures are reported.
    // The vertex then stays in the mesh, but nothing is cut off and the result is 0.
    for (const auto &[start, end] : {std::pair(from, vertex), {vertex, to}}) {
        MeshElList made;
        if (!insertEdge(start, end, &made)) {
            LumError(4, inReplaceEdge, "Cannot insert edge from %d to %d", start, end);
            hasPath = false;
        }
        added.appendAll(made);
    }
    return hasPath && cutOffBorderEdge(from, vertex, to);
}

int ConstrDelMesh2D::replaceEdge(int from, int vertex, int to, MeshElList *added, int region)
{
    if (added)
        added->clear();
    const P2D p = getPoint2D(vertex);
    if (vertex < 0 || vertex >= getNumVertices() || p == getPoint2D(from) || p == getPoint2D(to)) {
        LumError(4, inReplaceEdge, "Cannot insert new vertex %d because it is coincident", vertex);
        return -1;
    }
    const NeighbourInfo edge = findBorderEdge(from, to);
    if (!edge.element)
        return -1;

    MeshEl *triangle = edge.element->getNeighbour(edge.edge);
    const MeshLocation location =
        circleTest(*triangle, p) ? MeshLocation() : getSurroundingEl(p, triangle);
    MeshElList made;
    int result = 0;
    if (location.kind != MeshLocation::Outside) {
        result = moveBorderInwards(from, vertex, to, location, made);
    } else {
        // Treats the border edge as split by the vertex, which joins the vertex to both ends of
        // the edge.
        const Cavity cavity = computeCavity(p, {edge.element, edge.edge, MeshLocation::SplitEdge});
        result = fillCavityListed(vertex, cavity, &made, nullptr);
        if (result) {
            fileVertex(vertex);
            exactWalk = false; // it need not be convex any more
        }
    }
    for (MeshEl *element : made)
        element->region = std::int16_t(region);
    // Inserting the second leg or cutting off the border can delete triangles that were listed
    // before, so the caller gets just the live ones.
    if (added)
        *added = liveElements(made);
    return result;
}
