/*
 * Prepares the background colours and the terrain, then does the recurring work of the map program
 * from a timer on the GUI thread. A tick continues a navigation or asks for a height, redraws the
 * two views as long as their countdowns run, steps the flight, drapes lines and shows pictures
 * that have arrived. The views, the display, the height map and the main window are globals that
 * must exist before the first tick. Only the height look-up leaves the thread; its answer comes
 * back through the shared CursorHeight.
 */
#include "apps/aerolux/WMain.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/map/CursorHeight.h"
#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "core/ConfigManager.h"
#include "core/VersionControl.h"
#include "engine/DispOpenGL.h"
#include "geoobjects/drawing/DisplayList.h"
#include "geoobjects/drawing/SignPicture.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "mapdata/features/FeatureManager.h"
#include "platform/EndProcess.h"
#include "resources/textures/ToColorRGBA.h"
#include "views/FlightManager.h"
#include "views/Globals.h"
#include "views/JpegHeightMap.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"
#include "views/printing/Path2D.h"

#include <QMessageBox>
#include <QThreadPool>

namespace {

constexpr int redrawsAfterLastData = 15;
constexpr int restingInterval = 50; ///< milliseconds

/// Has the height under the pointer looked up, one at a time.
void lookUpHeight(const std::shared_ptr<CursorHeight> &cursor)
{
    if (const auto position = cursor->takeRequest()) {
        // The task holds its own shared pointer, so the cursor object lives until it is answered,
        // even if the window lets go of it. A missing height is answered too. A fraction is cut
        // off, not rounded: 812.9 becomes 812.
        QThreadPool::globalInstance()->start([cursor, position = *position] {
            const auto height = g_heightMap->getInterpolatedHeight(position.x(), position.y());
            cursor->answer(height ? std::optional(int(*height)) : std::nullopt);
        });
    }
}

/// True when the view is to be drawn again.
bool countRedraw(bool needsRedraw, int &countdown)
{
    // Each request fills the countdown again. After the last one the view is drawn in that tick
    // and in 15 more, while the count goes from 15 to 0; then it rests.
    if (needsRedraw)
        countdown = redrawsAfterLastData;
    else if (countdown > 0)
        --countdown;
    else
        return false;
    return true;
}

/// Many lines a tick: each time the 3D view is drawn anew. A long track waits while the user drags.
void drapeLines()
{
    constexpr std::chrono::milliseconds time(20);
    constexpr int mostPointsWhileDragging = 5000;
    const bool isDragging = g_mainWindow->getWin2D()->isDraggingObject();
    if (GeoObjectManager::instance()->drapePaths(time,
                                                 isDragging ? mostPointsWhileDragging : INT_MAX))
        g_view3D->updateNavigationSpeed();
    DisplayList::freeCleared();
}

void showNewPictures()
{
    if (!SignPicture::takeArrivals())
        return;
    g_view2D->update();
    g_view3D->updateNavigationSpeed();
}

} // namespace

WMain::WMain()
{
    setObjectName("FrontEnd");
    const VersionControl &installation = *VersionControl::instance();
    g_view3D->getBackground()->setColorPair1(toColorRGBA(0.8f, 0.9f, 1.0f));
    g_view3D->getBackground()->setColorPair2(toColorRGBA(0.4f, 0.7f, 0.9f));
    const QString dataDirectory = installation.getDataDirectory();
    g_display3D->setDataFolder(dataDirectory.toUtf8().constData());

    // load() is given no folder, so the folder has to be set before it.
    g_heightMap->setFolder((dataDirectory + installation.getHeightFolder()).toUtf8().constData());
    if (!g_heightMap->load(installation.getHeightPicture().toUtf8().constData())) {
        QMessageBox::warning(nullptr, tr("Fehler"), tr("Kann ProfilDaten nicht laden."));
        endProcess(1);
    }
    g_path2D->setHeightMap(g_heightMap);
    g_path2D->setPathFolder("Pfade/");
    connect(&m_timer, &QTimer::timeout, this, &WMain::slotIdleAction);
}

void WMain::slotIdleAction()
{
    // A skipped tick leaves the countdowns and the interval as they are. The timer repeats, so a
    // later tick makes up for it.
    if (printSuspended || m_isTicking)
        return;
    m_isTicking = true; // a dialog opened from here would tick again

    // Read once, so that the interval set at the end fits the work chosen here even if the
    // navigation state changes in between.
    const bool navigates = g_view3D->getNavigationState() != 0;
    if (navigates)
        g_view3D->continueNavigation();
    else if (ConfigManager::instance()->showHeight2D)
        lookUpHeight(g_mainWindow->getWin2D()->getCursorHeight());
    refresh3D();
    refresh2D();
    FlightManager::instance()->step(FlightManager::instance()->getPath());
    drapeLines();
    showNewPictures();

    // With 0 the timer fires whenever the event queue is empty, which keeps a navigation fluent.
    // At rest there are at most 20 ticks a second, so 15 further redraws take about 0.75 seconds.
    m_timer.setInterval(navigates ? 0 : restingInterval);
    m_isTicking = false;
}

void WMain::refresh3D()
{
    if (!countRedraw(g_view3D->needsRedraw(), m_redraws3D))
        return;
    g_view3D->liftCameraAboveTerrain();
    g_view3D->updateNavigationSpeed();
    g_mainWindow->getWin3D()->updateStatusInfo();
}

void WMain::refresh2D()
{
    // Stands before the countdown, so the text is kept up to date while the map itself rests.
    g_mainWindow->getWin2D()->updatePositionText();
    // Without a vector layer the FeatureManager is not even asked.
    const bool hasNewFeatures =
        VersionControl::instance()->hasVectorLayer() && FeatureManager::instance()->needsRedraw();
    if (countRedraw(g_view2D->needsRedraw() || hasNewFeatures, m_redraws2D)) {
        g_view2D->update();
        g_mainWindow->getWin2D()->updateStatusBar();
    }
    g_view2D->emitClippingArea();
}
