/*
 * Sends a recorded track through the program's imports and exports and compares what comes back
 * with what went out. The objects imported by the first test stay in the registry for the
 * following ones, so the tests need their order and cannot be run singly. Each export or import is
 * a menu action whose file name and questions are answered in advance. An import puts its line at
 * the end of the registry, which is why track() means the newest line.
 */
#include "core/ProjectManager.h"
#include "engine/DispOpenGL.h"
#include "tests/program/aerolux/Pictures.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Folder.h"
#include "tests/support/OutsideTools.h"
#include "tests/support/map/MapObjects.h"
#include "views/WAerolux.h"

#include <QInputDialog>

// One story: each test goes on where the one before has ended.

struct ExchangeTest : testing::Test, MapObjects
{
    // The framework makes a new fixture for each test, so the folder is not shared between them as
    // the map objects are.
    Folder folder;

    /// The track of the sample's GPX file comes after its waypoints.
    Path &track() const { return dynamic_cast<Path &>(*registry.getObjects().back()); }
};

TEST_F(ExchangeTest, theTrackOfAWatchIsSeenInBothViews)
{
    // Both views are taken before the import, to have something to count the changed pixels
    // against.
    const QImage bare2D = finalPicture(g_view2D), bare3D = finalPicture(g_view3D);
    Dialogs::expectFile("Wanderung.gpx");
    manager.fileImport_GPX__Datei_Action->trigger();
    // The list runs opposite to the registry: the track is last there and first here. The star
    // marks the selected row.
    ASSERT_EQ(rows(), "*Wanderung am Morgen Ziel Start");
    // Three objects arrive, but they are a single step in the history.
    EXPECT_EQ(history.count(), 1);
    EXPECT_EQ(std::to_string(track().getNumPoints()),
              xpath("Wanderung.gpx", "count(//*[name()='trkpt'])"));
    // The two waypoints are hidden, so that the changed pixels can only come from the track.
    for (int sign : {0, 1})
        registry.getObject(sign)->setVisible(false);
    EXPECT_GT(countChangedPixels(bare2D, finalPicture(g_view2D)), 300);
    EXPECT_GT(countChangedPixels(bare3D, finalPicture(g_view3D)), 100);
}

TEST_F(ExchangeTest, itComesBackFromEveryFormat)
{
    // Each row is one round trip; the tolerance is how far the last point may have moved after
    // writing and reading.
    const struct
    {
        const char *file;
        QAction *write, *read;
        double tolerance; ///< metres
    } formats[] = {
        {"a.gpx", manager.fileExport_GPX__Datei_Action, manager.fileImport_GPX__Datei_Action, 0.01},
        {"a.pth", manager.fileExportPTHFileAction, manager.fileImportPTHFileAction, 0.1},
        {"a.txt", manager.fileExportSimpleASCIIFileAction, manager.fileImportSimpleASCIIPathAction,
         0.01},
        {"a.ovl", manager.fileExportASCIIOVLFileAction, manager.fileImportASCIIOVLOverlayAction,
         0.1},
        {"a.crs", manager.fileExport_CRS_Datei_Action, manager.fileImport_CRS_Datei_Action, 8},
        {"a.log", manager.fileExport_Magellan_Track_Action,
         manager.fileImport_Magellan_Track_Action, 3},
    };
    // Noted before the loop, because after a read track() is the copy that was just imported and
    // no longer the line that was written.
    const int count = track().getNumPoints();
    const P2D end = track().getPoint(count - 1)->getPosition();
    for (const auto &format : formats) {
        SCOPED_TRACE(format.file);
        list.setSelected(list.findItem(&track()), true); // an undo leaves nothing selected
        for (QAction *command : {format.write, format.read}) {
            Dialogs::expectFile(folder / format.file);
            command->trigger();
        }
        // Three objects and the copy make four. The checks that follow would look at the old line
        // if nothing had been added.
        ASSERT_EQ(list.countItems(), 4);
        ASSERT_EQ(track().getNumPoints(), count);
        EXPECT_LT(distance(track().getPoint(count - 1)->getPosition(), end), format.tolerance);
        // Takes the copy away, so that the next format starts from the first line again and
        // rounding errors do not add up.
        history.undo();
        ASSERT_EQ(list.countItems(), 3);
    }
    // The heights are the map's; the watch has recorded the same ground.
    const QString height = "(//*[name()='ele'])[last()]";
    // The brackets in the XPath make last() pick the last height of the whole document, not the
    // last one within each point.
    EXPECT_NEAR(std::stod(xpath(folder / "a.gpx", height)),
                std::stod(xpath("Wanderung.gpx", height)), 5);

    list.setSelected(list.findItem(&track()), true);
    // The name is entered without an ending, and the file is then read as a.kml.
    Dialogs::expectFile(folder / "a");
    manager.fileExport_KLM_Datei_Action->trigger();
    // One line for each point and one more: 100 points give 101.
    EXPECT_EQ(QByteArray::fromStdString(babelTable("kml", folder / "a.kml", "-t")).count('\n'),
              count + 1);
}

TEST_F(ExchangeTest, aTourHasThePictureOfTheViewAndTheWayThroughIt)
{
    // The camera will look at the ground under the middle point of the track, so this point must
    // appear in the centre of the tour's picture.
    const P3D middle =
        g_view3D->getTerrainPoint(track().getPoint(track().getNumPoints() / 2)->getPosition());
    Camera camera = *g_display3D->getCamera();
    // As far back as it is high, so the view goes down at 45 degrees.
    camera.setLookAt(middle + V3D(0, -1500, 1500), middle, {0, 0, 1});
    g_view3D->applyCamera(camera);
    // The picture is not needed, only the waiting until the terrain has been drawn for the new
    // camera.
    finalPicture(g_view3D);
    // Answers the next input dialog only, so it is called again before each export.
    const auto type = [](const char *name) {
        Dialogs::expect<QInputDialog>([name](QInputDialog &dialog) {
            dialog.setTextValue(name);
            dialog.accept();
        });
    };
    list.setSelected(list.findItem(&track()), true);
    type("Runde");
    manager.fileExportVelmontAction->trigger();

    const QString stem = "../tours/ActionMap/Runde";
    const auto rowsOf = [&](const char *extension) {
        return readFile(stem + extension).value_or("").trimmed().split('\n');
    };
    // One sample every 10 metres and one for the start: 1234 metres give 123 + 1 = 124. The .FHP
    // file has about a tenth of them.
    const int samples = int(track().getLength() / 10) + 1;
    EXPECT_EQ(rowsOf(".OHP").size(), samples);
    EXPECT_NEAR(rowsOf(".FHP").size(), samples / 10, 1);
    ASSERT_EQ(rowsOf(".PM").size(), samples);
    const QImage picture(stem + ".jpg");
    ASSERT_EQ(picture.size(), QSize(525, 350));
    // More than the distance from the centre to a corner, 263 + 175 = 438, so a sample within the
    // picture replaces it.
    int nearest = 1000;
    for (const QByteArray &row : rowsOf(".PM")) {
        const QPoint pixel(row.split(' ')[0].toInt(), row.split(' ')[1].toInt());
        // Each row begins with the pixel of its sample. One of them must lie within 2 pixels of
        // (262, 175), the centre of 525 x 350, where the camera was pointed.
        nearest = std::min(nearest, (pixel - QPoint(262, 175)).manhattanLength());
    }
    EXPECT_LE(nearest, 2);

    // The tour exists by now, so the same name leads to a question, which is answered with No.
    type("Runde");
    Dialogs::expectMessage("überschreiben", QMessageBox::No);
    manager.fileExportVelmontAction->trigger();
    type("../Runde");
    Dialogs::expectMessage("Höhenprofildatei");
    manager.fileExportVelmontAction->trigger();
}

TEST_F(ExchangeTest, aTrackAroundTheWorldDoesNoHarm)
{
    const P2D here = track().getPoint(0)->getGeoPosition();
    QString points;
    // Jumps between the real place and far ones, among them a pole on the date line, so that the
    // line crosses the map again and again.
    for (const P2D &p : {here, P2D(-70, -33), here, {99, 0}, here, {180, 90}, {-171, 0}, here})
        points += QString(R"(<rtept lon="%1" lat="%2"/>)").arg(p.x).arg(p.y);
    const QString text = R"(<gpx><wpt lon="99" lat="0"/><rte>)" + points + "</rte></gpx>";
    Dialogs::expectFile(folder.write("far.gpx", text.toUtf8()));
    manager.fileImport_GPX__Datei_Action->trigger();
    // Points far outside the map are kept as well: four times here and four others.
    EXPECT_EQ(track().getNumPoints(), 8);
    finalPicture(g_view2D);
    finalPicture(g_view3D);
    // Asked after both pictures, since the lines are laid on the terrain while finalPicture()
    // waits.
    EXPECT_FALSE(track().needsDraping());
}

TEST_F(ExchangeTest, aPackedProjectOpensWithItsPhotoInAnotherFolder)
{
    Dialogs::expectFile("Beispiel.lft");
    // The tests before have left changes, which are given up here.
    Dialogs::expectMessage("speichern", QMessageBox::No);
    manager.loadProject_Action->trigger();
    const std::string before = rows();
    Dialogs::expectFile(folder / "tour");
    Dialogs::expect<QDialog>([](QDialog &filesThatGoIn) { filesThatGoIn.accept(); });
    manager.datei_Projekt_Container_packing_Action->trigger();
    EXPECT_FALSE(ProjectManager::instance()->isModified());

    Dialogs::expectFile(folder / "tour.lfz");
    Dialogs::expectMessage("gleich öffnen", QMessageBox::Yes);
    manager.datei_Projekt_Container_expand_Action->trigger();
    EXPECT_EQ(rows(), before);
    QStringList pictures;
    for (const GvGeoObject *object : registry.getObjects()) {
        // The cast is unchecked and relies on the object of this name being a POI.
        if (object->getName() == "Gipfelblick")
            pictures += static_cast<const POI *>(object)->getPictureFile(Which::Only3D);
    }
    // The photo must come from the folder unpacked beside the container. Stopping here also keeps
    // pictures[0] from being read in an empty list.
    ASSERT_EQ(pictures, QStringList(folder / "tour.lfz.data/Gipfelblick.jpg"));
    EXPECT_FALSE(QImage(pictures[0]).isNull());
}
