#include "geoobjects/exchange/OvlFile.h"
#include "geoobjects/exchange/XolImporter.h"

#include "core/VersionControl.h"
#include "geoobjects/drawing/SignPictureFile.h"
#include "tests/geoobjects/Objects.h"
#include "tests/support/Folder.h"
#include "tests/support/FullDisk.h"

#include <QImage>
#include <sys/stat.h>

struct OverlayFilesTest : ObjectsFixture
{
    Folder folder;

    POI &sign(int index) const { return dynamic_cast<POI &>(*registry.getObject(index)); }
    Path &path(int index) const { return dynamic_cast<Path &>(*registry.getObject(index)); }

    void addPicture(const QString &name, QRgb color)
    {
        QImage picture(64, 64, QImage::Format_RGB32);
        picture.fill(color);
        picture.save(folder.write(name, ""));
        add(makeGeoPoint("Bild", {9, 50}, POI::Picture2D, POI::Picture3D))
            .setPictureFile(Which::Both, folder / name);
    }
};

TEST_F(OverlayFilesTest, anOverlayHasASymbolForEachObjectAndReadsBack)
{
    add(makeGeoPoint("nur 3D", {9, 50}, POI::None2D));
    POI &text = add(makeGeoPoint("Text", {9.1, 50.1}));
    text.setText(Which::Both, "Schöne Aussicht\n[Symbol 9]");
    text.setTextColor(Which::Both, {0, 0, 1});
    add(makeGeoPoint("Marke", {9.2, 50.2}, POI::Marker2D)).setFrameColor(0, {.5, .5, .5});
    add(makeGeoPath("Linie", {{9.3, 50.3}, {-9.4, 50.4}})).setPathColor(2, {0, 1, 1});
    add(makeGeoPath("Fläche", {{9.5, 50.5}}, Path::Area)).setPathColor(2, {0, 1, 0, 0});

    ASSERT_TRUE(OvlFile(registry.getObjects()).write(folder / "a.ovl"));
    QString expected =
        "[Symbol 1]|Typ=2|Group=1|Col=3|Area=1|Zoom=1|Size=150|Font=1|Dir=100|XKoord=9.100000|"
        "YKoord=50.100000|Text=Schöne Aussicht [Symbol 9]|"
        "[Symbol 2]|Typ=5|Group=1|Width=20|Height=20|Col=1|Area=2|Zoom=1|Size=100|Font=1|Dir=100|"
        "XKoord=9.200000|YKoord=50.200000|"
        "[Symbol 3]|Typ=3|Group=1|Col=9|Zoom=1|Size=102|Art=1|Punkte=2|XKoord0=9.300000|"
        "YKoord0=50.300000|XKoord1=-9.400000|YKoord1=50.400000|"
        "[Symbol 4]|Typ=4|Group=1|Col=7|Zoom=1|Size=102|Area=2|Punkte=1|XKoord0=9.500000|"
        "YKoord0=50.500000|[Overlay]|Symbols=4|[MapLage]|"
        + VersionControl::instance()->getOvlMapName()
        + "|DimmFc=100|ZoomFc=96|CenterLat=0|CenterLong=0|RefOn=0";
    EXPECT_EQ(folder.read("a.ovl"), expected.replace('|', "\r\n").toLatin1().toStdString());

    registry.removeAll();
    ASSERT_EQ(OvlFile().read(folder / "a.ovl"), 0);
    ASSERT_EQ(registry.getObjectCount(), 4);
    EXPECT_EQ(sign(0).getDrawType(), POI::Annotation2D);
    EXPECT_EQ(sign(0).getText(0), "Schöne Aussicht [Symbol 9]");
    EXPECT_EQ(sign(0).getTextColor(0), ColorRGBA(0, 0, 1));
    EXPECT_EQ(placesOf(&sign(1)), "9.2/50.2");
    EXPECT_EQ(sign(1).getFrameColor(0), ColorRGBA(1, 0, 0));
    EXPECT_EQ(placesOf(&path(2)), "9.3/50.3 -9.4/50.4");
    EXPECT_EQ(path(2).getPathColor(1), ColorRGBA(0, 1, 1));
    EXPECT_EQ(path(3).getKind(), Path::Area);
}

TEST_F(OverlayFilesTest, picturesAreStoredBesideTheOverlayOverNoOtherFile)
{
    folder.write("Foto.bmp", "the user's own");
    ASSERT_TRUE(QFile::link(folder / "elsewhere.bmp", folder / "Foto1.bmp"));
    addPicture("a/Foto.png", qRgb(255, 0, 0));
    addPicture("b/Foto.alt.png", qRgb(0, 0, 255));
    addPicture("a/Kaputt.png", 0);
    folder.write("a/Kaputt.png", "no picture");
    addPicture("a/Riese.png", 0);
    folder.write("a/Riese.png",
                 R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>)");
    OvlFile overlay(registry.getObjects());
    {
        const FullDisk roomForTheOverlayAlone(4000);
        EXPECT_FALSE(overlay.write(folder / "x.ovl"));
    }
    EXPECT_EQ(folder.list(), "Foto.bmp a b");
    for (int again = 0; again < 2; ++again)
        ASSERT_TRUE(overlay.write(folder / "x.ovl"));
    EXPECT_EQ(overlay.picturesLeftOut(),
              QStringList({folder / "a/Kaputt.png", folder / "a/Riese.png"}))
        << "what no sign shows";
    EXPECT_EQ(folder.list(), "Foto.bmp Foto2.bmp Foto3.bmp a b x.ovl");
    EXPECT_EQ(folder.read("Foto.bmp"), "the user's own");

    registry.removeAll();
    ASSERT_EQ(OvlFile().read(folder / "x.ovl"), 0);
    ASSERT_EQ(registry.getObjectCount(), 4);
    EXPECT_EQ(QImage(sign(1).getPictureFile(1)).pixel(0, 0), qRgb(0, 0, 255));
}

TEST_F(OverlayFilesTest, aPictureComesBackWhateverItAndTheFolderAreCalled)
{
    addPicture("Łódź/Żuraw 12:30.png", qRgb(0, 0, 255));
    for (const char *file : {"Łódź/x.ovl", "x.ovl"})
        ASSERT_TRUE(OvlFile({&sign(0)}).write(folder / file) && OvlFile().read(folder / file) == 0);
    EXPECT_EQ(sign(1).getPictureFile(0), folder / "Łódź/_uraw 12_30.bmp");
    EXPECT_EQ(QImage(sign(2).getPictureFile(0)).pixel(0, 0), qRgb(0, 0, 255));
}

TEST_F(OverlayFilesTest, onlyExactTypeLinesOfTextOverlaysMakeObjects)
{
    const auto read = [&](const char *text) { return OvlFile().read(folder.write("a.ovl", text)); };
    EXPECT_EQ(OvlFile().read(folder / "missing.ovl"), -1);
    EXPECT_EQ(read("\nDOMGVCRD Ovlfile\nTyp=3\n"), 1);
    EXPECT_EQ(read("Typ=3\n[Symbol 2]\npk\n"), 1);
    EXPECT_EQ(read("[Symbol 1]\nTyp = 3\nXKoord=9\nYKoord=50\n"), 0);
    EXPECT_EQ(names(), "");

    ASSERT_EQ(read(" typ=3 \ncol=12\nxkoord7=9\nYKOORD=50\nYKoord=x\n[symbol\nTyp=2\nText=a=b"), 0);
    EXPECT_EQ(placesOf(&path(0)), "9/50 9/0");
    EXPECT_EQ(path(0).getPathColor(0), ColorRGBA(1, 0, 0));
    EXPECT_EQ(sign(1).getText(0), "a=b");
}

TEST_F(OverlayFilesTest, aPipeIsNoPictureToWaitFor)
{
    const QString pipe = folder / "pipe";
    ASSERT_EQ(mkfifo(QFile::encodeName(pipe), 0600), 0);
    folder.write("a.ovl", "Typ=1\nPath=" + pipe.toUtf8());
    ASSERT_EQ(OvlFile().read(folder / "a.ovl"), 0);
    EXPECT_NE(sign(0).getPictureFile(0), pipe);
    EXPECT_EQ(OvlFile().read(pipe), -1);
}

TEST_F(OverlayFilesTest, aPictureThatNamesOtherFilesIsNotShownAndTheyAreLeftAlone)
{
    folder.write("pair", "");
    folder.write("pair.blobDir", QByteArray::fromHex("013c030000000000"));
    folder.write("pair.xml", "<directory/>");
    folder.write("list", "pair\n");
    const QByteArray pair = (folder / "pair").toUtf8();
    const QString pictures[] = {
        folder.write("a.BlobPne", "16 16 1 " + pair + " x\n"),
        folder.write("a.qtf", "<Q><Width>16</Width><Height>16</Height><Blobname>list</Blobname>"
                              "<TileFileExtension>png</TileFileExtension></Q>"),
    };
    const std::string before = folder.list();
    for (const QString &picture : pictures) {
        EXPECT_EQ(SignPictureFile::read(picture, 16).width, 0);
        EXPECT_EQ(folder.list(), before);
    }
}

TEST_F(OverlayFilesTest, swissShapesBecomeSignsLinesAndAreas)
{
    QByteArray text = R"(<OVERLAYS><overlay><Shapes>
        <shape type="Waypoint" icon="Hütte €" comment="offen"><points>@A@B</points></shape>
        <shape type="waypoint"><points>@A</points></shape>
        <shape type="polyline" lineColor="#FF8000"><waypoints>
          <shape type="waypoint"><points>@A</points></shape><shape><points>@A</points></shape>
          <shape type="waypoint"><points>@B</points></shape></waypoints></shape>
        <shape type="polygon" name="Wald"><points>@A</points><points>@B</points></shape>
        <shape type="rect"><points>@A@B</points></shape>
        <shape type="rect"><points>@A@B@A</points></shape>
        <shape type="ellipse"><points>@A@B</points></shape>
        <shape type="triangle"><points>@A@B@A</points></shape>
        <shape type="text" fillColor="00" transparentBG="1"><points>@B@A</points><text>Bern</text></shape>
        <shape type="text"><points>@A</points></shape><shape type="star"/>
        </Shapes></overlay></OVERLAYS>)";
    text.replace("@A", R"(<point x="600000" y="200000"/>)");
    text.replace("@B", R"(<point x="610000" y="210000"/>)");
    ASSERT_EQ(XolImporter::instance()->importFile(folder.write("a.xol", text)), 0);

    const std::string marker = POI::defaultNameFor(POI::Marker2D, POI::None3D).toStdString();
    ASSERT_EQ(names(), "Hütte ?, Hütte ? (1), " + marker
                           + ", Linie, Wald, Rechteck, Ellipse, Dreieck, Annotation");
    EXPECT_EQ(placesOf(&sign(0), 4), "7.439/46.95");
    EXPECT_EQ(sign(1).getRemark(), "offen");
    EXPECT_EQ(placesOf(&path(3), 4), "7.439/46.95 7.57/47.04");
    EXPECT_EQ(path(3).getPathColor(1), ColorRGBA(1, 128 / 255.0, 0));
    EXPECT_EQ(placesOf(&path(5), 4), "7.439/46.95 7.57/46.95 7.57/47.04 7.439/47.04");
    ASSERT_EQ(path(6).getNumPoints(), 20);
    EXPECT_NEAR(path(6).getPoint(0)->getGeoPosition().x, sign(1).getPosition().x, 1e-9);
    EXPECT_NEAR(path(6).getPoint(5)->getGeoPosition().y, sign(1).getPosition().y, 1e-9);
    EXPECT_EQ(placesOf(&sign(8)), placesOf(&sign(0)));
    EXPECT_EQ(sign(8).getText(0), "Bern");
    EXPECT_EQ(sign(8).getBackAlpha(0), 0.1f);

    registry.removeAll();
    EXPECT_EQ(XolImporter::instance()->importFile(folder / "missing.xol"), 1);
    EXPECT_EQ(XolImporter::instance()->importFile(folder.write("a.xol", text.chopped(3))), 2);
    EXPECT_EQ(XolImporter::instance()->importFile(folder.write("a.xol", "<gpx/>")), 2);
    EXPECT_EQ(names(), "");
}
