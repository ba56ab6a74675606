#pragma once

#include "geometry/mesh/MeshFile.h"

#include <cstdio>

class PolygonalMesh;

/// The block of a mesh file with the elements, the border elements and the neighbours of both.
///
/// Elements are numbered 0, 1, ..., the B border elements -1, -2, ... Each edge has a pair of
/// numbers: its neighbour (-1 - B for none) and the edge e there (-1 - e when it is constrained).
namespace TopologyBlock {

bool writeAscii(FILE *file, const PolygonalMesh &mesh);
bool writeBinary(FILE *file, const PolygonalMesh &mesh);

/// Into a mesh without elements.
MeshFile::Result readAscii(FILE *file, PolygonalMesh &mesh);
MeshFile::Result readBinary(FILE *file, PolygonalMesh &mesh);

} // namespace TopologyBlock
