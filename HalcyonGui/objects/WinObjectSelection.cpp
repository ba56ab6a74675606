// Keeps the selected rows, the selected objects and the edit page in step.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"

namespace {

/// That of the 2D sign, but a picture or a text in 3D comes first.
int pageKindOf(const POI &point)
{
    if (point.getDrawType() == POI::Picture2D || point.get3DDrawType() == POI::Picture3D)
        return POI::Picture2D;
    return point.get3DDrawType() == POI::Text3D ? POI::Text2D : point.getDrawType();
}

} // namespace

void WinObject::slotSelectionChanged()
{
    GvGeoObject *object = objectListView->currentSelectedObject();
    if (object && object == m_currentObject)
        updateViews(); // others may have come or gone; the page stays as it is
    else
        showCurrentObject();
}

void WinObject::slotObjectTableChanged()
{
    if (m_isImporting)
        return;
    objectListView->syncWithObjects(GeoObjectManager::instance()->getObjects());
    showCurrentObject();
}

// From the list to the page

/// A page that shows the object already goes on with what the user is doing there.
void WinObject::showCurrentObject()
{
    GvGeoObject *object = m_currentObject = objectListView->currentSelectedObject();
    updateEditActions(object);
    updateActionStates();
    ObjectPage *page = pageFor(object);
    const auto *line = page == winNewPath ? static_cast<Path *>(object) : nullptr;
    const bool isFlyable = line && line->getNumPoints() > 1;
    if (page && page == shownPage() && page->isShowing(object)) {
        emit sigPathActive(isFlyable);
        page->refresh();
    } else {
        winNewPath->slotDeactivateFlight();
        emit sigPathActive(isFlyable);
        exchangePage(page);
    }
    m_newObjectPending = false;
    updateViews();
}

/// Only a new object's page gets the focus: keys must not reach an object that the user has not
/// turned to.
void WinObject::exchangePage(ObjectPage *page)
{
    if (widgetStack->isAncestorOf(window()->focusWidget())) {
        if (shownPage())
            shownPage()->refresh(); // or its field would take over what the object no longer says
        setFocus();
    }
    winNewPath->deactivate();
    winPolygon->deactivate();
    for (ObjectPage *other : widgetStack->findChildren<ObjectPage *>()) {
        if (other != page && other->isShowing(m_currentObject))
            other->clear(); // the object has changed its kind
    }
    raisePage(page);
    if (!page)
        return;
    if (auto *path = dynamic_cast<Path *>(m_currentObject))
        static_cast<PathPage *>(page)->setPath(path);
    else
        static_cast<PointPage *>(page)->setPOI(static_cast<POI *>(m_currentObject));
    if (m_newObjectPending)
        page->startNewObject();
}

/// Null is the empty page.
ObjectPage *WinObject::pageFor(const GvGeoObject *object) const
{
    if (const auto *path = dynamic_cast<const Path *>(object)) {
        if (path->getKind() == Path::Line)
            return winNewPath;
        return path->getKind() == Path::Area ? winPolygon : nullptr;
    }
    const auto *point = dynamic_cast<const POI *>(object);
    const int kind = point ? pageKindOf(*point) : POI::None2D;
    return kind == POI::None2D ? nullptr : pointPages().at(kind);
}

ObjectPage *WinObject::shownPage() const
{
    return widgetStack->currentWidget()->findChild<ObjectPage *>();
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

void WinObject::resetEditPages()
{
    setCreateAction(nullptr);
    objectListView->selectAll(false);
    for (ObjectPage *page : widgetStack->findChildren<ObjectPage *>())
        page->clear();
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
            showCurrentObject();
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
    if (pageFor(m_currentObject) == winNewPath)
        emit sigPathActive(static_cast<Path *>(m_currentObject)->getNumPoints() > 1);
}
