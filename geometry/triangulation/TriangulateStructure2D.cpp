/*
 * Creates the front nodes of a mesh, links them into rings where the domain is given by loops, and
 * answers what a triangulation asks of them: which edge to take next, whether a segment is
 * blocked, which nodes lie right of an edge and where to halve the work. A derived class supplies
 * the index behind the windows, and has to fill it after this constructor has made the nodes.
 * Copies made for halves point to the same nodes through the shared storage, so a change to a node
 * shows in all of them.
 */
#include "geometry/triangulation/TriangulateStructure2D.h"

#include "base/LumError.h"

namespace {

enum Contact { Crossing = 1, Touching = 2, Overlapping = 3 }; // of Segment2D::intersects()

double sharpness(const FrontNode *node)
{
    // An angle of 120 gives 60; a reflex one, such as 270, gives 0 and not a negative value that
    // would offset a sharp neighbour.
    return std::max(180 - node->angle, 0.0);
}

/// Of the edge from \a r to the next node; the lower the better.
double scoreOfEdge(const FrontNode *r, TriangulateStructure2D::BaseChoice choice)
{
    // For angles of 90 and 150 between straight neighbours, the cases give -240, 120, 360, 90 and
    // 180 in turn. The first is negated because the lowest score wins.
    const FrontNode *q = r->next;
    switch (choice) {
    case TriangulateStructure2D::WidestAngles:
        return -(r->angle + q->angle);
    case TriangulateStructure2D::LeastSharpness:
        return sharpness(r) + sharpness(q);
    case TriangulateStructure2D::LeastSharpnessWithNeighbours:
        return 3 * (sharpness(r) + sharpness(q)) + sharpness(r->prev) + sharpness(q->next);
    case TriangulateStructure2D::BluntestSharperEnd:
        return std::max(sharpness(r), sharpness(q));
    case TriangulateStructure2D::BluntestSharperEndWithNeighbours:
        return std::max(2 * sharpness(r) + sharpness(r->prev),
                        2 * sharpness(q) + sharpness(q->next));
    // AtRandom ends here: equal scores leave chooseBaseNode() at the start of the ring, from where
    // it takes its random steps.
    default:
        return 0;
    }
}

FrontNodes keepRightOf(const FrontNode &a, const FrontNode &b, FrontNodes nodes)
{
    const Line2D base(a.point, b.point);
    const auto isNoCandidate = [&](FrontNode *node) {
        // Cleared for rejected nodes too, since a mark left by an earlier search would make
        // ThirdSearch::offer() pass over the node.
        node->chosen = false;
        return base.side(node->point) != 1 || node == &a || node == &b
               || areCollinear(a.point, b.point, node->point);
    };
    nodes.erase(std::remove_if(nodes.begin(), nodes.end(), isNoCandidate), nodes.end());
    return nodes;
}

} // namespace

TriangulateStructure2D::TriangulateStructure2D(const Mesh2D &domain, Kind kind)
    : m_nodes(domain.getNumVertices())
{
    // A slot number equals the vertex number here. Rings get their nodes from addRing() instead,
    // one for each corner of a loop, so vertices on no loop stay without a node.
    for (int vertex = 0; kind != Rings && vertex < domain.getNumVertices(); ++vertex)
        addNode(vertex, domain.getPoint2D(vertex));
    if (kind == PointSet)
        return;

    const auto isVertex = [&](int vertex) {
        return vertex >= 0 && vertex < domain.getNumVertices();
    };
    for (const MeshEl *loop : liveElements(domain.getMeshElList())) {
        // An element without vertices, or with a number outside the mesh, is left out whole,
        // because the numbers are used as indices from here on.
        if (loop->getNumVertices() == 0 || !std::all_of(loop->begin(), loop->end(), isVertex))
            continue;
        for (int i = 0; i < loop->getNumVertices(); ++i)
            m_edges.push_back({loop->getVertex(i), loop->getVertex(loop->after(i))});
        if (kind == Rings)
            addRing(domain, *loop);
    }
    // The other kinds keep NoRings.
    if (kind == Rings)
        ringMode = m_loopStarts.size() == 1 ? OneRing : SeveralRings;
}

/// A vertex that the loops pass twice gets a second node, as a duplicate.
FrontNode *TriangulateStructure2D::addNode(int vertex, const P2D &point)
{
    // A deque leaves its elements in place when it grows at the end, so the pointers kept in the
    // slots, rings and index stay valid.
    FrontNode &node = m_storage->emplace_back();
    node.vertex = vertex;
    node.point = point;
    // If the loops pass vertex 3 twice, the first node takes slot 3 and the second goes to the
    // end. Slots below the vertex count thus still answer to vertex numbers.
    m_nodes.setAt(m_nodes[vertex] ? m_nodes.count() : vertex, &node);
    m_bounds.extend(point);
    return &node;
}

/// The ring runs against the loop.
void TriangulateStructure2D::addRing(const Mesh2D &domain, const MeshEl &loop)
{
    // All nodes have to exist before the links are set. The angle can be computed in the same pass
    // as the links, as it reads just the points of the neighbours.
    FrontNodes ring;
    for (int vertex : loop)
        ring.push_back(addNode(vertex, domain.getPoint2D(vertex)));
    for (int i = 0; i < loop.getNumVertices(); ++i) {
        ring[i]->next = ring[loop.before(i)];
        ring[i]->prev = ring[loop.after(i)];
        updateAngle(*ring[i]);
    }
    m_loopStarts.push_back(ring[0]);
}

FrontNode *TriangulateStructure2D::duplicateNode(const FrontNode &node)
{
    // The copy takes over links, angle and index position, but the neighbours still point to the
    // original; the caller has to relink them.
    FrontNode &copy = m_storage->emplace_back(node);
    m_nodes.append(&copy);
    addToIndex(copy);
    return &copy;
}

void TriangulateStructure2D::updateAngle(FrontNode &node)
{
    // The triangle yields at most 180 degrees. If the previous node lies left of the leaving edge,
    // the region on the right is the larger part: 90 becomes 270.
    const double angle = Tr2D(node.prev->point, node.point, node.next->point).angle(1);
    const bool isReflex = Line2D(node.point, node.next->point).side(node.prev->point) < 0;
    node.angle = isReflex ? 360 - angle : angle;
}

void TriangulateStructure2D::reverseRingAngles(FrontNode &ring)
{
    // Turns the angles to the other side of the ring, 90 into 270, and leaves the links as they
    // are.
    FrontNode *node = &ring;
    do
        node->angle = 360 - node->angle;
    while ((node = node->next) != &ring);
}

int TriangulateStructure2D::ringOrientation(const FrontNode &ring)
{
    // Sums a fan of triangles from the first node. The square (0,0), (1,0), (1,1), (0,1) gives 1 +
    // 1 + 0 = 2, hence 1; a ring without area gives 2.
    double twiceArea = 0;
    for (const FrontNode *node = ring.next; node != &ring; node = node->next)
        twiceArea += cross(node->point - ring.point, node->next->point - ring.point);
    return twiceArea > 0 ? 1 : 2;
}

bool TriangulateStructure2D::isOnRing(const FrontNode &wanted, const FrontNode &ring)
{
    // Starting behind the ring's node lets the walk end there, also when that node is the wanted
    // one.
    const FrontNode *node = ring.next;
    while (node != &wanted && node != &ring)
        node = node->next;
    return node == &wanted;
}

FrontNode *TriangulateStructure2D::chooseBaseNode(FrontNode &ring)
{
    FrontNode *best = &ring;
    int candidates = 0;
    for (FrontNode *node = &ring; node->next != &ring; node = node->next, ++candidates) {
        // The strict comparison keeps the earlier edge when scores are equal.
        if (scoreOfEdge(node, baseChoice) < scoreOfEdge(best, baseChoice))
            best = node;
    }
    if (baseChoice == AtRandom) {
        // With 4 candidates and a draw of half the maximum, this takes 2 steps. The product is
        // formed in double, where it can't overflow an int.
        for (int steps = int(double(candidates) * m_random.next() / Random::max); steps > 0;
             --steps)
            best = best->next;
    }
    return best;
}

bool TriangulateStructure2D::mayMeet(const FrontNode &a, const FrontNode &b, const FrontNode &c,
                                     const FrontNode &d) const
{
    return !BBox2D(a.point, b.point).isDisjoint(BBox2D(c.point, d.point));
}

bool TriangulateStructure2D::isBlockedByFront(const FrontNode &p, const FrontNode &q,
                                              bool touchingBlocks) const
{
    const Segment2D segment(q.point, p.point);
    const auto blocks = [&](const FrontNode *from) {
        // Slots may be null and nodes may be unlinked. Edges that end at p or q are passed over,
        // as they meet the segment there anyway.
        const FrontNode *to = from ? from->next : nullptr;
        if (!to || from == &p || from == &q || to == &p || to == &q || !mayMeet(p, q, *from, *to))
            return false;
        const int contact = segment.intersects({from->point, to->point});
        return contact == Crossing || (touchingBlocks && contact == Touching);
    };
    // Without rings nothing blocks. With several, every slot is tried, including the duplicates at
    // the end.
    if (ringMode != OneRing)
        return ringMode == SeveralRings && std::any_of(m_nodes.begin(), m_nodes.end(), blocks);
    // The walk stays on the ring of q, whose links must be closed. Back at q it has found no
    // blocker; the edge from q itself would not count.
    const FrontNode *node = q.next;
    while (node != &q && !blocks(node))
        node = node->next;
    return node != &q;
}

bool TriangulateStructure2D::isEdgeFree(const FrontNode &p, const FrontNode &q) const
{
    return !isBlockedByFront(p, q, true);
}

bool TriangulateStructure2D::checkConstrained(const FrontNode &a, const FrontNode &p,
                                              bool &isAlongEdge) const
{
    const Segment2D segment(a.point, p.point);
    // The flag is reset here, so a value from an earlier call does not carry over.
    bool crosses = isAlongEdge = false;
    for (const ConstrainedEdge &constrained : m_edges) {
        // Nodes taken out of the index keep their slots, so the ends of an edge can still be
        // found.
        const FrontNode &from = *m_nodes[constrained.from], &to = *m_nodes[constrained.to];
        if (!mayMeet(a, p, from, to))
            continue;
        const Segment2D edge(from.point, to.point);
        const int contact = segment.intersects(edge);
        crosses |= contact == Crossing;
        // Overlapping is not enough: a segment that reaches beyond the edge does not run along it.
        isAlongEdge |= contact == Overlapping && edge.contains(a.point) && edge.contains(p.point);
    }
    // Running along an edge outweighs a crossing with another one: the conflict is reported, and
    // the answer is still false.
    if (crosses && isAlongEdge)
        LumError(4, "TriangulateMatrix2D::checkConstrained", "Intersection detected");
    return crosses && !isAlongEdge;
}

SearchWindow TriangulateStructure2D::windowOfNodes(const FrontNode &a, const FrontNode &b) const
{
    return windowOfRange(std::min(a.column, b.column), std::max(a.column, b.column),
                         std::min(a.row, b.row), std::max(a.row, b.row));
}

FrontNodes TriangulateStructure2D::collectAllInWindow(const SearchWindow &window,
                                                      const FrontNode &a)
{
    FrontNodes others;
    // The loop runs over a list of its own, so removing a node from the index does not disturb it.
    // With rings, a second node at the same place can be a corner in its own right and stays.
    for (FrontNode *node : nodesIn(window)) {
        if (node != &a && ringMode == NoRings && node->point == a.point)
            removeNode(*node);
        else if (node != &a)
            others.push_back(node);
    }
    return others;
}

FrontNodes TriangulateStructure2D::collectInWindow(const SearchWindow &window, const FrontNode &a,
                                                   const FrontNode &b) const
{
    return keepRightOf(a, b, nodesIn(window));
}

FrontNodes TriangulateStructure2D::growAndCollect(SearchWindow &window, const Growth &growth,
                                                  const FrontNode &a, const FrontNode &b) const
{
    // The window is enlarged for the caller even if no node is kept.
    return keepRightOf(a, b, growAndCollectAll(window, growth));
}

SearchWindow TriangulateStructure2D::middleCell(int columnOffset, int rowOffset) const
{
    const int column = (columnStart() + columnEnd()) / 2 + columnOffset;
    const int row = (rowStart() + rowEnd()) / 2 + rowOffset;
    return windowOfRange(column, column, row, row);
}

bool TriangulateStructure2D::chooseWall(Direction &direction, Direction &nextDirection,
                                        double &coordinate) const
{
    // With a minimum of 10, 25 columns and 12 rows can be cut only vertically, whatever the wish
    // was. If both axes are long enough the wish decides, and Whole then means no wall. On false
    // the arguments are unchanged.
    const bool isWide = columnEnd() - columnStart() >= 2 * minSplitSize();
    const bool isHigh = rowEnd() - rowStart() >= 2 * minSplitSize();
    if (isWide == isHigh && (!isWide || direction == Whole))
        return false;
    if (isWide != isHigh)
        direction = isWide ? Vertical : Horizontal;
    nextDirection = direction == Vertical ? Horizontal : Vertical;
    // The wall lies at the start of the middle line, the same one with which split() begins the
    // second half.
    coordinate = direction == Vertical ? middleCell(0, 0).xMin : middleCell(0, 0).yMin;
    return true;
}

bool TriangulateStructure2D::wallStartWindows(SearchWindow &first, SearchWindow &second,
                                              Direction direction) const
{
    if (direction == Whole)
        return true;
    // With a single line, the window before the middle would lie outside the index.
    if ((direction == Vertical ? columnEnd() - columnStart() : rowEnd() - rowStart()) < 2)
        return false;
    first = direction == Vertical ? middleCell(-1, 0) : middleCell(0, -1);
    second = middleCell(0, 0);
    return true;
}

void TriangulateStructure2D::split(Half &first, Half &second, Direction direction) const
{
    if (direction == Whole)
        return;
    // Columns 0 to 24 are parted into 0..11 and 12..24, as 12 is (0 + 25) / 2. The other axis is
    // passed on whole.
    const int column = (columnStart() + columnEnd()) / 2, row = (rowStart() + rowEnd()) / 2;
    const bool isVertical = direction == Vertical;
    first = makeHalf(columnStart(), isVertical ? column : columnEnd(), rowStart(),
                     isVertical ? rowEnd() : row);
    second = makeHalf(isVertical ? column : columnStart(), columnEnd(),
                      isVertical ? rowStart() : row, rowEnd());
}
