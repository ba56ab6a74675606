/*
 * Draws the badges of the map's points of interest and finds the badge for a type. Each symbol is
 * a row of a constant table with its category, its types and a small text that describes its
 * shapes. PoiSymbol::draw paints a rounded badge in the category's colour, splits the text at the
 * bars and hands each piece to drawShape. There, capital letters paint in white and small ones in
 * the badge's colour, so a small letter cuts a hole into a white shape drawn before it.
 */
#include "sample/painting/PoiSymbols.h"

#include <QPainter>
#include <QStringList>
#include <algorithm>

namespace {

constexpr int pictureSize = 64;
constexpr double designSize = 24; ///< the shapes' square

// Indexed by PoiSymbol::category, which runs from 1 to 14 in the table below, so entry 0 only
// fills the place. A new category needs an entry here.
constexpr QRgb colours[] = {0,          0xffcf3a3a, 0xff3d9149, 0xff2d6cb3, 0xff8350a0,
                            0xffc24379, 0xffd47a1f, 0xff9c4697, 0xff546a7c, 0xff25877a,
                            0xff7b6a58, 0xff4a5f8f, 0xff8f6f1c, 0xff2d6cb3, 0xff555555};

QPolygonF readPoints(const QStringList &numbers)
{
    QPolygonF points;
    // Numbers go in pairs, x before y: "12 5 12 19" gives (12, 5) and (12, 19). The bound i + 1
    // drops a single number left at the end.
    for (int i = 0; i + 1 < numbers.size(); i += 2)
        points << QPointF(numbers[i].toDouble(), numbers[i + 1].toDouble());
    return points;
}

/// "A" area, "L" line, "D" dot (centre and radius): in white; small letters: in the badge's colour.
void drawShape(QPainter &painter, const QString &shape, const QColor &badge)
{
    // The shape must not be empty, as its first letter is read unchecked.
    const QChar kind = shape[0];
    // The text after the letter begins with a space; without SkipEmptyParts the first number would
    // be an empty one and all coordinates would shift by one place.
    const QStringList numbers = shape.mid(1).split(' ', Qt::SkipEmptyParts);
    const QColor colour = kind.isUpper() ? QColor(Qt::white) : badge;
    if (kind.toUpper() == 'L') {
        // The width is in units of the design square and grows with the painter's scale, to about
        // 4.4 pixels in the finished picture.
        painter.setPen(QPen(colour, 2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter.drawPolyline(readPoints(numbers));
        return;
    }
    // A pen left from an earlier line would widen areas and dots by its stroke.
    painter.setPen(Qt::NoPen);
    painter.setBrush(colour);
    if (kind.toUpper() == 'A')
        painter.drawPolygon(readPoints(numbers));
    else
        painter.drawEllipse(QPointF(numbers[0].toDouble(), numbers[1].toDouble()),
                            numbers[2].toDouble(), numbers[2].toDouble());
}

} // namespace

const std::vector<PoiSymbol> &poiSymbols()
{
    // Shapes are painted from left to right, with y growing downwards in a square of 24 units.
    // Adjacent literals join without a gap, so the space before a closing quote matters: "15.5 "
    // and "11" must not become 15.511. The first row is also the one that findPoiSymbol falls back
    // on, so sights must stay in front.
    static const std::vector<PoiSymbol> symbols = {
        {"sight",
         4,
         {5999, 7996, 7999},
         "A 12 5 13.9 9.7 19 10 15 13.2 16.4 18.2 12 15.4 7.6 18.2 9 13.2 5 10 10.1 9.7"},
        {"hospital",
         1,
         {8060, 9583},
         "A 10 5 14 5 14 10 19 10 19 14 14 14 14 19 10 19 10 14 5 14 5 10 10 10"},
        {"pharmacy", 1, {9565}, "L 7 18 12 6 17 18|L 9 14 15 14"},
        {"leisure",
         2,
         {4493, 7012, 7947, 7992},
         "A 12 4.5 17 11 7 11|A 12 8 18.5 16 5.5 16|A 11 15 13 15 13 19.5 11 19.5"},
        {"sport",
         2,
         {7940, 7997, 7998},
         "D 12 12 7|l 12 5 12 19|l 6 8 9 12 6 16|l 18 8 15 12 18 16"},
        {"culture",
         2,
         {7929, 8410},
         "A 4.5 9.5 12 5 19.5 9.5|A 6.5 11 8.5 11 8.5 16 6.5 16|A 11 11 13 11 13 16 11 16|A 15.5 "
         "11 17.5 11 17.5 16 15.5 16|A 5 17 19 17 19 19 5 19"},
        {"station",
         3,
         {4013, 4100},
         "A 8 4.5 16 4.5 17 6 17 15 15.5 16.5 8.5 16.5 7 15 7 6|a 8.7 7 15.3 7 15.3 11 8.7 11|d "
         "9.5 13.7 1|d 14.5 13.7 1|L 9 17 7 19.5|L 15 17 17 19.5"},
        {"bus",
         3,
         {4170},
         "A 5 6.5 18 6.5 19.5 12 19.5 16 5 16|a 6.5 8.5 10 8.5 10 11.5 6.5 11.5|a 11.5 8.5 15 8.5 "
         "15 11.5 11.5 11.5|D 8.5 16.5 1.9|D 16 16.5 1.9"},
        {"ferry",
         3,
         {4482},
         "A 4 13 20 13 17.5 18.5 6.5 18.5|A 8 8.5 15 8.5 16 12 8 12|A 10 5 12 5 12 8 10 8"},
        {"airport",
         3,
         {4580, 4581},
         "A 11 4.5 13 4.5 13 10 20 14 20 16 13 14 13 17.5 15 19 15 20 9 20 9 19 11 17.5 11 14 4 16 "
         "4 14 11 10"},
        {"hotel",
         4,
         {7011},
         "L 5 7 5 18|L 19 13 19 18|A 5 13 19 13 19 16 5 16|D 8.3 10.6 1.9|A 11 9.3 17 9.3 19 11 19 "
         "12.3 11 12.3"},
        {"information", 4, {7389}, "D 12 6.6 1.7|L 10.5 11 12.3 11 12.3 17.5|L 10 17.5 14.5 17.5"},
        {"shop",
         5,
         {5400, 6512},
         "A 6 9.5 18 9.5 17 19 7 19|L 9 9 9 6.5 10.5 5 13.5 5 15 6.5 15 9"},
        {"books",
         5,
         {9995},
         "A 4.5 7 11.3 8.5 11.3 18.5 4.5 17|A 19.5 7 12.7 8.5 12.7 18.5 19.5 17"},
        {"restaurant",
         6,
         {5800},
         "L 8.5 5 8.5 19|L 6 5 6 8.5 8.5 10.5 11 8.5 11 5|L 16 19 16 5 14.5 8 14.5 12.5 16 12.5"},
        {"wine",
         6,
         {2084},
         "A 7.5 5 16.5 5 15.8 10 13.5 12.5 10.5 12.5 8.2 10|L 12 12 12 18|L 9 18.8 15 18.8"},
        {"cinema", 7, {5813, 7832, 7933, 7985}, "A 5 6 19 6 19 18 5 18|a 10 8.5 15.5 12 10 15.5"},
        {"car",
         8,
         {5511, 5571, 7510},
         "A 4.5 12 6.5 7 17.5 7 19.5 12 19.5 17 4.5 17|a 7.8 8.8 16.2 8.8 17.2 11.6 6.8 11.6|d 8 "
         "14.3 1.2|d 16 14.3 1.2"},
        {"fuel",
         8,
         {5540},
         "A 6 5 14 5 14 19 6 19|a 7.8 7 12.2 7 12.2 10.5 7.8 10.5|L 15 12 17 12.5 17 16.5 19 16.5 "
         "19 9.5 16.5 7"},
        {"garage", 8, {7538}, "L 7 17 14 10|D 16 8 3.4|a 15.5 7.5 18.5 3.5 21 7 17.5 9"},
        {"bank",
         9,
         {3578, 6000},
         "L 17 7.3 14.5 5.8 11.5 6 9.3 8.5 8.6 12 9.3 15.5 11.5 18 14.5 18.2 17 16.7|L 6.5 10.5 14 "
         "10.5|L 6.5 13.5 13.5 13.5"},
        {"business",
         10,
         {5000, 7990},
         "A 5 19 5 10.5 9 13.5 9 10.5 13 13.5 13 10.5 15.5 12.5 16 5 18.5 5 19 19"},
        {"townhall",
         11,
         {4444, 7994, 9121, 9993},
         "A 5 19 5 11.5 10 11.5 10 8 12 4.5 14 8 14 11.5 19 11.5 19 19|a 11 15 13 15 13 19 11 19|a "
         "6.7 13.5 8.3 13.5 8.3 15.5 6.7 15.5|a 15.7 13.5 17.3 13.5 17.3 15.5 15.7 15.5"},
        {"police",
         11,
         {9221},
         "A 12 4.5 18.5 7 18 13 15.5 17 12 19.5 8.5 17 6 13 5.5 7|d 12 11.3 2.6"},
        {"post", 11, {9530}, "A 4.5 7 19.5 7 19.5 17.5 4.5 17.5|l 5.5 8.3 12 13.3 18.5 8.3"},
        {"church",
         11,
         {9591, 9992},
         "L 12 4.5 12 10|L 9.7 6.5 14.3 6.5|A 12 9 17.5 13.5 17.5 19.5 6.5 19.5 6.5 13.5|a 10.8 "
         "15.5 13.2 15.5 13.2 19.5 10.8 19.5"},
        {"school",
         12,
         {8200, 8211, 8231},
         "A 3 10 12 6 21 10 12 14|A 7 12.9 12 15.2 17 12.9 17 16.5 12 18.7 7 16.5|L 19.7 10.7 19.7 "
         "15.5"},
        {"parking",
         13,
         {7520, 7521, 7522, 7897},
         "L 9 18.5 9 6 13 6 15.3 7.2 15.9 9.3 15.3 11.4 13 12.6 9 12.6"},
        {"border", 14, {9999}, "L 6.5 19 6.5 7|L 5 10.5 19.5 10.5|L 17.5 10.5 17.5 14"},
    };
    return symbols;
}

const PoiSymbol &findPoiSymbol(int poiType)
{
    const std::vector<PoiSymbol> &symbols = poiSymbols();
    // The first symbol that lists the type wins, so a type entered twice would show only the
    // earlier one. For example, 7992 gives "leisure".
    const auto found = std::find_if(symbols.begin(), symbols.end(), [&](const PoiSymbol &symbol) {
        return std::count(symbol.types.begin(), symbol.types.end(), poiType) > 0;
    });
    return found == symbols.end() ? symbols.front() : *found;
}

QImage PoiSymbol::draw() const
{
    const QColor badge(colours[category]);
    QImage image(pictureSize, pictureSize, QImage::Format_ARGB32);
    // White without opacity rather than black: software that mixes neighbouring pixels regardless
    // of their opacity then gets no dark fringe around the badge.
    image.fill(qRgba(255, 255, 255, 0));
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(Qt::white, 4));
    painter.setBrush(badge);
    // The pen lies half on either side of the outline, which runs from 4 to 60. The white rim thus
    // reaches from 2 to 62 and leaves two clear pixels at each side.
    painter.drawRoundedRect(QRectF(image.rect()).adjusted(4, 4, -4, -4), 15, 15);

    // Shifting comes before scaling so that the shift counts in picture pixels. The square then
    // covers 5.76 to 58.24, and its middle lands on the badge's: 5.76 + 12 * 52.48 / 24 = 32.
    painter.translate(pictureSize * 0.09, pictureSize * 0.09);
    painter.scale(pictureSize * 0.82 / designSize, pictureSize * 0.82 / designSize);
    for (const QString &shape : QString(shapes).split('|'))
        drawShape(painter, shape, badge);
    return image;
}
