#pragma once

#include "training/views/TrainingWindow.h"

#include <array>
#include <memory>

class BarIndicator;
class DeviceBase;
class SLUser;
class Ui_GUI_VelmontTrainingStatus;

/// The current values of a training as three or four gauges, with marks for limits and bands.
/// A value that is set reaches its gauge with the next show...().
class WinVelmontTrainingStatus : public TrainingWindow
{
    Q_OBJECT

public:
    explicit WinVelmontTrainingStatus(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinVelmontTrainingStatus() override;

    /// Sets the gauges up for the device, empty and without marks.
    void prepareStatus(DeviceBase *device);

    void setMaxPulseMark(int pulse) { m_maxPulse = pulse; }
    void showMaxPulseMark(bool on);
    void setPulseBandUpper(int pulse) { m_pulseBand.upper = pulse; }
    void setPulseBandLower(int pulse) { m_pulseBand.lower = pulse; }
    void showPulseBand(bool on) { showBand(m_pulseBand, on); }
    void setRpmBandUpper(int rpm) { m_rpmBand.upper = rpm; }
    void setRpmBandLower(int rpm) { m_rpmBand.lower = rpm; }
    void showRpmBand(bool on) { showBand(m_rpmBand, on); }
    void setLimitMark(int value) { m_limit = value; }
    void showLimitMark(bool on);

public slots:
    void slotDataStatus(double value1, double value2, double value3, double value4);

private:
    /// Two marks that turn yellow while the value lies beyond them.
    struct Band
    {
        int bar, upperId, lowerId;
        int upper = 0, lower = 0;
        bool isShown = false;
        bool isArmed = false; ///< the value has been above the lower mark: warming up is over
    };

    void setUpGauges(const DeviceBase &device);
    double inFirstGaugesUnit(double value) const;
    void showBand(Band &band, bool on);
    void colourBand(Band &band, double value);

    std::unique_ptr<Ui_GUI_VelmontTrainingStatus> m_ui;
    std::array<BarIndicator *, 4> m_bars;
    Band m_pulseBand{2, 2, 3};
    Band m_rpmBand{1, 4, 5};
    int m_maxPulse = 0;
    int m_limit = 0;
    std::unique_ptr<SLUser> m_runner; ///< on a treadmill: whose unit the speed is shown in
};
