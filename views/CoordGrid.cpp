#include "views/CoordGrid.h"

#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "engine/Gl.h"
#include "views/MapPixels.h"
#include "views/TextPictures.h"

#include <QApplication>

namespace {

constexpr double leastSpacing = 80; ///< pixels
constexpr int segments = 24;        ///< of a line: a grid is curved on the map of another one

/// Without zones a system has one for the whole map.
std::vector<CoordZoneInfo> zonesOf(const CoordSystemInfo &system)
{
    if (!system.zones.empty())
        return system.zones;
    CoordZoneInfo everywhere;
    everywhere.number = -1;
    everywhere.west = -180;
    everywhere.east = 180;
    return {everywhere};
}

bool isInside(const CoordZoneInfo &zone, const P2D &grid)
{
    const double longitude = CoordManager::instance()->gridToGeographic(grid).x;
    return longitude >= zone.west && longitude <= zone.east;
}

/// What the zone covers of the area, in coordinates of the display system.
BBox2D displayBox(const CoordZoneInfo &zone, const BBox2D &area)
{
    BBox2D box;
    constexpr int samples = 16;
    for (int row = 0; row <= samples; ++row) {
        for (int column = 0; column <= samples; ++column) {
            const P2D grid(area.min.x + area.width() * column / samples,
                           area.min.y + area.height() * row / samples);
            if (isInside(zone, grid))
                box.extend(CoordManager::instance()->gridToDisplay(grid.x, grid.y, zone.number));
        }
    }
    return box;
}

/// The point of the way from \a inside to \a outside that lies on the zone's border.
P2D findBorder(const CoordZoneInfo &zone, P2D inside, P2D outside)
{
    for (int i = 0; i < 20; ++i) {
        const P2D middle = interpolate(inside, 0.5, outside);
        (isInside(zone, middle) ? inside : outside) = middle;
    }
    return inside;
}

/// The part of the line from \a from to \a to (display system) that lies in the zone.
std::vector<P2D> tracePart(const CoordZoneInfo &zone, const P2D &from, const P2D &to)
{
    std::vector<P2D> line;
    P2D previous;
    bool wasInside = false;
    for (int i = 0; i <= segments; ++i) {
        const P2D display = interpolate(to, double(i) / segments, from);
        const P2D grid = CoordManager::instance()->displayToGrid(display.x, display.y, zone.number);
        const bool nowInside = isInside(zone, grid);
        if (i > 0 && nowInside != wasInside)
            line.push_back(nowInside ? findBorder(zone, grid, previous)
                                     : findBorder(zone, previous, grid));
        if (nowInside)
            line.push_back(grid);
        previous = grid;
        wasInside = nowInside;
    }
    return line;
}

double chooseStep(const std::vector<double> &steps, const BBox2D &box, const BBox2D &area,
                  double metresPerPixel)
{
    const double unitsPerMetre = std::max(box.width() / area.width(), box.height() / area.height());
    for (const double step : steps) {
        if (step >= leastSpacing * metresPerPixel * unitsPerMetre)
            return step;
    }
    return steps.empty() ? 0 : steps.back();
}

} // namespace

CoordGrid::CoordGrid() = default;
CoordGrid::~CoordGrid() = default;

std::vector<CoordGrid::Line> CoordGrid::makeLines(const BBox2D &area, double metresPerPixel)
{
    const CoordSystemInfo system = CoordManager::instance()->getDisplaySystemInfo();
    std::vector<Line> lines;
    for (const CoordZoneInfo &zone : zonesOf(system)) {
        const BBox2D box = displayBox(zone, area);
        if (box.isEmpty())
            continue;
        const double step = chooseStep(system.steps, box, area, metresPerPixel);
        if (!(step > 0))
            continue;
        const auto add = [&](bool isNorthing, const P2D &from, const P2D &to) {
            std::vector<P2D> points = tracePart(zone, from, to);
            if (points.size() > 1)
                lines.push_back({isNorthing, std::move(points)});
        };
        for (double i = std::ceil(box.min.x / step); i * step <= box.max.x; ++i)
            add(false, {i * step, box.min.y}, {i * step, box.max.y});
        for (double i = std::ceil(box.min.y / step); i * step <= box.max.y; ++i)
            add(true, {box.min.x, i * step}, {box.max.x, i * step});
    }
    return lines;
}

void CoordGrid::draw(DispOpenGL *display)
{
    if (!m_texts)
        m_texts = std::make_unique<TextPictures>(QApplication::font());

    const MapPixels toPixel(display);
    const std::vector<Line> lines = makeLines(toPixel.area, toPixel.metresPerPixel);
    const ColorRGBA color = ConfigManager::instance()->gridColor;

    display->loadPixelProjection();
    glDisable(GL_TEXTURE_2D);
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glColor4f(color.r / 255, color.g / 255, color.b / 255, 0.75f);
    glLineWidth(1);
    for (const Line &line : lines) {
        glBegin(GL_LINE_STRIP);
        for (const P2D &point : line.points) {
            const P2D pixel = toPixel(point);
            glVertex2d(std::floor(pixel.x) + 0.5, std::floor(pixel.y) + 0.5);
        }
        glEnd();
    }

    CoordManager &coordinates = *CoordManager::instance();
    constexpr double lineHeight = 16;
    const double top = toPixel.height - 10.0;
    for (const Line &line : lines) {
        // The value stands where the line enters the picture: on the left, or at the top.
        const P2D &end = line.isNorthing ? line.points.front() : line.points.back();
        QString x, y;
        coordinates.formatPosition(coordinates.gridToGeographic(end), &x, &y);
        const P2D pixel = toPixel(end);
        const double halfWidth = m_texts->width(x) / 2.0;
        if (line.isNorthing && pixel.y < top - lineHeight) // the upper corner belongs to the others
            m_texts->draw(y, std::max(4.0, pixel.x), pixel.y, TextPictures::Left);
        else if (!line.isNorthing && pixel.x > halfWidth && pixel.x < toPixel.width - halfWidth)
            m_texts->draw(x, pixel.x, std::min(top, pixel.y), TextPictures::Center);
    }
}
