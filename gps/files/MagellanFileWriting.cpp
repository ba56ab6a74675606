/*
 * Writes waypoints, geocaches, tracks and routes as "$PMGN" lines, each record with its checksum.
 * Small functions build groups of fields, RecordLines collects the finished lines in memory, and
 * the file is written in one go once they are complete. In a route file the points come before the
 * routes, since the reader looks up their names as it meets them.
 */
#include "gps/files/MagellanFile.h"

#include "gps/RecordFields.h"
#include "gps/files/MagellanFormats.h"
#include "gps/nmea/NmeaChecksum.h"
#include "platform/WriteFile.h"

namespace {

/// The lines of a file that is being written.
class RecordLines
{
public:
    // The format line goes in as it is, without a checksum; an empty one adds no line.
    explicit RecordLines(const QByteArray &format = {})
        : m_bytes(format.isEmpty() ? format : format + "\r\n")
    {
    }

    void add(const QByteArray &record)
    {
        // Latin-1 maps each byte to one character and back, so the way through QString leaves the
        // record unchanged.
        m_bytes += MagellanFile::appendChecksum(QString::fromLatin1(record)).toLatin1() + "\r\n";
    }

    // This adds the closing command, so it is to be called once, after the last record.
    bool writeTo(const QString &fileName)
    {
        add("$PMGNCMD,END");
        return writeFile(fileName, m_bytes);
    }

private:
    QByteArray m_bytes;
};

QByteArray nameField(const QString &name)
{
    return toFieldText(name, ",*");
}

/// "dddmm.mmmm" and the hemisphere.
QByteArray coordinateFields(double degrees, char positive, char negative)
{
    // Rounding comes before the split into degrees and minutes. 47.99999999 degrees are rounded to
    // 2880 minutes and give "4800.0000"; split first, they would give 47 degrees and "60.0000"
    // minutes.
    const double minutes = std::round(std::abs(degrees) * 60e4) / 1e4; // never 60 of them
    const double whole = std::floor(minutes / 60);
    // 48.25 degrees are 2895 minutes, so 48 whole degrees and 15 minutes become "4815.0000". The
    // sign was dropped above and survives only in the letter.
    return QByteArray::number(100 * whole + (minutes - 60 * whole), 'f', 4) + ','
           + (degrees < 0 ? negative : positive);
}

QByteArray positionFields(const GpsPosition &position)
{
    return coordinateFields(position.latitude, 'N', 'S') + ','
           + coordinateFields(position.longitude, 'E', 'W');
}

QByteArray waypointFields(const GpsWaypoint &point)
{
    return positionFields(point.position) + ','
           + QByteArray::number(truncateToInt32(point.position.altitude)) + ",M,"
           + nameField(point.name) + ',' + nameField(point.comment);
}

void addWaypoints(RecordLines &lines, const std::vector<GpsWaypoint> &waypoints)
{
    for (const GpsWaypoint &point : waypoints)
        lines.add("$PMGNWPL," + waypointFields(point) + ",a");
}

QByteArray trackRecord(const GpsTrackPoint &point, const QByteArray &trackName)
{
    // Without a valid moment the record gets midnight of the unknown date, so the time and date
    // fields are never empty.
    const bool hasTime = point.hasDateTime && point.dateTime.isValid();
    const QDate date = hasTime ? point.dateTime.date() : MagellanFormats::unknownDate();
    const QTime time = hasTime ? point.dateTime.time() : QTime(0, 0);
    // Hundredths are cut off, not rounded: 999 ms give "99", never a three-digit "100".
    const auto timeField = QString::asprintf("%02d%02d%02d.%02d", time.hour(), time.minute(),
                                             time.second(), time.msec() / 10);
    const auto dateField =
        QString::asprintf("%02d%02d%02d", date.day(), date.month(), date.year() % 100);
    return "$PMGNTRK," + positionFields(point.position) + ','
           + QByteArray::number(point.position.altitude, 'f', 0) + ",M," + timeField.toLatin1()
           + ",A," + trackName + ',' + dateField.toLatin1();
}

/// Each line names two points.
void addRoute(RecordLines &lines, const GpsRoute &route, int number)
{
    // Five points need three lines. The last one keeps an empty second name with its ",a", so all
    // lines have the same number of fields; a route without points gets no line.
    const int count = int(route.points.size()), lineCount = (count + 1) / 2;
    const auto pointFields = [&](int index) {
        return (index < count ? nameField(route.points[index].name) : QByteArray()) + ",a";
    };
    for (int line = 0; line < lineCount; ++line) {
        lines.add(QString::asprintf("$PMGNRTE,%d,%d,c,%d,", lineCount, line + 1, number).toLatin1()
                  + nameField(route.name) + ',' + pointFields(2 * line) + ','
                  + pointFields(2 * line + 1));
    }
}

} // namespace

QString MagellanFile::appendChecksum(const QString &line)
{
    return line + '*' + nmeaChecksumText(line);
}

bool MagellanFile::writeWaypoints(const QString &fileName,
                                  const std::vector<GpsWaypoint> &waypoints) const
{
    RecordLines lines(MagellanFormats::waypoints);
    addWaypoints(lines, waypoints);
    // The test for an empty list stands first, so writeTo isn't reached and the file isn't
    // touched.
    return !waypoints.empty() && lines.writeTo(fileName);
}

bool MagellanFile::writeGeocaches(const QString &fileName,
                                  const std::vector<GpsWaypoint> &geocaches) const
{
    // No format line is written, which suits readGeocaches: it uses the built-in layout whatever
    // the file says.
    RecordLines lines;
    for (const GpsWaypoint &point : geocaches)
        lines.add("$PMGNGEO," + waypointFields(point) + ",,,Unknown,,,,");
    return !geocaches.empty() && lines.writeTo(fileName);
}

bool MagellanFile::writeTracks(const QString &fileName, const std::vector<GpsTrack> &tracks) const
{
    RecordLines lines(MagellanFormats::tracks);
    for (const GpsTrack &track : tracks) {
        // The reader takes a record without a name as part of the track before it, so an unnamed
        // track gets a name here.
        const QByteArray name = track.name.isEmpty() ? "Name" : nameField(track.name);
        for (const GpsTrackPoint &point : track.points)
            lines.add(trackRecord(point, name));
    }
    return !tracks.empty() && lines.writeTo(fileName);
}

bool MagellanFile::writeRoutes(const QString &fileName, const std::vector<GpsRoute> &routes) const
{
    RecordLines lines;
    // The points of all routes go ahead of the first route line. A point shared by two routes is
    // written twice, which does no harm, as the reader keeps the first of a name.
    for (const GpsRoute &route : routes)
        addWaypoints(lines, route.points);
    int number = 0;
    for (const GpsRoute &route : routes)
        addRoute(lines, route, ++number);
    return !routes.empty() && lines.writeTo(fileName);
}
