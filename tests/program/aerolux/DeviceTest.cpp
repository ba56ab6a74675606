/*
 * Drives the export of the 2D map through the WinPDA dialog and judges what arrives in the map
 * file. One test compares each exported tile with a picture that MapPicture draws of the same
 * ground; the other asks for a training during an export and then cancels it. The answers to a
 * dialog are registered before the command that opens it.
 */
#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "engine/MapPicture.h"
#include "engine/QuadTreeMediator.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "pdaexport/dialogs/ImageOf.h"
#include "pdaexport/dialogs/WinPDA.h"
#include "tests/support/Dialogs.h"
#include "tests/support/MobileMap.h"
#include "tests/support/Panel.h"

#include <QAction>
#include <QProgressDialog>
#include <QTimer>
#include <gtest/gtest.h>

namespace {

/// The mean of the differences in green.
double difference(const QImage &a, const QImage &b)
{
    double sum = 0;
    for (int y = 0; y < a.height(); ++y) {
        for (int x = 0; x < a.width(); ++x)
            sum += std::abs(qGreen(a.pixel(x, y)) - qGreen(b.pixel(x, y)));
    }
    // Takes its size from the first picture, which must not be empty; the second must be at least
    // as large.
    return sum / (a.width() * a.height());
}

} // namespace

TEST(DeviceTest, eachTileOfAnExportShowsItsOwnPieceOfTheMap)
{
    MapPicture &shown = *GeoObjectManager::instance()->terrain2D->getPicture();
    showPointIn2D(shown.getModelBox().min + V2D(7000, 8700));
    Dialogs::expect<WinPDA>([](WinPDA &dialog) { Panel{dialog}.click("Button_Export"); });
    Dialogs::expectMessage("Der Export war erfolgreich.");
    g_mainWindow->findChild<QAction *>("ATarn")->trigger();

    const MobileMap map("../device/Storage Card/RangerPND/Maps/NeueKarte.g2g");
    ASSERT_GE(std::min(map.columns, map.rows), 2);
    // One entry and four more for each tile: 2 columns and 3 rows give 25.
    ASSERT_EQ(map.entries.size(), 1 + 4 * map.columns * map.rows);
    BBox2D view;
    get2DViewArea(view);
    EXPECT_TRUE(map.box.contains(view.min + V2D(1, 1)) && map.box.contains(view.max));

    const V2D side(map.box.width() / map.columns, map.box.height() / map.rows);
    for (int i = 0; i < map.columns * map.rows; ++i) {
        const int column = i % map.columns, row = i / map.columns;
        // Rows count from the top but y grows upwards, so row 0 has its lower corner one side
        // below max.y.
        const P2D corner(map.box.min.x + column * side.x, map.box.max.y - (row + 1) * side.y);
        const auto piece = [&](const V2D &offset) {
            return imageOf(*shown.readArea({corner + offset, corner + offset + side}, 512, 512));
        };
        const QImage tile = map.tile(column, row);
        ASSERT_EQ(tile.size(), QSize(512, 512));
        const double own = difference(tile, piece({0, 0}));
        EXPECT_LT(own, 6) << i;
        // A tile must fit its own place better than places 4 units off in each direction, which a
        // small shift would reverse.
        for (const V2D &offset : {V2D(4, 0), V2D(-4, 0), V2D(0, 4), V2D(0, -4)})
            EXPECT_LT(own, difference(tile, piece(offset))) << i;
        // Level 3 has an eighth of the side, 512 / 8 = 64.
        const QImage halved = tile.scaled(64, 64, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        EXPECT_LT(difference(halved, map.tile(column, row, 3)), 8) << i;
    }
}

TEST(DeviceTest, noTrainingBeginsWhileAMapIsExported)
{
    QTimer training;
    // With an interval of 0 this runs at each turn of the event loop, and it stops itself so that
    // the slot is called once.
    QObject::connect(&training, &QTimer::timeout, [&] {
        if (auto *progress = g_mainWindow->findChild<QProgressDialog *>()) {
            training.stop();
            g_mainWindow->slotErgoStrideline();
            EXPECT_TRUE(g_mainWindow->isVisible() && progress->isVisible());
            progress->cancel();
        }
    });
    Dialogs::expect<WinPDA>([&](WinPDA &dialog) {
        training.start(0);
        Panel{dialog}.get<QLineEdit>("Edit_Name").setText("Abgebrochen");
        Panel{dialog}.click("Button_Export");
    });
    g_mainWindow->slotTarn();
    // A timer still running would mean that no progress dialog was ever met and nothing was
    // tested.
    EXPECT_FALSE(training.isActive());
}
