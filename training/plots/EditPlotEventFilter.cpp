/*
 * Turns mouse events into a selection, new values and a new length for the bars in m_data. Moving
 * without the button selects the group under the pointer, a press notes how far the pointer is
 * from the bar's value, and further moves drag that value. Letting go may then add or drop a block
 * of minutes at the end. Steps that need a selected bar ask selectedCurve() first, because a
 * change of length can leave the stored index behind the end.
 */
#include "training/plots/EditPlotEventFilter.h"

#include "training/plots/BarCurve.h"
#include "training/plots/CourseMinutes.h"

#include <QMouseEvent>
#include <qwt_plot.h>

namespace {

/// The bar that stands at \a x, or -1.
int barAt(const BarCurve &curve, double x)
{
    // A pointer in the gap between two bars hits neither and gives -1.
    for (int i = 0; i < int(curve.dataSize()); ++i) {
        const double inSlot = x - i * curve.slotWidth();
        if (inSlot >= curve.barLeft() && inSlot <= curve.barRight())
            return i;
    }
    return -1;
}

} // namespace

void EditPlotEventFilter::select(int index, int curve)
{
    m_selectedBar = index;
    m_selectedCurve = curve;
    for (const int row : {0, 1}) {
        // The curve that is not chosen gets -1, so that a selection shows in one curve at a time.
        if (m_curves[row])
            m_curves[row]->setSelection(curve == row + 1 ? index : -1, m_groupSize);
    }
}

void EditPlotEventFilter::selectBar(int index, int curve)
{
    select(index, curve);
    plot().replot();
}

BarCurve *EditPlotEventFilter::selectedCurve() const
{
    // With no curve chosen the row is -1, and the test of the row has to come before m_data is
    // indexed with it.
    const int row = m_selectedCurve - 1;
    const bool isThere =
        (row == 0 || row == 1) && m_selectedBar >= 0 && m_selectedBar < m_data[row].size();
    return isThere ? m_curves[row] : nullptr;
}

void EditPlotEventFilter::rescale()
{
    scaleValueAxis();
    // The axis counts seconds, hence 60 for each minute and a tick every five minutes.
    plot().setAxisScale(QwtPlot::xBottom, 60 * m_windowStart, 60 * (m_windowStart + windowMinutes),
                        300);
}

void EditPlotEventFilter::selectionChanged(int selPoint)
{
    m_windowStart = selPoint;
    rescale();
    plot().replot();
}

double EditPlotEventFilter::valueUnder(const QPoint &pixel) const
{
    // Takes the curve's offset and scale back out of the axis value. A bar must be selected, as
    // the curve is used without a test.
    return (toValues(pixel).y() - selectedCurve()->valueOffset()) / selectedCurve()->valueScale();
}

void EditPlotEventFilter::mousePressed(const QMouseEvent &event)
{
    if (event.button() != Qt::LeftButton)
        return;
    m_isDragging = true;
    // Keeps the bar from jumping to the pointer. A bar of 200 grabbed at 180 gives an offset of
    // 20, so a pointer at 230 then means 250 before snapping.
    if (selectedCurve())
        m_grabOffset = m_data[m_selectedCurve - 1][m_selectedBar].y() - valueUnder(event.pos());
}

void EditPlotEventFilter::mouseMoved(const QMouseEvent &event)
{
    if (!m_isDragging)
        hover(toValues(event.pos()).x());
    else if (selectedCurve())
        drag(event.pos());
}

void EditPlotEventFilter::hover(double x)
{
    for (const int row : {0, 1}) {
        const int bar = m_curves[row] ? barAt(*m_curves[row], x) : -1;
        if (bar < 0)
            continue;
        // The index goes back to the first bar of its group, with groups of two from 5 to 4. Row 0
        // sets the limit for both rows, so minutes behind the first open one cannot be selected.
        select(std::min(bar - bar % m_groupSize, CourseMinutes::lastOpenMinute(m_data[0])),
               row + 1);
        emit selectedBarChanged(m_selectedBar, m_selectedCurve);
        return;
    }
    // The curve's number stays while the index goes, and no signal tells of it.
    select(-1, m_selectedCurve);
}

void EditPlotEventFilter::drag(const QPoint &pixel)
{
    const BarCurve &curve = *selectedCurve();
    const ValueRange range{curve.minimum(), curve.maximum(), curve.valueStep()};
    const double value = range.snap(m_grabOffset + valueUnder(pixel));
    // The start of the group is worked out again because the limit in hover() can leave the index
    // inside a group. The loop also stops at the end of the data, where a group may be cut short.
    const int row = m_selectedCurve - 1, first = m_selectedBar - m_selectedBar % m_groupSize;
    for (int bar = first; bar < first + m_groupSize && bar < m_data[row].size(); ++bar) {
        m_data[row][bar].setY(value);
        emit dataUpdated(bar, row + 1, false);
    }
    setData(row, m_data[row]);
    rescale();
    plot().replot();
    emit dataUpdated();
}

void EditPlotEventFilter::mouseReleased(const QMouseEvent &event)
{
    if (event.button() != Qt::LeftButton)
        return;
    m_isDragging = false;
    if (!selectedCurve())
        return;

    // The count is taken before any resizing, as the loop over the added bars needs the old one.
    // With 12 minutes in blocks of 5, blocks is 2, so longer is 15 and shorter is 5.
    const int bar = m_selectedBar, count = minuteCount(), blocks = count / m_growBlock;
    const int longer = m_growBlock * (blocks + 1), shorter = m_growBlock * (blocks - 1);
    // Row 0 alone decides; an incline does not make a minute count as filled.
    const auto isEmptyFrom = [&](int first) {
        return std::all_of(m_data[0].cbegin() + first, m_data[0].cend(),
                           [](const QPointF &minute) { return minute.y() == 0; });
    };
    if (bar - bar % m_groupSize + m_groupSize >= count
        && (m_maximumLength < 0 || count < m_maximumLength)) {
        resize(longer);
        emit dataUpdated(bar, m_selectedCurve, false);
        for (int added = count; added < longer; ++added)
            emit dataUpdated(added, 0, false);
    } else if (bar == count - 2 && count > m_minimumLength && shorter > 0
               && isEmptyFrom(std::min(bar, shorter))) {
        // Reached from the last minute but one. The test began at the earlier of that bar and the
        // new end, so no minute with a value in row 0 is cut off.
        resize(shorter);
        emit dataUpdated(bar, 0, false);
    }
}

void EditPlotEventFilter::resize(int count)
{
    // Both rows change together, since they have to stay of one length.
    for (const int row : {0, 1}) {
        CourseMinutes::resize(m_data[row], count);
        setData(row, m_data[row]);
    }
    rescale();
    plot().replot();
    emit dataUpdated();
}
