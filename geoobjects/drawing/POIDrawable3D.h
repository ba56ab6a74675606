#pragma once

#include "geoobjects/drawing/DisplayList.h"
#include "geoobjects/drawing/POIDrawable.h"

/// The sign of a point object in the 3D view. It follows the terrain as that is loaded more finely;
/// the drawer of its kind does the drawing.
class POIDrawable3D : public POIDrawable
{
public:
    bool outsideMap = false;
    DisplayList pointerList; ///< the drawer's; cleared when the look changes

    POIDrawable3D(POI &owner, int kind);

    void setDrawType(int kind); ///< also resets the text

    bool prepareDrawing() override;
    void draw() override;

private:
    void styleChanged() override { pointerList.clear(); }
};
