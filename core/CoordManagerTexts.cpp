// The texts of positions, as CoordManager shows and reads them.

#include "base/geodesy/GeoDatumConverter.h"
#include "core/CoordManager.h"

#include <QLocale>
#include <QRegularExpression>
#include <cmath>
#include <optional>

namespace {

const QString cut = "..."; ///< stands for the half of an MGRS reference in the other text

QString unsignedDegreesText(double value, int subType)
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

/// The sign belongs to the whole angle; one that shows as zero has none.
QString degreesText(double value, int subType)
{
    const QString text = unsignedDegreesText(std::abs(value), subType);
    return value < 0 && text != unsignedDegreesText(0, subType) ? '-' + text : text;
}

/// A number as the user writes it, or with a point.
std::optional<double> parseNumber(const QString &text)
{
    for (QLocale locale : {QLocale(), QLocale::c()}) {
        // A group separator here is the decimal point there.
        locale.setNumberOptions(QLocale::RejectGroupSeparator);
        bool isValid = false;
        const double value = locale.toDouble(text, &isValid);
        if (isValid && std::isfinite(value))
            return value;
    }
    return std::nullopt;
}

/// Degrees, minutes and seconds, of which any may be left out. The last one needs no mark.
std::optional<double> parseDegrees(QString text)
{
    std::optional<double> angle;
    double unit = 1;
    for (const QChar mark : QStringView(u"°'\"")) {
        const int end = text.indexOf(mark);
        if (const auto part = parseNumber(text.left(end))) {
            if (angle && std::signbit(*part)) // the sign stands in front of all
                return std::nullopt;
            angle = angle ? *angle + std::copysign(*part * unit, *angle) : *part * unit;
            text = end < 0 ? QString() : text.mid(end + 1);
        }
        unit /= 60;
    }
    return text.trimmed().isEmpty() ? angle : std::nullopt;
}

std::optional<P2D> parseGeographic(const QString &xText, const QString &yText)
{
    const auto longitude = parseDegrees(xText), latitude = parseDegrees(yText);
    if (!longitude || !latitude || std::abs(*longitude) > 180 || std::abs(*latitude) > 90)
        return std::nullopt;
    return P2D(*longitude, *latitude);
}

/// The projections make some place of any two numbers. It is the right one when it leads back to
/// them, as closely as the formulas do far from their country.
std::optional<P2D> placeOnEarth(const CoordManager &coordinates, const P2D &grid, int system)
{
    constexpr double tolerance = 1000; // metres
    const int zone = CoordManager::zoneOfEasting(grid.x, system);
    const P2D place = coordinates.systemToGeographic(grid, system, zone);
    const P2D back = coordinates.geographicToSystem(place, system, zone);
    return distance(back, grid) <= tolerance ? std::optional(place) : std::nullopt;
}

std::optional<P2D> parseGrid(const QString &xText, const QString &yText, int system)
{
    if (system == CoordSystem::Utm) {
        int meridian = 0;
        P2D grid;
        const bool isRead = CoordManager::parseUtmText(xText, yText, &meridian, &grid.x, &grid.y);
        return isRead ? std::optional(grid) : std::nullopt;
    }
    const auto x = parseNumber(xText), y = parseNumber(yText);
    if (!x || !y)
        return std::nullopt;
    if (system != CoordSystem::GaussKrueger || *x >= 1e6)
        return P2D(*x, *y);
    return *x >= 0 ? std::optional(P2D(*x + 3e6, *y)) : std::nullopt; // without a zone: the third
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

    if (m_displaySystem == CoordSystem::Utm) {
        formatUtm(longitude, latitude, m_displaySubType == 1, xText, yText, withCaptions);
        return;
    }
    if (hasGrid(m_displaySystem)) {
        m_displaySubType = std::min(m_displaySubType, 4);
        const P2D grid = geographicToSystem(longitude, latitude, m_displaySystem, -1);
        *xText = right + QString::number(grid.x, 'f', m_displaySubType);
        *yText = up + QString::number(grid.y, 'f', m_displaySubType);
        return;
    }
    m_displaySubType = std::min(m_displaySubType, 2);
    *xText = (withCaptions ? tr("Länge: ") : "") + degreesText(longitude, m_displaySubType);
    *yText = (withCaptions ? tr("Breite: ") : "") + degreesText(latitude, m_displaySubType);
}

bool CoordManager::parsePosition(const QString &xText, const QString &yText, double *longitude,
                                 double *latitude) const
{
    std::optional<P2D> position;
    if (!hasGrid(m_displaySystem))
        position = parseGeographic(xText, yText);
    else if (const auto grid = parseGrid(xText, yText, m_displaySystem))
        position = placeOnEarth(*this, *grid, m_displaySystem);
    *longitude = position ? position->x : 0;
    *latitude = position ? position->y : 0;
    return position.has_value();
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
    // The converter would stop at a letter among the digits and take what stands before it.
    static const QRegularExpression mgrsForm("^[0-9]+[A-Z]+[0-9]*$");

    const QString right = xText.trimmed().remove(' ').toUpper();
    const QString up = yText.trimmed().remove(' ').toUpper();
    auto easting = parseNumber(right);
    if (!easting)
        easting = parseNumber(QString(right).remove(3, 1));
    const auto northing = parseNumber(up);
    *x = easting.value_or(0);
    *y = northing.value_or(0);
    int zone = zoneOfEasting(*x, CoordSystem::Utm);
    if (!northing || zone < 31 || zone > 33) {
        const QString reference = joinMgrs(right, up);
        char hemisphere = 0;
        if (!mgrsForm.match(reference).hasMatch() || reference.size() > maxMgrsLength
            || GeoDatumConverter::mgrsToUtm(reference.toStdString(), &zone, &hemisphere, x, y)
            || zone < 31 || zone > 33 || hemisphere != 'N')
            return false;
        *x += zone * 1e6;
    }
    *centralMeridian = 6 * zone - 183;
    return true;
}
