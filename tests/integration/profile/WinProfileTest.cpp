/*
 * Drives the profile window as a user would, by clicks, drags, typed values and menu actions, and
 * checks the labels, plots, files, clipboard and printed pages that follow. Paths come from Lines
 * and enter through showPaths(); the widgets are found by their object names. Answers to dialogs
 * are filed before the action that opens them, in the order in which the dialogs will come.
 */
#include "integration/profile/WinProfile.h"

#include "engine/DrawableObject.h"
#include "integration/profile/ScrollZoomer.h"
#include "integration/profile/WinProfileSelektor.h"
#include "tests/integration/profile/Lines.h"
#include "tests/support/Events.h"
#include "tests/support/Folder.h"
#include "tests/support/FullDisk.h"
#include "tests/support/Panel.h"
#include "tests/support/SheetReader.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/Printing.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QClipboard>
#include <QImageReader>
#include <QInputDialog>
#include <QSignalSpy>
#include <qwt_plot.h>

namespace {

// The paths lie in the base Lines and so outlive the window, a member that works with pointers to
// them. The panel refers to the window and is therefore declared after it.
struct WinProfileTest : testing::Test, MainWindow, Lines
{
    /// Two trainings of the same name, of 1000 and 500 m.
    void showTwo()
    {
        profile.showPaths({training("Runde", 1000), training("Runde", 500, 80)});
        // Puts the distance in km on the x axis; without it the axis shows minutes.
        panel.click("radioWeg");
    }

    void showPage(int page)
    {
        panel.get<QTabWidget>("tabWidget").setCurrentIndex(page);
        deliverEvents();
    }

    QwtPlot &plot(int index) { return *qobject_cast<QwtPlot *>(diagrams().widget(index)); }
    QSplitter &diagrams() { return *profile.findChild<QSplitter *>(); }
    QwtInterval xRange(int index) { return plot(index).axisInterval(QwtPlot::xBottom); }
    // Takes x in the unit of the current axis and uses the scale of the first diagram, so the
    // result changes with every zoom.
    QPoint pixelAt(double x) { return {qRound(plot(0).transform(QwtPlot::xBottom, x)), 50}; }
    std::string text(const char *label) { return panel.get<QLabel>(label).text().toStdString(); }
    void trigger(const char *action) { panel.get<QAction>(action).trigger(); }

    // Qt emits activated() only when a user picks an entry, so after setCurrentIndex() it has to
    // be sent by hand.
    static void choose(QComboBox &box, int item)
    {
        box.setCurrentIndex(item);
        emit box.activated(item);
    }

    static void expectChoice(int item)
    {
        Dialogs::expect<QInputDialog>([item](QInputDialog &dialog) {
            dialog.findChild<QComboBox *>()->setCurrentIndex(item);
            dialog.accept();
        });
    }

    Folder folder;
    WinProfile profile;
    Panel panel{profile};
};

TEST_F(WinProfileTest, eachOfTheTwelveColoursBelongsToOnePath)
{
    // Thirteen rows compete for twelve colours, so the last one stays hidden.
    profile.showPaths(std::vector<Path *>(13, training("Runde", 12345)));
    const auto rows = profile.findChildren<WinProfileSelektor *>();
    const auto colors = [&] {
        std::string indexes;
        for (const WinProfileSelektor *row : rows)
            indexes += row->isShown() ? char('a' + row->getColorIndex()) : '-';
        return indexes;
    };
    EXPECT_EQ(colors(), "abcdefghijkl-");
    // Entry 0 hides a path, so entry 2 is the second colour, b. The row that had b loses it and is
    // hidden.
    choose(*rows[12]->findChild<QComboBox *>("comboColor"), 2);
    choose(*rows[3]->findChild<QComboBox *>("comboColor"), 0);
    EXPECT_EQ(colors(), "a-c-efghijklb");
    // Only d is free by now. The first hidden row gets it, and row 3, which had it before, stays
    // hidden.
    panel.click("buttonColorDistr");
    EXPECT_EQ(colors(), "adc-efghijklb");
    // Hands out all colours anew from the top, so the last row goes without again.
    panel.click("buttonOn");
    EXPECT_EQ(colors(), "abcdefghijkl-");

    // The length is measured along the slope: 12345 m on the map are about 12360 m at 5 %, which
    // rounds to 12.4 and not 12.3.
    EXPECT_EQ(text("textLength"), "12.4 Km");
    EXPECT_EQ(text("textDuration"), "0 : 20 : 34");
    panel.click("buttonOff");
    for (const char *output : {"datei_Save_Bitmap_Action", "datei_Save_ASCII_Action"})
        trigger(output); // no dialog comes
}

TEST_F(WinProfileTest, aRideOnAProgramShowsTheDiagramsThatItHas)
{
    // With y at 0 the line offers no speed curve, although it has times and a length.
    start.y = 0;
    profile.showPaths({line({0, 10}, [](PathPoint &point, int i) {
        point.setDateTime(timeAt(i));
        point.setPulse(120);
        point.setWatt(100);
    })});
    EXPECT_EQ(profile.checkedDiagramMask(), ProfileCurve::CurvePulse | ProfileCurve::CurvePower);
    showPage(2);
    EXPECT_TRUE(plot(3).isVisible());
    EXPECT_FALSE(plot(0).isVisible());
}

TEST_F(WinProfileTest, allDiagramsZoomTogetherUntilARightClick)
{
    showTwo();
    showPage(2);
    const QwtInterval whole = xRange(0);
    QWidget *canvas = plot(0).canvas();
    Input::drag(canvas, pixelAt(0.2), pixelAt(0.4) + QPoint(0, 50));
    EXPECT_EQ(xRange(0), whole) << "the mouse marks";
    panel.click("buttonZoom");
    Input::drag(canvas, pixelAt(0.2), pixelAt(0.4) + QPoint(0, 50));
    // The drag was made on the first diagram, but the fourth follows. The tolerance allows for
    // positions rounded to whole pixels.
    EXPECT_NEAR(xRange(3).width(), 0.2, 0.01);

    // A view 1 m wide is widened to 8 m about its middle: 0.3005 - 0.004 = 0.2965. It has to
    // outlast the change of pages and a right click with Shift.
    canvas->findChild<ScrollZoomer *>()->zoom(QRectF(0.3, 510, 0.001, 10));
    showPage(1);
    showPage(2);
    Input::drag(canvas, {9, 9}, {9, 9}, Qt::ShiftModifier, Qt::RightButton);
    for (int index = 0; index < ProfileCurve::count; ++index) {
        EXPECT_NEAR(xRange(index).minValue(), 0.2965, 1e-6) << index;
        EXPECT_NEAR(xRange(index).width(), 0.008, 1e-6) << index;
    }

    // Start and end are the same, so this is a plain click, and without Shift it undoes the zoom.
    Input::drag(canvas, {9, 9}, {9, 9}, {}, Qt::RightButton);
    for (const int index : {0, 3})
        EXPECT_EQ(xRange(index), whole);

    Input::drag(canvas, pixelAt(0.2), pixelAt(0.4) + QPoint(0, 50));
    showPage(1);
    // Another filter gives other curves, and the zoom made for the old ones is dropped.
    panel.get<QSlider>("sliderFilter").setValue(1);
    showPage(2);
    EXPECT_EQ(xRange(0), whole) << "other curves";
}

TEST_F(WinProfileTest, marksThePositionOfTheChosenPathOnTheMap)
{
    // Moves the lines onto the installed map, so that their positions can be shown there.
    start = installation.box(0).min;
    showTwo();
    showPage(2);
    panel.click("buttonShow2D");
    panel.click("buttonCenter");
    choose(panel.get<QComboBox>("comboCurves"), 1);
    const QSignalSpy centred(&profile, &WinProfile::setCameraPosition);
    const QSignalSpy closed(&profile, &WinProfile::closed);

    Input::mouse(plot(0).canvas(), QEvent::MouseButtonPress, pixelAt(0.25));
    EXPECT_TRUE(panel.get("textV1_4").isVisible());
    // At 0.25 km the first path is a quarter done, 100 + 60 / 4 = 115, and the second half done,
    // 80 + 30 = 110. There is no third path, so its label is empty.
    EXPECT_EQ(text("textV1_4") + ' ' + text("textV2_4") + ' ' + text("textV3_4"), "115 110 ");
    // Only the path chosen in comboCurves gets a mark.
    EXPECT_FALSE(paths[0].isMarkVisible());
    EXPECT_TRUE(paths[1].isMarkVisible());
    EXPECT_NEAR(paths[1].getMarkPosition().x, start.x + 250, 2);
    EXPECT_EQ(paths[1].getDrawable2D()->queue, g_view2D->getRenderQueue());
    EXPECT_EQ(centred.size(), 1);
    Input::mouse(plot(0).canvas(), QEvent::MouseButtonRelease, pixelAt(0.25));
    EXPECT_TRUE(panel.get("textPfadName2").isVisible());

    trigger("datei_Close_Action");
    EXPECT_EQ(closed.size(), 1);
    EXPECT_FALSE(paths[1].isMarkVisible());
    // Closing must take the mark out of the render queue, as the path lives on after the window.
    EXPECT_FALSE(paths[1].getDrawable2D()->queue);
}

TEST_F(WinProfileTest, speedsAndTheirProfilesChangeTheTimesAndAreKept)
{
    profile.showPaths({withHeights({0, 1000}, {0, 0})});
    // 1000 m at the standard 10 km/h on the flat take 360 s; at the 30 km/h typed below they take
    // 120 s.
    EXPECT_EQ(text("textDuration"), "0 : 6 : 0");
    showPage(1);
    panel.enter("edit_ebene", "20");
    Dialogs::expect<QInputDialog>([](QInputDialog &dialog) {
        dialog.setTextValue("Läufer");
        dialog.accept();
    });
    panel.click("buttonNewProfile");
    panel.enter("edit_ebene", "30");
    showPage(0);
    EXPECT_EQ(text("textDuration"), "0 : 2 : 0");
    {
        // Hiding the window saves the speeds. With no room on the disk this fails with a message,
        // and the next hide has to save them after all.
        const FullDisk full(0);
        Dialogs::expectMessage("konnten nicht gespeichert werden");
        profile.hide();
    }
    profile.show();
    profile.hide();

    WinProfile restarted;
    const Panel next{restarted};
    auto &profiles = next.get<QComboBox>("combo_Profile");
    // The last speed in use and the profile are kept apart: 30 comes back as the current value,
    // while "Läufer" still holds 20, shown below as a pace of 60 / 20 = 3.00.
    EXPECT_EQ(next.get<QLineEdit>("edit_ebene").text(), "30.0");
    EXPECT_EQ(profiles.itemText(1), "Läufer");
    choose(profiles, 1);
    next.click("radio_pace");
    EXPECT_EQ(next.get<QLineEdit>("edit_ebene").text(), "3.00");
    next.enter("edit_ebene", "4");
    next.click("buttonChangeProfile");
    // Choosing the profile again loads its speeds, so this shows that the 4 was stored in it and
    // not just left in the field.
    choose(profiles, 1);
    EXPECT_EQ(next.get<QLineEdit>("edit_ebene").text(), "4.00");
    next.click("buttonDelProfile");
    // The entry that remains is the one at index 0, which stands for no profile.
    EXPECT_EQ(profiles.count(), 1);
}

TEST_F(WinProfileTest, exportsTheChosenCurveAsText)
{
    profile.showPaths({training("Runde", 1000), training("Runde", 60, 80)});
    // The first dialog asks for the path, the second for the curve.
    expectChoice(1);
    expectChoice(3);
    Dialogs::expectFile(folder / "puls");
    trigger("datei_Save_ASCII_Action");
    // 60 m are cut into two steps of 30 m, 3 s or 0.05 minutes each, with a pulse of 110 halfway.
    EXPECT_EQ(folder.read("puls.txt"),
              "Min\tPulsprofil (1/min)\r\n0.00\t80.0\r\n0.05\t110.0\r\n0.10\t140.0\r\n");

    // A single point makes no curve, so there is nothing to copy.
    profile.showPaths({line({0}, [](PathPoint &point, int) { point.setPulse(90); })});
    panel.click("radioWeg");
    Dialogs::expectMessage("Der Kopiervorgang ist fehlgeschlagen!");
    trigger("bearbeiten_Copy_ASCII_Action");
}

TEST_F(WinProfileTest, exportsADiagramAsSheet)
{
    showTwo();
    Dialogs::expectFile(folder / "hoehe");
    trigger("export_Save_Excel_Action");
    const QStringList cells = sheetCells(folder / "hoehe.xlsx");
    EXPECT_EQ(cells.mid(0, 3).join(' '),
              "A1='Strecke (Km)' B1='Runde: Hoehe (m)' C1='Runde: Hoehe (m)'");
    // The rows are 0.03 km apart from row 2 on. Row 18 is 16 * 0.03 = 0.48 km, at 500 + 480 / 20 =
    // 524 m. The second path ends at 0.5 km, so column C is empty from row 19 on.
    EXPECT_TRUE(cells.join(' ').contains("A18=0.48 B18=524 C18=524 A19=0.51 B19=525.5 A20"));
    EXPECT_EQ(cells.last(), "B35=549.5");

    // No file can be created under /proc, not even by root, so saving fails on every machine.
    Dialogs::expectFile("/proc/hoehe");
    Dialogs::expectMessage("Datei konnte nicht gespeichert werden!");
    trigger("export_Save_Excel_Action");
}

TEST_F(WinProfileTest, savesAndCopiesPictures)
{
    showTwo();
    Dialogs::expectFile(folder / "x", "JPEG-Bild) (*.jpg)");
    trigger("datei_Save_Bitmap_Action");
    EXPECT_EQ(QImageReader::imageFormat(folder / "x.jpg"), "jpeg");
    EXPECT_EQ(QImage(folder / "x.jpg").size(), QSize(1024, 768));

    Dialogs::expectFile("/proc/x");
    Dialogs::expectMessage("Datenübersicht konnte nicht gespeichert werden!");
    trigger("datei_Export_Data_Action");
    // The dialog proposed the name of the picture saved before.
    EXPECT_TRUE(Dialogs::proposedFiles().last().endsWith("x.jpg"));
    trigger("bearbeiten_Copy_Data_Action");
    EXPECT_EQ(QGuiApplication::clipboard()->image().size(), QSize(1030, 540));
}

TEST_F(WinProfileTest, printsTheDiagramWithOrWithoutLegendAndTheOverview)
{
    showTwo();
    const QString pdf = folder / "druck.pdf";
    expectPrintDialog(pdf);
    trigger("drucken_Printer_Settings_Action");
    trigger("drucken_Print_Action");
    EXPECT_TRUE(pdfText(pdf).contains("Zurückgelegte Strecke"));
    EXPECT_EQ(pdfText(pdf).count("Runde"), 2);
    trigger("drucken_Legende_No_Action");
    // Declining to overwrite leads to the print dialog, and rejecting that ends the print.
    Dialogs::expectMessage("überschreiben", QMessageBox::No);
    Dialogs::expect<QPrintDialog>([](QPrintDialog &dialog) { dialog.reject(); });
    trigger("drucken_Print_Action");
    {
        const FullDisk full(4096);
        Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
        Dialogs::expectMessage("fehlgeschlagen");
        trigger("drucken_Print_Action");
    }
    // The legend is off by now, so the two names can only come from the first print: neither the
    // rejected nor the failed one may damage the old file.
    EXPECT_EQ(pdfText(pdf).count("Runde"), 2);
    Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
    trigger("drucken_Print_Action");
    EXPECT_EQ(pdfText(pdf).count("Runde"), 0);

    Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
    trigger("drucken_Print_Data_Action");
    EXPECT_TRUE(pdfText(pdf).contains("Runde 0.501 00:50 525.0 500.0 512.5"));
}

} // namespace
