/*
 * Runs the Magellan and Garmin models against replacements for the receiver and for the gpsbabel
 * program. A PseudoTerminal, alone or inside MagellanReceiver, plays the serial line, which is
 * found through AEROLUX_SERIAL_PORTS. StandIn instead puts a script named gpsbabel in front of
 * PATH. Both work through the environment of the whole process, so the order in which they are
 * made matters, and StandIn restores only PATH.
 */
#include "gps/babel/GpsbabelGarminLink.h"
#include "gps/devices/GPSMagellan.h"
#include "gps/devices/GarminGPS.h"
#include "gps/files/MagellanFile.h"
#include "platform/ReadFile.h"
#include "platform/WriteFile.h"
#include "tests/gps/Records.h"
#include "tests/support/PseudoTerminal.h"

#include <QMap>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QTest>
#include <QThread>
#include <atomic>
#include <csignal>
#include <functional>
#include <thread>

namespace {

/// Keeps the records that it is sent, and sends them back on request.
class MagellanReceiver
{
public:
    ~MagellanReceiver()
    {
        m_isOn = false;
        m_thread.join();
    }

private:
    void say(const QByteArray &record) const
    {
        m_line.send(MagellanFile::appendChecksum(record).toLatin1() + "\r\n");
    }
    void answer(const QByteArray &line)
    {
        static const QMap<QByteArray, QByteArray> requests{{"$PMGNCMD,WAYPOINT", "$PMGNWPL"},
                                                           {"$PMGNCMD,ROUTE", "$PMGNRTE"},
                                                           {"$PMGNCMD,TRACK,2", "$PMGNTRK"}};
        const QByteArray record = line.left(line.indexOf('*'));
        // An acknowledgement repeats the checksum, the last two characters of the line.
        // Acknowledgements get none themselves, or both sides could answer each other without end.
        // The switch is set only afterwards, so the command that turns it on is not acknowledged.
        if (m_acknowledges && !record.startsWith("$PMGNCSM"))
            say("$PMGNCSM," + line.right(2));
        if (record.startsWith("$PMGNCMD,HAND"))
            m_acknowledges = record.endsWith("ON");

        if (record == "$PMGNCMD,VERSION") {
            say("$PMGNVER,033,VER 4.06,Meridian");
        } else if (requests.contains(record)) {
            for (const QByteArray &held : m_records[requests[record]])
                say(held);
            say("$PMGNCMD,END");
        } else {
            // Filed under the first eight characters, such as $PMGNWPL, and without the checksum;
            // say adds it again when the record goes back.
            m_records[record.left(8)] += record;
        }
    }
    void run()
    {
        // A read can end in the middle of a record. The rest stays in bytes until its line feed
        // arrives, and trimmed takes off the carriage return.
        for (QByteArray bytes; m_isOn; bytes += m_line.receive()) {
            for (int end; (end = bytes.indexOf('\n')) >= 0; bytes.remove(0, end + 1))
                answer(bytes.left(end).trimmed());
        }
    }

    PseudoTerminal m_line;
    QMap<QByteArray, QByteArrayList> m_records;
    bool m_acknowledges = false;
    std::atomic<bool> m_isOn = true;
    // Declared last, because the thread starts here and needs the members above already set up.
    // For the same reason the destructor joins it before they go.
    std::thread m_thread{[this] { run(); }};
};

TEST(GpsbabelTest, aMagellanOnTheSerialLineGivesBackWhatItWasSent)
{
    MagellanReceiver receiver;
    GPSMagellan model;
    GpsWaypoint point("Gipfelkreuz", -11.5, 48.25, 520);
    point.setComment("Rast");
    ASSERT_TRUE(model.sendWaypoints({point}));
    ASSERT_TRUE(model.sendRoutes({makeRoute("Tour", 3)}));
    ASSERT_TRUE(model.sendTrack(makeTrack("Spur", 2)));

    const auto waypoints = model.loadAllWaypoints();
    const auto routes = model.loadAllRoutes();
    const auto tracks = model.loadAllTracks();
    ASSERT_TRUE(waypoints && routes && tracks);
    // The name is cut to eight characters. Further down, the route's points come back renamed and
    // the track without its name.
    EXPECT_EQ(text(*waypoints), "Gipfelkr (Rast) -11.5/48.25/520");
    EXPECT_EQ(text(routes->at(0).points),
              "WP00 (WP00) 11.5/48.1/0; WP01 (WP01) 11.6/48.2/0; WP02 (WP02) 11.7/48.3/0");
    EXPECT_EQ(text(*tracks), "Track: 11.5/48.1/0, 11.6/48.2/0");

    EXPECT_FALSE(model.sendWaypoints({point, point}));
    EXPECT_EQ(model.takeLastError(), "Wegpunktname ist nicht eindeutig.");
}

TEST(GpsbabelTest, aSilentReceiverEndsTheTransfer)
{
    PseudoTerminal line;
    GPSMagellan magellan;
    EXPECT_FALSE(magellan.loadAllWaypoints());
    EXPECT_EQ(magellan.takeLastError(), "Kein GPS gefunden.");
    EXPECT_TRUE(line.receive().contains("$PMGNCMD,VERSION"));
    EXPECT_FALSE(GpsbabelGarminLink().read(GarminLink::Tracks, 1));
    EXPECT_TRUE(line.receive().startsWith("\x10\xFE")); // the question what it is
}

TEST(GpsbabelTest, anUnpluggedPortIsNoFileToWrite)
{
    const QTemporaryDir dir;
    qputenv("AEROLUX_SERIAL_PORTS", dir.filePath("ttyUSB0").toUtf8());
    EXPECT_FALSE(GPSMagellan().sendWaypoint({"A", 1, 2}));
    EXPECT_TRUE(QDir(dir.path()).isEmpty());
}

/// A script in place of gpsbabel, for receivers on USB alone.
struct StandIn
{
    explicit StandIn(const QByteArray &commands)
    {
        EXPECT_TRUE(writeFile(script, "#!/bin/bash\n" + commands + '\n'));
        QFile::setPermissions(script, QFile::ReadOwner | QFile::ExeOwner);
        qputenv("AEROLUX_SERIAL_PORTS", "");
        qputenv("PATH", dir.path().toUtf8() + ':' + path);
    }
    ~StandIn() { qputenv("PATH", path); }

    const QByteArray path = qgetenv("PATH");
    const QTemporaryDir dir;
    const QString script = dir.filePath("gpsbabel");
};

TEST(GpsbabelTest, itIsEndedAtOnceWhateverItDoesWhenTheThreadIsToStop)
{
    // In turn: it hangs, it ignores the request to end, it floods the pipe, and it closes its
    // pipes but lives on, so that the end of its output is not the end of the process.
    const QByteArray cases[] = {
        "exec sleep 60",
        "trap '' TERM; while :; do sleep 1; done",
        "exec yes '<gpx><wpt lat=\"1\" lon=\"2\"/>'",
        "exec >&- <&-; exec sleep 60",
    };
    GarminGPS garmin(std::make_unique<GpsbabelGarminLink>());
    GPSMagellan magellan;
    const GpsTrack track = makeTrack("A", 5000); // more than a pipe holds
    const std::pair<const char *, std::function<bool()>> calls[] = {
        {"from a Garmin", [&] { return garmin.loadAllTracks() != nullptr; }},
        {"to a Garmin", [&] { return garmin.sendTrack(track); }},
        {"from a Magellan", [&] { return magellan.loadAllRoutes() != nullptr; }},
        {"to a Magellan", [&] { return magellan.sendTrack(track); }},
    };
    for (const QByteArray &commands : cases) {
        // Made before the terminal, since it empties the list of ports that the terminal then
        // fills.
        const StandIn gpsbabel(commands);
        const PseudoTerminal line;
        for (const auto &[name, call] : calls) {
            SCOPED_TRACE(name + (": " + commands.toStdString()));
            // True at first, so that only a call that has returned false can clear it.
            bool isDone = true;
            const std::unique_ptr<QThread> transfer(
                QThread::create([&, call = call] { isDone = call(); }));
            transfer->start();
            // The call is still busy after 300 ms. Once interrupted it gets 5 s, far less than the
            // 60 s that the scripts sleep.
            EXPECT_FALSE(transfer->wait(300));
            transfer->requestInterruption();
            ASSERT_TRUE(transfer->wait(5000));
            EXPECT_FALSE(isDone);
        }
    }
}

TEST(GpsbabelTest, itEndsWithTheProgram)
{
    // The id is written under another name and then renamed, so the test cannot read half of it.
    // exec keeps the process, and with it the id.
    const StandIn gpsbabel("echo $$ > \"$0.new\"; mv \"$0.new\" \"$0.pid\"; exec sleep 60");
    const QString idFile = gpsbabel.script + ".pid";
    const auto dieMeanwhile = [&] {
        // Not joined, as the child process of EXPECT_EXIT is killed before this object is
        // destroyed. SIGKILL runs no destructors, so the end of gpsbabel cannot depend on them.
        const std::thread transfer(
            [] { GpsbabelGarminLink().read(GarminLink::Tracks, GarminLink::usbPort); });
        for (int i = 0; i < 1000 && !QFile::exists(idFile); ++i)
            QThread::msleep(10);
        std::raise(SIGKILL);
    };
    EXPECT_EXIT(dieMeanwhile(), testing::KilledBySignal(SIGKILL), "");
    const QString commandLine =
        "/proc/" + QString::fromLatin1(readFile(idFile).value_or("")).trimmed() + "/cmdline";
    EXPECT_TRUE(QTest::qWaitFor([&] {
        // The file is gone with the process, or empty while a dead one waits to be collected.
        QFile file(commandLine);
        return !file.open(QIODevice::ReadOnly) || file.readAll().isEmpty();
    }));
}

TEST(GpsbabelTest, whatItHasPrintedBeforeItFailsDoesNotCount)
{
    const QByteArray answer = "echo '<gpx><wpt lat=\"1\" lon=\"2\"/></gpx>'; ";
    // The output is complete in both cases, so only the exit code or the signal tells of the
    // failure.
    for (const char *end : {"exit 1", "kill -9 $$"}) {
        const StandIn gpsbabel(answer + end);
        GarminGPS model(std::make_unique<GpsbabelGarminLink>());
        EXPECT_FALSE(model.loadAllWaypoints() || model.sendWaypoint({"A", 1, 2}));
    }
    const StandIn gpsbabel(answer);
    EXPECT_TRUE(GarminGPS(std::make_unique<GpsbabelGarminLink>()).loadAllWaypoints());
}

TEST(GpsbabelTest, theGarminListsPassThroughIt)
{
    // In each argument, bash swaps a leading garmin for gpx and a leading usb: for a file next to
    // the script. The real gpsbabel is looked up before the constructor changes PATH. The file
    // stays between the calls, so each load reads what was sent last.
    const StandIn fileInPlaceOfTheReceiver("set -- \"${@/#garmin/gpx}\"\nexec "
                                           + QStandardPaths::findExecutable("gpsbabel").toUtf8()
                                           + " \"${@/#usb:/$0.gpx}\"");
    GarminGPS model(std::make_unique<GpsbabelGarminLink>());
    ASSERT_TRUE(model.sendWaypoint({"Süd<&", 1, -2, 3}));
    EXPECT_EQ(text(*model.loadAllWaypoints()), "Süd<& (Süd<&) 1/-2/3");
    EXPECT_FALSE(model.loadAllTracks());
    EXPECT_EQ(model.takeLastError(), "Es wurden keine Tracks auf dem Gerät gefunden.");
    ASSERT_TRUE(model.sendTracks({makeTrack("A", 1), makeTrack("B", 2)}));
    EXPECT_EQ(text(*model.loadAllTracks()), "A: 11.5/48.1/0; B: 11.5/48.1/0, 11.6/48.2/0");
    ASSERT_TRUE(model.sendRoute(makeRoute("R", 2)));
    EXPECT_EQ(text(*model.loadAllRoutes()), "R: R 11.5/48.1, R 11.6/48.2");

    qputenv("PATH", "");
    EXPECT_FALSE(model.loadAllRoutes());
    EXPECT_EQ(model.takeLastError(), "Es wurde kein Garmin-GPS gefunden.");
}

} // namespace
