#pragma once

#include "base/shapes/BoundingBox3D.h"
#include "resources/handles/C2DList.h"

#include <string>

/// A height tile that somebody wants.
struct HeightfieldFileRequest
{
    std::string tileName;
    bool wantHeights = true;
    bool wantNormals = true;

    /// 0: only when at most three requests wait, else the answer is empty; 1 and more: always.
    int priority = 0;
};

/// A height tile. The first and last sample of a row lie on the left and right edge of the box.
struct HeightfieldData
{
    bool valid = false; ///< everything asked for is there. False: left out or unreadable
    bool exists = true; ///< false: the file has no such tile
    BoundingBox3D box;
    double v = 0; ///< the tile's largest height error in metres
    int nx = 0, ny = 0;
    C2DList<double> heights;
    C2DList<V3D> normals; ///< unit vectors
};
