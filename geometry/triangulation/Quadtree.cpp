/*
 * Splits a node into four children and leads a point down to a leaf. Children come from the
 * virtual createChild(), so a tree of a derived class grows nodes of that class.
 */
#include "geometry/triangulation/Quadtree.h"

#include "base/LumError.h"

std::unique_ptr<Quadtree> Quadtree::createChild(const BBox2D &region, int level,
                                                Quadtree *parent) const
{
    return std::make_unique<Quadtree>(region, level, parent);
}

void Quadtree::subdivide(const P2D &splitPoint)
{
    const P2D corners[] = {m_region.upperLeft, m_region.max, m_region.min, m_region.lowerRight};
    m_splitPoint = splitPoint;
    try {
        for (int i = 0; i < 4; ++i)
            m_children[i] = createChild({corners[i], splitPoint}, m_level + 1, this);
    } catch (const std::bad_alloc &) {
        LumError(4, "Quadtree::subdivide", "Out of memory");
        // isLeaf() looks at the first child only, so an incomplete set must not stay.
        deleteChildren();
    }
}

Quadtree *Quadtree::nearestLeaf(const P2D &p)
{
    // Only the split points decide, so a point outside the region still ends in a leaf.
    Quadtree *node = this;
    while (!node->isLeaf())
        node = node->nearestChild(p);
    return node;
}
