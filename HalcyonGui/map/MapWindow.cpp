/*
 * Takes the 2D map and the 3D view to each other's place and announces when a map window appears
 * or goes. Both jumps first work out the target in map coordinates, then have the other view
 * opened there, and touch its camera only if that succeeded. The 3D camera counts from the origin
 * of the CoordManager, so that origin is subtracted on the way in and added on the way back.
 */
#include "HalcyonGui/map/MapWindow.h"

#include "HalcyonGui/map/MapJump.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/CoordManager.h"
#include "engine/DispOpenGL.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"

void MapWindow::slot2D3D()
{
    const CoordManager &coords = *CoordManager::instance();
    const V3D middle = g_view2D->getCameraPosition();
    if (!openMapAt({middle.x, middle.y}, View3D))
        return;
    Camera camera = *g_display3D->getCamera();
    const V3D direction = camera.getCenter() - camera.getEye();
    // With the origin at 3500000, a middle of 3501200 becomes 1200.
    const P3D eye(middle.x - coords.getOriginX(), middle.y - coords.getOriginY(),
                  std::trunc(camera.getEye().z));
    // Shifting the target along with the eye keeps the direction of view.
    camera.setLookAt(eye, eye + direction, camera.getUp());
    g_view3D->applyCamera(camera);
    g_view3D->liftCameraAboveTerrain();
    g_view3D->announceCamera();
}

/// The camera may look at the map from outside.
void MapWindow::slot3D2D()
{
    constexpr double farthest = 1000;
    const CoordManager &coords = *CoordManager::instance();
    const P2D eye = get3DEyePosition();
    P2D ground(eye.x + coords.getOriginX(), eye.y + coords.getOriginY());
    const BBox2D map = g_view2D->getMapBox();
    // The position clamped to the map. If the map ends at 5000, a camera at 5600 is 600 away and
    // is brought to the edge; one at 7000 is too far off and keeps its place, and openMapAt()
    // decides about it.
    const P2D nearest = minP2D(maxP2D(ground, map.min), map.max);
    if (distance(ground, nearest) <= farthest)
        ground = nearest;
    if (!openMapAt(ground, View2D))
        return;
    g_view2D->setTileDrawOption(true);
    showPointIn2D(ground);
}

void MapWindow::showEvent(QShowEvent *event)
{
    QMainWindow::showEvent(event);
    if (!m_isMainWindowHidden)
        emit visibilityChanged(true);
}

void MapWindow::hideEvent(QHideEvent *event)
{
    QMainWindow::hideEvent(event);
    if (!m_isMainWindowHidden)
        emit visibilityChanged(false);
}
