// A line as a list of Gauss-Krüger coordinates (".pth").
#include "geoobjects/model/Path.h"

#include "base/NumberText.h"
#include "base/geodesy/GeoDatumConverter.h"
#include "geoobjects/exchange/ImportedValues.h"
#include "platform/ReadFile.h"
#include "platform/TextDecoding.h"
#include "platform/WriteFile.h"

#include <QFileInfo>

namespace {

// Reading compares the whole first line with this, so a change here would shut out the files
// already written.
const char header[] = "# Path2D file format V1.0 - Orbiscape";
const char countLabel[] = "Pathsize:", selectedLabel[] = "selectedPoint:";
constexpr int firstPointLine = 3;
// Zones are 3 degrees wide, so 120 of them close the circle.
constexpr int zoneCount = 120;

/// In the zone of the nearest meridian. The zones count eastward all around the earth.
P2D toGaussKrueger(const P2D &position)
{
    // Each zone reaches 1.5 degrees to both sides of its meridian: 10.4 gives zone 3 with meridian
    // 9, 10.5 gives zone 4 with meridian 12.
    const int zone = int(std::floor((position.x + 1.5) / 3));
    GeoDatumConverter converter;
    converter.setWgs84ToDhdn();
    P2D grid;
    converter.wgs84ToGaussKrueger(3 * zone, position.y, position.x, &grid.x, &grid.y);
    // The millions of the easting hold the zone; west of zone 0 they would be negative, so zone -1
    // becomes 119.
    return zone < 0 ? grid + V2D(zoneCount * 1e6, 0) : grid;
}

/// Easting and northing, separated by a tab or else by a blank; further columns follow a tab.
std::optional<P2D> readPosition(const QString &line)
{
    // Below 1 means that there is none or that nothing stands before it.
    int separator = line.indexOf('\t');
    if (separator < 1)
        separator = line.indexOf(' ');
    if (separator < 1)
        return std::nullopt;
    const QString rest = line.mid(separator + 1, 300);
    const int tab = rest.indexOf('\t');
    const double easting = numberOrZero(line.left(separator));
    const double northing = numberOrZero(tab < 1 ? rest : rest.left(tab));

    // An easting of 3500000 lies in zone 3.
    const double zone = std::trunc(easting / 1e6);
    if (std::abs(zone) > zoneCount)
        return std::nullopt;
    const P2D position = GeoDatumConverter().gaussKruegerZoneToWgs84(int(zone), easting, northing);
    return isOnEarth(position) ? std::optional(position) : std::nullopt;
}

} // namespace

bool Path::writePath2DFile(const QString &fileName) const
{
    std::string text = std::string(header) + '\n' + countLabel + ' '
                       + std::to_string(getNumPoints()) + '\n' + selectedLabel + " 0";
    for (const auto &point : m_points) {
        const P2D position = point->getGeoPosition();
        // Gives up before the file is touched, so one bad point leaves an existing file as it was.
        if (!isOnEarth(position))
            return false;
        const P2D grid = toGaussKrueger(position);
        text += '\n' + formatFixed(grid.x, 2) + " \t " + formatFixed(grid.y, 2);
    }
    return writeFile(fileName, QByteArray::fromStdString(text));
}

bool Path::readPath2DFile(const QString &fileName)
{
    if (const QString name = QFileInfo(fileName).baseName(); !name.isEmpty())
        setName(name);
    const QStringList lines = decodeLines(readFile(fileName).value_or(QByteArray()));
    if (lines.size() < firstPointLine || lines[0] != header || !lines[1].startsWith(countLabel)
        || !lines[2].startsWith(selectedLabel))
        return false;

    // The points are gathered first: a bad line or a wrong count leaves those of the path alone.
    std::vector<P2D> positions;
    for (const QString &line : lines.mid(firstPointLine)) {
        if (line.isEmpty())
            continue;
        const auto position = readPosition(line);
        if (!position)
            return false;
        positions.push_back(*position);
    }
    // The number begins behind "Pathsize:" and one blank. It has to equal the lines read, which
    // exposes a file that was cut off.
    const int count = lines[1].midRef(10, 50).toInt();
    if (count != int(positions.size()))
        return false;

    appendGeoPositions(*this, positions);
    // Starts right behind the label; toInt() skips the blank.
    const int selected = lines[2].midRef(14, 50).toInt();
    // With three points 0 to 2 are accepted, and 0 also for an empty path; anything else means no
    // selection.
    m_selectedPoint = selected >= 0 && selected < std::max(count, 1) ? selected : -1;
    setModified(true);
    buildDraping();
    return true;
}

bool Path::isProtectedPath2DFile(const QByteArray &content)
{
    // Matches only if a whole line is this text, not a part of one.
    return decodeLines(content).contains("Path protected by Copyright");
}
