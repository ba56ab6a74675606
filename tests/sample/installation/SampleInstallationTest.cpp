/*
 * Writes complete sample installations into temporary folders and starts from them as the program
 * would. Each test writes a sample, calls enter() to make it the current installation and then
 * loads the version data, settings or maps through the program's own classes. The environment
 * variable, the current folder, the settings and the file manager belong to the whole process, so
 * what one step leaves in them is visible to the next. Other tests write a sample a second time or
 * move it, and check what has to survive and what has to change.
 */
#include "sample/installation/SampleInstallation.h"

#include "core/ConfigManager.h"
#include "core/VersionControl.h"
#include "resources/files/CFileManager.h"
#include "sample/landscape/Landscape.h"
#include "tests/support/Folder.h"
#include "tests/support/OutsideTools.h"

#include <gtest/gtest.h>

#include <QPixmap>
#include <QTemporaryDir>
#include <QTranslator>

struct SampleInstallationTest : testing::Test
{
    QTemporaryDir dir;
    QString before = QDir::currentPath();

    // The environment variable leads to the installation values, and the current folder makes
    // relative names such as "Aerolux.xml" resolve inside the sample. Both have to be set before
    // anything is loaded.
    void enter(const SampleInstallation &sample)
    {
        qputenv("AEROLUX_INSTALL_VALUES", sample.valuesFile().toUtf8());
        QDir::setCurrent(sample.programFolder());
    }
    // Runs before the temporary folder is removed, so the process does not stay in a folder that
    // is about to vanish, and later tests do not inherit the values of this sample.
    void TearDown() override
    {
        QDir::setCurrent(before);
        qunsetenv("AEROLUX_INSTALL_VALUES");
    }
};

TEST_F(SampleInstallationTest, everyEditionFindsWhatItsStartNeeds)
{
    for (const int number : editionNumbers()) {
        SCOPED_TRACE(number);
        SampleInstallation sample(dir.filePath(QString::number(number)), findEdition(number), 0);
        ASSERT_TRUE(sample.write()) << sample.failure().toStdString();
        enter(sample);

        VersionControl installation;
        ASSERT_TRUE(installation.load(false));
        EXPECT_EQ(installation.getEdition(), number);
        EXPECT_TRUE(installation.getInstalledProductsText(1031).endsWith("Musterland 1:25000"));

        ASSERT_EQ(installation.get2DDataSetCount(), 2);
        ASSERT_EQ(installation.get3DDataSetCount(), 2);
        const SampleRegion region(findEdition(number));
        // The coordinates and the folder below are those of the selected data set, so the choice
        // comes first.
        installation.setSelected2DDataSet(1);
        // A float holds whole numbers exactly up to 16777216, so whole map coordinates below that
        // can be compared without a tolerance.
        EXPECT_EQ(installation.getCoordLuX(), region.data.min.x) << "single precision holds it";
        EXPECT_EQ(installation.getCoordRoY(), region.data.max.y);
        EXPECT_EQ(installation.getBaseFolder2D(), sample.programFolder() + '/');
        EXPECT_EQ(installation.get3DDataSet(0)->configFileName, installation.getSceneConfigName());

        for (int i = 0; i < installation.getLanguageCount(); ++i) {
            const QString code = installation.getLanguage(i)->code;
            // An empty code stands for the language whose translation file has no suffix. Its
            // title picture does have one, "de".
            EXPECT_TRUE(
                QTranslator().load(code.isEmpty() ? "Aerolux.qm" : "Aerolux_" + code + ".qm"));
            EXPECT_FALSE(QPixmap("titel_" + (code.isEmpty() ? "de" : code) + ".f3d").isNull());
        }
    }
}

TEST_F(SampleInstallationTest, aMovedSampleNamesItsNewFolder)
{
    const QString tool = QCoreApplication::applicationDirPath() + "/../../tools/settle-sample";
    for (const int number : {6, 8}) { // with the map program alone, and as a host of the training
        SCOPED_TRACE(number);
        // Both names are full of characters that mean something in XML, in a shell or in a
        // replacement pattern, such as &, <, quotes, \1 and $&. The tool has to treat them as
        // plain text.
        const QString here = dir.filePath(QString("Jörg & <Mia> %1").arg(number));
        const QString there = dir.filePath(QString("neu & 'b' \\1 $& #%1").arg(number));
        SampleInstallation sample(here, findEdition(number), 0);
        // This one is never written. It only supplies the paths that the sample has after the
        // move.
        const SampleInstallation moved(there, findEdition(number), 0);
        // The operator runs the two in order and skips the rename if writing failed.
        ASSERT_TRUE(sample.write() && QDir().rename(here, there));
        runTool(tool, {there});

        enter(moved);
        VersionControl installation;
        ASSERT_TRUE(installation.load(false));
        EXPECT_EQ(installation.getBaseFolder2D(), moved.programFolder() + '/');
        ConfigManager *settings = ConfigManager::instance();
        ASSERT_TRUE(settings->load("Aerolux.xml", false));
        EXPECT_EQ(settings->projectDir, moved.programFolder() + "/Projekte");
        // "Mia" occurs only in the old folder's name, so finding it here would mean that an old
        // path was left behind.
        EXPECT_FALSE(readFile(moved.valuesFile())->contains("Mia"));
    }
}

TEST_F(SampleInstallationTest, theUsersSettingsSurviveANewSample)
{
    SampleInstallation sample(dir.path(), findEdition(6), 0);
    ASSERT_TRUE(sample.write());
    enter(sample);

    ConfigManager *settings = ConfigManager::instance();
    ASSERT_TRUE(settings->load("Aerolux_User.xml", false));
    EXPECT_EQ(settings->scaleZ, 100);
    EXPECT_EQ(settings->fieldOfView, 45);
    settings->scaleZ = 150;
    ASSERT_TRUE(settings->save("Aerolux_User.xml", false));

    ASSERT_TRUE(sample.write());
    EXPECT_EQ(settings->scaleZ, 150) << "writing leaves the running program's settings alone";
    // Spoils the value in memory, so that the 150 below can only come from the file.
    settings->scaleZ = 0;
    ASSERT_TRUE(settings->load("Aerolux_User.xml", false));
    EXPECT_EQ(settings->scaleZ, 150);
    // The general settings are a file of their own and still hold the value from the sample, so
    // the user's change went into the user file alone.
    ASSERT_TRUE(settings->load("Aerolux.xml", false));
    EXPECT_EQ(settings->scaleZ, 100);
}

TEST_F(SampleInstallationTest, aNewSampleLeavesTheUsersWorkAlone)
{
    const Folder folder;
    const QString training = "data/VELMONT/TrailMotion/", device = "device/Storage Card/RangerPND/";
    // Files that the sample writes itself and the user may then change. The existence check after
    // the first write makes sure of the former.
    const QStringList changed{"program/Aerolux_User.xml",      "program/Projekte/Beispiel.lft",
                              "program/Wanderung.gpx",         training + "velmont.xml",
                              training + "VelmontUsers.db",    training + "VelmontDemo.xml",
                              device + "Tracks/Abendrunde.gpx"};
    // Files that only the user creates, in folders that also belong to the sample.
    const QStringList added{"program/WindowLayout.xml",
                            "program/Projekte/Urlaub.lft",
                            "tours/Urlaub.tour",
                            "program/Pfade/Urlaub.gpx",
                            training + "UserCourses/1/Kurs.krs",
                            device + "Maps/Urlaub.blob"};
    SampleInstallation sample(folder.dir.path(), findEdition(4), 3);
    ASSERT_TRUE(sample.write());
    for (const QString &name : changed)
        ASSERT_TRUE(QFile::exists(folder / name)) << qPrintable(name);
    // Version.txt is overwritten as well, as the counterexample: it belongs to the sample alone,
    // so the second write must restore it while the others keep "mine".
    for (const QString &name : changed + added + QStringList("program/Version.txt"))
        folder.write(name, "mine");

    ASSERT_TRUE(sample.write()) << sample.failure().toStdString();
    for (const QString &name : changed + added)
        EXPECT_EQ(folder.read(name), "mine") << qPrintable(name);
    EXPECT_EQ(folder.read("program/Version.txt"), "Calvera\r\n") << "its own files are new";
}

TEST_F(SampleInstallationTest, theMapsAreFoundThroughTheRebuiltVolumeLists)
{
    // Peloria has a list for the heights too, and a grid of its own.
    SampleInstallation sample(dir.path(), findEdition(5), 4);
    ASSERT_TRUE(sample.write()) << sample.failure().toStdString();
    enter(sample);
    VersionControl installation;
    ASSERT_TRUE(installation.load(false));

    const SampleRegion region(findEdition(5));
    CFileManager &files = *CFileManager::instance();
    for (int i = 0; i < installation.get2DDataSetCount(); ++i) {
        installation.setSelected2DDataSet(i);
        const QString name = installation.getBaseFolder2D() + installation.getMapFile();
        SCOPED_TRACE(name.toStdString());
        const FileHandle map = files.openFile(name.toStdString());
        // The tile names below have one to four digits, which goes with a greatest depth of 3.
        EXPECT_EQ(files.getQtfMaxDepth(map), 3);
        EXPECT_TRUE(files.getQtfModelBox(map).contains(region.data.min));
        for (const char *tile : {"3", "23", "123", "0123", "3123"}) {
            ImageRegionRequest request;
            request.width = request.height = 256;
            request.tileName = tile;
            // get() waits until the read is done, so the result is final when it is checked.
            request.priority = ImageRegionRequest::required;
            EXPECT_TRUE(files.requestRegion(map, request).get().loaded) << tile;
        }
        files.deleteFile(map);
    }

    const FileHandle heights =
        files.openFile((installation.getBaseFolder3D() + region.heightFile).toStdString());
    HeightfieldFileRequest request;
    request.tileName = "123";
    request.wantNormals = false;
    request.priority = 1;
    const auto tile = files.requestTile(heights, request).get();
    ASSERT_TRUE(tile->valid);
    // Column 8 of row 4 is compared with the landscape at half its width and three quarters of its
    // height. The rows run against the landscape's y axis, so a quarter of the way down is three
    // quarters of the way up.
    EXPECT_NEAR(tile->heights.get(8, 4),
                Landscape::instance().height({Landscape::size / 2, Landscape::size * 3 / 4}), 0.01);
    EXPECT_EQ(tile->box.min.x, region.data.min.x);
    EXPECT_GT(tile->v, 1);
    files.deleteFile(heights);
}

TEST_F(SampleInstallationTest, aFailureIsNamed)
{
    // /proc takes no new folders, so writing stops at its first step, and failure() gives the name
    // of that step.
    SampleInstallation sample("/proc/sample", findEdition(6));
    EXPECT_FALSE(sample.write());
    EXPECT_EQ(sample.failure(), "folders");
}
