#pragma once

#include "geometry/mesh/GrVertexArray.h"
#include "geometry/mesh/IndexMap.h"
#include "geometry/triangulation/QuadtreeGrid.h"

class VertexQuadtree : public Quadtree
{
public:
    static constexpr int maxVertices = 20; ///< a leaf that gets more is split
    static constexpr int maxLevel = 5;     ///< unless it is this deep

    int head = -1; ///< a leaf's first vertex; of any other node, one of those below it
    int vertexCount = 0;

    using Quadtree::Quadtree;
    VertexQuadtree *parent() const { return static_cast<VertexQuadtree *>(Quadtree::parent()); }
    VertexQuadtree *getChild(unsigned index) const
    {
        return static_cast<VertexQuadtree *>(Quadtree::getChild(index));
    }

protected:
    std::unique_ptr<Quadtree> createChild(const BBox2D &region, int level,
                                          Quadtree *parent) const override
    {
        return std::make_unique<VertexQuadtree>(region, level, parent);
    }
};

/// Finds a vertex near a point. It holds vertex numbers alone, in a list for each leaf; the
/// positions come from the array that the caller passes, and must not change while a vertex is
/// filed.
class VertexQuadtreeGrid : public QuadtreeGrid
{
public:
    VertexQuadtreeGrid(const BBox2D &box, int cellsPerSide)
    {
        createQuadtreeGrid(box, cellsPerSide);
    }

    void reserve(int vertexCount);
    /// A vertex to which the grid can't grow is reported and left out.
    void addVertex(const GrVertexArray &vertices, int vertex);
    bool removeVertex(const GrVertexArray &vertices, int vertex); ///< reports one that is not there
    bool hasVertex(int vertex) const;
    /// The vertices that \a map drops must have been removed.
    void renumber(const IndexMap &map);

    VertexQuadtree *findLeaf(const P2D &p) const
    {
        return static_cast<VertexQuadtree *>(QuadtreeGrid::findLeaf(p));
    }
    int nextInLeaf(int vertex) const { return m_next[vertex]; } ///< -1 behind the last

    /// For each point the first vertex of the nearest leaf, or -1. Faster than one by one.
    std::vector<int> findNearVertices(const std::vector<P2D> &points) const;
    void prefetchLink(int vertex) const; ///< of one that is about to be added

protected:
    std::unique_ptr<Quadtree> createCell(const BBox2D &region, int level,
                                         Quadtree *parent) const override;

private:
    static constexpr int notFiled = -2;

    void push(VertexQuadtree &leaf, int vertex);
    void split(VertexQuadtree &leaf, const GrVertexArray &vertices);
    void merge(VertexQuadtree &node);
    VertexQuadtree *unlink(const P2D &position, int vertex);
    void renumber(VertexQuadtree &node, const IndexMap &map, std::vector<int> &next) const;

    std::vector<int> m_next;
};
