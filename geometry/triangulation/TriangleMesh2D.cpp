/*
 * Keeps a mesh of triangles whose neighbour links are mutual, together with an optional quadtree
 * grid of its vertices. Links that come from other meshes or from files are checked by
 * dropOneSidedLinks(), while the elements built here are linked from both sides at once. The
 * quadtree grid knows vertices by number, so clearing and renumbering the mesh have to carry it
 * along. Work on the grid is skipped as long as there is none.
 */
#include "geometry/triangulation/TriangleMesh2D.h"

#include "base/LumError.h"
#include "geometry/Counting.h"

namespace {

bool isMutual(const MeshEl &element, int edge)
{
    const NeighbourInfo info = element.getNeighbourInfo(edge);
    if (!info.element || info.element == &element)
        return false;
    // The way back has to lead to this very edge, and since neighbours share an orientation, their
    // common edge runs in opposite directions.
    const NeighbourInfo back = info.element->getNeighbourInfo(info.edge);
    return back.element == &element && back.edge == edge && back.startVertex() == info.endVertex()
           && back.endVertex() == info.startVertex();
}

} // namespace

// A source that is a TriangleMesh2D already has mutual links; those of another mesh are checked.
// The quadtree grid is not taken over.
TriangleMesh2D::TriangleMesh2D(const Mesh2D &source) : Mesh2D(source)
{
    if (const auto *triangles = dynamic_cast<const TriangleMesh2D *>(&source))
        exactWalk = triangles->exactWalk;
    else
        dropOneSidedLinks();
    if (orientation == Tr2D::Unknown)
        orientation = Tr2D::CounterClockwise;
}

TriangleMesh2D::TriangleMesh2D(const TriangleMesh2D &source)
    : Mesh2D(source), exactWalk(source.exactWalk)
{
}

TriangleMesh2D::TriangleMesh2D(const P2D &a, const P2D &b, int rows, int columns,
                               Tr2D::Orientation wanted)
    : exactWalk(true)
{
    // Has to be set before the grid is built, since the elements take their orientation from it.
    orientation = wanted;
    // Rows and columns count vertices, so two of each make the smallest grid. Dividing avoids an
    // overflow of rows * columns. After the report the mesh has no elements.
    if (rows < 2 || columns < 2 || rows > maxGridCells / columns)
        LumError(4, "TriangleMesh2D::TriangleMesh2D",
                 "Construction of TriangleMesh2D not possible");
    else
        buildGrid(a, b, rows, columns);
}

void TriangleMesh2D::buildGrid(const P2D &a, const P2D &b, int n, int m)
{
    P2D c(a.x, b.y), d(b.x, a.y);
    // Of the two other corners of the rectangle, c must be on the inner side of a-b, or all
    // triangles would be turned the wrong way.
    if (Line2D(a, b).side(c) == outerSide())
        std::swap(c, d);
    m_vertexArray = makeRef<GrVertexArray>(n * m, 0, 2);
    for (int k = 0; k < n * m; ++k) {
        const double s = double(k / m) / (n - 1), t = double(k % m) / (m - 1);
        m_vertexArray->setPoint(k, interpolate(interpolate(b, s, c), t, interpolate(d, s, a)));
    }

    // Each cell appends two triangles, row by row, so their places follow from row and column.
    const auto first = [&](int i, int j) { return m_meshEls[2 * (i * (m - 1) + j)]; };
    const auto second = [&](int i, int j) { return m_meshEls[2 * (i * (m - 1) + j) + 1]; };
    for (int i = 0; i < n - 1; ++i) {
        for (int j = 0, k = i * m; j < m - 1; ++j, ++k) {
            m_meshEls.append(newTriangle(k, k + m, k + m + 1));
            m_meshEls.append(newTriangle(k, k + m + 1, k + 1));
            // The diagonal joins the two triangles of a cell. The other links go back to the cell
            // before and the row before, which exist already.
            first(i, j)->setNeighbourInfoLinked(2, {second(i, j), 0});
            if (j > 0)
                first(i, j)->setNeighbourInfoLinked(0, {second(i, j - 1), 1});
            if (i > 0)
                second(i, j)->setNeighbourInfoLinked(2, {first(i - 1, j), 1});
        }
    }

    std::vector<BorderEdge> outline;
    const auto add = [&](const NeighbourInfo &edge) {
        // The border runs against the triangles, so an edge starts there where the inner one ends.
        outline.push_back({edge.endVertex(), edge});
    };
    // The four loops go once around without a gap. With 2 rows of 3 vertices the starts are 0, 1,
    // 2, 5, 4, 3.
    for (int j = 0; j < m - 1; ++j)
        add({second(0, j), 2});
    for (int i = 0; i < n - 1; ++i)
        add({second(i, m - 2), 1});
    for (int j = m - 2; j >= 0; --j)
        add({first(n - 2, j), 1});
    for (int i = n - 2; i >= 0; --i)
        add({first(i, 0), 0});
    m_borderEls.append(newBorder(outline));
}

MeshEl *TriangleMesh2D::newTriangle(int a, int b, int c) const
{
    MeshEl *triangle = newMeshEl3(a, b, c);
    triangle->orientation = orientation;
    return triangle;
}

// The edges have to form a closed chain, each ending where the next one starts. The caller enters
// the border in the list.
MeshEl *TriangleMesh2D::newBorder(const std::vector<BorderEdge> &edges) const
{
    MeshEl *border = newMeshElN(int(edges.size()));
    border->border = true;
    border->orientation = oppositeOrientation(orientation);
    for (int i = 0; i < border->getNumVertices(); ++i) {
        border->setVertex(i, edges[i].start);
        border->setNeighbourInfoLinked(i, edges[i].inside);
    }
    return border;
}

void TriangleMesh2D::buildQuadtreeGrid(const BBox2D &box, int cellsPerSide)
{
    // An existing grid keeps its cells, and the box and the cell count are then ignored.
    if (!m_quadtreeGrid)
        m_quadtreeGrid = std::make_unique<VertexQuadtreeGrid>(box, cellsPerSide);
    // Tells which vertices an element uses; the others are not filed.
    buildVertexIndex();
    for (int vertex = 0; vertex < getNumVertices(); ++vertex) {
        if (indexedElement(vertex))
            fileVertex(vertex);
    }
}

void TriangleMesh2D::buildQuadtreeGridFromBounds(int cellsPerSide)
{
    BBox2D box;
    getBoundingBox2D(box);
    buildQuadtreeGrid(box, cellsPerSide);
}

void TriangleMesh2D::fileVertex(int vertex)
{
    if (m_quadtreeGrid)
        m_quadtreeGrid->addVertex(*m_vertexArray, vertex);
}

void TriangleMesh2D::forgetUnusedVertices()
{
    buildVertexIndex();
    for (int vertex = 0; m_quadtreeGrid && vertex < getNumVertices(); ++vertex) {
        if (!indexedElement(vertex) && m_quadtreeGrid->hasVertex(vertex))
            m_quadtreeGrid->removeVertex(*m_vertexArray, vertex);
    }
}

void TriangleMesh2D::clear()
{
    Mesh2D::clear();
    m_quadtreeGrid.reset();
}

bool TriangleMesh2D::remapMeshElVertices(const IndexMap &map)
{
    Mesh2D::remapMeshElVertices(map);
    if (!m_quadtreeGrid)
        return true;
    // Vertices that are dropped have to go while the grid still has the old numbers, thus before
    // renumber().
    for (int vertex = 0; vertex < map.size(); ++vertex) {
        if (map[vertex] < 0 && m_quadtreeGrid->hasVertex(vertex))
            m_quadtreeGrid->removeVertex(*m_vertexArray, vertex);
    }
    m_quadtreeGrid->renumber(map);
    return true;
}

bool TriangleMesh2D::isSoundElement(const MeshEl &element) const
{
    return (element.border || element.getNumVertices() == 3) && Mesh2D::isSoundElement(element);
}

MeshFile::Result TriangleMesh2D::readTopology(FILE *file, MeshFile::Format format)
{
    const auto result = Mesh2D::readTopology(file, format);
    // Done whatever the result, so that even after a failed read no one-sided link stays.
    dropOneSidedLinks();
    return result;
}

void TriangleMesh2D::dropOneSidedLinks()
{
    for (const MeshElList *list : {&m_meshEls, &m_borderEls}) {
        for (MeshEl *element : liveElements(*list)) {
            for (int edge = 0; edge < element->getNumVertices(); ++edge) {
                // One pass is enough: clearing a link that is not mutual can't break one that is,
                // because nothing mutual leads to that edge.
                if (!isMutual(*element, edge))
                    element->setNeighbourInfo(edge, {});
            }
        }
    }
}

void TriangleMesh2D::compact()
{
    removeMeshEls(nullptr, Delete);
    changeCount = 0;
}

void TriangleMesh2D::compactWhenDue()
{
    // A period of 0 or less turns this off. With 100, the hundredth change makes it due, and
    // compact() starts the count again.
    if (compactPeriod > 0 && changeCount >= compactPeriod)
        compact();
}
