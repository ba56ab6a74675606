/*
 * Runs the gpsbabel program as a child process and exchanges records with it as GPX through pipes.
 * Reading and writing both go through run(), which picks the options for the wanted lists, starts
 * the child, waits for its end and returns what it printed. toGpx() makes the input for a write,
 * and fromGpx() turns the output of a read back into GpsContent. The object keeps only format and
 * device, so each call stands alone and blocks its thread until the child has ended or is given
 * up.
 */
#include "gps/babel/Gpsbabel.h"

#include "core/XmlReader.h"
#include "gps/nmea/SerialPort.h"

#include <QBuffer>
#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QStandardPaths>
#include <QThread>
#include <QXmlStreamWriter>

#include <csignal>
#include <sys/prctl.h>
#include <sys/stat.h>

namespace {

/// A full track memory takes about half of this on a serial line.
constexpr int timeLimitMs = 15 * 60 * 1000;
constexpr int stepMs = 50;                  ///< how soon the end of waiting is noticed
// The shift is computed as an int: 256 << 20 is 268435456 and fits, while 2048 << 20 would already
// overflow.
constexpr qint64 longestAnswer = 256 << 20; ///< bytes; no receiver holds as much

// Both ways the records travel through a pipe, as the plainest GPX.

void writePoint(QXmlStreamWriter &xml, const char *element, const GpsPosition &place,
                const QString &name = {}, const QString &comment = {})
{
    xml.writeStartElement(element);
    // Fixed notation with 7 decimals keeps about a centimetre. The default format would shorten
    // 51.1234567 to 51.1235 and write small values with an exponent.
    xml.writeAttribute("lat", QString::number(place.latitude, 'f', 7));
    xml.writeAttribute("lon", QString::number(place.longitude, 'f', 7));
    // Without the flag the altitude is merely the default 0, which would read as a measured height
    // at sea level.
    if (place.hasAltitude)
        xml.writeTextElement("ele", QString::number(place.altitude, 'f', 2));
    if (!name.isEmpty())
        xml.writeTextElement("name", name);
    if (!comment.isEmpty())
        xml.writeTextElement("cmt", comment);
    xml.writeEndElement();
}

QByteArray toGpx(const GpsContent &content)
{
    QByteArray bytes;
    QXmlStreamWriter xml(&bytes);
    xml.writeStartDocument();
    xml.writeStartElement("gpx");
    xml.writeAttribute("version", "1.0");
    for (const GpsWaypoint &point : content.waypoints)
        writePoint(xml, "wpt", point.position, point.name, point.comment);
    for (const GpsRoute &route : content.routes) {
        xml.writeStartElement("rte");
        xml.writeTextElement("name", route.name);
        for (const GpsWaypoint &point : route.points)
            writePoint(xml, "rtept", point.position, point.name, point.comment);
        xml.writeEndElement();
    }
    // All points of a track go into one segment, with position and altitude only; times and speeds
    // are not sent.
    for (const GpsTrack &track : content.tracks) {
        xml.writeStartElement("trk");
        xml.writeTextElement("name", track.name);
        xml.writeStartElement("trkseg");
        for (const GpsTrackPoint &point : track.points)
            writePoint(xml, "trkpt", point.position);
        xml.writeEndElement();
        xml.writeEndElement();
    }
    xml.writeEndDocument();
    return bytes;
}

// Expects the reader on the start tag of the point and leaves it on the end tag, so the caller's
// loop goes on with the next sibling. A missing or unreadable coordinate becomes 0.
GpsWaypoint readPoint(QXmlStreamReader &xml)
{
    GpsWaypoint point({}, xml.attributes().value("lon").toDouble(),
                      xml.attributes().value("lat").toDouble());
    while (xml.readNextStartElement()) {
        if (xml.name() == "ele") {
            point.position.altitude = xml.readElementText().toDouble();
            point.position.hasAltitude = true;
        } else if (xml.name() == "name") {
            point.name = xml.readElementText();
        } else if (xml.name() == "cmt") {
            point.setComment(xml.readElementText());
        } else {
            // Unknown children must be passed over whole. Otherwise the loop would step into them
            // and could take a nested name for that of the point.
            xml.skipCurrentElement();
        }
    }
    return point;
}

/// A route, or a track with all its segments.
void readLine(QXmlStreamReader &xml, GpsRoute &line)
{
    // For a trkseg the function calls itself on the same line and returns at the end of that
    // segment. Two segments of 3 and 2 points thus give one line of 5 points.
    while (xml.readNextStartElement()) {
        if (xml.name() == "name")
            line.name = xml.readElementText();
        else if (xml.name() == "rtept" || xml.name() == "trkpt")
            line.addWaypoint(readPoint(xml));
        else if (xml.name() == "trkseg")
            readLine(xml, line);
        else
            xml.skipCurrentElement();
    }
}

GpsTrack readTrack(QXmlStreamReader &xml)
{
    GpsRoute line{QString()};
    readLine(xml, line);
    GpsTrack track(line.name);
    // Only the position, with its altitude flag, is taken over. The flags for time and speed stay
    // false, so the current time that each new point starts with does not count as recorded.
    for (const GpsWaypoint &point : line.points)
        track.points.emplace_back(0, 0).position = point.position;
    return track;
}

std::optional<GpsContent> fromGpx(const QByteArray &bytes)
{
    GpsContent content;
    QBuffer source;
    source.setData(bytes);
    source.open(QIODevice::ReadOnly);
    XmlReader xml(source);
    // The loop looks for wpt, rte and trk at once, so it relies on the reader being inside the
    // root element already.
    while (xml.readNextStartElement()) {
        if (xml.name() == "wpt")
            content.waypoints.push_back(readPoint(xml));
        else if (xml.name() == "rte")
            readLine(xml, content.routes.emplace_back(QString()));
        else if (xml.name() == "trk")
            content.tracks.push_back(readTrack(xml));
        else
            xml.skipCurrentElement();
    }
    // The loop ends in the same way at the end of the text and at an error. This check makes
    // output that breaks off a failure instead of a shorter list.
    return xml.hasError() ? std::nullopt : std::optional(std::move(content));
}

/// Ends with this program, however that ends: it would go on holding the receiver's port.
class Child : public QProcess
{
    // Runs in the child between fork and exec, and the setting survives the exec. The signal is
    // tied to the thread that started the child, which is the one that waits in run().
    void setupChildProcess() override { prctl(PR_SET_PDEATHSIG, SIGKILL); }
};

bool isToStop()
{
    return QThread::currentThread()->isInterruptionRequested();
}

/// False when it is not worth waiting for, or the thread is to stop.
bool waitForEnd(QProcess &process)
{
    QElapsedTimer time;
    time.start();
    while (process.state() != QProcess::NotRunning) {
        if (isToStop() || time.hasExpired(timeLimitMs) || process.bytesAvailable() > longestAnswer)
            return false;
        // Waiting here also passes pending input to the child and collects its output, so the
        // thread needs no event loop.
        process.waitForReadyRead(stepMs);
    }
    // The exit code means something only after a normal exit, so a crash is ruled out first.
    return process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0;
}

} // namespace

QString Gpsbabel::serialDevice(int port)
{
    const QString name = SerialPort::deviceName(port);
    struct stat file = {};
    // stat() follows symbolic links, so a link to a character device counts as one.
    const bool isDevice = stat(QFile::encodeName(name), &file) == 0 && S_ISCHR(file.st_mode);
    return isDevice ? name : QString();
}

std::optional<GpsContent> Gpsbabel::read(int lists) const
{
    const auto gpx = run(lists, {"-i", m_format, "-f", m_device, "-o", "gpx", "-F", "-"});
    return gpx ? fromGpx(*gpx) : std::nullopt;
}

bool Gpsbabel::write(const GpsContent &content) const
{
    const int lists = (content.waypoints.empty() ? 0 : Waypoints)
                      + (content.routes.empty() ? 0 : Routes)
                      + (content.tracks.empty() ? 0 : Tracks);
    // A write is judged by whether there is a result at all, because the output of a successful
    // one may well be empty.
    return run(lists, {"-i", "gpx", "-f", "-", "-o", m_format, "-F", m_device}, toGpx(content))
        .has_value();
}

std::optional<QByteArray> Gpsbabel::run(int lists, const QStringList &arguments,
                                        const QByteArray &input) const
{
    const QString program = QStandardPaths::findExecutable("gpsbabel");
    // An empty device name, as serialDevice() gives for a port that is none, ends here before
    // anything is started.
    if (program.isEmpty() || m_device.isEmpty() || isToStop())
        return std::nullopt;

    QStringList options{"-p", ""}; // no preferences from the working folder
    // Each bit adds its own option: 5, which is Waypoints + Tracks, gives -w and -t. They stand
    // before the other arguments because gpsbabel works through its command line in order.
    for (const auto &[list, option] :
         {std::pair(Waypoints, "-w"), {Routes, "-r"}, {Tracks, "-t"}}) {
        if (lists & list)
            options += option;
    }
    Child process;
    process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    process.start(program, options + arguments);
    process.write(input);
    // gpsbabel reads its standard input up to the end. With the channel left open, a write would
    // wait until the time limit.
    process.closeWriteChannel();
    if (!process.waitForStarted() || !waitForEnd(process))
        return std::nullopt; // and the destructor kills what still runs
    return process.readAllStandardOutput();
}
