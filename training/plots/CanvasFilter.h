#pragma once

#include <QObject>

class QMouseEvent;
class QPainter;
class QwtPlot;

/// Watches the canvas of a plot, whose child it is: it can paint over the canvas and follow the
/// mouse on it. The canvas gets its events all the same.
class CanvasFilter : public QObject
{
public:
    bool eventFilter(QObject *watched, QEvent *event) override;

protected:
    explicit CanvasFilter(QwtPlot *plot);

    virtual void paintOverlay(QPainter &) {}
    virtual void mousePressed(const QMouseEvent &) {}
    virtual void mouseMoved(const QMouseEvent &) {}
    virtual void mouseReleased(const QMouseEvent &) {}

    QwtPlot &plot() const { return *m_plot; }
    /// Shows a hand, and reports moves also while no button is down.
    void trackMouse();
    /// From the axes' values to the canvas and back.
    QPoint toPixel(const QPointF &values) const;
    QPointF toValues(const QPoint &pixel) const;

private:
    QwtPlot *m_plot;
};
