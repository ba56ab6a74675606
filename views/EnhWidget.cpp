/*
 * Lets the base class handle four kinds of event and then reports each by a signal.
 */
#include "views/EnhWidget.h"

#include <QKeyEvent>

EnhWidget::EnhWidget(QWidget *parent, const char *name, Qt::WindowFlags flags)
    : QWidget(parent, flags)
{
    setObjectName(name);
}

void EnhWidget::hideEvent(QHideEvent *event)
{
    QWidget::hideEvent(event);
    emit sigWidgetHide();
}

void EnhWidget::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    emit sigWidgetResize();
}

void EnhWidget::focusInEvent(QFocusEvent *event)
{
    QWidget::focusInEvent(event);
    emit sigWidgetFocus();
}

void EnhWidget::keyPressEvent(QKeyEvent *event)
{
    QWidget::keyPressEvent(event);
    // The event lives only during its delivery, so a receiver must not keep the pointer.
    emit sigWidgetKey(event);
}
