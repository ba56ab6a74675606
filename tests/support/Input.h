/*
 * Builds mouse, wheel and key events and sends them straight to a widget, without the window
 * system. sendEvent() returns after the handlers have run, so a test can check the result at once.
 * A click is a drag that goes nowhere, and a drag is a series of calls to mouse().
 */
#pragma once

#include <QCoreApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QWheelEvent>
#include <QWidget>

/// What a user does with mouse and keys, sent to a widget.
namespace Input {

inline void mouse(QWidget *widget, QEvent::Type type, QPoint position,
                  Qt::KeyboardModifiers modifiers = {}, Qt::MouseButton button = Qt::LeftButton)
{
    const bool isMove = type == QEvent::MouseMove;
    const bool isHeld = type != QEvent::MouseButtonRelease;
    // An event names the button that changed and those still down: left and left for a press, none
    // and left for a move, left and none for a release.
    QMouseEvent event(type, position, widget->mapToGlobal(position), isMove ? Qt::NoButton : button,
                      isHeld ? button : Qt::NoButton, modifiers);
    QCoreApplication::sendEvent(widget, &event);
}

inline void drag(QWidget *widget, QPoint from, QPoint to, Qt::KeyboardModifiers modifiers = {},
                 Qt::MouseButton button = Qt::LeftButton)
{
    mouse(widget, QEvent::MouseButtonPress, from, modifiers, button);
    // A click must not contain a move, which a widget could take for the start of a drag.
    if (to != from)
        mouse(widget, QEvent::MouseMove, to, modifiers, button);
    mouse(widget, QEvent::MouseButtonRelease, to, modifiers, button);
}

inline void click(QWidget *widget, QPoint position, Qt::KeyboardModifiers modifiers = {})
{
    drag(widget, position, position, modifiers);
}

inline void wheel(QWidget *widget)
{
    const QPoint middle = widget->rect().center();
    // 120 is one notch of a usual wheel, turned away from the user.
    QWheelEvent event(middle, widget->mapToGlobal(middle), {}, {0, 120}, Qt::NoButton, {},
                      Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(widget, &event);
}

/// False when the widget leaves the key to its parents.
inline bool key(QWidget *widget, int key, Qt::KeyboardModifiers modifiers = {})
{
    QKeyEvent event(QEvent::KeyPress, key, modifiers);
    QCoreApplication::sendEvent(widget, &event);
    return event.isAccepted();
}

} // namespace Input
