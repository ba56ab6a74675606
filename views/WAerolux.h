#pragma once

#include "base/ColorRGBA.h"
#include "base/shapes/BBox2D.h"
#include "base/shapes/BoundingBox3D.h"
#include "engine/Camera.h"

#include <QElapsedTimer>
#include <QOpenGLWidget>
#include <functional>
#include <memory>

class BackgroundGouraud;
class DispOpenGL;
class FlyPlaneViewer;
class QuadTreeMediator;
class RenderQueue;

/// The 3D terrain view. It owns the display, the terrain and the navigation controller for the
/// whole run; a new scene refills them.
///
/// Positions of the ground are grid coordinates, cameras are in the scene: grid minus the origin
/// of the data set, heights times the height scale. "Redraw" asks for a frame, it does not wait.
class WAerolux : public QOpenGLWidget
{
    Q_OBJECT

public:
    explicit WAerolux(QWidget *parent = nullptr);
    ~WAerolux() override;

    /// Reads the scene file, whose names are relative to \a dataPath, and builds the terrain; null
    /// when there is none to show.
    DispOpenGL *setupScene(const QString &sceneFile, const QString &dataPath);
    void clearSceneBuffer();      ///< frees the terrain's OpenGL objects before a reload
    void reopenSceneContainers(); ///< after a data medium came or went

    // Drawing
    /// Whether the window is shown; without the hook it always is.
    void setMayDrawHook(std::function<bool()> mayDraw) { m_mayDraw = std::move(mayDraw); }
    /// Redraws, moves the 2D view along when the settings link the two, and fits depth range and
    /// step widths to the height above the ground. Nothing while the window is hidden.
    void updateNavigationSpeed();
    void redraw();            ///< the same after a change of what the scene holds
    bool needsRedraw() const; ///< terrain data are still arriving

    // Camera
    void setCamera(const Camera &camera);   ///< announces it, does not redraw
    void announceCamera();                  ///< after changes of the display's camera itself
    void applyCamera(const Camera &camera); ///< redraws, does not announce it
    void resetCamera(bool redraw);          ///< to its home position
    void liftCameraAboveTerrain();
    void setBirdView();
    void levelView();
    /// The correction that keeps the eye at least the minimum height above the ground.
    V3D guardCamera(const Camera &camera) const;
    void setMinimumHeight(double metres);

    // Terrain
    P3D getTerrainPoint(double x, double y) const; ///< grid in, scene out; z 0 without terrain
    P3D getTerrainPoint(const P2D &p) const { return getTerrainPoint(p.x, p.y); }
    bool getTerrainBox(P2D *min, P2D *max) const; ///< the part with data, grid coordinates
    void setHeightScale(double factor);
    void setHeightfieldQuality(int level);
    void setMipmapping(bool on) { m_mipmapping = on; }
    bool isMipmapping() const { return m_mipmapping; }
    void setTrilinear(bool on) { m_trilinear = on; }
    void applyTextureFilter();

    // Background
    void setFog(bool on);
    BackgroundGouraud *getBackground() const;

    // Mouse
    void setPickingActive(bool on) { m_picking = on; }
    void setSelectionActive(bool on) { m_selecting = on; }
    void setNavigationEnabled(bool on) { m_navigationEnabled = on; }
    /// One more step while a button is held: the idle tick calls it.
    void continueNavigation();
    int getNavigationState() const { return m_navigationState; } ///< 0 none, 1 held, 2 wheel

    DispOpenGL *getDisplay() const { return m_display.get(); }
    RenderQueue *getRenderQueue() const;
    FlyPlaneViewer *getFlyPlaneViewer() const { return m_navigator.get(); }
    QuadTreeMediator *getQuadTreeMediator() const { return m_terrain.get(); }

public slots:
    void slotSetCamera(Camera camera) { applyCamera(camera); }

signals:
    void sigContentChanged();
    void sigCameraChanged(Camera camera);
    void sigOpenPopupMenu();
    void sig3DPointPicked(P2D viewPosition);
    void sigGetSelectedDrawable3D(P2D viewPosition);

protected:
    void initializeGL() override;
    void resizeGL(int width, int height) override;
    void showEvent(QShowEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void paintGL() override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    BoundingBox3D getSceneBox() const;
    void beginDrawing();
    void fitNavigation();

    std::unique_ptr<DispOpenGL> m_display;
    std::unique_ptr<QuadTreeMediator> m_terrain;
    std::unique_ptr<FlyPlaneViewer> m_navigator;
    std::function<bool()> m_mayDraw;
    bool m_isOnScreen = false;

    ColorRGBA m_fogColor, m_northColor, m_southColor;
    double m_minimumHeight = 50;
    bool m_mipmapping = false, m_trilinear = false;
    bool m_picking = false, m_selecting = false, m_navigationEnabled = true;

    int m_navigationState = 0, m_navigationButton = 0;
    QPoint m_pressPosition, m_pointer;
    bool m_isDrag = false, m_tilts = false;
    QElapsedTimer m_lastStep;
    V3D m_linkedEye; ///< where the 2D view was moved to
};
