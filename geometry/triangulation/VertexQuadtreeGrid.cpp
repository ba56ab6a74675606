/*
 * Files vertex numbers under the quadtree leaf that their position falls in, so that a near vertex
 * is found by going down one tree. A leaf holds the first number of a linked list, and m_next,
 * shared by all cells, holds the one behind each vertex. Adding puts a vertex at the front and
 * splits a leaf that gets too full; removing merges leaves that have become sparse. Both then
 * correct the parents, which keep a count and one vertex from below.
 */
#include "geometry/triangulation/VertexQuadtreeGrid.h"

#include "base/LumError.h"
#include "geometry/Prefetch.h"

#include <utility>

namespace {

VertexQuadtree &leafIn(Quadtree &tree, const P2D &p)
{
    return static_cast<VertexQuadtree &>(*tree.nearestLeaf(p));
}

bool hasOnlyLeaves(const VertexQuadtree &node)
{
    return node.getChild(0)->isLeaf() && node.getChild(1)->isLeaf() && node.getChild(2)->isLeaf()
           && node.getChild(3)->isLeaf();
}

} // namespace

std::unique_ptr<Quadtree> VertexQuadtreeGrid::createCell(const BBox2D &region, int level,
                                                         Quadtree *parent) const
{
    return std::make_unique<VertexQuadtree>(region, level, parent);
}

void VertexQuadtreeGrid::reserve(int vertexCount)
{
    if (vertexCount > int(m_next.size()))
        m_next.resize(vertexCount, notFiled);
}

bool VertexQuadtreeGrid::hasVertex(int vertex) const
{
    // The last vertex of a list has -1 here and is filed all the same, so the test is against
    // notFiled, not for a negative number.
    return vertex >= 0 && vertex < int(m_next.size()) && m_next[vertex] != notFiled;
}

/// All points go down one level at a time, so that the waits for memory overlap.
std::vector<int> VertexQuadtreeGrid::findNearVertices(const std::vector<P2D> &points) const
{
    std::vector<const Quadtree *> nodes;
    for (const P2D &p : points)
        nodes.push_back(&cellOf(p));
    for (int level = 0; level < VertexQuadtree::maxLevel; ++level) {
        for (std::size_t i = 0; i < points.size(); ++i) {
            if (const Quadtree *child = nodes[i]->nearestChild(points[i]))
                prefetch(nodes[i] = child, sizeof(VertexQuadtree));
        }
    }
    std::vector<int> vertices;
    for (const Quadtree *leaf : nodes)
        vertices.push_back(static_cast<const VertexQuadtree *>(leaf)->head);
    return vertices;
}

void VertexQuadtreeGrid::prefetchLink(int vertex) const
{
    if (vertex >= 0 && vertex < int(m_next.size()))
        prefetch(&m_next[vertex]);
}

void VertexQuadtreeGrid::push(VertexQuadtree &leaf, int vertex)
{
    m_next[vertex] = std::exchange(leaf.head, vertex);
    ++leaf.vertexCount;
}

void VertexQuadtreeGrid::addVertex(const GrVertexArray &vertices, int vertex)
{
    const P2D p = vertices.getPoint2D(vertex);
    if (vertex < 0 || hasVertex(vertex) || !expand(p))
        return;
    reserve(vertex + 1);
    VertexQuadtree &leaf = leafIn(cellOf(p), p);
    push(leaf, vertex);
    for (VertexQuadtree *node = leaf.parent(); node; node = node->parent())
        ++node->vertexCount;
    if (leaf.vertexCount > VertexQuadtree::maxVertices && leaf.level() < VertexQuadtree::maxLevel)
        split(leaf, vertices);
}

void VertexQuadtreeGrid::split(VertexQuadtree &leaf, const GrVertexArray &vertices)
{
    leaf.subdivide();
    // If subdivide() leaves the leaf whole, -1 skips the loop. The successor is read before push()
    // overwrites it. The split node keeps its head and count, which also suit an inner node. A
    // child that gets all the vertices stays over the limit until its next one comes.
    for (int vertex = leaf.isLeaf() ? -1 : leaf.head; vertex >= 0;) {
        const int next = m_next[vertex];
        push(leafIn(leaf, vertices.getPoint2D(vertex)), vertex);
        vertex = next;
    }
}

void VertexQuadtreeGrid::merge(VertexQuadtree &node)
{
    // The link to fill next, at first the node's own head. An empty child writes -1 there, which
    // the next child overwrites, so the four lists join without a gap and end with -1.
    int *end = &node.head;
    for (unsigned i = 0; i < 4; ++i) {
        for (*end = node.getChild(i)->head; *end >= 0;)
            end = &m_next[*end];
    }
    node.deleteChildren();
}

/// Returns the leaf that had the vertex. One on the line between two cells may be in either:
/// growing moves the outer border inside.
VertexQuadtree *VertexQuadtreeGrid::unlink(const P2D &position, int vertex)
{
    const double nudges[] = {0, -2 * baseEpsilon, 2 * baseEpsilon};
    for (double dx : nudges) {
        for (double dy : nudges) {
            VertexQuadtree &leaf = leafIn(cellOf(position + V2D(dx, dy)), position);
            int *link = &leaf.head;
            while (*link >= 0 && *link != vertex)
                link = &m_next[*link];
            if (*link >= 0) {
                *link = std::exchange(m_next[vertex], notFiled);
                --leaf.vertexCount;
                return &leaf;
            }
        }
    }
    return nullptr;
}

bool VertexQuadtreeGrid::removeVertex(const GrVertexArray &vertices, int vertex)
{
    const VertexQuadtree *leaf = unlink(vertices.getPoint2D(vertex), vertex);
    if (!leaf) {
        LumError(4, "VertexQuadtreeGrid::removeVertex()",
                 "Vertex does not belong to quadtree, can't remove it\n");
        return false;
    }
    // Read now, because merging the parent deletes this leaf.
    const int successor = leaf->head;
    for (VertexQuadtree *node = leaf->parent(); node; node = node->parent()) {
        // A leaf splits at 21 vertices and its children merge at 19, so one vertex that comes and
        // goes doesn't cause both in turn. A merged node is a leaf, so its parent may merge next.
        if (--node->vertexCount < VertexQuadtree::maxVertices && hasOnlyLeaves(*node)) {
            merge(*node);
        } else if (node->head == vertex) {
            node->head = successor;
            // The leaf may be empty now. Then a child's head serves, already corrected since the
            // loop comes from below.
            for (int i = 3; i >= 0 && node->head < 0; --i)
                node->head = node->getChild(i)->head;
        }
    }
    return true;
}

void VertexQuadtreeGrid::renumber(const IndexMap &map)
{
    // The old links are still read while the new ones are written, so these need their own vector.
    std::vector<int> next(std::max<std::size_t>(map.size(), m_next.size()), notFiled);
    for (const auto &cell : m_cells)
        renumber(static_cast<VertexQuadtree &>(*cell), map, next);
    m_next = std::move(next);
}

/// Of vertices that get the same number, one stays.
void VertexQuadtreeGrid::renumber(VertexQuadtree &node, const IndexMap &map,
                                  std::vector<int> &next) const
{
    node.vertexCount = 0;
    if (!node.isLeaf()) {
        node.head = map[node.head];
        for (unsigned i = 0; i < 4; ++i) {
            renumber(*node.getChild(i), map, next);
            node.vertexCount += node.getChild(i)->vertexCount;
        }
        return;
    }
    int *end = &node.head;
    // Take a list 5, 7, 9 and a map from 5 and 7 to 2 and from 9 to 4: 2 becomes the head, 7 is
    // skipped because next[2] is no longer notFiled, 4 follows 2, and the count is 2.
    for (int old = std::exchange(node.head, -1); old >= 0; old = m_next[old]) {
        const int vertex = map[old];
        if (vertex < 0 || vertex >= int(next.size()) || next[vertex] != notFiled)
            continue;
        *end = vertex;
        end = &(next[vertex] = -1);
        ++node.vertexCount;
    }
}
