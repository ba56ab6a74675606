// The object manager and the history of edits in the main window.
#include "HalcyonGui/main/WinHalcyon.h"

#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "HalcyonGui/objects/WinObject.h"
#include "geoobjects/undo/UndoStack.h"

#include <QKeyEvent>
#include <QUndoView>

namespace {

// Builds the object manager and the list of undo steps, and connects the object manager with both
// map windows. makeObjectPanel() needs m_win2D and m_win3D and sets m_objectManager, which the GPS
// panel, the project commands and keyPressEvent() rely on. Signals run both ways: the maps learn
// of the active path and report moved points and new elevations.
class HistoryList : public QUndoView
{
public:
    using QUndoView::QUndoView;
    // The same size that setupDockWindows() gives the floating dock.
    QSize sizeHint() const override { return {350, 250}; }
};

} // namespace

QWidget *WinHalcyon::makeObjectPanel()
{
    WinObject *objects = m_objectManager = new WinObject(this);
    addActions({objects->editUndoAction, objects->editCopyObjectAction, objects->editFocus2DAction,
                objects->editFocus3DAction}); // their keys work while the panel is closed, too

    connect(objects, &WinObject::sigPathActive, m_win2D, &Win2D::slotPathActive);
    connect(m_win2D, &Win2D::sigPoiPositionChanged, objects, &WinObject::slotPoiPositionChanged);
    connect(m_win2D, &Win2D::sigPathPointMoved, objects, &WinObject::slotPathPointMoved);
    connect(m_win2D, &Win2D::sigActButtonPressed, objects, &WinObject::slotResetSubWindowPicking);
    connect(m_win2D->AProfile, &QAction::triggered, objects, &WinObject::slotShowHeightprofile);

    connect(objects, &WinObject::sigPathActive, m_win3D, &Win3D::slotPathActive);
    connect(m_win3D, &Win3D::sigElevationChanged, objects, &WinObject::slotElevationChanged);
    QAbstractButton *flyButton = objects->winNewPath->flyButton;
    connect(m_win3D->AFlight, &QAction::toggled, objects, &WinObject::slotFlight);
    // Button and action follow each other without a loop, because setChecked() with the present
    // value emits no toggled(). slotFlight() hangs on the action alone, so it runs once per change
    // whichever of the two was used.
    connect(m_win3D->AFlight, &QAction::toggled, flyButton, &QAbstractButton::setChecked);
    connect(flyButton, &QAbstractButton::toggled, m_win3D->AFlight, &QAction::setChecked);
    return objects;
}

QWidget *WinHalcyon::makeHistoryPanel()
{
    auto *history = new HistoryList(UndoStack::instance(), this);
    history->setObjectName("Rückgängig");
    history->setMinimumWidth(150);
    return history;
}

/// Escape and Delete act on the objects, wherever the focus is.
void WinHalcyon::keyPressEvent(QKeyEvent *event)
{
    // A key gets here only when the focused widget and its parents have not accepted it.
    // sendEvent() delivers at once, so the event is still valid.
    if (event->key() == Qt::Key_Escape || event->key() == Qt::Key_Delete)
        QCoreApplication::sendEvent(m_objectManager, event);
    else
        event->ignore();
}
