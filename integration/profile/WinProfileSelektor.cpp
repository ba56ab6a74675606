#include "integration/profile/WinProfileSelektor.h"

#include <QInputDialog>
#include <cmath>
#include <qwt_plot_curve.h>

using ProfileCurve::bitOf;

namespace {

QString fixed(double value, int decimals)
{
    return QString::number(value, 'f', decimals);
}

QString lengthText(double metres)
{
    if (metres <= 1000)
        return fixed(metres, 0) + " m";
    const int decimals = metres > 100000 ? 0 : metres > 10000 ? 1 : 2;
    return fixed(metres / 1000, decimals) + WinProfileSelektor::tr(" Km");
}

QString durationText(double seconds)
{
    const qint64 whole = qint64(seconds);
    return QString("%1 : %2 : %3").arg(whole / 3600).arg(whole / 60 % 60).arg(whole % 60);
}

} // namespace

WinProfileSelektor::WinProfileSelektor(Path *path, double smoothingWindow,
                                       const AssumedSpeeds &speeds, QWidget *parent)
    : GUI_ProfileSelektor(parent), m_data(path)
{
    setObjectName("Selector");
    m_data.setSmoothingWindow(smoothingWindow);
    m_data.setAssumedSpeeds(speeds);
    m_data.recompute();
    updateInfo();
    checkAvailableCurves();
}

std::array<QCheckBox *, ProfileCurve::count> WinProfileSelektor::curveChecks() const
{
    return {checkHoehen, checkSteigung, checkSpeed, checkPuls, checkWatt, checkRPM};
}

void WinProfileSelektor::updateInfo()
{
    for (int index = 0; index < ProfileCurve::count; ++index)
        curveChecks()[index]->setEnabled(m_data.getCurveMask() & bitOf(index));

    textName->setText(m_data.getPathName());
    textNumPoints->setNum(m_data.getNumPathPoints());
    textLength->setText(lengthText(m_data.getLength3D()));
    textDuration->setText(durationText(m_data.getDuration()));

    const auto fill = [](QLabel *caption, QLabel *value, bool isKnown, const QString &text) {
        caption->setEnabled(isKnown);
        value->setEnabled(isKnown);
        value->setText(text);
    };
    const bool heights = m_data.hasHeights(), speeds = m_data.hasSpeeds();
    const QString metres = tr(" m"), kmh = tr(" Km/h");
    fill(textHeight1, textMaxHeight, heights, fixed(m_data.getMaxHeight(), 1) + metres);
    fill(textHeight2, textMinHeight, heights, fixed(m_data.getMinHeight(), 1) + metres);
    fill(textIncline1, textSummeSteig, heights, fixed(m_data.getAscent(), 0) + metres);
    fill(textIncline2, textSummeFall, heights, fixed(m_data.getDescent(), 0) + metres);
    fill(textIncline3, textSteigMax, heights, fixed(m_data.getMaxClimb() * 100, 1) + " %");
    fill(textIncline4, textSteigMin, heights, fixed(m_data.getMaxFall() * 100, 1) + " %");
    fill(textSpeed1, textMidKMH, speeds, fixed(m_data.getMeanSpeed() * 3.6, 1) + kmh);
    fill(textSpeed2, textMaxKMH, speeds, fixed(m_data.getMaxSpeed() * 3.6, 1) + kmh);
    fill(textSpeed3, textMinKMH, speeds, fixed(m_data.getMinSpeed() * 3.6, 1) + kmh);
}

void WinProfileSelektor::checkAvailableCurves()
{
    for (int index = 0; index < ProfileCurve::count; ++index)
        curveChecks()[index]->setChecked(m_data.getCurveMask() & bitOf(index));
}

int WinProfileSelektor::availableCurves(bool timeMode) const
{
    return timeMode && !m_data.hasTimes() ? 0 : m_data.getCurveMask();
}

int WinProfileSelektor::checkedCurves() const
{
    return ProfileCurve::checkedMask(curveChecks());
}

int WinProfileSelektor::askSingleCurve(int mask, QWidget *parent)
{
    if (qPopulationCount(quint32(mask)) <= 1)
        return mask;
    const QStringList names{
        tr("Höhenprofil"), tr("Steigungsprofil"), tr("Geschwindigkeitsprofil"),
        tr("Pulsprofil"),  tr("Leistungsprofil"), tr("Trittfrequenz- / Drehzahlprofil")};
    QStringList offered;
    for (int index = 0; index < ProfileCurve::count; ++index) {
        if (mask & bitOf(index))
            offered += names[index];
    }
    bool isChosen = false;
    const QString name = QInputDialog::getItem(
        parent, tr("Bitte wählen Sie das Diagramm"),
        tr("Es sind mehrere Diagramme aktiv, aber nur eines kann verwendet werden"), offered, 0,
        false, &isChosen);
    return isChosen ? bitOf(names.indexOf(name)) : 0;
}

void WinProfileSelektor::setColorIndex(int index)
{
    if (index >= -1 && index < CurveStyles::colorCount)
        comboColor->setCurrentIndex(index + 1);
}

void WinProfileSelektor::setWidth(int width)
{
    comboWidth->setCurrentIndex(qBound(1, width, CurveStyles::maxWidth) - 1);
}

void WinProfileSelektor::addCurves(const ProfilePlots &plots, ProfileAxes axes) const
{
    if (m_data.getNumSamples() < 2)
        return;
    const auto addCurve = [&](int index, bool controlPointsOnly) {
        auto *curve = new QwtPlotCurve(QwtText(m_data.getPathName(), QwtText::PlainText));
        curve->setPen(getColor(), getWidth());
        curve->setSamples(m_data.getAxis(axes.timeAxis, controlPointsOnly),
                          m_data.getSeries(bitOf(index), axes.paceMode, controlPointsOnly));
        curve->attach(plots[index]);
        return curve;
    };
    const QwtSymbol::Style symbol = CurveStyles::symbol(comboMarker->currentIndex());
    const int size = 2 * getWidth() + 3;

    for (int index = 0; index < ProfileCurve::count; ++index) {
        if (!isCurveShown(bitOf(index), axes.timeAxis))
            continue;
        addCurve(index, false);
        if (symbol == QwtSymbol::NoSymbol)
            continue;
        QwtPlotCurve *points = addCurve(index, true);
        points->setStyle(QwtPlotCurve::NoCurve);
        points->setSymbol(new QwtSymbol(symbol, Qt::NoBrush, QPen(getColor(), 0), {size, size}));
        points->setLegendAttribute(QwtPlotCurve::LegendShowSymbol);
    }
}
