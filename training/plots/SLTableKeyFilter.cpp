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
    const bool isTab = key->key() == Qt::Key_Tab || key->key() == Qt::Key_Backtab;
    const int held = isTab ? int(Qt::Key_Tab) : key->key(); // Shift makes two keys of it
    // A Tab that went down elsewhere, as in a cell that was typed into, has made its move.
    if (isRelease && (!isTab || m_heldKeys.contains(held))) {
        QKeyEvent release(event->type(), key->key(), m_heldKeys.value(held, key->modifiers()));
        if (!key->isAutoRepeat())
            m_heldKeys.remove(held);
        emit keyEvent(&release);
    } else if (!isRelease && !key->isAutoRepeat()) {
        m_heldKeys[held] = key->modifiers();
    }

    // The table would pass Return on to the dialog, and that would close.
    static const QList<int> taken{Qt::Key_Tab,  Qt::Key_Backtab, Qt::Key_Up,
                                  Qt::Key_Down, Qt::Key_Return,  Qt::Key_Enter};

    return isRelease || taken.contains(key->key());
}
