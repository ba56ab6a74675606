/*
 * Tests the reading of NMEA sentences in two steps: first dispatchSentence() alone, which enters
 * readable values into an NmeaFix, then a whole NMEAGPS on a pseudo terminal. There the test
 * writes bytes to the line, the receiver reports its position at the poll ticks, and the fixture
 * collects the reports in ticks. waitForTicks() and isSilent() clear ticks before they wait, so
 * that they judge new reports alone.
 */
#include "gps/nmea/NMEAGPS.h"
#include "gps/nmea/NmeaSentence.h"

#include "tests/support/Folder.h"
#include "tests/support/OutsideTools.h"
#include "tests/support/PseudoTerminal.h"

#include <QElapsedTimer>
#include <QTest>

namespace {

const QByteArray gga = "$GPGGA,123519,4807.038,N,01131.000,E,1,08,0.9,545.4,M,46.9,M,,*47";

// One fix takes all sentences in turn, so a later one can add to or replace what came before.
// Values that are not set are left out of the text; the order is time, longitude, latitude,
// altitude, speed, course, satellites.
std::string decoded(const QStringList &sentences)
{
    NmeaFix fix;
    for (const QString &sentence : sentences)
        dispatchSentence(sentence, fix);
    QStringList values;
    if (const auto time = fix.utcTime)
        values += QString::asprintf("%d:%d:%d", time->hour, time->minute, time->second);
    for (const auto &value : {fix.longitude, fix.latitude, fix.altitude, fix.speedKnots, fix.course,
                              std::optional<double>(fix.satellites)}) {
        if (value)
            values += QString::number(*value, 'g', 8);
    }
    return values.join(' ').toStdString();
}

TEST(NmeaSentenceTest, whatCanBeReadEntersTheFix)
{
    // 48 degrees and 7.038 minutes make 48.1173. Second 60, a leap second, is accepted, but minute
    // 60 and hour 24 are not. A void status or a quality of 0 keeps the place out while the time
    // still counts, and a void sentence does not erase an earlier place.
    const struct
    {
        const char *name;
        QStringList sentences;
        const char *fix;
    } cases[] = {
        {"GGA", {gga}, "12:35:19 11.516667 48.1173 545.4 8"},
        {"GLL of another talker", {"$GNGLL,4830, S ,1115,W,225444,A"}, "22:54:44 -11.25 -48.5"},
        {"RMC without a status",
         {"$GPRMC,125960.5,,4830,,1115,,22.4,84.4,230394,,"},
         "12:59:60 11.25 48.5 22.4 84.4"},
        {"void RMC", {"$GPRMC,125960.5,V,4830,N,1115,E,22.4,84.4,230394,,"}, "12:59:60"},
        {"void GGA", {"$GPGGA,1,4830,N,1115,E,0,02,,520,M,,M,,"}, "0:0:1 2"},
        {"estimated GGA", {"$GPGGA,1,4830,N,1115,E,6,,,,M,,M,,"}, "0:0:1 11.25 48.5"},
        {"void GLL", {"$GPGLL,4830,N,1115,E,1,V*37"}, "0:0:1"},
        {"a lost fix", {"$GPGLL,4830,N,1115,E,1,A", "$GPGLL,,,inf,,126000,V"}, "0:0:1 11.25 48.5"},
        {"hour 24", {"$GPGLL,,,,,240000,A"}, ""},
        {"GLL with a mode", {"$GPGLL,4830,N,1115,E,1,A,A"}, "0:0:1 11.25 48.5"},
        {"void RMC with a mode", {"$GPRMC,1,V,4830,N,1115,E,,,230394,,,N"}, "0:0:1"},
        {"a field is missing", {"$GPGLL,4830,N,1115,E,1"}, ""},
        {"wrong checksum", {gga.chopped(1) + '8'}, ""},
        {"cut checksum", {gga.chopped(1), gga.chopped(2), "$", "$*"}, ""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(decoded(c.sentences), c.fix) << c.name;
}

TEST(NmeaSentenceTest, gpsbabelMeansTheSame)
{
    const Folder folder;
    const QString table = folder.write("table", "lat,lon,alt,date,time,sat,fix\n"
                                                "-48.5,11.25,520,2005/02/01,12:34:56,7,3d\n");
    const QString written =
        runTool("gpsbabel", {"-t", "-i", "unicsv,utc=0", "-f", table, "-o", "nmea", "-F", "-"});
    EXPECT_EQ(decoded(written.split('\n')), "12:34:56 11.25 -48.5 520 0 0 7");
    // A GGA sentence carries a time but no date, so gpsbabel is given one.
    EXPECT_NE(babelTable("nmea,date=20050201", folder.write("log", gga + "\r\n"), "-t")
                  .find("48.117300,11.516667,545.4"),
              std::string::npos);
}

struct NmeaReceiverTest : testing::Test
{
    // The line is declared before the receiver and therefore outlives it when the fixture is
    // destroyed.
    PseudoTerminal line{2};
    NMEAGPS receiver;
    std::vector<P2D> ticks;

    NmeaReceiverTest()
    {
        QObject::connect(&receiver, &NMEAGPS::sigFlyToCoordinates,
                         [this](double x, double y) { ticks.emplace_back(x, y); });
        receiver.setArea({{11, 48}, {12, 49}});
        receiver.setPollInterval(10);
        receiver.setPortSettings(2, 9600, 8, 0, 0);
    }
    bool waitForTicks(std::size_t count)
    {
        ticks.clear();
        return QTest::qWaitFor([&] { return ticks.size() >= count; });
    }
    bool isSilent()
    {
        ticks.clear();
        // At the interval of 10 milliseconds set above, this wait spans about ten ticks.
        QTest::qWait(100);
        return ticks.empty();
    }
};

TEST_F(NmeaReceiverTest, thePositionComesAtEveryTickWhileItLiesInTheArea)
{
    ASSERT_TRUE(receiver.setRunning(true));
    EXPECT_FALSE(receiver.setRunning(true));
    const termios mode = line.state();
    EXPECT_EQ(cfgetispeed(&mode), speed_t(B9600));
    EXPECT_TRUE(isSilent());

    // The bytes begin in the middle of a sentence, go on with an overlong one and then a start
    // that breaks off. The reader has to begin anew at the last $ to find the complete sentence.
    line.send("4,M*11\r\n$" + QByteArray(5000, 'x') + "$GPG" + gga + "\r\n");
    ASSERT_TRUE(waitForTicks(3));
    EXPECT_NEAR(ticks[2].x, 11.516667, 1e-6);
    EXPECT_NEAR(ticks[2].y, 48.1173, 1e-6);
    receiver.setArea({});
    EXPECT_TRUE(isSilent());
    EXPECT_TRUE(line.receive().isEmpty());
}

TEST_F(NmeaReceiverTest, aPositionIsSeenHoweverLongTheNextTickTakes)
{
    // The first tick comes about 6 seconds after the position, which must not count as outdated by
    // then.
    receiver.setPollInterval(6000);
    ASSERT_TRUE(receiver.setRunning(true));
    line.send(gga + "\r\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !ticks.empty(); }, 10000));
}

TEST_F(NmeaReceiverTest, longitudeAndLatitudeBelongTogether)
{
    ASSERT_TRUE(receiver.setRunning(true));
    for (int i = 0; i < 300; ++i) {
        // Both places have a difference of 37: 48.25 - 11.25 and 48.75 - 11.75. A latitude from
        // one with a longitude from the other would give 36.5 or 37.5. Quarters are exact in
        // binary, so the comparison below needs no tolerance. Polling by hand makes reports fall
        // between the arriving sentences.
        line.send("$GPGLL,4815,N,1115,E,1,A\r$GPGLL,4845,N,1145,E,1,A\r");
        receiver.slotPoll();
        QThread::usleep(100);
    }
    ASSERT_FALSE(ticks.empty());
    for (const P2D &position : ticks)
        ASSERT_EQ(position.y - position.x, 37);
}

TEST_F(NmeaReceiverTest, aNewStartForgetsThePositionAndNoCableHoldsUpTheEnd)
{
    ASSERT_TRUE(receiver.setRunning(true));
    line.send(gga + "\r\n");
    ASSERT_TRUE(waitForTicks(1));
    QElapsedTimer stopping;
    stopping.start();
    receiver.setRunning(false);
    EXPECT_LT(stopping.elapsed(), 600);

    // These bytes wait in the line and must be thrown away at the next start, or a position from
    // the pause would be reported.
    line.send(gga + "\r\n"); // while nobody listens
    ASSERT_TRUE(receiver.setRunning(true));
    EXPECT_TRUE(isSilent());
    line.send(gga + "\r\n");
    ASSERT_TRUE(waitForTicks(1));
    line.unplug();
    EXPECT_TRUE(QTest::qWaitFor([&] { return isSilent(); }, 20000)) << "nobody knows where we are";
    stopping.start();
    receiver.setRunning(false);
    EXPECT_LT(stopping.elapsed(), 600);
    EXPECT_TRUE(isSilent());
}

TEST_F(NmeaReceiverTest, aReceiverIsReadOnWhenItsPlugIsInAgain)
{
    // As the system does it: one name leads to wherever the receiver has been plugged in.
    const Folder folder;
    const QString name = folder / "receiver";
    const auto lead = [&](const QString &target) {
        QFile::remove(name);
        return QFile::link(target, name);
    };
    // The variable holds the list of ports, whose first place is empty here; what follows the
    // colon is the path of port 2.
    const auto nearEnd = [] { return qEnvironmentVariable("AEROLUX_SERIAL_PORTS").mid(1); };
    ASSERT_TRUE(lead(nearEnd()));
    qputenv("AEROLUX_SERIAL_PORTS", ':' + name.toUtf8());
    ASSERT_TRUE(receiver.setRunning(true));
    line.send(gga + "\r\n");
    ASSERT_TRUE(waitForTicks(1));

    line.unplug();
    const PseudoTerminal other(2); // it takes the receiver's place in the list, and is none
    other.send(gga + "\r\n");
    // The name leads to an ordinary file for a while. A failed attempt to open it must not end the
    // retries, so the receiver still counts as running.
    ASSERT_TRUE(lead(folder.write("refused", "no device")));
    ASSERT_TRUE(QTest::qWaitFor([&] { return isSilent(); }, 20000));
    EXPECT_TRUE(receiver.isRunning());

    const PseudoTerminal again(2);
    ASSERT_TRUE(lead(nearEnd()));
    // The moment of reopening is not known, so the sentence is sent anew until a report comes.
    EXPECT_TRUE(QTest::qWaitFor([&] {
        again.send(gga + "\r\n");
        return !isSilent();
    }));
    // This is another terminal than the first, so the baud rate has to be set again on reopening.
    const termios mode = again.state();
    EXPECT_EQ(cfgetispeed(&mode), speed_t(B9600));
}

TEST_F(NmeaReceiverTest, aPortThatCannotBeOpenedLeavesItStoppable)
{
    const struct
    {
        const char *name;
        int port, baud, stopBits;
    } cases[] = {{"no such port", 3, 4800, 0},
                 {"odd baud rate", 2, 4801, 0},
                 {"one and a half stop bits", 2, 4800, 1}};
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_TRUE(receiver.setPortSettings(2, 4800, 8, 0, 0) && receiver.setRunning(true));
        // New settings take effect on a running receiver at once, and the refusal does not stop
        // it: setRunning(false) still succeeds. Only the next start fails, because the refused
        // settings have been kept.
        EXPECT_FALSE(receiver.setPortSettings(c.port, c.baud, 8, c.stopBits, 0));
        EXPECT_TRUE(receiver.setRunning(false));
        EXPECT_FALSE(receiver.setRunning(true) || receiver.isRunning());
    }
}

} // namespace
