/*
 * Turns places given as longitude and latitude into moves of the map views and, on request, into
 * text points of the project. showPlaces looks up each place in the maps, remembers the last one
 * found and moves the views once, after the loop. The smaller functions supply the search windows
 * with a typed position, the camera's place and boxes converted from the grid.
 */
#include "HalcyonGui/search/ShowPlace.h"

#include "HalcyonGui/map/MapJump.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "HalcyonGui/widgets/WinCoordWidget.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/undo/CmdGomChanged.h"
#include "views/Globals.h"
#include "views/WAerolux.h"

#include <QMessageBox>

namespace {

// Gives the free function readPlace a tr() with the context ShowPlace.
struct Texts
{
    Q_DECLARE_TR_FUNCTIONS(ShowPlace)
};

BBox2D toGeographic(const P2D &min, const P2D &max)
{
    const CoordManager &coordinates = *CoordManager::instance();
    return {coordinates.gridToGeographic(min), coordinates.gridToGeographic(max)};
}

void addTextPoint(const FoundPlace &place)
{
    CmdGomChanged::record(QCoreApplication::translate("Objektfenster", "Objekt erstellt"));
    auto point = std::make_unique<POI>(POI::Text2D, POI::Text3D);
    point->setWgs84Position(place.position);
    point->setText(Which::Both, place.name);
    point->setName(place.name);
    // release() hands the point over to the object manager; nothing here frees it afterwards.
    GeoObjectManager::instance()->addObject(point.release());
    GeoObjectManager::instance()->sendSigObjectListChanged();
}

void moveViews(const P2D &grid, int views)
{
    openMaps(views);
    if (views & View2D)
        showPointIn2D(grid);
    if (views & View3D)
        focusPointIn3D(g_view3D->getTerrainPoint(grid));
}

} // namespace

std::optional<P2D> showPlaces(const std::vector<FoundPlace> &places, int views, bool addsPoints)
{
    const int maps = views ? views : View2D; // the text points need one, too
    std::optional<P2D> shown;
    int shownOn = 0, missingOn = 0;
    QStringList outside;
    for (const FoundPlace &place : places) {
        const int found =
            findMapsWith(CoordManager::instance()->geographicToGrid(place.position), maps);
        // A place found on only some of the maps is reported and still shown. Asked for both views
        // and found in 2D alone, it adds View3D to missingOn and goes on with found == View2D.
        if (found != maps) {
            outside << place.name;
            missingOn |= maps - found;
        }
        if (!found)
            continue;
        shown = place.position;
        shownOn = found;
        if (addsPoints)
            addTextPoint(place);
    }
    // The mask takes out the View2D that stood in for views == 0, so then the points are added but
    // neither view is moved.
    if (shown)
        moveViews(CoordManager::instance()->geographicToGrid(*shown), shownOn & views);
    tellOutsideMap(outside, missingOn);
    return shown;
}

std::optional<FoundPlace> readPlace(const WinCoordWidget &widget)
{
    FoundPlace place;
    if (!widget.getPosition(&place.position)) {
        QMessageBox::warning(widget.window(), Texts::tr("Fehler"), Texts::tr("Ungültiger Wert!"));
        return std::nullopt;
    }
    place.name = '(' + widget.getXText() + '/' + widget.getYText() + ')';
    return place;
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
