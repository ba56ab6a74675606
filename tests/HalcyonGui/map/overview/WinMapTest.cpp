/*
 * Follows survey pictures from their description files on disk to the pages and marks on the
 * screen. The fixture writes pictures and descriptions to the folder OD, and a WinMap makes its
 * pages from them when it is built, so describe has to come before the panel. Clicks on a picture
 * are traced to the 2D view, and the positions of both views back to marks on the picture. The
 * mask test needs no window and calls loadSurveyPicture with files of its own.
 */
#include "HalcyonGui/map/overview/WinMap.h"

#include "HalcyonGui/map/Win2D.h"
#include "core/CoordManager.h"
#include "engine/DispOpenGL.h"
#include "mapdata/blobVolume.h"
#include "platform/WriteFile.h"
#include "tests/support/Events.h"
#include "tests/support/Panel.h"
#include "tests/support/map/MainWindow.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QBuffer>
#include <QDir>
#include <QSignalSpy>
#include <gtest/gtest.h>

namespace {

struct WinMapTest : testing::Test, MainWindow
{
    const BBox2D area = installation.box(0);

    /// A white picture of the data set.
    void describe(const QString &name, int kind, int size = 256)
    {
        QImage picture(256, 256, QImage::Format_RGB32);
        picture.fill(Qt::white);
        const QByteArray text =
            QString::asprintf(
                "Bild.f3d\r\n0\r\n%.0f.9\r\n%.0f\r\n%.0f\r\n%.0f\r\n%d\r\n256\r\n%d\r\n",
                area.min.x, area.max.y, area.max.x, area.min.y, size, kind)
                .toUtf8();
        // ASSERT_TRUE leaves only describe, not the test that called it.
        ASSERT_TRUE(QDir().mkpath("OD") && picture.save("OD/bild.f3d", "PNG")
                    && writeFile("OD/" + name, text));
    }
};

} // namespace

TEST_F(WinMapTest, hasAPageForEachKindOfPicture)
{
    const auto pages = [] {
        const WinMap panel;
        const auto *tabs = panel.findChild<QTabWidget *>();
        QStringList titles;
        for (int i = 0; i < tabs->count(); ++i)
            titles << tabs->tabText(i);
        return titles.join(' ').toStdString();
    };
    EXPECT_EQ(pages(), "Relief");
    describe("roads.txt", 2);
    // With a size of 0 the description must give no page, so kind 1 adds no title below.
    describe("without size.txt", 1, 0);
    EXPECT_EQ(pages(), "Relief Straßen");
}

TEST_F(WinMapTest, aClickTakesThe2DViewThereAndBothViewsAreMarked)
{
    describe("relief.txt", 0);
    WinMap panel;
    auto &map = Panel{panel}.get<SurveyMap>("lblRelief");
    const QSignalSpy flights(&map, &SurveyMap::sigFlyToCoordiantes);
    Input::click(&map, {5, 5}); // no picture yet
    panel.show();
    deliverEvents();
    Input::mouse(&map, QEvent::MouseMove, {5, 5});
    EXPECT_EQ(flights.size(), 0);

    g_view2D->moveCamera({area.min.x, area.min.y, 640});
    // Closed first, so that the click has to bring the view back.
    window.getWin2D()->slotClose();
    Input::drag(&map, {0, 256}, {192, 64});
    EXPECT_TRUE(window.getWin2D()->isVisible());
    ASSERT_EQ(flights.size(), 2);
    EXPECT_EQ(flights[0], QVariantList({int(area.min.x), int(area.min.y)}));
    // The picture shows 8192 units in 256 pixels, or 32 a pixel. The drag ends 192 pixels from the
    // left and from the bottom, and 192 * 32 = 6144.
    EXPECT_EQ(g_view2D->getCameraPosition(), V3D(area.min.x + 6144, area.min.y + 6144, 640));

    CoordManager::instance()->setOrigin(area.min.x, area.min.y);
    Camera camera = *g_display3D->getCamera();
    // 2048 / 32 puts the eye 64 pixels from the left and from the bottom, at (64, 192) in the
    // picture. Looking west, it may colour only pixels with x below 64.
    camera.setLookAt({2048, 2048, 900}, {0, 2048, 0}, {0, 0, 1}); // to the west
    panel.slotCameraChanged(camera);
    const QImage picture = map.grab().toImage();
    EXPECT_EQ(picture.pixelColor(192, 64 - 21), Qt::red);
    int west = 0, east = 0;
    for (int y = 140; y < 245; ++y) {
        for (int x = 10; x < 120; ++x)
            (x < 64 ? west : east) += picture.pixelColor(x, y) == QColor(254, 96, 2);
    }
    EXPECT_GT(west, 20);
    EXPECT_EQ(east, 0);
}

TEST(SurveyMapDataTest, tintsWhereTheMasksOfTheProductsAddUpTo255)
{
    const QTemporaryDir dir;
    blobVolume masks(dir.filePath("masks").toStdString(), blobVolume::Create, 0);
    const auto addMask = [&](const char *name, std::vector<uchar> row) {
        QBuffer png;
        // The row length is passed because QImage otherwise expects rows padded to four bytes.
        QImage(row.data(), int(row.size()), 1, int(row.size()), QImage::Format_Grayscale8)
            .save(&png, "PNG");
        masks.writeEntry(name, png.data().constData(), png.data().size(), false, false);
    };
    addMask("A.png", {200, 254, 0});
    addMask("B.png", {200, 0, 0});
    addMask("Wide.png", {255, 255, 255, 255});
    addMask("NotInstalled.png", {255, 255, 255});
    masks.close();
    QImage grey(3, 1, QImage::Format_RGB32);
    grey.fill(qRgb(100, 100, 100));
    grey.save(dir.filePath("p.png"));

    SurveyMapData record;
    record.name = "p.png";
    record.maskContainer = "masks";
    record.tintRed = 1;
    record.tintAlpha = 0.5;
    // One mask counts for each product: A.png without NotInstalled.png, and B.png because there is
    // no Key.png. Wide.png does not fit the width of the picture and must not count.
    const QImage picture = loadSurveyPicture(
        dir.path(), record, {{"Wide"}, {"A", "NotInstalled"}, {"Missing"}, {"Key", "B"}});
    // 200 + 200 reaches 255, so half of the tint is mixed in: red (100 + 255) / 2 gives 177, green
    // and blue 100 / 2 = 50. The next pixel has 254 + 0 and stays grey.
    EXPECT_EQ(picture.pixel(0, 0), qRgb(177, 50, 50));
    EXPECT_EQ(picture.pixel(1, 0), grey.pixel(1, 0));
    EXPECT_EQ(picture.pixel(2, 0), grey.pixel(2, 0));
}
