/*
 * Draws a path on the 2D map and tells whether a position hits it. For a line, draw() keeps the
 * stretches in sight, thins them out, widens each into a triangle strip and strokes its border; an
 * area is thinned out, filled and stroked. Points and the mark follow, so that they lie on top.
 * Widths grow with the eye height, while what is too small to see is judged by the metres per
 * pixel.
 */
#include "geoobjects/drawing/PathDrawable2D.h"

#include "core/XML_File.h"
#include "geoobjects/draping/Simplify.h"
#include "geoobjects/drawing/MapPainting.h"
#include "geoobjects/drawing/Painting.h"
#include "geoobjects/model/Path.h"

namespace {

constexpr double unseenPixels = 0.3;       ///< a line may be this far from its points
// A band has four vertices for each edge, so 2000 edges reach this, counted over all runs
// together.
constexpr size_t mostSmoothedEdges = 8000; ///< vertices; in a denser tangle nobody sees the steps

// True only when both ends lie beyond the same side. An edge that passes a corner outside may
// count as visible, but no visible one is lost.
bool areOnOneSide(const BBox2D &box, const P2D &a, const P2D &b)
{
    return std::max(a.x, b.x) < box.min.x || std::min(a.x, b.x) > box.max.x
           || std::max(a.y, b.y) < box.min.y || std::min(a.y, b.y) > box.max.y;
}

/// The stretches of the line that may touch the area, without what is too small to be seen.
std::vector<Outline> findVisibleRuns(const Path::Points &points, const BBox2D &area, double pixel)
{
    std::vector<Outline> runs;
    Outline run;
    // The last point is added even if it is within a pixel of the one before, so that the run ends
    // where its last visible edge does.
    const auto endRun = [&](const P2D &last) {
        if (run.empty())
            return;
        run.push_back(last);
        runs.push_back(simplifyLine(std::exchange(run, {}), unseenPixels * pixel));
    };
    for (size_t i = 1; i < points.size(); ++i) {
        const P2D from = points[i - 1]->getPosition();
        // The start of an unseen edge is the end of the visible one before. If of A, B, C, D only
        // the edge from B to C is in sight, the first step does nothing, the second adds B and the
        // third closes the run as B, C.
        if (areOnOneSide(area, from, points[i]->getPosition()))
            endRun(from);
        else if (run.empty() || dot(from - run.back(), from - run.back()) > pixel * pixel)
            run.push_back(from);
    }
    endRun(points.back()->getPosition());
    return runs;
}

/// A triangle strip: a rectangle for each edge, and between two of them the wedges of the bend.
Outline makeBand(const Outline &line, double halfWidth)
{
    Outline strip;
    for (size_t i = 1; i < line.size(); ++i) {
        const P2D &from = line[i - 1], &to = line[i];
        // An edge without length has no direction, and the next line would divide by zero.
        if (from == to)
            continue;
        // From (0, 0) to (10, 0) with a half width of 2, left is (0, 2) and the corners are (0,
        // 2), (0, -2), (10, 2), (10, -2).
        const V2D along = (to - from) * (halfWidth / distance(from, to)), left(-along.y, along.x);
        strip.insert(strip.end(), {from + left, from - left, to + left, to - left});
    }
    return strip;
}

/// Along one side of the strip and back along the other.
Outline makeBorder(const Outline &strip)
{
    Outline border(strip.size());
    for (size_t i = 0; i < strip.size() / 2; ++i) {
        // The strip 0, 1, 2, 3 becomes the border 0, 2, 3, 1. This relies on pairs of left and
        // right, as makeBand() adds them.
        border[i] = strip[2 * i];
        border[strip.size() - 1 - i] = strip[2 * i + 1];
    }
    return border;
}

void drawDart(const P2D &at, const V2D &direction, double pointRadius)
{
    if (direction.length() < baseEpsilon)
        return;
    // A radius of 1300 shrinks by a tenth, which makes u 819 long. The limit 0.6154 is 8000 /
    // 13000, so the size does not jump there.
    const double shrinking = pointRadius > 8000 ? 0.6154 : pointRadius / 13000;
    const V2D u = direction * ((1 - shrinking) * pointRadius * 0.7 / direction.length());
    const V2D aside = V2D(u.y, -u.x) * 0.866, back = u * -0.5;
    // The tip comes first because the shape has a notch at its back: a fan from the tip stays
    // inside it.
    fillFan({at + u * 1.2, at + (back + aside) * 1.4, at + back, at + (back - aside) * 1.4});
}

/// Whether the edge crosses the ray that goes east from the position.
bool crossesEastOf(const P2D &position, const P2D &a, const P2D &b)
{
    // An end exactly at the height of the position counts as below, so a line passing through it
    // is counted once. A level edge never gets to the division.
    return (a.y > position.y) != (b.y > position.y)
           && position.x < a.x + (position.y - a.y) / (b.y - a.y) * (b.x - a.x);
}

} // namespace

// An eye height of 9000 and a width factor of 1 give 100 here and 150 in getPointRadius().
double PathDrawable2D::getHalfWidth() const
{
    return getEyeHeight(*this) / 90 * m_path.getWidthFactor();
}

double PathDrawable2D::getPointRadius() const
{
    return getEyeHeight(*this) / 60 * m_path.getWidthFactor();
}

void PathDrawable2D::draw()
{
    if (!visible || !display || m_path.getNumPoints() == 0)
        return;
    useFlatColors();
    if (m_path.getKind() == Path::Line)
        drawLine();
    else
        drawArea();
    if (selected)
        drawPoints();
    if (m_path.isMarkVisible())
        drawPointDisc(m_path.getMarkPosition(), 1.5 * getPointRadius(), style.markingColor, true);
}

void PathDrawable2D::drawLine() const
{
    const double halfWidth = getHalfWidth();
    std::vector<Outline> strips;
    size_t vertexCount = 0;
    for (const Outline &run : findVisibleRuns(m_path.getPoints(), getVisibleArea(*this, halfWidth),
                                              getMetresPerPixel(*this)))
        vertexCount += strips.emplace_back(makeBand(run, halfWidth)).size();
    if (vertexCount == 0)
        return;

    // The pieces of a strip overlap at bends, and a translucent colour would be denser where it is
    // painted twice.
    if (style.alpha < 1)
        paintEachPixelOnce();
    setColor(style.pathColor, style.alpha);
    for (const Outline &strip : strips)
        drawVertices(GL_TRIANGLE_STRIP, strip);
    if (vertexCount <= mostSmoothedEdges) {
        // The strokes leave the stencil as the fill has left it and add no marks of their own.
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
        for (const Outline &strip : strips)
            strokeOutline(makeBorder(strip), 1);
    }
    glDisable(GL_STENCIL_TEST);
}

void PathDrawable2D::drawArea() const
{
    if (getVisibleArea(*this, 0).isDisjoint(m_path.getBoundingBox()))
        return;
    Outline outline;
    for (const auto &point : m_path.getPoints()) {
        if (std::isfinite(V2D(point->getPosition()).length()))
            outline.push_back(point->getPosition());
    }
    outline = simplifyLine(outline, unseenPixels * getMetresPerPixel(*this));
    setColor(style.pathColor, style.alpha);
    fillPolygon(outline);
    strokeOutline(outline, 1.5f);
}

/// Discs at the ends of a line and darts between them; discs all round an area. One that would hide
/// the one before is left out.
void PathDrawable2D::drawPoints() const
{
    const double radius = getPointRadius(), nearest = 3 * getMetresPerPixel(*this);
    const BBox2D area = getVisibleArea(*this, 3 * radius);
    const bool isLine = m_path.getKind() == Path::Line;
    const int last = m_path.getNumPoints() - 1;
    const auto at = [&](int index) { return m_path.getPoint(index)->getPosition(); };

    setColor(style.pointColor);
    // The first point counts as shown although it is drawn after the loop, where it comes to lie
    // over the others.
    P2D lastShown = at(0);
    for (int i = 1; i < last; ++i) {
        const V2D gap = at(i) - lastShown;
        // The gap is measured from the last point shown, not from the neighbour, so a dense track
        // still gets a dart now and then.
        if (dot(gap, gap) < nearest * nearest || areOnOneSide(area, at(i), at(i)))
            continue;
        lastShown = at(i);
        // The loop leaves out both ends, so both neighbours exist. If they coincide, drawDart()
        // draws nothing.
        if (isLine)
            drawDart(at(i), at(i + 1) - at(i - 1), radius);
        else
            fillFan(circleAround(at(i), radius));
    }
    drawPointDisc(at(last), radius, style.pointColor, false);
    drawPointDisc(at(0), radius, style.pointColor, isLine && !m_path.isSelectedPoint(0));

    if (const int marked = m_path.getSelectedPoint(); m_path.getPoint(marked)) {
        // The smaller disc on top leaves a rim of half a radius in the marking colour.
        drawPointDisc(at(marked), 1.5 * radius, style.markingColor, isLine && marked == 0);
        drawPointDisc(at(marked), radius, style.pointColor, false);
    }
}

void PathDrawable2D::drawPointDisc(const P2D &centre, double radius, const ColorRGBA &color,
                                   bool withRing) const
{
    if (withRing) {
        const Outline ring = circleAround(centre, 1.4 * radius);
        setColor({1, 1, 1}, style.alpha);
        fillFan(ring);
        setColor({0, 0, 0}, style.alpha);
        strokeOutline(ring, 1);
    }
    const Outline disc = circleAround(centre, radius);
    setColor(color);
    fillFan(disc);
    strokeOutline(disc, 1);
}

// Being near an edge is enough for both kinds: at an eye height of 9000 within 180, whatever the
// width factor. Otherwise each edge crossed flips isInside, so an odd number means inside the
// area.
bool PathDrawable2D::isHit(const P3D &position)
{
    const Path::Points &points = m_path.getPoints();
    if (!display || points.empty())
        return false;
    const P2D place(position.x, position.y);
    const double tolerance = getEyeHeight(*this) / 50;
    const bool isArea = m_path.getKind() == Path::Area;

    bool isInside = false;
    // For an area, index 0 stands for the closing edge from the last point back to the first.
    for (size_t i = isArea ? 0 : 1; i < points.size(); ++i) {
        const P2D from = (i == 0 ? points.back() : points[i - 1])->getPosition();
        const P2D to = points[i]->getPosition();
        if (squaredDistanceToChord(place, from, to) < tolerance * tolerance)
            return true;
        isInside ^= crossesEastOf(place, from, to);
    }
    return isArea && isInside;
}

bool PathDrawable2D::isPointHit(const P2D &position, int index) const
{
    const PathPoint *point = m_path.getPoint(index);
    return point && ::distance(position, point->getPosition()) <= 2 * getPointRadius();
}

void PathDrawable2D::save(XML_File &element) const
{
    style.save(element);
    element.writeInt("CirclePieces", circlePieces);
}

void PathDrawable2D::load(XML_File &element)
{
    style.load(element);
    circlePieces = element.readInt("CirclePieces", circlePieces);
}
