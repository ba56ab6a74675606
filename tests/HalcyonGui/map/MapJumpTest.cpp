/*
 * Sends each command that leads to a place through the real main window and checks where the 2D
 * and 3D maps end up. The commands are kept as a table, so the same rules can be tried on each of
 * them: the target map comes into sight, a visible one leaves the active window and the focus
 * alone, and a place outside is refused with a message. Further tests cover cameras and lines that
 * lie partly outside, lists of search hits and typed coordinates. Places are in grid metres,
 * counted from origin, the lower corner of the first map.
 */
#include "HalcyonGui/map/MapJump.h"

#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "HalcyonGui/search/ShowPlace.h"
#include "HalcyonGui/search/WinSearch.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "HalcyonGui/widgets/WinCoordWidget.h"
#include "core/CoordManager.h"
#include "engine/DispOpenGL.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/Panel.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/MapObjects.h"

#include <QMdiArea>
#include <QMdiSubWindow>
#include <gtest/gtest.h>

/// All commands that lead to a place on the maps. Of the two places, only the second 2D map has the
/// one that is outside.
struct MapJumpTest : testing::Test, MainWindow, MapObjects
{
    struct Command
    {
        const char *name;
        MapView target;
        std::function<void(const P2D &place)> run;
    };
    // The lambdas capture the fixture and run only from the tests, so they may use members
    // declared further down.
    const std::vector<Command> commands{
        {"coordinate in 2D", View2D, [&](auto place) { showCoordinate(place, "radio_Z2D"); }},
        {"coordinate in 3D", View3D, [&](auto place) { showCoordinate(place, "radio_Z3D"); }},
        {"point in 2D", View2D, [&](auto place) { selectPoint(place).slotFocusObject2D(); }},
        {"point in 3D", View3D, [&](auto place) { selectPoint(place).slotFocusObject3D(); }},
        {"line in 2D", View2D, [&](auto place) { selectLine({place}).slotFocusObject2D(); }},
        {"line in 3D", View3D, [&](auto place) { selectLine({place}).slotFocusObject3D(); }},
        {"2D position in 3D", View3D, [&](auto place) { show2DPositionIn3D(place); }},
        {"3D position in 2D", View2D, [&](auto place) { show3DPositionIn2D(place); }},
    };

    Win2D &map2D = *window.getWin2D();
    Win3D &map3D = *window.getWin3D();
    // Bound once and still used after a test has closed the frame, so closing must hide a frame
    // and not delete it.
    QMdiSubWindow &frame2D = *qobject_cast<QMdiSubWindow *>(map2D.parentWidget());
    QMdiSubWindow &frame3D = *qobject_cast<QMdiSubWindow *>(map3D.parentWidget());
    const Panel search{*window.findChild<WinSearch *>()};
    const P2D origin = installation.box(0).min;
    // The map is 8192 m wide, so 5000 m east of origin is on it and 10000 m is not.
    const P2D inside = origin + V2D(5000, 5000), outside = origin + V2D(10000, 5000);

    static P2D onEarth(const P2D &grid) { return CoordManager::instance()->gridToGeographic(grid); }
    /// Where the view looks, in grid metres; a 3D camera stands up to 500 m south of it.
    P2D middleOf(MapView view) const
    {
        const V3D eye = g_view2D->getCameraPosition();
        // The 2D camera already stands in grid coordinates, while the 3D eye is relative to origin
        // and has to be shifted.
        return view == View2D ? P2D(eye.x, eye.y) : origin + V2D(get3DEyePosition());
    }

    // The search takes geographic coordinates, so the grid place is converted first.
    void showCoordinate(const P2D &place, const char *view)
    {
        search.click(view);
        const P2D position = onEarth(place);
        search.get<WinCoordWidget>("coordWidget").setPosition(position.x, position.y);
        search.click("b_showCoord");
    }
    WinObject &selectPoint(const P2D &place)
    {
        addPoint("Punkt")->setGridPosition(place);
        clickRow(0);
        return manager;
    }
    // Clicks the first row after adding the line. A test that calls this repeatedly relies on the
    // newest object standing there.
    WinObject &selectLine(const std::vector<P2D> &places, Path::Kind kind = Path::Line)
    {
        Path *line = addLine("Linie", {});
        line->setKind(kind);
        for (const P2D &place : places) {
            PathPoint point;
            point.setPosition(place);
            line->appendPoint(point);
        }
        clickRow(0);
        return manager;
    }
    void show2DPositionIn3D(const P2D &place)
    {
        // The second 2D map is chosen first because only it contains the outside place. The first
        // one is put back at the end, so that middleOf() and the next command start from it.
        map2D.slotSelectDatabasis(1);
        g_view2D->moveCamera({place.x, place.y, 1000});
        map2D.A2D3D->trigger();
        map2D.slotSelectDatabasis(0);
    }
    void show3DPositionIn2D(const P2D &place)
    {
        // The reverse of middleOf(): origin is taken off, since the 3D camera counts from there.
        g_display3D->getCamera()->setEye({place.x - origin.x, place.y - origin.y, 1000});
        map3D.A3D2D->trigger();
    }
};

TEST_F(MapJumpTest, opensTheMapWhereverItIs)
{
    using Hide = void (*)(QMdiSubWindow & map, QMdiSubWindow & other);
    const std::pair<const char *, Hide> states[] = {
        {"closed", [](QMdiSubWindow &map, QMdiSubWindow &) { map.close(); }},
        {"minimised", [](QMdiSubWindow &map, QMdiSubWindow &) { map.showMinimized(); }},
        {"covered", [](QMdiSubWindow &, QMdiSubWindow &other) { other.showMaximized(); }},
    };
    for (const Command &command : commands) {
        for (const auto &[state, hide] : states) {
            SCOPED_TRACE(std::string(command.name) + ", " + state);
            // Undoes the state of the round before, so each command meets exactly one way of being
            // out of sight.
            window.slotNormWins();
            const bool is2D = command.target == View2D;
            QMdiSubWindow &map = is2D ? frame2D : frame3D;
            hide(map, is2D ? frame3D : frame2D);
            deliverEvents();
            command.run(inside);
            deliverEvents();
            EXPECT_TRUE(map.isVisible() && !map.isMinimized());
            EXPECT_EQ(map.mdiArea()->currentSubWindow(), &map);
            // Up to 500 m come from the 3D camera standing south of the place, and one more allows
            // for rounding.
            EXPECT_LE(distance(middleOf(command.target), inside), 501);
        }
    }
}

TEST_F(MapJumpTest, leavesAMapInSightAndTheFocusAsTheyAre)
{
    action("ASearch").trigger();
    for (const Command &command : commands) {
        SCOPED_TRACE(command.name);
        QMdiSubWindow &other = command.target == View2D ? frame3D : frame2D;
        // The map that is not the target is made active and the search gets the focus. A command
        // that raised its own map without need would change one or the other.
        other.mdiArea()->setActiveSubWindow(&other);
        search.get("txtX").setFocus();
        command.run(inside);
        EXPECT_EQ(other.mdiArea()->currentSubWindow(), &other);
        EXPECT_FALSE(other.mdiArea()->isAncestorOf(window.focusWidget()));
    }
}

TEST_F(MapJumpTest, staysAndTellsOfAPlaceOutsideTheMap)
{
    search.click("check_flag");
    for (const Command &command : commands) {
        SCOPED_TRACE(command.name);
        const P2D middle = middleOf(command.target);
        Dialogs::expectMessage("liegt außerhalb der Karte");
        command.run(outside);
        EXPECT_EQ(middleOf(command.target), middle);
    }
    // The two point and two line commands each add the object they select. With the flag box
    // ticked, a refused coordinate would have added a text point as a fifth.
    EXPECT_EQ(registry.getObjects().size(), 4u) << "no text points";
}

TEST_F(MapJumpTest, ofACameraThatLooksInFromOutsideItShowsTheNearestPlace)
{
    // 990 m south of the border the view still goes to the nearest point on the edge, and 1010 m
    // is refused. The second camera is 700 m off in both directions, about 990 m from the corner,
    // and lands on that corner.
    show3DPositionIn2D(origin + V2D(5000, -990));
    EXPECT_LE(distance(middleOf(View2D), origin + V2D(5000, 0)), 1);
    show3DPositionIn2D(origin - V2D(700, 700));
    EXPECT_LE(distance(middleOf(View2D), origin), 1);
    Dialogs::expectMessage("liegt außerhalb der Karte");
    show3DPositionIn2D(origin + V2D(5000, -1010));
}

TEST_F(MapJumpTest, ofALineThatLeavesTheMapItShowsThePartThere)
{
    // Relative to origin the two ends lie at (-1000, 4000) and (9192, 4000), one on each side of
    // the map. The part between them on the map runs from 0 to 8192, so its middle is at 4096.
    const P2D west = origin - V2D(1000, -4000), east = origin + V2D(9192, 4000);
    const struct
    {
        const char *line;
        Path::Kind kind;
        std::vector<P2D> points;
        P2D place;
    } cases[] = {
        {"comes in", Path::Line, {outside, inside, origin + V2D(100, 100)}, inside},
        {"only crosses", Path::Line, {west, east}, origin + V2D(4096, 4000)},
        {"only its closing side crosses",
         Path::Area,
         {west, west + V2D(0, 9000), east + V2D(0, 9000), east},
         origin + V2D(4096, 4000)},
        {"lies around the map",
         Path::Area,
         {west - V2D(0, 9000), west + V2D(0, 9000), east + V2D(0, 9000), east - V2D(0, 9000)},
         origin + V2D(4096, 4096)},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.line);
        selectLine(c.points, c.kind).slotFocusObject3D();
        // The 3D camera stands exactly 500 m south of the place; for 2D it is enough that the view
        // lies within the map.
        EXPECT_EQ(middleOf(View3D), c.place - V2D(0, 500));
        manager.slotFocusObject2D();
        EXPECT_TRUE(installation.box(0).containsStrictly(middleOf(View2D)));
    }
}

TEST_F(MapJumpTest, manyHitsOutsideTheMapAreToldOnceAndTheFocusStaysInTheSearch)
{
    action("ASearch").trigger();
    search.get("lvOrte").setFocus();
    // Two of the three hits are outside and share one message. Only "b" becomes an object, and the
    // maps go there.
    Dialogs::expectMessage("2 Orte liegen außerhalb der Karte.");
    showPlaces({{onEarth(outside), "a"}, {onEarth(inside), "b"}, {onEarth(outside), "c"}},
               View2D | View3D, true);
    ASSERT_EQ(registry.getObjects().size(), 1u);
    EXPECT_EQ(registry.getObjects()[0]->getName(), "b");
    EXPECT_LE(distance(middleOf(View2D), inside), 1);
    EXPECT_EQ(window.focusWidget(), &search.get("lvOrte"));
}

TEST_F(MapJumpTest, aTypedCoordinateIsShownOrRefusedWhenBothNumbersAreThere)
{
    search.click("check_flag");
    search.click("radio_Z2D");
    search.enter("txtX", "3450");
    // X alone brings no message. It is expected only once Y is filled in as well, and "Nord" is no
    // number.
    Dialogs::expectMessage("Ungültiger Wert!");
    search.enter("txtY", "Nord");
    search.enter("txtX", QString::number(inside.x));
    EXPECT_TRUE(registry.getObjects().empty());
    search.enter("txtY", QString::number(inside.y));
    EXPECT_EQ(registry.getObjects().size(), 1u);
    EXPECT_LE(distance(middleOf(View2D), inside), 1);
}
