#pragma once

#include <QString>
#include <qwt_scale_map.h>

class QColor;
class QwtPlot;

/// What the module's plots have in common.

/// The nearest pixel, halves upward.
int pixelOf(const QwtScaleMap &map, double value);

/// Gives the canvas its colour and a dashed grid.
void setUpCanvas(QwtPlot &plot, const QColor &background);

/// The colour of a curve, darkened where small letters could not be read in it.
QColor textColorFor(const QColor &curveColor);

/// Labels the bottom axis with times of that format.
void setTimeLabels(QwtPlot &plot, const QString &format = "hh:mm");

/// Lets the bottom axis show a whole program.
void showAllMinutes(QwtPlot &plot, int minutes);

/// Deletes all curves; the grid stays.
void clearCurves(QwtPlot &plot);
