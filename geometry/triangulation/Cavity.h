#pragma once

#include "geometry/mesh/MeshEl.h"

/// The triangles that a change of a triangulation replaces, and their outline.
struct Cavity
{
    enum Status {
        Unusable = 0,
        ForInsertion = 1,
        EdgeChannel = 2, ///< the triangles that a new edge crosses
        EdgeSplit = 3,   ///< for several points on one edge
        ForRemoval = 4,  ///< the triangles around a vertex
    };

    Status status = Unusable;
    MeshElList elements;
    /// The edges of the elements outside, each starting where the one before ends. The chain is
    /// open where the cavity takes edges of the border with it.
    std::vector<NeighbourInfo> boundary;

    /// The border element of these edges, and their run in it.
    MeshEl *border = nullptr;
    int borderFirst = -1, borderLast = -1, borderCount = -1;

    /// The vertices at the ends of a constrained edge that is split. In a channel: the positions in
    /// the boundary between which the new edge runs. For a removal: 1 where the first, or the last,
    /// border edge is constrained.
    int splitStart = -1, splitEnd = -1;
    /// For an edge split inside the mesh: the vertex at which the boundary changes sides.
    int turningVertex = -1;

    explicit Cavity(Status initial = Unusable) : status(initial) {}

    void reset(Status initial = Unusable) ///< the lists keep their room
    {
        status = initial;
        elements.clear();
        boundary.clear();
        border = nullptr;
        borderFirst = borderLast = borderCount = splitStart = splitEnd = turningVertex = -1;
    }
};
