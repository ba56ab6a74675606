#pragma once

#include "geometry/mesh/Mesh2D.h"

/// Fills a hole of a mesh with Delaunay triangles between its corners. The triangles are linked to
/// each other and to the outline; entering them in the mesh's list is left to the caller.
class HoleFiller
{
public:
    /// In which corners are tried as the tip of a triangle; of cocircular ones the first wins.
    enum Order { AlongOutline, NearestFirst };

    HoleFiller(const Mesh2D &mesh, Order order) : m_mesh(mesh), m_order(order) {}

    /// The next edge of the outline, as it runs in the element outside. Its start is the next
    /// corner.
    void addEdge(const NeighbourInfo &outside, const P2D &start);
    void addEdge(const NeighbourInfo &outside);

    /// The triangles for the part between two corners along the outline; by default for all of it.
    /// There is none for an outline that crosses itself or is flat.
    struct Plan
    {
        int from, to;
        std::vector<int> tips;
    };
    std::optional<Plan> plan(int from = 1, int to = 0) const;

    void fill(const Plan &whole) { fill(whole, m_corners[0].outside); }
    /// Returns the triangle whose edge 0 runs between the two corners, with \a across as its
    /// neighbour.
    MeshEl *fill(const Plan &part, const NeighbourInfo &across);

    const MeshElList &triangles() const { return m_triangles; }

private:
    struct Corner
    {
        int vertex;
        P2D point;
        NeighbourInfo outside;
    };

    int after(int corner) const { return (corner + 1) % int(m_corners.size()); }
    int before(int corner) const { return (corner > 0 ? corner : int(m_corners.size())) - 1; }
    double turn(int from, int to, const P2D &p) const;
    bool isVisible(int tip, int from, int to) const;
    int findTip(int from, int to) const; ///< or -1

    const Mesh2D &m_mesh;
    Order m_order;
    std::vector<Corner> m_corners;
    MeshElList m_triangles;
};
