/*
 * Turns GPS records into short texts and makes lines of points for the tests of receivers. The
 * overloads of describe build on each other from the position up, and text joins a whole list of
 * them, so that a test compares one string. makeTrack takes its places from makeRoute, so both
 * give the same line for the same count.
 */
#pragma once

#include "gps/GpsRecords.h"

#include <QStringList>
#include <gtest/gtest.h>

// Records as short texts, to be compared as wholes: "Tour: A 11.5/48.1/520, B 11.6/48.2".

inline QString describe(const GpsPosition &place)
{
    // Seven digits hide small rounding on the way through a receiver's format. An altitude of 0 is
    // shown as /0 and so differs from none.
    return QString::asprintf("%.7g/%.7g", place.longitude, place.latitude)
           + (place.hasAltitude ? QString::asprintf("/%g", place.altitude) : QString());
}

inline QString describe(const GpsWaypoint &point)
{
    return point.name + (point.comment.isEmpty() ? "" : " (" + point.comment + ')') + ' '
           + describe(point.position);
}

inline QString describe(const GpsTrackPoint &point)
{
    return describe(point.position)
           + (point.hasDateTime ? point.dateTime.toString(" yyyy-MM-dd hh:mm:ss.z") : QString());
}

template <class Point>
QString describe(const GpsPointList<Point> &line)
{
    QStringList points;
    for (const Point &point : line.points)
        points += describe(point);
    return line.name + ": " + points.join(", ");
}

template <class Record>
std::string text(const std::vector<Record> &records)
{
    QStringList texts;
    for (const Record &record : records)
        texts += describe(record);
    return texts.join("; ").toStdString();
}

/// Names and numbers of points: "Tour 500, Tour1 200".
template <class Line>
std::string sizes(const std::vector<Line> &lines)
{
    QStringList texts;
    for (const Line &line : lines)
        texts += line.name + ' ' + QString::number(line.points.size());
    return texts.join(", ").toStdString();
}

/// The points lie at 11.5/48.1, 11.6/48.2 and so on, and begin anew after a hundred.
inline GpsRoute makeRoute(const QString &name, int count)
{
    GpsRoute route(name);
    // The remainder comes before the division: i = 99 gives 21.4/58, and i = 100 is back at
    // 11.5/48.1. So the latitude stays valid for any count.
    for (int i = 0; i < count; ++i)
        route.addWaypoint({"P" + QString::number(i), 11.5 + i % 100 / 10., 48.1 + i % 100 / 10.});
    return route;
}

inline GpsTrack makeTrack(const QString &name, int count)
{
    GpsTrack track(name);
    for (const GpsWaypoint &point : makeRoute(name, count).points)
        track.addPoint({point.position.longitude, point.position.latitude});
    return track;
}
