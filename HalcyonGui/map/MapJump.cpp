#include "HalcyonGui/map/MapJump.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "documents/PlainMessage.h"
#include "geoobjects/model/Path.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"

#include <QApplication>
#include <QPolygonF>

namespace {

struct Jump
{
    Q_DECLARE_TR_FUNCTIONS(Jump)
};

BBox2D mapBox(MapView view)
{
    if (view == View2D)
        return g_view2D->getMapBox();
    P2D min, max;
    return g_view3D->getTerrainBox(&min, &max) ? BBox2D(min, max) : BBox2D();
}

std::optional<P2D> findPlaceOf(const Path &line, const BBox2D &map)
{
    QPolygonF outline;
    for (const auto &point : line.getPoints()) {
        const P2D place = point->getPosition();
        if (map.contains(place))
            return place;
        outline << QPointF(place.x, place.y);
    }
    const bool isArea = line.getKind() == Path::Area;
    if (isArea)
        outline << outline.first();
    for (int i = 1; i < outline.size(); ++i) {
        P2D from(outline[i - 1].x(), outline[i - 1].y()), to(outline[i].x(), outline[i].y());
        if (map.clip(from, to))
            return interpolate(from, 0.5, to);
    }
    const P2D middle = interpolate(map.min, 0.5, map.max);
    if (isArea && outline.containsPoint({middle.x, middle.y}, Qt::OddEvenFill))
        return middle;
    return std::nullopt;
}

} // namespace

int findMapsWith(const P2D &place, int views)
{
    int found = 0;
    for (const MapView view : {View2D, View3D}) {
        if (views & view && mapBox(view).contains(place))
            found |= view;
    }
    return found;
}

void openMaps(int views)
{
    if (g_mainWindow) // else the map window stands alone
        g_mainWindow->openMapWindows(views & View2D, views & View3D);
}

void tellOutsideMap(const QStringList &names, int views)
{
    if (names.isEmpty())
        return;
    const QString caption = views == View2D   ? Jump::tr("2D-Ansicht")
                            : views == View3D ? Jump::tr("3D-Ansicht")
                                              : Jump::tr("Hinweis");
    const QString place = names[0].isEmpty() ? Jump::tr("Der Ort") : names[0];
    showPlainMessage(QMessageBox::Information, caption,
                     names.size() == 1
                         ? Jump::tr("%1 liegt außerhalb der Karte.").arg(place)
                         : Jump::tr("%1 Orte liegen außerhalb der Karte.").arg(names.size()),
                     QApplication::activeWindow());
}

bool openMapAt(const P2D &place, MapView view, const QString &name)
{
    const bool isOnMap = findMapsWith(place, view);
    if (isOnMap)
        openMaps(view);
    else
        tellOutsideMap({name}, view);
    return isOnMap;
}

bool openMapAt(const Path &line, MapView view, P2D &place)
{
    place = findPlaceOf(line, mapBox(view)).value_or(line.getPoint(0)->getPosition());
    return openMapAt(place, view, line.getName());
}
