/*
 * Keeps a marker for each slot and paints the first m_count of them over the plot, followed by the
 * status text, which thus lies on top. Most setters just store what the next paint reads, while
 * setLineMode replots by itself. In line mode a marker reaches from the baseline up to the height
 * that the profile has at its position.
 */
#include "training/plots/PlotPositionMarkerFilter.h"

#include "platform/QtPaths.h"
#include "training/plugin/ApplicationProxy.h"

#include <QPainter>
#include <algorithm>
#include <qwt_plot.h>
#include <utility>

QPixmap riderPicture(int slot)
{
    // The files count from 1, so slot 0 loads position1.png.
    return QPixmap(resolvePath(ApplicationProxy::instance()->getInstallDir()
                               + QString("Media/position%1.png").arg(slot + 1)));
}

PlotPositionMarkerFilter::PlotPositionMarkerFilter(QwtPlot *plot) : CanvasFilter(plot)
{
    for (int slot = 0; slot < slotCount; ++slot)
        m_markers[slot].picture = riderPicture(slot);
}

bool PlotPositionMarkerFilter::setMarkerPosition(double position, int slot)
{
    // The exchange stores the new position and returns the old one for the comparison. The slot is
    // tested first, so one out of range never reaches the array.
    return slot >= 0 && slot < slotCount
           && std::exchange(m_markers[slot].position, position) != position;
}

bool PlotPositionMarkerFilter::setMarkerName(const QString &name, int slot)
{
    return slot >= 0 && slot < slotCount && std::exchange(m_markers[slot].name, name) != name;
}

void PlotPositionMarkerFilter::setMarkerCount(int count)
{
    m_count = std::clamp(count, 0, slotCount);
}

std::pair<double, double> PlotPositionMarkerFilter::markerSpan() const
{
    // At least one marker is looked at, as an empty range would leave nothing to dereference. With
    // a count of 0 the result is the position of slot 0.
    const auto [first, last] = std::minmax_element(
        m_markers.begin(), m_markers.begin() + std::max(1, m_count),
        [](const Marker &a, const Marker &b) { return a.position < b.position; });
    return {first->position, last->position};
}

void PlotPositionMarkerFilter::setLineMode(bool on)
{
    m_isLineMode = on;
    plot().replot();
}

void PlotPositionMarkerFilter::setStatusText(const QString &text)
{
    m_statusText = text;
    // An invalid size differs from that of the canvas, so the next paint fits the font to the new
    // text.
    m_statusRoom = {};
}

double PlotPositionMarkerFilter::heightAt(double position) const
{
    if (m_profile.isEmpty())
        return 0;
    // Finds the first point beyond the position. Before the first point and behind the last the
    // height of that end holds. In between, right lies strictly beyond left, even where points
    // share an x, so the division is sound: from (0, 100) to (10, 200), position 4 gives 140.
    const auto right = std::upper_bound(m_profile.begin(), m_profile.end(), position,
                                        [](double x, const QPointF &p) { return x < p.x(); });
    if (right == m_profile.begin() || right == m_profile.end())
        return (right == m_profile.end() ? m_profile.last() : *right).y();
    const QPointF left = right[-1];
    return left.y() + (right->y() - left.y()) * (position - left.x()) / (right->x() - left.x());
}

void PlotPositionMarkerFilter::paintOverlay(QPainter &painter)
{
    for (int slot = 0; slot < m_count; ++slot)
        paintMarker(painter, m_markers[slot]);
    if (!m_statusText.isEmpty())
        paintStatus(painter);
}

void PlotPositionMarkerFilter::paintMarker(QPainter &painter, const Marker &marker) const
{
    const QPoint foot = toPixel({marker.position, m_baseline});
    if (m_isLineMode) {
        const QPoint head = toPixel({marker.position, heightAt(marker.position)});
        painter.setPen(QPen(Qt::red, 2));
        painter.drawLine(foot, head);
        painter.drawPixmap(head - QPoint(12, 29), marker.picture);

        QFont font = painter.font();
        font.setPixelSize(15);
        painter.save();
        painter.setFont(font);
        painter.setPen(Qt::blue);
        // The origin moves above the picture before the turn, so the name runs upward from there.
        // Restoring the painter keeps the turn and the font from what is drawn next.
        painter.translate(head - QPoint(0, 34));
        painter.rotate(270);
        painter.drawText(0, 0, marker.name);
        painter.restore();
    }
    const QPoint triangle[] = {foot + QPoint(0, -5), foot + QPoint(-5, 5), foot + QPoint(5, 5)};
    painter.setPen(Qt::black);
    painter.setBrush(Qt::red);
    painter.drawPolygon(triangle, 3);
}

void PlotPositionMarkerFilter::paintStatus(QPainter &painter)
{
    const QRect canvas = plot().canvas()->rect();
    // The fitting is repeated only when the canvas has another size than last time.
    if (std::exchange(m_statusRoom, canvas.size()) != canvas.size()) {
        // The first size that fits in both directions wins. If none does, the font stays at 6
        // points and the text may overrun.
        for (int points = 70; points >= 6; --points) {
            m_statusFont.setPointSize(points);
            const QSize size = QFontMetrics(m_statusFont).size(Qt::TextSingleLine, m_statusText);
            if (size.width() <= canvas.width() && size.height() <= canvas.height())
                break;
        }
    }
    painter.setFont(m_statusFont);
    painter.setPen(Qt::red);
    painter.drawText(canvas, Qt::AlignCenter | Qt::TextSingleLine, m_statusText);
}
