#include "HalcyonGui/exchange/CrsFile.h"
#include "HalcyonGui/exchange/GpxFile.h"
#include "HalcyonGui/exchange/KmlFile.h"
#include "HalcyonGui/exchange/PointText.h"
#include "HalcyonGui/exchange/SignFile.h"
#include "HalcyonGui/exchange/WinBundesland.h"

#include "base/geodesy/GeoDatumConverter.h"
#include "tests/geoobjects/Objects.h"
#include "tests/support/Folder.h"
#include "tests/support/OutsideTools.h"
#include "tests/support/map/LostHeightMap.h"

struct FormatsTest : ObjectsFixture
{
    Folder folder;

    /// "name: places; name: places", or "refused".
    static std::string coursesIn(const QByteArray &text)
    {
        const auto courses = readCrsCourses(text);
        std::string all = courses ? "" : "refused";
        for (const CrsCourse &course : courses.value_or(std::vector<CrsCourse>())) {
            Path line;
            for (const PathPoint &point : course.points)
                line.appendPoint(point);
            all += (all.empty() ? "" : "; ") + course.name.toStdString() + ": " + placesOf(&line);
        }
        return all;
    }
};

TEST_F(FormatsTest, othersReadOurKml)
{
    add(makeGeoPath("Fläche", {{9, 48}, {9.1, 48}, {9.1, 48.1}}, Path::Area))
        .setPathColor(0, {1, 0.5, 0, 0.5});
    add(makeGeoPath("Weg", {{9.87654321, 48.1234567}, {9.9, 48.2}}));
    add(makeGeoPath("Leer", {}, Path::Area));
    POI &text = add(makeGeoPoint("Ü & ]]> %1\x01", {9.5, 48.5}));
    text.setText(0, "<b>");
    text.setTextColor(0, {0, 0, 0, 0.2});
    add(makeGeoPoint("Bild", {9.6, 48.6}, POI::Picture2D)).setPictureFileName("a&b.jpg");
    const QString file = folder / "a.kml";
    ASSERT_TRUE(writeKmlFile(file, registry.getObjects()));

    EXPECT_EQ(xpath(file, "/*/*/*[1]/*[1]"), "Ü & ]]> %1");
    EXPECT_EQ(xpath(file, "/*/*/*[1]//*[name()='LabelStyle']/*"), "33000000");
    EXPECT_EQ(xpath(file, "/*/*/*[2]//*[name()='href']"), "a&b.jpg");
    EXPECT_EQ(xpath(file, "count(/*/*/*[2]//*[name()='LabelStyle'])"), "0");
    EXPECT_EQ(xpath(file, "/*/*/*[3]//*[name()='color']"), "800080ff");
    EXPECT_EQ(xpath(file, "normalize-space(/*/*/*[3]//*[name()='coordinates'])"),
              "9,48,0 9.1,48,0 9.1,48.1,0 9,48,0");
    EXPECT_NE(babelTable("kml", file, "-w").find("48.500000,9.500000,\"Ü & ]]> %1\""),
              std::string::npos);
    EXPECT_NE(babelTable("kml", file, "-t").find("48.123457,9.876543"), std::string::npos);
}

TEST_F(FormatsTest, coursesGoToAnotherProgramAndComeBack)
{
    Path &ride = add(makeGeoPath("Berg & Tal (rund) um", {{9, 48}, {9.01, 48}, {9.021234, 48}}));
    ride.getPoint(0)->setDateTime({{2024, 6, 15}, {13, 30}});
    ride.getPoint(2)->setDateTime({{2024, 6, 15}, {13, 40, 5}});
    ride.getPoint(0)->setHeight(512.5);
    const QString file = folder / "a.crs";
    ASSERT_TRUE(writeCrsFile(file, {&ride}));
    EXPECT_EQ(xpath(file, "//*[name()='Name']"), "Berg & Tal (run");
    EXPECT_EQ(xpath(file, "//*[name()='TotalTimeSeconds']"), "605");
    EXPECT_EQ(babelTable("gtrnctr", file, "-t"), "No,Latitude,Longitude,Altitude,Date,Time\n"
                                                 "1,48.000000,9.000000,512.5,2024/06/15,13:30:00\n"
                                                 "2,48.000000,9.010000,0.0,2024/06/15,13:30:00\n"
                                                 "3,48.000000,9.021234,0.0,2024/06/15,13:40:05\n");

    const QByteArray theirs =
        runTool("gpsbabel", {"-i", "gtrnctr", "-f", file, "-o", "gtrnctr", "-F", "-"});
    for (const QByteArray &text : {*readFile(file), theirs}) {
        ASSERT_EQ(coursesIn(text), "Berg & Tal (run: 9/48 9.01/48 9.021234/48");
        const auto points = readCrsCourses(text)->front().points;
        EXPECT_EQ(points[0].getHeight(), 512.5);
        EXPECT_EQ(points[2].getDateTime(), ride.getPoint(2)->getDateTime());
    }
}

TEST_F(FormatsTest, aHeightThatTheMapCantTellIsNotWrittenAsSeaLevel)
{
    Path &line = add(makePath({{90, 10}, {95, 10}}));
    line.getPoint(0)->setHeight(512);
    const P2D end = line.getPoint(1)->getPosition();
    const LostHeightMap map({end - V2D(900, 100), end + V2D(100, 900)});
    EXPECT_EQ(GpxFile().write(folder / "a.gpx", {&line}), GpxFile::Done);
    EXPECT_EQ(xpath(folder / "a.gpx", "count(//*[name()='trkpt'])"), "2");
    EXPECT_EQ(xpath(folder / "a.gpx", "//*[name()='ele']"), "512.0");
    folder.write("a.crs", "older");
    EXPECT_FALSE(writeCrsFile(folder / "a.crs", {&line}));
    EXPECT_EQ(folder.read("a.crs"), "older");
}

TEST_F(FormatsTest, aCourseWithoutTimesIsRiddenAtTenKilometresAnHour)
{
    Path &line = add(makePath({{0, 0}, {0, 0}, {0, 0}, {10, 0}, {10, 0}}));
    ASSERT_TRUE(writeCrsFile(folder / "a.crs", {&line}));
    std::string times;
    for (int i = 1; i <= 5; ++i)
        times += xpath(folder / "a.crs", QString("(//*[name()='Time'])[%1]").arg(i)).substr(17);
    EXPECT_EQ(times, "00.010Z00.020Z00.030Z03.600Z03.610Z");
    EXPECT_EQ(xpath(folder / "a.crs", "//*[name()='TotalTimeSeconds']"), "3.6");
}

TEST_F(FormatsTest, theCourseReaderPicksOutWhatItKnows)
{
    const auto at = [](const char *tag, const QByteArray &longitude, const QByteArray &latitude) {
        return QByteArray(tag) + "<Position><LatitudeDegrees>" + latitude
               + "</LatitudeDegrees><LongitudeDegrees>" + longitude + "</LongitudeDegrees>";
    };
    const QByteArray course = "<course><NAME>A</NAME>", point = at("<Trackpoint>", "9", "48");
    const struct
    {
        const char *what;
        QByteArray text;
        const char *courses;
    } cases[] = {
        {"empty", "", ""},
        {"points before a course, tags with attributes", point + "<Course x='1'>", ""},
        {"two courses", course + point + "<Course><Name><![CDATA[<B>]]></Name>", "A: 9/48; <B>: "},
        {"west and south", course + at("<Trackpoint>", "-70", "-33"), "A: -70/-33"},
        {"points without a position", course + "<Trackpoint>" + point + "<Trackpoint>", "A: 9/48"},
        {"a hint behind the track", course + point + at("<CoursePoint>", "1", "2"), "A: 9/48"},
        {"a course without a name", "<Course><Course>", "refused"},
        {"cut in a tag", course + point + "</Posi", "refused"},
        {"an entity", "<!DOCTYPE a [<!ENTITY b 'c'>]>" + course + point, "refused"},
        {"a document type", "<!DOCTYPE a>" + course + point, "A: 9/48"},
        {"a tag without a name", course + "<>", "refused"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(coursesIn(c.text), c.courses) << c.what;
}

TEST_F(FormatsTest, aListOfPointsIsValidInEveryRowOrNotAtAll)
{
    const struct
    {
        const char *what;
        QByteArray text;
        const char *texts; ///< null: refused
    } cases[] = {
        {"rows that are no records", "Liste\r\n,1\r\n7.5,47.2,\"a, \"b\"\"\r\n1,70,\"\"",
         "a, \"b\"||"},
        {"old code page", "7.5,47.2,\"H\xFCtte\"", "Hütte|"},
        {"byte-order mark", QByteArray("\xEF\xBB\xBF") + "7.5,47.2,\"Hütte\"", "Hütte|"},
        {"latitude first", "7.5,47.2,\"a\"\n47.2,7.5,\"a\"", nullptr},
        {"a heading", "lon,lat,name", nullptr},
        {"a blank before the text", "7.5,47.2, \"a\"", nullptr},
        {"too long", "7.5,47.2,\"" + QByteArray(194, 'x') + '"', nullptr},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.what);
        const auto rows = readPointText(folder.write("a.asc", c.text));
        ASSERT_EQ(rows.has_value(), c.texts != nullptr);
        std::string texts;
        for (const PointRow &row : rows.value_or(std::vector<PointRow>()))
            texts += row.text.toStdString() + '|';
        EXPECT_EQ(texts, c.texts ? c.texts : "");
    }
}

TEST_F(FormatsTest, signTilesCountEastFromOneAndSouthFromZero)
{
    WinBundesland dialog;
    auto &regions = *dialog.findChild<QComboBox *>("combo_Land");
    ASSERT_EQ(regions.count(), 15);
    regions.setCurrentIndex(1);
    dialog.setPart(1, 0);
    P2D position, inTile;
    ASSERT_TRUE(dialog.Sign2Geo(100, 200, position.x, position.y));
    const P2D expected = GeoDatumConverter().gaussKruegerZoneToWgs84(4, 4269600, 5603050);
    EXPECT_LT((position - expected).length(), 1e-9);
    dialog.Geo2Sign(position.x, position.y, inTile.x, inTile.y);
    EXPECT_LT((inTile - P2D(100, 200)).length(), 0.1);
    EXPECT_FALSE(dialog.Sign2Geo(-300000, 200, position.x, position.y));
}

TEST_F(FormatsTest, signsKeepTheirLookInASignFile)
{
    POI &text = add(makeGeoPoint("Name", {9.1, 50.1}));
    text.setText(2, "Hütte");
    text.setTextColor(2, {1, 0.5, 0.25});
    text.setArrowColor({0, 0.25, 1});
    text.setDistance(2, 120);
    POI &marker = add(makeGeoPoint("Gipfel", {9.2, 50.2}, POI::Marker2D, POI::None3D));
    const QString file = folder / "a.sgn";
    ASSERT_TRUE(writeSignFile(file, {&text, &marker}, {5, 5, 5}));
    const QByteArray bytes = *readFile(file);
    EXPECT_EQ(bytes.count('\n'), 2 * 40 + 3);
    EXPECT_TRUE(bytes.startsWith("[Sign0]\nA.b         = 1.000000\nA.g         = 0.250000\n"));
    EXPECT_TRUE(bytes.contains("\nText        = H\xFCtte\n"));
    EXPECT_TRUE(bytes.endsWith("U.z         = 1.000000\n\nKACHELKOORD\n5\n5\n"));

    registry.removeAll();
    folder.write("a.sgn", "[sign3]\n[Signpost]\nP.x = 9e6\n[Sign02]\nText = dazwischen\n" + bytes);
    EXPECT_EQ(importSignFile(file, {5, 5, 5}), 1);
    ASSERT_EQ(registry.getObjectCount(), 3);
    const auto sign = [&](int index) { return static_cast<POI *>(registry.getObject(index)); };
    EXPECT_EQ(sign(0)->getText(1) + sign(1)->getText(1) + sign(2)->getText(0),
              "HüttedazwischenGipfel");
    EXPECT_EQ(placesOf(sign(0), 6), "9.1/50.1");
    EXPECT_EQ(sign(0)->getTextColor(1), ColorRGBA(1, 0.5, 0.25));
    EXPECT_EQ(sign(0)->getArrowColor(), ColorRGBA(0, 0.25, 1));
    EXPECT_EQ(sign(0)->getDistance(1), 120);
    EXPECT_EQ(sign(2)->getSignHeight(0), 850);

    const auto partOf = [&](const char *end) {
        return readSignFilePart(folder.write("a.sgn", end));
    };
    EXPECT_EQ(partOf("KACHELKOORD\r\n1\r\n2\r\nKACHELKOORD\r\n3 010\r\n"), QPoint(3, 10));
    for (const char *end : {"KACHELKOORD\n-1\n5\n", "KACHELKOORD\n5\n", "KACHELKOORD", ""})
        EXPECT_FALSE(partOf(end)) << end;
}
