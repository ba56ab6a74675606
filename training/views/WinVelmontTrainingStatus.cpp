/*
 * Feeds each sample from the training control into four bar gauges and recolours the marks of two
 * value bands with it. The constructor builds the bars and connects the signal; prepareStatus()
 * then rescales, relabels and empties them for a device. The bars keep fixed indices throughout:
 * speed or load, then rate or incline, pulse, and incline. Marks go through showMark(), which
 * finds them by id.
 */
#include "training/views/WinVelmontTrainingStatus.h"

#include "training/control/SLTrainingControl.h"
#include "training/database/SLUser.h"
#include "training/devices/DeviceBase.h"
#include "training/plots/BarIndicator.h"
#include "ui_GUI_VelmontTrainingStatus.h"

namespace {

// The bands use ids 2 to 5, so no two marks on a bar share an id; the pulse bar can hold 1, 2 and
// 3 at once.
constexpr int maxPulseId = 1, limitId = 6;

void setScale(BarIndicator &bar, double minimum, double maximum, double labelStep)
{
    bar.setMinimum(minimum);
    bar.setMaximum(maximum);
    bar.setLabelStep(labelStep);
}

// The colour counts only when the mark is added. A mark that is already there is just moved, so a
// band shown again with every sample goes through no change of colour here.
void showMark(BarIndicator &bar, int id, bool on, double value, const QColor &color)
{
    const int index = bar.markerIndex(id);
    if (!on)
        bar.removeMarker(index);
    else if (index < 0)
        bar.addMarker(id, value, color);
    else
        bar.setMarkerValue(index, value);
}

} // namespace

WinVelmontTrainingStatus::WinVelmontTrainingStatus(QWidget *parent, Qt::WindowFlags flags)
    : TrainingWindow(parent, flags), m_ui(std::make_unique<Ui_GUI_VelmontTrainingStatus>())
{
    m_ui->setupUi(this);
    const struct
    {
        QFrame *frame;
        int minimum, maximum, labelStep;
        Qt::GlobalColor color;
    } gauges[] = {{m_ui->frameBar1, 0, 400, 100, Qt::green},
                  {m_ui->frameBar2, 0, 150, 50, Qt::blue},
                  {m_ui->frameBar3, 0, 220, 50, Qt::red},
                  {m_ui->frameBar4, -10, 10, 5, Qt::darkMagenta}};
    // The rows of gauges follow the indices of m_bars, which the rest of the class relies on. The
    // frames own the bars as Qt children, hence the raw pointers.
    for (int i = 0; i < int(m_bars.size()); ++i) {
        m_bars[i] = new BarIndicator(gauges[i].frame);
        setScale(*m_bars[i], gauges[i].minimum, gauges[i].maximum, gauges[i].labelStep);
        m_bars[i]->setBarColor(gauges[i].color);
        m_bars[i]->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        gauges[i].frame->layout()->addWidget(m_bars[i]);
        m_ui->hboxLayout->setStretch(i, 1);
    }
    connect(SLTrainingControl::instance(), &SLTrainingControl::onDataStatus, this,
            &WinVelmontTrainingStatus::slotDataStatus);
}

WinVelmontTrainingStatus::~WinVelmontTrainingStatus() = default;

void WinVelmontTrainingStatus::prepareStatus(DeviceBase *device)
{
    const int kind = device ? device->getDeviceType() : 0;
    // Has to precede setUpGauges(), which reads the rider's unit for the caption of the first
    // gauge.
    m_runner = kind == DeviceKind::Treadmill ? copyOfCurrentUser() : nullptr;
    if (DeviceKind::isKnown(kind))
        setUpGauges(*device);

    // Hiding the bands also disarms them, so a new training starts with its warming up.
    // clearMarkers() below then takes away the other marks, but the values set for them are kept.
    showPulseBand(false);
    showRpmBand(false);
    for (BarIndicator *bar : m_bars) {
        bar->clearMarkers();
        bar->setValue(0);
    }
    m_ui->frameBar4->setVisible(kind == DeviceKind::CrossTrainer);
    setFixedWidth(kind == DeviceKind::CrossTrainer ? 300 : 250);
    watchFrame();
    limitFrame();
}

void WinVelmontTrainingStatus::setUpGauges(const DeviceBase &device)
{
    const bool isRower = device.getDeviceType() == DeviceKind::Rower;
    if (device.getDeviceType() == DeviceKind::Treadmill) {
        setScale(*m_bars[0], 0, device.getMaxValue(), 5);
        setScale(*m_bars[1], 0, device.getMaxIncline(), 5);
        m_ui->txtBar1->setText(m_runner && m_runner->getRouteUnit() ? tr("Meilen/h") : tr("km/h"));
        m_ui->txtBar2->setText(tr("Steigung"));
    } else {
        setScale(*m_bars[0], 0, device.getMaxValue(), isRower ? 5 : 100);
        setScale(*m_bars[1], 0, 150, 50);
        m_ui->txtBar1->setText(isRower ? tr("Brake") : tr("Watt"));
        m_ui->txtBar2->setText(isRower ? tr("SPM") : tr("RPM"));
    }
    setScale(*m_bars[2], 0, 200, 50);
    setScale(*m_bars[3], device.getMinIncline(), device.getMaxIncline(), 5);
    m_ui->txtBar3->setText(tr("Puls"));
    m_ui->txtBar4->setText(tr("Steigung"));
}

// Without a runner, that is on anything but a treadmill, the value is a load and passes unchanged.
double WinVelmontTrainingStatus::inFirstGaugesUnit(double value) const
{
    return m_runner && m_runner->getRouteUnit() == 1 ? m_runner->convertSpeed(value) : value;
}

void WinVelmontTrainingStatus::slotDataStatus(double value1, double value2, double value3,
                                              double value4)
{
    m_bars[0]->setValue(inFirstGaugesUnit(value1));
    m_bars[1]->setValue(value2);
    m_bars[2]->setValue(value3);
    m_bars[3]->setValue(value4);
    colourBand(m_rpmBand, value2);
    colourBand(m_pulseBand, value3);
}

void WinVelmontTrainingStatus::showMaxPulseMark(bool on)
{
    showMark(*m_bars[2], maxPulseId, on, m_maxPulse, palette().color(QPalette::WindowText));
}

void WinVelmontTrainingStatus::showLimitMark(bool on)
{
    // Converted like the value in slotDataStatus(), so that mark and bar are in the same unit.
    showMark(*m_bars[0], limitId, on, inFirstGaugesUnit(m_limit), Qt::green);
}

void WinVelmontTrainingStatus::showBand(Band &band, bool on)
{
    // A pulse course shows its band anew with every sample: that must not disarm it.
    band.isArmed = band.isArmed && on;
    band.isShown = on;
    BarIndicator &bar = *m_bars[band.bar];
    showMark(bar, band.upperId, on, band.upper, bar.barColor());
    showMark(bar, band.lowerId, on, band.lower, bar.barColor());
}

void WinVelmontTrainingStatus::colourBand(Band &band, double value)
{
    if (!band.isShown)
        return;
    BarIndicator &bar = *m_bars[band.bar];
    const auto colour = [&](int id, bool isPassed) {
        bar.setMarkerColor(bar.markerIndex(id), isPassed ? Qt::yellow : bar.barColor());
    };
    // With a band from 100 to 120, a first value of 90 leaves the lower mark alone. 110 arms the
    // band, after which 95 turns the lower mark yellow; 125 turns the upper one yellow, armed or
    // not. Exactly 100 neither arms nor colours.
    colour(band.lowerId, band.isArmed && value < band.lower);
    colour(band.upperId, value > band.upper);
    band.isArmed = band.isArmed || value > band.lower;
}
