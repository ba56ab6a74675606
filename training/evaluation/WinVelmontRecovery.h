#pragma once

#include "training/windows/common/VelmontDialog.h"

#include <memory>

class QwtPlot;
class TimeCurve;
class Ui_GUI_VelmontRecovery;

/// The pulse during the minute of rest after a training, and the mark that the device gives for it.
/// While it is shown the panel keys do nothing.
class WinVelmontRecovery : public VelmontDialog
{
    Q_OBJECT

public:
    explicit WinVelmontRecovery(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinVelmontRecovery() override;

    /// Shows the window, empty. Does not block.
    void startMeasurement();
    void addPoint(double pulse, int secondsLeft);
    void showResult(double mark, double startPulse, double endPulse);

public slots:
    void slotRecoveryStatus(bool run, double pulse, int time, double mark, double max, double min);

protected slots:
    void keyButton1(bool) override {}
    void keyButton2(bool) override {}
    void keyButton3(bool) override {}
    void keyButton4(bool) override {}

private:
    std::unique_ptr<Ui_GUI_VelmontRecovery> m_ui;
    QwtPlot *m_plot;
    TimeCurve *m_curve;
};
