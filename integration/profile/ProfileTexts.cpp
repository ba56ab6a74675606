/*
 * Formats the numbers of a ProfileData as labels, table cells, tab-separated text and sheets.
 * Values arrive in metres, seconds, metres per second and fractions, and the small helpers turn
 * them into the units shown just before they are written. The labels and the cells of the overview
 * walk the same table of figures, which keeps them in step. The read-out at x looks up one
 * interpolated point, the text export lists the curve's own series, and the sheet export reads
 * several profiles at a common fixed step.
 */
#include "integration/profile/ProfileTexts.h"

#include "integration/profile/ProfileData.h"

#include <cmath>

using namespace ProfileCurve;

namespace {

const QString missing = "-";

/// A column of the overview that shows one of the statistics.
struct Figure
{
    const char *label;
    // The bit that has to be in the profile's curve mask; without it the cell shows "-".
    Bit needs;
    double (ProfileData::*value)() const;
    // Has no effect on speeds, since speedCell chooses its own format.
    int decimals;
    // 100 turns a stored fraction into percent.
    double factor = 1;
};

// The order here is the order of the columns, after length and duration. The macro only marks a
// text for translation, tr() looks it up at run time. The speed labels end in a blank because
// overviewLabels appends the unit.
constexpr Figure figures[] = {
    {QT_TRANSLATE_NOOP("WinProfile", "Höchster Punkt der Strecke in Meter über NN"), CurveHeight,
     &ProfileData::getMaxHeight, 1},
    {QT_TRANSLATE_NOOP("WinProfile", "Tiefster Punkt der Strecke in Meter über NN"), CurveHeight,
     &ProfileData::getMinHeight, 1},
    {QT_TRANSLATE_NOOP("WinProfile", "Mittlere Höhe der Strecke in Meter über NN"), CurveHeight,
     &ProfileData::getMeanHeight, 1},
    {QT_TRANSLATE_NOOP("WinProfile", "Summe Steigungen in Meter"), CurveHeight,
     &ProfileData::getAscent, 0},
    {QT_TRANSLATE_NOOP("WinProfile", "Summe Gefälle in Meter"), CurveHeight,
     &ProfileData::getDescent, 0},
    {QT_TRANSLATE_NOOP("WinProfile", "Maximale Steigung in Prozent"), CurveHeight,
     &ProfileData::getMaxClimb, 1, 100},
    {QT_TRANSLATE_NOOP("WinProfile", "Maximales Gefälle in Prozent"), CurveHeight,
     &ProfileData::getMaxFall, 1, 100},
    {QT_TRANSLATE_NOOP("WinProfile", "Minimale Geschwindigkeit in "), CurveSpeed,
     &ProfileData::getMinSpeed, 1},
    {QT_TRANSLATE_NOOP("WinProfile", "Maximale Geschwindigkeit in "), CurveSpeed,
     &ProfileData::getMaxSpeed, 1},
    {QT_TRANSLATE_NOOP("WinProfile", "Durchschnittsgeschwindigkeit in "), CurveSpeed,
     &ProfileData::getMeanSpeed, 1},
    {QT_TRANSLATE_NOOP("WinProfile", "Minimaler Puls in Schläge pro Minute"), CurvePulse,
     &ProfileData::getMinPulse, 0},
    {QT_TRANSLATE_NOOP("WinProfile", "Maximaler Puls in Schläge pro Minute"), CurvePulse,
     &ProfileData::getMaxPulse, 0},
    {QT_TRANSLATE_NOOP("WinProfile", "Mittlerer Puls in Schläge pro Minute"), CurvePulse,
     &ProfileData::getMeanPulse, 0},
    {QT_TRANSLATE_NOOP("WinProfile", "Minimale Leistung in Watt"), CurvePower,
     &ProfileData::getMinPower, 0},
    {QT_TRANSLATE_NOOP("WinProfile", "Maximale Leistung in Watt"), CurvePower,
     &ProfileData::getMaxPower, 0},
    {QT_TRANSLATE_NOOP("WinProfile", "Mittlere Leistung in Watt"), CurvePower,
     &ProfileData::getMeanPower, 0},
    {QT_TRANSLATE_NOOP("WinProfile", "Minimale Trittfrequenz in 1/Minute"), CurveCadence,
     &ProfileData::getMinCadence, 0},
    {QT_TRANSLATE_NOOP("WinProfile", "Maximale Trittfrequenz in 1/Minute"), CurveCadence,
     &ProfileData::getMaxCadence, 0},
    {QT_TRANSLATE_NOOP("WinProfile", "Mittlere Trittfrequenz in 1/Minute"), CurveCadence,
     &ProfileData::getMeanCadence, 0},
};

// In the order of the curve indices. The first three sheet labels are the same literals as the
// text labels, so the mark on those covers both.
constexpr struct
{
    const char *inText, *inSheet;
} curveLabels[ProfileCurve::count] = {
    {QT_TRANSLATE_NOOP("WinProfile", "Hoehe (m)"), "Hoehe (m)"},
    {QT_TRANSLATE_NOOP("WinProfile", "Steigung (%)"), "Steigung (%)"},
    {QT_TRANSLATE_NOOP("WinProfile", "Geschwindigkeit (Km/h)"), "Geschwindigkeit (Km/h)"},
    {QT_TRANSLATE_NOOP("WinProfile", "Pulsprofil (1/min)"),
     QT_TRANSLATE_NOOP("WinProfile", "Puls (1/Min)")},
    {QT_TRANSLATE_NOOP("WinProfile", "Leistungsprofil (Watt)"),
     QT_TRANSLATE_NOOP("WinProfile", "Leistung (Watt)")},
    {QT_TRANSLATE_NOOP("WinProfile", "Trittfrequenz / Drehzahl (1/min)"),
     QT_TRANSLATE_NOOP("WinProfile", "Trittfrequenz (1/Min)")},
};

// QString::number writes a decimal point whatever the locale, which rounded() relies on to read
// the text back.
QString fixed(double value, int decimals)
{
    return QString::number(value, 'f', decimals);
}

double rounded(double value, int decimals)
{
    return fixed(value, decimals).toDouble();
}

// Takes metres per second. The pace is in decimal minutes, not minutes and seconds: 5 m/s give
// 1000 / 5 / 60, shown as "3.3". Below 0.01 m/s the pace would grow without bound, so a mark
// stands for it.
QString speedCell(double speed, bool paceMode)
{
    if (!paceMode)
        return fixed(speed * kmhFactor, 1);
    return speed < 0.01 ? "<<" : fixed(1000 / speed / 60, 1);
}

/// "1:05:09", "47:30"
QString durationCell(double seconds)
{
    // Fractions are cut off, and negative numbers and NaN become 0. 3909 s are 1 hour, 65 % 60 = 5
    // minutes and 9 seconds; below an hour the first part is left out.
    const qint64 whole = qint64(std::fmax(seconds, 0));
    const QString hours = whole >= 3600 ? QString::number(whole / 3600) + ':' : QString();
    return hours + QString::asprintf("%02lld:%02lld", whole / 60 % 60, whole % 60);
}

/// "1:01"
QString hoursAndMinutes(double minutes)
{
    const qint64 whole = qint64(std::fmax(minutes, 0));
    return QString::asprintf("%lld:%02lld", whole / 60, whole % 60);
}

// curve is a bit of the mask here, while valueOf wants the index. A gradient of 0.053 is shown as
// "5.3".
QString valueCell(const PathPoint &point, int curve, bool paceMode)
{
    const double value = ProfileSamples::valueOf(point, indexOf(curve));
    if (curve == CurveSpeed)
        return speedCell(value, paceMode);
    return fixed(curve == CurveGradient ? value * 100 : value, curve == CurvePulse ? 0 : 1);
}

// The largest x that the profile has, in the unit of the axis: minutes or kilometres.
double endOf(const ProfileData &data, bool timeAxis)
{
    return timeAxis ? data.getDuration() / 60 : data.getLength2D() / 1000;
}

Sheet::Cell sheetCell(const ProfileData &data, double x, int curve, ProfileAxes axes)
{
    // Past the end of its own path a profile gets an empty cell, so shorter paths can stand beside
    // the longest.
    if (x > endOf(data, axes.timeAxis))
        return {};
    // valueAt takes seconds or metres, hence the 60 and the 1000. In pace mode the speed is used
    // as it comes, without the km/h factor.
    double value =
        data.valueAt(x * (axes.timeAxis ? 60 : 1000), axes.timeAxis, curve, axes.paceMode);
    if (curve == CurveGradient)
        value *= 100;
    else if (curve == CurveSpeed && !axes.paceMode)
        value *= kmhFactor;
    return rounded(value, 1);
}

} // namespace

QStringList ProfileTexts::overviewLabels(bool paceMode)
{
    const QString speedUnit = paceMode ? tr("Min/Km") : tr("Km/h");
    QStringList labels{tr("Länge der Strecke in Km"),
                       tr("Dauer der Tour in Stunden : Minuten : Sekunden")};
    for (const Figure &figure : figures)
        labels += tr(figure.label) + (figure.needs == CurveSpeed ? speedUnit : QString());
    return labels;
}

QStringList ProfileTexts::overviewCells(const ProfileData &data, bool paceMode)
{
    QStringList cells{fixed(data.getLength3D() / 1000, 3),
                      data.hasTimes() ? durationCell(data.getDuration()) : missing};
    for (const Figure &figure : figures) {
        // Read before the mask is tested, so the getter is called even for a curve that the
        // profile lacks; its result is then dropped.
        const double value = (data.*figure.value)() * figure.factor;
        if (!(data.getCurveMask() & figure.needs))
            cells += missing;
        else if (figure.needs == CurveSpeed)
            cells += speedCell(value, paceMode);
        else
            cells += fixed(value, figure.decimals);
    }
    return cells;
}

std::optional<PathPoint> ProfileTexts::pointAt(const ProfileData &data, double x, bool timeAxis)
{
    if (x < 0 || x > endOf(data, timeAxis))
        return std::nullopt;
    // The two lookups differ in their units: minutes go in as they are, kilometres as metres.
    return timeAxis ? data.pointAtTime(x) : data.pointAtDistance(x * 1000);
}

// The list has the same length in every case, one text for each curve and two for the other axis,
// so a caller can rely on the positions.
QStringList ProfileTexts::valuesAt(const ProfileData &data, double x, ProfileAxes axes)
{
    const auto point = pointAt(data, x, axes.timeAxis);
    QStringList texts;
    for (int index = 0; index < ProfileCurve::count; ++index) {
        const int curve = bitOf(index);
        texts += point && data.getCurveMask() & curve ? valueCell(*point, curve, axes.paceMode)
                                                      : missing;
    }
    if (!point)
        return texts << missing << missing;
    // Along time the last two texts are kilometres done and to go, along distance they are hours
    // and minutes.
    if (axes.timeAxis) {
        const double metres = data.distanceAtTime(x);
        return texts << fixed(metres / 1000, 2) << fixed((data.getLength2D() - metres) / 1000, 2);
    }
    const double minutes = data.timeAtDistance(x);
    return texts << hoursAndMinutes(minutes) << hoursAndMinutes(data.getDuration() / 60 - minutes);
}

QString ProfileTexts::curveText(const ProfileData &data, int curve, ProfileAxes axes)
{
    const QVector<double> x = data.getAxis(axes.timeAxis, false);
    const QVector<double> y = data.getSeries(curve, axes.paceMode, false);
    // Nothing to draw on either axis gives an empty text without a heading. Past this check x and
    // y are read by the same index, so both need the same length.
    if (x.isEmpty() || y.isEmpty())
        return {};
    const QString label = curve == CurveSpeed && axes.paceMode
                              ? tr("Pace (Min/Km)")
                              : tr(curveLabels[indexOf(curve)].inText);
    QString text = (axes.timeAxis ? tr("Min") : tr("Km")) + '\t' + label + "\r\n";
    for (int i = 0; i < x.size(); ++i)
        text += fixed(x[i], 2) + '\t' + fixed(y[i], 1) + "\r\n";
    return text;
}

Sheet ProfileTexts::curveSheet(const Profiles &profiles, int curve, ProfileAxes axes)
{
    constexpr double tooManyRows = 1 << 20; // for a workbook: writing it will fail
    const QString label = curve == CurveSpeed && axes.paceMode
                              ? tr("Geschwindigkeit (Min/Km)")
                              : tr(curveLabels[indexOf(curve)].inSheet);
    Sheet sheet{tr("Werte"), {axes.timeAxis ? tr("Dauer (Min)") : tr("Strecke (Km)")}, {}};
    double longest = 0;
    for (const ProfileData *data : profiles) {
        sheet.columns += data->getPathName() + ": " + label;
        longest = std::max(longest, endOf(*data, axes.timeAxis));
    }

    const double step = axes.timeAxis ? 0.05f : 0.03f;
    // Capping before the cast keeps the quotient within int. 10 km at 0.03 give 333, so the rows
    // run from 0 to 9.99 km. At the cap there are 1048577 rows, because the row for 0 comes on
    // top.
    const int last = int(std::min(longest / step, tooManyRows));
    for (int i = 0; i <= last; ++i) {
        // Each row starts with x alone and then gets one cell for each profile, in the order of
        // the column headings. Rounding x also hides that the float steps are not exactly 0.05 and
        // 0.03.
        Sheet::Row &row = sheet.rows.emplace_back(1, rounded(i * step, 2));
        for (const ProfileData *data : profiles)
            row.push_back(sheetCell(*data, i * step, curve, axes));
    }
    return sheet;
}
