/*
 * Keeps a 3D sign on the terrain before each drawing and leaves the painting to the drawer of its
 * kind.
 */
#include "geoobjects/drawing/POIDrawable3D.h"

#include "core/TerrainPoint.h"
#include "geoobjects/drawing/POIDraw3D.h"
#include "geoobjects/model/POI.h"

namespace {

constexpr double terrainTolerance = 5; ///< metres

} // namespace

POIDrawable3D::POIDrawable3D(POI &owner, int kind) : POIDrawable(owner, false)
{
    depthSorted = true;
    SignStyle style;
    style.arrowColor = {0.6, 0.6, 0.6};
    style.backRounded = false;
    style.distance = 100;
    style.scaleFactor = 0.25;
    // The look goes in first; the other way round it would overwrite the kind and text that
    // setDrawType() sets.
    setStyle(style);
    setDrawType(kind);
}

void POIDrawable3D::setDrawType(int kind)
{
    setKind(kind, POI::defaultNameFor(POI::None2D, kind));
}

bool POIDrawable3D::prepareDrawing()
{
    POI &owner = getOwner();
    if (::distance(owner.get3DPosition(), getTerrainPoint(owner.getGridPosition()))
        > terrainTolerance)
        owner.placeOnTerrain();
    const POIDraw3D *drawer = POIDraw3D::forKind(getDrawType());
    // A sign fixed in the view may lie outside the map, as its position is an offset in the view.
    return drawer && (!outsideMap || getStyle().orientation == SignStyle::FixedInView)
           && drawer->isInView(*this);
}

void POIDrawable3D::draw()
{
    if (const POIDraw3D *drawer = POIDraw3D::forKind(getDrawType()))
        drawer->draw(*this);
}
