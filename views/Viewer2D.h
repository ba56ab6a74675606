#pragma once

#include "base/shapes/BBox2D.h"

#include <QOpenGLWidget>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

class DispOpenGL;
class DragWatch;
class DrawableObject;
class FeatureDrawable;
class Map2DViewer;
class Path;
class QuadTreeMediator;
class RenderQueue;
class Simple2D;
class TextPictures;

/// The 2D map view: a flat terrain seen straight from above, everything in grid coordinates. The
/// camera's height is half the visible height; every move is clamped to the map's camera box.
class Viewer2D : public QOpenGLWidget
{
    Q_OBJECT

public:
    enum NavigationMode { NavigateNone, NavigatePan, NavigateZoom, MeasureDistance, MeasureArea };

    /// The corners hold the map's extent, with the least and the greatest camera height as z.
    Viewer2D(QWidget *parent, const char *name, Qt::WindowFlags flags, V3D lower, V3D upper);
    ~Viewer2D() override;
    void setCameraBox(V3D lower, V3D upper);
    BBox2D getMapBox() const { return {P2D(m_lower.x, m_lower.y), P2D(m_upper.x, m_upper.y)}; }

    // Map
    /// Opens the map whose picture covers \a place; false when it can't be read.
    bool setOverlayPicture(const QString &file, const BBox2D &place);
    void releaseMapTexture();
    /// With a missing tile: the coarser picture there is, or the background colour.
    void setTileDrawOption(bool drawCoarser);
    void setAsyncLoading(bool on); ///< false: a frame waits for all its tiles
    void setTextureFiltering(bool bilinear, bool mipmap, bool trilinear, bool scaleBar, bool grid);

    // Drawing
    void redraw();    ///< asks for a frame after a change of what the map holds
    void renderNow(); ///< draws one frame at once, also while hidden
    bool needsRedraw() const;
    /// While a page is drawn: names and symbols are as large as in a view of so many pixels height,
    /// whatever the window's size is, and what the mouse is drafting is left out.
    void setPageHeight(std::optional<int> pixels) { m_pageHeight = pixels; }
    int getViewportHeight() const { return m_pageHeight.value_or(height()); }

    // Position marker and copyright line
    void setOverlayVisible(bool on);
    void setOverlayPosition(const P2D &position);
    void setOverlayTexture(const QString &file); ///< none: a ring
    void setTextOverlayVisible(bool on);
    void dropTextOverlay(); ///< made anew from the selected data set with the next frame

    // Camera
    V3D getCameraPosition() const;
    BBox2D getClippingArea() const;
    void emitClippingArea();
    void screenToMap(int pixelX, int pixelY, double &x, double &y) const;
    void zoomToArea(V2D lower, V2D upper);
    void zoomOutToRect(const QRect &rect); ///< by as much as the view is larger than the rectangle
    void pan(int dx, int dy);              ///< moves the map by so many pixels
    void changeHeight(int step);
    void moveCamera(const V3D &position); ///< clamped; redraws

    // Mouse
    void setInteractive(bool on) { m_interactive = on; }
    void setNavigationMode(int mode) { m_navigationMode = mode; }
    int getNavigationMode() const { return m_navigationMode; }
    bool isNavigating() const { return m_drag != Drag::None; }          ///< the mouse pans or zooms
    bool isDoubleClick() const { return m_secondPress.has_value(); }    ///< if it stays there
    QPoint getMousePosition() const { return m_mouse; }                 ///< last seen
    Qt::MouseButtons getPressButtons() const { return m_pressButtons; } ///< of the last press
    Qt::KeyboardModifiers getPressModifiers() const { return m_pressModifiers; }

    // Tools
    void setRubberBand(const QRect &rect) { m_rubberBand = rect; }
    void setRubberBandVisible(bool on) { m_rubberBandVisible = on; }
    void setMeasureLine(QPoint from, QPoint to) { m_measureFrom = from, m_measureTo = to; }
    void setMeasureLineVisible(bool on) { m_measureLineVisible = on; }
    /// Empties the measured polygon and switches drawing it on or off.
    void setDrawPathMode(bool on);
    void appendPathPoint(const P2D &position);
    Path *getDrawPath() const { return m_drawPath.get(); } ///< stands in no project

    DispOpenGL *getDisplay() const { return m_display.get(); }
    RenderQueue *getRenderQueue() const;
    Map2DViewer *getNavigator() const { return m_navigator.get(); }
    QuadTreeMediator *getDetailProvider() const { return m_map.get(); }

public slots:
    /// Centres there, the scale stays. The map that a mouse button is held on does not move.
    void slotCameraPosition(int x, int y);

signals:
    void sigContentChanged();
    void sigClippingArea(BBox2D area);
    /// Map position in whole metres; 0 left press, 1 release, 2 move, 3 double click, 4 the second
    /// press of two quick ones. A double click is told behind its release.
    void sigMapMouseEvent(int x, int y, int type);
    void sigDragBrokenOff(); ///< in the place of a release that will not come

protected:
    void initializeGL() override;
    void resizeGL(int width, int height) override;
    void paintEvent(QPaintEvent *event) override;
    void paintGL() override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;

private:
    enum class Drag { None, Pan, Zoom };

    void addFeatures();
    void addOverlay(int group, std::function<void(DispOpenGL *)> drawing);
    double metresPerPixel() const;
    Drag dragOf(const QMouseEvent *event) const;
    void startPress(const QMouseEvent *event);
    void checkDoubleClick(const QMouseEvent *event);
    void endNavigation();
    void reportMouse(const QMouseEvent *event, int type);
    void drawDrafts(DispOpenGL *display);
    void drawMarker(DispOpenGL *display);
    void drawCopyright(DispOpenGL *display);

    std::unique_ptr<DispOpenGL> m_display;
    std::unique_ptr<QuadTreeMediator> m_map;
    std::unique_ptr<FeatureDrawable> m_features; ///< null in editions without a vector layer
    std::unique_ptr<Map2DViewer> m_navigator;
    std::vector<std::unique_ptr<DrawableObject>> m_overlays;
    std::unique_ptr<TextPictures> m_texts;
    std::unique_ptr<Simple2D> m_marker;
    P2D m_markerPosition;
    std::optional<QString> m_copyright; ///< none: asked for with the next frame
    bool m_copyrightVisible = true;
    std::optional<int> m_pageHeight;
    bool m_scaleBar = false, m_grid = false;

    V3D m_lower, m_upper;
    bool m_interactive = true;
    int m_navigationMode = NavigateNone;
    DragWatch *m_dragWatch;
    Drag m_drag = Drag::None;
    QPoint m_mouse;
    std::optional<QPoint> m_secondPress; ///< of two quick ones, as long as the mouse stays there
    Qt::MouseButtons m_pressButtons;
    Qt::KeyboardModifiers m_pressModifiers;

    QRect m_rubberBand;
    QPoint m_measureFrom, m_measureTo;
    bool m_rubberBandVisible = false, m_measureLineVisible = false;
    std::unique_ptr<Path> m_drawPath;
    bool m_drawPolygon = false;
};
