/*
 * Draws the course with the riders' markers on it: a height profile over the distance, or bars
 * over the minutes for power, speed or pulse. prepareCourse() picks the diagram from what the
 * points contain, reads their values into m_series1 and m_series2 and builds the curves from them.
 * The slots for positions and names change the markers and note in m_isDirty whether anything is
 * new. updateScales() then moves the axes to the riders and replots, but returns at once while the
 * flag is unset; new positions appear through it, not through the slots.
 */
#include "training/views/WinVelmontTrainingOverview.h"

#include "training/control/SLTrainingControl.h"
#include "training/courses/SLPath.h"
#include "training/database/SLUser.h"
#include "training/devices/DeviceIds.h"
#include "training/plots/BarCurve.h"
#include "training/plots/CurveHeight.h"
#include "training/plots/PlotPositionMarkerFilter.h"
#include "training/plots/PlotSupport.h"
#include "ui_GUI_VelmontTrainingOverview.h"

#include <cmath>
#include <qwt_plot.h>
#include <qwt_scale_draw.h>
#include <utility>

namespace {

/// The stretch of the course that is shown around the riders.
struct Window
{
    double lead; ///< before the middle of the field
    double back; ///< before the hindmost, when he would be out of sight
    double width;
    double margin; ///< beyond the foremost, when he would be
    double step;
    int minorTicks = 5;

    // Takes the hindmost and the foremost position. In the narrowest distance window, riders at
    // 2.0 and 2.2 get 1.9 to 2.4. At 2.0 and 3.0 the hindmost would be left of the usual start of
    // 2.3, so the range begins at 1.9, and it ends at 3.1 because 2.4 would cut off the foremost.
    QwtInterval around(double first, double last) const
    {
        const double usual = (first + last) / 2 - lead;
        const double lower = std::max(0.0, first < usual ? first - back : usual);
        return {lower, lower + width < last ? last + margin : lower + width};
    }

    void apply(QwtPlot &plot, const QwtInterval &range) const
    {
        // A step moves the riders by far less than a pixel: not worth drawing the axis anew.
        const QwtInterval shown = plot.axisInterval(QwtPlot::xBottom);
        // Both ends must have moved by less than half a pixel for the axis to be left alone. While
        // the shown range starts at 0 it is set anew on each call.
        const double pixel = range.width() / plot.canvas()->width();
        if (shown.minValue() > 0 && std::abs(shown.minValue() - range.minValue()) < pixel / 2
            && std::abs(shown.maxValue() - range.maxValue()) < pixel / 2)
            return;
        plot.setAxisScale(QwtPlot::xBottom, range.minValue(), range.maxValue(), step);
        plot.setAxisMaxMinor(QwtPlot::xBottom, minorTicks);
    }
};

constexpr int windowCount = 8;

constexpr Window distanceWindows[windowCount] = {
    {0.2, 0.1, 0.5, 0.1, 0.1}, {0.3, 0.1, 1.0, 0.1, 0.2}, {0.5, 0.2, 1.5, 0.2, 0.25},
    {1.0, 0.5, 3.0, 0.5, 0.5}, {1.5, 0.5, 4.5, 0.5, 0.5}, {2.0, 0.5, 6.0, 0.5, 0.5},
    {3.0, 1.0, 9.0, 1.0, 1.0}, {4.0, 1.0, 12., 1.0, 1.0},
};

constexpr Window timeWindows[windowCount] = {
    {60, 30, 300, 30, 60, 10},     {120, 60, 600, 30, 120, 20},   {300, 60, 900, 30, 180, 10},
    {300, 60, 1800, 30, 180, 10},  {600, 120, 2700, 30, 300, 10}, {600, 120, 3600, 30, 600, 20},
    {900, 120, 5400, 30, 600, 10}, {900, 120, 7200, 30, 900, 10},
};

struct PowerAxis
{
    int top, step;

    /// Inclines from -10 to 10 span it.
    void fit(BarCurve *inclines) const
    {
        // For a top of 400 the values are 200 and 20: 200 - 10 * 20 is 0, and 200 + 10 * 20 is
        // 400. Diagrams without inclines pass null.
        if (inclines)
            inclines->setValueTransform(top / 2, top / 20);
    }
};

PowerAxis powerAxisFor(double watt)
{
    // The limits belong to the lower axis: 200 watts get a top of 200, 201 get 400, and more than
    // 400 get 600.
    return watt > 400 ? PowerAxis{600, 200} : watt > 200 ? PowerAxis{400, 100} : PowerAxis{200, 50};
}

double highest(const QPolygonF &series)
{
    // In a QRectF the bottom is the greatest y. An empty series gives 0.
    return std::max(0.0, series.boundingRect().bottom());
}

} // namespace

WinVelmontTrainingOverview::WinVelmontTrainingOverview(QWidget *parent, Qt::WindowFlags flags)
    : TrainingWindow(parent, flags)
{
    Ui_GUI_VelmontTrainingOverview ui;
    ui.setupUi(this);
    m_plot = new QwtPlot(this);
    ui.gridLayout->addWidget(m_plot, 0, 0);
    setUpCanvas(*m_plot, {128, 255, 255});
    m_markers = new PlotPositionMarkerFilter(m_plot);

    using Self = WinVelmontTrainingOverview;
    const SLTrainingControl *control = SLTrainingControl::instance();
    connect(control, &SLTrainingControl::onOverviewPosition, this, &Self::setPosition);
    connect(control, &SLTrainingControl::onOverviewPositionName, this, &Self::setPositionName);
    connect(control, &SLTrainingControl::onStatusText, this, &Self::setBigDeviceStatus);
    connect(control, &SLTrainingControl::onCourseChanged, this, &Self::slotCourseChanged);
    connect(control, &SLTrainingControl::onChangeScale, this, &Self::slotChangeScale);
}

WinVelmontTrainingOverview::~WinVelmontTrainingOverview() = default;

void WinVelmontTrainingOverview::renewMoveFilter()
{
    watchFrame();
}

// The course

WinVelmontTrainingOverview::Diagram WinVelmontTrainingOverview::diagramFor(const SLPath &course,
                                                                           int deviceKind)
{
    // First, because the points of a recorded track have a power or a pulse as well.
    if (course.getCourseType() == CourseType::Animation)
        return Diagram::Heights;
    const bool hasIncline = course.allPointsHaveInclination();
    // Power goes before speed and speed before pulse when the points have several. Inclines beside
    // the power are for the cross trainer, and a speed without inclines does not count.
    if (course.allPointsHaveWatt())
        return hasIncline && deviceKind == DeviceKind::CrossTrainer ? Diagram::PowerAndIncline
                                                                    : Diagram::Power;
    if (course.allPointsHaveSpeed() && hasIncline)
        return Diagram::SpeedAndIncline;
    return course.allPointsHavePulse() ? Diagram::Pulse : Diagram::None;
}

void WinVelmontTrainingOverview::prepareCourse(const SLPath *course, int courseType, int deviceKind,
                                               int riderCount, double maxValue, double minValue,
                                               double maxIncline, int minIncline)
{
    // Kept, not copied: slotCourseChanged() reads the course again, so it must live until the next
    // prepareCourse().
    m_course = course;
    m_user = copyOfCurrentUser();
    m_diagram = course ? diagramFor(*course, deviceKind) : Diagram::None;
    m_courseType = courseType;
    m_deviceKind = deviceKind;
    m_riderCount = riderCount;
    m_scaleIndex = 2;
    m_hasGhost = false;
    m_isDirty = true;

    clearCurves(*m_plot);
    m_valueBars = m_inclineBars = nullptr;
    // Needs the diagram, the user, the rider count and the ghost flag set above, and has to run
    // before the curves take the series.
    readCourseValues();
    if (m_diagram == Diagram::Heights)
        showHeightProfile();
    else if (m_diagram != Diagram::None)
        showBars(maxValue, minValue, maxIncline, minIncline);

    for (int slot = 0; slot < PlotPositionMarkerFilter::slotCount; ++slot)
        m_markers->setMarkerPosition(0, slot);
    m_markers->setMarkerCount(riderCount);
    m_markers->setProfile(m_series1);
    m_markers->setBaseline(0);
    m_markers->setLineMode(m_diagram == Diagram::Heights);
    limitFrame();
}

const SLUser *WinVelmontTrainingOverview::riderAtHand() const
{
    // One rider alone, or with his ghost, gets distances and speeds in his own unit; with several
    // riders, or without a user, they stay unconverted. The profile and the markers both ask here,
    // so their units agree.
    return m_riderCount == 1 || m_hasGhost ? m_user.get() : nullptr;
}

void WinVelmontTrainingOverview::readCourseValues()
{
    const SLUser *rider = riderAtHand();
    m_series1.clear();
    m_series2.clear();
    double km = 0;
    // A null course has the diagram None, so the loop does not touch m_course then.
    for (int i = 0; m_diagram != Diagram::None && i < m_course->getPointCount(); ++i) {
        const SLPathPoint &point = *m_course->getPoint(i);
        if (m_diagram == Diagram::Heights) {
            const P2D &from = m_course->getPoint(std::max(0, i - 1))->mapPosition;
            // The map positions count as metres: a step of 300 by 400 adds 0.5 km. The sum stays
            // in km, and just the plotted value is converted. The first point is measured from
            // itself and gets 0.
            km += std::hypot(point.mapPosition.x - from.x, point.mapPosition.y - from.y) / 1000;
            m_series1 << QPointF(rider ? rider->convertDistance(km) : km, point.getHeight());
            continue;
        }
        double value = m_diagram == Diagram::Pulse ? point.getPulse() : point.getWatt();
        if (m_diagram == Diagram::SpeedAndIncline)
            value = rider ? rider->convertSpeed(point.getSpeed()) : point.getSpeed();
        m_series1 << QPointF(i, value);
        m_series2 << QPointF(i, point.getInclination());
    }
}

void WinVelmontTrainingOverview::showBars(double maxValue, double minValue, double maxIncline,
                                          int minIncline)
{
    const bool isPulse = m_diagram == Diagram::Pulse;
    m_valueBars = new BarCurve(isPulse ? "Pulsdiagramm" : "Leistungsdiagramm");
    m_valueBars->setValueRange(isPulse ? m_valueBars->minimum() : minValue,
                               isPulse ? 200 : maxValue);
    m_valueBars->setGradient(true);
    m_valueBars->setSamples(m_series1);
    m_valueBars->attach(m_plot);

    if (m_diagram == Diagram::PowerAndIncline || m_diagram == Diagram::SpeedAndIncline) {
        m_inclineBars = new BarCurve("Steigung");
        m_inclineBars->showAsInclineBeside(*m_valueBars);
        m_inclineBars->setValueRange(minIncline, maxIncline);
        m_inclineBars->setGradient(true);
        m_inclineBars->setSamples(m_series2);
        m_inclineBars->attach(m_plot);
    }

    const bool isInWatts = m_diagram == Diagram::Power && m_deviceKind != DeviceKind::Rower;
    int top = isPulse ? 250 : isInWatts ? 450 : 25;
    if (m_diagram == Diagram::PowerAndIncline) {
        // A highest point of 350 gives the axis up to 400 and, with 50 of headroom, a top of 450.
        const PowerAxis axis = powerAxisFor(std::min(highest(m_series1), maxValue));
        axis.fit(m_inclineBars);
        top = axis.top + 50;
    }
    setTimeLabels(*m_plot);
    showAllMinutes(*m_plot, m_series1.size());
    m_plot->setAxisScale(QwtPlot::yLeft, 0, top);
}

void WinVelmontTrainingOverview::showHeightProfile()
{
    auto *profile = new CurveHeight("Höhenkurve");
    profile->setSamples(m_series1);
    profile->attach(m_plot);
    // Replaces the time labels that an earlier bar diagram may have set; the plot owns the new
    // scale draw.
    m_plot->setAxisScaleDraw(QwtPlot::xBottom, new QwtScaleDraw);
    m_plot->setAxisScale(QwtPlot::xBottom, 0, m_series1.boundingRect().right());
    m_plot->setAxisScale(QwtPlot::yLeft, 0, highest(m_series1));
}

void WinVelmontTrainingOverview::slotCourseChanged()
{
    if (m_valueBars) {
        // Fills both series, so the incline bars below need no reading of their own. A height
        // profile has no bars and keeps its points.
        readCourseValues();
        m_valueBars->setSamples(m_series1);
    }
    if (m_inclineBars)
        m_inclineBars->setSamples(m_series2);
    m_isDirty = true;
    updateScales();
}

// The riders

void WinVelmontTrainingOverview::setPosition(double position, int user)
{
    if (m_diagram == Diagram::Heights && riderAtHand())
        position = riderAtHand()->convertDistance(position);
    m_isDirty |= m_markers->setMarkerPosition(position, user);
}

void WinVelmontTrainingOverview::setPositionName(const QString &name, int user)
{
    m_isDirty |= m_markers->setMarkerName(name, user);
}

void WinVelmontTrainingOverview::setGhost(bool on)
{
    m_hasGhost = on;
    // The ghost counts as a second rider, but m_hasGhost lets riderAtHand() still give the user,
    // so the unit stays the same.
    m_riderCount = on ? 2 : 1;
    m_markers->setMarkerCount(m_riderCount);
    m_markers->setMarkerName({}, 1);
    m_isDirty = true;
}

void WinVelmontTrainingOverview::setBigDeviceStatus(const QString &status)
{
    if (status == m_markers->statusText())
        return;
    m_markers->setStatusText(status);
    m_isDirty = true;
    m_plot->canvas()->update();
}

// The axes

void WinVelmontTrainingOverview::slotChangeScale(bool inOut)
{
    m_scaleIndex = std::clamp(m_scaleIndex + (inOut ? -1 : 1), 0, windowCount - 1);
    m_isDirty = true;
    updateScales();
}

void WinVelmontTrainingOverview::updateScales()
{
    // Reads and clears the flag in one step, so a further call without a change costs no replot.
    if (!std::exchange(m_isDirty, false))
        return;
    const auto [first, last] = m_markers->markerSpan();
    if (m_courseType == CourseType::Animation)
        scaleMapCourse(first, last);
    else
        scaleProgram(first, last);
    m_plot->replot();
}

void WinVelmontTrainingOverview::scaleMapCourse(double first, double last)
{
    const Window &window = distanceWindows[m_scaleIndex];
    const QwtInterval range = window.around(first, last);
    window.apply(*m_plot, range);

    // The range starts from the height of the first point, so it is valid even when no point lies
    // in the window. An empty series gives 0 here.
    const double start = m_series1.value(0).y();
    QwtInterval heights(start, start);
    for (const QPointF &point : std::as_const(m_series1)) {
        if (range.contains(point.x()))
            heights |= point.y();
    }
    // Heights of 300 to 450 give an axis from 200 to 550 with a step of 100; the bottom does not
    // go below 0.
    const double bottom = std::max(0.0, heights.minValue() - 100), top = heights.maxValue() + 100;
    const double span = top - bottom;
    m_plot->setAxisScale(QwtPlot::yLeft, bottom, top, span < 550 ? 100 : span < 2500 ? 500 : 1000);
    // The markers' baseline has to follow the bottom of the axis, which can change as the riders
    // move on.
    m_markers->setBaseline(bottom);
}

void WinVelmontTrainingOverview::scaleProgram(double first, double last)
{
    const bool isPower = m_diagram == Diagram::Power || m_diagram == Diagram::PowerAndIncline;
    // slotCourseChanged() may have brought new powers, so axis and inclines are fitted again: when
    // the highest rises from 190 to 250, the top goes from 200 to 400. Without power the axis is
    // the lowest one.
    const PowerAxis axis = powerAxisFor(isPower ? highest(m_series1) : 0);
    if (isPower)
        axis.fit(m_inclineBars);
    if (m_courseType == CourseType::Running || m_courseType == CourseType::Walking
        || m_diagram == Diagram::SpeedAndIncline || (isPower && m_deviceKind == DeviceKind::Rower))
        m_plot->setAxisScale(QwtPlot::yLeft, 0, 25, 5);
    else
        m_plot->setAxisScale(QwtPlot::yLeft, 0, axis.top, axis.step);

    // Without points there is no stretch to follow, and the axis gets a fixed range from 0 to 1.
    const Window nothing{0, 0, 1, 0, 0.1};
    if (m_series1.isEmpty())
        nothing.apply(*m_plot, {0, 1});
    else
        timeWindows[m_scaleIndex].apply(*m_plot, timeWindows[m_scaleIndex].around(first, last));
}
