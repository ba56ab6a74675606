/*
 * Fits the box of the whole map into the 2D view.
 */
#include "views/Map2DViewer.h"

#include "views/Viewer2D.h"

void Map2DViewer::viewAll()
{
    const BBox2D map = m_view->getMapBox();
    m_view->zoomToArea(V2D(map.min), V2D(map.max));
}
