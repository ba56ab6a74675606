/*
 * Takes vertices out of the triangulation and lifts constraints from edges. removePoint() collects
 * the triangles around the vertex and makes their successors before it replaces them: a closed
 * star is filled whole, while at the border ears are cut off the open chain and the rest becomes
 * border. A vertex between two constrained edges is handled by releasing both, removing it like an
 * ordinary one and inserting the joined edge. Releasing an edge clears its flag and lets
 * restoreDelaunay() spread from there, putting fans in place of triangles until the circle test is
 * met or its limit is used up.
 */
#include "geometry/triangulation/DelaunayMesh2D.h"

#include "base/LumError.h"
#include "geometry/triangulation/HoleFiller.h"

#include <deque>

namespace {

constexpr const char *inRemovePoint = "DelaunayMesh2D::removePoint()";

/// The triangles around a vertex, from border to border if it has one. Unusable where links are
/// missing, where two borders meet, and where the star is wrapped around onto itself.
Cavity collectStar(const MeshLocation &vertex, bool &hasConstrainedSpoke)
{
    Cavity star(Cavity::ForRemoval);
    std::vector<NeighbourInfo> entries;
    std::size_t firstAfterBorder = 0;
    NeighbourInfo spoke(vertex.element, vertex.index);
    // A spoke is an edge that leaves the centre. In the triangle across it, the next edge leaves
    // the centre again, so the walk goes round until it is back at the first spoke.
    do {
        const NeighbourInfo entry = spoke.element->getNeighbourInfo(spoke.edge);
        if (!entry.element || (entry.element->border && star.border))
            return Cavity();
        if (entry.element->border) {
            star.border = entry.element;
            star.borderFirst = entry.edge;
            star.borderLast = entry.element->after(entry.edge);
            star.borderCount = 2;
            // The split fields carry the flags of the two border edges at the vertex, which
            // fillBorderChain() reads.
            star.splitStart = entry.flag ? 1 : -1;
            star.splitEnd = star.border->getNeighbourInfo(star.borderLast).flag ? 1 : -1;
            firstAfterBorder = entries.size();
        } else {
            // Border edges don't count here; only a constrained edge inside the mesh calls for
            // removePointOnConstrEdge().
            hasConstrainedSpoke |= entry.flag && !spoke.element->border;
            entries.push_back(entry);
        }
        spoke = {entry.element, entry.element->after(entry.edge)};
    } while (spoke.element != vertex.element || spoke.edge != vertex.index);

    // The walk can start anywhere, so what came after the border is moved to the front. With 5
    // triangles, 2 of them seen before the border, the order becomes 2, 3, 4, 0, 1, and the chain
    // runs from border to border.
    std::rotate(entries.begin(), entries.begin() + firstAfterBorder, entries.end());
    const int centre = vertex.element->getVertex(vertex.index);
    for (const NeighbourInfo &entry : entries) {
        // The edge opposite the centre, seen from outside. Elements and boundary grow in step, and
        // wouldFoldBorder() relies on this when it uses one index for both.
        const NeighbourInfo rim =
            entry.element->getNeighbourInfo(entry.element->before(entry.edge));
        if (!rim.element || (!rim.isBorder() && rim.element->findVertex(centre) >= 0))
            return Cavity();
        star.elements.append(entry.element);
        star.boundary.push_back(rim);
    }
    // An inner vertex with fewer than three triangles leaves no polygon to fill.
    return star.border || entries.size() >= 3 ? star : Cavity();
}

} // namespace

// Uses the vertex index if there is one and searches by position otherwise. A position can lead to
// another vertex at the same place, so the triangle must really have this one; if not, the
// location is empty.
MeshLocation DelaunayMesh2D::findVertex(int vertex, MeshEl *start) const
{
    MeshEl *triangle = m_vertexIndex ? indexedElement(vertex)
                                     : getSurroundingEl(getPoint2D(vertex), start).element;
    if (!triangle || triangle->border || triangle->findVertex(vertex) < 0)
        return {};
    return {triangle, triangle->findVertex(vertex), MeshLocation::OnVertex};
}

/// Whether the border would come to run over another of its vertices.
bool DelaunayMesh2D::wouldFoldBorder(int vertex, const Cavity &star) const
{
    const std::vector<NeighbourInfo> &chain = star.boundary;
    // The triangle between the vertex and the two ends of the chain. A corner of the chain in it
    // that is on the border already would be reached by the border a second time.
    const Tr2D ear(getPoint2D(chain.back().endVertex()), getPoint2D(vertex),
                   getPoint2D(chain.front().startVertex()));
    for (std::size_t i = 1; i < chain.size(); ++i) {
        const int corner = chain[i].startVertex();
        if (ear.locate(getPoint2D(corner)) && getBorderElAtVertex(corner, star.elements[int(i)]))
            return true;
    }
    return false;
}

/// Nothing, with nothing changed, when the hole can't be filled.
std::optional<MeshElList> DelaunayMesh2D::fillStar(const Cavity &star) const
{
    HoleFiller filler(*this, HoleFiller::AlongOutline);
    for (const NeighbourInfo &edge : star.boundary)
        filler.addEdge(edge);
    const auto plan = filler.plan();
    if (!plan)
        return std::nullopt;
    filler.fill(*plan);
    return filler.triangles();
}

/// The Delaunay ears to cut off the chain, each by its position in what is left of it by then.
/// Nothing when an edge of a border would remain: it would have a border on both sides.
std::optional<std::vector<int>>
DelaunayMesh2D::findEars(const std::vector<NeighbourInfo> &chain) const
{
    // Edge i of the chain runs from corner i to corner i + 1, so there is one corner more than
    // there are edges.
    std::vector<int> corners;
    std::vector<bool> isBare;
    for (const NeighbourInfo &edge : chain) {
        corners.push_back(edge.startVertex());
        isBare.push_back(edge.isBorder());
    }
    corners.push_back(chain.back().endVertex());
    const auto isEar = [&](int i) {
        const Line2D onwards(getPoint2D(corners[i]), getPoint2D(corners[i + 1]));
        // The corner must turn the right way, and no other corner of the chain may lie inside the
        // circle through it and its two neighbours.
        bool isEmpty = onwards.side(getPoint2D(corners[i - 1])) == outerSide();
        for (int k = 0; isEmpty && k < int(corners.size()); ++k)
            isEmpty = std::abs(k - i) <= 1
                      || !inCircle(corners[i], corners[i - 1], corners[k], corners[i + 1]);
        return isEmpty;
    };

    std::vector<int> ears;
    for (int i = 1; i < int(isBare.size()); ++i) {
        if (!isEar(i))
            continue;
        // Cutting a corner joins its two edges into one with the ear behind it, which is no longer
        // bare. The scan then starts over, as the neighbouring corners have changed. Cutting B and
        // then C from A, B, C, D gives the positions 1 and 1.
        ears.push_back(i);
        corners.erase(corners.begin() + i);
        isBare.erase(isBare.begin() + i);
        isBare[i - 1] = false;
        i = 0;
    }
    if (std::count(isBare.begin(), isBare.end(), true) > 0)
        return std::nullopt;
    return ears;
}

/// Cuts the ears off the chain; what is left of it becomes border. Nothing, with nothing changed,
/// when that would be no border.
std::optional<MeshElList> DelaunayMesh2D::fillBorderChain(const Cavity &star)
{
    std::vector<NeighbourInfo> chain = star.boundary;
    const auto positions = findEars(chain);
    if (!positions)
        return std::nullopt;

    MeshElList ears;
    for (int i : *positions) {
        // Vertex 0 is the corner cut off. Edges 0 and 2 therefore lie on the old chain, and edge
        // 1, between the corner's neighbours, takes their place in it.
        MeshEl *ear =
            newTriangle(chain[i].startVertex(), chain[i - 1].startVertex(), chain[i].endVertex());
        ear->setNeighbourInfoLinked(0, chain[i - 1]);
        ear->setNeighbourInfoLinked(2, chain[i]);
        ears.append(ear);
        chain[i - 1] = {ear, 1};
        chain.erase(chain.begin() + i);
    }

    // The new border edges are constrained only if both border edges at the removed vertex were.
    const bool isConstrained = star.splitStart == 1 && star.splitEnd == 1;
    std::vector<BorderEdge> edges;
    // The border runs against the chain, hence the reverse order, with an edge's end vertex as its
    // first.
    for (auto edge = chain.rbegin(); edge != chain.rend(); ++edge) {
        edges.push_back({edge->endVertex(), {edge->element, edge->edge, isConstrained}});
        // The index may still name a star triangle, about to go, for a vertex of the chain. The
        // triangles now along the border take over.
        enterInVertexIndex(edge->element);
    }
    replaceBorderEdges(star, std::move(edges));
    return ears;
}

int DelaunayMesh2D::removePoint(int vertex, MeshElList *added, MeshElList *removed, MeshEl *start)
{
    for (MeshElList *list : {added, removed}) {
        if (list)
            list->clear();
    }
    const MeshLocation location = findVertex(vertex, start);
    if (!location.element) {
        LumError(4, inRemovePoint, "Vertex does not belong to triangulation");
        return 0;
    }
    bool hasConstrainedSpoke = false;
    const Cavity star = collectStar(location, hasConstrainedSpoke);
    if (hasConstrainedSpoke)
        return removePointOnConstrEdge(vertex);
    // A border of three has no vertex to spare; this is returned without a report.
    if (star.border && star.border->getNumVertices() <= 3)
        return -1;
    std::optional<MeshElList> made;
    if (star.status == Cavity::ForRemoval && !(star.border && wouldFoldBorder(vertex, star)))
        made = star.border ? fillBorderChain(star) : fillStar(star);
    // No triangle has been replaced up to here, so a refusal leaves the mesh as it was.
    if (!made) {
        LumError(4, inRemovePoint, "Cannot remove point!");
        return 0;
    }

    // Comes before the replacement, so that it can't take away the triangles about to be listed in
    // removed.
    compactWhenDue();
    replaceTriangles(star.elements, *made, added, removed);
    // The vertex keeps its place in the array; only the structures used for searching forget it.
    if (m_vertexIndex)
        m_vertexIndex->setAt(vertex, nullptr);
    if (m_quadtreeGrid)
        m_quadtreeGrid->removeVertex(*m_vertexArray, vertex);
    return 1;
}

bool DelaunayMesh2D::removePointOnConstrEdge(int vertex)
{
    const char *where = "Delaunay2D::removePointOnConstrEdge";
    MeshElList star;
    getMeshElsAtVertex(star, vertex);
    std::vector<int> ends; // each edge is seen from both sides
    for (const MeshEl *triangle : star) {
        const int leaving = triangle->findVertex(vertex), arriving = triangle->before(leaving);
        if (triangle->getNeighbourInfo(leaving).flag)
            ends.push_back(triangle->getVertex(triangle->after(leaving)));
        if (triangle->getNeighbourInfo(arriving).flag)
            ends.push_back(triangle->getVertex(arriving));
    }
    // Sorting brings the two sightings of an edge together. Edges to 4 and 9 give 4, 4, 9, 9,
    // while a third constrained edge would give six entries and is refused.
    std::sort(ends.begin(), ends.end());
    if (ends.size() != 4 || ends[0] != ends[1] || ends[2] != ends[3]) {
        LumError(4, where, "cannot remove point (1) !");
        return false;
    }
    const P2D from = getPoint2D(ends[0]), middle = getPoint2D(vertex), to = getPoint2D(ends[2]);
    if (Line2D(from, to).side(middle) != 0) {
        LumError(4, where, "cannot remove point (2) !");
        return false;
    }
    // Both edges must be released first: with a constrained spoke left, removePoint() would call
    // this method again. The first step that fails ends the sequence, and the earlier ones are not
    // undone.
    return releaseEdge(vertex, ends[0]) && releaseEdge(vertex, ends[2]) && removePoint(vertex) == 1
           && insertEdge(ends[0], ends[2]);
}

/// The triangle, and those beyond its \a edge whose circumcircle holds the opposite vertex, as far
/// as a fan from that vertex can take their place. The boundary leaves the triangle's other edges
/// out.
Cavity DelaunayMesh2D::findHiddenByEdge(MeshEl &triangle, int edge) const
{
    const P2D tip = getPoint2D(triangle.getVertex(triangle.before(edge)));
    Cavity cavity;
    cavity.elements.append(&triangle);
    // The front is a stack. Of a triangle's two far edges, the sooner one is pushed last and so
    // handled first, which keeps the boundary in order along the outline, as the fan's first and
    // last triangles require.
    for (std::vector<NeighbourInfo> front = {triangle.getNeighbourInfo(edge)}; !front.empty();) {
        const NeighbourInfo info = front.back();
        front.pop_back();
        // Borders and constrained edges stop the spread, as does any result of the circle test but
        // 1.
        if (!info.isBorder() && !info.flag && circleTest(*info.element, tip) == 1) {
            const NeighbourInfo later =
                info.element->getNeighbourInfo(info.element->after(info.edge));
            const NeighbourInfo sooner =
                info.element->getNeighbourInfo(info.element->before(info.edge));
            // Both far edges must face the tip, or a triangle of the fan would be turned over.
            if (later.element && sooner.element && isFacing(later, tip) && isFacing(sooner, tip)) {
                cavity.elements.append(info.element);
                front.insert(front.end(), {later, sooner});
                continue;
            }
        }
        cavity.boundary.push_back(info);
    }
    return cavity;
}

void DelaunayMesh2D::restoreDelaunay(MeshEl &firstTriangle, int firstEdge)
{
    // Rounding can make cocircular triangles take turns for ever.
    int fansLeft = 100 + 10 * m_meshEls.count();
    std::deque<NeighbourInfo> doubtful = {{&firstTriangle, firstEdge}};
    for (; !doubtful.empty() && fansLeft > 0; doubtful.pop_front()) {
        MeshEl &triangle = *doubtful.front().element;
        const int edge = doubtful.front().edge;
        // An earlier fan may have replaced a queued triangle, which then gets an empty cavity and
        // is skipped.
        const Cavity cavity = triangle.deleted ? Cavity() : findHiddenByEdge(triangle, edge);
        // A single boundary edge means that nothing beyond the edge was taken, so the triangle
        // stays.
        if (cavity.boundary.size() < 2)
            continue;

        MeshElList fan;
        makeFan(triangle.getVertex(triangle.before(edge)), cavity, false, fan);
        MeshEl *first = fan[0], *last = fan[fan.count() - 1];
        // The fan replaces the first triangle too, so its two ends inherit that triangle's other
        // edges.
        first->setNeighbourInfoLinked(1, triangle.getNeighbourInfo(triangle.after(edge)));
        last->setNeighbourInfoLinked(2, triangle.getNeighbourInfo(triangle.before(edge)));
        replaceTriangles(cavity.elements, fan, nullptr, nullptr);
        // Neighbours in the fan share a side. Edges 0 and 1 of each triangle, with edge 2 of the
        // last, thus cover the whole fan without repeats.
        for (MeshEl *made : fan)
            doubtful.insert(doubtful.end(), {{made, 0}, {made, 1}});
        doubtful.emplace_back(last, 2);
        --fansLeft;
    }
}

/// Whether there was such a constrained edge.
bool DelaunayMesh2D::releaseEdge(int from, int to, MeshEl *atFrom)
{
    MeshElList star;
    getMeshElsAtVertex(star, from, atFrom);
    for (MeshEl *triangle : star) {
        const int leaving = triangle->findVertex(from), arriving = triangle->before(leaving);
        // If the other vertex is not in this triangle, the choice is meaningless, and the test
        // below rejects it.
        const int edge = triangle->getVertex(arriving) == to ? arriving : leaving;
        if (triangle->findVertex(to) >= 0 && triangle->getNeighbourInfo(edge).flag) {
            // The flag has to go first, because findHiddenByEdge() does not look past a
            // constrained edge.
            triangle->setNeighbourFlagLinked(edge, 0);
            restoreDelaunay(*triangle, edge);
            return true;
        }
    }
    return false;
}

// The other end is matched by its exact coordinates among the neighbours of the vertex at \a a.
// True says only that \a a is a vertex, even if no edge leads to \a b or the edge had no
// constraint.
bool DelaunayMesh2D::releaseSegment(const P2D &a, const P2D &b, const MeshLocation *location)
{
    const MeshLocation start = location ? *location : getSurroundingEl(a);
    if (!start.element || start.kind != MeshLocation::OnVertex)
        return false;
    const int vertex = start.element->getVertex(start.index);
    MeshElList star;
    getMeshElsAtVertex(star, vertex, start.element);
    for (MeshEl *triangle : star) {
        for (int other : *triangle) {
            if (other != vertex && getPoint2D(other) == b) {
                releaseEdge(vertex, other, start.element);
                return true;
            }
        }
    }
    return true;
}
