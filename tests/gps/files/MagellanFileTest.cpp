/*
 * Writes tracks, routes, waypoints and geocaches with MagellanFile, compares the bytes and reads
 * them back; hand-written lines then probe what the reader accepts. Nearly all of it goes through
 * one file in the fixture's folder, so read() without lines takes whatever the last write left
 * there. gpsbabel serves as a second opinion in both directions.
 */
#include "gps/files/MagellanFile.h"

#include "tests/gps/Records.h"
#include "tests/support/EqualHashes.h"
#include "tests/support/Folder.h"
#include "tests/support/OutsideTools.h"

#include <QElapsedTimer>

namespace {

struct MagellanFileTest : testing::Test
{
    Folder folder;
    QString file = folder / "records";
    const MagellanFile &files = *MagellanFile::getInstance();

    std::string content() const { return folder.read("records"); }
    template <class Record>
    std::string read(bool (MagellanFile::*reader)(const QString &, std::vector<Record> &) const,
                     const QByteArray &lines = {})
    {
        EXPECT_TRUE(lines.isEmpty() || writeFile(file, lines));
        std::vector<Record> records;
        EXPECT_TRUE((files.*reader)(file, records));
        return text(records);
    }
};

const QByteArray waypointFormat =
    "$PMGNFMT,%WPL,LAT,HEMI,LON,HEMI,ALT,UNIT,NAME,MSG,ICON,CHKSUM,%META,ASCII\r\n";
// The two digits behind the star are the exclusive or of the characters between $ and *, here 3D
// in hexadecimal. The hand-written lines below get by with *00, so the reader wants a checksum to
// be there but does not compare its value.
const std::string end = "$PMGNCMD,END*3D\r\n";

TEST_F(MagellanFileTest, theFourKindsAreWrittenByteForByteAndReadBack)
{
    // Places are written as degrees times 100 plus minutes: 0.1234 * 60 = 7.404 gives 4807.4040.
    // The altitude 520.7 is cut to 520 here, but rounded to 521 in the track below.
    GpsWaypoint point("WP1", 11.5678, 48.1234, 520.7);
    point.setComment("Test");
    ASSERT_TRUE(files.writeWaypoints(file, {point}));
    EXPECT_EQ(content(), waypointFormat.toStdString()
                             + "$PMGNWPL,4807.4040,N,1134.0680,E,520,M,WP1,Test,a*61\r\n" + end);
    EXPECT_EQ(read(&MagellanFile::readWaypoints), "WP1 (Test) 11.5678/48.1234/520");

    ASSERT_TRUE(files.writeGeocaches(file, {point}));
    EXPECT_EQ(content(),
              "$PMGNGEO,4807.4040,N,1134.0680,E,520,M,WP1,Test,,,Unknown,,,,*4E\r\n" + end);
    EXPECT_EQ(read(&MagellanFile::readGeocaches), "WP1 (Test) 11.5678/48.1234/520");

    // A point without a time is written as midnight with the date 010100 and therefore comes back
    // as 1 January 2000.
    GpsTrack track("Track 1");
    track.addPoint({11.5678, 48.1234, 520.7});
    ASSERT_TRUE(files.writeTracks(file, {track}));
    EXPECT_EQ(content(), "$PMGNFMT,%TRK,LAT,HEMI,LON,HEMI,ALT,UNIT,TIME,VALID,NAME,%META,ASCII\r\n"
                         "$PMGNTRK,4807.4040,N,1134.0680,E,521,M,000000.00,A,Track 1,010100*1A\r\n"
                             + end);
    EXPECT_EQ(read(&MagellanFile::readTracks),
              "Track 1: 11.5678/48.1234/521 2000-01-01 00:00:00.0");

    GpsRoute route("Tour");
    route.points = {{"A", 8.5, 48}, {"B", 9, 49}, {"C", 10, 50}};
    ASSERT_TRUE(files.writeRoutes(file, {route}));
    // Route lines carry only names, so waypoint lines with the places are written ahead of them.
    // One route line holds two points; three points need two lines, and the second place of the
    // last one stays empty.
    EXPECT_EQ(content().substr(0, 35), "$PMGNWPL,4800.0000,N,830.0000,E,0,M");
    EXPECT_EQ(content().substr(content().find("$PMGNRTE")),
              "$PMGNRTE,2,1,c,1,Tour,A,a,B,a*15\r\n$PMGNRTE,2,2,c,1,Tour,C,a,,a*56\r\n" + end);
    EXPECT_EQ(read(&MagellanFile::readRoutes), "Tour: A 8.5/48/0, B 9/49/0, C 10/50/0");
}

TEST_F(MagellanFileTest, noNameOrPlaceBreaksItsLine)
{
    // Comma, star and line break would end a field or the line, so they become blanks; a letter
    // outside Latin-1 becomes a question mark. 8.9999999 degrees have 59.999994 minutes, which
    // round to 60 and must carry over to 900.0000 instead of giving 860.0000.
    ASSERT_TRUE(files.writeWaypoints(file, {{"Hütte,*\nΩ", -0.5, -33.25}, {"Rund", 8.9999999, 1}}));
    EXPECT_NE(content().find(",3315.0000,S,30.0000,W,0,M,H\xFCtte   ?,,a*"), std::string::npos);
    EXPECT_NE(content().find(",900.0000,E,"), std::string::npos);
    EXPECT_EQ(read(&MagellanFile::readWaypoints), "Hütte   ? -0.5/-33.25/0; Rund 9/1/0");
}

TEST_F(MagellanFileTest, waypointsAreReadAsTheFormatLineSays)
{
    // The expected texts give longitude before latitude. Degrees are rounded down, so -70 is -1
    // degree plus 30 minutes, that is -0.5, and -170 is -2 degrees plus 30 minutes, that is -1.5.
    // Fields without a finite number count as 0, whereas a place outside the globe drops the whole
    // line.
    const struct
    {
        const char *name;
        QByteArray lines;
        const char *waypoints;
    } cases[] = {
        {"names in front",
         "$pmgnfmt,%wpl,NAME,MSG,LAT,HEMI,LON,HEMI,CHKSUM\n$PMGNWPL,A,B,4830,s,1115,w*00",
         "A (B) -11.25/-48.5"},
        {"negative values", waypointFormat + "$PMGNWPL,-70,N,-170,E,0,M,A,,a*00", "A -1.5/-0.5/0"},
        {"feet", waypointFormat + "$PMGNWPL,4800,N,900,E,1000,f,A,,a*00", "A 9/48/304.8"},
        {"a comment alone", waypointFormat + "$PMGNWPL,4800,N,900,E,1,M,,B,a*00", "B (B) 9/48/1"},
        {"no name", waypointFormat + "$PMGNWPL,4800,N,900,E,1,M,,,a*00", "WP 9/48/1"},
        {"no numbers", waypointFormat + "$PMGNWPL,x,N,nan,E,inf,M,A,,a*00", "A 0/0/0"},
        {"no place on earth", waypointFormat + "$PMGNWPL,1e300,N,900,E,1,M,A,,a*00", ""},
        {"no checksum", waypointFormat + "$PMGNWPL,4800,N,900,E,1,M,A,,a\n*\n", ""},
        {"no format line", "$PMGNWPL,4800,N,900,E,1,M,A,,a*00\n", ""},
        {"behind the last empty field",
         "$PMGNFMT,%WPL,LAT,LON,MSG,X,NAME\n$PMGNWPL,4800,900,B,,A*00", "B (B) 9/48"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(read(&MagellanFile::readWaypoints, c.lines), c.waypoints) << c.name;
    // A waypoint without name and comment is called WP, but a geocache without them is dropped.
    EXPECT_EQ(read(&MagellanFile::readGeocaches, "$PMGNGEO,4800,N,900,E,1,M,,,,,X,,,,*00"), "");
}

TEST_F(MagellanFileTest, aNewNameBeginsATrackAndYearsLieInTheirCentury)
{
    // An empty name carries on the current track, so the third point stays in A. The year 05 is
    // 2005 and 99 is 1999, four digits are taken as they stand, and an unreadable date gives 1
    // January 2000.
    EXPECT_EQ(read(&MagellanFile::readTracks,
                   "Kopf\n$PMGNFMT,%TRK,LAT,LON,TIME,DATE,NAME\n"
                   "$PMGNTRK,100,100,123412.34,010205,*00\n$PMGNTRK,200,200,000000,311299,A*00\n"
                   "$PMGNTRK,300,300,000000,01021975,*00\n$PMGNTRK,400,400,000000,x,Track*00\n"),
              "Track: 1/1 2005-02-01 12:34:12.34; "
              "A: 2/2 1999-12-31 00:00:00.0, 3/3 1975-02-01 00:00:00.0; "
              "Track: 4/4 2000-01-01 00:00:00.0");
}

TEST_F(MagellanFileTest, routesTakeTheFirstPointOfANameAndPassOverUnknownOnes)
{
    // A is defined twice, at 1/1 and at 2/2, and the first place counts. The second part of Eins
    // comes after Zwei and still joins its own route.
    EXPECT_EQ(read(&MagellanFile::readRoutes,
                   "$PMGNWPL,100,N,100,E,0,M,A,,a*00\n$PMGNWPL,200,N,200,E,0,M,A,,a*00\n"
                   "$PMGNRTE,2,1,c,1,Eins,A,a,X,a*00\n$PMGNRTE,1,1,c,2,Zwei,A,a,,a*00\n"
                   "$PMGNRTE,2,2,c,1,Eins,A,a,,a*00\n"),
              "Eins: A 1/1/0, A 1/1/0; Zwei: A 1/1/0");
}

TEST_F(MagellanFileTest, namesThatFallTogetherInAHashTableTakeNoLonger)
{
    QByteArray points, routes;
    // Names of equal hash would share one chain in a hash table, and looking up 30,000 of them
    // would take about 450 million comparisons. The time limit below catches that.
    for (const QString &name : textsOfEqualHash(30'000)) {
        points += "$PMGNWPL,100,N,100,E,0,M," + name.toLatin1() + ",,a*00\n";
        routes += "$PMGNRTE,1,1,c,1," + name.toLatin1() + ',' + name.toLatin1() + ",a,,a*00\n";
    }
    ASSERT_TRUE(writeFile(file, points + routes));
    QElapsedTimer time;
    time.start();
    std::vector<GpsRoute> read;
    EXPECT_TRUE(files.readRoutes(file, read));
    EXPECT_LT(time.elapsed(), 3000);
    EXPECT_EQ(read.size(), 30'000u);
}

TEST_F(MagellanFileTest, failuresAreToldAndLeaveTheOldFile)
{
    std::vector<GpsTrack> tracks;
    EXPECT_FALSE(files.readTracks(file, tracks));
    EXPECT_FALSE(files.writeTracks(folder / "none/a.log", {makeTrack("A", 1)}));
    ASSERT_TRUE(writeFile(file, "alt"));
    // An empty list counts as a failure and must not truncate the existing file.
    EXPECT_FALSE(files.writeWaypoints(file, {}) || files.writeGeocaches(file, {})
                 || files.writeTracks(file, {}) || files.writeRoutes(file, {}));
    EXPECT_EQ(content(), "alt");
}

/// It knows no geocache records.
TEST_F(MagellanFileTest, gpsbabelReadsWhatIsWritten)
{
    const auto rows = [&](const char *kind) {
        const auto table = QString::fromStdString(babelTable("magellanx", file, kind));
        return table.section('\n', 1).remove('"').remove(",crossed square").toStdString();
    };
    GpsWaypoint point("Gipfel", -11.5678, 48.1234, 520);
    point.setComment("Kreuz");
    ASSERT_TRUE(files.writeWaypoints(file, {point}));
    EXPECT_EQ(rows("-w"), "1,48.123400,-11.567800,Gipfel,520.0,Kreuz\n");

    GpsTrack track = makeTrack("Tour", 1);
    track.points[0].dateTime = {{2005, 2, 1}, {12, 34, 56}};
    track.points[0].hasDateTime = true;
    ASSERT_TRUE(files.writeTracks(file, {track}));
    EXPECT_EQ(rows("-t"), "1,48.100000,11.500000,0.0,2005/02/01,12:34:56\n");

    ASSERT_TRUE(files.writeRoutes(file, {makeRoute("Tour", 3)}));
    EXPECT_EQ(rows("-r"), "1,48.100000,11.500000,P0,0.0\n2,48.200000,11.600000,P1,0.0\n"
                          "3,48.300000,11.700000,P2,0.0\n");
}

TEST_F(MagellanFileTest, whatGpsbabelWritesIsRead)
{
    const QString table =
        folder.write("table", "lat,lon,alt,name,date,time\n48.5,-11.25,520,A,2005/02/01,12:34:56\n"
                              "-48.75,11.5,530,B,2005/02/01,12:35:00\n");
    const auto write = [&](const char *kind) {
        runTool("gpsbabel",
                {kind, "-i", "unicsv,utc=0", "-f", table, "-o", "magellanx", "-F", file});
    };
    write("-t"); // without a format line, which alone could announce the dates
    EXPECT_EQ(read(&MagellanFile::readTracks), "Track: -11.25/48.5/520 2000-01-01 12:34:56.0, "
                                               "11.5/-48.75/530 2000-01-01 12:35:00.0");
    write("-r");
    EXPECT_EQ(read(&MagellanFile::readRoutes), ": A -11.25/48.5/520, B 11.5/-48.75/530");
    // content() is evaluated before read() writes, so the format line is put in front of what
    // gpsbabel has just written.
    write("-w"); // a waypoint file needs one
    EXPECT_EQ(read(&MagellanFile::readWaypoints, waypointFormat + content().c_str()),
              "A (A) -11.25/48.5/520; B (B) 11.5/-48.75/530");
}

} // namespace
