#include "tests/geoobjects/Objects.h"

#include "tests/support/EqualHashes.h"
#include "tests/support/Folder.h"

#include <QElapsedTimer>
#include <QSet>

struct GeoObjectManagerTest : ObjectsFixture
{
    QTemporaryDir dir;
    QString file = dir.filePath("Tour.lft");

    void addNamed(const QStringList &list)
    {
        for (const QString &name : list)
            registry.addObject(new POI(POI::Text2D, POI::Text3D), name);
    }

    /// A sign, then a recorded line.
    void addTour()
    {
        POI &sign = add(new POI(POI::Marker2D, POI::Picture3D));
        sign.setGridPosition(corner);
        sign.setScaleFactor(Which::Both, 1);
        sign.setMarkerType(3);
        sign.setText(Which::Only2D, "Größe & <Höhe>");
        sign.setLocked(true);
        Path &line = add(makePath({{0, 0}, {100, 50}}));
        line.setPathColor(Which::Only3D, {0, 0.5, 1});
        line.setRemark("steil");
        line.getPoint(1)->setPulse(131.5);
        line.getPoint(1)->setLinkId(4);
        line.getPoint(1)->setDateTime(QDateTime({2024, 6, 15}, {9, 30}));
    }
};

TEST_F(GeoObjectManagerTest, namesGoOnAboveTheHighestNumber)
{
    addNamed({"Punkt (7)", "Punkt (x)", "Punkt(30)", "Punkt", "Punkt", "Weg", "Weg", "Weg"});
    EXPECT_EQ(names(), "Punkt (7), Punkt (x), Punkt(30), Punkt, Punkt (8), Weg, Weg (1), Weg (2)");
}

TEST_F(GeoObjectManagerTest, namesAndNumbersAreFreeAgainWhenTheirObjectLeavesOrIsRenamed)
{
    addNamed({"Weg", "Weg", "Weg (02)", "Weg (2)", "Weg (2)", "Weg (9)"});
    EXPECT_EQ(registry.getObject(4)->getName(), "Weg (2) (1)");
    registry.getObject(5)->changeName("Steig");
    EXPECT_EQ(registry.makeUniqueName("Steig"), "Steig (1)");
    delete registry.removeObjectByName("Weg (2)");
    EXPECT_EQ(registry.makeUniqueName("Weg"), "Weg (3)");
    stack.undo();
    EXPECT_EQ(registry.makeUniqueName("Weg"), "Weg (10)");
    EXPECT_EQ(registry.makeUniqueName("Steig"), "Steig");
    static_cast<POI *>(registry.getObject(0))->setDrawType(POI::Marker2D);
    EXPECT_EQ(registry.makeUniqueName("Weg"), "Weg");
    EXPECT_EQ(registry.makeUniqueName("Markierung"), "Markierung (1)");
}

TEST_F(GeoObjectManagerTest, objectsOfOneMillisecondGetIdentifiersOfTheirOwn)
{
    const Path model;
    QSet<GvGUID> ids;
    for (int i = 0; i < 1000; ++i)
        ids << add(new Path(model)).getId();
    EXPECT_EQ(ids.size(), 1000);
}

TEST_F(GeoObjectManagerTest, namesAndIdentifiersThatFallTogetherInAHashTableTakeNoLonger)
{
    constexpr int count = 40'000;
    const QStringList names = textsOfEqualHash(count);
    QElapsedTimer time;
    time.start();
    for (int i = 0; i < count; ++i) {
        auto *sign = new POI(POI::None2D, POI::None3D);
        sign->setId(GvGUID(i) << 32 | GvGUID(i) << 1);
        registry.addObject(sign, names[i]);
    }
    EXPECT_LT(time.elapsed(), 2000);
    EXPECT_EQ(registry.makeUniqueName(names[7]), names[7] + " (1)");
}

TEST_F(GeoObjectManagerTest, aNameHasAThousandLettersAtMost)
{
    addNamed({QString(1'000'000, 'x'), QString(2'000'000, 'x')});
    EXPECT_EQ(registry.getObject(0)->getName(), QString(1000, 'x'));
    EXPECT_EQ(registry.getObject(1)->getName(), QString(1000, 'x') + " (1)");
}

TEST_F(GeoObjectManagerTest, prioritiesFollowTheList)
{
    addNamed({"a", "b", "c", "d", "e"});
    registry.clearModified();
    registry.moveObjectTo(registry.getObject(4), registry.getObject(1));
    EXPECT_TRUE(registry.isModified()) << "the order is part of the project";
    EXPECT_EQ(names(), "a, e, b, c, d");
    registry.moveObjectTo(registry.getObject(0), registry.getObject(2));
    registry.swapObjects(registry.getObject(0), registry.getObject(4));
    EXPECT_EQ(names(), "d, b, a, c, e");
    registry.insertObject(registry.removeObjectByName("b"), 3);
    EXPECT_EQ(names(), "d, a, c, b, e");
}

TEST_F(GeoObjectManagerTest, aProjectComesBackAsItWasSavedAndUnmodified)
{
    addTour();
    ASSERT_TRUE(project.saveProjectAs(file));
    const QString saved = project.toXmlString();
    EXPECT_TRUE(saved.contains("<ScaleFac>2.0000000000<"));
    EXPECT_EQ(saved.count("<Pulse>131.5000000000<"), 1);
    project.closeProject();

    ASSERT_TRUE(project.openProject(file));
    EXPECT_EQ(project.toXmlString(), saved);
    PolyPath notInTheProject;
    EXPECT_FALSE(project.isModified());
    registry.getObject(1)->changeName("Anstieg");
    EXPECT_TRUE(project.isModified());

    ASSERT_TRUE(project.importProject(file));
    EXPECT_EQ(names(), "Markierung, Anstieg, Markierung (1), Linie");
    EXPECT_NE(registry.getObject(0)->getId(), registry.getObject(2)->getId());
}

TEST_F(GeoObjectManagerTest, aDamagedProjectAddsNothing)
{
    const struct
    {
        const char *fault, *sound, *damaged;
    } cases[] = {
        {"unknown type", "<GeoObjectType>1", "<GeoObjectType>2"},
        {"unknown kind of line", "<PathDrawType>5", "<PathDrawType>7"},
        {"a point is missing", "Point_1", "Point_2"},
        {"an object is missing", "GvGeoObject_1", "GvGeoObject_2"},
        {"a position is no number", "<GeoPosition ", "<GeoPosition X='nan' Y='1'/><Other "},
        {"a sign's position has a comma", "<GeoPosition ", "<GeoPosition X='8,2' Y='1'/><Other "},
        {"a point's position has a comma", "<Point_1>", "<Point_1><GeoPosition X='8' Y='1,5'/>"},
        {"half a position", "<Point_1>", "<Point_1><GeoPosition X='8'/>"},
        {"the objects' count is no number", "<GvGeoObjects>", "<GvGeoObjects><count>2x</count>"},
        {"the objects' count is negative", "<GvGeoObjects>", "<GvGeoObjects><count>-2</count>"},
        {"the points' count is empty", "<PathPoints>", "<PathPoints><count/>"},
        {"the points' count is negative", "<PathPoints>", "<PathPoints><count>-1</count>"},
        {"no kind of sign", "DrawType3D", "Other"},
        {"unknown symbol", "<MarkerType>3", "<MarkerType>99"},
    };
    addTour();
    const QByteArray text = project.toXmlString().toLatin1();
    for (const auto &c : cases) {
        SCOPED_TRACE(c.fault);
        ASSERT_TRUE(writeFile(file, QByteArray(text).replace(c.sound, c.damaged)));
        EXPECT_FALSE(project.importProject(file));
        EXPECT_EQ(names(), "Markierung, Linie");
    }
    ASSERT_TRUE(writeFile(file, QByteArray(text).replace("GeoPosition", "Other")));
    EXPECT_TRUE(project.importProject(file)) << "what is missing has a default";
}

TEST_F(GeoObjectManagerTest, aSignKeepsItsPointerAndThePictureThatIsOutOfReach)
{
    const QString picture = dir.filePath("stick/Gipfel.jpg");
    add(new POI(POI::Picture2D, POI::Picture3D)).setPictureFileName(picture);
    EXPECT_FALSE(project.toXmlString().contains("ArrowType"));
    const auto sign = [&] { return static_cast<POI *>(registry.getObject(0)); };
    for (const int pointer : {0, 1, 2}) {
        sign()->set3DArrowType(pointer);
        ASSERT_TRUE(project.saveProjectAs(file));
        project.closeProject();
        ASSERT_TRUE(project.openProject(file));
        EXPECT_EQ(sign()->get3DArrowType(), pointer);
    }
    EXPECT_EQ(sign()->getPictureFile(Which::Only2D), picture);
    EXPECT_EQ(sign()->getPictureFile(Which::Only3D), picture);
}

TEST_F(GeoObjectManagerTest, aGuestIsNeitherStoredNorAChangeOfTheProject)
{
    struct Guest : POI
    {
        bool isGuest() const override { return true; }
    };
    POI &sign = add(new POI);
    registry.clearModified();
    const QString stored = project.toXmlString();
    POI &guest = add(new Guest);
    guest.setModified(true);
    EXPECT_FALSE(registry.isModified());
    EXPECT_EQ(project.toXmlString(), stored);
    sign.setModified(true);
    delete registry.removeObject(&guest);
    EXPECT_TRUE(registry.isModified()) << "by the sign";
}

TEST_F(GeoObjectManagerTest, aMovedProjectFindsTheFilesThatMovedWithIt)
{
    const struct
    {
        const char *file, *foundAt;
    } cases[] = {
        {"alt/Gipfel.jpg", "neu/Gipfel.jpg"},
        {"alt/Bilder/See.jpg", "neu/Bilder/See.jpg"},
        {"alt/ Rast ", "neu/ Rast "},
        {"alt/Bilder", "neu/Bilder"},
        {"alt", "neu"},
        {"alt/nie gefunden.jpg", "alt/nie gefunden.jpg"},
        {"alt 2/Hof.jpg", "alt 2/Hof.jpg"},
    };
    const Folder folder;
    const auto findFiles = [&](const QString &openedAs) {
        ASSERT_TRUE(project.openProject(folder / openedAs));
        for (std::size_t i = 0; i < std::size(cases); ++i) {
            EXPECT_EQ(registry.getObject(int(i))->getLink(), folder / cases[i].foundAt);
            EXPECT_EQ(static_cast<POI *>(registry.getObject(int(i)))->getPictureFile(Which::Only3D),
                      folder / cases[i].foundAt);
        }
        project.closeProject();
    };
    for (const char *name : {"alt/Gipfel.jpg", "alt/Bilder/See.jpg", "alt/ Rast ", "alt 2/Hof.jpg"})
        folder.write(name, "Bild");
    for (const auto &c : cases) {
        POI &sign = add(new POI(POI::Picture2D, POI::Picture3D));
        sign.setPictureFileName(folder / c.file);
        sign.setLink(folder / c.file);
    }
    ASSERT_TRUE(QFile::link(folder / "alt/Tour.lft", folder / "Tour.lft"));
    ASSERT_TRUE(project.saveProjectAs(folder / "Tour.lft")) << "by way of a link";
    project.closeProject();

    ASSERT_TRUE(QDir().rename(folder / "alt", folder / "neu"));
    findFiles("neu/Tour.lft");
    QFile::remove(folder / "Tour.lft");
    ASSERT_TRUE(QFile::link(folder / "neu/Tour.lft", folder / "Tour.lft"));
    findFiles("Tour.lft");

    ASSERT_TRUE(project.openProject(folder / "neu/Tour.lft"));
    ASSERT_TRUE(project.saveProject());
    project.closeProject();
    QDir().mkpath(folder / "Kopie");
    ASSERT_TRUE(QFile::copy(folder / "neu/Tour.lft", folder / "Kopie/Tour.lft"));
    ASSERT_TRUE(project.openProject(folder / "Kopie/Tour.lft"));
    EXPECT_EQ(registry.getObject(0)->getLink(), folder / "neu/Gipfel.jpg") << "it went alone";
}
