/*
 * Keeps the mesh's elements and the borders around them consistent through copying, removal, walks
 * around a vertex and reading. A copy takes two passes: appendClones fills the lists and leaves in
 * each original the place of its clone, then linkToClones turns the neighbour links over to the
 * clones. Removal has two stages as well, a mark first and the clearing of the list later, so
 * lookups have to check that an element is live. The optional vertex index points into the element
 * list, and what deletes elements or renumbers vertices has to clean or rebuild it.
 */
#include "geometry/mesh/PolygonalMesh.h"

#include "base/LumError.h"
#include "geometry/mesh/TopologyBlock.h"

namespace {

// Writes to the originals too: their number becomes the place that the clone takes in the target
// list. With 4 elements there already, the first original gets 4.
void appendClones(const MeshElList &originals, int vertexOffset, MeshElList &clones)
{
    for (MeshEl *original : originals) {
        original->number = clones.count();
        MeshEl *clone = original->clone();
        for (int i = 0; i < clone->getNumVertices(); ++i) {
            // Negative numbers stay as they are; the offset could turn them into numbers of real
            // vertices.
            if (clone->getVertex(i) >= 0)
                clone->setVertex(i, clone->getVertex(i) + vertexOffset);
        }
        clones.append(clone);
    }
}

/// A fresh clone names the originals as its neighbours; their numbers lead to their clones.
void linkToClones(MeshEl &clone, const MeshElList &elements, const MeshElList &borders)
{
    const char *where = "PolygonalMesh(const PolygonalMesh&)";
    for (int i = 0; i < clone.getNumVertices(); ++i) {
        NeighbourInfo &info = *clone.getNeighbourRecord(i);
        if (clone.border && info.element && info.element->border) {
            LumError(1, where, "Border points to border");
            info.clear();
            continue;
        }
        const MeshElList &list = info.isBorder() ? borders : elements;
        // A dead original has no clone and its number may be stale, so the link becomes null and
        // is reported below.
        info.element = isLive(info.element) ? list.at(info.element->number) : nullptr;
        if (!info.element) {
            LumError(1, where, "Neighbourhood not set");
            info.clear();
        }
    }
}

MeshEl *firstLiveElementWith(int vertex, const MeshElList &list)
{
    const auto found = std::find_if(list.begin(), list.end(), [&](const MeshEl *element) {
        return isLive(element) && element->findVertex(vertex) >= 0;
    });
    return found == list.end() ? nullptr : *found;
}

MeshEl *innerNeighbour(const MeshEl &element, int edge)
{
    const NeighbourInfo info = element.getNeighbourInfo(edge);
    return info.isBorder() ? nullptr : info.element;
}

} // namespace

PolygonalMesh::PolygonalMesh(const PolygonalMesh &source, int dimension) : Mesh(dimension)
{
    copyTopology(source);
}

PolygonalMesh &PolygonalMesh::operator=(const PolygonalMesh &source)
{
    // clear() would delete the very elements that are to be copied.
    if (&source == this)
        return *this;
    Mesh::operator=(source);
    clear();
    copyTopology(source);
    return *this;
}

// The derived parts are gone by now, so deleteMeshEl is the one of this class. A derived class
// with its own version has to clear in its own destructor.
PolygonalMesh::~PolygonalMesh()
{
    PolygonalMesh::clear();
}

// Null entries go to deleteMeshEl as well, so an override has to accept them.
void PolygonalMesh::deleteAll(MeshElList &elements) const
{
    for (int i = elements.count() - 1; i >= 0; --i)
        deleteMeshEl(elements[i]);
    elements.clear();
}

void PolygonalMesh::clear()
{
    deleteAll(m_meshEls);
    deleteAll(m_borderEls);
    // The index points at elements that no longer exist. Without one, updateVertexIndex does
    // nothing until buildVertexIndex is called again.
    m_vertexIndex.reset();
}

void PolygonalMesh::copyTopology(const PolygonalMesh &source)
{
    // The copied vertices have to be in place before: with 10 here and 4 in the source the offset
    // is 6, and the source's vertex 0 becomes 6.
    const int vertexOffset = std::max(getNumVertices() - source.getNumVertices(), 0);
    const int firstElement = m_meshEls.count(), firstBorder = m_borderEls.count();
    appendClones(liveElements(source.m_meshEls), vertexOffset, m_meshEls);
    appendClones(liveElements(source.m_borderEls), vertexOffset, m_borderEls);
    // Elements and borders name each other, so both lists must be complete before the first link
    // is set. What was in the lists before the copy is left alone.
    for (int i = firstElement; i < m_meshEls.count(); ++i)
        linkToClones(*m_meshEls[i], m_meshEls, m_borderEls);
    for (int i = firstBorder; i < m_borderEls.count(); ++i)
        linkToClones(*m_borderEls[i], m_meshEls, m_borderEls);
    updateVertexIndex();
}

void PolygonalMesh::addLoopWithTwin(MeshEl *loop)
{
    const int n = loop->getNumVertices();
    MeshEl *twin = newMeshElN(n);
    twin->border = true;
    // The twin runs the other way round. With n = 4, the loop's vertices 0 and 1 land at places 3
    // and 2, so the loop's edge 0 meets the twin's edge 2, which is before(3).
    for (int i = 0; i < n; ++i) {
        twin->setVertex(n - 1 - i, loop->getVertex(i));
        loop->setNeighbourInfoLinked(i, {twin, twin->before(n - 1 - i)});
    }
    m_meshEls.append(loop);
    m_borderEls.append(twin);
}

void PolygonalMesh::makePolygon(int count)
{
    clear();
    MeshEl *polygon = newMeshElN(count);
    for (int i = 0; i < count; ++i)
        polygon->setVertex(i, i);
    addLoopWithTwin(polygon);
}

MeshElList PolygonalMesh::cloneMeshEls() const
{
    MeshElList clones;
    // Null entries are kept, so that a clone has the same place as its original.
    for (const MeshEl *element : m_meshEls)
        clones.append(element ? element->clone() : nullptr);
    return clones;
}

int PolygonalMesh::numberMeshEls()
{
    for (int i = 0; i < m_meshEls.count(); ++i) {
        if (m_meshEls[i])
            m_meshEls[i]->number = i;
    }
    return m_meshEls.count();
}

std::vector<int> PolygonalMesh::getMeshElIndices(int *count) const
{
    const MeshElList elements = liveElements(m_meshEls);
    std::vector<int> indices;
    for (const MeshEl *element : elements) {
        indices.insert(indices.end(), element->begin(), element->end());
        indices.push_back(-1);
    }
    if (count)
        *count = elements.count();
    return indices;
}

std::vector<int> PolygonalMesh::getBorderIndices() const
{
    std::vector<int> indices;
    for (const MeshEl *border : liveElements(m_borderEls)) {
        indices.insert(indices.end(), border->begin(), border->end());
        indices.insert(indices.end(), {border->getVertex(0), -1});
    }
    return indices;
}

void PolygonalMesh::invertOrientation()
{
    for (const MeshElList *list : {&m_meshEls, &m_borderEls}) {
        for (MeshEl *element : liveElements(*list))
            element->invertOrientation();
    }
}

int PolygonalMesh::removeMeshEls(const MeshElList *elements, RemoveMode mode)
{
    for (int i = 0; elements && i < elements->count(); ++i) {
        if (MeshEl *element = (*elements)[i])
            element->deleted = true;
    }
    if (mode == MarkOnly)
        return elements ? elements->count() : 0;
    // A null entry does not pass as live, so a list with gaps is still tidied up below.
    if (std::all_of(m_meshEls.begin(), m_meshEls.end(), isLive))
        return m_meshEls.count();

    // This has to come before the deletion, since indexedElement reads the mark of the element
    // itself. Vertices of removed elements get a null entry, even if another live element has
    // them; lookups then fall back on a search.
    for (int vertex = 0; m_vertexIndex && vertex < m_vertexIndex->count(); ++vertex)
        m_vertexIndex->setAt(vertex, indexedElement(vertex));
    for (MeshEl *element : std::exchange(m_meshEls, liveElements(m_meshEls))) {
        if (mode == Delete && !isLive(element))
            deleteMeshEl(element);
    }
    return m_meshEls.count();
}

int PolygonalMesh::buildVertexIndex()
{
    m_vertexIndex.emplace(getNumVertices());
    // A later element overwrites an earlier one, so a vertex ends up with the last live element
    // that has it.
    for (MeshEl *element : m_meshEls) {
        if (isLive(element))
            enterInVertexIndex(element);
    }
    return m_meshEls.count();
}

void PolygonalMesh::updateVertexIndex()
{
    if (m_vertexIndex)
        buildVertexIndex();
}

void PolygonalMesh::enterInVertexIndex(MeshEl *element)
{
    if (!m_vertexIndex)
        return;
    for (int vertex : *element) {
        if (vertex >= 0)
            m_vertexIndex->setAt(vertex, element);
    }
}

MeshEl *PolygonalMesh::indexedElement(int vertex) const
{
    MeshEl *element = m_vertexIndex ? m_vertexIndex->at(vertex) : nullptr;
    return isLive(element) ? element : nullptr;
}

MeshEl *PolygonalMesh::nextMeshElAroundVertex(int vertex, const MeshEl *element)
{
    const int position = element ? element->findVertex(vertex) : -1;
    // In a triangle 5 7 9, vertex 7 is at place 1, so the way leads across edge 0, from 5 to 7.
    return position < 0 ? nullptr : innerNeighbour(*element, element->before(position));
}

MeshEl *PolygonalMesh::prevMeshElAroundVertex(int vertex, const MeshEl *element)
{
    return element ? innerNeighbour(*element, element->findVertex(vertex)) : nullptr;
}

void PolygonalMesh::getMeshElsAtVertex(MeshElList &star, int vertex, MeshEl *start) const
{
    // With an index, the caller's start is ignored, and a vertex without a live entry is searched
    // for in the list.
    if (m_vertexIndex)
        start = indexedElement(vertex);
    if (!start)
        start = firstLiveElementWith(vertex, m_meshEls);

    // Links that a file has got wrong may never lead back to the start.
    const auto hasRoom = [&] { return star.count() < m_meshEls.count(); };
    star.clear();
    for (MeshEl *element = start; element && hasRoom();) {
        star.append(element);
        element = nextMeshElAroundVertex(vertex, element);
        if (element == start)
            return;
    }
    // The walk forward has ended at a border, or has run out of room. What lies on the other side
    // of the start goes in at the front, which keeps the turning order.
    for (MeshEl *element = start; (element = prevMeshElAroundVertex(vertex, element)) && hasRoom();)
        star.insertAt(0, element);
}

MeshEl *PolygonalMesh::getBorderElAtVertex(int vertex, MeshEl *start) const
{
    if (!start || start->findVertex(vertex) < 0)
        start = indexedElement(vertex);
    if (!start)
        return firstLiveElementWith(vertex, m_borderEls);
    if (start->border)
        return start;

    // Here the edge that starts at the vertex is crossed. In the neighbour the same edge ends
    // there, so the one after it starts at the vertex again and is the next to cross. Coming back
    // to the start means that the vertex has no border, and the result is null.
    NeighbourInfo across = start->getNeighbourInfo(start->findVertex(vertex));
    for (int steps = 0; steps < m_meshEls.count() && across.element != start; ++steps) {
        if (across.isBorder())
            return across.element;
        across = across.element->getNeighbourInfo(across.element->after(across.edge));
    }
    return nullptr;
}

bool PolygonalMesh::writeTopology(FILE *file, MeshFile::Format format) const
{
    return format == MeshFile::Binary ? TopologyBlock::writeBinary(file, *this)
                                      : TopologyBlock::writeAscii(file, *this);
}

bool PolygonalMesh::isSoundElement(const MeshEl &element) const
{
    const int count = getNumVertices();
    return std::all_of(element.begin(), element.end(),
                       [&](int vertex) { return vertex >= 0 && vertex < count; });
}

MeshFile::Result PolygonalMesh::readTopology(FILE *file, MeshFile::Format format)
{
    clear();
    const auto result = format == MeshFile::Binary ? TopologyBlock::readBinary(file, *this)
                                                   : TopologyBlock::readAscii(file, *this);
    // The check runs even after a failed read, as some elements may be in the lists by then. It
    // needs the vertex count, so the vertices have to be read before the topology.
    const auto isUnsound = [&](const MeshEl *element) {
        return element && !isSoundElement(*element);
    };
    if (std::none_of(m_meshEls.begin(), m_meshEls.end(), isUnsound)
        && std::none_of(m_borderEls.begin(), m_borderEls.end(), isUnsound))
        return result;

    clear();
    LumError(4, "PolygonalMesh::read()", "Illegal vertices in mesh element");
    // An error from the reader itself takes precedence over the one found here.
    return result ? result : MeshFile::BadStructure;
}
