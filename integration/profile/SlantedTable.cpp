/*
 * Draws a table whose column headings stand at 60 degrees above narrow columns. layOut() measures
 * the texts with the painter's font and turns them into pixel positions; the drawing functions
 * take their places from that result. draw() therefore sets the font before measuring, then
 * shrinks the painter if the table exceeds the page, and paints rows, headings and lines in that
 * order.
 */
#include "integration/profile/SlantedTable.h"

#include <QPainter>
#include <QtMath>

namespace {

constexpr int margin = 3, border = 1;
constexpr double slantDegrees = 60, slant = qDegreesToRadians(slantDegrees);
constexpr int bottomLeft = Qt::AlignLeft | Qt::AlignBottom;
constexpr int bottomRight = Qt::AlignRight | Qt::AlignBottom;

// left() and right() read the ends of edges, so they are valid only once layOut() has stored the
// first edge.
struct Layout
{
    int lineHeight = 0, rowHeight = 0;
    int headingWidth = 0, nameWidth = 0;
    std::vector<int> edges;  ///< of the value columns, one more than there are
    int top = 0, bottom = 0; ///< of the rows
    QPoint rise;             ///< of the lines between the headings

    int left() const { return edges.front(); }
    int right() const { return edges.back(); }
};

int widthOf(QPainter &painter, const QString &text)
{
    return painter.boundingRect(0, 0, 1000000, 1000000, bottomLeft, text).width();
}

Layout layOut(const SlantedTable &table, QPainter &painter, QSize page)
{
    Layout layout;
    const int line = layout.lineHeight = painter.fontMetrics().height();
    layout.rowHeight = line + 2 * margin + border;
    for (const QString &heading : table.headings)
        layout.headingWidth = std::max(layout.headingWidth, widthOf(painter, heading));
    for (const SlantedTable::Row &row : table.rows)
        layout.nameWidth = std::max(layout.nameWidth, widthOf(painter, row.name));
    layout.nameWidth = std::min(layout.nameWidth, int(0.15 * page.width()));

    // The columns start at nameWidth + 20: 10 pixels left free beside the frame, 4 for borders and
    // 6 for the margins around the name.
    layout.edges = {layout.nameWidth + 4 * border + 2 * margin + 10};
    for (int column = 0; column < table.headings.size(); ++column) {
        int width = int(1.5 * line);
        // This reads a cell for each heading, and drawRows() needs an edge for each cell, so the
        // two counts must agree in every row.
        for (const SlantedTable::Row &row : table.rows)
            width = std::max(width, widthOf(painter, row.cells[column]));
        // A text 30 wide puts the next edge 1 + 6 + 30 + 1 = 38 further on; drawRows() then has 31
        // pixels for it.
        layout.edges.push_back(layout.right() + border + 2 * margin + width + margin / 2);
    }

    // The upper far corner of the longest heading lies sin * headingWidth + cos * line above its
    // foot. Divided by sin, that is the length a slanted line needs to reach it: for a width of
    // 100 and a line of 17, 109 + 7 = 116, which rises 100 and runs 58 to the right.
    const int length = int(line / qTan(slant) + layout.headingWidth) + 2 * margin + border;
    layout.rise = {int(qCos(slant) * length), -int(qSin(slant) * length)};

    const int header = int(2 * qCos(slant) * line + qSin(slant) * layout.headingWidth + 1)
                       + 2 * margin + 4 * border;
    const int body = int(table.rows.size()) * layout.rowHeight;
    // A tenth of the spare height stays above the table: page 1000, header 200 and body 300 give
    // top = 50 + 200. Without spare height the header starts at 0.
    layout.top = std::max(0, int((page.height() - header - body) * 0.1)) + header;
    layout.bottom = layout.top + body;
    return layout;
}

void drawRows(const SlantedTable &table, QPainter &painter, const Layout &layout)
{
    const int nameLeft = layout.left() - 2 * border - margin - layout.nameWidth;
    for (int index = 0; index < int(table.rows.size()); ++index) {
        const SlantedTable::Row &row = table.rows[index];
        const int top = layout.top + index * layout.rowHeight;
        // The stripe comes before the texts of its row, which it would otherwise cover.
        if (index % 2 == 1) {
            painter.fillRect(nameLeft - margin, top,
                             layout.nameWidth + 2 * margin + layout.right() - layout.left(),
                             layout.lineHeight + 2 * margin, QColor(210, 210, 210));
        }
        painter.drawText(nameLeft, top + margin, layout.nameWidth, layout.lineHeight, bottomLeft,
                         row.name);
        for (int column = 0; column < row.cells.size(); ++column) {
            const int left = layout.edges[column] + margin + border;
            painter.drawText(left, top + margin, layout.edges[column + 1] - margin - left,
                             layout.lineHeight, bottomRight, row.cells[column]);
        }
    }
}

void drawHeadings(const SlantedTable &table, QPainter &painter, const Layout &layout)
{
    for (int column = 0; column < table.headings.size(); ++column) {
        painter.save();
        // The origin moves to the right edge of the column, so the text, drawn above its rotated
        // base line, lies to the left of the slanted line from that edge.
        painter.translate(layout.edges[column + 1], layout.top - (3 * border + margin));
        painter.rotate(-slantDegrees);
        painter.drawText(0, -layout.lineHeight, layout.headingWidth, layout.lineHeight, bottomLeft,
                         table.headings[column]);
        painter.restore();
    }
}

void drawLines(QPainter &painter, const Layout &layout)
{
    const int left = layout.left() - 2 * border - 2 * margin - layout.nameWidth;
    const QRect inner(left, layout.top, layout.right() - left, layout.bottom - layout.top);
    painter.drawRect(inner);
    painter.drawRect(inner.adjusted(-2 * border, -2 * border, 2 * border, 2 * border));

    const QPoint rise = layout.rise;
    const int base = layout.top - 2 * border;
    for (const int x : layout.edges) {
        painter.drawLine(x, layout.bottom, x, layout.top);
        painter.drawLine(QPoint(x, base), QPoint(x, base) + rise);
    }
    painter.drawLine(QPoint(layout.left(), base) + rise, QPoint(layout.right(), base) + rise);
}

} // namespace

void SlantedTable::draw(QPainter &painter, QSize page) const
{
    painter.save();
    painter.setFont(QFont("Times", 10));
    painter.setPen(Qt::black);
    painter.setBrush(Qt::NoBrush);
    const Layout layout = layOut(*this, painter, page);
    // The last slanted line ends rise.x beyond the right edge, so the width has to include it.
    const double scale = std::min({1.0, page.width() / (layout.right() + layout.rise.x() + 1.0),
                                   page.height() / (layout.bottom + 3.0 * border)});
    painter.scale(scale, scale);
    // The lines come last because the stripes would paint over them.
    drawRows(*this, painter, layout);
    drawHeadings(*this, painter, layout);
    drawLines(painter, layout);
    painter.restore();
}
