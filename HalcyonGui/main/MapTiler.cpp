/*
 * Fits both map windows into the workspace and tells the program's placing from the user's: put
 * notes the geometry it gave, and takeUpMove adopts a different one as the new place. A resize of
 * the viewport refits the windows through fitToArea. A minimised or maximised window keeps its
 * place on record and returns to it through takeBack.
 */
#include "HalcyonGui/main/MapTiler.h"

#include "HalcyonGui/main/WindowState.h"
#include "platform/ScreenPlace.h"

#include <QMdiArea>
#include <QMdiSubWindow>
#include <QWindowStateChangeEvent>

#include <algorithm>

namespace {

// Splits the longer side; a square is split side by side. The second half takes the odd pixel: a
// width of 1001 gives 500 and 501.
std::array<QRect, 2> halvesOf(const QRect &area)
{
    QRect first = area, second = area;
    if (area.width() >= area.height()) {
        first.setWidth(area.width() / 2);
        second.setLeft(first.right() + 1);
    } else {
        first.setHeight(area.height() / 2);
        second.setTop(first.bottom() + 1);
    }
    return {first, second};
}

/// How far \a place reaches over the left and the lower edge of \a room. Over the right one it
/// would hide its buttons.
QMargins overhangOf(const QRect &place, const QRect &room)
{
    // With a room from 0 to 599, a left edge at -30 gives a left margin of 30, and a bottom at 620
    // a lower one of 21.
    return {std::max(0, room.left() - place.left()), 0, 0,
            std::max(0, place.bottom() - room.bottom())};
}

} // namespace

// m_room is initialised from m_area, so m_area must stay declared before it.
MapTiler::MapTiler(QMdiArea *workspace, QMdiSubWindow *first, QMdiSubWindow *second)
    : QObject(workspace), m_area(workspace->viewport()), m_room(m_area->rect())
{
    m_maps[0].frame = first;
    m_maps[1].frame = second;
    m_area->installEventFilter(this);
    for (const Map &map : m_maps)
        map.frame->installEventFilter(this);
    share();
}

void MapTiler::share()
{
    const auto halves = halvesOf(m_room);
    for (size_t i = 0; i < m_maps.size(); ++i)
        setPlace(m_maps[i].frame, halves[i]);
}

MapTiler::Map &MapTiler::mapOf(const QObject *frame)
{
    return m_maps[frame == m_maps[0].frame ? 0 : 1];
}

QRect MapTiler::getPlace(const QMdiSubWindow *frame)
{
    takeUpMove(mapOf(frame));
    return mapOf(frame).place;
}

void MapTiler::setPlace(const QMdiSubWindow *frame, const QRect &place)
{
    mapOf(frame).place = place;
    mapOf(frame).overhang = {};
    put(mapOf(frame));
}

void MapTiler::put(Map &map)
{
    map.isThere = WindowState::isNormal(map.frame->windowState());
    if (!map.isThere)
        return;
    map.frame->setGeometry(fitInto(m_room + map.overhang, map.place));
    // Read back, not copied from the request: the frame may have kept to its minimum size, and
    // that must not pass for a move by the user.
    map.given = map.frame->geometry();
}

void MapTiler::takeUpMove(Map &map)
{
    if (!map.isThere || map.frame->geometry() == map.given)
        return;
    map.place = map.given = map.frame->geometry();
    map.overhang = overhangOf(map.place, m_room);
}

void MapTiler::fitToArea()
{
    // Fetched before m_room changes, since an overhang is measured against the room in which the
    // user moved the window.
    const std::array<QRect, 2> places{getPlace(m_maps[0].frame), getPlace(m_maps[1].frame)};
    m_room = m_area->rect();
    // Places that are exactly the halves of their common rectangle are still shared, so the new
    // room is halved afresh.
    if (places == halvesOf(places[0] | places[1]))
        return share();
    for (Map &map : m_maps) {
        if (map.isThere)
            put(map);
    }
}

void MapTiler::takeBack()
{
    for (Map &map : m_maps) {
        if (!map.isThere)
            put(map);
    }
}

bool MapTiler::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == m_area) {
        if (event->type() == QEvent::Resize)
            fitToArea();
        return false;
    }

    Map &map = mapOf(watched);
    if (event->type() == QEvent::WindowStateChange) {
        takeUpMove(map);
        // This can only clear the flag; put alone sets it again. Until then takeUpMove ignores
        // geometries that the workspace sets on the way back.
        map.isThere &= WindowState::isNormal(map.frame->windowState());
        // Not at once: the workspace may go on to restore the one and maximise the other, and gives
        // each its old geometry last.
        if (!map.isThere)
            QMetaObject::invokeMethod(this, &MapTiler::takeBack, Qt::QueuedConnection);
    } else if (event->type() == QEvent::Show && map.frame->isMaximized()) {
        map.frame->setGeometry(m_area->rect()); // it may have changed while it was closed
    }
    return false;
}
