/*
 * Draws the values of a ride as curves in a Qwt plot whose left axis has the units of the main
 * channel. prepareTraining() has to come first: it picks the channels for the device, and toAxis()
 * then scales samples, bands and comparison curves by them. Samples come one by one through
 * setDataPoint() or in bulk through showTrainingData(), and both use append(). A value is scaled
 * when it is stored, so a later change of channels does not move what is already drawn.
 * m_latestTime and m_scaleIndex decide which stretch of time replot() shows.
 */
#include "training/views/WinVelmontTraining.h"

#include "training/control/SLTrainingControl.h"
#include "training/courses/SLPath.h"
#include "training/database/SLTraining.h"
#include "training/database/SLUser.h"
#include "training/devices/DeviceBase.h"
#include "training/evaluation/WinVelmontRecovery.h"
#include "training/plots/PlotSupport.h"
#include "training/plots/PlotXMarker.h"
#include "training/plots/SLTrainingPlotFilter.h"
#include "training/plots/SLTrainingScaleDraw.h"
#include "training/plots/TimeCurve.h"
#include "training/plots/WideCurve.h"
#include "ui_GUI_VelmontTraining.h"

#include <QVBoxLayout>
#include <qwt_plot.h>
#include <qwt_scale_widget.h>

namespace {

constexpr int rateChannel = 1, pulseChannel = 2;
constexpr Qt::GlobalColor channelColors[] = {Qt::green, Qt::blue, Qt::red, Qt::darkMagenta};

/// In seconds. The plot begins to scroll when the ride is longer than the lead.
struct TimeWindow
{
    int lead, width, step, minorTicks;
};

// From narrow to wide. Each lead is shorter than its width, which leaves free room to the right of
// the latest sample once the plot scrolls.
constexpr TimeWindow timeWindows[] = {
    {240, 300, 60, 10},    {540, 600, 120, 20},   {840, 900, 180, 10},   {1680, 1800, 180, 10},
    {2580, 2700, 300, 10}, {3300, 3600, 600, 20}, {5100, 5400, 600, 10}, {6600, 7200, 900, 10},
};

template <class Painted>
void giveChannelColors(Painted &painted)
{
    painted.setColor1(channelColors[0]);
    painted.setColor2(channelColors[1]);
    painted.setColor3(channelColors[2]);
    painted.setColor4(channelColors[3]);
}

WideCurve *attachAid(QwtPlot *plot, const char *title, int style, const QColor &color)
{
    auto *aid = new WideCurve(title);
    aid->setStyle(style);
    aid->setColor(color);
    aid->setSlotWidth(60);
    aid->hide();
    aid->attach(plot);
    return aid;
}

} // namespace

WinVelmontTraining::WinVelmontTraining(QWidget *parent, Qt::WindowFlags flags)
    : TrainingWindow(parent, flags)
{
    Ui_GUI_VelmontTraining ui;
    ui.setupUi(this);
    m_plot = new QwtPlot(ui.frametraining);
    auto *layout = new QVBoxLayout(ui.frametraining);
    layout->setContentsMargins({});
    layout->addWidget(m_plot);
    setUpCanvas(*m_plot, {255, 255, 198});
    QFont font = m_plot->axisFont(QwtPlot::yLeft);
    font.setPointSize(8);
    m_plot->setAxisFont(QwtPlot::yLeft, font);
    m_plot->setAxisFont(QwtPlot::xBottom, font);
    m_plot->canvas()->setFont(font);
    setTimeLabels(*m_plot);

    // From back to front.
    const QColor pulseBand(255, 234, 207);
    m_targetPulseCourse = attachAid(m_plot, "ZielPuls", WideCurve::BandPerPoint, pulseBand);
    m_rpmBand = attachAid(m_plot, "RPM", WideCurve::Band, {234, 234, 227});
    m_targetPulseBand = attachAid(m_plot, "TargetPuls", WideCurve::Band, pulseBand);
    m_maxPulse = attachAid(m_plot, "MaxPulse", WideCurve::Line, Qt::black);
    m_comparison = new TimeCurve(QColor(255, 127, 112), "Vergleichskurve");
    m_comparison->attach(m_plot);
    for (size_t k = 0; k < m_curves.size(); ++k) {
        m_curves[k] = new TimeCurve(QPen(channelColors[k], 2));
        m_curves[k]->attach(m_plot);
    }

    m_legend = new SLTrainingPlotFilter(m_plot);
    giveChannelColors(*m_legend);
    connect(m_legend, &SLTrainingPlotFilter::activScaleChanged, this,
            &WinVelmontTraining::activScaleChanged);
    m_recovery = new WinVelmontRecovery(this);

    const SLTrainingControl *control = SLTrainingControl::instance();
    connect(control, &SLTrainingControl::onDataPoint, this,
            qOverload<double, double, double, double, double>(&WinVelmontTraining::setDataPoint));
    connect(control, &SLTrainingControl::onChangeScale, this, &WinVelmontTraining::slotChangeScale);
    connect(control, &SLTrainingControl::onRecovery, this, &WinVelmontTraining::slotRunRecovery);
}

WinVelmontTraining::~WinVelmontTraining() = default;

// Setting up

void WinVelmontTraining::prepareTraining(DeviceBase *device)
{
    m_rider = copyOfCurrentUser();
    // Without a device the channels of the last training stay in use, or the defaults of Channel
    // at first.
    if (device)
        setUpChannels(*device);
    setUpLegendAndAxes();

    for (WideCurve *aid : {m_targetPulseCourse, m_rpmBand, m_targetPulseBand, m_maxPulse})
        aid->hide();
    m_comparison->hide();
    for (TimeCurve *curve : m_curves)
        curve->clear();
    // Deleting a plot item also detaches it. The list must be emptied with it, so that
    // setCoolDownMarkerEnd() finds no dangling pointer.
    qDeleteAll(m_coolDownMarkers);
    m_coolDownMarkers.clear();
    // Needed before the replot, or the time axis would still start where the last ride ended and
    // append() would push new samples to that time.
    m_latestTime = 0;
    m_scaleIndex = 2;
    replot();

    show();
    watchFrame();
    limitFrame();
}

void WinVelmontTraining::setUpChannels(DeviceBase &device)
{
    const Channel power{tr("Power"), tr("W"), 0, int(device.getMaxValue())};
    const Channel rate{tr("RPM"), tr("1/min")};
    const Channel pulse{tr("Puls"), tr("1/min")};
    const bool usesMiles = m_rider && m_rider->getRouteUnit() == 1;

    switch (device.getDeviceType()) {
    case DeviceKind::Ergometer:
        m_channels = {power, rate, pulse};
        break;
    case DeviceKind::Rower:
        m_channels = {Channel{tr("Brake"), {}, 0, 20}, Channel{tr("SPM"), tr("1/min")}, pulse};
        break;
    case DeviceKind::Treadmill:
        m_channels = {Channel{tr("Speed"), usesMiles ? tr("Meilen/h") : tr("km/h"), 0, 20},
                      Channel{tr("Steigung"), tr("%"), 0, 20}, pulse};
        break;
    case DeviceKind::CrossTrainer:
        // The incline may begin below zero, so its offset lifts the minimum to the foot of the
        // axis: with -10 to 10 the offset is 10, and -10 is drawn at 0.
        m_channels = {power, rate, pulse,
                      Channel{tr("Steigung"), tr("%"), int(device.getMinIncline()),
                              int(device.getMaxIncline()), -int(device.getMinIncline())}};
        break;
    default:
        return;
    }
    // Reached for the four known kinds; an unknown one returns above and leaves channels, kind and
    // main channel as they were.
    m_deviceKind = device.getDeviceType();
    m_hasFourthChannel = m_deviceKind == DeviceKind::CrossTrainer;
    // Ergometer and cross trainer take the top of the axis from the power, the other two from the
    // pulse, whose maximum is 200.
    m_mainChannel = m_hasFourthChannel || m_deviceKind == DeviceKind::Ergometer ? 0 : pulseChannel;
}

void WinVelmontTraining::setUpLegendAndAxes()
{
    const auto label = [](const Channel &channel) {
        return QString("%1: %2..%3 %4")
            .arg(channel.title, QString::number(channel.minimum), QString::number(channel.maximum),
                 channel.unit);
    };
    const auto &[first, second, third, fourth] = m_channels;
    m_legend->setLabel1(label(first));
    m_legend->setLabel2(label(second));
    m_legend->setLabel3(label(third));
    m_legend->setLabel4(label(fourth));
    m_legend->setFourthScaleVisible(m_hasFourthChannel);
    m_legend->setActiveScale(1);

    // The plot takes ownership and deletes the scale draw it had, so m_scaleDraw must be replaced
    // together with it.
    m_scaleDraw = new SLTrainingScaleDraw;
    giveChannelColors(*m_scaleDraw);
    m_scaleDraw->setActiveScale(1);
    m_scaleDraw->setTopValues(first.maximum, second.maximum, third.maximum,
                              m_hasFourthChannel ? fourth.maximum : 0);
    m_scaleDraw->setOffsets(first.offset, second.offset, third.offset, fourth.offset);
    m_scaleDraw->setDivisor1(divisor(0));
    m_scaleDraw->setDivisor2(divisor(1));
    m_scaleDraw->setDivisor3(divisor(2));
    m_scaleDraw->setDivisor4(divisor(3));
    m_plot->setAxisScaleDraw(QwtPlot::yLeft, m_scaleDraw);
}

// The axes

double WinVelmontTraining::divisor(int channel) const
{
    // Axis units per unit of the channel. With a power of up to 400 as main channel, a pulse of 0
    // to 200 gets 2, so 150 is drawn at 300. The lower bound of 1 avoids a division by zero when
    // minimum and maximum are equal.
    return axisTop()
           / std::max(1.0, double(m_channels[channel].maximum) - m_channels[channel].minimum);
}

double WinVelmontTraining::toAxis(int channel, double value) const
{
    // The offset is added before scaling: on an axis up to 400 an incline of -10 to 10 has the
    // divisor 20 and the offset 10, so 5 lands at 20 * 15 = 300.
    return divisor(channel) * (value + m_channels[channel].offset);
}

void WinVelmontTraining::updateScales()
{
    const TimeWindow &window = timeWindows[m_scaleIndex];
    // In the third window a ride of 1000 seconds is shown from 160 to 1080; up to 840 seconds the
    // axis starts at 0.
    const double lower = std::max(0.0, m_latestTime - window.lead);
    m_plot->setAxisScale(QwtPlot::xBottom, lower, lower + window.width + 20, window.step);
    m_plot->setAxisMaxMinor(QwtPlot::xBottom, window.minorTicks);

    const int top = axisTop();
    // An axis up to 400 gets a step of 50, or of 100 on a canvas at most 300 pixels high. Up to
    // 200 the step stays at 50 on a low canvas too.
    const int fineStep = top >= 600 ? 100 : 50;
    const bool isLow = m_plot->canvas()->height() <= 300;
    m_plot->setAxisScale(QwtPlot::yLeft, 0, top, isLow && top > 200 ? 2 * fineStep : fineStep);
}

void WinVelmontTraining::replot()
{
    updateScales();
    m_plot->replot();
}

void WinVelmontTraining::slotChangeScale(bool inOut)
{
    // A lower index is a narrower window; at either end of the table the index stays where it is.
    m_scaleIndex = std::clamp(m_scaleIndex + (inOut ? -1 : 1), 0, int(std::size(timeWindows)) - 1);
    replot();
}

void WinVelmontTraining::activScaleChanged(int ind)
{
    // There is no scale draw until the first prepareTraining().
    if (!m_scaleDraw)
        return;
    m_scaleDraw->setActiveScale(ind);
    m_plot->updateLayout();
    m_plot->axisWidget(QwtPlot::yLeft)->update();
    replot();
}

void WinVelmontTraining::resizeEvent(QResizeEvent *e)
{
    replot();
    TrainingWindow::resizeEvent(e);
}

// The samples

void WinVelmontTraining::append(double seconds, std::array<double, 4> values)
{
    // Live and stored speeds are both turned into the rider's unit here, so callers pass them
    // unconverted.
    if (m_deviceKind == DeviceKind::Treadmill && m_rider && m_rider->getRouteUnit() == 1)
        values[0] = m_rider->convertSpeed(values[0]);
    // Time does not run backwards on a curve: a sample for second 99 that comes after second 100
    // is stored at 100.
    m_latestTime = std::max(m_latestTime, seconds);
    for (int k = 0; k < (m_hasFourthChannel ? 4 : 3); ++k)
        m_curves[k]->append({m_latestTime, toAxis(k, values[k])});
}

void WinVelmontTraining::setDataPoint(double position, double value1, double value2, double value3,
                                      double value4)
{
    append(position, {value1, value2, value3, value4});
    replot();
}

void WinVelmontTraining::setDataPoint(double position, double value1, double value2, double value3)
{
    setDataPoint(position, value1, value2, value3, 0);
}

void WinVelmontTraining::showTrainingData(SLTraining *training)
{
    for (TimeCurve *curve : m_curves)
        curve->clear();
    // append() does not go below m_latestTime, so without the reset the stored samples up to the
    // old time would pile up there.
    m_latestTime = 0;
    for (const SLTrainingData &sample : training->getTrainingData()) {
        std::array values{sample.getPower(), sample.getRpm(), sample.getPulse(), sample.getGrade()};
        // The order must match the channels of setUpChannels(). The three values leave the fourth
        // at 0.
        if (m_deviceKind == DeviceKind::Treadmill)
            values = {sample.getSpeed(), sample.getGrade(), sample.getPulse()};
        else if (m_deviceKind == DeviceKind::Rower)
            values[rateChannel] = sample.getStrokesPerMinute();
        append(sample.getPointInTime(), values);
    }
    replot();
}

// The rider's aids

void WinVelmontTraining::showAid(QwtPlotCurve &aid, bool on)
{
    aid.setVisible(on);
    replot();
}

void WinVelmontTraining::showBand(WideCurve &band, int channel, int centre, int halfWidth)
{
    // The centre goes through toAxis() with its offset, while the half width is a distance and is
    // just scaled: a pulse of 140 +/- 5 with divisor 2 gives 280 +/- 10. Both use the channels of
    // this moment, so bands are to be set after prepareTraining().
    band.setValue(toAxis(channel, centre));
    band.setHalfHeight(divisor(channel) * halfWidth);
    showAid(band, true);
}

void WinVelmontTraining::setMaxPulse(int pulse)
{
    showBand(*m_maxPulse, pulseChannel, pulse, 0);
}

void WinVelmontTraining::removeMaxPulse()
{
    showAid(*m_maxPulse, false);
}

void WinVelmontTraining::setTargetPulseBand(int centre, int halfWidth)
{
    showBand(*m_targetPulseBand, pulseChannel, centre, halfWidth);
}

void WinVelmontTraining::removeTargetPulseBand()
{
    showAid(*m_targetPulseBand, false);
}

void WinVelmontTraining::setRpmBand(int centre, int halfWidth)
{
    showBand(*m_rpmBand, rateChannel, centre, halfWidth);
}

void WinVelmontTraining::removeRpmBand()
{
    showAid(*m_rpmBand, false);
}

void WinVelmontTraining::setTargetPulseCourse(const SLPath *course, int halfWidth)
{
    updateTargetPulseCourse(course);
    showBand(*m_targetPulseCourse, pulseChannel, 0, halfWidth);
}

void WinVelmontTraining::updateTargetPulseCourse(const SLPath *course)
{
    const int limit = m_rider ? m_rider->getLimitPulse() : 0;
    QPolygonF minutes;
    // x is the index of the point, not a time in seconds; attachAid() has given the curve a slot
    // width of 60. A null course gives an empty curve.
    for (int i = 0; course && i < course->getPointCount(); ++i) {
        const double pulse = course->getPoint(i)->getPulse();
        // A pulse above the rider's limit is drawn at the limit, 160 at 150 for instance. A limit
        // below 1 counts as none.
        minutes << QPointF(i, toAxis(pulseChannel, limit >= 1 && pulse > limit ? limit : pulse));
    }
    m_targetPulseCourse->setSamples(minutes);
    replot();
}

void WinVelmontTraining::removeTargetPulseCourse()
{
    showAid(*m_targetPulseCourse, false);
}

void WinVelmontTraining::setComparisonCurve(const QPolygonF &pulseOverSeconds)
{
    m_comparison->clear();
    double seconds = 0;
    for (const QPointF &point : pulseOverSeconds) {
        seconds = std::max(seconds, point.x());
        m_comparison->append({seconds, toAxis(pulseChannel, point.y())});
    }
    showAid(*m_comparison, true);
}

void WinVelmontTraining::removeComparisonCurve()
{
    showAid(*m_comparison, false);
}

// After the ride

void WinVelmontTraining::addCoolDownMarker(int seconds, const QString &text)
{
    PlotXMarker *marker = m_coolDownMarkers.emplace_back(new PlotXMarker(text));
    marker->setText(text);
    // Start and end are equal until setCoolDownMarkerEnd() moves the end of the latest marker.
    marker->setStart(seconds);
    marker->setEnd(seconds);
    marker->attach(m_plot);
}

void WinVelmontTraining::setCoolDownMarkerEnd(int seconds)
{
    if (!m_coolDownMarkers.empty())
        m_coolDownMarkers.back()->setEnd(seconds);
}

void WinVelmontTraining::slotRunRecovery(bool run)
{
    // Testing the window's state makes a repeated signal harmless: a second true does not restart
    // a measurement whose window is open.
    if (run && m_recovery->isHidden())
        m_recovery->startMeasurement();
    else if (!run && !m_recovery->isHidden())
        m_recovery->close();
}
