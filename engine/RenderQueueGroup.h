#pragma once

#include <vector>

class Camera;
class DrawableObject;
class RenderQueue;

/// The drawables of one layer of a view.
class RenderQueueGroup
{
public:
    explicit RenderQueueGroup(RenderQueue *queue) : m_queue(queue) {}

    /// Takes the drawable out of the queue it stands in before.
    void add(DrawableObject *drawable);
    /// False when it does not stand here.
    bool remove(DrawableObject *drawable);

    /// Ascending priority, then the depth-sorted ones from far to near.
    std::vector<DrawableObject *> getDrawOrder(const Camera &camera) const;
    const std::vector<DrawableObject *> &getDrawables() const { return m_drawables; }

private:
    RenderQueue *m_queue;
    std::vector<DrawableObject *> m_drawables;
};
