#pragma once

#include <QDateTime>

/// A date and time of the local clock. One in the hour that the clock skips in spring is valid too:
/// it keeps its figures and counts by the clock of the day before.
inline QDateTime localDateTime(const QDate &date, const QTime &time)
{
    const QDateTime local(date, time);
    if (local.isValid() || !date.isValid() || !time.isValid())
        return local;
    return {date, time, Qt::OffsetFromUTC, QDateTime(date.addDays(-1), time).offsetFromUtc()};
}
