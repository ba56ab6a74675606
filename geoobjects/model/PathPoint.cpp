/*
 * Keeps one point of a line: its place in geographic and in grid coordinates, a time, a link and a
 * set of optional measured values. The single-position setters convert through CoordManager, so
 * that both forms name the same place. An optional value counts only while its entry in m_has is
 * set, and saving and the fingerprint skip the others. Points come from GPS records, from XML or
 * from blending two neighbours.
 */
#include "geoobjects/model/PathPoint.h"

#include "core/CoordManager.h"
#include "core/XML_File.h"
#include "geoobjects/model/StoredValues.h"
#include "gps/GpsRecords.h"

#include <algorithm>
#include <cstring>

namespace {

/// In the order of PathPoint's values.
const QString valueKeys[] = {QStringLiteral("Height"), QStringLiteral("Inclination"),
                             QStringLiteral("Speed"),  QStringLiteral("Pulse"),
                             QStringLiteral("Watt"),   QStringLiteral("RPM")};

// XORs the low 32 bits of the value into those of the word and leaves the word's upper half as it
// is. XOR gives the same result in any order, so the place of a point counts only through the
// factor in addToFingerprint.
void foldInto(double &word, double value)
{
    std::uint64_t wordBits = 0, valueBits = 0;
    std::memcpy(&wordBits, &word, sizeof word);
    std::memcpy(&valueBits, &value, sizeof value);
    wordBits ^= valueBits & 0xFFFFFFFF;
    std::memcpy(&word, &wordBits, sizeof word);
}

double blend(double a, double b, double t)
{
    return a * (1 - t) + b * t;
}

P2D blend(const P2D &a, const P2D &b, double t)
{
    return {blend(a.x, b.x, t), blend(a.y, b.y, t)};
}

// Compares without tolerance, so even a rounding difference makes two points unequal.
bool areIdentical(const P2D &a, const P2D &b)
{
    return a.x == b.x && a.y == b.y;
}

} // namespace

PathPoint::PathPoint(const PathPoint &other)
{
    *this = other;
    // A copy-constructed point starts without flags, and since operator== compares them, it
    // differs from a source that has some.
    m_flags = 0;
}

PathPoint::PathPoint(const GpsTrackPoint &point)
{
    setGeoPosition({point.position.longitude, point.position.latitude});
    if (point.hasDateTime)
        setDateTime(point.dateTime);
    if (point.hasSpeed)
        setSpeed(point.speed);
    if (point.position.hasAltitude)
        setHeight(point.position.altitude);
}

PathPoint::PathPoint(const GpsWaypoint &point)
{
    setGeoPosition({point.position.longitude, point.position.latitude});
    if (point.position.hasAltitude)
        setHeight(point.position.altitude);
}

// Assigns to a fresh point instead of using the copy constructor, which would reset the flags.
std::unique_ptr<PathPoint> PathPoint::clone() const
{
    auto copy = std::make_unique<PathPoint>();
    *copy = *this;
    return copy;
}

bool PathPoint::operator==(const PathPoint &other) const
{
    return areIdentical(m_geoPosition, other.m_geoPosition)
           && areIdentical(m_position, other.m_position) && m_values == other.m_values
           && m_has == other.m_has && m_flags == other.m_flags && m_linkId == other.m_linkId
           && m_hasLinkId == other.m_hasLinkId && m_link == other.m_link
           && m_dateTime == other.m_dateTime;
}

void PathPoint::setGeoPosition(const P2D &geographic)
{
    m_geoPosition = geographic;
    m_position = CoordManager::instance()->geographicToGrid(geographic);
}

void PathPoint::setPosition(const P2D &grid)
{
    m_position = grid;
    m_geoPosition = CoordManager::instance()->gridToGeographic(grid);
}

// Converts nothing: the caller must pass two forms of the same place.
void PathPoint::setPositions(const P2D &geographic, const P2D &grid)
{
    m_geoPosition = geographic;
    m_position = grid;
}

void PathPoint::setLinkId(int id)
{
    m_linkId = id;
    m_hasLinkId = true;
}

void PathPoint::setFlag(unsigned bit)
{
    // Shifting a 32-bit value by 32 or more is undefined in C++, so such a bit number is ignored.
    // Bit 3 sets the value 8.
    if (bit < 32)
        m_flags |= 1u << bit;
}

void PathPoint::clearFlag(unsigned bit)
{
    if (bit < 32)
        m_flags &= ~(1u << bit);
}

// The grid position is not written, because load derives it again from the geographic one. The
// flags are not written either.
void PathPoint::save(XML_File &element) const
{
    element.writeString("Link", m_link);
    element.writeP2D("GeoPosition", m_geoPosition);
    if (hasDateTime())
        element.writeDateTime("DateTime", m_dateTime);
    for (int i = 0; i < ValueCount; ++i) {
        if (m_has[i])
            element.writeDouble(valueKeys[i], m_values[i]);
    }
    if (m_hasLinkId)
        element.writeInt("LinkID", m_linkId);
}

void PathPoint::load(XML_File &element)
{
    // The default stands for an absent entry. Stored values down to but not including -990000 are
    // taken; -995000 would count as absent.
    constexpr double missing = -1000000, lowestValue = -990000;

    m_link = element.readString(QStringLiteral("Link"));
    setGeoPosition(readStoredPosition(element));
    if (const QString key = QStringLiteral("DateTime"); element.hasChild(key))
        m_dateTime = element.readDateTime(key);
    for (int i = 0; i < ValueCount; ++i) {
        if (const double value = element.readDouble(valueKeys[i], missing); value > lowestValue)
            set(i, value);
    }
    // An id of 0 or less is read as no link.
    if (const int id = element.readInt(QStringLiteral("LinkID"), -1); id >= 1)
        setLinkId(id);
}

GpsTrackPoint PathPoint::toGpsTrackPoint() const
{
    return GpsTrackPoint(m_geoPosition);
}

GpsWaypoint PathPoint::toGpsWaypoint() const
{
    return {QString(), m_geoPosition};
}

// Values of t outside 0 to 1 are pulled to the nearer end. Both positions are blended on their
// own, without a conversion. The link id comes from a, even at t = 1.
void PathPoint::interpolate(const PathPoint &a, const PathPoint &b, double t)
{
    t = std::clamp(t, 0., 1.);
    m_geoPosition = blend(a.m_geoPosition, b.m_geoPosition, t);
    m_position = blend(a.m_position, b.m_position, t);
    // The cast drops fractions of a second: for times 10 s apart and t = 0.25, 2.5 becomes 2 s
    // after a.
    m_dateTime = a.m_dateTime.addSecs(qint64(a.m_dateTime.secsTo(b.m_dateTime) * t));
    for (int i = 0; i < ValueCount; ++i) {
        m_has[i] = a.m_has[i] || b.m_has[i];
        m_values[i] = blend(a.m_values[i], b.m_values[i], t);
    }
    m_linkId = a.m_linkId;
    m_hasLinkId = a.m_hasLinkId;
}

// Folds this point into words that the caller carries from point to point: the position into the
// first two, each value that is present into its own word after them. Time, link and flags don't
// count.
void PathPoint::addToFingerprint(double words[8], int index) const
{
    // Counting from 1 keeps the first point in the result; with a factor of 0 its products would
    // all be zero.
    const double factor = index + 1;
    foldInto(words[0], m_geoPosition.x * factor);
    foldInto(words[1], m_geoPosition.y * factor);
    for (int i = 0; i < ValueCount; ++i) {
        if (m_has[i])
            foldInto(words[2 + i], m_values[i] * factor);
    }
}
