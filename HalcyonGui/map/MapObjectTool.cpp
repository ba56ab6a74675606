/*
 * Turns mouse positions on the 2D map into work on the map objects. Each action starts with a hit
 * test: a signal leaves through the window, and the answer has to come back through
 * setDrawablesHit() before the emit returns. A press on an unselected object selects it; a press
 * on a selected one starts a drag, which for a line also takes a press on its selected point. From
 * then on drag() moves the object until release() or endDrag(), and a line let go on the end of
 * another may be joined to it. Between events the object is looked up again by its identifier, so
 * a deletion or an undo in the middle of a drag ends it.
 */
#include "HalcyonGui/map/MapObjectTool.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/map/BubbleHelp.h"
#include "HalcyonGui/map/MapMouseTools.h"
#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/widgets/OpenLink.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/undo/CmdGomChanged.h"
#include "views/Viewer2D.h"

#include <QGuiApplication>
#include <QMessageBox>
#include <QMimeData>
#include <QPushButton>
#include <QUrl>

namespace {

// Used both for the hit test and for finding the nearest point of a line, so that the two reach
// equally far.
constexpr int pickDistance = 100;
constexpr int longestDroppedText = 50;

bool hitsPoint(const Path &line, const P2D &position, int index)
{
    // The index may stand for no point at all, so the point is looked up before it is tested.
    return line.getPoint(index) && line.isPointHit2D(position, index);
}

bool isEndPoint(const Path &line, int index)
{
    // Of five points, 0 and 4 are ends; a negative index, for no point, is not.
    return index >= 0 && (index == 0 || index == line.getNumPoints() - 1);
}

std::unique_ptr<POI> makeDroppedPoint(const QMimeData &data)
{
    std::unique_ptr<POI> point;
    // An image is refused even if a file or a text comes with it. Likewise, data with URLs are
    // judged by these alone: two files or a web address give no point, and their text is not
    // tried.
    if (data.hasImage())
        return point;
    if (data.hasUrls()) {
        if (data.urls().size() == 1 && data.urls().first().isLocalFile()) {
            point = std::make_unique<POI>(POI::Picture2D, POI::Picture3D);
            point->setPictureFile(Which::Both, data.urls().first().toLocalFile());
        }
    } else if (data.hasText()) {
        point = std::make_unique<POI>(POI::Text2D, POI::Text3D);
        // A text of 80 characters keeps its first 50.
        point->setText(Which::Both, data.text().left(longestDroppedText));
    }
    return point;
}

} // namespace

// What lies under the pointer

std::vector<GvGeoObject *> MapObjectTool::findObjectsAt(const P2D &position)
{
    if (g_mainWindow && !g_mainWindow->isSelectionActive())
        g_mainWindow->slotActivateSelection(true);
    m_hits.clear(); // nothing hit, no answer
    emit m_window->sigGetSelectedDrawables2D(position, pickDistance);
    // Hands the answer over and leaves m_hits empty, so no object pointer outlives the event in
    // this class.
    return std::exchange(m_hits, {});
}

void MapObjectTool::setDrawablesHit(const std::vector<DrawableObject *> &drawables)
{
    m_hits.clear();
    for (const DrawableObject *drawable : drawables) {
        // Drawables that belong to no registered object are skipped. The others keep their order,
        // so front() is still the topmost.
        if (GvGeoObject *object = GeoObjectManager::instance()->findObjectByDrawable(drawable))
            m_hits.push_back(object);
    }
}

bool MapObjectTool::hover(const P2D &position)
{
    const std::vector<GvGeoObject *> objects = findObjectsAt(position);
    const auto *line = objects.empty() ? nullptr : dynamic_cast<const Path *>(objects.front());
    // The hand appears only over the selected point of the line, the one that pressOnLine() would
    // take hold of.
    if (line && hitsPoint(*line, position, line->getSelectedPoint()))
        m_view->setCursor(Qt::PointingHandCursor);
    else if (!(QGuiApplication::keyboardModifiers() & Qt::ControlModifier)) // its cross stays
        m_view->unsetCursor();
    if (objects.empty())
        return false;

    const auto *point = dynamic_cast<const POI *>(objects.front());
    const bool isTextPoint = point && point->getDrawType() == POI::Text2D;
    // A text point shows its whole text, all others their name.
    BubbleHelp::show(*m_view,
                     isTextPoint ? point->getText(Which::Only2D) : objects.front()->getName());
    return true;
}

void MapObjectTool::openLink()
{
    // The object may have been deleted since it was pressed, so the identifier is looked up now.
    const GvGeoObject *object = GeoObjectManager::instance()->findObjectById(m_linked);
    if (!object)
        return;
    QString link = object->getLink();
    const auto *point = dynamic_cast<const POI *>(object);
    // A picture point without a link of its own opens its picture instead, the 3D one if it has a
    // 3D drawable.
    if (link.trimmed().isEmpty() && point && point->getDrawType() == POI::Picture2D)
        link = point->getPictureFile(point->getDrawable3D() ? Which::Only3D : Which::Only2D);
    if (!link.trimmed().isEmpty())
        ::openLink(m_window, link);
}

void MapObjectTool::chooseLink(const P2D &position)
{
    const std::vector<GvGeoObject *> objects = findObjectsAt(position);
    const bool isSelected = !objects.empty() && objects.front()->isSelected();
    m_linked = isSelected ? objects.front()->getId() : 0;
}

// Selecting

void MapObjectTool::press(const P2D &position, bool addsToSelection)
{
    const std::vector<GvGeoObject *> objects = findObjectsAt(position);
    GvGeoObject *object = objects.empty() ? nullptr : objects.front();
    const GvGUID pressed = object ? object->getId() : 0;
    // Both presses of a double click must meet the same object. If the first met 7 and the second
    // meets 9, the result is 0 and openLink() finds nothing to open.
    m_linked = m_view->isDoubleClick() && pressed != m_linked ? 0 : pressed;
    // Selecting and dragging take separate presses, so an object cannot be shifted by the click
    // that selects it. A press on empty ground comes here too and clears the selection.
    if (!object || !object->isSelected()) {
        select(object, addsToSelection);
        return;
    }
    m_view->setCursor(Qt::PointingHandCursor);
    // A locked object cannot be dragged, but its link was noted above and still opens.
    if (object->isLocked())
        return;
    if (auto *line = dynamic_cast<Path *>(object))
        pressOnLine(*line, position);
    else
        startDrag(*object, position, static_cast<POI *>(object)->getGridPosition() - position);
}

void MapObjectTool::select(GvGeoObject *object, bool addsToSelection)
{
    // A click beside the objects with Control held keeps the selection as it is.
    if (!object && addsToSelection)
        return;
    GeoObjectManager &registry = *GeoObjectManager::instance();
    if (!addsToSelection)
        registry.selectAll(false);
    if (object)
        object->setSelected(true);
    // Sent once the old selection is cleared and the new one set, so that listeners see the final
    // state.
    registry.sendSigSelectionChanged();
    if (object)
        registry.slotFocusOnObject(object);
    redraw();
}

/// The first press selects a point, the next one takes hold of it.
void MapObjectTool::pressOnLine(Path &line, const P2D &position)
{
    const int index = line.findNearestPoint(position, pickDistance);
    // Only the point that is already selected can be dragged, and only if the pointer is really on
    // it, not merely nearest to it. The empty offset puts it right under the pointer.
    if (line.isSelectedPoint(index) && hitsPoint(line, position, index))
        startDrag(line, position, {});
    line.setSelectedPoint(index);
    redraw();
}

// Dragging

void MapObjectTool::startDrag(const GvGeoObject &object, const P2D &position, const V2D &grabOffset)
{
    m_dragged = object.getId();
    // The start is kept in pixels as well, because drag() tells a click from a drag by the way on
    // the screen, whatever the scale of the map.
    m_press = m_view->getMousePosition();
    m_lastPosition = position;
    m_grabOffset = grabOffset;
    m_hasMoved = false;
}

void MapObjectTool::drag(const P2D &position)
{
    // Until the pointer has left the range of a click, nothing moves, nor does it during a double
    // click. After the first move this threshold no longer counts, so the object can also be
    // brought back close to its start.
    if (position == m_lastPosition
        || (!m_hasMoved
            && (m_view->isDoubleClick()
                || MapMouseTools::isClick(m_press, m_view->getMousePosition()))))
        return;
    GvGeoObject *object = GeoObjectManager::instance()->findObjectById(m_dragged);
    auto *line = dynamic_cast<Path *>(object);
    if (!object || (line && !line->getPoint(line->getSelectedPoint()))) { // deleted or undone
        endDrag();
        return;
    }
    m_lastPosition = position;
    m_hasMoved = true;
    if (line) {
        line->changePointPosition(line->getSelectedPoint(), position);
        emit m_window->sigPathPointMoved();
    } else {
        static_cast<POI *>(object)->changeGridPosition(position + m_grabOffset);
    }
    redraw();
}

void MapObjectTool::release(const P2D &position)
{
    // The last motion may have ended short of the place of release. The object is then fetched
    // before endDrag() clears its identifier; m_hasMoved stays valid until the next startDrag().
    drag(position);
    const GvGeoObject *object = GeoObjectManager::instance()->findObjectById(m_dragged);
    endDrag();
    if (!object || !m_hasMoved)
        return;
    if (object->getType() == GvGeoObject::LineObject)
        checkJoinAfterDrag(position);
    redraw();
}

void MapObjectTool::endDrag()
{
    // May be called at any time; without a drag it does nothing.
    if (!isDragging())
        return;
    const GvGeoObject *object = GeoObjectManager::instance()->findObjectById(m_dragged);
    UndoStack::endRunOf(m_dragged); // the next drag is another step
    m_dragged = 0;
    m_view->unsetCursor();
    // The cast of a null pointer gives null, so a point deleted during the drag is not announced.
    if (m_hasMoved && dynamic_cast<const POI *>(object))
        emit m_window->sigPoiPositionChanged();
}

void MapObjectTool::checkJoinAfterDrag(const P2D &position)
{
    const std::vector<GvGeoObject *> objects = findObjectsAt(position);
    // The dragged line lies under the pointer itself, so a partner takes a second hit. Only the
    // two topmost objects count.
    if (objects.size() < 2)
        return;
    auto *first = dynamic_cast<Path *>(objects[0]), *second = dynamic_cast<Path *>(objects[1]);
    if (first && second)
        joinLines(position, *first, *second);
}

void MapObjectTool::joinLines(const P2D &position, Path &first, Path &second)
{
    Path &edited = first.isSelected() ? first : second;
    Path &other = first.isSelected() ? second : first;
    const int end = other.findNearestPoint(position, pickDistance);
    // Lines are joined end to end only: the dragged point and the one it was dropped on must both
    // be ends, the latter really under the pointer, and its line not locked.
    if (!isEndPoint(edited, edited.getSelectedPoint()) || !isEndPoint(other, end)
        || !hitsPoint(other, position, end) || other.isLocked())
        return;

    QMessageBox question(QMessageBox::Question, tr("Linien verbinden?"),
                         tr("Wollen Sie die Linien verbinden?"), {}, m_window);
    const QPushButton *yes = question.addButton(tr("&Ja"), QMessageBox::YesRole);
    QPushButton *no = question.addButton(tr("&Nein"), QMessageBox::NoRole);
    // Return and Escape both mean no, so a join takes a deliberate choice.
    question.setDefaultButton(no);
    question.setEscapeButton(no);
    question.exec();
    if (question.clickedButton() != yes)
        return;
    // Now each line has the end that is to be joined as its selected point.
    other.setSelectedPoint(end);
    // The line that is being recorded to must be the one that changeJoin() is called on, so the
    // roles are swapped and it becomes the selected one.
    if (g_mainWindow && g_mainWindow->isRecordedTo(other)) { // the recording goes on
        select(&other, false);
        other.changeJoin(&edited);
    } else {
        edited.changeJoin(&other);
    }
}

bool MapObjectTool::drop(const QMimeData &data, const P2D &position)
{
    std::unique_ptr<POI> point = makeDroppedPoint(data);
    // Refused data leave before the undo step is recorded, so they leave no trace in the undo
    // list.
    if (!point)
        return false;
    point->setGridPosition(position);
    CmdGomChanged::record(QCoreApplication::translate("Objektfenster", "Objekt erstellt"));
    // From here on the pointer is the registry's; the list is announced only after the object is
    // in it.
    GeoObjectManager::instance()->addObject(point.release());
    GeoObjectManager::instance()->sendSigObjectListChanged();
    return true;
}

void MapObjectTool::redraw()
{
    m_view->redraw();
    if (g_mainWindow)
        g_mainWindow->slotUpdate3D();
}
