/*
 * Builds paths in memory for the profile tests. A test gives the distances from the start in
 * metres and a function that fills in the other values of each point; the paths belong to this
 * struct, and the tests work with pointers to them.
 */
#pragma once

#include "geoobjects/model/Path.h"

#include <deque>
#include <functional>

/// Lines for profiles. They run to the east, and lie off the height map.
struct Lines
{
    using Values = std::function<void(PathPoint &, int index)>;

    static QDateTime timeAt(int seconds) { return QDate(2020, 6, 1).startOfDay().addSecs(seconds); }

    Path *line(const std::vector<double> &metres, const Values &setValues,
               const QString &name = "Runde")
    {
        Path &path = paths.emplace_back();
        path.setName(name);
        for (int i = 0; i < int(metres.size()); ++i) {
            PathPoint point;
            point.setPosition({start.x + metres[i], start.y});
            setValues(point, i);
            path.appendPoint(point);
        }
        return &path;
    }

    // heights needs an entry for each of the metres, as it is read by the same index.
    Path *withHeights(const std::vector<double> &metres, const std::vector<double> &heights)
    {
        return line(metres, [&](PathPoint &point, int i) { point.setHeight(heights[i]); });
    }

    /// At 36 km/h up a slope of 5 %; the pulse rises by 60.
    Path *training(const QString &name, double length, double firstPulse = 100)
    {
        // For 1000 m the end comes after 100 s, 50 m higher. The speed is in m/s.
        const auto setValues = [&](PathPoint &point, int i) {
            point.setDateTime(timeAt(int(i * length / 10)));
            point.setHeight(500 + i * length / 20);
            point.setSpeed(10);
            point.setPulse(firstPulse + i * 60);
            point.setWatt(150);
        };
        return line({0, length}, setValues, name);
    }

    P2D start{4400000, 5300000};
    // A deque, since appending to it leaves the pointers that line() has handed out valid.
    std::deque<Path> paths;
};
