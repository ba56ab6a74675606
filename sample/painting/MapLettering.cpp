/*
 * Places the labels for one scale once, in the constructor, and afterwards only draws them. Each
 * letter... method builds outlines in pixels of the whole sheet and hands them to place(), which
 * refuses a label that would touch one already there, so the order of the calls is the order of
 * importance. draw() and drawGaps() shift the sheet to the frame, so a label that crosses a border
 * continues in the next picture. drawGaps() paints the mask that keeps contour lines away from
 * their own numbers.
 */
#include "sample/painting/MapLettering.h"

#include "sample/landscape/Relief.h"
#include "sample/landscape/TownPlan.h"

#include <QFontMetricsF>
#include <QLineF>
#include <QPainter>
#include <algorithm>

namespace {

const QColor black(0x2b, 0x28, 0x26), blue(0x1f, 0x6f, 0xa8), green(0x4b, 0x6b, 0x3c),
    grey(0x5c, 0x55, 0x4e), brown(0x96, 0x62, 0x34), white(255, 255, 250);

/// Settlements and waters have serifs, as on the sheets of the land surveys; what lies on the land
/// has none.
QFont serif(double size, bool isItalic = false)
{
    // Qt accepts only pixel sizes above 0, hence the lower bound here and in sans().
    QFont font("Liberation Serif");
    font.setPixelSize(std::max(int(size), 1));
    font.setItalic(isItalic);
    return font;
}

QFont sans(double size, bool isItalic = false)
{
    QFont font("Liberation Sans Narrow");
    font.setPixelSize(std::max(int(size), 1));
    font.setItalic(isItalic);
    return font;
}

QFont spaced(QFont font, double percent)
{
    font.setLetterSpacing(QFont::PercentageSpacing, percent);
    return font;
}

/// The letters with the middle of their box at \a centre.
QPainterPath lettersAt(const QPointF &centre, const QString &text, const QFont &font)
{
    QPainterPath path;
    path.addText(0, 0, font, text);
    path.translate(centre - path.boundingRect().center());
    return path;
}

/// For one thread: the toolkit completes a path when it is drawn for the first time, and two
/// threads that do so at once destroy it for each other.
QPainterPath ownCopy(const QPainterPath &path)
{
    QPainterPath copy;
    copy.addPath(path);
    copy.setFillRule(path.fillRule());
    return copy;
}

/// How far something in the middle of a road has to move to stand beside it.
QPointF wayBeside(const QLineF &road, double roadWidth, const QSizeF &size)
{
    // The extent is the size of the box measured across the road. For a level road 8 wide and a
    // box of 30 x 14 the way is (8 + 14) / 2 = 11 pixels straight up, so the box just touches the
    // edge of the road.
    const QLineF across = road.normalVector().unitVector();
    const double extent =
        std::abs(across.dx()) * size.width() + std::abs(across.dy()) * size.height();
    return (roadWidth + extent) / 2 * QPointF(across.dx(), across.dy());
}

bool isSettled(const Landscape &landscape, const P2D &p)
{
    return std::any_of(
        landscape.settlements.begin(), landscape.settlements.end(),
        [&](const Settlement &settlement) { return edgeDistance(settlement, p) < 1.1; });
}

} // namespace

// Whatever comes first keeps its place. Contour numbers come last, as they have many other spots
// to go to. Without settlement names their room is free for the rest.
MapLettering::MapLettering(const Landscape &landscape, double metresPerPixel, bool namesSettlements)
    : m_landscape(landscape), m_style(MapStyle::forScale(metresPerPixel))
{
    if (namesSettlements)
        letterSettlements();
    letterWaters();
    letterRoads();
    letterLand();
    letterContours();
}

void MapLettering::draw(QPainter &painter, const MapFrame &frame) const
{
    // The north-west corner of the frame in pixels of the sheet. Labels stay in sheet coordinates
    // and the painter is shifted instead.
    const QPointF origin = pixel(frame.northWest);
    const QRectF view = frame.pixels().translated(origin);
    painter.save();
    painter.translate(-origin);
    for (const Label &label : m_labels) {
        if (!label.box.intersects(view))
            continue;
        const QPainterPath letters = ownCopy(label.letters);
        // Three kinds of ground for the letters: a plate for road numbers, a pale rim for names,
        // and nothing for contour numbers, whose line is interrupted by drawGaps().
        if (!label.plate.isEmpty()) {
            painter.setPen(QPen(grey, 0.8));
            painter.setBrush(label.plateColour);
            painter.drawPath(ownCopy(label.plate));
        } else if (!label.isContour) {
            QColor rim = white;
            rim.setAlpha(185);
            painter.strokePath(letters, QPen(rim, 3.2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        }
        painter.fillPath(letters, label.colour);
    }
    painter.restore();
}

// Black strokes 5 wide around the contour numbers clear the lines for 2.5 pixels beyond the
// letters. The painter works on a mask where white lets lines through, so the caller provides the
// white.
void MapLettering::drawGaps(QPainter &painter, const MapFrame &frame) const
{
    const QPointF origin = pixel(frame.northWest);
    const QRectF view = frame.pixels().translated(origin);
    painter.save();
    painter.translate(-origin);
    for (const Label &label : m_labels) {
        if (label.isContour && label.box.intersects(view))
            painter.strokePath(ownCopy(label.letters),
                               QPen(Qt::black, 5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    }
    painter.restore();
}

// The ground counts y to the north, pixels count it downwards from the northern edge: at 4 m a
// pixel, a point 400 m south of that edge is at y = 100. ground() is the inverse and has to change
// with it.
QPointF MapLettering::pixel(const P2D &p) const
{
    return {p.x / m_style.metresPerPixel, (Landscape::size - p.y) / m_style.metresPerPixel};
}

P2D MapLettering::ground(const QPointF &pixel) const
{
    return {pixel.x() * m_style.metresPerPixel,
            Landscape::size - pixel.y() * m_style.metresPerPixel};
}

/// False when the label would leave the sheet or cover another one.
bool MapLettering::place(Label label)
{
    constexpr double margin = 4;
    const double sheet = Landscape::size / m_style.metresPerPixel;
    // Both labels carry the margin in their boxes, so their shapes stay at least 8 pixels apart in
    // one direction. An empty plate adds nothing to the box.
    label.box = (label.letters.boundingRect() | label.plate.boundingRect())
                    .adjusted(-margin, -margin, margin, margin);
    const auto covers = [&](const Label &other) { return other.box.intersects(label.box); };
    if (!QRectF(0, 0, sheet, sheet).contains(label.box)
        || std::any_of(m_labels.begin(), m_labels.end(), covers))
        return false;
    m_labels.push_back(std::move(label));
    return true;
}

/// A name stands where its place ends, best to the north.
void MapLettering::letterSettlements()
{
    for (const Settlement &settlement : m_landscape.settlements) {
        const bool isTown = settlement.kind == Settlement::Town;
        const double size = isTown                                   ? m_style.town
                            : settlement.kind == Settlement::Village ? m_style.village
                                                                     : m_style.hamlet;
        // A size of 0 means that this kind of settlement has no name at this scale.
        if (size == 0)
            continue;
        const QString text = isTown ? settlement.name.toUpper() : settlement.name;
        const QFont font = isTown ? spaced(serif(size), 112) : serif(size);
        const QPointF centre = pixel(settlement.centre);
        const QSizeF extent = lettersAt({}, text, font).boundingRect().size();
        // With a radius of 400 m at 4 m a pixel and letters of 20 it is 85 + 10 = 95 pixels from
        // the centre to the middle of the text.
        const double away = 0.85 * settlement.radius / m_style.metresPerPixel + size / 2;
        // Tried in this order: above, below, right and left a little higher, right a little lower,
        // and last on the centre itself. Beside the place, half the length of the text is added so
        // that it begins outside. When none is free the name is left out.
        const QPointF places[] = {{0, -away},
                                  {0, away},
                                  {away + extent.width() / 2, -away / 2},
                                  {-away - extent.width() / 2, -away / 2},
                                  {away + extent.width() / 2, away / 2},
                                  {0, 0}};
        for (const QPointF &offset : places) {
            if (place({lettersAt(centre + offset, text, font), black, {}, {}, false, {}}))
                break;
        }
    }
}

void MapLettering::letterWaters()
{
    if (m_style.water == 0)
        return;
    const Lake &lake = m_landscape.lake;
    // The lake has one place only; if that is taken, it goes without a name.
    place({lettersAt(pixel(lake.centre), lake.name, serif(1.15 * m_style.water, true)),
           blue,
           {},
           {},
           false,
           {}});
    for (const Watercourse &water : m_landscape.watercourses) {
        const bool isRiver = &water == &m_landscape.watercourses.front();
        if (water.name.isEmpty() || (!isRiver && m_style.metresPerPixel > 16))
            continue;
        // The width halfway along the water stands for all of it and sets how far the letters keep
        // from the middle of the line.
        const double width =
            std::max(water.width[water.width.size() / 2] / m_style.metresPerPixel, 1.0);
        const double size = isRiver ? 1.35 * m_style.water : m_style.water;
        placeAlong(water.line, water.name, spaced(serif(size, true), isRiver ? 130 : 108),
                   width / 2 + 5, isRiver ? 1500 : 1100);
    }
}

/// Letters on a slight arc beside a line, again after \a repeat pixels, where it is straight enough
/// and far from houses.
void MapLettering::placeAlong(const Polyline &line, const QString &text, const QFont &font,
                              double offset, double repeat)
{
    // With points one pixel apart, a difference of indices is a length along the line, which the
    // search below relies on.
    std::vector<QPointF> points{pixel(line.front())}; // a pixel apart
    for (const P2D &p : line) {
        for (QLineF way(points.back(), pixel(p)); way.length() >= 1; way.setP1(points.back()))
            points.push_back(way.pointAt(1 / way.length()));
    }
    const QFontMetricsF metrics(font);
    const auto extent = std::size_t(metrics.horizontalAdvance(text));
    // Tries a start every 25 pixels. After a label has been placed the loop jumps on by repeat as
    // well, so refused spots cost little and names do not crowd.
    for (std::size_t start = std::size_t(0.15 * repeat); start + extent < points.size();
         start += 25) {
        QPointF first = points[start], last = points[start + extent];
        const QPointF middle = points[start + extent / 2];
        // The text has to run from left to right whichever way the water flows, or it would stand
        // on its head.
        if (first.x() > last.x())
            std::swap(first, last);
        const QLineF chord(first, last);
        const QPointF sag = middle - chord.center();
        // A text of 100 pixels needs a chord of at least 90 and a bend of at most 12; sharper
        // curves would crowd or spread the letters.
        if (chord.length() < 0.9 * double(extent)
            || std::hypot(sag.x(), sag.y()) > 0.12 * double(extent)
            || isSettled(m_landscape, ground(middle)))
            continue;

        QPainterPath arc(first);
        // The curve passes halfway between its control point and the middle of the chord. Doubling
        // the sag therefore leads it exactly through the middle of the line.
        arc.quadTo(middle + sag, last);
        Label label;
        label.colour = blue;
        // Half of what the text leaves free, so that it is centred on the arc. It may be slightly
        // negative, which the bound below catches.
        double along = (arc.length() - metrics.horizontalAdvance(text)) / 2;
        for (const QChar letter : text) {
            const double advance = metrics.horizontalAdvance(letter);
            const double at = arc.percentAtLength(std::max(along + advance / 2, 0.0));
            QPainterPath glyph;
            // Each letter is centred on its own advance and raised by the offset before it is
            // turned, so it keeps its distance from the arc at whatever angle.
            glyph.addText(-advance / 2, -offset, font, letter);
            const QPointF foot = arc.pointAtPercent(at);
            QTransform turn;
            turn.translate(foot.x(), foot.y());
            // Qt measures the angle of a path counter-clockwise but turns clockwise on the screen,
            // hence the minus.
            turn.rotate(-arc.angleAtPercent(at));
            label.letters.addPath(turn.map(glyph));
            along += advance;
        }
        if (place(std::move(label)))
            start += std::size_t(repeat);
    }
}

/// The numbers stand beside their roads: on them the vector layer would cover them.
void MapLettering::letterRoads()
{
    if (m_style.number == 0)
        return;
    const double apart = 650;
    std::vector<std::pair<QString, QPointF>> placed;
    for (const Road &road : m_landscape.roads) {
        // Roads without a number and those that belong to a settlement get none; district roads
        // get theirs only up to 4 m a pixel.
        if (road.number.isEmpty() || road.settlement >= 0
            || (road.kind == Road::District && m_style.metresPerPixel > 4))
            continue;
        // Starts in the middle of the road and goes on to its end, 12 points at a time.
        for (std::size_t i = road.line.size() / 2; i < road.line.size(); i += 12) {
            const QPointF p = pixel(road.line[i]);
            // Compares numbers and not roads, since several roads may share one; different numbers
            // may stand close to each other.
            const auto isNear = [&](const std::pair<QString, QPointF> &other) {
                const QPointF away = other.second - p;
                return other.first == road.number && std::hypot(away.x(), away.y()) < apart;
            };
            if (std::any_of(placed.begin(), placed.end(), isNear))
                continue;
            Label label;
            QFont font = sans(m_style.number);
            font.setBold(road.kind == Road::Federal);
            label.letters = lettersAt(p, road.number, font);
            label.colour = black;
            label.plate.addRoundedRect(label.letters.boundingRect().adjusted(-3, -2, 3, 2), 2, 2);
            // Letters and plate are built on the road first, because the way aside depends on the
            // size of the plate; both then move together.
            const QPointF aside =
                wayBeside(QLineF(pixel(road.line[i - 1]), p), m_style.roadWidth[road.kind],
                          label.plate.boundingRect().size());
            label.letters.translate(aside);
            label.plate.translate(aside);
            label.plateColour = road.kind == Road::Federal ? QColor(0xff, 0xd8, 0x5e) : white;
            // Only a placed number counts for the distance, so after a refusal the next point of
            // the road gets its try.
            if (place(std::move(label)))
                placed.push_back({road.number, p});
        }
    }
}

void MapLettering::letterLand()
{
    if (m_style.land == 0)
        return;
    for (const LandName &name : m_landscape.landNames) {
        const QPointF p = pixel(name.position);
        if (name.kind == LandName::Summit) {
            // Dot, height below and name above form one label, so they appear together or not at
            // all. Coarser than 16 m a pixel the name is dropped and dot and height remain.
            Label mark;
            mark.colour = black;
            mark.letters.addEllipse(p, 1.8, 1.8);
            const QString height = QString::number(m_landscape.height(name.position), 'f', 1);
            const double size = m_style.land;
            mark.letters.addPath(lettersAt(p + QPointF(0, 0.8 * size), height, sans(0.85 * size)));
            if (m_style.metresPerPixel <= 16)
                mark.letters.addPath(
                    lettersAt(p - QPointF(0, 0.9 * size), name.name, sans(size, true)));
            place(std::move(mark));
        } else if (m_style.metresPerPixel <= 8) {
            const bool isWood = name.kind == LandName::Wood;
            place({lettersAt(p, name.name, spaced(sans(m_style.land), isWood ? 150 : 115)),
                   isWood ? green : grey,
                   {},
                   {},
                   false,
                   {}});
        }
    }
}

/// Every fifth line tells its height here and there, the foot of the numbers downhill.
void MapLettering::letterContours()
{
    if (m_style.number == 0)
        return;
    // The spacing is 330 pixels turned into metres. Each square of that size gets one attempt,
    // from its middle.
    const double apart = 330 * m_style.metresPerPixel, interval = 5 * m_style.contours;
    const Relief &relief = m_landscape.relief();
    for (double y = apart / 2; y < Landscape::size; y += apart) {
        for (double x = apart / 2; x < Landscape::size; x += apart) {
            P2D p(x, y);
            // The nearest strong line: with an interval of 50, ground at 432 m aims for 450.
            const double height = std::round(relief.ground().at(p) / interval) * interval;
            // Walks along the gradient towards that height: 18 m missing on a slope of 0.1 is 180
            // m uphill. A step is held to a sixth of the spacing, as on nearly level ground it
            // would shoot far away.
            for (int i = 0; i < 5; ++i) {
                const V2D uphill = relief.ground().gradient(p);
                const double missing = height - relief.ground().at(p);
                const double step = missing / std::max(uphill.length(), 0.01);
                p = p + std::clamp(step, -apart / 6, apart / 6) * uphill.getNormalized();
            }
            const V2D uphill = relief.ground().gradient(p);
            // Gives up where the line was not reached to a hundredth of the interval, where the
            // ground is flatter than 4 percent, near the lake and in settlements. Uphill must also
            // point clearly north, so numbers are turned by at most about 73 degrees and stay
            // readable.
            if (std::abs(relief.ground().at(p) - height) > interval / 100
                || uphill.y < 0.3 * uphill.length() || uphill.length() < 0.04
                || relief.lakeDepth().at(p) > -5 || isSettled(m_landscape, p))
                continue;
            QTransform turn;
            const QPointF centre = pixel(p);
            turn.translate(centre.x(), centre.y());
            // The angle of uphill, clockwise from north, which is also how the screen turns.
            // Uphill to the north leaves the number upright, to the north-east it leans right by
            // 45 degrees.
            turn.rotateRadians(std::atan2(uphill.x, uphill.y));
            Label label;
            label.letters =
                turn.map(lettersAt({}, QString::number(int(height)), sans(m_style.number)));
            label.colour = brown;
            // Makes drawGaps() open the line here and draw() leave out the rim.
            label.isContour = true;
            place(std::move(label));
        }
    }
}
