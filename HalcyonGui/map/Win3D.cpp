/*
 * Loads the terrain of the selected data set, turns menu commands and arrow keys into camera
 * moves, and renders the picture that is copied, saved or printed. A change of terrain goes
 * through reloadTerrain, which carries the camera over into the coordinates of the new scene and
 * places the geo objects again. The camera commands finish with announceCamera on the view; its
 * sigCameraChanged leads to slotAktPosition, which writes the status bar text. g_view3D and
 * g_display3D are set by the constructor and loadScene and cleared by the destructor.
 */
#include "HalcyonGui/map/Win3D.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/map/DataSetMenu.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "core/FillText.h"
#include "core/VersionControl.h"
#include "engine/DispOpenGL.h"
#include "engine/FlyPlaneViewer.h"
#include "engine/OffscreenAction3D.h"
#include "engine/QuadTreeMediator.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "resources/textures/CTextureManager.h"
#include "resources/textures/GlContext.h"
#include "views/Globals.h"
#include "views/WAerolux.h"
#include "views/printing/WPrinter.h"

#include <QKeyEvent>

namespace {

/// What an arrow key stands for: dragging the mouse so many pixels with a button held.
struct Drag
{
    // Pixels, with y growing downwards, and the button number that slotMoveCam hands to
    // setButtonState.
    int x, y, button;
    // Becomes modifier1 of slotMoveCam.
    bool tilts = false;
};
const struct
{
    int key;
    Drag plain, shift, controlOrAlt;
} drags[] = {
    {Qt::Key_Up, {0, -60, 1}, {0, -120, 1, true}, {0, -60, 2}},
    {Qt::Key_Down, {0, 60, 1}, {0, 120, 1, true}, {0, 60, 2}},
    {Qt::Key_Left, {-120, 0, 1}, {-120, 0, 1}, {-60, 0, 2}},
    {Qt::Key_Right, {120, 0, 1}, {120, 0, 1}, {60, 0, 2}},
};

// Listed in the order of the data set indices, so that an entry's place in the list is the index
// get3DDataSet takes.
QStringList dataSetNames()
{
    VersionControl &installation = *VersionControl::instance();
    QStringList names;
    for (int i = 0; i < installation.get3DDataSetCount(); ++i)
        names += installation.get3DDataSet(i)->name;
    return names;
}

// Used for copying, saving and printing alike, so all three show the same picture. The result can
// be a null image, which slotPrint checks for.
QImage renderPicture(QWidget *window, WAerolux *view)
{
    OffscreenAction3D action;
    return PictureExport::renderOffscreen(window, view->getDisplay(), action);
}

} // namespace

Win3D::Win3D(const QString &sceneFile, const QString &dataDirectory, QWidget *parent,
             const char *name, Qt::WindowFlags flags)
    : GUI_3D(parent, flags), m_sceneFile(sceneFile), m_dataDirectory(dataDirectory),
      m_view(new WAerolux(this)), m_status(statusbar),
      m_export(this, "Karte3D", ImageCaption::DataSet3D,
               [this] { return renderPicture(this, m_view); }),
      m_dataSets(new DataSetMenu(menubar, dataSetNames(), ConfigManager::instance()->startDataSet)),
      m_contextMenu(new QMenu(this))
{
    setObjectName(name);
    setFocusPolicy(Qt::StrongFocus);
    setCentralWidget(m_view);
    g_view3D = m_view;

    // Must come before loadScene, which asks VersionControl for the selected data set.
    VersionControl::instance()->setSelected3DDataSet(ConfigManager::instance()->startDataSet);
    // The fog action takes its state from the scene here; in reloadTerrain it is the other way
    // round. g_display3D is valid once loadScene has returned true.
    if (loadScene())
        AFog->setChecked(g_display3D->isFogEnabled());

    m_contextMenu->addActions({AViewAll, ABirdView, AStraight});
    m_contextMenu->addAction(tr("Einstellungen..."), this, [] {
        if (g_mainWindow)
            g_mainWindow->slotOptions();
    });
    // Connected after the first loadScene, so a camera signal sent while that runs does not reach
    // slotAktPosition.
    connect(m_dataSets, &DataSetMenu::sigSelected, this, &Win3D::slotSelectDatabasis);
    connect(m_view, &WAerolux::sigOpenPopupMenu, this, &Win3D::slotOpenPopupMenu);
    connect(m_view, &WAerolux::sigCameraChanged, this, &Win3D::slotAktPosition);
}

Win3D::~Win3D()
{
    // Other code reaches the view and its display through these globals, so they must not outlive
    // the window. The view is the central widget and is deleted by Qt.
    g_view3D = nullptr;
    g_display3D = nullptr;
}

// --- The terrain

/// False when there is no terrain in the selected data set.
bool Win3D::loadScene()
{
    VersionControl &installation = *VersionControl::instance();
    const DataSet3D *dataSet = installation.get3DDataSet(installation.getSelected3DDataSet());
    // Folder and file name are joined below without a separator, so one of them has to bring it.
    const QString folder = dataSet ? installation.getBaseFolder3D() : m_dataDirectory;
    DispOpenGL *display =
        m_view->setupScene(folder + (dataSet ? dataSet->configFileName : m_sceneFile), folder);
    // On failure g_display3D and the minimum height stay as they were, and the caller decides what
    // happens next.
    if (!display)
        return false;
    g_display3D = display;
    m_view->setMinimumHeight(installation.getMinHeight());
    return true;
}

bool Win3D::reloadTerrain()
{
    CoordManager &coords = *CoordManager::instance();
    // Origin and camera are copied before loading: camera positions are relative to the origin,
    // and a new scene can change both.
    const P2D oldOrigin(coords.getOriginX(), coords.getOriginY());
    Camera camera = *m_view->getDisplay()->getCamera();
    m_view->clearSceneBuffer();
    if (!loadScene())
        return false;
    // The user's choice in the menu outlives the change of terrain, whatever fog the new scene
    // brings.
    m_view->setFog(AFog->isChecked());

    BBox2D box;
    m_view->getTerrainBox(&box.min, &box.max);
    coords.setMapBox(box);
    GeoObjectManager::instance()->placeObjectsOnTerrain();
    // A difference of two points does not depend on the origin, so only the eye has to be
    // converted and the view keeps its direction.
    const V3D direction = camera.getCenter() - camera.getEye();
    const P3D eye = moveToScene(P3D(camera.getEye()), oldOrigin,
                                {coords.getOriginX(), coords.getOriginY()}, box);
    camera.setLookAt(eye, eye + direction, camera.getUp());
    m_view->applyCamera(camera);
    m_view->announceCamera();
    return true;
}

P3D Win3D::moveToScene(const P3D &eye, const P2D &oldOrigin, const P2D &newOrigin,
                       const BBox2D &box)
{
    // With the old origin (1000, 2000) and the eye at (50, 60, 300) the ground point is (1050,
    // 2060). If the box contains it and the new origin is (900, 2000), the result is (150, 60,
    // 300). For a box from (3000, 4000) to (5000, 8000) with the origin (3000, 4000), the middle
    // (4000, 6000) is taken instead, giving (1000, 2000, 300). The z value passes through
    // unchanged.
    P2D ground(eye.x + oldOrigin.x, eye.y + oldOrigin.y);
    if (!box.contains(ground))
        ground = {(box.min.x + box.max.x) / 2, (box.min.y + box.max.y) / 2};
    return {ground.x - newOrigin.x, ground.y - newOrigin.y, eye.z};
}

void Win3D::reloadScene()
{
    VersionControl &installation = *VersionControl::instance();
    // Without a selected data set, the terrain is left as it is.
    if (installation.get3DDataSet(installation.getSelected3DDataSet()))
        reloadTerrain();
}

void Win3D::slotSelectDatabasis(int index)
{
    VersionControl &installation = *VersionControl::instance();
    const int previous = installation.getSelected3DDataSet();
    // Also called from slotViewAll, not just from the menu, so the menu's mark is set here even
    // when the data set stays the same.
    m_dataSets->select(index);
    if (index == previous || !installation.get3DDataSet(index))
        return;

    beginWaitCursor();
    // loadScene reads this selection, so it has to change before reloadTerrain.
    installation.setSelected3DDataSet(index);
    if (!reloadTerrain()) { // its files are missing or damaged
        // Going back takes a complete second load, because the failed attempt has already cleared
        // the scene buffer. Selection and menu return to the previous index first, so that
        // loadScene finds the old files.
        installation.setSelected3DDataSet(previous);
        m_dataSets->select(previous);
        if (!reloadTerrain())
            slotUpdate(); // the last frame shows a terrain that is gone
    }
    endWaitCursor();
}

void Win3D::slotApplyOptions()
{
    const Settings &settings = *ConfigManager::instance();
    // Compared before the view takes over the new value below; afterwards the two would be equal
    // and existing textures would not be changed.
    if (m_view->isMipmapping() != settings.mipmapping) {
        // OpenGL texture calls act on the current context.
        GlContext::makeCurrent();
        CTextureManager::instance()->setMipmappingAll(settings.mipmapping);
    }
    m_view->setMipmapping(settings.mipmapping);
    m_view->setTrilinear(settings.trilinear);
    m_view->applyTextureFilter();
    m_view->setHeightfieldQuality(settings.heightfieldQuality);
    m_view->setHeightScale(settings.heightScale());
    // Objects stand on the scaled terrain, so this has to follow setHeightScale.
    GeoObjectManager::instance()->placeObjectsOnTerrain(true);
    emit sigElevationChanged();
    slotUpdate();
    // The camera has not been moved, but slotAktPosition computes the displayed height from the
    // scale in the settings.
    m_view->announceCamera();
}

void Win3D::slotUpdate()
{
    m_view->redraw();
}

void Win3D::slotFog(bool on)
{
    m_view->setFog(on);
    slotUpdate();
}

// --- The camera

/// Without a start view in the settings: the terrain from its south edge.
void Win3D::slotViewAll()
{
    const Settings &settings = *ConfigManager::instance();
    // Done before the camera is set, since reloadTerrain applies a camera of its own and would
    // overwrite the start view.
    if (VersionControl::instance()->get3DDataSet(settings.startDataSet))
        slotSelectDatabasis(settings.startDataSet);
    // Equal eye and centre give no direction to look in, and a null up vector gives no
    // orientation; either counts as having no start view.
    if (settings.startEye == settings.startCenter || settings.startUp.isNull())
        m_view->resetCamera(false);
    else
        m_view->getDisplay()->getCamera()->setLookAt(settings.startEye, settings.startCenter,
                                                     settings.startUp);
    slotUpdate();
    m_view->announceCamera();
}

void Win3D::slotBirdView()
{
    m_view->setBirdView();
    m_view->announceCamera();
}

void Win3D::slotStraight()
{
    m_view->levelView();
    m_view->announceCamera();
}

/// By 90 degrees; the vertical part of the view stays.
void Win3D::turn(bool toTheLeft)
{
    Camera camera = *m_view->getDisplay()->getCamera();
    const V3D direction = camera.getCenter() - camera.getEye(), up = camera.getUp();
    // The cross product with the up vector is horizontal when up is vertical. With up (0, 0, 1)
    // and direction (0, 1, -0.3), a left turn gives (-1, 0, 0), and the old z makes it (-1, 0,
    // -0.3). A result with z below -0.9 keeps its own z. The eye stays in place; only the centre
    // moves.
    V3D turned = toTheLeft ? cross(up, direction) : cross(direction, up);
    if (turned.z >= -0.9)
        turned.z = direction.z;
    camera.setCenter(P3D(camera.getEye()) + turned);
    m_view->applyCamera(camera);
    m_view->announceCamera();
}

P2D Win3D::getCameraGridPosition() const
{
    const CoordManager &coords = *CoordManager::instance();
    const V3D eye = m_view->getDisplay()->getCamera()->getEye();
    // The inverse of the subtraction at the end of moveToScene: scene position plus origin gives
    // grid coordinates.
    return {eye.x + coords.getOriginX(), eye.y + coords.getOriginY()};
}

void Win3D::slotMoveCam(P3D drag, int modifier1, int modifier2, int modifier3)
{
    FlyPlaneViewer &navigator = *m_view->getFlyPlaneViewer();
    // Imitates a mouse drag in two steps: the first process call registers button and modifiers
    // without movement, the second carries out the way in pixels.
    navigator.setViewOrigin(100, 100);
    navigator.setButtonState(int(drag.z));
    navigator.moveViewOrigin(0, 0);
    navigator.setModifier(0, modifier1);
    navigator.setModifier(1, modifier2);
    navigator.setModifier(2, modifier3);
    navigator.process(); // a new button only counts from here on
    navigator.moveViewOrigin(int(drag.x), int(drag.y));
    navigator.process();
    // The drag may end below the ground, so the height is corrected before the frame is drawn and
    // the position announced.
    m_view->liftCameraAboveTerrain();
    slotUpdate();
    m_view->announceCamera();
}

void Win3D::setNavigationEnabled(bool on)
{
    // The flag here blocks keys, wheel and context menu; the view gets the same value for the
    // input it handles itself.
    m_isNavigationEnabled = on;
    m_view->setNavigationEnabled(on);
}

void Win3D::keyPressEvent(QKeyEvent *event)
{
    event->ignore(); // what is left goes on to the main window
    if (!m_isNavigationEnabled)
        return;
    const Qt::KeyboardModifiers modifiers = event->modifiers();
    for (const auto &entry : drags) {
        if (entry.key != event->key())
            continue;
        // Shift is tested first and wins when Control or Alt is held as well.
        const Drag &drag = modifiers & Qt::ShiftModifier ? entry.shift
                           : modifiers & (Qt::ControlModifier | Qt::AltModifier)
                               ? entry.controlOrAlt
                               : entry.plain;
        // Shift with Up sends (0, -120) with button 1 and modifier1 as 1; Control with Up sends
        // (0, -60) with button 2 and modifier1 as 0.
        slotMoveCam(P3D(drag.x, drag.y, drag.button), drag.tilts, 0, 0);
        event->accept();
    }
}

void Win3D::wheelEvent(QWheelEvent *event)
{
    // The wheel does not move the camera here; receivers of the signal decide what it does. Qt
    // counts in eighths of a degree, so a usual wheel notch gives 120 or -120.
    if (m_isNavigationEnabled)
        emit sigRotDecl(event->angleDelta().y());
}

void Win3D::slotOpenPopupMenu()
{
    if (m_isNavigationEnabled)
        m_contextMenu->exec(QCursor::pos());
}

void Win3D::setPickingActive(bool on)
{
    m_view->setPickingActive(on);
}

void Win3D::setSelectionActive(bool on)
{
    m_view->setSelectionActive(on);
}

// --- The status bar

void Win3D::slotAktPosition(Camera camera)
{
    CoordManager &coords = *CoordManager::instance();
    const V3D eye = camera.getEye();
    // Takes the height exaggeration, a percentage, out again. The small addend prevents a division
    // by zero at scaleZ 0 and hardly matters otherwise: eye.z 3000 at scaleZ 200 gives 1499.99,
    // shown as 1499.
    const double height = eye.z * 100 / (ConfigManager::instance()->scaleZ + 0.001);
    QString x, y;
    coords.formatPosition(coords.mapToGeographic(eye.x, eye.y), &x, &y, true);
    m_cameraText = fillText(tr("Kameraposition (%s, %s), Höhe ca. %s m über dem Meer."),
                            {x, y, QString::number(int(height))});
    updateStatusInfo();
}

void Win3D::updateStatusInfo()
{
    // Can run without a new camera: the text kept from the last slotAktPosition is shown again,
    // and it is empty before the first one.
    m_status.showDataState(m_view->needsRedraw(), !m_view->getQuadTreeMediator()->hasAllTileData());
    m_status.showText(m_cameraText);
}

// --- The window

void Win3D::slotCopy()
{
    m_export.copy();
}

void Win3D::slotSave()
{
    m_export.save();
}

void Win3D::slotPrint()
{
    const QImage picture = renderPicture(this, m_view);
    // Without a print window or a rendered picture, the print frame stays untouched.
    if (!g_winPrinter || picture.isNull())
        return;
    g_winPrinter->prepareMapFrame();
    g_winPrinter->setImage3D(picture, 1);
}

void Win3D::slotPrinterSetup()
{
    if (g_winPrinter)
        WPrinter::setUpPrinter(this);
}

void Win3D::slotCamWin(bool on)
{
    if (g_mainWindow)
        g_mainWindow->slotCamWin(on);
}

void Win3D::slotLight(bool on)
{
    if (g_mainWindow)
        g_mainWindow->slotLight(on);
}

void Win3D::showEvent(QShowEvent *event)
{
    GUI_3D::showEvent(event);
    // Repeated at each show, after the base class has handled the event.
    PictureExport::disableWithoutGraphics(ACopy, ASave, {APrint});
}
