#pragma once

#include "geoobjects/drawing/POIDrawable.h"

/// The sign of a point object on the 2D map. The drawer of its kind does the drawing.
class POIDrawable2D : public POIDrawable
{
public:
    POIDrawable2D(POI &owner, int kind);

    void setDrawType(int kind); ///< also resets the text

    bool prepareDrawing() override;
    void draw() override;
    bool isHit(const P3D &position) override;
};
