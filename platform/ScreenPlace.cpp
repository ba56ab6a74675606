#include "platform/ScreenPlace.h"

#include <QGuiApplication>
#include <QScreen>

QRect fitToScreen(QRect place)
{
    QRegion outside(place);
    for (const QScreen *screen : QGuiApplication::screens())
        outside -= screen->availableGeometry();
    if (outside.isEmpty())
        return place;

    constexpr QMargins frame(4, 36, 4, 6); // a window manager tells its own only later
    const QScreen *screen = QGuiApplication::screenAt(place.center());
    const QRect room =
        (screen ? screen : QGuiApplication::primaryScreen())->availableGeometry() - frame;
    place.setSize(place.size().boundedTo(room.size()));
    place.moveTo(qBound(room.left(), place.left(), room.right() + 1 - place.width()),
                 qBound(room.top(), place.top(), room.bottom() + 1 - place.height()));
    return place;
}
