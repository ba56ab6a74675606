#pragma once

#include "base/shapes/BoundingBox3D.h"

class Camera;
class DispOpenGL;
class RenderQueue;

/// Whatever a view draws. A drawable stands in at most one render queue, which does not own it;
/// it leaves the queue by itself when it is deleted.
class DrawableObject
{
public:
    DispOpenGL *display = nullptr; ///< null until the drawable stands in a display's queue
    RenderQueue *queue = nullptr;
    unsigned numberInQueue = 0; ///< the queue's own
    int priority = 0;           ///< order inside its group, the lowest is drawn first
    bool visible = true;
    bool pickable = false;
    bool depthSorted = false; ///< drawn after the others of its group, the farthest first
    BoundingBox3D box;
    unsigned material = 0; ///< of the MaterialManager; 0 is none

    DrawableObject() = default;
    DrawableObject(const DrawableObject &) = delete;
    DrawableObject &operator=(const DrawableObject &) = delete;
    virtual ~DrawableObject();

    /// Draws with the display's matrices set. OpenGL state and the modelview matrix may be left
    /// changed.
    virtual void draw() = 0;
    /// Asked before each draw(): false spares the display the work of setting up for it, which
    /// counts when there are a thousand.
    virtual bool prepareDrawing() { return true; }
    /// Whether a click on this map position means the drawable; by default, inside the box.
    virtual bool isHit(const P3D &position);
    /// How far the box's centre lies in front of the camera.
    virtual double distance(const Camera &camera);

    /// Takes over the style, not the display or the queue.
    void copyBase(const DrawableObject &other);
    void setDisplay(DispOpenGL *newDisplay) { display = newDisplay; }

    /// The scene point at which the last pick hit this drawable.
    P3D getPickPoint() const { return m_pickPoint; }
    void setPickPoint(const P3D &point) { m_pickPoint = point; }

private:
    P3D m_pickPoint;
};
