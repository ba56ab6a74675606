/*
 * Turns a profile into pixels, for the screen and for annotated pictures. The constructor fixes
 * the plot area and the distance axis; xOf() and yOf() then place everything, and distanceAt()
 * leads back from a column to the samples that must be drawn. drawProfile() and drawAnnotated()
 * share drawPlot(), which restores the painter before the texts outside the plot are drawn.
 * drawAnnotated() works on a copy with a shifted plot, so the same functions serve both layouts.
 */
#include "HalcyonGui/profile/ProfileDrawing.h"

#include <QPainter>
#include <algorithm>

namespace {

constexpr int annotationWidth = 30, annotationHeight = 50;  ///< what they add to the margins
constexpr int rowHeight = 10;                               ///< of the statistics
constexpr int largestAnnotationFont = 10, largestFont = 14; ///< pixels; the margins hold no more

void setFontSize(QPainter &painter, int pixels)
{
    QFont font = painter.font();
    font.setPixelSize(pixels);
    painter.setFont(font);
}

/// The letters grow with the drawing.
void fitFont(QPainter &painter, int drawingHeight, int largest)
{
    // A font's height can only be measured once it is set, so the sizes are tried from 1 up. For a
    // drawing 300 pixels high it stops at the first one whose height reaches 12, or at the largest
    // allowed. The painter keeps that font.
    int pixels = 0;
    do
        setFontSize(painter, ++pixels);
    while (pixels < largest && painter.fontMetrics().height() < drawingHeight / 25);
}

/// Of the points in one column only the first, the last and the extremes show.
QPolygonF thinOut(const QPolygonF &line, double columnWidth)
{
    // On the surface y grows downwards, so the higher point has the smaller y.
    const auto isHigher = [](const QPointF &a, const QPointF &b) { return a.y() < b.y(); };
    QPolygonF thin;
    for (auto first = line.begin(); first != line.end();) {
        // The left edge of the next column: for x = 12.3 and columns of 0.25 it is 12.5.
        const double edge = (std::floor(first->x() / columnWidth) + 1) * columnWidth;
        // The search starts behind the first point, so each round takes at least one point and the
        // loop must end.
        const auto end =
            std::find_if(first + 1, line.end(), [edge](const QPointF &p) { return p.x() >= edge; });
        const auto [top, bottom] = std::minmax_element(first, end, isHigher);
        // The two extremes are taken in the order of the line, so that it doesn't run backwards
        // within the column.
        for (const auto point : {first, std::min(top, bottom), std::max(top, bottom), end - 1}) {
            // One point can be first, last and extreme at once; it is added only once.
            if (thin.isEmpty() || thin.last() != *point)
                thin << *point;
        }
        first = end;
    }
    return thin;
}

} // namespace

// Only a reference to the profile is kept, so the profile must outlive the drawing.
ProfileDrawing::ProfileDrawing(const HeightProfile &profile, const View &view, QSize size)
    : m_profile(profile), m_view(view), m_distances(DistanceAxis::forLength(profile.totalLength())),
      m_size(size), m_plot(marginLeft, marginTop, size.width() - marginLeft - marginRight,
                           size.height() - marginTop - marginBottom)
{
}

double ProfileDrawing::xOf(double distance) const
{
    // The scale is that of the axis, not of the line, which therefore ends before the right edge.
    // On a plot 900 wide from x = 10, the end of a line of 3456 m on an axis of 3600 m lies at
    // 874.
    return m_plot.left() + distance / m_distances.length() * m_plot.width();
}

double ProfileDrawing::yOf(double height) const
{
    const auto [lower, upper] = m_view.heights;
    // Equal limits, as in a View that has not been filled, would divide by zero; every height then
    // lies on the bottom edge.
    return m_plot.top()
           + m_plot.height() * (upper == lower ? 1 : (upper - height) / (upper - lower));
}

double ProfileDrawing::distanceAt(double x) const
{
    // The reverse of xOf(). Columns in the margins give distances below zero or beyond the line,
    // which placeAt() clamps.
    return (x - m_plot.left()) / m_plot.width() * m_distances.length();
}

double ProfileDrawing::yOfTick(int tick) const
{
    return m_plot.top() + tick * m_plot.height() / HeightAxis::tickCount;
}

// The plot

void ProfileDrawing::drawProfile(QPainter &painter, const QRect &part) const
{
    // placeAt(), which drawLine() calls, must not be asked about an empty profile.
    if (m_profile.isEmpty())
        return;
    drawPlot(painter, part, false);
    fitFont(painter, m_size.height(), largestFont);
    drawDistanceLabels(painter, 0, m_size.width());
}

void ProfileDrawing::drawPlot(QPainter &painter, const QRect &part, bool thickLine) const
{
    painter.save();
    // The frame's lower edge is drawn at top + height, one row below the rectangle itself, so the
    // clip has to reach that far.
    painter.setClipRect(QRect(part.left(), m_plot.top() - 1, part.width(), m_plot.height() + 2));
    drawGrid(painter, thickLine ? 0.4 : 1);
    // Switched on only after the grid, whose lines are drawn without smoothing. The profile comes
    // later and so lies above the grid.
    painter.setRenderHint(QPainter::Antialiasing);
    drawLine(painter, part, thickLine ? 1.6 : 1);
    if (!m_view.hideLinePoints)
        drawLinePoints(painter, part);
    painter.restore();
}

void ProfileDrawing::drawGrid(QPainter &painter, double penWidth) const
{
    const double zoom = m_view.zoom;
    // Into how many parts a tick is divided. At zoom 4 a tick of 400 m has 5 parts of 80 m, and
    // every fifth line is solid. The outermost lines are left to the frame.
    const int parts = zoom >= 15 ? 20 : zoom >= 10 ? 10 : zoom >= 3.7 ? 5 : 1;
    for (int i = 1; i < parts * m_distances.tickCount; ++i) {
        painter.setPen(QPen(Qt::black, penWidth, i % parts == 0 ? Qt::SolidLine : Qt::DotLine));
        const int x = int(xOf(double(i) * m_distances.metresPerTick / parts));
        painter.drawLine(x, m_plot.top(), x, m_plot.top() + m_plot.height());
    }
    painter.setPen(QPen(Qt::black, penWidth));
    for (int i = 1; i < HeightAxis::tickCount; ++i)
        painter.drawLine(m_plot.left(), yOfTick(i), m_plot.left() + m_plot.width(), yOfTick(i));
    painter.setBrush(Qt::NoBrush);
    painter.drawRect(m_plot);
}

void ProfileDrawing::drawLine(QPainter &painter, const QRect &part, double penWidth) const
{
    // A few columns more than the part are covered, and the sample before the first segment is
    // included, so the line enters and leaves at the edges without a gap. The sample of a place is
    // at least 1, so this index can't be negative.
    const int first = m_profile.placeAt(distanceAt(part.left() - 2)).sample - 1;
    const int last = m_profile.placeAt(distanceAt(part.right() + 3)).sample;
    QPolygonF line;
    line.reserve(last - first + 1);
    for (int i = first; i <= last; ++i)
        line << QPointF(xOf(m_profile.distances[i]), yOf(m_profile.heights[i]));
    painter.setPen(QPen(Qt::red, penWidth, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    // The thick line is thinned in quarter columns and so keeps more of its detail.
    painter.drawPolyline(thinOut(line, penWidth > 1 ? 0.25 : 1));
}

void ProfileDrawing::drawLinePoints(QPainter &painter, const QRect &part) const
{
    constexpr int radius = 3;
    painter.setPen(Qt::red);
    painter.setBrush(Qt::yellow);
    // Lies outside the plot, so the first point can't be taken for a repetition.
    QPoint before(-1, -1);
    for (const int sample : m_profile.markIndices) {
        const QPoint centre(xOf(m_profile.distances[sample]), yOf(m_profile.heights[sample]));
        // A circle whose centre is just outside still reaches into the part.
        const bool isInPart =
            centre.x() >= part.left() - radius - 1 && centre.x() <= part.right() + radius + 1;
        // The exchange stands first so that it also happens for points outside the part. Points
        // that follow each other on the same pixel are drawn once.
        if (std::exchange(before, centre) != centre && isInPart)
            painter.drawEllipse(centre, radius, radius);
    }
}

void ProfileDrawing::drawPositionMark(QPainter &painter, double distance) const
{
    const int bottom = m_plot.top() + m_plot.height();
    const double x = xOf(distance), y = yOf(m_profile.placeAt(distance).height);
    painter.setPen(QPen(Qt::blue, 2));
    // The height axis may not reach the terrain here, so the top of the mark is held within the
    // plot.
    painter.drawLine(qRound(x), bottom, qRound(x), int(qBound<double>(m_plot.top(), y, bottom)));
}

// The texts

void ProfileDrawing::drawDistanceLabels(QPainter &painter, int from, int to) const
{
    // At most ten parts get a number, so from zoom 15 on only every second line of the grid has
    // one.
    const int parts = m_view.zoom >= 10 ? 10 : m_view.zoom >= 3.7 ? 5 : 1;
    painter.setPen(Qt::black);
    for (int i = 0; i <= parts * m_distances.tickCount; ++i) {
        const double metres = double(i) * m_distances.metresPerTick / parts;
        const QString text = QString::number(metres / 1000);
        const int x = int(xOf(metres)), width = painter.fontMetrics().horizontalAdvance(text);
        // Moving the text 8 pixels to the left puts it roughly below its line; the first one stays
        // where it is, and none goes beyond the right limit.
        if (x >= from && x <= to)
            painter.drawText(std::min(i == 0 ? x : x - 8, to - width), m_plot.bottom() + 16, text);
    }
}

void ProfileDrawing::drawHeightLabels(QPainter &painter, int right) const
{
    if (m_profile.isEmpty())
        return;
    painter.setPen(Qt::black);
    fitFont(painter, m_size.height(), largestAnnotationFont);
    for (int i = 0; i <= HeightAxis::tickCount; ++i) {
        // The cell reaches 10 pixels above and below the tick, which centres the number on its
        // line.
        painter.drawText(QRectF(0, yOfTick(i) - 10, right, 20),
                         Qt::AlignRight | Qt::AlignVCenter | Qt::TextDontClip,
                         QString::number(m_view.heights.heightOfTick(i)));
    }
}

void ProfileDrawing::drawAxisTitle(QPainter &painter, const QRect &strip)
{
    painter.save();
    painter.setPen(Qt::black);
    setFontSize(painter, strip.width() - 3);
    // After the move and the turn, x runs up the strip and y to its right, so the strip's height
    // becomes the width of the text's rectangle.
    painter.translate(strip.bottomLeft());
    painter.rotate(-90);
    painter.drawText(QRect(0, 0, strip.height(), strip.width()), Qt::AlignCenter | Qt::TextDontClip,
                     tr("Höhe in Meter (über NN)"));
    painter.restore();
}

void ProfileDrawing::drawStatistics(QPainter &painter, int top) const
{
    const struct
    {
        int column, row;
        QString label;
        double value;
        const char *unit;
    } entries[] = {
        {0, 0, tr("Gesamtlänge : "), m_profile.totalLength() / 1000, " km"},
        {0, 1, tr("Minimale Höhe : "), m_profile.series.getMinValue(), " m"},
        {0, 2, tr("Maximale Höhe : "), m_profile.series.getMaxValue(), " m"},
        {0, 3, tr("Minimale Steigung : "), m_profile.series.getMinAscentGradient(), " %"},
        {0, 4, tr("Maximale Steigung : "), m_profile.series.getMaxAscentGradient(), " %"},
        {1, 1, tr("Minimales Gefälle : "), m_profile.series.getMinDescentGradient(), " %"},
        {1, 2, tr("Maximales Gefälle : "), m_profile.series.getMaxDescentGradient(), " %"},
        {1, 3, tr("Summe Steigungen : "), m_profile.series.getSumAscent(), " m"},
        {1, 4, tr("Summe Gefälle : "), m_profile.series.getSumDescent(), " m"},
    };
    setFontSize(painter, rowHeight - 1);
    const QFontMetrics metrics = painter.fontMetrics();
    // Measured with the font just set, and from a long sample number instead of the real values,
    // so the columns keep their width whatever the profile holds.
    const int widths[] = {metrics.horizontalAdvance(tr("Maximale Steigung : ") + "888888.88"),
                          metrics.horizontalAdvance(tr("Summe Steigungen : ") + "8888888.88")};
    for (const auto &entry : entries) {
        const int left = (entry.column == 0 ? 1 : 6) * m_plot.left();
        const QRect cell(left, top + entry.row * rowHeight, widths[entry.column], rowHeight);
        const int flags = Qt::AlignTop | Qt::TextDontClip;
        painter.drawText(cell, flags | Qt::AlignLeft, entry.label);
        painter.drawText(cell, flags | Qt::AlignRight, QString::number(entry.value, 'f', 2));
        painter.drawText(cell.translated(cell.width(), 0), flags | Qt::AlignLeft, entry.unit);
    }
}

void ProfileDrawing::drawAnnotated(QPainter &painter, int scroll, int visibleWidth,
                                   bool thickLine) const
{
    if (m_profile.isEmpty())
        return;
    ProfileDrawing page = *this;
    // The plot moves right by 30 but keeps its width, so the horizontal scale and the scroll
    // position stay those of the screen. Only its height shrinks.
    page.m_plot.adjust(annotationWidth, 0, annotationWidth, -annotationHeight);
    const int left = page.m_plot.left(), right = annotationWidth + visibleWidth;

    painter.save();
    fitFont(painter, m_size.height(), largestAnnotationFont);
    // The plot and its distances are drawn in the coordinates of the whole profile. With a scroll
    // of 200 and 600 visible pixels, columns 239 to 830 land at 39 to 630.
    painter.translate(-scroll, 0);
    page.drawPlot(painter, QRect(QPoint(scroll + left - 1, 0), QPoint(scroll + right, 0)),
                  thickLine);
    page.drawDistanceLabels(painter, scroll + left, scroll + right);
    // Taken back before the heights and titles, which must not move with the scroll position.
    painter.translate(scroll, 0);

    page.drawHeightLabels(painter, left - 2);
    painter.drawText(QRect(left, m_size.height() - 50, right - left, 14), Qt::AlignCenter,
                     tr("Länge der Strecke in Kilometer"));
    drawAxisTitle(painter, QRect(0, marginTop, 12, page.m_plot.height()));
    // The five rows start 32 pixels above the screen's height and end 18 below it, hence the
    // additional height that the picture needs.
    page.drawStatistics(painter, m_size.height() - 3 * rowHeight - 2);
    painter.restore();
}
