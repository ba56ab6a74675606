#include "training/plots/SLTableKeyFilter.h"

#include <QKeyEvent>

SLTableKeyFilter::SLTableKeyFilter(QObject *table) : QObject(table)
{
    table->installEventFilter(this);
}

bool SLTableKeyFilter::eventFilter(QObject *watched, QEvent *event)
{
    const bool isRelease = event->type() == QEvent::KeyRelease;
    if (watched != parent() || (!isRelease && event->type() != QEvent::KeyPress))
        return false;
    auto *key = static_cast<QKeyEvent *>(event);
    if (isRelease)
        emit keyEvent(key);

    // The table would pass Return on to the dialog, and that would close.
    static const QList<int> taken{Qt::Key_Tab,  Qt::Key_Backtab, Qt::Key_Up,
                                  Qt::Key_Down, Qt::Key_Return,  Qt::Key_Enter};

    return isRelease || taken.contains(key->key());
}
