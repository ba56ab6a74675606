/*
 * Reads waypoints, geocaches, tracks and routes from "$PMGN" text files and appends them to the
 * caller's lists. One loop goes through the lines, settles the layout of the records from the file
 * or from a built-in format, and hands each parsed record to a callback. Points and tracks are
 * built from a Record, which collects the fields by name. Routes need a reader that remembers
 * earlier lines, because they refer to their points by name.
 */
#include "gps/files/MagellanFile.h"

#include "gps/files/MagellanFormats.h"
#include "gps/files/MagellanRecordParser.h"
#include "platform/LocalTime.h"
#include "platform/ReadFile.h"
#include "platform/TextDecoding.h"

#include <functional>
#include <map>
#include <optional>

namespace {

constexpr double feetPerMetre = 3.280839895013123;

/// What the fields of one record say.
struct Record
{
    std::optional<double> latitude, longitude, altitude;
    QString name, comment;
    bool hasTextField = false; ///< a name or a comment, be it empty
    std::optional<QTime> time;
    std::optional<QDate> date;

    explicit Record(const MagellanRecordParser &parser)
    {
        // The fields are taken in the order of the layout, which matters because HEMI and UNIT
        // change a value that was read before them.
        for (int i = 0; i < parser.fieldCount(); ++i)
            take(parser, i);
    }

    std::optional<GpsPosition> position() const;
    std::optional<GpsWaypoint> waypoint() const;
    std::optional<GpsWaypoint> namedWaypoint() const;
    std::optional<GpsTrackPoint> trackPoint() const;

private:
    void take(const MagellanRecordParser &parser, int index);
};

void Record::take(const MagellanRecordParser &parser, int index)
{
    const QString field = parser.fieldName(index), text = parser.fieldText(index);
    const auto says = [&](const char *letter) { return text.toUpper() == letter; };
    if (field == "LAT") {
        latitude = parser.fieldCoordinate(index);
    } else if (field == "LON") {
        longitude = parser.fieldCoordinate(index);
    } else if (field == "HEMI") {
        // Latitude and longitude have the same field name for their hemisphere, so the letter
        // decides which one is meant: 48.5 followed by "S" becomes -48.5, and a "W" leaves the
        // latitude alone. A hemisphere ahead of its coordinate has no effect.
        if (latitude && says("S"))
            latitude = -*latitude;
        if (longitude && says("W"))
            longitude = -*longitude;
    } else if (field == "ALT") {
        altitude = parser.fieldNumber(index);
    } else if (field == "UNIT") {
        // 328.084 feet become about 100 metres. Any other unit leaves the number as it is.
        if (altitude && says("F"))
            *altitude /= feetPerMetre;
    } else if (field == "NAME" || field == "MSG") {
        (field == "NAME" ? name : comment) = text;
        // An empty text counts too, so waypoint() can tell a point without a name from a record
        // that has no such field.
        hasTextField = true;
    } else if (field == "TIME") {
        time = parser.fieldTime(index);
    } else if (field == "DATE") {
        date = parser.fieldDate(index);
    }
}

std::optional<GpsPosition> Record::position() const
{
    if (!latitude || !longitude)
        return std::nullopt;
    // The altitude is passed on only when the record has one, so that a missing altitude isn't
    // mistaken for 0.
    const auto position = altitude ? GpsPosition(*longitude, *latitude, *altitude)
                                   : GpsPosition(*longitude, *latitude);
    return position.isOnEarth() ? std::optional(position) : std::nullopt;
}

std::optional<GpsWaypoint> Record::waypoint() const
{
    const auto place = position();
    if (!place || !hasTextField)
        return std::nullopt;
    // The name falls back to the comment and then to "WP". The zeros are overwritten by the next
    // line, which also brings the altitude along.
    GpsWaypoint point(!name.isEmpty() ? name : !comment.isEmpty() ? comment : "WP", 0, 0);
    point.position = *place;
    if (!comment.isEmpty())
        point.setComment(comment);
    return point;
}

std::optional<GpsWaypoint> Record::namedWaypoint() const
{
    // Stricter than waypoint(): a record with both texts empty gives nothing instead of a point
    // called "WP".
    return name.isEmpty() && comment.isEmpty() ? std::nullopt : waypoint();
}

std::optional<GpsTrackPoint> Record::trackPoint() const
{
    const auto place = position();
    if (!place)
        return std::nullopt;
    GpsTrackPoint point(0, 0);
    point.position = *place;
    if (time || date) {
        // A time without a day would be no valid moment, and would be lost on saving.
        point.dateTime =
            localDateTime(date && date->isValid() ? *date : MagellanFormats::unknownDate(),
                          time.value_or(QTime()));
        point.hasDateTime = true;
    }
    return point;
}

/// Where a reader learns the layout of the records.
enum class Layout {
    FromFile,     ///< the first format line; without one there are no records
    BuiltIn,      ///< whatever the file says
    FromFileStart ///< the built-in one, unless the first "$PMGN" line is a format line
};

bool readRecords(const QString &fileName, Layout layout, const char *builtIn,
                 const std::function<void(const MagellanRecordParser &)> &take)
{
    const auto bytes = readFile(fileName);
    if (!bytes)
        return false;

    MagellanRecordParser parser;
    // Only BuiltIn has its layout before the first line; the other two wait for a "$PMGN" line.
    bool hasLayout = layout == Layout::BuiltIn && parser.parseFormat(builtIn);
    for (const QString &line : decodeLines(*bytes)) {
        // With FromFile each "$PMGN" line is tried until one is a format line. With FromFileStart
        // the first one decides: if it is no format line, the built-in layout takes over. The same
        // line then still goes to parseRecord, so a file that starts with data keeps its first
        // record.
        if (!hasLayout && line.startsWith("$PMGN", Qt::CaseInsensitive)) {
            hasLayout = parser.parseFormat(line)
                        || (layout == Layout::FromFileStart && parser.parseFormat(builtIn));
        }
        if (parser.parseRecord(line) && parser.fieldCount() >= 1)
            take(parser);
    }
    return true;
}

/// Puts routes together from their points' records and the records that name them.
class RouteReader
{
public:
    explicit RouteReader(std::vector<GpsRoute> &routes) : m_routes(routes)
    {
        // Routes already in the list are entered as well, so a file that names one of them adds
        // points to it instead of starting a second route of that name.
        for (std::size_t i = 0; i < routes.size(); ++i)
            m_routeIndexes[routes[i].name] = int(i);
    }

    void take(const MagellanRecordParser &parser)
    {
        // A point must come before the route record that names it, since names are looked up at
        // once.
        if (parser.kindName() == "RTE") {
            for (int i = 0; i < parser.fieldCount(); ++i)
                takeRouteField(parser.fieldName(i), parser.fieldText(i));
        } else if (parser.kindName() == "WPL") {
            const auto point = Record(parser).namedWaypoint();
            if (point)
                m_pool.try_emplace(point->name, *point);
        }
    }

private:
    void takeRouteField(const QString &field, const QString &text)
    {
        static const QStringList pointFields{"WPT_NAME1", "WPT_NAME2", "WPT_NAME3", "WPT_NAME4"};
        if (field == "NAME") {
            // The new index is the size before the route is added, which is the place it then
            // gets. A known name selects its route again, so a route can be spread over several
            // records.
            const auto [route, isNew] = m_routeIndexes.try_emplace(text, int(m_routes.size()));
            if (isNew)
                m_routes.emplace_back(text);
            m_current = route->second;
        } else if (m_current >= 0 && pointFields.contains(field)) {
            const auto point = m_pool.find(text);
            if (point != m_pool.end())
                m_routes[m_current].points.push_back(point->second);
        }
    }

    std::vector<GpsRoute> &m_routes;
    // Sorted: a stranger's file may hold any number of names with the same hash.
    std::map<QString, int> m_routeIndexes;
    std::map<QString, GpsWaypoint> m_pool;
    // An index rather than a pointer, because a growing vector moves its routes; -1 until a route
    // is named.
    int m_current = -1;
};

} // namespace

MagellanFile *MagellanFile::getInstance()
{
    static MagellanFile instance;
    return &instance;
}

bool MagellanFile::readWaypoints(const QString &fileName, std::vector<GpsWaypoint> &waypoints) const
{
    // FromFile never turns to the built-in format, so a null pointer is enough here.
    return readRecords(fileName, Layout::FromFile, nullptr, [&](const auto &parser) {
        if (const auto point = Record(parser).waypoint())
            waypoints.push_back(*point);
    });
}

bool MagellanFile::readGeocaches(const QString &fileName, std::vector<GpsWaypoint> &geocaches) const
{
    return readRecords(fileName, Layout::BuiltIn, MagellanFormats::geocaches,
                       [&](const auto &parser) {
                           if (const auto point = Record(parser).namedWaypoint())
                               geocaches.push_back(*point);
                       });
}

bool MagellanFile::readTracks(const QString &fileName, std::vector<GpsTrack> &tracks) const
{
    QString name = "Track";
    bool isBegun = false; // a track enters the list with its first point
    const auto take = [&](const MagellanRecordParser &parser) {
        const Record record(parser);
        // A record without a name continues the current track. Names in the order A, A, B, A give
        // three tracks, since only the last name is compared.
        if (!record.name.isEmpty() && record.name != name) {
            name = record.name;
            isBegun = false;
        }
        const auto point = record.trackPoint();
        if (!point)
            return;
        // std::exchange returns the old value, so the track is added once, before back() is used.
        // Tracks that were in the list beforehand get no points.
        if (!std::exchange(isBegun, true))
            tracks.emplace_back(name);
        tracks.back().points.push_back(*point);
    };
    return readRecords(fileName, Layout::FromFileStart, MagellanFormats::tracks, take);
}

bool MagellanFile::readRoutes(const QString &fileName, std::vector<GpsRoute> &routes) const
{
    // One reader serves the whole file, because its points and current route must last from line
    // to line.
    RouteReader reader(routes);
    return readRecords(fileName, Layout::FromFileStart, MagellanFormats::routes,
                       [&](const auto &parser) { reader.take(parser); });
}
