#pragma once

#include "training/plots/BarPlotFilter.h"

/// Editing bars with the mouse: the group under the pointer is selected, dragging sets its value,
/// and letting go at the end of the course makes that longer or shorter. Curves count from 1.
class EditPlotEventFilter : public BarPlotFilter
{
    Q_OBJECT

public:
    explicit EditPlotEventFilter(QwtPlot *plot) : BarPlotFilter(plot) {}

    void setGroupSize(int bars) { m_groupSize = std::max(1, bars); }
    /// The course grows and shrinks by so many bars.
    void setGrowBlock(int bars) { m_growBlock = std::max(1, bars); }
    /// Negative: no limit.
    void setMinimumLength(int bars) { m_minimumLength = bars; }
    void setMaximumLength(int bars) { m_maximumLength = bars; }

    /// Replots, and emits nothing.
    void selectBar(int index, int curve);
    void rescale();

public slots:
    void selectionChanged(int selPoint); ///< the first minute to show

signals:
    void dataUpdated();
    /// One bar has changed or was added; curve 0 is both. \a local is always false.
    void dataUpdated(int point, int curve, bool local);
    void selectedBarChanged(int bar, int curve);

private:
    void mousePressed(const QMouseEvent &event) override;
    void mouseMoved(const QMouseEvent &event) override;
    void mouseReleased(const QMouseEvent &event) override;

    void select(int index, int curve);
    BarCurve *selectedCurve() const; ///< null unless one of its bars is selected
    double valueUnder(const QPoint &pixel) const;
    void hover(double x);
    void drag(const QPoint &pixel);
    void resize(int count);

    int m_groupSize = 1, m_growBlock = 1;
    int m_minimumLength = -1, m_maximumLength = -1;
    int m_selectedBar = -1, m_selectedCurve = 0;
};
