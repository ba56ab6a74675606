/*
 * Follows whether a button pressed on the parent widget is held, and calls m_breakOff once when
 * the release will not arrive. While it is held, a second filter on the application also sees
 * popups open. No event is swallowed.
 */
#include "views/DragWatch.h"

#include <QApplication>
#include <QMouseEvent>
#include <QWidget>

DragWatch::DragWatch(QWidget *widget, std::function<void()> breakOff)
    : QObject(widget), m_breakOff(std::move(breakOff))
{
    widget->installEventFilter(this);
}

bool DragWatch::eventFilter(QObject *receiver, QEvent *event)
{
    const QEvent::Type type = event->type();
    const bool isOfButton = type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick
                            || type == QEvent::MouseButtonRelease;
    if (isOfButton && receiver == parent()) {
        // On a release buttons() lacks the button just let go: with two held, the watch ends at
        // the second release.
        setHeld(static_cast<QMouseEvent *>(event)->buttons() != Qt::NoButton);
    } else if (m_isHeld && takesTheRelease(receiver, event)) {
        // Reset first, because the same event can pass both filters and must not call m_breakOff
        // twice.
        setHeld(false);
        m_breakOff();
    }
    return false;
}

bool DragWatch::takesTheRelease(const QObject *receiver, const QEvent *event) const
{
    if (receiver != parent()) {
        return event->type() == QEvent::Show && receiver->isWidgetType()
               && static_cast<const QWidget *>(receiver)->windowType() == Qt::Popup;
    }
    if (event->type() == QEvent::MouseMove) // whoever it was, it has happened already
        return static_cast<const QMouseEvent *>(event)->buttons() == Qt::NoButton;
    return event->type() == QEvent::WindowBlocked || event->type() == QEvent::Hide;
}

/// Only the application hears of a menu.
void DragWatch::setHeld(bool isHeld)
{
    if (std::exchange(m_isHeld, isHeld) == isHeld)
        return;
    if (isHeld)
        qApp->installEventFilter(this);
    else
        qApp->removeEventFilter(this);
}
