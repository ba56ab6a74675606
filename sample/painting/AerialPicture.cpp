/*
 * Paints the picture in layers on one image. drawLand() computes the ground pixel by pixel from
 * sampled fields of the landscape, then a painter adds waters, roads, bank trees and buildings, so
 * the order of calls in draw() decides what covers what. Colours and irregularities come from
 * hashes and noise of ground positions and not of pixels, which keeps a tree or field alike in
 * neighbouring pictures. The helpers in front return the colour of one place for drawLand() or
 * draw one shape for the later layers.
 */
#include "sample/painting/AerialPicture.h"

#include "sample/landscape/LandCover.h"
#include "sample/landscape/Noise.h"
#include "sample/painting/Tint.h"

#include <QPainter>

namespace {

// The sun stands in the south: shadows fall to the north, a little to the west.
constexpr int shadowRows = 5; ///< of a wood's edge, pixels

// The hash of a parcel modulo the length picks the crop, so adding or removing an entry gives
// other colours to fields throughout the land.
const Tint crops[] = {
    Tint(0xff8a9a58), Tint(0xffb9a670), Tint(0xffc7b585), Tint(0xff66803f), Tint(0xff7b9450),
    Tint(0xff9a8468), Tint(0xffada15f), Tint(0xff587339), Tint(0xffa89778), Tint(0xff93a35e),
};
// Tints are mixed for each pixel of the land; the plain QRgb values further down go straight to
// pens and brushes.
const Tint pasture(0xff7b9150), mownPasture(0xff9aa765), track(0xffb3a486), hedge(0xff4c5f35),
    lawn(0xff78894f), yard(0xffa39d90), broadLeaf(0xff56703a), conifer(0xff3c5234),
    haze(0xff9ca3a6), lakeWater(0xff35535c), shallow(0xff61786c), wetland(0xff708a4a);
constexpr QRgb riverWater = 0xff4a6361, asphalt = 0xff96948f, ballast = 0xff83786f,
               rails = 0xff5d554f;
constexpr QRgb roofs[] = {0xff9c6450, 0xff8f5746, 0xffa6735c, 0xff825143, 0xff7d7672, 0xff6b6564};
constexpr QRgb hallRoofs[] = {0xffbdbab4, 0xffa9a7a4, 0xffd0cdc6, 0xff8f9497};

/// The crown of a tree as seen from above.
struct Crown
{
    float cover; ///< 0 between the crowns
    // Brightness by which the colour of the tree is multiplied, about 1 and higher on the side
    // towards the south.
    float light;
    // Of the nearest tree, the same all over its crown, so callers can take lasting traits of the
    // tree from its bits.
    std::uint32_t hash;
};

/// The crown over a place: trees stand \a apart metres from each other, in no order.
Crown crownAt(const P2D &p, double apart)
{
    // In units of the spacing there is one tree to each square cell. It may stand anywhere in its
    // cell, so the nearest one can belong to a neighbour, and the 3 x 3 cells around the place are
    // searched.
    const double u = p.x / apart, v = p.y / apart;
    const int column = int(std::floor(u)), row = int(std::floor(v));
    double nearest = 9, dx = 0, dy = 0;
    std::uint32_t hash = 0;
    for (int j = row - 1; j <= row + 1; ++j) {
        for (int i = column - 1; i <= column + 1; ++i) {
            const std::uint32_t tree = hashAt(i, j, 101);
            // The low 16 bits shift the tree within its cell to the east, the high 16 bits to the
            // north. Divided by 65536 the shift stays below 1, so no tree leaves its cell. (x, y)
            // points from the place to the tree.
            const double x = i + 1.0 / 65536 * (tree & 0xffff) - u;
            const double y = j + 1.0 / 65536 * (tree >> 16) - v;
            // From 0.6 to 1.3. The squared distance is divided by it, so a big tree wins ground
            // from a small one at the same distance.
            const double size = 0.6 + 0.7 / 255 * (tree >> 9 & 255);
            const double away = (x * x + y * y) / size;
            if (away < nearest) {
                nearest = away;
                dx = x;
                dy = y;
                hash = tree;
            }
        }
    }
    // 1 at the middle of the crown, falling to 0 where nearest reaches about 0.71. A positive dy
    // means that the tree is further north, so the place lies on the southern side of the crown
    // and gets more light.
    const double height = std::max(1 - 1.4 * nearest, 0.0);
    const double tone = 0.8 + 0.35 / 255 * (hash >> 5 & 255);
    return {share(float(3 * (0.8 - nearest))),
            float(tone * (0.55 + 0.5 * height + 0.4 * dy + 0.12 * dx)), hash};
}

Tint fieldColour(const FieldPattern::Parcel &parcel, const P2D &p, bool isMeadow)
{
    // Distance of the place from a line through the origin that runs along the parcel. Stripes
    // made from it follow the parcel's direction and go on unbroken from picture to picture.
    const double across = dot(V2D(p), V2D(-parcel.along.y, parcel.along.x));
    const auto wave = [&](double length) { return float(std::sin(across * 6.2832 / length)); };
    const float patches = float(layeredNoise(p, 90, 3, 111));
    Tint colour = pasture;
    float light = 1 + 0.09f * patches;
    if (isMeadow) {
        // One remainder of three makes a mown meadow: it gets most of the pale colour and, below,
        // the faint stripes 14 m apart.
        colour.cover(mownPasture, parcel.hash % 3 == 0 ? 0.8f : 0.2f);
        colour.cover(wetland, share(0.5f * patches + 0.2f));
        if (parcel.hash % 3 == 0)
            light += 0.03f * wave(14);
    } else {
        colour = crops[parcel.hash % std::size(crops)];
        // Position within a strip of 21 m as a fraction from 0 to 1. With across = 44 it is 44 /
        // 21 - 2 = 0.095, below 0.12 and so in the darker lane; with 50 it is 0.38 and beside it.
        // Using floor keeps the pattern regular for negative values too.
        const double lane = across / 21 - std::floor(across / 21); // of the tractor
        light += 0.025f * wave(9) - (lane < 0.12 ? 0.05f : 0);
    }
    if (parcel.edge < 1.6)
        light *= 0.93f;
    // Other bits of the hash vary the whole parcel between 0.96 and 1.04, so neighbours with the
    // same crop can still be told apart. The light comes before the way is laid over it, which
    // therefore keeps its own brightness.
    colour.light(light * (0.96f + 0.08f * float(parcel.hash >> 8 & 255) / 255));

    // Between the blocks runs a way, now and then along a hedge.
    if (parcel.blockEdge < 2)
        colour.cover(track, 0.7f);
    return colour;
}

// The kind of tree follows large patches of noise, shifted by the chance of the single crown: with
// chance 1 a conifer grows from a noise of -0.1 upwards, with chance 0 only above 0.2. So the
// stands mix where they meet. Between the crowns cover is 0 and the light sinks to 0.4, the dark
// floor of the wood.
Tint woodColour(const P2D &p)
{
    const Crown crown = crownAt(p, 8.5);
    const float chance = float(crown.hash >> 3 & 255) / 255;
    const bool isConifer = layeredNoise(p, 600, 4, 121) + 0.3 * chance > 0.2;
    Tint colour = isConifer ? conifer : broadLeaf;
    colour.cover(Tint(0xff7a8a45), isConifer ? 0 : 0.3f * chance);
    colour.light((0.4f + 0.6f * crown.cover * crown.light)
                 * (1 + 0.13f * float(layeredNoise(p, 140, 2, 125))));
    return colour;
}

// Lawn with patches of yard, and trees on top. crownAt() finds a crown near every place, but only
// those with a remainder below 24 of 100 are painted; under the others the ground stays visible.
Tint gardenColour(const P2D &p)
{
    Tint colour = lawn;
    colour.cover(yard, share(0.3f + 1.6f * float(noise(p.x / 9, p.y / 9, 131))));
    const Crown crown = crownAt(p, 8);
    if (crown.hash % 100 < 24) {
        Tint tree = broadLeaf;
        tree.light(0.5f + 0.6f * crown.light);
        colour.cover(tree, crown.cover);
    }
    return colour;
}

/// Draws a line of the landscape where it may reach into the picture.
void drawLine(QPainter &painter, const MapFrame &frame, const Polyline &line)
{
    // The margin keeps wide pens and the cut ends of lines out of sight.
    const QRectF view = frame.pixels().adjusted(-80, -80, 80, 80);
    QPolygonF visible;
    for (std::size_t i = 0; i < line.size(); ++i) {
        const QPointF p = frame.pixel(line[i]);
        visible << p;
        if (!view.contains(p)) {
            if (visible.size() > 2)
                painter.drawPolyline(visible);
            // The point outside begins the next run, so the part that comes back into view starts
            // at its true place and keeps its direction.
            visible = QPolygonF({p});
        }
    }
    if (visible.size() > 1)
        painter.drawPolyline(visible);
}

/// A gable roof has a bright and a dark side, a hall is flat.
void drawRoof(QPainter &painter, const Building &building, const QPolygonF &corners)
{
    // Taken from the position in whole metres, so a house keeps its roof in whichever picture it
    // appears.
    const std::uint32_t hash = hashAt(int(building.centre.x), int(building.centre.y), 161);
    if (building.kind == Building::Hall) {
        painter.setBrush(QColor(hallRoofs[hash % std::size(hallRoofs)]));
        painter.drawConvexPolygon(corners);
        return;
    }
    const QColor roof(roofs[hash % std::size(roofs)]);
    // The ridge joins the middles of the sides 0-1 and 2-3, which needs the corners in order
    // around the house. Corners 0 and 3 then bound one half of the roof, corners 1 and 2 the
    // other.
    const QPointF ridge[] = {(corners[0] + corners[1]) / 2, (corners[2] + corners[3]) / 2};
    for (const auto &[front, back] : {std::pair(0, 3), {1, 2}}) {
        const QPointF slope = corners[front] - ridge[0];
        // Pixels count downwards, so a positive y looks south and a positive x east. A side that
        // looks towards (3, -1) gives -1 + 1.2 = 0.2 and is still in the sun.
        const bool isSunny = slope.y() + 0.4 * slope.x() > 0;
        const QPointF half[] = {ridge[0], corners[front], corners[back], ridge[1]};
        painter.setBrush(isSunny ? roof.lighter(112) : roof.darker(125));
        painter.drawConvexPolygon(half, 4);
    }
}

} // namespace

// Roads come after the waters, so they cross them as bridges; buildings come last, so their
// shadows fall on roads and trees.
QImage AerialPicture::draw(const MapFrame &frame) const
{
    QImage picture = drawLand(frame);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    drawWaters(painter, frame);
    drawRoads(painter, frame);
    drawBankTrees(painter, frame);
    drawBuildings(painter, frame);
    return picture;
}

QImage AerialPicture::drawLand(const MapFrame &frame) const
{
    const double step = frame.metresPerPixel;
    const P2D first = frame.northWest + V2D(-step / 2, -step / 2); // a column more in the west
    // The additional column in the east serves the slope of the last pixel. The rows in the south
    // serve the shadows: the test looks shadowRows rows south and one column west, so the lowest
    // pixel row reads the very last row of samples.
    const int columns = frame.width + 2, rows = frame.height + shadowRows;
    const auto sample = [&](const Field &field) {
        return field.sample(first, step, columns, rows);
    };
    const LandCover &cover = m_landscape.cover();
    const std::vector<float> ground = sample(m_landscape.relief().ground()),
                             lake = sample(m_landscape.relief().lakeDepth()),
                             woods = sample(cover.woods()), meadows = sample(cover.meadows()),
                             builtUp = sample(cover.builtUp());
    const auto width = std::size_t(columns);

    QImage picture(frame.width, frame.height, QImage::Format_RGB32);
    for (int y = 0; y < frame.height; ++y) {
        auto *out = reinterpret_cast<QRgb *>(picture.scanLine(y));
        for (int x = 0; x < frame.width; ++x) {
            // Column 0 of the samples lies west of the picture, hence x + 1; adding width goes one
            // row south.
            const std::size_t i = std::size_t(y) * width + std::size_t(x + 1);
            const P2D p = first + V2D((x + 1) * step, -y * step);
            // Added to the fields of woods and settlements, it frays their borders, which would
            // otherwise be smooth curves.
            const float ragged = 0.3f * float(noise(p.x / 7, p.y / 7, 141));

            Tint colour = lakeWater;
            if (lake[i] > 0) {
                // The shallow colour fades with depth: at 1 m the share is 0.75, from 4 m on
                // nothing is left of it.
                colour.cover(shallow, share(1 - lake[i] / 4));
            } else if (woods[i] + ragged > 0) {
                colour = woodColour(p);
            } else {
                // Without the ragged part it passes from 0 to 1 while builtUp goes from -0.25 to
                // 0.25. Only in this belt are both field and garden computed and blended.
                const float garden = share(0.5f + 2 * builtUp[i] + ragged);
                if (garden < 1)
                    colour = fieldColour(cover.pattern().at(p), p, meadows[i] > 0);
                if (garden > 0)
                    colour.cover(gardenColour(p), garden);
                if (woods[i + shadowRows * width - 1] + ragged > 0)
                    colour.light(0.55f);
            }
            // Slopes are metres of rise per metre, so the light does not depend on the scale: a
            // rise of 0.4 m to the east over a step of 2 m is 0.2 and brightens by 11 percent. The
            // lake is left out, as its surface is level whatever the ground does.
            if (lake[i] <= 0) {
                const float toEast = (ground[i + 1] - ground[i]) / float(step);
                const float toNorth = (ground[i] - ground[i + width]) / float(step);
                colour.light(1 + 0.55f * (toEast - toNorth));
            }
            colour.cover(haze, 0.1f);
            out[x] = colour.colour();
        }
    }
    return picture;
}

// The first watercourse is the river, so the list must not be empty. The last width of each serves
// for its whole length.
void AerialPicture::drawWaters(QPainter &painter, const MapFrame &frame) const
{
    const Watercourse &river = m_landscape.watercourses.front();
    const double width = river.width.back() / frame.metresPerPixel;
    // Five pixels wider than the water, this leaves a green bank of 2.5 pixels on either side.
    painter.setPen(pen(0xff6f7d55, width + 5));
    drawLine(painter, frame, river.line);
    painter.setPen(pen(riverWater, width));
    drawLine(painter, frame, river.line);
    for (const Watercourse &brook : m_landscape.watercourses) {
        if (&brook == &river)
            continue;
        painter.setPen(pen(0xff5b6a52, std::max(brook.width.back() / frame.metresPerPixel, 1.0)));
        drawLine(painter, frame, brook.line);
    }
}

void AerialPicture::drawRoads(QPainter &painter, const MapFrame &frame) const
{
    // Indexed by Road::Kind, so the order has to follow that enum.
    constexpr double widths[] = {10, 8, 6.5, 5.5, 3, 1.6}; // metres
    // Backwards from paths to federal roads, so the more important road covers the lesser one at a
    // junction.
    for (int kind = Road::Path; kind >= Road::Federal; --kind) {
        const bool isPaved = kind <= Road::Street;
        // All verges of a kind are drawn before its surfaces; otherwise the verge of one road
        // would cut across another where they meet.
        for (const bool isVerge : {true, false}) {
            if (isVerge && kind > Road::District)
                continue;
            const double width = widths[kind] + (isVerge ? 5 : 0);
            painter.setPen(pen(isVerge   ? 0xff8d9a62
                               : isPaved ? asphalt
                                         : 0xffbcae90,
                               width / frame.metresPerPixel));
            for (const Road &road : m_landscape.roads) {
                if (road.kind == kind)
                    drawLine(painter, frame, road.line);
            }
        }
    }
    // These widths are pixels, not metres. The last, narrow stroke splits the one of the rails and
    // leaves two strips of 0.6 pixels.
    for (const Polyline &railway : m_landscape.railways) {
        for (const auto &[colour, width] :
             {std::pair(ballast, 5.0), {rails, 2.2}, {ballast, 1.0}}) {
            painter.setPen(pen(colour, width));
            drawLine(painter, frame, railway);
        }
    }
}

/// Alders and willows follow the waters.
void AerialPicture::drawBankTrees(QPainter &painter, const MapFrame &frame) const
{
    const QRectF view = frame.pixels().adjusted(-80, -80, 80, 80);
    painter.setPen(Qt::NoPen);
    for (const Watercourse &water : m_landscape.watercourses) {
        for (std::size_t i = 1; i < water.line.size(); ++i) {
            const P2D &a = water.line[i - 1], &b = water.line[i];
            if (!view.contains(frame.pixel(a)))
                continue;
            for (int tree = 0; tree < 5; ++tree) {
                // The start of the segment and the number of the tree seed the chances, so a tree
                // does not depend on the picture that shows it.
                const int place = int(a.x) * 7 + int(a.y);
                const double chance = randomAt(place, tree, 151);
                if (chance > 0.62 || m_landscape.cover().builtUp().at(a) > 0)
                    continue;
                // The normal to the left of the direction of the line. Even trees stand on this
                // side, odd ones on the other, 2 m or more from the water's edge.
                const V2D side = V2D(a.y - b.y, b.x - a.x).getNormalized();
                const double away = (water.width[i] / 2 + 2 + 6 * randomAt(place, tree, 152))
                                    * (tree % 2 == 0 ? 1 : -1);
                // The fractions run from 0 to 0.8 and leave out the end, where the next segment
                // places its own first tree.
                const QPointF top = frame.pixel(interpolate(a, tree / 5.0, b) + away * side);
                const double size = 1.6 + 2.2 * randomAt(place, tree, 153);
                // From below to above: the shadow a little to the north, the crown, and a smaller
                // bright spot on its southern part.
                painter.setBrush(QColor(20, 30, 15, 110));
                painter.drawEllipse(top + QPointF(-0.8, -1.8), size, size);
                painter.setBrush(QColor(62, 84, 44));
                painter.drawEllipse(top, size, size);
                painter.setBrush(QColor(92, 116, 62));
                painter.drawEllipse(top + QPointF(0.3, 0.6), 0.55 * size, 0.55 * size);
            }
        }
    }
}

void AerialPicture::drawBuildings(QPainter &painter, const MapFrame &frame) const
{
    const QRectF view = frame.pixels().adjusted(-50, -50, 50, 50);
    // The pointers refer to buildings of the landscape, which has to stay unchanged while drawing.
    std::vector<const Building *> visible;
    for (const Building &building : m_landscape.buildings) {
        if (view.contains(frame.pixel(building.centre)))
            visible.push_back(&building);
    }

    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(25, 28, 30, 130));
    // All shadows come before the first roof, so none darkens the roof of a neighbour. A church is
    // higher and throws a longer one.
    for (const Building *building : visible) {
        const QPointF shadow(-1, building->kind == Building::Church ? -5 : -2.6);
        painter.drawConvexPolygon(outline(*building, frame).translated(shadow));
    }
    for (const Building *building : visible)
        drawRoof(painter, *building, outline(*building, frame));
}
