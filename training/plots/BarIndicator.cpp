/*
 * Paints a gauge from a value, its range and a list of markers. Changing a field asks for a
 * repaint if the new value differs; paintEvent then builds a Geometry from the current size and
 * font, so that ticks, bar and triangles share one mapping from value to row. The range has to be
 * set before the value, since setValue clamps to the range of that moment and later range changes
 * leave the value alone.
 */
#include "training/plots/BarIndicator.h"

#include <QPainter>
#include <algorithm>

/// The columns and rows of the gauge's parts, in pixels.
struct BarIndicator::Geometry
{
    const BarIndicator &gauge;
    int textHeight;

    int labelWidth = int(gauge.width() * 0.4);
    int tickLength = int(gauge.width() * 0.133333);
    int barWidth = int(gauge.width() * 0.2);
    int markerWidth = tickLength;
    // Members are initialised in the order of declaration, so these lines must stay below those
    // they use. At a width of 100 the labels take 40 and a tick 13, which puts the axis at 57, the
    // bar at 59 and the marker tips at 81.
    int axis = labelWidth + 4 + tickLength;
    int bar = axis + 2;
    int markerTip = bar + barWidth + 2;
    // Labels are centred on their rows, so half a line stays free at both ends of the scale.
    int top = textHeight / 2;
    int bottom = gauge.height() - top;

    int rowOf(double value) const
    {
        // A range below 1 counts as 1, which rules out dividing by zero. With rows 10 to 190 and a
        // scale of 0 to 100, the value 25 gives 45 pixels and row 145. The clamp keeps markers far
        // off the scale within what an int can hold.
        const double range = std::max(1.0, gauge.maximum() - gauge.minimum());
        const double pixels = (bottom - top) * (value - gauge.minimum()) / range;
        return bottom - int(std::clamp(pixels, -1e6, 1e6));
    }
};

BarIndicator::BarIndicator(QWidget *parent, const char *name, Qt::WindowFlags flags)
    : QWidget(parent, flags)
{
    setObjectName(name);
}

void BarIndicator::setValue(double value)
{
    change(m_value, std::min(m_maximum, std::max(m_minimum, value)));
}

void BarIndicator::addMarker(int id, double value, const QColor &color)
{
    m_markers.push_back({id, color, value});
    update();
}

int BarIndicator::markerIndex(int id) const
{
    for (int i = 0; i < markerCount(); ++i) {
        if (m_markers[i].id == id)
            return i;
    }
    return -1;
}

void BarIndicator::clearMarkers()
{
    m_markers.clear();
    update();
}

void BarIndicator::setMarkerValue(int index, double value)
{
    if (hasMarker(index))
        change(m_markers[index].value, value);
}

void BarIndicator::setMarkerColor(int index, const QColor &color)
{
    if (hasMarker(index))
        change(m_markers[index].color, color);
}

void BarIndicator::removeMarker(int index)
{
    if (!hasMarker(index))
        return;
    // Later markers move down by one, so indexes fetched before this call may no longer fit.
    m_markers.erase(m_markers.begin() + index);
    update();
}

void BarIndicator::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().brush(backgroundRole()));
    QFont font = painter.font();
    font.setPointSize(8);
    painter.setFont(font);

    // The font must be set by now, because its height decides where the scale begins and ends.
    const Geometry at{*this, painter.fontMetrics().height()};
    paintScale(painter, at);
    paintBar(painter, at);
    for (const Marker &marker : m_markers) {
        const QPoint tip(at.markerTip, at.rowOf(marker.value));
        const int length = at.markerWidth;
        const QPoint triangle[] = {tip, tip + QPoint(length, -length / 3),
                                   tip + QPoint(length, length / 3)};
        painter.setPen(marker.color);
        painter.setBrush(marker.color);
        painter.drawPolygon(triangle, 3);
    }
}

void BarIndicator::paintScale(QPainter &painter, const Geometry &at) const
{
    // Never more ticks than rows, whatever the range and the step.
    for (int tick = 0; tick < height(); ++tick) {
        // Ticks come at half steps: a step of 25 from 0 gives 0, 12.5 and 25, of which the even
        // ones are long and labelled.
        const double value = m_minimum + tick * m_labelStep / 2;
        if (value > m_maximum)
            break;
        const int row = at.rowOf(value);
        const bool isLong = tick % 2 == 0;
        painter.drawLine(at.axis - at.tickLength + (isLong ? 0 : at.tickLength / 2), row, at.axis,
                         row);
        if (isLong)
            painter.drawText(QRect(2, row - at.top, at.labelWidth, at.textHeight), Qt::AlignRight,
                             QString::number(int(value)));
    }
    painter.drawLine(at.axis, at.top, at.axis, at.bottom);
}

void BarIndicator::paintBar(QPainter &painter, const Geometry &at) const
{
    const int left = at.bar, right = at.bar + at.barWidth, top = at.top - 2, foot = at.bottom + 2;
    painter.setPen(Qt::darkGray);
    for (const int ring : {0, 1}) {
        painter.drawLine(left, top + ring, right, top + ring);
        painter.drawLine(left + ring, top, left + ring, foot - 1 - ring);
    }
    painter.setPen(Qt::white);
    for (const int ring : {0, 1}) {
        painter.drawLine(left + ring, foot - ring, right, foot - ring);
        painter.drawLine(right - ring, foot - ring, right - ring, top + ring);
    }

    const int zero = at.rowOf(0), level = std::max(at.top, at.rowOf(m_value));
    // Both ends are filled: zero at row 190 and a level at 100 colour rows 99 to 190. A value of 0
    // still shows one row.
    const int end = level == zero ? zero : level - 1;
    painter.fillRect(
        QRect(QPoint(left + 2, std::min(zero, end)), QPoint(right - 3, std::max(zero, end))),
        m_barColor);
}
