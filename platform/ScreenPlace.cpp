#include "platform/ScreenPlace.h"

#include <QGuiApplication>
#include <QScreen>
#include <QWindow>
#include <algorithm>

namespace {

/// What the window manager puts around every window, as far as it has told already: it does so when
/// the first one is there, and a maximised one may have less.
QMargins findFrame(QMargins least)
{
    for (const QWindow *window : QGuiApplication::topLevelWindows()) {
        if (!window->isVisible())
            continue;
        const QMargins frame = window->frameMargins();
        least = {std::max(least.left(), frame.left()), std::max(least.top(), frame.top()),
                 std::max(least.right(), frame.right()), std::max(least.bottom(), frame.bottom())};
    }
    return least;
}

} // namespace

QRect fitInto(const QRect &room, QRect place)
{
    place.setSize(place.size().boundedTo(room.size()));
    place.moveTo(qBound(room.left(), place.left(), room.right() + 1 - place.width()),
                 qBound(room.top(), place.top(), room.bottom() + 1 - place.height()));
    return place;
}

QRect fitToScreen(QRect place)
{
    // A place where a thin title bar fits is left as it is: moved by a guess, a window at the upper
    // edge would come up a little lower each time.
    QRegion outside(place + findFrame({0, 16, 0, 0}));
    for (const QScreen *screen : QGuiApplication::screens())
        outside -= screen->availableGeometry();
    if (outside.isEmpty())
        return place;

    const QScreen *screen = QGuiApplication::screenAt(place.center());
    const QRect room = (screen ? screen : QGuiApplication::primaryScreen())->availableGeometry()
                       - findFrame({4, 36, 4, 6});
    return fitInto(room, place);
}
