/*
 * Forces segments into the triangulation as constrained edges, and splits an existing edge at
 * several points at once. insertEdge() hands its segment to an EdgeInsertion, which works off a
 * stack of pieces: a piece along an edge just flags it, one that crosses triangles gathers them as
 * a channel for fillChannel(), and one that meets a constrained edge is split there. Edge
 * splitting takes two calls, computeEdgeCavity() and then fillEdgeCavity() with its result, and
 * the mesh must not change in between. Both fillers plan all new triangles before they replace
 * any.
 */
#include "geometry/triangulation/DelaunayMesh2D.h"

#include "base/LumError.h"
#include "geometry/triangulation/HoleFiller.h"

#include <set>

namespace {

// Returns false, so that a caller can report and fail in one expression.
bool failToInsertEdge(const char *message)
{
    LumError(4, "DelaunayMesh2D::insertEdge()", "%s", message);
    return false;
}

constexpr const char *crossesBorder = "Cannot insert edge, edge crosses border";
constexpr const char *badStartPoint = "Cannot insert edge, error while inserting start point";

std::set<const MeshEl *> toSet(const MeshElList &elements)
{
    return {elements.begin(), elements.end()};
}

/// The hole on one side of an edge that is split: a run of the cavity's outline, closed by the
/// pieces of the edge. An element of its own stands in for what lies beyond these.
class SideOfSplit
{
public:
    // The outline goes in first, then the pieces, which lead from its end back to its start and
    // close the hole. With the edge's two ends included, 5 vertices give 4 pieces. The filler is
    // given the address of m_beyond, so the object has to stay where it was built.
    SideOfSplit(const Mesh2D &mesh, const std::vector<NeighbourInfo> &outline,
                const std::vector<P2D> &points, const std::vector<int> &vertices,
                bool isConstrained)
        : m_beyond(int(vertices.size())), m_filler(mesh, HoleFiller::AlongOutline)
    {
        for (const NeighbourInfo &edge : outline)
            m_filler.addEdge(edge);
        for (int i = 0; i + 1 < int(vertices.size()); ++i) {
            m_beyond.setVertex(i, vertices[i]);
            // The position goes along with the piece, because its vertex may not be in the vertex
            // array yet.
            m_filler.addEdge({&m_beyond, i, isConstrained}, points[i]);
        }
        m_plan = m_filler.plan();
    }

    bool canFill() const { return m_plan.has_value(); }
    // Needs canFill() to be true, since the plan is used unchecked.
    const MeshElList &fill()
    {
        m_filler.fill(*m_plan);
        return m_filler.triangles();
    }
    // Filling links the new triangles to m_beyond, and the answer is read from there, so it is of
    // use only after fill().
    NeighbourInfo piece(int i) const
    {
        return m_beyond.getNeighbourInfo(i);
    } ///< in its new triangle

private:
    MeshElN m_beyond;
    HoleFiller m_filler;
    std::optional<HoleFiller::Plan> m_plan;
};

} // namespace

/// Forces a segment into the mesh, piece by piece. Nothing is compacted meanwhile.
class DelaunayMesh2D::EdgeInsertion
{
public:
    MeshElList added, removed;

    // Holds compacting off until the destructor restores the period. The lists gathered here keep
    // pointers to triangles over many steps, and some of these, such as removePoint(), would
    // otherwise compact when due.
    explicit EdgeInsertion(DelaunayMesh2D &mesh)
        : m_mesh(mesh), m_compactPeriod(std::exchange(mesh.compactPeriod, 0))
    {
    }
    ~EdgeInsertion() { m_mesh.compactPeriod = m_compactPeriod; }

    // Takes pieces from the back of a stack until none is left or one fails. When the segment from
    // 3 to 7 passes through vertex 5 and both parts are edges already, the first round flags 3-5
    // and pushes (5, 7), the second flags 5-7 and pushes (7, 7), and that empty piece ends it.
    bool run(int start, int end, MeshEl *atStart)
    {
        // Rounded crossings can keep bending the pieces into new crossings.
        int piecesLeft = 100 + 10 * m_mesh.m_meshEls.count();
        m_pieces = {{start, end}};
        bool isGood = true;
        while (isGood && !m_pieces.empty()) {
            const Piece piece = m_pieces.back();
            m_pieces.pop_back();
            // Only the first piece may use atStart: later ones can start at other vertices, and
            // the triangle may have been replaced by then.
            isGood = --piecesLeft > 0 ? insertPiece(piece, std::exchange(atStart, nullptr))
                                      : failToInsertEdge(badStartPoint);
        }
        // Vertices that were taken out of the way go back in even after a failure.
        for (int vertex : m_takenOut)
            isGood &= note(m_mesh.insert(vertex, &m_added, &m_removed) == vertex);
        return isGood;
    }

private:
    struct Piece
    {
        int start, end;
    };

    P2D point(int vertex) const { return m_mesh.getPoint2D(vertex); }

    // Moves the last step's lists into the totals and passes its result through. The step runs as
    // the argument, so its lists are filled before the body collects them.
    bool note(bool result)
    {
        added.appendAll(std::exchange(m_added, {}));
        removed.appendAll(std::exchange(m_removed, {}));
        return result;
    }

    // Deals with the part of the piece next to its start. An edge of the star that lies along it
    // is flagged; failing that, the triangle whose far edge it crosses opens a channel. What
    // remains is pushed as a new piece.
    bool insertPiece(const Piece &piece, MeshEl *atStart)
    {
        if (piece.start == piece.end)
            return true;
        const Segment2D segment(point(piece.start), point(piece.end));
        MeshElList star;
        m_mesh.getMeshElsAtVertex(star, piece.start, atStart);
        for (MeshEl *triangle : star) {
            // Edge i runs from corner i to the next one. The edge leaving the start therefore has
            // its other end at the corner after, and the arriving edge at the corner of its own
            // number.
            const int leaving = triangle->findVertex(piece.start),
                      arriving = triangle->before(leaving);
            for (const auto &[edge, corner] :
                 {std::pair(leaving, triangle->after(leaving)), {arriving, arriving}}) {
                const int vertex = triangle->getVertex(corner);
                if (vertex == piece.end || segment.contains(point(vertex))) {
                    triangle->setNeighbourFlagLinked(edge, 1);
                    m_pieces.push_back({vertex, piece.end});
                    return true;
                }
            }
        }
        for (MeshEl *triangle : star) {
            const NeighbourInfo opposite(triangle,
                                         triangle->after(triangle->findVertex(piece.start)));
            const int none = 0, touching = 2; // as the far edge of a sliver does at the start
            const int contact =
                segment.intersects({point(opposite.startVertex()), point(opposite.endVertex())});
            if (contact != none && contact != touching)
                return followChannel(piece, opposite);
        }
        LumError(1, "DelaunayMesh2D::insertEdge", "No intersection found");
        return false;
    }

    /// \a exit is the edge by which the piece leaves its first triangle.
    bool followChannel(const Piece &piece, NeighbourInfo exit)
    {
        const Line2D line(point(piece.start), point(piece.end));
        Cavity channel(Cavity::EdgeChannel);
        channel.elements.append(exit.element);
        channel.boundary = {exit.element->getNeighbourInfo(exit.element->after(exit.edge))};
        std::vector<NeighbourInfo> otherSide = {
            exit.element->getNeighbourInfo(exit.element->before(exit.edge))};
        for (;;) {
            const NeighbourInfo entry = exit.element->getNeighbourInfo(exit.edge);
            // The count keeps the walk finite: a channel longer than the mesh must be going in
            // circles.
            if (entry.isBorder() || channel.elements.count() > m_mesh.m_meshEls.count())
                return failToInsertEdge(crossesBorder);
            if (entry.flag)
                return splitAtCrossing(piece, exit);

            MeshEl &triangle = *entry.element;
            channel.elements.append(&triangle);
            const int toTip = triangle.after(entry.edge), fromTip = triangle.before(entry.edge);
            const int tip = triangle.getVertex(fromTip);
            // Below 0 the tip belongs to the run in channel.boundary, above 0 to otherSide, and at
            // 0 it closes both. The piece's end is given 0 outright, so that rounding can't put it
            // to one side.
            const int side = tip == piece.end ? 0 : line.side(point(tip)) * m_mesh.outerSide();
            if (side <= 0)
                channel.boundary.push_back(triangle.getNeighbourInfo(fromTip));
            if (side >= 0)
                otherSide.push_back(triangle.getNeighbourInfo(toTip));
            if (side == 0) {
                channel.splitStart = 0;
                channel.splitEnd = int(channel.boundary.size());
                // Both runs were collected from the start, so the second is appended backwards to
                // make one loop. With 3 edges in the first run and 2 in the second, the new edge
                // joins positions 0 and 3 of a loop of 5.
                channel.boundary.insert(channel.boundary.end(), otherSide.rbegin(),
                                        otherSide.rend());
                return replaceChannel(piece, channel, tip);
            }
            // The edge of this triangle that was not added to the outline is the one the piece
            // crosses next.
            exit = {&triangle, side < 0 ? toTip : fromTip};
        }
    }

    // An enclosed vertex has no place on the outline. If it has no constrained edge, it is
    // removed, the same piece is tried again, and run() puts the vertex back at the end. If it has
    // one, the channel is filled as it is.
    bool replaceChannel(const Piece &piece, const Cavity &channel, int reached)
    {
        const int enclosed = m_mesh.findChannelVertex(channel);
        if (enclosed < 0 || hasConstrainedEdge(enclosed)) {
            m_pieces.push_back({reached, piece.end});
            return note(m_mesh.fillChannel(channel, &m_added, &m_removed))
                   || failToInsertEdge(crossesBorder);
        }
        LumError(4, "DelaunayMesh2D::insertEdge",
                 "iai degenerated! Removing and reinserting point.");
        if (!note(m_mesh.removePoint(enclosed, &m_added, &m_removed) == 1))
            return false;
        m_takenOut.push_back(enclosed);
        m_pieces.push_back(piece);
        return true;
    }

    bool hasConstrainedEdge(int vertex) const
    {
        MeshElList star;
        m_mesh.getMeshElsAtVertex(star, vertex);
        return std::any_of(star.begin(), star.end(), [&](const MeshEl *triangle) {
            return triangle->getNeighbourInfo(triangle->findVertex(vertex)).flag;
        });
    }

    /// The vertex at the crossing is rounded to floats, so that a search might miss the edge.
    bool splitAtCrossing(const Piece &piece, const NeighbourInfo &edge)
    {
        const Line2D line(point(piece.start), point(piece.end));
        const P2D from = point(edge.startVertex()), to = point(edge.endVertex());
        // The distances are signed and differ in sign. With 1 and -3 the share is 1 / 4: the
        // crossing lies a quarter of the way along the edge, counted from its start vertex.
        const double share = line.distance(from) / (line.distance(from) - line.distance(to));
        GrVertexArray &vertices = *m_mesh.m_vertexArray;
        const P2D p = asStored(interpolate(to, share, from));
        const GrVertex crossing(p, vertices.getVertex(0));
        // A crossing rounded onto an end of the piece would leave a piece as long as before,
        // without any progress.
        if (p == point(piece.start) || p == point(piece.end))
            return failToInsertEdge(badStartPoint);

        // A crossing rounded onto an end of the crossed edge uses that vertex, and none is added.
        int vertex = p == from ? edge.startVertex() : edge.endVertex();
        if (p != from && p != to) {
            const Cavity cavity =
                m_mesh.computeCavity(p, {edge.element, edge.edge, MeshLocation::OnEdge});
            vertex = cavity.status == Cavity::Unusable ? -1 : vertices.addGrVertex(crossing, true);
            if (vertex < 0 || !note(m_mesh.fillCavityListed(vertex, cavity, &m_added, &m_removed)))
                return failToInsertEdge(badStartPoint);
            m_mesh.fileVertex(vertex);
        }
        // The part back to the start lies on top of the stack and goes in next, before the part to
        // the end.
        m_pieces.insert(m_pieces.end(), {{vertex, piece.end}, {vertex, piece.start}});
        return true;
    }

    DelaunayMesh2D &m_mesh;
    const int m_compactPeriod;
    std::vector<Piece> m_pieces;
    std::vector<int> m_takenOut;
    MeshElList m_added, m_removed; ///< by the last step
};

// Steps done before a failure are not undone, and the lists report them as well. A triangle made
// by one step may be replaced by a later one, so the added ones are filtered at the end.
bool DelaunayMesh2D::insertEdge(int start, int end, MeshElList *added, MeshElList *removed,
                                const MeshElList *star)
{
    EdgeInsertion insertion(*this);
    const bool isInserted = end >= 0 && end < getNumVertices()
                            && insertion.run(start, end, star ? star->at(0) : nullptr);
    if (added)
        *added = liveElements(insertion.added);
    if (removed)
        *removed = insertion.removed;
    return isInserted;
}

bool DelaunayMesh2D::insertEdge(const P2D &start, const P2D &end)
{
    if (!m_vertexArray)
        return failToInsertEdge("Can't insert line segment, vertex list empty!");
    // The end goes in first: star holds the triangles around the start, and another insertion
    // after it could replace them.
    const int endVertex = insertPoint(end);
    if (endVertex < 0)
        return failToInsertEdge("Cannot insert edge, error while inserting end point");
    MeshElList star;
    const int startVertex = insertPoint(start, &star);
    if (startVertex < 0) {
        failToInsertEdge(badStartPoint);
        write("startpoint.mesh", MeshFile::Ascii);
        return false;
    }
    const bool isInserted = insertEdge(startVertex, endVertex, nullptr, nullptr, &star);
    compactWhenDue();
    return isInserted;
}

// Collects the vertices at which an outline edge to a triangle outside the channel starts, and
// returns a channel vertex that is not among them. Edges with the channel on both sides don't
// count. A missing neighbour also gives -1.
int DelaunayMesh2D::findChannelVertex(const Cavity &channel) const
{
    const auto inside = toSet(channel.elements);
    std::set<int> onOutline;
    for (const NeighbourInfo &edge : channel.boundary) {
        if (!edge.element)
            return -1;
        if (!inside.count(edge.element))
            onOutline.insert(edge.startVertex());
    }
    for (const MeshEl *triangle : channel.elements) {
        for (int vertex : *triangle) {
            if (!onOutline.count(vertex))
                return vertex;
        }
    }
    return -1;
}

bool DelaunayMesh2D::fillChannel(const Cavity &channel, MeshElList *added, MeshElList *removed)
{
    if (channel.status != Cavity::EdgeChannel)
        return false;
    const auto inside = toSet(channel.elements);
    std::vector<std::pair<NeighbourInfo, NeighbourInfo>> innerEdges; // channel on both sides
    HoleFiller filler(*this, HoleFiller::NearestFirst);
    for (const NeighbourInfo &edge : channel.boundary) {
        if (!edge.element)
            return false;
        filler.addEdge(edge);
        if (inside.count(edge.element))
            innerEdges.emplace_back(edge, edge.element->getNeighbourInfo(edge.edge));
    }

    // Both sides are planned before either is filled, so that a failure leaves the mesh as it was.
    const auto oneSide = filler.plan(channel.splitStart, channel.splitEnd);
    const auto otherSide = filler.plan(channel.splitEnd, channel.splitStart);
    if (!oneSide || !otherSide)
        return false;
    // The triangle returned by the first fill closes the second hole with its edge 0; the flag 1
    // makes this shared edge the constrained one.
    filler.fill(*otherSide, {filler.fill(*oneSide, {}), 0, 1});
    // Such an edge is in the outline twice, and filling has linked the new triangles to the old
    // ones there. The old links thus lead to the new triangles on both sides, which are joined
    // here in one direction; the edge's other entry does the opposite one.
    for (const auto &[one, other] : innerEdges) {
        const NeighbourInfo successor = one.element->getNeighbourInfo(one.edge);
        successor.element->setNeighbourInfo(successor.edge,
                                            other.element->getNeighbourInfo(other.edge));
    }
    replaceTriangles(channel.elements, filler.triangles(), added, removed);
    return true;
}

Cavity DelaunayMesh2D::computeEdgeCavity(const std::vector<P2D> &points,
                                         const MeshLocation &location) const
{
    Cavity cavity;
    if (location.kind != MeshLocation::OnEdge || points.empty())
        return cavity;
    const auto reachesAPoint = [&](const NeighbourInfo &edge) {
        // One point in reach of a triangle's circumcircle is enough, so that a single cavity
        // serves all points. Any result but 0 counts, whereas findHiddenByEdge() asks for 1.
        return std::any_of(points.begin(), points.end(),
                           [&](const P2D &p) { return circleTest(*edge.element, p) != 0; });
    };
    growCavity(points[0], location, reachesAPoint, cavity);
    // fillEdgeCavity() accepts only this status; a cavity that could not be grown keeps its own.
    if (cavity.status == Cavity::ForInsertion)
        cavity.status = Cavity::EdgeSplit;
    return cavity;
}

bool DelaunayMesh2D::fillEdgeCavity(std::vector<P2D> points, std::vector<int> vertices,
                                    const Cavity &cavity, MeshElList *added, MeshElList *removed)
{
    const std::vector<NeighbourInfo> &outline = cavity.boundary;
    if (cavity.status != Cavity::EdgeSplit || outline.empty() || points.empty()
        || points.size() != vertices.size())
        return false;
    // The second run of the outline starts at the turning vertex. At a border nothing matches, and
    // the whole outline belongs to the one side there is.
    const auto otherSide =
        std::find_if(outline.begin(), outline.end(), [&](const NeighbourInfo &edge) {
            return !cavity.border && edge.startVertex() == cavity.turningVertex;
        });

    // The first run leads from end to start, and the pieces lead from start back to end.
    const int start = otherSide[-1].endVertex(), end = outline[0].startVertex();
    // Points given from the other end are turned round; a single point compares equal and stays.
    if (distance(points.back(), getPoint2D(start)) < distance(points.front(), getPoint2D(start))) {
        std::reverse(points.begin(), points.end());
        std::reverse(vertices.begin(), vertices.end());
    }
    points.insert(points.begin(), getPoint2D(start));
    points.push_back(getPoint2D(end));
    vertices.insert(vertices.begin(), start);
    vertices.push_back(end);

    const bool isConstrained = cavity.splitStart >= 0;
    SideOfSplit first(*this, {outline.begin(), otherSide}, points, vertices, isConstrained);
    std::optional<SideOfSplit> second;
    if (!cavity.border)
        second.emplace(*this, std::vector(otherSide, outline.end()),
                       std::vector(points.rbegin(), points.rend()),
                       std::vector(vertices.rbegin(), vertices.rend()), isConstrained);
    if (!first.canFill() || (second && !second->canFill()))
        return false;

    MeshElList made = first.fill();
    const int pieces = int(points.size()) - 1;
    if (second) {
        made.appendAll(second->fill());
        // The two sides count their pieces from opposite ends: of 4 pieces, number 0 of the first
        // meets number 3 of the second.
        for (int i = 0; i < pieces; ++i)
            first.piece(i).element->setNeighbourInfoLinked(first.piece(i).edge,
                                                           second->piece(pieces - 1 - i));
    } else {
        std::vector<BorderEdge> edges;
        for (int i = 0; i < pieces; ++i)
            edges.push_back({vertices[i], first.piece(i)});
        replaceBorderEdges(cavity, std::move(edges));
    }
    replaceTriangles(cavity.elements, made, added, removed);
    return true;
}
