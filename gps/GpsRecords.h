#pragma once

#include "base/algebra/Vector.h"

#include <QDateTime>
#include <QString>
#include <cmath>
#include <vector>

// The plain values in which waypoints, routes and tracks travel between devices, files and the map.

/// WGS84 degrees, east and north positive; the altitude in metres.
struct GpsPosition
{
    double longitude = 0, latitude = 0, altitude = 0;
    bool hasAltitude = false;

    GpsPosition() = default;
    GpsPosition(double lon, double lat) : longitude(lon), latitude(lat) {}
    GpsPosition(double lon, double lat, double metres)
        : longitude(lon), latitude(lat), altitude(metres), hasAltitude(true)
    {
    }

    /// False for what a damaged file or device delivers in place of degrees.
    bool isOnEarth() const { return std::abs(longitude) <= 180 && std::abs(latitude) <= 90; }
};

/// A named point; also the point of a route.
struct GpsWaypoint
{
    GpsPosition position;
    QString name, comment;
    int symbol = 0; ///< the device's own number
    bool hasSymbol = false, hasComment = false;

    GpsWaypoint(const QString &text, double lon, double lat) : position(lon, lat), name(text) {}
    GpsWaypoint(const QString &text, double lon, double lat, double altitude)
        : position(lon, lat, altitude), name(text)
    {
    }
    GpsWaypoint(const QString &text, const P2D &geo) : GpsWaypoint(text, geo.x, geo.y) {}

    QString getName() const { return name; }
    void setName(const QString &text) { name = text; }
    QString getComment() const { return comment; }
    void setComment(const QString &text)
    {
        comment = text;
        hasComment = true;
    }
};

/// One recorded point. Whoever sets a value sets its flag too.
struct GpsTrackPoint
{
    GpsPosition position;
    QDateTime dateTime = QDateTime::currentDateTime(); ///< local time
    double speed = 0;
    double extraValue = 0; ///< a second measured value of some devices
    bool hasDateTime = false, hasSpeed = false, hasExtraValue = false;

    GpsTrackPoint(double lon, double lat) : position(lon, lat) {}
    GpsTrackPoint(double lon, double lat, double altitude) : position(lon, lat, altitude) {}
    explicit GpsTrackPoint(const P2D &geo) : position(geo.x, geo.y) {}
};

/// A name and points in the order in which they were recorded or are to be travelled.
template <class Point>
struct GpsPointList
{
    QString name;
    std::vector<Point> points;

    explicit GpsPointList(const QString &text) : name(text) {}

    QString getName() const { return name; }
    void setName(const QString &text) { name = text; }
    int getNumPoints() const { return int(points.size()); }
};

struct GpsTrack : GpsPointList<GpsTrackPoint>
{
    using GpsPointList::GpsPointList;

    void addPoint(const GpsTrackPoint &point) { points.push_back(point); }
};

struct GpsRoute : GpsPointList<GpsWaypoint>
{
    using GpsPointList::GpsPointList;

    void addWaypoint(const GpsWaypoint &point) { points.push_back(point); }
};
