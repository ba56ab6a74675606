#pragma once

#include "geometry/triangulation/ConstrDelMesh2D.h"
#include "geometry/triangulation/TriangulateStructure2D.h"

/// Cuts counter-clockwise Delaunay triangles off the region between the loops of \a domain, one by
/// one, and uses up the \a rings that have been built from it. Null when the loops enclose no such
/// region.
Ref<ConstrDelMesh2D> triangulateFront(const Mesh2D &domain, TriangulateStructure2D &rings);
