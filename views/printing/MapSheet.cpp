/*
 * Works out scales and page areas, without drawing anything. A sheet gets the scale at which its
 * area fits the room, rounded up so that it still fits. A line is followed piece by piece, each
 * page taking as much of it as its usable share can hold.
 */
#include "views/printing/MapSheet.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double usedShare = 0.9; ///< of a page along a line; the rest overlaps with its neighbours

double roundUpScale(double scale)
{
    // 23456 has the step 100 and becomes 23500. Below 1000 the step stays 1, and a scale of 0,
    // from an area without extent, becomes 1.
    const double step = std::max(1., std::pow(10, std::floor(std::log10(scale)) - 2));
    return std::max(1., std::ceil(scale / step)) * step;
}

P2D centreOf(const BBox2D &box)
{
    return interpolate(box.min, 0.5, box.max);
}

/// How much of the way can be gone before what was covered grows beyond \a size: 0 to 1.
double shareThatFits(const BBox2D &covered, const V2D &size, const P2D &from, const P2D &to)
{
    // One axis at a time; the smaller share wins. From 0 to 3000 with 900 allowed, 900 is reached:
    // 0.3.
    const auto along = [](double from, double to, double lowest, double highest) {
        const double reached = qBound(lowest, to, highest);
        return reached == to || from == to ? 1 : (reached - from) / (to - from);
    };
    return std::min(along(from.x, to.x, covered.max.x - size.x, covered.min.x + size.x),
                    along(from.y, to.y, covered.max.y - size.y, covered.min.y + size.y));
}

} // namespace

QSize toPixels(const QSizeF &paper)
{
    return {std::max(1, int(paper.width() * pixelsPerMillimetre)),
            std::max(1, int(paper.height() * pixelsPerMillimetre))};
}

QSizeF toPaper(const QSize &pixels)
{
    return QSizeF(pixels) / pixelsPerMillimetre;
}

MapSheet MapSheet::filling(const BBox2D &area, const QSize &room)
{
    const QSizeF paper = toPaper(room);
    // The tighter direction decides: 5000 m on 200 mm are 25 m per millimetre, 1 : 25,000.
    const double metresPerMillimetre =
        std::max(area.width() / paper.width(), area.height() / paper.height());
    return {centreOf(area), roundUpScale(1000 * metresPerMillimetre), room};
}

MapSheet MapSheet::fitted(const BBox2D &area, const QSize &room)
{
    MapSheet sheet = filling(area, room);
    sheet.pixels = (QSizeF(area.width(), area.height()) / sheet.metresPerPixel()).toSize();
    return sheet;
}

std::vector<BBox2D> layPagesAlong(const std::vector<P2D> &line, const V2D &page, size_t mostPages)
{
    if (line.empty())
        return {};
    std::vector<BBox2D> pages;
    P2D at = line.front();
    // Only the inner loop advances, so a long segment can be cut by several pages. With pages of
    // 1000 m a straight line of 3000 m is cut at 900, 1800 and 2700: four pages.
    for (size_t next = 0; next < line.size();) {
        // Also ends the loop if a page without extent makes no headway.
        if (pages.size() == mostPages)
            return {};
        BBox2D covered(at, at);
        for (; next < line.size(); ++next) {
            const double share = shareThatFits(covered, page * usedShare, at, line[next]);
            at = at + (line[next] - at) * share;
            covered.extend(at);
            if (share < 1)
                break;
        }
        pages.emplace_back(centreOf(covered) - page * 0.5, centreOf(covered) + page * 0.5);
    }
    return pages;
}
