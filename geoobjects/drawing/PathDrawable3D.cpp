/*
 * Reports whether the path has tiles to draw, and sets up the drawing state before it draws them.
 */
#include "geoobjects/drawing/PathDrawable3D.h"

#include "geoobjects/drawing/Painting.h"
#include "geoobjects/model/Path.h"

bool PathDrawable3D::prepareDrawing()
{
    return !m_path.getTilesToDraw().empty();
}

void PathDrawable3D::draw()
{
    useFlatColors();
    if (style.alpha < 1)
        paintEachPixelOnce();
    m_path.drawVisibleTiles();
}
