#pragma once

#include "base/shapes/BBox2D.h"

/// Which part of a pyramid's pictures carries map data, and how pictures and map lie to each other.
/// A plain value; when new the whole picture is the map.
class CActTexArea
{
public:
    // The corners of the area, relative to cArea.
    V2D areaOrigin{0, 0}, areaFarCorner{1, 1};
    V2D areaEdgeU{1, 0}, areaEdgeV{0, 1}; ///< from the origin to its neighbours
    bool isFullArea = true;
    bool isParallelogram = true;
    /// Takes the unit square to the area's corners: (u, v, 0, 1) to (x w, y w, 0, w).
    double areaMatrix[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 1}};

    BBox2D cArea{P2D(0, 0), P2D(1, 1)};  ///< on the map
    BBox2D cFrame{P2D(0, 0), P2D(1, 1)}; ///< on the map
    BBox2D dFrame{P2D(0, 0), P2D(1, 1)}; ///< in the picture
    double frameOffsetX = 0, frameOffsetY = 0, frameScaleX = 1, frameScaleY = 1;
    bool framesUnset = true;

    void setCArea(const P2D &p1, const P2D &p2);
    /// The corners in the order lower left, lower right, upper left, upper right.
    void setDArea(const P2D &p0, const P2D &p1, const P2D &p2, const P2D &p3);
    void setCFrame(const P2D &p1, const P2D &p2);
    void setDFrame(const P2D &p1, const P2D &p2);

    /// Where the point (u, v) of the unit square lies, relative to cArea.
    P2D toArea(double u, double v) const;

private:
    void updateFrames();
};
