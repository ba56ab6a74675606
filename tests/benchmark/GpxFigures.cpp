/*
 * Times the reading and writing of GPX files beside gpsbabel, and checks that twice the points
 * take little more than twice the time. The probe writes a track, one of double length and a file
 * of waypoints, then runs six measurements in three rounds and tells the best of each. An export
 * writes whatever the import before it left in the object manager, so the order within a round
 * matters. measureGpx reads the figures by that same order.
 */
#include "Figure.h"
#include "Program.h"

#include "HalcyonGui/exchange/GpxFile.h"
#include "core/CoordManager.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/undo/ImportStep.h"
#include "platform/EndProcess.h"
#include "platform/WriteFile.h"
#include "views/Globals.h"

#include <QProcess>
#include <QTemporaryDir>
#include <QTimer>
#include <cmath>

namespace {

constexpr int rounds = 3;

/// Elements of that name in a spiral over the map, with height and time as a watch writes them.
QByteArray spiral(const char *tag, int count)
{
    const BBox2D map = CoordManager::instance()->getMapBox();
    const P2D centre = map.min + (map.max - map.min) * 0.5;
    QString text;
    for (int i = 0; i < count; ++i) {
        // The angle grows to 200 radians, about 32 turns, and the radius to 0.45 of the map's
        // width. Halfway, the angle is 100 and the radius 0.225 of the width.
        const double part = double(i) / count, angle = 200 * part;
        const P2D place = CoordManager::instance()->gridToGeographic(
            centre + V2D(std::cos(angle), std::sin(angle)) * (0.45 * map.width() * part));
        // Point 3,725 gets the height 362 and the time 09:02:05; the times start over after 3,600
        // points.
        text += QString::asprintf("<%s lat=\"%.7f\" lon=\"%.7f\"><ele>%d</ele><time>2024-06-15T09:"
                                  "%02d:%02dZ</time></%s>\n",
                                  tag, place.y, place.x, 300 + i % 99, i / 60 % 60, i % 60, tag);
    }
    return text.toUtf8();
}

QString writeGpx(const QString &file, const QByteArray &content)
{
    if (!writeFile(file, R"(<gpx version="1.1" xmlns="http://www.topografix.com/GPX/1/1">)"
                             + content + "</gpx>"))
        endProcess(1);
    return file;
}

QString writeTrack(const QString &file, int count)
{
    return writeGpx(file, "<trk><trkseg>" + spiral("trkpt", count) + "</trkseg></trk>");
}

/// Until the objects stand in the list.
double timeImport(const QString &file)
{
    // Outside the measured time. Without it, objects of earlier imports would pile up and be
    // exported too.
    GeoObjectManager::instance()->removeAll();
    return timeOf([&] {
        // Lives until the work ends, so its destructor is timed as well.
        const ImportStep step;
        if (GpxFile().read(file) != GpxFile::Done)
            endProcess(1);
    });
}

double timeExport(const QString &file)
{
    return timeOf([&] {
        if (GpxFile().write(file, GeoObjectManager::instance()->getObjects()) != GpxFile::Done)
            endProcess(1);
    });
}

double timeGpsbabel(const QString &from, const QString &to)
{
    return timeOf([&] {
        // The time includes the start of the process. The result is also not 0 when gpsbabel can't
        // be started.
        if (QProcess::execute("gpsbabel", {"-i", "gpx", "-f", from, "-o", "gpx", "-F", to}) != 0)
            endProcess(1);
    });
}

/// In turns, so that a busy machine slows all alike; the best time of each counts.
void tellTimes()
{
    // Deleted with its files when this function returns, which is before measureWhenStarted ends
    // the process.
    const QTemporaryDir dir;
    const QString track = writeTrack(dir.filePath("track.gpx"), 100'000);
    const QString twice = writeTrack(dir.filePath("twice.gpx"), 200'000);
    const QString waypoints = writeGpx(dir.filePath("waypoints.gpx"), spiral("wpt", 5000));
    const QString out = dir.filePath("out.gpx");
    std::vector<double> best(6, 1e9);
    for (int round = 0; round < rounds; ++round) {
        // Initializers in braces run from left to right, so the first export writes 100,000 points
        // and the second 200,000.
        const double times[] = {timeGpsbabel(track, out), timeImport(track), timeExport(out),
                                timeImport(twice),        timeExport(out),   timeImport(waypoints)};
        for (size_t i = 0; i < best.size(); ++i)
            best[i] = std::min(best[i], times[i]);
    }
    std::for_each(best.begin(), best.end(), tell);
}

void measureWhenStarted()
{
    if (!eventLoopRunning)
        return QTimer::singleShot(500, measureWhenStarted);
    tellTimes();
    endProcess(0);
}

} // namespace

const Probe gpxProbe = {"gpx", [] { QTimer::singleShot(500, measureWhenStarted); }};

bool measureGpx(const std::string &folder)
{
    // The order of the array in tellTimes; Count is the number of figures expected.
    enum { Gpsbabel, Read, Write, ReadTwice, WriteTwice, Waypoints, Count };
    const std::vector<double> ms = runProgram(gpxProbe, folder);
    if (ms.size() != Count)
        return false;
    bool isGood = isWithin("GPX: 100,000 points read (2 x gpsbabel)", 2 * ms[Gpsbabel], {ms[Read]});
    isGood &= isWithin("GPX: written (1 x gpsbabel)", ms[Gpsbabel], {ms[Write]});
    // Time in proportion to the points gives 2, its square 4; 2.5 leaves room for noise only.
    isGood &= isWithin("GPX: twice the points read (2.5 x)", 2.5 * ms[Read], {ms[ReadTwice]});
    isGood &= isWithin("GPX: twice the points written (2.5 x)", 2.5 * ms[Write], {ms[WriteTwice]});
    isGood &= isWithin("GPX: 5,000 waypoints are in the list", 2000, {ms[Waypoints]});
    return isGood;
}
