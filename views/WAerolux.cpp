/*
 * Shows a terrain in a 3D view and lets the mouse fly through it. Mouse events only record button,
 * press point and pointer; continueNavigation, called tick by tick, turns that record into camera
 * steps through the navigator, which works on the display's own camera. After a step the eye is
 * lifted off the ground, the camera is announced, and updateNavigationSpeed refits depth range and
 * step widths, asks for a frame and may move the 2D view. setupScene fills the terrain first,
 * because scene origin, model box and navigation are all derived from it.
 */
#include "views/WAerolux.h"

#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "core/TerrainPoint.h"
#include "core/VersionControl.h"
#include "engine/DispOpenGL.h"
#include "engine/FlyPlaneViewer.h"
#include "engine/MapPicture.h"
#include "engine/MaterialManager.h"
#include "engine/QuadTreeMediator.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "resources/textures/COGLTextureObjectManager.h"
#include "resources/textures/CTextureManager.h"
#include "resources/textures/GlContext.h"
#include "resources/textures/PixelRatio.h"
#include "views/DragWatch.h"
#include "views/Globals.h"
#include "views/SceneFile.h"
#include "views/Viewer2D.h"

#include <QMouseEvent>

namespace {

constexpr int clickTolerance = 3; ///< pixels
/// A held button pulls with every tick; the full step of a key press would whirl the view about.
constexpr double pullFactor = 0.25;

// Moves eye and centre by the same vector, so the direction of sight stays as it was.
void moveEye(Camera &camera, const V3D &way)
{
    const P3D eye = P3D(camera.getEye()) + way;
    camera.setCenter(P3D(camera.getCenter()) + way);
    camera.setEye(eye);
}

} // namespace

// The navigator is given the display's camera, so m_display has to be declared, and with it built,
// before m_navigator.
WAerolux::WAerolux(QWidget *parent)
    : QOpenGLWidget(parent), m_display(std::make_unique<DispOpenGL>()),
      m_terrain(std::make_unique<QuadTreeMediator>()),
      m_navigator(std::make_unique<FlyPlaneViewer>(m_display->getCamera()))
{
    m_display->setTerrain(m_terrain.get());
    setTerrainPointHook([this](double x, double y) { return getTerrainPoint(x, y); });
    // The first swapped frame is the sky alone; its signal starts the drawing of the terrain.
    connect(this, &QOpenGLWidget::frameSwapped, this, &WAerolux::beginDrawing);
    new DragWatch(this, [this] { m_navigationState = 0; });

    GeoObjectManager::instance()->terrain3D = m_terrain.get();
    GeoObjectManager::instance()->setRenderQueue3D(getRenderQueue());
    m_terrain->setTileDrawnHook([](unsigned key, int tile) {
        GeoObjectManager::instance()->drapePathTile(int(key), tile);
    });
}

// The hook captures this and the manager holds plain pointers, so both are cleared while the
// objects still exist. The terrain is destroyed here and not with the other members, so that a
// context is current when its OpenGL objects go.
WAerolux::~WAerolux()
{
    setTerrainPointHook({});
    GeoObjectManager::instance()->terrain3D = nullptr;
    GeoObjectManager::instance()->setRenderQueue3D(nullptr);
    GlContext::makeCurrent();
    m_terrain.reset();
}

// --- The scene

DispOpenGL *WAerolux::setupScene(const QString &sceneFile, const QString &dataPath)
{
    SceneFile scene;
    if (!scene.load(sceneFile, dataPath))
        return nullptr;

    const VersionControl &installation = *VersionControl::instance();
    const BBox2D place({installation.getCoordLuX(), installation.getCoordLuY()},
                       {installation.getCoordRoX(), installation.getCoordRoY()});
    auto picture = std::make_unique<MapPicture>();
    picture->open(scene.pictures, place);
    if (!m_terrain->open(scene.heights, std::move(picture)))
        return nullptr;
    m_terrain->material = MaterialManager::instance()->create(scene.material);
    // Can only follow a successful open, as the origin is read from the opened terrain.
    CoordManager::instance()->setOrigin(m_terrain->getOrigin().x, m_terrain->getOrigin().y);

    const ConfigManager &settings = *ConfigManager::instance();
    m_mipmapping = settings.mipmapping;
    m_trilinear = settings.trilinear;
    applyTextureFilter();
    m_terrain->setHeightScale(settings.heightScale());

    m_northColor = scene.north;
    m_southColor = scene.south;
    m_fogColor = scene.fog.color;
    m_display->setFog(scene.fog);
    // Copies the scene's colours into the background, so the three colour members must be set
    // before it.
    setFog(scene.fogEnabled);
    m_display->setIncompleteTextureFlag(false);
    // Comes last because it reads the model box and the height scale set above.
    fitNavigation();
    return m_display.get();
}

void WAerolux::clearSceneBuffer()
{
    GlContext::makeCurrent();
    m_terrain->releaseGl();
}

void WAerolux::reopenSceneContainers()
{
    m_terrain->reopenContainers();
}

// --- Drawing

RenderQueue *WAerolux::getRenderQueue() const
{
    return m_display->getRenderQueue();
}

void WAerolux::initializeGL()
{
    GlContext::makeCurrent(); // the extensions are loaded with the first context
    // Goes back to the widget's own context after the shared call above.
    makeCurrent();
}

void WAerolux::resizeGL(int width, int height)
{
    m_display->setSize(width, height);
}

/// The toolkit would bring back the last frame from before the window was hidden.
void WAerolux::showEvent(QShowEvent *event)
{
    QOpenGLWidget::showEvent(event);
    fitNavigation();
    update();
}

/// While the display draws a picture elsewhere, the window keeps its last frame.
void WAerolux::paintEvent(QPaintEvent *event)
{
    if (!m_display->hasRenderTarget())
        QOpenGLWidget::paintEvent(event);
}

void WAerolux::paintGL()
{
    if (!eventLoopRunning)
        return;
    // True until the first frame has been swapped: clear to the sky colour and leave the terrain
    // out.
    if (!m_isOnScreen) {
        const ColorRGBA sky = getBackground()->getColor();
        glClearColor(sky.r, sky.g, sky.b, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        return;
    }
    const PixelRatio ratio(devicePixelRatioF());
    m_display->renderFrame();
    CTextureManager::instance()->freeUnused(1);
    COGLTextureObjectManager::instance()->ageTextures(200);
}

/// The window's first frame shows the sky alone, so that the map beside it need not wait for the
/// terrain.
void WAerolux::beginDrawing()
{
    // Runs after every swapped frame. Without the flag each swap would ask for the next frame and
    // the view would never stop drawing.
    if (m_isOnScreen || !eventLoopRunning)
        return;
    m_isOnScreen = true;
    update();
}

void WAerolux::updateNavigationSpeed()
{
    // Returning here leaves m_linkedEye as it was, so an eye moved while hidden still counts as
    // moved at the next visible call, and the 2D view catches up.
    if (m_mayDraw && !m_mayDraw())
        return;
    fitNavigation();
    update();

    const V3D eye = m_display->getCamera()->getEye();
    // Redraws with an unmoved eye leave the 2D view alone, so the user can pan it without being
    // pulled back.
    if (ConfigManager::instance()->map2DLink3D && g_view2D && eye != m_linkedEye) {
        const P2D origin = m_terrain->getOrigin();
        g_view2D->slotCameraPosition(int(eye.x + origin.x), int(eye.y + origin.y));
    }
    // Kept up to date with the link off too: switching it on moves the map only once the eye
    // moves.
    m_linkedEye = eye;
}

void WAerolux::redraw()
{
    updateNavigationSpeed();
    emit sigContentChanged();
}

/// Depth range and step widths follow the height above the ground.
void WAerolux::fitNavigation()
{
    Camera &camera = *m_display->getCamera();
    const P3D eye(camera.getEye());
    const BoundingBox3D model = getSceneBox();

    // The model's floor stands in where the terrain has no height under the eye.
    double ground = model.min.z;
    m_terrain->getHeightAt(eye.x, eye.y, ground);
    double farthest = 0;
    for (int i = 0; i < 8; ++i)
        farthest = std::max(farthest, distance(eye, model.getCorner(i)));
    // The near plane is 0.3 of the height above ground: 150 at 500 m, but 200 at 1000 m and 1 at 2
    // m. The far plane reaches the farthest corner of the box and is at least 1000, so it stays
    // beyond the near one.
    camera.setDepthRange(qBound(1.0, 0.3 * (eye.z - ground), 200.0), std::max(1000.0, farthest));

    // With the model from 0 to 1000 m an eye at 3000 m gives 3. The lower limit on the divisor
    // covers flat terrain, and an eye below the floor gets 0.1.
    const double relativeHeight =
        qBound(0.1, (eye.z - model.min.z) / std::max(1.0, model.sizeZ()), 10.0);
    const double offset = VersionControl::instance()->getNavigationOffset();
    m_navigator->setModelBox(model);
    m_navigator->setStepFactors(0.001 * (relativeHeight + offset),
                                0.002 * (relativeHeight + offset));
}

bool WAerolux::needsRedraw() const
{
    return m_terrain->needsRedraw();
}

// --- The camera

void WAerolux::setCamera(const Camera &camera)
{
    m_display->setCamera(camera);
    announceCamera();
}

void WAerolux::announceCamera()
{
    emit sigCameraChanged(*m_display->getCamera());
}

void WAerolux::applyCamera(const Camera &camera)
{
    m_display->setCamera(camera);
    updateNavigationSpeed();
}

void WAerolux::resetCamera(bool redraw)
{
    m_navigator->setModelBox(getSceneBox());
    m_navigator->reset();
    if (redraw) {
        liftCameraAboveTerrain();
        updateNavigationSpeed();
    }
}

// Announces the camera only if it had to be moved; the caller asks for the frame.
void WAerolux::liftCameraAboveTerrain()
{
    Camera &camera = *m_display->getCamera();
    const V3D way = guardCamera(camera);
    if (way.isNull())
        return;
    moveEye(camera, way);
    announceCamera();
}

V3D WAerolux::guardCamera(const Camera &camera) const
{
    const V3D eye = camera.getEye();
    double ground;
    if (!m_terrain->getHeightAt(eye.x, eye.y, ground))
        return {};
    // With ground at 300 and a minimum of 50, an eye at 320 is raised by 30, one at 400 by 0. It
    // is never lowered.
    return {0, 0, std::max(0.0, ground + m_minimumHeight - eye.z)};
}

/// Over the ground under the eye, but where the terrain fills the view if it can.
void WAerolux::setBirdView()
{
    constexpr double tilt = 0.01; // off the vertical, so that north stays up
    const BoundingBox3D model = getSceneBox();
    const double height = std::max(model.sizeX(), model.sizeY()) / 4;
    Camera &camera = *m_display->getCamera();
    // Measured down to the model's floor, the farthest the ground can be, so the visible width is
    // not underestimated.
    const double metresPerPixel = 1 / camera.getPixelsPerMetre(height + model.sizeZ());
    const auto inside = [&](double value, double min, double max, int pixels) {
        // Half the visible width, at most half the model. With x from 0 to 8000 and 2000 m
        // visible, the eye stays within 1000 to 7000; with 10000 m visible both limits meet at
        // 4000, the middle.
        const double border = std::min(pixels * metresPerPixel, max - min) / 2;
        return qBound(min + border, value, max - border);
    };
    P3D ground(inside(camera.getEye().x, model.min.x, model.max.x, camera.getWidth()),
               inside(camera.getEye().y, model.min.y, model.max.y, camera.getHeight()),
               model.min.z);
    m_terrain->getHeightAt(ground.x, ground.y, ground.z);
    camera.setLookAt(ground + V3D(0, -std::sin(tilt), std::cos(tilt)) * height, ground, {0, 0, 1});
    updateNavigationSpeed();
}

void WAerolux::levelView()
{
    Camera &camera = *m_display->getCamera();
    const P3D eye(camera.getEye());
    P3D center(camera.getCenter());
    center.z = eye.z;
    if (distance(eye, center) < baseEpsilon) // it looked straight down: its upper border ahead
        center = eye + V3D(camera.getUp().x, camera.getUp().y, 0);
    // The up vector had no horizontal part either, so the view faces north; eye and centre in one
    // point would give no direction.
    if (distance(eye, center) < baseEpsilon)
        center = eye + V3D(0, 1, 0);
    camera.setLookAt(eye, center, {0, 0, 1});
    updateNavigationSpeed();
}

void WAerolux::setMinimumHeight(double metres)
{
    m_minimumHeight = metres;
}

// --- The terrain

P3D WAerolux::getTerrainPoint(double x, double y) const
{
    P3D point(x - m_terrain->getOrigin().x, y - m_terrain->getOrigin().y, 0);
    m_terrain->getHeightAt(point.x, point.y, point.z);
    return point;
}

bool WAerolux::getTerrainBox(P2D *min, P2D *max) const
{
    const BoundingBox3D model = m_terrain->getModelBox();
    // Without data both outputs stay untouched.
    if (model.isEmpty())
        return false;
    *min = {model.min.x, model.min.y};
    *max = {model.max.x, model.max.y};
    return true;
}

/// The part with data in scene coordinates.
BoundingBox3D WAerolux::getSceneBox() const
{
    const BoundingBox3D model = m_terrain->getModelBox();
    // A made-up box keeps camera and step widths usable before there is terrain.
    if (model.isEmpty())
        return {P3D(0, 0, 0), P3D(1000, 1000, 100)};
    const V3D origin(m_terrain->getOrigin().x, m_terrain->getOrigin().y, 0);
    const double scale = m_terrain->getHeightScale();
    const P3D min = model.min - origin, max = model.max - origin;
    return {P3D(min.x, min.y, min.z * scale), P3D(max.x, max.y, max.z * scale)};
}

void WAerolux::setHeightScale(double factor)
{
    // Larger heights can bury the eye, hence the lift that follows.
    m_terrain->setHeightScale(factor);
    liftCameraAboveTerrain();
}

void WAerolux::setHeightfieldQuality(int level)
{
    m_terrain->setQuality(level);
}

void WAerolux::applyTextureFilter()
{
    // The setters for mipmapping and trilinear only store their flags; they reach the display
    // here.
    m_display->setTextureFilter(m_mipmapping, m_trilinear);
}

void WAerolux::setFog(bool on)
{
    // In fog both ends of the gradient get the fog colour, so the background is uniform.
    m_display->getBackground()->setColorPair1(on ? m_fogColor : m_southColor);
    m_display->getBackground()->setColorPair2(on ? m_fogColor : m_northColor);
    m_display->setFogEnabled(on);
}

BackgroundGouraud *WAerolux::getBackground() const
{
    return m_display->getBackground();
}

// --- The mouse

void WAerolux::mousePressEvent(QMouseEvent *event)
{
    m_pressPosition = m_pointer = event->pos();
    m_isDrag = false;
    if (!m_navigationEnabled)
        return;
    m_navigationState = 1;
    m_navigationButton = event->button() == Qt::RightButton ? 2 : 1;
    m_tilts = event->modifiers() & Qt::ShiftModifier;
    m_lastStep.start();
}

void WAerolux::mouseMoveEvent(QMouseEvent *event)
{
    m_pointer = event->pos();
    // Once set, it holds until the next press, even if the pointer returns. Moving 2 pixels right
    // and 2 down makes 4 and is a drag; 2 and 1 is still a click.
    if ((m_pointer - m_pressPosition).manhattanLength() > clickTolerance)
        m_isDrag = true;
}

void WAerolux::mouseReleaseEvent(QMouseEvent *event)
{
    m_navigationState = 0;
    // A drag never ends in a click, and with navigation disabled clicks are not reported either.
    if (m_isDrag || !m_navigationEnabled)
        return;
    const P2D position(event->x(), event->y());
    if (event->button() == Qt::RightButton)
        emit sigOpenPopupMenu();
    else if (event->button() == Qt::LeftButton && m_picking)
        emit sig3DPointPicked(position);
    else if (event->button() == Qt::LeftButton && m_selecting)
        emit sigGetSelectedDrawable3D(position);
}

/// The window around the view tilts the camera.
void WAerolux::wheelEvent(QWheelEvent *event)
{
    // A held button keeps its state 1; the wheel's 2 lasts until the next continueNavigation.
    if (m_navigationState == 0)
        m_navigationState = 2;
    event->ignore();
}

void WAerolux::continueNavigation()
{
    if (m_navigationState == 2)
        m_navigationState = 0;
    if (m_navigationState == 0 || !m_isDrag)
        return;

    // The farther the pointer is pulled the faster it goes, however often this is called.
    const double ticks = std::min(3.0, m_lastStep.nsecsElapsed() / 50e6);
    // Restarted at once, so the next step counts only the time since this one. After 25 ms ticks
    // is 0.5 and the speed 0.125; a pause of 400 ms is capped at 3, speed 0.75, so that the view
    // does not leap.
    m_lastStep.start();
    const QPoint pull = m_pointer - m_pressPosition;
    m_navigator->setModifier(0, m_tilts);
    m_navigator->setModifier(1, 0);
    m_navigator->setModifier(2, 0);
    m_navigator->setButtonState(m_navigationButton);
    m_navigator->setViewOrigin(m_pressPosition.x(), m_pressPosition.y());
    m_navigator->moveViewOrigin(pull.x(), pull.y());
    m_navigator->setSpeed(pullFactor * ticks);
    m_navigator->process();
    // Back to the full step for other users of the navigator.
    m_navigator->setSpeed(1);

    // Lifted before the announcement, so that listeners get the corrected camera.
    liftCameraAboveTerrain();
    announceCamera();
    updateNavigationSpeed();
}
