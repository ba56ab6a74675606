/*
 * Supplies samples of what GPS devices and their tools deliver. Three fixed waypoints also feed
 * the route and the track, so the Magellan writers all save the same places, and magellanFile
 * turns what is read back into map objects. transfer serves readers that take bytes instead of a
 * file name. For gpsbabel, a script put in front of the PATH prints the damaged file, so the
 * environment of the process is changed and stays so.
 */
#include "Sample.h"

#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "gps/babel/Gpsbabel.h"
#include "gps/devices/GarminText.h"
#include "gps/files/MagellanFile.h"
#include "gps/nmea/NmeaSentence.h"
#include "platform/TextDecoding.h"

#include <QFile>

namespace {

std::vector<GpsWaypoint> waypoints()
{
    return {{"Hütte", 8.5, 50.25, 520}, {"Steg", 8.51, 50.26, 480}, {"Turm", 8.52, 50.25, 610}};
}

std::vector<GpsRoute> routes()
{
    GpsRoute route("Tour");
    route.points = waypoints();
    return {route};
}

std::vector<GpsTrack> tracks()
{
    GpsTrack track("Spur");
    // Only the position is taken over; name and height stay behind.
    for (const GpsWaypoint &point : waypoints())
        track.points.emplace_back(0, 0).position = point.position;
    return {track};
}

/// The records are made into map objects too.
template <class Object, class Record>
Sample magellanFile(const std::string &name, const std::vector<Record> &sound,
                    bool (MagellanFile::*write)(const QString &, const std::vector<Record> &) const,
                    bool (MagellanFile::*read)(const QString &, std::vector<Record> &) const)
{
    const auto make = [=](const std::string &folder) {
        (MagellanFile::getInstance()->*write)(QString::fromStdString(folder + name), sound);
        return readFile(folder + name);
    };
    const auto import = [=](const std::string &folder) {
        std::vector<Record> records;
        (MagellanFile::getInstance()->*read)(QString::fromStdString(folder + name), records);
        // The objects are dropped at once; making them from damaged records is the point. The
        // result of the read call is ignored, and one record is enough for success.
        for (const Record &record : records)
            Object{record};
        return !records.empty();
    };
    return {name, make, asFile(name), import};
}

/// What comes from a device.
Sample transfer(const std::string &name, const QByteArray &sound, bool (*read)(const QByteArray &))
{
    return {name, [=](const std::string &) { return toBytes(sound.toStdString()); }, asFile(name),
            [=](const std::string &folder) {
                const Bytes bytes = readFile(folder + name);
                return read(QByteArray::fromStdString({bytes.begin(), bytes.end()}));
            }};
}

bool readSentences(const QByteArray &bytes)
{
    // One fix goes through all lines, so longitude and latitude may come from different sentences.
    NmeaFix fix;
    for (const QString &sentence : decodeLines(bytes))
        dispatchSentence(sentence, fix);
    return fix.longitude && fix.latitude;
}

bool readGarminText(const QByteArray &bytes)
{
    std::vector<GpsTrack> tracks;
    std::vector<GpsRoute> routes;
    std::vector<GpsWaypoint> waypoints;
    // The same bytes go through three readers, up to the first failure. Routes and waypoints may
    // be empty because the sample is written from tracks.
    return GarminText::read(bytes, tracks) && GarminText::read(bytes, routes)
           && GarminText::read(bytes, waypoints) && !tracks.empty();
}

/// A script in the place of gpsbabel prints the file.
bool readConverted(const std::string &folder)
{
    // Read once, before the first change below; reading it again would add another folder to the
    // PATH with every call.
    static const QByteArray searchPath = qgetenv("PATH");
    writeText(folder + "gpsbabel", "#!/bin/sh\nexec cat '" + folder + "output'\n");
    QFile::setPermissions(QString::fromStdString(folder + "gpsbabel"),
                          QFile::ReadOwner | QFile::ExeOwner);
    // The folder comes first, so the script hides an installed gpsbabel. It ignores its arguments,
    // so the device named next does not matter to it.
    qputenv("PATH", QByteArray::fromStdString(folder) + ':' + searchPath);
    return Gpsbabel("garmin", "usb:").read(Gpsbabel::Waypoints).has_value();
}

const char converted[] = "<gpx><wpt lat='50.2' lon='8.5'><ele>520</ele><name>Steg</name></wpt>"
                         "<trk><trkseg><trkpt lat='50' lon='8'/></trkseg></trk></gpx>";

} // namespace

Samples gpsSamples()
{
    using File = MagellanFile;
    // The first NMEA sentence carries a check sum and the others none. Its latitude 4807.038 means
    // 48 degrees and 7.038 minutes, or 48.1173 degrees.
    return {
        magellanFile<POI>("waypoints.upt", waypoints(), &File::writeWaypoints,
                          &File::readWaypoints),
        magellanFile<POI>("geocaches.gs", waypoints(), &File::writeGeocaches, &File::readGeocaches),
        magellanFile<Path>("tracks.log", tracks(), &File::writeTracks, &File::readTracks),
        magellanFile<Path>("routes.rte", routes(), &File::writeRoutes, &File::readRoutes),
        transfer("nmea",
                 "$GPGGA,123519,4807.038,N,01131.000,E,1,08,0.9,545.4,M,46.9,M,,*47\r\n"
                 "$GPRMC,123520,A,4807.038,N,01131.000,E,22.4,84.4,230394,3.1,W\r\n"
                 "$GPGLL,4807.038,N,01131.000,E,123521,A\r\n",
                 readSentences),
        transfer("garmin-text", GarminText::write(tracks()), readGarminText),
        {"gpsbabel-output", [](const std::string &) { return toBytes(converted); },
         asFile("output"), readConverted},
    };
}
