#pragma once

#include "base/algebra/Vector.h"

#include <QDateTime>
#include <QString>
#include <array>
#include <cstdint>
#include <memory>

class XML_File;
struct GpsTrackPoint;
struct GpsWaypoint;

/// One point of a line or area, with what was recorded there. The getter of a value that was never
/// set gives 0.
class PathPoint
{
public:
    PathPoint() = default;
    PathPoint(const PathPoint &other); ///< without the flag word; assigning and moving keep it
    PathPoint(PathPoint &&) noexcept = default;
    PathPoint &operator=(const PathPoint &) = default;
    PathPoint &operator=(PathPoint &&) noexcept = default;
    explicit PathPoint(const GpsTrackPoint &point);
    explicit PathPoint(const GpsWaypoint &point);
    virtual ~PathPoint() = default;
    std::unique_ptr<PathPoint> clone() const; ///< with the flag word

    bool operator==(const PathPoint &other) const; ///< in everything, to the last digit

    /// Each of the two setters derives the other position.
    P2D getGeoPosition() const { return m_geoPosition; } ///< longitude, latitude
    void setGeoPosition(const P2D &geographic);
    P2D getPosition() const { return m_position; } ///< absolute grid
    void setPosition(const P2D &grid);
    /// For a copy of a point that has both: neither comes back the same from the other.
    void setPositions(const P2D &geographic, const P2D &grid);

    QString getLink() const { return m_link; }
    void setLink(const QString &link) { m_link = link; }

    bool hasDateTime() const { return !m_dateTime.isNull(); }
    QDateTime getDateTime() const { return m_dateTime; }
    void setDateTime(const QDateTime &dateTime) { m_dateTime = dateTime; }

    bool hasHeight() const { return m_has[Height]; }
    double getHeight() const { return m_values[Height]; } ///< metres
    void setHeight(double height) { set(Height, height); }
    void clearHeight()
    {
        m_has[Height] = false;
        m_values[Height] = 0;
    }
    bool hasInclination() const { return m_has[Inclination]; }
    double getInclination() const { return m_values[Inclination]; } ///< 0.05 is 5 %
    void setInclination(double inclination) { set(Inclination, inclination); }
    bool hasSpeed() const { return m_has[Speed]; }
    double getSpeed() const { return m_values[Speed]; } ///< metres a second
    void setSpeed(double speed) { set(Speed, speed); }
    bool hasPulse() const { return m_has[Pulse]; }
    double getPulse() const { return m_values[Pulse]; }
    void setPulse(double pulse) { set(Pulse, pulse); }
    bool hasWatt() const { return m_has[Watt]; }
    double getWatt() const { return m_values[Watt]; }
    void setWatt(double watt) { set(Watt, watt); }
    bool hasRpm() const { return m_has[Rpm]; }
    double getRpm() const { return m_values[Rpm]; }
    void setRpm(double rpm) { set(Rpm, rpm); }

    bool hasLinkId() const { return m_hasLinkId; }
    int getLinkId() const { return m_linkId; }
    void setLinkId(int id);

    /// 32 bits for whoever works with the point; they are not saved.
    bool hasFlag(unsigned bit) const { return bit < 32 && (m_flags >> bit & 1); }
    void setFlag(unsigned bit);
    void clearFlag(unsigned bit);
    /// A point with this flag stays however much its line is simplified in the 3D view.
    static constexpr unsigned keptFlag = 1;

    void save(XML_File &element) const;
    void load(XML_File &element); ///< what the element lacks stays as it is

    /// Both carry the position alone.
    GpsTrackPoint toGpsTrackPoint() const;
    GpsWaypoint toGpsWaypoint() const;

    /// Becomes the point between \a a (t = 0) and \a b (t = 1); link and flag word stay.
    void interpolate(const PathPoint &a, const PathPoint &b, double t);
    /// Folds the point at \a index of a list into eight words that start as zero and tell whether
    /// the list has changed. Compare them by their bits.
    void addToFingerprint(double words[8], int index) const;

private:
    enum Value { Height, Inclination, Speed, Pulse, Watt, Rpm, ValueCount };

    void set(int value, double number)
    {
        m_values[value] = number;
        m_has[value] = true;
    }

    QString m_link;
    P2D m_geoPosition, m_position;
    QDateTime m_dateTime;
    std::array<double, ValueCount> m_values{};
    std::uint32_t m_flags = 0;
    int m_linkId = 0;
    std::array<bool, ValueCount> m_has{};
    bool m_hasLinkId = false;
};
