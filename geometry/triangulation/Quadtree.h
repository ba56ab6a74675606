#pragma once

#include "base/shapes/BBox2D.h"

#include <array>
#include <memory>

/// A rectangle that is a leaf, or split at a point into four children, which it owns: 0 upper left,
/// 1 upper right, 2 lower left, 3 lower right. Derived classes add what the nodes hold.
class Quadtree
{
public:
    Quadtree(const BBox2D &region, int level, Quadtree *parent)
        : m_region(region), m_parent(parent), m_level(level)
    {
    }
    virtual ~Quadtree() = default;

    const BBox2D &region() const { return m_region; }
    Quadtree *parent() const { return m_parent; }
    int level() const { return m_level; }
    bool isLeaf() const { return !m_children[0]; }
    Quadtree *getChild(unsigned index) const
    {
        return index < 4 ? m_children[index].get() : nullptr;
    }

    /// Children that were there are deleted. Without memory it is reported and a leaf.
    void subdivide(const P2D &splitPoint);
    void subdivide() { subdivide(interpolate(m_region.min, 0.5, m_region.max)); }
    void deleteChildren() { m_children = {}; }

    /// Null for a point more than 1e-6 outside. One on a split line goes right and down.
    Quadtree *findLeaf(const P2D &p) { return m_region.contains(p) ? nearestLeaf(p) : nullptr; }
    Quadtree *nearestLeaf(const P2D &p);
    Quadtree *nearestChild(const P2D &p) const ///< null in a leaf
    {
        return m_children[(m_splitPoint.y >= p.y ? 2 : 0) + (m_splitPoint.x <= p.x ? 1 : 0)].get();
    }

protected:
    /// A node of the same class.
    virtual std::unique_ptr<Quadtree> createChild(const BBox2D &region, int level,
                                                  Quadtree *parent) const;

private:
    std::array<std::unique_ptr<Quadtree>, 4> m_children;
    P2D m_splitPoint;
    BBox2D m_region;
    Quadtree *m_parent;
    int m_level;
};
