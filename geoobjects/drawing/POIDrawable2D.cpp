/*
 * Shows and hits a 2D sign through the drawer of its kind, whose hit box serves both clicks and
 * the test for visibility. A kind without a drawer is neither drawn nor hit.
 */
#include "geoobjects/drawing/POIDrawable2D.h"

#include "geoobjects/drawing/MapPainting.h"
#include "geoobjects/drawing/POIDraw2D.h"
#include "geoobjects/drawing/Painting.h"
#include "geoobjects/model/POI.h"

POIDrawable2D::POIDrawable2D(POI &owner, int kind) : POIDrawable(owner, true)
{
    setDrawType(kind);
}

void POIDrawable2D::setDrawType(int kind)
{
    setKind(kind, POI::defaultNameFor(kind, POI::None3D));
}

bool POIDrawable2D::prepareDrawing()
{
    const POIDraw2D *drawer = POIDraw2D::forKind(getDrawType());
    if (!drawer)
        return false;
    const BBox2D hitBox = drawer->getHitBox(*this);
    // The margin allows for parts outside the hit box, such as a plus marker's selection at 1.85
    // sizes against 1.6.
    return !getVisibleArea(*this, std::max(hitBox.width(), hitBox.height())).isDisjoint(hitBox);
}

void POIDrawable2D::draw()
{
    useFlatColors();
    if (const POIDraw2D *drawer = POIDraw2D::forKind(getDrawType()))
        drawer->draw(*this);
}

bool POIDrawable2D::isHit(const P3D &position)
{
    const POIDraw2D *drawer = POIDraw2D::forKind(getDrawType());
    return display && drawer && drawer->getHitBox(*this).contains({position.x, position.y});
}
