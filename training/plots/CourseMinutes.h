#pragma once

#include "training/devices/ValueRange.h"

#include <QPointF>
#include <QVector>
#include <array>
#include <memory>

class SLPath;

/// The values of a program minute by minute, and the rules by which the editor changes them. Row 0
/// holds power, pulse or speed, row 1 the incline. A minute whose row 0 is 0 is empty; an empty one
/// at the end is there to be filled. Minutes that are not there are ignored.
class CourseMinutes
{
public:
    using Series = QVector<QPointF>; ///< x is the index
    enum Quantity { Power, Pulse, Speed };

    /// Negative lengths are no limit, negative values those usual for the quantity.
    struct Limits
    {
        int maxLength = -1, minLength = -1;
        int growBlock = 1; ///< the length is a multiple of it
        std::array<int, 2> maximum{-1, -1}, minimum{-1, -1};
    };

    /// Null for a map course, and for one whose points lack the values.
    static std::unique_ptr<CourseMinutes> read(const SLPath &course, int deviceKind,
                                               const Limits &limits);
    /// Replaces the course's points by the minutes that are not empty.
    void writeTo(SLPath &course) const;

    Quantity quantity() const { return m_quantity; }
    int rowCount() const { return m_rowCount; }
    int count() const { return m_series[0].size(); }
    int groupSize() const { return m_quantity == Pulse ? 2 : 1; }
    int growBlock() const { return m_limits.growBlock; }
    const Limits &limits() const { return m_limits; }
    const ValueRange &range(int row) const { return m_ranges[row]; }
    double value(int row, int minute) const { return m_series[row][minute].y(); }
    const Series &series(int row) const { return m_series[row]; }
    void setSeries(int row, const Series &series);

    /// The last minute that can be edited: the one behind the last that is filled.
    static int lastOpenMinute(const Series &series);
    /// Cuts, or appends empty minutes.
    static void resize(Series &series, int count);

    /// Sets the whole group of that minute. A value in the last minute adds empty ones.
    void enter(int row, int minute, double value);
    /// These go one step up (1) or down (-1): one value, or all of row 0 while all have room.
    void nudge(int row, int minute, int direction);
    void shift(int direction);

    /// The new minute is a copy of the one before which it comes.
    void insert(int minute);
    void remove(int minute);
    bool mayClearFrom(int minute) const;
    void clearFrom(int minute);

private:
    bool has(int row, int minute) const;
    int wholeBlocks(int minutes) const; ///< rounded up
    bool mayGrow() const { return m_limits.maxLength < 0 || count() < m_limits.maxLength; }
    void grow();
    void resize(int count);
    void copy(int from, int to);
    double keyStep() const { return m_quantity == Pulse ? 5 : m_ranges[0].step; }

    Quantity m_quantity = Power;
    int m_rowCount = 1;
    bool m_hasIncline = false; ///< it is kept even where the device has no row for it
    Limits m_limits;
    std::array<ValueRange, 2> m_ranges;
    std::array<Series, 2> m_series; ///< of one length
};
