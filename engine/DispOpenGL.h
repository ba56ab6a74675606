#pragma once

#include "base/ColorRGBA.h"
#include "base/shapes/BBox2D.h"
#include "engine/BackgroundGouraud.h"
#include "engine/Camera.h"
#include "engine/RenderQueue.h"

#include <QRect>
#include <array>
#include <string>
#include <vector>

class OffscreenAction;
class QuadTreeMediator;

/// What a view shows: the camera, the background and everything in the render queue. It draws into
/// the framebuffer that is bound. GUI thread only.
class DispOpenGL
{
public:
    struct Fog
    {
        int mode = 0; ///< 0 linear, 1 exponential, 2 squared
        float density = 0, start = 0, end = 1;
        ColorRGBA color;
    };

    DispOpenGL();
    ~DispOpenGL();

    /// The one camera of this view; its navigation steers the same object.
    Camera *getCamera() { return &m_camera; }
    /// Takes the view over, not the resolution.
    void setCamera(const Camera &camera);
    void setSize(int width, int height); ///< of the picture in pixels
    int getWidth() const { return m_camera.getWidth(); }
    int getHeight() const { return m_camera.getHeight(); }

    RenderQueue *getRenderQueue() { return &m_queue; }
    BackgroundGouraud *getBackground() { return &m_background; }
    /// What is drawn first and picked last. Not owned; null takes it away.
    void setTerrain(QuadTreeMediator *terrain);
    QuadTreeMediator *getTerrain() const { return m_terrain; }

    /// Draws one frame: into each render target, or without one into the current framebuffer.
    void render();
    /// The whole picture into the current buffer, whatever targets there are.
    void renderFrame() { renderPart({0, 0, getWidth(), getHeight()}); }
    void addRenderTarget(OffscreenAction *target);    ///< never twice
    bool removeRenderTarget(OffscreenAction *target); ///< false when it was not there
    bool hasRenderTarget() const { return !m_targets.empty(); }
    /// Draws a part of the whole picture, pixels from its lower left corner, over the whole
    /// viewport.
    void renderPart(const QRect &part);

    /// For overlays: pixels of the whole picture from its lower left corner, also while only a part
    /// of it is drawn.
    void loadPixelProjection() const;
    /// What the part that is drawn can show, in the coordinates that reach OpenGL: a point p is
    /// inside a plane when dot(normal, p) >= offset. Left, right, lower, upper, near.
    struct Plane
    {
        V3D normal;
        double offset;
    };
    std::array<Plane, 5> getFrustum() const;
    P3D getDrawingEye() const; ///< the eye in the same coordinates

    /// The topmost pickable drawable within 5 x 5 pixels, else the terrain, else null. The hit
    /// keeps its pick point. Positions count from the upper left corner.
    DrawableObject *pick(const P2D &viewPosition);
    /// The visible drawables that a click on the map position means, topmost first. They have their
    /// own tolerance, \a distance is not looked at.
    std::vector<DrawableObject *> getDrawablesNear(const P2D &map, int distance);

    void setDataFolder(const char *folder) { m_dataFolder = folder ? folder : ""; }
    const char *getDataFolder() const { return m_dataFolder.c_str(); }

    void setFog(const Fog &fog) { m_fog = fog; }
    void setFogEnabled(bool enabled) { m_fogEnabled = enabled; }
    bool isFogEnabled() const { return m_fogEnabled; }
    /// Lights the terrain from the direction in which the sun stands; off: full brightness.
    void setSun(bool on, const V3D &direction);
    bool isSunOn() const { return m_sunOn; }

    void setTextureFilter(bool mipmap, bool trilinear);
    bool isTexturingOff() const { return false; }
    /// True leaves tiles without a picture out; false draws them with the best picture there is.
    void setIncompleteTextureFlag(bool flag) { m_leaveIncompleteOut = flag; }
    bool getIncompleteTextureFlag() const { return m_leaveIncompleteOut; }

private:
    struct Window
    {
        double left, right, lower, upper;
    };
    Window getWindow() const;
    void loadCamera() const;
    void loadLight() const;
    void drawAlone(DrawableObject *drawable) const;
    DrawableObject *pickObject(const P2D &pixel);
    bool isHidden(const P3D &point) const;

    Camera m_camera;
    BackgroundGouraud m_background;
    RenderQueue m_queue;
    QuadTreeMediator *m_terrain = nullptr;
    std::vector<OffscreenAction *> m_targets;
    QRect m_part; ///< what is being drawn
    std::string m_dataFolder;
    Fog m_fog;
    bool m_fogEnabled = false, m_sunOn = false, m_leaveIncompleteOut = false;
    V3D m_sunDirection{0, 0, 1};
};
