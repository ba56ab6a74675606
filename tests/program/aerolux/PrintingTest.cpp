/*
 * Prints maps, terrain, strips and posters into a PDF and measures the result. A magenta line or
 * sign of known size is put near the first town, the print command is given through its panel, and
 * the pages are read back as pictures and text. Lengths on paper are checked against the scale
 * printed on the page, and pictures against what the views show or MapPictures draws. Each test
 * begins at the town and ends with an empty registry, but the printer and the windows are shared,
 * so copy counts and open panels have to be watched.
 */
#include "tests/support/map/Printing.h"
#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/VersionControl.h"
#include "mapdata/features/FeatureManager.h"
#include "platform/WriteFile.h"
#include "sample/landscape/Landscape.h"
#include "tests/support/Panel.h"
#include "tests/support/Screen.h"
#include "tests/support/map/MapObjects.h"
#include "views/WAerolux.h"
#include "views/printing/MapSheet.h"
#include "views/printing/PagePictures.h"
#include "views/printing/WPrintPath.h"
#include "views/printing/WPrintPoster.h"
#include "views/printing/WPrinter.h"

#include <QLabel>
#include <QPainter>
#include <QRegularExpression>
#include <QTest>
#include <QTimer>

namespace {

// Waits until two pictures taken one after the other are equal and nothing asks to be redrawn.
template <typename View>
QImage finalPicture(View *view)
{
    QImage picture;
    const auto isFinal = [&] {
        // Keeps the picture of the round before. In the first round that is a null image, so at
        // least two rounds are needed.
        const QImage last = std::exchange(picture, view->grabFramebuffer());
        QTest::qWait(1000); // streets and their names come last
        return !view->needsRedraw() && !FeatureManager::instance()->needsRedraw()
               && picture == last;
    };
    EXPECT_TRUE(QTest::qWaitFor(isFinal, 60000));
    return picture;
}

/// Of the brightness, in 1 / 255.
double meanDifference(const QImage &a, const QImage &b)
{
    // The sizes must agree, since the second picture is read at the places of the first.
    double sum = 0;
    for (int y = 0; y < a.height(); ++y) {
        for (int x = 0; x < a.width(); ++x)
            sum += std::abs(qGray(a.pixel(x, y)) - qGray(b.pixel(x, y)));
    }
    return sum / (a.width() * a.height());
}

/// Tells whether two pictures show the same, whatever their resolution.
double roughDifference(const QImage &a, const QImage &b)
{
    // At 40 x 40 the resolution and fine lines no longer count, only how light and dark are
    // spread.
    const auto small = [](const QImage &picture) {
        return picture.scaled(40, 40, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    };
    return meanDifference(small(a), small(b));
}

/// The rectangle around the test's line on a page of pdfPages(), in millimetres.
QRectF findLine(const QImage &page)
{
    // Begins as a null rectangle, which vanishes in the first union; a page without magenta
    // therefore gives an empty result.
    QRect found;
    for (int y = 0; y < page.height(); ++y) {
        for (int x = 0; x < page.width(); ++x) {
            if (isMagenta(page.pixel(x, y)))
                found |= QRect(x, y, 1, 1);
        }
    }
    // A pixel is 0.2 millimetres: a line over 200 pixels is 40 wide.
    return QTransform::fromScale(0.2, 0.2).mapRect(QRectF(found));
}

} // namespace

struct PrintingTest : testing::Test, MapObjects
{
    // The members are initialised before this body runs, so the town is known here.
    PrintingTest() { showPointIn2D(town); }
    ~PrintingTest() override { registry.removeAll(); }

    /// Magenta; the places are metres from the town.
    void addLine(const std::vector<V2D> &places)
    {
        auto *line = new Path(Path::Line);
        for (const V2D &place : places) {
            PathPoint point;
            point.setPosition(town + place);
            line->appendPoint(point);
        }
        // The colour that findLine() looks for.
        line->setPathColor(Which::Both, {1, 0, 1});
        add(line, "Runde");
    }
    void print(QAction *action, QWidget *panel)
    {
        action->trigger();
        ASSERT_TRUE(panel->isVisible());
        // The answer to the print dialog must be ready before the click that opens it.
        expectPrintDialog(pdf);
        Panel{*panel}.click("printButton");
    }
    std::vector<QImage> printedPictures() const { return picturesFrom("pdfimages", {pdf}); }
    double millimetresPerKilometre() const
    {
        const auto scale = QRegularExpression("Maßstab 1 : ([\\d.]+)").match(pdfText(pdf));
        // The points separate thousands and are removed: "25.000" gives 1000000 / 25000 = 40
        // millimetres. A page without a scale would make the divisor 0, so this is for 2D maps
        // only.
        return 1e6 / scale.captured(1).remove('.').toDouble();
    }

    const P2D town = g_view2D->getMapBox().min + V2D(Landscape::instance().settlements[0].centre);
    Win2D &map = *g_mainWindow->getWin2D();
    // Stands before the file name, because members are initialised in this order and the name
    // needs the folder.
    QTemporaryDir dir;
    QString pdf = dir.filePath("Karte.pdf");
};

TEST_F(PrintingTest, aKilometreOnPaperIsAsLongAsTheScaleSays)
{
    // A closed square with sides of one kilometre around the town.
    addLine({{-500, -500}, {500, -500}, {500, 500}, {-500, 500}, {-500, -500}});
    list.selectAll(false);
    for (const auto orientation : {QPageLayout::Landscape, QPageLayout::Portrait}) {
        WPrinter::getPrinter()->setPageOrientation(orientation);
        // Set in each round, since printing puts it back to 1. The PDF still has a single page.
        WPrinter::getPrinter()->setCopyCount(2);
        print(map.APrint, g_winPrinter);
        const std::vector<QImage> pages = pdfPages(pdf);
        ASSERT_EQ(pages.size(), 1u);
        const double kilometre = millimetresPerKilometre(), lineWidth = 1.6;
        const QRectF square = findLine(pages[0]);
        // The rectangle reaches to the outer edges of the line, half a width on each side. At 40
        // millimetres to the kilometre it measures 41.6.
        EXPECT_NEAR(square.width() - lineWidth, kilometre, kilometre / 100);
        EXPECT_NEAR(square.height() - lineWidth, kilometre, kilometre / 100);
        // Five pixels to the millimetre, halved for the middle, make a tenth of the width.
        EXPECT_NEAR(square.center().x(), pages[0].width() / 10., 0.5) << "in the middle";
    }
    const QString name = VersionControl::instance()->get2DDataSetName();
    EXPECT_TRUE(pdfText(pdf).contains(name));
    EXPECT_TRUE(runTool("pdfinfo", {pdf}).simplified().startsWith("Title: " + name.toUtf8()));
    EXPECT_EQ(WPrinter::getPrinter()->copyCount(), 1) << "two of this map, not of the next";
    EXPECT_FALSE(g_winPrinter->isVisible());
}

TEST_F(PrintingTest, aPageHasTheStreetsAndNamesOfAPlaceThatTheViewHasNotShown)
{
    // The second settlement, while the view stands at the first, so its data have to be fetched
    // for the drawing itself.
    const MapSheet sheet{g_view2D->getMapBox().min
                             + V2D(Landscape::instance().settlements[1].centre),
                         5000,
                         {600, 600}};
    const auto drawWith = [&](std::uint32_t layers) {
        // All bits set show every layer, 0 shows none.
        FeatureManager::instance()->setFlags(layers);
        return MapPictures(*g_view2D).draw(sheet, {{}, sheet.pixels});
    };
    const QImage first = drawWith(~0u);
    // Proves that there is something to draw; otherwise two empty maps would pass the next check.
    EXPECT_GT(meanDifference(first, drawWith(0)), 1);
    EXPECT_EQ(first, drawWith(~0u)) << "nothing came late";
}

TEST_F(PrintingTest, theTerrainIsPrintedAsSeenInTheResolutionOfThePaper)
{
    const QImage shown = finalPicture(g_view3D);
    print(g_mainWindow->getWin3D()->APrint, g_winPrinter);
    const QImage printed = printedPictures().at(0);
    EXPECT_GT(std::max(printed.width(), printed.height()), 1200); // whatever the window's size
    // The paper has another resolution than the window, so only the rough picture can be compared.
    EXPECT_LT(roughDifference(printed, shown), 4);
    // In a perspective view no single scale holds for the whole picture.
    EXPECT_FALSE(pdfText(pdf).contains("Maßstab"));
}

TEST_F(PrintingTest, thePreviewFollowsAnEditAndThenRests)
{
    const QLabel &preview = Panel{*g_winPrinter}.get<QLabel>("preview");
    const auto shown = [&] { return preview.pixmap(Qt::ReturnByValue); };
    for (QAction *action : {map.APrint, g_mainWindow->getWin3D()->APrint}) {
        auto *sign = new POI(POI::Text2D, POI::Text3D);
        sign->setGridPosition(town);
        sign->setFrameColor(Which::Both, {1, 0, 1});
        add(sign, "Rast");
        // Brings the sign into the 3D view as well, which the second round prints.
        manager.editFocus3DAction->trigger();
        action->trigger();
        EXPECT_GT(shareOf(shown().toImage(), isMagenta), 0);

        manager.editDeleteObjectAction->trigger();
        EXPECT_TRUE(QTest::qWaitFor(
            [&] {
                // Both must have lost the sign: the picture held by the label and what is really
                // on the screen.
                return shareOf(onScreen(preview), isMagenta) == 0
                       && shareOf(shown().toImage(), isMagenta) == 0;
            },
            30000));
        // The key changes with each new picture. If it is the same after the wait, the preview
        // does not draw itself again and again.
        const qint64 drawn = shown().cacheKey();
        QTest::qWait(1500);
        EXPECT_EQ(shown().cacheKey(), drawn);
        g_winPrinter->close();
    }
}

TEST_F(PrintingTest, stripsShowTheWholeLine)
{
    // Without a line, and then with a line of one point, a message must come instead of the panel.
    Dialogs::expectMessage("Linienobjekt aus");
    map.APrintLine->trigger();
    addLine({{0, 0}});
    Dialogs::expectMessage("Das Linienobjekt enthält weniger als 2 Punkte.");
    map.APrintLine->trigger();
    EXPECT_FALSE(g_winPrintPath->isVisible());

    registry.removeAll();
    addLine({{0, 0}, {0, 300}});
    map.APrintLine->trigger();
    g_winPrintPath->hide(); // as all windows are during a training
    QTest::qWait(1000);
    g_winPrintPath->show();
    // Made ten times as long while the panel is open, after it has been hidden and shown: it must
    // still follow the line.
    static_cast<Path *>(registry.getObject(0))->setPointPosition(1, town + V2D(0, 3000));
    const QLabel &summary = Panel{*g_winPrintPath}.get<QLabel>("summary");
    EXPECT_TRUE(QTest::qWaitFor([&] { return summary.text().contains("3 Seiten"); }));
    expectPrintDialog(pdf);
    Panel{*g_winPrintPath}.click("printButton");
    const std::vector<QImage> pages = pdfPages(pdf);
    ASSERT_EQ(pages.size(), 3u);
    const double kilometre = millimetresPerKilometre();
    EXPECT_GT(findLine(pages[0]).height(), 1.4 * kilometre);
    // The line crosses the middle page from edge to edge, which makes 1.5 kilometres exact to 1
    // percent. The outer pages hold its ends, so only a least length is asked there.
    EXPECT_NEAR(findLine(pages[1]).height(), 1.5 * kilometre, 0.015 * kilometre);
    EXPECT_GT(findLine(pages[2]).height(), 0.3 * kilometre);
    EXPECT_TRUE(pdfText(pdf).contains("Seite 3 von 3"));
}

TEST_F(PrintingTest, thePagesOfAPosterFitTogetherAndHaveOneScaleBar)
{
    addLine({{-900, -700}, {0, 0}, {900, 300}});
    const auto printPoster = [&](bool withScaleBar) {
        // The action is first set to the opposite, so the click in the panel has to turn it round.
        // This shows that the two are coupled.
        map.AScaleBar->setChecked(!withScaleBar);
        map.APrintPoster->trigger();
        Panel{*g_winPrintPoster}.click("scaleBar");
        EXPECT_EQ(map.AScaleBar->isChecked(), withScaleBar);
        print(map.APrintPoster, g_winPrintPoster);
        // Read at once, because the next poster is written to the same file.
        return printedPictures();
    };
    const std::vector<QImage> plain = printPoster(false), pages = printPoster(true);
    ASSERT_EQ(pages.size(), 4u);

    const QSize page = pages[0].size();
    QImage glued(page * 2, QImage::Format_RGB32);
    for (int i = 0; i < 4; ++i) {
        // Page 3, for example, goes to column 3 % 2 = 1 and row 3 / 2 = 1, the lower right.
        QPainter(&glued).drawImage(i % 2 * page.width(), i / 2 * page.height(), pages[i]);
        // Only page 2, at the lower left, may differ between the two prints.
        EXPECT_EQ(pages[i] != plain.at(i), i == 2) << "the scale bar on page " << i;
    }
    const MapSheet sheet = MapSheet::filling(g_view2D->getClippingArea(), glued.size());
    const QImage whole = MapPictures(*g_view2D).draw(sheet, glued.rect());
    // The seams are compared alone, in strips 4 pixels wide, since a fault there would be lost in
    // the mean of the whole sheet.
    for (const QRect &part : {QRect(page.width() - 2, 0, 4, glued.height()),
                              QRect(0, page.height() - 2, glued.width(), 4), glued.rect()})
        EXPECT_LT(meanDifference(glued.copy(part), whole.copy(part)), 0.2);
}

TEST_F(PrintingTest, aPrintThatIsCancelledOrFailsChangesNothing)
{
    const QImage before = finalPicture(g_view2D);
    // Five bytes that stand for an earlier print; their size shows later that the file was left
    // alone.
    ASSERT_TRUE(writeFile(pdf, "older"));
    QTimer user;
    QObject::connect(&user, &QTimer::timeout, [] {
        auto *progress = g_winPrintPoster->findChild<QProgressDialog *>();
        // There is no progress dialog at first, so the timer keeps asking. At 2 the poster of four
        // pages is under way but not done.
        if (progress && progress->value() == 2)
            progress->cancel();
    });
    user.start(0);
    print(map.APrintPoster, g_winPrintPoster);
    // Otherwise it would cancel the next print too.
    user.stop();
    EXPECT_EQ(QFileInfo(pdf).size(), 5);
    EXPECT_FALSE(printSuspended);
    EXPECT_LT(meanDifference(finalPicture(g_view2D), before), 0.1);

    WPrinter::getPrinter()->setCopyCount(2);
    // The folder does not exist, so the file cannot be written.
    expectPrintDialog(dir.filePath("missing/Karte.pdf"));
    Dialogs::expectMessage("Datei konnte nicht gespeichert werden!");
    Panel{*g_winPrintPoster}.click("printButton");
    EXPECT_TRUE(g_winPrintPoster->isVisible()) << "for another try";
    // The settings stay for another try after a failure and go back to one copy when the panel is
    // closed.
    EXPECT_EQ(WPrinter::getPrinter()->copyCount(), 2);
    EXPECT_FALSE(printSuspended);
    EXPECT_LT(meanDifference(finalPicture(g_view2D), before), 0.1);
    g_winPrintPoster->close();
    EXPECT_EQ(WPrinter::getPrinter()->copyCount(), 1);
}
