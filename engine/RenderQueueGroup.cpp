#include "engine/RenderQueueGroup.h"

#include "engine/DrawableObject.h"
#include "engine/RenderQueue.h"

#include <algorithm>

void RenderQueueGroup::add(DrawableObject *drawable)
{
    if (drawable->queue)
        drawable->queue->remove(drawable);
    drawable->queue = m_queue;
    drawable->setDisplay(m_queue->getDisplay());
    m_drawables.push_back(drawable);
}

bool RenderQueueGroup::remove(DrawableObject *drawable)
{
    // From the end, where the objects of a project that is closed leave.
    const auto found = std::find(m_drawables.rbegin(), m_drawables.rend(), drawable);
    if (found == m_drawables.rend())
        return false;
    m_drawables.erase(std::prev(found.base()));
    drawable->queue = nullptr;
    drawable->setDisplay(nullptr);
    return true;
}

std::vector<DrawableObject *> RenderQueueGroup::getDrawOrder(const Camera &camera) const
{
    // Sorted each time: priorities change while the drawables stand here.
    auto order = m_drawables;
    const auto sorted = std::stable_partition(
        order.begin(), order.end(), [](auto *drawable) { return !drawable->depthSorted; });
    std::stable_sort(order.begin(), sorted,
                     [](auto *a, auto *b) { return a->priority < b->priority; });

    std::vector<std::pair<double, DrawableObject *>> distances;
    for (auto it = sorted; it != order.end(); ++it)
        distances.emplace_back((*it)->distance(camera), *it);
    std::stable_sort(distances.begin(), distances.end(),
                     [](auto &a, auto &b) { return a.first > b.first; });
    std::transform(distances.begin(), distances.end(), sorted, [](auto &d) { return d.second; });
    return order;
}
