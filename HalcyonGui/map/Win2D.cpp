/*
 * Runs the 2D map window: it opens the map of the selected data set, hands mouse and keys on to
 * the tools, and serves copying, saving and printing. Mouse events arrive from the view in map
 * coordinates; they go to the measuring and navigation tools first and then to the object tool,
 * and the status bar is refreshed last. Map limits come from VersionControl, so a data set has to
 * be selected there before its map is opened. All exported and printed pictures start from the
 * same offscreen rendering.
 */
#include "HalcyonGui/map/Win2D.h"

#include "HalcyonGui/map/BubbleHelp.h"
#include "HalcyonGui/map/CursorHeight.h"
#include "HalcyonGui/map/DataSetMenu.h"
#include "HalcyonGui/objects/ObjectDrag.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "core/VersionControl.h"
#include "engine/OffscreenAction2D.h"
#include "engine/QuadTreeMediator.h"
#include "mapdata/features/FeatureManager.h"
#include "views/Globals.h"
#include "views/Map2DViewer.h"
#include "views/Viewer2D.h"
#include "views/printing/WPrintPath.h"
#include "views/printing/WPrintPoster.h"
#include "views/printing/WPrinter.h"

#include <QActionGroup>
#include <QFile>
#include <QKeyEvent>
#include <QMimeData>

namespace {

const char *const markerPicture = "gps_tex.tif"; ///< optional, in the working folder

/// What a key does to the map: moves it by pixels, or changes the camera's height.
struct MapStep
{
    int dx = 0, dy = 0, height = 0;
};
// An empty entry means that the key does nothing with that modifier. Shift makes the steps fine, 1
// instead of 10 pixels; Control turns the up and down keys into changes of height.
const struct
{
    int key;
    MapStep plain, control, shift;
} mapSteps[] = {
    {Qt::Key_Up, {0, 10, 0}, {0, 0, -20}, {0, 1, 0}},
    {Qt::Key_Down, {0, -10, 0}, {0, 0, 20}, {0, -1, 0}},
    {Qt::Key_Right, {-10, 0, 0}, {}, {-1, 0, 0}},
    {Qt::Key_Left, {10, 0, 0}, {}, {1, 0, 0}},
    {Qt::Key_PageUp, {0, 0, -20}, {}, {0, 0, -1}},
    {Qt::Key_PageDown, {0, 0, 20}, {}, {0, 0, 1}},
    {Qt::Key_Home, {0, 0, -2000}, {}, {}},
    {Qt::Key_End, {0, 0, 2000}, {}, {}},
};

MapStep findStep(int key, Qt::KeyboardModifiers modifiers)
{
    for (const auto &step : mapSteps) {
        if (step.key != key)
            continue;
        // Control wins over Shift when both are held, and Alt alone gives no step.
        if (modifiers & Qt::ControlModifier)
            return step.control;
        if (modifiers & Qt::ShiftModifier)
            return step.shift;
        return modifiers & Qt::AltModifier ? MapStep() : step.plain;
    }
    return {};
}

V3D lowerCorner(const VersionControl &map)
{
    // The third coordinate is the lowest camera height, so the two corners together limit both
    // place and height of the camera.
    return {map.getCoordLuX(), map.getCoordLuY(), double(map.getMinDistance())};
}

V3D upperCorner(const VersionControl &map)
{
    return {map.getCoordRoX(), map.getCoordRoY(), double(map.getMaxDistance())};
}

Viewer2D *makeView(QWidget *window)
{
    VersionControl &installation = *VersionControl::instance();
    // From here on the installation answers with the values of the data set, not of the edition.
    installation.setSelected2DDataSet(installation.getSelected2DDataSet());
    // The global pointer is set along with the member, so other code can reach the view while the
    // window is still being built.
    return g_view2D = new Viewer2D(window, "Viewer2D", {}, lowerCorner(installation),
                                   upperCorner(installation));
}

QStringList dataSetNames()
{
    VersionControl &installation = *VersionControl::instance();
    QStringList names;
    for (int i = 0; i < installation.get2DDataSetCount(); ++i)
        names += installation.get2DDataSet(i)->name;
    return names;
}

/// All map data are loaded before the picture is drawn; the copyright line is left out.
QImage renderPicture(QWidget *window, Viewer2D *view)
{
    OffscreenAction2D action;
    // These settings belong to the visible view and are restored below. An early return added in
    // between would leave the window without its overlay and with loading that blocks.
    view->setTextOverlayVisible(false);
    view->renderNow();
    // With asynchronous loading the picture could be drawn before its tiles have arrived.
    view->setAsyncLoading(false);
    const QImage picture = PictureExport::renderOffscreen(window, view->getDisplay(), action);
    view->setAsyncLoading(true);
    view->setTextOverlayVisible(true);
    return picture;
}

} // namespace

// Builds the view first, as the tools and the export work on it. The signals are connected only
// after the map has been opened, so no mouse event reaches the tools before that.
Win2D::Win2D(QWidget *parent, const char *name, Qt::WindowFlags flags)
    : GUI_2D(parent, flags), m_view(makeView(this)), m_tools(m_view), m_status(statusbar),
      m_export(this, "Karte2D", ImageCaption::DataSet2D,
               [this] { return renderPicture(this, m_view); }),
      m_dataSets(new DataSetMenu(menubar, dataSetNames(),
                                 VersionControl::instance()->getSelected2DDataSet())),
      m_cursorHeight(std::make_shared<CursorHeight>())
{
    setObjectName(name);
    setFocusPolicy(Qt::StrongFocus);
    setAcceptDrops(true);
    setCentralWidget(m_view);
    // The group makes the tool actions exclusive: checking one unchecks the one before.
    auto *tools = new QActionGroup(this);
    for (QAction *action : {ASelect, APan, AZoom, AZoomOut, ADistance, AArea})
        tools->addAction(action);
    refreshToolActions();

    openMap();
    // An empty name is passed when the file is absent, so the marker is simply missing.
    m_view->setOverlayTexture(QFile::exists(markerPicture) ? markerPicture : QString());
    connect(m_view, &Viewer2D::sigMapMouseEvent, this, &Win2D::slotMapMouseEvent);
    // Either tool may hold the drag that was broken off; the object tool ignores the call if it
    // has none.
    connect(m_view, &Viewer2D::sigDragBrokenOff, this, [this] {
        m_tools.endDrag();
        m_objectTool.endDrag();
    });
    connect(m_dataSets, &DataSetMenu::sigSelected, this, &Win2D::slotSelectDatabasis);
}

Win2D::~Win2D()
{
    // The view is a child widget and goes after this body has run; the pointer is cleared first,
    // so that code which tests it does not reach a dying view.
    g_view2D = nullptr;
}

// --- The map

/// False when the selected data set has no map that can be read.
bool Win2D::openMap()
{
    const VersionControl &map = *VersionControl::instance();
    const V3D lower = lowerCorner(map), upper = upperCorner(map);
    // The limits are set before the picture is loaded. The signal goes out even if the picture
    // then fails, so listeners must not take it as proof of a readable map.
    m_view->setCameraBox(lower, upper);
    emit sigMapOpened();
    return m_view->setOverlayPicture(map.getBaseFolder2D() + map.getMapFile(),
                                     {P2D(lower.x, lower.y), P2D(upper.x, upper.y)});
}

void Win2D::reloadMap()
{
    // Containers and texture are let go before the map is opened again, so that nothing from the
    // old files is shown.
    m_view->getDetailProvider()->reopenContainers();
    m_view->releaseMapTexture();
    openMap();
    slotUpdate();
}

void Win2D::slotSelectDatabasis(int index)
{
    VersionControl &installation = *VersionControl::instance();
    const int previous = installation.getSelected2DDataSet();
    // The menu follows even when the data set stays the same, so its mark is right however this
    // slot was called.
    m_dataSets->select(index);
    if (index == previous || !installation.get2DDataSet(index))
        return;

    beginWaitCursor();
    // Must come before openMap(), which reads the limits and file name of the selected data set.
    installation.setSelected2DDataSet(index);
    m_view->releaseMapTexture();
    if (!openMap()) { // its files are missing or damaged
        // Back to the former data set, in the installation and in the menu, and its map is opened
        // again because its texture has been released.
        installation.setSelected2DDataSet(previous);
        m_dataSets->select(previous);
        openMap();
    }
    m_view->dropTextOverlay();
    V3D camera = m_view->getCameraPosition();
    const BBox2D box = m_view->getMapBox();
    // Another data set may cover another area. A camera outside it goes to the middle, for a box
    // from 0 to 4000 to 2000, and keeps its height; one inside stays where it is.
    if (!box.contains(P2D(camera.x, camera.y)))
        camera = {(box.min.x + box.max.x) / 2, (box.min.y + box.max.y) / 2, camera.z};
    m_view->moveCamera(camera);
    endWaitCursor();
}

void Win2D::slotUpdate()
{
    m_view->redraw();
}

void Win2D::slotViewAll()
{
    m_view->getNavigator()->viewAll();
    slotUpdate();
}

void Win2D::slotScaleBar(bool on)
{
    // An unchanged value ends here, so the check mark that slotApplyOptions() sets cannot start
    // another round.
    if (on == ConfigManager::instance()->map2DScaleBar)
        return;
    ConfigManager::instance()->setMap2DScaleBar(on);
    slotApplyOptions();
}

void Win2D::slotShowGrid(bool on)
{
    if (on == ConfigManager::instance()->map2DGrid)
        return;
    ConfigManager::instance()->setMap2DGrid(on);
    slotApplyOptions();
}

void Win2D::slotApplyOptions()
{
    const Settings &settings = *ConfigManager::instance();
    // The view takes all five settings in one call, so a change to a single one passes through
    // here as well.
    m_view->setTextureFiltering(settings.map2DBilinear, settings.map2DMipmapping,
                                settings.map2DTrilinear, settings.map2DScaleBar,
                                settings.map2DGrid);
    AScaleBar->setChecked(settings.map2DScaleBar);
    AShowGrid->setChecked(settings.map2DGrid);
    slotUpdate();
}

void Win2D::slotCopy()
{
    m_export.copy();
}

void Win2D::slotSave()
{
    m_export.save();
}

void Win2D::slotPrint()
{
    const QImage picture = renderPicture(this, m_view);
    // Without a print panel, or after a failed rendering that has already shown its message,
    // nothing happens.
    if (!g_winPrinter || picture.isNull())
        return;
    g_winPrinter->prepareMapFrame();
    g_winPrinter->setImage2D(picture, 1, m_view->getClippingArea());
}

/// This panel and the next draw their own pictures; the window's only proves that they can.
void Win2D::slotPrintLine()
{
    if (!renderPicture(this, m_view).isNull() && g_winPrintPath)
        g_winPrintPath->printStrip();
}

void Win2D::slotPrintPoster()
{
    // The rendering is tested first, so a lack of graphics memory is reported even when the panel
    // does not exist.
    if (!renderPicture(this, m_view).isNull() && g_winPrintPoster)
        g_winPrintPoster->printPoster();
}

void Win2D::slotPrinterSetup()
{
    if (g_winPrinter)
        WPrinter::setUpPrinter(this);
}

// --- Mouse and keyboard

void Win2D::setInteractive(bool on)
{
    m_isInteractive = on;
    m_view->setInteractive(on);
}

void Win2D::setPickPointMode(bool on)
{
    if (on)
        m_tools.setMode(MapMouseTools::ToolPickPoint);
    else if (m_tools.getMode() == MapMouseTools::ToolPickPoint)
        m_tools.setMode(MapMouseTools::ToolSelect);
    refreshToolActions();
}

void Win2D::chooseTool(MapMouseTools::ToolMode mode, bool on)
{
    const MapMouseTools::ToolMode previous = m_tools.getMode();
    // When the user changes tools, the action that loses its mark reports too, with on false; only
    // the newly checked one counts.
    if (!on || mode == previous)
        return;
    m_tools.setMode(mode);

    const bool movesMap = mode == MapMouseTools::ToolMove || mode == MapMouseTools::ToolZoomIn
                          || mode == MapMouseTools::ToolZoomOut;
    // Told after the mode has changed, and also when any other tool takes the place of point
    // picking, so that whoever waits for the point can give up.
    if (movesMap || previous == MapMouseTools::ToolPickPoint)
        emit sigActButtonPressed();
}

void Win2D::refreshToolActions()
{
    const std::pair<QAction *, MapMouseTools::ToolMode> tools[] = {
        {ASelect, MapMouseTools::ToolSelect},     {APan, MapMouseTools::ToolMove},
        {AZoom, MapMouseTools::ToolZoomIn},       {AZoomOut, MapMouseTools::ToolZoomOut},
        {ADistance, MapMouseTools::ToolDistance}, {AArea, MapMouseTools::ToolArea},
    };
    // Point picking has no action of its own, so in that mode none of them is to be checked.
    for (const auto &[action, mode] : tools)
        action->setChecked(mode == m_tools.getMode());
}

void Win2D::slotMapMouseEvent(int x, int y, int type)
{
    // Stored before anything else, because describePosition() and the height under the cursor work
    // from it.
    m_position = {x, y};
    m_cursorHeight->setPosition(m_position);
    if (type == MapMouseTools::Press && m_tools.getMode() == MapMouseTools::ToolPickPoint) {
        // A press that picks a point goes neither to the tools nor to the objects, so it cannot
        // select or drag anything as well.
        emit sig2DPointPicked(P2D(x, y));
    } else {
        // The tools come first, since handleObjects() asks them whether a drag of theirs is
        // running.
        m_tools.handle(MapMouseTools::Event(type), describePosition());
        handleObjects(MapMouseTools::Event(type), P2D(x, y));
    }
    updatePositionText();
}

void Win2D::handleObjects(MapMouseTools::Event event, const P2D &position)
{
    const MapMouseTools::ToolMode mode = m_tools.getMode();
    // A running object drag takes every event, whatever the tool. Anything but a motion ends it.
    if (m_objectTool.isDragging()) {
        if (event == MapMouseTools::Motion)
            m_objectTool.drag(position);
        else
            m_objectTool.release(position);
    } else if (event == MapMouseTools::Motion) {
        // The order matters: hover() shows the bubble of an object, and only where there is none
        // may a place of the map show its own. During a drag or navigation both are left out.
        if (!m_tools.isDragging() && !m_view->isNavigating() && !m_objectTool.hover(position))
            showPlaceBubble(position);
    } else if (mode == MapMouseTools::ToolSelect || mode == MapMouseTools::ToolMove) {
        // The second press comes before the double click and settles whose link is opened: press()
        // does it for the selecting tool, chooseLink() for the moving one, which leaves the
        // selection alone.
        if (event == MapMouseTools::DoubleClick)
            m_objectTool.openLink();
        else if (event != MapMouseTools::Release && mode == MapMouseTools::ToolSelect)
            m_objectTool.press(position, m_view->getPressModifiers() & Qt::ControlModifier);
        else if (event == MapMouseTools::SecondPress)
            m_objectTool.chooseLink(position);
    }
}

void Win2D::showPlaceBubble(const P2D &position)
{
    // 0 means that no POI is there. The first text for a POI may be empty, as the database has not
    // answered yet; a later motion fetches it.
    if (const int poi = FeatureManager::instance()->findPoiAt(int(position.x), int(position.y)))
        BubbleHelp::show(*m_view, m_placeBubble.textOf(poi));
}

void Win2D::slotGetSelectedDrawables2D(const std::vector<DrawableObject *> &drawables)
{
    m_objectTool.setDrawablesHit(drawables);
}

void Win2D::dragEnterEvent(QDragEnterEvent *event)
{
    const QMimeData &data = *event->mimeData();
    // Returning without accepting refuses the drag, so dropEvent() does not see these data.
    if (ObjectDrag::carriesSelection(data)) // the map has these objects already
        return;
    // Only a rough test by kind. An image, for instance, is let in here and refused by
    // MapObjectTool::drop(), which looks at the content.
    if (!data.hasImage() && !data.hasUrls() && !data.hasText())
        return;
    event->setDropAction(Qt::CopyAction); // a moved file would be deleted where it came from
    event->accept();
}

void Win2D::dropEvent(QDropEvent *event)
{
    // The event counts pixels from the corner of the window, but the view begins below menu and
    // tool bars.
    const QPoint pixel = m_view->mapFrom(this, event->pos());
    P2D position;
    m_view->screenToMap(pixel.x(), pixel.y(), position.x, position.y);
    event->setDropAction(Qt::CopyAction);
    event->setAccepted(MapObjectTool::drop(*event->mimeData(), position));
}

void Win2D::keyPressEvent(QKeyEvent *event)
{
    // Escape clears the measured area and still goes on to the main window, because it is no step
    // and is not accepted below.
    event->ignore(); // what is left goes on to the main window
    if (!m_isInteractive)
        return;
    m_view->setTileDrawOption(true);
    if (event->key() == Qt::Key_Escape)
        m_tools.clearArea();
    if (event->key() == Qt::Key_Control && m_tools.getMode() == MapMouseTools::ToolSelect) {
        // hover() leaves this cursor alone while Control is held, and keyReleaseEvent() takes it
        // away.
        m_view->setCursor(Qt::CrossCursor); // a click adds to the selection
        event->accept();
    }

    const MapStep step = findStep(event->key(), event->modifiers());
    // Up with Control is (0, 0, -20) and changes the height by -20; Up alone is (0, 10, 0) and
    // pans.
    if (step.dx || step.dy)
        m_view->pan(step.dx, step.dy);
    else if (step.height)
        m_view->changeHeight(step.height);
    else
        return;
    event->accept();
}

void Win2D::keyReleaseEvent(QKeyEvent *event)
{
    // Only the cross is removed. If a hand has replaced it in the meantime, that one stays and the
    // event goes on.
    if (event->key() == Qt::Key_Control && m_view->cursor().shape() == Qt::CrossCursor)
        m_view->unsetCursor();
    else
        event->ignore();
}

// --- The status bar

/// "-" outside the map and outside its zone.
QString Win2D::describePosition() const
{
    CoordManager &coords = *CoordManager::instance();
    // In Gauss-Krüger coordinates the millions of the easting give the zone: 3567890 / 1000000 is
    // 3 in whole numbers. Other systems have no such test.
    const bool isOtherZone = coords.getMapSystem() == CoordSystem::GaussKrueger
                             && m_position.x() / 1000000 != VersionControl::instance()->getZone();
    if (isOtherZone || !m_view->getMapBox().contains(P2D(m_position.x(), m_position.y())))
        return "-";

    QString x, y;
    coords.formatPosition(coords.gridToGeographic(m_position.x(), m_position.y()), &x, &y, true);
    // Without a known height the text ends after the coordinates; a height of 0 is a value and is
    // shown.
    const std::optional<int> height = m_cursorHeight->getHeight();
    return "(" + x + ", " + y + ")"
           + (height ? ", " + QString::number(*height) + " " + tr("m ü.NN") : QString());
}

void Win2D::updatePositionText()
{
    // The tool decides what is shown; the position is only what it is given to work with.
    m_status.showText(m_tools.getReadOut(describePosition()));
    updateStatusBar();
}

void Win2D::updateStatusBar()
{
    // A view that still needs redrawing counts as loading.
    m_status.showDataState(m_view->needsRedraw(), !m_view->getDetailProvider()->hasAllTileData());
}

// --- The window

void Win2D::showEvent(QShowEvent *event)
{
    GUI_2D::showEvent(event);
    // Applied at each showing, so settings changed while the window was hidden take effect.
    slotApplyOptions();
    m_view->setOverlayVisible(false);
    PictureExport::disableWithoutGraphics(ACopy, ASave, {APrint, APrintLine, APrintPoster});
}
