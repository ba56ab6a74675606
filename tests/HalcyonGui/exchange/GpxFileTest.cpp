#include "HalcyonGui/exchange/GpxFile.h"

#include "tests/geoobjects/Objects.h"
#include "tests/support/Folder.h"
#include "tests/support/OutsideTools.h"

struct GpxFileTest : ObjectsFixture
{
    Folder folder;
    GpxFile gpx;

    int read(const QByteArray &text) { return gpx.read(folder.write("in.gpx", text)); }
    std::string textOf(int index) const
    {
        return static_cast<POI *>(registry.getObject(index))->getText(1).toStdString();
    }
};

TEST_F(GpxFileTest, writesWaypointsBeforeTracksInPlainText)
{
    Path &area = add(makeGeoPath("Müller's Café", {{9.25, 48.5}, {9.3, 48.6}}, Path::Area));
    area.getPoint(0)->setHeight(512.34);
    add(makeGeoPoint("Straße & Weg <1>", {9.5, 47.123456789123})).setText(0, "Ångström");
    add(makeGeoPoint("Nur 3D", {-1.5, 48}, POI::None2D));

    ASSERT_EQ(gpx.write(folder / "out.gpx", registry.getObjects()), 0);
    EXPECT_EQ(folder.read("out.gpx"),
              R"(<?xml version="1.0" encoding="iso-8859-1" standalone="yes"?>
<gpx version="1.1" creator="Orbiscape Interaktives Landfolio"
     xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance"
     xmlns="http://www.topografix.com/GPX/1/1">
  <wpt
    lat="47.1234568"
    lon="9.5">
    <name>Strasse   Weg  1 </name>
    <cmt> ngstroem</cmt>
  </wpt>
  <wpt
    lat="48"
    lon="-1.5">
    <name>Nur 3D</name>
  </wpt>
  <trk>
    <name>Mueller's Cafe</name>
    <trkseg>
      <trkpt lat="48.500000000" lon="9.250000000">
        <ele>512.3</ele>
      </trkpt>
      <trkpt lat="48.600000000" lon="9.300000000">
        <ele>0.0</ele>
      </trkpt>
    </trkseg>
  </trk>
</gpx>
)");
    EXPECT_EQ(xpath(folder / "out.gpx", "count(/*/*)"), "3");
    EXPECT_EQ(babelTable("gpx", folder / "out.gpx", "-t"),
              "No,Latitude,Longitude,Altitude\n1,48.500000,9.250000,512.3\n"
              "2,48.600000,9.300000,0.0\n");
}

TEST_F(GpxFileTest, readsWhatAnotherProgramMakesOfOurFileInBothVersions)
{
    add(makeGeoPoint("Gipfel", {9.5, 47.25}));
    add(makeGeoPath("Runde", {{9.25, 48.5}, {9.123456, 48.654321}}));
    ASSERT_EQ(gpx.write(folder / "ours.gpx", registry.getObjects()), 0);
    for (const char *format : {"gpx,gpxver=1.0", "gpx,gpxver=1.1"}) {
        registry.removeAll();
        ASSERT_EQ(read(runTool("gpsbabel",
                               {"-i", "gpx", "-f", folder / "ours.gpx", "-o", format, "-F", "-"})),
                  0);
        ASSERT_EQ(names(), "Gipfel, Runde");
        EXPECT_EQ(placesOf(registry.getObject(0)), "9.5/47.25");
        EXPECT_EQ(placesOf(registry.getObject(1)), "9.25/48.5 9.123456/48.654321");
    }
}

TEST_F(GpxFileTest, takesEveryReadablePositionOfAFileFromOutside)
{
    ASSERT_EQ(read("\xEF\xBB\xBF"
                   R"(<?xml version="1.0" encoding="UTF-8"?>
<gpx xmlns:x="urn:other"><metadata><name>Datei</name></metadata>
 <trk><trkseg>
   <trkpt lat="48" lon="9"><ele>500</ele><time>2020-01-01T10:00:00.25+02:00</time>
     <extensions><x:name>fremd</x:name></extensions></trkpt>
   <trkpt lon="9.1"/><trkpt lat="nan" lon="9"/><trkpt lat="1e300" lon="9"/></trkseg>
  <trkseg/><trkseg><trkpt lat=" -33.9 " lon="-70.6"/><trkpt lat="90" lon="180"/></trkseg></trk>
 <trk/>
 <rte><rtept lat="0" lon="0"/><rtept lat="1" lon="2"><name>Zweiter</name></rtept></rte>
 <wpt lat="0.9" lon="-0.5"><name><![CDATA[Hütte <€>]]></name><cmt>c</cmt><desc>d</desc></wpt>
 <wpt lat="50" lon="8"><name>A</name></wpt>
 <wpt lat="50" lon="8"><name>AB</name><cmt>c</cmt></wpt>
 <wpt lat="50,5" lon="8"/><x:wpt lat="50" lon="8"/>
</gpx>)"),
              0);
    ASSERT_EQ(names(), "Hütte <?>, WPT, AB, Zweiter, Track, Track (1)");
    EXPECT_EQ(textOf(0) + textOf(1) + textOf(2), "dWPTc");
    EXPECT_EQ(placesOf(registry.getObject(0)), "-0.5/0.9");
    EXPECT_EQ(placesOf(registry.getObject(3)), "0/0 2/1");
    EXPECT_EQ(placesOf(registry.getObject(4)), "9/48 -70.6/-33.9 180/90");
    const PathPoint &first = *static_cast<Path *>(registry.getObject(4))->getPoint(0);
    EXPECT_FALSE(first.hasHeight() || first.hasDateTime());
}

TEST_F(GpxFileTest, aFailureChangesNothing)
{
    EXPECT_EQ(gpx.read(folder / "missing.gpx"), 20);
    EXPECT_EQ(read(""), 24);
    EXPECT_EQ(read(R"(<gpx><wpt lat="50" lon="8"/><trk>)"), 24);
    EXPECT_EQ(read(R"(<GPX><wpt lat="50" lon="8"/></GPX>)"), 23);
    EXPECT_EQ(names(), "");

    EXPECT_EQ(gpx.write(folder.write("old.gpx", "old"), {}), 10);
    EXPECT_EQ(folder.read("old.gpx"), "old");
    EXPECT_EQ(gpx.write(folder / "no/folder.gpx", {&add(makeGeoPoint("P", {9, 48}))}), 20);
}
