/*
 * Watches the events of the whole application and turns a move of files from another program into
 * a copy.
 */
#include "HalcyonGui/widgets/FileDropGuard.h"

#include <QCoreApplication>
#include <QDropEvent>
#include <QMimeData>

FileDropGuard::FileDropGuard(QObject *parent) : QObject(parent)
{
    qApp->installEventFilter(this);
}

bool FileDropGuard::eventFilter(QObject *watched, QEvent *event)
{
    const QEvent::Type type = event->type();
    const bool isDrag =
        type == QEvent::DragEnter || type == QEvent::DragMove || type == QEvent::Drop;
    if (!isDrag || !watched->isWindowType())
        return false;
    auto &drag = static_cast<QDropEvent &>(*event);
    // A drag that began in this application has a source and keeps its action.
    if (drag.source() || !drag.mimeData()->hasUrls())
        return false;

    // Delivered by hand, so that the answer can be corrected afterwards; returning true prevents a
    // second delivery.
    watched->event(event); // the window asks the widget under the pointer
    if (drag.dropAction() == Qt::MoveAction) {
        const bool mayCopy = drag.possibleActions() & Qt::CopyAction;
        drag.setDropAction(mayCopy ? Qt::CopyAction : Qt::IgnoreAction);
        drag.setAccepted(mayCopy && drag.isAccepted());
    }
    return true;
}
