/*
 * Keeps the window in step with one line: it samples the heights, works out the tour time and
 * fills the labels. calcProfile() remembers the line by its id, setProfileData() takes the samples
 * and resets limits and zoom, and slotCalcDuration() then reads the speeds and renews the numbers.
 * When the window is activated, followLine() either runs that path again or only refreshes the
 * statistics.
 */
#include "HalcyonGui/profile/WinHeightProfile.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "base/NumberText.h"
#include "core/CoordManager.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/Path.h"
#include "views/Globals.h"
#include "views/JpegHeightMap.h"

#include <QAction>
#include <QEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMessageBox>

namespace {

std::vector<P2D> positionsOf(const Path &line)
{
    std::vector<P2D> positions;
    positions.reserve(line.getNumPoints());
    for (const auto &point : line.getPoints())
        positions.push_back(point->getPosition());
    return positions;
}

/// Never "-0".
QString withUnit(double value, int decimals, const char *unit)
{
    // The test is on the rounded text: -0.04 with one decimal gives "-0.0", which reads back as
    // zero and is shown as "0.0".
    const QString number = QString::number(value, 'f', decimals);
    return (number.toDouble() == 0 ? QString::number(0.0, 'f', decimals) : number) + ' ' + unit;
}

QString hoursAndMinutes(double minutes)
{
    // Rounding comes before the split, or 119.7 minutes would show as 1 h 60 min. This way it
    // becomes 120 and then 2 h 0 min.
    const double whole = std::round(minutes);
    return QString::asprintf("%.0f h %.0f min.", std::floor(whole / 60), std::fmod(whole, 60));
}

} // namespace

WinHeightProfile::~WinHeightProfile()
{
    withdrawFromPrinter();
    // Qt deletes the children in the base class destructor, when the members of this class are
    // already gone. No signal of theirs may reach a slot here by then.
    for (QObject *child : findChildren<QObject *>())
        child->disconnect(this); // a field reports the loss of its focus even while it goes
}

// The line

Path *WinHeightProfile::path() const
{
    // Id 0 stands for no line. The object is looked up anew on each call instead of keeping a
    // pointer, so callers must check for null every time.
    if (m_pathId == 0)
        return nullptr;
    return dynamic_cast<Path *>(GeoObjectManager::instance()->findObjectById(m_pathId));
}

void WinHeightProfile::calcProfile(double step, Path *line)
{
    // Must run while m_pathId still names the former line, because the marker is taken off
    // whatever path() finds. The comparison below needs the old id too.
    clearPathMarker();
    withdrawFromPrinter();
    // The mark survives only a recalculation of the same line in a visible window.
    if (!line || line != path() || !isVisible())
        m_mark.reset();
    m_pathId = line ? line->getId() : 0;
    if (!line)
        return hide();

    showTrainingTabs(false);
    m_header->setText(tr("Höhen- und Streckenprofil von ") + line->getName());
    beginWaitCursor();
    HeightProfile profile = HeightProfile::along(positionsOf(*line), step, [](const P2D &position) {
        return g_heightMap->getNearestHeight(position);
    });
    endWaitCursor();
    // A line of fewer than two points may have an empty profile without complaint; from two points
    // on it counts as a failure.
    if (profile.isEmpty() && line->getNumPoints() > 1) {
        hide();
        QMessageBox::warning(parentWidget(), tr("Fehler"),
                             tr("Kann kein Höhenprofil für diese Linie errechnen!"));
        return;
    }
    // The profile now contains the edits so far. followLine() reads this flag to notice later
    // ones.
    line->setModified(false);
    setProfileData(std::move(profile));
    bringToFront(*this);
    // This call and the next depend on the window being visible: a hidden one puts no mark on the
    // map and shows no complaint about the speeds.
    showMarkOnMap();
    slotCalcDuration();
}

void WinHeightProfile::setProfileData(HeightProfile profile)
{
    m_profile = std::move(profile);
    m_coupleAction->setEnabled(!m_profile.isEmpty());
    // With both fields empty, takeLimits() fits the axis to the new heights instead of keeping
    // limits meant for the former profile.
    m_edUBorder->clear();
    m_edLBorder->clear();
    // A mark beyond the new end moves back to it: at 5000 m on a line now 4200 m long it goes to
    // 4200 m.
    if (m_profile.isEmpty())
        m_mark.reset();
    else if (m_mark)
        m_mark = std::min(*m_mark, m_profile.totalLength());
    takeLimits();
    zoomOut();
}

/// The flag alone does not tell: saving the project clears it.
void WinHeightProfile::followLine()
{
    Path *line = path();
    if (!line || !isVisible())
        return;
    if (line->isModified() || !m_profile.isAlong(positionsOf(*line)))
        calcProfile(sampleStep, line);
    else
        updateStatistics(); // the smoothing may be another one
}

bool WinHeightProfile::event(QEvent *event)
{
    if (event->type() == QEvent::WindowActivate)
        followLine();
    return QMainWindow::event(event);
}

void WinHeightProfile::showEvent(QShowEvent *event)
{
    QMainWindow::showEvent(event);
    showMarkOnMap();
}

void WinHeightProfile::hideEvent(QHideEvent *event)
{
    QMainWindow::hideEvent(event);
    // Only the marker on the map goes. m_mark stays, so showEvent() can put it back.
    clearPathMarker();
}

// The numbers

double WinHeightProfile::parseDecimal(QString text)
{
    return parseDouble(text.replace(',', '.').toStdString());
}

/// A field without a usable speed gets 1. Gives what the user should be told then.
QString WinHeightProfile::acceptSpeeds()
{
    QString complaint;
    for (const auto &[field, speed] : {std::pair(m_ascentField, &m_ascentSpeed),
                                       {m_plainField, &m_plainSpeed},
                                       {m_descentField, &m_descentSpeed}}) {
        // Written as a negation so that NaN is refused as well; a test for <= 0 would let it
        // through.
        if (!(parseDecimal(field->text()) > 0)) {
            // An empty field outranks a value that is not positive: with "-3" in the first and
            // nothing in the last, the user is told about the empty one.
            if (field->text().isEmpty())
                complaint = tr("Alle Felder müssen ausgefüllt sein");
            else if (complaint.isEmpty())
                complaint = tr("Alle eingegebenen Werte müssen positiv sein");
            // The field is read again below, so the speed becomes 1 and computeDuration() gets the
            // positive values it needs.
            field->setText("1");
        }
        *speed = parseDecimal(field->text());
    }
    return complaint;
}

void WinHeightProfile::slotCalcDuration()
{
    const QString complaint = acceptSpeeds();
    // The duration comes first, since both label updates read m_tourMinutes. The complaint comes
    // last because its box blocks, and by then the window already shows the numbers for the
    // replaced speeds.
    m_tourMinutes = m_profile.series.computeDuration(m_ascentSpeed, m_descentSpeed, m_plainSpeed);
    updateStatistics();
    updateMarkValues();
    redraw();
    if (!complaint.isEmpty() && isVisible())
        QMessageBox::warning(this, tr("Achtung"), complaint);
}

void WinHeightProfile::showValue(const char *label, const QString &text)
{
    // The name must be a key of m_valueLabels; an unknown one would give a null pointer here.
    m_valueLabels.value(label)->setText(text);
}

void WinHeightProfile::updateStatistics()
{
    // Clears the labels of the mark and the training too, which is why updateMarkValues() can
    // simply return for an empty profile.
    if (m_profile.isEmpty()) {
        for (QLabel *label : qAsConst(m_valueLabels))
            label->clear();
        return;
    }
    const ProfileSeries &series = m_profile.series;
    const double kilometres = m_profile.totalLength() / 1000;
    showValue("ri02", withUnit(kilometres, 2, "km"));
    showValue("ri12", withUnit(series.getMinValue(), 1, "m"));
    showValue("ri22", withUnit(series.getMaxValue(), 1, "m"));
    showValue("ri32", withUnit(series.getMaxAscentGradient(), 0, "%"));
    showValue("ri42", withUnit(series.getMaxDescentGradient(), 0, "%"));
    showValue("r03", hoursAndMinutes(m_tourMinutes));
    // Kilometres per minute times 60: 12 km in 90 minutes give 8 km/h. Without a tour time the
    // division is skipped and 0 shown.
    showValue("r13", withUnit(m_tourMinutes > 0 ? kilometres / m_tourMinutes * 60 : 0, 1, "km/h"));
    showValue("r23", withUnit(series.getSumAscent(), 1, "m"));
    showValue("r33", withUnit(series.getSumDescent(), 1, "m"));
}

void WinHeightProfile::updateMarkValues()
{
    if (m_profile.isEmpty())
        return;
    // Without a mark the values are those at the start of the line.
    const HeightProfile::Place place = m_profile.placeAt(m_mark.value_or(0));
    const double speed =
        speedForGradient(m_ascentSpeed, m_plainSpeed, m_descentSpeed, place.gradient);
    showValue("tPMr01", withUnit(speed, 1, "km/h"));
    showValue("tPMr11", withUnit(place.height, 2, "m"));
    showValue("tPMr41", withUnit(place.gradient, 0, "%"));
    showValue("tPMr04", withUnit(place.distance / 1000, 2, "km"));
    showValue("tPMr14", withUnit((m_profile.totalLength() - place.distance) / 1000, 2, "km"));
    showValue("tPMr24", hoursAndMinutes(place.minutes));
    showValue("tPMr34", hoursAndMinutes(std::max(0.0, m_tourMinutes - place.minutes)));

    CoordManager &coordinates = *CoordManager::instance();
    QString x, y;
    // Cut to whole numbers like the position in showMarkOnMap(), so the coordinates shown belong
    // to the marker on the map.
    coordinates.formatPosition(
        coordinates.gridToGeographic(std::trunc(place.position.x), std::trunc(place.position.y)),
        &x, &y);
    showValue("tPMr20", x);
    showValue("tPMr31", y);

    // A recording of another length is stretched over the line.
    const double share = place.distance / m_profile.totalLength();
    const auto recorded = [&](CicloChannel channel) {
        // A channel that was never loaded gets an empty entry here and shows as 0.
        const std::vector<int> &values = m_channels[channel];
        // The share picks an index from first to last: with 101 values, the middle of the line
        // reads index 50 and its end index 100.
        return values.empty() ? 0 : values[qRound(share * double(values.size() - 1))];
    };
    showValue("tTraining01", withUnit(recorded(CicloChannel::Pulse), 0, "bpm"));
    showValue("tTraining11", withUnit(recorded(CicloChannel::Temperature), 0, "°C"));
    showValue("tTraining21", withUnit(recorded(CicloChannel::Cadence), 0, "U/min"));
    showValue("tTraining31", withUnit(recorded(CicloChannel::Altitude), 0, "m"));
    showValue("tTraining41", withUnit(recorded(CicloChannel::Speed), 0, "km/h"));
}
