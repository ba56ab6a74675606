/*
 * Draws a course in one plot, which is hidden while there is nothing to show. showCourse() removes
 * the old curve, lets showHeights() draw an Animation course and showProgram() the other types,
 * and replots at the end. Both of them attach a new curve and set scales and titles afresh,
 * because the plot still has those of the course before.
 */
#include "training/windows/courses/CoursePreview.h"

#include "training/courses/SLPath.h"
#include "training/plots/BarCurve.h"
#include "training/plots/CurveHeight.h"
#include "training/plots/TimeScaleDraw.h"

#include <QVBoxLayout>
#include <cmath>
#include <qwt_plot.h>

CoursePreview::CoursePreview(QWidget *parent) : QWidget(parent), m_plot(new QwtPlot(this))
{
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(m_plot);
    m_plot->setMinimumSize(240, 140);
    m_plot->setCanvasBackground(palette().base());
    m_plot->hide();
}

void CoursePreview::showCourse(const SLPath *course)
{
    // Detaching also deletes the curves, as the plot's autoDelete is on by default.
    m_plot->detachItems(QwtPlotItem::Rtti_PlotCurve);
    m_plot->setVisible(course && course->getPointCount() > 0);
    // isHidden() and not !isVisible(): the plot also counts as invisible while its window is not
    // shown yet, and must be filled all the same.
    if (m_plot->isHidden())
        return;

    if (course->getCourseType() == CourseType::Animation)
        showHeights(*course);
    else
        showProgram(*course);
    m_plot->replot();
}

void CoursePreview::showProgram(const SLPath &course)
{
    // One quantity is drawn for the whole program: watts if all points have them, else speed if
    // all have it, else pulse.
    const auto [valueOf, title] =
        course.allPointsHaveWatt()    ? std::pair(&SLPathPoint::getWatt, tr("Leistung"))
        : course.allPointsHaveSpeed() ? std::pair(&SLPathPoint::getSpeed, tr("km/h"))
                                      : std::pair(&SLPathPoint::getPulse, tr("Puls"));
    QPolygonF minutes;
    for (int i = 0; i < course.getPointCount(); ++i)
        minutes += QPointF(i, (course.getPoint(i)->*valueOf)());
    // bottom() is the largest value, so a peak of 200 gives a scale up to 250. The 1.0 keeps the
    // scale from shrinking to nothing when all values are 0.
    const double top = std::max(1.0, minutes.boundingRect().bottom() * 1.25);

    auto *bars = new BarCurve(title);
    bars->setBarColor({0x8f, 0xbc, 0xe4});
    bars->setSideColor({0x28, 0x78, 0xc0});
    bars->setValueRange(0, top);
    bars->setSamples(minutes);
    bars->attach(m_plot);

    // Up to 10 minutes have a label each, 11 to 50 one in 5 minutes, 51 to 100 one in 10: for 60
    // it is 5 * (1 + 59 / 50) = 10.
    const int minutesPerLabel = minutes.size() <= 10 ? 1 : 5 * (1 + (minutes.size() - 1) / 50);
    m_plot->setAxisScaleDraw(QwtPlot::xBottom, new TimeScaleDraw({}, "hh:mm"));
    m_plot->setAxisScale(QwtPlot::xBottom, 0, minutes.size() * 60, minutesPerLabel * 60);
    m_plot->setAxisScale(QwtPlot::yLeft, 0, top);
    m_plot->setAxisTitle(QwtPlot::yLeft, title);
}

void CoursePreview::showHeights(const SLPath &course)
{
    // Needs a first point, which showCourse() has made sure of.
    QPolygonF profile;
    double kilometres = 0;
    P2D last = course.getPoint(0)->mapPosition;
    for (int i = 0; i < course.getPointCount(); ++i) {
        const SLPathPoint &point = *course.getPoint(i);
        // Adds the straight distance from the point before: 300 across and 400 up are 500, thus
        // 0.5 km. The first point is measured against itself and adds 0.
        kilometres += std::hypot(point.mapPosition.x - last.x, point.mapPosition.y - last.y) / 1000;
        last = point.mapPosition;
        profile += QPointF(kilometres, point.getHeight());
    }

    auto *heights = new CurveHeight(tr("Höhe in m"));
    heights->setSamples(profile);
    heights->attach(m_plot);

    const QRectF range = profile.boundingRect();
    // Replaces the time labels that a program may have left on this axis.
    m_plot->setAxisScaleDraw(QwtPlot::xBottom, new QwtScaleDraw);
    m_plot->setAxisScale(QwtPlot::xBottom, 0, kilometres);
    // In a QRectF top() is the smallest y. Heights from 120 to 300 give a scale from 70 to 350;
    // from 30 it would begin at 0.
    m_plot->setAxisScale(QwtPlot::yLeft, std::max(0.0, range.top() - 50), range.bottom() + 50);
    m_plot->setAxisTitle(QwtPlot::yLeft, heights->title());
}
