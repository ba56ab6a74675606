/*
 * Works the line page and the area page directly: a test hands a path to a page with setPath, uses
 * its controls or sends picks to the window, and then reads the path, the registry and the undo
 * stack. Points are described by their eastings in metres from the middle of the map, so {0, 10,
 * 20} is a line of three points. Registry and undo stack outlast a single case, which is why loops
 * clear the stack where they count steps.
 */
#include "HalcyonGui/pages/WinNewPath.h"
#include "HalcyonGui/pages/WinPolygon.h"
#include "engine/DispOpenGL.h"
#include "geoobjects/model/PolyPath.h"
#include "platform/Clock.h"
#include "tests/HalcyonGui/pages/Pages.h"
#include "views/FlightManager.h"
#include "views/Globals.h"
#include "views/WAerolux.h"

#include <QSignalSpy>

namespace {

using Eastings = std::vector<int>;

// The pages are members here, so they are destroyed before the base class empties the registry.
struct PathPagesTest : Pages
{
    WinNewPath linePage;
    WinPolygon areaPage;
    FlightManager &flight = *FlightManager::instance();

    // The default argument makes a new Path for each call. The selected index isn't checked, which
    // lets a test ask for one beyond the end.
    Path &add(const Eastings &eastings, int selected = -1, Path *path = new Path)
    {
        for (const int east : eastings) {
            PathPoint point;
            point.setPosition(at(east));
            // Recorded data on each point, for the test that splits a line.
            point.setPulse(140);
            path->appendPoint(point);
        }
        path->setSelectedPoint(selected);
        registry.addObject(path);
        return *path;
    }

    // The inverse of add: rounds to whole metres, so small errors of the coordinates don't matter.
    // An object that isn't a path throws std::bad_cast.
    Eastings eastings(const GvGeoObject &path) const
    {
        Eastings result;
        for (const auto &point : dynamic_cast<const Path &>(path).getPoints())
            result.push_back(qRound(point->getPosition().x - at(0).x));
        return result;
    }
};

} // namespace

TEST_F(PathPagesTest, showingALineNeverChangesIt)
{
    Path &line = add({0, 2500});
    // Values the controls can't show exactly: 0.333 appears as 67 percent transparency, which
    // would come back as 0.33. If filling the page wrote anything back, the line would change.
    line.setWidthFactor(3);
    line.setTransparency(Which::Both, 0.333f);
    line.setPathColor(Which::Only3D, {0.123, 0.5, 0.5});
    registry.clearModified();
    const QSignalSpy updates(&linePage, &ObjectPage::sigUpdate);

    linePage.setPath(&line);
    linePage.tabs()->setCurrentIndex(1);
    EXPECT_EQ(control<QSlider>(linePage, "sliderPathWidth").value(), 100);
    EXPECT_EQ(control<QSpinBox>(linePage, "transparencySpinBox").value(), 67);
    // 2500 m, shown in kilometres.
    EXPECT_EQ(control<QLabel>(linePage, "pathLengthValue").text(), "2.5");
    EXPECT_EQ(line.getWidthFactor(), 3);
    EXPECT_FALSE(registry.isModified());
    EXPECT_EQ(undo.count() + updates.count(), 0);
}

TEST_F(PathPagesTest, eachControlChangesBothViewsInOneUndoStep)
{
    const std::tuple<PathPage *, Path *, const char *, const char *> cases[] = {
        {&linePage, new Path, "sliderPathWidth", "pathColorPickFrame"},
        {&areaPage, new PolyPath, "sliderPolyBorderWidth", "polyColorPickFrame"}};
    for (const auto &[page, path, width, color] : cases) {
        SCOPED_TRACE(width);
        undo.clear();
        page->setPath(&add({0, 100}, -1, path));
        const QSignalSpy updates(page, &ObjectPage::sigUpdate);

        // Two moves of the slider announce two updates but merge into one undo step, so the six
        // changes below make five steps. The slider's 150 means a factor of 1.5, and 25 percent
        // transparency is stored as 0.75.
        control<QSlider>(*page, width).setValue(120);
        control<QSlider>(*page, width).setValue(150);
        control<QSpinBox>(*page, "transparencySpinBox").setValue(25);
        control<QColorPickFrame>(*page, color).setColor(Qt::cyan);
        control<QColorPickFrame>(*page, "waypointColorPickFrame").setColor(Qt::magenta);
        control<QColorPickFrame>(*page, "markingColorPickFrame").setColor(Qt::black);
        EXPECT_EQ(updates.count(), 6);
        EXPECT_EQ(undo.count(), 5);
        EXPECT_EQ(path->getWidthFactor(), 1.5);
        for (const int view : {Which::Only2D, Which::Only3D}) {
            EXPECT_EQ(path->getTransparency(view), 0.75f);
            EXPECT_EQ(path->getPathColor(view), ColorRGBA(0, 1, 1));
            EXPECT_EQ(path->getPointColor(view), ColorRGBA(1, 0, 1));
            EXPECT_EQ(path->getMarkingColor(view), ColorRGBA(0, 0, 0));
        }
    }
}

TEST_F(PathPagesTest, theButtonsEditThePointsOfALine)
{
    struct Case
    {
        const char *button;
        int selected;
        Eastings result;
        int selectedAfter, undoSteps;
    };
    // Both picks go in one after the other, with the selection moving to the new point. "Before"
    // at 1 gives {0, 77, 10, 20} and then 88 before the 77; "after" gives 77 at index 2 and 88 at
    // index 3. Without a valid selection, or when splitting at an end, nothing happens and the
    // picks are ignored.
    const Case cases[] = {
        {"bExtendPathEnd", 1, {0, 10, 20, 77, 88}, 4, 2},
        {"bExtendPathBegin", 1, {88, 77, 0, 10, 20}, 0, 2},
        {"bInsertBefore", 1, {0, 88, 77, 10, 20}, 1, 2},
        {"bInsertAfter", 1, {0, 10, 77, 88, 20}, 3, 2},
        {"bInsertAfter", -1, {0, 10, 20}, -1, 0},
        {"bInsertBefore", 9, {0, 10, 20}, 9, 0},
        {"bDeleteWaypoint", 2, {0, 10}, 1, 1},
        {"bDeleteWaypoint", 0, {10, 20}, 0, 1},
        {"bDeleteWaypoint", 9, {0, 10, 20}, 9, 0},
        {"bReversePath", 0, {20, 10, 0}, 2, 1},
        {"bSplitPath", 0, {0, 10, 20}, 0, 0},
        {"bSplitPath", 2, {0, 10, 20}, 2, 0},
    };
    // As the object manager does, when a page wants the picks.
    QObject::connect(&linePage, &ObjectPage::sigResetPickMode,
                     [&] { window.slotActivatePicking(false); });
    for (const Case &c : cases) {
        SCOPED_TRACE(std::string(c.button) + " at " + std::to_string(c.selected));
        undo.clear();
        Path &line = add({0, 10, 20}, c.selected);
        linePage.setPath(&line);
        button(linePage, c.button).click();
        pick(at(77));
        // The second pick comes from the 3D view, which reports its own coordinates; the page must
        // treat both alike.
        emit window.sig3DPointPicked(window.convertGKtoGL(at(88)));
        EXPECT_EQ(eastings(line), c.result);
        EXPECT_EQ(line.getSelectedPoint(), c.selectedAfter);
        EXPECT_EQ(undo.count(), c.undoSteps);
        EXPECT_EQ(control<QLabel>(linePage, "countWaypointValue").text().toUInt(), c.result.size());
    }
}

TEST_F(PathPagesTest, aNewAreaIsStoredAgainstTheOrderOfThePicks)
{
    Path &area = add({}, -1, new PolyPath);
    areaPage.setPath(&area);
    areaPage.activatePolyCreation(true);
    // Picked as 0, 1000, 500 and stored in reverse. The triangle has half a square kilometre, and
    // its sides are 1000 + 2 * 1118 = 3236 m, shown as 3.2.
    for (const P2D &corner : {at(0), at(1000), at(500, 1000)})
        pick(corner);
    EXPECT_EQ(eastings(area), (Eastings{500, 1000, 0}));
    EXPECT_EQ(control<QLabel>(areaPage, "polyAreaValue").text(), "0.500");
    EXPECT_EQ(control<QLabel>(areaPage, "polyPerimeterValue").text(), "3.2");

    button(areaPage, "bInsertBefore").click();
    pick(at(700, 900));
    EXPECT_EQ(eastings(area), (Eastings{500, 700, 1000, 0}));
}

TEST_F(PathPagesTest, splittingKeepsWhatWasRecordedAndIsOneUndoStep)
{
    // The cut at index 2 leaves the point 20 in both halves. The original object keeps the end and
    // a new one gets the beginning; a single undo joins them again.
    Path &line = add({0, 10, 20, 30, 40}, 2);
    linePage.setPath(&line);
    button(linePage, "bSplitPath").click();
    ASSERT_EQ(registry.getObjectCount(), 2);
    EXPECT_EQ(eastings(line), (Eastings{20, 30, 40}));
    EXPECT_EQ(eastings(*registry.getObject(1)), (Eastings{0, 10, 20}));
    for (GvGeoObject *half : registry.getObjects())
        EXPECT_TRUE(static_cast<Path *>(half)->allPointsHavePulse());

    undo.undo();
    ASSERT_EQ(registry.getObjectCount(), 1);
    EXPECT_EQ(eastings(*registry.getObject(0)), (Eastings{0, 10, 20, 30, 40}));
}

TEST_F(PathPagesTest, picksEndWhenTheLineIsLockedLeftOrGone)
{
    // Locking also has to protect the selected point from deletion, and a slider moved after the
    // line is gone must find nothing to change.
    const std::pair<const char *, std::function<void()>> cases[] = {
        {"locked",
         [&] { button(linePage, "lockButton").click(), linePage.slotDeleteSelectedWaypoint(); }},
        {"another tab", [&] { linePage.tabs()->setCurrentIndex(1); }},
        {"deselected", [&] { linePage.deactivate(); }},
        {"deleted",
         [&] { registry.removeAll(), control<QSlider>(linePage, "sliderPathWidth").setValue(77); }},
    };
    for (const auto &[name, end] : cases) {
        SCOPED_TRACE(name);
        linePage.setPath(&add({0, 10}, 0));
        linePage.activatePathCreation(true);
        end();
        pick(at(77));
        // The stack isn't cleared between the cases, so a step left by any of them shows here.
        EXPECT_EQ(undo.count(), 0);
    }
    EXPECT_FALSE(window.isPickingActive());
}

TEST_F(PathPagesTest, aNameIsMadeUniqueAndIsAnUndoStep)
{
    add({}).setName("Weg");
    Path &line = add({}), &area = add({}, -1, new PolyPath);
    linePage.setPath(&line);
    areaPage.setPath(&area);
    QStringList announced;
    QObject::connect(&linePage, &ObjectPage::sigObjectNameChanged,
                     [&](GvGUID, const QString &name) { announced << name; });

    enter(linePage, "nameLineEdit", "Weg");
    // The line already has this name. It must not clash with itself, so there is neither a second
    // announcement nor a step.
    enter(linePage, "nameLineEdit", "Weg (1)");
    EXPECT_EQ(announced, QStringList{"Weg (1)"});
    registry.clearModified();
    enter(areaPage, "nameLineEdit", "Weg");
    EXPECT_EQ(area.getName(), "Weg (2)");
    EXPECT_EQ(undo.count(), 2);
    EXPECT_TRUE(registry.isModified());
}

TEST_F(PathPagesTest, theSliderFollowsTheSlowestFlightWithoutHoldingItBack)
{
    // Time moves only through tick, in quarters of a second, so the flight takes no real time and
    // its positions can be calculated.
    ManualClock clock;
    const auto tick = [&] { clock.advance(250), flight.step(flight.getPath()); };
    const QSlider &position = control<QSlider>(linePage, "positionSlider");
    // Four stretches of 2500 m make 10000 m. At the lowest speed the first minute covers 1200 m,
    // or 20 m/s, and so 12 percent. A tick is 5 m, far less than one step of the slider: if the
    // slider set the flight back to its whole percents, it would get nowhere.
    linePage.setPath(&add({0, 2500, 0, 2500, 0}));
    control<QSlider>(linePage, "speedSlider").setValue(0);
    button(linePage, "flyButton").click();

    for (int i = 0; i < 4 * 60; ++i)
        tick();
    EXPECT_EQ(position.value(), 12);
    const P3D ground = window.convertGKtoGL(at(1200));
    const Camera &camera = *g_view3D->getDisplay()->getCamera();
    EXPECT_NEAR(camera.getEye().x, ground.x, 0.1);
    EXPECT_NEAR(camera.getEye().z, ground.z + 100 + 19 * 23, 5);
    EXPECT_NEAR(camera.getCenter().x, ground.x + 1200, 0.1);

    // The whole flight takes 500 s. After the first 60 this stops one tick short of the end; the
    // next tick releases the button and resets the slider.
    for (int i = 0; i < 4 * 440 - 1; ++i)
        tick();
    EXPECT_EQ(position.value(), 99);
    tick();
    EXPECT_FALSE(button(linePage, "flyButton").isChecked());
    EXPECT_EQ(position.value(), 0);
    // The flight manager is shared and keeps its speed beyond this test, so the slowest one must
    // not stay behind.
    flight.setSpeed(7);
}
