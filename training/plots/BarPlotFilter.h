#pragma once

#include "training/plots/CanvasFilter.h"

#include <QPointF>
#include <QVector>
#include <array>

class BarCurve;

/// What the two plots of the course editor share: one or two rows of bars, a minute each, and a
/// window of 15 minutes on them. The curves are not owned.
class BarPlotFilter : public CanvasFilter
{
public:
    void setCurve1(BarCurve *curve) { m_curves[0] = curve; }
    void setCurve2(BarCurve *curve) { m_curves[1] = curve; }
    /// These also hand the data to the curve.
    void setData1(const QVector<QPointF> &data) { setData(0, data); }
    void setData2(const QVector<QPointF> &data) { setData(1, data); }
    QVector<QPointF> data1() const { return m_data[0]; }
    QVector<QPointF> data2() const { return m_data[1]; }

protected:
    static constexpr int windowMinutes = 15;

    explicit BarPlotFilter(QwtPlot *plot);

    void setData(int row, const QVector<QPointF> &data);
    int minuteCount() const { return m_data[0].size(); }
    void scaleValueAxis();

    std::array<BarCurve *, 2> m_curves{};
    std::array<QVector<QPointF>, 2> m_data;
    int m_windowStart = 0; ///< minute
    bool m_isDragging = false;
    double m_grabOffset = 0; ///< between what is dragged and the pointer
};
