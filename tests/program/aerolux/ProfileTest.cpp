/*
 * Checks the profile window against the line it was opened for, reading its figures from labels
 * and its drawing from grabbed pictures and printed pages. The first test loads the project,
 * selects the line and opens the window that the later tests use. The last one deletes the line,
 * so nothing that needs the window can follow it.
 */
#include "HalcyonGui/profile/WinHeightProfile.h"
#include "tests/support/Folder.h"
#include "tests/support/Panel.h"
#include "tests/support/map/MapObjects.h"
#include "tests/support/map/Printing.h"
#include "views/printing/WPrinter.h"

#include <QLabel>
#include <QTest>

// One story: each test goes on where the one before has ended.

namespace {

/// Around the pixels that have about this colour.
QRect boundsOf(const QImage &picture, QRgb color)
{
    // An empty rectangle adds nothing to a union, so a picture without the colour gives a width of
    // 0.
    QRect bounds;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            const QRgb pixel = picture.pixel(x, y);
            // The differences of the channels are added up: for (255, 0, 255), a pixel (240, 20,
            // 235) is 15 + 20 + 20 = 55 away and still counts.
            if (std::abs(qRed(pixel) - qRed(color)) + std::abs(qGreen(pixel) - qGreen(color))
                    + std::abs(qBlue(pixel) - qBlue(color))
                < 60)
                bounds |= QRect(x, y, 1, 1);
        }
    }
    return bounds;
}

} // namespace

struct ProfileTest : testing::Test, MapObjects
{
    static WinHeightProfile &window()
    {
        return Panel{*g_mainWindow}.get<WinHeightProfile>("Hoehenprofil");
    }
    static QString text(const char *label) { return Panel{window()}.get<QLabel>(label).text(); }
    static double number(const char *label) { return WinHeightProfile::parseDecimal(text(label)); }
    // The cast throws if the current object is no Path, which fails the test at once.
    const Path &hike() const { return dynamic_cast<Path &>(*manager.getCurrentObject()); }
};

TEST_F(ProfileTest, theHikeHasTheProfileThatItsWalkerRecorded)
{
    // The answer has to be ready before trigger(), which runs the connected slots before it
    // returns.
    Dialogs::expectFile("Beispiel.lft");
    manager.loadProject_Action->trigger();
    clickRow(list.countItems() - 2);
    control("bHeightprofil").click();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&window()));

    double summit = 0;
    for (const auto &point : hike().getPoints())
        summit = std::max(summit, point->getHeight());
    EXPECT_NEAR(number("ri22"), summit, 5);
    EXPECT_NEAR(number("ri02"), hike().getLength() / 1000, 0.2);

    Dialogs::expectFile(QDir::current().filePath("Projekte/Gipfelwanderung.dat"));
    Dialogs::expectMessage("Tourlänge", QMessageBox::Yes);
    window().slotImportCiclo();
    Input::key(&Panel{window()}.get("pathChooser"), Qt::Key_Return);
    window().slotSetPositionClk(300);
    EXPECT_NEAR(number("tTraining31"), number("tPMr11"), 30);
}

TEST_F(ProfileTest, theMarkIsSeenInTheMiddleOfTheMap)
{
    const QRgb markColor = qRgb(255, 0, 255);
    Input::click(&Panel{window()}.get("wid"), {400, 100});
    const QPoint mark = boundsOf(g_view2D->grabFramebuffer(), markColor).center();
    // Adds both directions: 2 pixels aside and 2 down pass, 3 and 2 don't.
    EXPECT_LE((mark - g_view2D->rect().center()).manhattanLength(), 4);
}

TEST_F(ProfileTest, isPrintedWholeAlsoAfterACancelledPrint)
{
    const Folder folder;
    // Taken first, so that a change left by the cancelled or the finished print shows at the end.
    const QImage before = window().grab().toImage();
    window().slotPrintRoute();
    Dialogs::expect<QPrintDialog>([](QPrintDialog &dialog) { dialog.reject(); });
    Panel{*g_winPrinter}.click("printButton");
    expectPrintDialog(folder / "profile.pdf");
    Panel{*g_winPrinter}.click("printButton");

    const std::vector<QImage> pages = pdfPages(folder / "profile.pdf");
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_GT(boundsOf(pages[0], qRgb(255, 0, 0)).width(), 0.7 * pages[0].width());
    EXPECT_TRUE(pdfText(folder / "profile.pdf").contains("Gesamtlänge : " + text("ri02")));
    EXPECT_EQ(window().grab().toImage(), before);
}

TEST_F(ProfileTest, goesWithItsLine)
{
    window().slotPrintRoute();
    manager.editDeleteObjectAction->trigger();
    EXPECT_FALSE(window().isVisible() || g_winPrinter->isVisible());
}
