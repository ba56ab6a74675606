#include "HalcyonGui/map/CursorHeight.h"

void CursorHeight::setPosition(const QPoint &grid)
{
    const std::lock_guard lock(m_mutex);
    m_position = grid;
}

std::optional<int> CursorHeight::getHeight() const
{
    const std::lock_guard lock(m_mutex);
    return m_lookedUp == m_position ? m_height : std::nullopt;
}

std::optional<QPoint> CursorHeight::takeRequest()
{
    const std::lock_guard lock(m_mutex);
    const bool isKnown = m_height && m_lookedUp == m_position;
    if (m_isBusy || isKnown || m_position.x() <= 0)
        return std::nullopt;
    m_isBusy = true;
    m_height.reset();
    m_lookedUp = m_position;
    return m_position;
}

void CursorHeight::answer(std::optional<int> height)
{
    const std::lock_guard lock(m_mutex);
    m_height = height;
    m_isBusy = false;
}
