#include "views/CoordGrid.h"

#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "engine/Gl.h"
#include "resources/textures/PixelRatio.h"
#include "views/MapPixels.h"
#include "views/TextPictures.h"

#include <QApplication>

namespace {

constexpr double leastSpacing = 80; ///< pixels
constexpr double gap = 8;           ///< between two values, in pixels
constexpr double footer = 44;       ///< pixels at the bottom for scale bar and copyright line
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
    display->loadPixelProjection();
    drawLines(lines, toPixel);
    drawValues(lines, toPixel);
}

void CoordGrid::drawLines(const std::vector<Line> &lines, const MapPixels &toPixel) const
{
    const ColorRGBA color = ConfigManager::instance()->gridColor;
    glDisable(GL_TEXTURE_2D);
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_LINE_SMOOTH);
    glColor4f(color.r / 255, color.g / 255, color.b / 255, 0.75f);
    setLineWidth(1);
    for (const Line &line : lines) {
        // On the middle of its pixels a straight line is sharp.
        const P2D start = toPixel(line.points.front());
        const V2D shift = line.isNorthing ? V2D(0, std::floor(start.y) + 0.5 - start.y)
                                          : V2D(std::floor(start.x) + 0.5 - start.x, 0);
        glBegin(GL_LINE_STRIP);
        for (const P2D &point : line.points) {
            const P2D pixel = toPixel(point) + shift;
            glVertex2d(pixel.x, pixel.y);
        }
        glEnd();
    }
}

/// Each value stands where its line enters the picture, on the left or at the top. Those that would
/// cover each other or what stands at the bottom are left out.
void CoordGrid::drawValues(const std::vector<Line> &lines, const MapPixels &toPixel)
{
    CoordManager &coordinates = *CoordManager::instance();
    const double top = toPixel.height;
    const QRectF room(0, footer, toPixel.width, top - footer);
    std::vector<QRectF> taken;
    for (const Line &line : lines) {
        const P2D &end = line.isNorthing ? line.points.front() : line.points.back();
        QString x, y;
        coordinates.formatPosition(coordinates.gridToGeographic(end), &x, &y);
        const QString &text = line.isNorthing ? y : x;

        const P2D pixel = toPixel(end);
        QRectF place({}, m_texts->size(text));
        if (line.isNorthing)
            place.moveCenter({std::max(0.0, pixel.x) + place.width() / 2, pixel.y});
        else
            place.moveCenter({pixel.x, std::min(top, pixel.y) - place.height() / 2});
        const bool isTaken = std::any_of(taken.begin(), taken.end(), [&](const QRectF &other) {
            return other.intersects(place);
        });
        if (isTaken || !room.contains(place))
            continue;
        taken.push_back(place.adjusted(-gap, 0, gap, 0));
        m_texts->draw(text, place.center().x(), place.center().y(), TextPictures::Center);
    }
}
