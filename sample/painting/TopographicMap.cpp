/*
 * Draws one picture of the topographic map in layers, each over the ones before: ground, trees,
 * waters, tracks, roads, railways, buildings and letters. MapStyle::forScale decides at each layer
 * what appears and how wide it is. The constructor prepares a bounding box for each road and
 * watercourse, and forVisible uses these to pass over lines far from the picture. Lines stay in
 * metres until they are drawn, when the frame turns them into pixels.
 */
#include "sample/painting/TopographicMap.h"

#include "sample/landscape/LandCover.h"
#include "sample/landscape/Noise.h"

#include <QPainter>

namespace {

QRectF boxOf(const Polyline &line)
{
    // The line needs at least one point. The box is in metres with y growing northwards, so its
    // top() is the southern edge.
    P2D min = line.front(), max = line.front();
    for (const P2D &p : line) {
        min = minP2D(min, p);
        max = maxP2D(max, p);
    }
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

QPolygonF pixels(const Polyline &line, const MapFrame &frame)
{
    QPolygonF polygon;
    polygon.reserve(int(line.size()));
    for (const P2D &p : line)
        polygon << frame.pixel(p);
    return polygon;
}

} // namespace

TopographicMap::TopographicMap(const Landscape &landscape)
    : m_landscape(landscape), m_ground(landscape)
{
    // Box i belongs to road i, and likewise for watercourses: forVisible passes on the box's
    // index, which the callers use in the landscape's lists.
    for (const Road &road : landscape.roads)
        m_roads.push_back(boxOf(road.line));
    for (const Watercourse &water : landscape.watercourses)
        m_watercourses.push_back(boxOf(water.line));
}

QImage TopographicMap::draw(const MapFrame &frame, const MapLettering &lettering) const
{
    // White lets contour lines through. This mask must be finished before the ground is drawn,
    // since the heights' gaps are left out there and not painted over later.
    QImage gaps(frame.width, frame.height, QImage::Format_Grayscale8);
    gaps.fill(Qt::white);
    {
        // The block ends this painter before the mask is read.
        QPainter painter(&gaps);
        painter.setRenderHint(QPainter::Antialiasing);
        lettering.drawGaps(painter, frame);
    }

    QImage picture = m_ground.draw(frame, gaps);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    if (MapStyle::forScale(frame.metresPerPixel).hasTrees)
        drawTrees(painter, frame);
    drawWaters(painter, frame);
    drawTracks(painter, frame);
    drawRoads(painter, frame);
    drawRailways(painter, frame);
    if (MapStyle::forScale(frame.metresPerPixel).hasBuildings)
        drawBuildings(painter, frame);
    lettering.draw(painter, frame);
    return picture;
}

/// Calls \a use with the index of each line that may reach into the picture.
template <class Use>
void TopographicMap::forVisible(const MapFrame &frame, const std::vector<QRectF> &boxes,
                                Use use) const
{
    // Twenty pixels in metres, for wide strokes whose middle line lies just outside the picture.
    const double margin = 20 * frame.metresPerPixel;
    const double width = frame.width * frame.metresPerPixel;
    const double height = frame.height * frame.metresPerPixel;
    const QRectF view(frame.northWest.x - margin, frame.northWest.y - height - margin,
                      width + 2 * margin, height + 2 * margin);
    // Compared by hand because QRectF::intersects finds nothing for a box without width or height,
    // such as that of a road running due east.
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        if (boxes[i].left() <= view.right() && boxes[i].right() >= view.left()
            && boxes[i].top() <= view.bottom() && boxes[i].bottom() >= view.top())
            use(i);
    }
}

void TopographicMap::drawWaters(QPainter &painter, const MapFrame &frame) const
{
    const double thinnest = MapStyle::forScale(frame.metresPerPixel).brookWidth;
    const auto draw = [&](QRgb colour, double rim) {
        forVisible(frame, m_watercourses, [&](std::size_t i) {
            const Watercourse &water = m_landscape.watercourses[i];
            for (std::size_t j = 1; j < water.line.size(); ++j) {
                // Entry j is the width of the piece that ends at point j, so entry 0 goes unused
                // here.
                const double width = water.width[j] / frame.metresPerPixel;
                // Water under 3 pixels gets no filling and stays a line in the shore's colour.
                // Beyond 8 m/px, pieces narrower than a twelfth of a pixel are dropped: at 16 m/px
                // those below 1.33 m.
                if ((rim == 0 && width < 3)
                    || (frame.metresPerPixel > 8 && water.width[j] < frame.metresPerPixel / 12))
                    continue;
                painter.setPen(pen(colour, std::max(width + rim, thinnest)));
                painter.drawLine(frame.pixel(water.line[j - 1]), frame.pixel(water.line[j]));
            }
        });
    };
    // All shores come before all fillings, so that no shore line crosses a confluence. A river 20
    // m wide at 4 m/px gets 6.4 pixels of shore under 5 of water, a rim of 0.7 on each side.
    draw(MapColour::shore, 1.4);
    draw(MapColour::water, 0);

    painter.setPen(pen(MapColour::casing, std::max(7 / frame.metresPerPixel, 1.0)));
    painter.drawPolyline(pixels(m_landscape.lake.dam, frame));
}

/// Small signs in the woods: conifers on the heights, broad-leaved trees below.
void TopographicMap::drawTrees(QPainter &painter, const MapFrame &frame) const
{
    // The signs stand in a grid of 46 pixels, counted from the landscape's origin and not from the
    // picture's corner. Adjoining pictures of one scale therefore share cells, and a tree on their
    // border fits together.
    const double apart = 46 * frame.metresPerPixel;
    // One cell more on each side catches signs that reach in from outside. Rows count northwards,
    // unlike pixels.
    const int west = int(std::floor(frame.northWest.x / apart)) - 1;
    const int north = int(std::ceil(frame.northWest.y / apart)) + 1;
    const int columns = int(frame.width / 46) + 3, rows = int(frame.height / 46) + 3;
    painter.setPen(pen(MapColour::woodEdge, 1.1));
    painter.setBrush(Qt::NoBrush);
    for (int row = north - rows; row <= north; ++row) {
        for (int column = west; column <= west + columns; ++column) {
            const P2D p((column + 0.8 * randomAt(column, row, 71)) * apart,
                        (row + 0.8 * randomAt(column, row, 72)) * apart);
            const double reach = 7 * frame.metresPerPixel;
            // A second look 7 pixels to the north and east keeps signs away from the wood's edge
            // on that side.
            if (m_landscape.cover().woods().at(p) < 0.9
                || m_landscape.cover().woods().at(p + V2D(reach, reach)) < 0.9)
                continue;
            const QPointF foot = frame.pixel(p);
            const double height = m_landscape.relief().ground().at(p);
            // Noise blurs the limit of 260: ground at 240 gets a conifer where the noise is 0.5,
            // as 240 + 30 = 270, but a broad-leaved tree where it is 0.
            if (height + 60 * layeredNoise(p, 1200, 1, 73) > 260) {
                const QPointF sign[] = {foot + QPointF(-2.6, 3.5), foot + QPointF(0, -4),
                                        foot + QPointF(2.6, 3.5)};
                painter.drawPolyline(sign, 3);
            } else {
                // Qt counts sixteenths of a degree anticlockwise from the right. The arc runs from
                // -50 to 230 degrees and leaves the crown open at the bottom.
                painter.drawArc(QRectF(foot.x() - 2.7, foot.y() - 3.2, 5.4, 5.4), -50 * 16,
                                280 * 16);
            }
        }
    }
}

void TopographicMap::drawTracks(QPainter &painter, const MapFrame &frame) const
{
    const MapStyle &style = MapStyle::forScale(frame.metresPerPixel);
    forVisible(frame, m_roads, [&](std::size_t i) {
        const Road &road = m_landscape.roads[i];
        const double width = style.roadWidth[road.kind];
        // Kinds before Track belong to drawRoads. Leaving at width 0 also keeps the dash lengths
        // below from dividing by zero.
        if (road.kind < Road::Track || width == 0)
            return;
        QPen line = pen(MapColour::track, width);
        // Round caps would lengthen each dash by the pen's width and eat into the gaps.
        line.setCapStyle(Qt::FlatCap);
        if (road.kind == Road::Path)
            line.setDashPattern({5 / width, 3 / width});
        painter.setPen(line);
        painter.drawPolyline(pixels(road.line, frame));
    });
}

/// First the rims of all roads, then their fillings, so that junctions are open.
void TopographicMap::drawRoads(QPainter &painter, const MapFrame &frame) const
{
    const MapStyle &style = MapStyle::forScale(frame.metresPerPixel);
    std::vector<std::size_t> visible;
    // Collected once, because the passes below go through the list again for each kind.
    forVisible(frame, m_roads, [&](std::size_t i) { visible.push_back(i); });
    constexpr double narrowest = 2.4; // that still has rims
    for (const bool isRim : {true, false}) {
        // Runs from streets up to federal roads, so that the more important road lies on top
        // within each pass.
        for (int kind = Road::Street; kind >= Road::Federal; --kind) {
            const double width = style.roadWidth[kind];
            const bool hasRim = width >= narrowest;
            if (width == 0 || (isRim && !hasRim))
                continue;
            // Roads too narrow for a rim are drawn once, in the second pass: from District on in
            // the dark casing colour, the greater ones in their own.
            const QRgb colour = isRim || (!hasRim && kind >= Road::District)
                                    ? MapColour::casing
                                    : MapColour::roads[kind];
            // The filling leaves 1.9 pixels for both rims together, less below a width of about
            // 4.9: 11 gives 9.1, while 2.4 gives 1.48 and not a mere 0.5.
            painter.setPen(
                pen(colour, isRim || !hasRim ? width : width - std::min(1.9, width / 2.6)));
            for (const std::size_t i : visible) {
                if (m_landscape.roads[i].kind == kind)
                    painter.drawPolyline(pixels(m_landscape.roads[i].line, frame));
            }
        }
    }
}

void TopographicMap::drawRailways(QPainter &painter, const MapFrame &frame) const
{
    const double width = MapStyle::forScale(frame.metresPerPixel).railwayWidth;
    if (width == 0)
        return;
    for (const Polyline &railway : m_landscape.railways) {
        const QPolygonF line = pixels(railway, frame);
        painter.setPen(pen(MapColour::railway, width));
        painter.drawPolyline(line);
        // Thinner railways stay plain dark lines; the limit also keeps the width of the light
        // dashes, width - 1.8, above zero.
        if (width < 2)
            continue;
        // Light dashes inside the dark line leave dark edges: with a width of 4 they are 2.2 wide,
        // with 0.9 at each side. Dividing by the pen's width makes dashes and gaps 9 pixels long.
        QPen gaps = pen(MapColour::paper, width - 1.8);
        gaps.setCapStyle(Qt::FlatCap);
        gaps.setDashPattern({9 / gaps.widthF(), 9 / gaps.widthF()});
        painter.setPen(gaps);
        painter.drawPolyline(line);
    }
}

void TopographicMap::drawBuildings(QPainter &painter, const MapFrame &frame) const
{
    constexpr QRgb colours[] = {MapColour::house, MapColour::hall, MapColour::church};
    // Buildings are chosen by their centres, so the margin of 50 pixels keeps those that stand
    // outside but reach in, along with the crosses of churches.
    const QRectF view = frame.pixels().adjusted(-50, -50, 50, 50);
    painter.setPen(Qt::NoPen);
    for (const Building &building : m_landscape.buildings) {
        if (!view.contains(frame.pixel(building.centre)))
            continue;
        painter.setBrush(QColor(colours[building.kind]));
        painter.drawConvexPolygon(outline(building, frame));
        if (building.kind != Building::Church)
            continue;
        // The cross stands 12 pixels above the church's centre and keeps its size in pixels at
        // each scale.
        const QPointF top = frame.pixel(building.centre) - QPointF(0, 12);
        painter.setPen(pen(MapColour::church, 1.6));
        painter.drawLine(top + QPointF(0, -6), top + QPointF(0, 6));
        painter.drawLine(top + QPointF(-3.5, -2.5), top + QPointF(3.5, -2.5));
        // Without this the buildings after a church would get its dark outline.
        painter.setPen(Qt::NoPen);
    }
}
