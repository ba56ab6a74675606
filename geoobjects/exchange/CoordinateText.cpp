// A line as a text with one pair of coordinates in each row (".txt").
#include "geoobjects/model/Path.h"

#include "base/NumberText.h"
#include "core/CoordManager.h"
#include "geoobjects/exchange/ImportedValues.h"
#include "platform/ReadFile.h"
#include "platform/TextDecoding.h"
#include "platform/WriteFile.h"

#include <QLocale>

namespace {

constexpr int maxCharacters = 51'000'000;
constexpr int derivedZone = -1;

/// Without short rows and comments. None for a text that is too long.
std::optional<QStringList> dataRows(const QByteArray &bytes)
{
    QStringList rows;
    int characters = 0;
    for (const QString &row : decodeLines(bytes)) {
        if (row.size() <= 3)
            continue;
        characters += row.size();
        const auto first = std::find_if(row.begin(), row.end(), [](QChar c) { return c != ' '; });
        if (first == row.end() || !QStringView(u"#;*").contains(*first))
            rows += row;
    }
    return characters > maxCharacters ? std::nullopt : std::optional(rows);
}

/// As the user writes numbers, else with a point. 0 for no number.
double readNumber(const QString &text, const QLocale &locale)
{
    const double number = locale.toDouble(text);
    return number != 0 && std::isfinite(number) ? number : numberOrZero(text);
}

/// The first two columns of each row. None unless all of them are numbers other than 0.
std::optional<std::vector<P2D>> readPairs(const QStringList &rows, QChar separator)
{
    QLocale locale;
    locale.setNumberOptions(QLocale::RejectGroupSeparator); // "50.123" is no 50123

    std::vector<P2D> pairs;
    for (const QString &row : rows) {
        const int end = row.indexOf(separator);
        if (end < 1)
            return std::nullopt;
        QString second = row.mid(end + 1, 200).trimmed();
        if (const int next = second.indexOf(separator); next >= 1)
            second.truncate(next);
        const P2D pair(readNumber(row.left(end), locale), readNumber(second, locale));
        if (pair.x == 0 || pair.y == 0)
            return std::nullopt;
        pairs.push_back(pair);
    }
    return pairs;
}

std::optional<std::vector<P2D>> readPairs(const QStringList &rows)
{
    for (const QChar separator : QStringView(u",; \t:/\\|")) {
        if (auto pairs = readPairs(rows, separator))
            return pairs;
    }
    return std::nullopt;
}

/// Latitude and longitude, or else a position in the grid of Luxembourg.
P2D toGeographic(const P2D &pair)
{
    if (pair.x < 360)
        return {pair.y, pair.x};
    return CoordManager::instance()->systemToGeographic(pair, CoordSystem::LuRef, derivedZone);
}

} // namespace

bool Path::writeCoordinateText(const QString &fileName, int system) const
{
    std::string text;
    for (const auto &point : m_points) {
        const P2D position = point->getGeoPosition();
        const P2D pair =
            system == CoordSystem::Geographic
                ? P2D(position.y, position.x)
                : CoordManager::instance()->geographicToSystem(position, system, derivedZone);
        text += formatFixed(pair.x, 8) + ',' + formatFixed(pair.y, 8) + "\r\n";
    }
    return writeFile(fileName, QByteArray::fromStdString(text));
}

bool Path::readCoordinateText(const QString &fileName)
{
    const auto bytes = readFile(fileName);
    const auto rows = bytes ? dataRows(*bytes) : std::nullopt;
    auto positions = rows ? readPairs(*rows) : std::nullopt;
    if (!positions)
        return false;
    for (P2D &position : *positions) {
        position = toGeographic(position);
        if (!isOnEarth(position))
            return false;
    }
    appendGeoPositions(*this, *positions);
    setModified(true);
    return true;
}
