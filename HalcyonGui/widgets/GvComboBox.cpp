/*
 * Announces the popup before it opens, and keeps input from an empty box; its keys go on to the
 * parent.
 */
#include "HalcyonGui/widgets/GvComboBox.h"

#include <QKeyEvent>

void GvComboBox::showPopup()
{
    emit sigPopup();
    QComboBox::showPopup();
}

void GvComboBox::mousePressEvent(QMouseEvent *event)
{
    if (count() > 0)
        QComboBox::mousePressEvent(event);
}

void GvComboBox::keyPressEvent(QKeyEvent *event)
{
    if (count() > 0)
        QComboBox::keyPressEvent(event);
    else
        event->ignore();
}
