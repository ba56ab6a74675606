/*
 * Finds edges that run between the same points in opposite directions, links their elements, and
 * returns the edges left over as border loops. The constructor turns each element into a ring of
 * edge records and groups these into buckets by starting point. establishNeighbourInfos then joins
 * twins, which fuses their rings, and traces the rings that remain. Removing an edge takes it out
 * of its bucket only; the record stays in m_edges, so pointers to it remain valid.
 */
#include "geometry/mesh/SparseVector.h"

#include "base/LumError.h"

namespace {

void connect(SparseVector::Edge *first, SparseVector::Edge *second)
{
    first->link = second;
    second->backLink = first;
}

} // namespace

SparseVector::SparseVector(const PolygonalMesh &domain, const MeshElList &elements)
{
    // Other dimensions leave no edges behind, and establishNeighbourInfos then finds no loops and
    // returns true.
    if (domain.dimension() < 2 || domain.dimension() > 4) {
        LumError(4, "SparseVector::SparseVector", "dimension not implemented");
        return;
    }
    for (MeshEl *element : liveElements(elements))
        addRing(*element);
    sortEdges(domain);
}

/// Clockwise elements are run through backwards, along their neighbours.
void SparseVector::addRing(MeshEl &element)
{
    // In a clockwise triangle, record 0 starts at vertex 0, takes the neighbour across edge 2 and
    // links to record 2, so the ring runs counterclockwise.
    const bool isClockwise = element.orientation == Tr2D::Clockwise;
    const std::size_t first = m_edges.size();
    for (int i = 0; i < element.getNumVertices(); ++i)
        m_edges.push_back(
            {isClockwise ? element.getNeighbourInfo(element.before(i)) : NeighbourInfo(&element, i),
             element.getVertex(i)});
    // The links point into m_edges. A deque keeps its elements in place when more are appended, so
    // rings added later do not disturb them.
    for (int i = 0; i < element.getNumVertices(); ++i)
        connect(&m_edges[first + i],
                &m_edges[first + (isClockwise ? element.before(i) : element.after(i))]);
}

void SparseVector::sortEdges(const PolygonalMesh &domain)
{
    std::vector<std::pair<double, Edge *>> sorted;
    for (Edge &edge : m_edges) {
        // NaN compares false with everything and would break the ordering that the sort requires.
        const double key = domain.getBorderSortValue(edge.vertex);
        sorted.emplace_back(std::isnan(key) ? 0 : key, &edge);
    }
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const auto &a, const auto &b) { return a.first < b.first; });

    const auto put = [&](Edge *edge) {
        edge->bucket = int(m_buckets.size()) - 1;
        m_buckets.back().append(edge);
    };
    // Each edge without a bucket opens one and gathers later edges whose keys lie within
    // baseEpsilon of its own. The key only narrows the search; isBorderStartShared decides. Keys
    // are compared with the opener, not with the previous edge, so a bucket cannot drift along a
    // run of close keys.
    for (auto opener = sorted.begin(); opener != sorted.end(); ++opener) {
        if (opener->second->bucket >= 0)
            continue;
        m_buckets.emplace_back();
        put(opener->second);
        for (auto other = opener + 1;
             other != sorted.end() && other->first - opener->first < baseEpsilon; ++other) {
            if (other->second->bucket < 0
                && domain.isBorderStartShared(opener->second->vertex, other->second->vertex))
                put(other->second);
        }
    }
    m_count = int(m_edges.size());
}

SparseVector::Edge *SparseVector::first()
{
    m_cursorBucket = 0;
    m_cursorPos = -1;
    return next();
}

SparseVector::Edge *SparseVector::next()
{
    for (++m_cursorPos; m_cursorBucket < int(m_buckets.size()); ++m_cursorBucket, m_cursorPos = 0) {
        if (Edge *edge = m_buckets[m_cursorBucket].at(m_cursorPos))
            return edge;
    }
    m_cursorBucket = 0;
    m_cursorPos = -1;
    return nullptr;
}

void SparseVector::removeEdge(Edge &edge)
{
    // With the cursor at 2, removing position 1 moves the following entries down; the cursor steps
    // back to 1, and next() still reaches the entry that was at 3.
    const int position = m_buckets[edge.bucket].indexOf(&edge);
    if (!m_buckets[edge.bucket].removeAt(position))
        return;
    if (edge.bucket == m_cursorBucket && m_cursorPos >= position)
        --m_cursorPos;
    --m_count;
}

SparseVector::Edge *SparseVector::getNeighbour(const Edge &edge) const
{
    if (!edge.link)
        return nullptr;
    // A twin starts in the bucket where this edge ends and ends in the bucket where this one
    // starts. If several fit, the first is kept and the others are reported.
    Edge *twin = nullptr;
    for (Edge *other : m_buckets[edge.link->bucket]) {
        // A closed curve is not its own twin, nor are two arcs that make a loop each other's.
        const bool completesLoop =
            other == edge.link && other->link == &edge && other->info.element == edge.info.element;
        if (other == &edge || completesLoop || !other->link || other->link->bucket != edge.bucket)
            continue;
        if (twin)
            LumError(4, "SparseVector::getNeighbour()", "more than 2 edges fitting together");
        else
            twin = other;
    }
    return twin;
}

void SparseVector::joinEdges(Edge &edge, Edge &twin)
{
    if (twin.info.element)
        twin.info.element->setNeighbourInfoLinked(twin.info.edge, edge.info);
    // The copies keep the old links while connect overwrites them. Joining a1 of ring a1 a2 a3
    // with b1 of ring b1 b2 b3 connects a3 to b2 and b3 to a2, which leaves the ring a2 a3 b2 b3.
    const Edge one = edge, other = twin;
    connect(one.backLink, other.link);
    connect(other.backLink, one.link);
    // Clearing has to follow both connects, because these write to the pair itself when one
    // directly follows the other.
    for (Edge *joined : {&edge, &twin}) {
        joined->link = joined->backLink = nullptr;
        removeEdge(*joined);
    }
}

SparseVector::Edge *SparseVector::findOpen(const Edge &edge) const
{
    const PtrArray<Edge> &bucket = m_buckets[edge.bucket];
    // Edges of finished loops keep their depth but have left the bucket, so they are not found
    // again.
    const auto open = std::find_if(bucket.begin(), bucket.end(),
                                   [](const Edge *other) { return other->pathDepth >= 0; });
    return open == bucket.end() ? nullptr : *open;
}

bool SparseVector::traceBorder(std::vector<Loop> &loops, Edge &start)
{
    std::vector<Edge *> ring = {&start};
    do {
        const Edge *edge = ring.back();
        // More ring entries than edges left means that the links circle without coming back to the
        // start.
        if (!edge->link || edge->link->backLink != edge || int(ring.size()) > m_count) {
            LumError(4, "SparseVector::establishNeighbourInfos",
                     "Can't determine border correctly");
            return false;
        }
        ring.push_back(edge->link);
    } while (ring.back() != &start);

    // Whenever the path returns to a point, the part since then is cut off as a loop. Starting
    // points P Q R Q S P give the loop Q R first, then P Q S. The start stands at the end of the
    // ring again, so the last loop closes too.
    std::vector<Edge *> path;
    for (Edge *edge : ring) {
        if (const Edge *open = findOpen(*edge)) {
            const auto loopStart = path.begin() + open->pathDepth;
            Loop &loop = loops.emplace_back();
            for (auto done = loopStart; done != path.end(); ++done) {
                loop.push_back((*done)->info);
                removeEdge(**done);
            }
            path.erase(loopStart, path.end());
        }
        edge->pathDepth = int(path.size());
        path.push_back(edge);
    }
    return true;
}

bool SparseVector::establishNeighbourInfos(const PolygonalMesh &domain, std::vector<Loop> &loops)
{
    loops.clear();
    // All twins are joined before tracing begins, so that the rings hold border edges only. Both
    // walks remove edges while they run, which removeEdge allows for by moving the cursor.
    for (Edge *edge = first(); edge; edge = next()) {
        Edge *twin = getNeighbour(*edge);
        if (twin && domain.areBorderIndicesValid(edge->vertex, twin->vertex))
            joinEdges(*edge, *twin);
    }
    for (Edge *edge = first(); edge; edge = next()) {
        if (!traceBorder(loops, *edge))
            return false;
    }
    return true;
}
