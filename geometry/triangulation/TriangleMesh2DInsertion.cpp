/*
 * Inserts a vertex by collecting the triangles it replaces into a Cavity and filling the hole with
 * a fan of triangles around the vertex. insert() drives the steps: location, compaction,
 * computeCavity(), then one of the two fill methods. The boundary of a cavity must be a chain in
 * which each edge ends where the next one starts, because makeFan() links its triangles by
 * position alone. Vertices, links and borders change only once a cavity has proved usable, so a
 * refusal leaves the triangulation as it was.
 */
#include "geometry/triangulation/TriangleMesh2D.h"

#include "base/LumError.h"

namespace {

/// The halves of a constrained edge that is split stay constrained.
int spokeFlag(const Cavity &cavity, int vertex)
{
    return vertex == cavity.splitStart || vertex == cavity.splitEnd;
}

bool isReadyForFan(const Cavity &cavity)
{
    // An empty boundary is refused as well, since closeFan() reads the first and the last triangle
    // of the fan.
    return cavity.status == Cavity::ForInsertion && !cavity.boundary.empty();
}

void assign(MeshElList *target, const MeshElList &list)
{
    if (target)
        *target = list;
}

} // namespace

bool TriangleMesh2D::isFacing(const NeighbourInfo &edge, const P2D &p) const
{
    // The edge is seen from outside the cavity, so its end comes first, as in the triangles of
    // makeFan(). The test is strict: a point in line with the edge gives 0 and does not face it.
    return outerSide() * cross(getPoint2D(edge.endVertex()) - p, getPoint2D(edge.startVertex()) - p)
           > 0;
}

/// Depth first and in this order, the boundary comes out as one chain.
void TriangleMesh2D::takeIntoCavity(MeshEl &triangle, int entryEdge, Cavity &cavity) const
{
    triangle.mark = 1;
    cavity.elements.append(&triangle);
    // The stack gives back the edge before the entry first. Entered by edge 0, a triangle 0 1 2
    // yields the boundary edges 0-2 and 2-1, seen from outside, each ending where the next starts.
    // The other order of pushing would break the chain.
    m_front.push_back(triangle.getNeighbourInfo(triangle.after(entryEdge)));
    m_front.push_back(triangle.getNeighbourInfo(triangle.before(entryEdge)));
}

void TriangleMesh2D::seedAtEdge(const MeshLocation &location, Cavity &cavity) const
{
    const NeighbourInfo near(location.element, location.index);
    const NeighbourInfo far = near.element->getNeighbourInfo(near.edge);
    const bool isForced = location.kind == MeshLocation::SplitEdge;
    // The ends are kept so that the two spokes that replace the edge can get its flag from
    // spokeFlag().
    if (far.flag || isForced) {
        cavity.splitStart = near.startVertex();
        cavity.splitEnd = near.endVertex();
    }
    // With a triangle on both sides, the far one is popped first: the chain goes from the end of
    // the near edge round the far side to this vertex, then back round the near side.
    cavity.turningVertex = near.startVertex();
    for (const NeighbourInfo &side : {near, far}) {
        if (side.element && side.element->border) {
            // Nothing is taken beyond the border. Its one edge will be replaced, and the chain
            // stays open between the ends of that edge.
            cavity.border = side.element;
            cavity.borderFirst = cavity.borderLast = side.edge;
            cavity.borderCount = 1;
        } else if (isForced || !side.element) {
            // A missing neighbour goes in as null, which stops the loop in growCavity() with a
            // front that is not empty, and so makes the cavity unusable.
            m_front.emplace_back(side.element, side.edge);
        } else {
            takeIntoCavity(*side.element, side.edge, cavity);
        }
    }
}

void TriangleMesh2D::seedAtVisibleBorder(const P2D &p, const MeshLocation &location, Sight sight,
                                         Cavity &cavity) const
{
    MeshEl &border = *location.element;
    const auto canTake = [&](int edge, bool isAhead) {
        // At least one old edge of the border stays: of 3 edges no more than 2 are taken.
        if (cavity.borderCount + 1 >= border.getNumVertices())
            return false;
        if (sight == Exact)
            return isFacing(border.getNeighbourInfo(edge), p);
        const P2D from = getPoint2D(border.getVertex(edge)),
                  to = getPoint2D(border.getVertex(border.after(edge)));
        // An edge in line with the point, and on its way, would be left at the side of a slit.
        const bool isOnTheWay = (isAhead ? dot(p - from, to - from) : dot(p - to, from - to)) > 0;
        const int side = Line2D(from, to).side(p);
        // Border edges run against those of the triangles inside, hence the minus. In line, the
        // edge ahead from (0,0) to (1,0) is taken for a point at (3,0), where the product is 3,
        // but not for one at (-2,0), where it is -2.
        return side == -outerSide() || (side == 0 && isOnTheWay);
    };
    cavity.border = &border;
    cavity.borderFirst = cavity.borderLast = location.index;
    cavity.borderCount = 1;
    for (; canTake(border.after(cavity.borderLast), true); ++cavity.borderCount)
        cavity.borderLast = border.after(cavity.borderLast);
    for (; canTake(border.before(cavity.borderFirst), false); ++cavity.borderCount)
        cavity.borderFirst = border.before(cavity.borderFirst);
    // Pushed in border order, the edges are popped from last to first, which is the direction of
    // the chain when they are seen from the inner triangles.
    for (int i = 0, edge = cavity.borderFirst; i < cavity.borderCount;
         ++i, edge = border.after(edge))
        m_front.push_back(border.getNeighbourInfo(edge));
}

void TriangleMesh2D::growCavity(const P2D &p, const MeshLocation &location,
                                const TriangleTest &inTheWay, Cavity &cavity, Sight sight) const
{
    MeshEl *element = location.element;
    cavity.reset();
    if (!element || location.kind == MeshLocation::OnVertex
        || (location.kind == MeshLocation::Outside && !element->border))
        return;

    // All cavities of this mesh share the one front, so inTheWay must not start to grow another.
    m_front.clear();
    if (location.kind == MeshLocation::Inside) {
        m_front.push_back(element->getNeighbourInfo(0));
        takeIntoCavity(*element, 0, cavity);
    } else if (location.kind == MeshLocation::Outside) {
        seedAtVisibleBorder(p, location, sight, cavity);
    } else {
        seedAtEdge(location, cavity);
    }

    // A triangle that is reached twice has a vertex, or a constrained edge, inside the cavity.
    while (!m_front.empty() && m_front.back().element && !m_front.back().element->mark) {
        const NeighbourInfo info = m_front.back();
        m_front.pop_back();
        if (info.element->border || info.flag || !inTheWay(info))
            cavity.boundary.push_back(info);
        else
            takeIntoCavity(*info.element, info.edge, cavity);
    }
    // The marks must go after a failure too, or the next growth would take these triangles for
    // ones reached twice.
    for (MeshEl *triangle : cavity.elements)
        triangle->mark = 0;
    if (m_front.empty())
        cavity.status = Cavity::ForInsertion;
    else
        cavity.reset();
}

void TriangleMesh2D::growFanCavity(const P2D &p, const MeshLocation &location,
                                   const TriangleTest &inTheWay, Cavity &cavity, Sight sight) const
{
    growCavity(p, location, inTheWay, cavity, sight);
    // When the point strictly faces each edge, no triangle of the fan is flat or turned over.
    if (!std::all_of(cavity.boundary.begin(), cavity.boundary.end(),
                     [&](const NeighbourInfo &edge) { return isFacing(edge, p); }))
        cavity.reset();
}

Cavity TriangleMesh2D::computeCavity(const P2D &p, const MeshLocation &location) const
{
    Cavity cavity;
    // Only the triangles at the location go: one around the point becomes three, two at a shared
    // edge become four. For a point outside none goes, and each border edge taken gets a triangle.
    growFanCavity(
        p, location, [](const NeighbourInfo &) { return false; }, cavity);
    return cavity;
}

void TriangleMesh2D::makeFan(int vertex, const Cavity &cavity, bool reuse, MeshElList &fan) const
{
    fan.clear();
    for (const NeighbourInfo &edge : cavity.boundary) {
        // These vertices are read from the element beyond the edge, outside the cavity, so
        // overwriting the old triangles does not disturb them.
        const int start = edge.startVertex(), end = edge.endVertex();
        // Each triangle taken swaps one front edge for two, so there are more boundary edges than
        // old triangles, and the last of the fan are newly made.
        MeshEl *triangle = reuse ? cavity.elements.at(fan.count()) : nullptr;
        if (triangle) {
            triangle->setVertex(0, end);
            triangle->setVertex(1, start);
            triangle->setVertex(2, vertex);
            triangle->orientation = orientation;
            triangle->region = 0;
            triangle->reused = true;
        } else {
            triangle = newTriangle(end, start, vertex);
        }
        triangle->setNeighbourInfoLinked(0, edge);
        // The first triangle has no predecessor; closeFan() sets this link once the last one
        // exists.
        triangle->setNeighbourInfoLinked(1, {fan.at(fan.count() - 1), 2, spokeFlag(cavity, start)});
        fan.append(triangle);
    }
}

void TriangleMesh2D::closeFan(int vertex, const Cavity &cavity, const MeshElList &fan)
{
    MeshEl *first = fan[0], *last = fan[fan.count() - 1];
    // These are the two free spokes. At a border they become its new edges, even when a single
    // triangle is both first and last; elsewhere they are the same edge and get linked.
    const NeighbourInfo opening(first, 1, spokeFlag(cavity, first->getVertex(1)));
    const NeighbourInfo closing(last, 2, spokeFlag(cavity, last->getVertex(0)));
    if (cavity.border)
        replaceBorderEdges(cavity, {{last->getVertex(0), closing}, {vertex, opening}});
    else
        last->setNeighbourInfoLinked(2, opening);
}

/// The new border element starts with the last of the new edges.
void TriangleMesh2D::replaceBorderEdges(const Cavity &cavity, std::vector<BorderEdge> edges)
{
    MeshEl *old = cavity.border;
    const std::size_t newEdges = edges.size();
    // The walk wraps round: of five edges, with borderFirst 4 and borderLast 0, it keeps 1, 2 and
    // 3. They are copied before the old element is deleted.
    for (int i = old->after(cavity.borderLast); i != cavity.borderFirst; i = old->after(i))
        edges.push_back({old->getVertex(i), old->getNeighbourInfo(i)});
    std::rotate(edges.begin(), edges.begin() + newEdges - 1, edges.end());
    m_borderEls.remove(old);
    m_borderEls.append(newBorder(edges));
    deleteMeshEl(old);
}

void TriangleMesh2D::replaceTriangles(const MeshElList &old, const MeshElList &made,
                                      MeshElList *added, MeshElList *removed)
{
    removeMeshEls(&old, MarkOnly);
    addMeshEls(made);
    for (MeshEl *triangle : made)
        enterInVertexIndex(triangle);
    ++changeCount;
    assign(added, made);
    assign(removed, old);
}

bool TriangleMesh2D::fillCavity(int vertex, const Cavity &cavity)
{
    if (!isReadyForFan(cavity))
        return false;
    makeFan(vertex, cavity, true, m_fan);
    closeFan(vertex, cavity, m_fan);
    for (int i = 0; i < m_fan.count(); ++i) {
        enterInVertexIndex(m_fan[i]);
        // Reused triangles are in the element list already.
        if (i >= cavity.elements.count())
            m_meshEls.append(m_fan[i]);
    }
    return true;
}

bool TriangleMesh2D::fillCavityListed(int vertex, const Cavity &cavity, MeshElList *added,
                                      MeshElList *removed)
{
    assign(added, {});
    assign(removed, {});
    if (!isReadyForFan(cavity))
        return false;
    makeFan(vertex, cavity, false, m_fan);
    closeFan(vertex, cavity, m_fan);
    replaceTriangles(cavity.elements, m_fan, added, removed);
    return true;
}

int TriangleMesh2D::insert(int vertex, MeshElList *added, MeshElList *removed, MeshEl *start)
{
    assign(added, {});
    assign(removed, {});
    if (vertex < 0 || vertex >= getNumVertices())
        return -1;
    if (m_meshEls.isEmpty()) {
        LumError(4, "TriangleMesh2D::insert", "mesh is empty!");
        return -1;
    }
    const P2D p = getPoint2D(vertex);
    const MeshLocation location = getSurroundingEl(p, start);
    if (location.kind == MeshLocation::OnVertex)
        return location.element->getVertex(location.index);

    // Compaction comes before the cavity is filled, so that the triangles this call reports as
    // removed last until a later one. The location survives it, as only deleted triangles are
    // freed.
    ++changeCount;
    compactWhenDue();
    const Cavity cavity = computeCavity(p, location);
    // A caller who wants either list needs the old triangles intact, which fillCavity() would
    // overwrite.
    if (!(added || removed ? fillCavityListed(vertex, cavity, added, removed)
                           : fillCavity(vertex, cavity)))
        return -1;
    fileVertex(vertex);
    return vertex;
}

int TriangleMesh2D::insertVertex(const GrVertex &vertex, MeshElList *added, MeshElList *removed,
                                 MeshEl *start)
{
    // The invalid number makes insert() empty both lists and return -1.
    if (!m_vertexArray)
        return insert(-1, added, removed, start);
    const int appended = m_vertexArray->addGrVertex(vertex, true);
    const int taken = insert(appended, added, removed, start);
    // Covers both refusals: if the new vertex is number 10, a twin at 4 returns 4 and a failure
    // returns -1, and in either case the appended vertex goes again.
    if (taken < appended)
        m_vertexArray->remVertex(appended);
    return taken;
}

int TriangleMesh2D::insertPoint(const P2D &p, MeshElList *added, MeshElList *removed, MeshEl *start)
{
    return insertVertex(GrVertex(getVertexMode(), p), added, removed, start);
}
