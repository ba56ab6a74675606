/*
 * Sets up the object manager and connects it with its surroundings. Picks in the map windows,
 * changes on the edit pages, the list and the registry arrive at its slots, while its own update
 * signals go out to the main window, which redraws the views. Keys are sorted here into ending
 * creation, deleting and selecting. The project commands are handed straight to the main window,
 * and the flight and height profile commands to the line page.
 */
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/widgets/HeldKeyGuard.h"
#include "documents/Letters.h"
#include "geoobjects/model/GeoObjectManager.h"

#include <QKeyEvent>

namespace {

constexpr int appearanceTab = 1, flightTab = 2; ///< of the line page

} // namespace

WinObject::WinObject(QWidget *parent, Qt::WindowFlags flags) : GUIObject(parent, flags)
{
    // Keeps it embedded in its parent even if the flags handed in ask for a window;
    // slotCloseWindow() relies on that and hides the parent.
    setWindowFlag(Qt::Window, false);
    setFocusPolicy(Qt::StrongFocus);
    setContextMenuPolicy(Qt::PreventContextMenu); // it would offer to hide the tool bars for good
    setupToolBars();

    connect(g_mainWindow, &WinHalcyon::sig2DPointPicked, this, &WinObject::slotProcess2DPickPoint);
    connect(g_mainWindow, &WinHalcyon::sig3DPointPicked, this, &WinObject::slotProcess3DPickPoint);
    connect(this, &WinObject::sigUpdate2D, g_mainWindow, &WinHalcyon::slotUpdate2D);
    connect(this, &WinObject::sigUpdate3D, g_mainWindow, &WinHalcyon::slotUpdate3D);
    connectPages();
    connectList();
    connectRegistry();
    connectFileCommands();
    connectDeviceCommands();
    offerCommands();
    // Objects may be in the registry already, and no signal would announce them now. This settles
    // the first state of list, page and commands, so it comes after the connections.
    slotObjectTableChanged();
}

void WinObject::setupToolBars()
{
    for (QToolBar *bar : {createToolBar, editToolBar}) { // both in one narrow row
        bar->layout()->setSpacing(0);
        bar->layout()->setContentsMargins(0, 2, 0, 2);
        // The width alone counts: the icons become square.
        bar->setIconSize(QSize(1, 1) * forLetters(bar->iconSize().width()));
    }
    // Mouse events go to the buttons that the bar makes for its actions, so the filter has to sit
    // on those, not on the bar.
    for (QAction *action : createToolBar->actions())
        createToolBar->widgetForAction(action)->installEventFilter(this);
    for (QAction *action : {editCopyObjectAction, editDeleteObjectAction})
        editToolBar->widgetForAction(action)->installEventFilter(this);
    new HeldKeyGuard(this, {editCopyObjectAction, editDeleteObjectAction});
}

/// A double click on a button is meant as one: it makes one line, not two.
bool WinObject::eventFilter(QObject *button, QEvent *event)
{
    // Qt delivers the second press of a double click as this event, and a button would take it for
    // another press. Returning true keeps it away, so just the first click triggers.
    return event->type() == QEvent::MouseButtonDblClick || GUIObject::eventFilter(button, event);
}

void WinObject::connectPages()
{
    // A page scrolls only when it is too high itself, not because another one is.
    const auto fitToPage = [this] {
        // A minimum of 0 counts as not set: the layout would then use the stack's own hint, which
        // is that of its largest page. Hence at least 1.
        widgetStack->setMinimumHeight(
            std::max(1, widgetStack->currentWidget()->minimumSizeHint().height()));
    };
    connect(widgetStack, &QStackedWidget::currentChanged, this, fitToPage);
    // The page already in front sends no currentChanged.
    fitToPage();
    for (const ObjectPage *page : widgetStack->findChildren<ObjectPage *>()) {
        connect(page, &ObjectPage::sigUpdate, this, &WinObject::updateViews);
        connect(page, &ObjectPage::sigResetPickMode, this, &WinObject::slotDisableButtons);
        connect(page, &ObjectPage::sigObjectNameChanged, objectListView,
                &ObjectListView::slotObjectNameChanged);
    }
    connect(winNewPath, &WinNewPath::sigNumWaypointsChanged, this,
            &WinObject::slotNumWaypointsChanged);
    winPicPOI->findChild<QWidget *>("picLineEdit")->setAcceptDrops(false);
}

void WinObject::connectList()
{
    const ObjectListView *list = objectListView;
    connect(list, &ObjectListView::sigUpdate2D, this, &WinObject::sigUpdate2D);
    connect(list, &ObjectListView::sigUpdate3D, this, &WinObject::sigUpdate3D);
    connect(list, &ObjectListView::enablePrioSorting, this, &WinObject::slotEnablePrioSorting);
    connect(list, &ObjectListView::sigSelectionChanged, this, &WinObject::slotSelectionChanged);
}

void WinObject::connectRegistry()
{
    using Registry = GeoObjectManager;
    const Registry *registry = Registry::instance();
    // Rows and m_currentObject are bare pointers to objects that the registry owns, so a removal
    // has to be heard of before they dangle.
    connect(registry, &Registry::sigAboutToRemoveObject, this, &WinObject::forgetObject);
    connect(registry, &Registry::sigObjectListChanged, this, &WinObject::slotObjectTableChanged);
    connect(registry, &Registry::sigSelectionChanged, this,
            &WinObject::slotSelectionChangedExternal);
    connect(registry, &Registry::sigUpdateItems, this, &WinObject::slotUpdateListView);
    connect(registry, &Registry::sigUndoOccured, this, &WinObject::slotUndoOccured);
    connect(registry, &Registry::sigFocusOnObject, this, &WinObject::slotFocusOnObject);
}

std::array<PointPage *, 4> WinObject::pointPages() const
{
    return {winPicPOI, winTextPOI, winMarkerPOI, winAnnotationsPOI};
}

QSize WinObject::minimumSizeHint() const
{
    // Both bars stand side by side. Widths of 150 and 170 demand 320, while 100 and 120 leave it
    // at 280; the height stays that of the base class.
    const int tools = createToolBar->sizeHint().width() + editToolBar->sizeHint().width();
    return GUIObject::minimumSizeHint().expandedTo({std::max(280, tools), 0});
}

void WinObject::setMinimumSize(int width, int height)
{
    // QWidget's function is not virtual, so a call through a QWidget pointer does not add the 70.
    GUIObject::setMinimumSize(width, height + 70);
}

void WinObject::updateViews()
{
    emit sigUpdate2D();
    emit sigUpdate3D();
}

/// Escape and Delete are always taken: the main window would only send them here again.
void WinObject::keyPressEvent(QKeyEvent *event)
{
    event->accept();
    if (event->key() == Qt::Key_Escape) {
        setCreateAction(nullptr);
        stopPagePicking();
    } else if (event->key() == Qt::Key_Delete) {
        // The keypad's Delete key carries a modifier of its own, which is masked out. Shift alone
        // deletes whole objects; with no modifier or another combination, one point of the line
        // goes.
        if ((event->modifiers() & ~Qt::KeypadModifier) == Qt::ShiftModifier)
            slotDeleteObjects();
        else
            deleteSelectedPoint();
    } else if (event->key() == Qt::Key_A && event->modifiers() == Qt::ControlModifier) {
        slotSelectAll();
    } else {
        // Passes the key on to the parent widget, as the event was accepted above.
        event->ignore();
    }
}

void WinObject::deleteSelectedPoint()
{
    // The cast gives null for a page of another class, and then nothing happens. A locked line
    // keeps its points, and so does one that is selected together with others.
    auto *page = qobject_cast<PathPage *>(pageFor(m_currentObject));
    if (page && !m_currentObject->isLocked()
        && GeoObjectManager::instance()->getSelectedObjects().size() <= 1)
        page->slotDeleteSelectedWaypoint();
}

// What others do

void WinObject::slotLoadProject()
{
    g_mainWindow->slotLoadProject();
}

void WinObject::slotAddProject()
{
    g_mainWindow->slotAddProject();
}

void WinObject::slotSaveProject()
{
    g_mainWindow->slotSaveProject();
}

void WinObject::slotSaveProjectAs()
{
    g_mainWindow->slotSaveAs();
}

void WinObject::slotCloseWindow()
{
    parentWidget()->hide();
}

void WinObject::slotFlight(bool on)
{
    // Switching the flight off leaves the user on the tab he is looking at.
    if (on)
        winNewPath->tabs()->setCurrentIndex(flightTab);
    winNewPath->slotFly(on);
}

void WinObject::slotShowHeightprofile()
{
    winNewPath->tabs()->setCurrentIndex(appearanceTab);
    winNewPath->slotShowHeightProfil();
}
