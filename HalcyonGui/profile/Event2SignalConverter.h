#pragma once

#include <QMouseEvent>
#include <QWidget>

/// A surface on which another object draws and follows the mouse. An event lives only as long as
/// its signal is delivered.
class Event2SignalConverter : public QWidget
{
    Q_OBJECT

public:
    explicit Event2SignalConverter(QWidget *parent = nullptr, const char *name = nullptr,
                                   Qt::WindowFlags flags = {})
        : QWidget(parent, flags)
    {
        setObjectName(name);
    }

signals:
    void signalMousePressed(QMouseEvent *event);
    void signalMouseMoved(QMouseEvent *event);
    void signalMouseReleased(QMouseEvent *event);
    void signalPaintEvent(QPaintEvent *event);
    void signalResizeEvent(QResizeEvent *event);

protected:
    void mousePressEvent(QMouseEvent *event) override { emit signalMousePressed(event); }
    void mouseMoveEvent(QMouseEvent *event) override { emit signalMouseMoved(event); }
    void mouseReleaseEvent(QMouseEvent *event) override { emit signalMouseReleased(event); }
    void paintEvent(QPaintEvent *event) override { emit signalPaintEvent(event); }
    void resizeEvent(QResizeEvent *event) override { emit signalResizeEvent(event); }
};
