#pragma once

#include <map>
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
    std::vector<DrawableObject *> getDrawables() const; ///< in the order of their coming

private:
    RenderQueue *m_queue;
    std::map<unsigned, DrawableObject *> m_drawables; ///< by their numbers in the queue
    unsigned m_lastNumber = 0;
};
