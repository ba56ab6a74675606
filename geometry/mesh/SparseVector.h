#pragma once

#include "geometry/mesh/PolygonalMesh.h"

#include <deque>

/// The edges of loops whose vertex numbers stand for curves, grouped by the points at which they
/// start. It links the loops along the edges that they share, and finds the borders that are left.
class SparseVector
{
public:
    struct Edge
    {
        NeighbourInfo info;
        int vertex = 0;
        int bucket = -1;    ///< the same for all edges that start at one point
        int pathDepth = -1; ///< while a border is traced
        Edge *link = nullptr, *backLink = nullptr; ///< along its ring
    };
    using Loop = std::vector<NeighbourInfo>;

    /// \a domain, of 2 to 4 dimensions, tells where the edges of \a elements start.
    SparseVector(const PolygonalMesh &domain, const MeshElList &elements);

    /// \a loops gets the edges of each border in their order; one that touches itself is parted
    /// there.
    bool establishNeighbourInfos(const PolygonalMesh &domain, std::vector<Loop> &loops);

    /// All edges that are left; null behind the last, then again from the start. Edges may be
    /// removed meanwhile.
    Edge *first();
    Edge *next();
    void removeEdge(Edge &edge);

    Edge *getNeighbour(const Edge &edge) const; ///< the same edge the other way round, or null
    void joinEdges(Edge &edge, Edge &twin);
    Edge *findOpen(const Edge &edge) const; ///< one on the traced path that starts where this does
    bool traceBorder(std::vector<Loop> &loops, Edge &start);

private:
    void addRing(MeshEl &element);
    void sortEdges(const PolygonalMesh &domain);

    std::deque<Edge> m_edges;
    std::vector<PtrArray<Edge>> m_buckets;
    int m_count = 0;
    int m_cursorBucket = 0, m_cursorPos = -1;
};
