/*
 * Draws samples as boxes with a slanted top and side and, if switched on, a colour gradient on the
 * front. The setters store what drawSeries reads later: it turns a sample's index into columns and
 * its value into rows, the latter through rowOf. For a bar in view it paints top and side first,
 * then the front, then the gradient over the front. With a neighbour curve set, top and side are
 * cut where that curve's next bar would cover them.
 */
#include "training/plots/BarCurve.h"

#include "training/plots/PlotSupport.h"

#include <QPainter>
#include <algorithm>

namespace {

constexpr int depth = 10; ///< pixels by which top and side reach back

/// Rows of pixels whose colours go from one towards another over a length.
struct Ramp
{
    QColor from, to;
    double length;

    // Row k lies k / length of the way along: from 0 to 200 over 50 rows, row 10 gives 40. A
    // length below 1 counts as 1, which avoids dividing by zero, and the clamp keeps rows past the
    // end within the range of a colour part.
    QColor colorOfRow(int k) const
    {
        const auto mix = [&](int a, int b) {
            return int(std::clamp(a + k * (b - a) / std::max(length, 1.0), 0.0, 255.0));
        };
        return {mix(from.red(), to.red()), mix(from.green(), to.green()),
                mix(from.blue(), to.blue())};
    }
};

} // namespace

BarCurve::BarCurve(const QString &title) : QwtPlotCurve(title)
{
    setStyle(UserCurve);
}

void BarCurve::setGradientColors(const QColor &low, const QColor &mid, const QColor &high)
{
    m_lowColor = low;
    m_midColor = mid;
    m_highColor = high;
}

void BarCurve::setValueRange(double minimum, double maximum)
{
    m_minimum = minimum;
    m_maximum = maximum;
}

void BarCurve::setValueTransform(double offset, double scale)
{
    m_valueOffset = offset;
    m_valueScale = scale;
}

void BarCurve::setBarExtent(double left, double right)
{
    m_barLeft = left;
    m_barRight = right;
}

void BarCurve::setSelection(int index, int groupSize)
{
    m_selected = index;
    // isSelected divides by the group size, so it must not drop below 1.
    m_groupSize = std::max(1, groupSize);
}

// The values take 0 to 35 of a slot and the incline 40 to 60, which leaves a gap of 5. The address
// of the values is kept and read while drawing, so that curve must live as long as this one is
// drawn.
void BarCurve::showAsInclineBeside(BarCurve &values)
{
    const QColor purple(157, 72, 149);
    values.setBarExtent(0, 35);
    setBarExtent(40, 60);
    setNeighbourCurve(&values);
    setBarColor(purple);
    setSideColor({115, 53, 108});
    setGradientColors(Qt::white, m_midColor, purple);
    setTwoStepGradient(false);
}

int BarCurve::rowOf(const QwtScaleMap &yMap, double value) const
{
    return pixelOf(yMap, m_valueOffset + m_valueScale * value);
}

bool BarCurve::isSelected(int index) const
{
    // Integer division finds the group: with groups of 5 and bar 7 selected, 7 / 5 is 1, so bars 5
    // to 9 match.
    return m_selected >= 0 && index / m_groupSize == m_selected / m_groupSize;
}

void BarCurve::drawSeries(QPainter *painter, const QwtScaleMap &xMap, const QwtScaleMap &yMap,
                          const QRectF &canvasRect, int, int) const
{
    painter->setPen(QPen(Qt::black, 0));
    for (int i = 0; i < int(dataSize()); ++i) {
        const double value = sample(i).y();
        // With slots of 60 and an extent of 40 to 60, bar 2 spans 160 to 180 on the axis.
        // Comparing with 0 makes a negative bar hang from the zero row instead of standing on it.
        const Box box{pixelOf(xMap, i * m_slotWidth + m_barLeft) + 1,
                      pixelOf(xMap, i * m_slotWidth + m_barRight) + 1,
                      rowOf(yMap, std::max(value, 0.0)) + 1, rowOf(yMap, std::min(value, 0.0)) + 1};
        // The side reaches past the right edge by depth, so a bar just left of the canvas can
        // still show.
        if (box.right + depth < canvasRect.left() || box.left > canvasRect.right())
            continue;

        painter->setBrush(isSelected(i) ? m_selectedSideColor : m_sideColor);
        drawTopAndSide(*painter, yMap, box, i);
        painter->setBrush(isSelected(i) ? m_selectedBarColor : m_barColor);
        painter->drawRect(box.left, box.top, box.right - box.left, box.bottom - box.top);
        if (m_hasGradient && !isSelected(i))
            drawGradient(*painter, yMap, box, value);
    }
}

void BarCurve::drawTopAndSide(QPainter &painter, const QwtScaleMap &yMap, const Box &box,
                              int index) const
{
    const int left = box.left, right = box.right, top = box.top, back = top - depth;
    const auto draw = [&](const QVector<QPoint> &corners) { painter.drawPolygon(corners); };
    const auto drawWhole = [&](int foot) {
        draw({{left, top}, {left + depth, back}, {right + depth, back}, {right, top}});
        draw({{right, top}, {right + depth, back}, {right + depth, foot - depth}, {right, foot}});
    };
    if (!m_neighbour)
        return drawWhole(pixelOf(yMap, 0));

    // The neighbour was drawn before: leave out what it would hide.
    const bool hasNext = index + 1 < int(m_neighbour->dataSize());
    const int next = pixelOf(yMap, hasNext ? m_neighbour->sample(index + 1).y() : 0);
    // Rows count downwards, so a positive rise means that the next bar is higher and its front
    // hides this side. A rise of 4 leaves the back edge 10 - 4 = 6 pixels beyond the right edge;
    // from 10 on it ends at the right edge, or the top shrinks to a triangle if the bar is
    // narrower than depth.
    const int rise = top - next;
    if (rise <= 0)
        drawWhole(std::min(box.bottom, next));
    else if (right < left + depth && rise > depth)
        draw({{left, top}, {right, top - (right - left)}, {right, top}});
    else if (rise < depth)
        draw({{left, top},
              {left + depth, back},
              {right - rise + depth, back},
              {right, next},
              {right, top}});
    else
        draw({{left, top}, {left + depth, back}, {right, back}, {right, top}});
}

void BarCurve::drawGradient(QPainter &painter, const QwtScaleMap &yMap, const Box &box,
                            double value) const
{
    const int zero = rowOf(yMap, 0), end = rowOf(yMap, value);
    // The ramps span the scale and not the single bar, so the same height has the same colour in
    // different bars.
    const int highest = rowOf(yMap, m_maximum), lowest = rowOf(yMap, m_minimum);
    const double height = zero - highest, half = height / 2;
    const int width = box.right - 1 - box.left;
    const int direction = value >= 0 ? -1 : 1;

    // From row \a first away from zero, up to the bar's end or \a limit.
    const auto fill = [&](int first, double limit, const Ramp &ramp) {
        const auto isBefore = [=](int row, double stop) { return (stop - row) * direction > 0; };
        for (int k = 0, row = first; isBefore(row, limit) && isBefore(row, end);
             ++k, row += direction)
            painter.fillRect(box.left, row, width, 1, ramp.colorOfRow(k));
    };
    if (width < 1)
        return;
    if (!m_hasTwoSteps)
        return fill(zero - 1, value >= 0 ? highest : lowest, {m_lowColor, m_highColor, height});

    // For a positive bar with zero at row 200 and the maximum at 100, the middle is row 150: rows
    // 199 to 151 go from low to mid and 150 to 101 from mid to high, as far as the bar reaches.
    const double middle = value >= 0 ? highest + half : lowest - (zero - lowest) / 2.0;
    fill(zero - 1, middle, {m_lowColor, m_midColor, half});
    fill(int(middle), highest, {m_midColor, m_highColor, half});
}
