/*
 * Triangulates the region between closed loops with an advancing front. Each loop becomes a border
 * element and its nodes the first front, where a node's neighbour is the element edge behind the
 * stretch to the next node. advance() picks a front edge and its third corner, cutTriangle() links
 * the new triangle and mends the ring, and bridge() takes over where the third corner is not next
 * to the edge. A ring that is left goes back to a queue, so the rings take turns, one triangle
 * each. A single failed step gives up the whole mesh.
 */
#include "geometry/triangulation/FrontTriangulation.h"

#include "geometry/containers/PtrQueue.h"

namespace {

using Rings = TriangulateStructure2D;

void join(FrontNode &from, FrontNode &to)
{
    from.next = &to;
    to.prev = &from;
}

/// Each ring waits in a queue, by one of its nodes. In the first phase the holes grow until they
/// meet another ring; in the second all rings that are left enclose nothing but their own region.
class Front
{
public:
    Front(Rings &rings, ConstrDelMesh2D &mesh) : m_rings(rings), m_mesh(mesh)
    {
        for (FrontNode *start : rings.getLoopStarts()) {
            addBorder(*start);
            m_firstPhase.append(start);
        }
    }

    bool run()
    {
        while (FrontNode *ring = m_firstPhase.takeFirst()) {
            if (!advance(*ring, m_firstPhase))
                return false;
        }
        m_rings.ringMode = Rings::OneRing;
        while (FrontNode *ring = m_secondPhase.takeFirst()) {
            if (!advance(*ring, m_secondPhase))
                return false;
        }
        return true;
    }

private:
    using Queue = PtrQueue<FrontNode>;

    void addBorder(FrontNode &loopStart)
    {
        // Starting behind loopStart makes it the last entry, which ends the walk even in a ring of
        // one node.
        FrontNodes nodes = {loopStart.next};
        while (nodes.back() != &loopStart)
            nodes.push_back(nodes.back()->next);
        MeshEl *border = m_mesh.newMeshElN(int(nodes.size()));
        border->border = true;
        border->orientation = Tr2D::Clockwise;
        for (int i = 0; i < border->getNumVertices(); ++i) {
            border->setVertex(i, nodes[i]->vertex);
            nodes[i]->neighbour = {border, i};
        }
        m_mesh.getBorderElList().append(border);
        // A region with n corners and h holes takes n + 2h - 2 triangles, so this sum is an upper
        // bound. A square with a triangular hole needs 7 and is allowed 6 + 5 = 11. The bound
        // makes run() end even if the front goes astray.
        m_trianglesLeft += border->getNumVertices() + 2;
    }

    bool advance(FrontNode &ring, Queue &queue)
    {
        FrontNode *const base = m_rings.chooseBaseNode(ring);
        if (--m_trianglesLeft < 0 || !m_rings.isEdgeFree(*base, *base->next))
            return false;
        // Only in the second phase is a ring of three surely the last triangle. Earlier it may be
        // a triangular hole, or have other rings to deal with.
        if (&queue == &m_secondPhase && base->next->next->next == base) {
            cutTriangle(*base, *base->prev, queue);
            return true;
        }
        FrontNode *from = base;
        // An edge without a third corner doesn't end the ring; the next ones are tried until the
        // walk is back at the base.
        do {
            if (FrontNode *third = m_rings.getThird(*from, *from->next)) {
                cutTriangle(*from, *third, queue);
                return true;
            }
        } while ((from = from->next) != base);
        return false;
    }

    void cutTriangle(FrontNode &from, FrontNode &third, Queue &queue)
    {
        FrontNode &to = *from.next;
        // The front runs from-to, the triangle to-from. Its edge 0 thus lies on the front edge,
        // edge 1 runs from-third and edge 2 third-to.
        MeshEl *triangle = m_mesh.newMeshEl3(to.vertex, from.vertex, third.vertex);
        triangle->orientation = Tr2D::CounterClockwise;
        m_mesh.getMeshElList().append(triangle);
        const NeighbourInfo towardsThird(triangle, 1), fromThird(triangle, 2);

        const bool closesAhead = &third == to.next, closesBehind = &third == from.prev;
        triangle->setNeighbourInfoLinked(0, from.neighbour);
        // With third right after to, the front edge to-third is used up as well. Its neighbour has
        // to be linked before the node goes.
        if (closesAhead) {
            triangle->setNeighbourInfoLinked(fromThird.edge, to.neighbour);
            m_rings.removeNode(to);
        }
        if (closesBehind) {
            triangle->setNeighbourInfoLinked(towardsThird.edge, third.neighbour);
            m_rings.removeNode(from);
        }

        // When both sides close, the ring had three nodes and nothing is queued. Otherwise one new
        // edge replaces two old ones and the ring waits again.
        if (closesAhead && closesBehind)
            m_rings.removeNode(third);
        else if (closesAhead)
            queue.append(addFrontEdge(from, third, towardsThird));
        else if (closesBehind)
            queue.append(addFrontEdge(third, to, fromThird));
        else
            bridge(from, third, triangle, queue);
    }

    FrontNode *addFrontEdge(FrontNode &from, FrontNode &to, const NeighbourInfo &behind)
    {
        join(from, to);
        from.neighbour = behind;
        Rings::updateAngle(from);
        Rings::updateAngle(to);
        return &from;
    }

    /// The triangle parts its ring in two, or joins it to another, which has its place in a queue.
    void bridge(FrontNode &from, FrontNode &third, MeshEl *triangle, Queue &queue)
    {
        FrontNode &to = *from.next;
        // Has to be asked before the links change, since the answer decides whether one or two
        // rings result.
        const bool parts = Rings::isOnRing(third, to);
        FrontNode &twin = *m_rings.duplicateNode(third);
        // Comes first because third.next is overwritten below. In the ring 0 1 2 3 4 5 with from
        // 0, to 1 and third 3, the twin 3' leads on to 4, which leaves the rings 1 2 3 and 0 3' 4
        // 5.
        join(twin, *third.next);
        addFrontEdge(from, twin, {triangle, 1});
        addFrontEdge(third, to, {triangle, 2});
        if (!parts)
            return;
        for (FrontNode *ring : {&to, &from}) {
            const bool leavesFirstPhase =
                &queue == &m_firstPhase && Rings::ringOrientation(*ring) == 2;
            if (leavesFirstPhase)
                Rings::reverseRingAngles(*ring);
            (leavesFirstPhase ? m_secondPhase : queue).append(ring);
        }
    }

    Rings &m_rings;
    ConstrDelMesh2D &m_mesh;
    Queue m_firstPhase, m_secondPhase;
    int m_trianglesLeft = 0; ///< more can't fit between the loops
};

bool hasTurnedTriangle(const Mesh2D &mesh)
{
    const MeshElList &triangles = mesh.getMeshElList();
    return std::any_of(triangles.begin(), triangles.end(), [&](const MeshEl *triangle) {
        // The negated test also counts a flat triangle, and one whose area is not a number, as
        // turned.
        return !(mesh.getSignedArea(*triangle) > 0);
    });
}

} // namespace

Ref<ConstrDelMesh2D> triangulateFront(const Mesh2D &domain, TriangulateStructure2D &rings)
{
    if (rings.getLoopStarts().empty())
        return nullptr;
    auto mesh = makeRef<ConstrDelMesh2D>();
    // The mesh gets its own copy of the vertices in the same order, so the vertex numbers in the
    // nodes fit both meshes.
    mesh->setVertexArray(makeRef<GrVertexArray>(*domain.getVertexArray()));
    return Front(rings, *mesh).run() && !hasTurnedTriangle(*mesh) ? mesh : nullptr;
}
