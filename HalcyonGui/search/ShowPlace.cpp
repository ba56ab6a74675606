#include "HalcyonGui/search/ShowPlace.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "HalcyonGui/widgets/WinCoordWidget.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/undo/CmdGomChanged.h"
#include "views/Globals.h"
#include "views/WAerolux.h"

namespace {

BBox2D toGeographic(const P2D &min, const P2D &max)
{
    const CoordManager &coordinates = *CoordManager::instance();
    return {coordinates.gridToGeographic(min), coordinates.gridToGeographic(max)};
}

} // namespace

void showPlaceIn2D(const P2D &place)
{
    showPointIn2D(CoordManager::instance()->geographicToGrid(place));
}

void showPlaceIn3D(const P2D &place)
{
    const CoordManager &coordinates = *CoordManager::instance();
    const P2D map = coordinates.geographicToMap(place);
    const double height = g_view3D->getTerrainPoint(coordinates.geographicToGrid(place)).z;
    focusPointIn3D({map.x, map.y, height});
}

void addTextPoint(const P2D &place, const QString &name)
{
    CmdGomChanged::record(QCoreApplication::translate("Objektfenster", "Objekt erstellt"));
    auto point = std::make_unique<POI>(POI::Text2D, POI::Text3D);
    point->setWgs84Position(place);
    point->setText(Which::Both, name);
    point->setName(name);
    GeoObjectManager::instance()->addObject(point.release());
    GeoObjectManager::instance()->sendSigObjectListChanged();
}

P2D getStartPlace()
{
    const P3D &eye = ConfigManager::instance()->startEye;
    return CoordManager::instance()->mapToGeographic(eye.x, eye.y);
}

P2D get3DEyeInGrid()
{
    const CoordManager &coordinates = *CoordManager::instance();
    return coordinates.geographicToGrid(coordinates.mapToGeographic(get3DEyePosition()));
}

BBox2D get2DViewBox()
{
    BBox2D area;
    get2DViewArea(area);
    return toGeographic(area.min, area.max);
}

BBox2D getBoxAround(const P2D &grid, double metres)
{
    const V2D reach(metres, metres);
    return toGeographic(grid - reach, grid + reach);
}

QString coordinateName(const WinCoordWidget &widget)
{
    return '(' + widget.getXText() + '/' + widget.getYText() + ')';
}
