/*
 * Turns lists of tracks, routes and waypoints into the transfer text and back. FieldWriter puts
 * the status in front and the closing empty field behind. FieldReader walks through the split
 * fields with one position, so its calls have to follow the order of the text: the status first,
 * then hasMore() before each record or point. A track "A" with one point at 7.5, 51, 0 becomes
 * "100|A|7.500000|51.000000|0.000000|||", where | stands for NUL and the last two end the track
 * and the list.
 */
#include "gps/devices/GarminText.h"

#include "base/NumberText.h"
#include "gps/RecordFields.h"

#include <optional>

namespace {

constexpr int status = 100;

class FieldWriter
{
public:
    FieldWriter() { add(QByteArray::number(status)); }

    void add(const QByteArray &field) { m_text += field + '\0'; }
    void addName(const QString &name, const QString &whenEmpty)
    {
        add(toFieldText(name.isEmpty() ? whenEmpty : name));
    }
    void addNumbers(std::initializer_list<double> numbers)
    {
        // Fixed notation keeps exponents out of the text: 0.00001 is written as "0.000010".
        for (double number : numbers)
            add(QByteArray::number(number, 'f', 6));
    }
    void addPosition(const GpsPosition &place)
    {
        addNumbers({place.longitude, place.latitude, place.altitude});
    }
    QByteArray finish() const { return m_text + '\0'; }

private:
    QByteArray m_text;
};

class FieldReader
{
public:
    explicit FieldReader(const QByteArray &text) : m_fields(text.split('\0'))
    {
        // What follows the last NUL is nothing in a complete text, or else a field that was cut
        // off and must not be read as a shorter value. split() gives at least one element, even
        // for an empty text.
        m_fields.removeLast(); // it has no end
    }

    bool takeStatus() { return parseInt(take().toStdString()) == status; }
    /// False at the empty field that ends a list, which is taken.
    bool hasMore()
    {
        // Past the end value() gives an empty field, so the loops also stop in a text that lacks
        // its closing fields.
        if (!m_fields.value(m_next).isEmpty())
            return true;
        take();
        return false;
    }
    QString takeName() { return QString::fromLatin1(take()); }
    std::optional<GpsPosition> takePosition()
    {
        // Braces are evaluated from left to right, so the fields are taken in the order of the
        // text. Three are taken even if the place is then refused, which keeps the reader in step.
        const GpsPosition place{takeNumber(), takeNumber(), takeNumber()};
        // take() counts on past the end, which is how a cut-off point shows: with 5 fields, a
        // place begun at index 3 leaves m_next at 6.
        const bool isSound =
            m_next <= m_fields.size() && place.isOnEarth() && std::isfinite(place.altitude);
        return isSound ? std::optional(place) : std::nullopt;
    }

private:
    QByteArray take() { return m_fields.value(m_next++); }
    double takeNumber() { return parseDouble(take().toStdString()); }

    QList<QByteArray> m_fields;
    int m_next = 0;
};

QString unnamedWaypoint(int index)
{
    return "WP" + QString::number(index);
}

} // namespace

QByteArray GarminText::write(const std::vector<GpsTrack> &tracks)
{
    FieldWriter text;
    for (const GpsTrack &track : tracks) {
        text.addName(track.name, "Track");
        for (const GpsTrackPoint &point : track.points)
            text.addPosition(point.position);
        text.add({});
    }
    return text.finish();
}

QByteArray GarminText::write(const std::vector<GpsRoute> &routes)
{
    FieldWriter text;
    // Counts on through all routes, and past named points too: after a route of two points, an
    // unnamed first point of the next route is "WP2".
    int index = 0;
    for (const GpsRoute &route : routes) {
        text.addName(route.name, "Route");
        for (const GpsWaypoint &point : route.points) {
            text.addName(point.name, unnamedWaypoint(index++));
            text.addNumbers({point.position.longitude, point.position.latitude});
            // Fills the place of the altitude, as takePosition() reads three numbers for each
            // point.
            text.add("0");
        }
        text.add({});
    }
    return text.finish();
}

QByteArray GarminText::write(const std::vector<GpsWaypoint> &waypoints)
{
    FieldWriter text;
    int index = 0;
    for (const GpsWaypoint &point : waypoints) {
        text.addName(point.name, unnamedWaypoint(index++));
        text.addPosition(point.position);
    }
    return text.finish();
}

bool GarminText::read(const QByteArray &text, std::vector<GpsTrack> &tracks)
{
    FieldReader fields(text);
    if (!fields.takeStatus())
        return false;
    while (fields.hasMore()) {
        GpsTrack &track = tracks.emplace_back(fields.takeName());
        while (fields.hasMore()) {
            if (const auto place = fields.takePosition())
                track.points.emplace_back(place->longitude, place->latitude, place->altitude);
        }
    }
    return true;
}

bool GarminText::read(const QByteArray &text, std::vector<GpsRoute> &routes)
{
    FieldReader fields(text);
    if (!fields.takeStatus())
        return false;
    while (fields.hasMore()) {
        GpsRoute &route = routes.emplace_back(fields.takeName());
        while (fields.hasMore()) {
            const QString name = fields.takeName();
            if (const auto place = fields.takePosition())
                route.points.emplace_back(name, place->longitude, place->latitude);
        }
    }
    return true;
}

bool GarminText::read(const QByteArray &text, std::vector<GpsWaypoint> &waypoints)
{
    FieldReader fields(text);
    if (!fields.takeStatus())
        return false;
    // No empty field stands between waypoints, so one loop is enough and the first empty name ends
    // the list.
    while (fields.hasMore()) {
        const QString name = fields.takeName();
        if (const auto place = fields.takePosition())
            waypoints.emplace_back(name, place->longitude, place->latitude, place->altitude);
    }
    return true;
}
