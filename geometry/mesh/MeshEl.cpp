/*
 * Implements polygon elements whose base class works on raw pointers into arrays that the derived
 * classes own; their constructors connect the two through useStorage. Neighbour records refer to
 * each other by element and edge number, so the linked setters and invertOrientation also update
 * the record on the other side.
 */
#include "geometry/mesh/MeshEl.h"

#include "geometry/containers/SlotPool.h"

namespace {

// Without this a larger MeshEl3 would still compile, but its operator new would quietly pass the
// pool by.
static_assert(sizeof(MeshEl3) <= SlotPool::slotSize);

SlotPool &trianglePool()
{
    static SlotPool &pool = *new SlotPool; // outlives static meshes
    return pool;
}

} // namespace

void MeshEl::useStorage(int count, int *vertices, NeighbourInfo *infos)
{
    m_count = count;
    m_vertices = vertices;
    m_infos = infos;
}

void MeshEl::setVertex(int i, int vertex)
{
    if (isPosition(i))
        m_vertices[i] = vertex;
}

int MeshEl::findVertex(int vertex) const
{
    const int *found = std::find(begin(), end(), vertex);
    return found == end() ? -1 : int(found - begin());
}

void MeshEl::setNeighbour(int i, int edge, MeshEl *element, int flag)
{
    setNeighbourInfo(i, {element, edge, flag});
}

void MeshEl::setNeighbourInfo(int i, const NeighbourInfo &info)
{
    if (isPosition(i))
        m_infos[i] = info;
}

void MeshEl::setNeighbourFlag(int i, int flag)
{
    if (isPosition(i))
        m_infos[i].flag = std::int16_t(flag);
}

void MeshEl::setNeighbourInfoLinked(int i, NeighbourInfo info)
{
    if (!isPosition(i))
        return;
    // A former neighbour is not told and keeps its link to this element.
    m_infos[i] = info;
    if (info.element)
        info.element->setNeighbour(info.edge, i, this, info.flag);
}

void MeshEl::setNeighbourFlagLinked(int i, int flag)
{
    setNeighbourFlag(i, flag);
    if (hasNeighbour(i))
        m_infos[i].element->setNeighbourFlag(m_infos[i].edge, flag);
}

void MeshEl::invertOrientation()
{
    std::reverse(m_vertices, m_vertices + m_count);
    orientation = oppositeOrientation(orientation);
    if (m_count <= 2)
        return;

    // With vertices 0 to 3, the edges 01, 12, 23, 30 become 32, 21, 10, 03: the first three
    // records change places, and the neighbours must learn the new edge numbers.
    std::reverse(m_infos, m_infos + m_count - 1); // the closing edge stays the last
    for (int i = 0; i < m_count - 1; ++i) {
        const NeighbourInfo &info = m_infos[i];
        if (NeighbourInfo *back =
                info.element ? info.element->getNeighbourRecord(info.edge) : nullptr)
            back->edge = i;
    }
}

MeshElN::MeshElN(int count)
    : m_vertexStorage(std::max(count, 0)), m_infoStorage(m_vertexStorage.size())
{
    useStorage(int(m_vertexStorage.size()), m_vertexStorage.data(), m_infoStorage.data());
}

MeshElN::MeshElN(const MeshElN &other)
    : MeshEl(other), m_vertexStorage(other.m_vertexStorage), m_infoStorage(other.m_infoStorage)
{
    // The base copy has taken over the pointers of other; without this the new element would work
    // on the other's storage.
    useStorage(other.getNumVertices(), m_vertexStorage.data(), m_infoStorage.data());
}

void *MeshEl3::operator new(std::size_t size)
{
    return size <= SlotPool::slotSize ? trianglePool().allocate() : ::operator new(size);
}

void MeshEl3::operator delete(void *triangle, std::size_t size)
{
    // The virtual destructor supplies the size of the actual class, so this test decides as
    // operator new did.
    if (size <= SlotPool::slotSize)
        trianglePool().release(triangle);
    else
        ::operator delete(triangle);
}

MeshElList liveElements(const MeshElList &list)
{
    MeshElList live;
    live.reserve(list.count());
    for (MeshEl *element : list) {
        if (isLive(element))
            live.append(element);
    }
    return live;
}

Tr2D::Orientation oppositeOrientation(Tr2D::Orientation orientation)
{
    if (orientation == Tr2D::Unknown)
        return orientation;
    return orientation == Tr2D::Clockwise ? Tr2D::CounterClockwise : Tr2D::Clockwise;
}
