/*
 * Turns four kinds of events of the watched object into signals, sent from within the event
 * filter. With a direct connection the receivers run before the object handles the event itself.
 */
#include "training/plugin/WidgetMoveFilter.h"

#include <QMoveEvent>
#include <QResizeEvent>

WidgetMoveFilter::WidgetMoveFilter(QObject *watched) : QObject(watched)
{
    watched->installEventFilter(this);
}

bool WidgetMoveFilter::eventFilter(QObject *watched, QEvent *event)
{
    switch (event->type()) {
    case QEvent::Move:
        // The event lives only while it is being delivered, so receivers must not keep the
        // pointer.
        emit moved(static_cast<QMoveEvent *>(event));
        emit moved(watched, static_cast<QMoveEvent *>(event));
        break;
    case QEvent::Resize:
        emit resized(static_cast<QResizeEvent *>(event));
        emit resized(watched, static_cast<QResizeEvent *>(event));
        break;
    case QEvent::WindowActivate:
        emit activated(event);
        emit activated(watched, event);
        break;
    case QEvent::WindowDeactivate:
        emit deactivated(event);
        emit deactivated(watched, event);
        break;
    default:
        break;
    }
    return false;
}
