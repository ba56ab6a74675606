/*
 * Finds out which elements adjoin each other and closes the open edges off with borders.
 * establishNeighbourInfos lays the edges of the elements out as rings, joinOpposites takes out
 * pairs that run in opposite directions and splices the rings, and what remains is read backwards
 * into new border elements. cutMeshEls avoids that full rebuild: it marks the elements, lets
 * CutOutline spread through the region along existing links, and has addBordersAlong turn the
 * edges found into borders before anything is deleted. The marks are shared state between these
 * steps and have to be set before the first outline.
 */
#include "geometry/mesh/PolygonalMesh.h"

#include "base/LumError.h"
#include "geometry/containers/HashTable.h"

#include <deque>
#include <unordered_set>

namespace {

/// An edge of an element. Those that have not met their opposite form rings around the mesh.
struct HalfEdge
{
    // Both ends are numbers after the map, so that double vertices compare as equal, while the
    // vertex below keeps the element's own number for the border.
    int from, to;
    int vertex; ///< at which a border element along the edge starts
    NeighbourInfo info;
    HalfEdge *next = nullptr, *prev = nullptr; ///< null once the edge is done with
};

void link(HalfEdge *first, HalfEdge *second)
{
    first->next = second;
    second->prev = first;
}

void addRing(MeshEl &element, const IndexMap &map, std::deque<HalfEdge> &edges)
{
    // Rings are read backwards later. An element's ring follows its edges, so its border comes out
    // reversed; a border's ring is linked the other way round, so that it comes out in its own
    // order again.
    const std::size_t first = edges.size();
    for (int i = 0; i < element.getNumVertices(); ++i) {
        const int a = element.getVertex(i), b = element.getVertex(element.after(i));
        if (element.border)
            edges.push_back({map[a], map[b], a, element.getNeighbourInfo(i)});
        else
            edges.push_back({map[a], map[b], b, {&element, i}});
    }
    for (int i = 0; i < element.getNumVertices(); ++i)
        link(&edges[first + i],
             &edges[first + (element.border ? element.before(i) : element.after(i))]);
}

void joinOpposites(std::deque<HalfEdge> &edges)
{
    HashTable<HalfEdge> open([](const HalfEdge &edge) { return std::int32_t(edge.to); },
                             [](const HalfEdge &edge) { return std::intptr_t(edge.from); },
                             int(edges.size()));
    for (HalfEdge &edge : edges) {
        // The probe has the ends swapped, which makes it equal to an edge in the opposite
        // direction.
        HalfEdge *opposite = open.find({edge.to, edge.from, 0, {}});
        if (!opposite) {
            open.insert(&edge);
            continue;
        }
        // An edge meets one opposite at most. Where three elements share an edge, the third finds
        // no open partner and stays on the border.
        open.remove(opposite);
        if (edge.info.element)
            edge.info.element->setNeighbourInfoLinked(edge.info.edge, opposite->info);
        // Copies, because the first link may change what the second one reads. For triangles 0 1 2
        // and 2 1 3, the edges 1-2 and 2-1 drop out and the ring 0-1, 1-3, 3-2, 2-0 is left. If
        // the two follow each other in a ring, one of the links touches just the pair itself,
        // which is taken out below.
        const HalfEdge one = edge, other = *opposite;
        link(one.prev, other.next);
        link(other.prev, one.next);
        edge.next = edge.prev = opposite->next = opposite->prev = nullptr;
    }
}

/// Empty, and reported, when the ring is broken.
std::vector<HalfEdge *> takeRingBackwards(HalfEdge &start)
{
    std::vector<HalfEdge *> ring;
    for (HalfEdge *edge = &start; ring.empty() || edge != &start;) {
        if (!edge->prev || edge->prev->next != edge) {
            LumError(4,
                     edge->prev ? "PolygonalMesh::establishNeighbourInfos()"
                                : "PolygonalMesh::establishNeighbourInfos",
                     "Can't determine border correctly");
            return {};
        }
        ring.push_back(edge);
        // Clearing prev marks the edge as used. It also ends the walk on a broken ring: coming to
        // a used edge other than the start finds no prev and is reported.
        edge = std::exchange(edge->prev, nullptr);
    }
    return ring;
}

/// Follows no link: one may name an element that is gone.
void forgetLinksTo(const MeshElList &borders, const MeshElList &elements)
{
    const std::unordered_set<const MeshEl *> gone(borders.begin(), borders.end());
    for (MeshEl *element : liveElements(elements)) {
        for (int i = 0; i < element->getNumVertices(); ++i) {
            if (gone.count(element->getNeighbour(i)))
                element->setNeighbourInfo(i, {});
        }
    }
}

// ToCut turns into Reached when an outline gets there. After the cut, a border that is still ToCut
// has not been touched and stays.
enum CutMark { Staying = 0, ToCut = 1, Reached = 2 };

/// The edges of the staying elements around a connected part of a region that is cut out. Borders
/// that the part touches go with it.
struct CutOutline
{
    std::vector<NeighbourInfo> edges;
    std::optional<Tr2D::Orientation> borderOrientation;
    bool hasMetItself = false;

    // Spreads with a stack of its own instead of by recursion. The edge on top is the one that
    // follows the edge of entry, so the outline is collected in turning order, which
    // addBordersAlong relies on.
    CutOutline(MeshEl &start, Tr2D::Orientation reference)
    {
        reach(start, 0, start.getNumVertices());
        while (!m_stack.empty()) {
            const NeighbourInfo info = m_stack.back();
            m_stack.pop_back();
            MeshEl *element = info.element;
            if (!element)
                continue;
            if (element->mark == Staying) {
                edges.push_back(info);
            } else if (element->mark == Reached) {
                // The part closes up on itself and may surround a vertex that loses its last
                // element.
                hasMetItself = true;
            } else {
                if (element->border && element->orientation != reference)
                    borderOrientation = element->orientation;
                reach(*element, info.edge, element->getNumVertices() - 1);
            }
        }
    }

private:
    void reach(MeshEl &element, int edge, int count)
    {
        // Edges are pushed in reverse to be popped in order. A quadrilateral entered by edge 1
        // pushes 0, 3 and 2, and goes on with 2; the edge of entry itself is left out by the
        // count.
        element.mark = Reached;
        for (int i = 0; i < count; ++i) {
            edge = element.before(edge);
            m_stack.push_back(element.getNeighbourInfo(edge));
        }
    }

    std::vector<NeighbourInfo> m_stack;
};

void setMarks(const MeshElList &elements, CutMark mark)
{
    for (MeshEl *element : elements) {
        if (element)
            element->mark = mark;
    }
}

} // namespace

bool PolygonalMesh::establishNeighbourInfos(int vertexMatch)
{
    return establishNeighbourInfos(m_meshEls, vertexMatch);
}

bool PolygonalMesh::establishNeighbourInfos(MeshElList elements, int vertexMatch)
{
    IndexMap map;
    if (vertexMatch)
        findDoubleVertices(map, vertexMatch);

    // A deque, since push_back leaves the addresses of its members unchanged and the rings point
    // at them.
    std::deque<HalfEdge> edges;
    auto borderOrientation = Tr2D::Unknown;
    for (MeshEl *element : liveElements(elements)) {
        addRing(*element, map, edges);
        borderOrientation = oppositeOrientation(element->orientation);
    }
    joinOpposites(edges);

    // The old borders all go, even those along elements that are not in the given list. This must
    // come first, as deleteAll empties the list that it compares with.
    forgetLinksTo(m_borderEls, m_meshEls);
    deleteAll(m_borderEls);

    for (HalfEdge &edge : edges) {
        if (!edge.prev)
            continue;
        const std::vector<HalfEdge *> ring = takeRingBackwards(edge);
        // The borders made so far stay in the list, and the remaining rings get none.
        if (ring.empty())
            return false;
        MeshEl *border = newMeshElN(int(ring.size()));
        border->border = true;
        border->orientation = borderOrientation;
        for (int i = 0; i < border->getNumVertices(); ++i) {
            border->setVertex(i, ring[i]->vertex);
            border->setNeighbourInfoLinked(i, ring[i]->info);
        }
        m_borderEls.append(border);
    }
    return true;
}

/// The element itself when it stays, null when nothing is left of it, else its successor.
MeshEl *PolygonalMesh::withoutDegeneratedEdges(MeshEl &element) const
{
    std::vector<int> edges;
    for (int i = 0; i < element.getNumVertices(); ++i) {
        if (element.getVertex(i) != element.getVertex(element.after(i)))
            edges.push_back(i);
    }
    const int count = int(edges.size());
    if (count == 0 || count == element.getNumVertices())
        return &element;

    // The neighbours let go of the element first; those across a remaining edge are linked anew
    // below. The element's own links are still needed for that and stay.
    for (int i = 0; i < element.getNumVertices(); ++i) {
        if (MeshEl *neighbour = element.getNeighbour(i))
            neighbour->setNeighbourInfo(element.getNeighbourEdge(i), {});
    }
    // Two edges run to and fro between the same vertices, as in 4 4 7, so the neighbours on both
    // sides now meet directly. A single edge cannot be left, because a closed loop has to return
    // to its first vertex.
    if (count == 2) {
        const NeighbourInfo a = element.getNeighbourInfo(edges[0]);
        const NeighbourInfo b = element.getNeighbourInfo(edges[1]);
        if (a.element)
            a.element->setNeighbourInfoLinked(a.edge, {b.element, b.edge});
        return nullptr;
    }
    MeshEl *successor = newMeshElN(count);
    successor->border = element.border;
    // From 5 5 6 7 the edges 1, 2 and 3 remain, and their start vertices give 5 6 7.
    for (int i = 0; i < count; ++i) {
        successor->setVertex(i, element.getVertex(edges[i]));
        successor->setNeighbourInfoLinked(i, element.getNeighbourInfo(edges[i]));
    }
    return successor;
}

void PolygonalMesh::removeDegeneratedEdges()
{
    for (MeshEl *element : liveElements(m_meshEls)) {
        MeshEl *successor = withoutDegeneratedEdges(*element);
        // A replaced element is just marked and keeps its place, with the successor at the end of
        // the list. Borders, below, are deleted at once.
        element->deleted = successor != element;
        if (successor && successor != element)
            m_meshEls.append(successor);
    }
    for (MeshEl *border : std::exchange(m_borderEls, {})) {
        MeshEl *successor = isLive(border) ? withoutDegeneratedEdges(*border) : nullptr;
        if (successor)
            m_borderEls.append(successor);
        if (successor != border)
            deleteMeshEl(border);
    }
    updateVertexIndex();
}

/// Where a cut parts the mesh, the edges of one closed outline stand amid those of another.
void PolygonalMesh::addBordersAlong(const std::vector<NeighbourInfo> &outline,
                                    Tr2D::Orientation orientation, MeshElList &borders) const
{
    // A stack of unfinished chains, the innermost on top. With edges given as end-start, 1-2, 2-3,
    // 7-8, 8-9, 9-7, 3-1 open a second chain at 7; it closes with 9-7, and 3-1 then completes the
    // first. This gives the borders 7 8 9 and 1 2 3.
    std::vector<std::vector<NeighbourInfo>> chains;
    const auto finishChain = [&] {
        const std::vector<NeighbourInfo> &chain = chains.back();
        MeshEl *border = newMeshElN(int(chain.size()));
        border->border = true;
        border->orientation = orientation;
        for (int i = 0; i < border->getNumVertices(); ++i) {
            border->setVertex(i, chain[i].endVertex());
            border->setNeighbourInfoLinked(i, chain[i]);
        }
        borders.append(border);
        chains.pop_back();
    };
    for (const NeighbourInfo &edge : outline) {
        if (chains.empty() || chains.back().back().startVertex() != edge.endVertex())
            chains.emplace_back();
        chains.back().push_back(edge);
        if (edge.startVertex() == chains.back().front().endVertex())
            finishChain();
    }
    while (!chains.empty())
        finishChain();
}

void PolygonalMesh::cutMeshEls(MeshElList region)
{
    // The region is marked last, to override the other marks. Borders count as ToCut, so an
    // outline passes through a border it touches and collects the staying elements behind it; the
    // new border then replaces the old one as a whole.
    setMarks(m_borderEls, ToCut);
    setMarks(m_meshEls, Staying);
    setMarks(region, ToCut);
    const MeshEl *last = m_meshEls.at(m_meshEls.count() - 1);
    const Tr2D::Orientation reference = last ? last->orientation : Tr2D::Unknown;

    MeshElList borders;
    bool mayFreeVertices = false;
    for (MeshEl *element : liveElements(region)) {
        if (element->mark == Reached)
            continue;
        const CutOutline outline(*element, reference);
        mayFreeVertices |= outline.hasMetItself;
        addBordersAlong(outline.edges,
                        outline.borderOrientation.value_or(oppositeOrientation(reference)),
                        borders);
    }
    // New borders come first, then the old ones that were not reached.
    borders.appendAll(std::exchange(m_borderEls, {}));
    for (MeshEl *border : borders) {
        if (border && border->mark != Reached)
            m_borderEls.append(border);
        else
            deleteMeshEl(border);
    }
    setMarks(m_borderEls, Staying);

    // This has to wait until the new borders are linked, as the outlines read the links of the
    // elements deleted here.
    removeMeshEls(&region, Delete);
    // removeUnusedVertices brings the index up to date itself when it drops something.
    if (!mayFreeVertices || removeUnusedVertices() == 0)
        updateVertexIndex();
}
