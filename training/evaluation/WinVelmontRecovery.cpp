/*
 * Draws the pulse while the recovery is measured and then shows the mark. The training control
 * drives it by one signal: while its run flag is set, each status adds a point, and a status
 * without the flag brings the result. Window and curve are reused, so startMeasurement has to
 * empty them before the next measurement.
 */
#include "training/evaluation/WinVelmontRecovery.h"

#include "core/FillText.h"
#include "training/control/SLTrainingControl.h"
#include "training/plots/PlotSupport.h"
#include "training/plots/TimeCurve.h"
#include "training/windows/common/Pictures.h"
#include "ui_GUI_VelmontRecovery.h"

#include <QTime>
#include <qwt_plot.h>

WinVelmontRecovery::WinVelmontRecovery(QWidget *parent, Qt::WindowFlags flags)
    : VelmontDialog(parent, flags), m_ui(std::make_unique<Ui_GUI_VelmontRecovery>())
{
    m_ui->setupUi(this);
    setWindowIcon(trainingIcon("pulse"));
    setKeyHints(KeyHint::None, KeyHint::None, KeyHint::None, KeyHint::None);

    m_plot = new QwtPlot(m_ui->framePlot);
    m_ui->gridLayout->addWidget(m_plot);
    m_plot->setCanvasBackground(QColor(255, 255, 198));
    setTimeLabels(*m_plot, "mm:ss");
    // Both axes are fixed, 0 to 60 seconds and a pulse of 40 to 200, so the picture does not
    // rescale while points arrive.
    m_plot->setAxisScale(QwtPlot::xBottom, 0, 60, 10);
    m_plot->setAxisScale(QwtPlot::yLeft, 40, 200, 40);
    m_curve = new TimeCurve(QPen(Qt::red, 2));
    m_curve->attach(m_plot);

    // The connection lasts as long as the window exists, so a status is also taken in while it is
    // hidden.
    connect(SLTrainingControl::instance(), &SLTrainingControl::onRecoveryStatus, this,
            &WinVelmontRecovery::slotRecoveryStatus);
}

WinVelmontRecovery::~WinVelmontRecovery() = default;

void WinVelmontRecovery::startMeasurement()
{
    m_curve->clear();
    m_plot->replot();
    m_ui->lblText1->clear();
    m_ui->lblText2->clear();
    show();
}

// Pulse and time count during the measurement, the last three values after it. The maximum is
// passed on as the start pulse and the minimum as the end pulse.
void WinVelmontRecovery::slotRecoveryStatus(bool run, double pulse, int time, double mark,
                                            double max, double min)
{
    if (run)
        addPoint(pulse, time);
    else
        showResult(mark, max, min);
}

void WinVelmontRecovery::addPoint(double pulse, int secondsLeft)
{
    // The time counts down but the axis runs forward: with 45 seconds left the point lies at 15,
    // while the label shows "00:45".
    m_curve->append({60.0 - secondsLeft, pulse});
    m_plot->replot();
    m_ui->lblText1->setText(QTime(0, 0).addSecs(secondsLeft).toString("mm:ss"));
    m_ui->lblText2->setText(fillText(tr("Puls: %i 1/min"), {QString::number(int(pulse))}));
}

void WinVelmontRecovery::showResult(double mark, double startPulse, double endPulse)
{
    // The placeholder is part of the translated text, so it is replaced as plain text and
    // translations must keep it exactly.
    m_ui->lblText1->setText(
        tr("Fitnessnote: %.1lf").replace("%.1lf", QString::number(mark, 'f', 1)));
    m_ui->lblText2->setText(
        fillText(tr("( Startpuls %i, Endpuls %i, Differenz %i )"),
                 {QString::number(int(startPulse)), QString::number(int(endPulse)),
                  QString::number(int(startPulse - endPulse))}));
}
