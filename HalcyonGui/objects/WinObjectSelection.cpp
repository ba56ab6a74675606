// Keeps the selected rows, the selected objects and the edit page in step.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"

#include <QScopedValueRollback>

namespace {

/// That of the 2D sign, but a picture or a text in 3D comes first.
int pageKindOf(const POI &point)
{
    if (point.getDrawType() == POI::Picture2D || point.get3DDrawType() == POI::Picture3D)
        return POI::Picture2D;
    return point.get3DDrawType() == POI::Text3D ? POI::Text2D : point.getDrawType();
}

} // namespace

// From the list to the page

void WinObject::slotSelectionChanged()
{
    GvGeoObject *object = objectListView->currentSelectedObject();
    if (object && object == m_currentObject)
        return;

    winNewPath->deactivate();
    winPolygon->deactivate();
    updateEditActions(object != nullptr);
    if (object && !m_followSelection)
        return;

    m_currentObject = object;
    if (object) {
        object->setSelected(true);
        showObjectPage(object);
    } else {
        showEmptyPage();
    }
}

void WinObject::showObjectPage(GvGeoObject *object)
{
    if (!object) {
        objectListView->selectAll(false);
        showEmptyPage();
        return;
    }
    updateActionStates();
    if (auto *path = dynamic_cast<Path *>(object))
        showPathPage(path);
    else
        showPointPage(static_cast<POI *>(object));
    m_newObjectPending = false;
    updateViews();
}

void WinObject::showPathPage(Path *path)
{
    const bool isLine = path->getKind() == Path::Line;
    winNewPath->slotDeactivateFlight();
    emit sigPathActive(isLine && path->getNumPoints() > 1);
    if (isLine) {
        raisePage(winNewPath);
        winNewPath->setPath(path);
        if (m_newObjectPending)
            winNewPath->activatePathCreation(true);
    } else if (path->getKind() == Path::Area) {
        raisePage(winPolygon);
        winPolygon->setPath(path);
        if (m_newObjectPending)
            winPolygon->activatePolyCreation(true);
    } else {
        raisePage(nullptr);
    }
}

void WinObject::showPointPage(POI *point)
{
    winNewPath->slotDeactivateFlight();
    emit sigPathActive(false);
    const int kind = pageKindOf(*point);
    if (kind == POI::None2D)
        return raisePage(nullptr);
    PointPage *page = pointPages().at(kind);
    raisePage(page);
    page->setPOI(point);
    if (m_newObjectPending)
        page->activateWidget();
}

void WinObject::showEmptyPage()
{
    updateActionStates();
    winNewPath->slotDeactivateFlight();
    emit sigPathActive(false);
    raisePage(nullptr);
    updateViews();
}

/// Null is the empty page. The page that goes out of sight waits for no more picks.
void WinObject::raisePage(QWidget *page)
{
    QWidget *stackPage = page ? page->parentWidget() : beginStackPage;
    if (stackPage == widgetStack->currentWidget())
        return;
    if (g_mainWindow->isPickingActive() && !m_pickMode)
        stopPagePicking();
    widgetStack->setCurrentWidget(stackPage);
}

PathPage *WinObject::currentPathPage() const
{
    const auto *path = dynamic_cast<const Path *>(m_currentObject);
    if (!path)
        return nullptr;
    if (path->getKind() == Path::Line)
        return winNewPath;
    return path->getKind() == Path::Area ? winPolygon : nullptr;
}

void WinObject::stopPagePicking()
{
    winNewPath->resetPickModes();
    winPolygon->resetPickModes();
    for (PointPage *page : pointPages())
        page->releasePositionButton();
}

void WinObject::slotResetSubWindowPicking()
{
    if (m_pickMode)
        setCreateAction(nullptr);
    stopPagePicking();
}

void WinObject::clearPages()
{
    m_currentObject = nullptr;
    for (ObjectPage *page : widgetStack->findChildren<ObjectPage *>())
        page->clear();
}

void WinObject::resetEditPages()
{
    setCreateAction(nullptr);
    clearPages();
    showEmptyPage();
}

void WinObject::slotSelectAll()
{
    objectListView->selectAll(true);
    updateViews();
}

// What has changed elsewhere

void WinObject::forgetObject(GvGeoObject *object)
{
    objectListView->forgetObject(object);
    if (object == m_currentObject)
        m_currentObject = nullptr;
}

void WinObject::slotObjectTableChanged()
{
    GeoObjectManager &registry = *GeoObjectManager::instance();
    clearPages();
    registry.selectAll(false);
    {
        const QScopedValueRollback waiting(m_followSelection, false);
        objectListView->syncWithObjects(registry.getObjects());
    }
    slotSelectionChanged();
    updateViews();
}

void WinObject::slotUpdateListView()
{
    objectListView->refreshAll();
}

void WinObject::slotSelectionChangedExternal()
{
    objectListView->selectFromObjects();
}

void WinObject::slotFocusOnObject(GvGeoObject *object)
{
    objectListView->showObject(object);
}

void WinObject::slotUndoOccured(GvGUID id)
{
    if (GvGeoObject *object = objectListView->objectOf(objectListView->findById(id))) {
        objectListView->slotObjectNameChanged(id, object->getName());
        if (object == m_currentObject)
            showObjectPage(object);
    }
    updateViews();
}

void WinObject::slotPoiPositionChanged()
{
    for (PointPage *page : pointPages()) {
        if (page->parentWidget() == widgetStack->currentWidget())
            page->updateCoordinates();
    }
}

void WinObject::slotPathPointMoved()
{
    if (auto *page = widgetStack->currentWidget()->findChild<PathPage *>())
        page->updateValues();
}

void WinObject::slotNumWaypointsChanged()
{
    if (currentPathPage() == winNewPath)
        emit sigPathActive(static_cast<Path *>(m_currentObject)->getNumPoints() > 1);
}
