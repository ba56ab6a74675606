/*
 * Helpers that the plots share, for turning scale values into pixels and for setting up canvas,
 * axis and curves.
 */
#include "training/plots/PlotSupport.h"

#include "training/plots/TimeScaleDraw.h"

#include <algorithm>
#include <cmath>
#include <qwt_plot.h>
#include <qwt_plot_grid.h>

int pixelOf(const QwtScaleMap &map, double value)
{
    const double far = 1e6; // beyond every screen, well within an int
    // Adding a half before rounding down sends 2.5 to 3 and -2.5 to -2. NaN and huge values are
    // caught below, because converting them to int is undefined.
    const double pixel = std::floor(map.transform(value) + 0.5);
    return std::isnan(pixel) ? 0 : int(std::clamp(pixel, -far, far));
}

void setUpCanvas(QwtPlot &plot, const QColor &background)
{
    plot.setCanvasBackground(background);
    // The plot deletes its attached items, so nothing else has to own the grid.
    auto *grid = new QwtPlotGrid;
    grid->setPen(background.darker(150), 0, Qt::DashLine);
    grid->attach(&plot);
}

QColor textColorFor(const QColor &curveColor)
{
    return curveColor.green() > 200 ? curveColor.darker(180) : curveColor;
}

void setTimeLabels(QwtPlot &plot, const QString &format)
{
    plot.setAxisScaleDraw(QwtPlot::xBottom, new TimeScaleDraw({}, format));
}

void showAllMinutes(QwtPlot &plot, int minutes)
{
    const int seconds = 60 * minutes;
    // Longer programs get wider steps: 30 minutes are 1800 seconds and get a tick every 300.
    const int step = seconds > 5400 ? 1200 : seconds > 2400 ? 600 : seconds > 600 ? 300 : 60;
    plot.setAxisScale(QwtPlot::xBottom, 0, seconds, step);
}

void clearCurves(QwtPlot &plot)
{
    plot.detachItems(QwtPlotItem::Rtti_PlotCurve);
}
