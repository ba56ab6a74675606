// The order in which the views draw the objects, and showing an object in a view.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/map/MapJump.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

namespace {

// The 3D distance is cut to a whole number before it is added: a z of 100, a distance of 12.7 and
// a sign 8 high give 100 + 12 + 4 = 116.
P3D middleOfSign(const POI &point)
{
    P3D middle = point.get3DPosition();
    middle.z += int(point.getDistance(Which::Only3D)) + point.getSignHeight(Which::Only3D) / 2;
    return middle;
}

} // namespace

/// Negative \a rows go up.
void WinObject::swapCurrentRow(int rows)
{
    ObjectListView &list = *objectListView;
    QTreeWidgetItem *row = list.currentItem();
    if (!row)
        return;
    // An index beyond either end makes topLevelItem() return null, and swapItems() is called with
    // that.
    list.swapItems(row, list.topLevelItem(list.indexOfTopLevelItem(row) + rows));
    list.scrollToItem(row);
    updateViews();
}

void WinObject::moveCurrentRow(int rows)
{
    ObjectListView &list = *objectListView;
    QTreeWidgetItem *row = list.currentItem();
    if (!row)
        return;
    // With 10 rows, 7 + 5 stops at 9 and 2 - 5 at 0. The current row proves that the list isn't
    // empty, so the upper bound can't fall below the lower one.
    const int target = std::clamp(list.indexOfTopLevelItem(row) + rows, 0, list.countItems() - 1);
    list.moveItemTo(row, list.topLevelItem(target));
    updateViews();
}

void WinObject::slotFocusObject2D()
{
    finishTyping();
    // With several rows selected the first one counts, not the current one. A null object fails
    // both casts, and nothing happens.
    const GvGeoObject *object = objectListView->objectOf(objectListView->firstSelectedItem());
    const auto *line = dynamic_cast<const Path *>(object);
    P2D place;
    if (const auto *point = dynamic_cast<const POI *>(object)) {
        if (!openMapAt(point->getGridPosition(), View2D, point->getName()))
            return;
        g_view2D->setTileDrawOption(true);
        showPointIn2D(point->getGridPosition());
    } else if (line && line->getNumPoints() > 0 && openMapAt(*line, View2D, place)) {
        // Only the part of the line that lies on the map is shown, stretched to take in the place
        // that openMapAt() has settled on.
        BBox2D box = intersectBoxes(line->getBoundingBox(), g_view2D->getMapBox());
        box.extend(place);
        g_view2D->zoomToArea(V2D(box.min), V2D(box.max));
    }
}

void WinObject::slotFocusObject3D()
{
    finishTyping();
    const GvGeoObject *object = objectListView->objectOf(objectListView->firstSelectedItem());
    const auto *line = dynamic_cast<const Path *>(object);
    P2D place;
    if (const auto *point = dynamic_cast<const POI *>(object)) {
        if (openMapAt(point->getGridPosition(), View3D, point->getName()))
            focusPointIn3D(middleOfSign(*point));
    } else if (line && line->getNumPoints() > 0 && openMapAt(*line, View3D, place)) {
        // A line has no single middle, so the place from openMapAt() stands for it.
        focusPointIn3D(g_mainWindow->convertGKtoGL(place));
    }
}
