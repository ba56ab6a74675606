#pragma once

#include "geometry/mesh/MeshEl.h"

class Mesh2D;

/// In a large mesh, insertions at scattered places mostly wait for memory. These functions take
/// the steps of many insertions side by side, so that the waits overlap, and leave what they have
/// read in the processor's cache. They know no tolerances and change nothing in the mesh.

/// Moves each of the \a triangles, which may be null, to its point or a good way towards it.
void walkSideBySide(const Mesh2D &mesh, const std::vector<P2D> &points, MeshElList &triangles);
/// Reads the triangles around each start whose circumcircle holds its point, and those beside them.
void prefetchCavities(const Mesh2D &mesh, const std::vector<P2D> &points, const MeshElList &starts);
