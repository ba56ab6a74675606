/*
 * Lays whole tiles over an area and describes them. The constructor rounds the area up to full
 * tiles and widens box to match; tileBox and header then work from box, columns and rows. With a
 * refused area both counts stay 0, so tileCount has to be checked before tileBox divides by them.
 */
#include "pdaexport/export/ExportGrid.h"

#include "core/CoordSystemInfo.h"

#include <algorithm>
#include <cmath>

ExportGrid::ExportGrid(const BBox2D &area, double metresPerPixel)
{
    constexpr double mostPixels = 30'000.0 * tileSize;
    // Rounds up, but forgives a tiny excess: 512.3 becomes 513, 512.000001 becomes 512.
    const double width = std::floor(area.width() / metresPerPixel + 0.99999);
    const double height = std::floor(area.height() / metresPerPixel + 0.99999);
    // Written as a negation so that NaN is refused too.
    if (!(width >= 1 && width <= mostPixels && height >= 1 && height <= mostPixels))
        return;
    columns = int(std::ceil(width / tileSize));
    rows = int(std::ceil(height / tileSize));
    // 1000 pixels need 2 tiles, so 24 are spare and 12 go to each side.
    const V2D margin((columns * tileSize - width) * metresPerPixel / 2,
                     (rows * tileSize - height) * metresPerPixel / 2);
    box = BBox2D(area.min - margin, area.max + margin + V2D(1, 1));
}

BBox2D ExportGrid::tileBox(int column, int row) const
{
    const double width = box.width() / columns, height = box.height() / rows;
    return {{box.min.x + width * column, box.max.y - height * row},
            {box.min.x + width * (column + 1), box.max.y - height * (row + 1)}};
}

std::string ExportGrid::header(int coordinateSystem, int zone) const
{
    static const char *const systems[] = {"GK", "GEO", "UTM", "LUREF", "CH1903", "BMN"};
    static_assert(std::size(systems) == CoordSystem::Last + 1);
    std::string text;
    for (const double edge : {box.min.x, box.max.y, box.max.x, box.min.y})
        text += std::to_string(std::int64_t(edge + 0.5)) + "\r\n";
    for (const int count : {columns * tileSize, rows * tileSize, columns, rows})
        text += std::to_string(count) + "\r\n";
    text += "Daten\r\nepf\r\n";
    // As unsigned, a negative number is out of range too and leaves the line empty.
    if (unsigned(coordinateSystem) < std::size(systems))
        text += systems[coordinateSystem];
    return text + "\r\n" + std::to_string(zone) + "\r\n";
}

double estimateExportSize(double amount, int resolution)
{
    constexpr double slopes[] = {0.089108911, 0.018525805, 0.007813809, 0.004379562};
    const double size = slopes[resolution] * amount + 0.5;
    if (resolution > 0)
        return size;
    // Blends two lines between 300 and 500: at 400 the mean of 36.1 and 34.6 gives 35.4.
    const double largeShare = std::clamp((amount - 300) / 200, 0.0, 1.0);
    return size * (1 - largeShare) + largeShare * (0.043985338 * amount + 17);
}
