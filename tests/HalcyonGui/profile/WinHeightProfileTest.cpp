#include "HalcyonGui/profile/WinHeightProfile.h"

#include "sample/installation/HeartRateDump.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/Folder.h"
#include "tests/support/Panel.h"
#include "tests/support/Screen.h"
#include "tests/support/SheetReader.h"
#include "tests/support/map/LostHeightMap.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/MapObjects.h"

#include <QApplication>
#include <QClipboard>
#include <QLabel>
#include <QListWidget>
#include <QScrollArea>
#include <QScrollBar>
#include <QTabWidget>
#include <QTest>

/// The installation has no height map: the line is level, and 1,990 m long.
struct WinHeightProfileTest : testing::Test, MainWindow, MapObjects
{
    Path *addLevelLine(double length)
    {
        Path *added = addLine("Tour", {{100, 100}, {100, 100}});
        added->setPointPosition(0, start);
        added->setPointPosition(1, start + V2D(length, 0));
        return added;
    }
    WinHeightProfile &open()
    {
        clickRow(0);
        action("AProfile").trigger();
        deliverEvents();
        return Panel{window}.get<WinHeightProfile>("Hoehenprofil");
    }
    std::string text(const char *label) const
    {
        return panel.get<QLabel>(label).text().toStdString();
    }
    QString field(const char *name) const { return panel.get<QLineEdit>(name).text(); }
    QPoint at(double metres) const { return {10 + qRound(metres / 2000 * (wid.width() - 20)), 50}; }
    void activate()
    {
        QEvent event(QEvent::WindowActivate);
        QCoreApplication::sendEvent(&profile, &event);
    }
    void trigger(const QString &entry)
    {
        for (QAction *action : profile.findChildren<QAction *>()) {
            if (action->text().contains(entry))
                action->trigger();
        }
    }

    Folder folder;
    const P2D start = installation.box(0).min + V2D(3000, 4000);
    Path *line = addLevelLine(1990);
    WinHeightProfile &profile = open();
    Panel panel{profile};
    QWidget &wid = panel.get("wid");
};

TEST_F(WinHeightProfileTest, theMarkLeadsTheMapAndAPictureDoesNotDisturbIt)
{
    Input::click(&wid, at(500));
    EXPECT_EQ(text("tPMr04") + ", " + text("tPMr24"), "0.50 km, 0 h 3 min.");
    EXPECT_TRUE(line->isMarkVisible());
    EXPECT_NEAR(line->getMarkPosition().x, start.x + 500, 4);

    profile.showMinimized();
    open();
    EXPECT_FALSE(profile.isMinimized());

    profile.slotCopyWindow();
    EXPECT_EQ(QApplication::clipboard()->image().size(),
              panel.get("dRight").size() + QSize(35, 40));
    Input::drag(&wid, at(1000), at(9000));
    EXPECT_EQ(text("tPMr14"), "0.00 km");
    Input::click(&wid, at(500));
    EXPECT_EQ(text("tPMr04"), "0.50 km");

    trigger("koppeln");
    Input::click(&wid, at(600));
    EXPECT_FALSE(line->isMarkVisible());
    trigger("koppeln");
    EXPECT_NEAR(line->getMarkPosition().x, start.x + 600, 4);
    profile.slotClose();
    EXPECT_FALSE(line->isMarkVisible());
}

TEST_F(WinHeightProfileTest, heightsThatCantBeReadAreToldAndNotShownAsALevelLine)
{
    LostHeightMap map(installation.box(0));
    Dialogs::expectMessage("kein Höhenprofil");
    open();
    EXPECT_FALSE(profile.isVisible());
    map.plugIn();
    EXPECT_TRUE(QTest::qWaitFor([&] { // each of its tiles is read again in its own time
        return g_heightMap->getInterpolatedHeight(start)
               && g_heightMap->getInterpolatedHeight(start + V2D(1990, 0));
    }));
    open();
    EXPECT_EQ(text("ri12"), "300.0 m");
    line->setPointPosition(1, installation.box(0).min - V2D(500, 0));
    activate();
    EXPECT_EQ(text("ri12") + ", " + text("ri42"), "300.0 m, 0 %") << "across the map's edge";
}

TEST_F(WinHeightProfileTest, zoomsIntoAStretchAndOutAgain)
{
    const int width = wid.width();
    const auto zoom = [&] { Input::drag(&wid, at(1500), at(1000), {}, Qt::RightButton); };
    zoom();
    EXPECT_NEAR(wid.width(), 4.1 * width, 0.1 * width);
    Input::click(&wid, {10 - wid.x(), 50});
    EXPECT_EQ(text("tPMr04"), "1.00 km");
    Input::drag(&wid, at(1100), at(1100), {}, Qt::RightButton);
    EXPECT_EQ(wid.width(), width);

    zoom();
    open();
    EXPECT_EQ(wid.width(), width);
    Input::drag(&wid, {100, 50}, {104, 50}, {}, Qt::RightButton);
    EXPECT_EQ(wid.width(), 32'767);
}

TEST_F(WinHeightProfileTest, takesSpeedsAndLimitsAndRefusesUnusableOnes)
{
    panel.enter("tS21", "0,5x");
    EXPECT_EQ(text("r03") + ", " + text("r13"), "3 h 59 min., 0.5 km/h");
    EXPECT_EQ(ConfigManager::instance()->plainSpeed, 0.5);
    panel.enter("tS21", "2"); // 59.7 minutes
    EXPECT_EQ(text("r03"), "1 h 0 min.");
    for (const auto &[typed, complaint] : {std::pair("", "ausgefüllt"), {"0", "positiv"}}) {
        Dialogs::expectMessage(complaint);
        panel.enter("tS21", typed);
        EXPECT_EQ(text("r13"), "1.0 km/h");
    }

    EXPECT_EQ(field("edLBorder") + ' ' + field("edUBorder"), "-10 10");
    panel.enter("edUBorder", "300");
    for (const auto &[typed, complaint] : {std::pair("", "Beide Felder"), {"300", "größer"}}) {
        Dialogs::expectMessage(complaint);
        panel.enter("edLBorder", typed);
        EXPECT_EQ(field("edLBorder") + ' ' + field("edUBorder"), "-10 300");
    }
}

TEST_F(WinHeightProfileTest, followsItsLineUntilThatIsGone)
{
    line->setPointPosition(1, start + V2D(3000, 0));
    registry.clearModified(); // as saving does
    activate();
    EXPECT_EQ(text("ri02"), "3.00 km");

    line->setPointPosition(1, start);
    Dialogs::expectMessage("Kann kein Höhenprofil");
    activate();
    EXPECT_FALSE(profile.isVisible());

    line->setPointPosition(1, start + V2D(100, 0));
    open();
    Input::click(&wid, {50, 50});
    line->removePoint(1);
    activate();
    Input::click(&wid, {50, 50});
    for (QWidget *part : profile.findChildren<QWidget *>())
        part->grab();
    profile.slotCopyWindow();
    EXPECT_TRUE(profile.isVisible() && text("ri02").empty() && !line->isMarkVisible());

    delete registry.removeObject(line);
    activate();
    EXPECT_FALSE(profile.isVisible());
}

TEST_F(WinHeightProfileTest, theScreenShowsTheCurveThatTheFiguresAreOf)
{
    const std::pair<const char *, std::function<void()>> changes[] = {
        {"opened, with a mark", [&] { Input::click(&wid, at(1800)); }},
        {"other limits", [&] { panel.enter("edUBorder", "300"); }},
        {"the line is shorter than the mark",
         [&] {
             line->setPointPosition(1, start + V2D(700, 0));
             activate();
             EXPECT_EQ(text("tPMr04"), "0.70 km");
             EXPECT_TRUE(line->isMarkVisible());
             EXPECT_GT(shareOf(wid.grab().toImage(), [](QRgb c) { return c == qRgb(0, 0, 255); }),
                       0);
         }},
        {"another line", [&] { addLevelLine(5100), open(); }},
    };
    for (const auto &[name, change] : changes) {
        SCOPED_TRACE(name);
        change();
        EXPECT_TRUE(isUpToDateOnScreen(wid));
    }
}

TEST_F(WinHeightProfileTest, exportsOrSaysThatItCouldNot)
{
    const std::pair<const char *, const char *> commands[] = {
        {"als Bild", ".bmp"}, {"Textdatei", ".txt"}, {"Excel", ".xlsx"}};
    for (const auto &[entry, extension] : commands) {
        Dialogs::expectFile(folder / "Tour");
        trigger(entry);
        folder.write(QString("Ordner") + extension + "/a", {});
        Dialogs::expectFile(folder / "Ordner");
        Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
        Dialogs::expectMessage("konnte nicht gespeichert werden");
        trigger(entry);
    }
    EXPECT_EQ(QImage(folder / "Tour.bmp").size(), panel.get("dRight").size() + QSize(35, 10));
    EXPECT_NE(folder.read("Tour.txt").find("\n1990\t\t0\t\t* 1\n"), std::string::npos);
    EXPECT_EQ(sheetCells(folder / "Tour.xlsx").mid(0, 9).join(' ').toStdString(),
              "A1='Streckenlaenge' B1='Hoehenwerte' C1='Markierung' A2=0 B2=0 C2='0:' "
              "A3=40 B3=0 C3=' '");
}

TEST_F(WinHeightProfileTest, laysTheChosenRecordingOverTheLine)
{
    HeartRateDump dump(HeartRateDump::Text, 0x2024);
    for (const int pulse : {90, 150}) { // both in the same minute
        const std::vector<int> samples(6, HeartRateDump::sample(100, 0, 2));
        dump.start(0x0615, 0x0930, 500, pulse);
        dump.addData(samples);
        dump.finish(samples, 120);
    }
    auto &foot = panel.get<QTabWidget>("foot");

    Dialogs::expectFile(folder.write("cut.dat", dump.toFile().left(50'000)));
    Dialogs::expectMessage("kein lesbares Training");
    profile.slotImportCiclo();

    Dialogs::expectFile(folder.write("two.dat", dump.toFile()));
    Dialogs::expectMessage("Abweichung: +-790 m", QMessageBox::Yes);
    profile.slotImportCiclo();
    Input::key(&panel.get("pathChooser"), Qt::Key_Return);
    EXPECT_EQ(foot.count(), 11);
    EXPECT_EQ(text("tTraining01"), "90 bpm");
    Input::drag(&wid, at(500), at(2000));
    EXPECT_EQ(text("tTraining01"), "114 bpm"); // the ends of line and recording meet

    foot.setCurrentIndex(5);
    QWidget &chart = panel.get("pulsePlot");
    EXPECT_TRUE(isUpToDateOnScreen(chart));
    const QImage first = onScreen(chart);
    Dialogs::expectMessage("Abweichung", QMessageBox::Yes);
    profile.slotCicloPathSelected(panel.get<QListWidget>("pathChooser").item(1));
    EXPECT_TRUE(isUpToDateOnScreen(chart));
    EXPECT_NE(onScreen(chart), first);

    Dialogs::expectFile({});
    profile.slotImportCiclo();
    EXPECT_EQ(foot.count(), 5);
}
