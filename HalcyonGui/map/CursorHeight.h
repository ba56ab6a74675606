#pragma once

#include <QPoint>
#include <mutex>
#include <optional>

/// The height of the ground under the mouse pointer of the 2D map. The window tells where the
/// pointer is and shows the height once it is known; a worker thread looks it up. Any thread.
class CursorHeight
{
public:
    void setPosition(const QPoint &grid);
    /// Metres at the position; none while it has not been looked up, or can't be told.
    std::optional<int> getHeight() const;

    /// The position whose height is wanted. Whoever gets one answers it, be it with none; there is
    /// no other until then.
    std::optional<QPoint> takeRequest();
    void answer(std::optional<int> height);

private:
    mutable std::mutex m_mutex;
    QPoint m_position;
    QPoint m_lookedUp; ///< the position that m_height belongs to
    std::optional<int> m_height;
    bool m_isBusy = false;
};
