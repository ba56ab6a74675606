/*
 * Turns one sample into a point for the map, filling in just the values the caller asks for.
 */
#include "training/database/SLTrainingData.h"

#include "training/courses/SLPathPoint.h"

SLPathPoint SLTrainingData::toPathPoint(bool withInclination, bool withPulse, bool withRpm,
                                        bool withStrokeRate, bool withSpeed, bool withPower) const
{
    // The time becomes an offset from a fixed date: 90 seconds give 00:01:30.
    static const QDateTime start(QDate(2000, 1, 1), QTime(0, 0));
    SLPathPoint point;
    point.setDateTime(start.addSecs(m_pointInTime));
    point.setMapPosition(getCoordinates());
    if (withInclination)
        point.setInclination(m_grade / 100);
    if (withPulse)
        point.setPulse(m_pulse);
    // Both share one field of the point; the strokes win when both are wanted.
    if (withRpm || withStrokeRate)
        point.setRPM(withStrokeRate ? m_strokesPerMinute : m_rpm);
    if (withSpeed)
        point.setSpeed(m_speed / 3.6);
    if (withPower)
        point.setWatt(m_power);
    return point;
}
