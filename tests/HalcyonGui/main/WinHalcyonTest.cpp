/*
 * Drives the whole main window through its actions, docks and map frames and checks that buttons,
 * visibility and geometry agree afterwards. Each test starts with a fresh window. Many steps call
 * deliverEvents() because Qt delivers layout and window state changes through events, and a check
 * made before that would see the old state. The layout tests go through slotSaveWins(),
 * slotNormWins() and slotLoadWins(), which share one file that some tests edit in between. The
 * last tests cover picking, the camera, the read-outs and the end of the program.
 */
#include "HalcyonGui/main/WinHalcyon.h"

#include "tests/support/map/MainWindow.h"

#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "base/Random.h"
#include "core/ConfigManager.h"
#include "core/CoordSystemInfo.h"
#include "core/XML_File.h"
#include "engine/DispOpenGL.h"
#include "integration/LentWindow.h"
#include "tests/support/Events.h"
#include "views/Globals.h"
#include "views/WAerolux.h"
#include "views/WSunlight.h"

#include <QCoreApplication>
#include <QDockWidget>
#include <QFile>
#include <QLabel>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMenuBar>
#include <QRegularExpression>
#include <QScreen>
#include <QTest>
#include <QToolBar>
#include <QWindow>
#include <gtest/gtest.h>

/// The program as it comes up for the first time: both map windows side by side.
struct WinHalcyonTest : testing::Test, MainWindow
{
    // These references are bound after the MainWindow base has been built, which they need. The
    // names have to match the object names in the window, since findChild() returns null for an
    // unknown one.
    QMdiArea &workspace = *window.findChild<QMdiArea *>();
    QAction &a2D = action("A2D");
    QAction &a3D = action("A3D");
    QAction &aCamera = action("AMinCamera");
    QDockWidget &cameraDock = *window.findChild<QDockWidget *>("3D-Perspektive");
    QDockWidget &searchDock = *window.findChild<QDockWidget *>("Search");
    QMdiSubWindow &frame2D = *qobject_cast<QMdiSubWindow *>(window.getWin2D()->parentWidget());
    QMdiSubWindow &frame3D = *qobject_cast<QMdiSubWindow *>(window.getWin3D()->parentWidget());

    // A minimised frame still counts as visible, so visibility alone would not do.
    static bool isPlain(const QWidget &frame)
    {
        return frame.isVisible() && !frame.isMinimized() && !frame.isMaximized();
    }

    // Needs a layout saved before. Only the first occurrence is replaced, so the text has to be
    // chosen such that the first one is the right one.
    void replaceInLayout(const QByteArray &before, const QByteArray &after)
    {
        QFile file("WindowLayout_de.xml");
        ASSERT_TRUE(file.open(QIODevice::ReadWrite));
        QByteArray text = file.readAll();
        ASSERT_TRUE(text.contains(before)) << text.constData();
        // readAll() has left the position at the end. Emptying the file also takes it back to 0,
        // so the new text starts at the front.
        file.resize(0);
        file.write(text.replace(text.indexOf(before), before.size(), after));
    }
};

TEST_F(WinHalcyonTest, aCoveredMapWindowComesToTheFrontBeforeItIsHidden)
{
    workspace.setActiveSubWindow(&frame3D);
    // The button is on already, as the map is open behind the other. The first press therefore
    // raises it, and only the next one hides it.
    a2D.trigger();
    EXPECT_EQ(workspace.activeSubWindow(), &frame2D);
    EXPECT_TRUE(a2D.isChecked());

    a2D.trigger();
    EXPECT_FALSE(window.getWin2D()->isVisible() || frame2D.isVisible() || a2D.isChecked());
    EXPECT_EQ(workspace.activeSubWindow(), &frame3D);

    a2D.trigger();
    EXPECT_TRUE(window.getWin2D()->isVisible() && frame2D.isVisible() && a2D.isChecked());
}

TEST_F(WinHalcyonTest, mapWindowsKeepTheirButtonsInStep)
{
    // A map can be closed by its frame or by its own slot. Either way, frame, map and button have
    // to change together, or the next press would do the opposite of what the button shows.
    frame2D.close();
    EXPECT_FALSE(a2D.isChecked());
    a2D.trigger();
    EXPECT_TRUE(window.getWin2D()->isVisible() && frame2D.isVisible());
    window.getWin2D()->slotClose();
    EXPECT_FALSE(frame2D.isVisible() || a2D.isChecked());
    a2D.trigger();
    EXPECT_TRUE(window.getWin2D()->isVisible() && frame2D.isVisible());

    frame3D.showMinimized();
    EXPECT_TRUE(frame3D.isMinimized() && frame3D.isVisible());
    // The minimised frame is still visible to Qt, yet its button is off, so that one press
    // restores it.
    EXPECT_FALSE(a3D.isChecked());
    a3D.trigger();
    EXPECT_TRUE(window.getWin3D()->isVisible() && !frame3D.isMinimized());
}

TEST_F(WinHalcyonTest, hidingTheMainWindowClosesNothing)
{
    aCamera.trigger();
    for (const bool isMinimized : {false, true}) {
        SCOPED_TRACE(isMinimized);
        // Hiding or minimising the main window also affects the windows inside it. Those events
        // must not be taken for the user closing a map or the camera panel, which would switch the
        // buttons off.
        isMinimized ? window.showMinimized() : window.hide();
        deliverEvents();
        window.showNormal();
        deliverEvents();
        EXPECT_TRUE(a2D.isChecked() && a3D.isChecked() && aCamera.isChecked());
        EXPECT_TRUE(window.getWin2D()->isVisible() && window.getWin3D()->isVisible()
                    && cameraDock.isVisible());
    }
}

TEST_F(WinHalcyonTest, the3DViewDrawsOnlyWhileItIsShown)
{
    EXPECT_TRUE(window.mayDraw3D());
    // Drawing depends on two things, the frame of the 3D map and the main window; either one being
    // hidden is enough to stop it.
    frame3D.close();
    EXPECT_FALSE(window.mayDraw3D());
    a3D.trigger();
    EXPECT_TRUE(window.mayDraw3D());
    window.hide();
    EXPECT_FALSE(window.mayDraw3D());
}

TEST_F(WinHalcyonTest, theCameraPanelStaysOpenBehindAnotherTab)
{
    QAction &inMapWindow = *window.getWin3D()->ACamWin;
    // The 3D map has its own button for the panel. It and the one of the main window have to show
    // the same state, whichever is pressed.
    inMapWindow.trigger();
    EXPECT_TRUE(cameraDock.isVisible() && aCamera.isChecked());

    QDockWidget other;
    window.addDockWidget(Qt::LeftDockWidgetArea, &other);
    // Both docks now share one place, and raising the other covers the camera panel without
    // closing it. That must not switch the buttons off.
    window.tabifyDockWidget(&cameraDock, &other);
    deliverEvents();
    other.raise();
    deliverEvents();
    EXPECT_TRUE(aCamera.isChecked() && inMapWindow.isChecked());

    aCamera.trigger();
    deliverEvents();
    EXPECT_TRUE(aCamera.isChecked() && inMapWindow.isChecked()) << "it comes to the front first";
    // A covered panel has no visible region, so this tells whether it really came to the front.
    EXPECT_FALSE(cameraDock.visibleRegion().isEmpty());

    cameraDock.close();
    EXPECT_FALSE(aCamera.isChecked() || inMapWindow.isChecked());
}

TEST_F(WinHalcyonTest, theSunShinesWhileItsPanelIsOpen)
{
    QAction &light = *window.getWin3D()->ALight;
    light.trigger();
    EXPECT_TRUE(g_sunlight->isVisible() && g_display3D->isSunOn());
    // Closing the panel directly, not through the button, has to put out both the button and the
    // sun.
    g_sunlight->close();
    EXPECT_FALSE(light.isChecked() || g_display3D->isSunOn());
}

TEST_F(WinHalcyonTest, theHistoryOpensFromTheMenuInItsSize)
{
    QTest::qWait(100); // for what the window system has to say about the hidden dock
    // The entry is looked up by its German text, as a user would find it. If none matched, nothing
    // would be triggered and the check for visibility would fail.
    for (QAction *entry : window.findChild<QMenu *>("windowMenu")->actions()) {
        if (entry->text() == "Protokoll")
            entry->trigger();
    }
    const auto &history = *window.findChild<QDockWidget *>("History");
    EXPECT_TRUE(history.isVisible());
    EXPECT_EQ(history.size(), QSize(350, 250));
}

TEST(EditionTest, eachOffersItsOwnCommands)
{
    const struct
    {
        int edition;
        const char *action;
    } withdrawn[] = {{6, "DownloadseiteAction"},
                     {6, "Automatischer_UpdateAction"},
                     {7, "AGPS"},
                     {7, "APDA"},
                     {8, "AVector"},
                     {8, "KestrelFAQAction"}};
    for (const auto &row : withdrawn) {
        SCOPED_TRACE(row.action);
        MainWindow program(row.edition);
        EXPECT_FALSE(program.action(row.action).isVisible());
        EXPECT_FALSE(program.action(row.action).isEnabled());
        // A command that each of these editions keeps; it shows that the row's own action was
        // withdrawn and not all of them.
        EXPECT_TRUE(program.action("AOptions").isVisible());
    }
}

TEST(EditionTest, thePanelsOfOthersAreNotInTheToolBarsMenuEither)
{
    MainWindow program(7);
    // createPopupMenu() hands the menu over to the caller, so it has to be deleted here.
    const std::unique_ptr<QMenu> menu(program.window.createPopupMenu());
    QStringList entries;
    for (const QAction *entry : menu->actions()) {
        if (entry->isVisible())
            entries << entry->text();
    }
    // The search panel proves that the menu was filled; without it the missing GPS entry would say
    // nothing.
    EXPECT_TRUE(entries.contains("Suchen"));
    EXPECT_FALSE(entries.contains("GPS-Manager"));
}

// Layouts

TEST_F(WinHalcyonTest, aSavedLayoutComesBack)
{
    const QRect place3D(30, 20, 400, 300);
    frame3D.setGeometry(place3D);
    // With the 2D map in front, a single press hides it. Otherwise the press would only raise it.
    workspace.setActiveSubWindow(&frame2D);
    a2D.trigger();
    aCamera.trigger();
    window.slotSaveWins();

    // The standard layout undoes each change first, so what is found after loading can only come
    // from the file.
    window.slotNormWins();
    EXPECT_TRUE(a2D.isChecked() && frame2D.isVisible());
    EXPECT_FALSE(aCamera.isChecked() || cameraDock.isVisible());
    EXPECT_NE(frame3D.geometry(), place3D);

    window.slotLoadWins();
    EXPECT_FALSE(a2D.isChecked() || frame2D.isVisible());
    EXPECT_TRUE(aCamera.isChecked() && cameraDock.isVisible());
    EXPECT_EQ(frame3D.geometry(), place3D);
}

TEST_F(WinHalcyonTest, theMapWindowsShareTheWorkspaceUntilOneIsMovedWhateverHappensToThem)
{
    // Each deed is something a user may do in any order. Those that toggle, such as the buttons,
    // the search panel and its floating, have an effect that depends on the deeds before them.
    const std::pair<const char *, std::function<void()>> deeds[] = {
        {"2D maximised", [&] { frame2D.showMaximized(); }},
        {"3D maximised", [&] { frame3D.showMaximized(); }},
        {"2D minimised", [&] { frame2D.showMinimized(); }},
        {"3D minimised", [&] { frame3D.showMinimized(); }},
        {"2D restored", [&] { frame2D.showNormal(); }},
        {"3D restored", [&] { frame3D.showNormal(); }},
        {"2D closed", [&] { frame2D.close(); }},
        {"3D closed", [&] { frame3D.close(); }},
        {"2D button", [&] { a2D.trigger(); }},
        {"3D button", [&] { a3D.trigger(); }},
        {"search", [&] { action("ASearch").trigger(); }},
        {"objects", [&] { action("AObject").trigger(); }},
        {"search floats", [&] { searchDock.setFloating(!searchDock.isFloating()); }},
        {"wide panels", [&] { window.resizeDocks({&searchDock}, {500}, Qt::Horizontal); }},
        {"wide window", [&] { window.resize(1500, 800); }},
        {"narrow window", [&] { window.resize(1000, 1000); }},
        {"window maximised", [&] { window.showMaximized(); }},
        {"window restored", [&] { window.showNormal(); }},
        {"window hidden", [&] { window.hide(), window.show(); }},
        {"training",
         [&] {
             // Both LentWindow objects live until the lambda ends, so the main window is shown
             // again while the maps are still lent.
             window.hide();
             const LentWindow map2D(window.getWin2D()), map3D(window.getWin3D());
             deliverEvents();
             window.show();
         }},
        {"layout saved and loaded", [&] { window.slotSaveWins(), window.slotLoadWins(); }},
    };
    const QRect moved(30, 20, 400, 300);
    Random random;
    for (int i = 0; i < 20; ++i) {
        // Even rounds leave the maps as the standard layout put them, odd ones move the 3D map
        // first. Only an unmoved pair has to share the workspace.
        const bool isMoved = i % 2;
        window.slotNormWins();
        window.showNormal();
        deliverEvents();
        if (isMoved)
            frame3D.setGeometry(moved);

        QStringList story;
        // Stories have 0 to 7 deeds, so the plain layout without any deed can occur as well. The
        // names are kept for the message if a check fails.
        for (int length = random.next() % 8; length > 0; --length) {
            const auto &[name, deed] = deeds[random.next() % std::size(deeds)];
            story << name;
            deed();
            deliverEvents();
        }
        // Twice: one that is maximised hands its state to the next.
        for (QMdiSubWindow *frame : {&frame2D, &frame3D, &frame2D, &frame3D}) {
            frame->showNormal();
            deliverEvents();
        }

        SCOPED_TRACE(qPrintable(story.join(", ")));
        const QRect area = workspace.viewport()->rect();
        const QRect place2D = frame2D.geometry(), place3D = frame3D.geometry();
        ASSERT_TRUE(isPlain(frame2D) && isPlain(frame3D));
        ASSERT_TRUE(area.contains(place2D) && area.contains(place3D));
        if (!isMoved) {
            // The operator gives the smallest rectangle around both maps, which has to be the
            // whole workspace, while the next line rules out that they overlap.
            ASSERT_EQ(place2D | place3D, area);
            ASSERT_FALSE(place2D.intersects(place3D));
            // In a workspace of 1000 by 600 the maps lie side by side and have the same y; in one
            // of 600 by 1000 they lie one above the other.
            ASSERT_EQ(place2D.y() == place3D.y(), area.width() >= area.height());
        } else if (area.contains(moved)) {
            // This holds only if the moved place still fits: it reaches to 430 by 320. In a
            // smaller workspace it is enough that the map lies inside, as checked above.
            ASSERT_EQ(place3D, moved);
        }
    }
}

TEST_F(WinHalcyonTest, aMapWindowThatWasPushedOverAnEdgeStaysThereWhenPanelsComeAndGo)
{
    // Over the left edge by far, over it by a little, and downwards. A map placed like this must
    // not be drawn back in when the workspace changes its size.
    for (const QPoint &push : {QPoint(-200, 60), QPoint(-20, 0), QPoint(0, 150)}) {
        window.slotNormWins();
        deliverEvents();
        frame2D.move(push);
        const QRect pushed = frame2D.geometry();
        // The first round opens the search panel and the second closes it, so the workspace
        // shrinks and grows again.
        for (int i = 0; i < 2; ++i) {
            action("ASearch").trigger();
            deliverEvents();
            EXPECT_EQ(frame2D.geometry(), pushed);
            frame3D.showMaximized();
            frame3D.showNormal();
            frame2D.showMaximized();
            frame2D.showNormal();
            deliverEvents();
            EXPECT_EQ(frame2D.geometry(), pushed);
        }
    }
}

TEST_F(WinHalcyonTest, aMaximisedMapWindowFillsTheWorkspaceThatChangedWhileItWasClosed)
{
    for (QMdiSubWindow *map : {&frame2D, &frame3D}) {
        QMdiSubWindow &other = map == &frame2D ? frame3D : frame2D;
        // The order matters, as the search action toggles: the first deed opens the panel, the
        // second closes it and the third opens it again before the other map is maximised.
        const std::pair<const char *, std::function<void()>> deeds[] = {
            {"a panel", [&] { action("ASearch").trigger(); }},
            {"the panel again", [&] { action("ASearch").trigger(); }},
            {"the other map",
             [&] { action("ASearch").trigger(), deliverEvents(), other.showMaximized(); }},
            {"the main window", [&] { window.resize(window.size() + QSize(100, 50)); }},
        };
        for (const auto &[name, deed] : deeds) {
            SCOPED_TRACE(name);
            map->showMaximized();
            // The map is closed while maximised, so the deed changes the workspace without it. Its
            // button has to bring it back maximised and in the new size, not the one it had when
            // it was closed.
            map->close();
            deliverEvents();
            deed();
            deliverEvents();
            (map == &frame2D ? a2D : a3D).trigger();
            EXPECT_TRUE(map->isMaximized());
            EXPECT_EQ(map->geometry(), workspace.viewport()->rect());
        }
    }
}

TEST_F(WinHalcyonTest, theStandardLayoutEndsTheMaximisedStateOfAClosedMap)
{
    action("AObject").trigger(); // the layout brings it back
    deliverEvents();
    frame3D.showMaximized();
    deliverEvents();
    // The maximised map is in front, so this press hides it. The standard layout then has to end a
    // state that belongs to a hidden frame.
    a3D.trigger();
    deliverEvents();
    window.slotNormWins();
    deliverEvents();
    EXPECT_TRUE(isPlain(frame2D) && isPlain(frame3D));
}

TEST_F(WinHalcyonTest, aMinimisedMapWindowComesBackWithItsButtonOff)
{
    const QRect place(30, 20, 400, 300);
    frame3D.setGeometry(place);
    // The layout has to keep two things, that the frame is minimised and where it was before.
    // After loading, one press has to bring back the old place.
    frame3D.showMinimized();
    window.slotSaveWins();
    window.slotNormWins();
    window.slotLoadWins();
    EXPECT_TRUE(frame3D.isMinimized());
    EXPECT_FALSE(a3D.isChecked());
    a3D.trigger();
    EXPECT_EQ(frame3D.geometry(), place);
}

TEST_F(WinHalcyonTest, aLayoutEndsTheMaximisedStateAndStaysOnTheScreen)
{
    window.showNormal();
    // The odd width of 1234 makes its place in the file easy to find. Turned into 91234, it is
    // wider than a screen and has to be cut down on loading.
    window.resize(1234, 700);
    window.slotSaveWins();
    replaceInLayout("X=\"1234.", "X=\"91234.");
    window.showMaximized();
    window.slotLoadWins();
    EXPECT_EQ(window.windowHandle()->windowState(), Qt::WindowNoState);
    EXPECT_LE(window.width(), window.screen()->size().width());
}

TEST_F(WinHalcyonTest, aLayoutWrittenByHandIsTakenAsFarAsItGoes)
{
    frame3D.setGeometry(10, 20, 400, 300);
    window.slotSaveWins();
    // Fractions are cut off, not rounded: 11.9 becomes 11 and 21.2 becomes 21.
    replaceInLayout("X=\"10.0000000000\" Y=\"20.0000000000\"", "X=\"11.9\" Y=\"21.2\"");
    // Without its section the 2D map stays where it is, while the rest of the layout is still
    // applied.
    replaceInLayout("<Win2D>", "<Other>");
    replaceInLayout("</Win2D>", "</Other>");
    const QRect place2D = frame2D.geometry();
    window.slotLoadWins();
    EXPECT_EQ(frame3D.geometry(), QRect(11, 21, 400, 300));
    EXPECT_EQ(frame2D.geometry(), place2D);

    replaceInLayout("MainWin", "Damaged");
    // Moved away from the saved place, so that a layout applied in part before the failure would
    // show.
    frame3D.setGeometry(50, 50, 400, 300);
    EXPECT_FALSE(window.loadWindowLayout("WindowLayout_de.xml"));
    EXPECT_FALSE(window.loadWindowLayout("missing.xml"));
    EXPECT_EQ(frame3D.geometry(), QRect(50, 50, 400, 300));
}

TEST_F(WinHalcyonTest, settingsOfAPanelAreReadUntilARequiredOneIsDamaged)
{
    struct Panel : WindowSettings
    {
        int value = 0;
        void writeWindowSettings(XML_File &section) override { section.writeInt("Value", value); }
        // A value of 0 or less makes the panel report damage, which is how the cases below place
        // their fault.
        bool readWindowSettings(XML_File &section) override
        {
            value = section.readInt("Value");
            return value > 0;
        }
    } panels[4];
    const char *const sections[] = {"GPS", "SEARCH", "PDA", "PATHS"};
    // Registered from last to first on purpose of the third case: were they read in this order,
    // PATHS would come before SEARCH and have its 4. Its -1 shows that the window keeps an order
    // of its own.
    for (int i = 3; i >= 0; --i)
        window.setPanelSettings(sections[i], &panels[i]);

    struct Case
    {
        const char *fault;
        int saved[4];
        bool isRead;
        int lastRead;
    };
    const Case cases[] = {
        {"none", {1, 2, 3, 4}, true, 4},
        {"in an optional panel", {1, 2, 0, 4}, true, 4},
        {"in a required panel", {1, 0, 3, 4}, false, -1},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.fault);
        XML_File saving, loading;
        saving.openStringForSave("Test");
        for (int i = 0; i < 4; ++i)
            panels[i].value = c.saved[i];
        XML_File section = saving.addChild("WINDOW_SETTINGS");
        window.writeWindowSettings(section);
        // Marks the last panel as unread. It stays -1 only if reading stopped before it, as after
        // the 0 in SEARCH; the 0 in PDA is passed over and the 4 arrives.
        panels[3].value = -1;
        ASSERT_TRUE(loading.openStringForLoad(saving.closeToString(), "Test"));
        section = loading.getChild("WINDOW_SETTINGS");
        EXPECT_EQ(window.readWindowSettings(section), c.isRead);
        EXPECT_EQ(panels[3].value, c.lastRead);
    }
}

// Picking, camera, end

TEST_F(WinHalcyonTest, aClickTellsItsPlaceOnlyWhilePickingIsOn)
{
    // The camera looks straight down on (4096, 4096), so the middle of the view has to hit the
    // ground there. The 3D view sends a pixel that the window turns into a place on the ground,
    // while the 2D point is passed on as it is.
    g_display3D->getCamera()->setLookAt({4096, 4096, 2000}, {4096, 4096, 0}, {0, 1, 0});
    const P2D middle(g_view3D->width() / 2., g_view3D->height() / 2.);
    std::vector<P3D> picked3D;
    std::vector<P2D> picked2D;
    QObject::connect(&window, &WinHalcyon::sig3DPointPicked, [&](P3D p) { picked3D.push_back(p); });
    QObject::connect(&window, &WinHalcyon::sig2DPointPicked, [&](P2D p) { picked2D.push_back(p); });

    // Both views send a click in each round, but only the round with picking on may add to the
    // lists.
    for (const bool on : {true, false}) {
        window.slotActivatePicking(on);
        emit g_view3D->sig3DPointPicked(middle);
        emit window.getWin2D()->sig2DPointPicked({1, 2});
    }
    ASSERT_EQ(picked3D.size(), 1u);
    EXPECT_NEAR(picked3D[0].x, 4096, 5);
    EXPECT_NEAR(picked3D[0].y, 4096, 5);
    EXPECT_NEAR(picked3D[0].z, 404.8, 1);
    EXPECT_EQ(picked2D, std::vector<P2D>{P2D(1, 2)});
}

TEST_F(WinHalcyonTest, smallWheelStepsAddUp)
{
    g_display3D->getCamera()->setLookAt({4096, 4096, 2000}, {4096, 5096, 2000}, {0, 0, 1});
    g_view3D->announceCamera();
    // Qt counts 120 for one notch of a common wheel, so twelve steps of 10 make one. If each were
    // dropped as too small, the centre would stay at 2000; it has to sink by more than 50 over a
    // distance of 1000.
    for (int i = 0; i < 12; ++i)
        emit window.getWin3D()->sigRotDecl(-10);
    EXPECT_LT(g_display3D->getCamera()->getCenter().z, 1950);
}

TEST_F(WinHalcyonTest, readOutsFollowTheOptionsAtOnce)
{
    Settings &settings = *ConfigManager::instance();
    // The settings are shared, so changing them here has no effect on the read-out until
    // slotApplyOptions() is called. It then has to show degrees with six decimals, such as
    // 9.123456°.
    settings.coordSystem = CoordSystem::Geographic;
    settings.coordSubsystem = 2;
    window.slotApplyOptions();
    const QString text = window.getWin3D()->findChild<QLabel *>("ReadOut")->text();
    EXPECT_TRUE(text.contains(QRegularExpression("\\d\\.\\d{6}°"))) << qPrintable(text);
}

TEST_F(WinHalcyonTest, closingTheWindowEndsTheProgram)
{
    int ends = 0;
    // The replacement returns, as the real end does only if it was cancelled. Closing the window
    // and the menu entry both have to come through here, which makes two.
    window.endProcess = [&] { ++ends; };
    EXPECT_FALSE(window.close()) << "what comes back from the end has been cancelled";
    EXPECT_TRUE(window.isVisible());
    window.findChild<QAction *>("fileExitAction")->trigger();
    EXPECT_EQ(ends, 2);
}
