/*
 * Keeps the samples of both rows, passes them to the curves that are set, and fits the value axis
 * to the larger maximum.
 */
#include "training/plots/BarPlotFilter.h"

#include "training/plots/BarCurve.h"

#include <qwt_plot.h>

BarPlotFilter::BarPlotFilter(QwtPlot *plot) : CanvasFilter(plot)
{
    trackMouse();
}

void BarPlotFilter::setData(int row, const QVector<QPointF> &data)
{
    m_data[row] = data;
    if (m_curves[row])
        m_curves[row]->setSamples(data);
}

void BarPlotFilter::scaleValueAxis()
{
    double top = m_curves[0] ? m_curves[0]->maximum() : 100;
    if (m_curves[1])
        top = std::max(top, m_curves[1]->maximum());
    // A third is left free above: a maximum of 300 gives 400.
    plot().setAxisScale(QwtPlot::yLeft, 0, top + top / 3);
}
