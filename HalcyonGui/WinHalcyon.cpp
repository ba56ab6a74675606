/*
 * Builds the main window around a 3D and a 2D map window and passes signals between them, the
 * camera panel, the sunlight window and the options. Each map window is kept in a MapSwitch with
 * its frame and its menu action. Clicks in the maps are passed on to listeners only while picking
 * or selecting is switched on. The order of construction matters: the map windows come first,
 * since the panels and the connections use g_view3D, and the standard dock state is taken once the
 * docks exist. Layout files hold the places of the three windows and the state of the docks.
 */
#include "HalcyonGui/WinHalcyon.h"

#include "HalcyonGui/Win2D.h"
#include "HalcyonGui/Win3D.h"
#include "HalcyonGui/WinOptions.h"
#include "HalcyonGui/WindowState.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "core/Messages.h"
#include "core/ProjectManager.h"
#include "core/VersionControl.h"
#include "core/XML_File.h"
#include "engine/DispOpenGL.h"
#include "engine/DrawableObject.h"
#include "platform/EndProcess.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"
#include "views/WMinCamera.h"
#include "views/WSunlight.h"

#include <QCloseEvent>
#include <QDockWidget>
#include <QMdiSubWindow>

WinHalcyon *g_mainWindow = nullptr;

namespace {

const char *const layoutFormat = "Window_Layout";

/// "./WindowLayout.xml", or "./WindowLayout_de.xml" where there are languages to choose from.
QString layoutFile(const QString &base)
{
    const ConfigManager &settings = *ConfigManager::instance();
    const QString language =
        settings.getTranslationCount() >= 2 ? '_' + settings.getLanguageCode() : QString();
    // The path is relative to the working directory, so a saved layout is found again only from
    // the same one.
    return "./" + base + language + ".xml";
}

/// Hides separators without an entry on both sides; a menu does so by itself.
void hideIdleSeparators(const QList<QAction *> &actions)
{
    // The last separator with a visible entry before it, shown as soon as another visible entry
    // follows. In "A | | B" the second separator takes the place of the first, so one line is
    // left; leading and trailing ones stay hidden.
    QAction *pending = nullptr;
    bool hasEntry = false;
    for (QAction *action : actions) {
        if (action->isSeparator()) {
            action->setVisible(false);
            pending = hasEntry ? action : nullptr;
        } else if (action->isVisible()) {
            if (pending)
                pending->setVisible(true);
            pending = nullptr;
            hasEntry = true;
        }
    }
}

// False also for a menu that has only separators and hidden entries left.
bool hasEntries(const QMenu *menu)
{
    const QList<QAction *> actions = menu->actions();
    return std::any_of(actions.begin(), actions.end(), [](const QAction *action) {
        return action->isVisible() && !action->isSeparator();
    });
}

} // namespace

WinHalcyon::WinHalcyon(const QString &caption, const QString &sceneConfig,
                       const QString &dataDirectory, QWidget *parent, Qt::WindowFlags flags)
    : GUI_Halcyon(parent, flags), endProcess([] { ::endProcess(0); })
{
    g_mainWindow = this;
    setWindowTitle(caption);
    statusbar->hide();
    workspace->setBackground(palette().mid());
    hideWhatIsNotThereYet();

    createMapWindows(sceneConfig, dataDirectory);
    createPanels();
    connectWindows();
    // Taken while the docks are still hidden at the left edge; slotNormWins() goes back to it.
    m_standardDocks = saveState();
    ConfigManager::instance()->setWindowSettings(this);
}

WinHalcyon::~WinHalcyon()
{
    // hide() has to be called in this body: once the base destructor runs, hideEvent() of this
    // class is no longer reached, and the map windows would not hear of it.
    hide(); // while all windows can still be told
    // The global pointers are cleared before the base classes delete the child widgets, so that
    // code running then finds null and not a window half gone.
    ConfigManager::instance()->setWindowSettings(nullptr);
    g_sunlight = nullptr;
    g_mainWindow = nullptr;
}

/// Entries of windows that the program does not have yet. Whoever adds one takes its line out.
void WinHalcyon::hideWhatIsNotThereYet()
{
    QAction *const missing[] = {
        newProject_Action,
        loadProject_Action,
        loadAddProject_Action,
        saveProject_Action,
        saveProjectAs_Action,
        closeProject_Action,
        AObject,
        ASearch,
        ASmartmap,
        AVector,
        AGPS,
        APDA,
        ATarn,
        ActionVelmontErgoStrideline,
        AHelp,
        AHelpSearch,
        AHelpProduct,
        LegendeAction,
        Internet_TourenportalAction,
        DownloadseiteAction,
        Automatischer_UpdateAction,
        extrasRNAVUpdateAction,
        extrasKestrelInternetAction,
        KestrelFAQAction,
        AAbout,
    };
    for (QAction *action : missing) {
        action->setVisible(false);
        action->setEnabled(false); // or its key would still work
    }
    // Goes by the visibility of the entries, so it has to follow the loop that hides them.
    hideIdleSeparators(toolBar->actions());
    for (QMenu *menu : {fileMenu, windowMenu, extrasMenu, helpMenu})
        menu->menuAction()->setVisible(hasEntries(menu));
}

// Map windows

void WinHalcyon::createMapWindows(const QString &sceneConfig, const QString &dataDirectory)
{
    m_win3D = new Win3D(sceneConfig, dataDirectory);
    addMapWindow(m_map3D, m_win3D, A3D);
    // The hook is called later, whenever the view asks, and reads m_win3D; both the view and that
    // pointer have to be there by now.
    g_view3D->setMayDrawHook([this] { return mayDraw3D(); });
    m_win2D = new Win2D;
    addMapWindow(m_map2D, m_win2D, A2D);
}

void WinHalcyon::addMapWindow(MapSwitch &map, QMainWindow *window, QAction *action)
{
    map = {window, workspace->addSubWindow(window), action};
    // Frames made by addSubWindow() delete themselves when closed. Without this line, closing a
    // map window would leave dangling pointers in its MapSwitch.
    map.frame->setAttribute(Qt::WA_DeleteOnClose, false);
    map.action->setChecked(true);
}

void WinHalcyon::switchMapWindow(MapSwitch &map, bool on)
{
    // Showing, hiding and checking below send signals that may lead back here; the flag ends such
    // a nested call at once.
    if (map.isSwitching)
        return;
    map.isSwitching = true;
    const bool isMinimized = map.frame->isMinimized();
    const bool isInFront = workspace->currentSubWindow() == map.frame;
    const bool isOnlyCovered = !isInFront && !map.window->isHidden();
    // Switching off a window that is merely covered brings it to the front instead, and its action
    // is checked again. Only a window that is in front already gets hidden.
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
        // A minimised frame stays where it is when switched off; just its action loses the check.
        if (!isMinimized) {
            map.frame->hide();
            workspace->activateNextSubWindow();
        }
    }
    map.isSwitching = false;
}

bool WinHalcyon::mayDraw3D() const
{
    // isVisibleTo() tells whether the 3D window would be seen if the main window were shown. It
    // says nothing of the main window itself, hence the first condition.
    return isVisible() && m_win3D->isVisibleTo(this);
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

// Qt can also send this when the window system minimises the main window, not just after hide().
void WinHalcyon::hideEvent(QHideEvent *event)
{
    setMainWindowHidden(true);
    GUI_Halcyon::hideEvent(event);
}

// Panels and dialogs

void WinHalcyon::createPanels()
{
    m_options = new WinOptions(this);
    m_cameraPanel = new WMinCamera(this, "Camera");
    m_cameraDock = addDock("3D-Perspektive", tr("3D-Perspektive"), m_cameraPanel);

    const Qt::WindowFlags toolWindow =
        Qt::Dialog | Qt::WindowTitleHint | Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint;
    m_sunlight = new WSunlight(this, "Sunlight", toolWindow);
    m_sunlight->setWindowTitle(tr("Sonnenstand"));
    m_sunlight->setup(g_display3D, g_view3D);
    g_sunlight = m_sunlight;
}

/// A hidden panel at the left edge, which the user may move to the right one.
QDockWidget *WinHalcyon::addDock(const QString &name, const QString &caption, QWidget *panel)
{
    auto *dock = new QDockWidget(caption, this);
    dock->setObjectName(name); // saved layouts know it by this
    dock->setAllowedAreas(Qt::LeftDockWidgetArea | Qt::RightDockWidgetArea);
    dock->setWidget(panel);
    addDockWidget(Qt::LeftDockWidgetArea, dock);
    dock->hide();
    return dock;
}

// Brings the dock, the action of the 3D window and the menu entry to one state. The dock's
// visibilityChanged leads back here with the same state; that second pass changes nothing, so the
// circle ends.
void WinHalcyon::slotCamWin(bool on)
{
    m_cameraDock->setVisible(on);
    m_win3D->ACamWin->setChecked(on);
    AMinCamera->setChecked(on);
}

void WinHalcyon::slotLight(bool on)
{
    m_sunlight->setVisible(on);
    m_win3D->ALight->setChecked(on);
}

void WinHalcyon::slotOptions()
{
    m_options->show();
}

void WinHalcyon::connectWindows()
{
    connect(m_win3D, &Win3D::visibilityChanged, this, &WinHalcyon::slot3D);
    connect(m_win2D, &Win2D::visibilityChanged, this, &WinHalcyon::slot2D);
    connect(g_view3D, &WAerolux::sig3DPointPicked, this, &WinHalcyon::slotGetPickedPoint3D);
    connect(g_view3D, &WAerolux::sigGetSelectedDrawable3D, this,
            &WinHalcyon::slotGetSelectedDrawables3D);
    connect(m_win2D, &Win2D::sig2DPointPicked, this, &WinHalcyon::slotGetPickedPoint2D);

    // The camera travels both ways: moves in the view reach the panel through slotAktPosition(),
    // and changes in the panel go straight to the view.
    connect(g_view3D, &WAerolux::sigCameraChanged, this, &WinHalcyon::slotAktPosition);
    connect(m_cameraPanel, &WMinCamera::sigCameraChanged, g_view3D, &WAerolux::slotSetCamera);
    connect(m_win3D, &Win3D::sigRotDecl, m_cameraPanel, &WMinCamera::slotRotDecl);
    connect(m_options, &WinOptions::sigApplyOptions, this, &WinHalcyon::slotApplyOptions);

    // Both are also told when a panel is merely covered or minimised: isHidden() is only true when
    // somebody has closed it.
    connect(m_cameraDock, &QDockWidget::visibilityChanged, this,
            [this] { slotCamWin(!m_cameraDock->isHidden()); });
    connect(m_sunlight, &WSunlight::sigWidgetHide, this,
            [this] { slotLight(!m_sunlight->isHidden()); });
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
}

void WinHalcyon::slotApplyOptions()
{
    WinOptions::applyCoordSystem(); // the windows show positions in it
    m_win3D->slotApplyOptions();
    m_win2D->slotApplyOptions();
}

// Serves a medium that came and one that went alike: whatever its number, the media are scanned
// again before the containers, the map and the scene are reopened. In an edition other than 6
// nothing happens.
void WinHalcyon::reloadData()
{
    if (VersionControl::instance()->getEdition() != 6)
        return;
    VersionControl::instance()->rescanDataMedia();
    g_view3D->reopenSceneContainers();
    m_win2D->reloadMap();
    m_win3D->reloadScene();
}

// Picking and selecting

void WinHalcyon::slotActivatePicking(bool on)
{
    // Kept here as well as in the windows, because slotGetPickedPoint2D() and
    // slotGetPickedPoint3D() check it: a click that arrives after picking was switched off is
    // dropped.
    m_isPicking = on;
    m_win2D->setPickPointMode(on);
    m_win3D->setPickingActive(on);
}

void WinHalcyon::slotActivateSelection(bool on)
{
    m_isSelecting = on;
    m_win3D->setSelectionActive(on);
}

void WinHalcyon::slotGetPickedPoint2D(P2D grid)
{
    if (m_isPicking)
        emit sig2DPointPicked(grid);
}

// A position in the view becomes a point of the scene only when an object lies under it. A click
// beside all objects emits nothing, whereas the 2D map reports a position anywhere.
void WinHalcyon::slotGetPickedPoint3D(P2D viewPosition)
{
    if (!m_isPicking)
        return;
    // Another OpenGL context may be current when the signal arrives; the pick is to run in that of
    // the 3D view.
    g_view3D->makeCurrent();
    if (const DrawableObject *hit = g_display3D->pick(viewPosition))
        emit sig3DPointPicked(hit->getPickPoint());
}

void WinHalcyon::slotGetSelectedDrawables2D(P2D grid, int distance)
{
    if (!m_isSelecting)
        return;
    // Several objects can be found here, while the 3D view gives one at most. An empty result is
    // not sent.
    const auto drawables = g_view2D->getDisplay()->getDrawablesNear(grid, distance);
    if (!drawables.empty())
        emit sigSelectedDrawables2D(drawables);
}

void WinHalcyon::slotGetSelectedDrawables3D(P2D viewPosition)
{
    if (!m_isSelecting)
        return;
    g_view3D->makeCurrent();
    if (DrawableObject *hit = g_display3D->pick(viewPosition))
        emit sigSelectedDrawables3D(hit);
}

// Layouts

void WinHalcyon::slotSaveWins()
{
    // For the maps it is the frame that counts, since it has the place within the workspace.
    // loadWindowLayout() looks for the same three names.
    const std::pair<const char *, const QWidget *> windows[] = {
        {"MainWin", this}, {"Win3D", m_map3D.frame}, {"Win2D", m_map2D.frame}};
    const QString fileName = layoutFile("WindowLayout");
    XML_File root;
    root.openForSave(fileName, layoutFormat);
    for (const auto &[name, window] : windows) {
        XML_File element = root.addChild(name);
        WindowState::of(window).write(element);
    }
    // saveState() gives raw bytes; Base64 turns them into text that an XML file can hold.
    root.writeString("Workspace", saveState().toBase64());
    if (!root.close())
        tellUser(tr("Fehler"), fileName + tr(" konnte nicht geschrieben werden."));
}

void WinHalcyon::slotLoadWins()
{
    const QString fileName = layoutFile("WindowLayout");
    if (QFile::exists(fileName))
        loadWindowLayout(fileName);
}

void WinHalcyon::slotNormWins()
{
    // Comes before the file, so that the docks are back in their standard places even if the file
    // can't be loaded or ends before its "Workspace" text is used.
    restoreState(m_standardDocks);
    const QString fileName = layoutFile("NormLayout");
    // A file in the working directory goes before the layout in the program's resources.
    loadWindowLayout(QFile::exists(fileName) ? fileName : ":/NormLayout.xml");
}

void WinHalcyon::showAtStart()
{
    if (!QFile::exists(layoutFile("WindowLayout")) || !loadWindowLayout(layoutFile("WindowLayout")))
        slotNormWins();
    show();
}

// False means that the file could not be opened or has no "MainWin"; nothing has been changed
// then. A file that lacks a map window still counts as loaded: what was applied up to there stays,
// while the docks and the show state of the main window are left alone.
bool WinHalcyon::loadWindowLayout(const QString &fileName)
{
    XML_File root;
    if (!root.openForLoad(fileName, layoutFormat))
        return false;
    XML_File main = root.getChild("MainWin");
    if (!main.isValid())
        return false;
    const WindowState state = WindowState::read(main);
    // Comes before the map windows and the docks, which are laid out within the size of the main
    // window.
    state.applyPlace(this);

    for (const auto &[name, map] : {std::pair("Win3D", &m_map3D), std::pair("Win2D", &m_map2D)}) {
        XML_File element = root.getChild(name);
        if (!element.isValid())
            return true;
        restoreMapWindow(*map, element);
    }
    // An empty text gives empty bytes, which restoreState() turns down without touching the docks.
    restoreState(QByteArray::fromBase64(root.readString("Workspace").toLatin1()));
    state.applyShowState(this);
    return true;
}

void WinHalcyon::restoreMapWindow(MapSwitch &map, XML_File &element)
{
    const WindowState state = WindowState::read(element);
    // Set by hand, so that signals from the calls below can't start switchMapWindow(), which would
    // activate or hide windows in the middle of restoring.
    map.isSwitching = true;
    map.window->setVisible(state.isVisible);
    state.applyPlace(map.frame);
    state.applyShowState(map.frame);
    map.action->setChecked(state.isVisible);
    map.isSwitching = false;
    // Tiling arranges all shown frames. If only the 2D window has no place, the 3D window restored
    // just before it is moved too.
    if (state.place.isEmpty())
        workspace->tileSubWindows();
}

// Settings of the panels

void WinHalcyon::addPanelSettings(const QString &name, WindowSettings *panel, bool isRequired)
{
    // The pointer is kept, so the panel has to live as long as settings are read or written. The
    // name is what readWindowSettings() finds the panel's part by.
    m_panelSettings.push_back({name, panel, isRequired});
}

void WinHalcyon::writeWindowSettings(XML_File &section)
{
    for (const PanelSettings &settings : m_panelSettings) {
        XML_File element = section.addChild(settings.name);
        settings.panel->writeWindowSettings(element);
    }
}

// Stops at the first required panel whose part is missing or can't be read; panels before it keep
// what they have read. An optional panel may fail without changing the result.
bool WinHalcyon::readWindowSettings(XML_File &section)
{
    if (!section.isValid())
        return false;
    for (const PanelSettings &settings : m_panelSettings) {
        XML_File element = section.getChild(settings.name);
        // A panel without a valid part is not asked at all and keeps its present settings.
        const bool isRead = element.isValid() && settings.panel->readWindowSettings(element);
        if (!isRead && settings.isRequired)
            return false;
    }
    return true;
}

// The end

void WinHalcyon::closeEvent(QCloseEvent *event)
{
    exitApplication();
    event->ignore(); // still here: the program goes on
}

void WinHalcyon::exitApplication()
{
    // Both managers have to go before endProcess(), which by default does not come back.
    CoordManager::destroyInstance();
    ProjectManager::destroyInstance();
    endProcess();
}
