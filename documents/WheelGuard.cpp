#include "documents/WheelGuard.h"

#include <QAbstractScrollArea>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QScrollBar>
#include <QTabBar>

namespace {

bool wouldChange(const QWidget *control)
{
    return qobject_cast<const QAbstractSpinBox *>(control)
           || qobject_cast<const QComboBox *>(control) || qobject_cast<const QTabBar *>(control)
           || (qobject_cast<const QAbstractSlider *>(control)
               && !qobject_cast<const QScrollBar *>(control));
}

} // namespace

/// Controls may come into the area at any time, so the whole program's events are looked through.
WheelGuard::WheelGuard(QAbstractScrollArea *area) : QObject(area), m_area(area)
{
    qApp->installEventFilter(this);
}

bool WheelGuard::eventFilter(QObject *watched, QEvent *event)
{
    const bool isWheel = event->type() == QEvent::Wheel;
    if ((!isWheel && event->type() != QEvent::Show) || !watched->isWidgetType())
        return false;
    auto *control = static_cast<QWidget *>(watched);
    if (control == m_area || !m_area->isAncestorOf(control))
        return false;
    if (isWheel && wouldChange(control)) {
        event->ignore(); // it goes on to the parents
        return true;
    }
    if (control->focusPolicy() == Qt::WheelFocus) // the next key would be for the control
        control->setFocusPolicy(Qt::StrongFocus);
    return false;
}
