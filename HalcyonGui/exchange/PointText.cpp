/*
 * Reads a point list row by row and checks the range and quotes of each row it takes; one that
 * fails discards the whole list, so no partial result comes out.
 */
#include "HalcyonGui/exchange/PointText.h"

#include "geoobjects/exchange/ImportedValues.h"
#include "platform/ReadFile.h"
#include "platform/TextDecoding.h"

namespace {

std::optional<PointRow> readRow(const QString &row, int comma)
{
    const QString rest = row.mid(comma + 1, 200);
    // A 0 for an unreadable number falls outside both ranges below.
    const P2D position(numberOrZero(row.left(comma)), numberOrZero(rest.section(',', 0, 0)));
    // Everything behind the second comma, so the text may hold commas itself.
    const QString quoted = rest.section(',', 1);
    if (position.x < 1 || position.x > 30 || position.y < 30 || position.y > 70)
        return std::nullopt;
    // A lone quote would pass as both start and end, hence the length test.
    if (quoted.size() < 2 || !quoted.startsWith('"') || !quoted.endsWith('"'))
        return std::nullopt;
    return PointRow{position, quoted.mid(1, quoted.size() - 2)};
}

} // namespace

std::optional<std::vector<PointRow>> readPointText(const QString &fileName)
{
    const auto bytes = readFile(fileName);
    if (!bytes)
        return std::nullopt;
    std::vector<PointRow> points;
    for (const QString &row : decodeLines(*bytes)) {
        const int comma = row.indexOf(',');
        if (comma < 1)
            continue;
        const auto point = readRow(row, comma);
        if (!point)
            return std::nullopt;
        points.push_back(*point);
    }
    return points;
}
