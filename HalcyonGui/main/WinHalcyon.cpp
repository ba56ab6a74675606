/*
 * Builds the main window around the 2D and 3D map windows and passes events between them, the
 * panels and the rest of the program. Clicks in a map arrive as signals from the views, are
 * filtered by the picking and selection modes, and go out again as this window's own signals.
 * Showing and hiding a map runs through switchMapWindow, whether it starts from an action or from
 * the map itself. The constructor's order matters, as later steps use the windows made by earlier
 * ones. The normal end is exitApplication, which stops the process without running the destructor.
 */
#include "HalcyonGui/main/WinHalcyon.h"

#include "HalcyonGui/main/MapTiler.h"
#include "HalcyonGui/main/WinOptions.h"
#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "HalcyonGui/map/WinVector.h"
#include "HalcyonGui/map/overview/WinMap.h"
#include "HalcyonGui/objects/WinObject.h"
#include "HalcyonGui/search/SearchMarker.h"
#include "HalcyonGui/widgets/FileDropGuard.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "core/Messages.h"
#include "core/ProjectManager.h"
#include "core/VersionControl.h"
#include "engine/DispOpenGL.h"
#include "engine/DrawableObject.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/undo/UndoStack.h"
#include "integration/VelmontFacade.h"
#include "pdaexport/dialogs/WinPDA.h"
#include "platform/EndProcess.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"
#include "views/WMinCamera.h"
#include "views/printing/Path2D.h"

#include <QApplication>
#include <QCloseEvent>
#include <QMdiSubWindow>

WinHalcyon *g_mainWindow = nullptr;

WinHalcyon::WinHalcyon(const QString &caption, const QString &sceneConfig,
                       const QString &dataDirectory, QWidget *parent, Qt::WindowFlags flags)
    : GUI_Halcyon(parent, flags), endProcess([] { ::endProcess(0); }), m_caption(caption)
{
    // Set before anything else is built, so that code called during construction already finds the
    // main window.
    g_mainWindow = this;
    UndoStack::instance(this);
    new FileDropGuard(this);
    statusbar->hide();
    workspace->setBackground(palette().mid());

    createMapWindows(sceneConfig, dataDirectory);
    m_training = std::make_unique<VelmontFacade>(qApp, this);
    // Needs both map windows, so createMapWindows must have run.
    m_training->setMapWindows(m_win2D, m_win3D);
    createDialogs();
    setupDockWindows();
    connectWindows();
    offerCommands();
    newProject();
    // Taken when all docks are in place and before ConfigManager gets this window to read settings
    // into or write them from.
    m_standardDocks = saveState();
    ConfigManager::instance()->setWindowSettings(this);
}

WinHalcyon::~WinHalcyon()
{
    // Goes first, as it was handed the map windows. mayDraw3D tests the pointer for null because
    // it may be asked after this.
    m_training.reset();
    // Virtual calls still reach this class here, so hideEvent tells both map windows. In a base
    // class's destructor it would no longer be called.
    hide(); // while all windows can still be told
    m_objectManager->resetEditPages();
    ProjectManager::instance()->closeProject();
    ConfigManager::instance()->setWindowSettings(nullptr);
    forgetPrintPanels();
    g_sunlight = nullptr;
    g_mainWindow = nullptr;
}

void WinHalcyon::setIcon(const QIcon &icon)
{
    QApplication::setWindowIcon(icon);
    setWindowIcon(icon);
    for (QMdiSubWindow *frame : {m_map2D.frame, m_map3D.frame})
        frame->setWindowIcon(icon);
    g_path2D->setIcon(icon);
}

// Map windows

void WinHalcyon::createMapWindows(const QString &sceneConfig, const QString &dataDirectory)
{
    // A terrain picture that does not know its place lies where the selected map does.
    VersionControl &installation = *VersionControl::instance();
    installation.setSelected2DDataSet(installation.getSelected2DDataSet());
    m_win3D = new Win3D(sceneConfig, dataDirectory);
    // The display must exist once Win3D is constructed. Without it the process ends with code 1
    // through the global function, not through the member endProcess, which passes 0.
    if (!g_display3D) {
        endWaitCursor();
        tellUser(tr("Fehler"), tr("Das Gelände der 3D-Ansicht kann nicht geladen werden.\n"
                                  "Die Kartendaten fehlen oder sind beschädigt."));
        ::endProcess(1);
    }
    addMapWindow(m_map3D, m_win3D, A3D);
    g_view3D->setMayDrawHook([this] { return mayDraw3D(); });
    m_win2D = new Win2D;
    addMapWindow(m_map2D, m_win2D, A2D);
    // The 2D map is the first, so it gets the left or upper half, although the 3D window was
    // created before it.
    m_tiler = new MapTiler(workspace, m_map2D.frame, m_map3D.frame);
}

void WinHalcyon::addMapWindow(MapSwitch &map, QMainWindow *window, QAction *action)
{
    map = {window, workspace->addSubWindow(window), action};
    // addSubWindow makes frames that are deleted on closing. Here a closed map is only hidden, and
    // MapSwitch and the tiler keep their pointers to the frame.
    map.frame->setAttribute(Qt::WA_DeleteOnClose, false);
    map.action->setChecked(true);
}

void WinHalcyon::switchMapWindow(MapSwitch &map, bool on)
{
    // Showing or hiding below can make the window emit visibilityChanged, which is connected to
    // slot2D or slot3D and would lead back here.
    if (map.isSwitching)
        return;
    map.isSwitching = true;
    // All three states are read before anything changes, since the calls below alter them.
    const bool isMinimized = map.frame->isMinimized();
    const bool isInFront = workspace->currentSubWindow() == map.frame;
    const bool isOnlyCovered = !isInFront && !map.window->isHidden();
    // Off for a map that is open but not the current one raises it and checks its action again.
    // Off for the current one hides it.
    if (on || (isOnlyCovered && !isMinimized)) {
        map.action->setChecked(true);
        if (isMinimized)
            map.frame->showNormal();
        map.window->show();
        map.frame->show();
        workspace->setActiveSubWindow(map.frame);
        map.window->setFocus();
    } else {
        map.action->setChecked(false);
        // A minimised map that is switched off stays minimised; only its action is unchecked.
        if (!isMinimized) {
            map.frame->hide();
            workspace->activateNextSubWindow();
        }
    }
    map.isSwitching = false;
}

/// Open, and not below the other one.
bool WinHalcyon::isInSight(const MapSwitch &map) const
{
    const QMdiSubWindow *other = (&map == &m_map2D ? m_map3D : m_map2D).frame;
    // Being current is not required: side by side, at x 0 to 499 and 500 to 999, the two do not
    // intersect and both are in sight.
    return map.action->isChecked()
           && (workspace->currentSubWindow() == map.frame || other->isHidden()
               || !other->geometry().intersects(map.frame->geometry()));
}

void WinHalcyon::openMapWindows(bool with2D, bool with3D)
{
    // Remembered because switchMapWindow gives the focus to the map.
    QWidget *field = focusWidget();
    std::vector<MapSwitch *> maps;
    if (with2D)
        maps.push_back(&m_map2D);
    if (with3D)
        maps.push_back(&m_map3D);
    // The map opened last ends up in front. If the 2D map is current, it is moved to the end of
    // the list to stay there.
    if (with2D && with3D && workspace->currentSubWindow() == m_map2D.frame)
        std::swap(maps[0], maps[1]);
    for (MapSwitch *map : maps) {
        // Closed maps are opened, but only the last is also raised when covered; raising the first
        // would be undone by the last where they overlap.
        if (!map->action->isChecked() || (map == maps.back() && !isInSight(*map)))
            switchMapWindow(*map, true);
    }
    // A field inside the workspace belongs to a map, so there the newly opened map keeps the
    // focus.
    if (field && !workspace->isAncestorOf(field))
        field->setFocus();
}

bool WinHalcyon::mayDraw3D() const
{
    // The training takes the main window's place, so this window's own visibility must not count
    // while it runs.
    if (m_training && m_training->isRunning())
        return m_win3D->isVisible();
    return isVisible() && m_win3D->isVisibleTo(this);
}

void WinHalcyon::slotErgoStrideline()
{
    // The training does not start while an export is running.
    if (m_training->isAvailable() && !m_pda->isExporting())
        m_training->startModule();
}

void WinHalcyon::setMainWindowHidden(bool hidden)
{
    m_win2D->setMainWindowHidden(hidden);
    m_win3D->setMainWindowHidden(hidden);
}

void WinHalcyon::showEvent(QShowEvent *event)
{
    GUI_Halcyon::showEvent(event);
    setMainWindowHidden(false);
}

void WinHalcyon::hideEvent(QHideEvent *event)
{
    // Told before the base class handles the event; in showEvent the maps are told after it.
    setMainWindowHidden(true);
    GUI_Halcyon::hideEvent(event);
}

void WinHalcyon::connectWindows()
{
    // These two keep the actions in step when a map is closed or shown by other means than its
    // action.
    connect(m_win3D, &Win3D::visibilityChanged, this, &WinHalcyon::slot3D);
    connect(m_win2D, &Win2D::visibilityChanged, this, &WinHalcyon::slot2D);
    connect(g_view3D, &WAerolux::sig3DPointPicked, this, &WinHalcyon::slotGetPickedPoint3D);
    connect(g_view3D, &WAerolux::sigGetSelectedDrawable3D, this,
            &WinHalcyon::slotGetSelectedDrawables3D);
    connect(m_win2D, &Win2D::sig2DPointPicked, this, &WinHalcyon::slotGetPickedPoint2D);
    connect(m_win2D, &Win2D::sigGetSelectedDrawables2D, this,
            &WinHalcyon::slotGetSelectedDrawables2D);
    // The 2D window hears the answer to its own click: it reports a position,
    // slotGetSelectedDrawables2D looks up the objects there, and this signal hands them back.
    connect(this, &WinHalcyon::sigSelectedDrawables2D, m_win2D, &Win2D::slotGetSelectedDrawables2D);

    connect(g_view3D, &WAerolux::sigCameraChanged, this, &WinHalcyon::slotAktPosition);
}

// What other windows ask for

P3D WinHalcyon::convertGKtoGL(P2D grid)
{
    return g_view3D->getTerrainPoint(grid);
}

void WinHalcyon::slotUpdate2D()
{
    m_win2D->slotUpdate();
}

void WinHalcyon::slotUpdate3D()
{
    m_win3D->slotUpdate();
}

void WinHalcyon::slotAktPosition(Camera camera)
{
    m_cameraPanel->setCamera(camera);
    m_overview->slotCameraChanged(camera);
}

void WinHalcyon::slotApplyOptions()
{
    // Must stay ahead of the calls below, or they would still work with the old coordinate system.
    WinOptions::applyCoordSystem();            // the windows show positions in it
    m_objectManager->slotPoiPositionChanged(); // and not half of one that was being typed
    m_win3D->slotApplyOptions();
    m_win2D->slotApplyOptions();
    m_vectorPanel->setFlags(ConfigManager::instance()->vectorSettings);
}

void WinHalcyon::reloadData()
{
    // In the other editions a medium that comes or goes changes nothing.
    if (VersionControl::instance()->getEdition() != 6)
        return;
    // The rescan comes before the views reopen and reload, so that they do not work from the old
    // state of the media.
    VersionControl::instance()->rescanDataMedia();
    g_view3D->reopenSceneContainers();
    m_win2D->reloadMap();
    m_win3D->reloadScene();
    m_overview->reloadPictures();
}

// Picking and selecting

void WinHalcyon::slotActivatePicking(bool on)
{
    // Kept here as well as in the views: the slots for picked points check it and drop a click
    // that arrives after picking was turned off.
    m_isPicking = on;
    m_win2D->setPickPointMode(on);
    m_win3D->setPickingActive(on);
}

void WinHalcyon::slotActivateSelection(bool on)
{
    m_isSelecting = on;
    // Only the 3D view is told. The 2D view may report clicks at any time, and
    // slotGetSelectedDrawables2D drops them while the mode is off.
    m_win3D->setSelectionActive(on);
}

void WinHalcyon::slotGetPickedPoint2D(P2D grid)
{
    if (m_isPicking)
        emit sig2DPointPicked(grid);
}

void WinHalcyon::slotGetPickedPoint3D(P2D viewPosition)
{
    if (!m_isPicking)
        return;
    // Picking works on the OpenGL scene, so the view's context has to be current first.
    g_view3D->makeCurrent();
    // The signal carries the pick point of the object hit, not the click position. A click that
    // hits nothing sends no signal.
    if (const DrawableObject *hit = g_display3D->pick(viewPosition))
        emit sig3DPointPicked(hit->getPickPoint());
}

void WinHalcyon::slotGetSelectedDrawables2D(P2D grid, int distance)
{
    if (!m_isSelecting)
        return;
    const auto drawables = g_view2D->getDisplay()->getDrawablesNear(grid, distance);
    // A click on an empty spot sends no signal, so receivers never get an empty list from here.
    if (!drawables.empty())
        emit sigSelectedDrawables2D(drawables);
}

void WinHalcyon::slotGetSelectedDrawables3D(P2D viewPosition)
{
    if (!m_isSelecting)
        return;
    g_view3D->makeCurrent();
    // On for this one pick only, and off again before the signal goes out, so receivers and
    // slotGetPickedPoint3D run with it off.
    GeoObjectManager::instance()->setPickable3D(true);
    DrawableObject *hit = g_display3D->pick(viewPosition);
    GeoObjectManager::instance()->setPickable3D(false);
    if (hit)
        emit sigSelectedDrawables3D(hit);
}

// The end

void WinHalcyon::closeEvent(QCloseEvent *event)
{
    // Returns only if the process was not ended, as after a cancelled save.
    exitApplication();
    event->ignore(); // still here: the program goes on
}

void WinHalcyon::exitApplication()
{
    // NothingToClose and Closed both go on to the end. This has to be asked before anything is
    // torn down, because a cancel must leave the program fully working.
    if (askSaveProject() == Cancelled)
        return;
    m_pda->discardExport();
    // Destroyed by hand, since endProcess runs no destructors. The question about saving is
    // settled by now, so the project is no longer needed.
    CoordManager::destroyInstance();
    GeoObjectManager::destroyInstance();
    ProjectManager::destroyInstance();
    // Comes last before the end, when the project is closed and its managers are gone.
    startDownloadedUpdate();
    endProcess();
}
