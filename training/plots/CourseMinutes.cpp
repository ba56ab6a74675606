/*
 * Turns the points of a course into two rows of values by minute, lets them be edited, and writes
 * them back. Row 0 holds the quantity found by quantityOf, row 1 the inclination; both are kept at
 * the same length, which the index checks rely on. A 0 in row 0 marks an open minute that writeTo
 * leaves out. Growing and cutting work in blocks of growBlock() minutes, so most changes of length
 * end in wholeBlocks.
 */
#include "training/plots/CourseMinutes.h"

#include "training/courses/SLPath.h"
#include "training/devices/DeviceIds.h"

namespace {

struct Layout
{
    // The member of a point that row 0 stands for; read and writeTo both go through it.
    std::optional<double> SLPathPoint::*field;
    std::array<ValueRange, 2> usualRanges;
};

/// By quantity.
const Layout layouts[] = {
    {&SLPathPoint::watt, {{{25, 400, 5}, {-10, 10, 1}}}},
    {&SLPathPoint::pulse, {{{70, 200, 1}, {-10, 10, 1}}}},
    {&SLPathPoint::speed, {{{2, 20, 0.1}, {1, 15, 1}}}},
};

// The first match wins, so a course with both watt and pulse counts as Power. read dereferences
// the chosen optional without a test and depends on these checks.
std::optional<CourseMinutes::Quantity> quantityOf(const SLPath &course)
{
    if (course.getCourseType() == CourseType::Animation)
        return std::nullopt;
    if (course.allPointsHaveWatt())
        return CourseMinutes::Power;
    if (course.allPointsHavePulse())
        return CourseMinutes::Pulse;
    if (course.allPointsHaveSpeed() && course.allPointsHaveInclination())
        return CourseMinutes::Speed;
    return std::nullopt;
}

/// Keeps steps of a tenth from drifting.
double toHundredths(double value)
{
    return std::round(value * 100) / 100;
}

} // namespace

std::unique_ptr<CourseMinutes> CourseMinutes::read(const SLPath &course, int deviceKind,
                                                   const Limits &limits)
{
    const std::optional<Quantity> quantity = quantityOf(course);
    if (!quantity)
        return nullptr;
    const Layout &layout = layouts[*quantity];

    auto minutes = std::make_unique<CourseMinutes>();
    minutes->m_quantity = *quantity;
    if (quantity == Speed || (quantity == Power && deviceKind == DeviceKind::CrossTrainer))
        minutes->m_rowCount = 2;
    minutes->m_hasIncline = minutes->m_rowCount == 2
                            || (course.getPointCount() > 0 && course.allPointsHaveInclination());
    minutes->m_limits = limits;
    minutes->m_limits.growBlock = std::max(limits.growBlock, minutes->groupSize());
    for (const int row : {0, 1}) {
        ValueRange &range = minutes->m_ranges[row] = layout.usualRanges[row];
        // A negative limit leaves the usual bound in place, while 0 replaces it.
        range.minimum = limits.minimum[row] < 0 ? range.minimum : limits.minimum[row];
        range.maximum = limits.maximum[row] < 0 ? range.maximum : limits.maximum[row];
    }
    if (quantity == Power && deviceKind == DeviceKind::Rower)
        minutes->m_ranges[0].step = 1; // its values are levels

    for (int i = 0; i < course.getPointCount(); ++i) {
        const SLPathPoint &point = *course.getPoint(i);
        minutes->m_series[0] << QPointF(i, toHundredths(*(point.*layout.field)));
        minutes->m_series[1] << QPointF(i, toHundredths(point.getInclination()));
    }
    // Adds open minutes at the end for the user to fill. With blocks of 5, 10 points, growth
    // allowed and maxLength not reached, the length goes to 11 and then to 15.
    if (minutes->mayGrow() || minutes->count() == 0)
        minutes->resize(minutes->count() + 1);
    if (minutes->count() < limits.maxLength)
        minutes->grow();
    minutes->resize(minutes->wholeBlocks(minutes->count()));
    return minutes;
}

void CourseMinutes::writeTo(SLPath &course) const
{
    course.clearPoints();
    // Declared outside the loop so that the last written minute is still there for the padding
    // below: 7 points in blocks of 5 get 3 copies of it. Without any points nothing is padded.
    SLPathPoint point;
    for (int minute = 0; minute < count(); ++minute) {
        if (value(0, minute) == 0)
            continue;
        point.*layouts[m_quantity].field = value(0, minute);
        if (m_hasIncline)
            point.setInclination(value(1, minute));
        if (m_rowCount == 2)
            point.setInclination(std::max(point.getInclination(), m_ranges[1].minimum));
        course.addPoint(point);
    }
    while (course.getPointCount() % growBlock() != 0)
        course.addPoint(point);
}

// The length

int CourseMinutes::lastOpenMinute(const Series &series)
{
    // Finds the first open minute behind the filled ones: 5, 5, 0, 0 gives 2. A full row gives its
    // size, which is no valid index, and a row of zeros gives its last index, so that enter
    // accepts the whole row.
    for (int minute = series.size(); minute > 0; --minute) {
        if (series[minute - 1].y() > 0)
            return minute;
    }
    return series.size() - 1;
}

void CourseMinutes::resize(Series &series, int count)
{
    series.resize(std::min(series.size(), count));
    while (series.size() < count)
        series << QPointF(series.size(), 0);
}

void CourseMinutes::resize(int count)
{
    for (Series &series : m_series)
        resize(series, count);
}

void CourseMinutes::setSeries(int row, const Series &series)
{
    m_series[row] = series;
    // The other row is cut or padded with zeros to match.
    resize(series.size());
}

bool CourseMinutes::has(int row, int minute) const
{
    return row >= 0 && row < m_rowCount && minute >= 0 && minute < count();
}

int CourseMinutes::wholeBlocks(int minutes) const
{
    // Rounds up: with blocks of 5, 11 becomes 15 and 15 stays. The block size must be at least 1.
    return (minutes + growBlock() - 1) / growBlock() * growBlock();
}

void CourseMinutes::grow()
{
    // The extra minute forces a new block even if the length is already whole: 10 becomes 15.
    resize(wholeBlocks(count() + 1));
}

// Changing values

void CourseMinutes::enter(int row, int minute, double value)
{
    if (!has(row, minute) || minute > lastOpenMinute(m_series[0]))
        return;
    // The value goes to the whole aligned group: with groups of 5, minute 7 sets minutes 5 to 9,
    // or fewer at the end of the row.
    const int first = minute - minute % groupSize(), end = std::min(first + groupSize(), count());
    for (int i = first; i < end; ++i)
        m_series[row][i].setY(m_ranges[row].snap(value));
    if (end == count() && mayGrow())
        grow();
}

// Changes a single minute, not its group, and does not lengthen the rows.
void CourseMinutes::nudge(int row, int minute, int direction)
{
    if (!has(row, minute))
        return;
    const double next = toHundredths(value(row, minute) + direction * (row == 0 ? keyStep() : 1));
    m_series[row][minute].setY(direction > 0 ? m_ranges[row].limit(next)
                                             : std::max(next, m_ranges[row].minimum));
}

void CourseMinutes::shift(int direction)
{
    // Works on a copy, so one minute out of range leaves the row untouched: with a step of 5 and a
    // maximum of 400, 300 and 398 both stay. Open minutes are skipped.
    Series shifted = m_series[0];
    for (QPointF &minute : shifted) {
        if (minute.y() <= 0)
            continue;
        minute.setY(toHundredths(minute.y() + direction * keyStep()));
        if (direction > 0 ? minute.y() > m_ranges[0].maximum
                          : minute.y() < m_ranges[0].minimum || value(0, 0) == 0)
            return;
    }
    m_series[0] = shifted;
}

// Inserting and removing minutes

void CourseMinutes::copy(int from, int to)
{
    // Moves y alone, since x has to remain the index of the minute.
    for (Series &series : m_series)
        series[to].setY(series[from].y());
}

void CourseMinutes::insert(int minute)
{
    if (!has(0, minute) || !mayGrow())
        return;
    // Without a free last minute, the shift would push the final value out.
    if (value(0, count() - 1) != 0)
        grow();
    // Runs backwards so that a value is moved on before it is overwritten. The new minute repeats
    // the old one: 1, 2, 3, 0 with an insert at 1 becomes 1, 2, 2, 3.
    for (int i = count() - 1; i > minute; --i)
        copy(i - 1, i);
}

void CourseMinutes::remove(int minute)
{
    const auto filledLength = [this] {
        int length = count();
        while (length > 0 && value(0, length - 1) == 0)
            --length;
        return length;
    };
    const int shortest = m_limits.minLength;
    if (!has(0, minute) || minute == count() - 1 || (shortest > 0 && filledLength() <= shortest))
        return;

    for (int i = minute; i + 1 < count(); ++i)
        copy(i + 1, i);
    resize(count() - 1);
    // Drops blocks left empty: with blocks of 5, no minimum length and 6 of 10 minutes filled,
    // removing a filled one leaves 5. At the minimum length, the count is just rounded up again.
    if (growBlock() > 1)
        resize(wholeBlocks(filledLength() > shortest ? std::max(1, filledLength()) : count()));
}

bool CourseMinutes::mayClearFrom(int minute) const
{
    return has(0, minute) && minute > 0 && minute >= m_limits.minLength;
}

void CourseMinutes::clearFrom(int minute)
{
    if (!mayClearFrom(minute))
        return;
    // Cutting first discards the old values; the second call then pads with zeros. In blocks of 5,
    // clearing from 7 leaves 10 minutes with 7 to 9 open.
    resize(minute);
    resize(wholeBlocks(minute));
}
