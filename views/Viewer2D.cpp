/*
 * Shows the map from straight above in a Qt window and turns the mouse into camera moves or map
 * events. The camera is a parallel one whose eye height is half the visible height in metres, so
 * zooming means changing z, and moveCamera() is where the limits are applied. Whatever lies over
 * the map hangs in groups of the render queue as callbacks, which run with each frame and read the
 * view's current state. A press either starts a navigation drag or is reported through
 * sigMapMouseEvent; moves and releases are reported in both cases.
 */
#include "views/Viewer2D.h"

#include "core/ConfigManager.h"
#include "core/VersionControl.h"
#include "engine/DispOpenGL.h"
#include "engine/Gl.h"
#include "engine/MapPicture.h"
#include "engine/QuadTreeMediator.h"
#include "engine/RenderTexture.h"
#include "engine/Simple2D.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/Path.h"
#include "mapdata/features/FeatureManager.h"
#include "resources/textures/GlContext.h"
#include "resources/textures/PixelRatio.h"
#include "views/CallbackDrawable.h"
#include "views/CoordGrid.h"
#include "views/DragWatch.h"
#include "views/FeatureDrawable.h"
#include "views/Globals.h"
#include "views/Map2DViewer.h"
#include "views/MapPixels.h"
#include "views/ScaleInfo.h"
#include "views/TextPictures.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>

namespace {

constexpr int markerSize = 32;

/// A picture that reads on every ground: the shape in a colour with a light rim.
QImage drawRing()
{
    // Drawn at twice the size at which setOverlayTexture() shows it.
    QImage image(2 * markerSize, 2 * markerSize, QImage::Format_RGBA8888);
    image.fill(QColor(255, 255, 255, 0));
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    // The wide pen reaches 7 pixels beyond the ring, so an inset of 10 leaves 3 clear at the edge.
    // The red pen of 8 over the white one of 14 leaves a rim of 3 on either side.
    const QRectF ring = QRectF(image.rect()).adjusted(10, 10, -10, -10);
    painter.setPen(QPen(Qt::white, 14));
    painter.drawEllipse(ring);
    painter.setPen(QPen(QColor(214, 40, 40), 8));
    painter.drawEllipse(ring);
    return image;
}

// Expects the pixel projection to be loaded, with texturing off and blending on, as drawDrafts()
// sets them.
void drawStrip(GLenum mode, const std::vector<P2D> &pixels, const QColor &color, float width)
{
    setLineWidth(width);
    glColor4f(color.redF(), color.greenF(), color.blueF(), color.alphaF());
    glBegin(mode);
    for (const P2D &p : pixels)
        glVertex2d(p.x, p.y);
    glEnd();
}

/// Dark under light: seen on every map.
void drawDraftLine(GLenum mode, const std::vector<P2D> &pixels)
{
    drawStrip(mode, pixels, QColor(255, 255, 255, 220), 4);
    drawStrip(mode, pixels, QColor(200, 30, 30), 2);
}

} // namespace

// The order matters in places: the render queue must exist before overlays are added, and the
// camera's limits must be set before viewAll(), because moveCamera() clamps to them.
Viewer2D::Viewer2D(QWidget *parent, const char *name, Qt::WindowFlags flags, V3D lower, V3D upper)
    : QOpenGLWidget(parent, flags), m_display(std::make_unique<DispOpenGL>()),
      m_map(std::make_unique<QuadTreeMediator>()), m_navigator(std::make_unique<Map2DViewer>(this)),
      m_texts(std::make_unique<TextPictures>(font())), m_marker(std::make_unique<Simple2D>()),
      m_drawPath(std::make_unique<Path>(Path::Area))
{
    setObjectName(name);
    setMouseTracking(true);
    // When a drag breaks off, the pending second press is forgotten too, so that a later release
    // is not taken for the end of a double click.
    m_dragWatch = new DragWatch(this, [this] {
        m_secondPress.reset();
        endNavigation();
        emit sigDragBrokenOff();
    });
    m_display->getCamera()->setParallel(true);
    m_display->setTerrain(m_map.get());
    GeoObjectManager::instance()->terrain2D = m_map.get();
    GeoObjectManager::instance()->setRenderQueue2D(getRenderQueue());

    if (VersionControl::instance()->hasVectorLayer())
        addFeatures();
    // The global is tested at each drawing, so the grid may be created after this view.
    addOverlay(RenderQueue::Grid, [this](DispOpenGL *display) {
        if (m_grid && g_coordGrid)
            g_coordGrid->draw(display);
    });
    addOverlay(RenderQueue::PositionMarker, [this](DispOpenGL *display) { drawMarker(display); });
    addOverlay(RenderQueue::Drafts, [this](DispOpenGL *display) { drawDrafts(display); });
    addOverlay(RenderQueue::ScaleBar, [this](DispOpenGL *display) {
        if (m_scaleBar && g_scaleInfo)
            g_scaleInfo->draw(display);
        drawCopyright(display);
    });
    m_marker->setVisible(false);
    setOverlayTexture(QString());

    setCameraBox(lower, upper);
    m_navigator->viewAll();
}

// The manager's pointers into this view are cleared first. Texts, marker and map are then freed
// while a GL context is current, not later with the other members.
Viewer2D::~Viewer2D()
{
    GeoObjectManager::instance()->terrain2D = nullptr;
    GeoObjectManager::instance()->setRenderQueue2D(nullptr);
    GlContext::makeCurrent();
    m_texts.reset();
    m_marker.reset();
    m_map.reset();
}

void Viewer2D::addFeatures()
{
    m_features = std::make_unique<FeatureDrawable>(this);
    getRenderQueue()->getGroup(RenderQueue::VectorLayer)->add(m_features.get());
    // The features follow the map: a tile that is drawn requests the features of the same key.
    m_map->setTileDrawnHook([this](unsigned key, int) { m_features->requestTile(key); });
}

void Viewer2D::addOverlay(int group, std::function<void(DispOpenGL *)> drawing)
{
    // The queue gets a plain pointer and m_overlays owns the object. Held by unique_ptr, it keeps
    // its address when the vector grows.
    m_overlays.push_back(std::make_unique<CallbackDrawable>(std::move(drawing)));
    getRenderQueue()->getGroup(group)->add(m_overlays.back().get());
}

// Does not move the camera; the new limits take effect at the next moveCamera().
void Viewer2D::setCameraBox(V3D lower, V3D upper)
{
    m_lower = lower;
    m_upper = upper;
}

// --- The map

bool Viewer2D::setOverlayPicture(const QString &file, const BBox2D &place)
{
    auto picture = std::make_unique<MapPicture>();
    picture->open(file, place);
    if (!m_map->open(QString(), std::move(picture)))
        return false;
    redraw();
    return true;
}

void Viewer2D::releaseMapTexture()
{
    GlContext::makeCurrent();
    m_map->releaseGl();
}

void Viewer2D::setTileDrawOption(bool drawCoarser)
{
    m_map->setTileDrawOption(drawCoarser);
}

void Viewer2D::setAsyncLoading(bool on)
{
    // Map and features switch together. The feature manager is a shared instance, so its setting
    // reaches beyond this view.
    m_map->setSynchronous(!on);
    if (m_features)
        FeatureManager::instance()->setSynchronous(!on);
}

void Viewer2D::setTextureFiltering(bool bilinear, bool mipmap, bool trilinear, bool scaleBar,
                                   bool grid)
{
    // Mind the order of the arguments: bilinear comes first in this method but last in the call.
    m_map->setTextureFilter(mipmap, trilinear, bilinear);
    ConfigManager::instance()->textureFilterChanged = false;
    m_scaleBar = scaleBar;
    m_grid = grid;
}

// --- Drawing

RenderQueue *Viewer2D::getRenderQueue() const
{
    return m_display->getRenderQueue();
}

// Besides the repaint it tells listeners that the content has changed; a mere camera move calls
// update() alone.
void Viewer2D::redraw()
{
    update();
    emit sigContentChanged();
}

// Renders one frame into a buffer of the display's size that is dropped at the end, so the window
// shows nothing of it. Does nothing when the buffer can't be set up.
void Viewer2D::renderNow()
{
    RenderTexture buffer(m_display->getWidth(), m_display->getHeight());
    if (!buffer.Initialize())
        return;
    buffer.BeginCapture();
    m_display->render();
    buffer.EndCapture();
}

bool Viewer2D::needsRedraw() const
{
    return m_map->needsRedraw();
}

void Viewer2D::initializeGL()
{
    GlContext::makeCurrent(); // the extensions are loaded with the first context
    // The call above may have made another context current, so the widget's own is made current
    // again.
    makeCurrent();
}

void Viewer2D::resizeGL(int width, int height)
{
    m_display->setSize(width, height);
}

/// While the display draws a picture elsewhere, the window keeps its last frame.
void Viewer2D::paintEvent(QPaintEvent *event)
{
    if (!m_display->hasRenderTarget())
        QOpenGLWidget::paintEvent(event);
}

void Viewer2D::paintGL()
{
    // Has to live until the frame is done, because texts and point sizes ask for
    // PixelRatio::current() while they are drawn.
    const PixelRatio ratio(devicePixelRatioF());
    m_display->renderFrame();
}

// --- What lies over the map

void Viewer2D::drawMarker(DispOpenGL *display)
{
    // Worked out anew for each frame, so the marker stays on its grid position when the camera
    // moves.
    const P2D pixel = MapPixels(display)(m_markerPosition);
    display->loadPixelProjection();
    m_marker->setPosition(pixel.x, pixel.y);
    m_marker->draw();
}

void Viewer2D::drawCopyright(DispOpenGL *display)
{
    if (!m_copyrightVisible)
        return;
    // Fetched once and kept until dropTextOverlay() resets it; the next frame then asks again.
    if (!m_copyright)
        m_copyright = VersionControl::instance()->getDataCopyright2D();
    display->loadPixelProjection();
    m_texts->draw(*m_copyright, display->getWidth() - 6, 12, TextPictures::Right);
}

void Viewer2D::setOverlayVisible(bool on)
{
    m_marker->setVisible(on);
}

void Viewer2D::setOverlayPosition(const P2D &position)
{
    m_markerPosition = position;
    redraw();
}

void Viewer2D::setOverlayTexture(const QString &file)
{
    // No name, or a file that can't be loaded, gives the ring. The size on the screen is the same
    // for either picture.
    if (file.isEmpty() || !m_marker->loadImage(file)) {
        const QImage ring = drawRing();
        m_marker->setImage(ring.constBits(), ring.width(), ring.height(), 4);
    }
    m_marker->setSize(markerSize, markerSize);
}

void Viewer2D::setTextOverlayVisible(bool on)
{
    m_copyrightVisible = on;
}

void Viewer2D::dropTextOverlay()
{
    m_copyright.reset();
}

void Viewer2D::drawDrafts(DispOpenGL *display)
{
    if (m_pageHeight)
        return;
    // Widget positions count logical pixels from the top, the display its own from the bottom.
    // With a widget 600 high and a scale of 2, (100, 50) becomes (200, 1100).
    const double scale = double(display->getWidth()) / std::max(1, width());
    const auto fromWidget = [&](const QPoint &p) {
        return P2D(p.x() * scale, (height() - p.y()) * scale);
    };

    display->loadPixelProjection();
    glDisable(GL_TEXTURE_2D);
    // The translucent white and the smoothed line edges both need blending.
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_LINE_SMOOTH);
    if (m_rubberBandVisible) {
        // QRect's right() and bottom() name the last pixel inside, so one more gives the outer
        // edge.
        drawDraftLine(GL_LINE_LOOP,
                      {fromWidget(m_rubberBand.topLeft()),
                       fromWidget({m_rubberBand.right() + 1, m_rubberBand.top()}),
                       fromWidget({m_rubberBand.right() + 1, m_rubberBand.bottom() + 1}),
                       fromWidget({m_rubberBand.left(), m_rubberBand.bottom() + 1})});
    }
    if (m_measureLineVisible)
        drawDraftLine(GL_LINES, {fromWidget(m_measureFrom), fromWidget(m_measureTo)});
    // Corners are kept as grid positions and converted for each frame, so the polygon moves with
    // the map. A single point shows just its dot.
    if (m_drawPolygon && m_drawPath->getNumPoints() > 0) {
        const MapPixels toPixel(display);
        std::vector<P2D> corners;
        for (const auto &point : m_drawPath->getPoints())
            corners.push_back(toPixel(point->getPosition()));
        drawDraftLine(GL_LINE_LOOP, corners);
        glPointSize(float(7 * PixelRatio::current()));
        drawStrip(GL_POINTS, corners, QColor(200, 30, 30), 1);
    }
}

// --- The camera

double Viewer2D::metresPerPixel() const
{
    // An eye height of 3000 shows 6000 m from top to bottom, which is 10 m per pixel in a window
    // 600 high.
    return 2 * getCameraPosition().z / std::max(1, height());
}

V3D Viewer2D::getCameraPosition() const
{
    return m_display->getCamera()->getEye();
}

void Viewer2D::moveCamera(const V3D &position)
{
    // Each coordinate is clamped by itself, so a move beyond one limit still takes effect in the
    // other directions. This needs m_lower to be no greater than m_upper.
    const P3D eye(qBound(m_lower.x, position.x, m_upper.x),
                  qBound(m_lower.y, position.y, m_upper.y),
                  qBound(m_lower.z, position.z, m_upper.z));
    // Looks straight down, as the target is 1 m below the eye. The up vector puts north at the
    // top.
    m_display->getCamera()->setLookAt(eye, P3D(eye.x, eye.y, eye.z - 1), V3D(0, 1, 0));
    update();
}

BBox2D Viewer2D::getClippingArea() const
{
    const V3D eye = getCameraPosition();
    const V2D half = V2D(width(), height()) * (metresPerPixel() / 2);
    return {P2D(eye.x, eye.y) - half, P2D(eye.x, eye.y) + half};
}

void Viewer2D::emitClippingArea()
{
    emit sigClippingArea(getClippingArea());
}

void Viewer2D::screenToMap(int pixelX, int pixelY, double &x, double &y) const
{
    const BBox2D area = getClippingArea();
    // Pixel rows count downwards and y grows to the north. At 10 m per pixel, (100, 50) is 1000 m
    // east of the left edge and 500 m south of the upper one.
    x = area.min.x + pixelX * metresPerPixel();
    y = area.max.y - pixelY * metresPerPixel();
}

void Viewer2D::zoomToArea(V2D lower, V2D upper)
{
    const BBox2D area{P2D(lower), P2D(upper)};
    // The eye height at which the width just fits. An area of 6000 by 2000 m in an 800 by 600
    // window needs 2250 for its width and 1000 for its height; the larger one shows it whole.
    const double heightForWidth = area.width() / 2 * height() / std::max(1, width());
    moveCamera({(area.min.x + area.max.x) / 2, (area.min.y + area.max.y) / 2,
                std::max(area.height() / 2, heightForWidth)});
}

void Viewer2D::slotCameraPosition(int x, int y)
{
    // While a drag is held the user steers, and positions from elsewhere are dropped.
    if (!m_dragWatch->isHeld())
        moveCamera({double(x), double(y), getCameraPosition().z});
}

void Viewer2D::zoomOutToRect(const QRect &rect)
{
    const QRect area = rect.normalized();
    // The present view is to shrink into the rectangle. From 800 by 600 into 400 by 200 the ratios
    // are 2 and 3, and the larger makes both sides fit. The centre stays where it is.
    const double ratio = std::max(double(width()) / std::max(1, area.width()),
                                  double(height()) / std::max(1, area.height()));
    const V3D eye = getCameraPosition();
    moveCamera({eye.x, eye.y, eye.z * ratio});
}

void Viewer2D::pan(int dx, int dy)
{
    const V3D eye = getCameraPosition();
    // The eye moves against the mouse, so the ground follows the pointer. The signs differ because
    // widget rows count downwards.
    moveCamera({eye.x - dx * metresPerPixel(), eye.y + dy * metresPerPixel(), eye.z});
}

void Viewer2D::changeHeight(int step)
{
    moveCamera(getCameraPosition() + V3D(0, 0, step));
}

// --- The mouse

Viewer2D::Drag Viewer2D::dragOf(const QMouseEvent *event) const
{
    const bool isLeft = event->button() == Qt::LeftButton;
    // Pan is tested first, so Shift wins over Alt, and pan mode wins over Alt as well. The middle
    // and right buttons navigate in every mode.
    if (event->button() == Qt::MiddleButton
        || (isLeft && (event->modifiers() & Qt::ShiftModifier || m_navigationMode == NavigatePan)))
        return Drag::Pan;
    if (event->button() == Qt::RightButton
        || (isLeft && (event->modifiers() & Qt::AltModifier || m_navigationMode == NavigateZoom)))
        return Drag::Zoom;
    return Drag::None;
}

void Viewer2D::endNavigation()
{
    // Resets the cursor only if a drag was going on, so a second call does no harm.
    if (std::exchange(m_drag, Drag::None) != Drag::None)
        unsetCursor();
}

void Viewer2D::reportMouse(const QMouseEvent *event, int type)
{
    m_mouse = event->pos();
    double x, y;
    screenToMap(m_mouse.x(), m_mouse.y(), x, y);
    // The type is 0 for a press, 1 for a release, 2 for a move, 3 for the release that completes a
    // double click and 4 for its second press. floor() also rounds negative coordinates down.
    emit sigMapMouseEvent(int(std::floor(x)), int(std::floor(y)), type);
}

void Viewer2D::startPress(const QMouseEvent *event)
{
    m_pressButtons = event->buttons();
    m_pressModifiers = event->modifiers();
    // A press that starts a drag is not reported, so the position from which the first move is
    // measured has to be kept here.
    m_mouse = event->pos();
    m_secondPress.reset();
    m_drag = dragOf(event);
    if (m_drag != Drag::None)
        setCursor(m_drag == Drag::Pan ? Qt::ClosedHandCursor : Qt::SizeVerCursor);
}

void Viewer2D::mousePressEvent(QMouseEvent *event)
{
    if (!m_interactive)
        return;
    startPress(event);
    if (m_drag == Drag::None)
        reportMouse(event, 0);
}

void Viewer2D::mouseMoveEvent(QMouseEvent *event)
{
    if (!m_interactive)
        return;
    checkDoubleClick(event);
    // Taken before reportMouse() overwrites m_mouse with the new position; afterwards the way
    // would be zero.
    const QPoint way = event->pos() - m_mouse;
    if (m_drag == Drag::Pan) {
        pan(way.x(), way.y());
    } else if (m_drag == Drag::Zoom) {
        const V3D eye = getCameraPosition();
        // Each pixel downwards adds one percent to the height, so about 70 pixels double it;
        // upwards zooms in by the same factor.
        moveCamera({eye.x, eye.y, eye.z * std::pow(1.01, way.y())});
    }
    reportMouse(event, 2);
}

void Viewer2D::mouseReleaseEvent(QMouseEvent *event)
{
    if (!m_interactive)
        return;
    endNavigation();
    // A release too far from the second press cancels the double click before it is looked at
    // below. Listeners get the release first, then the double click if it still stands, and a move
    // last.
    checkDoubleClick(event);
    reportMouse(event, 1);
    if (std::exchange(m_secondPress, {}))
        reportMouse(event, 3);
    reportMouse(event, 2);
}

void Viewer2D::mouseDoubleClickEvent(QMouseEvent *event)
{
    if (!m_interactive)
        return;
    startPress(event);
    // Qt sends this event in place of the second press. It has to be noted after startPress(),
    // which clears it. With the left button and neither Shift nor Alt it is reported even when a
    // navigation mode starts a drag.
    if (event->button() == Qt::LeftButton
        && !(event->modifiers() & (Qt::ShiftModifier | Qt::AltModifier)))
        m_secondPress = event->pos();
    if (m_drag == Drag::None || m_secondPress)
        reportMouse(event, 4);
}

/// Of two quick presses the second may begin a drag.
void Viewer2D::checkDoubleClick(const QMouseEvent *event)
{
    // The distance is the sum of the horizontal and vertical way. Once it is reached the double
    // click is off, even if the mouse comes back.
    if (m_secondPress
        && (event->pos() - *m_secondPress).manhattanLength() >= QApplication::startDragDistance())
        m_secondPress.reset();
}

void Viewer2D::setDrawPathMode(bool on)
{
    // Switching on or off drops the old corners, so each measurement starts empty.
    m_drawPath->removeAllPoints();
    m_drawPolygon = on;
}

void Viewer2D::appendPathPoint(const P2D &position)
{
    PathPoint point;
    point.setPosition(position);
    m_drawPath->appendPoint(point, true);
    redraw();
}
