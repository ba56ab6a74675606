#pragma once

#include <QMouseEvent>
#include <QObject>

/// Tells of the mouse buttons on the header of a list, and keeps the right one from it.
class HeaderEventFilter : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    bool eventFilter(QObject *, QEvent *event) override
    {
        const bool isPress = event->type() == QEvent::MouseButtonPress;
        if (!isPress && event->type() != QEvent::MouseButtonRelease)
            return false;
        const auto *mouse = static_cast<QMouseEvent *>(event);
        if (mouse->button() == Qt::LeftButton)
            emit leftButtonPressed(isPress);
        if (!isPress || mouse->button() != Qt::RightButton)
            return false;
        emit rightButtonPress(mouse->globalPos());
        return true;
    }

signals:
    void rightButtonPress(const QPoint &globalPosition);
    void leftButtonPressed(bool isDown);
};
