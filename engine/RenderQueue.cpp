/*
 * Collects drawables in numbered groups and joins the groups' own draw orders into one list,
 * lowest number first. A drawable points back to its queue, so the destructor clears that link and
 * the display for those still listed, which may outlive the queue.
 */
#include "engine/RenderQueue.h"

#include "engine/DrawableObject.h"

RenderQueue::~RenderQueue()
{
    for (auto &[priority, group] : m_groups) {
        for (DrawableObject *drawable : group.getDrawables()) {
            drawable->queue = nullptr;
            drawable->setDisplay(nullptr);
        }
    }
}

void RenderQueue::add(DrawableObject *drawable)
{
    getGroup(MapObjects)->add(drawable);
}

void RenderQueue::remove(DrawableObject *drawable)
{
    for (auto &[priority, group] : m_groups) {
        if (group.remove(drawable))
            return;
    }
}

RenderQueueGroup *RenderQueue::getGroup(int priority)
{
    // An existing group is kept, and std::map never moves its entries, so the pointer holds while
    // the queue lives. PositionMarker and ScreenOverlays are both 120 and share one group.
    return &m_groups.try_emplace(priority, this).first->second;
}

std::vector<DrawableObject *> RenderQueue::getDrawOrder(const Camera &camera) const
{
    std::vector<DrawableObject *> all;
    for (const auto &[priority, group] : m_groups) {
        const auto order = group.getDrawOrder(camera);
        all.insert(all.end(), order.begin(), order.end());
    }
    return all;
}
