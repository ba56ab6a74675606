/*
 * Joins the map program and the training module. startModule() fills the module's callbacks with
 * functions that reach this object through g_velmontFacade, lends out both map windows and makes
 * markers and inlays. The way back has several steps: close() ends the run, return2DWindow() and
 * return3DWindow() take the windows back, and the last of these also restores the views. Outside a
 * run m_markers and m_inlays are null, which turns requests for them into no-ops. The profile
 * diagram is borrowed separately, at the first openProfile(), and given back by closeProfile().
 */
#include "integration/VelmontFacade.h"

#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "core/ConfigManager.h"
#include "engine/DispOpenGL.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "integration/CourseLine.h"
#include "integration/LentWindow.h"
#include "integration/MapProgramPause.h"
#include "integration/ScreenInlays.h"
#include "integration/profile/WinProfile.h"
#include "mapdata/DatabasePageCipher.h"
#include "platform/QtPaths.h"
#include "platform/ScreenPlace.h"
#include "training/database/SLUserDB.h"
#include "training/devices/KorvaniLibrary.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/windows/main/WinVelmontMain.h"
#include "views/Globals.h"
#include "views/WAerolux.h"

#include <QFile>

VelmontFacade *g_velmontFacade = nullptr;

namespace {

ApplicationProxy &module()
{
    return *ApplicationProxy::instance();
}

// Not checked for null, so the callbacks may run only between constructor and destructor. The
// lambdas capture no facade and look it up at each call.
VelmontFacade &facade()
{
    return *g_velmontFacade;
}

void answerForWindows(HostCallbacks &host)
{
    host.close = [] { facade().close(); };
    host.returnWin2D = [] { facade().return2DWindow(); };
    host.returnWin3D = [] { facade().return3DWindow(); };
    host.openProfile = [](std::vector<SLPath *> paths, QWidget *window) {
        facade().openProfile(paths, window);
    };
    host.getLangID = [] { return facade().getLangID(); };
    host.getActLanguageShortName = [] { return facade().getLanguageShortName(); };
}

void answerForMap(HostCallbacks &host)
{
    host.getPath = [](QString id) { return facade().getPath(id); };
    // The result tells only whether a course was passed, not whether the map could show it.
    host.showPath = [](SLPath *course) {
        facade().showPath(course);
        return course ? 1 : 0;
    };
    host.get3DFrom2D = [](double x, double y) { return facade().get3DFrom2D(x, y); };
    host.set3DPosition = [](double eyeX, double eyeY, double eyeZ, double x, double y, double z) {
        facade().set3DPosition({eyeX, eyeY, eyeZ}, {x, y, z});
    };
    host.update2D = [] { facade().update2D(); };
    host.update3D = [] { facade().update3D(); };
}

void answerForRiders(HostCallbacks &host)
{
    host.setPosition = [](double x, double y, int rider) { facade().setPosition(x, y, rider); };
    host.setPositionName = [](QString name, int rider) { facade().setPositionName(name, rider); };
    host.setPositionSize = [](double size, double lift) { facade().setPositionSize(size, lift); };
    host.hideAllPositions = [] { facade().hideAllPositions(); };

    host.setInlayPOIText = [](int id, QString text1, QString text2) {
        return facade().setInlayPOIText(id, text1, text2);
    };
    host.showInlayPOI = [](int id) { facade().showInlayPOI(id); };
    host.hideInlayPOI = [](int id) { facade().hideInlayPOI(id); };
    host.hideInlayPOIs = [] { facade().hideInlayPOIs(); };
    host.setInlayPOIPositions = [] { facade().setInlayPOIPositions(); };
    host.showBottomBackground = [] { facade().showBottomBackground(); };
}

/// An enciphered user database is read as well; a new one is plain, for the plug-in to share.
void acceptEncipheredUsers()
{
    dbPageCipherInit();
    setDbPageCipherHooks(dbPageKeystreamSeek, dbPageTransform, dbPageTransform);
    SLUserDB::instance()->setFileLayer(dbPageCipherLayer(false, false));
}

} // namespace

VelmontFacade::VelmontFacade(QApplication *owner, QWidget *mainWindow)
    : HalcyonFacade(owner, mainWindow)
{
    g_velmontFacade = this;
    const QString folder = ApplicationProxy::findInstallDir();
    // The empty folder is ruled out first; otherwise the bare file name would be looked up as a
    // path of its own.
    m_isAvailable =
        !folder.isEmpty() && QFile::exists(resolvePath(folder + KorvaniLibrary::fileName));
}

VelmontFacade::~VelmontFacade()
{
    // Comes first, while the callbacks and g_velmontFacade still stand, so that the module can
    // call back as it ends.
    if (m_isRunning)
        module().getMainWindow()->endModule();
    delete module().getMainWindow();
    // Emptied before g_velmontFacade becomes null, because the callbacks dereference it.
    module().callbacks() = {};
    module().setCourseHeaders({});
    g_velmontFacade = nullptr;
}

// --- Start and end

void VelmontFacade::startModule()
{
    if (m_isRunning)
        return;
    // Set before the work begins, so a second call during the start returns at once.
    m_isRunning = true;
    // The callbacks have to be in place before initialize(), from which point the module may use
    // them.
    for (const auto answer : {answerForWindows, answerForMap, answerForRiders})
        answer(module().callbacks());
    // Also ahead of initialize(), so that the user database has its file layer when the module
    // starts up.
    acceptEncipheredUsers();

    m_pause = std::make_unique<MapProgramPause>(m_mainWindow);
    QWidget *window2D = dock2DWindow(), *window3D = dock3DWindow();
    module().initialize(m_owner, window2D, window3D);
    m_markers = std::make_unique<RiderMarkers>(module().getInstallDir());
    m_inlays = std::make_unique<ScreenInlays>(*g_view3D->getDisplay(), module().getInstallDir());
    GeoObjectManager &registry = *GeoObjectManager::instance();
    // One signal stands for all 33 markers, three for each of 11 riders, since RiderMarkers leaves
    // telling the listeners to its caller.
    registry.sendSigObjectListChanged();
    registry.selectAll(false); // the list takes the markers for what the user has just made
    registry.sendSigSelectionChanged();
    // Before execute(), so that the module has the list of courses when it begins to run.
    offerCourses();
    module().execute();
}

void VelmontFacade::offerCourses()
{
    std::vector<CourseHeader> courses = m_courses.list();
    std::vector<CourseHeader *> headers;
    // These pointers lead into the local vector and hold only until this function returns.
    for (CourseHeader &course : courses)
        headers.push_back(&course);
    module().setCourseHeaders(headers);
}

void VelmontFacade::close()
{
    if (!m_isRunning)
        return;
    // Cleared first, so that a further call, even one made during the steps below, does nothing.
    m_isRunning = false;
    m_pause->showWindows();
    closeProfile();
    // Takes the course off the map, and hides two inlays, so it runs while m_inlays still exists.
    showPath(nullptr);
    m_markers.reset();
    m_inlays.reset();
    // The markers have left the registry by now. m_pause itself is kept, because return3DWindow()
    // still needs it for the views.
    m_pause->restoreObjects();
}

// --- The map windows

QWidget *VelmontFacade::dock2DWindow()
{
    // The LentWindow lasts as long as the loan: return2DWindow() ends it by the reset and then
    // undoes the two switches below.
    m_lent2D = std::make_unique<LentWindow>(m_win2D);
    m_win2D->setInteractive(false);
    m_win2D->setAcceptDrops(false);
    return m_win2D;
}

QWidget *VelmontFacade::dock3DWindow()
{
    m_lent3D = std::make_unique<LentWindow>(m_win3D);
    m_win3D->setNavigationEnabled(false);
    return m_win3D;
}

void VelmontFacade::return2DWindow()
{
    m_lent2D.reset();
    m_win2D->setInteractive(true);
    m_win2D->setAcceptDrops(true);
}

/// The last thing that the module gives back.
void VelmontFacade::return3DWindow()
{
    m_lent3D.reset();
    m_win3D->setNavigationEnabled(true);
    // Moving the pointer out leaves m_pause null before the views are restored, so a second call
    // skips this step. The pause is destroyed at the end of the block.
    if (const auto pause = std::move(m_pause))
        pause->restoreViews();
}

// --- The map

void VelmontFacade::showPath(const SLPath *course)
{
    hideInlayPOI(Inlay::Camera); // both are of the ride before
    hideInlayPOI(Inlay::Rider);
    m_courses.show(course);
}

V3D VelmontFacade::get3DFrom2D(double x, double y) const
{
    return V3D(g_view3D->getTerrainPoint(x, y));
}

void VelmontFacade::set3DPosition(const P3D &eye, const P3D &target)
{
    constexpr double centreDistance = 0.2;
    Camera camera = *g_view3D->getDisplay()->getCamera();
    // Only the direction to the target counts; the camera's centre lies 0.2 from the eye. With the
    // eye at (0, 0, 10) and the target at (0, 100, 10), the centre is (0, 0.2, 10).
    camera.setLookAt(eye, eye + (target - eye).getNormalized() * centreDistance, {0, 0, 1});
    g_view3D->applyCamera(camera);
}

void VelmontFacade::update2D()
{
    m_win2D->slotUpdate();
}

void VelmontFacade::update3D()
{
    m_win3D->slotUpdate();
}

// --- Markers and inlays

void VelmontFacade::setPosition(double x, double y, int rider)
{
    if (m_markers)
        m_markers->setPosition({x, y}, rider);
}

void VelmontFacade::setPositionName(const QString &name, int rider)
{
    if (m_markers)
        m_markers->setName(name, rider);
}

void VelmontFacade::setPositionSize(double size, double distance)
{
    if (m_markers)
        m_markers->setSize(size, distance);
}

void VelmontFacade::hideAllPositions()
{
    if (m_markers)
        m_markers->hideAll();
}

bool VelmontFacade::setInlayPOIText(int id, const QString &text1, const QString &text2)
{
    return m_inlays && m_inlays->setText(id, text1, text2);
}

void VelmontFacade::showInlayPOI(int id)
{
    if (m_inlays)
        m_inlays->setShown(id, true);
}

void VelmontFacade::hideInlayPOI(int id)
{
    if (m_inlays)
        m_inlays->setShown(id, false);
}

void VelmontFacade::hideInlayPOIs()
{
    if (m_inlays)
        m_inlays->hideFigures();
}

void VelmontFacade::setInlayPOIPositions()
{
    if (m_inlays)
        m_inlays->layOut();
}

void VelmontFacade::showBottomBackground()
{
    if (m_inlays)
        m_inlays->showBottomBackground();
}

// --- The language

quint16 VelmontFacade::getLangID() const
{
    constexpr int german = 1031;
    const int language = ConfigManager::instance()->language;
    // A language of 0 counts as not chosen and gives 1031; other values pass through.
    return language ? language : german;
}

QString VelmontFacade::getLanguageShortName() const
{
    const ConfigManager &settings = *ConfigManager::instance();
    // With fewer than two translations there is nothing to choose between, so the configured code
    // isn't asked for.
    return settings.getTranslationCount() < 2 ? "de" : settings.getLanguageCode();
}

// --- The profile diagram

void VelmontFacade::openProfile(const std::vector<SLPath *> &paths, QWidget *trainingWindow)
{
    WinProfile &diagram = *WinProfile::getInstance();
    // A null frame means that the diagram isn't borrowed. It has to be saved before setParent()
    // and the move below change the geometry.
    const bool isFirstTime = m_profileFrame.isNull();
    if (isFirstTime) {
        m_profileFrame = diagram.geometry();
        // With trainingWindow as context the connection ends with that window; the handle lets
        // closeProfile() cut it sooner.
        m_profileClosed = QObject::connect(&diagram, &WinProfile::closed, trainingWindow,
                                           [] { module().profileClosed(); });
        diagram.setParent(trainingWindow, Qt::Window);
    }

    // The old lines live on in this local until the function ends, so the diagram's pointers to
    // them hold until showPaths() has replaced them.
    const auto former = std::exchange(m_profileLines, {}); // shown until there are others
    std::vector<Path *> lines;
    // The lines are allocated one by one, so the pointers stay good when the vector grows.
    for (const SLPath *path : paths)
        lines.push_back(m_profileLines.emplace_back(std::make_unique<CourseLine>(*path)).get());
    diagram.showPaths(lines); // which may widen it
    if (isFirstTime) {
        // Centre on centre: with the training window's centre at (800, 500) and a diagram of 600
        // by 400, whose own centre is (299, 199), the corner is (501, 301). Later calls leave the
        // window where the user has put it.
        const QPoint corner = trainingWindow->geometry().center() - diagram.rect().center();
        diagram.setGeometry(fitToScreen({corner, diagram.size()}));
    }
}

void VelmontFacade::closeProfile()
{
    if (m_profileFrame.isNull())
        return;
    WinProfile &diagram = *WinProfile::getInstance();
    diagram.close();
    // Cut after close(), so that a closed() sent by it still reaches the module.
    QObject::disconnect(m_profileClosed);
    // The diagram lets go of the lines before they are destroyed.
    diagram.fillPaths({});
    m_profileLines.clear();
    diagram.setParent(nullptr, Qt::Window);
    // The exchange leaves the frame null again, so the next openProfile() borrows the diagram
    // anew.
    diagram.setGeometry(std::exchange(m_profileFrame, {}));
}
