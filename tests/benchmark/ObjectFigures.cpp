/*
 * Measures work with a big project: memory and time of edits, a flight over it, and opening it
 * from a file. Edits and flight run as probes in processes of their own, while the opening is
 * timed in the calling process, beside bare XML parsing and beside a project of half the density.
 * The figures of both probes are read by position, so their order here has to match that of the
 * tell calls in editWhenStarted and Flight::land.
 */
#include "BigProject.h"
#include "Figure.h"
#include "Program.h"

#include "core/CoordManager.h"
#include "core/ProjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/undo/CmdGomChanged.h"
#include "platform/EndProcess.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QApplication>
#include <QDomDocument>
#include <QFile>
#include <QTimer>

namespace {

QString writeBigProject(const std::string &folder, int density)
{
    const QString file = QString::fromStdString(folder) + QString("big%1.lft").arg(density);
    addBigProject({{3450000, 5680000}, {3466000, 5696000}}, density);
    ProjectManager::instance()->saveProjectAs(file);
    // Closed after saving, so that the second project doesn't add to the first.
    ProjectManager::instance()->closeProject();
    return file;
}

void open(const QString &file)
{
    if (!ProjectManager::instance()->openProject(file))
        qFatal("The big project can't be opened.");
    // Closing is part of the measured time.
    ProjectManager::instance()->closeProject();
}

void parse(const QString &name)
{
    QFile file(name);
    file.open(QIODevice::ReadOnly);
    // Builds the document tree and drops it: the XML work alone, as a measure for opening.
    QDomDocument().setContent(file.readAll());
}

bool measureOpening(const std::string &folder)
{
    const QString single = writeBigProject(folder, 1), twice = writeBigProject(folder, 2);
    bool isGood = compare(
        "opening the big project", 2.5, [&] { open(single); }, [&] { parse(single); });
    isGood &= compare(
        "twice the points, beside once", 2.5, [&] { open(twice); }, [&] { open(single); });
    return isGood;
}

/// With all of the project in view, until the picture is there.
double timeDragging(Path &track)
{
    const int index = track.getNumPoints() / 2;
    track.setSelected(true);
    track.setSelectedPoint(index);
    const BBox2D map = CoordManager::instance()->getMapBox();
    g_view2D->zoomToArea(V2D(map.min), V2D(map.max));
    std::vector<double> times;
    // An odd number of steps has a middle one, with ten times on either side.
    for (int step = 0; step < 21; ++step) {
        times.push_back(timeOf([&] {
            // The position is read anew, so the point moves on each time and ends 420 and 210
            // units away.
            track.changePointPosition(index, track.getPoint(index)->getPosition() + V2D(20, 10));
            // Draws and reads the picture back before it returns, so no wait for a frame is
            // needed.
            g_view2D->grabFramebuffer();
        }));
    }
    return medianOf(times);
}

/// Every second one is a change of the list, which records all objects.
double measureEditMemory()
{
    GeoObjectManager &registry = *GeoObjectManager::instance();
    const double before = usedMemory();
    // Two edits a round, the new sign and its text, make the 500 that measureObjects names.
    for (int i = 0; i < 250; ++i) {
        CmdGomChanged::record("Objekt erstellt");
        auto *sign = new POI(POI::Text2D, POI::Text3D);
        registry.insertObject(sign, 0);
        sign->changeText(Which::Both, QString::number(i));
    }
    return usedMemory() - before;
}

void editWhenStarted()
{
    if (!eventLoopRunning)
        return QTimer::singleShot(500, editWhenStarted);
    UndoStack::instance(qApp);
    Path *track = addBigProject(CoordManager::instance()->getMapBox());
    tell(measureEditMemory());
    tell(timeDragging(*track));
    // Comes last, when the moves have changed the track.
    tell(timeOf([&] { track->buildDraping(); }));
    endProcess(0);
}

} // namespace

const Probe objectEditProbe = {"object-edits", [] { QTimer::singleShot(500, editWhenStarted); }};

bool measureObjects(const std::string &folder)
{
    const std::vector<double> edits = runProgram(objectEditProbe, folder);
    const std::vector<double> flight = runProgram(objectFlightProbe, folder);
    if (edits.size() != 3 || flight.size() != 4)
        return false;
    bool isGood = isWithin("500 edits beside the big project: memory", 100, {edits[0]}, "MB");
    isGood &= isWithin("a point of the long track follows in 2D", 100, {edits[1]});
    isGood &= isWithin("draping the long track afterwards", 500, {edits[2]});
    // Number 1 of the four flight figures is the median gap between frames.
    isGood &= isWithin("flight over it: median time between frames", 55, {flight[1]});
    // Stands on the left so that opening is measured even if a figure above was too high.
    return measureOpening(folder) && isGood;
}
