/*
 * Keeps a layer's drawables under rising numbers, so that walking the map gives the order in which
 * they came. Adding and removing also maintain the drawable's queue, display and number, and the
 * draw order is worked out afresh from the current priorities and distances.
 */
#include "engine/RenderQueueGroup.h"

#include "engine/DrawableObject.h"
#include "engine/RenderQueue.h"

#include <algorithm>

void RenderQueueGroup::add(DrawableObject *drawable)
{
    // This must come before the new number is set, because the old group finds the drawable by its
    // old number. Adding again to the same group moves it to the end.
    if (drawable->queue)
        drawable->queue->remove(drawable);
    drawable->queue = m_queue;
    drawable->setDisplay(m_queue->getDisplay());
    drawable->numberInQueue = ++m_lastNumber;
    m_drawables.emplace_hint(m_drawables.end(), m_lastNumber, drawable);
}

bool RenderQueueGroup::remove(DrawableObject *drawable)
{
    const auto found = m_drawables.find(drawable->numberInQueue);
    // Each group counts from 1, so another group's drawable can have a number that is used here;
    // only the pointer settles it.
    if (found == m_drawables.end() || found->second != drawable)
        return false;
    m_drawables.erase(found);
    drawable->queue = nullptr;
    drawable->setDisplay(nullptr);
    return true;
}

std::vector<DrawableObject *> RenderQueueGroup::getDrawables() const
{
    std::vector<DrawableObject *> drawables;
    drawables.reserve(m_drawables.size());
    for (const auto &[number, drawable] : m_drawables)
        drawables.push_back(drawable);
    return drawables;
}

std::vector<DrawableObject *> RenderQueueGroup::getDrawOrder(const Camera &camera) const
{
    // Sorted each time: priorities change while the drawables stand here.
    auto order = getDrawables();
    const auto sorted = std::stable_partition(
        order.begin(), order.end(), [](auto *drawable) { return !drawable->depthSorted; });
    std::stable_sort(order.begin(), sorted,
                     [](auto *a, auto *b) { return a->priority < b->priority; });

    // Each distance is computed once, not at every comparison. Equal distances keep the order of
    // coming.
    std::vector<std::pair<double, DrawableObject *>> distances;
    for (auto it = sorted; it != order.end(); ++it)
        distances.emplace_back((*it)->distance(camera), *it);
    std::stable_sort(distances.begin(), distances.end(),
                     [](auto &a, auto &b) { return a.first > b.first; });
    std::transform(distances.begin(), distances.end(), sorted, [](auto &d) { return d.second; });
    return order;
}
