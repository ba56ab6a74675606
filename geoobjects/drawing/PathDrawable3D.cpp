#include "geoobjects/drawing/PathDrawable3D.h"

#include "geoobjects/drawing/Painting.h"
#include "geoobjects/model/Path.h"

void PathDrawable3D::draw()
{
    if (m_path.getTilesToDraw().empty())
        return;
    useFlatColors();
    if (style.alpha < 1)
        paintEachPixelOnce();
    m_path.drawVisibleTiles();
}
