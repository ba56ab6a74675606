#pragma once

#include "training/views/TrainingWindow.h"

#include <QPolygonF>
#include <array>
#include <memory>
#include <vector>

class DeviceBase;
class PlotXMarker;
class QwtPlot;
class QwtPlotCurve;
class SLPath;
class SLTraining;
class SLTrainingPlotFilter;
class SLTrainingScaleDraw;
class SLUser;
class TimeCurve;
class WideCurve;
class WinVelmontRecovery;

/// The live plot of a training: up to four channels over the time on one shared axis, and the
/// rider's aids behind them. It keeps no pointer that it is given.
class WinVelmontTraining : public TrainingWindow
{
    Q_OBJECT

public:
    explicit WinVelmontTraining(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinVelmontTraining() override;

    /// Empties the plot, removes all aids and shows the window.
    void prepareTraining(DeviceBase *device);
    /// Replaces the curves by those of a stored training that is continued.
    void showTrainingData(SLTraining *training);

    void setMaxPulse(int pulse);
    void removeMaxPulse();
    void setTargetPulseBand(int centre, int halfWidth);
    void removeTargetPulseBand();
    void setRpmBand(int centre, int halfWidth);
    void removeRpmBand();
    void setTargetPulseCourse(const SLPath *course, int halfWidth);
    void updateTargetPulseCourse(const SLPath *course);
    void removeTargetPulseCourse();
    void setComparisonCurve(const QPolygonF &pulseOverSeconds);
    void removeComparisonCurve();

    void addCoolDownMarker(int seconds, const QString &text);
    void setCoolDownMarkerEnd(int seconds);

    void replot();

public slots:
    void setDataPoint(double position, double value1, double value2, double value3, double value4);
    void setDataPoint(double position, double value1, double value2, double value3);
    void slotChangeScale(bool inOut); ///< true: a narrower time window
    void activScaleChanged(int ind);
    void slotRunRecovery(bool run);

protected:
    void resizeEvent(QResizeEvent *e) override;

private:
    struct Channel
    {
        QString title, unit;
        int minimum = 0, maximum = 200, offset = 0;
    };

    void setUpChannels(DeviceBase &device);
    void setUpLegendAndAxes();
    int axisTop() const { return std::max(1, m_channels[m_mainChannel].maximum); }
    double divisor(int channel) const;
    double toAxis(int channel, double value) const;
    void append(double seconds, std::array<double, 4> values);
    void showBand(WideCurve &band, int channel, int centre, int halfWidth);
    void showAid(QwtPlotCurve &aid, bool on);
    void updateScales();

    QwtPlot *m_plot;
    SLTrainingPlotFilter *m_legend;
    SLTrainingScaleDraw *m_scaleDraw = nullptr;
    WinVelmontRecovery *m_recovery;

    // Owned by the plot. An aid that is off is hidden.
    WideCurve *m_targetPulseCourse, *m_rpmBand, *m_targetPulseBand, *m_maxPulse;
    TimeCurve *m_comparison;
    std::array<TimeCurve *, 4> m_curves;
    std::vector<PlotXMarker *> m_coolDownMarkers;

    std::array<Channel, 4> m_channels;
    int m_mainChannel = 0; ///< its maximum is the top of the axis
    bool m_hasFourthChannel = false;
    int m_deviceKind = 0;
    std::unique_ptr<SLUser> m_rider;
    double m_latestTime = 0;
    int m_scaleIndex = 0;
};
