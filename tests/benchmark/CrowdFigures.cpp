// Projects that are large in an unusual way: an area full of crossings, and equal names.
#include "Figure.h"
#include "Program.h"

#include "HalcyonGui/exchange/GpxFile.h"
#include "core/CoordManager.h"
#include "core/ProjectManager.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/undo/ImportStep.h"
#include "platform/EndProcess.h"
#include "platform/WriteFile.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QApplication>
#include <QTemporaryDir>
#include <QTimer>
#include <array>
#include <random>

namespace {

constexpr int rounds = 3;
constexpr double ringRadius = 500; ///< metres
// These figures are told first; measureCrowds uses the number as the offset of the waypoint times.
constexpr int areaFigures = 3;
// The order is that of the values returned by timeUnnamedWaypoints and so of the figures told; the
// last entry is their count.
enum WaypointStep { Imported, Undone, Redone, Saved, Opened, Thinned, WaypointSteps };

P2D middleOfMap()
{
    const BBox2D map = CoordManager::instance()->getMapBox();
    return interpolate(map.min, 0.5, map.max);
}

/// A recording of 32 laps with 4 m of jitter that has just been converted.
Path *makeAreaOfLaps()
{
    constexpr int count = 20'000;
    // Seeded by default, so each call gives the same 20,000 points, 625 to a lap.
    std::mt19937 random;
    std::uniform_real_distribution jitter(-4., 4.);
    auto *area = new Path(Path::Area);
    for (int i = 0; i < count; ++i) {
        const double angle = 2 * M_PI * 32 * i / count;
        PathPoint point;
        point.setPosition(middleOfMap() + V2D(std::cos(angle), std::sin(angle)) * ringRadius
                          + V2D(jitter(random), jitter(random)));
        area->appendPoint(point);
    }
    area->setTransparency(Which::Both, 0.5);
    area->setSelected(true);
    return area;
}

/// Each frame is the first of its area.
double timeAreaFrame(const P2D &centre, double reach)
{
    g_view2D->zoomToArea(V2D(centre) - V2D(reach, reach), V2D(centre) + V2D(reach, reach));
    // Draws until the view has nothing left to do, so that loading the map is not counted in the
    // frames timed below.
    do {
        g_view2D->grabFramebuffer();
        QApplication::processEvents();
    } while (g_view2D->needsRedraw());

    double best = 1e9;
    for (int round = 0; round < rounds; ++round) {
        // A new area for each round, as a second frame could reuse what the first had prepared.
        // Creating and removing it is not timed.
        GeoObjectManager::instance()->addObject(makeAreaOfLaps());
        best = std::min(best, timeOf([] { g_view2D->grabFramebuffer(); }));
        GeoObjectManager::instance()->removeAll();
    }
    return best;
}

/// Every second object, and its return.
void deleteSomeAndUndo()
{
    GeoObjectManager &registry = *GeoObjectManager::instance();
    // Collected first, because removing objects while walking the registry would shift the
    // positions.
    std::vector<GvGeoObject *> leaving;
    for (int i = 0; i < registry.getObjectCount(); i += 2)
        leaving.push_back(registry.getObject(i));
    // Has to come before the removal, so that undo can bring the objects back.
    CmdGomChanged::record("Objekt(e) gelöscht");
    registry.removeObjects(leaving);
    registry.sendSigObjectListChanged();
    UndoStack::instance()->undo();
}

std::array<double, WaypointSteps> timeUnnamedWaypoints(int count)
{
    const QTemporaryDir dir;
    const QString gpx = dir.filePath("points.gpx"), file = dir.filePath("points.lft");
    const P2D place = CoordManager::instance()->gridToGeographic(middleOfMap());
    const QString waypoint = QString(R"(<wpt lat="%1" lon="%2"/>)").arg(place.y).arg(place.x);
    ProjectManager &project = *ProjectManager::instance();
    // Without this, objects of an earlier round would be counted in the check at the end.
    project.closeProject();
    if (!writeFile(gpx, "<gpx>" + waypoint.toUtf8().repeated(count) + "</gpx>"))
        endProcess(1);

    const double imported = timeOf([&] {
        // Ends with the block, so finishing the undo step is part of the time.
        const ImportStep step;
        GpxFile().read(gpx);
    });
    // Each step needs the state left by the one before: the redo restores the points that are
    // saved next, and the file is then opened.
    const double undone = timeOf([] { UndoStack::instance()->undo(); });
    const double redone = timeOf([] { UndoStack::instance()->redo(); });
    const double saved = timeOf([&] { project.saveProjectAs(file); });
    const double opened = timeOf([&] {
        project.closeProject();
        project.openProject(file);
    });
    const double thinned = timeOf(deleteSomeAndUndo);
    // Signs lost on the way would make the times look better than they are, so no figures are
    // given.
    if (GeoObjectManager::instance()->getObjectCount() != count)
        endProcess(1);
    return {imported, undone, redone, saved, opened, thinned};
}

/// In turns, so that a busy machine slows both alike; the best time of each counts.
void tellWaypointTimes()
{
    std::vector<double> best(2 * WaypointSteps, 1e9);
    for (int round = 0; round < rounds; ++round) {
        // Starts over in each round and runs through all twelve values: six steps for 5,000
        // points, then six for 20,000.
        auto figure = best.begin();
        for (const int count : {5000, 20'000}) {
            for (const double time : timeUnnamedWaypoints(count)) {
                *figure = std::min(*figure, time);
                ++figure;
            }
        }
    }
    std::for_each(best.begin(), best.end(), tell);
}

void measureWhenStarted()
{
    // Tries again every half second until the event loop runs.
    if (!eventLoopRunning)
        return QTimer::singleShot(500, measureWhenStarted);
    // Shows 2,000 m each way, then 550 m, which the ring of 500 m nearly fills, then 100 m around
    // a point on the ring.
    tell(timeAreaFrame(middleOfMap(), 4 * ringRadius));
    tell(timeAreaFrame(middleOfMap(), 1.1 * ringRadius));
    tell(timeAreaFrame(middleOfMap() + V2D(ringRadius, 0), 100));
    tellWaypointTimes();
    endProcess(0);
}

} // namespace

const Probe crowdProbe = {"crowds", [] { QTimer::singleShot(500, measureWhenStarted); }};

bool measureCrowds(const std::string &folder)
{
    const std::vector<double> ms = runProgram(crowdProbe, folder);
    // Expects 3 + 2 * 6 = 15 figures. A program that ended early gives fewer, and the indices
    // below would run past the end.
    if (ms.size() != areaFigures + 2 * WaypointSteps)
        return false;
    bool isGood = isWithin("area of 32 laps: first frame from afar", 100, {ms[0]});
    // &= also runs the check after a failure, so every figure is reported.
    isGood &= isWithin("area of 32 laps: filling the view", 100, {ms[1]});
    isGood &= isWithin("area of 32 laps: close to its edge", 100, {ms[2]});
    const double *few = &ms[areaFigures], *many = few + WaypointSteps;
    // Four times the points may take six times as long: linear work needs 4, quadratic work 16.
    // The limit comes from the same run, so it suits fast and slow machines.
    isGood &=
        isWithin("20,000 equal names imported (6 x 5,000)", 6 * few[Imported], {many[Imported]});
    isGood &= isWithin("20,000 equal names opened (6 x 5,000)", 6 * few[Opened], {many[Opened]});
    isGood &= isWithin("20,000 signs saved (as opened)", many[Opened], {many[Saved]});
    isGood &= isWithin("every second one deleted, and undone", 1000, {many[Thinned]});
    isGood &= isWithin("their import undone and redone", 750, {many[Undone] + many[Redone]});
    return isGood;
}
