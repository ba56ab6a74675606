/*
 * Sorts line segments into square cells of 64 metres, so that a search looks only at the cells
 * around a place. Adding and searching choose their cells in the same way, through forCells, and a
 * segment is entered in each cell that its bounding box touches.
 */
#include "sample/landscape/SegmentGrid.h"

#include "sample/landscape/Relief.h"

#include <algorithm>

namespace {

constexpr double cellSize = 64;
constexpr int cells = int((Landscape::size + 2 * Relief::margin) / cellSize);

int cellOf(double x)
{
    // Places outside the grid fall into its border cells, for adding and searching alike, so lines
    // far out are still found.
    return std::clamp(int((x + Relief::margin) / cellSize), 0, cells - 1);
}

/// Calls \a use with the index of each cell between two places.
template <class Use>
void forCells(const P2D &min, const P2D &max, Use use)
{
    for (int row = cellOf(min.y); row <= cellOf(max.y); ++row) {
        for (int column = cellOf(min.x); column <= cellOf(max.x); ++column)
            use(std::size_t(row * cells + column));
    }
}

} // namespace

P2D nearestOnSegment(const P2D &p, const P2D &a, const P2D &b)
{
    const V2D ab = b - a;
    const double length = dot(ab, ab);
    return length > 0 ? a + std::clamp(dot(p - a, ab) / length, 0.0, 1.0) * ab : a;
}

SegmentGrid::SegmentGrid() : m_cells(std::size_t(cells) * cells) {}

void SegmentGrid::add(const Polyline &line, int owner)
{
    for (std::size_t i = 1; i < line.size(); ++i) {
        const P2D &a = line[i - 1], &b = line[i];
        forCells(minP2D(a, b), maxP2D(a, b), [&](std::size_t cell) {
            m_cells[cell].push_back({a, b, owner});
        });
    }
}

SegmentGrid::Hit SegmentGrid::nearest(const P2D &p, double limit, int except) const
{
    Hit hit;
    const V2D reach(limit, limit);
    forCells(p - reach, p + reach, [&](std::size_t cell) {
        for (const Segment &segment : m_cells[cell]) {
            if (segment.owner == except)
                continue;
            const P2D point = nearestOnSegment(p, segment.a, segment.b);
            const double away = distance(p, point);
            // A segment met again in another cell changes nothing, as only a smaller distance
            // replaces the hit; of equal ones the first stays.
            if (away <= limit && away < hit.distance)
                hit = {away, point, segment.owner};
        }
    });
    return hit;
}
