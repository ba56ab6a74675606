// The texts of positions, as CoordManager shows and reads them.

#include "base/geodesy/GeoDatumConverter.h"
#include "core/CoordManager.h"

#include <QLocale>
#include <cmath>

namespace {

const QString cut = "..."; ///< stands for the half of an MGRS reference in the other text

QString degreesText(double value, int subType)
{
    value += 0.0005 / 3600; // so that a whole number does not show as 59.99 of the part below it
    if (subType == 2)
        return QString::number(value, 'f', 6) + "°";

    // Rounded to the last digit shown first: nothing then reads 60 minutes or seconds.
    const int unitsPerMinute = subType == 0 ? 6000 : 10000;
    const double units = std::round(value * 60 * unitsPerMinute);
    const double degrees = std::floor(units / (60 * unitsPerMinute));
    const double minutes = units / unitsPerMinute - degrees * 60;
    if (subType == 1)
        return QString("%1° %2'").arg(degrees).arg(minutes, 0, 'f', 4);

    const double wholeMinutes = std::floor(minutes);
    const double seconds = (units - (degrees * 60 + wholeMinutes) * unitsPerMinute) / 100;
    return QString("%1° %2' %3\"").arg(degrees).arg(wholeMinutes).arg(seconds, 0, 'f', 2);
}

/// A number as the user writes it, or with a point; 0 when it is none.
double parseNumber(const QString &text, bool *isNumber = nullptr)
{
    for (QLocale locale : {QLocale(), QLocale::c()}) {
        // A group separator here is the decimal point there.
        locale.setNumberOptions(QLocale::RejectGroupSeparator);
        bool isValid = false;
        const double value = locale.toDouble(text, &isValid);
        if (isNumber)
            *isNumber = isValid && std::isfinite(value);
        if (isValid && std::isfinite(value))
            return value;
    }
    return 0;
}

/// The same of a grid: one that no map has is 0.
double parseGridNumber(const QString &text, bool *isNumber = nullptr)
{
    const double value = parseNumber(text, isNumber);
    return std::abs(value) <= std::numeric_limits<float>::max() ? value : 0;
}

/// Takes the number in front of \a mark from the text. Without the mark, a number is the last part.
double takePart(QString &text, QChar mark)
{
    const int end = text.indexOf(mark);
    bool isNumber = false;
    const double value = parseNumber(text.left(end), &isNumber);
    if (end >= 0)
        text.remove(0, end + 1);
    else if (isNumber)
        text.clear();
    return value;
}

double parseDegrees(QString text)
{
    const double degrees = takePart(text, u'°');
    const double minutes = takePart(text, '\'');
    const double seconds = takePart(text, '"');
    return degrees + minutes / 60 + seconds / 3600;
}

/// The MGRS reference that the two texts (without blanks, in capitals) hold together.
QString joinMgrs(const QString &x, const QString &y)
{
    const bool isXCut = x.contains(cut), isYCut = y.contains(cut);
    if (isXCut && isYCut && x.size() > 11 && y.size() > 11 && x.endsWith(cut)
        && x.left(5) == y.left(5))
        return QString(y).replace(y.indexOf(cut), cut.size(), x.mid(5, 10).remove(cut));

    if (!isXCut && x.size() >= 8 && x.size() <= 11 && x.size() == y.size() + 5
        && parseNumber(y) > 0)
        return x + y;
    if ((x.size() < 3 || isXCut) && !isYCut && y.size() > 10 && y.size() > x.size())
        return y;
    if ((y.size() < 3 || isYCut) && !isXCut && x.size() > 10 && x.size() >= y.size())
        return x;
    return {};
}

void formatMgrs(int zone, double easting, double northing, QString *xText, QString *yText,
                bool withCaptions)
{
    std::string reference; // 32UMV1234567890
    if (GeoDatumConverter::utmToMgrs(zone, 'N', easting, northing, 5, &reference)) {
        *xText = CoordManager::tr("Error");
        yText->clear();
        return;
    }
    const QString text = QString::fromStdString(reference);
    const QString square = text.left(3) + ' ' + text.mid(3, 2) + ' ';
    const QString right = text.mid(5, 5), up = text.mid(10);
    *xText = withCaptions ? square + CoordManager::tr("Rechts: ") + right : square + right + cut;
    *yText = withCaptions ? CoordManager::tr("Hoch: ") + up : square + cut + up;
}

void formatUtm(double longitude, double latitude, bool asMgrs, QString *xText, QString *yText,
               bool withCaptions)
{
    const int zone = longitude < 6 ? 31 : longitude <= 12 ? 32 : 33;
    GeoDatumConverter converter;
    double easting = 0, northing = 0;
    converter.setWgs84ToWgs84();
    converter.wgs84ToUtm(6 * zone - 183, latitude, longitude, &easting, &northing);
    easting -= zone * 1e6;

    if (asMgrs) {
        formatMgrs(zone, easting, northing, xText, yText, withCaptions);
    } else if (withCaptions) {
        *xText = QString::number(zone) + (latitude > 48 ? "U " : "T ")
                 + CoordManager::tr("Rechts: ") + QString::number(easting, 'f', 1);
        *yText = CoordManager::tr("Hoch: ") + QString::number(northing, 'f', 1);
    } else {
        *xText = QString::number(zone) + ' ' + QString::number(easting, 'f', 0);
        *yText = QString::number(northing, 'f', 0);
    }
}

} // namespace

void CoordManager::formatPosition(double longitude, double latitude, QString *xText, QString *yText,
                                  bool withCaptions)
{
    const QString right = withCaptions ? tr("Rechts: ") : QString();
    const QString up = withCaptions ? tr("Hoch: ") : QString();
    m_displaySubType = std::max(m_displaySubType, 0);

    switch (m_displaySystem) {
    case CoordSystem::Utm:
        formatUtm(longitude, latitude, m_displaySubType == 1, xText, yText, withCaptions);
        return;
    case CoordSystem::GaussKrueger:
    case CoordSystem::LuRef:
    case CoordSystem::Ch1903:
    case CoordSystem::Bmn: {
        m_displaySubType = std::min(m_displaySubType, 4);
        const P2D grid = geographicToSystem(longitude, latitude, m_displaySystem, -1);
        *xText = right + QString::number(grid.x, 'f', m_displaySubType);
        *yText = up + QString::number(grid.y, 'f', m_displaySubType);
        return;
    }
    }
    m_displaySubType = std::min(m_displaySubType, 2);
    *xText = (withCaptions ? tr("Länge: ") : "") + degreesText(longitude, m_displaySubType);
    *yText = (withCaptions ? tr("Breite: ") : "") + degreesText(latitude, m_displaySubType);
}

bool CoordManager::parsePosition(const QString &xText, const QString &yText, double *longitude,
                                 double *latitude) const
{
    P2D position;
    bool isRead = true;
    switch (m_displaySystem) {
    case CoordSystem::Utm: {
        int meridian = 0;
        double x = 0, y = 0;
        isRead = parseUtmText(xText, yText, &meridian, &x, &y);
        if (isRead)
            position = systemToGeographic(x, y, CoordSystem::Utm, (meridian + 183) / 6);
        break;
    }
    case CoordSystem::GaussKrueger:
    case CoordSystem::LuRef:
    case CoordSystem::Ch1903:
    case CoordSystem::Bmn: {
        double x = parseGridNumber(xText);
        if (m_displaySystem == CoordSystem::GaussKrueger && x < 1e6)
            x += 3e6;
        position = systemToGeographic(x, parseGridNumber(yText), m_displaySystem, -1);
        break;
    }
    default:
        position = {parseDegrees(xText), parseDegrees(yText)};
    }
    *longitude = position.x;
    *latitude = position.y;
    return isRead;
}

P2D CoordManager::parsePosition(const QString &xText, const QString &yText, bool *isRead) const
{
    P2D position;
    const bool result = parsePosition(xText, yText, &position.x, &position.y);
    if (isRead)
        *isRead = result;
    return position;
}

bool CoordManager::parseUtmText(const QString &xText, const QString &yText, int *centralMeridian,
                                double *x, double *y)
{
    constexpr int maxMgrsLength = 19;

    QString right = xText.trimmed().remove(' ').toUpper();
    const QString up = yText.trimmed().remove(' ').toUpper();
    bool isRightNumber = false, isUpNumber = false;
    *x = parseGridNumber(right, &isRightNumber);
    *y = parseGridNumber(up, &isUpNumber);
    if (!isRightNumber)
        *x = parseGridNumber(QString(right).remove(3, 1), &isRightNumber);
    int zone = int(std::clamp(*x / 1e6, 0.0, 99.0));
    if (!isRightNumber || !isUpNumber || zone < 31 || zone > 33) {
        const QString reference = joinMgrs(right, up);
        char hemisphere = 0;
        if (reference.isEmpty() || reference.size() > maxMgrsLength
            || GeoDatumConverter::mgrsToUtm(reference.toStdString(), &zone, &hemisphere, x, y)
            || zone < 31 || zone > 33 || hemisphere != 'N')
            return false;
        *x += zone * 1e6;
    }
    *centralMeridian = 6 * zone - 183;
    return true;
}
