/*
 * Draws the legend as a list of sections, each a title with entries in three columns. An entry
 * carries a function that paints its sign into a box, so areas, lines and symbols go through the
 * same layout. drawLegend() collects the sections, adds up their heights to size the picture, and
 * then draws them one below the other.
 */
#include "sample/painting/Legend.h"

#include "mapdata/PoiTypes.h"
#include "sample/painting/MapStyle.h"
#include "sample/painting/PoiSymbols.h"

#include <QPainter>
#include <functional>

namespace {

constexpr int width = 690, columns = 3, margin = 18, rowHeight = 28;
// (690 - 36) / 3 = 218 pixels.
constexpr int columnWidth = (width - 2 * margin) / columns;

struct Entry
{
    QString meaning;
    std::function<void(QPainter &, const QRect &)> draw;
};
struct Section
{
    QString title;
    std::vector<Entry> entries;

    // One row for the title and the entries divided by the columns, rounded up: 7 entries give 1 +
    // 9 / 3 = 4.
    int rows() const { return 1 + (int(entries.size()) + columns - 1) / columns; }
};

Entry area(const QString &meaning, QRgb colour, QRgb edge)
{
    return {meaning, [=](QPainter &painter, const QRect &box) {
                painter.setPen(QColor(edge));
                painter.setBrush(QColor(colour));
                painter.drawRect(box);
            }};
}

/// The pens draw over each other.
Entry line(const QString &meaning, const std::vector<QPen> &pens)
{
    return {meaning, [=](QPainter &painter, const QRect &box) {
                for (const QPen &pen : pens) {
                    painter.setPen(pen);
                    painter.drawLine(box.left(), box.center().y(), box.right(), box.center().y());
                }
            }};
}

QPen stroke(QRgb colour, double width, Qt::PenStyle style = Qt::SolidLine)
{
    return QPen(QColor(colour), width, style, Qt::FlatCap);
}

// Widths and colours come from the style for 2 m a pixel and from MapColour, so the signs follow
// changes to the map. The inner stroke of a road is 1.9 narrower, which leaves 0.95 of the casing
// on each side.
std::vector<Section> mapSections()
{
    using namespace MapColour;
    const MapStyle &style = MapStyle::forScale(2);
    const auto road = [&](const QString &meaning, Road::Kind kind) {
        const double width = style.roadWidth[kind];
        return line(meaning, {stroke(casing, width), stroke(roads[kind], width - 1.9)});
    };
    return {
        {"Verkehr",
         {road("Bundesstraße", Road::Federal), road("Landesstraße", Road::State),
          road("Kreisstraße", Road::District), road("Ortsstraße", Road::Street),
          line("Feld- und Waldweg", {stroke(track, 2)}),
          line("Fußweg", {stroke(track, 1.4, Qt::DashLine)}),
          line("Eisenbahn", {stroke(railway, 4), stroke(paper, 2.2, Qt::DashLine)})}},
        {"Siedlung",
         {area("Bebaute Fläche", builtUp, builtUp), area("Haus", house, house),
          area("Halle", hall, hall), area("Kirche", church, church)}},
        {"Landschaft",
         {area("Wald", wood, woodEdge), area("Wiese", meadow, meadow),
          area("See, Fluss", water, shore), line("Bach", {stroke(shore, 1.5)}),
          line("Höhenlinie", {stroke(contour, 1)})}},
    };
}

Section poiSection()
{
    Section section{"Points of Interest", {}};
    for (const PoiSymbol &symbol : poiSymbols()) {
        // The function keeps a reference to the symbol and runs only when the legend is drawn, so
        // the symbols must outlive this loop.
        section.entries.push_back(
            {getPoiTypeName(symbol.types.front()), [&symbol](QPainter &painter, const QRect &box) {
                 const QImage picture = symbol.draw().scaledToHeight(24, Qt::SmoothTransformation);
                 painter.drawImage(box.center() - picture.rect().center(), picture);
             }});
    }
    return section;
}

void drawSection(QPainter &painter, const Section &section, int top)
{
    const auto write = [&](const QRect &box, const QString &text, bool isTitle) {
        // Size and weight are set at each call, since the painter keeps the font of the previous
        // text.
        QFont font = painter.font();
        font.setPixelSize(isTitle ? 16 : 13);
        font.setBold(isTitle);
        painter.setFont(font);
        painter.setPen(QColor(MapColour::railway));
        painter.drawText(box, Qt::AlignVCenter, text);
    };
    write({margin, top, width, rowHeight}, section.title, true);
    for (int i = 0; i < int(section.entries.size()); ++i) {
        // Entries fill row by row below the title: number 4 stands in column 1 of the second row
        // of entries.
        const QRect cell(margin + i % columns * columnWidth, top + (1 + i / columns) * rowHeight,
                         columnWidth, rowHeight);
        // The sign takes 44 pixels and the text begins at 54, which leaves a gap of 10.
        section.entries[i].draw(painter, {cell.left(), cell.top() + 5, 44, rowHeight - 10});
        write(cell.adjusted(54, 0, 0, 0), section.entries[i].meaning, false);
    }
}

} // namespace

QImage drawLegend(bool hasPois)
{
    std::vector<Section> sections = mapSections();
    if (hasPois)
        sections.push_back(poiSection());
    // One top more than there are sections: the last one is the bottom edge, margin included, and
    // gives the height of the picture.
    std::vector<int> tops{margin};
    for (const Section &section : sections)
        tops.push_back(tops.back() + section.rows() * rowHeight + margin);

    QImage picture(width, tops.back(), QImage::Format_RGB32);
    picture.fill(MapColour::paper);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    for (std::size_t i = 0; i < sections.size(); ++i)
        drawSection(painter, sections[i], tops[i]);
    return picture;
}
