#pragma once

#include "base/algebra/Vector.h"

#include <QDateTime>
#include <QString>
#include <optional>

class XML_File;

/// One point of a course: a place on the map, or one minute of a program.
///
/// Programs hold their speed in km/h and their inclination in percent; paths made of recorded
/// samples hold m/s and a fraction. The getters answer 0 for a value that the point lacks.
class SLPathPoint
{
public:
    QString link;
    P2D geoPosition; ///< longitude, latitude
    P2D mapPosition; ///< the same place in the map's grid; never stored
    QDateTime dateTime;
    std::optional<double> height;
    std::optional<double> inclination;
    std::optional<double> speed;
    std::optional<double> pulse;
    std::optional<double> watt;
    std::optional<double> rpm;
    std::optional<quint64> linkID;
    int bridgeMode = 0;

    void clear() { *this = {}; }

    /// Each of the two derives the other position.
    void setGeoPosition(const P2D &position);
    void setMapPosition(const P2D &position);
    const P2D &getGeoPosition() const { return geoPosition; }
    const P2D &getMapPosition() const { return mapPosition; }

    const QString &getLink() const { return link; }
    void setLink(const QString &text) { link = text; }
    bool hasDateTime() const { return !dateTime.isNull(); }
    const QDateTime &getDateTime() const { return dateTime; }
    void setDateTime(const QDateTime &value) { dateTime = value; }
    bool hasHeight() const { return height.has_value(); }
    double getHeight() const { return height.value_or(0); }
    void setHeight(double value) { height = value; }
    bool hasInclination() const { return inclination.has_value(); }
    double getInclination() const { return inclination.value_or(0); }
    void setInclination(double value) { inclination = value; }
    bool hasSpeed() const { return speed.has_value(); }
    double getSpeed() const { return speed.value_or(0); }
    void setSpeed(double value) { speed = value; }
    bool hasPulse() const { return pulse.has_value(); }
    double getPulse() const { return pulse.value_or(0); }
    void setPulse(double value) { pulse = value; }
    bool hasWatt() const { return watt.has_value(); }
    double getWatt() const { return watt.value_or(0); }
    void setWatt(double value) { watt = value; }
    bool hasRPM() const { return rpm.has_value(); }
    double getRPM() const { return rpm.value_or(0); }
    void setRPM(double value) { rpm = value; }
    bool hasLinkID() const { return linkID.has_value(); }
    quint64 getLinkID() const { return linkID.value_or(0); }
    void setLinkID(quint64 id) { linkID = id; }
    int getBridgeMode() const { return bridgeMode; }

    /// Becomes the point at \a t (0 to 1) on the way from \a a to \a b. Link and bridge mode stay.
    void interpolate(const SLPathPoint &a, const SLPathPoint &b, double t);

    void writeXML(XML_File &element) const;
    void readXML(XML_File &element);
};
