/*
 * Merges vertices that coincide and drops those that no element uses. Both ways build an IndexMap
 * from old to new numbers, closed up without gaps, and apply the same map to the elements and to
 * the derived class's vertices, so that the two keep matching. The index is rebuilt last, since it
 * is addressed by vertex number.
 */
#include "geometry/mesh/PolygonalMesh.h"

#include "base/shapes/BoundingBox3D.h"
#include "geometry/Counting.h"

namespace {

/// The vertex numbers cell by cell, in a grid with about ten vertices to a cell.
std::vector<std::vector<int>> sortIntoCells(const GrVertexArray &vertices)
{
    // Needs at least one vertex, as the count becomes a divisor below.
    const int n = vertices.count();
    BoundingBox3D box;
    for (int i = 0; i < n; ++i)
        box.extend(vertices.getPoint(i));
    // The extra hundredth keeps the outermost vertex below the full extent, and so inside the last
    // cell.
    const V3D size = 1.01 * (box.max - box.min);
    const double extent[] = {size.x, size.y, size.z};

    const auto isWide = [](double width) { return width >= baseEpsilon; };
    const int wideAxes = int(std::count_if(extent, extent + 3, isWide));
    const double cellCount = double(n) / std::min(10, n);
    // 1000 vertices make 100 cells; over three wide axes that is 4.64, rounded to 5 per axis and
    // 125 cells in all. Flat axes are not divided, and without a wide one there is a single cell.
    const int cellsPerAxis = int(std::pow(cellCount, 1.0 / std::max(wideAxes, 1)) + 0.5);

    std::vector<std::vector<int>> cells(std::size_t(std::pow(cellsPerAxis, wideAxes) + 0.5));
    for (int i = 0; i < n; ++i) {
        const V3D way = vertices.getPoint(i) - box.min;
        const double offset[] = {way.x, way.y, way.z};
        int cell = 0;
        for (int axis = 0; axis < 3; ++axis) {
            if (isWide(extent[axis]))
                cell = cell * cellsPerAxis + cellIndex(offset[axis], extent[axis], cellsPerAxis);
        }
        cells[cell].push_back(i);
    }
    return cells;
}

} // namespace

void PolygonalMesh::findDoubleVertices(IndexMap &map, int vertexMatch) const
{
    map = IndexMap(getNumVertices());
    for (int vertex = 0; vertex < map.size(); ++vertex)
        map.set(vertex, vertex);

    const GrVertexArray *vertices = getVertexArray();
    if (vertices && vertices->count() > 0) {
        for (const std::vector<int> &cell : sortIntoCells(*vertices)) {
            for (auto vertex = cell.begin(); vertex != cell.end(); ++vertex) {
                // Cells hold their vertices in ascending order. When no earlier one matches, the
                // search ends at the vertex itself, which then keeps its own number.
                const auto twin = std::find_if(cell.begin(), vertex, [&](int earlier) {
                    return vertices->equalVertices(*vertex, earlier, vertexMatch);
                });
                map.set(*vertex, map[*twin]);
            }
        }
    }
    // A double names a lower vertex, which has its new number by now: 0 0 2 2 becomes 0 0 1 1,
    // with a newCount of 2.
    for (int vertex = 0; vertex < map.size(); ++vertex)
        map.set(vertex, map[vertex] == vertex ? map.newCount++ : map[map[vertex]]);
}

bool PolygonalMesh::remapMeshElVertices(const IndexMap &map)
{
    for (const MeshElList *list : {&m_meshEls, &m_borderEls}) {
        for (MeshEl *element : liveElements(*list)) {
            for (int i = 0; i < element->getNumVertices(); ++i)
                element->setVertex(i, map[element->getVertex(i)]);
        }
    }
    return true;
}

bool PolygonalMesh::removeDoubleVertices(int vertexMatch)
{
    IndexMap map;
    findDoubleVertices(map, vertexMatch);
    const bool areElementsMapped = remapMeshElVertices(map);
    const bool areVerticesMapped = remapVertices(map);
    updateVertexIndex();
    return areElementsMapped && areVerticesMapped;
}

int PolygonalMesh::removeUnusedVertices()
{
    IndexMap map(getNumVertices());
    // Borders do not keep a vertex in use. With 5 vertices and elements on 0, 2 and 3, those
    // become 0, 1 and 2, and two are dropped.
    for (const MeshEl *element : liveElements(m_meshEls)) {
        for (int vertex : *element)
            map.set(vertex, vertex);
    }
    for (int vertex = 0; vertex < map.size(); ++vertex) {
        if (map[vertex] >= 0)
            map.set(vertex, map.newCount++);
    }
    const int dropped = map.size() - map.newCount;
    if (dropped > 0) {
        remapMeshElVertices(map);
        remapVertices(map);
        updateVertexIndex();
    }
    return dropped;
}
