#pragma once

#include "training/plots/BarPlotFilter.h"

/// The editor's view of the whole course. A red line marks the minutes that the other plot shows;
/// dragging moves it.
class OverviewPlotEventFilter : public BarPlotFilter
{
    Q_OBJECT

public:
    explicit OverviewPlotEventFilter(QwtPlot *plot) : BarPlotFilter(plot) {}

    /// Moves the window as little as it takes to hold that minute.
    void showPoint(int index);
    void rescale();

public slots:
    void dataUpdated();

signals:
    void selectionChanged(int selPoint); ///< the first minute of the window

private:
    void paintOverlay(QPainter &painter) override;
    void mousePressed(const QMouseEvent &event) override;
    void mouseMoved(const QMouseEvent &event) override;
    void mouseReleased(const QMouseEvent &event) override;
    void moveWindow(int start);
};
