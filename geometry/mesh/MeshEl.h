#pragma once

#include "base/shapes/Tr2D.h"
#include "geometry/ClassType.h"
#include "geometry/containers/PtrArray.h"

#include <cstdint>
#include <cstdio>

class MeshEl;

/// What lies across an edge of an element.
struct NeighbourInfo
{
    MeshEl *element = nullptr; ///< not owned; null for an edge without neighbour
    int edge = 0;              ///< the number that the edge has in that element
    std::int16_t flag = 0;     ///< 1 on a constrained edge

    NeighbourInfo() = default;
    NeighbourInfo(MeshEl *across, int edgeThere, int edgeFlag = 0)
        : element(across), edge(edgeThere), flag(std::int16_t(edgeFlag))
    {
    }
    void set(MeshEl *across, int edgeThere, int edgeFlag) { *this = {across, edgeThere, edgeFlag}; }
    void clear() { *this = {}; }

    bool isBorder() const; ///< a border element lies across, or nothing
    /// The vertex numbers of the edge as it runs in the element across, which must be there.
    int startVertex() const;
    int endVertex() const;
};

/// One polygon of a mesh: a cycle of vertex numbers, and a neighbour for each edge. Edge i runs
/// from vertex i to the next one, and the other way round in the neighbour. Border elements run
/// around the outside and the holes of a mesh, so that every edge has a neighbour.
///
/// The mesh that lists an element owns it. A position out of range reads as nothing and can't be
/// set.
class MeshEl
{
public:
    std::int16_t mark = 0;   ///< for the operation that is running
    std::int16_t region = 0; ///< for the owner's use
    bool reused = false;     ///< a triangulation has made another triangle of it
    bool border = false;
    bool deleted = false; ///< still listed, but no longer part of the mesh
    Tr2D::Orientation orientation = Tr2D::Unknown;
    int number = 0; ///< overwritten by whatever numbers, copies, writes or reads the mesh

    virtual ~MeshEl() = default;
    MeshEl &operator=(const MeshEl &) = delete;
    virtual MeshEl *newInstance() const = 0; ///< the caller's, like a clone
    virtual MeshEl *clone() const = 0;
    virtual MeshType getClassType() const { return MeshType("MeshEl"); }

    int getNumVertices() const { return m_count; }
    int getVertex(int i) const { return isPosition(i) ? m_vertices[i] : 0; }
    int getVertexNumber(int i) const { return getVertex(i); }
    void setVertex(int i, int vertex);
    int findVertex(int vertex) const; ///< its first position, or -1
    const int *begin() const { return m_vertices; }
    const int *end() const { return m_vertices + m_count; }
    /// The positions around \a i, cyclically.
    int after(int i) const { return i + 1 < m_count ? i + 1 : 0; }
    int before(int i) const { return i > 0 ? i - 1 : m_count - 1; }

    NeighbourInfo getNeighbourInfo(int i) const
    {
        return isPosition(i) ? m_infos[i] : NeighbourInfo();
    }
    NeighbourInfo *getNeighbourRecord(int i) { return isPosition(i) ? m_infos + i : nullptr; }
    bool hasNeighbour(int i) const { return getNeighbour(i) != nullptr; }
    MeshEl *getNeighbour(int i) const { return getNeighbourInfo(i).element; }
    int getNeighbourEdge(int i) const { return hasNeighbour(i) ? m_infos[i].edge : -1; }

    /// These set this side of the edge alone.
    void setNeighbour(int i, int edge, MeshEl *element, int flag);
    void setNeighbourInfo(int i, const NeighbourInfo &info);
    void setNeighbourFlag(int i, int flag);
    /// These make both sides agree.
    void setNeighbourInfoLinked(int i, NeighbourInfo info);
    void setNeighbourFlagLinked(int i, int flag);

    /// Reverses the vertices; every edge keeps its neighbour.
    void invertOrientation();

    /// For derived elements that carry more: mesh files get it behind the element's lines.
    virtual void *getExtraData() { return nullptr; }
    virtual void writeExtraData(FILE *) const {}

protected:
    MeshEl() = default;
    MeshEl(const MeshEl &) = default;
    void useStorage(int count, int *vertices, NeighbourInfo *infos);

private:
    bool isPosition(int i) const { return i >= 0 && i < m_count; }

    int m_count = 0;
    int *m_vertices = nullptr;
    NeighbourInfo *m_infos = nullptr;
};

using MeshElList = PtrArray<MeshEl>;

/// An element of any number of vertices.
class MeshElN : public MeshEl
{
public:
    explicit MeshElN(int count = 0);
    MeshElN(const MeshElN &other);

    MeshEl *newInstance() const override { return new MeshElN; }
    MeshEl *clone() const override { return new MeshElN(*this); }
    MeshType getClassType() const override { return MeshType("MeshElN"); }

private:
    std::vector<int> m_vertexStorage;
    std::vector<NeighbourInfo> m_infoStorage;
};

/// An element that needs one allocation.
template <int N>
class MeshElInline : public MeshEl
{
protected:
    explicit MeshElInline(const std::array<int, N> &vertices) : m_vertexStorage(vertices)
    {
        useStorage(N, m_vertexStorage.data(), m_infoStorage.data());
    }
    MeshElInline(const MeshElInline &other)
        : MeshEl(other), m_vertexStorage(other.m_vertexStorage), m_infoStorage(other.m_infoStorage)
    {
        useStorage(N, m_vertexStorage.data(), m_infoStorage.data());
    }

private:
    std::array<int, N> m_vertexStorage;
    std::array<NeighbourInfo, N> m_infoStorage;
};

class MeshEl3 : public MeshElInline<3>
{
public:
    explicit MeshEl3(int a = 0, int b = 0, int c = 0) : MeshElInline({a, b, c}) {}

    MeshEl *newInstance() const override { return new MeshEl3; }
    MeshEl *clone() const override { return new MeshEl3(*this); }
    MeshType getClassType() const override { return MeshType("MeshEl3"); }

    /// Triangles come from a SlotPool: a large triangulation mostly waits for their memory.
    static void *operator new(std::size_t size);
    static void operator delete(void *triangle, std::size_t size);
};

class MeshEl4 : public MeshElInline<4>
{
public:
    explicit MeshEl4(int a = 0, int b = 0, int c = 0, int d = 0) : MeshElInline({a, b, c, d}) {}

    MeshEl *newInstance() const override { return new MeshEl4; }
    MeshEl *clone() const override { return new MeshEl4(*this); }
    MeshType getClassType() const override { return MeshType("MeshEl4"); }
};

/// Lists may hold null entries and deleted elements.
inline bool isLive(const MeshEl *element)
{
    return element && !element->deleted;
}
MeshElList liveElements(const MeshElList &list);

Tr2D::Orientation oppositeOrientation(Tr2D::Orientation orientation); ///< unknown stays unknown

inline bool NeighbourInfo::isBorder() const
{
    return !element || element->border;
}

inline int NeighbourInfo::startVertex() const
{
    return element->getVertex(edge);
}

inline int NeighbourInfo::endVertex() const
{
    return element->getVertex(element->after(edge));
}
